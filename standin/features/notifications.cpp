// The cards of which a player wants to hear. content/world/notifications.json says which events offer them.
#include "game/definitions/app/app_model.h"
#include "standin/features/features.h"

namespace standin {
namespace {

const JsonNode& NotificationWorld(const Call& call) {
  return call.catalog.Json("notifications.json");
}

// By card id, the time of the registration; 0 once it is taken back.
JsonNode Registrations(Call& call) {
  return call.Document("notifications");
}

double RegistrationTime(Call& call, std::string_view cardId) {
  return AppModel::ParseJSONValue(Registrations(call), cardId, 0.0);
}

int RegistrationCount(Call& call) {
  const JsonNode all = Registrations(call);
  return static_cast<int>(std::ranges::count_if(
      all.Members(), [&](const JsonMember& entry) { return RegistrationTime(call, entry.Key()) > 0; }));
}

int RegistrationLimit(const Call& call) {
  return AppModel::ParseJSONValue(NotificationWorld(call), "limit", 0);
}

JsonNode WithCounts(Call& call, JsonNode answer) {
  answer.Set("notification_set_count", RegistrationCount(call));
  answer.Set("notification_limit_count", RegistrationLimit(call));
  return answer;
}

JsonNode NotifiableCard(Call& call, const std::string& cardId) {
  return JsonNode::Object({{"card_id", cardId}, {"level", 1}, {"set_time", RegistrationTime(call, cardId)}});
}

bool IsNotifiable(const CardDTO& card) {
  return card.NotificationTargetCardId == card.Id;
}

std::string AskedNotifiableCard(const Call& call) {
  const std::string cardId = call.Text("card_id");
  const auto isIt = [&](const CardDTO& card) { return card.Id == cardId && IsNotifiable(card); };
  if (std::ranges::none_of(call.catalog.Master().Cards, isIt))
    throw Refusal{APIStatus::ERRORS_NOTIFICATION_NOTNOTIFICATIONTARGET};
  return cardId;
}

JsonNode NotificationList(Call& call) {
  JsonNode cards = JsonNode::Array();
  for (const CardDTO& card : call.catalog.Master().Cards) {
    if (IsNotifiable(card)) cards.Add(NotifiableCard(call, card.Id));
  }
  return WithCounts(call, JsonNode::Object({{"notification_card", cards}}));
}

JsonNode NotificationDetail(Call& call) {
  const std::string cardId = AskedNotifiableCard(call);
  JsonNode answer = NotifiableCard(call, cardId);
  for (const JsonMember& list : NotificationWorld(call)["cards"][cardId].Members())
    answer.Set(list.Key(), list.value.Clone());
  return WithCounts(call, answer);
}

JsonNode SetNotification(Call& call) {
  const std::string cardId = AskedNotifiableCard(call);
  const bool wish = call.Flag("notification"), isSet = RegistrationTime(call, cardId) > 0;
  if (wish && isSet) throw Refusal{APIStatus::ERRORS_NOTIFICATION_ALREADYSET};
  if (!wish && !isSet) throw Refusal{APIStatus::ERRORS_NOTIFICATION_NOSUCHNOTIFICATION};
  if (wish && RegistrationCount(call) >= RegistrationLimit(call))
    throw Refusal{APIStatus::ERRORS_NOTIFICATION_REACHLIMITCOUNT};
  Registrations(call).Set(cardId, wish ? call.now : 0.0);
  return WithCounts(call, JsonNode::Object());
}

}  // namespace

void AddNotificationRoutes(Routes& routes) {
  routes["/notification/list"] = {NotificationList};
  routes["/notification/detail"] = {NotificationDetail};
  routes["/notification/setnotification"] = {SetNotification};
}

}  // namespace standin
