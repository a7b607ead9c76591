/*
 * Builds the filter menus for goods, evolution items and stamps, and narrows shop cards by filters
 * of the same kind. A group made from a table pairs rows with a test that receives the item and
 * the row's index, so the order of the rows and the data behind the index must stay in step. Shop
 * cards take a longer way: groups are flattened into cards, the cards are filtered, and each card
 * that passes leads back to its group.
 */
#include "game/ui/menus/item_filters.h"

#include <unordered_map>

#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

// `entry` is the row's place in the EventCoinFilterInfo menu, so a new row there needs a list here
// in the same position; without one `at` throws std::out_of_range. The table is static, which
// keeps the returned reference valid.
const std::vector<ShopItemType>& KindsOfCoinEntry(std::size_t entry) {
  using enum ShopItemType;
  static const std::vector<std::vector<ShopItemType>> kinds{
      {CARD}, {EVOITEM}, {TAG}, {SET}, {BATTLE_COIN, REVERSE_COIN, GOLD, GACHA_TICKET, SKIN_COIN, PROFILE_CARD_BOX}};
  return kinds.at(entry);
}

template <class Item>
std::shared_ptr<AbstractFilterInfo<Item>> MakeItemGroup(std::string title, IconMaker icon,
                                                        std::vector<FilterEntry> entries,
                                                        std::function<bool(const Item&, std::size_t)> matches) {
  return std::make_shared<TableFilterInfo<Item>>(std::move(title), std::move(icon), std::move(entries),
                                                 TableFilterInfo<Item>::Matching(std::move(matches)));
}

// The cast is to a reference, so goods that are not cards raise std::bad_cast. The result refers
// into the item and must not outlive it.
const MetaCard& CardOfGoods(const ShopItem& item) {
  return dynamic_cast<const IShopItemCard&>(*item).Card;
}

}  // namespace

EventCoinFilterInfo::EventCoinFilterInfo()
    : TableFilterInfo("絞り込み", nullptr, {{"駒"}, {"進化アイテム"}, {"プレイヤータグ"}, {"セット"}, {"その他"}},
                      Matching([](const ShopItem& item, std::size_t entry) {
                        return std::ranges::count(KindsOfCoinEntry(entry), item->GetItemType()) > 0;
                      })) {}

std::vector<ShopItemType> EventCoinFilterInfo::GetShopItemTypeList() const {
  std::vector<ShopItemType> kinds;
  // With nothing checked every row counts, which gives all ten kinds: one from each of the first
  // four rows and six from the last.
  for (std::size_t entry = 0; entry < Seconds.size(); ++entry)
    if (Seconds[entry]->Checked || !IsExistCheckedFilter())
      std::ranges::copy(KindsOfCoinEntry(entry), std::back_inserter(kinds));
  return kinds;
}

EvoItemFilterInfoList::EvoItemFilterInfoList(std::shared_ptr<EvoItemListModel> items) : items_(std::move(items)) {
  const IconMaker icon = SelectMenuIconFactory::ItemRarity;
  // The group is made once but joins the list only in UpdateTypeFilterInfoInSession. Row 0 is one
  // star, hence the + 1: "★★" has index 1 and matches Rarity 2.
  rarityGroup_ = MakeItemGroup<std::shared_ptr<EvoItemModel>>(
      "レアリティ", icon, {{"★", icon}, {"★★", icon}, {"★★★", icon}},
      [](const auto& item, std::size_t entry) { return item->Rarity == static_cast<int>(entry) + 1; });
}

void EvoItemFilterInfoList::UpdateTypeFilterInfoInSession(double now) {
  // Must run before types_ is replaced: the checked indexes refer to the old rows, and only the
  // values behind them survive a change of the list. On the first call there is no group and so
  // nothing checked.
  const auto wereChecked = CheckedValues(types_, typeGroup_ ? typeGroup_->GetCheckedIndexList() : std::vector<int>());
  items_->UpdateTypeInfoListInSession(now);
  types_ = items_->TypeInfoList().Items();
  std::vector<FilterEntry> entries;
  std::vector<int> checked;
  for (const EvoItemTypeInfo& info : types_) {
    // The size before the push is the index that this row will get. If C was checked as the third
    // of A, B, C and A has left the session, C is now row 1 and stays checked.
    if (std::ranges::count(wereChecked, info.TypeStr, &EvoItemTypeInfo::TypeStr) > 0)
      checked.push_back(static_cast<int>(entries.size()));
    entries.push_back(
        {info.Label, [type = info.Type] { return IconFactory::EvoItem(type, SelectMenuIconFactory::ICON_SIZE); }});
  }
  // The test keeps its own copy of the types, so that its indexes go on matching its rows when
  // types_ changes later.
  typeGroup_ = MakeItemGroup<std::shared_ptr<EvoItemModel>>(
      "タイプ", SelectMenuIconFactory::ItemType, std::move(entries),
      [types = types_](const auto& item, std::size_t entry) { return item->TypeStr == types[entry].TypeStr; });
  typeGroup_->RestoreByCheckedList(checked);
  // The type group is a new object, so the old one has to leave the list. Clearing it all also
  // keeps type before rarity, an order on which saved states depend. The rarity group is the same
  // object as before and keeps its checks.
  RemoveAll();
  AddFilterInfo(typeGroup_);
  AddFilterInfo(rarityGroup_);
}

std::shared_ptr<FilterInfoList<std::shared_ptr<StampModel>>> StampFilterFactory::Create(
    const StampSetModel& stampSet, const IFilterInfoList::State& checkedList) {
  using Stamp = std::shared_ptr<StampModel>;
  auto list = std::make_shared<FilterInfoList<Stamp>>();
  const IconMaker inUse = SelectMenuIconFactory::StampInUse;
  list->AddFilterInfo(MakeItemGroup<Stamp>("使用中スタンプ", inUse,
                                           {{"ページ1", inUse}, {"ページ2", inUse}, {"ページ3", inUse}},
                                           [](const Stamp& stamp, std::size_t page) {
                                             // Pages count from 0 here, so the row "ページ1" matches
                                             // Set 0. A stamp without a SetIndex lies on no page
                                             // and matches none of the rows.
                                             return stamp->SetIndex && stamp->SetIndex->Set == static_cast<int>(page);
                                           }));
  std::vector<FilterEntry> ways;
  for (const StampCategory& category : stampSet.StampCategoryList)
    ways.push_back({category.Label, [type = category.TypeId] { return SelectMenuIconFactory::StampCategory(type); }});
  // Rows and test both follow the order of StampCategoryList; the copy in the test frees it from
  // the lifetime of stampSet.
  list->AddFilterInfo(MakeItemGroup<Stamp>("入手方法", SelectMenuIconFactory::StampHowToGet, std::move(ways),
                                           [categories = stampSet.StampCategoryList](const Stamp& stamp, auto entry) {
                                             return stamp->CategoryId == categories[entry].Id;
                                           }));
  // Comes after both groups are added, since a state with another number of groups is dropped.
  // That also covers the empty default, which leaves everything unchecked.
  list->RestoreByCheckedList(checkedList);
  return list;
}

CardFilterGroup CardFilterInfoBuyable(const ShopItemCardTradeListModel::Goods& offers, const CanTradeService& trade) {
  std::unordered_map<std::string, MetaCard> affordable;  // by card id; null: its first offer is not
  // `emplace` keeps the first entry for an id, so a later offer of the same card changes nothing,
  // even if the player could afford that one. What is affordable is settled here, once; after a
  // trade the group has to be made anew.
  for (const auto& offer : offers)
    if (offer->Card) affordable.emplace(offer->Card->Id, trade.CanTrade(*offer) ? offer->Card : nullptr);
  // Ignores the checked indexes, as there is just one row. The order of the input stays, but the
  // cards returned are those of the offers.
  const auto narrow = [affordable = std::move(affordable)](const MetaCards& cards, const std::vector<int>&) {
    MetaCards kept;
    for (const MetaCard& card : cards)
      if (const auto offer = affordable.find(card->Id); offer != affordable.end() && offer->second)
        kept.push_back(offer->second);
    return kept;
  };
  const FilterEntry only{"交換可能", SelectMenuIconFactory::CanTrade};
  return std::make_shared<TableFilterInfo<MetaCard>>(only.Title, only.Icon, std::vector{only}, narrow);
}

// Takes the groups by value because it sorts inside them. The pointers in groupOf and `passed`
// lead into that vector, so it must not grow or shrink before the copies are made at the end.
std::vector<ShopItemGroupModel> FilterShopCards(const CardFilterInfoList& filters,
                                                std::vector<ShopItemGroupModel> groups, std::string_view searchText,
                                                CardSort key) {
  MetaCards cards;
  std::unordered_map<const MetaCardModel*, const ShopItemGroupModel*> groupOf;
  for (ShopItemGroupModel& group : groups) {
    group.SortInGroup(key);
    // A card object found in two groups belongs to the first of them and is filtered once. Goods
    // with a null card are left out.
    for (const ShopItem& item : group.ItemList)
      if (const MetaCard& card = CardOfGoods(item); card && groupOf.emplace(card.get(), &group).second)
        cards.push_back(card);
  }
  std::vector<const ShopItemGroupModel*> passed;
  std::vector<CardSorter::ShopEntry> firsts;
  // The way back goes by the address of the card, not its id, so only the objects collected above
  // lead to a group. A group of which three cards pass is taken once.
  for (const MetaCard& card : filters.Filter(FilterHelper::FilterName(cards, searchText))) {
    const auto found = groupOf.find(card.get());
    if (found == groupOf.end() || std::ranges::count(passed, found->second) > 0) continue;
    passed.push_back(found->second);
    // A group that passed has at least one item, so front() is valid. After SortInGroup it is the
    // first by `key`, which need not be the card that passed the filters.
    const ShopItem& first = found->second->ItemList.front();
    firsts.push_back({first.get(), CardOfGoods(first).get()});
  }
  std::vector<ShopItemGroupModel> sorted;
  // The sorter returns places in `firsts`, which runs parallel to `passed`: 2, 0, 1 puts the third
  // group in front.
  for (const std::size_t place : CardSorter::SortShopItemCardList(firsts, key)) sorted.push_back(*passed[place]);
  return sorted;
}

}  // namespace game
