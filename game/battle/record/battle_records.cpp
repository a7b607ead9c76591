/*
 * Builds the record of a battle while it is played. Initializing clears the old record and creates
 * one of the two start forms; a draw or pass then opens a turn, and the placement or pass
 * completes it. Steps in between write into the last turn, and writes that had to wait are run at
 * the start of the next put or post-pass call. Steps that go through Turn() throw when no turn
 * exists, whereas the players' choices are dropped quietly. Host and guest are fixed sides of the
 * record, so the local player's data is placed by isHost_.
 */
#include "game/battle/record/battle_records.h"

#include <stdexcept>

#include "engine/base/record_text.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Records of one player's battles have names of their own for the members of the deck.
std::string_view PvENames(const std::type_info& owner, std::string_view name) {
  // Only the deck's own members are renamed, as the same short names may mean something else in
  // other records. The helper can become "h" because the deck's "h" has become "u".
  if (owner != typeid(BattleDeckRecord)) return name;
  constexpr std::pair<std::string_view, std::string_view> Names[] = {
      {"h", "u"}, {"hs", "us"}, {"g", "e"}, {"gs", "es"}, {"_helper_", "h"}};
  for (const auto& [online, own] : Names) {
    if (name == online) return own;
  }
  return name;
}

}  // namespace

// The clock is kept by reference and must outlive the record. startTime_ has to stay declared
// before turnStartTime_, which is initialized from it.
BattleRecords::BattleRecords(std::string applicationVersion, const Clock& clock)
    : applicationVersion_(std::move(applicationVersion)),
      clock_(clock),
      startTime_(clock.UnixTime()),
      turnStartTime_(startTime_) {}

std::string BattleRecords::WriteJson(const void* record, const ValueType& type, bool isPvP) {
  return WriteRecord(record, type, isPvP ? nullptr : PvENames);
}

// --- life

void BattleRecords::Restart(const GameMaster& gameMaster, const BattleRecordInfo& info,
                            const MasterUqidRegistry* uqids) {
  // Clearing both forms ensures that at most one is set, which IsPvP and Start rely on. The two
  // start times are not touched here; they have setters of their own.
  StartPvP.reset();
  StartPvE.reset();
  Battle.clear();
  WinUserId.reset();
  BattleStamps.clear();
  Clear = 0;
  TraverseEndCallBacks.clear();
  skillCandidate_.reset();
  Deck.emplace(gameMaster, info, uqids);
  playersRegion_ = gameMaster.PlayersRegion();
  isHost_ = info.IsHost;
}

void BattleRecords::InitializePvP(const GameMaster& gameMaster, const BattleRecordInfo& info,
                                  const MasterUqidRegistry* uqids) {
  // Has to precede the emplace, because it resets both start forms.
  Restart(gameMaster, info, uqids);
  StartPvP.emplace(applicationVersion_, gameMaster, info);
}

void BattleRecords::InitializePvE(const GameMaster& gameMaster, const BattleRecordInfo& info,
                                  const MasterUqidRegistry* uqids) {
  Restart(gameMaster, info, uqids);
  StartPvE.emplace(applicationVersion_, gameMaster, info);
}

BattleStartRecordBase* BattleRecords::Start() {
  if (StartPvP) return &*StartPvP;
  return StartPvE ? &*StartPvE : nullptr;
}

// Drops fractions: a clock at 7500.8 and a time of 5000 give 2500.
int BattleRecords::Since(double time) const {
  return static_cast<int>(clock_.UnixTime() - time);
}
void BattleRecords::SetStartTime() {
  startTime_ = clock_.UnixTime();
}
void BattleRecords::SetTurnStartTime() {
  turnStartTime_ = clock_.UnixTime();
}
int BattleRecords::GetTurnStartTime() const {
  return Since(turnStartTime_);
}

void BattleRecords::SetBattleNo(std::string_view battleNO) {
  if (BattleStartRecordBase* start = Start()) start->BattleNo = battleNO;
}

void BattleRecords::SetTryCount(int tryCount) {
  if (StartPvE) StartPvE->TryCount = tryCount;
}

void BattleRecords::SetGameResult(const GameMaster& gameMaster) {
  const BattleResult result = gameMaster.Battle->Result;
  // Needs a started record: with neither form set, value() throws.
  WinUserId = StartPvP ? StartPvP->GetWinUserId(isHost_, result) : StartPvE.value().GetWinUserId(result);
  // Any result that is neither a win, a clear nor a loss leaves 0.
  Clear = gameMaster.Battle->IsWinOrClear() ? 1 : result == BattleResult::LOSE ? -1 : 0;
}

void BattleRecords::AddStamp(bool isHost, std::string_view id) {
  const BattleTurnRecord* turn = LastTurn();
  // A stamp sent before the first turn is filed under turn 1 at time 0.
  BattleStamps.push_back({isHost ? "h" : "g", turn ? turn->Turn : 1, std::string(id), turn ? GetTurnStartTime() : 0});
}
void BattleRecords::SetPlayerChat(std::string_view id) {
  AddStamp(isHost_, id);
}
void BattleRecords::SetOpponentChat(std::string_view id) {
  AddStamp(!isHost_, id);
}

// --- around the engine's walks

BattleTurnRecord& BattleRecords::Turn() {
  if (Battle.empty()) throw std::logic_error("the record has no turn yet");
  return *Battle.back();
}

void BattleRecords::OpenTurn(const GameMaster& gameMaster) {
  TraverseEndCallBacks.clear();  // left by an action that failed
  // The last argument is the turn's offset from the start of the battle: 61000 - 1000 = 60000.
  // SetTurnStartTime must therefore run before the turn is opened, or the turn gets the previous
  // one's offset.
  Battle.push_back(std::make_unique<BattleTurnRecord>(gameMaster, Deck.value(), isHost_,
                                                      static_cast<int>(turnStartTime_ - startTime_)));
}

void BattleRecords::DoTraverseEndCallBack(ModelVisitor& mVisitor) {
  // The list is emptied before its writes run, so a write that registers another cannot disturb
  // this loop; the new one waits for the next call.
  for (const auto& write : std::exchange(TraverseEndCallBacks, {})) write(mVisitor);
}

void BattleRecords::SetPreDrawSituation(const GameMaster& gameMaster) {
  OpenTurn(gameMaster);
}

void BattleRecords::SetPrePutSituation(const GameMaster& gameMaster, ModelVisitor& mVisitor) {
  // Pending writes go first, so they land before the situation is taken. No turn is opened here:
  // the draw must have done that, or Turn() throws.
  DoTraverseEndCallBack(mVisitor);
  Turn().SetPrePutSituation(gameMaster, mVisitor, *Deck);
}

void BattleRecords::SetPostPutSituation(const GameMaster& gameMaster, ModelVisitor& mVisitor, Location location,
                                        int time) {
  DoTraverseEndCallBack(mVisitor);
  Turn().SetPostPutSituation(gameMaster, mVisitor, location, *Deck, time);
  ProcessBuffAndDebuffSkills(mVisitor);
  // Taken out of the member as it is used, so that it cannot be credited to a later placement as
  // well.
  if (const SkillRecordPtr candidate = std::exchange(skillCandidate_, nullptr)) {
    Turn().Set.ProcessSkillCandidate(candidate);
  }
}

void BattleRecords::SetPrePassSituation(const GameMaster& gameMaster) {
  // A pass opens its turn itself, so Passed marks the new turn and not the one before.
  OpenTurn(gameMaster);
  Turn().Set.Passed = true;
}

void BattleRecords::SetPostPassSituation(ModelVisitor& mVisitor) {
  DoTraverseEndCallBack(mVisitor);
  Turn().SetPostPassSituation(mVisitor, *Deck);
}

void BattleRecords::SetCardSkillLocationInfo(const CardSkillLocationInfo& info) {
  BattleTurnRecord* turn = LastTurn();
  if (!turn || turn->Turn != info.Turn || turn->IsClosed()) return;
  // The comparison tells whether the info concerns the host's side. For a player who is the guest,
  // the own region gives true == false, hence false, and the opponent's region gives false ==
  // false, hence true.
  turn->SetCardSkillLocationInfo(info, (info.Region == playersRegion_) == isHost_, *Deck);
}

// --- what players chose

int BattleRecords::SetSelectCardSituation(const std::string& cardUqId, std::optional<int> time) {
  // The time is worked out and returned even when there is no turn to write it to.
  const int at = time.value_or(GetTurnStartTime());
  if (BattleTurnRecord* turn = LastTurn()) turn->DrawRecord().SetSelectingCard(*Deck, cardUqId, at);
  return at;
}

// The choices below belong to the card selected last, so a card selection has to come first;
// without a draw record they are dropped.
BattleBackStageSelectingCardRecord* BattleRecords::Selection() {
  BattleTurnRecord* turn = LastTurn();
  return turn && turn->Draw ? &turn->Draw->LastSelection() : nullptr;
}

int BattleRecords::SetSelectTwinChildSituation(std::string_view twinChildId, std::optional<int> time) {
  const int at = time.value_or(GetTurnStartTime());
  // Appended, not replaced, so a changed mind leaves both choices with their times. The methods
  // below do the same.
  if (auto* selection = Selection()) selection->Twin.push_back({at, std::string(twinChildId)});
  return at;
}

int BattleRecords::SetSelectConsumeSoulSituation(bool isConsume3, std::optional<int> time) {
  const int at = time.value_or(GetTurnStartTime());
  if (auto* selection = Selection()) selection->Soul.push_back({at, isConsume3 ? 3 : 1});
  return at;
}

int BattleRecords::SetSelectRedrawTargetSituation(int slotIndex, std::optional<int> time) {
  const int at = time.value_or(GetTurnStartTime());
  if (auto* selection = Selection()) selection->Redraw.push_back({at, slotIndex});
  return at;
}

int BattleRecords::SetElementSelectSituation(ElementalZoneType element, std::optional<int> time) {
  const int at = time.value_or(GetTurnStartTime());
  if (auto* selection = Selection()) selection->Element.push_back({at, std::string(ToElementRecordString(element))});
  return at;
}

int BattleRecords::SetSelectHoroscopeStatusSituation(HoroscopeStatus status, std::optional<int> time) {
  const int at = time.value_or(GetTurnStartTime());
  if (auto* selection = Selection()) selection->Horoscope.push_back({at, std::string(ToSingleString(status))});
  return at;
}

// --- what steps did

void BattleRecords::SetDrawnCard(const BattleCardPtr& card) {
  Turn().DrawnCards.push_back(card);
  // Counted from the start of the battle, unlike the times of choices, which count from the start
  // of the turn.
  Turn().DrawTime = Since(startTime_);
}

void BattleRecords::SetClockBombResult(const ModelVisitor& mVisitor) {
  Turn().ClockBombResult = BattleResultRecord::OfClockBombs(mVisitor, Turn());
}

void BattleRecords::SetQuestionCellResult(Location location, const SpecialCell& special) {
  Turn().Set.QuestionCell = {location, &special};
}

void BattleRecords::SetUnregisterdOrder(const ModelVisitor& mVisitor) {
  const auto& orders = mVisitor.Registries.OrderRegistry;
  // Of() takes true for the host. A guest's own orders thus go to Of(false) and the opponent's to
  // Of(true).
  Turn().Status.Of(isHost_).SetUnregisterdOrder(orders(mVisitor.PlayersRegion));
  Turn().Status.Of(!isHost_).SetUnregisterdOrder(orders(mVisitor.OpponentsRegion));
}

void BattleRecords::SetIced(const ModelVisitor& mVisitor) {
  const std::vector<IceInfo>& iced = mVisitor.SkillLocationRegistry.GetAllIcedPiece();
  if (iced.empty()) return;
  for (const GameBoardCellModel& cell : mVisitor.Board.AllCells()) {
    // Only iced cells on the side whose turn it is are recorded, in the order of the board and not
    // of the ice list.
    if (cell.Region() != mVisitor.TurnRegion) continue;
    const auto ice = std::ranges::find(iced, cell.Location(), &IceInfo::Location);
    if (ice == iced.end()) continue;
    Turn().Freeze.push_back({cell.Col(), cell.Row(), ice->Time, Deck->CardTextOn(cell)});
  }
}

void BattleRecords::SetFirewallDamage(const ModelVisitor& mVisitor) {
  const auto burning = [&](Region side) {
    std::vector<BattleFireWall> walls;
    for (const GameBoardCellModel* cell :
         SkillUtils::GetBurningCell(mVisitor, side, side, SkillInvokeContext::TURN_END)) {
      if (!cell->HasCard()) continue;
      // The heat rate of the cell for this side serves as the index into HeatDamage, so each wall
      // holds the damage of its own cell. Burning cells without a card have been skipped.
      walls.push_back(
          {Deck->GetCardIndentifier(cell->Card()->UqId), mVisitor.HeatDamage[static_cast<int>(cell->HeatRate(side))]});
    }
    return walls;
  };
  // Both lists are assigned whole, so a second call in the same turn replaces the first result.
  Turn().FireHost = burning(isHost_ ? mVisitor.PlayersRegion : mVisitor.OpponentsRegion);
  Turn().FireGuest = burning(isHost_ ? mVisitor.OpponentsRegion : mVisitor.PlayersRegion);
}

void BattleRecords::Describe(Members& m) {
  const bool isRecord = m.IsRecord();  // there both forms have one name, and only one is there
  const bool hasStarted = Start() != nullptr;
  m("start", StartPvP)(isRecord ? "start" : "_startPvE_", StartPvE)("deck", Deck)("battle", Battle, hasStarted);
  m("winUid", WinUserId)("bs", BattleStamps, !BattleStamps.empty())("clear", Clear);
  // The working state that is needed to go on with the record. The application version, the clock
  // and the waiting writes are not described, so they do not travel with it.
  m("_sc_", skillCandidate_)("_pr_", playersRegion_)("_isHost_", isHost_)("_st_", startTime_)("_tst_", turnStartTime_);
}

}  // namespace game
