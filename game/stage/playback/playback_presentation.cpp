/*
 * Gives a watched game its crowd noise and the reactions of both crowds. BuildPlaybackView creates
 * the overlay and starts from a fresh state. PlayGaya picks a reaction at the start of a turn or
 * the end of the battle, and each turn start also installs the callback that looks for heavy
 * damage after a flip. Loud reactions during play are handed to the ambient sound, which sinks
 * until they are over. What is remembered between calls sits in the stage's Crowds, which Reset
 * empties.
 */
#include "game/stage/playback/playback_presentation.h"

#include <algorithm>

#include "game/base/numbers/chance.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/services/app/device_setting.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/playback/playback_view.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/stage_scene.h"

namespace game::KihuPlaybackPresentation {
namespace {

constexpr float BGM_SOUND_VOLUME = 0.7f, DANGEROUS_HP = 0.3f;
constexpr int EXCITING_DAMAGE = 8000;

// The noise of the crowd. It sinks while a reaction is heard, and swells again afterwards.
class AmbientSound : public Component {
 public:
  void MuteWhile(Handle<AudioSource> reaction) { watching_.push_back(std::move(reaction)); }

 private:
  void OnCreate() override {
    source_ = AudioManager::PlayAudioEvent("sfx_aud_6");
    if (source_) source_->SetLoop(true);
    SetVolume(0);
  }

  void OnUpdate() override {
    // Finished reactions go first, so the noise turns upward in the same frame. It takes 50 frames
    // from silence to full, and about 34 back.
    std::erase_if(watching_, [](const Handle<AudioSource>& reaction) { return !AudioManager::IsPlaying(reaction); });
    SetVolume(std::clamp(volume_ + (watching_.empty() ? 0.02f : -0.03f), 0.0f, 1.0f));
  }

  void OnDestroy() override {
    // Gives the music its full volume back, as stopping the source alone would leave it lowered.
    SetVolume(0);
    if (source_) source_->Stop();
  }

  void SetVolume(float volume) {
    if (!source_) return;
    source_->SetVolume(volume_ = volume);
    // The louder the crowd, the softer the music: at volume 1 it plays at 0.7 of the device's
    // setting, at 0.5 at 0.85, and at 0 in full.
    AudioUtils::SetBGMVolume(DeviceSetting::BGMVolume() * (1 - volume * (1 - BGM_SOUND_VOLUME)));
  }

  Handle<AudioSource> source_;
  std::vector<Handle<AudioSource>> watching_;
  float volume_ = 0;
};

struct Crowds {
  const KihuPlaybackModel* model = nullptr;
  Handle<AmbientSound> ambient;
  bool hasSeenDanger[2] = {};  // the opponent's, and the player's
  int previousHP[2] = {};
};

KihuPlaybackView* Overlay() {
  return TheView<KihuPlaybackView>::Get();
}

void StopAmbientSound() {
  if (const Handle<AmbientSound> ambient = StageState<Crowds>().ambient) ambient->Object().DestroyNow();
}

void ReactAloud(bool isPlayers, GayaEffect effect) {
  if (!Overlay()) return;
  const Handle<AudioSource> sound = Overlay()->Audience(isPlayers).PlayGaya(effect, true);
  if (const Handle<AmbientSound> ambient = StageState<Crowds>().ambient) ambient->MuteWhile(sound);
}

void CheerAfter(float seconds, bool isPlayers) {
  StartStageRoutine(Routine2::Then(seconds, Routine2::Func([isPlayers] {
                                     if (Overlay()) Overlay()->Audience(isPlayers).PlayGaya(GayaEffect::CHEER, false);
                                   })));
}

const BattleDeck& DeckOf(const GameMaster& game, bool isPlayers) {
  return isPlayers ? *game.PlayersDeck : *game.OpponentsDeck;
}

// True once for each side.
bool NoticesDanger(const GameMaster& game, bool isPlayers) {
  // The flag is set only after the HP test has passed, so checks on a healthy side do not use it
  // up.
  return DeckOf(game, isPlayers).Per() <= DANGEROUS_HP &&
         !std::exchange(StageState<Crowds>().hasSeenDanger[isPlayers], true);
}

void CheckFlip(bool isPlayersTurn) {
  const GameMaster* game = CurrentScene().Game;
  if (!game) return;
  int* totals = StageState<Crowds>().previousHP;
  // The side that is hit: on the player's turn index 0, the opponent. Losses count from the last
  // flip, so a fall from 30000 to 21500 excites the crowd, and a further 7500 does not. The totals
  // start at 0, which makes the first loss negative and silent. A side brought to 0 is left to the
  // reaction at the battle's end.
  const int before = totals[!isPlayersTurn];
  for (const bool side : {true, false})
    totals[side] = DeckOf(*game, side).CurrentHP + DeckOf(*game, side).CurrentExtraHp();
  const int now = totals[!isPlayersTurn];
  if (now > 0 && before - now >= EXCITING_DAMAGE) ReactAloud(isPlayersTurn, GayaEffect::EXCITEMENT);
}

void ReactToTurnStart(const GameMaster& game, bool isPlayersTurn) {
  if (game.TurnCount == 1) {
    CheerAfter(3, true);
    CheerAfter(4, false);
  } else if (isPlayersTurn && NoticesDanger(game, true)) {
    ReactAloud(true, GayaEffect::STIR);
  } else if (isPlayersTurn && NoticesDanger(game, false)) {
    // If both sides are in danger at once, the player's is noticed first and the opponent's on a
    // later turn of the player.
    ReactAloud(true, GayaEffect::EXCITEMENT);
  } else if (MathUtils::RandomShare() > 0.75f) {
    CheerAfter(1, isPlayersTurn);
  }
  GamePieceBehaviour::FlippedCallback() = [isPlayersTurn] { CheckFlip(isPlayersTurn); };
}

void ReactToEnd(const GameMaster& game) {
  StopAmbientSound();
  const bool isWon = game.Battle->IsWinOrClear();
  Overlay()->Audience(true).PlayGaya(isWon ? GayaEffect::WIN : GayaEffect::LOSE, true);
  Overlay()->Audience(false).PlayGaya(isWon ? GayaEffect::LOSE : GayaEffect::WIN, false);
}

}  // namespace

Routine2Ptr BuildPlaybackView(const KihuPlaybackModel& model) {
  return TheView<KihuPlaybackView>::Create(
      "ui/battle/viewing", "PlaybackCamera", *CurrentScene().BattleUICanvas, [&model](KihuPlaybackView& view) {
        view.Initialize(model.WhiteVote(), model.BlackVote(), model.HasPlayerInitiative());
        // Comes before the model is stored, as Reset clears that too. Only a pointer is kept, so
        // the model has to outlive its use here.
        Reset();
        StageState<Crowds>().model = &model;
      });
}

void ShowUI() {
  if (Overlay()) Overlay()->ShowUI();
}

void HideUI() {
  if (Overlay()) Overlay()->HideUI();
}

void SetupMenuButton(std::function<void()> tapped) {
  if (Overlay()) Overlay()->OnTap = std::move(tapped);
}

void StartAmbientSound() {
  Handle<AmbientSound>& ambient = StageState<Crowds>().ambient;
  if (!ambient) ambient = &SceneObject::Create("AmbientSound", CurrentScene().Root.Get()).AddComponent<AmbientSound>();
}

void InitializeAudience() {
  for (const bool isPlayers : {true, false}) {
    // Both HUDs have to exist by now, since their bars give the crowds their height.
    if (Overlay()) Overlay()->Audience(isPlayers).Layout(UIView::GetUI(isPlayers)->Hpbar().Object());
  }
}

void PlayGaya(GayaContext context, const GameMaster& game, bool isPlayersTurn) {
  const KihuPlaybackModel* model = StageState<Crowds>().model;
  if (!model || !model->UseGaya || !Overlay()) return;
  if (context == GayaContext::TurnStart) ReactToTurnStart(game, isPlayersTurn);
  if (context == GayaContext::BattleEnd) ReactToEnd(game);
}

void Reset() {
  // Stopped while the state still holds the handle. Were the state cleared first, the noise would
  // play on and the music stay low.
  StopAmbientSound();
  StageState<Crowds>() = {};
  GamePieceBehaviour::FlippedCallback() = nullptr;
}

}  // namespace game::KihuPlaybackPresentation
