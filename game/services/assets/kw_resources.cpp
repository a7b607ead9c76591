/*
 * Keeps the latest waiting operation in the loop state and measures it by the frame count; a
 * request replaces it once it is done.
 */
#include "game/services/assets/kw_resources.h"

#include "engine/run/loop_state.h"
#include "engine/run/time.h"

namespace game::KWResources {
namespace {

class Unloading : public AsyncOperation {
 public:
  // Begun in frame 120, it still waits in 120 and is done in 121.
  bool IsDone() override { return GameTime().FrameCount() > begin_; }

 private:
  int64_t begin_ = GameTime().FrameCount();
};

struct ResourcesState {
  std::shared_ptr<Unloading> operation;
};

}  // namespace

bool IsUnloading() {
  const auto& operation = LoopState<ResourcesState>().operation;
  return operation && !operation->IsDone();
}

std::shared_ptr<AsyncOperation> UnloadUnusedAssets() {
  if (!IsUnloading()) LoopState<ResourcesState>().operation = std::make_shared<Unloading>();
  return LoopState<ResourcesState>().operation;
}

}  // namespace game::KWResources
