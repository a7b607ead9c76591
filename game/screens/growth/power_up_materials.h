// The lists in which the materials of a power-up are picked, from the box and from the bank.
#pragma once

#include "game/models/growth/power_up.h"
#include "game/screens/growth/power_up_view.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

struct PowerUpMaterialsRequest {
  PowerUpMaterialCardBox box;
  std::shared_ptr<const PowerUpCheckModel> check;
  MetaCard card;
  PowerUpMaterials materials;
  std::function<void(PowerUpMaterials)> complete;  // with what he has decided on; leaving the list changes nothing
};

ScreenPtr MakePowerUpMaterials(DisplayObjectContainer& container, PowerUpMaterialsRequest request);

}  // namespace game
