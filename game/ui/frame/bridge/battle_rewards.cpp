/*
 * Flattens the server's answers into reward rows, rank growth and campaign records, and stores
 * them in the RewardRegistry of the BattleContext. ConvertAndRegisterRewardModel is the main path:
 * it builds the rows of the whole answer, moves the cards of the first clear out of them into a
 * list of their own, copies the card models and collects the campaigns. It depends on card rows
 * carrying the card's UqId as their name. SetRankUpInfo is a shorter path that registers only
 * growth and recommendations.
 */
#include "game/ui/frame/bridge/battle_rewards.h"

#include <algorithm>
#include <utility>

#include "engine/base/number_text.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/cards/meta_card.h"
#include "game/definitions/rewards/evo_item.h"
#include "game/models/modes/royal_battle_series.h"

namespace game::MainBattleBridge {
namespace {

// One row for each piece.
void AddItems(std::vector<Reward>& rewards, const std::vector<std::shared_ptr<EvoItemModel>>& items) {
  // Bounds the number of rows, since each piece takes one and the count comes from outside.
  constexpr std::int64_t MOST_ROWS = 9999;  // whatever an answer says
  for (const auto& item : items) {
    const auto& change = item->RewardCount;
    // A recorded change counts before the plain number: from 3 to 5 gives two rows. Before is
    // subtracted in 64 bits, so the difference of two int values cannot overflow.
    const std::int64_t count = change ? std::int64_t{change->After} - change->Before : item->Count;
    const Reward row{RewardType::EVOITEM, item->Id, static_cast<Rarity>(item->Rarity),
                     RarityType::UNKNOWN, false,    item->Name};
    // The clamp comes before the cast, because a negative count would become a huge unsigned one.
    // At 0 or below nothing is inserted.
    rewards.insert(rewards.end(), static_cast<std::size_t>(std::clamp<std::int64_t>(count, 0, MOST_ROWS)), row);
  }
}

void AddCards(std::vector<Reward>& rewards, const std::vector<std::shared_ptr<MetaCardModel>>& cards) {
  for (const auto& card : cards) {
    // The UqId stands where other rows have a name. The filter for the first clear finds its cards
    // by it.
    rewards.push_back({RewardType::CARD, card->AssetId, card->Rarity, CommonDefinition::GetRarityType(card->Rarity),
                       card->IsFirstGet, card->UqId});
  }
}

}  // namespace

Reward AmountReward(RewardType type, std::int64_t amount, std::string name) {
  return {type, NumberText(amount), Rarity::UNKNOWN, RarityType::UNKNOWN, false, std::move(name)};
}

std::vector<Reward> ConverReward(const ImmutableBattleResultModel& result) {
  // An empty answer gives no rows at all, not even those with an amount of 0.
  if (result.IsEmpty) return {};
  std::vector<Reward> rewards{AmountReward(RewardType::GOLD, result.Aquired_Gold())};
  for (const auto& [coinId, change] : result.DistRewards.EventCoin) {
    // The coin's id travels as the row's name, and the amount is what was gained, not the new
    // balance.
    rewards.push_back(AmountReward(RewardType::EVENT_COIN, change.After - change.Before, coinId));
  }
  AddItems(rewards, result.DistRewards.EvoItems);
  AddCards(rewards, result.DistRewards.Cards);
  rewards.push_back(AmountReward(RewardType::EXP, result.Aquired_Exp()));
  rewards.push_back(AmountReward(RewardType::VC, result.Aquired_VC()));
  return rewards;
}

std::vector<Reward> ConverReward(const ImmutableBattleRewardTotalModel& total) {
  std::vector<Reward> rewards;
  // Unlike the overload above, this one leaves out gold and star pieces of 0. A coin row depends
  // on the id alone, so it can show 0.
  if (total.Gold > 0) rewards.push_back(AmountReward(RewardType::GOLD, total.Gold));
  if (total.StarPiece > 0) rewards.push_back(AmountReward(RewardType::VC, total.StarPiece));
  if (!total.EventCoinId.empty())
    rewards.push_back(AmountReward(RewardType::EVENT_COIN, total.EventCoin, total.EventCoinId));
  AddItems(rewards, total.EvoItems);
  AddCards(rewards, total.Cards);
  return rewards;
}

// The two models keep their stamina under different member names, so it is passed in separately;
// the other members have the same names in both.
template <class Growth, class Change>
static RankUpInfo RankUpOf(const Growth& result, const Change& stamina) {
  return {.EXP_Before = static_cast<int>(result.Exp.Before),
          .EXP_After = static_cast<int>(result.Exp.After),
          .Rank_Before = result.Rank.Before,
          .Rank_After = result.Rank.After,
          .Stamina_Before = stamina.Before,
          .Stamina_After = stamina.After,
          .DeckCost_Before = result.MaxCost.Before,
          .DeckCost_After = result.MaxCost.After,
          .Friends_Before = result.MaxFriend.Before,
          .Friends_After = result.MaxFriend.After,
          .BoxSlot_Before = result.MaxBoxSlot.Before,
          .BoxSlot_After = result.MaxBoxSlot.After,
          .ExpTable = result.ExpTable,
          .MaxRank = result.MaxRank};
}

RankUpInfo ConvertRankUpInfo(const ImmutableBattleResultModel& result) {
  return RankUpOf(result, result.MaxStamina);
}

void SetRankUpInfo(const ImmutableExpModel& exp) {
  // Without a gain in experience the registry stays as it is.
  if (exp.Exp.Before == exp.Exp.After) return;
  BattleContext::Instance().RewardRegistry.SetRewards(
      {.RankUpInfo = RankUpOf(exp, exp.MaxStaminaBeforAfter), .RecommendContents = exp.RecommendContents});
}

std::vector<std::shared_ptr<MetaCardModel>> CopiesOf(const std::vector<std::shared_ptr<MetaCardModel>>& cards) {
  std::vector<std::shared_ptr<MetaCardModel>> copies;
  // Each card becomes an object of its own, so replacing a member in the copy leaves the answer's
  // model as it was. The pointers must not be null.
  for (const auto& card : cards) copies.push_back(std::make_shared<MetaCardModel>(*card));
  return copies;
}

// Those of the server first, and then those of the campaigns that have heard its answer.
static std::vector<CampaignRecord> CampaignsOf(const JsonNode& answer) {
  // The campaigns must hear the answer before they are asked for their alerts below.
  BattleCampaign::Tell(&CampaignModule::RegisterBattleResult, answer);
  BattleCampaign::Tell(&CampaignModule::RegisterCampaignAlert, answer);
  std::vector<CampaignRecord> campaigns;
  for (const JsonNode& node : answer["campaign"].Items()) {
    // An entry from which no record can be made is skipped, and the others still count.
    if (auto campaign = CampaignRecord::Create(node)) campaigns.push_back(*std::move(campaign));
  }
  std::ranges::move(BattleCampaign::Ask(&CampaignModule::GetCampaignAlerts), std::back_inserter(campaigns));
  return campaigns;
}

// The answer tells all that the battle has brought, and once more what of it is for the first clear: each card is shown
// once.
void ConvertAndRegisterRewardModel(const ImmutableBattleResultModel& result) {
  std::vector<Reward> rewards = ConverReward(result), firstRewards;
  // A copy of the list, because `result` is const and cards are taken out below.
  auto cards = result.DistRewards.Cards;
  if (const auto& firstClear = result.FirstPlayReward) {
    firstRewards = ConverReward(*firstClear);
    const auto isOfFirstClear = [&](const std::string& uqId) {
      return std::ranges::any_of(firstClear->Cards, [&](const auto& card) { return card->UqId == uqId; });
    };
    // With cards A and B in the answer and B in the first clear, the normal rows keep A and the
    // first rows hold B. IsCard is needed because the name of another row is a coin id or an item
    // name, which must not be compared with a UqId.
    std::erase_if(rewards, [&](const Reward& reward) { return reward.IsCard() && isOfFirstClear(reward.Name); });
    std::erase_if(cards, [&](const auto& card) { return isOfFirstClear(card->UqId); });
    // The first clear's cards come back at the end, so this list still holds both kinds: A, then
    // B.
    cards.insert(cards.end(), firstClear->Cards.begin(), firstClear->Cards.end());
  }
  BattleContext::Instance().RewardRegistry.SetRewards({.Rewards = std::move(rewards),
                                                       .CardRewards = CopiesOf(cards),
                                                       .FstTmRewards = std::move(firstRewards),
                                                       .RankUpInfo = ConvertRankUpInfo(result),
                                                       .RecommendContents = result.RecommendContents,
                                                       .UnlockContents = result.UnlockContents,
                                                       .CampaignList = CampaignsOf(result.RowData)});
}

}  // namespace game::MainBattleBridge
