/*
 * Reads the stamp sets of both sides and answers which stamp an id stands for. StampsOfSets
 * flattens the sets into a list that remembers page and slot; InjectStampTo fills both lists from
 * it, and GetStamp searches the available ones, so it finds nothing before the injection.
 */
#include "game/models/online/stamp_proxy.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace game {
namespace {

// The guest has the sets from the other client: whatever is malformed is merely no stamp.
std::vector<StampJsonVO> StampsOfSets(const JsonNode& sets) {
  constexpr double MOST_SETS = 1000;
  std::vector<StampJsonVO> stamps;
  for (const JsonNode& set : sets.Items()) {
    const double no = TryReadNumber<double>(set["set_no"].Value()).value_or(0);
    // The range is checked before the cast, because converting a huge number to int is undefined.
    // Pages count from 0: set 3 becomes page 2, while 0, 1001 or unreadable text gives -1.
    const int page = no >= 0 && no <= MOST_SETS ? static_cast<int>(no) - 1 : -1;
    for (int slot = 0; const JsonNode& stamp : set["stamp"].Items()) {
      const std::string id(stamp["stamp_id"].Value());
      const auto action = EnumNamed<BattleUIAction>(ToUpper(stamp["behaviour"].Value()));
      if (!id.empty()) stamps.push_back({id, {page, slot}, action.value_or(BattleUIAction::NONE)});
      // Counts entries without an id too, so the others keep their places: in a set of a, nothing,
      // c, the last one has slot 2.
      ++slot;
    }
  }
  return stamps;
}

}  // namespace

void StampProxy::InjectStampTo(const JsonNode& node, bool owner) {
  const JsonNode& ownSets = node[owner ? "owner" : "opponent"];
  std::ranges::move(StampsOfSets(ownSets), std::back_inserter(OwnerStampList));
  pageNum_ = static_cast<int>(ownSets.Items().size());
  AvailableStampList.clear();
  for (const char* side : {"owner", "opponent"}) {
    for (StampJsonVO& stamp : StampsOfSets(node[side])) {
      // The first stamp with an id wins, so the host's version is kept where both sides bring it.
      if (std::ranges::count(AvailableStampList, stamp.Id, &StampJsonVO::Id) == 0)
        AvailableStampList.push_back(std::move(stamp));
    }
  }
}

// The pointer leads into AvailableStampList, which the next InjectStampTo rebuilds; do not keep it
// beyond that.
const StampJsonVO* StampProxy::GetStamp(std::string_view id) const {
  const auto found =
      std::ranges::find(AvailableStampList, ToLower(id), [](const auto& stamp) { return ToLower(stamp.Id); });
  return found == AvailableStampList.end() ? nullptr : &*found;
}

}  // namespace game
