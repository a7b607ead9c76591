/*
 * Drives the opponent's side of the board through an animator and a template of numbered slots.
 * SetReference binds the pieces and parts that the other methods rely on; the setters then write
 * texts, or animator values that choose the look. Effects on the hand look through the shown
 * pieces and play one trigger for the whole side if any piece is concerned. A tap on the leader
 * opens its details only while bossDetailUqId_ is filled, which SetBoss does.
 */
#include "game/stage/hud/enemy_hud.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/states/buff_registry.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

// Slots 6 to 9 are the hand, reached as ENEMY_PIECES plus the piece's slot, so nothing else may be
// numbered there.
enum EnemySlot {
  BOSS,
  MENU_BUTTON,
  ENEMY_HP_BAR,
  ENEMY_STATUS_ICONS,
  BOSS_NAME,
  STAGE_NAME,
  ENEMY_PIECES,
  OPPONENT_NAME = 10,
  ENEMY_TOTAL_DAMAGE,
  THINKING_TEXT,
  MENU_GRAPHIC = 17,
  SKILL_VIEW_ICON
};

constexpr float ENEMY_PIECE_INTERVAL = 0.27f;

}  // namespace

int DeckIconOf(DeckKind kind) {
  switch (kind) {
    case DeckKind::CLASS_MATCH:
      return 2;
    case DeckKind::CUP:
      return 4;
    case DeckKind::ROYAL_BATTLE:
      return 5;
    case DeckKind::GLORY_MODE:
      return 6;
    default:
      return 0;
  }
}

Routine2Ptr EnemyUIView::Initialize(SceneObject& parent, std::string font) {
  return TheView<EnemyUIView>::Create("ui/battle/enemy", "EnemyUI", parent, [font](EnemyUIView& hud) {
    if (!font.empty()) hud.Slot<CanvasText>(OPPONENT_NAME).font = font;
  });
}

void EnemyUIView::Finalizer() {
  TheView<EnemyUIView>::Destroy();
}

EnemyUIView* EnemyUIView::Instance() {
  return TheView<EnemyUIView>::Get();
}

float EnemyUIView::GuideRangeY() {
  // HEIGHT is in design units and is scaled, while the safe area is added as it stands: at a scale
  // of 2 the HUD takes 686 below it.
  return LayoutUtils::SAFE_AREA_TOP_HEIGHT + HEIGHT * SwfUtils::fluidScale();
}

void EnemyUIView::SetReference() {
  Rect().SetAnchors({0.5f, 1}, {0.5f, 1});
  Rect().SetAnchoredPosition({0, -HEIGHT, 0});
  KeepOffScreenEdge(-LayoutUtils::SAFE_AREA_TOP_HEIGHT);
  for (int slot = 0; slot < SLOT_COUNT; ++slot) pieces_[slot] = &AddTo<EnemyPieceView>(Slot(ENEMY_PIECES + slot));
  TakeParts(Slot(ENEMY_HP_BAR), Slot(ENEMY_TOTAL_DAMAGE), Slot(ENEMY_STATUS_ICONS));
  // The id is read at the tap, so SetBoss may fill it long after this subscription.
  Keep(Slot<KWButton>(BOSS).onTouch.Subscribe([this] {
    if (!bossDetailUqId_.empty()) CharaDetailPresentation::Show(bossDetailUqId_, false);
  }));
  OnAnimationEvents([this](const std::string& event) { OnAnimationEvent(event); });
}

void EnemyUIView::OnAnimationEvent(const std::string& event) {
  struct Pool {
    std::string_view event;
    int first, count;
  };
  // Each event draws from its own run of the template's strings: Thinking2 from 2 to 4, Thinking3
  // from 6 to 9.
  for (const Pool& pool : {Pool{"Thinking1", 1, 1}, Pool{"Thinking2", 2, 3}, Pool{"Thinking3", 6, 4}}) {
    if (event == pool.event)
      Slot<CanvasText>(THINKING_TEXT).text = StringAt(pool.first + LegacyRandom().Next(pool.count));
  }
}

void EnemyUIView::SetBossTribe(Tribe tribe) {
  GetAnimator().SetInteger("Tribe", static_cast<int>(tribe));
}

void EnemyUIView::SetBossName(std::string name) {
  Slot<CanvasText>(BOSS_NAME).text = std::move(name);
}

void EnemyUIView::SetStageName(std::string_view name) {
  if (!GetAnimator().GetBool("isPvP")) {
    Slot<CanvasText>(STAGE_NAME).text = name;
    return;
  }
  auto& label = Slot<CanvasText>(OPPONENT_NAME);
  label.isRich = false;  // a player chose these words
  label.text.clear();
  // StringAt(0) follows every character, the last one too: a name AB becomes A, string 0, B,
  // string 0. Reading whole characters keeps the bytes of one together.
  for (std::size_t position = 0; position < name.size(); label.text += StringAt(0))
    AppendUtf8(label.text, NextCharacter(name, position));
}

void EnemyUIView::SetDeckIcon(DeckKind kind) {
  GetAnimator().SetInteger("IconType", DeckIconOf(kind));
}

void EnemyUIView::SetIkusaIcon(bool isIkusa) {
  GetAnimator().SetBool("IkusaIcon", isIkusa);
}

void EnemyUIView::SetIsOfficial(bool isOfficial) {
  SetOfficialIcon(1, isOfficial);
}

void EnemyUIView::SetIsAmbassador(bool isAmbassador) {
  SetOfficialIcon(2, isAmbassador);
}

// Both badges share one number, so switching one off clears it only if that badge is the one
// shown. With official on, the 1 stays when SetIsAmbassador(false) asks for 2;
// SetIsAmbassador(true) would replace it.
void EnemyUIView::SetOfficialIcon(int type, bool isOn) {
  if (isOn || GetAnimator().GetInteger("OfficialIconType") == type)
    GetAnimator().SetInteger("OfficialIconType", isOn ? type : 0);
}

Routine2Ptr EnemyUIView::SetBoss(std::string bossUqId, std::string bossAssetId, bool enableBossDetailView) {
  if (enableBossDetailView) bossDetailUqId_ = std::move(bossUqId);
  Slot(SKILL_VIEW_ICON).SetActive(enableBossDetailView);
  return DrawBoss(std::move(bossAssetId));
}

// Used alone it changes the picture but not the card that a tap opens. The leader may be gone when
// the picture arrives, hence the handle and its test.
Routine2Ptr EnemyUIView::DrawBoss(std::string bossAssetId) {
  return LoadCharaPicture(std::move(bossAssetId), "boss",
                          [chara = Handle<EnemyCharaAttacher>(&Slot<EnemyCharaAttacher>(BOSS))](auto picture) {
                            if (chara) chara->SetMaterial(std::move(picture));
                          });
}

void EnemyUIView::ShowThinking() {
  GetAnimator().SetBool("isThinking", true);
}

void EnemyUIView::HideThinking() {
  GetAnimator().SetBool("isThinking", false);
}

Subscription EnemyUIView::EnableMenu(std::function<void()> handler) {
  Slot(MENU_BUTTON).SetActive(true);
  return Slot<KWButton>(MENU_BUTTON).onClick.Subscribe(std::move(handler));
}

void EnemyUIView::DisableMenu(Subscription& handler) {
  Slot(MENU_BUTTON).SetActive(false);
  handler = nullptr;
}

void EnemyUIView::EnableBossButton() {
  Slot<KWButton>(BOSS).SetEnabled(true);
}

void EnemyUIView::DisableBossButton() {
  Slot<KWButton>(BOSS).SetEnabled(false);
}

SceneObject& EnemyUIView::MenuButtonGraphic() const {
  return Slot(MENU_GRAPHIC);
}

void EnemyUIView::Show() {
  EnableBossButton();
  IBattleUI::Show();
}

void EnemyUIView::Hide(bool isCompletely) {
  DisableBossButton();
  IBattleUI::Hide(isCompletely);
}

Routine2Ptr EnemyUIView::AddBackStagePiece(const HandCard& card) {
  // at() throws for a slot outside the hand, and a negative index turns into a huge one and throws
  // as well.
  IBackStagePiece& piece = *pieces_.at(static_cast<std::size_t>(card.emptySlotIndex));
  piece.SetPiece(card);
  return piece.BuildTumbnail();
}

Routine2Ptr EnemyUIView::ShowAllPieces(bool reqPopupAnim, bool, bool) {
  const Routine2Ptr all = Routine2::Parallel();
  // Delays go by slot, not by order among the shown: with slots 0 and 2 filled, the pieces start
  // at 0 and 0.54.
  for (int slot = 0; slot < SLOT_COUNT; ++slot)
    if (pieces_[slot]->IsShown())
      all->Add(pieces_[slot]->Show(static_cast<float>(slot) * ENEMY_PIECE_INTERVAL, reqPopupAnim, false, false));
  return all;
}

Routine2Ptr EnemyUIView::SetATKBonus(const BuffRegistry& buff, ExpressionType type, bool) {
  // Factors are compared in whole thousandths, so 1000 is no change and tiny rounding does not
  // count. One changed piece is enough, and an empty hand gives an empty routine.
  const bool isChanged = std::ranges::any_of(ShownPieces(), [&](const IBackStagePiece* piece) {
    const std::string& card = piece->CardUqId();
    return Thousandths(type == ExpressionType::PENALTY ? buff.GetDebuff(card) : buff.GetBuff(card, true)) != 1000;
  });
  return isChanged ? PlayTrigger(type)->EndTime(EFFECT_END_TIME) : Routine2::Empty();
}

Routine2Ptr EnemyUIView::SetCoercion(const BuffRegistry& buff, ExpressionType) {
  const bool isCoerced = std::ranges::any_of(
      ShownPieces(), [&](const IBackStagePiece* piece) { return buff.GetCoercion(piece->CardUqId()) > 0; });
  return isCoerced ? PlayTrigger("effect_coercion")->EndTime(EFFECT_END_TIME) : Routine2::Empty();
}

}  // namespace game
