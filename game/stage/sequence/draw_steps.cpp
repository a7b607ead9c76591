// The steps of a draw. Few show anything at their own place: most leave a routine in a slot, and the last plays them
// all.
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/definitions/skills/skill_param.h"
#include "game/stage/sequence/protection_values.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/sequence/step_table.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/star_skills.h"

namespace game {
namespace {

using namespace BattlePresentation;
using enum HandSlot;

constexpr float AURA_TIME = 0.6f, RESOURCE_TIME = 1;

const SkillList& Invoked(const StepContext& at) {
  return at.rVisitor.Invoked(at.step);
}

Routine2Ptr Fill(const StepContext& at, HandSlot slot, Routine2Ptr routine) {
  at.pVisitor.Slot(slot) = std::move(routine);
  return nullptr;
}

// When the step is played: an aura is introduced by whichever step gets to it first.
Routine2Ptr FillLater(const StepContext& at, HandSlot slot, std::function<Routine2Ptr()> build) {
  return R::Func([=] { at.pVisitor.Slot(slot) = build(); });
}

SkillList OwnAuras(const StepContext& at, SkillType type) {
  return EnteredAuras(at.mVisitor, type, at.mVisitor.TurnRegion);
}

Routine2Ptr TimedIfAny(const Routine2Ptr& routine, float seconds) {
  return routine->IsEmpty() ? routine : routine->EndTime(seconds);
}

void InitializeProtections(ModelVisitor& mVisitor) {
  ProtectionPresentation::Initialize(mVisitor);
  BrakePresentation::Initialize(mVisitor);
}

Routine2Ptr Start(StepContext at) {
  InitializeProtections(at.mVisitor);
  ElementPresentation::RegisterService(at.mVisitor.Registries.ElementalZoneService, at.mVisitor.TurnRegion);
  return nullptr;
}

// --- the new cards

Routine2Ptr RecommendBalloon(const StepContext& at, float delay) {
  return R::Func([at, delay] {
    const std::shared_ptr<IStageGuide> guide = CurrentScene().Guide;
    if (!guide || !at.mVisitor.IsPlayersTurn()) return;
    StartStageRoutine(guide->ShowRecommendBalloon(*at.mVisitor.Deck_self, at.mVisitor.TurnCount, delay));
  });
}

Routine2Ptr DesirePieces(const StepContext& at, Region region) {
  return DesirePresentation::UpdatePieceList(region, at.mVisitor, at.rVisitor.StateMachine);
}

Routine2Ptr GrantedDesires(const StepContext& at) {
  ModelVisitor& m = at.mVisitor;
  const auto show = [&](const SkillPtr& skill) {
    return R::Parallel({ShowProtectionCounterFx(m, skill), AddStatusIcons(PartsOf(skill, m), m)});
  };
  return R::Serial({ParallelOver(Invoked(at), show), DesirePieces(at, m.TurnRegion)});
}

// The first turn deals both hands, so the second has nothing to add.
Routine2Ptr Draw(StepContext at) {
  RoutingVisitor& r = at.rVisitor;
  ModelVisitor& m = at.mVisitor;
  StellarStreamPresentation::Initialize(m);
  HoroscopePresentation::Initialize(m.Registries.HoroscopeService);
  if (m.IsPlayersTurn())
    DamageFieldPresentation::StartPieceSelectPresentation(m.TurnRegion, m.TurnCount, r.InvokableBackstageDF);
  const Routine2Ptr deadIcons =
      StatusIconPresentation::RemoveStatusIcons(DeadAmong(r.StateMachine.GetSkills(at.step), m));

  if (m.TurnCount == 1) {
    return R::Parallel({deadIcons, UpdateBackStage(r, m, m.TurnRegion, r.NewEntry_self, true),
                        UpdateBackStage(r, m, OtherSide(m), r.NewEntry_opponent, true), RecommendBalloon(at, 1.5f),
                        DesirePieces(at, m.TurnRegion), DesirePieces(at, OtherSide(m))});
  }
  Fill(at, DesireTask, GrantedDesires(at));
  if (m.TurnCount == 2) return R::Parallel({deadIcons, RecommendBalloon(at, 0)});
  return R::Parallel(
      {deadIcons, HideAuraEffect(m, r.StateMachine), UpdateBackStage(r, m, m.TurnRegion, r.NewEntry_self, false),
       RecommendBalloon(at, 1.5f),
       BattleWarmup::PreInstantiate(m.WaveID(), r.NewEntry_self, m.TurnRegion, m.IsPlayersTurn(), true)});
}

// --- auras

Routine2Ptr AurasAppear(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const ClockSkillWatcherRegistry& watchers = m.ClockSkillWatcherRegistry;
  const auto composite = [&](const SkillPtr& aura) {
    const bool isPlayers = aura->Region() == m.PlayersRegion;
    return R::Parallel(
               {BackstagePresentation::AddAuraEffect(PlayerTypeOf(isPlayers), aura, watchers), AuraText(aura, m),
                R::Func([=, &watchers] { BackstagePresentation::AddClockCountView(aura, watchers, isPlayers); })})
        ->EndTime(1);
  };
  const auto ofSide = [&](Region side) {
    if (side != m.TurnRegion && m.TurnCount != 1) return R::Empty();
    return AddAuraEffect(Where(m.EntriedAura, [&](const Skill& aura) { return aura.Region() == side; }),
                         PlayerTypeOf(side == m.PlayersRegion), watchers);
  };
  const auto byType = GroupBy(at.rVisitor.InvokedCompositeAura, [](const SkillPtr& aura) { return aura->Type(); });
  return R::Serial({SerialOver(byType, [&](const SkillList& group) { return ParallelOver(group, composite); }),
                    R::Parallel({ofSide(m.PlayersRegion), ofSide(m.OpponentsRegion)})});
}

template <SkillType type, HandSlot slot>
Routine2Ptr HandAuras(StepContext at) {
  return FillLater(at, slot, [at] { return AuraText(OwnAuras(at, type), at.mVisitor)->EndTime(AURA_TIME); });
}

template <SkillType type, HandSlot slot>
Routine2Ptr HandAurasByTribe(StepContext at) {
  return FillLater(at, slot, [at] {
    const auto tribeOf = [&](const SkillPtr& aura) {
      const BattleCardPtr card = at.mVisitor.Deck_self->BackStage.GetCardByUqId(aura->UqId());
      return card ? card->Tribe : Tribe::UNKNOWN;
    };
    return BackstagePresentation::ShowGroupingAuraTextAndStatusIcon(GroupBy(OwnAuras(at, type), tribeOf),
                                                                    at.mVisitor.PlayersRegion)
        ->EndTime(AURA_TIME);
  });
}

Routine2Ptr EnhancingAuras(StepContext at) {
  return FillLater(at, EnhanceAuraTask, [at] {
    const auto enhanced = [](const SkillPtr& aura) {
      const JsonNode& param = aura->SkillDef()->Param;
      const auto skill = SkillParamParser::Parse<std::string>("skill", param, "CV");
      return skill == "CV" && SkillParamParser::Parse("is_revenge", param, false) ? "RV" : skill;
    };
    return BackstagePresentation::ShowGroupingAuraTextAndStatusIcon(
        GroupBy(OwnAuras(at, SkillType::PARAM_CHANGE), enhanced), at.mVisitor.PlayersRegion);
  });
}

Routine2Ptr WedgeAuras(StepContext at) {
  return FillLater(at, WedgeGeneratorAuraTask, [at] { return AuraText(Invoked(at), at.mVisitor)->EndTime(AURA_TIME); });
}

Routine2Ptr DragonScalesOfOtherSide(StepContext at) {
  return R::Lazy([at] {
    ModelVisitor& m = at.mVisitor;
    return ParallelOver(Where(Invoked(at), [&](const Skill& scale) { return scale.Region() != m.TurnRegion; }),
                        [&](const SkillPtr& scale) {
                          return R::Parallel({ShowProtectionCounterFx(m, scale), AuraText(scale, m)});
                        });
  });
}

// --- what weakens and binds a hand

template <HandSlot slot>
Routine2Ptr DebuffsToSelf(StepContext at) {
  return FillLater(at, slot, [at] {
    ModelVisitor& m = at.mVisitor;
    return BackStageDebuffEffect(Invoked(at), m.PlayersRegion, PlayerTypeOf(m.IsPlayersTurn()),
                                 m.Registries.BuffRegistry);
  });
}

Routine2Ptr DebuffAurasToEnemy(StepContext at) {
  return FillLater(at, DebbuffAuraToEnemyTask, [at] {
    return BackStageDebuffEffect(OwnAuras(at, SkillType::DEBUFF), at.mVisitor.PlayersRegion, PlayerType::OPPONENT,
                                 at.mVisitor.Registries.BuffRegistry);
  });
}

Routine2Ptr LockHand(StepContext at) {
  const BattleDeck& deck = *at.mVisitor.Deck_self;
  const SkillActivityRegistry& activity = at.mVisitor.SkillActivityRegistry;
  const bool isLocked = activity.IsLockedBackStage(deck.Region);
  if (!isLocked && deck.BackStage.AllEntries().size() > 1) return nullptr;
  const BattleCardList free = deck.BackStage.Entries(activity, deck.Region);
  if (!free.empty()) at.pVisitor.ForceEntrieUqID = free.front()->UqId;
  if (isLocked) return nullptr;
  return StatusIconPresentation::RemoveStatusIcons(DeadAmong(Invoked(at), at.mVisitor));  // it binds no other card
}

Routine2Ptr FreezePieces(StepContext at) {
  return Ice(at.rVisitor, at.mVisitor, at.rVisitor.StateMachine.AllSkills);
}

Routine2Ptr SpentCurses(StepContext at) {
  const SkillList& counting = at.rVisitor.StateMachine.GetSkills(Step::S10B);
  return StatusIconPresentation::RemoveStatusIcons(Where(Invoked(at), [&](const Skill& curse) {
    if (!curse.IsKeep()) return true;
    if (!dynamic_cast<const LifeTimeClockDef*>(curse.SkillDef().get())) return false;
    const auto watcher = std::ranges::find(counting, curse.UqId(), &Skill::UqId);
    return watcher == counting.end() || at.mVisitor.ClockSkillWatcherRegistry.GetDuration(**watcher) == 0;
  }));
}

// --- resources

Routine2Ptr Manalize(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  return Fill(at, ManalizeAuraTask,
              R::Serial({AuraText(Invoked(at), m)->EndTime(RESOURCE_TIME),
                         ManaPresentation::UpdateCounter(m.TurnRegion, m.PlayersRegion, m.Registries.ManaRegistry)}));
}

Routine2Ptr Seasons(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  Fill(at, HuKaSetsuGetsuTask, AuraText(Invoked(at), m)->EndTime(RESOURCE_TIME));
  return Fill(at, SenkiTask,
              BackstageSenkiPresentation::ShowSenki(Hud(m.IsPlayersTurn()), m.Registries.BackstageSenkiRegistry)
                  ->EndTime(RESOURCE_TIME));
}

Routine2Ptr DrawnSouls(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const SkillPtr skill = FirstOf(Invoked(at));
  if (!skill || skill->Effect()->Type() != SkillType::SOUL_CONSUMER) return nullptr;
  Fill(at, SoulConsumerTask, TimedIfAny(AuraText(skill, m), RESOURCE_TIME));
  return Fill(
      at, SoulTask,
      R::Parallel({BackstageSoulPresentation::ShowSoul(m.Registries.SoulRegistry, m.TurnRegion, m.IsPlayersTurn()),
                   SoulCounterPresentation::UpdateCounter(m), SoulCounterPresentation::LoadSoulCountDmgIcon(skill)}));
}

Routine2Ptr DamageFields(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const DamageFieldService& fields = m.Registries.DamageFieldService;
  SkillList shown = Invoked(at);
  for (const SkillPtr& skill : at.rVisitor.StateMachine.GetSkills(Step::S3K)) {
    if (!skill->IsKeep() || !skill->CanInvoke(m, at.rVisitor)) continue;
    DamageFieldPresentation::ShowPatternIconForce(*skill, fields, m.TurnRegion, m.TurnCount,
                                                  m.GetSkillLocation(*skill));
    shown.push_back(skill);
  }
  return Fill(at, DamageFieldAuraTask, ParallelOver(shown, [&](const SkillPtr& skill) {
                const DamageFieldInfoKey key(*skill);
                if (!fields.ExistsDamageFieldInfo(m.TurnRegion, key)) return R::Empty();
                const auto [type, pattern] = fields.GetDamageField(m.TurnRegion, key, m.TurnCount);
                return R::Serial({skill->IsAura() ? AuraText(skill, m)->EndTime(AURA_TIME) : R::Empty(),
                                  DamageFieldPresentation::Presentation(type, pattern)});
              }));
}

Routine2Ptr Orders(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  return Fill(at, OrderTask,
              R::Serial({AuraText(Invoked(at), m)->EndTime(AURA_TIME),
                         OrderPresentation::UpdateView(m.IsPlayersTurn(), m.Registries.OrderRegistry(m.TurnRegion))}));
}

Routine2Ptr ElementalZone(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const ElementalZoneService& elements = m.Registries.ElementalZoneService;
  Fill(at, ElementalZoneTask, TimedIfAny(AuraText(FirstOf(Invoked(at)), m), RESOURCE_TIME));
  return Fill(at, ElementTask,
              R::Parallel({ElementPresentation::UpdateCounter(elements, m.TurnRegion, m.IsPlayersTurn()),
                           ElementPresentation::ShowElementOnBoard(elements, m.IsPlayersTurn())}));
}

Routine2Ptr Horoscope(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  return Fill(at, HoroscopeTask,
              R::Parallel({AuraText(FirstOf(Invoked(at)), m)->EndTime(AURA_TIME),
                           m.IsPlayersTurn() ? HoroscopePresentation::UpdateHoroscopeStatusEffectAndSelectView(
                                                   m.PlayersRegion, m.SkillActivityRegistry, false)
                                             : R::Empty(),
                           HoroscopePresentation::AddStatusIcon(m.TurnRegion, m.PlayersRegion)}));
}

// --- clock bombs, and the end of the draw

Routine2Ptr ClockBombs(StepContext at) {
  if (at.rVisitor.ClockBombCollector) at.pVisitor.ClockBombTask = at.rVisitor.ClockBombCollector->Presentation();
  return nullptr;
}

Routine2Ptr ClockBombBuffStep(StepContext at) {
  if (!at.mVisitor.IsClockBombTraverse) return nullptr;
  return R::Lazy([at] {
    return ParallelOver(
        Invoked(at), [&](const SkillPtr& skill) { return BuffPresentation::ClockBombBuffEffect(skill, at.mVisitor); });
  });
}

Routine2Ptr CurseCounter(const StepContext& at) {
  ModelVisitor& m = at.mVisitor;
  if (!IsAlive(m, SkillTarget::SELF, DamageCalculationContext::DRAW) ||
      m.DmgRegistry.Value(DmgType::CURSE_WITH_PROTECTION) <= 0) {
    return R::Empty();
  }
  return IndependentCounters(at.rVisitor, at.pVisitor,
                             {m.TurnRegion, AntiDamageInterest::Curse, AntiDamageTriggerType::Whole,
                              AntiDamageType::COUNTER, SkillCategory::NORMAL});
}

Routine2Ptr EndOfDraw(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const auto effects = m.IsPassTraverse() ? AllBackStageEffects_PassTraverse : AllBackStageEffects;
  return R::Serial({R::Func([&m] { InitializeProtections(m); }), effects(at.rVisitor, m, at.pVisitor, CurseCounter(at)),
                    BarrierPresentation::RemoveSpentStatusIcons(m),
                    StellarStreamPresentation::UpdateStatusIconAndBoardEffect(m)});
}

}  // namespace

void AddDrawPresentations(TurnStatePresentation& table) {
  using enum Step;
  table.Add(START, Start);
  table.Add(S1C, Manalize);
  table.Add(S1D, Seasons);
  table.Add(S1F, DrawnSouls);
  table.Add(S1G, DamageFields);
  table.Add(S1H, HandAuras<SkillType::WAVE, WaveAuraTask>);
  table.Add(S1I, HandAuras<SkillType::BOLIDE, BolideAuraTask>);
  table.Add(S1J, HandAuras<SkillType::SHIKIORIORI, ShikiorioriAuraTask>);
  table.Add(S1K, Orders);
  table.Add(S1L, ElementalZone);
  table.Add(S1M, HandAurasByTribe<SkillType::STELLARSTREAM, StellarStreamAuraTask>);
  table.Add(S1N, Horoscope);
  table.Add(S1O, HandAurasByTribe<SkillType::CELL_MODIFY, CellModifyAuraTask>);
  table.Add(S1P, HandAuras<SkillType::THUNDERBOLT, ThunderboltAuraTask>);
  table.Add(S2A, Draw);
  table.Add(S2B, AurasAppear);
  table.Add(S2D, ClockBombBuffStep);
  table.Add(S2E, DebuffsToSelf<DebbuffAuraToSelfTask>);
  table.Add(S2F, DebuffsToSelf<DebuffToSelfTask>);
  table.Add(S2G, LockHand);
  table.Add(S2J, FreezePieces);
  table.Add(S2K, EndOfDraw);
  table.Add(S2L, ClockBombs);
  table.Add(S2M, SpentCurses);
  table.Add(S2O, DragonScalesOfOtherSide);
  table.Add(S2Q, EnhancingAuras);
  table.Add(S2R, DebuffAurasToEnemy);
  table.Add(S2U, HandAuras<SkillType::HEAL, HealAuraTask>);
  table.Add(S2V, HandAuras<SkillType::POISON, PoisonAuraTask>);
  table.Add(S2W, HandAuras<SkillType::DRAIN, DrainAuraTask>);
  table.Add(S2X, WedgeAuras);
  table.Add(S2Z, HandAuras<SkillType::DAMAGE, SkillDamageAuraTask>);
}

}  // namespace game
