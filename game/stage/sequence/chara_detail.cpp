/*
 * Files card details with the popup view and opens the popup for one detail id at a time. Register
 * walks from a card to what it summons or turns into, so that each link of the chain gets its own
 * entry. Show looks the id up in the battle's registries, then raises the shade and switches the
 * overlay particles off, which Hide undoes. The state shared through the stage holds the
 * registries, the id shown last and the flag that blocks opening. Before Initialize and after
 * Destroy, Show does nothing and Register files the given card alone.
 */
#include "game/stage/sequence/chara_detail.h"

#include <set>

#include "game/base/crash_report.h"
#include "game/battle/setup/registry_facade.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/hud_view.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/talk.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/widgets/motion/floating.h"

namespace game::CharaDetailPresentation {
namespace {

struct Details {
  const RegistryFacade* registries = nullptr;
  std::string current;
  bool isPrevent = false;
};

Details& SharedDetails() {
  return StageState<Details>();
}

// Particles over the HUDs would cover the popup, too.
void ShowOverlayParticles(bool areShown) {
  if (Camera* camera = OverlayParticlesCamera::OVLParticleCam()) camera->SetEnabled(areShown);
}

// `registered` ends the chain of a card that summons itself.
void RegisterChain(const std::string& detailID, const BattleCard& card, std::set<std::string>& registered) {
  if (!registered.insert(detailID).second) return;
  const RegistryFacade* registries = SharedDetails().registries;
  const bool isSummoned = registries && registries->SummonsRegistory.IsSummonedId(detailID);
  // An exception from one card is logged and the walk goes on, so the later links of the chain are
  // still registered.
  try {
    CharaDetailView::Register(detailID, CharaDetailInfo::Of(card, isSummoned ? detailID : ""));
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  if (!registries || !card.Skill_Primary) return;
  // A summon goes before a metamorphosis: if both registries know the id, only the summoned card
  // is followed.
  if (const BattleCardPtr summoned = registries->SummonsRegistory.GetSummonedBySummonerUqId(detailID)) {
    RegisterChain(summoned->Id, *summoned, registered);
  } else if (const BattleCardPtr next = registries->MetamorphosisRegistry.GetGenerativeByOriginalUqId(detailID)) {
    RegisterChain(next->UqId, *next, registered);
  }
}

}  // namespace

void Initialize(const RegistryFacade& registries) {
  SharedDetails().registries = &registries;
}

void Destroy() {
  SharedDetails().registries = nullptr;
  Reset();
}

void Reset() {
  SharedDetails().current.clear();
}

bool& IsPrevent() {
  return SharedDetails().isPrevent;
}

void Register(const std::string& detailID, const BattleCard& card) {
  std::set<std::string> registered;
  RegisterChain(detailID, card, registered);
}

void Show(const std::string& detailID, bool isDesireChild) {
  const RegistryFacade* registries = SharedDetails().registries;
  // The id shown last is refused until Reset or Hide clears it, so repeated calls do not open the
  // popup again.
  if (!registries || StampUIView::IsShow() || IsPrevent() || detailID.empty() || detailID == SharedDetails().current)
    return;
  SharedDetails().current = detailID;
  const auto [skillBadgeId, comboBadgeId] = registries->SummonsRegistory.IsSummonedId(detailID)
                                                ? std::pair(detailID, detailID)
                                                : BattleBadges().UqIdToCardId(detailID);
  BattleCardPtr generated = registries->SummonsRegistory.GetSummonedBySummonerUqId(detailID);
  if (!generated) generated = registries->MetamorphosisRegistry.GetGenerativeByOriginalUqId(detailID);
  CharaDetailView::Show(detailID, skillBadgeId, comboBadgeId,
                        registries->TwinSkillSelectionRegistry.GetCurrentTwinChild(detailID), generated.get(),
                        isDesireChild);
  ShadeView::ShowShade();
  ShowOverlayParticles(false);
}

void Hide() {
  // The id is forgotten even if the popup is already closed; particles and shade are touched only
  // if it was open.
  Reset();
  if (!CharaDetailView::IsShow()) return;
  ShowOverlayParticles(true);
  CharaDetailView::Hide();
  ShadeView::HideShade();
}

}  // namespace game::CharaDetailPresentation
