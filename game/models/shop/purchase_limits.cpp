/*
 * Decides whether a price may be paid, and words the age limits for the player. The age range
 * model weighs the price against the zone and the month's spending, while the balance model looks
 * only at the paid star pieces already held. PurchaseValidationService joins both, and the age
 * rules speak first.
 */
#include "game/models/shop/purchase_limits.h"

#include <algorithm>
#include <limits>

#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "game/models/shop/paid_products.h"

namespace game {

namespace {

// Goes by the exact lower age: 18 and 20 share a zone, and an unlisted value such as 17 is
// UNKNOWN. An answer without "age_ge" reads as 0 and lands in RANGE_1.
PurchaseAgeZone ZoneFrom(int youngest) {
  switch (youngest) {
    case 0:
      return PurchaseAgeZone::RANGE_1;
    case 16:
      return PurchaseAgeZone::RANGE_2;
    case 18:
    case 20:
      return PurchaseAgeZone::RANGE_3;
    default:
      return PurchaseAgeZone::UNKNOWN;
  }
}

}  // namespace

ImmutableTembrilGetAgeZoneModel::ImmutableTembrilGetAgeZoneModel(const JsonNode& node)
    : AgeGE(AppModel::ParseJSONValue(node, "age_ge", 0)), AgeLE(AppModel::ParseJSONValue(node, "age_le", 0)) {
  AgeZone = ZoneFrom(AgeGE);
}

// The way back from a zone to its ages, for when the platform was not asked. Zones not named here
// keep 0 for both ages.
ImmutableTembrilGetAgeZoneModel::ImmutableTembrilGetAgeZoneModel(PurchaseAgeZone zone) : AgeZone(zone) {
  if (zone == PurchaseAgeZone::RANGE_1) AgeLE = 15;
  if (zone == PurchaseAgeZone::RANGE_2) AgeGE = 16, AgeLE = 17;
  if (zone == PurchaseAgeZone::RANGE_3) AgeGE = 18;
}

// The server's number is cast unchecked, so AgeZone can hold a value without a name; later
// switches and tests must allow for that. The fallback for zone_ reads AgeZone, which therefore
// has to be declared before it.
ImmutablePurchaseAgeRangeModel::ImmutablePurchaseAgeRangeModel(const JsonNode& node,
                                                               std::optional<ImmutableTembrilGetAgeZoneModel> zone)
    : AgeZone(static_cast<PurchaseAgeZone>(
          AppModel::ParseJSONValue(node, "age_range", static_cast<int>(PurchaseAgeZone::NOT_REGISTERED)))),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)),
      MonthlyAmount(AppModel::ParseJSONValue(node, "monthly_amount", 0)),
      MonthlyAmountLimit(AppModel::ParseJSONValue(node, "monthly_amount_limit", 0)),
      zone_(zone ? *zone : ImmutableTembrilGetAgeZoneModel(AgeZone)) {}

bool ImmutablePurchaseAgeRangeModel::IsSetAgeZoneCompleted() const {
  using enum PurchaseAgeZone;
  return AgeZone == RANGE_1 || AgeZone == RANGE_2 || AgeZone == RANGE_3;
}

// A negative limit gives -1 and a limit of 0 the largest int. Otherwise it is the rest, never
// below 0: with a limit of 5000, spending 4200 leaves 800 and spending 6000 leaves 0.
int ImmutablePurchaseAgeRangeModel::UsableAmount() const {
  if (MonthlyAmountLimit < 0) return -1;
  return IsUnlimited() ? std::numeric_limits<int>::max() : std::max(MonthlyAmountLimit - MonthlyAmount, 0);
}

PurchaseDisableReason ImmutablePurchaseAgeRangeModel::DisableReason(int price) const {
  using enum PurchaseDisableReason;
  // Asked first, so that whoever has no valid zone and reaches the limit is told to register.
  // NOT_REGISTERED can then be OK below, as only amounts under the limit get that far.
  if (IsSetAgeRequired(price)) return NOT_REGISTERED_AGE_ZONE;
  switch (AgeZone) {
    case PurchaseAgeZone::RANGE_1:
    case PurchaseAgeZone::RANGE_2:
      // Reaching the limit exactly is allowed: with 4200 of 5000 spent, 800 passes and 801 does
      // not. The sum is made in 64 bits so that it cannot overflow.
      return std::int64_t{MonthlyAmount} + price > MonthlyAmountLimit ? OVER_MONTHLY_LIMIT : OK;
    case PurchaseAgeZone::RANGE_3:
    case PurchaseAgeZone::NOT_REGISTERED:
      return OK;
    default:
      return INVALID_AGE_ZONE;
  }
}

// A missing age does not stop the selection. Purchasable rests on this, so it can be true while
// DisableReason still asks for the age.
bool ImmutablePurchaseAgeRangeModel::IsSelectable(int price) const {
  const PurchaseDisableReason reason = DisableReason(price);
  return reason == PurchaseDisableReason::OK || reason == PurchaseDisableReason::NOT_REGISTERED_AGE_ZONE;
}

bool ImmutablePurchaseAgeRangeModel::IsSetAgeRequired(int price) const {
  // Stricter than the check for registered players: with 4200 of 5000 spent, a price of 800
  // already requires the age.
  return !IsSetAgeZoneCompleted() && std::int64_t{MonthlyAmount} + price >= MonthlyAmountLimit;
}

// The numbers come from zone_, so a lower age of 20 from the platform is shown as 20, not 18.
// RANGE_1 shows only the upper age, RANGE_2 both and RANGE_3 only the lower.
std::string ImmutablePurchaseAgeRangeModel::Ages() const {
  const std::string youngest = NumberText(zone_.AgeGE) + "歳以上", oldest = NumberText(zone_.AgeLE) + "歳以下";
  if (AgeZone == PurchaseAgeZone::RANGE_1) return oldest;
  return AgeZone == PurchaseAgeZone::RANGE_2 ? youngest + oldest : youngest;
}

std::string ImmutablePurchaseAgeRangeModel::GetAgeZoneTitle() const {
  if (IsSetAgeZoneCompleted()) return Ages() + "のお客様";
  return PurchaseDefinition::IsAgeZoneExists(AgeZone) ? "年齢設定 不正" : "年齢設定 未設定";
}

std::string ImmutablePurchaseAgeRangeModel::GetAgeZoneDescription() const {
  // Must precede the next test, which is also true for RANGE_3 and would name a monthly limit.
  if (AgeZone == PurchaseAgeZone::RANGE_3) return GetAgeZoneTitle() + "は、月額制限はありません。";
  if (IsSetAgeZoneCompleted())
    return GetAgeZoneTitle() + "の有料コンテンツの購入は月額" + NumberText(MonthlyAmountLimit) +
           "円までとなっています。";
  return PurchaseDefinition::IsAgeZoneExists(AgeZone) ? "年齢設定の値が不正です。" : "年齢設定が未設定です。";
}

TembrilPlatformProductBalanceModel::TembrilPlatformProductBalanceModel(const JsonNode& node)
    : ClientVirtualCurrencyId(AppModel::ParseJSONValue(
          node, node.Has("client_virtual_currency_id") ? "client_virtual_currency_id" : "id", 0)),
      Name(node["name"].Value()),
      Description(Name),
      Free(AppModel::ParseJSONValue(node, "free", 0)),
      Paid(AppModel::ParseJSONValue(node, "paid", 0)),
      Total(AppModel::ParseJSONValue(node, "total", 0)) {}

// Looks at what is held now, not at what the purchase would add: 1199 paid pieces still pass and
// 1200 do not.
PurchaseDisableReason TembrilPlatformProductBalanceModel::DisableReason() const {
  return OverPaidVCLimit() ? PurchaseDisableReason::OVER_PAID_VC_LIMIT : PurchaseDisableReason::OK;
}

// Leaves this balance as it is and returns a changed copy. totalPaid is the new paid count, not an
// addition: 300 with 20 free makes a total of 320.
TembrilPlatformProductBalanceModel TembrilPlatformProductBalanceModel::Purchase(int totalPaid) const {
  TembrilPlatformProductBalanceModel after = *this;
  after.Paid = totalPaid;
  after.Total = totalPaid + Free;
  return after;
}

PurchaseDisableReason PurchaseValidationService::DisableReason(int price) const {
  const PurchaseDisableReason reason = ageRange.DisableReason(price);
  return reason == PurchaseDisableReason::OK ? vcProductBalance.DisableReason() : reason;
}

}  // namespace game
