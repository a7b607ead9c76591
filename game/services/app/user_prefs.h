// Small values among the device's preferences. What is written with Set reaches the disk at once, what is written with
// Save… as a rule with the next of those, or with Save. A disk that refuses is reported.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

enum class CardSort;
enum class DeckKind;
enum class MissionType;
enum class ShopSalePeriods;
enum class ShopType;
enum class SkinCoinShopCharaSort;
enum class StockDeckSort;
enum class StockType;

namespace UserPrefs {

// Some keys hold a player's id. The UserManager tells whose; before a login both are 0.
struct Owner {
  std::uint64_t LoginUserId = 0, SessionUserId = 0;
};
void SetOwnerSource(std::function<Owner()> source);

std::uint64_t UserId();  // of the last login; 0: none
void SetUserId(std::uint64_t userId);
std::string DebugUserId(std::string_view serverType);  // "QA3"
void SetDebugUserId(std::string_view serverType, std::string_view userId);

// --- What was shown last, and when

double LoginBonusNextCheckTime();
void SetLoginBonusNextCheckTime(double time);
double NewsCheckedTime();
void SetNewsCheckedTime(double time);
double CorvaneChCheckedTime();
void SetCorvaneChCheckedTime(double time);
double GetCardMasterLastModified();
void SetCardMasterLastModified(double lastModified);
std::string ConfirmAssetBundleDownloadVersion();
void SetConfirmAssetBundleDownloadVersion(std::string_view version);
std::string EventMoviePlayVersion();
void SetEventMoviePlayVersion(std::string_view version);
bool ExistEventDeckRuleAlert(std::string_view battleId);
void SaveEventDeckRuleAlert(std::string_view battleId);
MissionType GetLastDisplayMissionType();
void SaveLastDisplayMissionType(MissionType type);
double GetLastForceDisplayMissionTime();
void SaveLastForceDisplayMissionTime(double time);
double GetLastDisplayAllMissionTime();
void SaveLastDisplayAllMissionTime(double time);

// --- What the player chose last

std::string InputPvPOpponentUserUqId();
void SetInputPvPOpponentUserUqId(std::string_view userUqId);
int CustomBattleMonthlyAchievementTabIndex();
void SetCustomBattleMonthlyAchievementTabIndex(int index);
std::string CustomBattleLastJoinedRequiredCardBattle();
void SetCustomBattleLastJoinedRequiredCardBattle(std::string_view battleId);
int GetLastUseDeckNo(std::string_view suffixKey);  // 1 at first
void SaveLastUseDeckNo(std::string_view suffixKey, int deckNo);
std::optional<std::string> GetLastUseTrialDeckId();
void SaveLastUseTrialDeckId(std::string_view trialDeckId);
DeckKind GetLastUseDeckKind();
void SaveLastUseDeckKind(DeckKind deckKind);
std::string GetFavoriteCardUqId();
void SaveFavoriteCardUqId(std::string_view uqId);
StockDeckSort GetStockDeckSort(StockType type);
void SaveStockDeckSort(StockDeckSort sortType, StockType type);

// A stored order that is none of `valid` reads as the first of them.
CardSort GetShopCardCardSort(std::span<const CardSort> valid, ShopType shopType, ShopSalePeriods period);
void SaveShopCardCardSort(CardSort cardSort, ShopType shopType, ShopSalePeriods period);
SkinCoinShopCharaSort GetSkinCoinShopCharaSort(std::span<const SkinCoinShopCharaSort> valid, ShopType shopType,
                                               ShopSalePeriods period);
void SaveSkinCoinShopCharaSort(SkinCoinShopCharaSort charaSort, ShopType shopType, ShopSalePeriods period);

// --- What is under way. The token gives access to an account, and lies in the protected storage

std::optional<std::string> ChangeDeviceActivateToken();
void SetChangeDeviceActivateToken(std::string_view token);
inline bool ExistChangeDeviceActivateToken() {
  return ChangeDeviceActivateToken().has_value();
}
void DeleteChangeDeviceActivateToken();
bool ExistTembrilChangeDeviceStartedFlag();
void SaveTembrilChangeDeviceStartedFlag();
void DeleteTembrilChangeDeviceStartedFlag();

// Purchases that the server has not heard of.
struct PurchaseSyncs {
  JsonNode Pending;     // an array, of everybody who has played here
  JsonNode Uncomplete;  // that player's own one; missing when there is none
};
PurchaseSyncs GetPurchaseSyncs(std::uint64_t userId);  // what is damaged is deleted
// Both at once, and so that they outlast a power cut and damage. Raises a FileError when the disk refuses.
void SavePurchaseSyncs(std::uint64_t userId, const PurchaseSyncs& purchases);

// This player's requests that pay and were not answered; missing when there are none.
JsonNode UnansweredRequests();
void SetUnansweredRequests(const JsonNode& requests, bool isForGood);  // then they outlast a power cut

bool GetClearCacheOnNextLaunch();
void SaveClearCacheOnNextLaunch(bool clearCacheOnNextLaunch);

// --- The whole store

void Save();
void DeleteKey(std::string_view key);
void DeleteUnimpotantPrefs();  // so that news and login bonus are asked for again
void DeleteUnUsedPrefs();      // of earlier versions
void DeleteAll();              // but everybody's purchases

}  // namespace UserPrefs
}  // namespace game
