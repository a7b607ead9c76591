// Pictures out of bundles.
#pragma once

namespace engine {

// Called once at the start of the program: afterwards bundles load Texture and SpriteImage. A sprite's entry in the
// bundle's index may say {"borders":[left, top, right, bottom], "pixelsPerUnit":100}.
void RegisterPictureAssets();

}  // namespace engine
