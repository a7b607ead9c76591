// What all requests share: the settings, the hosts in use, and what they need of the floors above.
// The program sets all of it with StartServerClient (game/services/data/server_installer.h).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/run/task.h"
#include "game/definitions/app/session.h"
#include "game/services/server/server_settings.h"

namespace game::ServerClient {

struct MasterHooks {
  std::function<Task<>(const std::string& url)> Update;  // without it this master is not kept
  std::function<void()> Delete;
};

struct Hooks {
  std::function<ImmutableSessionModel()> Session;
  std::function<bool()> IsDebugMode;
  std::function<void(const JsonNode& document)> RegisterStaticData;
  MasterHooks CardMaster, ProfileCardMaster;
};

void Configure(ServerSettings settings);
const ServerSettings& Settings();  // these throw before Configure
ApplicationEnv& Env();
bool IsWithoutAccountMode();
bool IsOurPage(std::string_view url);  // on one of the hosts in use: only those may get the session
Hooks& GetHooks();

// The session that an answer grants. Its uuid and salt go into the device's protected storage.
ImmutableSessionModel ReadSession(const JsonNode& data);

// A whole text from a web address or a file; fails with the reason.
Task<std::string> ReadTextAsync(std::string path);

}  // namespace game::ServerClient
