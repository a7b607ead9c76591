/*
 * Checks that a store kept by an earlier program is carried forward by BringUpToDate and that play
 * goes on from what it held. Some tests imitate such a store: they put records into the fixture's
 * store, erase or lower the "steps" entry, and only then bring it up to date. Others copy a kept
 * world.sqlite into a temporary folder, so that the kept file itself stays as it is. The
 * reached.txt beside it holds the moment to go on from in its first line, and then names with the
 * numbers that must still be reached.
 */
#include "standin/older_worlds.h"

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/dates.h"
#include "standin/game_server.h"
#include "tests/standin/requests.h"
#include "tests/temporary_directory.h"
#include "tools/drive/reached.h"

namespace standin {
namespace {

struct OlderWorlds : Requests {
  static constexpr std::int64_t ANN = 1, HE = 1001, BOB = 1002;  // the latter two live in a world of tests/older

  OlderWorlds() : Requests({"experienced", "comeback_bonus"}) {}

  // Writes a day as the number of the moment at which it begins, the form in which the records
  // below hold their days.
  static std::string Day(double moment) { return NumberText(Beginning(DateHere(moment))); }
};

TEST(NewerWorlds, AreLeftAlone) {
  const TemporaryDirectory folder;
  Store store(folder / "world.sqlite");
  BringUpToDate(store);
  // A second run over a store that is already up to date must pass without complaint.
  EXPECT_NO_THROW(BringUpToDate(store));
  // A count beyond the steps that this program has: the store is refused, and the count must still
  // be there afterwards.
  store.Put("world", "steps", "1000");
  EXPECT_THROW(BringUpToDate(store), NewerWorld);
  EXPECT_EQ(store.Get("world", "steps"), "1000");
}

TEST_F(OlderWorlds, KeepASignInThatAllHadInCommonOnlyForWhoLivesAlone) {
  // The order matters. ANN enters first and is alone in the store, so the link to her is kept; in
  // the second round HE has joined her, and the same link must go.
  for (const std::int64_t id : {ANN, HE}) {
    Enter(id);
    store.Put("link googleid", "google-id-token", NumberText(ANN));
    store.Put("document links", NumberText(ANN), R"({"googleid": "google-id-token"})");
    // Without the count, BringUpToDate goes through its steps again, now over the records just
    // written.
    store.Erase("world", "steps");
    BringUpToDate(store);
    EXPECT_EQ(store.Get("link googleid", "google-id-token").has_value(), id == ANN);
    EXPECT_EQ(Ask(ANN, "/auth/userdeletecheck")["google_id_link"].Value(), id == ANN ? "true" : "false");
  }
}

// Thirteen of its fourteen rewards were his, or he was still away.
TEST_F(OlderWorlds, GoOnWithTheBonusForAReturn) {
  Enter(ANN);
  const JsonNode thirteen = JsonNode::Object({{"progress", 12}, {"day", Day(now - DAY)}, {"times", 13}});
  const JsonNode begun = JsonNode::Object(
      {{"last day", Day(now - DAY)}, {"returned", Day(now - 13 * DAY)}, {"comeback_login_bonus", thirteen}});
  const JsonNode away = JsonNode::Object({{"last day", Day(now - 35 * DAY)}});
  // Rewards are numbered from zero: who has had thirteen is told "13", the last of the fourteen,
  // and who has been away for 35 days begins at "0".
  for (const auto& [record, reward] : {std::pair(begun, "13"), {away, "0"}}) {
    store.Put("document login bonuses", NumberText(ANN), record.Write());
    store.Erase("world", "steps");
    BringUpToDate(store);
    EXPECT_EQ(Ask(ANN, "/member/loginbonus")["comeback_login_bonus"]["dist_reward"].Value(), reward) << record.Write();
  }
}

// Somebody stands in each mode, leads in a tournament of his own, and has won a free draw whose term is over; somebody
// else is in the midst of a battle. All is as the program told it that has kept it, and ends as it should.
TEST_F(OlderWorlds, GoOnWithAllStandings) {
  const TemporaryDirectory folder;
  const std::string older = SourcePath("tests/older/2026-12-29/");
  WriteFile(folder / "world.sqlite", ReadFile(older + "world.sqlite"));
  Store world(folder / "world.sqlite");
  BringUpToDate(world);
  const std::vector<std::string> told = Split(ReadFile(older + "reached.txt"), "\n");
  const double then = ReadNumber<double>(told.at(0));
  // The fixture's own catalog is made with "experienced" and "comeback_bonus"; this world is
  // played without them.
  const Catalog usual(SourcePath("content"), "http://localhost", {});
  drive::Reached reached = drive::ReachedBy(HE, then, world, usual);
  // The first piece was the moment, and the last is what follows the final line break, so both are
  // left out.
  for (std::size_t i = 1; i + 1 < told.size(); ++i) {
    const std::vector<std::string> line = Split(told[i], " ");
    EXPECT_GE(reached[line.at(0)], ReadNumber<int>(line.at(1))) << line[0];  // he had lost something on a journey
  }

  // Ask works on the fixture's store, so requests to this world are put together by hand. What has
  // ended is settled before the route answers, and Save comes last, so that the next request finds
  // what this one changed. The player must exist, as Find is dereferenced unchecked.
  const auto ask = [&](const char* path, double now, std::int64_t who = HE, std::string_view data = "{}") {
    Call call(JsonNode::Parse(data), now, world, usual, "");
    call.SetCaller(*call.Find(who));
    SettleEnded(call);
    const JsonNode answer = AllRoutes(usual).at(path).answer(call);
    call.Save();
    return answer;
  };
  const JsonNode gachas = ask("/gacha/list", then)["gacha"];
  EXPECT_TRUE(std::ranges::any_of(gachas.Items(), [](const JsonNode& gacha) {
    return gacha["gacha_id"].Value() == "one_more" && gacha["price"].Value() == "0";
  }));
  // The number is that of the battle in which BOB was when the world was kept; no test code begins
  // it.
  const JsonNode won = ask("/pvpbattle/regist", then, BOB, R"({"pvp_battle_no": "100002", "result": "win"})");
  EXPECT_TRUE(won.Has("rank_after"));
  // Each request settles what has ended by its own moment, so the moments only go forward: ten
  // days on for three of the modes, a hundred for the last.
  const JsonNode home = ask("/top/info", then + 10 * DAY);
  for (const char* result : {"class_match_last_season_result", "cup_result", "royal_battle_result"})
    EXPECT_TRUE(home.Has(result)) << result;
  EXPECT_TRUE(ask("/top/info", then + 100 * DAY).Has("skarvel_result"));
}

// Somebody had made a tournament at no time at all.
TEST_F(OlderWorlds, GoOnBesideWhatCannotBeSettled) {
  const TemporaryDirectory folder;
  const std::string older = SourcePath("tests/older/2026-12-29/");
  WriteFile(folder / "world.sqlite", ReadFile(older + "world.sqlite"));
  {
    // The inner block closes this store before the server opens the same file.
    Store world(folder / "world.sqlite");
    for (const std::string& id : world.Keys("tournament")) {
      JsonNode tournament = JsonNode::Parse(world.Get("tournament", id).value());
      // No comparison of order with NaN holds, so these moments are neither before nor after any
      // other.
      for (const char* time : {"entry_from", "battle_from", "battle_to"}) tournament.Set(time, "NaN");
      world.Put("tournament", id, tournament.Write(JsonScalars::Typed));
    }
  }
  const double then = ReadNumber<double>(Split(ReadFile(older + "reached.txt"), "\n").at(0));
  // BringUpToDate is not called here: the server is given the file just as it was left.
  GameServer server(folder / "world.sqlite", catalog, {ToHex("a key of sixteen"), 7}, then);
  for (const std::int64_t who : {HE, BOB})
    EXPECT_NO_THROW(server.ActFor(who, then, [](Call&) { return JsonNode::Object(); })) << who;
}

// He has lived in Japan, and days were known by the moments at which they began there.
TEST_F(OlderWorlds, GoOnInAnyTimeZone) {
  const std::string older = SourcePath("tests/older/2026-12-30/");
  const std::vector<std::string> told = Split(ReadFile(older + "reached.txt"), "\n");
  const double then = ReadNumber<double>(told.at(0));
  const Catalog usual(SourcePath("content"), "http://localhost", {"all_login_bonuses"});
  // In these names the sign is reversed: "JST-9" is nine hours ahead of UTC, "IST-5:30" five and a
  // half.
  for (const char* place : {"JST-9", "CET-1", "UTC0", "IST-5:30", "NZST-12"}) {
    // The zone is set before the update, so that both the update and the play after it happen
    // there. Each round takes a fresh copy, because the last one has already been brought up to
    // date.
    const InZone zone(place);
    const TemporaryDirectory folder;
    WriteFile(folder / "world.sqlite", ReadFile(older + "world.sqlite"));
    Store world(folder / "world.sqlite");
    BringUpToDate(world);
    drive::Reached reached = drive::ReachedBy(HE, then, world, usual);
    for (std::size_t i = 1; i + 1 < told.size(); ++i) {
      const std::vector<std::string> line = Split(told[i], " ");
      // What this list tells depends on the hour, which differs from place to place, so it is let
      // off the comparison.
      const bool growsByTheHour = line.at(0).starts_with("/mission/list/all");
      EXPECT_TRUE(growsByTheHour || reached[line[0]] >= ReadNumber<int>(line.at(1))) << place << " " << told[i];
    }
  }
}

// She has done something for a board that was over before the update, and for a pair's tag; then she went on.
TEST_F(OlderWorlds, PayWhatNobodyHadAskedFor) {
  Enter(ANN);
  store.Put("world", "first day", Day(now));
  const auto deed = [](double day) {
    return JsonNode::Object({{"ever", 1}, {"days", JsonNode::Object({{Day(day), 1}})}});
  };
  store.Put("document deeds", NumberText(ANN),
            JsonNode::Object({{"power_up", deed(now)}, {"login", deed(now + 30 * DAY)}}).Write());
  store.Put("document colosseum", NumberText(ANN), R"({"tag01":{"point":0,"battles":30,"wins":30,"streak":30}})");
  // Lowered rather than erased, so that the update goes on from step 13.
  store.Put("world", "steps", "13");
  // The days above were written in the zone before this one; the update has to understand them
  // from another, ten hours behind UTC.
  const InZone elsewhere("HST10");
  BringUpToDate(store);
  // One day past the later of the two deeds, which lies 30 days ahead.
  now += 31 * DAY;
  const JsonNode gifts = Ask(ANN, "/giftbox/list", JsonNode::Object({{"range_from", 1}, {"count", 100}}))["gift_box"];
  // Exactly one: none would mean that the board was left unpaid, two that it was paid twice.
  EXPECT_EQ(std::ranges::count_if(gifts.Items(),
                                  [](const JsonNode& gift) {
                                    return gift["evoitem_id"].Value() == "jewel_dragon" &&
                                           Contains(gift["title"].Value(), "星めぐり");
                                  }),
            1);
  EXPECT_TRUE(Record(ANN).purse.Of("tag", "flame") > 0);
}

// Its program does not know yet that the move has taken place.
TEST_F(OlderWorlds, GoOnWithAMoveToAnotherDevice) {
  Enter(ANN);
  // The token goes straight into the store, as if the move were under way. ANN then asks as
  // herself, and must be told her own id again.
  store.Put("activation", "token", NumberText(ANN), now + DAY);
  const JsonNode token = JsonNode::Object({{"activate_token", "token"}});
  EXPECT_EQ(Ask(ANN, "/auth/activatedevice", token)["user_id"].Value(), NumberText(ANN));
}

}  // namespace
}  // namespace standin
