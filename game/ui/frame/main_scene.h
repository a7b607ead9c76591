// The scene of all screens outside a battle: its cameras and layers, and how any screen reaches them.
//
//   depth  0 back 2D    5 back 3D    9 canvases of screens    10 front 2D: background, then the tabs' screens
//         14 tab bar and header    17 ready layer, then modals    20 front 3D    29 canvases of modals
//         30 foreground 2D    95 card detail    (98 the lock, 100 alerts)
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/services/data/navigation_link.h"

namespace engine {
class Camera;
class DisplayObjectContainer;
class Stage;
}  // namespace engine

namespace game {

class AppNavigationController;
class BackgroundView;
class MainTabBarController;
class RootViewController;
enum class BackgroundStyle;

enum class BackgroundLayer { BgLayer = 0, Back2DStage = 1 };

// Those of depth 0, 5, 20 and 30 are inactive until a screen needs them.
struct MainSceneLayer {
  explicit MainSceneLayer(SceneObject& scene);

  Handle<Camera> Swf2DBack_0, Camera3dBack_5, Canvas_2D_Camera_9, Swf2DFront_10, Canvas_2D_Camera_14, Swf2DModal_17,
      Camera3DFront_20, Canvas_2D_Camera_29, Swf2DForeground_30, CardDetail_95;
  std::shared_ptr<DisplayObjectContainer> BG, UI, PVP_READY, MODAL;
};

class MainScene : public Component {
 public:
  static void Register();        // under the name "Main"
  static MainScene* Instance();  // null outside the scene, and once its views are destroyed

  MainScene();
  ~MainScene() override;

  const MainSceneLayer& LayerInfo() const { return layers_.value(); }
  RootViewController* RootController() const { return root_.get(); }
  bool IsDestroyState() const { return isDestroyState_; }

  bool HiddenBackground() const;
  void SetHiddenBackground(bool isHidden);
  void ChangeBackground(BackgroundStyle newStyle, std::string_view place);
  void MoveBackground(BackgroundLayer backgroundLayer);  // to the back for a screen that shows a canvas

  void BackToTitle(TabContent currentTabContent, bool resumeAfterDownload);
  // Fades to black and ends all screens, then calls back; a second call meanwhile does nothing.
  void DestroyView(std::function<void()> then);

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnPause(bool isPaused) override;
  void OnDestroy() override;
  Task<> Start();
  static Steps LoadSharedAssets();
  static Task<> RetrieveBoardJSON();
  void AddRootController();
  Task<> TearDown(std::function<void()> then);
  void DestroyControllers();

  std::optional<MainSceneLayer> layers_;
  std::shared_ptr<RootViewController> root_;
  std::shared_ptr<BackgroundView> background_;
  bool isDestroyState_ = false;
};

// The tab with which the next main scene opens.
namespace MainSceneFirstTab {
TabContent Tab();
void SetTab(TabContent tab);  // UNKNOWN: the home
inline void Reset() {
  SetTab(TabContent::UNKNOWN);
}
}  // namespace MainSceneFirstTab

namespace MainCaches {
void SaveUserCache();
void ResetUserCache();
void ResetViewCache();  // at the beginning and at the end of the scene
void ClearAll();
// For a feature that keeps views or pictures across its screens; for as long as the program runs.
void OnResetViewCache(std::function<void()> clear);
}  // namespace MainCaches

// Without a main scene the questions answer false or null, and nothing is done.
namespace MainSceneHelper {

bool IsAliveMainScene();
bool InitedRootController();
MainTabBarController* TabBarController();
TabContent GetSelectedTabContent();

bool ExistedAlert();
bool ExistedWebView();
bool AppearedPvPReadyModal();
bool RunningReadyProccess();
bool LockedTabBar();
bool PresentedModalLayer();
bool LockedFrontStage();
bool Busy();
bool CheckableLoginBonus();
inline bool CanDisplayPushNotification() {
  return CheckableLoginBonus();
}

void MoveBackground(BackgroundLayer layer);
void SelectTab(TabContent tab, Content::Name content = {}, const NavigationOptions& options = {});
std::optional<NavigationLink> NavigateByLink(std::string link);  // the player is told when it leads nowhere
void JumpToContent(DisplayObjectContainer& container, const std::string& link);  // of a banner or a web page

}  // namespace MainSceneHelper

// Whether the back key counts.
namespace HardKeyBackable {
bool BackableMainSceneNavigation(const AppNavigationController* controller);
bool BackablePvPReadyNavigation();
}  // namespace HardKeyBackable

// All but ModalLayer and the switches of touches raise std::logic_error without a main scene.
namespace CameraHelper {

Camera& AddStageCamera(std::string name, float depth, SceneObject* parent = nullptr);             // in any scene
Camera& AddLayerCamera(std::string name, float depth, int layer, SceneObject* parent = nullptr);  // for particles
Camera& AddCanvasCamera(std::string name, float depth, SceneObject* parent = nullptr);
Stage& StageOf(const Camera& camera);

const MainSceneLayer& Layers();
Stage& Back2DStage();
Stage& Front2DStage();
Stage& Foreground2DStage();
Stage& Swf2D17ModalStage();
Stage& CardDetailStage();
DisplayObjectContainer& BgLayer();
DisplayObjectContainer& UILayer();
DisplayObjectContainer& PvPReadyLayer();
DisplayObjectContainer* ModalLayer();  // else the fallback, which may be null
void SetFallbackModalLayer(DisplayObjectContainer* layer);

Camera& Back3D();  // each sees the layer of its own object
Camera& Front3D();
int Back3DLayer();
int Front3DLayer();
Camera& Canvas_Camera_9();
Camera& Canvas_Camera_14();
Camera& Canvas_Camera_29();

void ActivateMain(bool isActive);
void Activate3Ds(bool isActive);
void Activate2Ds(bool isActive);
void ActivateFront2D(bool isActive);
void ActivateBack2D(bool isActive);
void ActivateForeground2D(bool isActive);
void ActivateUILayer(bool isActive);
void EnableTouch(const Camera& camera, bool isEnabled);
void EnableAllTouch(bool isEnabled);  // of the front and the back stage

}  // namespace CameraHelper

}  // namespace game
