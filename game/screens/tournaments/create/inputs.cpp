/*
 * Limits what can be typed into the text fields of a tournament form, and shows the choice in its
 * pulldowns. A field takes its limits from a table by its kind: the converter and the greatest
 * length go to the base class, and Validate checks the length once more. A pulldown shows either a
 * text or a row of icons, and both setters go through SetDeckTypes so that neither leaves remains
 * of the other.
 */
#include "game/screens/tournaments/create/inputs.h"

#include "engine/base/text.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {

struct CustomBattleInputView::Rule {
  int maxCount;
  ITextConverter filter;
  bool isMultiline = false;
  TextEntry::Kind keyboard = TextEntry::Kind::Default;
};

const CustomBattleInputView::Rule& CustomBattleInputView::RuleOf(Kind kind) {
  // Indexed by Kind, so the rows must keep the order of that enum: ID is 3 and gets twelve digits
  // and the number pad. The table is static, which keeps the reference in rule_ valid.
  static constexpr Rule RULES[] = {{10, SpaceTextConverter},
                                   {10, HiraganaTextConverter},
                                   {30, SpaceTextConverter, true},
                                   {12, DigitsOf, false, TextEntry::Kind::NumberPad}};
  return RULES[static_cast<std::size_t>(kind)];
}

// The base class is built before rule_ is set, hence the calls of RuleOf in its arguments.
CustomBattleInputView::CustomBattleInputView(std::shared_ptr<MovieClip> asset, Kind kind)
    : InputTextView(std::move(asset), RuleOf(kind).isMultiline, 56, RuleOf(kind).maxCount, TextFormat::LEFT,
                    RuleOf(kind).filter),
      rule_(RuleOf(kind)) {
  keyboardKind_ = rule_.keyboard;
  if (!rule_.isMultiline) InputField().x = InputField().y = 20;
  SetUpButtonControl();
}

bool CustomBattleInputView::Validate() const {
  // Counts UTF-16 units, so a character outside the basic plane counts twice: five of them fill a
  // name of ten.
  return InputTextView::Validate() && Utf16Length(Text()) <= static_cast<std::size_t>(rule_.maxCount);
}

CustomBattleCreatePulldownView::CustomBattleCreatePulldownView(std::shared_ptr<MovieClip> asset,
                                                               std::function<void()> callback)
    : AppDisplayObjectContainer(std::move(asset)) {
  text_ = ChromeParts::Place(*Asset(),
                             ChromeParts::Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 48,
                                                TextFormat::LEFT, GetWidth()),
                             25, 37);
  button_ = AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), std::move(callback)));
  button_->DisabledColor = {0.5f, 0.5f, 0.5f, 1};
}

void CustomBattleCreatePulldownView::SetText(std::string_view text) {
  // Removes the icons, but also writes the text for no choice, so it must come before the real
  // text is set.
  SetDeckTypes({});
  text_->SetText(text);
}

void CustomBattleCreatePulldownView::SetDeckTypes(const std::vector<DeckType>& types) {
  // The exchange leaves icons_ empty for the new icons while the old ones are taken off the asset.
  for (const auto& icon : std::exchange(icons_, {})) icon->RemoveFromParent();
  text_->SetText(types.empty() ? "指定なし" : "");
  // Icons follow one another with a gap of 10: after a first icon 60 wide at 20, the second stands
  // at 90.
  float x = 20;
  for (const DeckType type : types) {
    icons_.push_back(ChromeParts::Place(*Asset(), SelectMenuIconFactory::DeckTypeAt(type), x, 20));
    x += icons_.back()->width() + 10;
  }
}

void CustomBattleCreatePulldownView::SetEnable(bool isEnabled) {
  button_->SetEnabled(isEnabled);
}

}  // namespace game
