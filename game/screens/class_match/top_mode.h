// What the top of the season match knows: the server's answer, which of the two modes is on the screen, and what
// follows from both.
#pragma once

#include "engine/run/task.h"
#include "game/models/modes/class_match.h"

namespace game {

namespace ClassMatchAPIRepository {
Task<ClassMatchInfoModel> Info();
Task<ClassMatchReportList> ReportList();
}  // namespace ClassMatchAPIRepository

namespace GloryModeAPIRepository {
Task<GloryModeBattleChallenge> Challenge(int challengePoint);
Task<GloryModeReportList> ReportList();
Task<GloryModeReportDetail> ReportDetail(std::string season);
}  // namespace GloryModeAPIRepository

// Pages are counted from 1: the class match, the glory mode.
class ClassMatchTopModeUseCase {
 public:
  static constexpr int CLASS_MATCH_PAGE = 1, GLORY_MODE_PAGE = 2;
  ClassMatchTopModeUseCase(ClassMatchInfoModel info, int rememberedTopPage, double now);

  ClassMatchInfoModel ClassMatchInfo;
  ImmutableBonusListModel BonusList;  // those that hold at present
  bool IsTotalization, IsStockEventDuration;
  bool GloryModeUnlockedJustNow;  // until the player has been shown it

  int Page() const { return page_; }
  void ChangePage(int page) { page_ = page; }
  bool IsClassMatchPage() const { return page_ == CLASS_MATCH_PAGE; }
  PvPReadyType CurrentPvPReadyType() const { return IsClassMatchPage() ? PvPReadyType::CM : PvPReadyType::GM; }

  const IClassMatchRule& CurrentRule() const;
  BattleScheduleTerm CurrentModeTerm() const;
  int Stamina() const;  // of one battle, with the bonuses
  bool IsGloryModeLock() const { return !IsClassMatchPage() && !ClassMatchInfo.GloryModeInfo.IsJoined(); }
  bool IsRecommendRankVisible() const { return IsClassMatchPage() && ClassMatchInfo.RecommendRule.HasRule(); }

  GloryModeTutorialSpec TutorialSpec() const;  // as the player's digit is at this moment
  bool GloryModePageExists() const;

 private:
  int page_ = CLASS_MATCH_PAGE;
};

}  // namespace game
