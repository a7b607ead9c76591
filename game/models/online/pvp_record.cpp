/*
 * Keeps the terms of an online battle consistent, from the code that names its kind to the
 * standings of both sides. The kind is held twice, in detail and as a coarse type derived from it,
 * and both are set together. Player and Opponent are seen from this client, whereas Host and Guest
 * are the same for both clients, and IsHost links the two views.
 */
#include "game/models/online/pvp_record.h"

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Several detailed kinds share one coarse type: CM, L1 and GM all become CLASS_MATCH. Practice is
// tested first, and a kind that no line names ends as UNKNOWN.
PvPType CoarseTypeOf(PvPReadyType type) {
  using enum PvPReadyType;
  if (PvPReadyDefinitionExtentions::IsPracticeBattle(type)) return PvPType::VS_FRIEND;
  if (type == CM || type == L1 || type == GM) return PvPType::CLASS_MATCH;
  if (type == CS || type == L3) return PvPType::COLOSSEUM;
  if (type == CP || type == L2) return PvPType::CUP;
  return type == CB ? PvPType::CB : type == RB ? PvPType::RB : PvPType::UNKNOWN;
}

std::string CardsOfSide(const BattlePlayer& side) {
  // A side may have no deck, and the report then shows an empty line for it.
  if (!side.Deck) return {};
  std::vector<std::string> cards;
  for (const BattleCardPtr& card : side.Deck->Cards) cards.push_back(card->UqId);
  return Format("id:{0} hp:{1} {2}", {NumberText(side.Deck->Id), NumberText(side.Deck->TotalHP), Join(cards, ",")});
}

}  // namespace

void BattlePlayer::Describe(Members& m) {
  m("ID", ID)("Name", Name)("ClassMatchId", ClassMatchId)("IsNPC", IsNPC)("ClassRankId", ClassRankId);
  m("LastClassRankId", LastClassRankId)("EventTitleId", EventTitleId)("DeckKind", DeckKind)("TrialDeckId", TrialDeckId);
}

void PvPStanding::Describe(Members& m) {
  m("ContinuousWinCount", ContinuousWinCount)("Ranking", Ranking)("WinCount", WinCount)("LoseCount", LoseCount);
  m("DemoAssetId", DemoAssetId);
}

bool PvPRecord::IsSkarvel() const {
  return PvPReadyDefinitionExtentions::IsSkarvelRound(PvPTypeDetail);
}

// Against a computer player the flag is not consulted, so callers must tell an empty answer from
// false.
std::optional<bool> PvPRecord::EnemyConnectionResult() const {
  return IsOpponentNPC() ? std::nullopt : std::optional(IsEnemyDisconnected);
}

void PvPRecord::InitializePvPType(PvPReadyType readyType) {
  PvPTypeDetail = readyType;
  PvPType = CoarseTypeOf(readyType);
}

// An empty code leaves the record as it was. An unknown one throws before anything is written, so
// the old type survives then as well.
void PvPRecord::SetPvPType(std::string_view code) {
  if (code.empty()) return;
  const auto readyType = EnumNamed<PvPReadyType>(code);
  if (!readyType) throw FormatError(Format("\"{0}\" is no kind of online battle.", {code}));
  InitializePvPType(*readyType);
  // These two overrides must follow InitializePvPType, which would otherwise overwrite them. L3
  // thus ends as RB when it comes through here, but as COLOSSEUM when InitializePvPType is called
  // directly.
  if (readyType == PvPReadyType::L3) PvPType = game::PvPType::RB;
  if (readyType == PvPReadyType::SLEEPING) PvPType = game::PvPType::VS_FRIEND;
}

void PvPRecord::AdaptToSkarvelRound3(const PvPStanding& player, const PvPStanding& opponent) {
  if (PvPTypeDetail != PvPReadyType::L3) return;
  // Translates the client's view into host and guest: on the guest's client, player goes to Guest
  // and opponent to Host. The pairs hold copies made before the first write, so passing this
  // record's own Host and Guest still yields their old values.
  for (const auto& [to, from] : {std::pair(&Host, IsHost ? player : opponent), {&Guest, IsHost ? opponent : player}}) {
    // Only these two values are taken over; wins, losses and DemoAssetId stay as they are.
    to->ContinuousWinCount = from.ContinuousWinCount;
    to->Ranking = from.Ranking;
  }
}

std::string PvPRecord::ToString() const {
  return Format(
      "----------- PvP ---------------\nisHost: {0}\nplayerID: {1}\nopponentID: {2}\npvpType: {3} / {4}\n\n"
      "<<<<<<< playersDeck >>>>>>>\n{5}\n<<<<<<< opponentDeck >>>>>>>\n{6}",
      {IsHost ? "True" : "False", Player.ID, Opponent.ID, EnumName(PvPType), EnumName(PvPTypeDetail),
       CardsOfSide(Player), CardsOfSide(Opponent)});
}

void PvPRecord::Describe(Members& m) {
  m("IsHost", IsHost)("PvPType", PvPType)("PvPTypeDetail", PvPTypeDetail)("Player", Player)("Opponent", Opponent);
  m("Host", Host)("Guest", Guest)("PvPEventBattleId", PvPEventBattleId)("PvPGroup", PvPGroup);
  m("TargetDate", TargetDate)("TargetSeason", TargetSeason)("BlackHandicap", BlackHandicap);
  m("IsEnemyDisconnected", IsEnemyDisconnected);
}

}  // namespace game
