// An action of BLACK in a battle of plain cards, and skills that do what a test says.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/definitions/skills/skill_codes.h"
#include "tests/support/battle_fixture.h"

namespace game {

// The members are initialised in the order in which they are declared, and each needs those before
// it: the visitor is set up from the battle and the context, the routing from the visitor. The two
// references at the end are shortcuts into the visitor, so what a test registers there is what the
// action sees.
struct Action {
  explicit Action(TraverseContext context = TraverseContext::NORMAL) : context(context) {}

  TestBattle battle;
  TraverseContext context;
  ModelVisitor mVisitor{battle.Game.VisitorSetup(Region::BLACK, nullptr, nullptr, context, false)};
  RoutingVisitor routing{mVisitor, battle.Game.TStateMachine()};

  DamageRegistry& registry = mVisitor.DmgRegistry;
  AntiDamageSkillService& guards = mVisitor.AntiDamageSkillService;
};

// A test names just the fields it cares about and passes this where a SkillPtr is expected. Each
// conversion builds a new skill.
struct TestSkill {
  SkillType Type = SkillType::UNKNOWN;
  // The side opposing the BLACK one that acts.
  game::Region Region = Region::WHITE;
  AntiDamageInterest Interest = AntiDamageInterest::None;
  std::function<void(const SkillPtr&)> Fire = nullptr;
  bool IsTrap = false;
  std::string UqId{};
  CalcMethodPtr Method = nullptr;

  operator SkillPtr() const {
    struct Effect final : SkillEffect {
      explicit Effect(const TestSkill& skill) : skill(skill) {}
      SkillType Type() const override { return skill.Type; }
      std::optional<game::AntiDamageInterest> AntiDamageInterest() const override {
        // None becomes no value at all, which is how an effect says that it takes no interest in
        // damage.
        if (skill.Interest == game::AntiDamageInterest::None) return std::nullopt;
        return skill.Interest;
      }
      void Invoke(const SkillPtr& self, ModelVisitor&, TurnStateMachine&, const CalcMethod&) const override {
        if (skill.Fire) skill.Fire(self);
      }
      // A copy, since the TestSkill may be a temporary that is gone before the skill fires.
      TestSkill skill;
    };
    // Shared by all conversions, so that skills without an id of their own get different ones:
    // skill1, skill2 and so on.
    static int count = 0;
    auto definition = std::make_shared<ImmutableSkillModel>();
    definition->Id = "TEST";
    definition->UqId = UqId.empty() ? "skill" + std::to_string(++count) : UqId;
    definition->Type = Type;
    definition->Region = Region;
    definition->IsTrap = IsTrap;
    definition->Keep = true;
    // Serves as both conditions, so that no condition keeps the skill from firing.
    const SkillConditionPtr always = SkillFactory::Condition("AlwaysSuccess");
    return std::make_shared<Skill>(definition,
                                   SkillElements{always, always, std::make_shared<Effect>(*this),
                                                 Method ? Method : std::make_shared<const NullCalcMethod>()});
  }
};

}  // namespace game
