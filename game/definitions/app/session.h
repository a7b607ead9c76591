// The login session that a server grants.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Where the platform keeps login credentials, never as clear text.
class ProtectedStorage {
 public:
  virtual ~ProtectedStorage() = default;
  virtual std::string GetString(std::string_view key) const = 0;  // empty when there is none
  virtual void SetString(std::string_view key, std::string_view value) = 0;
  virtual void Save() = 0;
};

// Never changed once it is in use: who needs another value makes a copy with it.
struct ImmutableSessionModel {
  static constexpr std::string_view UUID_KEY = "UUID";
  static constexpr std::string_view SALT_KEY = "Salt";

  std::string UUID;  // with Salt, what the next login is asked with
  std::string Session;
  double SessionExpire = 0;  // Unix milliseconds; 0: never
  std::uint64_t UserId = 0;
  std::int64_t RegistTime = 0;
  bool IsNewMember = false;
  std::string Salt;
  std::string LiveServer;  // empty when online play is unavailable
  int RemainTimes = 0;
  double ResetTime = 0;
  bool OperatingPush = false;
  std::string TembrilPassphrase;  // secret: never log it
  bool TembrilPlayerTokenExpired = false;

  ImmutableSessionModel() = default;
  explicit ImmutableSessionModel(const ProtectedStorage& storage);  // nobody is logged in
  // A server's answer, or what ToJSON gave. Its uuid and salt are stored, unless the program runs without an account.
  ImmutableSessionModel(const JsonNode& node, ProtectedStorage& storage, bool withoutAccount);

  bool HaveValidUUID() const { return !UUID.empty(); }
  bool IsSessionExpire(double now) const;  // from one minute before its end

  ImmutableSessionModel WithLiveServier(std::string_view liveServer) const;
  ImmutableSessionModel WithOperatingPush(bool enabled) const;
  ImmutableSessionModel WithTembrilPlayerTokenExpired(bool enabled) const;

  JsonNode ToJSON() const;  // holds secrets: store it enciphered

  bool operator==(const ImmutableSessionModel&) const = default;
};

}  // namespace game
