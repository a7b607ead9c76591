// What leads beginners: the hand with either light, the panel with a picture, the panel with pages.
#include "game/ui/widgets/overlays/tutorial_overlays.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Gives a hand something to point at. A round of half the size makes a circle, as 65 does for a
// plate of 130; the 18 on a plate of 150 leaves a square with soft corners.
void AddTarget(const CanvasSheet& sheet, float x, float y, Vector2 size, float round, const char* text) {
  CanvasRect& rect = AddRect(sheet.Object(), "Target", size);
  UIUtils::SetAnchor(sheet.At(x, y), rect.Object());
  auto& plate = rect.Object().AddComponent<CanvasImage>();
  plate.cornerRadius = round;
  plate.top = Color::FromHex(0x7D8F6A);
  plate.bottom = Color::FromHex(0x566648);
  plate.edgeWidth = 3;
  plate.edge = Color::FromHex(0xC5B593);
  sheet.AddNote(text, x, y, size.x).color = Color::FromHex(0xFFFAF0);
}

// Plays the hand, the hint and the message on one page, each in a routine of its own. The anchors
// are filled in after AddComponent has returned, so nothing may read them before then.
class TutorialPage : public Component {
 public:
  UIAnchor roundAt, squareAt, hintAt, messageAt;

 private:
  void OnStart() override { StartRoutine(Run()); }
  // The three overlays are reached through static calls and not held by this component, so they
  // have to be finalized by name when the page goes.
  void OnDestroy() override {
    HandCursor::Finalizer();
    HintPanel::Finalizer();
    MessagePanel::Finalizer();
  }

  // Loads the three overlays one after the other and starts the showing only then, since the
  // routines below use what Initialize has prepared. The hint is repeated here without end, with a
  // second's pause between two showings.
  Steps Run() {
    const Steps hands = HandCursor::Initialize(Object());
    co_yield hands;
    const Steps hints = HintPanel::Initialize(Object());
    co_yield hints;
    const Steps messages = MessagePanel::Initialize(Object());
    co_yield messages;
    // Started and not yielded: ShowPages has no end, so waiting for it would keep the hint from
    // ever being shown.
    StartRoutine(ShowHands());
    StartRoutine(ShowPages());
    for (;;) {
      const Steps hint = HintPanel::ShowAndClose(hintAt, "盤面の見かた", "board");
      co_yield hint;
      co_yield WaitForSeconds(1);
    }
  }

  // A scene has one hand; here a copy of it stays where it was first.
  Steps ShowHands() {
    const Steps first = HandCursor::Show(roundAt, CursorType::UpHand, game::PointerType::Circle);
    // Not yielded, so that the search for the hand follows at once.
    StartRoutine(first);
    const auto* hand = Object().GetComponentInChildren<HandCursor>();
    if (!hand) co_return;  // its template could not be loaded, which has been reported
    // Has to come before the second Show, which takes the hand itself to the other target.
    hand->Object().Clone(&Object());
    const Steps second = HandCursor::Show(squareAt, CursorType::DownHand, game::PointerType::Square);
    co_yield second;
  }

  Steps ShowPages() {
    // Goes round from 1 to 12: after 11 comes 12 % 12 + 1 is not reached until 12 has been shown,
    // and 12 % 12 + 1 then gives 1 again.
    for (int page = 1;; page = page % 12 + 1) {
      const Steps panel = MessagePanel::ShowAndClose(
          messageAt, "相手の駒をはさもう", "自分の駒で相手の駒をはさむと、\n裏返して自分の駒にできる。", page, 12);
      co_yield panel;
    }
  }
};

const Page TUTORIAL{"tutorial", "初心者の案内", [] {
                      BuildWithTemplates({"ui/common/commonui", "tutorial/board"}, [] {
                        CanvasSheet sheet(2110, 3);
                        auto& page = sheet.Object().AddComponent<TutorialPage>();
                        sheet.AddHeading("指さし", 80);
                        AddTarget(sheet, -240, 290, {130, 130}, 65, "丸");
                        AddTarget(sheet, 240, 430, {150, 150}, 18, "四角");
                        page.roundAt = sheet.At(-240, 290);
                        page.squareAt = sheet.At(240, 430);
                        sheet.AddHeading("絵のあるパネル", 650);
                        page.hintAt = sheet.At(0, 1190);
                        sheet.AddHeading("ページのあるパネル", 1730);
                        page.messageAt = sheet.At(0, 1915);
                      });
                    }};

}  // namespace
}  // namespace gallery
