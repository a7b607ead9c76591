// Of passwords.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// 32 bytes, by PBKDF2 with SHA-256. It takes so long that nobody can try all the words which a person would choose.
std::string SlowHash(std::string_view secret, std::string_view salt);

}  // namespace engine
