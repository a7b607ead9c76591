/*
 * Collects what a battle needs to know about its stage, opponent, boards, music and films, and
 * answers questions about single waves from it. One Initialize takes a stage, the other sets up a
 * match against a player. RegisterBoardInfo builds the list of wave environments and
 * RegisterExtraInfo fills the gaps in it, so the latter has to come second. Wave ids start at 1
 * and are one higher than the places in the lists. The Inject methods write the stage into
 * requests.
 */
#include "game/battle/setup/battle_environment.h"

#include <stdexcept>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/chance.h"
#include "game/base/text/json_node_utils.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

constexpr std::string_view STANDARD_JINGLE = "sfx_me005_s";

Env EnvOf(std::string_view stageAssetId) {
  // An id with neither part is UNKNOWN; "hvn" is tested first and would win if both occurred.
  return Contains(stageAssetId, "hvn") ? Env::HEAVEN : Contains(stageAssetId, "hell") ? Env::HELL : Env::UNKNOWN;
}

BattleEnvVO EnvironmentOf(std::string_view stageAssetId, std::string_view boardId, std::string_view battleBgm = {}) {
  // A wave without a board id gets board "0", so BoardId is never empty when it comes from here.
  return {std::string(stageAssetId), boardId.empty() ? "0" : std::string(boardId), std::string(battleBgm)};
}

void TakeText(std::string& target, const JsonNode& node) {
  // A missing entry leaves the target as it is, so earlier values and defaults survive.
  if (node != nullptr) target = node.Value();
}

int Whole(const JsonNode& number) {
  // Reads a double and cuts off the fraction, so that both 2 and 2.0 give 2.
  return static_cast<int>(ReadNumber<double>(number.Value()));
}

}  // namespace

ExtraBattleNotification ExtraBattleNotification::Create(const JsonNode& json) {
  // Both keys are required; with just one of them the result is as empty as with none.
  if (!json.Has("banner_url") || !json.Has("text")) return {};
  return {std::string(json["banner_url"].Value()), std::string(json["text"].Value()), std::string(STANDARD_JINGLE)};
}

// --- filling it

void BattleEnvironment::Initialize(BattleStage stage) {
  // Assigns the BattleStage part alone. What this class adds, such as the registered waves, keeps
  // its values.
  static_cast<BattleStage&>(*this) = std::move(stage);
  IsPvE = true;
  if (const BattleCardPtr helper = ExtraCard()) helper->IsHelper = true;
}

void BattleEnvironment::Initialize(std::uint64_t userId, const std::optional<game::ExtraPlayer>& opponent,
                                   BattleCategory category) {
  UserId = userId;
  // Without an opponent, the one from an earlier call stays.
  if (opponent) {
    ExtraPlayer = opponent;
    // For displays alone: the card in the opponent's deck keeps its uqid and is known by it.
    if (const BattleCardPtr card = ExtraCard()) card->Override_UqId("opponent_display_card", nullptr);
  }
  IsPvE = false;
  Waves = WavesWithExtra = 1;
  Category = category;
  // An UNKNOWN category keeps the stage name that is already there.
  if (category != BattleCategory::UNKNOWN) StageName = BattleDefinition::GetName(category);
}

void BattleEnvironment::SetBattleBGM(std::string battleBgm, std::string winBgm, std::string loseBgm,
                                     std::string stageSelectClick) {
  BattleBgm = std::move(battleBgm);
  WinBgm = std::move(winBgm);
  LoseBgm = std::move(loseBgm);
  StageSelectClickSE = std::move(stageSelectClick);
}

void BattleEnvironment::SetStageOptions(bool haveChanceFirstPlayReward, bool isRetryEnable, int canClearCount,
                                        std::string demoAssetId) {
  HaveChanceFirstPlayReward = haveChanceFirstPlayReward;
  IsRetryEnable = isRetryEnable;
  ClearRestruction = canClearCount;
  DemoAssetId = std::move(demoAssetId);
}

void BattleEnvironment::RegisterBoardInfo() {
  RegisterBoardInfo("hell2", "1");
}

void BattleEnvironment::RegisterBoardInfo(std::string_view stageAssetID, std::string_view boardID) {
  // Replaces the whole list with one environment, so only wave 1 can be looked up afterwards.
  environmentsAll_ = {EnvironmentOf(stageAssetID, boardID)};
  // Unlike GetMapType, this never yields UNKNOWN: whatever is not heaven counts as hell.
  AreaEnv = EnvOf(stageAssetID) == Env::HEAVEN ? Env::HEAVEN : Env::HELL;
}

void BattleEnvironment::RegisterBoardInfo(
    const JsonNode& enemyDecks, const std::function<void(int waveId, const JsonNode& enemyDeck)>& tutorialPanels) {
  environmentsAll_.clear();
  for (const JsonNode& deck : enemyDecks.Items()) {
    // Called before the wave is added, so the size plus one is its id: the first deck is wave 1.
    if (tutorialPanels) tutorialPanels(static_cast<int>(environmentsAll_.size()) + 1, deck);
    environmentsAll_.push_back(
        EnvironmentOf(deck["map_type_id"].Value(), deck["board_type_id"].Value(), deck["extra"]["battle_bgm"].Value()));
  }
}

void BattleEnvironment::RegisterExtraInfo(const JsonNode& extraInfo) {
  IsExtremeBattle = JsonNodeUtils::ToValue(extraInfo["extreme"], false);
  // The old indexes are dropped only when new ones are given.
  if (const JsonNode& indexes = extraInfo["bossImgIndex"]; indexes != nullptr) {
    specBossIndex_.clear();
    for (const JsonNode& index : indexes.Items()) specBossIndex_.push_back(Whole(index));
  }
  TakeText(ExtraBattle.SE, extraInfo["extra_battle_enter_jingle"]);
  if (extraInfo.Has("pve_ai")) aiVersion_ = Whole(extraInfo["pve_ai"]);
  for (BattleEnvVO& wave : environmentsAll_) {
    // A wave's own music wins; the battle-wide one fills in where it is empty. This works only on
    // waves already registered, and registering boards again would discard it.
    if (wave.BattleBGM.empty()) TakeText(wave.BattleBGM, extraInfo["battle_bgm"]);
  }
  TakeText(BeforeMovieURL, extraInfo["before_movie_asset_url"]);
  TakeText(AfterMovieURL, extraInfo["after_movie_asset_url"]);
  TakeText(BeforePictureURL, extraInfo["before_png_asset"]);
  TakeText(BeforeSeURL, extraInfo["before_se"]);
  TakeText(AfterPictureURL, extraInfo["after_png_asset"]);
  TakeText(AfterSeURL, extraInfo["after_se"]);
}

void BattleEnvironment::SetExtraBattle(const ExtraBattleNotification& extraBattle) {
  // Once set, the flag stays set, even if a later notification has no extra battle.
  IsProgressExtraBattle |= extraBattle.HasExtraBattle();
  // Read before ExtraBattle is overwritten. The jingle already stored, for example by
  // RegisterExtraInfo, is kept and the argument's own is not used; the standard one only fills an
  // empty field.
  const std::string jingle = ExtraBattle.SE.empty() ? std::string(STANDARD_JINGLE) : ExtraBattle.SE;
  ExtraBattle = {extraBattle.BannerURL, extraBattle.HTMLText, jingle};
}

// --- into requests

void BattleEnvironment::Inject_BattleStartAPI_In(JsonNode& json) const {
  json.Set("stage_id", StageID);
  if (ExtraPlayer && !ExtraPlayer->Token.empty()) json.Set("helper_token", ExtraPlayer->Token);
  if (!TowerSeason.empty()) json.Set("tower_season", TowerSeason);
  // Leaves early without bonuses, so a new key that does not depend on them belongs above this
  // line.
  if (BonusIds.empty()) return;
  JsonNode bonus = JsonNode::Array();
  // The ids go out as text: 12 becomes "12".
  for (int id : BonusIds) bonus.Add(NumberText(id));
  json.Set("bonus", bonus);
}

void BattleEnvironment::Inject_EnemyDeckAPI_In(JsonNode& json) const {
  // Here a missing stage id is an error, whereas the battle start request sends it as it is.
  if (StageID.empty()) throw std::logic_error("invalid stageId");
  json.Set("stage_id", StageID);
  if (!TowerSeason.empty()) json.Set("tower_season", TowerSeason);
}

// --- questions

bool BattleEnvironment::IsEvent() const {
  switch (Category) {
    case BattleCategory::UNKNOWN:
    case BattleCategory::QUEST:
    case BattleCategory::CLASS_MATCH:
    case BattleCategory::PRACTICE:
    case BattleCategory::GLORY_MODE:
      return false;
    // A new category counts as an event until it is listed above.
    default:  // also one that only the server knows
      return true;
  }
}

const BattleEnvVO& BattleEnvironment::GetEnvByWaveId(int waveId) const {
  // For three waves, ids 1 to 3 pass and read places 0 to 2; 0 and 4 throw.
  if (waveId < 1 || waveId > static_cast<int>(environmentsAll_.size())) {
    throw std::out_of_range(Format("waveId <<{0}>> has no env", {NumberText(waveId)}));
  }
  return environmentsAll_[waveId - 1];
}

Env BattleEnvironment::GetMapType(int waveId) const {
  try {
    return EnvOf(GetEnvByWaveId(waveId).StageAssetId);
  } catch (const std::out_of_range& error) {
    // A wave without an environment is logged and answered with UNKNOWN, so callers need not catch
    // anything.
    CrashReportHelper::LogException(error);
    return Env::UNKNOWN;
  }
}

std::string BattleEnvironment::GetSpecificBGM(int waveId) const {
  try {
    // Empty also when the wave exists but has no music of its own, and that case is not logged.
    return GetEnvByWaveId(waveId).BattleBGM;
  } catch (const std::out_of_range& error) {
    CrashReportHelper::LogException(error);
    return "";
  }
}

std::string BattleEnvironment::StageNameText(int waveId) const {
  // Nothing separates name and number, and a space ends the text: a stage "Gate " on wave 2 of 3
  // gives "Gate 2/3 ".
  return Format("{0}{1}/{2} ", {StageName, NumberText(waveId), NumberText(Waves)});
}

int BattleEnvironment::GetBossImageIndex(int waveId) const {
  // Falls back to 0 without logging: with indexes 4 and 7, wave 2 gives 7 and wave 3 gives 0.
  return waveId < 1 || waveId > static_cast<int>(specBossIndex_.size()) ? 0 : specBossIndex_[waveId - 1];
}

std::string RandomStageAssetId() {
  // Builds ids such as "hvn3", whose first part EnvOf recognizes.
  return (MathUtils::RandomNumber(0, 1) ? "hvn" : "hell") + NumberText(MathUtils::RandomNumber(1, 6));
}

// --- snapshots

void BattleEnvVO::Describe(Members& m) {
  m("StageAssetId", StageAssetId)("BoardId", BoardId)("BattleBGM", BattleBGM);
}

void ExtraPlayer::Describe(Members& m) {
  m("Token", Token)("Name", Name)("ID", ID)("WonCount", WonCount)("Rank", Rank)("ExtraCard", ExtraCard);
  m("IsFriend", IsFriend);
}

void ExtraBattleNotification::Describe(Members& m) {
  m("BannerURL", BannerURL)("HTMLText", HTMLText)("SE", SE);
}

void BattleEnvironment::Describe(Members& m) {
  // Some keys differ from the members they stand for, such as "StampProxy" for Stamps, so search a
  // snapshot by key and not by member name.
  m("_bonusList", BonusIds)("_environmentsAll", environmentsAll_)("_towerSeason", TowerSeason);
  m("_pvE_AI_Version", aiVersion_)("_specBossIndex", specBossIndex_)("IsPvE", IsPvE)("UserId", UserId);
  m("Category", Category)("AreaNo", AreaNo)("AreaID", AreaID)("AreaName", AreaName)("AreaEnv", AreaEnv);
  m("StageBossTribe", StageBossTribe)("StageID", StageID)("StageName", StageName)("Waves", Waves);
  m("TrialDeckId", TrialDeckId)("IsExtremeBattle", IsExtremeBattle)("ExtraPlayer", ExtraPlayer);
  m("BattleBgm", BattleBgm)("WinBgm", WinBgm)("LoseBgm", LoseBgm)("StageSelectClickSE", StageSelectClickSE);
  m("BeforeMovieURL", BeforeMovieURL)("AfterMovieURL", AfterMovieURL)("BeforePictureURL", BeforePictureURL);
  m("AfterPictureURL", AfterPictureURL)("BeforeSeURL", BeforeSeURL)("AfterSeURL", AfterSeURL);
  m("IsProgressExtraBattle", IsProgressExtraBattle)("ExtraBattle", ExtraBattle)("WavesWithExtra", WavesWithExtra);
  m("StampProxy", Stamps)("BossSerif", BossSerif)("WorldID", WorldID);
  m("HaveChanceFirstPlayReward", HaveChanceFirstPlayReward)("IsRetryEnable", IsRetryEnable);
  m("ClearRestruction", ClearRestruction)("DemoAssetId", DemoAssetId);
}

}  // namespace game
