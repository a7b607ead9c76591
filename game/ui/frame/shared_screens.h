// The screens and flows of features that the frame itself opens, as entries of the table of screens.
//
// A modal calls its callback when it is done, and is destroyed by whoever opened it; that of the decks ends itself.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/models/missions/offer_wall.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class AppViewController;
class AbstractBattleAreaModel;
class MainTabBarController;
class NavigationEventBroker;
struct AbstractPvPReadyInfoModel;
struct ImmutablePurchaseSaleModel;

// --- Screens

// What a page said when it closed itself; empty when the player closed it.
struct WebViewResult {
  std::string text{};
  std::map<std::string, std::string> values{};
};

// A web page in a stack of its own.
struct WebViewScreen {
  Content::Name content{};  // without one any page, WEBVIEW
  std::string url{};        // empty: the content says which page it is
  std::string hash{};
  std::function<void(const WebViewResult&)> closed{};
  JsonNode context{};                                                // for the page, when it asks
  std::function<bool(const std::string& page)> moveToContentHook{};  // true: the opener follows that link himself
};

struct PurchaseScreen {
  bool closeOnPurchased = false;
  bool connectLiveServerOnDestroy = true;
  std::shared_ptr<const ImmutablePurchaseSaleModel> saleProduct{};  // a pack; none: star pieces
  std::function<void(bool purchased, Content::Name toContent)> closed{};
};

struct EventDeckScreen {
  DeckKind targetDeckKind = DeckKind::UNKNOWN;
  PvPReadyType targetPvPReadyType = PvPReadyType::UNKNOWN;
  std::shared_ptr<const AbstractBattleAreaModel> targetBattleArea{};
  bool connectLiveServerOnDismiss = false;
  bool clearAllMaterialsOnDestroy = false;
  std::function<void(Content::Name toContent)>
      closed{};  // where the main screens have gone meanwhile; UNKNOWN: nowhere
};

struct FavoriteScreen {
  std::function<void(bool isChanged)> closed{};
};

// What is offered to a player who has got a card for the first time, one board after another. PresentOfferWalls
// (screen_operations.h) shows it and goes where it leads.
struct OfferWallScreen {
  std::vector<OfferWallModel> walls;
  std::function<void(const std::string& link)> closed{};  // of the board whose button ended it; else empty
};

struct UserDeleteScreen {
  std::function<void(bool isDeleted)> closed{};
};

// The layer above the tabs on which players meet before an online battle. It is an IReadyLayer.
struct ReadyLayerScreen {
  MainTabBarController& tabBarController;
};

struct IReadyLayer {
  virtual ~IReadyLayer() = default;
  virtual bool RunningReadyProccess() const = 0;
  virtual void StartReady(PvPReadyType type, std::shared_ptr<AbstractPvPReadyInfoModel> info) = 0;  // its first screen
};

// --- Flows. Each calls `done` exactly once, unless the main scene ends before.

struct LoginBonusFlow {
  std::function<void()> done;
};

// Finishes purchases that were interrupted.
struct PurchaseRecoveryFlow {
  DisplayObjectContainer& container;
  bool isAskedFor;  // from the title's support menu: it logs in, asks the store, and tells its result
  std::function<void()> done;
};

NAMED_ENUM(StaminaRecoveryReason, UNKNOWN = 0, BATTLE = 1);

struct StaminaRecoveryFlow {
  StaminaRecoveryReason reason;
  std::function<void(bool isRecovered)> done;
};

struct AddMaxBoxSlotFlow {
  std::function<void(bool isExpanded)> done;
};

// Another try of a lost battle, for star pieces.
struct ContinueGameFlow {
  std::function<void()> used;  // as soon as they are spent
  std::function<void(bool isUsed)> done;
};

// Tells that the card box is too full, and offers what helps.
struct MaxBoxSlotFlow {
  std::function<void(bool isExpanded)> done;
};

NAMED_ENUM(BattleDisableReason, OK = 0, MAX_BOX_SLOT = 1, STAMINA_SHORT = 2, STAMINA_CONSUMED = 3,
           EXIST_UNCOMPLETE_CPU_BATTLE = 4, PVP_PENALTY_NOW = 5, PVP_PENALTY_RESULT = 6);

struct CanBattleFlow {
  int requireStamina;
  std::function<void(BattleDisableReason)> done;
};

// Builds the card detail once, so that it opens without a wait later. It ends within the call.
struct PrepareCardDetailFlow {};

// The picture with its sound, or else the movie, with which an event ends.
struct EventEndingFlow {
  std::string picture, sound, movieUrl;
  std::function<void()> done;
};

// The first steps of a new player.
struct IntroFlow {
  DisplayObjectContainer& container;
  std::function<void()> done;
};

// Gives the scripted first battle its stage, its decks and its words.
struct PrepareFirstPlayFlow {
  std::function<void()> done;
};

struct TribeTestFlow {
  DisplayObjectContainer& container;
  NavigationEventBroker& publisher;
  std::function<void(bool isChosen)> done;  // false: the player went back
};

}  // namespace game
