#include "game/services/assets/kw_resources.h"

#include "engine/run/loop_state.h"
#include "engine/run/time.h"

namespace game::KWResources {
namespace {

class Unloading : public AsyncOperation {
 public:
  bool IsDone() override { return GameTime().FrameCount() > begin_; }

 private:
  int64_t begin_ = GameTime().FrameCount();
};

struct State {
  std::shared_ptr<Unloading> operation;
};

}  // namespace

bool IsUnloading() {
  const auto& operation = LoopState<State>().operation;
  return operation && !operation->IsDone();
}

std::shared_ptr<AsyncOperation> UnloadUnusedAssets() {
  if (!IsUnloading()) LoopState<State>().operation = std::make_shared<Unloading>();
  return LoopState<State>().operation;
}

}  // namespace game::KWResources
