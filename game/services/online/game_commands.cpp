/*
 * Reads the texts of the wire as an integer or a truth value, with a fallback instead of an error.
 */
#include "game/services/online/game_commands.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace game {

int WireInteger(const JsonNode& node) {
  return TryReadNumber<int>(node.Value()).value_or(0);
}

// "0" is true as well, being neither empty nor FALSE.
bool WireBoolean(const JsonNode& node) {
  return !node.Value().empty() && ToUpper(node.Value()) != "FALSE";
}

}  // namespace game
