// The pictures on the discs. Those of all cards of a battle lie in up to three textures of 4 x 4 cells, and each
// texture is drawn as one mesh, whose patches the discs' thumbnails move.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/draw/texture.h"
#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace engine {
struct Mesh;
}

namespace game {

class RenderTextureCamera;

NAMED_ENUM(AtlasName, UNKNOWN = 0, ATLAS_1 = 1, ATLAS_2 = 2, ATLAS_3 = 3);

struct PieceAtlasAddress {
  game::AtlasName AtlasName = game::AtlasName::UNKNOWN;
  int AtlasCellIndex = -1;  // from the top left, row by row

  bool HasCell() const { return AtlasName != game::AtlasName::UNKNOWN && AtlasCellIndex >= 0; }
  bool operator==(const PieceAtlasAddress&) const = default;
};

struct PieceAtlasCellInfo {
  std::string UniqueID, AssetID;
  game::Tribe Tribe = game::Tribe::UNKNOWN;
  PlayerType Type = PlayerType::UNKNOWN;
  PieceAtlasAddress Address;
};

// Which card has which cell. A resumed battle assigns them anew from its decks.
class PieceAtlasTable {
 public:
  using Cells = std::vector<PieceAtlasCellInfo>;

  static PieceAtlasTable& Instance();  // ends with the stage
  static void Destroy() { Instance() = {}; }

  Cells PlayerAtlasTable, EnemyAtlasTable;

  // Both give the cells that have to be drawn.
  Cells InitializeAtlasMap(PlayerType type, const BattleCardList& cards, bool firstPlay, bool isPvP);
  Cells UpdateEnemyPieceAtlasList(const BattleCardList& cards);  // a picture that comes again keeps its cell
  void OverrideAssetId(const std::string& uniqueId, const std::string& assetId);
  static PieceAtlasAddress GetAddressByTotalIndex(int totalIndex);
  PieceAtlasAddress GetAtlasAddressByCardUqId(const std::string& uniqueId);

 private:
  PieceAtlasCellInfo* Find(const std::string& uniqueId);
};

namespace PieceAtlasGenerator {

inline constexpr int HorizontalNumber = 4, VerticalNumber = 4, TextureWidth = 1024, TextureHeight = 1024;

std::shared_ptr<RenderTexture> CreateEmptyTexture();
// Made at the first call, with its target and the tribe marks; null where there is no such atlas.
RenderTextureCamera* GetRenderTextureCamera(AtlasName name);
std::shared_ptr<Texture> TribeTexture(Tribe tribe);  // null for a tribe without a mark
// A copy, in which the mark shows through where the picture is transparent.
std::shared_ptr<Texture> DrawTribeColorToTexture(const Texture& picture, Tribe tribe);

}  // namespace PieceAtlasGenerator

// All by the table's instance. A card without a cell is ignored.
namespace PieceAtlas {

inline constexpr std::size_t VSIZE = 20;  // a strip of nine quads, from the lower left corner upwards
using Patch = std::array<Vector3, VSIZE>;

void AddPatch(Mesh& mesh, const Patch& vertices, const std::array<Vector2, VSIZE>& uvs);

bool IsPrepared();
// Those that exist stay as they are. Versus games and the first battle have no third.
void InitializeAtlases(std::shared_ptr<Texture> texture1, std::shared_ptr<Texture> texture2,
                       std::shared_ptr<Texture> texture3 = nullptr);
Routine2Ptr GetFirstPlayAtlasBundle(
    std::function<void(std::shared_ptr<Texture> player, std::shared_ptr<Texture> enemy)> callback);
SceneObject* GetAtlasByName(AtlasName name);  // with its MeshRenderer
PieceAtlasAddress GetAddress(const std::string& uniqueId);

void SyncVertices(const PieceAtlasAddress& address, const Patch& guide, const Transform& place);
void RedrawAtlasCell(const std::string& uniqueId, std::shared_ptr<Texture> texture, Tribe tribe);
void SetIce(const std::string& uniqueId);
void RemoveIce(const std::string& uniqueId);
void SetVisibleAll(bool isVisible);
void DestroyAtlases();

}  // namespace PieceAtlas
}  // namespace game
