/*
 * Asks the player what to do about a full card box and carries out the answer: the index of the
 * alert's button leads either to the flow that enlarges the box or through a small table to
 * another screen.
 */
#include "game/ui/cards/max_box_slot.h"

#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/growth.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"

namespace game::MaxBoxSlotAlertController {
namespace {

void TakeWayOut(int button, const std::function<void(bool)>& boxExpanded) {
  // The flow takes over `boxExpanded` here, so this branch must not run on to the false at the
  // end, or the caller could be told twice.
  if (button == MaxBoxSlotAlert::ADD_CARD_BOX) return Flows::Start(AddMaxBoxSlotFlow{boxExpanded});
  constexpr std::pair<int, Content::Name> DESTINATIONS[] = {
      {MaxBoxSlotAlert::POWER_UP, Content::CARD_BOX_POWER_UP_TOP},
      {MaxBoxSlotAlert::SALE, Content::CARD_BOX_SALE},
      {MaxBoxSlotAlert::DEPOSIT_CARD_BANK, Content::CARD_BANK_DEPOSIT}};
  for (const auto& [index, content] : DESTINATIONS)
    if (index == button) MainSceneHelper::SelectTab(TabContent::CARD_BOX, content);
  // Reached by every other button, also by one that matches no row; the caller hears false after
  // the tab has been selected.
  boxExpanded(false);
}

}  // namespace

void Confirm(std::function<void(bool)> boxExpanded, std::function<void(int)> buttonChosen) {
  const LoginUserModel& user = UserManager::Instance().User();
  AlertsFactory::CreateMaxBoxSlot(user.CurrentNormalCard, user.CurrentReinforceCard, user.MaxBoxSlot,
                                  [boxExpanded, buttonChosen](const CanvasAlert&, int index) {
                                    TakeWayOut(index, boxExpanded);
                                    if (buttonChosen) buttonChosen(index);
                                  });
}

}  // namespace game::MaxBoxSlotAlertController
