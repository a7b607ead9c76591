// Prepares ahead of time what a placement shows at once: the piece and the figure of each card, and the pictures in the
// piece atlases.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game {

class GameChara;
class GamePiece;
struct PieceAtlasCellInfo;

// The piece and the figure of one card.
struct CharaAssetPool {
  Handle<GamePiece> Piece;
  Handle<GameChara> Chara;
};

namespace BattleWarmup {

std::map<std::string, CharaAssetPool>& GetPool(int waveId);                             // by the cards' uqids
const CharaAssetPool* RetrieveCharaAssetPool(int waveId, const std::string& cardUqId);  // null: not prepared
void RemoveCharaAssetPool(int waveId, const std::string& cardUqId);                     // the caller then owns both
SceneObject& GetContainer(int waveId);                                                  // where they wait, unseen

// The piece and the figure are taken at the call; the routine brings their pictures.
Routine2Ptr CreateCharaAssetPool(int waveId, const BattleCardPtr& card, Region region, bool isPlayersCard,
                                 bool reqDetailVeiw, GamePiece* gamepiece = nullptr,
                                 bool isPreventedCharaComboSkill = false);
// The entry at once, for a card that nobody has prepared; its pictures follow.
CharaAssetPool RequireCharaAssetPool(int waveId, const BattleCardPtr& card, Region region, bool isPlayersCard);
Routine2Ptr PreInstantiate(int waveId, const BattleCardList& cards, Region region, bool isPlayersCard,
                           bool reqDetailVeiw);
Routine2Ptr WarmupPlayersTurn(const GameMaster& game, bool forceInit);
Routine2Ptr WarmupPlayersTurn_ForPvPGuest(const GameMaster& game);
Routine2Ptr WarmupOpponentsTurn(const GameMaster& game);

void ClearPoolByWaveId_forCharaAndParticles(int waveId);  // the figures go back now, the pieces with the next call
void ReturnOldWavePiece();
void ClearPool();
void DestroyContainer();
void UnloadCharaAssets();
void Destroy();

// --- the atlases
Routine2Ptr AtlasTask(const std::vector<PieceAtlasCellInfo>& cells);  // loads each picture into its cell
Routine2Ptr RenderAtlasTask();

}  // namespace BattleWarmup
}  // namespace game
