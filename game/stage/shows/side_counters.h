// What a side gathers, counted beside its HUD: mana, senki, souls, dragon blood, orders and elements.
//
// A battle has only the counters that its decks can use; for the others all routines are empty. A counter is hidden
// until it first changes. Routines take their values when they are built, unless they say otherwise.
#pragma once

#include <string>
#include <string_view>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/skill_assets.h"
#include "game/stage/hud/hud_types.h"

namespace game {

class DragonBloodRegistry;
class ElementalZoneService;
class BackstageSenkiRegistry;
class IBattleUI;
class ManaRegistry;
class OrderRegistry;
class RegistryFacade;
class SenkiRegistry;
class SoulRegistry;
enum class OrderType : int;

struct SkillUIKnowledge {
  struct Sides {
    bool player = false, opponent = false;
    bool Any() const { return player || opponent; }
    bool Of(bool isPlayer) const { return isPlayer ? player : opponent; }
  };
  static SkillUIKnowledge Of(const BattleDeck& playersDeck, const BattleDeck& opponentsDeck);

  bool mana = false, senki = false, soul = false;  // for both sides
  Sides dragonBlood, order, element, desire;
};

// All of them at once.
namespace SideCounters {
Routine2Ptr Initialize(const SkillUIKnowledge& needs);  // once both HUDs stand
// They make room for a side's status icons and for the counter plate of its bar, or take it back.
Routine2Ptr UpdateAnchor(TokenLocation uiType, bool isPlayer, bool visiblity);
Routine2Ptr RecoveryPresentation(Region playerRegion, const RegistryFacade& registries);
void ClearView();  // with the desire lists, and what souls have under way
}  // namespace SideCounters

namespace ManaPresentation {
Routine2Ptr UpdateCounter(Region turnRegion, Region playersRegion, const ManaRegistry& manaRegistry);
}

namespace SenkiPresentation {
Routine2Ptr UpdateCounter(PlayerType pType, Region turnRegion, const SenkiRegistry& senkiRegistry);
// The id under which an invoked skill's caption is shown. Notes the senki for the caption's text.
std::string GetShisenSkillId(const ModelVisitor& mVisitor, const ISkillDef& skill);
std::string ToSenkiSkillEffectText(std::string_view text, std::string_view skillId);
}  // namespace SenkiPresentation

namespace BackstageSenkiPresentation {
Routine2Ptr ShowSenki(IBattleUI& ui, const BackstageSenkiRegistry& registry);
Routine2Ptr HideSenki(IBattleUI& ui);
}  // namespace BackstageSenkiPresentation

namespace SoulCounterPresentation {
Routine2Ptr UpdateCounter(const ModelVisitor& mVisitor);
Routine2Ptr UpdateSoul(const ModelVisitor& mVisitor);
Routine2Ptr LoadSoulCountDmgIcon(const SkillPtr& skill);
void AddPower(bool isPlayersTurn, int flipPower);
void SetDecreaseSoulAmount(int amount);              // what the player's selected card would consume
SceneObject* GetSpiritualPowerPlace(bool isPlayer);  // the number to which power flies; null without a counter
}  // namespace SoulCounterPresentation

namespace BackstageSoulPresentation {
Routine2Ptr ShowSoul(const SoulRegistry& souls, Region side, bool isPlayers);
Routine2Ptr HideSoul(const ModelVisitor& mVisitor);
}  // namespace BackstageSoulPresentation

namespace DragonBloodPresentation {
// Also without a counter, the bar shows what a debt costs.
Routine2Ptr UpdateCounter(bool isPlayer, const DragonBloodRegistry& registry, int turnCount);
}  // namespace DragonBloodPresentation

namespace OrderPresentation {
Routine2Ptr UpdateView(bool isPlayer, const OrderRegistry& registry);  // reads the orders when it is played
void Blink(bool isPlayer, OrderType orderType);
}  // namespace OrderPresentation

namespace ElementPresentation {
bool PlayerNoNeedUI();
Routine2Ptr UpdateCounter(const ElementalZoneService& service, Region turnRegion, bool isPlayer);
Routine2Ptr ShowElementOnBoard(const ElementalZoneService& service, bool isPlayer);
Routine2Ptr HideElementOnBoard(const ElementalZoneService& service, bool isPlayer);

// --- While an action is shown, element skills look like what the acting side has acquired.
void RegisterService(const ElementalZoneService& service, Region currentRegion);
Routine2Ptr ClearService();
bool IsActivated();
std::string ToElementalSkillEffectText(std::string_view text, std::string_view skillId);
SkillColor ToElementSkillColor(std::string_view skillId);  // throws for a skill of another family
void ToElementalSkillParticle(SceneObject& skillParticle, const ISkillDef& skill);
}  // namespace ElementPresentation

}  // namespace game
