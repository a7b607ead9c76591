// The base of the two pickers: the card box, a copy of a deck, and the assist that judges which cards may enter it.
// The stored deck changes only when the server has accepted the copy.
#pragma once

#include "game/models/decks/deck_assist.h"
#include "game/screens/decks/makers.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/decks/deck_status_views.h"

namespace game {

struct PosessionCardDetailCloseParams;

class AbstractDeckAssistableViewController : public AbstractSectionCardListViewController {
 public:
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  AbstractDeckAssistableViewController(DisplayObjectContainer& container, game::Content::Name content,
                                       std::string title, DeckScreenContext context, const CardDeckModel& deck,
                                       KeptCardsPicked picked);

  // --- What a picker has to say

  virtual bool RenewDeck();  // from the card box of today; false closes the picker
  virtual std::shared_ptr<DeckStatusBar> CreateStatusBar() = 0;
  virtual void UpdateStatusBar() = 0;
  virtual MetaCard EditingCard() const { return nullptr; }  // that a picked card replaces
  virtual bool IsChecked(const MetaCardModel& card) const = 0;
  virtual CardDisableReason ValidateCardSelectable(const MetaCardModel& card) const;
  virtual int GetMaxSelectableCount() const { return CardDeckModel::CAPACITY; }
  virtual void Check(const MetaCard& card) = 0;
  virtual void Uncheck(const MetaCardModel& card) = 0;
  virtual void OnCardSold(const MetaCardModel& card) = 0;
  virtual void CompleteDeck() = 0;  // unless the cards are picked for a recommendation
  virtual const DeckKindInfoColosseum* LendingColosseum() const;

  // --- What it calls

  bool IsForRecommendation() const { return picked_ != nullptr; }
  MetaCard LatestCardByUqId(const std::string& uqId) const;  // owned or lent, and not adjusted; else null
  DeckTotals Totals() const { return DeckTotals::Of(*deck_, assist_.AssistCost); }
  void ShowChange();  // of the deck
  void Complete();

  bool ValidateDeckRegisterable() const;  // tells why not
  CardDeck CreateBattleRuleDeck() const;
  Task<> RegisterDeckWithConfirm();
  Task<> RegisterEditDeck();
  Task<> SendAndLeave(Task<> request);

  const DeckScreenContext context_;
  const CardDeck deck_;

 private:
  Task<> Enter() override;
  void RemoveViews();

  // --- The card box

  static CardBoxStateType TypeOfTab(int tabIndex);
  int NumOfTabs() const override { return 2; }
  std::vector<MetaCards> GetAllCards(int tabIndex) const override;
  State CreateState(int tabIndex) const override;
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int tabIndex) const override;
  CardFilterList CreateFilterInfoList(int tabIndex) const override;
  const game::DeckStore* DeckStore() const override { return context_.store.get(); }
  int NumOfSections(int tabIndex) const override;
  bool SortEnabled(int tabIndex, int section) const override;
  bool FilterEnabled(int tabIndex, int section) const override { return SortEnabled(tabIndex, section); }
  float SectionTitleHeight(int tabIndex, int section) const override;
  Clip SectionTitle(int tabIndex, int section) override;
  Rectangle GetCardBoxContentRect() const override;
  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }
  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override;
  void OnSelectCard(CardThumbnailSwf& thumbnail) override;
  void ShowDisableReasonAlert(CardDisableReason reason, const MetaCardModel& card) const;
  void PresentCardDetail(const MetaCard& card);
  bool IsCostFilterChecked() const;

  // --- The assist

  bool BattleRuleDeckAssistRequired() const;
  void AddDeckAssistButtonIfRequired();
  void PresentDeckAssistMenu();
  void ChooseAssist(int cost, DeckType type);
  CardDeckList TargetDeckList() const { return context_.store->GetDeckListModel(deck_->Kind()); }

  KeptCardsPicked picked_;
  DeckAssistModel assist_;
  int assistCost_ = 0;  // these two: as chosen in the menu
  DeckType assistType_ = DeckType::UNKNOWN;
  DeckMenus::Menu assistMenu_;
  std::shared_ptr<DeckStatusBar> statusBar_;
};

}  // namespace game
