// The other players that everybody meets in lists (content/world/rivals.txt): as helpers, as friends, in rankings.
// Those whom the matching host offers (computer_player.h) are such, too; one who has become a friend stands in his
// lists.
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
  std::int64_t id;
  std::string name, comment;
  int rank;
  bool isFriend;                       // of everybody, when he begins
  std::string leader;                  // his face
  std::array<std::string, 3> helpers;  // by tribe; one may be empty
  int level;                           // of those cards
  int highestFloor;                    // of the tower, and his best damage: what he comes to by the end of a month
  std::int64_t bestDamage;
  struct Tag {
    std::string id;
    int count;
  };
  std::vector<Tag> tags;  // beside his name. Of the one for victories he has as many as he has won

  // What he has gained by now in a term from whose battles he brings home some `whole`: he plays now and then, and no
  // term is like the others. Whoever asks later about the same moment hears the same.
  int GainedBy(double now, double from, double to, int whole) const;
  int FloorBy(double now, double from, double to) const;
  std::int64_t DamageBy(double now, double from, double to) const;

  // As he is by now: he plays every day.
  int BattlesWon(const Records& records) const;
  JsonNode UserJson(const Records& records) const;
  JsonNode LentCardsJson(const Catalog& catalog) const;  // by tribe
  std::array<int, 2> PlayStyles() const { return {static_cast<int>(id % 3) + 1, static_cast<int>(id % 2) + 4}; }

 private:
  int StepsBy(double now, double from, double to, int steps) const;  // of those that he makes in that term
  int Battles(const Records& records) const;
  JsonNode CardJson(const Catalog& catalog, const std::string& cardId) const;
};

namespace Rivals {

std::vector<Rival> All(const Catalog& catalog);         // of rivals.txt
std::vector<std::int64_t> Ids(const Catalog& catalog);  // for long lists, in which All takes its time
bool Has(const Catalog& catalog, std::int64_t id);      // anybody whom the world plays
std::optional<Rival> Find(const Catalog& catalog, std::int64_t id);

}  // namespace Rivals
}  // namespace standin
