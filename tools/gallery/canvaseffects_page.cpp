// The effects that hang on canvas screens, started anew every two seconds.
#include "engine/run/component.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

constexpr float ROUND = 2;

struct EffectsOfCanvases : Component {
  Steps Run() {
    // Each round makes both effects anew. They are told to go after ROUND, the same time the loop
    // waits, so old ones don't pile up under new ones.
    while (true) {
      ParticleFactory::CreateMashGachaParticle(*places[0]).Destroy(ROUND);
      ParticleFactory::CreateProfileCardBoxOpenResultParticle(4, *places[1]).Destroy(ROUND);
      co_yield WaitForSeconds(ROUND);
    }
  }
  // Index 0 holds the first effect and 1 the second. Run reads both without a check, so Build
  // fills the list before it starts the routine.
  std::vector<SceneObject*> places;
};

void Build() {
  CanvasSheet sheet(1536, 2);
  auto& effects = sheet.Object().AddComponent<EffectsOfCanvases>();
  const auto add = [&](const char* name, float y) {
    sheet.AddHeading(name, y);
    // Counted upwards from the middle. 768 is half of 1536, so the heading at 80 puts its place at
    // 308, which is 380 below the heading on a sheet of just that height.
    effects.places.push_back(&AddRect(sheet.Object(), name, {100, 100}, {0, 768 - y - 380}).Object());
  };
  add("連打ガチャ", 80);
  add("箱を開けた結果", 800);
  effects.StartRoutine(effects.Run());
}

const Page EFFECTS{"canvaseffects", "キャンバスの効果", Build};

}  // namespace
}  // namespace gallery
