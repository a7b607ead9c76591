/*
 * Reads a tag from JSON and builds the names of its plate pictures from the colour and grade in
 * tag_base.
 */
#include "game/definitions/rewards/tag.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"

namespace game {

TagModel::TagModel(const JsonNode& node)
    : Id(AppModel::ParseJSONValue(node, "tag_id", "")),
      Name(AppModel::ParseJSONValue(node, "tag_name", "")),
      Icon(AppModel::ParseJSONValue(node, "tag_icon", "")),
      Level(AppModel::ParseJSONValue(node, "tag_level", 0)),
      MaxLevel(AppModel::ParseJSONValue(node, "max_level", 0)) {
  const std::vector<std::string> base = Split(node["tag_base"].Value(), "_");
  BaseColor = base[0];
  // Only two parts with a number as the second give the grade: "blue_3" is blue, 3. Otherwise the
  // tag's level serves, raised to at least 1, so "blue" at level 0 gets grade 1.
  const std::optional<int> level = base.size() == 2 ? TryReadNumber<int>(base[1]) : std::nullopt;
  BaseLevel = level.value_or(std::max(Level, 1));
}

std::string TagModel::LabelBaseName() const {
  return "base_" + BaseColor + "_" + NumberText(BaseLevel);
}
std::string TagModel::IconBaseName() const {
  return "iconbase_" + BaseColor + "_" + NumberText(BaseLevel);
}

}  // namespace game
