/*
 * Builds value methods out of other value methods. MakeMethodGroup folds the members' amounts into
 * one or leaves the members separate, and MakePipe chains them so that each amount is set as an
 * input of the next method through With. Members are held by shared pointers, and a pipe asks the
 * methods that With returns, not the fed members themselves.
 */
#include "game/battle/skills/method_groups.h"

#include <stdexcept>

#include "game/base/numbers/rounding.h"
#include "game/battle/skills/calc_method.h"

namespace game {
namespace {

// Starts from the first amount, not from 0 or 1, so a single member's amount comes back unchanged.
// Going from the left, 2, 3 and 2 under power give (2^3)^2 = 64, not 2^9. An empty group raises
// when it is evaluated, not when it is built.
template <class Ask, class Combine>
Decimal Fold(const std::vector<CalcMethodPtr>& children, Ask ask, Combine combine) {
  if (children.empty()) throw std::out_of_range("a group of value methods is empty.");
  Decimal result = ask(*children.front());
  for (std::size_t i = 1; i < children.size(); ++i) result = combine(result, ask(*children[i]));
  return result;
}

template <class Combine>
struct OperatorGroup final : CalcMethodGroup {
  OperatorGroup(std::string_view name, std::vector<CalcMethodPtr> children)
      : CalcMethodGroup(name, std::move(children)) {}

  using CalcMethodGroup::Value;
  Decimal Value(ModelVisitor& mVisitor) const override {
    return Fold(
        Children(), [&](const CalcMethod& method) { return method.Value(mVisitor); }, Combine());
  }
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return Fold(
        Children(), [&](const CalcMethod& method) { return method.Value(mVisitor, skill); }, Combine());
  }
};

struct PowerCalcMethodGroup final : CalcMethodGroup {
  explicit PowerCalcMethodGroup(std::vector<CalcMethodPtr> children)
      : CalcMethodGroup("PowerCalcMethodGroup", std::move(children)) {}

  using CalcMethodGroup::Value;
  Decimal Value(ModelVisitor& mVisitor) const override {
    return Fold(
        Children(), [&](const CalcMethod& method) { return method.Value(mVisitor); },
        [](const Decimal& base, const Decimal& exponent) { return KWMath::Pow(base, exponent); });
  }
};

class PipeCalcMethodGroup final : public CalcMethodGroup {
 public:
  PipeCalcMethodGroup(std::vector<CalcMethodPtr> children, std::vector<std::string> inputs)
      : CalcMethodGroup("PipeCalcMethodGroup", std::move(children)), inputs_(std::move(inputs)) {
    if (Children().empty()) throw std::invalid_argument("a pipe has no value method.");
    // Only from the last method on that gets no input is anything worked out.
    for (std::size_t i = 1; i < Children().size(); ++i) {
      // Feeds a trial 0 just to learn whether the method has that input; the copy is dropped. A
      // method beyond the end of `inputs` counts as not fed.
      const bool isFed = i <= inputs_.size() && Children()[i]->With(inputs_[i - 1], 0);
      if (!isFed) begin_ = i;
    }
  }

  const std::vector<std::string>& Inputs() const { return inputs_; }

  using CalcMethodGroup::Value;
  Decimal Value(ModelVisitor& mVisitor) const override {
    return Run([&](const CalcMethod& method) { return method.Value(mVisitor); });
  }
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return Run([&](const CalcMethod& method) { return method.Value(mVisitor, skill); });
  }

 private:
  template <class Ask>
  Decimal Run(Ask ask) const {
    // Of three methods where only the last accepts its input, begin_ is 1: the first is never
    // asked, the second is asked as it stands, and its amount is fed to the third. The constructor
    // has checked every method after begin_, so the name exists and With may be dereferenced,
    // provided that With accepts by name and not by value.
    Decimal result = ask(*Children()[begin_]);
    for (std::size_t i = begin_ + 1; i < Children().size(); ++i)
      result = ask(*Children()[i]->With(inputs_[i - 1], result));
    return result;
  }

  std::vector<std::string> inputs_;
  std::size_t begin_ = 0;
};

}  // namespace

CalcMethodPtr MakeMethodGroup(char sign, std::vector<CalcMethodPtr> children) {
  // ',' has no case of its own and shares the default with every other sign.
  switch (sign) {
    case '+':
      return std::make_shared<OperatorGroup<std::plus<>>>("PlusCalcMethodGroup", std::move(children));
    case '*':
      return std::make_shared<OperatorGroup<std::multiplies<>>>("MultiCalcMethodGroup", std::move(children));
    case '^':
      return std::make_shared<PowerCalcMethodGroup>(std::move(children));
    default:
      return std::make_shared<IndependentCalcMethodGroup>(std::move(children));
  }
}

// Without children this raises at once, in the constructor.
CalcMethodPtr MakePipe(std::vector<CalcMethodPtr> children, std::vector<std::string> inputs) {
  return std::make_shared<PipeCalcMethodGroup>(std::move(children), std::move(inputs));
}

}  // namespace game
