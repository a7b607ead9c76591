// Which effects the skills of a battle can come to show.
#include <set>

#include "engine/base/text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/definitions/skills/skill_param.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"

namespace game::BattleObjectPoolFactory {
namespace {

using enum SkillAssetType;
using Requests = std::set<std::pair<SkillAssetType, std::string>>;

// The skills of cards, and of all that these can bring into play.
class SkillCollector {
 public:
  SkillDefList skills;

  void Add(const BattleDeck& deck) {
    for (const BattleCardPtr& card : deck.AllCards) Add(*card);
  }

 private:
  void Add(const ICard& card) {
    Add(card.Skill_Primary);
    Add(card.Skill_Secondary);
  }

  // Each definition is entered in `seen_` before its cards are followed, so a card that summons
  // itself, or two that generate each other, end the recursion. Identity is the pointer: equal
  // skills in separate definitions are both collected, which costs nothing more later, because the
  // requests form a set.
  void Add(const SkillDefPtr& definition) {
    if (!definition || definition->IsNull() || !seen_.insert(definition.get()).second) return;
    for (const SkillDefPtr& skill : ToTwinOrAlternaSkillChildren(definition)) {
      skills.push_back(skill);
      if (skill->Summon) Add(*skill->Summon);
      for (const auto& generative : skill->GenerativeCards) Add(*generative);
      // The child goes through Add again, so its own summons and generated cards are followed too.
      if (const DesireSkillModel* desire = skill->AsDesire()) Add(desire->DesireChild);
    }
  }

  std::set<const ISkillDef*> seen_;
};

// Turns one skill into the effects it needs. An id field may name several effects, parted by "#":
// "A#B" makes two requests. Skills that share an effect lead to one request, as the set drops
// repeats.
void AddRequests(const ISkillDef& skill, bool isPlayers, Requests& requests) {
  for (const std::string& id : SkillAssetMapper::GetUIEffects(skill.Id)) requests.emplace(UI_EFFECT, id);
  const std::string invoked = SkillAssetMapper::GetSkillAssetId(skill.Id, INVOKE_EFFECT);
  for (const std::string& id : Split(DesirePresentation::ToDesireAssetId(invoked, &skill), "#"))
    requests.emplace(INVOKE_EFFECT, id);
  for (const std::string& id : Split(SkillAssetMapper::GetSkillAssetId(skill.Id, BOARD_EFFECT), "#")) {
    requests.emplace(BOARD_EFFECT, BoardEffects::ModifyFxId(id, isPlayers));
    // A fire wall needs the board effect in the variants of both sides, whichever side owns the
    // skill.
    if (skill.Type == SkillType::FIRE_WALL) requests.emplace(BOARD_EFFECT, BoardEffects::ModifyFxId(id, !isPlayers));
  }
  if (skill.IsTrap) requests.emplace(BOARD_EFFECT, "B_T");
  if (skill.IsMetamorphosis) requests.emplace(UI_EFFECT, "UI_MTMR");
  if (Contains(SkillParamParser::Parse<std::string>("cell_to", skill.Param, ""), "fire"))
    requests.emplace(UI_EFFECT, "UI_FW");
  if (SkillUtils::IsCompositeBounce(skill.Type)) requests.emplace(BOARD_EFFECT, "B_BOC");
  if (IsReversalHeal(skill.Type)) requests.emplace(BOARD_EFFECT, "B_RH");
  if (IsReversalEnergy(skill.Type)) requests.emplace(BOARD_EFFECT, "B_RE");
}

bool Burns(const GameBoardCellModel& cell) {
  using enum SpecialCell::Kind;
  const SpecialCell::Kind kind = cell.SpecialCellType().kind;
  return kind == FIREWALL_S || kind == FIREWALL_M || kind == FIREWALL_L;
}

}  // namespace

// Works in two steps: every skill first adds its requests to one shared set, then the pools for
// that set are built in parallel. The set is held by a shared pointer, because the routine runs
// after this call has returned.
Routine2Ptr BuildBattleObjectPool_Skill(const SkillDefList& skills, bool isPlayers) {
  const auto requests = std::make_shared<Requests>();
  const auto collect = [=](const SkillDefPtr& skill) {  // a skill that the map does not know costs only its own effects
    return Routine2::Func([=] { AddRequests(*skill, isPlayers, *requests); });
  };
  const auto build = [](const Requests::value_type& request) {
    const auto& [type, id] = request;
    // An empty id or the word "null" stands for no effect and gets no pool.
    return id.empty() || id == "null" ? Routine2::Empty() : BattleObjectPool::InitializeSceneObjectPool(type, id);
  };
  // Lazy matters here: built at once, the second step would walk the set while it is still empty.
  return Routine2::Serial(SerialOver(skills, collect), Routine2::Lazy([=] { return ParallelOver(*requests, build); }));
}

// The decks and the board are read at the call, the pools made when the routine runs. The order is
// binding: the pool and the asset mapper are initialized before the skills ask for effects. Both
// sides are collected apart, since board effects differ by side.
Routine2Ptr BuildBattleObjectPool(const GameMaster& game) {
  const BattleContext& context = BattleContext::Instance();
  DesireSkillIconPresentation::RegisterSkillIconId(*game.PlayersDeck, *game.OpponentsDeck);
  SkillCollector player, opponent;
  player.Add(*game.PlayersDeck);
  opponent.Add(*game.OpponentsDeck);
  // The opponent's deck may also be among these; its definitions are then already in `seen_` and
  // are passed over.
  for (const auto& deck : context.DeckRegistry.EnemysDecks)
    if (deck) opponent.Add(*deck);
  // Fire may already lie on the board at the start, without any skill in the decks that makes it.
  const bool hasFire = std::ranges::any_of(game.Board().AllCells(), Burns);
  // At least one wave, also when the list of enemy decks is empty; three decks give three.
  const int waves = std::max(static_cast<int>(context.DeckRegistry.EnemysDecks.size()), 1);
  return Routine2::Serial(
      {BattleObjectPool::Initialize(waves, CurrentScene().Mode), SkillAssetMapper::Initialize(),
       BuildBattleObjectPool_Skill(player.skills, true), BuildBattleObjectPool_Skill(opponent.skills, false),
       BattleObjectPool::InitializeSkillUIObjectPool(hasFire ? UI_Effects::UI_FW : UI_Effects::UNKNOWN)});
}

}  // namespace game::BattleObjectPoolFactory
