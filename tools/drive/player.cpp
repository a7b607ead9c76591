/*
 * Drives one program as a person would: feeds it touches and keys, runs it frame by frame, and
 * raises a Failure over its log and its crash reports. Each gesture feeds events and calls Pass,
 * which steps the program, counts how long the screen stays locked, and ends with Check; Await
 * repeats Pass until something holds. Time is counted in frames, goes on over restarts, and is the
 * clock that the program is given. Restart replaces the program, and Kill, TakeDevice and
 * SwitchOff change files or world in the gap where none is running.
 */
#include "tools/drive/player.h"

#include <stdlib.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/base/crash_report.h"
#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/device/server_sdk.h"
#include "engine/draw/input.h"
#include "engine/draw/picture_assets.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/app_api.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/screen_census.h"
#include "tools/drive/known_pictures.h"

namespace drive {

using namespace engine;
using Kind = WindowEvent::Kind;

namespace {

constexpr int FRAMES_A_SECOND = 30, FRAMES_BETWEEN_LOOKS = 4, LONGEST_LOCK = 30 * FRAMES_A_SECOND;

constexpr double FIRST_MOMENT = 1'798'254'000'000;  // 2026-12-26, noon in Japan

void Feed(Kind kind, Vector2 place = {}, std::string text = {}) {
  GameInput().Feed({kind, 0, place.x, place.y, std::move(text)});
}

}  // namespace

Player::Player(program::Options options, bool isLenient, bool isVerbose)
    : options_(std::move(options)),
      isLenient_(isLenient),
      isVerbose_(isVerbose),
      ownsFolder_(options_.dataFolder.empty()) {
  if (ownsFolder_ && !mkdtemp((options_.dataFolder = "/tmp/card-battle-XXXXXX").data())) {
    throw Failure("There is no place for the program's files.");
  }
  options_.isHeadless = true;
  options_.seed = options_.seed.value_or(1);
  // 45 frames with the clock 10 seconds ahead give 11,500 ms after the first moment.
  options_.now = [this] { return FIRST_MOMENT + secondsAhead_ * 1000.0 + frames_ * 1000.0 / FRAMES_A_SECOND; };
  Restart();
}

Player::~Player() {
  // The program and the hold on its world are let go before the folder in which they may have
  // files is deleted.
  program_ = nullptr;
  options_.world = nullptr;
  if (ownsFolder_) DeleteDirectory(options_.dataFolder);
}

std::string Player::ServerFolder() const {
  return options_.server.empty() ? options_.dataFolder + "/world" : options_.server;
}

void Player::Restart(const std::function<void()>& between) {
  // Must come first: the census of the running program is added to the earlier ones while that
  // program still exists.
  openedBefore_ = ScreensOpened();
  if (keepStep) options_.world = program_->World();  // the others play on in it
  program_ = nullptr;
  // Here the old program has ended and the new one has not begun, so files may be moved without
  // either of them writing.
  if (between) between();
  meanwhile = nullptr;
  stopwatch.Run([&] { program_ = std::make_unique<program::Program>(options_); });
  // Another device is another player's, until he logs in as himself.
  if (device_ != FIRST_DEVICE)
    StandIn<DesktopServerSdk>(GamePlatform().serverSdk).playerId += 1 + static_cast<int>(Crc32(device_) % 1'000'000);
  isNew_ = true;
}

void Player::KeepPictures() {
  keepsPictures_ = true;
  RegisterPictureAssets(DecodeOnce);
}

void Player::KeepWorld() {
  options_.world = program_->World();
}

void Player::SwitchOff() {
  // Restart puts the world into the options when he is in company, so it has to be dropped
  // afterwards, in the gap.
  Restart([this] { options_.world = nullptr; });
  KeepWorld();
}

void Player::Sleep(int seconds) {
  // Ten seconds add 300 frames at once, and none of them is run.
  frames_ += seconds * FRAMES_A_SECOND;
  GameLoop().Wake(seconds);
}

void Player::PutClock(int secondsAhead) {
  // Replaces the earlier shift and does not add to it: 0 puts the clock right again.
  secondsAhead_ = secondsAhead;
  GameTime().SetUnixTime(options_.now());
}

namespace {

namespace fs = std::filesystem;

constexpr const char* SHELF = "shelf";

// What it leaves out stays in place when a device is changed: all devices share the world and the
// downloads, and the shelf is not moved into itself. The list is complete before anybody renames
// or removes something in the folder.
std::vector<fs::path> FilesIn(const fs::path& folder) {
  std::vector<fs::path> files;
  for (const fs::directory_entry& file : fs::directory_iterator(folder)) {
    const std::string name = file.path().filename();
    if (name != "world" && name != "asset_bundle_cache" && name != "in_use" && name != SHELF)
      files.push_back(file.path());
  }
  return files;
}

// Renaming works only within one file system, so both folders must lie in the same one.
void MoveAll(const fs::path& from, const fs::path& to) {
  fs::create_directories(to);
  for (const fs::path& file : FilesIn(from)) fs::rename(file, to / file.filename());
}

}  // namespace

std::vector<fs::path> Player::DeviceFiles() const {
  return FilesIn(options_.dataFolder);
}

fs::path Player::Shelf() const {
  return fs::path(options_.dataFolder) / SHELF;
}

// The files are copied while the program still runs. It then ends in the usual way, and what it
// wrote in doing so is thrown away for the copy.
void Player::Kill() {
  const fs::path folder = options_.dataFolder, kept = options_.dataFolder + ".killed";
  fs::create_directory(kept);
  for (const fs::path& file : DeviceFiles()) fs::copy(file, kept / file.filename(), fs::copy_options::recursive);
  Restart([&] {
    for (const fs::path& file : DeviceFiles()) fs::remove_all(file);
    MoveAll(kept, folder);
    fs::remove_all(kept);
  });
}

void Player::TakeDevice(const std::string& name) {
  Restart([&] {
    // The name changes before the new program starts, because Restart derives the player's number
    // from it.
    MoveAll(options_.dataFolder, Shelf() / std::exchange(device_, name));
    if (fs::exists(Shelf() / name)) MoveAll(Shelf() / name, options_.dataFolder);
  });
}

std::map<std::string, int> Player::ScreensOpened() {
  std::map<std::string, int> opened = openedBefore_;
  if (!program_) return opened;
  for (const auto& [name, times] : game::Screens::Census()) opened[name] += times;
  return opened;
}

void Player::Step() {
  ++frames_;
  stopwatch.RunFrame([&] { program_->Step(keepStep != nullptr); });
  if (std::exchange(isNew_, false) && keepsPictures_) KeepPictures();  // in its first frame it has taken its own way
  if (drawnTwice && !program_->HasQuit()) drawnTwice->Compare();
  if (!program_->HasQuit()) ears.Listen();
  // While he follows the others he must not make them run again, or the two would call each other
  // without end.
  if (keepStep && !isFollowing_) keepStep();
  // Comes last because it may throw: by then the frame is complete.
  if (watch) watch();
}

// A touch takes several frames: after it this program is ahead, and lets the others catch up.
void Player::Follow() {
  if (framesAhead_ > 0) return void(--framesAhead_);
  const int before = frames_;
  isFollowing_ = true;
  if (meanwhile && frames_ % FRAMES_BETWEEN_LOOKS == 0 && !program_->HasQuit() && meanwhile()) meanwhile = nullptr;
  Pass(1);
  // If `meanwhile` took 6 frames, frames_ has grown by 7 with the one passed here, and the next 6
  // calls return at once.
  framesAhead_ = std::max(0, frames_ - before - 1);
  isFollowing_ = false;
}

void Player::Pass(int frames) {
  for (int frame = 0; frame < frames && !program_->HasQuit(); ++frame) {
    Step();
    // A lock counts only while no request is under way, and the count begins again as soon as one
    // is, or the lock goes.
    const bool isIdle = game::ApplicationLock::IsLocked() && game::AppAPI::RequestsUnderWay() == 0;
    if (!game::ApplicationLock::IsLocked()) stopwatch.EndTap();
    lockedFrames_ = isIdle ? lockedFrames_ + 1 : 0;
    if (lockedFrames_ < LONGEST_LOCK) continue;
    if (game::CanvasAlert::IsSeen() && Sight().Controls().empty()) throw Failure("The screen stays locked.");
    lockedFrames_ = 0;  // an alert lies above the lock
  }
  Check();
}

void Player::Await(const std::string& what, const std::function<bool()>& holds, int seconds) {
  // Looks before it lets time pass, so what holds already costs no frame. Frames that `holds`
  // itself passes, as by a touch, do not count towards the limit.
  for (int frames = 0; !holds(); frames += FRAMES_BETWEEN_LOOKS) {
    if (program_->HasQuit()) throw Failure("The program has quit before " + what + ".");
    if (frames > seconds * FRAMES_A_SECOND) throw Failure("Waited in vain for " + what + ".");
    Pass(FRAMES_BETWEEN_LOOKS);
  }
}

Vector2 Player::AwaitPlace(const std::string& what, const std::function<std::optional<Vector2>()>& find) {
  constexpr float STILL = 6;  // pixels; some things float or throb for ever
  std::optional<Vector2> place;
  Await(what, [&] {
    const std::optional<Vector2> before = std::exchange(place, find());
    // Two looks in a row, 4 frames apart, must find it within 6 pixels; a look that finds nothing
    // begins this anew.
    return before && place && Distance(*before, *place) < STILL;
  });
  return *place;
}

// Who clicks there again means what he sees there now: that is no double click.
void Player::Touch(Vector2 place, int frames) {
  constexpr int TO_SEE = FRAMES_A_SECOND / 2, NEAR = 12;  // pixels
  const int since = frames_ - lastClickFrame_;
  // If the last click began 5 frames ago close by, he waits 10 more.
  if (Distance(place, lastClick_) < NEAR && since < TO_SEE) Pass(TO_SEE - since);
  isHasty&& frames == 1 ? DoubleClick(place) : Click(place, frames);
}

void Player::TouchBoth(Vector2 first, Vector2 second) {
  for (const Kind kind : {Kind::TOUCH_BEGAN, Kind::TOUCH_ENDED}) {
    GameInput().Feed({kind, 1, first.x, first.y, {}});
    GameInput().Feed({kind, 2, second.x, second.y, {}});
    Pass(2);
  }
}

void Player::DoubleClick(Vector2 place) {
  constexpr int LONGEST = FRAMES_A_SECOND / 3, CLICK = 3;
  Click(place, 1);
  // The first click takes 3 frames and this wait 7, so the second begins 10 frames after the
  // first, a third of a second.
  Pass(LONGEST - CLICK);
  if (!program_->HasQuit()) Click(place, 1);
}

void Player::Click(Vector2 place, int frames) {
  lastClick_ = place;
  lastClickFrame_ = frames_;
  Feed(Kind::TOUCH_BEGAN, place);
  Pass(frames);
  // The tap's work is timed from the release on; Pass ends it after the first frame that leaves
  // the screen unlocked.
  stopwatch.StartTap();
  Feed(Kind::TOUCH_ENDED, place);
  Pass(2);
}

void Player::Drag(Vector2 from, Vector2 to) {
  constexpr int STEPS = 8;
  Feed(Kind::TOUCH_BEGAN, from);
  for (int step = 1; step <= STEPS; ++step) {
    Pass(1);
    Feed(Kind::TOUCH_MOVED, Lerp(from, to, static_cast<float>(step) / STEPS));
  }
  Pass(1);
  Feed(Kind::TOUCH_ENDED, to);
  Pass(2);
}

void Player::Roll(Vector2 place, float lines) {
  GameInput().Feed({Kind::WHEEL, 0, place.x, place.y, {}, lines});
  Pass(2);
}

void Player::Key(const std::string& name) {
  Feed(Kind::KEY_DOWN, {}, name);
  Pass(1);
  Feed(Kind::KEY_UP, {}, name);
  Pass(2);
}

void Player::Type(const std::string& text) {
  Feed(Kind::TEXT, {}, text);
  Pass(2);
  Key("Return");
}

void Player::Check() {
  const std::vector<std::string> lines = log_.Lines();
  const std::vector<CrashReport> reports = CrashReports();
  // First the log: art that is missing may have caused a report.
  while (linesRead_ < lines.size()) {
    // The count moves on before Complain can throw, so no line is complained of twice.
    const std::string& line = lines[linesRead_++];
    if (Contains(line, "to be described") || Contains(line, "The stand-in server "))
      Complain(line);
    else if (isVerbose_)
      std::fprintf(stderr, "%s\n", line.c_str());
  }
  // If the list has become shorter than what was read, the count is cut to its length.
  for (reportsRead_ = std::min(reportsRead_, reports.size()); reportsRead_ < reports.size();) {
    const CrashReport& report = reports[reportsRead_++];
    Complain("report: " + report.type + ": " + report.message + (isVerbose_ ? "\n" + report.stack : ""));
  }
}

void Player::Complain(const std::string& what) {
  if (std::ranges::any_of(allowed_, [&](const std::string& words) { return Contains(what, words); })) return;
  if (!isLenient_) throw Failure(what);
  std::fprintf(stderr, "%s\n", what.c_str());
}

}  // namespace drive
