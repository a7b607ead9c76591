/*
 * Gives the battle states their common ground: the running game, the choice of a boss, the music
 * and the boss's lines. The game, wave and snapshot are reached through main_, the surroundings
 * through shared singletons, and nothing is cached, so a state sees what the one before it has
 * changed. Asking for this wave's boss or speaking lines needs a running game, as Game() throws
 * without one.
 */
#include "game/screens/battle/states.h"

#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_music.h"
#include "game/services/app/application_settings.h"
#include "game/services/online/pvp.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/talk.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/sequence/routines.h"

namespace game {

GameMaster& BattleState::Game() const {
  if (!main_.GameMaster) throw std::logic_error("No battle has started.");
  return *main_.GameMaster;
}

BattleEnvironment& BattleState::Environment() {
  return BattleContext::Instance().BattleEnvironment;
}

bool BattleState::IsLastWave() const {
  return Environment().IsLastWave(Wave());
}

bool BattleState::IsResumedInMidBattle() const {
  return IsRecovering() && main_.Snapshot().RecoveryState == RecoveryState::NORMAL_RECOVERING;
}

BattleCardPtr BattleState::BossOf(const BattleDeck& deck, int wave) {
  const int index = Environment().GetBossImageIndex(wave);
  // An index of 0 or less, or one without a card, falls back on the deck's leader.
  const BattleCardPtr named = index > 0 ? deck.GetCardByIndex(index) : nullptr;
  return named ? named : deck.Leader;
}

BattleCardPtr BattleState::GetBossCard() const {
  return BossOf(*Game().OpponentsDeck, Wave());
}

BattleCardPtr BattleState::GetLastBossCard() const {
  const auto& decks = BattleContext::Instance().DeckRegistry.EnemysDecks;
  const int last = Environment().Waves;
  // In wave 1 of 3 with three decks this reads decks[2]. In the last wave, or when that deck is
  // not there, the current boss stands in.
  return last > Wave() && last <= std::ssize(decks) ? BossOf(*decks[static_cast<size_t>(last - 1)], last)
                                                    : GetBossCard();
}

void BattleState::PlayBattleBGM() const {
  BattleBGM::PlayBattleBGM(
      Wave(), {ApplicationSettings::GetGameMode(), PvP::Instance().PvPTypeDetail, PvP::Instance().Player.ClassMatchId},
      Environment(), BattleAudio());
}

Steps BattleState::PlayEndingSound() const {
  return BattleBGM::PlayEndingSound(main_.Battle->Result, ApplicationSettings::GetGameMode(), Environment(),
                                    BattleAudio());
}

Steps BattleState::BossSerif(SerifList lines) const {
  // Leaves before the shade is shown, so there is nothing to hide again.
  if (lines.empty() || !SerifUIView::Instance()) co_return;
  BGShadeView::ShowSerifShade();
  CountView::HideAll();
  for (const Serif& line : lines) {
    SerifUIView& balloons = *SerifUIView::Instance();
    const Routine2Ptr words =
        balloons.AddSerifUI(line.Value, Game().OpponentsRegion(), line.CharaAsset, static_cast<Tribe>(line.CharaTribe));
    // Nobody taps away what he has not seen.
    const Routine2Ptr read = Routine2::Serial({words, Routine2::Wait(0.3f), balloons.WaitTap()});
    // The next line waits for both the tap and the enemy's effect.
    const Routine2Ptr spoken = Routine2::Parallel(read, EnemyUIView::Instance()->ShowEffect(line.Action));
    co_yield spoken;
  }
  BGShadeView::HideSerifShade();
  SerifUIView::Instance()->BalloonRemove();
}

}  // namespace game
