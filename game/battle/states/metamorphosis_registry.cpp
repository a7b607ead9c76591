/*
 * Pairs each card that can change with the card it becomes, and carries out the change on the
 * board. The pairs are built from the root cards of both decks, whose primary skills list the
 * cards of the chain. Metamorphosis finds the pair by the skill's uqid, puts a clone of the next
 * card on the cell and, given a machine, enters its skills. The order there matters: side and
 * location first, then the note in MetamorphosisInfos, then the steps.
 */
#include "game/battle/states/metamorphosis_registry.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {

// Tests the root first, so a chain may lead back to it. A null root gives null, and so does a
// listed card that is no BattleCard.
BattleCardPtr FindTargetGenerative(const BattleCardPtr& root, std::string_view id) {
  if (!root || root->Id == id) return root;
  if (!root->Skill_Primary) return nullptr;
  const std::vector<std::shared_ptr<ICard>>& cards = root->Skill_Primary->GenerativeCards;
  const auto found = std::ranges::find(cards, id, [](const auto& card) -> std::string_view { return card->Id; });
  return found == cards.end() ? nullptr : std::dynamic_pointer_cast<BattleCard>(*found);
}

// Targets are looked up in the root's list, also for cards in the middle of a chain. If root R
// turns into P and P into Q, the pairs are P to Q, then R to P; Q gets none unless it can change
// too. A target that is not found still makes a pair, with a null Generative.
void MetamorphosisRegistry::BuildMetamorphosisCache(const BattleDeck& player, const BattleDeck& enemy) {
  auto add = [&](const BattleCardPtr& root, const BattleCardPtr& original) {
    if (original && original->Skill_Primary && original->Skill_Primary->IsMetamorphosis) {
      const std::string& target = original->Skill_Primary->MetamorphosisId;
      metamorphosisCache_.Write().push_back({original, FindTargetGenerative(root, target)});
    }
  };
  for (const BattleDeck* deck : {&player, &enemy}) {
    for (const BattleCardPtr& root : deck->AllCards) {
      if (!root->Skill_Primary || !root->Skill_Primary->IsMetamorphosisRoot) continue;
      for (const std::shared_ptr<ICard>& card : root->Skill_Primary->GenerativeCards) {
        add(root, std::dynamic_pointer_cast<BattleCard>(card));
      }
      add(root, root);
    }
  }
}

// The pointer leads into the cached vector, so it must not be kept while pairs are added.
const MetamorphosisCache* MetamorphosisRegistry::Find(std::string_view originalUqId) const {
  for (const MetamorphosisCache& cache : *metamorphosisCache_) {
    if (cache.Original->UqId == originalUqId) return &cache;
  }
  return nullptr;
}

BattleCardPtr MetamorphosisRegistry::GetOriginalByGeneratedUqId(std::string_view uqId) const {
  // Cuts at the first marker, so a uqid that has it several times still leads back to the start.
  // Without a marker the whole uqid is looked up.
  const MetamorphosisCache* cache = Find(uqId.substr(0, uqId.find("_mtmr")));
  return cache ? cache->Original : nullptr;
}

BattleCardPtr MetamorphosisRegistry::GetGenerativeByOriginalUqId(std::string_view uqId) const {
  const MetamorphosisCache* cache = Find(uqId);
  return cache ? cache->Generative : nullptr;
}

static void RegisterPrimary(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  mVisitor.TrapComboStatusManager.Register(*skill);
  machine.RegisterInvokingSkill(Step::S4C, skill);
  BringIntoPlay(skill, mVisitor, machine, Region::BOTH);
}

std::optional<GenerativeInfo> MetamorphosisRegistry::Metamorphosis(const SkillPtr& originalSkill,
                                                                   GameBoardCellModel& cell, ModelVisitor& mVisitor,
                                                                   TurnStateMachine* machine) {
  const MetamorphosisCache* cache = Find(SkillUtils::TrimCompositeSkillUqIDPostfix(originalSkill->UqId()));
  // Leaves before the cell is touched, both when there is no pair and when its target was not
  // found.
  if (!cache || !cache->Generative) return std::nullopt;
  GenerativeInfo info;
  info.Generated = cache->Generative->Clone();  // its skills get a side
  info.TargetCell = &cell;
  info.Original = cache->Original;
  info.OriginalSkill = originalSkill;
  cell.RegisterCard(info.Generated);

  const Region owner = BattleUtils::Invert(mVisitor.TurnRegion);  // a clock runs out in the other side's turn
  // In BLACK's turn the new card's skills belong to WHITE. Both get the side, though only the
  // primary one is entered below.
  for (const auto& own : {info.Generated->Skill_Primary, info.Generated->Skill_Secondary}) {
    if (own) own->SetRegion(owner);
  }
  const std::shared_ptr<ISkillDef>& primary = info.Generated->Skill_Primary;
  if (machine && primary && !primary->IsNull()) {
    primary->Condition_Start = "DefaultCondition";
    SkillLocationRegistry& locations = mVisitor.SkillLocationRegistry;
    // The location has to be known before the definition is replaced, because the replacement is
    // handed this registry.
    locations.Register(*primary, cell.Location());
    info.GeneratedSkill_Primary =
        EnterSkill(SkillUtils::ReplaceSkillDefForClockSkill(primary, locations), mVisitor, *machine);
  }
  // The list receives a copy, so the fields of info must be filled in before this point.
  mVisitor.MetamorphosisInfos.push_back(info);  // the parts of the new skill ask for it
  if (info.GeneratedSkill_Primary) RegisterPrimary(info.GeneratedSkill_Primary, mVisitor, *machine);
  if (machine) EnterCombo(*info.Generated, cell.Location(), mVisitor, *machine);
  return info;
}

void MetamorphosisCache::Describe(Members& m) {
  m("Original", Original)("Generative", Generative);
}

void MetamorphosisRegistry::Describe(Members& m) {
  m("MetamorphosisCache", metamorphosisCache_);
}

}  // namespace game
