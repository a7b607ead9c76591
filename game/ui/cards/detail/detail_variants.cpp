/*
 * Supplies what the common card detail leaves to its variants, for a card of the box and a card of
 * the bank: the menu, its actions and the result for whoever opened it. An action first runs its
 * checks and alerts, then closes the detail for another content or starts a sale, deposit or
 * withdrawal. Its outcome is stored in members before Close is called, because the close callback
 * destroys the detail and the close params are built from those members. For the box there is also
 * a tutorial, which lays balloons over the detail and closes it after the last.
 */
#include "game/ui/cards/detail/detail_variants.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/growth.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/power_up.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/card_bank_operators.h"
#include "game/ui/cards/card_sale.h"
#include "game/ui/cards/detail/detail_parts.h"

namespace game {
namespace {

// Balloons above the card's figures, one for each tap; the symbol has a frame for each.
class TutorialCharaDetailView : public AppDisplayObjectContainer {
 public:
  // The button is added after the balloons and takes the taps. With three frames, two taps lead to
  // frames 2 and 3, and the third calls completed. That one closes the detail and this view with
  // it, so nothing may follow it. The symbol is scaled by the status width: half of PSD_W gives
  // 0.5.
  TutorialCharaDetailView(std::string_view symbol, const Rectangle& statusRect, std::function<void()> completed)
      : AppDisplayObjectContainer(DetailSymbol(symbol)) {
    const auto balloons = AssetAsMovieClip();
    balloons->gotoAndStop(1);
    Scale(*balloons, statusRect.width / LayoutUtils::PSD_W);
    balloons->x = statusRect.x;
    balloons->y = statusRect.y;
    AddDestroyableItem(MakeButton(*AddChild(std::make_shared<BackgroundView>(0.0f)), [balloons, completed] {
      if (balloons->currentFrame() == balloons->totalFrames()) return completed();
      balloons->gotoAndStop(balloons->currentFrame() + 1);
    }));
  }
};

}  // namespace

// --- A card of the box

PosessionCardDetailViewController::PosessionCardDetailViewController(DisplayObjectContainer& container,
                                                                     const MetaCardModel& card, MetaCard beforeCard,
                                                                     const PossessionCardDetailContext& context,
                                                                     CloseCallback closeCallback)
    : CardDetailViewController(container, CardDetailType::POSSESSION, card, context.SpecialInfo,
                               std::move(closeCallback), beforeCard ? 0 : context.SkillUnInvokableFlag),
      context_(context),
      powerUpBeforeCard_(std::move(beforeCard)) {}

// The second value is true for a card that was sold or deposited, the third only for a deposit. A
// sale gives true and false, a deposit true and true, a plain close false twice.
PosessionCardDetailCloseParams PosessionCardDetailViewController::PosessionCloseParams() const {
  return {FirstCard(), isSold_ || isDeposited_, isDeposited_, WantsNavigateContentWhenClosed()};
}

// The lesson hangs in this detail's view, so it is ended before the base class tears that down.
void PosessionCardDetailViewController::Destroy() {
  EndView(lesson_);
  CardDetailViewController::Destroy();
}

// A bank decides first: its menu has the notification even for a card that is no target.
CardDetailViewMenu::MenuType PosessionCardDetailViewController::GetMenuType() const {
  if (SpecialInfo().CardBank) return MenuType::POWERUP_EVOL_SALE_NOTIFICATION_DEPOSIT;
  return FirstCard()->IsNotificationTarget() ? MenuType::POWERUP_EVOL_SALE_NOTIFICATION : MenuType::POWERUP_EVOL_SALE;
}

// Called whenever the menu is opened or refreshed, so the flags follow the card's present state.
// The flags only set how the entries look at that time; the actions for power-up, evolution, sale
// and deposit run their own checks on a tap.
CardDetailViewMenu::Entries PosessionCardDetailViewController::GetMenuEntries() {
  constexpr CardDisableReason OK = CardDisableReason::OK;
  const MetaCard& card = FirstCard();
  const IDeckStore& store = *context_.DeckStore;
  MenuEntries entries;
  entries.powerUp = {PowerUpValidator::GetPowerUpDisableReason(*card) == OK, [this] { OnPowerUpSelected(); }};
  entries.evolution = {card->ExistEvolutionCard(APIClock::Now()), [this] { OnEvolutionSelected(); }};
  entries.sale = {SaleValidator::GetDisableReason(card, {}, store) == OK, [this] { OnSaleSelected(); }};
  entries.deposit = {CardBankDepositOperator::GetDepoistDisableReason(card, {}, store) == OK,
                     [this] { OnDepositSelected(); }};
  return entries;
}

// The detail doesn't open the next screen itself. It closes with the content it wants, which
// PosessionCloseParams passes on together with the card.
void PosessionCardDetailViewController::OnPowerUpSelected() {
  const auto checked = [this](bool isPossible) {
    if (isPossible) CloseFor(Content::CARD_BOX_POWER_UP_TOP);
  };
  PowerUpAlertFactory::ShowDisablePowerUpCheckAlertIfRequired(*FirstCard(), WhileAlive(checked));
}

void PosessionCardDetailViewController::OnEvolutionSelected() {
  const auto checked = [this](bool isPossible) {
    if (isPossible) CloseFor(Content::CARD_BOX_EVOLUTION_TOP);
  };
  EvolutionAlertFactory::ShowEvolveCardCheckAlertIfRequired(*FirstCard(), APIClock::Now(), WhileAlive(checked));
}

// Two questions in a row: the check of the card, then the confirmation of the sale. The sale is
// marked at success and the detail closes only at successClose, so the mark is there when the
// close params are read.
void PosessionCardDetailViewController::OnSaleSelected() {
  const auto sell = [this](bool isAgreed) {
    if (!isAgreed) return;
    CardSaleDelegate::ComfirmSaleCard(FirstCard(), *context_.DeckStore,
                                      {.success = WhileAlive([this](const auto&) { isSold_ = true; }),
                                       .successClose = WhileAlive([this] { Close(); })});
  };
  SaleValidator::ShowDisableSaleCheckAlertIfRequired(FirstCard(), {}, *context_.DeckStore, true, WhileAlive(sell));
}

// A warning counts as the question; without one the player is asked plainly.
void PosessionCardDetailViewController::OnDepositSelected() {
  // A card that can't be deposited at all ends here, with its alert shown.
  if (CardBankDepositOperator::ShowDepositDisableAlertIfRequired(FirstCard(), {}, *context_.DeckStore)) return;
  const auto hasWarned = std::make_shared<bool>(false);
  *hasWarned = CardBankDepositOperator::ConfirmDepositCheckCard(*FirstCard(), *context_.DeckStore,
                                                                WhileAlive([this, hasWarned](bool isAgreed) {
                                                                  // The flag is shared because this callback can
                                                                  // outlive the method. If there is nothing to warn
                                                                  // about and the callback is called at once, the flag
                                                                  // is still false, so it deposits nothing and the
                                                                  // plain question below decides. After a warning the
                                                                  // flag is true, and agreeing deposits the card.
                                                                  if (isAgreed && *hasWarned) Deposit();
                                                                }));
  if (*hasWarned) return;
  AlertsFactory::CreateCardBankDepositConfirm(WhileAlive([this](const CanvasAlert&, int button) {
    if (button == AlertIndex::POSITIVE) Deposit();
  }));
}

// Without a result the deposit has failed: the mark stays false and the detail stays open.
void PosessionCardDetailViewController::Deposit() {
  CardBankDepositOperator::StartDepositTask({FirstCard()}, *context_.DeckStore,
                                            WhileAlive([this](const CardBankResultModel* result, const APIError*) {
                                              isDeposited_ = result != nullptr;
                                              if (isDeposited_) Close();
                                            }));
}

bool PosessionCardDetailViewController::IsLesson() const {
  return SpecialInfo().IsTutorialPowerUpAfterCard || SpecialInfo().IsTutorialEvolutionAfterCard;
}

// Runs at each Appear, so a lesson left from the time before is ended first. The progress is shown
// for the first card only, since the state before the power-up belongs to it and not to a card
// that a skill brings.
void PosessionCardDetailViewController::OnCardDetailShowDidStart(CardDetailViewFooter& footer) {
  if (powerUpBeforeCard_ && !IsGenerativedCardDisplay()) footer.Progress(*powerUpBeforeCard_);
  EndView(lesson_);
  if (IsLesson()) lesson_ = View().AddChild(std::make_shared<BackgroundView>(0.0f));  // no touches until it begins
}

// The blank layer gives way to the balloons only now, when the showing is complete and the status
// area can be measured where it has come to rest.
void PosessionCardDetailViewController::OnCardDetailShowCompleted(CardDetailViewFooter& footer) {
  if (!IsLesson()) return;
  EndView(lesson_);
  const char* symbol =
      SpecialInfo().IsTutorialPowerUpAfterCard ? "TutorialPowerUpCharaDetail" : "TutorialEvolutionCharaDetail";
  lesson_ =
      View().AddChild(std::make_shared<TutorialCharaDetailView>(symbol, footer.StatusRect(), [this] { Close(); }));
}

// --- A card of the bank

CardBankCardDetailViewController::CardBankCardDetailViewController(DisplayObjectContainer& container,
                                                                   const std::string& cardId,
                                                                   const CardBankCardDetailContext& context,
                                                                   CloseCallback closeCallback)
    : CardDetailViewController(container, CardDetailType::CARD_BANK, *ReferenceCard(cardId, false), context.SpecialInfo,
                               std::move(closeCallback)) {
  // Done in the body because the base class makes the clone. The menu later hands this count to
  // the sale and the withdrawal as the number of cards.
  if (SpecialInfo().CardBank) FirstCard()->CardCount = SpecialInfo().CardBank->CountAt(cardId);
}

// Works on a copy, so results_ keeps only what the operators reported. The notification's card is
// added only if the detail was closed for another content.
CardBankCardDetailCloseParams CardBankCardDetailViewController::BankCloseParams() const {
  CardBankCardDetailCloseParams params = results_;
  if (WantsNavigateContentWhenClosed() != Content::UNKNOWN)
    params.EventNotificationCardId = FirstCard()->NotificationTargetCardId;
  return params;
}

CardDetailViewMenu::Entries CardBankCardDetailViewController::GetMenuEntries() {
  // Sale and withdrawal differ only in the operator and in where the result goes. The outcome is a
  // reference to a member of results_, so it holds as long as the detail does. Without a result
  // nothing is stored and the detail stays open. Card and count are read at the tap, not when the
  // menu is made.
  const auto offer = [this](auto start, std::optional<CardBankResultModel>& outcome) {
    const CardBankCallback ended = WhileAlive([this, &outcome](const CardBankResultModel* result, const APIError*) {
      if (!result) return;
      outcome = *result;
      Close();
    });
    return CardDetailViewMenu::Entry{true, [=, this] { start(FirstCard(), FirstCard()->CardCount, ended); }};
  };
  MenuEntries entries;
  entries.sale = offer(CardBankSaleOperator::StartSaleTask, results_.SaleResult);
  entries.withdraw = offer(CardBankWithdrawOperator::StartWithdrawTask, results_.WithdrawResult);
  return entries;
}

}  // namespace game
