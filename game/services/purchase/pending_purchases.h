// What has been charged and not yet credited, as this device keeps it until the server has answered.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/models/shop/payments.h"

namespace game {

class PurchaseSyncPendingRepository {
 public:
  using Requests = std::vector<PurchaseSyncRequest>;

  // The player to whom they are charged.
  explicit PurchaseSyncPendingRepository(std::uint64_t userId);

  Requests FindAll() const;  // the one that was being told first, then those that wait

  // These write at once, and raise a FileError when the disk refuses.
  void Add(const Requests& requests);                         // before those that wait
  void SaveUncompletion(const PurchaseSyncRequest& request);  // it is being told
  void SaveCharge(const PurchaseSyncRequest& request);        // just now: one that waits may be equal, and yet another
  void DeleteUncompletion();                                  // the server knows it

 private:
  void Save() const;

  std::uint64_t userId_;
  std::optional<PurchaseSyncRequest> uncomplete_;
  Requests pending_;
  std::vector<JsonNode> ofOthers_;  // who have played on this device; they wait for them
};

}  // namespace game
