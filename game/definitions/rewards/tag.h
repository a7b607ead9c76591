// Player tags: labels that players collect and show beside their names.
#pragma once

#include <string>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

struct TagModel {
  std::string Id;
  std::string Name;
  std::string Icon;
  std::string BaseColor;  // of the plate below the text
  int Level = 0;
  int MaxLevel = 0;
  int BaseLevel = 0;  // the grade of the plate

  explicit TagModel(const JsonNode& node);

  // Names of the pictures of the two plates.
  std::string LabelBaseName() const;
  std::string IconBaseName() const;
};

}  // namespace game
