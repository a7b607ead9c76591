/*
 * Builds what a cup's screen shows in one term and brings it in. A table gives the term its clip,
 * margin and parts; the constructor fills that clip, adds points, title or footer as the term
 * asks, and then puts the clip into a scroll view above the footer. Title and plate are made
 * invisible, so StartAnimation must follow: it shows the title first and the plate after it. The
 * standing is read once, when the view is made, while the stamina is renewed later.
 */
#include "game/screens/cups/term_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/numbers/number_factory.h"

namespace game {
namespace {

using enum BattleScheduleTerm;
using Align = BitmapFontDisplay::Align;

// The margin is in the units of the design and is scaled later. The flags must fit the clip:
// hasPlate asks it for plate_mc, hasDeckButton for deck_btn.
struct TermLook {
  BattleScheduleTerm term;
  const char* symbol;
  float topMargin;
  bool hasPlate, hasDeckButton;
};

constexpr TermLook LOOKS[] = {{PREPARATION, "CupPreparationTermView", 100, false, true},
                              {BATTLE, "CupBattleTermView", 40, true, false},
                              {TOTALIZATION, "CupTotalizationTermView", 70, false, false},
                              {RESULT, "CupResultTermView", 30, true, false}};

const TermLook& LookOf(BattleScheduleTerm term) {
  return *std::ranges::find(LOOKS, term, &TermLook::term);
}

}  // namespace

CupProgressPlate::CupProgressPlate(std::shared_ptr<MovieClip> asset, const AbstractBattleAreaModel& cup,
                                   BattleScheduleTerm term, std::function<void()> top100)
    : AppDisplayObjectContainer(std::move(asset)),
      left_(AsMovieClip(Asset(), "left_mc")),
      right_(AsMovieClip(Asset(), "right_mc")) {
  const CupTitleId title = BattleAreaHelper::GetProgressCupTitleId(&cup);
  AddStanding(cup, title, term);
  AddTitles(cup, title);
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(left_, "top100_btn"), std::move(top100)));
  Asset()->alpha = 0;
}

void CupProgressPlate::AddStanding(const AbstractBattleAreaModel& cup, CupTitleId title, BattleScheduleTerm term) {
  using namespace BitmapFontDisplayFactory;
  const NumberStyle style = GetRankingStyle(title), winStyle = GetWinCountStyle(title);
  const bool isRanked = title != CupTitleId::UNKNOWN;
  const auto told = [isRanked](std::int64_t value) { return isRanked ? std::optional(value) : std::nullopt; };
  // Each ends at its own distance from the right edge.
  const auto place = [width = left_->width()](float right, float top, float maxWidth, float height) {
    // The box is measured from the right, so its right edge stays put whatever its width. In a
    // half 800 wide the ranking, with right 130 and maxWidth 550, starts at x 120 and ends at 670.
    return Rectangle{width - right - maxWidth, top, maxWidth, height};
  };
  const auto ranking = CreateRanking(*left_, style, told(cup.Ranking), 105, place(130, 80, 550, 120), Align::RIGHT);
  const NumberPtr numbers[] = {
      ranking, CreatePoint(*left_, style, told(cup.Point), 75, place(218, 280, 500, 95), Align::RIGHT),
      CreateWinCount(*left_, winStyle, told(cup.WinCount), 48, place(260, 385, 200, 60), Align::RIGHT),
      CreateWinCount(*left_, winStyle, told(cup.ContinuousWinCount), 48, place(296, 455, 200, 60), Align::RIGHT)};
  for (const NumberPtr& number : numbers) AddDestroyableItem(number);
  AsMovieClip(left_, "base_mc")->gotoAndStop(static_cast<int>(isRanked ? title : CupTitleId::AMATEUR));
  // The rest is for a standing that battles can still change; the RESULT plate ends here, without
  // the provisional mark.
  if (term != BATTLE) return;
  if (!isRanked) ChromeParts::Place(*left_, BattleClip("TextNoCupBattle", LinkageSWF::CUP), 24, 225);
  AddDestroyableItem(Create(*left_, style, "provisional", 48, place(130, 18, 550, 56), Align::RIGHT));
}

// A cup that lacks a title's places shows no bar for it.
void CupProgressPlate::AddTitles(const AbstractBattleAreaModel& cup, CupTitleId title) {
  constexpr float NUMBER_SCALE = 0.52f, ROOM = 165, RIGHT = 115, GAP = 10;
  // Titles count from 1, the highest, down to AMATEUR, and bar n reads threshold n - 1. With title
  // 3, the bars from 3 on are lit on frame 1, while 1 and 2 take frame 2, move 10 down and get
  // numbers at half alpha. Without a title no bar is lit, yet none is moved either.
  for (int n = 1; n <= static_cast<int>(CupTitleId::AMATEUR); ++n) {
    const auto bar = AsMovieClip(right_, "bar_" + NumberText(n) + "_mc");
    const auto band = static_cast<std::size_t>(n - 1);
    bar->visible = band < cup.RankingThresholds.size();
    if (!bar->visible) continue;
    const ImmutableRankingThresholdModel& places = cup.RankingThresholds[band];
    const bool isActive = title != CupTitleId::UNKNOWN && n >= static_cast<int>(title);
    const auto base = AsMovieClip(bar, "base_mc");
    base->gotoAndStop(isActive ? 1 : 2);
    if (title != CupTitleId::UNKNOWN && !isActive) bar->y += 10;

    const auto numbers = bar->AddChild(std::make_shared<DisplayObjectContainer>());
    float x = 0;
    const auto add = [&](const std::string& text, float spacing) {
      const auto number = AddDestroyableItem(BitmapFontDisplayFactory::Create(NumberStyle::WHITE100i, text, spacing));
      ChromeParts::Place(*numbers, number, x);
      x += number->width() + GAP;
    };
    add(NumberText(places.From), 0.9f);
    add("-", 1);
    // The last band is open: places 1 to 100 read "1 - 100", but a last band from 5001 reads "5001
    // -" with nothing after it.
    if (!places.IsLast()) add(NumberText(places.To), 0.9f);
    Scale(*numbers, NUMBER_SCALE, base->width() - ROOM);
    numbers->alpha = isActive ? 1 : 0.5f;
    // Set after Scale, because both lines use the scaled size. The right edge comes to 115 left of
    // the bar's origin whatever the width; at a height of 40, y is 15 + 19 = 34.
    numbers->x = -RIGHT - numbers->width();
    numbers->y = (70 - numbers->height()) / 2 + 19;
  }
}

void CupProgressPlate::StartAnimation(bool animated) {
  Asset()->alpha = 1;
  if (!animated) return;
  AudioManager::PlayAudioEvent(SE::COLOSSEUM_BORDER);
  SlideIn(left_, -1);
  SlideIn(right_, 1);
}

// The halves fly together and bounce off each other.
void CupProgressPlate::SlideIn(const std::shared_ptr<MovieClip>& half, float way) {
  // The present place is taken as home, so the half must be at rest when this is called. It starts
  // one width outside: way -1 puts a half with home 100 and width 800 at -700.
  const float x = half->x, y = half->y;
  half->x += way * half->width();
  MoveTo(x, y, 0.4f, half.get(), 0, false, "easeInExpo")->OnComplete([this, half = half.get(), x, y, way] {
    // Set 10 beyond home on its own side, so a left half with home 100 bounces from 90 to 100. The
    // captured pointer is plain; left_ and right_ own the halves.
    half->x = x + way * 10;
    MoveTo(x, y, 0.2f, half, 0, false, "easeOutBounce");
  });
}

// --- The terms

bool CupTermView::Exists(BattleScheduleTerm term) {
  return std::ranges::find(LOOKS, term, &TermLook::term) != std::end(LOOKS);
}

// The order counts: the points raise topMargin before the scroll view takes it, and the footer
// must exist before its height is taken off the room for scrolling. In terms other than BATTLE
// footer_ is null and takes nothing.
CupTermView::CupTermView(const CupInfoModel& info, BattleScheduleTerm term, const Rectangle& rect,
                         const CupTermActions& actions) {
  const TermLook& look = LookOf(term);
  const AbstractBattleAreaModel& cup = *info.BattleArea;
  const float scale = rect.width / LayoutUtils::PSD_W;
  AddAsset(BattleClip(look.symbol, LinkageSWF::CUP));
  float topMargin = look.topMargin;
  if (look.hasDeckButton) AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "deck_btn"), actions.deck));
  const auto detail = AsMovieClip(Asset(), "detail_btn");
  detail->visible = !look.hasPlate;  // there the bar alone has it
  if (detail->visible) AddDestroyableItem(ChromeParts::ButtonOn(*detail, actions.detail));
  if (look.hasPlate) {
    const auto clip = AsMovieClip(Asset(), "plate_mc");
    plate_ = AddDestroyableItem(std::make_shared<CupProgressPlate>(clip, cup, term, actions.top100));
    Asset()->AddChild(plate_);
  }
  if (term == PREPARATION && cup.Point > 0) topMargin += AddPoints(cup.Point);
  if (term == RESULT) AddTitle(BattleAreaHelper::GetProgressCupTitleId(&cup));
  if (term == BATTLE) AddFooter(info, actions);

  const float height = rect.height - (footer_ ? footer_->BaseHeight() : 0);
  const auto scroll = AddDestroyableItem(std::make_shared<ScrollView>(LayoutUtils::STAGE_W, height, topMargin * scale));
  const auto content = Asset();
  scroll->AddItem(content, scale);
  content->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scale) / 2;
  scroll->SetContentSize(LayoutUtils::STAGE_W, content->height() + 60 * scale, true);
  scroll->y = rect.y;
  // Index 0 puts it below the footer, which was added earlier and has to stay on top.
  AddChildAt(scroll, 0);
}

// The panel stands above the rest; returns how far it reaches up.
float CupTermView::AddPoints(std::int64_t point) {
  // The panel's lower edge stands 80 above the content's origin. A panel 150 high lies at y -230,
  // so 230 is returned and the margin of PREPARATION grows from 100 to 330 before scaling.
  constexpr float BOTTOM = -80, GAP = 6;
  const auto panel = BattleClip("CupColosseumPointView", LinkageSWF::CUP);
  const auto base = AsMovieClip(panel, "base_mc");
  ChromeParts::Place(*Asset(), panel, (LayoutUtils::PSD_W - panel->width()) / 2, BOTTOM - panel->height());
  const auto group = base->AddChild(std::make_shared<DisplayObjectContainer>());
  const float room = base->width() - 60, middle = base->height() / 2;
  const auto icon = group->AddChild(IconFactory::CupPoint_Circle(62));
  const auto number =
      AddDestroyableItem(ChromeParts::Number(NumberStyle::SILVER164, 71, Align::LEFT, NumberText(point) + "P"));
  ChromeParts::Place(*group, number, icon->width() + GAP, (icon->height() - number->height()) / 2);
  Scale(*group, 1, room);
  CentreAt(*group, (room + 60) / 2, middle - 2);
  return -panel->y;
}

void CupTermView::AddTitle(CupTitleId title) {
  const auto detail = AsMovieClip(Asset(), "detail_mc");
  hasTitle_ = title != CupTitleId::UNKNOWN;
  detail->visible = hasTitle_;
  for (const char* part : {"icon_mc", "name_mc"})
    AsMovieClip(detail, part)->gotoAndStop(hasTitle_ ? static_cast<int>(title) : 1);
  title_ = detail;
  if (!hasTitle_) title_ = ChromeParts::Place(*Asset(), BattleClip("TextNotJoinEvent"), detail->x, detail->y);
  title_->alpha = 0;
}

// The dark buttons still take taps: the screen says why.
void CupTermView::AddFooter(const CupInfoModel& info, const CupTermActions& actions) {
  const double now = APIClock::Now();
  const BattleAreaPtr cup = info.BattleArea;
  footer_ = AddDestroyableItem(
      std::make_shared<BattleStartFooterView>(DeckKind::CUP, actions.deck, actions.startBattle, true));
  AddChild(footer_);
  const auto showStamina = [this, cup](double when) {
    footer_->Update(BattleAreaHelper::GetBattleStaminaNow(cup.get(), when), 0);
  };
  showStamina(now);
  const BattleScheduleModel* schedule = BattleAreaHelper::GetScheduleNow(cup.get(), now);
  // The term of this moment, not the one the view was made for: a TRUCE shows the BATTLE view too,
  // and it is here that its start button goes dark.
  const BattleScheduleTerm term = schedule ? schedule->Term : UNKNOWN;
  if (term != BATTLE) footer_->ChangeDarkStartButton(true, true);
  if (!BattleAreaHelper::EditableDeckTerm(cup.get(), now)) footer_->ChangeDarkDeckButton();
  if (info.IsCountLimited()) footer_->ShowBattleCountBaloon(info.GetBattleRestCount(), term);
  // What a battle costs changes once, when the bonus that halves it is over.
  ticks_ = APIClock::RegisterTickEvent([this, cup, showStamina](double when) {
    // While the bonus lasts a tick does nothing. The first one after it writes the new cost and
    // then drops the subscription; with no bonus at all that is the very first tick. The reset
    // comes last, after the captures have been used.
    if (cup->BonusList.ExistHalfStaminaBonusNow(when)) return;
    showStamina(when);
    ticks_ = nullptr;
  });
}

void CupTermView::StartAnimation(bool animated) {
  const auto showPlate = [this, animated] {
    if (plate_) plate_->StartAnimation(animated);
  };
  // A term without a title goes straight to the plate. At rest the title still needs its alpha,
  // which AddTitle left at 0.
  if (!title_ || !animated) {
    if (title_) title_->alpha = 1;
    return showPlate();
  }
  if (!hasTitle_) {
    FadeIn(title_.get(), 0.1f, 0.1f)->OnComplete(showPlate);
    return;
  }
  // The clip's own scale is read before it is shrunk: from 1.5 it starts at 0.3 and grows back to
  // 1.5. The plate waits for the growth, not for the fade.
  const float scale = title_->scaleX;
  Scale(*title_, 0.2f * scale);
  FadeIn(title_.get(), 0.15f, 0.1f);
  ScaleTo(*title_, scale, 0.26f, 0.1f)->OnComplete(showPlate);
}

}  // namespace game
