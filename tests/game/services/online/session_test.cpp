/*
 * Plays online battles between a host and a guest while each case controls the server's answers
 * and the messages between them. A case starts one side or both, moves driven time on until a
 * condition holds, and interferes by refusing a path, losing or changing a message, cutting a line
 * or killing a side. What counts is how the sides end: with the same game, with an error that
 * fits, or with the computer playing on for whoever is gone. The last cases need no second client.
 */
#include <gtest/gtest.h>

#include "game/battle/board/battle.h"
#include "game/battle/board/board.h"
#include "game/battle/record/battle_records.h"
#include "tests/game/services/online/duel.h"

namespace game {
namespace {

struct OnlineSession : testing::Test {
  // Calls `act` once, when a message of that name begins its way to the server or from it.
  void At(std::string name, bool isToServer, std::function<void(MemoryNetwork::Passage&)> act) {
    // The flag lives in the closure and is raised only by a passage that matches both name and
    // direction. OnPassage is assigned, not added to, so a second At replaces the first.
    network.OnPassage = [=, isDone = false](MemoryNetwork::Passage& passage) mutable {
      if (passage.name == name && passage.isToServer == isToServer && !std::exchange(isDone, true)) act(passage);
    };
  }
  bool Asked(const std::string& path) const { return std::ranges::count(duel.Server.asked, path) > 0; }
  void ExpectBothToFinishAlike() {
    // A failure here returns from this helper alone; the case that called it goes on.
    ASSERT_TRUE(duel.PlayToTheEnd());
    for (const Duelist* side : {&*duel.Host, &*duel.Guest}) {
      EXPECT_EQ(side->Error, std::nullopt);
      EXPECT_FALSE(side->WasOpponentGone);
    }
    EXPECT_TRUE(duel.FirstDifference().empty()) << duel.FirstDifference();
  }

  // The duel is built on the network, so it is declared after it and goes before it.
  FrameLoop loop;
  MemoryNetwork network;
  Duel duel{network, {3}};
};

TEST_F(OnlineSession, TheGuestTakesOverWhatTheHostHasDecided) {
  duel.Server.firstTurn = "owner";
  duel.Start(2, 0);  // WHO is there before anybody listens
  ASSERT_TRUE(duel.Time.Until([&] { return !duel.Guest->States.empty() && !duel.Host->States.empty(); }));
  GameMaster& guests = duel.Guest->Game();
  EXPECT_FALSE(guests.HasPlayerInitiative);
  // A tenth of TotalHP, rounded to the nearest: 104 gives 10 and 105 gives 11.
  EXPECT_EQ(guests.PlayersDeck->CurrentExtraHp(), (guests.PlayersDeck->TotalHP + 5) / 10);
  EXPECT_EQ(guests.Battle->BattleNO, duel.Server.battleNo);
  EXPECT_EQ(guests.Board().CountPieces(Region::BOTH), 5);
  EXPECT_EQ(duel.Guest->Context().BattleEnvironment.GetEnvByWaveId(1).StageAssetId, "hvn1");
  EXPECT_EQ(duel.Guest->Session.OpponentsStanding().Ranking, 3);
  // One start and one check for both clients together, so only one side has begun the battle at
  // the server.
  EXPECT_EQ(duel.Server.asked, (std::vector<std::string>{"/pvpbattle/start", "/pvpbattle/check"}));
  ExpectBothToFinishAlike();
}

TEST_F(OnlineSession, ARefusedStartReachesTheGuest) {
  duel.Server.refusals["/pvpbattle/start"] = APIStatus::ERRORS_TAGCOLOSSEUM_OPPONENTDISBAND;
  duel.Start();
  ASSERT_TRUE(duel.PlayToTheEnd());
  for (const Duelist* side : {&*duel.Host, &*duel.Guest}) {
    ASSERT_TRUE(side->StartFailure);
    // The guest needs the status and the link of the refusal as well, not merely some error.
    EXPECT_EQ(side->StartFailure->Status, APIStatus::ERRORS_TAGCOLOSSEUM_OPPONENTDISBAND);
    EXPECT_EQ(side->StartFailure->Link, "colosseum");
  }
  EXPECT_EQ(duel.Guest->Error, duel.Host->Error);
}

TEST_F(OnlineSession, TheGuestGoesOnAloneOnceHeHasTheDecks) {
  bool isDue = false;
  // STARTING is lost and the host is killed right after it, so the guest has to find the battle
  // through /pvpbattle/recovery. The callback only raises a flag; the killing waits until the
  // passage is over.
  At("STARTING", true, [&](MemoryNetwork::Passage& passage) { isDue = passage.isLost = true; });
  duel.Start();
  ASSERT_TRUE(duel.Time.Until([&] { return isDue; }));
  duel.Host->Kill();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_TRUE(Asked("/pvpbattle/recovery"));
  EXPECT_NE(duel.Guest->Result, BattleResult::UNKNOWN);
}

TEST_F(OnlineSession, AndHeDealsThemWhenTheHostHasOnlyBegun) {
  bool isDue = false;
  // Here the guest lacks even the decks and has to deal them himself, yet the first turn and the
  // number of the battle must still be the server's.
  At("PREPARING", true, [&](MemoryNetwork::Passage& passage) { isDue = passage.isLost = true; });
  duel.Server.firstTurn = "owner";
  duel.Start();
  ASSERT_TRUE(duel.Time.Until([&] { return isDue; }));
  duel.Host->Kill();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_FALSE(duel.Guest->Game().HasPlayerInitiative);
  EXPECT_EQ(duel.Guest->Game().Battle->BattleNO, duel.Server.battleNo);
  EXPECT_NE(duel.Guest->Result, BattleResult::UNKNOWN);
}

TEST_F(OnlineSession, BeforeThatThereIsNoBattle) {
  // Only the guest has started when the host goes, so there is nothing to take over, and he ends
  // with an error instead of playing the computer.
  duel.Guest->Start();
  duel.Time.Pass(1);
  duel.Host->Kill();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_EQ(duel.Guest->Error, Duelist::OPPONENT_LEAVE);
}

TEST_F(OnlineSession, NorWithoutTheGuest) {
  duel.Host->Start();
  duel.Time.Pass(1);
  duel.Guest->Kill();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_EQ(duel.Host->Error, Duelist::OPPONENT_LEAVE);
}

TEST_F(OnlineSession, AHostWithoutAnAnswerAsksWhetherTheBattleHasBegun) {
  duel.Server.refusals["/pvpbattle/start"] = APIStatus::WEB_EXCEPTION;
  // The start took effect although its answer failed, so the host finds the battle when he asks.
  // The next case leaves this out, and the guest ends with an error.
  duel.Server.hasStarted = true;
  duel.Start();
  ExpectBothToFinishAlike();
}

TEST_F(OnlineSession, AndBothReadWhyThereIsNone) {
  duel.Server.refusals["/pvpbattle/start"] = APIStatus::WEB_EXCEPTION;
  duel.Start();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_EQ(duel.Guest->Error, ErrorMessageGenerator::NETWORK_ERROR_MESSAGE);
}

TEST_F(OnlineSession, AHostWhoHasLeftBetweenTwoGamesIsNotWaitedFor) {
  // The host goes while the guest is between two games. 20 seconds later the guest starts and must
  // give up within 5, so the absence that has already passed has to count.
  duel.Guest->Session.IsBetweenGames = true;
  duel.Host->Kill();
  duel.Time.Pass(20);
  duel.Guest->Session.IsBetweenGames = false;
  duel.Guest->Start();
  ASSERT_TRUE(duel.Time.Until([&] { return duel.Guest->HasEnded(); }, 5));
  EXPECT_EQ(duel.Guest->StartFailure->What, PvPStartFailure::DISCONNECTED);
}

TEST_F(OnlineSession, AHostWhoGivesUpTheStartTellsTheGuest) {
  // One lost WHO is enough: both sides must end within 12 seconds, and with the same error.
  At("WHO", true, [](MemoryNetwork::Passage& passage) { passage.isLost = true; });
  duel.Start();
  ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->HasEnded() && duel.Guest->HasEnded(); }, 12));
  EXPECT_EQ(duel.Host->Error, Duelist::DATA_SYNC_FAILURE);
  EXPECT_EQ(duel.Guest->Error, Duelist::DATA_SYNC_FAILURE);
}

TEST_F(OnlineSession, ALostAcknowledgementIsRepeatedAndItsPlacementPlayedOnce) {
  int answers = 0;
  network.OnPassage = [&](MemoryNetwork::Passage& passage) {
    const bool isOfPlacement = !passage.isToServer && passage.Content()["state"].Value() == "PRESENTATION";
    // Cuts the line at odd answers only: the first is hit, the second passes, the third is hit
    // again. More than four answers therefore mean at least three cuts.
    if (isOfPlacement && ++answers % 2 == 1) network.Cut(passage.member);
  };
  duel.Start();
  ExpectBothToFinishAlike();
  EXPECT_GT(answers, 4);
}

TEST(OnlineTurns, ThatRunOutAreMadeAfterTwentySecondsOnBothSides) {
  FrameLoop loop;
  MemoryNetwork network;
  // Both think for 100 seconds or more, far beyond the limit, so their turns run out.
  Duel duel(network, {5, {.leastThought = 100, .mostThought = 101}});
  double allowedAt = 0;
  int timeOuts = 0;
  network.OnPassage = [&](MemoryNetwork::Passage& passage) {
    if (!passage.isToServer && passage.Content()["state"].Value() == "PUT_PIECE") allowedAt = DrivenTime::Now();
    if (!passage.isToServer || passage.name != "I_TIME_OUT") return;
    // Measured from the latest PUT_PIECE that went out to either side; about 19.95 to 20.45
    // seconds are accepted.
    EXPECT_NEAR(DrivenTime::Now() - allowedAt, 20.2, 0.25);
    ++timeOuts;
  };
  duel.Start();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_GT(timeOuts, 4);
  EXPECT_EQ(duel.Host->States, duel.Guest->States);
}

TEST_F(OnlineSession, ATimeOutWithoutAPlacementLeavesHisSideToTheComputer) {
  duel.Server.firstTurn = "guest";
  // Turns the guest's first placement into a time-out without a piece, so the host gets a turn
  // that he cannot carry out as sent.
  At("PLACED_PIECE", true,
     [](MemoryNetwork::Passage& passage) { passage.Content().Set("cmd", "I_TIME_OUT").Remove("pieceID"); });
  duel.Start();
  ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->ReceivedAt.size() == 1; }, 30));
  EXPECT_EQ(duel.Host->Session.OpponentState(), PvPOpponentState::BUSY);
  EXPECT_EQ(duel.Host->Session.EnemyConnectionResult(), false);
}

TEST_F(OnlineSession, TheComputerFinishesForWhoeverIsKilled) {
  duel.Start();
  ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->States.size() == 4; }));
  duel.Guest->Kill();
  // 15.5 seconds after the kill the host must have judged him gone, and the battle must still come
  // to a result.
  duel.Time.Pass(15.5);
  EXPECT_EQ(duel.Host->Session.EnemyConnectionResult(), true);
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_NE(duel.Host->Result, BattleResult::UNKNOWN);
}

TEST_F(OnlineSession, ABattleThatTheServerHasSettledEndsAtTheNextCheck) {
  duel.Start();
  duel.Time.Pass(10);
  duel.Server.refusals["/pvpbattle/check"] = APIStatus::WEB_EXCEPTION;
  duel.Time.Pass(40);
  duel.Server.refusals.clear();
  duel.Server.result = "opponent_win";
  // If a refused check had ended the battle, this would be true at once. The end has to come
  // between 38 and 45 seconds after the result is there.
  EXPECT_FALSE(duel.Time.Until([&] { return duel.Host->HasEnded(); }, 38));
  EXPECT_TRUE(duel.Time.Until([&] { return duel.Host->HasEnded(); }, 7));
  EXPECT_EQ(duel.Host->Error, "settled");
}

TEST_F(OnlineSession, BothRecordsHoldTheChoicesOfBothPlayers) {
  duel.Start();
  ASSERT_TRUE(duel.PlayToTheEnd());
  const auto selectionOf = [](Duelist& side, size_t turn) {
    const auto& draw = side.Game().services().Records->Battle.at(turn)->DrawRecord();
    return JsonNode::Parse(BattleRecords::ToJson(draw, true))["sel"];
  };
  for (size_t turn = 0; turn < 4; ++turn) {
    EXPECT_EQ(selectionOf(*duel.Host, turn)[0]["ms"].Value(), "500");
    // Compared as written text, so each field of the choices must agree, and in the same order.
    EXPECT_EQ(selectionOf(*duel.Host, turn).Write(), selectionOf(*duel.Guest, turn).Write());
  }
}

TEST(ComputerPlayer, NeedsNoSocketAndOutlivesItsScoringService) {
  for (const bool isAdvanced : {false, true}) {
    FrameLoop loop;
    MemoryNetwork network;
    DrivenTime time(network);
    DuelServer server;
    const auto play = std::make_shared<PvPPlayConnection>("", network.NetworkOf("11"));
    Duelist player({true, "11", "99", DuelDecks()[0], DuelDecks()[1], play, true}, server, {}, 1);
    player.Session.IsVSAdvancedAI = isAdvanced;
    player.Start();
    ASSERT_TRUE(time.Until([&] { return player.ReceivedAt.size() == 2; }));
    // The advanced computer has asked for one prediction per received turn, the plain one for
    // none.
    EXPECT_EQ(std::ranges::count(server.asked, "/predict"), isAdvanced ? 2 : 0);
    EXPECT_EQ(player.Session.EnemyConnectionResult(), std::nullopt);
    // From here on predictions fail, and the battle must still reach its end without an error.
    server.refusals["/predict"] = APIStatus::WEB_EXCEPTION;
    ASSERT_TRUE(time.Until([&] { return player.HasEnded(); }, 600));
    EXPECT_EQ(player.Error, std::nullopt);
    EXPECT_TRUE(network.Urls.empty());
  }
}

TEST(PvPRecord, KnowsTheCoarseKindOfABattle) {
  PvPRecord record;
  // The enumerator L3 and the code "L3" lead to different types: COLOSSEUM here, RB in the table
  // below.
  record.InitializePvPType(PvPReadyType::L3);
  EXPECT_EQ(record.PvPType, PvPType::COLOSSEUM);
  for (const auto& [code, type] : {std::pair("L3", PvPType::RB),
                                   {"", PvPType::RB},
                                   {"SLEEPING", PvPType::VS_FRIEND},
                                   {"GM", PvPType::CLASS_MATCH},
                                   {"L2", PvPType::CUP},
                                   {"QU", PvPType::VS_FRIEND}}) {
    record.SetPvPType(code);
    EXPECT_EQ(record.PvPType, type) << code;
  }
  // Case matters: "QU" is known, but "qu" throws.
  EXPECT_ANY_THROW(record.SetPvPType("qu"));
}

}  // namespace
}  // namespace game
