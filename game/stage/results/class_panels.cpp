/*
 * Shows what a battle did to the player's class: points counted up or down, a rise or a fall, and
 * the games of a promotion. Each Show writes the state before the battle into the slots at once
 * and returns a routine that plays the change. Counting across a class border is split there, with
 * the ceremony between the two legs. Steps that draw or measure when called are wrapped in Lazy,
 * so they do so in their turn. Skippable shows come with a closing step that writes the complete
 * end state.
 */
#include "game/stage/results/class_panels.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/saturate.h"
#include "engine/canvas/canvas_element.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/versus_intro.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {
namespace {

// Holds the parallel show open for at least this long, even if the sound and the ceremony end
// sooner.
constexpr float RISE_SECONDS = 3.8f;  // with the letters
constexpr std::size_t GAMES = 5;

// Between the first point of a class and that of the next one. A class without a next one is always full.
float ShareOf(const ClassStanding& standing, int point) {
  const int width = standing.nextFromPoint.value_or(standing.fromPoint) - standing.fromPoint;
  // No next class gives a width of 0, and this also keeps the division from a zero. Otherwise,
  // from 1000 to 1500, 1200 points give 0.4; points outside the class are clamped to 0 or 1.
  if (width <= 0) return 1;
  return std::clamp(static_cast<float>(point - standing.fromPoint) / static_cast<float>(width), 0.0f, 1.0f);
}

}  // namespace

// --- what the panels share

void ClassPanel::ShowPlate(int slot, const ClassStanding& standing) const {
  auto& plate = AddTo<ClassPlateView>(HudView::Slot(slot));
  plate.Initialize(true);  // the emblem, for the name stands beside it
  plate.SetClassID(standing.plate);
}

void ClassPanel::ShowStanding(const ClassStanding& standing) {
  ShowPlate(PLATE, standing);
  SetText(CLASS, standing.name);
}

// One number drives both, so the aura grows as it brightens: 0.5 gives half alpha at scale 2.5.
void ClassPanel::Flare(float share) const {
  SetAlpha(AURA, share);
  SetScale(AURA, 5 * share);
}

// The new plate stands before everything, and then takes the place of the old one.
Routine2Ptr ClassPanel::ShowRise(const ClassStanding& after) {
  // Drawn at the call, not when the routine runs, which is why callers wrap ShowRise in Lazy.
  ShowPlate(NEW_PLATE, after);
  const Routine2Ptr show = Routine2::Parallel(PlaySound(SE::CLASSMATCH_CLASSUP),
                                              Celebrate({.veil = RISE, .word = RISE_WORD, .emblem = NEW_PLATE}),
                                              Routine2::Wait(RISE_SECONDS));
  // Writes the whole state that the landing starts from, so it fits at whatever point the show was
  // left.
  const auto settle = [this, after] {
    EndCeremony(RISE);
    ShowPlate(PLATE, after);
    SetAlpha(PLATE, 0);  // until it lands
  };
  const auto flare = [this](float share) { Flare(0.5f * share); };
  // The plate fades in while it shrinks from three times its size to its own. The name changes on
  // the way, and the aura swells from 0.6 and is gone by 1.2, with its peak at 0.9, about when the
  // plate lands.
  const Routine2Ptr landing =
      Routine2::Parallel(Animate(0, 1, 1, 0, Easing::easeInOutExpo, [this](float alpha) { SetAlpha(PLATE, alpha); }),
                         Animate(3, 1, 1, 0, Easing::easeInOutExpo, [this](float scale) { SetScale(PLATE, scale); }),
                         Routine2::Then(0.4f, ChangeClass(after)),
                         Routine2::Then(0.6f, Routine2::Serial(Animate(0, 1, 0.3f, 0, Easing::easeInOutQuad, flare),
                                                               Animate(1, 0, 0.3f, 0, Easing::easeInOutQuad, flare))));
  return Routine2::Serial(Skippable(show, settle), landing);
}

Routine2Ptr ClassPanel::ChangeClass(const ClassStanding& after) {
  const auto fade = [this](float alpha) { SetAlpha(CLASS, alpha); };
  // The text is exchanged between the two fades, while the name is invisible.
  return Routine2::Serial(Animate(1, 0, 0.15f, 0, Easing::easeInOutExpo, fade),
                          Func([this, after] { SetText(CLASS, after.name); }),
                          Animate(0, 1, 0.2f, 0, Easing::easeInOutExpo, fade));
}

// --- the points

enum ClassPointSlot { CLASS_GAINED = 6, CLASS_REMAINING, CLASS_UNDER_BAR, CLASS_BAR, CLASS_SPARK, CLASS_FALL };

// Without a change of class there is one count. Otherwise the count halts at the border. With 900
// points before, 1100 after and the new class starting at 1000, it runs from 900 to 1000 in the
// old class, shows the rise, and runs from 1000 to 1100 in the new one.
Routine2Ptr ClassInfoView::Show(const ClassProgress& progress) {
  const ClassStanding &before = progress.before, &after = progress.after;
  ShowStanding(before);
  ShowPoints(before, before.point, before.point);
  SetAlpha(RISE, 0);
  SetAlpha(AURA, 0);
  SetAlpha(CLASS_FALL, 0);
  const Routine2Ptr all = Routine2::Serial(ResultPanel::Show());
  if (progress.Change() == 0) {
    all->Add(Run(progress, after, before.point, after.point));
    return all;
  }
  // First to the border of the old class, then on from there in the new one.
  const bool isRise = progress.Change() > 0;
  // The border is held between the two points, so neither leg overshoots. The min and max keep the
  // bounds of the clamp in order, which std::clamp demands, even if the points moved against the
  // class. A fall from 1050 to 950, out of a class that starts at 1000, halts at 1000.
  const int border = isRise ? std::clamp(after.fromPoint, std::min(before.point, after.point), after.point)
                            : std::clamp(before.fromPoint, after.point, std::max(before.point, after.point));
  all->Add(Run(progress, before, before.point, border));
  // Both ceremonies draw or measure the plate as soon as they are called, so they must wait until
  // the first leg is over. `after` is copied, as the progress belongs to the caller.
  all->Add(Lazy([this, isRise, after] { return isRise ? ShowRise(after) : ShowFall(after); }));
  all->Add(Run(progress, after, border, after.point));
  return all;
}

Routine2Ptr ClassInfoView::Run(const ClassProgress& progress, const ClassStanding& standing, int from, int to) {
  // The start of the whole change, not of this leg, so the gain goes on across the border: from
  // 900, a second leg that stands at 1050 shows +150.
  const int start = progress.before.point;
  return Lazy([=, this] {
    // Count stops short of `to`; the closing ShowPoints draws the exact end.
    return Skippable(ToRoutine(Count(this, standing, start, from, to)), [=, this] { ShowPoints(standing, start, to); });
  });
}

// A static coroutine whose handle and standing are passed by value, so they live in its own frame.
// The handle is tested again on each resume, and counting ends if the panel has gone in between.
// With `from` equal to `to` it yields no frame.
Steps ClassInfoView::Count(Handle<ClassInfoView> self, ClassStanding standing, int start, int from, int to) {
  // The distance without its sign; saturated, as the difference of two ints may not fit an int.
  const int way = SaturatedDifference(std::max(from, to), std::min(from, to));
  for (int counted = 0; self && counted < way; counted = SaturatedSum(counted, StepOfCount(counted, way))) {
    self->ShowPoints(standing, start, to > from ? from + counted : from - counted);
    co_yield NEXT_FRAME;
  }
}

void ClassInfoView::ShowPoints(const ClassStanding& standing, int start, int point) {
  // In 64 bits, so the subtraction cannot overflow. No gain counts as upward and reads "+0".
  const std::int64_t gained = std::int64_t{point} - start;
  GetAnimator().SetInteger("Way", gained < 0 ? 2 : 1);
  SetText(CLASS_GAINED, (gained < 0 ? "-" : "+") + NumberText(std::abs(gained)));
  const bool hasNext = standing.nextFromPoint.has_value();
  SetText(CLASS_REMAINING,
          hasNext ? NumberText(std::max(SaturatedDifference(*standing.nextFromPoint, point), 0)) : "-");
  const float share = ShareOf(standing, point);
  HudView::Slot<CanvasImage>(CLASS_BAR).fillAmount = share;
  RectOf(HudView::Slot(CLASS_SPARK)).SetAnchors({share, 0.5f}, {share, 0.5f});
  // On a loss the lower bar stays at the starting point while the upper one shrinks, which leaves
  // the lost part visible. In a class from 1000 to 1200, going from 1050 to 1020 gives 0.25 below
  // and 0.1 above. On a gain both are equal.
  HudView::Slot<CanvasImage>(CLASS_UNDER_BAR).fillAmount = ShareOf(standing, std::max(start, point));
}

// The plate darkens and falls out of the panel, and the lower one comes into its place.
Routine2Ptr ClassInfoView::ShowFall(const ClassStanding& after) {
  const auto darken = [this](float share) {
    const float light = 1 - 0.78f * share;
    AddTo<ClassPlateView>(HudView::Slot(PLATE)).SetColor({light, light, light, 1});
  };
  const auto drop = [this](float share) {
    // The tilt reaches its full 30 degrees after a third of the drop, while the fall speeds up
    // with the square: 150 units down at half time, 600 at the end.
    HudView::Slot(PLATE).transform.SetLocalEuler({0, 0, -30 * std::min(3 * share, 1.0f)});
    RectOf(HudView::Slot(PLATE)).SetAnchoredPosition({plateAt_.x, plateAt_.y - 600 * share * share, 0});
    SetAlpha(PLATE, 1 - share);
  };
  // The resting place has to be read before anything moves the plate; `drop` measures from it, and
  // drop(0) brings the plate back to it.
  plateAt_ = RectOf(HudView::Slot(PLATE)).AnchoredPosition();
  SetAlpha(CLASS_FALL, 1);
  SetScale(CLASS_FALL, CeremonyScale());
  const Routine2Ptr word = Routine2::Serial(
      SpellOut(CLASS_FALL,
               {.interval = 0.08f, .seconds = 0.4f, .from = {0, 150}, .scale = {1.1f, 1.5f}, .spreads = false}),
      Animate(1, 0, 0.6f, 0, Easing::easeInOutQuad, [this](float alpha) { SetAlpha(CLASS_FALL, alpha); }));
  const Routine2Ptr show =
      Routine2::Parallel(PlaySound(SE::CLASSMATCH_CLASSDOWN), Animate(0, 1, 1, 0, Easing::easeInOutExpo, darken),
                         Routine2::Then(0.3f, word), Routine2::Then(2, Animate(0, 1, 1, 0, Easing::linear, drop)));
  // Undoes the darkening, tilt and offset before the lower class's plate is shown, for the same
  // slot is used again.
  const auto settle = [this, after, darken, drop] {
    SetAlpha(CLASS_FALL, 0);
    darken(0);
    drop(0);
    ShowPlate(PLATE, after);
  };
  return Routine2::Serial(
      Skippable(show, settle),
      Routine2::Parallel(Animate(0, 1, 0.4f, 0, Easing::easeInOutExpo, [this](float alpha) { SetAlpha(PLATE, alpha); }),
                         ChangeClass(after)));
}

// --- the promotion

// Each game has its place and its mark.
enum PromotionSlot { RULE = 6, VERDICT, FIRST_GAME };

// Needs a progress that carries a promotion, which is read without a test. The marks are set at
// once; the routine then stamps the latest game and, if the promotion is over, adds the verdict.
Routine2Ptr PromotionalMatchInfoView::Show(const ClassProgress& progress) {
  const PromotionStanding& promotion = *progress.promotion;
  ShowStanding(progress.before);
  SetAlpha(RISE, 0);
  SetAlpha(AURA, 0);
  SetAlpha(VERDICT, 0);
  SetText(RULE, NumberText(promotion.games.size()) + "戦中" + NumberText(promotion.needWinCount) + "勝で昇格");
  Routine2Ptr latest;
  for (std::size_t i = 0; i < GAMES; ++i) {
    // Places and marks alternate from FIRST_GAME on, which is 8: the first game has slots 8 and 9,
    // the fifth 16 and 17. The layout must keep this order.
    const int place = FIRST_GAME + 2 * static_cast<int>(i), mark = place + 1;
    const BattleResult game = i < promotion.games.size() ? promotion.games[i] : BattleResult::UNKNOWN;
    HudView::Slot(place).SetActive(i < promotion.games.size());
    GetAnimator().SetInteger("Game" + NumberText(i + 1), game == BattleResult::WIN    ? 1
                                                         : game == BattleResult::LOSE ? 2
                                                                                      : 0);
    // Stays null when the latest game is not among those shown or has no result; OrEmpty then puts
    // an empty routine in its place.
    if (promotion.latest == i && game != BattleResult::UNKNOWN) latest = Stamp(mark);
  }
  const Routine2Ptr all = Routine2::Serial(ResultPanel::Show(), Routine2::Wait(0.5f));
  if (!promotion.isEnd) {
    all->Add(OrEmpty(latest));
  } else {
    const auto fade = [this](float alpha) { SetAlpha(RULE, alpha); };
    const Routine2Ptr change =
        Routine2::Parallel(Animate(1, 0, 0.4f, 0, Easing::easeInOutExpo, fade), Routine2::Then(0.3f, OrEmpty(latest)));
    // Success waits for the stamp to end, while failure starts together with it and brings its own
    // delays.
    all->Add(promotion.isClear ? Routine2::Serial(change, ShowClear()) : Routine2::Parallel(change, ShowFailure()));
  }
  if (progress.Change() > 0)
    all->Add(Routine2::Then(0.6f, Lazy([this, after = progress.after] { return ShowRise(after); })));
  return all;
}

Routine2Ptr PromotionalMatchInfoView::ShowClear() {
  return Routine2::Parallel(
      Func([this] { GetAnimator().SetInteger("Verdict", 1); }),
      Animate(0, 1, 0.2f, 0, Easing::easeInOutExpo, [this](float alpha) { SetAlpha(VERDICT, alpha); }),
      Animate(5, 1, 0.3f, 0, Easing::easeInOutExpo, [this](float scale) { SetScale(VERDICT, scale); }));
}

// All games turn grey, also those that nobody has to play any more.
Routine2Ptr PromotionalMatchInfoView::ShowFailure() {
  // Measured when called, before the animation moves the verdict, which then climbs from 20 units
  // below to this height.
  const float end = RectOf(HudView::Slot(VERDICT)).AnchoredPosition().y;
  const auto rise = [this, end](float y) { RectOf(HudView::Slot(VERDICT)).SetAnchoredPosition({0, end + y, 0}); };
  const auto crumble = Func([this] {
    SceneObject& dust =
        BattleEmbededResourceLoader::Instantiate(BattleEmbededResource::promotion_lose, CurrentScene().Root.Get());
    // The dust removes itself after 3 seconds; the panel keeps no hold on it.
    OverlayParticlesCamera::AddSceneObject(dust, ScreenPointOf(HudView::Slot(VERDICT))).Destroy(3);
  });
  return Routine2::Parallel(
      Func([this] { GetAnimator().SetInteger("Verdict", 2); }),
      Routine2::Then(0.2f, Animate(-20, 0, 1, 0, Easing::linear, rise)),
      Routine2::Then(0.2f,
                     Animate(0, 1, 1.5f, 0, Easing::easeInOutExpo, [this](float alpha) { SetAlpha(VERDICT, alpha); })),
      Routine2::Then(0.7f, Func([this] { GetAnimator().SetBool("IsLost", true); })), Routine2::Then(1, crumble));
}

Routine2Ptr PromotionalMatchStartLogoView::Show() {
  // These slots are this panel's own, as it does not derive from ClassPanel and its slot order.
  constexpr Ceremony BEGINNING{.veil = 0, .word = 1, .emblem = 2, .interval = 0.05f};
  SetAlpha(BEGINNING.veil, 0);
  return Routine2::Serial(
      Routine2::Parallel(PlaySound(SE::CLASSMATCH_GOTPROOF), Celebrate(BEGINNING), ResultPanel::Show()),
      Routine2::Wait(2), Func([this] { EndCeremony(BEGINNING.veil); }), Hide());
}

}  // namespace game
