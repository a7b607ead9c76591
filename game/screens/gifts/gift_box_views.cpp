/*
 * Draws the rows of the gift box and the bar that counts the waiting gifts. A cell wires its
 * buttons once, when it is built, and hands itself to the callbacks, so the owner finds the gift
 * by the cell's index. Update then fills the same cell again for whichever gift its row shows, and
 * Destroy gives the text fields back to the cache.
 */
#include "game/screens/gifts/gift_box_views.h"

#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {

using ChromeParts::Place;

GiftBoxCell::GiftBoxCell(const Callbacks& callbacks) : AbstractCell(callbacks.receive) {
  const auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::GIFTBOX, "GiftBoxCell");
  clip->StopAll();
  AddAsset(clip);
  // Turns a callback that wants the cell into one without arguments. The test lets a cell be built
  // with default Callbacks, whose functions are empty.
  const auto tell = [this](std::function<void(AbstractCell&)> callback) {
    return [this, callback = std::move(callback)] {
      if (callback) callback(*this);
    };
  };
  AddDestroyableItem(
      std::make_shared<UIButtonSwf>(*AsMovieClip(clip, "base_mc"), [show = tell(callbacks.show)](auto&) { show(); }));
  receive_ = AsMovieClip(clip, "receive_btn");
  receiveButton_ = AddDestroyableItem(ChromeParts::ButtonOn(*receive_, [this] { SelectPositive(); }));
  // A received gift disables the button, and its look then comes from frame 2 of the clip, not
  // from a tint.
  receiveButton_->DisabledColor = UIButtonColor::DEFAULT_COLOR;

  reward_ = AddDestroyableItem(std::make_shared<RewardThumbnailSwf>(true, false, false, tell(callbacks.reward)));
  Place(*clip, reward_, 48, 0);
  // The format is built only when the cache has no field to hand out; otherwise null is passed.
  const auto format = TTFCache::Empty(TTFCacheKey::GIFTBOX_CELL)
                          ? CorvaneText::CreateFormat(FontFace::MODEMIN, CorvaneText::COLOR_BROWN_DARK, 34,
                                                      TextFormat::LEFT, true, 1.35f)
                          : nullptr;
  title_ = Place(*clip, TTFCache::Get(TTFCacheKey::GIFTBOX_CELL, format), 265, 36);
  title_->SetWidth(461);
  title_->SetHeight(250);
  duration_ = CreateMessageText(CorvaneText::COLOR_BROWN_ULTRA_LIGHT);
  restTime_ = CreateRestTimeText();
  Place(*clip, duration_, duration_->x, 200);
  Place(*clip, restTime_, restTime_->x - 10, 200);
}

// Cells are reused, so everything that depends on the gift is set each time, including what an
// earlier gift switched off.
void GiftBoxCell::Update(double now, const ImmutableGiftModel& gift) {
  reward_->Update(gift.Reward);
  title_->SetText(gift.Title);
  receive_->gotoAndStop(gift.IsOpen() ? 2 : 1);
  receiveButton_->SetEnabled(!gift.IsOpen());
  duration_->SetText(ChromeParts::EndText(gift.ExpireTime, gift.IsOpen() ? "表示期限" : "受取期限"));
  restTime_->SetText(ChromeParts::RestText(now, gift.ExpireTime));
  // The icon is made for the first new gift this cell shows, and afterwards only shown or hidden.
  if (gift.IsNew && !new_) {
    new_ = Place(*this, AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL)), 665, -5);
    Scale(*new_, 0.8f);
  }
  if (new_) new_->visible = gift.IsNew;
}

void GiftBoxCell::Destroy() {
  for (const auto& field : {title_, duration_, restTime_}) TTFCache::Cache(field);
  AbstractCell::Destroy();
}

GiftBoxStatusBar::GiftBoxStatusBar(std::shared_ptr<MovieClip> asset) : AppDisplayObjectContainer(std::move(asset)) {
  const auto title = AddDestroyableItem(std::make_shared<DropshadowTextView>(
      CorvaneText::CreateFormat(FontFace::MODEMIN, CorvaneText::COLOR_BROWN_LIGHT, 34, TextFormat::LEFT), 265, 102));
  title->SetText("未受取ギフト数:");
  Place(*Asset(), title, 20, 40);
  number_ = Place(*Asset(),
                  AddDestroyableItem(ChromeParts::Number(NumberStyle::BEIGE100, 36, BitmapFontDisplay::Align::LEFT)),
                  285, 40);
  SetNumber(0);
}

void GiftBoxStatusBar::SetNumber(int count) {
  // Only printed, not enforced: a count of 620 reads 620/500.
  constexpr int MAX_NUMBER = 500;
  number_->SetString(NumberText(count) + "/" + NumberText(MAX_NUMBER));
}

}  // namespace game
