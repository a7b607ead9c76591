// One stamp by itself, moving as in a battle, over the stamp screens.
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/screens/stamps/stamp_settings.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/canvas/stamp_view.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

class StampDetailViewController : public AppViewController {
 public:
  StampDetailViewController(DisplayObjectContainer& container, std::string stampId, std::string howToGet)
      : AppViewController(container), stampId_(std::move(stampId)), howToGet_(std::move(howToGet)) {}

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    backKey_ = HardKeyInputService::RegisterClosing([this] { Destroy(); });
  }

 private:
  Task<> Enter() override {
    return ShowFailureOf(ShowStamp(), WhileAlive([this] { Destroy(); }));
  }

  Task<> ShowStamp() {
    ApplicationLock::Lock();
    Task<ObjectRef> loading = LoadTemplate({"canvas/stamp", "StampModalView"});
    const ObjectRef view = co_await loading;
    view->GetComponent<Button>()->onClick = [this] { Destroy(); };
    NodeAt<CanvasText>(*view, "HowToGetTxt").text = howToGet_.empty() ? "" : "＜入手方法＞\n" + howToGet_;
    ShowCanvas(*view, CameraHelper::Canvas_Camera_29());
    StampView& stamp = NodeAt<StampView>(*view, "Stamp");
    stamp.Loop = true;
    Task<> loadingStamp = WaitFor(stamp.LoadPlayerStamp(stampId_));
    co_await loadingStamp;
    stamp.StartRoutine(stamp.PlayStamp());
    ApplicationLock::Unlock();
  }

  std::string stampId_, howToGet_;
  Subscription backKey_;
};

}  // namespace

void PresentStampDetail(const StampModel& stamp) {
  AppViewController::Present(
      std::make_shared<StampDetailViewController>(*CameraHelper::ModalLayer(), stamp.Id, stamp.HowToGet));
}

}  // namespace game
