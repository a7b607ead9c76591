/*
 * Settles what falls due in a tournament and keeps news of it for players until they ask.
 * AddDueTournaments lists the dues; each, when it is settled, reads its tournament anew, changes
 * it and saves it. On the way stakes go out as gifts and news goes into mailboxes, from which
 * TellNews later answers the player who calls. The steps work on the tournament they are handed
 * and leave storing it to their caller. They share `hasPaid`: once it is set, Stake() is 0, so no
 * second path pays the same stakes.
 */
#include "standin/features/tournament_course.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

#include "engine/base/number_text.h"
#include "standin/features/features.h"
#include "standin/features/tournaments.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/settling.h"

namespace standin {
namespace {

// Also a mark: Tell links news to its tournament only if its `until` is below this.
constexpr double FOR_EVER = 1e15;

// --- News

struct TournamentNews {
  JsonNode message;
  // Exclusive: at this very moment the news is no longer true.
  double until = 0;
  std::string leadsTo;           // a tournament: it is true while that is open to him
  std::optional<double> polled;  // when a poll told it

  void Describe(Members& m) { m("message", message)("until", until)("leads_to", leadsTo)("polled", polled); }
};

struct TournamentMailbox {
  std::vector<TournamentNews> news;

  void Describe(Members& m) { m("news", news); }
};

// A finite `until` does two things: it ends the news, and it ties it to the tournament, with a
// button that leads there. News without it, such as a result or a cancellation, has no button and
// stays true although the tournament is closed.
void Tell(Call& call, std::int64_t player, const Tournament& tournament, const char* status, const std::string& text,
          double until = FOR_EVER) {
  const std::string leadsTo = until < FOR_EVER ? tournament.id : "";
  call.RecordOf<TournamentMailbox>("tournament news", player)
      .news.push_back(
          {.message = TournamentMessage(status, text, leadsTo), .until = until, .leadsTo = leadsTo, .polled = {}});
}

// Asks about the caller, so it fits only news from his own mailbox. A member still hears of a
// tournament that takes no more entries, as long as it is running.
bool IsTrue(Call& call, const TournamentNews& news) {
  if (call.now >= news.until) return false;
  if (news.leadsTo.empty()) return true;
  const std::optional<Tournament> aim = FindTournament(call, news.leadsTo);
  return aim && (aim->IsOpenAt(call.now) || (aim->HasMember(call.Me().id) && aim->IsRunningAt(call.now)));
}

// Each once, and only while it is true.
void TellNews(Call& call, JsonNode& answer, bool isPoll) {
  constexpr double AT_ONCE = 3000;  // polls that have an answer are four seconds apart
  JsonNode messages = JsonNode::Array();
  std::vector<TournamentNews>& news = call.RecordOf<TournamentMailbox>("tournament news", call.Me().id).news;
  // The mailbox is emptied first, so whatever the loop does not push back is forgotten, and
  // pushing back cannot disturb the loop.
  for (TournamentNews& each : std::exchange(news, {})) {
    // News first polled at 10,000 is told again to a poll at 12,000, but dropped by one at 14,000.
    // The distance is absolute because the clock may have been set back in between.
    const bool isAskedAgain = isPoll && each.polled && std::abs(call.now - *each.polled) < AT_ONCE;
    if ((each.polled && !isAskedAgain) || !IsTrue(call, each)) continue;
    messages.Add(each.message);
    if (!isPoll) continue;
    // Keeps the time of the first poll. If each repetition renewed it, quick polls could keep the
    // same news alive without end.
    each.polled = each.polled.value_or(call.now);
    news.push_back(std::move(each));
  }
  AddMessages(answer, messages);
}

// --- Stakes

void GiveCoins(Call& call, std::int64_t player, int coins, const std::string& text) {
  // Nothing is sent for 0 coins, so callers can pass Stake() as it is, also when there is no stake
  // or it has been paid.
  if (coins > 0) AddGift(call, JsonNode::Object({{"reward_type", "BATTLE_COIN"}, {"amount", coins}}), text, player);
}

void GiveStakesBack(Call& call, Tournament& tournament) {
  for (const auto& [player, member] : tournament.members)
    GiveCoins(call, player, tournament.Stake(), "「" + tournament.name + "」のバトルコインをお返しします。");
  // Only after the loop, since Stake() is 0 from here on.
  tournament.hasPaid = true;
}

// The best share what everybody has staked: the first has what is left of the others' shares. Equals have the same, and
// none of them less than theirs together.
void PayStakes(Call& call, Tournament& tournament) {
  // With a stake of 10 and nine who staked, the pot is 90: 45, 30 and 15 for the first three. If
  // two share the first place, they have 45 + 30 = 75 together, and each gets 38.
  std::vector<Tournament::Row> best = tournament.Ranking(call);
  // Who has not fought wins nothing, but his stake stays in the pot. If nobody has fought, the
  // stakes go back instead.
  std::erase_if(best, [](const Tournament::Row& row) { return row.battles == 0; });
  if (best.empty()) return GiveStakesBack(call, tournament);
  const int pot = tournament.Stake() * (tournament.MemberCount(call) + tournament.gone);
  // A share that nobody can take stays with the first: of 90, two fighters get 60 and 30, and a
  // single one gets all. So does what the divisions leave over: 100 becomes 51, 33 and 16.
  const int second = best.size() > 1 ? pot / 3 : 0, third = best.size() > 2 ? pot / 6 : 0;
  const int shares[Tournament::TOP_RANKING] = {pot - second - third, second, third};
  for (const Tournament::Row& row : best) {
    // The ranking also has rivals. They take up places and count among equals, but only members
    // are sent coins.
    if (row.rank > Tournament::TOP_RANKING || !tournament.HasMember(row.id)) continue;
    const int equals = static_cast<int>(std::ranges::count(best, row.rank, &Tournament::Row::rank));
    // Equals take the shares of all the places they fill, as far as there are shares: three at
    // rank 2 would fill 2 to 4, so they divide the second and the third.
    const int last = std::min(row.rank - 1 + equals, Tournament::TOP_RANKING);
    const int prize = std::accumulate(shares + row.rank - 1, shares + last, 0);
    // Rounded up, so equals together may get a little more than their shares.
    GiveCoins(call, row.id, (prize + equals - 1) / equals,
              "「" + tournament.name + "」で" + NumberText(row.rank) + "位になった賞金です。");
  }
  tournament.hasPaid = true;
}

// --- Events

void OpenEntries(Call& call, Tournament& tournament) {
  // A set, so that a promoter who has also reserved a place is told once.
  std::set<std::int64_t> waiting(tournament.reserved.begin(), tournament.reserved.end());
  if (tournament.HasMember(tournament.promoter)) waiting.insert(tournament.promoter);
  for (const std::int64_t player : waiting)
    Tell(call, player, tournament, "entry", "「" + tournament.name + "」のエントリーが始まりました！",
         tournament.battleFrom);
}

// Place 0 means that a member has not fought; he hears of no result.
void End(Call& call, Tournament& tournament) {
  CountTheBest(call, tournament);
  for (const auto& [player, member] : tournament.members)
    if (const int place = tournament.PlaceOf(call, player); place > 0)
      Tell(call, player, tournament, "", "「" + tournament.name + "」の結果は" + NumberText(place) + "位でした。");
  PayStakes(call, tournament);
}

// The event is known by the member that notes it. That member is still unset or old while this
// runs, and BeginBattles depends on it; the caller sets it afterwards.
void Settle(Call& call, Tournament& tournament, std::optional<double> Tournament::*event) {
  if (event == &Tournament::entryTold) OpenEntries(call, tournament);
  if (event == &Tournament::openTold) BeginBattles(call, tournament);
  if (event == &Tournament::overTold) End(call, tournament);
}

// Keeps the id and not the tournament, so that `settle` works on what is stored when the due is
// settled. It looks among the stored ones, known or not, because stakes also go back from a
// tournament that the present clock does not know.
Due DueAt(double at, const std::string& id, std::function<void(Call&, Tournament&)> settle) {
  return {.at = at,
          .settle =
              [id, settle = std::move(settle)](Call& call) {
                const std::optional<Tournament> found = FindStoredTournament(call, id);
                Tournament tournament = found.value();
                settle(call, tournament);
                SaveTournament(call, tournament);
              },
          .of = id};
}

}  // namespace

JsonNode TournamentMessage(std::string_view status, std::string_view text, std::string_view tournamentId) {
  JsonNode message =
      JsonNode::Object({{"type", "custom_battle"}, {"status", status}, {"title", "カスタム大会"}, {"text", text}});
  if (tournamentId.empty()) return message;
  const JsonNode button = JsonNode::Object({{"name", "大会を見る"}, {"link", "custom/" + std::string(tournamentId)}});
  return message.Set("button", JsonNode::Array({button}));
}

void TellTournamentNews(Call& call, JsonNode& answer) {
  TellNews(call, answer, false);
}
void TellTournamentNewsToPoll(Call& call, JsonNode& answer) {
  TellNews(call, answer, true);
}

// Any reason but "few" reads as the promoter's; whether he called it off or his account is gone
// shows in `promoter`.
std::string WhyCancelled(const Tournament& tournament) {
  const std::string name = "「" + tournament.name + "」は";
  if (tournament.cancelled == "few") return "参加者が集まらなかったため、" + name + "開催されませんでした。";
  return name + (tournament.promoter == 0 ? "、主催者のアカウントが削除されたため中止されました。"
                                          : "主催者により中止されました。");
}

void InviteTo(Call& call, Tournament& tournament, const std::vector<std::int64_t>& friends) {
  const std::string text = call.Me().name + "から「" + tournament.name + "」への招待が届きました。";
  // The set drops friends who are named twice. Those who are no friends, or have switched such
  // invitations off, are passed over silently.
  for (const std::int64_t id : std::set(friends.begin(), friends.end())) {
    if (IsFriend(call, id) && NumberOf(call.DocumentOf("settings", id), "custom_battle_invite_push", true))
      Tell(call, id, tournament, "", text, tournament.takesLatecomers ? tournament.battleTo : tournament.battleFrom);
  }
  tournament.inviters.push_back(call.Me().id);
}

// `gone` is not raised, unlike for a deleted account: this stake goes back and must not count in
// the pot.
void Leave(Call& call, Tournament& tournament, std::int64_t player) {
  GiveCoins(call, player, tournament.Stake(), "「" + tournament.name + "」のバトルコインをお返しします。");
  tournament.members.erase(player);
}

// The order matters: WhyCancelled reads the reason, and both the stakes and the list of those to
// tell need the members before they are cleared. Somebody who is a member and has reserved too is
// told once. `exceptFor` misses only the news, not his stake.
void CallOff(Call& call, Tournament& tournament, const char* why, std::int64_t exceptFor) {
  tournament.cancelled = why;
  GiveStakesBack(call, tournament);
  std::set<std::int64_t> concerned(tournament.reserved.begin(), tournament.reserved.end());
  for (const auto& [player, member] : tournament.members) concerned.insert(player);
  tournament.reserved.clear();
  tournament.members.clear();
  for (const std::int64_t player : concerned)
    if (player != exceptFor) Tell(call, player, tournament, "cancel", WhyCancelled(tournament));
}

void BeginBattles(Call& call, Tournament& tournament, std::int64_t exceptFor) {
  // When too few have come, `exceptFor` is not passed on: he hears of the cancellation like the
  // others.
  if (tournament.MemberCount(call) < NumberOf(call.catalog.Json("tournaments.json"), "need_user_num"))
    return CallOff(call, tournament, "few");
  for (const auto& [player, member] : tournament.members)
    if (player != exceptFor)
      Tell(call, player, tournament, "open", "「" + tournament.name + "」が始まりました！", tournament.battleTo);
  // The opening can be told again if the clock that told it was ahead. The promoter's deed counts
  // only the first time, so `openTold` must not be set before this.
  const bool isFirstTime = !tournament.openTold;
  if (isFirstTime && tournament.HasMember(tournament.promoter))
    CountTournamentDeeds(call, tournament.promoter, {{"held", 1}});
}

void CountTheBest(Call& call, Tournament& tournament) {
  for (auto& [player, member] : tournament.members) {
    const int place = tournament.PlaceOf(call, player);
    // The exchange comes last, so it marks only those in the first three places. End can therefore
    // call this again after others have, and nobody is counted twice.
    if (place < 1 || place > Tournament::TOP_RANKING || std::exchange(member.wasAmongTheBest, true)) continue;
    CountTournamentDeeds(call, player, {{"podiums", 1}});
  }
}

void AddDueTournaments(Call& call, std::vector<Due>& due) {
  const double now = call.now;
  for (const auto& [id, date] : TournamentDates(call)) {
    const bool isWithoutPromoter = date.promoter != 0 && !call.Exists(date.promoter);
    // The date alone settles most cases without reading the tournament: nothing is due between
    // `latest` and `next` while the promoter exists.
    if (date.latest <= now && now < date.next && !isWithoutPromoter) continue;
    const std::optional<Tournament> tournament = FindStoredTournament(call, id);
    if (!tournament || tournament->cancelled) continue;
    if (!tournament->IsKnownAt(now)) {
      // The clock was ahead when it was made, or it is behind now. Nobody can tell: so nobody loses his stake or his
      // place.
      if (tournament->Stake() > 0) due.push_back(DueAt(now, id, GiveStakesBack));
    } else if (tournament->promoter == 0 && !tournament->openTold) {
      // Not later than the start of the battles: if that has passed unnoticed, the cancellation is
      // dated there and not now.
      due.push_back(DueAt(std::min(now, tournament->battleFrom), id,
                          [](Call& then, Tournament& its) { CallOff(then, its, "promoter"); }));
    } else if (const auto event = tournament->NextEventAt(now)) {
      // Only the first open event becomes due, at most one for a tournament in each call; a later
      // one has its turn once this is noted.
      due.push_back(DueAt(event->at, id, [told = event->told, now](Call& then, Tournament& its) {
        Settle(then, its, told);
        // Notes the clock that told it and not the time of the event, so that a clock that is
        // behind can see that this one was ahead.
        its.*told = now;
      }));
    }
  }
}

}  // namespace standin
