// Stopping a watch on time. Soon after the start a shutter hides it, and whatever can distract the player does.
#include <algorithm>

#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/motion.h"
#include "game/screens/gacha/games/gacha_game_view.h"
#include "game/screens/gacha/games/tap_sheet.h"
#include "game/screens/gacha/motions.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/static_data.h"
#include "game/services/sdk/device_bridges.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

// Build comes first, since the other methods reach their nodes through view_ and move the shutter
// by openY_. Play then runs one try and returns its time in milliseconds; it leaves the stopped
// time_ and the state of the shutter behind, and ShowVerdict goes on from there. The watch, the
// shutter and the guests run side by side as tasks and motions, so a tap can end the try at
// whatever point they have reached.
class TimerGachaView : public GachaGameView {
 public:
  AssetName Template() const override { return {"canvas/timergacha", "TimerGacha"}; }
  std::string_view Measure() const override { return "time"; }
  std::string Question(int tries) const override {
    return Format(
        "【{0}秒で止めてタイム】\n「はい」を押すと\n{0}秒で止めてタイムに突入！\n準備はよろしいですか？\n\n"
        "※あと{1}回挑戦できます。\n※スマートフォンの通知などが表示された場合、\n中断となる可能性がありますので、\n"
        "あらかじめOFFにしていただくことを推奨します。",
        {time_.DisplayBaseTime(), NumberText(tries)});
  }

  void Build(SceneObject& view) override {
    view_ = &view;
    motions_ = &view.AddComponent<GachaMotions>();
    // The text in the template is itself the pattern with the placeholder, and the filled one
    // replaces it, so this works once for a view.
    auto& goal = NodeAt<CanvasText>(view, "Goal/Words");
    goal.text = Format(goal.text, {time_.DisplayBaseTime()});
    // The template has the shutter where it is open; 0 is shut. Read it before Play moves the
    // shutter.
    openY_ = RectOf(NodeAt(view, "Watch/Shutter")).AnchoredPosition().y;
    // At least two are needed: front() below takes one, and FlyAcross draws a step from 1 to count
    // - 1.
    guests_ = view.GetComponent<UIContainer>()->strings;
    std::vector<std::string> pictures;
    for (const std::string& guest : guests_) pictures.push_back(FOLDER + guest);
    pictures_ = AssetBundleManager::HoldAll(std::move(pictures));
    for (const char* judge : {"Result/Face/Body", "Just/Face"}) ShowGuest(NodeAt(view, judge), guests_.front());
    NodeAt<TapSheet>(view, "StartButton").onDown = [this] { started_.SetResult(); };
    // The flag ends the loop in RunWatch at its next check. The exchange lets a second tap, or one
    // after the time is over, pass without a sound.
    NodeAt<TapSheet>(view, "StopButton").onDown = [this] {
      if (std::exchange(isRunning_, false)) AudioManager::PlayAudioEvent(SE::TIMERGACHA_STOP);
    };
  }

  Task<int> Play(int tryCount) override {
    time_.ResetTime();
    // Clears what an earlier try, its verdict or Hide may have left on.
    for (const char* part :
         {"StopButton", "StartButton", "Warning", "Finish", "Result", "Just", "Watch", "Left", "Right", "FadeOut"})
      Show(part, false);
    for (const char* part : {"Goal", "TryCount"}) Show(part, true);
    SetText("TryCount", NumberText(tryCount) + "回目の挑戦");
    ShowTime();
    // The flag has to agree with the place: shut at 0, so that OpenShutter really opens, and moves
    // up by the whole of openY_. The task of an earlier try is dropped, so there is nothing to
    // wait for.
    shutting_ = {};
    isShut_ = true;
    PlaceShutter(0);
    Show("FadeIn", true);
    co_await Delay(0.8f);
    Show("Watch", true);
    co_await Delay(0.6f);
    co_await OpenShutter();
    // A new source before the button can be tapped; the one from the last try is already done, and
    // waiting for it would start the watch at once.
    started_ = {};
    Show("StartButton", true);
    co_await started_.GetTask();
    Show("StartButton", false);
    Show("StopButton", true);
    co_await RunWatch();
    Show("StopButton", false);
    Show("Warning", false);
    // Guests may still be in flight when the watch stops; their motions are brought to an end
    // before the verdict.
    motions_->CompleteAll();
    // The loop also ends without a tap, when the time runs out; the player is told so before the
    // result is returned.
    if (time_.IsTimeOver()) {
      AudioManager::PlayAudioEvent(SE::TIMERGACHA_FINISH);
      Show("Finish", true);
      co_await Delay(2.5f);
      Show("Finish", false);
    }
    co_return time_.MilliSecondsToInt();
  }

  Task<> ShowVerdict(GachaGameEndResultModel result) override {
    co_await Delay(1.5f);
    // Either way the shutter is open before the result appears: CelebrateJust opens it as its last
    // but one step.
    Task<> telling = result.IsJust ? CelebrateJust() : OpenShutter();
    co_await telling;
    AudioManager::PlayAudioEvent(result.IsJust ? SE::TIMERGACHA_JUST_RESULT : SE::TIMERGACHA_RESULT);
    SetText("Result/Bubble/Difference", time_.DisplayDiffTime());
    SetText("Result/Bubble/Words", result.PopUpText);
    // After a perfect stop the face from "Just" is already there, so the usual judge and his
    // bubble stay away.
    for (const char* part : {"Result/Face", "Result/Bubble"}) Show(part, !result.IsJust);
    Show("Result", true);
    // One of them at most is shown; an empty name from PrizeOf matches none and hides all three.
    for (const char* prize : {"Genius", "SuperMan", "God"})
      Show(std::string("Result/") + prize, prize == PrizeOf(result));
    co_await Delay(0.8f);
    co_await UIUtils::WaitGlobalTouch();
  }

  // "FadeOut" stays on after the wait, until the next Play turns it off.
  Task<> Hide() override {
    Show("FadeOut", true);
    return Delay(1.5f);
  }

 private:
  // The stars around a good result.
  static std::string_view PrizeOf(const GachaGameEndResultModel& result) {
    // The grade is read from the words of the result, so these must keep matching the texts that
    // come with it. The first match wins: a text with the words of both this line and the next
    // gives "God".
    if (result.IsJust || Contains(result.PopUpText, "大罪")) return "God";
    if (Contains(result.PopUpText, "聖騎士長")) return "SuperMan";
    return Contains(result.PopUpText, "金剛") ? "Genius" : "";
  }

  void Show(std::string_view part, bool isShown) const { NodeAt(*view_, part).SetActive(isShown); }
  void SetText(std::string_view path, std::string words) const {
    NodeAt<CanvasText>(*view_, path).text = std::move(words);
  }
  void ShowTime() const { SetText("Watch/Digits", time_.DisplayTime()); }

  void PlaceShutter(float y) const { RectOf(NodeAt(*view_, "Watch/Shutter")).SetAnchoredPosition({0, y, 0}); }
  // The way is added to where the part stands at the call, so moves of one part have to follow
  // each other; two at once would overwrite each other's place.
  Task<> Move(const char* part, float wayY, float seconds, EaseType::Curve curve) {
    const Handle<CanvasRect> moved(&RectOf(NodeAt(*view_, part)));
    const Vector3 from = moved->AnchoredPosition();
    return motions_->Begin(seconds, curve, [moved, from, wayY](float share) {
      if (moved) moved->SetAnchoredPosition(from + Vector3{0, wayY * share, 0});
    });
  }

  Task<> OpenShutter() {
    // If the player stops while the shutter is still falling, its moves must end first, or the two
    // would pull it about and it would come to rest in the wrong place.
    if (shutting_) co_await shutting_;
    // Stopped before the shutter began to fall, it is open already: no sound, no move.
    if (!std::exchange(isShut_, false)) co_return;
    AudioManager::PlayAudioEvent(SE::TIMERGACHA_SHUTTER_OPEN);
    co_await Move("Watch/Shutter", openY_, 0.5f, EaseType::easeInOutExpo);
  }

  // It makes as if, thinks better of it, and falls when nobody expects it.
  Task<> CloseShutter() {
    // The ways add up to exactly -openY_: from 300 it goes to 200, back to 300, and after the
    // pause down to 0.
    const float teased = openY_ / 3;
    co_await Move("Watch/Shutter", -teased, 0.3f, EaseType::easeOutBounce);
    co_await Move("Watch/Shutter", teased, 0.3f, EaseType::easeOutBounce);
    co_await Delay(RandomBetween(0.1f, 1));
    AudioManager::PlayAudioEvent(SE::TIMERGACHA_SHUTTER_CLOSE);
    co_await Move("Watch/Shutter", -openY_, 0.2f, EaseType::easeInExpo);
    constexpr float SHOCK = 30;
    co_await Move("Watch", SHOCK, 0.05f, EaseType::easeInOutExpo);
    co_await Move("Watch", -SHOCK, 0.1f, EaseType::easeOutBounce);
  }

  // Someone falls from above, and lands so hard that the watch jumps and opens.
  Task<> CelebrateJust() {
    AudioManager::PlayAudioEvent(SE::TIMERGACHA_CHARA_FALL);
    Show("Just/Words", false);
    for (const char* part : {"Goal", "TryCount"}) Show(part, false);  // the words will stand there
    Show("Just", true);
    co_await Delay(1);
    // The motion holds references that can be tested, since the nodes may be gone before it ends.
    const ObjectRef face(&NodeAt(*view_, "Just/Face")), watch(&NodeAt(*view_, "Watch"));
    Task<> landing = motions_->Begin(0.4f, EaseType::easeOutBounce, [face, watch](float share) {
      // The face lands squashed, 1.3 wide and 0.6 high, and springs to its own size while the
      // watch shrinks back from 1.15.
      if (face) face->transform.SetLocalScale({1.3f - 0.3f * share, 0.6f + 0.4f * share, 1});
      if (watch) watch->transform.SetLocalScale({1.15f - 0.15f * share, 1.15f - 0.15f * share, 1});
    });
    co_await landing;
    co_await OpenShutter();
    AudioManager::PlayAudioEvent(SE::TIMERGACHA_JUST_STAMP);
    Show("Just/Words", true);
    co_await Delay(0.5f);
  }

  // Times are those that the watch shows.
  Task<> RunWatch() {
    constexpr float SHUTTER = 2, A_SECOND = 1;
    // Each is the next time at which its distraction is due. The first warning comes half a second
    // after the first flight, and a calm of 0 means that there was no warning yet.
    float flight = RandomBetween(3, 6), warning = flight + 0.5f, calm = 0, beat = A_SECOND, vibration = A_SECOND;
    isRunning_ = true;
    while (isRunning_ && !time_.IsTimeOver()) {
      co_await NextFrame();
      // A negative step counts as none, so the watch can't run backwards.
      time_.AddSeconds(Decimal(std::max(0.0f, GameTime().DeltaTime())));
      ShowTime();
      const float now = time_.Time().ToFloat();
      // Started but not awaited, so the watch runs on while the shutter teases and falls;
      // OpenShutter picks the task up later. The exchange starts it once in a try.
      if (now > SHUTTER && !std::exchange(isShut_, true)) shutting_ = CloseShutter();
      if (now > warning) {
        Show("Warning", true);
        // With a factor of 2 it stays for 3.6 seconds.
        calm = now + 1.8f * static_cast<float>(MathUtils::RandomNumber(2, 4));
        // The next one can't begin before this one ends. At 5 with a factor of 3, calm is 10.4; if
        // the draw gives 10, the warning still waits for 10.4.
        warning = std::max(calm, now + RandomBetween(4.5f, 6));
      }
      // Has to come after the block above: when a new warning starts as the old one ends, calm has
      // already moved on, and the sign stays without a flicker.
      if (calm > 0 && now > calm) Show("Warning", false);
      if (now > flight) {
        FlyAcross();
        flight = now + RandomBetween(3, 4.5f);
      }
      if (now > beat) {
        Bounce();
        // Adding to the old value, not to now, keeps the beat on the whole seconds however late a
        // frame comes.
        beat += A_SECOND;
      }
      if (now > vibration) {
        VibrateService::Start(1);
        // Steady up to 4 seconds, then shorter and uneven, so that it no longer helps to count.
        vibration += now < 4 ? A_SECOND : RandomBetween(0.6f, 1);
      }
    }
    // Needed when the time ran out: a late tap then finds nothing to stop.
    isRunning_ = false;
  }

  void Bounce() {
    const ObjectRef digits(&NodeAt(*view_, "Watch/Digits"));
    static_cast<void>(motions_->Begin(0.3f, EaseType::easeOutQuad, [digits](float share) {
      const float scale = 1.1f - 0.1f * share;
      if (digits) digits->transform.SetLocalScale({scale, scale, 1});
    }));
  }

  // One from each side, never the same; they come close, and go on.
  void FlyAcross() {
    AudioManager::PlayAudioEvent(SE::TIMERGACHA_JAMMINGCHARA);
    const int count = static_cast<int>(guests_.size()), first = MathUtils::RandomNumber(0, count - 1);
    // A step of 1 to count - 1 around the ring can't come back to the first. With 5 guests, first
    // 3 and step 4, it is 7 % 5 = 2.
    const int second = (first + MathUtils::RandomNumber(1, count - 1)) % count;
    Fly("Left", guests_[static_cast<size_t>(first)], -1);
    Fly("Right", guests_[static_cast<size_t>(second)], 1);
  }

  // A tap goes through him.
  static void ShowGuest(SceneObject& node, const std::string& assetId) {
    node.GetComponent<MaterialImage>()->Load(FOLDER + assetId, assetId);
    node.GetOrAddComponent<CanvasRawImage>().takesPointer = false;
  }

  void Fly(const char* name, const std::string& guest, float side) {
    SceneObject& character = NodeAt(*view_, name);
    ShowGuest(character, guest);
    character.SetActive(true);
    constexpr float OUTSIDE = 800;
    // A side of -1 flies from x -800 to 800, and 1 the other way. The start is at or below the
    // middle and the goal at or above it, so nobody sinks.
    const Vector3 from{side * OUTSIDE, RandomBetween(-500, 0), 0}, to{-side * OUTSIDE, RandomBetween(0, 600), 0};
    const ObjectRef flying(&character);
    static_cast<void>(motions_->Begin(RandomBetween(1.4f, 2), EaseType::linear, [flying, from, to](float share) {
      if (!flying) return;
      // 1 at both ends and 2 halfway, which makes him seem to come close.
      const float scale = 2 - 2 * std::abs(share - 0.5f);
      RectOf(*flying).SetAnchoredPosition(Lerp(from, to, share));
      flying->transform.SetLocalScale({scale, scale, 1});
    }));
  }

  static constexpr const char* FOLDER = "chara/512/";

  ObjectRef view_;
  std::vector<std::string> guests_;  // cards; the first one judges, and all fly across
  std::shared_ptr<AssetBundleSearchAssetsOperation> pictures_;
  Handle<GachaMotions> motions_;
  TimerGachaTime time_{StaticData::Instance().Gacha.TimerGachaTime};
  CompletionSource<> started_;
  // The fall of the shutter in this try; empty until it begins.
  Task<> shutting_;
  float openY_ = 0;
  // isShut_ turns true when the shutter starts to fall, not when it is down.
  bool isRunning_ = false, isShut_ = false;
};

}  // namespace

std::unique_ptr<GachaGameView> MakeTimerGachaView() {
  return std::make_unique<TimerGachaView>();
}

}  // namespace game
