/*
 * Decides which panels follow an online battle and plays them one after another, each up to the
 * player's tap. Show loads the panels first, then has Pages choose them by mode and result, and
 * turns each page into a routine just when its turn comes. A page can carry dialogs that run after
 * its tap and before its panel is hidden. Three things are shared on the way: values_, whose
 * result may change in the middle of a series; usedTaps_, which tells new taps from those already
 * spent; and plate_, the one plate on the stage.
 */
#include "game/stage/results/versus_view.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/tween.h"
#include "game/battle/setup/reward_registry.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/results/class_panels.h"
#include "game/stage/results/growth_panels.h"
#include "game/stage/results/series_panels.h"
#include "game/stage/results/versus_panels.h"
#include "game/stage/sequence/routines.h"

namespace game {
namespace {

// The area for a panel's content ends 285 above the bottom if another page follows; on the last
// page it ends 110 above the back button.
constexpr float TOP = CanvasHeaderDisplay::HEIGHT + 50, BOTTOM_BEFORE_MORE = 285, ABOVE_BAR = 110;

bool IsDecided(BattleResult result) {
  return result == BattleResult::WIN || result == BattleResult::LOSE;
}

}  // namespace

// A panel with what it shows. One whose panel is absent is left out.
struct ResultView::Page {
  // The panel is looked up anew at each use and not stored in the page. The show function doesn't
  // test the result, so a page whose panel is absent has to be dropped before it is played.
  template <class Panel, class Fill>
  static Page Of(Fill show, bool ignoresTaps = false) {
    return {[]() -> ResultPanel* { return ThePanel<Panel>(); }, [show] { return show(*ThePanel<Panel>()); },
            ignoresTaps, nullptr};
  }

  ResultPanel* (*panel)();
  std::function<Routine2Ptr()> show;
  bool ignoresTaps;                    // until it has shown all
  std::function<Routine2Ptr()> after;  // dialogs that follow a tap on it
};

std::shared_ptr<ResultView> ResultView::Create(VersusResult values, const RewardRegistry& registry,
                                               ResultActions actions) {
  // The view is put on the display list as a shared pointer, which doesn't exist yet inside the
  // constructor, hence this separate step.
  const auto view = std::make_shared<ResultView>(std::move(values), registry, std::move(actions));
  SwfUtils::AddToDisplayList(view)->AddNavigationBar();
  return view;
}

ResultView::ResultView(VersusResult values, const RewardRegistry& registry, ResultActions actions)
    : ResultScreen(std::move(actions)),
      values_(std::move(values)),
      rankUpInfo_(registry.RankUpInfo),
      recommendContents_(registry.RecommendContents),
      usedTaps_(TouchDetector::Taps()) {
  ShowHeader(values_.result);
}

void ResultView::ShowHeader(BattleResult result) const {
  using Frame = CanvasHeaderDisplay::Frame;
  // The cast relies on win and defeat having the same numbers in both enums; other results don't
  // go through it and get the NOGAME frame.
  ShowResultFrame(BattleResultViewContext::PvP, IsDecided(result) ? static_cast<Frame>(result) : Frame::NOGAME, "",
                  {.result = result, .readyType = values_.readyType, .isPvP = true});
}

Routine2Ptr ResultView::Show() {
  const auto showPages = [this] {
    std::vector<Page> pages = Pages();
    // Done before the last page is determined, so that an absent panel can't be taken for the last
    // one and leave the visible one without its back button margin.
    std::erase_if(pages, [](const Page& page) { return !page.panel(); });
    const Routine2Ptr all = Routine2::Serial();
    for (const Page& page : pages)
      all->Add(Lazy([this, page, isLast = &page == &pages.back()] { return ShowPage(page, isLast); }));
    return Routine2::Parallel(ShowContainer(), all);
  };
  // Pages asks which panels exist, so it has to wait for the loading. While the series goes on,
  // there is no back button.
  return Routine2::Serial(Lazy(InitializeVersusPanels), Lazy(showPages), GoesOn() ? Routine2::Empty() : ShowBackBtn());
}

// A series has its own order of pages. Otherwise the opponent comes first, then what belongs to
// the mode, then the experience. An undecided battle ends after the opponent, or after the points
// in a CB battle that is no Skarvel round.
std::vector<ResultView::Page> ResultView::Pages() {
  std::vector<Page> pages;
  if (values_.series) {
    AddSeriesPages(pages);
    return pages;
  }
  pages.push_back(OpponentPage());
  const bool isSkarvel = PvPReadyDefinitionExtentions::IsSkarvelRound(values_.readyType);
  if (!isSkarvel && values_.type == PvPType::CB) pages.push_back(PointPage());
  if (!IsDecided(values_.result)) return pages;
  if (isSkarvel) {
    pages.push_back(PointPage());
  } else if (values_.type == PvPType::COLOSSEUM) {
    AddColosseumPages(pages);
  } else if (values_.type == PvPType::CUP) {
    pages.push_back(PointPage());
    if (values_.result == BattleResult::WIN) AddRewardPages(pages);
  } else if (values_.glory || values_.classProgress) {
    AddClassMatchPages(pages);
  } else {
    if (actions_.createCampaignPlate)
      pages.back().after = [this, opponent = pages.back().panel] { return ShowCampaignPlate(*opponent()); };
    return pages;
  }
  AddExpPage(pages);
  return pages;
}

// Has to be called last: ShowRankup hides this page's panel and lays out the next one as the final
// page. At the highest rank nothing is added.
void ResultView::AddExpPage(std::vector<Page>& pages) {
  if (!rankUpInfo_ || rankUpInfo_->IsMaxRank()) return;
  pages.push_back(Page::Of<ExpUpView>([this](ExpUpView& panel) {
    panel.Build(*rankUpInfo_);
    // The check for a new rank is lazy, so the second panel isn't built until the experience has
    // been counted.
    return Routine2::Serial(panel.Show(), panel.ExpTask(false), Lazy([this] { return ShowRankup(); }));
  }));
}

// A game that was drawn can end a series that is decided.
void ResultView::AddSeriesPages(std::vector<Page>& pages) {
  const SeriesStanding& series = *values_.series;
  const bool isClosed = series.finalResult != BattleResult::UNKNOWN;
  const bool isVoid = series.finalResult == BattleResult::NOGAME;
  // For a void series the opponent leads; in the other cases he comes after the games, and between
  // two rounds he is left out.
  if (isVoid) pages.push_back(OpponentPage());
  if (series.isBestOfThree) {
    Page games = Page::Of<BO3ResultView>([this](auto& panel) { return panel.Show(*values_.series); }, true);
    // The outcome is told after the games if there is something to explain or if the series ended
    // differently from its last game, such as a drawn game in a series that was won.
    if (actions_.explainSeries || (isClosed && values_.result != series.finalResult))
      games.after = [this] { return TellOutcome(); };
    pages.push_back(std::move(games));
  }
  if (series.hasNextRound) return AddChallengePages(pages);
  if (isVoid) return AddExpPage(pages);

  pages.push_back(OpponentPage());
  const bool isOfChampionship = values_.readyType == PvPReadyType::L3;
  if (isClosed && isOfChampionship) pages.push_back(PointPage());
  // After a best of three the rating is shown if it has moved, so 1500 before and after adds no
  // page; a closed series of another kind shows it in either case. The championship shows points
  // instead.
  if (isClosed && !isOfChampionship && (!series.isBestOfThree || series.ratingBefore != series.ratingAfter)) {
    pages.push_back(Page::Of<RoyalBattleResultRateView>(
        [this](auto& panel) { return panel.Show(values_.series->ratingBefore, values_.series->ratingAfter); }, true));
  }
  AddChallengePages(pages);
  AddExpPage(pages);
}

// From here on the series counts, and no longer its last game.
Routine2Ptr ResultView::TellOutcome() {
  const auto explain = actions_.explainSeries;
  return Routine2::Serial(explain ? WaitForPlayer(Hosted(explain())) : Routine2::Empty(),
                          Func([this] { ShowHeader(values_.result = values_.series->finalResult); }));
}

void ResultView::AddChallengePages(std::vector<Page>& pages) {
  if (values_.clearChallenges.empty()) return;
  pages.push_back(
      Page::Of<ClearChallengesView>([this](auto& panel) { return panel.Show(values_.clearChallenges, actions_); }));
}

ResultView::Page ResultView::OpponentPage() {
  // The profile needs both the callback that makes its card and its panel; if either is missing,
  // the plain plate is used.
  if (actions_.createOpponentCard && ThePanel<OpponentProfileView>())
    return Page::Of<OpponentProfileView>([this](auto& panel) { return panel.Show(values_.result, actions_); });
  return Page::Of<OpponentView>([this](OpponentView& panel) { return panel.Show(values_, actions_); });
}

// In a colosseum the numbers start 0.2 seconds later, and a tap during the counting is kept as the
// tap for going on.
ResultView::Page ResultView::PointPage() {
  const bool isOfColosseum = values_.type == PvPType::COLOSSEUM;
  return Page::Of<PointView>(
      [this, isOfColosseum](PointView& panel) {
        return panel.Show(values_.result, values_.points, isOfColosseum ? 0.2f : 0);
      },
      !isOfColosseum);
}

// Requires values_.classProgress. One generic function serves both panels, as they differ in type
// but are shown with the same values.
ResultView::Page ResultView::ClassPage() {
  const auto show = [this](auto& panel) {
    const Routine2Ptr all = Routine2::Serial(panel.Show(*values_.classProgress));
    // Noted after the panel has shown the change, and just for a rise: from class 3 to 4 Change()
    // is 1, while 0 or a fall notes nothing.
    if (values_.classProgress->Change() > 0 && actions_.noteClassUp) all->Add(Func(actions_.noteClassUp));
    return all;
  };
  Page page = values_.classProgress->promotion ? Page::Of<PromotionalMatchInfoView>(show, true)
                                               : Page::Of<ClassInfoView>(show, true);
  if (actions_.showClassUpRewards) page.after = [this] { return WaitForPlayer(Hosted(actions_.showClassUpRewards())); };
  return page;
}

// The plate takes the opponent's place.
Routine2Ptr ResultView::ShowCampaignPlate(ResultPanel& before) {
  const auto locate = [] { return Vector2{LayoutUtils::STAGE_W / 2, LayoutUtils::STAGE_H / 2}; };
  const auto hideFrame = [] {
    if (auto* background = CanvasBackgroundDisplay::Instance()) background->HideFrame();
  };
  return Routine2::Serial(before.Hide(), Func(hideFrame), PlayRewardSound(),
                          ShowPlate(actions_.createCampaignPlate, locate));
}

Routine2Ptr ResultView::PlayRewardSound() const {
  return PlaySound(values_.isLastEventBattle ? SE::COLOSSEUM_GOT1 : SE::COLOSSEUM_GOT2);
}

// Without a callback there is no plate and nothing to wait for. Otherwise it is made when the
// routine reaches it, and its place is asked for at that moment, after the panel has been filled.
Routine2Ptr ResultView::ShowPlate(std::function<ResultActions::Part()> create, std::function<Vector2()> locate) {
  if (!create) return Routine2::Empty();
  return Lazy([this, create = std::move(create), locate = std::move(locate)] {
    plate_ = AddChild(create());
    const Vector2 middle = locate();
    plate_->x = middle.x;
    plate_->y = middle.y;
    return ScalePlate(0.001f, 1, 0.4f, Easing::easeOutBack);
  });
}

Routine2Ptr ResultView::HidePlate() {
  // ShowPage builds this routine before the page's plate exists, so the test has to wait until it
  // runs. A page without a plate passes through at once.
  return Lazy([this] {
    if (!plate_) return Routine2::Empty();
    return Routine2::Serial(ScalePlate(1, 0.001f, 0.2f, Easing::easeInExpo), Func([this] { DestroyPlate(); }));
  });
}

Routine2Ptr ResultView::ScalePlate(float from, float to, float seconds, Easing easing) const {
  // The function holds its own pointer to the plate, so the tween doesn't depend on the member.
  // The first scale is set at once, before the tween's first step, so the plate isn't seen at full
  // size.
  const auto scale = [plate = plate_](float value) { plate->scaleX = plate->scaleY = value; };
  scale(from);
  return Tween::Create(from, to, seconds, 0, easing)->OnUpdate(scale)->ToRoutine();
}

// Can be called at any time, as it does nothing without a plate and clears the pointer afterwards:
// both HidePlate and Destroy rely on that.
void ResultView::DestroyPlate() {
  if (!plate_) return;
  if (actions_.destroy) actions_.destroy(plate_);
  plate_->RemoveFromParent();
  plate_ = nullptr;
}

void ResultView::Destroy() {
  DestroyPlate();
  ResultScreen::Destroy();
}

// Behind the last panel of the mode.
Routine2Ptr ResultView::ShowModeRewards() {
  const Routine2Ptr all = Routine2::Serial();
  if (actions_.showMasteryRewards) all->Add(WaitForPlayer(Hosted(actions_.showMasteryRewards())));
  auto* logo = ThePanel<PromotionalMatchStartLogoView>();
  if (logo && values_.classProgress && values_.classProgress->promotionBegins) all->Add(logo->Show());
  if (actions_.showStockRewards) all->Add(WaitForPlayer(Hosted(actions_.showStockRewards())));
  return all;
}

// Glory takes precedence over class progress. A promotion game has no page of points, and in the
// top class the class page is left out unless the player falls.
void ResultView::AddClassMatchPages(std::vector<Page>& pages) {
  const auto showGlory = [this](auto& panel) { return panel.Show(*values_.glory); };
  if (values_.glory) {
    pages.push_back(Page::Of<GloryModeResultView>(showGlory, true));
    if (values_.glory->IsLastGame) pages.push_back(Page::Of<GloryModePointView>(showGlory, true));
  } else {
    const std::optional<ClassProgress>& progress = values_.classProgress;
    const bool isForPromotion = progress && progress->promotion;
    const bool isInTopClass = progress && DisplayTitleDefinition::IsDiamondMaster(progress->before.id);
    if (!isForPromotion) pages.push_back(PointPage());
    if (progress && (!isInTopClass || progress->Change() < 0)) pages.push_back(ClassPage());
  }
  const auto hasGrown = [](const DeckMastery& mastery) { return mastery.after > mastery.before; };
  if (values_.masteries && std::ranges::any_of(*values_.masteries, hasGrown))
    pages.push_back(Page::Of<AkashiView>([this](auto& panel) { return panel.Show(*values_.masteries); }, true));

  // Absent panels are dropped here already, because the rewards are hung on the last page; on an
  // absent one they would vanish together with it in Show.
  std::erase_if(pages, [](const Page& page) { return !page.panel(); });
  const bool promotionBegins = values_.classProgress && values_.classProgress->promotionBegins;
  if (pages.empty() || (!actions_.showMasteryRewards && !actions_.showStockRewards && !promotionBegins)) return;
  // What the page already had to follow it, such as the rewards for a new class, is kept and runs
  // first. The mode's rewards are lazy since their callbacks are called while that routine is
  // built.
  pages.back().after = [this, before = pages.back().after] {
    return Routine2::Serial(before ? before() : Routine2::Empty(), Lazy([this] { return ShowModeRewards(); }));
  };
}

void ResultView::AddRewardPages(std::vector<Page>& pages) {
  // Each reward gets its own page on the same panel, which is hidden and filled again in between.
  // Points are capped for display, so 120000 reads 99999pt.
  for (const ImmutableRewardModel& reward : values_.rewards) {
    const std::string reached = values_.isPointColosseum
                                    ? NumberText(std::min<std::int64_t>(reward.NeedPoint, 99999)) + "pt"
                                    : NumberText(values_.eventWinCount) + "勝";
    pages.push_back(Page::Of<RewardsView>([this, reached, reward](RewardsView& panel) {
      const auto create = [draw = actions_.createRewardPlate, reward] { return draw(reward); };
      return Routine2::Parallel(PlayRewardSound(), panel.Show(reached),
                                ShowPlate(actions_.createRewardPlate ? create : std::function<ResultActions::Part()>(),
                                          [&panel] { return panel.PlateLocation(); }));
    }));
  }
}

void ResultView::AddColosseumPages(std::vector<Page>& pages) {
  // With points, both pages come after a defeat too; otherwise the number of wins is shown after a
  // win alone.
  if (values_.isPointColosseum) {
    pages.push_back(PointPage());
    pages.push_back(
        Page::Of<AccumulativePointView>([this](auto& panel) { return panel.Show(values_.accumulativePoint); }));
  } else if (values_.result == BattleResult::WIN) {
    pages.push_back(Page::Of<WinCountView>([this](auto& panel) { return panel.Show(values_.eventWinCount); }));
  }
  AddRewardPages(pages);
  AddChallengePages(pages);
  if (!values_.rewardTags.empty())
    pages.push_back(Page::Of<RewardTagsView>([this](auto& panel) { return panel.Show(values_.rewardTags, actions_); }));
}

// The order is: area, filling and showing, tap, dialogs, hiding. The last page waits for a tap
// just if something follows it, and its panel stays on the screen.
Routine2Ptr ResultView::ShowPage(const Page& page, bool isLast) {
  ResultPanel* panel = page.panel();
  if (!panel) return Routine2::Empty();
  panel->SetContentArea(TOP, isLast ? BackButtonView::InstanceHeight() + ABOVE_BAR : BOTTOM_BEFORE_MORE);
  const Routine2Ptr all = Routine2::Serial(page.show());
  // Taps made during the show are marked as spent, so the page waits for a new one.
  if (page.ignoresTaps) all->Add(Func([this] { usedTaps_ = TouchDetector::Taps(); }));
  if (!isLast || page.after) all->Add(WaitTap(*panel));
  if (page.after) all->Add(Lazy(page.after));
  if (!isLast) all->Add(Routine2::Parallel(panel->Hide(), HidePlate()));
  return all;
}

// Between two games of a series the opponent is not kept waiting.
Routine2Ptr ResultView::WaitTap(ResultPanel& panel) {
  constexpr float SECONDS_BETWEEN_GAMES = 1.5f;
  const Routine2Ptr tap = panel.WaitTap(GoesOn() ? std::optional(SECONDS_BETWEEN_GAMES) : std::nullopt);
  return Routine2::Serial(
      Lazy([this, wait = tap] { return usedTaps_ == TouchDetector::Taps() ? wait : Routine2::Empty(); }),
      Func([this] { usedTaps_ = TouchDetector::Taps(); }));
}

Routine2Ptr ResultView::ShowRankup() {
  auto* exp = ThePanel<ExpUpView>();
  auto* rank = ThePanel<RankUpView>();
  // Without a new rank, or without either panel, the experience stays as the last panel. The
  // information itself needs no test, since AddExpPage adds the page just when it exists.
  if (!exp || !rank || !rankUpInfo_->DidRankUp()) return Routine2::Empty();
  rank->SetContentArea(TOP, BackButtonView::InstanceHeight() + ABOVE_BAR);
  rank->Build(*rankUpInfo_);
  return Routine2::Serial(exp->Hide(), rank->Show(), rank->ExecTask(false, recommendContents_, actions_));
}

}  // namespace game
