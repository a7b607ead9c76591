// The rows below a number that show how it is built: "x1.50", "x3", "+300".
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/setup/display_values.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

enum class ExpressionType : int;

// The factor or addend changes when the routine starts. This one is the row that is none: it does nothing.
class IExpressionDisplay {
 public:
  virtual ~IExpressionDisplay() = default;
  virtual Decimal Times() const { return 0; }
  virtual Routine2Ptr Increment(bool initialVisible);
  virtual Routine2Ptr Multiplication(Decimal dest, bool initialVisible, bool isInt);
  virtual Routine2Ptr Addition(Decimal dest, bool initialVisible);
};
using NullExpressionDisplay = IExpressionDisplay;
using ExpressionPtr = std::shared_ptr<IExpressionDisplay>;  // never null

class ExpressionDisplay : public Display, public IExpressionDisplay {
 public:
  ExpressionDisplay(NumberStyle style, int size, DValue base, BitmapFontDisplay::Align align, bool isSubExpression);

  const std::shared_ptr<BitmapFontDisplay> NumDisp;

  Decimal Times() const override { return increments_ == 0 ? times_ : times_ * increments_; }
  Decimal Plus() const { return plus_; }
  bool IsCalcurating() const { return isCalcurating_; }

  Routine2Ptr Increment(bool initialVisible) override;
  Routine2Ptr Multiplication(Decimal dest, bool initialVisible, bool isInt) override;
  Routine2Ptr Addition(Decimal dest, bool initialVisible) override;
  Routine2Ptr CountUp(Decimal dest);  // multiplies the factor, and counts up to it
  Routine2Ptr Calc();                 // spends factor and addend, and fades away
  void SetAlign(BitmapFontDisplay::Align align);
  void Destroy() override;

 private:
  // `change` gives the new text.
  Routine2Ptr Update(std::function<std::string(ExpressionDisplay&)> change);
  Routine2Ptr Play(Routine2Ptr anim);  // in place of the one before
  void ResetDisp();
  void Write(std::string text);

  const std::shared_ptr<DisplayObjectContainer> numDispContainer_;
  const bool isSubExpression_;
  DValue base_;
  Decimal times_ = 1, plus_ = 0;
  int increments_ = 0, updates_ = 0;
  bool isCalcurating_ = false;
  std::string text_;
  Routine2Ptr anim_;
};

// A number with such rows, which it can take in. One that was given no place for rows has none, and its routines are
// empty.
class CalculatableDisplay {
 public:
  virtual ~CalculatableDisplay() = default;

  DamagePresentationVO DmgVO;
  std::shared_ptr<BitmapFontDisplay> NumDisp;  // null: it shows no number

  bool HasExpression(ExpressionType type) const;
  ExpressionPtr GetExpression(ExpressionType type);  // added where it is missing
  ExpressionPtr AddExpression(ExpressionType type);
  ExpressionPtr AddSubExpression();  // a factor of the first row
  void ResetExpression();

  virtual Routine2Ptr Calc(std::optional<int> maxValue = std::nullopt);
  Routine2Ptr CalcSub();
  Routine2Ptr ValueTo(DValue value);
  bool IsCalcurating() const;
  Routine2Ptr WaitCalcurating();

 protected:
  virtual void UpdateValue(DValue finalValue) = 0;
  virtual std::shared_ptr<CalculatableDisplay> AsCalculatable() = 0;
  void ShowRowsIn(std::shared_ptr<DisplayObjectContainer> place);  // null: no rows from now on
  bool TakesExpressions() const { return place_ != nullptr; }

 private:
  struct Row {
    ExpressionType type;
    std::shared_ptr<ExpressionDisplay> display;
  };
  bool ShowsValue() const;
  Routine2Ptr FadeRows() const;
  Routine2Ptr AsCalculation(Routine2Ptr routine);
  Routine2Ptr CountTo(DValue value);
  Routine2Ptr Count(DValue from, DValue to);

  std::shared_ptr<DisplayObjectContainer> place_;
  std::vector<Row> rows_;
  std::shared_ptr<ExpressionDisplay> subRow_;
  std::weak_ptr<Routine2> calculation_;
};

}  // namespace game
