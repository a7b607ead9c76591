// Which cards are cursed, and which curses aim at which side, as the curses waited when the action began or when they
// were last displayed.
//
// Belongs to one action: copies and snapshots never see it.
#pragma once

#include "game/battle/fwd.h"

namespace game {

// "self" is the acting side.
struct CursedPiecesInfo {
  BattleCardList Result_self;
  BattleCardList Result_enemy;
};
struct CurseSkillsInfo {
  SkillList Result_self;
  SkillList Result_enemy;
};

class CurseExtractor {
 public:
  CurseExtractor(const TurnStateMachine& machine, const BattleDeck& self, const BattleDeck& enemy);

  void UpdateInvokedCurseSkills(const TurnStateMachine& machine);  // looks at the waiting curses again

  // Cursed cards of the hands and of the acting side's deck; a placed card when it is given.
  CursedPiecesInfo GetAllCursedPieces(const SkillActivityRegistry& activity, const BattleCardPtr& placedCard) const;
  CursedPiecesInfo GetAllUncursedPieces(const SkillActivityRegistry& activity) const;  // of the hands

  // Living curses on hand cards, but not on this one.
  CurseSkillsInfo GetAllCurseSkills(const SkillActivityRegistry& activity, const BattleCardPtr& placedCard) const;

  bool IsCursedSkill(const SkillActivityRegistry& activity, const Skill& skill) const;  // its card is cursed

 private:
  const BattleDeck& self_;
  const BattleDeck& enemy_;
  SkillList curses_;
};

// Whether a curse chooses its cards anew each time it strikes, instead of lying on one card.
bool IsPickingCurse(const Skill& curse);

}  // namespace game
