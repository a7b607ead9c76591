// The player himself: his record, his name, how far he has come with the hints, and the operator's messages to him.
#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/text/html_utils.h"
#include "game/definitions/app/first_play_status.h"
#include "standin/features/class_match.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/series.h"
#include "standin/gifts.h"
#include "standin/qr_code.h"
#include "standin/quests.h"

namespace standin {
namespace {

JsonNode UserData(Call& call) {
  JsonNode user = call.Me().UserJson(call.catalog);
  SetMembers(user, RecordOf(call, call.Me().id));
  user.Set("class_match", ClassMatchStatusOf(call));
  const JsonNode settings = call.Document("settings");
  for (const char* key : {"training_battle_push", "custom_battle_invite_push", "power_up_success"})
    if (settings.Has(key)) user.Set(key, settings[key]);
  user.Set("curr_friend", FriendCountOf(call, call.Me().id));
  user.Set("profile_card", ProfileCardsOf(call, user)[std::size_t{0}]);
  if (const std::optional<std::string> no = OpenBattleOf(call)) user.Set("battle_no", *no);
  if (const std::optional<std::string> no = OpenOnlineBattleOf(call)) user.Set("pvp_battle_no", *no);
  if (const std::optional<std::string> no = OpenSeriesOf(call)) user.Set("game_no", *no);
  return user;
}

JsonNode Balance(Call& call) {
  const Purse& purse = call.Me().purse;
  const std::int64_t bought = purse.Of(Purse::BOUGHT);
  return JsonNode::Object({{"vc_count_paid", bought}, {"vc_count_free", purse.Of("vc") - bought}});
}

JsonNode QRCode(Call& call) {
  constexpr double SECONDS = 120;
  return JsonNode::Object(
      {{"qr_code", ToBase64(QRCodePng(call.Me().uqId, call.Int("size")))}, {"expire_time", call.now + SECONDS * 1000}});
}

JsonNode ChangeName(Call& call) {
  constexpr std::size_t NAME_LENGTH = 8;  // for more the lists of others have no room
  const std::string name =
      HtmlUtils::PlainName(call.Typed("user_name", NAME_LENGTH, APIStatus::ERRORS_TEXT_INVALIDCHARS));
  if (IsBlank(name)) throw Refusal{APIStatus::ERRORS_TEXT_INVALIDCHARS};
  Player& me = call.Me();
  me.name = name;
  // Also when he says it again, for the answer may have been lost.
  if (me.firstPlayStatus == static_cast<int>(game::FirstPlayStatus::REGIST_USER_NAME)) ++me.firstPlayStatus;
  return JsonNode::Object({{"firstplay_status", me.firstPlayStatus}});
}

JsonNode ChangeComment(Call& call) {
  constexpr std::size_t COMMENT_LENGTH = 30;
  call.Me().comment = call.Typed("user_comment", COMMENT_LENGTH, APIStatus::ERRORS_TEXT_INVALIDCHARS);
  return {};
}

// What he has seen stays seen. The lessons about cards (world/first_steps.json) lend one to the player. When he has
// done his part he gets it, as it is by then, and what he did to it counts.
JsonNode TutorialProgress(Call& call) {
  constexpr int mostFlags = 200;
  const int no = call.Int("tutorial_no"), value = call.Int("value");
  if (no < 1 || no > mostFlags) throw Refusal{APIStatus::ERRORS_TUTORIAL_NOTOOLARGE};
  if (value < 0 || value > 9) throw Refusal{APIStatus::ERRORS_TUTORIAL_INVALIDVALUE};
  std::string& digits = call.Me().tutorialStatus;
  if (std::ssize(digits) < no) digits.resize(no, '0');
  const char before = digits[no - 1];
  digits[no - 1] = std::max(before, static_cast<char>('0' + value));
  const JsonNode& lessonCard = call.catalog.Json("first_steps.json")["lessons"][NumberText(no)];
  if (lessonCard && before == '1' && value == 2) {
    Give(call, lessonCard);
    if (lessonCard.Has("deed")) CountMission(call, lessonCard["deed"].Value());
  }
  return call.Changes().Set("tutorial_status", digits);
}

// The messages of world/messages.json that pass the test. They were sent when he joined.
JsonNode MessagesWhere(Call& call, const std::function<bool(const JsonNode& message)>& test) {
  JsonNode messages = JsonNode::Array();
  for (const JsonNode& message : call.catalog.Json("messages.json").Items()) {
    if (test(message)) messages.Add(message.Clone().Set("time", call.Me().joinTime));
  }
  return JsonNode::Object({{"message", messages}});
}

// Each is handed over once, and only when it is marked "announce". Whoever is still in his first play is shown none,
// and nobody what comes behind one that leads away: it waits for his next visit.
JsonNode NewMessages(Call& call) {
  JsonNode delivered = call.Document("messages");
  bool isLast = call.Me().firstPlayStatus < static_cast<int>(game::FirstPlayStatus::COMPLETED);
  const JsonNode news = MessagesWhere(call, [&](const JsonNode& message) {
    const std::string_view id = message["message_id"].Value();
    if (isLast || !message.Has("announce") || delivered.Has(id)) return false;
    delivered.Set(id, true);
    isLast = message.Has("link_url");
    return true;
  });
  const std::string requests = isLast ? "" : FriendRequestNews(call);
  if (!requests.empty())
    JsonNode(news["message"])
        .Add(JsonNode::Object({{"type", "friend_request"}, {"text", requests}, {"time", call.now}}));
  return news;
}

JsonNode MessageHistory(Call& call) {
  return MessagesWhere(call, [](const JsonNode&) { return true; });
}

JsonNode OneMessage(Call& call) {
  const std::string id = call.Text("message_id");
  const JsonNode found = MessagesWhere(call, [&](const JsonNode& one) { return one["message_id"].Value() == id; });
  if (found["message"].Count() == 0) throw Refusal{APIStatus::ERRORS_MESSAGE_NOSUCHMESSAGE};
  return found["message"][0];
}

}  // namespace

void AddMemberRoutes(Routes& routes) {
  for (const char* key : {"training_battle_push", "custom_battle_invite_push", "power_up_success"}) {
    routes["/member/set" + Replace(key, "_", "")] = {[key](Call& call) {
      call.Document("settings").Set(key, call.Flag(key));
      return JsonNode();
    }};
  }
  routes["/member/settinglog"] = {[](Call&) { return JsonNode(); }};
  routes["/member/vcbalance"] = {Balance};
  routes["/member/playeridqrcode"] = {QRCode};
  routes["/member/getuserdata"] = {UserData};
  routes["/member/changename"] = {ChangeName};
  routes["/member/changecomment"] = {ChangeComment};
  routes["/member/tutorialprogress"] = {TutorialProgress};
  routes["/member/message"] = {NewMessages};
  routes["/member/messagehistlist"] = {MessageHistory};
  routes["/member/messagehistdesc"] = {OneMessage};
}

}  // namespace standin
