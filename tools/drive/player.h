// A person in front of the program: looks, touches, waits, and notices when something is wrong.
#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/draw/window.h"
#include "program/program.h"
#include "tools/drive/drawn_twice.h"
#include "tools/drive/ears.h"
#include "tools/drive/sight.h"
#include "tools/drive/stopwatch.h"

namespace drive {

struct Failure : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Player {
 public:
  static constexpr const char* FIRST_DEVICE = "first";

  // A lenient one only mentions reports and made-up art.
  Player(program::Options options, bool isLenient, bool isVerbose);
  ~Player();

  program::Program& Game() { return *program_; }
  const program::Options& Options() const { return options_; }
  std::string ServerFolder() const;  // of the stand-in in which he plays, alone or with others
  void Restart(const std::function<void()>& between = nullptr);  // with the same files
  void Kill();                      // and starts it again: what it would have written on its way out is not there
  void KeepWorld();                 // over restarts, with its clock and its variants
  void SwitchOff();                 // the world ends, too, and both start anew
  void Sleep(int seconds);          // his device sleeps, and the world's time goes on, too
  void PutClock(int secondsAhead);  // the computer's own, by which both live
  // Puts his device down and takes up the one of that name, which is new at first.
  void TakeDevice(const std::string& name);
  std::vector<std::filesystem::path> DeviceFiles() const;  // and folders; but not what was downloaded
  std::filesystem::path Shelf() const;                     // where the other devices lie, each in a folder of its name

  void Pass(int frames);
  // Looks every few frames until it holds. After `seconds` of the game's time it fails.
  void Await(const std::string& what, const std::function<bool()>& holds, int seconds = 50);
  // Until the place is there and stands still.
  engine::Vector2 AwaitPlace(const std::string& what, const std::function<std::optional<engine::Vector2>()>& find);

  void Touch(engine::Vector2 place, int frames = 1);
  void TouchBoth(engine::Vector2 first, engine::Vector2 second);  // with two fingers at the same moment
  void DoubleClick(engine::Vector2 place);                        // as slow a one as there is
  void Drag(engine::Vector2 from, engine::Vector2 to);
  void Roll(engine::Vector2 place, float lines);
  void Key(const std::string& name);
  void Type(const std::string& text);

  void KeepPictures();  // from now on each is decoded once

  // From now on reports that hold these words are no failure.
  void Allow(std::string words) { allowed_.push_back(std::move(words)); }

  // In company (company.h): `keepStep` has the others run a frame after each of this program's own, and Follow runs one
  // after theirs. Then `meanwhile` acts every few frames, until it says that it is done.
  void Follow();
  std::function<void()> keepStep;
  std::function<bool()> meanwhile;

  std::function<void()> watch;  // looks on after each frame, and may end a line by throwing

  std::string unaudited;  // why the script's end is none at which his books could be compared
  bool isHasty = false;   // each of his touches is a double click

  Stopwatch stopwatch;
  Ears ears;
  std::unique_ptr<DrawnTwice> drawnTwice;      // each frame, as soon as there is one
  std::map<std::string, int> ScreensOpened();  // how often each has been, also those that never were, over all starts
  struct {
    std::string words;
    int looks = 0;
  } reading;                                      // what he is about to tap away
  std::map<std::string, std::string> remembered;  // battles and files, by the names that the script gives them

 private:
  void Step();
  void Click(engine::Vector2 place, int frames);
  void Check();
  void Complain(const std::string& what);

  program::Options options_;
  const bool isLenient_, isVerbose_, ownsFolder_;
  std::string device_ = FIRST_DEVICE;
  engine::LogCapture log_;
  std::atomic<int> frames_ = 0;  // the time of the world and of the device; it goes on over a restart
  std::atomic<int> secondsAhead_ = 0;
  engine::Vector2 lastClick_;
  int lastClickFrame_ = 0, framesAhead_ = 0;
  bool isFollowing_ = false, keepsPictures_ = false, isNew_ = false;
  std::unique_ptr<program::Program> program_;
  std::vector<std::string> allowed_;
  std::map<std::string, int> openedBefore_;  // the program's last start
  std::size_t linesRead_ = 0, reportsRead_ = 0;
  int lockedFrames_ = 0;
};

}  // namespace drive
