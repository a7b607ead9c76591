// How much money a player may still spend: by his age, in a month, and by the paid star pieces that he holds.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/rewards/purchase_kinds.h"

namespace game {

NAMED_ENUM(PurchaseDisableReason, OK, NOT_REGISTERED_AGE_ZONE, INVALID_AGE_ZONE, OVER_MONTHLY_LIMIT,
           OVER_PAID_VC_LIMIT);

struct ImmutableTembrilGetAgeZoneModel {
  PurchaseAgeZone AgeZone = PurchaseAgeZone::NOT_REGISTERED;
  int AgeGE = 0, AgeLE = 0;  // the youngest and the oldest in it; an oldest of 0: no end

  explicit ImmutableTembrilGetAgeZoneModel(const JsonNode& node);  // as the platform answers
  explicit ImmutableTembrilGetAgeZoneModel(PurchaseAgeZone zone);
};

// What the game server holds of this month. A limit of 0 means none where it is told to the player, and yet bars
// whoever is under 18.
struct ImmutablePurchaseAgeRangeModel {
  PurchaseAgeZone AgeZone;
  double ToTime;                          // until when the rest can be spent, in the server's Unix milliseconds
  int MonthlyAmount, MonthlyAmountLimit;  // yen

  // With what the platform has said, if it was asked: the texts name its ages.
  ImmutablePurchaseAgeRangeModel(const JsonNode& node, std::optional<ImmutableTembrilGetAgeZoneModel> zone);

  bool IsUnlimited() const { return MonthlyAmountLimit == 0; }
  bool IsSetAgeZoneCompleted() const;
  bool MonthlyAmountLimitDisplayRequired() const { return IsSetAgeZoneCompleted() && !IsUnlimited(); }
  int UsableAmount() const;

  PurchaseDisableReason DisableReason(int price) const;
  bool IsSelectable(int price) const;
  bool IsSetAgeRequired(int price) const;

  std::string GetAgeZoneTitle() const;
  std::string GetAgeZoneDescription() const;

 private:
  std::string Ages() const;

  ImmutableTembrilGetAgeZoneModel zone_;
};

// A balance as the platform keeps it.
struct TembrilPlatformProductBalanceModel {
  static constexpr int VC_ID = 100;  // the star pieces
  static constexpr int PAID_VC_LIMIT_COUNT = 1199;

  int ClientVirtualCurrencyId = 0;
  std::string Name, Description;
  int Free = 0, Paid = 0, Total = 0;

  explicit TembrilPlatformProductBalanceModel(const JsonNode& node);

  bool IsVC() const { return ClientVirtualCurrencyId == VC_ID; }
  bool OverPaidVCLimit() const { return Paid > PAID_VC_LIMIT_COUNT; }
  PurchaseDisableReason DisableReason() const;
  TembrilPlatformProductBalanceModel Purchase(int totalPaid) const;  // this one after a purchase
};

struct PurchaseValidationService {
  const ImmutablePurchaseAgeRangeModel& ageRange;
  const TembrilPlatformProductBalanceModel& vcProductBalance;

  bool Purchasable(int price) const { return ageRange.IsSelectable(price) && !vcProductBalance.OverPaidVCLimit(); }
  PurchaseDisableReason DisableReason(int price) const;
};

}  // namespace game
