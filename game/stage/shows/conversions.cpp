/*
 * Shows an attack number turning into another kind, with smoke over the change, the haze over an
 * undead side, and the ripple and shock wave of a penetrating attack. Convert leaves its routine
 * in the presentation visitor, where WaitConvertTask finds it. The penetration effect is held in
 * stage state: Create puts it there, ChangeToShockWave uses it up, and Destroy, which Convert also
 * schedules, ends it early.
 */
#include "game/stage/shows/conversions.h"

#include <algorithm>
#include <map>

#include "engine/draw/camera.h"
#include "engine/draw/templates.h"
#include "game/base/scene_objects.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/damage_display.h"
#include "game/stage/hud/captions.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"

namespace game {
namespace {

using R = Routine2;

struct UndeadOverlays {
  ObjectRef of[2];  // the opponent's, the player's
};

// A side is undead through a skill that is on the board, has started and is no trap. The target is
// resolved from the skill owner's side, and BOTH counts for either side.
bool KeepsUndead(const Skill& skill, Region side, const BattleModel& model) {
  if (skill.Type() != SkillType::UNDEAD || skill.IsTrap()) return false;
  if (!model.SkillLocationRegistry.HasLocation(skill) || !model.SkillActivityRegistry.IsStarted(skill)) return false;
  const Region undead = BattleUtils::GetUndeadRegion(skill.Region(), skill.Effect()->Parameters().Target);
  return undead == side || undead == Region::BOTH;
}

struct ActionConversion {
  Routine2Ptr task;
};

struct Penetration {
  ObjectRef effect;
  bool toEnemy = false;
};

void SendShockWave() {
  const auto [effect, toEnemy] = StageState<Penetration>();
  if (!effect) return;
  if (SceneObject* ripple = effect->Find("NumberFX_Ripple")) ripple->Destroy();
  // Without its follower the effect stays where the number was, and the wave can be placed on its
  // own.
  if (auto* sync = effect->GetComponent<SyncLocation3D>()) sync->RemoveFromObject();
  if (SceneObject* wave = effect->Find("ShockWave")) {
    const Vector3 at = wave->transform.Position();
    const Camera* camera = OverlayParticlesCamera::OVLParticleCam();
    // Keeps x and z but takes the camera's height, so the wave passes through the middle of the
    // view; without a camera the height is 0.
    wave->transform.SetPosition({at.x, camera ? camera->GetTransform().Position().y : 0, at.z});
    wave->transform.SetLocalEuler({0, 0, toEnemy ? 0.f : -180.f});
    wave->SetActive(true);
  }
  AudioManager::PlayAudioEvent(SE::PENETRATE);
}

}  // namespace

// The digits turn over while they change; what holds them keeps its place.
SceneObject& PutOnNumber(SceneObject& effect, DisplayObject& digits) {
  constexpr Vector2 MIDDLE{15, 40};
  DisplayObject* holder = digits.parent();
  if (!holder) return OverlayParticlesCamera::AddSceneObject(effect, digits);
  SceneObject& placed = OverlayParticlesCamera::AddSceneObject(effect, *holder);
  // Digits at (10, 0) in a holder of scale 2 give (25, 40) * 2 = (50, 80). This is worked out
  // once: a later move of the digits within the holder does not shift the effect.
  placed.GetComponent<SyncLocation3D>()->Offset = (Vector2{digits.x, digits.y} + MIDDLE) * holder->scaleX;
  return placed;
}

void ShowSmoke(PoolId id, DisplayObject& digits) {
  SceneObjectPool& pool = BattleObjectPool::Get(id);
  SceneObject* smoke = pool.New();
  if (!smoke) return;
  // Placed before it is switched on, so that it is not seen where it was last used.
  PutOnNumber(*smoke, digits).SetActive(true);
  ReturnToPool::After(1.2f, *smoke, pool);
}

Routine2Ptr ConvertPresentation::Convert(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  const std::shared_ptr<ATKDisplay> attack = pVisitor.ATKDisp;
  const SkillPtr skill = mVisitor.ConversionRegistry.Skill;
  if (!skill || !attack || attack->Type() != HP_ModifierType::STANDARD_ATK || !attack->NumDisp) return R::Empty();
  // Read now, so that the routine below works on copies and does not depend on what the registries
  // hold when it runs.
  const Decimal rate = mVisitor.ConversionRegistry.ConvertRate,
                enhance = mVisitor.EnhancedSkillRegistry.GetEnhanceTotal(skill->Type(), *skill);
  // The ripple stays longer when there are factors to show, and a factor of 1 counts as none. An
  // enhancement decides before the rate: 1.5 with any rate gives 2.5, a rate alone 1.5, neither of
  // them 1.
  const Routine2Ptr endPenetration = mVisitor.IsPenetrating() ? R::Then(enhance != 1 ? 2.5f
                                                                        : rate != 1  ? 1.5f
                                                                                     : 1,
                                                                        R::Func(PenetrateEffect::Destroy))
                                                              : R::Empty();
  // The number is left alone until the attack's own sum has ended. Then the old expression must go
  // before the label and the new factors come.
  return pVisitor.State<ActionConversion>().task = R::Serial(
             {attack->WaitCalcurating(), R::Lazy([=] {
                attack->ResetExpression();
                attack->AddLabel(Handle<SkillNameView>(
                    SkillNameView::GetSkillNameView(SkillPresentation::ToSkillIconAssetData(*skill), skill->Name())));
                return R::Parallel({attack->Show_Label(),
                                    R::Then(0.2f, attack->ConvertTo(skill->Type(), rate, enhance)), endPenetration});
              })});
}

Routine2Ptr ConvertPresentation::WaitConvertTask(PresentationVisitor& pVisitor) {
  // The task is looked up when the wait begins, so the wait may be built before Convert has been
  // called.
  return R::Lazy(
      [&pVisitor] { return WaitUntilEnded("the conversion of an attack", pVisitor.State<ActionConversion>().task); });
}

void ConvertPresentation::ConvertSmokeEffect(DisplayObject& digits, HP_ModifierType type) {
  using enum HP_ModifierType;
  using enum PoolId;
  static const std::map<HP_ModifierType, PoolId> pools = {
      {POISON, ConvertPoisonSmokePool},      {DAMAGE, ConvertDamageSmokePool},
      {HEAL, ConvertHealSmokePool},          {DRAIN, ConvertDrainSmokePool},
      {FIRE_WALL, ConvertFireWallSmokePool}, {THUNDERBOLT, ConvertThunderboltSmokePool}};
  // A kind that is not in the table changes without smoke.
  if (const auto pool = pools.find(type); pool != pools.end()) ShowSmoke(pool->second, digits);
}

Routine2Ptr ConvertPresentation::GetEnhanceExpressions(const ModelVisitor& mVisitor,
                                                       const std::shared_ptr<ATKDisplay>& atkDisp) {
  const SkillPtr& skill = mVisitor.ConversionRegistry.Skill;
  if (!skill || !atkDisp) return R::Empty();
  const SkillType into = ConversionRegistry::ConvertSkillTypeToSkillType(skill->Type());
  // The fire wall's bonus is asked for by the acting side, that of other kinds by the converting
  // skill. A bonus of 1 changes nothing, so no expression is shown for it.
  const Decimal bonus = into == SkillType::FIRE_WALL
                            ? mVisitor.EnhancedSkillRegistry.GetFireWallEnhance(mVisitor.TurnRegion)
                            : mVisitor.EnhancedSkillRegistry.Calc(into, *skill).Increase;
  if (bonus == 1) return R::Empty();
  return R::Lazy([=] {
    atkDisp->ResetExpression();
    return atkDisp->GetEnhanceExpression(bonus);
  });
}

Routine2Ptr UndeadExchangeSmoke::Create(std::shared_ptr<DisplayObject> digits) {
  return BattleParticleUtils::LoadOnce("UNDEADSMOKE", 2, [digits](SceneObject& smoke) {
    PutOnNumber(smoke, *digits);
    float direction = 1;
    // The sign flips before it is assigned: the puffs get -1, 1, -1 and so on, and neighbours
    // drift apart.
    for (SceneObject* puff : smoke.Children())
      puff->AddComponent<UndeadExchangeSmoke>().Direction = direction = -direction;
  });
}

void UndeadExchangeSmoke::AntiHeal_Skill_Smoke(DisplayObject& digits) {
  ShowSmoke(PoolId::AntiHeal_Skill_Pool, digits);
}

void UndeadExchangeSmoke::OnUpdate() {
  const Camera* camera = OverlayParticlesCamera::OVLParticleCam();
  if (!camera) return;
  Vector3 at = GetTransform().LocalPosition();
  // Covers a share of the way that is left, so the puff slows down near its goal. With an
  // orthographicSize of 5 the goal is 1, and x goes 0, 0.1, 0.19.
  at.x += Speed * (0.2f * camera->orthographicSize * Direction - at.x);
  GetTransform().SetLocalPosition(at);
}

Routine2Ptr UndeadEffect::Refresh(const GameMaster& game) {
  return R::Func([&game] {
    for (const bool isPlayer : {true, false}) {
      const Region side = isPlayer ? game.PlayersRegion() : game.OpponentsRegion();
      const bool isUndead = std::ranges::any_of(game.TStateMachine().AllSkills, [&](const SkillPtr& skill) {
        return KeepsUndead(*skill, side, game.Model());
      });
      ObjectRef& overlay = StageState<UndeadOverlays>().of[isPlayer];
      // The exchange leaves null, and as the side is not undead the next line moves on. A haze
      // that is still due is kept, so Refresh may be repeated without doubling it.
      if (overlay && !isUndead) std::exchange(overlay, nullptr)->Destroy();
      if (overlay || !isUndead) continue;
      SceneObject& hud = Props::HudBody(isPlayer);
      overlay = &Templates::Get(isPlayer ? "Temp/undead_player" : "Temp/undead_enemy").Clone(&hud);
      EngineUtils::SetLayer(*overlay, hud.layer);
    }
  });
}

Routine2Ptr PenetrateEffect::Create(std::shared_ptr<DisplayObject> digits, bool toEnemy) {
  constexpr float LONGEST_ACTION = 120;
  if (!digits) return R::Empty();
  return BattleParticleUtils::LoadOnce("PEN_EFFECT", LONGEST_ACTION, [=](SceneObject& effect) {
    // Ends the former effect while its reference is still held; the next line overwrites it.
    Destroy();
    StageState<Penetration>() = {&PutOnNumber(effect, *digits), toEnemy};
  });
}

Routine2Ptr PenetrateEffect::ChangeToShockWave() {
  return R::Lazy([] {
    const ObjectRef effect = StageState<Penetration>().effect;
    if (!effect) return R::Empty();
    // Both delays count from here: the wave comes at 0.25 and has 2 left before the whole effect
    // goes.
    effect->Destroy(2.25f);
    return R::Then(0.25f, R::Func(SendShockWave))->EndTime(1);
  });
}

void PenetrateEffect::Destroy() {
  // The reference is cleared as it is taken, so a second call finds nothing to destroy.
  if (const ObjectRef effect = std::exchange(StageState<Penetration>().effect, nullptr)) effect->Destroy();
}

}  // namespace game
