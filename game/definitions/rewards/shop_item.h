// What all goods of the exchange shops have in common: price, period, sales, and how often they may still be bought.
// Times are the server's Unix milliseconds.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/battles/match_results.h"

namespace game {

// The shops, by what they take.
NAMED_ENUM(ShopType, UNKNOWN = 0, REVERSE_COIN = 1, BATTLE_COIN = 2, EVENT_COIN = 3, CARD_TRADE = 4, ROYAL_MEDAL_1 = 5,
           ROYAL_MEDAL_2 = 6, ROYAL_MEDAL_3 = 7, SKIN_COIN = 8, SKIN_COIN_CHARA = 9);

// Whether goods are sold for a time or always.
NAMED_ENUM(ShopSalePeriods, UNKNOWN = -1, TERM = 0, PERMANENT = 1);

NAMED_ENUM(ShopItemType, UNKNOWN, CARD, EVOITEM, EVENT, GOLD, REVERSE_COIN, BATTLE_COIN, GACHA_TICKET, CARD_TRADE,
           PROFILE_CARD_SKIN, PROFILE_CARD_CHARA, TAG, SET, SKIN_COIN, PROFILE_CARD_BOX);

// Titles that a player earns with decks of one kind.
NAMED_ENUM(DeckMasterType, UNKNOWN = 0, VARIETY = 1, COMBO = 2, CONTROL = 3, BEAT_DOWN = 4);

// A time at which the goods are sold at another price, under an id of its own.
struct ShopSaleModel {
  int GoodsId = 0;
  int SalePrice = 0;
  double FromTime = 0;
  double ToTime = 0;  // negative: no end

  ShopSaleModel() = default;
  explicit ShopSaleModel(const JsonNode& node);

  bool IsOpen(double now) const;
};

class AbstractShopItemModel {
 public:
  virtual ~AbstractShopItemModel() = default;

  std::string Name;
  int GoodsId = 0;  // 0: not for sale
  int Price = 0;
  double FromTime = 0;
  double ToTime = 0;     // negative: no end
  int RemainCount = -1;  // -1: as often as one likes
  bool NotificationEnabled = false;
  bool IsDaily = false;

  // Who may buy.
  int NeedClassPoint = 0;
  ClassMatchId NeedClassId = ClassMatchId::UNKNOWN;
  std::string NeedClassName;
  DeckMasterType NeedDeckMaster = DeckMasterType::UNKNOWN;
  std::string NeedDeckMasterName;
  bool ExistClassRestricted() const { return NeedClassId > ClassMatchId::BR_3; }
  bool ExistDeckMasterRestricted() const { return NeedDeckMaster != DeckMasterType::UNKNOWN; }

  virtual ShopItemType GetItemType() const = 0;
  virtual bool IsMultipleBuyable() const = 0;
  virtual void Bought(int count);

  // What counts now: the sale that was running at the last UpdateSaleInfo, else the regular offer.
  int CurrentGoodsId() const { return runningSale_ ? Sale().GoodsId : GoodsId; }
  int CurrentPrice() const { return runningSale_ ? Sale().SalePrice : Price; }
  double CurrentFromTime() const { return runningSale_ ? Sale().FromTime : FromTime; }
  double CurrentToTime() const { return runningSale_ ? Sale().ToTime : ToTime; }
  void UpdateSaleInfo(double now);

  bool IsSaleState() const { return runningSale_ != 0; }
  bool IsSaleNow(double now) const;
  bool IsSaleCloseFromOpenState(double now) const { return runningSale_ && !Sale().IsOpen(now); }  // it has ended since
  bool IsSaleOpenFromCloseState(double now) const { return !runningSale_ && IsSaleNow(now); }  // one has begun since

  bool Buyable(double now, bool checkRemainCount) const;
  bool IsOverRemainCount(int buyCount) const { return RemainCount >= 0 && RemainCount < buyCount; }

  // "Name×3"; the name alone when the amount is below 1.
  static std::string CreateName(std::string_view name, int amount);

 protected:
  void ParseShopItem(const JsonNode& node, double now);

 private:
  const ShopSaleModel& Sale() const { return sales_[runningSale_ - 1]; }

  std::vector<ShopSaleModel> sales_;
  std::size_t runningSale_ = 0;  // its place, counted from 1
};

}  // namespace game
