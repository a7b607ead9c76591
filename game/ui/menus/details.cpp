/*
 * Opens what tells more about a reward, chosen by its concrete type: a card or a tag starts a
 * detail flow, a gacha pack or a profile card box shows its web page, and other rewards open
 * nothing.
 */
#include "game/ui/menus/details.h"

#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"

namespace game {

void RewardDetailViewControllerFactory::Present(const ImmutableRewardModel& reward, AppViewController& controller) {
  if (const auto* item = reward.ToItem<CardReward>(); item && item->Card) {
    Flows::Start(OtherCardDetailFlow{item->Card->Clone()});
  } else if (const auto* tag = reward.ToItem<TagReward>(); tag && tag->Tag) {
    Flows::Start(TagDetailFlow{tag->Tag->Id});
  } else if (const auto* pack = reward.ToItem<GachaPackReward>()) {
    PresentModalWebViewController(controller, {.url = pack->PackDescUrl});
  } else if (const auto* box = reward.ToItem<ProfileCardBoxReward>()) {
    PresentModalWebViewController(controller, {.url = box->DescURL});
  }
}

}  // namespace game
