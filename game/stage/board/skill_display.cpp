/*
 * Makes the numbers that skills show on the board and plays their steps: plain values, counts over
 * several places, drains, and attacks that have to behave like skills. The Create functions go
 * through SkillDisplay::Make, which settles style and HP type before a kind adds its own state.
 * Enhancements are first collected by AddEnhance and take effect in a later step. A drain carries
 * two meanings in turn, the loss on the opposite bar and then the heal, and so keeps its enhanced
 * value apart until the heal is prepared.
 */
#include "game/stage/board/skill_display.h"

#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/stage/board/sub_total.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/hud/captions.h"
#include "game/stage/hud/damage_detail_settings.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/pools/battle_cameras.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/protection_values.h"
#include "game/stage/shows/conversions.h"
#include "game/ui/widgets/icons/skill_style.h"

namespace game {

// The default for displays without board effects; the steps handed in are not run.
Routine2Ptr ISkillDisplay::FxOnBoard(Steps) {
  return Routine2::Empty();
}

// --- What all have in common

template <class Kind>
std::shared_ptr<Kind> SkillDisplay::Make(const Look& look, const Setup& setup) {
  const auto made = std::make_shared<Kind>();
  SkillDisplay& display = *made;
  // The reference is bound to the member that was just assigned, not to a temporary, so it stays
  // valid. Without a skill the id is empty.
  const std::string& id = display.skillId_ = look.skill ? look.skill->SkillId : "";
  // A style or type given in the look wins; otherwise both are derived from the skill id.
  const NumberStyle style = look.style ? *look.style : SkillStyle::ToDamageStyle(SkillStyle::SkillIdToStyle(id), id);
  display.Initialize(style, look.type ? *look.type : ToHpModifierType(id), setup);
  if (look.skill) display.AddLabel(SkillNameView::GetSkillNameView(*look.skill, look.skillName));
  // Numbers on the same cell get the same repulsion group through its name. FollowOnHud may
  // replace the group later.
  if (setup.cell) display.repulsionInfo_.GroupId = setup.cell->name;
  return made;
}

std::shared_ptr<SkillDisplay> SkillDisplay::Create(const Look& look, const Setup& setup) {
  return Make<SkillDisplay>(look, setup);
}

void SkillDisplay::SetUpRepulsionForAura(SceneObject* backstagePiece) {
  FollowOnHud(backstagePiece, 4, {0, -50});
}

void SkillDisplay::SetUpRepulsionForDesire(SceneObject* ui) {
  FollowOnHud(ui, 12, {});
}

// Without a HUD part the display keeps its place and the group of its cell. Otherwise the whole
// repulsion info is replaced, which has to happen before the first step of Show copies it.
void SkillDisplay::FollowOnHud(SceneObject* hudPart, float speed, Vector2 offset) {
  if (!hudPart) return;
  Follow(*hudPart, BattleUICamera::Camera());
  repulsionInfo_ = {hudPart->name, speed, offset};
}

Steps SkillDisplay::Show() {
  // The motion is made when the step runs, so settings changed after Show was called still count.
  // It needs both a Sync and a group, and the captured self keeps the display alive until then.
  const auto repel = [self = Self<SkillDisplay>()] {
    if (self->Sync && !self->repulsionInfo_.GroupId.empty())
      self->Sync->Repulsion = std::make_unique<RepulsionMotion>(self->repulsionInfo_);
  };
  return Routine2::Serial(Routine2::Func(repel), DamageDisplay::Show());
}

void SkillDisplay::Destroy() {
  DamageDisplay::Destroy();
}

void SkillDisplay::AddEnhance(Decimal enhance) {
  // Factors multiply: 1.5 and then 2 give 3, played later as one expression. Displays that take no
  // expressions ignore them.
  if (TakesExpressions()) enhance_ = enhance_.value_or(1) * enhance;
}

Routine2Ptr SkillDisplay::EnhanceExpressions() {
  if (!enhance_) return Routine2::Empty();
  return Routine2::Lazy([this, kept = shared_from_this()] {
    // The factor is taken out as it is used. If two routines were built before either ran, the
    // first plays the expression and the second finds nothing, which is why it is tested again
    // here.
    const std::optional<Decimal> enhance = std::exchange(enhance_, std::nullopt);
    if (!enhance) return Routine2::Empty();
    // The sum is recalculated 0.1 after the expression starts, not after it ends. The captured
    // pointer holds the display, since the lambdas use this.
    return Routine2::Parallel(AddExpression(ExpressionType::BONUS)->Multiplication(*enhance, true, false),
                              Routine2::Then(0.1f, Routine2::Lazy([this, kept] { return Calc(); })));
  });
}

std::shared_ptr<SkillDisplay_CellHeal> SkillDisplay_CellHeal::Create(const Look& look, const Setup& setup) {
  const auto display = Make<SkillDisplay_CellHeal>(look, setup);
  display->DmgVO.IsCellHeal = true;
  return display;
}

std::shared_ptr<SoulUSerSkillDisplay> SoulUSerSkillDisplay::Create(const Look& look, const Setup& setup) {
  return Make<SoulUSerSkillDisplay>(look, setup);
}

// --- Counts

std::shared_ptr<SkillDisplay_Count> SkillDisplay_Count::Create(CountType countType, const Look& look,
                                                               const Setup& setup, Places pieces) {
  const auto display = Make<SkillDisplay_Count>(look, setup);
  display->countType_ = countType;
  // The fixed list is wrapped in a function so that FxOnBoard can treat it like the lazy one of
  // SkillDisplay_LimitedCount, whose places are looked up when asked for.
  display->locations_ = [pieces = std::move(pieces)] { return pieces; };
  return display;
}

std::string SkillDisplay_Count::ToTemplateName(CountType countType) {
  constexpr const char* NAMES[] = {"", "B_DMG1", "B_DMG2", "B_HL1", "B_HL2", "B_TB1", "B_PS1", "B_FB1"};
  // The conversion to an unsigned type turns a negative value into a huge one, so a single
  // comparison covers both ends of the table.
  const auto index = static_cast<std::size_t>(countType);
  return index < std::size(NAMES) ? NAMES[index] : "";
}

Routine2Ptr SkillDisplay_Count::FxOnBoard(Steps callback) {
  constexpr float INTERVAL = 0.1f, PARTICLE_TIME = 5;
  const ExpressionPtr count = AddExpression(ExpressionType::BONUS);
  const Places places = Locations();
  // One place or none is not counted out: the expression has been added above, but neither
  // increments nor the callback run.
  if (places.size() <= 1) return Routine2::Empty();
  const std::string particle = ToTemplateName(countType_);
  const Routine2Ptr all = Routine2::Parallel();
  for (std::size_t i = 0; i < places.size(); ++i) {
    const Routine2Ptr one = Routine2::Parallel(count->Increment(true));
    // A place that is gone loses its particle, yet still counts, so the number shown stays right.
    if (places[i] && !particle.empty()) one->Add(BattleParticleUtils::LoadOnto(particle, PARTICLE_TIME, *places[i]));
    // The callback hangs on the last place. With four places the increments start at 0, 0.1, 0.2
    // and 0.3, and the callback at 0.4, without waiting for particles to end.
    if (i + 1 == places.size()) one->Add(Routine2::Then(INTERVAL, callback));
    all->Add(Routine2::Then(INTERVAL * static_cast<float>(i), one));
  }
  return all;
}

std::shared_ptr<SkillDisplay_LimitedCount> SkillDisplay_LimitedCount::Create(CountType countType, const Look& look,
                                                                             const Setup& setup,
                                                                             std::function<Places()> lazyLocation,
                                                                             int calc_max, int enhanced_calc_max) {
  const auto display = Make<SkillDisplay_LimitedCount>(look, setup);
  display->countType_ = countType;
  display->locations_ = std::move(lazyLocation);
  // Equal limits are queued once, so that Calc has one step instead of two.
  if (enhanced_calc_max != calc_max) display->maxValues_.push_back(enhanced_calc_max);
  display->maxValues_.push_back(calc_max);
  return display;
}

// Ignores the argument and uses up one stored limit at the call itself, not when the routine runs.
// With no limit left it does nothing.
Routine2Ptr SkillDisplay_LimitedCount::Calc(std::optional<int>) {
  if (maxValues_.empty()) return Routine2::Empty();
  const int most = maxValues_.front();
  maxValues_.pop_front();
  return SkillDisplay::Calc(most);
}

// --- Drains

std::shared_ptr<SkillDisplay_Drain> SkillDisplay_Drain::Create(Look look, Setup setup, HPBarView* dest_opposite,
                                                               int turnCount, Decimal globalTotal,
                                                               bool forceDrainStyle) {
  // Look and setup are taken by value, so they can be changed here without touching the caller's.
  if (forceDrainStyle) {
    look.style = SkillStyle::SkillIdToStyle("DR_S");
    look.type = HP_ModifierType::DRAIN;
  }
  setup.forceDisplayATK = setup.value > 0;
  const auto display = Make<SkillDisplay_Drain>(look, setup);
  display->destOpposite_ = dest_opposite;
  display->turnCount_ = turnCount;
  display->globalTotal_ = globalTotal;
  // Replaces the number set by Make with the one that protection leaves, so the display starts
  // with the amount really drained.
  display->ShowValue(ProtectionPresentation::ValueWithProtection(display->DmgVO, true));
  return display;
}

void SkillDisplay_Drain::ShowValue(DValue value) {
  if (NumDisp && NumDisp->Num() != DisplayValue(value)) NumDisp->SetNum(DisplayValue(value));
}

DamagePresentationVO SkillDisplay_Drain::Drained() const {
  DamagePresentationVO drained = enhanced_.value_or(DmgVO);
  drained.Type = HP_ModifierType::DRAIN;
  return drained;
}

void SkillDisplay_Drain::AddEnhance(Decimal enhance) {
  // The old factor is read before enhanced_ is overwritten, and the value is computed from the
  // untouched base: base 100 with 1.5 and then 2 gives factor 3 and 300. DmgVO stays as it was
  // until PrepareDrainHeal.
  const Decimal factor = (enhanced_ ? enhanced_->Enhance : 1) * enhance;
  enhanced_ = DmgVO;
  enhanced_->Value_final = DmgVO.Value_base * factor;
  enhanced_->Enhance = factor;
}

Steps SkillDisplay_Drain::Show() {
  const auto self = Self<SkillDisplay_Drain>();
  const auto drain = [self] {
    DamagePresentationVO drained = self->Drained();
    // The HP bar gets the total passed to Create as its final value, not this display's own share.
    drained.ForceFinalValue = self->globalTotal_;
    return self->destOpposite_ ? self->destOpposite_->ShowDrainFX(self->turnCount_, drained) : Routine2::Empty();
  };
  // Read when Show is called, so an enhancement has to be added before that to get its extra
  // pause. The drained value itself is read later, in the lazy step.
  const float delay = enhanced_ ? Setting_DMGDetail_Type3::Instance().Calc_Delay : 0;
  return Routine2::Then(0.2f, Routine2::Lazy(drain), Routine2::Wait(delay), SkillDisplay::Show());
}

// Turns the display from loss to heal, once, whichever of the three callers below comes first. A
// second run would apply protection to an already protected value. Base and final become equal and
// the factor 1, so the enhancement cannot count twice: 100 with factor 1.5 goes on as 150 and 1,
// if protection takes nothing.
void SkillDisplay_Drain::PrepareDrainHeal() {
  if (std::exchange(preparedDrainHeal_, true)) return;
  DmgVO = enhanced_.value_or(DmgVO);
  DmgVO.Value_base = DmgVO.Value_final = ProtectionPresentation::ValueWithProtection(DmgVO, true);
  DmgVO.Type = HP_ModifierType::HEAL;
  DmgVO.Enhance = 1;
  DmgVO.IsHealByDrain = true;
  ShowValue(DmgVO.Value_final);
}

Routine2Ptr SkillDisplay_Drain::HealToPoison(Decimal coefficient) {
  PrepareDrainHeal();
  // The flag is flipped after the preparation, which must still work out the drained amount with
  // the old one. The conversion that follows sees the new one.
  DmgVO.IsConcernedWithPlayersProtection ^= true;
  return SkillDisplay::HealToPoison(coefficient);
}

Routine2Ptr SkillDisplay_Drain::HealToSkillDamage(Decimal coefficient) {
  PrepareDrainHeal();
  DmgVO.IsConcernedWithPlayersProtection ^= true;
  return SkillDisplay::HealToSkillDamage(coefficient);
}

Routine2Ptr SkillDisplay_Drain::GoToHPBar(int turnCount, float delay, bool yAxisOnly) {
  // Has no effect if a conversion has prepared the heal before.
  PrepareDrainHeal();
  return SkillDisplay::GoToHPBar(turnCount, delay, yAxisOnly);
}

// Has to come before the three methods below, which otherwise do nothing or fall back to the plain
// skill display. Without an opposite bar the player's side is used.
void SkillDisplay_Drain::CreateSubTotalDMGDisplayForVanish() {
  const PlayerType side = destOpposite_ ? destOpposite_->PlayerType() : PlayerType::PLAYER;
  dmgDetail_ = SubTotalDMGDisplayFactory::Create(HP_ModifierType::DRAIN, Drained(), side, turnCount_, false);
  dmgDetail_->SetLocation(side);
}

Routine2Ptr SkillDisplay_Drain::DrainEffectForVanish(bool isConvert) {
  if (!dmgDetail_) return Routine2::Empty();
  // A conversion shifts everything by 0.7: the start moves from 0.8 to 0.1 and the end time from 1
  // to 0.3, or from 1.3 to 0.6 when enhanced.
  const float earlier = isConvert ? 0.7f : 0;
  return Routine2::Then(0.8f - earlier, dmgDetail_->Show())->EndTime((enhanced_ ? 1.3f : 1) - earlier);
}

Vector2 SkillDisplay_Drain::GetVanishingTargetScreenPosition(Vector2 offset) const {
  if (!dmgDetail_) return SkillDisplay::GetVanishingTargetScreenPosition(offset);
  const BitmapFontDisplay& number = *dmgDetail_->NumDisp;
  // The number's x and y are relative to its parent, so the parent does the conversion.
  return number.parent()->localToGlobal(Vector2{number.x, number.y - 20} + offset);
}

Routine2Ptr SkillDisplay_Drain::DamageVanishing() {
  if (!dmgDetail_) return SkillDisplay::DamageVanishing();
  return DamageVanishingDisplay::DamageVanishingExplodingEffect(dmgDetail_->NumDisp, VanishType::VANISH_DRAIN);
}

// --- Attacks among the skills' numbers

Routine2Ptr ATKDisplayToHealDisplayAdapter::EnhanceExpressions() {
  // The number belongs to an attack, so its enhancements come from there and not from a factor
  // collected by AddEnhance.
  return ConvertPresentation::GetEnhanceExpressions(mVisitor_, atk_);
}

void SkillDisplay_NoSkill::SetPosition(float toX, float toY) {
  if (DMGDisp) DMGDisp->SetPosition(toX, toY);
}

// Position and vanishing are passed on to the attack's own display. Without one, the offset alone
// is returned as the position.
Vector2 SkillDisplay_NoSkill::GetVanishingTargetScreenPosition(Vector2 offset) const {
  return DMGDisp ? DMGDisp->GetVanishingTargetScreenPosition(offset) : offset;
}

Routine2Ptr SkillDisplay_NoSkill::DamageVanishing() {
  return DMGDisp ? DMGDisp->DamageVanishing() : Routine2::Empty();
}

}  // namespace game
