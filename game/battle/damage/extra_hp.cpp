/*
 * Reads a handicap text into extra HP for one side and writes it back out for the server. The
 * constructor sets the starting amount and the handicap together; Reset later returns to that
 * amount, while InjectRegisterParamaters looks at the handicap alone.
 */
#include "game/battle/damage/extra_hp.h"

#include <cmath>
#include <optional>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"

namespace game {

ExtraHP::ExtraHP(int total, std::string_view blackHandicap) {
  if (const std::optional<int> hp = TryReadNumber<int>(blackHandicap)) {
    initialValue_ = KWMath::Clamp(*hp, 0, total);
    blackHandicap_ = static_cast<float>(initialValue_);
  } else if (const std::size_t end = blackHandicap.find('%'); end != std::string_view::npos) {
    // With a total of 20000, "10%" gives a share of 0.1 and 2000 HP. Shares outside 0 to 100 are
    // clamped.
    const int percent = KWMath::Clamp(TryReadNumber<int>(blackHandicap.substr(0, end)).value_or(0), 0, 100);
    blackHandicap_ = static_cast<float>(std::nearbyint(static_cast<float>(percent) * 0.01f * 100.0) / 100);
    initialValue_ = KWMath::RoundToInt(static_cast<float>(total) * blackHandicap_);
  }
  Current = initialValue_;
}

std::string ExtraHP::TrimPercentSymbol(std::string_view extraHP) {
  return Replace(extraHP, "%", "");
}

void ExtraHP::ApplyToDeck(GameMaster& gameMaster, std::string_view blackHandicap) {
  gameMaster.GetDeckByRegion(Region::WHITE).InitializeExtraHP(blackHandicap);
}

void ExtraHP::InjectRegisterParamaters(JsonNode& json) const {
  // A share of 100% is stored as exactly 1, so it goes out as a rate.
  if (blackHandicap_ > 1)
    json.Set("extra_hp", static_cast<int>(blackHandicap_));
  else if (blackHandicap_ > 0)
    json.Set("extra_hp_rate", blackHandicap_);
}

void ExtraHP::Describe(Members& m) {
  m("Current", Current)("_initialValue", initialValue_)("_blackHandicap", blackHandicap_);
}

}  // namespace game
