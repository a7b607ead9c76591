#include "game/battle/damage/hp_model.h"

#include <cmath>
#include <optional>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/kw_math.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"

namespace game {

float HPModel::Per() const {
  return KWMath::Clamp01(HPPercent());
}

void HPModel::ResetExpandedHP() {
  TotalHP = OriginalTotalHP;
  CurrentHP = std::min(CurrentHP, TotalHP);
}

int HPModel::RecoverHP() {
  const int gain = KWMath::CeilToInt(static_cast<float>(TotalHP - CurrentHP) * 0.5f);
  if (gain <= 0) return 0;
  const int before = CurrentHP;
  CurrentHP = KWMath::Clamp(CurrentHP + gain, 0, TotalHP);
  return CurrentHP - before;
}

void HPModel::Append(int append) {
  CurrentHP += append;
  TotalHP += append;
  OriginalTotalHP += append;
}

void HPModel::Describe(Members& m) {
  m("CurrentHP", CurrentHP)("TotalHP", TotalHP)("OriginalTotalHP", OriginalTotalHP);
}

ExtraHP::ExtraHP(int total, std::string_view blackHandicap) {
  if (const std::optional<int> hp = TryReadNumber<int>(blackHandicap)) {
    initialValue_ = KWMath::Clamp(*hp, 0, total);
    blackHandicap_ = static_cast<float>(initialValue_);
  } else if (const std::size_t end = blackHandicap.find('%'); end != std::string_view::npos) {
    const int percent = KWMath::Max(0, TryReadNumber<int>(blackHandicap.substr(0, end)).value_or(0));
    blackHandicap_ = static_cast<float>(std::nearbyint(static_cast<float>(percent) * 0.01f * 100.0) / 100);
    initialValue_ = KWMath::RoundToInt(static_cast<float>(total) * blackHandicap_);
  }
  Current = initialValue_;
}

std::string ExtraHP::TrimPercentSymbol(std::string_view extraHP) {
  return Replace(extraHP, "%", "");
}

void ExtraHP::ApplyToDeck(GameMaster& gameMaster, std::string_view blackHandicap) {
  gameMaster.GetDeckByRegion(Region::WHITE).InitializeExtraHP(blackHandicap);
}

void ExtraHP::InjectRegisterParamaters(JsonNode& json) const {
  if (blackHandicap_ > 1)
    json.Set("extra_hp", static_cast<int>(blackHandicap_));
  else if (blackHandicap_ > 0)
    json.Set("extra_hp_rate", blackHandicap_);
}

void ExtraHP::Describe(Members& m) {
  m("Current", Current)("_initialValue", initialValue_)("_blackHandicap", blackHandicap_);
}

}  // namespace game
