// The screens of this folder, as they make each other.
#pragma once

#include <memory>

#include "game/ui/frame/app_view_controller.h"

namespace game {

class MutableTopInfoModel;
class ProfileCardChanges;
class ProfileCardList;

ScreenPtr MakeCardEditor(DisplayObjectContainer& container, std::shared_ptr<ProfileCardChanges> changes);
// The editor writes each saved panel back into `cards` at `index`, so the list is shared rather
// than copied and must hold a card there.
ScreenPtr MakePanelEditor(DisplayObjectContainer& container, std::shared_ptr<ProfileCardList> cards, int index);
ScreenPtr MakeBoxList(DisplayObjectContainer& container, std::shared_ptr<MutableTopInfoModel> topInfo);
ScreenPtr MakeLikeReceiveList(DisplayObjectContainer& container);
// Starts at the choosing step; the confirming one is pushed from there.
ScreenPtr MakeItemSale(DisplayObjectContainer& container);
void RegisterSkinCoinShopTop();

}  // namespace game
