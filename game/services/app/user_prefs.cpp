/*
 * Keeps small values under text keys in the platform's preferences, and the token for a change of
 * device in the protected storage. An accessor names or puts together its key, then goes through a
 * helper for its kind of value, which turns it into what the store can hold. Keys that belong to a
 * player are built from the Owner at the moment of the call, so SetOwnerSource has to come before
 * they can name anybody. SetText and Erase save at once, while SaveEnum leaves the value for a
 * later Save. Purchases go their own way, so that a failure reaches the caller.
 */
#include "game/services/app/user_prefs.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/device/player_prefs_utils.h"
#include "game/definitions/decks/stock_kinds.h"
#include "game/definitions/rewards/shop_item.h"
#include "game/services/app/protected_storage.h"

namespace game::UserPrefs {
namespace {

using Text = std::string_view;

// These texts are what the values lie under on players' devices. They keep their spelling even
// where it differs from the constant's name, since a changed text would lose what was stored
// before.
constexpr Text KEY_USER_ID = "_corvane_user_id_";
constexpr Text KEY_NEWS_CHECKED_TIME = "_DISPLAY_TIME_CACHE_KEY_";
constexpr Text KEY_CORVANE_CH_CHECKED_TIME = "_CORVANE_CH_DISPLAY_TIME_CACHE_KEY_";
constexpr Text KEY_INPUT_PVP_OPPENENT_USER_UQID = "_KEY_INPUT_PVP_OPPENENT_USER_UQID_";
constexpr Text KEY_CONFIRM_ASSETBUNDLE_DOWNLOAD_VERSION = "_ConfirmAssetBundleDownloadVersion";
constexpr Text KEY_EVENT_MOVIE_PLAY_VERSION = "_CPCollaboVersion";
constexpr Text KEY_CUSTOM_BATTLE_MONTHLY_ACHIEVEMENT_TAB_INDEX = "_CUSTOM_BATTLE_MONTHLY_ACHIEVEMENT_TAB_INDEX";
constexpr Text KEY_CUSTOM_BATTLE_LAST_JOINED_REQUIRED_CARD_BATTLE =
    "_KEY_CUSTOM_BATTLE_LAST_JOINED_REQUIRED_CARD_BATTLE";
constexpr Text KEY_CHANGE_DEVICE_ACTIVATE_TOKEN = "_KEY_CHANGE_DEVICE_ACTIVATE_TOKEN_";
constexpr Text KEY_TEMBRIL_CHANGE_DEVICE_STARTED_FLAG = "KEY_TEMBRIL_CHANGE_DEVICE_STARTED_FLAG";
constexpr Text KEY_PENDING_PURCHASE_SYNCS = "pending_purchase_syncs";
constexpr Text KEY_UNCOMPLETE_PURCHASE = "_KEY_UNCOMPLETE_PURCHASE_SYNC_JSON";  // behind a player's id
constexpr Text KEY_EVENT_DECK_RULE_ALERT = "KEY_EVENT_DECK_RULE_ALERT";
constexpr Text KEY_LAST_USE_TRIAL_DECK_ID = "KEY_LAST_USE_TRIAL_DECK_ID";
constexpr Text KEY_LAST_USE_DECK_KIND = "KEY_LAST_USE_DECK_TYPE";
constexpr Text KEY_LAST_DISPLAY_MISSION_TYPE = "KEY_LAST_DISPLAY_MISSION_TYPE";
constexpr Text KEY_LAST_FORCE_DISPLAY_MISSION_TIME = "KEY_FORCE_DISPLAY_MISSION_TIME";
constexpr Text KEY_LAST_DISPLAY_ALLMISSION_TIME = "KEY_LAST_DISPLAY_ALLMISSION_TIME";
constexpr Text KEY_CLEAR_CACHE_ON_NEXT_LAUNCH = "KEY_CLEAR_CACHE_ON_NEXT_LAUNCH";

// Empty until SetOwnerSource is called.
struct PrefsState {
  std::function<Owner()> owner;
};

// Asks the source anew at each call, so that keys follow a change of player. Without a source both
// ids are 0.
Owner CurrentOwner() {
  const auto& owner = LoopState<PrefsState>().owner;
  return owner ? owner() : Owner();
}

// --- Keys that are put together

std::string OwnKey(Text name) {
  // Player 42 gets "42 KEY_FAVORITE_CARD_UQID"; with no login the id in front is 0, so that values
  // stored then stay apart from those of a player.
  return NumberText(CurrentOwner().LoginUserId) + " " + std::string(name);
}
std::string DebugUserKey(Text serverType) {
  return "DebugUserId_" + std::string(serverType);
}
// Each suffix has a deck number of its own.
std::string DeckNoKey(Text suffix) {
  return "_LAST_DECK_NO_" + std::string(suffix);
}
std::string MasterKey() {
  return OwnKey("KEY_MASTER_CARD_LAST_MODIFIED");
}
std::string FavoriteKey() {
  return OwnKey("KEY_FAVORITE_CARD_UQID");
}
std::string UnansweredKey() {
  return OwnKey("KEY_UNANSWERED_REQUESTS");
}
// The enumerator's name is part of the key, so renaming one would lose its stored order.
std::string StockSortKey(StockType type) {
  return OwnKey("KEY_STOCK_DECK_SORT_").append(EnumName(type));
}
// The id is handed in, not taken from CurrentOwner. It stands in front, as in
// "42_KEY_UNCOMPLETE_PURCHASE_SYNC_JSON", so that IsOfPurchases can tell such keys by their end,
// whoever the player is.
std::string PurchaseKey(std::uint64_t userId) {
  return NumberText(userId).append(KEY_UNCOMPLETE_PURCHASE);
}
// Names the keys that DeleteAll spares. A new key for purchases has to be matched here too, or
// DeleteAll would take it along.
bool IsOfPurchases(Text key) {
  return key == KEY_PENDING_PURCHASE_SYNCS || key.ends_with(KEY_UNCOMPLETE_PURCHASE);
}

// Before a login the id of the last one is used instead of 0. When 42 played last, the key ends in
// 42 both before and after that player logs in again.
std::string LoginBonusKey() {
  const std::uint64_t loggedIn = CurrentOwner().LoginUserId;
  return "_LOGIN_BONUS_NEXT_CHECK_TIME_CACHE_KEY_v5_1_0_" + NumberText(loggedIn != 0 ? loggedIn : UserId());
}

// A shop without a known period has one order for the whole shop type; a known period adds "_" and
// its name, and so has its own.
std::string ShopSortKey(ShopType shopType, ShopSalePeriods period) {
  std::string key = OwnKey("KEY_SHOP_CARD_CARD_SORT").append(EnumName(shopType));
  if (period != ShopSalePeriods::UNKNOWN) key.append("_").append(EnumName(period));
  return key;
}

// --- Kinds of values

Preferences& Store() {
  return *GamePlatform().preferences;
}

// A FileError ends here with a report, so callers do not learn that the disk refused.
// SavePurchaseSyncs avoids this function for that reason.
void SaveOrReport(bool isForGood) {
  try {
    isForGood ? Store().SaveForGood() : Store().Save();
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
  }
}

double GetTime(Text key) {
  return PlayerPrefsUtils::GetDouble(Store(), key);
}
void SetTime(Text key, double time) {
  PlayerPrefsUtils::SetDouble(Store(), key, time);
}

void SetText(Text key, Text text) {
  Store().SetString(key, text);
  Save();
}

void Erase(Text key) {
  DeleteKey(key);
  Save();
}

// The number is cast without a check against the enumerators. Where it matters, as in GetShopSort,
// the result is compared with a list.
template <class Enum>
Enum GetEnum(Text key) {
  return static_cast<Enum>(Store().GetInt(key));
}

// What is stored is the enumerator's number, so renumbering an enum would give old values another
// meaning.
template <class Enum>
void SaveEnum(Text key, Enum value) {
  Store().SetInt(key, static_cast<int>(value));
}

// With valid orders 2 and 5, a stored 5 is returned and a stored 3 gives 2. An empty list means no
// check, and the stored value comes back as it is.
template <class Sort>
Sort GetShopSort(std::span<const Sort> valid, ShopType shopType, ShopSalePeriods period) {
  const Sort stored = GetEnum<Sort>(ShopSortKey(shopType, period));
  return valid.empty() || std::ranges::count(valid, stored) > 0 ? stored : valid.front();
}

// Nothing is stored for an UNKNOWN shop.
template <class Sort>
void SaveShopSort(Sort sort, ShopType shopType, ShopSalePeriods period) {
  if (shopType != ShopType::UNKNOWN) SaveEnum(ShopSortKey(shopType, period), sort);
}

// An empty text gives a missing node. Text that cannot be parsed is reported and erased on the
// disk too, so that the next read does not fail on it again.
JsonNode GetJson(Text key) {
  const std::string text = Store().GetString(key);
  try {
    return text.empty() ? JsonNode() : JsonNode::Parse(text);
  } catch (const JsonError& error) {
    CrashReportHelper::LogException(error);
    Erase(key);
    return {};
  }
}

}  // namespace

// The source is called whenever a key with an id is put together, so whatever it refers to has to
// live as long as it is set.
void SetOwnerSource(std::function<Owner()> source) {
  LoopState<PrefsState>().owner = std::move(source);
}

// The id is kept as text, and text that is no number reads as 0, the same as no login.
std::uint64_t UserId() {
  return TryReadNumber<std::uint64_t>(Store().GetString(KEY_USER_ID)).value_or(0);
}
void SetUserId(std::uint64_t userId) {
  SetText(KEY_USER_ID, NumberText(userId));
}
std::string DebugUserId(Text serverType) {
  return Store().GetString(DebugUserKey(serverType));
}
void SetDebugUserId(Text serverType, Text userId) {
  SetText(DebugUserKey(serverType), userId);
}

double LoginBonusNextCheckTime() {
  return GetTime(LoginBonusKey());
}
void SetLoginBonusNextCheckTime(double time) {
  SetTime(LoginBonusKey(), time);
}
double NewsCheckedTime() {
  return GetTime(KEY_NEWS_CHECKED_TIME);
}
void SetNewsCheckedTime(double time) {
  SetTime(KEY_NEWS_CHECKED_TIME, time);
}
double CorvaneChCheckedTime() {
  return GetTime(KEY_CORVANE_CH_CHECKED_TIME);
}
void SetCorvaneChCheckedTime(double time) {
  SetTime(KEY_CORVANE_CH_CHECKED_TIME, time);
}
double GetCardMasterLastModified() {
  return GetTime(MasterKey());
}
void SetCardMasterLastModified(double lastModified) {
  SetTime(MasterKey(), lastModified);
}
std::string ConfirmAssetBundleDownloadVersion() {
  return Store().GetString(KEY_CONFIRM_ASSETBUNDLE_DOWNLOAD_VERSION);
}
void SetConfirmAssetBundleDownloadVersion(Text version) {
  SetText(KEY_CONFIRM_ASSETBUNDLE_DOWNLOAD_VERSION, version);
}
std::string EventMoviePlayVersion() {
  return Store().GetString(KEY_EVENT_MOVIE_PLAY_VERSION);
}
void SetEventMoviePlayVersion(Text version) {
  SetText(KEY_EVENT_MOVIE_PLAY_VERSION, version);
}
// One battle is remembered at a time: after an alert is saved for another battle, the earlier one
// counts as not shown.
bool ExistEventDeckRuleAlert(Text battleId) {
  return Store().GetString(KEY_EVENT_DECK_RULE_ALERT) == battleId;
}
void SaveEventDeckRuleAlert(Text battleId) {
  Store().SetString(KEY_EVENT_DECK_RULE_ALERT, battleId);
}
MissionType GetLastDisplayMissionType() {
  return GetEnum<MissionType>(KEY_LAST_DISPLAY_MISSION_TYPE);
}
void SaveLastDisplayMissionType(MissionType type) {
  SaveEnum(KEY_LAST_DISPLAY_MISSION_TYPE, type);
}
double GetLastForceDisplayMissionTime() {
  return GetTime(KEY_LAST_FORCE_DISPLAY_MISSION_TIME);
}
void SaveLastForceDisplayMissionTime(double time) {
  SetTime(KEY_LAST_FORCE_DISPLAY_MISSION_TIME, time);
}
double GetLastDisplayAllMissionTime() {
  return GetTime(KEY_LAST_DISPLAY_ALLMISSION_TIME);
}
void SaveLastDisplayAllMissionTime(double time) {
  SetTime(KEY_LAST_DISPLAY_ALLMISSION_TIME, time);
}

std::string InputPvPOpponentUserUqId() {
  return Store().GetString(KEY_INPUT_PVP_OPPENENT_USER_UQID);
}
void SetInputPvPOpponentUserUqId(Text userUqId) {
  SetText(KEY_INPUT_PVP_OPPENENT_USER_UQID, userUqId);
}
int CustomBattleMonthlyAchievementTabIndex() {
  return Store().GetInt(KEY_CUSTOM_BATTLE_MONTHLY_ACHIEVEMENT_TAB_INDEX);
}
void SetCustomBattleMonthlyAchievementTabIndex(int index) {
  Store().SetInt(KEY_CUSTOM_BATTLE_MONTHLY_ACHIEVEMENT_TAB_INDEX, index);
  Save();
}
std::string CustomBattleLastJoinedRequiredCardBattle() {
  return Store().GetString(KEY_CUSTOM_BATTLE_LAST_JOINED_REQUIRED_CARD_BATTLE);
}
void SetCustomBattleLastJoinedRequiredCardBattle(Text battleId) {
  SetText(KEY_CUSTOM_BATTLE_LAST_JOINED_REQUIRED_CARD_BATTLE, battleId);
}
int GetLastUseDeckNo(Text suffixKey) {
  return Store().GetInt(DeckNoKey(suffixKey), 1);
}
void SaveLastUseDeckNo(Text suffixKey, int deckNo) {
  Store().SetInt(DeckNoKey(suffixKey), deckNo);
}
// HasKey tells an id that was never saved from one that was saved empty.
std::optional<std::string> GetLastUseTrialDeckId() {
  if (!Store().HasKey(KEY_LAST_USE_TRIAL_DECK_ID)) return std::nullopt;
  return Store().GetString(KEY_LAST_USE_TRIAL_DECK_ID);
}
void SaveLastUseTrialDeckId(Text trialDeckId) {
  Store().SetString(KEY_LAST_USE_TRIAL_DECK_ID, trialDeckId);
}
DeckKind GetLastUseDeckKind() {
  return GetEnum<DeckKind>(KEY_LAST_USE_DECK_KIND);
}
void SaveLastUseDeckKind(DeckKind deckKind) {
  SaveEnum(KEY_LAST_USE_DECK_KIND, deckKind);
}
std::string GetFavoriteCardUqId() {
  return Store().GetString(FavoriteKey());
}
void SaveFavoriteCardUqId(Text uqId) {
  Store().SetString(FavoriteKey(), uqId);
}
StockDeckSort GetStockDeckSort(StockType type) {
  return GetEnum<StockDeckSort>(StockSortKey(type));
}
void SaveStockDeckSort(StockDeckSort sortType, StockType type) {
  SaveEnum(StockSortKey(type), sortType);
}

CardSort GetShopCardCardSort(std::span<const CardSort> valid, ShopType shopType, ShopSalePeriods period) {
  return GetShopSort(valid, shopType, period);
}
void SaveShopCardCardSort(CardSort cardSort, ShopType shopType, ShopSalePeriods period) {
  SaveShopSort(cardSort, shopType, period);
}
SkinCoinShopCharaSort GetSkinCoinShopCharaSort(std::span<const SkinCoinShopCharaSort> valid, ShopType shopType,
                                               ShopSalePeriods period) {
  return GetShopSort(valid, shopType, period);
}
void SaveSkinCoinShopCharaSort(SkinCoinShopCharaSort charaSort, ShopType shopType, ShopSalePeriods period) {
  SaveShopSort(charaSort, shopType, period);
}

// An empty text counts as no token, which is what DeleteChangeDeviceActivateToken relies on.
std::optional<std::string> ChangeDeviceActivateToken() {
  std::string token = DeviceProtectedStorage().GetString(KEY_CHANGE_DEVICE_ACTIVATE_TOKEN);
  if (token.empty()) return std::nullopt;
  return token;
}
// The protected storage has a Save of its own; the one of this namespace works on the ordinary
// preferences.
void SetChangeDeviceActivateToken(Text token) {
  DeviceProtectedStorage().SetString(KEY_CHANGE_DEVICE_ACTIVATE_TOKEN, token);
  DeviceProtectedStorage().Save();
}
void DeleteChangeDeviceActivateToken() {
  SetChangeDeviceActivateToken("");
}
// Whatever text is stored counts as set, not just "true".
bool ExistTembrilChangeDeviceStartedFlag() {
  return !Store().GetString(KEY_TEMBRIL_CHANGE_DEVICE_STARTED_FLAG).empty();
}
void SaveTembrilChangeDeviceStartedFlag() {
  SetText(KEY_TEMBRIL_CHANGE_DEVICE_STARTED_FLAG, "true");
}
void DeleteTembrilChangeDeviceStartedFlag() {
  Erase(KEY_TEMBRIL_CHANGE_DEVICE_STARTED_FLAG);
}

// Pending is an array in every case, so callers can add to it: a missing, damaged or otherwise
// shaped value becomes an empty one. Uncomplete may be a missing node.
PurchaseSyncs GetPurchaseSyncs(std::uint64_t userId) {
  const JsonNode pending = GetJson(KEY_PENDING_PURCHASE_SYNCS);
  return {pending.Kind() == JsonKind::Array ? pending : JsonNode::Array(), GetJson(PurchaseKey(userId))};
}
void SavePurchaseSyncs(std::uint64_t userId, const PurchaseSyncs& purchases) {
  Store().SetString(KEY_PENDING_PURCHASE_SYNCS, purchases.Pending.Write(JsonScalars::Typed));
  // Without an uncomplete purchase the key has to go, or the next read would bring back one that
  // is already settled.
  if (purchases.Uncomplete)
    Store().SetString(PurchaseKey(userId), purchases.Uncomplete.Write(JsonScalars::Typed));
  else
    DeleteKey(PurchaseKey(userId));
  // One save covers both keys. It is called directly, because SaveOrReport would swallow the
  // FileError that the caller must see.
  Store().SaveForGood();
}

JsonNode UnansweredRequests() {
  return GetJson(UnansweredKey());
}
// A missing node deletes the key. Unlike with purchases, a disk that refuses is only reported,
// even when saving for good.
void SetUnansweredRequests(const JsonNode& requests, bool isForGood) {
  requests ? Store().SetString(UnansweredKey(), requests.Write(JsonScalars::Typed)) : DeleteKey(UnansweredKey());
  SaveOrReport(isForGood);
}

bool GetClearCacheOnNextLaunch() {
  return Store().GetInt(KEY_CLEAR_CACHE_ON_NEXT_LAUNCH) == 1;
}
// The bool is stored as 1 or 0, and GetClearCacheOnNextLaunch takes just 1 for yes. A Save has to
// follow before the game ends.
void SaveClearCacheOnNextLaunch(bool clearCacheOnNextLaunch) {
  Store().SetInt(KEY_CLEAR_CACHE_ON_NEXT_LAUNCH, clearCacheOnNextLaunch);
}

void Save() {
  SaveOrReport(false);
}

// Does not save; Erase is the variant that does.
void DeleteKey(Text key) {
  Store().DeleteKey(key);
}

// The login bonus goes only for the player whom LoginBonusKey names at this moment. The mission
// type is set back to its zero value, not deleted.
void DeleteUnimpotantPrefs() {
  DeleteKey(KEY_NEWS_CHECKED_TIME);
  DeleteKey(LoginBonusKey());
  SaveLastDisplayMissionType(MissionType());
}

void DeleteUnUsedPrefs() {
  // Each of these names also had a counter, such as "_PvPPromoNotification_Count".
  for (const std::string key : {"_MissionBeginnerNotification_", "_PvPPromoNotification_", "_FirstPlayNotification_"}) {
    DeleteKey(key);
    DeleteKey(key + "Count");
  }
  // This key has no "_" and no stock type at its end, so the orders under StockSortKey stay.
  DeleteKey(OwnKey("KEY_STOCK_DECK_SORT"));
}

// The predicate picks what is kept, not what is deleted.
void DeleteAll() {
  Store().DeleteAll(IsOfPurchases);
  SaveOrReport(true);
}

}  // namespace game::UserPrefs
