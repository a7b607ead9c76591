// What the battle takes from the program's own resources (content/templates/resources), and the marks of special cells.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/draw/texture.h"
#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"

namespace game {

NAMED_ENUM(BattleEmbededResource, NONE, AvoidFX, GameChara, GamePiece, CharaThumb, WorldScene, GameBoardView,
           GameBoardCellView, combined, block_base_mesh, block_corner_mesh, AreaBlock1, AreaBlock2, AreaBlock3,
           Aura_mini, Aura, AvoidMark, promotion_lose, TribeGod, TribeEvil, TribeDragon, question, void_mini,
           void_effect, PieceAtlas, puttableCell_slight, puttableCell, puttableCell_skill, puttableCell_combo,
           selectedCell, fbsub, FireBall, Dmg, Star, ComboLine, ComboLineFire, Clear, PieceStar, Smoke, Win);

namespace BattleEmbededResourceLoader {

void Initialize();  // before any view of the battle is made; the others raise std::logic_error without it
void ClearAll();

SceneObject& Load(BattleEmbededResource resource);  // the template; a stand-in where nobody described it
std::shared_ptr<Texture> LoadTexture(BattleEmbededResource resource);  // null where there is none
SceneObject& Instantiate(BattleEmbededResource resource, SceneObject* parent = nullptr);

std::string GetAssetPath(BattleEmbededResource resource);

}  // namespace BattleEmbededResourceLoader

namespace SpecialCellLoader {

Routine2Ptr InitializeExternalResources(std::vector<std::string> assetIds);  // in place of those loaded before
SceneObject* Instantiate(const std::string& assetId);  // null for an empty id; one that was not loaded is reported
void ClearAll();

}  // namespace SpecialCellLoader
}  // namespace game
