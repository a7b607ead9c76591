/*
 * Builds the boards of the login bonuses and the list of pages that present them. LoginBonusPages
 * picks from the answer what is to be shown and returns a factory for each board, so that a board
 * is built only when its turn comes. Its constructor fills the artwork with cells, and AddReward
 * notes the one being handed out in active_ and hides its thumbnail. Show then fades the board in,
 * and when that is done it calls Attention, which brings the thumbnail out, and adds the button
 * that reports the tap. The factories refer to the list they were made from, so it must outlive
 * them.
 */
#include "game/screens/login_bonus/login_bonus_views.h"

#include <algorithm>

#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

using ChromeParts::Place;
using enum LoginBonusItemStatus;

namespace {

std::shared_ptr<MovieClip> BonusClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::LOGIN_BONUS, symbol);
}

// Turns a level from 0 to 255 into three equal channels from 0 to 1, opaque: 76 gives about 0.3 in
// each.
constexpr Color Gray(int level) {
  return {static_cast<float>(level) / 255.0f, static_cast<float>(level) / 255.0f, static_cast<float>(level) / 255.0f,
          1};
}

}  // namespace

// The reward of one day on its plate: received, being handed out, or still to come.
class LoginBonusRewardCell : public AppDisplayObjectContainer {
 public:
  // Day 0 has no number.
  LoginBonusRewardCell(std::shared_ptr<MovieClip> clip, int day, const LoginBonusRewardModel& row,
                       LoginBonusItemStatus status, float scale)
      : AppDisplayObjectContainer(std::move(clip)),
        base_(Asset()->FindMovieClip("Base_mc")),
        day_(Asset()->FindMovieClip("day_mc")),
        scale_(scale) {
    // This clip marks the middle of the reward. Its position is needed even when ShowPickup hides
    // it, since the thumbnail and the stamp are both placed by it.
    const auto flash = AsMovieClip(Asset(), "GetFlashView");
    if (day_) ShowDay(day, status);
    // A pickup blinks only while it is still to come; once it is received or being handed out the
    // flash is hidden.
    ShowPickup(flash, row.IsPickup && status == STILL);

    thumbnail_ = AddDestroyableItem(std::make_shared<RewardThumbnailSwf>(true, false, false));
    Scale(*thumbnail_, scale);
    // Half the scaled side, so that the thumbnail's middle lies on the flash: at a scale of 0.84
    // it starts 0.42 of BASE_SIZE to the left of it and above it.
    const float corner = RewardThumbnailSwf::BASE_SIZE * scale / 2;
    Place(*Asset(), thumbnail_, flash->x - corner, flash->y - corner);
    thumbnail_->Update(row.Reward);
    thumbnail_->Lock(true);
    // Only a received day goes on from here: its thumbnail is greyed and the stamp laid over it.
    if (status != END) return;
    thumbnail_->colorTransform = Gray(76);
    const auto received = Place(*Asset(), BonusClip("RewardAcquired"), flash->x, flash->y - 3);
    Scale(*received, 1.1f * scale);
  }

  // AddReward calls this for the active cell alone. The thumbnail stays unseen until Attention
  // fades it in, so a cell that waits must also get its attention.
  void Wait() { thumbnail_->alpha = 0; }  // for its attention
  void Darken() { colorTransform = Gray(137); }

  // Fades in the plate and the thumbnail, turns the number pink and lifts the thumbnail; `then`
  // hangs on the lift. The rise follows the cell's scale, 25.2 at 0.84, and counts from where the
  // thumbnail is now, so a second call would lift it further.
  void Attention(std::function<void()> then = nullptr) {
    constexpr float RISE = 30;
    constexpr Color PINK{120 / 255.0f, 0, 56 / 255.0f, 1};
    if (base_) FadeIn(base_.get(), 0.1f);
    if (day_) ColorTo(*day_, PINK, 0.3f);
    FadeIn(thumbnail_.get(), 0.1f, 0.3f);
    MoveTo(thumbnail_->x, thumbnail_->y - RISE * scale_, 0.4f, thumbnail_.get(), 0.4f, false, "easeOutElastic")
        ->OnComplete(std::move(then));
  }

 private:
  // The frames of the number follow the days, so day 3 stops at frame 3. The number is black for a
  // day to come, grey for a received one, and half transparent for the active one until Attention
  // colours it. The plate has frame 1 for days to come and frame 2 for the other two states.
  void ShowDay(int day, LoginBonusItemStatus status) {
    day_->visible = day > 0;
    day_->gotoAndStop(day);
    day_->colorTransform = status == STILL ? Gray(0) : status == END ? Gray(137) : Gray(0).WithAlpha(0.5f);
    if (!base_) return;
    base_->gotoAndStop(status == STILL ? 1 : 2);
    // Attention fades this plate in together with the reward.
    if (status == ACTIVE) base_->alpha = 0;
  }

  static void ShowPickup(const std::shared_ptr<MovieClip>& flash, bool isShown) {
    constexpr float FRAME_RATE = 30;
    flash->visible = isShown;
    if (isShown) BlinkView::LoopFrame(*flash, FRAME_RATE);
  }

  // Either is null if the artwork lacks it, so each use is behind a test. Without a number ShowDay
  // is not called, and the plate then keeps the frame it has.
  const std::shared_ptr<MovieClip> base_, day_;
  const float scale_;
  std::shared_ptr<RewardThumbnailSwf> thumbnail_;
};

// --- What all boards share

LoginBonusView::LoginBonusView(std::string_view symbol, const std::string& bannerUrl)
    : AppDisplayObjectContainer(BonusClip(symbol)) {
  // Without an address no banner is made, and the board shows just its own artwork there.
  if (bannerUrl.empty()) return;
  const auto banner = std::make_shared<DurationBannerView>(Vector2{908, 203}, false, nullptr);
  Place(*Asset(), AddDestroyableItem(banner), 50, 49);
  banner->Update({.BannerUrl = bannerUrl}, {});
}

// Clips beyond the last row are hidden and get no cell: seven clips and five rows give five cells.
// `lastScale` belongs to the clip numbered `days`, not to the last row. Callers take cell i for
// row i, which holds as long as the artwork has no gap in its numbers.
std::vector<std::shared_ptr<LoginBonusRewardCell>> LoginBonusView::AddRewards(DisplayObjectContainer& place,
                                                                              const LoginBonusModel& bonus, int days,
                                                                              float scale, float lastScale) {
  std::vector<std::shared_ptr<LoginBonusRewardCell>> cells;
  for (int day = 1; day <= days; ++day) {
    const auto clip = place.FindMovieClip("Day" + NumberText(day));
    if (!clip) continue;
    clip->visible = day <= std::ssize(bonus.Rewards);
    if (clip->visible) cells.push_back(AddReward(clip, bonus, day - 1, day == days ? lastScale : scale));
  }
  return cells;
}

// `row` counts from 0, the day on the plate from 1. A row outside the rewards makes at() throw.
// The cell is hung into the container that held the clip, which is why the parent is read before
// the cell is built around it.
std::shared_ptr<LoginBonusRewardCell> LoginBonusView::AddReward(const std::shared_ptr<MovieClip>& clip,
                                                                const LoginBonusModel& bonus, int row, float scale) {
  const LoginBonusItemStatus status = bonus.GetStatus(row);
  DisplayObjectContainer* place = clip->parent();
  const auto cell = AddDestroyableItem(std::make_shared<LoginBonusRewardCell>(
      clip, row + 1, bonus.Rewards.at(static_cast<std::size_t>(row)), status, scale));
  place->AddChild(cell);
  // There is room for one active cell. With a second, the first would be forgotten here and its
  // thumbnail would stay hidden.
  if (status == ACTIVE) {
    active_ = cell;
    cell->Wait();
  }
  return cell;
}

// The text is centred within the rectangle's width; the height is not used.
void LoginBonusView::AddText(const char* font, const Color& color, float size, Rectangle place,
                             const std::string& text) {
  const auto field = ChromeParts::Field(font, color, size, TextFormat::CENTER, place.width, text);
  Place(*Asset(), field, place.x, place.y);
}

// The scale comes first, because the centring uses the size that it leaves.
void LoginBonusView::Layout() {
  LayoutUtils::ScaleToStageScale(*Asset());
  Asset()->x = (LayoutUtils::STAGE_W - Asset()->width()) / 2;
  Asset()->y = (LayoutUtils::STAGE_H - Asset()->height()) / 2;
}

// The board starts 30 below its resting place, transparent, and rises while it fades in. Layout
// must come first, as it sets that place, and AddHint before the shift, as it measures from the
// board's position; otherwise the hint would sit 30 too low.
void LoginBonusView::Show(std::function<void()> closed) {
  Layout();
  AddHint();
  const float rest = Asset()->y;
  Asset()->alpha = 0;
  Asset()->y = rest + 30;
  MoveTo(Asset()->x, rest, 0.4f, Asset().get());
  AudioManager::PlayAudioEvent(SE::TAP_SUBMIT);
  FadeIn(Asset().get(), 0.2f)->OnComplete([this, closed = std::move(closed)] {
    Attention();
    const auto tapped = [this, closed](UIButtonSwf&) {
      visible = false;
      closed();
    };
    AddChildAt(std::make_shared<BackgroundView>(0.0f), 0);  // a tap beside the board counts, too
    // The button covers this whole view, with the backdrop just added behind the board. As it is
    // made only after the fade, a tap during the opening closes nothing.
    button_ = AddDestroyableItem(std::make_shared<UIButtonSwf>(*this, tapped));
    button_->SeClickEnabled = "";
    button_->PressedColor = UIButtonColor::DEFAULT_COLOR;
  });
}

// Below the board, or at the screen's foot if that is as high as the screen.
void LoginBonusView::AddHint() {
  // These are units of the layout, so each is multiplied by MIN_SCALE before it is added to a
  // stage coordinate.
  constexpr float SIZE = 34, GAP = 22, BAND = 70;
  // The labels of the tab bar would run into the words.
  const auto band =
      Place(*this, LinkageSWF::CreateRect(LayoutUtils::STAGE_W, BAND * LayoutUtils::MIN_SCALE, Color{0, 0, 0, 0.8f}));
  const auto hint = ChromeParts::Field(FontFace::MODEMIN, {1, 1, 1, 1}, SIZE, TextFormat::CENTER, LayoutUtils::PSD_W,
                                       "タップして次へ");
  Scale(*Place(*this, hint, 0, 0), LayoutUtils::MIN_SCALE);
  hint->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * LayoutUtils::MIN_SCALE) / 2;
  const float foot =
      LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT - (SIZE + GAP) * LayoutUtils::MIN_SCALE;
  // The higher of two places wins. With a scale of 1, a stage 1280 high and a safe area of 40, the
  // foot is 1184: a board that ends at 1100 has its hint at 1122, one that ends at 1200 has it at
  // 1184, over its lower edge.
  hint->y = std::min(Asset()->y + Asset()->height() + GAP * LayoutUtils::MIN_SCALE, foot);
  // Centres the band on the line of text, with (70 - 34) / 2 = 18 units to spare above and below.
  band->y = hint->y - (BAND - SIZE) / 2 * LayoutUtils::MIN_SCALE;
}

// Without an active cell the board just stays as it is. TimelyLoginBonusView overrides this to add
// its own highlights.
void LoginBonusView::Attention() {
  if (active_) active_->Attention();
}

// --- The boards

namespace {

constexpr Color PINK_OF_COUNTS = ColorUtils::HexToColor(0xC2004E);

// How far the player has come towards the reward for coming every day.
class ContinuouslyLoginBonusView : public AppDisplayObjectContainer {
 public:
  // Once the goal is reached the large number is the length of the cycle, with words of
  // congratulation, and the line in the artwork is hidden; before that it is the number of days
  // that remain. The meter starts at its first frame and Fill moves it later.
  ContinuouslyLoginBonusView(std::shared_ptr<MovieClip> asset, const LoginBonusModel& bonus)
      : AppDisplayObjectContainer(std::move(asset)), meter_(AsMovieClip(Asset(), "Meter_mc")) {
    const bool isReached = bonus.IsAchievement();
    AsMovieClip(AsMovieClip(Asset(), "Base_mc"), "Reward_at_text")->visible = !isReached;
    const auto count = ChromeParts::Field(FontFace::MODEMIN, PINK_OF_COUNTS, 42, TextFormat::LEFT, 80,
                                          NumberText(isReached ? bonus.ContinuousLoginCycle : bonus.Remain));
    Place(*Asset(), count, isReached ? 295 : 574, 202);
    const auto label = ChromeParts::Field(FontFace::MODEMIN, PINK_OF_COUNTS, 34, TextFormat::LEFT, 300,
                                          isReached ? "日連続ログイン達成！" : "日!");
    // Placed by the width of the text, not of its field, so the words follow one digit as closely
    // as two.
    Place(*Asset(), label, count->x + count->textWidth() + 8, 207);

    meter_->gotoAndStop(1);
    const auto place = meter_->FindMovieClip("Cell_mc");
    if (place && !bonus.Rewards.empty()) {
      // Day 0 hides the number, and STILL shows the reward in full from the start, since this cell
      // never waits. Only the first reward of the bonus is shown.
      cell_ = AddDestroyableItem(std::make_shared<LoginBonusRewardCell>(place, 0, bonus.Rewards.front(), STILL, 0.84f));
      meter_->AddChild(cell_);
    }
    // Frame 1 is the meter before any day, hence the one more: three days end at frame 4.
    filling_ = Fill(bonus.AchivementCount() + 1, isReached);
  }

  // The task is dropped before the rest is torn down, because it goes on using the meter and the
  // cell after each delay.
  void Destroy() override {
    filling_ = {};
    AppDisplayObjectContainer::Destroy();
  }

 private:
  // After a pause the meter runs frame by frame, 0.05 seconds each, so eight frames take 0.4
  // seconds. The reward pops up only when the run has ended and the goal is reached.
  Task<> Fill(int last, bool isReached) {
    co_await Delay(1.5f);
    for (int frame = 1; frame <= last; ++frame) {
      meter_->gotoAndStop(frame);
      co_await Delay(0.05f);
    }
    if (isReached && cell_) cell_->Attention();
  }

  const std::shared_ptr<MovieClip> meter_;
  std::shared_ptr<LoginBonusRewardCell> cell_;
  Task<> filling_;
};

// Needs a DailyLoginBonus, which LoginBonusPages checks before it offers this board. Below the
// five days stands either the count of logins with the meter, or, without a continuous bonus, the
// title.
class DailyLoginBonusView : public LoginBonusView {
 public:
  explicit DailyLoginBonusView(const LoginBonusListModel& bonuses)
      : LoginBonusView("DailyLoginBonusView", bonuses.DailyLoginBonus->BannerURL) {
    AddRewards(*Asset(), *bonuses.DailyLoginBonus, 5, 0.98f, 1.05f);
    const auto place = AsMovieClip(Asset(), "Contiuous_mc");
    place->visible = bonuses.ContinuousLoginBonus.has_value();
    if (place->visible) {
      AddLoginCount(bonuses.ContinuousLoginBonus->ContinuousLoginCount);
      const auto view = std::make_shared<ContinuouslyLoginBonusView>(place, *bonuses.ContinuousLoginBonus);
      Asset()->AddChild(AddDestroyableItem(view));
    } else {
      AddText(FontFace::MODEMIN, COUNT_COLOR, 40, {90, 285, 830, 60}, bonuses.DailyLoginBonus->Title);
    }
  }

 private:
  static constexpr Color COUNT_COLOR = ColorUtils::HexToColor(0x146E24);

  // Centres number and words as one line. Each digit is given 28 units, so with 12 days, a board
  // 900 wide and words 300 wide, the number starts at (900 - 56 - 300) / 2 = 272 and the words at
  // 328. This runs before Show scales the board.
  void AddLoginCount(int days) {
    constexpr float DIGIT = 28;
    const std::string digits = NumberText(days);
    const float width = DIGIT * static_cast<float>(digits.size());
    const auto words = BonusClip("DailyLoginText");
    const float left = (Asset()->width() - width - words->width()) / 2;
    Place(*Asset(), ChromeParts::Field(FontFace::MARVERICK, COUNT_COLOR, 46, TextFormat::RIGHT, width, digits), left,
          280);
    Place(*Asset(), words, left + width, 290);
  }
};

// A grid of days and a line that says until when.
class CalendarLoginBonusView : public LoginBonusView {
 public:
  // What sets one calendar apart from another: its artwork, the number of its day clips, and the
  // scales of the rewards and of that on the last clip.
  struct Design {
    std::string_view symbol;
    int days;
    float scale, lastScale;
  };

  CalendarLoginBonusView(const Design& design, const LoginBonusModel& bonus)
      : LoginBonusView(design.symbol, bonus.BannerURL) {
    const auto cells = AddRewards(*Asset(), bonus, design.days, design.scale, design.lastScale);
    // The texts follow the kind of the bonus, not the design: a beginner's calendar has its line
    // near the foot, the others have theirs under the banner.
    if (bonus.Kind == LoginBonusKind::BEGINNER) {
      AddText(FontFace::MODEMIN, CorvaneText::COLOR_BROWN_DARK, 32, {90, 947, 830, 50}, bonus.ReceiveTimeDescription());
    } else {
      AddText(FontFace::MARVERICK, {1, 1, 1, 1}, 46, {90, 269, 830, 60}, bonus.Duration());
    }
    if (bonus.Kind == LoginBonusKind::COMEBACK) AddComebackParts(bonus, cells);
  }

 private:
  void AddComebackParts(const LoginBonusModel& bonus, const std::vector<std::shared_ptr<LoginBonusRewardCell>>& cells) {
    const int openDay = bonus.GachaPackOpenDay;
    // GachaPackOpenDay counts from 1, so day 3 is row 2 and cell 2. Zero, or a day beyond the
    // cells, gives no balloon, nor does a day that is no longer to come.
    if (openDay >= 1 && openDay <= std::ssize(cells) && bonus.GetStatus(openDay - 1) == STILL) {
      const auto balloon = AddDestroyableItem(std::make_shared<BlinkView>(BonusClip("SpecialReleaseBalloon")));
      Place(*cells[static_cast<std::size_t>(openDay - 1)], balloon, 0, -30);
      balloon->BlinkAlpha(3.5f, 0, 1);
    }
    if (!bonus.Rewards.empty() && bonus.Rewards.back().Reward.Item) {
      AddText(FontFace::MODEMIN, ColorUtils::HexToColor(0xDE0381), 34, {382, 1212, 520, 50},
              bonus.Rewards.back().Reward.Item->DetailName);
    }
  }
};

// Up to sixteen days; places without one stay empty.
class SpecialLoginBonusView : public LoginBonusView {
 public:
  explicit SpecialLoginBonusView(const LoginBonusModel& bonus)
      : LoginBonusView("SpecialLoginBonusView", bonus.BannerURL) {
    constexpr int MAX_REWARDS = 16, COLUMNS = 4;
    AddText(FontFace::MARVERICK, {1, 1, 1, 1}, 46, {90, 269, 830, 60}, bonus.Duration());
    for (int i = 0; i < std::min(MAX_REWARDS, static_cast<int>(bonus.Rewards.size())); ++i) {
      const auto x = static_cast<float>(i % COLUMNS * 218 + 175), y = static_cast<float>(i / COLUMNS * 242 + 461);
      AddReward(Place(*Asset(), BonusClip("SpecialLoginBonusDayCell"), x, y), bonus, i, 0.95f);
    }
  }
};

// Morning, noon and night, one above the other. After the bonus of this time the next one is pointed out.
class TimelyLoginBonusView : public LoginBonusView {
 public:
  // Needs a CurrentTimely, which LoginBonusPages checks first.
  explicit TimelyLoginBonusView(const LoginBonusListModel& bonuses)
      : LoginBonusView("TimelyLoginBonusView", bonuses.CurrentTimely()->BannerURL) {
    const LoginBonusKind current = bonuses.CurrentTimely()->Kind;
    for (const auto& [kind, name] :
         {std::pair(LoginBonusKind::MORNING, "MorningView"), std::pair(LoginBonusKind::NOON, "NoonView"),
          std::pair(LoginBonusKind::NIGHT, "NightView")}) {
      const auto bonus = std::ranges::find(bonuses.TimelyLoginBonuses, kind, &LoginBonusModel::Kind);
      const auto panel = AsMovieClip(Asset(), name);
      panel->visible = bonus != bonuses.TimelyLoginBonuses.end();
      if (!panel->visible) continue;
      AddPanel(panel, *bonus, kind == current);
      // Reached only for a panel that is shown, so balloon_ stays null if the answer lacks the
      // next bonus.
      if (kind == LoginBonusListModel::NextTimely(current)) AddBalloon(*panel);
    }
  }

 private:
  // Takes the bonus by value, because the copy is changed below and the answer must stay as it is.
  void AddPanel(const std::shared_ptr<MovieClip>& panel, LoginBonusModel bonus, bool isCurrent) {
    const auto body = AsMovieClip(panel, "body"), title = AsMovieClip(panel, "title");
    AsMovieClip(body, "TimelyGray")->visible = !isCurrent;
    // Progress 3 with a DistReward becomes Progress 2 without one; a bonus that has none keeps its
    // Progress. This must come before AddRewards, which asks the copy for the status of each row.
    if (!isCurrent && std::exchange(bonus.DistReward, std::nullopt)) --bonus.Progress;  // its time is still to come
    const auto cells = AddRewards(*body, bonus, 5, 0.84f, 1);
    for (std::size_t i = 0; !isCurrent && i < cells.size(); ++i)
      if (bonus.GetStatus(static_cast<int>(i)) == STILL) cells[i]->Darken();
    if (!isCurrent) return;
    highlight_ = AddDestroyableItem(std::make_shared<BlinkView>(BonusClip("TitleHighlight")));
    Place(*panel, highlight_, title->x, title->y);
    // At index 0 it lies behind the title and everything else in the panel.
    panel->SetChildIndex(highlight_.get(), 0);
    highlight_->alpha = 0;
  }

  void AddBalloon(MovieClip& panel) {
    const auto title = panel.GetMovieClip("title");
    balloon_ = Place(panel, BonusClip("TimelyBalloon"), title->x + title->width(), title->y + title->height() / 2);
    balloon_->alpha = 0;
  }

  // The highlight blinks in any case, but the balloon waits for the end of the active cell's rise.
  // If nothing is handed out, it stays hidden.
  void Attention() override {
    if (highlight_) highlight_->BlinkAlpha(BlinkView::DEFAULT_BLINK_ALPHA_SPEED, 0, 1);
    if (!active_) return;
    active_->Attention([this] {
      if (!balloon_) return;
      FadeIn(balloon_.get(), 0.1f, 0.1f);
      // Set at once, so that the bounce has a way to go, from 0.6 to 1.
      Scale(*balloon_, 0.6f);
      ScaleTo(*balloon_, 1, 0.3f, 0.1f, false, "easeOutBounce");
    });
  }

  std::shared_ptr<BlinkView> highlight_;
  std::shared_ptr<MovieClip> balloon_;
};

}  // namespace

// The order is daily, time of day, beginner or comeback, then specials. If both a beginner's and a
// comeback bonus exist, only the beginner's is shown. A special needs a DistReward. The lambdas
// capture by reference, and `messages` points into the list, too.
std::vector<LoginBonusPage> LoginBonusPages(const LoginBonusListModel& bonuses) {
  // Static, because the factories use them after this function has returned.
  static constexpr CalendarLoginBonusView::Design SEVEN_DAYS = {"7DaysLoginBonusView", 7, 0.84f, 1.1f},
                                                  COMEBACK = {"ComebackLoginBonusView", 14, 0.84f, 1.1f};
  const auto exists = LoginBonusListModel::Exists;
  std::vector<LoginBonusPage> pages;
  if (exists(bonuses.DailyLoginBonus))
    pages.push_back({[&] { return std::make_shared<DailyLoginBonusView>(bonuses); }});
  if (bonuses.CurrentTimely()) pages.push_back({[&] { return std::make_shared<TimelyLoginBonusView>(bonuses); }});
  if (exists(bonuses.BeginnerLoginBonus))
    pages.push_back(
        {[&] { return std::make_shared<CalendarLoginBonusView>(SEVEN_DAYS, *bonuses.BeginnerLoginBonus); }});
  else if (exists(bonuses.ComebackLoginBonus))
    pages.push_back({[&] { return std::make_shared<CalendarLoginBonusView>(COMEBACK, *bonuses.ComebackLoginBonus); },
                     &*bonuses.ComebackMessages});
  for (const LoginBonusModel& special : bonuses.Specials)
    if (special.DistReward) pages.push_back({[&] { return std::make_shared<SpecialLoginBonusView>(special); }});
  return pages;
}

}  // namespace game
