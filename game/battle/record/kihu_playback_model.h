// A recorded online game that is being watched: the rules play it again, and this tells what the record says.
//
// The host and the guest are the two players as the record names them. One of them is viewed, which makes him "the
// player" of the battle.
#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/battle/record/kihu_playback_api.h"
#include "game/battle/record/kihu_playback_log.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/definitions/skills/skill_adjust.h"

namespace game {

class BattleEnvironment;

enum class PvPPlayer { UNKNOWN = 0, HOST = 1, GUEST = 2 };
NAMED_ENUM(PlaybackMode, PvP = 0, PvE = 1);

// The record does not say what the replay has to do. The text is for the player.
class KihuPlaybackIssue : public std::runtime_error {
 public:
  explicit KihuPlaybackIssue(std::string_view battleNo);
};

// How the versus screens get to know the two players.
class IPlaybackVersus {
 public:
  struct Player {
    std::string Name;
    std::string ClassMatchId;  // as the server names them
    std::string LastClassRankId;
    game::DeckKind DeckKind;
  };
  struct CupStanding {
    int ContinuousWins;
    int Ranking;
  };

  virtual ~IPlaybackVersus() = default;
  virtual void Initialize(PvPReadyType type, const Player& player, const Player& opponent) = 0;
  virtual void SetCupBattleInfo(CupStanding host, CupStanding guest) = 0;
  virtual void SetGloryModeBattleInfo(int hostWins, int hostLosses, int guestWins, int guestLosses) = 0;
};

class KihuPlaybackModel {
 public:
  // --- the request, which the viewing screen fills
  game::PlaybackAPIIn PlaybackAPIIn;
  game::PvPReadyType PvPType = game::PvPReadyType::UNKNOWN;

  // --- the answer
  struct Surroundings {
    BattleEnvironment& Environment;  // becomes that of the record
    IPlaybackVersus& Versus;
    std::string_view ServerTime;  // for crash reports
    double Random;                // from 0 to 1: decides who is viewed when the viewer has voted for nobody
    bool UseGaya;                 // the device's setting
  };
  void Register(PlaybackAPIOut apiOut, const Surroundings& surroundings);

  JsonNode Kihu;  // the game record
  PlaybackAPIOut ApiOut;
  bool HasHostInitiative = false;
  std::string BoardId;
  std::string StageAssetId;
  bool IsTower = false;
  PvPPlayer FirstViewPlayer = PvPPlayer::UNKNOWN;  // who is viewed
  PlaybackMode Mode = PlaybackMode::PvP;
  bool UseGaya = false;  // the crowd is heard
  bool IsQuit = false;
  KihuPlaybackLog Log;

  // --- about the record
  std::string_view BattleNo() const { return Kihu["start"]["no"].Value(); }
  std::string_view HostId() const { return Kihu["start"]["huid"].Value(); }
  std::string_view GuestId() const { return Kihu["start"]["guid"].Value(); }
  std::string Info() const;
  int GetMajorVersion() const;  // 0: not known
  std::span<const JsonNode> StampRecords() const { return Kihu["bs"].Items(); }
  bool IsPvPPlayBack() const { return Mode == PlaybackMode::PvP; }
  bool UseGuestView() const { return FirstViewPlayer == PvPPlayer::GUEST; }
  bool IsOwnerHost() const { return ApiOut.Owner["user_id"].Value() == HostId(); }
  bool HasPlayerInitiative() const;
  bool IsHostTurn(int turnCount) const { return (turnCount % 2 != 0) == HasHostInitiative; }
  bool IsPlayersTurn(int turnCount) const { return IsHostTurn(turnCount) != UseGuestView(); }
  std::string_view GetOwnerStr(bool isHost) const;  // of the host's or the guest's deck
  std::string_view GetTurnOwner(int turnCount, bool forDeck) const;

  // --- its turns. What is not there is a missing node, but the last two raise a KihuPlaybackIssue.
  const JsonNode& GetBattleRecord(int turnCount) const;
  const JsonNode& GetStatusRecord(int turnCount) const { return GetBattleRecord(turnCount)["sta"]; }
  const JsonNode& GetDrawRecord(int turnCount) const { return GetBattleRecord(turnCount)["dr"]; }
  const JsonNode& GetSetRecord(int turnCount) const { return GetBattleRecord(turnCount)["set"]; }
  const JsonNode& GetResultRecord(int turnCount) const { return GetBattleRecord(turnCount)["re"]; }
  const JsonNode& SelectingCardRecord(int turnCount) const { return GetDrawRecord(turnCount)["sel"]; }
  const JsonNode& GetPutpieceRecord(int turnCount) const;
  std::string_view GetPutCharaIndentifier(int turnCount) const;

  // --- its cards
  std::span<const JsonNode> GetDeck(bool isHost) const { return Kihu["deck"][GetOwnerStr(isHost)].Items(); }
  std::vector<JsonNode> GetDeckInDrawOrder(bool isHost) const;  // which old records do not list them in
  std::vector<JsonNode> GetBattles(bool isHost) const;          // the turns of that side
  std::string_view CharaIndentifierToUqid(std::string_view charaIndentifier) const;
  static int IdentifierToIndex(std::string_view identifier);

  // --- the players
  struct AudienceInitializeData {
    int VoteTotalCount = 0;
    int Vote30SecondsCount = 0;
  };
  const JsonNode& GetBlackUser() const;  // who moved first
  const JsonNode& GetWhiteUser() const;
  AudienceInitializeData BlackVote() const { return CreateVoteData(GetBlackUser()); }
  AudienceInitializeData WhiteVote() const { return CreateVoteData(GetWhiteUser()); }
  static AudienceInitializeData CreateVoteData(const JsonNode& user);
  JsonNode GetWinner() const;  // with "initiative" and "deck_leader_card" in addition
  static DeckKind GetDeckKind(PvPReadyType pvpType);

  // --- what the record changes in the battle
  SkillAdjustCollection SkillAdjusts;  // the badges that were in force
  void SetupExtraHp(GameMaster& gameMaster) const;

 private:
  const JsonNode& GetLeader(const JsonNode& user) const;
  JsonNode ConvertStampJson() const;
  void ShowPlayers(IPlaybackVersus& versus) const;

  std::string extraHp_;
};

// Whoever moved first in the record does so again, and decks are as long as they were.
class KihuPlaybackGameInitiative final : public IGameInitiative {
 public:
  explicit KihuPlaybackGameInitiative(const KihuPlaybackModel& model) : model_(model) {}  // outlives this
  bool DecideAttackFirst() override { return model_.HasPlayerInitiative(); }

 private:
  const KihuPlaybackModel& model_;
};

class KihuPlaybackBattleConstant final : public IBattleConstant {
 public:
  explicit KihuPlaybackBattleConstant(const KihuPlaybackModel& model) : model_(model) {}  // outlives this
  int DECK_CAPACITY(bool isPlayersDeck) const override {
    return !model_.IsPvPPlayBack() && isPlayersDeck && !model_.IsTower ? 17 : 16;
  }

 private:
  const KihuPlaybackModel& model_;
};

}  // namespace game
