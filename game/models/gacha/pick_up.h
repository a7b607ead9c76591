// What a player can choose as the favourite of a gacha: a character, or a group of them.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/meta_card.h"

namespace game {

// As the server sends it; null when the master does not know it.
MetaCard ReadKnownCard(const JsonNode& node);

struct PSCharaModel {
  int PSSort = 0;  // also what the server knows it by
  MetaCard PSChara;
};

// One of the entries is selected. A plate shows at most four of them: the first ones, and always the selected one.
template <class Entry, class Id>
class PickUpList {
 public:
  static constexpr int TOP_MAX_COUNT = 4;

  int Count() const { return static_cast<int>(entries_.size()); }
  const Entry& operator[](int index) const { return entries_.at(index); }
  const Id& SelectedId() const { return selected_; }
  void Select(Id id) { selected_ = std::move(id); }
  bool IsSelected(const Entry& entry) const { return IdOf(entry) == selected_; }
  const Entry* Selected() const;  // null when there is none
  std::vector<const Entry*> Top() const;

 protected:
  static Id IdOf(const Entry& entry);

  std::vector<Entry> entries_;
  Id selected_{};
};

struct PSCharaListModel : PickUpList<PSCharaModel, int> {
  PSCharaListModel(const JsonNode& node, std::string_view key);  // unknown cards are left out

  bool IsSelectable() const { return SelectedId() > 0; }  // else it can only be read
};

struct PSGroupModel {
  std::string PSGroupingId, PSGroupingName;
  std::shared_ptr<PSCharaListModel> PSGroupCharaList;  // never empty

  const MetaCard& PSChara() const { return (*PSGroupCharaList)[0].PSChara; }
};

struct PSGroupListModel : PickUpList<PSGroupModel, std::string> {
  explicit PSGroupListModel(const JsonNode& node);  // empty groups are left out
};

}  // namespace game
