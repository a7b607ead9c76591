// An entry of the gift box. Times are the server's Unix milliseconds.
#pragma once

#include "game/definitions/rewards/rewards.h"
#include "game/models/shared/record_reading.h"

namespace game {

struct ImmutableGiftModel {
  int Id = 0;
  std::string Title;
  double ReceiveTime = 0;  // when it came into the box
  double OpenTime = -1, ExpireTime = -1;
  ImmutableRewardModel Reward;
  bool IsNew = false;

  explicit ImmutableGiftModel(ImmutableRewardModel reward) : Reward(std::move(reward)) {}
  ImmutableGiftModel(const JsonNode& node, const RewardReader& reader) : Reward(node, reader) {
    const ReadFields read(node);
    read("gift_id", Id)("title", Title)("is_new", IsNew);
    read("receive_time", ReceiveTime)("open_time", OpenTime)("expire_time", ExpireTime);
  }

  bool IsOpen() const { return OpenTime > -1; }
};

}  // namespace game
