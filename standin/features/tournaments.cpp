// The pages of the tournaments that players run for each other, and what a battle brings there. The players of
// world/rivals.txt promote those of world/rival_tournaments.json, again and again, and take part in everybody's.
#include "standin/features/tournaments.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/text/html_utils.h"
#include "game/models/modes/custom_battle_cards.h"
#include "game/models/modes/custom_battle_input.h"
#include "standin/dates.h"
#include "standin/deck_judge.h"
#include "standin/features/features.h"
#include "standin/features/tournament_course.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/rivals.h"

namespace standin {
namespace {

using Phase = Tournament::Phase;

// Streaks, prizes and places aside, the pages reckon in the unit of call.now. INVITATIONS_END is
// the span before the first battle in which CanInvite already refuses.
constexpr double MINUTE = Tournament::MINUTE, DAY = Tournament::DAY, INVITATIONS_END = 5 * MINUTE;
// A win in a row earns five points for each win before it, up to five of them: the second win
// brings 5, the third 10, the sixth 25, and the seventh still 25.
constexpr int STREAK_POINTS = 5, LONGEST_STREAK = 5;
constexpr int DIFF_POINTS = 5, MOST_DIFF = 5;  // for each place by which the loser stood higher, up to so many
constexpr std::size_t MAX_RESERVATIONS = 3;
// A prize level picks the entry at level - 1 of the catalog's rewards, so raising MAX_PRIZE needs
// as many rewards there.
constexpr int MAX_PRIZE = 5, CAPACITY = 1000;
constexpr const char* DECK_TYPES[] = {"combination", "control", "beatdown", "deck"};

// --- As answers tell them

JsonNode ArrayOf(const std::vector<std::string>& texts) {
  JsonNode array = JsonNode::Array();
  for (const std::string& text : texts) array.Add(text);
  return array;
}

bool Contains(const JsonNode& array, std::string_view value) {
  return std::ranges::any_of(array.Items(), [value](const JsonNode& each) { return each.Value() == value; });
}

JsonNode BoardJson(std::string_view id) {
  return JsonNode::Object({{"board_no", "盤面" + std::string(id)}, {"board_id", id}});
}

// All that binds a deck: the rule of its kind, and what the promoter has added. No rule makes room for a dearer deck
// than another one allows.
JsonNode DeckRuleOf(const Catalog& catalog, const Tournament& battle) {
  const JsonNode& world = catalog.Json("tournaments.json");
  const JsonNode ofKind = RuleOfKind(catalog, battle.deckKind);
  JsonNode rule = JsonNode::Object({{"deck_kind", battle.deckKind}}), bans = JsonNode::Array();
  // The cost begins with the promoter's own limit, or with the highest cost where he set none, and
  // each source below can just lower it. A promoter's 80 and a kind's 60 give 60.
  int cost = battle.deckCost.value_or(Player::MAX_COST);
  const auto add = [&](const JsonNode& from) {
    // The cost reached so far is also the fallback, so a source without a deck_cost leaves it as
    // it is.
    cost = std::min(cost, NumberOf(from, "deck_cost", cost));
    // These keys are replaced, not combined: where both have one, the masters rule, added second,
    // wins over the rule of the kind.
    for (const char* key : {"deck_limit_count", "deck_cost_cut", "leader_only_card_id", "aura_limit_count",
                            "card_rarity_rule", "required_card_id"})
      if (from.Has(key)) rule.Set(key, from[key]);
    // Bans are gathered from all sources. A card banned by two of them is listed once, so that the
    // count SearchDetail takes stays true.
    for (const JsonNode& id : from["ban_card_id"].Items())
      if (!Contains(bans, id.Value())) bans.Add(id);
  };
  add(ofKind);
  if (battle.hasMastersRule) add(world["masters_rule"]);
  add(JsonNode::Object({{"ban_card_id", ArrayOf(battle.bannedCards)}}));
  // The promoter's required cards take the place of a list that a rule above has brought. They are
  // not joined with it.
  if (!battle.requiredCards.empty()) rule.Set("required_card_id", ArrayOf(battle.requiredCards));
  // No deck_cost in the rule means no limit. SearchDetail reads its absence as MAX_COST, so both
  // must keep to the same meaning.
  if (cost < Player::MAX_COST) rule.Set("deck_cost", cost);
  if (battle.deckKind == "cup") rule.Set("skarvel_round2_ban_card_id", ofKind["ban_card_id"]);  // these it marks
  // The same keys are built from DECK_TYPES in SearchDetail, which looks for them in this rule.
  for (const std::string& type : battle.deckTypes) rule.Set("need_deck_type_" + type, true);
  if (battle.conceptId == "ikusa") rule.Set("ikusa_rule", true).Set("deck_regulation", world["official_regulation"]);
  // The bans are set even when there are none, so the key is there in each rule.
  return rule.Set("ban_card_id", bans);
}

// The terms follow each other without sharing a moment: each but the last ends one before the next
// begins. With entryFrom 1000 and battleFrom 1600, entry is told as 1000 to 1599 and battle as
// starting at 1600.
JsonNode Schedule(const Tournament& battle) {
  JsonNode terms = JsonNode::Array();
  const auto add = [&](const char* term, double from, double to) {
    terms.Add(JsonNode::Object({{"term", term}, {"from_time", from}, {"to_time", to}}));
  };
  const double result = battle.ResultFrom();
  // Reservations begin when the tournament was announced. One that was not announced starts with
  // its entry term.
  if (battle.announced) add("reservation", *battle.announced, battle.entryFrom - 1);
  add("entry", battle.entryFrom, battle.battleFrom - 1);
  add("battle", battle.battleFrom, battle.battleTo - 1);
  add("totalization", battle.battleTo, result - 1);
  // The end of this term is reckoned from the end of the battles, not from the moment at which
  // results begin, so a longer totalization shortens it.
  add("result", result, battle.battleTo + Tournament::RESULT);
  return terms;
}

// Takes the rows in the order of Ranking and tells at most so many. Whoever has not fought is
// passed over without using up a place in the list: with most at 3 and rows of 4, 0, 2, 1 and 5
// battles, the first, third and fourth are told, each with the rank it has in the full ranking.
JsonNode RankingJson(Call& call, const Tournament& battle, int most) {
  JsonNode told = JsonNode::Array();
  for (const Tournament::Row& row : battle.Ranking(call)) {
    if (std::ssize(told.Items()) == most) break;
    if (row.battles == 0) continue;
    told.Add(PersonJson(call, row.id)
                 .Set("ranking", row.rank)
                 .Set("point", row.points)
                 .Set("win_cnt", row.wins)
                 .Set("continuous_win_cnt", row.streak)
                 .Set("play_cnt", row.battles));
  }
  return told;
}

void AddClimax(const Records& records, const Tournament& battle, JsonNode told) {
  constexpr int CLOSE_FIGHT = 70;
  // Without a score neither key is set. A score of 70 is told but is no climax battle yet, 71 is.
  if (const std::optional<int> score = battle.Climax(records))
    told.Set("climax_score", *score).Set("is_climax_battle", *score > CLOSE_FIGHT);
}

// Before the battles the news is who has joined, afterwards it is who leads. The text is made anew
// from the state at call.now for each request, and nothing of it is stored.
JsonNode Tickers(Call& call, const Tournament& battle) {
  JsonNode news = JsonNode::Array();
  const auto add = [&](const char* type, const std::string& text) {
    news.Add(JsonNode::Object({{"type", type}, {"text", text}}));
  };
  const Phase phase = battle.PhaseAt(call.now);
  // This and the other comparisons with < and > need the phases to be declared in the order in
  // which they follow each other.
  if (phase <= Phase::ENTRY) {
    if (phase == Phase::RESERVATION) add("start", "開催をお楽しみに！");
    // The result of Find is used unchecked, so RivalsHere must give ids that the catalog's rivals
    // have.
    for (const std::int64_t id : battle.RivalsHere(call))
      add("join", Rivals::Find(call.catalog, id)->name + "が参加しました！");
    return news;
  }
  add("start", "大会が始まりました！");
  const std::vector<Tournament::Row> ranking = battle.Ranking(call);
  // Right after the start the first row may belong to somebody who has not fought. Then there is
  // no leader to name, and the opening line stands alone.
  if (!ranking.empty() && ranking.front().battles > 0) {
    const std::string leader(PersonJson(call, ranking.front().id)["user_name"].Value());
    add("ranking", "首位は" + leader + "！");
    add("point", leader + "が" + NumberText(ranking.front().points) + "ptを獲得");
  }
  return news;
}

// Tells a tournament in two depths. Everybody gets its terms, its schedule and its deck rule; a
// member also gets the password, the ticker, his own standing and the top of the ranking. Most
// pages here are built on it, so a key added here shows up in searches, reports and the info page
// alike.
JsonNode JsonOf(Call& call, const Tournament& battle) {
  const JsonNode& world = call.catalog.Json("tournaments.json");
  JsonNode promoter = PersonJson(call, battle.promoter);
  promoter.Remove("helper");  // nobody lends cards here
  JsonNode told = JsonNode::Object({{"custom_battle_id", battle.id},
                                    {"custom_battle_name", battle.name},
                                    {"promoter_user", promoter},
                                    {"schedule", Schedule(battle)},
                                    {"need_user_num", world["need_user_num"]},
                                    {"current_user_num", battle.MemberCount(call)},
                                    {"current_reserved_user_num", battle.ReservedCount(call)},
                                    {"stamina", world["stamina"]},
                                    {"bet_battle_coin", battle.coin},
                                    {"exists_password", battle.password.has_value()},
                                    {"allow_join_after_start", battle.takesLatecomers},
                                    {"exists_ranking_diff_point", battle.countsPlaces},
                                    {"applied_class_match_masters_rule", battle.hasMastersRule},
                                    {"is_bonus", battle.isBonus}});
  if (battle.battleLimit) told.Set("battle_cnt_limit", *battle.battleLimit);
  if (battle.hashTag) told.Set("hash_tag", *battle.hashTag);
  if (battle.conceptId) told.Set("concept_id", *battle.conceptId);
  // The rule is spread flat among the tournament's own keys. It comes after them, so a rule key of
  // the same name would replace one set above.
  const JsonNode rule = DeckRuleOf(call.catalog, battle);
  for (const JsonMember& member : rule.Members()) told.Set(member.Key(), member.value);
  JsonNode boards = JsonNode::Array();
  for (const std::string& id : battle.boards) boards.Add(BoardJson(id));
  told.Set("board_list", boards);
  const std::int64_t me = call.Me().id;
  const auto own = battle.members.find(me);
  // Outsiders leave here, before the password is told. They learn from exists_password that there
  // is one.
  if (own == battle.members.end()) return told;

  if (battle.password) told.Set("password", *battle.password);
  told.Set("ticker", Tickers(call, battle))
      .Set("point", own->second.points)
      .Set("win_cnt", own->second.wins)
      .Set("continuous_win_cnt", own->second.streak)
      .Set("battle_cnt", own->second.battles);
  // A place of 0 stands for no place, and the key is then left out.
  if (const int place = battle.PlaceOf(call, me)) told.Set("ranking", place);
  return told.Set("top_ranking", RankingJson(call, battle, Tournament::TOP_RANKING));
}

// Wraps the tournaments that pass the test as an array under the given key, in the order of the
// list. The test comes before JsonOf, so the costly telling is done just for those that are shown.
// Once the array is full the rest are not even tested.
template <class Wanted>
JsonNode Found(Call& call, const char* key, const std::vector<Tournament>& all, Wanted isWanted,
               std::size_t most = 1000) {
  JsonNode battles = JsonNode::Array();
  for (const Tournament& battle : all)
    if (battles.Count() < most && isWanted(battle)) battles.Add(JsonOf(call, battle));
  return JsonNode::Object({{key, battles}});
}

// --- Reservations

std::vector<Tournament> ReservedOnes(Call& call) {
  // Narrows the players' tournaments to those that are still open and that the asking player has
  // reserved. Both the list he sees and the limit in Reserve rest on this, so a reservation that
  // is no longer open does not count against him.
  std::vector<Tournament> reserved = TournamentsOfPlayers(call);
  std::erase_if(reserved, [&](const Tournament& battle) {
    return !battle.IsOpenAt(call.now) || !battle.IsReservedBy(call.Me().id);
  });
  return reserved;
}

JsonNode Reservations(Call& call) {
  return Found(call, "reservation", ReservedOnes(call), [](const Tournament&) { return true; });
}

// Notes the player among those who have reserved and answers with his new list. The refusals go
// from the tournament to the player, and the list is changed after the last of them.
JsonNode Reserve(Call& call) {
  Tournament battle = NamedTournament(call);
  if (!battle.announced) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTRESERVATION};
  // This check also keeps an id from standing twice in reserved, which ReservedMembers would show
  // as two people.
  if (battle.IsReservedBy(call.Me().id)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYRESERVED};
  if (battle.cancelled || battle.PhaseAt(call.now) != Phase::RESERVATION)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONOUTOFSCHEDULE};
  // The new one is not yet in the list, so with three open reservations a fourth is refused.
  if (ReservedOnes(call).size() >= MAX_RESERVATIONS)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONREACHLIMITCOUNT};
  battle.reserved.push_back(call.Me().id);
  SaveTournament(call, battle);
  return Reservations(call);
}

JsonNode CancelReservation(Call& call) {
  Tournament battle = NamedTournament(call);
  if (!battle.IsReservedBy(call.Me().id)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTRESERVED};
  // Once entry has begun a reservation can no longer be withdrawn.
  if (battle.PhaseAt(call.now) != Phase::RESERVATION)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONCANCELOUTOFSCHEDULE};
  std::erase(battle.reserved, call.Me().id);
  SaveTournament(call, battle);
  return Reservations(call);
}

// --- The prize grows with the battles, and can be taken once a day

struct TournamentPrize {
  // From 0, nothing to take, up to MAX_PRIZE. RecordTournamentBattle raises it and ReceivePrize
  // sets it back to 0.
  int level = 0;
  double lockedUntil = 0;  // the next day

  // On the day on which he has taken it, also where a clock was wrong.
  bool IsLockedAt(double now) const { return NotedDay(lockedUntil) == DayOf(now) + 1; }
  // A locked prize is told as level -1 with the moment at which the next day begins, whatever
  // level is stored. An open one is told with its level, which may be 0.
  JsonNode Json(double now) const {
    return IsLockedAt(now) ? JsonNode::Object({{"level", -1}, {"reset_time", Beginning(DayOf(now) + 1)}})
                           : JsonNode::Object({{"level", level}});
  }
  void Describe(Members& m) { m("level", level)("locked_until", lockedUntil); }
};

// Hands out a reference to the record kept under the player's id, so callers change the prize in
// place.
TournamentPrize& PrizeOf(Call& call) {
  return call.RecordOf<TournamentPrize>("tournament prize", call.Me().id);
}

JsonNode ReceivePrize(Call& call) {
  TournamentPrize& prize = PrizeOf(call);
  // The level must be at least 1 here, because it is used as an index less one below: 0 would
  // become a huge number in the cast.
  if (prize.level < 1 || prize.IsLockedAt(call.now)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOPRIZE};
  // Kept aside because the prize is reset before the answer tells level_before.
  const int level = prize.level;
  const JsonNode& reward = call.catalog.Json("tournaments.json")["rewards"][static_cast<std::size_t>(level - 1)];
  Give(call, reward);
  // What is stored is a day's number, not a moment. Taken on day 100 it notes 101, which matches
  // today + 1 on day 100 and no longer on day 101, when battles can raise the level again.
  prize = {.level = 0, .lockedUntil = DayOf(call.now) + 1.0};
  JsonNode answer = call.Changes();
  // The reward belongs to the catalog, which serves everybody, so the message's title and text are
  // set on a clone.
  JsonNode message = reward.Clone();
  message.Set("type", "custom_battle").Set("title", "参加報酬").Set("text", "参加報酬を受け取りました！");
  // By now the prize is locked, so this tells level -1 and the reset time beside the level that
  // was taken.
  return answer.Set("prize", prize.Json(call.now).Set("level_before", level))
      .Set("message", JsonNode::Array({message}));
}

// --- The player's own

JsonNode BoardsJson(Call& call, const JsonNode& ids) {
  // Picks the full descriptions of the boards from the fixed answer, in its order and not in that
  // of the ids. An id that is not found there is dropped without an error, and Create uses this to
  // notice unknown ones.
  JsonNode boards = JsonNode::Array();
  for (const JsonNode& board : call.catalog.FixedAnswers().at("/common/getboard")["board"].Items())
    if (Contains(ids, board["id"].Value())) boards.Add(board);
  return boards;
}

// A member may invite while he is not among the inviters and more than five minutes remain. For
// battles from 12:00 he still can at 11:54, and no longer at 11:55.
bool CanInvite(Call& call, const Tournament& battle) {
  const std::int64_t me = call.Me().id;
  return battle.HasMember(me) && std::ranges::count(battle.inviters, me) == 0 &&
         call.now < battle.battleFrom - INVITATIONS_END;
}

JsonNode Info(Call& call) {
  const JsonNode& world = call.catalog.Json("tournaments.json");
  const std::optional<Tournament> own = TournamentOf(call, call.Me().id);
  // The player's own tournament, if he has one, is the base of the answer, and all that follows is
  // added to it. Without one the same keys are set on an empty object, so the page still has the
  // boards, the settings and the prize.
  JsonNode info = own ? JsonOf(call, *own) : JsonNode::Object();
  JsonNode boards = JsonNode::Array();
  for (const JsonNode& id : world["boards"].Items()) boards.Add(BoardJson(id.Value()));
  info.Set("custom_battle_board_list", boards).Set("board", BoardsJson(call, world["boards"]));
  for (const char* key :
       {"concept_list", "can_choose_deck_kind", "custom_battle_status", "custom_battle_status_message", "can_create",
        "can_join", "glory_mode_status", "glory_mode_status_message"})
    if (world.Has(key)) info.Set(key, world[key]);
  // Whose cards can be neither demanded nor allowed.
  const JsonNode& bans = call.catalog.Json("deck_kinds.json")["cup"]["rule"]["ban_card_id"];
  info.Set("cup_ban_card_id", bans).Set("skarvel_round2_ban_card_id", bans);
  info.Set("can_invite", own && CanInvite(call, *own)).Set("prize", PrizeOf(call).Json(call.now));
  TellTournamentNews(call, info);
  return info;
}

// Answers the waiting page, which asks again and again. News comes first, then the reason of a
// cancellation, and just when there is neither is a tournament refused whose battles are over. So
// a message still arrives after the battles have ended.
JsonNode InfoUpdate(Call& call) {
  const Tournament battle = NamedTournament(call);
  const Phase phase = battle.PhaseAt(call.now);
  JsonNode answer = JsonNode::Object();
  TellTournamentNewsToPoll(call, answer);
  // Whoever still asks has not read why, whatever he was told.
  if (!answer.Has("message") && battle.cancelled && battle.promoter != call.Me().id)
    answer.Set("message", JsonNode::Array({TournamentMessage("cancel", WhyCancelled(battle))}));
  if (!answer.Has("message") && phase > Phase::BATTLE)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_INFOUPDATEUNAVAILABLE};
  // Being cancelled is asked first, as the phase follows from the time and says nothing of it. The
  // last case also covers the phases after the battles, which get here with a message.
  return answer
      .Set("status", battle.cancelled              ? "abort"
                     : phase == Phase::RESERVATION ? "reservation"
                     : phase == Phase::ENTRY       ? "entry"
                                                   : "open")
      .Set("current_user_num", battle.MemberCount(call))
      .Set("current_reserved_user_num", battle.ReservedCount(call));
}

// Throws when the purse holds too little. Create and Join therefore pay before they add the member
// and save, so whoever cannot pay does not take part.
void PayStake(Call& call, int coins) {
  call.Me().purse.Pay("battle_coin", coins, "", APIStatus::ERRORS_CONSUMEBATTLECOIN_SHORTAGEBATTLECOIN);
}

// What he has chosen, as the form's keys name it.
void ReadForm(const Call& call, Tournament& battle) {
  // A key that is missing gives no value, which is not the same as an empty text: a password or a
  // concept is then not set at all.
  const auto text = [&](const char* key) { return call.Has(key) ? std::optional(call.Text(key)) : std::nullopt; };
  const auto texts = [&](const char* key) { return call.Has(key) ? call.Texts(key) : std::vector<std::string>(); };
  // Serves the deck cost and the number of battles alike. A missing key, 0, a negative number and
  // whatever reaches MAX_COST all mean that there is no limit.
  const auto limit = [&](const char* key) {
    const int number = call.Int(key, 0);
    return number > 0 && number < Player::MAX_COST ? std::optional(number) : std::nullopt;
  };
  constexpr std::size_t NAME_LENGTH = 10, PASSWORD_LENGTH = 10, HASH_TAG_LENGTH = 31;
  const auto typed = [&](const char* key, std::size_t letters) {
    const std::string words = call.Typed(key, letters, APIStatus::ERRORS_TEXT_INVALIDCHARS);
    return call.Has(key) ? std::optional(words) : std::nullopt;
  };
  // A missing name becomes an empty one, which RequireOffered refuses as blank.
  battle.name = HtmlUtils::PlainName(typed("custom_battle_name", NAME_LENGTH).value_or(""));
  battle.coin = call.Int("bet_battle_coin");
  battle.boards = call.Texts("board_id_list");
  battle.takesLatecomers = call.Flag("allow_join_after_start");
  battle.countsPlaces = call.Flag("exists_ranking_diff_point");
  battle.password = typed("password", PASSWORD_LENGTH);
  battle.deckKind = text("deck_kind").value_or("");
  battle.hashTag = typed("hash_tag", HASH_TAG_LENGTH);
  battle.conceptId = text("concept_id");
  battle.bannedCards = texts("ban_card_id");
  battle.requiredCards = texts("required_card_id");
  battle.deckCost = limit("deck_cost");
  battle.battleLimit = limit("battle_cnt_limit");
  battle.hasMastersRule = call.Flag("applied_class_match_masters_rule", false);
  // The types are appended, so the tournament handed in must not have any yet. Create passes a new
  // one.
  for (const char* type : DECK_TYPES)
    if (call.Flag(std::string("need_deck_type_") + type)) battle.deckTypes.emplace_back(type);
}

// Whatever else somebody chose would trouble all who read of his tournament.
void RequireOffered(const Call& call, const Tournament& battle) {
  using Form = CustomBattleInput;
  constexpr int HIGHEST_STAKE = 1, FEWEST_BATTLES = 5, MOST_BATTLES = 20;
  constexpr std::size_t MOST_BOARDS = 3;
  const JsonNode& world = call.catalog.Json("tournaments.json");
  using Cards = CustomBattleCardSelectService;
  // The ids must be cards of the catalog, each listed once, and not too many. An id given twice is
  // counted as 2 and fails the whole list; an empty list passes.
  const auto areCards = [&](const std::vector<std::string>& ids, int most) {
    const auto isListed = [&](const auto& id) { return call.catalog.HasCard(id) && std::ranges::count(ids, id) == 1; };
    return std::ssize(ids) <= most && std::ranges::all_of(ids, isListed);
  };
  const auto isConcept = [&](const JsonNode& each) { return each["concept_id"].Value() == battle.conceptId; };
  const auto isAmong = [](const auto& offered, int chosen) { return std::ranges::count(offered, chosen) > 0; };
  // No limit on the battles is allowed, and the fewest stands in for it so that the range check
  // passes. A given limit of 4 or of 21 is refused, 5 and 20 are taken.
  const int limit = battle.battleLimit.value_or(FEWEST_BATTLES);
  if (IsBlank(battle.name)) throw Refusal{APIStatus::ERRORS_TEXT_INVALIDCHARS};
  // Values the form may leave out are replaced by one that stands for the absence, such as
  // LIMIT_COST for the deck cost, so these must remain among the offered ones. Deck kinds and
  // concepts are checked against the same lists that Info sends to the form.
  if (battle.coin < 0 || battle.coin > HIGHEST_STAKE || battle.boards.empty() || battle.boards.size() > MOST_BOARDS ||
      !isAmong(Form::BATTLE_DURATIONS, call.Int("battle_duration_min")) ||
      !isAmong(Form::ENTRY_DURATIONS, call.Int("entry_duration_min", Form::RESERVATION_ENTRY_DURATION)) ||
      !isAmong(Form::COST_LIST, battle.deckCost.value_or(Form::LIMIT_COST)) || limit < FEWEST_BATTLES ||
      limit > MOST_BATTLES || !areCards(battle.bannedCards, Cards::MAX_BAN_COUNT) ||
      !areCards(battle.requiredCards, Cards::MAX_REQUIRED_COUNT) ||
      !Contains(world["can_choose_deck_kind"], battle.deckKind) ||
      (battle.conceptId && std::ranges::none_of(world["concept_list"].Items(), isConcept)))
    throw Refusal{APIStatus::PARAMETER_INVALID};
}

// Builds a tournament from the form, in one of two ways. With battle_from_time it is announced,
// takes reservations first and has a fixed start; without it entry opens at once and the battles
// follow after entry_duration_min. It is a local value until it is saved at the end, so a refusal
// on the way stores no tournament.
JsonNode Create(Call& call) {
  // A player is in one tournament at a time; Join asks the same.
  if (TournamentOf(call, call.Me().id)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYJOIN};
  Tournament battle;
  const bool isAnnounced = call.Has("battle_from_time");
  const int entry = call.Int("entry_duration_min", 0);
  battle.battleFrom = isAnnounced ? call.Real("battle_from_time") : call.now + entry * MINUTE;
  // Entry opens 30 minutes before the battles, so the 170 minutes leave at least 140 for
  // reservations. Announced at 10:00, the battles can start at 12:50 at the earliest, with entry
  // from 12:20.
  if (isAnnounced && (battle.battleFrom < call.now + 170 * MINUTE || battle.battleFrom > call.now + 3 * DAY))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONINVALIDBATTLEFROM};
  // Fewer boards found than ids given means that one is unknown. An id given twice is refused as
  // well, since its board is found once.
  if (const JsonNode boards = ArrayOf(call.Texts("board_id_list")); BoardsJson(call, boards).Count() < boards.Count())
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOSUCHBORADID};
  battle.id = NewTournamentId(call);
  battle.promoter = call.Me().id;
  battle.made = call.now;
  if (isAnnounced) battle.announced = call.now;
  battle.entryFrom = isAnnounced ? battle.battleFrom - 30 * MINUTE : call.now;
  battle.battleTo = battle.battleFrom + call.Int("battle_duration_min") * MINUTE;
  ReadForm(call, battle);
  RequireOffered(call, battle);
  // Paid after all checks of the form, so a refused form costs nothing.
  PayStake(call, battle.Stake());
  // The promoter takes part in his own tournament from the start, with an empty standing.
  battle.members[call.Me().id] = {};
  if (const std::vector<std::int64_t> invited = call.Ids("invite_user_id"); !invited.empty())
    InviteTo(call, battle, invited);
  SaveTournament(call, battle);
  return call.Changes();
}

// Adds the player with an empty standing once all refusals are behind him; the stake is the last
// thing that can still fail.
JsonNode Join(Call& call) {
  Tournament battle = NamedTournament(call);
  const Phase phase = battle.PhaseAt(call.now);
  if (TournamentOf(call, call.Me().id)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYJOIN};
  if (battle.cancelled) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYCANCELED};
  // Entry time is open to everybody; later on it depends on TakesLatecomersAt.
  if (phase != Phase::ENTRY && !battle.TakesLatecomersAt(call.now))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  if (battle.MemberCount(call) >= CAPACITY) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYFULL};
  if (battle.password && *battle.password != call.Text("password", ""))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_INVALIDPASSWORD};
  // During the battles the player has to say that he knows they have begun. Without
  // join_after_start he gets this status, and the same request with the flag goes through. It
  // comes after the password, so a wrong one is told first.
  if (phase == Phase::BATTLE && !call.Flag("join_after_start"))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYSTARTED};
  PayStake(call, battle.Stake());
  battle.members[call.Me().id] = {};
  SaveTournament(call, battle);
  return call.Changes();
}

// Lets the promoter open the battles before entry has run out. An announced tournament keeps the
// start that others have reserved for.
JsonNode Start(Call& call) {
  Tournament battle = NamedTournament(call);
  if (battle.promoter != call.Me().id) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTPROMOTER};
  if (battle.announced) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONSCHEDULE};
  if (battle.PhaseAt(call.now) != Phase::ENTRY) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  if (battle.MemberCount(call) < NumberOf(call.catalog.Json("tournaments.json"), "need_user_num"))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_SHORTMEMBER};
  // The end moves by as much as the start, so the battles last as long as was chosen. This needs
  // the old battleFrom and has to come before the next line: with battles from 1000 to 1600 and
  // now at 700, the end becomes 1300 and then the start 700.
  battle.battleTo += call.now - battle.battleFrom;
  battle.battleFrom = call.now;
  BeginBattles(call, battle, call.Me().id);
  battle.openTold = call.now;
  SaveTournament(call, battle);
  return {};
}

// The same request does two things: from the promoter it calls the whole tournament off, from
// another member it takes him out. Both are possible until the battles begin, during reservations
// too.
JsonNode Cancel(Call& call) {
  Tournament battle = NamedTournament(call);
  const std::int64_t me = call.Me().id;
  if (!battle.HasMember(me)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTJOIN};
  if (battle.PhaseAt(call.now) > Phase::ENTRY) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  const bool isPromoter = battle.promoter == me;
  isPromoter ? CallOff(call, battle, "promoter", me) : Leave(call, battle, me);
  SaveTournament(call, battle);
  // Each text begins with the closing bracket, as the message puts the opening one and the name
  // before it.
  const std::string text = isPromoter ? "」の開催を中止しました。" : "」への参加をやめました。";
  return call.Changes().Set("message", JsonNode::Array({TournamentMessage("cancel", "「" + battle.name + text)}));
}

// --- Finding others

// A link may be older than the tournament's end.
JsonNode SearchId(Call& call) {
  constexpr std::size_t DIGITS = 12;
  // Text that is no number leaves the id empty. That gives an empty list, as does an id that is
  // not found, and not an error.
  const auto id = TryReadNumber<std::int64_t>(call.Typed("custom_battle_id", DIGITS, APIStatus::PARAMETER_INVALID));
  const auto battle = id ? FindTournament(call, NumberText(*id)) : std::nullopt;
  if (!battle) return JsonNode::Object({{"custom_battle", JsonNode::Array()}});
  // A tournament that is found but has been called off or is over gets a status of its own, so
  // that the player learns why the link does not work.
  if (battle->cancelled) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYCANCELED};
  if (!battle->IsRunningAt(call.now)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  return JsonNode::Object({{"custom_battle", JsonNode::Array({JsonOf(call, *battle)})}});
}

// How long entries are still taken is asked for in steps of ten minutes. The form begins with the last ten, and knows
// no "any": these ask for nothing.
bool FitsEntry(const Tournament& battle, double now, int most) {
  constexpr int STEP = 10;
  // With 30 asked for, 25 minutes left fit and so do 30, but 20 do not: they belong to the step
  // below. With 10 each tournament fits, even one whose entry has ended.
  const double left = battle.EntryLeftAt(now) / MINUTE;
  return most <= STEP || (most - STEP < left && left <= most);
}

// Tests each tournament against the whole form, and all conditions must hold. A condition the form
// does not name is mostly taken as met, but the deck kind is compared even then, as an empty text.
// The rule is the one DeckRuleOf makes, so limits that come from the kind or the masters rule are
// found as well as the promoter's own.
JsonNode SearchDetail(Call& call) {
  return Found(call, "custom_battle", AllTournaments(call), [&](const Tournament& battle) {
    const JsonNode rule = DeckRuleOf(call.catalog, battle);
    // A missing key fits, and the test is not called.
    const auto fits = [&](const char* key, auto isFitting) { return !call.Has(key) || isFitting(call.Text(key)); };
    // The tournament's own value is the fallback for the flag, so a missing key agrees with it. A
    // flag set to false does ask, for those that are not so.
    const auto isSo = [&](const char* key, bool is) { return call.Flag(key, is) == is; };
    bool isTypeAsked = false, hasType = false;
    // Of several types asked for, one is enough. The ikusa rule fits each of them.
    for (const char* type : DECK_TYPES) {
      const std::string key = "need_deck_type_" + std::string(type);
      if (!call.Flag(key, false)) continue;
      isTypeAsked = true;
      hasType = hasType || rule.Has(key) || rule.Has("ikusa_rule");
    }
    const int cost = NumberOf(rule, "deck_cost", Player::MAX_COST), people = battle.MemberCount(call);
    // The bonus flag differs from those tested by isSo: false asks for nothing here and does not
    // shut bonus tournaments out. The bounds of cost and people include both ends.
    return battle.IsOpenAt(call.now) && battle.deckKind == call.Text("deck_kind", "") &&
           fits("name", [&](std::string_view name) { return battle.name.find(name) != std::string::npos; }) &&
           fits("concept_id", [&](std::string_view wanted) { return battle.conceptId == wanted; }) &&
           (!call.Has("battle_duration_min") ||
            call.Int("battle_duration_min") * MINUTE == battle.battleTo - battle.battleFrom) &&
           (!call.Has("entry_remain_min") || FitsEntry(battle, call.now, call.Int("entry_remain_min"))) &&
           isSo("bet_battle_coin", battle.coin > 0) && isSo("allow_join_after_start", battle.takesLatecomers) &&
           isSo("exists_card_limitation", rule["ban_card_id"].Count() + rule["required_card_id"].Count() > 0) &&
           (!call.Flag("is_bonus", false) || battle.isBonus) && (!isTypeAsked || hasType) &&
           cost >= call.Int("deck_cost_min") && cost <= call.Int("deck_cost_max") &&
           people >= call.Int("current_user_num_min") && people <= call.Int("current_user_num_max");
  });
}

// Splits the tournaments by who promotes them, so none is in both lists. Those of friends are
// shown while they are open, without the small limit; of the others the first five in their entry
// phase are picked.
JsonNode Pickup(Call& call) {
  constexpr std::size_t PICKED_UP = 5;
  const std::vector<std::int64_t> friends = FriendsOf(call, call.Me().id);
  const std::vector<Tournament> all = AllTournaments(call);
  const auto isFriends = [&](const Tournament& battle) { return std::ranges::count(friends, battle.promoter) > 0; };
  const auto isPickedUp = [&](const Tournament& battle) {
    return !battle.cancelled && battle.PhaseAt(call.now) == Phase::ENTRY && !isFriends(battle);
  };
  const auto isOpenFriends = [&](const Tournament& battle) { return battle.IsOpenAt(call.now) && isFriends(battle); };
  // Found gives an object, of which just the array is wanted here.
  return Found(call, "friend_promote", all, isOpenFriends)
      .Set("pick_up", Found(call, "pick_up", all, isPickedUp, PICKED_UP)["pick_up"]);
}

JsonNode Recommended(Call& call) {
  return Found(call, "custom_battle", AllTournaments(call),
               [&](const Tournament& battle) { return battle.IsOpenAt(call.now); });
}

// --- Who takes part

JsonNode MemberList(Call& call) {
  JsonNode people = JsonNode::Array();
  // Goes through the ranking for its order. Members who have not fought are listed too, unlike in
  // RankingJson.
  for (const Tournament::Row& row : NamedTournament(call).Ranking(call)) people.Add(PersonJson(call, row.id));
  return JsonNode::Object({{"member", people}});
}

JsonNode ReservedMembers(Call& call) {
  const Tournament battle = NamedTournament(call);
  JsonNode people = JsonNode::Array();
  for (const std::int64_t id : battle.reserved) people.Add(PersonJson(call, id));
  // The stored ids are fewer than the count tells when rivals have reserved. The difference is
  // filled with the first rivals of the catalog: with a count of 7 and 2 ids, five rivals follow.
  // The promoter is passed over before the number is lowered, so he does not use up one of them.
  int rivals = battle.ReservedCount(call) - static_cast<int>(people.Count());
  for (const Rival& rival : Rivals::All(call.catalog))
    if (rival.id != battle.promoter && rivals-- > 0) people.Add(PersonJson(call, rival.id));
  return JsonNode::Object({{"member", people}});
}

JsonNode InviteList(Call& call) {
  // The id may be missing, as when a tournament is still being made. Then a friend is held back
  // just for being in some tournament.
  const std::optional<Tournament> battle =
      call.Has("custom_battle_id") ? FindTournament(call, call.Text("custom_battle_id")) : std::nullopt;
  JsonNode friends = JsonNode::Array();
  for (const std::int64_t id : FriendsOf(call, call.Me().id)) {
    const bool isBusy = TournamentOf(call, id).has_value();
    const bool isHere = battle && std::ranges::count(battle->RivalsHere(call), id) > 0;
    // A friend who is in another tournament is told as joined too, since he cannot be asked either
    // way.
    friends.Add(PersonJson(call, id).Set("invite_status", isBusy || isHere ? "joined" : "available"));
  }
  return JsonNode::Object({{"friend", friends}});
}

JsonNode Invite(Call& call) {
  Tournament battle = NamedTournament(call);
  if (!CanInvite(call, battle)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_CANNOTINVITE};
  InviteTo(call, battle, call.Ids("invite_user_id"));
  SaveTournament(call, battle);
  return {};
}

JsonNode RankingOf(Call& call) {
  const Tournament battle = NamedTournament(call);
  if (battle.cancelled) throw Refusal{APIStatus::ERRORS_RANKING_CUSTOMBATTLENOGAME};
  // A ranking exists from the first battle on. It can be read during the battles, and until the
  // tournament is no longer found.
  if (battle.PhaseAt(call.now) < Phase::BATTLE) throw Refusal{APIStatus::ERRORS_RANKING_CUSTOMBATTLEOUTOFSCHEDULE};
  return JsonNode::Object({{"ranking", RankingJson(call, battle, 100)}});
}

// --- Reports

JsonNode Reports(Call& call) {
  // Lists what the player took part in, from the end of the battles until the phase OVER. Called
  // off ones have no report.
  return Found(call, "custom_battle", TournamentsOfPlayers(call), [&](const Tournament& battle) {
    const Phase phase = battle.PhaseAt(call.now);
    return !battle.cancelled && battle.HasMember(call.Me().id) && phase > Phase::BATTLE && phase < Phase::OVER;
  });
}

JsonNode ReportDetail(Call& call) {
  const Tournament battle = NamedTournament(call);
  JsonNode report = JsonOf(call, battle);
  // JsonOf tells the top ranking to members alone. Set here, it is in the report of whoever asks.
  report.Set("top_ranking", RankingJson(call, battle, Tournament::TOP_RANKING));
  // The climax is held back until the results are out.
  if (battle.PhaseAt(call.now) == Phase::RESULT) AddClimax(call, battle, report);
  return report;
}

}  // namespace

// Has to be called before a tournament battle is begun: it throws unless the battles are on and
// the player is a member with battles left. The count it looks at is raised by
// RecordTournamentBattle, so it is the number of recorded battles, not of begun ones.
void RequireTournament(Call& call) {
  const Tournament battle = NamedTournament(call);
  const auto own = battle.members.find(call.Me().id);
  if (battle.cancelled || battle.PhaseAt(call.now) != Phase::BATTLE || own == battle.members.end())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_CUSTOMBATTLEOUTOFSCHEDULE};
  if (own->second.battles >= battle.MostBattles()) throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

// Goes round the rivals of the tournament as the turn grows: with three of them turn 7 gives the
// one at index 1. It answers 0 when there is none, which callers must not take for a player.
std::int64_t TournamentRival(Call& call, std::int64_t turn) {
  const std::vector<std::int64_t> rivals = NamedTournament(call).RivalsHere(call);
  return rivals.empty() ? 0 : rivals[static_cast<std::size_t>(turn) % rivals.size()];
}

JsonNode TournamentRule(Call& call) {
  return JsonOf(call, NamedTournament(call));
}

// An unknown or missing id gives an empty node. Somebody without an entry among the members can
// still have a place, and is told with a streak of 0.
JsonNode TournamentStandingOf(Call& call, std::int64_t playerId) {
  const auto battle = FindTournament(call, call.Text("custom_battle_id", ""));
  if (!battle) return {};
  const auto own = battle->members.find(playerId);
  return JsonNode::Object({{"ranking", battle->PlaceOf(call, playerId)},
                           {"continuous_win_cnt", own == battle->members.end() ? 0 : own->second.streak}});
}

// Notes for both sides whom they fight and where both stood at the start, since the ranking moves
// on while they fight. RecordTournamentBattle reads this to reckon the points for beating somebody
// higher. An empty id or an unknown tournament changes nothing.
void BeginTournamentBattle(Call& call, std::string_view tournamentId, std::int64_t owner, std::int64_t opponent) {
  std::optional<Tournament> battle = tournamentId.empty() ? std::nullopt : FindTournament(call, tournamentId);
  if (!battle) return;
  const int ownersPlace = battle->PlaceOf(call, owner), opponentsPlace = battle->PlaceOf(call, opponent);
  const auto note = [&](std::int64_t player, std::int64_t other, int place, int othersPlace) {
    const auto own = battle->members.find(player);
    // Whoever has no entry among the members, on either side, is left out and gets none by this.
    if (own == battle->members.end()) return;
    own->second.opponent = other;
    own->second.place = place;
    own->second.opponentsPlace = othersPlace;
    own->second.isFighting = true;
  };
  note(owner, opponent, ownersPlace, opponentsPlace);
  note(opponent, owner, opponentsPlace, ownersPlace);
  SaveTournament(call, *battle);
}

// Reckons what one finished battle brings the calling player, stores it, and tells each value
// before and after. It changes his entry alone; the opponent's is not touched. The points, the
// streak and the places must be reckoned before the first change, as they come from the old entry.
void RecordTournamentBattle(Call& call, std::string_view tournamentId, std::int64_t opponent, bool hasWon,
                            JsonNode& answer) {
  std::optional<Tournament> battle = tournamentId.empty() ? std::nullopt : FindTournament(call, tournamentId);
  const std::int64_t me = call.Me().id;
  // A battle begun shortly before the end may be recorded through the totalization. After that
  // nothing is changed, and the answer gets no custom_battle.
  if (!battle || !battle->HasMember(me) || battle->PhaseAt(call.now) > Phase::TOTALIZATION) return;
  // A reference into the tournament held here, so the changes below are saved with it.
  TournamentMember& own = battle->members[me];
  JsonNode result = JsonNode::Object({{"cup_id", battle->id}}), detail = JsonNode::Array();
  // Tells the old value, then the new one, and stores it. Each field can go through here once for
  // a battle, or its value before would be lost.
  const auto change = [&](int TournamentMember::*what, const std::string& told, int value) {
    result.Set(told + "_before", own.*what).Set(told + "_after", value);
    own.*what = value;
  };
  int points = 0;
  const bool isOver = battle->overTold && *battle->overTold <= call.requestTime;  // else a clock was ahead
  const bool isCounted = !isOver || battle->coin == 0;  // the ranking stays as it was when it was paid for
  // Parts that bring nothing are not listed, and of an uncounted battle none is.
  const auto add = [&](const char* type, int more) {
    if (more == 0 || !isCounted) return;
    detail.Add(JsonNode::Object({{"type", type}, {"point", more}}));
    points += more;
  };
  // An uncounted battle leaves the streak alone. Otherwise a win adds one and a loss ends it.
  const int streak = !isCounted ? own.streak : hasWon ? own.streak + 1 : 0;
  const bool isNoted = own.opponent == opponent;  // unless another one has begun meanwhile
  const int place = isNoted ? own.place : battle->PlaceOf(call, me);
  const int opponentsPlace = isNoted ? own.opponentsPlace : battle->PlaceOf(call, opponent);
  // How many places the opponent stood above the player. A player without a place is taken as the
  // last of all members, and an opponent without one gives 0. From place 12 against place 4 it is
  // 8; without a place among 20 members, against place 18, it is 2.
  const int higher = opponentsPlace == 0 ? 0 : (place > 0 ? place : battle->MemberCount(call)) - opponentsPlace;
  add(hasWon ? "win" : "lose", hasWon ? Tournament::WIN_POINTS : Tournament::LOSS_POINTS);
  // The win that starts a streak brings nothing here, as streak - 1 is 0. The third in a row
  // brings 5 * 2 = 10.
  add("continuous_win_cnt", hasWon ? STREAK_POINTS * std::min(streak - 1, LONGEST_STREAK) : 0);
  // At most five places count, so 8 places higher bring 25 points and 2 bring 10. An opponent who
  // stood lower gives a negative number, which becomes 0 and costs nothing.
  add("ranking_diff", hasWon && battle->countsPlaces ? DIFF_POINTS * std::clamp(higher, 0, MOST_DIFF) : 0);
  change(&TournamentMember::points, "point", own.points + points);
  // The flag adds 1 or 0, so an uncounted battle does not use up one of the battles allowed.
  change(&TournamentMember::battles, "play_cnt", own.battles + isCounted);
  change(&TournamentMember::wins, "win_cnt", own.wins + (hasWon && isCounted));
  change(&TournamentMember::streak, "continuous_win_cnt", streak);
  // The battle and the win are passed on even if the ranking does not count them; the points are
  // then 0.
  CountTournamentDeeds(call, me, {{"battles", 1}, {"wins", hasWon ? 1 : 0}, {"streak", streak}, {"points", points}});
  own.isFighting = false;
  // Since it began the others have fought on, until the end.
  const AtMoment end(call, battle->battleTo + Tournament::TOTALIZATION);
  if (isOver) CountTheBest(call, *battle);  // he tells it late
  SaveTournament(call, *battle);
  answer.Set("custom_battle", result.Set("point_detail", detail)
                                  .Set("ranking", battle->PlaceOf(call, me))
                                  .Set("opponent_ranking_before", opponentsPlace));
  TournamentPrize& prize = PrizeOf(call);
  // A lost battle raises the prize too. A bonus tournament raises it by two, but not past the
  // highest: from 4 it goes to 5. While the prize is locked the battles of that day add nothing.
  if (!prize.IsLockedAt(call.now)) prize.level = std::min(prize.level + (battle->isBonus ? 2 : 1), MAX_PRIZE);
}

// HELD asks for those that are running, and the other phase for those whose results are out and
// that were not called off. They are sorted before they are cut to the number wanted, so the best
// remain.
JsonNode TournamentsJson(Call& call, TournamentPhase phase, std::size_t most) {
  // The list below points into this one, which therefore must stay alive and unchanged until the
  // answer is made.
  const std::vector<Tournament> all = AllTournaments(call);
  std::vector<std::tuple<int, double, const Tournament*>> found;  // of equals the latest first
  for (const Tournament& battle : all) {
    const bool isWanted = phase == TournamentPhase::HELD
                              ? battle.IsRunningAt(call.now)
                              : !battle.cancelled && battle.PhaseAt(call.now) == Phase::RESULT;
    // A tournament without a score is ranked as 0, so it comes after those that have one above
    // that.
    if (isWanted) found.emplace_back(battle.Climax(call).value_or(0), battle.battleTo, &battle);
  }
  // The tuples are compared as a whole: by score, then by end. If both are equal the pointers
  // decide, and the one further back in the list comes first.
  std::ranges::sort(found, std::greater());
  JsonNode battles = JsonNode::Array();
  for (const auto& [score, end, battle] : found) {
    if (battles.Count() == most) break;
    JsonNode json = JsonOf(call, *battle);
    AddClimax(call, *battle, json);
    battles.Add(json);
  }
  return battles;
}

void UpdateTournaments(Call& call) {
  for (const Tournament& battle : TournamentsOfPlayers(call)) SaveTournament(call, battle);
}

// Registers each page under /custombattle/. The answers are plain function pointers, so a lambda
// given here must not capture anything. A path added twice would keep the later answer.
void AddTournamentRoutes(Routes& routes) {
  const auto add = [&](const std::string& path, JsonNode (*answer)(Call&)) {
    routes["/custombattle/" + path] = {answer};
  };
  add("info", Info);
  add("infoupdate", InfoUpdate);
  add("create", Create);
  add("join", Join);
  add("start", Start);
  add("cancel", Cancel);
  add("receiveprize", ReceivePrize);
  add("searchid", SearchId);
  add("searchdetail", SearchDetail);
  add("recommend", Recommended);
  add("pickup", Pickup);
  add("reservation", Reserve);
  add("reservationcancel", CancelReservation);
  add("reservationlist", Reservations);
  add("member", MemberList);
  add("reservedmember", ReservedMembers);
  add("invitelist", InviteList);
  add("invite", Invite);
  add("tickerupdate", [](Call& call) { return JsonNode::Object({{"ticker", Tickers(call, NamedTournament(call))}}); });
  add("ranking", RankingOf);
  add("report", Reports);
  add("reportdetail", ReportDetail);
}

}  // namespace standin
