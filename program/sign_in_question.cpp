/*
 * Signs the player in on a desktop by asking him for a name and a word in two alerts, in place of
 * a provider's page. TokenAt hashes them into a token on a worker. AskingSignIns hands it to the
 * game in the form that each provider's result takes, while X goes through the browser hook and a
 * stored answer address. An empty string passes up through the tasks as the sign of a cancelled
 * sign-in.
 */
#include "program/sign_in_question.h"

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/base/crypt.h"
#include "engine/base/preferences.h"
#include "engine/base/slow_hash.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/run/workers.h"
#include "game/definitions/app/application_env.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/services/server/server_client.h"
#include "game/services/server/server_settings.h"
#include "game/ui/alerts/input_alerts.h"

namespace program {
namespace {

using namespace engine;

// Empty: he has closed the alert.
Task<std::string> AskForWord(std::string provider, std::string question) {
  constexpr int LONGEST = 20;
  game::InputAlert& alert = game::InputAlert::CreatePassword(provider + "にログイン", question, "", LONGEST, nullptr);
  alert.AddInputTextConverter(game::SpaceTextConverter);
  Task<int> asking = alert.WaitUntilSelected();
  // A closed alert and an empty text that he confirms look the same to TokenAt: both end the
  // sign-in.
  if (const int answer = co_await asking; answer != game::AlertIndex::POSITIVE) co_return "";
  co_return alert.Text();
}

// The same name and word give the same token on any computer, and nobody learns the word from it. Other servers get
// another one: whoever runs these could be him there. Empty: he has cancelled.
Task<std::string> TokenAt(std::string provider) {
  const std::string name = co_await AskForWord(
      provider, provider + "での名前を入力してください。\nはじめての方は、お好きな名前を決めてください。");
  if (name.empty()) co_return "";
  const std::string question =
      name + "さんの合言葉を入力してください。\n別の端末へ引き継ぐときも、同じ名前と合言葉を使います。";
  const std::string word = co_await AskForWord(provider, question);
  if (word.empty()) co_return "";
  // Changing the order or the separators would give other tokens for the same name and word, and
  // so make new players of all who signed in before.
  const std::string salt = provider + ":" + game::ServerClient::Settings().Id() + ":" + name;
  Task<std::string> hashing = GameWorkers().Compute([word, salt] { return ToHex(SlowHash(word, salt)); });
  co_return co_await hashing;
}

constexpr const char* CANCELLED = "login canceled";

// Each provider tells of a cancelled sign-in in its own way: Apple in the user's error, Google by
// an exception, LINE by the code CANCEL.
class AskingSignIns final : public SignIns {
 public:
  Task<AppleUser> LoginApple() override {
    AppleUser user;
    user.idToken = co_await TokenAt("Apple");
    if (user.idToken.empty()) user.error = CANCELLED;
    co_return user;
  }
  Task<std::string> LoginGoogle(std::string) override {
    const std::string token = co_await TokenAt("Google");
    if (token.empty()) throw std::runtime_error(CANCELLED);
    co_return token;
  }
  void LogoutGoogle() override {}
  Task<LineResult> LoginLine(std::string) override {
    LineResult result;
    result.accessToken = co_await TokenAt("LINE");
    result.code = result.accessToken.empty() ? "CANCEL" : "SUCCESS";
    co_return result;
  }
  Task<> LogoutLine(std::string) override { co_return; }
};

// `consent` is the address to which everybody's consent would lead.
Task<> AnswerInBrowser(std::string consent) {
  game::TwitterV2Service::SetInBrowser(true);
  const std::string code = co_await TokenAt("X");
  game::TwitterV2Service::SetInBrowser(false);
  const std::string answer = code.empty() ? "error=access_denied" : "code=" + code;
  // In the stored address code=desktop-code becomes code= with his token, or error=access_denied
  // if he has cancelled.
  GamePlatform().preferences->SetString(game::URLSchemeManager::COLLABO_INFO_KEY,
                                        Replace(consent, "code=desktop-code", answer));
}

}  // namespace

void AskWhoSignsIn() {
  GamePlatform().signIns = std::make_unique<AskingSignIns>();
  StandIn<DesktopDevice>(GamePlatform().device).browser = [](const std::string& url) {
    const std::optional<std::string> consent = ConsentTo(url);
    // Nobody awaits this task, and the browser call returns before he has answered, so the task
    // takes its own copy of the address.
    if (consent) Forget(AnswerInBrowser(*consent));
    return consent.has_value();
  };
}

}  // namespace program
