/*
 * Turns the tasks of a guided turn into what the player sees and may touch. Play picks the Do
 * overload for the kind held in the variant and waits for what it returns: a routine that lasts as
 * long as the words, the pause or the request, or an empty one when the work is done or merely
 * started. What outlives its task, such as boxes, rings, the mask and subscriptions, is kept in
 * members, so that a later task or CleanUp can take it away. Load has to come first, since the
 * overlays are placed on the canvases it sets.
 */
#include "game/screens/battle/guide/guide_stage.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/canvas/canvas.h"
#include "game/base/loggers.h"
#include "game/base/view/layout_utils.h"
#include "game/battle/board/game_master.h"
#include "game/battle/guide/battle_scenario.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"
#include "game/services/server/request_values.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/input/kw_button.h"
#include "game/ui/widgets/overlays/dialogs.h"
#include "game/ui/widgets/overlays/rect_mask_view.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

const UIAnchor MIDDLE = UIAnchor::CenterMiddle({0, 0});

// On that canvas, from its lower left corner. Each flat canvas has a camera of its own.
Vector2 PlaceOn(const SceneObject& canvas, const SceneObject& object, Vector2 offset) {
  // An object under a flat canvas is converted with that canvas's camera, one on the board with
  // the stage's. Without a camera the bare offset comes back, which callers then count from the
  // lower left corner.
  const auto* drawn = object.GetComponentInParent<engine::Canvas>();
  const Camera* camera = drawn ? drawn->camera.Get() : CameraWork::Camera();
  if (!camera) return offset;
  return UIUtils::SceneObjectPosToCanvasPos(RectOf(const_cast<SceneObject&>(canvas)), object, *camera,
                                            {offset.x, offset.y, 0});
}

// Words beside a cell at the edge would leave the screen. Their box knows its size once it is laid out.
Steps KeepOnCanvas(Handle<MessageBox> box) {
  constexpr float EDGE = 12;
  // During this frame the box may be closed or its canvas finalized, hence the check of both right
  // after it.
  co_yield NEXT_FRAME;
  if (!box || !MessageBox::Canvas()) co_return;
  const Vector2 canvas = RectOf(*MessageBox::Canvas()).Size();
  CanvasRect& rect = RectOf(box->Object());
  const Vector2 half = rect.Size() / 2;
  // Place is the middle of the box and reach half its length. On a canvas 640 wide a box of 300
  // may stand from 162 to 478, so a place of 100 becomes 162. A box of 640 finds no room (332 >
  // 320) and goes to the middle, 320; std::clamp must not get bounds that cross.
  const auto within = [](float place, float reach, float length) {
    return reach + EDGE > length / 2 ? length / 2 : std::clamp(place, reach + EDGE, length - reach - EDGE);
  };
  const Vector3 place = rect.AnchoredPosition();
  rect.SetAnchoredPosition({within(place.x, half.x, canvas.x), within(place.y, half.y, canvas.y), 0});
}

Steps Done() {
  return Routine2::Empty();
}

// Whose turn it is, is told in the middle of the board too.
Steps TurnBannersGone() {
  // A banner that does not exist counts as gone, so the wait ends at once when neither has been
  // made.
  return WaitWhile("the turn's banner", [] {
    return std::ranges::any_of(
        std::array{TurnStartView::YourTurn(), TurnStartView::EnemysTurn()},
        [](const TurnStartView* banner) { return banner && banner->Object().ActiveInHierarchy(); });
  });
}

}  // namespace

GuideStage::GuideStage() = default;

GuideStage::~GuideStage() {
  EndView(mask_);
  // The flag is set when Load begins, so a stage that goes while its templates still load
  // finalizes the shared overlays too, and one that never began to load leaves them alone. The
  // mask does not depend on Load and is ended before this check.
  if (!isLoaded_) return;
  HandCursor::Finalizer();
  MessageBox::Finalizer();
  MessagePanel::Finalizer();
}

Steps GuideStage::Load() {
  // Set before the first yield: a second call ends at once, even while the first is still loading,
  // and initializes nothing twice.
  if (std::exchange(isLoaded_, true)) co_return;
  SceneObject& canvas = *CurrentScene().UIOverlayCanvas;
  // The frame goes on the battle's own canvas, the rest on the overlay canvas. PutPiece counts on
  // boxes and hand sharing one.
  const std::vector<Steps> loads{MessageBox::Initialize(canvas), MessagePanel::Initialize(canvas),
                                 HandCursor::Initialize(canvas), ring_.Initialize(&canvas),
                                 incorrect_.Initialize(&canvas), frame_.Initialize(CurrentScene().BattleUICanvas)};
  for (const Steps& load : loads) co_yield load;
}

Steps GuideStage::Play(GuideTask task) {
  // The task is a copy of this routine's own, so its content can be moved into the overload. A new
  // kind in GuideTask needs a Do of its own, or this line does not compile.
  const Steps playing = std::visit([this](auto& kind) { return Do(std::move(kind)); }, task);
  co_yield playing;
}

// --- places

UIAnchor GuideStage::AnchorOf(const GuidePlace& place) const {
  constexpr float ABOVE_THE_HAND = 330;  // from the player's HP
  // The extra height is added to the task's own offset: {0, 170} at the player's HP ends up 500
  // above the bar. While the HUD does not exist, the words go to the middle of the screen.
  const auto beside = [&](const IBattleUI* hud, float above) {
    const Vector2 offset{place.offset.x, place.offset.y + above};
    return hud ? UIAnchor::LeftBottom(PlaceOn(*MessageBox::Canvas(), hud->Hpbar().Object(), offset)) : MIDDLE;
  };
  switch (place.origin) {
    case GuidePlace::TOP:
      return UIAnchor::CenterTop(place.offset);
    case GuidePlace::PLAYERS_HP:
      return beside(PlayerUIView::Instance(), ABOVE_THE_HAND);
    case GuidePlace::OPPONENTS_HP:
      return beside(EnemyUIView::Instance(), 0);
    default:
      return UIAnchor::CenterMiddle(place.offset);
  }
}

// --- words

Steps GuideStage::Do(Guide::Message task) {
  std::shared_ptr<const SpriteImage> icon;
  if (*task.icon) {
    // The callback writes into a local of this routine, which stays alive across the yield. The
    // box is made after it, so it never appears without its icon first.
    const Routine2Ptr load = LoadSprite("ui/battle/howtobattle", task.icon, [&icon](auto sprite) { icon = sprite; });
    co_yield load;
  }
  const MsgBoxOrder order = task.isAboveDetail ? MsgBoxOrder::CreateBySortingLayerName("UI", 10) : MsgBoxOrder();
  const Steps reading = MessageBox::ShowAndClose(AnchorOf(task.at), task.text, true, icon, order);
  co_yield reading;
  // Rings set by earlier tasks belong to the words just read, so they go with them.
  HideRings();
}

Steps GuideStage::Do(Guide::Panel task) {
  constexpr int PAGES = 5;
  // The panel would stand where the banner does, so it waits until that has left.
  return Routine2::Serial(TurnBannersGone(),
                          MessagePanel::ShowAndClose(MIDDLE, "HOW TO BATTLE", task.text, task.page, PAGES));
}

Steps GuideStage::Do(Guide::Picture task) {
  return Routine2::Serial(TurnBannersGone(), HintPanel::ShowAndClose(MIDDLE, task.title, task.image));
}

Steps GuideStage::Do(Guide::Dialog task) {
  return game::Dialog::ShowAndClose(MIDDLE, "", task.text);
}

Steps GuideStage::Do(Guide::Pause task) {
  return Routine2::Wait(task.seconds);
}

// Unlike the boxes of Message, this one does not wait for the reader: it stays until CleanUp. The
// strings are taken by value because the routine still needs them after loading the icon, when the
// caller's may be gone.
Steps GuideStage::AddBox(UIAnchor anchor, std::string text, std::string icon) {
  std::shared_ptr<const SpriteImage> sprite;
  if (!icon.empty()) {
    const Routine2Ptr load = LoadSprite("ui/battle/howtobattle", icon, [&sprite](auto loaded) { sprite = loaded; });
    co_yield load;
  }
  MessageBox& box = MessageBox::Create(anchor, text, false, sprite);
  boxes_.emplace_back(&box);
  box.Show();
  StartStageRoutine(KeepOnCanvas(&box));
}

Steps GuideStage::TellWrongCell(Location cell, std::string text) {
  constexpr float BELOW_TOP = -265;
  SelectedCellPresentation::ChangeLocation(cell);
  SelectedCellPresentation::Show();
  // Held by a handle, since the box may already be destroyed when the touch comes.
  const Handle<IncorrectMessageBox> box =
      &IncorrectMessageBox::Create(incorrect_, UIAnchor::CenterTop({0, BELOW_TOP}), text);
  const Steps touch = UIUtils::WaitGlobalTouch();
  co_yield touch;
  SelectedCellPresentation::Hide();
  if (box) box->HideAndDestroy();
}

// --- what points things out

void GuideStage::AddRing(SceneObject& target, Vector2 offset, PointerShape shape) {
  // The ring's template must have its canvas by now, so Load has to be over.
  const UIAnchor anchor = UIAnchor::LeftBottom(PlaceOn(*ring_.Canvas(), target, offset));
  rings_.emplace_back(&RingPointer::Create(ring_, anchor, shape));
}

void GuideStage::HideRings() {
  // The list is emptied before its rings are destroyed, so a second call finds nothing to do.
  // Handles of rings that went by other ways are skipped.
  for (const Handle<RingPointer>& ring : std::exchange(rings_, {})) {
    if (ring) ring->HideAndDestroy();
  }
}

Steps GuideStage::Do(Guide::Ring task) {
  using enum Guide::Ring::Target;
  if (task.target == OPPONENTS_HP) {
    if (EnemyUIView* hud = EnemyUIView::Instance()) AddRing(hud->Hpbar().Object(), {}, PointerShape::Square);
    return Done();
  }
  const std::vector<PieceStatusView*> hand = PlayerUIView::Instance()->StatusDisplays();
  for (int i = 0; i < std::ssize(hand); ++i) {
    // A negative piece rings the whole hand: with three pieces, -1 makes three rings, while 1
    // makes one, around the second.
    if (task.piece >= 0 && i != task.piece) continue;
    if (task.target == ATTACK)
      AddRing(hand[i]->Object(), {41, 24}, PointerShape::RoundCornerSquare);
    else
      AddRing(hand[i]->GetIconContainer(task.target == SKILL_ICON ? "skill" : "combo").Object(), {},
              PointerShape::Circle);
  }
  return Done();
}

void GuideStage::Point(const UIAnchor& anchor, bool isFromBelow, bool isFramed) const {
  // Started on the stage instead of being yielded, so the hand goes on pointing while the task
  // itself is over.
  StartStageRoutine(HandCursor::Show(anchor, isFromBelow ? CursorType::UpHand : CursorType::DownHand,
                                     isFramed ? PointerType::Square : PointerType::Circle));
}

Steps GuideStage::Do(Guide::PutPiece task) {
  constexpr float ABOVE_THE_CELL = 35;  // where its piece will lie
  const GameBoardCellView* cell = GameBoardView::CellAt(task.cell);
  if (!cell || !HandCursor::Canvas()) return Done();
  // The hand points here and the words are set off from here: with an offset of {0, 100} they
  // start 100 above the spot. KeepOnCanvas may still push them inwards.
  const Vector2 place = PlaceOn(*HandCursor::Canvas(), cell->Object(), {0, ABOVE_THE_CELL});
  StartStageRoutine(AddBox(UIAnchor::LeftBottom(place + task.offset), task.text, task.icon));
  Point(UIAnchor::LeftBottom(place), task.isFromBelow, task.isFramed);
  return Done();
}

// Points at one piece and locks the others until that piece is selected; then the pointers vanish
// and the task in then follows. The player's HUD must exist.
Steps GuideStage::Do(Guide::PickPiece task) {
  PlayerUIView& hud = *PlayerUIView::Instance();
  PieceView& piece = hud.GetPiece(task.piece);
  const Vector2 place = PlaceOn(*MessageBox::Canvas(), piece.Object(), {});
  StartStageRoutine(AddBox(UIAnchor::LeftBottom(place + task.offset), task.text, ""));
  Point(UIAnchor::LeftBottom(place), false, false);
  hud.LockPiecesExcept(piece.CardUqId(), false);
  hasLockedHand_ = true;
  picks_.push_back(piece.AddSelectedCallback([this, next = task.then](PieceView&) {
    // Moving the subscriptions into a local keeps them until the callback returns, while picks_ is
    // already empty for whatever the next task adds. The hand stays locked here; unlocking it is
    // left to the CleanUp task.
    const std::vector<Subscription> ended = std::exchange(picks_, {});
    CleanUp();
    Do(next);
  }));
  return Done();
}

void GuideStage::CleanUp() {
  for (const Handle<MessageBox>& box : std::exchange(boxes_, {})) {
    if (box) box->HideAndDestroy();
  }
  HideRings();
  // Hide is a routine as well. Advancing it once by hand runs it up to its first yield within this
  // call, without a stage routine.
  HandCursor::Hide()->MoveNext();
}

Steps GuideStage::Do(Guide::CleanUp) {
  picks_.clear();
  CleanUp();
  // Unlocks just what LockHand or PickPiece has locked. The exchange makes a repeated CleanUp
  // leave a lock set elsewhere in place.
  if (std::exchange(hasLockedHand_, false)) PlayerUIView::Instance()->UnLockPieces();
  return Done();
}

void GuideStage::ShowFrame(bool isVisible) {
  // Made at the first call that wants it visible once its template is loaded. Before that, calls
  // have no effect and are not remembered, so the caller must ask again.
  if (!cellGuide_ && isVisible && frame_.IsLoaded()) cellGuide_ = &CellGuide::Create(frame_);
  if (cellGuide_) cellGuide_->Show(isVisible);
}

// --- the surroundings

Steps GuideStage::Do(Guide::LockHand) {
  PlayerUIView::Instance()->LockPieces(false);
  hasLockedHand_ = true;
  return Done();
}

void GuideStage::Darken(std::vector<Rectangle> holes) {
  // The former mask is ended first, so two never lie on each other and darken twice.
  EndView(mask_);
  mask_ = Overlay2DCamera::AddToDisplayList(std::make_shared<RectMaskView>(holes), false, Layer::OVERLAY);
  mask_->alpha = 0;
  mask_->FadeIn(nullptr, 0.2f);
}

void GuideStage::Lighten() {
  EndView(mask_);
}

Steps GuideStage::Do(Guide::Shade task) {
  task.isOn ? Darken({}) : Lighten();
  return Done();
}

// The end of a touch closes the detail, so the one that has closed the message before must be over.
Steps GuideStage::Do(Guide::Detail task) {
  while (KWEventSystem::HasTouch()) co_yield NEXT_FRAME;
  // One more frame lets the end of the touch be handled before the detail opens.
  co_yield NEXT_FRAME;
  // The guide's own Show must work even while the player is kept from opening details. The ban is
  // lifted and put back with no yield between, so no other routine sees it lifted. A negative
  // piece just closes the detail.
  const bool wasPrevented = std::exchange(CharaDetailPresentation::IsPrevent(), false);
  CharaDetailPresentation::Hide();
  if (task.piece >= 0) CharaDetailPresentation::Show(PlayerUIView::Instance()->GetPiece(task.piece).CardUqId());
  CharaDetailPresentation::IsPrevent() = wasPrevented;
}

Steps GuideStage::Do(Guide::AllowDetail task) {
  CharaDetailPresentation::IsPrevent() = !task.isAllowed;
  return Done();
}

Steps GuideStage::Do(Guide::HoldAuras task) {
  // The old keeper is completed, not merely dropped, so that whoever waits on it goes on.
  // Switching on twice therefore releases the first hold and begins a new one.
  if (const auto held = std::exchange(heldAuras_, nullptr)) held->Complete();
  if (task.isOn) heldAuras_ = std::make_unique<TimeKeeper>();
  PlayerUIView::Instance()->AuraDispInsertProcess = heldAuras_ ? heldAuras_->Wait() : nullptr;
  return Done();
}

Steps GuideStage::Do(Guide::Progress task) {
  // Part 0 is FIRST_BATTLE_START itself and part 2 the value two above it, so the ids of the parts
  // must stay consecutive.
  const auto step = static_cast<FirstPlayLogId>(static_cast<int>(FirstPlayLogId::FIRST_BATTLE_START) + task.part);
  const Task<> telling = MainBattleBridge::CallFirstPlayLogAPI(step, true);
  co_yield telling.Operation();
  if (task.part == 0) AdLogger::SendAnalyticsEvent("tutorial_start", "{}");
}

// --- ends

// From now on he plays alone. A tap on an aura still tells him what it is for, once for each piece.
Steps GuideStage::Do(Guide::EndOfLesson) {
  const BattleCardList& hand = CurrentScene().Game->PlayersDeck->BackStage.AllEntries();
  for (PieceView* piece : PlayerUIView::Instance()->GetPieces()) {
    const auto card = std::ranges::find(hand, piece->CardUqId(), &BattleCard::UqId);
    if (card == hand.end() || !(*card)->Skill_Primary->IsAura) continue;
    // Shared by the copies of the callback, so the flag holds for the piece however the callback
    // is stored. The subscriptions go to auras_, which CleanUp does not touch.
    const auto isTold = std::make_shared<bool>(false);
    auras_.push_back(piece->AddSelectedCallback([this, isTold](PieceView&) {
      if (!std::exchange(*isTold, true)) StartStageRoutine(ExplainAuras());
    }));
  }
  return Done();
}

Steps GuideStage::ExplainAuras() {
  // Set before the first yield, so whoever handles the same tap already finds it true. Afterwards
  // details are allowed, whatever the state was before.
  isExplaining_ = true;
  CharaDetailPresentation::Hide();
  CharaDetailPresentation::IsPrevent() = true;
  const UIAnchor place = AnchorOf({GuidePlace::PLAYERS_HP, {0, 170}});
  const Steps reading = MessageBox::ShowAndClose(place,
                                                 "<color=#FFFE00FF>オーラスキル</color>は打つと効果が消える\n"
                                                 "ので<color=#FFFE00FF>手駒に残しておこう</color>",
                                                 true);
  co_yield reading;
  CharaDetailPresentation::IsPrevent() = false;
  isExplaining_ = false;
}

Steps GuideStage::ExplainReward(Vector2 middle) {
  constexpr float WIDTH = 558, HEIGHT = 110, ABOVE = 142;
  const float scale = SwfUtils::fluidScale();
  // The hole is in pixels, the words in canvas units from the middle with y up. Were STAGE_H 1000,
  // the scale 2 and middle.y 600, the hole would be 1116 by 220 with its top at 490, and the words
  // would stand at (500 - 600) / 2 + 142 = 92.
  Darken({{middle.x - WIDTH * scale / 2, middle.y - HEIGHT * scale / 2, WIDTH * scale, HEIGHT * scale}});
  const float place = (LayoutUtils::STAGE_H / 2 - middle.y) / scale + ABOVE;
  const Steps reading = MessageBox::ShowAndClose(UIAnchor::CenterMiddle({0, place}),
                                                 "<color=#FFFE00FF>初めてクリア</color>した時に\n"
                                                 "<color=#0094D4FF>｢星のかけら｣</color>がもらえるよ",
                                                 true);
  co_yield reading;
  Lighten();
}

Steps GuideStage::Do(Guide::Win) {
  BattleScenario::ForceEndBattle(*CurrentScene().Game, true);
  return Done();
}

}  // namespace game
