/*
 * Turns the server's answers about one battle into plain structs, and bundles the player's choice
 * of area, stage, deck and helper. The start, progress and result models each read their whole
 * answer in the constructor, with a default for what is missing. The result model has two shapes:
 * an answer with a penalty stops after the rewards, any other goes on through rank, rewards and
 * modes. The gains are not stored but worked out on request from the amounts before and after.
 */
#include "game/models/selection/battle_answers.h"

#include <algorithm>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/saturate.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/meta_card.h"
#include "game/definitions/rewards/evo_item.h"
#include "game/models/cards/card_sort.h"
#include "game/models/decks/deck.h"

namespace game {
namespace {

// The given time is handed to each item, so all items of one answer are built against the same
// moment.
std::vector<std::shared_ptr<EvoItemModel>> ReadEvoItems(const JsonNode& array, double now) {
  std::vector<std::shared_ptr<EvoItemModel>> items;
  for (const JsonNode& item : array.Items()) items.push_back(std::make_shared<EvoItemModel>(item, 0, now));
  return items;
}

// A change that was not sent counts as a gain of 0, so callers need not check for it. An amount
// that goes from 100 to 250 gives 150.
std::int64_t Gain(const ImmutableDistRewardsModel::Change& change) {
  return change ? SaturatedDifference<std::int64_t>(change->After, change->Before) : 0;
}

}  // namespace

ImmutableBattleModel ImmutableBattleModel::Create(std::shared_ptr<const AbstractBattleAreaModel> area,
                                                  std::shared_ptr<const BattleStageModel> stage,
                                                  std::shared_ptr<const CardDeckModel> deck,
                                                  std::optional<BattleHelperModel> helper,
                                                  std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses) {
  // Models made here always have a deck, so code that gets one from Create can read SelectedDeck
  // without a null check.
  if (!deck) deck = std::make_shared<CardDeckModel>(1, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL));
  return {std::move(area), std::move(stage), std::move(deck), std::move(helper), std::move(bonuses)};
}

// The defaults lean towards the player: without "retry_enable" a retry is allowed, and without
// "can_clear_cnt" the count is the largest int, which in practice means no limit. A default of 0
// there would read as no clears left.
ImmutableBattleStartModel::ImmutableBattleStartModel(const JsonNode& node)
    : BattleNo(node["battle_no"].Value()),
      StaminaBefore(AppModel::ParseJSONValue(node, "stamina_before", 0)),
      StaminaAfter(AppModel::ParseJSONValue(node, "stamina_after", 0)),
      IsFirstPlay(AppModel::ParseJSONValue(node, "is_first_play", false)),
      HaveChanceFirstPlayReward(AppModel::ParseJSONValue(node, "have_chance_first_clear_reward", false)),
      IsRetryEnable(AppModel::ParseJSONValue(node, "retry_enable", true)),
      CanClearCount(AppModel::ParseJSONValue(node, "can_clear_cnt", std::numeric_limits<int>::max())),
      EventCoinId(node["event_coin_id"].Value()),
      DemoAssetId(node["demo_asset_id"].Value()),
      BattleBgm(node["extra"]["battle_bgm"].Value()),
      EventPageBgm(node["extra"]["event_page_bgm"].Value()),
      WinBgm(node["extra"]["win_bgm"].Value()),
      LoseBgm(node["extra"]["lose_bgm"].Value()),
      StageSelectClick(node["extra"]["stage_select_click"].Value()) {}

ImmutableBattleRewardTotalModel::ImmutableBattleRewardTotalModel(const JsonNode& node, const RewardReader& reader)
    : Gold(AppModel::ParseJSONValue(node, "gold", 0)),
      StarPiece(AppModel::ParseJSONValue(node, "vc", 0)),
      EventCoin(AppModel::ParseJSONValue(node, "event_coin", 0)),
      EventCoinId(node["event_coin_id"].Value()),
      EvoItems(ReadEvoItems(node["evoitem"], reader.Now)) {
  for (const JsonNode& card : node["card"].Items()) Cards.push_back(reader.Cards.CreateMetaCard(card));
  // Sorted once after all cards are read, so the order in the answer does not matter.
  Cards = CardSorter::Sort(Cards, CardSort::GETTIME);
}

ImmutableBattleProgressModel::ImmutableBattleProgressModel(const JsonNode& node, const RewardReader& reader)
    : RewardTotal(node["total_reward"], reader),
      EvoItems(ReadEvoItems(node["evoitem"], reader.Now)),
      ExtraBattle(ExtraBattleNotification::Create(node["extra_battle"])) {
  // RewardTotal is built in any case, but Reward exists only if the key was sent. This keeps "no
  // reward in this answer" apart from a reward whose amounts are all 0.
  if (node.Has("reward")) Reward.emplace(node["reward"], reader);
}

Penalty::Penalty(const JsonNode& node)
    : BattleNo(node["pvp_battle_no"].Value()),
      PvPType(node["pvp_type"].Value()),
      Status(node["status"].Value()),
      EndTime(AppModel::ParseJSONValue(node, "to_time", 0.0)) {}

std::string Penalty::ToString() const {
  return "battleNo:" + BattleNo + "\npvpType:" + PvPType + "\nstatus:" + Status + "\nendtime:" + NumberText(EndTime);
}

ImmutableBattleResultModel::ImmutableBattleResultModel(const JsonNode& node, const RewardReader& reader)
    : IsEmpty(node.Count() == 0), RowData(node), DistRewards(node, reader) {
  // A "to_time" at the top level is what marks a penalty. DistRewards was already read in the
  // initializer list, so the gold, VC and coin gains still work after this return, while rank,
  // modes and the other fields keep their defaults.
  if (node.Has("to_time")) {
    Penalty.emplace(node);
    return;
  }
  ParseRank(node);
  ParseRewards(node, reader);
  ParseModes(node);
  IsFriend = AppModel::ParseJSONValue(node, "is_friend", false);
  // The game:: prefix is needed: inside the class the bare name means the member, which hides the
  // function of the same name.
  RecommendContents = game::RecommendContents(node["recommend_contents"]);
  UnlockContents = game::UnlockContents(node["unlock_contents"]);
}

void ImmutableBattleResultModel::ParseRank(const JsonNode& node) {
  Rank = Rank.Read(node, "rank");
  Exp = Exp.Read(node, "exp");
  ExpProgress = ExpProgress.Read(node, "exp_progress");
  MaxStamina = MaxStamina.Read(node, "max_stamina");
  MaxCost = MaxCost.Read(node, "max_cost");
  MaxFriend = MaxFriend.Read(node, "max_friend");
  MaxBoxSlot = MaxBoxSlot.Read(node, "max_box_slot");
  NextRankExp = AppModel::ParseJSONValue(node, "next_rank_exp", 0);
  MaxRank = AppModel::ParseJSONValue(node, "max_rank", 0);
  // The entries keep the order of the answer, as nothing sorts them here.
  for (const JsonNode& exp : node["exp_table"].Items()) ExpTable.push_back(ReadNumber<int>(exp.Value()));
}

void ImmutableBattleResultModel::ParseRewards(const JsonNode& node, const RewardReader& reader) {
  if (node.Has("first_clear_reward")) FirstPlayReward.emplace(node["first_clear_reward"], reader);
  // "reward" may hold a single object or a list; both forms end up in ClassMatchRewards, so
  // readers handle one vector.
  if (node["reward"].Kind() == JsonKind::Object) ClassMatchRewards.emplace_back(node["reward"], reader);
  for (const JsonNode& reward : node["reward"].Items()) ClassMatchRewards.emplace_back(reward, reader);
  if (node["quest"].Has("reward")) QuestReward.emplace(node["quest"]["reward"], reader);
  if (node.Has("tower")) Tower.emplace(node["tower"], reader);
  for (const JsonNode& message : node["message"].Items()) ResultMessageList.emplace_back(message, reader);
  for (const JsonNode& stamp : node["stamp"].Items()) ResultStampList.emplace_back(stamp);
}

void ImmutableBattleResultModel::ParseModes(const JsonNode& node) {
  // These nodes are kept unparsed; the records of the modes read their own keys from them later.
  Campaign = node["campaign"];
  ClassMatch = node["class_match"];
  ClassMatch_Before = node["class_match_before"];
  ClassMatch_After = node["class_match_after"];
  Colosseum = node["colosseum"];
  Cup = node["cup"];
  CB = node["custom_battle"];
  Skarvel = node["skarvel"];
  RoyalBattle = node["royal_battle"];
  GloryMode = node["glory_mode"];
}

std::int64_t ImmutableBattleResultModel::Aquired_Gold() const {
  return Gain(DistRewards.Gold);
}

std::int64_t ImmutableBattleResultModel::Aquired_VC() const {
  return Gain(DistRewards.VC);
}

std::int64_t ImmutableBattleResultModel::Aquired_EventCoin(std::string_view eventCoinId) const {
  // Takes the first entry with this id. An id that is not found and an entry without a change both
  // give 0.
  for (const auto& [id, change] : DistRewards.EventCoin) {
    if (id == eventCoinId) return Gain(change);
  }
  return 0;
}

}  // namespace game
