/*
 * Decides what the player may do in a guided battle and what is explained to him meanwhile. Moves
 * are prescribed by two sources: a JSON script for the early turns of the first battle and the
 * how-to-battle mode, and the opening lesson of a stage. Refuse holds the player's move against
 * both, while GetScenario and GetBookMove hand out moves from the same sources. Decorate adds
 * explanations to the routines of the stage, and panels and recommended cards come from the shared
 * guidance of the battle context. Load has to run first, as the story and the cursor are prepared
 * there.
 */
#include "game/screens/battle/guide/battle_guide.h"

#include "engine/bundles/resources.h"
#include "game/base/crash_report.h"
#include "game/battle/board/game_master.h"
#include "game/battle/guide/battle_scenario.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/server/request_values.h"
#include "game/stage/board/gimmic_views.h"
#include "game/stage/hud/first_play_views.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/widgets/overlays/dialogs.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"

namespace game {
namespace {

StageGuidance& Guidance() {
  return BattleContext::Instance().Guidance;
}

Steps ShowPanel(const TutorialVO& panel) {
  // A panel without an id shows its own text; one with an id is shown by that id, and its body is
  // not used.
  const UIAnchor middle = UIAnchor::CenterMiddle({0, 0});
  return panel.TutorialId.empty() ? Dialog::ShowAndClose(middle, panel.Title, panel.Body)
                                  : HintPanel::ShowAndClose(middle, panel.Title, panel.TutorialId);
}

}  // namespace

BattleGuide* CurrentGuide() {
  // Null both when the scene has no guide and when its guide is of another kind, so callers have
  // to check.
  return dynamic_cast<BattleGuide*>(CurrentScene().Guide.get());
}

Steps BattleGuide::Load() {
  // The first battle prepares its own views and does not load the guide stage. A quest without a
  // lesson loads nothing here.
  if (mode_ == GameMode::FIRST_PLAY) {
    const StageScene& scene = CurrentScene();
    co_yield HandCursor::Initialize(*scene.UIOverlayCanvas);
    co_yield RevengeBalloonView::Initialize(*scene.BattleUICanvas);
    co_yield FirstRewardView::Initialize(*scene.UIOverlayCanvas);
    co_yield SetupFirstPlayViews();
  } else if (mode_ == GameMode::HOW_TO_BATTLE || IsPlayingByTheBook()) {
    co_yield stage_.Load();
  }
}

// --- what is prescribed

bool BattleGuide::IsPlayingByTheBook() const {
  return Guidance().Lesson != StandardMovesType::Unknown;
}

// Built at the first call, once the lesson and stage are known, and then kept as long as the
// guide. A later change of the lesson to another one would not rebuild it.
const StandardMovesScenario* BattleGuide::Opening() {
  if (!IsPlayingByTheBook()) return nullptr;
  if (!opening_) opening_.emplace(Guidance().Lesson, BattleContext::Instance().BattleEnvironment.StageID);
  return &*opening_;
}

// The player is free again once the script has ended.
bool BattleGuide::IsScripted(int turnCount) const {
  constexpr int LAST_OF_FIRST_PLAY = 12, LAST_OF_LESSON = 5;
  // The last turn is included: turn 12 of the first battle is scripted and turn 13 is free, as are
  // turns 5 and 6 of the how-to-battle mode.
  return (mode_ == GameMode::FIRST_PLAY && turnCount <= LAST_OF_FIRST_PLAY) ||
         (mode_ == GameMode::HOW_TO_BATTLE && turnCount <= LAST_OF_LESSON);
}

PlaceCommand BattleGuide::GetScenario(const GameMaster& game) {
  const auto script = Resources::Load<JsonNode>("Jsons/senario");
  // Throws when the script cannot be loaded. PrescribedMove catches this for the player; other
  // callers get the exception.
  if (!script) throw std::runtime_error("There is no script of the first battles");
  return BattleScenario::GetScenario(*script, mode_, game);
}

std::optional<ScenarioLocationInfo> BattleGuide::GetBookMove(int turnCount) {
  const StandardMovesScenario* opening = Opening();
  return opening ? opening->OpponentsMove(turnCount) : std::nullopt;
}

std::optional<PlaceCommand> BattleGuide::PrescribedMove() {
  const GameMaster& game = *CurrentScene().Game;
  if (!IsScripted(game.TurnCount)) return std::nullopt;
  try {
    const PlaceCommand move = GetScenario(game);
    // A negative column or row means that the script leaves this move to the player.
    return move.Col < 0 || move.Row < 0 ? std::nullopt : std::optional(move);
  } catch (const std::exception& error) {
    // A script that fails is logged and then counts as no prescription, so the player can go on
    // playing.
    CrashReportHelper::LogException(error);
    return std::nullopt;
  }
}

// An empty result allows the move. The checks run from the general to the special: no move during
// an explanation, then the script with card and cell, then the lesson, which looks at the cell
// alone.
std::optional<BattleGuide::Refusal> BattleGuide::Refuse(const BattleCard& card, Location cell) {
  if (stage_.IsExplaining()) return Refusal{Routine2::Empty()};
  const GameMaster& game = *CurrentScene().Game;
  if (const std::optional<PlaceCommand> move = PrescribedMove()) {
    // A script without a card id accepts any card, as long as the cell is right.
    const bool isOtherCard = !move->UqId.empty() && move->UqId != card.UqId;
    if (isOtherCard || Location{move->Col, move->Row} != cell) return Refusal{Routine2::Empty()};
  }
  const StandardMovesScenario* opening = Opening();
  const std::optional<Location> required = opening ? opening->RequiredCell(game.TurnCount) : std::nullopt;
  if (!required || *required == cell) return std::nullopt;
  // `opening` cannot be null here, because a required cell comes only from it. The punishment
  // decides between a hint, a hint with the battle lost, and a silent refusal.
  switch (opening->Punishment()) {
    case PunishmentType::ALERT:
      return Refusal{stage_.TellWrongCell(cell, "")};
    case PunishmentType::GAMEOVER:
      return Refusal{stage_.TellWrongCell(cell, "<color=#FFFE00FF>不正解</color> だ、\nやり直してくれ"), true};
    default:
      return Refusal{Routine2::Empty()};
  }
}

// --- what is shown around the steps

bool BattleGuide::Frames(Step at, int turnCount) {
  const StandardMovesScenario* opening = Opening();
  if (!opening || opening->TurnsLeft(turnCount) < 0) return false;
  // With no turns left the frame still changes at S2K and S3A but no longer at END; below zero the
  // lesson is over and nothing changes.
  return at == Step::S2K || at == Step::S3A || (at == Step::END && opening->TurnsLeft(turnCount) > 0);
}

Routine2Ptr BattleGuide::Decorate(Step at, Routine2Ptr routine, int waveId, int turnCount, RoutingVisitor&) {
  // Collects the frame change and the tasks of this step, then joins them with the stage's own
  // routine into one sequence. Without a lesson the tasks are those of the how-to-battle turn.
  const StandardMovesScenario* opening = Opening();
  const GuidedTurn turn = opening ? opening->TurnAt(turnCount) : HowToBattleTurn(waveId, turnCount);
  std::vector<Steps> tasks;
  if (Frames(at, turnCount)) tasks.push_back(Routine2::Func([this, at] { stage_.ShowFrame(at != Step::S3A); }));
  for (const GuidedStep& step : turn) {
    if (step.at != at) continue;
    for (const GuideTask& task : step.tasks) tasks.push_back(WaitForPlayer(stage_.Play(task)));
  }
  // Nothing to add: the routine goes back untouched, even if it is null.
  if (tasks.empty()) return routine;
  // At S2A the explanations come before the stage's routine, at the other steps after it. OrEmpty
  // stands in for a missing routine, so that the sequence has no hole.
  tasks.insert(at == Step::S2A ? tasks.end() : tasks.begin(), OrEmpty(std::move(routine)));
  return Routine2::Serial(std::move(tasks));
}

std::optional<IStageGuide::Panel> BattleGuide::FindTutorialPanel(int waveId, Step at, int cardIndex) {
  const std::optional<TutorialVO> panel = Guidance().Panels.FindTutorialPanel(waveId, at, cardIndex);
  if (!panel) return std::nullopt;
  // Finding a panel does not use it up. It is removed when the callback runs, which holds its own
  // copy, since the local one is gone by then.
  return Panel{panel->Title, panel->Body, panel->TutorialId,
               [waveId, shown = *panel] { Guidance().Panels.Remove(waveId, shown); }};
}

Steps BattleGuide::ShowEndingPanel(int waveId, bool isLost) {
  const auto timing = isLost ? TutorialExecTiming::LOSE : TutorialExecTiming::AFTER;
  const std::optional<TutorialVO> panel = Guidance().Panels.FindTutorialPanel(waveId, timing);
  return panel ? ShowPanel(*panel) : Routine2::Empty();
}

Steps BattleGuide::ShowRecommendBalloon(const BattleDeck& deck, int turnCount, float delay) {
  const BattleCardPtr card = Guidance().Recommends.FindForBalloon(deck, turnCount);
  if (!card) co_return;
  co_yield WaitForSeconds(delay);
  // The piece is looked up by its id here and again after the balloon has been created, because
  // the hand may change during the waits.
  const IBackStagePiece* piece = PlayerUIView::Instance()->GetBackStagePieceByUqID(card->UqId);
  if (!piece) co_return;
  // Created once and then reused: later calls only hang it on another piece.
  if (!balloon_) {
    const Steps create = CreateFromBundle("ui/battle/player", "RecommendBalloon", &piece->Object(),
                                          [this](SceneObject& balloon) { balloon_ = &balloon; });
    co_yield create;
  }
  piece = PlayerUIView::Instance()->GetBackStagePieceByUqID(card->UqId);
  if (!balloon_ || !piece) co_return;
  balloon_->SetParent(&piece->Object(), false);
  RectOf(*balloon_).SetAnchoredPosition({});
  balloon_->SetActive(true);
  // The balloon goes when the turn changes, the game is gone or the player picks up a piece. It
  // does not return by itself when he puts the piece back.
  const auto isDue = [turnCount] {
    const GameMaster* game = CurrentScene().Game;
    return game && game->TurnCount == turnCount && !BackstagePresentation::Of(true).HasSelectedFigure();
  };
  while (balloon_ && isDue()) co_yield NEXT_FRAME;
  // The balloon hangs on a piece and may have been destroyed with it.
  if (balloon_) balloon_->SetActive(false);
}

// --- the first battle

// It is in full course: hands, bars and pieces stand at once as they are.
Steps BattleGuide::SetupFirstPlayViews() {
  GameMaster& game = *CurrentScene().Game;
  for (const bool isPlayers : {true, false}) {
    const BattleDeck& deck = isPlayers ? *game.PlayersDeck : *game.OpponentsDeck;
    UIView::GetUI(isPlayers)->Hpbar().UpdateWithoutAnim(deck.CurrentHP, deck.CurrentExtraHp());
    const Steps deal = BackstagePresentation::Of(isPlayers).UpdateBackstage(deck.Region, {}, false, true);
    co_yield deal;
  }
  co_yield Gimmic::SetupFirstPlayGimmicViews(game);
  const Steps prepareStory = CreateFromBundle("ui/battle/firstplaymov", "FirstPlayMov", CurrentScene().BattleUICanvas,
                                              [this](SceneObject& story) {
                                                RectOf(story).Fill();  // to the foot of long screens
                                                // Prepared in advance but kept hidden until
                                                // ShowStory.
                                                story.SetActive(false);
                                                story_ = &story;
                                              });
  co_yield prepareStory;
}

Steps BattleGuide::ShowStory() {
  co_yield AudioUtils::StopBGM();
  // Without the film the routine ends here, with the music already stopped.
  if (!story_) co_return;
  // The handler below refers to this map, so the map is declared first and outlives the
  // subscription.
  const std::map<std::string, const char*> sounds{{"OPENINGEND", "jingle005"}, {"NA4", "na4"}};
  const Subscription events = story_->GetOrAddComponent<AnimatorHook>().AddAction([&sounds](const std::string& event) {
    if (const auto sound = sounds.find(event); sound != sounds.end()) AudioManager::PlayAudioEvent(sound->second);
  });
  story_->SetActive(true);
  const Animator& film = story_->GetOrAddComponent<Animator>();
  // Waits a frame before the first look, so that the animator has started. A normalized time of 1
  // is the end of the film.
  do co_yield NEXT_FRAME;
  while (story_ && film.GetState().normalizedTime < 1);
}

Steps BattleGuide::LogIntroBattleStart() {
  const Task<> telling = MainBattleBridge::CallFirstPlayLogAPI(FirstPlayLogId::INTRO_BATTLE_START, true);
  co_yield telling.Operation();
}

Steps BattleGuide::ShowAndHideRevengeBalloon() {
  return Routine2::Func([] { RevengeBalloonView::Create().ShowAndHide(); });
}

Steps BattleGuide::RemoveAllUI() {
  return Routine2::Empty();
}

}  // namespace game
