// HP above the total, which damage uses up first: the handicap that the side with the first move gives to the other.
// Lives with its deck and is copied with it.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"

namespace game {

class ExtraHP {
 public:
  ExtraHP() = default;
  // `blackHandicap`: HP ("3000") or a share of the side's total ("10%"); anything else gives none.
  ExtraHP(int total, std::string_view blackHandicap);

  int Current = 0;

  int Reset() { return Current = initialValue_; }

  // Tells the server with which handicap the battle was played; nothing when there was none.
  void InjectRegisterParamaters(JsonNode& json) const;

  // Gives the side that moves second what its opponent's handicap grants.
  static void ApplyToDeck(GameMaster& gameMaster, std::string_view blackHandicap);
  static std::string TrimPercentSymbol(std::string_view extraHP);

  void Describe(Members& m);

 private:
  int initialValue_ = 0;
  float blackHandicap_ = 0;  // HP above 1, a share up to 1
};

}  // namespace game
