/*
 * Reads the player's tickets for draws, in an opened and a closed list, and tells whether a ticket
 * can be used now and whether it leads to its draw. A ticket's status is not read from its own
 * JSON: it is handed down from the pair of lists through the list to each ticket.
 */
#include "game/models/shop/gacha_tickets.h"

#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/app_model.h"

namespace game {

// "gacha_ticket_after" wins over "gacha_ticket": with 2 and 3 sent, the ticket holds 2. With
// neither it holds -1, which Available treats like having none.
GachaTicketModel::GachaTicketModel(const JsonNode& node, GachaTicketStatus status)
    : GachaTicketId(node["gacha_ticket_id"].Value()),
      GachaTicketDesign(node["gacha_ticket_design"].Value()),
      GachaTicketName(node["gacha_ticket_name"].Value()),
      GachaTicket(
          AppModel::ParseJSONValue(node, "gacha_ticket_after", AppModel::ParseJSONValue(node, "gacha_ticket", -1))),
      OpenFromTime(AppModel::ParseJSONValue(node, "open_from_time", 0.0)),
      OpenToTime(AppModel::ParseJSONValue(node, "open_to_time", 0.0)),
      GachaTicketStep(AppModel::ParseJSONValue(node, "gacha_ticket_step", false)),
      FirstGetTime(AppModel::ParseJSONValue(node, "first_get_time", 0.0)),
      DisplayFirstGetTime(AppModel::ParseJSONValue(node, "display_first_get_time", false)),
      GachaTicketType(AppModel::ParseEnum(node, "gacha_ticket_type", game::GachaTicketType::UNKNOWN)),
      Special(AppModel::ParseJSONValue(node, "special", false)),
      TargetGachaId(node["target_gacha_id"].Value()),
      AvailableFromTime(AppModel::ParseJSONValue(node, "available_from_time", 0.0)),
      AvailableToTime(AppModel::ParseJSONValue(node, "available_to_time", 0.0)),
      NotificationStart(AppModel::ParseJSONValue(node, "notification_start", false)),
      NotificationBeforeEnd(AppModel::ParseJSONValue(node, "notification_before_end", false)),
      TicketStatus(status) {}

bool GachaTicketModel::Available(double now) const {
  return GachaTicket > 0 && DateTimeUtils::IsDuration(now, OpenFromTime, OpenToTime);
}

bool GachaTicketModel::TargetGachaEnabled() const {
  using enum game::GachaTicketType;
  // ALTERNATIVE leads to its draw even when the player holds no ticket, while ONLY needs at least
  // one. The opening times play no part here.
  return !TargetGachaId.empty() && (GachaTicketType == ALTERNATIVE || (GachaTicketType == ONLY && GachaTicket > 0));
}

GachaTicketListModel::GachaTicketListModel(const JsonNode& node, GachaTicketStatus status) {
  // A null node leaves the list empty with LatestTime 0, whereas a node without "latest_time"
  // gives -1.
  if (node == nullptr) return;
  LatestTime = AppModel::ParseJSONValue(node, "latest_time", -1.0);
  for (const JsonNode& ticket : node["gacha_ticket"].Items()) GachaTicketList.emplace_back(ticket, status);
}

GachaTicketAllListModel::GachaTicketAllListModel(const JsonNode& node)
    : Opened(node["opened"], GachaTicketStatus::OPENED), Closed(node["closed"], GachaTicketStatus::CLOSED) {}

const GachaTicketListModel* GachaTicketAllListModel::GetTicketList(GachaTicketStatus status) const {
  return status == GachaTicketStatus::OPENED ? &Opened : status == GachaTicketStatus::CLOSED ? &Closed : nullptr;
}

}  // namespace game
