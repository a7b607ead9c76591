// The chakras of a battle: heal skills that answer damage to their side. Lives for the battle; a copy of the battle
// gets a copy.
#pragma once

#include <array>
#include <functional>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"

namespace game {

enum class AntiDamageInterest : int;

class AntiDamageSkillRegistry {
 public:
  // Skills that are no heals are passed over.
  void Register(const SkillPtr& skill);

  // Selects the chakras against this kind of damage that can fire now; false when there are none, and in a simulation.
  using Condition = std::function<bool(const Skill&)>;
  bool TryInvokableRegister(AntiDamageInterest interest, const ModelVisitor& mVisitor, const RoutingVisitor& rVisitor,
                            const Condition& extraCondition = nullptr);

  // What was selected last. The kinds are Atk, Skill, Curse, Fire and Thunderbolt; others raise an error.
  SkillList& InvokedChakra(AntiDamageInterest interest);
  const SkillList& InvokedChakra(AntiDamageInterest interest) const;

  void Describe(Members& m);

 private:
  struct Chakras {
    SkillList Registered;
    SkillList Invoked;

    void Describe(Members& m);
  };

  std::array<Chakras, 5> chakras_;
};

}  // namespace game
