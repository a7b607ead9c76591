// The server's answers as the lists that the result screens show. An amount stands as text in a reward's AssetId.
#pragma once

#include <vector>

#include "game/definitions/rewards/rank_up.h"
#include "game/models/selection/battle_answers.h"

namespace game {
struct ImmutableExpModel;
}

namespace game::MainBattleBridge {

Reward AmountReward(RewardType type, std::int64_t amount, std::string name = {});
std::vector<Reward> ConverReward(const ImmutableBattleResultModel& result);  // gold, experience and coins even when 0
std::vector<Reward> ConverReward(const ImmutableBattleRewardTotalModel& total);
RankUpInfo ConvertRankUpInfo(const ImmutableBattleResultModel& result);
std::vector<std::shared_ptr<MetaCardModel>> CopiesOf(const std::vector<std::shared_ptr<MetaCardModel>>& cards);

void ConvertAndRegisterRewardModel(const ImmutableBattleResultModel& result);  // in the battle's RewardRegistry
void SetRankUpInfo(const ImmutableExpModel& exp);  // the same, of a series of the royal battle

}  // namespace game::MainBattleBridge
