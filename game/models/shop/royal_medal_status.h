// When the shops for royal medals last had new cards.
#pragma once

#include <array>

#include "game/definitions/app/app_model.h"

namespace game {

struct RoyalMedalShopStatusModel {
  std::array<double, 3> CardLatestTimes;  // for each grade of medals

  explicit RoyalMedalShopStatusModel(const JsonNode& node)
      : CardLatestTimes{AppModel::ParseJSONValue(node, "royal_medal_1_latest_time", 0.0),
                        AppModel::ParseJSONValue(node, "royal_medal_2_latest_time", 0.0),
                        AppModel::ParseJSONValue(node, "royal_medal_3_latest_time", 0.0)} {}
};

}  // namespace game
