// The last session of this device in an enciphered file, so that the next start need not ask for one.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/definitions/app/session.h"

namespace game {

namespace SessionCache {

std::string Path();
void Save(const ImmutableSessionModel& session);  // a disk that refuses is logged; the old file may stay
JsonNode JSON();                                  // missing when there is no file, or a damaged one
void Clear();

}  // namespace SessionCache

// Whose session is wanted.
struct SessionOwner {
  std::string_view UserId, UUID, Salt;
  bool TembrilPassphraseRequired = false;
};

namespace SessionCacheValidator {

// Why the cached session may not be used at that server time; nothing when it may. Never tells a secret.
std::optional<std::string> Validate(const JsonNode& json, double now, const SessionOwner& owner);

}  // namespace SessionCacheValidator

namespace SessionReuseService {

std::optional<ImmutableSessionModel> Reuse(double now, const SessionOwner& owner);

}  // namespace SessionReuseService
}  // namespace game
