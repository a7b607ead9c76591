/*
 * Checks how described structs become compact JSON through WriteRecord and come back through
 * ReadRecord. One Describe method per struct serves both directions, and the order of its calls is
 * the order in the text, so moving a member there changes the expected strings. The tests go from
 * absent and unknown members over refused kinds to renaming, classes behind base pointers and
 * cycles.
 */
#include "engine/base/record_text.h"

#include <gtest/gtest.h>

#include "engine/base/decimal.h"
#include "engine/base/json.h"
#include "tests/engine/base/stored_battle.h"

namespace engine {
namespace {

struct Stamp {
  std::string user = "h";
  int turn = 0;
  void Describe(Members& m) { m("u", user)("t", turn); }
};

struct Deck {
  std::vector<int> host = {1, 2}, generative;
  std::shared_ptr<Stamp> helper = std::make_shared<Stamp>();
  std::map<std::string, int> indices = {{"_x_", 1}};
  void Describe(Members& m) {
    // The third argument decides whether a member is written: "hs" appears only when the list has
    // elements. Names such as "_helper_" and "_map_" are left out of the text, while the key "_x_"
    // inside the map is data and stays.
    m("h", host)("hs", generative, !generative.empty())("_helper_", helper)("_map_", indices)("map", indices);
  }
};

struct Record {
  std::optional<std::string> winner;
  std::string name;
  bool isFirst = false;
  Deck deck;
  std::vector<Stamp> stamps{Stamp()};
  std::vector<std::optional<double>> times = {0.5, std::nullopt};

  void Describe(Members& m) {
    m("winUid", winner)("name", name)("pre", isFirst)("deck", deck)("bs", stamps)("times", times);
    // Written from a value that is worked out on the spot, with no field behind it.
    m.Computed("length", static_cast<int>(name.size()));
  }
};

TEST(RecordText, WritesDefaultsButNoAbsentMembers) {
  Record record;
  // The absent winner leaves no trace, but the absent time inside the list becomes null, since
  // dropping it would shift the elements after it. Once winner holds an empty text, it is written.
  EXPECT_EQ(WriteRecord(record), R"({"name":"","pre":false,"deck":{"h":[1,2],"map":{"_x_":1}},)"
                                 R"("bs":[{"u":"h","t":0}],"times":[0.5,null],"length":0})");
  record.winner = "";
  record.deck.generative = {3};
  EXPECT_EQ(WriteRecord(record), R"({"winUid":"","name":"","pre":false,"deck":{"h":[1,2],"hs":[3],"map":{"_x_":1}},)"
                                 R"("bs":[{"u":"h","t":0}],"times":[0.5,null],"length":0})");
}

struct Standing {
  std::map<std::int64_t, Stamp> stamps;
  std::vector<std::string> names;
  std::optional<int> stake;
  std::array<bool, 2> told = {};
  int points = 100;
  JsonNode rule;
  void Describe(Members& m) {
    m("stamps", stamps)("names", names)("stake", stake)("told", told)("points", points)("rule", rule);
  }
};

TEST(RecordText, ReadsWhatItHasWritten) {
  // The members stand in the order of Describe and the keys in numeric order, 7 before 12, where
  // sorting them as texts would put "12" first. Only so can the written text equal the one that
  // was read.
  const std::string text =
      R"({"stamps":{"7":{"u":"a","t":1},"12":{"u":"b","t":-2}},"names":["x","\n"],"stake":5,"told":[true,false],)"
      R"("points":3,"rule":{"any":[1]}})";
  EXPECT_EQ(WriteRecord(ReadRecord<Standing>(JsonNode::Parse(text))), text);
}

TEST(RecordText, ReadsOlderAndNewerRecords) {
  // The missing points keep the 100 of the constructor, the unknown "new" is skipped, and null
  // leaves stake empty.
  const auto standing = ReadRecord<Standing>(JsonNode::Parse(R"({"names":["x"],"new":{"a":1},"stake":null})"));
  EXPECT_EQ(standing.points, 100);
  EXPECT_EQ(standing.stake, std::nullopt);
  EXPECT_EQ(standing.names, std::vector<std::string>{"x"});
}

TEST(RecordText, RefusesMembersOfAnotherKind) {
  // An array of fixed size wants its full count, so one element for the two of told is refused.
  // The kinds of exception differ, hence the common base.
  for (const char* text : {R"({"names":"x"})", R"({"names":{}})", R"({"points":"many"})", R"({"points":[]})",
                           R"({"stamps":{"seven":{}}})", R"({"stamps":[]})", R"({"told":[true]})", "[]", "5"})
    EXPECT_THROW(ReadRecord<Standing>(JsonNode::Parse(text)), std::exception) << text;
}

TEST(RecordText, DecimalsHaveAPoint) {
  // Whole decimals gain ".0", and 1.50 keeps its trailing zero.
  const std::map<std::string, Decimal> rates = {{"a", 2}, {"b", 1.50_d}, {"c", -3}};
  EXPECT_EQ(WriteRecord(rates), R"({"a":2.0,"b":1.50,"c":-3.0})");
}

TEST(RecordText, RenamesTheMembersOfOneClass) {
  // The naming sees the class that owns a member, so the "u" of the Stamp inside stays as it is.
  // Whether a name is left out is judged after renaming: "_helper_" appears because it has become
  // "h", while "_map_" is still missing.
  RecordNaming naming = [](const std::type_info& owner, std::string_view name) -> std::string_view {
    if (owner != typeid(Deck)) return name;
    return name == "h" ? "u" : name == "_helper_" ? "h" : name;
  };
  EXPECT_EQ(WriteRecord(Deck(), naming), R"({"u":[1,2],"h":{"u":"h","t":0},"map":{"_x_":1}})");
}

TEST(RecordText, WritesConcreteClassesAndEndsInCycles) {
  auto card = std::make_shared<stored_battle::Card>();
  auto skill = std::make_shared<stored_battle::Damage>();
  card->skill = skill;
  // The pointer is to ISkill, yet the members are those of Damage. The null owner, the expired
  // target and the empty level are left out.
  EXPECT_EQ(WriteRecord(*card), R"({"name":"","skill":{"power":1,"rate":1.0},"used":[]})");
  // Now the card leads to the skill and the skill back to the card. Writing has to end in an
  // exception instead of descending for ever.
  skill->owner = card.get();
  EXPECT_THROW(WriteRecord(*card), std::logic_error);
}

}  // namespace
}  // namespace engine
