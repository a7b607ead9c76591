/*
 * Draws the stock challenges: a cell for one of them, a block for the royal battle's top that
 * holds at most one such cell, and a header for the full list. The cell dresses artwork given to
 * it, so the list's clip and the one embedded in the block share the same code. Constructors build
 * the fixed parts and Update fills in what changes, so a cell can be used again for another
 * challenge. Taps go out through callbacks; nothing here talks to the server.
 */
#include "game/screens/royal/stock_challenge_views.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {

using ChromeParts::Field, ChromeParts::Place;
using namespace CorvaneText;

// --- one challenge

StockChallengeCell::StockChallengeCell(ChangeCallback change)
    : StockChallengeCell(BattleClip("ChallengeView", LinkageSWF::STOCK_CHALLENGE), std::move(change)) {}

// AddAsset comes first, because the parts below are placed on Asset() or looked up in it.
StockChallengeCell::StockChallengeCell(std::shared_ptr<MovieClip> asset, ChangeCallback change) {
  constexpr float WIDTH = 655, HEIGHT = 70;
  AddAsset(std::move(asset));
  text_ =
      Place(*Asset(),
            CreateField(CreateFormat(FONT_MINCYO, ColorUtils::HexToColor(0x1B1716), 26, TextFormat::LEFT, true, 1.3f)),
            56, 53);
  text_->SetWidth(WIDTH);
  text_->SetHeight(HEIGHT);
  // Otherwise the text would take the taps that fall on its area.
  text_->mouseEnabled = false;
  change_ = AsMovieClip(Asset(), "change_button");
  // `Index` is read at the tap and not now, so a cell that has moved to another row reports its
  // current one. Without a callback the tap does nothing.
  AddDestroyableItem(ChromeParts::ButtonOn(*change_, [this, change = std::move(change)] {
    if (change) change(Index);
  }));
  reward_ = Place(*Asset(), AddDestroyableItem(std::make_shared<RewardThumbnailSwf>(true, false, false)), 779, 32);
  Scale(*reward_, 0.7f);
  gauge_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<GaugeView>(AsMovieClip(Asset(), "bar_mc"))));
  new_ = Place(*Asset(), AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::NORMAL)), 680, -5);
}

// Sets both shown and hidden states, because the cell may still carry those of the challenge
// before.
void StockChallengeCell::Update(const StockChallengeModel& challenge, bool isChangeable) {
  text_->SetText(challenge.Text);
  reward_->visible = challenge.Reward.has_value();
  if (challenge.Reward) reward_->Update(*challenge.Reward);
  gauge_->UpdateGauge(challenge.Count, challenge.ClearCount);
  new_->visible = challenge.IsNew;
  change_->visible = isChangeable;
}

// --- the block of the top

RoyalBattleTopChallengeView::RoyalBattleTopChallengeView(int stockCount, ChallengeEmptyStatus status,
                                                         std::function<void()> openList,
                                                         StockChallengeCell::ChangeCallback change)
    : AppDisplayObjectContainer(BattleClip("RoyalBattleTopChallengeView", LinkageSWF::STOCK_CHALLENGE)) {
  AddTitle(stockCount, std::move(openList));
  // Frames count from 1, so a status with the value 0 shows frame 1.
  AssetAsMovieClip()->gotoAndStop(static_cast<int>(status) + 1);
  // UNKNOWN stands for the case with a challenge to show. For the other values the frame is
  // enough, and `challenge_` stays null.
  if (status != ChallengeEmptyStatus::UNKNOWN) return;
  challenge_ = Asset()->AddChild(AddDestroyableItem(
      std::make_shared<StockChallengeCell>(AsMovieClip(Asset(), "challenge_mc"), std::move(change))));
}

void RoyalBattleTopChallengeView::AddTitle(int stockCount, std::function<void()> openList) {
  constexpr float LEFT = 130, WIDTH = 390, TOP = 25;
  const auto title = AsMovieClip(Asset(), "title_mc");
  const auto format = CreateFormat(FONT_MINCYO, COLOR_CREAM, 40, TextFormat::LEFT);
  Place(*title, AddDestroyableItem(std::make_shared<DropshadowTextView>(format, WIDTH, 60)), LEFT, TOP)
      ->SetText("ストックチャレンジ");
  const auto stock =
      Place(*title, Field(FONT_GOTHIC, COLOR_CREAM, 33, TextFormat::LEFT, 220), LEFT + WIDTH + 25, TOP + 4);
  HtmlUtils::SetHtmlText(*stock, Format("(現在 <font color=#FFF100>{0}</font>個)", {NumberText(stockCount)}));
  // The button is already a child of the title; adding it again moves it in front of the texts
  // placed above.
  const auto button = title->AddChild(title->GetMovieClip("button_mc"));
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(openList)));
}

void RoyalBattleTopChallengeView::Update(const StockChallengeModel* challenge, bool isChangeable) {
  // The block was built without a cell, so there is nothing to fill.
  if (!challenge_) return;
  challenge_->visible = challenge != nullptr;
  if (challenge) challenge_->Update(*challenge, isChangeable);
}

// --- above the list

StockChallengeListHeader::StockChallengeListHeader(const StockChallengeListModel& challenges)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BoxHeader")) {
  constexpr float LEFT = 20, TITLE_WIDTH = 210, UNTIL_WIDTH = 70, TIME_WIDTH = 420;
  Place(*Asset(), AddDestroyableItem(BoxHeader::CreateLeftTitleText(TITLE_WIDTH)), LEFT, 20)->SetText("クリア済み :");
  Place(*Asset(), AddDestroyableItem(BoxHeader::CreateLeftNumberText()), LEFT + TITLE_WIDTH, 26)
      ->SetString(NumberText(challenges.ClearChallengeCount) + "/" + NumberText(challenges.TotalChallengeCount));
  constexpr Color YELLOW_TEXT = ColorUtils::HexToColor(0xFFFF00);
  // Laid out from the right: were PSD_W 1000, this word would start at 900, and the time, 420
  // wide, at 476, leaving a gap of 4 between them.
  const float untilLeft = LayoutUtils::PSD_W - 30 - UNTIL_WIDTH;
  Place(*Asset(), Field(FONT_MINCYO, YELLOW_TEXT, 32, TextFormat::RIGHT, UNTIL_WIDTH, "まで"), untilLeft, 22);
  // The last second that counts.
  const std::string time = DateTimeUtils::FormatFromUnixTime(challenges.ToTime - 1000, true, "yyyy/MM/dd HH:mm:ss");
  Place(*Asset(), Field(FONT_NUMBER, YELLOW_TEXT, 36, TextFormat::RIGHT, TIME_WIDTH, time), untilLeft - 4 - TIME_WIDTH,
        20);
  // Named with its class, since a virtual call in a constructor does not reach an override in a
  // derived class anyway.
  StockChallengeListHeader::Layout();
}

// Scales the asset as a whole, so the parts on it keep the positions of the design.
void StockChallengeListHeader::Layout() {
  Scale(*Asset(), LayoutUtils::SCALE_X);
}

}  // namespace game
