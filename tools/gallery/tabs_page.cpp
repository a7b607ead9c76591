// Tabs with everything that can stand on them, and the bars that go with them.
#include "engine/base/log.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/numbers/status_bars.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

std::shared_ptr<TabView> AddTabs(Column& page, const char* symbol, int current, int total, float y) {
  // The page keeps the view, and taps select by themselves.
  return page.Add(std::make_shared<TabView>(LinkageSWF::CreateMovieClip(LinkageSWF::RANKING, symbol), current, total,
                                            [](TabView&, int) {}),
                  0, y);
}

void AddStrips(Column& page) {
  page.Heading("新着と件数", 0);
  auto marked = AddTabs(page, "RankingTab", 0, 3, 62);
  marked->UpdateBadgeNumberAt(0, 3);
  marked->UpdateBadgeNumberAt(1, 128);
  marked->UpdateNewAt(2, true);

  page.Heading("鍵のかかったタブ", 226);
  auto locked = AddTabs(page, "RankingTab", 1, 3, 288);
  locked->LockAt(2, true, true);
  locked->Update(1);

  page.Heading("人数", 452);
  auto counted = AddTabs(page, "RankingCountTab", 0, 2, 514);
  counted->AddTabText();
  counted->UpdateTextAt(0, "1284");
  counted->UpdateTextAt(1, "96");

  page.Heading("値と上限", 678);
  auto limited = AddTabs(page, "RankingCountTab", 1, 2, 740);
  limited->AddTabCurrentStatusValueText(NumberStyle::CREAM100);
  limited->UpdateCurrentStatusValueTextAt(0, 48, 100);
  limited->UpdateCurrentStatusValueTextAt(1, 23, 20);
}

void AddBars(Column& page) {
  page.Heading("自分の順位", 904);
  page.Add(std::make_shared<RankingStatusBarView>(), 0, 962)->SetRanking(15);
  page.Add(std::make_shared<RankingStatusBarView>(), 0, 1086)->SetRanking(0);

  page.Heading("起動中", 1240);
  auto footer = page.Add(
      std::make_shared<StageLockFooterView>(
          302817645, [] { LogInfo("Support was asked for."); }, [] { LogInfo("The cache is to be cleared."); }),
      0, 0);
  footer->Asset()->x = 512, footer->Asset()->y = 1470;
  footer->Asset()->scaleX = footer->Asset()->scaleY = 1;
  footer->SetProgress(64);
}

const Page TABS{
    "tabs", "タブ", [] {
      BuildWithArtwork(
          {LinkageSWF::RANKING, LinkageSWF::COMMON_ICON, LinkageSWF::MAIN_ASSETS, LinkageSWF::BATTLE_COMMON}, [] {
            Column page(1480, 6);
            AddStrips(page);
            AddBars(page);
          });
    }};

}  // namespace
}  // namespace gallery
