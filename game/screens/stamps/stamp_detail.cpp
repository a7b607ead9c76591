// One stamp by itself, moving as in a battle, over the stamp screens.
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/screens/stamps/stamp_settings.h"
#include "game/services/app/application_lock.h"
#include "game/ui/frame/closing_screen.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/canvas/stamp_view.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

class StampDetailViewController : public ClosingViewController {
 public:
  // Keeps copies of the two texts, so the screen does not depend on the stamp model that it was
  // opened with.
  StampDetailViewController(std::string stampId, std::string howToGet)
      : stampId_(std::move(stampId)), howToGet_(std::move(howToGet)) {}

 private:
  Task<> Show() override {
    const InputLock lock;
    const ObjectRef view = co_await LoadTemplate("canvas/stamp", "StampModalView");
    view->GetComponent<Button>()->onClick = [this] { Close(); };
    // The heading is left out along with the text, so that it does not stand there alone.
    NodeAt<CanvasText>(*view, "HowToGetTxt").text = howToGet_.empty() ? "" : "＜入手方法＞\n" + howToGet_;
    ShowCanvas(*view, CameraHelper::Canvas_Camera_29());
    StampView& stamp = NodeAt<StampView>(*view, "Stamp");
    stamp.Loop = true;
    // The stamp has to be loaded before it can play. The playing is then started and not awaited:
    // it loops, so waiting for it would keep Show from ending and the input locked.
    co_await stamp.LoadPlayerStamp(stampId_);
    stamp.StartRoutine(stamp.PlayStamp());
  }

  std::string stampId_, howToGet_;
};

}  // namespace

void PresentStampDetail(const StampModel& stamp) {
  AppViewController::Present(std::make_shared<StampDetailViewController>(stamp.Id, stamp.HowToGet));
}

}  // namespace game
