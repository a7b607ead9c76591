// What the player owns beyond any use, and what of it he has picked for sale. An item is always sold whole. Both
// screens of the sale share one of these.
#pragma once

#include <memory>
#include <vector>

#include "engine/run/task.h"
#include "game/models/profile/profile_card_lists.h"
#include "game/ui/menus/profile_filters.h"

namespace game {

class ProfileCardSurplus {
 public:
  using Items = ProfileCardSorter::ExtraItems;

  // From the server, if nothing is left to sell or what happened to a sale is not known.
  Task<> Load();

  ProfileCardExtraItemSortType Sort = ProfileCardExtraItemSortType::CATEGORY;
  const std::shared_ptr<ProfileCardExtraItemFilterInfoList> Filter =
      std::make_shared<ProfileCardExtraItemFilterInfoList>();
  Items Shown() const;  // in this order and through this filter

  bool IsEmpty() const { return items_.empty(); }
  bool Has(const ProfileCardItemId& id) const;
  ProfileCardItemService Details() const;  // of all that he owns

  Items Picked() const;  // by category, also what the filter hides
  bool IsPicked(const ProfileCardItemId& id) const;
  void Pick(const ProfileCardItemId& id, bool isPicked);
  void PickOnly(const Items& items);
  std::int64_t Pieces() const;
  std::int64_t Coins() const;

  Task<std::int64_t> Sell();  // the picked ones; gives the coins that the player got

 private:
  std::optional<ProfileCardItemList> owned_;
  Items items_;
  std::vector<ProfileCardItemId> picked_;
  bool isInDoubt_ = true;  // what there is
  // The last sale may have taken effect. The same one can be asked for again; before any other the server says what is
  // left.
  bool isUnanswered_ = false;
};

}  // namespace game
