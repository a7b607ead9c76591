// The sounds of the program, to be tried by hand: taps, the board, music, and the volume of each kind.
#include <string>

#include "engine/base/text.h"
#include "engine/canvas/controls.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/static_data.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace engine;
using namespace game;

// Builds a canvas page of keys and sliders from the top down. Build adds the component that holds
// the battle banks, then lets a Column place each title, key and slider while it keeps the height
// reached so far and the place in the current row. Keys for effects carry a component that plays
// their event, keys for music call AudioUtils themselves, and a lamp on each music key compares
// its name with the music now playing. Sliders pass their value straight to AudioManager.
constexpr uint32_t GROUND = 0x2B2521, PANEL = 0x3A302A, KEY = 0x54453B, LIGHT = 0xE9DDC4, DIM = 0xA39380,
                   GOLD = 0xD9B65C;
// Positions count from the middle of the column, so its left edge is at minus half the width: 928
// / 2 = 464.
constexpr float LEFT = -464, WIDTH = 928, GAP = 16;

// Lights up while its music plays.
class MusicLamp : public Component {
 public:
  std::string music;
  Handle<Button> button;

 private:
  void OnUpdate() override {
    // Asked anew at each update and not set by the tap, so the lamp also goes out when the stop
    // key or another music key is used.
    button->normalColor = Color::FromHex(AudioUtils::GetPlayingBGMName() == music ? 0x8A6A35 : KEY);
  }
};

// Everything stands in one column, from the top down.
class Column {
 public:
  explicit Column(SceneObject& parent) : parent_(parent) {}

  void Title(const char* text, const char* below) {
    // Texts are placed by their middle: the first line takes 0 to 70 below y_, the second 78 to
    // 114, and the title uses up 120 in all.
    AddText(parent_, text, 54, LIGHT, {WIDTH, 70}, {0, y_ - 35}).font = "FOT-ModeMinA Std";
    AddText(parent_, below, 24, DIM, {WIDTH, 36}, {0, y_ - 96});
    y_ -= 120;
  }

  // Does not close a row that is still open. EndRow has to come first, or the heading is set over
  // the keys of that row and the next key goes on at its old place.
  void Heading(const char* text) {
    y_ -= 26;
    AddText(parent_, text, 26, GOLD, {WIDTH, 40}, {0, y_ - 20}).font = "FOT-ModeMinA Std";
    y_ -= 54;
  }

  // Three in a row.
  Button& Key(const std::string& label, std::string_view eventName) {
    // Three keys and two gaps fill the width: (928 - 32) / 3 is about 298.7, which puts the
    // middles at about -314.7, 0 and 314.7.
    constexpr float KEY_WIDTH = (WIDTH - 2 * GAP) / 3, HEIGHT = 84;
    const float x = LEFT + KEY_WIDTH / 2 + static_cast<float>(place_) * (KEY_WIDTH + GAP);
    CanvasImage& face = AddPlate(parent_, {KEY_WIDTH, HEIGHT}, {x, y_ - HEIGHT / 2}, Color::FromHex(KEY), 16);
    AddText(face.Object(), label, 28, LIGHT, {KEY_WIDTH - 40, 40}, {0, 12});
    AddText(face.Object(), std::string(eventName), 18, DIM, {KEY_WIDTH - 40, 26}, {0, -22});
    auto& button = face.Object().AddComponent<Button>();
    button.face = &face;
    button.normalColor = face.color;
    button.pressedColor = Color::FromHex(0x8A6A35);
    if (++place_ == 3) EndRow();
    return button;
  }
  // Does nothing when no key stands in the row, so it may follow a third key that has closed the
  // row already. The 84 is the HEIGHT in Key, and the two must change together.
  void EndRow() {
    if (place_ > 0) y_ -= 84 + GAP;
    place_ = 0;
  }

  void Sounds(std::initializer_list<std::pair<const char*, std::string_view>> sounds) {
    for (const auto& [label, eventName] : sounds) {
      auto& sound = Key(label, eventName).Object().AddComponent<ButtonSE>();
      sound.seClick = eventName;
    }
    EndRow();
  }

  void Music(const char* label, std::string music) {
    Button& key = Key(label, music);
    // The handler takes its own copy of the name here, before the string is moved into the lamp
    // below. With the two the other way round the key would keep a moved-from name.
    key.onClick = [music] { AudioUtils::PlayBGM(music); };
    auto& lamp = key.Object().AddComponent<MusicLamp>();
    lamp.music = std::move(music);
    lamp.button = &key;
  }

  void Volume(const char* label, AudioType type) {
    constexpr float HEIGHT = 64, LENGTH = 600;
    SceneObject& row = AddRect(parent_, label, {WIDTH, HEIGHT}, {0, y_ - HEIGHT / 2}).Object();
    AddText(row, label, 28, LIGHT, {150, 40}, {LEFT + 75, 0});
    CanvasText& number = AddText(row, "100", 26, DIM, {90, 40}, {-LEFT - 45, 0});
    number.align = TextAlign::RIGHT;

    SceneObject& track = AddRect(row, "Slider", {LENGTH, HEIGHT}, {LEFT + 170 + LENGTH / 2, 0}).Object();
    // An image with no colour covers the full 64 of the track's height, so a finger need not hit
    // the thin groove; the plates above it give up the pointer for the same reason.
    track.AddComponent<CanvasImage>().color = {0, 0, 0, 0};
    AddPlate(track, {LENGTH, 12}, {}, Color::FromHex(PANEL), 6).takesPointer = false;
    CanvasImage& fill = AddPlate(track, {0, 12}, {}, Color::FromHex(GOLD), 6);
    CanvasImage& handle = AddPlate(track, {36, 36}, {}, Color::FromHex(LIGHT), 18);
    fill.takesPointer = handle.takesPointer = false;
    CanvasRect& filled = RectOf(fill.Object());
    // A height of -52 only makes sense with anchors that span the track: 64 - 52 leaves the 12 of
    // the groove.
    filled.sizeDelta = {0, -HEIGHT + 12};
    RectOf(handle.Object()).SetAnchors({1, 0.5f}, {1, 0.5f});
    auto& slider = track.AddComponent<Slider>();
    slider.fill = &filled;
    slider.handle = &RectOf(handle.Object());
    // Starts at full to agree with the "100" beside it. No handler is attached yet, so opening the
    // page changes no volume.
    slider.SetValueWithoutNotify(1);
    // Holds the number by reference, which works because both stand in the same row. Adding 0.5
    // rounds to the nearest whole: 0.456 gives 46.1 and shows 46.
    slider.onValueChanged = [type, &number](float value) {
      AudioManager::SetVolume(type, value);
      number.text = std::to_string(static_cast<int>(value * 100 + 0.5f));
    };
    y_ -= HEIGHT;
  }

 private:
  SceneObject& parent_;
  float y_ = 680;
  int place_ = 0;
};

// The sounds of battles, as long as the page is open.
class BattleSounds : public Component {
 private:
  void OnCreate() override {
    AudioUtils::LoadBanks({AudioBankType::EMBED_BATTLE_MAIN, AudioBankType::BATTLE_MAIN});
    AudioUtils::LoadMainVoiceBank(AudioVolumeSamplePlayer::VOICE_BANK);
  }
  void OnDestroy() override {
    // Music is stopped before its banks go. The lists here must match those in OnCreate, so that
    // each bank loaded is given back.
    AudioUtils::StopBGM();
    AudioUtils::UnloadBanks({AudioBankType::EMBED_BATTLE_MAIN, AudioBankType::BATTLE_MAIN});
    AudioUtils::UnloadMainVoiceBank(AudioVolumeSamplePlayer::VOICE_BANK);
  }
};

void Build() {
  Canvas& canvas = AddCanvas(0, "Sounds");
  canvas.Object().AddComponent<BattleSounds>();
  CanvasRect& ground = AddRect(canvas.Object(), "Ground");
  ground.Fill();
  ground.Object().AddComponent<CanvasImage>().color = Color::FromHex(GROUND);
  Column column(AddRect(canvas.Object(), "Column", {WIDTH, 1440}).Object());

  column.Title("音", "押すと鳴ります。音楽はくり返します。");
  column.Heading("音楽");
  column.Music("ホーム", "mus120");
  column.Music("対戦", "mus015");
  // A plain Key, since stopping has no music name for a lamp to watch.
  column.Key("止める", "").onClick = [] { AudioUtils::StopBGM(); };
  // Only three keys have been placed, so the third has closed the row and this call changes
  // nothing; it matters once the number is no longer a multiple of three.
  column.EndRow();

  column.Heading("音量");
  column.Volume("音楽", AudioType::BGM);
  column.Volume("効果音", AudioType::SE);
  column.Volume("声", AudioType::VOICE);

  column.Heading("操作");
  column.Sounds({{"決定", SE::TAP_SUBMIT},
                 {"選ぶ", TapSESettings::DEFAULT_SE},
                 {"選べない", SE::TAP_UNSELECTABLE},
                 {"戻る", SE::TAP_CANCEL},
                 {"お知らせが開く", SE::DIALOG},
                 {"ページをめくる", SE::PAGING},
                 {"購入", SE::PURCHASE},
                 {"売却", SE::SOLD},
                 {"足りない", SE::REQUIRED}});

  column.Heading("盤上");
  column.Sounds({{"駒を引く", SE::PIECE_ENTRY},
                 {"駒を置く", SE::PIECE_PLACE},
                 {"裏返す", SE::PIECE_FLIP},
                 {"スキル発動", SE::SKILL},
                 {"コンボ四つ", SE::GetComboSE(4)},
                 {"回復", SE::HEAL},
                 {"ダメージ", SE::HP_NORMAL},
                 {"自分の番", SE::YOUR_TURN},
                 {"駒の声", AudioVolumeSamplePlayer::VOICE_NAME}});
}

const Page SOUNDS{"sounds", "音と音量", Build};

}  // namespace
}  // namespace gallery
