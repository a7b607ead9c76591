/*
 * Runs the player's side of the battle display: the hand's pieces with their status panels, the
 * cursors, the skill name plates and the notice of the connection. Initialize loads the view,
 * whose SetReference ties each piece to the panel of the same slot, and then adds the name plates.
 * After that AddBackStagePiece fills a slot, and the other methods go over the slots, mostly
 * passing by those whose piece is not shown. Methods that return a routine often read the state
 * and choose their slots when called, and leave only the showing to the routine.
 */
#include "game/stage/hud/player_hud.h"

#include "game/base/view/layout_utils.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/buff_registry.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/stage/hud/captions.h"
#include "game/stage/hud/notices.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

// Pieces, panels, cursors and name plates are runs with one entry per slot of the hand, and the
// values give only the first: cursors take 11 to 14, name plates 16 to 19. SLOT_COUNT must fit
// these gaps of four.
enum PlayerSlot {
  PLAYERS_PIECES = 0,
  PLAYERS_PANELS = 4,
  PLAYERS_HP_BAR = 8,
  PLAYERS_STATUS_ICONS,
  PLAYERS_NOTICE,
  PLAYERS_CURSORS,
  PLAYERS_STAMP_BUTTON = 15,
  PLAYERS_NAME_PLATES,
  PLAYERS_TOTAL_DAMAGE = 20
};

constexpr float PIECE_INTERVAL = 0.1f;

}  // namespace

Routine2Ptr PlayerUIView::Initialize(SceneObject& parent) {
  const auto createNamePlates = [] {
    const Routine2Ptr plates = Routine2::Parallel();
    // Lazy, because the slots exist only once the view has loaded. If that failed there is no
    // instance, and nothing is added.
    for (int slot = 0; Instance() && slot < SLOT_COUNT; ++slot) {
      SceneObject& host = Instance()->Slot(PLAYERS_NAME_PLATES + slot);
      // Another Initialize on an existing view finds the plates in place and adds no second set.
      if (!host.GetComponentInChildren<SkillNameView>(true)) plates->Add(SkillNameView::Create(host));
    }
    return plates;
  };
  return Routine2::Serial(TheView<PlayerUIView>::Create("ui/battle/player", "PlayerUI", parent),
                          Routine2::Lazy(createNamePlates));
}

void PlayerUIView::Finalizer() {
  TheView<PlayerUIView>::Destroy();
}

PlayerUIView* PlayerUIView::Instance() {
  return TheView<PlayerUIView>::Get();
}

void PlayerUIView::SetReference() {
  Rect().SetAnchors({0.5f, 0}, {0.5f, 0});
  Rect().SetAnchoredPosition({});
  KeepOffScreenEdge(LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT);
  for (int slot = 0; slot < SLOT_COUNT; ++slot) {
    PieceView& piece = AddTo<PieceView>(Slot(PLAYERS_PIECES + slot));
    // The piece leads to its panel from here on; the methods below reach the panels through
    // Status.
    piece.Status = &AddTo<PieceStatusView>(Slot(PLAYERS_PANELS + slot));
    pieces_[slot] = &piece;
  }
  TakeParts(Slot(PLAYERS_HP_BAR), Slot(PLAYERS_TOTAL_DAMAGE), Slot(PLAYERS_STATUS_ICONS));
  AddTo<CommunicationNoticeView>(Slot(PLAYERS_NOTICE));
}

KWButton& PlayerUIView::StampButton() const {
  return Slot<KWButton>(PLAYERS_STAMP_BUTTON);
}

PieceView& PlayerUIView::GetPiece(int pos) const {
  // SetReference puts only PieceViews into the array, which the cast relies on. A position outside
  // it throws, and so does a negative one, as it becomes a huge index.
  return static_cast<PieceView&>(*pieces_.at(static_cast<std::size_t>(pos)));
}

std::vector<PieceView*> PlayerUIView::GetPieces() const {
  std::vector<PieceView*> pieces;
  for (int slot = 0; slot < SLOT_COUNT; ++slot) pieces.push_back(&GetPiece(slot));
  return pieces;
}

std::vector<PieceStatusView*> PlayerUIView::StatusDisplays() const {
  std::vector<PieceStatusView*> panels;
  for (const PieceView* piece : GetPieces()) panels.push_back(piece->Status.Get());
  return panels;
}

void PlayerUIView::LockPieces(bool useIcon) {
  for (IBackStagePiece* piece : pieces_) piece->Lock(useIcon);
}

void PlayerUIView::StartBlinkBSSkillIcon(std::string_view uqid) {
  // The id may belong to no piece, and then nothing blinks.
  if (auto* piece = static_cast<PieceView*>(GetBackStagePieceByUqID(uqid))) piece->Status->StartBlinkBSSkillIcon();
}

void PlayerUIView::StopBlinkBSSkillIcon() {
  for (PieceStatusView* panel : StatusDisplays()) panel->StopBlinkBSSkillIcon();
}

void PlayerUIView::Reset() {
  IBattleUI::Reset();
  for (PieceStatusView* panel : StatusDisplays()) panel->Object().SetActive(false);
  ClearEffect();
}

Routine2Ptr PlayerUIView::Win() {
  return ParallelOver(pieces_, [](IBackStagePiece* piece) { return piece->Win(); });
}

Routine2Ptr PlayerUIView::Lose() {
  // Fires as soon as Lose is called, while the pieces wait for the returned routine to run.
  GetAnimator().SetTrigger("Lose");
  return ParallelOver(pieces_, [](IBackStagePiece* piece) { return piece->Lose(); });
}

Routine2Ptr PlayerUIView::AddBackStagePiece(const HandCard& card) {
  PieceView& piece = GetPiece(card.emptySlotIndex);
  // Card and panel are set at once, before the returned routine runs. The card must name a slot
  // within the hand, or GetPiece throws.
  piece.SetPiece(card);
  const SkillBadgeRegistry& badges = BattleBadges();
  const auto [primary, secondary] = badges.UqIdToCardId(card.uqid);
  piece.Status->SetUp(card, badges.GetSkillBadgeType(primary, true), badges.GetSkillBadgeType(secondary, false));
  return piece.BuildTumbnail();
}

// At most one speaks: the first that has a voice.
Routine2Ptr PlayerUIView::ShowAllPieces(bool reqPopupAnim, bool withSE, bool withVoice) {
  const Routine2Ptr all = Routine2::Parallel();
  for (int slot = 0; slot < SLOT_COUNT; ++slot) {
    PieceView& piece = GetPiece(slot);
    if (!piece.IsShown()) continue;
    // The delay follows the slot, not the count of pieces shown: slot 2 waits 0.2 seconds even if
    // slot 1 is empty.
    all->Add(piece.Show(static_cast<float>(slot) * PIECE_INTERVAL, reqPopupAnim, withSE, withVoice));
    // Stays true past pieces without a voice and turns false after the first that has one.
    withVoice = withVoice && piece.VoiceId().empty();
  }
  return all;
}

void PlayerUIView::ShowCursor() {
  for (int slot = 0; slot < SLOT_COUNT; ++slot)
    Slot(PLAYERS_CURSORS + slot).SetActive(pieces_[slot]->IsShown() && !pieces_[slot]->IsLock());
  GetAnimator().SetBool("isShowCursor", true);
}

void PlayerUIView::HideCursor() {
  GetAnimator().SetBool("isShowCursor", false);
}

Routine2Ptr PlayerUIView::SetATKBonus(const BuffRegistry& buff, ExpressionType type, bool includeClockBombBuff) {
  const bool isPenalty = type == ExpressionType::PENALTY;
  const Routine2Ptr panels = Routine2::Parallel();
  bool isEffectDue = false;
  for (const PieceView* piece : GetPieces()) {
    if (!piece->IsShown()) continue;
    const Decimal factor =
        isPenalty ? buff.GetDebuff(piece->CardUqId()) : buff.GetBuff(piece->CardUqId(), includeClockBombBuff);
    // Panels that already have this factor are left out, compared in thousandths so that tiny
    // differences start no count.
    if (Thousandths(factor) == Thousandths(isPenalty ? piece->Status->Debuff() : piece->Status->Buff())) continue;
    panels->Add(piece->Status->SetATKBonus(factor, type));
    // A factor that goes back to 1 is counted on its panel, but does not by itself call for the
    // effect over the whole HUD.
    isEffectDue |= Thousandths(factor) != 1000;
  }
  if (!isEffectDue) return panels;
  return PlayTrigger(type == ExpressionType::BONUS ? "effect_increase" : "effect_decrease", panels)
      ->EndTime(EFFECT_END_TIME);
}

Routine2Ptr PlayerUIView::SetCoercion(const BuffRegistry& buff, ExpressionType type) {
  const Routine2Ptr panels = Routine2::Parallel();
  bool isEffectDue = false;
  for (const PieceView* piece : GetPieces()) {
    // Capped before the comparison, as the panel stores the capped value: 12000 against a stored
    // 9999 would otherwise look like a change at every call.
    const int coercion = std::min(buff.GetCoercion(piece->CardUqId()), PieceStatusView::MAX_COERCION);
    if (!piece->IsShown() || coercion == piece->Status->Coercion()) continue;
    panels->Add(piece->Status->SetATKBonus(coercion, type));
    // Lifting a coercion updates the panel without the effect.
    isEffectDue |= coercion != 0;
  }
  if (isEffectDue) panels->Add(PlayTrigger("effect_coercion")->EndTime(EFFECT_END_TIME));
  return panels;
}

Routine2Ptr PlayerUIView::AddAuraDisplay(const Skill& aura) {
  const int slot = SlotOfAura(aura);
  // A negative slot means that no place in the hand belongs to the aura.
  if (slot < 0) return Routine2::Empty();
  // The insert process, if there is one, ends before the aura appears.
  return Routine2::Serial(AuraDispInsertProcess ? AuraDispInsertProcess : Routine2::Empty(),
                          Func([this, slot] { pieces_[slot]->ShowAura(); }));
}

void PlayerUIView::HideAuraDisplayAll() {
  for (IBackStagePiece* piece : pieces_) piece->HideAura();
}

Routine2Ptr PlayerUIView::AddAuraEffectText(SkillDefPtr skillDef) {
  // Lazy, so that the text is set up only when its turn comes, just before it plays; if Init
  // returns false, nothing does.
  return Routine2::Lazy([skillDef] {
    return SkillEffectTextView::Init(*skillDef, true, false) ? SkillEffectTextView::PlayOneShoot(0.2f, 0.4f, 0.7f)
                                                             : Routine2::Empty();
  });
}

Routine2Ptr PlayerUIView::ShowAuraName(const Skill& aura) {
  const int slot = SlotOfAura(aura);
  if (slot < 0) return Routine2::Empty();
  // The shared pointer keeps the skill alive until the routine runs, so the aura must already be
  // owned by one.
  return Func([this, slot, aura = aura.shared_from_this()] {
    // Looked up only now, as the plate is loaded separately and may not be there.
    if (auto* plate = Slot(PLAYERS_NAME_PLATES + slot).GetComponentInChildren<SkillNameView>(true))
      plate->ShowAura(*aura);
  });
}

}  // namespace game
