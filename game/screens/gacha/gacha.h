// The gachas: their list, the draws, and what comes with them.
#pragma once

#include <functional>

#include "game/models/gacha/gacha_list.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

void RegisterGachaScreens();

// --- What these screens open of each other

ScreenPtr MakeGachaTop(DisplayObjectContainer& container);

struct GachaDraw {
  enum class Kind { GOLD, PREMIUM, EVENT_COIN, DECK, SUMMER_VACATION, ONE_MORE, CP_CHOICE, START };
  Kind kind;
  game::Gacha gacha;
  int times = 1;                         // 1 or 10
  int button = 0;                        // of the plate: the member of a group, or an answer
  std::function<void()> classRefused{};  // the player's class is not what the list was made for
};

// Draws as soon as it appears, and shows what comes of it.
ScreenPtr MakeGachaDraw(DisplayObjectContainer& container, GachaDraw draw);

}  // namespace game
