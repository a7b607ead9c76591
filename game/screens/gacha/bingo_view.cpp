/*
 * Draws the board of a bingo sheet from named places in a clip and plays its movements as tasks
 * that end with their animation. The constructor fills cells, banner and rewards but leaves the
 * board invisible and without buttons; Appear must run first. Roulette and ShowGotLocation belong
 * together and need a valid GotLocation, the first picking out the cell and the second replacing
 * its clip. A cell's reward pointer doubles as its state, since blinking goes by it. The effect
 * view is separate and lies over the board for a moment.
 */
#include "game/screens/gacha/bingo_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/motion.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/thumbnails/character_display.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/views/banner.h"

namespace game {
namespace {

constexpr Vector2 CELL{248, 212};

std::shared_ptr<MovieClip> BingoClip(std::string_view name) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::GACHA_BINGO, name);
  // Clips are stopped at once, so that a frame changes only when the code here picks one.
  clip->StopAll();
  return clip;
}

Task<> Until(TweenHandle tween) {
  return UntilComplete(std::move(tween));
}

}  // namespace

GachaBingoView::GachaBingoView(std::shared_ptr<const ImmutableGachaBingoModel> sheet,
                               std::function<void()> rewardSelected)
    : AppDisplayObjectContainer(BingoClip("BingoBoard")), sheet_(std::move(sheet)) {
  // GotLayout sets the number of cells. The vector does not grow after this loop, which lets
  // Roulette keep pointers into it.
  const int cells = static_cast<int>(sheet_->GotLayout.size());
  for (int i = 0; i < cells; ++i) AddCell(i);
  AddBanner();
  AddBingoRewards(rewardSelected);
  // Called with nothing to do, this hides both buttons until the controller calls it again with
  // actions.
  EnableButtons(nullptr, nullptr);
  scaleX = scaleY = LayoutUtils::MIN_SCALE;
  LayoutUtils::SetCenterOfRect(*this, {0, 0, LayoutUtils::STAGE_W, LayoutUtils::STAGE_H});
  visible = false;
}

std::shared_ptr<MovieClip> GachaBingoView::Place(const std::string& name) const {
  return AsMovieClip(Asset(), name);
}

void GachaBingoView::AddCell(int index) {
  Cell cell;
  cell.clip =
      Place("Cell_" + NumberText(index))->AddChild(BingoClip(IsOpen(index) ? "BingoCellChecked" : "BingoCellNormal"));
  cell.light = AsMovieClip(cell.clip, "Light");
  // An open cell gets no reward, and the null pointer is what BlinkOpenCells looks for.
  if (!IsOpen(index)) ShowReward(cell, index);
  cells_.push_back(std::move(cell));
}

void GachaBingoView::ShowReward(Cell& cell, int index) {
  const auto place = Place("Reward_" + NumberText(index));
  const auto number = static_cast<size_t>(index);
  if (sheet_->IsOneMore) {
    if (number >= sheet_->OneMoreLayout.size()) return;
    const auto mark = place->AddChild(BingoClip("OneMoreThumbnail"));
    // The layout counts from 0 and frames count from 1, so the value 0 shows frame 1.
    mark->gotoAndStop(sheet_->OneMoreLayout[number] + 1);
    cell.reward = mark;
  } else if (number < sheet_->RewardLayout.size()) {
    const auto thumbnail = AddDestroyableItem(std::make_shared<RewardThumbnailSwf>(true, false, false));
    thumbnail->Update(sheet_->RewardLayout[number]);
    thumbnail->x = (CELL.x - RewardThumbnailSwf::BASE_SIZE) / 2;
    thumbnail->y = (CELL.y - RewardThumbnailSwf::BASE_SIZE) / 2;
    cell.reward = place->AddChild(thumbnail);
  }
}

void GachaBingoView::AddBanner() {
  if (sheet_->Banner2URL.empty()) return;
  const auto place = Place("Banner");
  // Measured before the banner becomes a child, so this is the size of the place itself. The
  // banner is then centred in it.
  const Vector2 size{place->width(), place->height()};
  const auto banner = AddDestroyableItem(std::make_shared<SlideBanner>(std::vector{sheet_->Banner2URL}, size));
  place->AddChild(banner);
  banner->Load(size.x / 2, size.y / 2);
}

void GachaBingoView::AddBingoRewards(const std::function<void()>& selected) {
  const auto& rewards = sheet_->BingoRewards;
  // A single reward gets the large place "BingoReward" at full size, and its amount unless it is a
  // card or a ticket. Several go to "BingoReward0" up to "BingoReward4", scaled down and without
  // amounts; of seven, the first five are shown.
  const bool isSingle = rewards.size() == 1;
  constexpr size_t PLACES = 5;  // what is more is told with the bingo
  for (size_t i = 0; i < std::min(rewards.size(), PLACES); ++i) {
    const RewardType type = rewards[i].Type;
    const bool showsAmount = isSingle && type != RewardType::CARD && type != RewardType::GACHA_TICKET;
    const auto thumbnail = AddDestroyableItem(
        std::make_shared<RewardThumbnailSwf>(showsAmount, !isSingle || type == RewardType::CARD, false, selected));
    // Set ahead of Update, so that it is in place when the thumbnail is filled.
    thumbnail->CardSort = CardSort::RARITY;
    thumbnail->Update(rewards[i]);
    if (!isSingle) thumbnail->scaleX = thumbnail->scaleY = 0.54f;
    Place(isSingle ? "BingoReward" : "BingoReward" + NumberText(static_cast<int>(i)))->AddChild(thumbnail);
  }
}

void GachaBingoView::BlinkOpenCells() {
  for (const Cell& cell : cells_) {
    // Includes a cell that ShowGotLocation has just opened, because that clears its reward.
    if (!cell.reward) BlinkLight(cell);
  }
}

void GachaBingoView::BlinkLight(const Cell& cell) {
  cell.light->visible = true;
  Blink::StartBlink(*cell.light, 1, 0, 1);
}

void GachaBingoView::EnableButtons(std::function<void()> detail, std::function<void()> close) {
  for (const auto& [name, action] :
       {std::pair("BtnDetail", std::move(detail)), std::pair("BtnClose", std::move(close))}) {
    const auto clip = Place(name);
    clip->visible = action != nullptr;
    // The button keeps its own copy of the action, so the caller's function need not outlive this
    // call.
    if (action) AddDestroyableItem(std::make_shared<UIShiftDownButtonSwf>(*clip, [action](UIButtonSwf&) { action(); }));
  }
}

Task<> GachaBingoView::Appear() {
  // The resting place is the centred position from the constructor. It is remembered before the
  // board is moved a full stage height up, to slide back to it.
  const float restingY = y;
  visible = true;
  alpha = 0;
  y = -LayoutUtils::STAGE_H;
  FadeIn(this, 0.3f);
  // With a cell to open, the open ones blink during the roulette. Otherwise the controller starts
  // the blinking right after this.
  if (sheet_->GotLocation >= 0) BlinkOpenCells();
  co_await Until(MoveTo(x, restingY, 0.6f, this, 0, false, "easeOutBack"));
}

// It slows down, and most often stops one short of the cell, which then lights up by itself.
Task<> GachaBingoView::Roulette() {
  std::vector<Cell*> closed;
  for (size_t i = 0; i < cells_.size(); ++i) {
    if (!IsOpen(static_cast<int>(i))) closed.push_back(&cells_[i]);
  }
  for (const Cell* cell : closed) BlinkLight(*cell);
  co_await Delay(1);
  for (const Cell* cell : closed) {
    Blink::StopBlink(*cell->light);
    // A blink can stop at any alpha, so it is set back to full; from here on visible alone
    // switches the light.
    cell->light->alpha = 1;
    cell->light->visible = false;
  }
  // at() throws for a location outside the board, and the controller then reports the failure and
  // closes the sheet.
  Cell& target = cells_.at(static_cast<size_t>(sheet_->GotLocation));
  const int count = static_cast<int>(closed.size());
  const int place = static_cast<int>(std::ranges::find(closed, &target) - closed.begin());
  const int shortBy = MathUtils::RandomShare() < 0.75f ? 1 : 0;
  // Two or three full rounds, then on to the target. With 5 closed cells, the target at place 2
  // and 2 rounds, there are 13 steps, and the last one, 12 % 5, lights place 2. One short gives 12
  // steps and ends on place 1. From place 0, one short is the last cell of the round before.
  const int steps = MathUtils::RandomNumber(2, 3) * count + place - shortBy + 1;
  constexpr int SLOW_STEPS = 5;
  // A single closed cell leaves nothing to run over, so the loop is skipped.
  for (int step = 0; step < steps && count > 1; ++step) {
    for (Cell* cell : closed) cell->light->visible = cell == closed[static_cast<size_t>(step % count)];
    AudioManager::PlayAudioEvent(SE::GACHA_BINGO_CURSOR);
    const int left = steps - step;
    // The last five steps get longer and longer: the wait is 0.07 until then, 0.14 with five left
    // and 0.42 with one left.
    Task<> waiting = Delay(left > SLOW_STEPS ? 0.07f : 0.07f + 0.07f * static_cast<float>(SLOW_STEPS - left + 1));
    co_await waiting;
  }
  // Puts the light on the target whether or not the run stopped one short.
  for (Cell* cell : closed) cell->light->visible = cell == &target;
  AudioManager::PlayAudioEvent(SE::GACHA_BINGO_CURSOR);
  for (int blink = 0; blink < 3; ++blink) {
    target.light->alpha = 0;
    co_await Until(FadeIn(target.light.get(), 0.18f));
  }
  AudioManager::PlayAudioEvent(SE::GACHA_BINGO_GET);
  if (!target.reward) co_return;
  const auto rays = BingoClip("BingoCellRay");
  rays->x = CELL.x / 2;
  rays->y = CELL.y / 2;
  target.clip->AddChild(rays);
  RotateTo(*rays, 180, 3, 0, false, "linear");
  co_await Until(MoveTo(target.reward->x, target.reward->y - 20, 0.4f, target.reward.get()));
  co_await Delay(0.4f);
}

Task<> GachaBingoView::ShowGotLocation() {
  Cell& cell = cells_.at(static_cast<size_t>(sheet_->GotLocation));
  // With its reward gone the cell counts as open from now on.
  if (const auto reward = std::exchange(cell.reward, nullptr)) reward->visible = false;
  // The parent is fetched first, because the clip has none once it is removed.
  DisplayObjectContainer& place = *cell.clip->parent();
  cell.clip->RemoveFromParent();
  cell.clip = place.AddChild(BingoClip("BingoCellChecked"));
  cell.light = AsMovieClip(cell.clip, "Light");
  cell.light->visible = true;
  AudioManager::PlayAudioEvent(SE::GACHA_BINGO_CHECKED);
  cell.clip->scaleX = cell.clip->scaleY = 2;
  // At double size this offset keeps the middle of the cell where it belongs: -124 + 248 is 124,
  // half of the width. Both tweens share length and easing, so the middle stays there while the
  // clip shrinks.
  cell.clip->x = -CELL.x / 2;
  cell.clip->y = -CELL.y / 2;
  MoveTo(0, 0, 0.35f, cell.clip.get(), 0, false, "easeInExpo");
  co_await Until(ScaleTo(*cell.clip, 1, 0.35f, 0, false, "easeInExpo"));
}

Task<> GachaBingoView::ShowLines() {
  for (const int cell : sheet_->GetBingoLayout()) {
    const Cell& part = cells_.at(static_cast<size_t>(cell));
    AsMovieClip(part.clip, "Bg")->gotoAndStop(2);
    part.light->visible = true;
    part.light->gotoAndStop(2);
    // The light may be blinking already since Appear, so that is stopped before the new rhythm
    // starts.
    Blink::StopBlink(*part.light);
    Blink::StartBlink(*part.light, 0.5f, 0.2f, 1);
  }
  if (sheet_->BingoType == ImmutableGachaBingoModel::Type::REACH) {
    for (const auto& line : sheet_->GetReachLines()) {
      // The distance between neighbours in a line tells its direction. With three cells to a row,
      // 0-1-2 has step 1, 0-3-6 step 3, 0-4-8 step 4 and 2-4-6 step 2. The last uses the diagonal
      // clip mirrored.
      const int step = line[1] - line[0];
      const auto mark = BingoClip(step == 1 ? "ReachH" : step == 3 ? "ReachV" : "ReachD");
      if (step == 2) mark->scaleX = -1;  // from the upper right corner down
      const auto middle = Place("Cell_" + NumberText(line[1]));
      mark->x = middle->x + CELL.x / 2;
      mark->y = middle->y + CELL.y / 2;
      // The mark lies over the cells and must not catch taps meant for what is below.
      mark->mouseEnabled = mark->mouseChildrenEnabled = false;
      Asset()->AddChild(mark);
      Blink::StartBlink(*mark, 0.8f, 0.2f, 1);
    }
  }
  co_await Delay(1);
}

// --- The effect

GachaBingoEffectView::GachaBingoEffectView(bool isBingo)
    : AppDisplayObjectContainer(BingoClip("BingoEffect")), isBingo_(isBingo), text_(BingoClip("BingoText")) {
  AsMovieClip(Asset(), "Ray")->gotoAndStop(isBingo ? 2 : 1);
  text_->gotoAndStop(isBingo ? 2 : 1);
  mouseEnabled = mouseChildrenEnabled = false;
  const float scale = LayoutUtils::STAGE_W / LayoutUtils::PSD_W;
  scaleX = scaleY = scale;
  // Centres a height of 600, measured before scaling, on the stage.
  y = (LayoutUtils::STAGE_H - 600 * scale) / 2;
  AddChild(text_);
  if (!isBingo) return;
  // Only a bingo has stars and needs the 3D layers. Destroy takes stars_ as the sign that both
  // have to be undone.
  stars_ = &ParticleFactory::CreateGachaBingoParticle(CameraHelper::Front3DLayer());
  CameraHelper::Activate3Ds(true);
}

Task<> GachaBingoEffectView::Appear() {
  AudioManager::PlayAudioEvent(isBingo_ ? SE::GACHA_BINGO_BINGO : SE::GACHA_BINGO_REACH);
  alpha = 0;
  FadeIn(this, 0.2f);
  RotateTo(*AsMovieClip(Asset(), "Ray"), 90, 3, 0, false, "linear");
  // The text shrinks from triple size around a fixed middle. At scale 3 it starts at -1024 and is
  // 3072 wide, so its middle is 512, as at rest. Vertically, -30 + 330 and 190 + 110 both give
  // 300.
  constexpr float HALF_WIDTH = 512, MIDDLE = 190, HALF_HEIGHT = 110;
  text_->scaleX = text_->scaleY = 3;
  text_->x = -2 * HALF_WIDTH;
  text_->y = MIDDLE - 2 * HALF_HEIGHT;
  MoveTo(0, MIDDLE, 0.5f, text_.get(), 0, false, "easeOutBack");
  co_await Until(ScaleTo(*text_, 1, 0.5f, 0, false, "easeOutBack"));
  Task<> waiting = Delay(isBingo_ ? 1.6f : 0.8f);
  co_await waiting;
  co_await Until(FadeOut(this, 0.2f));
}

void GachaBingoEffectView::Destroy() {
  if (stars_) {
    stars_->Destroy();
    CameraHelper::Activate3Ds(false);
  }
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
