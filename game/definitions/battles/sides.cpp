/*
 * Works out which side a skill aims at, and gives sides and tribes their short symbols.
 */
#include "game/definitions/battles/sides.h"

namespace game::BattleUtils {

Region GetUndeadRegion(Region skillRegion, SkillTarget skillTarget) {
  switch (skillTarget) {
    case SkillTarget::SELF:
      return skillRegion;
    case SkillTarget::ENEMY:
      // For a BLACK skill this is WHITE.
      return Invert(skillRegion);
    case SkillTarget::BOTH:
      return Region::BOTH;
    default:
      return Region::UNKNOWN;
  }
}

std::string_view RegionToSymbol(Region region) {
  // Every side but BLACK gives "W", BOTH and UNKNOWN included.
  return region == Region::BLACK ? "B" : "W";
}

std::string_view TribeToSymbol(Tribe tribe) {
  switch (tribe) {
    case Tribe::GOD:
      return "g";
    case Tribe::DEMON:
      return "e";
    case Tribe::DRAGON:
      return "d";
    case Tribe::ALL:
      return "a";
    default:
      return "unknown symbol";
  }
}

}  // namespace game::BattleUtils
