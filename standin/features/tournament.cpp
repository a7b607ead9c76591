/*
 * Works out the state of tournaments from their times and the clock: the phase, the next event to
 * tell of, and a ranking in which computer rivals stand among the players. Tournaments come from
 * two sources, records in the store and the rivals' rounds, which are computed from a catalogue
 * file. FindTournament and AllTournaments merge both under one range of ids, and a stored record
 * takes precedence over the computed round that it stands for. SaveTournament writes the record
 * and then an index of dates, through which TournamentsOfPlayers finds those with members or
 * reservations.
 */
#include "standin/features/tournament.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/record_text.h"
#include "standin/numbers.h"
#include "standin/rivals.h"
#include "standin/series.h"

namespace standin {
namespace {

// NEVER lies beyond any real time. SaveTournament uses it both as the date of an event that won't
// come and as a clock that is past every told time.
constexpr double RIVALS_COME_EVERY = 12'000, NEVER = 1e15;
// Rivals' numbers run from 1000 to below 100,000. Ids of new tournaments start above that, so the
// two can't collide.
constexpr std::int64_t FIRST_RIVAL_NUMBER = 1000, FIRST_OWN_NUMBER = 100'000;

// --- Those that rivals hold: each row of world/rival_tournaments.json comes again when it is over, counted from the
// first look at any of them, and before it for a clock that is behind. They are stored once somebody takes part. Their
// numbers begin again after some years.

class RivalTournaments {
 public:
  // With 10 rows and 3 copies, 30 are held at once and 99,000 / 30 = 3300 rounds pass before the
  // numbers repeat. Without rows both are 0, which avoids the division and makes Numbered refuse
  // every number before it gets to Modulo.
  explicit RivalTournaments(Records& records)
      : records_(records),
        rows_(records.catalog.Json("rival_tournaments.json")["battles"]),
        count_(std::ssize(rows_.Items()) *
               NumberOf<std::int64_t>(records.catalog.Json("rival_tournaments.json"), "copies", 1)),
        rounds_(count_ == 0 ? 0 : (FIRST_OWN_NUMBER - FIRST_RIVAL_NUMBER) / count_),
        since_(Since(records)) {}

  std::int64_t Count() const { return count_; }  // of those that are held at the same time

  // Rounding down and not towards zero matters for a clock behind the start: half a length before
  // it is round -1, not 0.
  std::int64_t RoundNow(std::int64_t place) const {
    const JsonNode& row = Row(place);
    return static_cast<std::int64_t>(std::floor((records_.now - FirstOf(row)) / LengthOf(row)));
  }

  // The last one that has had that number.
  std::optional<Tournament> Numbered(std::int64_t number) const {
    // The inverse of the numbering in Held: the remainder by count_ is the place, the quotient is
    // the round within the cycle.
    const std::int64_t index = number - FIRST_RIVAL_NUMBER;
    if (index < 0 || index >= rounds_ * count_) return std::nullopt;
    const std::int64_t now = RoundNow(index % count_);
    // Goes back from the current round to the latest one with that number. With 3300 rounds,
    // number round 5 and current round 3307, the difference 3302 leaves 2, so round 3305 is meant.
    return Held(index % count_, now - Modulo(now - index / count_));
  }

  Tournament Held(std::int64_t place, std::int64_t round) const {
    // A copy, because "promoter" is a rival's name in the file but a player's number in the
    // record, and has to be removed before reading.
    JsonNode row = Row(place).Clone();
    const std::string promoter(row["promoter"].Value());
    row.Remove("promoter");
    Tournament held = ReadRecord<Tournament>(row);
    // With 30 held at once, place 4 in round 2 gets 1000 + 60 + 4 = 1064.
    held.id = NumberText(FIRST_RIVAL_NUMBER + Modulo(round) * count_ + place);
    // Copies of one row would otherwise have the same name.
    if (count_ > std::ssize(rows_.Items())) held.name += NumberText(place + 1);
    const Catalog::Rows& rivals = records_.catalog.Table("rivals.txt");
    const auto his = std::ranges::find(rivals, promoter, [](const auto& rival) { return rival[0]; });
    // The position in the table serves as the index into the ids, so both must have the same
    // order. An unknown name falls back to the first rival.
    held.promoter = Rivals::Ids(records_.catalog).at(his == rivals.end() ? 0 : his - rivals.begin());
    held.made = FirstOf(row) + static_cast<double>(round) * LengthOf(row);
    held.entryFrom = held.made + Minutes(row, "announced");
    if (row.Has("announced")) held.announced = held.made;
    held.battleFrom = held.entryFrom + Minutes(row, "entry");
    held.battleTo = held.battleFrom + Minutes(row, "battle");
    // Nobody was there to be told.
    if (held.entryFrom <= records_.now) held.entryTold = held.entryFrom;
    if (held.battleFrom <= records_.now) held.openTold = held.battleFrom;
    return held;
  }

 private:
  static double Minutes(const JsonNode& row, const char* key) {
    return NumberOf<double>(row, key) * Tournament::MINUTE;
  }
  static double LengthOf(const JsonNode& row) {
    // The time for results is not part of it: the next round begins as soon as the battles of this
    // one end, so two rounds overlap.
    return Minutes(row, "announced") + Minutes(row, "entry") + Minutes(row, "battle");
  }
  static double Since(Records& records) {
    // The first look is stored and used from then on. Another value would shift the times of all
    // rounds.
    if (const auto known = records.store.Get("tournaments since", "")) return ReadNumber<double>(*known);
    records.store.Put("tournaments since", "", NumberText(records.now));
    return records.now;
  }
  // When round 0 is made. "from" tells when its entry begins, so the time of its announcement is
  // taken off.
  double FirstOf(const JsonNode& row) const { return since_ + Minutes(row, "from") - Minutes(row, "announced"); }
  // Copies wrap around: with 10 rows, place 12 uses row 2.
  const JsonNode& Row(std::int64_t place) const { return rows_[static_cast<std::size_t>(place) % rows_.Count()]; }
  // The % of C++ keeps the sign, so rounds before the start need the correction: with 3300 rounds,
  // -1 becomes 3299.
  std::int64_t Modulo(std::int64_t round) const { return (round % rounds_ + rounds_) % rounds_; }

  const Records& records_;
  const JsonNode rows_;
  const std::int64_t count_, rounds_;
  const double since_;
};

}  // namespace

// These keys serve both the stored records and the rows of the rivals' file, so renaming one
// affects both.
void Tournament::Describe(Members& m) {
  m("id", id)("name", name)("promoter", promoter)("made", made)("announced", announced)("entry_from", entryFrom)(
      "battle_from", battleFrom)("battle_to", battleTo)("coin", coin)("paid", hasPaid);
  m("deck_kind", deckKind)("password", password)("hash_tag", hashTag)("concept_id", conceptId)("deck_cost", deckCost)(
      "battle_cnt_limit", battleLimit)("boards", boards)("deck_types", deckTypes)("ban_card_id", bannedCards)(
      "required_card_id", requiredCards);
  m("late", takesLatecomers)("ranking_diff", countsPlaces)("is_bonus", isBonus)("masters_rule", hasMastersRule);
  m("members", members)("gone", gone)("reserved", reserved)("inviters", inviters)("cancelled", cancelled);
  m("entry_told", entryTold)("open_told", openTold)("over_told", overTold);
}

// Each phase includes its first moment and excludes its last. Other methods compare phases with <
// and <=, so the enum has to stay in the order of time. Whether it was cancelled plays no part
// here.
Tournament::Phase Tournament::PhaseAt(double now) const {
  if (now < entryFrom) return Phase::RESERVATION;
  if (now < battleFrom) return Phase::ENTRY;
  if (now < battleTo) return Phase::BATTLE;
  if (now < ResultFrom()) return Phase::TOTALIZATION;
  return now < battleTo + RESULT ? Phase::RESULT : Phase::OVER;
}

// While a member is still fighting, the results wait for the longest possible battle; otherwise
// the shorter count is enough. The end of TOTALIZATION may thus move when the last battle
// finishes.
double Tournament::ResultFrom() const {
  const auto isFighting = [](const auto& member) { return member.second.isFighting; };
  return battleTo + (std::ranges::any_of(members, isFighting) ? LONGEST_BATTLE : TOTALIZATION);
}

// One made up to a minute ahead of the clock is already known.
bool Tournament::IsKnownAt(double now) const {
  return made <= now + MINUTE;
}
bool Tournament::TakesLatecomersAt(double now) const {
  return takesLatecomers && PhaseAt(now) == Phase::BATTLE && battleTo - now >= LATEST_ENTRY;
}
bool Tournament::IsOpenAt(double now) const {
  return !cancelled && (PhaseAt(now) <= Phase::ENTRY || TakesLatecomersAt(now));
}
// Before the battles this is the time until they begin, even if latecomers are taken. Afterwards
// it is what remains for latecomers, and falls below zero once that has passed.
double Tournament::EntryLeftAt(double now) const {
  if (PhaseAt(now) < Phase::BATTLE) return battleFrom - now;
  return takesLatecomers ? battleTo - now - LATEST_ENTRY : 0;
}
bool Tournament::IsReservedBy(std::int64_t player) const {
  return std::ranges::count(reserved, player) > 0;
}
// Without a limit the largest int is returned, so that callers can use it in std::min.
int Tournament::MostBattles() const {
  return battleLimit.value_or(std::numeric_limits<int>::max());
}

// Events come in a fixed order: entry, opening, results. One counts as told only if its time of
// telling is not after the given clock. The entry matters only for an announced tournament. The
// result also names the member in which the telling is to be noted, and its time may already have
// passed.
std::optional<Tournament::Event> Tournament::NextEventAt(double now) const {
  if (cancelled) return std::nullopt;
  const auto isToCome = [&](const std::optional<double>& told) { return !told || *told > now; };
  if (announced && isToCome(entryTold)) return Event{entryFrom, &Tournament::entryTold};
  if (isToCome(openTold)) return Event{battleFrom, &Tournament::openTold};
  if (isToCome(overTold)) return Event{ResultFrom(), &Tournament::overTold};
  return std::nullopt;
}

std::vector<std::int64_t> Tournament::RivalsHere(const Records& records) const {
  std::vector<std::int64_t> rivals;
  // Negative before entry begins, which the clamp below turns into nobody; from the start of the
  // battles it grows no further.
  const double open = std::min(records.now, battleFrom) - entryFrom;
  const int places = password ? 0 : 5;
  // After 30,000 of open time two rivals have come, and at most five do. A tournament with a
  // password gets none. A promoter who is a rival is there in any case and, being tested first in
  // the loop, takes none of these places.
  int here = std::clamp(static_cast<int>(open / RIVALS_COME_EVERY), 0, places);
  for (const std::int64_t id : Rivals::Ids(records.catalog))
    if (id == promoter || here-- > 0) rivals.push_back(id);
  return rivals;
}

int Tournament::MemberCount(const Records& records) const {
  return static_cast<int>(members.size() + RivalsHere(records).size());
}

int Tournament::ReservedCount(const Records& records) const {
  // Without an announcement the difference can't be above zero, so no rivals are added. Otherwise
  // one is counted for every 20 minutes, up to five: 50 minutes give two.
  const double since = std::min(records.now, entryFrom) - announced.value_or(entryFrom);
  return static_cast<int>(reserved.size()) + std::clamp(static_cast<int>(since / (20 * MINUTE)), 0, 5);
}

// Rivals' results are computed from their id and the time alone, so every call at the same moment
// gives the same ranking without anything being stored for them.
std::vector<Tournament::Row> Tournament::Ranking(const Records& records) const {
  std::vector<Row> rows;
  for (const auto& [player, member] : members) rows.push_back({member, player});
  // Zero until the battles begin, and fixed once they are over.
  const double fought = std::clamp(records.now, battleFrom, battleTo) - battleFrom;
  for (const std::int64_t rival : RivalsHere(records)) {
    // A rival with remainder 1 fights every 5 minutes: after an hour he has 12 battles and 12 * 7
    // / 11 = 7 wins, with a streak of 7 % 3 = 1. A higher remainder means fewer battles and a
    // smaller share of wins.
    const int pace = static_cast<int>(rival % 4);
    const int battles = std::min(static_cast<int>(fought / ((4 + pace) * MINUTE)), MostBattles());
    const int wins = battles * (8 - pace) / 11;
    Row row;
    row.id = rival;
    row.points = wins * WIN_POINTS + (battles - wins) * LOSS_POINTS;
    row.battles = battles;
    row.wins = wins;
    row.streak = wins % 3;
    rows.push_back(row);
  }
  // The sort is stable and players were added first, so they stand before rivals with the same
  // points.
  std::ranges::stable_sort(rows, std::greater(), &Row::points);
  for (std::size_t i = 0; i < rows.size(); ++i)
    rows[i].rank = i > 0 && rows[i - 1].points == rows[i].points ? rows[i - 1].rank : static_cast<int>(i) + 1;
  return rows;
}

// Gives 0 both for somebody who isn't in it and for a member without a battle.
int Tournament::PlaceOf(const Records& records, std::int64_t player) const {
  const std::vector<Row> rows = Ranking(records);
  const auto row = std::ranges::find(rows, player, &Row::id);
  return row == rows.end() || row->battles == 0 ? 0 : row->rank;
}

// The closer the first two are, the higher: a lead of 30 points gives 70, a lead of 100 or more
// gives 0. A leader without a rival is measured against 0 points. There is no value until the
// leader has fought.
std::optional<int> Tournament::Climax(const Records& records) const {
  const std::vector<Row> ranking = Ranking(records);
  if (ranking.empty() || ranking.front().battles == 0) return std::nullopt;
  const int second = ranking.size() > 1 ? ranking[1].points : 0;
  return std::max(100 - (ranking.front().points - second), 0);
}

// --- Where they are kept

std::optional<Tournament> FindStoredTournament(Records& records, std::string_view id) {
  const std::optional<std::string> stored = records.store.Get("tournament", id);
  if (!stored) return std::nullopt;
  Tournament found = ReadRecord<Tournament>(JsonNode::Parse(*stored));
  const auto isGone = [&](std::int64_t player) { return !records.Exists(player); };
  // Players who no longer exist are taken out of the result only; the store changes when it is
  // saved. As they leave the members and enter the count together, saving doesn't count them
  // twice.
  found.gone +=
      static_cast<int>(std::erase_if(found.members, [&](const auto& member) { return isGone(member.first); }));
  std::erase_if(found.reserved, isGone);
  std::erase_if(found.inviters, isGone);
  // 0 stands for a promoter who is gone; SaveTournament tests for it.
  if (isGone(found.promoter)) found.promoter = 0;
  return found;
}

std::optional<Tournament> FindTournament(Records& records, std::string_view id) {
  std::optional<Tournament> stored = FindStoredTournament(records, id);
  // A stored one that isn't over decides alone, even if it is not known yet and the answer is
  // therefore nothing.
  if (stored && stored->PhaseAt(records.now) != Tournament::Phase::OVER)
    return stored->IsKnownAt(records.now) ? stored : std::nullopt;
  const auto number = TryReadNumber<std::int64_t>(id);
  std::optional<Tournament> rivals = number ? RivalTournaments(records).Numbered(*number) : std::nullopt;
  // The number of a finished one may have come round again, and then the newer round is returned.
  // Equal times of entry mean that the record is of that very round, so it wins, as it holds the
  // players who took part.
  return rivals && !(stored && stored->entryFrom == rivals->entryFrom) ? rivals : stored;
}

Tournament NamedTournament(Call& call) {
  if (auto found = FindTournament(call, call.Text("custom_battle_id"))) return std::move(*found);
  throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOSUCHID};
}

std::vector<Tournament> AllTournaments(Records& records) {
  std::map<std::string, Tournament> all;
  for (const std::string& id : records.store.Keys("tournament"))
    if (auto found = FindTournament(records, id)) all.emplace(id, std::move(*found));
  const RivalTournaments rivals(records);
  for (std::int64_t place = 0; place < rivals.Count(); ++place) {
    const std::int64_t now = rivals.RoundNow(place);
    // The round before is included because its results may still be showing while the current one
    // has begun. At round 0 or earlier only the current one is taken.
    for (std::int64_t round = now > 0 ? now - 1 : now; round <= now; ++round) {
      Tournament held = rivals.Held(place, round);
      const std::string id = held.id;
      // Stored ones were entered first, and try_emplace leaves them as they are.
      all.try_emplace(id, std::move(held));
    }
  }
  std::vector<Tournament> found;
  for (auto& [id, tournament] : all) found.push_back(std::move(tournament));
  return found;
}

// Goes through the index instead of all records. An id whose record has gone from the store is
// passed over.
std::vector<Tournament> TournamentsOfPlayers(Records& records) {
  std::vector<Tournament> found;
  for (const auto& [id, date] : TournamentDates(records)) {
    std::optional<Tournament> stored = FindStoredTournament(records, id);
    if (stored && stored->IsKnownAt(records.now)) found.push_back(std::move(*stored));
  }
  return found;
}

std::optional<Tournament> TournamentOf(Records& records, std::int64_t player) {
  for (Tournament& tournament : TournamentsOfPlayers(records))
    if (tournament.HasMember(player) && tournament.IsRunningAt(records.now)) return std::move(tournament);
  return std::nullopt;
}

// The last number is stored at once, so each call uses one up. The very first id is 100,001.
std::string NewTournamentId(Records& records) {
  const std::optional<std::string> last = records.store.Get("last", "tournament");
  const std::string id = NumberText((last ? ReadNumber<std::int64_t>(*last) : FIRST_OWN_NUMBER) + 1);
  records.store.Put("last", "tournament", id);
  return id;
}

// What is settled is kept for its report, and for that of the organisers' event in which it was held; the rest, until
// it has been settled.
void SaveTournament(Records& records, const Tournament& tournament) {
  // With this clock every told time counts as past, so what comes back is the first event that has
  // not been told at all.
  const std::optional<Tournament::Event> next = tournament.NextEventAt(NEVER);
  const double end = tournament.battleTo + 2 * Tournament::RESULT;
  // Only a tournament with nothing left to tell gets an end date.
  records.store.Put("tournament", tournament.id, WriteRecord(tournament), next ? std::nullopt : std::optional(end));

  std::map<std::string, TournamentDate> dates = TournamentDates(records);
  // Clears the index of tournaments whose records are gone, so that it doesn't grow without end.
  std::erase_if(dates, [&](const auto& date) { return !records.store.Get("tournament", date.first); });
  // Without members and reservations there is nobody to tell, so it leaves the index, though its
  // record stays.
  if (tournament.members.empty() && tournament.reserved.empty()) {
    dates.erase(tournament.id);
  } else {
    // The entry is rebuilt whole on each save. "latest" becomes the time of the last thing told,
    // or that of its making if nothing has been.
    TournamentDate& date = dates[tournament.id] = {.next = next ? next->at : NEVER, .latest = tournament.made};
    for (const auto& told : {tournament.entryTold, tournament.openTold, tournament.overTold})
      date.latest = std::max(date.latest, told.value_or(0));
    if (!tournament.openTold) date.promoter = tournament.promoter;
    // If the promoter is gone before the opening was told, the date is set to 0, earlier than any
    // event, instead of waiting for the next one.
    if (!tournament.openTold && tournament.promoter == 0) date.next = 0;
  }
  records.store.Put("tournament dates", "", WriteRecord(dates));
}

// Before the first save there is no index, which reads as an empty one.
std::map<std::string, TournamentDate> TournamentDates(Records& records) {
  const std::optional<std::string> stored = records.store.Get("tournament dates", "");
  return stored ? ReadRecord<std::map<std::string, TournamentDate>>(JsonNode::Parse(*stored))
                : std::map<std::string, TournamentDate>();
}

}  // namespace standin
