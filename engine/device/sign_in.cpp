/*
 * Plays the sign-in providers and the achievements service on a desktop. Sign-ins answer from a
 * worker with the values set in the object's fields. Unlocked achievements live in a preferences
 * file, from which Recall refreshes the list before it is handed out or drawn as a page.
 */
#include "engine/device/sign_in.h"

#include "engine/device/web_view.h"
#include "engine/run/workers.h"

namespace engine {
namespace {

// The key must be followed by '=', so "state" does not match "states=1". The value is a view into
// `url`, not decoded, and empty when the key is missing.
std::string_view QueryValue(std::string_view url, std::string_view key) {
  size_t at = url.find('?');
  while (at != std::string_view::npos) {
    const size_t end = url.find('&', at + 1);
    const std::string_view pair = url.substr(at + 1, end - at - 1);
    if (pair.starts_with(key) && pair.substr(key.size()).starts_with('=')) return pair.substr(key.size() + 1);
    at = end;
  }
  return {};
}

}  // namespace

Task<SignIns::AppleUser> DesktopSignIns::LoginApple() {
  // Copied now, so later changes to the field do not reach a login under way.
  return GameWorkers().Compute([user = apple] { return user; });
}

Task<std::string> DesktopSignIns::LoginGoogle(std::string) {
  return GameWorkers().Compute([token = googleToken, error = googleError] {
    // Thrown inside the work, this makes the task fail and not the call.
    if (!error.empty()) throw std::runtime_error(error);
    return token;
  });
}

Task<SignIns::LineResult> DesktopSignIns::LoginLine(std::string) {
  return GameWorkers().Compute([result = line] { return result; });
}

Task<> DesktopSignIns::LogoutLine(std::string) {
  return GameWorkers().Compute([] {});
}

std::optional<std::string> ConsentTo(std::string_view url) {
  const std::string_view state = QueryValue(url, "state"), home = QueryValue(url, "redirect_uri");
  if (QueryValue(url, "response_type") != "code" || home.empty()) return std::nullopt;
  // With state=7 and redirect_uri=game:back this gives "game:back?state=7&code=desktop-code".
  return std::string(home) + "?state=" + std::string(state) + "&code=desktop-code";
}

Task<bool> DesktopGamesService::Authenticate() {
  // Holds at once, before the task is done.
  isAuthenticated_ = letsIn;
  return GameWorkers().Compute([letsIn = letsIn] { return letsIn; });
}

DesktopGamesService::DesktopGamesService(std::string file) : unlocked_(std::move(file)) {}

// Defined here, where NativeWebView is a complete type, as the unique_ptr to it needs.
DesktopGamesService::~DesktopGamesService() = default;

void DesktopGamesService::Recall() {
  // The key's presence decides; its value is not looked at.
  for (Achievement& achievement : achievements) achievement.isUnlocked = unlocked_.HasKey(achievement.id);
}

Task<std::vector<Achievement>> DesktopGamesService::LoadAchievements() {
  Recall();
  return GameWorkers().Compute([list = achievements] { return list; });
}

void DesktopGamesService::Unlock(const std::string& achievementId) {
  unlocked_.SetInt(achievementId, 1);
  unlocked_.Save();
  Recall();
}

void DesktopGamesService::ShowAchievements() {
  Recall();
  std::string contents = "<h1>実績</h1><p>達成すると★になります。";
  for (const Achievement& achievement : achievements)
    contents += "<p>" + std::string(achievement.isUnlocked ? "★ " : "☆ ") + achievement.name;
  contents += "<a href='app:close'>閉じる</a>";
  // The link "app:close" arrives here as "close". This destroys the panel that is calling, which
  // WebViewPanel::Say allows for by calling a copy.
  const auto close = [this](const std::string& message) {
    if (message == "close") page_ = nullptr;
  };
  page_ = std::make_unique<WebViewPanel>(WebViewPanel::Page{.greeting = "", .contents = contents}, nullptr, false,
                                         NativeWebView::Events{.message = close});
  page_->LoadUrl("achievements:");
  page_->SetVisible(true);
}

}  // namespace engine
