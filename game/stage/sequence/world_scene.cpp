/*
 * Holds the backdrop's objects in one shared StageState record and dresses them from two pictures
 * and a settings text. Initialize has to come first: it clones the template, adds the block field
 * and the ambient light, and leaves the world hidden until Show. CreateStage then feeds
 * StageBuilder::Build with either loaded assets or the built-in ones, and Build refuses while
 * there is no world. Scroll later slides two boards and the block field along the same diagonal.
 */
#include "game/stage/sequence/world_scene.h"

#include <cmath>
#include <numbers>

#include "engine/bundles/resources.h"
#include "engine/draw/draw_order.h"
#include "engine/draw/renderers.h"
#include "engine/draw/templates.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/waiting/tween.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/hud/board_marks.h"
#include "game/stage/sequence/block_field.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

// However far the stage's own lights are dimmed, this share of the light stays.
constexpr float AMBIENT_LIGHT = 0.5f;

// A default record has null references; DestroyWorld puts such a record back, and IsInitialized
// reads it as no world.
struct WorldObjects {
  ObjectRef world, scene, wall, areaBlocks, lights;
};

WorldObjects& Objects() {
  return StageState<WorldObjects>();
}

// Creates the part below `scene` if it isn't found there, so callers get a reference and need no
// null check.
SceneObject& PartOf(SceneObject& scene, const std::string& name) {
  SceneObject* found = scene.Find(name);
  return found ? *found : SceneObject::Create(name, &scene);
}

float Number(const JsonNode& json) {
  return JsonNodeUtils::ToValue(json, 0.0f);
}

Vector3 ToVector(const JsonNode& json) {
  return {Number(json["x"]), Number(json["y"]), Number(json["z"])};
}

// Templates hold no lights: each comes with the first settings that name it.
void SetLight(SceneObject& lights, const JsonNode& json) {
  SceneObject& object = PartOf(lights, std::string(json["name"].Value()));
  Light& light = object.GetOrAddComponent<Light>();
  // A setting of 0.5 gives the light an intensity of 0.9.
  light.SetIntensity(Number(json["intensity"]) * 1.8f);
  const std::string_view type = json["type"].Value();
  // A type that matches none of the three names leaves the light's kind as it was.
  if (type == "Directional") light.kind = Light::Kind::DIRECTIONAL;
  if (type == "Point") light.kind = Light::Kind::POINT;
  if (type == "Spot") {
    light.kind = Light::Kind::SPOT;
    // The fraction is cut off, not rounded: 12.7 becomes 12. Range and angle are read for spots
    // alone.
    light.range = std::trunc(Number(json["range"]));
    light.spotAngle = Number(json["spotAngle"]);
  }
  const JsonNode& color = json["color"];
  light.color = {Number(color["r"]), Number(color["g"]), Number(color["b"]), 1};
  // Just the exact text "true" switches the light on; other text switches it off.
  object.SetActive(json["activeInHierarchy"].Value() == "true");
  object.transform.SetLocalPosition(ToVector(json["location"]));
  object.transform.SetLocalEuler(ToVector(json["rotation"]));
  object.transform.SetLocalScale(ToVector(json["scale"]));
}

// The holder of the text is a temporary that lives until Build returns, which is enough because
// Build parses the text within the call.
bool BuildEmbedded() {
  return StageBuilder::Build(Resources::Load<Texture>("Stages/default_merged"),
                             Resources::Load<Texture>("Stages/default_cubes"),
                             Resources::Load<std::string>("Stages/defaultSetting").get());
}

// The id is taken by value because a coroutine keeps its own copy of it across the waits, when the
// caller's string may be gone.
Steps LoadAndBuild(std::string stageAssetID) {
  // The three loads are requested before the first wait, so the loop lasts as long as the slowest
  // and not as long as their sum.
  const AssetBundleUtils::Load loads[] = {AssetBundleUtils::LoadStageCylinder(stageAssetID),
                                          AssetBundleUtils::LoadStageCube(stageAssetID),
                                          AssetBundleUtils::LoadStageSetting(stageAssetID)};
  for (const AssetBundleUtils::Load& load : loads) {
    while (load->keepWaiting()) co_yield NEXT_FRAME;
  }
  // Build returns false on a missing asset before it changes a thing, so the built-in stage can be
  // built in its place.
  if (!StageBuilder::Build(loads[0]->GetAsset<Texture>(), loads[1]->GetAsset<Texture>(),
                           loads[2]->GetAsset<std::string>().get())) {
    BuildEmbedded();
  }
}

}  // namespace

// --- the world

void WorldScene::Initialize() {
  // A second call keeps the world that is there.
  if (IsInitialized()) return;
  SceneObject* root = CurrentScene().Root.Get();
  SceneObject& world = SceneObject::Create("World", root);
  world.SetActive(false);

  SceneObject& scene = Templates::Get("Stages/WorldScene").Clone(root);
  scene.name = "WorldScene";
  // Filled before the lines below, since AreaBlocks() reads this record.
  Objects() = {&world, &scene, &PartOf(scene, "WorldWall"), &PartOf(scene, "AreaBlocks"), &PartOf(scene, "Lights")};

  // Two separate turns whose order counts: turns about different axes don't commute, so swapping
  // them would give another pose.
  AreaBlocks()->transform.Rotate({180, 0, 0});
  AreaBlocks()->transform.Rotate({0, -135, 0});
  AreaBlocks()->AddComponent<BlockField>().sortingOrder = DrawOrder::SCENERY + 1;
  SceneObject& wedges = PartOf(scene, "WedgeLight");
  wedges.AddComponent<WedgeLight>().light = wedges.Find("Glow");
  Light& ambient = SceneObject::Create("Ambient", &scene).AddComponent<Light>();
  ambient.SetIntensity(1);
  ambient.SetIntensity(AMBIENT_LIGHT);
  scene.SetActive(false);
}

// Looking at the world alone is enough, since Initialize sets the five references in one
// assignment.
bool WorldScene::IsInitialized() {
  return bool(Objects().world);
}

void WorldScene::Show() {
  if (!IsInitialized()) return;
  World()->SetActive(true);
  Scene()->SetActive(true);
  // This reaches the containers below the scene; a light inside Lights keeps the state that
  // SetLight gave it.
  for (SceneObject* child : Scene()->Children()) child->SetActive(true);
}

void WorldScene::Hide() {
  for (SceneObject* object : {World(), Scene()}) {
    if (object) object->SetActive(false);
  }
}

void WorldScene::DestroyWorld() {
  for (SceneObject* object : {World(), Scene()}) {
    if (object) object->Destroy();
  }
  // The other parts hang below the scene and go with it. Clearing the record lets Initialize build
  // a new world.
  Objects() = {};
}

SceneObject* WorldScene::World() {
  return Objects().world.Get();
}
SceneObject* WorldScene::Scene() {
  return Objects().scene.Get();
}
SceneObject* WorldScene::Wall() {
  return Objects().wall.Get();
}
SceneObject* WorldScene::AreaBlocks() {
  return Objects().areaBlocks.Get();
}
SceneObject* WorldScene::Lights() {
  return Objects().lights.Get();
}

// --- its stage

Routine2Ptr StageFactory::CreateStage(std::string stageAssetID, bool useEmbedResource) {
  // An empty id takes the same way as an explicit wish for the built-in stage.
  if (useEmbedResource || stageAssetID.empty()) return Routine2::Func(BuildEmbedded);
  return Routine2::FromEnumerator(LoadAndBuild(std::move(stageAssetID)));
}

bool StageBuilder::Build(std::shared_ptr<Texture> cylinderTex, std::shared_ptr<Texture> cubeTex,
                         const std::string* settingText) {
  // Tested ahead of the first change, so a refusal leaves the present stage as it was.
  if (!cylinderTex || !cubeTex || !settingText || !WorldScene::IsInitialized()) return false;
  const JsonNode settings = JsonNode::Parse(*settingText);
  for (const JsonNode& light : settings["stage"]["Lights"].Items()) SetLight(*WorldScene::Lights(), light);
  if (auto* wall = WorldScene::Wall()->GetComponent<Renderer>()) wall->OwnMaterial().SetMainTexture(cylinderTex);
  BlockField& field = *WorldScene::AreaBlocks()->GetComponent<BlockField>();
  // One material serves the whole field, so the blocks share the cube picture.
  field.SetSharedMaterial(std::make_shared<Material>("Unlit", std::move(cubeTex)));
  field.Build(settings);
  return true;
}

Routine2Ptr StageBuilder::Scroll(SceneObject& prevBoard, SceneObject& currBoard, float time,
                                 std::function<void()> scrollOnUpdate, std::function<void()> reachedHalf) {
  constexpr float ROWS = BlockField::ROWS;
  const auto moveTo = [](const ObjectRef& object, float rows) {
    // The shift is split evenly over x and z, so the distance covered is rows * CUBE: each axis
    // takes 1/sqrt(2) of it.
    const float way = rows * BlockField::CUBE / std::numbers::sqrt2_v<float>;
    if (object) object->transform.SetPosition({-way, 0, way});
  };
  const auto moveField = [moveTo](float rows) {
    moveTo(WorldScene::AreaBlocks(), rows);
    // The cast drops the fraction: at 3.7 rows the field is told 3.
    if (WorldScene::IsInitialized())
      WorldScene::AreaBlocks()->GetComponent<BlockField>()->SetWrappedRows(static_cast<int>(rows));
  };
  const ObjectRef previous = &prevBoard, current = &currBoard;
  // Done at the call, before the first step of the tween, so the new board waits a full field
  // length behind the old one. Halfway through, the two stand at -ROWS / 2 and ROWS / 2.
  moveTo(current, -ROWS);
  return Tween::Create(0, ROWS, time, 0, Easing::easeInOutQuad)
      ->OnUpdate([=](float rows) mutable {
        moveTo(previous, rows);
        moveTo(current, rows - ROWS);
        moveField(rows);
        // The first step at or past the middle takes `reachedHalf` out and leaves null, so it is
        // called once; that needs the lambda to be mutable. Steps after it call nothing.
        const std::function<void()> call = rows < ROWS / 2 ? scrollOnUpdate : std::exchange(reachedHalf, nullptr);
        if (call) call();
      })
      ->OnComplete([=] {
        // The new board ends at exactly 0, and the field returns to its starting place, from which
        // the next scroll sets out.
        moveTo(current, 0);
        moveField(0);
      })
      ->ToRoutine();
}

}  // namespace game
