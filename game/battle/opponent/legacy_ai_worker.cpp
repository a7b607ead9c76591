/*
 * Finds a placement in three steps: a card by trial, a cell by chance among the preferred ones,
 * then the choices that go into the piece id. Everything happens on a private copy of the battle.
 * The trials change that copy, so each begins by restoring the state machine and two registries
 * from the members saved at construction. One random generator serves the whole search, so the
 * order of its calls decides the outcome for a given seed.
 */
#include "game/battle/opponent/legacy_ai_worker.h"

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/opponent/entry_scorer.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/battles/cell_kind.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Whether placing there might hurt `side`.
bool IsHarmful(const GameBoardCellModel& cell, Region side) {
  static const CellKind harmful[] = {CellKind("dmgB"), CellKind("dmgC")};
  const bool isOfKind = std::ranges::any_of(
      harmful, [&](const CellKind& kind) { return kind.IsMatchCellKind(cell.SpecialCellType().Accepts); });
  // The kind alone is not enough: a cell that belongs only to the other side passes as harmless.
  return isOfKind && (cell.SpecialCellOwner() == Region::BOTH || cell.SpecialCellOwner() == side);
}

// Only the cells that pass; all of them when none does.
template <class Test>
void Prefer(std::vector<Location>& cells, Test&& passes) {
  // The check comes first because erasing without it could empty the list, and ChooseCell must end
  // with at least one cell.
  if (std::ranges::any_of(cells, passes)) std::erase_if(cells, std::not_fn(passes));
}

}  // namespace

std::unique_ptr<GameMaster> CopyWithDecks(const GameMaster& gameMaster) {
  std::unique_ptr<GameMaster> copy = gameMaster.Clone();
  // The decks are held by shared pointers, so each is replaced by a copy of its own.
  copy->PlayersDeck = std::make_shared<BattleDeck>(*copy->PlayersDeck);
  copy->OpponentsDeck = std::make_shared<BattleDeck>(*copy->OpponentsDeck);
  return copy;
}

// Members are initialised in the order of their declaration, and gm_ must come first: all that
// follows reads from the copy. deck_ refers to a deck inside it, so the decks of gm_ must not be
// replaced later.
LegacyAIWorker::LegacyAIWorker(const GameMaster& gameMaster, bool hasCustomOrder, LegacyRandom random)
    : gm_(CopyWithDecks(gameMaster)),
      currentRegion_(gm_->CurrentRegion()),
      deck_(gm_->GetDeckByRegion(currentRegion_)),
      hasCustomOrder_(hasCustomOrder),
      random_(random),
      machine_(gm_->TStateMachine()),
      activity_(gm_->Model().SkillActivityRegistry),
      locations_(gm_->Model().SkillLocationRegistry) {}

// Defined here because the unique_ptr needs the complete GameMaster to delete it.
LegacyAIWorker::~LegacyAIWorker() = default;

PlaceCommand LegacyAIWorker::DoWork() {
  const BattleCardPtr card = ChooseCard();
  const Location cell = ChooseCell(*card);
  PlaceCommand command;
  command.Place(cell.Col, cell.Row, PieceId(*card), 0);
  return command;
}

BattleCardPtr LegacyAIWorker::ChooseCard() {
  // With a locked hand there is nothing to compare, so the one free card is taken without a trial.
  if (activity_.IsLockedBackStage(currentRegion_)) {
    const BattleCardList free = deck_.BackStage.Entries(activity_, currentRegion_);
    if (free.size() != 1) throw std::logic_error("a locked hand must leave one card free");
    return free.front();
  }

  const BattleCardList& hand = deck_.BackStage.AllEntries();
  if (hand.empty()) throw std::logic_error("the hand is empty");
  std::vector<float> scores;
  for (const BattleCardPtr& card : hand) scores.push_back(EntryScore(card));
  // Scores stand in the order of the hand, and the first maximum wins: 2, 5, 5 gives the second
  // card.
  return hand[std::ranges::max_element(scores) - scores.begin()];
}

// The card's skills enter the battle, but no piece comes onto the board.
float LegacyAIWorker::EntryScore(const BattleCardPtr& card) {
  BattleModel& model = gm_->Model();
  // Without this reset, skills from the previous card's trial would still be live and would colour
  // this one's score.
  model.TStateMachine = machine_;
  model.SkillActivityRegistry = activity_;
  model.SkillLocationRegistry = locations_;
  model.Registries.BackstageSenkiRegistry.Reset();

  const ISkillDef& skill = *card->Skill_Primary;
  float score = 0;
  try {
    const SkillDefList& waiting = machine_.Creating(Step::S3D);
    const auto own = std::ranges::find(waiting, skill.UqId, &ISkillDef::UqId);
    // A skill that waits to be created gets a location before the walk. As no piece is placed, {0,
    // 0} stands in for its cell.
    if (own != waiting.end()) model.SkillLocationRegistry.Register(**own, Location{0, 0});

    const FlipLineList noFlips;
    ModelVisitor mVisitor(gm_->VisitorSetup(currentRegion_, card, &noFlips,
                                            TraverseContext::SIMULATION | TraverseContext::PUTTING, false));
    RoutingVisitor routing(mVisitor, model.TStateMachine, Step::S3A, Step::END, true);
    model.TStateMachine.Traverse(routing);
    // The saved activity is passed, not the model's, which the walk may have changed.
    score = EntryScorer::Score(skill, routing, activity_);
  } catch (const std::exception& error) {  // the other cards still have their chance
    CrashReportHelper::LogException(error);
    // A failed trial counts as 0 and forgoes the bonus for the order, too.
    return 0;
  }

  constexpr int orderScore = 10;
  // Place 0 adds 160, place 1 adds 150, place 16 nothing. Steps of 10 are large beside the few
  // points of a single scoring rule, so the order mostly prevails. A negative index means no
  // place.
  if (hasCustomOrder_ && card->PutIndex >= 0) score += static_cast<float>((16 - card->PutIndex) * orderScore);
  return score;
}

Location LegacyAIWorker::ChooseCell(const BattleCard& card) {
  const GameBoardModel& board = gm_->Board();
  std::vector<Location> cells = board.PuttableCells(currentRegion_);
  if (cells.empty()) throw std::logic_error("there is no cell to place on");
  const bool isConfused = gm_->Model().Registries.ConfusionRegistry.IsConfusing(card.UqId);
  // At a tenth of the HP or less, harmful cells are avoided where possible. A confused card skips
  // this preference and the next.
  if (!isConfused && deck_.HPPercent() <= 0.1f) {
    Prefer(cells, [&](Location cell) { return !IsHarmful(board.GetCellByLocation(cell), currentRegion_); });
  }
  // Works on what the first preference left, so a harmful corner dropped there does not come back.
  if (!isConfused && card.Skill_Primary->Keep) {
    Prefer(cells, [&](Location cell) { return board.GetCellByLocation(cell).IsCorner; });
  }
  return cells[random_.Next(static_cast<int>(cells.size()))];
}

// The card with the choices that its skills leave to whoever places it.
std::string LegacyAIWorker::PieceId(const BattleCard& card) {
  RegistryFacade& registries = gm_->Model().Registries;
  PlaceCommandUqIdCreator pieceId(card.UqId);
  // Next(2) is drawn for every card, with twin or without, and always before the horoscope's
  // chance.
  pieceId.AddTwin(registries.TwinSkillSelectionRegistry.SelectChild(card, random_.Next(2)).second);
  if (registries.SoulRegistry.IsActivated(currentRegion_)) pieceId.AddSoul(false);
  const HoroscopeService& horoscope = registries.HoroscopeService;
  // With a leader skill the status is turned around in about half of the cases; otherwise the
  // piece id names none.
  if (horoscope.LeaderSkill(currentRegion_) && random_.NextDouble() < 0.5) {
    pieceId.AddHoroscopeStatus(Invert(horoscope.Status(currentRegion_)));
  }
  return pieceId.UqId;
}

}  // namespace game
