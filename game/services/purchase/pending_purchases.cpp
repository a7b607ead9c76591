/*
 * Keeps one player's charges that the server has not credited yet, as a list of waiting requests
 * plus at most one that is being told. The constructor loads both from UserPrefs and sets the
 * entries of other players aside. Changes are written back through Save at once and as a whole, so
 * an object built earlier for the same player would overwrite them with its older state.
 */
#include "game/services/purchase/pending_purchases.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "game/services/app/user_prefs.h"

namespace game {
namespace {

constexpr const char* PLAYER = "user_id";

}  // namespace

PurchaseSyncPendingRepository::PurchaseSyncPendingRepository(std::uint64_t userId) : userId_(userId) {
  const UserPrefs::PurchaseSyncs stored = UserPrefs::GetPurchaseSyncs(userId);
  for (const JsonNode& node : stored.Pending.Items()) {
    const bool isOwn = AppModel::ParseJSONValue(node, PLAYER, userId) == userId;  // older versions did not say whose
    isOwn ? void(pending_.emplace_back(node)) : ofOthers_.push_back(node);
  }
  std::erase_if(pending_, [](const PurchaseSyncRequest& request) { return !request.IsValid(); });
  if (PurchaseSyncRequest own(stored.Uncomplete); own.IsValid()) uncomplete_ = std::move(own);
}

PurchaseSyncPendingRepository::Requests PurchaseSyncPendingRepository::FindAll() const {
  Requests all = pending_;
  if (uncomplete_) all.insert(all.begin(), *uncomplete_);
  return all;
}

void PurchaseSyncPendingRepository::Add(const Requests& requests) {
  pending_.insert(pending_.begin(), requests.begin(), requests.end());
  Save();
}

// The request leaves the waiting list, so that it is not held twice. With A being told and B, C
// waiting, telling B leaves C, A waiting.
void PurchaseSyncPendingRepository::SaveUncompletion(const PurchaseSyncRequest& request) {
  if (uncomplete_ == request) return;
  if (const auto same = std::ranges::find(pending_, request); same != pending_.end()) pending_.erase(same);
  SaveCharge(request);
}

void PurchaseSyncPendingRepository::SaveCharge(const PurchaseSyncRequest& request) {
  if (uncomplete_) pending_.push_back(*uncomplete_);
  uncomplete_ = request;
  Save();
}

void PurchaseSyncPendingRepository::DeleteUncompletion() {
  uncomplete_.reset();
  Save();
}

void PurchaseSyncPendingRepository::Save() const {
  JsonNode pending = JsonNode::Array();
  // Entries of other players go back as they were read, or this player's save would lose them.
  for (const JsonNode& request : ofOthers_) pending.Add(request);
  for (const PurchaseSyncRequest& request : pending_) pending.Add(request.ToJSON().Set(PLAYER, userId_));
  UserPrefs::SavePurchaseSyncs(userId_, {pending, uncomplete_ ? uncomplete_->ToJSON() : nullptr});
}

}  // namespace game
