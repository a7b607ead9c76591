#include "game/stage/results/class_panels.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/saturate.h"
#include "engine/canvas/canvas_element.h"
#include "engine/draw/templates.h"
#include "engine/draw/window.h"
#include "game/stage/hud/versus_intro.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {
namespace {

constexpr float RISE_SECONDS = 3;
constexpr std::size_t GAMES = 5;

// Between the first point of a class and that of the next one. A class without a next one is always full.
float ShareOf(const ClassStanding& standing, int point) {
  const int width = standing.nextFromPoint.value_or(standing.fromPoint) - standing.fromPoint;
  if (width <= 0) return 1;
  return std::clamp(static_cast<float>(point - standing.fromPoint) / static_cast<float>(width), 0.0f, 1.0f);
}

Routine2Ptr ShowRays() {
  return Routine2::Func([] {
    const Vector2 middle{static_cast<float>(GameScreen().Width()) / 2, static_cast<float>(GameScreen().Height()) / 2};
    OverlayParticlesCamera::AddSceneObject(Templates::Get("Particles/PowerUpAndEvolution/ClassUp_BackEffect").Clone(),
                                           middle)
        .Destroy(RISE_SECONDS);
  });
}

}  // namespace

// --- what the panels share

void ClassPanel::ShowPlate(int slot, const ClassStanding& standing) const {
  AddTo<ClassPlateView>(HudView::Slot(slot)).SetClassID(standing.plate);
}

void ClassPanel::ShowStanding(const ClassStanding& standing) {
  ShowPlate(PLATE, standing);
  SetText(CLASS, standing.name);
}

// The new plate stands before everything, and then takes the place of the old one.
Routine2Ptr ClassPanel::ShowRise(const ClassStanding& after) {
  ShowPlate(NEW_PLATE, after);
  const auto fade = [this](float alpha) { SetAlpha(RISE, alpha); };
  const auto grow = [this](float scale) { SetScale(NEW_PLATE, scale); };
  const Routine2Ptr show = Routine2::Serial(
      Routine2::Parallel(PlaySound("sfx_sys053_s"), ShowRays(), Animate(0, 1, 0.2f, 0.2f, Easing::easeInOutExpo, fade),
                         Animate(0.3f, 1, 0.4f, 0.2f, Easing::easeOutBack, grow)),
      Routine2::Wait(RISE_SECONDS - 0.6f));
  const auto land = [this](float scale) { SetScale(PLATE, scale); };
  return Routine2::Serial(Skippable(show,
                                    [this, after] {
                                      SetAlpha(RISE, 0);
                                      ShowStanding(after);
                                    }),
                          Animate(3, 1, 0.5f, 0, Easing::easeInOutExpo, land));
}

// --- the points

enum PointSlot { GAINED = 4, REMAINING, UNDER_BAR, BAR, FALL };

Routine2Ptr ClassInfoView::Show(const ClassProgress& progress) {
  const ClassStanding &before = progress.before, &after = progress.after;
  ShowStanding(before);
  ShowPoints(before, before.point, before.point);
  SetAlpha(RISE, 0);
  SetAlpha(FALL, 0);
  const Routine2Ptr all = Routine2::Serial(ResultPanel::Show());
  if (progress.Change() == 0) {
    all->Add(Run(progress, after, before.point, after.point));
    return all;
  }
  // First to the border of the old class, then on from there in the new one.
  const bool isRise = progress.Change() > 0;
  const int border = isRise ? std::clamp(after.fromPoint, std::min(before.point, after.point), after.point)
                            : std::clamp(before.fromPoint, after.point, std::max(before.point, after.point));
  all->Add(Run(progress, before, before.point, border));
  all->Add(Lazy([this, isRise, after] { return isRise ? ShowRise(after) : ShowFall(after); }));
  all->Add(Run(progress, after, border, after.point));
  return all;
}

Routine2Ptr ClassInfoView::Run(const ClassProgress& progress, const ClassStanding& standing, int from, int to) {
  const int start = progress.before.point;
  return Lazy([=, this] {
    return Skippable(ToRoutine(Count(this, standing, start, from, to)), [=, this] { ShowPoints(standing, start, to); });
  });
}

Steps ClassInfoView::Count(Handle<ClassInfoView> self, ClassStanding standing, int start, int from, int to) {
  const int way = SaturatedDifference(std::max(from, to), std::min(from, to));
  for (int counted = 0; self && counted < way; counted = SaturatedSum(counted, StepOfCount(counted, way))) {
    self->ShowPoints(standing, start, to > from ? from + counted : from - counted);
    co_yield NEXT_FRAME;
  }
}

void ClassInfoView::ShowPoints(const ClassStanding& standing, int start, int point) {
  const std::int64_t gained = std::int64_t{point} - start;
  GetAnimator().SetInteger("Way", gained < 0 ? 2 : 1);
  SetText(GAINED, (gained < 0 ? "-" : "+") + NumberText(std::abs(gained)));
  const bool hasNext = standing.nextFromPoint.has_value();
  SetText(REMAINING, hasNext ? NumberText(std::max(SaturatedDifference(*standing.nextFromPoint, point), 0)) : "-");
  HudView::Slot<CanvasImage>(BAR).fillAmount = ShareOf(standing, point);
  HudView::Slot<CanvasImage>(UNDER_BAR).fillAmount = ShareOf(standing, std::max(start, point));
}

// The plate falls out of the panel, and the lower one comes into its place.
Routine2Ptr ClassInfoView::ShowFall(const ClassStanding& after) {
  const auto darken = [this](float share) {
    SetAlpha(FALL, share);
    SetAlpha(PLATE, 1 - share);
    HudView::Slot(PLATE).transform.SetLocalEuler({0, 0, -30 * share});
  };
  const auto show = Routine2::Serial(
      Routine2::Parallel(PlaySound("sfx_sys056_s"), Animate(0, 1, 0.6f, 0.3f, Easing::easeInOutQuad, darken)),
      Routine2::Wait(1.6f));
  return Routine2::Serial(
      Skippable(show,
                [this, after, darken] {
                  darken(0);
                  ShowStanding(after);
                }),
      Animate(0, 1, 0.4f, 0, Easing::easeInOutExpo, [this](float alpha) { SetAlpha(PLATE, alpha); }));
}

// --- the promotion

// Each game has its place and its mark.
enum PromotionSlot { RULE = 4, VERDICT, FIRST_GAME };

Routine2Ptr PromotionalMatchInfoView::Show(const ClassProgress& progress) {
  const PromotionStanding& promotion = *progress.promotion;
  ShowStanding(progress.before);
  SetAlpha(RISE, 0);
  SetAlpha(VERDICT, 0);
  SetText(RULE, NumberText(promotion.games.size()) + "戦中" + NumberText(promotion.needWinCount) + "勝で昇格");
  const Routine2Ptr all = Routine2::Serial(ResultPanel::Show(), Routine2::Wait(0.5f));
  for (std::size_t i = 0; i < GAMES; ++i) {
    const int place = FIRST_GAME + 2 * static_cast<int>(i), mark = place + 1;
    const BattleResult game = i < promotion.games.size() ? promotion.games[i] : BattleResult::UNKNOWN;
    HudView::Slot(place).SetActive(i < promotion.games.size());
    GetAnimator().SetInteger("Game" + NumberText(i + 1), game == BattleResult::WIN    ? 1
                                                         : game == BattleResult::LOSE ? 2
                                                                                      : 0);
    if (promotion.latest == i && game != BattleResult::UNKNOWN) all->Add(Stamp(mark));
  }
  if (promotion.isEnd) {
    GetAnimator().SetInteger("Verdict", promotion.isClear ? 1 : 2);
    const auto come = [this](float share) {
      SetAlpha(VERDICT, share);
      SetScale(VERDICT, 3 - 2 * share);
    };
    all->Add(Animate(0, 1, 0.3f, 0.2f, Easing::easeInOutExpo, come));
  }
  if (progress.Change() > 0)
    all->Add(Routine2::Then(0.6f, Lazy([this, after = progress.after] { return ShowRise(after); })));
  return all;
}

Routine2Ptr PromotionalMatchStartLogoView::Show() {
  return Routine2::Serial(Routine2::Parallel(PlaySound("sfx_sys054_s"), ShowRays(), ResultPanel::Show()),
                          Routine2::Wait(2), Hide());
}

}  // namespace game
