/*
 * Shows a season's result over the whole screen and then hands control back through a callback.
 * The screen hides the others, loads the artwork, lets the caller's `build` fill a sheet, waits
 * until the sheet is ready, releases the lock and plays the show. While it is built, the sheet
 * collects its parts invisibly; Show then brings each in by its entrance. A tap or the end of the
 * time finishes the show, and the screen destroys itself before it calls `done`.
 */
#include "game/ui/menus/season_result.h"

#include <algorithm>
#include <utility>

#include "engine/draw/camera.h"
#include "game/base/crash_report.h"
#include "game/base/view/layout_utils.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

const SheetEntrance SheetEntrance::TITLE{0, 0.4f, 2, 0.4f, "easeInOutExpo"},
    SheetEntrance::SUBTITLE{0.2f, 0.4f, 2, 0.4f, "easeInOutExpo"},
    SheetEntrance::FIGURE{0.9f, 0.2f, 0.3f, 0.5f, "easeOutExpo"}, SheetEntrance::NUMBER{1.7f, 0.2f};

// --- building

std::shared_ptr<MovieClip> SeasonResultSheet::SetArt(const LinkageSWF::Entry& artwork, std::string_view symbol) {
  // Has to come before Part and Place, which look up parts in this asset or add them to it.
  AddAsset(LinkageSWF::CreateMovieClip(artwork, symbol));
  return AssetAsMovieClip();
}

std::shared_ptr<MovieClip> SeasonResultSheet::Part(std::string_view name, const SheetEntrance& entrance) {
  auto part = AsMovieClip(Asset(), name);
  Place(part, entrance);
  return part;
}

void SeasonResultSheet::Place(std::shared_ptr<DisplayObject> part, const SheetEntrance& entrance,
                              std::optional<float> designY) {
  using namespace LayoutUtils;
  constexpr float DESIGN_MIDDLE = 768, WIDEST = 0.85f;
  // The part needs a parent, in whose coordinates its bounds are measured below.
  if (!part->parent()) Asset()->AddChild(part);
  Scale(*part, MIN_SCALE, WIDEST * STAGE_W);
  // Design heights have their middle at 768: 768 lands on half the stage height, 384 on a quarter.
  // Without designY the part's own y is taken as a design height, so placing it twice would
  // convert it twice.
  part->y = STAGE_H / 2 * designY.value_or(part->y) / DESIGN_MIDDLE;
  const Rectangle extent = part->GetBounds(part->parent());
  // Centres the bounds, not the origin, and only after scaling, which changes them. On a stage
  // 1000 wide, bounds from 100 to 300 move x by 300.
  part->x += STAGE_W / 2 - (extent.x + extent.width / 2);
  part->alpha = 0;
  parts_.push_back({std::move(part), entrance});
}

std::shared_ptr<DisplayObject> SeasonResultSheet::Number(NumberStyle style, std::string_view text, float size,
                                                         float designY, const SheetEntrance& entrance) {
  const auto number = BitmapFontDisplay::Create(style);
  if (size > 0) number->SetSize(size);
  number->SetString(text);
  // Placing and zooming act on the frame, so the number's own scale stays as set. Callers get the
  // frame, not the number.
  const auto frame = std::make_shared<DisplayObjectContainer>();  // the size of a number is a scale
  frame->AddChild(AddDestroyableItem(number));
  Place(frame, entrance, designY);
  return frame;
}

// --- the show

void SeasonResultSheet::Enter(const Entering& entering) {
  DisplayObject& part = *entering.part;
  const SheetEntrance& entrance = entering.entrance;
  AddTween(part, {.alpha = 1}, entrance.fade, entrance.delay, entrance.transition);
  if (entrance.zoom <= 0) return;
  // The scale left by Place is the goal: at 0.5 with an entrance scale of 2, the part starts at 1
  // and shrinks to 0.5. Without a zoom this is not reached, and `arrived` is not called.
  const float scaleX = part.scaleX, scaleY = part.scaleY;
  part.scaleX *= entrance.scale;
  part.scaleY *= entrance.scale;
  AddTween(part, {.scaleX = scaleX, .scaleY = scaleY}, entrance.zoom, entrance.delay, entrance.transition)
      ->OnComplete(entrance.arrived);
}

void SeasonResultSheet::PlayEffect() {
  AudioManager::PlayAudioEvent(SE::CHARA_GET);
  effect_ =
      &ParticleFactory::CreateCardRarity(RarityType::A, CameraHelper::Front3DLayer(), CameraHelper::Back3DLayer());
}

Task<> SeasonResultSheet::Ready() {
  for (Task<>& loading : needed_) {
    co_await WhenAny(loading);
  }
}

Task<> SeasonResultSheet::Show() {
  constexpr float SHADE = 0.35f;  // over the effect's rays, so that words can be read on them
  AddDestroyableItem(AddChildAt(std::make_shared<BackgroundView>(SHADE, false), 0));
  for (const Entering& entering : parts_) Enter(entering);
  // An empty tween serves as a timer. It belongs to the sheet, so RemoveTweens in Destroy stops it
  // if the sheet ends before the effect.
  AddTween(*this, {}, 0, EffectDelay)->OnComplete([this] { PlayEffect(); });

  constexpr float FLASH_SECONDS = 0.3f;
  light_ = AddChild(std::make_shared<BackgroundView>(BackgroundStyle::WHITE));
  light_->FadeOut(nullptr, FLASH_SECONDS);
  co_await Delay(FLASH_SECONDS);

  // The button is made only after the flash, so a tap during the flash does not close the sheet.
  // `Seconds` counts from here, too.
  const CompletionSource<> tap;
  const auto close = AddDestroyableItem(std::make_shared<UIButtonSwf>(*this, [tap](UIButtonSwf&) { tap.SetResult(); }));
  close->PressedColor = UIButtonColor::DEFAULT_COLOR;
  Task<> tapped = tap.GetTask();
  Task<> over = Delay(Seconds);
  co_await WhenAny(tapped, over);
}

void SeasonResultSheet::Destroy() {
  // The exchange empties the list, so a second call finds no parts. The qualified name reaches the
  // free function, which the member of the same name hides.
  for (const Entering& entering : std::exchange(parts_, {})) engine::RemoveTweens(*entering.part);
  RemoveTweens();
  EndView(light_);
  // Still unset if the sheet ends before EffectDelay has passed.
  if (effect_) effect_->Destroy();
  AppDisplayObjectContainer::Destroy();
}

// --- the screen around it

namespace {

// Hides all other screens as long as it lives, and then brings back what was there.
class WholeScreen {
 public:
  // Records each state before changing it, so that the destructor can put it back.
  WholeScreen() {
    MainScene& scene = *MainScene::Instance();
    isBackgroundHidden_ = scene.HiddenBackground();
    scene.SetHiddenBackground(true);
    const MainSceneLayer& layers = scene.LayerInfo();
    isUIShown_ = std::exchange(layers.UI->visible, false);
    Switch(*layers.Canvas_2D_Camera_9, false);
    Switch(*layers.Canvas_2D_Camera_14, false);
    Switch(*layers.Camera3dBack_5, true);
    Switch(*layers.Camera3DFront_20, true);
  }
  WholeScreen(const WholeScreen&) = delete;
  ~WholeScreen() {
    for (const auto& [camera, wasActive] : cameras_) {
      // A camera, like the scene below, may already be gone when this runs.
      if (camera) camera->SetActive(wasActive);
    }
    MainScene* scene = MainScene::Instance();
    if (!scene) return;
    scene->SetHiddenBackground(isBackgroundHidden_);
    scene->LayerInfo().UI->visible = isUIShown_;
  }

 private:
  void Switch(Camera& camera, bool isActive) {
    cameras_.emplace_back(&camera.Object(), camera.Object().ActiveSelf());
    camera.Object().SetActive(isActive);
  }

  std::vector<std::pair<ObjectRef, bool>> cameras_;
  bool isBackgroundHidden_, isUIShown_;
};

// On the modal layer, where the back key does nothing.
class SeasonResultScreen : public AppViewController {
 public:
  using Build = std::function<void(SeasonResultSheet&)>;

  SeasonResultScreen(DisplayObjectContainer& container, std::vector<LinkageSWF::Entry> artwork, Build build,
                     std::function<void()> done)
      : AppViewController(container), artwork_(std::move(artwork)), build_(std::move(build)), done_(std::move(done)) {}

  void Destroy() override {
    // The sheet goes before the reset of wholeScreen_ brings the other screens back.
    EndView(sheet_);
    wholeScreen_ = std::nullopt;
    AppViewController::Destroy();
  }

 private:
  // What cannot be shown must not keep the player from what comes after it.
  Task<> Enter() override {
    Task<> announcing = Announce();
    try {
      co_await announcing;
    } catch (const std::exception& fault) {
      CrashReportHelper::LogException(fault);
    }
    // Taken out first, so that the call at the end does not depend on this object after Destroy.
    // It runs once the other screens are back, and must not be empty.
    const std::function<void()> done = std::exchange(done_, nullptr);
    Disappear(false);
    Destroy();
    done();
  }

  Task<> Announce() {
    wholeScreen_.emplace();  // from here on, so that nothing flashes up between the results of two seasons
    // The artwork must be loaded before `build` makes clips from it.
    co_await LoadSwfBundles(artwork_);
    sheet_ = View().AddChild(std::make_shared<SeasonResultSheet>());
    build_(*sheet_);
    co_await sheet_->Ready();
    // Held while things load, and released just before the show, which a tap may end.
    ApplicationLock::Unlock();

    co_await sheet_->Show();
  }

  std::vector<LinkageSWF::Entry> artwork_;
  Build build_;
  std::function<void()> done_;
  std::shared_ptr<SeasonResultSheet> sheet_;
  std::optional<WholeScreen> wholeScreen_;
};

}  // namespace

// Does not wait for the show. Its end is told through `done`, which is also called when the show
// fails with a std::exception.
void AnnounceSeasonResult(std::vector<LinkageSWF::Entry> artwork, std::function<void(SeasonResultSheet&)> build,
                          std::function<void()> done) {
  AppViewController::Present(std::make_shared<SeasonResultScreen>(*CameraHelper::ModalLayer(), std::move(artwork),
                                                                  std::move(build), std::move(done)));
}

}  // namespace game
