/*
 * Builds a battle's stage as a chain of routines and takes it down again. Open makes cameras and
 * canvases under one root object; GameStart then puts the battle into CurrentScene(), and later
 * steps fetch it from there when they are played, which is why their bodies sit in R::Lazy. Their
 * order follows from what a step must find standing: lights need the world, and the piece atlases
 * decide whether a round counts as the first. EndBattle clears what belongs to one battle, Close
 * the rest. StageTurns opens the turns on the finished stage and brings its views back in line
 * with the model.
 */
#include "game/stage/sequence/stage_setup.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "game/base/crash_report.h"
#include "game/base/view/layout_utils.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/stage_memory.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card.h"
#include "game/services/app/device_setting.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/skill_assets.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/gimmic_views.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/board/sub_total.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/captions.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/pools/battle_cameras.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/animation_scheduler.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/collector_factory.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/lights.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/recovery_view.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/sequence/standing.h"
#include "game/stage/sequence/step_table.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/sequence/world_scene.h"
#include "game/stage/shows/arrivals.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/confusion.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/number_displays.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/special_cells.h"
#include "game/stage/shows/star_skills.h"
#include "game/stage/shows/status_presentation.h"
#include "game/ui/widgets/input/event_system_3d.h"
#include "game/ui/widgets/input/kw_button.h"
#include "game/ui/widgets/motion/floating.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {
namespace {

using R = Routine2;

// The cameras from the lowest on.
enum Depth { BOARD, BATTLE_UI, RESULT, VECTOR_STAGE, OVERLAY_STAGE, OVERLAY_PARTICLES, UI_OVERLAY, STAMPS };
// The canvases of all flat cameras share this one layer, so the culling mask cannot tell them
// apart; only the distance set in AddFlatCamera does. The board camera leaves the layer out.
constexpr int UI_LAYER = 5;

// Kept in the stage state only to stay alive: the camera and touch callbacks and the held bundles
// last until Close clears that state.
struct Opened {
  std::vector<Subscription> subscriptions;
  std::vector<std::shared_ptr<AssetBundleSearchAssetsOperation>> bundles;
};

// For steps that cannot do without a battle. It throws before GameStart and after EndBattle, so
// call it inside a routine's body and not while the chain is being put together.
GameMaster& Game() {
  if (!CurrentScene().Game) throw std::logic_error("No battle has started on this stage.");
  return *CurrentScene().Game;
}

bool IsVersus() {
  return CurrentScene().IsGameModePvP() || CurrentScene().IsGameModePlayback();
}

// The operation is stored in the stage state and also handed back as steps to wait for. Without
// the stored copy nothing here would hold the bundles once the waiting is over.
Steps Hold(std::vector<std::string> bundles) {
  return StageState<Opened>().bundles.emplace_back(AssetBundleManager::HoldAll(std::move(bundles)));
}

// --- cameras

// Flat cameras stand far apart, so that none sees the particles on another's canvas.
Camera& AddFlatCamera(std::string name, Depth depth, uint32_t cullingMask) {
  SceneObject& object = SceneObject::Create(std::move(name), CurrentScene().Root.Get());
  // Spacing follows the depth: BATTLE_UI (1) stands at x = 0, RESULT (2) at 100 and STAMPS (7) at
  // 600. A depth added to the enum gets a place of its own this way.
  object.transform.SetPosition({100.0f * static_cast<float>(depth - BATTLE_UI), 0, 0});
  Camera& camera = object.AddComponent<Camera>();
  camera.depth = static_cast<float>(depth);
  camera.isOrthographic = true;
  camera.cullingMask = cullingMask;
  return camera;
}

// The canvas is tied to its camera before UpdateNow, so that this first update already works with
// that camera.
SceneObject& AddBattleCanvas(const std::string& name, Camera& camera) {
  SceneObject& object = SceneObject::Create(name, CurrentScene().Root.Get());
  object.layer = UI_LAYER;
  Canvas& canvas = object.AddComponent<Canvas>();
  canvas.camera = &camera;
  canvas.UpdateNow();
  return object;
}

// The rig has to exist before CameraWork::Camera() is asked for. This is the only camera here that
// is told to clear the colour; it has the lowest depth, and the flat ones are laid over its
// picture.
void AddBoardCamera() {
  CameraWork::CreateRig(CurrentScene().Root.Get());
  Camera& camera = *CameraWork::Camera();
  camera.depth = BOARD;
  camera.clearsColor = true;
  camera.backgroundColor = {0, 0, 0, 1};
  // Everything but three layers: the canvases, the overlay particles, which have their own camera,
  // and the hidden board particles. Particles on layer 15 are thus seen, and moving them to 17
  // takes them out of the picture.
  camera.cullingMask =
      ~(1u << UI_LAYER | 1u << OverlayParticlesCamera::LAYER | 1u << StageLayer::HIDDEN_BOARD_PARTICLE);
  camera.Object().AddComponent<KWEventSystem3D>().targetCamera = &camera;
  // The wedges follow the zoom of the camera. A move of another type matches neither test and
  // leaves them as they are.
  StageState<Opened>().subscriptions.push_back(CameraWork::OnMoveCamera([] {
    if (CameraWork::CurrentMove() == CameraZoomType::ZOOM_IN) WedgePresentation::OnCameraZoom();
    if (CameraWork::CurrentMove() == CameraZoomType::ZOOM_OUT) WedgePresentation::OnCameraRevert();
  }));
}

// Needs the root and the mode from Open. The object references stored in the scene here are what
// InitializeBattleUI later builds its views on.
void AddCanvases() {
  StageScene& scene = CurrentScene();
  Camera& hud = AddFlatCamera("BattleUICamera", BATTLE_UI, 1u << UI_LAYER);
  hud.Object().AddComponent<BattleUICamera>();
  scene.BattleUICanvas = &AddBattleCanvas("BattleUICanvas", hud);
  KWEventSystem& touches = hud.Object().AddComponent<KWEventSystem>();
  touches.targetCamera = &hud;
  // A cancelled touch on the battle UI closes the open character detail. The subscription is
  // stored because the callback must last as long as the stage.
  StageState<Opened>().subscriptions.push_back(touches.OnCancel.Subscribe(CharaDetailPresentation::Hide));

  scene.ResultViewCanvas =
      &AddBattleCanvas("ResultViewCanvas", AddFlatCamera("ResultViewCamera", RESULT, 1u << UI_LAYER));
  Camera& overlay = AddFlatCamera("UIOverlayCamera", UI_OVERLAY, 1u << UI_LAYER);
  overlay.Object().AddComponent<UIOverlayCamera>();
  // Content root and canvas start out as the same object; views that take the root therefore stand
  // directly on the canvas.
  scene.UIOverlayContentRoot = scene.UIOverlayCanvas = &AddBattleCanvas("UIOverlayCanvas", overlay);
  AddFlatCamera("StampCamera", STAMPS, 1u << UI_LAYER).Object().AddComponent<StampCamera>();
}

void AddVectorStages() {
  // The mask 0 selects no layer, so neither this camera nor the 2D overlay one picks up scene
  // objects by layer. The camera is made under the name that SwfUtils publishes, before SwfUtils
  // is initialized.
  AddFlatCamera(std::string(SwfUtils::CAMERA_FOR_SWF), VECTOR_STAGE, 0).Object().AddComponent<StageCamera>();
  SwfUtils::Initialize();
  LayoutUtils::SetUp();
  AddFlatCamera("Overlay2DCamera", OVERLAY_STAGE, 0).Object().AddComponent<Overlay2DCamera>();
  AddFlatCamera("OverlayParticlesCamera", OVERLAY_PARTICLES, 1u << OverlayParticlesCamera::LAYER)
      .Object()
      .AddComponent<OverlayParticlesCamera>();
}

// On a narrow screen the camera steps back until the near corner of the board is seen, with the board's rim.
void FrameBoard(const GameBoardView& board) {
  // Only one corner is measured: column 0 in the last row. The box around it reaches 0.88 of a
  // cell's pitch to both sides and in depth, and 1 up and down.
  const Vector3 corner = board.GetTransform().ToWorld(GameBoardView::PlaceOf({0, Location::Height - 1}));
  const Vector3 reach{GameBoardView::PITCH * 0.88f, 1, GameBoardView::PITCH * 0.88f};
  CameraWork::AdjustFrame({corner - reach, corner + reach});
}

// --- the flat views

Routine2Ptr InitializeBattleUI() {
  const StageScene& scene = CurrentScene();
  SceneObject &canvas = *scene.BattleUICanvas, &overlay = *scene.UIOverlayCanvas;
  // Put off with R::Lazy below, because the player's and the enemy's HUD exist only after
  // InitializeUIView has been played. Calling Instance() while the list is built would come too
  // early.
  const auto shade = [&canvas] {
    return BGShadeView::Initialize(canvas, *PlayerUIView::Instance(), *EnemyUIView::Instance());
  };
  // The battle UI camera is switched on as the last step, after all views have been set up.
  return R::Serial({CountView::Initialize(), Hosted(UIView::InitializeUIView(canvas, *scene.UIOverlayContentRoot)),
                    R::Lazy(shade), CharaDetailView::Initialize(overlay),
                    BattleMenuView::Initialize(scene.Mode, overlay), SkillEffectTextView::Initialize(canvas),
                    TurnStartView::Initialize(canvas), SkillCutinView::Initialize(canvas),
                    SkillNameView::Initialize(canvas), TurnCountDisplay::Initialize(canvas),
                    R::Func([] { BattleUICamera::SetEnable(true); })});
}

Routine2Ptr DressHuds(const StageLook& look) {
  GameMaster& game = Game();
  // The look may name a boss of its own; otherwise the opponent's leader stands in. Both can be
  // null, and then tribe, name and picture are left out.
  const BattleCardPtr boss = look.Boss ? look.Boss : game.OpponentsDeck->Leader;
  for (const bool isPlayers : {false, true}) {
    IBattleUI& hud = *UIView::GetUI(isPlayers);
    hud.SetMode(CurrentScene().Mode);
    hud.SetEnv(look.MapType);
    hud.SetupHPBar(isPlayers ? *game.PlayersDeck : *game.OpponentsDeck);
  }
  EnemyUIView& enemy = *EnemyUIView::Instance();
  enemy.SetDeckIcon(look.OpponentDeckKind);
  enemy.SetIkusaIcon(look.IsIkusa);
  enemy.SetIsOfficial(look.IsOfficial);
  // Official wins over ambassador: with both flags set, only the official mark is switched on.
  enemy.SetIsAmbassador(look.IsAmbassador && !look.IsOfficial);
  if (boss) {
    enemy.SetBossTribe(boss->Tribe);
    enemy.SetBossName(boss->Name_JP);
  }
  enemy.SetStageName(look.StageName);
  UIView::SetUpExtraTask();
  BackstagePresentation::Initialize(game);
  // The backstage must have been initialized with this battle before a detail can be made in it,
  // so these two lines keep their order.
  if (IsVersus()) BackstagePresentation::CreateDetail(boss);
  return boss ? enemy.SetBoss(boss->UqId, boss->AssetId, IsVersus()) : R::Empty();
}

// --- the board

void ReturnPieces(const GameBoardView& board) {
  // Cells without a piece are passed over. The cells themselves stay, since the old board is still
  // needed until the scroll is over.
  for (GameBoardCellView* cell : board.AllCells()) {
    if (cell->HasPiece()) cell->Piece()->ReturnToPool();
  }
}

void RemoveBoard(GameBoardView& board) {
  // The marker is shared by the boards and may hang below this one. It moves to the stage root
  // first, or it would be destroyed together with the board.
  if (SceneObject* marker = SelectedCellPresentation::Marker()) marker->SetParent(CurrentScene().Root.Get());
  // Cells are pooled objects too: they have to leave the board before it is destroyed, or the pool
  // would lose them.
  for (GameBoardCellView* cell : board.AllCells()) cell->ReturnToPool();
  board.Object().Destroy();
}

// First the pictures for the given cells are prepared, then they are rendered into the atlases;
// the second routine needs the result of the first.
Routine2Ptr DrawIntoAtlases(const PieceAtlasTable::Cells& cells) {
  return R::Serial({BattleWarmup::AtlasTask(cells), BattleWarmup::RenderAtlasTask()});
}

// Gives both decks their places in the atlas table and returns the cells to be drawn, the player's
// first. The table itself is changed, so this is more than a lookup.
PieceAtlasTable::Cells MapBothDecks() {
  PieceAtlasTable& table = PieceAtlasTable::Instance();
  const bool isFirstPlay = CurrentScene().IsGameModeFirstPlay(), isPvP = CurrentScene().IsGameModePvP();
  PieceAtlasTable::Cells cells =
      table.InitializeAtlasMap(PlayerType::PLAYER, Game().PlayersDeck->AllCards, isFirstPlay, isPvP);
  for (const auto& cell :
       table.InitializeAtlasMap(PlayerType::OPPONENT, Game().OpponentsDeck->AllCards, isFirstPlay, isPvP)) {
    cells.push_back(cell);
  }
  return cells;
}

// The shared chain of BuildAll and BuildResumed, which differ in `pieces` and in the gimmick
// views. The game is captured by reference and must outlive the routine. GameStart comes second,
// ahead of the steps that call Game().
Routine2Ptr Build(GameMaster& game, const StageLook& look, const Routine2Ptr& pieces, bool withGimmicViews) {
  using namespace StageSetup;
  // A copy of the player's list, so that adding the opponent's cards does not change the deck.
  BattleCardList cards = game.PlayersDeck->AllCards;
  cards.insert(cards.end(), game.OpponentsDeck->AllCards.begin(), game.OpponentsDeck->AllCards.end());
  return R::Serial({LoadScene(), R::Func([&game] { GameStart(game); }), InitializePools(),
                    CreateBasicViewAndController(look.StageAssetId), LoadVoice(), WarmupAssets_FirstRound(cards),
                    CreateUI(look), LoadGeneratives(), AtlasInitializeTask(), pieces, R::Func(ShowWorld),
                    ShowOpeningPosition(withGimmicViews)});
}

// Compares the number on the bar with the deck's HP. With 1200 in the model and 1201 on the bar,
// the bar is set right silently; with 1203 the difference is also logged. Both happen only while
// the other side's HP is not 0.
void CorrectHpBar(const GameMaster& game, bool isPlayers) {
  const BattleDeck& deck = isPlayers ? *game.PlayersDeck : *game.OpponentsDeck;
  const BattleDeck& other = isPlayers ? *game.OpponentsDeck : *game.PlayersDeck;
  if (!UIView::GetUI(isPlayers)) return;
  HPBarView& bar = UIView::GetUI(isPlayers)->Hpbar();
  // Read before the bar is corrected, so that the report below still holds the number that was
  // wrongly shown.
  const int shown = DisplayValue(bar.Current());
  if (other.CurrentHP != 0 && shown != deck.CurrentHP) bar.UpdateWithoutAnim(deck.CurrentHP, deck.CurrentExtraHp());
  if (other.CurrentHP != 0 && std::abs(shown - deck.CurrentHP) >= 2) {
    CrashReportHelper::LogException(std::runtime_error(
        "mismatch " + std::string(EnumName(deck.Region)) + "'s HP (model:" + NumberText(deck.CurrentHP) +
        " / view:" + NumberText(shown) + ") / " + game.Battle->BattleNO + " / turn" + NumberText(game.TurnCount) +
        " / " + std::string(EnumName(CurrentScene().Mode))));
  }
  // Reached with or without a correction, so a fraction left by an animation does not stay in the
  // bar.
  bar.RoundCurrent();
}

}  // namespace

// --- the scene

void StageSetup::Open(GameMode mode) {
  // The mode comes first because Close reads it to tell whether there is a stage. The root must
  // follow before the cameras and canvases, which are created as its children.
  CurrentScene().Mode = mode;
  CurrentScene().Root = &SceneObject::Create("Battle");
  AddBoardCamera();
  AddCanvases();
  AddVectorStages();
}

// Strictly one after another: the particle bundle is requested only when this is played, and the
// built-in resources and the scheduler wait for it and for the skill assets. The effect setting is
// read once, at that moment.
Routine2Ptr StageSetup::LoadScene() {
  return R::Serial({R::Lazy([] { return Hold({"battleparticle/battleparticle"}); }),
                    Hosted(SkillAssetMapper::Initialize()), R::Func([] {
                      BattleEmbededResourceLoader::Initialize();
                      BattleAnimationScheduler::Initialize(DeviceSetting::BattleEffectEnabled());
                    })});
}

void StageSetup::Close() {
  // With no mode set there is nothing to take down.
  if (CurrentScene().Mode == GameMode::UNKNOWN) return;
  // Goes first, while pools and views still stand, because its clearing functions work on them.
  EndBattle();
  BattleAudioBank::UnoadAll();
  BattleWarmup::Destroy();
  BoardEffects::Reset();
  BackstagePresentation::Destroy();
  LightsManager::Destroy();
  PieceAtlas::DestroyAtlases();
  for (const auto finalize :
       {CountView::Finalizer, UIView::Finalizer, BGShadeView::Finalizer, CharaDetailView::Finalizer,
        SkillEffectTextView::Finalizer, TurnStartView::Finalizer, SkillCutinView::Finalizer, SkillNameView::Finalizer,
        BattleObjectPool::Destroy, WorldScene::DestroyWorld, SpecialCellLoader::ClearAll,
        BattleEmbededResourceLoader::ClearAll, Blink::DestroyEngine, SwfUtils::DisposeStage}) {
    finalize();
  }
  // Destroyed at once and not at the end of the frame, so that the objects are gone before the
  // state they use is cleared.
  if (const ObjectRef root = CurrentScene().Root) root->DestroyNow();
  // EndBattle has stopped the routines already; this catches those started while the stage was
  // being taken down.
  StopStageRoutines();
  // Must stay last: the finalizers above may still ask for their state, and a request after this
  // line would make it anew.
  StageStates().Clear();
}

// --- one battle

void StageSetup::GameStart(GameMaster& game) {
  // Only the address is kept, with no ownership. It is set before the presenters, so that whatever
  // they start finds the battle in the scene.
  CurrentScene().Game = &game;
  game.SetPresenters(std::make_shared<TurnStatePresentation>(), std::make_shared<StandardPresentationVisitorFactory>());
  CharaDetailPresentation::Initialize(game.Model().Registries);
  BattleVoice::Initialize();
}

// Judged by the atlases alone. It stays true until AtlasInitializeTask has made them and turns
// true again when Close destroys them, so steps meant for the first round must be played before
// that task.
bool StageSetup::IsFirstRound() {
  return !PieceAtlas::IsPrepared();
}

Routine2Ptr StageSetup::InitializePools() {
  return R::Lazy([] {
    GamePiece::SetIsInteraction(false);
    SelectedCellPresentation::Initialize();
    ChargePresentation::Initialize(Game().Model().Registries.ChargedValueRegistry);
    // The opening battle skips the special cells' resources. The object pool is built once for a
    // visit and reused by later battles. Confusion sits in its own Lazy so that it is set up after
    // the pool.
    return R::Serial(
        {CurrentScene().IsGameModeFirstPlay() ? R::Empty() : SpecialCellPresentation::LoadAllResources(),
         BattleObjectPool::IsInitialized() ? R::Empty() : BattleObjectPoolFactory::BuildBattleObjectPool(Game()),
         R::Lazy([] { return ConfusePresentation::Initialize(Game()); })});
  });
}

Routine2Ptr StageSetup::CreateBasicViewAndController(std::string stageAssetId) {
  return R::Lazy([stageAssetId] {
    // Has to be read before the next line, which makes the answer true. It separates the first
    // round, which also needs scenery, from later ones, which only get a new board in the old
    // world.
    const bool hadWorld = WorldScene::IsInitialized();
    WorldScene::Initialize();
    GameBoardView& board = GameBoardFactory::CreateGameBoard(WorldScene::World());
    board.Build(Game().Board());
    FrameBoard(board);
    if (hadWorld) return R::Empty();
    // From the second try of a battle on, the hands, icons and bars are reset as well.
    return R::Serial({StageFactory::CreateStage(stageAssetId, CurrentScene().IsGameModeFirstPlay()),
                      Game().Battle->TryCount >= 2 ? R::Func(UIPresentation::Reset) : R::Empty()});
  });
}

Routine2Ptr StageSetup::ScrollStage(GameBoardView& previousBoard, bool isLastWave) {
  // The routine runs over many frames, so it keeps a handle to the old board instead of the
  // caller's reference.
  return R::Lazy([previous = Handle<GameBoardView>(&previousBoard), isLastWave] {
    // The newest board, which means CreateBasicViewAndController must have been played for the new
    // battle already. It is hidden until the scroll calls `change`.
    const Handle<GameBoardView> current = GameBoardView::Instance();
    current->Object().SetActive(false);
    // The old pieces' atlas pictures do not move along with the board by themselves; they are put
    // back onto their pieces while it scrolls.
    const auto follow = [previous] {
      for (GameBoardCellView* cell : previous->AllCells()) {
        if (cell->HasPiece()) cell->Piece()->SyncAtlasToThumb();
      }
    };
    // The switch between the boards. The atlas pictures are hidden first, as they still show the
    // old opponent, and the old pieces go back to the pool before the warmup clears out that
    // wave's.
    const auto change = [previous, current] {
      PieceAtlas::SetVisibleAll(false);
      current->Object().SetActive(true);
      ReturnPieces(*previous);
      BattleWarmup::ReturnOldWavePiece();
    };
    // The last wave passes 5 to the scroll where others pass 3, and plays the final battle display
    // with its warning sound beside it.
    const auto scroll = [=] {
      const auto warn = [] { AudioManager::PlayAudioEvent(SE::BOSS_WARNING); };
      return R::Parallel(
          {StageBuilder::Scroll(previous->Object(), current->Object(), isLastWave ? 5 : 3, follow, change),
           isLastWave ? WaveDisplay(WaveDisplayType::FINAL_BATTLE, warn).PlayAndRemove() : R::Empty()});
    };
    // The new opponent's pictures take the cells of the old one's, so they are drawn once those are out of sight.
    const auto redraw = [] {
      return DrawIntoAtlases(PieceAtlasTable::Instance().UpdateEnemyPieceAtlasList(Game().OpponentsDeck->AllCards));
    };
    // The HUDs leave before they are reset, so that the jump to the starting values is not seen.
    // The old board is removed and the atlases shown again only when the new pictures are drawn.
    return R::Serial({UIPresentation::SlideOut(PlayerType::PLAYER_AND_OPPONENT, false)->EndTime(0.2f), R::Func(ResetUI),
                      R::Lazy(scroll), R::Lazy(redraw), R::Func([previous] {
                        RemoveBoard(*previous);
                        PieceAtlas::SetVisibleAll(true);
                      })});
  });
}

Routine2Ptr StageSetup::LoadVoice() {
  return R::Lazy([] {
    if (CurrentScene().IsGameModeFirstPlay()) return BattleAudioBank::LoadVoiceForOpeningBattle();
    std::vector<std::string> voiceIds;
    const auto add = [&](const BattleCardPtr& card) {
      // A card counts if it has a rich voice or is a leader, and if it names a voice at all. Two
      // copies of a card add the same id twice; the list is not thinned out here.
      if (card && (card->HasRichVoice || card->IsLeader) && !card->CharacterVoice.empty())
        voiceIds.push_back(card->CharacterVoice);
    };
    for (const auto& deck : {Game().PlayersDeck, Game().OpponentsDeck}) std::ranges::for_each(deck->AllCards, add);
    const RegistryFacade& registries = Game().Model().Registries;
    // Cards that are not in a deck yet but can come into play need their voices as well. The
    // registries are filled by the battle's model, hence the late reading.
    for (const SummonCache& summon : registries.SummonsRegistory.GetSummonCache()) add(summon.Summoned);
    for (const MetamorphosisCache& change : registries.MetamorphosisRegistry.GetMetamorphosisCache())
      add(change.Generative);
    return BattleAudioBank::LoadVoice(std::move(voiceIds));
  });
}

Routine2Ptr StageSetup::WarmupAssets_FirstRound(BattleCardList cards, std::function<void(float share)> loaded) {
  return R::Lazy([cards, loaded] {
    // In later rounds nothing is loaded and `loaded` is not called, so a caller must not wait for
    // it.
    if (!IsFirstRound()) return R::Empty();
    const auto figure = [](const BattleCardPtr& card) {
      return AssetBundleUtils::PreloadCharas("512", true, {card->AssetId});
    };
    const auto tell = [loaded](float share) {
      return R::Func([=] {
        if (loaded) loaded(share);
      });
    };
    // The shares are fixed marks: 0.2 after the sound bank and 0.6 after the common vector
    // bundles. The figures are then loaded side by side without a further report, so the end of
    // the routine is the sign of completion.
    return R::Serial({BattleAudioBank::LoadBasicBank(), tell(0.2f), BattleWarmup::InitializeSwfBundles_BattleCommon(),
                      tell(0.6f), R::Lazy([=] { return ParallelOver(cards, figure); })});
  });
}

Routine2Ptr StageSetup::CreateUI(StageLook look) {
  // What the two decks need decides which counters are made; it is worked out when this step is
  // played, after the HUDs have been dressed.
  const auto counters = [] {
    const SkillUIKnowledge needs = SkillUIKnowledge::Of(*Game().PlayersDeck, *Game().OpponentsDeck);
    return R::Serial(
        {SideCounters::Initialize(needs), DesirePresentation::Initialize(needs.desire, CurrentScene().Mode)});
  };
  // The text cache needs the view from the step before it, and the lights need the world, so
  // CreateBasicViewAndController has to come earlier. One frame passes before the HUDs are filled.
  return R::Serial({R::Lazy(InitializeBattleUI), R::Lazy([] {
                      return SkillEffectTextView::CreateCache(Game().PlayersDeck.get(), Game().OpponentsDeck.get());
                    }),
                    R::Func([] { LightsManager::Initialize(WorldScene::Lights(), WorldScene::Scene()); }),
                    R::WaitOneFrame(), R::Lazy([look] { return DressHuds(look); }), R::Lazy(counters)});
}

Routine2Ptr StageSetup::LoadGeneratives() {
  return R::Lazy([] {
    const RegistryFacade& registries = Game().Model().Registries;
    return R::Serial({SummonPresentation::LoadAssets(registries.SummonsRegistory.GetSummonCache()),
                      MetamorphosisPresentation::LoadAssets(registries.MetamorphosisRegistry.GetMetamorphosisCache())});
  });
}

Routine2Ptr StageSetup::AtlasInitializeTask() {
  return R::Lazy([] {
    const auto empty = PieceAtlasGenerator::CreateEmptyTexture;
    // The third atlas is left out in PvP and in the opening battle; a playback gets one.
    const bool hasThird = !CurrentScene().IsGameModePvP() && !CurrentScene().IsGameModeFirstPlay();
    // Three cases: the first round makes the atlases and draws both decks, a later versus round
    // draws both decks again into the existing ones, and any other later round has nothing left to
    // do.
    if (IsFirstRound())
      PieceAtlas::InitializeAtlases(empty(), empty(), hasThird ? empty() : nullptr);
    else if (!IsVersus())
      return R::Empty();  // the scroll has drawn the new opponent
    // Stays hidden after drawing too; ShowWorld makes the atlases visible.
    PieceAtlas::SetVisibleAll(false);
    return DrawIntoAtlases(MapBothDecks());
  });
}

Routine2Ptr StageSetup::WarmupAssets_FirstPlayersTurn() {
  return R::Lazy([] {
    return R::Serial(
        {BattleWarmup::WarmupPlayersTurn(Game(), true), BattleWarmup::WarmupPlayersTurn_ForPvPGuest(Game())});
  });
}

void StageSetup::ShowWorld() {
  PieceAtlas::SetVisibleAll(true);
  WorldScene::Show();
  for (const bool isPlayers : {true, false}) UIView::GetUI(isPlayers)->Show();
}

// BuildResumed passes false and so skips the gimmick views, while fire walls and extra HP are
// shown either way. Extra HP is filled only on a side that has some.
Routine2Ptr StageSetup::ShowOpeningPosition(bool withGimmicViews) {
  return R::Serial({R::Func([] {
                      CharaDetailPresentation::IsPrevent() = CurrentScene().IsGameModeFirstPlay();
                      UIView::SetUpCommunicationNoticeView();
                    }),
                    R::Lazy([=] { return withGimmicViews ? Gimmic::SetupGimmicViews(Game()) : nullptr; }),
                    R::Lazy([] { return FireWallPresentation::Presentation(Game().Board(), true); }), R::Func([] {
                      if (Game().PlayersDeck->CurrentExtraHp() > 0) UIView::GetUI(true)->Hpbar().FillExtraHP();
                      if (Game().OpponentsDeck->CurrentExtraHp() > 0) UIView::GetUI(false)->Hpbar().FillExtraHP();
                    })});
}

Routine2Ptr StageSetup::BuildAll(GameMaster& game, StageLook look) {
  return Build(game, look, WarmupAssets_FirstPlayersTurn(), true);
}

// The recovery takes the place of the first turn's warmup in the chain, at the point where the
// atlases are drawn and the world is still to be shown. The memory is moved into it.
Routine2Ptr StageSetup::BuildResumed(GameMaster& game, StageLook look, StageMemory memory) {
  return Build(game, look, BattleRecovery::RecoveryView(game, std::move(memory)), false);
}

void StageSetup::ResetUI() {
  UIPresentation::Reset();
  if (TurnCountDisplay::Instance()) TurnCountDisplay::Instance()->Reset();
}

void StageSetup::EndBattle() {
  // Stopped before anything is cleared, or a running routine could go on using effects that have
  // just been removed.
  StopStageRoutines();
  ComboablePresentation::Dispose(true);
  for (const auto clear :
       {ConfusePresentation::Destroy, CharaDetailPresentation::Hide, CharaDetailPresentation::Destroy,
        SkillDisplayPresentation::Destroy, SubTotalDMGDisplayFactory::Reset, PenetrateEffect::Destroy,
        DamageFieldPresentation::ResetPieceSelectPresentation, DamageFieldPresentation::RemoveAllPresentation,
        ChargePresentation::ClearChargeEffect, WedgePresentation::ClearWedgeDisplay, FireWallPresentation::ClearAll,
        SideCounters::ClearView, HoroscopePresentation::Clear, StellarStreamPresentation::Clear,
        AuraPresentation::Clear, BoardEffects::Reset, CameraWork::Reset}) {
    clear();
  }
  // The wave number comes from the battle, so the pool is cleared before Game is set to null.
  // Close may come here without a battle, and then there is no wave to clear.
  if (CurrentScene().Game) BattleWarmup::ClearPoolByWaveId_forCharaAndParticles(CurrentScene().WaveID());
  CurrentScene().Game = nullptr;
}

// --- turns

Routine2Ptr StageTurns::Staging(Steps draw) {
  return R::Lazy([draw] {
    const GameMaster& game = Game();
    // The player's first turn is 1 or 2, depending on who begins, so `<= 2` covers both.
    const bool isPlayers = game.IsPlayersTurn(), isFirst = isPlayers && game.TurnCount <= 2;
    TurnStartView* view = isPlayers ? TurnStartView::YourTurn() : TurnStartView::EnemysTurn();
    // The turn number is copied now, because the battle's own count runs ahead while an action is
    // shown.
    const Routine2Ptr banner =
        R::Parallel({R::Func([turn = game.TurnCount] { TurnCountDisplay::Instance()->SetTurnCount(turn); }),
                     view ? view->Show(game.CurrentRegion(), isFirst) : R::Empty()});
    if (!isPlayers) {
      // Outside versus play the banner and a wait of 0.6 run together, so the opponent's turn
      // begins after the longer of the two.
      const Routine2Ptr pause = IsVersus() ? R::Empty() : R::Wait(0.6f);
      return R::Serial({BattleWarmup::WarmupOpponentsTurn(game), R::Parallel({banner, pause}), draw});
    }
    // Turns 1 and 2 were prepared by WarmupAssets_FirstPlayersTurn; the opening battle prepares
    // each of its turns here.
    const bool needsCard = game.TurnCount >= 3 || CurrentScene().IsGameModeFirstPlay();
    const Routine2Ptr warmup = needsCard ? BattleWarmup::WarmupPlayersTurn(game, false) : R::Empty();
    // On turn 2 the hand is drawn while the banner shows. On turn 3 the banner ends first, then
    // the coming card is prepared, then it is drawn.
    return isFirst ? R::Serial({warmup, R::Parallel({draw, banner})}) : R::Serial({banner, warmup, draw});
  });
}

// A redraw card leaves together with those that it draws out.
void StageTurns::LeaveHand(const BattleCard& card, bool isPlayers) {
  if (!IsRedraw(card.Skill_Primary->Type)) BackstagePresentation::Of(isPlayers).Submit(card.UqId);
}

Routine2Ptr StageTurns::Settle() {
  return R::Lazy([] {
    // Asks the scene directly and not Game(), which would throw: the battle may have ended before
    // this is played.
    const GameMaster* game = CurrentScene().Game;
    if (!game) return R::Empty();
    for (const bool isPlayers : {true, false}) CorrectHpBar(*game, isPlayers);
    // The bars are corrected even after the deciding action, but the rest of the stage is left
    // alone once the game is over.
    return game->CheckEndOfGame() ? R::Empty() : SettleStage(*game);
  });
}

}  // namespace game
