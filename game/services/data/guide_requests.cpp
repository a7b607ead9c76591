/*
 * Sends the guide's requests and builds its models with the reward reader current when the answer
 * is read. The requests about one panel share a builder that names it by guide and panel number.
 */
#include "game/services/data/guide_requests.h"

#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_request.h"

namespace game::GuideAPIRepository {
namespace {

// Flags that are passed replace the default instead of adding to it, so ReceiveReward has to name
// MASTER_CHECK again.
APIRequest About(const char* path, const GuidePanelModel& panel, unsigned flags = APIFlags::MASTER_CHECK) {
  return APIRequest(path, flags).With("guide_no", panel.GuideNo).With("panel_no", panel.PanelNo);
}

}  // namespace

Task<GuideListModel> List() {
  return APIRequest("/guide/list").SendAsync([](const JsonNode& data) {
    return GuideListModel(data, CurrentRewardReader());
  });
}

Task<GuidePanelModel> ClearPanel(const GuidePanelModel& panel) {
  return About("/guide/clearpanel", panel).SendAsync([](const JsonNode& data) {
    return GuidePanelModel(data["panel"], CurrentRewardReader());
  });
}

Task<GuideReceiveRewardModel> ReceiveReward(const GuidePanelModel& panel) {
  const APIRequest request = About("/guide/receivereward", panel, APIFlags::MASTER_CHECK | APIFlags::TRANSACTION);
  return SendPaying(request, [](const JsonNode& data) { return GuideReceiveRewardModel(data, CurrentRewardReader()); });
}

void Link(const GuidePanelModel& panel) {
  // No task is returned, so the caller does not learn whether this arrived.
  About("/guide/link", panel).SendLog();
}

}  // namespace game::GuideAPIRepository
