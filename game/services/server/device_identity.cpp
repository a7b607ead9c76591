#include "game/services/server/device_identity.h"

#include "game/services/app/protected_storage.h"
#include "game/services/server/session_cache.h"

namespace game::DeviceIdentity {

ImmutableSessionModel Current() {
  const auto isWhole = [](const ImmutableSessionModel& one) { return !one.UUID.empty() && !one.Salt.empty(); };
  ImmutableSessionModel identity(DeviceProtectedStorage());
  if (isWhole(identity)) return identity;
  const JsonNode last = SessionCache::JSON();
  identity.UUID = last["uuid"].Value();
  identity.Salt = last["salt"].Value();
  return isWhole(identity) ? identity : ImmutableSessionModel();
}

bool IsLost() {
  return AreCredentialsDamaged() && !Current().HaveValidUUID();
}

}  // namespace game::DeviceIdentity
