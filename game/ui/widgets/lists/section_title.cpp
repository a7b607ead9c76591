/*
 * Builds the heading shown above a group of rows: ready artwork with one text field on top, which
 * Update fills.
 */
#include "game/ui/widgets/lists/section_title.h"

#include "game/services/assets/linkage_swf.h"

namespace game {

SectionTitleView::SectionTitleView()
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "SectionTitle")) {
  Asset()->y = 12;  // in the middle between two rows
  using namespace CorvaneText;
  title_ = Asset()->AddChild(CreateField(CreateFormat(FONT_MINCYO, COLOR_BROWN_LIGHT, 36, TextFormat::LEFT)));
  title_->SetWidth(300);
  // Counted from the artwork's own corner, already 12 down.
  title_->x = 20, title_->y = 10;
}

}  // namespace game
