/*
 * Builds and animates the small rows of factors and addends under a number, and folds them into
 * it. A row changes its own factor or addend when an update routine starts, then redraws its text
 * and pops. The number keeps one row per type, plus at most one sub row that multiplies the first
 * row. To take them in, it reads the rows' factors and addends, stores the new value, and then
 * counts its digits up or down while the rows fade. A fading row spends what it held, so totals
 * have to be read before the fade is built.
 */
#include "game/stage/board/expressions.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/waiting/tween.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {
namespace {

using Align = BitmapFontDisplay::Align;
using Row = Handle<ExpressionDisplay>;

constexpr int ROW_SIZE = 80;
constexpr BasicAnimation::Zoom COUNTING_ZOOM{.begin = 1, .end = 1, .zoom = 1.7f};
// The delay equals that of the fade in ExpressionDisplay::Calc, so digits start to run just as the
// rows start to vanish.
constexpr float COUNT_DELAY = 0.2f, COUNT_TIME = 0.3f;

std::string FactorText(Decimal factor) {
  // A tiny factor must not read as zero: 0.004 gives "x0.01", while a true 0 still gives "x0.00".
  const Decimal least = Decimal(1) / 100;
  return "x" + FixedText((factor != 0 && factor < least ? least : factor.Round(2, Halves::AwayFromZero)).ToDouble(), 2);
}

std::string WholeText(const char* sign, Decimal value) {
  // A negative value gets no prefix, so an addend of -300 is not written with a plus before it.
  return (value < 0 ? "" : sign) + NumberText(DisplayValue(value));
}

NumberStyle StyleOf(ExpressionType type) {
  using enum ExpressionType;
  constexpr std::pair<ExpressionType, NumberStyle> STYLES[] = {{BONUS, NumberStyle::YELLOW84},
                                                               {CONVERT_DAMAGE, NumberStyle::PURPLE84},
                                                               {SP_DAMAGE, NumberStyle::PURPLE84},
                                                               {CONVERT_DRAIN, NumberStyle::STRIPE_PB_84},
                                                               {CONVERT_POISON, NumberStyle::RED_PURPLE84},
                                                               {SP_POISON, NumberStyle::RED_PURPLE84},
                                                               {CONVERT_FIREWALL, NumberStyle::RED_ORANGE84},
                                                               {CONVERT_HEAL, NumberStyle::GREEN84},
                                                               {CONVERT_THUNDERBOLT, NumberStyle::LIGHTYELLOW84},
                                                               {SP_THUNDERBOLT, NumberStyle::LIGHTYELLOW84}};
  for (auto [kind, style] : STYLES)
    if (kind == type) return style;
  return NumberStyle::BLUE84;
}

// Callers can chain an update onto the result without a null check, even when the number shows no
// rows.
ExpressionPtr NoRow() {
  return std::make_shared<NullExpressionDisplay>();
}

}  // namespace

Routine2Ptr IExpressionDisplay::Increment(bool) {
  return Routine2::Empty();
}
Routine2Ptr IExpressionDisplay::Multiplication(Decimal, bool, bool) {
  return Routine2::Empty();
}
Routine2Ptr IExpressionDisplay::Addition(Decimal, bool) {
  return Routine2::Empty();
}

// --- One row

ExpressionDisplay::ExpressionDisplay(NumberStyle style, int size, DValue base, Align align, bool isSubExpression)
    : NumDisp(std::make_shared<BitmapFontDisplay>(style, align, 0.9f)),
      numDispContainer_(AddChild(std::make_shared<DisplayObjectContainer>())),
      isSubExpression_(isSubExpression),
      base_(base) {
  NumDisp->name = isSubExpression ? "SubExpression" : "Expression";
  NumDisp->SetSize(static_cast<float>(size));
  NumDisp->y = -NumDisp->Size() / 2;
  numDispContainer_->AddChild(NumDisp);
  ResetDisp();
  // Hidden until the first update or count, since there is no text yet.
  visible = false;
}

void ExpressionDisplay::Destroy() {
  // Stops the running animation before the displays it moves are destroyed.
  Play(nullptr);
  NumDisp->Destroy();
  Display::Destroy();
}

void ExpressionDisplay::SetAlign(Align align) {
  NumDisp->align = align;
  // Text already written is set again so that it is laid out with the new alignment.
  if (!text_.empty()) Write(text_);
}

void ExpressionDisplay::Write(std::string text) {
  text_ = std::move(text);
  NumDisp->SetString(text_);
}

void ExpressionDisplay::ResetDisp() {
  const float size = NumDisp->Size();
  // Undoes the climb of a fade. At size 80 a normal row rests at 32 and a sub row at 104, one line
  // lower.
  numDispContainer_->y = size / 2 - 8 + (isSubExpression_ ? size - 8 : 0);
  numDispContainer_->alpha = 1;
}

Routine2Ptr ExpressionDisplay::Play(Routine2Ptr anim) {
  if (const Routine2Ptr before = std::exchange(anim_, anim)) before->Stop();
  // A fade that is cut short must not leave the row marked as calculating, or Calc would refuse it
  // from then on.
  isCalcurating_ = false;
  return anim;
}

Routine2Ptr ExpressionDisplay::Update(std::function<std::string(ExpressionDisplay&)> change) {
  return Routine2::Lazy([self = Row(this), change = std::move(change)] {
    if (!self) return Routine2::Empty();
    // The update count is not reset by Calc, so the choice of sound moves on over the row's whole
    // life.
    AudioManager::PlayAudioEvent(SE::GetPieceCountSE(++self->updates_));
    self->ResetDisp();
    self->Write(change(*self));
    self->visible = true;
    self->alpha = self->scaleX = self->scaleY = 1;
    const auto pop = [body = self->numDispContainer_](float more) { body->scaleX = body->scaleY = 1 + more / 2; };
    // Sets the enlarged scale of 1.5 at once; the tween then brings it back to 1.
    pop(1);
    return self->Play(Tween::Create(1, 0, 0.3f, 0, Easing::easeOutBack)->OnUpdate(pop)->ToRoutine());
  });
}

// A row is seen from its first change on, whatever its caller wishes for the time before.
Routine2Ptr ExpressionDisplay::Increment(bool) {
  return Update([](ExpressionDisplay& row) {
    // Increments multiply the factor: the third one on a fresh row shows x3, and on a row of
    // factor 2 it shows x6.
    ++row.increments_;
    return WholeText("x", row.Times());
  });
}

Routine2Ptr ExpressionDisplay::Multiplication(Decimal dest, bool, bool isInt) {
  return Update([=](ExpressionDisplay& row) {
    row.times_ *= dest;
    return isInt ? WholeText("x", row.Times()) : FactorText(row.Times());
  });
}

Routine2Ptr ExpressionDisplay::Addition(Decimal dest, bool) {
  return Update([=](ExpressionDisplay& row) { return WholeText("+", row.plus_ += dest); });
}

Routine2Ptr ExpressionDisplay::CountUp(Decimal dest) {
  return Routine2::Lazy([self = Row(this), dest] {
    if (!self) return Routine2::Empty();
    self->ResetDisp();
    self->visible = true;
    const Decimal begin = self->Times();
    // The factor is final from here on; only the text lags behind. From 1.5 with dest 2, the way
    // is 1.5 and half the time shows "x2.25".
    self->times_ *= dest;
    const auto count = [self, begin, way = self->Times() - begin](float share) {
      if (self) self->Write(FactorText(begin + way * static_cast<int>(share * 1000) / 1000));
    };
    return Routine2::Parallel(BasicAnimation::ZoomUp(self->NumDisp, COUNTING_ZOOM),
                              Tween::Create(0, 1, COUNT_TIME, COUNT_DELAY)->OnUpdate(count)->ToRoutine());
  });
}

Routine2Ptr ExpressionDisplay::Calc() {
  // A hidden, fading or already faded row has nothing to spend, so repeated calls are harmless.
  if (isCalcurating_ || !visible || numDispContainer_->alpha != 1) return Routine2::Empty();
  // Spent at the call, not when the routine plays: base 100 with factor 1.5 and addend 20 becomes
  // 170, and the row is neutral again.
  const DValue before = std::exchange(base_, base_ * Times() + plus_);
  times_ = 1, plus_ = 0, increments_ = 0;
  const Row self = this;
  const auto begin = [self, isUp = base_ >= before] {
    if (self) self->isCalcurating_ = true;
    AudioManager::PlayAudioEvent(isUp ? SE::INCREASE : SE::DECREASE);
  };
  const float rise = NumDisp->Size() * (isSubExpression_ ? 0.1f : 0.05f);
  const auto fade = [body = numDispContainer_, rise](float gone) {
    body->alpha = 1 - gone;
    body->scaleX = body->scaleY = 0.7f * body->alpha;
    body->y -= rise;
  };
  const auto end = [self] {
    if (self) self->isCalcurating_ = false;
  };
  const auto zoom = [self](float scale) {
    if (self) self->scaleX = self->scaleY = scale;
  };
  // The fade scales the inner container and the zoom scales the row itself, so the two do not
  // overwrite each other.
  return Play(Routine2::Parallel(
      Tween::Create(0, 1, 0.2f, 0.2f, Easing::easeInBack)->OnStart(begin)->OnUpdate(fade)->OnComplete(end)->ToRoutine(),
      BasicAnimation::ZoomUp(zoom, {.begin = 1})));
}

// --- A number's rows

void CalculatableDisplay::ShowRowsIn(std::shared_ptr<DisplayObjectContainer> place) {
  ResetExpression();
  place_ = std::move(place);
  // A calculation begun in the former place no longer blocks new ones.
  calculation_.reset();
}

void CalculatableDisplay::ResetExpression() {
  // The list is emptied before its rows are destroyed. In this class, Row is the nested struct,
  // not the handle used above.
  for (const Row& row : std::exchange(rows_, {})) row.display->Destroy();
  if (const auto row = std::exchange(subRow_, nullptr)) row->Destroy();
}

bool CalculatableDisplay::ShowsValue() const {
  return place_ &&
         (DmgVO.Type == HP_ModifierType::STANDARD_ATK || DmgVO.Value_base != 0 || DmgVO.ForceDisplayButZeroValue);
}

bool CalculatableDisplay::HasExpression(ExpressionType type) const {
  return type == ExpressionType::ANY ? !rows_.empty() : std::ranges::find(rows_, type, &Row::type) != rows_.end();
}

// An existing row is returned even if the value is no longer shown; a new one needs a shown value.
ExpressionPtr CalculatableDisplay::GetExpression(ExpressionType type) {
  const auto found = std::ranges::find(rows_, type, &Row::type);
  return found != rows_.end() ? found->display : AddExpression(type);
}

ExpressionPtr CalculatableDisplay::AddExpression(ExpressionType type) {
  if (!ShowsValue()) return NoRow();
  if (const auto found = std::ranges::find(rows_, type, &Row::type); found != rows_.end()) return found->display;
  const auto row = std::make_shared<ExpressionDisplay>(StyleOf(type), ROW_SIZE, DmgVO.Value_base, Align::CENTER, false);
  rows_.push_back({type, place_->AddChild(row)});
  // Relies on the enum keeping these types in one unbroken range.
  const bool isOfSouls = type >= ExpressionType::SP_DAMAGE && type <= ExpressionType::SP_POISON;
  // Rows share one spot, so the second pushes the first to the other side of the centre line.
  if (rows_.size() == 2 && !isOfSouls) {
    rows_[0].display->SetAlign(Align::RIGHT);
    rows_[1].display->SetAlign(Align::LEFT);
  }
  return row;
}

ExpressionPtr CalculatableDisplay::AddSubExpression() {
  if (rows_.empty()) return NoRow();
  if (!subRow_)
    subRow_ = place_->AddChildAt(
        std::make_shared<ExpressionDisplay>(NumberStyle::YELLOW84, ROW_SIZE, 1, Align::CENTER, true), 0);
  return subRow_;
}

bool CalculatableDisplay::IsCalcurating() const {
  // Held weakly: a routine that has been released counts as finished.
  const Routine2Ptr calculation = calculation_.lock();
  return calculation && !calculation->IsEmpty();
}

Routine2Ptr CalculatableDisplay::WaitCalcurating() {
  if (!place_) return Routine2::Empty();
  return WaitWhile("a number's calculation", [self = AsCalculatable()] { return self->IsCalcurating(); });
}

Routine2Ptr CalculatableDisplay::AsCalculation(Routine2Ptr routine) {
  calculation_ = routine;
  return routine;
}

Routine2Ptr CalculatableDisplay::FadeRows() const {
  return ParallelOver(rows_, [](const Row& row) { return row.display->Calc(); });
}

Routine2Ptr CalculatableDisplay::Calc(std::optional<int> maxValue) {
  if (!place_) return Routine2::Empty();
  // The captured pointer keeps this object alive until the routine has started; rows and value are
  // read only then.
  return Routine2::Lazy([this, kept = AsCalculatable(), maxValue] {
    if (IsCalcurating() || rows_.empty() || !ShowsValue()) return Routine2::Empty();
    Decimal times = 1, plus = 0;
    // All factors apply before any addend, whatever the order of rows: 100 with x1.50, x3 and +300
    // gives 750. The sub row is left out, so CalcSub has to come first for it to count.
    for (const Row& row : rows_) times *= row.display->Times(), plus += row.display->Plus();
    if (times == 1 && plus == 0) return FadeRows();
    const DValue value = DmgVO.ForceFinalValue.value_or(DmgVO.Value_base * times + plus);
    // The cap also limits a forced final value.
    return CountTo(maxValue ? std::min<DValue>(*maxValue, value) : value);
  });
}

Routine2Ptr CalculatableDisplay::CalcSub() {
  if (!place_) return Routine2::Empty();
  return Routine2::Lazy([this, kept = AsCalculatable()] {
    if (IsCalcurating() || rows_.empty() || !subRow_) return Routine2::Empty();
    // Copied first, because the sub row's Calc sets its factor back to 1.
    const Decimal times = subRow_->Times();
    if (times == 1) return subRow_->Calc();
    // Changes only the first row, such as x1.50 to x3.00 for a sub factor of 2; the number itself
    // waits for Calc.
    return AsCalculation(Routine2::Parallel(rows_.front().display->CountUp(times), subRow_->Calc()));
  });
}

Routine2Ptr CalculatableDisplay::ValueTo(DValue value) {
  if (!place_) return Routine2::Empty();
  const DValue before = DmgVO.Value_base;
  // Stored at the call, so readers see the new value before the count plays. Without a place for
  // rows, the value stays as it was.
  UpdateValue(value);
  return Routine2::Lazy([this, kept = AsCalculatable(), before, value] { return Count(before, value); });
}

Routine2Ptr CalculatableDisplay::CountTo(DValue value) {
  const DValue before = DmgVO.Value_base;
  UpdateValue(value);
  return Count(before, value);
}

Routine2Ptr CalculatableDisplay::Count(DValue from, DValue to) {
  if (!NumDisp) return Routine2::Empty();
  // Building this also spends the rows, so a second Calc finds only neutral factors and cannot
  // apply them twice.
  return AsCalculation(
      Routine2::Parallel(BasicAnimation::ZoomUp(NumDisp, COUNTING_ZOOM),
                         NumDisp->CountUp(DisplayValue(from), DisplayValue(to), COUNT_DELAY, COUNT_TIME), FadeRows()));
}

}  // namespace game
