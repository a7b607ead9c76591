// What a skill does when it fires. Effects are made by name from the parameters of a definition, never change, and
// serve all skills of the definition and all threads.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class AntiDamageInterest : int;
enum class BounceType : int;
enum class CellPattern : int;
enum class ClockType : int;
enum class DamageElement : std::uint64_t;
enum class HeatRate : int;
enum class Senki : int;
enum class VanishType : int;

// Parameters that the game record tells beside what an effect did.
struct EffectParameters {
  int Turns = 0;                              // of Ice and ChangeClockCount
  SkillTarget Target = SkillTarget::UNKNOWN;  // of Undead and ShiftCurse
  CellPattern Pattern{};                      // of FireWall
  HeatRate Heat{};
  VanishType Vanishing{};      // of DamageVanishing
  bool BrakesDebuffs = false;  // of Brake: what it undoes weakens cards
};

class SkillEffect {
 public:
  virtual ~SkillEffect() = default;
  SkillEffect& operator=(const SkillEffect&) = delete;

  virtual SkillType Type() const = 0;

  // As texts of definitions write it; empty for an effect that is not made by name.
  std::string_view Name() const { return name_; }

  // Whether it may act in the turn in which its piece was summoned or revived.
  virtual bool IsInvokableSummonedTurn() const { return false; }

  virtual void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
                      const CalcMethod& method) const = 0;

  // --- for the game record (see record/effect_recorders.h)
  virtual EffectParameters Parameters() const { return {}; }
  // Of SkillParamChanger alone: by how much it changes which skills.
  virtual std::map<std::string, Decimal> GetKihu(const Skill&, ModelVisitor&) const { return {}; }

  // Of guards alone: the damage that they answer, and the same effect for another interest.
  virtual std::optional<game::AntiDamageInterest> AntiDamageInterest() const { return std::nullopt; }
  virtual SkillEffectPtr OverrideInterest(game::AntiDamageInterest) const { return nullptr; }

  virtual DamageElement DamageType() const { return {}; }     // of souls alone
  virtual game::Senki Senki() const { return {}; }            // of Shisen alone
  virtual game::BounceType BounceType() const { return {}; }  // of Bounce alone
  virtual Tribe SpecTribe() const { return Tribe::ALL; }      // of Penetrate alone: whose cards penetrate

  // Of SoulConsumer alone: the most souls that its side can have, and the power that it gets for each flip.
  virtual int MaxSoul() const { return 0; }
  virtual int FlipPower() const { return 0; }

 protected:
  SkillEffect() = default;
  SkillEffect(const SkillEffect&) = default;

 private:
  friend class SkillEffectMaker;
  std::string_view name_;
};

namespace SkillEffectRegistry {

// Raises an error for a name without an effect.
SkillEffectPtr Create(std::string_view name, const JsonNode& param);

SkillEffectPtr CreateComposite(const ISkillDef& definition, std::vector<SkillEffectPtr> children);
SkillEffectPtr CreateClock(const ISkillDef& definition, ClockType type);  // a Metamorphosis where the definition is one
const SkillEffectPtr& Null();                                             // does nothing

}  // namespace SkillEffectRegistry
}  // namespace game
