// The player's decks, one on each page, with a row of pages for each kind. The royal battle's pages are its groups; a
// tap on one of their decks pushes a second list, whose pages are the decks of that group.
//
// deck_list.cpp shows them, and deck_list_actions.cpp is what the player can do with them.
#pragma once

#include <map>

#include "game/definitions/decks/deck_definition.h"
#include "game/screens/decks/makers.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/menus/page_view_controller.h"

namespace game {

class DeckGroupsView;
class DeckViewEdit;

class DeckListViewController : public PageViewController {
 public:
  DeckListViewController(DisplayObjectContainer& container, DeckKind kind);

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;
  bool BackableByAndroidBackButton() const override;

 protected:
  using BattleArea = std::shared_ptr<const AbstractBattleAreaModel>;

  // --- What the list of an event changes

  virtual BattleArea TargetBattleArea() const { return nullptr; }
  virtual PvPReadyType TargetPvPReadyType() const { return PvPReadyType::UNKNOWN; }
  virtual float GetChildContentBottomMargin() const;
  virtual Rectangle DeckViewRect() const;
  virtual std::vector<LinkageSWF::Entry> Artwork() const { return {LinkageSWF::DECK}; }
  virtual std::shared_ptr<DeckListViewController> CreateRoyalBattleDeckList() const;
  virtual void CompleteAppear();  // the store is there
  virtual void FailAppear() {}    // it is not, and the player has read why

  void AddChildren() override;
  void ShowDeckRuleAlert();

  DeckKind TargetDeckKind() const { return kind_; }
  CardDeckList TargetDeckList() const;  // null without a store, or when that has no such kind
  bool IsRoyalDeckGroupPreviewMode() const { return !showsDecksOfGroup_; }

 private:
  // --- Showing

  Task<> Enter() override;
  Task<> RefreshDeckStore();
  void ShowKindItem();
  void RemoveChildren() override;
  void AddDeckView();
  int FirstPage();
  int GetTotalHorizontalPages() const override;
  int GetTotalVerticalPages() const override;
  Rectangle GetDraggableRect() const override { return DeckViewRect(); }
  std::shared_ptr<AbstractPageControl> CreatePageControl(int total, PageControlSwf::Style style) const override;
  void UpdateHorizontalPage() override;
  void UpdateVerticalPage() override;
  void ChangeDeckKind(DeckKind kind);
  void ChangeDeck();
  void ShowDeck(const CardDeck& stored);
  void AddRoyalBattleDeckGroups();
  void ShowDeckKindLabel();
  void PresentDeckSelectMenu();
  void ShowRulePage();
  void PresentDeckKindMenu();
  Task<> ShowTutorial();
  Task<> ShowTutorialPage(int page);

  bool IsGroupMode() const { return !showsDecksOfGroup_ && DeckDefinition::HasGroup(kind_); }
  CardDeck TargetCardDeck() const;
  DeckScreenContext ChildContext() const { return {store_, TargetBattleArea(), GetChildContentBottomMargin()}; }

  // --- Actions

  void Act(Task<> action);
  Task<> ShowOutcome(Task<> action);
  void FollowDecks();
  void SelectCard(const MetaCardModel& shown, bool isLongTouch);
  void PushCardBoxMultiple();
  void PushChangeLeader();
  void PushRecommendSetting();
  void PushRoyalBattleDeckList(int deckNo);
  void PresentDeckMenu();
  void SelectMenuCommand(game::Content::Name command);
  Task<> Clear();
  Task<> Rename();
  Task<> SaveToStock();
  void PresentStock();
  Task<> LoadFromStock(std::optional<StockDeckLoadRequest> request);
  Task<> CreateDeckRecipe();
  Task<> LoadTypedDeckRecipe();
  Task<> PreviewDeckRecipe(std::string code, std::optional<std::string> stockName);

  // For the page control.
  const std::function<void()> showDeckSelectMenu_ = [this] { PresentDeckSelectMenu(); };
  const std::function<void()> showRulePage_ = [this] { ShowRulePage(); };

  DeckKind kind_;
  const DeckKind firstKind_;  // it decides on the season's rule, so every load asks with it
  bool showsDecksOfGroup_ = false, isInitialDisplay_ = true;
  std::map<DeckKind, int> pageHistory_;
  std::shared_ptr<DeckStore> store_;
  std::shared_ptr<DeckViewEdit> deckView_;
  std::shared_ptr<DeckGroupsView> groupsView_;
};

}  // namespace game
