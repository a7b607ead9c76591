// Which servers the program talks to, and whether a server still accepts its version.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace engine {
class Preferences;
}

namespace game {

NAMED_ENUM(AppMode, UNKNOWN = 0, WITHOUT_ACCOUNT = 1, DEVELOPMENT = 2, PRODUCT = 3);

// The test servers that a development build can address.
// clang-format off
NAMED_ENUM(ServerType, QA0, QA1, QA2, QA3, QA4, QA5, QA6, QA7, QA8, QA9, QA10, QA11, QA12, QA13, QA14, QA15, QA16, QA17, QA30, QA31, QA32, QA33, QA34, QA35, QA36, QA37, QA38, QA39, QA40, QA41, QA42, QA43, QA60, QA61, QA62, QA63, QA64, QA65, QA66, QA100, QA101, QA102, QA103, QA104, QA105, QA106, QA107, QA108, QA109, QA110, QA111, QA112, QA113, QA114, QA115, QA116, QA117, QA118, QA119, QA120, QA121, QA122, QA123, QA124, QA125, QA126, QA127, QA999);
// clang-format on

struct APIMode {
  AppMode Mode = AppMode::UNKNOWN;
  std::string Host;
  std::string MatchingHost;
  std::string ExtHost;  // of web pages alone
};

class ApplicationEnv {
 public:
  struct Settings {
    AppMode Mode = AppMode::PRODUCT;
    game::ServerType ServerType = game::ServerType::QA1;
    std::string Domain;          // as "example.com"
    std::string PlaceholderUrl;  // of the modes without an account
    // As "http://127.0.0.1:8080": servers at fixed addresses, whatever the sub-domains are.
    std::string FixedHost = {}, FixedMatchingHost = {};
  };

  explicit ApplicationEnv(Settings settings);

  // The server may move its hosts.
  void ChangeDomains(std::string_view api, std::string_view match, std::string_view ext);
  bool MismatchDomains(std::string_view api, std::string_view match, std::string_view ext) const;

  AppMode Mode() const { return settings_.Mode; }
  const APIMode& API() const { return api_; }

 private:
  Settings settings_;
  std::string apiSubDomain_;
  std::string matchSubDomain_;
  std::string extSubDomain_;
  APIMode api_;
};

// Versions as "15.2.0": the first three numbers count, and those that are missing are 0.
namespace ApplicationUpdateChecker {

enum class Status { NONE = 0, FORCE_UPDATE = 1, MANUAL_UPDATE = 2 };

Status Check(std::string_view current, std::string_view required, std::string_view latest);
inline bool IsForceUpdate(Status status) {
  return status == Status::FORCE_UPDATE;
}
inline bool IsManualUpdate(Status status) {
  return status == Status::MANUAL_UPDATE;
}
bool InReview(std::string_view current, std::string_view latest);  // newer than the latest released
int Compare(std::string_view a, std::string_view b);               // -1, 0 or 1

}  // namespace ApplicationUpdateChecker

// A purchase that another application asked for through our URL scheme.
class URLSchemeManager {
 public:
  static constexpr std::string_view COLLABO_INFO_KEY = "_COLLABORATION_INFOS_";

  using Request = std::map<std::string, std::string>;

  void Check(Preferences& preferences);  // takes over what the platform left there
  const std::optional<Request>& GetPendingUrlSchemeRequest() const { return pending_; }
  void ClearPendingUrlSchemeRequest() { pending_.reset(); }

 private:
  std::optional<Request> pending_;
};

}  // namespace game
