// How the platform tells what it has charged, and how the game server is told of it.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// A balance within the answer to a purchase.
struct ImmutableTembrilBalanceModel {
  int ProductId;  // that was bought
  int Id;
  std::string Name;
  int Paid, Free, Total;  // star pieces, afterwards
  std::string Description;
  JsonNode InventoryIds;

  ImmutableTembrilBalanceModel(int productId, const JsonNode& node);
};

struct ImmutableTembrilPurchasedModel {
  int ProductId;
  double TembrilCurrentTime;
  std::vector<ImmutableTembrilBalanceModel> Balances;

  ImmutableTembrilPurchasedModel(int productId, const JsonNode& node);
  const ImmutableTembrilBalanceModel* LastBalance() const { return Balances.empty() ? nullptr : &Balances.back(); }
};

// One charged product, as the server is told of it. The device keeps it until the server has answered.
struct PurchaseSyncRequest {
  std::string ProductUniqueKey;
  std::optional<std::string> ProductId;
  std::string ProductName;
  int ProductPrice = 0;  // in yen; 0: not known
  int VCCount = 0;       // paid star pieces afterwards; 0: not known

  PurchaseSyncRequest(std::string uniqueKey, int productId, std::string name, int price, int vcCount);
  explicit PurchaseSyncRequest(const JsonNode& node);

  JsonNode ToJSON() const;
  bool IsValid() const { return ProductId.has_value(); }
  bool operator==(const PurchaseSyncRequest&) const = default;
};

// Products that had been charged without the game's knowing.
class ImmutableTembrilRecoveryModel {
 public:
  struct Error {
    std::optional<std::string> ProductId, ErrorCode;
  };

  std::vector<Error> Errors;

  explicit ImmutableTembrilRecoveryModel(const JsonNode& node);

  bool DidRecover() const { return !requests_.empty(); }
  const std::vector<PurchaseSyncRequest>& SyncRequests() const { return requests_; }

 private:
  std::vector<PurchaseSyncRequest> requests_;
};

// Rewards of the platform that have been handed out just now.
struct TembrilPlatformPaymentRecoverModel {
  std::optional<int> VCCountTotal;
  int VCCount = 0;  // star pieces among the rewards
  std::vector<std::string> VCProductNames;
  bool RewardsExists = false;

  explicit TembrilPlatformPaymentRecoverModel(std::string_view text);  // what cannot be read is no reward
  bool IsRecover() const { return RewardsExists; }

 private:
  void Read(const JsonNode& node);
};

}  // namespace game
