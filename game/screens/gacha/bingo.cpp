/*
 * Shows one bingo sheet in the modal layer and gives its opener a task that completes once the
 * sheet is gone. The controller runs a single sequence: load clips and sounds, slide the board in,
 * open the newly won cell if there is one, celebrate a line, and only then hand over the buttons.
 * The view draws and moves, while the controller decides the order and tells the rewards. Both
 * read the same sheet, which neither can change.
 */
#include "game/screens/gacha/bingo.h"

#include "game/screens/gacha/bingo_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/menus/details.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Sheet = std::shared_ptr<const ImmutableGachaBingoModel>;

class GachaBingoViewController : public AppViewController {
 public:
  GachaBingoViewController(DisplayObjectContainer& container, Sheet sheet, CompletionSource<> closed)
      : AppViewController(container), sheet_(std::move(sheet)), closed_(std::move(closed)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    View().AddChild(std::make_shared<BackgroundView>(0.6f));
  }

  // Whatever ends it: its opener goes on.
  void Destroy() override {
    EndView(effect_);
    EndView(board_);
    if (std::exchange(hasSounds_, false)) AudioUtils::UnloadBank(AudioBankType::MAIN_GACHA);
    AppViewController::Destroy();
    // The opener resumes on this, so it comes last, after the views and the sounds have been let
    // go.
    closed_.SetResult();
  }

 private:
  using Type = ImmutableGachaBingoModel::Type;

  // A sheet that cannot be shown has no button that closes it.
  Task<> Enter() override {
    return ShowFailureOf(Play(), WhileAlive([this] { Destroy(); }));
  }

  Task<> Play() {
    co_await LoadSwfBundles(LinkageSWF::GACHA_BINGO);
    const auto sounds = AudioUtils::LoadBank(AudioBankType::MAIN_GACHA);
    co_await sounds;
    // Destroy unloads the bank only when this is set, so a bank that failed to load is not
    // unloaded.
    hasSounds_ = !sounds->HasError();
    ApplicationLock::Unlock();
    board_ = View().AddChild(std::make_shared<GachaBingoView>(sheet_, WhileAlive([this] { ShowBingoReward(); })));
    co_await board_->Appear();
    // A negative location means that no cell opens this time: the board is shown as it stands.
    if (sheet_->GotLocation >= 0) {
      co_await OpenCell();
    }
    if (sheet_->BingoType != Type::NONE) {
      co_await Celebrate();
    }
    board_->BlinkOpenCells();
    // Both buttons stay hidden until this call, so they cannot interrupt the sequence above.
    // Without a DescURL the empty function keeps the detail button hidden for good.
    board_->EnableButtons(
        sheet_->DescURL.empty() ? std::function<void()>()
                                : [this] { PresentModalWebViewController(*this, {.url = sheet_->DescURL}); },
        [this] { Destroy(); });
  }

  Task<> OpenCell() {
    co_await board_->Roulette();
    co_await TellCell();
    co_await board_->ShowGotLocation();
  }

  Task<> TellCell() {
    const auto cell = static_cast<size_t>(sheet_->GotLocation);
    // A message that came with the sheet takes the place of the reward alert. A cell beyond the
    // end of RewardLayout has nothing to tell.
    if (sheet_->ResultMessage) {
      co_await AlertsFactory::CreateResultMessage(*sheet_->ResultMessage, AlertLabel::CLOSE, nullptr)
          .WaitUntilSelected();
    } else if (cell < sheet_->RewardLayout.size()) {
      Task<> telling = TellRewards("マスボーナス", {sheet_->RewardLayout[cell]});
      co_await telling;
    }
  }

  // The arguments are taken by value because ShowBingoReward starts this and returns while the
  // alert is still open.
  static Task<> TellRewards(std::string title, std::vector<ImmutableRewardModel> rewards) {
    constexpr float TITLE_SIZE = 48;
    const RewardAlert::Look look{.titleSize = TITLE_SIZE, .withAmount = true};
    const Handle<Alert> alert = co_await RewardAlert::CreateAsync(title, rewards, look, nullptr);
    co_await alert->WaitUntilSelected();
  }

  Task<> Celebrate() {
    co_await board_->ShowLines();
    effect_ = View().AddChild(std::make_shared<GachaBingoEffectView>(sheet_->BingoType == Type::BINGO));
    co_await effect_->Appear();
    EndView(effect_);
    if (!sheet_->IsBingo || sheet_->BingoRewards.empty()) co_return;
    co_await TellRewards("ビンゴボーナス", sheet_->BingoRewards);
  }

  void ShowBingoReward() {
    // front() needs at least one reward. The board hands this callback only to thumbnails made
    // from BingoRewards, so an empty list does not lead here.
    const ImmutableRewardModel& reward = sheet_->BingoRewards.front();
    if (CommonDefinition::DetailPageExists(reward.Type) && reward.Type != RewardType::GACHA_TICKET)
      RewardDetailViewControllerFactory::Present(reward, *this);
    else
      Run(TellRewards("ビンゴボーナス", {reward}), OnFailure::STAY);
  }

  Sheet sheet_;
  CompletionSource<> closed_;
  std::shared_ptr<GachaBingoView> board_;
  std::shared_ptr<GachaBingoEffectView> effect_;
  bool hasSounds_ = false;
};

}  // namespace

Task<> PlayGachaBingo(ImmutableGachaBingoModel sheet) {
  // The controller gets a copy of this source, and its SetResult completes the task returned here.
  const CompletionSource<> closed;
  AppViewController::Present(std::make_shared<GachaBingoViewController>(
      *CameraHelper::ModalLayer(), std::make_shared<ImmutableGachaBingoModel>(std::move(sheet)), closed));
  return closed.GetTask();
}

}  // namespace game
