// Where each panel of the result canvas comes from.
#include "game/stage/results/growth_panels.h"
#include "game/stage/results/reward_view.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/stage_scene.h"

namespace game {
namespace {

using Kind = BattleWarmup::ResultCanvasView;

struct Entry {
  Kind kind;
  const char *bundle, *name;
  Routine2Ptr (*create)(const Entry&, SceneObject& canvas);
  void (*destroy)();
};

template <class Panel>
constexpr Entry EntryOf(Kind kind, const char* bundle, const char* name) {
  const auto create = [](const Entry& entry, SceneObject& canvas) {
    return TheView<Panel>::Create(std::string("ui/battle/battleresult/") + entry.bundle, entry.name, canvas);
  };
  return {kind, bundle, name, create, TheView<Panel>::Destroy};
}

constexpr Entry PANELS[] = {
    {Kind::CanvasBackgroundDisplay, "", "",
     [](const Entry&, SceneObject& canvas) { return CanvasBackgroundDisplay::Initialize(canvas, true); },
     TheView<CanvasBackgroundDisplay>::Destroy},
    EntryOf<BackButtonView>(Kind::BackButtonView, "shared", "BackButtonView"),
    EntryOf<ExpUpView>(Kind::ExpUpView, "shared", "ExpUpView"),
    EntryOf<RankUpView>(Kind::RankUpView, "shared", "RankUpView"),
    EntryOf<ExhibitRetryView>(Kind::ExhibitRetryView, "pve", "ExhibitRetryView"),
    EntryOf<RewardView>(Kind::RewardView, "pve", "RewardView"),
};

}  // namespace

Steps InitializeResultPanel(Kind view) {
  return Routine2::Lazy([view] {
    const auto entry = std::ranges::find(PANELS, view, &Entry::kind);
    SceneObject* canvas = CurrentScene().ResultViewCanvas.Get();
    return entry != std::end(PANELS) && canvas ? entry->create(*entry, *canvas) : Routine2::Empty();
  });
}

void DestroyResultPanels() {
  for (const Entry& entry : PANELS) entry.destroy();
}

}  // namespace game
