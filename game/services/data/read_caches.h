// What the player has seen of each feature, for the "new" badges and for alerts that are shown once. A screen notes
// when it was read, and later compares that with the time of the feature's last change. All times are the server's; all
// but the last cache here lie in the UserCache.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

enum class DeckKind;
enum class ProfileCardItemCategory;
enum class ShopSalePeriods;
struct CardBoxState;

// The time at which one thing was read.
struct ReadMark {
  // What it means that there is none.
  enum class Never {
    Old,    // as if it was read in 1970
    New,    // whatever the time of the change
    Adopt,  // what is there at the first look is not new, and is noted as read
  };

  std::string Group, Key;
  Never IfNever = Never::Old;

  void Save(double now) const;
  double Time() const;  // 0: never
  bool IsNew(double changedTime) const;
};

namespace AprilFoolCache {
void Read();
bool Exists();
void Clear();
}  // namespace AprilFoolCache

namespace BattleRuleAlertCache {
void ReadBattleRule(std::string_view id, double toTime);
bool Exists(std::string_view id);
void RemoveExpireBattleRule(double now);
}  // namespace BattleRuleAlertCache

namespace BattleStageCache {
void ReadBattleStageUnlock(std::string_view id, double toTime);  // -1: for ever
bool ExistsBattleStageUnlock(std::string_view id);
void RemoveExpireBattleStageUnlock(double now);
}  // namespace BattleStageCache

// The pages at which three guides were left, from 1.
namespace ClassMatchCache {
int RulePage();
int GloryRulePage();
int TopPage();
void SaveRulePage(int page);
void SaveGloryRulePage(int page);
void SaveTopPage(int page);
void SaveStockEventId(std::string_view id);
void RemoveStockEventId();
bool SavedStockEventIdExists();
}  // namespace ClassMatchCache

namespace CollaboCache {
ReadMark PortalWebView();
}

namespace DeckDatabaseCache {
ReadMark Top();
ReadMark Database(std::string_view databaseId);
}  // namespace DeckDatabaseCache

namespace EventPortalCache {
void ReadWebview(double now, std::string_view portalId);
bool IsNewIconRequired(std::string_view portalId, double infoUpdateTime);
void CleanUp(std::string_view portalId);  // forgets the portals before this one
}  // namespace EventPortalCache

namespace GachaTicketCache {

// What the reminders need of a ticket that the player holds.
struct GachaTicketJSON {
  std::string GachaTicketId, GachaTicketName;
  int GachaTicket = 0;  // how many
  double AvailableFromTime = 0, AvailableToTime = 0;
  bool NotificationStart = false, NotificationBeforeEnd = false;
};

ReadMark List(std::string_view key);
ReadMark Opened();
ReadMark Closed();
bool IsNewAllGachaticket(double openedLatestTime, double closedLatestTime);
void UpdateCachedGachaTicketList(double now, const std::vector<JsonNode>& updatedTickets);  // as the server sends them
// The ticket whose reminder comes next.
std::optional<GachaTicketJSON> GetCachedGachaTicketForNotification(
    double now, const std::function<double(const GachaTicketJSON&)>& timeOf);

}  // namespace GachaTicketCache

namespace SkarvelCache {
ReadMark Portal();
ReadMark Top();
ReadMark Banner(std::string_view bannerId);
}  // namespace SkarvelCache

namespace OfferCache {

inline constexpr std::string_view IS_FIRST_GET_CARD_IDS = "IS_FIRST_GET_CARD_IDS",
                                  READ_OFFER_WALL_IDS = "READ_OFFER_WALL_IDS";

void SaveOfferId(std::string_view key, std::string_view id);
void RemoveOfferId(std::string_view key, std::string_view id);
bool Exists(std::string_view key, std::string_view id);
bool ExistsAll(std::string_view key, const std::vector<std::string>& ids);
std::optional<std::string> First(std::string_view key, const std::vector<std::string>& ids);
inline void SaveIsFirstGetCardId(std::string_view cardId) {
  SaveOfferId(IS_FIRST_GET_CARD_IDS, cardId);
}
inline void RemoveIsFirstGetCardId(std::string_view cardId) {
  RemoveOfferId(IS_FIRST_GET_CARD_IDS, cardId);
}
inline void SaveReadOfferWallId(std::string_view wallId) {
  SaveOfferId(READ_OFFER_WALL_IDS, wallId);
}
inline void RemoveReadOfferWallId(std::string_view wallId) {
  RemoveOfferId(READ_OFFER_WALL_IDS, wallId);
}

}  // namespace OfferCache

namespace PanelMissionCache {
ReadMark Info();
bool IsFirstTimeTutorial(std::string_view panelId);
void SaveTutorialPanelId(std::string_view panelId);
}  // namespace PanelMissionCache

namespace ProfileCache {

ReadMark TagList();
ReadMark LevelUpAlert();
ReadMark TagAchievement();
ReadMark SkinCoinShop();
ReadMark SkinCoinShopCategory(std::string_view category);
ReadMark LikeReceive();
bool IsNewTag(double fromTime);  // got since the list was read
inline bool IsUp(double lastGetTime) {
  return IsNewTag(lastGetTime);
}
bool LevelUpAlertRequired(double lastLevelUpTime);
void SaveLikeCount(int count);
int IncreasedLikeCount(int count);
void SaveReadTitleEdit(bool isRead);
bool IsReadTitleEdit();

}  // namespace ProfileCache

namespace ReadCache {
void SaveRead(std::string_view key, double readTime);
bool IsAlreadyRead(std::string_view key, double from, double to);
}  // namespace ReadCache

namespace ShopStatusCache {

// When goods were last added.
struct CardTimes {
  double CardTermLatestTime = 0, CardPermanentLatestTime = 0;
};
struct EventCoin {
  std::string EventCoinId;
  double ItemLatestTime = 0;
};
struct PurchaseTab {
  CardTimes CardTrade, ReverseCoin;
  double ReverseCoinEventLatestTime = 0, BattleCoinCardLatestTime = 0;
  std::vector<double> RoyalMedalCardLatestTimes;
  std::vector<EventCoin> EventCoins;
};

ReadMark CardTradeCard(ShopSalePeriods period);
ReadMark ReverseCoinCard(ShopSalePeriods period);
ReadMark ReverseCoinEvent();
ReadMark BattleCoinCard();
ReadMark RoyalMedalCard(int medal);  // from 1 to 3
ReadMark ShopTopPack();
std::optional<ReadMark> SkinCoinShop(ProfileCardItemCategory category, ShopSalePeriods period);

bool IsNewCardTradeCard(CardTimes times);
bool IsNewReverseCoinCard(CardTimes times);
bool IsNewRoyalMedalCard(const std::vector<double>& latestTimes);
bool IsNewSkinCoinShop(ProfileCardItemCategory category, ShopSalePeriods period, double time);
bool IsNewPackTab(double latestTime, bool isExistsNewPack);
bool IsNewPurchaseTab(const PurchaseTab& tab);

void SaveEventCoinItem(std::string_view eventCoinId, double now);
bool IsNewEventCoinItem(std::string_view eventCoinId, double latestTime);
std::vector<bool> EventCoinNewFlags(const std::vector<EventCoin>& coins);
void RemoveCloseEventCoinItemCache(const std::vector<std::string>& openEventCoinIds);

}  // namespace ShopStatusCache

// A pack is known by the platform's key for it and by the start of its sale.
namespace StructureSetCache {
void Migrate();
bool NewPackExists(double now, double structureSetLatestTime);
void ReadStructureSet(double structureSetLatestTime);
bool IsNewStructurePack(std::string_view tembrilUniqueKey, double fromTime);
void ReadStructurePack(std::string_view tembrilUniqueKey, double fromTime);
void RemoveOldStructurePackCaches(const std::vector<std::string>& currentKeys);
}  // namespace StructureSetCache

namespace TagColosseumCache {
ReadMark RentalRequest();
ReadMark LendCards();
void SaveReadReceiveTime(double now, DeckKind deckKind);
bool IsNewReceive(double time, DeckKind deckKind);
void SaveRentalCards(const std::vector<std::string>& rentalCardUqIds, DeckKind deckKind);
std::vector<std::string> LoadRentalCards(DeckKind deckKind);
}  // namespace TagColosseumCache

namespace ViewingCache {
ReadMark Top();
}

enum class CardBoxCacheKey { DECK_EDIT, POWER_UP_MATERIAL, POWER_UP_MATERIAL_SAME_SKILL };

// The tabs of a list of cards between two visits, in memory.
namespace CardBoxStateCache {

using States = std::vector<std::shared_ptr<CardBoxState>>;

States Get(CardBoxCacheKey key);
void Set(CardBoxCacheKey key, States states);
void Unset(CardBoxCacheKey key);
void UnsetAll();

}  // namespace CardBoxStateCache
}  // namespace game
