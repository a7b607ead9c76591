/*
 * Captures the game screen as a whole and compares it, pixel by pixel, with the picture kept from
 * drawing in parts; at the first difference it saves both and raises a Failure.
 */
#include "tools/drive/drawn_twice.h"

#include <algorithm>
#include <span>

#include "engine/base/number_text.h"
#include "engine/draw/window.h"
#include "tools/drive/player.h"

namespace drive {

using namespace engine;

void DrawnTwice::Compare() {
  const int width = GameScreen().Width(), height = GameScreen().Height();
  parts_.Renew(width, height);
  const std::shared_ptr<Texture> whole = GameScreen().Capture();
  const std::span<const Pixel> pixels(whole->Pixels(), static_cast<std::size_t>(width) * height);
  const auto differs = std::ranges::mismatch(pixels, std::span(parts_.Get().Pixels(), pixels.size())).in1;
  if (differs == pixels.end()) return;
  // The pixels lie row by row: in a picture 640 wide, index 1285 is column 5 of row 2.
  const auto place = static_cast<int>(differs - pixels.begin());
  whole->SavePng("whole.png");
  parts_.Get().SavePng("parts.png");
  throw Failure("Drawn in parts, the picture differs at " + NumberText(place % width) + " " +
                NumberText(place / width) + ": see whole.png and parts.png.");
}

}  // namespace drive
