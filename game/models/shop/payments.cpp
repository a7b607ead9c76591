/*
 * Reads the platform's answers about payments and turns charged products into requests for the
 * game server. A purchase answer becomes a list of balances, and a recovery answer runs through
 * that same reading to yield one PurchaseSyncRequest for each recovered product. Requests can be
 * written to JSON and read back. Rewards handed out by the platform arrive as text and are summed
 * up separately.
 */
#include "game/models/shop/payments.h"

#include "engine/base/number_text.h"
#include "game/base/crash_report.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/models/shop/purchase_limits.h"

namespace game {

ImmutableTembrilBalanceModel::ImmutableTembrilBalanceModel(int productId, const JsonNode& node)
    : ProductId(productId),
      Id(AppModel::ParseJSONValue(node, "id", 0)),
      Name(node["name"].Value()),
      Paid(AppModel::ParseJSONValue(node, "paid", 0)),
      Free(AppModel::ParseJSONValue(node, "free", 0)),
      Total(AppModel::ParseJSONValue(node, "total", 0)),
      Description(node["description"].Value()),
      InventoryIds(node["inventory_ids"]) {}

ImmutableTembrilPurchasedModel::ImmutableTembrilPurchasedModel(int productId, const JsonNode& node)
    : ProductId(productId), TembrilCurrentTime(AppModel::ParseJSONValue(node, "TEMBRIL_CURRENT_DATE_TIME", 0.0)) {
  // The order of the answer is kept, since LastBalance takes the final entry.
  for (const JsonNode& balance : node["balances"].Items()) Balances.emplace_back(productId, balance);
}

// The number becomes text here, so a request built this way always passes IsValid; one read from
// JSON may lack its id.
PurchaseSyncRequest::PurchaseSyncRequest(std::string uniqueKey, int productId, std::string name, int price, int vcCount)
    : ProductUniqueKey(std::move(uniqueKey)),
      ProductId(NumberText(productId)),
      ProductName(std::move(name)),
      ProductPrice(price),
      VCCount(vcCount) {}

PurchaseSyncRequest::PurchaseSyncRequest(const JsonNode& node)
    : ProductUniqueKey(node["tembril_unique_key"].Value()),
      ProductId(TextIfSent(node["product_id"])),
      ProductName(node["product_name"].Value()),
      ProductPrice(AppModel::ParseJSONValue(node, "amount", 0)),
      VCCount(AppModel::ParseJSONValue(node, "vc_count", 0)) {}

// The keys must stay equal to those in the JSON constructor above, or a stored request would not
// read back the same. Note that the price travels as "amount".
JsonNode PurchaseSyncRequest::ToJSON() const {
  return JsonNode::Object({{"tembril_unique_key", ProductUniqueKey},
                           {"product_id", ProductId ? JsonNode(*ProductId) : nullptr},
                           {"product_name", ProductName},
                           {"amount", ProductPrice},
                           {"vc_count", VCCount}});
}

// A product without a balance has been charged all the same.
ImmutableTembrilRecoveryModel::ImmutableTembrilRecoveryModel(const JsonNode& node) {
  for (const JsonNode& recovered : node["success"].Items()) {
    const int productId = AppModel::ParseJSONValue(recovered, "product_id", 0);
    const JsonNode& response = recovered["response"];
    const ImmutableTembrilPurchasedModel purchased(productId, response);
    // Points into purchased, so it may be used only within this turn of the loop.
    const ImmutableTembrilBalanceModel* last = purchased.LastBalance();
    // Name and paid count come from the last balance: one with 300 paid gives a VCCount of 300.
    // The answer's price is not read, hence the 0.
    requests_.emplace_back(std::string(response["product_unique_key"].Value()), productId, last ? last->Name : "", 0,
                           last ? last->Paid : 0);
  }
  for (const JsonNode& error : node["error"].Items())
    Errors.push_back({TextIfSent(error["product_id"]), TextIfSent(error["recovery_error_code"])});
}

TembrilPlatformPaymentRecoverModel::TembrilPlatformPaymentRecoverModel(std::string_view text) {
  // Empty text means no rewards and returns before parsing, so it leaves no entry in the crash
  // reports.
  if (text.empty()) return;
  try {
    Read(JsonNode::Parse(text));
  } catch (const std::exception& error) {
    // The exception ends here, so the object is still constructed. If parsing itself failed, Read
    // never ran and all members keep their defaults.
    CrashReportHelper::LogException(error);
  }
}

void TembrilPlatformPaymentRecoverModel::Read(const JsonNode& node) {
  for (const JsonNode& entry : node["balances"].Items()) {
    const TembrilPlatformProductBalanceModel balance(entry);
    if (!balance.IsVC()) continue;
    VCCountTotal = balance.Total;
    // Only the first star piece balance counts. When there is none, VCCountTotal stays empty,
    // which is different from a total of 0.
    break;
  }
  for (const JsonNode& recovered : node["recovered_inventories"].Items()) {
    for (const JsonNode& inventory : recovered["inventories"].Items()) {
      // Set before the filter below, so rewards of other kinds count as a recovery too. One "vc"
      // entry of 50 and one other entry give a VCCount of 50 and a single name.
      RewardsExists = true;
      if (inventory["extra"].Value() != "vc") continue;
      VCProductNames.emplace_back(inventory["message"].Value());
      VCCount += AppModel::ParseJSONValue(inventory, "quantity", 0);
    }
  }
}

}  // namespace game
