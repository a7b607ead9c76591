// Tickets that pay for a draw. Times are the server's Unix milliseconds.
#pragma once

#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(GachaTicketType, UNKNOWN, ONLY, ALTERNATIVE);
NAMED_ENUM(GachaTicketStatus, UNKNOWN = -1, OPENED = 0, CLOSED = 1);  // in which list it came

struct GachaTicketModel {
  std::string GachaTicketId, GachaTicketDesign, GachaTicketName;
  int GachaTicket;                  // how many the player holds; -1: not told
  double OpenFromTime, OpenToTime;  // a negative end: none
  bool GachaTicketStep;
  double FirstGetTime;
  bool DisplayFirstGetTime;
  game::GachaTicketType GachaTicketType;
  bool Special;
  std::string TargetGachaId;
  double AvailableFromTime, AvailableToTime;  // what the two notifications announce
  bool NotificationStart, NotificationBeforeEnd;
  GachaTicketStatus TicketStatus;

  explicit GachaTicketModel(const JsonNode& node, GachaTicketStatus status = GachaTicketStatus::UNKNOWN);

  bool Available(double now) const;
  bool TargetGachaEnabled() const;  // the ticket leads to its draw
};

struct GachaTicketListModel {
  std::vector<GachaTicketModel> GachaTicketList;
  double LatestTime = 0;

  GachaTicketListModel(const JsonNode& node, GachaTicketStatus status);

  int Count() const { return static_cast<int>(GachaTicketList.size()); }
};

struct GachaTicketAllListModel {
  GachaTicketListModel Opened, Closed;

  explicit GachaTicketAllListModel(const JsonNode& node);

  const GachaTicketListModel* GetTicketList(GachaTicketStatus status) const;  // null for UNKNOWN
};

}  // namespace game
