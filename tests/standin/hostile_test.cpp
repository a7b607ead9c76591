// Somebody whose client sends whatever it likes, beside one who just plays. asked.txt has what an honest client asks
// for, a line for each way to ask; each of its values is sent as no screen would.
#include <map>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/game_server.h"
#include "standin/play/play_server.h"
#include "tests/standin/requests.h"
#include "tests/temporary_directory.h"

namespace standin {
namespace {

// The odd values below contain both ids, as "01001" and "1002", so a change here has to be made
// there too.
constexpr std::int64_t BAD = 1001, GOOD = 1002;

// A whole server with two players logged in. Requests take the way of real ones, enciphered and
// with a session, so the deciphering and reading of them is tested as well.
struct SlowHostility : testing::Test {
  SlowHostility() {
    server.play = &play;
    for (const std::int64_t id : {BAD, GOOD}) {
      // Nobody has a session yet: sessions[0] creates an empty text, and the login is sent with
      // that.
      const JsonNode entered =
          Ask(0, "/auth/uuid", JsonNode::Object({{"user_id", id}, {"tembril_player_token", TokenOf(id)}}));
      sessions[id] = entered["data"]["session"].Value();
    }
  }

  static constexpr const char* SECRET = "secret";
  static std::string TokenOf(std::int64_t id) { return "desktop-" + NumberText(id) + "-" + SECRET; }

  // Wraps the data with the sender's session and moves the clock on by 20 milliseconds, so no two
  // requests come at the same moment.
  JsonNode Ask(std::int64_t who, std::string_view path, const JsonNode& data = JsonNode::Object()) {
    const JsonNode request = JsonNode::Object({{"session", sessions[who]}, {"data", data}});
    return server.Answer(path, "data=" + cipher.Encipher(request.Write()), {}, now += 20);
  }
  // The answer is gone when this returns, so its status is copied into a string of its own.
  std::string Status(std::int64_t who, std::string_view path, const JsonNode& data = JsonNode::Object()) {
    return std::string(Ask(who, path, data)["status"].Value());
  }

  double now = 1798254000000.0;  // 2026-12-26
  TemporaryDirectory folder;
  Catalog catalog{SourcePath("content"), "http://localhost", {"experienced"}};
  PayloadCipher cipher{ToHex("a key of sixteen"), 7};
  PlayServer play{"a key of sixteen", [](std::string_view, std::string_view) { return true; }};
  // Stays below the folder, the catalog, the cipher and the clock, which it is built from. Members
  // are destroyed in reverse, so the server goes before the folder that holds its database.
  GameServer server{folder / "world.sqlite", catalog, cipher, now};
  std::map<std::int64_t, std::string> sessions;
};

// Nested(2) is [["1"]], and Nested(0) the bare "1".
JsonNode Nested(int depth) {
  JsonNode node = "1";
  for (; depth > 0; --depth) node = JsonNode::Array({node});
  return node;
}

// That value, and each below it, replaced by `odd`. `send` gets the whole each time.
void ReplaceEach(const JsonNode& whole, JsonNode place, const JsonNode& odd, const std::function<void()>& send) {
  // Walks over a copy of the members, because Set changes `place` during the loop. The caller's
  // `send` writes its own node, so this relies on a copied JsonNode sharing its contents with the
  // first.
  for (const JsonMember& member : std::vector(place.Members().begin(), place.Members().end())) {
    const std::string key(member.Key());
    place.Set(key, odd);
    send();
    // The value is put back before the descent, so one place is odd at a time: {"a": {"b": 1}} is
    // sent as {"a": odd} and then as {"a": {"b": odd}}.
    place.Set(key, member.value);
    ReplaceEach(whole, member.value, odd, send);
  }
  // Of an array the first two items are replaced, which keeps long lists from multiplying the
  // requests.
  for (std::size_t i = 0; i < std::min<std::size_t>(place.Count(), 2) && place.Kind() == JsonKind::Array; ++i) {
    const JsonNode item = place[i];
    place.Set(i, odd);
    send();
    place.Set(i, item);
    ReplaceEach(whole, item, odd, send);
  }
}

TEST_F(SlowHostility, BreaksNothingForAnybody) {
  // Among them are the largest numbers of 32 and 64 bits, one that is beyond 64, ids of either
  // player, a text of 100,000 characters and 400 nested arrays.
  const std::vector<JsonNode> odd = {JsonNode(),
                                     "-1",
                                     "0",
                                     "2147483647",
                                     "9223372036854775807",
                                     "9223372036854775808",
                                     "NaN",
                                     "-Infinity",
                                     "1e300",
                                     "0.5",
                                     "01001",
                                     "1002",
                                     "1002000001",
                                     "800001",
                                     "2000000001",
                                     "<b>{0}%s'\"\n",
                                     std::string(100'000, 'x'),
                                     JsonNode::Null(),
                                     Nested(400),
                                     JsonNode::Object({{"card_id", "c01"}})};
  // Taken before the first odd request, as the measure for the comparison at the end.
  const std::string goods = Ask(GOOD, "/cardbox/list")["data"].Write();
  // Failures are collected and reported after the loops, so that one does not hide the others, and
  // equal ones appear once.
  std::set<std::string> failures;
  const auto send = [&](const std::string& path, const JsonNode& data) {
    const JsonNode answer = Ask(BAD, path, data);
    // Without taking over the new session, each later request would be refused for its session and
    // would test nothing; the assertion below watches over that.
    if (answer["data"].Has("session")) sessions[BAD] = answer["data"]["session"].Value();  // his device is a new one
    ASSERT_NE(answer["status"].Value(), "errors.session.invalid") << path;
    // Other refusals are fair answers to nonsense. The data is cut to 300 characters because a
    // value may be very long.
    if (answer["status"].Value() == "unregister.error") failures.insert(path + " " + data.Write().substr(0, 300));
  };
  // Empty data first, for every route, whether asked.txt names it or not.
  for (const auto& [path, route] : AllRoutes(catalog)) send(path, JsonNode::Object());
  for (const std::string& line : Split(ReadFile(SourcePath("tests/standin/asked.txt")), "\n")) {
    // A line is a path, a space and the JSON. Lines without a space, such as an empty last one,
    // are skipped.
    const std::size_t end = line.find(' ');
    if (end == std::string::npos) continue;
    const std::string path = line.substr(0, end);
    const JsonNode data = JsonNode::Parse(line.substr(end + 1));
    // With 20 odd values, a flat request of three members is sent 60 times, and then once as it
    // was.
    for (const JsonNode& each : odd) ReplaceEach(data, data, each, [&] { send(path, data); });
    send(path, data);
    EXPECT_EQ(Status(GOOD, "/top/info"), "0") << "after " << path;
  }
  for (const std::string& failure : failures) ADD_FAILURE() << failure;

  // Nothing that the other sent may have touched his cards, down to the last character of the
  // answer.
  EXPECT_EQ(Ask(GOOD, "/cardbox/list")["data"].Write(), goods);
  const JsonNode deck =
      JsonNode::Object({{"opponent_user_id", GOOD}, {"opponent_deck_no", 1}, {"deck_kind", "normal"}});
  EXPECT_NE(Status(BAD, "/pvpbattle/opponentdeck", deck), "0");
  for (const char* path :
       {"/member/getuserdata", "/friend/list", "/mission/list", "/custombattle/info", "/custombattle/pickup",
        "/classmatch/info", "/cup/info", "/royalbattle/info", "/skarvel/info", "/gacha/list", "/custombattle/recommend",
        "/shop/status", "/profilecard/list"})
    EXPECT_EQ(Status(GOOD, path), "0") << path;
  // He looks at the hostile player, whose own data may hold whatever was accepted from him.
  for (const char* path : {"/friend/getuserdata", "/pvpbattle/opponent"})
    EXPECT_EQ(Status(GOOD, path, JsonNode::Object({{"user_id", BAD}, {"opponent_is_npc", false}})), "0") << path;
  // The search has to offer a computer, not the hostile player. Its id and then the number of the
  // battle are carried through to the result.
  const JsonNode found =
      Ask(GOOD, "/pvpbattle/quicksearch", JsonNode::Object({{"deck_no", 1}, {"deck_kind", "normal"}}));
  EXPECT_EQ(found["data"]["is_npc"].Value(), "true") << found.Write();
  const JsonNode battle = Ask(GOOD, "/pvpbattle/start",
                              JsonNode::Object({{"pvp_type", "QU"},
                                                {"opponent_user_id", found["data"]["user_id"]},
                                                {"opponent_is_npc", true},
                                                {"owner_deck_kind", "normal"},
                                                {"owner_deck_no", 1}}));
  EXPECT_EQ(Status(GOOD, "/pvpbattle/regist",
                   JsonNode::Object({{"pvp_battle_no", battle["data"]["pvp_battle_no"]}, {"result", "win"}})),
            "0")
      << battle.Write();
  // Deletion comes last, since it ends the honest player's account. It needs the token that the
  // check hands out, and the other player must be able to go on afterwards.
  const JsonNode check = Ask(GOOD, "/auth/userdeletecheck");
  EXPECT_EQ(
      Status(GOOD, "/auth/userdelete", JsonNode::Object({{"user_delete_token", check["data"]["user_delete_token"]}})),
      "0");
  EXPECT_EQ(Status(BAD, "/top/info"), "0");
}

}  // namespace
}  // namespace standin
