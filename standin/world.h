// The world outside, for playing and testing alone: game server, matching host, content server, play server and the
// advice services, on the loopback address and on threads of their own. See README.md.
//
//   standin::World world({.folder = data + "/world", .content = ContentPath("")});
//   StartServerClient(container, world.Settings());
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/services/server/server_settings.h"

namespace engine {
class JsonNode;
class Platform;
}  // namespace engine

namespace standin {

struct WorldOptions {
  std::string folder;   // where it keeps its players, keys and ports; made when missing
  std::string content;  // the build's content: ContentPath("") of tools/folders.h
  // The servers' time in Unix milliseconds, asked for on their threads. Without it: the computer's.
  std::function<double()> now = {};
  std::vector<std::string> variants = {"experienced"};  // of content/world, to begin with: see the order `use`
  std::optional<unsigned> seed = {};  // of what MathUtils and LegacyRandom draw for an answer, for runs that repeat
};

class World {
 public:
  explicit World(WorldOptions options);  // listens when it returns; throws when it cannot
  ~World();

  const game::ServerSettings& Settings() const;  // the addresses and keys that a client needs
  // The same for a client in another process, from the folder of a world that runs.
  static game::ServerSettings SettingsOf(const std::string& folder);
  // Where DesktopServerSdk::servers of its clients are.
  static std::string PlatformOf(const game::ServerSettings& settings);
  // An id that no player of this world has, for DesktopServerSdk::playerId: then two clients can meet.
  static int NewPlayerId();
  // Has a desktop's browser agree at once to every sign-in, for the provider's page is not to be had.
  static void ConsentInBrowser(engine::Platform& platform);

  // One line of text, as "status /member/getuserdata errors.member.nouser", "cut /auth/uuid 4" or "maintenance on";
  // README.md lists them. Raises std::invalid_argument for a line that it does not understand.
  void Order(std::string_view line);

  // Whether that request's answer is to come late, as ordered: nobody should wait for it.
  bool WillBeLate(std::string_view url) const;
  int LateAnswers() const;                    // how many wait for their time
  std::vector<std::string> Requests() const;  // the paths that the game server was last asked for, oldest first
  // Hears of each request to the game server before it is answered, on the server's threads.
  void Listen(std::function<void(const std::string& path, const engine::JsonNode& data)> listener);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace standin
