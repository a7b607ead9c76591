/*
 * Turns an error text from connecting into a decision: carry on, try again, try again with a new
 * session, or give up with a message. Judge first maps the text to a PvPReadyStatus, then weighs
 * it against the current step, since the same status can be worth a retry in one step and final in
 * another. The retry count is kept between calls.
 */
#include "game/services/online/ready/error_helper.h"

#include "engine/base/text.h"

namespace game {
namespace {

bool IsSessionInvalid(PvPReadyStatus status) {
  return status == PvPReadyStatus::ERRORS_LIVE_AUTH_INVALID_SESSIONDATA ||
         status == PvPReadyStatus::ERRORS_PLAY_AUTH_INVALID_SESSIONDATA;
}

bool IsSessionError(PvPReadyStatus status) {
  using enum PvPReadyStatus;
  return IsSessionInvalid(status) || status == ERRORS_LIVE_AUTH_NOMEMID || status == ERRORS_LIVE_AUTH_NODATA_SESSION ||
         status == ERRORS_PLAY_AUTH_NOMEMID || status == ERRORS_PLAY_AUTH_NODATA_SESSION;
}

std::string WhyNoRoom(PvPReadyStatus status) {
  if (status == PvPReadyStatus::ERRORS_PLAY_INVALID_RIVAL) return "相手のユーザIDが正しくありません。";
  if (status == PvPReadyStatus::ERRORS_PLAY_OFFLINE_RIVAL) return "相手は既にオフラインです。";
  return "ルームの作成に失敗しました。";
}

}  // namespace

// "errors.play.createerror" becomes ERRORS_PLAY_CREATEERROR. Names not in the enum end as
// SOCKET_ERROR, which most steps retry.
PvPReadyStatus PvPErrorHelper::ToStatus(std::string_view error) {
  if (error.empty()) return PvPReadyStatus::UNKNOWN;
  std::string name = ToUpper(error);
  std::ranges::replace(name, '.', '_');
  // A server must not be able to call its refusal "ok".
  if (!name.starts_with("ERRORS_")) return PvPReadyStatus::SOCKET_ERROR;
  return EnumNamed<PvPReadyStatus>(name).value_or(PvPReadyStatus::SOCKET_ERROR);
}

PvPErrorHelper::Verdict PvPErrorHelper::Judge(std::string_view error) {
  const PvPReadyStatus status = ToStatus(error);
  // Being in the room already is what the guest wanted. Checked first, so it uses up no retry.
  if (step_ == ConnectionStep::ENTER_ROOM_AS_GUEST && status == PvPReadyStatus::ERRORS_PLAY_ALREADYENTER_ROOM)
    return {Verdict::COUNTS_AS_DONE, PvPReadyStatus::OK};
  // Counts every error that gets here, whatever its kind, even one that is then given up at once.
  if (retryCount_++ < MAX_RETRY) {
    const bool isAuth = step_ == ConnectionStep::AUTH_LIVE || step_ == ConnectionStep::AUTH_PLAY;
    // The last flag is set only for invalid session data during authentication, not for the other
    // session errors.
    if (RequiredNewSession(status)) return {Verdict::RETRY_NEW_SESSION, status, 2, isAuth && IsSessionInvalid(status)};
    if (IsWorthRepeating(status)) return {Verdict::RETRY, status, 3};
  }
  std::string message = MessageFor(status);
  // An empty message stays empty, without the hint about the connection.
  if (!message.empty() && status == PvPReadyStatus::SOCKET_ERROR) message += "\nインターネット接続を確認してください。";
  return {.action = Verdict::GIVE_UP, .status = status, .message = std::move(message)};
}

// A guest entering a room renews for one status only, and a host creating one does not for invalid
// play session data; other steps renew for each session error.
bool PvPErrorHelper::RequiredNewSession(PvPReadyStatus status) const {
  if (step_ == ConnectionStep::ENTER_ROOM_AS_GUEST) return status == PvPReadyStatus::ERRORS_PLAY_AUTH_NOMEMID;
  if (step_ == ConnectionStep::CREATE_ROOM_AS_HOST && status == PvPReadyStatus::ERRORS_PLAY_AUTH_INVALID_SESSIONDATA)
    return false;
  return IsSessionError(status);
}

bool PvPErrorHelper::IsWorthRepeating(PvPReadyStatus status) const {
  if (status == PvPReadyStatus::ERRORS_PLAY_CREATEERROR) return step_ == ConnectionStep::CREATE_ROOM_AS_HOST;
  return status == PvPReadyStatus::SOCKET_ERROR && step_ != ConnectionStep::ENTER_ROOM_AS_GUEST;
}

std::string PvPErrorHelper::MessageFor(PvPReadyStatus status) const {
  if (step_ == ConnectionStep::CREATE_ROOM_AS_HOST) return "招待できません。\n" + WhyNoRoom(status);
  return step_ == ConnectionStep::AUTH_PLAY && isHost_ ? "招待に失敗しました。" : "";
}

}  // namespace game
