/*
 * Checks that a graph of objects survives WriteSnapshot and ReadSnapshot with its shape intact:
 * shared objects stay shared, and raw and weak pointers lead to the restored objects. The table of
 * types passed to both calls names the classes that may stand behind a base pointer and makes them
 * again when reading. The later tests fix the text format, tolerate texts with other orders and
 * unknown members, and make sure that graphs which could not be read back are refused while
 * writing and damaged texts while reading.
 */
#include "engine/base/snapshot.h"

#include <gtest/gtest.h>

#include "engine/base/copy_on_write.h"
#include "tests/engine/base/stored_battle.h"

namespace engine {
namespace {

using namespace stored_battle;

TEST(Snapshot, RestoresAWholeGraph) {
  Battle battle;
  Fill(battle);
  std::string text = WriteSnapshot(battle, Types());

  Battle restored;
  restored.heat[{9}] = 1;  // what the text lacks goes away
  ReadSnapshot(text, restored, Types());
  // Equal texts cover the values in one stroke. The checks below look at what a text alone could
  // hide, such as which object a pointer leads to.
  EXPECT_EQ(WriteSnapshot(restored, Types()), text);

  // The pointer is described before the cells, so it can be resolved only once they have been
  // read. It must lead into the restored battle and not into the original.
  EXPECT_EQ(restored.selected, &restored.cells[1]);
  EXPECT_EQ(restored.cells[2].neighbour, &restored.cells[0]);
  const auto& deck = restored.decks[Region::BLACK];
  ASSERT_EQ(deck.size(), 3u);
  // The same card stands twice in the deck and must come back as one object, not as two equal
  // ones.
  EXPECT_EQ(deck[0], deck[2]);
  EXPECT_EQ(restored.cells[2].card.lock(), deck[1]);
  EXPECT_EQ(deck[0]->name, "カード \"A\"\n");
  // A level of 0 differs from no level, so it must not be dropped like other zeros.
  EXPECT_EQ(deck[0]->level, 0);
  auto damage = std::dynamic_pointer_cast<Damage>(deck[0]->skill);
  ASSERT_TRUE(damage);
  EXPECT_EQ(NumberText(damage->rate), "1.50");
  EXPECT_EQ(damage->owner, deck[0].get());
  EXPECT_EQ(deck[1]->used[0], deck[0]->skill);
  EXPECT_EQ(deck[1]->used[1], nullptr);
  auto heal = std::dynamic_pointer_cast<Heal>(deck[1]->skill);
  EXPECT_EQ(heal->target.lock(), deck[0]);
  EXPECT_EQ(heal->param.Write(JsonScalars::Typed), R"({"x":"","y":2})");
  EXPECT_EQ(heal->next->power, 0);  // 0 is left out, yet the constructor's 1 does not survive
  EXPECT_EQ(heal->next->owner, deck[1].get());
  EXPECT_TRUE(restored.decks.contains(Region::WHITE));
  // The map key "$id" looks like the mark that numbers an object, and the two must not be
  // confused.
  EXPECT_EQ(restored.spare["$id"]->name, "spare");
  EXPECT_EQ(restored.heat, (std::map<Location, double>{{{5}, 0.1}}));
  EXPECT_EQ(restored.drawn, battle.drawn);
  EXPECT_EQ(restored.log, battle.log);
  EXPECT_EQ(restored.scores, battle.scores);
  EXPECT_EQ(restored.flags, battle.flags);
  // The constructor of Battle sets 1, true and BLACK for these three. What was stored as zero must
  // replace them.
  EXPECT_EQ(restored.turn, 0);
  EXPECT_EQ(restored.isPvE, false);
  EXPECT_EQ(restored.region, Region::UNKNOWN);
  // Not in the text but counted after reading: three entries for BLACK and none for WHITE.
  EXPECT_EQ(restored.cardCount, 3);
}

struct Turn {
  int number = 0;
  std::map<Region, int> cells;
  std::vector<std::shared_ptr<ISkill>> skills;
  void Describe(Members& m) { m("Number", number)("Cells", cells)("Skills", skills); }
};

TEST(Snapshot, WritesIdsTypesAndReferences) {
  auto skill = std::make_shared<Damage>();
  auto turn = std::make_shared<Turn>();
  turn->cells[Region::WHITE] = 0;
  turn->skills = {skill, skill};
  // Overrides the default of 1 so that the member is zero, and is therefore missing from the text
  // below.
  skill->rate = 0;
  std::string text = WriteSnapshot(turn, Types());
  // Turn lies in a namespace, which the type name in the text contains. Cutting everything from
  // "engine::" up to "Turn" leaves the bare name for the comparison.
  text.replace(text.find("engine::"), text.find("Turn") - text.find("engine::"), "");
  // Ids are given in the order of writing, and the second mention of the skill is a mere reference
  // to "3". Zero members are left out, like Number and rate, but WHITE stays with its 0, or the
  // key would be lost.
  EXPECT_EQ(text, R"({"$id":"1","$type":"Turn","Cells":{"$id":"2","$type":"map","WHITE":0},)"
                  R"("Skills":{"$type":"list","$values":[{"$id":"3","$type":"Damage","power":1},{"$ref":"3"}]}})");
}

struct History {
  CopyOnWrite<std::vector<Turn>> now, before;
  void Describe(Members& m) { m("Now", now)("Before", before); }
};

TEST(Snapshot, StoresWhatCopiesShareForEachOfThem) {
  History history;
  history.now.Write().resize(1);
  history.now.Write()[0].number = 7;
  // Both members now share one vector. The text stores it for each of them, so reading may not
  // expect a reference here.
  history.before = history.now;
  History restored;
  ReadSnapshot(WriteSnapshot(history, Types()), restored, Types());
  ASSERT_EQ(restored.before->size(), 1u);
  EXPECT_EQ(restored.before->at(0).number, 7);
  EXPECT_EQ(restored.now->at(0).number, 7);
}

TEST(Snapshot, ReadsMembersInAnyOrder) {
  Turn turn;
  // Neither ids nor types are needed here, the key "1" is read as the number of BLACK, "5" as an
  // int, and null leaves the list empty.
  ReadSnapshot(R"({"Skills":null,"Unknown":{"a":[1]},"Cells":{"1":"5"},"Number":3})", turn, Types());
  EXPECT_EQ(turn.number, 3);
  EXPECT_EQ(turn.cells, (std::map<Region, int>{{Region::BLACK, 5}}));
}

TEST(Snapshot, KeepsTheOneObjectOfAClass) {
  static const auto none = std::make_shared<Damage>();
  DescribedTypes types;
  // The maker hands out the same object each time, so reading returns the very pointer that was
  // written and not a copy.
  types.Add<Damage>("None", [] { return none; });
  Card card, restored;
  card.skill = none;
  ReadSnapshot(WriteSnapshot(card, types), restored, types);
  EXPECT_EQ(restored.skill, none);
}

TEST(Snapshot, RefusesToWriteWhatItCouldNotRead) {
  Card card, stranger;
  auto damage = std::make_shared<Damage>();
  card.skill = damage;
  EXPECT_THROW(WriteSnapshot(card, DescribedTypes()), std::logic_error);  // a class that is not in the table
  damage->owner = &stranger;
  EXPECT_THROW(WriteSnapshot(card, Types()), std::logic_error);  // a pointer out of the snapshot
  // The card is the root of the snapshot, so the pointer back to it can be written as a reference.
  damage->owner = &card;
  EXPECT_NO_THROW(WriteSnapshot(card, Types()));

  auto chain = std::make_unique<Heal>();
  // Builds the chain from its inner end outwards, each new Heal taking over the one before. With
  // 2001 levels it is deeper than the writer accepts, which must answer with an exception and not
  // run out of stack.
  for (int i = 0; i < 2000; ++i) {
    auto outer = std::make_unique<Heal>();
    outer->next = std::move(chain);
    chain = std::move(outer);
  }
  EXPECT_THROW(WriteSnapshot(*chain, Types()), std::logic_error);
}

TEST(Snapshot, NamesWhatIsDamaged) {
  // Whatever goes wrong underneath, be it in the JSON, a number or a reference, has to arrive as
  // SnapshotError.
  const char* const cases[] = {
      R"({"name":"a")",                                                             // no JSON
      R"([])",                                                                      // no object
      R"({"level":"x"})",                                                           // no number
      R"({"level":3000000000})",                                                    // too large
      R"({"level":{}})",                                                            // no single value
      R"({"skill":{"$id":"1","$type":"Card"}})",                                    // a type that the table lacks
      R"({"skill":{"$ref":"1"}})",                                                  // nothing has this id
      R"({"skill":{"$ref":"99999999999"}})",                                        // an id out of reach
      R"({"$id":"1","skill":{"$ref":"1"}})",                                        // of another class
      R"({"$id":"1","skill":{"$id":"1","$type":"Damage"}})",                        // the same id twice
      R"({"skill":{"$id":"1","$type":"Damage","owner":{"$ref":"1"}}})",             // a late one of another class
      R"({"$id":"1","skill":{"$id":"2","$type":"Damage","target":{"$ref":"1"}}})",  // not held by shared pointers
      R"({"used":[]})",                                                             // a list without its frame
      R"({"skill":{"$id":"1","$type":"Heal","next":{"$id":"2","$type":"Heal","next":1}}})",  // no object further down
  };
  for (const char* text : cases) {
    // Made anew for each text, so that nothing read from an earlier one remains.
    Card card;
    EXPECT_THROW(ReadSnapshot(text, card, Types()), SnapshotError) << text;
  }
}

}  // namespace
}  // namespace engine
