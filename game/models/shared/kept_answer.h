// For answers that are kept for some minutes.
#pragma once

#include "engine/base/json.h"
#include "engine/base/number_text.h"

namespace game {

// A list or a record. Words in its place would read as an empty one, and the screen would stay empty for as long as the
// answer is kept: so they raise.
inline const JsonNode& SoundPart(const JsonNode& part) {
  if (!part.Value().empty()) throw FormatError("Neither a list nor a record: " + std::string(part.Value()));
  return part;
}

}  // namespace game
