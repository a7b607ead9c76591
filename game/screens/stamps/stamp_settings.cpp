/*
 * Finds the stamp on a place, with moves that are not saved yet counted in, and sends the whole
 * arrangement to the server before the local one follows.
 */
#include "game/screens/stamps/stamp_settings.h"

#include "game/services/server/endpoints.h"
#include "game/services/server/request_values.h"

namespace game {

StampPtr StampSettings::At(StampSetIndex index, const StampSetModel::PendingIndexes& pending) const {
  StampPtr found;
  for (const StampPtr& stamp : Stamps.StampList) {
    if (StampSetModel::EffectiveIndex(*stamp, pending) == index) found = stamp;
  }
  return found;
}

Task<> StampSettings::Save(StampSetModel::PendingIndexes changes) {
  std::vector<Endpoints::StampPlace> places;
  for (const StampPtr& stamp : Stamps.StampList) {
    const auto index = StampSetModel::EffectiveIndex(*stamp, changes);
    // A stamp without a place is left out of the list.
    if (index) places.push_back({stamp->Id, index->Set, index->Slot});
  }
  // Set before sending: if SendAsync throws, it stays true, and the top screen reads the settings
  // anew.
  IsInDoubt = true;
  co_await Endpoints::StampSaveAPI(Stamps.SetCount, Stamps.SlotCount, places).SendAsync();
  IsInDoubt = false;
  Stamps.UpdateStampSetIndexes(changes);
}

}  // namespace game
