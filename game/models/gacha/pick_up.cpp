/*
 * Reads the characters and groups that can be picked as a favourite, and finds the selected entry
 * and the few that a plate shows. Selection is kept as an id and not as a pointer, so it may name
 * an entry that is not in the list. The lists share one template, which learns an entry's id from
 * IdOf.
 */
#include "game/models/gacha/pick_up.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"

namespace game {

MetaCard ReadKnownCard(const JsonNode& node) {
  try {
    return MetaCardModel::FromMaster(node);
  } catch (const std::invalid_argument&) {
    return nullptr;
  }
}

// IdOf has no general definition, and its special forms must stand before the instantiations
// below, which use them.
template <>
int PickUpList<PSCharaModel, int>::IdOf(const PSCharaModel& entry) {
  return entry.PSSort;
}
template <>
std::string PickUpList<PSGroupModel, std::string>::IdOf(const PSGroupModel& entry) {
  return entry.PSGroupingId;
}

template <class Entry, class Id>
const Entry* PickUpList<Entry, Id>::Selected() const {
  // The pointer leads into entries_ and holds only as long as that vector is not changed.
  const auto found = std::ranges::find_if(entries_, [this](const Entry& entry) { return IsSelected(entry); });
  return found == entries_.end() ? nullptr : &*found;
}

template <class Entry, class Id>
std::vector<const Entry*> PickUpList<Entry, Id>::Top() const {
  std::vector<const Entry*> top;
  for (const Entry& entry : entries_) {
    if (top.size() < TOP_MAX_COUNT) top.push_back(&entry);
  }
  const Entry* selected = Selected();
  // With six entries and the last selected, the result is the first, second, third and sixth.
  // There is a last place to replace, since a selected entry means that the list is not empty.
  if (selected && std::ranges::find(top, selected) == top.end()) top.back() = selected;
  return top;
}

// The template's bodies are in this file, so a list of another entry type needs a line of its own
// here.
template class PickUpList<PSCharaModel, int>;
template class PickUpList<PSGroupModel, std::string>;

PSCharaListModel::PSCharaListModel(const JsonNode& node, std::string_view key) {
  for (const JsonNode& item : node[key].Items()) {
    if (const MetaCard card = ReadKnownCard(item))
      entries_.push_back({AppModel::ParseJSONValue(item, "ps_sort", 0), card});
  }
  // If no selection is sent the id is 0, for which IsSelectable is false.
  Select(AppModel::ParseJSONValue(node, "ps_chara_selected", 0));
}

PSGroupListModel::PSGroupListModel(const JsonNode& node) {
  for (const JsonNode& item : node["ps_group_list"].Items()) {
    const auto characters = std::make_shared<PSCharaListModel>(item, "ps_group_chara_list");
    // PSGroupModel::PSChara takes the first character without asking, so a group with none must
    // not get in.
    if (characters->Count() > 0)
      entries_.push_back(
          {std::string(item["ps_grouping_id"].Value()), std::string(item["ps_grouping_name"].Value()), characters});
  }
  Select(std::string(node["ps_group_selected"].Value()));
}

}  // namespace game
