/*
 * Turns a status, a failed transfer, an SDK error or a server's answer into one APIError with the
 * text for the player. Parse() looks at the answer's "status" and leaves anything but "0" to
 * ReadFailure(), which picks the fields that belong to that status. The texts are put together in
 * ErrorMessageGenerator, where CreateMessage() joins the main text, a second paragraph and the
 * contact code.
 */
#include "game/services/server/api_error.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/services/sdk/tembril_error.h"

namespace game {

APIError::APIError(APIStatus status) : Status(status), Message(ToMessage(status)) {}

APIError::APIError(APIStatus status, std::string message) : Status(status), Message(std::move(message)) {}

APIError::APIError(WebExceptionStatus exception)
    : Status(APIStatus::WEB_EXCEPTION),
      Message(ErrorMessageGenerator::GetWebException(exception)),
      WebException(exception) {}

APIError::APIError(const TembrilError& error)
    : Status(APIStatus::TEMBRIL_ERROR), Message(ErrorMessageGenerator::GetTembrilError(error)) {}

namespace {

APIError ReadFailure(const JsonNode& answer) {
  const std::string_view status = answer["status"].Value();
  // An absent "user_id" counts as 0, while one that is there but is no number gives nullopt and
  // makes the whole answer an UNREGISTER_ERROR.
  const std::optional<std::uint64_t> userId =
      answer.Has("user_id") ? TryReadNumber<std::uint64_t>(answer["user_id"].Value()) : 0;
  if (!userId) {
    // The status as received stands in brackets under the text, since the error no longer carries
    // it as its Status.
    return {APIStatus::UNREGISTER_ERROR, Format("{0}\n[{1}]", {ToMessage(APIStatus::UNREGISTER_ERROR), status})};
  }

  // The constructor has already set the status's own text, so the branches below need only replace
  // it where the answer knows better.
  APIError error(APIStatusHelper::ConvertStatus(status));
  error.UserId = *userId;
  const JsonNode& message = answer["message"];
  if (error.Status == APIStatus::ERRORS_MAINTENANCE) {
    error.Message = message.Value();
    // An object is kept whole here, for a notice that is more than one line of text.
    if (message.Has("text")) error.SpecialMessageJSON = message;
  } else if (error.Status == APIStatus::ERRORS_CUSTOMIZE) {
    error.Message = message.Value();
    error.Link = answer["link"].Value();
  } else if (error.Status == APIStatus::ERRORS_MEMBER_DELETED && !message.Value().empty()) {
    error.Message = message.Value();  // it can tell what is left
  } else if (error.Status == APIStatus::ERRORS_GENERATESESSION_INVALIDUSER) {
    // The status's text marks the place of the player's number: with user 1234, "XXXX" becomes
    // "1234".
    error.Message = Replace(error.Message, "XXXX", NumberText(error.UserId));
  }
  return error;
}

}  // namespace

APIError APIError::Parse(const JsonNode& answer) {
  // A new error stands for SUCCESS, so an answer with status "0" passes both branches and comes
  // out as no error.
  APIError error;
  if (!answer.Has("status")) {
    error = APIError(APIStatus::STATUS_EMPTY);
  } else if (answer["status"].Value() != "0") {
    error = ReadFailure(answer);
  }
  // This must come last, because the assignments above replace the whole error and would lose the
  // node.
  error.ReceivedNode = answer;
  return error;
}

// Inside the initializers APIError.Status is the member, not the parameter that has been moved
// from. It can be read there because APIError is declared before what_ and so is built first.
APIErrorException::APIErrorException(game::APIError error)
    : APIError(std::move(error)), what_("The request has failed: " + std::string(EnumName(APIError.Status))) {}

namespace ErrorMessageGenerator {
namespace {

// One row per SDK code; an empty SubMessage leaves out the second paragraph.
struct TembrilErrorInfo {
  std::string_view ErrorCode, Message, SubMessage;
};

// Every other code has the SDK's general text.
// clang-format off
constexpr TembrilErrorInfo TembrilErrorTable[] = {
  {"CANNOT_MAKE_PAYMENTS", "購入が制限されています。設定を確認してからもう一度お試しください。", ""},
  {"PLAYER_AGE_UNKNOWN", "年齢が確認できなかったため、購入できません。", ""},
  {"PLATFORM_PRODUCT_ID_NOT_REGISTERED", "現在、購入いただくことができません。", CONTACT_MESSAGE},
  {"PRODUCT_NOT_FOUND", "現在、購入いただくことができません。", CONTACT_MESSAGE},
  {"EXCEEDED_PRODUCT_QUANTITY_LIMIT", "これ以上購入できません。", ""},
  {"INSUFFICIENT_CURRENCY_QUANTITY", "星のかけらが不足しているため、購入できません。", ""},
  {"MONTHLY_TOTAL_AMOUNT_OVER", "1ヶ月あたりの購入限度額を超えているため、購入できません。", ""},
  {"PRODUCT_REST_QUANTITY_NOT_ENOUGH", "これ以上購入できません。", CONTACT_MESSAGE},
  {"PRODUCT_TRANSACTION_EXISTS", "購入に失敗しました。\n正常に終了していない、または支払いが終わっていなかった購入処理を完了させます。通信の切断等で購入処理が中断された場合に、この画面が表示されることがあります。(この処理で追加の購入が発生することはありません)端末のアカウントが正しくログイン出来ているか併せてご確認ください。", CONTACT_MESSAGE},
  {"STORE_SERVER_ERROR", "ストアの購入手続きに失敗しました。", CONTACT_MESSAGE},
  {"NETWORK_ERROR", "通信エラーが発生しました。\nインターネット接続を確認していただくか、時間をおき再度お試しください。", ""},
  {"ANOTHER_PROCESS_IN_PROGRESS", "エラーが発生しました。アプリを再起動してください。", CONTACT_MESSAGE},
  {"PURCHASING_FAILED", "購入に失敗しました。", CONTACT_MESSAGE},
  {"PURCHASING_CANCELLED", "購入がキャンセルされました。", ""},
  {"PURCHASING_DEFERRED", "購入ができませんでした。", CONTACT_MESSAGE},
  {"PENDING_TRANSACTION_OCCURED", "このアイテムの購入は保留になっています。事前に選択したコンビニでのお支払いを行ってください。支払い完了後、アプリ内の案内に従い購入処理を完了させてください。購入処理の完了後にアイテムが付与されます。\n※保留中の場合、購入処理を完了するまで、同じアイテムを購入することができません。\n※保留中の購入をキャンセルする場合は、ストア側にお問い合わせください。", ""},
  {"PENDING_TRANSACTION_PAYMENT_WAITING", "このアイテムの支払いが完了していません。事前に選択したコンビニでのお支払いを行ってください。支払い完了後、アプリ内の案内に従い購入処理を完了させてください。購入処理の完了後にアイテムが付与されます。\n※保留中の購入をキャンセルする場合は、ストア側にお問い合わせください。", ""},
};
// clang-format on

std::string_view WebExceptionMessage(WebExceptionStatus exception) {
  using enum WebExceptionStatus;
  // There are three grades of advice: the bare notice, the hint to try another network, and for
  // the rest, such as Timeout or ConnectFailure, the request to check the connection.
  switch (exception) {
    case ReceiveFailure:
    case SendFailure:
    case RequestCanceled:
    case ProtocolError:
    case ConnectionClosed:
    case TrustFailure:
    case SecureChannelFailure:
    case ServerProtocolViolation:
    case MessageLengthLimitExceeded:
      return "通信エラーが発生しました。";
    case KeepAliveFailure:
    case RequestProhibitedByCachePolicy:
    case RequestProhibitedByProxy:
      return "通信エラーが発生しました。別のネットワーク環境でお試しください。";
    default:
      return NETWORK_ERROR_MESSAGE;
  }
}

}  // namespace

// Empty parts vanish together with their blank line: main "A", no second text and code "s12" give
// "A", an empty line and the contact line with s12.
std::string CreateMessage(std::string_view main, std::string_view second, std::string_view contactCode) {
  std::string message(main);
  if (!second.empty()) message.append("\n\n").append(second);
  if (!contactCode.empty()) message.append("\n\nお問い合わせコード : ").append(contactCode);
  return message;
}

std::string GetAPIStatus(APIStatus status) {
  if (status == APIStatus::SUCCESS) return {};
  const APIStatusInfo& info = APIStatusInfoTable::GetInfo(status);
  // ContactCode() gives a temporary string, which lives until this statement ends; CreateMessage()
  // has copied it by then.
  return CreateMessage(info.Message, info.SubMessage, info.ContactCode().value_or(""));
}

// The name of the value goes below the text, as in "[Timeout]", so that a screenshot tells the
// cause.
std::string GetWebException(WebExceptionStatus exception) {
  return Format("{0}\n\n[{1}]", {WebExceptionMessage(exception), EnumName(exception)});
}

std::string GetTembrilError(const TembrilError& error) {
  // The "s" goes before the number, so 12 becomes "s12". Below 1 there is no code and no contact
  // line.
  const std::string code = error.ResponseCode >= 1 ? "s" + NumberText(error.ResponseCode) : "";
  // The codes must match exactly, including case; one without a row falls back on the general text
  // with the contact advice.
  const auto* row = std::ranges::find(TembrilErrorTable, error.ErrorCode, &TembrilErrorInfo::ErrorCode);
  if (row == std::end(TembrilErrorTable)) return CreateMessage(TEMBRIL_ERROR_MESSAGE, CONTACT_MESSAGE, code);
  return CreateMessage(row->Message, row->SubMessage, code);
}

// The plugin's code is shown as the contact code, just as it was given.
std::string GetPluginError(std::string_view errorCode) {
  return CreateMessage(PLUGIN_ERROR_MESSAGE, CONTACT_MESSAGE, errorCode);
}

}  // namespace ErrorMessageGenerator

// This is the same code that has a row in the table, so both must change together.
bool APIStatusHelper::IsPurchaseCanceled(const TembrilError& error) {
  return error.ErrorCode == "PURCHASING_CANCELLED";
}

}  // namespace game
