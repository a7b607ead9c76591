// What the screens of many features do alike: open modals, pass the checks at the root of a tab, ask before a battle.
#pragma once

#include <functional>
#include <string>

#include "engine/run/routine.h"
#include "engine/run/task.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

struct APIError;
struct TutorialFlag;

// --- Modals. Each is destroyed before its `closed` is called.

void PresentModalWebViewController(DisplayObjectContainer& container, WebViewScreen page);
// On the modal layer. `closed` is not called once the screen is destroyed, nor when the page leads on to another one.
void PresentModalWebViewController(AppViewController& from, WebViewScreen page);
Task<> ReadWebPage(Content::Name content, std::string url = {});  // on the modal layer; ends when it is closed
void PresentCorvaneChannel(std::function<void(const WebViewResult&)> finishCallback = nullptr);
void PresentModalPurchaseController(PurchaseScreen purchase, Content::Name destinationContent = {});
void PresentEventDeckModalNavigationController(EventDeckScreen decks,
                                               int targetDeckNo = 0);  // `closed` comes first here
void PresentFavoriteModal(FavoriteScreen favorites);
void PresentUserDelete(UserDeleteScreen deletion);
// Ends when the player has closed them all, or has gone where one of them leads; at once without any. Those that are
// due are OfferManager::GetOfferWalls. The lock is off afterwards.
Task<> PresentOfferWalls(std::vector<OfferWallModel> walls);

// --- Steps for the appearance of a tab's root. They begin and end under the lock.

Steps CheckAssetLastModified();  // never ends when there is something to download: that leads back to the title
Steps CheckLoginBonus();
Steps CheckNews(bool required);
bool IsEventMovieDue();  // the home shows it by itself, and the news after it

// Says why a battle cannot begin, and offers what helps. No callback comes when a battle is pending or under penalty.
void CheckCanPlayBattle(AppViewController& from, int requireStamina, std::function<void(BattleDisableReason)> callback);

// Tells of the failure of a mode's request. While a class or a qualification is being decided, what the home knows is
// out of date too, and the player is led back there.
void ShowModeAPIError(AppViewController& screen, const APIError& error, bool isPop);

void ConfirmRequestMail(std::string callFrom);  // asks, then opens the mailer for the player's wishes

// Whether invitations to online battles may arrive.
void ConnectPvP();
void DisconnectPvP();

// Terms that the player accepts once, before he enters a kind of battle.
namespace AgreementController {

// True at once when the flag is complete already; agreeing completes it. Without a flag he is always asked.
Task<bool> Present(std::string title, std::string message, const TutorialFlag* tutorialFlag);

}  // namespace AgreementController

// The same for the modes whose rules change: first their terms, then the latest change, each unless he has agreed to
// it.
namespace AgreementMastersShiftController {

extern const char* const MastersShiftMessage;  // the change that most modes share

// With an address, the change has a button that shows its details.
Task<bool> Present(std::string title, std::string message, std::string mastersShiftMessage, std::string webViewURL,
                   TutorialFlag tutorialFlag);

}  // namespace AgreementMastersShiftController

// For the web screen of the news: marks them as read and asks for their address. Raises an APIErrorException.
Task<std::string> OpenNews();

}  // namespace game
