// Builds skill definitions: from the texts of the card master, from card JSON, and for skills that a battle makes up.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/skills/skill_def.h"

namespace game {

// The cards that the skills of one card can bring into play.
struct SummonedCards {
  const ICard* Root = nullptr;  // the card whose skills they are
  std::vector<std::shared_ptr<ICard>> Cards;

  std::shared_ptr<ICard> Find(std::string_view id) const;
};

// What a definition is made of. The views must hold while it is built.
struct SkillTexts {
  std::string_view Id;
  std::string_view GroupId;
  std::string_view Name;
  std::string_view Description;
  int Level = 0;
  int MaxLevel = 0;
  bool Keep = false;
  bool Icon = false;
  std::string_view Birth;  // step codes
  std::string_view Die;
  std::string_view Exec;  // several, parted by ','
  std::string_view Method;
  std::string_view CondSt;
  std::string_view Cond;

  // JSON: the values of the level, of the skill, of its group and of the highest level; empty where there are none.
  std::string Value;
  std::string Var;
  std::string Const;
  std::string MaxValue;
};

SkillTexts ReadSkillTexts(const JsonNode& skill);

// `cards` are those that the skill can bring into play; without them it brings none.
void Build(ImmutableSkillModel& skill, const SkillTexts& texts, std::string_view uqId, bool isPrimary,
           const SummonedCards* cards);
void Build(TwinSkillModel& skill, const SkillTexts& texts, std::string_view uqId);  // without its halves
void Build(AlternaSkillModel& skill, const SkillTexts& texts, std::string_view uqId, bool isPrimary);

// Any kind of skill with its halves or its wish; the null definition when there is no node.
std::shared_ptr<ISkillDef> ReadSkill(const JsonNode& skill, std::string_view uqId, bool isPrimary,
                                     const SummonedCards& cards);

// A skill that a battle makes up while it runs. Its id is its own skill group.
struct GeneratedSkill {
  std::string UqId{};
  std::string Id{};
  std::string Name{};
  std::string Description{};
  int Level = 1;
  int MaxLevel = 1;
  bool Keep = false;
  bool Icon = false;
  std::string LifeTime_Begin{};
  std::string LifeTime_End{};
  std::string Exec{};  // step codes, parted by ','
  std::string Method{};
  std::string Condition_Start{};
  std::string Condition{};
  bool IsPrimary = false;
  bool IsAura = false;
  JsonNode Param{};
  JsonNode Var{};
  JsonNode Const{};
  std::string ParentSkillId{};
  bool IsMetamorphosis = false;
};

std::shared_ptr<ImmutableSkillModel> CreateGeneratedSkill(GeneratedSkill skill);

std::string ToDesireChildUqId(std::string_view uqId);

}  // namespace game
