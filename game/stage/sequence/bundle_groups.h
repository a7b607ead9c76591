// What each moment of a battle needs loaded before its screens open. The artwork is held until the stage is taken down;
// a load that fails ends its wait like any other.
#pragma once

#include <functional>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/board/battle.h"
#include "game/services/assets/linkage_swf.h"

namespace game::BattleWarmup {

Routine2Ptr LoadSwfs(std::vector<LinkageSWF::Entry> entries);
void UnloadSwfs();

Routine2Ptr InitializeSwfBundles_BattleCommon();
Routine2Ptr InitializeSwfBundles_QuestStart();
Routine2Ptr InitializeSwfBundles_PvPCommon();
Routine2Ptr InitializeSwfBundles_BattleGiveup();
Routine2Ptr InitializeSwfBundles_BattleEnd(bool isResultLose, bool isRetryable);
Routine2Ptr InitializeSwfBundles_PvPEnd();
Routine2Ptr InitializeSwfBundles_PlaybackEnd();
Routine2Ptr InitializeSwfBundles_RoyalBattle();

// --- the canvas views of the result screens

enum class ResultCanvasView {
  CanvasBackgroundDisplay,
  BackButtonView,
  ExpUpView,
  RankUpView,
  ExhibitRetryView,
  RewardView,
  BO3ResultView,
  RoyalBattleResultRateView,
  SkarvelPointView,
  GloryModeResultView,
  GloryModePointView,
  AkashiView,
  PointView,
  PromotionalMatchInfoView,
  ClassInfoView,
  ClassMatchPointView,
  PromotionalMatchStartLogoView,
  ColosseumPointView,
  AccumulativePointView,
  WinCountView,
  WinnerView,
};
using InitializeResultView = std::function<Steps(ResultCanvasView)>;  // the result screens know how each is made

// Versus battles, as far as their results differ.
enum class VersusResultKind { PLAIN, SKARVEL, SKARVEL_FINAL, GLORY_MODE, CLASS_MATCH, ROYAL_BATTLE, POINTS, COLOSSEUM };

std::vector<ResultCanvasView> PvEBattleEndViews(bool isResultLose, bool isRetryable);
std::vector<ResultCanvasView> PvPBattleEndViews(VersusResultKind kind, BattleResult result);

Routine2Ptr InitializeCanvasBundles_PvEBattleEnd(bool isResultLose, bool isRetryable, InitializeResultView initialize);
Routine2Ptr InitializeBundles_PvPEnd(VersusResultKind kind, BattleResult result, InitializeResultView initialize);

}  // namespace game::BattleWarmup
