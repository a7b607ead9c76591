// The lines of a template that describe things of the world: surfaces, particles, colliders and their motions
// (content/templates/README.md tells how).
#pragma once

#include <memory>
#include <string>

#include "engine/draw/description.h"
#include "engine/draw/renderers.h"

namespace engine {

class WorldReader : protected DescriptionReader {
 protected:
  using DescriptionReader::DescriptionReader;
  virtual ~WorldReader() = default;

  // Both read on in the line at hand, and answer false when it goes on with something else.
  bool ReadWorldLine(SceneObject& object);
  bool ReadPlacement(SceneObject& object);  // one option of a part

  virtual std::shared_ptr<const SpriteImage> FindSprite(const std::string& name) const = 0;

 private:
  Vector3 ReadVector();
  int ReadOrder();
  template <class Kind>
  Kind& AddRenderer(SceneObject& object);
  void ReadLook(Renderer& renderer, Color& color);  // one option
  void ReadSurface(SceneObject& object, std::shared_ptr<Mesh> mesh, bool showsBothSides);
  void ReadParticles(ParticleSystem& system);
  bool ReadParticleOption(ParticleSystem& system);
  void ReadLabel(TextRenderer& label);
  void ReadSelfMotion(SceneObject& object);
};

}  // namespace engine
