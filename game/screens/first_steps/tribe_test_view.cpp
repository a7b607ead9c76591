/*
 * Leads one canvas through opening, questions, answer and choice. GoTo hands the stage to the
 * animator, and the methods that return a task put their own handler on a button and wait until it
 * is tapped or, outside the questions, until time has run out. Portraits load by themselves and
 * try again until they have a picture. Initialize has to come first, because it fills the carousel
 * on which ShowChoice and SelectedIndex rely.
 */
#include "game/screens/first_steps/tribe_test_view.h"

#include "engine/base/number_text.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/definitions/app/common_definition.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sounds.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {

// The figure of a card, as soon as it has arrived.
class Portrait : public Component {
 public:
  const std::string& CardId() const { return cardId_; }
  bool IsAwaited() const { return isAwaited_; }  // until it is there, or could not be had at once

  // Pages of the carousel are filled again with other characters. The same id leaves a running
  // load or a finished picture alone; a new one hides the old picture and stops its routine, so
  // that a late arrival cannot appear under the wrong name.
  void Show(std::string cardId) {
    if (cardId == cardId_) return;
    cardId_ = std::move(cardId);
    isAwaited_ = true;
    Object().GetOrAddComponent<CanvasImage>().SetEnabled(false);
    StopAllRoutines();
    StartRoutine(Load());
  }

 private:
  Steps Load() {
    constexpr float UNTIL_ASKED_AGAIN = 2;
    auto sprite = std::make_shared<SpriteImage>();
    for (;;) {
      const auto load = AssetBundleUtils::LoadChara(cardId_, "512", true);
      co_yield load;
      sprite->texture = load->GetAsset<Texture>();
      // Cleared after the first attempt even if that brought no texture. Whoever waits for the
      // portrait is thus not held up by the repeated attempts, which go on every two seconds.
      isAwaited_ = false;
      if (sprite->texture) break;
      co_yield WaitForSeconds(UNTIL_ASKED_AGAIN);
    }
    auto& image = Object().GetOrAddComponent<CanvasImage>();
    image.sprite = std::move(sprite);
    image.SetEnabled(true);
  }

  std::string cardId_;
  bool isAwaited_ = false;
};

namespace {

enum PagePart { PORTRAIT, RECOMMENDED, NAME, DESCRIPTION, TRIBE };

void ShowTribe(CanvasText& text, Tribe tribe) {
  text.text = CommonDefinition::GetName(tribe);
  // The last colour serves every tribe that is neither of the two named, which in the table of
  // results means the dragons.
  text.color = ColorUtils::HexToColor(tribe == Tribe::GOD ? 0xF3D271 : tribe == Tribe::DEMON ? 0xC79AF0 : 0xF08A6A);
}

ScrollRectSnap& Pages(const SceneObject& view) {
  return NodeAt<ScrollRectSnap>(view, "Choice/Carousel");
}

// Page numbers of the endless carousel are not limited to the nine results, so each one passes
// through here before it is used as an index into them.
int IndexOfPage(int page) {
  return ScrollRectSnap::GetLoopIndex(page, static_cast<int>(TribeTestModel::Results().size()));
}

}  // namespace

void TribeTestView::Initialize(Taps taps) {
  NodeAt<Button>(Object(), "Choice/Detail").onClick = std::move(taps.detail);
  NodeAt<Button>(Object(), "Choice/Retry").onClick = std::move(taps.retry);
  NodeAt<Button>(Object(), "Choice/OK").onClick = std::move(taps.ok);
  NodeAt<InfiniteScroll>(Object(), "Choice/Carousel").Setup<UIContainer>(nullptr, [this](int page, UIContainer& item) {
    const int index = IndexOfPage(page);
    const TribeTestResult& result = TribeTestModel::Results()[index];
    item.GetObject(PORTRAIT)->GetOrAddComponent<Portrait>().Show(result.CardId);
    // recommended_ may be empty, and an empty optional equals no index, so that after a skip no
    // page is marked.
    item.GetObject(RECOMMENDED)->SetActive(recommended_ == index);
    item.GetObject<CanvasText>(NAME)->text = result.Name;
    item.GetObject<CanvasText>(DESCRIPTION)->text = result.Description;
    ShowTribe(*item.GetObject<CanvasText>(TRIBE), result.Tribe);
  });
  Pages(Object()).Setup();
  Pages(Object()).onTargetChanged = [this](int page) { OnSelected(IndexOfPage(page)); };
}

// The number itself goes to the animator, from 0 for OPENING to 3 for CHOICE, so the order of the
// enum must fit the animation.
void TribeTestView::GoTo(Stage stage) {
  Object().GetOrAddComponent<Animator>().SetInteger("Stage", stage);
}

void TribeTestView::SetReady(bool isReady) {
  Object().GetOrAddComponent<Animator>().SetBool("Ready", isReady);
}

// Acts on the controls of the whole view and not just on those of the current stage. It keeps no
// count: a single call with true undoes any number of calls with false.
void TribeTestView::SetTouchable(bool isOn) {
  for (Control* control : Object().GetComponentsInChildren<Control>(true)) control->interactable = isOn;
}

int TribeTestView::SelectedIndex() const {
  return IndexOfPage(Pages(Object()).targetIndex);
}

// The pages are copies that show ever other characters.
void TribeTestView::MarkRecommended() {
  // A portrait knows its card but not its index, so cards are compared. The mark belongs to the
  // page, which is the portrait's parent.
  for (const Portrait* portrait : NodeAt(Object(), "Choice/Carousel").GetComponentsInChildren<Portrait>(true)) {
    SceneObject& page = *portrait->Object().Parent();
    page.GetComponent<UIContainer>()
        ->GetObject(RECOMMENDED)
        ->SetActive(recommended_ && portrait->CardId() == TribeTestModel::Results()[*recommended_].CardId);
  }
}

// --- stages

Task<> TribeTestView::TapOr(const char* path, float seconds) {
  // Every call has its own source and replaces the button's handler. Reveal can therefore wait
  // twice on the same button without the first tap ending the second wait.
  const CompletionSource<> tapped;
  NodeAt<Button>(Object(), path).onClick = [tapped] { tapped.SetResult(); };
  Task<> tap = tapped.GetTask(), time = Delay(seconds);
  co_await WhenAny(tap, time);
}

Task<> TribeTestView::ShowOpening() {
  GoTo(OPENING);
  AudioManager::PlayAudioEvent(SE::DIAGNOSIS);
  return TapOr("Opening", 3);
}

Task<bool> TribeTestView::Ask(TribeTestModel& model) {
  enum Tap { NO, YES, SKIP };
  constexpr std::pair<const char*, Tap> BUTTONS[] = {{"Quiz/Yes", YES}, {"Quiz/No", NO}, {"Quiz/Skip", SKIP}};
  GoTo(QUIZ);
  while (!model.Ended()) {
    AudioManager::PlayAudioEvent(SE::PAGING);
    NodeAt<CanvasText>(Object(), "Quiz/Card/Number").text =
        NumberText(model.CurrentNo(), 2) + " / " + NumberText(model.Total(), 2);
    NodeAt<CanvasText>(Object(), "Quiz/Card/Question").text = model.Question();
    const CompletionSource<int> tapped;  // one answer for each question
    for (const auto& [path, tap] : BUTTONS)
      NodeAt<Button>(Object(), path).onClick = [tapped, tap = tap] { tapped.SetResult(tap); };
    const int answer = co_await tapped.GetTask();
    // The model has not moved on, so its current number still names the question at which the
    // player gave up; the caller records it.
    if (answer == SKIP) co_return false;
    model.Answer(answer == YES);
    // Leaves at once after the last answer, which would otherwise be followed by the pause meant
    // for changing the question.
    if (model.Ended()) break;
    SetTouchable(false);  // the second half of a double tap is no answer to the next question
    SceneObject& question = NodeAt(Object(), "Quiz/Card/Question");
    question.SetActive(false);
    co_await Delay(0.2f);
    question.SetActive(true);
    SetTouchable(true);
  }
  co_return true;
}

Task<> TribeTestView::ShowResult(const TribeTestResult& result) {
  NodeAt<CanvasText>(Object(), "Answer/Type").text = result.Title;
  NodeAt<CanvasText>(Object(), "Answer/Name").text = result.Name;
  ShowTribe(NodeAt<CanvasText>(Object(), "Answer/Tribe"), result.Tribe);
  NodeAt<CanvasText>(Object(), "Answer/Desc").text = result.Description;
  auto& portrait = NodeAt(Object(), "Answer/Portrait").GetOrAddComponent<Portrait>();
  // Loading begins before the reveal, so the time in which the type is read already counts towards
  // it.
  portrait.Show(result.CardId);
  return Reveal(portrait, result.Id);
}

// First the type, and then the character that goes with it.
Task<> TribeTestView::Reveal(const Portrait& portrait, int resultId) {
  auto& animator = Object().GetOrAddComponent<Animator>();
  // After a retry the flag is still set from the previous result, and the character would appear
  // together with the type.
  animator.SetBool("Character", false);
  GoTo(ANSWER);
  AudioManager::PlayAudioEvent(SE::UPGRADE_SUCCESS_EXCELLENT);
  co_await TapOr("Answer", 2);
  // Lasts for the first attempt at most. If that fails, the reveal goes on and the picture follows
  // when a later attempt succeeds.
  while (portrait.IsAwaited()) {
    co_await NextFrame();
  }
  animator.SetBool("Character", true);
  AudioManager::PlayAudioEvent(SE::UPGRADE_SUCCESS_EXCELLENT);
  AudioUtils::PlayDiagnosisVoice(resultId, false);
  co_await TapOr("Answer", 4);
}

void TribeTestView::ShowChoice(int index, std::optional<int> recommended) {
  recommended_ = recommended;
  // Set before the carousel moves: if the move reports its target, OnSelected finds this index
  // already noted and stays silent.
  heard_ = index;
  Pages(Object()).SetTargetIndex(index);
  // Pages filled before this call still carry the marks of that time.
  MarkRecommended();
  GoTo(CHOICE);
  // With a recommendation, the character's voice has just been heard in Reveal.
  if (!recommended) AudioUtils::PlayDiagnosisVoice(TribeTestModel::Results()[index].Id, true);
}

void TribeTestView::OnSelected(int index) {
  // Notes the new index and compares the old one. Moving from 6 to 7 yields 6, so the voice of id
  // 8 is played; a second report of 7 yields 7 and ends here.
  if (std::exchange(heard_, index) == index) return;
  AudioManager::PlayAudioEvent(SE::PAGING);
  AudioUtils::PlayDiagnosisVoice(TribeTestModel::Results()[index].Id, true);
}

}  // namespace game
