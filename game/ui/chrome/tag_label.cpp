#include "game/ui/chrome/tag_label.h"

#include "engine/canvas/canvas_element.h"
#include "game/models/profile/player_tags.h"
#include "game/services/assets/material_manager.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {

void TagLabel::UpdateTag(const TagModel* tag, float minFontSize, float maxFontSize) {
  const auto load = [](const AssetName& name) { return MaterialManager::LoadMaterialAsync(name.Bundle, name.Asset); };
  auto base = tag ? load(AssetNameTable::TagBase(tag->LabelBaseName())) : nullptr;
  auto icon = tag ? load(AssetNameTable::TagIcon(tag->Icon)) : nullptr;
  Release();
  base_ = std::move(base);
  icon_ = std::move(icon);
  Object().SetActive(tag != nullptr);
  if (!tag) return;
  Object().Find("Highlight")->SetActive(TagDisplayExtension::LabelHighilighted(*tag));
  CanvasText& name = *Object().Find("Name")->GetComponent<CanvasText>();
  name.isRich = false;
  name.text = tag->Name;
  name.fontSize = maxFontSize;
  const float room = RectOf(name.Object()).Size().x;
  name.fontSize =
      std::clamp(std::floor(maxFontSize * room / std::max(name.PreferredSize(1e6f).x, 1.0f)), minFontSize, maxFontSize);
}

void TagLabel::OnUpdate() {
  const auto show = [this](const char* node, const std::shared_ptr<LoadMaterialOperation>& load) {
    const Material* material = load ? load->GetMaterial().get() : nullptr;
    Object().Find(node)->GetOrAddComponent<CanvasRawImage>().texture = material ? material->MainTexture() : nullptr;
  };
  show("Base", base_);
  show("Icon", icon_);
}

void TagLabel::Release() {
  ReleaseMaterial(std::exchange(base_, nullptr));
  ReleaseMaterial(std::exchange(icon_, nullptr));
}

}  // namespace game
