/*
 * Edits the cards that a player lends to a partner and checks which are shown, which can be chosen
 * and what is recorded. A card here has two sides: the UqId names the piece and the Id its present
 * form, so a lent piece may since have evolved or been sold. The tests build a use case from
 * requests, lent records and the own box, then check cards in or out and call Lend to turn the
 * selection into records. Two shorter tests read the challenges and play styles of a pair.
 */
#include "game/models/modes/rental_lend.h"

#include "game/definitions/cards/reference_cards.h"
#include "game/models/modes/tag_colosseum.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

// Makes cards by hand, so that a test decides which of them share a piece and which share a form.
struct RentalLend : Collection {
  static MetaCard Piece(const std::string& id, const std::string& uqId) {
    MetaCard card = HandMadeCard(id);
    card->UqId = uqId;
    return card;
  }
  // The time of 7 marks a record that existed before. A later test uses it to tell a kept record
  // from a new one.
  static RentalLendCardModel Lent(const std::string& id, const std::string& uqId, bool inUse = false) {
    RentalLendCardModel lent(Piece(id, uqId));
    lent.LendTime = 7;
    lent.InUse = inUse;
    return lent;
  }
  // Joins form and piece, since either alone could not tell c1:u1 from c2:u1.
  static Ids Named(const MetaCards& cards) {
    Ids names;
    for (const MetaCard& card : cards) names.push_back(card->Id + ":" + card->UqId);
    return names;
  }

  // The lent cards count as selected from the start, so they already use up part of the limit.
  RentalLendUseCase Editing(const Ids& requests, std::vector<RentalLendCardModel> lent, const MetaCards& own,
                            int limit = 3) {
    RentalLendUseCase editing("cs-tag-1", limit, requests, std::move(lent));
    editing.Inject(catalogue, CardBoxModel(own));
    return editing;
  }

  ReferenceMetaCardUseCase cards{MetaCardModel::Generator(), masters};
  // Built from the member above, which therefore has to be declared first.
  CardReference catalogue{cards};
};

// c1 was lent and has evolved into c2 since; c4 was sold.
TEST_F(RentalLend, WhatThePartnerAsksForComesFirstAndEveryPieceOnce) {
  catalogue.Update(1e12);
  // An id taken from the catalogue, for a request that the player has no piece for.
  const std::string unowned = catalogue.GenerateAllCards().front()->Id;
  const auto sections = Editing({"c3", "c1", unowned}, {Lent("c1", "u1"), Lent("c3", "u3b"), Lent("c4", "u4")},
                                {Piece("c2", "u1"), Piece("c3", "u3a"), Piece("c3", "u3b")})
                            .GetCardsInSections();
  // The order is that of the requests. For c3 the piece already lent is taken, not u3a. c1 is
  // shown in the form in which it was lent, and the card nobody owns appears with an empty UqId.
  EXPECT_EQ(Named(sections[0]), (Ids{"c3:u3b", "c1:u1", unowned + ":"}));
  // The rest holds the present form of u1, the second c3 and the sold c4, which is still listed
  // because it is lent.
  EXPECT_EQ(Named(sections[1]), (Ids{"c2:u1", "c3:u3a", "c4:u4"}));
}

TEST_F(RentalLend, ACardTellsWhyItCannotBeChosen) {
  const MetaCard used = Piece("c1", "u1"), evolved = Piece("c3", "u2"), own = Piece("c5", "u5");
  // u1 is lent and in use. u2 was lent as c2 and has become c3 in the box. Two of the three places
  // are taken.
  RentalLendUseCase editing = Editing({}, {Lent("c1", "u1", true), Lent("c2", "u2")}, {used, evolved, own});
  const MetaCard before = Piece("c2", "u2"), nobodys = Piece("c9", "");
  using enum CardDisableReason;
  EXPECT_EQ(editing.DisableReason(*used), BUSY);
  // The piece is already lent in its old form, so the new form cannot be chosen beside it.
  EXPECT_EQ(editing.DisableReason(*evolved), SAME_CARD_LIMIT);
  // The old form is no longer in the box, although its piece is. This is told as a reason and as a
  // warning.
  EXPECT_EQ(editing.DisableReason(*before), NOT_POSESSION);
  EXPECT_EQ(editing.WarningReasons(*before), std::vector{CardWarningReason::NOT_POSESSION});
  EXPECT_EQ(editing.DisableReason(*nobodys), NOT_POSESSION);
  // A card without a piece is refused with an exception and not silently ignored.
  EXPECT_THROW(editing.CheckLendCard(nobodys, true), std::invalid_argument);
  EXPECT_EQ(editing.DisableReason(*own), OK);
  editing.CheckLendCard(own, true);
  // The third card fills the limit, and this now comes before the reason given for the same card
  // above.
  EXPECT_EQ(editing.DisableReason(*evolved), MAX_SELECTED);
  editing.ClearAll();
  // Clearing keeps the card that is in use, since the partner still has it.
  EXPECT_EQ(Named(editing.EditingLendCards()), Ids{"c1:u1"});
}

TEST_F(RentalLend, ARecordStaysWithItsFormOfTheCard) {
  const MetaCard kept = Piece("c1", "u1"), evolved = Piece("c3", "u2");
  RentalLendUseCase editing = Editing({}, {Lent("c1", "u1", true), Lent("c2", "u2", true)}, {kept, evolved});
  // The old form goes first, because the new one counts as the same card while the old one is
  // lent.
  editing.CheckLendCard(Piece("c2", "u2"), false);
  editing.CheckLendCard(evolved, true);
  editing.Lend();
  ASSERT_EQ(editing.LendCards().size(), 2u);
  // The untouched card keeps its record and with it the old time.
  EXPECT_EQ(editing.LendCards()[0].LendTime, 7);
  EXPECT_EQ(editing.LendCards()[1].Card->Id, "c3");
  // The new form gets a record of its own. That the same piece was in use under its old form is
  // not carried over.
  EXPECT_FALSE(editing.LendCards()[1].InUse);
}

TEST_F(RentalLend, ChallengesOfAPairCountAllThreeLists) {
  const RewardReader reader{MetaCardModel::Generator(), 0};
  const ColosseumTagModel pair(Json(R"({"tag_type": 2, "exp": 50, "need_exp": 60, "total_exp": 50,
      "challenge_list": [{"id": 9}],
      "own_challenge_list": [{"id": 1, "status": "complete"}, {"id": 2, "status": "progress"}],
      "partner_challenge_list": [{"id": 3, "status": "complete"}]})"),
                               reader);
  EXPECT_EQ(pair.Count(), 3);
  // One challenge is complete in the own list and one in the partner's.
  EXPECT_EQ(pair.ClearCount(), 2);
  EXPECT_FALSE(pair.IsCleard());
}

TEST_F(RentalLend, APlayerShowsTwoOfHisStylesInTheirOrder) {
  const TagColosseumInfoModel info(Json(R"({"tag_request_cnt_limit": 1, "tag_request": [{"user_id": 4}],
      "playstyle": [{"playstyle_id": 1}, {"playstyle_id": 3}, {"playstyle_id": 5}], "set_playstyle_id": [5, 1, 3]})"));
  // Three styles are set but two are kept. They follow the list of styles, 1 3 5, and not the
  // order 5 1 3 in which they were set, so 5 is the one left out.
  ASSERT_EQ(info.SetPlayStyles.size(), 2u);
  EXPECT_EQ(info.SetPlayStyles[0].Id, 1);
  EXPECT_EQ(info.SetPlayStyles[1].Id, 3);
  // One request against a limit of one already counts as full.
  EXPECT_TRUE(info.IsRequestLimit());
}

}  // namespace
}  // namespace game
