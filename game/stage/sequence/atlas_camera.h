// Draws up to sixteen character icons into one texture of 4 x 4 cells, when asked to. Cell 0 is at the top left.
#pragma once

#include <array>
#include <memory>

#include "engine/draw/texture.h"
#include "engine/run/component.h"
#include "game/base/names.h"
#include "game/definitions/battles/sides.h"

namespace game {

class RenderTextureCamera : public Component {
 public:
  static constexpr int SLOTS = 16;

  std::shared_ptr<RenderTexture> target;
  std::array<std::shared_ptr<Texture>, 6> tribeIcons;  // by Tribe; drawn behind the character

  void SetCharaIcon(int index, std::shared_ptr<Texture> texture, Tribe tribe);
  void SetIce(int index);
  void RemoveIce(int index);
  void RemoveIceAll();
  bool IsDirty() const { return dirty_ != 0; }
  void Rendering();  // the cells that have changed

 private:
  struct CharaIcon {
    std::shared_ptr<Texture> chara;
    Tribe tribe = Tribe::UNKNOWN;
    bool isIced = false;
  };
  void ChangeIce(int index, bool isIced);

  std::array<CharaIcon, SLOTS> icons_;
  unsigned dirty_ = 0;  // a bit for each cell
};

}  // namespace game
