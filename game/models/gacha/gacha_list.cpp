/*
 * Builds the list of gachas from one answer of the server and looks entries up in it. The entries
 * are shared pointers, so a gacha found here is the very object that other holders see and change.
 * SetMiracleGacha folds several entries into the first of them and takes the others out, after
 * which Find returns null for those.
 */
#include "game/models/gacha/gacha_list.h"

#include <algorithm>

#include "game/models/shared/record_reading.h"

namespace game {

GachaListModel::GachaListModel(const JsonNode& node, const GachaReader& reader)
    : EventCoinList(node["event_coin"], reader.Rewards.Now),
      PurchaseSaleList(node),
      VCItemList(node),
      Status("gacha_status", "gacha_status_message", node) {
  for (const JsonNode& gacha : node["gacha"].Items()) Gachas.push_back(std::make_shared<GachaModel>(gacha, reader));
  const ReadFields read(node);
  read("opened_gacha_ticket_first_get_latest_time", OpenedGachaTicketFirstGetLatestTime);
  read("closed_gacha_ticket_first_get_latest_time", ClosedGachaTicketFirstGetLatestTime);
}

Gacha GachaListModel::Find(std::string_view id) const {
  const auto found = std::ranges::find_if(Gachas, [&](const Gacha& gacha) { return gacha->Id == id; });
  return found == Gachas.end() ? nullptr : *found;
}

Gacha GachaListModel::StartGacha() const {
  const auto found = std::ranges::find_if(Gachas, &GachaModel::IsStartGacha);
  return found == Gachas.end() ? nullptr : *found;
}

bool GachaListModel::MaintenanceDisplayRequired() const {
  return Status.IsMaintenance && !StartGacha();
}

void GachaListModel::SetMiracleGacha(const GachaSetting::IdsOfTribes& ids) {
  const Gacha head = ids.empty() || !ids.front() ? nullptr : Find(*ids.front());
  if (!head || !head->MiracleIds.empty()) return;  // done before: the list is shared
  for (size_t i = 0; i < ids.size(); ++i) {
    const Gacha member = ids[i] ? Find(*ids[i]) : nullptr;
    if (!member) continue;
    head->MiracleIds.push_back(*ids[i]);
    // The face is the position in ids, not the count of members found: if the second is not
    // offered, the faces are 0 and 2.
    head->MiracleFaces.push_back(static_cast<int>(i));
    if (member != head) std::erase(Gachas, member);
  }
}

EventCoin GachaListModel::EventCoinOf(const GachaModel& gacha, double now) const {
  // Null can also mean that no coin is needed, so IsValidGacha looks at EventCoinId before it asks
  // here.
  return gacha.EventCoinId.empty() ? nullptr : EventCoinList.GetCurrentEventCoin(gacha.EventCoinId, now);
}

}  // namespace game
