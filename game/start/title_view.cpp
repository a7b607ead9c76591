/*
 * Builds the title from a template and keeps it up to date for the code that steers it.
 * RegisterScenes describes two scenes, one with the season's picture alone and one with the whole
 * title, and both take their look from TitleSetting, so the picture stays the same when the second
 * replaces the first. Setup has to come first: it fills the parts and drops the picture scene, and
 * the remaining methods then switch single parts. The banners turn in a routine of their own,
 * while the download bar runs in a task that trails behind the progress it is told.
 */
#include "game/start/title_view.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/bundles/resources.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "engine/display/text_field.h"
#include "engine/draw/templates.h"
#include "engine/draw/window.h"
#include "engine/run/scene.h"
#include "game/base/version.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/app_model.h"
#include "game/services/assets/image_store.h"
#include "game/services/data/static_data.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

// The objects of the template "Title/Title".
enum class TitleView::Part {
  BACKGROUND,
  START,
  LOGO,
  SEASON_LOGO,
  SEASON_PICTURE,
  HEADER,
  GOOGLE,
  DATA,
  SUPPORT,
  BANNERS,
  BANNER_PICTURE,
  BANNER_INDICATOR,
  PROMPT,
  VERSION,
  USER_ID,
  COPYRIGHT,
  DOWNLOAD,
  TIPS,
  LOADING,
  BAR,
  AUDIO_NOTICE,
  LOCK_PANEL
};

namespace {

constexpr float CAMERA_DEPTH = 10;
constexpr const char* PICTURE_SCENE = "TitlePicture";

// The look of the title for a season: "TitleSetting/KEY_title" among the resources, with its pictures beside it. A logo
// is moved by {"x":0,"y":0,"width":0,"height":0}.
struct TitleSetting {
  std::shared_ptr<Texture> BackgroundImg;
  std::shared_ptr<SpriteImage> CopyrightImg;
  // Decides whether ShowUI may show Part::LOGO; a setting that leaves it out counts as false.
  bool IsDefaultLogo;
  JsonNode SeasonLogoRect, TitleLogoRect;

  // Gives nothing when the setting or one of its two pictures is missing, so a look that is
  // returned can be shown without further tests. The places of the logos may be absent; MoveLogo
  // copes with that.
  static std::optional<TitleSetting> Load(const std::string& imageKey) {
    const std::string folder = "TitleSetting/";
    const auto setting = Resources::Load<JsonNode>(folder + imageKey + "_title");
    if (!setting) return std::nullopt;
    const JsonNode& node = *setting;
    TitleSetting look{Resources::Load<Texture>(folder + std::string(node["BackgroundImg"].Value())),
                      Resources::Load<SpriteImage>(folder + std::string(node["CopyrightImg"].Value())),
                      AppModel::ParseJSONValue(node, "IsDefaultLogo", false), node["SeasonLogoRect"],
                      node["TitleLogoRect"]};
    return look.BackgroundImg && look.CopyrightImg ? std::optional(look) : std::nullopt;
  }
  // A season whose look cannot be loaded whole falls back to "default" as a whole; the two are not
  // mixed. The result is still empty if the default fails too, and both callers test for that.
  static std::optional<TitleSetting> LoadCurrent() {
    std::optional<TitleSetting> look = Load(StaticData::Instance().TitleSetting.Image);
    return look ? look : Load("default");
  }
};

// Covers the whole screen, whatever its shape.
void ShowPicture(SceneObject& object, std::shared_ptr<Texture> picture, const Vector2& screen) {
  auto& background = object.GetOrAddComponent<CanvasRawImage>();
  background.texture = std::move(picture);
  background.takesPointer = false;
  // The larger of the two ratios wins, so the picture overhangs on one axis and leaves no gap on
  // the other. With ratios of 0.5 across and 0.6 down, 0.6 is taken: the height fits exactly and
  // the width is 1.2 times the screen's.
  const float cover = std::max(screen.x / LayoutUtils::PSD_W, screen.y / LayoutUtils::PSD_H);
  RectOf(object).SetSize({LayoutUtils::PSD_W * cover, LayoutUtils::PSD_H * cover});
}

// Without a place the logo stays where the template has it. A place must be complete, though: a
// key left out reads as 0, so a missing width makes the logo 0 wide.
void MoveLogo(SceneObject& logo, const JsonNode& place) {
  if (!place) return;
  const auto read = [&place](std::string_view key) { return AppModel::ParseJSONValue(place, key, 0.0f); };
  RectOf(logo).SetAnchoredPosition({read("x"), read("y"), 0});
  RectOf(logo).SetSize({read("width"), read("height")});
}

}  // namespace

// --- banners

void TitleViewRotationBanner::Setup(const std::vector<JsonNode>& banners, SceneObject& place, SceneObject& indicator) {
  // Rotate keeps a reference into urls_ while it waits, so the old routine has to end before the
  // list is cleared.
  StopAllRoutines();
  urls_.clear();
  for (const JsonNode& banner : banners) urls_.emplace_back(banner["image_url"].Value());
  image_ = &place.GetOrAddComponent<CanvasRawImage>();
  indicator_ = &indicator;
  Object().SetActive(!urls_.empty());
  // Rotate takes the index modulo the number of banners, so it must not start with none.
  if (urls_.empty()) return;
  // Asks for the pictures of all banners now, so that the later ones can arrive while the first is
  // on show.
  for (const std::string& url : urls_) ImageStore::Instance()->GetImage(url);
  StartRoutine(Rotate());
}

// Goes round without end: three banners give 0, 1, 2, 0. A picture that has not come holds the
// round up until it does.
Steps TitleViewRotationBanner::Rotate() {
  for (std::size_t index = 0;; index = (index + 1) % urls_.size()) {
    const std::string& url = urls_[index];
    std::shared_ptr<Material> picture = ImageStore::Instance()->GetImage(url);
    // A picture the store already has is used at once and the waiting loop is passed over;
    // otherwise this listener fills it in. It writes to a local of this turn, so it must not live
    // longer than the turn.
    const Subscription arrivals = ImageStore::Instance()->ImageStoreEvent([&](const ImageStoreEventArgs& arrived) {
      if (arrived.Url == url) picture = arrived.Mat;
    });
    MaterialImage::UpdateImage(*image_, nullptr, false, indicator_.Get());
    while (!picture) co_yield NEXT_FRAME;
    MaterialImage::UpdateImage(*image_, picture.get(), false, indicator_.Get());
    // A single banner has nothing to change to; its picture stays and the routine ends.
    if (urls_.size() == 1) co_return;
    co_yield WaitForSeconds(ROTATION_INTERVAL_SECONDS);
  }
}

// --- the bar

Task<> LoadingBarView::Setup(CanvasRect& bar) {
  bar_ = &bar;
  // Measured once, because Glide overwrites this very width. When a download is tried again, the
  // bar may still be short, and measuring it then would make that the full width.
  if (fullWidth_ == 0) fullWidth_ = bar.sizeDelta.x;
  target_ = 0;
  return Glide();
}

void LoadingBarView::SetProgress(float progress) {
  target_ = std::clamp(progress, 0.0f, 1.0f);
}

// Each frame covers 7% of the way that is left: towards 1 the bar shows 0, 0.07, 0.135 and so on.
// Such steps come ever closer without arriving, hence NEAR_ENOUGH, which is reached after 71
// frames if the target is 1 from the start. While the target is below 1 the loop goes on, however
// close the bar is.
Task<> LoadingBarView::Glide() {
  constexpr float SHARE_OF_THE_WAY_PER_FRAME = 0.07f, NEAR_ENOUGH = 0.006f;
  const CancellationToken token = DestroyToken();
  for (float shown = 0; target_ < 1 || 1 - shown > NEAR_ENOUGH;
       shown += (target_ - shown) * SHARE_OF_THE_WAY_PER_FRAME) {
    bar_->sizeDelta.x = fullWidth_ * shown;
    co_await NextFrame(token);
  }
  bar_->sizeDelta.x = fullWidth_;
  auto& animator = *Object().GetComponent<Animator>();
  animator.SetBool("isComplate", true);
  // The name is tested first, since the state before it may also have played to its end. The task
  // is done when "LoadComplete" itself has run through once.
  while (animator.GetState().name != "LoadComplete" || animator.GetState().normalizedTime < 1) {
    co_await NextFrame(token);
  }
}

// --- the title

void TitleView::RegisterScenes() {
  GameScenes().Register(PICTURE_SCENE, [] {
    const auto look = TitleSetting::LoadCurrent();
    if (!look) return;
    Canvas& canvas = AddCanvas(CAMERA_DEPTH - 1, PICTURE_SCENE);
    canvas.match = CanvasUtils::CalcMatchWidthOrHeight();
    // The size read below is that of the canvas, so the layout has to be brought up to date first.
    canvas.UpdateNow();
    SceneObject& picture = AddRect(canvas.Object(), "Picture", {}).Object();
    ShowPicture(picture, look->BackgroundImg, RectOf(canvas.Object()).Size());
  });
  GameScenes().Register(SCENE_NAME, [] {
    if (const auto icon = Resources::Load<Texture>("Title/Icon"); icon && HasGameScreen()) GameScreen().SetIcon(*icon);
    Canvas& canvas = AddCanvas(CAMERA_DEPTH, "TitleCanvas");
    canvas.match = CanvasUtils::CalcMatchWidthOrHeight();
    SceneObject& view = Templates::Get("Title/Title").Clone();
    UIUtils::SetParent(canvas.Object(), view);
    // SetBackground takes the screen's size from this rect, so it has to fill the canvas.
    RectOf(view).Fill();
    canvas.UpdateNow();
    view.AddComponent<TitleView>();
  });
}

void TitleView::ShowPictureAlone() {
  GameScenes().Load(PICTURE_SCENE, LoadMode::ADDITIVE);
}

TitleView* TitleView::Find() {
  const Scene* scene = GameScenes().Find(SCENE_NAME);
  return scene ? scene->FindComponent<TitleView>() : nullptr;
}

// The result is a reference, so the caller must ask for a component that the object in this slot
// really has.
template <class T>
T& TitleView::Get(Part part) const {
  return Object().GetComponent<UIContainer>()->Slot<T>(part);
}

SceneObject& TitleView::Get(Part part) const {
  return Get<CanvasRect>(part).Object();
}

void TitleView::Setup(std::uint64_t userId, const std::vector<JsonNode>& banners, Buttons buttons) {
  userId_ = userId;
  // Comes before the picture scene is unloaded, so that the title's own picture is already in
  // place, and before ShowUI, which reads the isDefaultLogo_ set here.
  SetBackground();
  if (GameScenes().Find(PICTURE_SCENE)) GameScenes().Unload(PICTURE_SCENE);
  Get<CanvasText>(Part::VERSION).text = "Ver. " + std::string(ApplicationVersion);
  Get<CanvasText>(Part::USER_ID).text = "お問い合わせID: " + NumberText(userId);
  Get(Part::BANNERS)
      .GetOrAddComponent<TitleViewRotationBanner>()
      .Setup(banners, Get(Part::BANNER_PICTURE), Get(Part::BANNER_INDICATOR));
  Get<Button>(Part::START).onClick = std::move(buttons.start);
  Get<Button>(Part::GOOGLE).onClick = std::move(buttons.google);
  Get<Button>(Part::DATA).onClick = std::move(buttons.data);
  Get<Button>(Part::SUPPORT).onClick = std::move(buttons.support);
  ShowUI(true);
}

void TitleView::SetBackground() {
  const std::optional<TitleSetting> look = TitleSetting::LoadCurrent();
  // The template then keeps its own picture, and isDefaultLogo_ stays as it was, false at first,
  // which hides the logo.
  if (!look) return;

  ShowPicture(Get(Part::BACKGROUND), look->BackgroundImg, RectOf(Object()).Size());
  MoveLogo(Get(Part::SEASON_LOGO), look->SeasonLogoRect);
  MoveLogo(Get(Part::LOGO), look->TitleLogoRect);
  Get<CanvasImage>(Part::COPYRIGHT).sprite = look->CopyrightImg;
  Get<CanvasImage>(Part::COPYRIGHT).SetNativeSize();
  isDefaultLogo_ = look->IsDefaultLogo;
}

void TitleView::ShowUI(bool isActive) {
  for (const Part part : {Part::PROMPT, Part::HEADER, Part::VERSION, Part::COPYRIGHT, Part::SEASON_LOGO}) {
    Get(part).SetActive(isActive);
  }
  // An id of 0 stands for a player who has none yet, so there is nothing to show.
  Get(Part::USER_ID).SetActive(isActive && userId_ != 0);
  Get(Part::LOGO).SetActive(isActive && isDefaultLogo_);
}

void TitleView::HideBanner() {
  Get(Part::BANNERS).SetActive(false);
}

void TitleView::SetStartable(bool isStartable) {
  Get<Button>(Part::START).interactable = isStartable;
}

void TitleView::SetLockPanel(bool isOn) {
  Get(Part::LOCK_PANEL).SetActive(isOn);
}

void TitleView::SetSeasonLogo(std::shared_ptr<const SpriteImage> logo) {
  Get<CanvasImage>(Part::SEASON_PICTURE).sprite = std::move(logo);
  Get<Animator>(Part::SEASON_LOGO).SetBool("TextureLoaded", true);
}

Task<> TitleView::ShowDownloadBar() {
  Get(Part::DOWNLOAD).SetActive(true);
  // A second download finds the same LoadingBarView again, and with it the full width it has
  // remembered.
  return Get(Part::LOADING).GetOrAddComponent<LoadingBarView>().Setup(Get<CanvasRect>(Part::BAR));
}

// Needs ShowDownloadBar before it, which sees to it that the LoadingBarView exists.
void TitleView::SetDownloadProgress(float progress) {
  Get<LoadingBarView>(Part::LOADING).SetProgress(progress);
}

SceneObject& TitleView::TipsPlace() const {
  return Get(Part::TIPS);
}

void TitleView::ShowAudioNotice() {
  Get(Part::AUDIO_NOTICE).SetActive(true);
}

// The handler and this function share one completion, so the tap ends the task. Another call
// replaces the handler, after which a tap no longer ends the earlier task.
Task<> TitleView::WaitForAudioNoticeTap() {
  const CompletionSource<> tapped;
  Get<Button>(Part::AUDIO_NOTICE).onClick = [tapped] { tapped.SetResult(); };
  return tapped.GetTask();
}

// --- removing bundles

CacheRemovingView::CacheRemovingView() {
  constexpr float DIM = 0.75f;                          // the title's letters would shine through
  constexpr float WIDTH = 600, BELOW_THE_MIDDLE = 160;  // below the sign of the lock, and the title
  AddChild(std::make_shared<BackgroundView>(DIM));
  const auto format = std::make_shared<TextFormat>();
  format->size = 30;
  format->color = Color::FromHex(0xCCCCCC);
  format->align = TextFormat::CENTER;
  text_ = AddChild(std::make_shared<TextField>(format));
  text_->SetWidth(WIDTH);
  text_->x = (LayoutUtils::STAGE_W - WIDTH) / 2;
  text_->y = LayoutUtils::STAGE_H / 2 + BELOW_THE_MIDDLE;
  // The text field must exist by now, since SetProgress writes to it.
  SetProgress(0);
}

// Takes 0 to 100, unlike the bar with its 0 to 1. The fraction is cut off, not rounded: 99.9 reads
// 99%, so 100% appears only when it is reached.
void CacheRemovingView::SetProgress(float percent) {
  text_->SetText("REMOVING:" + NumberText(static_cast<int>(percent)) + "%");
}

}  // namespace game
