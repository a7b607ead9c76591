// The views of a resumed battle, made from its model alone.

#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/curse_extractor.h"
#include "game/screens/battle/battle_recovery.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/gimmic_views.h"
#include "game/stage/board/thumbnails.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/departures.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/heals.h"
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
  // Apart from the players' region only references are kept, so the game must outlive the routine
  // made from it.
  explicit ViewRecovery(GameMaster& game)
      : game_(game),
        machine_(game.TStateMachine()),
        registries_(game.Model().Registries),
        activity_(game.Model().SkillActivityRegistry),
        locations_(game.Model().SkillLocationRegistry),
        players_(game.PlayersRegion()) {}

  // Restores the views in order of dependence: the hands, the charas on the board, the marks and
  // clocks on top of them, then icons, auras and counters beside the HUDs, and the HP rates last.
  // Each co_yield waits for its routine to end; the plain calls between them take effect at once.
  static Steps Run(GameMaster& game, std::vector<std::string> introducedAuras) {
    // Lives in the coroutine's frame, so the routines below may capture its address and still find
    // it while Run is suspended.
    const ViewRecovery self(game);
    AuraPresentation::Recovery(introducedAuras, self.machine_);
    self.RecoveryStars();
    co_yield self.RecoveryBackStage();
    co_yield ChargePresentation::AddChargeEffect(game.PlayersDeck->BackStage.AllEntries());
    co_yield self.RecoveryCharasOnBoard();
    co_yield BattleWarmup::RenderAtlasTask();
    // Needs the charas attached above, since RecoveryBoardParticle passes over a cell that has
    // none.
    co_yield self.RecoveryBoardParticles();
    self.RecoveryClockViews();
    self.RecoveryIceParticles();
    // Follows the clock and ice views, so that their counts exist when all are shown.
    co_yield CountView::ShowAll();
    co_yield WedgePresentation::RecoveryPresentation(self.registries_.WedgeRegistry);
    co_yield Gimmic::RecoveryHpBar(game);
    co_yield self.RecoveryStatusIcons();
    co_yield self.RecoveryCurses();
    co_yield self.RecoveryAuras();
    co_yield self.RecoveryCounters();
    co_yield BoardComboIconView::ShowAll();
    std::ranges::for_each(self.registries_.Cemetery.GetAllCemetery(), BackstagePresentation::CreateDetail);
    self.Hud(self.players_).SetHPRate(game.PlayersDeck->Per());
    self.Hud(game.OpponentsRegion()).SetHPRate(game.OpponentsDeck->Per());
  }

 private:
  IBattleUI& Hud(Region side) const { return *UIView::GetUI(side == players_); }
  // A frozen skill still counts as in force; RecoveryStatusIcons tests for that separately.
  bool IsInForce(const Skill& skill) const { return !activity_.IsDead(skill) && !activity_.IsPrevented(skill); }

  template <class Test>
  SkillList SkillsThat(Test test) const {
    // A copy, so the filtering leaves the machine's own list untouched.
    SkillList found = machine_.AllSkills;
    std::erase_if(found, [&](const SkillPtr& skill) { return !test(*skill); });
    return found;
  }

  // These are shown by their parents, or by presentations of their own.
  static bool IsShownElsewhere(const Skill& skill) {
    return IsDesireChild(skill) || IsStellarStreamChild(skill) || IsHoroscopeGroupChild(skill);
  }

  // True if the skill's card is among the newly bounced cards of its side. Only bounce skills and
  // composite children can qualify. A child's id carries a postfix, which is trimmed so that it
  // can match the id of the card.
  bool HasJustBounced(const Skill& skill) const {
    if (skill.Type() != SkillType::BOUNCE && !skill.IsCompositeChild()) return false;
    const std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId());
    return std::ranges::any_of(game_.GetBackStage(skill.Region()).NewBounceCards(),
                               [&](const BattleCardPtr& card) { return card->UqId == uqId; });
  }

  // --- hands

  // The looks of such cards follow their side's sky, which must be known before any of them is drawn.
  void RecoveryStars() const {
    HoroscopePresentation::Initialize(registries_.HoroscopeService);
    StellarStreamPresentation::Initialize(registries_.StellarStreamService, *game_.PlayersDeck, *game_.OpponentsDeck);
  }

  // Before the first draw that draw brings the hands.
  Routine2Ptr RecoveryBackStage() const {
    const auto prepare = [this](const BattleDeck& deck) {
      return BattleWarmup::PreInstantiate(game_.Battle->WaveID, deck.BackStage.AllEntries(), deck.Region,
                                          deck.Region == players_, true);
    };
    // The hands are restored only when the routines of both decks have ended. The turn is tested
    // inside the Func, that is, when this step is reached and not when the routine is built.
    return R::Serial({R::Parallel({prepare(*game_.PlayersDeck), prepare(*game_.OpponentsDeck)}), R::Func([this] {
                        if (game_.TurnCount > 1) BackstagePresentation::Recovery(game_);
                      }),
                      R::WaitOneFrame()});
  }

  Routine2Ptr RecoveryCurses() const {
    std::map<std::string, int> curses;  // by card
    // Counts how many curses point at the same card, so that two curses on one card give a single
    // effect with the number 2. Curses without a specific picker, or whose picker has no card, are
    // passed over.
    for (const SkillPtr& curse : machine_.GetSkills(Step::S2M)) {
      const auto* picker = SkillUtils::GetMethod<SpecificPicker>(*curse);
      if (picker && picker->Card()) ++curses[picker->Card()->UqId];
    }
    return ParallelOver(curses, [this](const auto& cursed) {
      // The key tells only the card, so its side is found by lookup: a card that is not in the
      // player's backstage is taken to be the opponent's.
      const bool isPlayers = game_.PlayersDeck->BackStage.GetCardByUqId(cursed.first) != nullptr;
      return UIView::GetUI(isPlayers)->CurseEffect(cursed.first, cursed.second);
    });
  }

  // The children of a composite aura are shown as the one aura of their card.
  Routine2Ptr RecoveryAuras() const {
    // An aura that has not started yet gets no display.
    const auto isShown = [this](const Skill& skill) { return skill.IsAura() && activity_.IsStarted(skill); };
    return ParallelOver(SkillsThat(isShown), [this](const SkillPtr& aura) {
      if (!aura->IsCompositeChild()) return Hud(aura->Region()).AddAuraDisplay(*aura);
      // The child's id without its postfix is the id of its card. The display is made from a fresh
      // skill built on that card's primary skill; if the card is no longer in the backstage,
      // nothing is shown.
      const BattleCardPtr card =
          game_.GetBackStage(aura->Region()).GetCardByUqId(SkillUtils::TrimCompositeSkillUqIDPostfix(aura->UqId()));
      return card ? Hud(aura->Region()).AddAuraDisplay(Skill(card->Skill_Primary, {})) : R::Empty();
    });
  }

  // --- the board

  Routine2Ptr RecoveryCharasOnBoard() const {
    // The model names the filled cells and the view supplies the pieces. A cell lacking a view or
    // a piece is skipped, and a piece without a card is only made visible.
    return ParallelOver(game_.Board().FilledCells(), [this](const GameBoardCellModel* cell) {
      const GameBoardCellView* view = GameBoardView::CellAt(cell->Location());
      if (!view || !view->HasPiece()) return R::Empty();
      view->Piece()->Object().SetActive(true);
      return cell->Card() ? RecoveryCharaOnBoard(*cell, *view->Piece()) : R::Empty();
    });
  }

  // Creates the assets of the card on this cell, then attaches its chara and dresses its piece.
  // The state of the piece is gathered from all skills that carry the card's id.
  Routine2Ptr RecoveryCharaOnBoard(const GameBoardCellModel& cell, GamePiece& piece) const {
    const BattleCardPtr card = cell.Card();
    const bool isPlayers = cell.Region() == players_;
    bool isPrevented = false, isTrap = false;
    for (const SkillPtr& skill : SkillsThat([&](const Skill& each) { return each.UqId() == card->UqId; })) {
      // One match is enough for either flag. Only skills other than the primary one can mark the
      // piece as prevented, while a trap counts only as long as it is neither dead nor prevented.
      isPrevented |= !skill->IsPrimary() && activity_.IsPrevented(*skill);
      isTrap |= skill->IsTrap() && IsInForce(*skill);
    }
    const int waveId = game_.Battle->WaveID;
    // Runs later, after the pool has been created, so it captures by value; the location is copied
    // out because the cell is only a reference. If the pool or one of its two parts is missing,
    // the cell stays as it is.
    const auto attach = [=, location = cell.Location()] {
      const CharaAssetPool* assets = BattleWarmup::RetrieveCharaAssetPool(waveId, card->UqId);
      if (!assets || !assets->Piece || !assets->Chara) return;
      GameBoardView::Instance()->AttachChara(location, *assets->Chara, SubstanceMode::CAMERAZOOM);
      assets->Piece->GetTransform().SetLocalScale(GamePieceBehaviour::PIECE_SCALE);
      assets->Piece->SyncAtlasToThumb();
      assets->Piece->SetTrapStatus(isTrap, isPlayers);
      assets->Piece->ActivateSkillIcon();
    };
    // The argument !isTrap || isPlayers is false in one case alone, the opponent's trap in force.
    // The player's own trap and any ordinary card give true.
    return R::Serial({BattleWarmup::CreateCharaAssetPool(waveId, card, cell.Region(), isPlayers, !isTrap || isPlayers,
                                                         &piece, isPrevented),
                      R::Func(attach)});
  }

  Routine2Ptr RecoveryBoardParticles() const {
    // Picks the primary, kept skills that lie on the board in force and are either traps or
    // watched for their lifetime. Streams and horoscope groups are left out because
    // RecoveryCounters brings them back, and a card that has just bounced gets no mark.
    const auto isMarked = [this](const Skill& skill) {
      return skill.IsKeep() && skill.IsPrimary() && locations_.HasLocation(skill) && IsInForce(skill) &&
             (skill.IsTrap() || SkillUtils::IsLifeTimeWatcherSkill(skill)) && !IsShownElsewhere(skill) &&
             !IsStellarStream(skill) && !IsHoroscopeGroup(skill) && !HasJustBounced(skill);
    };
    return ParallelOver(SkillsThat(isMarked), [this](const SkillPtr& skill) { return RecoveryBoardParticle(skill); });
  }

  // Shows nothing unless the skill has a location, the cell there has a chara and an effect id is
  // found for it.
  Routine2Ptr RecoveryBoardParticle(const SkillPtr& skill) const {
    const std::optional<Location> location = locations_.GetLocation(*skill);
    GameBoardCellView* cell = location ? GameBoardView::CellAt(*location) : nullptr;
    const std::string fxId = BoardEffects::GetBoardFxIdBySkill(*skill, game_.Model().TrapComboStatusManager, players_);
    if (!cell || !cell->Chara() || fxId.empty()) return R::Empty();

    // Bounce and child reversal skills have presentations of their own, which decide whether a
    // mark is needed; the rest get the effect looked up above.
    const Routine2Ptr mark =
        skill->Type() == SkillType::BOUNCE ? BouncePresentation::ShowBounceBoardEffectIfNeed(machine_, skill, location)
        : IsChildReversalSkill(*skill) ? ReversalPresentation::ShowReversalBoardEffectIfNeed(machine_, *skill, location)
                                       : BoardEffects::Instance().ShowBoardFX(fxId, *cell, skill);
    return R::Serial({mark, R::Func([=, this] {
                        // Runs after the mark is shown, since it raises the level of an existing
                        // poison. The level is one more than the strikes counted: 2 strikes give
                        // level 3, and with none the mark is left at its first look.
                        const int strikes = registries_.CumulativeDamageRegistory.GetCumulativeDamage(skill->UqId());
                        if (skill->Type() == SkillType::POISON && strikes >= 1) {
                          PoisonPresentation::DeadlyPoisonLvUpImmediately(*skill, strikes + 1);
                        }
                        DamageFieldPresentation::ShowPatternIcon(*skill, registries_.DamageFieldService,
                                                                 skill->Region(), game_.TurnCount, location);
                      })});
  }

  // Clocks come from three sources: the watchers in S10B, the bombs in S2L and the traps that are
  // not prevented. Bombs and traps are passed a count of 0, while a watched skill shows its
  // duration from the registry.
  void RecoveryClockViews() const {
    for (const SkillPtr& watcher : machine_.GetSkills(Step::S10B)) RecoveryClockView(*watcher);
    for (const SkillPtr& bomb : machine_.GetSkills(Step::S2L)) {
      const std::optional<Location> location = locations_.GetLocation(*bomb);
      BattlePresentation::AddClockView(bomb, location, 0);
      // A bomb's clock blinks from the start, provided its cell can be found.
      if (GameBoardCellView* cell = location ? GameBoardView::CellAt(*location) : nullptr) cell->StartBlinkClockView();
    }
    const auto isSetTrap = [this](const Skill& skill) { return skill.IsTrap() && !activity_.IsPrevented(skill); };
    for (const SkillPtr& trap : SkillsThat(isSetTrap))
      BattlePresentation::AddClockView(trap, locations_.GetLocation(*trap), 0);
  }

  // A watcher only keeps the time, so the clock is drawn for the skill it watches: the first one
  // with the same id and the same primary flag that is not itself a watcher. Without such a skill
  // there is no clock.
  void RecoveryClockView(const Skill& watcher) const {
    if (!SkillUtils::IsClockWatcher(watcher) || watcher.UqId().find("_conv") != std::string::npos) return;
    const SkillList watched = SkillsThat([&](const Skill& skill) {
      return skill.UqId() == watcher.UqId() && skill.IsPrimary() == watcher.IsPrimary() &&
             !SkillUtils::IsClockWatcher(skill);
    });
    if (watched.empty()) return;
    const SkillPtr& skill = watched.front();
    if (IsChildRedraw(skill->Type()) || IsShownElsewhere(*skill) || HasJustBounced(*skill)) return;

    const ClockSkillWatcherRegistry& clocks = game_.Model().ClockSkillWatcherRegistry;
    // An aura has no place on the board, so its clock goes to the backstage.
    if (skill->IsAura()) return BackstagePresentation::AddClockCountView(skill, clocks, skill->Region() == players_);
    BattlePresentation::AddClockView(skill, locations_.GetLocation(*skill), clocks.GetDuration(*skill));
  }

  void RecoveryIceParticles() const {
    for (const IceInfo& ice : locations_.GetAllIcedPiece()) {
      GameBoardCellView* cell = GameBoardView::CellAt(ice.Location);
      // Ice whose time has run down to 0 is not drawn, nor is ice on a cell that has no piece to
      // freeze.
      if (!cell || !cell->HasPiece() || ice.Time == 0) continue;
      cell->AddClockIceView(ice.Time);
      BoardEffects::Instance().SetIceParticle(*cell, players_);
      cell->Piece()->SetIce();
    }
  }

  // --- beside the HUDs

  bool IsActiveSkill(const SkillPtr& skill) const {
    // Active here means listed under at least one step of the turn. Every step is searched, so the
    // cost grows with all the lists together.
    for (int step = 0; step < static_cast<int>(StepCount); ++step) {
      if (std::ranges::count(machine_.GetSkills(static_cast<Step>(step)), skill) > 0) return true;
    }
    return false;
  }

  Routine2Ptr RecoveryStatusIcons() const {
    // The first, rough choice: curses stay only if kept, and burst barriers are dropped. The
    // picking curses of S2M and the whole of S2J are added next, and the filter below then applies
    // to all of them alike.
    SkillList skills = SkillsThat([](const Skill& skill) {
      return (skill.Type() != SkillType::CURSE || skill.IsKeep()) && skill.Type() != SkillType::BURST_BARRIER;
    });
    for (const SkillPtr& curse : machine_.GetSkills(Step::S2M)) {
      if (IsPickingCurse(*curse)) skills.push_back(curse);
    }
    std::ranges::copy(machine_.GetSkills(Step::S2J), std::back_inserter(skills));
    std::erase_if(skills, [this](const SkillPtr& skill) {
      // Three ways to earn an icon: the skill asks for one, it is a composite child, or it is kept
      // and still listed under a step.
      const bool hasIcon = skill->NeedIcon() || skill->IsCompositeChild() || (skill->IsKeep() && IsActiveSkill(skill));
      // To stay, a skill must be in force, not frozen, entitled to an icon, and either primary or
      // a curse. An aura must also be active, and horoscope groups and their children are always
      // removed.
      return !IsInForce(*skill) || activity_.IsFrozen(*skill) || !hasIcon ||
             !(skill->IsPrimary() || skill->Type() == SkillType::CURSE) || (skill->IsAura() && !IsActiveSkill(skill)) ||
             IsHoroscopeGroup(*skill) || IsHoroscopeGroupChild(*skill);
    });
    const auto add = [this](const SkillPtr& skill) { return StatusIconPresentation::AddStatusIcon(skill, players_); };
    // Barriers are read from their own service, not from the list of skills, and their icons are
    // added alongside.
    return R::Parallel(
        {ParallelOver(skills, add), BarrierPresentation::RecoveryStatusIcons(registries_.BarrierService, players_)});
  }

  // Brings back, one after another, the counters and the presentations of desires, streams and
  // horoscopes, whose children IsShownElsewhere keeps off the board.
  Routine2Ptr RecoveryCounters() const {
    return R::Serial(
        {SideCounters::RecoveryPresentation(players_, registries_), DesirePresentation::RecoveryPresentation(game_),
         StellarStreamPresentation::RecoveryPresentation(players_, locations_, registries_.StellarStreamService,
                                                         *game_.PlayersDeck, *game_.OpponentsDeck),
         HoroscopePresentation::RecoveryPresentation(players_, registries_.HoroscopeService, activity_, locations_)});
  }

  GameMaster& game_;
  const TurnStateMachine& machine_;
  const RegistryFacade& registries_;
  const SkillActivityRegistry& activity_;
  const SkillLocationRegistry& locations_;
  const Region players_;
};

}  // namespace

Routine2Ptr BattleRecovery::RecoveryView(GameMaster& game, std::vector<std::string> introducedAuras) {
  // The auras are moved into the coroutine, which owns them from then on, but the game is passed
  // by reference and must stay alive until the routine has ended.
  return Hosted(ViewRecovery::Run(game, std::move(introducedAuras)));
}

}  // namespace game
