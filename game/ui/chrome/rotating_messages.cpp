/*
 * Shows lines of text by turns in a single field. The abstract base owns the field, the running
 * index and the timer, and asks its subclass for the lines through Count and LineAt; a subclass
 * stores new content first and then calls Restart. BonusPlateView does its own, simpler rotation.
 * The timers call back into the views, so each Destroy stops them before the base class is torn
 * down.
 */
#include "game/ui/chrome/rotating_messages.h"

#include "game/base/view/layout_utils.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"

namespace game {

using namespace ChromeParts;

namespace {

std::string BonusText(const ImmutableBonusModel& bonus) {
  return bonus.Description + " " + RestText(APIClock::Now(), bonus.ToTime);
}

std::shared_ptr<TextField> LineField(int align, float width) {
  return Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_YELLOW_BASIC, 30, align, width);
}

}  // namespace

AbstractRotationMessageView::AbstractRotationMessageView(std::shared_ptr<DisplayObjectContainer> asset,
                                                         float maxMessageWidth)
    : AppDisplayObjectContainer(std::move(asset)) {
  message_ = Place(*Asset(), LineField(TextFormat::LEFT, maxMessageWidth), messageX_);
}

void AbstractRotationMessageView::SetMessagePosition(float toX, float toY) {
  // messageX_ is the resting place to which each slide returns, so it has to move along with the
  // field.
  message_->x = messageX_ = toX;
  message_->y = toY;
}

void AbstractRotationMessageView::Restart() {
  // New content thus appears at once and from its first line.
  next_ = 0;
  RotateMessage(false);
}

void AbstractRotationMessageView::StartAutoRotation() {
  if (!ExistMultiMessages()) return;
  Restart();
  timer_.Start(TimmingSync::BONUS_INTERVAL, [this] { RotateMessage(true); });
}

void AbstractRotationMessageView::AnimateNextMessage() {
  if (ExistMultiMessages()) RotateMessage(true);
}

void AbstractRotationMessageView::Write(const Line& line) {
  SetColor(*message_, line.color);
  UseHtmlText ? HtmlUtils::SetHtmlText(*message_, line.text) : message_->SetText(line.text);
}

void AbstractRotationMessageView::RotateMessage(bool animating) {
  // next_ just keeps growing and the modulo wraps it: with three lines, 3 % 3 shows the first
  // again. The test for zero guards that modulo, and an empty Line then clears the field.
  const Line line = Count() == 0 ? Line() : LineAt(next_++ % Count());
  // A slide still under way from the last turn would go on moving the field against this one.
  RemoveTweens(message_.get());
  // An unchanged text doesn't slide. Alpha and x are put back because a dropped tween may have
  // left them halfway, and the line is still written since its colour may differ.
  if (!animating || line.text == message_->text()) {
    message_->alpha = 1;
    message_->x = messageX_;
    return Write(line);
  }
  FadeOut(message_.get());
  // The text changes between two slides: out by 60 to the right, then in from -5 to messageX_. The
  // line is captured by copy, as the local is gone by then.
  MoveTo(messageX_ + 60, message_->y, 0.3f, message_.get())->OnComplete([this, line] {
    message_->x = -5;
    Write(line);
    FadeIn(message_.get(), 0.1f);
    MoveTo(messageX_, message_->y, 0.3f, message_.get());
  });
}

void AbstractRotationMessageView::Destroy() {
  timer_.Stop();
  RemoveTweens(message_.get());
  AppDisplayObjectContainer::Destroy();
}

RotationMessageDurationView::RotationMessageDurationView(std::shared_ptr<DisplayObjectContainer> asset, float messageY,
                                                         float totalWidth)
    : AbstractRotationMessageView(std::move(asset), totalWidth) {
  SetMessagePosition(30, messageY);
  // A right-aligned box 300 wide that ends 25 before the edge: for a total width of 966 its x is
  // 641.
  restTime_ = Place(*Asset(), LineField(TextFormat::RIGHT, 300), totalWidth - 25 - 300, messageY);
}

std::shared_ptr<RotationMessageDurationView> RotationMessageDurationView::CreateFooterDurationBar() {
  const auto bar = LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "DurationView");
  return std::make_shared<RotationMessageDurationView>(bar, 5, bar->width());
}

std::shared_ptr<RotationMessageDurationView> RotationMessageDurationView::CreateWithDurationBase(float width,
                                                                                                 float height) {
  const auto strip = std::make_shared<MovieClip>();
  strip->AddChild(LinkageSWF::CreateRect(width, height, {0, 0, 0, 1}));
  return std::make_shared<RotationMessageDurationView>(strip, 3, width);
}

void RotationMessageDurationView::Update(const Color& durationColor, double toTime,
                                         const ImmutableBonusListModel* bonusList) {
  color_ = durationColor;
  toTime_ = toTime;
  bonuses_.clear();
  if (bonusList) bonuses_ = bonusList->List();
  restTime_->SetText(RestText(APIClock::Now(), toTime));
  // Without an end there is no time left to tell, so the field is hidden whatever was written.
  restTime_->visible = toTime > 0;
  Restart();
}

AbstractRotationMessageView::Line RotationMessageDurationView::LineAt(std::size_t index) const {
  // With an end, index 0 is the period and the decrement shifts the others: index 1 becomes 0, the
  // first bonus. Without one the test stops before the decrement, so index 0 is already the first
  // bonus.
  if (toTime_ != 0 && index-- == 0) return {EndText(toTime_, ToTimePrefix), color_};
  return {BonusText(*bonuses_[index]), CorvaneText::COLOR_YELLOW_BASIC};
}

std::shared_ptr<RotationMessageListView> RotationMessageListView::CreateBalloon(
    std::shared_ptr<DisplayObjectContainer> asset) {
  auto balloon = std::make_shared<RotationMessageListView>(std::move(asset), 900);
  balloon->SetMessagePosition(45, 19);
  balloon->UseHtmlText = true;
  return balloon;
}

void RotationMessageListView::Update(std::vector<std::string> messages) {
  messages_ = std::move(messages);
  Restart();
}

BonusPlateView::BonusPlateView(std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BonusPlate")),
      bonuses_(std::move(bonuses)) {
  text_ = Place(*Asset(), LineField(TextFormat::LEFT, Asset()->width()), DESC_X, 27);
  Layout();
  visible = !bonuses_.empty();
  // ShowNext takes a modulo by the number of bonuses, so it must not run on an empty list.
  if (!visible) return;
  ShowNext();
  timer_.Start(ROTATION_INTERVAL, [this] { ShowNext(); });
}

void BonusPlateView::ShowNext() {
  const std::string text = BonusText(*bonuses_[next_++ % bonuses_.size()]);
  // The text includes the time left, so a single bonus stays still until that reads differently.
  if (text == text_->text()) return;
  text_->SetText(text);
  text_->x = DESC_X + 30;
  MoveTo(DESC_X, text_->y, 0.3f, text_.get());
  FadeIn(text_.get(), 0.2f);
}

void BonusPlateView::Layout() {
  const Rectangle& content = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  // Scaled before the width is read for the centring.
  Scale(*Asset(), content.width / LayoutUtils::PSD_W);
  x = content.x + (content.width - Asset()->width()) / 2;
  y = LayoutUtils::NAV_BAR_H - 1;
}

void BonusPlateView::Destroy() {
  StopRotation();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
