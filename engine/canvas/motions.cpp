/*
 * Applies an animator's named values to nodes, and points the motions of a copy at the copied
 * nodes.
 */
#include "engine/canvas/motions.h"

#include <ranges>

namespace engine {

void Motions::OnCreate() {
  // Backwards, so that a property's first motion is shown last and wins.
  for (const Motion& motion : motions_ | std::views::reverse)
    if (motion.node) motion.move.Show(*motion.node, 0);
}

void Motions::OnAnimatorValue(std::string_view name, float share) {
  for (const Motion& motion : motions_)
    if (motion.node && motion.value == name) motion.move.Show(*motion.node, share);
}

void Motions::CopyFrom(const Motions& original, const Copies& copies) {
  motions_ = original.motions_;
  for (Motion& motion : motions_) motion.node = copies(motion.node);
}

}  // namespace engine
