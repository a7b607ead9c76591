// The operations of the SDK that this game uses. Those that return nothing are sent at once and have no answer.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/services/sdk/tembril.h"

namespace game {

using SdkText = std::optional<std::string>;
using SdkTexts = std::optional<std::vector<std::string>>;
using SdkNumbers = std::optional<std::vector<int>>;

struct TembrilProductCriteria {
  int CurrencyId = 0;
  std::optional<int> Label = {};
  int ProductType = 0;
  SdkText MasterGroupName = {};
};

struct TembrilInventoryCriteria {
  static constexpr int TYPE_ALL = -1;

  bool OnlyUnreceived = false;
  int Type = TYPE_ALL;
  SdkNumbers Types = {};
};

// Who the player on this device is. Answers hold "player_id".
namespace TembrilUserToken {

TembrilCall CreatePlayer();
TembrilCall GetPlayerStatus();
void ClearDeviceLoginData();
TembrilCall ClearDeviceLoginDataWithLog();
TembrilCall CreatePlayerFromPassphraseWithPlayerId(int originalPlayerId, const SdkText& passphrase,
                                                   bool keepOtherPlayerDevices = false);

}  // namespace TembrilUserToken

// The answer holds "tembril_player_game_linkage_token", by which the game server checks who he is.
namespace TembrilGameServerLinkage {

TembrilCall GetLinkagePlayerToken();

}  // namespace TembrilGameServerLinkage

namespace TembrilPayment {

TembrilCall GetProducts(const TembrilProductCriteria* criteria, int page, int ipp);
TembrilCall Purchase(int productId, int quantity, int currencyId);
TembrilCall GetRemainingForCurrencyIds(const SdkNumbers& ids);
TembrilCall GetPurchasingStatus();
TembrilCall Recover();
TembrilCall GetTransactionState(const SdkNumbers& productIds);

}  // namespace TembrilPayment

namespace TembrilPlatformPayment {

TembrilCall Recover();

}  // namespace TembrilPlatformPayment

// Rewards that wait for the player, as from the web store.
namespace TembrilInventory {

TembrilCall GetInventories(int page, int ipp, const TembrilInventoryCriteria* criteria);

}  // namespace TembrilInventory

namespace TembrilBirthday {

TembrilCall SetBirthday(int year, int month);
TembrilCall GetAgeZone();

}  // namespace TembrilBirthday

}  // namespace game
