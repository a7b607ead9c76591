// How a surface looks: a picture, tints and named properties.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/draw/color.h"
#include "engine/draw/texture.h"
#include "engine/run/vector.h"

namespace engine {

// Shared by everyone who holds the pointer: a change shows everywhere. Clone gives one of your own.
class Material {
 public:
  explicit Material(std::string shader = "Unlit", std::shared_ptr<Texture> mainTexture = nullptr);
  std::shared_ptr<Material> Clone() const { return std::make_shared<Material>(*this); }

  std::string name;
  const std::string& Shader() const { return shader_; }
  void SetShader(std::string shader) { shader_ = std::move(shader); }

  const std::shared_ptr<Texture>& MainTexture() const { return mainTexture_; }
  void SetMainTexture(std::shared_ptr<Texture> texture) { mainTexture_ = std::move(texture); }
  // The part of the picture that is shown, as shares of its size counted from the lower left corner.
  Vector2 mainTextureOffset{0, 0}, mainTextureScale{1, 1};
  bool isAdditive = false;
  bool showsBothSides = false;  // as do the shaders whose names end in "Both"

  // Reading a property that was never set gives its shader's default: 0, white, the zero vector or no picture.
  float GetFloat(std::string_view property) const;
  Color GetColor(std::string_view property) const;
  Vector3 GetVector(std::string_view property) const;
  std::shared_ptr<Texture> GetTexture(std::string_view property) const;
  void SetFloat(std::string_view property, float value) { Set(property, value); }
  void SetColor(std::string_view property, const Color& value) { Set(property, value); }
  void SetVector(std::string_view property, const Vector3& value) { Set(property, value); }
  void SetTexture(std::string_view property, std::shared_ptr<Texture> value);
  bool HasProperty(std::string_view property) const;  // its shader has it, whether set or not

  // The tint that everything drawn with this material gets: "_Color", "_TintColor" and "_Transparent" together.
  // "Custom/Chara" also fades in with "_Tm", and "Custom/Ice" is drawn paler by "_Val".
  Color Tint() const;

  // Whoever still holds it draws nothing from now on.
  void Destroy();
  bool IsDestroyed() const { return isDestroyed_; }

 private:
  using Value = std::variant<float, Color, Vector3, std::shared_ptr<Texture>>;
  void Set(std::string_view property, Value value);
  const Value* Find(std::string_view property) const;

  std::string shader_;
  std::shared_ptr<Texture> mainTexture_;
  std::map<std::string, Value, std::less<>> properties_;
  bool isDestroyed_ = false;
};

}  // namespace engine
