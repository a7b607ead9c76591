#include "game/services/server/device_identity.h"

#include "game/services/app/protected_storage.h"
#include "game/services/server/session_cache.h"

namespace game::DeviceIdentity {

ImmutableSessionModel Current() {
  if (!AreCredentialsDamaged()) return ImmutableSessionModel(DeviceProtectedStorage());
  const JsonNode last = SessionCache::JSON();
  ImmutableSessionModel identity;
  identity.UUID = last["uuid"].Value();
  identity.Salt = last["salt"].Value();
  return identity.UUID.empty() || identity.Salt.empty() ? ImmutableSessionModel() : identity;
}

bool IsLost() {
  return AreCredentialsDamaged() && !Current().HaveValidUUID();
}

}  // namespace game::DeviceIdentity
