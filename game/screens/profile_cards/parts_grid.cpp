/*
 * Builds a table of thumbnail cells from templates in asset bundles, and makes the parts of list
 * headers from templates in the same way. SetUp has to run before anything else: it creates the
 * table, registers the three kinds of cell and works out the scale that the table and its cells
 * share. From then on the table asks the caller's functions for its content, and those get their
 * cells through CellAt, which calls Prepare only for a cell it has just created.
 */
#include "game/screens/profile_cards/parts_grid.h"

#include "engine/draw/scene_template.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/cards/canvas_header_parts.h"
#include "game/ui/widgets/buttons/canvas_button.h"

namespace game {
namespace {

constexpr Vector2 PART_CELL{237, 200};
constexpr float SHEET_WIDTH = 1024, FIRST_COLUMN = 60, LOAD_DELAY = 0.3f;

SceneObject& AddCopy(SceneObject& parent, const std::string& bundle, const std::string& name) {
  // The bundle must have finished loading by now. Nothing is loaded here, and a missing bundle
  // ends in an exception.
  const auto loaded = AssetBundleManager::GetLoadFinishedAssetBundle(bundle);
  if (!loaded) throw std::logic_error("A screen of profile cards needs the bundle " + bundle);
  return loaded->LoadAsset<SceneTemplate>(name)->Object().Clone(&parent);
}

}  // namespace

template <class Cell>
void ProfileCardGrid::Register(SceneObject& templates, const char* name) {
  SceneObject& original = AddCopy(templates, "canvas/thumbnail", name);
  original.GetOrAddComponent<Cell>();
  table_->RegisterCell<Cell>(original);
}

void ProfileCardGrid::SetUp(SceneObject& templates, Content content) {
  tapped_ = std::move(content.tapped);
  table_ = &Object().AddComponent<CanvasSectionTableView>();
  Register<ProfileCardSkinThumbnail>(templates, "ProfileCardSkinThumbnail");
  Register<ProfileCardCharaThumbnail>(templates, "ProfileCardCharaThumbnail");
  Register<ProfileCardUncheckThumbnail>(templates, "ProfileCardUncheckThumbnail");
  // The layout is written for a width of 1024. A node 512 wide gives 0.5, so a cell measures 118.5
  // by 100 and the first column starts at 30. The lines below copy the result, so it must be known
  // before them.
  scale_ = RectOf(Object()).Size().x / SHEET_WIDTH;
  table_->Init(20, 20);
  table_->SetUpCardBoxSetting();
  table_->StartX = FIRST_COLUMN * scale_;
  // The section number is ignored: whatever section is asked for, the answer is the same count.
  table_->DelegateNumOfCellsInSection = [count = std::move(content.count)](int) { return count(); };
  table_->DelegateCellSize = [size = PART_CELL * scale_](IndexPath) { return size; };
  table_->DelegateCell = std::move(content.fill);
}

void ProfileCardGrid::Prepare(ProfileEditThumbnail& cell) const {
  cell.Scale(scale_);
  cell.SetLoadDelaySeconds(LOAD_DELAY);
  cell.Initialize(tapped_);
}

SceneObject& AddHeaderPart(SceneObject& place, const std::string& name) {
  SceneObject& part = AddCopy(place, "canvas/list_header", name);
  RectOf(part).Fill();
  part.SetActive(true);
  return part;
}

SortHeaderButton& AddHeaderButton(SceneObject& place, const char* symbol, const char* label,
                                  std::function<void()> tapped) {
  SortHeaderButton& button = AddHeaderPart(place, symbol).AddComponent<SortHeaderButton>();
  button.UpdateLabel(label);
  button.AddButtonCallback(std::move(tapped));
  return button;
}

}  // namespace game
