// The stamps that a player sends in online battles, and the pages on which he has arranged them.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Both from 0.
struct StampSetIndex {
  int Set = 0, Slot = 0;

  bool operator==(const StampSetIndex&) const = default;
};

struct StampModel {
  std::string Id;
  int CategoryId = -1;
  double GetTime = 0;
  bool IsNew = false;
  std::string HowToGet;
  std::optional<StampSetIndex> SetIndex;  // nothing: on no page

  explicit StampModel(const JsonNode& node);

  bool IsGet() const { return GetTime > 0; }
};

struct StampCategory {
  int Id = -1, TypeId = -1;
  std::string Label;

  explicit StampCategory(const JsonNode& node);
};

struct StampSetModel {
  // Where the player has moved stamps that the server has not heard of yet.
  using PendingIndexes = std::map<const StampModel*, std::optional<StampSetIndex>>;

  std::vector<std::shared_ptr<StampModel>> StampList;  // owned or not
  std::vector<StampCategory> StampCategoryList;
  int SetCount = 0, SlotCount = 0;  // pages, and the slots of each

  explicit StampSetModel(const JsonNode& node);

  int GetStampTotalCount() const { return static_cast<int>(StampList.size()); }
  int GetStampCount() const;  // those owned

  static std::optional<StampSetIndex> EffectiveIndex(const StampModel& stamp, const PendingIndexes& pending);
  void UpdateStampSetIndexes(const PendingIndexes& pending);
};

}  // namespace game
