// The orders A to D that an order skill gives its side, each to be carried out once; and how often combos have fired.
//
// Both live as long as the battle; snapshots and full copies keep all of them. In a copy for trial placements no order
// skill is set up.
#pragma once

#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"

namespace game {

NAMED_ENUM_OF(OrderType, int, NONE = 0, A = 1, B = 2, C = 4, D = 8, ALL = 15);

// Of one side.
class OrderRegistry {
 public:
  // Makes a skill for each order of the tribe that has not been carried out. Nothing while one is set up.
  void RegisterSkill(const Skill& orderSkill, game::Tribe tribe, ModelVisitor& mVisitor, TurnStateMachine& machine);

  // After each skill that has fired: ends the order that it carried out.
  void AddInvokedSkill(const Skill& skill, ModelVisitor& mVisitor);

  // The order skill has left: its pending orders end.
  void Quit(const Skill& orderSkill, ModelVisitor& mVisitor, const TurnStateMachine& machine);

  bool IsCreatedByOrderSkill(const ISkillDef& skill) const;
  void RegisterGroupId() const;  // of the orders' skills, for views of a restored battle

  bool IsRegistered = false;  // an order skill is set up
  std::string UqId;           // of the order skill that is or was
  game::Tribe Tribe = game::Tribe::UNKNOWN;
  OrderType InvokedOrder = OrderType::NONE;  // carried out

  void Describe(Members& m);
};

bool IsOrderSkill(const ISkillDef& skill);
std::vector<std::string> ToList(OrderType orders);  // "A", "B" ...

// Of one side.
class ComboInvokeCounter {
 public:
  void ComboInvoked() { ++count_; }
  int Count() const { return count_; }

  void Describe(Members& m);

 private:
  int count_ = 0;
};

}  // namespace game
