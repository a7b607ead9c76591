// What a Vorbis sound says about the tables that its decoder makes.
#pragma once

#include <string_view>

namespace engine {

// False where a few bytes would have the decoder take gigabytes, and for files that hold no sound or several.
bool HasUsualCodebooks(std::string_view file);

}  // namespace engine
