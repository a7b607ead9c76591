// For texts from outside of which nothing needs to be known but whether they are JSON.
#pragma once

#include "engine/base/json.h"

namespace engine {

inline JsonNode ParseOrMissing(std::string_view text) {
  try {
    return JsonNode::Parse(text);
  } catch (const JsonError&) {
    return {};
  }
}

}  // namespace engine
