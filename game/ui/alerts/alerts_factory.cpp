#include "game/ui/alerts/alerts_factory.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/date_time_utils.h"
#include "game/base/version.h"
#include "game/models/shared/message.h"
#include "game/services/app/application.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"

namespace game::AlertsFactory {
namespace {

using enum AlertButtonStyle;

struct Links {
  std::function<bool(const std::string&)> follow;
};

Alert& Ask(const Alert::Title& title, std::string_view message, Callback callback) {
  return Alert::Create(title, message, AlertLabel::POSITIVE, AlertLabel::NEGATIVE, std::move(callback));
}

// Without a label there is no button for the link; without an address to open the callback follows it.
Alert& WithLink(const Alert::Title& title, std::string_view message, std::string label, std::string opens,
                const char* closeLabel, Callback callback) {
  const auto chosen = [opens = std::move(opens), callback = std::move(callback)](const CanvasAlert& alert, int index) {
    if (alert.IsSelectPositive() && !opens.empty()) GamePlatform().device->OpenUrl(opens);
    if (callback) callback(alert, index);
  };
  const std::vector<AlertButton> buttons{{std::move(label), DARK_BROWN_1, AlertIndex::POSITIVE},
                                         AlertButton::Close(closeLabel)};
  return Alert::Create(title, message, chosen, buttons);
}

std::string ErrorCode(int progress) {
  return progress >= 1 && progress <= 99 ? "\n[エラーコード:" + std::to_string(progress) + "]" : "";
}

}  // namespace

void SetLinkFollower(std::function<bool(const std::string&)> follow) {
  LoopState<Links>().follow = std::move(follow);
}

Alert& CreateAPIError(const APIError& apiError, Callback callback, const std::string& closeLabel) {
  const auto closed = [apiError, callback = std::move(callback)](const CanvasAlert& alert, int index) {
    if (APIStatusHelper::IsSystemError(apiError.Status)) {
      if (apiError.Status == APIStatus::ERRORS_CREATEUUID_ALREADYEXISTUSERID) UserPrefs::DeleteAll();
      return Application::Quit();
    }
    const auto& follow = LoopState<Links>().follow;
    if (!apiError.Link.empty() && follow && follow(apiError.Link)) return;
    if (callback) callback(alert, index);
  };
  const std::string message =
      apiError.Message.empty() ? "想定外のエラーが発生しました。" + std::string(EnumName(apiError.Status)) : apiError.Message;
  return Alert::Create(std::nullopt, message, closed, closeLabel.c_str());
}

Alert& CreateMaintenance(const APIError& apiError, Callback callback) {
  const JsonNode& special = apiError.SpecialMessageJSON;
  if (!special) return Alert::Create("メンテナンス中", apiError.Message, std::move(callback), AlertLabel::QUIT);
  const std::string link(special["link"].Value());
  return WithLink("メンテナンス中", special["text"].Value(), link.empty() ? "" : std::string(special["button"].Value()), link,
                  AlertLabel::QUIT, std::move(callback));
}

Alert& CreateAccountBan(const APIError& apiError, Callback callback) {
  return Alert::Create("アカウント停止", apiError.Message, std::move(callback));
}

Alert& CreateSessionInvalid(const APIError& apiError, Callback callback) {
  return Alert::Create("セッション", apiError.Message, std::move(callback), AlertLabel::QUIT);
}

Alert& CreateSessionExistOther(const APIError& apiError, Callback callback) {
  return Alert::Create("セッション", apiError.Message, "続ける", AlertLabel::QUIT, std::move(callback));
}

Alert& CreateMismatchPlayerId(const APIError& apiError) {
  return Alert::Create(std::nullopt, apiError.Message, [](const CanvasAlert&, int) { Application::Quit(); });
}

Alert& CreateAppUpdateForce(const std::string& newVersion, Callback callback) {
  const std::vector<AlertButton> buttons{{"更 新", LIGHT_BROWN_1, 1}, {"アップデート方法", LIGHT_BROWN_2, 2}};
  return Alert::Create("アップデート通知",
                       "「ケストロヴァ」が\nアップデートされました。\nアプリのストアページから\n最新版(" + newVersion +
                           ")をダウンロードしてください。\n\n※お使いのバージョンは\n" + std::string(ApplicationVersion) + "です。",
                       std::move(callback), buttons);
}

Alert& CreateMessage(const ImmutableMessageModel& message, Callback callback) {
  const std::string label = message.LinkUrl ? message.ButtonText.value_or("") : "";
  const bool leadsOutside = message.LinkUrl && !message.IsInternalLinkUrl();
  std::string address = leadsOutside ? *message.LinkUrl : "";
  constexpr std::string_view SESSION = "{$session}";
  if (const auto at = address.find(SESSION); at != std::string::npos)
    address.replace(at, SESSION.size(), UserManager::Instance().Session.Session);
  return WithLink(message.AlertTitle(), message.Text, label, address, AlertLabel::CLOSE, std::move(callback));
}

Alert& CreateDownloadError(int progress, Callback callback) {
  return Alert::Create("ダウンロードエラー", "通信エラーが発生しました。\nネットワーク環境を確認してお試しください。" + ErrorCode(progress),
                       std::move(callback), AlertLabel::RETRY);
}

Alert& CreateAssetBundleError(int errorCount, int progress, Callback callback) {
  static constexpr std::array NEXT{"リトライします。", "再度ダウンロードします。", "ダウンロードを再開します。", "別の場所にダウンロードを再開します。",
                                   "カスタマーサポートまで、お問い合わせをお願いします。"};
  const std::size_t step = std::min<std::size_t>(std::max(errorCount, 0), NEXT.size() - 1);
  const std::string message = std::string("アセットの処理でエラーが発生しました。\n") + NEXT[step] + ErrorCode(progress);
  if (step + 1 < NEXT.size()) return Alert::Create("アセット処理エラー", message, std::move(callback), AlertLabel::RETRY);
  return Alert::Create("アセット処理エラー", message, "お問い合わせ", AlertLabel::QUIT, std::move(callback));
}

Alert& CreateAssetModified(Callback callback) {
  return Alert::Create("データ更新", "データが更新されました。タイトル画面に戻り、最新データをダウンロードします。", std::move(callback), "ダウンロード");
}

Alert& CreateShortStorage(Callback callback) {
  return Alert::Create("容量不足", "データ容量が不足しています。\n不要なデータを消して再度起動してください。", std::move(callback));
}

Alert& CreatePushTokenFailure(const std::string& reason, Callback callback) {
  return Alert::Create("デバイストークンの取得", reason, std::move(callback));
}

Alert& CreateFailPushServiceInitialize(Callback callback) {
  return Alert::Create(std::nullopt,
                       "通知の設定に失敗しました。\nGooglePlay開発者サービスのバージョンが古い可能性があります。GooglePlay開発者サービスを更新してください。",
                       "更 新", AlertLabel::CLOSE, std::move(callback));
}

Alert& CreateConfirmAppQuit(const std::string& title, Callback callback) {
  return Ask(title, "ゲームを終了しますか？", std::move(callback));
}

Alert& CreateSupport(Callback callback) {
  std::vector<AlertButton> buttons;
  for (const char* label : {"お問い合わせ", "ご意見・ご要望", "利用規約", "全てのキャッシュ削除", "不要なキャッシュ削除", "購入の復元"})
    buttons.push_back({label, DARK_BROWN_1, static_cast<int>(buttons.size())});
  buttons.push_back(AlertButton::Close());
  return Alert::Create("サポート", "", std::move(callback), buttons);
}

Alert& CreateConfirmMailAppForRequest(Callback callback) {
  return Ask(std::nullopt,
             "メールアプリを起動します。よろしいですか？\n\n※ご意見・ご要望への返信は行っておりません。\n"
             "※返信を希望される場合は「お問い合わせ」よりご連絡ください。\n※個人情報を入力する行為はお控えください。",
             std::move(callback));
}

Alert& CreateClearCache(bool isConfirmation, Callback callback) {
  constexpr const char* FIRST = "アプリ内のキャッシュが全て削除されることで、動作が改善される可能性があります。\n（対戦中のバトルデータも削除されます。プレイヤー情報は削除されません。）\nキャッシュ削除後、ゲーム開始時に再度データのダウンロードが必要になります。\nダウンロードが完了するまで、ゲームはプレイできません。\nキャッシュ削除を行いますか？";
  constexpr const char* SECOND = "アプリインストール後にダウンロードされたデータは全て削除されます。プレイデータは削除されません。\n"
      "大量に通信が発生し時間が\nかかる可能性がございます。\n端末の空き容量が不十分の\n場合、ダウンロードを実行できないことがあります。\nキャッシュ削除を行いますか？";
  return Ask("全てのキャッシュ削除", isConfirmation ? SECOND : FIRST, std::move(callback));
}

Alert& CreateClearCacheUnused(Callback callback) {
  return Ask("不要なキャッシュ削除", "不要になった古いキャッシュを削除します。\n\nキャッシュ削除を行いますか？", std::move(callback));
}

Alert& CreateChangeDeviceFlowError(Callback callback) {
  return Alert::Create("エラー", "この端末ではまだゲームを開始していません。ゲームを開始している端末で機種変更手続きを行ってください。", std::move(callback));
}

Alert& CreateChangeDeviceRestInfo(int restCount, Callback callback) {
  std::string message = "データ引継ぎに成功しました。";
  if (restCount == 0) message += "\n\n今月はこれ以上機種変更できません。ご注意ください。";
  if (restCount > 0) message += "\n\n今月はあと" + std::to_string(restCount) + "回機種変更ができます。";
  return Alert::Create("データ引継ぎ", message, std::move(callback));
}

Alert& CreateConfirmDeviceLink(ChangeDeviceType type, Callback callback) {
  static constexpr std::array PROVIDERS{"LINE", "X", "Apple", "Google"};
  const std::string provider = PROVIDERS.at(static_cast<std::size_t>(type));
  return Ask("データ引継ぎ", provider + "と連携ができません。認証しますか？", std::move(callback));
}

Alert& CreateShortStamina(int requireStamina, Callback callback) {
  return Alert::Create("体力不足", "最大体力が不足しているためバトルできません。" + std::to_string(requireStamina) + "必要です。", std::move(callback));
}

Alert& CreateExistUncompleteBattle(Callback callback) {
  return Alert::Create("バトル", "前回中断したバトルが存在するため、バトルを開始できません。", std::move(callback), "O K");
}

Alert& CreatePvPPenaltyNow(double battleEndTime, Callback callback) {
  const double now = APIClock::Now();
  const std::string rest =
      now >= battleEndTime ? "あともう少し" : DateTimeUtils::RestTime(now, battleEndTime, true, "終了間近", "終了");
  return Alert::Create("AI対戦中",
                       "前回バトルが途中で切断されたため、AIが代わりにバトル中です。対戦終了までバトルはできません。\n\n"
                       "バトル終了までの予想時間 -\n<color=#e4007f>" + rest + "</color>", std::move(callback));
}

Alert& CreatePvPPenaltyComplete(Callback callback) {
  return WithLink("AI対戦終了", "前回バトルが途中で切断されたため、AIが代わりに対戦しました。", "結果を見る", "", AlertLabel::CLOSE, std::move(callback));
}

}  // namespace game::AlertsFactory
