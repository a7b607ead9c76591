/*
 * Plays how the standing of a series, a class match, the glory mode or a rating changes with the
 * last battle. Each Show first writes the old state into its slots and then returns a routine that
 * brings the panel in and moves on to the new state, so the values must be set before the routine
 * runs. SeriesPanel lends the shared motions: a number that is exchanged, a mark that is stamped
 * and points that are counted.
 */
#include "game/stage/results/series_panels.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/draw/templates.h"
#include "game/services/assets/sounds.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/props.h"
#include "game/ui/widgets/motion/floating.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

using enum BattleResult;

constexpr int COUNTERS = 4, WIN_SLOTS = 5, LOSE_SLOTS = 3, GAMES = 3;
enum AkashiSlot { FIRST_COUNTER, FIRST_GLOW = COUNTERS, BANNER = 2 * COUNTERS };
// Each FIRST_ slot opens a run, so the order and the sizes above fix the numbers: the win marks
// are slots 2 to 6 and the loss marks 7 to 9.
enum GlorySlot { WINS, LOSSES, FIRST_WIN, FIRST_LOSS = FIRST_WIN + WIN_SLOTS };
enum GloryPointSlot { GLORY_RECORD, GLORY_CHANGE, GLORY_POINTS };
enum RateSlot { RATE_CHANGE, RATE };

std::string ThreeDigits(int number) {
  std::string text;
  Extentions::ToCharsNonAlloc(static_cast<long long>(number), text, 3);
  return text;
}

// A give-up, a bye or the end of the series can settle a game that was not played.
bool HasAdditionalEffect(const BO3ResultView::Series& series) {
  // A give-up counts even when the game ended as NOGAME; a decided series or a bye counts only
  // when it did not.
  const bool isDecided = series.finalResult == WIN || series.finalResult == LOSE;
  return IsRoyalBattleGiveUp(series.last) || (series.result != NOGAME && (isDecided || IsRoyalBattleBye(series.last)));
}

}  // namespace

// The text is exchanged while the slot is fully transparent, so the change itself is not seen. The
// new number then shrinks from 1.5 times its size to 1.
Routine2Ptr SeriesPanel::ChangeNumber(int slot, std::string text) {
  return Routine2::Serial(PlaySound(SE::CLASSMATCH_COUNTUP),
                          Animate(1, 0, 0.15f, 0, Easing::linear, [=, this](float alpha) { SetAlpha(slot, alpha); }),
                          Func([=, this] { SetText(slot, text); }),
                          Animate(0, 1, 0.3f, 0, Easing::linear, [=, this](float share) {
                            SetAlpha(slot, share);
                            SetScale(slot, 1.5f - 0.5f * share);
                          }));
}

Routine2Ptr SeriesPanel::Stamp(int slot) {
  // Happens when the routine is built, not when it runs, so the mark is already hidden while the
  // panel comes in. The sound starts at 0.23 seconds, just before the mark reaches its size at
  // 0.25.
  SetAlpha(slot, 0);
  return Routine2::Parallel(
      Animate(0, 1, 0.2f, 0, Easing::easeInExpo, [=, this](float alpha) { SetAlpha(slot, alpha); }),
      Animate(9, 1, 0.25f, 0, Easing::easeInExpo, [=, this](float scale) { SetScale(slot, scale); }),
      Routine2::Then(0.23f, PlaySound(SE::SKILL_DISENABLE)));
}

// Shows the running total and the signed change together. From 1200 to 1170, a share of 0.5 gives
// "-15" and 1185. The sign is chosen once from the direction, so the number after it is made
// positive; no change counts as up and reads "+0".
Routine2Ptr SeriesPanel::CountTo(int slot, int changeSlot, std::int64_t before, std::int64_t after) {
  const bool isUp = after >= before;
  GetAnimator().SetInteger("PointType", isUp ? 1 : 2);
  const auto count = [=, this](float share) {
    const std::int64_t change = std::llround(share * static_cast<double>(after - before));
    SetText(changeSlot, (isUp ? "+" : "-") + NumberText(std::abs(change)));
    SetNumber(slot, before + change);
  };
  // Puts the old total in before the panel appears; otherwise it would come in with whatever the
  // slots held.
  count(0);
  return Routine2::Serial(ResultPanel::Show(), PlaySound(isUp ? "sfx_btl021" : "sfx_btl036"),
                          Animate(0, 1, 0.8f, 0, Easing::easeOutQuad, count));
}

Routine2Ptr AkashiView::Show(const DeckMasteries& counters) {
  Routine2Ptr count;
  const Routine2Ptr banners = Routine2::Serial();
  SetAlpha(BANNER, 0);
  for (int i = 0; i < COUNTERS; ++i) {
    const DeckMastery& counter = counters[static_cast<std::size_t>(i)];
    SetText(FIRST_COUNTER + i, ThreeDigits(counter.before));
    SetAlpha(FIRST_GLOW + i, 0);
    if (counter.after <= counter.before) continue;
    // Stands before the test of `count`, because the number and glow animation goes to the first
    // risen counter only, while every risen one that reaches its max gets a banner. A counter that
    // was at its max already has not risen and gets none.
    if (counter.after == counter.max) banners->Add(Routine2::Then(1.5f, ShowBanner(i)));
    if (count) continue;
    const auto glow = [this, i](float share) {
      SetAlpha(FIRST_GLOW + i, 0.5f * share);
      SetScale(FIRST_GLOW + i, 1.5f * share);
    };
    count = Routine2::Parallel(ChangeNumber(FIRST_COUNTER + i, ThreeDigits(counter.after)),
                               Routine2::Serial(Animate(0, 1, 0.15f, 0, Easing::easeInOutQuad, glow),
                                                Animate(1, 0, 0.3f, 0, Easing::easeInOutQuad, glow)));
  }
  return Routine2::Serial(ResultPanel::Show(), Routine2::Then(0.5f, OrEmpty(count)), banners);
}

// The animator takes the counter's number plus 1, as 0 stands for no banner and is restored at the
// end. The banner is there for 0.2 + 3.9 + 0.1 = 4.2 seconds; the particles start at 0.6 and go
// after 3.5, shortly before it.
Routine2Ptr AkashiView::ShowBanner(int counter) {
  const auto fade = [this](float alpha) { SetAlpha(BANNER, alpha); };
  const auto choose = [this](int kind) { return Func([=, this] { GetAnimator().SetInteger("Achieved", kind); }); };
  const auto sparkle = Func([] {
    SceneObject& particles = Templates::Get("Particles/PowerUpAndEvolution/Get_A").Clone();
    OverlayParticlesCamera::AddSceneObject(particles, Props::ScreenSize() * 0.5f).Destroy(3.5f);
  });
  return Routine2::Serial(choose(counter + 1), PlaySound(SE::CLASSMATCH_GOTPROOF),
                          Routine2::Parallel(Routine2::Then(0.6f, sparkle),
                                             Routine2::Serial(Animate(0, 1, 0.2f, 0, Easing::easeInOutExpo, fade),
                                                              Animate(1, 0, 0.1f, 3.9f, Easing::easeInOutExpo, fade))),
                          choose(0));
}

Routine2Ptr GloryModeResultView::Show(const GloryProgress& progress) {
  SetNumber(WINS, progress.BeforeWinCount);
  SetNumber(LOSSES, progress.BeforeLoseCount);
  for (int i = 0; i < WIN_SLOTS; ++i) SetAlpha(FIRST_WIN + i, i < progress.BeforeWinCount ? 1 : 0);
  for (int i = 0; i < LOSE_SLOTS; ++i) SetAlpha(FIRST_LOSS + i, i < progress.BeforeLoseCount ? 1 : 0);
  const bool isWin = progress.AfterWinCount != progress.BeforeWinCount;
  if (!isWin && progress.AfterLoseCount == progress.BeforeLoseCount) return ResultPanel::Show();

  // The old count is the index of the next free mark: with 2 wins before, the third mark, slot 4,
  // is stamped. With 5 wins before, no mark is left and only the number changes.
  const int place = isWin ? progress.BeforeWinCount : progress.BeforeLoseCount;
  const bool hasPlace = place >= 0 && place < (isWin ? WIN_SLOTS : LOSE_SLOTS);
  return Routine2::Serial(
      ResultPanel::Show(), Routine2::Wait(0.2f),
      ChangeNumber(isWin ? WINS : LOSSES, NumberText(isWin ? progress.AfterWinCount : progress.AfterLoseCount)),
      hasPlace ? Stamp((isWin ? FIRST_WIN : FIRST_LOSS) + place) : Routine2::Empty());
}

Routine2Ptr GloryModePointView::Show(const GloryProgress& progress) {
  SetText(GLORY_RECORD, NumberText(progress.AfterWinCount) + "勝" + NumberText(progress.AfterLoseCount) + "敗");
  // The old total is worked back from the new one: 530 points with 30 added count up from 500.
  return CountTo(GLORY_POINTS, GLORY_CHANGE, progress.CurrentGloryPoint - progress.AddedGloryPoint,
                 progress.CurrentGloryPoint);
}

Routine2Ptr RoyalBattleResultRateView::Show(int before, int after) {
  return CountTo(RATE, RATE_CHANGE, before, after);
}

Routine2Ptr BO3ResultView::Show(const Series& series) {
  // hasNextRound alone gives the winning look, whatever the result of the last game.
  const bool isWinEffect = series.hasNextRound || series.result == WIN || series.last == GIVEUP_OPPONENT ||
                           series.last == BYE_PLAYER || series.finalResult == WIN;
  std::vector<BattleResult> games = series.gameProgress;
  // Cut or filled up to three games, so the indices below are valid. With no game known, `latest`
  // stops at 0.
  games.resize(GAMES, UNKNOWN);
  int latest = GAMES - 1;
  while (latest > 0 && games[static_cast<std::size_t>(latest)] == UNKNOWN) --latest;

  const Routine2Ptr all = Routine2::Serial(ResultPanel::Show(), Routine2::Then(0.2f, Stamp(latest)));
  const BattleResult look = isWinEffect ? WIN : LOSE;
  // Fills in one unplayed game when the look has a single game to its name. {WIN} with a final WIN
  // becomes {WIN, WIN, UNKNOWN} and gets a second stamp; {WIN, LOSE, WIN} has two wins already and
  // stays.
  if (HasAdditionalEffect(series) && std::ranges::count(games, look) == 1 && latest + 1 < GAMES) {
    games[static_cast<std::size_t>(latest) + 1] = look;
    all->Add(Routine2::Then(0.4f, Stamp(latest + 1)));
  }
  Animator& animator = GetAnimator();
  // Comes after the filling in, so that the added game gets its picture too. The parameters are
  // numbered from 1, "Game1" to "Game3", and 0 leaves a game open.
  for (int number = 0; const BattleResult game : games)
    animator.SetInteger("Game" + NumberText(++number), game == WIN ? 1 : game == LOSE ? 2 : game == NOGAME ? 3 : 0);
  animator.SetBool("IsWinEffect", isWinEffect);
  animator.SetBool("isNoGame", series.result == NOGAME && series.finalResult == NOGAME);
  animator.SetBool("HasNextRound", series.hasNextRound);
  return all;
}

}  // namespace game
