// What is earned is his who has earned it, whether or not he looks: once, and he is told. Each row of EARNED is tried
// in every way in which somebody can fail to be there. A new thing to be earned gets a row.
#include <array>
#include <memory>
#include <optional>
#include <set>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/features/colosseum.h"
#include "standin/features/missions.h"
#include "standin/features/tournaments.h"
#include "standin/numbers.h"
#include "standin/quests.h"
#include "standin/terms.h"
#include "tests/standin/requests.h"
#include "tools/drive/reached.h"

namespace standin {
namespace {

constexpr std::int64_t ANN = 1, BOB = 2;  // it is hers; he may be there

// A world with two people whose clock the tests move at will. Acts go through Do, which also
// gathers what Ann has been told, so a test can ask later whether she ever heard of a change. The
// helpers below bring about battles and tournaments in as few steps as the rules need.
struct Life : Requests {
  using Requests::Requests;

  void BeginWorld() {
    // Rebuilds the store in its old place, empty and in memory, so each trial starts from nothing
    // while references to it still lead to the new one.
    std::destroy_at(&store);
    std::construct_at(&store, ":memory:");
    now = 1750000000000.0;
    // Comes before anybody enters, so that the world is older than its people by daysBefore.
    Edition::Now(store, now - daysBefore * DAY, 1);  // its first one
    for (const std::int64_t who : {ANN, BOB}) Enter(who);
  }

  template <class Act>
  void Do(std::int64_t who, Act act, std::string_view data = "{}") {
    Requests::Do(who, act, JsonNode::Parse(data));
    if (who != ANN) return;
    // A change to the purse is reported as, say, "battle_coin_after"; cut at "_after", it leaves
    // "battle_coin", the first word of a row's what. Acts of Bob are passed over, since his
    // answers tell her nothing.
    for (const JsonMember& change : changes.Members()) told.emplace(Split(change.Key(), "_after")[0]);
  }
  JsonNode Ask(std::int64_t who, const std::string& path, std::string_view data = "{}") {
    JsonNode answer;
    // Runs the handler of the route inside this class's Do, so the answer's changes reach told.
    // Requests::Ask would go past it.
    Do(
        who, [&](Call& call) { answer = AllRoutes(catalog).at(path).answer(call); }, data);
    return answer;
  }
  void Count(std::int64_t who, const char* deed, int times = 1) {
    Do(who, [&](Call& call) { CountMission(call, deed, times); });
  }

  void WinInColosseum(std::int64_t who, int times = 1) {
    // Takes what the record writes for the client, and is thrown away: these victories are
    // prepared without a battle being fought.
    JsonNode answer = JsonNode::Object();
    for (int i = 0; i < times; ++i) Do(who, [&](Call& call) { RecordColosseumBattle(call, "tag01", true, answer); });
  }

  void BeginSeasonBattle() {
    // The start must carry the season and date of the day, so they are asked for first. The
    // opponent is Bob, a person and not an NPC, which is what the rows about season battles need.
    const JsonNode season = Ask(ANN, "/classmatch/info");
    JsonNode start = JsonNode::Parse(R"({"pvp_type":"CM","opponent_user_id":2,"opponent_is_npc":false,"owner_deck_no":1,
        "owner_deck_kind":"class_match","opponent_deck_no":1,"opponent_deck_kind":"class_match"})");
    start.Set("class_match_season", season["season"]).Set("class_match_date", season["date"]);
    Ask(ANN, "/pvpbattle/start", start.Write());
  }
  void EndOnlineBattle(std::int64_t who, const char* result) {
    // The number comes from the user data of whoever ends the battle, so Bob can end one that Ann
    // began. His "lose" is her victory.
    const JsonNode no = Ask(who, "/member/getuserdata")["pvp_battle_no"];
    Ask(who, "/pvpbattle/regist", JsonNode::Object({{"pvp_battle_no", no}, {"result", result}}).Write());
  }

  // Ann's, in which Bob takes part. Its battles begin in five minutes, and last for an hour.
  std::string OpenTournament(int coin = 0) {
    // Bob must give the same password to join. With 5 minutes for entry and 60 for battles, all is
    // over after 65 minutes.
    JsonNode form = JsonNode::Parse(R"({"custom_battle_name":"冬の陣","entry_duration_min":5,"battle_duration_min":60,
        "board_id_list":["1"],"password":"さくら","deck_kind":"normal","invite_user_id":[]})");
    // Switches off each of these rules.
    for (const char* no : {"allow_join_after_start", "exists_ranking_diff_point", "need_deck_type_combination",
                           "need_deck_type_control", "need_deck_type_beatdown", "need_deck_type_deck"})
      form.Set(no, false);
    Ask(ANN, "/custombattle/create", form.Set("bet_battle_coin", coin).Write());
    // The id is read from the info page afterwards, as both joining and recording need it.
    const std::string id(Ask(ANN, "/custombattle/info")["custom_battle_id"].Value());
    Ask(BOB, "/custombattle/join", R"({"password":"さくら","custom_battle_id":")" + id + R"("})");
    return id;
  }
  void WinIn(const std::string& tournament) {
    // Records a victory over Bob without a battle. The caller must first move the clock past the
    // entry, and not beyond the end.
    Do(ANN, [&](Call& call) {
      JsonNode answer = JsonNode::Object();
      RecordTournamentBattle(call, tournament, BOB, true, answer);
    });
  }

  int daysBefore = 0;          // of the world, until Ann and Bob come
  std::set<std::string> told;  // Ann, by answers to her: of what she has more or less
};

// One row of the table. A null function means that the step does not exist for this thing, and the
// tests skip it; finish alone is called without a check, so each row must have one. Plain function
// pointers keep the table constexpr, which is why the lambdas capture nothing and get the world as
// an argument.
struct Earning {
  const char* name;
  const char* what;  // "vc", "card c67", "tag sword"; in her purse, in her box or among her gifts
  int amount;
  void (*begin)(Life& life) = nullptr;   // up to where her program may die, as in the midst of a battle
  void (*finish)(Life& life) = nullptr;  // what earns it
  void (*byBob)(Life& life) = nullptr;   // the same by his act, without hers
  void (*take)(Life& life) = nullptr;    // where it may wait for her; refused when it has come by itself
  const char* page = "/top/info";        // where she looks for it
  bool isOfMission = false;              // else what missions bring besides does not count
  const char* variant = "experienced";   // of the world
};

// GoogleTest finds this by its name and prints the row's name where it would otherwise print
// bytes.
void PrintTo(const Earning& row, std::ostream* out) {
  *out << row.name;
}

// The amount is the gain between the end of begin and her return, not the size of the reward. What
// begin costs is already paid when the first measure is taken, while what finish costs is part of
// the difference.
constexpr Earning EARNED[] = {
    {.name = "daily_mission",
     .what = "battle_coin",
     .amount = 10,
     .finish = [](Life& life) { life.Count(ANN, "online_battle"); },
     .take = [](Life& life) { life.Ask(ANN, "/mission/receiveallreward", R"({"type": "daily"})"); },
     .page = "/mission/list",
     .isOfMission = true},
    {.name = "event_mission",
     .what = "card c67",
     .amount = 1,
     .finish = [](Life& life) { life.Count(ANN, "page news"); },
     .take = [](Life& life) { life.Ask(ANN, "/mission/receiveallreward", R"({"type": "event"})"); },
     .page = "/mission/list",
     .isOfMission = true},
    {.name = "mission_without_an_end",
     .what = "tag shield",
     .amount = 1,
     .finish = [](Life& life) { life.Count(ANN, "win"); },
     .take = [](Life& life) { life.Ask(ANN, "/mission/receiveallreward", R"({"type": "total"})"); },
     .page = "/mission/list",
     .isOfMission = true},
    {.name = "panel_mission",
     .what = "evoitem jewel_dragon",
     .amount = 1,
     .finish = [](Life& life) { life.Count(ANN, "power_up"); },
     .take = [](Life& life) { life.Ask(ANN, "/panelmission/opentab", R"({"tab_id": "second"})"); },
     .page = "/panelmission/list",
     .isOfMission = true},
    {.name = "first_clear_of_a_quest",
     .what = "card c44",
     .amount = 1,
     .begin =
         [](Life& life) {
           // Marks the first stage as cleared without a fight. The battle on the second is then
           // begun but not ended, which is where her program may die.
           life.Do(ANN, [](Call& call) { Quests::MarkCleared(call, Quests::Stage(call.catalog, "q1-1")); });
           life.Ask(ANN, "/battle/start", R"({"stage_id": "q1-2", "deck_no": "1"})");
         },
     .finish =
         [](Life& life) {
           // The number is fixed, not read from the start, so it holds only because this is the
           // first battle of a new world. One report of progress and one of the end suffice.
           const JsonNode end = JsonNode::Parse(
               R"({"battle_no": "1000001", "battle_id": "1", "result": "clear", "diff_enemy_hp": "0"})");
           for (const char* path : {"/battle/progress", "/battle/regist"}) life.Ask(ANN, path, end.Write());
         },
     .page = "/battle/quest"},
    {.name = "lead_in_damage_shared_with_another",
     .what = "tag wings",
     .amount = 1,
     .begin = [](Life& life) { life.Do(BOB, [](Call& call) { RecordMissionDamage(call, 1, 11'655); }); },
     .finish = [](Life& life) { life.Do(ANN, [](Call& call) { RecordMissionDamage(call, 1, 11'655); }); },
     .page = "/tag/list"},
    {.name = "tag_of_two_partners",
     .what = "tag heart",
     .amount = 1,
     .begin =
         [](Life& life) {
           // Makes the two partners. Three victories of hers and six of his are nine together; the
           // tenth, by either of them, earns the tag.
           life.Ask(BOB, "/colosseum/tagquicksearchsuccess", R"({"partner_user_id": "1"})");
           life.WinInColosseum(ANN, 3);
           life.WinInColosseum(BOB, 6);
         },
     .finish = [](Life& life) { life.WinInColosseum(ANN); },
     .byBob = [](Life& life) { life.WinInColosseum(BOB); },
     .page = "/tag/list"},
    {.name = "victory_over_a_person",
     .what = "tag sword",
     .amount = 1,
     .begin = [](Life& life) { life.BeginSeasonBattle(); },
     .finish = [](Life& life) { life.EndOnlineBattle(ANN, "win"); },
     .byBob = [](Life& life) { life.EndOnlineBattle(BOB, "lose"); },
     .page = "/tag/list"},
    {.name = "star_piece_for_a_victory",
     .what = "vc",
     .amount = 1,
     .begin = [](Life& life) { life.BeginSeasonBattle(); },
     .finish = [](Life& life) { life.EndOnlineBattle(ANN, "win"); },
     .byBob = [](Life& life) { life.EndOnlineBattle(BOB, "lose"); },
     .page = "/classmatch/info"},
    {.name = "tag_for_evolution_items",
     .what = "tag gem",
     .amount = 1,
     .finish = [](Life& life) { life.Do(ANN, [](Call& call) { call.Me().purse.Gain("evoitem", 20, "feather"); }); },
     .page = "/tag/list"},
    {.name = "stake_of_a_tournament_without_battles",
     .what = "battle_coin",
     .amount = 1,
     .begin =
         [](Life& life) {
           // Gives each the one coin that is staked.
           for (const std::int64_t who : {ANN, BOB})
             life.Do(who, [](Call& call) { call.Me().purse.Gain("battle_coin", 1); });
           // The stake is paid here, before the first measure. Nobody fights, so its return shows
           // as a gain of 1.
           life.OpenTournament(1);
         },
     .finish = [](Life& life) { life.now += DAY / 8; },
     .page = "/custombattle/info"},
    {.name = "stakes_of_a_tournament",
     .what = "battle_coin",
     .amount = 1,
     .begin =
         [](Life& life) {
           for (const std::int64_t who : {ANN, BOB})
             life.Do(who, [](Call& call) { call.Me().purse.Gain("battle_coin", 1); });
         },
     .finish =
         [](Life& life) {
           // Here the stake is paid after the measure: one coin goes out and the two stakes come
           // in, which again makes 1.
           const std::string id = life.OpenTournament(1);
           // DAY / 96 is a quarter of an hour: past the 5 minutes for entry and well within the
           // hour of battles.
           life.now += DAY / 96;
           life.WinIn(id);
           // Three hours more, so the tournament is over before she looks.
           life.now += DAY / 8;
         },
     .page = "/custombattle/info"},
    {.name = "place_in_a_tournament",
     .what = "tag crown",
     .amount = 1,
     .finish =
         [](Life& life) {
           const std::string id = life.OpenTournament();
           // The same times as above, but without a stake: the place alone brings the tag.
           life.now += DAY / 96;
           life.WinIn(id);
           life.now += DAY / 8;
         },
     .page = "/custombattle/info"},
    {.name = "third_tournament_held",
     .what = "tag heart",
     .amount = 1,
     .finish =
         [](Life& life) {
           // Three hours pass after each opening, so one tournament has ended before the next
           // begins, and the third has ended, too.
           for (int held = 0; held < 3; ++held, life.now += DAY / 8) life.OpenTournament();
         },
     .page = "/custombattle/info"},
};

// --- The ways

class Earned : public Life, public testing::WithParamInterface<Earning> {
 protected:
  Earned() : Life({"experienced", GetParam().variant}) {}

  void Begin() {
    BeginWorld();
    Look();
    Look();  // what waits for a newcomer
    // Counted before the row's own begin, so that a badge from any later step can be seen as new.
    badges_ = Badges(home_);
    if (GetParam().begin) GetParam().begin(*this);
    // Measured after begin, which may give her coins or take a stake from her.
    before_ = Amount();
    // What the preparation has told her must not pass for news of the reward.
    told.clear();
  }

  // She comes to the home, as her program does when it starts, and takes what waits for her.
  void ComeBack(double days) {
    now += days * DAY;
    Look();
    // "card c67" gives the kind "card" and the id "c67"; for "vc" the one word serves as both.
    const std::vector<std::string> what = Split(GetParam().what, " ");
    const bool isInMessage = Contains(home_["message"].Write(), what.back());
    // Any of three signs will do: more badges than at the start, a message at the home that names
    // the thing, or an earlier answer that reported a change of its kind.
    EXPECT_TRUE(Badges(home_) > badges_ || isInMessage || told.contains(what[0])) << home_.Write();
    Take();
    EXPECT_EQ(Amount() - before_, GetParam().amount);
    // Looking and taking once more must bring nothing: a reward that is paid at each visit would
    // show here.
    now += DAY;
    Look();
    Take();
    EXPECT_EQ(Amount() - before_, GetParam().amount) << "and another day later";
  }

  void OpenPage() { Ask(ANN, GetParam().page); }

 private:
  void Look() { home_ = Ask(ANN, "/top/info"); }
  void Take() {
    // A refusal is no failure, since the thing may have come by itself. Whether she has it is left
    // to Amount.
    try {
      if (GetParam().take) GetParam().take(*this);
    } catch (const Refusal&) {
    }
  }
  // Adds up the badges of all parts of the home, so it does not matter which part shows the new
  // one.
  static int Badges(const JsonNode& home) {
    int all = 0;
    for (const JsonMember& part : home.Members()) all += NumberOf(part.value, "badge");
    return all;
  }

  // Counts what she has together with what still waits among her gifts. A reward that moves from a
  // gift into her purse or box therefore changes nothing, and one that comes both ways counts
  // twice.
  std::int64_t Amount() {
    const std::vector<std::string> what = Split(GetParam().what, " ");
    const std::string kind = what[0], id = what.size() > 1 ? what[1] : "";
    const Player ann = Record(ANN);
    std::int64_t amount =
        kind == "card" ? std::ranges::count(ann.cards, id, &OwnedCard::cardId) : ann.purse.Of(kind, id);
    // Uses the base's Ask, so that the measuring itself adds nothing to told.
    const JsonNode box = Requests::Ask(ANN, "/giftbox/list", JsonNode::Object({{"range_from", 1}, {"count", 1000}}));
    for (const JsonNode& gift : box["gift_box"].Items()) {
      // Playing also fulfils missions, and their gifts may be of the same kind. The word in the
      // title tells them apart: a row about missions counts only such gifts, any other row only
      // the rest.
      if (Contains(gift["title"].Value(), "ミッション") != GetParam().isOfMission) continue;
      // The id of a gift stands under a name made from its kind, such as "card_id" for a card.
      // Without an id in the row, the kind is enough.
      if (ToLower(gift["reward_type"].Value()) == kind && (id.empty() || gift[kind + "_id"].Value() == id))
        amount += NumberOf(gift, "amount", 1);
    }
    return amount;
  }

  JsonNode home_;
  int badges_ = 0;
  std::int64_t before_ = 0;
};

TEST_P(Earned, IsHersOnceAndSheIsTold) {
  const Earning& row = GetParam();
  // Each trial builds its own world. A row with both begin and byBob goes through thirteen of
  // them: four, four, two and three.
  for (const double days : {0, 1, 40, 100}) {
    {
      SCOPED_TRACE("She looks days later: " + NumberText(days));
      Begin();
      row.finish(*this);
      ComeBack(days);
    }
    // The same times again where Bob can complete it, as she must not need to act herself.
    if (row.byBob) {
      SCOPED_TRACE("Another has completed it. She looks days later: " + NumberText(days));
      Begin();
      row.byBob(*this);
      ComeBack(days);
    }
  }
  // She sees the page before, directly after and days later, without going home in between. A
  // reward that comes with a page must neither come again with the next one nor be lost.
  for (const double days : {1, 40}) {
    SCOPED_TRACE("Her page lies open for days: " + NumberText(days));
    Begin();
    OpenPage();
    row.finish(*this);
    OpenPage();
    now += days * DAY;
    OpenPage();
    ComeBack(0);
  }
  for (const double days : {0.01, 1.0, 6.0}) {
    // Without a begin there is no midst in which her program could die.
    if (!row.begin) continue;
    SCOPED_TRACE("Her program dies before. She goes on with it days later: " + NumberText(days));
    Begin();
    now += days * DAY;
    // Her program starts again at the home. This must leave what she has begun intact, as she
    // finishes it only afterwards.
    Ask(ANN, "/top/info");
    row.finish(*this);
    ComeBack(40);
  }
}

// It is the 15th there when it is the 16th in Japan, and the other way round.
TEST_P(Earned, IsHersWhereverSheTravels) {
  // In these zone texts the sign is turned round, as POSIX has it: "JST-9" is nine hours ahead of
  // UTC and "HST10" ten behind it.
  constexpr const char *JAPAN = "JST-9", *BERLIN = "CET-1CEST,M3.5.0,M10.5.0/3", *INDIA = "IST-5:30", *HAWAII = "HST10";
  daysBefore = 3;  // no term begins while she is on her way
  for (const auto& [from, to] :
       {std::pair(JAPAN, BERLIN), {BERLIN, JAPAN}, {INDIA, JAPAN}, {JAPAN, HAWAII}, {HAWAII, INDIA}}) {
    for (const double days : {0.8, 7.0, 40.0}) {
      SCOPED_TRACE(Format("From {0} to {1}, where she looks days later: {2}", {from, to, NumberText(days)}));
      // Earned in the first zone and looked at in the second. The optional lets the zone end in
      // the midst of a trial, while the world and its clock go on.
      std::optional<InZone> zone(from);
      Begin();
      GetParam().finish(*this);
      zone.reset();
      zone.emplace(to);
      ComeBack(days);
    }
  }
}

// The name of a row becomes part of the name of its tests, so it must be unique and made of
// letters, digits and underscores only.
INSTANTIATE_TEST_SUITE_P(Things, Earned, testing::ValuesIn(EARNED),
                         [](const auto& info) { return std::string(info.param.name); });

// Ann is elsewhere each other day, and does there what Bob does at home. All that has its day or its term is the same,
// but for the bonuses of a time of day.
struct Travels : Life {
  Travels() : Life({"experienced", "all_login_bonuses"}) {}

  // What a day holds for anybody: the home, the login bonus and then the acts of drive::SpendDay,
  // all at the present time and in the present zone.
  void SpendDay(std::int64_t who) {
    for (const char* path : {"/top/info", "/member/loginbonus"}) Ask(who, path);
    Do(who, drive::SpendDay);
  }
  drive::Reached ReachedBy(std::int64_t who) {
    drive::Reached reached = drive::ReachedBy(who, now, store, catalog);
    // Leaves out whatever names a time of day, since the same moment may be morning for one and
    // noon for the other.
    std::erase_if(reached, [](const auto& one) {
      return std::ranges::any_of(std::array{"morning", "noon", "night"},
                                 [&](const char* time) { return Contains(one.first, time); });
    });
    return reached;
  }
};

TEST_F(Travels, ChangeNoCount) {
  // At this moment it is 3 o'clock in UTC, 5 in Berlin's summer, 8:30 in India and 15 in the zone
  // twelve hours ahead. The day is the same in each of them and only the hour differs.
  constexpr double NOON_IN_JAPAN = 1749956400000;
  for (const char* away : {"CET-1CEST,M3.5.0,M10.5.0/3", "IST-5:30", "UTC0", "NZST-12"}) {
    BeginWorld();
    // Longer than any month, so that terms of a day, a week and a month all turn over on the way.
    for (int day = 0; day < 33; ++day) {
      now = NOON_IN_JAPAN + day * DAY;
      for (const std::int64_t who : {ANN, BOB}) {
        // Ann is away on odd days only and Bob never. The zone ends with each round, so neither
        // day runs in the other's zone.
        const InZone zone(who == ANN && day % 2 == 1 ? away : "JST-9");
        SpendDay(who);
      }
      // Compared in both places, because what has been reached may be read by the local day. The
      // ASSERT stops at the first day that differs, as the days after it would build on that
      // difference.
      for (const char* place : {"JST-9", away}) {
        const InZone zone(place);
        ASSERT_EQ(ReachedBy(ANN), ReachedBy(BOB)) << away << ", day " << day << " in " << place;
      }
    }
  }
}

}  // namespace
}  // namespace standin
