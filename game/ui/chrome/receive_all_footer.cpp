/*
 * Ties the callback to the clip's receive button, lays the bar out and then sets its place by the
 * tab bar.
 */
#include "game/ui/chrome/receive_all_footer.h"

#include "game/ui/chrome/parts.h"

namespace game {

ReceiveAllFooter::ReceiveAllFooter(std::shared_ptr<MovieClip> asset, std::function<void()> receiveAll)
    : AbstractFooterView(std::move(asset)) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "receiveall_btn"), std::move(receiveAll)));
  Layout();
  SetTabBarY();
}

}  // namespace game
