/*
 * Loads and unloads the sound banks of a battle, plays its music, and decides which voice lines
 * and repeated sounds are heard. Names of banks, voice ids and what was already said are kept in
 * the stage's Sounds, while the object behind BattleAudio has no state of its own. The loading
 * functions return routines, and the names that UnoadAll later gives back are noted only when
 * those run.
 */
#include "game/stage/pools/battle_audio.h"

#include "engine/run/time.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_utils.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

struct Sounds {
  std::vector<std::string> banks, voiceIds;  // that were loaded
  bool saidUnder50 = false, saidUnder25 = false;
  std::string lastSound;
  int64_t lastSoundFrame = -1;
  Steps fadingMusic;
};

Sounds& State() {
  return StageState<Sounds>();
}

// The load is waited for but not cancelled: after the last frame the caller goes on, though it may
// still be running.
Steps WaitAtMost(int frames, std::shared_ptr<AssetAsyncOperation> load) {
  while (frames-- > 0 && load->keepWaiting()) co_yield NEXT_FRAME;
}

class AudioOfBattle final : public IBattleAudio {
 public:
  void PlayBGM(std::string_view audioEvent) override { AudioUtils::PlayBGM(audioEvent); }
  void StopBGM() override { State().fadingMusic = AudioUtils::StopBGM(); }
  // Asking is what moves the fade on by a step, so ask once a frame until the answer is false.
  bool IsBGMFading() const override { return State().fadingMusic && State().fadingMusic->MoveNext(); }
  void PlayAudioEvent(std::string_view audioEvent) override { AudioManager::PlayAudioEvent(audioEvent); }
};

}  // namespace

namespace BattleAudioBank {

using enum AudioBankType;

Routine2Ptr LoadBanks(std::vector<AudioBankType> banks) {
  return Routine2::Lazy([banks = std::move(banks)] {
    std::vector<std::string> names;
    // Noted before the load begins, so that UnoadAll also covers banks that are still loading.
    for (AudioBankType bank : banks) names.push_back(State().banks.emplace_back(GetBankName(bank)));
    return AudioUtils::LoadBanks(std::move(names));
  });
}

Routine2Ptr LoadStartUpBank() {
  return LoadBanks({BATTLE_BEGIN});
}

Routine2Ptr LoadBasicBank() {
  if (CurrentScene().IsGameModePlayback())
    return LoadBanks({BATTLE_MAIN, EMBED_BATTLE_MAIN, BATTLE_END, BATTLE_PLAYBACK, EMBED_BATTLE_END, MAIN_BATTLE});
  if (!CurrentScene().IsGameModeFirstPlay())
    return LoadBanks({BATTLE_MAIN, EMBED_BATTLE_MAIN, BATTLE_END, EMBED_BATTLE_END, MAIN_BATTLE});
  // The banks of the first minutes do not pass through LoadBanks, so UnoadAll does not name them.
  return Routine2::Serial(Routine2::Lazy(AudioUtils::LoadBanksOfFirstMinutes),
                          LoadBanks({EMBED_BATTLE_MAIN, EMBED_BATTLE_END}));
}

Routine2Ptr LoadVoice(std::vector<std::string> voiceIds) {
  return Routine2::Lazy([voiceIds = std::move(voiceIds)]() -> Steps {
    // Only loaded is a reference; missing is a list of its own. An id is noted as soon as it is
    // taken, so a list of a, an empty id and a again asks for a once.
    std::vector<std::string>&loaded = State().voiceIds, missing;
    for (const std::string& id : voiceIds)
      if (!id.empty() && std::ranges::find(loaded, id) == loaded.end()) missing.push_back(loaded.emplace_back(id));
    return missing.empty() ? Routine2::Empty() : WaitAtMost(300, AudioUtils::LoadBattleVoiceBanks(missing));
  });
}

Routine2Ptr LoadVoiceForOpeningBattle() {
  return LoadVoice({"g809b", "d804b", "d805b", "g807b"});
}

void UnLoadVoice() {
  // Emptied along with the unloading, or LoadVoice would take these ids for loaded and skip them.
  AudioUtils::UnloadBattleVoiceBanks(std::exchange(State().voiceIds, {}));
}

void UnoadAll() {
  AudioUtils::UnloadBanks(std::exchange(State().banks, {}));
  UnLoadVoice();
}

}  // namespace BattleAudioBank

void BattleVoice::Initialize() {
  State().saidUnder50 = State().saidUnder25 = false;
}

Routine2Ptr BattleVoice::SayBossVoice(const BattleCard& boss, const BattleDeck& opponentDeck) {
  const float ratio = static_cast<float>(opponentDeck.CurrentHP) / static_cast<float>(opponentDeck.TotalHP);
  // Both flags are set at the call. A fall from 60% to 20% in one blow therefore says only the
  // quarter's line, and the half's does not follow later.
  const bool saysQuarter = ratio <= 0.25f && !std::exchange(State().saidUnder25, true);
  const bool saysHalf = ratio <= 0.5f && !std::exchange(State().saidUnder50, true);
  if (!saysQuarter && !saysHalf) return Routine2::Empty();
  return Routine2::Func([voice = boss.CharacterVoice, saysQuarter] {
    AudioUtils::PlayBattleVoice(voice, saysQuarter ? "under25AsEnemy" : "under50AsEnemy");
  });
}

void BattleVoice::PlayOnStageVoice(const BattleCard* card) {
  if (card && card->HasRichVoice) AudioUtils::PlayBattleVoice(card->CharacterVoice, "onDeck");
}

bool LimitSimultaneousSound::Register(std::string_view se) {
  Sounds& state = State();
  const int64_t frame = GameTime().FrameCount();
  // Only the last sound is remembered: a, a, b, a within one frame gives false, true, false,
  // false.
  if (state.lastSoundFrame == frame && state.lastSound == se) return true;
  state.lastSound = se;
  state.lastSoundFrame = frame;
  return false;
}

IBattleAudio& BattleAudio() {
  static AudioOfBattle audio;
  return audio;
}

}  // namespace game
