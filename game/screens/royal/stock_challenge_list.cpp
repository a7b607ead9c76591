// All open stock challenges. The top has the same ones: an exchange made here is seen there.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/screens/royal/reports.h"
#include "game/screens/royal/stock_challenge_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/stock_challenges.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Works on the use case it shares with its caller, while the summary with the counts and the end
// time is its own. Both outlive the views, which Enter builds and RemoveViews ends.
class StockChallengeListViewController : public RebuiltViewController {
 public:
  StockChallengeListViewController(DisplayObjectContainer& container, std::shared_ptr<StockChallengeUseCase> challenges)
      : RebuiltViewController(container, game::Content::UNKNOWN, "ストックチャレンジ",
                              {.PreferredNavigationBarStyle = NavigationBarStyle::GRAY,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::ROYAL_BATTLE,
                               .ProfileHeaderHidden = false}),
        challenges_(std::move(challenges)) {}

  // Marks the challenges on leaving and not on entering, so that the visit itself still shows them
  // as they came.
  void Disappear(bool animated) override {
    challenges_->MarkAsRead();
    RebuiltViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::STOCK_CHALLENGE);
    // Asked for once per screen: RemoveViews leaves the summary alone, and a request that throws
    // leaves it null for the next Enter.
    if (!summary_) {
      summary_ = std::make_unique<StockChallengeListModel>(co_await challenges_->FetchChallengeList());
    }
    AddViews();
  }

  void AddViews() {
    const Rectangle& screen = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
    header_ = View().AddChild(std::make_shared<StockChallengeListHeader>(*summary_));
    header_->y = screen.y - 1;
    const char* empty = summary_->EmptyStatus == ChallengeEmptyStatus::TERM_ALL_CLEARED ? "CurrentClearedText"
                                                                                        : "ChangeableClearedText";
    // Inserted at index 0, beneath the header, though it is made later. The two overlap, and the
    // header has to cover the edge of the list.
    list_ = View().AddChildAt(
        std::make_shared<ListView<StockChallengeCell>>(
            BattleClip(empty, LinkageSWF::STOCK_CHALLENGE),
            [this] { return std::make_shared<StockChallengeCell>([this](int index) { ConfirmChange(index); }); },
            [this](StockChallengeCell& cell) {
              // A cell whose index has no challenge is left as it is.
              if (const auto* challenge = challenges_->GetChallenge(cell.Index))
                cell.Update(*challenge, challenges_->IsChangeable());
            }),
        0);
    Rectangle rect = screen;
    // Starts 20 above the header's foot: with the header at 99 and 120 high, the list begins at
    // 199. The height is taken from the new y, so the lower edge stays at the foot of the screen.
    rect.y = header_->y + header_->height() - 20;
    rect.height = screen.Bottom() - rect.y;
    list_->UpdateTableRect(rect, 12, 20);
    list_->UpdateCellCount(challenges_->ChallengeCount());
  }

  void RemoveViews() override {
    EndView(header_);
    EndView(list_);
  }

  void ConfirmChange(int index) {
    AlertsFactory::CreateComfirmChangeStockChallenge(challenges_->ChangeableCount(), summary_->ToTime,
                                                     WhileAlive([this, index](const auto& alert, int) {
                                                       // Any other answer leaves the challenge as it is and
                                                       // sends nothing.
                                                       if (alert.IsSelectPositive())
                                                         Run(Change(index), OnFailure::STAY);
                                                     }));
  }

  Task<> Change(int index) {
    // Lives as long as the coroutine, so it covers the request and the reload, and is released as
    // well when the request throws.
    const InputLock lock;
    co_await challenges_->ChangeChallenge(index);
    // The cells read their challenge from the use case again, which is how the new one gets onto
    // the screen.
    list_->ReloadVisibleCells();
  }

  std::shared_ptr<StockChallengeUseCase> challenges_;
  std::unique_ptr<StockChallengeListModel> summary_;
  std::shared_ptr<StockChallengeListHeader> header_;
  std::shared_ptr<ListView<StockChallengeCell>> list_;
};

}  // namespace

ScreenPtr MakeStockChallengeList(DisplayObjectContainer& container, std::shared_ptr<StockChallengeUseCase> challenges) {
  return std::make_shared<StockChallengeListViewController>(container, std::move(challenges));
}

}  // namespace game
