// What a skill's effect works with: an amount, a card, skills or cells, as the current action has them.
//
// Each effect asks one fixed form, and each method answers the forms that it knows; the others answer 0 or nothing.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/skill_element.h"

namespace game {

struct RandomSeed;

// Cells of the board, or copies of them as they were before the placement: act on the board's cell at their location.
using CellList = std::vector<const GameBoardCellModel*>;

class CalcMethod : public SkillElement {
 public:
  // --- amounts
  virtual Decimal Value() const;
  virtual Decimal Value(ModelVisitor& mVisitor) const;
  virtual Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const;

  // --- choices
  virtual BattleCardPtr Card() const;  // a curse's own card; raises an error in all other methods
  virtual BattleCardPtr Card(ModelVisitor& mVisitor, const BattleCardList& collection) const;
  virtual BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions) const;
  virtual SkillList Skills(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills) const;
  virtual CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const CellList& exceptions) const;
  virtual CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills,
                         const CellList& exceptions) const;
  // Of cells that have passed the filters of the effect. Without a seed: the first ones.
  virtual CellList Cells(CellList cells, const RandomSeed* seed) const;

  // The same method with one of its amounts replaced: so a pipe hands on what the method before has answered. Null when
  // there is no amount of that name.
  virtual CalcMethodPtr With(std::string_view input, const Decimal& value) const;

 protected:
  using SkillElement::SkillElement;
};

// An amount that skill parameters fix.
class DefaultCalcMethod : public CalcMethod {
 public:
  explicit DefaultCalcMethod(const JsonNode& param);

  using CalcMethod::Value;
  Decimal Value() const override { return Mlt; }
  Decimal Value(ModelVisitor&) const override { return Mlt; }
  Decimal Value(ModelVisitor&, const Skill&) const override { return Mlt; }
  CalcMethodPtr With(std::string_view input, const Decimal& value) const override;

  Decimal Mlt;
};

class NullCalcMethod final : public CalcMethod {
 public:
  NullCalcMethod() : CalcMethod("NullCalcMethod") {}
  explicit NullCalcMethod(const JsonNode&) : NullCalcMethod() {}
};

class MockCalcMethod final : public CalcMethod {
 public:
  explicit MockCalcMethod(const JsonNode& param);
  const std::string& Value_ForMock() const { return message_; }

 private:
  std::string message_;
};

// Several methods under one name each. A group answers only what its operator makes of its members' amounts; every
// other question raises an error.
class CalcMethodGroup : public CalcMethod {
 public:
  const std::vector<CalcMethodPtr>& Children() const { return children_; }

  // The first member that is a T, or null.
  template <class T>
  const T* GetMethodByType() const {
    for (const CalcMethodPtr& child : children_) {
      if (auto method = dynamic_cast<const T*>(child.get())) return method;
    }
    return nullptr;
  }

  Decimal Value() const override;
  Decimal Value(ModelVisitor& mVisitor) const override;
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override;
  BattleCardPtr Card() const override;
  BattleCardPtr Card(ModelVisitor& mVisitor, const BattleCardList& collection) const override;
  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions) const override;
  SkillList Skills(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills) const override;
  using CalcMethod::Cells;
  CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const CellList& exceptions) const override;
  CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills,
                 const CellList& exceptions) const override;

 protected:
  CalcMethodGroup(std::string_view name, std::vector<CalcMethodPtr> children)
      : CalcMethod(name), children_(std::move(children)) {}

 private:
  std::vector<CalcMethodPtr> children_;
};

// Methods with a task each: a curse's first one chooses cards, its second one gives the damage.
class IndependentCalcMethodGroup final : public CalcMethodGroup {
 public:
  explicit IndependentCalcMethodGroup(std::vector<CalcMethodPtr> children)
      : CalcMethodGroup("IndependentCalcMethodGroup", std::move(children)) {}

  const CalcMethodPtr& operator[](std::size_t index) const { return Children().at(index); }
};

}  // namespace game
