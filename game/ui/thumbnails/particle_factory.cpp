/*
 * Creates particle effects by cloning templates by name and putting them on a layer. Most effects
 * for a grade are a pair, one before and one behind a figure, held by a common container. Tables
 * indexed from 1 choose the pair, and keys outside them fall back to a default. Effects for a
 * canvas are built the same way and then scaled, sorted and made visible to its camera.
 */
#include "game/ui/thumbnails/particle_factory.h"

#include <array>

#include "engine/canvas/canvas.h"
#include "engine/draw/renderers.h"
#include "engine/draw/templates.h"
#include "game/base/scene_objects.h"

namespace game::ParticleFactory {
namespace {

constexpr int MASH_GACHA_LAYER = 8, PROFILE_BOX_LAYER = 10;

// What plays before and behind a figure.
struct Splendour {
  std::string_view front, back;
};
constexpr Splendour NO_SPLENDOUR{}, SPLENDOUR_C{"", "Get_C"}, SPLENDOUR_B{"Title_2C", "Get_B"},
    SPLENDOUR_A{"Title_3C", "Get_A"}, SPLENDOUR_S{"Title_4C", "Get_S"};

// `values` begin with that of 1.
template <class Value, class Key>
Value CountedFromOne(Key key, std::initializer_list<Value> values, Value otherwise) {
  // A key of 0 becomes -1 and wraps to a huge unsigned number, so the one comparison catches keys
  // that are too low as well as too high. Key 1 reads the first value.
  const auto place = static_cast<std::size_t>(key) - 1;
  return place < values.size() ? values.begin()[place] : otherwise;
}

// The container is created even if both names are empty, so callers always get an object, if need
// be one without particles.
SceneObject& CreateSplendour(std::string name, const Splendour& splendour, int frontLayer, int backLayer) {
  SceneObject& container = SceneObject::Create(std::move(name));
  CreateParticleByName(splendour.front, frontLayer, &container);
  CreateParticleByName(splendour.back, backLayer, &container);
  return container;
}

// As large as on a screen without a canvas. The canvas has its camera already: only that one sees them, for the others
// stand at the same place.
SceneObject& HangOnCanvas(SceneObject& particles, SceneObject& parent, float scale, int sortingOrder) {
  constexpr float SCREEN_HEIGHT = 11;
  scale *= Canvas::REFERENCE_HEIGHT / SCREEN_HEIGHT;
  particles.SetParent(&parent, false);
  particles.transform.SetLocalScale({scale, scale, scale});
  Canvas* canvas = nullptr;  // the outermost, which has the camera
  // Goes on to the top instead of stopping at the first find, so the last canvas found is the
  // outermost.
  for (SceneObject* above = &parent; above; above = above->Parent())
    if (Canvas* found = above->GetComponent<Canvas>()) canvas = found;
  for (Renderer* part : particles.GetComponentsInChildren<Renderer>(true)) {
    part->sortingOrder = sortingOrder;
    // Adds the layer of each renderer to what the camera draws, for example bit 8 for layer 8. The
    // bits already set stay, and nothing here takes the new one out again.
    if (canvas && canvas->camera) canvas->camera->cullingMask |= 1u << part->Object().layer;
  }
  return particles;
}

}  // namespace

// An empty name means no effect and gives null. Callers that dereference the result must pass a
// name that cannot be empty.
SceneObject* CreateParticleByName(std::string_view name, int layer, SceneObject* container) {
  if (name.empty()) return nullptr;
  SceneObject& copy = Templates::Get("Particles/PowerUpAndEvolution/" + std::string(name)).Clone(container);
  EngineUtils::SetLayer(copy, layer);
  return &copy;
}

SceneObject* CreateParticleByName(std::string_view name, int layer, const Vector3& position, SceneObject* container) {
  SceneObject* copy = CreateParticleByName(name, layer, container);
  if (copy) copy->transform.SetPosition(position);
  return copy;
}

SceneObject& CreateCardRarity(RarityType rarity, int frontLayer, int backLayer) {
  // Two neighbouring rarities share a grade: 1 and 2 give 1, 3 and 4 give 2, up to 7 and 8 with 4.
  // A rarity of 0 gives 0 and so no splendour.
  const int grade = (static_cast<int>(rarity) + 1) / 2;
  return CreateSplendour("CardRarityEffect_" + std::string(EnumName(rarity)),
                         CountedFromOne(grade, {SPLENDOUR_C, SPLENDOUR_B, SPLENDOUR_A, SPLENDOUR_S}, NO_SPLENDOUR),
                         frontLayer, backLayer);
}

SceneObject& CreatePowerUpBeforeBack(int layer) {
  return *CreateParticleByName("PowerUp_BackEffect", layer);
}

// Returns null for a tribe beyond the three listed, because the name is then empty.
SceneObject* CreatePowerUpMaterialParticle(Tribe tribe, const Vector3& position, int layer) {
  const char* name =
      CountedFromOne(tribe, {"PowerUp_PeiceEffect_God", "PowerUp_PeiceEffect_Evil", "PowerUp_PeiceEffect_Dragon"}, "");
  return CreateParticleByName(name, layer, position);
}

SceneObject& CreatePowerUpLevelUp(PowerUpDegree degree, int frontLayer, int backLayer) {
  // The two lowest degrees have pairs of their own, with the title of the next higher card grade.
  // The third and fourth share theirs with the cards.
  const Splendour splendour = CountedFromOne(
      degree, {Splendour{"Title_2C", "Get_C"}, Splendour{"Title_3C", "Get_B"}, SPLENDOUR_A, SPLENDOUR_S}, NO_SPLENDOUR);
  return CreateSplendour("PowerUpLevelUpEffects_" + std::string(EnumName(degree)), splendour, frontLayer, backLayer);
}

SceneObject& CreateEvolutionBefore(int layer) {
  return *CreateParticleByName("Evolution_FrontEffect", layer);
}

SceneObject& CreateEvolutionItem(EvolutionItemType type, const Vector3& position, int layer) {
  // The default keeps the name complete for unlisted types.
  const std::string colour = CountedFromOne(type, {"Green", "Blue", "Yellow", "Red", "GeneralBlue"}, "White");
  return *CreateParticleByName("Evolution_ItemEffect" + colour, layer, position);
}

SceneObject& CreateEvolutionResult(int frontLayer, int backLayer) {
  // A back layer of 0 stands for no back effect; the front is created regardless.
  return CreateSplendour("EvolutionResultEffects", {SPLENDOUR_S.front, backLayer == 0 ? "" : SPLENDOUR_S.back},
                         frontLayer, backLayer);
}

SceneObject& CreateTribeTest(int layer) {
  return *CreateParticleByName(SPLENDOUR_A.back, layer);
}

SceneObject& CreateClassUp(int layer) {
  return *CreateParticleByName("ClassUp_BackEffect", layer);
}

SceneObject& CreateSparksParticle(int layer) {
  return *CreateParticleByName("BatttleTopView_BackGroundSparks", layer);
}

SceneObject& CreateGachaBingoParticle(int layer) {
  return *CreateParticleByName("BINGO_BG_Stars", layer);
}

SceneObject& CreateMashGachaParticle(SceneObject& parent) {
  return HangOnCanvas(CreatePowerUpLevelUp(PowerUpDegree::SUCCESS, MASH_GACHA_LAYER, MASH_GACHA_LAYER), parent, 0.3f,
                      1);
}

SceneObject& CreateProfileCardBoxOpenResultParticle(int rarity, SceneObject& parent) {
  using enum RarityType;
  // Rarity 1 gives C, 2 and 3 give B, 4 and 5 give A. Anything else is UNKNOWN.
  const RarityType grade = CountedFromOne(rarity, {C, B, B, A, A}, UNKNOWN);
  SceneObject& particles = CreateCardRarity(grade, PROFILE_BOX_LAYER, PROFILE_BOX_LAYER);
  // Replaces the name that CreateCardRarity has formed with one that ends without a grade.
  if (grade == UNKNOWN) particles.name = "CardRarityEffect_";
  return HangOnCanvas(particles, parent, 1, 1);
}

void CreateProfileCardBoxOpenGradeUpResultParticle(SceneObject& backParent, SceneObject& frontParent) {
  HangOnCanvas(*CreateParticleByName(SPLENDOUR_A.back, PROFILE_BOX_LAYER), backParent, 1, 1);
  // Sorted at 3 against 1 for the back, which leaves order 2 free for something between them.
  HangOnCanvas(*CreateParticleByName(SPLENDOUR_A.front, PROFILE_BOX_LAYER), frontParent, 1, 3);
}

}  // namespace game::ParticleFactory
