/*
 * Builds the plates above and below a battle's screens from clips: the footer that starts a
 * battle, the balloons it carries, the progress of a mission and the banner of an area. The footer
 * hangs its parts on its content clip or on the start button, so one scaling of the whole asset in
 * Layout fits them all. Numbers, labels and balloons that come and go are made when an update
 * first needs them and kept in fields. Such a field must be null again after its part is removed,
 * since the next update builds a new part only then.
 */
#include "game/ui/selection/battle_plates.h"

#include "game/base/view/layout_utils.h"
#include "game/models/selection/battle_area.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/players/mission_progress_text.h"
#include "game/ui/selection/battle_cells.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Gives the normal and the pressed state the disabled colour, so a dark button doesn't flash when
// it is tapped. It changes only the look: whether the button reacts is set apart, through
// SetEnabled.
void SetDark(UIButtonSwf& button, bool isDark) {
  button.PressedColor = isDark ? button.DisabledColor : UIButtonColor::PRESSED_COLOR;
  button.UpdateNormalColor(isDark ? button.DisabledColor : UIButtonColor::DEFAULT_COLOR);
}

// As wide as the column of the content wants it, in the middle of the stage.
void FitToColumn(DisplayObject& asset, float designWidth) {
  // The scale comes first because the next line reads it. On a stage 640 wide, a design of 1000 at
  // scale 0.5 is 500 wide and starts at (640 - 500) / 2 = 70.
  AppDisplayObjectContainer::Scale(asset, LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR.width / LayoutUtils::PSD_W);
  asset.x = (LayoutUtils::STAGE_W - designWidth * asset.scaleX) / 2;
}

}  // namespace

RoyalBattleModeBalloon::RoyalBattleModeBalloon() : AppDisplayObjectContainer(BattleClip("RoyalBattleModeBalloon")) {
  Lock(true);
}

void RoyalBattleModeBalloon::UpdateBalloon(BalloonType type) {
  // The values of BalloonType double as frame numbers: NOGAME is 1, BO1 is 2, BO3 is 3 and
  // MAINTENANCE is 4. Their order must therefore match the clip's frames. UNKNOWN is 0, which is
  // no frame, so the asset is hidden instead.
  Asset()->visible = type != BalloonType::UNKNOWN;
  AssetAsMovieClip()->gotoAndStop(static_cast<int>(type));
}

void RoyalBattleModeBalloon::UpdateBalloon(RoyalBattleGameMode mode) {
  // Modes other than BO1 and BO3 count as no game. MAINTENANCE can't be reached from a mode and
  // has to be asked for by its type.
  UpdateBalloon(mode == RoyalBattleGameMode::BO1   ? BalloonType::BO1
                : mode == RoyalBattleGameMode::BO3 ? BalloonType::BO3
                                                   : BalloonType::NOGAME);
}

// --- The footer

BattleStartFooterView::BattleStartFooterView(Action startCallback, bool isStaminaCaptionRequired)
    : BattleStartFooterView(DeckKind::UNKNOWN, nullptr, std::move(startCallback), isStaminaCaptionRequired) {}

// Whether there is a deck callback decides which clip is used, so it is tested here and moved away
// only when the deck button is made.
BattleStartFooterView::BattleStartFooterView(DeckKind deckKind, Action deckCallback, Action startCallback,
                                             bool isStaminaTextVisible)
    : AbstractFooterView(BattleClip(deckCallback ? "BattleStartFooterView_WithDeck" : "BattleStartFooterView")),
      deckKind_(deckKind),
      content_(AsMovieClip(Asset(), "content_mc")),
      start_(AsMovieClip(content_, "start_btn")) {
  // Frame 2 is the tower's, which shows a number of battles beside the cost.
  for (const auto& clip : {content_, start_}) clip->gotoAndStop(BattleCountRequired() ? 2 : 1);
  AsMovieClip(AsMovieClip(start_, "base_mc"), "staminaText_mc")->visible = isStaminaTextVisible;
  startButton_ = AddDestroyableItem(ChromeParts::ButtonOn(*start_, std::move(startCallback)));
  if (deckCallback) {
    const auto deck = AsMovieClip(content_, "deck_btn");
    deck->gotoAndStop(static_cast<int>(deckKind));
    deckButton_ = AddDestroyableItem(ChromeParts::ButtonOn(*deck, std::move(deckCallback)));
  }
  // Named with its class because a virtual call in a constructor doesn't reach an override of a
  // derived class.
  BattleStartFooterView::Layout();
}

void BattleStartFooterView::Layout() {
  const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  // Shifts the content by half of what the base is wider than the design, to keep it in the middle
  // of the base.
  content_->x = (base_->width() - LayoutUtils::PSD_W) / 2;
  FitToColumn(*Asset(), base_->width());
  // BaseHeight depends on the scale that FitToColumn has just set. At scale 0.5 it is 227 * 0.5 =
  // 113.5, and the footer's lower edge lies one unit below the rectangle's.
  Asset()->y = rect.y + rect.height + 1 - BaseHeight();
}

bool BattleStartFooterView::BattleCountRequired() const {
  return deckKind_ == DeckKind::TOWER;
}

std::shared_ptr<BitmapFontDisplay> BattleStartFooterView::AddStartNumber(NumberStyle style, float top) {
  // The start button's middle lies elsewhere when a deck button shares the row, hence the two
  // positions for the centred number.
  const auto number = ChromeParts::Number(style, 40, BitmapFontDisplay::Align::CENTER);
  number->SetLetterSpace(1.2f);
  return ChromeParts::Place(*start_, number, DeckButtonExists() ? 625 : 905, top);
}

void BattleStartFooterView::Update(int stamina, int battleCount) {
  // A number keeps the style it was made with, so crossing between free and paid replaces it. From
  // 0 to 5 the pink number is ended and a green one made; from 5 to 8 only the digits change.
  const NumberStyle style = stamina == 0 ? NumberStyle::PINK100 : NumberStyle::LIGHTGREEN100;
  if (stamina_ && stamina_->Style() != style) RemoveStamina();
  if (!stamina_) stamina_ = AddStartNumber(style, BattleCountRequired() ? 40 : 65.7f);
  stamina_->SetNum(stamina);
  const auto label = AsMovieClip(start_, "staminaLabel_mc");
  label->gotoAndStop(stamina == 0 ? 2 : 1);
  // The caption follows its number, which stands higher in the tower to leave room for the count.
  label->y = stamina_->y;
  if (!BattleCountRequired()) return;
  if (!battleCount_) battleCount_ = AddStartNumber(NumberStyle::GOLD100, 97);
  battleCount_->SetNum(battleCount);
}

void BattleStartFooterView::RemoveStamina() {
  EndView(stamina_);
}

void BattleStartFooterView::RemoveBattleCount() {
  EndView(battleCount_);
}

void BattleStartFooterView::ShowBattleCountBaloon(int battleCount, BattleScheduleTerm term) {
  // Keeps the count between one and three digits, as the balloon picks its frame by the number of
  // digits: 7 gives frame 1, 42 gives 2, and 1200 becomes 999 and gives 3.
  const int count = std::clamp(battleCount, 0, 999);
  // With no battle left, or outside the battle term, the button is dark but still takes taps.
  ChangeDarkStartButton(count < 1 || term != BattleScheduleTerm::BATTLE, true);
  if (!countBalloon_) {
    countBalloon_ = ChromeParts::Place(*content_, BattleClip("BattleCountBaloon"), 632, 38);
    // The balloon lets taps through to what lies under it.
    countBalloon_->mouseEnabled = countBalloon_->mouseChildrenEnabled = false;
    const auto number = ChromeParts::Number(NumberStyle::SUNRISE54, 60, BitmapFontDisplay::Align::CENTER, {},
                                            LinkageSWF::BATTLE_COMMON);
    restCount_ = ChromeParts::Place(*countBalloon_, AddDestroyableItem(number), -75, -65);
    restCount_->SetLetterSpace(0.8f);
  }
  countBalloon_->gotoAndStop(static_cast<int>(NumberText(count).size()));
  restCount_->SetNum(count);
}

void BattleStartFooterView::UpdateRecommendRank(const ImmutableRecommendEntryRuleModel& recommend) {
  if (!recommend_) recommend_ = ChromeParts::Place(*content_, std::make_shared<RecommendRankLabel>(), 339, -5);
  recommend_->Update(recommend, true);
  AsMovieClip(AsMovieClip(start_, "base_mc"), "title_mc")->gotoAndStop(recommend_->HasRank() ? 2 : 1);
  // ShowBattleCountBaloon sets the same darkness from other facts, so whichever of the two is
  // called last decides how the button looks.
  ChangeDarkStartButton(recommend.HasRule(), true);
}

void BattleStartFooterView::RemoveRecommendRankLabel() {
  EndView(recommend_);
}

void BattleStartFooterView::UpdateRoyalBattleModeBalloon(RoyalBattleModeBalloon::BalloonType type) {
  // This balloon and the one of UpdateBalloon share a single field, so either takes the other's
  // place. UNKNOWN leaves the footer without one.
  RemoveBalloon();
  if (type == RoyalBattleModeBalloon::BalloonType::UNKNOWN) return;
  const auto balloon = ChromeParts::Place(*content_, std::make_shared<RoyalBattleModeBalloon>(), 600, 13);
  balloon->UpdateBalloon(type);
  balloon_ = balloon;
}

void BattleStartFooterView::UpdateBalloon(std::shared_ptr<DisplayObject> balloon) {
  RemoveBalloon();
  if (balloon) balloon_ = ChromeParts::Place(*content_, std::move(balloon), DeckButtonExists() ? 616 : 484, 55);
}

void BattleStartFooterView::RemoveBalloon() {
  // The field is emptied before the balloon is destroyed. UpdateBalloon accepts any display
  // object, so Destroy is called only on one that has it; with no balloon both steps are skipped.
  const auto balloon = std::exchange(balloon_, nullptr);
  if (const auto view = std::dynamic_pointer_cast<IDestroyable>(balloon)) view->Destroy();
  if (balloon) balloon->RemoveFromParent();
}

void BattleStartFooterView::ChangeDarkStartButton(bool toDark, bool enabled) {
  SetDark(*startButton_, toDark);
  startButton_->SetEnabled(enabled);
}

void BattleStartFooterView::ChangeDarkDeckButton() {
  if (!deckButton_) return;
  SetDark(*deckButton_, true);
  deckButton_->SetEnabled(true);
}

void BattleStartFooterView::SetSeClickEnabled(std::string sound) {
  startButton_->SeClickEnabled = std::move(sound);
}

void BattleStartFooterView::Destroy() {
  // The parts made by updates end before the base class tears down the footer.
  RemoveStamina();
  RemoveBattleCount();
  RemoveRecommendRankLabel();
  RemoveBalloon();
  AbstractFooterView::Destroy();
}

BattleFooterDeckKindButton::BattleFooterDeckKindButton(DeckKind deckKind, std::function<void()> deckCallback)
    : AppDisplayObjectContainer(BattleClip("BattleStartFooterViewDeckButton")) {
  AssetAsMovieClip()->gotoAndStop(static_cast<int>(deckKind));
  AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), std::move(deckCallback)));
}

// --- Above the stages

BattleStageMissionProgressView::BattleStageMissionProgressView(std::function<void()> selectedRankingCallback)
    : AppDisplayObjectContainer(nullptr) {
  using ChromeParts::Place;
  plate_ = Place(*Asset(), BattleClip("MissionProgress", LinkageSWF::MISSION_PROGRESS));
  for (const char* title : {"title1_mc", "title2_mc"}) AsMovieClip(plate_, title)->gotoAndStop(2);
  const MissionProgressText::Style style{"Digits", NumberStyle::GOLD164, 78, CorvaneText::COLOR_GOLD_YELLOW, 45, 1, -4,
                                         6};
  best_ = Place(*Asset(), AddDestroyableItem(std::make_shared<MissionProgressText>(style)), 0, 90);
  ranking_ =
      Place(*Asset(),
            AddDestroyableItem(ChromeParts::Number(NumberStyle::GOLD164, 54, BitmapFontDisplay::Align::RIGHT)), 908);
  const auto button = Place(*Asset(), BattleClip("ButtonRanking", LinkageSWF::MISSION_PROGRESS), 680, 8);
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(selectedRankingCallback)));
}

void BattleStageMissionProgressView::Update(const VsAllMissionModel& progress) {
  best_->Update(progress.MyBest ? std::optional(progress.GetMyBestDigit()) : std::nullopt,
                progress.IsOverMaxValue() ? "ダメージ以上" : "ダメージ", true, 20);
  // Centred after the update, because the width of the text changes with the digits and the
  // caption.
  best_->x = (plate_->width() - best_->TextWidth()) / 2;
  // Rank 12 reads "12R"; a player without a rank gets "-R".
  ranking_->SetString((progress.MyRanking ? NumberText(*progress.MyRanking) : "-") + "R");
  // Centres the number in a band 52 high that begins at 190: a height of 40 puts it at 196.
  ranking_->y = (52 - ranking_->height()) / 2 + 190;
}

BattleAreaHeaderViewSwf::BattleAreaHeaderViewSwf(std::shared_ptr<const AbstractBattleAreaModel> area)
    : AppDisplayObjectContainer(nullptr) {
  frame_ = Asset()->AddChild(BattleClip("BannerFrame"));
  FitToColumn(*Asset(), frame_->width());
  Asset()->y = LayoutUtils::SCALE_X * NAVIGATION_BAR_OFFSET_Y;
  // Without an area cell_ stays null, which UpdateBannerText allows for.
  if (!area) return;
  cell_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<BattleAreaEventCell>()), CELL_X, CELL_Y);
  cell_->Update(std::move(area));
  cell_->StartAutoRotateMessageIfExists();
  cell_->SetFlagIconVisibility(false);
  cell_->SetNotificationIconVisibility(false);
  // Cuts off what the cell draws below 285, so it stays inside the frame.
  cell_->clipRect = {0, 0, cell_->GetRect().width, 285};
  cell_->clipEnabled = true;
}

void BattleAreaHeaderViewSwf::UpdateBannerText(std::string_view prefix, double toTime) {
  if (cell_) cell_->UpdateDurationText(prefix, toTime);
}

float BattleAreaHeaderViewSwf::Bottom() const {
  // With y 102, a frame 300 high at 0 and scale 0.5, the shadow takes 14 and the bottom is 102 +
  // 150 - 14 = 238.
  return Asset()->y + (frame_->y + frame_->height()) * Asset()->scaleY - ShadowOffset();
}

}  // namespace game
