// The seeds of a skill's random choices. Both players' clients, replays and restored battles get the same seeds, and so
// make the same choices.
#pragma once

#include <cstdint>
#include <string_view>

namespace game {

// The seed of one choice: seed a fresh LegacyRandom with it.
struct RandomSeed {
  // A choice that belongs to no skill passes no id and false.
  RandomSeed(std::string_view battleNo, std::string_view skill_quid, bool isSkillPrimary, int turnCount, int wave);
  explicit RandomSeed(std::int32_t seed) : Seed(seed) {}

  std::int32_t Seed;
};

// The seeds of one action. What they have in common is hashed once.
class RandomSeeds {
 public:
  RandomSeeds(std::string_view battleNo, int turnCount, int wave);

  RandomSeed Of(std::string_view skill_quid, bool isSkillPrimary) const;

 private:
  friend struct RandomSeed;

  // Two interleaved lanes over the UTF-16 units of "battle,turn,primary,wave,skill".
  struct Hash {
    std::uint32_t lane[2] = {5381, 5381};
    unsigned next = 0;

    void Add(std::string_view text);
    std::int32_t Result() const { return static_cast<std::int32_t>(lane[0] + lane[1] * 1566083941u); }
  };

  Hash begun_[2];  // for combo skills and for primary skills
};

}  // namespace game
