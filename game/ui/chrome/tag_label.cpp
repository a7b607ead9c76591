/*
 * Fills the nodes of a tag's template with pictures, name and marks, and keeps a label invisible
 * until its pictures have settled. A TagCell passes the tag to its TagLabel, which passes it on to
 * a TagThumbnail, and both of these start loads in TagPicture components. Nothing calls back when
 * a load ends: TagPicture polls its operation in OnUpdate, and TagLabel polls IsSettled in its
 * own. TagCell::Initialize belongs before Display, as it sets up the button, badge, count and
 * level views.
 */
#include "game/ui/chrome/tag_label.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/view/text_utils.h"
#include "game/models/profile/player_tags.h"
#include "game/services/assets/material_manager.h"
#include "game/ui/thumbnails/thumbnail.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/count_labels.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

constexpr std::string_view TAG_CELL_SYNC_KEY = "TagCell";

void FitTagName(CanvasText& name, const std::string& text, float minFontSize, float maxFontSize) {
  name.isRich = false;
  TextUtils::SetTextWithAutoSize(name, text, {minFontSize, maxFontSize});
}

}  // namespace

void TagPicture::Load(const AssetName& name) {
  auto next =
      MaterialManager::LoadMaterialAsync(name.Bundle, name.Asset);  // first, so that the same picture stays loaded
  // Clear releases what load_ holds and resets isLoading_, so both are set after it; the other way
  // round it would release the new load.
  Clear();
  load_ = std::move(next);
  isLoading_ = true;
}

void TagPicture::Clear() {
  OnDestroy();
  Object().GetOrAddComponent<CanvasRawImage>().SetEnabled(false);
}

void TagPicture::OnUpdate() {
  // load_ may be null while isLoading_ is false, so the flag is tested first. It also lets the
  // texture be set once for each load.
  if (!isLoading_ || load_->keepWaiting()) return;
  isLoading_ = false;
  auto& image = Object().GetOrAddComponent<CanvasRawImage>();
  image.texture = load_->GetMaterial() ? load_->GetMaterial()->MainTexture() : nullptr;
  // A load that brings no material or texture still counts as settled, with the image left off, so
  // a label does not wait for it for ever.
  image.SetEnabled(image.texture != nullptr);
}

void TagPicture::OnDestroy() {
  isLoading_ = false;
  // The exchange empties load_, so that a Clear followed by destruction does not release one
  // operation twice. Until then load_ is kept, even after loading, because the image still draws
  // its texture.
  ReleaseMaterial(std::exchange(load_, nullptr));
}

void TagThumbnail::UpdateTag(const TagModel& tag, bool effectEnabled, bool baseEnabled) {
  if (SceneObject* effect = Object().Find("Effect"))
    effect->SetActive(effectEnabled && TagDisplayExtension::IconParticleEnabled(tag));
  auto& base = NodeAt<TagPicture>(Object(), "IconBase");
  // A base that is not wanted is cleared, which drops an earlier picture and counts as settled, so
  // IsSettled then depends on the icon alone.
  baseEnabled ? base.Load(AssetNameTable::TagBase(tag.IconBaseName())) : base.Clear();
  NodeAt<TagPicture>(Object(), "Icon").Load(AssetNameTable::TagIcon(tag.Icon));
}

bool TagThumbnail::IsSettled() const {
  return NodeAt<TagPicture>(Object(), "IconBase").IsSettled() && NodeAt<TagPicture>(Object(), "Icon").IsSettled();
}

void TagThumbnail::Cancel() {
  for (const char* picture : {"IconBase", "Icon"}) NodeAt<TagPicture>(Object(), picture).Clear();
}

void TagLabel::UpdateTag(const TagModel* tag, float minFontSize, float maxFontSize) {
  if (!tag) return Hide();
  Object().SetActive(true);
  Object().GetOrAddComponent<CanvasGroup>().alpha = 0;
  FitTagName(NodeAt<CanvasText>(Object(), "Name"), tag->Name, minFontSize, maxFontSize);
  Object().Find("Highlight")->SetActive(TagDisplayExtension::LabelHighilighted(*tag));
  for (const auto& part : Object().Children()) {
    // With BaseLevel 3 the child "Effect3" goes on and other children whose names begin with
    // "Effect" go off.
    if (part->name.starts_with("Effect")) part->SetActive(part->name == "Effect" + std::to_string(tag->BaseLevel));
  }
  NodeAt<TagThumbnail>(Object(), "Thumbnail").UpdateTag(*tag, false, false);
  NodeAt<TagPicture>(Object(), "Base").Load(AssetNameTable::TagBase(tag->LabelBaseName()));
}

void TagLabel::Hide() {
  NodeAt<TagThumbnail>(Object(), "Thumbnail").Cancel();
  NodeAt<TagPicture>(Object(), "Base").Clear();
  Object().SetActive(false);
}

void TagLabel::OnUpdate() {
  auto& group = Object().GetOrAddComponent<CanvasGroup>();
  // Alpha is set to 0 or 1 and nothing between, so the exact comparison holds.
  if (group.alpha == 1) return;
  if (NodeAt<TagPicture>(Object(), "Base").IsSettled() && NodeAt<TagThumbnail>(Object(), "Thumbnail").IsSettled())
    group.alpha = 1;
}

void TagCell::Initialize(game::UIButton::SelectedCallback selected, game::UIButton::StateCallback stateChanged) {
  // The button tints the images that it finds now.
  for (const char* picture : {"Button/Base/TagLabel/Base", "Button/Base/TagLabel/Thumbnail/Icon"})
    NodeAt<CanvasRawImage>(Object(), picture);
  UIButton().Initialize(std::move(selected), std::move(stateChanged));
  NodeAt<FadeBadge>(Object(), "NewBadge").DoFade(TAG_CELL_SYNC_KEY);
  NodeAt<CountLabel>(Object(), "CountLabel").Initialize(TAG_CELL_SYNC_KEY);
  NodeAt<LevelProgressView>(Object(), "LevelProgressView").Initialize(TAG_CELL_SYNC_KEY);
  SetProfileTagNumber(std::nullopt);
}

void TagCell::Display(const TagDetailModel* detail, bool isUp, bool isLevelUp, bool showCount) {
  NodeAt<TagLabel>(Object(), "Button/Base/TagLabel").UpdateTag(detail ? &detail->Tag : nullptr, 15, 38);
  if (!detail) return;
  auto& count = NodeAt<CountLabel>(Object(), "CountLabel");
  count.SetCount(detail->Count, isUp);
  // SetIsGet switches the same object, so whichever of the two is called last decides what
  // IsShowCount reads.
  count.Object().SetActive(showCount);
  NodeAt<LevelProgressView>(Object(), "LevelProgressView")
      .UpdateProgress(detail->Tag.Level, detail->Tag.MaxLevel, isLevelUp);
}

UIButton& TagCell::UIButton() const {
  return NodeAt<UIShiftDownButton>(Object(), "Button");
}

bool TagCell::IsNew() const {
  return NodeAt<FadeBadge>(Object(), "NewBadge").IsActive();
}

void TagCell::SetIsNew(bool isNew) {
  NodeAt<FadeBadge>(Object(), "NewBadge").SetIsActive(isNew);
}

bool TagCell::IsShowCount() const {
  return NodeAt<CountLabel>(Object(), "CountLabel").Object().ActiveSelf();
}

void TagCell::SetIsGet(bool isGet) {
  NodeAt<CountLabel>(Object(), "CountLabel").Object().SetActive(isGet);
  UIButton().UpdateNormalColor(ThumbnailColor::Of(!isGet));
}

void TagCell::SetEditing(bool isEditing) {
  for (const char* mark : {"ProfileTagIcon1", "ProfileTagIcon2"})
    NodeAt<CanvasGroup>(Object(), mark).alpha = isEditing ? 0.6f : 1;
}

void TagCell::SetProfileTagNumber(std::optional<int> number) {
  // An empty optional equals neither 1 nor 2, so std::nullopt turns both marks off.
  NodeAt<CanvasGroup>(Object(), "ProfileTagIcon1").Object().SetActive(number == 1);
  NodeAt<CanvasGroup>(Object(), "ProfileTagIcon2").Object().SetActive(number == 2);
}

}  // namespace game
