// Who plays an online battle, and under which terms: what the start and result screens show and a snapshot keeps.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/battles/pvp_type.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/definitions/rewards/title_ids.h"

namespace game {

struct BattlePlayer {
  std::string ID{}, Name{};
  game::ClassMatchId ClassMatchId = game::ClassMatchId::UNKNOWN;
  bool IsNPC = false;  // a computer player of the server's
  std::string NpcDeckToken{};
  game::ClassRankId ClassRankId = game::ClassRankId::UNKNOWN, LastClassRankId = game::ClassRankId::UNKNOWN;
  game::EventTitleId EventTitleId = game::EventTitleId::UNKNOWN;
  std::shared_ptr<BattleDeck> Deck{};  // as it was built; the battle plays with a copy. Not stored
  game::DeckKind DeckKind = game::DeckKind::UNKNOWN;
  std::string TrialDeckId{};

  void Describe(Members& m);
};

// How one side stands in the battle's mode.
struct PvPStanding {
  int ContinuousWinCount = 0, Ranking = 0;
  int WinCount = 0, LoseCount = 0;  // in the glory mode
  std::string DemoAssetId{};        // of a campaign's opening

  void Describe(Members& m);
};

struct PvPRecord {
  bool IsHost = false;
  game::PvPType PvPType = game::PvPType::UNKNOWN;
  PvPReadyType PvPTypeDetail = PvPReadyType::UNKNOWN;
  BattlePlayer Player{}, Opponent{};
  PvPStanding Host{}, Guest{};
  double MatchingTimeSeconds = 0;
  std::string PvPEventBattleId{}, PvPGroup{}, TargetDate{}, TargetSeason{};
  std::string BlackHandicap{};     // the extra HP of the side that moves second
  std::string ForceInitiative{};   // "owner": the host moves first; another text: the guest; empty: the coin
  std::string SkillAdjustments{};  // that are in force, as JSON; empty for none
  bool IsEnemyDisconnected = false;

  bool IsOpponentNPC() const { return Opponent.IsNPC; }
  bool IsGloryMode() const { return PvPTypeDetail == PvPReadyType::GM; }
  bool IsSkarvel() const;
  const PvPStanding& PlayersStanding() const { return IsHost ? Host : Guest; }
  const PvPStanding& OpponentsStanding() const { return IsHost ? Guest : Host; }
  std::optional<bool> EnemyConnectionResult() const;  // whether he has dropped out; nothing for a computer player

  void InitializePvPType(PvPReadyType readyType);  // as a ready room names it
  void SetPvPType(std::string_view code);  // as the server does. Nothing for ""; raises a FormatError for no such type
  void SetDeckKind(DeckKind kind) { Player.DeckKind = Opponent.DeckKind = kind; }
  void AdaptToSkarvelRound3(const PvPStanding& player, const PvPStanding& opponent);  // nothing in other battles

  std::string ToString() const;  // for crash reports
  void Describe(Members& m);
};

}  // namespace game
