// Title icons, stars and marks on the vector screens, and the same titles, counts and levels on a canvas.
#include "engine/canvas/canvas.h"
#include "engine/draw/scene_template.h"
#include "engine/draw/window.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/texts/count_labels.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Copies of canvas templates that stand on the column, each at a place beside something of it.
class CanvasLayer {
 public:
  // Lays a canvas over the sheet so that both share one coordinate system. It reads the sheet's
  // place and scale once, so the sheet must already stand where it will stay.
  explicit CanvasLayer(const DisplayObjectContainer& sheet) {
    // Canvas units per screen pixel. On a screen twice as wide as the reference this is 0.5, and a
    // sheet at x = 100 puts the layer at 50.
    const float unit = Canvas::REFERENCE_WIDTH / static_cast<float>(GameScreen().Width());
    CanvasRect& layer = AddRect(AddCanvas(20).Object(), "Sheet", {1024, 100});
    // Anchors and pivot sit in the top left corner, the origin of the sheet. Its y grows downwards
    // and that of the canvas upwards, hence the minus signs here and in Add.
    layer.SetAnchors({0, 1}, {0, 1});
    layer.pivot = {0, 1};
    layer.SetAnchoredPosition({sheet.x * unit, -sheet.y * unit, 0});
    // With the sheet's scale on the layer, copies can be placed in plain sheet coordinates.
    layer.GetTransform().SetLocalScale(Vector3::One() * (sheet.scaleX * unit));
    layer_ = &layer.Object();
  }

  // Clones a template under the layer and returns its T, adding one where the template has none.
  // The bundle must have finished loading. A neighbour at (40, 98) with middle {30, 100} gives the
  // position (70, -198).
  template <class T>
  T& Add(const std::string& bundle, const std::string& name, const DisplayObject& neighbour, Vector2 middle) {
    SceneObject& copy =
        AssetBundleManager::GetLoadFinishedAssetBundle(bundle)->LoadAsset<SceneTemplate>(name)->Object().Clone(
            layer_.Get());
    CanvasRect& rect = RectOf(copy);
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetAnchoredPosition({neighbour.x + middle.x, -neighbour.y - middle.y, 0});
    return copy.GetOrAddComponent<T>();
  }

 private:
  ObjectRef layer_;
};

class Icons {
 public:
  // Each title on a vector screen, and below it on a canvas.
  void AddTitles(float y) {
    page.Heading("称号（上はベクター画面、下はキャンバス）", y);
    AddRow<CupTitleIdIconView>("カップ", "CupTitleIcon", 40, y + 62, 6,
                               [](CupTitleId id) { return std::make_shared<CupTitleIdIconViewSwf>(id); });
    // Starts at 550 because the six icons to its left, 74 apart from 40 on, end before 484.
    AddRow<EventTitleIconView>("イベント", "EventTitleIcon", 550, y + 62, 6, [](EventTitleId id) {
      auto icon = std::make_shared<EventTitleIconViewSwf>();
      AppDisplayObjectContainer::Scale(*icon, 1.2f);
      icon->UpdateIcon(id);
      return icon;
    });
    AddRow<SkarvelTitleIconView>("大会", "SkarvelTitleIcon", 40, y + 252, 4, [](SkarvelTitleId id) {
      auto icon = std::make_shared<SkarvelTitleIconViewSwf>();
      icon->UpdateIcon(id);
      return icon;
    });
    AddRow<RoyalBattleGradeIconView>("ロイヤルバトル", "RoyalBattleGradeIcon", 550, y + 252, 5,
                                     [](RoyalBattleGrade grade) {
                                       auto icon = std::make_shared<RoyalBattleGradeIconViewSwf>();
                                       icon->UpdateIcon(grade);
                                       return icon;
                                     });
  }

  // Small icons for each class and rank, then a large one, five medium ones and four on the
  // canvas.
  void AddClasses(float y) {
    page.Heading("シーズンマッチのクラスと順位", y);
    for (int i = 1; i <= 31; ++i) {
      // Steps 1 to 20 show ids 2 to 21 without a rank, in two rows of ten. Steps 21 to 31 stay at
      // id 21 and go through the ranks from 12 down to 2, in a third row of eleven. Step 25, for
      // example, has rank 8 and column 4.
      const auto id = static_cast<ClassMatchId>(std::min(i, 20) + 1);
      const auto rank = i <= 20 ? ClassRankId::UNKNOWN : static_cast<ClassRankId>(33 - i);
      const int row = i <= 20 ? (i - 1) / 10 : 2, column = i <= 20 ? (i - 1) % 10 : i - 21;
      auto icon = page.Add(std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::S),
                           40 + static_cast<float>(column) * 58, y + 62 + static_cast<float>(row) * 70);
      icon->UpdateIcon(id, rank);
      AppDisplayObjectContainer::Scale(*icon, 0.9f);
    }
    auto large = page.Add(std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::L), 798, y + 70);
    large->UpdateIcon(ClassMatchId::DI_0, ClassRankId::R_1_1);
    float x = 40;
    for (const auto id :
         {ClassMatchId::BR_0, ClassMatchId::SI_0, ClassMatchId::GO_0, ClassMatchId::PL_0, ClassMatchId::DI_0}) {
      auto medium = page.Add(std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::M), x, y + 284);
      medium->UpdateIcon(id, ClassRankId::UNKNOWN);
      x += 126;
    }
    // The caption also serves as the neighbour from which the canvas icons below are measured:
    // they begin 30 to its right and 70 further down.
    auto caption =
        page.Text("キャンバス", 700, y + 284, 20, TextFormat::LEFT, 300, CorvaneText::COLOR_BROWN_ULTRA_LIGHT);
    x = 30;
    for (const auto id : {ClassMatchId::SI_2, ClassMatchId::GO_1, ClassMatchId::PL_0, ClassMatchId::DI_3}) {
      canvas.Add<SeasonMatchIconView>("ui/icons", "SeasonMatchIcon", *caption, {x, 70})
          .UpdateIcon(id, ClassRankId::UNKNOWN);
      x += 74;
    }
  }

  void AddMarks(float y) {
    page.Heading("星と印", y);
    float top = y + 62;
    for (const auto style : {RarityStarStyle::PLAIN, RarityStarStyle::EMBOSS}) {
      page.Add(std::make_shared<RarityStarViewSwf>(style), 40, top)->Update(5);
      top += 56;
    }
    page.Add(IconFactory::Lock(), 280, y + 82);
    float x = 370;
    for (const int count : {3, 128}) {
      auto badge = page.Add(std::make_shared<BadgeNumberView>(), x, y + 120);
      // The count decides how wide the badge is, so it has to be set before the width is read. The
      // badge is then moved right by half of that, which makes x its left edge: one 40 wide at 370
      // moves to 390, and the next starts from 426.
      badge->Update(count);
      badge->x += badge->width() / 2;
      x += badge->width() + 16;
    }
    x += 16;
    for (const auto type : {NewIconType::NORMAL, NewIconType::CELL, NewIconType::LARGE}) {
      auto mark = page.Add(std::make_shared<NewIcon>(type, false), x, 0);
      // A mark's height is known once it exists, so it is added at 0 and lowered afterwards.
      // Taking off half the height puts the middles of all three kinds on one line at y + 114.
      mark->y += y + 114 - mark->height() / 2;
      x += mark->width() + 16;
    }
  }

  void AddCounts(float y) {
    page.Heading("回数とレベル（キャンバス）", y);
    float x = 40;
    for (const bool isUp : {false, true}) {
      auto place = page.Text(isUp ? "増えた回数" : "回数", x, y + 126, 18, TextFormat::CENTER, 150);
      // The offset is measured from the caption: 75 is the middle of its width of 150, and -34
      // lifts the label above it.
      auto& label = canvas.Add<CountLabel>("ui/labels", "CountLabel", *place, {75, -34});
      label.Initialize("gallery");
      label.SetCount(11, false);
      // The delay lets the old count be seen before it rises from 11 to 12. The call is scheduled
      // on the very label that it refers to.
      if (isUp) label.CallLater(0.7f, [&label] { label.SetCount(12, true); });
      x += 180;
    }
    x = 390;
    for (const bool isUp : {false, true}) {
      auto place = page.Text(isUp ? "上がったレベル" : "レベル", x, y + 126, 18, TextFormat::CENTER, 240);
      auto& progress = canvas.Add<LevelProgressView>("ui/labels", "LevelProgress", *place, {165, -34});
      progress.UpdateProgress(2, 5, false);
      // Both views start at 2 of 5, and after the delay one rises to 3 while the other is set to 2
      // again, without the rise.
      progress.CallLater(0.7f, [&progress, isUp] {
        progress.Initialize("gallery");
        progress.UpdateProgress(isUp ? 3 : 2, 5, isUp);
      });
      x += 260;
    }
  }

 private:
  // Makes a row of icons for the ids 1 to count, each with its canvas twin below it. The id type
  // is taken from the parameter of make, so a new kind of title needs just its view, its template
  // and a lambda.
  template <class T, class Make>
  void AddRow(const char* caption, const char* name, float x, float y, int count, Make make) {
    page.Text(caption, x, y, 20, TextFormat::LEFT, 300, CorvaneText::COLOR_BROWN_ULTRA_LIGHT);
    for (int i = 1; i <= count; ++i, x += 74) {
      const auto id = MakeId(make, i);
      auto icon = page.Add(make(id), x, 0);
      // Added to the icon's own y and not assigned, so an offset that it already has is kept.
      icon->y += y + 36;
      canvas.Add<T>("ui/icons", name, *icon, {30, 100}).UpdateIcon(id);
    }
  }
  // Has no body, as it is named just inside decltype: it deduces the parameter type of a function
  // pointer.
  template <class Icon, class Id>
  static Id IdOf(Icon (*)(Id));
  // The plus turns the lambda into a function pointer, which works for lambdas without captures
  // alone. For one that takes a CupTitleId, the number 3 becomes static_cast<CupTitleId>(3).
  template <class Make>
  static auto MakeId(Make make, int number) {
    return static_cast<decltype(IdOf(+make))>(number);
  }

  // Must stay above canvas: members are built in the order of declaration, and canvas reads
  // page.sheet in its constructor.
  Column page{1230, 4};
  CanvasLayer canvas{page.sheet};
};

// Each number is the top of a section, and everything within a section is placed relative to it. A
// section that grows pushes the later numbers down.
void Build() {
  Icons icons;
  icons.AddTitles(0);
  icons.AddClasses(460);
  icons.AddMarks(890);
  icons.AddCounts(1078);
}

// Loads in two stages, the vector artwork and then the canvas bundles, and builds after both. A
// template from another bundle would have to be listed here too, since CanvasLayer::Add takes
// bundles that have finished loading.
const Page ICONS{"icons", "アイコンと印", [] {
                   BuildWithArtwork(
                       {LinkageSWF::COMMON_ICON, LinkageSWF::MAIN_ASSETS, LinkageSWF::COMMON_SEASONMATCH_PLATE_S,
                        LinkageSWF::COMMON_SEASONMATCH_PLATE_M, LinkageSWF::COMMON_SEASONMATCH_PLATE_L},
                       [] {
                         BuildWithTemplates({"ui/icons", "ui/labels"}, Build);
                       });
                 }};

}  // namespace
}  // namespace gallery
