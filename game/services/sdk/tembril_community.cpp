/*
 * Builds the calls for achievements, linking with Apple, message boards, guilds, item sets,
 * step-up lots and raid bosses. A function joins an entry point with its parameters and returns
 * the call unsent; only the two void functions for Apple send at once. Records are spread by the
 * With helpers into the same flat set of parameters as the arguments, so the keys of both must
 * differ. Entry points and keys are plain text that the compiler can't check, and some keys are in
 * camel case, others with underscores. The last functions make no call but fill a
 * TembrilPlayerCriteria.
 */
#include "game/services/sdk/tembril_community.h"

#include "engine/base/number_text.h"

namespace game {
namespace {

// The pointer's type selects the overload, so a bare nullptr would be ambiguous between the six;
// callers pass a typed pointer, which may be null. The call is taken and returned by value: the
// one passed in stays as it was, and only the result holds the added keys.
TembrilCall With(TembrilCall call, const TembrilBbsThreadCriteria* record) {
  if (!record) return call;
  return call.With("op", record->Op)
      .With("threadOwnerId", record->ThreadOwnerId)
      .With("threadGroup", record->ThreadGroup)
      .With("excludeBlockedThreads", record->ExcludeBlockedThreads);
}

// With null neither writerId nor excludeDeleted is among the parameters, so what applies without
// them is not decided here.
TembrilCall With(TembrilCall call, const TembrilBbsCommentCriteria* record) {
  if (!record) return call;
  return call.With("writerId", record->WriterId).With("excludeDeleted", record->ExcludeDeleted);
}

// Serves both CreateThread and UpdateThread, so a key added here goes out with both. In an update
// the keys stand beside threadId, a name that this list must therefore not use.
TembrilCall With(TembrilCall call, const TembrilBbsThreadInfo* record) {
  if (!record) return call;
  return call.With("title", record->Title)
      .With("detail", record->Detail)
      .With("threadGroup", record->ThreadGroup)
      .With("extra", record->Extra)
      .With("minCommentBytes", record->MinCommentBytes)
      .With("maxCommentBytes", record->MaxCommentBytes)
      .With("maxComments", record->MaxComments)
      .With("expireDays", record->ExpireDays)
      .With("threadScore", record->ThreadScore)
      .With("readPlayerIds", record->ReadPlayerIds)
      .With("writePlayerIds", record->WritePlayerIds)
      .With("updatePlayerIds", record->UpdatePlayerIds)
      .With("applyOwnerBlacklist", record->ApplyOwnerBlacklist);
}

// Shared by CreateThreadComment and UpdateThreadComment. The keys land next to threadId and, in an
// update, commentIndex; replyTo belongs to the record and doesn't say which comment is updated.
TembrilCall With(TembrilCall call, const TembrilBbsCommentInfo* record) {
  if (!record) return call;
  return call.With("content", record->Content)
      .With("nickname", record->Nickname)
      .With("extra", record->Extra)
      .With("replyTo", record->ReplyTo)
      .With("sage", record->Sage);
}

// Here sortKey and sortOrder are part of the record, so a null one drops the sorting together with
// the filters.
TembrilCall With(TembrilCall call, const TembrilGuildCriteria* record) {
  if (!record) return call;
  return call.With("name", record->Name)
      .With("pointFrom", record->PointFrom)
      .With("pointTo", record->PointTo)
      .With("guildPolicyId", record->GuildPolicyId)
      .With("masterPlayerId", record->MasterPlayerId)
      .With("autoAccept", record->AutoAccept)
      .With("sortKey", record->SortKey)
      .With("sortOrder", record->SortOrder);
}

// The three keys join the attack's own parameters at the top level, with no object around them
// that would show they belong together.
TembrilCall With(TembrilCall call, const TembrilStationaryRaidbossEffectData* record) {
  if (!record) return call;
  return call.With("effectId", record->EffectId)
      .With("numberOfTimes", record->NumberOfTimes)
      .With("durationSeconds", record->DurationSeconds);
}

// The flag picks the prefix: true with "GetAchievementRecords" gives
// "TembrilRepeatedAchievementGetAchievementRecords", false gives
// "TembrilAchievementGetAchievementRecords". The operation is a std::string because + can't join
// two plain literals.
TembrilCall AchievementCall(bool isRepeated, const std::string& operation) {
  return TembrilCall((isRepeated ? "TembrilRepeatedAchievement" : "TembrilAchievement") + operation);
}

}  // namespace

// The flag is a template argument, so the type that a caller names fixes the family, and one body
// serves both. Absent keys go out as null and an empty list as [], which are two different
// requests.
template <bool isRepeated>
TembrilCall TembrilAchievementCalls<isRepeated>::GetAchievementRecords(const SdkTexts& keys) {
  return AchievementCall(isRepeated, "GetAchievementRecords").With("keys", keys);
}

template <bool isRepeated>
TembrilCall TembrilAchievementCalls<isRepeated>::ClaimAchievementPrizes(const SdkTexts& keys) {
  return AchievementCall(isRepeated, "ClaimAchievementPrizes").With("keys", keys);
}

// Absent arguments are not treated alike: keys and names become null, but playerData loses its
// key. With all three absent the call still holds keys, names, asReceived and replace.
template <bool isRepeated>
TembrilCall TembrilAchievementCalls<isRepeated>::ClaimAchievementPrizesAndSave(const SdkTexts& keys,
                                                                               const SdkTexts& names,
                                                                               const SdkText& playerData,
                                                                               bool asReceived, bool replace) {
  return AchievementCall(isRepeated, "ClaimAchievementPrizesAndSave")
      .With("keys", keys)
      .With("names", names)
      .With("playerData", playerData)
      .With("asReceived", asReceived)
      .With("replace", replace);
}

// inventoryClosedAt is a list of its own. Nothing here compares its length with that of keys or
// drops duplicates, so both go out as the caller made them.
template <bool isRepeated>
TembrilCall TembrilAchievementCalls<isRepeated>::ClaimAchievementPrizesSetInventoryClosedAt(
    const SdkTexts& keys, const SdkNumbers& inventoryClosedAt) {
  return AchievementCall(isRepeated, "ClaimAchievementPrizesSetInventoryClosedAt")
      .With("keys", keys)
      .With("inventoryClosedAt", inventoryClosedAt);
}

// Adds inventoryClosedAt to the parameters of ClaimAchievementPrizesAndSave. Without a list the
// key is still sent, as null, and the entry point is another, so this doesn't turn into the
// shorter call.
template <bool isRepeated>
TembrilCall TembrilAchievementCalls<isRepeated>::ClaimAchievementPrizesAndSaveSetInventoryClosedAt(
    const SdkTexts& keys, const SdkTexts& names, const SdkText& playerData, bool asReceived, bool replace,
    const SdkNumbers& inventoryClosedAt) {
  return AchievementCall(isRepeated, "ClaimAchievementPrizesAndSaveSetInventoryClosedAt")
      .With("keys", keys)
      .With("names", names)
      .With("playerData", playerData)
      .With("asReceived", asReceived)
      .With("replace", replace)
      .With("inventoryClosedAt", inventoryClosedAt);
}

// The member bodies stand in this source file, so other files can link to them only because both
// forms are instantiated here. These lines must follow the definitions: a member defined further
// down would not be covered.
template struct TembrilAchievementCalls<false>;
template struct TembrilAchievementCalls<true>;

namespace TembrilDailyAchievement {

TembrilCall GetDailyAchievementRecords() {
  return TembrilCall("TembrilDailyAchievementGetDailyAchievementRecords");
}

// The key is unique_keys, with an underscore, in the three operations of this group that take it,
// while playerData and asReceived beside it are in camel case.
TembrilCall GetDailyAchievementRecordsByUniqueKeys(const SdkTexts& uniqueKeys) {
  return TembrilCall("TembrilDailyAchievementGetDailyAchievementRecordsByUniqueKeys").With("unique_keys", uniqueKeys);
}

TembrilCall ClaimDailyAchievementPrizes(const SdkTexts& uniqueKeys) {
  return TembrilCall("TembrilDailyAchievementClaimDailyAchievementPrizes").With("unique_keys", uniqueKeys);
}

// The entry point is spelled out because AchievementCall knows only two prefixes, neither of them
// the daily one.
TembrilCall ClaimDailyAchievementPrizesAndSave(const SdkTexts& uniqueKeys, const SdkTexts& names,
                                               const SdkText& playerData, bool asReceived, bool replace) {
  return TembrilCall("TembrilDailyAchievementClaimDailyAchievementPrizesAndSave")
      .With("unique_keys", uniqueKeys)
      .With("names", names)
      .With("playerData", playerData)
      .With("asReceived", asReceived)
      .With("replace", replace);
}

}  // namespace TembrilDailyAchievement

namespace TembrilAppleWithBrowser {

// Returned unsent, unlike the two functions below, so the caller must send it and can wait for the
// answer.
TembrilCall LinkWithApple(bool isOverwritable) {
  return TembrilCall("TembrilAppleWithBrowserLinkWithApple").With("isOverwritable", isOverwritable);
}

// Neither success nor failure comes back through this function. Nor does it check that the OAuth
// step in its name is over; that order is up to the caller.
void CallLinkWithAppleAfterOauth() {
  TembrilCall("TembrilAppleWithBrowserCallLinkWithAppleAfterOauth").SendWithoutAnswer();
}

// Differs from the function above only in the entry point, so mixing up the two compiles without a
// complaint.
void CallCreatePlayerFromAppleWithBrowserAfterOauth() {
  TembrilCall("TembrilAppleWithBrowserCallCreatePlayerFromAppleWithBrowserAfterOauth").SendWithoutAnswer();
}

}  // namespace TembrilAppleWithBrowser

namespace TembrilBbs {

// In this group commentIndex is never sent without threadId; it takes the pair to name a comment.
TembrilCall GetThreadCommentRecord(int threadId, int commentIndex) {
  return TembrilCall("TembrilBbsGetThreadCommentRecord").With("threadId", threadId).With("commentIndex", commentIndex);
}

// The helper returns a new call on which the chain goes on. With null criteria threadId,
// sortOrder, page and ipp remain; a record adds its filters to these four.
TembrilCall GetThreadComments(int threadId, const TembrilBbsCommentCriteria* criteria, int sortOrder, int page,
                              int ipp) {
  return With(TembrilCall("TembrilBbsGetThreadComments").With("threadId", threadId), criteria)
      .With("sortOrder", sortOrder)
      .With("page", page)
      .With("ipp", ipp);
}

// One call covers one page. To go on, the caller builds another with a new page and leaves the
// other four arguments as they were.
TembrilCall GetThreadCommentMarks(int threadId, int commentIndex, int markType, int page, int ipp) {
  return TembrilCall("TembrilBbsGetThreadCommentMarks")
      .With("threadId", threadId)
      .With("commentIndex", commentIndex)
      .With("markType", markType)
      .With("page", page)
      .With("ipp", ipp);
}

// Null criteria drop only the filters: the sorting and the page are arguments here and go out in
// either case.
TembrilCall GetThreads(const TembrilBbsThreadCriteria* criteria, int sortKey, int sortOrder, int page, int ipp) {
  return With(TembrilCall("TembrilBbsGetThreads"), criteria)
      .With("sortKey", sortKey)
      .With("sortOrder", sortOrder)
      .With("page", page)
      .With("ipp", ipp);
}

// A null info gives a call without parameters, which can still be sent; whether a thread needs a
// record is not checked here.
TembrilCall CreateThread(const TembrilBbsThreadInfo* info) {
  return With(TembrilCall("TembrilBbsCreateThread"), info);
}

TembrilCall CreateThreadComment(int threadId, const TembrilBbsCommentInfo* info) {
  return With(TembrilCall("TembrilBbsCreateThreadComment").With("threadId", threadId), info);
}

// threadId is added outside the helper, so it goes out even when info is null. Nothing here reads
// the thread's present values; the record is sent as the caller filled it.
TembrilCall UpdateThread(int threadId, const TembrilBbsThreadInfo* info) {
  return With(TembrilCall("TembrilBbsUpdateThread").With("threadId", threadId), info);
}

// The inner chain ends in a reference to a temporary call, which the helper copies into its
// parameter while the temporary still lives. With thread 7, comment 2 and a null info, threadId 7
// and commentIndex 2 are the only parameters.
TembrilCall UpdateThreadComment(int threadId, int commentIndex, const TembrilBbsCommentInfo* info) {
  return With(
      TembrilCall("TembrilBbsUpdateThreadComment").With("threadId", threadId).With("commentIndex", commentIndex), info);
}

TembrilCall MarkThreadComment(int threadId, int commentIndex, int markType) {
  return TembrilCall("TembrilBbsMarkThreadComment")
      .With("threadId", threadId)
      .With("commentIndex", commentIndex)
      .With("markType", markType);
}

// Needs markType as well as the comment, just as MarkThreadComment does, so the caller must know
// which type to take away.
TembrilCall UnmarkThreadComment(int threadId, int commentIndex, int markType) {
  return TembrilCall("TembrilBbsUnmarkThreadComment")
      .With("threadId", threadId)
      .With("commentIndex", commentIndex)
      .With("markType", markType);
}

TembrilCall DeleteThread(int threadId) {
  return TembrilCall("TembrilBbsDeleteThread").With("threadId", threadId);
}

TembrilCall DeleteThreadComment(int threadId, int commentIndex) {
  return TembrilCall("TembrilBbsDeleteThreadComment").With("threadId", threadId).With("commentIndex", commentIndex);
}

}  // namespace TembrilBbs

namespace TembrilGuild {

TembrilCall GetGuildRecord(int guildId) {
  return TembrilCall("TembrilGuildGetGuildRecord").With("guildId", guildId);
}

// The key is guild_id here and in JoinGuild, but guildId in the operations that read a guild. A
// line copied from one to the other compiles and sends a different key.
TembrilCall SendGuildRequest(int guildId) {
  return TembrilCall("TembrilGuildSendGuildRequest").With("guild_id", guildId);
}

// Takes no guild id, although SendGuildRequest does, so a caller can't choose here which request
// is meant.
TembrilCall DeleteGuildRequest() {
  return TembrilCall("TembrilGuildDeleteGuildRequest");
}

// The policy goes out as policyId, whereas the criteria of a search call it guildPolicyId. An
// absent name or description is left out; policyId and autoAccept are always sent.
TembrilCall CreateGuild(const SdkText& name, const SdkText& description, int policyId, bool autoAccept) {
  return TembrilCall("TembrilGuildCreateGuild")
      .With("name", name)
      .With("description", description)
      .With("policyId", policyId)
      .With("autoAccept", autoAccept);
}

TembrilCall ClaimGuildPoint() {
  return TembrilCall("TembrilGuildClaimGuildPoint");
}

TembrilCall GetMyGuildStatus() {
  return TembrilCall("TembrilGuildGetMyGuildStatus");
}

TembrilCall GetGuildPolicyRecords() {
  return TembrilCall("TembrilGuildGetGuildPolicyRecords");
}

TembrilCall GetGuildMembers(int guildId) {
  return TembrilCall("TembrilGuildGetGuildMembers").With("guildId", guildId);
}

TembrilCall DonateGuildPoint(int point) {
  return TembrilCall("TembrilGuildDonateGuildPoint").With("point", point);
}

TembrilCall LeaveGuild() {
  return TembrilCall("TembrilGuildLeaveGuild");
}

TembrilCall SetDenyGuildMasterFlag(bool denyFlag) {
  return TembrilCall("TembrilGuildSetDenyGuildMasterFlag").With("denyFlag", denyFlag);
}

// The key is player_id here and in RejectGuildRequest, playerId in DeleteGuildMember and playerIds
// in RejectGuildRequests, so a neighbour is no guide to the spelling.
TembrilCall AcceptGuildRequest(int playerId) {
  return TembrilCall("TembrilGuildAcceptGuildRequest").With("player_id", playerId);
}

TembrilCall RejectGuildRequest(int playerId) {
  return TembrilCall("TembrilGuildRejectGuildRequest").With("player_id", playerId);
}

TembrilCall DeleteGuildMember(int playerId) {
  return TembrilCall("TembrilGuildDeleteGuildMember").With("playerId", playerId);
}

// One index goes with the whole list, not one with each member. The ids keep the order of the
// vector, duplicates included: {8, 3, 8} becomes [8,3,8].
TembrilCall ArrangeGuildMemberOrder(const SdkNumbers& memberPlayerIds, int index) {
  return TembrilCall("TembrilGuildArrangeGuildMemberOrder")
      .With("memberPlayerIds", memberPlayerIds)
      .With("index", index);
}

// Adds isRecruiting to the parameters of CreateGuild. The number and the two flags can't be left
// out, so a caller who only has a new name must still state all three.
TembrilCall UpdateGuild(const SdkText& name, const SdkText& description, int policyId, bool autoAccept,
                        bool isRecruiting) {
  return TembrilCall("TembrilGuildUpdateGuild")
      .With("name", name)
      .With("description", description)
      .With("policyId", policyId)
      .With("autoAccept", autoAccept)
      .With("isRecruiting", isRecruiting);
}

TembrilCall ResignGuildMaster() {
  return TembrilCall("TembrilGuildResignGuildMaster");
}

TembrilCall DeleteGuild() {
  return TembrilCall("TembrilGuildDeleteGuild");
}

// page and ipp are added to what the helper returns, so null criteria still ask for a page, but
// with no filter and no sorting.
TembrilCall SearchGuilds(const TembrilGuildCriteria* criteria, int page, int ipp) {
  return With(TembrilCall("TembrilGuildSearchGuilds"), criteria).With("page", page).With("ipp", ipp);
}

TembrilCall GetMyGuildMembers() {
  return TembrilCall("TembrilGuildGetMyGuildMembers");
}

TembrilCall GetMyGuildRecord() {
  return TembrilCall("TembrilGuildGetMyGuildRecord");
}

TembrilCall GetPlayerGuildRecords(const SdkNumbers& playerIds) {
  return TembrilCall("TembrilGuildGetPlayerGuildRecords").With("playerIds", playerIds);
}

TembrilCall GetGuildRequests(int page, int ipp, int sortOrder) {
  return TembrilCall("TembrilGuildGetGuildRequests").With("page", page).With("ipp", ipp).With("sortOrder", sortOrder);
}

// No guild id is sent, whereas GetGuildData must name the guild. Both texts lose their keys when
// absent, so a call without either has no parameters.
TembrilCall SaveGuildData(const SdkText& name, const SdkText& guildData) {
  return TembrilCall("TembrilGuildSaveGuildData").With("name", name).With("guildData", guildData);
}

// Takes a list of names, though SaveGuildData has a single one; an absent list goes out as null.
TembrilCall GetGuildData(int guildId, const SdkTexts& names) {
  return TembrilCall("TembrilGuildGetGuildData").With("guildId", guildId).With("names", names);
}

TembrilCall SaveGuildMemberData(const SdkText& name, const SdkText& guildMemberData) {
  return TembrilCall("TembrilGuildSaveGuildMemberData").With("name", name).With("guildMemberData", guildMemberData);
}

// Unlike GetGuildData this takes one name, and an absent one is left out rather than sent as null.
TembrilCall GetGuildMemberData(int guildId, const SdkText& name) {
  return TembrilCall("TembrilGuildGetGuildMemberData").With("guildId", guildId).With("name", name);
}

TembrilCall GetGuildRecords(const SdkNumbers& guildIds) {
  return TembrilCall("TembrilGuildGetGuildRecords").With("guildIds", guildIds);
}

// Sends the whole list in one call, so there is one answer for all the players and not one for
// each.
TembrilCall RejectGuildRequests(const SdkNumbers& playerIds) {
  return TembrilCall("TembrilGuildRejectGuildRequests").With("playerIds", playerIds);
}

TembrilCall JoinGuild(int guildId) {
  return TembrilCall("TembrilGuildJoinGuild").With("guild_id", guildId);
}

// There is one guildData text for the whole list of names, not one for each, and nothing here
// splits or checks it.
TembrilCall SaveGuildDataBulk(const SdkTexts& names, const SdkText& guildData) {
  return TembrilCall("TembrilGuildSaveGuildDataBulk").With("names", names).With("guildData", guildData);
}

}  // namespace TembrilGuild

namespace TembrilItemSet {

TembrilCall GetItemSetRecord(const SdkText& itemSetName, int itemProbabilityDisplayDigit,
                             int groupKeyProbabilityDisplayDigit) {
  return TembrilCall("TembrilItemSetGetItemSetRecord")
      .With("itemSetName", itemSetName)
      .With("itemProbabilityDisplayDigit", itemProbabilityDisplayDigit)
      .With("groupKeyProbabilityDisplayDigit", groupKeyProbabilityDisplayDigit);
}

// Sends the same three values as GetItemSetRecord under other keys: itemSetName there is
// item_set_name here. A helper shared by both would have to keep the two spellings apart.
TembrilCall GetItemSetRecordOnlyAssuredItems(const SdkText& itemSetName, int itemProbabilityDisplayDigit,
                                             int groupKeyProbabilityDisplayDigit) {
  return TembrilCall("TembrilItemSetGetItemSetRecordOnlyAssuredItems")
      .With("item_set_name", itemSetName)
      .With("item_probability_display_digit", itemProbabilityDisplayDigit)
      .With("group_key_probability_display_digit", groupKeyProbabilityDisplayDigit);
}

}  // namespace TembrilItemSet

namespace TembrilMultiVcStepUpLot {

TembrilCall GetMultiVcStepUpLotRecords() {
  return TembrilCall("TembrilMultiVcStepUpLotGetMultiVcStepUpLotRecords");
}

// The parameters of this group all have underscores in their keys, so those of GetItemSetRecord
// don't fit here, though two of the arguments are the same.
TembrilCall GetMultiVcStepUpLotDetail(const SdkText& uniqueKey, int itemProbabilityDisplayDigit,
                                      int groupKeyProbabilityDisplayDigit) {
  return TembrilCall("TembrilMultiVcStepUpLotGetMultiVcStepUpLotDetail")
      .With("unique_key", uniqueKey)
      .With("item_probability_display_digit", itemProbabilityDisplayDigit)
      .With("group_key_probability_display_digit", groupKeyProbabilityDisplayDigit);
}

TembrilCall GetMultiVcStepUpLotDetailOnlyAssuredItems(const SdkText& uniqueKey, int itemProbabilityDisplayDigit,
                                                      int groupKeyProbabilityDisplayDigit) {
  return TembrilCall("TembrilMultiVcStepUpLotGetMultiVcStepUpLotDetailOnlyAssuredItems")
      .With("unique_key", uniqueKey)
      .With("item_probability_display_digit", itemProbabilityDisplayDigit)
      .With("group_key_probability_display_digit", groupKeyProbabilityDisplayDigit);
}

// Only builds the purchase; nothing is requested until the caller sends it. An absent uniqueKey or
// hash is left out, while virtual_currency_id is always there.
TembrilCall Purchase(const SdkText& uniqueKey, const SdkText& hash, int virtualCurrencyId) {
  return TembrilCall("TembrilMultiVcStepUpLotPurchase")
      .With("unique_key", uniqueKey)
      .With("hash", hash)
      .With("virtual_currency_id", virtualCurrencyId);
}

}  // namespace TembrilMultiVcStepUpLot

namespace TembrilStationaryRaidboss {

TembrilCall GetJoinPlayerCount(const SdkNumbers& entityIds) {
  return TembrilCall("TembrilStationaryRaidbossGetJoinPlayerCount").With("entityIds", entityIds);
}

TembrilCall GetRaidbosses(const SdkNumbers& entityIds) {
  return TembrilCall("TembrilStationaryRaidbossGetRaidbosses").With("entityIds", entityIds);
}

TembrilCall GetMyRaidbossCounts() {
  return TembrilCall("TembrilStationaryRaidbossGetMyRaidbossCounts");
}

TembrilCall GetMyRaidbosses() {
  return TembrilCall("TembrilStationaryRaidbossGetMyRaidbosses");
}

// Absent namespaces go out as null and an empty list as [], so the caller must decide which of the
// two he means.
TembrilCall GetRaidboss(int entityId, int playerCount, const SdkTexts& namespaces) {
  return TembrilCall("TembrilStationaryRaidbossGetRaidboss")
      .With("entityId", entityId)
      .With("playerCount", playerCount)
      .With("namespaces", namespaces);
}

// Takes the same arguments as GetRaidboss under the same keys; the entry point alone makes it a
// different request.
TembrilCall RequestRaidbossHelp(int entityId, int playerCount, const SdkTexts& namespaces) {
  return TembrilCall("TembrilStationaryRaidbossRequestRaidbossHelp")
      .With("entityId", entityId)
      .With("playerCount", playerCount)
      .With("namespaces", namespaces);
}

TembrilCall GetTotalKilledCount(const SdkText& uniqueKey) {
  return TembrilCall("TembrilStationaryRaidbossGetTotalKilledCount").With("uniqueKey", uniqueKey);
}

// A text key is used here, in GetTotalKilledCount and in InterruptRaidboss, but an entityId for
// joining, leaving and attacking. The types differ, so one can't be passed for the other by
// mistake.
TembrilCall EncounterRaidboss(const SdkText& uniqueKey) {
  return TembrilCall("TembrilStationaryRaidbossEncounterRaidboss").With("uniqueKey", uniqueKey);
}

TembrilCall InterruptRaidboss(const SdkText& uniqueKey) {
  return TembrilCall("TembrilStationaryRaidbossInterruptRaidboss").With("uniqueKey", uniqueKey);
}

TembrilCall JoinRaidboss(int entityId) {
  return TembrilCall("TembrilStationaryRaidbossJoinRaidboss").With("entityId", entityId);
}

TembrilCall LeaveRaidboss(int entityId) {
  return TembrilCall("TembrilStationaryRaidbossLeaveRaidboss").With("entityId", entityId);
}

// The rewards and the save travel in a single call, so there is one answer for both. replace is
// always stated, false included.
TembrilCall SetRaidbossRewardsReceivedAndSave(int entityId, const SdkTexts& names, const SdkText& playerData,
                                              bool replace) {
  return TembrilCall("TembrilStationaryRaidbossSetRaidbossRewardsReceivedAndSave")
      .With("entityId", entityId)
      .With("names", names)
      .With("playerData", playerData)
      .With("replace", replace);
}

TembrilCall GetMyRecentRaidbosses(int count, bool onlyMyEncountered) {
  return TembrilCall("TembrilStationaryRaidbossGetMyRecentRaidbosses")
      .With("count", count)
      .With("onlyMyEncountered", onlyMyEncountered);
}

// The helper is a free function and can't stand within the chain, so it wraps the first part and
// the chain goes on from its result. With a null effect and both texts absent six keys are left:
// entityId, damage, attackPlayerCount, the two namespace lists as null, and replace.
TembrilCall AttackRaidbossAndSave(int entityId, int damage, int attackPlayerCount,
                                  const TembrilStationaryRaidbossEffectData* effect,
                                  const SdkTexts& namespacesForResponse, const SdkTexts& namespacesForSave,
                                  const SdkText& playerData, const SdkText& attackData, bool replace) {
  return With(TembrilCall("TembrilStationaryRaidbossAttackRaidbossAndSave")
                  .With("entityId", entityId)
                  .With("damage", damage)
                  .With("attackPlayerCount", attackPlayerCount),
              effect)
      .With("namespacesForResponse", namespacesForResponse)
      .With("namespacesForSave", namespacesForSave)
      .With("playerData", playerData)
      .With("attackData", attackData)
      .With("replace", replace);
}

}  // namespace TembrilStationaryRaidboss

// Fields not named here keep their defaults. Designated initializers must follow the order in
// which the struct declares its fields, so reordering those can stop these functions from
// compiling.
TembrilPlayerCriteria TembrilPlayerCriteria::NewCriteriaEqualTo(std::string key, std::string value) {
  return {.Key = std::move(key), .EqualTo = std::move(value)};
}

// EqualTo holds text, so the number is converted first. The result is a std::string and selects
// the overload above, which keeps this function from calling itself.
TembrilPlayerCriteria TembrilPlayerCriteria::NewCriteriaEqualTo(std::string key, int value) {
  return NewCriteriaEqualTo(std::move(key), NumberText(value));
}

// Either bound may be absent: from 10 without a to sets NumberFrom to 10 and leaves NumberTo
// empty. The bounds are stored as given, and a from above to is not swapped.
TembrilPlayerCriteria TembrilPlayerCriteria::NewCriteriaFromTo(std::string key, std::optional<int> from,
                                                               std::optional<int> to) {
  return {.Key = std::move(key), .NumberFrom = from, .NumberTo = to};
}

// Sets StringStartsWith and not EqualTo, which keeps a prefix apart from a whole value.
TembrilPlayerCriteria TembrilPlayerCriteria::NewCriteriaStartsWith(std::string key, std::string prefix) {
  return {.Key = std::move(key), .StringStartsWith = std::move(prefix)};
}

}  // namespace game
