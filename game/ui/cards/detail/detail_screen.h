// What all card details do: show a card, enlarge it, protect it, play its voice, and lead on to the cards of its line
// and of its skills. Screens open them through game/ui/cards/card_detail.h.
//
// All details share one view, so one that opens another disappears until that one is closed.
#pragma once

#include <optional>

#include "game/models/cards/card_bank.h"
#include "game/ui/cards/detail/character_voices.h"
#include "game/ui/cards/detail/detail_view.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

class CardDetailZoomView;
class LoadMaterialOperation;

class CardDetailViewController : public AppViewController {
 public:
  using CloseCallback = std::function<void(CardDetailViewController&)>;  // called once; it destroys the detail

  // The shared view. It is built once for a main scene, and anew for each detail without one.
  static void Create();
  static void ClearCache();

  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;

  // Before Appear.
  void DisableEvolutionBranchButton() { offers_.evolutionBranch = false; }
  void DisablePosessionCardsButton() { offers_.posessionCards = false; }

  // The copy of the card with which it was opened, whichever is shown.
  const MetaCard& FirstCard() const { return cards_.front(); }
  game::Content::Name WantsNavigateContentWhenClosed() const { return wantedContent_; }

 protected:
  using MenuType = CardDetailViewMenu::MenuType;
  using MenuEntries = CardDetailViewMenu::Entries;

  CardDetailViewController(DisplayObjectContainer& container, CardDetailType detailType, const MetaCardModel& card,
                           std::optional<CardSpecialInfo> specialInfo, CloseCallback closeCallback,
                           unsigned skillUnInvokableFlag = 0);
  static MetaCard ReferenceCard(const std::string& cardId, bool isMax);

  // --- What a variant decides. Its menu is only ever offered for the first card.

  virtual bool Protectable() const { return false; }
  virtual bool MenuEnabled() const { return false; }
  virtual MenuType GetMenuType() const { return MenuType::POWERUP_EVOL_SALE; }
  virtual MenuEntries GetMenuEntries() { return {}; }  // but for that of the notification
  virtual void OnCardDetailShowDidStart(CardDetailViewFooter& /*footer*/) {}
  virtual void OnCardDetailShowCompleted(CardDetailViewFooter& /*footer*/) {}

  // --- What it calls

  const CardSpecialInfo& SpecialInfo() const { return specialInfo_; }
  bool IsGenerativedCardDisplay() const { return cards_.size() > 1; }
  void CloseFor(game::Content::Name wantedContent);  // at once, whatever is open on it
  void Close() { CloseFor({}); }

 private:
  struct Offers {
    bool evolutionBranch = true, posessionCards = true, deckLimit = true;
  };
  using Reopen = void (CardDetailViewController::*)();

  const MetaCard& DisplayCard() const { return cards_.back(); }
  CardDetailViewFooter& Footer() const { return view_->Footer(); }

  Task<> Enter(bool animated);
  Task<> Load();
  void ShowDetail(bool animated);
  std::shared_ptr<const CardDetailContent> CreateContent() const;
  CardDetailViewHeader::SideButtons HeaderButtons();
  CardDetailViewFooter::Callbacks FooterCallbacks();
  void OnShown();
  void CheckCard();
  void ShowOtherLevel(MetaCard generatedCard);

  void ListenToBackKey();
  void StepBack();
  void ReleaseView();

  MenuEntries AllMenuEntries();
  void OnEventNotificationSelected();
  Task<> SwitchCardProtect();
  Task<> ShowZoomView();

  void PresentEvolutionBranch();
  void ShowPosessionCardPanel();
  void ShowDeckLimitCountView();
  void ShowCardDetail(const std::string& cardId, const Offers& offers, Reopen reopen);
  void Cover(ScreenPtr screen);
  void Uncover(bool animated, Reopen reopen);

  Task<> LoadVoice();
  Task<> SelectVoiceActorButton();
  Task<> PlayVoice(int index);

  CardDetailType detailType_;
  MetaCards cards_;  // the first, and each that a skill of the one before has brought
  CardSpecialInfo specialInfo_;
  unsigned skillUnInvokableFlag_;
  CloseCallback closeCallback_;
  game::Content::Name wantedContent_{};
  Offers offers_;

  std::shared_ptr<CardDetailView> view_;  // while this one shows it
  MetaCards evolutionLine_;
  std::shared_ptr<LoadMaterialOperation> land_;
  Handle<CardDetailZoomView> zoom_;
  ScreenPtr cover_;  // the detail or the list of the line that has taken its place
  Reopen reopen_ = nullptr;
  Subscription backKey_;
  CharacterVoicePlayUseCase voices_;
};

// A card of the catalogue, at its highest level.
class ReferenceCardDetailViewController : public CardDetailViewController {
 public:
  ReferenceCardDetailViewController(DisplayObjectContainer& container, const std::string& cardId,
                                    std::optional<CardSpecialInfo> specialInfo, CloseCallback closeCallback)
      : CardDetailViewController(container, CardDetailType::REFERENCE, *ReferenceCard(cardId, true),
                                 std::move(specialInfo), std::move(closeCallback)) {}
};

}  // namespace game
