// Tabs, pages that are turned, the icons of the kinds of battle, and plain elements: all on a canvas.
#include "engine/draw/scene_template.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/widgets/canvas/canvas_provider.h"
#include "game/ui/widgets/canvas/canvas_tabs.h"
#include "game/ui/widgets/lists/canvas_page_view.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Clones the object called name out of the "ui/pages" bundle, so the loaded template stays as it
// was and can be used again, as "Tabs" is twice below. The bundle must have finished loading
// before this is called; TABS sees to that by naming it to BuildWithTemplates.
template <class T>
T& AddFromPages(const CanvasSheet& sheet, const std::string& name, float x, float y) {
  const auto original = AssetBundleManager::GetLoadFinishedAssetBundle("ui/pages")->LoadAsset<SceneTemplate>(name);
  SceneObject& copy = original->Object().Clone(&sheet.Object());
  UIUtils::SetAnchor(sheet.At(x, y), copy);
  return copy.AddComponent<T>();
}

void AddTurnedPages(const CanvasSheet& sheet, float y) {
  auto& pages = AddFromPages<PageView>(sheet, "Pages", 0, y);
  // Rebuilds the content from nothing: the old page is removed first, or pages would pile up in
  // the view. Initialize gets it as a callback, and the call at the end fills the first page.
  const auto fill = [&pages] {
    pages.RemoveAllPageContent();
    SceneObject& page = AddRect(pages.Object(), "Page", {800, 280}).Object();
    pages.AddPageContent(page);
    CanvasProvider::AddPanel(page);
    CanvasText& words = CanvasProvider::AddText(page);
    // The label counts from one, so a CurrentHorizontalPage of 0 reads "1ページ目".
    words.text = std::to_string(pages.CurrentHorizontalPage + 1) + "ページ目";
    words.fontSize = 26;
    RectOf(words.Object()).SetAnchoredPosition({0, 80, 0});
    CanvasProvider::AddInputField(page).placeholder->text = "名前";
    Button& next = CanvasProvider::AddButton(page);
    // Captures the page view and no local of fill, because it runs on a click, long after fill has
    // returned.
    next.onClick = [&pages] { pages.ChangeHorizontalPage(pages.CurrentHorizontalPage + 1); };
    RectOf(next.Object()).SetAnchoredPosition({0, -70, 0});
  };
  pages.Initialize(1, 1, 4, 1, PageControl::Style::DARK, fill);
  fill();
}

void BuildTabsPage() {
  CanvasSheet sheet(1300, 4);
  sheet.AddHeading("タブ", 20);
  auto& locked = AddFromPages<CanvasTabView>(sheet, "Tabs", 0, 130);
  locked.Initialize(1, 3, nullptr);
  locked.LockAt(2, true);
  auto& badged = AddFromPages<BadgedTabView>(sheet, "Tabs", 0, 280);
  badged.Initialize(0, 3, nullptr);
  badged.UpdateBadge({12, 0, 3});
  badged.UpdateNew({false, true, true});

  sheet.AddHeading("めくるページと素朴な部品", 390);
  AddTurnedPages(sheet, 600);

  sheet.AddHeading("バトルの種類", 830);
  int count = 0;
  for (const int type : {1, 2, 3, 5, 6, 7, 8, 9, 11, 12, 13, 14, 15, 16}) {
    // Seven icons make a row, with column 3 in the middle of the sheet. The tenth icon has a count
    // of 9, so column 2 and row 1, and stands at x -130 and y 1040. The place comes from count and
    // not from type, as the list of types leaves out 4 and 10.
    const auto column = static_cast<float>(count % 7), row = static_cast<float>(count / 7);
    AddFromPages<IconTypeView>(sheet, "IconType", (column - 3) * 130, 925 + row * 115)
        .Display(static_cast<IconType>(type), 1);
    ++count;
  }

  sheet.AddHeading("モーダルの足もと", 1130);
  AddFromPages<ModalView>(sheet, "Modal", 0, 1235).Initialize(nullptr);
}

const Page TABS{"tabs", "タブとページ",
                [] { BuildWithArtwork({}, [] { BuildWithTemplates({"ui/pages"}, BuildTabsPage); }); }};

}  // namespace
}  // namespace gallery
