// The shop: packs for money at one tab of its top, and at the other the shops that take coins, medals and cards.
#pragma once

#include <memory>

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class AppViewController;

void RegisterShopScreens();

// Parts of that list.
std::shared_ptr<AppViewController> MakeShopTop(engine::DisplayObjectContainer& container);
void RegisterCardShops();
void RegisterItemShops();
void RegisterCardTrade();
void RegisterSkinGoods();

}  // namespace game
