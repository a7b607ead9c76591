/*
 * Runs one tutorial step as a coroutine: it finds the step's lesson, lays a view over the screen,
 * loads the artwork and then shows the lesson's pages one after another, each until a tap. The
 * view lights the targets, places the hand first and the balloon around it, and reports taps
 * through a CompletionSource that is renewed for each further page. ShowTutorial owns the view
 * through a guard in its own frame, so finishing and dropping the task both end it. A counter kept
 * in the loop's state tells other screens that a tutorial is up.
 */
#include "game/ui/menus/tutorial_view.h"

#include <algorithm>
#include <stdexcept>

#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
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

// Empty words mean a page without a balloon, where the hand alone points. The pointer must not be
// null, since Show reads its first character.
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
  // Built once and never changed, so the reference that a view keeps to its lesson stays valid. A
  // new TutorialStep needs a row here, or LessonOf throws.
  static const std::vector<Lesson> lessons{
      {HomeGachaButton, true, {{"まずは「ガチャ」で、\n新しい駒を呼び出しましょう。", AROUND_TARGET}}},
      {HomeGuideButton, true, {{"遊び方は「ガイド」が教えてくれます。\n報酬ももらえます！", AROUND_TARGET}}},
      {Gacha, false, {{"旅立つあなたに贈るガチャです。\n納得がいくまで、何度でも引けます。", AROUND_TARGET}}},
      {GachaDetailButton, false, {{"どんな駒が出るかは、\n「提供割合」で確かめられます。", AROUND_TARGET}}},
      {GachaExecButton, true, {{"", AROUND_TARGET}}},
      {GuideReward, true, {{"達成したお題の報酬を\n受け取りましょう。", AROUND_TARGET}}},
      {GuidePanel, false, {{"他のお題も、達成するたびに\n報酬がもらえます。", AROUND_TARGET}}},
      {GuideComplete, true, {{"お題をすべて達成しました！\n特別な報酬を受け取りましょう。", AROUND_TARGET}}},
      {PowerUpSelectTarget, true, {{"強化したい駒を選びましょう。", AROUND_TARGET}}},
      {PowerUpTopReinforceButton, true, {{"次は、素材にする駒を選びます。", AROUND_TARGET}}},
      {PowerUpSelectMaterial, true, {{"この駒を素材にしましょう。", AROUND_TARGET}}},
      {PowerUpFixMaterialCard, true, {{"", AROUND_TARGET}}},
      {PowerUpExecButton, true, {{"", AROUND_TARGET}}},
      {PowerUpCharaDetail,
       false,
       {{"駒のレベルが上がり、\nHPと攻撃力が高くなりました。", AROUND_TARGET},
        {"レベルが最大になると、\n進化や闘化ができる駒もいます。", AROUND_TARGET},
        {"お気に入りの駒を強化して、\nバトルを有利に進めましょう！", ALL}}},
      {EvolutionSelectTarget, true, {{"進化させたい駒を選びましょう。", AROUND_TARGET}}},
      {EvolutionSelectItem, false, {{"こちらが今の駒の強さです。", AROUND_TARGET}}},
      {EvolutionAfterExec, false, {{"進化した駒は、\n育てるともっと強くなります。", AROUND_TARGET}}},
      {EvolutionExecButton, true, {{"", AROUND_TARGET}}},
      {EvolutionCharaDetail,
       false,
       {{"進化した駒は、\n進化前よりも強く育ちます。", AROUND_TARGET},
        {"進化に使うアイテムは、\nミッションや交換所で集めましょう。", ALL}}},
      {ReverseCoinBuy, true, {{"逆転コインで、\nこの駒を手に入れましょう。", AROUND_TARGET}}, 0.82f},
      {ReverseCoinComplete,
       false,
       {{"逆転コインは、\nB以上の戦士を売却すると手に入ります。", CLEAR},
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

// Called with 1 when a view is built and with -1 when it is destroyed; the two must stay paired,
// or IsTutorialShown sticks.
void CountTutorials(int change) {
  LoopState<ShownTutorials>().count += change;
}

// --- How it looks

// Words in a frame that fits them, whose tail points up or down to what they tell of. Its origin is the tail's tip.
class TutorialBalloon : public AppDisplayObjectContainer {
 public:
  enum class Tail { NONE, UP, DOWN };

  TutorialBalloon(const char* words, bool hasTail, bool asksForTap) {
    constexpr float SIDE = 52, MOST = 940;
    constexpr int CENTRED = 1;
    AddAsset();
    const auto text = CorvaneText::CreateField(
        CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_DARK, 38, CENTRED, true, 1.35f));
    // The width is set before the text, so that long lines wrap at 940 - 2 * 52 = 836. The frame
    // is then sized from the measured text: 400 wide and 100 high gives a frame of 504 by 172.
    text->SetWidth(MOST - 2 * SIDE);
    text->SetText(words);
    width_ = text->textWidth() + 2 * SIDE;
    height_ = text->textHeight() + 2 * TOP;
    const auto frame = Asset()->AddChild(LinkageSWF::CreateScale9MovieClip(LinkageSWF::TUTORIAL, "TutorialBalloon"));
    frame->SetWidth(width_);
    frame->SetHeight(height_);
    frame_ = frame;
    if (hasTail) tail_ = Asset()->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::TUTORIAL, "TutorialBalloonTail"));
    text->SetHeight(text->textHeight());
    text_ = Asset()->AddChild(text);
    if (asksForTap) {
      pointer_ = AddDestroyableItem(Asset()->AddChild(std::make_shared<HandCursorSwf>()));
      pointer_->HideHand();
      Scale(*pointer_, 0.4f);
    }
    // The balloon takes no taps itself; they are for the buttons of the view.
    Lock(true);
  }

  float Extent() const { return height_ + TAIL; }

  // The tail points there, and the frame stays on the screen.
  void PointAt(float stageX, float stageY, Tail tail) {
    x = stageX;
    y = stageY;
    Scale(*this, MIN_SCALE);
    const float half = width_ / 2, edge = 16;
    // Frame positions are in the balloon's own units, so stage distances are divided by its scale.
    // At scale 1 on a stage 1000 wide, a frame of 400 with its tip at 100 would start at -200; the
    // limits are -84 and 484, so it starts at -84, which is 16 on the stage.
    const float leftmost = edge - x / MIN_SCALE, rightmost = (STAGE_W - x) / MIN_SCALE - edge - width_;
    // A frame wider than the stage would swap the two limits, and std::clamp needs them in order.
    const float left = std::clamp(-half, std::min(leftmost, rightmost), std::max(leftmost, rightmost));
    frame_->x = left;
    frame_->y = tail == Tail::UP ? TAIL : tail == Tail::DOWN ? -TAIL - height_ : -height_ / 2;
    // The artwork's tail points up; for a balloon above its target it is mirrored around the tip.
    if (tail_ && tail == Tail::DOWN) tail_->scaleY = -1;
    text_->x = left + (width_ - text_->width()) / 2;
    text_->y = frame_->y + TOP;
    if (!pointer_) return;
    pointer_->x = left + width_ - 34;
    pointer_->y = frame_->y + height_ - 30;
  }

  void PopUp() {
    AudioManager::PlayAudioEvent(SE::PAGING);
    // Animates the asset, not the balloon, whose own scale PointAt has already set to MIN_SCALE.
    Asset()->alpha = 0;
    Scale(*Asset(), 0.9f);
    FadeIn(Asset().get(), 0.2f);
    ScaleTo(*Asset(), 1, 0.8f, 0, false, "easeOutElastic");
  }

 private:
  static constexpr float TOP = 36, TAIL = 34;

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
    // Without a hand, button 0 covers the whole stage and the first target gets no button, being
    // only what the words tell of. Thus a button's number is its target's index in both cases: of
    // targets A, B and C, B answers 1 with or without a hand. The later buttons lie above the
    // large one.
    if (!lesson_.hasHand) {
      AddButton({0, 0, STAGE_W, STAGE_H});
      // Stays off until WaitForTap starts the reading pause, so a tap while the artwork loads does
      // not skip the first page.
      buttons_.front()->SetEnabled(false);
    }
    for (std::size_t i = lesson_.hasHand ? 0 : 1; i < targets_.size(); ++i) AddButton(targets_[i]);
    alpha = 0;
    FadeIn(nullptr, FADE_SECONDS);
    CountTutorials(1);
  }

  void Destroy() override {
    if (std::exchange(isEnded_, true)) return;
    // The pause holds a reference to a button, so it is dropped before the buttons go.
    reading_ = {};
    backKey_ = nullptr;
    EndView(balloon_);
    EndView(hand_);
    AppDisplayObjectContainer::Destroy();
    CountTutorials(-1);
  }

  void Show(const Page& page) {
    EndView(balloon_);
    // Further pages need a new source, since the old one already holds its result and would end
    // the next wait at once.
    if (std::exchange(hasPage_, true)) tapped_ = {};  // a tap on the target counts from the first moment
    const Rectangle all{0, 0, STAGE_W, STAGE_H};
    const Rectangle target = targets_.empty() ? all : targets_.front();
    std::vector<Rectangle> holes;
    // Without a hand only the first target is lit, as the others lie within it. ALL leaves the
    // list of holes empty, and CLEAR adds one hole as large as the stage.
    if (page.dim == Dim::AROUND_TARGET) holes = lesson_.hasHand ? targets_ : std::vector{target};
    // Widens a hole by the rim on each side: 100 by 50 at (200, 300) becomes 120 by 70 at (190,
    // 290).
    for (Rectangle& hole : holes) hole = {hole.x - RIM, hole.y - RIM, hole.width + 2 * RIM, hole.height + 2 * RIM};
    if (page.dim == Dim::CLEAR) holes.push_back(all);
    mask_->SetMaskByRect(holes);
    // The hand comes before the balloon, which reads its position and the area it covers.
    if (lesson_.hasHand) PlaceHand(target);
    if (*page.words) AddBalloon(page, target);
  }

  // Call it after Show, which may replace the source. The back key is registered anew for each
  // page because its handler holds a copy of that page's source. In lessons with a hand the back
  // key is not registered.
  Task<int> WaitForTap() {
    if (!lesson_.hasHand) {
      reading_ = LetRead(*buttons_.front());
      backKey_ = HardKeyInputService::RegisterClosing([tapped = tapped_] { tapped.SetResult(0); });
    }
    return tapped_.GetTask();
  }

  static constexpr float FADE_SECONDS = 0.1f;
  static constexpr float RIM = 10;  // around what is lit

 private:
  void AddButton(const Rectangle& area) {
    const auto clip = AddAt(*this, LinkageSWF::CreateRect(area.width, area.height, {}), area.x, area.y);
    const int number = static_cast<int>(buttons_.size());
    buttons_.push_back(AddDestroyableItem(std::make_shared<UIButtonSwf>(*clip, [this, number](UIButtonSwf&) {
      // Read at the time of the tap, not when the button is made, so the same buttons serve all
      // pages.
      const CompletionSource<int> tapped = tapped_;  // whoever waits may end this view
      tapped.SetResult(number);
    })));
    buttons_.back()->SetTransparent();
  }

  // What is lit answers at once. A tap anywhere else may have been meant for the screen below.
  static Task<> LetRead(UIButtonSwf& anywhere) {
    constexpr float SECONDS_TO_READ = 0.5f;
    anywhere.SetEnabled(false);
    co_await Delay(SECONDS_TO_READ);
    anywhere.SetEnabled(true);
  }

  // The finger touches the target's edge, so that its words stay free: from below, or from above at the screen's foot.
  void PlaceHand(const Rectangle& target) {
    constexpr float REACH = 205, HALF_WIDTH = 66;  // the artwork's origin is the finger's tip
    if (!hand_) hand_ = AddChild(std::make_shared<HandCursorSwf>());
    // Also undoes the flip of an earlier page.
    Scale(*hand_, MIN_SCALE);
    // Whether the whole hand fits under the target. At scale 1 with a usable bottom of 1900, a
    // target ending at 1600 needs 1805 and is touched from below; one ending at 1750 would need
    // 1955, so the hand is flipped and comes from above.
    const bool isFromBelow = target.Bottom() + REACH * MIN_SCALE <= STAGE_H - SAFE_AREA_BOTTOM_HEIGHT;
    if (!isFromBelow) hand_->scaleY = -MIN_SCALE;
    const float side = HALF_WIDTH * MIN_SCALE, edge = isFromBelow ? target.Bottom() : target.y;
    // A target at 100 that is 500 wide puts the finger at 350, or at 510 with a share of 0.82. The
    // clamp keeps the hand's full width on the stage.
    hand_->x = std::clamp(target.x + lesson_.handAt * target.width, side, STAGE_W - side);
    hand_->y = edge + (isFromBelow ? RIM : -RIM);
    pointed_ = {hand_->x - side, isFromBelow ? hand_->y : hand_->y - REACH * MIN_SCALE, 2 * side, REACH * MIN_SCALE};
  }

  // Beside a hand, on the other side of the target if there is room; else where more room is. Over all without a
  // target.
  void AddBalloon(const Page& page, const Rectangle& target) {
    using Tail = TutorialBalloon::Tail;
    const float top = SAFE_AREA_TOP_HEIGHT, bottom = STAGE_H - SAFE_AREA_BOTTOM_HEIGHT, gap = 10 * MIN_SCALE;
    const bool hasTail = page.dim != Dim::ALL && !targets_.empty();
    balloon_ = AddChild(std::make_shared<TutorialBalloon>(page.words, hasTail, !lesson_.hasHand));
    // The balloon with its tail, in stage pixels, plus a gap at either end.
    const float height = balloon_->Extent() * MIN_SCALE + 2 * gap;
    if (!hasTail) {
      balloon_->PointAt(STAGE_W / 2, STAGE_H / 2, Tail::NONE);
      return balloon_->PopUp();
    }
    const Rectangle told = lesson_.hasHand ? Union(target, pointed_) : target;
    bool isBelow = bottom - told.Bottom() >= told.y - top;
    // An unchanged top means that the hand comes from below, so the space above is free and wins
    // if the balloon fits. With a target from 500 to 600, a hand down to 815 and limits of 0 and
    // 1900, there is more room below, yet a height of 300 fits above and goes there.
    if (lesson_.hasHand && told.y == target.y && told.y - top >= height) isBelow = false;
    const float x = lesson_.hasHand ? hand_->x : target.x + target.width / 2;
    // The tip is held back where the balloon would leave the usable area, even if it then covers
    // part of the target. With a bottom of 1900, a height of 320 and a gap of 10, the tip goes no
    // lower than 1590 and the balloon ends at 1890.
    if (isBelow)
      balloon_->PointAt(x, std::min(told.Bottom() + gap, bottom - height + gap), Tail::UP);
    else
      balloon_->PointAt(x, std::max(told.y - gap, top + height - gap), Tail::DOWN);
    balloon_->PopUp();
  }

  const Lesson& lesson_;
  const std::vector<Rectangle> targets_;
  std::shared_ptr<RectMaskView> mask_;
  std::shared_ptr<HandCursorSwf> hand_;
  std::shared_ptr<TutorialBalloon> balloon_;
  std::vector<std::shared_ptr<UIButtonSwf>> buttons_;
  Rectangle pointed_;  // what the hand covers
  Task<> reading_;
  Subscription backKey_;  // answers as a tap anywhere does
  CompletionSource<int> tapped_;
  bool hasPage_ = false, isEnded_ = false;
};

// Ends the view when the coroutine's frame goes, whether it has run to its end, thrown or been
// dropped.
struct ShownView {
  std::shared_ptr<MainSceneTutorialView> view;
  ~ShownView() { EndView(view); }
};

}  // namespace

Task<int> ShowTutorial(TutorialStep step, const Rectangle& target) {
  return ShowTutorial(step, std::vector(1, target));
}

Task<int> ShowTutorial(TutorialStep step, std::vector<Rectangle> targets, DisplayObjectContainer* container) {
  const Lesson& lesson = LessonOf(step);
  // The hand needs something to point at. A lesson without one may come with no targets, and its
  // words then stand in the middle.
  if (lesson.hasHand && targets.empty()) throw std::invalid_argument("A tutorial step has no target");
  const Handle<DisplayObjectContainer> layer = container ? container : CameraHelper::ModalLayer();

  ShownView shown;
  shown.view = std::make_shared<MainSceneTutorialView>(lesson, std::move(targets));
  // Added before the artwork is loaded, so the screen below is out of reach from the start, while
  // a tap on a target with a hand already counts.
  if (layer) layer->AddChild(shown.view);
  const auto artwork = LinkageSWF::HoldSwfs({LinkageSWF::TUTORIAL});
  co_await artwork;
  co_await Delay(MainSceneTutorialView::FADE_SECONDS);

  // Only the last page's tap is returned; those before it just turn the page.
  int target = 0;
  for (const Page& page : lesson.pages) {
    shown.view->Show(page);
    target = co_await shown.view->WaitForTap();
  }
  co_return target;
}

bool IsTutorialShown() {
  return LoopState<ShownTutorials>().count > 0;
}

}  // namespace game
