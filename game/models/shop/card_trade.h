// The shop that takes cards for cards. A card counts as material when its evolution line is one that the goods name,
// be it in the box or in the bank.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "game/models/shop/shop_items.h"

namespace game {

class CardBankModel;
class CardMasterRegistry;

struct ShopItemCardTradeModel : IShopItemCard {  // its Card is null when none is told
  MetaCards ExtraBonusCard;
  std::vector<std::string> MaterialRootIds;
  int NeedCount;

  ShopItemCardTradeModel(const JsonNode& node, double now);
  ShopItemType GetItemType() const override { return ShopItemType::CARD_TRADE; }
};

class ShopItemCardTradeListModel {
 public:
  using Goods = std::vector<std::shared_ptr<ShopItemCardTradeModel>>;

  ShopItemCardTradeListModel(const JsonNode& node, double now);

  double LatestTime;
  int Count() const { return static_cast<int>(goods_.size()); }
  Goods GetBuyableList(double now) const;

 private:
  Goods goods_;
};

struct CardTradeShopCardListModel {
  ShopItemCardTradeListModel Term, Permanent;

  CardTradeShopCardListModel(const JsonNode& node, double now);
  const ShopItemCardTradeListModel& GetCardList(ShopSalePeriods period) const {
    return period == ShopSalePeriods::TERM ? Term : Permanent;
  }
};

struct CardTradeShopStatusModel {
  double CardTermLatestTime, CardPermanentLatestTime;

  explicit CardTradeShopStatusModel(const JsonNode& node);
};

// The cards that would do for one trade: those that the player has, and how many others there are.
struct CardTradeShopMaterialListModel {
  std::vector<std::string> MaterialCardIds;
  int UnknownCardCount;

  explicit CardTradeShopMaterialListModel(const JsonNode& node);
  CardTradeShopMaterialListModel(std::vector<std::string> cardIds, int unknownCardCount)
      : MaterialCardIds(std::move(cardIds)), UnknownCardCount(unknownCardCount) {}

  bool MaterialExists() const { return !MaterialCardIds.empty(); }
};

// Goods as a notification announces them.
struct IShopItemCardTradeNotification {
  ShopItemCardTradeModel ItemCardTrade;
  CardTradeShopMaterialListModel Materials;

  IShopItemCardTradeNotification(const JsonNode& node, double now) : ItemCardTrade(node, now), Materials(node) {}
};
using ShopItemCardTradeNotificationModel = IShopItemCardTradeNotification;

struct CardTradeShopConsumeBankModel {
  std::string CardId;
  int CountBefore, CountAfter;

  explicit CardTradeShopConsumeBankModel(const JsonNode& node);
};

class CanTradeService {
 public:
  CanTradeService(const MetaCards& posessionCards,
                  const std::vector<const CardDTO*>& bankCards);  // a row for each copy
  bool CanTrade(const ShopItemCardTradeModel& item) const;

 private:
  std::unordered_map<std::string, int> copiesByRoot_;
};

// What these two are given must outlive them.
class CardTradePosessionMaterialsService {
 public:
  CardTradePosessionMaterialsService(const MetaCards& cardBox, const CardBankModel& cardBank,
                                     const CardMasterRegistry& master)
      : cardBox_(cardBox), cardBank_(cardBank), master_(master) {}

  std::vector<std::string> CardIds(const std::vector<std::string>& rootIds) const;  // the box's once for each copy

 private:
  const MetaCards& cardBox_;
  const CardBankModel& cardBank_;
  const CardMasterRegistry& master_;
};

class CardTradeAllMaterialsService {
 public:
  CardTradeAllMaterialsService(const CardTradePosessionMaterialsService& posessions, const MetaCards& referenceCards)
      : posessions_(posessions), referenceCards_(referenceCards) {}

  CardTradeShopMaterialListModel MaterialList(const std::vector<std::string>& rootIds) const;

 private:
  const CardTradePosessionMaterialsService& posessions_;
  const MetaCards& referenceCards_;
};

}  // namespace game
