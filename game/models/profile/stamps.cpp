/*
 * Reads the stamps, their categories and the pages that hold them, and works out where a stamp
 * stands once unsent moves are counted. The stamps must be read before the pages, because a page
 * lists ids that are looked up in StampList. A stamp's place is kept in the stamp itself, not in a
 * list of pages.
 */
#include "game/models/profile/stamps.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"

namespace game {

StampModel::StampModel(const JsonNode& node)
    : Id(node["stamp_id"].Value()),
      CategoryId(AppModel::ParseJSONValue(node, "category_id", -1)),
      GetTime(AppModel::ParseJSONValue(node, "get_time", 0.0)),
      IsNew(AppModel::ParseJSONValue(node, "is_new", false)),
      HowToGet(node["how_to_get"].Value()) {}

StampCategory::StampCategory(const JsonNode& node)
    : Id(AppModel::ParseJSONValue(node, "category_id", -1)),
      TypeId(AppModel::ParseJSONValue(node, "type_id", -1)),
      Label(node["label"].Value()) {}

StampSetModel::StampSetModel(const JsonNode& node) {
  for (const JsonNode& stamp : node["stamp"].Items()) StampList.push_back(std::make_shared<StampModel>(stamp));
  for (const JsonNode& category : node["stamp_category"].Items()) StampCategoryList.emplace_back(category);
  for (const JsonNode& set : node["stamp_set"].Items()) {
    int slot = 0;
    for (const JsonNode& id : set["stamp_id"].Items()) {
      const auto stamp = std::ranges::find(StampList, id.Value(), &StampModel::Id);
      if (!id.Value().empty() && stamp != StampList.end()) (*stamp)->SetIndex = StampSetIndex{SetCount, slot};
      // Empty and unknown ids still take up a slot: "a", "", "b" puts b in slot 2.
      ++slot;
    }
    // The longest page decides the number of slots.
    SlotCount = std::max(SlotCount, slot);
    ++SetCount;
  }
}

int StampSetModel::GetStampCount() const {
  return static_cast<int>(std::ranges::count_if(StampList, &StampModel::IsGet));
}

// A pending entry that holds nothing means that the stamp was taken off its page, unlike a missing
// entry, which leaves SetIndex valid. The lookup goes by address, so a copy of a stamp is not
// found.
std::optional<StampSetIndex> StampSetModel::EffectiveIndex(const StampModel& stamp, const PendingIndexes& pending) {
  const auto moved = pending.find(&stamp);
  return moved == pending.end() ? stamp.SetIndex : moved->second;
}

void StampSetModel::UpdateStampSetIndexes(const PendingIndexes& pending) {
  for (const auto& stamp : StampList) stamp->SetIndex = EffectiveIndex(*stamp, pending);
}

}  // namespace game
