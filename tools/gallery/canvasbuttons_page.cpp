// The buttons of canvas screens in all their states.
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// The object lines list the nodes that code can fetch from a clone, by the last part of their
// path: "Label" finds Base/Label. GalleryTab doesn't list its Jewel, so only GalleryButton can be
// used where the jewel is fetched.
constexpr const char* TEMPLATES = R"(
template GalleryButton 210 96
  node HighlightParticle fill -8 -8 -8 -8 hidden
    image #fdd02933 round 30 edge 5 #fdd029
  node Base fill 0 0 0 0
    node Plate fill 0 0 0 0
      image #97837a to #6f5d55 round 24 edge 3 #c5b593
    node Jewel 40 40 at -66 0
      image #ffffff to #b0b0b0 round 20 edge 2 #fbf3e2 tint #e08a4a
    node Label fill 60 0 10 0
      text "決定" size 30 color #fffaf0 align center
  object HighlightParticle
  object Base
  object Base/Jewel
  object Base/Label

template GalleryTab 210 130
  node Base fill 0 0 0 0
    node Plate fill 0 0 0 0
      image #5e8f8a to #3c6662 round 18 edge 3 #c5b593
    node Jewel 48 48 at 0 20
      image #fbf3e2 to #d8cbb0 round 12
    node Label fill 0 78 0 0
      text "編成" size 26 color #fffaf0 align center
  object Base
  object Base/Label
)";

// Indexed by the number of a ButtonStateFrame. AddRow makes the states 1 to 4, so its columns
// start at the second entry.
const char* const NAMES[] = {"", "通常", "押している", "選択中", "無効"};

struct Shown {
  UIContainer& parts;
  CanvasText& note;  // below it
};

// Clones a template onto the sheet and puts a note under it. The note's middle lies 36 below the
// lower edge: a button 96 high at 190 gets its note at 190 + 48 + 36 = 274. The name must have
// been registered before.
Shown Place(const CanvasSheet& sheet, const char* name, float x, float y, const char* text = "") {
  SceneObject& object = CanvasTemplates::Get(name).Clone(&sheet.Object());
  UIUtils::SetAnchor(sheet.At(x, y), object);
  return {*object.GetComponent<UIContainer>(), sheet.AddNote(text, x, y + RectOf(object).Size().y / 2 + 36, 420)};
}

// One in each state. The notes follow what fingers do.
template <class T>
void AddRow(const CanvasSheet& sheet, const char* name, float y) {
  for (int i = 0; i < 4; ++i) {
    // Four columns 232 apart, even about the middle of the sheet: -348, -116, 116 and 348.
    const Shown shown = Place(sheet, name, -348 + 232 * static_cast<float>(i), y);
    T& button = shown.parts.Object().AddComponent<T>();
    // Called by the button when its state changes. It holds the note through a Handle, since it
    // lives on in the button after shown is gone. It also lights the button while that is selected
    // and puts the light out otherwise.
    const auto tell = [note = Handle<CanvasText>(&shown.note)](UIButton& self, ButtonStateFrame state) {
      note->text = NAMES[static_cast<int>(state)];
      self.UpdateHighlight(state == ButtonStateFrame::SELECTED);
    };
    button.Initialize([](UIButton&) {}, tell);
    const auto state = static_cast<ButtonStateFrame>(i + 1);
    // Set before the pointer events, so that the state the button returns to after UP is already
    // the selected one.
    button.Selected = state == ButtonStateFrame::SELECTED;
    // The note gets its words only from tell, so each button is put through a press to make it
    // report. The column for the held state gets no UP and stays down.
    PointerEvent event;
    event.kind = PointerEvent::Kind::DOWN;
    button.OnPointer(event);
    event.kind = PointerEvent::Kind::UP;
    if (state != ButtonStateFrame::HIGHLIGHTED) button.OnPointer(event);
    // Comes last, so that the button has taken the press and reported before it is disabled.
    if (state == ButtonStateFrame::DISABLED) button.SetEnable(false);
  }
}

void AddHeldAndLit(const CanvasSheet& sheet, float y) {
  const Shown held = Place(sheet, "GalleryButton", -234, y, "0.4秒押すと選ばれる");
  // Changes the words of this clone; the template and the other buttons keep theirs.
  held.parts.GetObject<CanvasText>("Label")->text = "長押し";
  auto& button = held.parts.Object().AddComponent<UIButton>();
  button.EnabledLongTouch = true;
  // The count lives inside the callback, hence mutable, and is shared by both kinds of touch: a
  // tap and then a long touch show 1 and then 2.
  button.Initialize([note = Handle<CanvasText>(&held.note), times = 0](UIButton& self) mutable {
    note->text = (self.IsLongTouch() ? "長押しで、" : "タップで、") + std::to_string(++times) + "回目";
  });

  const Shown lit = Place(sheet, "GalleryButton", 234, y, "押すたびに光が変わる");
  auto& lamp = lit.parts.Object().AddComponent<UIButton>();
  // isLit starts as true to match the call below that lights the button. The first press therefore
  // turns the light off.
  lamp.Initialize([isLit = true](UIButton& self) mutable { self.UpdateHighlight(isLit = !isLit); });
  lamp.UpdateHighlight(true);
}

void AddTinted(const CanvasSheet& sheet, float y) {
  // Sets up a button in the same columns as AddRow and hands it to tint with its jewel, so that
  // each example is only the one call that colours it.
  const auto add = [&](int place, const char* text, auto tint) {
    const Shown shown = Place(sheet, "GalleryButton", -348 + 232 * static_cast<float>(place), y, text);
    auto& button = shown.parts.Object().AddComponent<UIButton>();
    button.Initialize([](UIButton&) {});
    tint(button, *shown.parts.GetObject<CanvasImage>("Jewel"));
  };
  add(0, "宝石を青く",
      [](UIButton& button, CanvasImage& jewel) { button.OverrideNormalColor(jewel, Color::FromHex(0x62B5E8)); });
  add(1, "宝石を緑に",
      [](UIButton& button, CanvasImage& jewel) { button.OverrideNormalColor(jewel, Color::FromHex(0x86C46A)); });
  // With a list in braces the images named are the ones left out: the jewel keeps its colour and
  // the rest turns violet. The two calls above pass the jewel itself and colour just that.
  add(2, "宝石のほかを紫に",
      [](UIButton& button, CanvasImage& jewel) { button.OverrideNormalColor({&jewel}, Color::FromHex(0xCFB4F0)); });
  add(3, "全体を暗く", [](UIButton& button, CanvasImage&) { button.UpdateNormalColor(UIButtonColor::DISABLED_COLOR); });
}

void Build() {
  // Must come before the rows, which clone these templates by name.
  CanvasTemplates::Register("canvasbuttons_page", TEMPLATES);
  // The 4 is the number of AddHeading calls below. Each row follows its own heading, because Place
  // asks the sheet for positions that include the shift made by the last one.
  CanvasSheet sheet(1220, 4);
  sheet.AddHeading("ボタン", 80);
  AddRow<UIButton>(sheet, "GalleryButton", 190);
  sheet.AddHeading("押すと沈むボタン", 380);
  AddRow<UIShiftDownButton>(sheet, "GalleryTab", 506);
  sheet.AddHeading("長押しと強調", 720);
  AddHeldAndLit(sheet, 830);
  sheet.AddHeading("部品ごとの色", 1020);
  AddTinted(sheet, 1130);
}

const Page BUTTONS{"canvasbuttons", "キャンバスのボタン", Build};

}  // namespace
}  // namespace gallery
