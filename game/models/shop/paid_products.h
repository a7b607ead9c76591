// What is sold for money: the products of the store, and the sales with which the game server changes them. Times are
// the server's Unix milliseconds; a negative end never comes.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/rewards/purchase_kinds.h"

namespace game {

NAMED_ENUM(TembrilProductType, UNKNOWN, VC, PACK, STRUCTURE);
NAMED_ENUM(PurchaseState, AVAILABLE, PENDING, LIMITED, NOT_AVAILABLE);  // LIMITED: another choice is being paid

namespace PurchaseDefinition {

constexpr bool IsSpecialProductType(TembrilProductType type) {
  return type != TembrilProductType::UNKNOWN && type != TembrilProductType::VC;
}
constexpr bool IsAgeZoneExists(PurchaseAgeZone zone) {
  return zone != PurchaseAgeZone::UNKNOWN && zone != PurchaseAgeZone::NOT_REGISTERED;
}

}  // namespace PurchaseDefinition

struct ImmutablePurchaseSaleModel {
  double FromTime, ToTime;
  int SaleTimes, SaleRemainTimes;
  TembrilProductType Type;
  std::string URL, Description, ProductName;
  int Label;
  std::string AssetBundleName, Title;
  int VCAmount;
  std::string TembrilUniqueKey;  // of the product that it changes
  std::string DescURL;

  explicit ImmutablePurchaseSaleModel(const JsonNode& node);

  std::string DetailBannerAssetBundleName() const { return AssetBundleName + "_detail"; }
  bool IsPurchasable(double now) const;
};

// Read from any answer that has the members "sale" and "structure_pack".
class ImmutablePurchaseSaleListModel {
 public:
  using Sales = std::vector<ImmutablePurchaseSaleModel>;

  double LatestTime = 0;
  bool StructureSetEnabled = false;
  double StructureSetLatestTime = 0;

  ImmutablePurchaseSaleListModel() = default;
  explicit ImmutablePurchaseSaleListModel(const JsonNode& node);

  const Sales& All() const { return sales_; }
  Sales GetPurchasableProducts(TembrilProductType type, double now) const;
  bool PurchasableVCExists(double now) const { return !GetPurchasableProducts(TembrilProductType::VC, now).empty(); }

 private:
  void Read(const JsonNode& sales);

  Sales sales_;
};

// A product, with the sale that runs for it.
struct ImmutablePurchaseProductModel {
  static constexpr int LAST_STAR_PIECE_LABEL = 20;

  std::string UniqueKey;
  int Id = 0, Label = 0;
  std::string Name;
  int Price = 0;  // in yen
  std::string CatchPhrase;
  int VCAmount = 0;
  std::string Description;
  bool IsSale = false;
  double FromSaleTime = 0, ToSaleTime = 0;
  int SaleTimes = 0, SaleRemainTimes = 0;
  std::string SaleURL;
  TembrilProductType SaleType = TembrilProductType::UNKNOWN;

  // Nothing when its price cannot be read: it would cost nothing, and pass every limit.
  static std::optional<ImmutablePurchaseProductModel> Read(const JsonNode& node);

  bool IsSpecialPack() const { return Label > LAST_STAR_PIECE_LABEL; }
  void SetSaleInfo(const ImmutablePurchaseSaleModel& sale);
  std::string SaleDescription(const ImmutablePurchaseSaleModel& sale) const;
};

// As a screen offers them: first those on sale, then the others from the cheapest on.
class MutablePurchaseProductListModel {
 public:
  using Products = std::vector<ImmutablePurchaseProductModel>;

  MutablePurchaseProductListModel() = default;
  MutablePurchaseProductListModel(const JsonNode& products, const ImmutablePurchaseSaleListModel* sales, double now);

  const Products& All() const { return products_; }
  std::vector<int> ProductIds() const;

  // A product whose sale is used up or does not run is not offered. Without a list nothing changes.
  void SetSaleList(const ImmutablePurchaseSaleListModel* sales, double now);
  void SyncPurchase(int purchasedId, const ImmutablePurchaseSaleListModel* newSales, double now);

 private:
  Products products_;
};

// How far the payment of a product has come.
struct PurchaseProductTransactionStateModel {
  int ProductId;
  bool IsCreatedState;  // begun and not ended, as when it is to be paid at a shop
  bool IsSuccessState;

  explicit PurchaseProductTransactionStateModel(const JsonNode& node);
};
using PurchaseTransactionStates = std::map<int, PurchaseProductTransactionStateModel>;  // by product

// What a screen of packs was opened for. Of some packs the player may buy only one.
class SpecialPackSpecification {
 public:
  explicit SpecialPackSpecification(std::shared_ptr<const ImmutablePurchaseSaleModel> sale) : sale_(std::move(sale)) {}

  bool IsChoosableLimitedPack(const MutablePurchaseProductListModel& products) const;
  std::map<int, PurchaseState> GetPurchaseStatesMap(const MutablePurchaseProductListModel& products,
                                                    const PurchaseTransactionStates& states) const;

 private:
  std::shared_ptr<const ImmutablePurchaseSaleModel> sale_;  // null: none
};

}  // namespace game
