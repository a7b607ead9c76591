#include "game/ui/chrome/tag_label.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/view/text_utils.h"
#include "game/models/profile/player_tags.h"
#include "game/services/assets/material_manager.h"
#include "game/ui/thumbnails/thumbnail.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/count_labels.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

constexpr std::string_view TAG_CELL_SYNC_KEY = "TagCell";

template <class T>
T& TagPart(const Component& view, std::string_view path) {
  SceneObject* part = view.Object().Find(path);
  if (!part) throw std::runtime_error("The template of a tag has no " + std::string(path));
  return part->GetOrAddComponent<T>();
}

void FitTagName(CanvasText& name, const std::string& text, float minFontSize, float maxFontSize) {
  name.isRich = false;
  TextUtils::SetTextWithAutoSize(name, text, {minFontSize, maxFontSize});
}

}  // namespace

void TagPicture::Load(const AssetName& name) {
  auto next =
      MaterialManager::LoadMaterialAsync(name.Bundle, name.Asset);  // first, so that the same picture stays loaded
  Clear();
  load_ = std::move(next);
  isLoading_ = true;
}

void TagPicture::Clear() {
  OnDestroy();
  Object().GetOrAddComponent<CanvasRawImage>().SetEnabled(false);
}

void TagPicture::OnUpdate() {
  if (!isLoading_ || load_->keepWaiting()) return;
  isLoading_ = false;
  auto& image = Object().GetOrAddComponent<CanvasRawImage>();
  image.texture = load_->GetMaterial() ? load_->GetMaterial()->MainTexture() : nullptr;
  image.SetEnabled(image.texture != nullptr);
}

void TagPicture::OnDestroy() {
  isLoading_ = false;
  ReleaseMaterial(std::exchange(load_, nullptr));
}

void TagThumbnail::UpdateTag(const TagModel& tag, bool effectEnabled, bool baseEnabled) {
  if (SceneObject* effect = Object().Find("Effect"))
    effect->SetActive(effectEnabled && TagDisplayExtension::IconParticleEnabled(tag));
  auto& base = TagPart<TagPicture>(*this, "IconBase");
  baseEnabled ? base.Load(AssetNameTable::TagBase(tag.IconBaseName())) : base.Clear();
  TagPart<TagPicture>(*this, "Icon").Load(AssetNameTable::TagIcon(tag.Icon));
}

bool TagThumbnail::IsSettled() const {
  return TagPart<TagPicture>(*this, "IconBase").IsSettled() && TagPart<TagPicture>(*this, "Icon").IsSettled();
}

void TagThumbnail::Cancel() {
  for (const char* picture : {"IconBase", "Icon"}) TagPart<TagPicture>(*this, picture).Clear();
}

void TagLabel::UpdateTag(const TagModel* tag, float minFontSize, float maxFontSize) {
  if (!tag) return Hide();
  Object().SetActive(true);
  Object().GetOrAddComponent<CanvasGroup>().alpha = 0;
  FitTagName(TagPart<CanvasText>(*this, "Name"), tag->Name, minFontSize, maxFontSize);
  Object().Find("Highlight")->SetActive(TagDisplayExtension::LabelHighilighted(*tag));
  for (const auto& part : Object().Children()) {
    if (part->name.starts_with("Effect")) part->SetActive(part->name == "Effect" + std::to_string(tag->BaseLevel));
  }
  TagPart<TagThumbnail>(*this, "Thumbnail").UpdateTag(*tag, false, false);
  TagPart<TagPicture>(*this, "Base").Load(AssetNameTable::TagBase(tag->LabelBaseName()));
}

void TagLabel::Hide() {
  TagPart<TagThumbnail>(*this, "Thumbnail").Cancel();
  TagPart<TagPicture>(*this, "Base").Clear();
  Object().SetActive(false);
}

void TagLabel::OnUpdate() {
  auto& group = Object().GetOrAddComponent<CanvasGroup>();
  if (group.alpha == 1) return;
  if (TagPart<TagPicture>(*this, "Base").IsSettled() && TagPart<TagThumbnail>(*this, "Thumbnail").IsSettled())
    group.alpha = 1;
}

void TagCell::Initialize(game::UIButton::SelectedCallback selected, game::UIButton::StateCallback stateChanged) {
  // The button tints the images that it finds now.
  for (const char* picture : {"Button/Base/TagLabel/Base", "Button/Base/TagLabel/Thumbnail/Icon"})
    TagPart<CanvasRawImage>(*this, picture);
  UIButton().Initialize(std::move(selected), std::move(stateChanged));
  TagPart<FadeBadge>(*this, "NewBadge").DoFade(TAG_CELL_SYNC_KEY);
  TagPart<CountLabel>(*this, "CountLabel").Initialize(TAG_CELL_SYNC_KEY);
  TagPart<LevelProgressView>(*this, "LevelProgressView").Initialize(TAG_CELL_SYNC_KEY);
  SetProfileTagNumber(std::nullopt);
}

void TagCell::Display(const TagDetailModel* detail, bool isUp, bool isLevelUp, bool showCount) {
  TagPart<TagLabel>(*this, "Button/Base/TagLabel").UpdateTag(detail ? &detail->Tag : nullptr, 15, 38);
  if (!detail) return;
  auto& count = TagPart<CountLabel>(*this, "CountLabel");
  count.SetCount(detail->Count, isUp);
  count.Object().SetActive(showCount);
  TagPart<LevelProgressView>(*this, "LevelProgressView")
      .UpdateProgress(detail->Tag.Level, detail->Tag.MaxLevel, isLevelUp);
}

UIButton& TagCell::UIButton() const {
  return TagPart<UIShiftDownButton>(*this, "Button");
}

bool TagCell::IsNew() const {
  return TagPart<FadeBadge>(*this, "NewBadge").IsActive();
}

void TagCell::SetIsNew(bool isNew) {
  TagPart<FadeBadge>(*this, "NewBadge").SetIsActive(isNew);
}

bool TagCell::IsShowCount() const {
  return TagPart<CountLabel>(*this, "CountLabel").Object().ActiveSelf();
}

void TagCell::SetIsGet(bool isGet) {
  TagPart<CountLabel>(*this, "CountLabel").Object().SetActive(isGet);
  UIButton().UpdateNormalColor(ThumbnailColor::Of(!isGet));
}

void TagCell::SetEditing(bool isEditing) {
  for (const char* mark : {"ProfileTagIcon1", "ProfileTagIcon2"})
    TagPart<CanvasGroup>(*this, mark).alpha = isEditing ? 0.6f : 1;
}

void TagCell::SetProfileTagNumber(std::optional<int> number) {
  TagPart<CanvasGroup>(*this, "ProfileTagIcon1").Object().SetActive(number == 1);
  TagPart<CanvasGroup>(*this, "ProfileTagIcon2").Object().SetActive(number == 2);
}

}  // namespace game
