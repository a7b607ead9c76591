/*
 * Builds the alerts for web pages, the clipboard, mail, reports, deleted users and the linking of
 * accounts. Each is a single call of Tell for a notice or Ask for a question, with the caller's
 * callback passed along. The linking alerts share ProviderName, which turns the account type into
 * the name used in their titles and texts.
 */
#include "game/ui/alerts/general_alerts.h"

#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

std::string ProviderName(ChangeDeviceType type) {
  // Indexed by the value of ChangeDeviceType, so the order must match that enum: value 2 gives the
  // third name. A new type needs its name added here.
  static constexpr std::array NAMES{"LINE", "X", "Apple", "Google"};
  // For a value without a name, at() throws std::out_of_range instead of reading past the array.
  return NAMES.at(static_cast<std::size_t>(type));
}

}  // namespace

namespace AlertsFactory {

Alert& CreateNotFoundWebPage(const std::string& title, const CanvasAlert::Callback& callback) {
  return Tell(title, NOT_FOUND, callback);
}

Alert& CreateClipboardCopy(const CanvasAlert::Callback& callback) {
  return Tell("", CLIPBOARD_COPY, callback);
}

Alert& CreateConfirmMailApp(const CanvasAlert::Callback& callback) {
  return Ask("", CONFIRM_MAIL_APP, callback);
}

Alert& CreateProblemReportSuccess(const CanvasAlert::Callback& callback) {
  return Tell("報告完了", PROBLEM_REPORT_SUCCESS, callback);
}

Alert& CreateDeletedUser(const CanvasAlert::Callback& callback) {
  return Tell("", "このアカウントは\n＜アカウント削除＞を行い\n削除されています。", callback);
}

Alert& CreateHistoryEmpty(const CanvasAlert::Callback& callback) {
  return Tell("戦歴", HISTORY_EMPTY, callback);
}

Alert& CreateDeviceLinkCompleted(ChangeDeviceType type, const CanvasAlert::Callback& callback) {
  return Tell(ProviderName(type) + "連携", "プレイヤーデータと" + ProviderName(type) + "の連携が完了しました。",
              callback);
}

Alert& CreateCantDeviceLinkForAlready(ChangeDeviceType type, const CanvasAlert::Callback& callback) {
  // This is a question and not a refusal: a positive answer means that the other game account is
  // to lose the link and the present one is to get it.
  return Ask("データ引継ぎ",
             "指定された" + ProviderName(type) +
                 "アカウントは、他のゲームアカウントと連携しています。解除して、今お使いのアカウントと連携しますか？",
             callback);
}

Alert& CreateConfirmDeviceUnlink(ChangeDeviceType type, const CanvasAlert::Callback& callback) {
  return Ask(ProviderName(type) + "連携解除", "連携を解除してよろしいですか？", callback);
}

Alert& CreateDeviceUnlinkCompleted(ChangeDeviceType type, const CanvasAlert::Callback& callback) {
  return Tell(ProviderName(type) + "連携解除", "プレイヤーデータと" + ProviderName(type) + "の連携を解除しました。",
              callback);
}

Alert& CreateAreaLimit(const CanvasAlert::Callback& callback) {
  return Tell("", AREA_LIMIT, callback);
}

}  // namespace AlertsFactory

}  // namespace game
