// The ready-made alerts of choosing a battle: events, schedules and the tower.
#pragma once

#include "game/definitions/battles/battle_selection.h"
#include "game/definitions/battles/match_results.h"
#include "game/ui/alerts/alert.h"

namespace game {

// Declared only, since CreateBattleRule takes it by reference. Code that builds or reads one needs
// deck_rule.h.
struct DeckRuleModel;

namespace AlertsFactory {

// Here and below, a callback left out means that the caller does not learn of the closing.
Alert& CreateAlreadyClearColosseum(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateDeactiveEvent(const std::string& areaName, const CanvasAlert::Callback& callback = nullptr);
// currentTermToTime is when the current term ends, as a Unix time on the scale LocalTime formats;
// it is not when the next battle starts.
Alert& CreateOutOfBattleScheduleTerm(const std::string& battleName, BattleScheduleTerm currentTerm,
                                     double currentTermToTime, const CanvasAlert::Callback& callback = nullptr);
// nextScheduleTime is shown as given, so the caller formats it; leave it empty when the next date
// is not known.
Alert& CreateBattlePreparationTruncTerm(const std::string& battleName, const std::string& nextScheduleTime,
                                        bool isTrunc, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBattleCountLimit(const std::string& battleName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEditEventDeck(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantRetrieveEventDeck(const std::string& eventName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateEmptyOpponent(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateOfflineOpponent(const std::string& username, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSearchOwnId(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePvPPenaltyBattleAI(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateTowerFloorCleard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateNextPossibleStage(int stageNo, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateLimitClassStage(ClassMatchId limitClassId, const CanvasAlert::Callback& callback = nullptr);
// Asks a question, so without a callback the player's yes has no effect.
// CreateBattleRecommendEntry is alike in this.
Alert& CreateTowerSkipCheck(const std::string& title, const std::string& message,
                            const CanvasAlert::Callback& callback = nullptr);
Alert& CreateTowerSkip(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateAlreadyTowerSkip(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBattleRecommendEntry(const std::string& title, const std::string& message,
                                  const CanvasAlert::Callback& callback = nullptr);
Alert& CreateOutOfBattleSchedule(const CanvasAlert::Callback& callback = nullptr);
// Pass 0 when the next battle is not known. It takes no callback, so nothing can be chained to its
// closing.
Alert& CreateGloryTruceTerm(double nextBattleTime);
Alert& CreateUnlockCondition(const std::string& message, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateUnlockStageCondition(const CanvasAlert::Callback& callback = nullptr);

// mapTypeExists only decides whether the board row appears; the kind of board is not named.
Alert& CreateBattleRule(const DeckRuleModel& deckRule, bool mapTypeExists, const std::string& bannerUrl,
                        const CanvasAlert::Callback& callback = nullptr);

}  // namespace AlertsFactory

}  // namespace game
