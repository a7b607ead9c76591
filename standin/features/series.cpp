// The series of two players: /pvpgame. Its rules lie in standin/series.h.
#include "standin/series.h"

#include <algorithm>
#include <cmath>

#include "engine/base/crypt.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/models/decks/deck_types.h"
#include "standin/features/championship.h"
#include "standin/features/features.h"
#include "standin/features/series.h"
#include "standin/play/play_server.h"

namespace standin {
namespace {

constexpr double SERIES_ARE_KEPT = 24 * 60 * 60'000.0;
constexpr int FIRST_RATING = 1500, RATING_AT_STAKE = 32;
constexpr int WINNERS_EXP = 60, LOSERS_EXP = 20;

int IntOf(const JsonNode& node, std::string_view key, int otherwise = 0) {
  return node.Has(key) ? ReadNumber<int>(node[key].Value()) : otherwise;
}

std::string Packed(const Series& series) {
  return std::string(TextOf(WriteMessagePack(series)));
}

void Save(Call& call, const Series& series) {
  call.store.Put("series", series.no, Packed(series), call.now + SERIES_ARE_KEPT);
}

// As it stands at this moment: who is in the room decides much.
Series Load(Call& call, std::string_view no) {
  const std::optional<std::string> stored = call.store.Get("series", no);
  if (!stored) throw Refusal{APIStatus::ERRORS_PVPGAME_EXPIRED};
  Series series = ReadMessagePack<Series>(BytesOf(*stored));
  const auto isThere = [&](Series::Side side) {
    return call.play && call.play->IsInRoom(NumberText(series.players[side].id));
  };
  series.Visit({isThere(Series::OWNER), isThere(Series::GUEST)}, call.now);
  return series;
}

Series LoadNamed(Call& call) {
  return Load(call, call.Text("game_no"));
}

// --- What a client is told

DeckType TypeOf(Call& call, const Player& owner, const OwnedDeck& deck) {
  int counts[3] = {};
  for (const std::string& uqId : deck.cardUqIds) {
    const int tribe = call.catalog.Card(owner.Card(uqId).cardId).Element;
    for (const Tribe each : {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON})
      counts[static_cast<int>(each) - static_cast<int>(Tribe::GOD)] += static_cast<int>(each) == tribe;
  }
  constexpr DeckType TYPES[] = {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN};
  for (int i = 0; i < 3; ++i)
    if (counts[i] >= DeckTypeSpecification::TRIBE_DECK_MIN_COUNT) return TYPES[i];
  const bool isMixed = std::ranges::min(counts) >= DeckTypeSpecification::VARIETY_DECK_MIN_COUNT;
  return isMixed ? DeckType::DECK : DeckType::UNKNOWN;
}

JsonNode DecksJson(Call& call, const Series::Player& side) {
  const Player& owner = *call.Find(side.id);
  JsonNode decks = JsonNode::Array();
  for (const OwnedDeck& deck : owner.decks) {
    if (deck.kind != "royal_battle" || deck.groupNo != side.groupNo || deck.cardUqIds.empty()) continue;
    decks.Add(JsonNode::Object({{"deck_no", deck.no},
                                {"name", deck.name},
                                {"deck_type", ToLower(EnumName(TypeOf(call, owner, deck)))},
                                {"locked", std::ranges::count(side.playedDecks, deck.no) > 0}}));
  }
  return decks;
}

bool IsRoyal(const Series& series) {
  return series.type == "RB";
}

void AddPlayerInfo(Call& call, const Series& series, const Series::Player& side, JsonNode& json) {
  json.Set("royal_battle_deck", DecksJson(call, side));
  if (IsRoyal(series))
    json.Set("royal_battle", SeriesRecordOf(call, side.id).Clone());
  else
    json.Set("skarvel", ChampionshipStandingOf(call, side.id));
}

JsonNode ProgressJson(Call& call, const Series& series, Series::Side me) {
  const Series::Side other = me == Series::OWNER ? Series::GUEST : Series::OWNER;
  JsonNode own = JsonNode::Object();
  AddPlayerInfo(call, series, series.players[me], own);
  JsonNode opponent = OpponentJson(call, *call.Find(series.players[other].id));
  AddPlayerInfo(call, series, series.players[other], opponent);

  JsonNode games = JsonNode::Array();
  for (int game = 0; game < series.mostGames; ++game) {
    if (game >= std::ssize(series.winners)) {
      games.Add(nullptr);
      continue;
    }
    const Series::Side winner = series.winners[static_cast<std::size_t>(game)];
    games.Add(winner == me ? "win" : winner == other ? "lose" : "draw");
  }
  const JsonNode rules = SeriesRulesOf(call, series.type);
  return JsonNode::Object(
      {{"game_mode", series.mostGames == 1 ? "BO1" : "BO3"},
       {IsRoyal(series) ? "royal_battle" : "skarvel",
        JsonNode::Object({{"element_correction", rules["element_correction"]}})},
       {"battle_prepare", JsonNode::Object({{"battle_round", std::min(series.Round(), series.mostGames)},
                                            {"progress_token", series.ProgressToken()},
                                            {"own", own},
                                            {"opponent", opponent}})},
       {"game_progress", games}});
}

// --- The end. It counts for both at once, and each is paid when he hears of it

void CountRoyal(Call& call, const Series& series, Series::Side side, int ratingChange) {
  const bool hasWon = series.winner == side;
  JsonNode record = SeriesRecordOf(call, series.players[side].id);
  JsonNode change = JsonNode::Object();
  const auto set = [&](const std::string& key, int after) {
    change.Set(key + "_before", IntOf(record, key)).Set(key + "_after", after);
    record.Set(key, after);
  };
  const std::string mode = series.mostGames == 1 ? "bo1" : "bo3";
  const bool counts = series.winner != Series::NOBODY;
  for (const char* each : {"bo1", "bo3"}) {
    const std::string plays = std::string(each) + "_game_play_cnt", wins = std::string(each) + "_game_win_cnt";
    set(plays, IntOf(record, plays) + (counts && mode == each));
    set(wins, IntOf(record, wins) + (hasWon && mode == each));
  }
  set("game_continuous_win_cnt", !counts  ? IntOf(record, "game_continuous_win_cnt")
                                 : hasWon ? IntOf(record, "game_continuous_win_cnt") + 1
                                          : 0);
  set("royal_elo_rating", IntOf(record, "royal_elo_rating") + ratingChange);
  call.store.Put("series change", series.no + " " + NumberText(series.players[side].id), change.Write(),
                 call.now + SERIES_ARE_KEPT);
}

void CountChampionship(Call& call, const Series& series) {
  if (series.winner == Series::NOBODY) return;
  for (const Series::Side side : {Series::OWNER, Series::GUEST}) {
    const std::int64_t id = series.players[side].id;
    call.store.Put("series change", series.no + " " + NumberText(id),
                   CountChampionshipSeries(call, id, series.winner == side).Write(), call.now + SERIES_ARE_KEPT);
  }
}

void Count(Call& call, const Series& series) {
  if (call.store.Get("series change", series.no + " " + NumberText(series.players[0].id))) return;
  if (!IsRoyal(series)) return CountChampionship(call, series);
  const auto ratingOf = [&](Series::Side side) {
    return IntOf(SeriesRecordOf(call, series.players[side].id), "royal_elo_rating");
  };
  const double expected = 1 / (1 + std::pow(10, (ratingOf(Series::GUEST) - ratingOf(Series::OWNER)) / 400.0));
  const double actual = series.winner == Series::OWNER ? 1 : 0;
  const int change =
      series.winner == Series::NOBODY ? 0 : static_cast<int>(std::lround(RATING_AT_STAKE * (actual - expected)));
  CountRoyal(call, series, Series::OWNER, change);
  CountRoyal(call, series, Series::GUEST, -change);
}

JsonNode ResultJson(Call& call, Series& series, Series::Side side) {
  const std::string key = series.no + " " + NumberText(call.Me().id);
  if (const auto before = call.store.Get("series result", key)) return JsonNode::Parse(*before);
  Count(call, series);
  Player& me = call.Me();
  const Player old = me;
  if (series.winner != Series::NOBODY) me.GainExp(series.winner == side ? WINNERS_EXP : LOSERS_EXP);
  JsonNode result = JsonNode::Object({{"game_result_no", series.ResultNoFor(side)}});
  AddGrowth(result, old, me);
  result.Set(IsRoyal(series) ? "royal_battle" : "skarvel",
             JsonNode::Parse(call.store.Get("series change", key).value_or("{}")));
  call.store.Put("series result", key, result.Write(JsonScalars::Typed), call.now + SERIES_ARE_KEPT);
  series.players[side].hasResult = true;
  return result;
}

// --- The paths

JsonNode Start(Call& call) {
  const std::optional<std::string> stored = call.store.Get("series", call.Text("game_token"));
  if (!stored) throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDGAMETOKEN};
  if (call.Text("roomid").empty()) throw Refusal{APIStatus::ERRORS_PVPGAME_NEEDROOMID};
  Series series = ReadMessagePack<Series>(BytesOf(*stored));
  if (series.players[Series::OWNER].id != call.Me().id) throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDGAMETOKEN};
  if (series.no.empty()) {  // else the answer was lost
    series.no = NumberText(ReadNumber<std::int64_t>(call.store.Get("last", "series").value_or("700000")) + 1);
    call.store.Put("last", "series", series.no);
    call.store.Put("series", series.token, Packed(series), call.now + SERIES_ARE_KEPT);
    series.Visit({true, true}, call.now);
    Save(call, series);
    for (const Series::Player& player : series.players)
      call.store.Put("open series", NumberText(player.id), series.no, call.now + SERIES_ARE_KEPT);
  }
  return JsonNode::Object({{"game_no", series.no}});
}

JsonNode Progress(Call& call) {
  Series series = LoadNamed(call);
  const Series::Side me = series.SideOf(call.Me().id);
  if (call.data.Has("battle_abend_status"))
    series.Abandon(me, call.Text("battle_abend_status"), call.data["progress_token"].Value());
  series.players[me].knownGames = static_cast<int>(series.winners.size());
  JsonNode answer = ProgressJson(call, series, me);
  if (!series.IsOpen()) {
    answer.Set("game_result", ResultJson(call, series, me));
    if (OpenSeriesOf(call) == series.no) call.store.Erase("open series", NumberText(call.Me().id));
  }
  Save(call, series);
  return answer;
}

JsonNode Check(Call& call) {
  Series series = LoadNamed(call);
  const Series::Side me = series.SideOf(call.Me().id);
  Save(call, series);
  return JsonNode::Object({{"game_status", EnumName(series.StatusFor(me))},
                           {"pvp_battle_no", series.battleNo},
                           {"pvp_type", series.type},
                           {"owner_user_id", series.players[Series::OWNER].id},
                           {"opponent_user_id", series.players[Series::GUEST].id}});
}

JsonNode Surrender(Call& call) {
  Series series = LoadNamed(call);
  if (!IsRoyal(series)) throw Refusal{APIStatus::ERRORS_PVPGAME_CANNOTSURRENDERBO1};
  series.Surrender(series.SideOf(call.Me().id));
  Save(call, series);
  return {};
}

JsonNode Disconnect(Call& call) {
  Series series = LoadNamed(call);
  series.ReportGone(series.SideOf(call.Me().id), call.Text("progress_token"));
  Save(call, series);
  return {};
}

JsonNode BattleNo(Call& call) {
  JsonNode answer = JsonNode::Object();
  if (const std::optional<std::string> no = OpenOnlineBattleOf(call)) answer.Set("pvp_battle_no", *no);
  if (const std::optional<std::string> no = OpenSeriesOf(call)) answer.Set("game_no", *no);
  return answer;
}

}  // namespace

JsonNode SeriesRulesOf(Call& call, const std::string& type) {
  return call.catalog.Json("series.json")[type];
}

JsonNode SeriesRecordOf(Call& call, std::int64_t playerId) {
  JsonNode record = call.DocumentOf("royal_battle_record", playerId);
  if (!record.Has("royal_elo_rating")) record.Set("royal_elo_rating", FIRST_RATING);
  return record;
}

void MatchForSeries(Call& call, const std::string& token, const std::string& type, std::int64_t guestId, int hostsGroup,
                    int guestsGroup) {
  Series series;
  series.token = token;
  series.type = type;
  series.players = {{{call.Me().id, hostsGroup}, {guestId, guestsGroup}}};
  series.mostGames = SeriesRulesOf(call, type)["game_mode"].Value() == "BO1" ? 1 : 3;
  call.store.Put("series", token, Packed(series), call.now + SERIES_ARE_KEPT);
}

std::optional<std::string> OpenSeriesOf(Call& call) {
  return call.store.Get("open series", NumberText(call.Me().id));
}

std::string BeginGameOfSeries(Call& call, const std::string& battleNo) {
  if (!call.data.Has("game_no")) return battleNo;
  Series series = LoadNamed(call);
  if (series.SideOf(call.Me().id) != Series::OWNER) throw Refusal{APIStatus::ERRORS_REGIST_STRANGER};
  if (!series.battleNo.empty() && series.Round() == call.Int("game_battle_round")) return series.battleNo;
  series.Begin(call.Int("game_battle_round"), {call.Int("owner_deck_no"), call.Int("opponent_deck_no")}, battleNo);
  Save(call, series);
  return battleNo;
}

void FinishGameOfSeries(Call& call, std::string_view battleNo, bool hasWon) {
  const std::optional<std::string> no = OpenSeriesOf(call);
  if (!no) return;
  Series series = Load(call, *no);
  const Series::Side me = series.SideOf(call.Me().id);
  const Series::Side other = me == Series::OWNER ? Series::GUEST : Series::OWNER;
  series.Finish(battleNo, hasWon ? me : other);
  Save(call, series);
}

void AddSeriesRoutes(Routes& routes) {
  routes["/pvpgame/start"] = {Start};
  routes["/pvpgame/progress"] = {Progress};
  routes["/pvpgame/check"] = {Check};
  routes["/pvpgame/surrender"] = {Surrender};
  routes["/pvpgame/disconnect"] = {Disconnect};
  routes["/member/getbattleno"] = {BattleNo};
}

}  // namespace standin
