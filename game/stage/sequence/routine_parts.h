// What the files of routines and steps have in common: the rules that they read, the views that they drive, and the
// small questions that they all ask. For those files alone.
#pragma once

#include <algorithm>

#include "engine/base/text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/action_infos.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/shows/number_displays.h"
#include "game/stage/shows/status_presentation.h"

namespace game::BattlePresentation {

using R = Routine2;

// --- lists of skills
SkillPtr FirstOf(const SkillList& skills);  // null for none
SkillList Where(const SkillList& skills, const std::function<bool(const Skill&)>& test);
SkillList DeadAmong(const SkillList& skills, const ModelVisitor& mVisitor);
SkillList EnteredAuras(const ModelVisitor& mVisitor, SkillType type, Region side);
SkillList PartsOf(const SkillPtr& skill, const ModelVisitor& mVisitor);  // the children of a composite, else itself

// --- the action
Region OtherSide(const ModelVisitor& mVisitor);
bool IsAlive(const ModelVisitor& mVisitor, SkillTarget side, DamageCalculationContext stage);
bool IsPlacedSkill(const Skill& skill, const ModelVisitor& mVisitor);
bool IsCellSkill(std::string_view skillId);        // a special cell has given it
bool IsFirstPlayHero(std::string_view cardId);     // whose lines the first battle scripts
bool IsRich(const PresentationVisitor& pVisitor);  // the long forms are shown
SubstanceMode ModeOf(bool hasSkill);

// --- views; null where there is none
GameBoardCellView* CellAt(std::optional<Location> location);
GamePiece* PieceAt(Location location);
IBattleUI& Hud(bool isPlayers);

// --- routines
Routine2Ptr OnBothHuds(std::function<Routine2Ptr(IBattleUI&)> show);  // built when it is played
Routine2Ptr AuraText(const SkillPtr& aura, const ModelVisitor& mVisitor);
Routine2Ptr AuraText(const SkillList& auras, const ModelVisitor& mVisitor);
Routine2Ptr AddStatusIcons(const SkillList& skills, const ModelVisitor& mVisitor);
// The numbers of the guards that have answered a damage, for the step of that damage to play.
Routine2Ptr IndependentCounters(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor, const GuardFilter& guards,
                                DmgType triggeredDamage = DmgType::UNKNOWN);

}  // namespace game::BattlePresentation
