#include "game/stage/sequence/collector_factory.h"

#include "game/battle/board/model_visitor.h"
#include "game/battle/setup/game_initiative.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/lights.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/widgets/overlays/dialogs.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"

namespace game {
namespace {

using R = Routine2;

// Keeps one routine of each of ten steps and plays them in an order of its own, each to its end.
class ClockBombPresentationVisitor final : public PresentationVisitor {
 public:
  ClockBombPresentationVisitor(bool isPlayersTurn, bool isPassTraverse, const SkillActivityRegistry& activity)
      : PresentationVisitor(nullptr, isPlayersTurn, false) {
    using enum Step;
    presentation_ = R::Serial();
    for (Step step : {S5H, S6I, S6K, S5F, S7A, S7F, S8F, S9A, S9E, S2D}) {
      presentation_->Add(R::Lazy([this, step] { return kept_[step]; }));
    }
    const auto refresh = [&activity](bool isPlayers) {
      return BackstagePresentation::Of(isPlayers).BattleUI().RefreshAllFx(activity);
    };
    presentation_->Add(R::Lazy([refresh] {
      return R::Parallel(
          {refresh(true), refresh(false),
           R::Serial({LightsManager::Revert(), R::Parallel({BoardComboIconView::ShowAll(), CountView::ShowAll()})})});
    }));
    if (!isPlayersTurn && !isPassTraverse) presentation_->Add(R::Wait(1));
  }

  void AddPresentation(Step at, Routine2Ptr routine, int, RoutingVisitor&, int, int) override {
    kept_[at] = std::move(routine);
  }
  bool IsClockBombVisitor() const override { return true; }

 private:
  std::map<Step, Routine2Ptr> kept_;
};

// A collector that a guide takes part in.
class GuidedVisitor : public PresentationVisitor {
 public:
  GuidedVisitor(std::shared_ptr<IStageGuide> guide, const FlipLineList& fList, bool isPlayersTurn, bool isDrawPhase)
      : PresentationVisitor(&fList, isPlayersTurn, isDrawPhase), guide_(std::move(guide)) {}

 protected:
  std::shared_ptr<IStageGuide> guide_;
};

// The first battle of a new player: in its last turn he is shown which piece to put where.
class FirstPlayPresentationVisitor final : public GuidedVisitor {
 public:
  using GuidedVisitor::GuidedVisitor;

  void AddPresentation(Step at, Routine2Ptr routine, int turnCount, RoutingVisitor& routing, int waveId,
                       int cardIndex) override {
    constexpr int LOGGED_TURN = 11, GUIDED_TURN = 12;
    if (at == Step::S2A) CharaDetailPresentation::IsPrevent() = true;
    if (at == Step::S2A && turnCount == LOGGED_TURN)
      routine = R::Serial({Hosted(guide_->LogIntroBattleStart()), routine});
    if (at == Step::S2K && turnCount == GUIDED_TURN) routine = R::Serial({routine, GuideTheMove()});
    if (at == Step::S3A) routine = R::Serial({HandCursor::Hide(), Hosted(guide_->RemoveAllUI()), routine});
    PresentationVisitor::AddPresentation(at, std::move(routine), turnCount, routing, waveId, cardIndex);
  }

 private:
  static constexpr int GUIDED_PIECE = 2;
  static constexpr game::Location GUIDED_CELL{4, 5};

  Routine2Ptr GuideTheMove() {
    return R::Serial({R::Func([] { PlayerUIView::Instance()->LockPieces(false); }), R::Wait(0.1f),
                      Hosted(guide_->ShowAndHideRevengeBalloon()), R::Wait(1.1f), R::Func(SelectThePiece),
                      R::Wait(0.5f), R::Func(PointAtTheCell)});
  }

  static void SelectThePiece() {
    PlayerUIView& ui = *PlayerUIView::Instance();
    ui.LockPiecesExcept(ui.GetPiece(GUIDED_PIECE).CardUqId(), false);
    BackstagePresentation::Of(true).RemoveCursor();
    BackstagePresentation::Of(true).SelectGameFigure(GUIDED_PIECE);
  }

  static void PointAtTheCell() {
    PlayerUIView::Instance()->HideCursor();
    const GameBoardCellView* cell = GameBoardView::CellAt(GUIDED_CELL);
    if (!cell || !HandCursor::Canvas() || !CameraWork::Camera()) return;
    const Vector2 place = UIUtils::SceneObjectPosToCanvasPos(RectOf(*HandCursor::Canvas()), cell->Object(),
                                                             *CameraWork::Camera(), {0, 35, 0});
    StartStageRoutine(HandCursor::Show(UIAnchor::LeftBottom(place), CursorType::UpHand, PointerType::Circle));
  }
};

// The lesson on how to battle, and the opening lessons.
class LessonPresentationVisitor final : public GuidedVisitor {
 public:
  using GuidedVisitor::GuidedVisitor;

  void AddPresentation(Step at, Routine2Ptr routine, int turnCount, RoutingVisitor& routing, int waveId,
                       int cardIndex) override {
    PresentationVisitor::AddPresentation(at, guide_->Decorate(at, std::move(routine), waveId, turnCount, routing),
                                         turnCount, routing, waveId, cardIndex);
  }
};

// A step before which a panel is due holds back the next one until the panel is closed and the step has ended.
class TutorialPresentationVisitor final : public GuidedVisitor {
 public:
  using GuidedVisitor::GuidedVisitor;

  void AddPresentation(Step at, Routine2Ptr routine, int turnCount, RoutingVisitor& routing, int waveId,
                       int cardIndex) override {
    const std::optional<IStageGuide::Panel> panel = guide_->FindTutorialPanel(waveId, at, cardIndex);
    if (!panel)
      return PresentationVisitor::AddPresentation(at, std::move(routine), turnCount, routing, waveId, cardIndex);
    const UIAnchor middle = UIAnchor::CenterMiddle({0, 0});
    const Steps shown = panel->TutorialId.empty() ? Dialog::ShowAndClose(middle, panel->Title, panel->Body)
                                                  : HintPanel::ShowAndClose(middle, panel->Title, panel->TutorialId);
    File(at, R::Serial({R::Func(panel->Remove), WaitForPlayer(shown), Hosted(routine)}));
  }
};

std::shared_ptr<IPresentationVisitor> Create(TraverseContext context, const FlipLineList& fList, bool isPlayersTurn,
                                             bool isDrawPhase) {
  if (context != TraverseContext::NORMAL) return nullptr;
  const StageScene& scene = CurrentScene();
  if (!scene.Guide) return std::make_shared<PresentationVisitor>(&fList, isPlayersTurn, isDrawPhase);
  if (scene.IsGameModeFirstPlay()) {
    return std::make_shared<FirstPlayPresentationVisitor>(scene.Guide, fList, isPlayersTurn, isDrawPhase);
  }
  if (scene.Mode == GameMode::HOW_TO_BATTLE || scene.Guide->IsPlayingByTheBook()) {
    return std::make_shared<LessonPresentationVisitor>(scene.Guide, fList, isPlayersTurn, isDrawPhase);
  }
  return std::make_shared<TutorialPresentationVisitor>(scene.Guide, fList, isPlayersTurn, isDrawPhase);
}

}  // namespace

using Factory = StandardPresentationVisitorFactory;

Factory::Collector Factory::CreateForDraw(TraverseContext context, int, bool isPlayersTurn, const FlipLineList& fList) {
  return Create(context, fList, isPlayersTurn, true);
}

Factory::Collector Factory::CreateForPutPiece(TraverseContext context, int, bool isPlayersTurn,
                                              const FlipLineList& fList) {
  return Create(context, fList, isPlayersTurn, false);
}

Factory::Collector Factory::Create_For_Pass(TraverseContext context, int, bool isPlayersTurn) {
  if (context != TraverseContext::NORMAL) return nullptr;
  return std::make_shared<PresentationVisitor>(nullptr, isPlayersTurn, false);
}

Factory::Collector Factory::Create_For_ClockBombTraverse(int, bool isPlayersTurn, bool isPassTraverse,
                                                         const SkillActivityRegistry& activity) {
  return std::make_shared<ClockBombPresentationVisitor>(isPlayersTurn, isPassTraverse, activity);
}

}  // namespace game
