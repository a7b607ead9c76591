/*
 * Turns a running battle and its surroundings into one sealed text and back. RecordSnapshoot
 * copies what is needed from the battle context, and Serialize writes it. DeserializeSnapshoot
 * checks the seal and rebuilds the battle, after which Restore puts the rest back into a context.
 * Stored names the members for both directions, so writing and reading follow one list.
 * AbandonRecovery replaces what was stored when the battle will not be resumed, and
 * AsksForRecovery looks at a text without building a battle from it.
 */
#include "game/services/recovery/battle_snap_shoot.h"

#include "engine/base/crypt.h"
#include "engine/base/snapshot.h"
#include "game/base/crash_report.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/version.h"
#include "game/battle/board/battle.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/game_initiative.h"

namespace game {
namespace {

// A battle together with its record, which copies of a battle do without.
struct RecordedBattle : Described {
  explicit RecordedBattle(std::shared_ptr<GameMaster> battle, bool withRecord = true)
      : Battle(std::move(battle)), WithRecord(withRecord) {}

  std::shared_ptr<GameMaster> Battle;
  bool WithRecord;

  void Describe(Members& m) override {
    Battle->Describe(m);
    if (BattleRecords* records = Battle->services().Records.get(); records && WithRecord) m("BattleRecords", *records);
  }
};

// The last member of the document is the digest of all before it. The rules trust their own state, so no damaged one
// may reach them.
std::string SealOf(std::string_view members) {
  // For {"A":1} the digest covers {"A":1 without the closing brace, and a new brace follows the
  // digest.
  return R"(,"Digest":")" + ToHex(Sha256(members)) + R"("})";
}

std::string Sealed(std::string document) {
  document.pop_back();
  return document += SealOf(document);
}

std::string Unsealed(std::string_view text) {
  // rfind takes the last marker, since a nested member might have the same name. Without a marker
  // the whole text counts as members, nothing is left to compare with the seal, and the check
  // fails.
  const std::string_view members = text.substr(0, text.rfind(R"(,"Digest":")"));
  if (text.substr(members.size()) != SealOf(members)) throw SnapshotError("The snapshot is damaged.");
  return std::string(members) + '}';
}

DescribedTypes TypesWith(const GameMaster::Services& services) {
  DescribedTypes types = GameMaster::StoredTypes();
  // Reading creates the battle here, with its services but without content, before Describe fills
  // it. The services are captured by copy because the types can outlive the argument, as the
  // static ones in Serialize do.
  types.Add<RecordedBattle>("GameMaster", [services] {
    return std::make_shared<RecordedBattle>(std::make_shared<GameMaster>(nullptr, services));
  });
  return types;
}

}  // namespace

// One Describe serves writing and reading. The names are the keys in the stored text, and
// AsksForRecovery looks for BattleStartTime and RecoveryState itself, so renaming either has to be
// done there too.
struct BattleSnapShoot::Stored {
  BattleSnapShoot& Snapshot;
  std::shared_ptr<RecordedBattle> Battle;

  void Describe(Members& m) {
    BattleSnapShoot& s = Snapshot;
    m("AppVersion", s.AppVersion)("StartAt", s.StartAt)("RecoveryState", s.RecoveryState)("GameMode", s.GameMode);
    m("GameMaster", Battle)("Decks", s.Decks)("MasterUqid", s.MasterUqid)("BattleEnv", s.BattleEnv);
    m("RewardRegistry", s.RewardRegistry)("AllBattleKPIs", s.AllBattleKPIs)("BattleStartTime", s.BattleStartTime);
    m("IntroducedAuras", s.StageMemory.IntroducedAuras)("HandBonuses", s.StageMemory.HandBonuses);
    m("GameBoardRegistry", s.GameBoardRegistry);
    m("AdvancedGameAI", s.AdvancedGameAI)("Initiative", s.Initiative)("Advice", s.Advice)("PvP", s.PvP);
    m("Guidance", s.Guidance);
  }
};

BattleSnapShoot::BattleSnapShoot(game::GameMode gameMode, const Surroundings& surroundings)
    : GameMode(gameMode), surroundings_(surroundings) {}

bool BattleSnapShoot::IsStoredMode() const {
  const game::GameMode mode = surroundings_.ApplicationGameMode();
  return mode == GameMode::QUEST || mode == GameMode::PVP;
}

// A resumed quest uploads its record, and the service that scores moves reads it. Nobody else needs it.
bool BattleSnapShoot::ShouldSerializeBattleRecords() const {
  return GameMode == GameMode::QUEST || AdvancedGameAI.IsAdvancedAIMode(GameMaster->Battle->WaveID);
}

std::shared_ptr<SerializeWorker> BattleSnapShoot::RecordSnapshoot(State battleState,
                                                                  std::shared_ptr<game::GameMaster> gameMaster,
                                                                  game::RecoveryState recoveryState, bool isAsync,
                                                                  std::optional<DateTime> battleStartTime) {
  if (!IsStoredMode() || surroundings_.IsPlayingByTheBook()) {
    // A finished worker and not null, so that the caller can treat it like one from a real write.
    auto nothing = std::make_shared<SerializeWorker>();
    nothing->Complete();
    return nothing;
  }
  const BattleContext& context = surroundings_.Context;
  // Without a battle, the state, decks and ids of the last write stay, while the members below are
  // refreshed from the context all the same.
  if (gameMaster) {
    GameMaster = std::move(gameMaster);
    StartAt = battleState;
    RecoveryState = recoveryState;
    Decks = context.DeckRegistry;
    MasterUqid = context.MasterUqidRegistry;
  }
  GameBoardRegistry = context.GameBoardRegistry;
  BattleEnv = context.BattleEnvironment;
  // Just AIInfos is taken; the rest of AdvancedGameAI keeps what this snapshot already has.
  AdvancedGameAI.AIInfos = context.AdvancedGameAI.AIInfos;
  Advice = context.AdviceQuery;
  Guidance = context.Guidance;
  RewardRegistry = context.RewardRegistry;
  AllBattleKPIs = context.AllBattleKPIs;
  if (battleStartTime) BattleStartTime = battleStartTime;
  return Serialize(isAsync);
}

std::shared_ptr<SerializeWorker> BattleSnapShoot::AbandonRecovery() {
  if (!IsStoredMode()) return nullptr;
  RecoveryState = RecoveryState::NO_NEED_RECOVERY;
  // DeserializeSnapshoot accepts a snapshot without a battle just in the state NO_NEED_RECOVERY,
  // so the two must be set together.
  GameMaster = nullptr;
  GameBoardRegistry = {};
  // An online battle is resumed whenever its file is there.
  if (GameMode != GameMode::QUEST) return surroundings_.Files.Write(GameMode, {}, false);
  return Serialize(false);
}

std::shared_ptr<SerializeWorker> BattleSnapShoot::Serialize(bool isAsync) {
  AppVersion = ApplicationVersion;
  std::string text;
  // A failure here is logged and leaves the text empty, and Files.Write is still called with that
  // empty text.
  try {
    const Stored stored{
        *this, GameMaster ? std::make_shared<RecordedBattle>(GameMaster, ShouldSerializeBattleRecords()) : nullptr};
    // Writing creates no battle, so types with empty services are enough and are built once.
    static const DescribedTypes types = TypesWith({});
    text = Sealed(WriteSnapshot(stored, types));
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  return surroundings_.Files.Write(GameMode, std::move(text), isAsync);
}

// The counterpart of RecordSnapshoot: a context member that is to survive needs a line there, here
// and in Stored.
void BattleSnapShoot::Restore(BattleContext& context) const {
  context.DeckRegistry = Decks;
  context.MasterUqidRegistry = MasterUqid;
  context.GameBoardRegistry = GameBoardRegistry;
  context.BattleEnvironment = BattleEnv;
  context.AdvancedGameAI = AdvancedGameAI;
  context.AdviceQuery = Advice;
  context.Guidance = Guidance;
  context.RewardRegistry = RewardRegistry;
  context.AllBattleKPIs = AllBattleKPIs;
}

bool BattleSnapShoot::AsksForRecovery(std::string_view text, DateTime now) {
  // 168 hours less 30 minutes are 10,050 minutes, or 603,000,000 milliseconds. A battle exactly
  // that old is refused.
  constexpr double BattleRecoveryTimePeriod = (168 * 60 - 30) * 60'000.0;
  try {
    const JsonNode document = JsonNode::Parse(text);
    if (!document.Has("BattleStartTime")) return false;
    const DateTime start = DateTime::Parse(document["BattleStartTime"].Value()).value();
    if (DateTimeUtils::ToUnixTime(start) + BattleRecoveryTimePeriod <= DateTimeUtils::ToUnixTime(now)) return false;
    // A state that cannot be read as a number counts as 0, which asks for nothing. The values 1 to
    // 3 ask for recovery, and 4 does not.
    const auto state =
        static_cast<game::RecoveryState>(TryReadNumber<int>(document["RecoveryState"].Value()).value_or(0));
    return state >= RecoveryState::NORMAL_RECOVERING && state <= RecoveryState::NEXT_BATTLE_RECOVERING;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(
        std::runtime_error(std::string("IsRequiredRecoveryQuestでエラー: ") + error.what()));
    return false;
  }
}

std::unique_ptr<BattleSnapShoot> BattleSnapShoot::DeserializeSnapshoot(std::string_view text,
                                                                       const Surroundings& surroundings,
                                                                       const game::GameMaster::Services& services) {
  try {
    // Reading replaces UNKNOWN with the stored mode. If it stays, the check of the mode below
    // refuses the snapshot.
    auto snapshot = std::make_unique<BattleSnapShoot>(GameMode::UNKNOWN, surroundings);
    Stored stored{*snapshot, nullptr};
    ReadSnapshot(Unsealed(text), stored, TypesWith(services));
    if (snapshot->GameMode != GameMode::QUEST && snapshot->GameMode != GameMode::PVP) {
      throw SnapshotError("This is no snapshot of a battle.");
    }
    if (stored.Battle) {
      snapshot->GameMaster = stored.Battle->Battle;
      const game::GameMaster& battle = *snapshot->GameMaster;
      if (!battle.Battle || !battle.PlayersDeck || !battle.OpponentsDeck)
        throw SnapshotError("The battle lacks parts.");
    } else if (snapshot->RecoveryState != RecoveryState::NO_NEED_RECOVERY) {
      throw SnapshotError("The snapshot lacks its battle.");
    }
    return snapshot;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return nullptr;
  }
}

}  // namespace game
