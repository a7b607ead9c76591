// Work of the asset layer that takes several frames: loads, downloads, materials, sounds, views.
//
//   auto load = LinkageSWF::LoadSwfs({LinkageSWF::DECK, LinkageSWF::COMMON_ICON});
//   co_yield load;
//   if (load->HasError()) ...
//
// An operation runs from its construction on: it is stepped once per frame, in the order of construction, until it is
// done or has an error. One made during a pass is stepped in that pass.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/run/component.h"
#include "engine/run/scene.h"
#include "engine/run/signal.h"
#include "game/base/names.h"
#include "game/services/assets/cache_error.h"

namespace game {

class AssetAsyncOperation : public Enumerator {
 public:
  AssetAsyncOperation();
  ~AssetAsyncOperation() override;

  bool keepWaiting() const { return keepWaiting_; }
  const std::string& error() const { return error_; }  // empty: none, or not yet
  bool HasError() const { return !error_.empty(); }
  CacheErrorType errorType() const { return errorType_; }  // of an error that comes from the cache
  // Ends it with the next step. A later error replaces an earlier one; an empty text takes it back.
  void SetError(std::string text, CacheErrorType type = CacheErrorType::NONE);

  virtual std::string name() const { return {}; }  // for progress displays; empty: not shown there
  virtual float progress() const { return -1; }    // 0 to 1; -1: not known

  bool MoveNext() final { return keepWaiting_; }

 protected:
  virtual bool IsDone() = 0;     // asked after each step that left no error
  virtual void OnUpdate() {}     // one step
  virtual void OnUpdateEnd() {}  // once, at the end, with or without an error

 private:
  friend class AssetOperationManager;
  bool Update();
  bool keepWaiting_ = true;
  std::string error_;
  CacheErrorType errorType_ = CacheErrorType::NONE;
};

// The component that steps the operations. It lives on the object of the asset managers.
class AssetOperationManager : public Component {
 public:
  static bool inProgress();
  static bool inVisibleProgress();  // one of them has a name

  // Told about every finished operation that is a T, before anyone who waits for it goes on.
  template <std::derived_from<AssetAsyncOperation> T>
  [[nodiscard]] static Subscription AddFinishedEventListener(std::function<void(T&)> listener) {
    return AddListener([listener = std::move(listener)](AssetAsyncOperation& operation) {
      if (auto* finished = dynamic_cast<T*>(&operation)) listener(*finished);
    });
  }

  static std::shared_ptr<AssetAsyncOperation> LoadSceneAsync(std::string_view sceneName, LoadMode mode);
  static std::shared_ptr<AssetAsyncOperation> UnloadSceneAsync(std::string_view sceneName);  // null: not loaded

  // For a row of routines: the operation, which runs from its construction on, is made only when its turn has come.
  static Steps CreateOperationAndWait(std::function<Steps()> createOperation);

  static void Step();  // one pass; the component does it in every frame

 private:
  friend class AssetAsyncOperation;
  template <std::derived_from<AssetAsyncOperation> T, class... Arguments>
  friend std::shared_ptr<T> StartOperation(Arguments&&... arguments);
  static void AddOperation(AssetAsyncOperation& operation);
  static void Keep(const std::shared_ptr<AssetAsyncOperation>& operation);  // until it has ended
  static void Remove(const AssetAsyncOperation& operation);
  static Subscription AddListener(std::function<void(AssetAsyncOperation&)> listener);

  void OnUpdate() override { Step(); }
};

// How operations are made: one that nobody holds any more still runs to its end.
template <std::derived_from<AssetAsyncOperation> T, class... Arguments>
std::shared_ptr<T> StartOperation(Arguments&&... arguments) {
  auto operation = std::make_shared<T>(std::forward<Arguments>(arguments)...);
  AssetOperationManager::Keep(operation);
  return operation;
}

// Several operations, so many at a time. The first error ends it and all its parts.
class ParallelOperation : public AssetAsyncOperation {
 public:
  explicit ParallelOperation(int maxCount) : maxCount_(maxCount) {}
  float progress() const override;

 protected:
  bool IsDone() override { return inProgress_.empty(); }
  void OnUpdate() override;
  void OnUpdateEnd() override;

  // The next part, or null when all have been started. `rate` is its share of the total, 1 unless it is changed.
  virtual std::shared_ptr<AssetAsyncOperation> GetNext(int& rate) = 0;
  // Before its error is looked at; clearing that lets the others go on.
  virtual void OnOperationFinished(AssetAsyncOperation&) {}

  int progressTotal_ = 1;
  int completed_ = 0;

 private:
  struct Part {
    std::shared_ptr<AssetAsyncOperation> operation;
    int rate;
  };
  void FillProgressOperations(int count);
  int maxCount_;
  std::vector<Part> inProgress_;
};

// --- Waits that need no manager: a routine polls them itself

class WaitForFrames : public Enumerator {
 public:
  explicit WaitForFrames(float frameCount) : frameCount_(frameCount) {}
  bool MoveNext() override { return frameCount_-- > 0; }

 private:
  float frameCount_;
};

// Moves `value` along a curve in game time.
class AnimateOperation : public Enumerator {
 public:
  struct Settings {
    std::function<float(float)> curve;  // from the share of the time to the share of the way
    float duration = 0;                 // seconds
    int loopCount = 1;                  // 0: endless
  };
  AnimateOperation(float from, float to, Settings settings) : from_(from), to_(to), settings_(std::move(settings)) {}

  float value = 0;
  void Stop() { settings_.loopCount = count_ = 1; }
  bool MoveNext() override;

 private:
  float from_, to_;
  Settings settings_;
  float accum_ = 0;
  int count_ = 0;
};

// Calls an action again and again, in game time.
class TimerOperation : public Enumerator {
 public:
  struct Settings {
    float duration = 0, interval = 0;  // seconds
  };
  TimerOperation(Settings settings, std::function<void()> action) : settings_(settings), action_(std::move(action)) {}
  bool MoveNext() override;

 private:
  Settings settings_;
  std::function<void()> action_;
  float accum_ = 0, totalAccum_ = 0;
};

}  // namespace game
