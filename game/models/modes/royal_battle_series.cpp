/*
 * Turns the replies about a running series into models: the game about to be played, the results
 * so far and what the last game has brought. The game model reads the mode first and hands each
 * part of the reply to the constructor of its own model. The royal battle and the other series
 * share this path, and the key that is present, "royal_battle" or "skarvel", decides which fields
 * are filled. Decks are marked as locked by the server; the methods here only search or list those
 * marks.
 */
#include "game/models/modes/royal_battle_series.h"

#include <algorithm>

#include "game/definitions/app/content_links.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// The cast checks nothing, so a number without a name in the enum passes through as it is.
GameResultNo ReadGameResultNo(const JsonNode& gameResult) {
  return static_cast<GameResultNo>(AppModel::ParseJSONValue(gameResult, "game_result_no", 1));
}

// A draw counts as NOGAME. An unknown name still yields a value, so GameProgress keeps one entry
// for each game sent.
BattleResult GameResultNamed(std::string_view name) {
  if (name == "win") return BattleResult::WIN;
  if (name == "lose") return BattleResult::LOSE;
  return name == "draw" ? BattleResult::NOGAME : BattleResult::UNKNOWN;
}

}  // namespace

ImmutableExpModel::ImmutableExpModel(const JsonNode& node)
    : RecommendContents(game::RecommendContents(node["recommend_contents"])) {
  const ReadFields read(node);
  read("max_rank", MaxRank)("rank", Rank)("tutorial_status", TutorialStatus);
  read("exp", Exp)("exp_progress", ExpProgress)("next_rank_exp", NextRankExp);
  // The key "max_stamina" is read twice: here as a value before and after, below as a plain
  // number.
  read("max_stamina", MaxStaminaBeforAfter)("max_cost", MaxCost)("max_friend", MaxFriend)("max_box_slot", MaxBoxSlot);
  read("curr_stamina", CurrentStamina)("max_stamina", MaxStamina);
  read("recovery_speed", RecoverySpeed)("first_recovery_time", FirstRecoveryTime);
  for (const JsonNode& exp : node["exp_table"].Items()) ExpTable.push_back(ReadNumber<int>(exp.Value()));
}

ImmutableRoyalBattleGameResultModel::ImmutableRoyalBattleGameResultModel(const JsonNode& gameResult)
    : GameResultNo(ReadGameResultNo(gameResult)), ExpModel(gameResult) {
  // The counts lie in the child node, but the result number and the experience beside it, so those
  // two take the outer node.
  const ReadFields read(gameResult["royal_battle"]);
  read("bo1_game_win_cnt", BO1GameWinCount)("bo1_game_play_cnt", BO1GamePlayCount);
  read("bo3_game_win_cnt", BO3GameWinCount)("bo3_game_play_cnt", BO3GamePlayCount);
  read("temporary_game_play_cnt", TemporaryGamePlayCount)("game_continuous_win_cnt", GameContinuousWinCount);
  read("royal_elo_rating", RoyalEloRating)("royal_elo_rating_ranking", RoyalEloRatingRanking);
  read("highest_royal_elo_rating_before", HighestRoyalEloRatingBefore);
  read("highest_royal_elo_rating_after", HighestRoyalEloRatingAfter);
  read("highest_royal_elo_rating_ranking", HighestRoyalEloRatingRanking)("valid_user_cnt", ValidUserCount);
}

ImmutableSkarvelRound3GameResultModel::ImmutableSkarvelRound3GameResultModel(const JsonNode& gameResult)
    : GameResultNo(ReadGameResultNo(gameResult)), ExpModel(gameResult) {
  const JsonNode& round = gameResult["skarvel"];
  const ReadFields read(round);
  read("game_cnt", GameCount)("game_cnt_limit", GameCountLimit)("game_win_cnt", GameWinCount);
  read("game_play_cnt", GamePlayCount)("game_continuous_win_cnt", GameContinuousWinCount);
  read("opponent_ranking_before", OpponentRankingBefor)("ranking", Ranking);
  read("point_before", PointBefor)("point_after", PointAfter);
  // Details not sent stay apart from an empty list: TotalBonus gives none for the first and 0 for
  // the second.
  if (ReadFields::IsSent(round, "point_detail")) {
    PointDetails = ReadRecords<ImmutablePointDetailModel>(round["point_detail"]);
  }
}

// Adds up every detail whatever its type, so the total can exceed the sum of the three named
// bonuses.
std::optional<int> ImmutableSkarvelRound3GameResultModel::TotalBonus() const {
  if (!PointDetails) return std::nullopt;
  int total = 0;
  for (const ImmutablePointDetailModel& detail : *PointDetails) total += detail.Point;
  return total;
}

// Only the first detail of a type counts here, while TotalBonus adds them all. A type that is
// missing gives none, not 0.
std::optional<int> ImmutableSkarvelRound3GameResultModel::Bonus(PointType type) const {
  if (!PointDetails) return std::nullopt;
  const auto found = std::ranges::find(*PointDetails, type, &ImmutablePointDetailModel::Type);
  return found == PointDetails->end() ? std::nullopt : std::optional(found->Point);
}

ImmutableRoyalBattleDeckModel::ImmutableRoyalBattleDeckModel(const JsonNode& node) {
  ReadFields{node}("deck_no", DeckNo)("name", Name)("deck_type", DeckType)("locked", Locked);
  for (const JsonNode& item : node["deck_card"].Items()) {
    // The reference is used only before the next card is added, as growth of the vector would
    // invalidate it.
    DeckCard& card = DeckCards.emplace_back();
    ReadFields{item}("ownership", card.OwnerShip)("card_uqid", card.CardUqid);
  }
}

ImmutableRoyalBattleUserInfoModel::ImmutableRoyalBattleUserInfoModel(const JsonNode& node)
    : RoyalBattleDecks(ReadRecords<ImmutableRoyalBattleDeckModel>(node["royal_battle_deck"])) {
  // Only one kind of series is read, and the numbers of the other stay 0. An empty node leaves
  // them all at 0.
  if (node.Has("royal_battle")) {
    const ReadFields read(node["royal_battle"]);
    read("royal_elo_rating", RoyalEloRating)("bo1_game_win_cnt", BO1GameWinCount)("bo3_game_win_cnt", BO3GameWinCount);
  } else {
    ReadFields{node["skarvel"]}("ranking", SkarvelRanking)("game_continuous_win_cnt", SkarvelContinuousWinCnt);
  }
}

// Goes by the order of the list, not by the smallest number. With decks 1 and 2 locked and 3 free
// it gives 3, and LockedDeckNos gives 1 and 2.
std::optional<int> ImmutableRoyalBattleUserInfoModel::FirstUsableDeckNo() const {
  const auto found = std::ranges::find(RoyalBattleDecks, false, &ImmutableRoyalBattleDeckModel::Locked);
  return found == RoyalBattleDecks.end() ? std::nullopt : std::optional(found->DeckNo);
}

std::vector<int> ImmutableRoyalBattleUserInfoModel::LockedDeckNos() const {
  std::vector<int> numbers;
  for (const ImmutableRoyalBattleDeckModel& deck : RoyalBattleDecks) {
    if (deck.Locked) numbers.push_back(deck.DeckNo);
  }
  return numbers;
}

// The opponent's node is read twice, once for his decks and record and once for his profile.
ImmutableRoyalBattlePrepareModel::ImmutableRoyalBattlePrepareModel(int totalBattleRound, const JsonNode& node)
    : TotalBattleRound(totalBattleRound),
      PlayerInfo(node["own"]),
      OpponentInfo(node["opponent"]),
      OpponentDetail(node["opponent"]) {
  ReadFields{node}("battle_round", BattleRound)("progress_token", ProgressToken);
}

// The flags go by position in the list, not by deck number.
std::vector<bool> ImmutableRoyalBattlePrepareModel::OwnLockDecks() const {
  std::vector<bool> locks;
  for (const ImmutableRoyalBattleDeckModel& deck : PlayerInfo.RoyalBattleDecks) locks.push_back(deck.Locked);
  return locks;
}

ImmutableRoyalBattleInfoModel::ImmutableRoyalBattleInfoModel(const JsonNode& node)
    : SkarvelRound(3), ElementCorrections(ReadRecords<ElementCorrectionModel>(node["element_correction"])) {
  const ReadFields read(node);
  read("term_id", RoyalBattleTermId)("term_name", RoyalBattleTermName)("date", RoyalBattleDate);
  read("skarvel_season", SkarvelSeason)("round", SkarvelRound);
}

// With two corrections, round 2 takes index 1, while rounds 0 and 3 get a default one instead of
// reading outside the list.
ElementCorrectionModel ImmutableRoyalBattleInfoModel::RoundElementCorrection(int round) const {
  if (round < 1 || round > std::ssize(ElementCorrections)) return {};
  return ElementCorrections[static_cast<std::size_t>(round - 1)];
}

ImmutableRoyalBattleGameModel::ImmutableRoyalBattleGameModel(std::string gameNo, const JsonNode& node)
    : GameNo(std::move(gameNo)) {
  ReadFields{node}("game_mode", GameMode);
  const JsonNode& series = node[node.Has("royal_battle") ? "royal_battle" : "skarvel"];
  if (series) RoyalBattleInfo = ImmutableRoyalBattleInfoModel(series);
  // The mode must have been read by now, as it sets the length of the series: 1 game for BO1, 3
  // for any other value, NONE included.
  if (node.Has("battle_prepare"))
    BattlePrepare = {GameMode == RoyalBattleGameMode::BO1 ? 1 : 3, node["battle_prepare"]};
  for (const JsonNode& game : node["game_progress"].Items()) GameProgress.push_back(GameResultNamed(game.Value()));

  const JsonNode& result = node["game_result"];
  // At most one of the two results is filled, and neither while no game has ended with one. Both
  // take the whole result node, since the experience lies outside the child that is tested.
  if (result.Has("royal_battle"))
    RoyalBattleResult.emplace(result);
  else if (result.Has("skarvel"))
    SkarvelRoun3Result.emplace(result);
}

// The game number comes from the caller and is not read from the reply.
ImmutableRoyalBattleCheckModel::ImmutableRoyalBattleCheckModel(std::string gameNo, const JsonNode& node)
    : GameNo(std::move(gameNo)) {
  const ReadFields read(node);
  read("game_status", GameStatus)("pvp_battle_no", PvPBattleNo)("pvp_type", PvPType);
  read("owner_user_id", OwnerUserId)("opponent_user_id", OpponentUserId);
}

}  // namespace game
