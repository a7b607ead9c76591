/*
 * Shows an error box through SDL, with no parent window, and ignores whether that worked.
 */
#include "engine/draw/notice_box.h"

#include <SDL.h>

namespace engine {

void ShowNoticeBox(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

}  // namespace engine
