// Cards get new uqids when a battle's decks are prepared. This tells which card of a collection or deck each one is.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

// A value: who reads it on another thread takes a copy.
class MasterUqidRegistry {
 public:
  // Battle uqids and the master uqids they stand for, in the order in which they were given out.
  const std::vector<std::pair<std::string, std::string>>& UqIdToMasterUqId() const { return entries_; }

  // A card was renamed. The first master of a battle uqid stays.
  void RegisterUqIdMap(std::string_view masterUqid, std::string_view newUqId);

  // Both give a uqid that they do not know back as it is. Of several battle uqids the second gives the oldest.
  std::string CanvertToMasterUqid(std::string_view uqid) const;
  std::string ToGenaratedUqid(std::string_view masterUqid) const;

  JsonNode GetUqIdMapJson() const;  // {battle uqid: master uqid}
  void Replace(const JsonNode& json);
  void Clear() { *this = {}; }

  void Describe(Members& m);

 private:
  const std::string* MasterOf(std::string_view uqid) const;

  std::vector<std::pair<std::string, std::string>> entries_;
  std::unordered_map<std::string, std::size_t> index_;  // of each battle uqid in entries_
};

}  // namespace game
