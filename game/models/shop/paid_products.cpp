/*
 * Turns the server's JSON into sales and products, joins the two, and works out whether each pack
 * can be bought. A sale list is built first and handed to the product list, which sorts by price
 * and then moves the products on sale to the front. After a purchase, SyncPurchase updates that
 * list in place. Sales and products are matched by their unique key, purchases and payment states
 * by product id. The clock is never read here: callers pass the time in.
 */
#include "game/models/shop/paid_products.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "game/base/time/session_period.h"
#include "game/definitions/app/app_model.h"

namespace game {

// --- Sales

ImmutablePurchaseSaleModel::ImmutablePurchaseSaleModel(const JsonNode& node)
    : FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", -1.0)),
      SaleTimes(AppModel::ParseJSONValue(node, "sale_times", 0)),
      SaleRemainTimes(AppModel::ParseJSONValue(node, "remain_times", 0)),
      Type(AppModel::ParseEnum(node, "type", TembrilProductType::UNKNOWN)),
      URL(node["url"].Value()),
      Description(node["desc"].Value()),
      ProductName(AppModel::ParseJSONValue(node, "product_name", " - ")),
      Label(AppModel::ParseJSONValue(node, "label", 0)),
      AssetBundleName(node["assetbundle"].Value()),
      Title(AppModel::ParseJSONValue(node, "title", ProductName)),
      VCAmount(AppModel::ParseJSONValue(node, "vc_amount", 0)),
      TembrilUniqueKey(node["tembril_unique_key"].Value()),
      DescURL(node["desc_url"].Value()) {}

// Both the count and the period must hold. An answer without "remain_times" reads as 0 and so is
// not purchasable, while one without "to_time" gets -1 and does not run out.
bool ImmutablePurchaseSaleModel::IsPurchasable(double now) const {
  return SaleRemainTimes >= 1 && IsInSession(FromTime, ToTime, now);
}

ImmutablePurchaseSaleListModel::ImmutablePurchaseSaleListModel(const JsonNode& node)
    : LatestTime(AppModel::ParseJSONValue(node["sale"], "latest_time", 0.0)),
      StructureSetEnabled(node.Has("structure_pack") && node["structure_pack"].Kind() != JsonKind::Null),
      StructureSetLatestTime(AppModel::ParseJSONValue(node["structure_pack"], "latest_time", 0.0)) {
  // Ordinary sales go in before structure packs. The order counts, because SetSaleList puts the
  // product of the first sale at the top.
  Read(node["sale"]);
  Read(node["structure_pack"]);
}

// The array sits one level down, under "sale" inside the section, so ordinary sales are found at
// sale.sale and the others at structure_pack.sale.
void ImmutablePurchaseSaleListModel::Read(const JsonNode& sales) {
  for (const JsonNode& sale : sales["sale"].Items()) sales_.emplace_back(sale);
}

ImmutablePurchaseSaleListModel::Sales ImmutablePurchaseSaleListModel::GetPurchasableProducts(TembrilProductType type,
                                                                                             double now) const {
  // The matches are copied, so the result stays valid after this list is gone.
  Sales found;
  std::ranges::copy_if(sales_, std::back_inserter(found), [type, now](const ImmutablePurchaseSaleModel& sale) {
    return sale.Type == type && sale.IsPurchasable(now);
  });
  return found;
}

// --- Products

std::optional<ImmutablePurchaseProductModel> ImmutablePurchaseProductModel::Read(const JsonNode& node) {
  const std::string_view price = node["price"].Value();
  // The text "null" counts as a price of 0 yen, but a negative or unreadable price drops the whole
  // product.
  const std::optional<int> yen = price == "null" ? 0 : TryReadNumber<int>(price);
  if (!yen || *yen < 0) return std::nullopt;

  ImmutablePurchaseProductModel product;
  product.UniqueKey = node["unique_key"].Value();
  product.Id = AppModel::ParseJSONValue(node, "id", 0);
  product.Label = AppModel::ParseJSONValue(node, "label", 0);
  product.Name = Replace(node["name"].Value(), "(ケストロヴァ)", "");
  product.Price = *yen;
  product.CatchPhrase = node["catchphrase"].Value();
  return product;
}

// Copies the values, so the product does not depend on the life of the sale list. Price must be
// set already, since the description is worked out from it.
void ImmutablePurchaseProductModel::SetSaleInfo(const ImmutablePurchaseSaleModel& sale) {
  IsSale = true;
  FromSaleTime = sale.FromTime;
  ToSaleTime = sale.ToTime;
  SaleTimes = sale.SaleTimes;
  SaleRemainTimes = sale.SaleRemainTimes;
  SaleURL = sale.URL;
  SaleType = sale.Type;
  Description = SaleDescription(sale);
  VCAmount = sale.VCAmount;
}

std::string ImmutablePurchaseProductModel::SaleDescription(const ImmutablePurchaseSaleModel& sale) const {
  // Without an amount there is no price for one piece, and this return also keeps the division
  // below from dividing by zero.
  if (sale.VCAmount < 1) return sale.Description;
  // Rounded up to whole yen: 480 yen for 50 pieces is 9.6 and gives 10. The casts matter, as
  // dividing the integers would cut it to 9 before ceil saw it.
  const float each = std::ceil(static_cast<float>(Price) / static_cast<float>(sale.VCAmount));
  return sale.Description + "1個あたり" + NumberText(each) + "円";
}

MutablePurchaseProductListModel::MutablePurchaseProductListModel(const JsonNode& products,
                                                                 const ImmutablePurchaseSaleListModel* sales,
                                                                 double now) {
  for (const JsonNode& node : products.Items()) {
    if (auto product = ImmutablePurchaseProductModel::Read(node)) products_.push_back(std::move(*product));
  }
  // Must come before SetSaleList, whose moves to the front a later sort would undo. Being stable,
  // it keeps the server's order among equal prices.
  std::ranges::stable_sort(products_, {}, &ImmutablePurchaseProductModel::Price);
  SetSaleList(sales, now);
}

std::vector<int> MutablePurchaseProductListModel::ProductIds() const {
  std::vector<int> ids;
  for (const ImmutablePurchaseProductModel& product : products_) ids.push_back(product.Id);
  return ids;
}

// From the last sale on, so that the first one's product comes to stand first.
void MutablePurchaseProductListModel::SetSaleList(const ImmutablePurchaseSaleListModel* sales, double now) {
  if (!sales) return;
  // With products x, a, b and sales for a then b, the walk first gives b, x, a and then a, b, x.
  for (auto sale = sales->All().rbegin(); sale != sales->All().rend(); ++sale) {
    const auto found = std::ranges::find(products_, sale->TembrilUniqueKey, &ImmutablePurchaseProductModel::UniqueKey);
    if (found == products_.end()) continue;
    ImmutablePurchaseProductModel product = std::move(*found);
    // The product leaves the list before its sale is tested, so one whose sale is closed stays
    // out. If two sales name the same product, a closed one among them removes it, and if both
    // run, the earlier in the list sets the final values.
    products_.erase(found);
    if (!sale->IsPurchasable(now)) continue;
    product.SetSaleInfo(*sale);
    products_.insert(products_.begin(), std::move(product));
  }
}

// Counts the purchase locally, drops the sales that this or the clock has ended, then lays the new
// sales over the rest. A product dropped here does not return through newSales, because
// SetSaleList only changes products that are still listed.
void MutablePurchaseProductListModel::SyncPurchase(int purchasedId, const ImmutablePurchaseSaleListModel* newSales,
                                                   double now) {
  for (ImmutablePurchaseProductModel& product : products_) {
    if (product.Id == purchasedId) --product.SaleRemainTimes;
  }
  std::erase_if(products_, [now](const ImmutablePurchaseProductModel& product) {
    const bool isOpen = product.SaleRemainTimes > 0 && IsInSession(product.FromSaleTime, product.ToSaleTime, now);
    // IsSale has to be tested too: products without a sale have a remaining count of 0 and would
    // otherwise all be erased.
    return product.IsSale && !isOpen;
  });
  SetSaleList(newSales, now);
}

// --- Packs

PurchaseProductTransactionStateModel::PurchaseProductTransactionStateModel(const JsonNode& node)
    : ProductId(AppModel::ParseJSONValue(node, "product_id", 0)),
      IsCreatedState(node["transaction_state"].Value() == "CREATED"),
      IsSuccessState(node["transaction_state"].Value() == "SUCCESS") {}

// The choice needs at least two products on the screen. With a single product, no sale or a sale
// of another type, each product is judged by its own payment alone.
bool SpecialPackSpecification::IsChoosableLimitedPack(const MutablePurchaseProductListModel& products) const {
  return sale_ && sale_->Type == TembrilProductType::PACK && products.All().size() > 1;
}

std::map<int, PurchaseState> SpecialPackSpecification::GetPurchaseStatesMap(
    const MutablePurchaseProductListModel& products, const PurchaseTransactionStates& states) const {
  // Takes a pointer to one of the two flags and asks whether it is set for any entry, including
  // products that are not on this screen.
  const auto any = [&states](bool PurchaseProductTransactionStateModel::*state) {
    return std::ranges::any_of(states, [state](const auto& entry) { return entry.second.*state; });
  };
  PurchaseState others = PurchaseState::AVAILABLE;
  if (IsChoosableLimitedPack(products)) {
    // A finished payment outweighs a begun one, so success is tested first.
    if (any(&PurchaseProductTransactionStateModel::IsSuccessState))
      others = PurchaseState::NOT_AVAILABLE;
    else if (any(&PurchaseProductTransactionStateModel::IsCreatedState))
      others = PurchaseState::LIMITED;
  }
  std::map<int, PurchaseState> map;
  for (const int id : products.ProductIds()) {
    const auto state = states.find(id);
    const bool isPending = state != states.end() && state->second.IsCreatedState;
    // In a limited choice of 1 and 2, a begun payment for 1 makes 1 PENDING and 2 LIMITED. Once a
    // payment has succeeded, both become NOT_AVAILABLE, even one still pending. Outside such a
    // choice, a finished payment leaves its product AVAILABLE.
    map[id] = isPending && others != PurchaseState::NOT_AVAILABLE ? PurchaseState::PENDING : others;
  }
  return map;
}

}  // namespace game
