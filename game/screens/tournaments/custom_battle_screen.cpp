/*
 * Builds and rebuilds the one scrolling page of the tournament screens, and opens what several of
 * them share, such as the deck list and the official rules. AddScrollView asks the derived screen
 * for its rectangle, paddings and content, scales that content to the width of the rectangle and
 * puts the page back where it was scrolled to. RemoveViews stores that position before the page
 * goes, so a screen can be rebuilt without a jump. Content is made in units of the design while
 * the scroll view works in those of the rectangle, and GetResizedScale leads from one to the
 * other.
 */
#include "game/screens/tournaments/custom_battle_screen.h"

#include "engine/device/platform.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/card_screens.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

const std::string AbstractCustomBattleViewController::TITLE = "カスタム大会";

AbstractCustomBattleViewController::AbstractCustomBattleViewController(DisplayObjectContainer& container,
                                                                       game::Content::Name content, std::string title)
    : RebuiltViewController(container, content, std::move(title),
                            {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE,
                             .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::CUSTOM_BATTLE,
                             .ProfileHeaderHidden = false}) {}

// Read anew at each call, so a change of Look.ProfileHeaderHidden shows as soon as the page is
// built again.
float AbstractCustomBattleViewController::GetContentTopMargin() const {
  return LayoutUtils::NAV_BAR_H + (Look.ProfileHeaderHidden ? 0 : LayoutUtils::PROFILE_HEADER_H);
}

float AbstractCustomBattleViewController::GetContentBottomMargin() const {
  return LayoutUtils::TAB_BAR_H;
}

Rectangle AbstractCustomBattleViewController::GetContentRect() const {
  return LayoutUtils::CalculateContentRect(GetContentTopMargin(), GetContentBottomMargin(), true, true);
}

// Taken from the virtual GetContentRect, so a screen that overrides its rectangle changes the
// scale as well. If the rectangle is half as wide as PSD_W the scale is 0.5, and 400 units of the
// design take 200.
float AbstractCustomBattleViewController::GetResizedScale() const {
  return GetContentRect().width / LayoutUtils::PSD_W;
}

void AbstractCustomBattleViewController::AddScrollView() {
  // The qualified call passes over an override in the derived screen: only the page goes, with its
  // position stored, and what else that screen holds stays.
  AbstractCustomBattleViewController::RemoveViews();
  const Rectangle rect = GetContentRect();
  scroll_ = std::make_shared<ScrollView>(rect.width, rect.height, GetScrollTopPadding(), GetScrollBottomPadding());
  scroll_->x = rect.x;
  scroll_->y = rect.y;
  // Index 0 puts the page behind the views that the screen has added already.
  View().AddChildAt(scroll_, 0);
  content_ = CreateScrollContentView();
  // The lines below use the content without a check, so a screen that returns null gets an empty
  // page.
  if (!content_) content_ = std::make_shared<AppDisplayObjectContainer>();
  scroll_->AddItem(content_, GetResizedScale());
  scroll_->SetContentSize(rect.width, content_->y + content_->height(), true);
  if (ScrollMaskEnabled()) scroll_->SetMaskEnabled(true);
  // Comes after the content and its size are set, because the position refers to them. On the
  // first build, or after ForgetScrollPosition, there is no position to restore.
  if (scrollHistory_) scroll_->SetScrollY(*scrollHistory_);
}

void AbstractCustomBattleViewController::RemoveViews() {
  // Must be read before EndView takes the scroll view. Without a scroll view the position stored
  // earlier is kept.
  if (scroll_) scrollHistory_ = scroll_->ScrollY();
  content_ = nullptr;
  EndView(scroll_);
}

void AbstractCustomBattleViewController::UpdateScrollContentHeight(float height) {
  // Only the height changes; the width set by AddScrollView is passed on as it is.
  if (scroll_) scroll_->SetContentSize(scroll_->ContentSize().x, height * GetResizedScale(), true);
}

void AbstractCustomBattleViewController::ScrollY(float toY, float time) {
  if (scroll_) scroll_->ScrollTo(toY, time, "easeOutExpo");
}

void AbstractCustomBattleViewController::SetScrollEnabled(bool enabled) {
  if (!scroll_) return;
  scroll_->SetScrollEnabled(enabled);
  scroll_->SetScrollBarHidden(true);
}

// The area is passed by value, so the coroutine shares its ownership and can still write to it
// after the wait. An area without boards, or one whose details are all present, sends no request;
// otherwise the answer replaces the whole list.
Task<> AbstractCustomBattleViewController::RetrieveBoardDetail(CustomBattleAreaPtr area) {
  std::vector<std::string> ids;
  for (const BattleBoardModel& board : area->Boards) ids.push_back(board.BoardId);
  if (ids.empty() || area->AllBoardDetailList.ExistsAll(ids)) co_return;
  area->AllBoardDetailList = co_await BoardAPIRepository::GetList(ids);
}

void AbstractCustomBattleViewController::PresentShareModalViewController(const CustomBattleAreaModel& area) {
  PresentModalWebViewController(*this, {.url = StaticData::Instance().CustomBattle.ShareURL,
                                        .context = CustomBattleShareService::CreateShareContext(area)});
}

void AbstractCustomBattleViewController::PresentDeckListViewController(const CustomBattleAreaPtr& area,
                                                                       std::function<void(bool)> dismissed) {
  EventDeckScreen decks{.targetDeckKind = area->TargetDeckKind,
                        .targetPvPReadyType = PvPReadyType::CB,
                        .targetBattleArea = area,
                        .connectLiveServerOnDismiss = true};
  // UNKNOWN as the next content means that the player goes nowhere else, which is reported as
  // true: he stays. WhileAlive covers the case that this screen is gone before the deck list
  // closes.
  decks.closed = WhileAlive([dismissed](game::Content::Name toContent) {
    if (dismissed) dismissed(toContent == game::Content::UNKNOWN);
  });
  PresentEventDeckModalNavigationController(std::move(decks));
}

void AbstractCustomBattleViewController::OpenTwitterSearchHashTag(const std::string& hashTag) {
  Endpoints::CustomBattleSNSLogAPI("search").SendLog();
  AdviceSupport::OpenHashTagSearch(hashTag);
}

void AbstractCustomBattleViewController::OpenIkusaPage() {
  // Without a configured address the tap does nothing.
  if (const std::string& url = StaticData::Instance().IkusaRuleUrl; !url.empty()) GamePlatform().device->OpenUrl(url);
}

void AbstractCustomBattleViewController::PresentGloryModeBanCardList() {
  Push(Screens::Make(Container(), GloryModeSkillBadgeScreen{.tab = 1}));
}

void AbstractCustomBattleViewController::PopToTop(game::Content::Name destination, const NavigationOptions& options) {
  // A screen that is in no navigation controller has nothing to pop, and the call is passed over.
  if (AppNavigationController* stack = NavigationController())
    stack->PopToViewController(game::Content::CUSTOM_BATTLE_TOP, destination, options);
}

}  // namespace game
