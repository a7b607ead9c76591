#include "game/ui/menus/tutorial_view.h"

#include <algorithm>
#include <stdexcept>

#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/hand_pointer.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/overlays/rect_mask_view.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using namespace LayoutUtils;

// --- What each step shows

enum class Dim { CLEAR, AROUND_TARGET, ALL };

struct Page {
  const char* words;
  Dim dim;
};

struct Lesson {
  TutorialStep step;
  bool hasHand;  // it ends with a tap on a target; without the hand anywhere
  std::vector<Page> pages;
  float handAt = 0.5f;  // a share of the target's width
};

const std::vector<Lesson>& Lessons() {
  using enum TutorialStep;
  using enum Dim;
  static const std::vector<Lesson> lessons{
      {HomeGachaButton, true, {{"まずは「ガチャ」で、\n新しい駒を呼び出しましょう。", CLEAR}}},
      {HomeGuideButton, true, {{"遊びかたは「ガイド」が教えてくれます。\n報酬ももらえます！", CLEAR}}},
      {Gacha, false, {{"旅立つあなたに贈るガチャです。\n納得がいくまで、何度でも引けます。", AROUND_TARGET}}},
      {GachaDetailButton, false, {{"どんな駒が出るかは、\n「提供割合」で確かめられます。", AROUND_TARGET}}},
      {GachaExecButton, true, {{"", CLEAR}}},
      {GuideReward, true, {{"達成したお題の報酬を\n受け取りましょう。", CLEAR}}},
      {GuidePanel, false, {{"ほかのお題も、達成するたびに\n報酬がもらえます。", AROUND_TARGET}}},
      {GuideComplete, true, {{"お題をすべて達成しました！\n特別な報酬を受け取りましょう。", CLEAR}}},
      {PowerUpSelectTarget, true, {{"強化したい駒を選びましょう。", CLEAR}}},
      {PowerUpTopReinforceButton, true, {{"次は、素材にする駒を選びます。", CLEAR}}},
      {PowerUpSelectMaterial, true, {{"この駒を素材にしましょう。", CLEAR}}},
      {PowerUpFixMaterialCard, true, {{"", CLEAR}}},
      {PowerUpExecButton, true, {{"", CLEAR}}},
      {PowerUpCharaDetail,
       false,
       {{"駒のレベルが上がり、\nHPと攻撃力が高くなりました。", AROUND_TARGET},
        {"レベルが最大になると、\n進化や闘化ができる駒もいます。", AROUND_TARGET},
        {"お気に入りの駒を強化して、\nバトルを有利に進めましょう！", ALL}}},
      {EvolutionSelectTarget, true, {{"進化させたい駒を選びましょう。", CLEAR}}},
      {EvolutionSelectItem, false, {{"こちらが今の駒の強さです。", AROUND_TARGET}}},
      {EvolutionAfterExec, false, {{"進化すると、こんなに強くなります。", AROUND_TARGET}}},
      {EvolutionExecButton, true, {{"", CLEAR}}},
      {EvolutionCharaDetail,
       false,
       {{"進化した駒は能力が上がり、\nスキルも強くなります。", AROUND_TARGET},
        {"進化に使うアイテムは、\nクエストなどで集めましょう。", ALL}}},
      {ReverseCoinBuy, true, {{"逆転コインで、\nこの駒を手に入れましょう。", CLEAR}}, 0.82f},
      {ReverseCoinComplete,
       false,
       {{"逆転コインは、\n使わない駒を手放すと手に入ります。", CLEAR},
        {"交換できる駒は、\nこれからも増えていきます。", CLEAR}}},
  };
  return lessons;
}

const Lesson& LessonOf(TutorialStep step) {
  const auto found = std::ranges::find(Lessons(), step, &Lesson::step);
  if (found == Lessons().end()) throw std::logic_error("A tutorial step has no lesson");
  return *found;
}

// --- Who knows of them

struct ShownTutorials {
  int count = 0;
};

void CountTutorials(int change) {
  LoopState<ShownTutorials>().count += change;
}

// --- How it looks

// Words in a frame that fits them, whose tail points up or down to what they tell of. Its origin is the tail's tip.
class TutorialBalloon : public AppDisplayObjectContainer {
 public:
  enum class Tail { NONE, UP, DOWN };

  TutorialBalloon(const char* words, Tail tail, bool asksForTap) {
    constexpr float SIDE = 52, TOP = 36, TAIL = 34, MOST = 940;
    constexpr int CENTRED = 1;
    AddAsset();
    const auto text = CorvaneText::CreateField(
        CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_DARK, 38, CENTRED, true, 1.35f));
    text->SetWidth(MOST - 2 * SIDE);
    text->SetText(words);
    width_ = text->textWidth() + 2 * SIDE;
    height_ = text->textHeight() + 2 * TOP;
    const float top = tail == Tail::UP ? TAIL : tail == Tail::DOWN ? -TAIL - height_ : -height_ / 2;

    const auto frame =
        AddAt(*Asset(), LinkageSWF::CreateScale9MovieClip(LinkageSWF::TUTORIAL, "TutorialBalloon"), 0, top);
    frame->SetWidth(width_);
    frame->SetHeight(height_);
    frame_ = frame;
    if (tail != Tail::NONE) {
      tail_ = Asset()->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::TUTORIAL, "TutorialBalloonTail"));
      if (tail == Tail::DOWN) tail_->scaleY = -1;
    }
    text->SetHeight(text->textHeight());
    text_ = AddAt(*Asset(), text, 0, top + TOP);
    if (asksForTap) {
      pointer_ = AddDestroyableItem(AddAt(*Asset(), std::make_shared<HandCursorSwf>(), 0, top + height_ - 30));
      pointer_->HideHand();
      Scale(*pointer_, 0.4f);
    }
    Lock(true);
  }

  float Extent() const { return height_ + 34; }

  // The tail points there, and the frame stays on the screen.
  void PointAt(float stageX, float stageY) {
    x = stageX;
    y = stageY;
    Scale(*this, MIN_SCALE);
    const float half = width_ / 2, edge = 16;
    const float leftmost = edge - x / MIN_SCALE, rightmost = (STAGE_W - x) / MIN_SCALE - edge - width_;
    const float left = std::clamp(-half, std::min(leftmost, rightmost), std::max(leftmost, rightmost));
    frame_->x = left;
    text_->x = left + (width_ - text_->width()) / 2;
    if (pointer_) pointer_->x = left + width_ - 34;
  }

  void PopUp() {
    AudioManager::PlayAudioEvent("sfx_sys006");
    Asset()->alpha = 0;
    Scale(*Asset(), 0.9f);
    FadeIn(Asset().get(), 0.2f);
    ScaleTo(*Asset(), 1, 0.8f, 0, false, "easeOutElastic");
  }

 private:
  float width_ = 0, height_ = 0;
  std::shared_ptr<DisplayObject> frame_, tail_, text_;
  std::shared_ptr<HandCursorSwf> pointer_;
};

class MainSceneTutorialView : public AppDisplayObjectContainer {
 public:
  MainSceneTutorialView(const Lesson& lesson, std::vector<Rectangle> targets)
      : lesson_(lesson), targets_(std::move(targets)) {
    AddAsset();
    AddDestroyableItem(AddChild(std::make_shared<BackgroundView>(0)));  // keeps all touches from the screen below
    mask_ = AddChild(std::make_shared<RectMaskView>());
    if (lesson_.hasHand) {
      for (const Rectangle& target : targets_) AddButton(target);
    } else {
      AddButton({0, 0, STAGE_W, STAGE_H});
    }
    alpha = 0;
    FadeIn(nullptr, FADE_SECONDS);
    CountTutorials(1);
  }

  void Destroy() override {
    if (std::exchange(isEnded_, true)) return;
    EndView(balloon_);
    EndView(hand_);
    AppDisplayObjectContainer::Destroy();
    CountTutorials(-1);
  }

  void Show(const Page& page) {
    EndView(balloon_);
    Enable(false);
    const Rectangle all{0, 0, STAGE_W, STAGE_H};
    const Rectangle target = targets_.empty() ? all : targets_.front();
    std::vector<Rectangle> holes;
    if (page.dim == Dim::AROUND_TARGET) holes.push_back(target);
    if (page.dim == Dim::CLEAR) holes.push_back(all);
    mask_->SetMaskByRect(holes);
    Rectangle free = target;  // what the balloon must not cover
    if (lesson_.hasHand) free = Union(free, PlaceHand(target));
    if (*page.words) AddBalloon(page, free, target.x + lesson_.handAt * target.width);
  }

  Task<int> WaitForTap() {
    Enable(true);
    tapped_ = {};
    return tapped_.GetTask();
  }

  static constexpr float FADE_SECONDS = 0.1f;

 private:
  void AddButton(const Rectangle& area) {
    const auto clip = AddAt(*this, LinkageSWF::CreateRect(area.width, area.height, {}), area.x, area.y);
    const int number = static_cast<int>(buttons_.size());
    buttons_.push_back(AddDestroyableItem(std::make_shared<UIButtonSwf>(*clip, [this, number](UIButtonSwf&) {
      const CompletionSource<int> tapped = tapped_;  // whoever waits may end this view
      tapped.SetResult(number);
    })));
    buttons_.back()->SetTransparent();
  }

  void Enable(bool isEnabled) {
    for (const auto& button : buttons_) button->SetEnabled(isEnabled);
  }

  Rectangle PlaceHand(const Rectangle& target) {
    constexpr float REACH_BELOW = 205, HALF_WIDTH = 66;  // of its artwork, whose origin is the finger's tip
    if (!hand_) hand_ = AddChild(std::make_shared<HandCursorSwf>());
    Scale(*hand_, MIN_SCALE);
    hand_->x = target.x + lesson_.handAt * target.width;
    hand_->y = target.y + target.height / 2;
    return {hand_->x - HALF_WIDTH * MIN_SCALE, hand_->y, 2 * HALF_WIDTH * MIN_SCALE, REACH_BELOW * MIN_SCALE};
  }

  // On the side with more room; over the target where it fills the screen.
  void AddBalloon(const Page& page, const Rectangle& told, float pointsAt) {
    using Tail = TutorialBalloon::Tail;
    const float above = told.y - SAFE_AREA_TOP_HEIGHT, below = STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - told.Bottom();
    const Tail tail = page.dim == Dim::ALL || targets_.empty() ? Tail::NONE : below >= above ? Tail::UP : Tail::DOWN;
    balloon_ = AddChild(std::make_shared<TutorialBalloon>(page.words, tail, !lesson_.hasHand));
    const float gap = 10 * MIN_SCALE, height = balloon_->Extent() * MIN_SCALE;
    if (tail == Tail::NONE)
      balloon_->PointAt(STAGE_W / 2, STAGE_H / 2);
    else if (tail == Tail::UP)
      balloon_->PointAt(pointsAt, std::min(told.Bottom() + gap, STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - gap - height));
    else
      balloon_->PointAt(pointsAt, std::max(told.y - gap, SAFE_AREA_TOP_HEIGHT + gap + height));
    balloon_->PopUp();
  }

  const Lesson& lesson_;
  const std::vector<Rectangle> targets_;
  std::shared_ptr<RectMaskView> mask_;
  std::shared_ptr<HandCursorSwf> hand_;
  std::shared_ptr<TutorialBalloon> balloon_;
  std::vector<std::shared_ptr<UIButtonSwf>> buttons_;
  CompletionSource<int> tapped_;
  bool isEnded_ = false;
};

struct ShownView {
  std::shared_ptr<MainSceneTutorialView> view;
  ~ShownView() { EndView(view); }
};

}  // namespace

Task<int> ShowTutorial(TutorialStep step, std::vector<Rectangle> targets, DisplayObjectContainer* container) {
  constexpr float SECONDS_TO_READ = 0.5f;  // a tap that was meant for the screen below does not end it
  const Lesson& lesson = LessonOf(step);
  if (lesson.hasHand && targets.empty()) throw std::invalid_argument("A tutorial step has no target");
  const Handle<DisplayObjectContainer> layer = container ? container : CameraHelper::ModalLayer();

  ShownView shown;
  shown.view = std::make_shared<MainSceneTutorialView>(lesson, std::move(targets));
  if (layer) layer->AddChild(shown.view);
  const auto artwork = LinkageSWF::HoldSwfs({LinkageSWF::TUTORIAL});
  Task<> loading = WaitFor(artwork);
  co_await loading;
  Task<> fading = Delay(MainSceneTutorialView::FADE_SECONDS);
  co_await fading;

  int target = 0;
  for (const Page& page : lesson.pages) {
    shown.view->Show(page);
    Task<> reading = Delay(SECONDS_TO_READ);
    co_await reading;
    Task<int> tapping = shown.view->WaitForTap();
    target = co_await tapping;
  }
  co_return target;
}

bool IsTutorialShown() {
  return LoopState<ShownTutorials>().count > 0;
}

}  // namespace game
