/*
 * Turns the state of the shown mode into the frames, numbers and balloon of one footer clip. The
 * constructor binds the taps and makes the lasting parts. Update can then run as often as the mode
 * changes: it replaces the stamina number and the balloon, and sets frames, visibility and colour
 * on the rest. The unlock animation works on the same lock and start button, whose look the next
 * Update decides again.
 */
#include "game/screens/class_match/footer.h"

#include "game/base/view/layout_utils.h"
#include "game/screens/class_match/top_view.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// The zero cases come before relief: (0, true, true) gives the safty balloon, (5, true, true) the
// relief one, and (5, true, false) null.
std::shared_ptr<DisplayObject> CreateSeasonMatchBalloon(int stamina, bool isSaftyEnable, bool isReliefEnable) {
  if (stamina > 0 && !isReliefEnable) return nullptr;
  return Untouchable(BattleClip(stamina > 0     ? "ClassDownReliefBalloon"
                                : isSaftyEnable ? "StaminaZeroSaftyBalloon"
                                                : "StaminaZeroBalloon"));
}

GloryModeBattleStartFooter::GloryModeBattleStartFooter(std::function<void()> start, std::function<void()> deck,
                                                       std::function<void()> movePage)
    : AbstractFooterView(BattleClip("GloryBattleStartFooter", LinkageSWF::CLASSMATCH)),
      content_(AsMovieClip(Asset(), "content_mc")),
      deck_(content_->GetMovieClip("deck_btn")) {
  AddDestroyableItem(ChromeParts::ButtonOn(*deck_, std::move(deck)));
  startButton_ = AddDestroyableItem(ChromeParts::ButtonOn(*content_->GetMovieClip("battlestart_mc"), std::move(start)));
  AddDestroyableItem(ChromeParts::ButtonOn(*content_->GetMovieClip("page_mc"), std::move(movePage)));
  // Wrapped in a container of its own, because PlayUnlocking adds a burst to it and fades the
  // whole.
  lock_ =
      AddDestroyableItem(std::make_shared<AppDisplayObjectContainer>(Untouchable(content_->GetMovieClip("lock_mc"))));
  content_->AddChild(lock_);
  recommend_ = ChromeParts::Place(*content_, AddDestroyableItem(std::make_shared<RecommendRankLabel>()), 279, 14);
  Untouchable(recommend_);
  GloryModeBattleStartFooter::Layout();
}

void GloryModeBattleStartFooter::Layout() {
  const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  content_->x = (base_->width() - LayoutUtils::PSD_W) / 2;
  // Scaled before the position is set, since BaseHeight reads scaleX: at a scale of 0.5 the footer
  // counts as 113.5 high.
  Scale(*Asset(), rect.width / LayoutUtils::PSD_W);
  Asset()->x = (LayoutUtils::STAGE_W - base_->width() * Asset()->scaleX) / 2;
  Asset()->y = rect.y + rect.height + 1 - BaseHeight();
}

void GloryModeBattleStartFooter::Update(const ClassMatchTopModeUseCase& mode) {
  const int stamina = mode.Stamina();
  const bool isClassMatch = mode.IsClassMatchPage(), isLocked = mode.IsGloryModeLock();
  const bool isBattleTerm = mode.CurrentModeTerm() == BattleScheduleTerm::BATTLE;
  EndView(stamina_);
  stamina_ = ChromeParts::Place(*content_->GetMovieClip("num_guide"),
                                ChromeParts::Number(stamina == 0 ? NumberStyle::PINK100 : NumberStyle::LIGHTGREEN100,
                                                    40, BitmapFontDisplay::Align::CENTER, NumberText(stamina)));
  content_->GetMovieClip("staminaLabel_mc")->gotoAndStop(stamina == 0 ? 2 : 1);
  // The value of DeckKind serves as the frame number, so the enum and the clip must agree.
  deck_->gotoAndStop(static_cast<int>(isClassMatch ? DeckKind::CLASS_MATCH : DeckKind::GLORY_MODE));
  content_->GetMovieClip("page_mc")->gotoAndStop(isClassMatch ? 1 : 2);

  if (balloon_) balloon_->RemoveFromParent();
  const ClassMatchInfoModel& info = mode.ClassMatchInfo;
  balloon_ = isClassMatch               ? CreateSeasonMatchBalloon(stamina, info.SaftyEnable, info.ReliefEnable)
             : isLocked || isBattleTerm ? nullptr
                                        : Untouchable(BattleClip("GloryModeNoGameBalloon"));
  if (balloon_) ChromeParts::Place(*content_->GetMovieClip("zeroballoon_guide"), balloon_);

  lock_->visible = isLocked;
  // The label's rule and visibility are set before the title's frame and the button's colour,
  // which both read them.
  recommend_->Update(info.RecommendRule, true);
  recommend_->visible = mode.IsRecommendRankVisible();
  content_->GetMovieClip("battlestart_mc")
      ->GetMovieClip("title_mc")
      ->gotoAndStop(recommend_->visible && recommend_->HasRank() ? 2 : 1);
  const bool isDark = !isBattleTerm || isLocked || recommend_->visible;
  startButton_->UpdateNormalColor(isDark ? startButton_->DisabledColor : UIButtonColor::DEFAULT_COLOR);
}

Task<> GloryModeBattleStartFooter::StartUnlockAnimation() {
  lock_->visible = true;
  startButton_->UpdateNormalColor(startButton_->DisabledColor);
  co_await PlayUnlocking(lock_);
  lock_->visible = false;
  // PlayUnlocking leaves the lock faded out, so its alpha is restored for the next time it is
  // shown.
  lock_->alpha = 1;
}

void GloryModeBattleStartFooter::Destroy() {
  // The number is not registered as a destroyable item, because Update replaces it, so it is ended
  // by hand.
  EndView(stamina_);
  AbstractFooterView::Destroy();
}

}  // namespace game
