// The cards of which a player wants to hear, and where each can be had now.
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "standin/evolutions.h"
#include "standin/features/features.h"
#include "standin/quests.h"

namespace standin {
namespace {

// Counts only cards whose time is above 0, so one that was taken back frees its place.
constexpr int LIMIT = 3;

// By card id, the time of the registration; 0 once it is taken back.
JsonNode Registrations(Call& call) {
  return call.Document("notifications");
}

// A card that was never registered falls back to 0.0 and so looks the same as one taken back.
// Callers ask only whether the time is above 0.
double RegistrationTime(Call& call, std::string_view cardId) {
  return AppModel::ParseJSONValue(Registrations(call), cardId, 0.0);
}

// The members can't simply be counted, since a card taken back keeps its entry: times of 500, 0
// and 900 give 2.
int RegistrationCount(Call& call) {
  const JsonNode all = Registrations(call);
  return static_cast<int>(std::ranges::count_if(
      all.Members(), [&](const JsonMember& entry) { return RegistrationTime(call, entry.Key()) > 0; }));
}

// Reads the registrations afresh, so it has to run after a change for the answer to hold the new
// count.
JsonNode WithCounts(Call& call, JsonNode answer) {
  answer.Set("notification_set_count", RegistrationCount(call));
  answer.Set("notification_limit_count", LIMIT);
  return answer;
}

JsonNode NotifiableCard(Call& call, const std::string& cardId) {
  return JsonNode::Object({{"card_id", cardId}, {"level", 1}, {"set_time", RegistrationTime(call, cardId)}});
}

bool IsNotifiable(const CardDTO& card) {
  return card.NotificationTargetCardId == card.Id;
}

// Refuses an id that is not in the catalog or not notifiable, so SetNotification uses no other id
// as a key of the document.
std::string AskedNotifiableCard(const Call& call) {
  const std::string cardId = call.Text("card_id");
  const auto isIt = [&](const CardDTO& card) { return card.Id == cardId && IsNotifiable(card); };
  if (std::ranges::none_of(call.catalog.Master().Cards, isIt))
    throw Refusal{APIStatus::ERRORS_NOTIFICATION_NOTNOTIFICATIONTARGET};
  return cardId;
}

// Lists each notifiable card of the catalog, registered or not; a set_time of 0 tells them apart.
JsonNode NotificationList(Call& call) {
  JsonNode cards = JsonNode::Array();
  for (const CardDTO& card : call.catalog.Master().Cards) {
    if (IsNotifiable(card)) cards.Add(NotifiableCard(call, card.Id));
  }
  return WithCounts(call, JsonNode::Object({{"notification_card", cards}}));
}

// Some battle there brings it: each time, or still for the first win.
bool Brings(Call& call, const QuestArea& area, const std::string& cardId) {
  return std::ranges::any_of(area.stages, [&](const QuestStage& stage) {
    return std::ranges::count(stage.drops, cardId) > 0 ||
           (stage.firstClearCard == cardId && !Quests::IsCleared(call, stage));
  });
}

JsonNode BattlesFor(Call& call, const std::string& cardId) {
  JsonNode battles = JsonNode::Array();
  const auto add = [&](JsonNode battle, std::string_view type, std::string_view words, const QuestArea& area) {
    battles.Add(battle.Set("event_type", type).Set("text", Format(words, {area.name})));
  };
  const auto addArea = [&](const QuestArea& area, std::string_view type, const char* menu) {
    add(JsonNode::Object({{"link", menu + area.id}}), type, "<font color=#ffd850>{0}</font>で入手できます", area);
  };
  for (const QuestArea& area : Quests::Row(call.catalog).areas)
    if (Brings(call, area, cardId)) addArea(area, "quest", "quest/");
  for (const StageRow& event : Quests::Events(call.catalog)) {
    for (const QuestArea& area : event.areas) {
      if (!Brings(call, area, cardId)) continue;
      // An area of an event is linked while the term holds. Outside it, the area appears only if
      // it can be had for coins, and otherwise it is left out.
      if (Quests::TermFor(call, event).Holds(call.now))
        addArea(area, event.kind, "vscpu/");
      else if (const JsonNode goods = EventForCoins(call, area.id))
        add(goods, "store", "「{0}」を逆転コインで開催", area);
    }
  }
  return battles;
}

// The cards that take it as a material when they evolve.
JsonNode EvolutionsWith(const Call& call, const std::string& cardId) {
  JsonNode cards = JsonNode::Array();
  const EvolutionTable evolutions(call.catalog);
  for (const game::CardEvolutionsDTO& way : call.catalog.Master().CardEvolutions) {
    const std::vector<EvolutionNeed>* needs = evolutions.Needs(way.EvolutionCardID, false);
    // A card that one way needs several times still adds that way once.
    if (needs && std::ranges::count(*needs, cardId, &EvolutionNeed::id) > 0)
      cards.Add(JsonNode::Object({{"card_id", way.EvolutionCardID}}));
  }
  return cards;
}

// Each way should carry a "text", because HasNewWay tells ways apart by that alone.
JsonNode WaysTo(Call& call, const std::string& cardId) {
  JsonNode ways = BattlesFor(call, cardId);
  for (const JsonNode& exchange : ExchangesFor(call, cardId).Items()) ways.Add(exchange);
  return ways;
}

// Notes the ways to a card as they are now: true when there is one that was not there the last time.
bool HasNewWay(Call& call, const std::string& cardId) {
  // Works on the stored document itself, so the Set below is what saves the ways.
  JsonNode noted = call.Document("ways to cards"), ways = JsonNode::Array();
  bool isNew = false;
  for (const JsonNode& way : WaysTo(call, cardId).Items()) {
    const std::string_view text = way["text"].Value();
    isNew |= std::ranges::none_of(noted[cardId].Items(), [&](const JsonNode& old) { return old.Value() == text; });
    ways.Add(text);
  }
  // Replaces the whole list, so a way that went away counts as new when it returns. With A and B
  // noted and B and C found, C is new and A is forgotten; if A comes back later, it is new again.
  noted.Set(cardId, ways);
  return isNew;
}

// Looks the ways up without noting them, so opening the detail does not use up a message still to
// come.
JsonNode NotificationDetail(Call& call) {
  const std::string cardId = AskedNotifiableCard(call);
  return WithCounts(call, NotifiableCard(call, cardId)
                              .Set("current_event", WaysTo(call, cardId))
                              .Set("require_evolution_card", EvolutionsWith(call, cardId)));
}

JsonNode SetNotification(Call& call) {
  const std::string cardId = AskedNotifiableCard(call);
  const bool wish = call.Flag("notification"), isSet = RegistrationTime(call, cardId) > 0;
  if (wish && isSet) throw Refusal{APIStatus::ERRORS_NOTIFICATION_ALREADYSET};
  if (!wish && !isSet) throw Refusal{APIStatus::ERRORS_NOTIFICATION_NOSUCHNOTIFICATION};
  // Asked only of a new wish, so a card can be taken back when the limit is reached.
  if (wish && RegistrationCount(call) >= LIMIT) throw Refusal{APIStatus::ERRORS_NOTIFICATION_REACHLIMITCOUNT};
  Registrations(call).Set(cardId, wish ? call.now : 0.0);
  // The result is dropped on purpose: the call notes the ways open now, and without it the next
  // TellOfNotifiedCards would announce them as new.
  if (wish) HasNewWay(call, cardId);  // he hears of those to come
  return WithCounts(call, JsonNode::Object());
}

}  // namespace

// Each call notes the ways it finds, so a way is told of once and a second call straight after
// adds nothing. All cards with a new way share one message.
void TellOfNotifiedCards(Call& call, JsonNode& info) {
  const JsonNode registrations = Registrations(call);
  std::string cards;
  for (const JsonMember& registration : registrations.Members()) {
    const std::string cardId(registration.Key());
    // The time is tested first, so nothing is noted for a card taken back; registering it again
    // notes its ways anew. HasNewWay writes to another document than the one this loop walks
    // through.
    if (RegistrationTime(call, cardId) > 0 && HasNewWay(call, cardId))
      cards += "「" + call.catalog.Card(cardId).Name + "」";
  }
  if (cards.empty()) return;
  const JsonNode button = JsonNode::Object({{"name", "確認する"}, {"link", "event_notification"}});
  const JsonNode message = JsonNode::Object({{"title", "イベント駒通知"},
                                             {"text", cards + "が手に入るようになりました！"},
                                             {"button", JsonNode::Array({button})}});
  AddMessages(info, JsonNode::Array({message}));
}

void AddNotificationRoutes(Routes& routes) {
  routes["/notification/list"] = {NotificationList};
  routes["/notification/detail"] = {NotificationDetail};
  routes["/notification/setnotification"] = {SetNotification};
}

}  // namespace standin
