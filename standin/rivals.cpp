#include "standin/rivals.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/call.h"
#include "standin/player.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr std::int64_t FIRST_RIVAL_ID = 800001;

JsonNode LentCardJson(const Catalog& catalog, const Rival& rival, std::size_t tribe) {
  const std::string& cardId = rival.helpers.at(tribe);
  return OwnedCard{.uqId = NumberText(rival.id) + NumberText(tribe),
                   .cardId = cardId,
                   .level = std::min(rival.level, catalog.Card(cardId).MaxLevel),
                   .isNew = false}
      .Json();
}

Rival Read(const std::vector<std::string>& row, std::int64_t id) {
  constexpr std::size_t FIRST_TAG = 10;
  Rival rival{.id = id,
              .name = row.at(0),
              .comment = row.at(9),
              .rank = ReadNumber<int>(row[1]),
              .isFriend = row[2] == "friend",
              .helpers = {row[3], row[4], row[5]},
              .level = ReadNumber<int>(row[6]),
              .highestFloor = ReadNumber<int>(row[7]),
              .bestDamage = ReadNumber<std::int64_t>(row[8]),
              .tags = {}};
  for (const std::string& tag : std::span(row).subspan(std::min(FIRST_TAG, row.size()))) {
    const std::vector<std::string> parts = Split(tag, "/");
    rival.tags.push_back({parts[0], ReadNumber<int>(parts.at(1))});
  }
  return rival;
}

std::string HelperTokenOf(const Rival& rival) {
  return "helper-" + NumberText(rival.id);
}

}  // namespace

int Rival::StepsBy(double now, double from, double to, int steps) const {
  const double passed = now >= to ? 1 : std::max(0.0, (now - from) / (to - from));
  // Everybody is keenest in the first days.
  return std::min(static_cast<int>(std::sqrt(passed) * steps + static_cast<double>(id % 5) / 5), steps);
}

int Rival::GainedBy(double now, double from, double to, int whole) const {
  constexpr double DAY = 86'400'000;
  constexpr int WIN_POINTS = 30;
  const std::int64_t form = 85 + (id * 7 + std::llround(from / DAY) * 13) % 31;  // percent
  const int wins = StepsBy(now, from, to, std::max(static_cast<int>(whole * form / 100) / WIN_POINTS, 1));
  return wins * (WIN_POINTS + static_cast<int>(id % 3) * 5);
}

int Rival::FloorBy(double now, double from, double to) const {
  return StepsBy(now, from, to, highestFloor);
}

std::int64_t Rival::DamageBy(double now, double from, double to) const {
  constexpr int TRIES = 5, FIRST = 85, MORE = 3;  // percent
  return bestDamage * (FIRST + MORE * StepsBy(now, from, to, TRIES)) / 100;
}

JsonNode Rival::UserJson(const Records& records) const {
  const Catalog& catalog = records.catalog;
  const auto days = static_cast<int>(Edition::Now(records, 1).Past());
  const int battles = rank * rank / 2 + days * (1 + static_cast<int>(id % 4));
  JsonNode lent = JsonNode::Object();
  for (std::size_t tribe = 0; tribe < TRIBES.size(); ++tribe)
    lent.Set(TRIBES[tribe], LentCardJson(catalog, *this, tribe));
  JsonNode user = JsonNode::Object({{"user_id", id},
                                    {"user_name", name},
                                    {"user_comment", comment},
                                    {"rank", rank + 10 * days / (100 + 5 * rank)},  // it takes ever longer
                                    {"is_friend", isFriend},
                                    {"battle_count", battles},
                                    {"battle_won_count", battles * 2 / 3},
                                    {"leader_card", LentCardJson(catalog, *this, 0)},
                                    {"helper", lent}});
  for (std::size_t i = 0; i < tags.size(); ++i)
    user.Set("tag" + NumberText(i + 1), TagKind::Find(catalog, tags[i].id).Json(tags[i].count));
  for (const JsonMember& honour : catalog.Json("honours.json")[name].Members()) user.Set(honour.Key(), honour.value);
  return user;
}

JsonNode Rival::HelperJson(const Records& records, std::size_t tribe) const {
  return UserJson(records)
      .Set("helper_token", HelperTokenOf(*this))
      .Set("relation", isFriend ? "FRIEND" : "GUEST")
      .Set("helper_card", LentCardJson(records.catalog, *this, tribe));
}

std::vector<Rival> Rivals::All(const Catalog& catalog) {
  std::vector<Rival> rivals;
  for (const std::vector<std::string>& row : catalog.Table("rivals.txt"))
    rivals.push_back(Read(row, FIRST_RIVAL_ID + std::ssize(rivals)));
  return rivals;
}

std::vector<std::int64_t> Rivals::Ids(const Catalog& catalog) {
  std::vector<std::int64_t> ids(catalog.Table("rivals.txt").size());
  std::iota(ids.begin(), ids.end(), FIRST_RIVAL_ID);
  return ids;
}

std::optional<Rival> Rivals::Find(const Catalog& catalog, std::int64_t id) {
  const Catalog::Rows& rows = catalog.Table("rivals.txt");
  const std::int64_t place = id - FIRST_RIVAL_ID;
  if (place < 0 || place >= std::ssize(rows)) return std::nullopt;
  return Read(rows[static_cast<std::size_t>(place)], id);
}

Rival Rivals::OfToken(const Catalog& catalog, std::string_view helperToken) {
  for (const Rival& rival : All(catalog)) {
    if (HelperTokenOf(rival) == helperToken) return rival;
  }
  throw Refusal{APIStatus::ERRORS_FRIENDREQUEST_NOHELPER};
}

}  // namespace standin
