// A new player finds his first companion: ten questions recommend one of nine characters, and he chooses any of them.
// Everything that the game needs is downloaded meanwhile; the choice counts once that has ended.
#include "engine/draw/templates.h"
#include "engine/run/time.h"
#include "game/base/loggers.h"
#include "game/base/numbers/chance.h"
#include "game/screens/first_steps/makers.h"
#include "game/screens/first_steps/tribe_test_view.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_preloader.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/waiting_views.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Leads a new player from the opening to a registered companion. Enter loads the sounds, plays the
// opening and asks leave to download; Download then runs by itself while Test puts the questions.
// The choice page stays open for as long as the player likes, and its buttons start ShowDetail,
// Test again or Confirm. The flow reports true only after Register has succeeded, and false when
// the download is declined.
class TribeTestViewController : public AppViewController {
 public:
  explicit TribeTestViewController(const TribeTestFlow& flow) : AppViewController(flow.container), done_(flow.done) {}

  // The download task is let go first, before the bar and the canvas that it works on. canvas_ is
  // still empty if the end comes before Enter has cloned the template, hence the check.
  void Destroy() override {
    download_ = {};
    EndView(bar_);
    if (canvas_) canvas_->Destroy();
    AudioUtils::UnloadBank(AudioBankType::EMBED_DIAGNOSIS);
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    // A task starts when its function is called, so both loads are under way before the first is
    // awaited.
    Task<> loading = AudioUtils::LoadBanksOfFirstMinutes();
    Task<> loadingVoices = AudioUtils::LoadBank(AudioBankType::EMBED_DIAGNOSIS);
    co_await loading;
    co_await loadingVoices;
    ApplicationLock::Unlock();
    AudioUtils::PlayBGM("mus054");

    canvas_ = &Templates::Get("FirstSteps/TribeTest").Clone(&MainScene::Instance()->Object());
    view_ = &canvas_->AddComponent<TribeTestView>();
    // The order is that of Taps: detail, retry, ok. Retry runs the whole of Test again, which ends
    // on the choice page once more.
    view_->Initialize({WhileAlive([this] { ShowDetail(); }), WhileAlive([this] { Run(Test(), OnFailure::STAY); }),
                       WhileAlive([this] { Run(Confirm(), OnFailure::STAY); })});
    ShowCanvas(*canvas_, CameraHelper::Canvas_Camera_9());
    FirstPlayHelper::Log(FirstPlayLogId::TRIBE_TEST_START);
    std::vector<std::string> companions;
    for (const TribeTestResult& result : TribeTestModel::Results()) companions.emplace_back(result.CardId);
    // A local of the coroutine, so it lives until Enter is over, which is after the questions and
    // the first result.
    const auto pictures = AssetBundleUtils::PreloadCharas("512", true, companions);  // before all else is downloaded
    co_await view_->ShowOpening();
    // Finish destroys this screen, so nothing may follow it here.
    if (const bool mayLoad = co_await ConfirmDownload(); !mayLoad) co_return Finish(false);
    // Started but not awaited, so that the questions can be answered meanwhile. The two meet only
    // in the view, where the bar's callback sets it ready.
    download_ = Download();
    co_await Test();
  }

  // --- the questions

  Task<> Test() {
    // Each run has its own model, so a retry begins at question 1 with all scores at zero.
    TribeTestModel model;
    const bool isAnswered = co_await view_->Ask(model);
    // Both fields are written on either path, so nothing of an earlier run remains. Skipping at
    // question 4 leaves no recommendation and 4; answering all ten leaves an id and -1.
    recommended_ = isAnswered ? std::optional(model.Result().Id) : std::nullopt;
    skippedAt_ = isAnswered ? -1 : model.CurrentNo();
    int index = 0;
    if (isAnswered) {
      Endpoints::FirstPlayLogAPIWithTribeTestResult(*recommended_).SendLog();
      co_await view_->ShowResult(model.Result());
      // Ids count from 1 and indexes from 0: id 7 is index 6.
      index = *recommended_ - 1;
    } else {
      Endpoints::FirstPlayLogAPIWithTribeTestSkipQuestionNo(skippedAt_).SendLog();
      index = MathUtils::RandomNumber(0, static_cast<int>(TribeTestModel::Results().size()) - 1);
    }
    // The first argument opens a page in either case; the second marks a character as recommended,
    // which a random one is not.
    view_->ShowChoice(index, isAnswered ? std::optional(index) : std::nullopt);
  }

  // --- the choice

  void ShowDetail() { Run(OpenDetail(TribeTestModel::Results()[view_->SelectedIndex()].CardId), OnFailure::STAY); }

  // The id is taken by value because the coroutine goes on after the caller's temporary string has
  // gone.
  Task<> OpenDetail(std::string cardId) {
    const InputLock lock;
    using namespace LinkageSWF;
    const std::vector<Entry> entries{MAIN_PIECE, CARD_DETAIL, COMMON_ICON, COMMON_CARDTYPE, COMMON_SKILL_ICON};
    co_await LoadSwfBundles(entries);
    const std::vector<std::string> backgrounds{"card_detail_bg"};
    co_await LoadCanvasBundles(backgrounds);
    // Touch stays off for as long as the detail lies above; the callback given to that flow turns
    // it on again.
    view_->SetTouchable(false);
    Flows::Start(ReferenceCardDetailFlow{std::move(cardId), WhileAlive([this] { view_->SetTouchable(true); })});
  }

  Task<> Confirm() {
    // The index is read once, at the tap. The reference stays valid through the waits below, as it
    // points into the constant table.
    const TribeTestResult& chosen = TribeTestModel::Results()[view_->SelectedIndex()];
    view_->SetTouchable(false);
    const int answer =
        co_await Alert::Create("キャラ決定", std::string(chosen.Name) + "を\n最初の仲間にしますか?", "は い", "いいえ")
            .WaitUntilSelected();
    if (answer == AlertIndex::POSITIVE) {
      // After Finish the view is gone, so the coroutine must return before the last line. A no or
      // a failed registration does reach that line, and the player can choose again.
      if (const bool isRegistered = co_await Register(chosen.Id); isRegistered) co_return Finish(true);
    }
    view_->SetTouchable(true);
  }

  // An earlier choice whose answer was lost counts: the server refuses a second one, and the player goes on with it.
  Task<bool> Register(int chosenId) {
    const InputLock lock;
    // Joins the two callbacks into one result that can be awaited: no value stands for success.
    const CompletionSource<std::optional<APIError>> answered;
    Endpoints::FirstPlayLogAPIWithTribeTestEnd(recommended_.value_or(-1), chosenId, skippedAt_)
        .Send(
            [answered](const JsonNode& data) {
              UserManager::Instance().TakeOver(data);
              UserManager::Instance().DoubtPossessions();  // his first deck has been formed, too
              answered.SetResult(std::nullopt);
            },
            [answered](const APIError& error) { answered.SetResult(error); });
    std::optional<APIError> error = co_await answered.GetTask();
    // The outcome of this reading replaces the refusal. If the user's data arrive, error is empty
    // and the registration counts as done, whichever character was tapped now.
    if (error && error->Status == APIStatus::ERRORS_FIRSTPLAY_INVALIDSTEP) {
      const CompletionSource<std::optional<APIError>> read;
      UserManager::Instance().RetrieveUserData([read](const auto& failure) { read.SetResult(failure); });
      error = co_await read.GetTask();
    }
    if (!error) co_return true;
    co_await ShowAPIErrorAsync(*error);
    co_return false;
  }

  void Finish(bool isChosen) {
    // Copied to a local first, since Destroy may release this controller together with its
    // members.
    const auto done = done_;
    Destroy();
    done(isChosen);
  }

  // --- the download

  Task<bool> ConfirmDownload() {
    const AssetSetting& assets = StaticData::Instance().Asset;
    // Consent is stored with the version key, so the question returns only when the key has
    // changed. A no stores nothing, and is therefore asked again next time.
    if (UserPrefs::ConfirmAssetBundleDownloadVersion() == assets.AssetBundleDownloadVersionKey) co_return true;
    const int answer = co_await Alert::Create("データダウンロード",
                                              assets.AssetDownloadSize +
                                                  "MBのデータをダウンロードします。よろしいですか？\n\n"
                                                  "Wi-Fiなど安定した環境でのダウンロードをお勧めします。",
                                              "は い", "いいえ")
                           .WaitUntilSelected();
    if (answer != AlertIndex::POSITIVE) co_return false;
    UserPrefs::SetConfirmAssetBundleDownloadVersion(assets.AssetBundleDownloadVersionKey);
    co_return true;
  }

  // Each round shows a new bar, preloads and returns if no error text was reported. Otherwise the
  // player reads how far it came, and closing that alert starts the next round. Lack of access to
  // the files is the exception: it leads back to the title, as another round would not help.
  Task<> Download() {
    for (;;) {
      EndView(bar_);
      bar_ = std::make_shared<DownloadBarWithCommentView>(WhileAlive([this] {
        AdLogger::SendCompleteDownloadBundle(StaticData::Instance().Asset.AssetBundleMB);
        view_->SetReady(true);
      }));
      bar_->ShowAt(View());
      // Waits out a preload that is already under way before starting its own.
      while (AssetBundlePreloader::preloading()) {
        co_await NextFrame();
      }
      // Set by the error callback of the preload. An empty text afterwards means success; the type
      // is looked at only when there is a text.
      std::string failure;
      CacheErrorType failureType = CacheErrorType::NONE;
      const auto show = WhileAlive([this](float progress) {
        // Cut off to whole per cent, not rounded: 0.756 becomes 75. It is a member because the
        // alert below needs it after the preload has ended.
        progress_ = static_cast<int>(100 * progress);
        bar_->SetProgress(progress);
      });
      Task<> preloading = AssetBundlePreloader::Preload(
          false, Application::Services(), show,
          [&](const std::string& error, CacheErrorType type) { failure = error, failureType = type; });
      co_await preloading;
      // Comes before the look at the failure, so the versions are saved after a failed round as
      // well.
      AssetBundleCacheManager::SaveAssetBundleCacheVersions();
      if (failure.empty()) co_return;
      view_->SetTouchable(false);
      co_await AlertsFactory::CreateDownloadError(progress_, nullptr).WaitUntilSelected();
      if (failureType == CacheErrorType::UNAUTHORIZED_ACCESS)  // the start knows what to do about the folder
        co_return MainScene::Instance()->BackToTitle(TabContent::UNKNOWN, false);
      view_->SetTouchable(true);
    }
  }

  const std::function<void(bool)> done_;
  ObjectRef canvas_;
  Handle<TribeTestView> view_;
  std::shared_ptr<DownloadBarWithCommentView> bar_;
  Task<> download_;
  int progress_ = 0;
  std::optional<int> recommended_;  // the id of a result; none after a skip
  int skippedAt_ = -1;              // the question; -1: all were answered
};

}  // namespace

// Each start of the flow gets a controller of its own, so no state passes from one to the next.
void RegisterTribeTest() {
  Flows::Register<TribeTestFlow>(
      [](const TribeTestFlow& flow) { AppViewController::Present(std::make_shared<TribeTestViewController>(flow)); });
}

}  // namespace game
