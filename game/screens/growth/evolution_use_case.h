// What the screens of one evolution share: the card, what it can become, and which materials the player has chosen.
//
// Whoever comes back to the front calls RefreshCards first: it throws when there is nothing left to evolve.
#pragma once

#include <memory>
#include <stdexcept>

#include "engine/run/task.h"
#include "game/models/growth/evolution.h"

namespace game {

struct EvolutionException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class EvolutionCardUseCase : public std::enable_shared_from_this<EvolutionCardUseCase> {
 public:
  const MetaCard& TargetCard() const { return targetCard_; }
  void SetTargetCard(MetaCard card) { targetCard_ = std::move(card); }
  void RefreshCards();

  // --- What it can become. The choices live as long as the check.
  Task<> RetrieveEvolutionCheck();  // nothing while there is one
  const std::shared_ptr<EvolutionCheckModel>& EvolutionCheck() const { return status_.EvolutionCheck; }
  int EvolutionCardCount() const { return EvolutionCheck() ? EvolutionCheck()->EvolutionCardsCount() : 0; }
  const EvolutionCardModel& EvolutionCardAt(int index) const;

  // --- Which cards of the box can evolve now
  Task<> RetrieveCanEvolution();  // nothing while it is known
  EvolutionType GetCanEvolutionType(const std::string& uqId) const { return canEvolution_->GetEvolutionType(uqId); }
  void ClearCanEvolution();

  // --- What happens meanwhile
  void Remove(const MetaCardModel& card);  // it has left the box
  void BoughtEvoItem(const EvoItemModel& item, int buyCount);
  void SetStatusDirty(EvolutionStatusDirtyType type) { status_.Dirty(type); }
  bool IsCanEvolutionStatusChanged() const { return status_.Contains(EvolutionStatusDirtyType::OTHER); }

  // The player's record has the result by the end, whatever has become of the screens.
  Task<EvolutionResultModel> Evolve(int index, bool isGeneralEvolution);

  void Clear();  // all but which cards can evolve

 private:
  MetaCard targetCard_;
  EvolutionStatusModel status_;
  std::shared_ptr<CanEvolutionModel> canEvolution_;
};

}  // namespace game
