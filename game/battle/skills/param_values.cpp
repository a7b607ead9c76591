/*
 * Reads the numbers in skills' parameters: ResolveParam scales or rounds by the key it finds in an
 * object, ResolveParamToInt takes bare text that may also ask for the deck's capacity.
 */
#include "game/battle/skills/param_values.h"

#include <stdexcept>
#include <string>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/setup/battle_constant.h"

namespace game::BattleUtils {

float ResolveParamAbsolute(float value) {
  return static_cast<float>(KWMath::RoundToInt(value));
}

float ResolveParam(const JsonNode& param) {
  if (param == nullptr) throw std::invalid_argument("can't resolve param since param is null.");
  static constexpr struct {
    std::string_view key;
    float (*resolve)(float);
  } kKinds[] = {
      {"mlt", ResolveParamMultiple},  {"prct", ResolveParamPercent},  {"per", ResolveParamPercent},
      {"absl", ResolveParamAbsolute}, {"flip", ResolveParamAbsolute}, {"piece", ResolveParamAbsolute},
  };
  // The order of the table decides: with "prct" 50 and "absl" 3 the answer is 0.5.
  for (auto& [key, resolve] : kKinds) {
    if (const JsonNode& value = param[key]; value != nullptr) {
      // A key whose text is no number gives 0 and still ends the search; only an object without
      // any of the keys raises.
      return resolve(TryReadNumber<float>(value.Value()).value_or(0.0f));
    }
  }
  throw std::invalid_argument("invalid skill parameter : " + param.Write());
}

int ResolveParamToInt(std::string_view text, bool isPlayersDeck, const IBattleConstant& constant) {
  if (text == "deck_capacity") return constant.DECK_CAPACITY(isPlayersDeck);
  return KWMath::RoundToInt(TryReadNumber<float>(text).value_or(0.0f));
}

}  // namespace game::BattleUtils
