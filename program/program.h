// The whole program as one object: the game, the platform below it, and a stand-in for the servers.
//
//   Program program({.isHeadless = true});
//   program.StepUntil([] { return GameScenes().Find("Title") != nullptr; });
//   program.SavePicture("title.png");
//
// One exists at a time. To start the program anew, destroy it and make another with the same folder.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace standin {
class World;
}

namespace program {

struct Options {
  // What outlives a run: the device's files, and those of the stand-in. Empty: a new one, gone at the end.
  std::string dataFolder{};
  // A file of ServerSettings, or the folder of a stand-in that runs by itself. Empty: one runs inside the program.
  std::string server{};
  std::vector<std::string> variants{"experienced"};  // of the stand-in's world (standin/README.md, `use`)
  int width = 1024, height = 1536;
  bool isHeadless = false;              // no window and no sound
  int frames = 0;                       // Run ends after so many; 0: when the player quits
  std::string picture{};                // Run leaves the last frame in this file
  std::optional<std::uint32_t> seed{};  // of all chance, for runs that repeat
  int workerThreads = 4;                // without any, each job is done at once, and so alike in every run
  // Unix milliseconds for the device at its start and for the stand-in, on any thread. Without it: the computer's.
  std::function<double()> now{};
  std::shared_ptr<standin::World> world{};  // a stand-in that runs already, in place of a new one
};

extern const char* const OPTIONS_HELP;
// Raises std::invalid_argument with a text for the person. A picture implies no window; no window implies an end.
Options ReadOptions(std::span<const std::string> arguments);

// "card-battle" below $XDG_DATA_HOME, or else below ~/.local/share.
std::string UsersDataFolder();

struct FolderInUse : std::runtime_error {
  explicit FolderInUse(const std::string& folder);
};

class Program {
 public:
  static constexpr float FRAME_SECONDS = 0.033334f;  // rounded up, so that a wait of 0.1 s takes three, as in a window

  explicit Program(Options options);  // no frame has run yet; raises what keeps it from starting
  Program(const Program&) = delete;
  ~Program();

  // One frame of FRAME_SECONDS, whatever the computer's clock says. The network and the workers do not follow that
  // time, so the frame begins when they have done all that was asked. `isInCompany`: others may have sent something.
  void Step(bool isInCompany = false);
  // False when the frames ran out or the program quit first.
  bool StepUntil(const std::function<bool()>& condition, int mostFrames = 900);
  void Run();  // as the options say
  bool HasQuit() const;

  void SavePicture(const std::string& path);             // of the screen as it stands, as PNG
  const std::shared_ptr<standin::World>& World() const;  // null with a server of its own

 private:
  void RaiseFailure() const;  // that has ended the game before it could show anything

  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace program
