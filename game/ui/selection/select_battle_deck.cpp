#include "game/ui/selection/select_battle_deck.h"

#include <algorithm>

#include "game/definitions/battles/battle_category.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"

namespace game {

SelectBattleDeckViewController::SelectBattleDeckViewController(DisplayObjectContainer& container, DeckKind deckKind,
                                                               BattleAreaPtr area, std::shared_ptr<const BattleStageModel> stage)
    : PageViewController(
          container, 1, 1, Content::SELECT_BATTLE_DECK, "デッキ選択",
          {.PreferredNavigationBarStyle = BattleDefinition::GetNavigationBarStyle(area->Category),
           .PreferredNavigationBarTitleIcon = BattleDefinition::GetNavigationBarTitleIcon(area->Category)}),
      deckKind_(deckKind),
      area_(std::move(area)), stage_(std::move(stage)) {}

void SelectBattleDeckViewController::Destroy() {
  noInvitations_ = nullptr;
  PageViewController::Destroy();
}

void SelectBattleDeckViewController::Appear(bool animated, game::Content destination,
                                            const NavigationOptions& options) {
  PageViewController::Appear(animated, destination, options);
  Run(Enter(), OnFailure::POP);
}

Task<> SelectBattleDeckViewController::Enter() {
  ApplicationLock::Lock();
  if (!decks_) {
    Task<std::shared_ptr<DeckStore>> refreshing = UserManager::Instance().RefreshDeckStoreAsync({deckKind_, false});
    store_ = co_await refreshing;
    decks_ = store_->TargetDeckList();
  }
  if (GetTotalHorizontalPages() == 0) throw std::runtime_error("The server has sent no deck of that kind.");
  ApplicationLock::Unlock();

  const int firstDeckNo = FirstDisplayDeckService::GetFirstDisplayDeckNo(*decks_, specification_, false);
  CurrentHorizontalPage = std::max(decks_->GetIndexByNo(firstDeckNo) + 1, 1);
  AddChildren();
}

void SelectBattleDeckViewController::AddChildren() {
  PageViewController::AddChildren();
  AddDeckView();
  UpdateHorizontalPage();
  const auto& colosseum = decks_->Info()->Colosseum;
  deckView_->ShowDeckKindLabel(decks_->Kind(), colosseum ? colosseum->ColosseumName : "");
}

void SelectBattleDeckViewController::RemoveChildren() {
  ChromeParts::Remove(deckView_);
  PageViewController::RemoveChildren();
}

void SelectBattleDeckViewController::AddDeckView() {
  constexpr float TOP_INSET = 33, BOTTOM_INSET = 60, PAGE_CONTROL_MARGIN = 30;
  const SelectPvEDeckFooterView::Setup footer{
      .aiDeckStatus = store_->AIDeckStatus.GetAIDeckStatus(deckKind_),
      .useBeginner = BattleAreaHelper::IsBeginnerDeckUsable(area_.get()),
      .beginnerDeckCreated = CurrentNavigationOptions.IsBeginnerDeck,
      .selectSound = area_->StageSelectClick,
      .selectDeck = [this] { Run(SelectDeckCallback(GetCurrentDeck()), OnFailure::STAY); },
      .editDeck = [this] { EditDeck(); },
      .beginner = [this] { Run(Recommend(), OnFailure::STAY); }};
  deckView_ = std::make_shared<DeckViewSelect>([](const MetaCard&, bool) { Screens::Refuse("CARD_DETAIL"); }, footer);
  AddPageContent(deckView_);
  LayoutUtils::ContainInRect(
      *deckView_, ContentRectExceptPageControlHeight(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, TOP_INSET, BOTTOM_INSET,
                                                     PAGE_CONTROL_MARGIN));
  SetPageControlY(deckView_->y, PAGE_CONTROL_MARGIN);
}

std::shared_ptr<AbstractPageControl> SelectBattleDeckViewController::CreatePageControl(
    int total, PageControlSwf::Style style) const {
  return std::make_shared<DeckPageControl>(
      total, style, decks_->Info()->UpdateLabel, [] { Screens::Refuse("DECK_SELECT_MENU"); }, [this] { ShowRule(); });
}

void SelectBattleDeckViewController::UpdateHorizontalPage() {
  PageViewController::UpdateHorizontalPage();
  const DeckBattleArea area{*area_->DeckRule, area_->TargetDeckKind, area_->BattleType == BattleType::COLOSSEUM};
  const CardDeck ruled = BattleRuleDeckFactory::Create(GetCurrentDeck(), &area);
  const CardDeck deck = std::make_shared<CardDeckModel>(ruled->CloneWithSkillAdjust());
  std::static_pointer_cast<DeckViewSelect>(deckView_)->Update(!deck->IsTrialDeck(), specification_.Usable(*deck), DeckViewDTO::Of(deck, decks_.get(), &area));
  LastUseDeckService::SaveLastUseDeckNo(*decks_, deck->No);

  if (const auto reason = specification_.UnusableCustomReason(*deck))
    return deckView_->UpdateIncompleteMessage(*reason);
  deckView_->CheckIncompleteDeck(DeckIncompletionService::Reasons(*deck, *decks_), true, [this] { ShowRule(); });
}

void SelectBattleDeckViewController::ShowRule() const {
  AlertsFactory::CreateBattleDeckRule(decks_->Info()->DeckRule, area_->DeckRule.get(), false);
}

// The screen rests while the editor is open, and reads the decks again afterwards.
void SelectBattleDeckViewController::EditDeck() {
  const auto comeBack = WhileAlive([this](AppViewController&) {
    decks_ = nullptr;
    Appear(false, Content::UNKNOWN, {});
  });
  const EventDeckScreen editor{.targetDeckKind = deckKind_, .targetBattleArea = area_, .closed = comeBack};
  if (PresentEventDeckModalNavigationController(editor, GetCurrentDeck()->No)) Disappear(false);
}

Task<> SelectBattleDeckViewController::Recommend() {
  const AIDeckStatusModel& status = store_->AIDeckStatus;
  if (status.GetAIDeckStatus(deckKind_) == AIDeckStatus::OK) co_return Screens::Refuse("DECK_RECOMMEND");
  Alert::Create(status.GetAlertTitle(deckKind_), status.GetAlertMessage(deckKind_));
}

}  // namespace game
