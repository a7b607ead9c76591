// The keys by which a list can be sorted, and the one in force, which the device remembers for each list.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/app/app_model.h"
#include "game/definitions/rewards/evo_item.h"
#include "game/models/cards/card_box_state.h"
#include "game/models/profile/player_tags.h"
#include "game/services/app/app_cache.h"

namespace game {

// The first key of the list is the default. Without a name nothing is stored.
template <class Key>
class SortInfo {
 public:
  SortInfo(std::optional<std::string> key, std::vector<Key> list)
      : PersistantKey(std::move(key)), List(std::move(list)), DefaultSort(List.at(0)), current_(DefaultSort) {}

  const std::optional<std::string> PersistantKey;
  const std::vector<Key> List;
  const Key DefaultSort;

  Key CurrentSort() const { return current_; }
  // One that the list does not offer becomes the default.
  void SetCurrentSort(Key key) {
    if (std::ranges::find(List, key) == List.end()) key = DefaultSort;
    if (std::exchange(current_, key) != key && PersistantKey) SortCache::Set(*PersistantKey, EnumName(key));
  }
  void RestoreSort() { current_ = StoredSort(); }  // even one that the list does not offer
  Key StoredSort() const {
    return PersistantKey ? AppModel::ParseEnum(SortCache::Get(*PersistantKey), DefaultSort) : DefaultSort;
  }

 private:
  Key current_;
};

class CardSortInfo final : public ICardSortInfo {
 public:
  CardSortInfo(std::optional<std::string> key, std::vector<CardSort> list);

  const std::optional<std::string>& PersistantKey() const { return info_.PersistantKey; }
  CardSort DefaultCardSort() const { return info_.DefaultSort; }
  const std::vector<CardSort>& List() const override { return info_.List; }
  CardSort GetCardSort() const override { return info_.CurrentSort(); }
  void SetCardSort(CardSort key) override;
  void RestoreCardSort() override;

 private:
  SortInfo<CardSort> info_;
};

// One object for each list, for the whole run. Null for a state that the list does not have.
namespace CardSortInfoFactory {

using Info = std::shared_ptr<CardSortInfo>;

// The shops keep their choices themselves.
inline constexpr std::array SHOP{CardSort::RARITY, CardSort::ELEMENT, CardSort::PURCHASE_TO_TIME,
                                 CardSort::PURCHASE_FROM_TIME, CardSort::COIN_PRICE};
inline constexpr std::array TRADE_SHOP{CardSort::RARITY, CardSort::ELEMENT, CardSort::PURCHASE_TO_TIME,
                                       CardSort::PURCHASE_FROM_TIME};

Info Empty();  // of a list that cannot be sorted
Info GetDeckCardBox(CardBoxStateType type);
Info GetPowerUpCardBox(CardBoxStateType type);
Info GetPowerUpMaterialCardBox(CardBoxStateType type);
Info GetEvolutionCardBox(CardBoxStateType type);
Info GetEvolutionNeedItemCardBox();
Info GetPosessionCardBox(CardBoxStateType type);
Info GetSaleCardBox(CardBoxStateType type);
Info GetHelperCardBox(CardBoxStateType type);
Info GetFavoriteCardBox(CardBoxStateType type);
Info GetEventNotification();
Info GetReference();
Info GetRentalRequest();
Info GetRentalLend();
Info GetSkillBadge();
Info GetCardBankDepositCardBox(CardBoxStateType type);
Info GetCardBankWithdrawCardBox(CardBoxStateType type);
Info GetCustomBattleBan();
Info GetCardTrade();
Info GetCardBankSale();

}  // namespace CardSortInfoFactory

namespace EvoItemSortHelper {

inline constexpr std::array SORT_LIST{EvolutionItemSort::RARITY, EvolutionItemSort::TYPE, EvolutionItemSort::NEW};
inline constexpr std::string_view SORT_CACHE_KEY = "evoitem";

std::string_view GetSortTitle(EvolutionItemSort sort);  // in the menu
std::string_view GetSortLabel(EvolutionItemSort sort);  // on the button
EvolutionItemSort GetSortCache();
void SetSortCache(EvolutionItemSort sort);

}  // namespace EvoItemSortHelper

namespace TagSortInfo {

inline constexpr std::array SORT_LIST{TagSort::NONE, TagSort::GETTIME, TagSort::COUNT};
inline constexpr std::string_view SORT_CACHE_KEY = "tag";

std::string_view Name(TagSort sort);
TagSort GetSortCache();
void SetSortCache(TagSort sort);

}  // namespace TagSortInfo
}  // namespace game
