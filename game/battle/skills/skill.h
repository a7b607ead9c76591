// A live skill: a definition that has entered the battle, with the elements that decide whether and how it acts.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "game/battle/fwd.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill_condition.h"
#include "game/definitions/skills/skill_def.h"

namespace game {

// What decides whether and how a skill acts.
struct SkillElements {
  SkillConditionPtr Condition_Start;  // the same object as Condition where the definition has no text for it
  SkillConditionPtr Condition;
  SkillEffectPtr Effect;
  CalcMethodPtr Method;
};

class Skill : public std::enable_shared_from_this<Skill> {
 public:
  // An absent element gets its default: a skill without condition never fires, a trap without start condition starts.
  Skill(SkillDefPtr definition, SkillElements elements);
  Skill() = default;  // for snapshots, which fill it
  Skill(const Skill&) = delete;
  Skill& operator=(const Skill&) = delete;

  // --- as the definition says
  const SkillDefPtr& SkillDef() const { return definition_; }
  operator const ISkillDef&() const { return *definition_; }  // so a question about definitions takes a skill, too
  const std::string& Id() const { return definition_->Id; }
  const std::string& UqId() const { return definition_->UqId; }
  const std::string& ParentSkillId() const { return definition_->ParentSkillId; }
  const std::string& Name() const { return definition_->Name; }
  SkillType Type() const { return definition_->Type; }
  game::Region Region() const { return definition_->Region; }
  bool IsPrimary() const { return definition_->IsPrimary; }
  bool IsTrap() const { return definition_->IsTrap; }
  bool IsAura() const { return definition_->IsAura; }
  bool IsKeep() const { return definition_->Keep; }
  bool NeedIcon() const { return definition_->Icon; }
  bool IsComposite() const { return definition_->IsComposite; }
  bool IsCompositeChild() const { return !ParentSkillId().empty(); }
  bool IsNull() const { return definition_->IsNull(); }  // stands for "no skill"; never starts, never fires

  // --- elements
  const SkillConditionPtr& Condition_Start() const { return elements_.Condition_Start; }
  const SkillConditionPtr& Condition() const { return elements_.Condition; }
  const SkillEffectPtr& Effect() const { return elements_.Effect; }
  const CalcMethodPtr& Method() const { return elements_.Method; }
  void OverrideCondition_Start(SkillConditionPtr condition) { elements_.Condition_Start = std::move(condition); }
  void OverrideCondition(SkillConditionPtr condition) { elements_.Condition = std::move(condition); }
  void OverrideEffect(SkillEffectPtr effect) { elements_.Effect = std::move(effect); }
  void OverrideMethod(CalcMethodPtr method) { elements_.Method = std::move(method); }

  // --- in the battle
  bool CanStart(const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const;
  bool CanInvoke(const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const;
  bool CanStart(const ModelVisitor& mVisitor, const RoutingVisitor& visitor) const {
    return CanStart(mVisitor, &visitor);
  }
  bool CanInvoke(const ModelVisitor& mVisitor, const RoutingVisitor& visitor) const {
    return CanInvoke(mVisitor, &visitor);
  }

  // Fires the effect. An error inside it is reported, and the battle goes on.
  void Invoke(ModelVisitor& mVisitor, TurnStateMachine& stateMachine);

  // Another skill with the same definition and elements.
  SkillPtr Clone() const;

  std::uint64_t SerialNo() const { return serialNo_; }
  bool IsSummonedSkill = false;  // of a summoned piece
  bool IsRecorded = false;       // its effect writes into the game record

  std::string ToString(std::string_view format = "IN1") const;

  void Describe(Members& m);

 private:
  SkillDefPtr definition_;
  SkillElements elements_;
  std::uint64_t serialNo_ = 0;  // 0: the null skill
};

// The same live skill; a clone is another one.
inline bool operator==(const Skill& a, const Skill& b) {
  return a.SerialNo() == b.SerialNo();
}

inline bool HasSkill(const SkillList& skills, const Skill& skill) {
  return std::ranges::any_of(skills, [&](const SkillPtr& other) { return *other == skill; });
}

// Whether two live skills were made from the same skill of the same card.
struct SkillComparer {
  bool operator()(const Skill& a, const Skill& b) const;
};

// The skill's condition if it is a T, else the first T directly inside an AND or OR group; or null.
template <class T>
const T* GetSkillCondition(const Skill& skill) {
  const SkillCondition* condition = skill.Condition().get();
  if (auto found = dynamic_cast<const T*>(condition)) return found;
  if (auto group = dynamic_cast<const ConditionGroup*>(condition)) {
    for (const SkillConditionPtr& child : group->Children()) {
      if (auto found = dynamic_cast<const T*>(child.get())) return found;
    }
  }
  return nullptr;
}

// The skill's value method if it is a T, else the first T of its group; or null.
template <class T>
const T* GetSkillCalcMethod(const Skill& skill) {
  const CalcMethod* method = skill.Method().get();
  if (auto found = dynamic_cast<const T*>(method)) return found;
  auto group = dynamic_cast<const CalcMethodGroup*>(method);
  return group ? group->template GetMethodByType<T>() : nullptr;
}

// The same by the name of a class: GetSkillCalcMethod(skill, "ByTotalDamaged").
const CalcMethod* GetSkillCalcMethod(const Skill& skill, std::string_view name);

}  // namespace game
