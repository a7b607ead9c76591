/*
 * Chooses the icons, colours, captions and effects that show a skill, and plays the short effects
 * itself. Board effects, invoke effects and status icons go from a skill id through
 * SkillAssetMapper to an asset id, which the modes of the battle, such as stellar streams and
 * horoscopes, may then replace with a variant. Particles of appearing skills are noted in the
 * stage state, so that EndAppearParticles can give them back early.
 */
#include "game/stage/shows/skill_looks.h"

#include "engine/base/text.h"
#include "game/base/scene_objects.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/dragon_blood.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/damage_display.h"
#include "game/stage/hud/captions.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/star_skills.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

constexpr float AROUND_A_FIGURE = 1.7f;  // the effects are described at the size of a cell

// Each particle is kept with the pool that it came from, since the pool depends on the skill's
// asset and cannot be told from the particle here.
struct AppearedParticles {
  std::vector<std::pair<SceneObjectPool*, const SceneObject*>> all;
};

// The stellar stream variant is chosen first, and the horoscope group then works on that result,
// not on the plain id.
std::string InGroupVariant(std::string_view assetId, const ISkillDef& skill) {
  return HoroscopePresentation::ToHoroscopeGroupAssetID(
      StellarStreamPresentation::ToStellarStreamAssetID(assetId, skill), skill);
}

}  // namespace

// With "DAY#NIGHT", index 1 gives "NIGHT", while 2 and -1 both fall back to "DAY".
std::string VariantOf(std::string_view variants, int index) {
  const std::vector<std::string> parts = Split(variants, "#");
  if (parts.empty()) return {};
  return parts[index >= 0 && index < std::ssize(parts) ? index : 0];
}

// The id's prefix decides before the type does, so an element skill never reaches the two lookups
// below.
SkillColor SkillPresentation::ToSkillColor(const ISkillDef& skill) {
  if (skill.Id.starts_with("RA_") || skill.Id.starts_with("RSN"))
    return ElementPresentation::ToElementSkillColor(skill.Id);
  if (skill.Type == SkillType::STELLARSTREAM) return StellarStreamPresentation::ToStellarStreamSkillColor(skill);
  return HoroscopePresentation::ToHoroscopeGroupSkillColor(skill);
}

// The horoscope is asked last, with the finished asset id and not with the skill id.
std::string SkillPresentation::GetSkillStatusIconId(const ISkillDef& skill, std::string_view statusIconUqId) {
  const std::string id =
      SkillAssetMapper::GetSkillAssetId(ToStatusIconAssetId(skill, statusIconUqId), SkillAssetType::STATUS_ICON);
  return HoroscopePresentation::ToHoroscopeAssetID(id, skill);
}

// The first case that fits wins, so the children of reversal skills are told apart before dragon
// blood is considered.
std::string SkillPresentation::ToStatusIconAssetId(const ISkillDef& skill, std::string_view statusIconUqId) {
  if (IsChildHealOfReversalHeal(skill)) return "RH_S";
  if (IsChildDamageOfReversalEnergy(skill)) return "RE_S";
  // A dragon blood skill can have other icons too; only the one with the dragon blood id shows
  // gain or consumption, the others go on to the ordinary lookup.
  if (IsDragonBlood(skill) && statusIconUqId == StatusIconPresentation::GetDragonBloodUqId(skill)) {
    return skill.Type == SkillType::HEAL || skill.Type == SkillType::PROTECTION ? "DB_GAIN" : "DB_CONSUME";
  }
  return HoroscopePresentation::ToHoroscopeGroupChildSkillID(skill);
}

// A composite child borrows the effect of its parent, but the variant is still chosen by the child
// itself.
std::string SkillPresentation::GetBoardEffectId(const Skill& skill) {
  return InGroupVariant(GetBoardEffectId(skill.IsCompositeChild() ? skill.ParentSkillId() : skill.Id()), skill);
}

std::string SkillPresentation::GetBoardEffectId(std::string_view skillId) {
  // A watcher shares the effect of the skill it watches: "X_lifetime_watcher" is looked up as "X".
  return SkillAssetMapper::GetSkillAssetId(Replace(skillId, "_lifetime_watcher", ""), SkillAssetType::BOARD_EFFECT);
}

Routine2Ptr SkillPresentation::AppearParticle(const ISkillDef& skill, GameBoardCellView& cell) {
  // The skill is cloned and the cell held by a handle because the body runs only when the routine
  // is played, when either may be gone.
  return Routine2::Lazy([skill = skill.Clone(), cell = Handle<GameBoardCellView>(&cell)]() -> Steps {
    const std::string plain = SkillAssetMapper::GetSkillAssetId(skill->Id, SkillAssetType::INVOKE_EFFECT);
    const std::string id = InGroupVariant(DesirePresentation::ToDesireAssetId(plain, skill.get()), *skill);
    SceneObjectPool& pool = BattleObjectPool::GetPool(SkillAssetType::INVOKE_EFFECT, id);
    // The cell is tested first, so that no particle leaves the pool without a place to go.
    SceneObject* particle = cell ? pool.New() : nullptr;
    if (!particle) return Routine2::Empty();
    cell->SetSkillInvokeEffectPosition(*particle);
    EngineUtils::SetLayer(*particle, StageLayer::MARKS);
    ElementPresentation::ToElementalSkillParticle(*particle, *skill);
    particle->transform.SetLocalScale(Vector3::One() * AROUND_A_FIGURE);
    particle->SetActive(true);
    ReturnToPool::After(3, *particle, pool);
    StageState<AppearedParticles>().all.emplace_back(&pool, particle);
    return Routine2::WaitOneFrame();
  });
}

void SkillPresentation::EndAppearParticles() {
  // The list is emptied before the particles go back, so a second call finds nothing to return.
  for (const auto& [pool, particle] : std::exchange(StageState<AppearedParticles>().all, {})) pool->Return(particle);
}

Routine2Ptr SkillPresentation::ShowTrapEffectText(SkillDefPtr skill) {
  // The wait comes before Init, so that an earlier caption is not replaced while it still shows.
  return Routine2::Serial({Routine2::WaitOneFrame(),
                           WaitWhile("the caption before a trap's", SkillEffectTextView::Showing),
                           Routine2::Func([skill] {
                             if (!SkillEffectTextView::Init(*skill, false, true)) return;
                             StartStageRoutine(SkillEffectTextView::PlayOneShoot(0, 0.4f, 0.7f));
                           })});
}

Routine2Ptr SkillPresentation::ShowCellEffectDisplay(std::string_view captionId) {
  if (captionId.empty()) return Routine2::Empty();
  // The text is looked up at once, while the view captionId is still valid; the label is made only
  // when the routine is played, and the routine lasts as long as the label does.
  return Routine2::Lazy([text = SkillAssetMapper::GetSkillAssetId(captionId, SkillAssetType::TEXT)]() -> Steps {
    const std::shared_ptr<SkillEffectName> label = SkillEffectName::Create(text);
    if (!label) return Routine2::Empty();
    SwfUtils::AddToDisplayList(label, true, Layer::CONTENT);
    label->x = std::floor(Props::ScreenSize().x / 2);
    label->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT + 340 * SwfUtils::fluidScale();
    return label->PlayOneShoot(0, 0.2f, 0.5f);
  });
}

}  // namespace game
