/*
 * Keeps the player's challenges and the number of changes left as a local copy of the server's
 * answers: a fetch replaces both, a change replaces one entry and lowers the number.
 */
#include "game/services/data/stock_challenges.h"

#include <algorithm>

#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/server/endpoints.h"

namespace game {

// The pointer leads into the list and must not be kept across SetChallenges.
const StockChallengeModel* StockChallengeUseCase::GetChallenge(int index) const {
  return index >= 0 && index < ChallengeCount() ? &challenges_[static_cast<std::size_t>(index)] : nullptr;
}

void StockChallengeUseCase::SetChallenges(std::vector<StockChallengeModel> challenges, int changeableCount) {
  challenges_ = std::move(challenges);
  changeableCount_ = changeableCount;
}

Task<StockChallengeListModel> StockChallengeUseCase::FetchChallengeList() {
  const StockChallengeListModel list =
      co_await Endpoints::StockChallengeListAPI().SendAsync<ReadNow<StockChallengeListModel>>();
  SetChallenges(list.Challenges, list.ChangeableCount);
  co_return list;
}

Task<StockChallengeModel> StockChallengeUseCase::ChangeChallenge(int index) {
  const int id = challenges_.at(static_cast<std::size_t>(index)).Id;
  Task<StockChallengeModel> asking = SendPaying(Endpoints::StockChallengeChangeAPI(id), [](const JsonNode& data) {
    return StockChallengeModel(data["challenge"], CurrentRewardReader());
  });
  const StockChallengeModel challenge = co_await asking;
  // The list may have been replaced during the wait, so the entry is found again by its old id,
  // not by index.
  const auto old = std::ranges::find(challenges_, id, &StockChallengeModel::Id);
  if (old != challenges_.end()) *old = challenge;
  // Counted only after the answer, so a failed request uses up no change.
  --changeableCount_;
  co_return challenge;
}

void StockChallengeUseCase::MarkAsRead() {
  for (StockChallengeModel& challenge : challenges_) challenge.MarkAsRead();
}

}  // namespace game
