// Numbers of double precision among the preferences: stored times are such.
#pragma once

#include <string_view>

namespace engine {
class Preferences;
}

namespace game::PlayerPrefsUtils {

double GetDouble(const engine::Preferences& preferences, std::string_view key);  // 0 when there is no number
// Kept at once. A disk that refuses is reported, and the value lasts as long as the program.
void SetDouble(engine::Preferences& preferences, std::string_view key, double value);

}  // namespace game::PlayerPrefsUtils
