// Buttons of the vector screens in all their states, with grounds and busy indicators.
#include "engine/display/symbols.h"
#include "game/ui/widgets/buttons/label_button.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Name under which the page's artwork is registered. Add passes the same name when it asks for a
// clip, so the two must stay equal.
constexpr const char* SOURCE = "Resources/gallery_buttons.swf";
// State has a frame for each look: 1 normal, 2 held, 3 selected, 4 disabled. Frames 1 and 2 share
// a plate and differ only in their words. Plain has no frames, so what changes on it comes from
// the button class and not from the drawing.
constexpr const char* ART = R"(
symbol State frames 4
  plate 0 4 216 93 #00000060 round 20
  plate 0 0 216 92 #87756f to #5a4a43 round 20 edge 3 #c5b593 in 1-2
  plate 0 0 216 92 #c9972e to #8a5f1c round 20 edge 3 #fdf2c8 in 3
  plate 0 0 216 92 #87756f to #5a4a43 round 20 edge 3 #c5b593 in 4
  words 0 29 216 32 #fbf3e2 "通常" align center in 1
  words 0 29 216 32 #fbf3e2 "押下" align center in 2
  words 0 29 216 32 #fbf3e2 "選択" align center in 3
  words 0 29 216 32 #fbf3e2 "無効" align center in 4

symbol Plain
  plate 0 4 216 93 #00000060 round 20
  plate 0 0 216 92 #6d7f73 to #46574c round 20 edge 3 #c5d3c8
  words 0 29 216 32 #fbf3e2 "出撃" align center
)";

// Holds the counters and the text that the buttons write to. Their callbacks capture a bare this,
// so the object must stay alive and in place while a button can still be tapped. That is why it is
// made as a shared_ptr and handed to page.Keep.
struct Buttons {
  Column page{1300, 4};
  std::vector<std::shared_ptr<IDestroyable>> kept;  // as long as the page
  // Set by AddStates. Count writes through it without a check, so AddStates has to run before a
  // tap can arrive.
  std::shared_ptr<TextField> told;
  int taps = 0, longTouches = 0;

  // Rewrites the whole line with both totals. The prompt from AddStates therefore stands only
  // until the first tap: after one tap and two long touches the line shows 1 and 2.
  void Count(bool isLong) {
    ++(isLong ? longTouches : taps);
    told->SetText("タップ " + std::to_string(taps) + "回　長押し " + std::to_string(longTouches) + "回");
  }

  // Places a clip of the symbol, wraps it in a button of the given class and writes a caption
  // below. The button comes back enabled, and callers then change the one thing that their example
  // is about.
  template <class Button = UIButtonSwf>
  std::shared_ptr<Button> Add(const char* symbol, int column, float y, const char* caption) {
    // Columns are 242.7 apart: column 0 starts at 40 and column 3 at 768.1, so a plate 216 wide
    // ends there at 984.1.
    const float x = 40 + 242.7f * static_cast<float>(column);
    auto clip = page.Add(Symbols::CreateMovieClip(SOURCE, symbol), x, y);
    auto button = std::make_shared<Button>(*clip, [this](UIButtonSwf& tapped) { Count(tapped.IsLongTouch()); });
    button->SetEnabledFrame(true);
    button->SetEnabled(true);
    // The page is given the clip and not the button, so this list is what keeps the button object
    // alive after callers drop the returned pointer.
    kept.push_back(button);
    // The plate is 92 high and its shadow ends at 97, so a caption at 104 stands clear of both.
    // Its width of 216 centres it under the plate.
    page.Text(caption, x, y + 104, 20, TextFormat::CENTER, 216);
    return button;
  }

  // Sends a DOWN with no UP after it, so the button stays as it looks under a finger. The event
  // goes through the button's display object, not straight to the button.
  static void Press(UIButtonSwf& button) {
    PointerEvent event;
    event.kind = PointerEvent::Kind::DOWN;
    DisplayObjectEventTrigger::Send(*button.Asset(), event);
  }

  void AddStates(float y) {
    page.Heading("状態", y);
    told = page.Text("押してみてください", 484, y + 4, 22, TextFormat::RIGHT, 500);
    Add("State", 0, y + 58, "NORMAL");
    Press(*Add("State", 1, y + 58, "HIGHLIGHTED"));
    Add("State", 2, y + 58, "SELECTED")->SetSelected(true);
    // Add has just enabled the button, so the disabling has to come after it.
    Add("State", 3, y + 58, "DISABLED")->SetEnabled(false);

    // The same drawing four times: a held button of the sinking class, then the plain class
    // disabled, open to long touches, and highlighted.
    Press(*Add<UIShiftDownButtonSwf>("Plain", 0, y + 210, "押すと沈む"));
    Add("Plain", 1, y + 210, "Disable")->Disable();
    Add("Plain", 2, y + 210, "長押しで選択")->EnabledLongTouch = true;
    Add("Plain", 3, y + 210, "強調")->UpdateHighlight(true);
  }

  // These buttons draw their own plate from a style, so they need no symbol and don't go through
  // Add. Their callback counts with false, so a press here adds to the taps.
  void AddLabelButtons(float y) {
    page.Heading("文字ボタン", y);
    // The inner callback captures only this. It outlives the lambda around it, so it must not take
    // label, x or top by reference.
    auto add = [&](AlertButtonStyle style, const char* label, float x, float top) {
      auto button = std::make_shared<UILabelButtonSwf>(style, 0, label, [this](auto&, int) { Count(false); });
      AppDisplayObjectContainer::Scale(*button, 0.72f);
      page.Add(button, x, top);
      button->Button->Update();
      return button;
    };
    add(AlertButtonStyle::DARK_BROWN_1, "バトルをはじめる", 40, y + 60);
    add(AlertButtonStyle::DARK_BROWN_3, "閉じる", 754, y + 72);
    add(AlertButtonStyle::LIGHT_BROWN_1, "もう一度", 40, y + 184);
    add(AlertButtonStyle::LIGHT_BROWN_3, "決定", 754, y + 196);
    add(AlertButtonStyle::DARK_BROWN_2, "キャンセル", 40, y + 308);
    add(AlertButtonStyle::LIGHT_BROWN_2, "受け取る", 397, y + 308);
    add(AlertButtonStyle::LIGHT_BROWN_3, "準備中", 754, y + 308)->SetEnabled(false);
  }

  void AddGrounds(float y) {
    page.Heading("背景", y);
    // Seven grounds, 137.3 apart, fill the width: the last starts at 863.8 and its plate ends at
    // 985.8.
    const std::pair<BackgroundStyle, const char*> GROUNDS[] = {
        {BackgroundStyle::GOD, "GOD"},       {BackgroundStyle::DEMON, "DEMON"},
        {BackgroundStyle::DRAGON, "DRAGON"}, {BackgroundStyle::PATTERN_RED, "PATTERN_RED"},
        {BackgroundStyle::EVENT, "EVENT"},   {BackgroundStyle::BLACK, "BLACK"},
        {BackgroundStyle::WHITE, "WHITE"}};
    float x = 40;
    for (const auto& [style, name] : GROUNDS) {
      // Added before the ground so that it lies beneath. It is 2 units larger on each side, 124 by
      // 184 around 120 by 180, and shows as a thin frame, which also sets the white and black
      // grounds off from the page.
      page.Plate(x - 2, y + 58, 124, 184, CorvaneText::COLOR_BROWN_LIGHT.WithAlpha(0.6f));
      auto ground = page.Add(std::make_shared<BackgroundView>(style), x, y + 60);
      ground->SetWidth(120);
      ground->SetHeight(180);
      // The caption is wider than the ground to leave room for long names. It starts 8 to the left
      // and is 136 wide, so its middle is x + 60, the middle of the ground.
      page.Text(name, x - 8, y + 250, 17, TextFormat::CENTER, 136);
      x += 137.3f;
    }
  }

  void AddIndicators(float y) {
    page.Heading("読み込み中", y);
    const std::pair<ActivityIndicatorStyle, const char*> STYLES[] = {
        {ActivityIndicatorStyle::LOADING, "LOADING"},
        {ActivityIndicatorStyle::PIECE_WHITE, "PIECE_WHITE"},
        {ActivityIndicatorStyle::PIECE_BLACK, "PIECE_BLACK"}};
    // Here x is the middle of an indicator, not its left edge: 200, 512 and 824. The caption
    // starts 100 to the left and is 200 wide, which centres it on the same x.
    float x = 200;
    for (const auto& [style, name] : STYLES) {
      page.Add(std::make_shared<ActivityIndicator>(style), x, y + 108)->StartAnimation();
      page.Text(name, x - 100, y + 166, 18, TextFormat::CENTER, 200);
      x += 312;
    }
  }
};

const Page BUTTONS{"buttons", "ボタンと背景", [] {
                     // The check lets the page be opened again without registering the bundle
                     // twice. It has to come before AddStates, which makes clips from SOURCE.
                     if (!Symbols::IsRegistered(SOURCE)) Symbols::RegisterBundle("swf/gallery_buttons", SOURCE, ART);
                     BuildWithArtwork({LinkageSWF::COMMON_LABEL_BUTTON, LinkageSWF::COMMON_PARTICLES}, [] {
                       auto buttons = std::make_shared<Buttons>();
                       // The tops are set by hand, so a section that grows must push the later
                       // ones down. The four headings and the lowest section have to agree with
                       // the 1300 and 4 given to Column.
                       buttons->AddStates(0);
                       buttons->AddLabelButtons(374);
                       buttons->AddGrounds(800);
                       buttons->AddIndicators(1112);
                       buttons->page.Keep(buttons);
                     });
                   }};

}  // namespace
}  // namespace gallery
