/*
 * Chooses names of sounds from small fixed tables, and for the selection tap asks the static data
 * at the time of APIClock. The counts are clamped and the diagnosis id is range-checked before
 * they become indexes.
 */
#include "game/services/assets/sounds.h"

#include <algorithm>

#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"

namespace game {

std::string SE::TAP_SELECT() {
  // Drawn on each call, so the name can differ from one moment to the next; do not keep it.
  return StaticData::Instance().TapSESettings.DrawSE(APIClock::Now());
}

SE::Name SE::GetComboSE(int count) {
  static constexpr Name SKILL_COMBO[] = {"sfx_btl010_01", "sfx_btl010_02", "sfx_btl010_03", "sfx_btl010_04"};
  return SKILL_COMBO[std::clamp(count, 1, 4) - 1];
}

SE::Name SE::GetPieceCountSE(int count) {
  static constexpr Name COUNT_PIECE[] = {"sfx_btl030_01", "sfx_btl030_02", "sfx_btl030_03", "sfx_btl030_04",
                                         "sfx_btl030_05", "sfx_btl030_06", "sfx_btl030_07", "sfx_btl030_08",
                                         "sfx_btl030_09", "sfx_btl030_10"};
  return COUNT_PIECE[std::clamp(count, 1, 10) - 1];
}

bool Jingle::CanLoop(std::string_view eventName) {
  static constexpr std::string_view NEVER_LOOP[] = {BATTLE_WIN, GAMEOVER, RANKUP, OPENING_END, EVO_SUCCESS, TITLECALL};
  return std::find(std::begin(NEVER_LOOP), std::end(NEVER_LOOP), eventName) == std::end(NEVER_LOOP);
}

std::string_view Diagnosis::GetCharaId(int resultId) {
  // The position is the mapping: id 4 gives "e717". Sorting the list would change the answers.
  static constexpr std::string_view CHARAS[] = {"g714", "g712", "g713", "e717", "e715", "e716", "d716", "d718", "d717"};
  return resultId >= 1 && resultId <= 9 ? CHARAS[resultId - 1] : std::string_view();
}

}  // namespace game
