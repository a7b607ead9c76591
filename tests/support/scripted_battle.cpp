/*
 * Turns a script into two unshuffled decks and then plays it. The text is split into moves, and
 * each side's deck receives the cards of its own moves in their order, behind a leader without
 * skills. Cards carry as their Id the name the script uses, because Play hands that name to Put,
 * which searches the hand by Id.
 */
#include "tests/support/scripted_battle.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_builder.h"

namespace game {
namespace {

BattleCardPtr CardWith(const WrittenSkill& skill, const std::string& uqId) {
  SkillTexts texts;
  texts.Id = texts.GroupId = texts.Name = skill.Id;
  // With a single level, and Value equal to MaxValue below, the skill has no room to grow.
  texts.Level = texts.MaxLevel = 1;
  texts.Keep = skill.Keep;
  texts.Birth = skill.Birth;
  texts.Die = skill.Die;
  texts.Exec = skill.Exec;
  texts.Method = skill.Method;
  texts.CondSt = "DefaultCondition";
  texts.Cond = skill.Cond;
  texts.Value = texts.MaxValue = skill.Value;
  texts.Var = skill.Var;
  texts.Const = skill.Const;
  const auto definition = std::make_shared<ImmutableSkillModel>();
  Build(*definition, texts, uqId, true, nullptr);

  const BattleCardPtr card = SampleMaster().Card("c01", uqId);
  card->Override_Skill(definition, NullSkillDef::Instance());
  card->Id = skill.Id;
  return card;
}

// A card with this skill alone, or with both of the named card; any other name makes one without skills.
BattleCardPtr CardWith(const std::string& skill, const std::string& uqId, const std::vector<WrittenSkill>& written = {},
                       const ContentMaster& master = SampleMaster()) {
  for (const WrittenSkill& own : written) {
    if (own.Id == skill) return CardWith(own, uqId);
  }
  const BattleCardPtr plain = SampleMaster().Card("c01", uqId);
  const auto none = NullSkillDef::Instance();
  // A name with "_SC" is sought among the combo skills, any other among the primary ones; a card's
  // own id matches either way.
  const bool isCombo = Contains(skill, "_SC");
  for (const CardDTO* row : master.Registries().Cards.GetReferenceCardDTOs(2)) {
    const bool isCard = row->Id == skill;
    if (!isCard && (isCombo ? row->ComboSkillId : row->SkillId) != skill) continue;
    const BattleCardPtr card = master.Card(row->Id, uqId);
    // Named by a skill, the card keeps that one and loses the other; named by its id, it keeps
    // both.
    if (!isCard) card->Override_Skill(isCombo ? none : card->Skill_Primary, isCombo ? card->Skill_Secondary : none);
    // Equal strength for all, so that results depend on the skills and not on which card bears
    // them.
    card->HP = plain->HP;
    card->ATK = plain->ATK;
    card->Id = skill;
    return card;
  }
  // A misspelt name ends here too, and Put then throws, as no card in hand bears it.
  plain->Override_Skill(none, none);
  plain->Id = "x";
  return plain;
}

// The leader has no skill; then come the cards of the side's moves.
std::shared_ptr<BattleDeck> DeckFor(const std::vector<Move>& moves, std::size_t side,
                                    const std::vector<WrittenSkill>& written, const ContentMaster& master) {
  const auto uqId = [&](std::size_t place) { return (side == 0 ? "p" : "e") + NumberText(place, 2); };
  BattleCardList cards = {CardWith("x", uqId(1))};
  for (std::size_t i = 0; i < moves.size(); ++i) {
    // Sides alternate by index: of "a b c" the player gets a and c, the opponent b.
    const std::size_t owner = moves[i].StaysInHand() ? 0 : i % 2;
    if (owner != side || !moves[i].IsCard() || moves[i].card == "x") continue;
    // StaysInHand counts as 1 or 0 here, which cuts off the "+" if there is one. Numbers start at
    // 02, after the leader.
    cards.push_back(CardWith(moves[i].card.substr(moves[i].StaysInHand()), uqId(cards.size() + 1), written, master));
  }
  while (cards.size() < 16) cards.push_back(CardWith("x", uqId(cards.size() + 1)));
  auto deck = std::make_shared<BattleDeck>(1, "", std::move(cards));
  deck->Leader = deck->AllCards.front();
  deck->InitializeBackStage();
  return deck;
}

}  // namespace

Move::Move(const std::string& text) : card(text.substr(0, text.find('@'))) {
  // Column and row are one digit each: in "PS_S1@21" the card has 5 characters, so places 6 and 7
  // give 2 and 1. Without "@" the place stays empty.
  if (card.size() < text.size()) at = Location{text[card.size() + 1] - '0', text[card.size() + 2] - '0'};
}

std::vector<Move> Moves(const std::string& script) {
  std::vector<Move> moves;
  for (const std::string& move : Split(script, " ")) moves.emplace_back(move);
  return moves;
}

// The base is built before moves_, so both decks read the moves before they are moved away.
ScriptedBattle::ScriptedBattle(std::vector<Move> moves, const std::vector<WrittenSkill>& written,
                               const ContentMaster& master, const GameBoardModel& board)
    : TestBattle(Decks{DeckFor(moves, 0, written, master), DeckFor(moves, 1, written, master)}, board),
      moves_(std::move(moves)) {}

void ScriptedBattle::Play() {
  for (const Move& move : moves_) {
    if (move.card == "-") {
      Pass();
    } else if (move.card == "draw") {
      Draw();
    } else if (!move.StaysInHand()) {
      Put(move.card, move.at);
    }
  }
}

}  // namespace game
