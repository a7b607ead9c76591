// Where and under which conditions a battle is fought. What prepares the battle fills this, and everything in the
// battle reads it.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/battle/setup/boss_serif.h"
#include "game/definitions/battles/battle_category.h"
#include "game/definitions/battles/sides.h"

namespace game {

// The worlds of areas and stages.
NAMED_ENUM(Env, UNKNOWN = 0, HEAVEN = 1, HELL = 2, TITAN = 3, EVENT = 4);

// Of one wave.
struct BattleEnvVO {
  std::string StageAssetId;  // the scenery; "hvn" in it stands for heaven, "hell" for hell
  std::string BoardId;
  std::string BattleBGM;  // empty: the wave has no music of its own

  void Describe(Members& m);
};

// The player who lends the helper card, or the opponent of an online battle.
struct ExtraPlayer {
  std::string Token{};  // of a helper, for the request that starts the battle
  std::string Name{};
  std::uint64_t ID = 0;
  int WonCount = 0;
  int Rank = 0;
  BattleCardPtr ExtraCard{};  // the helper, or the opponent's leader
  bool IsFriend = false;

  void Describe(Members& m);
};

// An extra battle that the player may fight after the last wave.
struct ExtraBattleNotification {
  std::string BannerURL;
  std::string HTMLText;
  std::string SE;  // the jingle

  bool HasExtraBattle() const { return !HTMLText.empty(); }

  static ExtraBattleNotification Create(const JsonNode& json);

  void Describe(Members& m);
};

// The stage of a battle against the computer. A music or sound that is empty is not named.
struct BattleStage {
  std::uint64_t UserId = 0;
  std::optional<game::ExtraPlayer> ExtraPlayer{};
  int AreaNo = 0;
  std::string AreaID{};
  Env AreaEnv = Env::UNKNOWN;
  Tribe StageBossTribe = Tribe::UNKNOWN;
  std::string AreaName{};
  std::string StageID{};
  std::string StageName{};
  int Waves = 0;           // an extra battle that has begun counts
  int WavesWithExtra = 0;  // counts it from the start
  std::vector<int> BonusIds{};
  std::string BattleBgm{};
  std::string WinBgm{};
  std::string LoseBgm{};
  std::string StageSelectClickSE{};
  std::string TowerSeason{};
  std::string WorldID{};
  BattleCategory Category = BattleCategory::UNKNOWN;
  std::string TrialDeckId{};
};

class BattleEnvironment : public BattleStage {
 public:
  bool IsPvE = false;
  bool IsExtremeBattle = false;
  std::string BeforeMovieURL;
  std::string AfterMovieURL;
  std::string BeforePictureURL;
  std::string AfterPictureURL;
  std::string BeforeSeURL;
  std::string AfterSeURL;
  bool IsProgressExtraBattle = false;  // one was announced
  ExtraBattleNotification ExtraBattle;
  game::BossSerif BossSerif;
  bool HaveChanceFirstPlayReward = false;
  bool IsRetryEnable = false;
  int ClearRestruction = 0;  // how often the stage can still be cleared
  std::string DemoAssetId;

  // What SetAvailableStamp was given: {"owner": sets, "opponent": sets}, and whether it is this player's own.
  std::vector<std::pair<JsonNode, bool>> Stamps;

  // --- filling it
  void Initialize(BattleStage stage);  // against the computer
  void Initialize(std::uint64_t userId, const std::optional<game::ExtraPlayer>& opponent, BattleCategory category);
  void SetBattleBGM(std::string battleBgm, std::string winBgm, std::string loseBgm, std::string stageSelectClick);
  void SetStageOptions(bool haveChanceFirstPlayReward, bool isRetryEnable, int canClearCount, std::string demoAssetId);
  void SetCategory(BattleCategory category) { Category = category; }

  // The stage and board of each wave: of the first battle of all, of one wave, or as the server's enemy decks say.
  // `tutorialPanels` also gets to see each enemy deck.
  void RegisterBoardInfo();
  void RegisterBoardInfo(std::string_view stageAssetID, std::string_view boardID);
  void RegisterBoardInfo(const JsonNode& enemyDecks,
                         const std::function<void(int waveId, const JsonNode& enemyDeck)>& tutorialPanels = {});
  void RegisterExtraInfo(const JsonNode& extraInfo);  // after the board info: it also gives waves their music
  void RegisterBossSerif(const JsonNode& before, const JsonNode& after, const JsonNode& extra_after) {
    BossSerif.Initialize(before, after, extra_after);
  }
  void SetExtraBattle(const ExtraBattleNotification& extraBattle);
  void StartExtraBattle() { Waves = WavesWithExtra; }
  void InitializeStampProxy() { Stamps.clear(); }
  void SetAvailableStamp(const JsonNode& json, bool owner) { Stamps.emplace_back(json, owner); }

  // --- into requests
  void Inject_BattleStartAPI_In(JsonNode& json) const;
  void Inject_EnemyDeckAPI_In(JsonNode& json) const;  // throws without a stage id

  // --- questions
  bool IsPvP() const { return !IsPvE; }
  bool IsEvent() const;
  bool IsTowerEvent() const { return Category == BattleCategory::TOWER; }
  bool HasCustomOrder() const { return aiVersion_ == 2; }  // the computer keeps to its cards' own order
  bool HasExtraPlayer() const { return ExtraPlayer.has_value(); }
  std::uint64_t ExtraPlayerID() const { return ExtraPlayer ? ExtraPlayer->ID : 0; }
  BattleCardPtr ExtraCard() const { return ExtraPlayer ? ExtraPlayer->ExtraCard : nullptr; }
  const BattleEnvVO& GetEnvByWaveId(int waveId) const;  // throws for an unknown wave
  Env GetMapType(int waveId) const;                     // these two report one, and go on without
  std::string GetSpecificBGM(int waveId) const;
  bool IsLastWave(int waveId) const { return waveId == Waves; }
  std::string StageNameText(int waveId) const;
  int GetBossImageIndex(int waveId) const;

  void Describe(Members& m);

 private:
  std::vector<BattleEnvVO> environmentsAll_;  // of the waves, the first one first
  std::vector<int> specBossIndex_;            // pictures of the waves' bosses
  int aiVersion_ = 1;
};

// A scenery by chance, for an online battle whose area names none. The other player is told.
std::string RandomStageAssetId();

}  // namespace game
