/*
 * Answers what a device asks of the payment platform. AnswerPlatform checks the device, carries
 * out waiting orders, and then either throws the failure ordered for this entry point or lets
 * Answer choose the handler. The handlers keep nothing themselves: they work on Payments, the
 * purse and the catalog, and put the ids of the charges they tell of into `finished`. A later
 * "Finish" names such ids, and only then are the charges marked as heard. A Failure thrown on the
 * way becomes the error body.
 */
#include "standin/platform.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/payments.h"

namespace standin {
namespace {

using Failure = PlatformOrders::Failure;

// A failure ordered under this name also books an owed charge, in AnswerPlatform.
constexpr std::string_view PAYS_AT_A_SHOP = "PENDING_TRANSACTION_OCCURED";

int Int(const JsonNode& node, int otherwise = 0) {
  return node ? ReadNumber<int>(node.Value()) : otherwise;
}

JsonNode Balance(Call& call) {
  // What is charged but not yet credited counts as paid already. With 500 "vc" in the purse, 200
  // of them bought, and 100 to come, this gives 300 free, 300 paid and 600 in total.
  const std::int64_t bought = call.Me().purse.Of(Purse::BOUGHT) + Payments(call).StarPiecesToCome();
  const std::int64_t given = call.Me().purse.Of("vc") - call.Me().purse.Of(Purse::BOUGHT);
  return JsonNode::Object({{"id", 100},
                           {"name", "星のかけら"},
                           {"description", ""},
                           {"free", given},
                           {"paid", bought},
                           {"total", given + bought},
                           {"inventory_ids", JsonNode::Array()}});
}

// The hundreds of the id are the label, by which Products filters: product 203 has label 2. The
// price goes out as text.
JsonNode ProductJson(const JsonNode& product) {
  const int id = Int(product["id"]);
  return JsonNode::Object({{"unique_key", Payments::KeyOf(id)},
                           {"id", id},
                           {"name", product["name"]},
                           {"catchphrase", product["catchphrase"]},
                           {"price", NumberText(Int(product["price"]))},
                           {"label", id / 100}});
}

JsonNode Products(Call& call, const JsonNode& parameters) {
  // Bounds both numbers, so that their product stays at a million at most and fits an int.
  constexpr int MOST = 1000;
  const int page = std::clamp(Int(parameters["page"], 1), 1, MOST);
  const int perPage = std::clamp(Int(parameters["ipp"], 20), 1, MOST);
  std::vector<JsonNode> all;
  for (const JsonNode& product : call.catalog.Json("products.json").Items())
    if (Int(product["id"]) / 100 == Int(parameters["label"])) all.push_back(ProductJson(product));
  JsonNode products = JsonNode::Array();
  // Of 45 products at 20 a page, page 3 gives rows 40 to 44 and next_page 0, since 45 is not above
  // 60. A page beyond the end is empty.
  for (std::size_t i = static_cast<std::size_t>((page - 1) * perPage);
       i < std::min(all.size(), static_cast<std::size_t>(page * perPage)); ++i)
    products.Add(all[i]);
  return JsonNode::Object({{"products", products}, {"next_page", std::ssize(all) > page * perPage ? page + 1 : 0}});
}

JsonNode Purchase(Call& call, const JsonNode& parameters, JsonNode& finished) {
  const int productId = Int(parameters["productId"]);
  Payments payments(call);
  if (!payments.Product(productId)) throw Failure{404, "PRODUCT_NOT_FOUND", {}};
  if (const char* why = WhyNotSold(call, productId)) throw Failure{404, why, {}};
  // Until an owed charge is paid, the same product cannot be bought again.
  if (payments.IsOwed(productId)) throw Failure{404, "PENDING_TRANSACTION_PAYMENT_WAITING", {}};
  // Charged before Balance is called, which has to include it. The charge stays unheard until
  // "Finish", so if this answer gets lost, Recover still finds it.
  finished.Add(payments.Charge(productId, ChargeState::CHARGED));
  return JsonNode::Object({{"TEMBRIL_CURRENT_DATE_TIME", call.now}, {"balances", JsonNode::Array({Balance(call)})}});
}

// Marks nothing as heard: asked again before "Finish", it gives the same charges.
JsonNode Recover(Call& call, JsonNode& finished) {
  JsonNode recovered = JsonNode::Array();
  for (const JsonNode& charge : Payments(call).Unheard()) {
    const int productId = Int(charge["product"]);
    // Each entry carries the whole balance, in which all charged pieces are counted, not a sum
    // that grows from entry to entry.
    const JsonNode response = JsonNode::Object(
        {{"product_unique_key", Payments::KeyOf(productId)}, {"balances", JsonNode::Array({Balance(call)})}});
    recovered.Add(JsonNode::Object({{"product_id", productId}, {"response", response}}));
    finished.Add(charge["id"]);
  }
  return JsonNode::Object({{"success", recovered}, {"error", JsonNode::Array()}});
}

// Looks at the same charges as Recover, but finishes none. A product with two unheard charges is
// listed twice.
JsonNode PurchasingStatus(Call& call) {
  JsonNode products = JsonNode::Array();
  const Payments payments(call);
  for (const JsonNode& charge : payments.Unheard()) products.Add(ProductJson(payments.Product(Int(charge["product"]))));
  return JsonNode::Object({{"aborted_transaction_exists", products.Count() > 0}, {"recoverable_products", products}});
}

JsonNode TransactionStates(Call& call, const JsonNode& parameters) {
  JsonNode states = JsonNode::Array();
  const Payments payments(call);
  for (const JsonNode& id : parameters["productIds"].Items()) {
    // Owed goes first: a product bought before and now owed again is "CREATED". One that is
    // neither gets no row.
    const char* state = payments.IsOwed(Int(id)) ? "CREATED" : payments.WasBought(Int(id)) ? "SUCCESS" : nullptr;
    if (state) states.Add(JsonNode::Object({{"product_id", Int(id)}, {"transaction_state", state}}));
  }
  return JsonNode::Object({{"transactions", states}});
}

JsonNode AgeZone(Call& call) {
  const JsonNode birthday = call.Document("payments")["birthday"];
  if (!birthday) throw Failure{404, "BIRTHDAY_NOT_REGISTERED", {}};
  const DateTime today = DateHere(call.now);
  // Only year and month are known, so the birthday counts from the first of its month. Born in
  // June 2008, a player is 15 in May 2024 and 16 from June on.
  const int age = today.Year() - Int(birthday["year"]) - (today.Month() < Int(birthday["month"]));
  if (age < 16) return JsonNode::Object({{"age_ge", 0}, {"age_le", 15}});
  if (age < 18) return JsonNode::Object({{"age_ge", 16}, {"age_le", 17}});
  return JsonNode::Object({{"age_ge", 18}, {"age_le", 0}});
}

JsonNode Answer(Call& call, std::string_view entryPoint, const JsonNode& parameters, JsonNode& finished) {
  // Includes rewards ordered just now, which AnswerPlatform has added before. Showing them does
  // not clear them, so they are told again until ClearRewards is called.
  const JsonNode rewards = Payments(call).Rewards();
  if (entryPoint == "TembrilPaymentGetProducts") return Products(call, parameters);
  if (entryPoint == "TembrilPaymentPurchase") return Purchase(call, parameters, finished);
  if (entryPoint == "TembrilPaymentRecover") return Recover(call, finished);
  if (entryPoint == "TembrilPaymentGetPurchasingStatus") return PurchasingStatus(call);
  if (entryPoint == "TembrilPaymentGetTransactionState") return TransactionStates(call, parameters);
  if (entryPoint == "TembrilPaymentGetRemainingForCurrencyIds")
    return JsonNode::Object({{"balances", JsonNode::Array({Balance(call)})}});
  if (entryPoint == "TembrilInventoryGetInventories") return JsonNode::Object({{"inventories", rewards}});
  if (entryPoint == "TembrilPlatformPaymentRecover") {
    JsonNode recovered = JsonNode::Array();
    // Without rewards the list stays empty, rather than holding an entry with no inventories.
    if (rewards.Count() > 0) recovered.Add(JsonNode::Object({{"inventories", rewards}}));
    return JsonNode::Object({{"balances", JsonNode::Array({Balance(call)})}, {"recovered_inventories", recovered}});
  }
  if (entryPoint == "TembrilBirthdayGetAgeZone") return AgeZone(call);
  if (entryPoint == "TembrilBirthdaySetBirthday") {
    const int year = Int(parameters["year"]), month = Int(parameters["month"]);
    // A missing year or month reads as 0 and is refused here, too. A valid birthday replaces the
    // one before.
    if (year < 1 || year > 9999 || month < 1 || month > 12) throw Failure{404, "INVALID_BIRTHDAY", {}};
    call.Document("payments").Set("birthday", JsonNode::Object({{"year", year}, {"month", month}}));
    return JsonNode::Object();
  }
  if (entryPoint == "Finish") {
    Payments(call).NoteHeard(parameters["transactions"]);
    return JsonNode::Object();
  }
  throw Failure{604, "UNSUPPORTED_API_CALLED", {}};
}

}  // namespace

void PlatformOrders::Order(const std::vector<std::string>& words) {
  // The first word is not looked at. A word that is missing makes at() throw before anything is
  // changed.
  const std::string& what = words.at(1);
  if (what == "paid") {
    areShopsPaid = true;
  } else if (what == "reward") {
    const JsonNode reward =
        JsonNode::Object({{"extra", "vc"}, {"message", words.at(3)}, {"quantity", ReadNumber<int>(words.at(2))}});
    rewards.push_back(reward);
  } else {
    // Any other word is taken for the name of an entry point, without a check. The detail is
    // optional.
    const JsonNode detail = words.size() > 4 ? JsonNode::Parse(words[4]) : JsonNode();
    // One failure waits per entry point; a second order replaces the first.
    failures.insert_or_assign(what, Failure{ReadNumber<int>(words.at(2)), words.at(3), detail});
  }
}

JsonNode AnswerPlatform(Call& call, std::string_view entryPoint, const JsonNode& question, PlatformOrders& orders) {
  // Comes before the orders are touched, so that a question from a wrong device does not use them
  // up. Being outside the try, the Refusal reaches the caller and does not become an error body.
  if (!IsDeviceOf(call, call.Me().id, question["secret"].Value())) throw Refusal{APIStatus::ERRORS_SESSION_INVALID};
  const JsonNode& parameters = question["parameters"];
  Payments payments(call);
  // Taken out whichever entry point is asked, and before Answer, so that this very call can show
  // them.
  for (const JsonNode& reward : std::exchange(orders.rewards, {})) payments.AddReward(reward);
  // Before a failure of this call books a new owed charge: that one has to wait for the next
  // "paid".
  if (std::exchange(orders.areShopsPaid, false)) payments.PayOwed();
  try {
    // Extracting removes the failure, so it strikes once, and keeps it alive for the throw below.
    if (const auto ordered = orders.failures.extract(std::string(entryPoint))) {
      const int productId = Int(parameters["productId"]);
      if (ordered.mapped().name == PAYS_AT_A_SHOP) payments.Charge(productId, ChargeState::OWED);
      throw Failure(ordered.mapped());
    }
    JsonNode finished = JsonNode::Array();
    // Has to run before the result is put together, as it fills `finished`.
    const JsonNode answer = Answer(call, entryPoint, parameters, finished);
    return JsonNode::Object({{"answer", answer}, {"transactions", finished}});
  } catch (const Failure& failure) {
    const JsonNode body = JsonNode::Object({{"error_code", failure.name}, {"error_detail", failure.detail}});
    return JsonNode::Object({{"error", JsonNode::Object({{"code", failure.code}, {"body", body}})}});
  }
}

}  // namespace standin
