/*
 * Matches a font name against four known faces when the component is enabled, and writes the
 * result into the text on the same object.
 */
#include "game/ui/widgets/texts/dynamic_fonts.h"

#include "engine/canvas/canvas_element.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

const char* DynamicNamedFonts::GetFont(std::string_view fontName) {
  for (const char* font : {FontFace::RODIN, FontFace::MODEMIN, FontFace::MARVERICK, FontFace::MARVERICK_ITALIC})
    if (fontName == font) return font;
  return nullptr;
}

void DynamicFont::OnEnable() {
  auto* text = Object().GetComponent<CanvasText>();
  if (!text) return;
  // The name is read only here, so a change to it shows at the next enabling.
  const char* font = DynamicNamedFonts::GetFont(fontName);
  text->font = font ? font : "";
}

}  // namespace game
