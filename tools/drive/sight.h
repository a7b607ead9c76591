// What a player would find on the screen at this moment. Places are pixels from its upper left corner.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/draw/rectangle.h"
#include "engine/draw/texture.h"

namespace drive {

class Sight {
 public:
  // Scripts count places as if the window were 1024 wide, so that they lead through at every size.
  static engine::Vector2 FromUnits(engine::Vector2 place);
  static engine::Vector2 ToUnits(engine::Vector2 place);

  struct Text {
    std::string words;
    engine::Rectangle area;
  };
  // One that a finger can reach.
  struct Control {
    const void* identity;
    std::string name;
    engine::Rectangle area;
    engine::Vector2 place;
  };

  // Each looks when it is first asked, without drawing a pixel: ask before the next frame runs.
  const std::vector<Text>& Texts() const;
  const std::vector<Control>& Controls() const;

  bool Shows(const std::string& words) const;  // as part of a text, or as the name of a control
  // Where to touch the controls with this text or name, from the top left on. Whole texts go before parts of texts.
  std::vector<engine::Vector2> Find(const std::string& words) const;
  std::string Describe() const;
  // Of the control there: what cannot be read because something lies on it, such as a pointing hand.
  std::vector<std::string> CoveredWords(engine::Vector2 place) const;
  bool IsLegible(const std::string& words) const;  // somewhere nothing lies on them
  // What a player would want to read in that picture of this frame and cannot, and why.
  std::vector<std::string> Unreadable(const engine::Texture& picture) const;

 private:
  mutable std::optional<std::vector<Text>> texts_;
  mutable std::optional<std::vector<Control>> controls_;
};

engine::Vector2 MiddleOf(const engine::Rectangle& area);

}  // namespace drive
