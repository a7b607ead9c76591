/*
 * Answers, for a bare deck, whether a skill's start condition and condition hold as far as they
 * ask about that deck. DeckConditionsInBattle builds one DeckAlone and hands out a closure over
 * it; each call makes a skill from the definition, and IsSatisfied puts its deck conditions to the
 * one ModelVisitor over that deck.
 */
#include "game/battle/skills/deck_conditions.h"

#include "game/base/crash_report.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_condition.h"
#include "game/battle/skills/skill_factory.h"

namespace game {
namespace {

struct UnInvokableDeckConditionBattleConstant final : IBattleConstant {
  int DECK_CAPACITY(bool) const override { return CommonDefinition::DECK_CAPACITY; }
};

// A battle that holds nothing but one deck.
class DeckAlone {
 public:
  // `cards` must not be empty, as the first card is read at once. constant_ and deck_ are declared
  // before visitor_ and so exist when it takes them.
  explicit DeckAlone(const std::vector<std::shared_ptr<BattleCard>>& cards)
      : deck_(0, cards.front()->UqId, cards), visitor_(Region::BLACK, deck_, constant_) {}

  bool CanInvoke(const ISkillDef& definition) const {
    if (definition.IsNull()) return true;
    try {
      const SkillPtr skill = SkillFactory::Create(definition.Clone());
      return IsSatisfied(*skill->Condition_Start(), *skill) && IsSatisfied(*skill->Condition(), *skill);
    } catch (const std::exception& error) {  // a skill that a newer card brings does nothing in a battle
      CrashReportHelper::LogException(error);
      return false;
    }
  }

 private:
  // A group is judged by those of its own members that are deck conditions.
  bool IsSatisfied(const SkillCondition& condition, const Skill& skill) const {
    const auto holds = [&](const SkillCondition& asked) { return asked.CanInvoke(skill, visitor_, nullptr, true); };
    const auto* group = dynamic_cast<const ConditionGroup*>(&condition);
    if (!group) return !IsDeckCondition(condition) || holds(condition);

    int met = 0, failed = 0;
    for (const SkillConditionPtr& member : group->Children()) {
      if (member && IsDeckCondition(*member)) ++(holds(*member) ? met : failed);
    }
    // With one member met and two failed, an OrCondGroup passes and other groups fail; a group
    // without deck conditions has no failures and passes.
    return failed == 0 || (met > 0 && dynamic_cast<const OrCondGroup*>(group));
  }

  UnInvokableDeckConditionBattleConstant constant_;
  BattleDeck deck_;
  ModelVisitor visitor_;
};

}  // namespace

DeckConditions DeckConditionsInBattle(const std::vector<std::shared_ptr<BattleCard>>& deck) {
  // Copies of the closure share the DeckAlone, which lives as long as the last of them.
  return [battle = std::make_shared<DeckAlone>(deck)](const ISkillDef& skill) { return battle->CanInvoke(skill); };
}

}  // namespace game
