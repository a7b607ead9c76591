/*
 * Remembers which card each summoner brings out and makes a fresh copy of it for every summon.
 * BuildSummonCache has to run first, as Summon throws for a summoner without an entry. Given a
 * machine, Summon also brings the copy's skills into play; without one it only returns the
 * prepared copy. The copy's uqid carries that of its summoner, which is how
 * GetSummonerBySummonedUqId finds the way back.
 */
#include "game/battle/states/summons_registry.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/cards/card.h"

namespace game {

// The skill with which a card summons; null when it has none.
static const ISkillDef* SummonSkillOf(const BattleCard& card) {
  // The primary skill is asked first, so it wins if both summon. The returned pointer is owned by
  // the card.
  for (const auto& skill : {card.Skill_Primary, card.Skill_Secondary}) {
    if (skill && skill->Type == SkillType::SUMMON) return skill.get();
  }
  return nullptr;
}

void SummonsRegistory::BuildSummonCache(const BattleDeck& player, const BattleDeck& enemy) {
  for (const BattleDeck* deck : {&player, &enemy}) {
    for (const BattleCardPtr& card : deck->AllCards) {
      const ISkillDef* skill = SummonSkillOf(*card);
      if (!skill) continue;
      auto summoned = std::dynamic_pointer_cast<BattleCard>(skill->Summon);
      if (!summoned) {  // it summons itself
        // A clone is marked, so that the card in the deck doesn't itself become a summoned one.
        summoned = card->Clone();
        summoned->IsSummoned = true;
      }
      summonsCache_.Write().push_back({card, summoned});
    }
  }
}

// Lets a copy that summons itself do so again: it gets an entry under its new uqid, as both
// summoner and summoned. A skill that names another card gets none here.
void SummonsRegistory::AddCacheIfSummonedIsSummoner(const BattleCardPtr& summoned) {
  const ISkillDef* skill = SummonSkillOf(*summoned);
  if (skill && !skill->Summon) summonsCache_.Write().push_back({summoned, summoned});
}

// Returns a pointer into the list, which adding an entry can make invalid. The first entry for a
// uqid wins.
const SummonCache* SummonsRegistory::Find(std::string_view summonerUqId) const {
  for (const SummonCache& cache : *summonsCache_) {
    if (cache.Summoner->UqId == summonerUqId) return &cache;
  }
  return nullptr;
}

BattleCardPtr SummonsRegistory::GetSummonedBySummonerUqId(std::string_view uqId) const {
  const SummonCache* cache = Find(uqId);
  return cache ? cache->Summoned : nullptr;
}

// A summoned card is named "smn7_23_by_" and its summoner's uqid.
constexpr std::string_view BY = "_by_";

BattleCardPtr SummonsRegistory::GetSummonerBySummonedUqId(std::string_view uqId) const {
  const std::size_t at = uqId.find(BY);
  // Cuts after the first "_by_", which gives the direct summoner: "smn5_12_by_smn3_21_by_a" leads
  // to "smn3_21_by_a", not to "a".
  const SummonCache* cache = at == uqId.npos ? nullptr : Find(uqId.substr(at + BY.size()));
  return cache ? cache->Summoner : nullptr;
}

// Asks by card id, not uqid, and says yes for any card in the cache, even one not yet summoned.
bool SummonsRegistory::IsSummonedId(std::string_view cardId) const {
  return std::ranges::any_of(*summonsCache_, [&](const SummonCache& cache) { return cache.Summoned->Id == cardId; });
}

// Brings the primary skill of a summoned card into play; null when it has none.
static SkillPtr EnterPrimary(const BattleCardPtr& card, GameBoardCellModel& cell, ModelVisitor& mVisitor,
                             TurnStateMachine& machine) {
  const SkillDefPtr definition = card->Skill_Primary;
  if (!definition || definition->IsNull()) return nullptr;
  TurnStateMachine& original = OriginalMachine(mVisitor, machine);
  SkillLocationRegistry& locations = mVisitor.SkillLocationRegistry;
  // The location goes in before the skill is made, because the replacement below is handed the
  // registry.
  locations.Register(*definition, cell.Location());
  const SkillPtr skill =
      EnterSkill(SkillUtils::ReplaceSkillDefForClockSkill(definition, locations), mVisitor, original);
  mVisitor.TrapComboStatusManager.Register(*skill);
  skill->IsSummonedSkill = true;

  // In a clock bomb traverse the skill joins the given machine's list; otherwise it is queued in
  // the original machine for its step.
  if (mVisitor.IsClockBombTraverse)
    machine.AllSkills.push_back(skill);
  else
    original.RegisterInvokingSkill(Step::S4C, skill);

  BringIntoPlay(skill, mVisitor, original, mVisitor.TurnRegion);
  if (SkillUtils::IsDamageFieldSkill(*skill) && !mVisitor.IsSimulation()) skill->Invoke(mVisitor, machine);

  if (mVisitor.IsClockBombTraverse) {
    for (Step step : {Step::S2D, Step::S6B}) {
      // The list is copied, so registering inside the loop can't upset the walk if both machines
      // are the same.
      for (const SkillPtr& other : SkillList(original.GetSkills(step))) {
        // From S2D only buffs are taken over, from S6B whatever nearly equals the new skill.
        if ((step != Step::S2D || other->Type() == SkillType::BUFF) && SkillUtils::NearlyEquals(*other, *skill))
          machine.RegisterInvokingSkill(step, other);
      }
    }
    // The cell is added as a copy, and the card is registered on that copy, not on the cell passed
    // in.
    GameBoardCellModel& filled = mVisitor.Board.FilledCells_AtTurnStart.emplace_back(cell);
    filled.RegisterCard(card);
  }
  // A composite skill is killed only after all the steps above, and is still returned to the
  // caller.
  if (definition->IsComposite) mVisitor.Kill(*skill);
  return skill;
}

GenerativeInfo SummonsRegistory::Summon(std::string_view summonerUqId, GameBoardCellModel& cell, const SkillPtr& skill,
                                        ModelVisitor& mVisitor, TurnStateMachine* machine) {
  const SummonCache* cache = Find(summonerUqId);
  if (!cache) throw std::logic_error("nothing to summon for " + std::string(summonerUqId));
  // In turn 7 on column 2, row 3, summoner "a" gives "smn7_23_by_a".
  const std::string uqId = "smn" + NumberText(mVisitor.TurnCount) + "_" + NumberText(cell.Col()) +
                           NumberText(cell.Row()) + std::string(BY) + cache->Summoner->UqId;
  GenerativeInfo info;
  info.Generated = cache->Summoned->CloneWithNewUqid(uqId);
  info.TargetCell = &cell;
  info.Original = cache->Summoner;
  info.OriginalSkill = skill;
  // This may add to the list that `cache` points into, so `cache` must not be used from here on.
  // It also happens without a machine.
  AddCacheIfSummonedIsSummoner(info.Generated);
  if (!machine) return info;

  // The copy's skills go to the side whose turn it is, and must have their region before they
  // enter play.
  for (const auto& own : {info.Generated->Skill_Primary, info.Generated->Skill_Secondary}) {
    if (own) own->SetRegion(mVisitor.TurnRegion);
  }
  info.GeneratedSkill_Primary = EnterPrimary(info.Generated, cell, mVisitor, *machine);
  // The combo enters through the original machine, whereas EnterPrimary needs both and looks the
  // original up itself.
  info.GeneratedSkill_Secondary =
      EnterCombo(*info.Generated, cell.Location(), mVisitor, OriginalMachine(mVisitor, *machine));
  return info;
}

void SummonCache::Describe(Members& m) {
  m("Summoner", Summoner)("Summoned", Summoned);
}

void SummonsRegistory::Describe(Members& m) {
  m("SummonsCache", summonsCache_);
}

}  // namespace game
