#include "standin/older_worlds.h"

#include <algorithm>
#include <functional>
#include <iterator>

#include "engine/base/crypt.h"
#include "engine/base/json.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/dates.h"
#include "standin/numbers.h"
#include "standin/player.h"
#include "standin/series.h"
#include "standin/terms.h"

namespace standin {
namespace {

void Rename(Store& store, const char* kind, const std::string& key, const char* newKind, const std::string& newKey) {
  const std::optional<std::string> value = store.Get(kind, key);
  if (value && !store.Get(newKind, newKey)) store.Put(newKind, newKey, *value);
  store.Erase(kind, key);
}

// Their last login has come into the midst of the record, whose members have no names.
struct PlayerWithoutLastLogin : Player {
  void Describe(Members& m) { DescribeWith(m, false); }
};

void KnowLastLogins(Store& store) {
  for (const std::string& id : store.Keys("player")) {
    const std::string record = store.Get("player", id).value();
    try {
      ReadMessagePack<Player>(BytesOf(record));
    } catch (const MessagePackError&) {
      const Player player = ReadMessagePack<PlayerWithoutLastLogin>(BytesOf(record));
      store.Put("player", id, TextOf(WriteMessagePack(player)));
    }
  }
}

void KeepFriendsAsDocuments(Store& store) {
  for (const std::string& id : store.Keys("friends")) Rename(store, "friends", id, "document friends", id);
}

void ChangeDocument(Store& store, const std::string& feature, const std::string& id,
                    const std::function<void(JsonNode)>& change) {
  const std::string kind = "document " + feature;
  const JsonNode document = JsonNode::Parse(store.Get(kind, id).value_or("{}"));
  change(document);
  store.Put(kind, id, document.Write(JsonScalars::Typed));
}

// Before stamps were earned everybody had these. Worlds that know their first day have them earned already, and there
// somebody still has those that he has laid out. Only what came after its owner has been earned.
void KeepStamps(Store& store) {
  const bool areAllHis = !store.Get("world", "first day");
  for (const std::string& id : store.Keys("player")) {
    const double joined = ReadMessagePack<Player>(BytesOf(store.Get("player", id).value())).joinTime;
    ChangeDocument(store, "stamps", id, [&](JsonNode document) {
      if (!document.Has("got")) document.Set("got", JsonNode::Object());
      JsonNode got = document["got"];
      for (const char* stamp : {"lucky", "again", "cheer", "sleepy", "wait"}) {
        const bool isLaidOut = Contains(document["pages"].Write(), Format("\"{0}\"", {stamp}));
        if (!got.Has(stamp) && (areAllHis || isLaidOut)) got.Set(stamp, joined + 1);
      }
    });
  }
}

// Victories over players, which qualify for the championship, were counted as any other.
void CountOnlineVictories(Store& store) {
  for (const std::string& id : store.Keys("online tally")) {
    const int wins = NumberOf(JsonNode::Parse(store.Get("online tally", id).value()), "battle_won_count");
    ChangeDocument(store, "deeds", id, [&](JsonNode deeds) {
      if (!deeds.Has("online_win")) deeds.Set("online_win", JsonNode::Object({{"days", JsonNode::Object()}}));
      JsonNode victories = deeds["online_win"];
      victories.Set("ever", std::max(wins, NumberOf(victories, "ever")));
    });
  }
}

void CountFromFirstDay(Store& store) {
  Rename(store, "first season", "", "world", "first day");
}

// There was one standing in each mode, and it belongs to the term in which its owner was last there.
void NumberStandings(Store& store) {
  for (const std::string& id : store.Keys("class match")) Rename(store, "class match", id, "document class match", id);
  for (const auto& [mode, days] :
       {std::pair("cup", 7), {"class match", 31}, {"championship", 123}, {"royal_battle", 9}}) {
    for (const std::string& id : store.Keys("document " + std::string(mode))) {
      ChangeDocument(store, mode, id, [&](JsonNode document) {
        if (!document.Has("terms")) {
          const JsonNode standing = document.Clone(), terms = JsonNode::Object();
          for (const JsonMember& member : standing.Members()) document.Remove(member.Key());
          document.Set("terms", terms);
          const auto owner = store.Get("player", id);
          if (standing.Count() == 0 || !owner) return;
          const Player player = ReadMessagePack<Player>(BytesOf(*owner));
          const double last = std::max(player.joinTime, player.lastLogin);
          JsonNode(terms).Set(NumberText(Edition::Now(store, last, days).number), standing);
        }
        for (const JsonMember& term : document["terms"].Members()) {
          JsonNode standing = term.value;
          for (const char* told : {"told", "told_qualified"})  // it was whether, and is what
            if (!TryReadNumber<int>(standing[told].Value())) standing.Remove(told);
          if (standing.Has("BO1") && !standing.Has("battles"))
            standing.Set("battles", NumberOf(standing["BO1"], "games") + NumberOf(standing["BO3"], "games"));
        }
      });
    }
  }
}

// A championship's standing said how much its owner had done before he could qualify for it, and for the next one.
void KeepQualifyingDeeds(Store& store) {
  for (const std::string& id : store.Keys("document championship")) {
    const JsonNode done = JsonNode::Parse(store.Get("document deeds", id).value_or("{}"));
    ChangeDocument(store, "championship", id, [&](const JsonNode& document) {
      for (const JsonMember& term : document["terms"].Members()) {
        JsonNode standing = term.value;
        const auto keep = [&](const char* before, std::int64_t season) {
          ChangeDocument(store, "championship deeds", id, [&](JsonNode seasons) {
            JsonNode deeds = JsonNode::Object();
            for (const char* deed : {"online_win", "online_battle", "battle", "power_up"})
              deeds.Set(deed, NumberOf(done[deed], "ever") - NumberOf(standing[before], deed));
            seasons.Set(NumberText(season), deeds);
          });
        };
        const auto season = ReadNumber<std::int64_t>(term.Key());
        if (standing.Has("next_deeds")) keep("next_deeds", season + 1);
        if (standing.Has("deeds") && !standing.Has("qualified")) keep("deeds", season);
        if (standing.Has("deeds") && standing.Has("qualified")) standing.Set("first_points", standing["qualified"]);
        for (const char* key : {"deeds", "next_deeds"}) standing.Remove(key);
      }
    });
  }
}

// The bonus for a return stood under its name alone, and only the last day was known.
void KeepBonusesOfReturns(Store& store) {
  for (const std::string& id : store.Keys("document login bonuses")) {
    ChangeDocument(store, "login bonuses", id, [](JsonNode record) {
      const std::string old = "comeback_login_bonus", last(record["last day"].Value());
      if (!last.empty()) {
        if (!record.Has("every day")) record.Set("every day", JsonNode::Object());
        JsonNode days = record["every day"];
        if (!days.Has("day") && !days.Has(last)) days.Set(last, 1);
      }
      const JsonNode returned = record["returned"], begun = record[old];
      const std::string key =
          old + " " + std::string(returned.Members().empty() ? returned.Value() : returned.Members()[0].Key());
      if (begun && returned && NumberOf(record[key], "progress", -1) < NumberOf(begun, "progress"))
        record.Set(key, begun);
      record.Remove(old);
      record.Remove("last day");
    });
  }
}

// A free draw went with its gacha's term.
void KeepFreeDraws(Store& store) {
  for (const std::string& id : store.Keys("document gachas")) {
    ChangeDocument(store, "gachas", id, [](JsonNode gachas) {
      JsonNode free = JsonNode::Object();
      for (const JsonMember& gacha : gachas.Members())
        if (JsonNode state = gacha.value; state.IsContainer() && state.Remove("is_free"))
          free.Set(gacha.Key().substr(0, gacha.Key().find('@')), true);
      gachas.Set("free", free);
    });
  }
}

// What was not taken of missions came only to who looked in time. 36 days after the last one on which somebody has done
// something, all of them have ended.
void SettleMissions(Store& store) {
  for (const std::string& id : store.Keys("document deeds")) {
    double last = 0;
    const JsonNode deeds = JsonNode::Parse(store.Get("document deeds", id).value());
    for (const JsonMember& deed : deeds.Members()) {
      last = std::max(last, NumberOf(deed.value, "day", 0.0));
      for (const JsonMember& day : deed.value["days"].Members()) last = std::max(last, ReadNumber<double>(day.Key()));
    }
    const JsonNode ends = JsonNode::Array();
    for (int days = 1; last > 0 && days <= 36; ++days) JsonNode(ends).Add(NotedDay(last) + days);
    store.Put("document mission ends", id, JsonNode::Object({{"ends", ends}}).Write(JsonScalars::Typed));
  }
}

// Tournaments were only settled when somebody looked at them, and noted at first only that something had been told.
void FollowTournaments(Store& store) {
  constexpr double LONG_AGO = 1, NEVER = 1e15;
  JsonNode dates = JsonNode::Object();
  for (const std::string& id : store.Keys("tournament")) {
    JsonNode tournament = JsonNode::Parse(store.Get("tournament", id).value());
    bool isOld = false;
    for (const char* told : {"entry_told", "open_told", "over_told"})
      if (tournament[told].Value() == "true") tournament.Set(told, LONG_AGO), isOld = true;
    if (isOld) store.Put("tournament", id, tournament.Write(JsonScalars::Typed));
    const bool isSettled = tournament.Has("over_told") || tournament.Has("cancelled");
    if (tournament["members"].Count() + tournament["reserved"].Count() > 0)
      dates.Set(id, JsonNode::Object({{"next", isSettled ? NEVER : 0}}));
  }
  store.Put("tournament dates", "", dates.Write(JsonScalars::Typed));
  for (const std::string& id : store.Keys("tournament news")) {
    JsonNode news = JsonNode::Array();
    const JsonNode old = JsonNode::Parse(store.Get("tournament news", id).value());
    for (const JsonNode& each : old.Items()) {
      JsonNode message = each.Clone();
      for (const char* key : {"until", "leads_to"}) message.Remove(key);
      news.Add(
          JsonNode::Object({{"message", message}, {"until", each["until"]}, {"leads_to", each["leads_to"].Value()}}));
    }
    store.Put("document tournament news", id, JsonNode::Object({{"news", news}}).Write(JsonScalars::Typed));
    store.Erase("tournament news", id);
  }
}

// The results of a series lay beside it, and each player was given his own when he asked.
void KeepResultsInSeries(Store& store) {
  constexpr double DAY = 86'400'000;
  for (const std::string& key : store.Keys("series")) {
    Series series = ReadMessagePack<Series>(BytesOf(store.Get("series", key).value()));
    series.startTime = series.lastVisit;
    for (Series::Player& player : series.players)
      player.result = store.Get("series result", key + " " + NumberText(player.id)).value_or("");
    store.Put("series", key, TextOf(WriteMessagePack(series)), series.lastVisit + DAY);
  }
}

// The rewards that wait for victories lay in each season, with a day that a wrong clock could have put years ahead. The
// oldest standings had one record for both modes.
void KeepVictoryRewards(Store& store) {
  for (const std::string& id : store.Keys("document class match")) {
    const auto owner = store.Get("player", id);
    if (!owner) continue;
    const Player player = ReadMessagePack<Player>(BytesOf(*owner));
    const double lastLogin = std::max(player.joinTime, player.lastLogin);
    const int last = static_cast<int>((lastLogin + 9 * 3'600'000.0) / 86'400'000);  // the day in Japan
    const JsonNode rewards = JsonNode::Object();
    ChangeDocument(store, "class match", id, [&](const JsonNode& document) {
      for (const JsonMember& term : document["terms"].Members()) {
        JsonNode standing = term.value;
        if (standing.Has("stock"))
          JsonNode(rewards).Set("stock", standing["stock"]).Set("day", std::min(NumberOf(standing, "day", last), last));
        if (standing["battles"].IsContainer())
          standing.Set("record", standing["battles"])
              .Set("battles", NumberOf(standing["record"]["total"], "battle_count"));
      }
    });
    store.Put("document victory rewards", id, rewards.Write(JsonScalars::Typed));
  }
}

// What ends was noted with its moment, and what was over by then came only to who looked in time: the rest of a board
// of panels, and the tags of a pair.
void KnowEndsByTheirDays(Store& store) {
  const std::optional<std::string> firstDay = store.Get("world", "first day");
  if (!firstDay) return;
  const int first = NotedDay(ReadNumber<double>(*firstDay));
  for (const std::string& id : store.Keys("player")) {
    int last = 0;  // on which he has done something
    const JsonNode deeds = JsonNode::Parse(store.Get("document deeds", id).value_or("{}"));
    for (const JsonMember& deed : deeds.Members()) {
      last = std::max(last, NotedDay(NumberOf<double>(deed.value, "day")));
      for (const JsonMember& day : deed.value["days"].Members())
        last = std::max(last, NotedDay(ReadNumber<double>(day.Key())));
    }
    ChangeDocument(store, "mission ends", id, [&](JsonNode known) {
      JsonNode ends = JsonNode::Array(), boards = JsonNode::Array();
      for (const JsonNode& end : known["ends"].Items()) ends.Add(NotedDay(ReadNumber<double>(end.Value())));
      for (int begin = first; begin <= last; begin += 28) boards.Add(begin + 28);
      known.Set("day", 0).Set("ends", ends).Set("boards", boards);
    });
    const JsonNode terms = JsonNode::Parse(store.Get("document colosseum", id).value_or("{}"));
    JsonNode ends = JsonNode::Object();
    for (const JsonMember& term : terms.Members()) {
      const std::vector<std::string> parts = Split(term.Key(), "@");
      if (parts[0] == "tag01")
        ends.Set(term.Key(), first + 14 * (parts.size() > 1 ? ReadNumber<int>(parts[1]) : 0) + 12);
    }
    store.Put("document colosseum ends", id, ends.Write(JsonScalars::Typed));
  }
}

// Each bonus for a return was named after the moment at which its day began.
void NameReturnsByTheirDays(Store& store) {
  for (const std::string& id : store.Keys("document login bonuses")) {
    ChangeDocument(store, "login bonuses", id, [](JsonNode record) {
      const JsonNode before = record.Clone();
      for (const JsonMember& bonus : before.Members()) {
        const std::vector<std::string> parts = Split(bonus.Key(), " ");
        if (parts[0] != "comeback_login_bonus" || parts.size() < 2) continue;
        record.Remove(bonus.Key());
        record.Set(parts[0] + " " + NumberText(NotedDay(ReadNumber<double>(parts[1]))), bonus.value);
      }
    });
  }
}

// To other providers everybody was the same person, so in a world of several players nobody can tell whose such a link
// is. The game asks there who signs in, and nobody honest comes by it any more.
void ForgetSharedSignIns(Store& store) {
  if (store.Keys("player").size() < 2) return;
  for (const auto& [provider, token] : {std::pair("line", "line-access-token"),
                                        {"twitter", "twitter-access-token"},
                                        {"appleid", "apple-id-token"},
                                        {"googleid", "google-id-token"}}) {
    const std::string kind = std::string("link ") + provider;
    const std::optional<std::string> owner = store.Get(kind, token);
    if (!owner) continue;
    store.Erase(kind, token);
    ChangeDocument(store, "links", *owner, [&](JsonNode links) { links.Remove(provider); });
  }
}

// In order. None is ever taken out or changed: the number of those that a world has behind it stands in it.
constexpr void (*STEPS[])(Store&) = {
    KnowLastLogins,     KeepFriendsAsDocuments, KeepStamps,           CountOnlineVictories, CountFromFirstDay,
    NumberStandings,    KeepQualifyingDeeds,    KeepBonusesOfReturns, KeepFreeDraws,        SettleMissions,
    FollowTournaments,  KeepResultsInSeries,    KeepVictoryRewards,   KnowEndsByTheirDays,  NameReturnsByTheirDays,
    ForgetSharedSignIns};

}  // namespace

NewerWorld::NewerWorld()
    : std::runtime_error(
          "A newer version of the game has been used here. Update this one: it would lose what it does "
          "not know.") {}

void BringUpToDate(Store& store) {
  constexpr int TODAY = std::size(STEPS);
  const int done = ReadNumber<int>(store.Get("world", "steps").value_or("0"));
  if (done > TODAY) throw NewerWorld();
  if (done == TODAY) return;
  Store::Transaction transaction(store);
  for (int step = done; step < TODAY; ++step) STEPS[step](store);
  store.Put("world", "steps", NumberText(TODAY));
  transaction.Commit();
}

}  // namespace standin
