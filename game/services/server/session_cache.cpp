#include "game/services/server/session_cache.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/services/app/app_cache.h"
#include "game/services/server/ciphers.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

PayloadCipher FileCipher() {
  return {ServerClient::Settings().SessionFileKey, ServerClient::Settings().PayloadMask};
}

}  // namespace

std::string SessionCache::Path() {
  return AppCache::GetDevicePersistancePath("s_8nD4sL2fG9.dat");
}

void SessionCache::Save(const ImmutableSessionModel& session) {
  AppCache::Save(Path(), FileCipher().Encipher(session.ToJSON().Write()));
}

JsonNode SessionCache::JSON() {
  if (!FileExists(Path())) return {};
  try {
    return JsonNode::Parse(FileCipher().Decipher(ReadFile(Path())));
  } catch (const std::runtime_error&) {
    LogInfo("The cached session cannot be read");
    return {};
  }
}

void SessionCache::Clear() {
  AppCache::Delete(Path());
}

std::optional<std::string> SessionCacheValidator::Validate(const JsonNode& json, double now,
                                                           const SessionOwner& owner) {
  const auto differs = [&](std::string_view given, std::string_view key) {
    return IsBlank(given) || given != json[key].Value();
  };
  if (json == nullptr) return "キャッシュデータが存在しないためセッションを使用できません。";
  if (differs(owner.UserId, "user_id")) {
    return Format("UserId がミスマッチしているのでセッションを使用できません。{0} != {1}",
                  {owner.UserId, json["user_id"].Value()});
  }
  if (differs(owner.UUID, "uuid")) return "UUID がミスマッチしているのでセッションを使用できません。";
  if (differs(owner.Salt, "salt")) return "Salt がミスマッチしているのでセッションを使用できません。";
  if (owner.TembrilPassphraseRequired && IsBlank(json["tembril_passphrase"].Value())) {
    return "TembrilPassphraseが存在しないため、セッションを使用できません。";
  }
  const double lastUse = TryReadNumber<double>(json["session_expire"].Value()).value_or(0) - 60'000;
  if (now > 0 && now <= lastUse) return std::nullopt;
  return Format("有効期限が切れているためセッションを使用できません。{0} > {1}",
                {NumberText(now), NumberText(lastUse)});
}

std::optional<ImmutableSessionModel> SessionReuseService::Reuse(double now, const SessionOwner& owner) {
  const JsonNode json = SessionCache::JSON();
  std::optional<std::string> reason = SessionCacheValidator::Validate(json, now, owner);
  try {
    if (!reason) return ServerClient::ReadSession(json);
  } catch (const std::runtime_error&) {
    reason = "The cached session is damaged";
  }
  LogDebug(*reason);
  return std::nullopt;
}

}  // namespace game
