#include "game/services/server/server_client.h"

#include <array>
#include <optional>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "engine/run/workers.h"
#include "game/base/text/url_utils.h"
#include "game/services/app/protected_storage.h"

namespace game::ServerClient {
namespace {

struct Configuration {
  ServerSettings settings;
  ApplicationEnv env;
};

struct ClientState {
  std::optional<Configuration> configuration;
  Hooks hooks;
};

Configuration& Configured() {
  auto& configuration = LoopState<ClientState>().configuration;
  if (!configuration) throw std::logic_error("The server client has no settings");
  return *configuration;
}

// One that no server would know again shuts the device out.
bool IsCredential(std::string_view text) {
  constexpr std::size_t LONGEST = 256;
  return !IsBlank(text) && text.size() <= LONGEST;
}

}  // namespace

void Configure(ServerSettings settings) {
  ApplicationEnv env(settings.Env);
  LoopState<ClientState>().configuration = Configuration{std::move(settings), std::move(env)};
}

const ServerSettings& Settings() {
  return Configured().settings;
}

ApplicationEnv& Env() {
  return Configured().env;
}

bool IsOurPage(std::string_view url) {
  return UrlUtils::IsRequiredSession(url, std::array{Env().API().Host, Env().API().MatchingHost, Env().API().ExtHost});
}

bool IsWithoutAccountMode() {
  return Env().Mode() == AppMode::WITHOUT_ACCOUNT;
}

Hooks& GetHooks() {
  return LoopState<ClientState>().hooks;
}

ImmutableSessionModel ReadSession(const JsonNode& data) {
  // Checked first: an answer without these would wipe out the credentials that the device has.
  const bool isWhole = data.Has("session") && IsCredential(data["salt"].Value()) &&
                       (!data.Has("uuid") || IsCredential(data["uuid"].Value()));
  if (!IsWithoutAccountMode() && !isWhole) throw std::runtime_error("The answer grants no session");
  return {data, DeviceProtectedStorage(), IsWithoutAccountMode()};
}

Task<std::string> ReadTextAsync(std::string path) {
  if (!Contains(path, "://")) {
    Task<std::string> reading = GameWorkers().Compute([path] { return ReadFile(path); });
    co_return co_await reading;
  }
  const std::shared_ptr<HttpCall> call = GamePlatform().http->Send({.url = path, .allowFile = true});
  co_await call;
  if (call->HasError()) throw std::runtime_error(call->Error());
  co_return call->Body();
}

}  // namespace game::ServerClient
