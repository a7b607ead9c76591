// The lists of the colosseums and of the cups.

#include "game/definitions/app/screens.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/selection/versus_menus.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/frame/mode_screens.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/selection/battle_list_screens.h"

namespace game {
namespace {

// The text says that cup decks are now bound by limits on aura skill pieces, leaders and rarity.
// Its flag is separate from that of the colosseum, so each agreement is tracked by itself.
Task<bool> AgreeToCupRules() {
  return AgreementController::Present("カップ戦について",
                                      "2023年1月以降、カップ戦デッキにデッキルールが追加されました。\n\n"
                                      "・オーラスキル駒の編成制限\n・リーダ編成制限\n・レアリティ編成制限\n\n"
                                      "ご確認いただき同意の上ご利用ください。",
                                      &TutorialFlagList::CUP_AGREE_ALERT);
}

Task<bool> AgreeToColosseumRules() {
  return AgreementMastersShiftController::Present(
      "超コロシアムについて",
      "超コロシアムでは通常のゲーム時と異なる遊び方を楽しんでいただくため、ゲームバランス調整のために"
      "スキルバッジによるキャラ駒の能力調整、特定のキャラ駒の使用禁止、その他のルール設定をしております。"
      "ゲームバランス調整の内容や運用ルールは適宜更新されますので、本利用条件および超コロシアムのルールに"
      "同意の上ご利用ください。",
      AgreementMastersShiftController::MastersShiftMessage, "", TutorialFlagList::SUPER_COLOSSEUM_AGREE_ALERT);
}

// Lists the battles of one category, colosseum or cup, and opens the one chosen. While appearing
// it renews the list and asks for agreement to the rules; CompleteAppearTask then either leaves or
// builds the views and follows the navigation options. A choice runs through SelectBattle, the
// recommendation alert and Open.
class VsPlayerBattleCategoryViewController : public AbstractBattleCategoryViewController {
 public:
  VsPlayerBattleCategoryViewController(DisplayObjectContainer& container, std::shared_ptr<BattleCategoryInfoModel> info)
      : AbstractBattleCategoryViewController(container, std::move(info)) {}

 private:
  // Who comes back, or stays past midnight, finds those that have begun since.
  Task<> RenewCategory() {
    try {
      const std::shared_ptr<VsPlayerModel> model = co_await VsPlayerAPICache().RetrieveAsync<ReadNow<VsPlayerModel>>();
      // A category that the new model no longer has gives null, and the info already held is kept.
      if (const auto info = model->GetCategoryInfoAt(GetBattleCategory())) categoryInfo_ = info;
    } catch (const APIErrorException&) {
      // The list stays as it is.
    }
  }

  Task<> CreateAdditionalAppearTask() override {
    co_await RenewCategory();
    const bool isCup = GetBattleCategory() == BattleCategory::CUP;
    // With no cup to enter there is nothing to agree to. The colosseum asks even when its list is
    // empty.
    if (isCup && GetActiveBattleList().empty()) co_return;
    Task<bool> asking = isCup ? AgreeToCupRules() : AgreeToColosseumRules();
    const bool hasAgreed = co_await asking;
    isRefused_ = !hasAgreed;
  }

  void CompleteAppearTask() override {
    // A refusal leaves before any view is built.
    if (isRefused_) return Pop();
    AbstractBattleListViewController::CompleteAppearTask();
    AddViews();
    const NavigationOptions options = CurrentNavigationOptions;
    if (options.BattleEventType == BattleEventType::CD) ScrollToIndex(GetEventBattleTypeIndex(BattleEventType::CD));
    BattleAreaPtr named = FindActiveBattle(options.BattleId, BattleEventType::UNKNOWN);
    for (const std::string& battleId : options.BattleIds) {
      // BattleId goes first, then the first active one of BattleIds: if it finds nothing and only
      // the second of two ids is active, the second is selected.
      if (!named) named = FindActiveBattle(battleId, BattleEventType::UNKNOWN);
    }
    if (named) SelectBattle(named, options);
  }

  void SelectBattle(const BattleAreaPtr& battle, const NavigationOptions& options) override {
    AbstractBattleCategoryViewController::SelectBattle(battle, options);
    // The clock is read at the moment of the choice, since a battle may have ended while its list
    // stood open.
    if (!BattleAreaHelper::IsInSessionNow(battle.get(), APIClock::Now())) return ShowDeactiveAlert(battle.get());
    // Battle and options are captured by value, because the alert may be answered after this call
    // has returned.
    ShowRecommendRuleAlert(*this, *battle, [this, battle, options] { Run(Open(battle, options), OnFailure::POP); });
  }

  // One that is locked opens too, after it has said how to unlock it.
  Task<> Open(BattleAreaPtr battle, NavigationOptions options) {
    if (battle->IsUnlockAlert()) {
      co_await AlertsFactory::CreateUnlockCondition(battle->UnlockAlert).WaitUntilSelected();
    }
    // The colosseum goes straight to its screen; a cup must be within its term and needs its
    // details from the server first.
    if (const auto colosseum = std::dynamic_pointer_cast<ColosseumAreaModel>(battle)) {
      Push(Screens::Make(Container(), ColosseumScreen{colosseum}), Content::UNKNOWN, options);
    } else if (battle->BattleType == BattleType::CUP && CheckCupTerm(battle.get())) {
      co_await RetrieveCupInfo();
    }
  }

  bool CheckCupTerm(const AbstractBattleAreaModel* cup) const {
    if (BattleAreaHelper::GetScheduleNow(cup, APIClock::Now())) return true;
    ShowDeactiveAlert(cup);
    return false;
  }

  Task<> RetrieveCupInfo() {
    // Held until the coroutine ends, so input stays locked while the answer is awaited.
    const InputLock lock;
    const CupInfoModel answer = co_await AskForNews<ReadNow<CupInfoModel>>(Endpoints::CupInfoAPI());
    const auto info = std::make_shared<CupInfoModel>(answer);
    UserManager& users = UserManager::Instance();
    // Takes the status out of the info as it is applied, so the term screen receives an info
    // without it.
    if (info->TutorialStatus) users.ChangeTutorialStatus(std::exchange(info->TutorialStatus, std::nullopt));
    // Unlocked contents make the cached menu stale; clearing it has the next retrieval fetch anew.
    if (info->UnlockContents) VsPlayerAPICache().Clear();
    // Checked a second time, now on the area in the answer: the term may have ended during the
    // request.
    if (CheckCupTerm(info->BattleArea.get())) Push(Screens::Make(Container(), CupTermScreen{info}));
  }

  // Set while appearing and read once that is complete. It stays false when no question was asked,
  // so an empty cup list is still shown.
  bool isRefused_ = false;
};

}  // namespace

ScreenPtr MakeVsPlayerBattleCategory(DisplayObjectContainer& container, std::shared_ptr<BattleCategoryInfoModel> info) {
  return std::make_shared<VsPlayerBattleCategoryViewController>(container, std::move(info));
}

}  // namespace game
