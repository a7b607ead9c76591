// The series of two players: /pvpgame. Its rules lie in standin/series.h.
#include "standin/series.h"

#include <algorithm>

#include "engine/base/crypt.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/models/decks/deck_types.h"
#include "standin/deck_judge.h"
#include "standin/features/championship.h"
#include "standin/features/features.h"
#include "standin/features/royal_battle.h"
#include "standin/features/series.h"
#include "standin/play/play_server.h"

namespace standin {
namespace {

// Times here are doubles in milliseconds, as call.now is: a day is 24 * 60 * 60,000 = 86,400,000.
constexpr double DAY = 24 * 60 * 60'000.0;
// A match that is not started goes after a day. A series stays for a year from its last Save,
// since a player may come back late to be told its result.
constexpr double MATCHES_ARE_KEPT = DAY, SERIES_ARE_KEPT = 365 * DAY;
// Experience for a series with a winner. GiveResult gives none for a void one.
constexpr int WINNERS_EXP = 60, LOSERS_EXP = 20;

// The inverse of ReadMessagePack in Load and Start. The copy into a string is made before the
// temporary of WriteMessagePack goes.
std::string Packed(const Series& series) {
  return std::string(TextOf(WriteMessagePack(series)));
}

// As it stands at this moment: who is in the room decides much.
Series Load(Call& call, std::string_view no) {
  // The key is a number or a token, as both kinds lie in "series". What follows changes this copy
  // alone: a caller who wants to keep it, and to have the results given, must call Save.
  const std::optional<std::string> stored = call.store.Get("series", no);
  if (!stored) throw Refusal{APIStatus::ERRORS_PVPGAME_EXPIRED};
  Series series = ReadMessagePack<Series>(BytesOf(*stored));
  // Without a play server nobody counts as being in the room.
  const auto isThere = [&](Series::Side side) {
    return call.play && call.play->IsInRoom(NumberText(series.players[side].id), series.room);
  };
  series.Visit({isThere(Series::OWNER), isThere(Series::GUEST)}, call.now);
  // A player whose account is gone can't come back, so his side gives the series up, whoever asks
  // for it.
  for (const Series::Side side : {Series::OWNER, Series::GUEST})
    if (!call.Exists(series.players[side].id)) series.Abandon(side);
  return series;
}

// One that has begun: until then it is known by its token, which is no number.
Series LoadNamed(Call& call) {
  const std::string no = call.Text("game_no");
  Series series = Load(call, no);
  // Start leaves one record under the token and one under the number, both with the number inside.
  // Asked for by its token, the record has a number that differs from the key, and is refused; so
  // changes go to the numbered record alone.
  if (series.no != no) throw Refusal{APIStatus::ERRORS_PVPGAME_EXPIRED};
  return series;
}

// --- What a client is told

// Every deck of the group that he has brought.
void JudgeGroup(Call& call, const Series::Player& side) {
  const Player* owner = call.Find(side.id);
  if (!owner) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  const JsonNode rule = RuleOfKind(call.catalog, "royal_battle");
  for (const OwnedDeck& deck : owner->decks) {
    // His other groups may hold decks that break the rule without keeping him from this series.
    if (deck.kind != "royal_battle" || deck.groupNo != side.groupNo) continue;
    std::vector<std::string> cardIds;
    for (const std::string& uqId : deck.cardUqIds) cardIds.push_back(owner->Card(uqId).cardId);
    JudgeDeck(call.catalog, cardIds, rule);
  }
}

// Counts the cards of each of the three tribes, and judges by the largest share first, then by the
// mixture. Cards of another element count for none of them.
DeckType TypeOf(Call& call, const Player& owner, const OwnedDeck& deck) {
  int counts[3] = {};
  for (const std::string& uqId : deck.cardUqIds) {
    // The element is compared as a number. The place in counts is the distance from Tribe::GOD, so
    // the three tribes must follow one another in the enumeration, or the index leaves the array.
    const int tribe = call.catalog.Card(owner.Card(uqId).cardId).Element;
    for (const Tribe each : {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON})
      counts[static_cast<int>(each) - static_cast<int>(Tribe::GOD)] += static_cast<int>(each) == tribe;
  }
  // In the order of counts: many of GOD make COMBINATION, of DEMON CONTROL, of DRAGON BEATDOWN.
  // Should two tribes reach the minimum, the earlier one decides.
  constexpr DeckType TYPES[] = {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN};
  for (int i = 0; i < 3; ++i)
    if (counts[i] >= DeckTypeSpecification::TRIBE_DECK_MIN_COUNT) return TYPES[i];
  // The scarcest tribe must reach the lower minimum, too: with counts of 9, 9 and 0 the smallest
  // is 0, which says that a tribe is absent.
  const bool isMixed = std::ranges::min(counts) >= DeckTypeSpecification::VARIETY_DECK_MIN_COUNT;
  return isMixed ? DeckType::DECK : DeckType::UNKNOWN;
}

// The decks of his group, for the choice before a game. Empty ones are left out, as
// BeginGameOfSeries would refuse them; one already played in this series is told as locked.
JsonNode DecksJson(Call& call, const Player& owner, const Series::Player& side) {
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

// The type parts the two kinds of series: whatever is not "RB" is treated as the championship's
// throughout.
bool IsRoyal(const Series& series) {
  return series.type == "RB";
}

// Taken from the series itself and not from the day, so a series that goes on past midnight keeps
// its mode.
std::string ModeOf(const Series& series) {
  return series.mostGames == 1 ? "BO1" : "BO3";
}

// For one of the two sides only: given NOBODY, it would answer OWNER.
Series::Side OtherThan(Series::Side side) {
  return side == Series::OWNER ? Series::GUEST : Series::OWNER;
}

void AddPlayerInfo(Call& call, const Series& series, const Series::Player& side, JsonNode& json) {
  const Player* player = call.Find(side.id);
  // An opponent may have been deleted meanwhile; the answer then goes out without his decks and
  // standing.
  if (!player) return;
  json.Set("royal_battle_deck", DecksJson(call, *player, side));
  if (IsRoyal(series))
    json.Set("royal_battle", RoyalStandingOf(call, side.id));
  else
    json.Set("skarvel", ChampionshipStandingOf(call, side.id));
}

// The series as one side sees it: "own", "opponent" and each "win" or "lose" are turned round for
// the other.
JsonNode ProgressJson(Call& call, const Series& series, Series::Side me) {
  const Series::Side other = OtherThan(me);
  JsonNode own = JsonNode::Object();
  AddPlayerInfo(call, series, series.players[me], own);
  JsonNode opponent = OpponentJson(call, series.players[other].id);
  AddPlayerInfo(call, series, series.players[other], opponent);

  JsonNode games = JsonNode::Array();
  // The list has mostGames entries whatever has been played, with null for games to come. In a
  // series of three, after the owner's win and a draw, the owner reads win, draw, null and the
  // guest lose, draw, null.
  for (int game = 0; game < series.mostGames; ++game) {
    if (game >= std::ssize(series.winners)) {
      games.Add(nullptr);
      continue;
    }
    const Series::Side winner = series.winners[static_cast<std::size_t>(game)];
    games.Add(winner == me ? "win" : winner == other ? "lose" : "draw");
  }
  // The round is capped, so that one past the last game is never told.
  return JsonNode::Object(
      {{"game_mode", ModeOf(series)},
       {IsRoyal(series) ? "royal_battle" : "skarvel",
        JsonNode::Object({{"element_correction", RoyalCorrectionsOf(call, ModeOf(series))}})},
       {"battle_prepare", JsonNode::Object({{"battle_round", std::min(series.Round(), series.mostGames)},
                                            {"progress_token", series.ProgressToken()},
                                            {"own", own},
                                            {"opponent", opponent}})},
       {"game_progress", games}});
}

// --- The end

JsonNode RoyalChanges(Call& call, const Series& series, Series::Side side) {
  // A void series leaves the rating alone, but the client still gets both numbers, which are
  // equal. Save has made call.Me() the player of this side.
  if (series.winner == Series::NOBODY) {
    const JsonNode rating = RoyalStandingOf(call, call.Me().id)["royal_elo_rating"];
    return JsonNode::Object({{"royal_elo_rating_before", rating}, {"royal_elo_rating_after", rating}});
  }
  const Series::Player& own = series.players[side];
  // The opponent's rating is the one noted by MatchForSeries. Save gives the owner his result
  // first; with present ratings the guest's would be reckoned against a number that has just
  // changed.
  RoyalSeries told{.mode = ModeOf(series),
                   .hasWon = series.winner == side,
                   .isDecidedByGames = series.end == Series::End::GAMES,
                   .games = {},
                   .opponentRating = series.players[OtherThan(side)].rating};
  // Winners and decks are paired by their index. The lists can differ in length, as when a series
  // ends during a game whose deck is noted but which has no winner, so the shorter one sets the
  // limit.
  for (std::size_t game = 0; game < std::min(series.winners.size(), own.playedDecks.size()); ++game) {
    // A draw counts for neither, but its deck keeps its place, so the index must go on.
    if (series.winners[game] == Series::NOBODY) continue;
    const OwnedDeck& deck = call.Me().Deck("royal_battle", own.playedDecks[game], own.groupNo);
    told.games.push_back({TypeOf(call, call.Me(), deck), series.winners[game] == side});
  }
  return RecordRoyalSeries(call, told);
}

// The caller's part of it.
void GiveResult(Call& call, Series& series, Series::Side side) {
  Player& me = call.Me();
  // A copy, made before anything is given: the gains below are the difference between it and the
  // player afterwards.
  const Player before = me;
  const bool isVoid = series.winner == Series::NOBODY;
  if (!isVoid) me.GainExp(series.winner == side ? WINNERS_EXP : LOSERS_EXP);
  JsonNode result = JsonNode::Object({{"game_result_no", series.ResultNoFor(side)}});
  if (IsRoyal(series))
    result.Set("royal_battle", RoyalChanges(call, series, side));
  else
    result.Set("skarvel", isVoid ? ChampionshipStandingOf(call, me.id)
                                 : CountChampionshipSeries(call, me.id, series.winner == side));
  // Kept as text in the series, which also marks this side as done: Save gives nothing to a side
  // whose result is not empty.
  series.players[side].result = result.Write(JsonScalars::Typed);
  // This must follow the standings above, which may reward him as well.
  series.players[side].gains = Gains::Between(before, me);
}

// Both have their result as soon as the series has ended, in the term in which it has begun.
void Save(Call& call, Series& series) {
  for (const Series::Side side : {Series::OWNER, Series::GUEST}) {
    // Nobody is given anything while the series is open, and a deleted player is passed over. A
    // result that is there already keeps a repeated Save from paying twice.
    Player* player = series.IsOpen() ? nullptr : call.Find(series.players[side].id);
    if (!player || !series.players[side].result.empty()) continue;
    // The clock and the player of the call are set for one turn of the loop: a series begun before
    // a term ended counts for that term, and each side's result goes to its own player.
    const AtMoment began(call, series.startTime);
    const AsPlayer him(call, *player);
    GiveResult(call, series, side);
  }
  // After the loop, so that the results are stored with the series.
  call.store.Put("series", series.no, Packed(series), call.now + SERIES_ARE_KEPT);
}

// --- The paths

JsonNode Start(Call& call) {
  const std::optional<std::string> stored = call.store.Get("series", call.Text("game_token"));
  if (!stored) throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDGAMETOKEN};
  if (call.Text("roomid").empty()) throw Refusal{APIStatus::ERRORS_PVPGAME_NEEDROOMID};
  Series series = ReadMessagePack<Series>(BytesOf(*stored));
  // Only the host, who was the caller in MatchForSeries, can start it.
  if (series.players[Series::OWNER].id != call.Me().id) throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDGAMETOKEN};
  if (series.no.empty()) {  // else the answer was lost
    series.room = UseAcceptance(call, series.players[Series::GUEST].id, "pvp", series.type);
    // Both groups are judged and both players leave their last battle before stamina is taken and
    // a number is given out.
    for (const Series::Player& player : series.players) {
      JudgeGroup(call, player);
      const AsPlayer him(call, call.Get(player.id));
      LeaveLastBattle(call);
    }
    TakeStamina(call, series.type, series.players[Series::GUEST].id);
    // "last" holds the number given most recently. The first series of a store gets 700000 + 1 =
    // 700001.
    series.no = NumberText(ReadNumber<std::int64_t>(call.store.Get("last", "series").value_or("700000")) + 1);
    call.store.Put("last", "series", series.no);
    series.startTime = call.now;
    // The record under the token now has its number, so a repeated request skips this block and
    // gets the same game_no. The series lives on under the number, from the Save below.
    call.store.Put("series", series.token, Packed(series), call.now + MATCHES_ARE_KEPT);
    // Both count as present at the start, whether they have reached the room yet or not.
    series.Visit({true, true}, call.now);
    Save(call, series);
    // From here on OpenSeriesOf finds it for both, until Progress has told each his result.
    for (const Series::Player& player : series.players)
      call.store.Put("open series", NumberText(player.id), series.no, call.now + SERIES_ARE_KEPT);
  }
  return JsonNode::Object({{"game_no", series.no}});
}

JsonNode Progress(Call& call) {
  Series series = LoadNamed(call);
  const Series::Side me = series.SideOf(call.Me().id);
  series.Hear(me, call.Text("battle_abend_status", ""), call.Text("progress_token", ""));
  // Notes how many results of games this answer tells him.
  series.players[me].knownGames = static_cast<int>(series.winners.size());
  JsonNode answer = ProgressJson(call, series, me);
  Series::Player& own = series.players[me];
  // A result that is there by now was given earlier, perhaps in the opponent's request, so its
  // gains have still to be told. One that Save gives below does not pass through here.
  if (!own.result.empty()) call.Tell(own.gains);
  // Set before Save, so that it is stored. Since own refers into the series, the result that Save
  // fills in is seen through it below.
  own.hasResult = !series.IsOpen();
  Save(call, series);
  if (series.IsOpen()) return answer;
  // He may have begun another series since: asking again for 700001 must not erase an entry that
  // says 700002.
  if (OpenSeriesOf(call) == series.no) call.store.Erase("open series", NumberText(own.id));
  JsonNode result = JsonNode::Parse(own.result);
  AddGrowth(result, own.gains.Without(call.Me()), call.Me());
  return answer.Set("game_result", result);
}

JsonNode Check(Call& call) {
  Series series = LoadNamed(call);
  const Series::Side me = series.SideOf(call.Me().id);
  // Even a question has to save: Load may have just ended the series because somebody left, and
  // then both get their results here.
  Save(call, series);
  return JsonNode::Object({{"game_status", EnumName(series.StatusFor(me))},
                           {"pvp_battle_no", series.battleNo},
                           {"pvp_type", series.type},
                           {"owner_user_id", series.players[Series::OWNER].id},
                           {"opponent_user_id", series.players[Series::GUEST].id}});
}

JsonNode Surrender(Call& call) {
  Series series = LoadNamed(call);
  // The test is for the type, not for the number of games.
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
  // The two are independent: he may have either, both or none, and a key is left out where there
  // is nothing.
  JsonNode answer = JsonNode::Object();
  if (const std::optional<std::string> no = OpenOnlineBattleOf(call)) answer.Set("pvp_battle_no", *no);
  if (const std::optional<std::string> no = OpenSeriesOf(call)) answer.Set("game_no", *no);
  return answer;
}

}  // namespace

bool IsOfSeries(std::string_view pvpType) {
  return pvpType == "RB" || pvpType == "L3";
}

void MatchForSeries(Call& call, const std::string& token, const std::string& type, std::int64_t guestId, int hostsGroup,
                    int guestsGroup) {
  Series series;
  series.token = token;
  series.type = type;
  // In the order of Series::Side, the host first: the sides serve as indices here and in
  // BeginGameOfSeries.
  series.players = {{{call.Me().id, hostsGroup}, {guestId, guestsGroup}}};
  if (type == "RB") {
    // Mode and ratings are settled now, and hold however the day or the ratings change before the
    // end. Other types keep the defaults of Series.
    series.mostGames = RoyalModeOf(call) == "BO1" ? 1 : 3;
    for (Series::Player& player : series.players)
      player.rating = ReadNumber<int>(RoyalStandingOf(call, player.id)["royal_elo_rating"].Value());
  }
  // Its number is still empty, by which Start knows that it has not begun.
  call.store.Put("series", token, Packed(series), call.now + MATCHES_ARE_KEPT);
}

std::optional<std::string> OpenSeriesOf(Call& call) {
  return call.store.Get("open series", NumberText(call.Me().id));
}

bool EndSeriesIfLeft(Call& call) {
  const std::optional<std::string> no = OpenSeriesOf(call);
  if (!no) return false;
  Series series = Load(call, *no);
  // Load has looked at who is there; Save keeps what came of it and gives the results if that has
  // ended the series.
  Save(call, series);
  return series.end == Series::End::DISCONNECT_BOTH;
}

std::string BeginGameOfSeries(Call& call, const std::string& battleNo) {
  // A battle outside of a series keeps the number it came with.
  if (!call.Has("game_no")) return battleNo;
  Series series = LoadNamed(call);
  if (series.SideOf(call.Me().id) != Series::OWNER || series.players[Series::GUEST].id != call.Id("opponent_user_id") ||
      series.type != call.Text("pvp_type"))
    throw Refusal{APIStatus::ERRORS_REGIST_STRANGER};
  // The round has its battle already: a repeated registration gets the first number, and the new
  // one is not used.
  if (!series.battleNo.empty() && series.Round() == call.Int("game_battle_round")) return series.battleNo;
  const std::array<int, 2> decks = {call.Int("owner_deck_no"), call.Int("opponent_deck_no")};
  for (const Series::Side side : {Series::OWNER, Series::GUEST}) {
    const Series::Player& player = series.players[side];
    // Each deck is looked up in the group that its owner brought to the series, before Begin
    // changes anything.
    if (call.Get(player.id).Deck("royal_battle", decks[side], player.groupNo).cardUqIds.empty())
      throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
  }
  series.Begin(call.Int("game_battle_round"), decks, battleNo);
  Save(call, series);
  return battleNo;
}

bool IsInSeries(Call& call) {
  const std::optional<std::string> no = OpenSeriesOf(call);
  // The record is looked for first, because Load refuses when there is none, while this question
  // should just be answered with no.
  if (!no || !call.play || !call.store.Get("series", *no)) return false;
  const Series series = Load(call, *no);
  return series.IsOpen() && call.play->IsInRoom(NumberText(call.Me().id), series.room);
}

void FinishGameOfSeries(Call& call, std::string_view battleNo, std::optional<bool> hasWon) {
  const std::optional<std::string> no = OpenSeriesOf(call);
  if (!no) return;
  Series series = Load(call, *no);
  const Series::Side me = series.SideOf(call.Me().id);
  const Series::Side other = OtherThan(me);
  // Nothing means that nobody wins, true the caller, false his opponent.
  series.Finish(battleNo, !hasWon ? Series::NOBODY : *hasWon ? me : other);
  Save(call, series);
}

std::optional<bool> SeriesDecidedNow(Call& call) {
  const std::optional<std::string> no = OpenSeriesOf(call);
  // Without a series an empty one stands in, which has not ended by its games. Nothing is saved
  // here.
  const Series series = no ? Load(call, *no) : Series();
  if (series.end != Series::End::GAMES || series.winner == Series::NOBODY) return std::nullopt;
  return series.winner == series.SideOf(call.Me().id);
}

void UpdateSeries(Call& call) {
  // Ends what has been left without waiting for a request of its players. A series that has begun
  // lies under two keys, and is handled once, under its number.
  for (const std::string& key : call.store.Keys("series"))
    if (Series series = Load(call, key); series.no == key) Save(call, series);  // others are known by their tokens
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
