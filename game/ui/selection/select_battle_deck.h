// The last screen before a battle: the player's decks, one a page, as the battle's rule sees them.
#pragma once

#include <functional>
#include <memory>

#include "game/models/decks/deck_store.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/selection/battle_area.h"
#include "game/ui/menus/page_view_controller.h"

namespace game {

class DeckView;

class SelectBattleDeckViewController : public PageViewController {
 public:
  // Before a battle against the computer.
  SelectBattleDeckViewController(DisplayObjectContainer& container, DeckKind deckKind, BattleAreaPtr area,
                                 std::shared_ptr<const BattleStageModel> stage);
  // Inside the screens before an online battle: it has no button that picks a deck. The area and the trial decks may
  // be null.
  SelectBattleDeckViewController(DisplayObjectContainer& container, PvPReadyType readyType, bool isEditable,
                                 bool isTrialDeckUsable, CardDeckList myDecks, CardDeckList trialDecks,
                                 BattleAreaPtr area);

  bool IsSaveDeckNoOnSwipe = true;       // the deck that is shown becomes the one last used
  bool IsIncompleteDeckEditable = true;  // a deck that cannot be used tells him to edit it
  Rectangle ContentDisplayRect;          // into which the deck is fitted

  // Gets the deck of the player's list. It runs on this screen, which tells of its failure and stays.
  std::function<Task<>(CardDeck deck)> SelectDeckCallback;
  std::function<void(const CardDeckList& decks, bool isUsable, int deckNo)> SwipeDeckCallback;  // with each deck shown
  // After the editor, with where that wants to lead. Without it the screen reads the decks again by itself.
  std::function<void(game::Content::Name toContent)> DeckEditedCallback;

  const CardDeckList& GetCurrentDeckList() const { return decks_; }  // null until it has appeared
  CardDeck GetCurrentDeck() const { return decks_->DeckAtIndex(CurrentHorizontalPage - 1); }
  int GetDisplayDeckNo() const { return GetCurrentDeck()->No; }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Destroy() override;

 private:
  Task<> Enter() override;
  void ShowDeckList(DeckKind kind);
  void AddChildren() override;
  void RemoveChildren() override;
  std::shared_ptr<DeckView> CreateDeckView();
  bool HasTrialDecks() const { return trialDecks_ && trialDecks_->DeckCount() > 0; }
  void AddDeckKindButton();
  int GetTotalHorizontalPages() const override { return decks_ ? decks_->DeckCount() : 0; }
  std::shared_ptr<AbstractPageControl> CreatePageControl(int total, PageControlSwf::Style style) const override;
  void UpdateHorizontalPage() override;

  void ShowRule() const;
  void ShowDeckMenu();
  void ShowCardDetail(const MetaCard& card);
  void EditDeck();
  Task<> Recommend();

  DeckKind deckKind_;
  PvPReadyType readyType_ = PvPReadyType::UNKNOWN;
  bool isSelectable_ = true, isEditable_ = true, isTrialDeckUsable_ = false;
  BattleAreaPtr area_;
  std::shared_ptr<const BattleStageModel> stage_;
  DeckUsableSpecification specification_;
  std::shared_ptr<DeckStore> store_;
  CardDeckList myDecks_, trialDecks_, decks_;  // the last is one of the two
  CardDeck shownDeck_;                         // the copy that follows the battle's rule
  std::shared_ptr<DeckView> deckView_;
  std::shared_ptr<AppDisplayObjectContainer> deckKindButton_;
  const std::function<void()> showDeckMenu_ = [this] { ShowDeckMenu(); };
  Subscription noInvitations_;
};

}  // namespace game
