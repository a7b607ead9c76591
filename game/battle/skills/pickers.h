// The choosing value methods that others need as classes. All others are known by name alone: see GetSkillCalcMethod.
#pragma once

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill_filter.h"
#include "game/battle/skills/skill_words.h"
#include "game/definitions/battles/sides.h"

namespace game {

// Skills by a filter, side and tribe, in the order of chance.
class FetchSkills final : public CalcMethod {
 public:
  explicit FetchSkills(const JsonNode& param);

  SkillList Skills(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills) const override {
    return Skills(mVisitor, skill, targetSkills, amount_);
  }
  // Up to `amount` of them; -1 for all.
  SkillList Skills(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills, int amount) const;

  const game::SkillFilter& SkillFilter() const { return filter_; }
  SkillTarget GetTarget() const { return target_; }

 private:
  game::SkillFilter filter_;
  int amount_;
  SkillTarget target_;
  Tribe tribe_;
};

// Keeps the card at one place of the hand, then the one with the highest or lowest attack.
struct BackStageFilter {
  explicit BackStageFilter(const JsonNode& param);

  BattleCardList FilterByBackStageIndex(const BattleCardList& entries, BattleCardList cards) const;
  BattleCardList FilterByAtk(const ModelVisitor& mVisitor, BattleCardList cards) const;

  int BsIndex;
  MinOrMax AtkMinMax;
};

// Cards of the hands.
class BackStagePicker final : public CalcMethod {
 public:
  explicit BackStagePicker(const JsonNode& param);

  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions) const override {
    return Cards(mVisitor, skill, exceptions, amount_);
  }
  // Up to `amount` of them; below 1 for all, unshuffled.
  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions, int amount) const;

  // The hand cards of the side that the picker aims at, seen from the skill's owner.
  BattleCardList Entries(const ModelVisitor& mVisitor, const Skill& skill) const;
  SkillTarget GetTarget() const { return target_; }

 private:
  SkillTarget target_;
  Tribe tribe_;
  int amount_;
  bool ignoreLeader_;
  bool mostCursed_;
  BackStageFilter filter_;
};

// As many cards of the hands as a ToggleValue says.
class ToggleBackStagePicker final : public CalcMethod {
 public:
  explicit ToggleBackStagePicker(const JsonNode& param);
  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions) const override;

  int EvalToggleValue(ModelVisitor& mVisitor, const Skill& skill) const;

 private:
  BackStagePicker picker_;
  CalcMethodPtr toggle_;
};

// If the skill's method is or holds a ToggleBackStagePicker: evaluates the toggle now, and from now on `skill` and
// `origin`, whose clone it is, choose that many cards.
void FreezeToggle(ModelVisitor& mVisitor, Skill& skill, Skill& origin);

// A ShiftCurseBackStagePicker: the cards that so many curses are moved to.
CalcMethodPtr MakeShiftCurseBackStagePicker(SkillTarget target, int curseCount, int bsIndex, MinOrMax atkMinMax);

// Holds the card that a curse is bound to.
class SpecificPicker final : public CalcMethod {
 public:
  explicit SpecificPicker(const JsonNode&) {}  // holds none
  explicit SpecificPicker(BattleCardPtr card) : CalcMethod("SpecificPicker"), card_(std::move(card)) {}
  using CalcMethod::Card;
  BattleCardPtr Card() const override { return card_; }

 private:
  BattleCardPtr card_;
};

// Live curse skills.
class CursePicker final : public CalcMethod {
 public:
  explicit CursePicker(const JsonNode& param);
  SkillList Curses(const ModelVisitor& mVisitor, const Skill& skill, const SkillList& exceptions) const;

  SkillTarget Target() const { return target_; }

 private:
  SkillTarget target_;
  int amount_;
  bool mostCursed_;
};

}  // namespace game
