/*
 * Fills the panels of an online battle's result from plain values and returns the routines that
 * open them and let their numbers run. Texts, switches and heights are set while Show is being
 * called; movement, sound and counting wait until the returned routine is played. Panels with
 * several rows switch off the slots they don't need, take their height from the rows that are
 * left, and let these appear one after another. A leader's picture loads beside its panel, whereas
 * the point panel waits for its pieces before it opens. Cards, tags, rewards and the report dialog
 * come from the callbacks in ResultActions.
 */
#include "game/stage/results/versus_panels.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/numbers/number_texts.h"

namespace game {
namespace {

using PointsKind = BattlePoints::Kind;

constexpr const char* POINT_SOUND = "sfx_sys061_s";
// The number of rows is derived from the last kind, 9 + 1 = 10, so CARD_BONUS has to stay at the
// end of the enum. The slots behind the rows follow from it: TOTAL is 30, FINISHER 31, the bonus
// pieces 32 to 35 and DOTS 36.
constexpr int ROW_KINDS = static_cast<int>(PointsKind::CARD_BONUS) + 1, BONUS_PIECES = 4;

// These are indices into the panel's slots, so their order has to match the order in which the
// panel holds its parts.
enum OpponentSlot {
  OPPONENTS_NAME,
  OPPONENTS_CLASS,
  OPPONENTS_RECORD,
  OPPONENTS_LEADER,
  OPPONENTS_REPORT,
  OPPONENTS_COMMENT
};
enum ProfileSlot { PROFILE_CARD, PROFILE_LIKE, PROFILE_REPORT };
enum WinnerSlot { WINNERS_LEADER, WINNERS_RECORD, WINNERS_RANKING, WINNERS_STREAK };
// Each row has its object, its label and its number.
enum PointSlot { TOTAL = 3 * ROW_KINDS, FINISHER, FIRST_BONUS_PIECE, DOTS = FIRST_BONUS_PIECE + BONUS_PIECES };

// A streak or a ranking needs both points and the figure that its label quotes; 0 in either hides
// the row. Safety and relief are shown for negative points too, and the remaining kinds even with
// 0 points.
bool IsShown(const BattlePoints::Detail& detail, const BattlePoints& points) {
  switch (detail.kind) {
    case PointsKind::CONTINUOUS_WIN:
      return detail.point > 0 && points.continuousWinCount > 0;
    case PointsKind::RANK_DIFF:
      return detail.point > 0 && points.opponentRanking > 0;
    case PointsKind::SAFETY:
    case PointsKind::RELIEF:
      return detail.point != 0;
    default:
      return true;
  }
}

// The image is held by a handle and tested when the picture arrives, because its panel may be gone
// by then.
Routine2Ptr LoadPiece(const std::string& assetId, Handle<CanvasImage> image) {
  return LoadCharaPicture(assetId, "piece", [image](std::shared_ptr<Texture> picture) {
    if (!image) return;
    image->sprite = WholeSprite(std::move(picture));
    image->Object().SetActive(true);
  });
}

}  // namespace

// Without a callback the button is hidden. After a report was sent it is hidden as well; after a
// cancelled one it stays and can be tapped again.
void OpponentPanel::OfferReport(int slot, const ResultActions& actions) {
  Slot(slot).SetActive(actions.presentProblemReport != nullptr);
  Slot<Button>(slot).onClick = [this, slot, present = actions.presentProblemReport] {
    // Set before the dialog opens and cleared by its answer, so a second tap in between doesn't
    // open another one.
    if (std::exchange(isReporting_, true)) return;
    present([self = Handle<OpponentPanel>(this), slot](bool wasSent) {
      if (!self) return;
      self->isReporting_ = false;
      self->Slot(slot).SetActive(!wasSent);
    });
  };
}

Routine2Ptr OpponentView::Show(const VersusResult& values, const ResultActions& actions) {
  const OpponentViewModel& opponent = values.opponent;
  const bool isClassMatch = values.type == PvPType::CLASS_MATCH;
  const ClassMatchId shownClass = isClassMatch ? opponent.currentClass : opponent.highestClass;
  // The opponent's record dates from before the battle, so a class match adds this one to it, and
  // the player's defeat is the opponent's win. With 10 battles and 6 wins, a LOSE gives 11 and 7,
  // a WIN 11 and 6. Other types show the record as it came.
  const int battles = opponent.battleCount + isClassMatch;
  const int wins = opponent.wonCount + (isClassMatch && values.result == BattleResult::LOSE);
  SetText(OPPONENTS_NAME, opponent.name);
  SetText(OPPONENTS_CLASS,
          shownClass == ClassMatchId::UNKNOWN ? "" : std::string(ClassMatchDefinition::GetClassName(shownClass)));
  const std::string rank = opponent.rank > 0 ? "ランク " + NumberText(opponent.rank) + "　" : "";
  SetText(OPPONENTS_RECORD, rank + NumberText(battles) + "戦 " + NumberText(wins) + "勝");
  SetText(OPPONENTS_COMMENT, opponent.comment);
  GetAnimator().SetInteger("PvPType", static_cast<int>(values.type));

  OfferReport(OPPONENTS_REPORT, actions);
  // Started on its own and not joined to the returned routine, so the panel doesn't wait for the
  // picture.
  if (!opponent.leaderAssetId.empty())
    StartStageRoutine(LoadPiece(opponent.leaderAssetId, &Slot<CanvasImage>(OPPONENTS_LEADER)));
  return ResultPanel::Show();
}

Routine2Ptr OpponentProfileView::Show(BattleResult result, const ResultActions& actions) {
  // The animator tells three cases apart: 1 for a win, 2 for a defeat and 3 for whatever else the
  // result is.
  GetAnimator().SetInteger("BattleResult", result == BattleResult::WIN ? 1 : result == BattleResult::LOSE ? 2 : 3);
  OfferReport(PROFILE_REPORT, actions);
  return Routine2::Parallel(Hosted(actions.createOpponentCard(Slot(PROFILE_CARD), Slot(PROFILE_LIKE))),
                            ResultPanel::Show());
}

Routine2Ptr WinnerView::Show(const ViewingWinner& winner) {
  GetAnimator().SetBool("IsFirstTurn", winner.isFirstTurn);
  using namespace NumberExtentions;
  const auto inWords = [](std::int64_t rounded, std::string_view unit) {
    return NumberText(rounded) + std::string(unit);
  };
  SetText(WINNERS_RECORD, "ランク " + NumberText(winner.rank) + "　" +
                              inWords(RoundedWonCount(winner.wonCount), RoundedWonCountUnit(winner.wonCount)));
  SetText(WINNERS_RANKING,
          winner.ranking > 0 ? inWords(RoundedRanking(winner.ranking), RoundedRankingUnit(winner.ranking)) : "");
  SetText(WINNERS_STREAK, "対戦前の連勝数：" + NumberText(winner.continuousWinCount));
  if (!winner.leaderAssetId.empty())
    StartStageRoutine(LoadPiece(winner.leaderAssetId, &Slot<CanvasImage>(WINNERS_LEADER)));
  return ResultPanel::Show();
}

// Goes through the kinds in the order of the enum, whatever the order of the details, and gathers
// two groups of routines: the pictures to load first and the numbers to reveal afterwards.
Routine2Ptr PointView::Show(BattleResult result, const BattlePoints& points, float firstDelay) {
  const Routine2Ptr loads = Routine2::Parallel(), reveals = Routine2::Parallel();
  const BattlePoints::Detail nothing{PointsKind::BATTLE, 0};
  constexpr float STEP = 0.2f, HEAD_AND_FOOT = 320, ROW = 80;
  constexpr int FEWEST = 2, MOST = 7;  // for which there is room; more are drawn smaller
  int rows = 0;
  float delay = firstDelay;
  for (int row = 0; row < ROW_KINDS; ++row) {
    const auto found = std::ranges::find(points.details, static_cast<PointsKind>(row), &BattlePoints::Detail::kind);
    // The battle's own row is shown with 0 points even if no detail came for it; another kind
    // without a detail has no row.
    const BattlePoints::Detail* detail = found != points.details.end() ? &*found : row == 0 ? &nothing : nullptr;
    Slot(3 * row).SetActive(detail && IsShown(*detail, points));
    // An active row implies a detail, so the pointer can be used from here on without a test.
    if (!Slot(3 * row).ActiveSelf()) continue;
    reveals->Add(Reveal(3 * row + 2, detail->point, delay));
    delay += STEP;
    ++rows;
    if (detail->kind == PointsKind::FINISH) loads->Add(LoadPieces(FINISHER, 1, detail->cards));
    if (detail->kind != PointsKind::CARD_BONUS) continue;
    loads->Add(LoadPieces(FIRST_BONUS_PIECE, BONUS_PIECES, detail->cards));
    // The dots stand for the cards beyond the four pieces: they are off with 4 cards and on with
    // 5.
    Slot(DOTS).SetActive(std::ssize(detail->cards) > BONUS_PIECES);
  }
  // Three rows give 320 + 240 = 560. A single row is given the height of two, 480, and nine rows
  // that of seven, 880.
  SetHeight(HEAD_AND_FOOT + ROW * static_cast<float>(std::clamp(rows, FEWEST, MOST)));
  const auto label = [this](PointsKind kind, std::string text) {
    SetText(3 * static_cast<int>(kind) + 1, std::move(text));
  };
  // Labels are written whether or not their rows are active, which is harmless as a hidden row
  // isn't seen.
  label(PointsKind::BATTLE, result == BattleResult::WIN ? "勝利" : "敗北");
  label(PointsKind::CONTINUOUS_WIN, NumberText(points.continuousWinCount) + "連勝");
  label(PointsKind::RANK_DIFF, "対戦相手 " + NumberText(points.opponentRanking) + "位");

  for (CanvasText* text : Object().GetComponentsInChildren<CanvasText>(true)) {
    if (text->Object().name == "Unit") text->text = points.unit;
  }

  std::int64_t total = 0;
  // The total is summed from the details and not from the visible rows, so points whose row is
  // hidden count as well. It appears one step after the last row.
  for (const BattlePoints::Detail& detail : points.details) total += detail.point;
  reveals->Add(Reveal(TOTAL, total, delay));
  // The pieces are loaded before the panel opens, and the numbers start once it is open.
  return Routine2::Serial(loads, PlaySound(POINT_SOUND), ResultPanel::Show(), reveals);
}

Routine2Ptr PointView::Reveal(int slot, std::int64_t point, float delay) {
  // Runs while the routine is being built, so the number is already invisible when the panel opens
  // and through its whole delay.
  SetAlpha(slot, 0);
  const Routine2Ptr fade =
      Animate(0, 1, 0.3f, 0, Easing::easeOutBack, [=, this](float alpha) { SetAlpha(slot, alpha); });
  return Routine2::Then(delay, Routine2::Parallel(fade, UpdatePoint(slot, point)));
}

// Fills at most the given number of slots; further cards are left out, and with fewer cards the
// remaining slots aren't touched.
Routine2Ptr PointView::LoadPieces(int firstSlot, int slots, const std::vector<BattlePoints::Card>& cards) {
  const Routine2Ptr loads = Routine2::Parallel();
  for (int i = 0; i < std::min<std::ptrdiff_t>(slots, std::ssize(cards)); ++i) {
    const BattlePoints::Card& card = cards[static_cast<std::size_t>(i)];
    // The parameter's number counts from the finisher: Tribe0 is his, and Tribe1 to Tribe4 belong
    // to the bonus pieces.
    GetAnimator().SetInteger("Tribe" + NumberText(firstSlot + i - FINISHER), static_cast<int>(card.tribe));
    loads->Add(LoadPiece(card.assetId, &Slot<CanvasImage>(firstSlot + i)));
  }
  return loads;
}

Routine2Ptr AccumulativePointView::Show(int points) {
  return Routine2::Serial(ResultPanel::Show(), UpdatePoint(0, points));
}

Routine2Ptr WinCountView::Show(int wins) {
  SetNumber(0, std::min(wins, 9999));
  return Routine2::Parallel(PlaySound(POINT_SOUND), ResultPanel::Show());
}

Routine2Ptr RewardsView::Show(const std::string& reached) {
  SetText(0, reached + "達成！");
  return ResultPanel::Show();
}

Vector2 RewardsView::PlateLocation() const {
  return ScreenPointOf(Slot(1));
}

// Expects the rows to be filled and active already; it sets the height, lets them slide in and
// tells how many more there are.
Routine2Ptr AchievementsView::ShowRows(const std::vector<int>& rows, int perLine, std::ptrdiff_t further,
                                       int furtherSlot) {
  constexpr float HEAD = 104, LINE = 116, FURTHER = 44, FOOT = 84;
  // Rounded up, so a line that is partly filled has its full height: 5 rows with 2 per line make
  // (5 + 1) / 2 = 3 lines, and 104 + 348 + 84 = 536, or 580 with the line for further ones.
  const std::ptrdiff_t lines = (std::ssize(rows) + perLine - 1) / perLine;
  SetHeight(HEAD + LINE * static_cast<float>(lines) + (further > 0 ? FURTHER : 0) + FOOT);
  const Routine2Ptr slides = Routine2::Parallel();
  for (int count = 0; const int slot : rows) {
    const CanvasRect& place = RectOf(Slot(slot));
    // The place where the row ends is read before it is moved. Even rows start 150 to the left of
    // it, odd ones 150 to the right, and the rest runs from 1 to 0.
    const float end = place.AnchoredPosition().x, way = count % 2 == 0 ? -150 : 150;
    SetAlpha(slot, 0);
    slides->Add(Animate(1, 0, 0.6f, 0.05f * static_cast<float>(count++), Easing::easeInOutExpo, [=, this](float rest) {
      CanvasRect& rect = RectOf(Slot(slot));
      rect.SetAnchoredPosition({end + way * rest, rect.AnchoredPosition().y, 0});
      SetAlpha(slot, 1 - rest);
    }));
  }
  SetText(furtherSlot, further > 0 ? "他" + NumberText(further) + StringAt(0) : "");
  return Routine2::Parallel(ResultPanel::Show(), Routine2::Then(0.3f, slides));
}

Routine2Ptr ClearChallengesView::Show(const std::vector<ImmutableClearChallengeModel>& challenges,
                                      const ResultActions& actions) {
  // A row takes six slots in this order, so the fifth row starts at 24, and slot 30, behind all
  // rows, holds the text for the further ones.
  enum { ROW, TEXT, GOLDEN_BOX, TAG, REWARD, EXP, PARTS, ROWS = 5 };
  std::vector<int> rows;
  for (int first = 0; first < ROWS * PARTS; first += PARTS) {
    // The number of rows filled so far is also the index of the next challenge, so rows are filled
    // from the top without gaps.
    const std::size_t number = rows.size();
    Slot(first).SetActive(number < challenges.size());
    if (number >= challenges.size()) continue;
    const ImmutableClearChallengeModel& challenge = challenges[number];
    const bool hasTag = !challenge.TagModel.Icon.empty();
    SetText(first + TEXT, challenge.Text);
    Slot(first + GOLDEN_BOX).SetActive(!hasTag);
    if (hasTag && actions.drawTagIcon) actions.drawTagIcon(Slot(first + TAG), challenge.TagModel);
    if (challenge.Reward && actions.drawReward) actions.drawReward(Slot(first + REWARD), *challenge.Reward);
    // The experience takes the place of a reward, and is seen just when there is none.
    Slot(first + EXP).SetActive(!challenge.Reward);
    SetText(first + EXP, "EXP " + NumberText(challenge.Exp));
    rows.push_back(first);
  }
  return ShowRows(rows, 1, std::ssize(challenges) - std::ssize(rows), ROWS * PARTS);
}

// Ten places, two on a line, with the text for the further ones in slot 10: 13 tags fill five
// lines and leave 3 to be counted.
Routine2Ptr RewardTagsView::Show(const std::vector<TagModel>& tags, const ResultActions& actions) {
  constexpr int PLACES = 10;
  std::vector<int> places;
  for (int place = 0; place < PLACES; ++place) {
    const std::size_t number = places.size();
    Slot(place).SetActive(number < tags.size());
    if (number >= tags.size()) continue;
    if (actions.drawTag) actions.drawTag(*Slot(place).Find("Label"), tags[number]);
    places.push_back(place);
  }
  return ShowRows(places, 2, std::ssize(tags) - std::ssize(places), PLACES);
}

}  // namespace game
