// Tapping as often as possible: each tap is a firework, and every fifty-fifth one changes the sky.
#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/screens/gacha/games/gacha_game_view.h"
#include "game/screens/gacha/games/tap_sheet.h"
#include "game/screens/gacha/motions.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/static_data.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr int COUNT_DOWN_SECONDS = 3, DEFAULT_SECONDS = 20, SKIES = 5;

// Of many fireworks in quick succession only some are heard.
class FireworkSound {
 public:
  void Play(float size) {
    // A sound that is kept silent does not change last_, so the gap is measured from the last one
    // let through.
    const double now = GameTime().Time();
    if (now < silentUntil_) return;
    if (const Handle<AudioSource> source = AudioManager::PlayAudioEvent(SE::MASHGACHA_FIREFLOWER_TAP))
      source->SetVolume(std::min(1.0f, size * 0.5f));
    constexpr double QUICK = 0.3;
    // Two sounds at most 0.3 seconds apart bring a pause. With one at 10.0, one at 10.2 and a
    // random share of 0.5, it is silent until 10.2 + 0.2 + 0.8 = 11.2.
    if (now - last_ <= QUICK) silentUntil_ = now + 0.2 + 1.6 * static_cast<double>(MathUtils::RandomShare());
    last_ = now;
  }

 private:
  double last_ = 0, silentUntil_ = 0;
};

// Two things run side by side here: Play goes through the steps and counts the time down frame by
// frame, while taps come in through OnTap. They share count_ and rainbowSeconds_, and isCounting_
// decides whether a tap counts.
class MashGachaView : public GachaGameView {
 public:
  AssetName Template() const override { return {"canvas/mashgacha", "MashGacha"}; }
  std::string_view Measure() const override { return "cnt"; }
  std::string Question(int tries) const override {
    return Format(
        "【連打タイム】\n「はい」を押すと\n{0}秒間の連打タイムに突入！\n準備はよろしいですか？\n\n※あと{1}"
        "回挑戦できます。\n"
        "※連打中にスマートフォンの通知などが表示された場合、\n中断となる可能性がありますので、\n"
        "あらかじめOFFにしていただくことを推奨します。",
        {NumberText(Seconds()), NumberText(tries)});
  }

  void Build(SceneObject& view) override {
    view_ = &view;
    motions_ = &view.AddComponent<GachaMotions>();
    SceneObject& original = NodeAt(view, "Play/Items/Item");
    constexpr int MOST_FIREWORKS = 55;
    // The copies are made once and used again and again; LightFirework takes one that is switched
    // off, and Burn gives it back by switching it off.
    for (int i = 0; i < MOST_FIREWORKS; ++i) fireworks_.emplace_back(&original.Clone(original.Parent()));
    auto& hope = NodeAt<CanvasText>(view, "Play/Confirm");
    // The text in the template is itself the pattern. It is overwritten with the result, so this
    // works only once for each copy.
    hope.text = Format(hope.text, {NumberText(MashGachaCountModel::MAX_CONFIRM_COUNT)});
    NodeAt<TapSheet>(view, "Tap").onDown = [this] { OnTap(); };
  }

  Task<int> Play(int) override {
    // The same view serves for another try, so all that the last one left behind is set back:
    // count, sky, rainbow and the parts shown.
    count_.ResetCount();
    isConfirmed_ = false;
    ShowSky(0);
    ShowCount();
    ShowTime(Seconds());
    for (const char* part : {"Finish", "Result", "Play", "Play/Confirmed", "Phase"}) Show(part, false);
    Show("Play/Confirm", true);
    ShowRainbow(0);
    Show("FadeOut", false);
    Show("FadeIn", true);
    co_await Delay(1);

    AudioManager::PlayAudioEvent(SE::MASHGACHA_COUNTDOWN);
    // Runs through 3, 2, 1 and 0, where 0 reads "START!", so it takes four seconds in all.
    // Switching the part off and on starts its movement anew for each number.
    for (int second = COUNT_DOWN_SECONDS; second >= 0; --second) {
      NodeAt<CanvasText>(*view_, "Countdown/Number").text = second > 0 ? NumberText(second) : "START!";
      Show("Countdown", false);
      Show("Countdown", true);
      co_await Delay(1);
    }
    Show("Countdown", false);

    Show("Play", true);
    isCounting_ = true;
    // Measured by the time that has passed, not by the number of frames. The lower bound makes the
    // last display exactly zero.
    for (float left = Seconds(); left > 0;) {
      co_await NextFrame();
      left = std::max(0.0f, left - GameTime().DeltaTime());
      ShowTime(left);
      // The rainbow runs down in this loop only, so it needs no timer of its own.
      if (rainbowSeconds_ > 0) ShowRainbow(rainbowSeconds_ - GameTime().DeltaTime());
    }
    isCounting_ = false;

    AudioManager::PlayAudioEvent(SE::MASHGACHA_FINISH);
    Show("Finish", true);
    co_await Delay(3);
    co_await ShowResult();
    co_return count_.Count();
  }

  Task<> ShowVerdict(GachaGameEndResultModel) override { return Delay(0); }  // he knows how often he has tapped

  Task<> Hide() override {
    // The fade begins at once, and the returned delay gives it a second. Play switches it off
    // again.
    Show("FadeOut", true);
    return Delay(1);
  }

 private:
  static float Seconds() {
    const float set = StaticData::Instance().Gacha.MashTime;
    // Zero or a negative setting counts as not set and gives 20 seconds.
    return set > 0 ? set : DEFAULT_SECONDS;
  }

  void Show(std::string_view part, bool isShown) const { NodeAt(*view_, part).SetActive(isShown); }
  void ShowTime(float seconds) const {
    // Keeps two digits before the point: 7.25 becomes 07.25, while 12.5 becomes 12.50.
    NodeAt<CanvasText>(*view_, "Play/Time").text = (seconds < 10 ? "0" : "") + FixedText(seconds, 2);
  }
  // The number shines in all colours for so long, in place of the plain count.
  void ShowRainbow(float seconds) {
    // Rainbow and plain number take the same place, so exactly one of them is switched on.
    rainbowSeconds_ = seconds;
    Show("Play/Rainbow", seconds > 0);
    Show("Play/Count/Number", seconds <= 0);
  }
  void ShowCount() const { NodeAt<CanvasText>(*view_, "Play/Count/Number").text = NumberText(count_.Count()); }
  void ShowSky(int phase) const {
    // For phase 2, Sky0 to Sky2 are on and Sky3 and Sky4 off; phase 0 also clears the skies of an
    // earlier try.
    for (int i = 0; i < SKIES; ++i) Show("Sky" + NumberText(i), i <= phase);  // the new one comes over the others
  }

  void OnTap() {
    // The sheet also reports taps during the countdown and the result; they must not change the
    // count.
    if (!isCounting_) return;
    AudioManager::PlayAudioEvent(SE::MASHGACHA_TAP);
    count_.AddCount(1);
    ShowCount();
    Restart(NodeAt(*view_, "Play/Count"));
    LightFirework();
    if (count_.IsChangePhase()) {
      // There are five skies, 0 to 4. From phase 5 on the last one stays, though the celebration
      // still comes.
      ShowSky(std::min(count_.Phase(), SKIES - 1));
      NodeAt<CanvasText>(*view_, "Play/Rainbow").text = NumberText(count_.Count());
      // Off first and then on for 1.3 seconds, so that its movement starts anew even if the last
      // rainbow is still shining.
      ShowRainbow(0);
      ShowRainbow(1.3f);
      // Kept in a member because the celebration goes on long after this tap; Play does not wait
      // for it.
      phase_ = Celebrate();
    }
    // IsConfirm is asked on each tap, but the exchange lets the change through only once in a try.
    if (count_.IsConfirm() && !std::exchange(isConfirmed_, true)) {
      Show("Play/Confirm", false);
      Show("Play/Confirmed", true);
    }
  }

  // Its movements begin whenever it is switched on.
  static void Restart(SceneObject& part) {
    part.SetActive(false);
    part.SetActive(true);
  }

  // One of five kinds, somewhere in the sky. It burns as long as it likes; when all burn, a tap lights none.
  void LightFirework() {
    // Without a free one the method ends before the sound too, but the tap has already been
    // counted.
    const auto free = std::ranges::find_if(fireworks_, [](const ObjectRef& each) { return !each->ActiveSelf(); });
    if (free == fireworks_.end()) return;
    SceneObject& firework = **free;
    const auto kinds = firework.Children();
    const auto kind = static_cast<size_t>(MathUtils::RandomNumber(0, static_cast<int>(kinds.size()) - 1));
    // The copy may still show the kind of its last use, so the others are switched off explicitly.
    for (size_t i = 0; i < kinds.size(); ++i) kinds[i]->SetActive(i == kind);
    const Vector2 area = RectOf(*firework.Parent()).Size();
    // Up to half the parent's size to each side: in an area 800 wide, x lies between -400 and 400.
    RectOf(firework).SetAnchoredPosition({RandomBetween(-0.5f, 0.5f) * area.x, RandomBetween(-0.5f, 0.5f) * area.y, 0});
    firework.transform.SetLocalEuler({0, 0, RandomBetween(-30, 30)});
    const float size = RandomBetween(1.1f, 1.6f);
    Burn(firework, size, 0.2f, RandomBetween(0, 0.2f), RandomBetween(0.4f, 1.6f), RandomBetween(0.1f, 0.5f));
    firework.SetActive(true);
    sound_.Play(size);
  }

  // Opens within `rise` seconds, stays for `hold`, and grows while it fades; then it is switched off.
  void Burn(SceneObject& firework, float size, float rise, float hold, float fall, float growth) {
    const Handle<CanvasGroup> group(&firework.GetOrAddComponent<CanvasGroup>());
    const float total = rise + hold + fall;
    static_cast<void>(motions_->Begin(total, EaseType::linear, [=](float share) {
      if (!group) return;
      // With size 1.2, rise 0.2, hold 0.1, fall 1 and growth 0.3: at 0.1 seconds it is half open,
      // scale 1.2 * 0.65 = 0.78 and alpha 0.5. At 0.8 it has half faded, scale 1.2 + 0.15 = 1.35
      // and alpha 1 - 0.25 = 0.75. `rise` and `fall` are divisors and must not be 0.
      const float time = share * total, opened = std::min(time / rise, 1.0f);
      const float fallen = std::max(0.0f, (time - rise - hold) / fall);
      const float scale = size * (0.3f + 0.7f * opened) + growth * fallen;
      group->alpha = opened * (1 - fallen * fallen);
      group->Object().transform.SetLocalScale({scale, scale, 1});
      if (share >= 1) group->Object().SetActive(false);
    }));
  }

  // Every fifty-fifth tap: the crowd's own pieces rise, and when they have gone, their fireworks burst.
  Task<> Celebrate() {
    AudioManager::PlayAudioEvent(SE::MASHGACHA_RAINBOW_NUMBER);
    SceneObject& phase = NodeAt(*view_, "Phase");
    const ObjectRef items(&NodeAt(phase, "Items")), effect(&NodeAt(phase, "Effect"));
    // Hidden before the phase starts, so that the pieces rise alone; the fireworks are switched on
    // one by one after the delay.
    for (SceneObject* item : items->Children()) item->SetActive(false);
    Restart(phase);
    co_await Delay(0.9f);
    ParticleFactory::CreateMashGachaParticle(*effect).Destroy(1.3f);
    for (SceneObject* item : items->Children()) {
      Burn(*item, RandomBetween(1, 1.3f), 0.3f, RandomBetween(0.2f, 0.5f), RandomBetween(0.5f, 2), 0.4f);
      item->SetActive(true);
    }
    // The longest firework lasts 0.3 + 0.5 + 2 = 2.8 seconds. If one of those ranges grows, this
    // delay has to grow too, or the phase is cut off.
    co_await Delay(2.8f);
    Show("Phase", false);
  }

  Task<> ShowResult() {
    // A celebration takes 0.9 + 2.8 = 3.7 seconds, but the result comes 3 seconds after the end.
    // One begun by a last tap may still be running, so Phase is switched off here as well.
    for (const char* part : {"Play", "Phase", "Finish"}) Show(part, false);
    NodeAt<CanvasText>(*view_, "Result/Number").text = NumberText(count_.Count());
    AudioManager::PlayAudioEvent(SE::MASHGACHA_RESULT);
    Show("Result", true);
    co_await Delay(1);
    AudioManager::PlayAudioEvent(SE::MASHGACHA_RESULT_NUMBER);
    co_await Delay(0.6f);
    // Play returns the count only after this touch, so the end request waits for it too.
    co_await UIUtils::WaitGlobalTouch();
  }

  ObjectRef view_;
  Handle<GachaMotions> motions_;
  std::vector<ObjectRef> fireworks_;
  Task<> phase_;
  MashGachaCountModel count_;
  FireworkSound sound_;
  float rainbowSeconds_ = 0;
  bool isCounting_ = false, isConfirmed_ = false;
};

}  // namespace

std::unique_ptr<GachaGameView> MakeMashGachaView() {
  return std::make_unique<MashGachaView>();
}

}  // namespace game
