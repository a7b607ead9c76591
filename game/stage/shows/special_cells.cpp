/*
 * Shows what special cells do: how a cell is marked, how it flares up when it changes, and what
 * happens when its effect is triggered. The table in Looks describes each kind by its assets,
 * sound and label, and LookOf finds the row for a cell, if need be the one a campaign lends it.
 * Presentaion plays sound, flash and label in turn, and ShowLabel decides by the row's Label how
 * the number or text behaves. Cells changed by skills go through CellModifierPresentation, skill
 * after skill. The assets named in the table are loaded by LoadAllResources.
 */
#include "game/stage/shows/special_cells.h"

#include <algorithm>

#include "game/battle/board/cell_modify_registroy.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/special_cell.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/pools/particles.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/counters.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/skill_looks.h"

namespace game {
namespace {

using R = Routine2;
using Kind = SpecialCell::Kind;

// A number: all its way, and what is left of it when the next step begins.
constexpr float UNTIL_AT_BAR = 1.5f, REST_OF_WAY = 0.6f;

// Says how ShowLabel treats the text over a cell. DAMAGE flies to the HP bar, and so does HEAL
// unless it vanishes; TIMED and BADGE only appear and fade, TIMED with a value and BADGE without
// one.
enum class Label { NONE, ATTACK_BONUS, HEAL, DAMAGE, TIMED, DELAY, BADGE };

// One row of the table: the mark that lies on the cell, the flash when it takes effect, and the
// name from which Change builds the effect of a modification. isHarmful chooses only the sound.
struct CellLook {
  Kind kind;
  std::string mark, flash, change;
  bool isHarmful;
  Label label;
  std::string icon, caption;
  NumberStyle style;

  // For "DMG" this gives "Cell_Modify_DMG" if the cell belongs to both sides and
  // "Cell_Modify_DMG_WithOwner" if it belongs to one. A question cell has the same effect for
  // every owner.
  std::string Change(Region owner) const {
    return "Cell_Modify_" + change + (owner == Region::BOTH || kind == Kind::QUESTION ? "" : "_WithOwner");
  }
};

const std::vector<CellLook>& Looks() {
  using enum Label;
  using S = NumberStyle;
  // clang-format off
  static const std::vector<CellLook> looks = {
      {Kind::GOD, "Tribe_GOD", "Flash_GOD", "GOD", false, ATTACK_BONUS, "GOD_CELL", "神強化マス", S::ORANGE84},
      {Kind::DEMON, "Tribe_DEMON", "Flash_DEMON", "DEMON", false, ATTACK_BONUS, "DEMON_CELL", "魔強化マス", S::ORANGE84},
      {Kind::DRAGON, "Tribe_DRAGON", "Flash_DRAGON", "DRAGON", false, ATTACK_BONUS, "DRAGON_CELL", "竜強化マス", S::ORANGE84},
      {Kind::BUFF, "Tribe_ALL", "Flash_CharaBUFF", "CharaBUFF", false, ATTACK_BONUS, "CHARA_BUFF_CELL", "攻撃力アップマス", S::ORANGE84},
      {Kind::HEAL, "Cell_HEAL", "Flash_HEAL", "HEAL", false, HEAL, "HL_CELL", "回復マス", S::GREEN84},
      {Kind::DMG_A, "Cell_DMG_A", "Flash_DmgA", "DMG", true, DAMAGE, "DMG_A_CELL", "ダメージAマス", S::STRIPE84},
      {Kind::DMG_B, "Cell_DMG_B", "Flash_DmgB", "DMG", true, DAMAGE, "DMG_B_CELL", "ダメージBマス", S::STRIPE84},
      {Kind::DMG_C, "Cell_DMG_C", "Flash_DmgC", "DMG", true, DAMAGE, "DMG_C_CELL", "ダメージCマス", S::STRIPE84},
      {Kind::SAVOID, "Cell_SAVOID", "Flash_SAVOID", "SAVOID", true, TIMED, "SAVOID_CELL", "封印マス", S::RED84},
      {Kind::QUESTION, "Cell_QUESTION", "", "QUESTION", false, NONE, "", "", S::ORANGE84},
      {Kind::PENETRATE, "Cell_PEN", "Flash_PEN", "CharaBUFF", false, TIMED, "PEN_CELL", "貫通マス", S::ORANGE84},
      {Kind::PREDATOR, "Cell_PRE", "Flash_PRE", "PRE", false, TIMED, "PRE_CELL", "捕食マス", S::GREEN84},
      {Kind::DELAY, "Cell_DLY1", "Flash_DLY1", "DLY", false, DELAY, "DLY_CELL", "ディレイマス", S::BLUE84},
      {Kind::FIREWALL_S, "Cell_FIREWALL1", "Flash_DmgFireWall1", "DMG", true, TIMED, "FW_S_CELL", "火炎(小)マス", S::RED_ORANGE84},
      {Kind::FIREWALL_M, "Cell_FIREWALL2", "Flash_DmgFireWall2", "DMG", true, TIMED, "FW_M_CELL", "火炎(中)マス", S::RED_ORANGE84},
      {Kind::FIREWALL_L, "Cell_FIREWALL3", "Flash_DmgFireWall3", "DMG", true, TIMED, "FW_L_CELL", "火炎(大)マス", S::RED_ORANGE84},
      {Kind::POINT, "Cell_PtUP", "Flash_PtUP", "PtUP", false, BADGE, "POINT_CELL", "<cspace=0.1em>PT GET</cspace>", S::SKILL_BADGE_GRAY_84B},
  };
  // clang-format on
  return looks;
}

const CellLook* LookOf(const SpecialCell& special) {
  // A campaign can lend a cell the look of another kind. The result is null for a kind without a
  // row, and callers then show nothing.
  const SpecialCell* lent = BattleCampaign::Ask(&CampaignModule::GetSpecialCellPresentation, special);
  const auto found = std::ranges::find(Looks(), lent ? lent->kind : special.kind, &CellLook::kind);
  return found == Looks().end() ? nullptr : &*found;
}

void PlayOnCell(const std::string& assetId, SceneObject& cell, const Vector3& position, float seconds) {
  SceneObject* effect = SpecialCellLoader::Instantiate(assetId);
  if (!effect) return;
  Props::PlaceLit(*effect, cell, position);
  effect->SetActive(true);
  effect->Destroy(seconds);
}

Routine2Ptr ShowFor(const SkillDisplayPtr& label, float seconds) {
  // The seconds run from the start of Show, not from its end, because both run in parallel. Hide
  // is called only when they are over, and the label is destroyed after it.
  return R::Lazy([=] {
    return R::Parallel(
        {label->Show(), R::Then(seconds, R::Lazy([label] {
                                  return R::Serial({label->Hide(), R::Func([label] { label->Destroy(); })});
                                }))});
  });
}

// The step lasts longer for all that may follow a heal which is turned into damage.
Routine2Ptr ShowHeal(const SkillDisplayPtr& label, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                     PresentationVisitor& pVisitor) {
  // A label without a value has nothing to turn or to send to the bar, so it only shows briefly.
  if (!label->HasValue()) return ShowFor(label, 0.6f);
  const TurnedHeal turned = TurnedHeal::Of(mVisitor, DmgType::CELL_HEAL);
  const CounterRoutines answers = turned.Counters(rVisitor, mVisitor, pVisitor);
  // Asks whether a counter or heal skill of the given category has been invoked against this heal.
  // The kind is the one after turning, so a heal that became damage is looked up as damage.
  const auto isAnswered = [&](SkillCategory category) {
    constexpr auto COUNTER_OR_HEAL = static_cast<AntiDamageType>(5);
    return !rVisitor.PCHelper()
                .GetInvokedSkills({mVisitor.TurnRegion, AntiDamageInterest::Skill, AntiDamageTriggerType::Any,
                                   COUNTER_OR_HEAL, category, turned.Kind})
                .empty();
  };
  // The end time is summed up while the routine is built, so it is known before anything plays. An
  // undead's turned heal answered by a trap, with a sacrifice skill placed, gives 2 + 3 + 1.5 =
  // 6.5; an ordinary heal with a plain skill placed gives 0 + 0.6.
  rVisitor.HealCellEndTime = turned.Undead.Status == UndeadStatus::None ? 0 : 2;
  if (turned.Vanishes)
    rVisitor.HealCellEndTime += 0.5f;
  else if (isAnswered(SkillCategory::ANY))
    rVisitor.HealCellEndTime += isAnswered(SkillCategory::TRAP) ? 3 : 1;
  // The skill's close-up would lie under the number; and what it costs is paid with what has been healed, too.
  if (mVisitor.PlacedSkill)
    rVisitor.HealCellEndTime += mVisitor.PlacedSkill->SkillDef()->HasSacrifice ? UNTIL_AT_BAR : REST_OF_WAY;
  // A number that vanishes never reaches the HP bar and triggers no answers. Otherwise traps play
  // before the flight to the bar and counters after it.
  return R::Serial({SkillDisplayPresentation::ShowAll({label}), turned.Turn({label}),
                    turned.Vanishes
                        ? turned.Vanish({label})
                        : R::Serial({answers.Traps, SkillDisplayPresentation::GoToHPBar({label}, mVisitor.TurnCount),
                                     answers.Counters})});
}

Routine2Ptr ShowAttackBonus(const Decimal& bonus, ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  // This call comes before the look at ATKDisp, so a display that it provides is already found
  // below.
  const Routine2Ptr show = BattlePresentation::ShowATKDisp(mVisitor, pVisitor, SkillType::UNKNOWN);
  if (!pVisitor.ATKDisp) return show;
  // Calc must wait until the bonus has joined the expression, so it is called only after both
  // parallel parts have ended.
  return R::Serial({R::Parallel({show, pVisitor.ATKDisp->AddMultiple(ExpressionType::BONUS, bonus)}),
                    R::Lazy([attack = pVisitor.ATKDisp] { return attack->Calc(); })});
}

Routine2Ptr ShowLabel(const CellLook& look, const Decimal& value, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                      PresentationVisitor& pVisitor, SceneObject& cell, HPBarView& dest) {
  if (look.label == Label::NONE) return R::Empty();
  // An attack bonus goes into the attack display and a badge has only its text, so neither label
  // gets a number or an HP bar as its goal.
  const bool hasValue = look.label != Label::ATTACK_BONUS && look.label != Label::BADGE;
  const SkillDisplay::Look name{SkillIconAssetData(look.icon), look.caption, look.style};
  const DamageDisplay::Setup setup{&cell, hasValue ? value.ToInt() : 0, hasValue ? &dest : nullptr};
  // Healing needs its own class of display, so it leaves before the common label is made.
  if (look.label == Label::HEAL)
    return ShowHeal(SkillDisplay_CellHeal::Create(name, setup), rVisitor, mVisitor, pVisitor);
  const SkillDisplayPtr label = SkillDisplay::Create(name, setup);
  switch (look.label) {
    case Label::ATTACK_BONUS:
      return R::Parallel({ShowAttackBonus(value, mVisitor, pVisitor), ShowFor(label, 0.6f)});
    case Label::DAMAGE:
      // The flight starts 0.4 seconds after the number begins to appear.
      return R::Parallel({SkillDisplayPresentation::ShowAll({label}),
                          R::Then(0.4f, SkillDisplayPresentation::GoToHPBar({label}, mVisitor.TurnCount))});
    case Label::DELAY:
      // The clocks are changed only if a skill was invoked in S3H and some counts did change; the
      // step then gets an end time of 3 instead of 1.
      if (rVisitor.Invoked(Step::S3H).empty() || mVisitor.ChangedClockCountByCell.empty())
        return ShowFor(label, 0.6f)->EndTime(1);
      return R::Parallel({ShowFor(label, 0.6f), BattlePresentation::ChangeCount(mVisitor.ChangedClockCountByCell)})
          ->EndTime(3);
    default:
      return ShowFor(label, 0.6f);
  }
}

// A cell that becomes ordinary flares up in the look that it loses.
Routine2Ptr ChangeCell(const ModificationInfo& change) {
  const Handle<GameBoardCellView> cell = Props::Cell(change.Location);
  const bool isSpecial = change.special->HasEffect();
  // Nothing is shown if the cell's view is gone, or if the change neither makes the cell special
  // nor empties it.
  if (!cell || (!isSpecial && !change.toEmpty)) return R::Empty();
  const Routine2Ptr show = R::Func([=] {
    // The new kind and owner must be set before the effect, which would otherwise flare up in the
    // old look. An emptied cell keeps its old look here on purpose, until it is removed half a
    // second later.
    if (isSpecial) {
      cell->SetSpecialCellType(*change.special);
      cell->SetSpecialCellOwner(change.owner);
    }
    cell->ShowCellModifyEffect();
  });
  return R::Serial(
      {PlaySound(SE::SKILL_CC), show,
       isSpecial ? R::WaitOneFrame() : R::Then(0.5f, R::Func([cell] { cell->RemoveTribeAndSpecialCellType(); }))});
}

}  // namespace

namespace SpecialCellPresentation {

Routine2Ptr LoadAllResources() {
  std::vector<std::string> ids = {"Cell_BLACKONLY", "Cell_WHITEONLY"};
  for (const CellLook& look : Looks()) {
    // BLACK stands for any single owner, as Change only tells BOTH from the rest. Rows share
    // assets: DMG_A adds four ids, DMG_B only its mark and flash, since both use the "DMG"
    // effects. The empty flash of the question cell is left out.
    for (const std::string& id : {look.mark, look.flash, look.Change(Region::BOTH), look.Change(Region::BLACK)}) {
      if (!id.empty() && std::ranges::count(ids, id) == 0) ids.push_back(id);
    }
  }
  return SpecialCellLoader::InitializeExternalResources(std::move(ids));
}

SceneObject* CreateCellViewSpecial(const SpecialCell& special) {
  const CellLook* look = LookOf(special);
  return look ? SpecialCellLoader::Instantiate(look->mark) : nullptr;
}

void ShowCellModifyEffect(const SpecialCell& special, Region owner, SceneObject& cell) {
  const CellLook* look = LookOf(special);
  // While the owner is unknown, no effect is played, since neither variant could be chosen.
  if (look && owner != Region::UNKNOWN) PlayOnCell(look->Change(owner), cell, {}, 1);
}

Routine2Ptr ShowEffectTextDisplay(const SpecialCell& special) {
  // The cell's real kind decides whether there is a caption, while its id is the icon of the look,
  // such as "PEN_CELL".
  const bool hasText = special.kind == Kind::PENETRATE || special.kind == Kind::PREDATOR;
  return hasText ? SkillPresentation::ShowCellEffectDisplay(LookOf(special)->icon) : R::Empty();
}

Routine2Ptr Presentaion(const SpecialCell& special, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                        PresentationVisitor& pVisitor, GameBoardCellView& cell, HPBarView& dest) {
  const CellLook* look = LookOf(special);
  if (!look) return R::Empty();
  // The value is read and the label built at once, not when the routine is played. For a healing
  // cell with a value, HealCellEndTime is therefore already set when this returns.
  return R::Serial({PlaySound(look->isHarmful ? SE::CELL_NEGATIVE : SE::CELL_POSITIVE),
                    R::Func([look, place = ObjectRef(&cell.Object())] {
                      PlayOnCell(look->flash, *place, {0, 2.5f, 0}, 3);
                    }),
                    R::WaitOneFrame(),
                    ShowLabel(*look, special.Value(mVisitor), rVisitor, mVisitor, pVisitor, cell.Object(), dest)});
}

}  // namespace SpecialCellPresentation

Routine2Ptr CellModifierPresentation::Presentation(const CellModifyRegistroy& registory) {
  // Cells changed by the same skill flare up together, and the next skill's cells follow after
  // them. If one skill changes three cells and another two, there are two steps, not five.
  return SerialOver(registory.GetAllInfo(), [](const std::vector<ModificationInfo>& ofOneSkill) {
    return ParallelOver(ofOneSkill, ChangeCell)->EndTime(0.7f);
  });
}

}  // namespace game
