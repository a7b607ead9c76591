// What one skill of one card is, independent of any battle.
//
// A definition is built and renamed while cards and decks are set up. Once its battle has registered the decks it is
// frozen: all copies of the battle share it and worker threads read it, so from then on hold it as
// `std::shared_ptr<const ISkillDef>` or `const ISkillDef&` and change a Clone() instead.
#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/battles/sides.h"

namespace engine {
class DescribedTypes;
}

namespace game {

struct ICard;
struct TwinSkillModel;
struct DesireSkillModel;

// Room for one thing that is worked out from an object when it is first needed and then serves all threads.
// What is attached stays as long as the object; it must not own the object. A copy starts without it.
class AttachedOnce {
 public:
  AttachedOnce() = default;
  AttachedOnce(const AttachedOnce&) {}
  AttachedOnce& operator=(const AttachedOnce&) { return *this; }
  ~AttachedOnce() { delete value_.load(std::memory_order_relaxed); }

  // Null until something is attached. The caller knows the type.
  template <class T>
  const T* Get() const {
    const std::shared_ptr<const void>* value = value_.load(std::memory_order_acquire);
    return value ? static_cast<const T*>(value->get()) : nullptr;
  }

  // Of several threads the first one's value stays; all get that one back.
  template <class T>
  const T& Attach(std::shared_ptr<const T> value) const {
    return *static_cast<const T*>(Keep(std::move(value)));
  }

 private:
  const void* Keep(std::shared_ptr<const void> value) const;

  mutable std::atomic<const std::shared_ptr<const void>*> value_ = nullptr;
};

struct ISkillDef : Described {
  std::string Id;             // "DMG_S1": the code before the first "_" names the effect
  std::string UqId;           // of the card, or made up for a skill that a battle generates
  std::string ParentSkillId;  // of the skill that generated this one
  std::string Name;
  std::string Description;
  int Level = 0;
  int MaxLevel = 0;

  bool Keep = false;           // stays in effect across turns
  bool Icon = false;           // shows a status icon
  std::string LifeTime_Begin;  // step codes, as "3D" or "4E#Bounce"
  std::string LifeTime_End;
  std::vector<std::string> InvokeTiming;  // step codes

  std::string Effect;  // class name, several joined by '&'; "NONE" when the id's code is unknown
  std::string Method;  // value-method text
  std::string Condition_Start;
  std::string Condition;

  bool IsPrimary = false;  // else the card's combo skill
  bool Comboable = false;
  bool IsTrap = false;
  bool IsAura = false;
  bool HasSacrifice = false;
  bool IsWedgeConsumer = false;
  bool IsComposite = false;          // Effect names several effects
  bool IsMetamorphosis = false;      // turns its card into another
  bool IsMetamorphosisRoot = false;  // its card is where a set of such cards begins
  SkillType Type = SkillType::UNKNOWN;
  game::Region Region = game::Region::UNKNOWN;  // written by SetRegion while a battle is set up

  std::string MetamorphosisId;  // the card it turns into, at this level and at the highest; empty when there is none
  std::string MaxMetamorphosisId;
  std::shared_ptr<ICard> Summon;  // the card it summons, likewise
  std::shared_ptr<ICard> MaxSummon;
  std::vector<std::shared_ptr<ICard>> GenerativeCards;  // of a metamorphosis root

  // {"param": values of the level, "var": values of the skill, "const": values of the skill group}. The tree is shared
  // by copies: never change it, put a changed Clone() of it here.
  JsonNode Param;
  JsonNode MaxParam;    // {"max_value": values of the highest level}
  JsonNode BuiltParam;  // Param as construction left it; Override_Param does not touch it

  // Where a battle keeps what it parses from the texts above: effect, conditions, value method, steps.
  AttachedOnce Elements;

  bool IsMaxLevel() const { return Level >= MaxLevel; }
  std::string ParamStr() const;  // the text of BuiltParam

  // Questions by kind, cheaper than a cast.
  virtual bool IsNull() const { return false; }                     // stands for "no skill"
  virtual const TwinSkillModel* AsTwin() const { return nullptr; }  // twin and alternate skills
  virtual const DesireSkillModel* AsDesire() const { return nullptr; }

  // The same skill of the same card. Trees and summoned cards are shared; halves and children are copied.
  virtual std::shared_ptr<ISkillDef> Clone() const = 0;

  // Side and unique id reach the halves and children too; every other member is simply written.
  virtual void SetRegion(game::Region region) { Region = region; }
  void Reset() { SetRegion(game::Region::UNKNOWN); }
  virtual void Override_UqId(std::string_view uqId) { UqId = uqId; }
  virtual void Override_Param(JsonNode param) { Param = std::move(param); }

  // For messages to developers: U uqid, I id, N name, N1 the name in brackets, D description; "I0", "I1" and "I2" are
  // beginnings of the id: "DMG", "DMG_SC" and "DMG_SC1".
  std::string ToString(std::string_view format = "IN1") const;

  void Describe(Members& m) override;
};

// The same skill of the same card: equal UqId and slot. A twin never equals an ordinary skill.
bool operator==(const ISkillDef& a, const ISkillDef& b);

// The ordinary definition.
struct ImmutableSkillModel : ISkillDef {
  std::shared_ptr<ISkillDef> Clone() const override;
};

// Two skills that a battle treats as one skill of the card.
struct TwinSkillModel : ISkillDef {
  std::shared_ptr<ISkillDef> TwinChild_First;
  std::shared_ptr<ISkillDef> TwinChild_Second;

  const TwinSkillModel* AsTwin() const override { return this; }
  virtual bool IsAlterna() const { return false; }
  std::shared_ptr<ISkillDef> Clone() const override;
  void SetRegion(game::Region region) override;
  void Override_UqId(std::string_view uqId) override;
  void Describe(Members& m) override;

 protected:
  void CloneChildren();
};

NAMED_ENUM(AlternaviveType, UNKNOWN = 0, COUNT = 1, BOARD = 2, TURN = 3);

// A twin whose halves take turns.
struct AlternaSkillModel : TwinSkillModel {
  game::AlternaviveType AlternaviveType = game::AlternaviveType::UNKNOWN;

  // After a change of Param or slot: reads how the halves take turns, and sets the steps of a combo skill.
  void OverrideAlternaParameters(bool isPrimary);

  bool IsAlterna() const override { return true; }
  std::shared_ptr<ISkillDef> Clone() const override;
  void Describe(Members& m) override;
};

// A skill that brings a second one, its wish, into play.
struct DesireSkillModel : ImmutableSkillModel {
  std::shared_ptr<ISkillDef> DesireChild;
  std::shared_ptr<ISkillDef> MaxDesireChild;  // at the highest level: perhaps the same object, perhaps absent

  const DesireSkillModel* AsDesire() const override { return this; }
  std::shared_ptr<ISkillDef> Clone() const override;
  void SetRegion(game::Region region) override;
  void Override_UqId(std::string_view uqId) override;
  void Describe(Members& m) override;
};

// Stands for "no skill". There is one object, which nothing changes.
struct NullSkillDef final : ImmutableSkillModel {
  static const std::shared_ptr<ISkillDef>& Instance();

  bool IsNull() const override { return true; }
  std::shared_ptr<ISkillDef> Clone() const override { return Instance(); }
  void SetRegion(game::Region) override {}
  void Override_UqId(std::string_view) override {}
  void Override_Param(JsonNode) override {}
  void Describe(Members&) override {}

 private:
  NullSkillDef();
};

// The classes of definitions, for snapshots.
void AddSkillDefTypes(DescribedTypes& types);

}  // namespace game
