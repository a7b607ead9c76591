// The pictures of a card that a summon or a metamorphosis brings into play: it has no cell in the atlases.
#pragma once

#include <memory>

#include "engine/draw/material.h"
#include "game/battle/fwd.h"

namespace game {

struct CardMaterialCache {
  BattleCardPtr Card;
  std::shared_ptr<Material> Material_Piece = {};  // "Custom/Summon", with PieceAtlasGenerator::DrawTribeColorToTexture
  std::shared_ptr<Material> Material_Chara = {};  // "Custom/Chara"
};

using MetamorphosisMaterialCache = CardMaterialCache;
using SummonMaterialCache = CardMaterialCache;

}  // namespace game
