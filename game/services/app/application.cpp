/*
 * Steers the program's end, restart, scene changes and pause times, with everything kept in loop
 * state. Quit and Restart call the functions that SetLife has stored. ApplicationScene::Next
 * cancels a switch under way and starts SwitchTo, which raises the count that IsFirstScene reads
 * and ResetScenes clears. ApplicationLifecycleHandler hangs a component on a scene object and
 * passes the engine's pause and quit calls on to its actions.
 */
#include "game/services/app/application.h"

#include <stdexcept>
#include <utility>

#include "engine/run/component.h"
#include "engine/run/container.h"
#include "engine/run/frame_loop.h"
#include "engine/run/loop_state.h"
#include "engine/run/scene.h"
#include "engine/run/task.h"
#include "engine/run/time.h"
#include "game/base/view/layout_utils.h"

namespace game {
namespace {

struct Life {
  std::function<void()> quit;
  std::function<void(TabContent, bool)> restart;
  Container services;
  double pausedTime = 0;
};

struct SceneSwitch {
  CancellationSource running;
  int scenesEntered = 0;
};

// The token guards only the two waits. Once the empty scene is loaded, counting and loading follow
// without a break, so a switch cancelled earlier counts nothing.
Task<> SwitchTo(ApplicationScene::Name scene, CancellationToken token) {
  if (LayoutUtils::IsScreenHeightChanged()) {
    co_await WithToken(LayoutUtils::Initialize(), token);
  }
  co_await WithToken(GameScenes().Load(ApplicationScene::RESET), token);
  // Counted before the load is asked for, so that what the new scene runs at its start already
  // finds itself included.
  ++LoopState<SceneSwitch>().scenesEntered;
  GameScenes().Load(EnumName(scene));
}

}  // namespace

void Application::Quit() {
  // A copy, so that the function outlives its own call even if SetLife replaces the stored one
  // meanwhile.
  const auto quit = LoopState<Life>().quit;
  quit ? quit() : GameLoop().Quit();
}

void Application::Restart(TabContent tab, bool autoStart) {
  const auto restart = LoopState<Life>().restart;
  if (!restart) throw std::logic_error("There is no application object to restart.");
  restart(tab, autoStart);
}

void Application::SetLife(std::function<void()> quit, std::function<void(TabContent, bool)> restart) {
  Life& life = LoopState<Life>();
  life.quit = std::move(quit);
  life.restart = std::move(restart);
}

Container& Application::Services() {
  return LoopState<Life>().services;
}

void ApplicationScene::Next(Name scene) {
  CancellationSource& running = LoopState<SceneSwitch>().running;
  // The fresh source is in place before the old one is cancelled. The reference then means the
  // fresh one, and the token below belongs to the new switch.
  std::exchange(running, CancellationSource()).Cancel();
  Forget(SwitchTo(scene, running.Token()));
}

void ApplicationScene::ResetScenes() {
  LoopState<SceneSwitch>().scenesEntered = 0;
}

bool ApplicationScene::IsFirstScene() {
  return LoopState<SceneSwitch>().scenesEntered == 1;
}

class ApplicationLifecycleHandler::Behaviour : public Component {
 public:
  std::function<void(bool)> pauseAction;
  std::function<void()> quitAction;

 private:
  void OnPause(bool isPaused) override {
    // The copy keeps the action alive while it runs, even if it sets another action or calls
    // Destroy.
    if (const auto action = pauseAction) action(isPaused);
  }
  void OnQuit() override {
    if (const auto action = quitAction) action();
  }
};

ApplicationLifecycleHandler::ApplicationLifecycleHandler(std::string name)
    : behaviour_(&SceneObject::Create(std::move(name)).AddComponent<Behaviour>()) {}

void ApplicationLifecycleHandler::SetPauseAction(std::function<void(bool)> action) {
  if (behaviour_) behaviour_->pauseAction = std::move(action);
}

void ApplicationLifecycleHandler::SetQuitAction(std::function<void()> action) {
  if (behaviour_) behaviour_->quitAction = std::move(action);
}

// Clearing the handle at the end makes a second call harmless, such as the destructor's after an
// explicit Destroy.
void ApplicationLifecycleHandler::Destroy() {
  SetPauseAction(nullptr);
  SetQuitAction(nullptr);
  if (behaviour_) behaviour_->Object().Destroy();
  behaviour_ = nullptr;
}

void PauseTimeHelper::SaveTime() {
  LoopState<Life>().pausedTime = GameTime().RealtimeSinceStartup();
}

double PauseTimeHelper::PausedTime() {
  return LoopState<Life>().pausedTime;
}

// Saved at 100 and asked at 130 this gives 30, so Via(20) is true and Via(30) is not. Before the
// first SaveTime it counts from 0, the start of the clock.
double PauseTimeHelper::ViaSecond() {
  return GameTime().RealtimeSinceStartup() - PausedTime();
}

}  // namespace game
