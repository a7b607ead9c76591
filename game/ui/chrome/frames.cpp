/*
 * Puts backgrounds together from small clips while the view is being constructed. The pieces are
 * not laid out again later, so another size takes another view. Sizes are read from pieces already
 * placed, which fixes the order: measure, scale where needed, then position whatever depends on
 * the result. The repeated pieces overlap or run under their neighbour, so that no gap shows.
 */
#include "game/ui/chrome/frames.h"

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"

namespace game {

using namespace ChromeParts;

StitchedFrameViewSwf::StitchedFrameViewSwf(float height, const Color& color, WidthType widthType, bool useInnerFrame) {
  AddAsset();
  const auto add = [this](const std::string& piece, float top) {
    return Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "StitchedFrame" + piece), 0, top);
  };
  const auto addFramed = [&](const std::string& piece, float top) {
    const auto clip = add(piece + (widthType == WidthType::HALF ? "Half" : ""), top);
    AsMovieClip(clip, "InnerFrame")->visible = widthType == WidthType::HALF || useInnerFrame;
    return clip;
  };
  // The footer is first placed at 0 because its height is needed to work out the middle; it gets
  // its real position after the body pieces.
  const auto header = addFramed("Header", 0), left = add("LeftShadow", 0), right = add("RightShadow", 0);
  const float top = header->height();
  const auto body = addFramed("Body", top), footer = addFramed("Footer", 0);
  // When the height is less than header and footer together, the middle is 0 and the panel comes
  // out taller than asked.
  const float step = body->height(), middle = std::max(height - top - footer->height(), 0.0f);
  // One body piece is there already. With a middle of 300 and a step of 120, more go in at 120 and
  // 240; the last runs 60 past the middle, into the footer's place. A step of 0 would never end
  // the loop, hence the test.
  for (float filled = step; step > 0 && filled < middle; filled += step) addFramed("Body", top + filled);
  Place(*Asset(), footer, 0, top + middle);

  left->x = left->width() / 2;
  right->x = left->width() + body->width() + right->width() / 2;
  for (const auto& shadow : {left, right}) {
    shadow->y = top + middle / 2;
    shadow->SetHeight(middle);
  }
  for (const char* corner : {"leftup", "rightup"}) AsMovieClip(header, corner)->colorTransform = color;
  for (const char* corner : {"leftbottom", "rightbottom"}) AsMovieClip(footer, corner)->colorTransform = color;
}

std::shared_ptr<StitchedFrameViewSwf> StitchedFrameViewSwf::AddStitchedFrameViewWithGuide(
    std::string_view guideName, DisplayObjectContainer& target, const Color& color, WidthType widthType,
    bool useInnerFrame) {
  const auto guide = target.GetMovieClip(guideName);
  guide->visible = false;
  return target.AddChildAt(std::make_shared<StitchedFrameViewSwf>(2 * guide->y, color, widthType, useInnerFrame), 0);
}

void StitchedFrameView::ChangeCornersColor(const Color& color) {
  Object().GetComponent<UIContainer>()->GetObject<CanvasImage>("Corners")->color = color;
}

SideWallView::SideWallView(std::shared_ptr<MovieClip> asset) : AppDisplayObjectContainer(std::move(asset)) {
  UpdateFrame(1);
  // A stage of 1400 with a cut of 1200 leaves 100 on either side. Without a strip the view hides
  // and the walls stay unplaced.
  const float side = (LayoutUtils::STAGE_W - LayoutUtils::SIDE_CUT_WIDTH) / 2;
  visible = side > 0;
  if (!visible) return;
  const auto left = Place(*Asset(), AsMovieClip(Asset(), "l_mc"), side, -1);
  const auto right = Place(*Asset(), AsMovieClip(Asset(), "r_mc"), side + LayoutUtils::SIDE_CUT_WIDTH, -1);
  LayoutUtils::FitToStageHeight(*left);
  LayoutUtils::FitToStageHeight(*right);
  // Walls narrower than the strip leave the outer edge bare, so black fills it. With a side of 300
  // and walls 200 wide, each rectangle is 102 wide, enough to overlap the wall a little. The left
  // wall's measure serves both sides.
  if (side <= left->width()) return;
  for (const float from : {0.0f, right->x + right->width() - 1})
    Place(*Asset(), LinkageSWF::CreateRect(side - left->width() + 2, left->height(), {0, 0, 0, 1}), from, -1);
}

void SideWallView::UpdateFrame(int frame) {
  for (const char* wall : {"l_mc", "r_mc"}) AsMovieClip(Asset(), wall)->gotoAndStop(frame);
}

PaperBackgroundView::PaperBackgroundView(float totalWidth, float totalHeight) {
  AddAsset();
  for (float top = 0; top < totalHeight;) {
    const auto tile = Place(*Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BgPaperRepeat"), 0, top);
    LayoutUtils::FitWidthToValue(*tile, totalWidth);
    // The step down is the height less 1, so a tile this low would keep the loop from advancing.
    // Tiles 101 high for a total of 250 go to 0, 100 and 200.
    if (tile->height() <= 1) break;
    top += tile->height() - 1;
  }
}

}  // namespace game
