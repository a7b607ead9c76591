/*
 * Plays the opening of a box as a chain of coroutines and then announces the gain in one or two
 * alerts. ShowPart loads the view into a Stage, fills it and runs ShowOnce for the part as it was
 * opened; after a grade-up it swaps the artwork and runs ShowOnce again on the same view. The
 * coroutines share the Stage by shared_ptr, and taps reach them through its isTapped flag, on
 * which Read waits. ShowBoxResult wraps each step in Attempt, so a step that throws is logged and
 * the next one still runs.
 */
#include "game/screens/profile_cards/box_result.h"

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/tween.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr int MOST_STARS = 5;
// In seconds. The first pass takes 0.5 + 0.2 = 0.7 before reading starts, a grade-up 0.2 + 0.4 +
// 0.5 + 0.2 = 1.3; READING is the longest wait for a tap after that.
constexpr float TITLE_AFTER = 0.2f, TITLE_COMING = 0.4f, GROWING = 0.5f, APPEARING = 0.2f, READING = 5;

// It and its camera go with the last reference. The back key is a tap on it, and leads nowhere else.
struct Stage {
  TemplateCopy copy;
  bool isTapped = false;
  explicit Stage(TemplateCopy made) : copy(std::move(made)) {
    CameraHelper::Front3D().Object().SetActive(true);
    copy.view->GetComponent<Button>()->onClick = [this] { isTapped = true; };
    TakeBackKey();
  }
  // The button and the back key hold a raw pointer to this object, so it must stay at one address.
  // Deleting the copy constructor rules out moves as well; ShowPart builds it in place with
  // make_shared.
  Stage(const Stage&) = delete;
  ~Stage() {
    // The view may have been destroyed before the last reference goes, hence the test; the camera
    // is touched only while the main scene lives.
    if (copy.view) copy.view->Destroy();
    if (MainSceneHelper::IsAliveMainScene()) CameraHelper::Front3D().Object().SetActive(false);
  }
  SceneObject& At(const std::string& path) const { return NodeAt(*copy.view, path); }

 private:
  void TakeBackKey() {
    // One press uses up the registration, so the callback makes the next one. Without that, a
    // press that ended the first pass would leave the grade-up without a back key.
    backKey_ = HardKeyInputService::RegisterOneShot([this] {
      isTapped = true;
      TakeBackKey();
    });
  }

  Subscription backKey_;
};

// A node that has gone is passed over, because a tween may still be running when the view is
// destroyed.
void SetAlpha(const Handle<SceneObject>& node, float alpha) {
  if (node) node->GetComponent<CanvasGroup>()->alpha = alpha;
}

// Not a coroutine itself: the starting size is set during the call, before the tween's first step,
// so the node isn't drawn at its old size in between.
Task<> Scale(Handle<SceneObject> node, float from, float seconds) {
  const auto scale = [node](float size) {
    if (node) node->transform.SetLocalScale({size, size, 1});
  };
  scale(from);
  return Tween::Create(from, 1, seconds, 0, Easing::easeOutExpo)->OnUpdate(scale)->ToRoutine();
}

// Sets no starting value, unlike Scale: the caller must have put alpha at 0 already, or the node
// flashes before it fades in.
Task<> Appear(Handle<SceneObject> node, float seconds) {
  const auto appear = [node](float alpha) { SetAlpha(node, alpha); };
  return Tween::Create(0, 1, seconds)->OnUpdate(appear)->ToRoutine();
}

// Until the player taps, or has had the time to read it.
Task<> Read(std::shared_ptr<Stage> stage) {
  // Forgets taps made during the animation, and the tap that ended the first pass, which would
  // otherwise end the second one at once.
  stage->isTapped = false;
  for (float seconds = 0; stage->copy.view && !stage->isTapped && seconds < READING;
       seconds += GameTime().DeltaTime()) {
    co_await NextFrame();
  }
}

Task<> ShowOnce(std::shared_ptr<Stage> stage, bool isGradeUp) {
  // Looked up before the first wait and held as handles, so that the steps after a wait can test
  // whether the node is still there.
  const Handle<SceneObject> facts = &stage->At("Facts"), effect = &stage->At("Effect");
  SetAlpha(facts, 0);
  // In a second pass the effect is still on from the first; it must be off until the item has
  // grown again.
  effect->SetActive(false);
  const Handle<SceneObject> title = &stage->At("GradeUp"), item = &stage->At("Item");
  title->SetActive(isGradeUp);
  stage->At("Facts/Grade").SetActive(isGradeUp);
  if (isGradeUp) {
    SetAlpha(title, 0);
    // The item stands at full size from the first pass, so it is hidden while the title has the
    // stage.
    SetAlpha(item, 0);
    co_await Delay(TITLE_AFTER);
    // The title has twice its size before Appear begins. The second wait below holds the item back
    // until the shrinking is over too.
    Task<> shrinking = Scale(title, 2, TITLE_COMING);
    co_await Appear(title, TITLE_COMING);
    co_await shrinking;
    // No wait lies between this and Scale, which sets the item to a tenth of its size at once, so
    // it isn't seen at full size first.
    SetAlpha(item, 1);
  }
  co_await Scale(item, 0.1f, GROWING);
  if (effect) effect->SetActive(true);
  AudioManager::PlayAudioEvent(SE::CHARA_GET);
  co_await Appear(facts, APPEARING);
  co_await Read(stage);
}

// Takes the result by value, as a coroutine outlives the call and a reference could dangle. The
// lock covers the loading; if that throws, Attempt lifts it.
Task<> ShowPart(ProfileCardBoxOpenResultDTO result) {
  ApplicationLock::Lock();
  TemplateCopy copy = co_await LoadTemplateCopy("canvas/profile_card_box_open_result", "ProfileCardBoxResultView");
  const auto stage = std::make_shared<Stage>(std::move(copy));
  // A rarity of 3 turns on Star1 to Star3 and turns off Star4 and Star5.
  for (int star = 1; star <= MOST_STARS; ++star)
    stage->At("Facts/Stars/Star" + NumberText(star)).SetActive(star <= result.Rarity);
  NodeAt<CanvasText>(*stage->copy.view, "Facts/Name").text = result.Name;
  const Handle<ProfileCardSkinPartsView> part = co_await ProfileCardSkinPartsView::Create(&stage->At("Item"));
  const ProfileCardSkinCategory category = ProfileCardDefinition::SkinCategory(result.ItemCategory);
  // An opened skin decides the kind: with one, the part is drawn as a skin, without one as the
  // character ItemId. A null part leaves the name and stars to be shown alone.
  if (part) result.OpenedSkinDTO ? part->UpdateSkin(category, *result.OpenedSkinDTO) : part->UpdateChara(result.ItemId);
  for (const char* beforeTheSplendour : {"Item", "GradeUp", "Facts"}) {
    // Each of the three gets its own canvas, which sorts by its own order instead of the view's.
    // "Effect" isn't among them and so keeps the order of the view.
    Canvas& canvas = stage->At(beforeTheSplendour).AddComponent<Canvas>();
    canvas.overridesSorting = true;
    canvas.sortingOrder = 2;
  }
  ShowCanvas(*stage->copy.view, CameraHelper::Front3D());
  // Kept so that it can be destroyed before the grade-up puts its own particles on the same node.
  const ObjectRef splendour(
      &ParticleFactory::CreateProfileCardBoxOpenResultParticle(result.Rarity, stage->At("Effect")));
  ApplicationLock::Unlock();

  co_await ShowOnce(stage, false);
  // Returning drops the last reference to the stage, which destroys the view and turns the camera
  // off.
  if (!result.IsGradeUp) co_return;
  if (splendour) splendour->Destroy();
  ParticleFactory::CreateProfileCardBoxOpenGradeUpResultParticle(stage->At("Effect"), stage->At("GradeUp"));
  // Relies on the rule that a result with IsGradeUp carries a GradeUpSkinDTO. The grade's text can
  // wait until here, since the first pass keeps "Facts/Grade" hidden.
  if (part) part->UpdateSkin(category, *result.GradeUpSkinDTO);
  NodeAt<CanvasText>(*stage->copy.view, "Facts/Grade/Text").text = "グレード " + NumberText(result.Grade);
  co_await ShowOnce(stage, true);
}

// The box held a character, or a skin of that grade.
ImmutableRewardModel RewardOf(const ProfileCardBoxOpenResultDTO& result, const std::optional<SkinDTO>& skin) {
  // Generic because the two rewards are different types; it fills in the fields they share and
  // hands the same pointer back.
  const auto described = [&result](auto item) {
    item->DetailName = result.Name;
    item->Rarity = result.Rarity;
    return item;
  };
  if (!skin) {
    const auto chara = described(std::make_shared<SkinCharaReward>());
    chara->CardId = result.ItemId;
    return {chara, RewardType::SKIN_CHARA};
  }
  const auto item = described(std::make_shared<SkinItemReward>());
  // The amount carries the grade, so grade 3 gives 3. Notify lets the alert show it for a grade-up
  // alone.
  item->Amount = skin->Grade;
  item->Asset =
      ProfileCardSkinAssetDTO::WithSkin(ProfileCardDefinition::SkinCategory(result.ItemCategory), *skin).Bundle;
  return {item, RewardType::SKIN_ITEM};
}

Task<> Notify(ProfileCardBoxOpenResultDTO result, bool isGradeUp) {
  // For a part X at grade 3 the text is X, then "グレード3を獲得しました。" on the second line; without a
  // grade-up the second line is just "を獲得しました。".
  const std::string gain =
      result.Name + (isGradeUp ? "\nグレード" + NumberText(result.Grade) : "\n") + "を獲得しました。";
  const RewardAlert::Look look{.message = gain, .withAmount = isGradeUp};
  Task<Handle<Alert>> opening = RewardAlert::CreateAsync(
      "スキンパーツ獲得", std::vector(1, RewardOf(result, isGradeUp ? result.GradeUpSkinDTO : result.OpenedSkinDTO)),
      look, nullptr);
  const Handle<Alert> alert = co_await opening;
  if (!alert) co_return;
  // Waiting for the answer keeps the notice of the grade-up from opening over this one.
  co_await alert->WaitUntilSelected();
}

// The gain is the player's already: whatever cannot be shown is passed over.
Task<> Attempt(Task<> showing) {
  // Catches what derives from std::exception; anything else passes through to the caller. The
  // unlocking is for ShowPart, which may throw while it holds the lock.
  try {
    co_await showing;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    ApplicationLock::Unlock();
  }
}

}  // namespace

Task<> ShowBoxResult(ProfileCardBoxOpenResultDTO result) {
  co_await Attempt(ShowPart(result));
  co_await Attempt(Notify(result, false));
  if (!result.IsGradeUp) co_return;
  co_await Attempt(Notify(result, true));
}

}  // namespace game
