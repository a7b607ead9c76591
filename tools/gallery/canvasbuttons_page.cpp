// The buttons of canvas screens in all their states.
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "game/widgets/canvas_button.h"
#include "game/widgets/canvas_layout.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

constexpr const char* TEMPLATES = R"(
template GalleryButton 210 96
  node HighlightParticle fill -8 -8 -8 -8 hidden
    image #fdd02933 round 30 edge 5 #fdd029
  node Base fill 0 0 0 0
    node Plate fill 0 0 0 0
      image #97837a to #6f5d55 round 24 edge 3 #c5b593
    node Jewel 40 40 at -66 0
      image #d98a4a to #a8532b round 20 edge 2 #fbf3e2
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

const char* const NAMES[] = {"", "通常", "押している", "選択中", "無効"};

// In a state, with its name below, which follows what fingers do.
template <class T>
T& AddButton(const CanvasSheet& sheet, const char* name, float x, float y, ButtonStateFrame state) {
  SceneObject& object = CanvasTemplates::Get(name).Clone(&sheet.Object());
  UIUtils::SetAnchor(UIAnchor::CenterTop({x, -y}), object);
  const Handle<CanvasText> note = &sheet.AddNote("", x, y + 92, 220);
  T& button = object.AddComponent<T>();
  const auto tell = [note](UIButton&, ButtonStateFrame shown) { note->text = NAMES[static_cast<int>(shown)]; };
  button.Initialize([](UIButton&) {}, tell);
  button.Selected = state == ButtonStateFrame::SELECTED;
  PointerEvent event;
  event.kind = PointerEvent::Kind::DOWN;
  button.OnPointer(event);
  event.kind = PointerEvent::Kind::UP;
  if (state != ButtonStateFrame::HIGHLIGHTED) button.OnPointer(event);
  if (state == ButtonStateFrame::DISABLED) button.SetEnable(false);
  return button;
}

template <class T>
void AddRow(const CanvasSheet& sheet, const char* name, float y) {
  for (int i = 0; i < 4; ++i)
    AddButton<T>(sheet, name, -351 + 234 * static_cast<float>(i), y, static_cast<ButtonStateFrame>(i + 1));
}

void Build() {
  CanvasTemplates::Register("canvasbuttons_page", TEMPLATES);
  const CanvasSheet sheet(1380);
  sheet.AddHeading("ボタン", 60);
  AddRow<UIButton>(sheet, "GalleryButton", 170);

  sheet.AddHeading("押すと沈むボタン", 370);
  AddRow<UIShiftDownButton>(sheet, "GalleryTab", 500);

  sheet.AddHeading("長押しと強調", 730);
  UIButton& held = AddButton<UIButton>(sheet, "GalleryButton", -234, 840, ButtonStateFrame::NORMAL);
  held.Object().GetComponent<UIContainer>()->GetObject<CanvasText>("Label")->text = "長押し";
  held.EnabledLongTouch = true;
  const Handle<CanvasText> count = &sheet.AddNote("0.4秒押すと選ばれる", -234, 974, 420);
  held.Setup([count, times = 0](UIButton& button) mutable {
    count->text = (button.IsLongTouch() ? "長押しで" : "タップで") + std::to_string(++times) + "回選ばれた";
  });
  UIButton& lit = AddButton<UIButton>(sheet, "GalleryButton", 234, 840, ButtonStateFrame::NORMAL);
  lit.UpdateHighlight(true);
  sheet.AddNote("光は切り替えられる", 234, 974, 420);
  lit.Setup([isLit = true](UIButton& button) mutable { button.UpdateHighlight(isLit = !isLit); });

  sheet.AddHeading("部品ごとの色", 1080);
  const struct {
    float x;
    uint32_t jewel;
    const char* note;
  } colors[] = {{-351, 0x7FD0FF, "宝石だけ青"}, {-117, 0x9BE27F, "宝石だけ緑"}};
  for (const auto& color : colors) {
    UIButton& button = AddButton<UIButton>(sheet, "GalleryButton", color.x, 1190, ButtonStateFrame::NORMAL);
    auto& slots = *button.Object().GetComponent<UIContainer>();
    button.OverrideNormalColor(*slots.GetObject<CanvasImage>("Jewel"), Color::FromHex(color.jewel));
    button.Setup([](UIButton&) {});
    sheet.AddNote(color.note, color.x, 1320, 220);
  }
  UIButton& others = AddButton<UIButton>(sheet, "GalleryButton", 117, 1190, ButtonStateFrame::NORMAL);
  others.OverrideNormalColor({others.Object().GetComponent<UIContainer>()->GetObject<CanvasImage>("Jewel")},
                             Color::FromHex(0xB9A0D8));
  sheet.AddNote("宝石のほか紫", 117, 1320, 220);
  AddButton<UIButton>(sheet, "GalleryButton", 351, 1190, ButtonStateFrame::NORMAL)
      .UpdateNormalColor(UIButtonColor::DISABLED_COLOR);
  sheet.AddNote("全体を暗く", 351, 1320, 220);
}

const Page BUTTONS{"canvasbuttons", "キャンバスのボタン", Build};

}  // namespace
}  // namespace gallery
