/*
 * Lays a list of entries over the screen as a scrolling table between a header and a footer, and
 * turns taps into changes of their `Checked` flags. Enter gets the artwork, builds the views, then
 * listens for the back key. A tap changes the entries first, then ReloadVisibleCells checks and
 * lays them out again, and last the caller's callback runs, which may destroy the menu. The filter
 * menus put groups of values on the same base: a row of the upper level hides that level and
 * presents a nested menu, whose completion brings it back.
 */
#include "game/ui/menus/select_menu.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/lists/table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Heights on the design sheet, to be multiplied by `scale_` before they meet screen sizes.
constexpr float PSD_HEADER_HEIGHT = 104, PSD_FOOTER_HEIGHT = 140;

// Destroy empties the callback members, which would end a function while it still runs if it were
// called through the member.
void Call(std::function<void()> callback) {  // a copy, for it may destroy the menu
  if (callback) callback();
}

}  // namespace

SelectMenuViewController::SelectMenuViewController(DisplayObjectContainer& container, std::string title,
                                                   MenuEntries entries)
    : AppViewController(container, game::Content::UNKNOWN, std::move(title), {.SafeAreaFillersRequired = true}) {
  // There is no table yet, so this only stores and validates. The virtual methods, which need the
  // derived part of the object, are not reached from here.
  SetSelectMenuInfoList(std::move(entries));
}

// --- The entries

void SelectMenuViewController::SetSelectMenuInfoList(MenuEntries entries) {
  entries_ = std::move(entries);
  ReloadVisibleCells();
}

void SelectMenuViewController::AllowOnly(CheckableType type) {
  // Kept for lists set later, since each reload validates again.
  onlyType_ = type;
  Validate();
}

void SelectMenuViewController::Validate() {
  bool hasChoice = false;
  for (const auto& entry : entries_) {
    if (onlyType_ && entry->Type != *onlyType_) throw std::invalid_argument("Exist invalid info." + entry->Title);
    // The exchange returns what was there before, so the first checked radio entry stays and later
    // ones lose their check: of 1 and 3 only 1 remains.
    if (entry->IsRadio() && entry->Checked && std::exchange(hasChoice, true)) entry->Checked = false;
  }
}

// Changes the flags only; the table shows it after the next reload.
void SelectMenuViewController::UncheckAll() {
  for (const auto& entry : entries_) entry->Checked = false;
}

// --- Life

Task<> SelectMenuViewController::Enter() {
  if (!CanSkipLoadAssets) {
    co_await LoadSwfBundles(LinkageSWF::COMMON_SELECT_MENU);
  }
  // Building the views without the artwork would throw in MenuSymbol. The menu ends as with the
  // back key instead, so the caller still gets its callback.
  if (!LinkageSWF::IsLoadedSwf(LinkageSWF::COMMON_SELECT_MENU)) co_return Dismiss();
  AddViews();
  AwaitBackKey();
  // Comes last, so that an override finds the table built and can call ScrollByIndex.
  OnViewAdded();
}

void SelectMenuViewController::Disappear(bool animated) {
  RemoveViews();
  AppViewController::Disappear(animated);
}

void SelectMenuViewController::Destroy() {
  RemoveViews();
  // This may run inside one of these callbacks, which is why they are called through copies.
  CloseCallback = ResetCallback = CompleteCallback = nullptr;
  SelectMenuCellCallback = SelectMenuCellRightIconCallback = nullptr;
  TitleIconCallback = nullptr;
  AppViewController::Destroy();
}

// --- Views

void SelectMenuViewController::AddViews() {
  RemoveViews();
  const Rectangle area = LayoutUtils::CalculateContentRect(0, 0, true, true);
  // The members are read at the tap, not here, and reset and complete go through the virtual
  // methods, so overrides take part.
  const SelectMenuFooter::Callbacks buttons{WhileAlive([this] { Call(CloseCallback); }),
                                            WhileAlive([this] { OnSelectReset(); }),
                                            WhileAlive([this] { OnSelectComplete(); })};
  const auto header = std::make_shared<SelectMenuHeader>(Title);
  const auto footer = std::make_shared<SelectMenuFooter>(FooterType, buttons);
  scale_ = area.width / LayoutUtils::PSD_W;
  header->scaleX = header->scaleY = footer->scaleX = footer->scaleY = scale_;
  header->x = footer->x = area.x;
  header->y = area.y;
  // With an area 1000 high and a scale of 0.5 the footer begins 930 below the top, and the table
  // gets 1000 - 122 = 878, starting at 52.
  footer->y = area.y + area.height - PSD_FOOTER_HEIGHT * scale_;
  tableRect_ = {area.x, area.y + PSD_HEADER_HEIGHT * scale_, area.width,
                area.height - (PSD_HEADER_HEIGHT + PSD_FOOTER_HEIGHT) * scale_};

  frame_.push_back(View().AddChild(std::make_shared<BackgroundView>(0.9f)));
  // The table goes in before the header and footer, so that these cover rows scrolling past its
  // unmasked edges.
  AddTable();
  frame_.push_back(View().AddChild(header));
  frame_.push_back(View().AddChild(footer));
}

void SelectMenuViewController::AddTable() {
  table_ = View().AddChild(std::make_shared<TableView>(tableRect_.width, tableRect_.height));
  table_->x = tableRect_.x, table_->y = tableRect_.y;
  table_->DelegateNumOfCells = [this] { return static_cast<int>(entries_.size()); };
  table_->DelegateCellRect = [this](int index) { return CellRect(index); };
  table_->DelegateCreateCell = [this](int index, const TableView::Cell& reusable) {
    const auto cell = reusable ? std::static_pointer_cast<SelectMenuCell>(reusable) : CreateCell();
    // The handlers made in CreateCell read this index at the tap, so a reused cell must get its
    // new one.
    cell->Index = index;
    cell->Show(*entries_.at(static_cast<std::size_t>(index)), CreateIconsAt(index));
    return cell;
  };
  // Only now, for the reload needs the delegates.
  ReloadVisibleCells();
  auto& ground = dynamic_cast<DisplayObjectContainer&>(table_->DraggableBaseView());
  groundButton_ = std::make_shared<UIButtonSwf>(ground, WhileAlive([this](UIButtonSwf&) { Dismiss(); }));
  groundButton_->SetTransparent();
}

void SelectMenuViewController::RemoveViews() {
  backKey_ = {};
  // The button sits on the table's base view and so goes before the table.
  if (groundButton_) std::exchange(groundButton_, nullptr)->Destroy();
  EndView(table_);
  for (auto& view : std::exchange(frame_, {})) EndView(view);
}

void SelectMenuViewController::ReloadVisibleCells() {
  Validate();
  if (!table_) return;
  // CellRect adds this offset, so it must be 0 while the height of the content is measured;
  // otherwise the old centring would count as height.
  startY_ = 0;
  table_->visible = !entries_.empty();
  // Without entries the last index would be -1.
  if (entries_.empty()) return;
  const Rectangle last = CellRect(static_cast<int>(entries_.size()) - 1);
  const float height = last.y + last.height;
  table_->SetContentSize(table_->ContentSize().x, height, true);
  table_->SetMaskEnabled(false);
  // A short list is centred: 600 in a table of 1000 starts at 200. One of 1400 starts at 0 and
  // scrolls.
  startY_ = std::max(0.0f, (tableRect_.height - height) / 2);
  table_->ReloadVisibleCells();
}

// Cells fill row by row, and the first cell of a row gives the height by which the next row moves
// down. With 3 columns index 7 is in row 2, column 1, below the heights of cells 0 and 3.
Rectangle SelectMenuViewController::CellRect(int index) const {
  const float width = SelectMenuCell::GetWidth(MaxColumn()) * scale_;
  float y = startY_;
  for (int row = 0; row < index / MaxColumn(); ++row) y += GetCellHeight(row * MaxColumn()) * scale_;
  return {width * static_cast<float>(index % MaxColumn()), y, width, GetCellHeight(index) * scale_};
}

float SelectMenuViewController::GetCellHeight(int) const {
  return SelectMenuCell::GetHeight(0, 1);
}

SelectMenuCell::Icons SelectMenuViewController::CreateIconsAt(int index) const {
  return {TitleIconCallback ? TitleIconCallback(index) : nullptr};
}

std::shared_ptr<SelectMenuCell> SelectMenuViewController::CreateCell() {
  const auto selected = [this](AbstractCell& cell) { OnSelectMenuCell(cell.Index); };
  const auto buttonSelected = [this](AbstractCell& cell) {
    const auto entry = entries_.at(static_cast<std::size_t>(cell.Index));
    // Entry and callback are both copies, for the callback may destroy the menu that holds them.
    if (const EntryCallback callback = SelectMenuCellRightIconCallback) callback(cell.Index, *entry);
  };
  auto cell = std::make_shared<SelectMenuCell>(MaxColumn(), WhileAlive(selected), WhileAlive(buttonSelected));
  cell->scaleX = cell->scaleY = scale_;
  return cell;
}

void SelectMenuViewController::ScrollByIndex(int index) {
  if (!table_ || index < 0 || index >= std::ssize(entries_)) return;
  const Rectangle cell = CellRect(index);
  // In a table 800 high a cell at 1000 with a height of 100 gives 400 - 1000 - 100 = -700, which
  // brings its lower edge to the middle.
  table_->SetScrollY(tableRect_.height / 2 - cell.y - cell.height);
}

// --- Choices

void SelectMenuViewController::OnSelectMenuCell(int index) {
  const auto chosen = entries_.at(static_cast<std::size_t>(index));
  // A radio entry is cleared here with the others and then flipped, so a tap on a checked one
  // leaves it checked. Other entries just flip.
  for (const auto& entry : entries_)
    if (chosen->IsRadio() && entry->IsRadio()) entry->Checked = false;
  chosen->Checked = !chosen->Checked;
  ReloadVisibleCells();
  // After the reload, since the callback may destroy the menu.
  if (const EntryCallback callback = SelectMenuCellCallback) callback(index, *chosen);
}

void SelectMenuViewController::OnSelectReset() {
  // First the callback, so that the reload shows what it changed.
  Call(ResetCallback);
  ReloadVisibleCells();
}

void SelectMenuViewController::OnSelectComplete() {
  Call(CompleteCallback);
}

void SelectMenuViewController::Dismiss() {
  CompleteCallback ? OnSelectComplete() : Call(CloseCallback);
}

// Again at once: the caller may keep the menu open.
void SelectMenuViewController::AwaitBackKey() {
  backKey_ = HardKeyInputService::RegisterOneShot([this] {
    // Registered before Dismiss, which may destroy the menu; RemoveViews then drops the new
    // registration with the rest.
    AwaitBackKey();
    Dismiss();
  });
}

// --- Filters

FilterViewController::FilterViewController(DisplayObjectContainer& container, std::string title,
                                           std::shared_ptr<IFilterInfo> group)
    : SelectMenuViewController(container, std::move(title), group->Seconds), FilterInfo(std::move(group)) {
  // The base is built before the members, so it reads `group->Seconds` while `group` is still
  // there to be moved into FilterInfo.
  FooterType = SelectMenuFooterType::RESET_COMPLETE;
  TitleIconCallback = [this](int index) { return FilterInfo->CreateSecondIconAt(index); };
}

void FilterViewController::OnSelectReset() {
  // Before the base method, which tells the caller and redraws.
  FilterInfo->Reset();
  SelectMenuViewController::OnSelectReset();
}

// `startState_` is read from FilterInfoList, so the class must declare it after that member.
// IsUpdatedState compares with it later.
MultiFilterViewController::MultiFilterViewController(DisplayObjectContainer& container,
                                                     std::shared_ptr<IFilterInfoList> groups)
    : SelectMenuViewController(container, "絞込み", groups->GetFirstInfoList()),
      FilterInfoList(std::move(groups)),
      startState_(FilterInfoList->GetCheckedIndexList()) {
  FooterType = SelectMenuFooterType::RESET_COMPLETE;
}

SelectMenuCell::Icons MultiFilterViewController::CreateIconsAt(int index) const {
  const IFilterInfo& group = *FilterInfoList->GetFilterInfoAtIndex(index);
  return {group.CreateTitleIcon(), group.CreateCheckedIcons(), group.RightIconMaxRows()};
}

// The icons are made just to be counted, and destroyed again at once. Null ones count too, as they
// do in SelectMenuCell::Show, so that row and cell get the same height.
float MultiFilterViewController::GetCellHeight(int index) const {
  const IFilterInfo& group = *FilterInfoList->GetFilterInfoAtIndex(index);
  const std::vector<MenuIcon> icons = group.CreateCheckedIcons();
  for (const MenuIcon& icon : icons)
    if (auto* view = dynamic_cast<IDestroyable*>(icon.get())) view->Destroy();
  return SelectMenuCell::GetHeight(static_cast<int>(icons.size()), group.RightIconMaxRows());
}

void MultiFilterViewController::OnSelectMenuCell(int index) {
  const auto& group = FilterInfoList->GetFilterInfoAtIndex(index);
  View().visible = false;
  // A group with groups below it opens another menu of this class, to any depth; one without opens
  // its values.
  if (auto children = group->ChildFilterInfoList()) {
    secondLevel_ = std::make_shared<MultiFilterViewController>(Container(), std::move(children));
  } else {
    secondLevel_ = std::make_shared<FilterViewController>(Container(), *Title, group);
  }
  // This level holds the artwork. The flag also keeps a nested MultiFilterViewController from
  // unloading the filter icons in its Destroy.
  secondLevel_->CanSkipLoadAssets = true;
  // Needs no CloseCallback beside it: both kinds of nested menu have a footer without a close
  // button, and Dismiss prefers this callback. The reload fetches the icons of the new choice.
  secondLevel_->CompleteCallback = [this] {
    CloseSecondLevel();
    View().visible = true;
    ReloadVisibleCells();
  };
  Present(secondLevel_);
  // Last, because it ends in the caller's callback.
  SelectMenuViewController::OnSelectMenuCell(index);
}

void MultiFilterViewController::OnSelectReset() {
  FilterInfoList->ResetAll();
  SelectMenuViewController::OnSelectReset();
}

void MultiFilterViewController::CloseSecondLevel() {
  if (const auto menu = std::exchange(secondLevel_, nullptr)) menu->Destroy();
}

void MultiFilterViewController::Destroy() {
  // The nested menu calls back into this one, so it goes first.
  CloseSecondLevel();
  SelectMenuViewController::Destroy();
  if (!CanSkipLoadAssets) AssetBundleUtils::UnloadSkillFilterIconMaterial();  // a nested level leaves them to the first
}

}  // namespace game
