// A tournament that players run for each other: its record and its rules. Its terms follow from the clock alone;
// tournament_course.h has what happens in them.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "standin/call.h"

namespace standin {

struct TournamentMember {
  int points = 0, battles = 0, wins = 0, streak = 0;
  bool wasAmongTheBest = false;  // which has been counted for him
  // Of his last battle, and how both stood as it began; 0: he had no place.
  std::int64_t opponent = 0;
  int place = 0, opponentsPlace = 0;
  bool isFighting = false;  // it: nobody has told how it has ended

  void Describe(Members& m) {
    m("point", points)("battles", battles)("wins", wins)("streak", streak)("podium", wasAmongTheBest)(
        "opponent", opponent)("place", place)("opponents_place", opponentsPlace)("is_fighting", isFighting);
  }
};

struct Tournament {
  enum class Phase { RESERVATION, ENTRY, BATTLE, TOTALIZATION, RESULT, OVER };
  struct Row : TournamentMember {
    std::int64_t id = 0;
    int rank = 0;  // which equals share
  };

  static constexpr double MINUTE = 60'000, DAY = 24 * 60 * MINUTE;
  static constexpr double TOTALIZATION = 10 * MINUTE, RESULT = 7 * DAY, LATEST_ENTRY = 15 * MINUTE;
  static constexpr int TOP_RANKING = 3, WIN_POINTS = 30, LOSS_POINTS = 10;

  std::string id, name;
  std::int64_t promoter = 0;  // 0: he has deleted his account
  double made = 0;
  std::optional<double> announced;  // since when, if it was before the entries
  double entryFrom = 0, battleFrom = 0, battleTo = 0;
  int coin = 0;          // that each stakes
  bool hasPaid = false;  // the stakes are theirs who were to get them: it goes on without

  // What its promoter has chosen.
  std::string deckKind = "normal";
  std::optional<std::string> password, hashTag, conceptId;
  std::optional<int> deckCost, battleLimit;
  std::vector<std::string> boards, deckTypes, bannedCards, requiredCards;
  bool takesLatecomers = false, countsPlaces = false, isBonus = false, hasMastersRule = false;

  std::map<std::int64_t, TournamentMember> members;
  int gone = 0;  // members who have deleted their accounts: their stakes stay
  std::vector<std::int64_t> reserved;
  std::vector<std::int64_t> inviters;                   // who have invited their friends, also if they have left since
  std::optional<std::string> cancelled;                 // "few", or "promoter"
  std::optional<double> entryTold, openTold, overTold;  // by the clock of whoever settled that

  Phase PhaseAt(double now) const;
  double ResultFrom() const;         // which waits for battles that are being fought, but not for ever
  bool IsKnownAt(double now) const;  // otherwise the clock was ahead when it was made, or is behind
  bool IsRunningAt(double now) const { return !cancelled && PhaseAt(now) <= Phase::BATTLE; }
  bool TakesLatecomersAt(double now) const;
  bool IsOpenAt(double now) const;  // for entries, now or later
  double EntryLeftAt(double now) const;
  // The first of its events that no clock has told so far, or only one that was ahead; the last three members note
  // them.
  struct Event {
    double at;
    std::optional<double> Tournament::*told;
  };
  std::optional<Event> NextEventAt(double now) const;
  bool HasMember(std::int64_t player) const { return members.contains(player); }
  bool IsReservedBy(std::int64_t player) const;
  int Stake() const { return hasPaid ? 0 : coin; }
  int MostBattles() const;

  // --- Who takes part now: players, and rivals who come one after another. Those know no password.
  std::vector<std::int64_t> RivalsHere(const Records& records) const;
  int MemberCount(const Records& records) const;
  int ReservedCount(const Records& records) const;
  std::vector<Row> Ranking(const Records& records) const;          // the best first
  int PlaceOf(const Records& records, std::int64_t player) const;  // 0: he has not fought
  // The closer its two best are to each other, the higher; nothing before the first battle.
  std::optional<int> Climax(const Records& records) const;

  void Describe(Members& m);
};

// Whoever has deleted his account is in none of them.
std::optional<Tournament> FindTournament(Records& records, std::string_view id);
std::optional<Tournament> FindStoredTournament(Records& records, std::string_view id);  // known or not
Tournament NamedTournament(Call& call);  // in the request; refuses one that nobody knows
std::vector<Tournament> AllTournaments(Records& records);
std::vector<Tournament> TournamentsOfPlayers(Records& records);  // who take part in them, or have reserved them
// In which somebody takes part until its battles are over.
std::optional<Tournament> TournamentOf(Records& records, std::int64_t player);
std::string NewTournamentId(Records& records);
void SaveTournament(Records& records, const Tournament& tournament);

// When somebody must look at a tournament with players in it, so that nobody has to read them all.
struct TournamentDate {
  double next = 0;            // from then on
  double latest = 0;          // before it, for then a clock has been ahead
  std::int64_t promoter = 0;  // when he is gone; 0: it goes on without him

  void Describe(Members& m) { m("next", next)("latest", latest)("promoter", promoter); }
};
std::map<std::string, TournamentDate> TournamentDates(Records& records);  // by id

}  // namespace standin
