// Accounts with others by which a player proves who he is.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/preferences.h"
#include "engine/run/task.h"

namespace engine {

class NativeWebView;

class SignIns {
 public:
  virtual ~SignIns() = default;

  struct AppleUser {
    std::string idToken, error;  // one of the two, or neither
  };
  virtual Task<AppleUser> LoginApple() = 0;

  virtual Task<std::string> LoginGoogle(std::string clientId) = 0;  // an id token; fails with the reason
  virtual void LogoutGoogle() = 0;

  struct LineResult {
    std::string code;  // "SUCCESS", "CANCEL" or another
    std::string accessToken;
  };
  virtual Task<LineResult> LoginLine(std::string channelId) = 0;
  virtual Task<> LogoutLine(std::string channelId) = 0;
};

// Fixed tokens, or the errors that are chosen here.
class DesktopSignIns : public SignIns {
 public:
  AppleUser apple = {"apple-id-token", ""};
  std::string googleToken = "google-id-token", googleError;
  LineResult line = {"SUCCESS", "line-access-token"};

  Task<AppleUser> LoginApple() override;
  Task<std::string> LoginGoogle(std::string clientId) override;
  void LogoutGoogle() override {}
  Task<LineResult> LoginLine(std::string channelId) override;
  Task<> LogoutLine(std::string channelId) override;
};

// For providers that sign in by the browser: what a player's consent at this address would lead back to, with the
// address's own "state" and a code. Nothing for other addresses.
std::optional<std::string> ConsentTo(std::string_view authorizationUrl);

struct Achievement {
  std::string id, name;
  bool isUnlocked = false;
};

// Where players show each other how far they have come.
class GamesService {
 public:
  virtual ~GamesService() = default;
  virtual void Activate() = 0;
  virtual bool IsAuthenticated() const = 0;
  virtual Task<bool> Authenticate() = 0;
  virtual Task<std::vector<Achievement>> LoadAchievements() = 0;
  virtual void Unlock(const std::string& achievementId) = 0;
  virtual void ShowAchievements() = 0;
};

// Keeps in a file what is unlocked, and shows the achievements as a page.
class DesktopGamesService : public GamesService {
 public:
  explicit DesktopGamesService(std::string file);
  ~DesktopGamesService() override;

  bool letsIn = true;
  std::vector<Achievement> achievements;

  void Activate() override {}
  bool IsAuthenticated() const override { return isAuthenticated_; }
  Task<bool> Authenticate() override;
  Task<std::vector<Achievement>> LoadAchievements() override;
  void Unlock(const std::string& achievementId) override;
  void ShowAchievements() override;

 private:
  void Recall();

  Preferences unlocked_;
  bool isAuthenticated_ = false;
  std::unique_ptr<NativeWebView> page_;
};

}  // namespace engine
