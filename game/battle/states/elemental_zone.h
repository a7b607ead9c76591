// Elements: in each turn the cells that a side may place on have one of three elements, and the placement acquires that
// of its cell. Element skills strike by what their side has acquired.
//
// The elements of the cells last for a turn, those that a side has acquired for the battle; copies and snapshots keep
// all of them.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/ordered_map.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class LegacyRandom;

NAMED_ENUM_OF(ElementalZoneType, int, None = 0, Ao = 1, Aka = 2, Midori = 4);

// The most that resonances make of each amount.
struct ResonanceMaxValue {
  int DMG = 0;
  int PS = 0;
  int FB = 0;
  int DR = 0;
};

class ElementalZoneService {
 public:
  // --- the turn's cells
  struct LinkedElement {
    game::Location Location;
    ElementalZoneType Element = ElementalZoneType::None;

    void Describe(Members& m);
  };
  const std::vector<LinkedElement>& LinkedElements() const { return *linkedElements_; }
  void LinkElementToLocation(Location location, ElementalZoneType element);  // raises an error for one that has one
  void ResetElement();                                                       // a turn begins

  // --- what the sides have acquired
  void RegisterElement(Region side, Location location, const RandomSeed& seed);  // by placing there
  const std::vector<ElementalZoneType>& AcuiredElement(Region side) const { return *acuiredElement_(side); }

  ElementalZoneType AcuiredElementalAtCurrentTurn = ElementalZoneType::None;  // by either side
  std::optional<Location> LatestRegisterLocation;                             // where
  struct MostAcuired {
    ElementalZoneType Element = ElementalZoneType::None;
    int Count = 0;

    void Describe(Members& m);
  };
  MostAcuired MostAcuiredElement;  // of the side that changed last

  // --- what element transfers turn others into: the player chooses it before placing
  void SelectElementalZone(std::string_view skillUqId, ElementalZoneType element) { selected_[skillUqId] = element; }
  ElementalZoneType GetSelectElementalZone(std::string_view skillUqId) const;  // Ao when nothing was chosen

  // The element that was given up for it; None when the side has no other.
  ElementalZoneType IncreaseElementalAndDecreaseMostElemental(const ModelVisitor& mVisitor, const Skill& skill,
                                                              ElementalZoneType element);

  // --- the skills with which element skills strike. RegisterChild brings them into play.
  SkillList GenerateSkillByAcuiredElement(const Skill& parent, const SkillGenData& genData) const;
  SkillList GenerateSkillBySkillType(const Skill& parent, SkillType type, const SkillGenData& genData) const;
  SkillList GenerateSkillByMostAcuiredElement(const Skill& parent, const SkillGenData& genData,
                                              const ResonanceMaxValue& most) const;
  SkillList GenerateSkillByAllAcuiredElement(const Skill& parent, const SkillGenData& genData,
                                             const ResonanceMaxValue& most) const;

  void Describe(Members& m);

 private:
  void UpdateMostAcuiredElement(Region side, const RandomSeed& seed);

  CopyOnWrite<std::vector<LinkedElement>> linkedElements_;
  BySide<CopyOnWrite<std::vector<ElementalZoneType>>> acuiredElement_;  // the latest last
  OrderedMap<std::string, ElementalZoneType> selected_;
};

// Deals out elements: of three in a row no two are alike.
class ElementProvider {
 public:
  ElementProvider(int amount, LegacyRandom& random);
  ElementalZoneType Provide();  // more than `amount` are there; then it raises an error

 private:
  std::vector<ElementalZoneType> elements_;
  std::size_t next_ = 0;
};

bool IsElement(const ISkillDef& skill);
bool IsElementTranfer(const ISkillDef& skill);
bool IsElementalZone(const ISkillDef& skill);

int Count(const std::vector<ElementalZoneType>& elements, ElementalZoneType element);

std::string_view ToElementRecordString(ElementalZoneType element);  // "b", "r", "g" or empty
int ToIndex(ElementalZoneType element);                             // 1, 2, 3 or 0
ElementalZoneType ToElementalZoneType(std::string_view index);      // Ao for another text

bool IsGeneratedByElement(std::string_view uqId);
std::string TrimElementGeneratedPostfix(std::string_view uqId);

}  // namespace game
