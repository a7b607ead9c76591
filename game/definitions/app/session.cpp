/*
 * Builds a login session from one of two sources: the credentials kept on the device, or JSON from
 * a server or from ToJSON. The JSON path also writes the credentials back to storage, so the next
 * start can begin from them. Changes after that go through the With methods, which leave the
 * original as it was and return an altered copy. ToJSON and the JSON constructor must agree on
 * member names, because one reads what the other wrote.
 */
#include "game/definitions/app/session.h"

#include "game/definitions/app/app_model.h"

namespace game {
namespace {

// Without its uuid and salt a device has lost its player, so an answer that lacks one does not take it away.
std::string Credential(const JsonNode& node, std::string_view member, const ProtectedStorage& storage,
                       std::string_view key) {
  // An empty text and an explicit null both count as missing, and the stored value then takes the
  // place.
  const JsonNode& value = node[member];
  const bool isMissing = value.Value().empty() || value.Kind() == JsonKind::Null;
  return isMissing ? storage.GetString(key) : std::string(value.Value());
}

}  // namespace

// Only the two credentials are read. The other fields keep their defaults, so Session is empty
// and, with SessionExpire at 0, IsSessionExpire stays false.
ImmutableSessionModel::ImmutableSessionModel(const ProtectedStorage& storage)
    : UUID(storage.GetString(UUID_KEY)), Salt(storage.GetString(SALT_KEY)) {}

ImmutableSessionModel::ImmutableSessionModel(const JsonNode& node, ProtectedStorage& storage, bool withoutAccount) {
  // UUID and Salt fall back to storage, the other members to fixed defaults. Both must be read
  // before the writes at the end.
  UUID = Credential(node, "uuid", storage, UUID_KEY);
  Session = AppModel::ParseJSONValue(node, "session", "");
  SessionExpire = AppModel::ParseJSONValue(node, "session_expire", 0.0);
  UserId = AppModel::ParseJSONValue(node, "user_id", std::uint64_t{0});
  RegistTime = AppModel::ParseJSONValue(node, "regist_time", std::int64_t{0});
  IsNewMember = AppModel::ParseJSONValue(node, "is_new_member", false);
  Salt = Credential(node, "salt", storage, SALT_KEY);
  LiveServer = AppModel::ParseJSONValue(node, "live_server", "");
  // A missing count becomes -1 here, unlike the 0 of a session that was not built from JSON.
  RemainTimes = AppModel::ParseJSONValue(node, "remain_times", -1);
  ResetTime = AppModel::ParseJSONValue(node, "reset_time", 0.0);
  OperatingPush = AppModel::ParseJSONValue(node, "operating_push", false);
  TembrilPassphrase = AppModel::ParseJSONValue(node, "tembril_passphrase", "");
  TembrilPlayerTokenExpired = AppModel::ParseJSONValue(node, "tembril_player_token_expired", false);
  // Without an account the storage is still read for missing credentials, but never written.
  if (withoutAccount) return;
  // When the answer lacked a credential, this writes back the value just read. One Save after both
  // calls covers the pair.
  storage.SetString(UUID_KEY, UUID);
  storage.SetString(SALT_KEY, Salt);
  storage.Save();
}

// Takes Unix milliseconds. With SessionExpire at 1000000 it turns true from 940000 on. A time of 0
// on either side gives false, so neither an unknown clock nor an endless session counts as
// expired.
bool ImmutableSessionModel::IsSessionExpire(double now) const {
  constexpr double minute = 60000;
  return now > 0 && SessionExpire > 0 && now >= SessionExpire - minute;
}

// Works on a full copy, so holders of the old session keep seeing the old server.
ImmutableSessionModel ImmutableSessionModel::WithLiveServier(std::string_view liveServer) const {
  ImmutableSessionModel copy = *this;
  copy.LiveServer = liveServer;
  return copy;
}

ImmutableSessionModel ImmutableSessionModel::WithOperatingPush(bool enabled) const {
  ImmutableSessionModel copy = *this;
  copy.OperatingPush = enabled;
  return copy;
}

ImmutableSessionModel ImmutableSessionModel::WithTembrilPlayerTokenExpired(bool enabled) const {
  ImmutableSessionModel copy = *this;
  copy.TembrilPlayerTokenExpired = enabled;
  return copy;
}

// Writes each field that the JSON constructor reads; a new field has to be added in both places.
// An empty uuid or salt does not survive the round trip as such: reading it back takes the stored
// one.
JsonNode ImmutableSessionModel::ToJSON() const {
  return JsonNode::Object({{"uuid", UUID},
                           {"salt", Salt},
                           {"session", Session},
                           {"session_expire", SessionExpire},
                           {"user_id", UserId},
                           {"regist_time", RegistTime},
                           {"is_new_member", IsNewMember},
                           {"live_server", LiveServer},
                           {"tembril_passphrase", TembrilPassphrase},
                           {"remain_times", RemainTimes},
                           {"reset_time", ResetTime},
                           {"operating_push", OperatingPush},
                           {"tembril_player_token_expired", TembrilPlayerTokenExpired}});
}

}  // namespace game
