// The looping effects of skills that stay on the board, remembered by skill and cell, and the ice over them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class GameBoardCellView;
class TrapComboStatusManager;
enum class CellPattern : int;

// A key is a skill's uqid without the endings of a composite's children.
class BoardEffects {
 public:
  enum class IceFxType { UNKNOWN, INTRO, OUTRO, PIECE, BLANK_PIECE, TRAP_PIECE };

  static BoardEffects& Instance();  // ends with the stage
  static void Reset() { Instance().ResetAll(); }

  static bool IsTrapFxId(std::string_view fxId);
  static std::string ModifyFxId(std::string_view fxId, bool isPlayers);  // fire walls get their side's colour
  static std::string GetBoardFxIdBySkill(const Skill& skill, const TrapComboStatusManager& traps,
                                         Region playersRegion);  // empty: none
  static CellPattern GetFireWallCellPattern(const Skill& skill);
  static std::string KeyOf(const Skill& skill);

  bool Has(std::string_view key) const;                          // and it is not frozen
  SceneObject* GetBoardParticle(std::string_view key) const;     // null while it is frozen
  std::string GetBoardParticleFxID(std::string_view key) const;  // empty without an entry

  struct Mark {
    std::string key, fxId;
    Location place;
  };
  std::vector<Mark> Marks() const;  // also those below ice

  // Ends in its first step. An id that is empty, "null" or without a pool shows nothing.
  Routine2Ptr ShowBoardFX(std::string fxId, GameBoardCellView& cell, SkillPtr skill, bool noRegist = false,
                          const Vector3& localPosition = {}, const Vector3& localScale = Vector3::One(),
                          const Quaternion& localRotation = {});
  void RemoveBoardEffect(std::optional<Location> location);
  void RemoveBoardEffect(const std::string& key);
  void ResetAll();

  void SetIceParticle(GameBoardCellView& cell, Region playersRegion);
  void RemoveIceParticle(const GameBoardCellView& cell);

  // Placed but still switched off; null when the battle has none left.
  static SceneObject* GetIceFX(IceFxType type, SceneObject& parent);
  static void ReturnIceFX(IceFxType type, SceneObject* ice);
  static SceneObject* GetRepairFX(SceneObject& parent);
  static void ShowRepairFX(SceneObject* effect);
  static void ReturnRepairFX(SceneObject* effect, float seconds);

 private:
  struct BoardEffectInfo {
    std::string UqId;
    Location Place;
    std::string ParticleId = {};  // empty where there is only ice
    ObjectRef BoardEffect = {}, IceEffect = {};
    IceFxType IceType = IceFxType::UNKNOWN;
    bool IsFrozen() const { return IceType != IceFxType::UNKNOWN; }
  };

  const BoardEffectInfo* Find(std::string_view key) const;
  BoardEffectInfo* FirstAt(Location location);
  void RemoveIf(const std::function<bool(const BoardEffectInfo&)>& test);

  std::vector<BoardEffectInfo> entries_;  // the oldest first
};

}  // namespace game
