/*
 * Shows the damage and healing that souls and spiritual power add to an action.
 * PrepareSoulUserDamage and Presentation make the numbers and file them by kind of damage in the
 * ActionSouls of the action's visitor, from where the routine for that kind takes them over with
 * TakeSkillDisplays. Two further routines let other steps wait until the power's numbers are
 * visible or have finished turning into damage. Marks still flying to the counter are kept apart,
 * in the stage state, because Presentation must wait for them before it updates the counter.
 */
#include "game/stage/shows/soul_damage.h"

#include <algorithm>
#include <map>

#include "game/base/view/swf_utils.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/side_counters.h"

namespace game {
namespace {

using R = Routine2;

// untilShown ends when the numbers of spiritual power stand on the screen, whole only after they
// have been converted. Without such numbers both are the same routine.
struct ActionSouls {
  std::map<DmgType, SkillDisplayList> held;
  Routine2Ptr untilShown, whole;
};

struct PowerInFlight {
  std::vector<Routine2Ptr> flights;
};

Routine2Ptr WaitAddPowerTask() {
  // The condition itself drops the flights that are done, so the wait ends once the list is empty,
  // and at once if nothing was registered.
  return WaitWhile("spiritual power on its way", [] {
    std::vector<Routine2Ptr>& flights = StageState<PowerInFlight>().flights;
    std::erase_if(flights, [](const Routine2Ptr& flight) { return flight->IsEmpty(); });
    return !flights.empty();
  });
}

// That of a soul consumer stands beside its card in the hand.
SkillDisplayPtr CreatePowerDisplay(ModelVisitor& mVisitor, const Skill& skill) {
  const bool isInHand = skill.Type() == SkillType::SOUL_CONSUMER, isPlayers = mVisitor.IsPlayersTurn();
  // The cast gives null for a display of another class, and the caller then skips the reservation.
  const auto display = std::dynamic_pointer_cast<SkillDisplay>(SkillDisplayPresentation::CreateSkillDisplay(
      isInHand ? SkillDisplayType::BACKSTAGE : SkillDisplayType::SINGLE, skill, mVisitor));
  // Only a soul consumer has a card to look up. If none is found, the display is returned without
  // being placed here.
  IBackStagePiece* piece = isInHand ? Props::Hud(isPlayers).GetBackStagePieceBySkillUqId(skill.UqId()) : nullptr;
  if (display && piece) {
    // The offset grows with the screen: at a fluidScale of 2 the player's number stands at (120,
    // -300) from its card.
    display->SetLocation(ScreenPointOf(piece->Object()) +
                         (isPlayers ? Vector2{60, -150} : Vector2{130, 60}) * SwfUtils::fluidScale());
    SwfUtils::AddToDisplayList(display, true, Layer::OVERLAY);
  }
  return display;
}

}  // namespace

namespace SoulPresentation {

void PrepareSoulUserDamage(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  // Only the side whose turn it is has its reservations shown; one for which no display can be
  // made is passed over.
  for (const DamageReservation& reserved : mVisitor.Registries.SoulRegistry.GetDamageReservation(mVisitor.TurnRegion)) {
    const SkillDisplayPtr display =
        SkillDisplayPresentation::CreateSkillDisplay(SkillDisplayType::SOULUSER, *reserved.Skill, mVisitor);
    if (display) pVisitor.State<ActionSouls>().held[reserved.Type].push_back(display);
  }
}

Routine2Ptr Presentation(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  ActionSouls& souls = pVisitor.State<ActionSouls>();
  // The power is read when the routine is built, so all conversions start from the same number,
  // even if the registry changes before they play.
  const int power = mVisitor.Registries.SpiritualPower.CurrentPower(mVisitor.TurnRegion);
  SkillDisplayList displays;
  std::vector<Steps> conversions;
  for (const DamageReservation& reserved :
       mVisitor.Registries.SpiritualPower.GetDamageReservation(mVisitor.TurnRegion)) {
    const SkillDisplayPtr display = CreatePowerDisplay(mVisitor, *reserved.Skill);
    if (!display) continue;
    displays.push_back(display);
    // The same display goes into both lists: displays brings it onto the screen here, held hands
    // it to the routine of its kind of damage.
    souls.held[reserved.Type].push_back(display);
    conversions.push_back(display->SpiritualPowerTo(reserved.Type, power));
  }
  // The order matters: flying marks must land before the counter is updated, and the numbers drawn
  // from that power appear only after it.
  souls.untilShown = R::Serial(
      {pVisitor.WaitPieceCounterTrapTask(), BattlePresentation::WaitATKFix(pVisitor, mVisitor.IsPassTraverse()),
       pVisitor.WaitRevivalPresentation(), R::Wait(0.5f), WaitAddPowerTask(),
       SoulCounterPresentation::UpdateCounter(mVisitor), SkillDisplayPresentation::ShowAll(displays)});
  return souls.whole =
             displays.empty() ? souls.untilShown : R::Serial({souls.untilShown, R::Parallel(std::move(conversions))});
}

Routine2Ptr WaitSpiritualPowerToDamageShowing(PresentationVisitor& pVisitor) {
  // The routine is looked up when this one is played, so the wait can be built before Presentation
  // has stored anything. The visitor is held by reference and must live until then.
  return R::Lazy([&pVisitor] {
    return WaitUntilEnded("the numbers of spiritual power", pVisitor.State<ActionSouls>().untilShown);
  });
}

Routine2Ptr WaitSoulTask(PresentationVisitor& pVisitor) {
  return R::Lazy([&pVisitor] {
    return WaitUntilEnded("spiritual power turning into damage", pVisitor.State<ActionSouls>().whole);
  });
}

Routine2Ptr ShowSoulUserDamagePresentation(PresentationVisitor& pVisitor, DmgType damageType) {
  // This works on a copy, so that held keeps its displays for TakeSkillDisplays. It is read while
  // building; after the displays have been taken there would be nothing left to show.
  SkillDisplayList displays = pVisitor.State<ActionSouls>().held[damageType];
  // The numbers of spiritual power lie in the same list but are shown by Presentation, so only
  // those of soul users stay.
  std::erase_if(displays,
                [](const SkillDisplayPtr& display) { return !dynamic_cast<SoulUSerSkillDisplay*>(display.get()); });
  return SkillDisplayPresentation::ShowAll(displays);
}

SkillDisplayList TakeSkillDisplays(PresentationVisitor& pVisitor, DmgType damageType) {
  // An empty list is left behind, so a second call for the same kind gets nothing and no number
  // flies twice.
  return std::exchange(pVisitor.State<ActionSouls>().held[damageType], {});
}

void AddPowerTask(Routine2Ptr flight) {
  StageState<PowerInFlight>().flights.push_back(std::move(flight));
}

void SmokeEffect(DisplayObject& digits, HP_ModifierType type) {
  // Kinds other than these three, such as healing, get no smoke.
  if (type == HP_ModifierType::DAMAGE) ShowSmoke(PoolId::SpiritualPowerToDamageSmokePool, digits);
  if (type == HP_ModifierType::THUNDERBOLT) ShowSmoke(PoolId::SpiritualPowerToThunderboltSmokePool, digits);
  if (type == HP_ModifierType::POISON) ShowSmoke(PoolId::SpiritualPowerToPoisonSmokePool, digits);
}

void ClearView() {
  // The list is emptied first, so the flights being stopped no longer hold up WaitAddPowerTask.
  for (const Routine2Ptr& flight : std::exchange(StageState<PowerInFlight>().flights, {})) flight->Stop();
}

}  // namespace SoulPresentation

}  // namespace game
