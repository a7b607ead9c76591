// What the sort and filter menus offer, remember and keep.
#include "engine/base/files.h"
#include "engine/device/platform.h"
#include "engine/run/container.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/cards/card_possession.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/application.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/profile_filters.h"
#include "game/ui/menus/sort_info.h"
#include "tests/game/models/collection.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

using Box = CardBoxStateType;

// As the first base of Menus it is built before Collection and destroyed after it, so the data
// directory is a fresh temporary one for as long as the collection exists.
struct MenuFolder {
  MenuFolder() { SetDataDirectory(folder.Path()); }
  TemporaryDirectory folder;
};

struct Menus : MenuFolder, Collection {
  Menus() {
    Application::Services().BindInstance(std::make_shared<MasterRegistries>());
    CardTypeInfoList::CreateInstance({{}, {"fighter", "戦士", false}, {"reinforce", "強化", true}});
  }
  // The list of card types is shared by the whole process, so it is emptied again for the tests
  // that follow.
  ~Menus() override { CardTypeInfoList::CreateInstance({}); }

  // Decks of single cards: "a" in the first normal one; "b" and "c" in the first royal set, "c" and "d" in the second.
  DeckStore Store() const {
    // An empty card name gives a deck without cards.
    const auto deck = [](int no, const std::string& card) {
      return R"({"deck_no":)" + std::to_string(no) + R"(,"deck_card":[)" +
             (card.empty() ? "" : R"({"ownership":"own","card_uqid":")" + card + "\"}") + "]}";
    };
    // Each royal set has three decks, the middle one empty. The indexes used for the royal groups
    // further down follow from this: 0 to 2 are the first set, 3 to 5 the second.
    const auto set = [&](const char* first, const char* third) {
      return R"({"deck":[)" + deck(1, first) + "," + deck(2, "") + "," + deck(3, third) + "]}";
    };
    return DeckStore({}, 1, CardBoxModel(cards),
                     Json(R"({"deck":{"deck_cost":200,"list":[)" + deck(1, "a") + "," + deck(2, "") +
                          R"(]},"tower_deck":{"list":[]},"royal_battle_deck":{"list":[)" + set("b", "c") + "," +
                          set("c", "d") + "]}}"));
  }

  static Ids Titles(const MenuEntries& entries) {
    Ids titles;
    for (const auto& entry : entries) titles.push_back(entry->Title);
    return titles;
  }
  // The checks are set anew and stay in the group afterwards, so one call can influence the next
  // on the same group.
  Ids Kept(const CardFilterGroup& group, const std::vector<int>& checked) const {
    group->RestoreByCheckedList(checked);
    return UqIdsOf(group->Filter(cards));
  }

  Platform platform;
  // The last number is the cost, which the cost filter is tested with.
  MetaCards cards{HandMadeCard("a", Tribe::GOD, 5), HandMadeCard("b", Tribe::DEMON, 10),
                  HandMadeCard("c", Tribe::DRAGON, 15), HandMadeCard("d", Tribe::GOD, 20)};
};

TEST_F(Menus, AStoredOrderCountsOnlyIfTheListOffersIt) {
  // The stored name is read whatever its case. An order that the list does not offer and a text
  // that is no order at all both leave the default, GETTIME.
  const std::pair<const char*, CardSort> cases[] = {
      {"level", CardSort::LEVEL}, {"PURCHASE_TO_TIME", CardSort::GETTIME}, {"rubbish", CardSort::GETTIME}};
  for (const auto& [stored, restored] : cases) {
    SortCache::Set("list", stored);
    CardSortInfo info("list", {CardSort::GETTIME, CardSort::LEVEL});
    info.RestoreCardSort();
    EXPECT_EQ(info.GetCardSort(), restored) << stored;
  }
  EXPECT_EQ(SortCache::Get("list"), "rubbish");  // the default was in force already

  // The plain SortInfo is less strict than the one for cards: COUNT comes back although only NONE
  // is offered.
  SortCache::Set("tags", "COUNT");
  SortInfo<TagSort> tags("tags", {TagSort::NONE});
  tags.RestoreSort();
  EXPECT_EQ(tags.CurrentSort(), TagSort::COUNT);
}

TEST_F(Menus, EachListAndBoxRemembersItsOwnOrder) {
  using namespace CardSortInfoFactory;
  // Each getter call below asks the factory again, so an order that is still there has come
  // through the cache, which is keyed by list and box, as in "sale_normal".
  GetSaleCardBox(Box::NORMAL)->SetCardSort(CardSort::PLUS);
  GetSaleCardBox(Box::REINFORCE)->SetCardSort(CardSort::PLUS);  // which materials have not
  GetHelperCardBox(Box::NORMAL)->SetCardSort(CardSort::ELEMENT);
  EXPECT_EQ(GetSaleCardBox(Box::NORMAL)->GetCardSort(), CardSort::PLUS);
  EXPECT_EQ(SortCache::Get("sale_normal"), "PLUS");
  // The first two did not take the order they were given, and the deck list was never given one.
  // All three show the default, so the sale list's PLUS has not spread to them.
  for (const Info& other : {GetSaleCardBox(Box::REINFORCE), GetHelperCardBox(Box::NORMAL), GetDeckCardBox(Box::NORMAL)})
    EXPECT_EQ(other->GetCardSort(), CardSort::GETTIME);
  // For a box they do not serve the two lists differ: this one returns null, which a caller has to
  // check, the other returns the common empty info.
  EXPECT_EQ(GetDeckCardBox(Box::SAME_SKILL), nullptr);
  EXPECT_EQ(GetPowerUpMaterialCardBox(Box::SAME_SKILL), Empty());
}

TEST_F(Menus, AListsGroupsFollowItsBoxAndThePlayersDecks) {
  const DeckStore store = Store();
  const auto sale = CardFilterFactory::CreateSaleCardBox(store, {}, Box::REINFORCE, nullptr);
  // The group for the tower decks is listed although the store has no tower deck.
  EXPECT_EQ(Titles(sale->GetFirstInfoList()), (Ids{"売却選択用", "属性", "レアリティ", "スキル", "コンボスキル",
                                                   "基本デッキ", "ロイヤル専用デッキ", "白の塔専用デッキ"}));
  EXPECT_EQ(Titles(sale->GetFilterInfoAtIndex(0)->Seconds), (Ids{"闘化素材の駒", "選択中の駒", "未選択の駒"}));
  // Of the three types created in the fixture only "fighter" is offered for the normal box. The
  // blank one and the one for reinforcing are left out.
  EXPECT_EQ(Titles(CardFilterInfoCardType(Box::NORMAL)->Seconds), Ids{"戦士"});
  // A list without a cost group reports no index at all, so a caller must not take the result for
  // a position unasked.
  EXPECT_EQ(sale->GetCostFilterIndex(), std::nullopt);
  EXPECT_EQ(CardFilterFactory::CreateDeck(store, {}, Box::NORMAL, {})->GetCostFilterIndex(), 9);

  // What was checked in a menu of other groups is dropped whole.
  IFilterInfoList::State state = sale->GetCheckedIndexList();
  // The first entry of the second group is checked. A state holds nothing but positions, so in a
  // box with other groups the same numbers would mean other filters. That is why it survives for
  // REINFORCE and not for NORMAL.
  state[1] = {0};
  EXPECT_TRUE(CardFilterFactory::CreateSaleCardBox(store, state, Box::REINFORCE, nullptr)->IsExistCheckedFilter());
  EXPECT_FALSE(CardFilterFactory::CreateSaleCardBox(store, state, Box::NORMAL, nullptr)->IsExistCheckedFilter());
}

TEST_F(Menus, DeckGroupsKeepTheDecksAsTheyWereAndRoyalSetsWidenEachOther) {
  DeckStore store = Store();
  const CardFilterGroup normal = CardFilterInfoDeck(store.GetDeckListModel(DeckKind::NORMAL));
  const CardFilterGroup royal = CardFilterInfoRoyalDeckGroup(store.RoyalBattleDeckGroups());
  // Both groups were built before this, and they go on with the decks of that moment: "a" is still
  // found through the first deck although the store has lost it.
  store.RemoveCardByUqIds({"a"});
  EXPECT_EQ(Kept(normal, {0}), Ids{"a"});
  // With nothing checked a group lets everything through, hence all four cards.
  EXPECT_EQ(Kept(normal, {1}).size(), 4u);  // an empty deck cannot be checked

  EXPECT_EQ(Kept(royal, {5}), Ids{"d"});
  // The indexes 6 and -1 lie outside the six decks and are passed over. Within the rest, 2 is the
  // deck with "c" in the first set, and 3 and 5 are those with "c" and "d" in the second.
  EXPECT_EQ(Kept(royal, {2, 3, 5, 6, -1}), (Ids{"c", "d"}));
  // This depends on the call before: 0 replaces the check in the first set only, while 3 and 5
  // stay from there. The sets add to each other, so "b" joins "c" and "d".
  EXPECT_EQ(Kept(royal, {0}), (Ids{"b", "c", "d"}));  // the second set is left as it is
  EXPECT_EQ(royal->GetCheckedIndexList(), (std::vector{0, 3, 5}));
  royal->Reset();
  EXPECT_FALSE(royal->IsExistCheckedFilter());
}

TEST_F(Menus, TheCostAndTheSelectionAreReadAtEachFiltering) {
  const DeckStore store = Store();
  const CardDeck deck = store.TargetDeckList()->DeckByNo(1);
  MetaCard replaced;
  // Deck, replaced card and limit are handed over as functions, so changes made after the group is
  // built still count. The limit is 15 and "a" already costs 5, which leaves 10: "b" just fits,
  // "c" and "d" do not. The deck's own card "a" is kept on both sides.
  const CardFilterGroup cost = CardFilterInfoCost({[&] { return deck; }, [&] { return replaced; }, [] { return 15; }});
  EXPECT_EQ(Kept(cost, {0}), (Ids{"a", "b"}));
  EXPECT_EQ(Kept(cost, {1}), (Ids{"a", "c", "d"}));
  EXPECT_EQ(Kept(cost, {0, 1}).size(), 4u);
  // With "a" to be replaced its 5 are free again. The room grows from 10 to 15, and "c" fits as
  // well.
  replaced = cards[0];
  EXPECT_EQ(Kept(cost, {0}), (Ids{"a", "b", "c"}));

  const auto picked = std::make_shared<MetaCards>();
  const CardFilterGroup status = CardFilterInfoCardSale(Box::REINFORCE, picked);
  // The group shares this list and does not copy it, so a card picked after the group was built is
  // found.
  picked->push_back(cards[2]);
  EXPECT_EQ(Kept(status, {1}), Ids{"c"});
}

TEST_F(Menus, RaritiesComeInGroupsAndSkillsAreFoundByTheirOwnKeyword) {
  cards[3]->Rarity = Rarity::RATE_9;
  // Here at() also guards against an empty result, since it throws if no rarity group let a card
  // through.
  EXPECT_EQ(Kept(CardFilterInfoRarity(), {0, 1, 2, 3, 4, 5}).at(0), "d");

  cards = {FromMaster("c01", "buffs"), FromMaster("c02", "heals")};
  // The first card heals by its primary skill only, the second by its secondary one. The groups
  // below are made with true and look at the secondary skill, so the first card must not be found
  // by 回復.
  cards[0]->Skill_Primary->Description = cards[1]->Skill_Secondary->Description = "HPを回復する";
  cards[0]->Skill_Secondary->Description = "癒やす";
  // The second search has a word of its own, 癒や, which is used in place of 回復. Otherwise it would
  // find "heals" instead of "buffs".
  const std::vector<SkillSearchDTO> searches{{"1", "回復", "回復", ""}, {"2", "癒やし", "回復", "癒や"}};
  EXPECT_EQ(Kept(CardFilterInfoSkillType(searches, true), {0}), Ids{"heals"});
  EXPECT_EQ(Kept(CardFilterInfoSkillType(searches, true), {1}), Ids{"buffs"});
}

TEST_F(Menus, AShopsGroupPassesWithAnyOfItsCardsAndATradeOnlyIfItCanBePaid) {
  const auto goods = [](const std::string& id) -> ShopItem {
    return std::make_shared<ShopItemCardModel>(Json(R"({"level":1,"card_id":")" + id + "\"}"), 0);
  };
  const std::vector<ShopItemGroupModel> groups{{{goods("c04")}}, {{goods("c03"), goods("c01")}, 7}, {{goods("c02")}}};
  // One filter is checked, and only "c01" passes it. Its group was built with "c03" in front but
  // comes out with "c01" first, so the card shown is one that was searched for.
  const auto shown = FilterShopCards(*CardFilterFactory::CreateShopCard({{1}, {}, {}}), groups, "", CardSort::ELEMENT);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].GetFirstItem<IShopItemCard>().Card->Id, "c01");

  const auto offer = [](const std::string& id, const char* need) {
    return std::make_shared<ShopItemCardTradeModel>(
        Json(R"({"main_card":{"level":1,"card_id":")" + id + R"("},"material_root_id":["a","b"],"need_count":)" + need +
             "}"),
        0);
  };
  // The player's cards include "a" and "b", two materials for either trade. That pays for the one
  // that needs 2, not for the one that needs 3. "c03" has no trade and so cannot pass, although
  // everything is checked.
  const CardFilterGroup buyable = CardFilterInfoBuyable({offer("c01", "3"), offer("c02", "2")}, {cards, {}});
  buyable->CheckAll();
  const MetaCards listed{FromMaster("c01", "1"), FromMaster("c02", "2"), FromMaster("c03", "3")};
  EXPECT_EQ(CardIdsOf(buyable->Filter(listed)), Ids{"c02"});
}

TEST_F(Menus, AnItemTypeStaysCheckedWhileItIsInSession) {
  const auto items = std::make_shared<EvoItemListModel>(Json(R"({
    "evoitem_type": [{"type":"jewel","label":"宝石"}, {"type":"metal","label":"金属"}],
    "evoitem": [{"evoitem_id":"ruby","type":"jewel","rarity":3,"to_time":100},
                {"evoitem_id":"iron","type":"metal","rarity":1}, {"evoitem_id":"gold","type":"metal","rarity":3}]})"),
                                                        0);
  EvoItemFilterInfoList filters(items);
  // At 50 the ruby, which ends at 100, still keeps the jewels in the list, so metal is the type at
  // index 1.
  filters.UpdateTypeFilterInfoInSession(50);
  filters.RestoreByCheckedList({{1}, {2}});
  // At 200 the jewels are gone and metal moves from index 1 to 0. The check has to follow the type
  // and not the position, or it would be lost or land on another type.
  filters.UpdateTypeFilterInfoInSession(200);
  EXPECT_EQ(Titles(filters.GetFilterInfoAtIndex(0)->Seconds), Ids{"金属"});
  EXPECT_TRUE(filters.IsEqualState({{0}, {2}}));
  // The iron fails by its rarity and the ruby by its type, which leaves the gold.
  const auto kept = filters.Filter(items->Items());
  ASSERT_EQ(kept.size(), 1u);
  EXPECT_EQ(kept[0]->Id, "gold");
}

TEST_F(Menus, StampsAndCoinGoods) {
  const StampSetModel set(Json(R"({"stamp":[{"stamp_id":"x","category_id":4},{"stamp_id":"y","category_id":9}],
    "stamp_category":[{"category_id":9}], "stamp_set":[{"stamp_id":[]},{"stamp_id":["x"]}]})"));
  // The first list of a state picks stamp sets, the second categories, both by position. Set 0 has
  // no stamps and therefore lets none through, unlike a group with nothing checked. Set 1 holds
  // "x", and category 0 is the one with the id 9, that of "y".
  EXPECT_TRUE(StampFilterFactory::Create(set, {{0}, {}})->Filter(set.StampList).empty());
  EXPECT_EQ(StampFilterFactory::Create(set, {{1}, {}})->Filter(set.StampList), std::vector{set.StampList[0]});
  EXPECT_EQ(StampFilterFactory::Create(set, {{}, {0}})->Filter(set.StampList), std::vector{set.StampList[1]});

  EventCoinFilterInfo kinds;
  EXPECT_EQ(kinds.GetShopItemTypeList().size(), 10u);
  // Index 4 stands for gold: the coin item of that type passes, the evolution item does not.
  kinds.RestoreByCheckedList({4});
  const ShopItem gold = std::make_shared<ShopItemCoinModel>(Json("{}"), ShopItemType::GOLD, 0);
  EXPECT_EQ(kinds.Filter({std::make_shared<EvoItemModel>(Json("{}"), 0, 0), gold}), std::vector{gold});
}

TEST_F(Menus, ASkinIsListedOnceAtTheHighestGradeThatPasses) {
  ProfileCardFilterSkinInfoList filters(3);
  filters.RestoreByCheckedList({{1, 2}, {}});  // the grades 2 and 1
  const auto skins =
      filters.Filter({{"x", 1, 1}, {"x", 1, 3}, {"y", 5, 1}, {"x", 1, 2}}, true, ProfileCardSkinSort::RARITY);
  ASSERT_EQ(skins.size(), 2u);
  EXPECT_EQ(skins[0].Id, "y");
  EXPECT_EQ(skins[1].Grade, 2);
}

TEST_F(Menus, CharactersAreSearchedByTheirReadingThenFilteredAndSorted) {
  const ProfileCardSorter::Charas charas{{"1", "", "竜", "りゅう", 2, 1, Tribe::DRAGON},
                                         {"2", "", "龍", "りゅう", 4, 2, Tribe::DRAGON},
                                         {"3", "", "流", "りゅう", 4, 3, Tribe::GOD},
                                         {"4", "", "虎", "とら", 4, 4, Tribe::DRAGON}};
  ProfileCardFilterCharaInfoList filters;
  filters.RestoreByCheckedList({{2}, {}});
  Ids ids;
  // The search text is in katakana with a blank inside and still matches the hiragana reading.
  // That drops "4", the tribe filter drops "3", and the rarities 4 and 2 put "2" before "1".
  for (const auto& chara : filters.Filter(charas, "リュ ウ", ProfileCardCharaSort::RARITY)) ids.push_back(chara.Id);
  EXPECT_EQ(ids, (Ids{"2", "1"}));
}

TEST_F(Menus, AKindsDefaultAssistCountsCopiesOverTheSetOnlyInTheRoyalBattle) {
  const DeckStore store = Store();
  const CardDeckList set = store.RoyalBattleDeckGroups().front();
  // In the royal battle the assist gets the whole set to count copies over, for the tower it gets
  // none. For a trial deck there is no default assist at all, so the result must be checked before
  // use.
  EXPECT_EQ(DeckAssistFactory::CreateDefaultAssist(set)->CopiesCountedOver, set);
  EXPECT_EQ(DeckAssistFactory::CreateDefaultAssist(store.GetDeckListModel(DeckKind::TOWER))->CopiesCountedOver,
            nullptr);
  const auto trial = std::make_shared<CardDeckListModel>(DeckKind::TRIAL_DECK, Json("{}"), nullptr);
  EXPECT_FALSE(DeckAssistFactory::CreateDefaultAssist(trial));
}

}  // namespace
}  // namespace game
