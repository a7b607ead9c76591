// What the game record tells of special cells: of the one on which a piece is placed, and of those that skills make.
#include "game/battle/board/cell.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/record/effect_records.h"
#include "game/battle/record/set_record.h"

namespace game {
namespace {

// Whose cell it is, seen from one side.
std::string_view OwnerSuffix(Region owner, Region side) {
  if (owner == Region::UNKNOWN) return "";
  return owner == Region::BOTH ? "_public" : owner == side ? "_self" : "_enemy";
}

// What anti-heal has made of the cell's heal; below 0 when it has vanished.
int TurnedHeal(DamageElement turned, const DamageRegistry& registry) {
  const int damage = registry.Value(WithoutVanish(WithProtection(turned))).ToInt();
  return registry.HasVanish(ToVanishType(turned)) ? -damage : damage;
}

}  // namespace

void SpecialCell::Record(BattleSetRecord& record, Region owner, const ModelVisitor& mVisitor) const {
  const DamageRegistry& registry = mVisitor.DmgRegistry;
  record.BoxType = RecordName;
  record.BoxBuff = TribeBonus == Tribe::UNKNOWN ? Decimal(1) : registry.Value(DmgType::CELL_BUFF);
  if (owner != Region::BOTH && owner != mVisitor.TurnRegion) return;
  if (kind == Kind::DMG_A || kind == Kind::DMG_B || kind == Kind::DMG_C) {
    record.BoxDamage = registry.Value(DmgType::CELL_DMG).ToInt();
  } else if (kind == Kind::HEAL) {
    record.BoxHeal = registry.Value(DmgType::CELL_HEAL).ToInt();
    record.BoxHealToPoison = TurnedHeal(ToPoisonAntiHeal(DmgType::CELL_HEAL), registry);
    record.BoxHealToSkillDamage = TurnedHeal(ToSkillAntiHeal(DmgType::CELL_HEAL), registry);
  }
}

void SpecialCell::Record(BattleCellChangeRecord& record) const {
  record.To = ChangeName;
}

void GameBoardCellModel::Record(BattleSetRecord& record, const ModelVisitor& mVisitor) const {
  special_->Record(record, specialOwner_, mVisitor);
  if (special_->HasEffect()) record.BoxType += OwnerSuffix(specialOwner_, mVisitor.TurnRegion);
}

void GameBoardCellModel::Record(BattleCellChangeRecord& record, game::Region placedCardRegion) const {
  record.X = Col();
  record.Y = Row();
  special_->Record(record);
  if (special_->HasEffect()) record.To += OwnerSuffix(specialOwner_, placedCardRegion);
}

}  // namespace game
