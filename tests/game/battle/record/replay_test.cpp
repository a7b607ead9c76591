// Random battles are recorded and played again from nothing but their records.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/text/json_node_utils.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/record/kihu_playback_model.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/deck_registry.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/definitions/cards/card.h"
#include "tests/support/scripted_battle.h"

namespace game {
namespace {

constexpr TraverseContext CONTEXT = TraverseContext::NORMAL;

// Ignores the players and standings it is told. Register takes such an object by reference, and a
// replay that needs just the moves has no use for it.
class NoVersus final : public IPlaybackVersus {
 public:
  void Initialize(PvPReadyType, const Player&, const Player&) override {}
  void SetCupBattleInfo(CupStanding, CupStanding) override {}
  void SetGloryModeBattleInfo(int, int, int, int) override {}
};

// An online game with its record.
class RecordedGame {
 public:
  RecordedGame(std::shared_ptr<BattleDeck> player, std::shared_ptr<BattleDeck> opponent, MasterUqidRegistry uqids,
               std::string_view battleNo, bool hasPlayerInitiative)
      : uqids_(std::move(uqids)), game_(std::make_shared<Battle>(), {constant_, records_, nullptr, nullptr, &uqids_}) {
    game_.Battle->Start(battleNo, false);
    game_.Initialize(std::move(player), std::move(opponent), GameBoardModel(JsonNode()));
    game_.SetPlayerInitiative(hasPlayerInitiative);
    game_.SetDeckRegion();
    // PlayerID is the same "1" that the test below gives as the owner's user_id in the playback
    // answer, so the two have to change together.
    game_.OnPreparePvPBattle({.OpponentID = "2", .PlayerID = "1", .IsPvP = true});
  }

  GameMaster& Game() { return game_; }
  BattleRecords& Records() { return *records_; }
  // Turns count from 1 and the records from 0, so turn 1 reads entry 0, and at() throws for a turn
  // that was not recorded. A turn without a result gives "none", which makes two such turns
  // compare equal.
  std::string ResultOf(int turn) const {
    const auto& result = records_->Battle.at(turn - 1)->Result;
    return result ? BattleRecords::ToJson(*result, true) : "none";
  }
  std::string HPs() const {
    return NumberText(game_.PlayersDeck->CurrentHP) + ":" + NumberText(game_.OpponentsDeck->CurrentHP);
  }

 private:
  // Members are built in this order, whatever the constructor's list says: the constants need the
  // environment, and the game needs the constants, the records and the address of uqids_. Moving
  // game_ further up would hand it members that do not exist yet.
  BattleEnvironment environment_;
  std::shared_ptr<const IBattleConstant> constant_ = std::make_shared<StandardBattleConstant>(environment_);
  std::shared_ptr<BattleRecords> records_ = std::make_shared<BattleRecords>("15.2.0");
  MasterUqidRegistry uqids_;
  GameMaster game_;
};

// The seed alone decides the game: the decks, their shuffles, the battle's number and, for odd
// seeds, the player's initiative. A failing seed can therefore be run again by itself.
std::unique_ptr<RecordedGame> NewGame(int seed) {
  MasterUqidRegistry uqids;
  LegacyRandom random(seed);
  // Both decks draw on one generator and enter their ids in one registry. The game gets its copy
  // of the registry after the second shuffle, so it knows the cards of both sides.
  const auto deck = [&](std::string_view name) {
    const auto cards = SampleMaster().Deck(name);
    return DeckRegistry::CopyAndShuffle(BattleDeck(1, cards.front()->UqId, cards), true,
                                        {.Uqids = uqids, .NewGuid = [&] { return random.Next(); }});
  };
  constexpr std::string_view Decks[] = {"player", "fighters", "tricksters", "keepers", "seasons", "stars", "enemy"};
  // The second index lies 1 to 6 places behind the first, modulo 7, so a deck never meets itself.
  // Seed 8 gives 8 % 7 = 1, "fighters", against (1 + 1 + 1) % 7 = 3, "keepers". Any 42 seeds in a
  // row go through the 42 ordered pairs.
  auto player = deck(Decks[seed % 7]), enemy = deck(Decks[(seed % 7 + 1 + seed / 7 % 6) % 7]);
  return std::make_unique<RecordedGame>(player, enemy, uqids, NumberText(seed), seed % 2 != 0);
}

// The deck in the order in which it was drawn.
std::shared_ptr<BattleDeck> DeckOf(const KihuPlaybackModel& model, bool isHost, MasterUqidRegistry& uqids) {
  BattleCardList cards;
  for (const JsonNode& record : model.GetDeck(isHost)) {
    cards.push_back(
        SampleMaster().Card(record["id"].Value(), record["uid"].Value(), ReadNumber<int>(record["l"].Value())));
    // The recorded strength replaces the sample master's, so the replay fights with the figures of
    // the record.
    cards.back()->ATK = ReadNumber<int>(record["atk"].Value());
    cards.back()->HP = ReadNumber<int>(record["hp"].Value());
  }
  // Passing false keeps the recorded order, which a shuffle would destroy. The first card is named
  // as leader, so the recorded deck must not be empty.
  return DeckRegistry::CopyAndShuffle(BattleDeck(1, cards.front()->UqId, cards), false, {.Uqids = uqids});
}

// Plays by the rules of the game and asks the record just for the card and the cell of each
// placement. Turn and side are read at the start of a round, because Pass and PutPiece move the
// battle on.
void Replay(const KihuPlaybackModel& model, GameMaster& game) {
  while (!game.UpdateBattleResult(true)) {
    const int turn = game.TurnCount;
    const Region side = game.CurrentRegion();
    // A side without cards or without a cell to place on passes, and the record is not asked for a
    // placement.
    if (game.GetDeckByRegion(side).IsEmpty() || !game.Board().HasPuttableCell(side)) {
      game.Pass(CONTEXT);
      continue;
    }
    game.Draw(side, CONTEXT);
    // The draw itself may decide the battle. Without this second look a placement would be sought
    // for a turn that has none.
    if (game.UpdateBattleResult(true)) return;
    const JsonNode& set = model.GetSetRecord(turn);
    const std::string uqId(model.CharaIndentifierToUqid(model.GetPutCharaIndentifier(turn)));
    const BattleCardPtr card = game.GetBackStage(side).GetCardByUqId(uqId);
    game.PutPiece(side, card, {ReadNumber<int>(set["x"].Value()), ReadNumber<int>(set["y"].Value())}, CONTEXT, 0);
  }
}

// A thousand battles, in parts that run side by side.
class SlowReplays : public testing::TestWithParam<int> {};
// Each value is the seed before a part's first one: 0 stands for seeds 1 to 200 and 800 for 801 to
// 1000, so the parts do not overlap.
INSTANTIATE_TEST_SUITE_P(Hundreds, SlowReplays, testing::Values(0, 200, 400, 600, 800));

TEST_P(SlowReplays, GiveTheRecordedResults) {
  ClearCrashReports();
  int turns = 0;
  for (int seed = GetParam() + 1; seed <= GetParam() + 200; ++seed) {
    SCOPED_TRACE("seed " + NumberText(seed));
    const std::unique_ptr<RecordedGame> original = NewGame(seed);
    LegacyRandom random(seed);
    while (PlayRandomTurn(original->Game(), random)) {
    }
    // The outcome has to be entered before ToJson below writes the records out.
    original->Records().SetGameResult(original->Game());

    KihuPlaybackModel model;
    model.PlaybackAPIIn.Vote = "owner";
    PlaybackAPIOut answer;
    answer.Owner = JsonNode::Object({{"user_id", "1"}});
    // The record passes through its JSON text, so the replay cannot lean on objects of the
    // original game.
    answer.Kihu = JsonNode::Parse(original->Records().ToJson());
    BattleEnvironment environment;
    NoVersus versus;
    model.Register(answer, {environment, versus, "now", 0, false});

    MasterUqidRegistry uqids;
    auto host = DeckOf(model, true, uqids), guest = DeckOf(model, false, uqids);
    RecordedGame replay(host, guest, uqids, model.BattleNo(), model.HasPlayerInitiative());
    Replay(model, replay.Game());

    ASSERT_EQ(original->Game().TurnCount, replay.Game().TurnCount);
    ASSERT_EQ(original->HPs(), replay.HPs());
    for (int turn = 1; turn <= static_cast<int>(original->Records().Battle.size()); ++turn) {
      ASSERT_EQ(original->ResultOf(turn), replay.ResultOf(turn)) << "turn " << turn;
      ++turns;
    }
  }
  // More than ten turns a battle on average. This keeps the comparisons above from passing merely
  // because the battles ended at once.
  EXPECT_GT(turns, 200 * 10);
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

// Plays each seed twice with equal random choices, first unrecorded into course[0], then recorded
// into course[1]. The hit points are noted before each turn, so a difference shows even if the
// battles end alike.
TEST(Recording, ChangesNothing) {
  for (int seed = 1; seed <= 50; ++seed) {
    std::string course[2];
    for (bool isRecorded : {false, true}) {
      TestBattle battle(TestBattle::SampleDecks{seed, seed % 2 ? "keepers" : "fighters", "tricksters"});
      if (isRecorded) battle.Game.OnPreparePvEBattle({});
      LegacyRandom random(seed);
      do {
        course[isRecorded] +=
            " " + NumberText(battle.Player().CurrentHP) + ":" + NumberText(battle.Opponent().CurrentHP);
      } while (battle.PlayRandomTurn(random));
    }
    ASSERT_EQ(course[0], course[1]) << "seed " << seed;
  }
}

// The record does not know the card that is summoned.
TEST(Recording, LeavesTheBattleAloneWhenItFails) {
  ScriptedBattle battle("SMN_S1@21");
  battle.Game.OnPreparePvEBattle({});
  // The card to be summoned is removed from the record but not from the battle, so recording the
  // summons must fail while the summons itself can succeed.
  battle.Records->Deck->HostGenerative.clear();
  // Cleared after the setup, so that the single report expected below comes from playing.
  ClearCrashReports();
  battle.Play();
  EXPECT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(battle.Board().GetCellByLocation({2, 3}).CardID(), "c01");
}

}  // namespace
}  // namespace game
