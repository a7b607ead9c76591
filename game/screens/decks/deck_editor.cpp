/*
 * Lets the player change a deck by tapping cards in the card box. The work is done on deck_, a
 * clone, while assist_ decides which cards may be taken. A tap runs through OnSelectCard to Check
 * or Uncheck and then to ShowChange, which brings the box and the status bar up to date. Complete
 * either hands the deck to the callback picked_ or goes on to CompleteDeck, and the registering
 * methods leave the screen unless the request has failed. statusBar_ also serves as the sign that
 * the views exist.
 */
#include "game/screens/decks/deck_editor.h"

#include <algorithm>

#include "game/base/view/layout_utils.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/definitions/skills/skill_adjust.h"
#include "game/models/decks/deck_area.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/decks/mode_rules.h"
#include "game/models/growth/power_up.h"
#include "game/models/selection/battle_area.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/services/data/read_caches.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using DeckEditor = AbstractDeckAssistableViewController;

const char* WhyNotRegistered(IncompleteDeckReason reason) {
  switch (reason) {
    case IncompleteDeckReason::EMPTY:
      return "空のデッキは登録できません。";
    case IncompleteDeckReason::COST_OVER:
      return "コストオーバーしています。";
    case IncompleteDeckReason::LEADER_CARD:
      return "リーダー駒が必要です。";
    case IncompleteDeckReason::DECK_LIMIT_COUNT:
      return "同キャラ使用制限に違反しています。";
    // Reasons without a text of their own get this general one.
    default:
      return "デッキを登録できません。";
  }
}

}  // namespace

// The deck is cloned, so edits do not reach the caller's deck until they are registered or handed
// over. A callback in picked replaces the given title. The base is constructed first, so picked is
// tested there before it is moved into its field. value() throws if there is no default assist for
// the list.
DeckEditor::AbstractDeckAssistableViewController(DisplayObjectContainer& container, game::Content::Name content,
                                                 std::string title, DeckScreenContext context,
                                                 const CardDeckModel& deck, KeptCardsPicked picked)
    : AbstractSectionCardListViewController(container, content, picked ? "使用駒選択" : std::move(title)),
      context_(std::move(context)),
      deck_(std::make_shared<CardDeckModel>(deck.Clone(false))),
      picked_(std::move(picked)),
      assist_(DeckAssistFactory::CreateDefaultAssist(TargetDeckList()).value()) {}

// --- Life

void DeckEditor::Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) {
  AbstractSectionCardListViewController::Appear(animated, destination, options);
  DeckSteps::AppearWithKind(*this, *context_.store, deck_->Kind(), true);
  // The assist of the battle rule takes the place of the default one at each appearance. The
  // condition has already made sure of a battle area, so the area is dereferenced without another
  // test.
  if (BattleRuleDeckAssistRequired()) {
    const DeckAreaOf battle(context_.battleArea.get());
    assist_ = DeckAssistFactory::CreateBattleRule(TargetDeckList(), *battle);
  }
}

Task<> DeckEditor::Enter() {
  co_await UnderLock(LoadSwfBundles(LinkageSWF::DECK, LinkageSWF::CARD_BOX));
  // Comes before the views are built, so leaving here has nothing to clean up.
  if (!RenewDeck()) co_return Pop();

  // The bar is made and placed before the card box, because GetCardBoxContentRect reads its
  // position. It is added to the view after the box, so that it lies on top.
  statusBar_ = CreateStatusBar();
  LayoutUtils::CenterBottom(*statusBar_, LayoutUtils::CONTENT_SCALE(), context_.contentBottomMargin, false);
  AddCardBoxView();
  View().AddChild(statusBar_);
  UpdateStatusBar();
  AddDeckAssistButtonIfRequired();
}

bool DeckEditor::RenewDeck() {
  *deck_ = deck_->Renew(context_.store->CardBox());
  // This version succeeds in all cases. On false Enter would leave the screen.
  return true;
}

void DeckEditor::Disappear(bool animated) {
  DeckSteps::ClearRightItems(*this);
  // CreateState reads these states at the next visit. An empty list is not saved, as it would wipe
  // out the ones kept from before.
  if (!AllTabStates().empty()) CardBoxStateCache::Set(CardBoxCacheKey::DECK_EDIT, AllTabStates());
  AbstractSectionCardListViewController::Disappear(animated);
  RemoveViews();
}

void DeckEditor::Destroy() {
  RemoveViews();
  AbstractSectionCardListViewController::Destroy();
}

// Runs on Disappear and again on Destroy. ShowChange and the callback of the card detail test
// statusBar_ to learn whether the views are gone.
void DeckEditor::RemoveViews() {
  DeckMenus::Close(assistMenu_);
  EndView(statusBar_);
}

// --- The card box

CardBoxStateType DeckEditor::TypeOfTab(int tabIndex) {
  return tabIndex == 0 ? CardBoxStateType::NORMAL : CardBoxStateType::REINFORCE;
}

// Points into the deck's kind info and is not owned by the caller. Null means that the kind has no
// colosseum.
const DeckKindInfoColosseum* DeckEditor::LendingColosseum() const {
  const auto& colosseum = deck_->KindInfo()->Colosseum;
  return colosseum ? &*colosseum : nullptr;
}

// The box shows the cards with the skills that they have in this kind of deck.
std::vector<MetaCards> DeckEditor::GetAllCards(int tabIndex) const {
  std::vector<MetaCards> sections = DeckCardBoxTableSection::AllCards(TypeOfTab(tabIndex), LendingColosseum(),
                                                                      context_.store->GetAllPosessionCards());
  // Decks of kinds without skill adjustments get the cards just as the store gives them.
  if (!DeckDefinition::UseSkillAdjust(deck_->Kind(), deck_->PrimaryDeckRule().IsSkarvelRule)) return sections;
  const SkillAdjustCollection& adjusts = ModeRules::SkillAdjustsOf(deck_->Kind());
  for (MetaCards& section : sections) {
    for (MetaCard& card : section) {
      // A card with an adjustment is replaced by a clone in this list alone, so the card in the
      // store keeps its own skills.
      if (adjusts.FindSkillAdjust(card->Id))
        card = card->CloneWithSkillAdjust(adjusts.CreateCardSkillAdjust(*card, MetaCardModel::Generator()).get());
    }
  }
  return sections;
}

// A thumbnail may hold an adjusted clone or an outdated card, so the callers ask again by UqId.
// The player's box comes first, then the cards lent for this kind of deck. Null means that the
// card is in neither, and the callers take it as gone.
MetaCard DeckEditor::LatestCardByUqId(const std::string& uqId) const {
  if (MetaCard owned = context_.store->CardBox().Item(uqId)) return owned;
  const MetaCards& lent = deck_->KindInfo()->RentalLendCards();
  const auto found = std::ranges::find(lent, uqId, &MetaCardModel::UqId);
  return found == lent.end() ? nullptr : *found;
}

DeckEditor::State DeckEditor::CreateState(int tabIndex) const {
  const CardBoxStateCache::States cached = CardBoxStateCache::Get(CardBoxCacheKey::DECK_EDIT);
  // Saved states are used only if there is one for each tab here. Two saved states do not fit a
  // screen with one tab, which then starts with a fresh state.
  if (std::ssize(cached) == NumOfTabs()) return cached[static_cast<std::size_t>(tabIndex)];
  return std::make_shared<CardBoxState>(tabIndex == 0 ? CardBoxNormalState() : CardBoxReinforceState());
}

std::shared_ptr<ICardSortInfo> DeckEditor::CreateSortInfo(int tabIndex) const {
  return CardSortInfoFactory::GetDeckCardBox(TypeOfTab(tabIndex));
}

CardFilterList DeckEditor::CreateFilterInfoList(int tabIndex) const {
  // The cost is passed as functions, not as numbers. The filter thus reads the deck, the edited
  // card and the limit when it runs, and follows later picks and a new assist.
  const EditedDeckCost cost{[this] { return deck_; }, [this] { return EditingCard(); },
                            [this] { return assist_.AssistCost; }};
  return CardFilterFactory::CreateDeck(*context_.store,
                                       AllTabStates().at(static_cast<std::size_t>(tabIndex))->CheckedFilterIndexList,
                                       TypeOfTab(tabIndex), cost);
}

int DeckEditor::NumOfSections(int tabIndex) const {
  return DeckCardBoxTableSection::NumOfSections(TypeOfTab(tabIndex), LendingColosseum());
}

bool DeckEditor::SortEnabled(int tabIndex, int section) const {
  return DeckCardBoxTableSection::SortEnabled(TypeOfTab(tabIndex), section, LendingColosseum());
}

float DeckEditor::SectionTitleHeight(int tabIndex, int) const {
  return static_cast<float>(DeckCardBoxTableSection::SectionTitleHeight(TypeOfTab(tabIndex), LendingColosseum()));
}

DeckEditor::Clip DeckEditor::SectionTitle(int tabIndex, int section) {
  const std::string_view symbol =
      DeckCardBoxTableSection::SectionTitleLinkageName(TypeOfTab(tabIndex), section, LendingColosseum());
  // An empty symbol stands for a section without a title.
  return symbol.empty() ? nullptr : LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, symbol);
}

Rectangle DeckEditor::GetCardBoxContentRect() const {
  // The space kept free at the bottom runs from the top of the status bar to the end of the stage.
  // On a stage 1000 high with the bar at 880, that is 120. The bar must be in place before this is
  // called.
  return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::STAGE_H - statusBar_->y, true, false);
}

// --- Picking

CardDisableReason DeckEditor::ValidateCardSelectable(const MetaCardModel& card) const {
  // Both the mark on a thumbnail and the answer to a tap come from here, so they cannot disagree
  // about the same deck.
  return assist_.SelectableCard(*deck_, EditingCard().get(), card, IsForRecommendation());
}

void DeckEditor::UpdateThumbnail(CardThumbnailSwf& thumbnail) {
  AbstractSectionCardListViewController::UpdateThumbnail(thumbnail);
  const MetaCard card = thumbnail.InvalidCard() ? nullptr : LatestCardByUqId(thumbnail.Card->UqId);
  // For a card that is invalid or gone, the thumbnail stays as the base class has set it.
  if (!card) return;
  thumbnail.LeftIcon(CardIcon::LEADER, card->UqId == deck_->LeaderCardUqId());
  thumbnail.SetDisableReason(ValidateCardSelectable(*card));
  thumbnail.SetWarningReasons(assist_.GetCardWarningReasons(*deck_, EditingCard().get(), *card, IsForRecommendation()));
  thumbnail.SetChecked(IsChecked(*card));
  const CardSpecialInfo info = deck_->KindInfo()->GetCardSpecialInfo(*card, DeckAreaOf(context_.battleArea.get()));
  thumbnail.UpdateSpecialInfo(&info);
}

void DeckEditor::OnSelectCard(CardThumbnailSwf& thumbnail) {
  const MetaCard card = thumbnail.InvalidCard() ? nullptr : LatestCardByUqId(thumbnail.Card->UqId);
  if (!card) return;
  if (thumbnail.IsLongTouch()) return PresentCardDetail(card);
  // Tested before the validation, so a card that the assist would refuse now can still be taken
  // out of the deck.
  if (IsChecked(*card)) {
    Uncheck(*card);
  } else if (const CardDisableReason reason = ValidateCardSelectable(*card); reason != CardDisableReason::OK) {
    // Returns without ShowChange, as the deck is still the same.
    return ShowDisableReasonAlert(reason, *card);
  } else {
    Check(card);
  }
  ShowChange();
}

// What the filter of the cost lets through depends on what is left of it.
void DeckEditor::ShowChange() {
  // Without the bar the views are gone, and there is nothing to bring up to date.
  if (!statusBar_) return;
  IsCostFilterChecked() ? Refilter(false) : UpdateVisibleThumbnails();
  UpdateStatusBar();
}

bool DeckEditor::IsCostFilterChecked() const {
  // A tab may have no filter of the cost. Then there is no index, and the answer is false.
  const std::optional<int> index = CurrentFilter()->GetCostFilterIndex();
  return index && CurrentFilter()->GetFilterInfoAtIndex(*index)->IsExistCheckedFilter();
}

// A reason that is not listed here shows no alert.
void DeckEditor::ShowDisableReasonAlert(CardDisableReason reason, const MetaCardModel& card) const {
  using namespace AlertsFactory;
  using enum CardDisableReason;
  if (reason == BUSY) CreateCantEditDeckReasonBusy();
  if (reason == MAX_COST) CreateCantEditDeckReasonMaxCostMax();
  if (reason == SAME_CARD_LIMIT) CreateCantEditDeckReasonSameCardLimit(card.DeckLimitCount);
  if (reason == MAX_SELECTED) CreateCantEditDeckReasonFull(GetMaxSelectableCount());
  if (reason == DECK_TYPE) CreateCantEditDeckReasonDeckType(assist_.AssistDecKType);
  if (reason == BAN) CreateCantEditDeckReasonBan();
  if (reason == LEADER_ONLY) CreateCantSelectLeaderOnlyCard();
  if (reason == AURA_LIMIT) CreateCantEditDeckReasonAuraLimit(assist_.GetAuraLimitCount(*deck_));
  if (reason == RARITY_RULE) CreateCantEditDeckReasonRarityRule(assist_.GetInvalidRarityRuleTitle(*deck_, card));
  if (reason == SAME_CARD_PAIR) CreateCantEditDeckLimitCardPairRule();
}

void DeckEditor::PresentCardDetail(const MetaCard& card) {
  // The callback keeps the card itself, because a sold card can no longer be looked up but is
  // still needed for RemoveCard and OnCardSold.
  const auto closed = [this, card](const auto&) {
    if (!LatestCardByUqId(card->UqId)) {  // sold, perhaps without an answer
      RemoveCard(card->UqId);
      OnCardSold(*card);
    }
    if (!statusBar_) return;  // that has closed the picker
    Refilter(false);
    UpdateTabCounts();
    UpdateStatusBar();
  };
  DeckSteps::PresentDetail(*this, {card, deck_->KindInfo(), context_.battleArea, context_.store}, closed);
}

// --- The assist

bool DeckEditor::BattleRuleDeckAssistRequired() const {
  // Each part is tested before the next one uses it, so a missing battle area or rule gives false.
  const auto& battle = context_.battleArea;
  return !IsForRecommendation() && battle && battle->DeckRule && battle->DeckRule->HasRule();
}

void DeckEditor::AddDeckAssistButtonIfRequired() {
  // With a battle rule the button is left out, because ChooseAssist would replace the assist of
  // that rule with a default or special one.
  if (!Header() || deck_->Kind() != DeckKind::NORMAL || BattleRuleDeckAssistRequired()) return;
  Header()->AddAssistButton([this] { PresentDeckAssistMenu(); });
  Header()->HighlightAssist(assist_.IsSpecial);
}

void DeckEditor::PresentDeckAssistMenu() {
  Header()->CloseKeyboard();
  // Closes a menu that is still open before its handle is overwritten.
  DeckMenus::Close(assistMenu_);
  assistMenu_ = DeckMenus::PresentDeckAssistMenu(assistCost_, assistType_, context_.store->GetAllPosessionCards(),
                                                 [this](int cost, DeckType type) { ChooseAssist(cost, type); });
}

void DeckEditor::ChooseAssist(int cost, DeckType type) {
  assistCost_ = cost;
  assistType_ = type;
  // The default comes first, since its cost fills in when the player has chosen a type alone. Cost
  // 0 with a type gives that type at the default cost. Cost 0 with UNKNOWN leaves the default in
  // place, which is how an earlier choice is undone.
  assist_ = DeckAssistFactory::CreateDefaultAssist(TargetDeckList()).value();
  if (cost > 0 || type != DeckType::UNKNOWN)
    assist_ = SpecialDeckAssistModel(cost > 0 ? cost : assist_.AssistCost, type, TargetDeckList());
  if (Header()) Header()->HighlightAssist(assist_.IsSpecial);
  ShowChange();
}

// --- Completing

void DeckEditor::Complete() {
  if (!IsForRecommendation()) return CompleteDeck();
  // The cost is checked before the other rules and has its own alert. A total equal to the limit
  // passes: 40 of 40 is accepted and 41 is not. After either alert the screen stays open with the
  // deck as it was.
  if (deck_->GetCostTotal() > assist_.AssistCost) {
    AlertsFactory::CreateIncompleteDeckReasonCostOver();
  } else if (!assist_.Validate(*deck_, false)) {
    AlertsFactory::CreateInvalidDeckAssist(assist_.Description.empty() ? "デッキアシストのルールに違反しています。"
                                                                       : assist_.Description);
  } else {
    // The deck is handed over before Pop, while this screen still holds it.
    picked_(*deck_);
    Pop();
  }
}

bool DeckEditor::ValidateDeckRegisterable() const {
  const std::vector<IncompleteDeckReason> reasons = DeckRegistableSpecification::UnregisterableReasons(*deck_);
  // Only the first reason is told, even if there are several. An empty list means that the deck
  // may be registered.
  if (!reasons.empty()) Alert::Create(std::nullopt, WhyNotRegistered(reasons.front()));
  return reasons.empty();
}

CardDeck DeckEditor::CreateBattleRuleDeck() const {
  return BattleRuleDeckFactory::Create(deck_, DeckAreaOf(context_.battleArea.get()));
}

Task<> DeckEditor::RegisterDeckWithConfirm() {
  // Completeness is judged on the deck under the battle rules, but RegisterEditDeck sends deck_
  // itself. An incomplete deck is not refused here: the player is asked, and a no ends the task
  // before anything is sent.
  const CardDeck ruled = CreateBattleRuleDeck();
  if (const std::vector<IncompleteDeckReason> reasons = ruled->GetIncompleteReasons(); !reasons.empty()) {
    if (const bool isSure = co_await DeckSteps::Confirmed(
            Alert::Create(DeckIncompleteReasonDefinition::GetReasonsAlertTitle(reasons),
                          DeckIncompleteReasonDefinition::GetReasonsAlertMessage(*ruled, reasons), AlertLabel::POSITIVE,
                          AlertLabel::NEGATIVE));
        !isSure)
      co_return;
  }
  co_await RegisterEditDeck();
}

Task<> DeckEditor::RegisterEditDeck() {
  return SendAndLeave(DeckRequests::SetDeck(context_.store, *deck_));
}

// Takes the request by value, so the coroutine owns it while it waits. On FAILED the screen stays
// open with the edits still in deck_.
Task<> DeckEditor::SendAndLeave(Task<> request) {
  if (const auto outcome = co_await DeckSteps::Register(std::move(request)); outcome != DeckSteps::Registration::FAILED)
    Pop();
}

}  // namespace game
