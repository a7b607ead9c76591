/*
 * Keeps the player's charges in his document "payments" and answers what can be asked of them. A
 * charge starts as OWED or CHARGED, PayOwed moves it on to CHARGED, and Credit ends it at
 * CREDITED. Apart from that state, a mark says whether the device has heard of it: NoteHeard sets
 * it, ForgetDevice takes it back, and Unheard lists what is left to tell. The same document holds
 * the yen spent this month and the rewards from outside.
 */
#include "standin/payments.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "standin/dates.h"
#include "standin/numbers.h"

namespace standin {
namespace {

constexpr const char *PRODUCT = "product", *STATE = "state", *IS_HEARD = "is_heard", *TIME = "time";

ChargeState StateOf(const JsonNode& charge) {
  return AppModel::ParseEnum(charge, STATE, ChargeState::OWED);
}
bool IsHeard(const JsonNode& charge) {
  return AppModel::ParseJSONValue(charge, IS_HEARD, false);
}

// Other years have such a month, too.
int MonthOf(double time) {
  // Months count on through the years: December 2024 gives 24300 and January 2025 gives 24301.
  const DateTime date = DateHere(time);
  return date.Year() * 12 + date.Month();
}

}  // namespace

Payments::Payments(Call& call) : call_(call), books_(call.Document("payments")) {
  if (!books_.Has("charges")) books_.Set("charges", JsonNode::Array());
  charges_ = books_["charges"];
}

JsonNode Payments::Product(int productId) const {
  for (const JsonNode& product : call_.catalog.Json("products.json").Items())
    if (NumberOf(product, "id") == productId) return product;
  return {};
}

int Payments::Charge(int productId, ChargeState state) {
  // Ids are 1, 2, 3 by position, so a charge must stay in the list for good: were one removed, the
  // next would get an id that is taken.
  const int id = static_cast<int>(charges_.Count()) + 1;
  charges_.Add(JsonNode::Object(
      {{"id", id}, {PRODUCT, productId}, {STATE, EnumName(state)}, {IS_HEARD, false}, {TIME, call_.now}}));
  return id;
}

// The loop's copy is a handle, through which Set must reach the stored charge. The mark is left
// alone, so that a charge paid later turns up in Unheard.
void Payments::PayOwed() {
  for (JsonNode charge : charges_.Items())
    if (StateOf(charge) == ChargeState::OWED) charge.Set(STATE, EnumName(ChargeState::CHARGED));
}

std::vector<JsonNode> Payments::Unheard() const {
  std::vector<JsonNode> unheard;
  for (const JsonNode& charge : charges_.Items())
    if (!IsHeard(charge) && StateOf(charge) == ChargeState::CHARGED) unheard.push_back(charge);
  return unheard;
}

// Marks a charge in whatever state it is. Unknown ids match nothing, and repeated ones change
// nothing more.
void Payments::NoteHeard(const JsonNode& transactions) {
  for (const JsonNode& id : transactions.Items()) {
    for (JsonNode charge : charges_.Items())
      if (charge["id"].Value() == id.Value()) charge.Set(IS_HEARD, true);
  }
}

void Payments::ForgetDevice() {
  for (JsonNode charge : charges_.Items())
    if (StateOf(charge) == ChargeState::CHARGED) charge.Set(IS_HEARD, false);
}

int Payments::CountOf(int productId, const std::function<bool(const JsonNode&)>& test) const {
  return static_cast<int>(std::ranges::count_if(charges_.Items(), [&](const JsonNode& charge) {
    return NumberOf(charge, PRODUCT) == productId && test(charge);
  }));
}

bool Payments::IsOwed(int productId) const {
  return CountOf(productId, [](const JsonNode& charge) { return StateOf(charge) == ChargeState::OWED; }) > 0;
}
int Payments::TimesBought(int productId, double from, double to) const {
  // `to` is excluded, so that neighbouring periods do not both count a charge. The time is that of
  // Charge, not of PayOwed. A charge without one counts as 0, which only a `from` of 0 or less
  // includes.
  return CountOf(productId, [=](const JsonNode& charge) {
    const double time = AppModel::ParseJSONValue(charge, TIME, 0.0);  // older charges do not know it
    return StateOf(charge) != ChargeState::OWED && from <= time && time < to;
  });
}
bool Payments::WasBought(int productId) const {
  return TimesBought(productId) > 0;
}

std::int64_t Payments::StarPiecesToCome() const {
  std::int64_t pieces = 0;
  for (const JsonNode& charge : charges_.Items())
    if (StateOf(charge) == ChargeState::CHARGED) pieces += NumberOf(Product(NumberOf(charge, PRODUCT)), "vc");
  return pieces;
}

JsonNode Payments::Credit(int productId) {
  // Takes the heard ones first. If charge 1 is unheard and charge 2 heard, 2 is credited, and 1
  // stays in Unheard for later.
  for (const bool wasHeard : {true, false}) {
    for (JsonNode charge : charges_.Items()) {
      if (NumberOf(charge, PRODUCT) != productId || StateOf(charge) != ChargeState::CHARGED) continue;
      if (IsHeard(charge) != wasHeard) continue;
      charge.Set(STATE, EnumName(ChargeState::CREDITED));
      return Product(productId);
    }
  }
  // No CHARGED one is left here, so WasBought can only mean credited ones; one that is merely owed
  // counts as not bought.
  throw Refusal{WasBought(productId) ? APIStatus::ERRORS_PURCHASE_ALREADYSYNC
                                     : APIStatus::ERRORS_PURCHASE_NOSUCHPRODUCTID};
}

int Payments::YenThisMonth() const {
  // The sum holds for its own month only, so nobody has to reset it when a new month begins.
  const JsonNode spent = books_["spent"];
  return NumberOf(spent, "month") == MonthOf(call_.now) ? NumberOf(spent, "yen") : 0;
}
// Replaces the sum. Whoever adds to it has to read YenThisMonth first.
void Payments::SetYenThisMonth(int yen) {
  books_.Set("spent", JsonNode::Object({{"month", MonthOf(call_.now)}, {"yen", yen}}));
}

JsonNode Payments::Rewards() const {
  return books_.Has("rewards") ? books_["rewards"] : JsonNode::Array();
}
void Payments::AddReward(const JsonNode& reward) {
  books_.Set("rewards", Rewards().Clone().Add(reward));
}
void Payments::ClearRewards() {
  books_.Remove("rewards");
}

}  // namespace standin
