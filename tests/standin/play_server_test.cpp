/*
 * Runs a PlayServer and talks to it over web sockets, as the programs of two players would. Each
 * Peer encrypts its JSON with the shared key, and its socket callbacks put whatever arrives into a
 * queue from which the test takes it in order. Answers and pushed messages share that queue, so a
 * test has to take every message it expects before it compares the next. The first test follows
 * one room from creation to re-entry, while PlayServerRoom gives the others a room that both
 * players have already joined.
 */
#include "standin/play/play_server.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <deque>

#include "engine/base/crypt.h"
#include "engine/net/websocket.h"

namespace standin {
namespace {

const std::string KEY = "sixteen-byte-key";

// A client that says one thing and waits for the next answer.
class Peer {
 public:
  // The callbacks hold their own pointer to the mailbox, so a message that arrives while the Peer
  // is being destroyed still finds it alive. Waiting for "opened" comes before the first send, and
  // Say takes the answer to the auth, which would otherwise be the test's first Next().
  Peer(engine::WebSocketClient& network, const std::string& url, std::string memberId)
      : memberId_(std::move(memberId)), mail_(std::make_shared<Mail>()) {
    socket_ = network.ConnectAsync(
        url, {.opened = [mail = mail_] { mail->Put("opened"); },
              .message =
                  [mail = mail_](const std::string& text) { mail->Put(engine::Decrypt(engine::FromHex(text), KEY)); }});
    Next();
    Say({{"action", "auth"}, {"session", "s"}});
  }

  std::string Next() { return mail_->Take(); }
  // Doesn't wait, so it suits messages that show their effect at the other peer. Say would take an
  // unrelated message here or wait out the time limit.
  void Tell(std::initializer_list<std::pair<std::string_view, JsonNode>> data) {
    const JsonNode message = JsonNode::Object({{"memid", memberId_}, {"data", JsonNode::Object(data)}});
    socket_->SendAsync(engine::ToHex(engine::Encrypt(message.Write(), KEY)));
  }
  std::string Say(std::initializer_list<std::pair<std::string_view, JsonNode>> data) {
    Tell(data);
    return Next();
  }
  void Quit() { socket_->Close(); }

 private:
  struct Mail {
    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::string> texts;
    void Put(std::string text) {
      std::lock_guard guard(lock);
      texts.push_back(std::move(text));
      changed.notify_all();
    }
    // A message already in the queue is returned at once. After ten seconds without one the result
    // is "nothing", which equals no expected answer, so a missing message fails a comparison
    // instead of hanging the test.
    std::string Take() {
      std::unique_lock guard(lock);
      if (!changed.wait_for(guard, std::chrono::seconds(10), [&] { return !texts.empty(); })) return "nothing";
      std::string text = texts.front();
      texts.pop_front();
      return text;
    }
  };
  std::string memberId_;
  std::shared_ptr<Mail> mail_;
  std::shared_ptr<engine::WebSocket> socket_;
};

TEST(PlayServer, BringsTwoPlayersTogether) {
  PlayServer server(KEY, [](std::string_view session, std::string_view) { return session == "s"; });
  engine::WebSocketClient network;
  Peer host(network, server.PlayUrl(), "11"), waiting(network, server.LiveUrl(), "22");
  EXPECT_EQ(host.Say({{"action", "game"}, {"content", JsonNode::Object()}}),
            R"({"success":false,"data":{"message":"errors.play.offline.rival"}})");

  // Player 33 has no connection yet, so he can't be invited.
  EXPECT_EQ(host.Say({{"action", "create"}, {"rival", "33"}}),
            R"({"success":false,"data":{"message":"errors.play.offline.rival"}})");
  // Only the connection to LiveUrl() counts as listening: 11 is connected too, but to PlayUrl().
  EXPECT_TRUE(server.IsListening("22"));
  EXPECT_FALSE(server.IsListening("11"));
  EXPECT_EQ(host.Say({{"action", "create"}, {"rival", "22"}, {"pvp_type", "FRIEND"}}),
            R"({"success":true,"data":{"action":"create","roomid":"1"}})");
  EXPECT_EQ(waiting.Next(), R"({"success":true,"data":{"action":"invited","roomid":"1","server":")" + server.PlayUrl() +
                                R"(","owner":"11","pvp_type":"FRIEND"}})");

  // Player 22 now has two sockets: the one that received the invitation and this one for the play
  // itself.
  Peer guest(network, server.PlayUrl(), "22");
  EXPECT_EQ(guest.Say({{"action", "enter"}, {"roomid", "1"}}),
            R"({"success":true,"data":{"action":"enter","client":"22","owner":"11","roomid":"1"}})");
  EXPECT_EQ(host.Next(), R"({"success":true,"data":{"action":"comein","owner":"11"}})");
  guest.Tell({{"action", "game"}, {"roomid", "1"}, {"content", JsonNode::Object({{"cmd", "WHO"}})}});
  EXPECT_EQ(host.Next(), R"({"success":true,"data":{"action":"game","content":{"cmd":"WHO"}}})");

  Peer third(network, server.PlayUrl(), "33");
  EXPECT_EQ(third.Say({{"action", "enter"}, {"roomid", "1"}}),
            R"({"success":false,"data":{"message":"errors.play.overcount.room"}})");
  guest.Quit();
  // Taking the disconnect first makes sure that the server has noticed the free place before 22
  // enters again.
  EXPECT_EQ(host.Next(), R"({"success":true,"data":{"action":"disconnect"}})");
  Peer again(network, server.PlayUrl(), "22");
  again.Say({{"action", "enter"}, {"roomid", "1"}});
  EXPECT_EQ(host.Next(), R"({"success":true,"data":{"action":"comein","owner":"11"}})");
}

// The server is declared before the network and the peers because their initializers ask it for
// its addresses, and so it is also destroyed after them. Each test has a new server, which is why
// the room is always "1". The constructor takes the host's "comein" from his queue, but leaves the
// invitation in that of the waiting peer.
struct PlayServerRoom : testing::Test {
  PlayServerRoom() {
    host.Say({{"action", "create"}, {"rival", "22"}});
    guest.Say({{"action", "enter"}, {"roomid", "1"}});
    host.Next();
  }
  void HostSends(const char* command) {
    host.Tell({{"action", "game"}, {"content", JsonNode::Object({{"cmd", command}})}});
  }
  static std::string Relayed(const std::string& command) {
    return R"({"success":true,"data":{"action":"game","content":{"cmd":")" + command + R"("}}})";
  }

  PlayServer server{KEY, [](std::string_view, std::string_view) { return true; }};
  engine::WebSocketClient network;
  Peer host{network, server.PlayUrl(), "11"}, waiting{network, server.LiveUrl(), "22"};
  Peer guest{network, server.PlayUrl(), "22"};
};

TEST_F(PlayServerRoom, ForgetsTheOldSocketOfWhoeverEntersAgain) {
  Peer again(network, server.PlayUrl(), "22");
  again.Say({{"action", "enter"}, {"roomid", "1"}});
  EXPECT_EQ(host.Next(), R"({"success":true,"data":{"action":"comein","owner":"11"}})");
  // The old socket closes after its player has entered with a new one. That must not count as his
  // leaving: the chat still reaches the new socket, and the host's next message is the pong, not a
  // disconnect.
  guest.Quit();
  HostSends("CHAT");
  EXPECT_EQ(again.Next(), Relayed("CHAT"));
  EXPECT_EQ(host.Say({{"action", "ping"}}), R"({"success":true,"data":{"action":"pong"}})");
}

TEST_F(PlayServerRoom, EndsWhenItsGuestHasLeftAndItsHostWhoWasCutOffOpensAnother) {
  host.Quit();
  EXPECT_EQ(guest.Next(), R"({"success":true,"data":{"action":"disconnect"}})");
  guest.Say({{"action", "leave"}});
  Peer again(network, server.PlayUrl(), "11");
  again.Say({{"action", "create"}, {"rival", "22"}});
  EXPECT_EQ(guest.Say({{"action", "enter"}, {"roomid", "1"}}),
            R"({"success":false,"data":{"message":"errors.play.closed.room"}})");
}

TEST_F(PlayServerRoom, LosesAndDelaysChosenMessagesAndKeepsTheirOrder) {
  server.Add({"WHO"});
  server.Add({"CHAT", "22", 1, 0.05});
  // Four commands go out and three arrive. The first WHO is lost and the last gets through, so the
  // rule is used up after one message. CHAT has a rule as well, yet DECK_NO, sent later, doesn't
  // overtake it.
  for (const char* command : {"WHO", "CHAT", "DECK_NO", "WHO"}) HostSends(command);
  for (const char* command : {"CHAT", "DECK_NO", "WHO"}) EXPECT_EQ(guest.Next(), Relayed(command));
  server.Cut("22");
  EXPECT_EQ(host.Next(), R"({"success":true,"data":{"action":"disconnect"}})");
}

}  // namespace
}  // namespace standin
