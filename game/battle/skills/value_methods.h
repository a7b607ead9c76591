// The value methods for amounts that others need as classes. All others are known by name alone: see
// GetSkillCalcMethod.
#pragma once

#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill_words.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class AntiDamageInterest : int;
enum class CellPatternPair : int;

// A share of the damage of one kind that this action deals: what chakras heal.
class ByEffect final : public CalcMethod {
 public:
  explicit ByEffect(const JsonNode& param);

  CalcMethodPtr OverrideInterest(AntiDamageInterest interest) const;  // the same for another kind of damage

  using CalcMethod::Value;
  Decimal Value() const override { return per_; }
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override;

  AntiDamageInterest Interest() const { return interest_; }

 private:
  AntiDamageInterest interest_;
  Decimal per_;
};

// Counts pieces of one side.
class ByPiecesOnBoard : public CalcMethod {
 public:
  explicit ByPiecesOnBoard(const JsonNode& param);
  using CalcMethod::Value;
  Decimal Value(ModelVisitor& mVisitor) const override;

  SkillTarget Target() const { return target_; }

 protected:
  CellList FilterCells(const ModelVisitor& mVisitor) const;

  SkillTarget target_;
  Tribe tribe_;
  CountPhaseType countPhase_;
  bool onlyCountChara_;
};

class ByTotalPieces final : public CalcMethod {
 public:
  explicit ByTotalPieces(const JsonNode& param);
  using CalcMethod::Value;
  Decimal Value(ModelVisitor& mVisitor) const override;

  SkillTarget Target() const { return target_; }

 private:
  SkillTarget target_;
};

// Counts pieces on the half or ring of the board that has its turn.
class ByOddEvenPieces final : public CalcMethod {
 public:
  explicit ByOddEvenPieces(const JsonNode& param);
  using CalcMethod::Value;
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override;
  CellList GetTargetCells(ModelVisitor& mVisitor, const Skill& skill) const;

 private:
  CalcMethodPtr pieces_;
  CellPatternPair halves_;
};

// Factors by skill type, for the skills that a parameter changer enhances. Types without one are left out.
class SkillTypeDictionary final : public CalcMethod {
 public:
  explicit SkillTypeDictionary(const JsonNode& param);

  const std::vector<std::pair<SkillType, Decimal>>& Factors() const { return factors_; }

 private:
  std::vector<std::pair<SkillType, Decimal>> factors_;
};

}  // namespace game
