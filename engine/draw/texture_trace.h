// What painters know of a texture: whether it still looks as it did, and its copy on a graphics card.
#pragma once

#include <cstdint>

#include "engine/draw/texture.h"

namespace engine {

struct TextureTrace final : Texture::Companion {
  uint64_t look = 0;     // no two pictures ever had the same, and each change gives a new one
  unsigned version = 0;  // the texture's, to which that belongs
  std::unique_ptr<Texture::Companion> onCard;

  static TextureTrace& Of(const Texture& texture);
};

// In place of Texture::Changed, where only pixels were written that nobody has drawn from yet: the look stays.
void TellExtended(Texture& texture);

}  // namespace engine
