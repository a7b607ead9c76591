/*
 * Works out from the battle alone what has to stand on the stage, compares that with what the
 * views show, and pairs each difference with a routine that mends it. Observer reads the battle
 * and fills one StandingThings. Inspector takes this as its fixed measure, reads the HUDs, the
 * hands, the marks and the cells, and collects StageFaults. SettleStage does both when its routine
 * starts and then plays the mends one after another. The mends run after the Inspector is gone, so
 * they carry copies of what they need and refer only to the GameMaster and the views, which must
 * outlive them.
 */
#include "game/stage/sequence/standing.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/curse_extractor.h"
#include "game/definitions/battles/sides.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;

// --- by the battle

class Observer {
 public:
  explicit Observer(const GameMaster& game)
      : machine_(game.TStateMachine()),
        model_(game.Model()),
        activity_(model_.SkillActivityRegistry),
        players_(game.PlayersRegion()) {}

  // Moves the result out of the member, so an Observer is good for one call. The passes build on
  // each other: icons and counts keep the first entry they get, so what the skills in force enter
  // stands before the later steps add theirs.
  StandingThings Observe() {
    for (const SkillPtr& skill : machine_.AllSkills) {
      if (!IsInForce(*skill)) continue;
      // The trimmed id serves as the card's id: InspectAuras looks the auras up by the CardUqId of
      // a hand piece.
      if (skill->IsAura() && activity_.IsStarted(*skill))
        things_.auras[SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId())].push_back(skill);
      if (HasIcon(*skill)) AddIcon(skill);
      if (skill->IsPrimary() && !skill->IsAura() && !SkillUtils::IsClockWatcher(*skill)) AddToBoard(skill);
    }
    for (const Step step : {Step::S2G, Step::S2J, Step::S2M}) {  // in the next draw these lock, freeze and curse
      for (const SkillPtr& skill : machine_.GetSkills(step)) {
        // A skill in force gets an icon in S2G and S2J, but in S2M only if it is a picking curse.
        // One that is dead or prevented gets an icon only while the lock it has laid still holds.
        if (IsInForce(*skill) ? step != Step::S2M || IsPickingCurse(*skill) : Locks(*skill)) AddIcon(skill);
      }
    }
    // A cell that already has a count from AddToBoard keeps it, as AddClock does not overwrite.
    // The 0 reaches only cells without one.
    for (const SkillPtr& bomb : machine_.GetSkills(Step::S2L)) AddClock(*bomb, 0);  // and these go off
    for (const Region side : {Region::BLACK, Region::WHITE}) AddIconsOfSide(side);
    for (const IceInfo& ice : model_.SkillLocationRegistry.GetAllIcedPiece()) {
      // Ice with no turns left is not entered, and InspectIce reads a missing entry as 0, so such
      // a cell has to show none.
      if (ice.Time > 0) things_.ice.insert({ice.Location.Index(), ice.Time});
    }
    return std::move(things_);
  }

 private:
  // A frozen skill still counts as in force here; HasIcon turns it away by itself.
  bool IsInForce(const Skill& skill) const { return !activity_.IsDead(skill) && !activity_.IsPrevented(skill); }

  // It is dead as soon as it has locked the other side's hand, which stays so for a turn.
  bool Locks(const Skill& skill) const {
    return skill.Type() == SkillType::LOCK_BS && activity_.IsLockedBackStage(BattleUtils::Invert(skill.Region()));
  }

  // An aura has an icon only if its side's introduced auras include it. A child of a stellar
  // stream skips that test and is judged like an ordinary skill: it must be primary and not made
  // by an order skill.
  bool HasIcon(const Skill& skill) const {
    if (activity_.IsFrozen(skill) || !skill.IsKeep() || skill.Type() == SkillType::BURST_BARRIER ||
        IsHoroscopeGroupChild(skill))
      return false;
    if (skill.IsAura() && !IsStellarStreamChild(skill)) {
      const SkillList& introduced = AuraPresentation::IntroducedAuras(skill.Region());
      return std::ranges::any_of(introduced, [&](const SkillPtr& aura) { return aura->UqId() == skill.UqId(); });
    }
    return skill.IsPrimary() && !model_.Registries.OrderRegistry(skill.Region()).IsCreatedByOrderSkill(skill);
  }

  // A barrier outlives its piece. The leader of a horoscope shows day or night to the end of the battle.
  void AddIconsOfSide(Region side) {
    const RegistryFacade& registries = model_.Registries;
    if (registries.BarrierService.GetTotalBarrier(side) > 0) {
      for (const SkillPtr& barrier : registries.BarrierService.GetBarrierSkillIfExist(side, BurstType::UNKNOWN))
        AddIcon(barrier);
    }
    AddIcon(registries.HoroscopeService.LeaderSkill(side), true);
  }

  // One skill may yield several icons, for either side. An icon is known by its id and its side
  // together, so the same id can stand once on each side, and the first skill to bring it is the
  // one kept.
  void AddIcon(const SkillPtr& skill, bool isForced = false) {
    for (const auto& [uqId, isPlayers] : StatusIconPresentation::IconsOf(skill, players_, isForced)) {
      const auto isKnown = [&](const auto& icon) { return icon.uqId == uqId && icon.isPlayers == isPlayers; };
      if (std::ranges::none_of(things_.icons, isKnown)) things_.icons.push_back({uqId, isPlayers, skill});
    }
  }

  // What other skills have made up is shown by these.
  static bool IsMadeUp(const Skill& skill) {
    return IsDesireChild(skill) || IsStellarStreamChild(skill) || IsHoroscopeGroupChild(skill);
  }

  void AddToBoard(const SkillPtr& skill) {
    if (IsMadeUp(*skill)) return;
    const std::optional<Location> place = model_.SkillLocationRegistry.GetLocation(*skill);
    // A skill without a location, or whose cell has lost its card, leaves no trap, mark or count.
    if (!place || !model_.Board.GetCellByLocation(*place).HasCard()) return;
    if (skill->IsTrap() && model_.TrapComboStatusManager.IsActiveTrap(*skill)) things_.traps.insert(place->Index());
    AddMark(skill, *place);
    if (skill->IsKeep()) AddClock(*skill, model_.ClockSkillWatcherRegistry.GetDuration(*skill));
  }

  // The parts of a composite skill have one mark. A bounce or a reversal shows its own when it is the last of them.
  void AddMark(const SkillPtr& skill, Location place) {
    const std::string key = BoardEffects::KeyOf(*skill);
    const auto isKnown = [&](const StandingThings::Mark& mark) { return mark.key == key; };
    if (std::ranges::any_of(things_.marks, isKnown)) return;
    std::string fxId = BoardEffects::GetBoardFxIdBySkill(*skill, model_.TrapComboStatusManager, players_);
    // Marks of traps and of lifetime clocks must stand. Others are entered as allowed, so
    // InspectMarks leaves them alone if they are there and does not ask for them if they are not.
    bool isDue = skill->IsTrap() || SkillUtils::GetClockSkillType(*skill) == ClockType::LIFETIME;
    if (skill->IsCompositeChild() && (skill->Type() == SkillType::BOUNCE || IsChildReversalSkill(*skill))) {
      const SkillList brothers = SkillUtils::GetCompositeBrotherSkills(machine_, *skill);
      // While another part is in force, this one enters nothing and leaves the key free for it.
      if (std::ranges::any_of(brothers, [&](const SkillPtr& brother) { return IsInForce(*brother); })) return;
      fxId = skill->Type() == SkillType::BOUNCE ? "B_BOC" : IsChildHealOfReversalHeal(*skill) ? "B_RH" : "B_RE";
      isDue = true;
    }
    if (!isDue && skill->Type() == SkillType::POISON &&
        model_.Registries.CumulativeDamageRegistory.GetCumulativeDamage(skill->UqId()) > 0) {
      fxId = "B_PS_DEADLY";  // it comes with the first growth
      isDue = true;
    }
    // Without an effect there is no entry, so a mark that still stands under this key is reported
    // as left over.
    if (!fxId.empty() && fxId != "null") things_.marks.push_back({key, fxId, place, skill, isDue});
  }

  // A clock bomb that has become a guard for one turn counts no more.
  void AddClock(const Skill& skill, int turns) {
    if (Contains(skill.UqId(), "_conv")) return;
    const std::optional<Location> place = model_.SkillLocationRegistry.GetLocation(skill);
    const auto clock = place ? BattlePresentation::ClockOf(skill, turns) : std::nullopt;
    // Insert keeps the first count of a cell. A bomb entered with 2 turns stays at 2 when the S2L
    // pass comes with 0.
    if (clock) things_.clocks.insert({place->Index(), *clock});
  }

  // Members are initialised in the order of their declaration, and activity_ is taken from model_,
  // so it has to stay below it.
  const TurnStateMachine& machine_;
  const BattleModel& model_;
  const SkillActivityRegistry& activity_;
  const Region players_;
  StandingThings things_;
};

// --- against the stage

class Inspector {
 public:
  explicit Inspector(const GameMaster& game) : game_(game), things_(StandingThings::Of(game)) {}

  // The faults come out in the order in which SettleStage mends them: icons and auras side by
  // side, then marks, then the cells. Holes and cells without a piece are passed over. The list is
  // moved out, so this too is good for one call.
  std::vector<StageFault> Inspect() {
    for (const bool isPlayers : {true, false}) {
      InspectIcons(isPlayers);
      InspectAuras(isPlayers);
    }
    InspectMarks();
    for (const GameBoardCellModel& cell : game_.Board().AllCells()) {
      GameBoardCellView* view = cell.IsHole() ? nullptr : GameBoardView::CellAt(cell.Location());
      if (!view || !view->HasPiece()) continue;
      InspectClock(*view);
      InspectIce(*view);
      InspectTrap(*view);
    }
    return std::move(faults_);
  }

 private:
  void Add(const std::string& what, Routine2Ptr mend) { faults_.push_back({what, std::move(mend)}); }

  void InspectIcons(bool isPlayers) {
    const std::string side = isPlayers ? "the player's icon " : "the opponent's icon ";
    const std::vector<std::string> shown = Props::Hud(isPlayers).IconStatus().UqIds();
    std::set<std::string> due;
    for (const auto& [uqId, isHis, skill] : things_.icons) {
      // The order of the tests matters. The side comes first, so that the other side's ids stay
      // out of `due`; the insertion comes before the look at `shown`, so that icons already
      // standing are in `due` too and the second loop does not remove them.
      if (isHis != isPlayers || !due.insert(uqId).second || std::ranges::count(shown, uqId) > 0) continue;
      Add(side + uqId + " is missing", R::Lazy([isPlayers, uqId = uqId, skill = skill->SkillDef()] {
            return Props::Hud(isPlayers).IconStatus().AddIcon(skill, uqId, true, 0);
          }));
    }
    for (const std::string& uqId : shown) {
      if (!due.contains(uqId))
        Add(side + uqId + " is left over",
            R::Lazy([=] { return Props::Hud(isPlayers).IconStatus().RemoveIcon(uqId); }));
    }
  }

  void InspectAuras(bool isPlayers) {
    for (IBackStagePiece* piece : Props::Hud(isPlayers).BackStagePieces()) {
      const auto due = things_.auras.find(piece->CardUqId());
      const bool isDue = due != things_.auras.end();
      // A piece that is not shown is left as it is, whatever its aura.
      if (!piece->IsShown() || piece->IsShowingAura() == isDue) continue;
      // The list of auras is copied out of things_, which does not live as long as the mend. For
      // an aura left over the list is empty, so the loop adds no counts and the piece's own count
      // is set to 0 instead.
      Add("the aura of " + piece->CardUqId() + (isDue ? " is missing" : " is left over"),
          R::Func([=, &game = game_, auras = isDue ? due->second : SkillList()] {
            isDue ? piece->ShowAura() : piece->HideAura();
            if (auto* own = dynamic_cast<PieceView*>(piece); own && !isDue) own->ChangeClockCount(0);
            for (const SkillPtr& aura : auras)
              BackstagePresentation::AddClockCountView(aura, game.Model().ClockSkillWatcherRegistry, isPlayers);
          }));
    }
  }

  // What is left over is reported before what is missing, and the mends keep that order. Removal
  // goes by key alone, so the other way round it would take away a new mark with the same key. A
  // poison that has grown shows this: its old mark differs from "B_PS_DEADLY", so it is removed
  // first and the deadly one is shown after it.
  void InspectMarks() {
    std::set<std::string> standing;
    for (const BoardEffects::Mark& shown : BoardEffects::Instance().Marks()) {
      const auto mark = std::ranges::find(things_.marks, shown.key, &StandingThings::Mark::key);
      // Key, cell and effect must all agree; a mark on the wrong cell is removed and, if due,
      // shown anew.
      if (mark != things_.marks.end() && mark->place == shown.place && mark->fxId == shown.fxId) {
        standing.insert(shown.key);
      } else {
        Add("the mark " + shown.fxId + " of " + shown.key + " is left over",
            R::Func([key = shown.key] { BoardEffects::Instance().RemoveBoardEffect(key); }));
      }
    }
    for (const StandingThings::Mark& mark : things_.marks) {
      if (mark.isDue && !standing.contains(mark.key))
        Add("the mark " + mark.fxId + " of " + mark.key + " is missing", ShowMark(mark));
    }
  }

  // Brings back the mark together with what has gathered on it. The poison's level is one above
  // its cumulative damage, so 2 gives level 3, and at 0 the level is not touched. The mark is
  // copied into the routine, as things_ will be gone.
  Routine2Ptr ShowMark(const StandingThings::Mark& mark) const {
    return R::Serial({Props::ShowMark(mark.fxId, mark.place, mark.skill), R::Func([&game = game_, mark] {
                        const RegistryFacade& registries = game.Model().Registries;
                        const Skill& skill = *mark.skill;
                        const int strikes = registries.CumulativeDamageRegistory.GetCumulativeDamage(skill.UqId());
                        if (strikes > 0) PoisonPresentation::DeadlyPoisonLvUpImmediately(skill, strikes + 1);
                        DamageFieldPresentation::ShowPatternIcon(skill, registries.DamageFieldService, skill.Region(),
                                                                 game.TurnCount, mark.place);
                      })});
  }

  // Looks only at clocks and bombs; another kind of count on the cell is taken as nothing shown
  // and is not removed.
  void InspectClock(GameBoardCellView& cell) {
    const CountView* shown =
        cell.Count() && (cell.Count()->IsClock() || cell.Count()->IsBomb()) ? cell.Count() : nullptr;
    const auto due = things_.clocks.find(cell.Location().Index());
    if (due == things_.clocks.end()) {
      if (shown)
        Add("the count at " + cell.Location().ToString() + " is left over",
            R::Func([&cell] { cell.DestroyClockView(); }));
      return;
    }
    const CountView::Property& clock = due->second;
    const bool isBomb = clock.clockType == ClockViewType::CLOCK_BOMB;
    // A bomb never has to show less than 1: at 0 turns it is in order when it shows 1, and its
    // mend makes it blink. A clock has to show its exact number. The kind must agree as well, so a
    // clock at 2 does not pass for a bomb at 2.
    if (shown && shown->IsBomb() == isBomb && shown->Count() == (isBomb ? std::max(clock.turn, 1) : clock.turn)) return;
    Add("the count at " + cell.Location().ToString() + " shows " + (shown ? NumberText(shown->Count()) : "nothing") +
            " instead of " + NumberText(clock.turn),
        R::Func([&cell, clock, isBomb] {
          cell.AddClockView(clock);
          if (isBomb && clock.turn == 0) cell.StartBlinkClockView();
        }));
  }

  void InspectIce(GameBoardCellView& cell) {
    const auto ice = things_.ice.find(cell.Location().Index());
    const int due = ice == things_.ice.end() ? 0 : ice->second, shown = Props::IceCountOf(cell);
    if (due == shown) return;
    Add("the ice at " + cell.Location().ToString() + " shows " + NumberText(shown) + " instead of " + NumberText(due),
        R::Func([&cell, due, players = game_.PlayersRegion()] {
          // The count, the particles and the piece's own ice change together, in both directions,
          // since only the count is compared.
          if (due == 0) {
            cell.DestroyClockIceView();
            BoardEffects::Instance().RemoveIceParticle(cell);
            cell.Piece()->RemoveIce();
          } else {
            cell.AddClockIceView(due);
            BoardEffects::Instance().SetIceParticle(cell, players);
            cell.Piece()->SetIce();
          }
        }));
  }

  void InspectTrap(GameBoardCellView& cell) {
    const bool isTrap = things_.traps.contains(cell.Location().Index());
    if (cell.Piece()->IsTrap() == isTrap) return;
    const bool isPlayers = cell.Piece()->Region() == game_.PlayersRegion();
    // "Lies open" means that the battle has an active trap here but the piece is not set as one;
    // "is hidden" is the reverse. One mend serves both, as it sets the piece to what the battle
    // says.
    Add("the trap at " + cell.Location().ToString() + (isTrap ? " lies open" : " is hidden"), R::Func([=, &cell] {
          cell.Piece()->SetTrapStatus(isTrap, isPlayers);
          cell.Piece()->SyncAtlasToThumb();
        }));
  }

  const GameMaster& game_;
  const StandingThings things_;
  std::vector<StageFault> faults_;
};

}  // namespace

StandingThings StandingThings::Of(const GameMaster& game) {
  return Observer(game).Observe();
}

std::vector<StageFault> FaultsOfStage(const GameMaster& game) {
  return Inspector(game).Inspect();
}

Routine2Ptr SettleStage(const GameMaster& game) {
  // The faults are looked for when the routine starts, not when it is made, so it sees the stage
  // as the steps before it have left it. The undead effect is refreshed in either case; the anchor
  // and the counts follow only when something was mended.
  return R::Lazy([&game] {
    const std::vector<StageFault> faults = FaultsOfStage(game);
    if (faults.empty()) return UndeadEffect::Refresh(game);
    return R::Serial({UndeadEffect::Refresh(game),
                      SerialOver(faults, [](const StageFault& fault) { return fault.mend->EndTime(0); }),
                      StatusIconPresentation::UpdateAnchor(), CountView::ShowAll()});
  });
}

}  // namespace game
