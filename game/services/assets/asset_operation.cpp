/*
 * Steps asynchronous operations from one list that belongs to the current loop. The base
 * constructor enters an operation there, Keep adds shared ownership, and each pass of Step calls
 * Update until the operation is done or has an error. Its entry is then erased and the listeners
 * are told. ParallelOperation builds on this by starting further operations and polling them,
 * while AnimateOperation and TimerOperation stay outside the list and advance only when their
 * MoveNext is called.
 */
#include "game/services/assets/asset_operation.h"

#include <algorithm>

#include "engine/base/crash_report.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/waiting/routine2.h"

namespace game {
namespace {

struct Running {
  AssetAsyncOperation* operation;  // null: it was destroyed
  // Null until Keep sets it; without it the operation lives only as long as its holders.
  std::shared_ptr<AssetAsyncOperation> owner;
};
using Listener = std::function<void(AssetAsyncOperation&)>;

struct OperationsState {
  std::vector<Running> running;
  // Weak, so that dropping the subscription is enough to end a listener.
  std::vector<std::weak_ptr<Listener>> listeners;
};

OperationsState& SharedOperations() {
  return LoopState<OperationsState>();
}

class NamedAsyncOperation : public AssetAsyncOperation {
 public:
  NamedAsyncOperation(std::string name, std::shared_ptr<AsyncOperation> work)
      : name_(std::move(name)), work_(std::move(work)) {}
  std::string name() const override { return name_; }
  float progress() const override { return work_ ? work_->Progress() : -1; }

 private:
  // Missing work counts as done, so such an operation ends with its first step.
  bool IsDone() override { return !work_ || work_->IsDone(); }
  std::string name_;
  std::shared_ptr<AsyncOperation> work_;
};

}  // namespace

AssetAsyncOperation::AssetAsyncOperation() {
  // The derived part is not built yet, so only the address may be stored here and no virtual
  // method called.
  AssetOperationManager::AddOperation(*this);
}

AssetAsyncOperation::~AssetAsyncOperation() {
  // Once ended, the operation has no entry left to clear; without a current loop there is no list
  // to reach.
  if (keepWaiting_ && CurrentLoop()) AssetOperationManager::Remove(*this);
}

void AssetAsyncOperation::SetError(std::string text, CacheErrorType type) {
  error_ = std::move(text);
  errorType_ = error_.empty() ? CacheErrorType::NONE : type;
}

bool AssetAsyncOperation::Update() {
  // One that fails must not hold up those behind it, nor be stepped again.
  const auto attempt = [this](auto step) {
    try {
      step();
    } catch (const std::exception& problem) {
      ReportException(std::current_exception());
      // An error already set is more specific than the exception and is kept.
      if (!HasError()) SetError(problem.what());
    }
  };
  bool isRunning = false;
  attempt([&] {
    OnUpdate();
    isRunning = !HasError() && !IsDone();
  });
  if (isRunning) return true;
  attempt([&] { OnUpdateEnd(); });
  // Cleared only after OnUpdateEnd, so whoever polls keepWaiting() never sees a half-finished end.
  keepWaiting_ = false;
  return false;
}

bool AssetOperationManager::inProgress() {
  return std::any_of(SharedOperations().running.begin(), SharedOperations().running.end(),
                     [](const Running& r) { return r.operation; });
}

bool AssetOperationManager::inVisibleProgress() {
  return std::any_of(SharedOperations().running.begin(), SharedOperations().running.end(),
                     [](const Running& r) { return r.operation && !r.operation->name().empty(); });
}

std::shared_ptr<AssetAsyncOperation> AssetOperationManager::LoadSceneAsync(std::string_view sceneName, LoadMode mode) {
  return StartOperation<NamedAsyncOperation>("シーン「" + std::string(sceneName) + "」をロード中",
                                             GameScenes().Load(sceneName, mode));
}

std::shared_ptr<AssetAsyncOperation> AssetOperationManager::UnloadSceneAsync(std::string_view sceneName) {
  if (!GameScenes().Find(sceneName)) return nullptr;
  return StartOperation<NamedAsyncOperation>("シーン「" + std::string(sceneName) + "」をアンロード中",
                                             GameScenes().Unload(sceneName));
}

Steps AssetOperationManager::CreateOperationAndWait(std::function<Steps()> createOperation) {
  return Routine2::Lazy(std::move(createOperation));
}

void AssetOperationManager::Step() {
  auto& running = SharedOperations().running;
  for (size_t i = 0; i < running.size();) {
    // A copy, because Update may append operations and move the vector's storage; it also keeps an
    // owned operation alive for the listeners after the erase.
    const Running current = running[i];
    if (current.operation && current.operation->Update()) {
      ++i;
      continue;
    }
    // The index stays put. With A and B running, if A makes C and ends, the list becomes B, C and
    // both are still stepped in this pass.
    running.erase(running.begin() + static_cast<std::ptrdiff_t>(i));
    if (!current.operation) continue;
    // Copied since a listener may add others; those hear only of later operations.
    const auto listeners = SharedOperations().listeners;
    for (const auto& weak : listeners) {
      const auto listener = weak.lock();
      if (!listener) continue;
      try {
        (*listener)(*current.operation);
      } catch (...) {
        ReportException(std::current_exception());
      }
    }
  }
  std::erase_if(SharedOperations().listeners, [](const auto& listener) { return listener.expired(); });
}

void AssetOperationManager::AddOperation(AssetAsyncOperation& operation) {
  SharedOperations().running.push_back({&operation, nullptr});
}

void AssetOperationManager::Keep(const std::shared_ptr<AssetAsyncOperation>& operation) {
  auto& running = SharedOperations().running;
  // Searched from the back, where a new operation sits, though its constructor may have added
  // others behind it.
  const auto place =
      std::find_if(running.rbegin(), running.rend(), [&](const Running& r) { return r.operation == operation.get(); });
  if (place != running.rend()) place->owner = operation;
}

void AssetOperationManager::Remove(const AssetAsyncOperation& operation) {
  for (Running& running : SharedOperations().running) {
    // Blanked, not erased, since this can happen in the middle of a pass and would shift the
    // entries Step is counting through.
    if (running.operation == &operation) running.operation = nullptr;
  }
}

Subscription AssetOperationManager::AddListener(Listener listener) {
  auto kept = std::make_shared<Listener>(std::move(listener));
  SharedOperations().listeners.push_back(kept);
  return kept;
}

float ParallelOperation::progress() const {
  float sum = static_cast<float>(completed_);
  for (const Part& part : inProgress_) {
    const float done = part.operation->progress();
    // Unknown progress (-1) adds nothing. With a total of 4, 1 completed and a part of rate 2 half
    // done, the result is (1 + 1) / 4 = 0.5.
    if (done >= 0) sum += done * static_cast<float>(part.rate);
  }
  return progressTotal_ > 0 ? sum / static_cast<float>(progressTotal_) : 1;
}

void ParallelOperation::OnUpdate() {
  // The first step only starts parts; if there are none, the list stays empty and IsDone ends the
  // operation.
  if (inProgress_.empty()) return FillProgressOperations(maxCount_);
  for (size_t i = 0; i < inProgress_.size();) {
    // Copied because the erase and the refill below change the vector.
    const Part part = inProgress_[i];
    if (part.operation->keepWaiting()) {
      ++i;
      continue;
    }
    OnOperationFinished(*part.operation);
    if (part.operation->HasError()) {
      return SetError("One of in progress operations has error: " + part.operation->error(),
                      part.operation->errorType());
    }
    completed_ += part.rate;
    inProgress_.erase(inProgress_.begin() + static_cast<std::ptrdiff_t>(i));
    // One replacement for each finished part keeps the number running at maxCount_ or below. It
    // lands at the end of the list and is looked at in this same loop.
    FillProgressOperations(1);
  }
}

void ParallelOperation::OnUpdateEnd() {
  // After success the list is empty. After an error the failed part is still in it and its text is
  // overwritten too, which is why OnUpdate copies that text first.
  for (const Part& part : inProgress_) part.operation->SetError("Other Operation has an Error.");
  inProgress_.clear();
}

void ParallelOperation::FillProgressOperations(int count) {
  for (; count > 0; --count) {
    int rate = 1;
    auto next = GetNext(rate);
    if (!next) return;
    inProgress_.push_back({std::move(next), rate});
  }
}

bool AnimateOperation::MoveNext() {
  const float share = settings_.duration > 0 ? accum_ / settings_.duration : 0;
  // Set before time advances, so the first step yields the start value. With a duration of 1 and
  // frames of 0.4 the shares are 0, 0.4, 0.8 and 1.2, and the fourth step completes the round; a
  // curve must therefore accept shares above 1.
  value = from_ + (to_ - from_) * (settings_.curve ? settings_.curve(share) : share);
  if (accum_ > settings_.duration) {
    accum_ = 0;
    ++count_;
  } else {
    accum_ += GameTime().DeltaTime();
  }
  // Stop() makes both counts 1, so the next step still sets the value once and then ends.
  return settings_.loopCount == 0 || count_ < settings_.loopCount;
}

bool TimerOperation::MoveNext() {
  // The step that calls the action adds no time to accum_, only to totalAccum_. With an interval
  // of 0.5, a duration of 1 and frames of 0.25, the action runs on the third step and the fifth
  // returns false.
  if (accum_ >= settings_.interval) {
    accum_ = 0;
    action_();
  } else {
    accum_ += GameTime().DeltaTime();
  }
  totalAccum_ += GameTime().DeltaTime();
  return settings_.duration >= totalAccum_;
}

}  // namespace game
