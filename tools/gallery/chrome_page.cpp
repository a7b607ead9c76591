// Bars, labels and plates that the screens share.
#include "game/models/decks/deck_rule.h"
#include "game/models/selection/entry_rules.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/hand_pointer.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/chrome/rule_labels.h"
#include "game/ui/chrome/status_labels.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
using std::make_shared;

// Adds one navigation bar at height y with its title, style, icon and right-hand items. The bar
// has no back action of its own, as nullptr is passed for it.
void AddBar(Column& column, float y, const char* title, NavigationBarStyle style, NavigationBarTitleIcon icon,
            NavigationBar::RightItems items) {
  const auto bar = column.Add(make_shared<NavigationBar>(NavigationBarKind::PLAIN, nullptr), 0, y);
  // Takes back the bar's own fitting to the screen, so that it has the page's measure: a
  // ResizedScale of 1.25 gives 0.8.
  bar->scaleX = bar->scaleY = 1 / bar->ResizedScale();
  bar->SetTitle(title);
  bar->SetStyle(style);
  bar->SetTitleIcon(icon);
  // The bar at 0 shows the look without a way back, the lower ones the look with it.
  bar->SetIsBackable(y > 0);
  // A bar without items gets a subtitle instead. This must be asked before the next line moves the
  // items away.
  if (items.empty()) bar->SetSubTitle("クエスト");
  bar->SetRightItems(std::move(items));
}

// Four bars, 130 apart, each with another style, icon and set of items. The last has no items and
// so shows the subtitle. The box header follows at the same distance.
void AddBars(Column& column) {
  using Style = NavigationBarStyle;
  using Icon = NavigationBarTitleIcon;
  AddBar(column, 0, "駒箱", Style::BROWN, Icon::CARD_BOX,
         {make_shared<NavigationBarRightItemGold>(), make_shared<NavigationBarRightItemCard>()});
  AddBar(column, 130, "バトル", Style::RED, Icon::VS_PLAYER,
         {make_shared<NavigationBarRightItemDetail>(nullptr), make_shared<NavigationBarRightItemHint>(nullptr)});
  AddBar(column, 260, "デッキ", Style::NAVY, Icon::STOCKDECK,
         {make_shared<NavigationBarRightItemDeckKind>(DeckKind::CLASS_MATCH)});
  AddBar(column, 390, "風の草原", Style::GREEN, Icon::QUEST, {});
  const auto header = column.Add(make_shared<BoxHeader>(), 0, 520);
  // Sets the header to the page's measure, as AddBar does for the bars.
  header->scaleX = header->scaleY = 1;
  // The two buttons are added before the updates below, which change their text and state.
  header->AddFilterButton(nullptr);
  header->AddSortButton(nullptr);
  header->UpdateSortButton("入手順");
  header->UpdateFilterButton(true);
  header->UpdateLeftLabel(12, 300);
}

void AddLabels(Column& column) {
  // The models are filled only with what the labels are to show: a deck kind, a cost limit, two
  // deck types and a lower rank. They live on the stack and end with this function.
  DeckRuleModel deck;
  deck.DeckKind = DeckKind::NORMAL;
  deck.DeckCost = 180;
  deck.TargetDeckTypes = {DeckType::COMBINATION, DeckType::BEATDOWN};
  ImmutableEntryRuleModel entry;
  entry.NeedRankLower = 30;
  column.Add(make_shared<TowerRuleLabelView>(), 20, 630)->Update(&entry, &deck, false, false);
  ImmutableRecommendEntryRuleModel recommend;
  recommend.RecommendRankLower = 25;
  column.Add(make_shared<RecommendLabelView>(), -190, 650)->Update(recommend, LabelSize::LARGE);
  column.Add(make_shared<StreakIconView>(12), 480, 724);
  column.Add(make_shared<UnlockLabel>(), 20, 800)->Update("ランク20で解放されます");
  // The end time is counted from APIClock, not from the local clock, and lies ahead of now so that
  // the bar has time left to show.
  column.Add(RotationMessageDurationView::CreateFooterDurationBar(), 0, 940)
      ->Update({1, 1, 1, 1}, APIClock::Now() + 9e6, nullptr);
}

void Build() {
  // The height has to cover the lowest things, which are placed by hand at 1120 and 1200.
  Column column(1440, 1);
  AddBars(column);
  AddLabels(column);
  column.Add(make_shared<StitchedFrameViewSwf>(400, CorvaneText::COLOR_GOLD, StitchedFrameViewSwf::WidthType::HALF), 10,
             1020);
  // The count begins only with StartCountDown, here from 15.
  column.Add(make_shared<CountDownViewSwf>(CountDownType::YELLOW, nullptr, nullptr), 640, 1200)->StartCountDown(15);
  column.Add(make_shared<HandCursorSwf>(), 870, 1120);
}

const Page CHROME{"chrome", "バーとラベル", [] {
                    using namespace LinkageSWF;
                    // Names the artwork of the bars, labels and battle parts together. Build makes
                    // its views at once, so it may run only when they are loaded.
                    BuildWithArtwork({COMMON_ICON, COMMON_NUMBER, MAIN_ASSETS, BATTLE_COMMON, PVP_READY}, Build);
                  }};

}  // namespace
}  // namespace gallery
