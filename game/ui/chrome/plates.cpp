/*
 * Puts numbers, captions and buttons onto plates of artwork. Most views are finished by their
 * constructor, which sets a text first and measures it afterwards to place what comes next. The
 * gauge, the remaining time and the maintenance notice take new values later through their own
 * methods. Footers are positioned by Layout, and SetTabBarY then shifts them from there.
 */
#include "game/ui/chrome/plates.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;
using namespace CorvaneText;
using Align = BitmapFontDisplay::Align;

StreakIconView::StreakIconView(long long winCount)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Icon_Streak")) {
  constexpr float LEFT = 57, ROOM = 188, HEIGHT = 38, GAP = 2;
  constexpr float BELOW_DIGITS = 4;  // how much lower than its digits a number's middle is
  const auto number = AddDestroyableItem(
      Number(NumberStyle::YELLOW84I, 37, Align::LEFT, NumberText(winCount), LinkageSWF::COMMON_NUMBER));
  const auto text = AsMovieClip(Asset(), "streak_text");
  // Number and text shrink together when they do not fit, and are not enlarged when they do. With
  // widths of 150 and 100 plus the gap of 2, the ratio is 188 / 252, about 0.75.
  const float ratio = std::min(ROOM / (number->width() + text->width() + GAP), 1.0f);
  // Multiplying keeps the scale that the part already has.
  Scale(*number, number->scaleX * ratio);
  Scale(*text, text->scaleX * ratio);
  // Heights are read after scaling, so both parts are centred at their final size. A number 30
  // high at ratio 1 lands at 4 + 4 = 8.
  Place(*Asset(), number, LEFT, (HEIGHT - number->height()) / 2 + BELOW_DIGITS * ratio);
  Place(*Asset(), text, LEFT + number->width() + GAP * ratio, (HEIGHT - text->height()) / 2 + 0.5f);
}

ContinuousWinPlateView::ContinuousWinPlateView(std::shared_ptr<MovieClip> asset, int streakCount)
    : AppDisplayObjectContainer(std::move(asset)) {
  const auto point = AsMovieClip(Asset(), "streak_point"), text = AsMovieClip(Asset(), "streak_text");
  const auto number =
      Place(*Asset(), AddDestroyableItem(BitmapFontDisplay::Create(NumberStyle::YELLOW84I)), point->x, point->y - 2);
  number->SetSize(40);
  number->SetNum(streakCount);
  Scale(*number, 0.9f);
  // The text follows the scaled number, so this comes after Scale: a number at 40 and 60 wide puts
  // it at 100. Its y stays.
  Place(*Asset(), text, number->x + number->width(), text->y);
}

StatusButton::StatusButton(std::shared_ptr<MovieClip> asset, bool isNew,
                           const std::optional<std::string>& statusMessage, std::function<void()> selected)
    : AppDisplayObjectContainer(std::move(asset)) {
  // Taken before the badge and the label are added, since they could widen the asset.
  const float whole = Asset()->width();
  AddDestroyableItem(ButtonOn(*Asset(), std::move(selected)));
  if (isNew) {
    const auto mark = AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL));
    Place(*Asset(), mark, whole - mark->width() - 20, -5);
  }
  if (!statusMessage) return;
  const auto base = LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "StatusLabelBase");
  // Negative when the label is wider than the button, which still centres it.
  const float left = (whole - base->width()) / 2;
  // The field is as wide as the button but lies inside the label, so left is taken off again. For
  // a button of 300 and a label of 200, left is 50 and the field stands at -45 in the label, which
  // is 5 on the button.
  Place(*base, Field(FONT_MINCYO, COLOR_CREAM, 36, TextFormat::CENTER, whole, *statusMessage), 5 - left,
        base->height() / 2 - 18);
  Place(*Asset(), AddDestroyableItem(std::make_shared<BlinkView>(base)), left, -5)->BlinkAlpha(3, 0, 1);
  AsMovieClip(Asset(), "base_mc")->colorTransform = UIButtonColor::DISABLED_COLOR;
}

ReportButtonView::ReportButtonView(std::function<void()> selected)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::SKARVEL, "ButtonReport")) {
  AddDestroyableItem(ButtonOn(*Asset(), std::move(selected)));
}

GaugeView::GaugeView(std::shared_ptr<MovieClip> bar) : AppDisplayObjectContainer(std::move(bar)) {
  // The text is a child of the view and not of the bar, because UpdateGauge squeezes and hides the
  // bar. Its x is half the bar's width at the time of construction.
  progress_ = Place(
      *this, AddDestroyableItem(Number(NumberStyle::WHITE84B, 32, Align::CENTER, "", LinkageSWF::COMMON_SKILL_ICON)),
      Asset()->width() / 2);
}

void GaugeView::UpdateGauge(long long current, long long total) {
  // The share is held between 0 and 1: 30 of 120 gives 0.25, 150 of 120 gives 1. A total of 0 is
  // not divided by, as any positive current already counts as full. The text below shows the
  // numbers unclamped.
  Asset()->scaleX = current <= 0 ? 0 : current >= total ? 1 : static_cast<float>(current) / static_cast<float>(total);
  Asset()->visible = current > 0;  // not even a hair of it
  progress_->SetString(NumberText(current) + "/" + NumberText(total));
}

RestTimeView::RestTimeView(std::shared_ptr<MovieClip> asset) : AppDisplayObjectContainer(std::move(asset)) {
  const auto digits = BitmapFontDisplay::Create(LinkageSWF::COMMON_SKILL_ICON, NumberStyle::WHITE84B);
  text_ = Place(*Asset(), AddDestroyableItem(digits), AsMovieClip(Asset(), "label_mc")->width() + 5, -1);
  Scale(*text_, 0.4f);
  visible = false;
}

void RestTimeView::Update(std::string_view restTime) {
  text_->SetString(restTime);
  visible = true;
}

TermDetailFooterView::TermDetailFooterView(std::shared_ptr<MovieClip> asset, std::string_view toTimeTitle,
                                           std::optional<double> toTime, double now)
    : AppDisplayObjectContainer(std::move(asset)) {
  // Without an end time there is no period on the left, and the right side reads as ended.
  if (toTime)
    Place(
        *Asset(),
        Field(FONT_GOTHIC, ColorUtils::HexToColor(0xE7DFCB), 30, TextFormat::LEFT, 800, EndText(*toTime, toTimeTitle)),
        25, 5);
  Place(*Asset(),
        Field(FONT_GOTHIC, COLOR_YELLOW_BASIC, 30, TextFormat::RIGHT, 365, toTime ? RestText(now, *toTime) : "終了"),
        620, 5);
}

MaintenanceView::MaintenanceView(std::string_view title, std::string_view message, float maxWidth) {
  constexpr Color COLOR = ColorUtils::HexToColor(0xF7E9BA);
  AddAsset();
  // Everything is laid out around x 0, so that SetContentRect can centre the asset by its x alone.
  Place(*Asset(), Field(FONT_MINCYO, COLOR, 36, TextFormat::CENTER, maxWidth, title), -maxWidth / 2);
  const auto body = Place(*Asset(), CreateField(CreateFormat(FONT_MINCYO, COLOR, 32, TextFormat::CENTER, true, 1.8f)),
                          -maxWidth / 2, 75);
  body->SetWidth(maxWidth);
  body->SetHeight(LayoutUtils::STAGE_H);
  body->SetText(message);

  // A band keeps the words apart from those of the menu behind them.
  constexpr float MARGIN = 40;
  // The height is measured before the band is a child, and index 0 puts it behind the words. The
  // margin counts twice, for 40 above them and 40 below.
  const auto band = Asset()->AddChildAt(
      LinkageSWF::CreateRect(LayoutUtils::PSD_W, Asset()->height() + 2 * MARGIN, ColorUtils::HexToColor(0x15100E)), 0);
  band->x = -LayoutUtils::PSD_W / 2;
  band->y = -MARGIN;
}

void MaintenanceView::SetContentRect(const Rectangle& rect, bool bgEnabled) {
  Scale(*Asset(), rect.width / LayoutUtils::PSD_W);
  Asset()->x = LayoutUtils::STAGE_W / 2;
  // Of the free height, 0.4 goes above the notice: in a rect at 100 and 1000 high, a notice of 500
  // starts at 300. The height depends on the scale, which is therefore set first.
  Asset()->y = rect.y + (rect.height - Asset()->height()) * 0.4f;
  if (!bgEnabled) EndView(background_);
  // A background that exists is kept on repeated calls. It lies behind the asset and outside it,
  // so it is not scaled with it.
  if (bgEnabled && !background_) background_ = AddChildAt(std::make_shared<BackgroundView>(0.7f), 0);
}

BattleRecordView::BattleRecordView(HeaderStyle headerStyle, BaseStyle baseStyle, std::string_view title,
                                   const BattleRecordModel* record)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "BattleRecordPlate")) {
  const auto header = AsMovieClip(Asset(), "header_mc");
  header->gotoAndStop(static_cast<int>(headerStyle));
  // GLORY_MODE has the value 4 but shares frame 2 with ROYAL_BATTLE.
  AsMovieClip(Asset(), "base_mc")->gotoAndStop(baseStyle == BaseStyle::GLORY_MODE ? 2 : static_cast<int>(baseStyle));
  const auto caption = std::make_shared<DropshadowTextView>(
      CreateFormat(FONT_MINCYO, COLOR_CREAM, 40, TextFormat::CENTER), header->width(), header->height());
  Place(*header, AddDestroyableItem(caption), 0, 22)->SetText(title);

  using enum RecordType;
  // Starts one step of 53 early, so the first line lands on 160. For ROYAL_BATTLE_BO3 the totals
  // then stand at 213 and the deck types from 281 to 440; otherwise the totals stand at 160, the
  // types from 228 to 387, and NORMAL adds a last line at 440.
  float top = 160 - 53;
  if (baseStyle == BaseStyle::ROYAL_BATTLE_BO3) AddLine(top += 53, record, GAME);
  AddLine(top += 53, record, TOTAL);
  top += 15;
  for (const RecordType type : {VARIETY, COMBO, CONTROL, BEAT_DOWN}) AddLine(top += 53, record, type);
  if (baseStyle == BaseStyle::NORMAL) AddLine(top + 53, record, NORMAL);
}

void BattleRecordView::AddLine(float top, const BattleRecordModel* record, RecordType type) {
  const auto add = [&](const std::string& text, float right) {
    Place(*Asset(), AddDestroyableItem(Number(NumberStyle::CLASS_BATTLE_RECORD100i, 44, Align::RIGHT, text)), right,
          top);
  };
  // No record gives dashes, which have right edges of their own; a record with no battles gives
  // zeros instead.
  if (!record) {
    for (const float right : {460.0f, 670.0f, 878.0f}) add("-", right);
    return;
  }
  const RecordCount counts = record->GetBattleCount(type);
  // The rate is rounded in tenths of a percent, so whole numbers can print it: 2 wins in 3 battles
  // give 667, shown as 66.7.
  const long tenths = counts.BattleCount > 0 ? std::lround(1000.0 * counts.BattleWonCount / counts.BattleCount) : 0;
  add(NumberText(counts.BattleCount), 530);
  add(NumberText(counts.BattleWonCount), 743);
  add(NumberText(tenths / 10) + "." + NumberText(tenths % 10), 957);
}

// Layout reads base_ without a check, so the clip must contain "base_mc".
AbstractFooterView::AbstractFooterView(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)), base_(AsMovieClip(Asset(), "base_mc")) {}

void AbstractFooterView::Layout() {
  LayoutUtils::FitToStageWidth(*Asset());
  // The base's height is in units of the design, so it is scaled by what FitToStageWidth has just
  // set. On a stage of 1000, a base of 200 at scale 0.5 with a safe area of 30 puts the footer at
  // 870.
  Asset()->y = LayoutUtils::STAGE_H - base_->height() * Asset()->scaleX - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
}

// Moves relative to the present y, so call it once after each Layout; a second call would lift the
// footer again. The 1 makes it overlap the tab bar by one unit.
void AbstractFooterView::SetTabBarY() {
  Asset()->y += 1 - LayoutUtils::TAB_BAR_H;
}

}  // namespace game
