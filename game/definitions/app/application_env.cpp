/*
 * Works out the server hosts, compares versions and picks purchase requests out of the
 * preferences. The constructor and any later move of the hosts both go through ChangeDomains,
 * which stores the three sub-domains and rebuilds api_ from them, so that MismatchDomains can tell
 * whether another move is needed. The update checks rest on Compare, which orders versions as
 * three numbers. URLSchemeManager empties its preference key on each check and keeps at most one
 * request pending until it is cleared.
 */
#include "game/definitions/app/application_env.h"

#include <array>

#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"

namespace game {
namespace {

// In these modes hosts are built from sub-domains and Domain; in the others each host is
// PlaceholderUrl.
bool HasAccount(AppMode mode) {
  return mode == AppMode::DEVELOPMENT || mode == AppMode::PRODUCT;
}

// "15.2" gives {15, 2, 0}. A part that is no number counts as 0, and a fourth part is ignored.
std::array<int, 3> Numbers(std::string_view version) {
  std::array<int, 3> numbers = {};
  const std::vector<std::string> parts = Split(version, ".");
  for (std::size_t i = 0; i < numbers.size() && i < parts.size(); ++i)
    numbers[i] = TryReadNumber<int>(parts[i]).value_or(0);
  return numbers;
}

}  // namespace

ApplicationEnv::ApplicationEnv(Settings settings) : settings_(std::move(settings)) {
  std::string prefix;
  if (!HasAccount(settings_.Mode)) prefix = "xxx";
  // DEVELOPMENT with QA1 gives "qa1-api", "qa1-match" and "qa1-ext"; PRODUCT keeps the prefix
  // empty and gives plain "api".
  if (settings_.Mode == AppMode::DEVELOPMENT) prefix = ToLower(EnumName(settings_.ServerType)) + "-";
  ChangeDomains(prefix + "api", prefix + "match", prefix + "ext");
}

void ApplicationEnv::ChangeDomains(std::string_view api, std::string_view match, std::string_view ext) {
  apiSubDomain_ = api;
  matchSubDomain_ = match;
  extSubDomain_ = ext;
  const auto host = [this](const std::string& subDomain) {
    return HasAccount(settings_.Mode) ? "https://" + subDomain + "." + settings_.Domain : settings_.PlaceholderUrl;
  };
  api_ = {settings_.Mode, host(apiSubDomain_), host(matchSubDomain_), host(extSubDomain_)};
  // The order matters: FixedHost replaces all three hosts, then FixedMatchingHost may still
  // replace the matching host alone.
  if (!settings_.FixedHost.empty()) api_.Host = api_.MatchingHost = api_.ExtHost = settings_.FixedHost;
  if (!settings_.FixedMatchingHost.empty()) api_.MatchingHost = settings_.FixedMatchingHost;
}

// Compares the stored sub-domains, not the hosts, so fixed hosts do not count as a mismatch.
bool ApplicationEnv::MismatchDomains(std::string_view api, std::string_view match, std::string_view ext) const {
  return api != apiSubDomain_ || match != matchSubDomain_ || ext != extSubDomain_;
}

ApplicationUpdateChecker::Status ApplicationUpdateChecker::Check(std::string_view current, std::string_view required,
                                                                 std::string_view latest) {
  // The required version is tested first: 1.0.0 is older than both a required 1.1.0 and a latest
  // 1.2.0, and must give FORCE_UPDATE.
  return Compare(current, required) < 0 ? Status::FORCE_UPDATE
         : Compare(current, latest) < 0 ? Status::MANUAL_UPDATE
                                        : Status::NONE;
}

bool ApplicationUpdateChecker::InReview(std::string_view current, std::string_view latest) {
  return Compare(current, latest) > 0;
}

int ApplicationUpdateChecker::Compare(std::string_view a, std::string_view b) {
  const auto order = Numbers(a) <=> Numbers(b);
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

void URLSchemeManager::Check(Preferences& preferences) {
  for (const std::string& request : Split(preferences.GetString(COLLABO_INFO_KEY), ",")) {
    const std::vector<std::string> tokens = Split(Replace(Replace(request, "?", "="), "&", "="), "=");
    Request values;
    for (std::size_t i = 1; i + 1 < tokens.size(); i += 2) values[tokens[i]] = tokens[i + 1];
    const auto type = values.find("type");
    // A later "mustBuy" request replaces an earlier one; requests of other types are passed over.
    if (type != values.end() && type->second == "mustBuy") pending_ = std::move(values);
  }
  // The key goes even when nothing matched, so that the next check does not take up the same
  // requests again.
  preferences.DeleteKey(COLLABO_INFO_KEY);
  preferences.Save();
}

}  // namespace game
