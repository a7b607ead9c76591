// A year in this world, day by day: whatever begins and ends does so when it was said, nothing tells of the past, and
// in each place something is open.
#include <algorithm>
#include <map>
#include <set>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/dates.h"
#include "standin/evolutions.h"
#include "standin/features/missions.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// The clock starts half a DAY past the beginning of its date, so that steps of whole DAYs land in
// the middle of a date and not on the border between two.
struct Year : OnePlayer {
  Year() : OnePlayer({}, "experienced/") { now = Beginning(DateHere(now)) + DAY / 2; }

  // What is held for a time, by where it stands.
  struct Term {
    // Collect writes -1 for a time that an answer does not give; a negative end is then read as no
    // end.
    double from = 0, to = 0;
  };
  using Terms = std::map<std::string, Term>;

  // Walks the whole answer and files what has a time under its path and the ids met on the way: a
  // mission with id 7 in the list "mission" of /mission/list becomes "/mission/list/mission 7".
  // Items add no index, so a key outlasts a change of order from day to day. Nodes with the same
  // key share one entry, in which the last one stays.
  static void Collect(const JsonNode& node, const std::string& place, Terms& found) {
    std::string here = place;
    for (const JsonMember& member : node.Members())
      if (member.Key().ends_with("id") || member.Key() == "tembril_unique_key")
        here += " " + std::string(member.value.Value());
    const auto time = [&](std::string_view key) { return TryReadNumber<double>(node[key].Value()).value_or(-1); };
    // Leaves out the schedule node alone; its children are still walked.
    const bool isPartOfSchedule = node.Has("term");  // which tells of what is over, too
    if (!isPartOfSchedule && (time("to_time") > 0 || time("from_time") > 0))
      found[here] = {time("from_time"), time("to_time")};
    for (const JsonNode& item : node.Items()) Collect(item, here, found);
    for (const JsonMember& member : node.Members())
      Collect(member.value, here + "/" + std::string(member.Key()), found);
  }
};

constexpr const char* PLACES[] = {"/mission/list",
                                  "/panelmission/list",
                                  "/gacha/list",
                                  "/gacha/ticketlist",
                                  "/shop/status",
                                  "/reversecoinshop/cardlist",
                                  "/reversecoinshop/eventlist",
                                  "/battlecoinshop/cardlist",
                                  "/royalmedalshop/cardlist",
                                  "/cardtradeshop/cardlist",
                                  "/purchase/sale",
                                  "/battle/vsplayer"};

// Holds each day's answers against those of the day before, both ways: what is told today must
// agree with what was said, and what was said to be running must still be told. 370 days reach
// past the turn of a year.
TEST_F(Year, WhatWasSaidOfBeginningsAndEndsHolds) {
  Terms said;
  for (int day = 0; day < 370; ++day, now += DAY) {
    Terms today;
    for (const char* place : PLACES) Collect(Ask(place), place, today);
    for (const auto& [place, term] : today) {
      // The end is exclusive: at the very moment of `to` a thing must be gone.
      EXPECT_TRUE(term.to < 0 || now < term.to) << "day " << day << ": over, " << place;
      const auto before = said.find(place);
      if (before == said.end()) continue;
      // An end may change only once the end said before has passed. What is said to end on day 5
      // must name the same end on day 4, but may have a new one on day 6. The next check treats
      // beginnings likewise.
      EXPECT_TRUE(before->second.to <= now || term.to == before->second.to) << "day " << day << ": moved, " << place;
      EXPECT_TRUE(before->second.from <= now || term.from == before->second.from)
          << "day " << day << ": put off, " << place;
    }
    for (const auto& [place, term] : said) {
      // Without an end `to` is -1, so this is false and such a thing may vanish on any day.
      const bool mustBeOpen = term.from <= now && now < term.to;
      EXPECT_TRUE(!mustBeOpen || today.contains(place)) << "day " << day << ": ended too soon, " << place;
    }
    // Moved only now, as both loops above need today's terms beside the earlier ones.
    said = std::move(today);
    if (HasFailure()) return;  // one day says enough
  }
}

// For each place the list that must not be empty.
constexpr std::pair<const char*, const char*> LISTS[] = {{"/mission/list", "daily/mission"},
                                                         {"/mission/list", "event/mission"},
                                                         {"/mission/list", "total/mission"},
                                                         {"/mission/list", "all/mission"},
                                                         {"/panelmission/list", "tab_list"},
                                                         {"/gacha/list", "gacha"},
                                                         {"/reversecoinshop/cardlist", "card_term/card"},
                                                         {"/reversecoinshop/eventlist", "event"},
                                                         {"/cardtradeshop/cardlist", "card_term/card"},
                                                         {"/shop/status", "event_coin"},
                                                         {"/purchase/sale", "structure_pack/sale"},
                                                         {"/battle/vsplayer", "colosseum/event"}};

TEST_F(Year, SomethingIsOpenEverywhere) {
  for (int day = 0; day < 370; ++day, now += DAY) {
    for (const auto& [path, list] : LISTS) {
      JsonNode node = Ask(path);
      for (const std::string& key : Split(list, "/")) node = node[key];
      // A beginning that is missing or unreadable counts as 0, long past. What the player has
      // completed is not open to him.
      const auto isOpen = [&](const JsonNode& one) {
        const double from = TryReadNumber<double>(one["from_time"].Value()).value_or(0);
        return from <= now && one["status"].Value() != "complete";
      };
      EXPECT_TRUE(std::ranges::any_of(node.Items(), isOpen)) << "day " << day << ": " << path << " " << list;
    }
    if (HasFailure()) return;
  }
}

// The set drops repeats, so a card that leads the list in two of the eight weeks leaves fewer than
// 8 ids.
TEST_F(Year, EachWeekAnotherCardIsOnShow) {
  std::set<std::string> first;
  for (int week = 0; week < 8; ++week, now += 7 * DAY)
    first.emplace(Ask("/reversecoinshop/cardlist")["card_term"]["card"][std::size_t{0}]["card_id"].Value());
  EXPECT_EQ(first.size(), 8u);
}

// Whoever asks to be told of a card is told one day, and he can ask for each that an evolution takes.
TEST_F(Year, WhatOneWaitsForComes) {
  std::set<std::string> awaited;
  for (const JsonNode& card : Ask("/notification/list")["notification_card"].Items())
    awaited.emplace(card["card_id"].Value());
  const EvolutionTable evolutions(catalog);
  for (const CardEvolutionsDTO& way : catalog.Master().CardEvolutions)
    for (const EvolutionNeed& need : *evolutions.Needs(way.EvolutionCardID, false))
      EXPECT_TRUE(need.isItem || awaited.contains(need.id)) << way.EvolutionCardID << " takes " << need.id;
  // Strikes off each week the cards whose detail names a current event, and asks again only for
  // those left.
  for (int week = 0; week < 8; ++week, now += 7 * DAY)
    std::erase_if(awaited, [this](const std::string& id) {
      return Ask("/notification/detail", R"({"card_id": ")" + id + R"("})")["current_event"].Count() > 0;
    });
  // Compared with an empty set, so that a failure prints the ids still waited for.
  EXPECT_EQ(awaited, std::set<std::string>());
}

// Who plays every day and takes all that he is given still has a mission before him.
TEST_F(Year, ThereIsAlwaysMoreToReach) {
  // The days are totals, not steps: each round counts only what is lacking to days * aDay. For
  // "win" at 7 days that is 42, so with 6 counted already, 36 are added.
  for (const int days : {1, 7, 30, 365, 730}) {
    Do([days](Call& call) {
      for (const auto& [deed, aDay] :
           {std::pair{"login", 1}, {"win", 6}, {"online_battle", 3}, {"draw", 3}, {"power_up", 5}, {"evolve", 1}})
        CountMission(call, deed, days * aDay - CountOf(call, deed));
    });
    // Asks anew at each call, because claiming changes the states. The claims below go on until
    // nothing is at "achieve", so that whatever one claim brings to it is claimed too.
    const auto statusOf = [this] {
      std::multiset<std::string> states;
      for (const JsonNode& mission : Ask("/mission/list")["total"]["mission"].Items())
        states.emplace(mission["status"].Value());
      return states;
    };
    while (statusOf().contains("achieve")) Ask("/mission/receiveallreward", R"({"type": "total"})");
    EXPECT_TRUE(statusOf().contains("progress")) << "after " << days << " days";
  }
}

// Though nobody looks at each of his cards, and friends in lists do not wait for him.
TEST_F(Year, NothingStaysNewAndNobodyStandsStill) {
  player.AddCard(catalog, "c01", 1, now);
  const auto newCards = [&] {
    const JsonNode list = Ask("/cardbox/list");
    return std::ranges::count(list["card_box"]["card"].Items(), "true",
                              [](const JsonNode& card) { return card["is_new"].Value(); });
  };
  const auto rankOfFriend = [&] {
    return ReadNumber<int>(Ask("/friend/list")["friend"][std::size_t{0}]["rank"].Value());
  };
  EXPECT_EQ(newCards(), 1);
  const int rank = rankOfFriend();
  // Nothing but the clock moves between the two looks, so time alone must end the newness and
  // raise the friend's rank.
  now += 200 * DAY;
  EXPECT_EQ(newCards(), 0);
  EXPECT_GT(rankOfFriend(), rank);
}

}  // namespace
}  // namespace standin
