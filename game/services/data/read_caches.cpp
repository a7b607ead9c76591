/*
 * Remembers on the device what the player has already seen, so that badges and alerts appear only
 * for what is new. Nearly everything goes through UserCache under a group and a key, in two main
 * shapes: a ReadMark is a single time to compare with the time of the latest change, and an
 * IdTable is one object of values by id. The namespaces choose the keys and the rule for things
 * never read. Renaming a key or group makes the game forget what was stored under it.
 * CardBoxStateCache alone lives in memory, in LoopState.
 */
#include "game/services/data/read_caches.h"

#include <algorithm>
#include <map>

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/version.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/definitions/rewards/shop_item.h"
#include "game/models/profile/profile_card_kinds.h"
#include "game/services/app/app_cache.h"
#include "game/services/server/api_clock.h"

namespace game {
namespace {

using Text = std::string_view;
using JsonNodeUtils::ToValue;
using enum ReadMark::Never;

// Values by id, as one object under one key.
struct IdTable {
  // Views only, so the texts must outlive the table: literals for the constants, the caller's key
  // for a table made within a call.
  Text group, key;

  JsonNode Node() const { return UserCache::GetNode(group, key); }
  bool Has(Text id) const { return Node().Has(id); }
  // An id that is absent, or whose value is no number, counts as time 0.
  double TimeOf(Text id) const { return APIClock::Happened(ToValue(Node()[id], 0.0)); }

  void Put(Text id, JsonNode value) const {
    // The whole object is read, changed and written back; anything stored that is not an object is
    // replaced by a fresh one.
    JsonNode table = Node().Kind() == JsonKind::Object ? Node() : JsonNode::Object();
    UserCache::AddNode(group, key, table.Set(id, std::move(value)));
  }
  void Remove(Text id) const {
    // The check avoids a write when there is nothing to remove.
    if (Has(id)) Put(id, {});
  }
  void RemoveIf(const std::function<bool(Text id, double time)>& isGone) const {
    for (const JsonMember& entry : Node().Members()) {  // a copy
      // A value that is no number is judged as time 0, so the rules for expiry see it as long
      // past. Each removal writes the table anew.
      if (isGone(entry.Key(), ToValue(entry.value, 0.0))) Remove(entry.Key());
    }
  }
};

}  // namespace

void ReadMark::Save(double now) const {
  // A mark without a key stands for nothing to remember: it is not saved, and IsNew gives false
  // for it.
  if (!Key.empty()) UserCache::SetDouble(Group, Key, now);
}

double ReadMark::Time() const {
  return APIClock::Happened(UserCache::GetDouble(Group, Key));
}

// Compares the time of reading with that of the last change: read at 100, a change at 150 is new,
// one at 100 is not. IfNever decides when there is no reading yet. Asking can write, see below.
bool ReadMark::IsNew(double changedTime) const {
  if (Key.empty()) return false;
  // The first time asked, the present state is taken as read: a change at 100 is saved and not
  // reported, and a later one at 150 is. Without the save, old content would look new to a player
  // who has just arrived.
  if (IfNever == Adopt && Time() <= 0) {
    Save(changedTime);
    return false;
  }
  // With New, something never read is new even if its change time is 0, which the plain comparison
  // would miss.
  return (IfNever == New && Time() == 0) || Time() < changedTime;
}

namespace AprilFoolCache {

// The version is the stored value, not part of the key, so changing it makes the alert unread
// again.
constexpr Text GROUP = "aprilfool", KEY = "read_alert", VERSION = "8.3.0";

void Read() {
  UserCache::Add(GROUP, KEY, VERSION);
}
bool Exists() {
  return UserCache::IsEqualValue(GROUP, KEY, VERSION);
}
void Clear() {
  UserCache::RemoveGroup("toad");
  UserCache::RemoveGroup(GROUP);
}

}  // namespace AprilFoolCache

namespace BattleRuleAlertCache {

constexpr IdTable SHOWN{"battlerule", "READ_BATTLE_RULE_ALERT"};

void ReadBattleRule(Text id, double toTime) {
  // Stores when the rule ends, not when it was read, so that RemoveExpireBattleRule can tell which
  // entries are over.
  SHOWN.Put(id, toTime);
}
bool Exists(Text id) {
  return SHOWN.Has(id);
}
void RemoveExpireBattleRule(double now) {
  // An entry that ends exactly now stays.
  SHOWN.RemoveIf([now](Text, double end) { return end < now; });
}

}  // namespace BattleRuleAlertCache

namespace BattleStageCache {

constexpr IdTable SHOWN{"battle_stage", "read_battle_stage_unlock"};

void ReadBattleStageUnlock(Text id, double toTime) {
  SHOWN.Put(id, toTime);
}
bool ExistsBattleStageUnlock(Text id) {
  return SHOWN.Has(id);
}
void RemoveExpireBattleStageUnlock(double now) {
  // A negative end such as -1 means no end and is kept, while the battle rules above would drop
  // it.
  SHOWN.RemoveIf([now](Text, double end) { return end > -1 && end < now; });
}

}  // namespace BattleStageCache

namespace ClassMatchCache {
namespace {

constexpr Text GROUP = "class_match", RULE = "read_battle_rule_key", GLORY_RULE = "read_glory_rule_key";
constexpr Text TOP = "read_top_page_key", STOCK_EVENT = "stock_event_id";
// The page given when none has been saved.
constexpr int USAGE_PAGE = 1;

int Page(Text key) {
  UserCache::Remove(GROUP, "released_first_access_key");  // of an earlier version
  return UserCache::AsInt(GROUP, key, USAGE_PAGE);
}

}  // namespace

int RulePage() {
  return Page(RULE);
}
int GloryRulePage() {
  return Page(GLORY_RULE);
}
int TopPage() {
  return Page(TOP);
}
void SaveRulePage(int page) {
  UserCache::Add(GROUP, RULE, NumberText(page));
}
void SaveGloryRulePage(int page) {
  UserCache::Add(GROUP, GLORY_RULE, NumberText(page));
}
void SaveTopPage(int page) {
  UserCache::Add(GROUP, TOP, NumberText(page));
}
void SaveStockEventId(Text id) {
  UserCache::Add(GROUP, STOCK_EVENT, id);
}
void RemoveStockEventId() {
  UserCache::Remove(GROUP, STOCK_EVENT);
}
bool SavedStockEventIdExists() {
  // An empty id counts the same as none saved.
  return !UserCache::Get(GROUP, STOCK_EVENT).value_or("").empty();
}

}  // namespace ClassMatchCache

ReadMark CollaboCache::PortalWebView() {
  return {"collabo_portal", "read_portal_webview_time"};
}

ReadMark DeckDatabaseCache::Top() {
  return Database("top");
}
ReadMark DeckDatabaseCache::Database(Text databaseId) {
  // Top lies in the same group under "top", so no database may have that id.
  return {"deck_database", std::string(databaseId), New};
}

namespace EventPortalCache {
namespace {

ReadMark Portal(Text portalId) {
  // The portal's id is itself the group, so all that is kept for a portal can be dropped at once
  // in CleanUp.
  return {std::string(portalId), "read_webview_time"};
}

}  // namespace

void ReadWebview(double now, Text portalId) {
  Portal(portalId).Save(now);
  // CleanUp needs this to find the portal whose group has to go once another takes its place.
  UserCache::Add("last_portal", "portal_id", portalId);
}

bool IsNewIconRequired(Text portalId, double infoUpdateTime) {
  // A time of 0 or less means there is no news; checking it first also keeps such a time away from
  // the mark.
  return infoUpdateTime > 0 && Portal(portalId).IsNew(infoUpdateTime);
}

void CleanUp(Text portalId) {
  for (Text old : {"cp201904gw", "cp201907summer", "cp202001anniv"}) UserCache::RemoveGroup(old);
  const auto last = UserCache::Get("last_portal", "portal_id");
  // The group of the last portal read goes only when the current one differs; otherwise its
  // reading time is still needed.
  if (last && *last != portalId) UserCache::RemoveGroup(*last);
}

}  // namespace EventPortalCache

namespace GachaTicketCache {
namespace {

constexpr Text GROUP = "gacha_ticket", LIST = "gachaticket_list";

GachaTicketJSON ReadTicket(const JsonNode& node) {
  return {ToValue(node["gacha_ticket_id"], ""),
          ToValue(node["gacha_ticket_name"], ""),
          ToValue(node["gacha_ticket_after"], ToValue(node["gacha_ticket"], -1)),
          ToValue(node["available_from_time"], 0.0),
          ToValue(node["available_to_time"], 0.0),
          ToValue(node["notification_start"], false),
          ToValue(node["notification_before_end"], false)};
}

// Writes the count as gacha_ticket alone; ReadTicket falls back to that name when the list is
// loaded again.
JsonNode ToJSON(const GachaTicketJSON& ticket) {
  return JsonNode::Object({{"gacha_ticket_id", ticket.GachaTicketId},
                           {"gacha_ticket_name", ticket.GachaTicketName},
                           {"gacha_ticket", ticket.GachaTicket},
                           {"available_from_time", ticket.AvailableFromTime},
                           {"available_to_time", ticket.AvailableToTime},
                           {"notification_start", ticket.NotificationStart},
                           {"notification_before_end", ticket.NotificationBeforeEnd}});
}

std::vector<GachaTicketJSON> StoredTickets() {
  std::vector<GachaTicketJSON> tickets;
  try {
    for (const JsonNode& node : JsonNode::Parse(UserCache::Get(GROUP, LIST).value_or("{}"))["list"].Items())
      tickets.push_back(ReadTicket(node));
  } catch (const JsonError& error) {
    // A list that cannot be parsed is logged and treated as empty, so that the next update can
    // write a good one.
    CrashReportHelper::LogException(error);
  }
  return tickets;
}

bool IsOfUse(const GachaTicketJSON& ticket, double now) {
  // Some tickets must be left, and the start or the end must still lie ahead. A start at 100 with
  // an end of 0 is of use at 50 through the first test, but not at 150.
  return ticket.GachaTicket > 0 && (now < ticket.AvailableFromTime || now < ticket.AvailableToTime);
}

}  // namespace

ReadMark List(Text key) {
  return {std::string(GROUP), std::string(key)};
}
ReadMark Opened() {
  return List("read_gachaticket_opened");
}
ReadMark Closed() {
  return List("read_gachaticket_closed");
}
bool IsNewAllGachaticket(double openedLatestTime, double closedLatestTime) {
  return Opened().IsNew(openedLatestTime) || Closed().IsNew(closedLatestTime);
}

// Merges the update into the stored list; tickets it does not mention stay. With A 2 and B 1
// stored, an update of A to 0 and C to 3 leaves B 1 and C 3, if their periods are not over.
void UpdateCachedGachaTicketList(double now, const std::vector<JsonNode>& updatedTickets) {
  std::vector<GachaTicketJSON> tickets = StoredTickets();
  for (const JsonNode& node : updatedTickets) {
    const GachaTicketJSON updated = ReadTicket(node);
    // A known ticket is replaced in its place, an unknown one is added at the end.
    const auto known = std::ranges::find(tickets, updated.GachaTicketId, &GachaTicketJSON::GachaTicketId);
    (known == tickets.end() ? tickets.emplace_back() : *known) = updated;
  }
  JsonNode list = JsonNode::Array();
  for (const GachaTicketJSON& ticket : tickets) {
    // Filtered only after merging, so that an update to 0 removes the stored ticket instead of
    // leaving its old count.
    if (IsOfUse(ticket, now)) list.Add(ToJSON(ticket));
  }
  // Wrapped in an object with "list", the form that StoredTickets reads.
  UserCache::Add(GROUP, LIST, JsonNode::Object({{"list", list}}).Write(JsonScalars::Typed));
}

std::optional<GachaTicketJSON> GetCachedGachaTicketForNotification(
    double now, const std::function<double(const GachaTicketJSON&)>& timeOf) {
  std::optional<GachaTicketJSON> next;
  for (const GachaTicketJSON& ticket : StoredTickets()) {
    // Picks the nearest moment still to come: at 100, with moments 90, 150 and 120, it is the
    // ticket of 120. On a tie the one stored first stays.
    if (IsOfUse(ticket, now) && timeOf(ticket) > now && (!next || timeOf(ticket) < timeOf(*next))) next = ticket;
  }
  return next;
}

}  // namespace GachaTicketCache

ReadMark SkarvelCache::Portal() {
  return Banner("all");
}
ReadMark SkarvelCache::Top() {
  return Banner("top");
}
ReadMark SkarvelCache::Banner(Text bannerId) {
  // Portal and Top use this too, with "all" and "top", so those two ids are taken.
  return {"skarvel", "read_skarvel_time_" + std::string(bannerId)};
}

namespace OfferCache {
namespace {

IdTable Ids(Text key) {
  UserCache::Remove("offer", "READ_OFFER_BATTLE_IDS");  // of an earlier version
  return {"offer", key};
}

}  // namespace

void SaveOfferId(Text key, Text id) {
  // The version is only a value to store; Exists asks just whether the id is there.
  if (!id.empty()) Ids(key).Put(id, ApplicationVersion);
}
void RemoveOfferId(Text key, Text id) {
  Ids(key).Remove(id);
}
bool Exists(Text key, Text id) {
  return Ids(key).Has(id);
}

bool ExistsAll(Text key, const std::vector<std::string>& ids) {
  // The test for a table matters when ids is empty: all_of alone would then be true even if
  // nothing was ever saved.
  return Ids(key).Node() != nullptr && std::ranges::all_of(ids, [key](Text id) { return Exists(key, id); });
}

std::optional<std::string> First(Text key, const std::vector<std::string>& ids) {
  // First in the order of ids as given, not in the order of saving.
  const auto found = std::ranges::find_if(ids, [key](Text id) { return Exists(key, id); });
  return found == ids.end() ? std::nullopt : std::optional(*found);
}

}  // namespace OfferCache

ReadMark PanelMissionCache::Info() {
  return {"panel_mission", "INFO_UPDATE_TIME_KEY"};
}
bool PanelMissionCache::IsFirstTimeTutorial(Text panelId) {
  // Only one panel id is kept, so saving the tutorial of another panel makes the earlier one count
  // as first again.
  return !UserCache::IsEqualValue("panel_mission", "TUTORIAL_FLAG_KEY", panelId);
}
void PanelMissionCache::SaveTutorialPanelId(Text panelId) {
  UserCache::Add("panel_mission", "TUTORIAL_FLAG_KEY", panelId);
}

namespace ProfileCache {

// A char array rather than Text, because a string_view does not turn into the std::string of a
// ReadMark by itself.
constexpr char GROUP[] = "tag";

ReadMark TagList() {
  return {GROUP, "read_time", New};
}
ReadMark LevelUpAlert() {
  return {GROUP, "read_levelup_alert_time", New};
}
ReadMark TagAchievement() {
  return {GROUP, "read_tag_achievement", New};
}
ReadMark SkinCoinShop() {
  return {GROUP, "read_skin_coin_shop", New};
}
ReadMark SkinCoinShopCategory(Text category) {
  // Upper case gives one mark per category, however the caller spells it.
  return {GROUP, "read_skin_coin_shop_" + ToUpper(category), New};
}
ReadMark LikeReceive() {
  return {GROUP, "read_like_receive_latest_time"};
}
bool IsNewTag(double fromTime) {
  // The mark is of the kind New, so without the first test a player who never read the list would
  // see a badge even when there is no tag time.
  return fromTime > 0 && TagList().IsNew(fromTime);
}
bool LevelUpAlertRequired(double lastLevelUpTime) {
  // No alert before the tag list has been read once, so a newcomer is not told of levels gained
  // earlier.
  return lastLevelUpTime > 0 && TagList().Time() > 0 && LevelUpAlert().IsNew(lastLevelUpTime);
}
void SaveLikeCount(int count) {
  UserCache::Add(GROUP, "last_like_count", NumberText(count));
}
int IncreasedLikeCount(int count) {
  // With 9 saved, 12 gives 3. Without a saved count all are new, and the result is negative if the
  // count has dropped.
  return count - UserCache::AsInt(GROUP, "last_like_count", 0);
}
void SaveReadTitleEdit(bool isRead) {
  UserCache::Add(GROUP, "read_title_edit", isRead ? "1" : "0");
}
bool IsReadTitleEdit() {
  return UserCache::AsInt(GROUP, "read_title_edit", 0) == 1;
}

}  // namespace ProfileCache

void ReadCache::SaveRead(Text key, double readTime) {
  UserCache::SetDouble("read_cache", key, readTime);
}

bool ReadCache::IsAlreadyRead(Text key, double from, double to) {
  // Never read gives -1, so a period starting at 0 does not take it for a reading. Both ends of
  // the period count as inside.
  const double readTime = UserCache::GetDouble("read_cache", key, -1);
  return from <= readTime && readTime <= to;
}

namespace ShopStatusCache {
namespace {

constexpr IdTable EVENT_COINS{"shop_status", "READ_EVENT_COIN_ITEM_KEY"};

// Adopt by default: a tab asked about for the first time shows no badge until something changes
// after that.
ReadMark Tab(const std::string& name, ReadMark::Never ifNever = Adopt) {
  return {"shop_status", "READ_" + name + "_KEY", ifNever};
}
std::string WithPeriod(std::string name, ShopSalePeriods period) {
  // CARD_TRADE_CARD with TERM becomes CARD_TRADE_CARD_TERM, and Tab then makes
  // READ_CARD_TRADE_CARD_TERM_KEY of it.
  return name.append("_").append(EnumName(period));
}

bool IsNewCard(ReadMark (*tab)(ShopSalePeriods), CardTimes times) {
  // If the first is new the second is not asked, so a mark that adopts its first time does so on a
  // later call.
  return tab(ShopSalePeriods::TERM).IsNew(times.CardTermLatestTime) ||
         tab(ShopSalePeriods::PERMANENT).IsNew(times.CardPermanentLatestTime);
}

}  // namespace

ReadMark CardTradeCard(ShopSalePeriods period) {
  return Tab(WithPeriod("CARD_TRADE_CARD", period));
}
ReadMark ReverseCoinCard(ShopSalePeriods period) {
  return Tab(WithPeriod("REVERSE_COIN_CARD", period));
}
ReadMark ReverseCoinEvent() {
  return Tab("REVERSE_COIN_EVENT");
}
ReadMark BattleCoinCard() {
  return Tab("BATTLE_COIN_CARD_TERM");
}
ReadMark RoyalMedalCard(int medal) {
  return Tab("ROYAL_MEDAL_" + NumberText(medal) + "_CARD");
}
ReadMark ShopTopPack() {
  return Tab("SHOP_TOP_PACK");
}

std::optional<ReadMark> SkinCoinShop(ProfileCardItemCategory category, ShopSalePeriods period) {
  // Such a pair has no tab of its own, so there is no mark, and IsNewSkinCoinShop answers false.
  if (category == ProfileCardItemCategory::UNKNOWN || EnumName(category).empty() || period == ShopSalePeriods::UNKNOWN)
    return std::nullopt;
  return Tab(WithPeriod("SKIN_COIN_SHOP_" + std::string(EnumName(category)), period), New);
}

bool IsNewCardTradeCard(CardTimes times) {
  return IsNewCard(CardTradeCard, times);
}
bool IsNewReverseCoinCard(CardTimes times) {
  return IsNewCard(ReverseCoinCard, times);
}

bool IsNewRoyalMedalCard(const std::vector<double>& latestTimes) {
  for (std::size_t i = 0; i < std::min<std::size_t>(latestTimes.size(), 3); ++i) {
    // Medals are numbered from 1: the time at index 0 belongs to medal 1. Times after the third
    // are ignored.
    if (RoyalMedalCard(static_cast<int>(i) + 1).IsNew(latestTimes[i])) return true;
  }
  return false;
}

bool IsNewSkinCoinShop(ProfileCardItemCategory category, ShopSalePeriods period, double time) {
  const auto mark = SkinCoinShop(category, period);
  return mark && mark->IsNew(time);
}

bool IsNewPackTab(double latestTime, bool isExistsNewPack) {
  // The mark is asked first, so that it can adopt its time even when the flag alone decides the
  // answer.
  return ShopTopPack().IsNew(latestTime) || isExistsNewPack;
}

bool IsNewPurchaseTab(const PurchaseTab& tab) {
  return IsNewCardTradeCard(tab.CardTrade) || IsNewReverseCoinCard(tab.ReverseCoin) ||
         ReverseCoinEvent().IsNew(tab.ReverseCoinEventLatestTime) ||
         BattleCoinCard().IsNew(tab.BattleCoinCardLatestTime) || IsNewRoyalMedalCard(tab.RoyalMedalCardLatestTimes) ||
         std::ranges::count(EventCoinNewFlags(tab.EventCoins), true) > 0;
}

void SaveEventCoinItem(Text eventCoinId, double now) {
  // Ids are stored in lower case, and IsNewEventCoinItem lowers them as well, so the spelling does
  // not matter.
  EVENT_COINS.Put(ToLower(eventCoinId), now);
}

bool IsNewEventCoinItem(Text eventCoinId, double latestTime) {
  const std::string id = ToLower(eventCoinId);
  // A coin never saved is new whatever its latest time; a saved one only if its items changed
  // after the reading.
  return !EVENT_COINS.Has(id) || (EVENT_COINS.TimeOf(id) > 0 && EVENT_COINS.TimeOf(id) < latestTime);
}

std::vector<bool> EventCoinNewFlags(const std::vector<EventCoin>& coins) {
  std::vector<bool> flags;
  for (const EventCoin& coin : coins) flags.push_back(IsNewEventCoinItem(coin.EventCoinId, coin.ItemLatestTime));
  return flags;
}

void RemoveCloseEventCoinItemCache(const std::vector<std::string>& openEventCoinIds) {
  EVENT_COINS.RemoveIf([&](Text id, double) {
    // Case is ignored because the stored ids are in lower case while the open ones come as they
    // are. An empty list of open coins removes every entry.
    return std::ranges::none_of(openEventCoinIds, [id](Text open) { return EqualsIgnoreCase(open, id); });
  });
}

}  // namespace ShopStatusCache

namespace StructureSetCache {

constexpr Text SETS = "structure_set", LATEST = "latest_time";
constexpr Text PACKS = "structure_pack_read_v2", OLD_PACKS = "structure_pack_read";

void Migrate() {
  for (const std::string& key : UserCache::GetKeys(OLD_PACKS)) {
    // Old keys gain a "u" in front, so "12" becomes "u12"; the values are carried over as they
    // are.
    if (!key.empty()) UserCache::AddNode(PACKS, "u" + key, UserCache::GetNode(OLD_PACKS, key));
  }
  // Dropped only after copying. A second call then finds no old keys and changes nothing.
  UserCache::RemoveGroup(OLD_PACKS);
}

bool NewPackExists(double now, double structureSetLatestTime) {
  return structureSetLatestTime > 0 && now >= structureSetLatestTime &&
         !UserCache::IsEqualValue(SETS, LATEST, NumberText(structureSetLatestTime));
}
void ReadStructureSet(double structureSetLatestTime) {
  UserCache::SetDouble(SETS, LATEST, structureSetLatestTime);
}
bool IsNewStructurePack(Text tembrilUniqueKey, double fromTime) {
  return !UserCache::IsEqualValue(PACKS, tembrilUniqueKey, NumberText(fromTime));
}
void ReadStructurePack(Text tembrilUniqueKey, double fromTime) {
  UserCache::SetDouble(PACKS, tembrilUniqueKey, fromTime);
}

void RemoveOldStructurePackCaches(const std::vector<std::string>& currentKeys) {
  for (const std::string& key : UserCache::GetKeys(PACKS)) {
    // The keys must have the form in which they were saved. With no current keys the whole group
    // is emptied.
    if (std::ranges::count(currentKeys, key) == 0) UserCache::Remove(PACKS, key);
  }
}

}  // namespace StructureSetCache

namespace TagColosseumCache {
namespace {

constexpr char GROUP[] = "tag_colosseum";
constexpr IdTable RECEIVED{GROUP, "read_receive_time"};

std::string RentalKey(DeckKind deckKind) {
  return "read_rental_cards" + DeckDefinition::ToLower(deckKind);
}

}  // namespace

ReadMark RentalRequest() {
  return {GROUP, "read_rentalrequest_time"};
}
ReadMark LendCards() {
  return {GROUP, "read_lendcards_time"};
}
void SaveReadReceiveTime(double now, DeckKind deckKind) {
  RECEIVED.Put(DeckDefinition::ToLower(deckKind), now);
}

bool IsNewReceive(double time, DeckKind deckKind) {
  const std::string kind = DeckDefinition::ToLower(deckKind);
  // Each deck kind has its own time in one table, and a kind never received is new at once.
  return !RECEIVED.Has(kind) || RECEIVED.TimeOf(kind) < time;
}

void SaveRentalCards(const std::vector<std::string>& rentalCardUqIds, DeckKind deckKind) {
  // Replaces the earlier list for this deck kind; nothing is merged.
  UserCache::AddNode(GROUP, RentalKey(deckKind), ArrayOfTexts(rentalCardUqIds));
}
std::vector<std::string> LoadRentalCards(DeckKind deckKind) {
  return TextsOfArray(UserCache::GetNode(GROUP, RentalKey(deckKind)));
}

}  // namespace TagColosseumCache

ReadMark ViewingCache::Top() {
  return {"viewing", "READ_VIEWING_TOP_KEY"};
}

namespace CardBoxStateCache {
namespace {

// A type of its own, since LoopState is chosen by type: another user of the same map type would
// otherwise share this one.
struct Table : std::map<CardBoxCacheKey, States> {};

}  // namespace

States Get(CardBoxCacheKey key) {
  // An unknown key gets an empty entry and gives empty states. The result is a copy, so changes to
  // it need Set.
  return LoopState<Table>()[key];
}
void Set(CardBoxCacheKey key, States states) {
  LoopState<Table>()[key] = std::move(states);
}
void Unset(CardBoxCacheKey key) {
  LoopState<Table>().erase(key);
}
void UnsetAll() {
  LoopState<Table>().clear();
}

}  // namespace CardBoxStateCache
}  // namespace game
