/*
 * Translates between the server's status words, the APIStatus values and the player's texts, and
 * sorts statuses into the groups that callers act on. The words are derived from the names of the
 * enum's values, so renaming a value changes what is understood from the server and what ToText()
 * writes. Contact codes and the system type come from APIStatusInfoTable.
 */
#include "game/services/server/api_status.h"

#include <array>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/services/server/api_error.h"

namespace game {

using enum APIStatus;

// A Code below 1 means that there is none, and the message then has no contact line.
std::optional<std::string> APIStatusInfo::ContactCode() const {
  return Code >= 1 ? std::optional(NumberText(Code)) : std::nullopt;
}

std::string ToMessage(APIStatus status) {
  return ErrorMessageGenerator::GetAPIStatus(status);
}

std::optional<std::string> ToContactCode(APIStatus status) {
  return APIStatusInfoTable::GetInfo(status).ContactCode();
}

namespace APIStatusHelper {

APIStatus ConvertStatus(std::string_view text) {
  if (const std::optional<int> number = TryReadNumber<int>(text)) {
    const auto status = static_cast<APIStatus>(*number);
    // A number is cast first and checked after: one that names no value becomes UNREGISTER_ERROR.
    return EnumName(status).empty() ? UNREGISTER_ERROR : status;
  }
  // Words map by name: "errors.session.expired" becomes ERRORS_SESSION_EXPIRED. An unknown word
  // gives UNREGISTER_ERROR.
  return EnumNamed<APIStatus>(ToUpper(Replace(text, ".", "_"))).value_or(UNREGISTER_ERROR);
}

// The way back from ConvertStatus(): ERRORS_SESSION_EXPIRED gives "errors.session.expired", and
// SUCCESS gives the "0" that APIError::Parse() looks for.
std::string ToText(APIStatus status) {
  return status == SUCCESS ? "0" : ToLower(Replace(EnumName(status), "_", "."));
}

bool IsSuccess(APIStatus status) {
  return status == SUCCESS;
}
bool IsMaintenance(APIStatus status) {
  return status == ERRORS_MAINTENANCE;
}
bool IsAccountBan(APIStatus status) {
  return status == ERRORS_GENERATESESSION_INVALIDUSER;
}
bool IsTembrilTokenExpired(APIStatus status) {
  return status == ERRORS_TEMBRILPLAYERTOKEN_EXPIRED;
}
bool IsSessionExpire(APIStatus status) {
  return status == ERRORS_SESSION_EXPIRED;
}
bool IsSessionInvalid(APIStatus status) {
  return status == ERRORS_SESSION_INVALID;
}
bool IsOtherSession(APIStatus status) {
  return status == ERRORS_GENERATESESSION_EXISTSOTHERSESSION;
}
// Wider than IsTembrilTokenOtherId(), whose status is one of these two.
bool IsMismatchPlayerId(APIStatus status) {
  return status == ERRORS_UPDATETEMBRILTOKEN_OTHERID || status == MISMATCH_PLAYERID;
}
bool IsTembrilTokenOtherId(APIStatus status) {
  return status == ERRORS_UPDATETEMBRILTOKEN_OTHERID;
}
bool IsPurchaseReceiptAlready(APIStatus status) {
  return status == ERRORS_PURCHASE_RECEIPTALREADYUSED;
}
// A receipt that was already used counts here too, so a caller that treats it differently must ask
// IsPurchaseReceiptAlready() first.
bool IsPurchaseReceiptInvalid(APIStatus status) {
  return status == ERRORS_PURCHASE_NOSUCHPRODUCTID || status == ERRORS_PURCHASE_RECEIPTALREADYUSED ||
         status == ERRORS_PURCHASE_RECEIPTCHECKFAILURE || status == ERRORS_PURCHASE_ALREADYCANCELLED;
}
bool IsExpiredGacha(APIStatus status) {
  return status == ERRORS_GACHA_EXPIRED;
}
bool IsImpossiblePurchaseSync(APIStatus status) {
  return status == ERRORS_PURCHASE_REACHLIMITSALETIMES || status == ERRORS_PURCHASE_ALREADYSYNC;
}
bool IsSetDeckCancelableError(APIStatus status) {
  return status == ERRORS_DECK_CUPOUTOFSCHEDULE || status == ERRORS_DECK_INVALIDNAME ||
         status == ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER;
}

// The table's Type decides, so a status is moved in or out of this group there.
bool IsSystemError(APIStatus status) {
  return APIStatusInfoTable::GetInfo(status).Type == APIStatusType::SYSTEM;
}

bool IsDeviceLinkedAlready(ChangeDeviceType type, APIStatus status) {
  // The type's number is the index, so the order must follow ChangeDeviceType: 2 picks the Apple
  // entry. A number beyond the array makes at() throw.
  constexpr std::array byType = {ERRORS_MEMBER_LINEALREADYLINKED, ERRORS_MEMBER_TWITTERALREADYLINKED,
                                 ERRORS_MEMBER_APPLEIDALREADYLINKED, ERRORS_MEMBER_GOOGLEIDALREADYLINKED};
  return status == byType.at(static_cast<size_t>(type));
}

bool IsChangeDeviceTypeLoginRequired(ChangeDeviceType type, APIStatus status) {
  // The same order rule holds as in IsDeviceLinkedAlready().
  constexpr std::array byType = {ERRORS_MEMBER_LINELINK, ERRORS_MEMBER_TWITTERLINK, ERRORS_MEMBER_APPLEIDLINK,
                                 ERRORS_MEMBER_GOOGLEIDLINK};
  return status == byType.at(static_cast<size_t>(type));
}

}  // namespace APIStatusHelper
}  // namespace game
