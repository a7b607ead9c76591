// The small views on and around a deck's plate. Their artwork is LinkageSWF::DECK.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/models/cards/card_sort.h"
#include "game/models/decks/deck_store.h"
#include "game/ui/widgets/buttons/page_control.h"

namespace game {

class BitmapFontDisplay;

using DeckAction = std::function<void()>;

std::shared_ptr<MovieClip> CreateDeckClip(std::string_view symbol);

// "180/200", left of its origin; a cost above the maximum is red.
class CostLabel : public AppDisplayObjectContainer {
 public:
  explicit CostLabel(float size);
  void Update(int currentCost, int maxCost, bool isMaxHidden);

 private:
  std::shared_ptr<BitmapFontDisplay> cost_, overCost_;
};

// Tells for a moment in which order the cards now stand.
class DeckSortLabelPlate : public AppDisplayObjectContainer {
 public:
  explicit DeckSortLabelPlate(std::shared_ptr<MovieClip> asset);
  void Update(CardSort key);
};

// Tells for a moment which kind of deck is shown, and for which battle.
class DeckKindLabelPlate : public AppDisplayObjectContainer {
 public:
  DeckKindLabelPlate();
  void Update(DeckKind kind, const std::string& description);

 private:
  std::shared_ptr<MovieClip> plate_, description_;
};

// Covers the cards of a deck that cannot be used, and says why.
class IncompleteDeckReasonView : public AppDisplayObjectContainer {
 public:
  explicit IncompleteDeckReasonView(DeckAction showRule);
  void ShowIncompleteReasons(bool displayFooter, bool hasDeckRegulation, const std::vector<std::string>& reasons);
  void ShowMessage(const std::string& message);

 private:
  std::shared_ptr<MovieClip> base_, container_;
  std::shared_ptr<DisplayObjectContainer> reasons_;
  std::shared_ptr<TextField> message_;
};

// The dots of the decks, a button for their list, and the date of their rule if it has one.
class DeckPageControl : public AbstractPageControl {
 public:
  DeckPageControl(int total, PageControlSwf::Style style, const std::string& ruleDate, DeckAction showList,
                  DeckAction showRule);

  int SelectedIndex() const override { return dots_->SelectedIndex(); }
  void SetSelectedIndex(int index) override { dots_->SetSelectedIndex(index); }
  float BaseHeight() const override { return 58 * scaleX; }

 private:
  void AddRuleInfo(const std::string& ruleDate, DeckAction showRule);

  std::shared_ptr<PageControlSwf> dots_;
};

// Below a deck that may be chosen for a battle against the computer.
class SelectPvEDeckFooterView : public AppDisplayObjectContainer {
 public:
  struct Setup {
    AIDeckStatus aiDeckStatus;
    bool useBeginner, beginnerDeckCreated;  // it offers a recommended deck; one has just been made
    std::string selectSound;                // empty: the usual one
    DeckAction selectDeck, editDeck, beginner;
  };

  explicit SelectPvEDeckFooterView(const Setup& setup);
  void Update(bool editable, bool selectable);

 private:
  std::shared_ptr<UIButtonSwf> AddButton(std::string_view clip, DeckAction action);
  void AddRecommendButton(const Setup& setup);
  void PopUp(const std::shared_ptr<MovieClip>& balloon);

  std::shared_ptr<UIButtonSwf> editButton_, selectButton_;
};

}  // namespace game
