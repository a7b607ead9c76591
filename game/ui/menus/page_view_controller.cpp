/*
 * Runs a screen whose pages are turned by arrows or swipes, with dots that show the place.
 * AddChildren builds a container with the page view, swipe recognizer, dots and arrows, and
 * RemoveChildren takes it all down; most other methods do nothing while their part is absent. A
 * turn sets the page view one stage length aside, changes the page number and lets a tween bring
 * the view back to zero. Page numbers start at 1, the index of the dots at 0.
 */
#include "game/ui/menus/page_view_controller.h"

#include "game/base/view/layout_utils.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {
constexpr float TURN_TIME = 0.3f, SETTLE_TIME = 0.2f;
}

PageViewController::PageViewController(DisplayObjectContainer& container, int firstHorizontalPage,
                                       int firstVerticalPage, game::Content::Name content,
                                       std::optional<std::string> title, ScreenLook look)
    : AppViewController(container, content, std::move(title), std::move(look)),
      CurrentHorizontalPage(firstHorizontalPage),
      CurrentVerticalPage(firstVerticalPage) {}

void PageViewController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  RemoveChildren();
}

void PageViewController::Destroy() {
  RemoveChildren();
  AppViewController::Destroy();
}

// --- The machinery

void PageViewController::AddChildren() {
  // Read before RemoveChildren, which drops the view it comes from. A rebuild in the middle of a
  // turn thus goes on sliding from the same spot instead of jumping to zero.
  const Vector2 offset = CurrentPageViewPosition();
  RemoveChildren();
  pageContainer_ = View().AddChildAt(std::make_shared<DisplayObjectContainer>(),
                                     SendPageViewToBackFlag() ? 0 : View().numChildren());

  // The ground gives the container the extent of the draggable area even where a page has no
  // content.
  const Rectangle area = GetDraggableRect();
  const auto ground = pageContainer_->AddChild(std::make_shared<BackgroundView>(0.0f));
  ground->x = area.x, ground->y = area.y;
  ground->SetWidth(area.width);
  ground->SetHeight(area.height);

  pageView_ = pageContainer_->AddChild(std::make_shared<AppDisplayObjectContainer>());
  pageView_->x = offset.x, pageView_->y = offset.y;
  AnimatePageViewToZero(TURN_TIME);
  swipeRecognizer_ = std::make_shared<SwipeRecognizerSwf>(
      *pageContainer_, WhileAlive([this](SwipeRecognizerSwf& finger, Vector2 way, GestureType gesture) {
        // Tested at each gesture, so swiping can be switched on and off without a new recognizer.
        if (!swipeEnabled_ || !pageView_) return;
        finger.IsVerticalSwipe() ? OnVerticalSwipe(way.y, gesture) : OnHorizontalSwipe(way.x, gesture);
      }));

  ReloadPageControl();
  left_ = AddArrow("ArrowLeft", 0, -1);
  right_ = AddArrow("ArrowRight", LayoutUtils::STAGE_W, 1);
  UpdateHorizontalArrows();
}

// A missing symbol gives an empty Arrow, for which the users of left_ and right_ test.
PageViewController::Arrow PageViewController::AddArrow(std::string_view symbol, float x, int step) {
  const auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, symbol);
  if (!clip) return {};
  clip->name = symbol;
  clip->scaleX = clip->scaleY = LayoutUtils::MIN_SCALE;
  const Rectangle art = clip->GetBounds(clip.get());  // it touches its side of the screen from within
  // Takes off the art's own offset from the clip's origin. With art.x -10, width 40 and scale 2,
  // the left clip stands at 20 and its art begins at 0; the right one stands 60 before the stage's
  // edge and its art ends there.
  clip->x = x - (step < 0 ? art.x : art.x + art.width) * clip->scaleX;
  clip->y = 0.46f * LayoutUtils::STAGE_H;
  // The page is read at the tap, not when the arrow is made. A tap left on page 1 asks for page 0,
  // which ChangeHorizontalPage turns into the last.
  const auto turn = WhileAlive([this, step](UIButtonSwf&) { ChangeHorizontalPage(CurrentHorizontalPage + step); });
  return {pageContainer_->AddChild(clip), std::make_shared<UIShiftDownButtonSwf>(*clip, turn)};
}

void PageViewController::RemoveChildren() {
  // The container stands for all the parts, as they are made and removed together. Destroy after
  // Disappear therefore ends here.
  if (!pageContainer_) return;
  // The member is cleared before the recognizer is destroyed, so nothing called meanwhile can
  // reach it through this object.
  std::exchange(swipeRecognizer_, nullptr)->Destroy();
  EndView(pageControl_);
  for (Arrow* arrow : {&left_, &right_})
    if (const Arrow ended = std::exchange(*arrow, {}); ended.button) ended.button->Destroy();
  // Stops the slide first, so that no tween goes on moving a view that has ended.
  pageView_->RemoveTweens();
  EndView(pageView_);
  std::exchange(pageContainer_, nullptr)->RemoveFromParent();
}

void PageViewController::AddPageContent(const std::shared_ptr<DisplayObject>& content) {
  if (pageView_ && content) pageView_->AddChild(content);
}

void PageViewController::RemovePageContent(const std::shared_ptr<DisplayObject>& content) {
  if (pageView_ && content) pageView_->RemoveChild(content);
}

void PageViewController::HidePageView() {
  if (pageContainer_) pageContainer_->visible = false;
}

Vector2 PageViewController::CurrentPageViewPosition() const {
  return pageView_ ? Vector2{pageView_->x, pageView_->y} : Vector2{};
}

// --- Arrows and dots

void PageViewController::UpdateHorizontalArrows() {
  // If either arrow is missing, the other is left alone too. On page 1 of 3 without wrapping only
  // the right one shows; with a single page neither does.
  if (!left_.clip || !right_.clip) return;
  const int total = GetTotalHorizontalPages();
  const bool wraps = HorizontalPageRotationEnabled();
  left_.clip->visible = total > 1 && (wraps || CurrentHorizontalPage > 1);
  right_.clip->visible = total > 1 && (wraps || CurrentHorizontalPage < total);
}

void PageViewController::ArrowVisible(bool visible) {
  // Sets both regardless of the page; the next UpdateHorizontalArrows decides them again.
  if (left_.clip && right_.clip) left_.clip->visible = right_.clip->visible = visible;
  PagaControllVisible(visible);
}

void PageViewController::PagaControllVisible(bool visible) {
  if (pageControl_) pageControl_->visible = visible && GetTotalHorizontalPages() > 0;
}

std::shared_ptr<AbstractPageControl> PageViewController::CreatePageControl(int total,
                                                                           PageControlSwf::Style style) const {
  return std::make_shared<PageControlSwf>(total, style);
}

void PageViewController::ReloadPageControl() {
  if (!pageContainer_) return;
  // Carries the height over to the new dots, which would otherwise lose what SetPageControlY had
  // set.
  const float y = pageControl_ ? pageControl_->y : 0;
  EndView(pageControl_);
  pageControl_ = pageContainer_->AddChild(CreatePageControl(GetTotalHorizontalPages(), GetPageControlStyle()));
  pageControl_->scaleX = pageControl_->scaleY = LayoutUtils::CONTENT_SCALE();
  pageControl_->x = (LayoutUtils::STAGE_W - pageControl_->width()) / 2;
  pageControl_->y = y;
  pageControl_->SetSelectedIndex(CurrentHorizontalPage - 1);
}

void PageViewController::SetPageControlY(float toY, float offsetY) {
  // toY is the lower limit: with toY 500, a base height of 20, scale 2 and offsetY 5 the dots
  // stand at 470.
  if (pageControl_) pageControl_->y = toY - pageControl_->BaseHeight() - pageControl_->scaleX * offsetY;
}

Rectangle PageViewController::ContentRectExceptPageControlHeight(Rectangle rect, float topInset, float bottomInset,
                                                                 float pageControlBottomMargin) const {
  const float scale = LayoutUtils::CONTENT_SCALE();
  // The insets are in design units and get scaled, while the base height is used as it is. With
  // insets of 10 and 10, a margin of 5, scale 2 and dots 20 high, the top moves by 50 and the
  // height shrinks by 70.
  const float top = (topInset + pageControlBottomMargin) * scale + (pageControl_ ? pageControl_->BaseHeight() : 0);
  return {rect.x, rect.y + top, rect.width, rect.height - top - bottomInset * scale};
}

// --- Turning

void PageViewController::ChangeHorizontalPage(int newPage) {
  // The slide comes before the wrapping, because it needs the direction that was asked for. From
  // page 5 of 5 to 6 the step is 1 and the view enters from the right; taken after the wrap to
  // page 1, it would be -4 and enter from the left.
  SlideIn(&DisplayObject::x, newPage - CurrentHorizontalPage, LayoutUtils::STAGE_W);
  const int total = GetTotalHorizontalPages();
  CurrentHorizontalPage = newPage < 1 ? total : newPage > total ? 1 : newPage;
  UpdateHorizontalPage();
}

// Does not wrap or clamp, so the caller must pass a page that exists, as OnVerticalSwipe does.
void PageViewController::ChangeVerticalPage(int newPage) {
  SlideIn(&DisplayObject::y, newPage - CurrentVerticalPage, LayoutUtils::STAGE_H);
  CurrentVerticalPage = newPage;
  UpdateVerticalPage();
}

void PageViewController::UpdateHorizontalPage() {
  if (!pageControl_) return;
  pageControl_->SetSelectedIndex(CurrentHorizontalPage - 1);
  // Can only hide: dots that were hidden before stay hidden when a page is turned.
  pageControl_->visible = pageControl_->visible && GetTotalHorizontalPages() > 1;
  UpdateHorizontalArrows();
}

void PageViewController::SlideIn(float DisplayObject::*axis, int step, float distance) {
  if (!pageView_) return;
  // Without a step there is no sound and no jump; the view just glides back from where it is.
  if (step != 0) {
    AudioManager::PlayAudioEvent(SE::PAGING);
    (*pageView_).*axis = step < 0 ? -distance : distance;
  }
  AnimatePageViewToZero(TURN_TIME);
}

void PageViewController::AnimatePageViewToZero(float duration) {
  // The dots are updated along with the movement, so they fade back in as a vertical turn settles.
  if (const TweenHandle move = pageView_->MoveTo(0, 0, duration, nullptr, 0, true))
    move->OnUpdate(WhileAlive([this] { UpdateSwipeTransition(); }));
}

void PageViewController::UpdateSwipeTransition() {
  // Only vertical distance fades the dots: at 25 they are at half strength, from 50 on they are
  // invisible.
  if (pageControl_) pageControl_->alpha = 1 - std::min(std::abs(CurrentPageViewPosition().y) * 0.02f, 1.0f);
}

// --- Swipes

bool PageViewController::GetHorizontalSwipeEnabled() const {
  // Asked at each gesture, so a lock taken while the screen is open stops swipes at once.
  return !ApplicationLock::IsLocked() && GetTotalHorizontalPages() > 1;
}

bool PageViewController::GetVerticalSwipeEnabled() const {
  return !ApplicationLock::IsLocked() && GetTotalVerticalPages() > 1;
}

Rectangle PageViewController::GetDraggableRect() const {
  return LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
}

void PageViewController::Drag(float DisplayObject::*axis, float way) {
  // A running slide would pull against the finger. `way` is the whole distance from zero, not an
  // increment, so it is assigned.
  pageView_->RemoveTweens();
  (*pageView_).*axis = way;
  UpdateSwipeTransition();
}

void PageViewController::OnHorizontalSwipe(float way, GestureType gesture) {
  if (!GetHorizontalSwipeEnabled()) return;
  const bool wraps = HorizontalPageRotationEnabled();
  if (gesture == GestureType::MOVING_FINGER) return Drag(&DisplayObject::x, way);
  if (gesture == GestureType::SWIPE_TO_LEFT && (wraps || CurrentHorizontalPage < GetTotalHorizontalPages()))
    return NextHorizontalPage();
  if (gesture == GestureType::SWIPE_TO_RIGHT && (wraps || CurrentHorizontalPage > 1)) return PrevHorizontalPage();
  // Reached when the gesture turned no page, such as a swipe to the left on the last page without
  // wrapping; the dragged view then returns to its place.
  AnimatePageViewToZero(SETTLE_TIME);
}

void PageViewController::OnVerticalSwipe(float way, GestureType gesture) {
  if (!GetVerticalSwipeEnabled()) return;
  if (gesture == GestureType::MOVING_FINGER) return Drag(&DisplayObject::y, way);
  // Vertical pages have ends: a swipe up on the last or down on the first falls through to the
  // settling below.
  if (gesture == GestureType::SWIPE_TO_UP && CurrentVerticalPage < GetTotalVerticalPages()) return NextVerticalPage();
  if (gesture == GestureType::SWIPE_TO_DOWN && CurrentVerticalPage > 1) return PrevVerticalPage();
  AnimatePageViewToZero(SETTLE_TIME);
}

}  // namespace game
