/*
 * Starts the game with everything below it and drives its frames. ReadOptions turns the command
 * line into Options; the Program constructor hands them to Parts, which claims the data folder,
 * picks the player's files, finds or builds a world and opens the screen, each step resting on
 * earlier ones. Step runs one frame of driven time after network and workers have finished what
 * they can, while Run may leave the pace to the FrameLoop. An error kept by the application is
 * raised again by RaiseFailure. The destructor takes the scenes down before the parts end in
 * reverse order.
 */
#include "program/program.h"

#include <malloc.h>
#include <stdlib.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <latch>
#include <ranges>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/folder_hold.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/web_view_canvas.h"
#include "engine/device/platform.h"
#include "engine/device/server_sdk.h"
#include "engine/display/stage.h"
#include "engine/draw/font.h"
#include "engine/draw/input.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"
#include "engine/media/audio_output.h"
#include "engine/net/websocket.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "engine/run/time.h"
#include "engine/run/workers.h"
#include "game/base/numbers/chance.h"
#include "game/definitions/app/session.h"
#include "game/start/application_main.h"
#include "standin/world.h"
#include "tools/folders.h"

namespace program {

using namespace engine;

const char* const OPTIONS_HELP =
    "  --data FOLDER       where the player's files are kept, and those of the stand-in for the servers\n"
    "  --server PATH       plays against other servers: a file with their addresses and keys, or the folder of a\n"
    "                      stand-in that runs by itself. The player is another one on each\n"
    "  --use VARIANT       begins with this variant of the stand-in's world, a folder of content/world; may be "
    "repeated\n"
    "  --size 1024x1536    of the window, at most 3 wide to 4 high\n"
    "  --headless          opens no window\n"
    "  --frames N          ends after N frames (without a window: 90 unless given)\n"
    "  --picture FILE.png  draws the last frame into a file instead of a window\n"
    "  --seed N            repeats the game's chance\n"
    "  --threads N         for work beside the frames\n";

FolderInUse::FolderInUse(const std::string& folder)
    : std::runtime_error("Another window already plays with the files in " + folder +
                         ".\nGive this one another folder, and it is another player: --data FOLDER") {}

namespace {

int ReadCount(std::string_view option, std::string_view text, int least, int most) {
  const std::optional<int> count = TryReadNumber<int>(text);
  if (count && *count >= least && *count <= most) return *count;
  throw std::invalid_argument(std::string(option) + " takes a number from " + NumberText(least) + " to " +
                              NumberText(most) + ".");
}

std::string NewFolder() {
  std::string path = "/tmp/card-battle-XXXXXX";
  if (!mkdtemp(path.data())) throw std::runtime_error("There is no place for the program's files.");
  return path;
}

game::ServerSettings SettingsAt(const std::string& path) try {
  if (DirectoryExists(path)) {
    // A running world holds its folder. If this hold succeeds, nobody else has it, so the settings
    // there would lead to no server. The hold is a temporary and ends with the condition.
    if (FolderHold(path).IsMine()) throw std::runtime_error("No world runs there.");
    return standin::World::SettingsOf(path);
  }
  return game::ServerSettings::FromJson(JsonNode::Parse(ReadFile(path)));
} catch (const std::exception& error) {
  throw std::invalid_argument(
      "--server " + path + " leads to no server: " + error.what() +
      "\nIt takes the folder in which build/play/tools/world runs, or a file with the addresses "
      "and keys of other servers.");
}

class DataFolder {
 public:
  explicit DataFolder(const std::string& kept)
      : isTemporary_(kept.empty()),
        // Addresses are made of it.
        path_(isTemporary_ ? NewFolder() : std::filesystem::weakly_canonical(std::filesystem::absolute(kept)).string()),
        hold_(path_) {
    // Throwing from the constructor means that the destructor does not run, so a folder that
    // belongs to another window is left as it is.
    if (!hold_.IsMine()) throw FolderInUse(path_);
    SetCrashReportFile(isTemporary_ ? "" : path_ + "/crashes.txt");
  }
  DataFolder(const DataFolder&) = delete;
  ~DataFolder() {
    if (isTemporary_) DeleteDirectory(path_);
  }

  const std::string& Path() const { return path_; }

 private:
  // Members are built in this order: path_ depends on isTemporary_, and hold_ on path_. Moving
  // them would read a value before it exists.
  const bool isTemporary_;
  const std::string path_;
  const FolderHold hold_;
};

// Older versions kept one player in a folder, wherever he played, and noted whether that was in his own world.
bool HasBegunElsewhere(const std::string& dataFolder, bool unlessNoted) {
  const Preferences preferences(dataFolder + "/preferences.json");
  // unlessNoted answers for folders without the note: with a UUID and no note, true is read as 1
  // and gives true, false as 0 and gives false. Without a UUID no player has begun here, whatever
  // the note says.
  return preferences.HasKey(game::ImmutableSessionModel::UUID_KEY) &&
         preferences.GetInt("plays_on_other_servers", unlessNoted) == 1;
}

// Where older versions have kept the player for these servers; empty: he is new there.
std::string OlderFilesFor(const game::ServerSettings& servers, const std::string& dataFolder) {
  for (const std::string& name : {servers.Id(), servers.EarlierId()})
    if (const std::string files = dataFolder + "/servers/" + name; DirectoryExists(files)) return files;
  return HasBegunElsewhere(dataFolder, !DirectoryExists(dataFolder + "/world")) ? dataFolder : "";
}

// Each world knows its players by itself, and nothing that one has told may reach another. So a player has files of his
// own for each, and is himself again when he comes back. Those for the world in his folder lie in that itself.
std::string FilesFor(const Options& options, const std::string& dataFolder) {
  const std::string ownWorld = dataFolder + "/world", others = dataFolder + "/servers";
  std::error_code ignored;
  // This compares what the paths lead to, so a link or another spelling of his own world counts as
  // well. If one is missing, the result is false instead of an exception.
  if (options.world || std::filesystem::equivalent(options.server, ownWorld, ignored)) return dataFolder;
  if (options.server.empty()) {
    if (!HasBegunElsewhere(dataFolder, false)) return dataFolder;
    throw std::runtime_error("The player in " + dataFolder +
                             " has begun on other servers: name them again with --server.\nOr give this window another "
                             "folder, and it is another player: --data FOLDER");
  }
  const game::ServerSettings servers = SettingsAt(options.server);
  // The copy grows under the name with .new and gets its final name only when complete. A start
  // that is cut short leaves no half-filled folder to be taken for the player's files.
  const std::string files = others + "/game-" + servers.Id(), unfinished = files + ".new";
  if (DirectoryExists(files)) return files;
  DeleteDirectory(unfinished);
  MakeDirectory(unfinished);
  if (const std::string older = OlderFilesFor(servers, dataFolder); !older.empty()) {
    for (const auto& file : std::filesystem::directory_iterator(older)) {  // a copy: he may belong to other servers
      // If the older files are the data folder itself, the servers folder in it contains the
      // target of this very copy.
      if (file.path() == ownWorld || file.path() == others) continue;
      std::filesystem::copy(file, unfinished / file.path().filename(), std::filesystem::copy_options::recursive);
    }
  } else {
    LogInfo("You are new on these servers. Who you are elsewhere, you are again when you go back.");
  }
  MoveFile(unfinished, files);
  return files;
}

std::shared_ptr<standin::World> WorldFor(const Options& options, const std::string& dataFolder) {
  if (options.world || !options.server.empty()) return options.world;
  return std::make_shared<standin::World>(
      standin::WorldOptions{dataFolder + "/world", ContentPath(""), options.now, options.variants, options.seed});
}

// Once every thread is in one of these jobs, all earlier ones are done.
void AwaitWorkers(int threads) {
  if (threads == 0) return;
  // With 4 threads, 4 jobs are queued, and each blocks its thread until all 4 have arrived. So no
  // thread can take two, and the last arrival proves that none is busy with an older job. The
  // count must match the running workers, or the wait would not end. The jobs share the latch
  // because some may still be leaving it when this function returns.
  const auto everybody = std::make_shared<std::latch>(threads);
  for (int thread = 0; thread < threads; ++thread) GameWorkers().Run([everybody] { everybody->arrive_and_wait(); });
  everybody->wait();
}

// The real network, for which driven time can wait.
class AwaitedHttp final : public HttpTransport {
 public:
  explicit AwaitedHttp(std::shared_ptr<standin::World> world) : world_(std::move(world)) {}

  std::shared_ptr<HttpCall> Send(HttpRequest request) override {
    // Asked before the next line may replace the address, by which the world tells whether the
    // answer will be late.
    const bool isLate = world_ && world_->WillBeLate(request.url);
    if (!GamePlatform().device->IsOnline()) request.url = "http://127.0.0.1:0/";  // a device without network
    std::shared_ptr<HttpCall> call = network_->Send(std::move(request));
    std::vector<std::weak_ptr<HttpCall>>& calls = isLate ? late_ : calls_;
    // Calls are held weakly, so one that the game drops is neither kept alive nor waited for.
    // Clearing the expired ones at each Send keeps the list from growing through a long run.
    std::erase_if(calls, [](const auto& earlier) { return earlier.expired(); });
    calls.push_back(call);
    return call;
  }
  void Poll() override { network_->Poll(); }

  void AwaitAnswers() {
    for (const auto& weak : std::exchange(calls_, {})) {
      if (const std::shared_ptr<HttpCall> call = weak.lock()) call->Wait();
    }
    // Late calls are not simply waited for: the world may hold them until driven time moves on,
    // which cannot happen before this returns.
    while (AreUnderWay(late_)) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      network_->Poll();
    }
  }

 private:
  // Or else all that are left wait at the stand-in for their time.
  bool AreUnderWay(std::vector<std::weak_ptr<HttpCall>>& late) const {
    std::erase_if(late, [](const auto& weak) {
      const std::shared_ptr<HttpCall> call = weak.lock();
      return !call || call->IsDone();
    });
    // With 3 unfinished late calls and 2 held by the world, one is still on its way and the wait
    // goes on; at 3 and 3 it ends. world_ is not null here, because only with a world do calls get
    // into late_.
    return !late.empty() && std::ssize(late) > world_->LateAnswers();
  }

  std::shared_ptr<standin::World> world_;
  std::unique_ptr<HttpTransport> network_ = MakeHttpTransport();
  std::vector<std::weak_ptr<HttpCall>> calls_, late_;
};

// Pictures come and go. Each large one gets pages of its own, which go back to the machine with it; the allocator would
// rather put them among the small things and keep the gaps.
void KeepNoGaps() {
  // Blocks from 1 MiB up are mapped by themselves, and free memory at the heap's end goes back
  // beyond 32 MiB. Setting these also stops glibc from raising the first threshold by itself when
  // a large block is freed.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
}

}  // namespace

Options ReadOptions(std::span<const std::string> arguments) {
  constexpr int MOST = 1'000'000'000, LEAST_PIXELS = 16, MOST_PIXELS = 8192, FRAMES_WITHOUT_A_WINDOW = 90;
  constexpr int MOST_THREADS = 64;
  Options options;
  for (auto next = arguments.begin(); next != arguments.end();) {
    const std::string& option = *next++;
    // Takes the next argument and moves past it, so the loop goes on with the option after. An
    // empty value is refused like a missing one, which leaves empty text free to mean "not given"
    // in Options.
    const auto value = [&] {
      if (next == arguments.end() || next->empty()) throw std::invalid_argument(option + " needs a value.");
      return *next++;
    };
    if (option == "--data") {
      options.dataFolder = value();
    } else if (option == "--server") {
      options.server = value();
    } else if (option == "--use") {
      options.variants.push_back(value());
    } else if (option == "--headless") {
      options.isHeadless = true;
    } else if (option == "--picture") {
      options.picture = value();
      options.isHeadless = true;
    } else if (option == "--frames") {
      options.frames = ReadCount(option, value(), 1, MOST);
    } else if (option == "--seed") {
      options.seed = ReadCount(option, value(), 0, MOST);
    } else if (option == "--threads") {
      options.workerThreads = ReadCount(option, value(), 0, MOST_THREADS);
    } else if (option == "--size") {
      const std::vector<std::string> sides = Split(value(), "x");
      if (sides.size() != 2) throw std::invalid_argument("--size takes a width and a height, as 1024x1536.");
      options.width = ReadCount(option, sides[0], LEAST_PIXELS, MOST_PIXELS);
      options.height = ReadCount(option, sides[1], LEAST_PIXELS, MOST_PIXELS);
      // 2000x1000 becomes 750x1000, while 1024x1536 stays, as 1152 would be allowed. A height of
      // 16 would allow only 12, which is raised to 16, the least side.
      options.width = std::min(options.width, std::max(options.height * 3 / 4, LEAST_PIXELS));  // no screen is wider
    } else {
      throw std::invalid_argument("There is no option " + option + "; --help lists them.");
    }
  }
  // --use adds to the default list, so a list longer than that of fresh Options shows that it was
  // given. Checking after the loop makes the order of the options irrelevant.
  if (!options.server.empty() && options.variants.size() > Options().variants.size()) {
    throw std::invalid_argument("--use changes this program's own world, but with --server it plays in another.");
  }
  if (options.isHeadless && options.frames == 0) options.frames = FRAMES_WITHOUT_A_WINDOW;
  return options;
}

std::string UsersDataFolder() {
  const char *data = getenv("XDG_DATA_HOME"), *home = getenv("HOME");
  if (data && data[0] == '/') return std::string(data) + "/card-battle";  // a relative one does not count
  if (home && home[0] != 0) return std::string(home) + "/.local/share/card-battle";
  throw std::runtime_error("There is no home folder: name one for the player's files with --data.");
}

// In the order in which they are needed; they end in the opposite one.
struct Program::Parts {
  // The player's files are looked up only once data holds the folder, since FilesFor may copy and
  // move folders in it. An exception from a later step destroys the parts already built, in
  // reverse.
  explicit Parts(Options given)
      : options(std::move(given)),
        data(options.dataFolder),
        files(FilesFor(options, data.Path())),
        world(WorldFor(options, data.Path())),
        screen(options.isHeadless ? OpenMemoryScreen(options.width, options.height)
                                  : OpenWindow("ケストロヴァ", options.width, options.height)),
        loop(std::in_place, options.workerThreads),
        platform({.hasDesktop = !options.isHeadless, .folder = files}),
        input(*loop) {
    SetDataDirectory(files);
  }

  Options options;
  DataFolder data;
  const std::string files;  // the player's, for the servers on which he plays
  std::shared_ptr<standin::World> world;
  std::unique_ptr<Screen> screen;
  std::unique_ptr<HttpTransport> lastNetwork;  // a task that the loop's end wakes with an error may still ask for it
  std::optional<FrameLoop> loop;
  Platform platform;
  Input input;
  AudioOutput sounds;
  WebViewCanvas webPages{*loop};
  std::vector<Subscription> frameWork;
  Handle<game::ApplicationMain> application;
};

Program::Program(Options options) : parts_(std::make_unique<Parts>(std::move(options))) {
  Font::Default();  // where there is none, the first words would end the program
  if (!parts_->options.isHeadless) KeepNoGaps();
  Parts& parts = *parts_;
  FrameLoop& loop = *parts.loop;
  parts.platform.http = std::make_unique<AwaitedHttp>(parts.world);
  if (parts.options.now) GameTime().SetUnixTime(parts.options.now());
  if (parts.options.seed) game::MathUtils::SeedRandom(*parts.options.seed);
  parts.options.isHeadless ? parts.sounds.FollowFrames() : parts.sounds.FollowDevice();
  parts.frameWork = {RunDisplayLists(loop), RunAnimators(loop)};
  if (!parts.options.isHeadless) {
    parts.frameWork.push_back(loop.On(FrameLoop::Stage::RENDER, [&parts] { parts.screen->Draw(); }));
  }
  if (!parts.world) StandIn<DesktopServerSdk>(parts.platform.serverSdk).playerId = standin::World::NewPlayerId();
  for (const char* rank : {"10", "20", "30", "50", "75", "100"})
    StandIn<DesktopGamesService>(parts.platform.games).achievements.push_back({rank, std::string("ランク") + rank});
  standin::World::ConsentInBrowser(parts.platform);
  const game::ServerSettings servers = parts.world ? parts.world->Settings() : SettingsAt(parts.options.server);
  // By this file his own world knows him. It lies there, should the rest of his files be lost; but others may play in
  // one that is linked.
  const std::string ownWorld = parts.files + "/world", proof = "/server_platform.json";
  // symlink_status looks at the link and not at its target, so a linked world is no directory here
  // and is left alone.
  if (std::filesystem::is_directory(std::filesystem::symlink_status(ownWorld))) {
    std::error_code none;  // as a rule: only an older version leaves one here
    std::filesystem::copy_file(parts.files + proof, ownWorld + proof, std::filesystem::copy_options::update_existing,
                               none);
    parts.platform.serverSdk = std::make_unique<DesktopServerSdk>(ownWorld + proof);
  }
  // This has to follow the block above, which may have put a new DesktopServerSdk in place.
  StandIn<DesktopServerSdk>(parts.platform.serverSdk).servers = standin::World::PlatformOf(servers);
  parts.application = &game::ApplicationMain::Create(ContentPath("shipped"), servers);
}

// The game says farewell and takes its scenes down while the platform is still there.
Program::~Program() {
  FrameLoop& loop = *parts_->loop;
  loop.Quit();
  loop.Frame(0);
  // The scene loaded last goes first. Its roots are asked for anew each time, because destroying
  // one changes them.
  for (const Scene* scene : std::views::reverse(GameScenes().Loaded())) {
    while (!scene->Roots().empty()) scene->Roots().back()->DestroyNow();
  }
  // The platform ends before the loop and lastNetwork after it, so the transport is moved there to
  // outlast both.
  parts_->lastNetwork = std::move(parts_->platform.http);
}

void Program::Step(bool isInCompany) {
  WebSocketClient& sockets = parts_->platform.WebSockets();
  // The frame runs only after these waits, so what it sees does not depend on how fast the network
  // or the threads were.
  StandIn<AwaitedHttp>(parts_->platform.http).AwaitAnswers();
  AwaitWorkers(parts_->options.workerThreads);
  // The sockets are awaited only with a cause: others may have sent something, or this program has
  // itself spoken since the last quiet.
  if (isInCompany || sockets.HasSpokenSinceQuiet()) sockets.AwaitQuiet();
  parts_->loop->Frame(FRAME_SECONDS);
  RaiseFailure();
}

bool Program::StepUntil(const std::function<bool()>& condition, int mostFrames) {
  // The condition is tested before each frame and once more after the last. With mostFrames 2 it
  // is asked up to 3 times for 2 frames; if it holds at the start, none runs.
  for (int frame = 0; !condition(); ++frame) {
    if (frame == mostFrames || HasQuit()) return false;
    Step();
  }
  return true;
}

void Program::Run() {
  const Options& options = parts_->options;
  if (options.frames > 0)
    StepUntil([] { return false; }, options.frames);
  else
    parts_->loop->Run();
  // The loop's own Run does not pass through Step, so a failure there is raised here, before a
  // picture of the broken game could be saved.
  RaiseFailure();
  if (!options.picture.empty()) SavePicture(options.picture);
}

void Program::RaiseFailure() const {
  if (parts_->application && parts_->application->Failure()) std::rethrow_exception(parts_->application->Failure());
}

bool Program::HasQuit() const {
  return parts_->loop->HasQuit();
}

void Program::SavePicture(const std::string& path) {
  parts_->screen->Capture()->SavePng(path);
}

const std::shared_ptr<standin::World>& Program::World() const {
  return parts_->world;
}

}  // namespace program
