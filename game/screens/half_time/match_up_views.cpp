/*
 * Builds the two displays shown between games: a strip with the result of each game so far, and
 * the two players stacked with their leaders' figures. Sizes travel upwards: a row lays out its
 * cell and reports its width and height, then the outer view places both rows from these numbers
 * and scales the whole to the given area. The versus icon is built hidden and only
 * StartVsIconAnimation brings it out, so that call comes after construction.
 */
#include "game/screens/half_time/match_up_views.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/device_type.h"
#include "game/base/view/layout_utils.h"
#include "game/screens/half_time/deck_choice_views.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

// His rating and the wins of the term; in the championship his place.
class RoyalBattlePlayerRateCell : public UserCell {
 public:
  explicit RoyalBattlePlayerRateCell(const UserCellCallbacks& callbacks)
      : UserCell(GameReadySymbol("OpponentRate"), callbacks) {
    AddUsernameStatus();
  }

  // The unit is laid out first because its measured width decides where the number goes. With a
  // unit 100 wide, its left edge is at 926 - 100 = 826 and the number is placed at 816.
  void Show(const RoyalBattleGameReadyView::Side& side, bool isRanked) {
    constexpr float RIGHT = 926, Y = 82, UNIT_WIDTH = 220;
    const ImmutableRoyalBattleUserInfoModel& info = side.info;
    Update(side.user, true);
    AsMovieClip(Asset(), "labels_mc")->gotoAndStop(isRanked ? 2 : 1);
    using namespace ChromeParts;
    const std::string unit = isRanked ? "位" : "（" + NumberText(info.TermTotalWinCount()) + "勝）";
    const auto words =
        Field(CorvaneText::FONT_MINCYO, Color::FromHex(0xF3E4BC), 33, TextFormat::LEFT, UNIT_WIDTH, unit);
    Place(*Asset(), words, RIGHT - words->textWidth(), Y + 5);
    // A ranked player whose ranking is zero or less has no place yet and gets a dash instead of a
    // number.
    const auto number = Number(NumberStyle::CREAM100, 42, BitmapFontDisplay::Align::RIGHT,
                               !isRanked                 ? NumberText(info.RoyalEloRating)
                               : info.SkarvelRanking > 0 ? NumberText(info.SkarvelRanking)
                                                         : "-");
    Place(*Asset(), AddDestroyableItem(number), words->x - 10, Y);
  }
};

// His leader's figure stands behind the row that tells of him, the opponent's on the right and the own on the left.
class RoyalBattleGamePlayerView : public AppDisplayObjectContainer {
 public:
  // The figure rises this far above the row's own origin and is not counted in RowHeight, so
  // whoever places a row must leave 250 free above it.
  static constexpr float FIGURE_TOP = -250;
  // The values are used directly as frame numbers of the header symbol, which start at 1.
  enum HeaderFrame { OPPONENT = 1, OWN };

  RoyalBattleGamePlayerView(HeaderFrame frame, const RoyalBattleGameReadyView::Side& side, PvPReadyType readyType) {
    constexpr float OVERLAP = 45;
    constexpr float FIGURE_SIZE = 320, LEFT = 60, RIGHT = 586;
    // Added before the header and the cell, so both are drawn over the figure.
    const auto figure = AddChild(AddDestroyableItem(std::make_shared<BundlePicture>()));
    figure->mouseEnabled = false;
    figure->x = frame == OPPONENT ? RIGHT : LEFT;
    figure->y = FIGURE_TOP;
    const auto header = AddChild(GameReadySymbol("ReadyHeader"));
    header->gotoAndStop(frame);
    // The callback copies leaderTapped, since Side is only borrowed for the constructor while taps
    // come later.
    const UserCellCallbacks callbacks{.leaderCard = [tapped = side.leaderTapped](AbstractCell&) { tapped(); }};
    const auto cell = AddChild(AddDestroyableItem(std::make_shared<RoyalBattlePlayerRateCell>(callbacks)));
    cell->y = header->height() - OVERLAP;
    cell->Show(side, readyType == PvPReadyType::L3);
    RowWidth = cell->width();
    RowHeight = cell->y + cell->height();
    // Without a leader card the figure stays empty. The row's size is already set above, so the
    // layout is the same either way.
    if (!side.user.LeaderCard) return;
    const std::string& leader = side.user.LeaderCard->AssetId;
    figure->Load({"chara/boss/" + leader, leader}, {FIGURE_SIZE, FIGURE_SIZE});
  }

  float RowWidth = 0, RowHeight = 0;
};

}  // namespace

RoyalBattleGameProgressView::RoyalBattleGameProgressView(const std::vector<BattleResult>& games, int round,
                                                         bool isFinalRound)
    : AppDisplayObjectContainer(GameReadySymbol("GameProgressInfo")) {
  constexpr int SLOTS = 3;
  for (int slot = 0; slot < SLOTS; ++slot) {
    const auto index = static_cast<std::size_t>(slot);
    // A slot past the end of the list shows UNKNOWN: with one game, slots 2 and 3 do. Entries
    // after the third are not shown.
    const BattleResult game = index < games.size() ? games[index] : BattleResult::UNKNOWN;
    AsMovieClip(Asset(), "progress_" + NumberText(slot + 1) + "_mc")->gotoAndStop(ToLower(EnumName(game)));
  }
  const auto title = AsMovieClip(Asset(), "progress_text_mc");
  title->gotoAndStop(isFinalRound ? 2 : 1);
  if (!isFinalRound) {
    // The number after the slash is the length of the list, so round 2 with three entries reads
    // 2/3.
    const auto number = ChromeParts::Number(NumberStyle::BEIGE100, 60, BitmapFontDisplay::Align::CENTER,
                                            NumberText(round) + "/" + NumberText(static_cast<int>(games.size())));
    ChromeParts::Place(*title, AddDestroyableItem(number), -70, -3);
  }
  Scale(*this, LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR * (EngineUtils::IsTablet() ? 0.7f : 1));
}

RoyalBattleGameReadyView::RoyalBattleGameReadyView(const Rectangle& area, PvPReadyType readyType, const Side& opponent,
                                                   const Side& own) {
  constexpr float GAP = 10, MARGIN = 30;
  using PlayerView = RoyalBattleGamePlayerView;
  const auto ground = AddChild(GameReadySymbol("VersusGround"));
  const auto above =
      AddChild(AddDestroyableItem(std::make_shared<PlayerView>(PlayerView::OPPONENT, opponent, readyType)));
  const auto below = AddChild(AddDestroyableItem(std::make_shared<PlayerView>(PlayerView::OWN, own, readyType)));
  // Both rows are taken to be as high as the upper one. With a row of 200, above is at 250, below
  // at 250 + 200 + 10 + 250 = 710, the full height is 910 and the icon sits at 710 - 125 = 585.
  const float stands = -PlayerView::FIGURE_TOP, row = above->RowHeight;
  above->y = stands;
  below->y = above->y + row + GAP + stands;
  const float fullHeight = below->y + row, fullWidth = above->RowWidth;
  versus_ = AddChild(GameReadySymbol("Icon_Vs"));
  versus_->x = fullWidth * 0.74f;  // beside the own figure
  versus_->y = below->y - stands / 2;
  versus_->visible = false;
  ground->x = fullWidth / 2;
  ground->y = versus_->y;

  const float scale = LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR;
  // The width sets the scale unless the height is too small for it. At scale 1 with an area 700
  // high and a content of 910, (700 - 30) / 910 gives about 0.74.
  Scale(*this, std::min(scale, (area.height - MARGIN * scale) / fullHeight));
  x = (LayoutUtils::STAGE_W - fullWidth * scaleX) / 2;
  y = area.y + (area.height - fullHeight * scaleX) / 2;
}

void RoyalBattleGameReadyView::StartVsIconAnimation() {
  constexpr float DELAY = 0.3f;
  // The icon is made transparent and twice its size before the delay, so nothing shows until the
  // fade and the shrinking start together after 0.3 seconds.
  versus_->visible = true;
  versus_->alpha = 0;
  Scale(*versus_, 2);
  FadeIn(versus_.get(), 0.1f, DELAY, true);
  ScaleTo(*versus_, 1, 0.3f, DELAY, false, "easeOutBounce");
}

}  // namespace game
