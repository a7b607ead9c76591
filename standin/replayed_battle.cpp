/*
 * Rebuilds a battle from its JSON record and checks it along the way. The constructor of Replay
 * makes both decks, a GameMaster and the starting state; Play then walks the recorded turns, and
 * each turn is first compared with the state that the rules have reached and only then played. A
 * turn passes, or it draws and, where a card is named, places it. The first difference in turn
 * number, HP or piece count ends everything with std::invalid_argument, so a battle that is
 * returned has agreed with the record at the start of each turn.
 */
#include "standin/replayed_battle.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/place_command.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/record/card_identifier.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/gimmic.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card_generator.h"

namespace standin {
namespace {

constexpr TraverseContext CONTEXT = TraverseContext::NORMAL;

// A helper makes the player's deck one longer.
struct RecordedConstant final : IBattleConstant {
  // Both capacities are the sizes of the decks as the record lists them, so they are filled in
  // only after DeckOf has built both.
  int DECK_CAPACITY(bool isPlayersDeck) const override { return isPlayersDeck ? player : opponent; }
  int player = 0, opponent = 0;
};

// Gives `otherwise` for a text that does not read as an int, so a malformed number is not reported
// here but acts like a missing one.
int NumberAt(const JsonNode& node, std::string_view key, int otherwise) {
  return TryReadNumber<int>(node[key].Value()).value_or(otherwise);
}

// Its cards in the order in which they are drawn, with the uqids on which chance depends.
std::shared_ptr<BattleDeck> DeckOf(const JsonNode& listed, const CardGeneratorFacade& generator) {
  BattleCardList cards;
  for (const JsonNode& card : listed.Items()) {
    cards.push_back(generator.CreateBattleCard({.CardId = std::string(card["id"].Value()),
                                                .UqId = std::string(card["uid2"].Value()),
                                                .Level = NumberAt(card, "l", 1),
                                                .SkillLevelPrimary = NumberAt(card, "sl", 0),
                                                .SkillLevelSecondary = NumberAt(card, "cl", 0),
                                                .Hp = NumberAt(card, "hp", -1),
                                                .Attack = NumberAt(card, "atk", -1)}));
  }
  // Has to come before front(), which is undefined on an empty list.
  if (cards.empty()) throw std::invalid_argument("a deck without cards");
  // Copied out first, because the next call moves `cards` away.
  const std::string leader = cards.front()->UqId;
  auto deck = std::make_shared<BattleDeck>(1, leader, std::move(cards));
  deck->InitializeBackStage();
  return deck;
}

// Good for one battle: it keeps references into the record, which must outlive it, and Play hands
// its GameMaster over.
class Replay {
 public:
  Replay(const JsonNode& record, const JsonNode& board, const CardGeneratorFacade& cards)
      : start_(record["start"]),
        decks_(record["deck"]),
        turns_(record["battle"].Items()),
        isOnline_(start_.Has("huid")) {
    // The constructor reads turns_[0] below for the HP at the start.
    if (turns_.empty()) throw std::invalid_argument("no turn");
    const auto host = DeckOf(decks_[ListOf(true)], cards), guest = DeckOf(decks_[ListOf(false)], cards);
    const auto constant = std::make_shared<RecordedConstant>();
    constant->player = static_cast<int>(host->Cards.size());
    constant->opponent = static_cast<int>(guest->Cards.size());
    const auto battle = std::make_shared<Battle>();
    battle->BattleNO = start_["no"].Value();
    battle->WaveID = NumberAt(start_, "wavid", 1);

    battle_ = std::make_unique<GameMaster>(battle, GameMaster::Services{constant, nullptr, nullptr, nullptr});
    battle_->Initialize(host, guest, GameBoardModel(board));
    // Online the record names who begins by id, which is compared with the host's; otherwise it
    // says directly whether the player does.
    battle_->SetPlayerInitiative(isOnline_ ? start_["pre"].Value() == start_["huid"].Value()
                                           : start_["pre"].Value() == "true");
    battle_->SetDeckRegion();
    // Goes before the HP is set below, which subtracts the extra HP. The record tells the sum of
    // both: with 12000 told and 2000 of them extra, CurrentHP becomes 10000, and Compare adds the
    // two up to 12000 again.
    ExtraHP::ApplyToDeck(*battle_, start_["exhp"].Value());
    if (!isOnline_) Gimmic::SetupGimmicModels(*battle_);
    // The waves before may have cost some.
    host->CurrentHP = NumberAt(turns_[0]["sta"]["h"], "hp", host->CurrentHP) - host->CurrentExtraHp();
    guest->CurrentHP = NumberAt(turns_[0]["sta"]["g"], "hp", guest->CurrentHP) - guest->CurrentExtraHp();
  }

  // Can be called once, since it moves battle_ out at the end.
  std::unique_ptr<GameMaster> Play() {
    for (const JsonNode& turn : turns_) {
      // The record tells the state before the turn's action, so this has to precede the pass or
      // the draw.
      Compare(turn);
      if (!turn.Has("set")) {
        battle_->Pass(CONTEXT);
        continue;
      }
      const JsonNode& placement = turn["set"];
      // The side comes from the replayed battle, not from the record, and is kept for the draw and
      // the placement of this turn.
      const Region side = battle_->CurrentRegion();
      // Set before the draw and the placement, so that both happen under the recorded sky. Without
      // a text the status stays as the rules have it.
      if (const std::string_view sky = placement["hs"].Value(); !sky.empty()) {
        battle_->Model().Registries.HoroscopeService.ForceSetHoroscopeStatus(
            side, sky == "d" ? HoroscopeStatus::DIURNAL : HoroscopeStatus::NOCTURNAL);
      }
      battle_->Draw(side, CONTEXT);
      // A turn with "set" but no "ci" stops after its draw, as the record's last one does.
      if (placement.Has("ci")) Place(side, turn);
    }
    return std::move(battle_);
  }

 private:
  void Compare(const JsonNode& turn) const {
    // A missing "hp" or "cnt" counts as 0 and so matches only a deck that really has 0.
    const auto isAsTold = [&](const BattleDeck& deck, const JsonNode& told) {
      return deck.CurrentHP + deck.CurrentExtraHp() == NumberAt(told, "hp", 0) &&
             battle_->Board().CountPieces(deck.Region) == NumberAt(told, "cnt", 0);
    };
    // The states are under "h" and "g" in both kinds of record, unlike the deck lists, whose names
    // ListOf chooses.
    const JsonNode& status = turn["sta"];
    if (battle_->TurnCount != NumberAt(turn, "tNo", 0) || !isAsTold(*battle_->PlayersDeck, status["h"]) ||
        !isAsTold(*battle_->OpponentsDeck, status["g"]))
      throw std::invalid_argument("the rules come to another turn " + std::string(turn["tNo"].Value()));
  }

  void Place(Region side, const JsonNode& turn) {
    const JsonNode &placement = turn["set"], &skill = placement["s"];
    BattleRecordsCardIdentifier index;
    ReadStoredText(placement["ci"].Value(), index);
    // Generated cards have a list of their own, named with an added "s": for the host "hs" online
    // and "us" otherwise.
    const JsonNode& listed = decks_[ListOf(index.IsHost()) + (index.IsGenerated() ? "s" : "")];
    const std::string_view uqId = listed[static_cast<std::size_t>(index.Position)]["uid2"].Value();
    // The position only leads to the uqId; the card itself is then sought by that among those of
    // the side whose turn it is.
    const BattleCardPtr card = battle_->GetBackStage(side).GetCardByUqId(uqId);
    if (!card) throw std::invalid_argument("a placed card that is not in the hand");

    // Gathers the recorded choices in one uqId, which RegisterChoices takes below before the piece
    // is put.
    PlaceCommandUqIdCreator piece(card->UqId);
    if (IsTwinSkill(*card->Skill_Primary)) piece.AddTwin(skill["s"].Value());
    if (NumberAt(placement, "cs", 0) == 3) piece.AddSoul(true);
    std::vector<int> slots;
    for (const JsonNode& drawn : skill["alt"]["redraw"].Items()) slots.push_back(NumberAt(drawn, "i", -1));
    piece.AddRedraw(slots);
    // Only the last selection counts, and in it the last element: "r" gives Aka, "g" gives Midori
    // and any other text Ao.
    if (const auto chosen = turn["dr"]["sel"].Items(); !chosen.empty() && !chosen.back()["el"].Items().empty()) {
      const std::string_view element = chosen.back()["el"].Items().back()["e"].Value();
      piece.AddElementTranfer(element == "r"   ? ElementalZoneType::Aka
                              : element == "g" ? ElementalZoneType::Midori
                                               : ElementalZoneType::Ao);
    }
    battle_->PutPiece(side, RegisterChoices(*battle_, side, piece.UqId),
                      {NumberAt(placement, "x", -1), NumberAt(placement, "y", -1)}, CONTEXT, 0);
  }

  std::string ListOf(bool isHost) const { return isOnline_ ? (isHost ? "h" : "g") : isHost ? "u" : "e"; }

  // The order matters: members are initialized as declared, and isOnline_ is read from start_.
  const JsonNode &start_, &decks_;
  const std::span<const JsonNode> turns_;
  const bool isOnline_;
  std::unique_ptr<GameMaster> battle_;
};

}  // namespace

std::unique_ptr<GameMaster> ReplayBattle(const JsonNode& record, const JsonNode& board,
                                         const CardGeneratorFacade& cards) {
  return Replay(record, board, cards).Play();
}

}  // namespace standin
