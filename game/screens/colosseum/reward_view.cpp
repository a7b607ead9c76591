/*
 * Shows the rewards of a colosseum as a column of cells and animates the progress along it. The
 * ColosseumView constructor builds a cell for each reward and puts the column into a scroll view.
 * StartAnimation then darkens what has been earned, scrolls to the next reward, pushes the cells
 * apart and lets the frame fly in around it. These steps are chained through OnComplete, each
 * starting when the one before has ended. Scrolling by hand is off from the first scroll until the
 * frame starts.
 */
#include "game/screens/colosseum/reward_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {
namespace {

using ChromeParts::Place;
using Align = BitmapFontDisplay::Align;

// What the frame takes above and below the cell that it surrounds.
constexpr float FRAME_TOP = 110, FRAME_BOTTOM = 30;
// Times the opening of the gap, the flight of the frame and the delay before the cell's bounce, so
// that the cell bounces just as the frame arrives.
constexpr float FOCUS_SECONDS = 0.4f;

std::shared_ptr<MovieClip> ColosseumClip(std::string_view symbol) {
  return BattleClip(symbol, LinkageSWF::COLOSSEUM);
}

std::shared_ptr<MovieClip> UnitClip(bool isPoint) {
  const auto unit = ColosseumClip("I_Yellow_Min_Unit");
  unit->gotoAndStop(isPoint ? 2 : 1);
  return unit;
}

// "5勝", "6勝以上" or "300P以上". What makes it up stands on one line.
std::shared_ptr<DisplayObjectContainer> NeedCount(std::int64_t count, bool isPoint, bool isOpenEnded) {
  constexpr float GAP = 8, BASELINE = 56;
  const auto line = std::make_shared<DisplayObjectContainer>();
  const auto number = ChromeParts::Number(NumberStyle::YELLOW100i, 80, Align::LEFT, NumberText(count));
  // The x at which the next piece starts. A number 90 wide puts the first word at 98; if that is
  // 40 wide, the next one starts at 146.
  float right = Place(*line, number)->width() + GAP;
  const auto add = [&](const std::shared_ptr<MovieClip>& word) {
    // Scaled before its height is read, so that its bottom rests on the baseline: a word 30 high
    // after scaling stands at y 26.
    AppDisplayObjectContainer::Scale(*word, 0.8f);
    right += Place(*line, word, right, BASELINE - word->height())->width() + GAP;
  };
  add(UnitClip(isPoint));
  if (isOpenEnded) add(ColosseumClip("I_Yellow_Min_More"));
  return line;
}

struct RewardName : CachedText {
  explicit RewardName(const std::string& name) {
    key_ = TTFCacheKey::COLOSSEUM_REWARD_CELL;
    AddText(CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 36,
                                      TextFormat::LEFT));
    field_->SetWidth(ColosseumRewardCell::WIDTH);
    field_->SetHeight(200);
    SetText(name);
    // The field is as wide as the cell, but the name may take only this much of it; the text is
    // set before the fit, which depends on it.
    constexpr float ROOM = 640;
    EngineTTFBitmapTextFieldExtensions::FitToWidth(*field_, ROOM);
  }
};

}  // namespace

ColosseumRewardCell::ColosseumRewardCell(const ColosseumAreaModel& colosseum, int index,
                                         std::function<void()> thumbnailSelected)
    : AppDisplayObjectContainer(ColosseumClip("RewardCell")),
      base_(AsMovieClip(Asset(), "base_mc")),
      completed_(AsMovieClip(Asset(), "completed_mc")),
      frameTop_(AsMovieClip(Asset(), "focusFrameTop_mc")),
      frameBottom_(AsMovieClip(Asset(), "focusFrameBottom_mc")) {
  // An index outside the rewards throws here, before anything is placed.
  const ImmutableRewardModel& reward = colosseum.Rewards.at(static_cast<std::size_t>(index));
  // These clips lie over the cell when they are shown later, and without mouse input they do not
  // keep taps from the thumbnail.
  for (const auto& hidden : {completed_, frameTop_, frameBottom_}) {
    hidden->visible = false;
    hidden->mouseEnabled = hidden->mouseChildrenEnabled = false;
  }

  const auto thumbnail = std::make_shared<RewardThumbnailSwf>(false, true, false, std::move(thumbnailSelected));
  Place(*base_, AddDestroyableItem(thumbnail), 750, 15)->Update(reward);
  Place(*base_, AddDestroyableItem(std::make_shared<RewardName>(reward.Item ? reward.Item->DetailName : "")), 93, 137);
  if (const auto icon = IconFactory::Sized(IconFactory::Reward(reward), 44)) Place(*base_, icon, 38, 133);

  // A repeated reward exists only with points. For wins, a NeedWinCount of 0 marks the open end.
  const bool isPoint = colosseum.IsPointReward, isRepeated = isPoint && reward.RepeatPoint > 0;
  const bool isOpenEnded = isPoint ? isRepeated : reward.NeedWinCount == 0;
  const auto need = Place(*base_, NeedCount(colosseum.GetDisplayNeedNum(index), isPoint, isOpenEnded), 53, 32);
  if (!isRepeated) return;
  Scale(*need, 0.85f);
  need->y += 13;
  const auto again = Place(*base_, ColosseumClip("I_Yellow_Mai"), 670, 65);
  const auto unit = UnitClip(true);
  Scale(*unit, 0.75f);
  Place(*again, unit, -10 - unit->width(), -5);
  const auto number = ChromeParts::Number(NumberStyle::YELLOW100i, 60, Align::RIGHT, NumberText(reward.RepeatPoint));
  Place(*again, AddDestroyableItem(number), unit->x - 10, -3);
  // The room runs from the left edge of the need to the left edge of the repeat number, which is
  // aligned right and so reaches left from its x. With a unit 40 wide, the number stands at -60;
  // if it is 120 wide, the room is 670 - 60 - 120 - 53 = 437. A need 460 wide is then squeezed to
  // 0.95 of its width, its height unchanged.
  const float room = again->x + number->x - number->width() - need->x;
  if (need->width() > room) need->scaleX *= room / need->width();
}

// Placed on the asset and not on base_, so that neither the darkening nor the bounce of base_
// touches the plate.
void ColosseumRewardCell::SetContinuousWinCountView(int winCount) {
  Place(*Asset(), AddDestroyableItem(std::make_shared<ContinuousWinPlateView>(ColosseumClip("StreakView"), winCount)),
        6, -28);
}

// --- A reward that he has

void ColosseumRewardCell::CompleteReward() {
  // The same end state as StartCompleteRewardAnimation, reached at once.
  base_->colorTransform = ThumbnailColor::DARKNESS_COLOR;
  completed_->visible = true;
}

// With a delay of 0.1 the cell darkens from 0.1 to 0.2, the mark fades in from 0.2 to 0.3 and
// shrinks from double size between 0.3 and 0.6. The returned tween ends at 0.9.
TweenHandle ColosseumRewardCell::StartCompleteRewardAnimation(float delay) {
  ColorTo(*base_, ThumbnailColor::DARKNESS_COLOR, 0.1f, delay);
  const float scale = completed_->scaleX;
  completed_->visible = true;
  completed_->alpha = 0;
  Scale(*completed_, 2 * scale);
  FadeIn(completed_.get(), 0.1f, delay + 0.1f)->OnStart([] {
    AudioManager::PlayAudioEvent(SE::COLOSSEUM_ALREADYGOTTEN);
  });
  ScaleTo(*completed_, scale, 0.3f, delay + 0.2f, false, "easeOutBounce");
  // Moves the mark to where it already is: the tween serves as a clock that leaves a pause after
  // the bounce, and the caller hangs the next step on its end.
  return MoveTo(completed_->x, completed_->y, 0.6f, completed_.get(), delay + 0.2f);
}

// --- The one that he is after

void ColosseumRewardCell::StartFocusInAnimation(const ColosseumAreaModel& colosseum) {
  AudioManager::PlayAudioEvent(SE::COLOSSEUM_BORDER);
  const bool isPoint = colosseum.IsPointReward, hasAll = colosseum.IsAllRewardsReceived();
  const Half left{AsMovieClip(frameTop_, "left_mc"), AsMovieClip(frameBottom_, "left_mc")};
  const Half right{AsMovieClip(frameTop_, "right_mc"), AsMovieClip(frameBottom_, "right_mc")};
  AsMovieClip(left.top, "text_mc")->gotoAndStop(isPoint ? 2 : 1);
  // Frame 3 when all is received, 2 for points, 1 for wins.
  AsMovieClip(right.top, "unit_mc")->gotoAndStop(hasAll ? 3 : isPoint ? 2 : 1);
  const auto add = [this](const Half& half, std::int64_t value, float x) {
    const auto number = ChromeParts::Number(NumberStyle::YELLOW100i, 52, Align::RIGHT, NumberText(value));
    Place(*half.top, AddDestroyableItem(number), x, 35);
  };
  add(left, isPoint ? colosseum.Point : colosseum.WinCount, isPoint ? -66 : -90);
  if (!hasAll) add(right, colosseum.RestNeedForProgressReward(), isPoint ? 533 : 511);
  frameTop_->visible = true;
  frameBottom_->visible = !hasAll;
  // With nothing left to earn, the upper part of the frame goes below the cell instead and the
  // lower part stays hidden.
  if (hasAll) {
    frameTop_->y = HEIGHT + 6;
    Asset()->AddChild(frameTop_);
  }
  SlideIn(left, -1);
  SlideIn(right, 1);

  const float y = base_->y;
  const float jump = hasAll ? 0 : 10;
  // The cell is lifted only when the delayed tween starts, then drops back to its resting y. With
  // all rewards received the jump is 0 and it stays still.
  MoveTo(base_->x, y, 0.3f, base_.get(), FOCUS_SECONDS, true, "easeOutBounce")->OnStart([base = base_.get(), y, jump] {
    base->y = y - jump;
  });
}

// Both clips of a half fly in and bounce off the other half.
void ColosseumRewardCell::SlideIn(const Half& half, float way) {
  constexpr float FROM_OUTSIDE = 0.6f * LayoutUtils::PSD_W, BOUNCE = 10;
  for (const auto& clip : {half.top, half.bottom}) {
    // The resting place is read before the clip is moved out, as both tweens must end there. Way
    // is -1 for the left and 1 for the right: a left clip resting at 100 is set to 90 on arrival
    // and bounces back to 100.
    const float x = clip->x, y = clip->y;
    clip->x = x + way * FROM_OUTSIDE;
    MoveTo(x, y, FOCUS_SECONDS, clip.get(), 0, true, "easeInExpo")->OnComplete([this, clip = clip.get(), x, y, way] {
      clip->x = x + way * BOUNCE;
      MoveTo(x, y, 0.2f, clip, 0, false, "easeOutBounce");
    });
  }
}

// --- The ladder

ColosseumView::ColosseumView(const Rectangle& rect, std::shared_ptr<const ColosseumAreaModel> colosseum, bool hasTabs,
                             const RewardSelected& thumbnailSelected)
    : colosseum_(std::move(colosseum)) {
  constexpr float TITLE_HEIGHT = 111, PADDING = 20;
  const float scale = rect.width / LayoutUtils::PSD_W;
  AddAsset();
  if (!hasTabs) Asset()->AddChild(ColosseumClip("RewardTitle"));
  for (int i = 0; i < std::ssize(colosseum_->Rewards); ++i) {
    // Shares ownership of the model, so the reward passed on stays valid as long as the handler
    // exists.
    const auto selected = [area = colosseum_, i, thumbnailSelected] {
      thumbnailSelected(area->Rewards[static_cast<std::size_t>(i)]);
    };
    const auto cell = AddDestroyableItem(std::make_shared<ColosseumRewardCell>(*colosseum_, i, selected));
    // The title takes the first 111 units when there are no tabs; the third cell then stands at
    // 111 plus two cell heights.
    cells_.push_back(
        Place(*Asset(), cell, 0, (hasTabs ? 0 : TITLE_HEIGHT) + ColosseumRewardCell::HEIGHT * static_cast<float>(i)));
  }
  if (colosseum_->ContinuousWinCount > 0 && !cells_.empty()) {
    // Once all is received the index may lie past the end, so the plate stays on the last cell:
    // with 5 cells, index 5 becomes 4.
    const int last = static_cast<int>(cells_.size()) - 1, next = std::min(colosseum_->GetProgressRewardIndex(), last);
    cells_[static_cast<std::size_t>(next)]->SetContinuousWinCountView(static_cast<int>(colosseum_->ContinuousWinCount));
  }

  const auto content = Asset();
  scroll_ = AddDestroyableItem(
      std::make_shared<ScrollView>(LayoutUtils::STAGE_W, rect.height, PADDING * scale, PADDING * scale));
  scroll_->AddItem(content, scale);
  content->x = (LayoutUtils::STAGE_W - ColosseumRewardCell::WIDTH * scale) / 2;
  // The extra 200 at the bottom holds the cells that MakeRoomForFrame later pushes down by up to
  // 140, as the size is not set again.
  scroll_->SetContentSize(LayoutUtils::STAGE_W, content->height() + 200 * scale, true);
  scroll_->y = rect.y;
  AddChildAt(scroll_, 0);
}

void ColosseumView::StartAnimation(bool didGetReward) {
  if (cells_.empty()) return;
  // With next at 3 and a reward just received, cells 0 and 1 darken at once and cell 2 plays its
  // animation before the scroll goes on to cell 3. Without a new reward, cells 0 to 2 darken at
  // once. If next is 0, both cases scroll straight to it.
  const int next = colosseum_->GetProgressRewardIndex(), earned = didGetReward ? std::max(next - 1, 0) : next;
  for (int i = 0; i < earned; ++i) cells_[static_cast<std::size_t>(i)]->CompleteReward();
  if (earned == next) return ScrollToNextReward(0.5f);
  ScrollToCell(earned, 0.5f)->OnComplete([this, earned] {
    cells_[static_cast<std::size_t>(earned)]->StartCompleteRewardAnimation(0.1f)->OnComplete(
        [this] { ScrollToNextReward(0.4f); });
  });
}

// Meanwhile the player cannot scroll.
TweenHandle ColosseumView::ScrollToCell(int index, float time) {
  const float top = scroll_->PaddingTop();
  // Cell positions are unscaled, hence the factor. With a top of 10, a scale of 0.5 and a cell at
  // 400, y is 10 - 200 + 20 = -170. The first cell goes to the top padding itself.
  const float y = index > 0 ? top - cells_[static_cast<std::size_t>(index)]->y * Asset()->scaleY + 20 : top;
  // Not undone here: the focus step in MakeRoomForFrame turns scrolling on again, so each scroll
  // has to lead there.
  scroll_->SetScrollEnabled(false);
  return scroll_->ScrollTo(scroll_->ConvertValidScrollY(y), time, "easeOutExpo");
}

void ColosseumView::ScrollToNextReward(float time) {
  // Stays on the last cell when all is received. Needs at least one cell, which StartAnimation
  // checks before it starts the chain.
  const int index = std::min(colosseum_->GetProgressRewardIndex(), static_cast<int>(cells_.size()) - 1);
  ScrollToCell(index, time)->OnComplete([this, index] { MakeRoomForFrame(index); });
}

void ColosseumView::MakeRoomForFrame(int index) {
  const bool hasAll = colosseum_->IsAllRewardsReceived();
  const auto focus = [this, index] {
    scroll_->SetScrollEnabled(true);
    scroll_->SetScrollBarHidden(true);
    cells_[static_cast<std::size_t>(index)]->StartFocusInAnimation(*colosseum_);
  };
  // The frame then stands below the cell, so no gap is opened.
  if (hasAll) return focus();
  for (int i = index; i < std::ssize(cells_); ++i) {
    DisplayObject& cell = *cells_[static_cast<std::size_t>(i)];
    // The focused cell moves by 110 and those after it by 140, which leaves 110 free above it and
    // 30 below. With cells at 600 and 800, the first focused, they end at 710 and 940.
    const float down = i == index ? FRAME_TOP : FRAME_TOP + FRAME_BOTTOM;
    const TweenHandle moving = MoveTo(cell.x, cell.y + down, FOCUS_SECONDS, &cell);
    // Hung on one cell's tween alone, so that the focus starts once and not for every moving cell.
    if (i == index) moving->OnComplete(focus);
  }
}

}  // namespace game
