// The base of the lists of cards that have tabs, and sections within a tab. A screen loads LinkageSWF::CARD_BOX and
// its cards when it appears, and then calls AddCardBoxView. The views go when it disappears; each tab's order, filters,
// search and position stay.
#pragma once

#include "game/ui/cards/card_box_view.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/menus/card_filters.h"

namespace game {

class SectionTableView;
class TabView;

class AbstractSectionCardListViewController : public AppViewController {
 public:
  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  using State = std::shared_ptr<CardBoxState>;
  using Clip = std::shared_ptr<MovieClip>;

  AbstractSectionCardListViewController(DisplayObjectContainer& container, game::Content::Name content,
                                        std::optional<std::string> title, int tabIndex = 0, ScreenLook look = {});

  // --- What a screen has to say

  virtual int NumOfTabs() const = 0;                                   // two get a strip
  virtual std::vector<MetaCards> GetAllCards(int tabIndex) const = 0;  // a list for each section
  virtual State CreateState(int tabIndex) const = 0;
  virtual std::shared_ptr<ICardSortInfo> CreateSortInfo(int tabIndex) const = 0;
  // The tab's state is in AllTabStates by then, with what it remembers as checked.
  virtual CardFilterList CreateFilterInfoList(int tabIndex) const = 0;
  virtual const game::DeckStore* DeckStore() const = 0;  // null: the cards get no marks

  // --- What it may say

  virtual int NumOfSections(int /*tabIndex*/) const { return 1; }
  virtual bool SortEnabled(int /*tabIndex*/, int /*section*/) const { return true; }  // else by rarity
  virtual bool FilterEnabled(int /*tabIndex*/, int /*section*/) const { return true; }
  virtual bool HeaderHidden(int /*tabIndex*/) const { return false; }
  virtual Rectangle GetCardBoxContentRect() const;
  virtual int NumOfCellsInSection(int tabIndex, int section) const;
  virtual float SectionTitleHeight(int /*tabIndex*/, int /*section*/) const { return 0; }
  virtual Clip SectionTitle(int /*tabIndex*/, int /*section*/) { return nullptr; }
  virtual bool DelegateSectionVisible(int /*section*/) const { return true; }
  virtual float PieceLoadDelaySeconds() const { return 0.5f; }
  virtual Clip CreateEmptyMessage();
  virtual std::shared_ptr<DisplayObject> CreateTableHeader() { return nullptr; }
  virtual float TableHeaderTopMargin() const { return 30; }
  virtual float TableHeaderBottomMargin() const { return 40; }
  virtual std::optional<std::string> GetTutorialCardUqId() const { return std::nullopt; }  // it comes first
  virtual MetaCards SortHook(int /*tabIndex*/, int /*section*/, CardSort /*sort*/, MetaCards list) const {
    return list;
  }

  virtual Clip TabAsset() const;
  virtual bool TabCountVisible() const { return true; }
  virtual int CurrentNormalCardCount() const;
  virtual int CurrentReinforceCardCount() const;
  virtual int MaxNormalCardCount() const;
  virtual int MaxReinforceCardCount() const;

  virtual void OnAppearCard(CardThumbnailSwf& /*thumbnail*/) {}
  virtual void OnSelectCard(CardThumbnailSwf& /*thumbnail*/) {}
  virtual void OnScroll(float value) { CurrentState().ScrollY = value; }
  virtual void UpdateThumbnail(CardThumbnailSwf& thumbnail);  // the marks on its left

  // --- What it calls

  void AddCardBoxView();  // again: anew
  void RemoveCardBoxView();
  void Refilter(bool scrollToTop);
  void Resort(bool scrollToTop) { Refilter(scrollToTop); }
  void UpdateVisibleThumbnails();
  void UpdateTabCounts();
  void RemoveCard(const std::string& cardUqId);  // from the lists that are shown; the table is not rebuilt
  void UpdateFooterMessage(std::optional<std::string_view> linkageName);

  int TabIndex() const { return tabIndex_; }
  CardSort CurrentCardSort() const;
  CardBoxState& CurrentState() const;
  const CardFilterList& CurrentFilter() const;
  const std::vector<State>& AllTabStates() const { return tabStates_; }  // none before the first AddCardBoxView
  MetaCard GetCardAt(IndexPath indexPath) const;                         // null where there is none
  const MetaCards& AllCards(int section = 0) const;                      // that are shown
  SectionTableView* TableView() const { return table_.get(); }           // these two: null while there is none
  CardBoxHeader* Header() const { return header_.get(); }

 private:
  void CreateStates();
  void AddHeader();
  void ChangeTab(int tabIndex);
  void AddTable(float scrollY);
  std::shared_ptr<CardThumbnailSwf> ShowCell(IndexPath indexPath);
  float TabHeight() const;
  void OpenSortMenu();
  void OpenFilterMenu();
  void OnChangeNameSearchText(const std::string& text);

  int tabIndex_;
  std::vector<State> tabStates_;
  std::vector<CardFilterList> tabFilters_;
  std::vector<MetaCards> displayCards_;
  ThumbnailFiller filler_;
  CardListMenus menus_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<CardBoxHeader> header_;
  std::shared_ptr<SectionTableView> table_;
  Clip footerMessage_;
  Subscription userUpdates_, alerts_;
};

}  // namespace game
