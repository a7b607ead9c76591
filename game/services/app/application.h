// The life of the program as every floor may steer it: its scenes, the way back to the title, and its end.
#pragma once

#include <functional>
#include <string>

#include "engine/run/object.h"
#include "game/base/names.h"
#include "game/services/app/tab_content.h"

namespace engine {
class Container;
}

namespace game {

namespace Application {

void Quit();  // saves what has to be saved first
// Back to the title. With `autoStart` it logs in without a tap and opens that tab. The scene that is showing has taken
// its views down before.
void Restart(TabContent tab, bool autoStart);

// How the application object does both. Without one Quit ends the frame loop at once.
void SetLife(std::function<void()> quit, std::function<void(TabContent, bool autoStart)> restart);

Container& Services();  // what is found by its type throughout the program

}  // namespace Application

// Switches between the two large scenes, always through an empty one.
namespace ApplicationScene {

NAMED_ENUM(Name, Main = 0, BattleMain = 1);
inline constexpr const char* RESET = "Reset";

void Next(Name scene);  // in place of a switch that is under way
void ResetScenes();     // forgets the scenes that were entered
bool IsFirstScene();    // exactly one was entered since the title

}  // namespace ApplicationScene

// Calls back when the program is paused, resumed or quits, as long as this object and the active scene live.
class ApplicationLifecycleHandler {
 public:
  explicit ApplicationLifecycleHandler(std::string name = "application_lifecycle_handler");
  ApplicationLifecycleHandler(const ApplicationLifecycleHandler&) = delete;
  ~ApplicationLifecycleHandler() { Destroy(); }

  void SetPauseAction(std::function<void(bool isPaused)> action);
  void SetQuitAction(std::function<void()> action);
  void Destroy();

 private:
  class Behaviour;
  Handle<Behaviour> behaviour_;
};

// How long the program was away, in seconds of real time.
namespace PauseTimeHelper {

void SaveTime();
double PausedTime();
double ViaSecond();
inline bool Via(double seconds) {
  return seconds < ViaSecond();
}

}  // namespace PauseTimeHelper
}  // namespace game
