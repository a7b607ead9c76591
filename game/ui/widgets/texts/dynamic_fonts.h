// Fonts of canvas texts by the names that templates give them.
#pragma once

#include <string>
#include <string_view>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

namespace DynamicNamedFonts {
const char* GetFont(std::string_view fontName);  // the face; null for an unknown name
}

// Gives the text on its object that font, or none where the name is unknown.
class DynamicFont : public Component {
 public:
  std::string fontName;
  void CopyFrom(const DynamicFont& original, const Copies&) { fontName = original.fontName; }

 private:
  void OnEnable() override;
};

}  // namespace game
