// Whole battles of two clients, on networks that break. For more of them, or for one again:
//
//   PAIRED_BATTLES=10000 PAIRED_SEED=1 test_game_services_online --gtest_filter='SlowPairedBattles.*'

#include <gtest/gtest.h>

#include <iostream>
#include <sstream>

#include "standin/play/play_server.h"
#include "tests/game/services/online/duel.h"

namespace game {
namespace {

// Plays whole battles between two clients, most of them over connections that break, and checks
// that both went through the same states. In memory, Weather hooks itself into the network and
// draws delays, losses and cuts from the seed; on real sockets a local server cuts the lines.
// PlayToTheEnd drives each battle, and the demands come after it. The strict ones here want a
// battle without errors, while a storm may end one with a lost connection.
void ExpectOneBattleToItsEnd(const Duel& duel) {
  EXPECT_EQ(duel.Host->Error, std::nullopt);
  EXPECT_EQ(duel.Guest->Error, std::nullopt);
  // Who is cut off just as his last move is confirmed may come back when the other has left. He ends that turn alone.
  EXPECT_LE(duel.Host->States.size(), duel.Guest->States.size() + duel.Guest->WasOpponentGone);
  EXPECT_LE(duel.Guest->States.size(), duel.Host->States.size() + duel.Host->WasOpponentGone);
  EXPECT_TRUE(duel.FirstDifference().empty()) << duel.FirstDifference();
  EXPECT_NE(duel.Host->Result, duel.Guest->Result);
}

// Breaks lines at any time, and above all just when a message of a turn or of a reconnection is on them.
class Weather {
 public:
  // A FAIR or CHANGEABLE one never keeps anybody away for longer than the other waits.
  enum Kind { FAIR, CHANGEABLE, STORMY };

  Weather(MemoryNetwork& network, Kind kind, unsigned seed) : network_(network), kind_(kind), random_(seed) {
    network.OnPassage = [this](MemoryNetwork::Passage& passage) { Meet(passage); };
  }
  // The hook holds the address of this object. In PlayPairedBattle the weather is destroyed before
  // the duel and the network, so the hook must not outlive it.
  ~Weather() { network_.OnPassage = nullptr; }

  // Called once a frame, so that lines also break while no message is on them, about once in a
  // thousand frames.
  void Blow() {
    if (Happens(0.001)) Cut(Happens(0.5) ? Duel::HOST : Duel::GUEST);
  }

  int Cuts = 0, Losses = 0;
  std::ostringstream Diary;  // of all that has passed

 private:
  bool Happens(double share) { return Upto(1) < share; }
  double Upto(double most) { return std::uniform_real_distribution(0.0, most)(random_); }

  void Meet(MemoryNetwork::Passage& passage) {
    if (passage.name == "PREPARING") hasBegun_ = true;
    passage.delay = Happens(0.3) ? Upto(kind_ == STORMY ? 1.5 : 0.5) : 0;
    if (kind_ == STORMY && Happens(0.002)) passage.delay = Upto(20);
    // The raised count is not zero, so one step both counts the loss and marks the message as
    // lost.
    if (kind_ == STORMY && Happens(0.001)) passage.isLost = ++Losses;
    if (kind_ != FAIR && passage.Content() != nullptr) {
      passage.isDoubled = Happens(0.03);
      passage.overtakes = Happens(0.03);
    }
    Diary << DrivenTime::Now() << (passage.isToServer ? " from " : " to ") << passage.member << " " << passage.name
          << " " << passage.Content()["state"].Value() << " +" << passage.delay << (passage.isLost ? " lost" : "")
          << (passage.isDoubled ? " twice" : "") << (passage.overtakes ? " first\n" : "\n");

    const bool isOfReentry = passage.name == "auth" || passage.name == "enter" || passage.name == "comein";
    if (!Happens(isOfReentry ? 0.06 : passage.name == "I_TIME_OUT" ? 0.25 : 0.025)) return;
    const bool isOthers = Happens(0.3);
    // A cut hits the member of the message in about seven of ten cases, otherwise the other one.
    // For a message of the host with isOthers true, both sides of the comparison are true, and the
    // guest is cut.
    Cut((passage.member == Duel::HOST) != isOthers ? Duel::HOST : Duel::GUEST);
  }

  void Cut(const std::string& member) {
    if (kind_ == FAIR) return;
    const bool isLong = kind_ == STORMY && Happens(0.04);
    // Keeps the promise of a changeable network: no cut before PREPARING, and none within 12
    // seconds of this member's last one. A member not yet cut stands at 0 and is not sheltered.
    // The longest break below has 2, 6 and 3 seconds, which is 11 even when added up, so it is
    // over before the next.
    if (kind_ == CHANGEABLE && (!hasBegun_ || DrivenTime::Now() < sheltered_[member])) return;
    sheltered_[member] = DrivenTime::Now() + 12;
    const auto maybeUpto = [&](double most) { return Happens(0.5) ? Upto(isLong ? 20 : most) : 0; };
    // Braces evaluate from left to right, so the three draws come in a fixed order and a seed
    // gives the same break again.
    const MemoryNetwork::Break how{maybeUpto(2), maybeUpto(6), maybeUpto(3)};
    network_.Cut(member, how);
    Diary << DrivenTime::Now() << " CUT " << member << ": he notices after " << how.clientNotices
          << ", the server after " << how.serverNotices << ", no network for " << how.outage << "\n";
    ++Cuts;
  }

  MemoryNetwork& network_;
  const Kind kind_;
  std::mt19937 random_;
  bool hasBegun_ = false;  // WHO is sent only once
  std::map<std::string, double> sheltered_;
};

struct PairedTally {
  int battles = 0, turns = 0, cuts = 0, losses = 0, timeOuts = 0, together = 0, withComputer = 0, errors = 0;
};

void PlayPairedBattle(unsigned seed, PairedTally& tally) {
  // Of five seeds in a row, one is fair, two are changeable and two stormy.
  constexpr Weather::Kind KINDS[] = {Weather::FAIR, Weather::CHANGEABLE, Weather::STORMY, Weather::CHANGEABLE,
                                     Weather::STORMY};
  const Weather::Kind kind = KINDS[seed % std::size(KINDS)];
  FrameLoop loop;
  MemoryNetwork network;
  Duel duel(network, {seed, {.shareAtTheLimit = 0.2}});
  Weather weather(network, kind, seed);
  // Lets either side be the first to start: seed 9 starts the host after 1 second and the guest
  // after 2.7.
  duel.Start(seed % 7 * 0.5, seed % 11 * 0.3);
  EXPECT_TRUE(duel.PlayToTheEnd([&] { weather.Blow(); })) << "it hangs";

  EXPECT_TRUE(duel.FirstDifference().empty()) << duel.FirstDifference();
  // In a storm somebody may be away for longer than the other waits, so the strict demands are
  // dropped there. The states that both have must still be equal.
  if (kind != Weather::STORMY) ExpectOneBattleToItsEnd(duel);
  for (const Duelist* side : {&*duel.Host, &*duel.Guest}) {
    const std::string error = side->Error.value_or("");
    EXPECT_TRUE(!side->Error || side->StartFailure || error.starts_with("disconnected")) << error;
    tally.timeOuts += side->TimeOuts;
  }
  if (testing::Test::HasFailure()) std::cout << weather.Diary.str();
  ++tally.battles;
  tally.turns += static_cast<int>(std::min(duel.Host->States.size(), duel.Guest->States.size()));
  tally.cuts += weather.Cuts;
  tally.losses += weather.Losses;
  // The conditional picks the counter itself, which is then raised. Errors are asked for first, so
  // a battle counts once even if an opponent was gone as well.
  ++(duel.Host->Error || duel.Guest->Error                       ? tally.errors
     : duel.Host->WasOpponentGone || duel.Guest->WasOpponentGone ? tally.withComputer
                                                                 : tally.together);
}

TEST(SlowPairedBattles, NeverHangAndStayEqualWhileBothAreOnline) {
  const int first = NumberInEnvironment("PAIRED_SEED", 1), count = NumberInEnvironment("PAIRED_BATTLES", 40);
  PairedTally tally;
  for (int seed = first; seed < first + count && !HasFailure(); ++seed) {
    SCOPED_TRACE("PAIRED_SEED=" + std::to_string(seed));
    PlayPairedBattle(seed, tally);
  }
  std::cout << tally.battles << " battles, " << tally.turns << " equal states, " << tally.cuts << " cuts, "
            << tally.losses << " single losses, " << tally.timeOuts << " time-outs; " << tally.together
            << " ended together, " << tally.withComputer << " against the computer, " << tally.errors
            << " with a lost connection\n";
}

// --- on real sockets

class LoopbackNetwork final : public ITestNetwork {
 public:
  std::shared_ptr<PvPNetwork> NetworkOf(const std::string&) override {
    return std::make_shared<PvPNetwork>(
        PvPNetwork{[this](const std::string& url, WebSocketEvents events) { return client_.ConnectAsync(url, events); },
                   [] { return std::string(KEY); }});
  }
  std::string Url(bool isLive) const override { return isLive ? Server.LiveUrl() : Server.PlayUrl(); }
  // Waits for the sockets to settle only if something has happened on them. A cut made by the
  // server is not speech of the client, so HasServerActed has to announce it.
  void Carry() override {
    if (client_.HasSpokenSinceQuiet() || std::exchange(HasServerActed, false)) client_.AwaitQuiet();
  }

  standin::PlayServer Server{std::string(KEY), [](std::string_view, std::string_view) { return true; }};
  bool HasServerActed = false;

 private:
  WebSocketClient client_;
};

TEST(SlowSocketBattles, OutliveCuts) {
  const int first = NumberInEnvironment("PAIRED_SEED", 1), count = NumberInEnvironment("SOCKET_BATTLES", 4);
  for (int seed = first; seed < first + count && !HasFailure(); ++seed) {
    SCOPED_TRACE("PAIRED_SEED=" + std::to_string(seed));
    FrameLoop loop(2);
    LoopbackNetwork network;
    Duel duel(network, {static_cast<unsigned>(seed), {.shareAtTheLimit = 0.1}});
    std::mt19937 random(seed);
    double nextCut = DrivenTime::Now() + 10;
    duel.Start();
    ASSERT_TRUE(duel.PlayToTheEnd([&] {
      if (DrivenTime::Now() < nextCut) return;
      // Counted from the planned time of the last cut: random() % 100 / 10.0 gives 0 to 9.9, so
      // the next is due 12 to 21.9 seconds later.
      nextCut += 12 + random() % 100 / 10.0;
      network.Server.Cut(std::array{Duel::HOST, Duel::GUEST, "*"}[random() % 3]);
      network.HasServerActed = true;
    }));
    ExpectOneBattleToItsEnd(duel);
  }
}

TEST(PairedBattle, APlacementIsOnTheOtherBoardWithinThreeFrames) {
  FrameLoop loop;
  LoopbackNetwork network;
  Duel duel(network, {});
  duel.Start();
  ASSERT_TRUE(duel.PlayToTheEnd());
  for (const auto& [mover, other] : {std::pair(&*duel.Host, &*duel.Guest), {&*duel.Guest, &*duel.Host}}) {
    // Moves are paired by their index, so both lists must be equally long. An empty list would let
    // the loop pass without checking anything.
    ASSERT_EQ(mover->PlacedAt.size(), other->ReceivedAt.size());
    ASSERT_FALSE(mover->PlacedAt.empty());
    for (size_t move = 0; move < mover->PlacedAt.size(); ++move) {
      EXPECT_LE(other->ReceivedAt[move] - mover->PlacedAt[move], 3);
    }
  }
}

}  // namespace
}  // namespace game
