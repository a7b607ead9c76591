// The filter menus of goods, items, stamps and profile cards, small and with everything checked; and the parts of
// lists that only those features use.
#include "engine/draw/scene_template.h"
#include "game/definitions/app/screens.h"
#include "game/models/cards/card_possession.h"
#include "game/ui/cards/canvas_header_parts.h"
#include "game/ui/cards/selection_bars.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/profile_filters.h"
#include "game/ui/menus/select_menu.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
using std::make_shared;
using Groups = std::shared_ptr<IFilterInfoList>;

// The model reads a small JSON text with two types and one item of each, so the menu has both to
// offer.
Groups EvoItemGroups() {
  const auto groups = make_shared<EvoItemFilterInfoList>(make_shared<EvoItemListModel>(JsonNode::Parse(R"({
    "evoitem_type": [{"type": "material", "label": "素材"}, {"type": "jewel", "label": "宝石"}],
    "evoitem": [{"type": "material"}, {"type": "jewel"}]})"),
                                                                                       0));
  groups->UpdateTypeFilterInfoInSession(1);
  return groups;
}

// Gathers seven groups into one list, in the order they are written here. Null and empty arguments
// do, since no real card box stands behind the page.
Groups RareCardGroups() {
  const auto groups = make_shared<CardFilterInfoList>();
  for (const CardFilterGroup& group :
       {CardFilterInfoSkill(nullptr), CardFilterInfoPosession(CardBoxSummary()), CardFilterInfoGeneral(),
        CardFilterInfoBuyable({}, {{}, {}}), CardFilterInfoEvolutionType(), CardFilterInfoCost({}),
        CardFilterInfoCardBank(CardBoxStateType::NORMAL, nullptr)})
    groups->AddFilterInfo(group);
  return groups;
}

// Serves only as the template argument of the tribe filter in BuildMenus; no object of it is made.
struct Rewarded {
  std::vector<TribeFilter> MainRewardTribes;
};

// Three by three.
class MenuGrid {
 public:
  // For a list of several groups. Everything is checked before the controller is made, so the menu
  // comes up with its marks set. Which overload takes a pointer depends on whether its class
  // derives from the list or from a single filter.
  void Add(const Groups& groups) {
    for (const auto& group : groups->GetTargetFilterInfoList<IFilterInfo>()) group->CheckAll();
    Show(make_shared<MultiFilterViewController>(NextPlace(), groups));
  }
  // For a single group, which gets its checked entries from a list and lends the menu the title of
  // its first entry.
  void Add(const std::shared_ptr<IFilterInfo>& group) {
    group->RestoreByCheckedList({1});
    Show(make_shared<FilterViewController>(NextPlace(), group->First->Title, group));
  }

 private:
  // Each call uses up a place, row by row. The fifth, with count_ at 4, lies at 0.34 of the
  // stage's width and 0.325 of its height. The scale of 0.32 is a little less than either step,
  // which leaves a gap between menus.
  DisplayObjectContainer& NextPlace() {
    const auto place = SwfUtils::AddToDisplayList(make_shared<DisplayObjectContainer>());
    place->scaleX = place->scaleY = 0.32f;
    place->x = LayoutUtils::STAGE_W * (0.005f + 0.335f * static_cast<float>(count_ % 3));
    place->y = LayoutUtils::STAGE_H * 0.325f * static_cast<float>(count_ / 3);
    ++count_;
    return *place;
  }
  // The flag has to be set before the menu appears. Keep then holds the menu for as long as the
  // page is shown; otherwise it would lose its owner when Add returns.
  void Show(const std::shared_ptr<SelectMenuViewController>& menu) {
    menu->CanSkipLoadAssets = true;
    menu->AppearAndEnter(false, Content::UNKNOWN, {});
    column_.Keep(menu);
  }

  // Draws no headings here: it provides the patterned ground and the sheet that keeps the menus.
  Column column_{1400, 1};
  int count_ = 0;
};

// Nine menus, as many as the grid has places; a tenth would start a fourth row near the bottom
// edge. The grid itself is gone when this returns, while the column's sheet stays in the display
// list and keeps the menus.
void BuildMenus() {
  const StampSetModel stamps(
      JsonNode::Parse(R"({"stamp_category": [{"type_id": 0, "label": "基本"}, {"type_id": 1, "label": "コラボ"}]})"));
  MenuGrid grid;
  grid.Add(RareCardGroups());
  grid.Add(EvoItemGroups());
  grid.Add(StampFilterFactory::Create(stamps));
  grid.Add(make_shared<ProfileCardExtraItemFilterInfoList>());
  grid.Add(make_shared<ProfileCardFilterSkinInfoList>(3));
  grid.Add(make_shared<ProfileCardShopCharaFilterInfoList>());
  grid.Add(make_shared<EventCoinFilterInfo>());
  grid.Add(MainRewardTribeFilterInfo<const Rewarded*>());
  grid.Add(make_shared<CustomBattleFilterInfoDeckType>(
      std::vector(DeckAssistFactory::DECK_TYPE_LIST.begin(), DeckAssistFactory::DECK_TYPE_LIST.end())));
}

// Each heading comes before its view, because Heading moves the column's offset on and Add applies
// it to whatever follows. The 3 passed to Column must match the number of headings, as the spacing
// is worked out from it.
void BuildBars() {
  Column column(900, 3);
  column.Heading("CardBoxSelectionStatusView: 11 of 16", 0);
  column.Add(make_shared<CardBoxSelectionStatusView>(11, nullptr, nullptr), 0, 60);
  column.Heading("CardBox6SelectionsStatusView: 4 of 6", 320);
  column.Add(make_shared<CardBox6SelectionsStatusView>(MetaCards(), nullptr, nullptr, 4), 0, 380);
  column.Heading("SelectStatusView", 590);
  column.Add(make_shared<SelectStatusView>("invitefriend", nullptr, nullptr, nullptr), 0, 650)->UpdateCount(12);
}

// Needs the bundle to be loaded already, which BuildWithTemplates sees to for LIST_HEADER. The
// caller adds the component that brings the copy to life.
SceneObject& AddHeaderPart(const CanvasSheet& sheet, const char* name, float x, float y) {
  const auto bundle = AssetBundleManager::GetLoadFinishedAssetBundle("canvas/list_header");
  SceneObject& part = bundle->LoadAsset<SceneTemplate>(name)->Object().Clone(&sheet.Object());
  UIUtils::SetAnchor(sheet.At(x, y), part);
  return part;
}

void BuildCanvasHeader() {
  CanvasSheet sheet(360, 1);
  sheet.AddHeading("SortHeaderButton, CardBoxNameSearchHeaderView", 20);
  // The unselected button stands on the left, the selected one on the right.
  for (const bool isSelected : {false, true}) {
    auto& button =
        AddHeaderPart(sheet, "SortHeaderButton", isSelected ? 140 : -140, 100).AddComponent<SortHeaderButton>();
    button.UpdateLabel("入手順");
    button.UpdateStatus(isSelected);
    // Each button flips only its own state, so both can be selected at once.
    button.AddButtonCallback([&button] { button.UpdateStatus(!button.IsSelected()); });
  }
  auto& search =
      AddHeaderPart(sheet, "CardBoxNameSearchHeaderView", 0, 220).AddComponent<CardBoxNameSearchHeaderView>();
  // The text searched for is ignored; the second callback empties the field whichever value it
  // gets.
  search.Init([](const std::string&) {}, [&search](bool) { search.TextReset(); });
}

// The builder runs only when the listed artwork is loaded, so an entry that a new menu needs
// belongs in this list.
const Page FILTERS{
    "filters", "Filter menus", [] {
      BuildWithArtwork({LinkageSWF::EMBED_ASSETS, LinkageSWF::COMMON_SELECT_MENU, LinkageSWF::COMMON_ICON}, BuildMenus);
    }};
const Page PICKS{"picks", "Bars of picked cards", [] {
                   BuildWithArtwork({LinkageSWF::EMBED_ASSETS, LinkageSWF::EMBED_NUMBERS, LinkageSWF::CARD_BOX,
                                     LinkageSWF::FAVORITE_SELECTION, LinkageSWF::UI_COMMON},
                                    BuildBars);
                 }};
const Page LIST_HEADER{"listheader", "The header of a canvas list",
                       [] { BuildWithTemplates({"canvas/list_header"}, BuildCanvasHeader); }};

}  // namespace
}  // namespace gallery
