/*
 * Shows a number in groups of digits with its unit to the right. Update sets the number before it
 * places the unit, whose position follows from the width of the digits.
 */
#include "game/ui/players/mission_progress_text.h"

#include "engine/base/text.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/texts/cell_texts.h"

namespace game {

MissionProgressText::MissionProgressText(const Style& style) : AppDisplayObjectContainer(nullptr) {
  std::vector<std::shared_ptr<MovieClip>> units;
  // The first clip has to exist before its frames can be counted. Four frames give four clips, and
  // a single frame still gives one.
  do {
    units.push_back(LinkageSWF::CreateMovieClip(LinkageSWF::MISSION_PROGRESS, style.digitsSymbol));
  } while (std::ssize(units) < units.front()->totalFrames());
  digits_ = AddDestroyableItem(Asset()->AddChild(
      std::make_shared<JPNDigitsText>(units, style.digitsScale, style.numberStyle, style.digitFontSize,
                                      style.digitPaddingRight, style.numberPaddingRight)));
  unit_ = Asset()->AddChild(
      ChromeParts::Field(CorvaneText::FONT_MINCYO, style.unitColor, style.unitFontSize, TextFormat::LEFT, 0));
}

void MissionProgressText::Update(const std::optional<std::vector<int>>& groups, std::string_view unit, bool digitsShown,
                                 float unitY) {
  groups ? digits_->Update(*groups) : digits_->Update();
  digits_->visible = digitsShown;
  unit_->SetText(unit);
  // Reserves a full font size per UTF-16 unit: two kanji at size 30 get 60, where their six UTF-8
  // bytes would give 180. TextWidth relies on this width.
  unit_->SetWidth(unit_->textFormat()->size * static_cast<float>(ToUtf16(unit).size()));
  unit_->x = digitsShown ? digits_->x + digits_->width() : 0;
  unit_->y = unitY;
}

}  // namespace game
