/*
 * Gives the cards of a battle their cells in the atlas textures and draws all discs of a texture
 * through one mesh. The table maps a card's unique id to an address, the generator supplies the
 * camera that renders into an atlas, and the PieceAtlas functions own the scene objects and move
 * their patches. A redraw runs from the id through the table to the atlas object and its camera,
 * and ends quietly where one of them is absent. So the table must be filled and InitializeAtlases
 * called before a picture can change. Table and atlas objects are both stage state.
 */
#include "game/stage/board/piece_atlas.h"

#include <algorithm>

#include "engine/draw/renderers.h"
#include "game/base/view/chara_mesh_utils.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/atlas_camera.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

// 4 * 4 = 16 cells in an atlas, so total indices run from 0 to 47 over the three.
constexpr int CELLS = PieceAtlasGenerator::HorizontalNumber * PieceAtlasGenerator::VerticalNumber, ATLASES = 3;

struct Atlases {
  std::array<ObjectRef, ATLASES> objects;
  ~Atlases() { Destroy(); }
  void Destroy() {
    // The array is emptied before the objects are destroyed, so a lookup in the meantime finds no
    // atlas, and a second call, such as the destructor's, has nothing left to do.
    for (const ObjectRef& object : std::exchange(objects, {}))
      if (object) object->Destroy();
  }
};

PieceAtlasCellInfo CellOf(const BattleCard& card, PlayerType type, const PieceAtlasAddress& address) {
  return {card.UqId, card.AssetId, card.Tribe, type, address};
}

// All patches begin as one point, of which nothing is seen.
SceneObject& CreateAtlas(int number, std::shared_ptr<Texture> texture) {
  SceneObject& object = BattleEmbededResourceLoader::Instantiate(BattleEmbededResource::PieceAtlas);
  object.name = "atlas_" + std::to_string(number);
  object.layer = StageLayer::MARKS;
  auto& renderer = object.GetOrAddComponent<MeshRenderer>();
  // A mesh of its own, because patches are added to it and later moved for this atlas alone.
  renderer.SetSharedMesh(std::make_shared<Mesh>());
  // Patches are added in cell order, so that of cell n starts at vertex n * VSIZE; SyncVertices
  // relies on it. Cell 6 takes its picture from column 6 % 4 = 2, row 6 / 4 = 1.
  for (int cell = 0; cell < CELLS; ++cell) {
    const auto uvs = CharaMeshUtils::LoadUV(cell % PieceAtlasGenerator::HorizontalNumber,
                                            cell / PieceAtlasGenerator::HorizontalNumber);
    PieceAtlas::AddPatch(*renderer.SharedMesh(), {}, uvs);
  }
  // The texture set here is also the one GetRenderTextureCamera later takes from the material as
  // its target.
  renderer.OwnMaterial().SetMainTexture(std::move(texture));
  return object;
}

// The common path of all changes to one picture. The change is applied during the call, so callers
// may capture by reference, and the camera renders once afterwards to bring it into the texture.
template <class Change>
void ChangeCell(const std::string& uniqueId, Change change) {
  const PieceAtlasAddress address = PieceAtlas::GetAddress(uniqueId);
  RenderTextureCamera* camera =
      address.HasCell() ? PieceAtlasGenerator::GetRenderTextureCamera(address.AtlasName) : nullptr;
  if (!camera) return;
  change(*camera, address.AtlasCellIndex);
  camera->Rendering();
}

}  // namespace

// --- The table

PieceAtlasTable& PieceAtlasTable::Instance() {
  return StageState<PieceAtlasTable>();
}

PieceAtlasTable::Cells PieceAtlasTable::InitializeAtlasMap(PlayerType type, const BattleCardList& cards, bool firstPlay,
                                                           bool isPvP) {
  const bool isPlayers = type == PlayerType::PLAYER;
  // Enemies start at 16, the first cell of atlas 2, or at 17 where one is left free. From 17 on,
  // the sixteenth enemy gets 17 + 15 = 32, which is cell 0 of atlas 3; this is why such battles
  // need a third atlas.
  const int start = isPlayers ? 0 : isPvP || firstPlay ? CELLS : CELLS + 1;  // a helper may need the one between
  Cells cells;
  for (const BattleCardPtr& card : cards) {
    // The first battle uses finished atlases, so the card itself says where its picture lies.
    // Elsewhere the order in the deck decides.
    const int index = firstPlay ? card->AtlasIndex() : static_cast<int>(cells.size());
    cells.push_back(CellOf(*card, type, GetAddressByTotalIndex(start + index)));
  }
  return (isPlayers ? PlayerAtlasTable : EnemyAtlasTable) = cells;
}

// Reuses the cells of the previous enemies, so the table never grows here. With old pictures A and
// B and new cards B and D, B keeps its cell, D takes that of A, and only D is returned for
// drawing.
PieceAtlasTable::Cells PieceAtlasTable::UpdateEnemyPieceAtlasList(const BattleCardList& cards) {
  Cells old = std::exchange(EnemyAtlasTable, {}), drawn;
  BattleCardList remaining;
  for (const BattleCardPtr& card : cards) {
    const auto same = std::ranges::find(old, card->AssetId, &PieceAtlasCellInfo::AssetID);
    if (same == old.end()) {
      remaining.push_back(card);
      continue;
    }
    EnemyAtlasTable.push_back(CellOf(*card, PlayerType::OPPONENT, same->Address));
    // A reused cell is taken out of the old list, so that a second card with the same picture
    // cannot claim it too.
    old.erase(same);
  }
  // Cards without a match take the left-over cells in order. If there are more cards than cells,
  // the rest get none, and later calls for them are ignored.
  for (std::size_t i = 0; i < std::min(remaining.size(), old.size()); ++i)
    drawn.push_back(CellOf(*remaining[i], PlayerType::OPPONENT, old[i].Address));
  EnemyAtlasTable.insert(EnemyAtlasTable.end(), drawn.begin(), drawn.end());
  return drawn;
}

// The pointer leads into one of the vectors and holds only until that table is changed.
PieceAtlasCellInfo* PieceAtlasTable::Find(const std::string& uniqueId) {
  for (Cells* cells : {&PlayerAtlasTable, &EnemyAtlasTable})
    if (const auto found = std::ranges::find(*cells, uniqueId, &PieceAtlasCellInfo::UniqueID); found != cells->end())
      return &*found;
  return nullptr;
}

// Keeps the entry in step with what is really drawn, since UpdateEnemyPieceAtlasList compares
// asset ids to decide which cells may stay.
void PieceAtlasTable::OverrideAssetId(const std::string& uniqueId, const std::string& assetId) {
  if (PieceAtlasCellInfo* cell = Find(uniqueId)) cell->AssetID = assetId;
}

// Index 37 gives 37 / 16 + 1 = 3, so ATLAS_3, and cell 37 % 16 = 5. Outside 0 to 47 the name is
// UNKNOWN, and HasCell is false whatever the cell number says.
PieceAtlasAddress PieceAtlasTable::GetAddressByTotalIndex(int totalIndex) {
  const bool exists = totalIndex >= 0 && totalIndex < ATLASES * CELLS;
  return {exists ? static_cast<AtlasName>(totalIndex / CELLS + 1) : AtlasName::UNKNOWN, totalIndex % CELLS};
}

PieceAtlasAddress PieceAtlasTable::GetAtlasAddressByCardUqId(const std::string& uniqueId) {
  const PieceAtlasCellInfo* cell = Find(uniqueId);
  return cell ? cell->Address : PieceAtlasAddress();
}

// --- The textures

namespace PieceAtlasGenerator {

std::shared_ptr<RenderTexture> CreateEmptyTexture() {
  return std::make_shared<RenderTexture>(TextureWidth, TextureHeight);
}

RenderTextureCamera* GetRenderTextureCamera(AtlasName name) {
  SceneObject* atlas = PieceAtlas::GetAtlasByName(name);
  if (!atlas) return nullptr;
  if (auto* camera = atlas->GetComponent<RenderTextureCamera>()) return camera;
  auto& camera = atlas->AddComponent<RenderTextureCamera>();
  // The cast gives null if the atlas was made with a texture that is not a render texture.
  camera.target =
      std::dynamic_pointer_cast<RenderTexture>(atlas->GetComponent<MeshRenderer>()->OwnMaterial().MainTexture());
  for (std::size_t tribe = 0; tribe < camera.tribeIcons.size(); ++tribe)
    camera.tribeIcons[tribe] = TribeTexture(static_cast<Tribe>(tribe));
  return &camera;
}

std::shared_ptr<Texture> TribeTexture(Tribe tribe) {
  using BattleEmbededResourceLoader::LoadTexture;
  if (tribe == Tribe::GOD) return LoadTexture(BattleEmbededResource::TribeGod);
  if (tribe == Tribe::DEMON) return LoadTexture(BattleEmbededResource::TribeEvil);
  return tribe == Tribe::DRAGON ? LoadTexture(BattleEmbededResource::TribeDragon) : nullptr;
}

std::shared_ptr<Texture> DrawTribeColorToTexture(const Texture& picture, Tribe tribe) {
  constexpr int MARK_SIZE = 80, MARK_RIGHT = 34, MARK_DOWN = 10;
  constexpr float ALWAYS_KEPT = 0.5f, REPLACED_BELOW = 0.3f;
  const auto marked = picture.Copy(0, 0, picture.Width(), picture.Height());
  // The name has to travel with the copy, because RedrawAtlasCell records a texture's name as the
  // card's asset id.
  marked->SetName(picture.Name());
  const auto mark = TribeTexture(tribe);
  if (!mark) return marked;
  // For a picture of 256 x 256 the mark starts at x = (256 - 80) / 2 + 34 = 122 and y = 256 / 4 -
  // 10 = 54.
  const int left = (picture.Width() - MARK_SIZE) / 2 + MARK_RIGHT, bottom = picture.Height() / 4 - MARK_DOWN;
  for (int y = 0; y <= MARK_SIZE; ++y)
    for (int x = 0; x <= MARK_SIZE; ++x) {
      const Color p = picture.GetPixel(left + x, bottom + y), q = mark->GetPixel(x, y);
      // The picture's alpha decides: at 0.6 its pixel stays, at 0.2 the mark's pixel replaces it.
      // Pixels are read from the original, so those already written have no influence.
      if (p.a >= ALWAYS_KEPT) continue;
      const Color edge = q.a > 0.5f ? Color{q.r - p.r, q.g - p.g, q.b - p.b, q.a - p.a} : Color{0, 0, 0, 0};
      marked->SetPixel(left + x, bottom + y, p.a < REPLACED_BELOW ? q : edge);
    }
  return marked;
}

}  // namespace PieceAtlasGenerator

// --- The meshes

namespace PieceAtlas {

void AddPatch(Mesh& mesh, const Patch& vertices, const std::array<Vector2, VSIZE>& uvs) {
  // Must run before the vertices are inserted, since the mesh's present size is the base of the
  // indices. Row offsets go from 0 to 16 in steps of two, nine quads of two triangles. A full
  // atlas has 16 * 20 = 320 vertices, well within 16 bits.
  for (std::size_t row = mesh.vertices.size(); row + 2 < mesh.vertices.size() + VSIZE; row += 2)
    for (std::size_t corner : {2, 3, 1, 2, 1, 0}) mesh.triangles.push_back(static_cast<uint16_t>(row + corner));
  mesh.vertices.insert(mesh.vertices.end(), vertices.begin(), vertices.end());
  mesh.uvs.insert(mesh.uvs.end(), uvs.begin(), uvs.end());
}

bool IsPrepared() {
  const bool needsThird = !CurrentScene().IsGameModePvP() && !CurrentScene().IsGameModeFirstPlay();
  const auto& objects = StageState<Atlases>().objects;
  return objects[0] && objects[1] && (objects[2] || !needsThird);
}

void InitializeAtlases(std::shared_ptr<Texture> texture1, std::shared_ptr<Texture> texture2,
                       std::shared_ptr<Texture> texture3) {
  const std::shared_ptr<Texture> textures[] = {std::move(texture1), std::move(texture2), std::move(texture3)};
  auto& objects = StageState<Atlases>().objects;
  // Atlas i gets the number i + 1, which matches the values of AtlasName. A missing texture leaves
  // its place empty.
  for (int i = 0; i < ATLASES; ++i)
    if (!objects[i] && textures[i]) objects[i] = &CreateAtlas(i + 1, textures[i]);
}

Routine2Ptr GetFirstPlayAtlasBundle(std::function<void(std::shared_ptr<Texture>, std::shared_ptr<Texture>)> callback) {
  return Routine2::Lazy([callback = std::move(callback)] {
    const auto player = AssetBundleUtils::LoadBattleBoardAtlas("atlas_opbattle_player");
    const auto enemy = AssetBundleUtils::LoadBattleBoardAtlas("atlas_opbattle_enemy");
    // Runs after both bundle routines have ended, as the assets are fetched from them here.
    const auto report = [=] { callback(player->GetAsset<Texture>(), enemy->GetAsset<Texture>()); };
    return Routine2::Serial(player, enemy, Routine2::Func(report));
  });
}

// UNKNOWN becomes index -1 and gives null, as does an atlas not created yet or already destroyed.
SceneObject* GetAtlasByName(AtlasName name) {
  const int index = static_cast<int>(name) - 1;
  return index >= 0 && index < ATLASES ? StageState<Atlases>().objects[index].Get() : nullptr;
}

PieceAtlasAddress GetAddress(const std::string& uniqueId) {
  return PieceAtlasTable::Instance().GetAtlasAddressByCardUqId(uniqueId);
}

void SyncVertices(const PieceAtlasAddress& address, const Patch& guide, const Transform& place) {
  SceneObject* atlas =
      address.HasCell() && address.AtlasCellIndex < CELLS ? GetAtlasByName(address.AtlasName) : nullptr;
  if (!atlas) return;
  // Cell 3 owns the vertices 60 to 79; the check of the cell number above keeps the pointer inside
  // the mesh. The small lift is added before the transform, so it turns and scales with the disc.
  Vector3* patch = &atlas->GetComponent<MeshRenderer>()->SharedMesh()->vertices[address.AtlasCellIndex * VSIZE];
  // An atlas stands at the origin of the world.
  for (const Vector3& vertex : guide) *patch++ = place.ToWorld(vertex + Vector3{0, 0.01f, 0});
}

void RedrawAtlasCell(const std::string& uniqueId, std::shared_ptr<Texture> texture, Tribe tribe) {
  if (!texture) return;
  PieceAtlasTable::Instance().OverrideAssetId(uniqueId, texture->Name());
  ChangeCell(uniqueId, [&](RenderTextureCamera& camera, int cell) { camera.SetCharaIcon(cell, texture, tribe); });
}

void SetIce(const std::string& uniqueId) {
  ChangeCell(uniqueId, [](RenderTextureCamera& camera, int cell) { camera.SetIce(cell); });
}

void RemoveIce(const std::string& uniqueId) {
  ChangeCell(uniqueId, [](RenderTextureCamera& camera, int cell) { camera.RemoveIce(cell); });
}

// Switches off the renderers alone. Objects and meshes remain, so patches can still be moved while
// hidden.
void SetVisibleAll(bool isVisible) {
  for (const ObjectRef& atlas : StageState<Atlases>().objects)
    if (atlas) atlas->GetComponent<MeshRenderer>()->SetEnabled(isVisible);
}

// The table keeps its addresses. IsPrepared turns false, and InitializeAtlases can build the
// atlases anew.
void DestroyAtlases() {
  StageState<Atlases>().Destroy();
}

}  // namespace PieceAtlas
}  // namespace game
