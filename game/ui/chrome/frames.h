// Backgrounds of any size, put together from small pieces of LinkageSWF::MAIN_ASSETS.
// A panel whose corners have a colour.
#pragma once

#include "engine/run/component.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class StitchedFrameViewSwf : public AppDisplayObjectContainer {
 public:
  enum class WidthType { FULL, HALF };
  StitchedFrameViewSwf(float height, const Color& color, WidthType widthType = WidthType::FULL,
                       bool useInnerFrame = false);

  // Behind all parts of the target, twice as high as its part of that name lies low; that part is hidden.
  static std::shared_ptr<StitchedFrameViewSwf> AddStitchedFrameViewWithGuide(std::string_view guideName,
                                                                             DisplayObjectContainer& target,
                                                                             const Color& color,
                                                                             WidthType widthType = WidthType::FULL,
                                                                             bool useInnerFrame = false);
};

// The same on a template with the image "Corners".
struct StitchedFrameView : Component {
  void ChangeCornersColor(const Color& color);
};

// Fills the strips beside the content on wide screens with the "l_mc" and "r_mc" of its clip.
class SideWallView : public AppDisplayObjectContainer {
 public:
  explicit SideWallView(std::shared_ptr<MovieClip> asset);
  void UpdateFrame(int frame);
};

struct PaperBackgroundView : AppDisplayObjectContainer {
  PaperBackgroundView(float totalWidth, float totalHeight);
};

}  // namespace game
