// The routines from which the steps of an action compose what they show. Each call builds a new one and changes no
// rule's state. What a routine reads when it is built is the battle as its step left it; what it reads when it is
// played is the battle after the whole action. Where there is nothing to show, the routine is empty, never null.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/rectangle.h"
#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/timers.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/skills/skill_codes.h"
#include "game/stage/hud/count_view.h"

namespace game {

class BuffRegistry;
class ClockSkillWatcherRegistry;
class GameChara;
class GamePiece;
class PresentationVisitor;
class ISkillDisplay;
struct ChangedClock;
enum class ClockViewType;
enum class SkillColor : int;
enum class SubstanceMode : int;

namespace BattlePresentation {

using Displays = std::vector<std::shared_ptr<ISkillDisplay>>;

// --- the hand, its auras, and ice (hand_routines.cpp)
Routine2Ptr UpdateBackStage(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, Region turnRegion,
                            const BattleCardList& entry, bool isInit);
Routine2Ptr HideAuraEffect(ModelVisitor& mVisitor, const TurnStateMachine& stateMachine);
Routine2Ptr AuraEnds(const SkillPtr& aura, bool isPlayers);  // its card stays in the hand
Routine2Ptr AddAuraEffect(const SkillList& auras, PlayerType pType, const ClockSkillWatcherRegistry& watchers);
Routine2Ptr BackStageDebuffEffect(const SkillList& debuffs, Region playersRegion, PlayerType pType,
                                  const BuffRegistry& buff);
Routine2Ptr BackStageLock(ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
// The end of a draw, or of the draw within a pass: all that its steps have left in the hand slots.
Routine2Ptr AllBackStageEffects(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                                Routine2Ptr curseCounterTask);
Routine2Ptr AllBackStageEffects_PassTraverse(RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                                             PresentationVisitor& pVisitor, Routine2Ptr curseCounterTask);
Routine2Ptr Ice(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, const SkillList& allSkills);
void IceCountDown(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const SkillList& deIced);

// --- the placement (placement_routines.cpp)
Routine2Ptr PutPiece_Begin(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const BattleCardPtr& card);
Routine2Ptr PutPiece_End(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Skill& skill);
Routine2Ptr CameraZoom(PresentationVisitor& pVisitor, bool hasSkill);
Routine2Ptr Substance(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, bool skillInvoked,
                      const SpecialCell* special);
Routine2Ptr SetTrapByOpponent(ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
Routine2Ptr CharaSubstantialTask(Handle<GamePiece> piece, Handle<GameChara> chara, Location location,
                                 SubstanceMode mode, bool withFireBall);
Routine2Ptr RevertCharaSubstantial(Handle<GamePiece> piece, Handle<GameChara> chara, SubstanceMode mode,
                                   bool disableAfterCharaHidding);
// Makes the action's attack display at once, unless there is one.
Routine2Ptr ShowATKDisp(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, SkillType skillType);
void ReturnATKDisplays();
std::optional<Rectangle> GetDisplayableRange(const PresentationVisitor& pVisitor);
Routine2Ptr RevertCamZoom(PresentationVisitor& pVisitor, bool hasInvokedAt4C);

// --- the placed skill and its combos (skill_routines.cpp)
Routine2Ptr SkillFX(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Skill& skill,
                    const SpecialCell* special);
Routine2Ptr CellSkillEffectText(const SpecialCell* special);
Routine2Ptr BuffDisplay(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Decimal& bonus,
                        const SkillPtr& skill);
Routine2Ptr ExpandHP(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill);
Routine2Ptr Combo(PresentationVisitor& pVisitor, const SkillPtr& combo, ModelVisitor& mVisitor);
Routine2Ptr ShowForAMoment(const std::shared_ptr<ISkillDisplay>& display, float hold);  // and destroys it
// The name of a skill over its piece. The display is made at the call.
Routine2Ptr ShowSkillName(const SkillPtr& skill, ModelVisitor& mVisitor);
// That for each skill that lasts some turns and is not the placed one.
Routine2Ptr ShowLifetimeSkillNames(const SkillList& skills, ModelVisitor& mVisitor);

// --- shots, and what is avoided or repaired (flip_routines.cpp)
Routine2Ptr ShootAndFlip(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, RoutingVisitor& rVisitor, Location cell,
                         int idx, bool hasPieceCounter, bool isLastShoot);
void KillFlippedChara(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, Location cell);
void PieceProtection(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillList& skills, Location cell);
Routine2Ptr BreakParticle(const SkillPtr& skill, const SkillLocationRegistry& locations);
Routine2Ptr AvoidComboSkill(ModelVisitor& mVisitor, const SkillPtr& avoided);
Routine2Ptr AvoidSkill(ModelVisitor& mVisitor, const SkillPtr& avoided);
Routine2Ptr AvoidFire(ModelVisitor& mVisitor, const SkillPtr& avoided);
Routine2Ptr AvoidTrap(ModelVisitor& mVisitor, const SkillPtr& avoided);
Routine2Ptr RepairTrap(ModelVisitor& mVisitor, const SkillPtr& repaired);

// --- attacks, drains and heals (attack_routines.cpp)
// The normal attack goes to whoever asks first. The latch opens once its predator heals have flown, or at once.
Routine2Ptr GetNormalATKTask(PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                             TimeKeeper waitingPredatorHeal);
Routine2Ptr NormalATKTask(PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                          TimeKeeper waitingPredatorHeal);
Routine2Ptr OpponentDMGByATK(PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, ModelVisitor& mVisitor);
Routine2Ptr SkillDMGTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor);
Routine2Ptr WaitATKFix(PresentationVisitor& pVisitor, bool isPassTraverse);  // until the attack flies
Routine2Ptr WaitPredatorHeal(PresentationVisitor& pVisitor, TimeKeeper waitingPredatorHeal, float delay);
Routine2Ptr WaitAvoidRepairTask(PresentationVisitor& pVisitor);
Routine2Ptr WaitSummonEffects(PresentationVisitor& pVisitor);
Routine2Ptr BoardFx(Displays displays);
Routine2Ptr ShowUI();
Routine2Ptr Drain(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor, Displays displays);
Routine2Ptr PredatorHeal(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor, ModelVisitor& mVisitor,
                         Displays displays);
Routine2Ptr Heal(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                 const SkillList& skills);

// --- what lasts: guards, marks on the board and clocks (clock_routines.cpp)
Routine2Ptr ShowProtectionCounterFx(ModelVisitor& mVisitor, const SkillPtr& skill);
Routine2Ptr ShowBrakeFx(ModelVisitor& mVisitor, const SkillPtr& skill);
Routine2Ptr ClockbombProtection(ModelVisitor& mVisitor, const SkillPtr& skill);
// A skill's mark, status icon and clock. `fxID` may be empty.
Routine2Ptr FXOnBoard(Location location, Region playersRegion, const SkillPtr& skill, const std::string& fxID,
                      const ClockSkillWatcherRegistry& watchers, bool withoutStatusIcon = false,
                      bool withoutFlash = false);
std::optional<CountView::Property> ClockOf(const Skill& skill, int duration);
void AddClockView(const SkillPtr& watcherSkill, std::optional<Location> location, int duration);
ClockViewType ClockTypeOf(const Skill& skill);
SkillColor ClockColorOf(const Skill& skill);  // Unknown: it shows no clock
void ChangeClockCount(Location location, int count);
Routine2Ptr FireClockView(ModelVisitor& mVisitor, const SkillList& skills);
void CountDown(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor, ModelVisitor& mVisitor);
Routine2Ptr ChangeCount(const std::vector<ChangedClock>& changes);
Routine2Ptr RevertUIAndLight(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor);

}  // namespace BattlePresentation
}  // namespace game
