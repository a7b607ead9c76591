/*
 * Darkens the stage around one area at a time, with a balloon of words beside it, and waits for a
 * tap before moving on. The coroutine makes one view for each spotlight and waits on a completion
 * that the view's button sets. A scope guard ends the view, whether the tap came or the task was
 * dropped. The tutorial request likewise turns callbacks into a task.
 */
#include "game/screens/decks/spotlight.h"

#include "game/base/view/layout_utils.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_request.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/decks/deck_parts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

class SpotlightView : public AppDisplayObjectContainer {
 public:
  SpotlightView(const Spotlight& spotlight, std::function<void()> tapped) {
    using namespace LayoutUtils;
    AddAsset();
    const Rectangle& hole = spotlight.area;
    const float right = hole.x + hole.width, bottom = hole.y + hole.height;
    // The transparent layer spans the stage, hole included, beneath the four dim bands. With a
    // hole of x 100, y 200, width 300, height 50, the bands end at y 200, begin at y 250, end at x
    // 100 and begin at x 400.
    Shade({0, 0, STAGE_W, STAGE_H}, 0);
    Shade({0, 0, STAGE_W, hole.y}, DIM);
    Shade({0, bottom, STAGE_W, STAGE_H - bottom}, DIM);
    Shade({0, hole.y, hole.x, hole.height}, DIM);
    Shade({right, hole.y, STAGE_W - right, hole.height}, DIM);

    const auto balloon = Asset()->AddChild(CreateDeckClip("SpotlightBalloon"));
    AsTextField(balloon, "words_txt")->SetText(spotlight.words);
    Scale(*balloon, CONTENT_SCALE());
    const float gap = 24 * CONTENT_SCALE();
    balloon->x = (STAGE_W - balloon->width()) / 2;
    // The balloon goes on the side with more room; when both are equal it goes below.
    balloon->y = hole.y > STAGE_H - bottom ? hole.y - gap - balloon->height() : bottom + gap;
    AddDestroyableItem(std::make_shared<UIButtonSwf>(*Asset(), [tapped = std::move(tapped)](UIButtonSwf&) {
      tapped();
    }))->PressedColor = UIButtonColor::DEFAULT_COLOR;
  }

 private:
  static constexpr float DIM = 0.6f;

  void Shade(const Rectangle& area, float toAlpha) {
    if (area.width <= 0 || area.height <= 0) return;
    const auto shade = ChromeParts::Place(*Asset(), std::make_shared<BackgroundView>(toAlpha), area.x, area.y);
    shade->SetWidth(area.width);
    shade->SetHeight(area.height);
  }
};

struct ShownSpotlight {
  std::shared_ptr<SpotlightView> view;
  ~ShownSpotlight() { EndView(view); }
};

}  // namespace

Task<> ShowSpotlights(std::vector<Spotlight> spotlights) {
  for (const Spotlight& spotlight : spotlights) {
    // The callback holds a copy of this, and setting that copy completes the task awaited here.
    const CompletionSource<> tapped;
    ShownSpotlight shown;
    shown.view = CameraHelper::ModalLayer()->AddChild(
        std::make_shared<SpotlightView>(spotlight, [tapped] { tapped.SetResult(); }));
    co_await tapped.GetTask();
  }
}

Task<> ProgressTutorial(const AbstractTutorialFlag& flag, int value) {
  const CompletionSource<> noted;
  // Success and failure both complete `noted`, so the lock taken below ends either way.
  UserManager::Instance().ProgressTutorialStatus(
      flag.Id, value, [noted](const auto&) { noted.SetResult(); }, APIRequest::FailureOf(noted.GetTask().Operation()));
  return UnderLock(noted.GetTask());
}

}  // namespace game
