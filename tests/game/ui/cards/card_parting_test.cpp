// Which cards may leave the box, and how many may come in.
#include "game/ui/cards/card_parting.h"

#include "engine/base/number_text.h"
#include "game/models/cards/card_picks.h"
#include "game/models/decks/deck_store.h"
#include "game/services/data/user_manager.h"
#include "game/ui/cards/card_bank_operators.h"
#include "game/ui/cards/card_sale.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

using Reason = CardDisableReason;

// The first card leads a deck, in which the second follows. The third is the favourite, the fourth a helper.
struct Parting : Collection {
  // Makes the cards u0, u1 and so on, and a store whose only deck holds u0 and u1. At least four
  // are needed, as cards[2] and cards[3] are given their roles here.
  void Own(int count) {
    for (int i = 0; i < count; ++i) cards.push_back(HandMadeCard("u" + NumberText(i)));
    store.emplace(DeckStoreContext(), 1, CardBoxModel(cards), Json(R"({"deck":{"deck_cost":200,"list":[{"deck_no":1,
      "deck_card":[{"ownership":"own","card_uqid":"u0"},{"ownership":"own","card_uqid":"u1"}]}]}})"));
    UserManager::Instance().ChangeFavorites({cards[2]});
    UserManager::Instance().ChangeHelper(cards[3]);
  }
  // From(10, 2) is u10 and u11. The range isn't checked, so first + count must not pass the number
  // of cards owned.
  MetaCards From(int first, int count) const { return {cards.begin() + first, cards.begin() + first + count}; }

  MetaCards cards;
  std::optional<DeckStore> store;
};

TEST_F(Parting, TheFirstReasonThatHoldsIsGiven) {
  Own(18);
  cards[4]->IsProtect = true;
  // The order of the reasons shows where two hold at once. With two cards picked, the leader u0
  // gives DECK and no longer LEADER, while for a sale PROTECTED still comes before DECK.
  // Protection doesn't hinder a deposit.
  const struct {
    std::size_t card;
    int picked;
    Reason sale, deposit;
  } cases[] = {{0, 0, Reason::LEADER, Reason::LEADER},
               {1, 1, Reason::OK, Reason::OK},
               {2, 0, Reason::FAVORITE, Reason::FAVORITE},
               {4, 0, Reason::PROTECTED, Reason::OK},
               {0, 2, Reason::DECK, Reason::DECK},
               {4, 2, Reason::PROTECTED, Reason::DECK},
               {10, 2, Reason::OK, Reason::OK}};  // it is one of the two
  for (const auto& [card, picked, sale, deposit] : cases) {
    SCOPED_TRACE(card);
    EXPECT_EQ(SaleValidator::GetDisableReason(cards[card], From(10, picked), *store), sale);
    EXPECT_EQ(CardBankDepositOperator::GetDepoistDisableReason(cards[card], From(10, picked), *store), deposit);
  }
}

TEST_F(Parting, AWholeListIsCheckedAgain) {
  Own(18);
  EXPECT_EQ(CardParting::FirstObjection(From(10, 2), *store).Reason, Reason::OK);
  // Of 18 cards two may go, which leaves 16; a third is refused because of the deck.
  EXPECT_EQ(CardParting::FirstObjection(From(10, 3), *store).Reason, Reason::DECK);
  // The list is searched past u10, which may go, and the card that may not is returned with its
  // reason.
  EXPECT_EQ(CardParting::FirstObjection({cards[10], cards[0]}, *store).Card, cards[0]);
  EXPECT_EQ(CardParting::FirstObjection({cards[10], cards[2]}, *store).Reason, Reason::FAVORITE);
}

TEST_F(Parting, SelectingAllSparesWhatIsInUseAndASaleEndsAt999) {
  Own(1100);
  cards[4]->IsProtect = true;
  cards[5]->Level = 2;
  // The cards u0 to u5 are spared: two in the deck, the favourite, the helper, the protected one
  // and the one of level 2. The sale then takes 999 from u6 on.
  EXPECT_EQ(SaleValidator::GetSaleCheckableAllCardList(cards, *store), From(6, 999));
  // A deposit has no limit of 999: of 1050 cards, 1044 remain after the six. It also spares the
  // protected u4, which could be deposited singly.
  EXPECT_EQ(CardBankDepositOperator::GetDepositCheckableAllCardList(From(0, 1050), *store), From(6, 1044));
  EXPECT_TRUE(CardBankDepositOperator::GetDepositCheckableAllCardList(cards, *store).empty());  // no deck would be left
  EXPECT_EQ(SaleValidator::GetDisableReason(cards[1099], From(6, 998), *store), Reason::OK);
  EXPECT_EQ(SaleValidator::GetDisableReason(cards[1099], From(6, 999), *store), Reason::MAX_SELECTED);
}

TEST_F(Parting, PicksKeepTheirOrderAndFollowTheBox) {
  Own(18);
  CardPicks picks;
  // The list holds a copy of u9 and u7 twice. After u7 has left the box and u8 is protected, u9
  // and u6 remain in their old order, and u9 is now the box's own card instead of the copy.
  picks.Replace({cards[9]->Clone(), cards[7], cards[8], cards[7], cards[6]});
  store->RemoveCardByUqIds({"u7"});
  cards[8]->IsProtect = true;
  picks.KeepTo(store->CardBox(), true);
  EXPECT_EQ(picks.Cards(), (MetaCards{cards[9], cards[6]}));
  EXPECT_FALSE(picks.Contains(*cards[7]));
}

TEST_F(Parting, AWithdrawalMayFillTheBoxExactly) {
  LoginUserModel user;
  user.MaxBoxSlot = 100;
  user.CurrentNormalCard = 95;
  UserManager::Instance().SetUser(user);
  const MetaCard card = HandMadeCard("a");
  // The box has 100 - 95 = 5 free slots. Of the counts tried only 5 passes; 6 is refused with
  // another reason than 0 and 9.
  const std::pair<int, Reason> cases[] = {
      {0, Reason::CARD_CAPACITY_OVER}, {5, Reason::OK}, {6, Reason::MAX_SELECTED}, {9, Reason::CARD_CAPACITY_OVER}};
  for (const auto& [count, reason] : cases)
    EXPECT_EQ(CardBankWithdrawOperator::GetCardDisableReason(*card, count, 8), reason) << count;
}

}  // namespace
}  // namespace game
