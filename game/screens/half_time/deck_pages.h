// The player's decks, one a page, between the rows that tell which of them and of the opponent's have played.
#pragma once

#include "game/screens/half_time/deck_choice_views.h"
#include "game/ui/menus/page_view_controller.h"

namespace game {

class DeckView;

class RoyalBattleGameSelectDeckViewController final : public PageViewController {
 public:
  RoyalBattleGameSelectDeckViewController(DisplayObjectContainer& container, std::shared_ptr<SeriesDecks> decks,
                                          const Rectangle& area);

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;  // what is shown is selected then, if it may play
  void Disable();                          // likewise, for good

 private:
  int GetTotalHorizontalPages() const override { return decks_->List().DeckCount(); }
  bool SendPageViewToBackFlag() const override { return false; }
  Rectangle GetDraggableRect() const override { return deckArea_; }
  void RemoveChildren() override;
  void UpdateHorizontalPage() override;
  void ShowCard(const MetaCard& card) const;
  CardDeck Shown() const { return decks_->List().DeckAtIndex(CurrentHorizontalPage - 1); }

  const std::shared_ptr<SeriesDecks> decks_;
  const Rectangle area_;
  Rectangle deckArea_;
  std::shared_ptr<DeckView> deck_;
  std::shared_ptr<RoyalBattleSelectOwnDeckView> own_;
  std::shared_ptr<RoyalBattleSelectOpponentDeckTypeView> opponents_;
};

}  // namespace game
