/*
 * Builds the top of the season match as one or two mode pages with a footer over them, and passes
 * turns of the page back to its owner. With a glory mode, both pages sit in a pager and share one
 * footer that knows both modes; without it, the class match page stands alone. Which of these
 * parts exist is settled in the constructor, and the other methods go by the null pointers it
 * leaves. The view keeps no mode of its own, so the owner has to hand it in for each update.
 */
#include "game/screens/class_match/top_view.h"

#include "game/base/view/layout_utils.h"
#include "game/screens/class_match/footer.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_plates.h"

namespace game {

ClassMatchTopView::ClassMatchTopView(const ClassMatchTopModeUseCase& mode, const Pages& pages, float paddingTop,
                                     const ClassMatchTopActions& actions) {
  AddAsset();
  using Mode = ClassMatchTopModeUseCase;
  const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  const float scale = LayoutUtils::CONTENT_SCALE(), footerHeight = BattleStartFooterView::PSD_FOOTER_HEIGHT * scale;
  const auto manager = std::make_shared<ClassMatchPageManager>();
  const bool hasGloryMode = mode.GloryModePageExists();
  // Without a glory mode there is nothing to switch to, so the page gets an empty function.
  const std::function<void()> other = hasGloryMode ? [this] { SwitchMode(); } : std::function<void()>();
  classMatch_ = std::make_shared<ClassMatchModeView>(mode, Mode::CLASS_MATCH_PAGE, pages.rule, rect, paddingTop,
                                                     footerHeight, manager, actions, other);
  if (hasGloryMode) {
    gloryMode_ = std::make_shared<ClassMatchModeView>(mode, Mode::GLORY_MODE_PAGE, pages.gloryRule, rect, paddingTop,
                                                      footerHeight, manager, actions, other);
    const std::vector<std::shared_ptr<AppDisplayObjectContainer>> views{classMatch_, gloryMode_};
    pager_ = AddDestroyableItem(std::make_shared<ClassMatchPageView>(
        mode.Page(), views, Vector2{rect.width, rect.height}, manager, 500 * scale, scale));
    pager_->ChangePageCallback = actions.pageChanged;
    // Both side bars are hidden while the pages move, and the one belonging to the page that comes
    // to rest is shown again.
    pager_->MovingCallback = [this] {
      classMatch_->HideSideBar();
      gloryMode_->HideSideBar();
    };
    pager_->SlideCompleteCallback = [this](int page) {
      (page == Mode::CLASS_MATCH_PAGE ? classMatch_ : gloryMode_)->ShowSideBar();
      // The callback is copied before the call, because it may clear the member while it runs, as
      // the controller's hint does.
      if (const auto callback = SlideCompleteCallback) callback(page);
    };
    ChromeParts::Place(*Asset(), pager_, rect.x, rect.y);
  } else {
    ChromeParts::Place(*Asset(), AddDestroyableItem(classMatch_), rect.x, rect.y);
  }
  // While the season is being totalled there is no footer, so no battle can be started from here.
  // Both footer pointers stay null.
  if (mode.IsTotalization) return;
  if (hasGloryMode) {
    gloryFooter_ = Asset()->AddChild(
        AddDestroyableItem(std::make_shared<GloryModeBattleStartFooter>(actions.start, actions.deck, other)));
  } else {
    footer_ = Asset()->AddChild(AddDestroyableItem(
        std::make_shared<BattleStartFooterView>(DeckKind::CLASS_MATCH, actions.deck, actions.start, true)));
    footer_->UpdateRecommendRank(mode.ClassMatchInfo.RecommendRule);
  }
  UpdateFooter(mode);
}

std::optional<int> ClassMatchTopView::CurrentGloryRulePage() const {
  return gloryMode_ ? gloryMode_->CurrentRulePage() : std::nullopt;
}

std::optional<int> ClassMatchTopView::CurrentTopPage() const {
  return pager_ ? std::optional(pager_->CurrentPage()) : std::nullopt;
}

void ClassMatchTopView::ChangeMode(int page) {
  // Without a pager, or with the page already showing, nothing moves. The side bars must then stay
  // visible, as no slide would bring them back.
  if (!pager_ || page == pager_->CurrentPage()) return;
  // The side bars are hidden here by hand, before the pager is told to turn.
  pager_->MovingCallback();
  pager_->ChangePage(page);
}

void ClassMatchTopView::SwitchMode() {
  using Mode = ClassMatchTopModeUseCase;
  if (pager_)
    ChangeMode(pager_->CurrentPage() == Mode::CLASS_MATCH_PAGE ? Mode::GLORY_MODE_PAGE : Mode::CLASS_MATCH_PAGE);
}

void ClassMatchTopView::UpdateFooter(const ClassMatchTopModeUseCase& mode) {
  // At most one of the two footers exists. The one for both modes works everything out from the
  // mode, while the plain one is fed its stamina and balloon below.
  if (gloryFooter_) gloryFooter_->Update(mode);
  if (!footer_) return;
  const ClassMatchInfoModel& info = mode.ClassMatchInfo;
  footer_->Update(mode.Stamina(), 0);
  footer_->UpdateBalloon(CreateSeasonMatchBalloon(mode.Stamina(), info.SaftyEnable, info.ReliefEnable));
}

void ClassMatchTopView::UpdateGloryModePlate(const ClassMatchTopModeUseCase& mode) {
  if (gloryMode_) gloryMode_->UpdateGloryModePlate(mode);
}

Task<> ClassMatchTopView::StartUnlockAnimation(const ClassMatchTopModeUseCase& mode) {
  if (!gloryMode_) co_return;
  Task<> page = gloryMode_->StartUnlockAnimation();
  if (gloryFooter_) {
    Task<> footer = gloryFooter_->StartUnlockAnimation();
    // Waits for page and footer together, so the footer is not refreshed below until both padlocks
    // are done.
    co_await WhenAll(page, footer);
  } else {
    co_await page;
  }
  UpdateFooter(mode);
}

}  // namespace game
