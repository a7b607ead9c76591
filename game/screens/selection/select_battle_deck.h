// The last screen before a battle against the computer: the player's decks, one a page, as the battle's rule sees them.
#pragma once

#include <functional>
#include <memory>

#include "game/models/decks/deck_store.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/selection/battle_area.h"
#include "game/ui/menus/page_view_controller.h"

namespace game {

class DeckViewSelect;

class SelectBattleDeckViewController : public PageViewController {
 public:
  SelectBattleDeckViewController(DisplayObjectContainer& container, DeckKind deckKind, BattleAreaPtr area);

  // Gets the deck of the player's list. It runs on this screen, which tells of its failure and stays.
  std::function<Task<>(CardDeck deck)> SelectDeckCallback;

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override;

 private:
  Task<> Enter();
  void AddChildren() override;
  void RemoveChildren() override;
  void AddDeckView();
  int GetTotalHorizontalPages() const override { return decks_ ? decks_->DeckCount() : 0; }
  std::shared_ptr<AbstractPageControl> CreatePageControl(int total, PageControlSwf::Style style) const override;
  void UpdateHorizontalPage() override;

  CardDeck GetCurrentDeck() const { return decks_->DeckAtIndex(CurrentHorizontalPage - 1); }
  void ShowRule() const;
  void EditDeck();
  void Recommend() const;

  DeckKind deckKind_;
  BattleAreaPtr area_;
  DeckUsableSpecification specification_;
  std::shared_ptr<DeckStore> store_;
  CardDeckList decks_;
  std::shared_ptr<DeckViewSelect> deckView_;
};

}  // namespace game
