// The list in which the player picks the cards for one requirement of an evolution.
#include "engine/run/container.h"
#include "game/definitions/app/screens/growth.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/growth/evolution.h"
#include "game/screens/growth/evolution_view.h"
#include "game/screens/growth/material_list.h"
#include "game/screens/growth/refusals.h"
#include "game/services/app/application.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/menus/sort_info.h"

namespace game {
namespace {

// Compares unique ids and not pointers, since one card may be present as several objects.
bool Holds(const MetaCards& cards, const MetaCardModel& card) {
  return std::ranges::count(cards, card.UqId, &ICard::UqId) > 0;
}

// Works on a copy of the requirement's picks. Only Complete writes them back, so leaving the
// screen any other way keeps the earlier picks. Cards picked for the other requirements are
// gathered once at the start and kept out of the list.
class EvolutionNeedCardBoxViewController : public MaterialListViewController {
 public:
  EvolutionNeedCardBoxViewController(DisplayObjectContainer& container, std::shared_ptr<EvolutionCardUseCase> useCase,
                                     int evolutionCardIndex, std::shared_ptr<EvolutionNeedItemModel> needItem)
      : MaterialListViewController(container, Content::CARD_BOX_EVOLUTION_NEED_CARD, "素材駒 選択", 0,
                                   LinkageSWF::CARD_EVOLVE),
        useCase_(std::move(useCase)),
        target_(useCase_->EvolutionCardAt(evolutionCardIndex)),
        needItem_(std::move(needItem)),
        selected_(needItem_->SelectedCards) {
    // Requirements are told apart by pointer, because two of them may ask for the same thing.
    for (const auto& other : target_.GetNeedItems(false))
      if (other != needItem_)
        elsewhere_.insert(elsewhere_.end(), other->SelectedCards.begin(), other->SelectedCards.end());
  }

 private:
  Bar CreateBar() override {
    // The bar's second action clears the picks on show; the requirement itself stays as it was
    // until the first is pressed.
    status_ = std::make_shared<EvolutionNeedItemStatusView>([this] { Complete(); }, [this] { Select({}); });
    return {status_, EvolutionNeedItemStatusView::PSD_HEIGHT};
  }

  // --- The list: the player's own cards, and those of his bank. A card serves one requirement alone.

  int NumOfTabs() const override { return 1; }
  // The order here is fixed by GetAllCards: own cards first, then the bank's, and SectionTitle
  // names them accordingly.
  int NumOfSections(int) const override { return 2; }
  bool HeaderHidden(int) const override { return true; }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override {
    return CardSortInfoFactory::GetEvolutionNeedItemCardBox();
  }
  CardFilterList CreateFilterInfoList(int) const override { return nullptr; }
  State CreateState(int) const override {
    return std::make_shared<CardBoxState>(EvolutionNeedItemCardBoxState(useCase_->TargetCard(), needItem_));
  }

  std::vector<MetaCards> GetAllCards(int) const override {
    // Bank cards that do not fit are left out from the start. Own cards are handed on unchecked,
    // and ValidateSelectable gives those that do not fit a reason instead.
    const auto isValid = [this](const MetaCardModel& card) { return needItem_->ValidateMaterialCard(card); };
    auto& converter = *Application::Services().Resolve<CardBankCardConverter>();
    std::vector<MetaCards> sections{store_->GetAllPosessionCards(),
                                    converter.ToMetaCards(UserManager::Instance().CardBank.Cards(), isValid)};
    // Applies to both sections, so a card picked for another requirement cannot be picked twice.
    for (MetaCards& cards : sections)
      std::erase_if(cards, [this](const MetaCard& card) { return Holds(elsewhere_, *card); });
    return sections;
  }

  float SectionTitleHeight(int, int) const override { return 150; }
  Clip SectionTitle(int, int section) override {
    return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX,
                                       section == BANK_SECTION ? "SectionTitleCardBank" : "SectionTitlePosessionCard");
  }
  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    if (thumbnail.InvalidCard()) return;
    AbstractSectionCardListViewController::UpdateThumbnail(thumbnail);
    thumbnail.SetDisableReason(ValidateSelectable(thumbnail.Card));
    thumbnail.SetChecked(Holds(selected_, *thumbnail.Card));
    // No level is shown for cards from the bank.
    thumbnail.LevelHidden(thumbnail.Card->HasCardBankUqId());
  }

  // --- Picking

  CardDisableReason ValidateSelectable(const MetaCard& card) const {
    using enum CardDisableReason;
    // These rules concern the box alone. A bank card was already matched against the requirement
    // when the list was made, so only the number of picks limits it.
    if (!card->HasCardBankUqId()) {
      if (card->UqId == useCase_->TargetCard()->UqId) return EVOLUTION_TARGET;
      if (!needItem_->ValidateMaterialCard(*card)) return MISMATCH_ITEM;
      if (card->IsProtect) return PROTECTED;
      // The card is judged together with every pick for this evolution, this requirement's and the
      // others', since they would all leave the box at once.
      MetaCards others = selected_;
      others.insert(others.end(), elsewhere_.begin(), elsewhere_.end());
      if (const CardDisableReason reason = CardParting::ReasonToStay(card, others, *store_); reason != OK)
        return reason;
    }
    // Comes last, so that a reason of the card's own is told first. With 3 needed, a third card is
    // accepted while 2 are picked, and a fourth gives MAX_SELECTED.
    return std::ssize(selected_) >= needItem_->NeedCount ? MAX_SELECTED : OK;
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    if (thumbnail.InvalidCard()) return;
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return PresentCardDetail(card);
    // Must come before the check: once the selection is full, a picked card would get MAX_SELECTED
    // as well and could not be released again.
    if (Holds(selected_, *card)) return Deselect(*card);
    if (const CardDisableReason reason = ValidateSelectable(card); reason != CardDisableReason::OK)
      return TellWhyItStays(SpentFor::EVOLUTION, reason, *card, *store_, needItem_->NeedCount);
    const std::string caution =
        EvolutionValidator::GetCautionMessageWhenMaterialSelected(*card, *store_, UserManager::Instance().User());
    // The picks are read when the answer arrives, not when the question is asked, so a change in
    // the meantime is not lost.
    const auto answered = [this, card](bool isAgreed) {
      if (!isAgreed) return;
      MetaCards cards = selected_;
      cards.push_back(card);
      Select(std::move(cards));
    };
    // With nothing to warn of, the card is picked at once; otherwise the player has to agree
    // first.
    if (caution.empty()) return answered(true);
    EvolutionAlertFactory::CreateEvolutionStateCheck(caution,
                                                     std::string(CardEvolutionDefinition::Name(target_.EvoType)),
                                                     CardParting::OnAnswer(WhileAlive(answered)));
  }

  void Deselect(const MetaCardModel& card) {
    MetaCards cards = selected_;
    std::erase_if(cards, [&](const MetaCard& one) { return one->UqId == card.UqId; });
    Select(std::move(cards));
  }

  // Replaces the picks and redraws, so that ticks, disable reasons and the number in the bar
  // change together.
  void Select(MetaCards cards) {
    selected_ = std::move(cards);
    ShowPicks();
  }

  void ShowPicks() override {
    // While the screen is hidden the picks may still change, but nothing is drawn.
    if (!IsShown()) return;
    UpdateVisibleThumbnails();
    status_->Update(needItem_->NeedCount, static_cast<int>(selected_.size()));
  }

  // The old picks are removed first, or those kept would be added to themselves. The requirement
  // is shared with the use case, so the evolution page finds the new picks there when this screen
  // is popped.
  void Complete() {
    needItem_->RemoveAllSelectedCards();
    for (const MetaCard& card : selected_) needItem_->AddSelectedCard(card);
    Pop();
  }

  // --- What becomes of the box meanwhile

  void OnSold(const MetaCardModel& card) override { useCase_->Remove(card); }

  // Brings the picks in line with a changed box: a card that is gone or has become protected is
  // dropped. Bank cards are exempt, because they are never found in the box and would all be lost.
  // The result tells the caller whether the card to evolve is still there.
  bool FollowBox() override {
    std::erase_if(selected_, [this](const MetaCard& card) {
      const MetaCard owned = store_->CardBox().Item(card->UqId);
      return !card->HasCardBankUqId() && (!owned || owned->IsProtect);
    });
    const bool isThere = store_->CardBox().CardExists(useCase_->TargetCard()->UqId);
    // Without its target the whole evolution is pointless, so not only this list is left but the
    // page beneath it too.
    if (!isThere) LeaveEvolution();
    return isThere;
  }

  // Returns to the choice of a base card if that list is on the stack. An evolution opened
  // directly for a card may have none, and then the top screen is the way out.
  void LeaveEvolution() {
    AppNavigationController& navigation = *NavigationController();
    if (navigation.Contains(Content::CARD_BOX_EVOLUTION_TOP))
      navigation.PopToViewController(Content::CARD_BOX_EVOLUTION_TOP);
    else
      navigation.PopToTopViewController(Content::UNKNOWN, NavigationOptions());
  }

  const std::shared_ptr<EvolutionCardUseCase> useCase_;
  const EvolutionCardModel target_;  // which shares its requirements with the use case
  const std::shared_ptr<EvolutionNeedItemModel> needItem_;
  MetaCards selected_, elsewhere_;  // for this requirement, and for the others
  std::shared_ptr<EvolutionNeedItemStatusView> status_;
};

}  // namespace

ScreenPtr MakeEvolutionMaterials(DisplayObjectContainer& container, std::shared_ptr<EvolutionCardUseCase> useCase,
                                 int evolutionCardIndex, std::shared_ptr<EvolutionNeedItemModel> needItem) {
  return std::make_shared<EvolutionNeedCardBoxViewController>(container, std::move(useCase), evolutionCardIndex,
                                                              std::move(needItem));
}

}  // namespace game
