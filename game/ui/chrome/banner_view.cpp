/*
 * Fills an endless strip with banners, reusing its items as the pages move, and tells the caller
 * which banner was pressed. Strips of pictures leave the turning to ScrollRectSnap. Once one
 * banner is a film, FollowMovies takes that over: the strip's callbacks keep the current film's
 * address in movieUrl_, one shared VideoPlayer plays it while the view has the focus, and OnUpdate
 * decides when the next page comes.
 */
#include "game/ui/chrome/banner_view.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/controls.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/media/video_player.h"
#include "engine/run/time.h"
#include "game/services/app/device_setting.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "game/ui/widgets/canvas/material_image.h"

namespace game {
namespace {

class UIBannerItemView : public Component {
 public:
  // No banner yet; -1 differs from every real index, so the first UpdateBanner is not skipped.
  int Index = -1;

  void UpdateBanner(int index, const UIBannerModel& banner) {
    if (std::exchange(Index, index) == index) return;
    Object().GetComponent<Button>()->interactable = banner.ButtonEnabled;
    MaterialImage& image = *Object().GetComponentInChildren<MaterialImage>(true);
    if (MovieDisplay* movie = Object().GetComponentInChildren<MovieDisplay>(true)) {
      movie->videoPath = banner.IsMovie ? banner.BannerUrl : "";
      movie->SetEnabled(banner.IsMovie);
      if (!banner.IsMovie && movie->indicator) movie->indicator->SetActive(false);
    }
    if (banner.IsMovie)
      image.StopLoad();
    else if (banner.BannerBundleName.empty())
      image.Load(banner.BannerUrl);
    else
      image.Load("eventbanner/" + banner.BannerAssetName, banner.BannerAssetName);
  }
};

}  // namespace

void UIBannerView::Show(std::vector<UIBannerModel> banners, std::function<void(int)> selectCallback) {
  const int count = static_cast<int>(banners.size());
  Object().SetActive(count > 0);
  if (count == 0) return;
  pages_ = Object().GetComponentInChildren<ScrollRectSnap>(true);
  // FollowMovies takes its own copy here, before `update` moves the list away, and sets its
  // callbacks before Setup runs.
  if (std::ranges::any_of(banners, &UIBannerModel::IsMovie)) FollowMovies(banners);

  const auto setUp = [selectCallback = std::move(selectCallback)](UIBannerItemView& item) {
    // The index is read at the press, not now, since the item may show another banner by then.
    item.Object().GetComponent<Button>()->onClick = [&item, selectCallback] { selectCallback(item.Index); };
  };
  const auto update = [banners = std::move(banners), count](int page, UIBannerItemView& item) {
    const int index = ScrollRectSnap::GetLoopIndex(page, count);
    // A lone banner stands on page 0, and the items for other pages are hidden, so it isn't
    // repeated.
    item.Object().SetActive(count > 1 || page == 0);
    item.UpdateBanner(index, banners[static_cast<std::size_t>(index)]);
  };
  Object().GetComponentInChildren<InfiniteScroll>(true)->Setup<UIBannerItemView>(setUp, update);

  ScrollRectSnap& pages = *pages_;
  pages.limited = count < 2;
  pages.length = count;
  pages.Setup();
  pages.Object().GetComponent<ScrollRect>()->SetEnabled(!pages.limited);
}

// While turning is off, OnUpdate keeps the elapsed time at 0, so a strip with films starts its
// wait afresh.
void UIBannerView::SetTurning(bool isTurning) {
  Object().GetComponentInChildren<ScrollRectSnap>(true)->SetEnabled(isTurning);
}

// --- Films

void UIBannerView::FollowMovies(std::vector<UIBannerModel> banners) {
  player_ = &Object().GetOrAddComponent<VideoPlayer>();
  player_->SetVolume(DeviceSetting::MovieSoundVolume());
  const Handle<UIBannerView> self(this);
  pages_->autoTime = 0;
  pages_->onTargetChanged = [self, banners = std::move(banners), last = 0](int page) mutable {
    if (!self) return;
    const int left = std::exchange(last, page);
    if (left != page && banners.at(static_cast<std::size_t>(left)).IsMovie && self->movieLeft) self->movieLeft(left);
    const UIBannerModel& banner = banners.at(static_cast<std::size_t>(page));
    self->movieUrl_ = banner.IsMovie ? banner.BannerUrl : "";
  };
  pages_->onScrollPage = [self](bool isScrolling) {
    if (!self || !self->player_) return;
    isScrolling ? self->player_->Pause() : self->PlayMovie(true);
  };
}

CanvasRect* UIBannerView::rectTransform() {
  return &RectOf(Object());
}

void UIBannerView::OnFocus(bool focused) {
  isFocused_ = focused;
  if (player_) focused ? PlayMovie(false) : player_->Pause();
}

void UIBannerView::PlayMovie(bool rewind) {
  if (!isFocused_ || movieUrl_.empty()) return;
  // A film not yet loaded is opened, and `rewind` counts only for the one already in the player.
  if (player_->MediaPath() != movieUrl_) return player_->OpenMedia(movieUrl_, true);
  if (rewind) player_->Rewind();
  player_->Play();
}

// A film's page stays until its end.
void UIBannerView::OnUpdate() {
  constexpr float PICTURE_SECONDS = 5;
  if (!player_ || !pages_ || !pages_->IsEnabled() || !pages_->IsAutoReady()) {
    elapsed_ = 0;
    return;
  }
  const bool isMovie = !movieUrl_.empty();
  if (!isMovie || player_->IsPlaying()) elapsed_ += GameTime().DeltaTime();
  // A film needs some playing time before IsFinished counts, so one that hasn't begun is not
  // passed over. A picture stays just beyond 5 seconds: 4.99 plus a frame of 0.02 gives 5.01, and
  // the page turns.
  if (isMovie ? elapsed_ == 0 || !player_->IsFinished() : elapsed_ <= PICTURE_SECONDS) return;
  elapsed_ = 0;
  pages_->ScrollToNextIndex(1);
}

}  // namespace game
