// The ids of the gachas that have screens of their own, from the static settings.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

struct GachaSetting {
  using IdsOfTribes = std::vector<std::optional<std::string>>;  // of god, demon and dragon

  struct AnnivSettings {
    static constexpr std::string_view SpinAPIPath = "/gacha/cp8thgachaspin";
    IdsOfTribes GachaIds;
  };

  JsonNode MixItemRatio, VibeRatio;
  IdsOfTribes MiracleGachaIds, DeckGachaIds;
  std::string StartGachaId, GWBingoGachaId;
  std::vector<std::string> CpChoiceGachaIds;
  AnnivSettings Anniv;
  std::optional<std::string> SummervacationGachaId, MashGachaMovieURL;
  float MashTime = 0;
  int TimerGachaTime = 0;  // milliseconds

  explicit GachaSetting(const JsonNode& node = {});
};

}  // namespace game
