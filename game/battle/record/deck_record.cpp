/*
 * Lists both sides' cards for a game record and maps the uqids of the battle to identifiers by
 * position. The constructor fills the decks, the cards that skills can generate and the index of
 * each side. AddGenerativeCardIndex adds cards as they come into play, and the lookups then
 * resolve a uqid directly or after ValidateUqId has cut its endings. Positions in the lists are
 * what identifiers refer to, so the lists must not be reordered once the index is built.
 */
#include "game/battle/record/deck_record.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/text.h"
#include "game/battle/board/cell.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/start_record.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/desire_service.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/senki.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// A missing skill and a null skill both give -1, the value by which Describe tells that there is
// no level to show.
int LevelOf(const std::shared_ptr<ISkillDef>& skill) {
  return skill && !skill->IsNull() ? skill->Level : -1;
}

// The cards that skills of the cards can bring into play, one of each id.
std::vector<BattleCardRecord> GenerativeCards(const BattleCardList& cards, const MasterUqidRegistry* uqids) {
  std::vector<BattleCardRecord> records;
  const auto add = [&](const ICard& card) {
    // The first card of an id stays and later ones are dropped. Its place in this list becomes the
    // Position of its identifier, so the order of the walk matters.
    if (std::ranges::find(records, card.Id, &BattleCardRecord::CharaId) == records.end())
      records.emplace_back(card, uqids);
  };
  const auto summons = [](const std::shared_ptr<ISkillDef>& skill) {
    return skill && skill->Type == SkillType::SUMMON;
  };
  for (const BattleCardPtr& card : cards) {
    // Such a card contributes its whole list of generated cards, and its secondary skill is not
    // looked at.
    if (card->Skill_Primary && card->Skill_Primary->IsMetamorphosisRoot) {
      for (const auto& generated : card->Skill_Primary->GenerativeCards) add(*generated);
      continue;
    }
    for (const auto& skill : {card->Skill_Primary, card->Skill_Secondary}) {
      if (!summons(skill)) continue;
      // A summoning skill without a card of its own stands for a copy of the card that has it. The
      // break lets a card contribute through one skill at most, the primary one first.
      add(skill->Summon ? *skill->Summon : *card);
      break;
    }
  }
  return records;
}

std::vector<BattleCardRecord> DeckCards(const BattleCardList& cards, const MasterUqidRegistry* uqids) {
  std::vector<BattleCardRecord> records;
  for (const BattleCardPtr& card : cards) records.emplace_back(*card, uqids);
  return records;
}

BattleCardList SortedByUqId(BattleCardList cards) {
  std::ranges::stable_sort(cards, NameOrder(), &BattleCard::UqId);
  return cards;
}

}  // namespace

// The "_conv" ending is handled alone and returns at once. The other endings are cut one after the
// other, each test looking at what the previous cut has left, so the order of these steps matters
// for a uqid with several endings.
std::string ValidateUqId(std::string_view uqId) {
  if (Contains(uqId, "_conv")) return Replace(uqId, "_conv", "");
  std::string owner(uqId);
  if (HasSengekiPostfix(owner)) owner = TrimSengekiSkillUqIDPostfix(owner);
  if (IsGeneratedByElement(owner)) owner = TrimElementGeneratedPostfix(owner);
  if (IsDesireChild(owner)) owner = TrimDesireChildSkillUqIDPostfix(owner);
  return SkillUtils::TrimCompositeSkillUqIDPostfix(owner);
}

// Without a registry the uqid of the battle also serves as the master uqid.
BattleCardRecord::BattleCardRecord(const ICard& card, const MasterUqidRegistry* uqids)
    : UqId(card.UqId),
      CharaId(card.Id),
      Level(card.Level),
      ATK(card.ATK),
      HP(card.HP),
      SkillLevel(LevelOf(card.Skill_Primary)),
      ComboLevel(LevelOf(card.Skill_Secondary)),
      MasterUqId(uqids ? uqids->CanvertToMasterUqid(card.UqId) : card.UqId) {}

void BattleCardRecord::Describe(Members& m) {
  m("uid2", UqId)("id", CharaId)("l", Level)("atk", ATK)("hp", HP);
  m("sl", SkillLevel, SkillLevel >= 0)("cl", ComboLevel, ComboLevel >= 0)("uid", MasterUqId);
}

BattleDeckRecord::BattleDeckRecord(const GameMaster& gameMaster, const BattleRecordInfo& info,
                                   const MasterUqidRegistry* uqids)
    : Badge(info.Badge), isHost_(info.IsHost) {
  const BattleCardList& players = gameMaster.PlayersDeck->AllCards;
  // The player's deck is sorted in PvP and otherwise keeps its own order, while the opponent's is
  // sorted in both cases. This order decides the positions in the identifiers.
  const BattleCardList player = info.IsPvP ? SortedByUqId(players) : players;
  const BattleCardList enemy = SortedByUqId(gameMaster.OpponentsDeck->AllCards);

  const auto fill = [&](const BattleCardList& cards, bool isHost, Side& side) {
    std::vector<BattleCardRecord>& deck = isHost ? Host : Guest;
    std::vector<BattleCardRecord>& generative = isHost ? HostGenerative : GuestGenerative;
    deck = DeckCards(cards, uqids);
    generative = GenerativeCards(cards, uqids);
    // One counter for each entry of the generative list, at the same position.
    // AddGenerativeCardIndex relies on the equal lengths.
    side.copies.assign(generative.size(), 0);
    const auto type = isHost ? BattleRecordsCardIdentifierType::HOST_DECK : BattleRecordsCardIdentifierType::GUEST_DECK;
    for (std::size_t i = 0; i < deck.size(); ++i) {
      // try_emplace leaves an existing entry alone and reports it. Two cards with one uqid could
      // not be told apart in the record, so the constructor gives up.
      const bool isNew = side.indices.try_emplace(deck[i].UqId, type, static_cast<std::int16_t>(i)).second;
      if (!isNew) throw std::invalid_argument("two cards of a deck have the uqid " + deck[i].UqId);
    }
  };
  fill(player, isHost_, player_);
  fill(enemy, !isHost_, enemy_);
  if (info.Helper) Helper.emplace(*info.Helper, uqids);
}

// The player's side is searched first, so it wins if both sides know the uqid. The pointer leads
// into the map and belongs to it.
const BattleRecordsCardIdentifier* BattleDeckRecord::Find(const std::string& uqId) const {
  for (const Side* side : {&player_, &enemy_}) {
    if (const auto found = side->indices.find(uqId); found != side->indices.end()) return &found->second;
  }
  return nullptr;
}

CardIndex BattleDeckRecord::GetCardIndentifier(const std::string& uqId) const {
  const BattleRecordsCardIdentifier* found = Find(uqId);  // most often the uqid is the card's own
  if (!found) found = Find(ValidateUqId(uqId));
  return found ? CardIndex(*found) : CardIndex();
}

bool BattleDeckRecord::IsCardHost(const std::string& uqId) const {
  // True when the side on which the card is found is the host. A uqid unknown to the player's
  // index counts as the opponent's: if the player is the guest, false equals false and the result
  // is true.
  return player_.indices.contains(ValidateUqId(uqId)) == isHost_;
}

std::optional<std::string> BattleDeckRecord::CardTextOn(const GameBoardCellModel& cell) const {
  return cell.HasCard() ? CardText(GetCardIndentifier(cell.Card()->UqId)) : "-1";
}

void BattleDeckRecord::AddGenerativeCardIndex(const std::string& cardId, const std::string& uqId, bool isPlayersCard) {
  // The player's card is the host's if the player is the host, and the opponent's card is if the
  // player is not.
  const bool isHost = isPlayersCard == isHost_;
  Side& side = isPlayersCard ? player_ : enemy_;
  const std::vector<BattleCardRecord>& generative = isHost ? HostGenerative : GuestGenerative;
  const auto card = std::ranges::find(generative, cardId, &BattleCardRecord::CharaId);
  if (card == generative.end()) throw std::out_of_range("no skill of the deck generates the card " + cardId);

  const auto position = card - generative.begin();
  // The first card of an id to appear gets copy 0, the next one copy 1.
  const int copy = side.copies[position]++;
  // Stored under the trimmed uqid, which is the form that the second lookup in GetCardIndentifier
  // asks for. A uqid that is already listed keeps its first identifier.
  side.indices.try_emplace(
      ValidateUqId(uqId),
      isHost ? BattleRecordsCardIdentifierType::HOST_GENERATIVE : BattleRecordsCardIdentifierType::GUEST_GENERATIVE,
      static_cast<std::int16_t>(position), static_cast<std::int16_t>(copy));
}

std::vector<CardIndex> BattleDeckRecord::SortedIndices(const std::vector<std::string>& uqIds) const {
  std::vector<CardIndex> indices;
  for (const std::string& uqId : uqIds) indices.push_back(GetCardIndentifier(uqId));
  // Unknown cards compare as empty texts, and the stable sort leaves them in the order in which
  // they were given.
  std::ranges::stable_sort(indices, NameOrder(),
                           [](const CardIndex& index) { return index ? StoredText(*index) : std::string(); });
  return indices;
}

void BattleDeckRecord::Side::Describe(Members& m) {
  m("Indices", indices)("Copies", copies);
}

void BattleDeckRecord::Describe(Members& m) {
  m("h", Host)("hs", HostGenerative, !HostGenerative.empty());
  m("g", Guest)("gs", GuestGenerative, !GuestGenerative.empty());
  m("_helper_", Helper)("sa", Badge, !Badge.empty());
  // The indices and copy counters are described along with the cards, since a default-constructed
  // deck has nothing else from which to resolve uqids.
  m("_player_", player_)("_enemy_", enemy_)("_isHost_", isHost_);
}

}  // namespace game
