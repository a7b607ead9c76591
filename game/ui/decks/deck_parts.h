// The small views on and around a deck's plate. Their artwork is LinkageSWF::DECK.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/models/cards/card_sort.h"
#include "game/models/decks/deck_store.h"
#include "game/ui/widgets/buttons/page_control.h"
#include "game/ui/widgets/motion/loops.h"

namespace game {

class BitmapFontDisplay;
class NewIcon;

using DeckAction = std::function<void()>;

std::shared_ptr<MovieClip> CreateDeckClip(std::string_view symbol, const LinkageSWF::Entry& artwork = LinkageSWF::DECK);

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
  explicit IncompleteDeckReasonView(DeckAction showRule, std::string_view symbol = "IncompleteDeckReasonView");
  void ShowIncompleteReasons(bool displayFooter, bool hasDeckRegulation, const std::vector<std::string>& reasons);
  void ShowMessage(const std::string& message);

 private:
  std::shared_ptr<MovieClip> base_, container_;
  std::shared_ptr<DisplayObjectContainer> reasons_;
  std::shared_ptr<TextField> message_;
};

// What is wrong with a deck, one label after another. They stand left of its origin.
class DeckIncompleteReasonsRotationView : public RotationLabelView {
 public:
  DeckIncompleteReasonsRotationView() : RotationLabelView(1, 10) {}
  void Update(const std::vector<std::string>& symbols, Action onChange = nullptr);
};

// When the rule was last changed. It is grey without an action.
class DeckRuleInfoView : public AppDisplayObjectContainer {
 public:
  DeckRuleInfoView(const std::string& ruleDate, DeckAction showRule);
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
  std::shared_ptr<PageControlSwf> dots_;
};

// Leads from the player's own decks to those that are lent or seasonal, and back.
class SwitchDeckKindButton : public AppDisplayObjectContainer {
 public:
  SwitchDeckKindButton(DeckKind displayDeckKind, DeckAction selected);

  const DeckKind DisplayDeckKind;   // to which it leads
  void ShowNewIcon();               // never beside the balloon
  void ShowRestBalloon(int count);  // how often those decks may still be used today; 0 disables it

 private:
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<NewIcon> newIcon_;
  std::shared_ptr<MovieClip> balloon_;
};

// Offers a recommended deck. While there is none to be had it stays tappable: the screen then says why.
class DeckRecommendButton : public IDestroyable {
 public:
  DeckRecommendButton(std::shared_ptr<MovieClip> clip, AIDeckStatus status, DeckAction selected);

  bool IsStatusOK() const { return status_ == AIDeckStatus::OK; }
  void Enabled(bool isEnabled);
  MovieClip& Clip() const { return *clip_; }
  void Destroy() override;

 private:
  AIDeckStatus status_;
  std::shared_ptr<MovieClip> clip_;
  std::shared_ptr<UIButtonSwf> button_;
};

// A button whose clip has a frame for each of its states.
std::shared_ptr<UIButtonSwf> FramedDeckButton(MovieClip& clip, DeckAction selected);

// Below a deck that may be chosen for a battle against the computer.
class SelectPvEDeckFooterView : public AppDisplayObjectContainer {
 public:
  struct Setup {
    AIDeckStatus aiDeckStatus;
    bool useBeginner, beginnerDeckCreated;  // it offers a recommended deck; one has just been made
    std::string selectSound;                // empty: the usual one
    DeckAction selectDeck, editDeck, beginner;
    bool visibleEditButton = true, visibleSelectButton = true;
  };

  explicit SelectPvEDeckFooterView(const Setup& setup);
  void Update(bool editable, bool selectable);

 private:
  void PopUp(const std::shared_ptr<MovieClip>& balloon);

  std::shared_ptr<UIButtonSwf> editButton_, selectButton_;
};

}  // namespace game
