// The game's dialog and its message boxes. The dialog comes back after a while when it was closed.
#include "game/base/engine_utils.h"
#include "game/widgets/dialogs.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// The picture on a message box: a piece of the board.
std::shared_ptr<const SpriteImage> MakeIcon() {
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

class DialogsPage : public Component {
 public:
  ObjectRef sheet;

 private:
  void OnStart() override { StartRoutine(Run()); }
  void OnDestroy() override {
    Dialog::Finalizer();
    MessageBox::Finalizer();
  }

  Steps Run() {
    const Steps boxes = MessageBox::Initialize(*sheet);
    co_yield boxes;
    const Steps dialogs = Dialog::Initialize(*sheet);
    co_yield dialogs;
    const auto box = [](float y, const char* text, bool alsoPointer, std::shared_ptr<const SpriteImage> icon) {
      MessageBox::Create(UIAnchor::CenterTop({0, -y}), text, alsoPointer, std::move(icon), {"UI", 10}).Show();
    };
    box(910, "光っているマスに\n<color=#FFFE00FF>手駒</color>を置いてみよう", false, MakeIcon());
    box(1220, "<color=#FFFE00FF>オーラスキル</color>は打つと効果が消える\nので手駒に残しておこう", true, nullptr);
    for (;;) {
      const Steps dialog =
          Dialog::ShowAndClose(UIAnchor::CenterTop({0, -420}), "コンボスキル",
                               "はさんだ駒が持つスキルも発動する。\n<font "
                               "color=#FDD029>盤面の味方</font>を数えて置くと、\n大きなダメージになる。");
      co_yield dialog;
      co_yield WaitForSeconds(1);
    }
  }
};

const Page DIALOGS{"dialogs", "ダイアログと吹き出し", [] {
                     BuildWithTemplates({"ui/common/commonui"}, [] {
                       const CanvasSheet sheet(1320);
                       sheet.AddHeading("ダイアログ", 80);
                       sheet.AddHeading("絵のある吹き出し", 760);
                       sheet.AddHeading("タッチを待つ吹き出し", 1080);
                       sheet.Object().AddComponent<DialogsPage>().sheet = &sheet.Object();
                     });
                   }};

}  // namespace
}  // namespace gallery
