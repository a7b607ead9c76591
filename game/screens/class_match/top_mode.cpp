/*
 * Sends the requests of the class match and the glory mode, and turns the info answer into the
 * state that the top screen works from. The constructor settles everything that depends on the
 * time of arrival and picks the first page. After that, the page decides which of the two modes
 * the rule, the term and the stamina are taken from. Stamina and tutorial state are worked out at
 * each call, so they follow the clock and the player's flag without a new request.
 */
#include "game/screens/class_match/top_mode.h"

#include "game/models/selection/battle_area_helper.h"
#include "game/services/data/paying.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"

namespace game {

Task<ClassMatchInfoModel> ClassMatchAPIRepository::Info() {
  const APIRequest request("/classmatch/info", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION);  // it tells news once
  return AskForNews(request, [](const JsonNode& data) { return ClassMatchInfoModel(data, CurrentRewardReader()); });
}

Task<ClassMatchReportList> ClassMatchAPIRepository::ReportList() {
  return APIRequest("/classmatch/report").SendAsync<ClassMatchReportList>();
}

Task<GloryModeBattleChallenge> GloryModeAPIRepository::Challenge(int challengePoint) {
  return APIRequest("/glorymode/challenge")
      .With("challenge_point", challengePoint)
      .SendAsync<GloryModeBattleChallenge>();
}

Task<GloryModeReportList> GloryModeAPIRepository::ReportList() {
  return APIRequest("/glorymode/report").SendAsync<GloryModeReportList>();
}

Task<GloryModeReportDetail> GloryModeAPIRepository::ReportDetail(std::string season) {
  return APIRequest("/glorymode/reportdetail").With("season", season).SendAsync<GloryModeReportDetail>();
}

// The members are initialised in the order of their declaration, with ClassMatchInfo first. The
// others read from that member, because the parameter has been moved from by then.
ClassMatchTopModeUseCase::ClassMatchTopModeUseCase(ClassMatchInfoModel info, int rememberedTopPage, double now)
    : ClassMatchInfo(std::move(info)),
      BonusList(ClassMatchInfo.BonusList.CreateNewList(now)),
      IsTotalization(ClassMatchInfo.Status.ClassMatchReport.Season.IsTotalization(now)),
      IsStockEventDuration(ClassMatchInfo.StockReward.StockEvent &&
                           IDurationableEx::IsDuration(*ClassMatchInfo.StockReward.StockEvent, now)),
      GloryModeUnlockedJustNow(ClassMatchInfo.ResultMessageList.MessageExists(ResultMessageType::GLORY_MODE_UNLOCK)) {
  const bool wasMaster = DisplayTitleDefinition::IsDiamondMaster(ClassMatchInfo.Status.LastHighestClass.Id);
  // The remembered page is one input among several, next to whether the glory mode exists, can be
  // previewed or was unlocked just now. Any result but GM opens the class match.
  const PvPReadyType first = ClassMatchPvPReadyTypeService::GetFirstPageType(
      rememberedTopPage, {ClassMatchInfo.GloryModeInfo.Exists, ClassMatchInfo.GloryModePreviewEnabled(),
                          GloryModeUnlockedJustNow, TutorialSpec().UnlockedTutorialRequired(), wasMaster});
  page_ = first == PvPReadyType::GM ? GLORY_MODE_PAGE : CLASS_MATCH_PAGE;
}

const IClassMatchRule& ClassMatchTopModeUseCase::CurrentRule() const {
  if (IsClassMatchPage()) return ClassMatchInfo;
  return ClassMatchInfo.GloryModeInfo;
}

// The class match has no truce here and counts as in battle throughout; the glory mode goes by its
// own schedule.
BattleScheduleTerm ClassMatchTopModeUseCase::CurrentModeTerm() const {
  return IsClassMatchPage() ? BattleScheduleTerm::BATTLE : ClassMatchInfo.GloryModeInfo.CurrentBattleTerm();
}

int ClassMatchTopModeUseCase::Stamina() const {
  const int stamina = IsClassMatchPage() ? ClassMatchInfo.ClassMatchStamina : ClassMatchInfo.GloryModeInfo.Stamina;
  // The clock is read at each call, so the same page can give a higher cost once a bonus has
  // ended. The controller's tick relies on this when it refreshes the footer.
  return BonusHelper::GetRequiredStamina(stamina, &BonusList, APIClock::Now());
}

GloryModeTutorialSpec ClassMatchTopModeUseCase::TutorialSpec() const {
  return {ClassMatchInfo.GloryModePreviewEnabled(), ClassMatchInfo.GloryModeJoinEnabled(),
          TutorialFlagList::GLORY_MODE("").GetValue()};
}

bool ClassMatchTopModeUseCase::GloryModePageExists() const {
  // The server must know the mode at all; beyond that, either its own preview setting or the
  // tutorial state is enough to show the page.
  return ClassMatchInfo.GloryModeInfo.Exists &&
         (ClassMatchInfo.GloryModePreviewEnabled() || TutorialSpec().PreviewEnabled());
}

}  // namespace game
