/*
 * Follows the four hand slots of BackStage as cards are added, submitted, redrawn and bounced
 * back. Slots shows them as one string with a dash for a free slot, so a check covers positions as
 * well as cards. A bounce during a placement is only reserved and enters the hand at the next
 * Submit, which frees a slot.
 */
#include <gtest/gtest.h>

#include "game/battle/setup/back_stage.h"
#include "game/battle/states/skill_activity_registry.h"
#include "tests/support/sample_master.h"

namespace game {
namespace {

struct Hand : testing::Test {
  BattleCardPtr a = Card("a"), b = Card("b"), c = Card("c"), d = Card("d"), e = Card("e"), f = Card("f");
  BackStage hand;

  // All are the same card; only the UqId tells them apart.
  static BattleCardPtr Card(const char* uqId) { return SampleMaster().Card("c01", uqId); }

  void Add(std::initializer_list<BattleCardPtr> cards) {
    for (const BattleCardPtr& card : cards) hand.Add(card);
  }
  // The slots with their cards: "a-cd".
  std::string Slots() const {
    std::string text;
    for (int slot = 0; slot < BackStage::ENTRY_SIZE; ++slot) {
      const BattleCardPtr card = hand.GetCardBySlotIndex(slot);
      text += card ? card->UqId : "-";
    }
    return text;
  }
};

TEST_F(Hand, FillsTheFirstFreeSlot) {
  Add({a, b, c, d});
  EXPECT_THROW(hand.Add(e), std::logic_error);
  hand.Submit(b);
  EXPECT_EQ(Slots(), "a-cd");
  EXPECT_EQ(hand.LastSubmitIndex(), 1);
  EXPECT_EQ(hand.LastSubmit(), b);
  EXPECT_EQ(hand.GetSlotIndex(*c), 2);
  EXPECT_EQ(hand.GetSlotIndex(*b), -1);
  hand.Add(e);
  EXPECT_EQ(hand.AllEntries(), (BattleCardList{a, e, c, d}));
  // The part from @ on does not count in the search.
  EXPECT_EQ(hand.GetCardByUqId("c@soul#3"), c);
  EXPECT_THROW(hand.Submit(b), std::invalid_argument);

  EXPECT_EQ(hand.RemoveForRedraw(3), d);
  // Slot 3 is already empty, which gives null and no exception.
  EXPECT_EQ(hand.RemoveForRedraw(3), nullptr);
  EXPECT_EQ(hand.ForceSubmit(0), a);
  EXPECT_EQ(Slots(), "-ec-");
}

TEST_F(Hand, TakesBouncedPieces) {
  Add({a, b});
  hand.Submit(a);
  hand.Bounce(c, false);
  EXPECT_EQ(Slots(), "cb--");
  // A bounce wipes the last submit, card and index. The list of new bounces lasts until the next
  // Submit.
  EXPECT_EQ(hand.LastSubmit(), nullptr);
  EXPECT_EQ(hand.LastSubmitIndex(), -1);
  EXPECT_EQ(hand.NewBounceCards(), BattleCardList{c});
  EXPECT_EQ(hand.GetBounceCardSlotIndex("c", *b), 0);
  hand.Submit(b);
  EXPECT_TRUE(hand.NewBounceCards().empty());
}

TEST_F(Hand, ReservesPlacesForBouncesOfACombo) {
  Add({a, b, c, d});
  EXPECT_FALSE(hand.CanBounce(false));
  hand.Bounce(e, true);  // c is being placed
  // The card being placed frees just one slot of the full hand, and e has it.
  EXPECT_THROW(hand.Bounce(f, true), std::runtime_error);
  EXPECT_EQ(hand.GetBounceCardSlotIndex("e", *c), 2);
  hand.Submit(c);
  EXPECT_EQ(Slots(), "abed");
  EXPECT_EQ(hand.NewBounceCards(), BattleCardList{e});
  EXPECT_EQ(hand.LastSubmit(), nullptr);
}

TEST_F(Hand, KeepsRoomForWhatIsReserved) {
  Add({a, b, c});
  hand.Bounce(d, true);
  hand.Bounce(e, true);
  EXPECT_THROW(hand.Bounce(f, false), std::runtime_error);  // would leave one of them without a slot
  // Slot 3 was free and a frees slot 0; d was reserved first and takes the lower one.
  hand.Submit(a);
  EXPECT_EQ(Slots(), "dbce");
}

TEST_F(Hand, LocksCards) {
  Add({a, b, c});
  SkillActivityRegistry activity;
  // Locking a clone of a locks a itself, so cards are not matched by address.
  activity.SetLockCards(Region::BLACK, {a->Clone(), c});
  EXPECT_EQ(hand.Entries(activity, Region::BLACK), BattleCardList{b});
  EXPECT_FALSE(hand.IsEntried(activity, Region::BLACK, "a"));
  EXPECT_TRUE(hand.IsEntried(activity, Region::WHITE, "a"));
  EXPECT_FALSE(hand.IsEntried(activity, Region::WHITE, "x"));
}

}  // namespace
}  // namespace game
