/*
 * Builds the areas of the battle menus from JSON and keeps them in step with the clock. The
 * factory looks at the node to choose a class; a world reads its own list of areas through the
 * same factory, so building can recurse. The base constructor reads the shared keys and the
 * stages, and the derived ones then fill in or overwrite fields. After that, UpdateAll renews the
 * bonuses and moves FromTime and ToTime to fit the schedule, and a world passes the call on to its
 * areas.
 */
#include "game/models/selection/battle_area.h"

#include <algorithm>
#include <limits>

#include "game/base/numbers/digits.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/time/session_period.h"
#include "game/battle/setup/battle_environment.h"
#include "game/models/modes/colosseum.h"
#include "game/models/modes/cup.h"
#include "game/models/selection/tower.h"

namespace game {
namespace {

// Keeps "not sent" apart from a real 0: a missing key or a JSON null gives no value, where
// ParseJSONValue alone would need a default number.
std::optional<std::int64_t> NumberIfSent(const JsonNode& node, std::string_view key) {
  if (!node.Has(key) || node[key].Kind() == JsonKind::Null) return std::nullopt;
  return AppModel::ParseJSONValue<std::int64_t>(node, key, 0);
}

}  // namespace

// The rules for entry, recommendation and deck are read from the same node as the flag, so their
// keys lie beside it and not in objects of their own.
BattleAccess::BattleAccess(const JsonNode& node)
    : Flag(AppModel::ParseEnum(node, "flag", BattleFlag::UNKNOWN)),
      HowToUnlock(node["how_to_unlock"].Value()),
      UnlockAlert(node["unlock_alert"].Value()),
      NeedTags(AppModel::ParseJSONValue(node, "need_tags", false)),
      NotificationEnabled(AppModel::ParseJSONValue(node, "notification", false)),
      EntryRule(node),
      RecommendEntryRule(node),
      DeckRule(std::make_shared<DeckRuleModel>(node, DeckKind::UNKNOWN)) {}

// IsLastStage compares with the announced number of stages, not with how many were sent. With a
// count of 5, stage 5 is the last; a stage numbered 0, or sent without a number, also counts as
// last. No has to stay declared before IsLastStage, because members are initialized in the order
// of declaration.
BattleStageModel::BattleStageModel(int maxStageCount, const JsonNode& node, const RewardReader& reader)
    : BattleAccess(node),
      Id(node["stage_id"].Value()),
      Name(node["stage_name"].Value()),
      No(AppModel::ParseJSONValue(node, "stage_no", 0)),
      Stamina(AppModel::ParseJSONValue(node, "stamina", 0)),
      WavesWithExtra(AppModel::ParseJSONValue(node, "battle", 0)),
      ExtraBattleFrom(AppModel::ParseJSONValue(node, "extra_battle_from", 0)),
      IsLastStage(No == maxStageCount || No == 0),
      IsBoss(AppModel::ParseJSONValue(node, "is_boss", false)),
      IsRetryEnable(AppModel::ParseJSONValue(node, "retry_enable", false)),
      SkipEnable(AppModel::ParseJSONValue(node, "skip_enable", false)),
      IsHelperAvailable(AppModel::ParseJSONValue(node, "helper_available", true)),
      ClearFriendsCount(AppModel::ParseJSONValue(node, "cleared_friend_count", 0)),
      StageBossTribe(static_cast<Tribe>(AppModel::ParseJSONValue(node, "stage_boss_element", 0))),
      MapTypeId(node["map_type_id"].Value()),
      Extra(node["extra"]),
      HintText(node["hint_text"].Value()) {
  for (const JsonNode& cut : node["deck_cost_cut"].Items()) DeckCostCuts.emplace_back(cut);
  if (node.Has("reward")) Reward.emplace(node["reward"], reader);
}

VsAllMissionModel::VsAllMissionModel(const JsonNode& node)
    : GroupId(AppModel::ParseJSONValue(node, "group_id", 0)),
      MyRanking(NumberIfSent(node, "my_ranking")),
      MyBest(NumberIfSent(node, "my_best")) {}

// The cap comes before the split, so 1,234,567,890 yields the digits of 999,999,999. Only the
// upper end is limited.
std::vector<int> VsAllMissionModel::Digits(std::int64_t value) {
  return NumberUtils::ExtractDigits(std::min(value, MAX_VALUE));
}

// With from 11 and a threshold of 100 the title covers places 11 to 100. The last title has no
// lower bound, so its To is the largest number whatever its threshold says. IsLast() reads
// TitleId, which must therefore be declared before To.
ImmutableRankingThresholdModel::ImmutableRankingThresholdModel(std::int64_t from, const JsonNode& node)
    : TitleId(AppModel::ParseEnum(node, "title_id", CupTitleId::UNKNOWN)),
      Threshold(AppModel::ParseJSONValue<std::int64_t>(node, "threshold", 0)),
      From(from),
      To(IsLast() ? std::numeric_limits<std::int64_t>::max() : Threshold) {}

// --- areas

AbstractBattleAreaModel::AbstractBattleAreaModel(game::BattleType battleType, const JsonNode& node,
                                                 const RewardReader& reader)
    : BattleAccess(node),
      BattleType(battleType),
      Id(node["area_id"].Value()),
      Name(node["area_name"].Value()),
      No(AppModel::ParseJSONValue(node, "area_no", 0)),
      Env(No % 2 == 1 ? Env::HEAVEN : Env::HELL),
      EventType(AppModel::ParseEnum(node, "event_type", BattleEventType::UNKNOWN)),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", -1.0)),
      MaxStageCount(AppModel::ParseJSONValue(node, "stage_count", 0)),
      DefaultStamina(AppModel::ParseJSONValue(node, "stamina", 0)),
      WinCount(AppModel::ParseJSONValue(node, "win_cnt", 0)),
      PlayCount(AppModel::ParseJSONValue(node, "play_cnt", 0)),
      BonusList(reader.Now, node["bonus"]),
      DescriptionURL(node["desc_url"].Value()),
      MapTypeId(node["map_type_id"].Value()),
      MapList(node["map_list"]),
      Extra(node["extra"]),
      EventPageBgm(Extra["event_page_bgm"].Value()),
      BattleBgm(Extra["battle_bgm"].Value()),
      WinBgm(Extra["win_bgm"].Value()),
      LoseBgm(Extra["lose_bgm"].Value()),
      StageSelectClick(Extra["stage_select_click"].Value()) {
  // Each stage gets MaxStageCount to find out whether it is the last. If 10 are announced and only
  // 1 to 3 are sent, none of them is marked.
  for (const JsonNode& stage : node["stage"].Items()) {
    Stages.push_back(std::make_shared<BattleStageModel>(MaxStageCount, stage, reader));
  }
  for (const JsonNode& tribe : node["main_reward"].Items()) {
    MainRewardTribes.push_back(CommonDefinition::GetTribeFilter(tribe.Value()));
  }
  if (node.Has("all_mission")) AllMission.emplace(node["all_mission"]);
}

void AbstractBattleAreaModel::ParseRewards(const JsonNode& array, const RewardReader& reader) {
  // Clearing first lets a second call replace the rewards instead of adding to them.
  Rewards.clear();
  for (const JsonNode& reward : array.Items()) Rewards.emplace_back(reward, reader);
}

bool AbstractBattleAreaModel::IsDisplayUnlockAlert() const {
  return std::ranges::any_of(Stages, [](const auto& stage) { return !stage->UnlockAlert.empty(); });
}

bool AbstractBattleAreaModel::IsEqualOrInclude(std::string_view battleId, BattleEventType eventType) const {
  // An empty id must be refused here, because an area that was sent without an id has an empty Id
  // and would match it. The type is compared with this area's own, even if the id belongs to an
  // area inside it.
  if (battleId.empty() || (eventType != BattleEventType::UNKNOWN && eventType != EventType)) return false;
  return Id == battleId || (BattleType == game::BattleType::COLOSSEUM && ColosseumShortId == battleId) ||
         Includes(battleId);
}

BattleAreaFacts AbstractBattleAreaModel::Facts() const {
  const auto maps = MapList.Items();
  return {BattleType, Category, {maps.begin(), maps.end()}, DeckRule->UsableTrialDeck};
}

std::shared_ptr<BattleStageModel> AbstractBattleAreaModel::GetStageAt(int index) const {
  // The range is checked before the cast, as a negative index would turn into a huge unsigned one.
  return index >= 0 && index < StageCount() ? Stages[static_cast<std::size_t>(index)] : nullptr;
}

std::optional<int> AbstractBattleAreaModel::ProgressStageIndex() const {
  if (Stages.empty()) return std::nullopt;
  // With stages cleared, cleared, new the result is 2. If all three are cleared the search ends at
  // 3 and is cut to 2. Without stages the cut would give -1, hence the early return.
  const auto open = std::ranges::find_if(Stages, [](const auto& stage) { return !stage->IsClear(); });
  return std::min(static_cast<int>(open - Stages.begin()), StageCount() - 1);
}

BattleScheduleTerm AbstractBattleAreaModel::CurrentScheduleTerm() const {
  return CurrentSchedule ? CurrentSchedule->Term : BattleScheduleTerm::UNKNOWN;
}

bool AbstractBattleAreaModel::IsNotBattleTermFinished(double now) const {
  if (!ScheduleList) return now <= EndOf(ToTime);
  // With a schedule the end of the last battle term decides, not ToTime, which UpdateSchedule may
  // have set to some other term. A schedule without a battle term counts as not finished.
  const BattleScheduleModel* last = ScheduleList->GetLastBattleTerm();
  return !last || now <= EndOf(last->ToTime);
}

void AbstractBattleAreaModel::UpdateAll(double now) {
  BonusList = BonusList.CreateNewList(now);
  UpdateSchedule(now);
}

void AbstractBattleAreaModel::UpdateSchedule(double now) {
  if (!ScheduleList) return;
  // The pointer leads into ScheduleList, so it holds only as long as that list stays in place.
  CurrentSchedule = ScheduleList->GetNow(now);
  if (!CurrentSchedule) {
    // Outside all terms of a filled schedule the period is wiped. An empty schedule leaves the
    // times that were read from the node.
    if (ScheduleList->HasSchedules()) FromTime = ToTime = 0;
    return;
  }
  const BattleScheduleTerm term = CurrentSchedule->Term;
  // Battle days and the truces between them count as one period. With battles at 10-20 and 30-40
  // and a truce between, the area shows 10-40 at time 25. Other terms show just their own times.
  // The check for a first battle term also covers the use of the last one below.
  const bool spansBattles =
      (term == BattleScheduleTerm::BATTLE || term == BattleScheduleTerm::TRUCE) && ScheduleList->GetFirstBattleTerm();
  FromTime = (spansBattles ? ScheduleList->GetFirstBattleTerm() : CurrentSchedule)->FromTime;
  ToTime = (spansBattles ? ScheduleList->GetLastBattleTerm() : CurrentSchedule)->ToTime;
}

CpuEventAreaModel::CpuEventAreaModel(const JsonNode& node, const RewardReader& reader)
    : AbstractBattleAreaModel(game::BattleType::CPU_EVENT, node, reader) {
  // The base class leaves Category at UNKNOWN, so it is read here.
  Category = AppModel::ParseEnum(node, "category", BattleCategory::UNKNOWN);
}

// --- worlds

BattleAreaListModel::BattleAreaListModel(const JsonNode& node, const RewardReader& reader)
    : MaxAreaCount(AppModel::ParseJSONValue(node, "area_count", 0)) {
  for (const JsonNode& item : node["area"].Items()) {
    // Nodes that the factory does not recognize are dropped. Areas thus never receives a null
    // pointer here, and the loops over it dereference without a check.
    if (BattleAreaPtr area = BattleAreaFactory::Create(item, reader)) Areas.push_back(std::move(area));
  }
}

BattleAreaPtr BattleAreaListModel::LatestReleaseArea() const {
  if (Areas.empty()) return nullptr;
  // The number of cleared areas serves as an index, which relies on the cleared ones coming first.
  // With 2 of 5 cleared the result is index 2; with all 5 cleared it is held at 4.
  const auto cleared = std::ranges::count_if(Areas, &AbstractBattleAreaModel::IsCleared);
  return Areas[std::min(static_cast<std::size_t>(cleared), Areas.size() - 1)];
}

BattleAreaPtr BattleAreaListModel::GetBattleArea(std::string_view battleId) const {
  // Only the areas' own ids are compared; the search does not go down into a world within the
  // list.
  const auto found = std::ranges::find(Areas, battleId, &AbstractBattleAreaModel::Id);
  return found == Areas.end() ? nullptr : *found;
}

BattleWorldModel::BattleWorldModel(const JsonNode& node, const RewardReader& reader)
    : CpuEventAreaModel(node, reader), BattleAreaList(node, reader), WorldPageBgm(Extra["world_page_bgm"].Value()) {
  // The base constructors read the area keys from this same node, so id, name and category are
  // replaced here. The category is borrowed from the first area.
  Id = node["world_id"].Value();
  Name = node["world_name"].Value();
  Category = BattleAreaList.Areas.empty() ? BattleCategory::UNKNOWN : BattleAreaList.Areas.front()->Category;
  // The announced count decides, so a world of 3 areas of which one was sent still counts as
  // several. In a world of one area the target fields stay empty. BattleAreaList is already built
  // at this point, which the call needs.
  if (!HasMultipleAreas()) return;
  for (const BattleAreaPtr& area : BattleAreaList.Areas) {
    area->TargetWorldId = Id;
    area->TargetWorldName = Name;
  }
}

std::shared_ptr<TowerAreaModel> BattleWorldModel::AsTowerBattle() const {
  // Null if the world has several areas, has none, or if its one area is not a tower.
  return std::dynamic_pointer_cast<TowerAreaModel>(AsEventBattle());
}

void BattleWorldModel::UpdateAll(double now) {
  // The world's own bonuses and schedule come first, then those of its areas. The call is virtual,
  // so a world among them updates its own areas too.
  CpuEventAreaModel::UpdateAll(now);
  for (const BattleAreaPtr& area : BattleAreaList.Areas) area->UpdateAll(now);
}

// A node of another kind gives null instead of an error, so callers must check the result.
BattleAreaPtr BattleAreaFactory::Create(const JsonNode& node, const RewardReader& reader) {
  switch (BattleAreaKindOf(node)) {
    case BattleAreaKind::WORLD:
      return std::make_shared<BattleWorldModel>(node, reader);
    case BattleAreaKind::TOWER:
      return std::make_shared<TowerAreaModel>(node, reader);
    case BattleAreaKind::CPU_EVENT:
      return std::make_shared<CpuEventAreaModel>(node, reader);
    case BattleAreaKind::CUP:
      return std::make_shared<CupAreaModel>(node, reader);
    case BattleAreaKind::COLOSSEUM:
      return std::make_shared<ColosseumAreaModel>(node, reader);
    default:
      return nullptr;
  }
}

}  // namespace game
