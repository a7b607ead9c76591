/*
 * Leads the player through the small game before a gacha, from the first question to a fixed
 * result. Enter repeats a round of Confirm, Play and Decide until the result is fixed or the
 * player declines. The view shows the game and returns one number; End sends it with the current
 * token and takes the next token and the remaining tries from the answer. While that request is
 * open, the number is also kept in LoopState, so that a later screen can send it again.
 */
#include "game/screens/gacha/games/gacha_game_screen.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/screens/gacha/games/gacha_game_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_request.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {
namespace {

// A try whose end the server has not confirmed. It still counts when the game is resumed.
struct UnheardTry {
  // Both must match before `measured` is used again: the gacha alone would not tell one try from
  // the next, as End brings a new token.
  std::string gachaId, token;
  int measured = 0;
};

class GachaGameViewController : public AppViewController {
 public:
  // Status() reads gacha_, so gacha_ must be declared before view_: members are initialised in the
  // order of their declaration.
  GachaGameViewController(DisplayObjectContainer& container, Gacha gacha)
      : AppViewController(container),
        gacha_(std::move(gacha)),
        view_(Status().Game == GachaGame::TIMER ? MakeTimerGachaView() : MakeMashGachaView()) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // Registered before the disconnection, so that nothing connects again in between. Disappear
    // gives the registration back by emptying uninterrupted_.
    uninterrupted_ = PvPReadyHelper::RegisterConnectableFunc([] { return false; });
    DisconnectPvP();
    TabBarController()->SetHiddenHeaderFooter(true);
    FPSManager::ChangeFPS(FPS::HIGH);
  }

  // The list tells what has become of the game.
  void Disappear(bool animated) override {
    APICacheTable::Unset(APICacheKeys::GACHA_LIST);
    AppViewController::Disappear(animated);
    if (MainTabBarController* tabs = TabBarController()) tabs->SetHiddenHeaderFooter(false);
    // Only a bank that was really loaded is unloaded, and the exchange keeps a second call from
    // doing it again.
    if (std::exchange(hasSounds_, false)) AudioUtils::UnloadBank(AudioBankType::MAIN_GACHA);
    FPSManager::ChangeFPS(FPS::LOW);
    uninterrupted_ = {};
  }

  bool BackableByAndroidBackButton() const override { return false; }

 private:
  GachaGameStatusModel& Status() { return *gacha_->Game; }
  APIRequest Request(std::string_view step) {
    // Nothing is put between the name of the game and the step, so GachaGameName must bring any
    // separator itself.
    return APIRequest(std::string("/gacha/").append(GachaGameName(Status().Game)).append(step),
                      APIFlags::MASTER_CHECK | APIFlags::TRANSACTION);
  }

  Task<> Enter() override {
    const auto sounds = AudioUtils::LoadBank(AudioBankType::MAIN_GACHA);
    co_await sounds;
    hasSounds_ = !sounds->HasError();

    // One who was interrupted has played: he hears the result, and may play again. What he did is known only as long
    // as the program runs.
    for (bool isResumed = Status().IsProgress, isDecided = false; !isDecided; isResumed = false) {
      if (isResumed) {
        const UnheardTry unheard = LoopState<UnheardTry>();
        const bool isKnown = unheard.gachaId == gacha_->Id && unheard.token == Status().Token;
        // If the number is still known, it is sent as an ordinary end. After a restart of the
        // program it is lost, so 0 goes out with is_resume set to 1.
        Task<> ending = isKnown ? End(unheard.measured, false) : End(0, true);
        co_await ending;
      } else {
        ApplicationLock::Unlock();
        // A refusal costs no try, because the start request is sent only in Play.
        if (!co_await Confirm()) break;
        co_await Play();
      }
      isDecided = co_await Decide(isResumed);
      // After a resumed round the view may not have been built yet, and then there is nothing to
      // hide.
      if (!isDecided && isBuilt_) {
        co_await view_->Hide();
      }
    }
    Pop();
  }

  Task<bool> Confirm() {
    // A yes holds for all further tries on this screen. A no leaves the flag false and ends the
    // loop in Enter.
    if (isConfirmed_) co_return true;
    isConfirmed_ = co_await Alert::Create(std::nullopt, view_->Question(Status().RetryCount), "は い", "いいえ")
                       .WaitUntilSelected() == AlertIndex::POSITIVE;
    co_return isConfirmed_;
  }

  // Everything is there before the server counts the try.
  Task<> Play() {
    // Held over loading and the start request, then released before the view plays, because the
    // game needs the player's taps.
    ApplicationLock::Lock();
    if (!isBuilt_) {
      const ObjectRef view = co_await LoadTemplate(view_->Template());
      ShowCanvas(*view, CameraHelper::Canvas_Camera_29());
      view_->Build(*view);
      isBuilt_ = true;
    }
    const JsonNode started = co_await Request("start").With("token", Status().Token).SendAsync();
    ApplicationLock::Unlock();
    const int measured = co_await view_->Play(AppModel::ParseJSONValue(started, "try_cnt", 0));
    co_await End(measured, false);
    co_await view_->ShowVerdict(*result_);
  }

  Task<> End(int measured, bool isResume) {
    const InputLock lock;
    // Written before the request and emptied only after the answer. If the request throws, the try
    // stays here for the next screen.
    LoopState<UnheardTry>() = {gacha_->Id, Status().Token, measured};
    APIRequest request = Request("end").With("token", Status().Token);
    request.With(view_->Measure(), measured).With("is_resume", isResume ? 1 : 0);
    Task<GachaGameEndResultModel> ending = request.SendAsync([game = Status().Game](const JsonNode& data) {
      return GachaGameEndResultModel(game, data, CurrentRewardReader());
    });
    result_ = co_await ending;
    LoopState<UnheardTry>() = {};
    // The next start request needs this token, and Decide shows the new number of tries.
    Status().EndPlay(result_->Token, result_->RetryCount);
  }

  // True: the result is fixed. False: he plays again.
  Task<bool> Decide(bool isResumed) {
    const ResultMessageModel words =
        result_->ResultMessages.empty() ? ResultMessageModel() : result_->ResultMessages.front();
    // With no try left there is nothing to choose: he reads the words, and no fix request is sent.
    if (result_->IsLast) {
      co_await Alert::Create(words.Title, words.Text).WaitUntilSelected();
      co_return true;
    }
    constexpr const char *FIX = "確定", *AGAIN = "やり直す", *BACK = "戻る";
    while (true) {
      // The order of the buttons depends on the way here: a resumed player sees "again" first,
      // another one "fix" first. So POSITIVE means again for the one and fix for the other, which
      // the next test takes into account.
      Task<int> asking = isResumed ? Alert::Create(words.Title, words.Text, AGAIN, FIX).WaitUntilSelected()
                                   : Alert::Create(words.Title, words.Text, FIX, AGAIN).WaitUntilSelected();
      const int answer = co_await asking;
      const bool fixes = answer == (isResumed ? AlertIndex::NEGATIVE : AlertIndex::POSITIVE);
      const std::string question =
          fixes
              ? "本当に確定しますか？"
              : Format(
                    "本当にやり直しますか？\n\n※やり直す場合 今回の結果は削除されます。\n※あと{0}回までやり直せます。",
                    {NumberText(Status().RetryCount)});
      Task<int> confirming = Alert::Create(words.Title, question, fixes ? FIX : AGAIN, BACK).WaitUntilSelected();
      // Any answer but the first button leads back to the first question, so neither choice is
      // made by accident.
      if (co_await confirming != AlertIndex::POSITIVE) continue;
      if (fixes) {
        // Only fixing is told to the server here. Playing again just returns false, and Enter
        // begins the next round.
        co_await UnderLock(Request("fix").SendAsync());
      }
      co_return fixes;
    }
  }

  Gacha gacha_;
  std::unique_ptr<GachaGameView> view_;
  // Empty until the first End has its answer; Decide and the verdict read it without a test, so
  // End must come first.
  std::optional<GachaGameEndResultModel> result_;
  bool isBuilt_ = false, isConfirmed_ = false, hasSounds_ = false;
  Subscription uninterrupted_;
};

}  // namespace

// The gacha must have its Game: the constructor reads it at once to choose the view.
ScreenPtr MakeGachaGame(DisplayObjectContainer& container, Gacha gacha) {
  return std::make_shared<GachaGameViewController>(container, std::move(gacha));
}

}  // namespace game
