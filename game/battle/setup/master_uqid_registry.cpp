/*
 * Translates between the uqids of a battle and the master uqids behind them. The pairs lie in
 * entries_ in the order of registration, and index_ finds a battle uqid's position there, so both
 * must change together. The way to the master is a hash lookup, the way back a walk through the
 * entries.
 */
#include "game/battle/setup/master_uqid_registry.h"

#include <algorithm>

#include "engine/base/describe.h"

namespace game {

const std::string* MasterUqidRegistry::MasterOf(std::string_view uqid) const {
  const auto found = index_.find(std::string(uqid));
  return found == index_.end() ? nullptr : &entries_[found->second].second;
}

void MasterUqidRegistry::RegisterUqIdMap(std::string_view masterUqid, std::string_view newUqId) {
  // Resolving first flattens chains: after A became B, renaming B to C stores C with master A.
  std::string master = CanvertToMasterUqid(masterUqid);
  // The size before the append is the new entry's position. A known battle uqid changes neither
  // container.
  if (index_.try_emplace(std::string(newUqId), entries_.size()).second) entries_.emplace_back(newUqId, master);
}

std::string MasterUqidRegistry::CanvertToMasterUqid(std::string_view uqid) const {
  const std::string* master = MasterOf(uqid);
  return master ? *master : std::string(uqid);
}

std::string MasterUqidRegistry::ToGenaratedUqid(std::string_view masterUqid) const {
  const auto found = std::ranges::find(entries_, masterUqid, [](const auto& entry) { return entry.second; });
  return found == entries_.end() ? std::string(masterUqid) : found->first;
}

JsonNode MasterUqidRegistry::GetUqIdMapJson() const {
  JsonNode json = JsonNode::Object();
  for (const auto& [uqid, master] : entries_) json.Set(uqid, master);
  return json;
}

void MasterUqidRegistry::Replace(const JsonNode& json) {
  Clear();
  for (const JsonMember& member : json.Members()) {
    index_.emplace(member.Key(), entries_.size());
    entries_.emplace_back(member.Key(), member.value.Value());
  }
}

void MasterUqidRegistry::Describe(Members& m) {
  m("UqIdToMasterUqId", entries_);
  // The index is not described itself, so it is rebuilt from the entries once they have been read.
  if (!m.IsReading()) return;
  index_.clear();
  for (std::size_t i = 0; i < entries_.size(); ++i) index_.emplace(entries_[i].first, i);
}

}  // namespace game
