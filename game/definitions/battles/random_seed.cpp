/*
 * Hashes battle, turn, primary flag, wave and skill id into a 32-bit seed. The shared beginning is
 * hashed once for each value of the flag, and Of finishes a copy with the skill id.
 */
#include "game/definitions/battles/random_seed.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/names.h"

namespace game {

void RandomSeeds::Hash::Add(std::string_view text) {
  const auto add = [this](char16_t unit) {
    lane[next] = (lane[next] * 33) ^ unit;
    // `next` survives between calls, so hashing a text in pieces equals hashing it whole.
    next ^= 1;
  };
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Everything before this byte was ASCII, where byte and UTF-16 unit agree, so only the rest
    // needs converting.
    if (static_cast<unsigned char>(text[i]) >= 0x80) {
      for (char16_t unit : ToUtf16(text.substr(i))) add(unit);
      return;
    }
    add(static_cast<char16_t>(text[i]));
  }
}

RandomSeeds::RandomSeeds(std::string_view battleNo, int turnCount, int wave) {
  for (bool isPrimary : {false, true}) {
    Hash& hash = begun_[isPrimary];
    hash.Add(battleNo);
    hash.Add("," + NumberText(turnCount) + (isPrimary ? ",True," : ",False,") + NumberText(wave) + ",");
  }
}

RandomSeed RandomSeeds::Of(std::string_view skill_quid, bool isSkillPrimary) const {
  Hash hash = begun_[isSkillPrimary];
  hash.Add(skill_quid);
  return RandomSeed(hash.Result());
}

RandomSeed::RandomSeed(std::string_view battleNo, std::string_view skill_quid, bool isSkillPrimary, int turnCount,
                       int wave)
    : RandomSeed(RandomSeeds(battleNo, turnCount, wave).Of(skill_quid, isSkillPrimary)) {}

}  // namespace game
