/*
 * Gathers a subclass's parts in one column of the design's width, then puts that column, scaled to
 * the given rectangle, into a scroll view; the parts go in first and Show comes last, because it
 * takes the column's height once.
 */
#include "game/screens/championship/scrolled_view.h"

#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {

void ScrolledView::AddReportButton(std::function<void()> report, float gap) {
  const float top = content_->GetBounds(content_.get()).Bottom() + gap;
  const auto button = AddDestroyableItem(std::make_shared<ReportButtonView>(std::move(report)));
  ChromeParts::Place(*content_, button, (LayoutUtils::PSD_W - button->width()) / 2, top);
}

void ScrolledView::Show(const Rectangle& rect, const ScrollMemory& memory) {
  constexpr float PADDING = 20, BELOW = 60;  // the balloon of a footer stands over the end
  const float scale = rect.width / LayoutUtils::PSD_W;
  const auto scroll =
      AddChildAt(AddDestroyableItem(std::make_shared<ScrollView>(rect.width, rect.height, PADDING * scale)), 0);
  scroll->AddItem(content_, scale);
  scroll->SetContentSize(rect.width, content_->height() + BELOW * scale, true);
  scroll->SetMaskEnabled(true);
  scroll->x = rect.x;
  scroll->y = rect.y;
  // A null memory means that nothing is restored or recorded. An empty one has no position to
  // restore yet, but still gets the callback that fills it.
  if (!memory) return;
  if (*memory) scroll->SetScrollY(**memory);
  scroll->ScrollCallback = [memory](float y) { *memory = y; };
}

}  // namespace game
