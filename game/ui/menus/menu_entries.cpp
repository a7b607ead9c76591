/*
 * Keeps the check marks behind the menus and turns them into index lists and back. The marks live
 * only in the entries, and each query reads them afresh, so a change that a menu makes in place
 * counts at once. A saved index is a position, so it fits only while groups and entries keep their
 * order.
 */
#include "game/ui/menus/menu_entries.h"

#include "game/services/assets/linkage_swf.h"

namespace game {

std::shared_ptr<SelectMenuInfo> RadioButtonInfo(std::string title, bool isChecked) {
  return std::make_shared<SelectMenuInfo>(SelectMenuInfo{std::move(title), CheckableType::RADIO, isChecked});
}

std::shared_ptr<SelectMenuInfo> CheckBoxInfo(std::string title, bool isChecked) {
  return std::make_shared<SelectMenuInfo>(SelectMenuInfo{std::move(title), CheckableType::CHECKBOX, isChecked});
}

std::vector<int> CheckedIndexes(const MenuEntries& entries) {
  std::vector<int> indexes;
  for (std::size_t i = 0; i < entries.size(); ++i)
    if (entries[i]->Checked) indexes.push_back(static_cast<int>(i));
  return indexes;
}

// --- A group

IFilterInfo::IFilterInfo(std::string title)
    : First(std::make_shared<SelectMenuInfo>(SelectMenuInfo{std::move(title)})) {}

void IFilterInfo::RestoreByCheckedList(const std::vector<int>& checkedIndexList) {
  int index = 0;
  // Replaces all marks instead of adding to them. The count stands left of && so that the index
  // advances past disabled entries too: {0, 2} with row 2 disabled checks row 0 alone.
  for (const auto& entry : Seconds)
    entry->Checked = std::ranges::count(checkedIndexList, index++) > 0 && entry->ButtonEnabled;
}

void IFilterInfo::Reset() {
  if (const auto children = ChildFilterInfoList()) children->ResetAll();
  First->Checked = false;
  for (const auto& entry : Seconds) entry->Checked = false;
}

void IFilterInfo::CheckAll() {
  for (const auto& entry : Seconds) entry->Checked = true;
}

bool IFilterInfo::IsExistCheckedFilter() const {
  const auto children = ChildFilterInfoList();
  // Where a child list exists, it alone decides, and checks in Seconds do not count.
  return children ? children->IsExistCheckedFilter() : GetCheckedCount() > 0;
}

std::vector<MenuIcon> IFilterInfo::CreateCheckedIcons() const {
  std::vector<MenuIcon> icons;
  for (const int index : CheckedIndexes(Seconds)) {
    // With a maximum of three and five checked, the fourth pass swaps the third icon for the
    // overflow mark, leaving two icons and the mark. Exactly three checked show all three.
    if (!icons.empty() && icons.size() >= CheckedIconDisplayMaxCount()) {
      icons.back() = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_SELECT_MENU, "Icon_Overflow");
      break;
    }
    icons.push_back(CreateSecondIconAt(index));
  }
  return icons;
}

// Appends, so a second call would double the rows. GetSecondTitle is pure virtual here, so the
// constructor of this base cannot do this itself.
void IFilterInfo::SetSeconds(int total) {
  for (int i = 0; i < total; ++i) Seconds.push_back(CreateCheckBox(i, true));
}

std::shared_ptr<SelectMenuInfo> IFilterInfo::CreateCheckBox(int index, bool buttonEnabled) const {
  auto entry = CheckBoxInfo(GetSecondTitle(index), false);
  entry->ButtonEnabled = buttonEnabled;
  return entry;
}

// --- A list of groups

void IFilterInfoList::Add(std::shared_ptr<IFilterInfo> group) {
  // Compares pointers: two groups with equal titles are still two.
  if (std::ranges::find(groups_, group) == groups_.end()) groups_.push_back(std::move(group));
}

IFilterInfoList::State IFilterInfoList::GetCheckedIndexList() const {
  State state;
  for (const auto& group : groups_) state.push_back(group->GetCheckedIndexList());
  return state;
}

void IFilterInfoList::RestoreByCheckedList(const State& state) {
  // A mismatch leaves the present marks as they are, since the lists are matched to groups by
  // position alone.
  if (state.size() != groups_.size()) return;
  for (std::size_t i = 0; i < state.size(); ++i) groups_[i]->RestoreByCheckedList(state[i]);
}

bool IFilterInfoList::IsExistCheckedFilter() const {
  return std::ranges::any_of(groups_, &IFilterInfo::IsExistCheckedFilter);
}

void IFilterInfoList::ResetAll() {
  for (const auto& group : groups_) group->Reset();
}

MenuEntries IFilterInfoList::GetFirstInfoList() const {
  MenuEntries entries;
  for (const auto& group : groups_) entries.push_back(group->First);
  return entries;
}

}  // namespace game
