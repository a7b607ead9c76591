// What pages of vector widgets have in common: a patterned ground, and a column of the design's width with headings.
#pragma once

#include <algorithm>
#include <string>

#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace gallery {

// In units of the design, 1024 wide and `height` high, with so many headings. It stands in the middle of the screen; on
// a high one its sections move apart.
class Column {
 public:
  static constexpr float FOOTER = 56;  // in which the gallery's pages are turned

  Column(float height, int headings, game::BackgroundStyle style = game::BackgroundStyle::PATTERN_BROWN) {
    using game::LayoutUtils::SCALE_X, game::LayoutUtils::STAGE_H, game::LayoutUtils::STAGE_W;
    game::SwfUtils::AddToDisplayList(std::make_shared<game::BackgroundView>(style), false, game::Layer::BACKGROUND);
    const float free = STAGE_H - FOOTER, scale = std::min(SCALE_X, free / (height + 40));
    sheet.scaleX = sheet.scaleY = scale;
    sheet.x = (STAGE_W - 1024 * scale) / 2;
    gap_ = std::clamp((free / scale - height - 40) / static_cast<float>(headings + 1), 0.0f, 110.0f);
    moved_ = -gap_;
    sheet.y = (free - (height + gap_ * static_cast<float>(headings - 1)) * scale) / 2;
  }

  template <class T>
  std::shared_ptr<T> Add(std::shared_ptr<T> object, float x, float y) {
    object->x = x, object->y = y + moved_;
    return sheet.AddChild(std::move(object));
  }

  std::shared_ptr<engine::TextField> Text(const std::string& text, float x, float y, float size = 24,
                                          int align = engine::TextFormat::LEFT, float width = 960,
                                          const engine::Color& color = game::CorvaneText::COLOR_BROWN_LIGHT) {
    auto field = game::CorvaneText::CreateField(
        game::CorvaneText::CreateFormat(game::CorvaneText::FONT_GOTHIC, color, size, align));
    field->SetWidth(width);
    field->SetText(text);
    field->mouseEnabled = false;
    return Add(field, x, y);
  }

  void Heading(const std::string& text, float y, float x = 40, float width = 944) {
    moved_ += gap_;
    Text(text, x, y, 26, engine::TextFormat::LEFT, width, game::CorvaneText::COLOR_GOLD_YELLOW);
    Plate(x, y + 38, width, 2, game::CorvaneText::COLOR_GOLD_YELLOW.WithAlpha(0.35f));
  }

  std::shared_ptr<engine::MovieClip> Plate(float x, float y, float width, float height, const engine::Color& color) {
    return Add(game::LinkageSWF::CreateRect(width, height, color), x, y);
  }

  // As long as the page is shown.
  void Keep(std::shared_ptr<void> kept) {
    sheet.addEventListener("kept", [kept = std::move(kept)] {});
  }

  engine::DisplayObjectContainer& sheet =
      *game::SwfUtils::AddToDisplayList(std::make_shared<engine::DisplayObjectContainer>());

 private:
  float gap_ = 0, moved_ = 0;
};

}  // namespace gallery
