/*
 * Turns the outcome of a versus battle into what its result screen shows and does. Kind() picks
 * the sort of screen, Values() collects the numbers, and Actions() supplies the callbacks, leaving
 * those without content empty. All three read the same VersusEnding, whose answer may be null;
 * then the values stop at the result, the battle's type and the opponent's plate. Values() takes
 * one branch per mode, and the Add functions fill in just the fields which that mode has. The
 * class match is worked out separately for the values and for the actions.
 */
#include "game/screens/battle/versus_values.h"

#include <algorithm>

#include "engine/run/container.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/cards/meta_card.h"
#include "game/models/modes/mode_results.h"
#include "game/models/online/pvp_opponent.h"
#include "game/models/online/pvp_record.h"
#include "game/models/selection/battle_answers.h"
#include "game/screens/battle/lent_views.h"
#include "game/services/app/application.h"
#include "game/services/data/user_manager.h"
#include "game/stage/hud/versus_intro.h"
#include "game/stage/results/result_panels.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/profile_cards/profile_card_view.h"

namespace game {
namespace {

using PointKind = BattlePoints::Kind;

// Larger counts are cut to this, so 12000 wins appear as 9999.
constexpr int MOST_WINS_SHOWN = 9999;

// The row of the battle itself, and those of the other kinds that the mode counts.
BattlePoints PointsOf(const PointDetailMap& detail, std::initializer_list<std::pair<PointDetailEnum, PointKind>> others,
                      int continuousWinCount) {
  // The battle row adds the points for winning and losing, so the caller need not say which
  // applied: 30 and 0 give 30. Rows are added for zero points too.
  BattlePoints points{{{PointKind::BATTLE, detail[PointDetailEnum::WIN] + detail[PointDetailEnum::LOSE]},
                       {PointKind::CONTINUOUS_WIN, detail[PointDetailEnum::CONTINUOUS_WIN_CNT]}},
                      continuousWinCount};
  for (const auto& [told, row] : others) points.details.push_back({row, detail[told]});
  return points;
}

// A card missing from the master data gives UNKNOWN instead of a failed lookup. The cast needs
// Element and Tribe to number their values alike.
Tribe TribeOf(const std::string& cardId) {
  const CardMasterRegistry& cards = Application::Services().Resolve<MasterRegistries>()->Cards;
  return cards.Contains(cardId) ? static_cast<Tribe>(cards.GetCardDTO(cardId).Element) : Tribe::UNKNOWN;
}

BattlePoints PointsOf(const ImmutablePvPColosseumResultModel& colosseum, BattleResult result) {
  // Of the two battle rows, the one for the other result is dropped below. Anything that is not a
  // win counts as a loss here.
  const PointType ofOtherResult = result == BattleResult::WIN ? PointType::LOSE : PointType::WIN;
  // Indexed by the distance of a type from PointType::WIN, so the order must follow that enum. A
  // type three places after WIN, for example, becomes DAMAGE. The first two entries share one
  // kind.
  constexpr PointKind ROWS[] = {PointKind::BATTLE,     PointKind::BATTLE,    PointKind::CONTINUOUS_WIN,
                                PointKind::DAMAGE,     PointKind::DIFF_COST, PointKind::FINISH,
                                PointKind::CARD_BONUS, PointKind::MASU_BONUS};
  BattlePoints points{.continuousWinCount = colosseum.ContinuousWinCountAfter};
  for (const ImmutablePointDetailModel& told : colosseum.PointDetails) {
    const int row = static_cast<int>(told.Type) - static_cast<int>(PointType::WIN);
    // Types outside the table are left out, which also keeps the index in range if a new one is
    // told.
    if (row < 0 || row >= std::ssize(ROWS) || told.Type == ofOtherResult) continue;
    BattlePoints::Detail& detail = points.details.emplace_back(BattlePoints::Detail{ROWS[row], told.Point});
    // The picture falls back to the card's own id when no asset is named, but the tribe is looked
    // up by the card id in either case.
    for (const auto& card : told.CardDetail)
      detail.cards.push_back({card.AssetId.empty() ? card.CardId : card.AssetId, TribeOf(card.CardId)});
  }
  return points;
}

// Works for whichever type has these four members. The order of the list is fixed, and whoever
// reads the masteries has to go by the same one.
template <class Mode>
DeckMasteries MasteriesOf(const Mode& mode) {
  const auto of = [](const DeckMasterResultModel& told) { return DeckMastery{told.Before, told.After, told.Max}; };
  return {of(mode.Variety), of(mode.Combo), of(mode.Control), of(mode.BeatDown)};
}

// The proxy must be updated with the result before it is read, so callers get it in that state.
// Each call builds a new proxy from the answer.
ClassMatchRegistProxy ClassMatchOf(const ImmutableBattleResultModel& answer, BattleResult result) {
  ClassMatchRegistProxy proxy(ClassMatchVO(answer.ClassMatch, CurrentRewardReader()));
  proxy.UpdateClassMatchRegist(result);
  return proxy;
}

// The name of the rank is used where there is one, and that of the class otherwise. A next class
// counts just when it starts higher: from 100, a next of 200 is kept, while 100 or no value gives
// none.
ClassStanding StandingOf(const ClassMatchRegistVO& told) {
  const bool hasRank = told.ClassRankID != ClassRankId::UNKNOWN;
  const std::optional<int> next =
      told.NextClassFromPoint.value_or(0) > told.ClassFromPoint ? told.NextClassFromPoint : std::nullopt;
  return {told.ClassID,        std::string(hasRank ? EnumName(told.ClassRankID) : EnumName(told.ClassID)),
          told.ClassName,      told.ClassPoint,
          told.ClassFromPoint, next};
}

// Lists the games of a promotion series and marks the one just played, found by comparing the
// progress before and after. With three games, WIN before and WIN, LOSE after, the list is WIN,
// LOSE, UNKNOWN and latest is 1, counted from 0.
PromotionStanding PromotionOf(const ClassMatchVO& match) {
  const PromotionalBattleVO& before = match.ClassMatchRegistBefore.PromotionalBattle;
  const PromotionalBattleVO& after = match.ClassMatchRegistResult.PromotionalBattle;
  PromotionStanding promotion{.needWinCount = before.NeedWinCount.value_or(0),
                              .isEnd = match.IsPromotionalMatchEnd,
                              .isClear = match.IsPromotionalMatchClear};
  // Progress may be shorter than the series, and a game beyond its end counts as not played.
  const auto at = [](const PromotionalBattleVO& series, std::size_t game) {
    return game < series.Progress.size() ? series.Progress[game] : PromotionalBattleResult::NONE;
  };
  // A negative count is raised to 0 before the cast, which would otherwise turn it into a huge
  // unsigned number.
  for (std::size_t game = 0; game < static_cast<std::size_t>(std::max(before.BattleTotalCount.value_or(0), 0));
       ++game) {
    const PromotionalBattleResult result = at(after, game);
    promotion.games.push_back(result == PromotionalBattleResult::WIN    ? BattleResult::WIN
                              : result == PromotionalBattleResult::LOSE ? BattleResult::LOSE
                                                                        : BattleResult::UNKNOWN);
    if (result != at(before, game)) promotion.latest = game;
  }
  return promotion;
}

// A battle inside a series fills promotion, while promotionBegins tells that a series starts with
// this result. The two are set independently, so a reader should not infer one from the other.
ClassProgress ProgressOf(const ClassMatchRegistProxy& proxy) {
  const ClassMatchVO& match = proxy.ClassMatch;
  ClassProgress progress{StandingOf(match.ClassMatchRegistBefore), StandingOf(match.ClassMatchRegistAfter)};
  if (proxy.IsPromotionalMatch()) progress.promotion = PromotionOf(match);
  progress.promotionBegins = proxy.IsPromotionalMatchStart();
  return progress;
}

// Needs a match that ClassMatchOf() has already updated, since the count of wins in a row comes
// from its result part.
void AddClassMatch(VersusResult& values, const ClassMatchVO& match) {
  values.points = PointsOf(match.PointDetail,
                           {{PointDetailEnum::SAFETY, PointKind::SAFETY}, {PointDetailEnum::RELIEF, PointKind::RELIEF}},
                           match.ClassMatchRegistResult.ContinuousWinCount);
  values.masteries = MasteriesOf(ClassMatchRegistDTO(match));
}

// Fills the glory record and the masteries, and leaves values.points untouched.
void AddGloryMode(VersusResult& values, const ImmutablePvPGloryModeResultModel& glory) {
  values.glory = {glory.BeforeWinCount,  glory.BeforeLoseCount,   glory.AfterWinCount, glory.AfterLoseCount,
                  glory.AddedGloryPoint, glory.CurrentGloryPoint, glory.IsLastGame()};
  values.masteries = MasteriesOf(glory);
}

// A custom battle and the championship tell their points with the same keys. The second knows no difference of rank,
// and in the first it never costs points.
void AddCup(VersusResult& values, const ImmutablePvPCupResultModel& cup, std::optional<int> ranks) {
  values.points = PointsOf(cup.PointDetail, {}, cup.ContinuousWinCountAfter);
  // No value leaves the row out altogether, whereas 0 still adds one.
  if (ranks) values.points.details.push_back({PointKind::RANK_DIFF, *ranks});
  values.points.opponentRanking = cup.OpponentRankingBefore;
  values.eventWinCount = std::min(cup.WinCountAfter, MOST_WINS_SHOWN);
  if (cup.Reward) values.rewards = {*cup.Reward};
}

// Reads values.result to choose between the battle rows, so the result must be set beforehand.
// Without a challenge, the cleared challenges and reward tags keep their defaults.
void AddColosseum(VersusResult& values, const ImmutablePvPColosseumResultModel& colosseum) {
  values.points = PointsOf(colosseum, values.result);
  values.eventWinCount = std::min(colosseum.WinCountAfter, MOST_WINS_SHOWN);
  values.accumulativePoint = colosseum.PointAfter;
  values.isPointColosseum = colosseum.IsPointColosseum();
  values.isLastEventBattle = colosseum.IsClear();
  values.rewards = colosseum.Reward;
  if (!colosseum.Challenge) return;
  values.clearChallenges = colosseum.Challenge->ClearChallenges;
  values.rewardTags = colosseum.Challenge->RewardTags;
}

// Without a user model the plate has just the name, the leader and the class, which then also
// stands for the highest class reached. The leader falls back to the environment's extra card, and
// to an empty id if that is missing as well.
OpponentViewModel PlateOf(const BattlePlayer& known, const UserModel* user) {
  const BattleCardPtr card = BattleContext::Instance().BattleEnvironment.ExtraCard();
  const std::string leader = card ? card->AssetId : "";
  if (!user) return {known.Name, leader, known.ClassMatchId, known.ClassMatchId};
  return {user->Username,
          user->LeaderCard ? user->LeaderCard->AssetId : leader,
          user->ClassMatchClassId,
          user->LastHighestClassId,
          user->BattleCount,
          user->BattleWonCount,
          user->Rank,
          user->UserComment};
}

// The computer is liked without a request.
Task<> Like(Handle<ProfileCardLikeButtonView> button, std::shared_ptr<const PvPBattleOpponentModel> opponent) {
  // The button can disappear while the request is under way, so the handle is tested after the
  // wait. A failed request opens the button again for another try; the animation is kept for a
  // like that went through. The opponent is held by a shared pointer for as long as this runs.
  if (!opponent->IsNPC) {
    const bool hasArrived = co_await MainBattleBridge::SendLike(opponent->UserId);
    if (button && !hasArrived) button->Open();
    if (!hasArrived) co_return;
  }
  if (button) button->StartLikedAnimation();
}

Steps CreateOpponentCard(std::shared_ptr<const PvPBattleOpponentModel> opponent, ObjectRef card, ObjectRef like) {
  const Task<> drawing = ProfileCardView::Draw(*opponent, card);
  const Task<> offering =
      ProfileCardLikeButtonView::Create(ProfileCardLikeButtonView::LikeOf(*opponent), like,
                                        [opponent](auto& button) { button.RunTask(Like(&button, opponent)); });
  co_yield drawing.Operation();
  // Looked up after the drawing is finished, when the view is among the card's children. The card
  // itself may have gone during the wait.
  auto* view = card ? card->GetComponentInChildren<ProfileCardView>() : nullptr;
  if (view) view->SetButtonCallback(TouchDetector::Tap);  // it turns the page
  co_yield offering.Operation();
}

// Takes the rewards by value, because a coroutine can outlive the caller's list and has to own
// what it shows.
Steps ShowRewardDialogs(std::vector<ImmutableRewardModel> rewards) {
  const Task<> reading = MainBattleBridge::ShowClassMatchReward(std::move(rewards));
  co_yield reading.Operation();
}

}  // namespace

BattleWarmup::VersusResultKind VersusEnding::Kind() const {
  using enum BattleWarmup::VersusResultKind;
  // Tested before PvPType, which is therefore not looked at for such a battle. Values() keeps the
  // same order, so that the screen and its numbers match.
  if (battle.IsSkarvel()) return battle.PvPTypeDetail == PvPReadyType::L3 ? SKARVEL_FINAL : SKARVEL;
  switch (battle.PvPType) {
    case PvPType::CLASS_MATCH:
      return battle.IsGloryMode() ? GLORY_MODE : CLASS_MATCH;
    case PvPType::COLOSSEUM:
      return COLOSSEUM;
    case PvPType::CUP:
    case PvPType::CB:
      return POINTS;
    case PvPType::RB:
      return ROYAL_BATTLE;
    default:
      return PLAIN;
  }
}

VersusResult VersusEnding::Values() const {
  VersusResult values{result, battle.PvPType, battle.PvPTypeDetail, PlateOf(battle.Opponent, opponent.get())};
  // Everything below reads the answer. What is set so far comes from the battle and the opponent
  // alone.
  if (!answer) return values;
  const RewardReader reader = CurrentRewardReader();
  if (battle.IsSkarvel()) {
    AddCup(values, {answer->Skarvel, reader}, std::nullopt);
    values.points.unit = "cp";
  } else if (battle.PvPType == PvPType::COLOSSEUM) {
    AddColosseum(values, {answer->Colosseum, reader});
  } else if (battle.PvPType == PvPType::CUP) {
    const ImmutablePvPCupResultModel cup(answer->Cup, reader);
    AddCup(values, cup, cup.RankDiffCountBonus());
  } else if (battle.PvPType == PvPType::CB) {
    const ImmutablePvPCupResultModel tournament(answer->CB, reader);
    // A difference of -3 is passed on as 0 here, while the cup branch above passes it unchanged.
    AddCup(values, tournament, std::max(tournament.RankDiffCountBonus(), 0));
  } else if (battle.PvPType == PvPType::RB) {
    values.clearChallenges = ImmutableChallengeModel(answer->RoyalBattle, reader).ClearChallenges;
  } else if (battle.IsGloryMode() && answer->GloryMode != nullptr) {
    AddGloryMode(values, {answer->GloryMode, reader});
  } else if (battle.PvPType == PvPType::CLASS_MATCH && answer->ClassMatch != nullptr) {
    const ClassMatchRegistProxy match = ClassMatchOf(*answer, result);
    AddClassMatch(values, match.ClassMatch);
    values.classProgress = ProgressOf(match);
  }
  return values;
}

// Starts from the actions common to result screens and adds those for which this battle has data.
ResultActions VersusEnding::Actions() const {
  ResultActions actions = ResultScreenActions();
  if (!battleNo.empty()) actions.presentProblemReport = std::bind_front(PresentProblemReportWebView, battleNo);
  if (opponent && opponent->ProfileCard && !ProfileCardsView::IsIgnoreBattleProfileCard()) {
    // The callback holds its own share of the opponent, so it can run after this VersusEnding is
    // gone.
    actions.createOpponentCard = [opponent = opponent](SceneObject& card, SceneObject& like) {
      return CreateOpponentCard(opponent, &card, &like);
    };
  }
  // The record is copied into the callback, which then does not depend on the registry's pointer.
  if (const CampaignRecord* campaign = BattleContext::Instance().RewardRegistry.EmbedCampaignReward())
    actions.createCampaignPlate = [campaign = *campaign] { return CreateCampaignPlate(campaign); };
  if (!answer || battle.PvPType != PvPType::CLASS_MATCH) return actions;
  // Returns an empty function when there are no rewards, so no dialog is opened for nothing. The
  // bound list is copied at each call, and the action can therefore run more than once.
  const auto tell = [](std::vector<ImmutableRewardModel> rewards) -> std::function<Steps()> {
    if (rewards.empty()) return nullptr;
    return std::bind_front(ShowRewardDialogs, std::move(rewards));
  };
  if (battle.IsGloryMode()) {
    const ImmutablePvPGloryModeResultModel glory(answer->GloryMode, CurrentRewardReader());
    actions.showMasteryRewards = tell(glory.MasterRewards());
    actions.showStockRewards = tell(glory.StockRewards());
  } else {
    // Copied out of the temporary proxy, which is gone at the end of this statement.
    const ClassMatchVO match = ClassMatchOf(*answer, result).ClassMatch;
    actions.showClassUpRewards = tell(match.ClassUpRewards());
    actions.showMasteryRewards = tell(match.MasterRewards());
    actions.showStockRewards = tell(match.StockRewards());
    // The class id is bound by value, so the callback does not refer to the local match.
    actions.noteClassUp = std::bind_front(MainBattleBridge::CheckTutorialFlags, match.ClassMatchRegistAfter.ClassID);
  }
  return actions;
}

}  // namespace game
