/*
 * Sets stage gimmicks on the board and puts their skills in force before the first turn.
 * SetupGimmicModels splits each gimmick cell's index into a deck and a place in it, consumes that
 * card and hands it to RegisterGimmic. There a clone goes onto the cell, its secondary skill is
 * registered, and a Starter chooses by type how the primary skill begins. When the gimmicks stand,
 * SolveFirstTurnCurseEffect picks up the curses that were left waiting at S5I. It all works on the
 * one BattleModel, so a gimmick placed later meets the state that earlier ones left behind.
 */
#include "game/battle/setup/gimmic.h"

#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game::Gimmic {
namespace {

constexpr int PLAYERS_GIMMICS = 100;  // from here on indexes name the player's cards

// Puts a gimmick's primary skill in force.
class Starter {
 public:
  // Visitor and machine are held by reference, so a Starter must not outlive the RegisterGimmic
  // call that builds it.
  Starter(ModelVisitor& mVisitor, TurnStateMachine& machine, SkillDefPtr definition, Region region)
      : mVisitor_(mVisitor), machine_(machine), definition_(std::move(definition)), region_(region) {}

  void Start(IGimmicPresentation* presentation);

 private:
  // The definition first passes through ReplaceSkillDefForClockSkill, so the live skill may be
  // built from another definition than the one given.
  SkillPtr Create(const SkillDefPtr& definition) {
    return SkillFactory::Create(SkillUtils::ReplaceSkillDefForClockSkill(definition, mVisitor_.SkillLocationRegistry),
                                mVisitor_);
  }

  // The live skill, which waits at all of its steps from now on.
  SkillPtr Enter() {
    const SkillPtr skill = Create(definition_);
    for (const std::string& code : definition_->InvokeTiming) machine_.RegisterInvokingSkill(ToStep(code), skill);
    machine_.AllSkills.push_back(skill);
    machine_.CreateLifeTimeWatcherIfNeed(*skill, mVisitor_, region_);
    return skill;
  }

  // Walks through a whole turn, and then fires the skills of `step` that `use` wants.
  template <class Use>
  void TraverseThenInvoke(Step step, Use use) {
    RoutingVisitor routing(mVisitor_, machine_, Step::START, Step::END, true);
    machine_.Traverse(routing);
    // The loop walks a list of its own, so a skill that registers or drops others while it is
    // invoked does not disturb it.
    for (const SkillPtr& skill : SkillList(machine_.GetSkills(step))) {
      if (use(*skill)) skill->Invoke(mVisitor_, machine_);
    }
  }
  void Traverse() {
    RoutingVisitor routing(mVisitor_, machine_, Step::START, Step::END, true);
    machine_.Traverse(routing);
  }
  // Hands over only the definition. Unlike Enter, it gives no live skill back, which is why
  // TraverseThenInvoke looks for skills by step afterwards.
  void Wait() { machine_.RegisterSkill(definition_, mVisitor_.SkillLocationRegistry); }

  void ActivateHoroscopeOfLeader();

  ModelVisitor& mVisitor_;
  TurnStateMachine& machine_;
  SkillDefPtr definition_;
  Region region_;
};

void Starter::Start(IGimmicPresentation* presentation) {
  const auto any = [](const Skill&) { return true; };
  switch (definition_->Type) {
    case SkillType::UNDEAD: {
      const SkillPtr skill = Enter();
      mVisitor_.TrapComboStatusManager.Register(*skill);
      // S3F comes on top of the steps that the definition's own InvokeTiming names.
      machine_.RegisterInvokingSkill(Step::S3F, skill);
      mVisitor_.ForceResetActivity(*skill);
      return Traverse();
    }
    case SkillType::CURSE:
      // S5I is where SolveFirstTurnCurseEffect looks for curses. One without Keep gets no live
      // skill here, and neither kind walks through a turn.
      if (definition_->Keep) machine_.RegisterInvokingSkill(Step::S5I, Enter());
      return;
    case SkillType::DRAGON_SCALE:
    case SkillType::CURSE_SCALE:
    case SkillType::FIRE_WALL:
    case SkillType::ICE: {
      const SkillPtr skill = Enter();
      // The activity is reset before the traversal, so that the walk through the steps already
      // meets the skill in its fresh state. The skill then fires once, directly, without a lookup
      // by step.
      mVisitor_.ForceResetActivity(*skill);
      RoutingVisitor routing(mVisitor_, machine_, Step::START, Step::END, true);
      machine_.Traverse(routing);
      return skill->Invoke(mVisitor_, machine_);
    }
    case SkillType::BURST_BARRIER:
      mVisitor_.ForceResetActivity(*Enter());
      return Traverse();
    case SkillType::FIRE_WALL_COERCION:
    case SkillType::HEAL_FIRE_FALL:
      Wait();
      return TraverseThenInvoke(Step::S9F, [&](const Skill& skill) {
        // Other gimmicks may wait at S9F too. The live uqid can carry a composite postfix, so it
        // is trimmed before the comparison; only skills of this definition fire.
        return SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId()) == definition_->UqId;
      });
    case SkillType::DAMAGE_VANISHING:
      Wait();
      return TraverseThenInvoke(Step::S6F, any);
    case SkillType::STELLARSTREAM:
      // The screen is prepared before the skill is registered and fired. Without a presentation
      // the battle state changes in the same way.
      if (presentation) presentation->InitializeStellarStream(mVisitor_);
      Wait();
      return TraverseThenInvoke(Step::S5Q, any);
    case SkillType::HOROSCOPE_TBHL:
    case SkillType::HOROSCOPE_DMGHL:
    case SkillType::HOROSCOPE_DRPS:
    case SkillType::HOROSCOPE_DRDMG:
      // The leader's horoscope must come first: it is invoked only while the side's status is
      // still NONE, which the gimmick's own skill could change.
      ActivateHoroscopeOfLeader();
      if (presentation) presentation->InitializeHoroscope(mVisitor_.Registries.HoroscopeService);
      Wait();
      return TraverseThenInvoke(Step::S5R, [](const Skill& skill) { return skill.IsKeep(); });
    default:
      Wait();
      return Traverse();
  }
}

// Invokes the leader's horoscope if the side has none yet. The skill made for this is not
// registered with the machine, so it acts this once; a deck without a leader is passed over.
void Starter::ActivateHoroscopeOfLeader() {
  const BattleCardPtr& leader = mVisitor_.Deck_self->Leader;
  if (mVisitor_.Registries.HoroscopeService.Status(region_) == HoroscopeStatus::NONE && leader &&
      leader->Skill_Primary->Type == SkillType::HOROSCOPE) {
    Create(leader->Skill_Primary)->Invoke(mVisitor_, machine_);
  }
}

}  // namespace

bool IsPlayersGimmic(const GameBoardCellModel& cell) {
  return cell.GimmicIndex >= PLAYERS_GIMMICS;
}

// An index of 103 gives place 3 in the player's deck, while 3 gives place 3 in the opponent's.
int GimmicIndex(const GameBoardCellModel& cell) {
  return IsPlayersGimmic(cell) ? cell.GimmicIndex - PLAYERS_GIMMICS : cell.GimmicIndex;
}

BattleDeck& GimmicDeck(const GameBoardCellModel& cell, const GameMaster& gameMaster) {
  return IsPlayersGimmic(cell) ? *gameMaster.PlayersDeck : *gameMaster.OpponentsDeck;
}

Region GimmicRegion(const GameBoardCellModel& cell, const GameMaster& gameMaster) {
  return GimmicDeck(cell, gameMaster).Region;
}

void SetupGimmicModels(GameMaster& gameMaster, IGimmicPresentation* presentation) {
  for (GameBoardCellModel* cell : gameMaster.Board().GimmicCells()) {
    BattleDeck& deck = GimmicDeck(*cell, gameMaster);
    if (const BattleCardPtr card = deck.ConsumeCardByIndex(GimmicIndex(*cell))) {
      RegisterGimmic(gameMaster, deck.Region, *card, cell->Location(), presentation);
    } else {
      // A wrong index costs only this gimmick: it is logged, its cell gets no card, and the loop
      // goes on.
      CrashReportHelper::LogException(std::out_of_range("a stage gimmick is no card of its deck"));
    }
  }
  // This has to follow the loop, because it reads the curses that the whole set of gimmicks
  // registered.
  SolveFirstTurnCurseEffect(gameMaster);
}

void RegisterGimmic(GameMaster& gameMaster, Region region, const BattleCard& original, Location location,
                    IGimmicPresentation* presentation) {
  const BattleCardPtr card = original.Clone();
  // Overwritten before the skill is started below, so the start condition written on the card
  // cannot hold a gimmick back.
  if (!card->Skill_Primary->IsNull()) card->Skill_Primary->Condition_Start = "AlwaysSuccess";

  BattleModel& model = gameMaster.Model();
  GameBoardCellModel& cell = model.Board.GetCellByLocation(location);
  cell.SetRegion(region);
  cell.RegisterCard(card);
  // The visitor needs flip lines, but a gimmick turns no pieces over, so the list has only the
  // placed cell as its head.
  FlipLineList noFlips;
  noFlips.RegisterHead(cell);
  model.SkillLocationRegistry.Register(*card, location);
  model.Board.FilledCells_AtTurnStart.clear();

  BattleDeck& own = gameMaster.GetDeckByRegion(region);
  BattleDeck& opposing = gameMaster.GetDeckByRegion(BattleUtils::Invert(region));
  // Taken from the side of this gimmick's owner, and therefore set anew for each one.
  model.AtTurnStart = TurnStartHP::Of(own, opposing);
  ModelVisitor mVisitor({.Context = TraverseContext::GIMMIC,
                         .TurnRegion = region,
                         .PlayersRegion = gameMaster.PlayersRegion(),
                         .TurnCount = ModelVisitor::GimmickTurnCount,
                         .Card = card,
                         .Deck_self = own,
                         .Deck_opponent = opposing,
                         .FLines = &noFlips,
                         .Model = model,
                         .Battle = *gameMaster.Battle,
                         .Constant = *gameMaster.services().Constant});

  TurnStateMachine& machine = model.TStateMachine;
  // The secondary skill is dealt with before the null check below, so a card without a primary
  // skill still gets it.
  machine.RegisterSkill(card->Skill_Secondary, model.SkillLocationRegistry);
  machine.CreateSkillThenRegisterInvokeAndRemove(Step::END, mVisitor, region, true);
  if (card->Skill_Primary->IsNull()) return;
  // Only the start of the primary skill is guarded. Errors from the steps above reach the caller.
  try {
    Starter(mVisitor, machine, card->Skill_Primary, region).Start(presentation);
  } catch (const std::exception& error) {  // a newer card's skill: the card stands there without it
    CrashReportHelper::LogException(error);
  }
}

// BLACK moves first.
void SolveFirstTurnCurseEffect(GameMaster& gameMaster) {
  BattleModel& model = gameMaster.Model();
  // A list of its own, taken before copies are registered below.
  const SkillList waiting = model.TStateMachine.GetSkills(Step::S5I);
  // Curses whose target is not ENEMY go first, those against ENEMY second. Of the latter only
  // WHITE's count, since their enemy BLACK has the first turn: WHITE's curse on ENEMY gets a copy
  // at S2M, BLACK's does not.
  for (bool isAgainstEnemy : {false, true}) {
    for (const SkillPtr& skill : waiting) {
      const auto turn = GetSkillCondition<TargetTurn>(*skill);
      if (!skill->IsPrimary() || skill->Type() != SkillType::CURSE || !turn) continue;
      if ((turn->Target == SkillTarget::ENEMY) != isAgainstEnemy) continue;
      if (isAgainstEnemy && skill->Region() != Region::WHITE) continue;
      // The original stays registered at S5I; the copy with its own reset activity is what acts at
      // S2M.
      const SkillPtr copy = skill->Clone();
      model.SkillActivityRegistry.ForceResetActivity(*copy);
      model.TStateMachine.RegisterInvokingSkill(Step::S2M, copy);
    }
  }
}

}  // namespace game::Gimmic
