// How often each cumulative-damage skill has dealt its damage, which grows each time. Lives for the battle; a copy of
// the battle gets a copy.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/describe.h"
#include "game/base/names.h"

namespace game {

class CumulativeDamageRegistory {
 public:
  void AppendCumulativeDamage(std::string_view uqId);
  int GetCumulativeDamage(std::string_view uqId) const;
  void ResetCumulativeDamage(std::string_view uqId);

  void Describe(Members& m);

 private:
  using Count = std::pair<std::string, int>;

  std::vector<Count> cumulativeDamage_;
};

}  // namespace game
