// The 128 steps of the turn pipeline. Skills, presentations, guides and records speak of them by their codes.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/names.h"

namespace game {

// S5F is the step of code "5F"; the table in step.cpp tells what each does, in the same order.
enum class Step : std::uint8_t {
  START,
  END,
  S1A,
  S1B,
  S1C,
  S1D,
  S1E,
  S1F,
  S1G,
  S1H,
  S1I,
  S1J,
  S1K,
  S1L,
  S1M,
  S1N,
  S1O,
  S1P,
  S2A,
  S2B,
  S2C,
  S2D,
  S2E,
  S2F,
  S2G,
  S2H,
  S2I,
  S2J,
  S2K,
  S2L,
  S2M,
  S2N,
  S2O,
  S2P,
  S2Q,
  S2R,
  S2S,
  S2T,
  S2U,
  S2V,
  S2W,
  S2X,
  S2Y,
  S2Z,
  S3A,
  S3D,
  S3F,
  S3H,
  S3I,
  S3J,
  S3K,
  S3L,
  S4A,
  S4B,
  S4C,
  S4L,
  S4D,
  S4E,
  S4F,
  S4G,
  S4H,
  S4J,
  S4K,
  S4M,
  S5A,
  S5B,
  S5C,
  S5I,
  S5H,
  S5D,
  S5E,
  S5F,
  S5G,
  S5J,
  S5K,
  S5L,
  S5M,
  S5N,
  S5O,
  S5P,
  S5Q,
  S5R,
  S6A,
  S6B,
  S6C,
  S6D,
  S6E,
  S6F,
  S6G,
  S6H,
  S6I,
  S6J,
  S6K,
  S6L,
  S6M,
  S6N,
  S6O,
  S6P,
  S7A,
  S7B,
  S7D,
  S7E,
  S7F,
  S7H,
  S7I,
  S7J,
  S7K,
  S8A,
  S8B,
  S8F,
  S9A,
  S9B,
  S9C,
  S9D,
  S9E,
  S9F,
  S9G,
  S9I,
  S9K,
  S9L,
  S9M,
  S9N,
  S9O,
  S10A,
  S10D,
  S10B,
  S10E,
  S10F,
};

inline constexpr int StepCount = 128;

struct StepInfo {
  std::string_view Name;         // the code
  std::string_view Description;  // what the record's readers see
  bool IsConditional;            // entered only when its HasToBeExec holds
  bool ExecEvenIfSimulation;     // also runs when a placement is only tried out
};

const StepInfo& InfoOf(Step step);

inline std::string_view CodeOf(Step step) {
  return InfoOf(step).Name;
}

std::optional<Step> FindStep(std::string_view code);

// Throws for a code that names no step.
Step ToStep(std::string_view code);

// The steps that an action has visited, in order.
class StepPath {
 public:
  void Add(Step step) { steps_.push_back(step); }
  void Clear() { steps_.clear(); }
  bool IsEmpty() const { return steps_.empty(); }
  bool EndsWith(Step step) const { return !steps_.empty() && steps_.back() == step; }
  bool Contains(Step step) const { return std::ranges::find(steps_, step) != steps_.end(); }
  const std::vector<Step>& Steps() const { return steps_; }
  std::string ToString() const;  // their codes, joined by "-"

 private:
  std::vector<Step> steps_;
};

}  // namespace game
