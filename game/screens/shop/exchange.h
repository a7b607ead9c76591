// One exchange, from the tap on goods to what the player gets: whether he may and can pay, how many he wants, the
// request, and its result. It begins as a flow (ShopItemBuyFlow), also from the screens of other features.
#pragma once

namespace game {

void RegisterExchange();

}  // namespace game
