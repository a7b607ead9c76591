#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/text.h"

namespace standin {

// What stands between the blanks of a line.
inline std::vector<std::string> WordsOf(std::string_view line) {
  std::vector<std::string> words = engine::Split(engine::Trim(line), " ");
  std::erase(words, "");
  return words;
}

}  // namespace standin
