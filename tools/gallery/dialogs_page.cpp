// The game's dialog and its message boxes. The dialog comes back after a while when it was closed.
#include "game/ui/widgets/overlays/dialogs.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// The picture on a message box: a piece of the board.
std::shared_ptr<const SpriteImage> MakeIcon() {
  // Paints three ellipses, each over the one before. The first is the second moved down by 6, so
  // that only its lower rim shows, as the edge of the piece.
  constexpr int SIZE = 104;
  auto icon = std::make_shared<SpriteImage>();
  icon->name = "piece";
  icon->texture = std::make_shared<Texture>(SIZE, SIZE);
  const auto painter = PaintInto(*icon->texture);
  DrawEllipse(*painter, {}, {2, 6, 100, 96}, Color::FromHex(0x14100E));
  DrawEllipse(*painter, {}, {2, 0, 100, 96}, {Color::FromHex(0x5A5250), Color::FromHex(0x322C2B)});
  DrawEllipse(*painter, {}, {16, 12, 72, 70}, {Color::FromHex(0xD6A94A), Color::FromHex(0x9A6A22)});
  return icon;
}

// Everything stands on the canvas of the alerts, above its shade.
class DialogsPage : public Component {
  // The sheet is a local wrapper; its object lives on and is remembered in sheet_ for the routines
  // and for OnDestroy. The anchors are passed by value because the routines run on after this
  // method has returned.
  void OnStart() override {
    CanvasSheet sheet(1320, 3, *AlertCanvas::Make().canvas);
    AlertCanvas::ShowBackground();
    sheet_ = &sheet.Object();
    sheet.AddHeading("ダイアログ", 80);
    const UIAnchor dialog = sheet.At(0, 420);
    sheet.AddHeading("絵のある吹き出し", 760);
    const UIAnchor withPicture = sheet.At(0, 910);
    sheet.AddHeading("タッチを待つ吹き出し", 1080);
    StartRoutine(ShowBoxes(withPicture, sheet.At(0, 1220)));
    StartRoutine(ShowDialogs(dialog));
  }

  // Dialogs and boxes were initialized on the sheet's object, so they are wound up before it is
  // destroyed.
  void OnDestroy() override {
    Dialog::Finalizer();
    MessageBox::Finalizer();
    AlertCanvas::HideBackground();
    if (sheet_) sheet_->Destroy();  // that canvas stays
  }

  // Nothing is created until MessageBox has loaded. Both boxes share one sorting order; they
  // differ in the picture and in the flag, which is true for the one that waits for a touch.
  Steps ShowBoxes(UIAnchor withPicture, UIAnchor untilTouched) {
    const Steps load = MessageBox::Initialize(*sheet_);
    co_yield load;
    const auto order = MsgBoxOrder::CreateBySortingLayerName("UI", 10);
    MessageBox::Create(withPicture, "光っているマスに\n<color=#FFFE00FF>手駒</color>を置いてみよう", false, MakeIcon(),
                       order)
        .Show();
    MessageBox::Create(untilTouched,
                       "<color=#FFFE00FF>オーラスキル</color>は打つと効果が消える\nので手駒に残しておこう", true,
                       nullptr, order)
        .Show();
  }

  // Has no end of its own: each turn waits until ShowAndClose is through, pauses for a second and
  // shows the same dialog again.
  Steps ShowDialogs(UIAnchor place) {
    const Steps load = Dialog::Initialize(*sheet_);
    co_yield load;
    for (;;) {
      const Steps dialog =
          Dialog::ShowAndClose(place, "コンボスキル",
                               "はさんだ駒が持つスキルも発動する。\n<font "
                               "color=#FDD029>盤面の味方</font>を数えて置くと、\n大きなダメージになる。");
      co_yield dialog;
      co_yield WaitForSeconds(1);
    }
  }

  // Empty until OnStart has run, which is why OnDestroy tests it.
  ObjectRef sheet_;
};

// The component is added inside the callback, when the templates are there, and sits on the page's
// ground, so that it goes with the page and OnDestroy tidies up.
const Page DIALOGS{
    "dialogs", "ダイアログと吹き出し",
    [] { BuildWithTemplates({"ui/common/commonui"}, [] { AddGround(0x8A7462).AddComponent<DialogsPage>(); }); }};

}  // namespace
}  // namespace gallery
