/*
 * Builds the two variants of the page by stacking artwork sections from top to bottom. A running y
 * goes through each constructor and its helpers: a section is filled first, then measured, then
 * framed, and its end becomes the start of the next. The shared base creates the prize box before
 * the sections exist, so each variant finishes by giving the box its y. Nothing here sends
 * requests; taps leave through the callbacks in actions_, and the screen later calls back into the
 * prize view to animate or refresh it.
 */
#include "game/screens/tournaments/top_views.h"

#include <algorithm>
#include <cmath>

#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/term_view.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/ui/chrome/parts.h"

namespace game {
namespace {

using namespace ChromeParts;
using enum BattleScheduleTerm;

// Frame colours: RED lies behind the part for joining, BLUE behind creating or the player's own
// tournament, GREEN behind the prize.
constexpr int RED = 0xA61818, BLUE = 0x143E6F, GREEN = 0x536E18;
constexpr float GAP = 20;
// The strip has this many places. Fewer tournaments leave holes, more of them bring up the balloon
// on the button to the full list.
constexpr std::size_t MAX_PROMOTERS = 3;

std::shared_ptr<MovieClip> TopClip(std::string_view symbol) {
  return BattleClip(symbol, LinkageSWF::CUSTOM_BATTLE_TOP);
}

std::shared_ptr<TextField> FriendText(std::string_view text, const Color& color) {
  const auto field = Field(CorvaneText::FONT_GOTHIC, color, 26, TextFormat::CENTER, 200, text);
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*field, 200);
  return field;
}

// Changes the colour alone and leaves the button enabled, so that a tap still reaches its
// callback.
void Darken(UIShiftDownButtonSwf& button) {
  button.UpdateNormalColor(UIButtonColor::DISABLED_COLOR);
}

}  // namespace

// --- The prize

CustomBattleRewardView::CustomBattleRewardView(std::shared_ptr<MovieClip> asset, const PrizeModel& prize,
                                               std::function<void()> history, std::function<void()> open)
    : AppDisplayObjectContainer(std::move(asset)), box_(AsMovieClip(Asset(), "reward_btn")) {
  AddFrameBehind(*Asset(), BottomOf(*Asset()) + FRAME_MARGIN, GREEN);
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "history_btn"), std::move(history)));
  lock_ = AsMovieClip(box_, "lock_mc");
  // Moving the lock from the button to the asset changes its parent, so the button's own position
  // is added to keep it where it was: a lock at x 30 in a button at x 100 goes to 130.
  Place(*Asset(), lock_, lock_->x + box_->x, lock_->y + box_->y);  // out of the button, which is dark then
  const auto time = Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_LIGHT_GRAY, 30, TextFormat::CENTER, 400);
  resetTime_ = Place(*lock_, time, 20, 146);
  button_ = AddDestroyableItem(ButtonOn(*box_, std::move(open)));
  // Has to come last, as it uses the lock, the time field and the button set up above.
  UpdateRewardButton(prize);
}

void CustomBattleRewardView::UpdateRewardButton(const PrizeModel& prize) {
  // Frames count from 1, so level 0 shows frame 1 and level 3 shows frame 4. A negative level is
  // treated as 0.
  box_->gotoAndStop(std::max(prize.Level, 0) + 1);
  // Disabled and empty differ. A disabled box takes no taps and shows the lock with its reset
  // time; an empty one is merely dark, so that a tap can still bring up the message that there is
  // nothing to receive.
  button_->SetEnabled(!prize.IsDisabled());
  button_->UpdateNormalColor(prize.IsEmpty() ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
  lock_->visible = prize.IsDisabled();
  if (prize.IsDisabled()) resetTime_->SetText(DateTimeUtils::Format24LongFromUnixTime(prize.ResetTime, true));
  // Shuts the box again, which is also how the open state left by StartOpenPrizeBoxAnimation ends.
  AnimatePrizeBox(false);
}

void CustomBattleRewardView::AnimatePrizeBox(bool isOpen) {
  // The lid is looked up on each call and not kept, because box_ may have gone to another frame
  // since.
  AsMovieClip(box_, "base_mc")->gotoAndStop(isOpen ? 2 : 1);
}

// Returns with the box still open. The second delay keeps the open lid in view for a moment before
// the caller goes on, and the caller has to call UpdateRewardButton afterwards to close it.
Task<> CustomBattleRewardView::StartOpenPrizeBoxAnimation() {
  co_await Delay(0.1f);
  AnimatePrizeBox(true);
  co_await Delay(0.3f);
}

// --- Friends

CustomBattleFriendPromoterModel::CustomBattleFriendPromoterModel(double now, CustomBattleAreaPtr area, bool isReserved)
    : Area(std::move(area)) {
  const BattleScheduleTerm term = Area->CurrentScheduleTerm();
  // Once the battle runs, the calendar mark gives way to the one for joining after the start, so
  // the two are never both set.
  IsReserved = isReserved && term != BATTLE;
  IsAllowJoinAfterStart = Area->AllowJoinAfterStart && term == BATTLE;
  // White with an empty text is what remains for the other terms, and also when the schedule lacks
  // the entry needed below.
  TermColor = {1, 1, 1, 1};
  // Either of these may be null, so each is tested together with the term that needs it.
  const BattleScheduleModel* entry = Area->ScheduleList->First(ENTRY);
  const BattleScheduleModel* battle = Area->ScheduleList->GetFirstBattleTerm();
  if (term == RESERVATION && battle) {
    TermColor = ColorUtils::HexToColor(0x00B1F7);
    TermText = DateTimeUtils::ToJapaneaseDateTime(battle->FromTime).Format("MM/dd HH:mm");
  } else if (term == ENTRY && entry) {
    TermColor = ColorUtils::HexToColor(0xFCEB56);
    // Times are in milliseconds and the minutes are rounded up: 90,000 left gives 1.5 and shows 2,
    // and the last started minute shows 1 and not 0.
    TermText = "あと" + NumberText(static_cast<int>(std::ceil((entry->ToTime - now) / 60'000))) + "分";
  } else if (term == BATTLE) {
    TermColor = ColorUtils::HexToColor(0xF47340);
    TermText = "開催中";
  }
}

// --- What both pages have

AbstractTopView::AbstractTopView(std::string_view symbol, const TopPageInfo& page, TopActions actions)
    : AppDisplayObjectContainer(TopClip(symbol)), actions_(std::move(actions)) {
  // The parameter has already been moved from, so the callbacks are taken from actions_. The box
  // has no final y yet; AddReward sets it.
  reward_ = AddDestroyableItem(std::make_shared<CustomBattleRewardView>(
      AsMovieClip(Asset(), "reward_mc"), page.info.Prize, [this] { actions_.move(Content::CUSTOM_BATTLE_REPORT_LIST); },
      actions_.prize));
  Asset()->AddChild(reward_);
}

// Called at the end of both page constructors, when the height of everything above the box is
// known.
void AbstractTopView::AddReward(float y) {
  reward_->y = y;
}

float AbstractTopView::AddReservationButton(DisplayObjectContainer& section, const std::shared_ptr<MovieClip>& clip,
                                            float y, const TopPageInfo& page) {
  Place(section, clip, clip->x, y);
  const auto balloon = AsMovieClip(clip, "balloon_mc");
  balloon->visible = page.reservations.UnjoinEntryTermReservationExists(page.info.BattleArea->Id);
  // Lets taps on the balloon through to the button.
  balloon->mouseEnabled = balloon->mouseChildrenEnabled = false;
  const auto base = AsMovieClip(clip, "base_mc");
  // Without the balloon its room is closed up, which the returned end reflects. With y 500, a base
  // at 40 and a height of 90, the section ends at 630 with the balloon and at 590 without.
  if (!balloon->visible) base->y = 0;
  const auto button = AddDestroyableItem(ButtonOn(*base, actions_.reservations));
  button->SetEnabled(actions_.reservations != nullptr);
  return y + base->y + base->height();
}

// A dark button still takes taps: the screen says why.
std::shared_ptr<UIShiftDownButtonSwf> AbstractTopView::AddButton(const std::shared_ptr<MovieClip>& clip,
                                                                 Content::Name to, bool isAllowed) {
  const auto button = AddDestroyableItem(ButtonOn(*clip, [this, to] { actions_.move(to); }));
  if (!isAllowed) Darken(*button);
  return button;
}

// --- While he takes part in none

CustomBattleTopView::CustomBattleTopView(const TopPageInfo& page, TopActions actions)
    : AbstractTopView("CustomBattleTopView", page, std::move(actions)) {
  // The joining part starts at 0, so its returned height is also the y of the next part.
  float y = AddJoinSection(page);
  const auto create = AsMovieClip(Asset(), "create_mc"), bar = AsMovieClip(Asset(), "bar_mc");
  AddButton(AsMovieClip(create, "create_battle_btn"), Content::CUSTOM_BATTLE_CREATE, page.info.Status.CanCreate);
  create->y = y;
  // Measured before the frame is added, then used twice: as the size of the frame and as the
  // distance to the bar below.
  const float height = BottomOf(*create) + FRAME_MARGIN;
  AddFrameBehind(*create, height, BLUE);
  bar->y = y + height;
  AddReward(bar->y + bar->height());
}

float CustomBattleTopView::AddJoinSection(const TopPageInfo& page) {
  const auto join = AsMovieClip(Asset(), "join_mc"), title = AsMovieClip(join, "title_mc");
  float y = title->y + title->height() + GAP;
  // Puts a section at the running y and moves on only if it is shown. From y 100, a section 300
  // high puts the next at 420, while a hidden one leaves y at 100. Fill a section before stacking
  // it, since its bottom is measured here.
  const auto stack = [&y](DisplayObject& section, bool isVisible) {
    section.visible = isVisible;
    section.y = y;
    if (isVisible) y += BottomOf(section) + GAP;
  };
  const auto friends = AsMovieClip(join, "friendPromoterSection_mc");
  const bool hasFriends = page.pickup && !page.pickup->FriendPromote.BattleAreas.empty();
  if (hasFriends) AddFriends(*friends, page);
  stack(*friends, hasFriends);

  const auto search = AsMovieClip(join, "searchSection_mc");
  AddButton(AsMovieClip(search, "recommend_btn"), Content::CUSTOM_BATTLE_ENTRY_LIST, page.info.Status.CanJoin);
  AddButton(AsMovieClip(search, "search_btn"), Content::CUSTOM_BATTLE_SEARCH, page.info.Status.CanJoin);
  stack(*search, true);

  const auto pickup = AsMovieClip(join, "pickupSection_mc");
  const bool hasPickups = page.pickup && !page.pickup->PickUp.BattleAreas.empty();
  if (hasPickups) {
    // Created only when there are announced tournaments, so slides_ stays null otherwise and
    // PickUpSlideView hands out that null.
    slides_ = std::make_shared<CustomBattlePickUpSlideView>(page.pickup->PickUp.BattleAreas, actions_.pickup);
    Place(*pickup, AddDestroyableItem(slides_), FRAMED_CELL_X, 90);
    Scale(*slides_, FRAMED_CELL_SCALE);
  }
  stack(*pickup, hasPickups);

  y = AddReservationButton(*join, AsMovieClip(join, "reservation_btn"), y, page);
  // The frame needs the final height and therefore comes after the last section.
  AddFrameBehind(*join, y + FRAME_MARGIN, RED);
  return y + FRAME_MARGIN;
}

void CustomBattleTopView::AddFriends(MovieClip& section, const TopPageInfo& page) {
  // Relies on a non-null pickup, which AddJoinSection checks before it calls.
  const std::vector<CustomBattleAreaPtr>& battles = page.pickup->FriendPromote.BattleAreas;
  const auto button = section.GetMovieClip("button_mc"), balloon = AsMovieClip(button, "balloon_mc");
  balloon->visible = battles.size() > MAX_PROMOTERS;
  AddDestroyableItem(ButtonOn(*button, actions_.friends));
  // Runs over the places and not over the battles, at x 54, 314 and 574. With two battles the
  // third place gets a hole at 574.
  for (std::size_t i = 0; i < MAX_PROMOTERS; ++i) {
    const float x = 54 + 260 * static_cast<float>(i);
    if (i >= battles.size()) {
      Place(section, TopClip("FriendHole"), x, 204);
      continue;
    }
    AddFriend(section, {page.now, battles[i], page.reservations.AlreadyReserved(battles[i]->Id)}, x);
  }
}

void CustomBattleTopView::AddFriend(DisplayObjectContainer& section, const CustomBattleFriendPromoterModel& promoter,
                                    float x) {
  const auto cell = Place(section, TopClip("FriendOrganizerCell"), x, 204);
  const auto piece = AsMovieClip(cell, "piece_mc"), plate = AsMovieClip(cell, "text_bg");
  const bool isReservation = promoter.Area->IsReservationTerm();
  // The area is captured by value because promoter is a temporary in AddFriends and is gone long
  // before a tap.
  const auto thumbnail = CardThumbnailSwf::Create(
      [this, area = promoter.Area](CardThumbnailSwf& tapped) {
        // A long touch opens the card, provided it is a valid one. Any other touch, a long one on
        // an invalid card included, opens the tournament.
        tapped.IsLongTouch() && !tapped.InvalidCard() ? actions_.card(tapped.Card) : actions_.friendBattle(area);
      },
      false, false);
  // Index 0 puts the picture beneath the marks of the piece.
  piece->AddChildAt(AddDestroyableItem(thumbnail), 0);
  thumbnail->x = -86.5f;
  thumbnail->y = -95;
  thumbnail->Update(promoter.Area->Promoter.LeaderCard, CardSort::GETTIME);
  thumbnail->SetStatusLabelHidden(true);
  for (const auto& [mark, isShown] :
       {std::pair("ring_mc", isReservation), std::pair("notice_mc", isReservation),
        std::pair("calendar_mc", promoter.IsReserved), std::pair("balloon_mc", promoter.IsAllowJoinAfterStart)}) {
    const auto clip = AsMovieClip(piece, mark);
    clip->visible = isShown;
    // The marks lie over the thumbnail and would otherwise catch its taps.
    clip->mouseEnabled = clip->mouseChildrenEnabled = false;
  }
  Place(*plate, FriendText(promoter.Area->Promoter.Username, ColorUtils::HexToColor(0xFFF3C7)), -100, -34);
  Place(*plate, FriendText(promoter.TermText, promoter.TermColor), -100, 2);
}

// --- While he takes part in one

CustomBattleTopActiveTermView::CustomBattleTopActiveTermView(const TopPageInfo& page, TopActions actions)
    : AbstractTopView("CustomBattleTopActiveTermView", page, std::move(actions)) {
  // The order depends on the role. A promoter sees the own tournament in a frame at the top, then
  // the border, then the joining part; a participant sees the joining part, with the cell inside
  // it, and then the border.
  const bool isPromoter = page.info.JoinAs == CustomBattleJoinAs::PROMOTER;
  const auto own = AsMovieClip(Asset(), "promoterFrame_mc"), join = AsMovieClip(Asset(), "joinFrame_mc"),
             border = AsMovieClip(Asset(), "border_mc"), title = AsMovieClip(join, "title_mc");
  float y = 0;
  own->visible = isPromoter;
  if (isPromoter) {
    const float top = BottomOf(*own) + GAP;
    // AddCell returns the cell already filled and scaled, so its height can be used at once; 65
    // more is left beneath it inside the frame.
    const float height = top + AddCell(*own, top, page)->height() + 65;
    AddFrameBehind(*own, height, BLUE);
    own->y = 0;
    y = height;
    border->y = y;
    y += border->height();
  }
  float bottom = title->y + title->height();
  // The gap enters twice, once for where the cell goes and once in the new bottom. From a title
  // ending at 80, a cell 500 high goes to 100 and the bottom becomes 600, which puts the
  // reservation button at 630.
  if (!isPromoter) bottom += GAP + AddCell(*join, bottom + GAP, page)->height();
  bottom = AddReservationButton(*join, AsMovieClip(join, "reservation_btn"), bottom + 30, page) + 50;
  AddFrameBehind(*join, bottom, RED);
  join->y = y;
  y += bottom;
  if (!isPromoter) {
    border->y = y;
    y += border->height();
  }
  AddReward(y);
}

std::shared_ptr<DisplayObject> CustomBattleTopActiveTermView::AddCell(DisplayObjectContainer& section, float y,
                                                                      const TopPageInfo& page) {
  // The index that the cell passes to its callbacks is ignored, as there is just this one cell.
  const auto cell =
      std::make_shared<CustomBattleCell>([this](int) { actions_.move(Content::CUSTOM_BATTLE_BATTLE_TERM); },
                                         [this](int) { actions_.move(Content::CUSTOM_BATTLE_MEMBER_LIST); });
  Place(section, AddDestroyableItem(cell), FRAMED_CELL_X, y);
  Scale(*cell, FRAMED_CELL_SCALE);
  cell->Update(page.now, *page.info.BattleArea);
  return cell;
}

}  // namespace game
