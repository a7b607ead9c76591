// A canvas dialog: rich text, a list that scrolls, buttons that light up and sound.
#include <cmath>
#include <string>

#include "engine/canvas/animator.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/media/audio_source.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/dialog.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace engine;

// A short bell as a WAV file.
std::shared_ptr<AudioClip> Bell(float pitch) {
  // 22050 / 6 gives 3675 samples, a sixth of a second.
  constexpr int RATE = 22050, LENGTH = RATE / 6;
  std::string file;
  // Appends the lowest byte first, the order WAV files use whatever the machine's own is:
  // number(16, 4) adds 10 00 00 00 in hexadecimal.
  const auto number = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file += static_cast<char>(value >> (8 * i));
  };
  file += "RIFF";
  // This size leaves out the eight bytes up to and including itself: 36 bytes of header that
  // follow, and two for each sample, 7386 in all.
  number(36 + LENGTH * 2, 4);
  file += "WAVEfmt ";
  // The format block: 16 bytes long, plain PCM, one channel, the rate, bytes per second, bytes per
  // sample, bits per sample.
  number(16, 4), number(1, 2), number(1, 2), number(RATE, 4), number(RATE * 2, 4), number(2, 2), number(16, 2);
  file += "data";
  number(LENGTH * 2, 4);
  // The tone decays to e^-5 by the end, so a peak of 12000 sinks to about 80 and the bell stops
  // without a click.
  for (int i = 0; i < LENGTH; ++i) {
    const float time = static_cast<float>(i) / RATE, wave = std::sin(time * pitch * 6.2832f);
    // Goes through int16_t first because a negative float can't be converted straight to an
    // unsigned type; -1 becomes 0xFFFF and keeps its bits in the file.
    number(static_cast<uint16_t>(static_cast<int16_t>(wave * std::exp(-time * 30) * 12000)), 2);
  }
  return std::make_shared<AudioClip>(std::move(file), "Bell");
}

// The face needs its final colour before this call, since normalColor is taken from it here.
// onClick may be empty: the button then only sounds.
Button& AddButton(CanvasImage& face, float pitch, std::function<void()> onClick) {
  auto& sound = face.Object().AddComponent<AudioSource>();
  sound.SetClip(Bell(pitch));
  auto& button = face.Object().AddComponent<Button>();
  button.face = &face;
  button.normalColor = face.color;
  button.pressedColor = Color::FromHex(0xD5BE78);
  // The sound is held by reference; it sits on the same object as the button. An empty
  // std::function would throw when called, hence the check.
  button.onClick = [&sound, onClick = std::move(onClick)] {
    sound.Play();
    if (onClick) onClick();
  };
  return button;
}

// Fades the dialog in, and takes it away once it has faded out.
class Fade : public Component, public AnimatorReceiver {
 public:
  // Needs a CanvasGroup on the same object. Any name but "in" counts as fading out: a share of
  // 0.25 gives an alpha of 0.25 for "in" and 0.75 for "out".
  void OnAnimatorValue(std::string_view name, float share) override {
    Object().GetComponent<CanvasGroup>()->alpha = name == "in" ? share : 1 - share;
  }
  // The message comes from the end of the state Hidden in the controller that OpenSkillDialog
  // registers.
  void OnAnimatorEvent(const std::string& message) override {
    if (message != "hidden") return;
    // The camera is reached through the canvas on this object, so it has to go first.
    Object().GetComponent<Canvas>()->camera->Object().Destroy();
    Object().Destroy();
  }
};

void AddSkill(SceneObject& list, const char* name, const char* text, uint32_t jewel, float pitch) {
  CanvasImage& row = AddPlate(list, {704, 132}, {}, Color::FromHex(0x4A3B33), 16);
  AddButton(row, pitch, nullptr);
  // The jewel lies on top of the row and must not keep the pointer from the row's button.
  AddPlate(row.Object(), {72, 72}, {-292, 0}, Color::FromHex(jewel), 36).takesPointer = false;
  CanvasText& label =
      AddText(row.Object(), std::string("<size=30><color=#FDD029>") + name + "</color></size>\n" + text, 24, 0xFBF3E2);
  // The jewel's left edge is 24 from the row's (352 - 292 - 36) and it is 72 wide; another 24 of
  // space makes 120.
  label.margins = {120, 0, 24, 0};
}

}  // namespace

void OpenSkillDialog() {
  // The names after "value" and "event end" are those that Fade receives, so both sides have to
  // change together.
  Animator::RegisterController("Gallery/Dialog", R"(
    state Shown 0.25
      value in
    state Hidden 0.2
      value out
      event end hidden
    visible on -> Shown
    visible off -> Hidden
  )");
  Canvas& canvas = AddCanvas(29, "Skill dialog");
  SceneObject& root = canvas.Object();
  // Starts invisible, so that the dialog can't flash up before the animator has sent its first
  // value.
  root.AddComponent<CanvasGroup>().alpha = 0;
  root.AddComponent<Fade>();
  auto& animator = root.AddComponent<Animator>();
  animator.SetController("Gallery/Dialog");
  animator.SetBool("visible", true);

  CanvasRect& shade = AddRect(root, "Shade");
  shade.Fill();
  shade.Object().AddComponent<CanvasImage>().color = {0, 0, 0, 0.55f};

  SceneObject& frame = AddPlate(root, {808, 988}, {}, Color::FromHex(0xC5B593), 30).Object();
  SceneObject& panel = AddPlate(frame, {800, 980}, {}, Color::FromHex(0x2F2520), 27).Object();
  CanvasRect& title = AddRect(panel, "Title", {704, 80}, {0, 430});
  AddText(title.Object(), "手駒のスキル", 42, 0xFBF3E2).font = "FOT-ModeMinA Std";
  CanvasRect& hint = AddRect(panel, "Hint", {704, 90}, {0, 345});
  AddText(hint.Object(), "置いた駒の<color=#8FC37A>スキル</color>は、条件がそろうと<size=32>自動で</size>発動します。",
          26, 0xD8CBB0);

  // Six rows of 132 with five gaps of 14 need 862 units, more than the 600 of this window, which
  // is why the list scrolls.
  CanvasRect& window = AddRect(panel, "List", {704, 600}, {0, -15});
  ScrollRect& scroll = AddScrollRect(window.Object());
  auto& rows = scroll.content->Object().AddComponent<LayoutGroup>();
  rows.spacing = 14;
  scroll.content->Object().AddComponent<ContentSizeFitter>();
  struct {
    const char *name, *text;
    uint32_t jewel;
  } skills[] = {{"勝利の剣", "2枚以上ひっくり返すとダメージ1.8倍", 0xB9523F},
                {"癒しの雨", "ターン開始時、HPを300回復", 0x5B8FA6},
                {"森の守り", "受けるダメージを半分にする", 0x5E8F6A},
                {"夜の呪い", "相手の手駒ひとつの攻撃力を下げる", 0x6A5590},
                {"竜の咆哮", "竜の駒が3枚以上ならダメージ1.5倍", 0xB9824A},
                {"時の砂", "3ターン後に800ダメージ", 0x8A8A7A}};
  float pitch = 660;
  // The pitch rises before it is passed on: the first row sounds at 715, the sixth at 990.
  for (const auto& skill : skills) AddSkill(scroll.content->Object(), skill.name, skill.text, skill.jewel, pitch += 55);

  CanvasImage& close = AddPlate(panel, {320, 88}, {0, -410}, Color::FromHex(0x87756F), 22);
  AddText(close.Object(), "閉じる", 32, 0xFBF3E2).align = TextAlign::CENTER;
  // Only flips the switch. The state Hidden then fades for 0.2 seconds, and its last event makes
  // Fade destroy the dialog.
  AddButton(close, 520, [&animator] { animator.SetBool("visible", false); });
}

namespace {
// The ground has a canvas of its own, so it remains when the dialog has been closed.
const Page DIALOG{"dialog", "キャンバスのダイアログ", [] {
                    CanvasRect& ground = AddRect(AddCanvas(0, "Ground").Object(), "Ground");
                    ground.Fill();
                    ground.Object().AddComponent<CanvasImage>().color = Color::FromHex(0x39434E);
                    OpenSkillDialog();
                  }};
}

}  // namespace gallery
