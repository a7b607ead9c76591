// Whether a skill may start or fire now. Asking changes nothing.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "game/battle/fwd.h"
#include "game/battle/skills/skill_element.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class AntiDamageInterest : int;

class SkillCondition : public SkillElement {
 public:
  // `visitor`: the walk that asks, or null. `calledAsGroupElement`: an AND or OR group asks; most conditions then leave
  // the question whose turn it is to the other members.
  virtual bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                         bool calledAsGroupElement) const = 0;

 protected:
  using SkillElement::SkillElement;
};

// The turn of the skill's owner, and the skill is not prevented.
class DefaultCondition : public SkillCondition {
 public:
  DefaultCondition() = default;
  explicit DefaultCondition(const JsonNode&) {}
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;
};

class OpponentTurn : public DefaultCondition {
 public:
  using DefaultCondition::DefaultCondition;
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;
};

class BothTurn : public DefaultCondition {
 public:
  using DefaultCondition::DefaultCondition;
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;
};

class TargetTurn : public DefaultCondition {
 public:
  explicit TargetTurn(const JsonNode& param);
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;

  Region GetTargetRegion(Region skillRegion) const;  // the side in whose turn it holds

  const SkillTarget Target;
};

// The skill's own piece was flipped by this placement.
class FlippedSelf : public DefaultCondition {
 public:
  using DefaultCondition::DefaultCondition;
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;
};

// Several conditions, asked in order until the answer is known.
class ConditionGroup : public SkillCondition {
 public:
  const std::vector<SkillConditionPtr>& Children() const { return children_; }

 protected:
  ConditionGroup(std::string_view name, std::vector<SkillConditionPtr> children)
      : SkillCondition(name), children_(std::move(children)) {}

 private:
  std::vector<SkillConditionPtr> children_;
};

class AndCondGroup final : public ConditionGroup {
 public:
  explicit AndCondGroup(std::vector<SkillConditionPtr> children)
      : ConditionGroup("AndCondGroup", std::move(children)) {}
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;

  std::string CondsStr() const;  // the names of the members, joined by "&"
};

class OrCondGroup final : public ConditionGroup {
 public:
  explicit OrCondGroup(std::vector<SkillConditionPtr> children) : ConditionGroup("OrCondGroup", std::move(children)) {}
  bool CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor,
                 bool calledAsGroupElement) const override;
};

// `condition`, and also: this action has dealt damage of that kind (Skill, Thunderbolt or Poison) before protection.
// Other kinds give `condition` itself.
SkillConditionPtr AndDamaged(const SkillConditionPtr& condition, AntiDamageInterest interest);

}  // namespace game
