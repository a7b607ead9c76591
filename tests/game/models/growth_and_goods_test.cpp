/*
 * Checks what materials do for a card's level and skills, when an evolution may go ahead, which
 * goods can be bought or traded, and how notification entries are replaced. The models are read
 * from JSON, while the cards come from the master data of Collection or are made by hand. The
 * power-up figures are computed from the card and materials passed to each call. The evolution
 * test instead leads one model through a chain of changes, so each reason it expects depends on
 * the steps before it and their order matters.
 */
#include "game/models/cards/card_notifications.h"
#include "game/models/growth/evolution.h"
#include "game/models/growth/power_up.h"
#include "game/models/shop/card_trade.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

struct PowerUpFigures : Collection {
  // One material with a known experience. Its tribe is DRAGON so that it differs from that of
  // card; with the same tribe the element bonus would enter figures meant to be plain.
  static MetaCards Worth(std::int64_t experience) {
    const MetaCard material = HandMadeCard("food", Tribe::DRAGON);
    material->SpecialEXP = experience;
    return {material};
  }
  PowerUpCheckModel Check(std::string_view rates) { return {"c01", Json(rates), masters.Cards, masters.CardLevels}; }

  MetaCard card = FromMaster("c01", "base");
};

TEST_F(PowerUpFigures, WithoutMaterialsNothingChanges) {
  const auto check = Check("{}");
  EXPECT_EQ(check.CalculateNeedGold(*card, 0), 0);
  EXPECT_EQ(check.CalculateAtainLevelAfter(*card, {}), card->Level);
  EXPECT_EQ(check.CalculateHpAfter(*card, {}), card->HP);
  EXPECT_EQ(check.CalculateEXPProgressAfter(*card, {}), card->EXPProgress);
}

TEST_F(PowerUpFigures, TribeAndEventMultiplyTheExperience) {
  // Both rates are multiplied. The event rate applies to any tribe here, 500 * 2 = 1000, and the
  // same tribe adds the other factor, 1000 * 1.5 = 1500.
  const auto check = Check(R"({"exp_element_bonus_rate": 1.5, "event_exp_rate": 2})");
  const MetaCards materials = Worth(500);
  EXPECT_EQ(check.CalculateObtainEXPAfter(*card, materials), 1000);
  materials[0]->Tribe = card->Tribe;
  EXPECT_EQ(check.CalculateObtainEXPAfter(*card, materials), 1500);
}

TEST_F(PowerUpFigures, ALevelBeginsExactlyAtItsThresholdAndTheLastOneTakesNoMore) {
  const auto check = Check("{}");
  // The table counts total experience and its index is the level less one, so entry 2 is where
  // level 3 begins. One point less leaves the card at level 2 with 1 point to go.
  const std::int64_t third = check.EXPTable().at(2);
  EXPECT_EQ(check.CalculateAtainLevelAfter(*card, Worth(third)), 3);
  EXPECT_EQ(check.CalculateAtainLevelAfter(*card, Worth(third - 1)), 2);
  EXPECT_EQ(check.CalculateNextLevelEXPAfter(*card, Worth(third - 1)), 1);
  EXPECT_EQ(check.CalculateHpAfter(*card, Worth(third)), 520);

  const MetaCards plenty = Worth(1000000);
  EXPECT_EQ(check.CalculateAtainLevelAfter(*card, plenty), card->MaxLevel);
  EXPECT_EQ(check.CalculateNextLevelEXPAfter(*card, plenty), 0);
  // Experience beyond the last level is cut off: of the 1000000 offered, only the table's maximum
  // is counted as obtained.
  EXPECT_EQ(check.CalculateActualObtainEXPAfter(*card, plenty), check.MaxEXP());
}

TEST_F(PowerUpFigures, OnlyTheSameSkillRaisesASkill) {
  const auto check = Check(R"({"skill1_level_up_base_rate": [0, 0.125], "skill1_level_up_add_rate": [0.25]})");
  // Leaves the skill one level to gain. Without room the rate would be -1, as the end of this test
  // shows.
  card->Skill_Primary->MaxLevel = 2;
  const MetaCard twin = FromMaster("c01", "twin"), other = FromMaster("c02", "other");
  EXPECT_EQ(check.CalculatePrimarySkillLevelUpRate(*card, {other}), 0);
  // The base rate counts once and the added rate for each twin: 0.125 + 2 * 0.25 = 0.625. The card
  // between them has another skill and adds nothing.
  EXPECT_EQ(check.CalculatePrimarySkillLevelUpRate(*card, {twin, other, twin}), 0.625);
  card->Skill_Primary->MaxLevel = 1;
  // -1 says that the skill is at its highest level, which is kept apart from 0, a skill that could
  // rise but has no fitting material.
  EXPECT_EQ(check.CalculatePrimarySkillLevelUpRate(*card, {twin}), -1);
}

TEST_F(PowerUpFigures, EightKindsOfMaterialAreTheMostButCopiesDoNotCount) {
  PowerUpMaterials chosen;
  // Add returns the new selection, so its result must be assigned back.
  for (int kind = 0; kind < 8; ++kind) chosen = chosen.Add(HandMadeCard("kind" + std::to_string(kind)));
  EXPECT_THROW((void)chosen.Add(HandMadeCard("ninth")), PowerUpMaterialMaxException);
  const MetaCard copy = HandMadeCard("kind0");
  // An id of its own makes this a second card of a kind already chosen.
  copy->UqId = "copy";
  chosen = chosen.Add(copy).Add(copy);
  // 8 + 1 = 9, not 10: the second Add of the same card changes nothing, and a copy is accepted
  // even with eight kinds chosen.
  EXPECT_EQ(chosen.Count(), 9);
  EXPECT_EQ(chosen.GroupedCards().size(), 8u);
  // The limit is reached by kinds, not cards, so taking the copy away still leaves eight.
  EXPECT_TRUE(chosen.Remove(*copy).MaxSelected());
}

using Evolutions = Collection;

TEST_F(Evolutions, FollowWhatIsBoughtChosenAndSold) {
  EvolutionCheckModel check(Json(R"({"evolution_card": [{"card_id": "c02", "evolution_type": "combat", "need_item": [
      {"item_type": "evoitem", "evoitem_id": "jewel", "need_count": 2, "count": 1},
      {"item_type": "card", "card_id": "c03", "need_count": 1, "count": 1}]}]})"),
                            0);
  // A reference into check, so the changes made through check below are seen by reason, which asks
  // afresh at each call.
  const EvolutionCardModel& target = check.GetEvolutionCardAt(0);
  const MetaCard base = FromMaster("c01", "base"), material = FromMaster("c03", "material");
  const auto reason = [&] { return EvolutionValidator::GetEvolutionDisableReason(false, *base, target); };
  using enum EvolveDisableReason;

  // Two things are wrong at once: the base is below its highest level, and 1 jewel is held where 2
  // are needed.
  EXPECT_EQ(reason(), MAX_LEVEL_AND_SHORT_NEED_ITEMS);
  base->Level = base->MaxLevel;
  EXPECT_EQ(reason(), SHORT_NEED_ITEMS);
  EXPECT_EQ(check.GetAllEvolutionPossibilityCheck(), EvolutionType::UNKNOWN);
  check.ChangeEvoItemCount("jewel", 2);
  EXPECT_EQ(check.GetAllEvolutionPossibilityCheck(), EvolutionType::COMBAT);
  // The need is for c03, so choosing the base, a c01, does not fill it and the reason remains that
  // a card has to be selected.
  target.GetNeedItemAt(false, 1).AddSelectedCard(base);
  EXPECT_EQ(reason(), SELECT_NEED_ITEMS);
  target.GetNeedItemAt(false, 1).AddSelectedCard(material);
  EXPECT_EQ(reason(), OK);
  check.RemoveSaledCard(*material);
  // A sold card is taken out of both the count and the selection, so the reason goes back to a
  // shortage, not merely to a missing choice.
  EXPECT_EQ(reason(), SHORT_NEED_ITEMS);
  EXPECT_TRUE(target.GetNeedItemAt(false, 1).SelectedCards.empty());
}

using Goods = Collection;

TEST_F(Goods, OfAGroupShareItsTermsAndEmptyGroupsAreLeftOut) {
  const ShopItemCardListModel list(ShopType::BATTLE_COIN, Json(R"({"card": [
      {"group_id": 1, "remain_count": 2, "from_time": 100, "to_time": 200,
       "goods": [{"goods_id": 1, "card_id": "c01", "remain_count": 0}, {"goods_id": 2, "card_id": "c02", "to_time": 900}]},
      {"group_id": 2, "goods": []}]})"),
                                   150);
  ASSERT_EQ(list.Count(), 1);
  // The group's remain_count of 2 replaces the 0 that the first item was sent with.
  for (const ShopItem& item : list.GroupItemList[0].ItemList) EXPECT_EQ(item->RemainCount, 2);
  EXPECT_EQ(list.GetBuyableList(150).size(), 1u);
  EXPECT_TRUE(list.GetBuyableList(50).empty());
  // The second item asks for an end at 900, but the group's end at 200 holds, so at 500 nothing is
  // left.
  EXPECT_TRUE(list.GetBuyableList(500).empty());
}

TEST_F(Goods, ATradeCountsEachCopyOfTheNamedLinesOnceInBoxAndBank) {
  const ShopItemCardTradeModel trade(Json(R"({"material_root_id": ["wolf", "wolf", "owl"], "need_count": 3})"), 0);
  const MetaCards box{HandMadeCard("wolf"), HandMadeCard("wolf"), HandMadeCard("cat")};
  CardDTO banked;
  banked.RootId = "owl";
  // "wolf" is named twice, yet the two wolves count as 2 and not 4, one short of the 3 needed. The
  // cat is not of a named line. The owl in the bank then makes the third.
  EXPECT_FALSE(CanTradeService(box, {}).CanTrade(trade));
  EXPECT_TRUE(CanTradeService(box, {&banked}).CanTrade(trade));
}

using CardNotifications = Collection;

TEST_F(CardNotifications, ReplaceOnlyWhatIsListedAndKeepItsPlace) {
  NotificationListModel list(Json(R"({"notification_set_count": 3, "notification_limit_count": 3,
                                      "notification_card": [{"card_id": "c02"}, {"card_id": "c01"}]})"));
  EXPECT_TRUE(list.Status.IsLimit());
  list.ReplaceNotificationCard(NotificationCardModel(Json(R"({"card_id": "c02", "set_time": 5})")));
  list.ReplaceNotificationCard(NotificationCardModel(Json(R"({"card_id": "c03", "set_time": 5})")));
  // c02 keeps the first place after being replaced. c03 is not listed, so replacing it adds
  // nothing.
  EXPECT_EQ(list.GetNotificationCards().at(0)->Id, "c02");
  EXPECT_TRUE(list.GetNotificationCardAt("c02")->IsNotificationRegistered());
  EXPECT_FALSE(list.GetNotificationCardAt("c01")->IsNotificationRegistered());
  EXPECT_EQ(list.GetNotificationCardAt("c03"), nullptr);
}

}  // namespace
}  // namespace game
