/*
 * Shows a card's figure large on the stage and plays the reveal of a new card. CharacterView loads
 * the picture and animates itself, while AbstractCharacterDisplay holds the floor, figure, flash,
 * particles and close timer and hands out tweens to wait on. CharacterRarityView builds a hidden
 * floor square and figure first, then runs Reveal as a coroutine that brings them in one after the
 * other. A tap and the timer both lead to Close; Destroy stops the coroutine before it ends the
 * parts.
 */
#include "game/ui/thumbnails/character_display.h"

#include "game/base/view/device_type.h"
#include "game/base/view/layout_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/base/waiting/timers.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/thumbnails/card_overlays.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/bundle_picture.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// `x` and `y` are shares of the stage's width and height.
template <class View>
std::shared_ptr<View> AddOnStage(DisplayObjectContainer& parent, std::shared_ptr<View> view, float x, float y,
                                 float scale) {
  view->scaleX = view->scaleY = scale;
  return AddAt(parent, std::move(view), LayoutUtils::STAGE_W * x, LayoutUtils::STAGE_H * y);
}

}  // namespace

// Taken by value, so the coroutine keeps its own handle while it waits. An empty handle ends the
// steps at once.
Steps UntilComplete(TweenHandle tween) {
  while (tween && !tween->IsComplete()) co_yield NEXT_FRAME;
}

// --- The figure

CharacterView::CharacterView() : picture_(AddDestroyableItem(AddChild(std::make_shared<BundlePicture>()))) {}

// Not a coroutine itself: loading starts with the call, even if the caller drops the returned
// steps, as AddCharacter does.
Steps CharacterView::Show(const std::string& assetId, bool largeSize) {
  const bool isLarge = largeSize || EngineUtils::IsTablet();
  size_ = isLarge ? 1024 : 512;
  const TimeKeeper ended;
  // The callback completes a copy of the keeper that the steps wait on. It is passed to Load as
  // well, so success and failure both end the wait.
  picture_->Failed = [flag = ended]() mutable { flag.Complete(); };
  picture_->Load({(isLarge ? "chara/Main/" : "chara/512/") + assetId, assetId}, {size_, size_}, picture_->Failed);
  return ended.Wait();
}

void CharacterView::ResizeToScreenSize(float toScale) {
  // 1 is a request to fit, not a scale. A 512 picture on a stage 640 wide gets 640 / 512 * 0.9 =
  // 1.125 and is 576 wide, 90% of the stage. Show must have run before, as size_ is 0 until then.
  if (toScale == 1) toScale = LayoutUtils::STAGE_W / size_ * 0.9f;
  Scale(*picture_, toScale);
  // Puts the picture's middle on the view's origin, so that the zooms, which scale the view, grow
  // and shrink about that middle.
  picture_->x = picture_->y = -size_ * toScale / 2;
  x = LayoutUtils::STAGE_W * 0.5f;
  y = LayoutUtils::STAGE_H * 0.55f;
}

TweenHandle CharacterView::ZoomIn(float time, float delay) {
  Scale(*this, 0.1f);
  ScaleTo(*this, 1, time, delay, false, "easeInOutExpo");
  // The returned fade is shorter than the scaling: with a time of 0.4 it ends after 0.28 s, and
  // whoever waits for it goes on while the figure still grows.
  return FadeIn(this, time * 0.7f, delay, false, "easeInExpo");
}

TweenHandle CharacterView::ZoomOut(float time, float delay) {
  // Starts at four times the size and shrinks to 1; here fade and scaling take equally long.
  Scale(*this, 4);
  ScaleTo(*this, 1, time, delay, false, "easeOutExpo");
  return FadeIn(this, time, delay, false, "easeOutExpo");
}

TweenHandle CharacterView::Hide(float toScale, float time, float delay) {
  ScaleTo(*this, toScale, time, delay, false, "easeInOutExpo");
  return FadeOut(this, time, delay, false, "easeInOutExpo");
}

// --- The pieces of a show

AbstractCharacterDisplay::AbstractCharacterDisplay(std::function<void()> completeCallback)
    : completeCallback_(std::move(completeCallback)) {
  AddAsset();
}

void AbstractCharacterDisplay::AddFloor(DisplayObjectContainer& container) {
  EndView(floorGround_);
  floorGround_ = container.AddChild(std::make_shared<BackgroundView>(BackgroundStyle::BLACK));
  floor_ = AddOnStage(*floorGround_, SymbolOrBlank(LinkageSWF::CHARACTER, "MagicSquare"), 0.5f, 0.75f,
                      LayoutUtils::MAX_SCALE * 1.55f);
  // Flattens the square to 28% of its height, so that it seems to lie on the ground.
  floor_->scaleY *= 0.28f;
  floor_->visible = false;
}

TweenHandle AbstractCharacterDisplay::ShowFloor(DisplayObjectContainer& container, float time) {
  // The container counts only if there is no floor yet; an existing one stays where it was added.
  // Only the square is faded, not the ground behind it.
  if (!floor_) AddFloor(container);
  return FadeIn(floor_.get(), time);
}

void AbstractCharacterDisplay::AddCharacter(DisplayObjectContainer& container, const std::string& assetId) {
  RemoveCharacter();
  character_ = container.AddChild(std::make_shared<CharacterView>());
  character_->Show(assetId, false);
  // Has to follow Show, which sets the size, but need not wait for the picture.
  character_->ResizeToScreenSize();
  character_->visible = false;
}

TweenHandle AbstractCharacterDisplay::ZoomInCharacter(DisplayObjectContainer& container, const std::string& assetId,
                                                      float time, float delay) {
  // A figure that is already there is used as it is, and container and assetId are ignored.
  // AddCharacter replaces it.
  if (!character_) AddCharacter(container, assetId);
  return ShowWith(character_->ZoomIn(time, delay));
}

TweenHandle AbstractCharacterDisplay::ZoomOutCharacter(DisplayObjectContainer& container, const std::string& assetId,
                                                       float time, float delay) {
  if (!character_) AddCharacter(container, assetId);
  return ShowWith(character_->ZoomOut(time, delay));
}

TweenHandle AbstractCharacterDisplay::ShowWith(const TweenHandle& tween) {
  // Made visible only when the tween starts, so that during a delay the figure does not stand
  // there at its starting scale.
  return tween->OnStart([character = character_.get()] { character->visible = true; });  // its tweens end with it
}

void AbstractCharacterDisplay::RemoveCharacter() {
  EndView(character_);
}

void AbstractCharacterDisplay::ShowRarity(RarityType rarityType, float time, float delay) {
  const auto badge = std::make_shared<CardRarityBadge>(SymbolOrBlank(LinkageSWF::CARD_DETAIL, "CardRarity"));
  badge->Update(rarityType);
  // Centres the badge on its place, measured after Update so that the offset fits this rarity.
  badge->Asset()->x = -badge->GetWidth() / 2;
  badge->Asset()->y = -badge->GetHeight() / 2;
  // Each call adds another badge, which stays until the view is destroyed.
  AddDestroyableItem(AddOnStage(*Asset(), badge, 0.75f, 0.8f, LayoutUtils::MIN_SCALE * 1.4f));
  FadeIn(badge.get(), time, delay);
}

TweenHandle AbstractCharacterDisplay::ShowRarityTitle(RarityType rarityType) {
  // Relies on RarityType rising with rarity: whatever lies from A up to just below S is titled
  // "A". Below B an empty clip is animated instead, so that callers still get a tween to wait for.
  const char* grade = rarityType >= RarityType::S ? "S" : rarityType >= RarityType::A ? "A" : "B";
  const auto title = rarityType >= RarityType::B ? SymbolOrBlank(LinkageSWF::GACHA, std::string("RarityTitle_") + grade)
                                                 : std::make_shared<MovieClip>();
  AddOnStage(*Asset(), title, 0.5f, 0.175f, LayoutUtils::MIN_SCALE * 2);
  FadeIn(title.get(), 0.25f);
  return ScaleTo(*title, LayoutUtils::MIN_SCALE, 0.2f);
}

// Mixed units: fadeInMs is in milliseconds, the two values for fading out are in seconds. At 0 or
// less the fade out starts at once. The light is kept and used again by the next flash.
void AbstractCharacterDisplay::ShowBrightnessLight(float fadeInMs, float fadeOutTime, float fadeOutDelay) {
  if (!light_) light_ = AddChild(std::make_shared<BackgroundView>(BackgroundStyle::WHITE, 1, false));
  const auto fadeOut = [=, light = light_.get()] { light->FadeOut(light, fadeOutTime, fadeOutDelay); };
  if (fadeInMs <= 0) return fadeOut();
  FadeIn(light_.get(), fadeInMs / 1000, 0, false, "easeInQuad")->OnComplete(fadeOut);
}

// Takes over the particles: they are destroyed by the next call or by Destroy. Null just ends the
// last ones.
void AbstractCharacterDisplay::SetEffect(SceneObject* particles) {
  if (effect_) effect_->Destroy();
  effect_ = particles;
}

// A further call replaces the running timer. The callback checks a Handle, since the view may have
// ended in the meantime.
void AbstractCharacterDisplay::CloseAfter(float milliseconds) {
  Timer::ClearTimeout(timer_);
  timer_ = Timer::SetTimeout(milliseconds, [self = Handle<AbstractCharacterDisplay>(this)] {
    if (self) self->Close();
  });
}

void AbstractCharacterDisplay::Close() {
  Timer::ClearTimeout(timer_);
  // The callback is moved out before it runs, so it may call Close again or destroy the view;
  // nothing of the view is touched afterwards.
  if (const auto callback = std::exchange(completeCallback_, nullptr)) callback();
}

void AbstractCharacterDisplay::Destroy() {
  Timer::ClearTimeout(timer_);
  // Dropped without a call: a view that is destroyed before it closes does not report completion.
  completeCallback_ = nullptr;
  RemoveCharacter();
  EndView(light_);
  EndView(floorGround_);
  // The square is a child of floorGround_, which has just been ended, so only the pointer is left
  // to clear.
  floor_ = nullptr;
  SetEffect(nullptr);
  AppDisplayObjectContainer::Destroy();
}

// --- A new card

CharacterRarityView::CharacterRarityView(DisplayObjectContainer& floorContainer, const std::string& assetId,
                                         RarityType rarityType, int frontCameraLayer, int backCameraLayer,
                                         std::function<void()> completeCallback, float displayIntervalMs)
    : AbstractCharacterDisplay(std::move(completeCallback)),
      floorContainer_(&floorContainer),
      assetId_(assetId),
      rarityType_(rarityType),
      frontCameraLayer_(frontCameraLayer),
      backCameraLayer_(backCameraLayer) {
  Asset()->AddChild(std::make_shared<BackgroundView>(0.0f));
  AddFloor(floorContainer);
  AddCharacter(*Asset(), assetId);
  AddDestroyableItem(std::make_shared<UIButtonSwf>(*Asset(), [this](UIButtonSwf&) { Close(); }))->PressedColor =
      UIButtonColor::DEFAULT_COLOR;
  // The time runs from construction and includes the reveal. Its waits add up to about 1 s, so the
  // default 5000 ms leave about 4 s to look at the result.
  CloseAfter(displayIntervalMs);
  revealing_ = EngineUtils::StartAsyncRoutine(Reveal(this));
}

// Static and given a Handle, because the view may end while the steps are suspended. After a wait,
// self must be tested again before it is used; the floor's container is tested too, as it belongs
// to someone else.
Steps CharacterRarityView::Reveal(Handle<CharacterRarityView> self) {
  co_yield WaitForSeconds(0.1f);
  if (!self || !self->floorContainer_) co_return;
  self->ShowBrightnessLight(0.1f, 0.5f, 0);
  self->ShowFloor(*self->floorContainer_, 0.1f);
  co_yield WaitForSeconds(0.1f);
  if (!self) co_return;
  co_yield UntilComplete(self->ZoomInCharacter(*self->Asset(), self->assetId_, 0.4f, 0));
  co_yield WaitForSeconds(0.2f);
  AudioManager::PlayAudioEvent(SE::CHARA_GET);
  co_yield NEXT_FRAME;
  if (!self) co_return;
  self->ShowRarity(self->rarityType_, 0.2f, 0);
  co_yield UntilComplete(self->ShowRarityTitle(self->rarityType_));
  co_yield WaitForSeconds(0.1f);
  if (self)
    self->SetEffect(
        &ParticleFactory::CreateCardRarity(self->rarityType_, self->frontCameraLayer_, self->backCameraLayer_));
}

void CharacterRarityView::Destroy() {
  // Stopped before the base class ends the figure and floor that the steps work on.
  if (revealing_) EngineUtils::StopAsyncRoutine(std::exchange(revealing_, nullptr));
  AbstractCharacterDisplay::Destroy();
}

}  // namespace game
