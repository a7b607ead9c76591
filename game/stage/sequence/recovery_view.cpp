/*
 * Brings the views of a resumed battle in line with the model, part by part. ViewRecovery::Run is
 * a coroutine that yields one routine after another: first the hands, then the figures on the
 * board, then wedges, HP bars, curses and counters. It ends with plain calls for the cemetery, the
 * turn number and the HP rates. The auras already introduced and the bonuses shown on hand pieces
 * are read off the views by MemoryOfStage, so that has to be called while those views still stand;
 * its result then goes to RecoveryView.
 */
#include "game/stage/sequence/recovery_view.h"

#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/stage_memory.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/curse_extractor.h"
#include "game/definitions/cards/card.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/gimmic_views.h"
#include "game/stage/board/thumbnails.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/standing.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/star_skills.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;

// Each step builds its routine when the one before has ended.
class ViewRecovery {
 public:
  explicit ViewRecovery(GameMaster& game)
      : game_(game),
        machine_(game.TStateMachine()),
        registries_(game.Model().Registries),
        activity_(game.Model().SkillActivityRegistry),
        players_(game.PlayersRegion()) {}

  // `memory` comes by value, so that the coroutine keeps its own copy across the yields; `game`
  // stays a reference and must outlive the routine.
  static Steps Run(GameMaster& game, StageMemory memory) {
    // Lives in the coroutine's frame until the last step is done. Routines below capture `this`,
    // so it must not go earlier.
    const ViewRecovery self(game);
    AuraPresentation::Recovery(memory.IntroducedAuras, self.machine_);
    self.RecoveryStars();
    co_yield self.RecoveryBackStage(memory);
    co_yield ChargePresentation::AddChargeEffect(game.PlayersDeck->BackStage.AllEntries());
    co_yield self.RecoveryCharasOnBoard();
    co_yield BattleWarmup::RenderAtlasTask();
    co_yield SettleStage(game);
    co_yield WedgePresentation::RecoveryPresentation(self.registries_.WedgeRegistry);
    co_yield Gimmic::RecoveryHpBar(game);
    co_yield self.RecoveryCurses();
    co_yield self.RecoveryCounters();
    co_yield BoardComboIconView::ShowAll();
    std::ranges::for_each(self.registries_.Cemetery.GetAllCemetery(), BackstagePresentation::CreateDetail);
    // On turn 5 the display says 4; on turn 1 it is left as it is.
    if (game.TurnCount > 1) TurnCountDisplay::Instance()->SetTurnCount(game.TurnCount - 1);
    self.Hud(self.players_).SetHPRate(game.PlayersDeck->Per());
    self.Hud(game.OpponentsRegion()).SetHPRate(game.OpponentsDeck->Per());
  }

 private:
  IBattleUI& Hud(Region side) const { return *UIView::GetUI(side == players_); }

  template <class Test>
  SkillList SkillsThat(Test test) const {
    SkillList found = machine_.AllSkills;
    std::erase_if(found, [&](const SkillPtr& skill) { return !test(*skill); });
    return found;
  }

  // --- hands

  // The looks of such cards follow their side's sky, which must be known before any of them is drawn.
  void RecoveryStars() const {
    HoroscopePresentation::Initialize(registries_.HoroscopeService);
    StellarStreamPresentation::Initialize(registries_.StellarStreamService, *game_.PlayersDeck, *game_.OpponentsDeck);
    StellarStreamPresentation::UpdatePatterns(*game_.OpponentsDeck);
  }

  // Before the first draw that draw brings the hands.
  Routine2Ptr RecoveryBackStage(const StageMemory& memory) const {
    const auto prepare = [this](const BattleDeck& deck) {
      return BattleWarmup::PreInstantiate(game_.Battle->WaveID, deck.BackStage.AllEntries(), deck.Region,
                                          deck.Region == players_, true);
    };
    return R::Serial({R::Parallel({prepare(*game_.PlayersDeck), prepare(*game_.OpponentsDeck)}),
                      R::Func([this, memory] {
                        // The lambda holds a copy of `memory`, as it runs after this method has
                        // returned and the reference may be gone.
                        if (game_.TurnCount > 1) BackstagePresentation::Recovery(memory);
                      }),
                      R::WaitOneFrame()});
  }

  // Counts first and shows afterwards: two curses on card A and one on card B make {A: 2, B: 1},
  // hence one CurseEffect per card with its count. Skills without a SpecificPicker, or whose
  // picker has no card, are passed over.
  Routine2Ptr RecoveryCurses() const {
    std::map<std::string, int> curses;  // by card
    for (const SkillPtr& curse : machine_.GetSkills(Step::S2M)) {
      const auto* picker = SkillUtils::GetMethod<SpecificPicker>(*curse);
      if (picker && picker->Card()) ++curses[picker->Card()->UqId];
    }
    return ParallelOver(curses, [this](const auto& cursed) {
      // The owner is found by looking in the player's hand; a card that is not there counts as the
      // opponent's.
      const bool isPlayers = game_.PlayersDeck->BackStage.GetCardByUqId(cursed.first) != nullptr;
      return UIView::GetUI(isPlayers)->CurseEffect(cursed.first, cursed.second);
    });
  }

  // --- the board

  Routine2Ptr RecoveryCharasOnBoard() const {
    return ParallelOver(game_.Board().FilledCells(), [this](const GameBoardCellModel* cell) {
      const GameBoardCellView* view = GameBoardView::CellAt(cell->Location());
      if (!view || !view->HasPiece()) return R::Empty();
      // Happens while the routines are being built, not when they are played. A piece whose cell
      // has no card is made visible too, but gets no figure.
      view->Piece()->Object().SetActive(true);
      return cell->Card() ? RecoveryCharaOnBoard(*cell, *view->Piece()) : R::Empty();
    });
  }

  Routine2Ptr RecoveryCharaOnBoard(const GameBoardCellModel& cell, GamePiece& piece) const {
    const BattleCardPtr card = cell.Card();
    const bool isPlayers = cell.Region() == players_;
    // One prevented skill with this card's UqId is enough; a prevented primary skill does not
    // count.
    const bool isPrevented = !SkillsThat([&](const Skill& skill) {
                                return skill.UqId() == card->UqId && !skill.IsPrimary() && activity_.IsPrevented(skill);
                              }).empty();
    const int waveId = game_.Battle->WaveID;
    // Captures copies, since it runs when the asset pool has been created and this method has long
    // returned.
    const auto attach = [=, location = cell.Location()] {
      const CharaAssetPool* assets = BattleWarmup::RetrieveCharaAssetPool(waveId, card->UqId);
      if (!assets || !assets->Piece || !assets->Chara) return;
      GameBoardView::Instance()->AttachChara(location, *assets->Chara, SubstanceMode::CAMERAZOOM);
      assets->Piece->GetTransform().SetLocalScale(GamePieceBehaviour::PIECE_SCALE);
      assets->Piece->SyncAtlasToThumb();
      assets->Piece->ActivateSkillIcon();
    };
    return R::Serial(
        {BattleWarmup::CreateCharaAssetPool(waveId, card, cell.Region(), isPlayers, true, &piece, isPrevented),
         R::Func(attach)});
  }

  // --- beside the HUDs

  Routine2Ptr RecoveryCounters() const {
    return R::Serial({SideCounters::RecoveryPresentation(players_, registries_), RecoverySouls(*game_.PlayersDeck),
                      RecoverySouls(*game_.OpponentsDeck), DesirePresentation::RecoveryPresentation(game_),
                      HoroscopePresentation::UpdateHoroscopeStatusEffectAndSelectView(players_, activity_, false)});
  }

  // The counter keeps its icon when the aura that brought the souls has left the hand.
  Routine2Ptr RecoverySouls(const BattleDeck& deck) const {
    const SoulRegistry& souls = registries_.SoulRegistry;
    const bool areOpen = souls.IsActivated(deck.Region);
    // A card qualifies when its primary skill is a SOUL_CONSUMER and it has left RestCards. While
    // the souls are not activated, it must have left the hand as well: a card still in the hand
    // passes if `areOpen` is true and fails if it is false.
    const auto hasBroughtSouls = [&](const BattleCardPtr& card) {
      return card->Skill_Primary->Type == SkillType::SOUL_CONSUMER && std::ranges::count(deck.RestCards, card) == 0 &&
             (areOpen || std::ranges::count(deck.BackStage.AllEntries(), card) == 0);
    };
    const auto card = std::ranges::find_if(deck.AllCards, hasBroughtSouls);
    if (card == deck.AllCards.end()) return R::Empty();
    // The icon is loaded before the souls are shown; when they are not activated, loading it is
    // all that happens.
    return R::Serial(
        {SoulCounterPresentation::LoadSoulCountDmgIcon(SkillFactory::Create((*card)->Skill_Primary)),
         areOpen ? BackstageSoulPresentation::ShowSoul(souls, deck.Region, deck.Region == players_) : R::Empty()});
  }

  // None of the references is owned. They point into the game and its model, which must stay alive
  // as long as a routine built here may run.
  GameMaster& game_;
  const TurnStateMachine& machine_;
  const RegistryFacade& registries_;
  const SkillActivityRegistry& activity_;
  const Region players_;
};

}  // namespace

StageMemory BattleRecovery::MemoryOfStage() {
  StageMemory memory{.IntroducedAuras = AuraPresentation::IntroducedAuraIds(), .HandBonuses = {}};
  const IBattleUI* hud = UIView::GetUI(true);
  // Without a HUD the loop runs over an empty list, and the memory holds just the aura ids.
  for (const PieceView* piece : hud ? hud->GetPieces() : std::vector<PieceView*>()) {
    const PieceStatusView& shown = *piece->Status;
    // Factors of 1 and a coercion of 0 change nothing, so such a piece is not remembered. A buff
    // of 1.5 with a debuff of 1 and no coercion is stored as 1.5, 1, 0; a hidden piece is left out
    // whatever it has.
    const bool isPlain = shown.Buff() == 1 && shown.Debuff() == 1 && shown.Coercion() == 0;
    if (piece->IsShown() && !isPlain)
      memory.HandBonuses.push_back({piece->CardUqId(), shown.Buff(), shown.Debuff(), shown.Coercion()});
  }
  return memory;
}

Routine2Ptr BattleRecovery::RecoveryView(GameMaster& game, StageMemory memory) {
  return Hosted(ViewRecovery::Run(game, std::move(memory)));
}

}  // namespace game
