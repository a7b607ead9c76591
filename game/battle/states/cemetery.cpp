/*
 * Stores lost cards by side and puts them back onto the board. Add and Remove both reduce a card
 * to a key through GenCemeteryKey, and the side recorded for that key at the first loss decides
 * which list they touch. Revival takes the card out of its list, places it with skills of the
 * cell's side and registers those skills anew. The recorded side outlives a revival, so a card
 * first lost on BLACK and later on WHITE lies with BLACK again.
 */
#include "game/battle/states/cemetery.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/cards/card.h"

namespace game {

// The uqid of the card that brought this one into play, or of the card itself.
static std::string GenCemeteryKey(const BattleCard& card, const SummonsRegistory& summons,
                                  const MetamorphosisRegistry& metamorphoses) {
  BattleCardPtr origin;
  // A summoner is keyed by its summon skill, the same key that the branch below gives to what it
  // summoned. If that skill's UqId is "s1", both get "s1" and share one recorded side.
  if (card.Skill_Primary && card.Skill_Primary->Type == SkillType::SUMMON) return card.Skill_Primary->UqId;
  if (card.IsSummoned)
    origin = summons.GetSummonerBySummonedUqId(card.UqId);
  else if (card.IsMetamorphosed)
    origin = metamorphoses.GetOriginalByGeneratedUqId(card.UqId);
  // Without a known origin, or with one that has no primary skill, the card stands for itself.
  return origin && origin->Skill_Primary ? origin->Skill_Primary->UqId : card.UqId;
}

static bool IsSide(Region region) {
  return region == Region::BLACK || region == Region::WHITE;
}

void Cemetery::Add(const BattleCardPtr& card, Region side, const SummonsRegistory& summons,
                   const MetamorphosisRegistry& metamorphoses) {
  const std::string key = GenCemeteryKey(*card, summons, metamorphoses);
  if (!originalRegion_.Has(key)) originalRegion_[key] = side;
  const Region original = *originalRegion_.Find(key);
  // cards_ raises an error for what is no side, so such a card is recorded but not stored.
  if (!IsSide(original)) return;
  auto isIt = [&](const BattleCardPtr& other) { return *other == *card; };
  // The search only reads; Write is called just when the card is really added, so a shared list is
  // not copied for a duplicate.
  if (std::ranges::none_of(*cards_(original), isIt)) cards_(original).Write().push_back(card);
}

void Cemetery::Remove(const BattleCard& card, const SummonsRegistory& summons,
                      const MetamorphosisRegistry& metamorphoses) {
  // A key that was never lost gives UNKNOWN, and then nothing is removed.
  const Region side = GetOriginalRegion(GenCemeteryKey(card, summons, metamorphoses), Region::UNKNOWN);
  if (IsSide(side)) std::erase_if(cards_(side).Write(), [&](const BattleCardPtr& other) { return *other == card; });
}

const BattleCardList& Cemetery::GetCemetery(Region side) const {
  // Static, so that the returned reference stays valid after the call.
  static const BattleCardList none;
  return IsSide(side) ? *cards_(side) : none;
}

BattleCardList Cemetery::GetAllCemetery() const {
  BattleCardList all = GetCemetery(Region::BLACK);
  const BattleCardList& white = GetCemetery(Region::WHITE);
  all.insert(all.end(), white.begin(), white.end());
  return all;
}

Region Cemetery::GetOriginalRegion(std::string_view key, Region fallback) const {
  const Region* side = originalRegion_.Find(key);
  return side ? *side : fallback;
}

// The card with skills of this side. Skills in battle never change: another side needs other ones.
static BattleCardPtr OfSide(const BattleCardPtr& card, Region side) {
  auto isOfSide = [&](const auto& skill) { return !skill || skill->IsNull() || skill->Region == side; };
  if (isOfSide(card->Skill_Primary) && isOfSide(card->Skill_Secondary)) return card;
  const BattleCardPtr copy = card->Clone();
  for (const auto& skill : {copy->Skill_Primary, copy->Skill_Secondary}) {
    if (skill) skill->SetRegion(side);
  }
  return copy;
}

void Cemetery::Revival(GameBoardCellModel& cell, const BattleCardPtr& card, ModelVisitor& mVisitor,
                       TurnStateMachine& machine) {
  // Done with the card as it was stored, before a clone with skills of another side may take its
  // place.
  Remove(*card, mVisitor.Registries.SummonsRegistory, mVisitor.Registries.MetamorphosisRegistry);
  const BattleCardPtr revived = OfSide(card, cell.Region());
  cell.RegisterCard(revived);
  TurnStateMachine& original = OriginalMachine(mVisitor, machine);
  SkillLocationRegistry& locations = mVisitor.SkillLocationRegistry;

  SkillPtr primary;
  const SkillDefPtr skill = ToSelectedTwinChild(revived->Skill_Primary, mVisitor);
  // A missing, null or aura primary skill fires nothing here, and the note at the end then carries
  // a null `primary`.
  if (skill && !skill->IsNull() && !skill->IsAura) {
    // The location goes in first, so that it is already there when RegisterSkill is given
    // `locations`.
    locations.Register(*skill, cell.Location());
    if (SkillUtils::IsCumulativeDamage(*skill))
      mVisitor.Registries.CumulativeDamageRegistory.ResetCumulativeDamage(skill->UqId);
    original.RegisterSkill(skill, locations);
    const SkillList created =
        original.CreateSkillThenRegisterInvokeAndRemove(Step::S3D, mVisitor, mVisitor.TurnRegion, false);
    if (!created.empty()) primary = created.front();
  }

  const SkillDefPtr combo = revived->Skill_Secondary;
  if (combo && !combo->IsNull()) {
    // An earlier skill with this UqId leaves the step first, or it would remain there beside the
    // new combo.
    std::erase_if(original.GetSkills(Step::S4E), [&](const SkillPtr& old) { return old->UqId() == combo->UqId; });
    locations.Register(*combo, cell.Location());
    original.RegisterCreatingSkill(Step::S6I, combo);
    original.CreateSkillThenRegisterInvokeAndRemove(Step::S6I, mVisitor, mVisitor.TurnRegion, true);
  }
  // Takes the cell's address, so the cell must outlive this entry.
  mVisitor.RevivalInfos.push_back({&cell, revived, primary});
}

void Cemetery::Describe(Members& m) {
  m("OriginalRegion", originalRegion_)("Cards", cards_);
}

}  // namespace game
