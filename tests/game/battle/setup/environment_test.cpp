/*
 * Tests the stage data of a battle and what is decided from it. Quest fills a BattleEnvironment
 * through Initialize and then the JSON form of RegisterBoardInfo; the tests change that object and
 * ask it again. The music and initiative tests hand such an environment on, so their expected
 * values rest on Quest's waves, area and first deck. BossSerif stands apart and reads its lines
 * straight from JSON. Waves count from 1.
 */
#include <gtest/gtest.h>

#include "engine/base/describe.h"
#include "engine/base/snapshot.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/battle_music.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Only the first deck names a board and its own music, so waves 2 and 3 show the defaults.
// "hvn1_hell" holds two worlds' names and must count as heaven.
const char* const ENEMY_DECKS = R"([{"map_type_id":"hvn1_hell","board_type_id":"7","extra":{"battle_bgm":"mus099"}},
                                   {"map_type_id":"hell2"},{"map_type_id":"titan"}])";

// world sets AreaEnv, and the decks' maps do not replace it: with Env::HELL the music changes
// although the first map is a heaven one.
BattleEnvironment Quest(int waves, Env world = Env::HEAVEN) {
  BattleEnvironment environment;
  environment.Initialize({.AreaEnv = world, .StageID = "s1", .StageName = "門", .Waves = waves, .WavesWithExtra = 4});
  environment.RegisterBoardInfo(JsonNode::Parse(ENEMY_DECKS));
  return environment;
}

TEST(BattleEnvironment, KnowsItsWaves) {
  BattleEnvironment environment = Quest(3);
  // The general music only fills gaps: wave 1 keeps mus099, wave 2 gets mus050, and wave 4, which
  // has no deck, gets an empty name.
  environment.RegisterExtraInfo(JsonNode::Parse(R"({"battle_bgm":"mus050","bossImgIndex":[3,5.9],"pve_ai":2.0})"));
  EXPECT_EQ(environment.GetSpecificBGM(1), "mus099");
  EXPECT_EQ(environment.GetSpecificBGM(2), "mus050");
  EXPECT_EQ(environment.GetSpecificBGM(4), "");
  EXPECT_EQ(environment.GetEnvByWaveId(1).BoardId, "7");
  EXPECT_EQ(environment.GetEnvByWaveId(2).BoardId, "0");
  EXPECT_THROW(environment.GetEnvByWaveId(0), std::out_of_range);
  EXPECT_EQ(environment.GetMapType(1), Env::HEAVEN);
  EXPECT_EQ(environment.GetMapType(2), Env::HELL);
  EXPECT_EQ(environment.GetMapType(3), Env::UNKNOWN);
  EXPECT_EQ(environment.GetMapType(4), Env::UNKNOWN);
  // 5.9 is cut to 5, not rounded. Wave 3 has no entry and falls back to 0.
  EXPECT_EQ(environment.GetBossImageIndex(2), 5);
  EXPECT_EQ(environment.GetBossImageIndex(3), 0);
  EXPECT_TRUE(environment.HasCustomOrder());
  EXPECT_EQ(environment.StageNameText(2), "門2/3 ");

  // A banner alone does not start the progress flag; the text is needed as well.
  environment.SetExtraBattle(ExtraBattleNotification::Create(JsonNode::Parse(R"({"banner_url":"b"})")));
  EXPECT_FALSE(environment.IsProgressExtraBattle);
  environment.SetExtraBattle(ExtraBattleNotification::Create(JsonNode::Parse(R"({"banner_url":"b","text":"t"})")));
  EXPECT_TRUE(environment.IsProgressExtraBattle);
  EXPECT_EQ(environment.ExtraBattle.SE, "sfx_me005_s");
  environment.StartExtraBattle();
  EXPECT_TRUE(environment.IsLastWave(4));

  environment.RegisterBoardInfo("hvn3", "");
  EXPECT_EQ(environment.AreaEnv, Env::HEAVEN);
  // The same map gives HELL here, whereas GetMapType answers UNKNOWN for it in wave 3.
  environment.RegisterBoardInfo("titan", "");
  EXPECT_EQ(environment.AreaEnv, Env::HELL);
}

TEST(BattleEnvironment, FillsRequests) {
  BattleEnvironment environment = Quest(1);
  // The environment is captured by reference, so the second call sees the fields set in between.
  const auto start = [&] {
    JsonNode json = JsonNode::Object();
    environment.Inject_BattleStartAPI_In(json);
    return json.Write();
  };
  EXPECT_EQ(start(), R"({"stage_id":"s1"})");
  environment.ExtraPlayer = {.Token = "t"};
  environment.TowerSeason = "9";
  // Numbers here, but strings in the request, in the given order.
  environment.BonusIds = {4, 2};
  EXPECT_EQ(start(), R"({"stage_id":"s1","helper_token":"t","tower_season":"9","bonus":["4","2"]})");
  environment.StageID.clear();
  JsonNode json = JsonNode::Object();
  EXPECT_THROW(environment.Inject_EnemyDeckAPI_In(json), std::logic_error);
}

TEST(BattleEnvironment, ShowsTheOpponentOnline) {
  BattleEnvironment environment = Quest(3);
  const auto leader = std::make_shared<BattleCard>();
  // This form turns the three-wave quest into a single-wave battle. It renames the very card that
  // leader points to, so the new UqId shows through leader.
  environment.Initialize(5, ExtraPlayer{.Name = "n", .ID = 8, .ExtraCard = leader}, BattleCategory::VIEWING);
  EXPECT_EQ(leader->UqId, "opponent_display_card");
  EXPECT_EQ(environment.StageName, "タヴェリンビューイング");
  EXPECT_TRUE(environment.IsEvent() && environment.IsPvP() && environment.IsLastWave(1));
  environment.SetCategory(BattleCategory::GLORY_MODE);
  EXPECT_FALSE(environment.IsEvent());
  environment.SetCategory(static_cast<BattleCategory>(15));
  EXPECT_TRUE(environment.IsEvent());

  BattleEnvironment restored;
  DescribedTypes types;
  // The environment holds the opponent's card, so the snapshot has to know the card types when
  // writing and when reading.
  AddCardTypes(types);
  environment.SetAvailableStamp(JsonNode::Parse(R"({"owner":[]})"), true);
  const std::string text = WriteSnapshot(environment, types);
  ReadSnapshot(text, restored, types);
  EXPECT_EQ(WriteSnapshot(restored, types), text);
  EXPECT_EQ(restored.ExtraCard()->UqId, "opponent_display_card");
}

TEST(BossSerif, SpeaksByTheResult) {
  BossSerif boss;
  // The result is the boss's own: "win" lines answer LOSE, while "lose" lines and those without a
  // result answer CLEAR. The match is exact, so "Win" fits neither and c is missing from both.
  const JsonNode after = JsonNode::Parse(R"([{"serif":"a"},{"serif":"b","result":"win","action":"nod"},
      {"serif":"c","result":"Win"},{"result":"win"},{"serif":"d","result":"lose","chara_tribe":2}])");
  boss.Initialize(JsonNode::Parse(R"([{"serif":"x"},{"serif":""}])"), after, {});
  // An empty list leaves the earlier lines alone, so x stays. The new e has no result and replaces
  // a and d for CLEAR.
  boss.Initialize({}, JsonNode::Parse(R"([{"serif":"e"}])"), after);
  const auto words = [](const SerifList& lines) {
    std::string all;
    for (const Serif& line : lines) all += line.Value;
    return all;
  };
  EXPECT_EQ(words(boss.GetSerifBefore()), "x");
  EXPECT_EQ(words(boss.GetSerifAfter(BattleResult::LOSE)), "b");  // stays: the second answer had none
  EXPECT_EQ(boss.GetSerifAfter(BattleResult::LOSE)[0].Action, BattleUIAction::NOD);
  EXPECT_EQ(words(boss.GetSerifAfter(BattleResult::CLEAR)), "e");
  EXPECT_EQ(words(boss.GetSerifAfter(BattleResult::GIVEUP)), "");
  EXPECT_EQ(words(boss.GetSerifExtraAfter(BattleResult::CLEAR)), "ad");
  EXPECT_EQ(words(boss.GetHowToBattleSerifAfter(BattleResult::WIN)), "e");
}

TEST(BattleBGM, FollowsTheStage) {
  const auto music = [](const BattleEnvironment& environment, GameMode mode = GameMode::QUEST) {
    std::string all;
    for (int wave = 1; wave <= environment.Waves; ++wave) {
      all += BattleBGM::MusicOf(wave, {mode, PvPReadyType::CM, ClassMatchId::BR_3}, environment) + " ";
    }
    return all;
  };
  // A deck's own music goes first, then the area's, with another piece for the last wave. In a
  // single-wave quest the deck's music still wins over the last-wave piece.
  EXPECT_EQ(music(Quest(3)), "mus099 mus003 mus004 ");
  EXPECT_EQ(music(Quest(3, Env::HELL)), "mus099 mus006 mus007 ");
  EXPECT_EQ(music(Quest(1)), "mus099 ");
  // HOW_TO_BATTLE and PVP pass over the deck's mus099.
  EXPECT_EQ(music(Quest(2), GameMode::HOW_TO_BATTLE), "mus002 mus004 ");
  EXPECT_EQ(music(Quest(1), GameMode::PVP), "mus022 ");

  BattleEnvironment event = Quest(3, Env::EVENT);
  EXPECT_EQ(BattleBGM::Get(2, event), "mus010");
  EXPECT_EQ(BattleBGM::Get(3, event), "mus007");
  event.AreaName = "大決戦";
  event.StageName = "上級";
  EXPECT_EQ(BattleBGM::Get(3, event), "mus008");
  // Goes before the area and stage names, which are still set.
  event.IsExtremeBattle = true;
  EXPECT_EQ(BattleBGM::Get(3, event), "mus021");
}

TEST(BattleBGM, EndsWhenTheMusicHasFaded) {
  // Writes every command into one log, so the expected text also fixes the order: the old music
  // stops before the jingle starts.
  struct Audio : IBattleAudio {
    std::string log;
    // Falls by one for each step taken, so the fade is over after two.
    int fading = 2;
    void PlayBGM(std::string_view event) override { log.append("music ").append(event); }
    void StopBGM() override { log += "stop "; }
    bool IsBGMFading() const override { return fading > 0; }
    void PlayAudioEvent(std::string_view event) override { log.append("event ").append(event); }
  };
  const auto end = [](BattleResult result, GameMode mode) {
    Audio audio;
    const BattleEnvironment environment = Quest(1);
    // Declared after audio and environment, steps is destroyed before the objects it was given.
    const Steps steps = BattleBGM::PlayEndingSound(result, mode, environment, audio);
    while (steps->MoveNext()) --audio.fading;
    return audio.log;
  };
  EXPECT_EQ(end(BattleResult::CLEAR, GameMode::QUEST), "stop music jingle002");
  EXPECT_EQ(end(BattleResult::WIN, GameMode::PVP), "stop music jingle002");
  EXPECT_EQ(end(BattleResult::BYE_OPPONENT, GameMode::PVP), "stop event jingle003");
}

TEST(GameInitiative, FollowsTheMode) {
  BattleEnvironment environment = Quest(3);
  const auto first = [&](GameMode mode) { return StandardGameInitiative(mode, environment).DecideAttackFirst(); };
  EXPECT_TRUE(first(GameMode::QUEST));
  EXPECT_TRUE(first(GameMode::HOW_TO_BATTLE));
  EXPECT_FALSE(first(GameMode::FIRST_PLAY));
  EXPECT_THROW(first(GameMode::PLAYBACK), std::logic_error);
  // In a quest the area decides: true in heaven, false on this hell map.
  environment.RegisterBoardInfo("hell1", "1");
  EXPECT_FALSE(first(GameMode::QUEST));
  environment.RegisterBoardInfo("titan", "1");
  EXPECT_THROW(first(GameMode::HOW_TO_BATTLE), std::runtime_error);

  AdvancedGameAIInitiative coin;
  // Either answer is possible, so only its repetition can be checked.
  const bool thrown = coin.DecideAttackFirst();
  for (int i = 0; i < 20; ++i) EXPECT_EQ(coin.DecideAttackFirst(), thrown);

  // Reads the environment anew on each call: an extra player added later raises 16 to 17, for true
  // only, and Initialize without one brings back 16.
  const StandardBattleConstant constant(environment);
  EXPECT_EQ(constant.DECK_CAPACITY(true), 16);
  environment.ExtraPlayer.emplace();
  EXPECT_EQ(constant.DECK_CAPACITY(true), 17);
  EXPECT_EQ(constant.DECK_CAPACITY(false), 16);
  environment.Initialize(1, {}, BattleCategory::CUP);
  EXPECT_EQ(constant.DECK_CAPACITY(true), 16);
}

}  // namespace
}  // namespace game
