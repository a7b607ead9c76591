// Effects that move cards: between cells, into hands, out of the cemetery and onto the board.
#include <algorithm>

#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/flip_counter.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// The card that stood there before this placement.
BattleCardPtr CardBefore(const ModelVisitor& mVisitor, std::optional<Location> location) {
  // Searches the cells as they were filled before the piece was put, so a card is found even if
  // the board has changed since. A missing location matches no cell and gives null.
  for (const GameBoardCellModel& cell : mVisitor.FilledCell_BeforePutPiece) {
    if (cell.Location() == location) return cell.Card();
  }
  return nullptr;
}

// A piece has come to an iced cell: the ice closes again, over its skills, too.
void FreezeAgain(const GameBoardCellModel& cell, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  // The time must be read before the ice is removed, since the new ice takes it over. A time of 0
  // or less means that there is nothing to renew.
  const int time = mVisitor.SkillLocationRegistry.GetIceTime(cell);
  if (time <= 0) return;
  mVisitor.SkillLocationRegistry.RemoveIce(cell.Location());
  // The ice is laid in the name of the side opposite to the cell's present one, so the card must
  // be registered on the cell before this is called.
  mVisitor.SkillLocationRegistry.SetIce(mVisitor, machine, cell.Location(), BattleUtils::Invert(cell.Region()), time);
}

// The side that moves its pieces in the other side's turn.
PlayerType OtherPlayer(const ModelVisitor& mVisitor) {
  return mVisitor.IsPlayersTurn() ? PlayerType::OPPONENT : PlayerType::PLAYER;
}

// The piece jumps to a cell that the method offers, or its skills die.
class Escape final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::ESCAPE; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    const std::optional<Location> from = mVisitor.GetSkillLocation(*skill);
    const BattleCardPtr card = CardBefore(mVisitor, from);
    // Without a card from before the placement, or with a method that is not one of the two
    // pickers, nothing happens at all: no swap is recorded and no skill changes its state.
    if (!card || (method.Name() != "PiecePicker" && method.Name() != "AdvancedPiecePicker")) return;

    CellList cells = method.Cells(mVisitor, *skill, {});
    std::erase_if(cells, [&](const GameBoardCellModel* cell) {  // where another one has escaped to
      return std::ranges::any_of(mVisitor.SwapList_ESC,
                                 [&](const SwapInfo& swap) { return swap.targetLocation == cell->Location(); });
    });
    // Nowhere to go: the swap is still recorded, without a target, and the skills on the old cell
    // are marked dead. The location is sure to exist here, because a card was found by it.
    if (cells.empty()) {
      mVisitor.SwapList_ESC.push_back({from, std::nullopt, skill, skill, {}});
      return SkillUtils::UpdateDeadOrAliveAt(*from, stateMachine, true, mVisitor);
    }

    const RandomSeed seed = mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary());
    // One cell is drawn by the seed of this skill from those that are left.
    const Location to = ChooseSeeded(seed.Seed, cells, 1).front()->Location();
    // This goes by cell, so it has to run while the skills are still registered at the old one;
    // the registry moves them further down.
    SkillUtils::UpdateDeadOrAliveAt(*from, stateMachine, false, mVisitor);
    mVisitor.SwapList_ESC.push_back({from, to, skill, skill, {}});
    GameBoardCellModel& target = mVisitor.Board.GetCellByLocation(to);
    // Leaves the old cell empty. The card itself is held by the local pointer and survives this.
    mVisitor.Board.GetCellByLocation(*from).RegisterCard(nullptr);
    target.RegisterCard(card);
    mVisitor.SkillLocationRegistry.Move(*card, to);
    // If the old cell counts as the last placed one, the new cell is given to take over from it.
    mVisitor.FlipCounter.OverwriteLastPlacedLocation(OtherPlayer(mVisitor), *from, to);
    FreezeAgain(target, mVisitor, stateMachine);
    // The card stands on the board again, so it must not be listed among the lost ones as well.
    mVisitor.RemoveFromCemetery(card);
  }
};

// The piece takes the place of one that is being flipped, and is lost instead of it.
class ScapeGoat final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::SCAPEGOAT; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    if (!mVisitor.FlippedCell || !mVisitor.FlippedCell->HasCard()) return;  // nobody to stand in for
    const GameBoardCellModel& flipped = *mVisitor.FlippedCell;
    // Card and location are kept apart from the cell, since the steps below go on to change the
    // board and its registries.
    const BattleCardPtr saved = flipped.Card();
    const Location there = flipped.Location();
    // Throws if the skill has no location; a scapegoat must stand on the board.
    const Location here = mVisitor.GetSkillLocation(*skill).value();

    mVisitor.SwapList_SG.push_back({here, there, skill, SkillOf(*saved, stateMachine), saved->UqId});
    // The last flag but one decides: the skills on the goat's cell die, those on the flipped cell
    // live on. Both calls go by cell and must come before the registry is changed.
    SkillUtils::UpdateDeadOrAliveAt(here, stateMachine, true, mVisitor);
    SkillUtils::UpdateDeadOrAliveAt(there, stateMachine, false, mVisitor);
    SkillUtils::ChangeStartedSkillCondition(stateMachine, there, mVisitor);
    // The goat's skills must leave the cell before those of the saved card move in. The other way
    // round, clearing the cell would take the newcomers with it.
    mVisitor.SkillLocationRegistry.UnRegister(here);
    mVisitor.SkillLocationRegistry.Move(*saved, here);
    mVisitor.FlipCounter.OverwriteLastPlacedLocation(OtherPlayer(mVisitor), there, here);
    // Ice follows the saved card. It is laid after the move, so that it covers the skills that now
    // belong to this cell.
    if (mVisitor.FlippedCell_IceCount > 0) {
      mVisitor.SkillLocationRegistry.SetIce(mVisitor, stateMachine, here, BattleUtils::Invert(flipped.Region()),
                                            mVisitor.FlippedCell_IceCount);
    }

    // The goat is taken from the cells before the placement, and can be null if it was not there
    // yet.
    const BattleCardPtr goat = CardBefore(mVisitor, here);
    for (GameBoardCellModel& cell : mVisitor.Board.FilledCells_AtTurnStart) {
      if (cell.Location() == there) cell.RegisterCard(goat);  // as if it had stood there all along
    }
    mVisitor.Board.GetCellByLocation(here).RegisterCard(saved);
    // The two cards change places in the cemetery, too: the saved one leaves and the goat goes in,
    // on the side of its skill.
    mVisitor.RemoveFromCemetery(saved);
    if (goat) mVisitor.AddToCemetery(goat, skill->Region());
  }

 private:
  static SkillPtr SkillOf(const BattleCard& card, const TurnStateMachine& stateMachine) {
    const std::string& uqId = card.Skill_Primary->UqId;
    // A composite child carries a longer id that contains the one of the card's primary skill, so
    // it is matched by a part of the text. Other skills must match exactly. The first match wins,
    // and without one the swap records null.
    const auto found = std::ranges::find_if(stateMachine.AllSkills, [&](const SkillPtr& skill) {
      return skill->IsPrimary() &&
             (skill->UqId() == uqId || (skill->IsCompositeChild() && skill->UqId().find(uqId) != std::string::npos));
    });
    return found == stateMachine.AllSkills.end() ? nullptr : *found;
  }
};

// A copy of the card goes back into a hand.
class Bounce final : public SkillEffect {
 public:
  explicit Bounce(const JsonNode& param) : type_(Parse<game::BounceType>("bounce", param, game::BounceType::None)) {}

  SkillType Type() const override { return SkillType::BOUNCE; }
  game::BounceType BounceType() const override { return type_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    // A simulation must leave the decks alone, so it ends before anything is looked up.
    if (mVisitor.IsSimulation()) return;
    // Decks know the card by its plain id, without the postfix of composite skills.
    const std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId());
    const auto deckOf = [&](Region side) -> BattleDeck& {
      return side == mVisitor.TurnRegion ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
    };
    // A card may have changed sides. It is looked up in the deck of the side it came from, but the
    // copy goes to the hand of the side that its skill belongs to now.
    const BattleCardPtr original =
        deckOf(mVisitor.Registries.Cemetery.GetOriginalRegion(uqId, skill->Region())).GetCardByUqId(uqId);
    if (!original) throw std::logic_error("no card " + uqId + " to bounce");
    BackStage& hand = deckOf(skill->Region()).BackStage;
    const bool isCombo = type_ == game::BounceType::Combo;
    // Checked before anything is changed, so a failure leaves hand and cemetery as they were.
    if (!hand.CanBounce(isCombo)) throw std::logic_error("no room in the hand to bounce " + uqId);

    const BattleCardPtr card = original->Clone();
    // The copy has to fight for the side that receives it. A card may lack one of the two skills.
    for (const auto& definition : {card->Skill_Primary, card->Skill_Secondary}) {
      if (definition) definition->SetRegion(skill->Region());
    }
    // Only a flipped card is taken out of the cemetery; other kinds of bounce leave the cemetery
    // alone.
    if (type_ == game::BounceType::Flip) mVisitor.RemoveFromCemetery(card);
    hand.Bounce(card, isCombo);
    // The fourth value is true for a combo in the player's turn and for any other kind in the
    // opponent's turn.
    mVisitor.BounceInfos.push_back({mVisitor.GetSkillLocation(*skill), skill,
                                    SkillUtils::GetCompositeBrotherSkills(stateMachine, *skill),
                                    isCombo == mVisitor.IsPlayersTurn(), type_});
  }

 private:
  game::BounceType type_;
};

class Revival final : public SkillEffect {
 public:
  // Without "piece_long2" the amount is 0 and nothing is revived; the target defaults to the
  // enemy.
  explicit Revival(const JsonNode& param)
      : target_(Parse<SkillTarget>("target", param, SkillTarget::ENEMY)),
        tribe_(Parse<Tribe>("tribe", param, Tribe::ALL)),
        amount_(Parse<int>("piece_long2", param, 0)) {}

  SkillType Type() const override { return SkillType::REVIVAL; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    if (target_ == SkillTarget::UNKNOWN || amount_ <= 0) return;
    // SELF and ENEMY are seen from the side whose turn it is, not from the skill's region. Any
    // target besides these two opens both cemeteries.
    const Region side = target_ == SkillTarget::SELF    ? mVisitor.TurnRegion
                        : target_ == SkillTarget::ENEMY ? BattleUtils::Invert(mVisitor.TurnRegion)
                                                        : Region::BOTH;
    BattleCardList cards = mVisitor.GetCemetery(side, true);
    // Drops cards of other tribes, unless all tribes are allowed, and cards whose primary skill is
    // a dragon blood, whatever their tribe.
    std::erase_if(cards, [&](const BattleCardPtr& card) {
      return (tribe_ != Tribe::ALL && tribe_ != card->Tribe) ||
             (card->Skill_Primary && IsDragonBlood(*card->Skill_Primary));
    });
    if (cards.empty()) return;
    CellList cells = method.Cells(mVisitor, *skill, {});
    if (cells.empty()) return;

    // The scarcest of the three sets the limit: an amount of 3 with five cards and two cells
    // revives 2. This also keeps the index below within both lists.
    const std::size_t amount = std::min({static_cast<std::size_t>(amount_), cards.size(), cells.size()});
    LegacyRandom random(mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary()).Seed);
    cards = InDrawnOrder(random, cards);  // both draw from the same numbers, the cards first
    cells = InDrawnOrder(random, cells);
    for (std::size_t i = 0; i < amount; ++i) {
      // Cards and cells are paired by their drawn order. The method hands out cells that cannot be
      // changed, so the one on the board is fetched by its location.
      mVisitor.Revival(mVisitor.Board.GetCellByLocation(cells[i]->Location()), cards[i], stateMachine);
    }
  }

 private:
  SkillTarget target_;
  Tribe tribe_;
  int amount_;
};

class Summon final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::SUMMON; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    CellList taken;  // by summons of this action
    for (const GenerativeInfo& info : mVisitor.SummonInfos) taken.push_back(info.TargetCell);
    // The cells are picked once, before the loop, with those of earlier summons handed in. Entries
    // added in the loop do not change this choice.
    for (const GameBoardCellModel* chosen : method.Cells(mVisitor, *skill, taken)) {
      GameBoardCellModel& cell = mVisitor.Board.GetCellByLocation(chosen->Location());
      GenerativeInfo info =
          mVisitor.Registries.SummonsRegistory.Summon(skill->UqId(), cell, skill, mVisitor, &stateMachine);
      // The card has to stand on the cell before the ice is renewed, as FreezeAgain reads the
      // cell.
      cell.RegisterCard(info.Generated);
      FreezeAgain(cell, mVisitor, OriginalMachine(mVisitor, stateMachine));
      if (mVisitor.IsPlayersTurn()) mVisitor.AddGenerativeForKPI(info, mVisitor.TurnCount);
      // Moved away last, because the lines above still read it. Later summons of this action find
      // the cell taken through this entry.
      mVisitor.SummonInfos.push_back(std::move(info));
    }
  }
};

// Draws a card for each one that was given back before the placement.
class Redraw final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::REDRAW; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    // Drawing changes the deck, which a simulation must not do.
    if (mVisitor.IsSimulation()) return;
    const std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId());
    RedrawTargetRegistry& targets = mVisitor.Registries.RedrawTargetRegistry;
    // Just the number of slots matters: three slots mean three attempts to draw. Without an entry
    // nothing is drawn.
    if (const auto slots = targets.GetRedrawTargetSlots(uqId)) {
      for (std::size_t i = 0; i < slots->size(); ++i) {
        const BattleCardPtr card = mVisitor.Deck_self->RemoveThenDrawOne();
        // The deck may have nothing to give; the remaining slots are tried all the same.
        if (!card) continue;
        // The drawn card is new to this action, so its skills must be made known to the machine.
        stateMachine.RegisterSkill(card->Skill_Primary, mVisitor.SkillLocationRegistry);
        stateMachine.RegisterSkill(card->Skill_Secondary, mVisitor.SkillLocationRegistry);
      }
    }
    // The entry goes away even if nothing was drawn, so the same slots cannot be used for a second
    // redraw.
    targets.Unregister(uqId);
  }
};

// Brings the half that is chosen onto the board.
class Twin final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::TWIN; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    const TwinSkillModel* twin = skill->SkillDef()->AsTwin();
    if (!twin) return;
    // The registry returns a reference, while the machine needs the shared pointer. The address
    // tells which half it is, and anything that is not the first counts as the second.
    const ISkillDef& chosen = mVisitor.Registries.TwinSkillSelectionRegistry.GetCurrentTwinChild(*twin);
    const SkillDefPtr child = &chosen == twin->TwinChild_First.get() ? twin->TwinChild_First : twin->TwinChild_Second;
    // The half takes over the cell of the twin. This comes before the machine is told of it, so
    // that its location is already known by then.
    if (const auto location = mVisitor.GetSkillLocation(*skill)) {
      mVisitor.SkillLocationRegistry.Register(*child, *location);
    }
    // The half of a primary twin is registered like any skill, that of a secondary one as a skill
    // created in step S4E.
    if (skill->IsPrimary()) {
      stateMachine.RegisterSkill(child, mVisitor.SkillLocationRegistry);
    } else {
      stateMachine.RegisterCreatingSkill(Step::S4E, child);
    }
  }
};

}  // namespace

std::span<const EffectClass> MovementEffects() {
  // Static, because the caller receives a view of these rows and not a copy.
  static constexpr EffectClass Rows[] = {
      EffectNamed<Escape>("Escape"),   EffectNamed<ScapeGoat>("ScapeGoat"), EffectNamed<Bounce>("Bounce"),
      EffectNamed<Revival>("Revival"), EffectNamed<Summon>("Summon"),       EffectNamed<Redraw>("Redraw"),
      EffectNamed<Twin>("Twin"),
  };
  return Rows;
}

}  // namespace game
