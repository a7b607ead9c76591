/*
 * Copies, resets and describes the skill registries of a battle as one unit. The copy for trial
 * placements starts as a full one and is then stripped of what belongs to the turn, while the
 * source stays untouched. Removals marked in the guard and vanishing registries take effect when
 * DoLazyRemoving is called.
 */
#include "game/battle/setup/registry_facade.h"

#include "engine/base/describe.h"

namespace game {

RegistryFacade RegistryFacade::Clone() const {
  RegistryFacade copy(*this);
  copy.InitializeForTurnStart();
  copy.ProtectionCounterModel.ForgetMarks();
  copy.WedgeRegistry.ClearPresentationInfos();
  // The flag is held per side, so both have to be cleared; otherwise the trial would start with an
  // order skill already set up.
  for (Region side : {Region::BLACK, Region::WHITE}) copy.OrderRegistry(side).IsRegistered = false;
  return copy;
}

void RegistryFacade::InitializeForTurnStart() {
  // Clone relies on this reset too, so whatever is added here also vanishes from trial placements.
  BuffRegistry = {};
  ManaConsumption = {};
}

void RegistryFacade::DoLazyRemoving() {
  ProtectionCounterModel.DoLazyRemoving();
  DamageVanishingRegistry.DoLazyRemoving();
}

void RegistryFacade::Describe(Members& m) {
  // Each registry is listed under its member name. A new member must be added here, or a described
  // battle will not contain it.
  m("BuffRegistry", BuffRegistry)("ManaConsumption", ManaConsumption)("PenetrateRegistory", PenetrateRegistory);
  m("ProtectionCounterModel", ProtectionCounterModel)("BarrierService", BarrierService);
  m("RevengeRegistry", RevengeRegistry)("CumulativeDamageRegistory", CumulativeDamageRegistory);
  m("DamageVanishingRegistry", DamageVanishingRegistry)("ConfusionRegistry", ConfusionRegistry);
  m("SummonsRegistory", SummonsRegistory)("MetamorphosisRegistry", MetamorphosisRegistry);
  m("WedgeRegistry", WedgeRegistry)("ChargedValueRegistry", ChargedValueRegistry)("Cemetery", Cemetery);
  m("ManaRegistry", ManaRegistry)("SenkiRegistry", SenkiRegistry)("BackstageSenkiRegistry", BackstageSenkiRegistry);
  m("TwinSkillSelectionRegistry", TwinSkillSelectionRegistry)("SoulRegistry", SoulRegistry);
  m("SpiritualPower", SpiritualPower)("DamageFieldService", DamageFieldService);
  m("RedrawTargetRegistry", RedrawTargetRegistry)("ElementalZoneService", ElementalZoneService);
  m("StellarStreamService", StellarStreamService)("HoroscopeService", HoroscopeService);
  m("DragonBloodRegistry", DragonBloodRegistry)("OrderRegistry", OrderRegistry);
  m("ComboInvokeCounter", ComboInvokeCounter)("DesireService", DesireService);
}

}  // namespace game
