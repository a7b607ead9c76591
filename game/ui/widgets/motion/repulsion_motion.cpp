/*
 * Pushes the displays of one group apart by keeping a moving position for each member.
 * Construction enters a member into its group in the loop's state and Reset gives it a starting
 * place; Update, called once a frame, then moves only that member away from the others. The
 * destructor has to take it out, since the groups hold plain pointers.
 */
#include "game/ui/widgets/motion/repulsion_motion.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <vector>

#include "engine/run/loop_state.h"
#include "game/base/numbers/chance.h"

namespace game {
namespace {

struct RepulsionState {
  std::map<std::string, std::vector<RepulsionMotion*>> groups;
  std::minstd_rand random{static_cast<unsigned>(MathUtils::RandomNumber(1, 1 << 30))};
};

}  // namespace

RepulsionMotion::RepulsionMotion(RepulsionMotionInfo info) : info_(std::move(info)) {
  LoopState<RepulsionState>().groups[info_.GroupId].push_back(this);
  Reset();
}

RepulsionMotion::~RepulsionMotion() {
  if (CurrentLoop()) std::erase(LoopState<RepulsionState>().groups[info_.GroupId], this);
}

void RepulsionMotion::Reset() {
  auto& random = LoopState<RepulsionState>().random;
  std::uniform_int_distribution<int> place(-20, 19);
  force_ = info_.Speed;
  position_.x = static_cast<float>(place(random));
  position_.y = static_cast<float>(place(random));
}

Vector2 RepulsionMotion::Update() {
  for (const RepulsionMotion* other : LoopState<RepulsionState>().groups[info_.GroupId]) {
    if (other == this) continue;
    const float angle = std::atan2(position_.y - other->position_.y, position_.x - other->position_.x);
    position_.x += std::cos(angle) * force_;
    position_.y += std::sin(angle) * force_;
    // The force drops after each push, not each frame, so larger groups settle sooner: with two
    // others the first pushes are 12 and 9.84.
    force_ *= 0.82f;
  }
  return {position_.x + info_.Offset.x, position_.y + info_.Offset.y};
}

void RepulsionMotion::ResetAll() {
  for (const auto& [id, members] : LoopState<RepulsionState>().groups) {
    for (RepulsionMotion* member : members) member->Reset();
  }
}

}  // namespace game
