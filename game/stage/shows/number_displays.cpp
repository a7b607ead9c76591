/*
 * Builds the damage and heal numbers shown over the board and routes them to HP bars. DisplayMaker
 * turns one skill into a display, reading its amount from what ModelVisitor has gathered for the
 * turn, and the creation functions below wrap it for lists, auras, traps and late damage. The
 * resulting lists then go to ShowAll, EnhanceAll, CountOnBoard and GoToHPBar, which turn them into
 * routines for a sequence to play. Skill and cell displays are also remembered weakly in the stage
 * state, so that Destroy can take down those still alive.
 */
#include "game/stage/shows/number_displays.h"

#include <algorithm>

#include "game/base/numbers/rounding.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/board/board.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/skills/skill_param.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/props.h"

namespace game {
namespace {

using enum SkillDisplayType;
using CountType = SkillDisplay_Count::CountType;

// Weak on purpose: the list must not keep a finished display alive, as its owners are the lists
// and routines that use it.
struct MadeDisplays {
  std::vector<std::weak_ptr<ISkillDisplay>> all;
};

// Expired entries are dropped on each call, so the list stays about as long as the number of
// living displays instead of growing through the battle.
void Remember(const SkillDisplayPtr& display) {
  auto& all = StageState<MadeDisplays>().all;
  std::erase_if(all, [](const auto& made) { return made.expired(); });
  all.push_back(display);
}

// Null when there is no view for the location, so whoever uses the result must accept a display
// without a cell.
SceneObject* CellObject(std::optional<Location> location) {
  GameBoardCellView* cell = Props::Cell(location);
  return cell ? &cell->Object() : nullptr;
}

// Gives one entry per cell in the same order, null entries included. The count builders divide by
// the size of this list, so leaving out cells without a view would change the share of each piece.
template <class Cells>
SkillDisplay_Count::Places PlacesOf(const Cells& cells) {
  SkillDisplay_Count::Places places;
  for (const GameBoardCellModel* cell : cells) places.push_back(CellObject(cell->Location()));
  return places;
}

// `first` is the kind that counts the own side; those for the other side, for both and for flips follow it.
SkillDisplayType CountKindOf(const Skill& skill, SkillDisplayType first) {
  // Plain arithmetic on the enum: self, enemy, both and flip kinds must stay four consecutive
  // values in that order, for damage as for heals.
  const auto nth = [&](int offset) { return static_cast<SkillDisplayType>(static_cast<int>(first) + offset); };
  // SkillTarget is used as a number here: the side with value 1 gives `first` itself, value 2 the
  // kind after it. UNKNOWN names no side to count, so it falls back to a single number.
  const auto of = [&](SkillTarget side) {
    return side == SkillTarget::UNKNOWN ? SINGLE : nth(static_cast<int>(side) - 1);
  };
  if (const auto* method = GetSkillCalcMethod<ByPiecesOnBoard>(skill)) return of(method->Target());
  if (const auto* method = GetSkillCalcMethod<ByTotalPieces>(skill)) return of(method->Target());
  return GetSkillCalcMethod(skill, "ByFlip") ? nth(3) : SINGLE;
}

// A range test, so every counter kind has to lie between these two in the enum, and no other kind
// may.
bool IsCounterKind(SkillDisplayType type) {
  return type >= COUNTER_ATK && type <= COUNTER_POISON;
}

// Two independent questions: a strong field skill gets a count over the pieces, and one made by an
// aura is shown at the backstage piece, not at a cell.
SkillDisplayType KindOfFieldSkill(const Skill& skill) {
  const bool isAura = IsGeneratedByDfAura(skill.UqId());
  if (IsDfStrong(skill.UqId())) return isAura ? BACKSTAGE_DAMAGEFIELD_COUNT : DAMAGEFIELD_COUNT;
  return isAura ? BACKSTAGE : SINGLE;
}

// The children of most composite skills bear their parent's name; those of these families their own.
const std::string& LabelIdOf(const Skill& skill) {
  static constexpr std::string_view OWN[] = {"ETR",   "ORCL",  "DBFHL", "DBFBF",   "CLPS",   "TBHL",  "PSHL",
                                             "FBHL",  "DMGHL", "HLFW",  "ISPRDMG", "DBFDMG", "TBDMG", "ENETB",
                                             "PSDMG", "ENEPS", "RHDMG", "REHL",    "RDDMG",  "RDTB",  "RDHL",
                                             "RDPS",  "RDFB",  "DMGCC", "WDGDMG",  "WDGTB"};
  const std::string& parent = skill.ParentSkillId();
  // Matching is by prefix, so a parent id made of ETR and any suffix belongs to that family. A
  // skill without a parent has only its own id to use.
  const bool isOwn =
      parent.empty() || std::ranges::any_of(OWN, [&](std::string_view code) { return parent.starts_with(code); });
  return isOwn ? skill.Id() : parent;
}

// Holds a forced colour for one skill id as long as it lives. Registering hands back the colour
// that was set before, and the destructor puts that one back, so nested uses unwind correctly.
class ForcedColor {
 public:
  ForcedColor(std::string skillId, SkillColor color)
      : skillId_(std::move(skillId)), before_(SkillAssetMapper::RegisterForceSkillColor(skillId_, color)) {}
  ~ForcedColor() { SkillAssetMapper::RegisterForceSkillColor(skillId_, before_); }

 private:
  // Has to be declared before before_, whose initializer already reads it.
  std::string skillId_;
  SkillColor before_;
};

// The making of one skill's display. It starts from the value before enhancements, which its expressions bring back.
class DisplayMaker {
 public:
  // enhancedAs_ begins as the skill's own type; only soul skills replace it later, with the kind
  // of damage they have reserved.
  DisplayMaker(SkillDisplayType type, const Skill& skill, ModelVisitor& mVisitor)
      : type_(type), skill_(skill), m_(mVisitor), enhancedAs_(skill.Type()) {}

  // The value comes first because ReadValueAndCell may also change type_ and enhancedAs_, on which
  // Build and Enhance depend. Counter kinds skip that step and so get no cell. The damage kind and
  // the specified damage matter to counters alone.
  std::shared_ptr<SkillDisplay> Make(DmgType dmgType, bool force, std::optional<SpecifyDamageObject> specified) {
    setup_.forceDisplayATK = force;
    if (IsCounterKind(type_))
      setup_.value = CounterValue(dmgType, specified);
    else
      ReadValueAndCell();
    const std::shared_ptr<SkillDisplay> display = Build();
    Enhance(*display);
    Place(display);
    return display;
  }

 private:
  // Divides the enhancement out of a final amount. With a value of 300 and a total of 1.5 the
  // display starts at 200, and the expression added by Enhance leads back to 300. A total of 0
  // cannot be divided out.
  Decimal Unenhanced(const Decimal& value, SkillType as) const {
    const Decimal total = m_.EnhancedSkillRegistry.GetEnhanceTotal(as, skill_);
    return total == 0 ? value : value / total;  // which Enhance then leaves alone
  }

  // A skill that has produced nothing has no entry; it counts as 0 and the map is not touched.
  Decimal Produced(const std::string& key) const {
    const auto found = m_.EffectToValue.find(key);
    return found == m_.EffectToValue.end() ? Decimal(0) : found->second;
  }

  // Picks the registry entry whose damage a counter is measured by. During the walk of clock
  // bombs, thunderbolt and one of the fire kinds are read from their clock bomb counterparts.
  DmgType AnsweredKind(DmgType dmgType) const {
    const auto inWalk = [&](DmgType kind) { return m_.IsClockBombTraverse ? ToClockBomb(kind) : kind; };
    switch (type_) {
      case COUNTER_ATK:
        return DmgType::ATK;
      case COUNTER_HEAL:
        // A heal that answers attacks is measured by the attack damage, whatever kind the caller
        // passed in.
        return Flag(ToAntiDamageInterest(skill_), AntiDamageInterest::Atk) ? DmgType::ATK : WithProtection(dmgType);
      case COUNTER_CURSE_TO_ENEMY:
        return DmgType::CURSE_WITH_PROTECTION;
      case COUNTER_THUNDERBOLT:
        return inWalk(DmgType::THUNDERBOLT_WITH_PROTECTION);
      case COUNTER_DRAIN:
        return DmgType::DRAIN_WITH_DRAGONSCALE;
      case COUNTER_WAVE:
        return DmgType::WAVE_WITH_PROTECTION;
      // The two fire kinds cross over: a counter aimed at self reads the fire that went to the
      // enemy, and the one aimed at the enemy reads the fire that went to self.
      case COUNTER_FIREWALL_TO_SELF:
        return inWalk(DmgType::FIRE_WALL_TO_ENEMY_WITH_PROTECTION);
      case COUNTER_FIREWALL_TO_ENEMY:
        return DmgType::FIRE_WALL_TO_SELF_WITH_PROTECTION;
      default:
        return WithProtection(dmgType);
    }
  }

  // Damage times share plus extra, with enhancements taken out. Damage 1000, share 0.5 and extra
  // 200 make 700; with an enhancement total of 1.4 the display starts at 500.
  Decimal CounterValue(DmgType dmgType, std::optional<SpecifyDamageObject> specified) const {
    // Only skill damage counters and heals can answer one specified hit; the others fall back to
    // the registry's value.
    if (type_ != COUNTER_SKILLDMG && type_ != COUNTER_HEAL) specified.reset();
    const Decimal share = m_.AntiDamageSkillService.GetProtectionOrCounterValue(skill_);
    const Decimal damage = specified ? Decimal(specified->Damage) : m_.DmgRegistry.Value(AnsweredKind(dmgType));
    const bool withExtra = !specified || specified->WithExtra;
    if (type_ == COUNTER_HEAL) {
      // For a fixed counter the share is itself the amount to heal and is not multiplied by the
      // damage. A specified hit that comes without the extra shows 0 for it.
      if (!ProtectionCounterHelper::ExtractFixedDamageCounterCalcMethod(skill_)) return damage * share;
      return withExtra ? share : Decimal(0);
    }
    // The other kinds of counter have no flat part, so the service is not asked for one.
    const bool hasExtra = withExtra && (type_ == COUNTER_ATK || type_ == COUNTER_SKILLDMG || type_ == COUNTER_POISON);
    const Decimal extra = hasExtra ? m_.AntiDamageSkillService.GetCounterExtra(skill_) : Decimal(0);
    return Unenhanced(damage * share + extra, skill_.Type());
  }

  // Finds the amount in one of three places: under the chakra key, in a soul's damage reservation,
  // or under the skill's ordinary key. The cell is looked up last, once it is settled whether the
  // skill stands on the board.
  void ReadValueAndCell() {
    bool isOnBoard = true;
    if (IsChakra(skill_)) {
      setup_.value = Unenhanced(Produced(ModelVisitor::ToEffectToValueKeyForChakra(skill_)), skill_.Type());
    } else if (IsSoul(skill_.Type())) {
      const DamageReservation* reservation = IsSoulUser(skill_.Type())
                                                 ? m_.Registries.SoulRegistry.GetDamageReservation(skill_)
                                                 : m_.Registries.SpiritualPower.GetDamageReservation(skill_);
      // Without a reservation the amount is 0 and the type UNKNOWN. Otherwise the reserved kind
      // decides the enhancements, and for SOULUSER also the look and the target bar.
      setup_.value = reservation ? reservation->Damage : 0;
      enhancedAs_ = reservation ? SoulDamageTypeToSkillType(reservation->Type) : SkillType::UNKNOWN;
      isOnBoard = skill_.Type() != SkillType::SOUL_CONSUMER;
    } else {
      // Replaces the type the caller asked for. It must come before the next line, which tests the
      // new type for being backstage.
      if (IsGeneratedByDf(skill_.UqId())) type_ = KindOfFieldSkill(skill_);
      // Another range test on the enum: all backstage kinds must lie between these two. Such
      // displays, and children of a desire, get no cell because Place or the caller positions
      // them.
      isOnBoard = !(type_ >= BACKSTAGE && type_ <= BACKSTAGE_NO_VALUE) && !IsDesireChild(skill_.UqId());
      if (type_ != NO_VALUE && type_ != BACKSTAGE_NO_VALUE) {
        // Enhancement converts the type in the same way, so that what is divided out here matches
        // what is added back there.
        setup_.value = Unenhanced(Produced(ModelVisitor::ToEffectToValueKey(skill_)),
                                  ConversionRegistry::ConvertSkillTypeToSkillType(skill_.Type()));
      }
    }
    if (isOnBoard) setup_.cell = CellObject(m_.GetSkillLocation(skill_));
  }

  HPBarView* Bar(SkillTarget target) const { return SkillDisplayPresentation::ResolveDest(target, m_.IsPlayersTurn()); }

  // Counters and displays without a value have no range. Backstage singles and the field counts
  // may use the whole screen; the rest start below the guide line, so a screen 1000 high with the
  // line at 200 leaves a height of 800.
  std::optional<Rectangle> Range() const {
    if (IsCounterKind(type_) || type_ == NO_VALUE || type_ == BACKSTAGE_NO_VALUE) return std::nullopt;
    const Vector2 screen = Props::ScreenSize();
    const bool isWhole = type_ == BACKSTAGE || type_ == BACKSTAGE_DAMAGEFIELD_COUNT || type_ == DAMAGEFIELD_COUNT;
    const float top = isWhole ? 0 : EnemyUIView::GuideRangeY();
    return Rectangle{0, top, screen.x, screen.y - top};
  }

  std::shared_ptr<SkillDisplay> Build() {
    std::optional<ForcedColor> blood;
    const std::string& labelId = LabelIdOf(skill_);
    // Set before the icon data is requested and held until Build returns, so the forced colour
    // covers the making of the display and is put back on every return path.
    if (IsDragonBloodExpansion(skill_) && (type_ == SINGLE || type_ == PROTECTION_PIECE))
      blood.emplace(labelId, SkillColor::Red_Orange);
    look_ = {SkillPresentation::ToSkillIconAssetData(skill_, labelId), skill_.Name()};
    const SkillTarget dest = SkillDisplayPresentation::GetDest(skill_, m_.TurnRegion);
    setup_.dest = Bar(dest);
    setup_.range = Range();
    // Relies on the count kinds coming first in the enum, up to HEAL_FLIP. A new kind placed there
    // would be built as a count.
    if (type_ <= HEAL_FLIP) return BuildCount();
    switch (type_) {
      case DRAIN:
      case BACKSTAGE_DRAIN:
        // A drain involves two bars: for drain skills GetDest names the own side, and the inverted
        // target is the bar of the other side.
        return SkillDisplay_Drain::Create(look_, setup_, Bar(Invert(dest)), m_.TurnCount,
                                          m_.DmgRegistry.Value(DmgType::DRAIN_WITH_DRAGONSCALE),
                                          labelId.find("PSDR") != std::string::npos || labelId.starts_with("CTRDR"));
      case NO_VALUE: {
        // Gets a fresh setup with nothing but the cell, so the bar and range worked out above are
        // not passed on.
        const auto cutin = SkillDisplay::Create(look_, {.cell = setup_.cell});
        cutin->RemoveRepulsion();
        return cutin;
      }
      case BACKSTAGE_DAMAGEFIELD_COUNT:
      case DAMAGEFIELD_COUNT:
        return BuildLimitedCount();
      case SOULUSER:
        look_.type = ToModifierType(enhancedAs_);
        // GetDest judges by the skill's type, which says nothing of what a soul releases, so the
        // bar is chosen again from the reserved kind: the turn owner's for a heal, the other one
        // for the rest.
        setup_.dest = Bar(enhancedAs_ == SkillType::HEAL ? SkillTarget::SELF : SkillTarget::ENEMY);
        return SoulUSerSkillDisplay::Create(look_, setup_);
      default:
        return SkillDisplay::Create(look_, setup_);
    }
  }

  // setup_.value holds the whole amount on entry and the share of one piece afterwards: 1200 over
  // 8 pieces becomes 150 each.
  std::shared_ptr<SkillDisplay> BuildCount() {
    const bool isHeal = type_ >= HEAL_COUNT_SELF, byFlips = type_ == DMG_FLIP || type_ == HEAL_FLIP;
    // Sides are relative to the turn: ENEMY means the region that is not on turn. Flip kinds also
    // get a side here, but it goes unused.
    const Region side = type_ == DMG_COUNT_BOTH || type_ == HEAL_COUNT_BOTH     ? Region::BOTH
                        : type_ == DMG_COUNT_ENEMY || type_ == HEAL_COUNT_ENEMY ? BattleUtils::Invert(m_.TurnRegion)
                                                                                : m_.TurnRegion;
    SkillDisplay_Count::Places places;
    if (!byFlips)
      places = PlacesOf(side == Region::BOTH ? m_.Board.FilledCells() : m_.Board.GetRegionCells(side));
    else if (m_.FLines)
      places = PlacesOf(m_.FLines->Flips());
    // With no places, as when there are no flip lines, the divisor is 1 and the whole amount stays
    // in one number.
    setup_.value = setup_.value / Decimal(std::max(1, static_cast<int>(places.size())));
    const CountType count = isHeal ? (byFlips ? CountType::FlipCountHeal : CountType::BoardPieceCountHeal)
                                   : (byFlips ? CountType::FlipCountSkillDmg : CountType::BoardPieceCountSkillDmg);
    return SkillDisplay_Count::Create(count, look_, setup_, std::move(places));
  }

  // Shows a field skill as a count over its target cells, with a cap where the amount has been cut
  // off. A skill without the odd-even method has no places, counts as one piece and is therefore
  // never treated as limited.
  std::shared_ptr<SkillDisplay> BuildLimitedCount() {
    const CountType count = skill_.Type() == SkillType::THUNDERBOLT ? CountType::BoardPieceCountThunderbolt
                            : skill_.Type() == SkillType::POISON    ? CountType::BoardPieceCountPoison
                                                                    : CountType::BoardPieceCountzBolide;
    const auto* method = GetSkillCalcMethod<ByOddEvenPieces>(skill_);
    const auto places = method ? PlacesOf(method->GetTargetCells(m_, skill_)) : SkillDisplay_Count::Places();
    const Decimal total = setup_.value, pieces = std::max(1, static_cast<int>(places.size()));
    // The amount one piece adds, 1 if the skill's parameters name none.
    const Decimal each = SkillParamParser::Parse("coefficient", skill_.SkillDef()->Param, Decimal(1));
    const auto [bonus, penalty] = Enhancement();
    // Only a count that runs into its limit is shown so; any other amount is shared out among the pieces.
    const bool isLimited = pieces > 1 && total > 0 && each * pieces > total && bonus == 1 && penalty == 1;
    // With 100 each, 12 pieces and a total of 1000, the count would reach 1200, so every piece
    // shows 100 and the limit is 1000. With a total of 1200 nothing is cut off and each piece gets
    // 1200 / 12 = 100.
    setup_.value = isLimited ? each : total / pieces;
    if (!isLimited) return SkillDisplay_Count::Create(count, look_, setup_, places);
    const int limit = KWMath::RoundDecimalToInt(total);
    // The lambda holds its own copy of the places, so it can still be called after this method has
    // returned.
    return SkillDisplay_LimitedCount::Create(
        count, look_, setup_, [places] { return places; }, limit, limit);
  }

  // Bonus and penalty as separate factors. Bolides take the fire wall enhancement of the side on
  // turn and have no penalty, hence the 1.
  EnhancedSkillRegistry::Parts Enhancement() const {
    if (skill_.Type() == SkillType::BOLIDE) return {m_.EnhancedSkillRegistry.GetFireWallEnhance(m_.TurnRegion), 1};
    return m_.EnhancedSkillRegistry.Calc(ConversionRegistry::ConvertSkillTypeToSkillType(enhancedAs_), skill_);
  }

  // Adds an expression for each factor that changes the number. A penalty of 0 adds none, not even
  // the bonus, because Unenhanced could not divide by a total of 0 and left the value final.
  void Enhance(SkillDisplay& display) const {
    const auto [bonus, penalty] = Enhancement();
    if (penalty == 0) return;
    if (bonus != 1) display.AddEnhance(bonus);
    if (penalty != 1) display.AddEnhance(penalty);
  }

  // Skills that others have made up stand where those do.
  void Place(const std::shared_ptr<SkillDisplay>& display) const {
    const OrderRegistry& orders = m_.Registries.OrderRegistry(skill_.Region());
    // The HUD is chosen by the skill's own region here, whereas the cases below go by whose turn
    // it is. If the piece is not found, the display stays as it was built.
    if (orders.IsCreatedByOrderSkill(skill_)) {
      IBackStagePiece* piece = Props::Hud(skill_.Region() == m_.PlayersRegion).GetBackStagePieceByUqID(orders.UqId);
      if (piece) display->SetUpRepulsionForAura(&piece->Object());
    }
    if (IsGeneratedByDfAura(skill_.UqId())) {
      // The generated skill's id is the aura's id with a postfix; it has to be trimmed or the HUD
      // would not find the aura's piece.
      IBackStagePiece* piece =
          Props::Hud(m_.IsPlayersTurn()).GetBackStagePieceBySkillUqId(TrimDfGeneratedPostfix(skill_.UqId()));
      if (piece) SkillDisplayPresentation::LayoutThenAddToDisplayList(display, piece->Object(), m_.IsPlayersTurn());
    }
    if (IsDesireChild(skill_.UqId())) DesirePresentation::LayoutThenAddToDisplayList(display, m_.IsPlayersTurn());
  }

  SkillDisplayType type_;
  const Skill& skill_;
  ModelVisitor& m_;
  SkillType enhancedAs_;
  SkillDisplay::Look look_;
  DamageDisplay::Setup setup_;
};

// The damage of one cell, above it and without a name.
SkillDisplayPtr CreateCellDamage(Location location, int damage, NumberStyle style, HP_ModifierType type,
                                 bool toPlayer) {
  const auto display = SkillDisplay::Create({.style = style, .type = type},
                                            {CellObject(location), damage, &Props::Hud(toPlayer).Hpbar()});
  // The offset grows with the screen: at a scale of 0.5 the number sits 60 above the cell. Without
  // a Sync there is nothing to shift.
  if (display->Sync) display->Sync->Offset.y = -120 * SwfUtils::fluidScale();
  Remember(display);
  return display;
}

// Keeps nulls out of the lists, as CreateSkillDisplay returns null when there is no UI.
void Append(SkillDisplayList& displays, SkillDisplayPtr display) {
  if (display) displays.push_back(std::move(display));
}

// Built when it is reached: by then a number may have changed its kind.
template <class Make>
Routine2Ptr ForEach(const SkillDisplayList& displays, Make make) {
  // Emptiness is settled at the call. The lazy routine holds a copy of the list, which keeps the
  // displays alive until it runs and ignores later changes to the caller's list.
  if (displays.empty()) return Routine2::Empty();
  return Routine2::Lazy([=] { return ParallelOver(displays, make); });
}

}  // namespace

// Only heals and damage can become counts. A trap's heal is a counter before anything else, and
// children of the reversal skills stay single numbers however their parent is calculated.
SkillDisplayType ToSkillDisplayType(const Skill& skill) {
  switch (skill.Type()) {
    case SkillType::HEAL:
      if (skill.IsTrap()) return COUNTER_HEAL;
      return IsChildHealOfReversalHeal(skill) ? SINGLE : CountKindOf(skill, HEAL_COUNT_SELF);
    case SkillType::DAMAGE:
      return IsChildDamageOfReversalEnergy(skill) ? SINGLE : CountKindOf(skill, DMG_COUNT_SELF);
    case SkillType::DRAIN:
    case SkillType::CONVERT_DRAIN:
      return DRAIN;
    default:
      return SINGLE;
  }
}

// The first match in the order of the table wins, so an interest in both Atk and Poison gives
// COUNTER_ATK. Fire depends on who owns the turn. An interest with none of these flags gives
// UNKNOWN.
SkillDisplayType ToSkillDisplayType(AntiDamageInterest interest, bool isTurnOwner) {
  using I = AntiDamageInterest;
  const std::pair<I, SkillDisplayType> kinds[] = {
      {I::Atk, COUNTER_ATK},
      {I::Skill, COUNTER_SKILLDMG},
      {I::Curse, COUNTER_CURSE_TO_ENEMY},
      {I::Thunderbolt, COUNTER_THUNDERBOLT},
      {I::Wave, COUNTER_WAVE},
      {I::Drain, COUNTER_DRAIN},
      {I::Poison, COUNTER_POISON},
      {I::Fire, isTurnOwner ? COUNTER_FIREWALL_TO_ENEMY : COUNTER_FIREWALL_TO_SELF}};
  for (const auto& [flag, kind] : kinds) {
    if (Flag(interest, flag)) return kind;
  }
  return SkillDisplayType::UNKNOWN;
}

namespace SkillDisplayPresentation {

void Destroy() {
  // The list is swapped for an empty one before the loop, so a display made or pruned while
  // another is being destroyed cannot disturb the iteration. Displays that are already gone fail
  // to lock and are skipped.
  for (const auto& made : std::exchange(StageState<MadeDisplays>().all, {})) {
    if (const SkillDisplayPtr display = made.lock()) display->Destroy();
  }
}

// Each display gets a maker of its own, since making one changes the maker's type and setup. The
// maker refers to the skill and the visitor without owning them and is gone when this returns.
SkillDisplayPtr CreateSkillDisplay(SkillDisplayType type, const Skill& skill, ModelVisitor& mVisitor, DmgType dmgType,
                                   bool forceDisplayATK, std::optional<SpecifyDamageObject> specified) {
  if (!UIView::GetUI(false)) return nullptr;
  const SkillDisplayPtr display = DisplayMaker(type, skill, mVisitor).Make(dmgType, forceDisplayATK, specified);
  Remember(display);
  return display;
}

SkillDisplayList CreateSkillDisplays(const SkillList& skills, ModelVisitor& mVisitor, bool forceDisplayATK) {
  SkillDisplayList displays;
  for (const SkillPtr& skill : skills)
    Append(displays, CreateSkillDisplay(ToSkillDisplayType(*skill), *skill, mVisitor, {}, forceDisplayATK));
  return displays;
}

SkillDisplayList CreateSkillDisplays(SkillDisplayType type, const SkillList& skills, ModelVisitor& mVisitor) {
  SkillDisplayList displays;
  for (const SkillPtr& skill : skills) Append(displays, CreateSkillDisplay(type, *skill, mVisitor));
  return displays;
}

// With needsPiece an aura that has no backstage piece is left out; without it the display is still
// made but not laid out. No HUD for the side on turn means an empty list.
SkillDisplayList CreateAuraDisplays(SkillDisplayType type, const SkillList& auras, ModelVisitor& mVisitor,
                                    bool needsPiece) {
  SkillDisplayList displays;
  const IBattleUI* hud = UIView::GetUI(mVisitor.IsPlayersTurn());
  if (!hud) return displays;
  for (const SkillPtr& aura : auras) {
    IBackStagePiece* piece = hud->GetBackStagePieceBySkillUqId(aura->UqId());
    if (!piece && needsPiece) continue;
    // The layout needs a SkillDisplay to set its location, while the factory returns the
    // interface; a null passes through the cast and is dropped by Append.
    const auto display = std::dynamic_pointer_cast<SkillDisplay>(CreateSkillDisplay(type, *aura, mVisitor));
    if (display && piece) LayoutThenAddToDisplayList(display, piece->Object(), mVisitor.IsPlayersTurn());
    Append(displays, display);
  }
  return displays;
}

// Changes the order: ordinary skills come first and auras after them, each group in its original
// order. Auras without a piece are kept.
SkillDisplayList CreateAuraAndSkillDisplays(const SkillList& skills, ModelVisitor& mVisitor) {
  SkillList auras, others;
  for (const SkillPtr& skill : skills) (skill->IsAura() ? auras : others).push_back(skill);
  SkillDisplayList displays = CreateSkillDisplays(others, mVisitor);
  std::ranges::move(CreateAuraDisplays(BACKSTAGE, auras, mVisitor, false), std::back_inserter(displays));
  return displays;
}

SkillDisplayPtr CreateTrapDisplay(const Skill& trap, ModelVisitor& mVisitor) {
  return CreateSkillDisplay(NO_VALUE, trap, mVisitor);
}

// Goes to the bar of the side not on turn. It is not passed to Remember, so Destroy does not reach
// it.
std::shared_ptr<ATKDisplay> CreateATKDisplay(const Decimal& baseAtk, ATKDisplayType type, bool isPlayersTurn,
                                             std::optional<Rectangle> range) {
  return ATKDisplay::Create(type, baseAtk, ResolveDest(SkillTarget::ENEMY, isPlayersTurn), range);
}

SkillDisplayList CreateFireWallDisplay(const std::vector<BurningCell>& cells, ModelVisitor& mVisitor) {
  SkillDisplayList displays;
  for (const BurningCell& cell : cells) {
    // SELF means the player here, whoever is on turn, unlike in ResolveDest, where it means the
    // side on turn.
    const bool toPlayer = cell.Dest == SkillTarget::SELF;
    displays.push_back(
        CreateCellDamage(cell.Location, cell.Damage, NumberStyle::RED_ORANGE84, HP_ModifierType::FIRE_WALL, toPlayer));
    // Fire is enhanced by the side that benefits from it, so what burns the player takes the
    // opponent's factor.
    const Decimal enhance =
        mVisitor.EnhancedSkillRegistry.GetFireWallEnhance(toPlayer ? mVisitor.OpponentsRegion : mVisitor.PlayersRegion);
    if (enhance != 1) displays.back()->AddEnhance(enhance);
  }
  return displays;
}

SkillDisplayList CreateThunderboltDisplay(ModelVisitor& mVisitor) {
  SkillDisplayList displays;
  // Only the wedges of the side on turn strike, and they hit the other side: in the player's turn
  // the numbers go to the opponent's bar.
  for (const WedgeInfo& wedge : mVisitor.Registries.WedgeRegistry.GetWedgeInfos(mVisitor.TurnRegion)) {
    displays.push_back(CreateCellDamage(wedge.Location, wedge.Thunderbolt, NumberStyle::LIGHTYELLOW84,
                                        HP_ModifierType::THUNDERBOLT, !mVisitor.IsPlayersTurn()));
  }
  return displays;
}

// The answer is relative to the turn, not to the skill's owner. A damage skill of the side on turn
// hits ENEMY; the same skill owned by the other side hits SELF. Drains give SELF and the remaining
// types ENEMY without looking at the owner.
SkillTarget GetDest(const Skill& skill, Region turnRegion) {
  const bool isOwn = skill.Region() == turnRegion;
  switch (skill.Type()) {
    case SkillType::COUNTER:
    case SkillType::DAMAGE:
      return isOwn ? SkillTarget::ENEMY : SkillTarget::SELF;
    case SkillType::HEAL:
      return isOwn ? SkillTarget::SELF : SkillTarget::ENEMY;
    case SkillType::DRAIN:
    case SkillType::CONVERT_DRAIN:
      return SkillTarget::SELF;
    default:
      return SkillTarget::ENEMY;
  }
}

HPBarView* ResolveDest(SkillTarget target, bool isPlayersTurn) {
  // Turns a relative target into a HUD: ENEMY in the player's turn asks for the opponent's, ENEMY
  // in the opponent's turn for the player's. Every target other than ENEMY is treated as SELF.
  const IBattleUI* hud = UIView::GetUI((target != SkillTarget::ENEMY) == isPlayersTurn);
  return hud ? &hud->Hpbar() : nullptr;
}

void LayoutThenAddToDisplayList(const std::shared_ptr<SkillDisplay>& display, SceneObject& handPiece,
                                bool isPlayersUI) {
  const float scale = SwfUtils::fluidScale();
  Vector2 at = ScreenPointOf(handPiece);
  // At scale 1 on a screen 1100 high, a piece at 1200 is first lifted to 910, and the display then
  // lands at 660.
  if (isPlayersUI && at.y > Props::ScreenSize().y) at.y -= 290 * scale;  // its HUD has slid away
  // Above the piece for the player, below it for the opponent: at scale 1 a piece at 800 gives
  // 550, and an opponent's piece at 100 gives 160.
  display->SetLocation({at.x, at.y - (isPlayersUI ? 250 : -60) * scale});
  SwfUtils::AddToDisplayList(display, true, Layer::OVERLAY);
}

// Works on its own copy of the list, so the caller keeps the displays without a value for other
// steps.
SkillDisplayList WithValue(SkillDisplayList displays) {
  std::erase_if(displays, [](const SkillDisplayPtr& display) { return !display->HasValue(); });
  return displays;
}

// The lists handed to these functions must hold no nulls, because each display is called without a
// check.
Routine2Ptr ShowAll(const SkillDisplayList& displays) {
  return ForEach(displays, [](const SkillDisplayPtr& display) { return display->Show(); });
}

Routine2Ptr EnhanceAll(const SkillDisplayList& displays) {
  return ForEach(displays, [](const SkillDisplayPtr& display) { return display->EnhanceExpressions(); });
}

Routine2Ptr CountOnBoard(const SkillDisplayList& displays) {
  // Decided at the call, not when the routine is reached. One display with a board effect is
  // enough, and then the whole list goes to BoardFx.
  return std::ranges::any_of(displays, &ISkillDisplay::HasOnBoardEffect) ? BattlePresentation::BoardFx(displays)
                                                                         : Routine2::Empty();
}

Routine2Ptr GoToHPBar(const SkillDisplayList& displays, int turnCount, bool yAxisOnly) {
  return ForEach(displays, [=](const SkillDisplayPtr& display) { return display->GoToHPBar(turnCount, 0, yAxisOnly); });
}

}  // namespace SkillDisplayPresentation

}  // namespace game
