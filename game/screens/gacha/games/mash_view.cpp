// Tapping as often as possible: each tap is a firework, and every fifty-fifth one changes the sky.
#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/screens/gacha/games/gacha_game_view.h"
#include "game/screens/gacha/games/tap_sheet.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/static_data.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr int COUNT_DOWN_SECONDS = 3, DEFAULT_SECONDS = 20, SKIES = 5;

// Of many fireworks in quick succession only some are heard.
class FireworkSound {
 public:
  void Play(float size) {
    const double now = GameTime().Time();
    if (now < silentUntil_) return;
    if (const Handle<AudioSource> source = AudioManager::PlayAudioEvent(SE::MASHGACHA_FIREFLOWER_TAP))
      source->SetVolume(std::min(1.0f, size * 0.5f));
    constexpr double QUICK = 0.3;
    if (now - last_ <= QUICK) silentUntil_ = now + 0.2 + 1.6 * static_cast<double>(MathUtils::RandomShare());
    last_ = now;
  }

 private:
  double last_ = 0, silentUntil_ = 0;
};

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
    SceneObject& original = NodeAt(view, "Play/Items/Item");
    constexpr int MOST_FIREWORKS = 24;
    for (int i = 0; i < MOST_FIREWORKS; ++i) fireworks_.emplace_back(&original.Clone(original.Parent()));
    NodeAt<TapSheet>(view, "Tap").onDown = [this] { OnTap(); };
  }

  Task<int> Play(int) override {
    count_.ResetCount();
    isConfirmed_ = false;
    ShowSky(0);
    ShowCount();
    ShowTime(Seconds());
    for (const char* part : {"Finish", "Result", "Play/Confirmed", "Play/Rainbow"}) Show(part, false);
    Show("Play", true);
    Show("FadeOut", false);
    Show("FadeIn", true);
    Task<> fading = Delay(1);
    co_await fading;

    AudioManager::PlayAudioEvent(SE::MASHGACHA_COUNTDOWN);
    for (int second = COUNT_DOWN_SECONDS; second >= 0; --second) {
      NodeAt<CanvasText>(*view_, "Countdown/Number").text = second > 0 ? NumberText(second) : "START!";
      Show("Countdown", false);
      Show("Countdown", true);
      Task<> waiting = Delay(1);
      co_await waiting;
    }
    Show("Countdown", false);

    isCounting_ = true;
    for (float left = Seconds(); left > 0;) {
      Task<> waiting = NextFrame();
      co_await waiting;
      left = std::max(0.0f, left - GameTime().DeltaTime());
      ShowTime(left);
    }
    isCounting_ = false;

    AudioManager::PlayAudioEvent(SE::MASHGACHA_FINISH);
    Show("Finish", true);
    Task<> finishing = Delay(3);
    co_await finishing;
    Task<> showing = ShowResult();
    co_await showing;
    co_return count_.Count();
  }

  Task<> ShowVerdict(GachaGameEndResultModel) override { return Delay(0); }  // he knows how often he has tapped

  Task<> Hide() override {
    Show("FadeOut", true);
    return Delay(1);
  }

 private:
  static float Seconds() {
    const float set = StaticData::Instance().Gacha.MashTime;
    return set > 0 ? set : DEFAULT_SECONDS;
  }

  void Show(std::string_view part, bool isShown) const { NodeAt(*view_, part).SetActive(isShown); }
  void ShowTime(float seconds) const { NodeAt<CanvasText>(*view_, "Play/Time").text = FixedText(seconds, 2); }
  void ShowCount() const { NodeAt<CanvasText>(*view_, "Play/Count/Number").text = NumberText(count_.Count()); }
  void ShowSky(int phase) const {
    for (int i = 0; i < SKIES; ++i) Show("Sky" + NumberText(i), i <= phase);  // the new one comes over the others
  }

  void OnTap() {
    if (!isCounting_) return;
    AudioManager::PlayAudioEvent(SE::MASHGACHA_TAP);
    count_.AddCount(1);
    ShowCount();
    Restart(NodeAt(*view_, "Play/Count"));
    LightFirework();
    if (count_.IsChangePhase()) {
      AudioManager::PlayAudioEvent(SE::MASHGACHA_RAINBOW_NUMBER);
      ShowSky(std::min(count_.Phase(), SKIES - 1));
      NodeAt<CanvasText>(*view_, "Play/Rainbow").text = NumberText(count_.Count());
      Restart(NodeAt(*view_, "Play/Rainbow"));
    }
    if (count_.IsConfirm() && !std::exchange(isConfirmed_, true)) Show("Play/Confirmed", true);
  }

  // Its movements begin whenever it is switched on.
  static void Restart(SceneObject& part) {
    part.SetActive(false);
    part.SetActive(true);
  }

  void LightFirework() {
    const auto& colors = NodeAt(*view_, "Play/Items").GetComponent<UIContainer>()->colors;
    SceneObject& firework = *fireworks_[static_cast<size_t>(next_++) % fireworks_.size()];
    const Vector2 area = RectOf(*firework.Parent()).Size();
    RectOf(firework).SetAnchoredPosition(
        {(MathUtils::RandomShare() - 0.5f) * area.x, (MathUtils::RandomShare() - 0.5f) * area.y, 0});
    const float size = 0.7f + MathUtils::RandomShare() * 0.8f;
    firework.transform.SetLocalScale({size, size, 1});
    const Color& color = colors[static_cast<size_t>(MathUtils::RandomNumber(0, static_cast<int>(colors.size()) - 1))];
    for (CanvasImage* image : firework.GetComponentsInChildren<CanvasImage>(true)) image->color = color;
    Restart(firework);
    sound_.Play(size);
  }

  Task<> ShowResult() {
    Show("Play", false);
    Show("Finish", false);
    NodeAt<CanvasText>(*view_, "Result/Number").text = NumberText(count_.Count());
    AudioManager::PlayAudioEvent(SE::MASHGACHA_RESULT);
    Show("Result", true);
    Task<> waiting = Delay(1);
    co_await waiting;
    AudioManager::PlayAudioEvent(SE::MASHGACHA_RESULT_NUMBER);
    Task<> counting = Delay(0.6f);
    co_await counting;
    Task<> touching = WaitFor(UIUtils::WaitGlobalTouch());
    co_await touching;
  }

  ObjectRef view_;
  std::vector<ObjectRef> fireworks_;
  MashGachaCountModel count_;
  FireworkSound sound_;
  int next_ = 0;
  bool isCounting_ = false, isConfirmed_ = false;
};

}  // namespace

std::unique_ptr<GachaGameView> MakeMashGachaView() {
  return std::make_unique<MashGachaView>();
}

}  // namespace game
