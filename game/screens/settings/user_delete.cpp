// The end of the player's account. He reads twice what he loses, and the second time a token for this one deletion
// comes with it.
#include "engine/base/text.h"
#include "game/definitions/app/screens/menu.h"
#include "game/definitions/app/screens/web.h"
#include "game/screens/settings/settings_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/tembril_calls.h"
#include "game/services/server/api_request.h"
#include "game/services/server/session_cache.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/frame/cache_clear_service.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"

namespace game {
namespace {

constexpr Color RED{1, 0.42f, 0.38f, 1};

constexpr const char* NOTICE =
    "現在プレイ中のこのアカウントを削除します。\n"
    "<color=#c00010>・削除した場合、復旧できません。\n"
    "・これまでのプレイ状況や星のかけら、キャラ駒など全ての情報にアクセスできなくなります。</color>\n"
    "・アカウント連携を行っている場合、このアカウントに紐付く全てのアカウント連携が解除され、"
    "再度アクセスできなくなります。\n"
    "<color=#c00010>※未使用分の星のかけらは消滅し、サービス終了時に有償分の払戻しはできなくなります。</color>";

// The numbers follow the order of the list in Message: {0} is the id, {3} the linked accounts, {4}
// the paid and {5} the free pieces. Change both together.
constexpr std::string_view CHECK =
    "<color=#c00010>この操作は取り消すことが出来ず、 削除したアカウントは二度と復旧できません。\n"
    "下記アカウントを本当に削除してよろしいですか？</color>\n\n"
    "お問い合わせID : {0}\nニックネーム : {1}(ランク {2})\n連携中アカウント : {3}\n"
    "※アカウント連携は無効になります\n\n"
    "星のかけら内訳 :\n　・有償分 : {4} 個\n　・無償分 : {5} 個";

// The server's answer to the check: what the player is about to lose, and the token that
// DeleteAccount must send back.
struct UserDeleteCheckModel {
  std::string UserId, UserName, DeleteToken, LinkNames;
  int Rank, VCCountPaid, VCCountFree;

  explicit UserDeleteCheckModel(const JsonNode& node)
      : UserId(node["user_id"].Value()),
        UserName(node["user_name"].Value()),
        DeleteToken(node["user_delete_token"].Value()),
        Rank(AppModel::ParseJSONValue(node, "rank", 0)),
        VCCountPaid(AppModel::ParseJSONValue(node, "vc_count_paid", 0)),
        VCCountFree(AppModel::ParseJSONValue(node, "vc_count_free", 0)) {
    std::vector<std::string> names;
    // Links are listed in this order, whatever the order in the answer. With the flags for Google
    // and LINE set, the text is "Google,LINE"; with none set it is "なし".
    for (const auto& [key, name] : {std::pair("google_id_link", "Google"), std::pair("apple_id_link", "Apple"),
                                    std::pair("twitter_link", "X"), std::pair("line_link", "LINE")}) {
      if (AppModel::ParseJSONValue(node, key, false)) names.emplace_back(name);
    }
    LinkNames = names.empty() ? "なし" : Join(names, ",");
  }

  std::string Message() const {
    return Format(CHECK,
                  {UserId, UserName, NumberText(Rank), LinkNames, NumberText(VCCountPaid), NumberText(VCCountFree)});
  }
};

// Only when the server has deleted it does the device forget the account: else nobody could reach it any more. Should
// its answer be lost, the next login asks the server who this is, instead of trusting the last session.
Task<> DeleteAccount(std::string deleteToken) {
  SessionCache::Clear();
  // A failure throws, and nothing below runs: the device keeps its login data.
  co_await APIRequest("/auth/userdelete").With("user_delete_token", deleteToken).SendAsync();
  DisconnectPvP();  // or a friend could still invite him
  // Read before the player is forgotten, because the topic below is left by this id.
  const std::uint64_t userId = UserManager::Instance().User().UserId;
  TembrilUserToken::ClearDeviceLoginData();
  co_await PushNotificationManager::SubscribeOperatingTopic(userId, false);
  CacheClearService::ForgetPlayer();
}

// Has no view of its own: it leads through alerts and reports the outcome to whoever opened it.
class UserDeleteViewController : public AppViewController {
 public:
  UserDeleteViewController(DisplayObjectContainer& container, std::function<void(bool isDeleted)> closed)
      : AppViewController(container, Content::USER_DELETE), closed_(std::move(closed)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // Starts the questions as soon as the screen appears. A failed check or deletion is shown to
    // the player and then closes as not deleted, so the opener gets an answer in this case too.
    Run(ShowFailureOf(Ask(), WhileAlive([this] { Close(false); })), OnFailure::STAY);
  }

 private:
  enum class Answer { ACCEPT, REJECT, READ_PAGE };

  // Having a token is what decides: with one the account is deleted, without one the screen just
  // closes. Close(true) is reached only after DeleteAccount has gone through.
  Task<> Ask() {
    const std::optional<std::string> token = co_await Confirm();
    if (token) {
      co_await UnderLock(DeleteAccount(*token));
      co_await Tell("アカウント削除", "アカウントを削除しました。");
    }
    Close(token.has_value());
  }

  void Close(bool isDeleted) {
    // The opener may have given no callback.
    if (closed_) closed_(isDeleted);
  }

  // The token, or nothing when he has changed his mind.
  Task<std::optional<std::string>> Confirm() {
    // Each round starts at the notice. Reading the web page or answering "いいえ" to the last
    // question leads back there, and closing the notice is the way out.
    for (;;) {
      const Answer answer = co_await ShowNotice();
      if (answer == Answer::REJECT) co_return std::nullopt;
      if (answer == Answer::READ_PAGE) {
        // The address is there: READ_PAGE comes from the link, which ShowNotice adds only for an
        // address that is not empty.
        co_await ReadWebPage(game::Content::WEBVIEW, *StaticData::Instance().AndroidAccountDeleteUrl);
        continue;
      }
      // Asked again in each round, so the token returned belongs to the check the player has just
      // read.
      const UserDeleteCheckModel check =
          co_await UnderLock(APIRequest("/auth/userdeletecheck").SendAsync<UserDeleteCheckModel>());
      Alert& question = Alert::Create("最終確認", check.Message(), CanvasAlert::Callback(),
                                      {{"いいえ", AlertButtonStyle::LIGHT_BROWN_2, AlertIndex::NEGATIVE},
                                       {"は い", AlertButtonStyle::DARK_BROWN_2, AlertIndex::POSITIVE, false, RED}});
      question.SetMessageLeftAlignment();
      // Any other choice falls through to the next round.
      if (const int choice = co_await question.WaitUntilSelected(); choice == AlertIndex::POSITIVE)
        co_return check.DeleteToken;
    }
  }

  // Not a coroutine: it sets up the alert and hands out the task at once. The handlers hold copies
  // of the source, so they can answer after this function has returned.
  static Task<Answer> ShowNotice() {
    constexpr int AGREED = 1;
    const CompletionSource<Answer> answered;
    Alert& notice =
        Alert::Create("アカウント削除について", NOTICE,
                      [answered](const CanvasAlert&, int index) {
                        // Only the button of consent has the index AGREED. Closing the alert gives
                        // another one and counts as a refusal.
                        answered.SetResult(index == AGREED ? Answer::ACCEPT : Answer::REJECT);
                      },
                      {{"上記に同意してアカウント削除する", AlertButtonStyle::DARK_BROWN_1, AGREED, false, RED},
                       AlertButton::Close()});
    notice.SetMessageLeftAlignment();
    if (const auto& url = StaticData::Instance().AndroidAccountDeleteUrl; url && !url->empty()) {
      AlertBodies::AddLink(notice, "アカウント削除後のデータについて", [answered] {
        // The answer is given first, then the alert makes room for the page.
        answered.SetResult(Answer::READ_PAGE);
        CanvasAlert::Hide();
      });
    }
    return answered.GetTask();
  }

  const std::function<void(bool)> closed_;
};

}  // namespace

ScreenPtr MakeUserDelete(DisplayObjectContainer& container, const UserDeleteScreen& screen) {
  return std::make_shared<UserDeleteViewController>(container, screen.closed);
}

}  // namespace game
