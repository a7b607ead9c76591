/*
 * Takes snapshots of the two sides and their hands from the game state, to which choices and the
 * results of trial placements are added later. CardSkillLocationInfo::Of reduces a trial to a
 * short description; the side passes it to its filled slots, and each card there passes it on to
 * its draws. A card or draw takes it only when the uqid matches. Cards are named by the index that
 * the deck record gives for their uqid.
 */
#include "game/battle/record/status_records.h"

#include <algorithm>

#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/deck_record.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Chooses by player or opponent, not by host or guest; the callers that build both sides pass
// isHost and its opposite. The chosen deck must be set.
const BattleDeck& DeckOf(const GameMaster& gameMaster, bool isPlayer) {
  return isPlayer ? *gameMaster.PlayersDeck : *gameMaster.OpponentsDeck;
}

std::vector<CardIndex> IndicesOf(const std::vector<std::string>& uqIds, const BattleDeckRecord& deck) {
  std::vector<CardIndex> indices;
  for (const std::string& uqId : uqIds) indices.push_back(deck.GetCardIndentifier(uqId));
  return indices;
}

template <class T>
void Optional(Members& m, std::string_view name, std::vector<T>& list) {
  m(name, list, !list.empty());
}

}  // namespace

std::optional<CardSkillLocationInfo> CardSkillLocationInfo::Of(const ModelVisitor& trial, bool isTwinSecond) {
  // Without this step the skill does not start, and the function returns before it touches the
  // card or FLines.
  if (!trial.Path.Contains(Step::S4C)) return {};
  CardSkillLocationInfo info{trial.TurnCount, trial.Card->UqId, trial.TurnRegion, trial.FLines->Head()->Location(),
                             isTwinSecond};
  // Combos follow the order of InvokedComboLoc. A location with no card among those cells adds
  // nothing.
  for (const game::Location location : trial.InvokedComboLoc) {
    for (const GameBoardCellModel& cell : trial.FilledCell_BeforePutPiece) {
      if (cell.Location() == location && cell.HasCard()) info.Combos.push_back(cell.Card()->UqId);
    }
  }
  return info;
}

// --- choices

void BattleBackStageSelectingTwinChildRecord::Describe(Members& m) {
  m("ms", Time)("s", Skill);
}
void BattleBackStageSelectingConsumeSoulRecord::Describe(Members& m) {
  m("ms", Time)("cn", Consume);
}
void BattleBackStageSelectingRedrawTargetRecord::Describe(Members& m) {
  m("ms", Time)("si", SlotIndex);
}
void BattleBackStageSelectingElementRecord::Describe(Members& m) {
  m("ms", Time)("e", Element);
}
void BattleBackStageSelectingHoroscopeStatusRecord::Describe(Members& m) {
  m("ms", Time)("s", Status);
}

void BattleBackStageSelectingCardRecord::Describe(Members& m) {
  m("ms", Time)("ci", Chara);
  Optional(m, "t", Twin);
  Optional(m, "sp", Soul);
  Optional(m, "rd", Redraw);
  Optional(m, "el", Element);
  Optional(m, "h", Horoscope);
}

// --- the hand

void BattleBackStageCardSkillEnableRecord::Describe(Members& m) {
  m("x", X)("y", Y);
}
void BattleBackStageCardComboEnableRecord::Describe(Members& m) {
  m("x", X)("y", Y)("ci", Chara);
}
void BattleCurseRecord::Describe(Members& m) {
  m("ci", Chara)("sow", SourceOwner)("sch", SourceChara);
}

void DrawTotal::SetCardSkillLocationInfo(const CardSkillLocationInfo& info, const BattleDeckRecord& deck) {
  if (UqId != info.CardUqId) return;
  const auto& [col, row] = info.Location;
  (info.IsTwinSecond ? SkillEnable_b : SkillEnable).push_back({col, row});
  // Either half of a twin skill replaces this one list, whereas the card record keeps a growing
  // list for each half.
  if (!info.Combos.empty()) ComboEnable = {{col, row, IndicesOf(info.Combos, deck)}};  // only the last one stays
}

void DrawTotal::Describe(Members& m) {
  // A time of -1 means that none was set and is left out; 0 is written.
  m("ms", Time, Time != -1)("ci", Chara);
  Optional(m, "se", SkillEnable);
  Optional(m, "seb", SkillEnable_b);
  Optional(m, "ce", ComboEnable);
  m("_uqid_", UqId);
}

BattleBackStageCardRecord::BattleBackStageCardRecord(const BattleCard& card, const BattleDeckRecord& deck)
    : Chara(deck.GetCardIndentifier(card.UqId)), UqId(card.UqId) {}

void BattleBackStageCardRecord::AddDrawTotal(const BattleCard& card, const BattleDeckRecord& deck) {
  // The type is qualified because the member DrawTotal hides its name here.
  game::DrawTotal& total = DrawTotal.emplace_back();
  total.Chara = deck.GetCardIndentifier(card.UqId);
  total.UqId = card.UqId;
}

void BattleBackStageCardRecord::SetTime(int time) {
  Time = time;
  // Reaches only the draws added so far. A later AddDrawTotal starts at -1 again, so the time has
  // to be set after the last draw.
  for (game::DrawTotal& total : DrawTotal) total.Time = time;
}

void BattleBackStageCardRecord::SetSelectingCard(const BattleDeckRecord& deck, const std::string& uqId, int time) {
  BattleBackStageSelectingCardRecord& selection = SelectingCard.emplace_back();
  selection.Time = time;
  selection.Chara = deck.GetCardIndentifier(uqId);
}

BattleBackStageSelectingCardRecord& BattleBackStageCardRecord::LastSelection() {
  // With no selection yet, an entry without a card is made to hold the choice. The reference is
  // good until SelectingCard grows again.
  return SelectingCard.empty() ? SelectingCard.emplace_back() : SelectingCard.back();
}

void BattleBackStageCardRecord::SetCardSkillLocationInfo(const CardSkillLocationInfo& info,
                                                         const BattleDeckRecord& deck) {
  // The draws come before the return because they can hold other cards than this record's own.
  // With A and B drawn and A as the record's card, info on B fills only B's draw, while info on A
  // fills A's draw and the lists below.
  for (game::DrawTotal& total : DrawTotal) total.SetCardSkillLocationInfo(info, deck);
  if (UqId != info.CardUqId) return;
  const auto& [col, row] = info.Location;
  (info.IsTwinSecond ? SkillEnable_b : SkillEnable).push_back({col, row});
  if (info.Combos.empty()) return;
  (info.IsTwinSecond ? ComboEnable_b : ComboEnable).push_back({col, row, IndicesOf(info.Combos, deck)});
}

void BattleBackStageCardRecord::Describe(Members& m) {
  m("ms", Time, Time != -1)("ci", Chara);
  Optional(m, "sel", SelectingCard);
  Optional(m, "se", SkillEnable);
  Optional(m, "ce", ComboEnable);
  Optional(m, "seb", SkillEnable_b);
  Optional(m, "ceb", ComboEnable_b);
  Optional(m, "l", Lock);
  Optional(m, "con", Confused);
  Optional(m, "cur", Curse);
  // CurseDefence is written only beside a curse. Pressure is negative, so the test is for not 0
  // rather than above 0.
  m("curde", CurseDefence, !Curse.empty() && !CurseDefence.empty())("pre", Pressure, Pressure != 0);
  Optional(m, "dt", DrawTotal);
  m("_uqid_", UqId);
}

// --- the sides

void BattlePlayStartMana::Describe(Members& m) {
  m("w", White)("b", Black);
}

void BattleElementStatusRecord::Describe(Members& m) {
  m("b", Ao)("r", Aka)("g", Midori).Computed("HasData", HasData());
}

BattlePlayerStatusRecord::BattlePlayerStatusRecord(const GameMaster& gameMaster, bool isPlayer,
                                                   const BattleDeckRecord& deckRecord) {
  const BattleDeck& deck = DeckOf(gameMaster, isPlayer);
  // The iterator moves on only at a filled slot. With slots 0 and 2 filled, the first entry goes
  // to slot 0 and the second to slot 2. This relies on the entries being the cards of the filled
  // slots, in slot order.
  auto card = deck.BackStage.AllEntries().begin();
  for (std::size_t slot = 0; slot < BackStage.size(); ++slot) {
    if (deck.BackStage.Slots()[slot]) BackStage[slot].emplace(**card++, deckRecord);
  }
  // Extra HP is part of Hp but is not added to MaxHp, so Hp can be the larger of the two.
  Hp = deck.CurrentHP + deck.CurrentExtraHp();
  MaxHp = deck.TotalHP;

  const Region region = deck.Region;
  for (const GameBoardCellModel& cell : gameMaster.Board().AllCells()) {
    if (cell.Region() != region) continue;
    ++Count;
    const Tribe tribe = cell.CardTribe();
    // A comparison adds 1 or 0. A piece of any other tribe shows in Count alone.
    GodCount += tribe == Tribe::GOD;
    EvilCount += tribe == Tribe::DEMON;
    DragonCount += tribe == Tribe::DRAGON;
  }

  const RegistryFacade& registries = gameMaster.Model().Registries;
  Mana.White = registries.ManaRegistry.Count(region, ManaColor::White);
  Mana.Black = registries.ManaRegistry.Count(region, ManaColor::Black);
  SpiritualPower = registries.SpiritualPower.CurrentPower(region);
  Barrier = registries.BarrierService.GetTotalBarrier(region);
  for (ElementalZoneType element : registries.ElementalZoneService.AcuiredElement(region)) {
    Element.Ao += element == ElementalZoneType::Ao;
    Element.Aka += element == ElementalZoneType::Aka;
    Element.Midori += element == ElementalZoneType::Midori;
  }
}

void BattlePlayerStatusRecord::SetUnregisterdOrder(const OrderRegistry& orders) {
  if (!orders.IsRegistered) return;
  // Keeps the orders of ALL that are not invoked yet: if ALL were binary 111 and the invoked ones
  // 010, open would be 101.
  const int open = static_cast<int>(OrderType::ALL) & ~static_cast<int>(orders.InvokedOrder);
  UnachievedOrder = ToList(static_cast<OrderType>(open));
}

void BattlePlayerStatusRecord::SetCardSkillLocationInfo(const CardSkillLocationInfo& info,
                                                        const BattleDeckRecord& deck) {
  for (auto& card : BackStage) {
    if (card) card->SetCardSkillLocationInfo(info, deck);
  }
}

void BattlePlayerStatusRecord::Describe(Members& m) {
  m("b", BackStage)("hp", Hp)("mhp", MaxHp)("cnt", Count)("gcnt", GodCount)("ecnt", EvilCount)("dcnt", DragonCount);
  // One colour above 0 is enough to write both, so the other may appear as 0.
  m("m", Mana, Mana.White > 0 || Mana.Black > 0)("sp", SpiritualPower, SpiritualPower > 0);
  m("rb", Barrier, Barrier > 0)("elem", Element, Element.HasData());
  Optional(m, "od", UnachievedOrder);
}

void BattleStatusRecord::Describe(Members& m) {
  m("h", Host)("g", Guest);
}

BattlePlayerSetStatusRecord::BattlePlayerSetStatusRecord(const GameMaster& gameMaster, bool isPlayer) {
  const BattleDeck& deck = DeckOf(gameMaster, isPlayer);
  // The same sum as in BattlePlayerStatusRecord; a change to one belongs in the other too, or the
  // two HP values no longer compare.
  Hp = deck.CurrentHP + deck.CurrentExtraHp();
  Barrier = gameMaster.Model().Registries.BarrierService.GetTotalBarrier(deck.Region);
}

void BattlePlayerSetStatusRecord::Describe(Members& m) {
  m("hp", Hp)("rb", Barrier, Barrier > 0);
}

void BattleSetStatusRecord::Describe(Members& m) {
  m("h", Host)("g", Guest);
}

void BattleFireWall::Describe(Members& m) {
  m("ci", Chara)("d", Damage);
}

}  // namespace game
