// Words on the desktop, for a program that has no window of its own.
#pragma once

#include <string>

namespace engine {

// Waits until they are read. Where there is no desktop it does nothing.
void ShowNoticeBox(const std::string& title, const std::string& text);

}  // namespace engine
