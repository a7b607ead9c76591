/*
 * Lays out one dot per page, 30 apart, and marks the chosen one by its frame or, in BROWN, by its
 * tint.
 */
#include "game/ui/widgets/buttons/page_control.h"

#include <algorithm>

#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {

PageControlSwf::PageControlSwf(int total, Style style) : style_(style) {
  AddAsset();
  for (int i = 0; i < total; ++i) {
    const auto dot = LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "PageControlIndicator");
    dot->x = 30.0f * static_cast<float>(i);
    dot->Stop();
    indicators_.push_back(Asset()->AddChild(dot));
  }
  // Named with its class because overrides of a derived class are not reached from a constructor.
  PageControlSwf::SetSelectedIndex(0);
}

void PageControlSwf::SetSelectedIndex(int index) {
  const int last = static_cast<int>(indicators_.size()) - 1;
  // With 3 pages, 5 becomes 2 and -1 becomes 0; with none it is 0.
  index_ = std::max(std::min(index, last), 0);
  for (int i = 0; i <= last; ++i) {
    MovieClip& dot = *indicators_[static_cast<size_t>(i)];
    const bool isSelected = i == index_;
    dot.gotoAndStop(isSelected || style_ == Style::BROWN ? 2 : 1);
    if (style_ == Style::BROWN) dot.colorTransform = isSelected ? Color{1, 1, 1, 1} : ColorUtils::HexToColor(0x524337);
  }
}

}  // namespace game
