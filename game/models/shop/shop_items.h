// The goods of the exchange shops by kind, their groups and their lists. `now` is the server's time.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/models/cards/card_sort.h"
#include "game/models/profile/profile_card_looks.h"
#include "game/models/shop/gacha_tickets.h"
#include "game/models/shop/shop_definition.h"

namespace game {

using ShopItem = std::shared_ptr<AbstractShopItemModel>;

// Goods of which one purchase gives some number.
struct ShopItemWithAmount : AbstractShopItemModel {
  int Amount = 0;

  bool IsMultipleBuyable() const override { return Amount > 1; }

 protected:
  ShopItemWithAmount() = default;
  ShopItemWithAmount(const JsonNode& node, double now);
};

struct IShopItemCard : ShopItemWithAmount {
  MetaCard Card;  // that the player gets

 protected:
  using ShopItemWithAmount::ShopItemWithAmount;
};

struct ShopItemCardModel : IShopItemCard {
  ShopItemCardModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::CARD; }
};

struct ShopItemCoinModel : ShopItemWithAmount {
  ShopItemCoinModel(const JsonNode& node, ShopItemType type, double now);
  ShopItemType GetItemType() const override { return type_; }
  std::string ShortName() const { return ShopDefinition::ShortCoinName(type_); }
  std::string GetShortNameWithAmount(int count) const;

 private:
  ShopItemType type_;
};

struct ShopItemGachaTicketModel : ShopItemWithAmount {
  GachaTicketModel Ticket;

  ShopItemGachaTicketModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::GACHA_TICKET; }
};

struct ShopItemPlayerTagModel : ShopItemWithAmount {
  TagModel Tag;

  ShopItemPlayerTagModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::TAG; }
};

struct ShopItemProfileCardBoxModel : ShopItemWithAmount {
  ProfileCardBoxReward ProfileCardBox;

  ShopItemProfileCardBoxModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::PROFILE_CARD_BOX; }
};

struct ShopItemSetModel : AbstractShopItemModel {
  int ContentsCount;
  std::vector<ShopItem> ContentsList;  // never sets

  ShopItemSetModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::SET; }
  bool IsMultipleBuyable() const override { return false; }
};

// What dresses a profile card. The master says what it costs and how often it can be had.
struct ShopItemProfileCardItem : AbstractShopItemModel {
  int Count = 0;  // owned
  int Rarity = 0;

  bool IsMultipleBuyable() const override { return false; }
  void UpdateBuyResultCount(int count) { Count = count; }

 protected:
  ShopItemProfileCardItem(const JsonNode& node, double now, int mostUseful, int price, int rarity);
};

struct ShopItemProfileCardSkin : ShopItemProfileCardItem {
  static constexpr int Grade = 1;

  ProfileCardSkinModel SkinMaster;
  ProfileCardItemCategory Category;
  std::string ItemId;
  ProfileCardSkinAssetDTO Asset;

  ShopItemProfileCardSkin(const JsonNode& node, ProfileCardItemCategory category, const ProfileCardSkinModel& master,
                          double now);
  ShopItemType GetItemType() const override { return ShopItemType::PROFILE_CARD_SKIN; }
};

struct ShopItemProfileCardChara : ShopItemProfileCardItem {
  ProfileCardCharaModel CharaMaster;
  std::string CardId;

  ShopItemProfileCardChara(const JsonNode& node, const ProfileCardCharaModel& master, double now);
  ShopItemType GetItemType() const override { return ShopItemType::PROFILE_CARD_CHARA; }
};

// Goods that share one cell of a list, with one period and one remaining count; without an id, a single entry.
struct ShopItemGroupModel {
  static constexpr int INVALID_GROUP_ID = -1;

  std::vector<ShopItem> ItemList{};
  int GroupId = INVALID_GROUP_ID;
  std::string GroupName{};

  static ShopItemGroupModel ParseGroupCards(const JsonNode& node, double now);
  static ShopItemGroupModel ParseGroupItems(const JsonNode& node, double now);  // of any kind that is known
  static ShopItemGroupModel ParseSkinItems(const JsonNode& node, ProfileCardItemCategory category,
                                           const IProfileCardModelGenerator& generator, double now);

  bool HasGroup() const { return GroupId >= 0; }
  bool HasNotificationCard() const;
  bool Buyable(double now) const;  // its first entry is
  void SortInGroup(CardSort key);  // of cards

  // T is a kind of goods; an entry of another raises std::bad_cast.
  template <class T = AbstractShopItemModel>
  T& GetFirstItem() const {
    return dynamic_cast<T&>(*ItemList.at(0));
  }
  std::vector<ShopItem> CheckBuyableGroupList(double now) const;  // all, or none
};

// A group without entries is left out.
struct ShopItemCardListModel {
  ShopType TargetShopType;
  std::vector<ShopItemGroupModel> GroupItemList;
  double LatestTime = 0;
  std::vector<DeckMasterType> GetDeckMasters;  // the titles that the player holds

  ShopItemCardListModel(ShopType shop, const JsonNode& node, double now);
  ShopItemCardListModel(ShopType shop, const ShopItemGroupModel& group);  // each entry alone

  bool Exist() const { return !GroupItemList.empty(); }
  int Count() const { return static_cast<int>(GroupItemList.size()); }
  std::vector<ShopItemGroupModel> GetBuyableList(double now) const;  // whose sales are brought up to date
};

struct ReverseCoinShopCardListModel {
  ShopItemCardListModel Permanent, Term;

  ReverseCoinShopCardListModel(const JsonNode& node, double now);
  const ShopItemCardListModel& GetCardList(ShopSalePeriods period) const {
    return period == ShopSalePeriods::TERM ? Term : Permanent;
  }
};

class RoyalMedalShopCardListModel {
 public:
  RoyalMedalShopCardListModel(const JsonNode& node, double now);
  const ShopItemCardListModel* GetCardList(ShopType shop) const;  // null for other shops

 private:
  std::vector<ShopItemCardListModel> lists_;
};

// Of every exchange.
struct ShopBuyResultModel {
  ImmutableDistRewardsModel DistRewards;
  std::vector<ImmutableBeforeAfterModel<std::int64_t>> ProfileCardItem;  // how many of a skin are owned

  ShopBuyResultModel(const JsonNode& node, const RewardReader& reader);
};

}  // namespace game
