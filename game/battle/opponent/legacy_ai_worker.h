// The search of the computer opponent: the hand card whose skills promise most, on a legal cell by chance.
#pragma once

#include <memory>

#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/place_command.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/fwd.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class LegacyAIWorker {
 public:
  // Copies what the search needs of the battle, so that DoWork may run on any thread while the battle goes on.
  // With a custom order the cards' PutIndex counts, too.
  LegacyAIWorker(const GameMaster& gameMaster, bool hasCustomOrder, LegacyRandom random = {});
  ~LegacyAIWorker();

  // The placement for the side whose turn it is. Throws when it has none.
  PlaceCommand DoWork();

 private:
  BattleCardPtr ChooseCard();
  float EntryScore(const BattleCardPtr& card);
  Location ChooseCell(const BattleCard& card);
  std::string PieceId(const BattleCard& card);

  std::unique_ptr<GameMaster> gm_;
  const Region currentRegion_;
  const BattleDeck& deck_;
  const bool hasCustomOrder_;
  LegacyRandom random_;

  // As they stood before the trials: each one begins with them.
  const TurnStateMachine machine_;
  const SkillActivityRegistry activity_;
  const SkillLocationRegistry locations_;
};

// For trial placements on another thread: hands and HP are its own, so the battle may go on meanwhile.
std::unique_ptr<GameMaster> CopyWithDecks(const GameMaster& gameMaster);

}  // namespace game
