/*
 * Builds the alerts for server errors, the start, support, the change of devices and general
 * notices, and hands back a reference that can be shaped further, as CreatePoint does with the
 * result of Tell. Title, words and buttons go to Alert::Create, directly or by way of Tell and
 * Ask, and the player's choice comes back through the callback. Where an alert has to act itself,
 * a lambda opens the link or quits, around the callback or in its place. The link follower is
 * shared through LoopState: SetLinkFollower stores it and an API error alert reads it on closing,
 * so it must be set before that moment, not before the alert is made.
 */
#include "game/ui/alerts/alerts_factory.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/loggers.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/version.h"
#include "game/models/shared/message.h"
#include "game/services/app/application.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert_forms.h"

namespace game::AlertsFactory {
namespace {

using namespace AlertForms;

// Holds an empty function until SetLinkFollower has run. Calling an empty std::function throws, so
// a reader has to test it first.
struct Links {
  std::function<bool(const std::string&)> follow;
};

// Wraps a callback so that the positive button opens the url before the callback hears of the
// choice. The callback runs for the other buttons too, and with an empty url nothing is opened.
// Both values are moved into the lambda, because it runs long after this call has returned.
Callback OpensFirst(std::string url, Callback callback) {
  return [url = std::move(url), callback = std::move(callback)](const CanvasAlert& alert, int index) {
    if (alert.IsSelectPositive() && !url.empty()) GamePlatform().device->OpenUrl(url);
    if (callback) callback(alert, index);
  };
}

// Gives a second line for the message, or nothing when progress lies outside 1 to 99. So 42 adds
// "[エラーコード:42]" on a line of its own, while 0 and 100 leave the message as it was.
std::string ErrorCode(int progress) {
  return progress >= 1 && progress <= 99 ? "\n[エラーコード:" + std::to_string(progress) + "]" : "";
}

// Beside an alert, also when another has covered it meanwhile.
class PenaltyCountDown : public Component {
 public:
  // The end must be stored before the first update, which compares the clock with it. Updating
  // here at once fills the message, which CreatePvPPenaltyNow leaves empty, without waiting for
  // the next frame.
  void Show(double battleEndTime) {
    end_ = battleEndTime;
    OnUpdate();
  }

 private:
  void OnUpdate() override {
    const double now = APIClock::Now();
    // Stores the new reading and compares the old one in a single step. While the clock gives the
    // same value as last time, the text is not built again.
    if (std::exchange(shown_, now) == now) return;
    // From the end time on, a fixed phrase takes over, so RestTime is called only while there is
    // time left.
    const std::string rest =
        now >= end_ ? "あともう少し" : DateTimeUtils::RestTime(now, end_, true, "終了間近", "終了");
    Object().GetComponent<Alert>()->SetMessage(Words(PVP_PENALTY_NOW, rest).Text());
  }

  // The -1 differs from a real clock reading, so the first update gets past the comparison and
  // writes the text.
  double end_ = 0, shown_ = -1;
};

// The number behind the type is the index into NAMES, so the two orders must agree: 0 gives "LINE"
// and 3 gives "Google". A type added without a name here makes at() throw std::out_of_range rather
// than read past the array.
std::string ProviderName(ChangeDeviceType type) {
  static constexpr std::array NAMES{"LINE", "X", "Apple", "Google"};
  return NAMES.at(static_cast<std::size_t>(type));
}

}  // namespace

// Replaces the follower set before. Alerts already on the screen use the new one as well, since
// they look it up only when they close.
void SetLinkFollower(std::function<bool(const std::string&)> follow) {
  LoopState<Links>().follow = std::move(follow);
}

// On closing, three outcomes are tried in order: a system error quits, a link that can be followed
// is followed, and otherwise the callback runs. The lambda keeps its own copy of apiError, because
// the caller's object may be gone by the time the player answers.
Alert& CreateAPIError(const APIError& apiError, Callback callback, const std::string& closeLabel) {
  const auto closed = [apiError, callback = std::move(callback)](const CanvasAlert& alert, int index) {
    if (APIStatusHelper::IsSystemError(apiError.Status)) {
      // For this one status the stored preferences are cleared as well. That has to come before
      // Quit, so that the next start does not meet them again.
      if (apiError.Status == APIStatus::ERRORS_CREATEUUID_ALREADYEXISTUSERID) UserPrefs::DeleteAll();
      return Application::Quit();
    }
    const auto& follow = LoopState<Links>().follow;
    // Tested from left to right, so the follower is called only when there is a link and a
    // follower is set. If it returns false, the link led nowhere and the callback below still gets
    // its turn.
    if (!apiError.Link.empty() && follow && follow(apiError.Link)) return;
    if (callback) callback(alert, index);
  };
  // With that status the server brings its own words, and may have none.
  const std::string message = apiError.Message.empty() && apiError.Status != APIStatus::ERRORS_CUSTOMIZE
                                  ? "想定外のエラーが発生しました。" + std::string(EnumName(apiError.Status))
                                  : apiError.Message;
  return Alert::Create(std::nullopt, message, closed, closeLabel.c_str());
}

// Without special JSON this is a plain alert with the server's message. With it, text, banner,
// link and button label all come from the JSON instead, and apiError.Message is not shown. Both
// forms carry the quit label but do not quit here; that is up to the callback.
Alert& CreateMaintenance(const APIError& apiError, Callback callback) {
  const JsonNode& special = apiError.SpecialMessageJSON;
  if (!special) return Alert::Create("メンテナンス中", apiError.Message, std::move(callback), AlertLabel::QUIT);
  const AlertLink link{std::string(special["link"].Value()), std::string(special["button"].Value())};
  const AlertImage image{std::string(special["banner"].Value()), AlertImageSize::NORMAL};
  // OpensFirst receives a copy of link.Link, since link itself is still read by the same call.
  return CreateImageLinkAlert("メンテナンス中", special["text"].Value(), image, link, AlertLabel::QUIT,
                              OpensFirst(link.Link, std::move(callback)));
}

Alert& CreateAccountBan(const APIError& apiError, Callback callback) {
  return Alert::Create("アカウント停止", apiError.Message, std::move(callback));
}

// The label speaks of quitting, yet nothing here quits: the callback has to do it. The same holds
// for the two alerts that follow.
Alert& CreateSessionInvalid(const APIError& apiError, Callback callback) {
  return Alert::Create("セッション", apiError.Message, std::move(callback), AlertLabel::QUIT);
}

// Offers two ways on, to continue or to quit, so the callback must look at the choice before it
// acts.
Alert& CreateSessionExistOther(const APIError& apiError, Callback callback) {
  return Alert::Create("セッション", apiError.Message, "続ける", AlertLabel::QUIT, std::move(callback));
}

Alert& CreateBeginAnew(const APIError& apiError, Callback callback) {
  return Alert::Create(std::nullopt, apiError.Message, "ゲームを始める", AlertLabel::QUIT, std::move(callback));
}

// Takes no callback, as there is no way on from here: whichever way it is answered, the program
// quits.
Alert& CreateMismatchPlayerId(const APIError& apiError) {
  return Alert::Create(std::nullopt, apiError.Message, [](const CanvasAlert&, int) { Application::Quit(); });
}

// The buttons carry the plain numbers 1 and 2, so the callback has to compare its index with
// these. Neither button opens the store or a help page by itself. The text names both the new
// version and the running one.
Alert& CreateAppUpdateForce(const std::string& newVersion, Callback callback) {
  const std::vector<AlertButton> buttons{{"更 新", LIGHT_BROWN_1, 1}, {"アップデート方法", LIGHT_BROWN_2, 2}};
  return Alert::Create("アップデート通知",
                       "「ケストロヴァ」が\nアップデートされました。\nアプリのストアページから\n最新版(" + newVersion +
                           ")をダウンロードしてください。\n\n※お使いのバージョンは\n" +
                           std::string(ApplicationVersion) + "です。",
                       std::move(callback), buttons);
}

// A missing link, button text or image becomes an empty string, and CreateImageLinkAlert then
// blanks the label of a button without a link. Internal links are not followed here, so the
// callback must deal with them.
Alert& CreateMessage(const ImmutableMessageModel& message, Callback callback) {
  const AlertLink link{message.LinkUrl.value_or(""), message.ButtonText.value_or("")};
  const AlertImage image{message.ImageUrl.value_or(""), message.ImageSize};
  // Copies just the url and the flag instead of holding on to message, which is a reference and
  // may not live as long as the alert.
  const auto chosen = [url = link.Link, isInternal = message.IsInternalLinkUrl(), callback](const CanvasAlert& alert,
                                                                                            int index) {
    if (alert.IsSelectPositive()) {
      // The view is logged for internal and outside links alike, before the two part ways.
      WebPageViewLogger::SendIfPossible("message", url);
      // The session is read when the button is pressed, not when the alert is made, so a session
      // renewed in between is the one used.
      if (!isInternal) GamePlatform().device->OpenUrl(WithSession(url, UserManager::Instance().Session.Session));
    }
    if (callback) callback(alert, index);
  };
  return CreateImageLinkAlert(message.AlertTitle(), message.Text, image, link, AlertLabel::CLOSE, chosen);
}

// The retry itself is the callback's work. The progress reached appears as the error code, by the
// rule of ErrorCode.
Alert& CreateDownloadError(int progress, Callback callback) {
  return Alert::Create("ダウンロードエラー",
                       "通信エラーが発生しました。\nネットワーク環境を確認してお試しください。" + ErrorCode(progress),
                       std::move(callback), AlertLabel::RETRY);
}

// The advice grows stronger with the number of errors so far: counts 0 to 3 name four different
// ways to try again, and from 4 on the player is sent to support. The caller does the counting and
// must act in line with the text shown.
Alert& CreateAssetBundleError(int errorCount, int progress, Callback callback) {
  // The order is that of escalation, and the last entry has to remain the one that gives up,
  // because the choice of buttons below depends on it.
  static constexpr std::array NEXT{"リトライします。", "再度ダウンロードします。", "ダウンロードを再開します。",
                                   "別の場所にダウンロードを再開します。",
                                   "カスタマーサポートまで、お問い合わせをお願いします。"};
  // A negative count is raised to 0 before it becomes unsigned; otherwise it would turn into a
  // huge number and land on the last step. A count of 9 is cut to 4, the last index.
  const std::size_t step = std::min<std::size_t>(std::max(errorCount, 0), NEXT.size() - 1);
  const std::string message =
      std::string("アセットの処理でエラーが発生しました。\n") + NEXT[step] + ErrorCode(progress);
  // Steps 0 to 3 offer a retry. Only the last step trades it for contacting support or quitting.
  if (step + 1 < NEXT.size())
    return Alert::Create("アセット処理エラー", message, std::move(callback), AlertLabel::RETRY);
  return Alert::Create("アセット処理エラー", message, "お問い合わせ", AlertLabel::QUIT, std::move(callback));
}

Alert& CreateAssetModified(Callback callback) {
  return Tell("データ更新", ASSET_MODIFIED, callback, "ダウンロード");
}

Alert& CreateShortStorage(Callback callback) {
  return Tell("容量不足", SHORT_STORAGE, callback);
}

Alert& CreatePushTokenFailure(const std::string& reason, Callback callback) {
  return Alert::Create("デバイストークンの取得", reason, std::move(callback));
}

// The callback has to tell updating from closing, as no store page is opened here. The text is
// split in the middle of a word, but adjacent literals join, so the player sees it whole.
Alert& CreateFailPushServiceInitialize(Callback callback) {
  return Alert::Create(std::nullopt,
                       "通知の設定に失敗しました。\nGooglePlay開発者サービスのバージョンが古い可能性があります。GoogleP"
                       "lay開発者サービスを更新してください。",
                       "更 新", AlertLabel::CLOSE, std::move(callback));
}

Alert& CreateConfirmAppQuit(const std::string& title, Callback callback) {
  return Ask(title, CONFIRM_APP_QUIT, callback);
}

// Shows a menu only; each entry is carried out by the callback, according to its index.
Alert& CreateSupport(Callback callback) {
  std::vector<AlertButton> buttons;
  // A button's number is the count of buttons before it, so the first label gets 0 and the sixth
  // gets 5. Inserting or moving a label changes the numbers that callers rely on.
  for (const char* label :
       {"お問い合わせ", "ご意見・ご要望", "利用規約", "全てのキャッシュ削除", "不要なキャッシュ削除", "購入の復元"})
    buttons.push_back({label, DARK_BROWN_1, static_cast<int>(buttons.size())});
  // Added last, so that it does not shift the numbers of the entries.
  buttons.push_back(AlertButton::Close());
  return Alert::Create("サポート", "", std::move(callback), buttons);
}

Alert& CreateConfirmMailAppForRequest(Callback callback) {
  return Ask("", CONFIRM_MAIL_APP_FOR_REQUEST, callback);
}

// The flag changes the question and nothing else. Neither form clears the cache; the callback does
// so once the player agrees.
Alert& CreateClearCache(bool isConfirmation, Callback callback) {
  return Ask("全てのキャッシュ削除", isConfirmation ? CLEAR_CACHE_CONFIRMATION : CLEAR_CACHE, callback);
}

Alert& CreateClearCacheUnused(Callback callback) {
  return Ask("不要なキャッシュ削除", CLEAR_CACHE_UNUSED, callback);
}

Alert& CreateChangeDeviceFlowError(Callback callback) {
  return Alert::Create(
      "エラー", "この端末ではまだゲームを開始していません。ゲームを開始している端末で機種変更手続きを行ってください。",
      std::move(callback));
}

// Warns of the loss before anything happens: the transfer must not start until the callback has
// seen a yes.
Alert& CreateLeavePlayer(Callback callback) {
  return Ask("データ引継ぎ",
             "この端末には、すでにプレイデータがあります。\n"
             "別のデータを引き継ぐと、今のデータではこの端末で遊べなくなります。他のサービスと連携していないデータは、"
             "二度と遊べません。\n\nデータを引き継ぎますか？",
             callback);
}

// With 0 left a warning follows, and with 2 left the text says "今月はあと2回機種変更ができます。". A negative
// count adds nothing, which leaves just the news of success.
Alert& CreateChangeDeviceRestInfo(int restCount, Callback callback) {
  std::string message = "データ引継ぎに成功しました。";
  if (restCount == 0) message += "\n\n今月はこれ以上機種変更できません。ご注意ください。";
  if (restCount > 0) message += "\n\n今月はあと" + std::to_string(restCount) + "回機種変更ができます。";
  return Alert::Create("データ引継ぎ", message, std::move(callback));
}

Alert& CreateConfirmDeviceLink(ChangeDeviceType type, Callback callback) {
  return Ask("データ引継ぎ", ProviderName(type) + "と連携ができません。認証しますか？", callback);
}

Alert& CreateShortStamina(int requireStamina, Callback callback) {
  return Tell("体力不足", {SHORT_STAMINA, requireStamina}, callback);
}

// No Close stands in the list, so the one button offered reports the positive index.
Alert& CreateExistUncompleteBattle(Callback callback) {
  const std::vector<AlertButton> buttons{{"O K", LIGHT_BROWN_2, AlertIndex::POSITIVE}};  // which leads back to it
  return Alert::Create("バトル", AlertMessage::ToMessage(EXIST_UNCOMPLETE_BATTLE), std::move(callback), buttons);
}

// Starts with an empty message, since the countdown writes it in Show and keeps it current from
// then on. battleEndTime must be on the same scale as APIClock::Now, with which it is compared.
Alert& CreatePvPPenaltyNow(double battleEndTime, Callback callback) {
  Alert& alert = Tell("AI対戦中", "", callback);
  alert.Object().AddComponent<PenaltyCountDown>().Show(battleEndTime);
  return alert;
}

// Both outcomes share the same buttons; the flag picks title and text. Showing the result is left
// to the callback on the positive choice.
Alert& CreatePvPPenaltyComplete(bool isVoid, Callback callback) {
  const std::vector<AlertButton> buttons{{"結果を見る", DARK_BROWN_1, AlertIndex::POSITIVE}, AlertButton::Close()};
  if (isVoid)
    return Alert::Create("対戦終了", "前回バトルが途中で切断されたため、無効試合となりました。", std::move(callback),
                         buttons);
  return Alert::Create("AI対戦終了", AlertMessage::ToMessage(PVP_PENALTY_COMPLETE), std::move(callback), buttons);
}

Alert& CreateNotFoundWebPage(const std::string& title, Callback callback) {
  return Tell(title, NOT_FOUND, callback);
}

Alert& CreateClipboardCopy(Callback callback) {
  return Tell("", CLIPBOARD_COPY, callback);
}

Alert& CreateConfirmMailApp(Callback callback) {
  return Ask("", CONFIRM_MAIL_APP, callback);
}

Alert& CreateProblemReportSuccess(Callback callback) {
  return Tell("報告完了", PROBLEM_REPORT_SUCCESS, callback);
}

Alert& CreateDeletedUser(Callback callback) {
  return Tell("", "このアカウントは\n＜アカウント削除＞を行い\n削除されています。", callback);
}

Alert& CreateHistoryEmpty(Callback callback) {
  return Tell("戦歴", HISTORY_EMPTY, callback);
}

Alert& CreateDeviceLinkCompleted(ChangeDeviceType type, Callback callback) {
  return Tell(ProviderName(type) + "連携", "プレイヤーデータと" + ProviderName(type) + "の連携が完了しました。",
              callback);
}

// Agreeing cuts the other account's link, but that is done by the callback, not here.
Alert& CreateCantDeviceLinkForAlready(ChangeDeviceType type, Callback callback) {
  return Ask(
      "データ引継ぎ",
      "指定された" + ProviderName(type) +
          "アカウントは、他のゲームアカウントと連携しています。解除して、今お使いのアカウントと連携しますか？\n\n"
          "※連携解除したアカウントは引継ぎできなくなります。",
      callback);
}

Alert& CreateConfirmDeviceUnlink(ChangeDeviceType type, Callback callback) {
  return Ask(ProviderName(type) + "連携解除", "連携を解除してよろしいですか？", callback);
}

Alert& CreateDeviceUnlinkCompleted(ChangeDeviceType type, Callback callback) {
  return Tell(ProviderName(type) + "連携解除", "プレイヤーデータと" + ProviderName(type) + "の連携を解除しました。",
              callback);
}

Alert& CreateAreaLimit(Callback callback) {
  return Tell("", AREA_LIMIT, callback);
}

// Turned into an APIError, the SDK's error gets the same treatment on closing: quit, follow the
// link or call back.
Alert& CreateTembrilError(const TembrilError& sdkError, Callback callback) {
  return CreateAPIError(APIError(sdkError), std::move(callback));
}

// The action must not be empty: it is called without a test, whatever the choice, and receives
// neither alert nor index.
Alert& CreateWithBackToTitle(const std::string& message, std::function<void()> action) {
  const std::vector<AlertButton> buttons{{"タイトルに戻る", LIGHT_BROWN_1, 0}};
  return Alert::Create(
      std::nullopt, message, [action = std::move(action)](const CanvasAlert&, int) { action(); }, buttons);
}

// Only lays out the alert; opening the link is up to the callback, which is why CreateMaintenance
// and CreateMessage pass wrapped ones. The list keeps two buttons even without a link, but then
// the first has an empty label, whatever link.Label says.
Alert& CreateImageLinkAlert(const Alert::Title& title, std::string_view message, const AlertImage& image,
                            const AlertLink& link, const std::string& closeButtonText, Callback callback) {
  const std::vector<AlertButton> buttons{{link.Link.empty() ? "" : link.Label, DARK_BROWN_1, AlertIndex::POSITIVE},
                                         AlertButton::Close(closeButtonText)};
  return Alert::Create(title, message, image, std::move(callback), buttons);
}

// Buttons are numbered by their place in ButtonInfos, so with three links the callback can use
// index 0, 1 or 2 to find the entry again. The links are not opened here. Close comes last and
// leaves these numbers alone.
Alert& CreateResultMessage(const ResultMessageModel& message, const std::string& closeLabel, Callback callback) {
  std::vector<AlertButton> buttons;
  for (const ButtonLinkInfo& link : message.ButtonInfos)
    buttons.push_back({link.Name, DARK_BROWN_1, static_cast<int>(buttons.size())});
  buttons.push_back(AlertButton::Close(closeLabel));
  return Alert::Create(message.Title, message.Text, AlertImage{message.BannerUrl, message.BannerSize},
                       std::move(callback), buttons);
}

// The points shown never exceed the maximum: 120 of 100 reads "100/100pt". The third argument
// passed on is text, so the call goes to the other overload and not back into this one.
Alert& CreatePoint(const std::string& title, const std::string& message, int currentPoint, int maxPoint,
                   Callback callback) {
  const Words points("<color=#0a5f8e>合計獲得 pt:</color>{0}/{1}pt", std::min(currentPoint, maxPoint), maxPoint);
  return CreatePoint(title, message, points.Text(), std::move(callback));
}

// Adds the footer to the alert that Tell has already made. The points line from the other overload
// brings a colour tag of its own, which then sits inside the one put around it here.
Alert& CreatePoint(const std::string& title, const std::string& message, const std::string& subMessage,
                   Callback callback) {
  Alert& alert = Tell(title, message, callback);
  alert.SetFooterMessage("<color=#c00010>" + subMessage + "</color>", 42, TextAlign::CENTER);
  return alert;
}

}  // namespace game::AlertsFactory
