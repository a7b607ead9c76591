// Pictures that are described as text, shape by shape (content/templates/README.md tells how).
#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/draw/renderers.h"

namespace engine {

// Every picture of a description. A broken one raises a DescriptionError. Its stamps are of other pictures.
std::vector<SpriteImage> DrawPictures(std::string_view source, std::string_view description,
                                      std::span<const SpriteImage> stamps = {});

// The white shapes that every description may use, such as "glow", "star" and "flame". Null for other names.
std::shared_ptr<const SpriteImage> StandardPicture(std::string_view name);

}  // namespace engine
