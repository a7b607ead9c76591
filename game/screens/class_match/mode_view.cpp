// One mode's page.
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/screens/class_match/plates.h"
#include "game/screens/class_match/top_view.h"
#include "game/services/assets/asset_name.h"
#include "game/ui/chrome/banner_images.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/selection/board_views.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/goods_thumbnails.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {
namespace {

using ChromeParts::ButtonOn, ChromeParts::Field, ChromeParts::Number, ChromeParts::Place;
using namespace CorvaneText;

constexpr int CENTRE = 1;
constexpr Vector2 RULE_PAGE_SIZE{758, 524};
// Multiplies the plate's colours to dim it under the padlock.
constexpr Color LOCKED_COLOR{0.6f, 0.6f, 0.6f, 1};

std::shared_ptr<MovieClip> Symbol(std::string_view name) {
  const auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::CLASSMATCH, name);
  // Keeps the clip from playing on by itself, so that its frame changes where the code calls
  // gotoAndStop.
  clip->StopAll();
  return clip;
}

// --- today's rules: two pages

class RulePage : public AppDisplayObjectContainer {
 protected:
  RulePage(std::string_view symbol, const IClassMatchRule& rule, const std::function<void()>& battleInfo)
      : AppDisplayObjectContainer(Symbol(symbol)) {
    const auto info = AsMovieClip(Asset(), "InfoButton");
    // A rule without a page hides the button, though the button is still made and bound.
    info->visible = !rule.RuleInfo.RuleUrl.empty();
    AddDestroyableItem(ButtonOn(*info, battleInfo));
  }
};

// Tells three states apart by LeaderUsageRate: unset means that there is nothing to show, an empty
// list that the rule is known but the usage is still being totalled, and a filled list gives the
// leaders.
class ClassMatchLeaderUsageInfoView : public RulePage {
 public:
  ClassMatchLeaderUsageInfoView(std::string_view symbol, const IClassMatchRule& rule,
                                const ClassMatchTopActions& actions)
      : RulePage(symbol, rule, actions.battleInfo) {
    if (!rule.LeaderUsageRate) {
      // Overrides the choice of RulePage, which goes by the URL alone.
      AsMovieClip(Asset(), "InfoButton")->visible = false;
      for (const char* place : {"Banner", "Leaders"})
        AddWords(*AsMovieClip(Asset(), place), "なし", ColorUtils::HexToColor(0xC5B593), 38, 40);
      return;
    }
    AddRule(rule.RuleInfo);
    if (rule.LeaderUsageRate->empty()) {
      AsMovieClip(Asset(), "Leaders")->AddChild(Symbol("TotalizationText"));
      return;
    }
    // Fills all five places. With three leaders, the last two get a null usage and so an empty
    // card, no ranking plate and a rate of 0%.
    for (std::size_t i = 0; i < LEADERS; ++i) {
      const bool exists = i < rule.LeaderUsageRate->size();
      AddLeader(static_cast<int>(i), exists ? &rule.LeaderUsageRate->at(i) : nullptr, actions);
    }
  }

 private:
  static constexpr std::size_t LEADERS = 5;
  static constexpr float RULE_WIDTH = 686, RULE_HEIGHT = 130;

  static void AddWords(DisplayObjectContainer& place, const std::string& words, const Color& color, float size,
                       float top) {
    Place(place, Field(FONT_MINCYO, color, size, CENTRE, RULE_WIDTH, words), 0, top);
  }

  void AddRule(const ClassMatchBattleRuleInfo& rule) {
    const auto place = AsMovieClip(Asset(), "Banner");
    // A banner image takes precedence; the text is drawn when no asset is named.
    if (!rule.RuleAsset.empty()) {
      const auto banner =
          place->AddChild(AddDestroyableItem(std::make_shared<BannerView>(&AssetNameTable::SeasonMatchRuleBanner)));
      return banner->Update(rule.RuleAsset, RULE_WIDTH, RULE_HEIGHT);
    }
    constexpr std::size_t SHORT = 10;
    const auto breaks = static_cast<std::size_t>(std::ranges::count(rule.RuleText, '\n'));
    // Line breaks do not count towards the length. Two lines of five letters make 11 units with
    // one break, so 10 remain, and the text is short: size 50, starting at 16. Twelve letters on
    // one line get size 38 and start at 40.
    const bool isShort = Utf16Length(rule.RuleText) - breaks <= SHORT;
    AddWords(*place, rule.RuleText, ColorUtils::HexToColor(0xFFF6E7), isShort ? 50 : 38, breaks > 0 ? 16 : 40);
  }

  void AddLeader(int index, const ClassMatchLeaderUsageRate* usage, const ClassMatchTopActions& actions) {
    const auto place = AsMovieClip(Asset(), "Leaders");
    const float left = 140.0f * static_cast<float>(index);
    // The handler is copied into the callback, since the card can be tapped after the reference to
    // actions has ended. The InvalidCard test keeps an empty place from answering.
    const auto thumbnail = AddDestroyableItem(CardThumbnailSwf::Create(
        [leader = actions.leader](CardThumbnailSwf& tapped) {
          if (!tapped.InvalidCard()) leader(tapped.Card);
        },
        false, false));
    Scale(*Place(*place, thumbnail, left + 4, 20), 0.55f);
    thumbnail->Update(usage ? usage->Card : nullptr, CardSort::GETTIME);
    if (usage) {
      const auto plate = Place(*place, Symbol("RankingPlate"), left);
      Place(*plate, Field(FONT_NUMBER, COLOR_BROWN_ULTRA_LIGHT, 32, CENTRE, 44, NumberText(index + 1)), 0, 2);
    }
    // Rate is already a percentage. Rounding to whole tenths first keeps both digits consistent:
    // 12.34 becomes 123 and reads 12.3%, while 0.04 becomes 0 and reads a plain 0%.
    const long tenths = usage ? std::lround(usage->Rate * 10) : 0;
    const std::string rate = tenths == 0 ? "0%" : NumberText(tenths / 10) + "." + NumberText(tenths % 10) + "%";
    AddDestroyableItem(
        Place(*place, Number(NumberStyle::GOLD100, 30, BitmapFontDisplay::Align::CENTER, rate), left + 64, 132));
  }
};

class ClassMatchDailyBattleInfoPlate : public RulePage {
 public:
  ClassMatchDailyBattleInfoPlate(const IClassMatchRule& rule, const ClassMatchTopActions& actions)
      : RulePage("DailyBattleInfoPlate", rule, actions.battleInfo) {
    // The board is optional, and its view is given null when the rule has none.
    AsMovieClip(Asset(), "Board")
        ->AddChild(AddDestroyableItem(std::make_shared<BattleBoardView>(rule.Board ? &*rule.Board : nullptr)));
    AsMovieClip(Asset(), "ElementCorrectionView")
        ->AddChild(
            AddDestroyableItem(std::make_shared<ElementCorrectionTableView>(rule.RuleInfo.ElementCorrection, 124, 48)));
    AsMovieClip(Asset(), "MaxCost")
        ->AddChild(AddDestroyableItem(
            Number(NumberStyle::SILVER100i, 54, BitmapFontDisplay::Align::CENTER, NumberText(rule.DeckCost))));
  }
};

}  // namespace

// --- the padlock

Task<> PlayUnlocking(std::shared_ptr<AppDisplayObjectContainer> lock) {
  co_await Delay(0.5f);
  // The inner asset is what shakes, so the burst added to the container later is not turned with
  // it.
  DisplayObject& padlock = *lock->Asset();
  // Sixteen swings of 0.03 seconds, about half a second in all, from 4.5 degrees to either side
  // down to 0, which leaves the padlock upright.
  for (const float degrees : {1.5f, 1.2f, 1.0f, 0.8f, 0.6f, 0.4f, 0.2f, 0.0f}) {
    for (const float side : {degrees, -degrees}) {
      padlock.rotation = 3 * side;
      co_await Delay(0.03f);
    }
  }
  const auto burst = lock->AddChild(Untouchable(Symbol("UnlockEffect")));
  AppDisplayObjectContainer::Scale(*burst, 0.3f);
  lock->ScaleTo(*burst, 2, 0.5f, 0, false, "easeOutExpo");
  lock->FadeOut(nullptr, 0.3f, 0.2f);
  // The scaling and the fade above are started without being awaited, so this wait lets them play
  // before the caller hides or removes the lock.
  co_await Delay(0.7f);
}

// --- the page

ClassMatchModeView::ClassMatchModeView(const ClassMatchTopModeUseCase& mode, int page, int rulePage,
                                       const Rectangle& rect, float paddingTop, float footerHeight,
                                       std::shared_ptr<ClassMatchPageManager> manager,
                                       const ClassMatchTopActions& actions, std::function<void()> changeMode)
    : page_(page), content_(std::make_shared<DisplayObjectContainer>()) {
  const float scale = LayoutUtils::CONTENT_SCALE();
  const ClassMatchStockReward& stock = mode.ClassMatchInfo.StockReward;
  // The running top edge of the next part, in unscaled units; the whole content is scaled once at
  // the end.
  float top = 0;
  // StockEvent is read without a test of its own, so IsStockEventDuration must imply that it is
  // set.
  if (mode.IsStockEventDuration && !mode.IsTotalization) {
    constexpr Vector2 BANNER{936, 216};
    const auto banner = AddDestroyableItem(std::make_shared<DurationBannerView>(BANNER, true, actions.banner));
    banner->Update(stock.StockEvent->Banner(), COLOR_YELLOW_BASIC);
    Place(*content_, banner, (LayoutUtils::PSD_W - BANNER.x) / 2, 10);
    top = BANNER.y + 25;
  }
  // Without a banner the next part starts at 500. With one, the plate starts at 216 + 25 = 241 and
  // the next part at 741.
  top = AddPlate(mode, actions, top);
  // While results are totalled, a notice stands in for the rules. rules_ then stays empty, which
  // CurrentRulePage reports as nullopt.
  if (mode.IsTotalization) {
    const auto notice = Place(*content_, Symbol("ClassMatchTotalizationView"), 0, top);
    AddDestroyableItem(
        ButtonOn(*notice->GetMovieClip("SeasonReportButton"), IsClassMatch() ? actions.report : actions.gloryReport));
    const auto other = notice->GetMovieClip("mode_btn");
    // Without a changeMode there is no other page to go to, so the button is hidden, and no side
    // bar is made below.
    other->visible = changeMode != nullptr;
    other->gotoAndStop(IsClassMatch() ? 1 : 2);
    AddDestroyableItem(ButtonOn(*other, changeMode));
  } else {
    AddRules(mode, rulePage, std::move(manager), actions, top);
  }
  // Added after the other parts, so that it lies above them.
  if (changeMode) sideBar_ = content_->AddChild(Untouchable(Symbol(IsClassMatch() ? "SeasonBar" : "GloryBar")));

  Scale(*content_, scale);
  // The footer's height is taken off except during totalization, when the view uses the full
  // rectangle.
  const float height = rect.height - (mode.IsTotalization ? 0 : footerHeight);
  const auto scroll = AddChild(
      AddDestroyableItem(std::make_shared<ScrollView>(rect.width, height, paddingTop > 0 ? paddingTop : 6 * scale)));
  scroll->AddItem(content_);
  // Measured once all parts are in place; anything added later would not count towards the
  // scrolling height.
  scroll->SetContentSize(rect.width, content_->height() + 20 * scale);
  scroll->SetScrollBarHidden(true);
}

float ClassMatchModeView::AddPlate(const ClassMatchTopModeUseCase& mode, const ClassMatchTopActions& actions,
                                   float top) {
  constexpr float HEIGHT = 500;
  if (IsClassMatch()) {
    plate_ =
        std::make_shared<ClassMatchInfoPlateView>(mode.ClassMatchInfo.Status, mode.IsTotalization, actions.ranking);
  } else {
    const GloryModePlateDTO plate(mode.ClassMatchInfo.Status, mode.ClassMatchInfo.GloryModeInfo, mode.IsTotalization);
    // Both members hold the same plate: plate_ serves the placing, tint and lock of either mode,
    // gloryPlate_ the later updates that only this type has.
    plate_ = gloryPlate_ = std::make_shared<GloryModeInfoPlateView>(plate, actions.gloryRanking);
  }
  Place(*content_, AddDestroyableItem(plate_), 10, top);
  // Needs the plate to have been placed, since AddLock derives the padlock's position from it.
  if (!IsClassMatch() && !mode.ClassMatchInfo.GloryModeInfo.IsJoined()) AddLock(actions.lockedMode);
  return top + HEIGHT;
}

void ClassMatchModeView::AddLock(std::function<void()> tapped) {
  // Tints the plate alone. The lock is its sibling in content_ and keeps its full colours.
  plate_->colorTransform = LOCKED_COLOR;
  lock_ = AddDestroyableItem(std::make_shared<AppDisplayObjectContainer>(Symbol("GloryLockView")));
  Place(*content_, lock_, plate_->x + plate_->width() / 2, plate_->y + 242);
  // StartUnlockAnimation passes null, as a lock about to vanish needs no tap.
  if (tapped) AddDestroyableItem(ButtonOn(*lock_->Asset(), std::move(tapped)));
}

void ClassMatchModeView::AddRules(const ClassMatchTopModeUseCase& mode, int rulePage,
                                  std::shared_ptr<ClassMatchPageManager> manager, const ClassMatchTopActions& actions,
                                  float top) {
  // The cast gives both arms the type of the interface, so that either mode's rule is bound by
  // reference.
  const IClassMatchRule& rule =
      IsClassMatch() ? static_cast<const IClassMatchRule&>(mode.ClassMatchInfo) : mode.ClassMatchInfo.GloryModeInfo;
  const std::vector<std::shared_ptr<AppDisplayObjectContainer>> pages{
      std::make_shared<ClassMatchLeaderUsageInfoView>(IsClassMatch() ? "LeaderUsageInfo" : "GloryModeLeaderUsageInfo",
                                                      rule, actions),
      std::make_shared<ClassMatchDailyBattleInfoPlate>(rule, actions)};
  rules_ = AddDestroyableItem(std::make_shared<ClassMatchPageView>(rulePage, pages, RULE_PAGE_SIZE, std::move(manager),
                                                                   RULE_PAGE_SIZE.y / 2, 0.7f));
  Place(*content_, rules_, 20, top);
  const auto side = Place(*content_, Symbol(IsClassMatch() ? "ClassMatchTopView" : "GloryModeTopView"), 790, top);
  AddStock(*side->GetMovieClip("StockPlate"), mode.ClassMatchInfo.StockReward);
  const auto report = AddDestroyableItem(
      ButtonOn(*side->GetMovieClip("SeasonReportButton"), IsClassMatch() ? actions.report : actions.gloryReport));
  // Changes the colour alone; the tap stays bound to the report action.
  if (!IsClassMatch() && !mode.ClassMatchInfo.GloryModeInfo.ExistsReport)
    report->UpdateNormalColor(UIButtonColor::DISABLED_COLOR);
}

// Shows as many rewards as the plate has places.
void ClassMatchModeView::AddStock(DisplayObjectContainer& plate, const ClassMatchStockReward& stock) {
  constexpr int PLACES = 7;
  constexpr float WIDTH = 78, HEIGHT = 83;
  // Nine remaining rewards fill seven places; a count of zero or less fills none.
  for (int i = 0; i < std::min(stock.RewardRestCount, PLACES); ++i) {
    const auto index = static_cast<std::size_t>(i);
    const auto& special = stock.SpecialRewards;
    std::shared_ptr<ThumbnailSwf> thumbnail;
    // The special list may be shorter than the count or have gaps. Such places show a star piece
    // instead.
    if (special && index < special->size() && special->at(index)) {
      const auto reward = std::make_shared<ClassMatchStockEventThumbnailSwf>();
      reward->Update(*special->at(index));
      thumbnail = reward;
      Scale(*thumbnail, WIDTH / 170);
    } else {
      thumbnail = SymbolThumbnailSwf::StarPiece(false);
      thumbnail->SetWidth(WIDTH);
      thumbnail->SetHeight(HEIGHT);
    }
    // The clips are numbered from 1, the rewards from 0.
    plate.GetMovieClip("Star" + NumberText(i + 1))->AddChild(AddDestroyableItem(thumbnail));
  }
}

std::optional<int> ClassMatchModeView::CurrentRulePage() const {
  return rules_ ? std::optional(rules_->CurrentPage()) : std::nullopt;
}

// Does nothing on the class match page, which has no glory plate.
void ClassMatchModeView::UpdateGloryModePlate(const ClassMatchTopModeUseCase& mode) {
  if (gloryPlate_)
    gloryPlate_->Update({mode.ClassMatchInfo.Status, mode.ClassMatchInfo.GloryModeInfo, mode.IsTotalization});
}

Task<> ClassMatchModeView::StartUnlockAnimation() {
  // A page built after the player joined has no lock, so one is put up, together with the tint,
  // just to be opened.
  if (!lock_) AddLock(nullptr);
  co_await PlayUnlocking(lock_);
  // Emptying lock_ lets a second run put up a new lock instead of animating the removed one.
  std::exchange(lock_, nullptr)->RemoveFromParent();
  plate_->colorTransform = {};
}

void ClassMatchModeView::HideSideBar() const {
  if (sideBar_) sideBar_->visible = false;
}

void ClassMatchModeView::ShowSideBar() {
  if (!sideBar_) return;
  // Made visible at alpha 0 first, so that the bar fades in from nothing instead of flashing up.
  sideBar_->visible = true;
  sideBar_->alpha = 0;
  FadeIn(sideBar_.get(), 0.2f, 0, true);
}

}  // namespace game
