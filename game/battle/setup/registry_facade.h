// Everything that skills keep in a battle between steps and turns, each registry under the name of its type:
// mVisitor.Registries.WedgeRegistry. Copying costs little: registries share what neither copy changes.
#pragma once

#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/battle/damage/revenge_registry.h"
#include "game/battle/fwd.h"
#include "game/battle/states/barrier_service.h"
#include "game/battle/states/buff_registry.h"
#include "game/battle/states/by_side.h"
#include "game/battle/states/cemetery.h"
#include "game/battle/states/charged_value_registry.h"
#include "game/battle/states/confusion_registry.h"
#include "game/battle/states/cumulative_damage_registry.h"
#include "game/battle/states/damage_field_service.h"
#include "game/battle/states/desire_service.h"
#include "game/battle/states/dragon_blood.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/horoscope_service.h"
#include "game/battle/states/mana_registry.h"
#include "game/battle/states/metamorphosis_registry.h"
#include "game/battle/states/order_registry.h"
#include "game/battle/states/protection_counter_model.h"
#include "game/battle/states/redraw_targets.h"
#include "game/battle/states/senki.h"
#include "game/battle/states/souls.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/battle/states/summons_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/battle/states/wedge_registry.h"

namespace game {

class RegistryFacade {
 public:
  // --- from the draw of one turn to the next
  game::BuffRegistry BuffRegistry;
  game::ManaConsumption ManaConsumption;

  // --- as long as the battle
  game::PenetrateRegistory PenetrateRegistory;
  game::ProtectionCounterModel ProtectionCounterModel;
  game::BarrierService BarrierService;
  game::RevengeRegistry RevengeRegistry;
  game::CumulativeDamageRegistory CumulativeDamageRegistory;
  game::DamageVanishingRegistry DamageVanishingRegistry;
  game::ConfusionRegistry ConfusionRegistry;
  game::SummonsRegistory SummonsRegistory;
  game::MetamorphosisRegistry MetamorphosisRegistry;
  game::WedgeRegistry WedgeRegistry;
  game::ChargedValueRegistry ChargedValueRegistry;
  game::Cemetery Cemetery;
  game::ManaRegistry ManaRegistry;
  game::SenkiRegistry SenkiRegistry;
  game::BackstageSenkiRegistry BackstageSenkiRegistry;
  game::TwinSkillSelectionRegistry TwinSkillSelectionRegistry;
  game::SoulRegistry SoulRegistry;
  game::SpiritualPower SpiritualPower;
  game::DamageFieldService DamageFieldService;
  game::RedrawTargetRegistry RedrawTargetRegistry;
  game::ElementalZoneService ElementalZoneService;
  game::StellarStreamService StellarStreamService;
  game::HoroscopeService HoroscopeService;

  // One for each side: OrderRegistry(mVisitor.TurnRegion).
  DragonBloodRegistryFacade DragonBloodRegistry;
  BySide<game::OrderRegistry> OrderRegistry;
  BySide<game::ComboInvokeCounter> ComboInvokeCounter;
  BySide<game::DesireService> DesireService;

  // What trial placements see: everything but what belongs to the turn, and no order skill is set up. Copying the
  // facade itself copies all.
  RegistryFacade Clone() const;

  void InitializeForTurnStart();  // a turn's draw begins: buffs and consumed mana are forgotten
  void DoLazyRemoving();          // guards and vanishing skills that were marked for removal go

  void Describe(Members& m);
};

}  // namespace game
