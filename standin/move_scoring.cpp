#include "standin/move_scoring.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/json.h"
#include "game/base/text/aes_utils.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/battles/random_seed.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/content_master.h"
#include "standin/replayed_battle.h"

namespace standin {
namespace {

// Corners stay; what touches one gives it away.
double WorthOf(Location cell) {
  if (GameBoardUtils::IsCorner(cell)) return 3;
  if (GameBoardUtils::IsCornerAround(cell)) return 0.4;
  return GameBoardUtils::IsEdge(cell) ? 1.4 : 1;
}

// A trial attacks, but it only names the skills that would fire.
double WorthOfSkills(const RoutingVisitor& trial) {
  double worth = 0;
  for (const SkillPtr& skill : trial.Invoked_AllSkills)
    worth += TryReadNumber<double>(skill->SkillDef()->Param["param"]["absl"].Value()).value_or(0);
  return worth;
}

// What the other side could do next with one of its usual cards.
double WorthOfReply(GameBoardModel& board, const BattleDeck& other) {
  double best = 0;
  for (const Location cell : board.PuttableCells(other.Region)) {
    const double bonus = FlipBonusOf(board.TestPuttingPiece(other.Region, cell).Flips().size()).ToDouble();
    best = std::max(best, bonus * WorthOf(cell));
  }
  return best * other.TotalATK / static_cast<double>(other.Cards.size());
}

// Of the moves that are nearly as good, a reply decides. The base makes the scores differ so little that a share of
// their sum is about the same share of the moves.
constexpr double FEAR_OF_REPLY = 0.3, BASE = 5000;

}  // namespace

JsonNode ScoreMoves(const GameMaster& battle) {
  const Region side = battle.CurrentRegion();
  const BattleDeck &deck = battle.GetDeckByRegion(side), &other = battle.GetDeckByRegion(BattleUtils::Invert(side));
  const std::vector<Location> cells = battle.Board().PuttableCells(side);
  JsonNode moves = JsonNode::Array();
  for (const BattleCardPtr& card : deck.BackStage.Entries(battle.Model().SkillActivityRegistry, side)) {
    const auto add = [&](Location cell, double worth) {
      moves.Add(JsonNode::Object({{"q", std::max(1.0, BASE + worth)},
                                  {"x", cell.Col},
                                  {"y", cell.Row},
                                  {"card_index", deck.GetIndexByCardUqId(card->UqId)}}));
    };
    const bool isConfused = battle.Model().Registries.ConfusionRegistry.IsConfusing(card->UqId);
    double sum = 0;
    for (const Location cell : cells) {
      const auto trial = battle.PutPiece_Simulation(side, card, cell);
      const double damage = trial->MVisitor->TotalDMG_ToOpponent_WithProtection();
      const double worth = (damage + WorthOfSkills(*trial->Routing)) * WorthOf(cell) -
                           FEAR_OF_REPLY * WorthOfReply(trial->Model->Board(), other);
      sum += worth;
      if (!isConfused) add(cell, worth);
    }
    // It goes where chance says, and its owner learns of it too late.
    if (isConfused && !cells.empty())
      add(ConfusionRegistry::DecideLoction(
              RandomSeed(battle.Battle->BattleNO, card->UqId, true, battle.TurnCount, battle.Battle->WaveID), cells),
          sum / static_cast<double>(cells.size()));
  }
  return moves;
}

// To a refusal the client answers with a move of its own, or asks the player what to do.
WebAnswer AnswerMoveScoring(const std::string& body, std::string_view key, const Catalog& catalog) {
  try {
    const JsonNode question = JsonNode::Parse(AESUtils::ToDecodeAndUnzip(body, key));
    MasterRegistries masters;
    UpdateMasters(masters, catalog.Master());
    const CardGeneratorFacade cards(masters, [] { return 0.0; });
    const JsonNode moves = ScoreMoves(*ReplayBattle(JsonNode::Parse(question["kifu"].Value()),
                                                    JsonNode::Parse(question["master_data"].Value())["board"], cards));
    if (moves.Count() == 0) throw std::invalid_argument("no move");
    return {.body = AESUtils::ToZipAndEncode(moves.Write(JsonScalars::Typed), key)};
  } catch (const std::exception& error) {
    return {400, JsonNode::Object({{"status", "parameter.invalid"}, {"message", error.what()}}).Write()};
  }
}

}  // namespace standin
