/*
 * Builds the other players of the world from rows of rivals.txt and from profiles of computer
 * players, and works out how far each has come by a given moment. None of that progress is stored:
 * it follows from the id, the row and the time, so equal questions get equal answers. Points,
 * floor and damage in a term all rest on StepsBy, while UserJson puts a profile together from
 * battles, tags, honours and lent cards.
 */
#include "standin/rivals.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/call.h"
#include "standin/computer_player.h"
#include "standin/player.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

// A listed rival's id is this plus his row, counted from 0: the third row is 800003. A row put in
// between shifts the ids of all below it.
constexpr std::int64_t FIRST_RIVAL_ID = 800001;

// The first that may stand on his profile card, too.
std::string FaceOf(const Catalog& catalog, std::span<const std::string> cardIds) {
  const auto& charas = catalog.Skins().ProfileCardCharas;
  const auto face = std::ranges::find_if(cardIds, [&](const std::string& cardId) {
    return std::ranges::count(charas, cardId, &ProfileCardCharaDTO::CardId) > 0;
  });
  return face == cardIds.end() ? charas.at(0).CardId : *face;
}

Rival Read(const Catalog& catalog, const std::vector<std::string>& row, std::int64_t id) {
  constexpr std::size_t FIRST_TAG = 10;
  // The braces are evaluated in order, so at(9) throws on a row of fewer than ten columns before
  // the unchecked [] reads it.
  Rival rival{.id = id,
              .name = row.at(0),
              .comment = row.at(9),
              .rank = ReadNumber<int>(row[1]),
              .isFriend = row[2] == "friend",
              .leader = FaceOf(catalog, std::span(row).subspan(3, 3)),
              .helpers = {row[3], row[4], row[5]},
              .level = ReadNumber<int>(row[6]),
              .highestFloor = ReadNumber<int>(row[7]),
              .bestDamage = ReadNumber<std::int64_t>(row[8]),
              .tags = {}};
  for (const std::string& tag : std::span(row).subspan(std::min(FIRST_TAG, row.size()))) {
    const std::vector<std::string> parts = Split(tag, "/");
    rival.tags.push_back({parts[0], parts.size() > 1 ? ReadNumber<int>(parts[1]) : 0});
  }
  return rival;
}

// One whom the matching host offers lends the first of each tribe from his deck.
Rival ReadOpponent(const Catalog& catalog, std::int64_t id) {
  const ComputerPlayer::Profile profile = ComputerPlayer::ProfileOf(catalog, id);
  // The figures are spread by remainders: rank 8 to 38, level 15 to 34. An id of 12 gives rank 8 +
  // 84 % 31 = 30 and damage 4000 + 16440 % 7000 = 6440.
  Rival rival{.id = id,
              .name = profile.name,
              .comment = profile.comment,
              .rank = 8 + static_cast<int>(id * 7 % 31),
              .isFriend = false,
              .leader = FaceOf(catalog, profile.cardIds),
              .helpers = {},
              .level = 15 + static_cast<int>(id * 3 % 20),
              .highestFloor = static_cast<int>(id % 9),
              .bestDamage = 4000 + id * 1370 % 7000,
              .tags = {}};
  for (const std::string& cardId : profile.cardIds) {
    // Elements 1 to 3 become places 0 to 2. A 0 wraps round to a huge number, so the size test
    // drops it as well.
    const auto tribe = static_cast<std::size_t>(catalog.Card(cardId).Element - 1);
    if (tribe < rival.helpers.size() && rival.helpers[tribe].empty()) rival.helpers[tribe] = cardId;
  }
  return rival;
}

}  // namespace

// A quarter of the term brings half the steps. The share from the id, 0 to 0.8, lets rivals step
// at different moments and stays below a whole step. With 10 steps, id % 5 == 3 and a quarter
// passed, 5.6 gives 5.
int Rival::StepsBy(double now, double from, double to, int steps) const {
  const double passed = now >= to ? 1 : std::max(0.0, (now - from) / (to - from));
  // Everybody is keenest in the first days.
  return std::min(static_cast<int>(std::sqrt(passed) * steps + static_cast<double>(id % 5) / 5), steps);
}

int Rival::GainedBy(double now, double from, double to, int whole) const {
  constexpr double DAY = 86'400'000;
  constexpr int WIN_POINTS = 30;
  // Form is 85 to 115 percent and hangs on the start of the term, not on now; otherwise his points
  // could fall within a term.
  const std::int64_t form = 85 + (id * 7 + std::llround(from / DAY) * 13) % 31;  // percent
  // A whole of 3000 at form 100 makes 100 wins; 50 of them at 35 points, for id % 3 == 1, are
  // 1750. The max leaves even the weakest one win by the end.
  const int wins = StepsBy(now, from, to, std::max(static_cast<int>(whole * form / 100) / WIN_POINTS, 1));
  return wins * (WIN_POINTS + static_cast<int>(id % 3) * 5);
}

int Rival::FloorBy(double now, double from, double to) const {
  return StepsBy(now, from, to, highestFloor);
}

// He begins at 85 percent of his best, and five steps of 3 bring him to 100 by the end of the
// term.
std::int64_t Rival::DamageBy(double now, double from, double to) const {
  constexpr int TRIES = 5, FIRST = 85, MORE = 3;  // percent
  return bestDamage * (FIRST + MORE * StepsBy(now, from, to, TRIES)) / 100;
}

int Rival::Battles(const Records& records) const {
  const auto days = static_cast<int>(Edition::Now(records, 1).Past());
  return rank * rank / 2 + days * (1 + static_cast<int>(id % 4));
}

int Rival::BattlesWon(const Records& records) const {
  return Battles(records) * 2 / 3;
}

JsonNode Rival::UserJson(const Records& records) const {
  constexpr double HOUR = 3'600'000, DAY = 24 * HOUR;
  const Catalog& catalog = records.catalog;
  const auto days = static_cast<int>(Edition::Now(records, 1).Past());
  // The remainder is the time since his daily hour, which differs by id, so his last play is less
  // than a day ago and never in the future.
  const double sinceHePlayed = std::fmod(records.now + static_cast<double>(id * 5) * HOUR, DAY);
  JsonNode user = JsonNode::Object({{"user_id", id},
                                    {"user_uqid", NumberText(id, 12)},
                                    {"user_name", name},
                                    {"user_comment", comment},
                                    {"rank", rank + 10 * days / (100 + 5 * rank)},  // it takes ever longer
                                    {"last_play_time", records.now - sinceHePlayed},
                                    {"battle_count", Battles(records)},
                                    {"battle_won_count", BattlesWon(records)},
                                    {"leader_card", CardJson(catalog, leader)},
                                    {"helper", LentCardsJson(catalog)}});
  for (std::size_t i = 0; i < tags.size(); ++i) {
    const TagKind kind = TagKind::Find(catalog, tags[i].id);
    // The victory tag has to agree with battle_won_count, so its count from the row is passed
    // over.
    user.Set("tag" + NumberText(i + 1), kind.Json(kind.IsForVictories() ? BattlesWon(records) : tags[i].count));
  }
  for (const JsonMember& honour : catalog.Json("honours.json")[name].Members()) user.Set(honour.Key(), honour.value);
  return user;
}

JsonNode Rival::LentCardsJson(const Catalog& catalog) const {
  // The order must match helpers, where ReadOpponent puts Element 1 at place 0.
  constexpr std::array<std::string_view, 3> TRIBES = {"god", "evil", "dragon"};
  JsonNode lent = JsonNode::Object();
  for (std::size_t tribe = 0; tribe < TRIBES.size(); ++tribe)
    if (!helpers[tribe].empty()) lent.Set(TRIBES[tribe], CardJson(catalog, helpers[tribe]));
  return lent;
}

JsonNode Rival::CardJson(const Catalog& catalog, const std::string& cardId) const {
  // One level serves all his cards, so it is capped by what each card can reach.
  const int reached = std::min(level, catalog.Card(cardId).MaxLevel);
  return OwnedCard{.uqId = NumberText(id) + cardId,
                   .cardId = cardId,
                   .level = reached,
                   .exp = catalog.ExpOfLevel(cardId, reached),
                   .isNew = false}
      .Json();
}

std::vector<Rival> Rivals::All(const Catalog& catalog) {
  std::vector<Rival> rivals;
  for (const std::vector<std::string>& row : catalog.Table("rivals.txt"))
    rivals.push_back(Read(catalog, row, FIRST_RIVAL_ID + std::ssize(rivals)));
  return rivals;
}

std::vector<std::int64_t> Rivals::Ids(const Catalog& catalog) {
  std::vector<std::int64_t> ids(catalog.Table("rivals.txt").size());
  std::iota(ids.begin(), ids.end(), FIRST_RIVAL_ID);
  return ids;
}

bool Rivals::Has(const Catalog& catalog, std::int64_t id) {
  const std::int64_t place = id - FIRST_RIVAL_ID;
  return (place >= 0 && place < std::ssize(catalog.Table("rivals.txt"))) || ComputerPlayer::Is(catalog, id);
}

std::optional<Rival> Rivals::Find(const Catalog& catalog, std::int64_t id) {
  // Computer players go first. After them Has can only be true for a row of the table, so the
  // index below is in range.
  if (ComputerPlayer::Is(catalog, id)) return ReadOpponent(catalog, id);
  if (!Has(catalog, id)) return std::nullopt;
  return Read(catalog, catalog.Table("rivals.txt")[static_cast<std::size_t>(id - FIRST_RIVAL_ID)], id);
}

}  // namespace standin
