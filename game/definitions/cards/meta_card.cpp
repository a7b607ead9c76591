#include "game/definitions/cards/meta_card.h"

#include <cmath>
#include <stdexcept>

#include "game/definitions/cards/card_master.h"

namespace game {

EvolutionType ParseEvolutionTypeByInt(int masterNumber) {
  switch (masterNumber) {
    case 1:
      return EvolutionType::NORMAL;
    case 2:
      return EvolutionType::COMBAT;
    case 3:
      return EvolutionType::HYPER;
    default:
      return EvolutionType::UNKNOWN;
  }
}

DeckLimitCardId::DeckLimitCardId(std::string_view value) : value_(value) {
  if (value.empty()) throw std::invalid_argument("valueはnullではいけません。");
}

MetaCardModel::MetaCardModel(const CardDTO& row)
    : RootCardId(row.RootId),
      OriginalId(row.OriginalId),
      KanaName(row.Kana),
      Document(row.Document),
      VoiceActor(row.VoiceActor),
      NotificationTargetCardId(row.NotificationTargetCardId),
      IntroVoiceNum(row.CvIntroVoiceNum.value_or(0)),
      OriginalCost(row.Cost),
      DeckLimitCount(row.DeckLimitCount),
      ReleaseTime(static_cast<double>(row.ReleaseDt.value_or(0))),
      SpecialEXP(row.SpecialExp),
      BaseEXP(static_cast<float>(row.BaseExp)),
      CoefficientNeedPowerUpGold(row.CoefficientNeedPowerUpGold),
      SalePrice(row.SalePrice),
      SaleReverseCoin(row.SaleReverseCoin),
      MaxHP(row.MaxHpPlus + AmountAtLevel(row.BaseHp, row.CoefficientHp, row.MaxLevel)),
      MaxHPPlus(row.MaxHpPlus),
      MaxAttack(row.MaxAttackPlus + AmountAtLevel(row.BaseAttack, row.CoefficientAttack, row.MaxLevel)),
      MaxAttackPlus(row.MaxAttackPlus),
      EvolutionState(ParseEvolutionTypeByInt(row.EvolutionState.value_or(0))),
      IsEvolutionMaterial(row.IsEvolutionMaterial),
      GeneralEvolutionFromTime(row.GeneralEvolutionStartDt) {
  Id = row.Id;
  AssetId = row.AssetId;
  Name_JP = row.Name;
  Tribe = static_cast<game::Tribe>(row.Element);
  Cost = row.Cost;
  Rarity = static_cast<game::Rarity>(row.Rarity);
  CardType = row.Type;
  ReferenceNo = row.No;
  MaxLevel = row.MaxLevel;
  CharacterVoice = row.CvType;
  HasRichVoice = row.CvRich;
  VoiceToTime = static_cast<double>(row.VoiceEndDt.value_or(0));
}

std::shared_ptr<MetaCardModel> MetaCardModel::Clone() const {
  auto copy = std::make_shared<MetaCardModel>(*this);
  if (Skill_Primary) copy->Skill_Primary = Skill_Primary->Clone();
  if (Skill_Secondary) copy->Skill_Secondary = Skill_Secondary->Clone();
  return copy;
}

int AmountAtLevel(int base, float coefficient, int level) {
  const float gained = coefficient * static_cast<float>(level - 1);
  const float amount = gained + static_cast<float>(base);
  return static_cast<int>(std::nearbyint(amount));
}

}  // namespace game
