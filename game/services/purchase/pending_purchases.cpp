#include "game/services/purchase/pending_purchases.h"

#include <algorithm>

#include "game/services/app/user_prefs.h"

namespace game {

PurchaseSyncPendingRepository::PurchaseSyncPendingRepository(std::uint64_t userId) : userId_(userId) {
  const UserPrefs::PurchaseSyncs stored = UserPrefs::GetPurchaseSyncs(userId);
  for (const JsonNode& node : stored.Pending.Items()) pending_.emplace_back(node);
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
  for (const PurchaseSyncRequest& request : pending_) pending.Add(request.ToJSON());
  UserPrefs::SavePurchaseSyncs(userId_, {pending, uncomplete_ ? uncomplete_->ToJSON() : nullptr});
}

}  // namespace game
