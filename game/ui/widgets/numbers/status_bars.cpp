/*
 * Draws a rank as a number over its own shadow, and a footer that is put together in two steps.
 * The rank bar makes both numbers at once and gives them the same text. The footer's constructor
 * starts Build, which adds the parts while the asset is hidden, waits a frame, then shows it and
 * adds the buttons. Destroy stops that routine before the base class clears up.
 */
#include "game/ui/widgets/numbers/status_bars.h"

#include <string>
#include <utility>

#include "game/base/view/layout_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

// --- RankingStatusBarView

RankingStatusBarView::RankingStatusBarView() {
  AddAsset();
  statusBar_ = Asset()->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "RankingTabStatusBar"));
  auto add = [&](NumberStyle style, float toY) {
    auto number = AddChild(
        std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, style, BitmapFontDisplay::Align::LEFT, 1.0f));
    number->SetSize(42);
    number->x = 245, number->y = toY;
    return number;
  };
  // The shadow goes in first, so that the beige number lies over it: the shadow stands at y 36,
  // the number at 32.
  textShadow_ = add(NumberStyle::BLACK100, 32 + TEXT_SHADOW_OFFSET_Y);
  text_ = add(NumberStyle::BEIGE100, 32);
}

void RankingStatusBarView::SetRanking(int ranking) {
  // Zero and negative ranks give "- R"; 12 gives "12R".
  const std::string shown = ranking < 1 ? "- R" : std::to_string(ranking) + "R";
  for (const auto& number : {textShadow_, text_}) {
    if (number) number->SetString(shown);
  }
}

float RankingStatusBarView::BaseHeight() const {
  // In the unscaled bar. height() follows the scale, so at scaleY 2 the shadow takes 50 away.
  constexpr float SHADOW_HEIGHT = 25;
  return height() - SHADOW_HEIGHT * scaleY;
}

void RankingStatusBarView::Destroy() {
  for (auto* number : {&textShadow_, &text_}) {
    // The member is emptied before its number is destroyed, so a later SetRanking finds null and
    // skips it.
    if (const auto ended = std::exchange(*number, nullptr)) ended->Destroy();
  }
  AppDisplayObjectContainer::Destroy();
}

// --- StageLockFooterView

StageLockFooterView::StageLockFooterView(std::uint64_t userId, std::function<void()> contactCallback,
                                         std::function<void()> cacheCallback)
    : userId_(userId), contactCallback_(std::move(contactCallback)), cacheCallback_(std::move(cacheCallback)) {
  AddAsset();
  building_ = EngineUtils::StartAsyncRoutine(Build(this));
  StageLockFooterView::Layout();
}

Steps StageLockFooterView::Build(Handle<StageLockFooterView> self) {
  // No parts are made then, so progress_ stays null and SetProgress does nothing.
  if (self->userId_ == 0) co_return;
  self->Asset()->visible = false;
  self->AddParts();
  co_yield NEXT_FRAME;
  // The view may have gone during that frame; nothing of it may be touched then.
  if (!self) co_return;
  self->Asset()->visible = true;
  self->AddButtons();
}

void StageLockFooterView::AddParts() {
  auto create = [](const char* symbol) { return LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, symbol); };
  auto text = create("ContactIdText");
  text->GetTextField("txt")->SetText(std::to_string(userId_));
  auto base = LinkageSWF::CreateScale9MovieClip(LinkageSWF::EMBED_ASSETS, "ContactIdBase");
  const float ownWidth = base->width();
  // Widens the base by the text's width: a base of 100 and a text of 60 give scale 1.6, so 160.
  base->scaleX = (ownWidth + text->width()) / ownWidth;
  const float baseWidth = base->width();
  contactId_ = std::make_shared<MovieClip>();
  contactId_->AddChild(std::move(base));
  contactId_->AddChild(std::move(text));
  Asset()->AddChild(contactId_);

  clearCache_ = Asset()->AddChild(create("ClearCacheButton"));
  clearCache_->x = baseWidth + 17;
  // Half the row's length, taken off both parts to centre it on x 0. With a base of 160 and a
  // button of 83, the button starts at 177 and ends at 260, so both move left by 130.
  const float middle = (clearCache_->x + clearCache_->width()) / 2;
  contactId_->x -= middle;
  clearCache_->x -= middle;

  auto loading = Asset()->AddChild(create("LoadingText"));
  loading->y = -125;
  progress_ = loading->GetTextField("txt");
  SetProgress(0);
}

void StageLockFooterView::AddButtons() {
  auto add = [&](MovieClip& clip, const std::function<void()>& callback) {
    // Each button keeps its own copy of the callback, as the reference would not outlast this
    // call's arguments.
    AddDestroyableItem(std::make_shared<UIButtonSwf>(clip, [callback](UIButtonSwf&) {
      if (callback) callback();
    }));
  };
  add(*contactId_, contactCallback_);
  add(*clearCache_, cacheCallback_);
}

void StageLockFooterView::SetProgress(int progress) {
  if (progress_) progress_->SetText(std::to_string(progress));
}

void StageLockFooterView::Layout() {
  AppDisplayObjectContainer::Layout();
  Asset()->x = LayoutUtils::STAGE_W / 2;
  Asset()->y = LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
  LayoutUtils::ScaleToStageScale(*Asset());
}

void StageLockFooterView::Destroy() {
  // Comes first, so that Build cannot go on and add buttons to a view that is being taken down.
  EngineUtils::StopAsyncRoutine(building_);
  contactCallback_ = cacheCallback_ = nullptr;
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
