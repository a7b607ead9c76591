/*
 * Puts a player's name behind a row of title marks, once with display objects and once with canvas
 * nodes. UsernameStatusViewSwf builds its marks anew at each Update and lays them out from left to
 * right, while UsernameStatusView switches the nodes of a template and copies an icon into a node
 * when it is first shown. Both ask the same Visible functions about the chosen titles, and in both
 * an event title that has a picture takes the place of the official and ambassador marks.
 */
#include "game/ui/chrome/user_name.h"

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/scene_template.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/canvas/canvas_view.h"

namespace game {

using namespace ChromeParts;
using namespace UserDisplayConverter;

UsernameStatusViewSwf::UsernameStatusViewSwf(Style style) : scale_(style == Style::CELL ? 0.88f : 1) {
  // The marks have a container of their own, so Update can remove them all and leave the name
  // alone.
  marks_ = AddChild(std::make_shared<DisplayObjectContainer>());
  name_ = Place(*this, AddDestroyableItem(std::make_shared<CellNameText>(LayoutUtils::STAGE_W, 38)), 0,
                style == Style::CELL ? 7 : 6);
  Scale(*name_, scale_);
}

void UsernameStatusViewSwf::Update(const UserStatusViewDTO& status) {
  marks_->RemoveAllChildren();
  float left = 0;
  const auto add = [&](const std::shared_ptr<DisplayObject>& mark, float gap, float top = 0) {
    // The mark's own scale is kept as a factor: one at 0.5 becomes 0.44 in a CELL. It is scaled
    // before width() is read; if that gives 40 and the gap is 5, the next mark starts 45 further
    // on.
    Scale(*Place(*marks_, mark, left, top), mark->scaleX * scale_);
    left += mark->width() + gap;
  };
  const auto updated = [](auto icon, auto... id) { return icon->UpdateIcon(id...), icon; };
  const ImmutableDisplayTitles& chosen = status.DisplayTitles;
  if (VisibleSkarvel(chosen, status.SkarvelTitleId))
    add(updated(std::make_shared<SkarvelTitleIconViewSwf>(), status.SkarvelTitleId), 0);
  if (VisibleRoyalBattle(chosen, status.RoyalBattleGradeId))
    add(updated(std::make_shared<RoyalBattleGradeIconViewSwf>(), status.RoyalBattleGradeId), -1, -4);
  if (VisibleCup(chosen, status.CupTitleId)) add(IconFactory::CupTitleId(status.CupTitleId), 3);
  if (VisibleClassMatch(chosen, status.ClassId))
    add(updated(std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::S), status.ClassId, status.ClassRankId),
        5);
  if (VisibleGloryMode(chosen, status.GloryModeRankId))
    add(updated(std::make_shared<GloryRankIconViewSwf>(GloryModeRankIconSize::S), status.GloryModeRankId), 5);
  // Its visibility after UpdateIcon decides about the next two marks, so it is made before them,
  // though added after them.
  const auto event = updated(std::make_shared<EventTitleIconViewSwf>(), status.EventTitleId);
  if (!event->visible && status.IsOfficial) add(IconFactory::Official(), 3, 2);
  if (!event->visible && status.IsAmbassador) add(IconFactory::Ambassador(), 3, 2);
  if (event->visible) add(event, 3);
  if (status.IsFriend) left += Place(*marks_, IconFactory::Frined(), left, 6)->width() + 3;
  name_->SetText(status.Username);
  name_->x = left;
}

// The template of the place's name, copied when it is first needed.
static SceneObject& TitleIconIn(SceneObject& place) {
  // A copied icon stays as the child of its place, so later updates neither copy it nor need the
  // bundle again.
  if (!place.Children().empty()) return *place.Children().front();
  const auto icons = AssetBundleManager::GetLoadFinishedAssetBundle("ui/icons");
  // The bundle is not loaded from here; it has to be loaded before the first title is shown.
  if (!icons) throw std::logic_error("A name with titles needs the bundle ui/icons.");
  return TemplateContainer::Instantiate(icons->LoadAsset<SceneTemplate>(place.name)->Object(), place, "");
}

void UsernameStatusView::UpdateStatus(const UserStatusViewDTO& status) {
  UIContainer& parts = *Object().GetComponent<UIContainer>();
  const auto title = [&parts](const char* name, bool isShown, auto... id) {
    SceneObject& place = *parts.GetObject(name);
    place.SetActive(isShown);
    if (!isShown) return false;
    // The types of the ids choose the component: the class match passes two ids and gets the view
    // made for that pair.
    TitleIconView<decltype(id)...>& icon = *TitleIconIn(place).GetComponent<TitleIconView<decltype(id)...>>();
    icon.UpdateIcon(id...);
    place.SetActive(icon.ActiveSelf());  // there may be no picture of it
    return icon.ActiveSelf();
  };
  const ImmutableDisplayTitles& chosen = status.DisplayTitles;
  title("SkarvelTitleIcon", VisibleSkarvel(chosen, status.SkarvelTitleId), status.SkarvelTitleId);
  title("RoyalBattleGradeIcon", VisibleRoyalBattle(chosen, status.RoyalBattleGradeId), status.RoyalBattleGradeId);
  title("CupTitleIcon", VisibleCup(chosen, status.CupTitleId), status.CupTitleId);
  title("SeasonMatchIcon", VisibleClassMatch(chosen, status.ClassId), status.ClassId, status.ClassRankId);
  // This is true only if the icon has a picture, so an event without one does not suppress the
  // official and ambassador marks below.
  const bool hasEvent = title("EventTitleIcon", status.EventTitleId != EventTitleId::UNKNOWN, status.EventTitleId);
  title("GloryRankIcon", VisibleGloryMode(chosen, status.GloryModeRankId), status.GloryModeRankId);
  parts.GetObject("OfficialIcon")->SetActive(!hasEvent && status.IsOfficial);
  parts.GetObject("AmbassadorIcon")->SetActive(!hasEvent && status.IsAmbassador);
  parts.GetObject("FriendIcon")->SetActive(status.IsFriend);
  CanvasText& name = *parts.GetObject<CanvasText>("NameText");
  name.isRich = false;
  name.text = status.Username;
}

void UsernameStatusView::SetNameColor(const Color& color) {
  Object().GetComponent<UIContainer>()->GetObject<CanvasText>("NameText")->color = color;
}

}  // namespace game
