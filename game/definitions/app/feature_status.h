// Whether a feature is open, under maintenance or closed to this player. No request fails because of it.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

struct StatusModel {
  static constexpr std::string_view MAINTENANCE_TITLE = "＜メンテナンス中＞";

  std::string Status;  // as received; "ok" when the answer tells none
  bool IsOK = false, IsMaintenance = false, IsBan = false;
  std::string Title, Message;

  StatusModel() = default;
  // Each feature names its two keys, as "shop_status" and "shop_status_message".
  StatusModel(std::string_view statusKey, std::string_view messageKey, const JsonNode& node,
              std::string_view maintenanceTitle = MAINTENANCE_TITLE);

  bool operator==(const StatusModel&) const = default;
};

// A notice in the static settings.
struct MaintenanceStatus {
  std::string Title, Message;

  MaintenanceStatus() = default;
  explicit MaintenanceStatus(const JsonNode& node);
  bool IsMaintenance() const { return !Message.empty(); }
};

// What a screen throws out of its appearance when its feature is closed.
class MaintenanceException : public std::runtime_error {
 public:
  MaintenanceException(std::string title, const std::string& message)
      : std::runtime_error(message), Title(std::move(title)) {}

  std::string Title;
};

}  // namespace game
