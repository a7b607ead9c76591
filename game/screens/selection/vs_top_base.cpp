/*
 * Builds, removes and drives a menu made of a banner carousel above a scrolling column of category
 * buttons. AddViews takes the model, brings it up to date and makes the banners, the scroll view
 * with its buttons and the swipe recogniser, in that order; RemoveViews undoes this and remembers
 * the scroll position for the next time. Taps, banners and swipes end in SelectCategory,
 * MoveToContent and CreateNextSwipeViewController, which the derived menus supply.
 * LeavingOnAPIError wraps their server work so that API errors are handled in one place.
 */
#include "game/screens/selection/vs_top_base.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/home.h"
#include "game/screens/selection/top_button.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

AbstractVsTopViewController::AbstractVsTopViewController(DisplayObjectContainer& container, game::Content::Name content,
                                                         std::string title, NavigationBarStyle style,
                                                         NavigationBarTitleIcon icon,
                                                         std::shared_ptr<MutableTopInfoModel> topInfo)
    : AppViewController(container, content, std::move(title),
                        {.PreferredNavigationBarStyle = style,
                         .PreferredNavigationBarTitleIcon = icon,
                         .PreferredNavigationBarShadowHidden = true,
                         .ProfileHeaderHidden = false,
                         .ContentNavigationBarShadowRequired = true}),
      topInfo_(std::move(topInfo)) {}

void AbstractVsTopViewController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  RemoveViews();
}

// --- views

void AbstractVsTopViewController::AddViews(std::shared_ptr<AbstractVsModel> model, std::string_view headerSymbol) {
  // Lets AddViews be called again without doubling the views or the subscription.
  RemoveViews();
  model_ = std::move(model);
  // Banners, priorities and buttons are read from the model below, so it is brought to the present
  // time first.
  model_->UpdateAll(APIClock::Now());
  // The banners are made first, as an argument: their height is needed, and AddScrollView looks at
  // slideBanner_ for the mask.
  AddScrollView(AddSlideBannerView(), headerSymbol);
  swipeRecognizer_ = std::make_shared<SwipeRecognizerSwf>(
      *scrollView_, [this](auto&, Vector2 way, GestureType gesture) { OnSwipe(way.x, gesture); });
}

float AbstractVsTopViewController::AddSlideBannerView() {
  constexpr float SLIDE_INTERVAL = 5;
  using FrameColor = SlideBannerWithFrameView::FrameColor;
  const std::vector<BannerModel> banners = model_->GetBattleBannerList(APIClock::Now());
  // A height of 0 gives the scroll view the whole area.
  if (banners.empty()) return 0;
  const auto carousel = std::make_shared<SlideBannerWithFrameView>(
      banners, Content == Content::VS_CPU_TOP ? FrameColor::BLUE : FrameColor::RED, SLIDE_INTERVAL,
      [this](const BannerModel& banner) { SelectBanner(banner); });
  carousel->Layout(LayoutUtils::CONTENT_SCALE(), LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR.y, 0);
  slideBanner_ = View().AddChild(carousel);
  return carousel->height();
}

void AbstractVsTopViewController::AddScrollView(float bannerHeight, std::string_view headerSymbol) {
  const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  // Turns design units into screen units: with an area half as wide as the design the scale is
  // 0.5, and a column 2000 high takes 1000 of content.
  const float scale = rect.width / LayoutUtils::PSD_W;
  scrollView_ =
      std::make_shared<ScrollView>(rect.width, rect.height - bannerHeight, LayoutUtils::CONTENT_TOP_MARGIN, scale * 30);
  topView_ = std::make_shared<AppDisplayObjectContainer>(std::make_shared<DisplayObjectContainer>());
  const float height = AddButtons(headerSymbol);
  scrollView_->AddItem(topView_, scale);
  scrollView_->SetContentSize(rect.width, height * scale, true);
  // With banners above, the buttons must be cut off at the edge of the scroll view; without them
  // there is nothing to slide over.
  scrollView_->SetMaskEnabled(slideBanner_ != nullptr);
  scrollView_->x = rect.x;
  scrollView_->y = rect.y + bannerHeight;
  // Index 0 puts the column beneath the banners, which were added earlier.
  View().AddChildAt(scrollView_, 0);
  // Comes last, when the content size is known, and returns the player to where the menu was left.
  if (scrollHistory_) scrollView_->SetScrollY(*scrollHistory_);
}

float AbstractVsTopViewController::AddButtons(std::string_view headerSymbol) {
  const auto header = LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, headerSymbol);
  // The model's priorities set the order of the buttons. Each category listed must have an info,
  // as its meta is dereferenced without a check; one without a button is passed over.
  for (const BattleCategory category : model_->GetCategoryPriorities()) {
    const auto select = [this, category] { SelectCategory(category); };
    if (const auto button = CreateButton(header, *model_->GetCategoryInfoAt(category)->Meta, select)) {
      buttons_.emplace_back(category, topView_->Asset()->AddChild(button));
      // Asked once now, then again at each event of the scheduler registered below.
      button->CheckMenuHighlight();
    }
  }
  highlights_ = MenuHighlightScheduler::RegisterEvent([this](const auto&) {
    for (const auto& [category, button] : buttons_) button->CheckMenuHighlight();
  });
  return LayoutButtons(buttons_);
}

// Each button takes the top it is given and returns the one for the next; the last is the height
// of the column. A menu that sets buttons side by side overrides this.
float AbstractVsTopViewController::LayoutButtons(const Buttons& buttons) {
  float top = TopButton::COLUMN_TOP;
  for (const auto& [category, button] : buttons) top = button->PlaceInColumn(top);
  return top;
}

void AbstractVsTopViewController::RemoveViews() {
  // Goes first, since its callback walks through buttons_, which is emptied below.
  highlights_ = nullptr;
  if (swipeRecognizer_) swipeRecognizer_->Destroy();  // kept: its own swipe may be what ends the screen
  // Without a scroll view the old position is kept, so the removal at the start of AddViews does
  // not wipe what Disappear has saved.
  if (scrollView_) scrollHistory_ = scrollView_->ScrollY();
  for (auto& [category, button] : buttons_) EndView(button);
  buttons_.clear();
  EndView(slideBanner_);
  EndView(topView_);
  EndView(scrollView_);
}

void AbstractVsTopViewController::LockViews(bool isLocked) {
  topView_->Lock(isLocked);
  scrollView_->SetScrollEnabled(!isLocked);
  // Hidden on unlocking as well as on locking.
  scrollView_->SetScrollBarHidden(true);
}

// --- what the player does

void AbstractVsTopViewController::OnSwipe(float way, GestureType gesture) {
  // Vertical movement belongs to the scroll view.
  if (gesture == GestureType::TOUCH_BEGAN || swipeRecognizer_->IsVerticalSwipe()) return;
  const bool isBusy = MainSceneHelper::Busy() || (slideBanner_ && slideBanner_->IsItemSwiping());
  if (gesture == GestureType::MOVING_FINGER) {
    if (isBusy) return;
    LockViews(true);
    // A return from an earlier swipe may still be running and would pull against the finger.
    View().RemoveTweens();
    View().x = way;
    return;
  }
  // The next menu is created only for the right direction and while nothing is busy, because
  // creating it may already show the player a message. A null one falls through to the return
  // below.
  if (const ScreenPtr next = gesture == GetUsableGestureType() && !isBusy ? CreateNextSwipeViewController() : nullptr) {
    AudioManager::PlayAudioEvent(SE::PAGING);
    return NavigationController()->SwapNavigationController(next, {.SwipedGestureType = gesture});
  }
  if (!scrollView_) return;  // the tap has led elsewhere
  LockViews(false);
  // A swipe that led nowhere slides the view back to its place.
  if (View().x != 0) View().MoveTo(0, 0, 0.1f);
}

void AbstractVsTopViewController::SelectBanner(const BannerModel& banner) {
  const std::optional<NavigationLink> link = NavigationLink::Create(banner.Link);
  // Three outcomes: a link that cannot be read or belongs to another tab is reported with its
  // text, one out of schedule gets its own alert, and the rest are followed.
  if (!link || link->TargetTab != TabContent::PVP_BATTLE) {
    Alert::Create(std::nullopt, "リンクの値が不正です。\n\n" + banner.Link);
  } else if (!model_->CheckAvailableBannerLink(banner, APIClock::Now())) {
    AlertsFactory::CreateOutOfBattleSchedule();
  } else {
    MoveToContent(link->TargetContent, link->TargetOptions);
  }
}

void AbstractVsTopViewController::ShowRecommendAlert(const std::string& recommendAlert,
                                                     std::function<void()> challenge) {
  if (recommendAlert.empty()) return challenge();
  AlertsFactory::CreateBattleRecommendEntry("推奨外", recommendAlert,
                                            WhileAlive([challenge](const CanvasAlert& alert, int) {
                                              // Any other answer drops the challenge, and the
                                              // player stays on the menu.
                                              if (alert.IsSelectPositive()) challenge();
                                            }));
}

void AbstractVsTopViewController::ProgressCheckMarkTutorialStatus(BattleCategory category) {
  const TutorialClearMarkFlag* flag = TutorialFlagList::GetTutorialClearMarkFlag(category);
  // Not each category has a flag, and one whose mark is no longer due is not reported again.
  if (flag && flag->IsDisplayRequired())
    UserManager::Instance().ProgressTutorialStatus(flag->Id, flag->DISPLAY_COMPLETED);
}

// Takes the task by value, so the work lives as long as the wait for it. Only API errors are
// caught; other exceptions pass on to the caller.
Task<> AbstractVsTopViewController::LeavingOnAPIError(Task<> work) {
  try {
    co_await work;
  } catch (const APIErrorException& failure) {
    OnAPIError(failure.APIError);
  }
}

void AbstractVsTopViewController::OnAPIError(const APIError& error) {
  ShowModeAPIError(*this, error, true);
}

}  // namespace game
