#include "engine/draw/material.h"

#include <algorithm>

namespace engine {

namespace {

// The properties that a shader has, beside a main texture.
std::string_view PropertiesOf(std::string_view shader) {
  constexpr std::pair<std::string_view, std::string_view> SHADERS[] = {
      {"Unlit", " _Color _TintColor "},
      {"Custom/Ice", " _Color _Hue _Sat _Val "},
      {"Custom/Summon", " _Color _MaskTex _Tm "},
      {"Custom/Chara", " _Color _Tm _Transparent "},
      {"Custom/Unlit_Trans_Both", " _Color _TintColor _Transparent "},
      {"Shaders/RectMask", " _Alpha _VertTL _VertTR _VertBL _VertBR "},
      {"Shaders/RectMaskX2", " _Alpha _VertTL _VertTR _VertBL _VertBR _VertTL2 _VertTR2 _VertBL2 _VertBR2 "},
  };
  for (auto [name, properties] : SHADERS)
    if (name == shader) return properties;
  return " _Color _TintColor _MaskTex _Shininess ";
}

}  // namespace

Material::Material(std::string shader, std::shared_ptr<Texture> mainTexture)
    : shader_(std::move(shader)), mainTexture_(std::move(mainTexture)) {}

const Material::Value* Material::Find(std::string_view property) const {
  auto found = properties_.find(property);
  return found == properties_.end() ? nullptr : &found->second;
}

void Material::Set(std::string_view property, Value value) {
  properties_.insert_or_assign(std::string(property), std::move(value));
}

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

Vector3 Material::GetVector(std::string_view property) const {
  const auto* value = Find(property);
  const auto* vector = value ? std::get_if<Vector3>(value) : nullptr;
  return vector ? *vector : Vector3{};
}

std::shared_ptr<Texture> Material::GetTexture(std::string_view property) const {
  if (property == "_MainTex") return mainTexture_;
  const auto* value = Find(property);
  const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
  return texture ? *texture : nullptr;
}

void Material::SetTexture(std::string_view property, std::shared_ptr<Texture> value) {
  if (property == "_MainTex")
    SetMainTexture(std::move(value));
  else
    Set(property, std::move(value));
}

bool Material::HasProperty(std::string_view property) const {
  if (property == "_MainTex" || Find(property)) return true;
  std::string_view all = PropertiesOf(shader_);
  size_t place = property.empty() ? std::string_view::npos : all.find(property);
  return place != std::string_view::npos && all[place - 1] == ' ' && all[place + property.size()] == ' ';
}

Color Material::Tint() const {
  Color tint = GetColor("_Color") * GetColor("_TintColor");
  if (HasProperty("_Transparent")) tint.a *= std::clamp(GetFloat("_Transparent"), 0.0f, 1.0f);
  if (shader_ == "Custom/Chara" && Find("_Tm")) tint.a *= std::clamp(GetFloat("_Tm"), 0.0f, 1.0f);
  return tint;
}

void Material::Destroy() {
  isDestroyed_ = true;
  mainTexture_ = nullptr;
  properties_.clear();
}

}  // namespace engine
