/*
 * Records where skills lie by uqid, and which locations are under ice for how many more turns of a
 * side. Generated skills need no entry of their own, since a lookup accepts an entry whose uqid
 * begins theirs. Ice is kept by location and side; setting and melting it walks through the
 * machine's skills and changes those that lie there. Both lists are copied on write, so several
 * methods check first whether there is anything to change.
 */
#include "game/battle/states/skill_location_registry.h"

#include <algorithm>
#include <cstring>

#include "engine/base/saturate.h"
#include "engine/base/text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/desire_service.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {

// The first characters of a uqid as one number. Those of a card and of what it has generated are mostly its own.
static std::uint64_t BeginningOf(std::string_view uqId) {
  std::uint64_t beginning = 0;
  // A shorter uqid leaves the remaining bytes zero, and so does not match the number of a longer
  // one that starts with it.
  std::memcpy(&beginning, uqId.data(), std::min(uqId.size(), sizeof beginning));
  return beginning;
}

void SkillLocationRegistry::Entries::Add(std::string_view uqId, game::Location location) {
  list.push_back({std::string(uqId), location});
  beginnings.push_back(BeginningOf(uqId));
  // Tells GetLocation that the numbers alone cannot rule an entry out. Remove leaves it set, which
  // costs only speed.
  hasShort |= uqId.size() < sizeof(std::uint64_t);
}

// Closes the gaps in place and keeps the order, with both lists in step, because GetLocation uses
// one index for both.
void SkillLocationRegistry::Entries::Remove(auto test) {
  std::size_t kept = 0;
  for (std::size_t i = 0; i < list.size(); ++i) {
    if (test(list[i])) continue;
    // Avoids moving a string onto itself, which could lose its content.
    if (kept != i) {
      list[kept] = std::move(list[i]);
      beginnings[kept] = beginnings[i];
    }
    ++kept;
  }
  list.resize(kept);
  beginnings.resize(kept);
}

void SkillLocationRegistry::Register(std::string_view uqId, Location location) {
  Entries& entries = locations_.Write();
  // Keeps one entry for each uqid. The new one goes to the end, which matters where several
  // entries begin the same uqid, as the first match wins.
  entries.Remove([&](const Entry& entry) { return entry.uqId == uqId; });
  entries.Add(uqId, location);
}

void SkillLocationRegistry::Register(const ISkillDef& definition, Location location) {
  if (!definition.IsNull()) Register(definition.UqId, location);
}

void SkillLocationRegistry::Register(const BattleCard& card, Location location) {
  for (const auto& skill : {card.Skill_Primary, card.Skill_Secondary}) {
    if (skill) Register(*skill, location);
  }
}

// For a composite, twin or alterna skill the entries that begin with its uqid move, its own among
// them if there is one. With "c1_a" and "c1_b" registered, moving "c1" moves these two and adds no
// "c1".
void SkillLocationRegistry::Move(const ISkillDef& definition, Location location) {
  std::vector<std::string> generated;
  if (definition.IsComposite || IsTwinOrAlternaSkill(definition)) {
    for (const Entry& entry : locations_->list) {
      // The uqids are copied first, because Register rearranges the list that is searched here.
      if (entry.uqId.starts_with(definition.UqId)) generated.push_back(entry.uqId);
    }
  }
  if (generated.empty()) Register(definition, location);
  for (const std::string& uqId : generated) Register(uqId, location);
}

void SkillLocationRegistry::Move(const BattleCard& card, Location location) {
  for (const auto& skill : {card.Skill_Primary, card.Skill_Secondary}) {
    if (skill) Move(*skill, location);
  }
}

void SkillLocationRegistry::UnRegister(const ISkillDef& definition) {
  // Looks before writing, so that an unknown uqid does not cost a copy of the shared list.
  if (std::ranges::find(locations_->list, definition.UqId, &Entry::uqId) != locations_->list.end())
    locations_.Write().Remove([&](const Entry& entry) { return entry.uqId == definition.UqId; });
}

void SkillLocationRegistry::UnRegister(Location location) {
  locations_.Write().Remove([&](const Entry& entry) { return entry.location == location; });
}

std::optional<Location> SkillLocationRegistry::GetLocation(const ISkillDef& definition) const {
  const Entries& entries = *locations_;
  const std::uint64_t beginning = BeginningOf(definition.UqId);
  for (std::size_t i = 0; i < entries.beginnings.size(); ++i) {
    // An entry of eight or more characters can only begin this uqid if the first eight agree, so
    // the number skips most text comparisons. Shorter entries need the text itself.
    if ((entries.beginnings[i] == beginning || entries.hasShort) && definition.UqId.starts_with(entries.list[i].uqId)) {
      return entries.list[i].location;
    }
  }
  return std::nullopt;
}

bool SkillLocationRegistry::HasLocation(const ISkillDef& definition) const {
  // Looser than GetLocation: an entry also counts when its uqid stands anywhere inside a longer
  // one, so this can be true where GetLocation finds nothing.
  return GetLocation(definition) || std::ranges::any_of(locations_->list, [&](const Entry& entry) {
           return entry.uqId.size() < definition.UqId.size() && Contains(definition.UqId, entry.uqId);
         });
}

// --- ice

void SkillLocationRegistry::SetIce(ModelVisitor& mVisitor, TurnStateMachine& machine, Location location, Region side,
                                   int time) {
  constexpr int longest = 9;  // that later ice makes of what lies there
  std::vector<IceInfo>& infos = iceInfos_.Write();
  bool isNew = true;
  for (IceInfo& ice : infos) {
    if (ice.Location != location || ice.Region != side) continue;
    // With 6 left, 5 more make 11, cut to 9. The limit applies only here; the first ice of a
    // location is stored as given.
    ice.Time = std::min(SaturatedSum(ice.Time, time), longest);
    isNew = false;
  }
  if (isNew) infos.push_back({location, side, time});

  for (const SkillPtr& skill : machine.AllSkills) {
    if (!IsLocationAt(location, *skill) || IsDesireChild(*skill)) continue;
    mVisitor.Ice(*skill);
    // A frozen fire wall gives no heat; ProcessIce invokes it again when the ice has melted.
    if (skill->Type() == SkillType::FIRE_WALL && !SkillUtils::IsClockWatcher(*skill))
      mVisitor.Board.RemoveHeat(skill->UqId());
  }
}

void SkillLocationRegistry::RemoveIce(Location location) {
  // Drops the ice of both sides but does not thaw the skills; only ProcessIce does that.
  if (!iceInfos_->empty())
    std::erase_if(iceInfos_.Write(), [&](const IceInfo& ice) { return ice.Location == location; });
}

SkillList SkillLocationRegistry::ProcessIce(ModelVisitor& mVisitor, TurnStateMachine& machine, Region side) {
  SkillList thawed;
  if (iceInfos_->empty()) return thawed;
  std::vector<Location> melted;
  // One step of the countdown for this side: 2 becomes 1 and stays, 1 becomes 0 and melts. The
  // entries are gone before any skill thaws, so a fire wall invoked below no longer meets them.
  std::erase_if(iceInfos_.Write(), [&](IceInfo& ice) {
    if (ice.Region != side) return false;
    ice.Time = SaturatedSum(ice.Time, -1);
    if (ice.Time >= 1) return false;
    melted.push_back(ice.Location);
    return true;
  });
  for (Location location : melted) {
    for (const SkillPtr& skill : SkillList(machine.AllSkills)) {  // a fire wall may bring new ones
      if (!IsLocationAt(location, *skill)) continue;
      // Must come before the test and the call below, so that the wall is judged and invoked in
      // its thawed state.
      mVisitor.DeIce(*skill);
      thawed.push_back(skill);
      if (skill->Type() == SkillType::FIRE_WALL && !SkillUtils::IsClockWatcher(*skill) && !mVisitor.IsPrevented(*skill))
        skill->Invoke(mVisitor, machine);
    }
  }
  return thawed;
}

int SkillLocationRegistry::GetIceTime(Location location, Region side) const {
  for (const IceInfo& ice : *iceInfos_) {
    if (ice.Location == location && ice.Region == side) return ice.Time;
  }
  return 0;
}

int SkillLocationRegistry::GetIceTime(const GameBoardCellModel& cell) const {
  // Ice on a cell is looked up under the side opposite to the cell's own.
  return GetIceTime(cell.Location(), BattleUtils::Invert(cell.Region()));
}

bool SkillLocationRegistry::IsFrozen(const ISkillDef& definition) const {
  if (iceInfos_->empty()) return false;
  const std::optional<Location> location = GetLocation(definition);
  // The side plays no part here. A skill without a location compares unequal to every ice and is
  // not frozen.
  return std::ranges::any_of(*iceInfos_, [&](const IceInfo& ice) { return location == ice.Location && ice.Time >= 1; });
}

void SkillLocationRegistry::Entry::Describe(Members& m) {
  m("SkillUqid", uqId)("Location", location);
}

void SkillLocationRegistry::Entries::Describe(Members& m) {
  m("List", list);
  if (!m.IsReading()) return;
  std::vector<Entry> read;
  // Only the list is stored; adding the entries again rebuilds the numbers and the flag for short
  // uqids.
  read.swap(list);
  beginnings.clear();
  for (const Entry& entry : read) Add(entry.uqId, entry.location);
}

void SkillLocationRegistry::Describe(Members& m) {
  m("Locations", locations_)("IceInfos", iceInfos_);
}

}  // namespace game
