// Where each panel of the result canvas comes from.
#include "game/stage/results/class_panels.h"
#include "game/stage/results/growth_panels.h"
#include "game/stage/results/reward_view.h"
#include "game/stage/results/series_panels.h"
#include "game/stage/results/versus_panels.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"

namespace game {
namespace {

using Kind = BattleWarmup::ResultCanvasView;

// How one panel is loaded and removed. Both functions are plain pointers, which lets the whole
// table be a compile-time constant; create is handed its own entry to find the bundle and the
// name.
struct Entry {
  std::optional<Kind> kind;  // none: every versus screen loads it
  const char *bundle, *name;
  Routine2Ptr (*create)(const Entry&, SceneObject& canvas);
  void (*destroy)();
};

// Makes the entry of a panel that TheView loads from a bundle under ui/battle/. The panel class is
// a template argument, so each class gets its own pair of functions.
template <class Panel>
constexpr Entry EntryOf(std::optional<Kind> kind, const char* bundle, const char* name) {
  // Only a lambda without captures converts to a function pointer, so bundle and name are read
  // from the entry passed in and not captured here.
  const auto create = [](const Entry& entry, SceneObject& canvas) {
    return TheView<Panel>::Create(std::string("ui/battle/") + entry.bundle, entry.name, canvas);
  };
  return {kind, bundle, name, create, TheView<Panel>::Destroy};
}

// Several kinds may lead to one class: four of them open PointView and so share the single view
// that TheView<PointView> holds. The background ignores its bundle and name, because Initialize
// brings its own and adds the header as well. A new panel needs an entry here both to be loaded
// and to be destroyed with the rest.
constexpr Entry PANELS[] = {
    {Kind::CanvasBackgroundDisplay, "", "",
     [](const Entry&, SceneObject& canvas) { return CanvasBackgroundDisplay::Initialize(canvas, true); },
     TheView<CanvasBackgroundDisplay>::Destroy},
    EntryOf<BackButtonView>(Kind::BackButtonView, "battleresult/shared", "BackButtonView"),
    EntryOf<ExpUpView>(Kind::ExpUpView, "battleresult/shared", "ExpUpView"),
    EntryOf<RankUpView>(Kind::RankUpView, "battleresult/shared", "RankUpView"),
    EntryOf<ExhibitRetryView>(Kind::ExhibitRetryView, "battleresult/pve", "ExhibitRetryView"),
    EntryOf<RewardView>(Kind::RewardView, "battleresult/pve", "RewardView"),
    EntryOf<OpponentView>({}, "battleresult/pvpshared", "OpponentView"),
    EntryOf<OpponentProfileView>({}, "opponentprofileview", "OpponentProfileView"),
    EntryOf<WinnerView>(Kind::WinnerView, "battleresult/pvpshared", "WinnerView"),
    EntryOf<RewardsView>({}, "battleresult/pvpshared", "RewardsView"),
    EntryOf<ClearChallengesView>({}, "battleresult/pvpshared", "ClearChallengesView"),
    EntryOf<RewardTagsView>({}, "battleresult/pvpshared", "RewardTagsView"),
    EntryOf<PointView>(Kind::PointView, "battleresult/pvpshared", "PointView"),
    EntryOf<PointView>(Kind::ClassMatchPointView, "battleresult/pvpshared", "PointView"),
    EntryOf<PointView>(Kind::SkarvelPointView, "battleresult/pvpshared", "PointView"),
    EntryOf<PointView>(Kind::ColosseumPointView, "battleresult/pvpshared", "PointView"),
    EntryOf<AccumulativePointView>(Kind::AccumulativePointView, "battleresult/pvpshared", "AccumulativePointView"),
    EntryOf<WinCountView>(Kind::WinCountView, "battleresult/pvpshared", "WinCountView"),
    EntryOf<AkashiView>(Kind::AkashiView, "battleresult/pvpshared", "AkashiView"),
    EntryOf<GloryModeResultView>(Kind::GloryModeResultView, "battleresult/pvpshared", "GloryModeResultView"),
    EntryOf<GloryModePointView>(Kind::GloryModePointView, "battleresult/pvpshared", "GloryModePointView"),
    EntryOf<ClassInfoView>(Kind::ClassInfoView, "battleresult/classmatch", "ClassInfoView"),
    EntryOf<PromotionalMatchInfoView>(Kind::PromotionalMatchInfoView, "battleresult/classmatch",
                                      "PromotionalMatchInfoView"),
    EntryOf<PromotionalMatchStartLogoView>(Kind::PromotionalMatchStartLogoView, "battleresult/classmatch",
                                           "PromotionalMatchStartLogoView"),
    EntryOf<BO3ResultView>(Kind::BO3ResultView, "battleresult/pvpshared", "BO3ResultView"),
    EntryOf<RoyalBattleResultRateView>(Kind::RoyalBattleResultRateView, "battleresult/pvpshared",
                                       "RoyalBattleResultRateView"),
};

// Two empty optionals compare equal, so nullopt picks exactly the entries without a kind, and a
// given kind never matches those. Without a result canvas each entry yields an empty routine and
// no panel is made.
Routine2Ptr Load(std::optional<Kind> kind) {
  return SerialOver(PANELS, [kind](const Entry& entry) {
    SceneObject* canvas = CurrentScene().ResultViewCanvas.Get();
    return entry.kind == kind && canvas ? entry.create(entry, *canvas) : Routine2::Empty();
  });
}

}  // namespace

// Lazy puts off the walk through the table until the routine runs, so the scene and its canvas are
// looked up then and not when the routine is put together.
Steps InitializeResultPanel(Kind view) {
  return Routine2::Lazy([view] { return Load(view); });
}

Routine2Ptr InitializeVersusPanels() {
  return Load(std::nullopt);
}

// Goes through the whole table, whatever was loaded, and reaches PointView four times. A destroy
// function must therefore cope with a view that was never made or is already gone.
void DestroyResultPanels() {
  for (const Entry& entry : PANELS) entry.destroy();
}

}  // namespace game
