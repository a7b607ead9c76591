/*
 * Fills the gacha settings from one JSON node in the constructor's initialisers. The ids of the
 * tribes stand at fixed positions, with an empty optional where one is not sent, because
 * GachaListModel::SetMiracleGacha takes the position as the number of the face.
 */
#include "game/models/gacha/gacha_setting.h"

#include "game/base/text/json_node_utils.h"
#include "game/definitions/app/json_lists.h"

namespace game {
namespace {

GachaSetting::IdsOfTribes ReadIdsOfTribes(const JsonNode& ids) {
  // Without the node the list has no entries at all, rather than three unset ones.
  if (ids == nullptr) return {};
  return {TextIfSent(ids["god"]), TextIfSent(ids["evil"]), TextIfSent(ids["dragon"])};
}

}  // namespace

GachaSetting::GachaSetting(const JsonNode& node)
    : MixItemRatio(node["gacha_mix_item"]),
      VibeRatio(node["gacha_vibe"]),
      MiracleGachaIds(ReadIdsOfTribes(node["miracle_gacha_id"])),
      DeckGachaIds(ReadIdsOfTribes(node["deck_gacha_id"])),
      StartGachaId(node["start_gacha_id"].Value()),
      GWBingoGachaId(node["gwbingo_gacha_id"].Value()),
      CpChoiceGachaIds(TextsOfArray(node["cpchoice_gacha_id"])),
      Anniv{ReadIdsOfTribes(node["anniv_gacha_id"])},
      SummervacationGachaId(TextIfSent(node["summervacation_gacha_id"])),
      MashGachaMovieURL(TextIfSent(node["mashgacha_movie_url"])),
      MashTime(JsonNodeUtils::ToValue(node["mash_time"], 0.0f)),
      TimerGachaTime(JsonNodeUtils::ToValue(node["timer_gacha_time"], 0)) {}

}  // namespace game
