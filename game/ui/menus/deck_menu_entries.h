// What the menus of deck building and of the choice of a battle offer.
#pragma once

#include <array>
#include <optional>

#include "game/models/decks/deck_assist.h"
#include "game/ui/menus/table_filter.h"

namespace game {

class DeckStore;

NAMED_ENUM(DeckAssistType, UNKNOWN, MAX_COST, DECK_TYPE);
NAMED_ENUM(DeckMenuType, DECK, STOCK_DECK, DATABASE, DECK_GROUP);

namespace DeckAssistFactory {

inline constexpr std::array ASSIST_TYPE_LIST{DeckAssistType::MAX_COST, DeckAssistType::DECK_TYPE};
inline constexpr std::array TITLE_LIST{"最大コスト", "属性制限"};
inline constexpr std::array COST_LIST{200, 190, 180, 170, 160, 150, 140, 130, 120, 110, 100, 90, 80};
inline constexpr std::array DECK_TYPE_LIST{DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN,
                                           DeckType::DECK};

std::vector<int> GetRecommendCosts(DeckRecommendType type);                        // the highest first
std::optional<DeckAssistModel> CreateDefaultAssist(const CardDeckList& deckList);  // none for trial decks
DeckAssistModel CreateBattleRule(const CardDeckList& deckList, const DeckBattleArea& battle);

}  // namespace DeckAssistFactory

// A radio entry for each kind of deck.
namespace DeckGroupFactory {

MenuEntries CreateSelectMenuInfoList(DeckKind activeDeckKind, const DeckStore& deckStore);  // of those that it has
MenuEntries CreateSelectMenuInfoList(const DeckStore* deckStore, const std::vector<DeckKind>& deckKinds,
                                     DeckKind selectedDeckType);

}  // namespace DeckGroupFactory

namespace DeckMenuDefinition {
std::vector<Content::Name> Contents(DeckMenuType menuType);  // its commands
}

// --- By the tribe of the featured rewards

namespace FilterEntries {
std::vector<FilterEntry> RewardTribes();  // entry i stands for TribeFilter(i + 1)
}

// An item points to something that has MainRewardTribes.
template <class Item>
std::shared_ptr<AbstractFilterInfo<Item>> MainRewardTribeFilterInfo() {
  const auto features = [](const Item& item, std::size_t entry) {
    return std::ranges::count(item->MainRewardTribes, static_cast<TribeFilter>(entry + 1)) > 0;
  };
  return std::make_shared<TableFilterInfo<Item>>("目玉報酬", FilterEntries::Symbol("Icon_Main_Reward"),
                                                 FilterEntries::RewardTribes(),
                                                 TableFilterInfo<Item>::Matching(features));
}

namespace BattleFilterFactory {

template <class Item>
std::shared_ptr<FilterInfoList<Item>> CreateFilterList(const IFilterInfoList::State& checkedList = {}) {
  auto list = std::make_shared<FilterInfoList<Item>>();
  list->AddFilterInfo(MainRewardTribeFilterInfo<Item>());
  list->RestoreByCheckedList(checkedList);
  return list;
}

}  // namespace BattleFilterFactory

// The types of deck that a custom battle lets in. It narrows nothing: its owner reads what is checked.
class CustomBattleFilterInfoDeckType final : public IFilterInfo {
 public:
  explicit CustomBattleFilterInfoDeckType(std::vector<DeckType> types);
  std::vector<DeckType> CheckedDeckTypes() const;

  MenuIcon CreateTitleIcon() const override;
  MenuIcon CreateSecondIconAt(int index) const override;

 private:
  std::string GetSecondTitle(int index) const override;
  std::vector<DeckType> types_;
};

}  // namespace game
