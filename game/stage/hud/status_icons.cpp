/*
 * Keeps the row of status icons with two stores: statusIcons_ maps a skill's uqid to the icon it
 * shows on, and pool_ holds hidden icons for reuse. AddIcon enters a skill when its routine runs,
 * sharing an icon already on the row where the icon ids match; RemoveIcon takes the entry out and
 * gives the icon back once its count is down to zero. The steps that show and hide icons come
 * later than this bookkeeping, so they ask IsInUse before touching one. HS_D and HS_N icons pass
 * from skill to skill instead, and leave through Clear.
 */
#include "game/stage/hud/status_icons.h"

#include <algorithm>
#include <set>

#include "game/battle/skills/skill.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/status_presentation.h"
#include "game/ui/widgets/canvas/template_parts.h"

namespace game {
namespace {

constexpr int ICON_TEMPLATE = 0;
constexpr int POOL_INITIAL_COUNT = 10;
// The wait in RemoveIcon between hiding an icon and returning it to the pool.
constexpr float FADE_TIME = 1;

bool IsOfHoroscope(std::string_view iconId) {
  return iconId == "HS_D" || iconId == "HS_N";
}

}  // namespace

void SkillStatusIconListView::SetReference() {
  Slot(ICON_TEMPLATE).SetActive(false);
  std::vector<SkillStatusIconView*> ahead;
  // All are taken before the first goes back. Take reuses a returned icon, so returning at once
  // would leave one clone in the pool instead of ten.
  for (int i = 0; i < POOL_INITIAL_COUNT; ++i) ahead.push_back(&Take());
  for (SkillStatusIconView* icon : ahead) Return(*icon);
}

// The free ones wait inactive in the row, where they take no room.
SkillStatusIconView& SkillStatusIconListView::Take() {
  if (pool_.empty()) pool_.emplace_back(&Slot(ICON_TEMPLATE).Clone(&Object()).GetOrAddComponent<SkillStatusIconView>());
  SkillStatusIconView& icon = *pool_.back();
  pool_.pop_back();
  // A reused icon may still carry the count and the prevent mark of its last skill, so both are
  // reset before it is seen.
  icon.ResetAmount();
  icon.SetPrevent(false);
  icon.Object().SetSiblingIndex(static_cast<int>(Object().Children().size()));
  // Being active also marks the icon as lent, which Return relies on.
  icon.Object().SetActive(true);
  return icon;
}

// An inactive icon is already back in the pool and is passed over; a second entry would let Take
// lend one icon twice.
void SkillStatusIconListView::Return(SkillStatusIconView& icon) {
  if (!icon.Object().ActiveSelf()) return;
  icon.Object().SetActive(false);
  pool_.emplace_back(&icon);
}

SkillStatusIconView* SkillStatusIconListView::IconOf(std::string_view skillUqId) const {
  const auto found = statusIcons_.find(skillUqId);
  return found == statusIcons_.end() ? nullptr : found->second.Icon.Get();
}

SkillStatusIconView* SkillStatusIconListView::IconWith(std::string_view iconId) const {
  for (const auto& [uqId, entry] : statusIcons_)
    if (entry.IconId == iconId) return entry.Icon.Get();
  return nullptr;
}

bool SkillStatusIconListView::IsAdded(const Skill& skill) const {
  return HasIcon(StatusIconPresentation::GetUqId(skill));
}

// Counts distinct icon ids, not skills: entries with the ids A, A and B give 2.
int SkillStatusIconListView::GetIconCount() const {
  std::set<std::string_view> ids;
  for (const auto& [uqId, entry] : statusIcons_) ids.insert(entry.IconId);
  return static_cast<int>(ids.size());
}

std::vector<std::string> SkillStatusIconListView::UqIds() const {
  std::vector<std::string> uqIds;
  for (const auto& [uqId, entry] : statusIcons_) uqIds.push_back(uqId);
  return uqIds;
}

Vector3 SkillStatusIconListView::GetIconPosition(std::string_view skillUqId) const {
  const SkillStatusIconView* icon = IconOf(skillUqId);
  if (!icon) return {};
  // Corners 0 and 2 lie diagonally opposite, so their mean is the middle: (0, 0) and (4, 2) give
  // (2, 1).
  const auto corners = RectOf(icon->Object()).WorldCorners();
  return (corners[0] + corners[2]) / 2;
}

// Gives the icon if it is a new one, which has still to appear.
SkillStatusIconView* SkillStatusIconListView::Enter(const ISkillDef& skillDef, const std::string& skillUqId) {
  const std::string iconId = SkillPresentation::GetSkillStatusIconId(skillDef, skillUqId);
  const bool isHoroscope = skillDef.Type == SkillType::HOROSCOPE;
  // A skill entered twice keeps its one entry and the count does not rise, so a single RemoveIcon
  // is enough. A horoscope's icon id may have changed since, so its picture is renewed.
  if (SkillStatusIconView* known = IconOf(skillUqId)) {
    if (isHoroscope) known->SetIcon(statusIcons_[skillUqId].IconId = iconId);
    return nullptr;
  }
  if (isHoroscope) {  // a side has one sky: its new leader takes the icon over
    const auto former =
        std::ranges::find_if(statusIcons_, [](const auto& entry) { return IsOfHoroscope(entry.second.IconId); });
    if (former != statusIcons_.end()) {
      // Copied before the erase, which destroys the entry that former points to. The icon's count
      // stays as it is, since one skill replaces another.
      const StatusIconBudle icon{iconId, former->second.Icon};
      statusIcons_.erase(former);
      statusIcons_[skillUqId] = icon;
      icon.Icon->SetIcon(iconId);
      return nullptr;
    }
  }
  // Here the amount rises with the new uqid, and RemoveIcon lowers it by one for each uqid that
  // goes.
  if (SkillStatusIconView* shared = IconWith(iconId)) {
    shared->SetAmount(shared->Amount() + 1);
    statusIcons_[skillUqId] = {iconId, shared};
    return nullptr;
  }
  SkillStatusIconView& icon = Take();
  // Take puts an icon at the end; a horoscope goes to the front instead, before the layout places
  // the row.
  if (isHoroscope) icon.Object().SetSiblingIndex(0);
  statusIcons_[skillUqId] = {iconId, &icon};
  icon.SetIcon(iconId);
  Object().GetOrAddComponent<KWHorizontalLayout>().Layout();
  return &icon;
}

// Enter runs when the routine starts, not when AddIcon is called, so it sees the skills entered by
// earlier steps. A null from it means that nothing new has to appear; otherwise the icon is shown
// after the delay, if a skill still uses it.
Routine2Ptr SkillStatusIconListView::AddIcon(SkillDefPtr skillDef, std::string skillUqId, bool withoutFlash,
                                             float delay) {
  return Lazy([=, this] {
    SkillStatusIconView* icon = Enter(*skillDef, skillUqId);
    return Routine2::Then(delay, Func([this, icon, withoutFlash] {
                            if (icon && IsInUse(*icon)) withoutFlash ? icon->Show() : icon->ShowFlash();
                          }));
  });
}

bool SkillStatusIconListView::IsInUse(const SkillStatusIconView& icon) const {
  return std::ranges::any_of(statusIcons_, [&](const auto& entry) { return entry.second.Icon.Get() == &icon; });
}

// The entry and the count change during the call itself; the routine given back hides and pools
// the icon. From an amount of 2 the first removal leaves 1 and the icon stays, the second leaves 0
// and it goes.
Routine2Ptr SkillStatusIconListView::RemoveIcon(std::string_view skillUqId) {
  const auto found = statusIcons_.find(skillUqId);
  if (found == statusIcons_.end() || IsOfHoroscope(found->second.IconId)) return Routine2::Empty();
  SkillStatusIconView& icon = *found->second.Icon;
  statusIcons_.erase(found);
  icon.SetAmount(icon.Amount() - 1);
  if (icon.Amount() > 0) return Routine2::Empty();
  // The row may be cleared, and the icon lent again, before each step comes.
  return Routine2::Serial(Func([this, &icon] {
                            if (icon.Object().ActiveSelf() && !IsInUse(icon)) icon.Hide();
                          }),
                          Routine2::Then(FADE_TIME, Func([this, &icon] {
                                           // After a Clear the icon may be in the pool already,
                                           // which Return notices, or lent again, which IsInUse
                                           // notices. In both cases it must not enter the pool
                                           // now.
                                           if (!IsInUse(icon)) Return(icon);
                                           Object().GetOrAddComponent<KWHorizontalLayout>().LayoutAnimated();
                                         })));
}

Routine2Ptr SkillStatusIconListView::FlashIcon(std::string skillUqId) {
  return Func([this, skillUqId] {
    if (SkillStatusIconView* icon = IconOf(skillUqId)) icon->ShowFlash();
  });
}

Routine2Ptr SkillStatusIconListView::SetPrevent(bool isPrevent, std::string_view skillUqId) {
  SkillStatusIconView* icon = IconOf(skillUqId);
  return icon ? Func([icon, isPrevent] { icon->SetPrevent(isPrevent); }) : Routine2::Empty();
}

Routine2Ptr SkillStatusIconListView::UpdateAnchor(bool isPlayer) {
  return Func([this, isPlayer] {
    // IsEmpty is read when the step runs, so icons added by earlier steps count.
    StartStageRoutine(SideCounters::UpdateAnchor(TokenLocation::STATUSICON, isPlayer, !IsEmpty()));
  });
}

// With the map empty, steps still pending find their icons unused. The search includes inactive
// icons, which Return skips.
void SkillStatusIconListView::Clear() {
  statusIcons_.clear();
  for (SkillStatusIconView* icon : Object().GetComponentsInChildren<SkillStatusIconView>(true)) Return(*icon);
}

}  // namespace game
