// Whole series of two clients, with real battles, on a network that breaks and against a server that answers late or
// not at all. For more of them, or for one again:
//
//   SERIES=1000 SERIES_SEED=1 test_game_services_online --gtest_filter='SlowSeries.*'

#include "standin/series.h"

#include <gtest/gtest.h>

#include <iostream>
#include <sstream>

#include "engine/base/number_text.h"
#include "game/base/numbers/chance.h"
#include "game/battle/board/battle.h"
#include "game/models/decks/deck.h"
#include "game/services/online/royal_battle_half_time.h"
#include "game/services/server/endpoints.h"
#include "tests/game/services/online/duel.h"

namespace game {
namespace {

using standin::Series;

// The rules of the stand-in's server, which both clients reach over bad lines.
struct SeriesServer {
  // One battle under its number. The first registration sets the winner, who then stays, so both
  // sides hear of the same outcome.
  struct Game {
    std::optional<Series::Side> winner;
    int registrations[2] = {};
  };

  explicit SeriesServer(MemoryNetwork& network) : Network(network) {
    Judge.players = {{{11}, {22}}};
    Judge.type = "RB";
  }

  // Answers at the moment of the call, without any delay. Throws standin::Refusal for what the
  // rules refuse and std::logic_error for a path it does not know.
  JsonNode Take(Series::Side who, const APIRequest& request);

  MemoryNetwork& Network;
  Series Judge;
  std::map<std::string, Game> Games;
};

JsonNode SeriesServer::Take(Series::Side who, const APIRequest& request) {
  const std::string& path = request.Path();
  const JsonNode data = request.Data();
  // An empty number means that no series has been opened. The three paths below are answered even
  // then; the rest are refused until /pvpgame/start has set the number.
  const bool isOpened = !Judge.no.empty();
  if (path == "/pvpgame/start") {
    Judge.no = "700";
    return JsonNode::Object({{"game_no", Judge.no}});
  }
  if (path == "/member/getbattleno") return JsonNode::Object({{"game_no", Judge.no}});
  if (path == "/pvpbattle/opponentdeck") return JsonNode::Object({{"deck_no", 1}});
  if (!isOpened) throw standin::Refusal{APIStatus::ERRORS_PVPGAME_EXPIRED};

  // Judge learns who is in the room before it answers, so an absence can change the very answer
  // that is about to be given. Driven time is in seconds, and Visit gets it times 1000.
  Judge.Visit({Network.IsInRoom("11"), Network.IsInRoom("22")}, DrivenTime::Now() * 1000);
  if (path == "/pvpgame/progress") {
    // The client's report is heard first, because the round and the token in the answer are read
    // from Judge after it.
    Judge.Hear(who, data["battle_abend_status"].Value(), data["progress_token"].Value());
    Judge.players[who].knownGames = static_cast<int>(Judge.winners.size());
    JsonNode answer = JsonNode::Object(
        {{"game_mode", "BO3"},
         {"royal_battle", JsonNode::Object()},
         {"battle_prepare",
          JsonNode::Object({{"battle_round", Judge.Round()}, {"progress_token", Judge.ProgressToken()}})}});
    if (Judge.IsOpen()) return answer;
    Judge.players[who].hasResult = true;
    return answer.Set("game_result", JsonNode::Object({{"game_result_no", Judge.ResultNoFor(who)},
                                                       {"royal_battle", JsonNode::Object()}}));
  }
  if (path == "/pvpgame/check")
    return JsonNode::Object(
        {{"game_status", EnumName(Judge.StatusFor(who))}, {"owner_user_id", 11}, {"opponent_user_id", 22}});
  if (path == "/pvpgame/surrender") return Judge.Surrender(who), JsonNode::Object();
  if (path == "/pvpgame/disconnect") return Judge.ReportGone(who, data["progress_token"].Value()), JsonNode::Object();
  if (path == "/pvpbattle/start") {
    // A repeated start gets the battle that is already under way. In round 2 the first request
    // begins number 902, and a second one is answered with 902 too.
    if (Judge.battleNo.empty()) {
      const int round = Judge.Round();
      Judge.Begin(round, {round, round}, NumberText(900 + round));
      Games[Judge.battleNo];
    }
    return JsonNode::Object({{"pvp_battle_no", Judge.battleNo}, {"extrahp", "10%"}});
  }
  if (path == "/pvpbattle/recovery") {
    if (Judge.battleNo.empty()) throw standin::Refusal{APIStatus::ERRORS_PVPBATTLE_EXPIRED};
    return JsonNode::Object({{"pvp_battle_no", Judge.battleNo}});
  }
  if (path == "/pvpbattle/check") return JsonNode::Object({{"result", "unsettled"}});
  // This is no Refusal, so SeriesDesk lets it through instead of turning it into an answer.
  if (path != "/pvpbattle/regist") throw std::logic_error("Nobody answers " + path);
  Game& game = Games.at(std::string(data["pvp_battle_no"].Value()));
  const Series::Side other = who == Series::OWNER ? Series::GUEST : Series::OWNER;
  // Anything but a win counts for the other side. If the host has registered a win, a guest who
  // also claims one is told that he lost, and a repeated request is answered like the first.
  if (!game.winner) game.winner = data["result"].Value() == "win" ? who : other;
  ++game.registrations[who];
  Judge.Finish(data["pvp_battle_no"].Value(), *game.winner);
  return JsonNode::Object({{"result", *game.winner == who ? "win" : "lose"}});
}

struct Lines {
  double lateShare = 0, lostShare = 0;  // of requests
};

// One side's way to the server: three more attempts, as the program has them.
struct SeriesDesk final : DuelServer {
  SeriesDesk(SeriesServer& server, Series::Side side, Lines how, unsigned seed)
      : Server(server), Who(side), Quality(how), random(seed) {}

  // Each attempt draws its own fate and makes the whole way there and back. A refusal that arrives
  // is thrown at once; only lost attempts are repeated, and WEB_EXCEPTION follows when the last is
  // lost too.
  Task<JsonNode> Answer(const APIRequest& asked) override {
    // The caller's request may be gone after the first wait, so the coroutine keeps a copy.
    const APIRequest request = asked;
    for (int attempt = 0; attempt <= request.MaxRetryCount(); ++attempt) {
      // A lost attempt has still reached the server in half of the cases, so the next one may
      // repeat something already done. With a lostShare of 0.04 that is one attempt in fifty.
      const bool isLost = Happens(Quality.lostShare), hasEffect = !isLost || Happens(0.5);
      // Late ways take 0 to 19.9 seconds in steps of a tenth: 137 becomes 13.7.
      const float way = Happens(Quality.lateShare) ? static_cast<float>(random() % 200) / 10 : 0.1f;
      JsonNode answer;
      std::optional<APIStatus> refusal;
      // In half of the late cases only the way back is slow: the server has acted long before the
      // client hears of it.
      Task<> there = Delay(Happens(0.5) ? way : 0.1f);
      co_await there;
      try {
        if (hasEffect) answer = Server.Take(Who, request);
      } catch (const standin::Refusal& refused) {
        // Kept until the way back is over: the client cannot know of it sooner, and C++ allows no
        // co_await inside a handler.
        refusal = refused.status;
      }
      co_await Delay(way);
      if (!isLost && refusal) throw APIErrorException(*refusal);
      // Goes through text as on a real line, so the client gets a freshly parsed answer.
      if (!isLost) co_return JsonNode::Parse(answer.Write());
      co_await Delay(1);
    }
    throw APIErrorException(APIStatus::WEB_EXCEPTION);
  }

  bool Happens(double share) { return std::uniform_real_distribution(0.0, 1.0)(random) < share; }

  SeriesServer& Server;
  const Series::Side Who;
  const Lines Quality;
  std::mt19937 random;
};

// The battle scene, without pictures, and then the main scene, which asks what became of a series that was left open.
class SeriesPlayer final : public IHalfTimeScene {
 public:
  SeriesPlayer(const Duelist::Seat& seat, SeriesServer& server, Lines quality, unsigned seed)
      : desk_(server, seat.isHost ? Series::OWNER : Series::GUEST, quality, seed),
        duelist_(seat, desk_, {.mostThought = 1, .mostShow = 1}, seed),
        state_(RoyalBattleModel({"token", "1", 1, 1})) {
    duelist_.Session.SilenceLimitSeconds = 60;
  }
  // life_ runs code that uses the other members, so it is dropped before they go.
  ~SeriesPlayer() override { life_ = {}; }

  void Start() { life_ = Live(); }
  // The default lies far beyond the four hours that a series gets, which means that he stays.
  double QuitsAt = 1e9;  // by DrivenTime: his program is closed, and he looks in later
  bool HasEnded() const { return life_.IsDone(); }
  void ThrowIfFailed() const { life_.Operation()->ThrowIfFailed(); }

  std::optional<BattleResult> Shown;    // in the battle scene
  std::optional<BattleResult> Learned;  // in the end; none: there was no series
  std::vector<std::string> Told;
  int Surrenders = 0;

  Task<JsonNode> Ask(const APIRequest& request) override { return desk_.Answer(request); }
  Task<> Tell(std::optional<std::string>, std::string message) override {
    Told.push_back(std::move(message));
    return Delay(1);
  }
  Task<> ShowOpponent() override { return Delay(3); }
  // He opens the list after 0 to 3.9 seconds, then thinks for up to 9.9, or for 30 in one case of
  // five. A choice without a DeckNo is a surrender, which he may draw from the second round on.
  Task<SeriesDeckChoice> ChooseDeck(std::function<void()> opened) override {
    co_await Delay(static_cast<float>(desk_.random() % 40) / 10);
    opened();
    const bool surrenders = state_.Series.Round() > 1 && desk_.Happens(0.06);
    const float seconds = desk_.Happens(0.2) ? 30 : static_cast<float>(desk_.random() % 100) / 10;
    co_await Delay(seconds);
    // Counted after the wait, so a player who quits while thinking has not surrendered.
    Surrenders += surrenders;
    SeriesDeckChoice choice;
    if (!surrenders) choice.DeckNo = state_.Series.Round();
    co_return choice;
  }
  void EndChoice() override {}
  void TakeDecks(CardDeckModel, CardDeckModel) override { duelist_.TakeFreshDecks(); }
  std::string FailureMessage(std::string_view contactCode) const override { return std::string(contactCode); }

 private:
  Task<> Live() {
    // The series is watched from outside, frame by frame, so that QuitsAt can break it off at any
    // wait inside, in a game as well as between two.
    for (Task<> playing = PlaySeries(); !playing.IsDone() && DrivenTime::Now() < QuitsAt;) {
      co_await NextFrame();
      // The loop ends as soon as the series is done, so a failure has to be passed on here or it
      // would be lost.
      if (playing.IsDone()) playing.Operation()->ThrowIfFailed();
    }
    duelist_.Kill();
    co_await LearnTheRest();
  }

  // Each round is a half time followed by a game, or by the closing of the series if the half time
  // has not led to one. A failed series returns without setting Shown.
  Task<> PlaySeries() {
    RoyalBattleModel& series = state_.Series;
    for (state_.PrepareBattle(); state_.IsHalfTime(); state_.PrepareBattle()) {
      {
        // Stands in a block of its own, so it is gone before the game uses the same session.
        RoyalBattleHalfTime halfTime(state_, duelist_.Session, *this);
        co_await halfTime.Run();
      }
      Task<> ending = state_.IsBattling() ? PlayGame() : CloseSeries();
      co_await ending;
      if (series.HasFailed()) co_return;
      if (!series.HasNextRound()) break;
      co_await Delay(1.5f);
    }
    if (series.IsClosed()) Shown = series.GameResult();
  }

  Task<> CloseSeries() {
    if (state_.Series.HasFailed()) co_return;
    co_await RoyalBattleAPIHelper::CloseSeries(*this, state_.Series, duelist_.Session.PlayServer);
  }

  // There are three ways out. An error during the game interrupts the series, a failed start ends
  // the battle without a board result and closes the series, and a finished game is registered
  // before the series is brought up to date.
  Task<> PlayGame() {
    duelist_.ListenToConnection();
    co_await duelist_.PlayGame();
    if (duelist_.Error && !duelist_.StartFailure) {
      state_.Interrupt(std::make_shared<std::runtime_error>(*duelist_.Error));
      co_return;
    }
    if (duelist_.Error) {
      state_.EndBattle(duelist_.Session.IsEnemyDisconnected ? BattleResult::BYE_PLAYER : BattleResult::NOGAME);
      co_await CloseSeries();
      co_return;
    }
    const Battle& battle = *duelist_.Game().Battle;
    // The series and the server hear different things here: against an opponent who has gone, the
    // series gets BYE_PLAYER, while the result of the board is what is registered below.
    state_.EndBattle(duelist_.Session.IsEnemyDisconnected ? BattleResult::BYE_PLAYER : battle.Result);
    const bool isRegistered = co_await Register(battle.BattleNO, battle.Result);
    if (!isRegistered) {
      state_.Series.RegisterError(std::make_shared<std::runtime_error>("not registered"));
      co_return;
    }
    co_await RoyalBattleAPIHelper::CallGameAPI(*this, state_.Series, duelist_.Session.PlayServer);
  }

  // Makes five rounds of the desk's own attempts. Repeating does not change the outcome, because
  // SeriesServer keeps the first winner.
  Task<bool> Register(std::string battleNo, BattleResult result) {
    for (int attempt = 0; attempt < 5; ++attempt) {
      try {
        Task<JsonNode> asking = desk_.Answer(APIRequest("/pvpbattle/regist")
                                                 .With("pvp_battle_no", battleNo)
                                                 .With("result", result == BattleResult::WIN ? "win" : "lose"));
        co_await asking;
        co_return true;
      } catch (const APIErrorException&) {
      }
    }
    co_return false;
  }

  // At his next start. An opening that was still on its way to the server when he gave up has arrived by then.
  Task<> LearnTheRest() {
    // 20 waits of 10 seconds, 200 in all. If there is still no number then, Learned stays empty.
    for (int wait = 0; wait < 20 && desk_.Server.Judge.no.empty(); ++wait) {
      co_await Delay(10);
    }
    for (Task<> pause; desk_.Server.Judge.no != "";) {
      // Asking also moves the server on: each request makes Judge look again at who is in the
      // room, so a series that was left can come to its end here.
      const RoyalBattleGameStatus standing = Standing();
      const bool isOver = !IsPrepare(standing) && standing != RoyalBattleGameStatus::BATTLE1_BEGIN &&
                          standing != RoyalBattleGameStatus::BATTLE2_BEGIN &&
                          standing != RoyalBattleGameStatus::BATTLE3_BEGIN;
      if (isOver) break;
      co_await Delay(15);
    }
    if (desk_.Server.Judge.no.empty()) co_return;
    RoyalBattleModel left("700", false);
    left.RegisterBattleResult(BattleResult::BYE_OPPONENT);
    left.SetBattleSituation(desk_.Server.Take(desk_.Who, left.ProgressRequest()));
    Learned = left.GameResult();
  }

  // Asks the server directly, past the desk, so nothing is late or lost here.
  RoyalBattleGameStatus Standing() {
    const JsonNode answer = desk_.Server.Take(desk_.Who, Endpoints::RoyalBattleCheckAPI("700"));
    return ImmutableRoyalBattleCheckModel("700", answer).GameStatus;
  }

  // The order matters: the duelist is built on the desk and has to come after it.
  SeriesDesk desk_;
  Duelist duelist_;
  RoyalBattleState state_;
  Task<> life_;
};

struct SeriesTally {
  int series = 0, games = 0, cuts = 0, surrenders = 0, voids = 0, unopened = 0, leftByGames = 0, leftInHalfTime = 0;
};

// The seed feeds the global generator, the local one and those of the players, who get 2 * seed
// and 2 * seed + 1: 6 and 7 for seed 3. A new source of chance has to hang on it too, or a series
// cannot be repeated.
void PlaySeries(unsigned seed, SeriesTally& tally) {
  FrameLoop loop;
  MemoryNetwork network;
  SeriesServer server(network);
  DrivenTime time(network);
  MathUtils::SeedRandom(seed);
  const auto [hostsLine, guestsLine] = time.Meet("11", "22");
  ASSERT_TRUE(hostsLine && guestsLine);
  std::mt19937 random(seed);
  const auto upto = [&](double most) { return std::uniform_real_distribution(0.0, most)(random); };
  // Calm seeds such as 4 and 8 have neither cuts nor late or lost requests. Seeds divisible by 3
  // have a player who quits, and 12 is both.
  const bool isCalm = seed % 4 == 0;
  const Lines quality = isCalm ? Lines() : Lines{0.08, 0.04};
  const std::vector<std::string>& decks = DuelDecks();
  SeriesPlayer host({true, "11", "22", decks[0], decks[1 % decks.size()], hostsLine}, server, quality, 2 * seed);
  SeriesPlayer guest({false, "22", "11", decks[1 % decks.size()], decks[0], guestsLine}, server, quality, 2 * seed + 1);

  std::ostringstream diary;
  const auto cut = [&](const std::string& member) {
    const bool isLong = random() % 8 == 0;
    // Braces evaluate from left to right, so the draws come in a fixed order. In one cut of eight
    // the last value may reach 90 instead of 3.
    const MemoryNetwork::Break how{upto(2), upto(6), isLong ? upto(90) : upto(3)};
    diary << DrivenTime::Now() << " CUT " << member << " for " << how.outage << "\n";
    network.Cut(member, how);
    ++tally.cuts;
  };
  // Above all with the commands between two games, each of which is said seldom.
  network.OnPassage = [&](MemoryNetwork::Passage& passage) {
    // Only these commands are doubled, delayed, sent ahead of others or made the occasion of a
    // cut; the rest are just written to the diary.
    constexpr std::string_view OF_SERIES[] = {
        "ROYALBATTLE_START", "ACCEPT_ROYALBATTLE_START", "SEND_GAMENO", "DECK_NO", "SURRENDER", "WHO"};
    diary << DrivenTime::Now() << (passage.isToServer ? " from " : " to ") << passage.member << " " << passage.name
          << "\n";
    if (isCalm || std::ranges::count(OF_SERIES, passage.name) == 0) return;
    passage.isDoubled = upto(1) < 0.05;
    passage.overtakes = upto(1) < 0.05;
    if (upto(1) < 0.1) passage.delay = upto(10);
    if (upto(1) < 0.12) cut(random() % 2 ? "11" : "22");
  };
  double nextCut = isCalm ? 1e9 : DrivenTime::Now() + upto(40);
  const bool hasQuitter = seed % 3 == 0;
  if (hasQuitter) (random() % 2 ? host : guest).QuitsAt = DrivenTime::Now() + upto(400);
  host.Start();
  guest.Start();
  const auto blow = [&] {
    if (DrivenTime::Now() < nextCut) return;
    // The next cut comes 5 to 125 seconds later, whichever member it hits.
    nextCut = DrivenTime::Now() + 5 + upto(120);
    cut(random() % 2 ? "11" : "22");
  };
  // blow runs at each check, before the comma, so cuts keep coming while the series goes on. The
  // limit is four hours of driven time.
  const bool hasEnded = time.Until([&] { return blow(), host.HasEnded() && guest.HasEnded(); }, 4 * 3600);
  EXPECT_TRUE(hasEnded) << "it hangs: " << host.HasEnded() << guest.HasEnded();
  if (hasEnded) {
    host.ThrowIfFailed();
    guest.ThrowIfFailed();
    using enum BattleResult;
    // Swaps win and lose and leaves the rest alone, since a void series, or none at all, must look
    // the same from both sides.
    const auto opposite = [](std::optional<BattleResult> result) {
      return result == WIN ? std::optional(LOSE) : result == LOSE ? std::optional(WIN) : result;
    };
    EXPECT_EQ(host.Learned, opposite(guest.Learned));
    // He may have seen no result, but not one that differs from what the server tells him later.
    for (const SeriesPlayer* each : {&host, &guest}) EXPECT_TRUE(!each->Shown || each->Shown == each->Learned);
    EXPECT_TRUE(!isCalm || hasQuitter || (host.Shown && guest.Shown));
    int finished = 0;
    for (const auto& [number, game] : server.Games) finished += game.winner.has_value();
    // A finished game need not count for the series, but none may count without having been
    // registered.
    EXPECT_LE(server.Judge.winners.size(), static_cast<std::size_t>(finished));
    EXPECT_LE(server.Games.size(), 3u);
  }
  if (testing::Test::HasFailure()) {
    const std::string text = diary.str();
    // Prints the last 4000 characters; min keeps the unsigned subtraction from wrapping around
    // when the diary is shorter.
    std::cout << text.substr(text.size() - std::min<std::size_t>(text.size(), 4000));
    for (const SeriesPlayer* each : {&host, &guest})
      for (const std::string& message : each->Told) std::cout << "told: " << message << "\n";
  }
  ++tally.series;
  tally.games += static_cast<int>(server.Judge.winners.size());
  // Judge.end has one value, so a series adds to at most one of the four counts that read it.
  tally.surrenders += server.Judge.end == Series::End::SURRENDER;
  tally.voids += server.Judge.end == Series::End::DISCONNECT_BOTH;
  tally.unopened += server.Judge.no.empty();
  tally.leftInHalfTime += server.Judge.end == Series::End::DISCONNECT;
  tally.leftByGames += server.Judge.end == Series::End::GAMES;
}

TEST(SlowSeries, EndAlikeForBothWhateverBreaks) {
  const int first = NumberInEnvironment("SERIES_SEED", 1), count = NumberInEnvironment("SERIES", 12);
  SeriesTally tally;
  // Stops at the first seed that fails, which the trace names, so that its diary is the last thing
  // printed before the sums.
  for (int seed = first; seed < first + count && !HasFailure(); ++seed) {
    SCOPED_TRACE("SERIES_SEED=" + std::to_string(seed));
    PlaySeries(seed, tally);
  }
  std::cout << tally.series << " series of " << tally.games << " games, " << tally.cuts << " cuts; decided by games "
            << tally.leftByGames << ", by surrender " << tally.surrenders << ", by absence " << tally.leftInHalfTime
            << "; void " << tally.voids << ", never opened " << tally.unopened << "\n";
}

}  // namespace
}  // namespace game
