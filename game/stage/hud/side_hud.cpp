/*
 * Drives one side's battle HUD by setting animator parameters, handing calls on to the HP bar and
 * its effects, and finding the hand slot that a card, skill or aura belongs to. The slots have to
 * be filled first, then TakeParts binds the bar and the icon list that the other methods
 * dereference. Slot lookups go through FindPiece, which prefers shown slots to hidden ones.
 * Changes to what guards the bar are noted in its effects object and brought to the screen through
 * ShowFx. Effects started with PlayTrigger share one queue per HUD and play in turn.
 */
#include "game/stage/hud/side_hud.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/run/time.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/senki.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/stage/hud/hp_bar_effects.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/side_counters.h"

namespace game {
namespace {

constexpr float HEAVY_DAMAGE = 0.3f, NORMAL_DAMAGE = 0.15f;
// Upper limit for one trigger, so that an animation state that does not end cannot hold up the
// queue behind it.
constexpr double LONGEST_TRIGGER = 3;  // seconds

bool IsCompositeAuraChild(const Skill& skill) {
  return skill.IsAura() && skill.IsCompositeChild();
}

// Until the layer's state has ended or begun anew.
Steps WatchTrigger(Handle<Animator> animator, std::string trigger, std::string layerName) {
  if (!animator) co_return;
  const int layer = animator->GetLayerIndex(layerName);
  const double giveUpAt = GameTime().Time() + LONGEST_TRIGGER;
  animator->SetTrigger(trigger);
  // Two frames let the animator take up the trigger. Read earlier, the time could still be that of
  // the previous state, perhaps already past 1, and the loop would end at once.
  co_yield NEXT_FRAME;
  co_yield NEXT_FRAME;
  // The handle is tested again on each pass, because the HUD can vanish or be switched off between
  // two frames.
  for (float before = 0; animator && animator->IsActiveAndEnabled() && GameTime().Time() < giveUpAt;) {
    const float now = animator->GetState(layer).normalizedTime;
    // A time that falls means that the state was left or restarted: after 0.4 and 0.7, a reading
    // of 0.1 stops the loop. A state that simply runs out stops it by reaching 1.
    if (now < std::exchange(before, now) || now >= 1) break;
    co_yield NEXT_FRAME;
  }
}

}  // namespace

int Thousandths(const Decimal& factor) {
  // 1.2345 gives 1234, the same as 1.2349, so factors that differ only past the third decimal
  // count as equal.
  return (factor * 1000).ToInt();
}

// Needs every entry of pieces_ to be set already, since each one is emptied here without a null
// test.
void IBattleUI::TakeParts(SceneObject& hpBar, SceneObject& totalDamage, SceneObject& statusIcons) {
  hpbar_ = &AddTo<HPBarView>(hpBar);
  hpbar_->owner = this;
  hpbar_->totalDamageView = &AddTo<TotalDamageView>(totalDamage);
  iconStatus_ = &AddTo<SkillStatusIconListView>(statusIcons);
  for (IBackStagePiece* piece : pieces_) piece->Remove();
  SetHPRate(1);
}

// Screen pixels are divided by the scale to get the HUD's own units: 60 pixels at a scale of 2
// raise it by 30. The shift is added to the present position, so a second call raises it again.
void IBattleUI::KeepOffScreenEdge(float pixels) {
  if (pixels != 0)
    Rect().SetAnchoredPosition(Rect().AnchoredPosition() + Vector3{0, pixels / SwfUtils::fluidScale(), 0});
}

// --- as a whole

void IBattleUI::SetMode(GameMode mode) {
  GetAnimator().SetBool("isPvP", mode == GameMode::PVP || mode == GameMode::PLAYBACK);
}

void IBattleUI::SetEnv(Env env) {
  GetAnimator().SetBool("isHeaven", env == Env::HEAVEN);
}

void IBattleUI::SetupHPBar(const BattleDeck& deck) {
  Hpbar().Initialize(deck.CurrentHP, deck.TotalHP, deck.OriginalTotalHP,
                     IsPlayers() ? PlayerType::PLAYER : PlayerType::OPPONENT, deck.CurrentExtraHp());
}

void IBattleUI::Show() {
  GetAnimator().SetBool("isShow", true);
}

void IBattleUI::Hide(bool isCompletely) {
  if (isCompletely) GetAnimator().SetTrigger("Gone");
  GetAnimator().SetBool("isShow", false);
}

// Reads back the flag set by Show, Hide or Reset. It tells what was last asked for, not whether
// the animation has finished.
bool IBattleUI::IsShow() const {
  return GetAnimator().GetBool("isShow");
}

void IBattleUI::Reset() {
  IconStatus().Clear();
  Hpbar().Reset();
  SetHPRate(1);
  GetAnimator().SetTrigger("reset");
  GetAnimator().SetBool("isShow", false);
  // Only shown slots are reset; ClearEffect, in contrast, goes through the hidden ones too.
  for (IBackStagePiece* piece : ShownPieces()) piece->Reset();
}

void IBattleUI::ClearEffect() {
  if (!Object().ActiveInHierarchy()) return;
  for (IBackStagePiece* piece : pieces_) piece->ClearEffect();
}

// --- reactions

void IBattleUI::SetHPRate(float rate) {
  GetAnimator().SetFloat("HP", rate);
}

Routine2Ptr IBattleUI::ShowEffect(BattleUIAction act, bool fromChat) {
  const bool isQuiet = fromChat && act == BattleUIAction::EFFECT_INCREASE;
  // The trigger's name comes from the enumerator, DAMAGE_HEAVY becoming "damage_heavy", so
  // renaming a value of BattleUIAction also changes the trigger that the animator must know. The
  // name is settled now, but the trigger fires when the routine is played.
  const std::string trigger = isQuiet ? "effect_increase_without_ui" : ToLower(EnumName(act));
  return Func([this, trigger] { GetAnimator().SetTrigger(trigger); });
}

Routine2Ptr IBattleUI::DamageEffect(float per) {
  using enum BattleUIAction;
  // Both bounds are exclusive: 0.31 is heavy, exactly 0.3 is normal, and 0.15 or less is weak.
  return ShowEffect(per > HEAVY_DAMAGE ? DAMAGE_HEAVY : per > NORMAL_DAMAGE ? DAMAGE_NORMAL : DAMAGE_WEAK);
}

Routine2Ptr IBattleUI::PlayTrigger(std::string trigger, Steps parallelRoutine, std::string_view layerName) {
  // The layer's name is copied because the watcher runs on over later frames, when the caller's
  // text may be gone.
  const Steps watcher = WatchTrigger(&GetAnimator(), std::move(trigger), std::string(layerName));
  // The turn ends when both the trigger's animation and its companion are done, so a long
  // companion also delays the next effect. Without a companion an empty routine takes its place.
  return ToRoutine(
      PlayInTurn(this, Routine2::Parallel(watcher, parallelRoutine ? parallelRoutine : Routine2::Empty())));
}

Routine2Ptr IBattleUI::PlayTrigger(ExpressionType type) {
  // Every type other than BONUS plays the decrease.
  return PlayTrigger(type == ExpressionType::BONUS ? "effect_increase" : "effect_decrease");
}

// The queue holds its groups weakly: one that is stopped or dropped leaves it by itself.
Steps IBattleUI::PlayInTurn(Handle<IBattleUI> hud, Routine2Ptr group) {
  // Groups play in the order in which they are put in here. With the HUD gone, the group is not
  // queued and does not wait.
  if (hud) hud->playTriggerQueue_.push_back(group);
  // The raw pointer serves only for comparison with the head of the queue and is not dereferenced.
  const Routine2Ptr turn = WaitWhile("the turn of a HUD's effect", [hud, own = group.get()] {
    if (!hud) return false;
    // Expired and empty groups are swept out before the head is read; otherwise one abandoned
    // halfway would block all those behind it.
    std::erase_if(hud->playTriggerQueue_,
                  [](const auto& queued) { return queued.expired() || queued.lock()->IsEmpty(); });
    return hud->playTriggerQueue_.front().lock().get() != own;
  });
  while (turn->MoveNext()) co_yield NEXT_FRAME;
  while (group->MoveNext()) co_yield NEXT_FRAME;
}

// --- the hand

std::vector<IBackStagePiece*> IBattleUI::ShownPieces() const {
  std::vector<IBackStagePiece*> shown;
  std::ranges::copy_if(pieces_, std::back_inserter(shown), &IBackStagePiece::IsShown);
  return shown;
}

// A card that has come back into the hand is also known to the slot that it once left.
IBackStagePiece* IBattleUI::FindPiece(const std::function<bool(const IBackStagePiece&)>& matches) const {
  // Two passes, shown slots first. If a card left slot 0 and came back into slot 2, both hold its
  // id, and slot 2 is found although slot 0 comes earlier.
  for (const bool isShown : {true, false}) {
    for (IBackStagePiece* piece : pieces_)
      if (piece->IsShown() == isShown && matches(*piece)) return piece;
  }
  return nullptr;
}

IBackStagePiece* IBattleUI::GetBackStagePieceByUqID(std::string_view uqid) const {
  return FindPiece([&](const IBackStagePiece& piece) { return piece.CardUqId() == uqid; });
}

IBackStagePiece* IBattleUI::GetBackStagePieceBySkillUqId(std::string_view auraUqId) const {
  // A slot knows the id of its primary skill, while an aura's id may carry postfixes. They are
  // taken off one after the other, each test looking at what the step before has left, so the
  // order matters.
  std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(auraUqId);
  if (HasSengekiPostfix(uqId)) uqId = TrimSengekiSkillUqIDPostfix(uqId);
  if (IsStellarStreamChild(uqId)) uqId = TrimStellarStreamChildUqIDPostfix(uqId);
  return FindPiece([&](const IBackStagePiece& piece) { return piece.SkillUqIdPrimary() == uqId; });
}

int IBattleUI::GetIndex(std::string_view uqid) const {
  const auto place = std::ranges::find(pieces_, GetBackStagePieceByUqID(uqid));
  // 0 is also the index of the first shown piece, so the result alone does not tell whether the
  // card was found.
  if (place == pieces_.end()) return 0;
  // Counts the shown slots in front of it: with slot 1 hidden and the others shown, the card in
  // slot 3 has index 2.
  return static_cast<int>(std::ranges::count_if(pieces_.begin(), place, &IBackStagePiece::IsShown));
}

// Gives real slot numbers, from 0 to 3, unlike GetIndex, which skips hidden slots.
std::vector<int> IBattleUI::GetBlankIndices() const {
  std::vector<int> blanks;
  for (int slot = 0; slot < SLOT_COUNT; ++slot)
    if (!pieces_[slot]->IsShown()) blanks.push_back(slot);
  return blanks;
}

Routine2Ptr IBattleUI::ShowPieceByCardUqId(std::string_view cardUqId, bool reqPopupAnim, float delay, bool withSE,
                                           bool withRichVoice) {
  IBackStagePiece* piece = GetBackStagePieceByUqID(cardUqId);
  return piece ? piece->Show(delay, reqPopupAnim, withSE, withRichVoice) : Routine2::Empty();
}

void IBattleUI::DrawOut(std::string_view cardUqId) {
  if (IBackStagePiece* piece = GetBackStagePieceByUqID(cardUqId)) piece->DrawOut();
}

void IBattleUI::RemoveBackStagePiece(std::string_view uqid) {
  if (IBackStagePiece* piece = GetBackStagePieceByUqID(uqid)) piece->Remove();
}

IBackStagePiece* IBattleUI::LockPiecesExcept(std::string_view uqid, bool useIcon) {
  IBackStagePiece* free = GetBackStagePieceByUqID(uqid);
  // Hidden slots are locked as well. If no slot has this id, free is null and all four end up
  // locked.
  for (IBackStagePiece* piece : pieces_) piece == free ? piece->UnLock() : piece->Lock(useIcon);
  // For an unknown id the caller gets the first slot, which has just been locked.
  return free ? free : pieces_.front();
}

// The empty slots too: the next card would find its slot locked.
void IBattleUI::UnLockPieces() {
  for (IBackStagePiece* piece : pieces_) piece->UnLock();
}

Routine2Ptr IBattleUI::UpdateConfuseEffect(const std::vector<std::string>& confusedUqId) {
  return ParallelOver(confusedUqId, [this](const std::string& uqid) {
    IBackStagePiece* piece = GetBackStagePieceByUqID(uqid);
    return piece ? piece->Confuse() : Routine2::Empty();
  });
}

void IBattleUI::HideConfuseEffect() {
  for (IBackStagePiece* piece : ShownPieces()) piece->ClearConfusion();
}

int IBattleUI::SlotOfAura(const Skill& aura) const {
  // The child of a composite aura gets no slot even if its id would match one; IsShowingAuraEffect
  // relies on this.
  if (IsCompositeAuraChild(aura)) return -1;
  const IBackStagePiece* owner = FindPiece([&](const IBackStagePiece& piece) {
    // An empty id is contained in every text, so without the first test a slot with no skill would
    // claim any aura.
    return !piece.SkillUqIdPrimary().empty() && Contains(aura.UqId(), piece.SkillUqIdPrimary());
  });
  return owner ? static_cast<int>(std::ranges::find(pieces_, owner) - pieces_.begin()) : -1;
}

bool IBattleUI::IsShowingAuraEffect(const Skill& aura) const {
  const int slot = SlotOfAura(aura);
  // Here -1 has two meanings: a composite child counts as showing, so nobody waits for a display
  // of its own, while an aura without a slot counts as not showing.
  return slot < 0 ? IsCompositeAuraChild(aura) : pieces_[slot]->IsShowingAura();
}

Routine2Ptr IBattleUI::AddAuraDisplay(const Skill& aura) {
  // The shared pointer keeps the skill alive until the routine is played. The slot is looked up
  // only then, so changes to the hand in between are respected.
  return Func([this, aura = aura.shared_from_this()] {
    if (const int slot = SlotOfAura(*aura); slot >= 0) pieces_[slot]->ShowAura();
  });
}

Routine2Ptr IBattleUI::HideAuraDisplay(const Skill& skill) {
  // Unlike in AddAuraDisplay, the slot is chosen at the call and not when the routine is played.
  // The skill's id must begin with that of the slot, not merely contain it.
  IBackStagePiece* owner = FindPiece([&](const IBackStagePiece& piece) {
    return !piece.SkillUqIdPrimary().empty() && skill.UqId().starts_with(piece.SkillUqIdPrimary());
  });
  return owner ? Func([owner] { owner->HideAura(); }) : Routine2::Empty();
}

// Hidden slots are searched too; those without a curse display are passed over.
bool IBattleUI::ContainsCurseStatus(CurseDisplayStatus status) const {
  return FindPiece(
      [&](const IBackStagePiece& piece) { return piece.CurseDisplay() && piece.CurseDisplay()->Status() == status; });
}

Routine2Ptr IBattleUI::CurseEffect(std::string_view targetUqId, int curseAmount) {
  IBackStagePiece* piece = GetBackStagePieceByUqID(targetUqId);
  return piece ? piece->Curse(curseAmount) : Routine2::Empty();
}

Routine2Ptr IBattleUI::CurseDamage(std::string_view targetUqId, const Decimal& curseDamage) {
  IBackStagePiece* piece = GetBackStagePieceByUqID(targetUqId);
  return piece ? piece->CurseDamage(curseDamage) : Routine2::Empty();
}

Routine2Ptr IBattleUI::RemoveCurse(std::string_view targetUqId) {
  IBackStagePiece* piece = GetBackStagePieceByUqID(targetUqId);
  return piece ? piece->RemoveCurse() : Routine2::Empty();
}

Routine2Ptr IBattleUI::ShiftCurseEffect(std::string_view targetUqId, int shiftCurseAmount) {
  IBackStagePiece* piece = GetBackStagePieceByUqID(targetUqId);
  if (!piece || !piece->CurseDisplay()) return Routine2::Empty();
  // Curse receives the amount that remains, not the difference: with 5 on the piece and a shift of
  // 2 it gets 3.
  return piece->Curse(piece->CurseDisplay()->CurrentCurseAmount() - shiftCurseAmount);
}

// --- what guards the bar

void IBattleUI::AddProtectionCounterSkill(const SkillPtr& skill, const SkillActivityRegistry& activity) {
  // A skill that is prevented or dead is not entered. Removal makes no such test, so a skill that
  // has died since can still be taken out.
  if (!activity.IsPrevented(*skill) && !activity.IsDead(*skill)) Hpbar().HpBarFx().AddKeepSkill(skill, activity);
}

void IBattleUI::RemoveProtectionCounterSkill(const SkillPtr& skill, const SkillActivityRegistry& activity) {
  Hpbar().HpBarFx().RemoveKeepSkill(skill, activity);
}

void IBattleUI::AddTemporaryFx(AntiDamageInterest interest, AntiDamageType type) {
  Hpbar().HpBarFx().AddTemporaryFx(interest, type);
}

void IBattleUI::RemoveTemporaryFx(AntiDamageInterest interest, AntiDamageType type) {
  Hpbar().HpBarFx().RemoveTemporaryFx(interest, type);
}

Routine2Ptr IBattleUI::RefreshDeadAuraFx(const SkillActivityRegistry& activity) {
  // The update must come before ShowFx, which asks for the state of the effects while it builds
  // its routine. The same holds for the two methods below.
  Hpbar().HpBarFx().UpdateDeadAuras(activity);
  return ShowFx();
}

Routine2Ptr IBattleUI::RefreshKeepSkillFx(const SkillActivityRegistry& activity) {
  Hpbar().HpBarFx().UpdateKeepFx(activity);
  return ShowFx();
}

Routine2Ptr IBattleUI::RefreshAllFx(const SkillActivityRegistry& activity) {
  Hpbar().HpBarFx().UpdateAllFx(activity);
  return ShowFx();
}

Routine2Ptr IBattleUI::ShowFx() {
  const Routine2Ptr effects = Hpbar().HpBarFx().ShowFx();
  // Whether there is a counter effect is read now, when the routine is built; StatusIconEscape
  // asks again when its turn comes, after the effects and counters have played.
  const Routine2Ptr counters =
      SideCounters::UpdateAnchor(TokenLocation::COUNTER, IsPlayers(), Hpbar().HpBarFx().HasCounterFx());
  return Routine2::Serial(effects, counters, Func([this] { StatusIconEscape(); }));
}

void IBattleUI::ClearFx() {
  Hpbar().HpBarFx().ClearFx();
  SideCounters::ClearView();
  // Has to follow the clearing of the bar's effects, or the flag would still be set from the old
  // ones and the icons would stay aside.
  StatusIconEscape();
  HideBarrier();
}

void IBattleUI::StatusIconEscape() {
  GetAnimator().SetBool("statusIconEscape", Hpbar().HpBarFx().HasCounterFx());
}

}  // namespace game
