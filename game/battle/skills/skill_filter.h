// Which skills of the board a skill touches. Only living skills count, and none whose piece this placement has flipped,
// save a few that live on that.
#pragma once

#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"

namespace game {

NAMED_ENUM(ConvertSkillOption, NEVER = 0, ONLY_CONVERT_SKILL = 1, ALSO_CONVERT_SKILL = 2);

class SkillFilter {
 public:
  // Raises an error for a list of skill types that mixes the old codes with the new names.
  explicit SkillFilter(const JsonNode& param);

  bool Match(const Skill& skill, const ModelVisitor& mVisitor) const;

  // The skills that match, in order; of live skills of one definition the first.
  SkillList Filter(const SkillList& skills, const ModelVisitor& mVisitor) const;

  const std::vector<SkillType>& TargetSkillType() const { return types_; }  // UNKNOWN: any
  bool IsTargetSkillType(SkillType type) const;
  bool IsCombo() const { return combo_ == Required; }
  bool IsTrap() const { return trap_ == Required; }
  bool IsOnlyConvertSkill() const { return convert_ == ConvertSkillOption::ONLY_CONVERT_SKILL; }
  bool IsAlsoConvertSkill() const { return convert_ == ConvertSkillOption::ALSO_CONVERT_SKILL; }
  bool IsAnyDragonScale() const { return anyDragonScale_; }
  bool IsRevenge() const { return revenge_; }

 private:
  enum Need { DoesntMatter, Required, Never };

  bool MatchAsSkillType(const Skill& skill) const;
  bool ValidateAboutFlip(const Skill& skill, const ModelVisitor& mVisitor) const;

  std::vector<SkillType> types_;
  Need combo_ = DoesntMatter;
  Need aura_ = DoesntMatter;
  Need trap_ = DoesntMatter;
  ConvertSkillOption convert_ = ConvertSkillOption::NEVER;
  bool anyDragonScale_ = false;
  bool clockBombWatcher_ = false;
  bool revenge_ = false;
};

// Of the skill's condition that asks for a skill on the board; null where it has none.
const SkillFilter* FilterOfSkillsOnBoard(const Skill& skill);

}  // namespace game
