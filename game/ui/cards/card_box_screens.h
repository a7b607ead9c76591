// The bases of the screens that show one flat list of cards. A screen loads LinkageSWF::CARD_BOX and its data when it
// appears, and then adds the views; they go when it disappears, while order, filters, search and position stay.
//
//   Task<> Enter() override {
//     co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
//     co_await RefreshDeckStoreAsync();
//     AddTabView();
//     AddCardBoxView();
//   }
#pragma once

#include <map>

#include "game/ui/cards/card_box_view.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/menus/card_filters.h"

namespace game {

class TabView;

// What the lists of both families share.
namespace CardLists {

// The tabs of the two boxes, in the middle of the stage.
std::shared_ptr<TabView> AddTabs(DisplayObjectContainer& parent, std::shared_ptr<MovieClip> asset, int selected,
                                 float y, std::function<void(int index)> onSelect);
void MarkUses(CardThumbnailSwf& thumbnail, const DeckStore* store);  // as a helper, a leader, a favourite
void MoveToFront(MetaCards& cards, const std::optional<std::string>& uqId);

}  // namespace CardLists

// One list with one state. It is what the two bases below have in common.
class CardGridViewController : public AppViewController {
 public:
  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  using AppViewController::AppViewController;

  virtual void OnSelectCard(CardThumbnailSwf& /*thumbnail*/) {}
  virtual void DelegateAppearCard(int /*index*/, CardThumbnailSwf& /*thumbnail*/) {}
  virtual std::shared_ptr<MovieClip> DelegateSpecialEmptyMessage() { return nullptr; }
  virtual CardSort GetCurrentCardThumbnailLabelCardSort() const { return GetCurrentCardSort(); }

  CardBoxState& CurrentCardBoxState() const { return *state_; }
  CardSort GetCurrentCardSort() const { return state_->CardSortInfo->GetCardSort(); }
  const MetaCards& FilteredCards() const { return cards_; }  // as they are shown
  CardBoxView* BoxView() const { return boxView_.get(); }    // null while there is none
  void RemoveCardBoxView();

  // --- For the two bases

  virtual void FilterCardBox(bool scrollToTop) = 0;
  virtual void SortCardBox(CardSort key) = 0;
  virtual CardFilterList FiltersForMenu() = 0;
  void CreateBoxView(const Rectangle& contentRect, float pieceLoadMaxDelaySeconds, bool showsFlags);
  void ShowCards(bool isFiltered, bool scrollToTop);

  std::shared_ptr<CardBoxState> state_;
  MetaCards cards_;

 private:
  void OpenFilterMenu();
  void OnChangeNameSearchText(const std::string& text);

  std::shared_ptr<CardBoxView> boxView_;
  CardListMenus menus_;
  Subscription alerts_;
};

// The player's own cards, with a tab for each of his two boxes.
class AbstractCardBoxViewController : public CardGridViewController {
 public:
  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  struct Setup {
    DeckKind targetDeckKind = DeckKind::NORMAL;
    std::shared_ptr<game::DeckStore> deckStore{};
    bool CardBoxTabViewRequired = true, CardBoxHeaderRequired = true;
  };
  AbstractCardBoxViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                                const Setup& setup);

  // --- What a screen decides

  virtual std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const = 0;
  virtual MetaCards GetCardBoxAllCardList() const;                                         // the store's
  virtual std::optional<std::string> GetTutorialCardUqId() const { return std::nullopt; }  // it comes first
  virtual std::vector<CardBoxStateType> GetDisplayableCardBoxStateTypeList() const;        // by tab
  virtual CardBoxStateType GetFirstCardBoxStateType() const;
  virtual CardBoxState CreateCardBoxState(CardBoxStateType type) const;
  virtual CardFilterList CreateCurrentFilterInfoList() const;  // may give null
  virtual float GetPieceLoadMaxDelaySeconds() const { return 0; }
  virtual float GetContentTopMargin() const;
  virtual float GetContentBottomMargin() const;
  virtual float GetCardBoxTopMargin() const;
  virtual float GetCardBoxBottomMargin() const { return GetContentBottomMargin(); }
  virtual void UpdateCardBoxTab();
  virtual void UpdateVisibleThumbnails();
  virtual void UpdateThumbnail(CardThumbnailSwf& thumbnail);

  // --- What it calls

  Task<> RefreshDeckStoreAsync();
  Task<> Prepare(std::vector<LinkageSWF::Entry> artwork);  // that, after the artwork has been loaded
  void AddTabView();                                       // before the next one
  void AddCardBoxView();
  void RemoveTabView();
  void UpdateTab(int currentNormal, int maxNormal, int currentReinforce, int maxReinforce);
  void FilterCardBox(bool scrollToTop) override;
  void ResortCardBox();  // it stays where it is
  // From the list that is shown; the caller reloads the thumbnails.
  void RemoveCard(const MetaCardModel& card);
  void RemoveCard(const std::string& cardId);
  MetaCard GetCardAt(const std::string& cardId) const;
  // A bar of the sheet's width, with the height that it has there.
  void AddToBottomCenter(const std::shared_ptr<DisplayObject>& view, float psdHeight, float bottomOffset);

  CardBoxStateType CurrentCardBoxStateType() const { return stateType_; }
  DeckKind TargetDeckKind() const;
  CardDeckList TargetDeckList() const;
  static float GetResizedScale();
  static float GetCardBoxTabViewHeight();
  Rectangle GetCardBoxContentRect() const;

  std::shared_ptr<game::DeckStore> deckStore_;  // may be null until the first refresh

 private:
  void SelectState(CardBoxStateType type);
  void SortCardBox(CardSort key) override;
  CardFilterList FiltersForMenu() override { return CreateCurrentFilterInfoList(); }

  DeckKind targetDeckKind_;
  bool hasTabs_, hasHeader_;
  std::map<CardBoxStateType, std::shared_ptr<CardBoxState>> states_;
  CardBoxStateType stateType_ = CardBoxStateType::UNKNOWN;
  std::shared_ptr<TabView> tabs_;
  Subscription userUpdates_;
};

// Cards that come from elsewhere, without tabs.
class AbstractCardListViewController : public CardGridViewController {
 public:
  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;

 protected:
  AbstractCardListViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                                 std::shared_ptr<ICardSortInfo> sortInfo, CardFilterList filters);

  virtual MetaCards GetAllCardList() const = 0;
  virtual float GetPieceLoadMaxDelaySeconds() const { return 1; }
  virtual Rectangle GetCardBoxContentRect() const;
  virtual MetaCards SortHook(CardSort /*sort*/, MetaCards list) const { return list; }
  virtual FirstSort CustomSort(CardSort /*sort*/) const { return nullptr; }  // which the key then refines

  void AddCardBoxView();
  void ReloadCardBoxView() { FilterCardBox(true); }
  void Resort(bool scrollToTop);
  MetaCard GetCardAt(int index) const;  // null outside the list

 private:
  void FilterCardBox(bool scrollToTop) override;
  void SortCardBox(CardSort key) override;
  CardFilterList FiltersForMenu() override { return filters_; }

  CardFilterList filters_;
};

}  // namespace game
