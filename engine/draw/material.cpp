/*
 * Holds a texture and named numbers or colours, and works out from them the one tint for drawing.
 */
#include "engine/draw/material.h"

#include <algorithm>

namespace engine {

Material::Material(std::string shader, std::shared_ptr<Texture> mainTexture)
    : shader_(std::move(shader)), mainTexture_(std::move(mainTexture)) {}
Material::Material(const Material&) = default;
Material::~Material() = default;

// The copy has its own properties but shares the texture.
std::shared_ptr<Material> Material::Clone() const {
  return std::make_shared<Material>(*this);
}

const Material::Value* Material::Find(std::string_view property) const {
  auto found = properties_.find(property);
  return found == properties_.end() ? nullptr : &found->second;
}

void Material::Set(std::string_view property, Value value) {
  properties_.insert_or_assign(std::string(property), std::move(value));
}

// A colour stored under this name also reads as 0.
float Material::GetFloat(std::string_view property) const {
  const auto* value = Find(property);
  const auto* number = value ? std::get_if<float>(value) : nullptr;
  return number ? *number : 0;
}

Color Material::GetColor(std::string_view property) const {
  const auto* value = Find(property);
  const auto* color = value ? std::get_if<Color>(value) : nullptr;
  return color ? *color : Color{};
}

// The factors multiply: an alpha of 1 with 0.5 for both properties gives 0.25. Clamping keeps them
// from raising the alpha.
Color Material::Tint() const {
  const bool isFigure = shader_ == "Custom/Chara";
  Color tint = GetColor("_Color");
  if (isFigure || Find("_Transparent")) tint.a *= std::clamp(GetFloat("_Transparent"), 0.0f, 1.0f);
  if (isFigure && Find("_Tm")) tint.a *= std::clamp(GetFloat("_Tm"), 0.0f, 1.0f);
  return tint;
}

// Others may still hold the pointer, so the object stays and only lets go of its contents.
void Material::Destroy() {
  isDestroyed_ = true;
  mainTexture_ = nullptr;
  properties_.clear();
}

}  // namespace engine
