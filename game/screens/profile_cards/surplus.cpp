/*
 * Works out which of the player's parts are surplus, remembers which are picked and sells them.
 * Load fetches the possessions and rebuilds the list from them; what is shown, picked, counted and
 * priced is then computed from that list at each call. The picks are kept as ids only, and Sell
 * relies on finding each of them in the list. Two flags carry the outcome of a failed sale over to
 * the next Load, which decides by them whether the server must be asked again.
 */
#include "game/screens/profile_cards/surplus.h"

#include <algorithm>

#include "game/base/crash_report.h"
#include "game/services/data/paying.h"
#include "game/services/data/profile_card_master.h"
#include "game/services/data/profile_card_repository.h"

namespace game {
namespace {

const ProfileCardItemId& IdOf(const ProfileCardExtraItemDTO& item) {
  return item.ExtraItem.ItemId;
}

// Items that the master lacks cannot be shown, and stay.
ProfileCardSurplus::Items SurplusIn(const ProfileCardItemList& owned) {
  const IProfileCardModelGenerator& master = ProfileCardModelGenerator::Instance();
  std::vector<ProfileCardCharaModel> charaMasters;
  std::vector<ProfileCardSkinModel> skinMasters;
  ProfileCardPossessions skins;
  for (const ProfileCardItemCategory category : ProfileCardDefinition::AllItemCategories) {
    for (const ProfileCardPossession& item : owned.GetAllItems(category)) {
      try {
        if (item.ItemId.IsChara()) {
          charaMasters.push_back(master.CreateChara(item.ItemId.Value));
        } else {
          // A skin that the master lacks throws here, before either list has grown, so skinMasters
          // and skins keep the same length and order.
          skinMasters.push_back(master.CreateSkin(ProfileCardDefinition::SkinCategory(category), item.ItemId.Value));
          skins.push_back(item);
        }
      } catch (const std::exception& error) {
        CrashReportHelper::LogException(error);
      }
    }
  }
  ProfileCardSurplus::Items items;
  // Only the masters of charas were collected above. What he owns of them is passed on whole, also
  // those that failed to get a master.
  const ProfileCardExtraItemListModel surplus(charaMasters, owned.GetAllCharas(), skinMasters, skins);
  for (const ProfileCardExtraItemModel& extra : surplus.AllExtraItems) {
    const ProfileCardPossession& item = *owned.Find(extra.ItemId.Category, extra.ItemId.Value);
    items.push_back(ProfileCardExtraItemDTO::Of(extra, item, master));
  }
  return items;
}

}  // namespace

Task<> ProfileCardSurplus::Load() {
  // The flag starts as true, so the first call does ask. Later a list that still has items is
  // kept, along with its sort order and picks.
  if (!isInDoubt_ && !items_.empty()) co_return;
  owned_ = co_await ProfileCardRepository::GetAllItems();
  items_ = SurplusIn(*owned_);
  // Picks outlive a reload as long as their item is still surplus. The others must go, since Sell
  // looks up each pick without checking that it was found.
  std::erase_if(picked_, [this](const ProfileCardItemId& id) { return !Has(id); });
  Sort = ProfileCardExtraItemSortType::CATEGORY;
  // Reached only when the request and the rebuilding have succeeded. After an exception the doubt
  // remains, and the next call asks again.
  isInDoubt_ = isUnanswered_ = false;
}

ProfileCardSurplus::Items ProfileCardSurplus::Shown() const {
  return ProfileCardSorter::SortExtraItems(Filter->Filter(items_), Sort);
}

bool ProfileCardSurplus::Has(const ProfileCardItemId& id) const {
  return std::ranges::find(items_, id, IdOf) != items_.end();
}

ProfileCardItemService ProfileCardSurplus::Details() const {
  // The skins of all categories go into one list, the charas are passed beside them. Load must
  // have succeeded before, as owned_ has no value until then.
  ProfileCardPossessions skins;
  for (const ProfileCardItemCategory category : ProfileCardDefinition::AllItemCategories) {
    if (!ProfileCardDefinition::IsChara(category))
      std::ranges::copy(owned_->GetAllItems(category), std::back_inserter(skins));
  }
  return {ProfileCardModelGenerator::Instance(), std::move(skins), owned_->GetAllCharas()};
}

ProfileCardSurplus::Items ProfileCardSurplus::Picked() const {
  Items picked;
  std::ranges::copy_if(items_, std::back_inserter(picked),
                       [this](const ProfileCardExtraItemDTO& item) { return IsPicked(IdOf(item)); });
  return ProfileCardSorter::SortExtraItems(std::move(picked), ProfileCardExtraItemSortType::CATEGORY);
}

bool ProfileCardSurplus::IsPicked(const ProfileCardItemId& id) const {
  return std::ranges::find(picked_, id) != picked_.end();
}

void ProfileCardSurplus::Pick(const ProfileCardItemId& id, bool isPicked) {
  // Removing the id first keeps it in the list at most once, even if the same item is picked
  // twice.
  std::erase(picked_, id);
  if (isPicked) picked_.push_back(id);
  // With another choice the next sale is no longer a repetition of the unanswered one, so the next
  // Load has to ask what is left.
  if (isUnanswered_) isInDoubt_ = true;
}

void ProfileCardSurplus::PickOnly(const Items& items) {
  picked_.clear();
  std::ranges::transform(items, std::back_inserter(picked_), IdOf);
  if (isUnanswered_) isInDoubt_ = true;
}

std::int64_t ProfileCardSurplus::Pieces() const {
  std::int64_t pieces = 0;
  for (const ProfileCardExtraItemDTO& item : Picked()) pieces += item.ExtraItem.ExtraCount;
  return pieces;
}

std::int64_t ProfileCardSurplus::Coins() const {
  std::int64_t coins = 0;
  // Three surplus pieces at 10 coins and two at 50 give 30 + 100 = 130.
  for (const ProfileCardExtraItemDTO& item : Picked()) coins += item.ExtraItem.ExtraCount * item.SaleSkinCoin;
  return coins;
}

Task<std::int64_t> ProfileCardSurplus::Sell() {
  std::vector<ProfileCardExtraItemModel> sold;
  for (const ProfileCardItemId& id : picked_) sold.push_back(std::ranges::find(items_, id, IdOf)->ExtraItem);
  std::optional<ProfileCardItemSaleResultModel> result;
  try {
    result = co_await ProfileCardRepository::ItemSale(sold);
  } catch (const APIErrorException& error) {
    // Just one of the flags is set after an error. If the server did answer, the list is in doubt
    // and the next Load renews it. If no answer came, list and picks stay, so that the same sale
    // can be sent again.
    isInDoubt_ = IsAnswered(error.APIError);
    isUnanswered_ = !isInDoubt_;
    throw;
  }
  isUnanswered_ = false;
  // The items must go before the picks are cleared, because IsPicked reads the picks.
  std::erase_if(items_, [this](const ProfileCardExtraItemDTO& item) { return IsPicked(IdOf(item)); });
  picked_.clear();
  const auto& coins = result->DistRewards.SkinCoin;
  // The gain is the difference of two balances: 120 before and 250 after give 130. Without coins
  // among the rewards it is 0.
  co_return coins ? coins->After - coins->Before : 0;
}

}  // namespace game
