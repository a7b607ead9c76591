// What moves on the vector screens, by itself or under a finger.
#include "engine/draw/camera.h"
#include "game/base/view/camera_points.h"
#include "game/services/assets/skill_assets.h"
#include "game/ui/widgets/icons/skill_displays.h"
#include "game/ui/widgets/input/swipe_recognizer.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/motion/floating.h"
#include "game/ui/widgets/motion/presentation.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

constexpr Color SHADE{0, 0, 0, 0.35f};

// Around its own middle.
std::shared_ptr<DisplayObject> Piece(ActivityIndicatorStyle style = ActivityIndicatorStyle::PIECE_WHITE) {
  // The indicator's own animation is stopped, so what moves on the page is the movement being
  // shown.
  auto piece = std::make_shared<ActivityIndicator>(style);
  piece->AssetAsMovieClip()->StopAll();
  return piece;
}

// The middles of five columns: 134, 323, 512, 701 and 890.
float ColumnX(int index) {
  return 134 + 189 * static_cast<float>(index);
}

// A component, because its movements need somewhere to run and its swipes, icons and scroll view
// need an owner that destroys them in the end.
struct Motions : Component {
  Steps Build() {
    const Steps looks = SkillAssetMapper::Initialize();
    // The looks of the skills have to be there before AddFloatingSkills creates icons from them.
    co_yield looks;
    Column page(1260, 4);
    AddMovements(page, 0);
    AddFloatingSkills(page, 270);
    AddSwipes(page, 540);
    AddRules(page, 850);
  }

  void AddMovements(Column& page, float y) {
    page.Heading("動き", y);
    int index = 0;
    // Puts an object into the next column with its name centred below. The index is captured by
    // reference, so the order of the calls is the order on the page.
    const auto add = [&](std::shared_ptr<DisplayObject> object, const char* name) {
      const float x = ColumnX(index++);
      page.Text(name, x - 90, y + 196, 22, TextFormat::CENTER, 180);
      return page.Add(std::move(object), x, y + 126);
    };
    auto floating = std::make_shared<FloatingObject2D>();
    floating->Initialize(Piece());
    add(floating, "ただよう");
    // Comes after add, which gives the object its place; that place is then set as the location to
    // float at, before the floating starts.
    floating->SetLocation({floating->x, floating->y});
    floating->StartFloating();
    Blink::StartBlink(*add(Piece(), "やわらかい点滅"), 2, 0.2f, 1);
    Blink::StartBlink(*add(Piece(), "するどい点滅"), 2, 0.2f, 1, nullptr, BlinkType::HARD);
    const auto zoomed = add(Piece(), "ふくらむ");
    // The lambda holds the piece by shared pointer, since the repetition goes on long after this
    // method has returned.
    Repeat([zoomed] { return BasicAnimation::ZoomUp(zoomed, {}); });
    const auto bounding = add(Piece(), "はねる");
    Repeat([bounding] { return BasicAnimation::Bound(bounding, -30); });
  }

  // Each follows an object of the scene, as the main camera sees that.
  void AddFloatingSkills(Column& page, float y) {
    page.Heading("駒の上のスキル", y);
    // Made before the guides, whose world positions are worked out from points on the screen.
    SceneObject& eye = SceneObject::Create("Eye");
    eye.tag = "MainCamera";
    eye.transform.SetPosition({0, 0, -10});
    eye.AddComponent<Camera>();
    int index = 0;
    for (const char* id : {"DMG_S1", "HL_S1", "CRS_S1", "PR_S1", "AVOID"}) {
      const auto piece = page.Add(Piece(ActivityIndicatorStyle::PIECE_BLACK), ColumnX(index++), y + 180);
      SceneObject& guide = SceneObject::Create("Guide");
      // Takes the point 84 above the middle of the piece from the sheet to the screen and on into
      // the world, so the icon hovers over its piece.
      guide.transform.SetPosition(EngineUtils::ScreenToWorld(piece->localToGlobal({0, -84})));
      // The index has already moved on in the line that adds the piece, so the levels are 2, 4, 6,
      // 8 and 10.
      icons.push_back(SkillIconLv::Create(guide, id, 2 * index));
      icons.back()->Activate();
    }
    // Static, and called once after the loop, for all the icons together.
    StartRoutine(SkillIconLv::ShowAll());
  }

  void AddSwipes(Column& page, float y) {
    page.Heading("スワイプ", y);
    const auto pad = page.Plate(40, y + 58, 944, 200, SHADE);
    const auto told = page.Text("ここを指ではらってください", 40, y + 140, 30, TextFormat::CENTER, 944);
    swipes = std::make_shared<SwipeRecognizerSwf>(*pad, [told](SwipeRecognizerSwf&, Vector2, GestureType gesture) {
      // Indexed by the number of the gesture, so the words must keep the order of GestureType, and
      // a new gesture needs a word here.
      static constexpr const char* WORDS[] = {"",     "触れました", "離しました", "左へ",
                                              "右へ", "上へ",       "下へ",       "動いています"};
      told->SetText(WORDS[static_cast<int>(gesture)]);
    });
  }

  void AddRules(Column& page, float y) {
    page.Heading("スクロールする文章", y);
    const auto ground = page.Plate(40, y + 58, 944, 340, SHADE);
    auto text = CorvaneText::CreateField(CorvaneText::CreateFormat(
        CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 30, TextFormat::LEFT, true, 1.6f));
    // The width comes first, as the text wraps at it and its height, read below as the content
    // height, follows from that. With x at 44, a margin of 40 remains on the right of 944.
    text->SetWidth(860);
    text->SetText(
        "一、相手の駒をはさめるマスに、手駒をひとつ置きます。\n"
        "二、はさんだ駒は、すべて自分の色にひっくり返ります。\n"
        "三、置いた駒が攻撃し、条件がそろえばスキルが発動します。\n"
        "四、はさむのに使った駒のコンボスキルも発動します。\n"
        "五、置けるマスがないときは、パスになります。\n"
        "六、先に相手のHPをなくしたほうが勝ちです。\n"
        "七、どちらも置けなくなったら、HPの多いほうが勝ちです。\n"
        "八、HPも同じなら、盤面の駒の数で決めます。\n"
        "九、それも同じなら、先攻の勝ちです。");
    text->x = 44;
    rules = page.sheet.AddChild(std::make_shared<ScrollView>(944.0f, 340.0f, 20.0f, 20.0f));
    // The view lies exactly over its plate, which has the same size of 944 by 340.
    rules->x = ground->x, rules->y = ground->y;
    rules->AddItem(text);
    rules->SetContentSize(944, text->textHeight());
    // Switched off before the mask is enabled, so that the mask is made with this setting.
    rules->FitMaskWidthToStageWidthFlag = false;
    rules->SetMaskEnabled(true);
  }

  void Repeat(std::function<Steps()> movement) { StartRoutine(Again(std::move(movement))); }
  // Never ends by itself: it waits for one movement, pauses for 1.5 seconds and asks for a new
  // one. The function is taken by value, so it lives in the coroutine's frame; a reference would
  // dangle after the first wait.
  static Steps Again(std::function<Steps()> movement) {
    for (;;) {
      co_yield movement();
      co_yield WaitForSeconds(1.5f);
    }
  }

  // The two checks are needed because Build waits for the looks first, and the component may go
  // before the swipes and the rules exist.
  void OnDestroy() override {
    for (const auto& icon : icons) icon->Destroy();
    if (swipes) swipes->Destroy();
    if (rules) rules->Destroy();
  }

  std::vector<std::shared_ptr<SkillIconLv>> icons;
  std::shared_ptr<SwipeRecognizerSwf> swipes;
  std::shared_ptr<ScrollView> rules;
};

const Page MOTIONS{"motions", "動きと指の操作", [] {
                     BuildWithArtwork({LinkageSWF::COMMON_SKILL_ICON}, [] {
                       auto& motions = SceneObject::Create("Motions").AddComponent<Motions>();
                       motions.StartRoutine(motions.Build());
                     });
                   }};

}  // namespace
}  // namespace gallery
