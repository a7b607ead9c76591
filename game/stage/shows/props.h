// What all effect presentations reach for: the HUDs, the cells, and effects that are lent for a moment.
#pragma once

#include <optional>
#include <string>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class GameBoardCellView;
class IBattleUI;
enum class PoolId;

namespace Props {

IBattleUI& Hud(bool isPlayers);        // throws while there is none
SceneObject& HudBody(bool isPlayers);  // the part of it that slides away
Vector2 ScreenSize();
Routine2Ptr Sound(std::string_view event, bool plays);

GameBoardCellView* Cell(std::optional<Location> location);  // null for none, and for a hole
int IceCountOf(const GameBoardCellView& cell);
void RefreshIce(GameBoardCellView& cell, Region playersRegion);  // its frost, if its count says that it is frozen

// The mark that stays on the board for a skill.
Routine2Ptr ShowMark(std::string fxId, std::optional<Location> location, const SkillPtr& skill);

// Below the parent, and bright while the stage is dimmed.
void PlaceLit(SceneObject& effect, SceneObject& parent, const Vector3& position = {});

// Plays there, and goes back after that many seconds. Null when the pool has none.
SceneObject* PlayPooled(PoolId pool, SceneObject& parent, float seconds, const Vector3& position = {});

}  // namespace Props
}  // namespace game
