/*
 * Builds the dark area from opaque black rectangles that do not overlap, and makes it translucent
 * as a whole through the asset's alpha. Each new set of holes replaces the old rectangles and sets
 * the alpha back to its maximum.
 */
#include "game/ui/widgets/overlays/rect_mask_view.h"

#include <algorithm>
#include <cmath>

#include "game/base/view/layout_utils.h"
#include "game/services/assets/linkage_swf.h"

namespace game {
namespace {

struct Span {
  float begin, end;
};

// On whole pixels: translucent neighbours would show a seam anywhere else.
Span SpanWithin(float begin, float length, float most) {
  // The end is taken before rounding, so holes that touch still share an edge: 10.4 with length
  // 20.3 gives 10 to 31. A negative length counts as 0.
  const float end = begin + std::max(length, 0.0f);
  return {std::clamp(std::round(begin), 0.0f, most), std::clamp(std::round(end), 0.0f, most)};
}

}  // namespace

// The edges of the holes cut the stage into bands; in each of them the holes leave gaps.
void RectMaskView::SetMaskByRect(const std::vector<Rectangle>& holes) {
  using LayoutUtils::STAGE_H, LayoutUtils::STAGE_W;
  Asset()->RemoveAllChildren();

  std::vector<float> edges{0, STAGE_H};
  for (const Rectangle& hole : holes) {
    const Span rows = SpanWithin(hole.y, hole.height, STAGE_H);
    edges.insert(edges.end(), {rows.begin, rows.end});
  }
  std::sort(edges.begin(), edges.end());

  for (size_t i = 1; i < edges.size(); ++i) {
    const Span band{edges[i - 1], edges[i]};
    if (band.begin == band.end) continue;
    // This empty gap at the right edge makes the loop below fill the rest of the band. A gap from
    // 20 to 50 leaves dark from 0 to 20 and from 50 to STAGE_W.
    std::vector<Span> gaps{{STAGE_W, STAGE_W}};
    for (const Rectangle& hole : holes) {
      const Span rows = SpanWithin(hole.y, hole.height, STAGE_H);
      if (rows.begin <= band.begin && rows.end >= band.end) gaps.push_back(SpanWithin(hole.x, hole.width, STAGE_W));
    }
    std::sort(gaps.begin(), gaps.end(), [](const Span& a, const Span& b) { return a.begin < b.begin; });
    float x = 0;
    for (const Span& gap : gaps) {
      if (gap.begin > x) {
        const auto dark = Asset()->AddChild(LinkageSWF::CreateRect(gap.begin - x, band.end - band.begin, {0, 0, 0, 1}));
        dark->x = x;
        dark->y = band.begin;
      }
      // Gaps may overlap: after one from 20 to 80, one from 30 to 50 must not move x back.
      x = std::max(x, gap.end);
    }
  }
  Asset()->mouseEnabled = Asset()->mouseChildrenEnabled = false;
  SetAlpha(MOST_ALPHA);
}

void RectMaskView::SetAlpha(float newAlpha) {
  Asset()->alpha = std::clamp(newAlpha, 0.0f, MOST_ALPHA);
}

}  // namespace game
