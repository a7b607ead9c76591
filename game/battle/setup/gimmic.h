// Stage gimmicks: pieces that stand on the board before the first turn, with their skills in force. The board says on
// which cells, and which cards of whose deck they are.
#pragma once

#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class HoroscopeService;

// The part of the battle screen that must know of some gimmicks before they act. Null when nobody watches.
class IGimmicPresentation {
 public:
  virtual ~IGimmicPresentation() = default;
  virtual void InitializeStellarStream(ModelVisitor& mVisitor) = 0;
  virtual void InitializeHoroscope(HoroscopeService& service) = 0;
};

namespace Gimmic {

bool IsPlayersGimmic(const GameBoardCellModel& cell);  // else the opponent's
int GimmicIndex(const GameBoardCellModel& cell);       // the card's place among all of its deck
BattleDeck& GimmicDeck(const GameBoardCellModel& cell, const GameMaster& gameMaster);
Region GimmicRegion(const GameBoardCellModel& cell, const GameMaster& gameMaster);

// Once the sides of the decks are set, and never in online battles.
void SetupGimmicModels(GameMaster& gameMaster, IGimmicPresentation* presentation = nullptr);

// Places one gimmick. The board gets a copy of the card: its skill starts in any case, that of the deck's card does
// not.
void RegisterGimmic(GameMaster& gameMaster, Region region, const BattleCard& card, Location location,
                    IGimmicPresentation* presentation = nullptr);

// Curses that must act in the very first turn.
void SolveFirstTurnCurseEffect(GameMaster& gameMaster);

}  // namespace Gimmic
}  // namespace game
