/*
 * Puts values from elsewhere onto the components' own objects: an animator's alpha, a limit on
 * width, a sprite, a camera's place. AxisAnimation stores alpha when OnAnimatorValue brings it and
 * applies it in OnLateUpdate, where the virtual Show turns it into a rotation or an anchored
 * position. The others read their source afresh with each update or draw, apart from
 * SkillIconCreator, which works when called, and AnimationCurves, which is a list to search.
 */
#include "game/ui/widgets/canvas/driven_parts.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/layout.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/icons/skill_icon_view.h"

namespace game {

void AxisAnimation::Reflesh() {
  Show(axis * fromVal);
  // An alpha from 0 to 1 never equals -1, so the next OnLateUpdate applies Current() even if alpha
  // has not moved.
  prevAlpha_ = -1;
}

void AxisAnimation::OnAnimatorValue(std::string_view name, float value) {
  if (name == "alpha") alpha = value;
}

void AxisAnimation::OnLateUpdate() {
  if (std::exchange(prevAlpha_, alpha) != alpha) Show(axis * Current());
}

void AxisAnimation::CopyFrom(const AxisAnimation& original, const Copies&) {
  fromVal = original.fromVal, toVal = original.toVal;
  axis = original.axis;
}

void TranslateAnimation::Show(const Vector3& position) {
  RectOf(Object()).SetAnchoredPosition(position);
}

const AnimationCurves::CurveAndDuration* AnimationCurves::GetCurve(std::string_view name) const {
  const auto found = std::ranges::find(Curves, name, &CurveAndDuration::name);
  return found == Curves.end() ? nullptr : &*found;
}

void UIContentMaxSize::OnUpdate() {
  auto& fitter = Object().GetOrAddComponent<ContentSizeFitter>();
  fitter.fitsWidth = true;
  fitter.mostWidth = MaxWidth;
}

void QuadMeshSprite::Draw(const View& view) {
  if (!sprite) return;
  if (!SharedMesh()) SetSharedMesh(Mesh::Quad());
  Mesh& quad = OwnMesh();
  quad.uvs.clear();
  quad.colors.clear();
  for (const Vector3& corner : quad.vertices) {
    // The top edge has down 0. The colour weight is thus 0 at the top left, 1 at the bottom right
    // and 0.5 at the other two corners.
    const float right = corner.x > 0 ? 1 : 0, down = corner.y > 0 ? 0 : 1;
    quad.uvs.push_back({sprite->uv.x + right * sprite->uv.width, 1 - sprite->uv.y - down * sprite->uv.height});
    quad.colors.push_back(Lerp(TopLeftColor, BottomRightColor, (right + down) / 2));
  }
  OwnMaterial().SetMainTexture(sprite->texture);
  MeshRenderer::Draw(view);
  if (glow <= 0) return;

  // The second pass adds light in proportion to glow, up to one full share. The dimming does not
  // pile up, since the next Draw refills the colours before it uses them.
  for (Color& color : quad.colors) color.a *= std::min(glow, 1.0f);
  const bool wasAdditive = std::exchange(OwnMaterial().isAdditive, true);
  MeshRenderer::Draw(view);
  OwnMaterial().isAdditive = wasAdditive;
}

void QuadMeshSprite::CopyFrom(const QuadMeshSprite& original, const Copies& copies) {
  MeshRenderer::CopyFrom(original, copies);
  sprite = original.sprite;
  glow = original.glow;
  TopLeftColor = original.TopLeftColor, BottomRightColor = original.BottomRightColor;
}

void SkillIconCreator::UpdateSkillIcon(const SkillIconInfo& info) {
  std::size_t index = 0;
  for (const ObjectRef& layer : Object().GetOrAddComponent<UIContainer>().objects) {
    const bool isUsed = index < info.spriteInfos.size();
    // With two sprites and three layers, the third layer is emptied and hidden; sprites beyond the
    // last layer are left out.
    layer->GetOrAddComponent<SpriteRenderer>().sprite = isUsed ? info.spriteInfos[index++].sprite : nullptr;
    layer->SetActive(isUsed);
  }
}

void Billboard::OnUpdate() {
  if (const Camera* camera = Camera::Main()) GetTransform().LookAt(camera->GetTransform().Position() + Offset);
}

void DuplicateCamera::OnLateUpdate() {
  if (!Target) return;
  GetTransform().SetPosition(Target->GetTransform().Position());
  GetTransform().SetRotation(Target->GetTransform().Rotation());
  Object().GetOrAddComponent<Camera>().fieldOfView = Target->fieldOfView;
}

}  // namespace game
