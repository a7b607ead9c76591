// The other players that everybody meets in lists (content/world/rivals.txt): as helpers, as friends, in rankings.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "standin/catalog.h"

namespace standin {

class Records;

struct Rival {
  static constexpr std::array<std::string_view, 3> TRIBES = {"god", "evil", "dragon"};

  std::int64_t id;
  std::string name, comment;
  int rank;
  bool isFriend;
  std::array<std::string, 3> helpers;  // by tribe; the first is his face too
  int level;                           // of those cards
  int highestFloor;                    // of the tower, and his best damage: what he comes to by the end of a month
  std::int64_t bestDamage;
  struct Tag {
    std::string id;
    int count;
  };
  std::vector<Tag> tags;  // beside his name

  // What he has gained by now in a term from whose battles he brings home some `whole`: he plays now and then, and no
  // term is like the others. Whoever asks later about the same moment hears the same.
  int GainedBy(double now, double from, double to, int whole) const;
  int FloorBy(double now, double from, double to) const;
  std::int64_t DamageBy(double now, double from, double to) const;

  JsonNode UserJson(const Records& records) const;                       // as he is by now: he plays every day
  JsonNode HelperJson(const Records& records, std::size_t tribe) const;  // he, lending the card of that tribe

 private:
  int StepsBy(double now, double from, double to, int steps) const;  // of those that he makes in that term
};

namespace Rivals {

std::vector<Rival> All(const Catalog& catalog);
std::vector<std::int64_t> Ids(const Catalog& catalog);  // for long lists, in which All takes its time
std::optional<Rival> Find(const Catalog& catalog, std::int64_t id);
Rival OfToken(const Catalog& catalog, std::string_view helperToken);  // refuses one that nobody has given

}  // namespace Rivals
}  // namespace standin
