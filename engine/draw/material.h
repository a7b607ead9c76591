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
  Material(const Material&);
  ~Material();
  std::shared_ptr<Material> Clone() const;

  std::string name;
  const std::string& Shader() const { return shader_; }
  void SetShader(std::string shader) { shader_ = std::move(shader); }

  const std::shared_ptr<Texture>& MainTexture() const { return mainTexture_; }
  void SetMainTexture(std::shared_ptr<Texture> texture) { mainTexture_ = std::move(texture); }
  // Where the shown part of the picture begins, as shares of its size counted from the lower left corner.
  Vector2 mainTextureOffset{0, 0};
  bool isAdditive = false;
  bool showsBothSides = false;

  // A property that was never set is 0 or white.
  float GetFloat(std::string_view property) const;
  Color GetColor(std::string_view property) const;
  void SetFloat(std::string_view property, float value) { Set(property, value); }
  void SetColor(std::string_view property, const Color& value) { Set(property, value); }

  // The tint that everything drawn with this material gets: "_Color" and, once it is set, "_Transparent".
  // "Custom/Chara" is not seen before that, and also fades in with "_Tm"; "Custom/Ice" is drawn paler by "_Val".
  Color Tint() const;

  // Whoever still holds it draws nothing from now on.
  void Destroy();
  bool IsDestroyed() const { return isDestroyed_; }

 private:
  using Value = std::variant<float, Color>;
  void Set(std::string_view property, Value value);
  const Value* Find(std::string_view property) const;

  std::string shader_;
  std::shared_ptr<Texture> mainTexture_;
  std::map<std::string, Value, std::less<>> properties_;
  bool isDestroyed_ = false;
};

}  // namespace engine
