// Battles that are interrupted and resumed.
#include <gtest/gtest.h>

#include <future>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/run/workers.h"
#include "game/base/legacy_random.h"
#include "game/battle/board/battle.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/game_initiative.h"
#include "game/services/recovery/battle_snap_shoot.h"
#include "tests/support/battle_fixture.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

std::string LastTurn(BattleRecords& records) {
  return BattleRecords::ToJson(*records.LastTurn(), records.IsPvP());
}

class Recovery : public testing::Test {
 protected:
  Recovery() { ClearCrashReports(); }

  // As a program that has just started reads it.
  std::unique_ptr<BattleSnapShoot> Read(std::string_view text) {
    GameMaster::Services services{};
    services.Constant = battle_.Game.services().Constant;
    services.Records = std::make_shared<BattleRecords>("15.2.0", clock_);
    return BattleSnapShoot::DeserializeSnapshoot(text, surroundings_, services);
  }

  std::shared_ptr<GameMaster> Borrow(GameMaster& battle) { return {std::shared_ptr<void>(), &battle}; }

  std::string Write(BattleSnapShoot& snapshot, std::shared_ptr<GameMaster> battle) {
    snapshot.RecordSnapshoot(State::PLAYERS_TURN, std::move(battle), RecoveryState::NORMAL_RECOVERING, true);
    return files_.Load(snapshot.GameMode).value_or("");
  }

  TemporaryDirectory directory_;
  Workers workers_{0};
  SnapshotFiles files_{directory_.Path(), 7, workers_};
  BattleContext context_;
  GameMode mode_ = GameMode::QUEST;
  bool isByTheBook_ = false;
  BattleSnapShoot::Surroundings surroundings_{context_, files_, [this] { return mode_; },
                                              [this] { return isByTheBook_; }};
  ManualClock clock_;
  TestBattle battle_;
};

TEST_F(Recovery, ABattleInterruptedAtEveryTurnGoesOnAsIfNothingHadHappened) {
  constexpr std::string_view Names[] = {"player", "enemy", "fighters", "tricksters", "keepers", "seasons", "stars"};
  int turns = 0;
  for (int seed = 0; seed < 28; ++seed) {
    const TestBattle::SampleDecks decks{seed, Names[seed % 7], Names[(seed + 1 + seed / 7) % 7]};
    TestBattle steady(decks), first(decks);
    const bool isPvP = seed % 2 == 0;
    for (TestBattle* battle : {&steady, &first}) {
      if (isPvP)
        battle->Game.OnPreparePvPBattle({.OpponentID = "2", .PlayerID = "1", .IsPvP = true});
      else
        battle->Game.OnPreparePvEBattle({});
    }
    std::shared_ptr<GameMaster> interrupted = Borrow(first.Game);
    LegacyRandom random(seed), sameRandom(seed);
    BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
    for (bool goesOn = true; goesOn; ++turns) {
      const std::unique_ptr<BattleSnapShoot> resumed = Read(Write(snapshot, interrupted));
      ASSERT_TRUE(resumed) << CrashReports().front().message;
      interrupted = resumed->GameMaster;
      goesOn = steady.PlayRandomTurn(random);
      ASSERT_EQ(goesOn, PlayRandomTurn(*interrupted, sameRandom));
      ASSERT_EQ(steady.Player().CurrentHP, interrupted->PlayersDeck->CurrentHP);
      ASSERT_EQ(steady.Opponent().CurrentHP, interrupted->OpponentsDeck->CurrentHP);
      ASSERT_EQ(LastTurn(*steady.Records), LastTurn(*interrupted->services().Records))
          << "seed " << seed << ", turn " << steady.Game.TurnCount;
    }
    ASSERT_EQ(steady.Records->ToJson(), interrupted->services().Records->ToJson()) << "seed " << seed;
    ASSERT_EQ(steady.Game.Battle->Result, interrupted->Battle->Result);
  }
  EXPECT_GT(turns, 28 * 10);
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

TEST_F(Recovery, KeepsWhatSurroundsTheBattle) {
  context_.DeckRegistry.PlayersDecks = {battle_.Game.PlayersDeck};
  context_.MasterUqidRegistry.RegisterUqIdMap("master", "p01");
  context_.BattleEnvironment.StageID = "stage";
  context_.RewardRegistry.UnlockContents = {"shop"};
  context_.AllBattleKPIs.AddBattleKPI(1, 1, battle_.Game.BattleKPI, battle_.Board());
  BattleSnapShoot snapshot(GameMode::PVP, surroundings_);
  const DateTime start(2026, 1, 2, 3, 4, 5, DateTime::Kind::Utc);
  snapshot.RecordSnapshoot(State::START_QUEST, Borrow(battle_.Game), RecoveryState::NORMAL_RECOVERING, false, start);
  EXPECT_TRUE(FileExists(directory_ / "7/pvphistory"));

  const auto read = Read(Write(snapshot, nullptr));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->AppVersion, "15.2.0");
  EXPECT_EQ(read->GameMode, GameMode::PVP);
  EXPECT_EQ(read->StartAt, State::START_QUEST);
  EXPECT_EQ(read->BattleStartTime, start);
  EXPECT_EQ(read->Decks.PlayersDecks.at(0), read->GameMaster->PlayersDeck);
  EXPECT_EQ(read->MasterUqid.CanvertToMasterUqid("p01"), "master");
  EXPECT_EQ(read->BattleEnv.StageID, "stage");
  EXPECT_EQ(read->RewardRegistry.UnlockContents, std::vector<std::string>{"shop"});
  EXPECT_FALSE(read->AllBattleKPIs.IsEmpty());
  EXPECT_FALSE(read->IsRecovering());
}

TEST_F(Recovery, RefusesWhatIsNoSnapshot) {
  BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
  const std::string text = Write(snapshot, Borrow(battle_.Game));
  ASSERT_TRUE(Read(text));
  std::vector<std::string> refused = {"",
                                      "{}",
                                      "[]",
                                      "null",
                                      "\xff\xfe",
                                      R"({"GameMode":1,"RecoveryState":1})",
                                      R"({"GameMode":1,"GameMaster":{"$id":"2","$type":"GameMaster"}})"};
  for (std::size_t cut = 1; cut < text.size(); cut += text.size() / 50) refused.push_back(text.substr(0, cut));
  for (const std::string& bad : refused) {
    ClearCrashReports();
    EXPECT_FALSE(Read(bad)) << bad.substr(0, 100);
    EXPECT_EQ(CrashReports().size(), 1u);
  }
  EXPECT_EQ(files_.Load(GameMode::QUEST), text);
}

TEST_F(Recovery, AbandoningOneBattleLeavesTheOther) {
  BattleSnapShoot quest(GameMode::QUEST, surroundings_), online(GameMode::PVP, surroundings_);
  const std::string text = Write(quest, Borrow(battle_.Game));
  Write(online, Borrow(battle_.Game));
  online.AbandonRecovery();
  EXPECT_FALSE(files_.Exists(GameMode::PVP));
  EXPECT_EQ(files_.Load(GameMode::QUEST), text);

  quest.AbandonRecovery();
  const std::string abandoned = files_.Load(GameMode::QUEST).value();
  EXPECT_EQ(abandoned.find("RecoveryState"), std::string::npos);
  const auto read = Read(abandoned);
  ASSERT_TRUE(read);
  EXPECT_FALSE(read->GameMaster);
}

TEST_F(Recovery, OtherBattlesAreNotStored) {
  BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
  isByTheBook_ = true;
  EXPECT_EQ(Write(snapshot, Borrow(battle_.Game)), "");
  isByTheBook_ = false;
  mode_ = GameMode::PLAYBACK;
  EXPECT_TRUE(
      snapshot.RecordSnapshoot(State::END, Borrow(battle_.Game), RecoveryState::NORMAL_RECOVERING, true)->IsComp());
  EXPECT_FALSE(snapshot.AbandonRecovery());
  EXPECT_FALSE(files_.Exists(GameMode::QUEST));
}

TEST_F(Recovery, ALateWorkerReplacesNothingNewer) {
  std::promise<void> gate;
  std::shared_ptr<SerializeWorker> late, deleted;
  {
    Workers slow(1);
    SnapshotFiles files(directory_.Path(), 7, slow);
    slow.Run([&] { gate.get_future().wait(); });
    late = files.Write(GameMode::QUEST, "old", true);
    deleted = files.Write(GameMode::PVP, "old", true);
    files.Write(GameMode::QUEST, "new", false);
    files.Delete(GameMode::PVP);
    EXPECT_FALSE(late->IsComp());
    gate.set_value();
  }
  EXPECT_TRUE(late->IsComp() && deleted->IsComp());
  EXPECT_EQ(files_.Load(GameMode::QUEST), "new");
  EXPECT_FALSE(files_.Exists(GameMode::PVP));
}

TEST_F(Recovery, AFailedWriteLeavesTheBattleAlone) {
  WriteFile(directory_ / "7", "no directory");
  BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
  EXPECT_EQ(Write(snapshot, Borrow(battle_.Game)), "");
  EXPECT_FALSE(CrashReports().empty());
}

}  // namespace
}  // namespace game
