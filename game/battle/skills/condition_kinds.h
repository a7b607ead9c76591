// How conditions read parameters, compare, and look at the turn. For the files that define conditions.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_condition.h"
#include "game/battle/skills/skill_settings.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/battles/sides.h"

namespace game {

// Decides by itself and leaves the turn to the other members of its group; alone it holds in the owner's turn.
class GuardedCondition : public DefaultCondition {
 public:
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override {
    return (calledAsGroupElement || DefaultCondition::CanInvoke(skill, mVisitor, visitor, false)) &&
           Holds(skill, mVisitor, visitor);
  }

 protected:
  virtual bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const = 0;
};

// Never looks at the turn.
class TurnFreeCondition : public DefaultCondition {
 public:
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor, bool) const override {
    return Holds(skill, mVisitor, visitor);
  }

 protected:
  virtual bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const = 0;
};

// ">=", "<=" and "==", with what is observed on the left.
class Comparison {
 public:
  explicit Comparison(std::string_view text)
      : sign_(text == ">="   ? AtLeast
              : text == "<=" ? AtMost
              : text == "==" ? Equal
                             : Other) {}

  // Of another text: equality, or false.
  template <class T>
  bool OrEqual(const T& observed, const T& threshold) const {
    return sign_ == Other ? observed == threshold : Strict(observed, threshold);
  }
  template <class T>
  bool Strict(const T& observed, const T& threshold) const {
    switch (sign_) {
      case AtLeast:
        return observed >= threshold;
      case AtMost:
        return observed <= threshold;
      case Equal:
        return observed == threshold;
      default:
        return false;
    }
  }

 private:
  enum { AtLeast, AtMost, Equal, Other } sign_;
};

inline std::string ReadText(std::string_view key, const JsonNode& param, std::string fallback) {
  return Parse<std::string>(key, param, std::move(fallback));
}

inline bool IsOwnersTurn(const Skill& skill, const ModelVisitor& mVisitor) {
  return skill.Region() == mVisitor.TurnRegion;
}

// The side that a target means for `self`; BOTH for anything but SELF and ENEMY.
constexpr Region SideOf(SkillTarget target, Region self) {
  return target == SkillTarget::SELF ? self : target == SkillTarget::ENEMY ? BattleUtils::Invert(self) : Region::BOTH;
}

constexpr bool LiesWithin(Region region, Region side) {
  return side == Region::BOTH || region == side;
}

constexpr bool Matches(Tribe wanted, Tribe tribe) {
  return wanted == Tribe::ALL || wanted == tribe;
}

}  // namespace game
