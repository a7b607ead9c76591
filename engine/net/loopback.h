// Addresses that never leave this computer: only they may be spoken to in the clear, and no proxy stands before them.
#pragma once

#include <string>
#include <string_view>

namespace engine {

bool IsLoopback(std::string_view url);
std::string Secured(std::string_view url);  // "http://" becomes "https://", unless it is a loopback address

}  // namespace engine
