/*
 * Builds the filter menus for profile card parts and shop goods, and runs lists through them. A
 * group ties its entries to items by position: its test gets an item and the index of an entry, so
 * entries and test must keep the same order. The longer Filter overloads narrow a list by the
 * checked entries and then sort or regroup it. Shop groups are reduced to their first goods,
 * filtered as such, and wrapped into groups of one again.
 */
#include "game/ui/menus/profile_filters.h"

#include "engine/base/number_text.h"
#include "game/ui/menus/table_filter.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

constexpr int TOP_SKIN_RARITY = 5, TOP_CHARA_RARITY = 4;

// An entry for each number from `top` down to 1.
template <class Item, class NumberOf>
auto CountdownGroup(std::string title, IconMaker icon, std::shared_ptr<MovieClip> (*iconOf)(int), int top,
                    NumberOf numberOf) {
  std::vector<FilterEntry> entries;
  for (int number = top; number >= 1; --number)
    entries.push_back({NumberText(number), [iconOf, number] { return iconOf(number); }});
  // Entry 0 stands for `top`: with top 5, entry 2 takes the items whose number is 3. std::invoke
  // accepts a member pointer or a callable, and also reaches through a shared_ptr item.
  const auto matches = [top, numberOf](const Item& item, std::size_t entry) {
    return std::invoke(numberOf, item) == top - static_cast<int>(entry);
  };
  return std::make_shared<TableFilterInfo<Item>>(std::move(title), std::move(icon), std::move(entries),
                                                 TableFilterInfo<Item>::Matching(matches));
}

template <class Item, class RarityOf>
auto PartRarityGroup(int top, RarityOf rarityOf) {
  // Icons count down from the skins' top whatever `top` is: rarity 5 gets icon 0 and rarity 4 icon
  // 1, for characters too. Without captures it converts to the function pointer that
  // CountdownGroup takes.
  const auto icon = [](int rarity) { return SelectMenuIconFactory::ProfileCardRarityFilter(TOP_SKIN_RARITY - rarity); };
  return CountdownGroup<Item>("レアリティ", SelectMenuIconFactory::ProfileCardRarity, icon, top, rarityOf);
}

template <class Item, class TribeOf>
auto PartTribeGroup(TribeOf tribeOf) {
  // Entry 0 means the Tribe of value 1, entry 1 that of value 2, so FilterEntries::Tribes() has to
  // list them in that order.
  const auto matches = [tribeOf](const Item& item, std::size_t entry) {
    return std::invoke(tribeOf, item) == static_cast<Tribe>(entry + 1);
  };
  return std::make_shared<TableFilterInfo<Item>>("属性", SelectMenuIconFactory::Tribe, FilterEntries::Tribes(),
                                                 TableFilterInfo<Item>::Matching(matches));
}

template <class Goods>
std::vector<std::shared_ptr<Goods>> FirstGoods(const std::vector<ShopItemGroupModel>& groups) {
  // Each pointer shares ownership with the group's item but is typed as Goods, so the goods
  // outlive their group. An empty ItemList makes at(0) throw.
  std::vector<std::shared_ptr<Goods>> firsts;
  for (const ShopItemGroupModel& group : groups)
    firsts.emplace_back(group.ItemList.at(0), &group.GetFirstItem<Goods>());
  return firsts;
}

template <class Goods>
std::vector<ShopItemGroupModel> EachAlone(const std::vector<std::shared_ptr<Goods>>& goods) {
  // Only the item is carried over; the other fields of the new group keep their defaults.
  std::vector<ShopItemGroupModel> groups;
  for (const auto& item : goods) groups.push_back({.ItemList = {item}});
  return groups;
}

ProfileCardSorter::Skins HighestGrades(const ProfileCardSorter::Skins& skins) {
  ProfileCardSorter::Skins highest;
  for (const ProfileCardPossessionSkinDTO& skin : skins) {
    // Skins stay in the order in which their Ids first appear, and a higher grade takes over the
    // place of a lower one. Grades 1, 3, 2 of one skin leave the 3, where the 1 stood.
    const auto known = std::ranges::find(highest, skin.Id, &ProfileCardPossessionSkinDTO::Id);
    if (known == highest.end()) {
      highest.push_back(skin);
    } else if (skin.Grade > known->Grade) {
      *known = skin;
    }
  }
  return highest;
}

}  // namespace

ProfileCardExtraItemFilterInfoList::ProfileCardExtraItemFilterInfoList() {
  using Group = TableFilterInfo<ProfileCardExtraItemDTO>;
  using ProfileCardDefinition::AllItemCategories;
  constexpr std::array ICONS{"Base", "Frame", "Chara", "Name", "Panel"};
  std::vector<FilterEntry> entries;
  // entries.size() is the index of the entry about to be added, so ICONS must follow the order of
  // AllItemCategories; a sixth category would make at() throw.
  for (const ProfileCardItemCategory category : AllItemCategories)
    entries.push_back({std::string(ProfileCardDefinition::GetName(category)),
                       FilterEntries::Symbol(std::string("Icon_ProfileCard") + ICONS.at(entries.size()))});
  AddFilterInfo(std::make_shared<Group>("カテゴリ", FilterEntries::Symbol("Icon_ProfileCardCategory"), entries,
                                        Group::Matching([](const ProfileCardExtraItemDTO& item, std::size_t entry) {
                                          return item.ExtraItem.ItemId.Category == AllItemCategories[entry];
                                        })));
  AddFilterInfo(PartRarityGroup<ProfileCardExtraItemDTO>(TOP_SKIN_RARITY, &ProfileCardExtraItemDTO::Rarity));
}

ProfileCardFilterSkinInfoList::ProfileCardFilterSkinInfoList(int maxGrade) {
  using Skin = ProfileCardPossessionSkinDTO;
  AddFilterInfo(CountdownGroup<Skin>("グレード", SelectMenuIconFactory::ProfileCardGrade,
                                     SelectMenuIconFactory::ProfileCardGradeFilter, maxGrade, &Skin::Grade));
  AddFilterInfo(PartRarityGroup<Skin>(TOP_SKIN_RARITY, &Skin::Rarity));
}

ProfileCardSorter::Skins ProfileCardFilterSkinInfoList::Filter(ProfileCardSorter::Skins skins, bool isOnlyMaxGrade,
                                                               ProfileCardSkinSort sort) const {
  // The base's Filter runs before HighestGrades. If a skin is owned at grades 1 to 3 and only
  // grade 2 is checked, grade 2 stays; the other order would keep grade 3 and then lose the skin.
  skins = Filter(std::move(skins));
  return ProfileCardSorter::SortProfileCardSkinList(isOnlyMaxGrade ? HighestGrades(skins) : skins, sort);
}

ProfileCardFilterCharaInfoList::ProfileCardFilterCharaInfoList() {
  using Chara = ProfileCardPossessionCharaDTO;
  AddFilterInfo(PartTribeGroup<Chara>(&Chara::Tribe));
  AddFilterInfo(PartRarityGroup<Chara>(TOP_CHARA_RARITY, &Chara::Rarity));
}

ProfileCardSorter::Charas ProfileCardFilterCharaInfoList::Filter(ProfileCardSorter::Charas charas,
                                                                 std::string_view searchText,
                                                                 ProfileCardCharaSort sort) const {
  // The search is given both spellings of the name.
  const auto namesOf = [](const auto& chara) { return std::vector{chara.Name, chara.KanaName}; };
  return ProfileCardSorter::SortProfileCardCharaList(
      Filter(FilterHelper::FilterName(std::move(charas), searchText, namesOf)), sort);
}

ProfileCardShopFilterInfoList::ProfileCardShopFilterInfoList(const State& checkedList) {
  AddFilterInfo(
      PartRarityGroup<std::shared_ptr<ShopItemProfileCardItem>>(TOP_SKIN_RARITY, &ShopItemProfileCardItem::Rarity));
  // Comes last, when the groups that the state refers to have been added.
  RestoreByCheckedList(checkedList);
}

std::vector<ShopItemGroupModel> ProfileCardShopFilterInfoList::Filter(
    const std::vector<ShopItemGroupModel>& groups) const {
  return EachAlone(Filter(FirstGoods<ShopItemProfileCardItem>(groups)));
}

ProfileCardShopCharaFilterInfoList::ProfileCardShopCharaFilterInfoList(const State& checkedList) {
  using Goods = std::shared_ptr<ShopItemProfileCardChara>;
  AddFilterInfo(PartRarityGroup<Goods>(TOP_CHARA_RARITY, &ShopItemProfileCardItem::Rarity));
  AddFilterInfo(PartTribeGroup<Goods>([](const Goods& goods) { return goods->CharaMaster.Card->Tribe; }));
  RestoreByCheckedList(checkedList);
}

std::vector<ShopItemGroupModel> ProfileCardShopCharaFilterInfoList::Filter(
    const std::vector<ShopItemGroupModel>& groups, std::string_view searchText, SkinCoinShopCharaSort sort) const {
  // Indexed by the shop's own sort value, so value 1 sorts by RARITY. The order here must match
  // that enum, and a value above 2 throws.
  constexpr std::array ORDERS{ProfileCardCharaSort::REF_NO, ProfileCardCharaSort::RARITY, ProfileCardCharaSort::TRIBE};
  const auto namesOf = [](const auto& goods) { return std::vector{goods->Name, goods->CharaMaster.Card->KanaName}; };
  auto charas = Filter(FilterHelper::FilterName(FirstGoods<ShopItemProfileCardChara>(groups), searchText, namesOf));
  // Stable, so goods with equal keys keep the order in which the filters left them.
  std::ranges::stable_sort(charas, {}, [order = ORDERS.at(static_cast<std::size_t>(sort))](const auto& goods) {
    const MetaCardModel& card = *goods->CharaMaster.Card;
    return ProfileCardSorter::KeyOfChara(order, card.Tribe, goods->Rarity, card.ReferenceNo);
  });
  return EachAlone(charas);
}

}  // namespace game
