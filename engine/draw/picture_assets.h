// Pictures out of bundles.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/draw/texture.h"

namespace engine {

using PictureDecoder = std::function<std::shared_ptr<Texture>(std::span<const uint8_t> file, std::string name)>;

// Called once at the start of the program: afterwards bundles load Texture and SpriteImage. A sprite's entry in the
// bundle's index may say {"borders":[left, top, right, bottom], "pixelsPerUnit":100}.
void RegisterPictureAssets(PictureDecoder decode = Texture::Decode);

}  // namespace engine
