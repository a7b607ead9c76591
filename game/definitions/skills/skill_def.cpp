/*
 * Copies, renames, compares and lists skill definitions, and publishes the values that
 * AttachedOnce holds. A plain copy still shares the halves or the wish of its source, so the Clone
 * of a class that has them swaps in clones before it returns. SetRegion and Override_UqId pass
 * down to such parts too, which keeps them in step with their skill.
 */
#include "game/definitions/skills/skill_def.h"

#include "engine/base/snapshot.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_builder.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

// The value is wrapped in a heap holder so that one plain pointer can be swapped atomically. A
// thread that loses the race deletes its own holder and returns the winner's value, which lives
// until the destructor runs.
const void* AttachedOnce::Keep(std::shared_ptr<const void> value) const {
  auto* mine = new std::shared_ptr<const void>(std::move(value));
  const std::shared_ptr<const void>* first = nullptr;
  // The strong form matters: a weak exchange may fail with first still null, and the last return
  // would then dereference it.
  if (value_.compare_exchange_strong(first, mine, std::memory_order_acq_rel, std::memory_order_acquire))
    return mine->get();
  delete mine;
  return first->get();
}

std::string ISkillDef::ParamStr() const {
  return BuiltParam ? BuiltParam.Write() : "{}";
}

void ISkillDef::Describe(Members& m) {
  m("Id", Id)("UqId", UqId)("ParentSkillId", ParentSkillId)("Name", Name)("Description", Description);
  m("Level", Level)("MaxLevel", MaxLevel)("Keep", Keep)("Icon", Icon);
  m("LifeTime_Begin", LifeTime_Begin)("LifeTime_End", LifeTime_End)("InvokeTiming", InvokeTiming);
  m("Effect", Effect)("Method", Method)("Condition_Start", Condition_Start)("Condition", Condition);
  m("IsPrimary", IsPrimary)("Comboable", Comboable)("IsTrap", IsTrap)("IsAura", IsAura);
  m("HasSacrifice", HasSacrifice)("IsWedgeConsumer", IsWedgeConsumer)("IsComposite", IsComposite);
  m("IsMetamorphosis", IsMetamorphosis)("IsMetamorphosisRoot", IsMetamorphosisRoot)("Type", Type)("Region", Region);
  m("MetamorphosisId", MetamorphosisId)("MaxMetamorphosisId", MaxMetamorphosisId);
  m("Summon", Summon)("MaxSummon", MaxSummon)("GenerativeCards", GenerativeCards);
  m("Param", Param)("MaxParam", MaxParam)("ParamStr", BuiltParam);
}

bool operator==(const ISkillDef& a, const ISkillDef& b) {
  // The negations turn the pointers into yes or no, so twins compare by kind and not by address.
  // Param and Level are left out: a clone with changed values still equals its source.
  return a.UqId == b.UqId && a.IsPrimary == b.IsPrimary && !a.AsTwin() == !b.AsTwin();
}

std::shared_ptr<ISkillDef> ImmutableSkillModel::Clone() const {
  return std::make_shared<ImmutableSkillModel>(*this);
}

std::shared_ptr<ISkillDef> TwinSkillModel::Clone() const {
  auto copy = std::make_shared<TwinSkillModel>(*this);
  copy->CloneChildren();
  return copy;
}

void TwinSkillModel::CloneChildren() {
  TwinChild_First = TwinChild_First->Clone();
  TwinChild_Second = TwinChild_Second->Clone();
}

void TwinSkillModel::SetRegion(game::Region region) {
  ISkillDef::SetRegion(region);
  TwinChild_First->SetRegion(region);
  TwinChild_Second->SetRegion(region);
}

void TwinSkillModel::Override_UqId(std::string_view uqId) {
  ISkillDef::Override_UqId(uqId);
  TwinChild_First->Override_UqId(uqId);
  TwinChild_Second->Override_UqId(uqId);
}

void TwinSkillModel::Describe(Members& m) {
  ISkillDef::Describe(m);
  m("TwinChild_First", TwinChild_First)("TwinChild_Second", TwinChild_Second);
}

void AlternaSkillModel::OverrideAlternaParameters(bool isPrimary) {
  AlternaviveType = SkillParamParser::Parse("alterna_type", Param, game::AlternaviveType::UNKNOWN);
  IsPrimary = isPrimary;
  // A combo skill gets 4E and 5B whatever it had before. A later call with true does not bring its
  // former steps back.
  if (isPrimary) return;
  InvokeTiming = {"4E"};
  LifeTime_End = "5B";
}

std::shared_ptr<ISkillDef> AlternaSkillModel::Clone() const {
  auto copy = std::make_shared<AlternaSkillModel>(*this);
  // Param is read again, so a clone follows a changed alterna_type even if its source was not
  // refreshed.
  copy->OverrideAlternaParameters(IsPrimary);
  copy->CloneChildren();
  return copy;
}

void AlternaSkillModel::Describe(Members& m) {
  TwinSkillModel::Describe(m);
  m("AlternaviveType", AlternaviveType);
}

std::shared_ptr<ISkillDef> DesireSkillModel::Clone() const {
  auto copy = std::make_shared<DesireSkillModel>(*this);
  copy->DesireChild = DesireChild->Clone();
  if (MaxDesireChild) copy->MaxDesireChild = MaxDesireChild->Clone();
  return copy;
}

void DesireSkillModel::SetRegion(game::Region region) {
  ISkillDef::SetRegion(region);
  DesireChild->SetRegion(region);
}

void DesireSkillModel::Override_UqId(std::string_view uqId) {
  ISkillDef::Override_UqId(uqId);
  // The wish gets an id derived from the skill's, whereas the halves of a twin take the skill's id
  // unchanged.
  DesireChild->Override_UqId(ToDesireChildUqId(uqId));
}

void DesireSkillModel::Describe(Members& m) {
  ISkillDef::Describe(m);
  m("DesireChild", DesireChild)("MaxDesireChild", MaxDesireChild);
}

NullSkillDef::NullSkillDef() {
  Id = UqId = "NullSkillDef";
}

const std::shared_ptr<ISkillDef>& NullSkillDef::Instance() {
  static const std::shared_ptr<ISkillDef> instance(new NullSkillDef);
  return instance;
}

void AddSkillDefTypes(DescribedTypes& types) {
  // NullSkillDef has a private constructor, so it comes with a factory, which hands out the shared
  // object instead of a new one.
  types.Add<ImmutableSkillModel>("ImmutableSkillModel")
      .Add<TwinSkillModel>("TwinSkillModel")
      .Add<AlternaSkillModel>("AlternaSkillModel")
      .Add<DesireSkillModel>("DesireSkillModel")
      .Add<NullSkillDef>("NullSkillDef",
                         [] { return std::static_pointer_cast<NullSkillDef>(NullSkillDef::Instance()); });
}

}  // namespace game
