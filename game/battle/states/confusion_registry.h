// The hand cards that are confused: chance decides on which cell they are placed.
//
// A confusion lasts until the end of the turn; copies and snapshots keep it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class ConfusionRegistry {
 public:
  void Register(std::string_view cardUqId);
  bool IsConfusing(std::string_view cardUqId) const;
  bool HasAnyConfusion() const { return !confusionCards_->empty(); }
  const std::vector<std::string>& GetAllConfusedCards() const { return *confusionCards_; }
  void Reset() { confusionCards_.Clear(); }

  // All players get the same cell. There must be one.
  static Location DecideLoction(const RandomSeed& seed, const std::vector<Location>& puttableCells);

  void Describe(Members& m);

 private:
  CopyOnWrite<std::vector<std::string>> confusionCards_;
};

}  // namespace game
