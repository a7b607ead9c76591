// The rest of the SDK, which this game has no use for so far: achievements, boards, guilds, lots and raids.
#pragma once

#include "game/services/sdk/tembril_calls.h"

namespace game {

// Narrows what TembrilBbs::GetThreads returns. Op and ThreadOwnerId start at 0 and, unlike the
// optionals of TembrilGuildCriteria, have no separate state for "not set": a 0 put there on
// purpose looks the same as one left alone.
struct TembrilBbsThreadCriteria {
  int Op = 0;
  int ThreadOwnerId = 0;
  SdkText ThreadGroup = {};
  bool ExcludeBlockedThreads = false;
};

// Passed by pointer to TembrilBbs::GetThreadComments. A default one does not ask for deleted
// comments to be left out; that has to be switched on.
struct TembrilBbsCommentCriteria {
  int WriterId = 0;
  bool ExcludeDeleted = false;
};

// One record serves both CreateThread and UpdateThread, which is why most of its numbers can say
// that they were not specified.
struct TembrilBbsThreadInfo {
  // The -1 keeps 0 free as a value of its own: MaxComments = 0 differs from a MaxComments that
  // nobody has set.
  static constexpr int NOT_SPECIFIED = -1, NOT_APPLY = 0, APPLY = 1;
  // Has the type of std::nullopt itself, so it can be assigned to a std::optional but is not a
  // list. An empty list of ids is a different value from this one.
  static constexpr std::nullopt_t KEEP_ACCESSIBLE_PLAYER_IDS = std::nullopt;

  SdkText Title = {};
  SdkText Detail = {};
  SdkText ThreadGroup = {};
  SdkText Extra = {};
  int MinCommentBytes = NOT_SPECIFIED;
  int MaxCommentBytes = NOT_SPECIFIED;
  int MaxComments = NOT_SPECIFIED;
  int ExpireDays = NOT_SPECIFIED;
  // Starts at 0 and not at NOT_SPECIFIED like the limits above, so an update that leaves it alone
  // carries a score of 0.
  int ThreadScore = 0;
  SdkNumbers ReadPlayerIds = {};
  SdkNumbers WritePlayerIds = {};
  SdkNumbers UpdatePlayerIds = {};
  // Three states, hence an int: NOT_SPECIFIED (-1), NOT_APPLY (0) or APPLY (1). Testing it as a
  // bool would take -1 for a yes.
  int ApplyOwnerBlacklist = NOT_SPECIFIED;
};

// Used to create a comment and to update one. Which comment is updated is not part of the record:
// UpdateThreadComment takes the thread's id and the comment's index beside it.
struct TembrilBbsCommentInfo {
  SdkText Content = {};
  SdkText Nickname = {};
  SdkText Extra = {};
  int ReplyTo = 0;
  bool Sage = false;
};

// The numbers are optional so that 0 can be searched for. PointFrom = 100 with an empty PointTo
// states a lower bound alone, while PointTo = 0 is an upper bound of zero.
struct TembrilGuildCriteria {
  SdkText Name = {};
  std::optional<int> PointFrom = {};
  std::optional<int> PointTo = {};
  std::optional<int> GuildPolicyId = {};
  std::optional<int> MasterPlayerId = {};
  // Empty, zero and non-zero are three different requests. Test has_value() before the number,
  // since an optional holding 0 still converts to true.
  std::optional<int> AutoAccept = {};
  std::optional<int> SortKey = {};
  std::optional<int> SortOrder = {};
};

// Goes by pointer into AttackRaidbossAndSave. TembrilRaidbossEffectData further down is an alias
// of this type, so a change here reaches the users of both names.
struct TembrilStationaryRaidbossEffectData {
  int EffectId = 0;
  int NumberOfTimes = 0;
  int DurationSeconds = 0;
};

// The flag is fixed at compile time: the two aliases below are separate types with the same
// functions, and code written for one can take the other as a template argument. The members have
// no bodies here, so their users link against an instantiation for false or true.
template <bool isRepeated>
struct TembrilAchievementCalls {
  static TembrilCall GetAchievementRecords(const SdkTexts& keys);
  static TembrilCall ClaimAchievementPrizes(const SdkTexts& keys);
  // With three arguments the call means asReceived = false and replace = true. Both flags are
  // bools side by side, so swapping them compiles without a warning.
  static TembrilCall ClaimAchievementPrizesAndSave(const SdkTexts& keys, const SdkTexts& names,
                                                   const SdkText& playerData, bool asReceived = false,
                                                   bool replace = true);
  static TembrilCall ClaimAchievementPrizesSetInventoryClosedAt(const SdkTexts& keys,
                                                                const SdkNumbers& inventoryClosedAt);
  // The flags have no defaults here because inventoryClosedAt follows them, and C++ wants a
  // default for each parameter after a defaulted one. Callers spell out both.
  static TembrilCall ClaimAchievementPrizesAndSaveSetInventoryClosedAt(const SdkTexts& keys, const SdkTexts& names,
                                                                       const SdkText& playerData, bool asReceived,
                                                                       bool replace,
                                                                       const SdkNumbers& inventoryClosedAt);
};
using TembrilAchievement = TembrilAchievementCalls<false>;
using TembrilRepeatedAchievement = TembrilAchievementCalls<true>;

namespace TembrilDailyAchievement {

TembrilCall GetDailyAchievementRecords();
TembrilCall GetDailyAchievementRecordsByUniqueKeys(const SdkTexts& uniqueKeys);
TembrilCall ClaimDailyAchievementPrizes(const SdkTexts& uniqueKeys);
// Both flags must be given, unlike in TembrilAchievement::ClaimAchievementPrizesAndSave, so a
// three-argument call moved over from there does not compile.
TembrilCall ClaimDailyAchievementPrizesAndSave(const SdkTexts& uniqueKeys, const SdkTexts& names,
                                               const SdkText& playerData, bool asReceived, bool replace);

}  // namespace TembrilDailyAchievement

namespace TembrilAppleWithBrowser {

TembrilCall LinkWithApple(bool isOverwritable);
// This and the next function return nothing, so their caller gets no TembrilCall from which to
// learn the outcome. LinkWithApple above does return one.
void CallLinkWithAppleAfterOauth();
void CallCreatePlayerFromAppleWithBrowserAfterOauth();

}  // namespace TembrilAppleWithBrowser

namespace TembrilBbs {

TembrilCall GetThreadCommentRecord(int threadId, int commentIndex);
// The page comes before ipp, after the sort order. All three are plain ints, so the compiler does
// not notice a wrong order.
TembrilCall GetThreadComments(int threadId, const TembrilBbsCommentCriteria* criteria, int sortOrder, int page,
                              int ipp);
TembrilCall GetThreadCommentMarks(int threadId, int commentIndex, int markType, int page, int ipp);
TembrilCall GetThreads(const TembrilBbsThreadCriteria* criteria, int sortKey, int sortOrder, int page, int ipp);
TembrilCall CreateThread(const TembrilBbsThreadInfo* info);
TembrilCall CreateThreadComment(int threadId, const TembrilBbsCommentInfo* info);
// Takes the same record as CreateThread, with the thread named apart from it. Fields left at
// NOT_SPECIFIED are passed on as -1, not dropped here.
TembrilCall UpdateThread(int threadId, const TembrilBbsThreadInfo* info);
TembrilCall UpdateThreadComment(int threadId, int commentIndex, const TembrilBbsCommentInfo* info);
// Marking and unmarking take the same three numbers, so keep the markType that was used: the
// thread and the comment alone do not name a mark.
TembrilCall MarkThreadComment(int threadId, int commentIndex, int markType);
TembrilCall UnmarkThreadComment(int threadId, int commentIndex, int markType);
TembrilCall DeleteThread(int threadId);
TembrilCall DeleteThreadComment(int threadId, int commentIndex);

}  // namespace TembrilBbs

namespace TembrilGuild {

TembrilCall GetGuildRecord(int guildId);
TembrilCall SendGuildRequest(int guildId);
// Takes no guild id, whereas SendGuildRequest does; the caller cannot say which request is meant.
TembrilCall DeleteGuildRequest();
TembrilCall CreateGuild(const SdkText& name, const SdkText& description, int policyId, bool autoAccept);
TembrilCall ClaimGuildPoint();
TembrilCall GetMyGuildStatus();
TembrilCall GetGuildPolicyRecords();
TembrilCall GetGuildMembers(int guildId);
TembrilCall DonateGuildPoint(int point);
TembrilCall LeaveGuild();
TembrilCall SetDenyGuildMasterFlag(bool denyFlag);
// Requests are answered by the id of the player who asked, not by an id of the request.
// RejectGuildRequests does the same for a list.
TembrilCall AcceptGuildRequest(int playerId);
TembrilCall RejectGuildRequest(int playerId);
TembrilCall DeleteGuildMember(int playerId);
TembrilCall ArrangeGuildMemberOrder(const SdkNumbers& memberPlayerIds, int index);
// policyId and the two flags have no "keep as it is" value, so a caller that changes just the
// description still has to pass the current ones.
TembrilCall UpdateGuild(const SdkText& name, const SdkText& description, int policyId, bool autoAccept,
                        bool isRecruiting);
TembrilCall ResignGuildMaster();
TembrilCall DeleteGuild();
TembrilCall SearchGuilds(const TembrilGuildCriteria* criteria, int page, int ipp);
TembrilCall GetMyGuildMembers();
TembrilCall GetMyGuildRecord();
TembrilCall GetPlayerGuildRecords(const SdkNumbers& playerIds);
TembrilCall GetGuildRequests(int page, int ipp, int sortOrder);
// Saving names no guild, while GetGuildData takes a guildId. The same holds for the pair of
// functions for member data.
TembrilCall SaveGuildData(const SdkText& name, const SdkText& guildData);
TembrilCall GetGuildData(int guildId, const SdkTexts& names);
TembrilCall SaveGuildMemberData(const SdkText& name, const SdkText& guildMemberData);
TembrilCall GetGuildMemberData(int guildId, const SdkText& name);
TembrilCall GetGuildRecords(const SdkNumbers& guildIds);
TembrilCall RejectGuildRequests(const SdkNumbers& playerIds);
TembrilCall JoinGuild(int guildId);
// Many names but a single text for all of them, not one text per name.
TembrilCall SaveGuildDataBulk(const SdkTexts& names, const SdkText& guildData);

}  // namespace TembrilGuild

namespace TembrilItemSet {

// Two digit counts of the same type stand side by side, first the one for items, then the one for
// group keys.
TembrilCall GetItemSetRecord(const SdkText& itemSetName, int itemProbabilityDisplayDigit,
                             int groupKeyProbabilityDisplayDigit);
TembrilCall GetItemSetRecordOnlyAssuredItems(const SdkText& itemSetName, int itemProbabilityDisplayDigit,
                                             int groupKeyProbabilityDisplayDigit);

}  // namespace TembrilItemSet

namespace TembrilMultiVcStepUpLot {

TembrilCall GetMultiVcStepUpLotRecords();
TembrilCall GetMultiVcStepUpLotDetail(const SdkText& uniqueKey, int itemProbabilityDisplayDigit,
                                      int groupKeyProbabilityDisplayDigit);
TembrilCall GetMultiVcStepUpLotDetailOnlyAssuredItems(const SdkText& uniqueKey, int itemProbabilityDisplayDigit,
                                                      int groupKeyProbabilityDisplayDigit);
TembrilCall Purchase(const SdkText& uniqueKey, const SdkText& hash, int virtualCurrencyId);

}  // namespace TembrilMultiVcStepUpLot

namespace TembrilStationaryRaidboss {

TembrilCall GetJoinPlayerCount(const SdkNumbers& entityIds);
TembrilCall GetRaidbosses(const SdkNumbers& entityIds);
TembrilCall GetMyRaidbossCounts();
TembrilCall GetMyRaidbosses();
TembrilCall GetRaidboss(int entityId, int playerCount, const SdkTexts& namespaces);
TembrilCall RequestRaidbossHelp(int entityId, int playerCount, const SdkTexts& namespaces);
TembrilCall GetTotalKilledCount(const SdkText& uniqueKey);
// Bosses are addressed in two ways: by a text key here, in InterruptRaidboss and in
// GetTotalKilledCount, and by a numeric entity id in joining, leaving, attacking and rewards.
TembrilCall EncounterRaidboss(const SdkText& uniqueKey);
TembrilCall InterruptRaidboss(const SdkText& uniqueKey);
TembrilCall JoinRaidboss(int entityId);
TembrilCall LeaveRaidboss(int entityId);
TembrilCall SetRaidbossRewardsReceivedAndSave(int entityId, const SdkTexts& names, const SdkText& playerData,
                                              bool replace);
TembrilCall GetMyRecentRaidbosses(int count, bool onlyMyEncountered);
// The two namespace lists share a type, as do playerData and attackData, so an exchange compiles.
// The first list is for the response, the second for the save.
TembrilCall AttackRaidbossAndSave(int entityId, int damage, int attackPlayerCount,
                                  const TembrilStationaryRaidbossEffectData* effect,
                                  const SdkTexts& namespacesForResponse, const SdkTexts& namespacesForSave,
                                  const SdkText& playerData, const SdkText& attackData, bool replace);

}  // namespace TembrilStationaryRaidboss

// --- Records that none of these operations takes

struct TembrilPlayerCriteria {
  // The overloads differ in the type of the value alone: "5" picks the text one and 5 the number
  // one, so the argument's type decides how it is compared.
  static TembrilPlayerCriteria NewCriteriaEqualTo(std::string key, std::string value);
  static TembrilPlayerCriteria NewCriteriaEqualTo(std::string key, int value);
  // Either end may be std::nullopt: (key, 10, std::nullopt) gives a lower bound of 10 and no upper
  // one.
  static TembrilPlayerCriteria NewCriteriaFromTo(std::string key, std::optional<int> from, std::optional<int> to);
  static TembrilPlayerCriteria NewCriteriaStartsWith(std::string key, std::string prefix);

  SdkText Key = {};
  SdkText EqualTo = {};
  std::optional<int> NumberFrom = {};
  std::optional<int> NumberTo = {};
  SdkText StringStartsWith = {};
  bool OnlyFriends = false;
  bool ExcludeAccountBan = false;
};

struct TembrilPlayerCounterCriteria {
  int PlayerId = 0;
  SdkTexts PlayerCounterMasterNames = {};
};

// CountDelta is a difference, not a new total; its default of 0 asks for no change.
struct TembrilPlayerCounterInfo {
  int PlayerId = 0;
  SdkText PlayerCounterMasterName = {};
  int CountDelta = 0;
};

struct TembrilSharedResourceSearchCriteria {
  int Type = 0;
  SdkText ResourceValue = {};
  int SearchOp = 0;
};

struct TembrilMessageCriteria {
  // Optional, so that label 0 can be told from no label at all. TembrilLogData also has a Label,
  // but that one is text.
  std::optional<int> Label = {};
};

struct TembrilLogData {
  SdkText Label = {};
  SdkText JsonData = {};
};

struct TembrilHadoopLogData {
  SdkText EventId = {};
  SdkText JsonData = {};
};

struct TembrilFCMPushNotificationPayload {
  SdkText Message = {};
  std::optional<int> TimeToLive = {};
  SdkText IOSCategory = {};
  // An empty value and 0 differ: on iOS a badge number of 0 takes the badge off the icon.
  std::optional<int> IOSBadgeNumber = {};
  SdkText IOSSoundPath = {};
  SdkText IOSMediaAttachment = {};
  SdkText AndroidMessageTitle = {};
  SdkText AndroidCollapseKey = {};
  SdkText AndroidIconName = {};
  SdkText AndroidChannelId = {};
  SdkText Extras = {};
};

using TembrilRaidbossEffectData = TembrilStationaryRaidbossEffectData;

namespace TembrilLocale {

// Just ZH_TW keeps its region in the value, and with an underscore, so a tag such as "zh-TW" or
// "ja-JP" does not compare equal to these.
inline constexpr std::string_view JA_JP = "ja", EN_US = "en", ZH_TW = "zh_TW", KO_KR = "ko";

}  // namespace TembrilLocale

namespace TembrilTimeZone {

// Abbreviations, not zone names such as "Asia/Tokyo". Summer and standard time are separate
// entries (PDT and PST), so for such a region the right one depends on the date.
inline constexpr std::string_view ADT = "ADT", AKDT = "AKDT", AKST = "AKST", AST = "AST", CDT = "CDT", CST = "CST",
                                  ChST = "ChST", EDT = "EDT", EST = "EST", HADT = "HADT", HAST = "HAST", HKT = "HKT",
                                  HST = "HST", JST = "JST", KST = "KST", MDT = "MDT", MST = "MST", NDT = "NDT",
                                  NST = "NST", PDT = "PDT", PST = "PST", SST = "SST", UTC = "UTC", WAKT = "WAKT";

}  // namespace TembrilTimeZone
}  // namespace game
