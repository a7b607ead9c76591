// Who walks for hours comes to the same screens again and again, and most of that time would go into their pictures.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "engine/draw/texture.h"

namespace drive {

// Copies what it has decoded before. Takes the calls of all threads.
std::shared_ptr<engine::Texture> DecodeOnce(std::span<const uint8_t> file, std::string name);

}  // namespace drive
