// The account, the session and what belongs to no player.
#include <array>

#include "engine/base/crypt.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "game/services/server/endpoints.h"

namespace game::Endpoints {

using namespace APIFlags;

namespace {

APIRequest& WithDevice(APIRequest& request) {
  const Device& device = *GamePlatform().device;
  return request.With("device_info", device.Name())
      .With("os_version", device.OperatingSystem())
      .With("model", device.Model());
}

Text StampAt(const std::vector<StampPlace>& stamps, int set, int position) {
  Text id = "";
  for (const StampPlace& stamp : stamps) {
    if (stamp.Set == set && stamp.Position == position) id = stamp.Id;
  }
  return id;
}

}  // namespace

// --- The session

APIRequest AuthIPCheckAPI() {
  return APIRequest("/auth/ipcheck", NO_SESSION);
}

APIRequest UuidAPI(Text userId, Text tembrilPlayerToken, OptionalText pushToken) {
  APIRequest request("/auth/uuid", NO_SESSION | IGNORE_VERSION);
  request.With("user_id", userId).With("tembril_player_token", tembrilPlayerToken);
  return WithDevice(request).With("push_token", pushToken);
}

APIRequest SessionAPI(Text uuid, Text salt, OptionalText pushToken, bool forceCreate) {
  return APIRequest("/auth/session", NO_SESSION | IGNORE_VERSION)
      .With("uuid", uuid)
      .With("os_version", GamePlatform().device->OperatingSystem())
      .With("cs", ToHex(Md5(std::string(uuid).append(salt))))
      .With("force_create", forceCreate)
      .With("push_token", pushToken);
}

APIRequest ActivateDeviceAPI(Text activateToken, OptionalText pushToken) {
  APIRequest request("/auth/activatedevice", NO_SESSION | IGNORE_VERSION);
  return WithDevice(request.With("activate_token", activateToken)).With("push_token", pushToken);
}

APIRequest AddDeviceAPI(ChangeDeviceType provider, Text credential) {
  constexpr std::array<Text, 4> keys = {"line_access_token", "twitter_token", "apple_id_token", "google_id_token"};
  return APIRequest("/auth/adddevice", NO_SESSION | IGNORE_VERSION)
      .With(keys.at(static_cast<size_t>(provider)), credential);
}

APIRequest CreateSessionAPI(std::int64_t userId, OptionalText pushToken, std::int64_t expireMinutes) {
  const Device& device = *GamePlatform().device;
  return APIRequest("/debug/createsession", NO_SESSION)
      .With("user_id", userId)
      .With("os_version", device.OperatingSystem())
      .With("model", device.Model())
      .With("expire_minites", expireMinutes)
      .With("push_token", pushToken);
}

APIRequest UpdateTembrilTokenAPI(Text tembrilPlayerToken) {
  return APIRequest("/auth/updatetembriltoken", NONE).With("tembril_player_token", tembrilPlayerToken);
}

APIRequest TwitterLinkAPI(Text twitterToken, bool forceUpdate) {
  return APIRequest("/auth/twitterlink", NONE).With("twitter_token", twitterToken).With("force_update", forceUpdate);
}

APIRequest LineLinkAPI(Text lineAccessToken, bool forceUpdate) {
  return APIRequest("/auth/linelink", NONE)
      .With("line_access_token", lineAccessToken)
      .With("force_update", forceUpdate);
}

APIRequest AppleIdLinkAPI(Text appleIdToken, bool forceUpdate) {
  return APIRequest("/auth/appleidlink", NONE).With("apple_id_token", appleIdToken).With("force_update", forceUpdate);
}

APIRequest GoogleIdLinkAPI(Text googleIdToken, bool forceUpdate) {
  return APIRequest("/auth/googleidlink", NONE)
      .With("google_id_token", googleIdToken)
      .With("force_update", forceUpdate);
}

APIRequest TwitterUnlinkAPI() {
  return APIRequest("/auth/twitterunlink", NONE);
}

APIRequest LineUnlinkAPI() {
  return APIRequest("/auth/lineunlink", NONE);
}

APIRequest AppleIdUnlinkAPI() {
  return APIRequest("/auth/appleidunlink", NONE);
}

APIRequest GoogleIdUnlinkAPI() {
  return APIRequest("/auth/googleidunlink", NONE);
}

APIRequest PushTokenAPI(OptionalText pushToken, bool operatingPush) {
  return APIRequest("/app/pushtoken", NONE).With("push_token", pushToken).With("operating_push", operatingPush);
}

APIRequest BattleNoAPI() {
  return APIRequest("/member/getbattleno", NONE);
}

// --- What belongs to no player

APIRequest GetStaticDataAPI() {
  return APIRequest("/common/getstaticdata", NO_SESSION | PLAIN_ANSWER | PLAIN_REQUEST | STATIC_DATA);
}

APIRequest GetAssetUpdateAPI() {
  return APIRequest("/common/getassetupdate", MASTER_CHECK | NO_SESSION | PLAIN_ANSWER);
}

APIRequest GetNewsAPI() {
  return APIRequest("/common/getnews", MASTER_CHECK | NO_SESSION | PLAIN_ANSWER);
}

APIRequest GetBoardAPI() {
  return APIRequest("/common/getboard", MASTER_CHECK | NO_SESSION | PLAIN_ANSWER);
}

APIRequest GetBoardDetailAPI(const Texts& boardIds) {
  return APIRequest("/common/getboarddetail", NO_SESSION | PLAIN_ANSWER).WithTexts("board_id", boardIds);
}

// --- The player

APIRequest GetUserDataAPI(bool ignoreAppEvent) {
  return APIRequest("/member/getuserdata", ignoreAppEvent ? IGNORE_EVENTS : MASTER_CHECK);
}

APIRequest ChangeNameAPI(Text newName) {
  return APIRequest("/member/changename", MASTER_CHECK).With("user_name", Replace(newName, "\n", ""));
}

APIRequest ChangeCommentAPI(Text userComment) {
  return APIRequest("/member/changecomment", MASTER_CHECK).With("user_comment", userComment);
}

APIRequest TutorialProgressAPI(int tutorialNo, Text value) {
  return APIRequest("/member/tutorialprogress", TRANSACTION).With("tutorial_no", tutorialNo).With("value", value);
}

APIRequest LoginBonusAPI() {
  return APIRequest("/member/loginbonus", MASTER_CHECK | TRANSACTION);
}

// The news of these two come once, so a repeated request must bring the same.
APIRequest MessageAPI() {
  return APIRequest("/member/message", MASTER_CHECK | TRANSACTION);
}

APIRequest TopInfoAPI() {
  return APIRequest("/top/info", MASTER_CHECK | TRANSACTION);
}

APIRequest NewsCheckAPI() {
  return APIRequest("/news/check", NONE);
}

APIRequest CorvaneCHCheckAPI() {
  return APIRequest("/corvanech/check", NONE);
}

APIRequest NotificationListAPI() {
  return APIRequest("/notification/list", MASTER_CHECK);
}

APIRequest NotificationDetailAPI(Text cardId) {
  return APIRequest("/notification/detail", MASTER_CHECK).With("card_id", cardId);
}

APIRequest NotificationSetNotificationAPI(Text cardId, bool notification) {
  return APIRequest("/notification/setnotification", MASTER_CHECK | TRANSACTION)
      .With("card_id", cardId)
      .With("notification", notification);
}

// --- Logs

APIRequest FirstPlayLogAPI(FirstPlayLogId id) {
  return APIRequest("/member/firstplaylog", NONE).With("log_id", static_cast<int>(id));
}

APIRequest FirstPlayLogAPIWithTribeTestSkipQuestionNo(int questionNo) {
  return FirstPlayLogAPI(FirstPlayLogId::TRIBE_TEST_SKIP).With("question_no", questionNo);
}

APIRequest FirstPlayLogAPIWithTribeTestResult(int resultId) {
  return FirstPlayLogAPI(FirstPlayLogId::TRIBE_TEST_RESULT).With("question_result", resultId);
}

APIRequest FirstPlayLogAPIWithTribeTestEnd(int recommendedResultId, int selectedResultId, int skipQuestionNo) {
  APIRequest request = FirstPlayLogAPI(FirstPlayLogId::TRIBE_TEST_END);
  if (recommendedResultId < 1)
    request.With("question_no", skipQuestionNo);
  else
    request.With("question_result", recommendedResultId);
  return request.With("question_select", selectedResultId);
}

APIRequest InviteLogAPI(Text from) {
  return APIRequest("/member/invitelog", IGNORE_EVENTS).With("from", from);
}

APIRequest PageViewAPI(OptionalText callFrom, OptionalText callTo) {
  return APIRequest("/member/pageview", IGNORE_EVENTS)
      .With("call_from", callFrom)
      .With("call_to", callTo.value_or("unknown"));
}

APIRequest MessageLinkLogAPI(Text type, OptionalText messageId) {
  const std::string word = ToLower(type);
  if (!messageId || (word != "operator_all" && word != "operator_individual")) return {};
  return APIRequest("/member/messagelinklog", IGNORE_EVENTS).With("type", word).With("message_id", messageId);
}

APIRequest ReadPushNotificationAPI(Text pushId) {
  return pushId.empty() ? APIRequest() : APIRequest("/member/readpush", IGNORE_EVENTS).With("push_id", pushId);
}

APIRequest OfferShowAPI(Text offerId) {
  return APIRequest("/offer/show", NONE).With("offer_id", offerId);
}

APIRequest OfferAcceptAPI(Text offerId) {
  return APIRequest("/offer/accept", NONE).With("offer_id", offerId);
}

// --- Missions

APIRequest MissionListAPI() {
  return APIRequest("/mission/list", MASTER_CHECK);
}

APIRequest MissionCheckMissionAPI(MissionType type) {
  return APIRequest("/mission/checkmission", NONE).With("type", WordOf(type));
}

APIRequest MissionChangeMissionAPI(MissionType type, int id) {
  return APIRequest("/mission/changemission", MASTER_CHECK | TRANSACTION).With("type", WordOf(type)).With("id", id);
}

APIRequest MissionClearMissionAPI(MissionType type, int id) {
  return APIRequest("/mission/clearmission", MASTER_CHECK | TRANSACTION).With("type", WordOf(type)).With("id", id);
}

APIRequest MissionReceiveRewardAPI(MissionType type, int id) {
  return APIRequest("/mission/receivereward", MASTER_CHECK | TRANSACTION).With("type", WordOf(type)).With("id", id);
}

APIRequest MissionRankingAPI(int groupId, Text type) {
  return APIRequest("/mission/ranking", MASTER_CHECK).With("group_id", groupId).With("type", type);
}

// --- Friends, stamps and tags

APIRequest FriendRequestListAPI() {
  return APIRequest("/friend/requestlist", MASTER_CHECK);
}

APIRequest FriendApplyAPI(std::uint64_t userId) {
  return APIRequest("/friend/apply", MASTER_CHECK | TRANSACTION).With("user_id", userId);
}

APIRequest FriendApplyAPIWithUserUqId(Text userUqId) {
  return APIRequest("/friend/apply", MASTER_CHECK | TRANSACTION).With("user_uqid", userUqId);
}

APIRequest FriendApplyAPIWithBattleNo(std::uint64_t userId, Text battleNo) {
  return APIRequest("/friend/apply", MASTER_CHECK | TRANSACTION).With("user_id", userId).With("battle_no", battleNo);
}

APIRequest FriendApplyAPIWithPvPBattleNo(std::uint64_t userId, OptionalText pvpBattleNo) {
  return APIRequest("/friend/apply", MASTER_CHECK | TRANSACTION)
      .With("user_id", userId)
      .With("pvp_battle_no", pvpBattleNo);
}

APIRequest FriendAgreeAPI(Text friendRequestNo) {
  return APIRequest("/friend/agree", MASTER_CHECK | TRANSACTION).With("friend_request_no", friendRequestNo);
}

APIRequest FriendDisagreeAPI(Text friendRequestNo) {
  return APIRequest("/friend/disagree", MASTER_CHECK | TRANSACTION).With("friend_request_no", friendRequestNo);
}

APIRequest FriendConfirmAPI(Text userUqId) {
  return APIRequest("/friend/confirm", MASTER_CHECK).With("user_uqid", userUqId);
}

APIRequest ProfileCardLikeAPI(Text userId) {
  return APIRequest("/profilecard/like", IGNORE_VERSION).With("user_id", userId);
}

APIRequest StampListAPI() {
  return APIRequest("/stamp/list", MASTER_CHECK);
}

APIRequest StampSaveAPI(int setCount, int stampsPerSet, const std::vector<StampPlace>& stamps) {
  JsonNode sets = JsonNode::Array();
  for (int set = 0; set < setCount; ++set) {
    JsonNode ids = JsonNode::Array();
    for (int position = 0; position < stampsPerSet; ++position) ids.Add(StampAt(stamps, set, position));
    sets.Add(JsonNode::Object({{"set_no", set + 1}, {"stamp_id", ids}}));
  }
  return APIRequest("/stamp/save", MASTER_CHECK).With("stamp_set", sets);
}

APIRequest TagAchievementDisplayListAPI() {
  return APIRequest("/tag/achievementdisplaylist", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest TagAchievementAPI(int tagDisplayId) {
  return APIRequest("/tag/achievement", MASTER_CHECK | PLAIN_ANSWER).With("tag_display_id", tagDisplayId);
}

APIRequest TagAchievementFriendAPI(int tagDisplayId) {
  return APIRequest("/tag/achievementfriend", MASTER_CHECK | PLAIN_ANSWER).With("tag_display_id", tagDisplayId);
}

APIRequest TagDetailAPI(Text tagId) {
  return APIRequest("/tag/detail", MASTER_CHECK | PLAIN_ANSWER).With("tag_id", tagId);
}

APIRequest TagMemberDetailAPI(Text tagId, std::uint64_t userId) {
  return APIRequest("/tag/memberdetail", MASTER_CHECK | PLAIN_ANSWER).With("tag_id", tagId).With("user_id", userId);
}

}  // namespace game::Endpoints
