// The names that the rules of a battle share, for headers that only mention them.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "game/base/names.h"
#include "game/definitions/battles/sides.h"

namespace engine {
class Decimal;
class JsonNode;
class Members;
}  // namespace engine

namespace game {

// definitions/
struct BattleCard;
struct ISkillDef;
struct Location;
struct RandomSeed;

// board/
class CellModifyRegistroy;
class FlipCounter;
class FlipLineList;
class GameBoardCellModel;
class GameBoardModel;
class GameMaster;
class ModelVisitor;
class RoutingVisitor;
class SpecialCell;
class TurnState;
class TurnStateMachine;
struct Battle;

// skills/
class CalcMethod;
class Skill;
class SkillCondition;

// effects/
class SkillEffect;

// damage/
enum class DamageElement : std::uint64_t;
using DmgType = DamageElement;  // single flags are written DamageElement::SkillDmg, kinds of damage DmgType::SKILL_DMG
class ConversionRegistry;
class DamageRegistry;

// states/
class AntiDamageSkillService;
class ProtectionCounterHelper;
class SkillActivityRegistry;
class SkillLocationRegistry;

// setup/
class BackStage;
class BattleDeck;
class RegistryFacade;

// record/
class BattleKPI;
class BattleRecords;

using SkillPtr = std::shared_ptr<Skill>;
using SkillList = std::vector<SkillPtr>;
using SkillDefPtr = std::shared_ptr<const ISkillDef>;
using SkillDefList = std::vector<SkillDefPtr>;
using SkillConditionPtr = std::shared_ptr<const SkillCondition>;
using CalcMethodPtr = std::shared_ptr<const CalcMethod>;
using SkillEffectPtr = std::shared_ptr<const SkillEffect>;
using BattleCardPtr = std::shared_ptr<BattleCard>;
using BattleCardList = std::vector<BattleCardPtr>;

}  // namespace game
