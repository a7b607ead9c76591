/*
 * Runs the scene from its cameras to its teardown and gives the other screens free functions to
 * reach it. OnCreate publishes the scene in the loop state and builds the cameras; Start then
 * loads assets and boards and adds the root controller, so for a while the scene exists without a
 * root. The questions in MainSceneHelper go through that shared handle and allow for both gaps,
 * whereas most of CameraHelper throws without a scene. Leaving goes through DestroyView, which
 * fades to black, destroys the controllers, empties the caches, withdraws the handle and only then
 * calls back.
 */
#include "game/ui/frame/main_scene.h"

#include <stdexcept>
#include <utility>

#include "engine/device/platform.h"
#include "engine/display/stage.h"
#include "engine/run/loop_state.h"
#include "engine/run/scene.h"
#include "game/base/crash_report.h"
#include "game/definitions/app/screens.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/services/assets/skill_assets.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/purchase/purchase_helper.h"
#include "game/services/server/api_cache.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/main_tab_bar.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/root_view_controller.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {
namespace {

constexpr int UI_LAYER = 5, BACK_3D_LAYER = 8, FRONT_3D_LAYER = 9;

// Lives in the loop state and not in the scene, so the first tab and the registered cache
// callbacks carry over from one main scene to the next.
struct MainSceneState {
  Handle<MainScene> scene;
  TabContent firstTab = TabContent::PVP_BATTLE;
  Handle<DisplayObjectContainer> fallbackModalLayer;
  std::vector<std::function<void()>> viewCaches;
};

MainSceneState& Shared() {
  return LoopState<MainSceneState>();
}

// Each step overwrites the same key, so a crash report shows the last one reached.
void NoteLifecycle(std::string_view step) {
  CrashReportHelper::SetCustomKey("Main Lifecycle", step);
}

Camera& AddCamera(std::string name, float depth, SceneObject* parent) {
  auto& camera = SceneObject::Create(std::move(name), parent).AddComponent<Camera>();
  camera.depth = depth;
  // With an empty mask the camera draws no object layer; AddLayerCamera sets a mask of its own
  // afterwards.
  camera.cullingMask = 0;
  return camera;
}

// Children added later lie above earlier ones, so the order of the calls in MainSceneLayer puts UI
// over BG and MODAL over PVP_READY.
std::shared_ptr<DisplayObjectContainer> AddLayer(const Camera& camera, std::string name) {
  auto layer = CameraHelper::StageOf(camera).AddChild(std::make_shared<DisplayObjectContainer>());
  layer->name = std::move(name);
  return layer;
}

bool IsFirstStepPending() {
  using namespace FirstPlayHelper;
  return RequiredIntro() || RequiredFirstPlay() || RequiredTribeTest() || RequiredHowToBattle();
}

}  // namespace

// Members are initialized in the order of their declaration, so the cameras have to stay declared
// before the four layers, which are added to the stages of two of them. The number in a camera's
// name repeats its depth; the depth alone decides what covers what.
MainSceneLayer::MainSceneLayer(SceneObject& scene)
    : Swf2DBack_0(&CameraHelper::AddStageCamera("00-2D Back", 0, &scene)),
      Camera3dBack_5(&CameraHelper::AddLayerCamera("05-3D Back", 5, BACK_3D_LAYER, &scene)),
      Canvas_2D_Camera_9(&CameraHelper::AddCanvasCamera("09-2D Canvas", 9, &scene)),
      Swf2DFront_10(&CameraHelper::AddStageCamera("10-2D Front", 10, &scene)),
      Canvas_2D_Camera_14(&CameraHelper::AddCanvasCamera("14-2D Canvas", 14, &scene)),
      Swf2DModal_17(&CameraHelper::AddStageCamera("17-2D Modal", 17, &scene)),
      Camera3DFront_20(&CameraHelper::AddLayerCamera("20-3D Front", 20, FRONT_3D_LAYER, &scene)),
      Canvas_2D_Camera_29(&CameraHelper::AddCanvasCamera("29-2D Canvas", 29, &scene)),
      Swf2DForeground_30(&CameraHelper::AddStageCamera("30-2D Foreground", 30, &scene)),
      CardDetail_95(&CameraHelper::AddStageCamera("95-CardDetail", 95, &scene)),
      BG(AddLayer(*Swf2DFront_10, "BG")),
      UI(AddLayer(*Swf2DFront_10, "UI")),
      PVP_READY(AddLayer(*Swf2DModal_17, "PVP_READY")),
      MODAL(AddLayer(*Swf2DModal_17, "MODAL")) {
  // Only the objects are switched off. Their stages exist already, so a screen can fill one before
  // it activates the camera.
  for (const auto& camera : {Swf2DBack_0, Camera3dBack_5, Camera3DFront_20, Swf2DForeground_30}) {
    camera->Object().SetActive(false);
  }
}

// --- the scene

void MainScene::Register() {
  GameScenes().Register(std::string(EnumName(ApplicationScene::Name::Main)),
                        [] { SceneObject::Create("MainScene").AddComponent<MainScene>(); });
}

MainScene* MainScene::Instance() {
  return Shared().scene.Get();
}

MainScene::MainScene() = default;
MainScene::~MainScene() = default;

void MainScene::OnCreate() {
  // The check comes before the handle is set, so a second scene leaves the first one registered.
  // Its own root_ is still null, and OnDestroy therefore does nothing for it.
  if (Instance()) {
    SetEnabled(false);
    Object().Destroy();
    throw std::logic_error("MainSceneが複数インスタンス化された.");
  }
  Shared().scene = this;
  layers_.emplace(Object());
  FPSManager::ChangeFPS(FPS::LOW);
  NoteLifecycle("Did awake");
}

void MainScene::OnStart() {
  RunTask(Start());
}

Task<> MainScene::Start() {
  ApplicationLock::Unlock();  // it was locked until this scene is there
  // Lives in the coroutine's frame, so input stays locked across both waits, until the root
  // controller is there or the failure has been handed over.
  const InputLock lock;
  if (!AudioUtils::IsPlayingBGM()) AudioUtils::PlayBGM(HomeBGM::Current());
  try {
    co_await LoadSharedAssets();
    co_await RetrieveBoardJSON();
    LoopAnimationSynchronizer::Start();
    AddRootController();
    NoteLifecycle("Did start");
  } catch (...) {
    // The player may answer after the scene is gone, so the callback holds a handle and checks it.
    ShowFailure(std::current_exception(), [scene = Handle<MainScene>(this)] {
      if (scene) scene->BackToTitle(TabContent::UNKNOWN, false);
    });
  }
}

// Old fonts and views are dropped before the new assets are set up. An exception from a step
// reaches the catch in Start.
Steps MainScene::LoadSharedAssets() {
  co_yield KWResources::UnloadUnusedAssets();
  BitmapFontMCPool::ClearAll();
  MainCaches::ResetViewCache();
  co_yield SkillAssetMapper::Initialize();
  co_yield RenderSkillNameManager::Initialize();
}

Task<> MainScene::RetrieveBoardJSON() {
  // Closing the alert is the only way on, and it tries again: the loop ends with an empty error,
  // or with an exception that Start catches.
  for (;;) {
    const std::string error = co_await RetrieveVersusBoardsIfRequired();
    if (error.empty()) co_return;
    co_await Alert::Create("エラー", error, nullptr, "閉じる").WaitUntilSelected();
  }
}

void MainScene::AddRootController() {
  // The background comes before the root controller, because ChangeBackground and MoveBackground
  // do nothing without it and the first screen may call them while it enters.
  background_ = layers_->BG->AddChildAt(std::make_shared<BackgroundView>(BackgroundStyle::PATTERN_BROWN, 1, false), 0);
  SetHiddenBackground(IsFirstStepPending());
  root_ = std::make_shared<RootViewController>(*layers_->UI, !ApplicationScene::IsFirstScene());
  // root_ is already assigned here, so screens that enter can find their controller through
  // RootController().
  root_->AppearAndEnter(true, Content::UNKNOWN, {});
}

bool MainScene::HiddenBackground() const {
  return background_ && background_->alpha == 0;
}

// Works through alpha, which HiddenBackground reads back by comparing with exactly 0; any value
// between would count as shown.
void MainScene::SetHiddenBackground(bool isHidden) {
  if (background_) background_->alpha = isHidden ? 0 : 1;
}

void MainScene::ChangeBackground(BackgroundStyle newStyle, std::string_view place) {
  if (!background_) return;
  background_->ChangeStyle(newStyle);
  background_->ShowPlace(place);
}

// The same view changes its parent, so style and place are kept. In BG it goes to index 0, behind
// whatever else is there. The back camera, inactive from the start, runs only as long as it is
// needed for this, unless ActivateBack2D says otherwise.
void MainScene::MoveBackground(BackgroundLayer backgroundLayer) {
  if (!background_) return;
  const bool isBack = backgroundLayer == BackgroundLayer::Back2DStage;
  if (isBack)
    CameraHelper::StageOf(*layers_->Swf2DBack_0).AddChild(background_);
  else
    layers_->BG->AddChildAt(background_, 0);
  layers_->Swf2DBack_0->Object().SetActive(isBack);
}

void MainScene::OnPause(bool isPaused) {
  constexpr double LONG_PAUSE_SECONDS = 3;
  const bool isMeeting = MainSceneHelper::RunningReadyProccess();
  if (isPaused) {
    // A running ready process keeps its connection through the pause, which is why the return path
    // leaves before ConnectPvP in that case.
    if (!isMeeting) DisconnectPvP();
    // Gives the return something to measure from: Via compares with this moment.
    PauseTimeHelper::SaveTime();
    PurchaseHelper::ClearLatestCheckTime();
    return MainCaches::SaveUserCache();
  }
  if (isMeeting) return;
  ConnectPvP();
  // The lessons lend cards, which a fresh record would take away.
  const bool areLessonsOver =
      TutorialFlagList::GUIDE_EVOLUTION.IsAllCompleted() && TutorialFlagList::GUIDE_POWERUP.IsAllCompleted();
  // A payment pauses the program, and an older record could arrive after its credit.
  const bool isSettled = areLessonsOver && !PurchaseHelper::IsRunning();
  // All conditions must hold: after a short switch to another program, or before the root
  // controller is ready, the player keeps the record he has.
  if (MainSceneHelper::InitedRootController() && PauseTimeHelper::Via(LONG_PAUSE_SECONDS) && isSettled) {
    UserManager::Instance().RetrieveUserData(nullptr, true);
  }
}

// Locks before the fade starts, and the next main scene unlocks in Start, so there is no gap in
// which the player could act. The callback runs after this call has returned and so copies its
// arguments; destroying the object comes last because the callback belongs to this scene.
void MainScene::BackToTitle(TabContent currentTabContent, bool resumeAfterDownload) {
  ApplicationLock::Lock();
  DestroyView([=, this] {
    Application::Restart(currentTabContent, resumeAfterDownload);
    NoteLifecycle("Did back to title");
    Object().Destroy();
  });
}

void MainScene::DestroyView(std::function<void()> then) {
  // Sets the flag and tests its old value in one step. From here on IsAliveMainScene is false,
  // although Instance() still answers until the fade is over.
  if (!std::exchange(isDestroyState_, true)) RunTask(TearDown(std::move(then)));
}

Task<> MainScene::TearDown(std::function<void()> then) {
  constexpr float FADE_SECONDS = 0.1f;
  HardKeyInputService::UnregisterAllOneShot();
  if (!FirstPlayHelper::RequiredIntro()) ApplicationLock::ShowIndicator();
  // Depth 95 lies above all other cameras of the scene and below the lock. DestroyControllers does
  // not empty this stage, so the black stays while the screens vanish behind it. As a child of
  // that stage it also makes Busy() true.
  const auto cover = CameraHelper::CardDetailStage().AddChild(std::make_shared<BackgroundView>(BackgroundStyle::BLACK));
  cover->alpha = 0;
  cover->FadeIn(nullptr, FADE_SECONDS);
  // Waits 0.2 s for a fade of 0.1 s, so the screen is fully black before the first view goes.
  co_await Delay(2 * FADE_SECONDS);

  // Runs while the handle is still set, because controllers that reach for a layer as they end
  // would otherwise meet the exception of Layers().
  DestroyControllers();
  NoteLifecycle("Did destroy controllers");
  MainCaches::ClearAll();
  DisplayObjectEventTrigger::UnregisterAll();
  // Must precede the callback: OnCreate refuses a new main scene as long as this handle answers.
  Shared().scene = nullptr;
  NoteLifecycle("Did destroy view");
  if (then) then();
}

void MainScene::DestroyControllers() {
  LoopAnimationSynchronizer::Stop();
  AppViewController::DestroyPresented();
  // root_ is emptied before Destroy, so the helpers no longer find a controller that is being
  // taken apart, and OnDestroy does not do the work twice.
  if (const auto root = std::exchange(root_, nullptr)) root->Destroy();
  background_ = nullptr;
  for (const auto& camera : {layers_->Swf2DBack_0, layers_->Swf2DFront_10, layers_->Swf2DForeground_30}) {
    // The camera is checked because OnDestroy also leads here, when the objects may already be on
    // their way out.
    if (auto* stage = camera ? camera->Object().GetComponent<StageCamera>() : nullptr)
      stage->stage->RemoveAllChildren();
  }
}

void MainScene::OnDestroy() {
  // After a regular teardown root_ is null and nothing is left to do; this serves a scene that is
  // destroyed without DestroyView.
  if (root_) DestroyControllers();
}

TabContent MainSceneFirstTab::Tab() {
  return Shared().firstTab;
}

void MainSceneFirstTab::SetTab(TabContent tab) {
  // UNKNOWN is replaced on the way in, so Tab() never returns it.
  Shared().firstTab = tab == TabContent::UNKNOWN ? TabContent::PVP_BATTLE : tab;
}

// --- caches

void MainCaches::SaveUserCache() {
  APICardCache::Save(true);
}

void MainCaches::ResetUserCache() {
  APICacheTable::UnsetAll();
  CardBoxStateCache::UnsetAll();
}

void MainCaches::ResetViewCache() {
  CardThumbnailSwf::ClearCache();
  // A callback must not register another one, since push_back could move the vector under this
  // loop.
  for (const auto& clear : Shared().viewCaches) clear();
  if (ImageStore* images = ImageStore::Instance()) images->ClearAll();
}

void MainCaches::ClearAll() {
  PurchaseHelper::ClearLatestCheckTime();
  ResetUserCache();
  ResetViewCache();
}

void MainCaches::OnResetViewCache(std::function<void()> clear) {
  // There is no way to unregister, so a feature should register once, and its callback must not
  // rely on anything that ends with a scene.
  Shared().viewCaches.push_back(std::move(clear));
}

// --- questions and links

namespace MainSceneHelper {
namespace {

// Null also while the scene is still loading and until the root controller reports Inited, so
// everything built on it is safe to ask early.
RootViewController* InitedRoot() {
  RootViewController* root = MainScene::Instance() ? MainScene::Instance()->RootController() : nullptr;
  return root && root->Inited() ? root : nullptr;
}

AppViewController* ReadyLayer() {
  return InitedRoot() ? InitedRoot()->PvPReadyNavigationController() : nullptr;
}

}  // namespace

bool IsAliveMainScene() {
  return MainScene::Instance() && !MainScene::Instance()->IsDestroyState();
}

bool InitedRootController() {
  return InitedRoot() != nullptr;
}

MainTabBarController* TabBarController() {
  return InitedRoot() ? InitedRoot()->TabBarController() : nullptr;
}

TabContent GetSelectedTabContent() {
  return TabBarController() ? TabBarController()->SelectedTabContent() : TabContent::UNKNOWN;
}

bool ExistedAlert() {
  return CanvasAlert::IsActive();
}

bool ExistedWebView() {
  return WebViewEvents::Existed();
}

bool AppearedPvPReadyModal() {
  return ReadyLayer() && ReadyLayer()->IsAppeared();
}

bool RunningReadyProccess() {
  // A dynamic_cast of null yields null, so a missing layer and one that is no IReadyLayer both end
  // in false.
  const auto* layer = dynamic_cast<const IReadyLayer*>(ReadyLayer());
  return layer && layer->RunningReadyProccess();
}

bool LockedTabBar() {
  const MainTabBar* bar = TabBarController() ? TabBarController()->TabBar() : nullptr;
  return bar && bar->Locked();
}

bool PresentedModalLayer() {
  // The scene has to be tested first: CardDetailStage throws without one, and ModalLayer would
  // give the fallback, which may be null.
  return MainScene::Instance() &&
         (CameraHelper::ModalLayer()->numChildren() > 0 || CameraHelper::CardDetailStage().numChildren() > 0);
}

bool LockedFrontStage() {
  return MainScene::Instance() && ApplicationLock::IsLocked();
}

bool Busy() {
  // An open web view does not count as busy here; CheckableLoginBonus asks for it separately.
  return ExistedAlert() || AppearedPvPReadyModal() || LockedTabBar() || PresentedModalLayer() || LockedFrontStage();
}

bool CheckableLoginBonus() {
  return MainScene::Instance() && !Busy() && !ExistedWebView();
}

void MoveBackground(BackgroundLayer layer) {
  if (MainScene* scene = MainScene::Instance()) scene->MoveBackground(layer);
}

void SelectTab(TabContent tab, Content::Name content, const NavigationOptions& options) {
  if (MainTabBarController* tabs = TabBarController()) tabs->Select(tab, content, options);
}

std::optional<NavigationLink> NavigateByLink(std::string link) {
  if (!IsAliveMainScene()) return std::nullopt;
  // The text is copied whether or not the rest of the link leads anywhere; from here on link is
  // only that rest, and Refuse gets it in this form.
  if (NavigationLink::IsClipboardLink(link)) {
    NavigationLink::Clipboard parts = NavigationLink::ClipboardLinkInfo(link);
    GamePlatform().device->CopyToClipboard(parts.text);
    link = std::move(parts.link);
  }
  std::optional<NavigationLink> parsed = NavigationLink::Create(link);
  if (parsed && parsed->TargetTab == TabContent::UNKNOWN) Screens::Refuse(link);
  if (parsed && parsed->TargetTab != TabContent::UNKNOWN) {
    SelectTab(parsed->TargetTab, parsed->TargetContent, parsed->TargetOptions);
  }
  // A refused link is returned as well, with TargetTab UNKNOWN, so a result alone does not mean
  // that a tab was selected.
  return parsed;
}

void JumpToContent(DisplayObjectContainer& container, const std::string& link) {
  if (!IsAliveMainScene()) return;
  // Two fixed words stand for addresses from the static data; anything else is treated as a link
  // inside the game. The container serves only the web view.
  if (link == "friendCampaign")
    PresentModalWebViewController(container, {.url = StaticData::Instance().FriendIncentiveURL});
  else if (link == "twitter")
    GamePlatform().device->OpenUrl(StaticData::Instance().TwitterURL);
  else
    NavigateByLink(link);
}

}  // namespace MainSceneHelper

bool HardKeyBackable::BackableMainSceneNavigation(const AppNavigationController* controller) {
  const NavigationBar* bar = controller ? controller->NavigationBar() : nullptr;
  // ActiveSelf is false after ActivateMain(false), which switches off this very object. A null
  // controller gives a null bar and thus false.
  return MainSceneHelper::IsAliveMainScene() && MainScene::Instance()->Object().ActiveSelf() && bar &&
         !MainSceneHelper::Busy() && !bar->Locked();
}

bool HardKeyBackable::BackablePvPReadyNavigation() {
  using namespace MainSceneHelper;
  // Cannot use Busy(), which is true whenever the ready modal is shown, the very case in which
  // this is asked.
  return !ExistedAlert() && !LockedFrontStage() && !PresentedModalLayer();
}

// --- cameras

namespace CameraHelper {

Camera& AddStageCamera(std::string name, float depth, SceneObject* parent) {
  Camera& camera = AddCamera(std::move(name), depth, parent);
  camera.Object().AddComponent<StageCamera>();
  return camera;
}

// The layer number becomes a single bit, so layer 8 gives the mask 256 and layer 9 gives 512. The
// object itself carries the number too, and Back3DLayer and Front3DLayer read it from there.
Camera& AddLayerCamera(std::string name, float depth, int layer, SceneObject* parent) {
  Camera& camera = AddCamera(std::move(name), depth, parent);
  camera.Object().layer = layer;
  camera.cullingMask = 1u << layer;
  camera.isOrthographic = layer == UI_LAYER;
  if (!camera.isOrthographic) camera.GetTransform().SetLocalPosition({0, 0, -10});  // particles play at the origin
  return camera;
}

Camera& AddCanvasCamera(std::string name, float depth, SceneObject* parent) {
  // All canvas cameras share the mask 1 << 5 = 32, so the mask does not tell them apart; their
  // order comes from depth.
  return AddLayerCamera(std::move(name), depth, UI_LAYER, parent);
}

// Only for cameras from AddStageCamera; the others have no StageCamera to dereference.
Stage& StageOf(const Camera& camera) {
  return *camera.Object().GetComponent<StageCamera>()->stage;
}

const MainSceneLayer& Layers() {
  if (!MainScene::Instance()) throw std::logic_error("There is no main scene.");
  return MainScene::Instance()->LayerInfo();
}

Stage& Back2DStage() {
  return StageOf(*Layers().Swf2DBack_0);
}

Stage& Front2DStage() {
  return StageOf(*Layers().Swf2DFront_10);
}

Stage& Foreground2DStage() {
  return StageOf(*Layers().Swf2DForeground_30);
}

Stage& Swf2D17ModalStage() {
  return StageOf(*Layers().Swf2DModal_17);
}

Stage& CardDetailStage() {
  return StageOf(*Layers().CardDetail_95);
}

DisplayObjectContainer& BgLayer() {
  return *Layers().BG;
}

DisplayObjectContainer& UILayer() {
  return *Layers().UI;
}

DisplayObjectContainer& PvPReadyLayer() {
  return *Layers().PVP_READY;
}

DisplayObjectContainer* ModalLayer() {
  // Tests the scene itself instead of leaving it to Layers(), which would throw where the fallback
  // is wanted.
  return MainScene::Instance() ? Layers().MODAL.get() : Shared().fallbackModalLayer.Get();
}

void SetFallbackModalLayer(DisplayObjectContainer* layer) {
  Shared().fallbackModalLayer = layer;
}

Camera& Back3D() {
  return *Layers().Camera3dBack_5;
}

Camera& Front3D() {
  return *Layers().Camera3DFront_20;
}

int Back3DLayer() {
  return Back3D().Object().layer;
}

int Front3DLayer() {
  return Front3D().Object().layer;
}

Camera& Canvas_Camera_9() {
  return *Layers().Canvas_2D_Camera_9;
}

Camera& Canvas_Camera_14() {
  return *Layers().Canvas_2D_Camera_14;
}

Camera& Canvas_Camera_29() {
  return *Layers().Canvas_2D_Camera_29;
}

void ActivateMain(bool isActive) {
  // The parent is the object of the scene, so this switches all its cameras at once.
  Layers().Swf2DFront_10->Object().Parent()->SetActive(isActive);
}

void Activate3Ds(bool isActive) {
  Front3D().Object().SetActive(isActive);
  Back3D().Object().SetActive(isActive);
}

// With true it also turns on the back and foreground cameras, which start inactive; a later
// MoveBackground sets the back one again.
void Activate2Ds(bool isActive) {
  ActivateFront2D(isActive);
  ActivateBack2D(isActive);
  ActivateForeground2D(isActive);
}

void ActivateFront2D(bool isActive) {
  Layers().Swf2DFront_10->Object().SetActive(isActive);
}

void ActivateBack2D(bool isActive) {
  Layers().Swf2DBack_0->Object().SetActive(isActive);
}

void ActivateForeground2D(bool isActive) {
  Layers().Swf2DForeground_30->Object().SetActive(isActive);
}

void ActivateUILayer(bool isActive) {
  // Hides the tabs' screens but leaves the background on the same stage visible, unlike
  // ActivateFront2D. The canvas at depth 14 is a camera of its own and has to be switched along.
  UILayer().visible = isActive;
  Canvas_Camera_14().Object().SetActive(isActive);
}

void EnableTouch(const Camera& camera, bool isEnabled) {
  if (auto* stage = camera.Object().GetComponent<StageCamera>()) stage->mouseEnabled = stage->touchEnabled = isEnabled;
}

void EnableAllTouch(bool isEnabled) {
  // Layers() would throw without a scene. The modal stage keeps its touches, so a modal can still
  // be used while the screens beneath are shut off.
  if (!MainScene::Instance()) return;
  EnableTouch(*Layers().Swf2DFront_10, isEnabled);
  EnableTouch(*Layers().Swf2DBack_0, isEnabled);
}

}  // namespace CameraHelper
}  // namespace game
