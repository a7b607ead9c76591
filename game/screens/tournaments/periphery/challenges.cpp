// The second page of the top: tags that grow with missions in tournaments, in up to three groups.
#include <algorithm>

#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/models/modes/custom_battle_challenges.h"
#include "game/screens/tournaments/custom_battle_screen.h"
#include "game/screens/tournaments/periphery/achievements.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/data/selection_requests.h"
#include "game/services/server/endpoints.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/challenge_lists.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {
namespace {

using ChromeParts::Place;

// A middle grey, about 0.59 in each channel and opaque, for tags whose term is over.
constexpr Color OVER_COLOR{150 / 255.0f, 150 / 255.0f, 150 / 255.0f, 1};

std::shared_ptr<MovieClip> ChallengeClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::TAG_CHALLENGE, symbol);
}

// A tag, and below it the one mission that makes it grow.
class CustomBattleChallengeTitleCell : public AbstractChallengeTitleCell {
 public:
  // The tag is copied, because the mission list and Tag read it for as long as the cell lives.
  CustomBattleChallengeTitleCell(const CustomBattleTagModel& tag, SelectCallback selected)
      : AbstractChallengeTitleCell("PlayerTagTitle", true, std::move(selected)), tag_(tag) {
    title_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<PlayerTagChallengeTitleView>(*Asset())));
    title_->Update(tag.Tag, tag.Exp, tag.TotalExp, 0);
    if (IsOver()) {
      const char* symbol = tag.Term == CustomBattleTagTerm::TOTALIZATION ? "TotalizationText" : "InvalidText";
      const auto label = AddChild(AddDestroyableItem(std::make_shared<BlinkView>(ChallengeClip(symbol))));
      // The label lies over the cell; without this it would catch the taps that are meant to open
      // the tag.
      label->mouseEnabled = label->mouseChildrenEnabled = false;
      label->x = GetWidth() / 2;
      label->BlinkAlpha(2, 0, 1);
      UpdateNormalColor(OVER_COLOR);
    }
    Update(tag.Status == ChallengeStatus::COMPLETE);
  }

  const TagModel& Tag() const { return tag_.Tag; }

 private:
  // Both terms grey the cell, darken its mission and bring a blinking label. They differ only in
  // which label it is.
  bool IsOver() const {
    return tag_.Term == CustomBattleTagTerm::TOTALIZATION || tag_.Term == CustomBattleTagTerm::INVALID;
  }

  std::shared_ptr<ChallengeMissionListView> CreateMissionList() override {
    // The mission is drawn from the tag's challenge, but whether it is complete comes from the
    // tag's own status. With Exp 3 and TotalExp 10 it shows a count of 3 out of 10, and exp is 10
    // too.
    ChallengeMission mission(tag_.Challenge, tag_.Status == ChallengeStatus::COMPLETE);
    mission.count = tag_.Challenge.Exp, mission.total = tag_.Challenge.TotalExp;
    mission.exp = tag_.Challenge.TotalExp;
    // Whatever reward the constructor took from the challenge is dropped, so the row carries none.
    mission.reward.reset();
    mission.isDark = IsOver();
    mission.expIcon = 2;
    // One row only, with no callback.
    return std::make_shared<ChallengeMissionListView>(
        ChallengeMissionListView::Rows(1, std::make_shared<ChallengeMissionCell>(mission, nullptr)));
  }

  CustomBattleTagModel tag_;
  std::shared_ptr<PlayerTagChallengeTitleView> title_;
};

// Tags with one end, on a ground that grows with what is open.
class CustomBattleChallengeListView : public AppDisplayObjectContainer {
 public:
  using Selected = std::function<void(CustomBattleChallengeTitleCell& cell, bool isLongTouch)>;

  // Places what never moves, from top to bottom: balloon, title, end date. Cells, button and the
  // height of the ground depend on what is open and are left to Layout, which can therefore run
  // again at any time.
  CustomBattleChallengeListView(const CustomBattleChallengeModel& challenge, const char* header,
                                const Selected& selected, std::function<void()> openAchievements) {
    AddAsset();
    // Added before the rest, so that it lies behind it. Its position and height follow below.
    ground_ = Place(*Asset(), ChallengeClip("CustomBattleBG"), 15);
    float top = 0;
    // The title overlaps the balloon by 22: a balloon 120 high puts it at 98. Without a balloon it
    // begins at 0.
    if (challenge.BalloonText) top = AddBalloon(*challenge.BalloonText) - 22;
    const auto title = Place(*Asset(), ChallengeClip(header), 0, top);
    // A challenge without an end has no date on its title.
    if (challenge.ToDateTime > 0) {
      const std::string end = DateTimeUtils::Format24LongFromUnixTime(challenge.ToDateTime, true) + "まで";
      Place(*title,
            ChromeParts::Field(CorvaneText::FONT_GOTHIC, ColorUtils::HexToColor(0xE7DFCB), 28, TextFormat::RIGHT, 450,
                               end),
            495, 23);
    }
    const float titleBottom = title->y + title->height();
    // The ground begins behind the lower part of the title and the first cell a little below it.
    // With the title's bottom at 100, the ground is at 65 and the first cell at 110.
    ground_->y = titleBottom - 35;
    firstY_ = titleBottom + 10;
    for (const CustomBattleTagModel& tag : challenge.Tags)
      cells_.push_back(Place(*Asset(),
                             AddDestroyableItem(std::make_shared<CustomBattleChallengeTitleCell>(
                                 tag,
                                 [selected](AbstractChallengeTitleCell& cell, bool isLongTouch) {
                                   // The cast cannot fail here, because each cell that calls back
                                   // was made as this type just above. Each callback holds its own
                                   // copy of `selected`, since the parameter ends with the
                                   // constructor.
                                   selected(dynamic_cast<CustomBattleChallengeTitleCell&>(cell), isLongTouch);
                                 })),
                             29));
    // An empty function means no button. achievements_ and button_ then stay null, and Layout
    // checks for that.
    if (openAchievements) {
      achievements_ = Asset()->AddChild(ChallengeClip("PlayerAchievementButton"));
      button_ = AddDestroyableItem(ChromeParts::ButtonOn(*achievements_, std::move(openAchievements)));
    }
    Layout();
  }

  const std::vector<std::shared_ptr<CustomBattleChallengeTitleCell>>& Cells() const { return cells_; }
  float Height() const { return height_; }

  // Stacks the cells, each with the height of its open mission, then the button, then a margin.
  // With firstY_ 110, one closed cell of 200 and a button of 80, the button lies at 350, height_
  // is 350 + 80 + 25 = 455, and a ground that starts at 65 becomes 390 high.
  void Layout() override {
    float y = firstY_;
    for (const auto& cell : cells_) {
      cell->y = y;
      y += AbstractChallengeTitleCell::CELL_HEIGHT + cell->MissionHeight();
    }
    if (achievements_) {
      achievements_->x = (LayoutUtils::PSD_W - achievements_->width()) / 2;
      button_->SetY(y + 40);
      y += 40 + achievements_->height();
    }
    height_ = y + 25;
    SetGroundHeight(height_ - ground_->y);
  }

 private:
  float AddBalloon(const std::string& text) {
    const auto balloon = Asset()->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "VsBalloon"));
    const auto words =
        Place(*balloon,
              ChromeParts::Field(CorvaneText::FONT_GOTHIC, ColorUtils::HexToColor(0xFFFFDC), 30, TextFormat::LEFT, 960),
              45, 23);
    HtmlUtils::SetHtmlText(*words, text);
    // The caller derives the top of the title from this height.
    return balloon->height();
  }

  // Only the body is stretched; header and footer keep their size. For a height of 390 and a
  // header of 50 the body is 340 high at 50, and the footer starts at 388, overlapping it by 2 so
  // that no gap shows.
  void SetGroundHeight(float height) {
    const auto header = AsMovieClip(ground_, "header_mc"), body = AsMovieClip(ground_, "body_mc"),
               footer = AsMovieClip(ground_, "footer_mc");
    body->y = header->height();
    body->SetHeight(height - header->height());
    footer->y = body->y + body->height() - 2;
  }

  std::shared_ptr<MovieClip> ground_, achievements_;
  std::shared_ptr<UIShiftDownButtonSwf> button_;
  std::vector<std::shared_ptr<CustomBattleChallengeTitleCell>> cells_;
  float firstY_ = 0, height_ = 0;
};

// At most one tag is open.
class CustomBattleChallengeView : public AppDisplayObjectContainer {
 public:
  // `opened` is told how far down the cell is, from which it has been opened or closed.
  CustomBattleChallengeView(const CustomBattleChallengeDetailModel& detail, std::function<void(float y)> opened,
                            std::function<void(const TagModel&)> held, std::function<void()> openAchievements)
      : opened_(std::move(opened)), held_(std::move(held)) {
    AddAsset();
    // The event group exists only while there is an event; the other two are added regardless. The
    // order of the calls is the order on the page, and only the monthly group gets the button to
    // the achievements.
    if (detail.EventChallenge) AddGroup(*detail.EventChallenge, "EventChallengeTitle", nullptr);
    AddGroup(detail.MonthlyChallenge, "MonthlyChallengeTitle", std::move(openAchievements));
    AddGroup(detail.OwnerChallenge, "OwnerChallengeTitle", nullptr);
    Layout();
  }

  float Height() const { return height_; }

  // Each group is laid out before its Height is read, since that value dates from its last Layout.
  // Groups of 455 and 300 lie at 0 and 485, and height_ becomes 815, with a gap of 30 after the
  // last one too.
  void Layout() override {
    float y = 0;
    for (const auto& group : groups_) {
      group->Layout();
      group->y = y;
      y += group->Height() + 30;
    }
    height_ = y;
  }

 private:
  void AddGroup(const CustomBattleChallengeModel& challenge, const char* header,
                std::function<void()> openAchievements) {
    groups_.push_back(Asset()->AddChild(AddDestroyableItem(std::make_shared<CustomBattleChallengeListView>(
        challenge, header,
        [this](CustomBattleChallengeTitleCell& cell, bool isLongTouch) { Select(cell, isLongTouch); },
        std::move(openAchievements)))));
  }

  // Gathers the cells of all groups, so that opening a tag in one group can close a tag in
  // another.
  std::vector<std::shared_ptr<CustomBattleChallengeTitleCell>> Cells() const {
    std::vector<std::shared_ptr<CustomBattleChallengeTitleCell>> cells;
    for (const auto& group : groups_) cells.insert(cells.end(), group->Cells().begin(), group->Cells().end());
    return cells;
  }

  void Select(CustomBattleChallengeTitleCell& selected, bool isLongTouch) {
    // A long touch only reports the tag; nothing opens or closes.
    if (isLongTouch) return held_(selected.Tag());
    // Must be read before the loop closes everything. Otherwise a tap on the open tag would close
    // it and open it again at once.
    const bool wasOpen = selected.IsOpen();
    for (const auto& cell : Cells())
      if (cell->IsOpen()) cell->Close();
    if (!wasOpen) selected.Open();
    // Closing a tag above moves the tapped one up, so the positions are worked out anew before one
    // is reported.
    Layout();
    for (const auto& group : groups_)
      for (const auto& cell : group->Cells())
        if (cell.get() == &selected) opened_(group->y + cell->y);
  }

  std::function<void(float)> opened_;
  std::function<void(const TagModel&)> held_;
  std::vector<std::shared_ptr<CustomBattleChallengeListView>> groups_;
  float height_ = 0;
};

// Shows the challenges inside a rectangle given by whoever makes the screen, and keeps the scroll
// view in step with tags that open and close. The data is asked for at each Enter, so progress
// made in the meantime shows when the player returns.
class CustomBattleTopChallengeViewController : public AbstractCustomBattleViewController {
 public:
  CustomBattleTopChallengeViewController(DisplayObjectContainer& container, Rectangle contentRect)
      : AbstractCustomBattleViewController(container, game::Content::CUSTOM_BATTLE_TOP), rect_(contentRect) {
    SendViewToBack();
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::TAG_CHALLENGE, LinkageSWF::VS_TOP);
    Task<CustomBattleChallengeDetailModel> asking = Endpoints::CustomBattleChallengeAPI().SendAsync(
        [](const JsonNode& data) { return CustomBattleChallengeDetailModel(data, CurrentRewardReader()); });
    // Must be set before AddScrollView, which calls CreateScrollContentView, and that reads
    // detail_ without a check.
    detail_ = co_await asking;
    AddScrollView();
    // Replaces the height that AddScrollView has measured with the one the view works out in its
    // Layout. Follow does the same after each tap.
    UpdateScrollContentHeight(view_->Height());
  }

  // The view is kept here as well as in the base class, because Follow needs its Height, which the
  // base type does not offer.
  std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() override {
    view_ = std::make_shared<CustomBattleChallengeView>(
        *detail_, [this](float y) { Follow(y); },
        [](const TagModel& tag) { Flows::Start(TagDetailFlow{.tagId = tag.Id}); },
        [this] { Push(MakeCustomBattleMonthlyAchievement(Container())); });
    return view_;
  }

  // The cell that was tapped moves to the top.
  void Follow(float y) {
    // The height comes first, since opening a tag may lengthen the page and the valid range of
    // scrolling depends on it. Offsets grow negative downwards: at a scale of 0.5 the padding is
    // 10, so a cell at 595 asks for 10 - 297.5 = -287.5. ConvertValidScrollY then keeps the page
    // from going past its ends.
    UpdateScrollContentHeight(view_->Height());
    ScrollY(Scroll()->ConvertValidScrollY(GetScrollTopPadding() - y * GetResizedScale()), 0.2f);
  }

  void RemoveViews() override {
    // The base class gives up the content and its scroll view; this reference must go as well, or
    // the old view would live on.
    view_ = nullptr;
    AbstractCustomBattleViewController::RemoveViews();
  }

  bool ScrollMaskEnabled() const override { return true; }
  // Replaces the rectangle that the base class works out from its margins, so those have no effect
  // here. The scale of the page follows the width of this one.
  Rectangle GetContentRect() const override { return rect_; }

  const Rectangle rect_;
  std::optional<CustomBattleChallengeDetailModel> detail_;
  std::shared_ptr<CustomBattleChallengeView> view_;
};

}  // namespace

ScreenPtr MakeCustomBattleChallenges(DisplayObjectContainer& container, Rectangle contentRect) {
  return std::make_shared<CustomBattleTopChallengeViewController>(container, contentRect);
}

}  // namespace game
