/*
 * Composes skill icons, level numbers and rendered skill names into display objects, and runs the
 * icons that float over scene objects. The factory functions build on each other: the plain
 * variants call a Base variant that returns the parts, then shift those parts a little. A rendered
 * name arrives later through a callback and fills a display that was handed out empty. Floating
 * icons are listed in the loop state by weak pointer, start hidden and inactive, and are reached
 * by ShowAll and HideAll only once they are active.
 */
#include "game/ui/widgets/icons/skill_displays.h"

#include <algorithm>
#include <vector>

#include "engine/run/loop_state.h"
#include "game/base/view/camera_points.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/base/waiting/tween.h"
#include "game/definitions/skills/skill_def.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/ui/widgets/icons/skill_style.h"

namespace game {
namespace {

constexpr std::string_view NULL_SKILL = "NullSkillDef";

// An adjusted skill is grey whatever its colour; otherwise the bold form of the skill's own colour
// is used.
NumberStyle StyleOf(std::string_view skillId, SkillAdjustType adjustType) {
  if (adjustType != SkillAdjustType::NONE) return NumberStyle::SKILL_BADGE_GRAY_84B;
  return SkillStyle::SkillIdToStyle(skillId, SkillStyle::NumberFontStyle::BOLD);
}

std::shared_ptr<BitmapFontDisplay> CreateNumber(NumberStyle style, int size, const std::string& text,
                                                BitmapFontDisplay::Align align = BitmapFontDisplay::Align::LEFT) {
  auto number = BitmapFontDisplay::Create(LinkageSWF::COMMON_SKILL_ICON, style, align, 1);
  number->SetSize(static_cast<float>(size));
  number->SetString(text);
  return number;
}

// Weak pointers, so that being listed does not keep an icon alive.
struct FloatingIcons {
  std::vector<std::weak_ptr<SkillIconLv>> all;  // in the order of their creation
};

// Drops dead entries, then returns owning pointers in a list of its own. Callers can walk that
// list even if an icon is destroyed and leaves the shared one meanwhile.
std::vector<std::shared_ptr<SkillIconLv>> ActiveIcons() {
  auto& all = LoopState<FloatingIcons>().all;
  std::erase_if(all, [](const auto& icon) { return icon.expired(); });
  std::vector<std::shared_ptr<SkillIconLv>> active;
  for (const auto& weak : all) {
    // Expired entries were erased just above, so lock yields an icon that can be asked for
    // IsActive.
    if (auto icon = weak.lock(); icon->IsActive) active.push_back(std::move(icon));
  }
  return active;
}

}  // namespace

namespace SkillDisplayFactory {

Container CreateSkillIcon(const SkillIconAssetData& data, int iconSize) {
  auto container = std::make_shared<DisplayObjectContainer>();
  if (data.SkillId == NULL_SKILL) return container;
  auto icon = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_SKILL_ICON, "icon_skill");
  if (!icon) return container;
  icon->name = "skillIcon";
  // Frame 1 marks a missing icon: the clip is put there first, and if AssetId leads to no other
  // frame the test below still finds it there. An icon drawn on frame 1 itself would count as
  // missing too.
  icon->gotoAndStop(1);
  icon->gotoAndStop(data.AssetId);
  if (icon->currentFrame() == 1) return container;  // the artwork has no such icon
  icon->SetWidth(static_cast<float>(iconSize));
  icon->SetHeight(static_cast<float>(iconSize));
  // Integer division: a size of 49 moves the clip down by 24, not 24.5.
  icon->y = static_cast<float>(iconSize / 2);
  // Named only once the icon is found, so the empty containers returned earlier lack this name.
  container->name = "icon_container";
  container->AddChild(std::move(icon));
  return container;
}

Container CreateSkillIcon(std::string_view skillId, int iconSize) {
  return CreateSkillIcon(SkillIconAssetData(skillId), iconSize);
}

Container CreateSkillIcon(const ISkillDef& skill, int iconSize) {
  return CreateSkillIcon(SkillPresentation::ToSkillIconAssetData(skill), iconSize);
}

Container CreateSkillIconAndLv(std::string_view skillId, int iconSize, const LevelLook& look) {
  const Parts parts = CreateSkillIconAndLvBase(CreateSkillIcon(skillId, iconSize), skillId, look);
  if (parts.number) parts.number->y = -2;
  return parts.container;
}

Parts CreateSkillIconAndLvBase(Container icon, std::string_view skillId, const LevelLook& look) {
  Parts parts{.skillIcon = std::move(icon)};
  parts.container->AddChild(parts.skillIcon);
  if (look.level == 0) return parts;
  LevelLook plain = look;
  // Beside an icon the number never turns grey for an adjusted skill. The red for the highest
  // level still applies, since the rest of the look is copied.
  plain.adjustType = SkillAdjustType::NONE;
  parts.number = CreateSkillLv_Internal(skillId, plain);
  parts.number->name = "lv";
  // Measured after the icon is built: an icon 38 wide puts the number at 43, and an empty
  // container of no width puts it at 5.
  parts.number->x = parts.skillIcon->width() + 5;
  parts.container->AddChild(parts.number);
  return parts;
}

Container CreateSkillLv(std::string_view skillId, const LevelLook& look) {
  const Parts parts = CreateSkillLvBase(skillId, look);
  // Both parts are made together or not at all, so testing the number also covers the "lv".
  if (parts.number) parts.number->y = parts.lvString->y = -3;
  return parts.container;
}

Parts CreateSkillLvBase(std::string_view skillId, const LevelLook& look) {
  Parts parts;
  if (look.level == 0) return parts;
  parts.number = CreateSkillLv_Internal(skillId, look);
  // Styled without regard to the highest level, so at "max" the number can be red while "lv" keeps
  // the colour of the skill or the grey.
  parts.lvString = CreateNumber(StyleOf(skillId, look.adjustType), look.size, "lv");
  parts.container->AddChild(parts.lvString);
  parts.number->x += parts.lvString->width() + 5;
  parts.container->AddChild(parts.number);
  return parts;
}

std::shared_ptr<BitmapFontDisplay> CreateSkillLv_Internal(std::string_view skillId, const LevelLook& look) {
  // With maxLevel 10, level 9 gives "9" and level 10 or 11 gives "max". A look whose maxLevel was
  // left at 0 shows "max" for any positive level, so callers must fill it in.
  const bool isMax = look.level >= look.maxLevel;
  const NumberStyle style =
      isMax && look.useMaxLevelColor ? NumberStyle::RED84B_FOR_MAX : StyleOf(skillId, look.adjustType);
  return CreateNumber(style, look.size, isMax ? "max" : std::to_string(look.level));
}

Container CreateSkillLvDenominator(std::string_view skillId, int maxLevel, int size, SkillAdjustType adjustType) {
  auto container = std::make_shared<DisplayObjectContainer>();
  if (skillId == NULL_SKILL) return container;
  auto number =
      CreateNumber(StyleOf(skillId, adjustType), size, "/" + std::to_string(maxLevel), BitmapFontDisplay::Align::RIGHT);
  number->y = 5;
  container->AddChild(std::move(number));
  return container;
}

// Returns at once with a display that may still be empty. When the material arrives, the name is
// drawn into a canvas and the icon is set to its left. A null pointer is treated like the null
// skill.
std::shared_ptr<SkillNameDisplay> CreateSkillNameAndIcon(std::shared_ptr<const ISkillDef> skill, int fontSize,
                                                         int iconSize, int margin,
                                                         std::function<void(SkillNameDisplay&)> callback) {
  auto display = std::make_shared<SkillNameDisplay>();
  if (!skill || skill->Id == NULL_SKILL) return display;
  display->SkillId = skill->Id;
  // Holds the display weakly, so a pending request does not keep it alive. If it is gone by then,
  // nothing is drawn and the callback is not called.
  auto show = [=, shown = std::weak_ptr(display)](const std::shared_ptr<Material>& material) {
    const auto target = shown.lock();
    if (!target) return;
    const auto& picture = material->MainTexture();
    // Falls back to 64 without a usable texture, as the height is a divisor below.
    const float height = picture && picture->Height() >= 1 ? static_cast<float>(picture->Height()) : 64;
    auto canvas = std::make_shared<Sprite>();
    canvas->name = "skillname_asset";
    SwfUtils::DrawMaterial(material, canvas.get());
    target->Initialize(canvas);
    // The display's scale is put aside while the children are laid out at scale 1, and is set
    // again afterwards.
    const float scale = target->scaleX;
    target->scaleX = target->scaleY = 1;
    const auto size = static_cast<float>(iconSize);
    auto icon = CreateSkillIcon(*skill, iconSize);
    icon->y = -size * 0.5f + 1;
    target->AddChild(std::move(icon));
    // With fontSize 32 and a picture 64 high the scale is 0.65, so the name is 41.6 high and y
    // becomes -20.8, which centres it on the line.
    canvas->scaleX = canvas->scaleY = static_cast<float>(fontSize) / height * 1.3f;
    canvas->x = static_cast<float>(margin) + size;
    canvas->y = -canvas->scaleY * height * 0.5f;
    target->scaleX = target->scaleY = scale;
    if (callback) callback(*target);
  };
  // The lambda already has its own copy of the skill, so moving the pointer away here does no harm
  // to it.
  EngineUtils::StartAsyncRoutine(RenderSkillNameManager::GetMaterial(std::move(skill), std::move(show)));
  return display;
}

}  // namespace SkillDisplayFactory

// The result is hidden, inactive and listed only weakly, so the caller must hold it. Activate
// gives it its first position.
std::shared_ptr<SkillIconLv> SkillIconLv::Create(SceneObject& guide, std::string_view skillId, int level) {
  auto icon = std::make_shared<SkillIconLv>();
  icon->guide_ = &guide;
  std::shared_ptr<DisplayObjectContainer> content;
  if (skillId == "AVOID") {
    content = SkillDisplayFactory::CreateSkillIcon(skillId, 49);
    content->name = "icon_AVOID";
  } else {
    // The high maxLevel keeps ordinary levels as numbers: level 10 reads "10", not "max".
    content = SkillDisplayFactory::CreateSkillIconAndLv(skillId, 38, {.level = level, .maxLevel = 9999, .size = 45});
    content->name = "icon_" + std::string(skillId) + "_" + std::to_string(level);
  }
  // Centres the content on the icon's origin, the point that AdjustPosition lays over the guide.
  content->x = -content->width() / 2;
  content->y = -content->height() / 2;
  icon->AddChild(std::move(content));
  icon->PlaceOnScreen();
  icon->Initialize();
  LoopState<FloatingIcons>().all.push_back(icon);
  return icon;
}

// Takes them off at once, without a fade. They stay active, so ShowAll can bring them back.
Steps SkillIconLv::HideAll() {
  for (const auto& icon : ActiveIcons()) icon->Hide();
  co_return;
}

Routine2Ptr SkillIconLv::ShowAll() {
  return Routine2::Lazy([]() -> Steps {
    const auto icons = ActiveIcons();
    // Also true when no icon is active, so an empty list ends here and never reaches Parallel.
    if (std::all_of(icons.begin(), icons.end(), [](const auto& icon) { return icon->alpha == 1; })) {
      return Routine2::Empty();
    }
    std::vector<Steps> fades;
    for (const auto& icon : icons) fades.push_back(icon->Show());
    return Routine2::Parallel(std::move(fades));
  });
}

void SkillIconLv::PlaceOnScreen() {
  // Already on a stage: adding it again is skipped, so the callers need not check.
  if (stage()) return;
  SwfUtils::AddToDisplayList(std::static_pointer_cast<SkillIconLv>(shared_from_this()), true, Layer::BACKGROUND);
}

void SkillIconLv::Initialize() {
  // Must come before Reset, which writes InitialScale back into the scale and would otherwise lose
  // the size set so far.
  InitialScale = scaleX;
  Reset();
}

void SkillIconLv::Activate() {
  IsActive = true;
  AdjustPosition();
}

// Fades in only from the state that Hide leaves, alpha 0 and not visible. Otherwise the routine is
// empty, which lets ShowAll call this on icons already shown.
Routine2Ptr SkillIconLv::Show() {
  if (visible || alpha != 0) return Routine2::Empty();
  // A fade that was made but has not started leaves the icon hidden and gets past the test above,
  // so it is stopped before a new one replaces it.
  if (fade_) fade_->Stop();
  // The icon owns the fade, so the callbacks hold only a handle and check it: the icon may die
  // first.
  const Handle<SkillIconLv> self = this;
  fade_ = Tween::Create(0, 1, 0.4f, 0, Easing::easeInOutExpo)
              ->OnStart([self] {
                if (!self) return;
                self->PlaceOnScreen();
                self->visible = true;
              })
              ->OnUpdate([self](float value) {
                if (!self) return;
                if (self->IsActive || self->visible) {
                  self->alpha = value;
                } else {
                  self->Hide();
                }
              })
              ->ToRoutine();
  return fade_;
}

void SkillIconLv::Hide() {
  // fade_ is emptied before Stop runs, so a nested call of Hide finds nothing left to stop.
  if (fade_) std::exchange(fade_, nullptr)->Stop();
  SwfUtils::RemoveFromDisplayList(shared_from_this());
  alpha = 0;
  visible = false;
}

// Shows the icon at once, without the fade, and makes it active at the guide's present place.
void SkillIconLv::Recovery() {
  alpha = 1;
  PlaceOnScreen();
  visible = true;
  Activate();
}

void SkillIconLv::Reset() {
  Hide();
  ResetScale();
  IsActive = false;
}

// Reads the guide's place once per call; an icon over a moving guide needs further calls. Without
// a guide the last position stays.
void SkillIconLv::AdjustPosition() {
  if (!guide_) return;
  const Vector2 place = EngineUtils::WorldToScreen(guide_->transform.Position());
  x = place.x, y = place.y;
}

void SkillIconLv::Destroy() {
  IsActive = false;
  Hide();
  // Compares addresses, so only this icon leaves the list. Expired entries wait for the next
  // ActiveIcons.
  std::erase_if(LoopState<FloatingIcons>().all, [&](const auto& icon) { return icon.lock().get() == this; });
}

}  // namespace game
