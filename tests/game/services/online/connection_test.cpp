/*
 * Lets two player connections, "11" as host and "22" as guest, talk over a network in memory whose
 * time the tests move themselves. They cut lines, refuse connections or deliver odd texts, and
 * then watch what the host has sent and which losses it reports. Both connections run in the same
 * frame loop, so Pass moves both on, and a limit can be checked just before and just after it. Two
 * short tests at the end need no connection at all.
 */
#include <gtest/gtest.h>

#include "game/services/online/live_status.h"
#include "game/services/online/selection_signals.h"
#include "tests/game/services/online/test_network.h"

namespace game {
namespace {

struct PlayConnectionTest : testing::Test {
  PlayConnectionTest() {
    std::tie(host, guest) = time.Meet("11", "22");
    // Kept in a field because a subscription ends when it is dropped.
    subscriptions = {
        host->DisconnectPlayerHandler.Subscribe([this](const std::string& text) { losses.push_back(text); }),
        host->DisconnectEnemyHandler.Subscribe([this] { ++enemyLosses; })};
    // Set after the meeting, so sent begins empty and holds nothing of the handshake.
    network.OnPassage = [this](MemoryNetwork::Passage& passage) {
      if (passage.isToServer && passage.member == "11") sent.push_back(passage.message);
    };
  }
  // Both ends have to switch. From then on a lost line is followed by attempts to reconnect;
  // before, it is reported as final.
  void BeginBattle() {
    host->SwitchPvPConnectionMethod();
    guest->SwitchPvPConnectionMethod();
  }
  int Sent(std::string_view action) const {
    return std::ranges::count_if(sent,
                                 [&](const JsonNode& message) { return message["data"]["action"].Value() == action; });
  }

  // The order matters: time refers to the network, and the connections and subscriptions go before
  // what they use.
  FrameLoop loop;
  MemoryNetwork network;
  DrivenTime time{network};
  std::shared_ptr<PvPPlayConnection> host, guest;
  std::vector<JsonNode> sent;  // by the host
  std::vector<std::string> losses;
  int enemyLosses = 0;
  std::vector<Subscription> subscriptions;
};

TEST_F(PlayConnectionTest, SpeaksInTextsAlone) {
  host->Game(CommandType::SELECT_CONSUMESOUL, SelectionSignal{CommandType::SELECT_CONSUMESOUL, "", 1, 250}.ToContent());
  host->CreateRoom("pvp", "22", "FD", JsonNode::Object({{"deck_kind", "normal"}, {"rival", "33"}}), {}, {});
  ASSERT_EQ(sent.size(), 2u);
  // Typed writing would show numbers and booleans without quotes, so the quotes prove that texts
  // were sent.
  EXPECT_EQ(sent[0].Write(JsonScalars::Typed),
            R"({"memid":"11","data":{"action":"game","roomid":"1","content":)"
            R"({"cssInfo":{"consume3":"True","time":"250"},"cmd":"SELECT_CONSUMESOUL"}}})");
  // The rival of the additional fields, "33", prevails over the argument "22".
  EXPECT_EQ(sent[1]["data"].Write(JsonScalars::Typed),
            R"({"invite_type":"pvp","action":"create","rival":"33","pvp_type":"FD","deck_kind":"normal"})");
}

// Commands that nobody listens for are kept, the latest of each kind: the second DECK_NO replaces
// the first. The live status is not kept.
TEST_F(PlayConnectionTest, KeepsTheLatestCommandForWhoeverAsksAndDropsWhatComesTooLate) {
  for (const int number : {1, 2}) guest->Game(CommandType::DECK_NO, JsonNode::Object({{"deck_no", number}}));
  guest->Game(CommandType::OPPONENT_LIVE_STATUS);
  guest->Game(CommandType::WHO);
  time.Pass(0.3);
  EXPECT_EQ(host->Pending(), (std::vector{CommandType::DECK_NO, CommandType::WHO}));

  std::vector<int> numbers;
  int timeouts = 0;
  const auto take = [&](const JsonNode& content) { numbers.push_back(WireInteger(content["deck_no"])); };
  // Takes the kept number 2 at once and uses it up, so the next listener finds nothing and runs
  // into its two seconds.
  host->CheckPendingCommandOrListenOneShot(CommandType::DECK_NO, take);
  host->CheckPendingCommandOrListenOneShot(CommandType::DECK_NO, take, 2, [&] { ++timeouts; });
  time.Pass(2.2);
  // Comes after the listener has timed out; it reaches nobody and is not kept either.
  guest->Game(CommandType::DECK_NO, JsonNode::Object({{"deck_no", 3}}));
  time.Pass(0.3);
  EXPECT_EQ(numbers, std::vector{2});
  EXPECT_EQ(timeouts, 1);

  host->UnSubscribeAll();
  EXPECT_EQ(host->Pending(), std::vector{CommandType::WHO});
  EXPECT_TRUE(host->Listening().empty());
}

// The guest has left for good, yet both sends succeed as far as the socket goes. The server's
// complaint arrives later and names no message, so the last sender gets it.
TEST_F(PlayConnectionTest, EachSendHasItsOwnSuccessAndTheLastOneHearsTheServer) {
  guest->LeaveThenDestroy();
  guest = nullptr;
  ASSERT_TRUE(time.Until([&] { return host->DisconnectedOpponent(); }));
  std::vector<std::string> heard;
  for (const std::string name : {"first", "second"}) {
    host->Game(
        CommandType::CHAT, [&, name] { heard.push_back(name); },
        [&, name](const std::string& error) { heard.push_back(name + " " + error); });
  }
  time.Pass(20);
  EXPECT_EQ(heard, (std::vector<std::string>{"first", "second", "second errors.play.offline.rival"}));
  EXPECT_EQ(enemyLosses, 0);  // who leaves has not dropped out
}

TEST_F(PlayConnectionTest, PingsOnlyWhenIdleAndGivesUpWithItsSocket) {
  // A message every two seconds leaves no idle time for a ping. The 4.5 quiet seconds after it
  // have room for two.
  for (int second = 0; second < 10; second += 2) {
    host->Game(CommandType::CHAT);
    time.Pass(2);
  }
  EXPECT_EQ(Sent("ping"), 0);
  time.Pass(4.5);
  EXPECT_EQ(Sent("ping"), 2);
  network.Cut("11");
  time.Pass(10);
  // One loss with an empty text, although ten seconds have passed: it is not reported again.
  EXPECT_EQ(losses, std::vector<std::string>{""});
}

TEST_F(PlayConnectionTest, AnOpponentHasFifteenSecondsToComeBack) {
  BeginBattle();
  // Ten seconds lie within the fifteen, so both ends return and no loss is counted.
  network.Cut("22", {.outage = 10});
  time.Pass(5);
  EXPECT_TRUE(host->IsOpponentDisconnected());
  EXPECT_TRUE(guest->IsPlayerDisconnected());
  time.Pass(30);
  EXPECT_EQ(enemyLosses, 0);
  EXPECT_FALSE(host->IsOpponentDisconnected() || guest->IsPlayerDisconnected());

  // This one never comes back: nothing at 14.5 seconds, the loss by 15.5.
  guest->Destroy();
  time.Pass(14.5);
  EXPECT_EQ(enemyLosses, 0);
  time.Pass(1);
  EXPECT_EQ(enemyLosses, 1);
}

TEST_F(PlayConnectionTest, WhoWasAwayHimselfDoesNotMissTheOthersReturn) {
  BeginBattle();
  guest->StopHeartBeat();  // he says nothing by himself
  network.Cut("22");
  time.Pass(1);
  // The host is away while the guest returns, and with no heartbeat the guest will not tell him
  // later. The host must find out by himself, or his fifteen seconds would run out.
  network.Cut("11", {.outage = 4});
  guest->Reconnect();
  time.Pass(30);
  EXPECT_EQ(enemyLosses, 0);
}

TEST_F(PlayConnectionTest, AReconnectionThatCannotSucceedEndsTheSession) {
  // Each case has the seconds after which nothing may have been told yet; 1.5 seconds later the
  // failure must have been told, once. A long outage is borne for 12 seconds, while a wrong
  // session or room ends things after one. The lambdas hold host by reference and so spoil the
  // pair that has just met.
  const std::pair<std::function<void()>, double> CASES[] = {
      {[&] { network.Cut("11", {.outage = 100}); }, 12},
      {[&] { network.RefusesConnections = true, network.Cut("11"); }, 3},
      {[&] { network.ValidSession = "another", network.Cut("11"); }, 1},
      {[&] { host->RoomId = "99", network.Cut("11"); }, 1}};
  for (const auto& [spoil, seconds] : CASES) {
    // Ends the previous pair and takes back what its case had spoiled, before the next two meet.
    network.Cut("11");
    network.RefusesConnections = false;
    network.ValidSession = "session";
    std::tie(host, guest) = time.Meet("11", "22");
    std::vector<std::string> told;
    const Subscription loss =
        host->DisconnectPlayerHandler.Subscribe([&](const std::string& text) { told.push_back(text); });
    host->SwitchPvPConnectionMethod();
    spoil();
    time.Pass(seconds);
    EXPECT_TRUE(told.empty()) << seconds;
    time.Pass(1.5);
    EXPECT_EQ(told, std::vector{std::string(PvPPlayConnection::CONNECTION_FAILED)}) << seconds;
  }
}

TEST_F(PlayConnectionTest, AnUnreadableMessageIsAnErrorOfTheSocket) {
  network.DeliverText("11", "00ff");
  time.Pass(0.2);
  EXPECT_TRUE(host->Disconnected());
  EXPECT_EQ(losses.size(), 1u);
  std::string error;
  // The socket is gone, so the error comes during the call, without any time passing.
  host->Game(CommandType::CHAT, nullptr, [&](const std::string& text) { error = text; });
  EXPECT_EQ(error, "WebSocket is null.");
}

TEST_F(PlayConnectionTest, AListenerMayEndItsConnection) {
  // They belong to the connection that the listener is about to destroy.
  subscriptions.clear();
  // The fixture's pointer is emptied first, so the connection may lose its last owner inside its
  // own callback. The second message then finds nobody.
  host->ListenOneShot(CommandType::CHAT, [&](const JsonNode&) { std::exchange(host, nullptr)->Destroy(); });
  guest->Game(CommandType::CHAT);
  guest->Game(CommandType::CHAT);
  EXPECT_TRUE(time.Until([&] { return guest->IsOpponentDisconnected(); }, 1));
}

// Digits in the host name or the path are no port, and neither is the ":80" behind a slash. The
// port may also end the address.
TEST(PvPConnection, ReplacesOnlyAPortEighty) {
  EXPECT_EQ(PvPConnection::WithReservedPort("ws://play80.example.com:80/room80"),
            "ws://play80.example.com:10080/room80");
  EXPECT_EQ(PvPConnection::WithReservedPort("ws://example.com:80"), "ws://example.com:10080");
  EXPECT_EQ(PvPConnection::WithReservedPort("ws://example.com:8080/a:80"), "ws://example.com:8080/a:80");
}

TEST(OpponentEcho, ATokenGetsItsReplyOrItsTimeout) {
  FrameLoop loop;
  OpponentEcho echo;
  std::string heard;
  for (const std::string token : {"a", "b"}) {
    echo.Register(
        token, [&, token] { heard += token + "!"; }, [&, token] { heard += token + "?"; });
  }
  // A token that is still waiting may not be registered twice.
  EXPECT_THROW(echo.Register("a", {}, {}), std::logic_error);
  echo.GotReply("b");
  // Six seconds let "a" time out; "b" has had its reply and must not be heard again.
  for (int frame = 0; frame < 60; ++frame) loop.Frame(0.1f);
  EXPECT_EQ(heard, "b!a?");
  EXPECT_FALSE(echo.HasToken("a"));
}

}  // namespace
}  // namespace game
