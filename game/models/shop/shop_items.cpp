/*
 * Builds the goods of the exchange shops from JSON and answers which of them can be bought. A list
 * reads its groups, a group reads its entries, and an entry becomes an object of the class for its
 * kind; a kind that ParseGoods does not make gives null, which is erased before the group or set
 * is handed on. A group is judged by its first entry alone, so the order inside a group matters.
 * Entries are shared pointers: a copied group or list still points at the same goods, and a change
 * made through one copy is seen through the others.
 */
#include "game/models/shop/shop_items.h"

#include <algorithm>

#include "engine/base/text.h"

namespace game {

namespace {

// The fallback UNKNOWN has no case in ParseGoods, so an entry without a goods_type ends as null
// there.
ShopItemType GoodsTypeOf(const JsonNode& node) {
  return AppModel::ParseEnum(node, "goods_type", ShopItemType::UNKNOWN);
}

// Null for a kind that comes only by other ways.
ShopItem ParseGoods(const JsonNode& node, double now) {
  using enum ShopItemType;
  switch (const ShopItemType type = GoodsTypeOf(node)) {
    case CARD:
      return std::make_shared<ShopItemCardModel>(node, now);
    case EVOITEM:
      return std::make_shared<EvoItemModel>(node, 0, now);
    // The four coins share one class. The type is handed on because the item's GetItemType and its
    // short name both come from it.
    case GOLD:
    case REVERSE_COIN:
    case BATTLE_COIN:
    case SKIN_COIN:
      return std::make_shared<ShopItemCoinModel>(node, type, now);
    case GACHA_TICKET:
      return std::make_shared<ShopItemGachaTicketModel>(node, now);
    case TAG:
      return std::make_shared<ShopItemPlayerTagModel>(node, now);
    case SET:
      return std::make_shared<ShopItemSetModel>(node, now);
    case PROFILE_CARD_BOX:
      return std::make_shared<ShopItemProfileCardBoxModel>(node, now);
    default:
      return nullptr;
  }
}

// ItemList is left empty for the caller to fill. Without a group_id the id is -1, for which
// HasGroup is false.
ShopItemGroupModel GroupWithoutGoods(const JsonNode& node) {
  return {.GroupId = AppModel::ParseJSONValue(node, "group_id", ShopItemGroupModel::INVALID_GROUP_ID),
          .GroupName = std::string(node["group_name"].Value())};
}

// An entry of a group has the group's period and count in place of its own.
JsonNode WithTermsOfGroup(const JsonNode& goods, const JsonNode& group) {
  // These keys are dropped from the entry even when the group lacks them. An entry with
  // remain_count 3 in a group with remain_count 10 gets 10; in a group without the key it has none
  // at all.
  const auto isShared = [](std::string_view key) {
    return key == "from_time" || key == "to_time" || key == "remain_count";
  };
  JsonNode merged = JsonNode::Object();
  for (const JsonMember& member : goods.Members()) {
    if (!isShared(member.Key())) merged.Set(member.Key(), member.value);
  }
  for (const JsonMember& member : group.Members()) {
    if (isShared(member.Key())) merged.Set(member.Key(), member.value);
  }
  return merged;
}

// The parse function decides which kinds may appear; it may return null for an entry that it can't
// make. Since it is a plain function pointer, a lambda passed here can't capture anything.
ShopItemGroupModel ParseGoodsGroup(const JsonNode& node, double now, ShopItem (*parse)(const JsonNode&, double)) {
  ShopItemGroupModel group = GroupWithoutGoods(node);
  // Without a goods list the node describes its only entry itself, so it is parsed as it stands,
  // with its own period and count. A goods list that is there but empty gives an empty group.
  if (!node.Has("goods")) group.ItemList.push_back(parse(node, now));
  for (const JsonNode& goods : node["goods"].Items())
    group.ItemList.push_back(parse(WithTermsOfGroup(goods, node), now));
  // Buyable, HasNotificationCard and the others use the entries without a null check, so no null
  // may stay in the list.
  std::erase(group.ItemList, nullptr);
  return group;
}

}  // namespace

// --- The kinds

ShopItemWithAmount::ShopItemWithAmount(const JsonNode& node, double now)
    : Amount(AppModel::ParseJSONValue(node, "amount", 0)) {
  ParseShopItem(node, now);
}

// Amount has been read by the base class before this body runs, and the name needs both it and the
// card.
ShopItemCardModel::ShopItemCardModel(const JsonNode& node, double now) : IShopItemCard(node, now) {
  Card = MetaCardModel::FromMaster(node);
  Name = CreateName(Card->Name_JP, Amount);
  NeedClassPoint = AppModel::ParseJSONValue(node, "need_class_point", 0);
  NeedClassId = AppModel::ParseEnum(node, "need_class_id", ClassMatchId::UNKNOWN);
  NeedClassName = node["need_class_name"].Value();
  NeedDeckMaster = AppModel::ParseEnum(node, "need_deck_master", DeckMasterType::UNKNOWN);
  NeedDeckMasterName = node["need_deck_master_name"].Value();
}

// ShortName reads type_, so the name can be made only in the body, once type_ is set.
ShopItemCoinModel::ShopItemCoinModel(const JsonNode& node, ShopItemType type, double now)
    : ShopItemWithAmount(node, now), type_(type) {
  Name = CreateName(ShortName(), Amount);
}

// The product is taken in 64 bits, so a large count can't overflow int. Buying 3 times an Amount
// of 50 shows the number 150.
std::string ShopItemCoinModel::GetShortNameWithAmount(int count) const {
  return ShortName() + "×" + NumberText(std::int64_t{count} * Amount);
}

ShopItemGachaTicketModel::ShopItemGachaTicketModel(const JsonNode& node, double now)
    : ShopItemWithAmount(node, now), Ticket(node) {
  Name = CreateName(Ticket.GachaTicketName, Amount);
}

ShopItemPlayerTagModel::ShopItemPlayerTagModel(const JsonNode& node, double now)
    : ShopItemWithAmount(node, now), Tag(node) {
  Name = CreateName(Tag.Name, Amount);
}

// The amount and the name are held twice, in the item and in its ProfileCardBox, with the same
// values.
ShopItemProfileCardBoxModel::ShopItemProfileCardBoxModel(const JsonNode& node, double now)
    : ShopItemWithAmount(node, now) {
  ProfileCardBox.Amount = Amount;
  ProfileCardBox.BoxId = node["box_id"].Value();
  ProfileCardBox.BoxDesign = node["box_design"].Value();
  ProfileCardBox.DescURL = node["desc_url"].Value();
  Name = ProfileCardBox.DetailName = CreateName(node["box_name"].Value(), Amount);
}

// ContentsCount is the number that the JSON tells and is not counted from ContentsList, which can
// be shorter because entries are left out below.
ShopItemSetModel::ShopItemSetModel(const JsonNode& node, double now)
    : ContentsCount(AppModel::ParseJSONValue(node, "contents_count", 0)) {
  ParseShopItem(node, now);
  Name = node["set_name"].Value();
  for (const JsonNode& goods : node["contents"].Items()) {
    // A set inside a set is skipped before it is parsed. ParseGoods would build it through this
    // same constructor, so the check also keeps the nesting to one level.
    if (GoodsTypeOf(goods) != ShopItemType::SET) ContentsList.push_back(ParseGoods(goods, now));
  }
  std::erase(ContentsList, nullptr);
}

ShopItemProfileCardItem::ShopItemProfileCardItem(const JsonNode& node, double now, int mostUseful, int price,
                                                 int rarity)
    : Count(AppModel::ParseJSONValue(node, "count", 0)), Rarity(rarity) {
  ParseShopItem(node, now);
  // Price and RemainCount are set after ParseShopItem, so the values from the master stand
  // whatever the node says. With mostUseful 5 and 2 owned, 3 remain; with 7 owned the result is 0
  // and not -2.
  Price = price;
  RemainCount = std::max(mostUseful - Count, 0);
}

// The highest grade serves as the number worth owning, so RemainCount falls to 0 once that many
// are held. The asset always shows Grade 1, whatever the player owns.
ShopItemProfileCardSkin::ShopItemProfileCardSkin(const JsonNode& node, ProfileCardItemCategory category,
                                                 const ProfileCardSkinModel& master, double now)
    : ShopItemProfileCardItem(node, now, master.MaxGrade(), master.SkinCoin, master.Rarity),
      SkinMaster(master),
      Category(category),
      ItemId(node["item_id"].Value()),
      Asset(ProfileCardSkinAssetDTO::WithSkin(ProfileCardDefinition::SkinCategory(category), SkinDTO(master, Grade))) {
  Name = master.Name;
}

// One is enough of a character: with none owned RemainCount is 1, and from the first on it is 0.
ShopItemProfileCardChara::ShopItemProfileCardChara(const JsonNode& node, const ProfileCardCharaModel& master,
                                                   double now)
    : ShopItemProfileCardItem(node, now, 1, master.SkinCoin, master.Rarity),
      CharaMaster(master),
      CardId(node["item_id"].Value()) {
  Name = master.Card->Name_JP;
}

// --- Groups

ShopItemGroupModel ShopItemGroupModel::ParseGroupCards(const JsonNode& node, double now) {
  // The goods_type is not looked at: each entry is read as a card, which is what SortInGroup
  // relies on.
  return ParseGoodsGroup(node, now, [](const JsonNode& goods, double time) -> ShopItem {
    return std::make_shared<ShopItemCardModel>(goods, time);
  });
}

ShopItemGroupModel ShopItemGroupModel::ParseGroupItems(const JsonNode& node, double now) {
  return ParseGoodsGroup(node, now, ParseGoods);
}

// The node is both the group and its only entry, and the category decides which master is asked
// for the item_id. An exception from the generator passes to the caller, and no group is returned.
ShopItemGroupModel ShopItemGroupModel::ParseSkinItems(const JsonNode& node, ProfileCardItemCategory category,
                                                      const IProfileCardModelGenerator& generator, double now) {
  ShopItemGroupModel group = GroupWithoutGoods(node);
  const std::string_view id = node["item_id"].Value();
  if (ProfileCardDefinition::IsChara(category)) {
    group.ItemList.push_back(std::make_shared<ShopItemProfileCardChara>(node, generator.CreateChara(id), now));
  } else {
    const ProfileCardSkinModel skin = generator.CreateSkin(ProfileCardDefinition::SkinCategory(category), id);
    group.ItemList.push_back(std::make_shared<ShopItemProfileCardSkin>(node, category, skin, now));
  }
  return group;
}

// Goods of other kinds don't count, even with NotificationEnabled set.
bool ShopItemGroupModel::HasNotificationCard() const {
  return std::ranges::any_of(ItemList, [](const ShopItem& item) {
    return item->GetItemType() == ShopItemType::CARD && item->NotificationEnabled;
  });
}

// The test for an empty list comes first, since front() on an empty vector is undefined.
bool ShopItemGroupModel::Buyable(double now) const {
  return !ItemList.empty() && ItemList.front()->Buyable(now, true);
}

// Works only on groups whose entries are cards: the cast raises std::bad_cast for any other kind,
// before ItemList is changed. A different entry may come first afterwards, and then Buyable and
// GetFirstItem answer for that one.
void ShopItemGroupModel::SortInGroup(CardSort key) {
  if (!HasGroup()) return;
  std::vector<CardSorter::ShopEntry> entries;
  for (const ShopItem& item : ItemList) entries.push_back({item.get(), dynamic_cast<IShopItemCard&>(*item).Card.get()});
  std::vector<ShopItem> sorted;
  // The sorter gives places in the old order, so {2, 0, 1} puts the third entry first. ItemList
  // must stay as it is until all places are looked up.
  for (const std::size_t place : CardSorter::SortShopItemCardList(entries, key)) sorted.push_back(ItemList[place]);
  ItemList = std::move(sorted);
}

std::vector<ShopItem> ShopItemGroupModel::CheckBuyableGroupList(double now) const {
  return Buyable(now) ? ItemList : std::vector<ShopItem>();
}

// --- Lists

ShopItemCardListModel::ShopItemCardListModel(ShopType shop, const JsonNode& node, double now)
    : TargetShopType(shop), LatestTime(AppModel::ParseJSONValue(node, "latest_time", 0.0)) {
  for (const JsonNode& group : node["card"].Items())
    GroupItemList.push_back(ShopItemGroupModel::ParseGroupCards(group, now));
  // GetFirstItem raises std::out_of_range on an empty group, so such groups are not kept.
  std::erase_if(GroupItemList, [](const ShopItemGroupModel& group) { return group.ItemList.empty(); });
  for (const JsonNode& title : node["get_deck_master"].Items())
    GetDeckMasters.push_back(AppModel::ParseEnum(title.Value(), DeckMasterType::UNKNOWN));
}

// The new groups have no id, so HasGroup is false for each and SortInGroup leaves them alone.
// LatestTime stays 0 and GetDeckMasters empty.
ShopItemCardListModel::ShopItemCardListModel(ShopType shop, const ShopItemGroupModel& group) : TargetShopType(shop) {
  for (const ShopItem& item : group.ItemList) GroupItemList.push_back({.ItemList = {item}});
}

std::vector<ShopItemGroupModel> ShopItemCardListModel::GetBuyableList(double now) const {
  std::vector<ShopItemGroupModel> buyable = GroupItemList;
  std::erase_if(buyable, [now](const ShopItemGroupModel& group) { return !group.Buyable(now); });
  // Groups that can't be bought are gone by now, and with them the empty ones, so a first entry
  // exists. The groups are copies but their goods are shared, so the update also reaches
  // GroupItemList. Only the first entry of a group is updated.
  for (const ShopItemGroupModel& group : buyable) group.GetFirstItem().UpdateSaleInfo(now);
  return buyable;
}

ReverseCoinShopCardListModel::ReverseCoinShopCardListModel(const JsonNode& node, double now)
    : Permanent(ShopType::REVERSE_COIN, node["card_permanent"], now),
      Term(ShopType::REVERSE_COIN, node["card_term"], now) {}

RoyalMedalShopCardListModel::RoyalMedalShopCardListModel(const JsonNode& node, double now) {
  // The key is made from the enum's name in lower case, so renaming a value of ShopType changes
  // which part of the JSON is read.
  for (const ShopType shop : ShopDefinition::AllRoyalMedalShopTypes)
    lists_.emplace_back(shop, node["card_" + ToLower(EnumName(shop))], now);
}

// The pointer leads into lists_ and is good only as long as this model lives and is not assigned
// to.
const ShopItemCardListModel* RoyalMedalShopCardListModel::GetCardList(ShopType shop) const {
  const auto found = std::ranges::find(lists_, shop, &ShopItemCardListModel::TargetShopType);
  return found == lists_.end() ? nullptr : &*found;
}

ShopBuyResultModel::ShopBuyResultModel(const JsonNode& node, const RewardReader& reader) : DistRewards(node, reader) {
  for (const JsonNode& goods : node["goods"].Items())
    ProfileCardItem.push_back(ImmutableBeforeAfterModel<std::int64_t>::Read(goods, "count"));
}

}  // namespace game
