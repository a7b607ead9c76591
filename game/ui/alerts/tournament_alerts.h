// The ready-made alerts of custom battles, the tag colosseum and stock challenges.
#pragma once

#include "game/ui/alerts/alert.h"

namespace game {

// A forward declaration is enough because the model is only taken by reference here; code that
// builds or reads one needs its full header.
class AbstractBattleAreaModel;

namespace AlertsFactory {

// The answer comes back through isPositive, which has no default, so a caller has to decide what
// happens on yes and on no. In the forms that default their CanvasAlert::Callback, leaving it out
// passes null.
Alert& ConfirmCancelCustomBattle(const std::function<void(bool)>& isPositive);
Alert& CreateBattleJoin(const std::string& battleName, int betBattleCoin,
                        const CanvasAlert::Callback& callback = nullptr);
// The time is in milliseconds, although the function's name speaks of minutes: ten minutes is
// passed as 600000, not as 10.
Alert& CreateReservationStartWithinMinutes(const std::string& battleName, double withinMilliSeconds,
                                           const std::function<void(bool)>& isPositive);
Alert& CreateConfirmInviteFriend(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCompleteInviteFriend(int count, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateAlreadyStarted(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRequiredCardNoPossessionJoinAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConceptErrorAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBanRequiredCardAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRequiredCardNoPossessionAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmRequiredCardRuleAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCupBanCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmReservation(const std::string& name, const std::function<void(bool)>& isPositive);
Alert& CreateOverlapReservation(const std::string& name, const std::function<void(bool)>& isPositive);
Alert& CreateCancelReservation(const std::string& name, const std::function<void(bool)>& isPositive);
Alert& CreateMaxReservation(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmOverlapSchedule(const std::function<void(bool)>& isPositive);
Alert& CreateCantSelectForTooMany(const std::string& title, int maxNum,
                                  const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCompleteTagColosseumSearchId(const std::string& playerName,
                                          const CanvasAlert::Callback& callback = nullptr);
Alert& CreateTagEstablished(const std::string& playerName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateTagEstablishFailed(const std::string& playerName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePartnerAlreadyEstablish(const std::string& playerName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCancelTagColosseumApply(const std::string& playerName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCompleteCancelTagColosseumApply(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmTagDisbandAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateTagDisbandCompleteAlert(const std::string& tagPlayerName, const CanvasAlert::Callback& callback = nullptr);
// Two strings of the same type stand side by side, the card first and the deck second; the
// compiler accepts them swapped.
Alert& CreateCardLendAlert(const std::string& cardName, const std::string& deckName,
                           const CanvasAlert::Callback& callback = nullptr);
// Takes no callback, so a caller that has to act on its closing must work through the returned
// Alert.
Alert& CreateAllLentCardsAlert();
// Both numbers convert to each other without an error, so their order matters at the call: the
// count first, the time second.
Alert& CreateComfirmChangeStockChallenge(int changeableCount, double toTime,
                                         const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRentalTutorialAlert(const CanvasAlert::Callback& callback = nullptr);
// The action has no default and receives no argument, so it cannot tell its caller how the alert
// was answered.
Alert& CreateEndOfMonthError(const std::function<void()>& action);
// The official rules: what they reset in a tournament's settings, and that a deck does not meet them.
Alert& IkusaRuleAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& DeckValidationAlert();

// isPromoter comes first and has no default, so a caller must say which case applies even when it
// needs no callback.
Alert& CreateAlreadyJoined(bool isPromoter, const CanvasAlert::Callback& callback = nullptr);

// Only in a pause of a tag colosseum that a battle term follows; else null.
Alert* CreateTagQuickSearchNextBattleAlertIfRequired(const AbstractBattleAreaModel& colosseum);

}  // namespace AlertsFactory

}  // namespace game
