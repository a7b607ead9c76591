/*
 * Brings the gimmick pieces onto the board and puts the standing guards and barriers back on both
 * HP bars. Both setup routines go through ShowAll, which walks the board's gimmick cells and
 * chains three steps for a cell: create and attach the card's assets, let the piece appear, run
 * the effects of its skill. The two differ in the appear function they pass, and the popping
 * variant goes on to the bars and icons. Much of the work sits in Routine2::Lazy, so that model
 * and board are read when a step runs, not when the chain is built.
 */
#include "game/stage/board/gimmic_views.h"

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/star_skills.h"
#include "game/stage/shows/status_presentation.h"

namespace game::Gimmic {
namespace {

constexpr float APPEAR_INTERVAL = 0.1f;

class GimmicPresentation final : public IGimmicPresentation {
 public:
  void InitializeStellarStream(ModelVisitor& mVisitor) override { StellarStreamPresentation::Initialize(mVisitor); }
  void InitializeHoroscope(HoroscopeService& service) override { HoroscopePresentation::Initialize(service); }
};

GamePiece* PieceAt(Location location) {
  const GameBoardCellView* cell = GameBoardView::CellAt(location);
  return cell ? cell->Piece() : nullptr;
}

// The wave number is read once while building, so creating the pool and looking it up again use
// the same wave. If pool, piece, character or board view is missing by then, the second step
// attaches nothing.
Routine2Ptr CreateGimmicPiece(const GameMaster& game, Region region, const BattleCardPtr& card, Location location) {
  const int waveId = CurrentScene().WaveID();
  const auto attach = [=] {
    const CharaAssetPool* assets = BattleWarmup::RetrieveCharaAssetPool(waveId, card->UqId);
    if (!assets || !assets->Piece || !assets->Chara || !GameBoardView::Instance()) return;
    GameBoardView::Instance()->AttachChara(location, *assets->Chara, SubstanceMode::CAMERAZOOM);
    assets->Piece->SetTrapStatus(card->Skill_Primary->IsTrap, false);
  };
  return Routine2::Serial(
      BattleWarmup::CreateCharaAssetPool(waveId, card, region, region == game.PlayersRegion(), true, PieceAt(location)),
      Routine2::Func(attach));
}

Routine2Ptr ShowFX(GameMaster& game, const BattleCardPtr& card, Location location) {
  // Only for its looks: it never enters the battle.
  SkillLocationRegistry locations = game.Model().SkillLocationRegistry;
  // The replacement works with a local copy of the location registry, so the model's own registry
  // stays as it is whatever happens to the copy.
  const SkillPtr skill = SkillFactory::Create(SkillUtils::ReplaceSkillDefForClockSkill(card->Skill_Primary, locations));
  if (skill->IsNull()) return Routine2::Empty();
  const BattleModel& model = game.Model();
  const Region players = game.PlayersRegion();
  const std::string fxId = BoardEffects::GetBoardFxIdBySkill(*skill, model.TrapComboStatusManager, players);
  SkillList children;
  // A composite skill has its parts among the skills already in battle, found by comparing unique
  // ids. For other skills the list stays empty.
  for (const SkillPtr& other : game.TStateMachine().AllSkills)
    if (SkillUtils::IsCompositeSkill(*skill) && Contains(other->UqId(), skill->UqId())) children.push_back(other);
  // The skill is captured by value because nothing else owns it: this lambda helps to keep it
  // alive until the icon is shown. The model is held by reference and must outlive the routine.
  const auto showPattern = [&model, skill, location] {
    DamageFieldPresentation::ShowPatternIcon(*skill, model.Registries.DamageFieldService, skill->Region(), 1, location);
  };
  return Routine2::Serial(
      {BattlePresentation::FXOnBoard(location, players, skill, fxId, model.ClockSkillWatcherRegistry, false, true),
       StatusIconPresentation::AddStatusIcons(children, players), Routine2::Func(showPattern),
       StellarStreamPresentation::AddStatusIcon(skill, players)});
}

// `appear` brings the piece of the gimmick with that number onto the screen.
Routine2Ptr ShowAll(GameMaster& game, const std::function<Routine2Ptr(GamePiece&, int number)>& appear) {
  const Routine2Ptr all = Routine2::Parallel();
  for (const GameBoardCellModel* cell : game.Board().GimmicCells()) {
    const Location location = cell->Location();
    const BattleCardPtr card = GimmicDeck(*cell, game).GetCardByIndex(GimmicIndex(*cell));
    // A handle and not a plain pointer, since the piece can be gone by the time its assets are
    // created; the lazy step below asks it again.
    const Handle<GamePiece> piece = PieceAt(location);
    if (!card || !piece) continue;
    // Counts the pieces added so far, so skipped cells leave no gap: if the second of three cells
    // has no card, the other two get the numbers 0 and 1.
    const int number = static_cast<int>(all->Count());
    all->Add(Routine2::Serial({CreateGimmicPiece(game, GimmicRegion(*cell, game), card, location),
                               Routine2::Lazy([=] { return piece ? appear(*piece, number) : Routine2::Empty(); }),
                               Routine2::Lazy([&game, card, location] { return ShowFX(game, card, location); })}));
  }
  return all;
}

// Piece 3 waits 0.1 * 3 = 0.3, counted from the end of its own asset creation, not from a start
// common to all pieces.
Routine2Ptr PopUp(GamePiece& piece, int number) {
  return Routine2::Then(
      APPEAR_INTERVAL * static_cast<float>(number),
      Routine2::Parallel(GamePieceBehaviour::AppearPieceAnimationTask(piece), PlaySound(SE::PIECE_PLACE)));
}

// Does its work at the call and returns an empty routine, so it has to be called from within a
// lazy step, once the assets are attached.
Routine2Ptr StandAtOnce(GamePiece& piece, int) {
  piece.Object().SetActive(true);
  GamePieceBehaviour::ResetPieceTransform(piece, piece.GetTransform().LocalPosition(), GamePieceBehaviour::PIECE_SCALE);
  return Routine2::Empty();
}

// The sound comes back however it ends.
Routine2Ptr Silently(Routine2Ptr routine) {
  // A shared_ptr calls its deleter even for a null pointer, so this one serves purely as a scope
  // guard. The lambdas share it: if the routine is dropped halfway, the last of them to go
  // releases it and lifts the mute.
  const auto silence = std::make_shared<std::shared_ptr<void>>();
  const auto mute = [silence] {
    AudioUtils::MuteSE(true);
    *silence = std::shared_ptr<void>(nullptr, [loop = CurrentLoop()](void*) {
      // If another loop has taken over since the mute, this guard leaves the sound setting alone.
      if (loop == CurrentLoop()) AudioUtils::MuteSE(false);
    });
  };
  // Running effects are stopped before the mute is lifted, so their rest does not become audible.
  return Routine2::Serial(Routine2::Func(mute), routine, Routine2::Lazy(AudioUtils::StopSE),
                          Routine2::Func([silence] { silence->reset(); }));
}

bool ShowsCard(const GameBoardCellModel* cell) {
  const GamePiece* piece = PieceAt(cell->Location());
  return piece && !piece->CardUqId.empty();
}

}  // namespace

Routine2Ptr RecoveryHpBar(const GameMaster& game) {
  const auto addGuards = [&game](bool areBrakes) {
    // Both bars must exist, because a skill can land on either and ShowFx is called on both.
    if (!UIView::GetUI(true) || !UIView::GetUI(false)) return Routine2::Empty();
    const SkillActivityRegistry& activity = game.Model().SkillActivityRegistry;
    for (const SkillPtr& skill : game.TStateMachine().AllSkills) {
      if (!(areBrakes ? IsBrakeSkill(skill->Type()) : IsKeepProtectionCounterSkill(*skill))) continue;
      // An aura counts once it has started; until then the bar must not show it.
      if (skill->IsAura() && !activity.IsStarted(*skill)) continue;
      // A guard of the player's region gives true != false, the player's bar; a brake of the same
      // region gives true != true, the opponent's.
      const bool isPlayers = (skill->Region() == game.PlayersRegion()) != areBrakes;  // a brake is on the other side
      UIView::GetUI(isPlayers)->AddProtectionCounterSkill(skill, activity);
    }
    return Routine2::Parallel(UIView::GetUI(true)->ShowFx(), UIView::GetUI(false)->ShowFx());
  };
  const auto showBarriers = [&game] {
    for (Region region : {Region::BLACK, Region::WHITE}) {
      const int barrier = game.Model().Registries.BarrierService.GetTotalBarrier(region);
      IBattleUI* hud = barrier > 0 ? UIView::GetUI(region == game.PlayersRegion()) : nullptr;
      if (!hud) continue;
      hud->SetBarrier(barrier);
      hud->ShowBarrier();
    }
  };
  // The lazy steps collect the skills when their turn comes. ShowFx runs on both bars in each
  // pass, and the pass for the brakes is muted.
  return Routine2::Serial(Routine2::Lazy([=] { return addGuards(false); }), Routine2::Func(showBarriers),
                          Silently(Routine2::Lazy([=] { return addGuards(true); })));
}

IGimmicPresentation& Presentation() {
  static GimmicPresentation presentation;
  return presentation;
}

Routine2Ptr SetupGimmicViews(GameMaster& game) {
  return Routine2::Lazy([&game] {
    const std::vector<GameBoardCellModel*> cells = game.Board().GimmicCells();
    // One gimmick cell that already shows a card is enough to skip everything, bars and icons
    // included, so a repeated call adds nothing twice.
    if (cells.empty() || std::ranges::any_of(cells, ShowsCard)) return Routine2::Empty();
    return Routine2::Serial({HoroscopePresentation::ShowGimmicHoroscopeStatusIcon(game), ShowAll(game, PopUp),
                             RecoveryHpBar(game), Routine2::Lazy(CountView::ShowAll),
                             Routine2::Lazy(BoardComboIconView::ShowAll)});
  });
}

// Unlike SetupGimmicViews it does not look for pieces that stand already, and it leaves bars,
// counts and combo icons alone.
Routine2Ptr SetupFirstPlayGimmicViews(GameMaster& game) {
  return Routine2::Lazy([&game] { return ShowAll(game, StandAtOnce); });
}

}  // namespace game::Gimmic
