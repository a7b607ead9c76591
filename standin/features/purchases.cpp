// Star pieces: how they are bought with real money, and what they buy at once. standin/platform.cpp is who charges.
#include <algorithm>
#include <array>

#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/rewards/purchase_kinds.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/payments.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr int SLOTS = 5;  // of each box, for one purchase

// Of a month, by the youngest age of a zone. Who has told none has to, before he spends as much.
int YenLimit(int ageRange) {
  return ageRange == 18 ? 0 : ageRange == 16 ? 10000 : 5000;
}

JsonNode Limits(Call& call) {
  const JsonNode books = call.Document("payments");
  JsonNode answer = JsonNode::Object({{"monthly_amount", Payments(call).YenThisMonth()},
                                      {"monthly_amount_limit", YenLimit(NumberOf(books, "age_range"))}});
  const DateTime today = DateHere(call.now);
  const DateTime next =
      DateTime(today.Year() + today.Month() / 12, today.Month() % 12 + 1, 1, 0, 0, 0, today.GetKind());
  answer.Set("to_time", Beginning(next) - 1000);
  if (books.Has("age_range")) answer.Set("age_range", NumberOf(books, "age_range"));
  return answer;
}

JsonNode Limit(Call& call) {
  if (!call.Has("age_range")) return Limits(call);
  using enum PurchaseAgeZone;
  const int zone = call.Int("age_range");
  if (std::ranges::count(std::array{RANGE_1, RANGE_2, RANGE_3}, static_cast<PurchaseAgeZone>(zone)) == 0)
    throw Refusal{APIStatus::ERRORS_SETAGERANGE_NOSUCHRANGE};
  call.Document("payments").Set("age_range", zone);
  return Limits(call);
}

JsonNode SetConsumedYen(Call& call) {
  Payments(call).SetYenThisMonth(std::max(0, call.Int("monthly_amount")));
  return Limits(call);
}

JsonNode Sale(Call& call) {
  JsonNode answer = JsonNode::Object();
  AddPaidSales(call, answer);
  return answer;
}

void AddStarPieces(Call& call, JsonNode& answer) {
  const std::int64_t bought = call.Me().purse.Of(Purse::BOUGHT);
  answer.Set("vc_count_paid", bought).Set("vc_count_free", call.Me().purse.Of("vc") - bought);
}

JsonNode Sync(Call& call) {
  Payments payments(call);
  const JsonNode product = payments.Credit(call.Int("product_id"));
  payments.SetYenThisMonth(payments.YenThisMonth() + NumberOf(product, "price"));
  const std::int64_t before = call.Me().purse.Of("vc");
  Give(call, "VC", NumberOf(product, "vc"));
  call.Me().purse.Gain(Purse::BOUGHT, call.Me().purse.Of("vc") - before);
  for (const JsonNode& reward : product["reward"].Items()) GiveBought(call, reward);
  JsonNode answer = call.Changes();
  AddStarPieces(call, answer);
  AddPaidSales(call, answer);
  return answer;
}

JsonNode DistributeInventory(Call& call) {
  Payments payments(call);
  std::int64_t pieces = 0;
  for (const JsonNode& reward : payments.Rewards().Items()) pieces += NumberOf(reward, "quantity");
  payments.ClearRewards();
  Give(call, "VC", pieces);
  JsonNode answer = call.Changes();
  AddStarPieces(call, answer);
  if (pieces > 0) {
    const std::string text = "星のかけら" + NumberText(pieces) + "個を受け取りました。";
    answer.Set("message", JsonNode::Array({JsonNode::Object({{"title", "ストアからのお届け"}, {"text", text}})}));
  }
  return answer;
}

// --- What is sold for a time, and so often

// A page may still be open when a sale ends: whoever has it before him buys a little longer.
constexpr double PATIENCE = 30 * 60'000;

int ProductOf(const JsonNode& sale) {
  const std::string key(sale["tembril_unique_key"].Value());
  return ReadNumber<int>(std::string_view(key).substr(key.find('-') + 1));
}

// Of the products below one label a player may choose.
bool IsSamePack(const JsonNode& sale, const JsonNode& other) {
  return ProductOf(sale) == ProductOf(other) ||
         (sale.Has("label") && NumberOf(sale, "label") == NumberOf(other, "label"));
}

// --- What they buy

void Pay(Call& call, VCItemId itemId) {
  for (const JsonNode& item : call.catalog.Json("paid_items.json").Items()) {
    if (AppModel::ParseEnum(item, "item_id", VCItemId::UNKNOWN) == itemId)
      return call.Me().purse.Pay("vc", NumberOf(item, "price"), "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC);
  }
  throw Refusal{APIStatus::ERRORS_BUYITEM_LIMITCOUNT};
}

JsonNode Recovery(Call& call) {
  Player& me = call.Me();
  if (me.stamina >= me.MaxStamina()) throw Refusal{APIStatus::ERRORS_RECOVERY_STAMINAALREADYMAX};
  Pay(call, VCItemId::RECOVERY);
  CountMission(call, "recovery");
  const int before = std::exchange(me.stamina, me.MaxStamina());
  return call.Changes().Set("stamina_before", before).Set("stamina_after", me.stamina);
}

JsonNode AddCardBoxSlot(Call& call) {
  Pay(call, VCItemId::ADDCARDBOXSLOT);
  const int before = call.Me().boxSlots;
  call.Me().boxSlots += SLOTS;
  return call.Changes().Set("max_box_slot_before", before).Set("max_box_slot_after", call.Me().boxSlots);
}

JsonNode ContinueGame(Call& call) {
  if (!IsLastBattleOpen(call)) throw Refusal{APIStatus::ERRORS_BATTLE_EXPIRED};
  Pay(call, VCItemId::CONTINUEGAME);
  return call.Changes();
}

}  // namespace

void AddPaidItems(Call& call, JsonNode& answer) {
  answer.Set("item", call.catalog.Json("paid_items.json"));
}
// Everything that is open, as whoever reads it takes what is missing for gone. What is limited is so for its term.
void AddPaidSales(Call& call, JsonNode& answer) {
  const Payments payments(call);
  const JsonNode sales = Held(call, call.catalog.Json("paid_sales.json"));
  for (const char* kind : {"sale", "structure_pack"}) {
    for (JsonNode sale : sales[kind]["sale"].Items()) {
      const double from = sale["edition"].Value() == "0" ? 0 : AppModel::ParseJSONValue(sale, "from_time", 0.0);
      const double to = AppModel::ParseJSONValue(sale, "to_time", 0.0);
      int bought = 0;
      for (const JsonNode& other : sales[kind]["sale"].Items())
        if (IsSamePack(sale, other)) bought += payments.TimesBought(ProductOf(other), from, to + PATIENCE);
      sale.Set("remain_times", std::max(NumberOf(sale, "sale_times") - bought, 0));
    }
    DropClosed(sales[kind]["sale"], call.now);
    answer.Set(kind, sales[kind]);
  }
}

const char* WhyNotSold(Call& call, int productId) {
  const auto isIt = [&](const JsonNode& sale) { return ProductOf(sale) == productId; };
  const JsonNode& all = call.catalog.Json("paid_sales.json");
  const char* why = nullptr;  // what has no sale is always sold
  for (const double moment : {call.now, call.now - PATIENCE}) {
    const AtMoment then(call, moment);
    JsonNode offered = JsonNode::Object();
    AddPaidSales(call, offered);
    for (const char* kind : {"sale", "structure_pack"}) {
      if (!why && std::ranges::any_of(all[kind]["sale"].Items(), isIt)) why = "PRODUCT_NOT_FOUND";
      for (const JsonNode& sale : offered[kind]["sale"].Items()) {
        if (!isIt(sale)) continue;
        if (NumberOf(sale, "remain_times") > 0) return nullptr;
        why = "EXCEEDED_PRODUCT_QUANTITY_LIMIT";
      }
    }
  }
  return why;
}

void AddPurchaseRoutes(Routes& routes) {
  routes["/purchase/limit"] = {Limit};
  routes["/purchase//setconsumedyen"] = {SetConsumedYen};
  routes["/purchase/sale"] = {Sale};
  routes["/purchase/sync"] = {Sync};
  routes["/tembril/distinventory"] = {DistributeInventory};
  routes["/vc/itemlist"] = {[](Call& call) {
    JsonNode answer = JsonNode::Object();
    AddPaidItems(call, answer);
    return answer;
  }};
  routes["/vc/recovery"] = {Recovery};
  routes["/vc/addcardboxslot"] = {AddCardBoxSlot};
  routes["/vc/continuegame"] = {ContinueGame};
}

}  // namespace standin
