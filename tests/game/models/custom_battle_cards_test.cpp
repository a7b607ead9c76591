/*
 * Checks which cards the ban and required lists of a custom battle still offer, and which reason a
 * refused card gets. The fixture fills a small master with card ids and original ids, and each
 * service is given that master, the cards selected so far and the lists that it must respect.
 * Groups of variants come from the master, while Add and Remove change only the selection. The
 * last test needs no master: it joins the chosen bans with those of the deck kind.
 */
#include "game/models/modes/custom_battle_cards.h"

#include "game/definitions/cards/master_registries.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

using Service = CustomBattleCardSelectService;

struct CustomBattleCards : testing::Test {
  // "knight" and two variants; "ghost" names an original that the master lacks; the others stand alone.
  CustomBattleCards() {
    std::vector<CardDTO> rows;
    for (const auto& [id, original] : std::vector<std::pair<std::string, std::string>>{{"knight", ""},
                                                                                       {"knight_summer", "knight"},
                                                                                       {"knight_winter", "knight"},
                                                                                       {"ghost", "lost"},
                                                                                       {"mage", ""}}) {
      CardDTO& row = rows.emplace_back();
      row.Id = id;
      row.OriginalId = original;
    }
    master.UpdateMaster(rows);
  }

  MetaCard Card(const std::string& id) const {
    const MetaCard card = HandMadeCard(id);
    // A card without a row, such as those from Others, keeps the OriginalId it was made with.
    if (master.Contains(id)) card->OriginalId = master.GetCardDTO(id).OriginalId;
    return card;
  }
  static MetaCards Others(int count) {
    MetaCards cards;
    for (int i = 0; i < count; ++i) cards.push_back(HandMadeCard("other" + std::to_string(i)));
    return cards;
  }

  CardMasterRegistry master;
};

TEST_F(CustomBattleCards, TheReasonsOfTheTwoListsHaveTheirOrders) {
  using enum CardDisableReason;
  // "mage" is in both lists, and REQUIRED wins over BAN. "knight_summer" stays OK although
  // "knight" is required, because this list is matched by card id and not by group.
  const Service bans = Service::ForBanCards(master, Others(99), {"mage", "knight"}, {"mage", "ghost"});
  EXPECT_EQ(bans.DisableReason("mage"), REQUIRED);
  EXPECT_EQ(bans.DisableReason("ghost"), BAN);
  EXPECT_EQ(bans.DisableReason("knight_summer"), OK);
  // With 100 bans the list is full: MAX_SELECTED now comes before BAN, but still after REQUIRED.
  const Service fullBans = Service::ForBanCards(master, Others(100), {"mage"}, {"ghost"});
  EXPECT_EQ(fullBans.DisableReason("mage"), REQUIRED);
  EXPECT_EQ(fullBans.DisableReason("ghost"), MAX_SELECTED);

  // This list is full at 50. BAN comes first even then, and MAX_SELECTED comes before
  // CUP_REQUIRED_BAN, which DisableReasonInGroup does not report.
  const auto required = [this](int count, DeckKind kind) {
    return Service::ForRequiredCards(master, Others(count), {"mage"}, kind, {"mage", "ghost"});
  };
  EXPECT_EQ(required(49, DeckKind::CUP).DisableReason("mage"), BAN);
  EXPECT_EQ(required(49, DeckKind::CUP).DisableReason("ghost"), CUP_REQUIRED_BAN);
  EXPECT_EQ(required(49, DeckKind::CUP).DisableReasonInGroup("ghost"), OK);
  EXPECT_EQ(required(49, DeckKind::NORMAL).DisableReason("ghost"), OK);
  EXPECT_EQ(required(50, DeckKind::CUP).DisableReason("mage"), BAN);
  EXPECT_EQ(required(50, DeckKind::CUP).DisableReason("ghost"), MAX_SELECTED);
}

TEST_F(CustomBattleCards, AGroupIsOfferedWhileMoreOfItIsLeftAndCountsWhole) {
  // 97 selected cards and the three knights make exactly 100, which still fits.
  Service bans = Service::ForBanCards(master, Others(97), {}, {});
  const MetaCard summer = Card("knight_summer");
  EXPECT_EQ(bans.AllOriginalCardIds(*summer), (Ids{"knight", "knight_summer", "knight_winter"}));
  EXPECT_EQ(bans.AllOriginalCardIds(*Card("knight")), bans.AllOriginalCardIds(*summer));
  EXPECT_TRUE(bans.UnSelectedSameOriginalCardExists(*summer));
  EXPECT_FALSE(bans.TooManyOriginalCardIds(*summer));

  bans.Add(Card("knight"));
  EXPECT_TRUE(bans.UnSelectedSameOriginalCardExists(*summer));
  EXPECT_TRUE(bans.TooManyOriginalCardIds(*summer));  // 98 and the three of the group, although one is among the 98
  bans.Add(Card("knight_winter"));
  // Only "knight_summer" is unselected now, and the card that is asked about does not count as
  // another one.
  EXPECT_FALSE(bans.UnSelectedSameOriginalCardExists(*summer));
  EXPECT_EQ(std::ssize(bans.FindOtherSameOriginalCards(*Card("knight"))), 1);

  bans.Add(Card("knight"));  // again
  // 97 and the two knights: a card that is already selected is not counted twice.
  EXPECT_EQ(bans.SelectedCardCount(), 99);
  bans.Remove("knight");
  EXPECT_TRUE(bans.FindOtherSameOriginalCards(*Card("knight_winter")).empty());
}

TEST_F(CustomBattleCards, AnOriginalThatTheMasterLacksIsNotOffered) {
  const Service bans = Service::ForBanCards(master, {}, {}, {});
  // "lost" has no row, so the group shrinks to "ghost" itself and leaves nothing else to offer.
  EXPECT_EQ(bans.AllOriginalCardIds(*Card("ghost")), Ids{"ghost"});
  EXPECT_FALSE(bans.UnSelectedSameOriginalCardExists(*Card("ghost")));
}

TEST(CustomBattleBans, FollowTheKindOfDeck) {
  const CustomBattleBanCard bans{.ClassMatchCardIds = {"a"}, .CupCardIds = {"b"}, .GloryModeCardIds = {"c"}};
  const MetaCards chosen{HandMadeCard("d")};
  // The chosen cards come first, then the ids of the deck kind; NORMAL adds none.
  EXPECT_EQ(bans.CurrentCardIds(DeckKind::CUP, chosen), (Ids{"d", "b"}));
  EXPECT_EQ(bans.CurrentCardIds(DeckKind::NORMAL, chosen), Ids{"d"});
  EXPECT_TRUE(bans.ContainsRequiredCards(DeckKind::GLORY_MODE, chosen, {HandMadeCard("c")}));
  EXPECT_FALSE(bans.ContainsRequiredCards(DeckKind::CLASS_MATCH, chosen, {HandMadeCard("c")}));
}

}  // namespace
}  // namespace game
