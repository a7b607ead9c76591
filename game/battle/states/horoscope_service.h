// Horoscopes: a side has day or night, and its group skills strike by it.
//
// Lives as long as the battle; copies and snapshots keep all of it.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/base/copy_on_write.h"
#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"
#include "game/definitions/app/common_definition.h"

namespace game {

NAMED_ENUM_OF(HoroscopeStatus, int, NONE = 0, DIURNAL = 1, NOCTURNAL = 2);

// How a group skill strikes: the value method, and the parameters for day and night.
struct HoroscopeSkillGenData {
  std::string Method;
  JsonNode Diurnal;
  JsonNode Nocturnal;
};

class HoroscopeService {
 public:
  void Activate(const SkillPtr& skill);  // the skill leads its side from now on; the first one brings the day
  const SkillPtr& LeaderSkill(Region side) const { return sides_(side).leaderSkill; }
  HoroscopeStatus Status(Region side) const { return sides_(side).status; }
  void SetHoroscopeStatus(Region side, HoroscopeStatus status);       // a side without a leader has none
  void ForceSetHoroscopeStatus(Region side, HoroscopeStatus status);  // in a replay; both pass over NONE

  // A group skill fires. The child that it makes lives until the next draw of its side.
  void RegisterAndCreateSkill(const SkillPtr& skill, const HoroscopeSkillGenData& genData, ModelVisitor& mVisitor,
                              TurnStateMachine& machine);
  void Reset(ModelVisitor& mVisitor, TurnStateMachine& machine);  // the acting side draws

  // Kept group skills that have fired: in earlier turns, or in all.
  const SkillList& InvokedKeepSkills(Region side) const { return *sides_(side).invoked; }
  SkillList InvokedAllKeepSkills_BothRegion() const;

  SkillType GetChildSkillType(const ISkillDef& skill) const;  // by the status of its side
  std::string GetChildSkillID(const ISkillDef& skill) const;
  static const std::array<std::string_view, 15>& GetChildIds();  // all there are

  void Describe(Members& m);

 private:
  struct Side {
    SkillPtr leaderSkill;
    HoroscopeStatus status = HoroscopeStatus::NONE;
    CopyOnWrite<SkillList> invokedThisTurn;
    CopyOnWrite<SkillList> invoked;
    CopyOnWrite<SkillList> children;

    void Describe(Members& m);
  };

  BySide<Side> sides_;
};

std::string_view ToSingleString(HoroscopeStatus status);  // "d", "n" or empty
HoroscopeStatus ToHoroscopeStatus(std::string_view singleString);
constexpr HoroscopeStatus Invert(HoroscopeStatus status) {
  return status == HoroscopeStatus::DIURNAL     ? HoroscopeStatus::NOCTURNAL
         : status == HoroscopeStatus::NOCTURNAL ? HoroscopeStatus::DIURNAL
                                                : HoroscopeStatus::NONE;
}

bool IsHoroscope(const ISkillDef& skill);
bool IsHoroscopeGroup(const ISkillDef& skill);
bool IsHoroscopeGroupChild(std::string_view uqId);
bool IsHoroscopeGroupChild(const ISkillDef& skill);
std::string TrimHoroscopeGroupChildUqIDPostfix(std::string_view uqId);

}  // namespace game
