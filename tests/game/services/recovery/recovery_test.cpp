// Battles that are interrupted and resumed.
#include <gtest/gtest.h>

#include <future>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/run/workers.h"
#include "game/base/numbers/legacy_random.h"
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
    // Only Constant comes from the fixture's battle. The records start out new, so the turns they
    // hold after reading have come out of the text.
    GameMaster::Services services{};
    services.Constant = battle_.Game.services().Constant;
    services.Records = std::make_shared<BattleRecords>("15.2.0", clock_);
    return BattleSnapShoot::DeserializeSnapshoot(text, surroundings_, services);
  }

  // An aliasing pointer with no owner behind it: it is not null, yet it deletes nothing, so the
  // battle must outlive every copy.
  std::shared_ptr<GameMaster> Borrow(GameMaster& battle) { return {std::shared_ptr<void>(), &battle}; }

  std::string Write(BattleSnapShoot& snapshot, std::shared_ptr<GameMaster> battle) {
    // Returns what is on disk right after saving, or an empty string if there is no file, which
    // tests take as the sign of a battle that was not kept.
    snapshot.RecordSnapshoot(State::PLAYERS_TURN, std::move(battle), RecoveryState::NORMAL_RECOVERING, true);
    return files_.Load(snapshot.GameMode).value_or("");
  }

  // The order of these members matters: files_ is built from directory_ and workers_, and
  // surroundings_ from context_ and files_.
  TemporaryDirectory directory_;
  Workers workers_{0};
  SnapshotFiles files_{directory_.Path(), 7, workers_};
  BattleContext context_;
  GameMode mode_ = GameMode::QUEST;
  bool isByTheBook_ = false;
  // mode_ and isByTheBook_ are read through callbacks at the time of use, so a test can change
  // them under a snapshot that exists.
  BattleSnapShoot::Surroundings surroundings_{context_, files_, [this] { return mode_; },
                                              [this] { return isByTheBook_; }};
  ManualClock clock_;
  TestBattle battle_;
};

// Plays one battle straight through and its twin through a save and a read before each turn. Both
// draw from generators with the same seed, so the resumed battle has to draw exactly as the steady
// one does to stay level with it.
TEST_F(Recovery, ABattleInterruptedAtEveryTurnGoesOnAsIfNothingHadHappened) {
  constexpr std::string_view Names[] = {"player", "enemy", "fighters", "tricksters", "keepers", "seasons", "stars"};
  int turns = 0;
  for (int seed = 0; seed < 28; ++seed) {
    // The second deck lies 1 + seed / 7 places after the first. Seed 8 pairs Names[1], enemy, with
    // Names[(8 + 1 + 1) % 7] = Names[3], tricksters. The shift runs from 1 to 4, so no deck meets
    // itself and the 28 ordered pairings all differ.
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
      // The turn that ends the battle is still compared, as goesOn is only tested at the top of
      // the loop.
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
  // Guards against battles that stop almost at once and prove little: the 28 of them must last
  // more than 280 turns together.
  EXPECT_GT(turns, 28 * 10);
  // gtest evaluates the message only on failure, so front() is not called on an empty list.
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

TEST_F(Recovery, KeepsWhatSurroundsTheBattle) {
  context_.DeckRegistry.PlayersDecks = {battle_.Game.PlayersDeck};
  context_.MasterUqidRegistry.RegisterUqIdMap("master", "p01");
  context_.BattleEnvironment.StageID = "stage";
  context_.RewardRegistry.UnlockContents = {"shop"};
  context_.AllBattleKPIs.AddBattleKPI(1, 1, battle_.Game.BattleKPI, battle_.Board());
  context_.GameBoardRegistry.PvEGameBoards = {R"({"id":"7"})"};
  context_.AdvancedGameAI.AIInfos[2].composedID = "rival";
  context_.AdviceQuery = "words";
  BattleSnapShoot snapshot(GameMode::PVP, surroundings_);
  snapshot.Initiative = AdvancedGameAIInitiative(true);
  const DateTime start(2026, 1, 2, 3, 4, 5, DateTime::Kind::Utc);
  snapshot.RecordSnapshoot(State::START_QUEST, Borrow(battle_.Game), RecoveryState::NORMAL_RECOVERING, false, start);
  EXPECT_TRUE(FileExists(directory_ / "7/pvphistory"));

  // With no battle given, the snapshot keeps what the call above recorded: StartAt is expected to
  // be START_QUEST, not the PLAYERS_TURN that Write passes.
  const auto read = Read(Write(snapshot, nullptr));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->AppVersion, "15.2.0");
  EXPECT_EQ(read->GameMode, GameMode::PVP);
  EXPECT_EQ(read->StartAt, State::START_QUEST);
  EXPECT_EQ(read->BattleStartTime, start);
  // The same object, not an equal one: what the registry and the battle share must still be shared
  // after reading.
  EXPECT_EQ(read->Decks.PlayersDecks.at(0), read->GameMaster->PlayersDeck);
  EXPECT_EQ(read->MasterUqid.CanvertToMasterUqid("p01"), "master");
  EXPECT_EQ(read->BattleEnv.StageID, "stage");
  EXPECT_EQ(read->RewardRegistry.UnlockContents, std::vector<std::string>{"shop"});
  EXPECT_FALSE(read->AllBattleKPIs.IsEmpty());
  EXPECT_FALSE(read->IsRecovering());
  // An even chance would pass twenty times about once in a million (2^20 = 1,048,576), so this
  // shows a fixed choice.
  for (int i = 0; i < 20; ++i) EXPECT_TRUE(AdvancedGameAIInitiative(read->Initiative).DecideAttackFirst());

  BattleContext restored;
  read->Restore(restored);
  EXPECT_EQ(restored.GameBoardRegistry.Definition("7")["id"].Value(), "7");
  EXPECT_TRUE(restored.AdvancedGameAI.IsAdvancedAIMode(2));
  EXPECT_EQ(restored.AdviceQuery, "words");
  EXPECT_EQ(restored.DeckRegistry.PlayersDecks.size(), 1u);
}

TEST_F(Recovery, AnOnlineBattleKeepsItsRecordOnlyForTheServiceThatScoresMoves) {
  battle_.Game.OnPreparePvPBattle({.OpponentID = "2", .PlayerID = "1", .IsPvP = true});
  BattleSnapShoot snapshot(GameMode::PVP, surroundings_);
  EXPECT_FALSE(Read(Write(snapshot, Borrow(battle_.Game)))->GameMaster->services().Records->Start());
  // context_ is looked at on each save, so naming an AI here is enough to make the second text
  // carry the record.
  context_.AdvancedGameAI.AIInfos[1].composedID = "rival";
  EXPECT_TRUE(Read(Write(snapshot, Borrow(battle_.Game)))->GameMaster->services().Records->Start());
}

TEST_F(Recovery, AQuestWaitsForAWeekLessHalfAnHour) {
  const auto at = [](int day, int hour, int minute, int second) {
    return DateTime(2026, 1, day, hour, minute, second, DateTime::Kind::Utc);
  };
  BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
  const auto asks = [&](RecoveryState state, std::optional<DateTime> start, DateTime now) {
    snapshot.RecordSnapshoot(State::END, Borrow(battle_.Game), state, false, start);
    return BattleSnapShoot::AsksForRecovery(files_.Load(GameMode::QUEST).value(), now);
  };
  using enum RecoveryState;
  const DateTime start = at(1, 12, 0, 0);
  EXPECT_FALSE(asks(NORMAL_RECOVERING, std::nullopt, start));  // the server has not opened it
  // A week after January 1, 12:00 is January 8, 12:00; half an hour less gives 11:30:00, which
  // itself is too late.
  EXPECT_TRUE(asks(NORMAL_RECOVERING, start, at(8, 11, 29, 59)));
  EXPECT_FALSE(asks(NORMAL_RECOVERING, start, at(8, 11, 30, 0)));
  EXPECT_TRUE(asks(RETRY_RECOVERING, start, start));
  EXPECT_TRUE(asks(NEXT_BATTLE_RECOVERING, start, start));
  EXPECT_FALSE(asks(NO_NEED_RECOVERY, start, start));
  EXPECT_FALSE(asks(NOUSE_HISTORY, start, start));
}

// A flipped bit, another digit, or a stretch that is lost, doubled or zeroed.
std::string Damaged(std::string text, LegacyRandom& random) {
  const std::size_t at = random.Next(static_cast<int>(text.size()));
  const std::size_t length = std::min<std::size_t>(1 + random.Next(200), text.size() - at);
  switch (random.Next(5)) {
    case 0:
      text[at] = static_cast<char>(text[at] ^ 1 << random.Next(8));
      return text;
    case 1:
      // Looks for the next digit from at on. If none follows, npos is cut down to the last
      // character, whatever that is. The digit drawn may be the old one and leave the text as it
      // was.
      text[std::min(text.find_first_of("0123456789", at), text.size() - 1)] = static_cast<char>('0' + random.Next(10));
      return text;
    case 2:
      return text.erase(at, length);
    case 3:
      return text.insert(at, text.substr(at, length));
    default:
      return text.replace(at, length, length, '\0');
  }
}

// DAMAGED_SNAPSHOTS says how many.
TEST_F(Recovery, ADamagedSnapshotIsRefusedOrPlayedToTheEnd) {
  const char* wanted = std::getenv("DAMAGED_SNAPSHOTS");
  const int count = wanted ? std::atoi(wanted) : 300;
  TestBattle battle(TestBattle::SampleDecks{5, "tricksters", "keepers"});
  battle.Game.OnPreparePvEBattle({});
  BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
  LegacyRandom random(1);
  std::vector<std::string> texts;
  // Starts with a battle not yet played and stops at 12 texts or at its end, whichever comes
  // first. The size is tested first, so no turn is played after the twelfth.
  do {
    texts.push_back(Write(snapshot, Borrow(battle.Game)));
  } while (texts.size() < 12 && battle.PlayRandomTurn(random));

  for (int i = 0; i < count; ++i) {
    ClearCrashReports();
    const std::string& sound = texts[i % texts.size()];
    const std::string text = Damaged(sound, random);
    const auto resumed = Read(text);
    // Damage that happens to change nothing must be read; any other must be refused.
    ASSERT_EQ(resumed != nullptr, text == sound) << "damage " << i;
    while (resumed && PlayRandomTurn(*resumed->GameMaster, random)) continue;
    ASSERT_EQ(CrashReports().size(), resumed ? 0u : 1u) << "damage " << i;
  }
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
  // The step needs a text of at least 50 characters, or it would be 0 and the loop would not move.
  // cut stays below the full length, so the sound text is not among the refused.
  for (std::size_t cut = 1; cut < text.size(); cut += text.size() / 50) refused.push_back(text.substr(0, cut));
  for (const std::string& bad : refused) {
    ClearCrashReports();
    EXPECT_FALSE(Read(bad)) << bad.substr(0, 100);
    EXPECT_EQ(CrashReports().size(), 1u);
  }
  EXPECT_EQ(files_.Load(GameMode::QUEST), text);
}

// The online battle's file goes altogether, while the quest's stays as a readable snapshot without
// a battle or a recovery state.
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

// The one thread is held at the gate, so both old writes wait in line while a newer write and a
// deletion overtake them. Once released, they must leave that newer state alone.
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
    // Must come before the block ends: the checks below expect slow to have worked off its queue
    // by then, and its thread waits for the gate.
    gate.set_value();
  }
  EXPECT_TRUE(late->IsComp() && deleted->IsComp());
  EXPECT_EQ(files_.Load(GameMode::QUEST), "new");
  EXPECT_FALSE(files_.Exists(GameMode::PVP));
}

TEST_F(Recovery, AFailedWriteLeavesTheBattleAlone) {
  // A plain file stands where the folder for number 7 would be, so saving has to fail.
  WriteFile(directory_ / "7", "no directory");
  BattleSnapShoot snapshot(GameMode::QUEST, surroundings_);
  EXPECT_EQ(Write(snapshot, Borrow(battle_.Game)), "");
  EXPECT_FALSE(CrashReports().empty());
}

}  // namespace
}  // namespace game
