/*
 * Shows how much of its battle resources each side holds, in counters on the HUDs. The decks are
 * searched first for skills that need a counter, then Initialize loads those counters into state
 * shared by the whole stage. After that the update methods read the battle's registries, mostly
 * while the routine is being built, and return routines that change texts, fire animator triggers
 * and play sounds later. Where a side lacks the counter, the update is simply empty.
 * RecoveryPresentation fills everything from the registries at once, and ClearView destroys the
 * counters and resets the shared state.
 */
#include "game/stage/shows/side_counters.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/base/text.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/effects/senki_effects.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/soul_damage.h"
#include "game/stage/shows/token_counter.h"
#include "game/ui/widgets/icons/skill_icon_view.h"

namespace game {
namespace {

using R = Routine2;

// These values index TEMPLATES, SideState::counters and the needed array in Initialize, and LineUp
// places the counters in this order from left to right. A new family has to be added to all of
// them, before FAMILIES, which is their number.
enum Family { MANA, SENKI, SOUL, DRAGON_BLOOD, ORDERS, ELEMENTS, FAMILIES };
constexpr const char* TEMPLATES[FAMILIES] = {"ManaCounter",        "SenkiCounter", "SoulCounter",
                                             "DragonBloodCounter", "OrderView",    "ElementCounter"};
// The first three follow the order in which ShowSouls hands over its texts.
enum SoulSlot { POWER_TEXT, SOUL_TEXT, PREVIEW_TEXT, DAMAGE_ICON };

// In the order of their texts.
constexpr Senki SENKIS[] = {Senki::Flower, Senki::Bird, Senki::Wind, Senki::Moon};
// ElementsOf counts in this order, so the position of a number says which element it belongs to.
constexpr ElementalZoneType ELEMENT_KINDS[] = {ElementalZoneType::Ao, ElementalZoneType::Aka,
                                               ElementalZoneType::Midori};

using CounterNumbers = std::vector<int>;

// The preview is an amount about to be spent: it is taken off the count on screen, while count
// itself stays. A most of 0 means that the side has no soul counter open yet.
struct Souls {
  int count = 0, most = 0, power = 0, preview = 0;
};

// Holds two points in time. Routines are built ahead of being played, so a new one must be
// compared with the numbers that the last built one leaves behind, not with what is on screen.
struct SideState {
  std::array<Handle<TokenCounter>, FAMILIES> counters;
  // What the routines built so far will have shown.
  CounterNumbers mana = {0, 0}, senki = {0, 0, 0, 0}, elements = {0, 0, 0};
  // Set while building, once the side's maximum is above 0. From then on
  // SoulCounterPresentation::UpdateCounter changes single values instead of opening the counter.
  bool hasSouls = false;
  // What is shown now.
  CounterNumbers shownMana = {0, 0};
  // Replaced by ShowSouls when it runs, so it lags behind the registries while routines are still
  // waiting.
  Souls souls;
};

// The sides are indexed by a bool: 1 is the player, 0 the opponent.
struct Counters {
  SideState sides[2];
  // Written by GetShisenSkillId and read by ToSenkiSkillEffectText, so the id must be asked for
  // before the caption.
  Senki latestSenki = Senki::Unknown, mostSenki = Senki::Unknown;  // for captions
  // Borrowed, not owned. The service has to live until ClearService has played or ClearView has
  // run.
  const ElementalZoneService* elements = nullptr;
  Region elementSide = Region::UNKNOWN;
};

SideState& CountersOfSide(bool isPlayer) {
  return StageState<Counters>().sides[isPlayer];
}

TokenCounter* CounterOf(Family family, bool isPlayer) {
  return CountersOfSide(isPlayer).counters[family].Get();
}

// Empty without that counter.
Routine2Ptr WithCounter(Family family, bool isPlayer, std::function<void(TokenCounter&)> action) {
  // The counter is looked up when the routine is built, so one that is loaded later is not found
  // by it.
  const Handle<TokenCounter> counter = CounterOf(family, isPlayer);
  if (!counter) return R::Empty();
  return R::Func([=] {
    // Tested a second time, since the counter can be destroyed between building and playing.
    if (counter) action(*counter);
  });
}

std::vector<std::string> TextsOf(const CounterNumbers& numbers) {
  std::vector<std::string> texts;
  for (const int number : numbers) texts.push_back(std::to_string(number));
  return texts;
}

void PlayChange(int difference) {
  if (difference != 0) AudioManager::PlayAudioEvent(difference > 0 ? SE::MANA_UP : SE::MANA_DOWN);
}

// A difference of -2 for "ON_SOUL" adds "ON_SOUL_DECREASE", and 0 adds nothing. The animators must
// know triggers by exactly these names.
void AddTrigger(std::vector<std::string>& triggers, const std::string& name, int difference) {
  if (difference != 0) triggers.push_back(name + (difference > 0 ? "_INCREASE" : "_DECREASE"));
}

// Side by side, around the middle of the screen.
void LineUp(const SideState& side) {
  // Widths of 100 and 60 start x at -(54 + 34) = -88. The first counter is placed at -88 + 54 =
  // -34 and x moves on to 20, the second at 20 + 34 = 54. Together they reach from -84 to 84 with
  // a gap of 8 between them.
  constexpr float GAP = 8;
  float x = 0;
  for (const auto& counter : side.counters) x -= counter ? (counter->Width() + GAP) / 2 : 0;
  for (const auto& counter : side.counters) {
    if (!counter) continue;
    counter->PlaceAt(x + (counter->Width() + GAP) / 2);
    x += counter->Width() + GAP;
  }
}

// The HUD's body is looked up at the call, not when the bundle arrives, so the HUDs must exist by
// then. Every arrival lines up the whole side again, because one more counter shifts the others.
Routine2Ptr Load(Family family, bool isPlayer) {
  return CreateFromBundle("ui/battle/mana", TEMPLATES[family], &Props::HudBody(isPlayer), [=](SceneObject& object) {
    TokenCounter& counter = HudView::AddTo<TokenCounter>(object);
    counter.Initilize(isPlayer, family != MANA && family != SOUL);
    CountersOfSide(isPlayer).counters[family] = &counter;
    LineUp(CountersOfSide(isPlayer));
  });
}

// --- what decks need

SkillDefList SkillsThatCanFire(const SkillDefPtr& skill) {
  // A summon also brings the two skills of what it summons, and either of them may be null. A
  // metamorphosis root brings all the skills it can generate, and other skills their twin or
  // alterna children.
  if (skill->Type == SkillType::SUMMON && skill->Summon)
    return {skill, skill->Summon->Skill_Primary, skill->Summon->Skill_Secondary};
  if (!skill->IsMetamorphosisRoot) return ToTwinOrAlternaSkillChildren(skill);
  SkillDefList skills = {skill};
  std::ranges::copy(SkillUtils::GetAllGenerativeSkills(*skill), std::back_inserter(skills));
  return skills;
}

// Flags are only ever added, never taken back. Mana, senki and soul are not split by side: one
// fitting card in either deck loads that counter for both.
void NoteResources(SkillUIKnowledge& needs, const SkillDefPtr& cardSkill) {
  using enum SkillType;
  if (!cardSkill) return;
  for (const SkillDefPtr& skill : SkillsThatCanFire(cardSkill)) {
    // A null entry counts as UNKNOWN, which matches none of the types below.
    const SkillType type = skill ? skill->Type : UNKNOWN;
    needs.mana |= type == MANALIZE || type == ETHER || type == MANALIZE_DAMAGE || type == MANALIZE_POISON ||
                  type == MANALIZE_WAVE;
    needs.senki |= type == HUKASETSUGETSU || type == SHUNKASHUTO;
    needs.soul |= type == SOUL_CONSUMER || type == SOUL_LIBERATOR;
  }
}

// The member pointer picks the player's or the opponent's half of the flags that are kept by side,
// so one function serves both decks.
void NoteDeck(SkillUIKnowledge& needs, const BattleDeck& deck, bool SkillUIKnowledge::Sides::*side) {
  for (const BattleCardPtr& card : deck.AllCards) {
    NoteResources(needs, card->Skill_Primary);
    NoteResources(needs, card->Skill_Secondary);
    needs.desire.*side |= card->Skill_Primary && IsDesireSkill(*card->Skill_Primary);
  }
  // Dragon blood, orders and elements depend on the leader alone. Without a leader, or without its
  // primary skill, they stay as they were, which is unset.
  const SkillDefPtr lead = deck.Leader ? deck.Leader->Skill_Primary : nullptr;
  if (!lead) return;
  needs.dragonBlood.*side = std::ranges::any_of(
      ToTwinOrAlternaSkillChildren(lead), [](const SkillDefPtr& skill) { return IsDragonBloodExpansion(*skill); });
  needs.order.*side = IsOrderSkill(*lead);
  needs.element.*side = IsElementalZone(*lead);
}

// --- the numbers of a side

CounterNumbers ManaOf(const ManaRegistry& registry, Region side) {
  // White comes first, then black; UpdateCounter relies on these positions.
  return {registry.Count(side, ManaColor::White), registry.Count(side, ManaColor::Black)};
}

// Acquired elements may repeat: Ao, Aka, Ao gives {2, 1, 0}.
CounterNumbers ElementsOf(const ElementalZoneService& service, Region side) {
  CounterNumbers counts;
  for (const ElementalZoneType element : ELEMENT_KINDS) counts.push_back(Count(service.AcuiredElement(side), element));
  return counts;
}

// The preview is left at 0, so showing a fresh reading also ends a preview.
Souls SoulsOf(const RegistryFacade& registries, Region side) {
  return {registries.SoulRegistry.CurrentSoul(side), registries.SoulRegistry.MaxSoul(side),
          registries.SpiritualPower.CurrentPower(side)};
}

// With count 5, most 10 and preview 3 the texts are the power, "2/10" and "-3". A preview above
// the count shows 0, not a negative rest. The triggers compare the real counts, so a change of the
// preview alone fires none.
void ShowSouls(TokenCounter& counter, bool isPlayer, Souls next) {
  const Souls before = std::exchange(CountersOfSide(isPlayer).souls, next);
  std::vector<std::string> triggers;
  AddTrigger(triggers, "ON_SOUL", next.count - before.count);
  AddTrigger(triggers, "ON_SP", next.power - before.power);
  // The new values are already stored above, so the next call still compares with the right ones
  // although nothing is drawn here.
  if (next.most == 0) return;  // not open yet
  counter.GetAnimator().SetBool("ON_SOUL_DECREASEAMOUNT", next.preview != 0);
  counter.GetAnimator().SetBool("ON_SOUL_COUNTZERO", next.preview != 0 && next.preview == next.count);
  counter.Change({std::to_string(next.power),
                  std::to_string(std::max(0, next.count - next.preview)) + "/" + std::to_string(next.most),
                  next.preview == 0 ? "" : std::to_string(-next.preview)},
                 triggers);
}

// Starts from the values shown when it plays and replaces just one of them. That lets a change of
// the count and one of the power run in parallel without either undoing the other.
Routine2Ptr SetSoulValue(bool isPlayer, int Souls::*value, int amount) {
  return WithCounter(SOUL, isPlayer, [=](TokenCounter& counter) {
    Souls souls = CountersOfSide(isPlayer).souls;
    PlayChange(amount - souls.*value);
    // A new count settles what the preview announced. Left in place, the preview would be
    // subtracted once more.
    if (value == &Souls::count) souls.preview = 0;
    souls.*value = amount;
    ShowSouls(counter, isPlayer, souls);
  });
}

// A card without an amount keeps the mark it has, whereas an amount of 0 is passed on to its
// piece.
Routine2Ptr SetSoulMarks(bool isPlayers, std::function<std::optional<int>(const std::string& cardUqId)> amountOf) {
  return R::Func([=] {
    for (PieceView* piece : Props::Hud(isPlayers).GetPieces()) {
      if (const std::optional<int> amount = amountOf(piece->CardUqId())) piece->SetSoulAmount(*amount);
    }
  });
}

// The slots A to D stand for bits 0 to 3 of InvokedOrder: a value of 5 is 1 + 4 and checks A and
// C. A tribe missing from the table still gets its checks, but its icons are left alone.
void ShowOrders(TokenCounter& view, bool isPlayer, const OrderRegistry& registry) {
  static const std::map<Tribe, std::array<const char*, 4>> SKILLS = {{Tribe::DRAGON, {"EATK", "TB", "FB", "HL"}},
                                                                     {Tribe::DEMON, {"PSDR", "DMG", "PS", "DR"}},
                                                                     {Tribe::GOD, {"DMGHL", "DMG", "TB", "HL"}}};
  OrderPresentation::Blink(isPlayer, OrderType::NONE);
  const auto skills = SKILLS.find(registry.Tribe);
  for (int i = 0; i < 4; ++i) {
    view.GetAnimator().SetBool(std::string("Check") + "ABCD"[i], static_cast<int>(registry.InvokedOrder) & (1 << i));
    if (skills == SKILLS.end()) continue;
    view.Slot<SkillIconView>(i).SetSkillIconID(
        SkillAssetMapper::GetSkillAssetId(skills->second[i], SkillAssetType::ICON));
  }
  if (!view.IsVisible()) view.ShowUI();
}

// Takes over the registries' numbers directly, both as built and as shown, so that the next update
// compares with the restored state. Its caller runs it inside a routine.
void Restore(bool isPlayer, Region side, const RegistryFacade& registries) {
  SideState& state = CountersOfSide(isPlayer);
  // Counters whose numbers are all 0 keep the texts they were loaded with.
  const auto show = [&](Family family, const CounterNumbers& numbers) {
    TokenCounter* counter = CounterOf(family, isPlayer);
    if (counter && std::ranges::max(numbers) > 0) counter->Change(TextsOf(numbers));
  };
  // Both are set because UpdateCounter takes its early exit from mana and its triggers from
  // shownMana.
  show(MANA, state.shownMana = state.mana = ManaOf(registries.ManaRegistry, side));
  std::ranges::transform(SENKIS, state.senki.begin(),
                         [&](Senki senki) { return registries.SenkiRegistry.GetSenki(side, senki); });
  show(SENKI, state.senki);
  show(DRAGON_BLOOD, {registries.DragonBloodRegistry(side).Current()});
  show(ELEMENTS, state.elements = ElementsOf(registries.ElementalZoneService, side));
  // Without this the next soul update would treat the counter as not yet opened.
  state.hasSouls = registries.SoulRegistry.MaxSoul(side) != 0;
  if (TokenCounter* counter = CounterOf(SOUL, isPlayer)) ShowSouls(*counter, isPlayer, SoulsOf(registries, side));
  const OrderRegistry& orders = registries.OrderRegistry(side);
  if (!orders.IsRegistered) return;
  orders.RegisterGroupId();
  if (TokenCounter* view = CounterOf(ORDERS, isPlayer)) ShowOrders(*view, isPlayer, orders);
}

// --- the looks of element skills

ElementalZoneType ElementOf(bool isReact) {
  // A react skill follows the element acquired in the current turn, a mono resonance the one
  // acquired most. Without a registered service there is None.
  const ElementalZoneService* service = StageState<Counters>().elements;
  if (!service) return ElementalZoneType::None;
  return isReact ? service->AcuiredElementalAtCurrentTurn : service->MostAcuiredElement.Element;
}

// The smallest of the three counts decides: {2, 1, 0} has a minimum of 0 and is not complete.
bool HasAllElements() {
  const Counters& state = StageState<Counters>();
  return state.elements && std::ranges::min(ElementsOf(*state.elements, state.elementSide)) > 0;
}

}  // namespace

SkillUIKnowledge SkillUIKnowledge::Of(const BattleDeck& playersDeck, const BattleDeck& opponentsDeck) {
  SkillUIKnowledge needs;
  NoteDeck(needs, playersDeck, &Sides::player);
  NoteDeck(needs, opponentsDeck, &Sides::opponent);
  return needs;
}

// Can run again for another battle. The exchange empties the side's numbers together with its
// handles before the old counters are destroyed, so nothing carries over into the new ones.
Routine2Ptr SideCounters::Initialize(const SkillUIKnowledge& needs) {
  return R::Lazy([needs] {
    const Routine2Ptr loads = R::Serial();
    for (const bool isPlayer : {true, false}) {
      for (const auto& counter : std::exchange(CountersOfSide(isPlayer), {}).counters) {
        if (counter) counter->Object().Destroy();
      }
      // Must keep the order of Family, since the loop below turns the index into one.
      const bool needed[FAMILIES] = {needs.mana,
                                     needs.senki,
                                     needs.soul,
                                     needs.dragonBlood.Of(isPlayer),
                                     needs.order.Of(isPlayer),
                                     needs.element.Of(isPlayer)};
      for (int family = 0; family < FAMILIES; ++family) {
        if (needed[family]) loads->Add(Load(static_cast<Family>(family), isPlayer));
      }
    }
    return loads;
  });
}

Routine2Ptr SideCounters::UpdateAnchor(TokenLocation uiType, bool isPlayer, bool visiblity) {
  return R::Func([=] {
    for (const auto& counter : CountersOfSide(isPlayer).counters) {
      if (counter) counter->UpdateAnchor(uiType, visiblity);
    }
  });
}

// The registries are held by reference and read when the routine plays, so they must still exist
// then.
Routine2Ptr SideCounters::RecoveryPresentation(Region playerRegion, const RegistryFacade& registries) {
  return R::Func([playerRegion, &registries] {
    Restore(true, playerRegion, registries);
    Restore(false, BattleUtils::Invert(playerRegion), registries);
    // Without an element counter on either side no service is registered here.
    if (!CounterOf(ELEMENTS, true) && !CounterOf(ELEMENTS, false)) return;
    ElementPresentation::RegisterService(registries.ElementalZoneService, playerRegion);
    for (PieceView* piece : Props::Hud(true).GetPieces()) {
      piece->SelectElement(registries.ElementalZoneService.GetSelectElementalZone(piece->SkillUqIdPrimary()));
    }
  });
}

// Acts at once instead of returning a routine. The exchange also drops the remembered senkis and
// the borrowed element service. The board may already be gone, so it is tested first.
void SideCounters::ClearView() {
  for (const SideState& side : std::exchange(StageState<Counters>(), {}).sides) {
    for (const auto& counter : side.counters) {
      if (counter) counter->Object().Destroy();
    }
  }
  if (const GameBoardView* board = GameBoardView::Instance()) {
    for (GameBoardCellView* cell : board->AllCells()) cell->HideElement(false);
  }
  SoulPresentation::ClearView();
  DesirePresentation::ClearView();
}

// Only a change of the total leads to a routine. Going from {2, 1} to {1, 2} stores the new
// numbers but returns an empty one.
Routine2Ptr ManaPresentation::UpdateCounter(Region turnRegion, Region playersRegion, const ManaRegistry& manaRegistry) {
  const bool isPlayer = turnRegion == playersRegion;
  const CounterNumbers mana = ManaOf(manaRegistry, turnRegion),
                       before = std::exchange(CountersOfSide(isPlayer).mana, mana);
  const int difference = mana[0] + mana[1] - before[0] - before[1];
  if (difference == 0) return R::Empty();
  return WithCounter(MANA, isPlayer, [=](TokenCounter& counter) {
    // Compared with what is on screen, not with the last reading, which may have been skipped. If
    // {2, 1} is shown, {1, 2} was skipped and {1, 3} follows, white falls by 1 and black rises by
    // 2.
    const CounterNumbers shown = std::exchange(CountersOfSide(isPlayer).shownMana, mana);
    std::vector<std::string> triggers;
    AddTrigger(triggers, "ON_WHITE", mana[0] - shown[0]);
    AddTrigger(triggers, "ON_BLACK", mana[1] - shown[1]);
    counter.Change(TextsOf(mana), triggers);
    PlayChange(difference);
  });
}

Routine2Ptr SenkiPresentation::UpdateCounter(PlayerType pType, Region turnRegion, const SenkiRegistry& senkiRegistry) {
  const Senki senki = senkiRegistry.GetLastRegisteredSenki(turnRegion);
  // Unknown is not in SENKIS, so the search below would otherwise give an index past the end of
  // the counts.
  if (senki == Senki::Unknown) return R::Empty();
  const bool isPlayer = pType == PlayerType::PLAYER;
  CounterNumbers& counts = CountersOfSide(isPlayer).senki;
  const int after = senkiRegistry.GetSenki(turnRegion, senki);
  const int difference = after - std::exchange(counts[std::ranges::find(SENKIS, senki) - SENKIS], after);
  if (difference == 0) return R::Empty();
  // The capture copies the vector behind the reference, so this routine shows the counts of its
  // own moment even if later updates are built before it plays.
  return WithCounter(SENKI, isPlayer, [=](TokenCounter& counter) {
    counter.Change(TextsOf(counts), {"Increment_" + std::string(EnumName(senki))});
    PlayChange(difference);
  });
}

// Besides giving the id it remembers the senki for the caption. While no senki is known, and for
// all other skill types, the skill keeps its own id.
std::string SenkiPresentation::GetShisenSkillId(const ModelVisitor& mVisitor, const ISkillDef& skill) {
  Counters& state = StageState<Counters>();
  Senki senki = Senki::Unknown;
  if (skill.Type == SkillType::SHIKIORIORI)
    senki = state.latestSenki = mVisitor.Registries.SenkiRegistry.GetLastRegisteredSenki(skill.Region);
  if (skill.Type == SkillType::SAKURAHUBUKI) senki = state.mostSenki = ChooseMaxSenki(skill, mVisitor);
  return senki == Senki::Unknown ? skill.Id : std::string(ToShisenId(senki));
}

std::string SenkiPresentation::ToSenkiSkillEffectText(std::string_view text, std::string_view skillId) {
  const Counters& state = StageState<Counters>();
  if (skillId.starts_with("SKOR_")) return VariantOf(text, static_cast<int>(state.latestSenki));
  if (skillId.starts_with("SHBK_")) return VariantOf(text, static_cast<int>(state.mostSenki));
  return std::string(text);
}

// The registry is copied at the call, but the pieces are fetched on playing.
Routine2Ptr BackstageSenkiPresentation::ShowSenki(IBattleUI& ui, const BackstageSenkiRegistry& registry) {
  // When it is played, the cards that have just been drawn have their pieces.
  return R::Func([ui = Handle<IBattleUI>(&ui), registry] {
    for (PieceView* piece : ui->GetPieces()) {
      const Senki senki = registry.GetSenkiByBackstageUqid(piece->CardUqId());
      if (senki != Senki::Unknown) piece->ShowSenki(senki);
    }
  });
}

Routine2Ptr BackstageSenkiPresentation::HideSenki(IBattleUI& ui) {
  return R::Func([ui = Handle<IBattleUI>(&ui)] {
    for (PieceView* piece : ui->GetPieces()) piece->HideSenki();
  });
}

// An open counter gets two separate changes, each with its own sound. The first time, once the
// registry is activated, everything including the maximum is shown in one go and without a sound.
Routine2Ptr SoulCounterPresentation::UpdateCounter(const ModelVisitor& mVisitor) {
  const bool isPlayer = mVisitor.IsPlayersTurn();
  const Souls souls = SoulsOf(mVisitor.Registries, mVisitor.TurnRegion);
  if (CountersOfSide(isPlayer).hasSouls)
    return R::Parallel(
        {SetSoulValue(isPlayer, &Souls::count, souls.count), SetSoulValue(isPlayer, &Souls::power, souls.power)});
  if (!mVisitor.Registries.SoulRegistry.IsActivated(mVisitor.TurnRegion)) return R::Empty();
  CountersOfSide(isPlayer).hasSouls = souls.most != 0;
  return WithCounter(SOUL, isPlayer, [=](TokenCounter& counter) { ShowSouls(counter, isPlayer, souls); });
}

Routine2Ptr SoulCounterPresentation::UpdateSoul(const ModelVisitor& mVisitor) {
  return SetSoulValue(mVisitor.IsPlayersTurn(), &Souls::count,
                      mVisitor.Registries.SoulRegistry.CurrentSoul(mVisitor.TurnRegion));
}

// Kinds without an icon code here, and a null skill, leave the icon as it is.
Routine2Ptr SoulCounterPresentation::LoadSoulCountDmgIcon(const SkillPtr& skill) {
  const DmgType kind = skill ? GetSoulConsumerDmgType(*skill) : DmgType::UNKNOWN;
  const char* code = kind == DmgType::SKILL_DMG     ? "DMG"
                     : kind == DmgType::THUNDERBOLT ? "TB"
                     : kind == DmgType::POISON      ? "PS"
                                                    : nullptr;
  if (!code) return R::Empty();
  const GameMaster* game = CurrentScene().Game;
  // Without a running game the skill is taken to be the player's.
  const bool isPlayer = !game || skill->Region() == game->PlayersRegion();
  return WithCounter(SOUL, isPlayer, [code](TokenCounter& counter) {
    counter.Slot<SkillIconView>(DAMAGE_ICON)
        .SetSkillIconID(SkillAssetMapper::GetSkillAssetId(code, SkillAssetType::ICON));
  });
}

// Starts at once and adds to the power on screen, not to the registry's: 3 shown and a flipPower
// of 2 leads to 5. The next UpdateCounter sets the registry's value again.
void SoulCounterPresentation::AddPower(bool isPlayersTurn, int flipPower) {
  StartStageRoutine(SetSoulValue(isPlayersTurn, &Souls::power, CountersOfSide(isPlayersTurn).souls.power + flipPower));
}

// Concerns the player's side alone and takes effect immediately. An amount of 0 removes the
// preview.
void SoulCounterPresentation::SetDecreaseSoulAmount(int amount) {
  Souls souls = CountersOfSide(true).souls;
  souls.preview = amount;
  if (TokenCounter* counter = CounterOf(SOUL, true)) ShowSouls(*counter, true, souls);
}

SceneObject* SoulCounterPresentation::GetSpiritualPowerPlace(bool isPlayer) {
  TokenCounter* counter = CounterOf(SOUL, isPlayer);
  return counter ? &counter->Slot(POWER_TEXT) : nullptr;
}

// Cards that consume souls are skipped; the others are marked with 3 or 1. The registry is copied
// into the routine, so the marks reflect the moment of the call.
Routine2Ptr BackstageSoulPresentation::ShowSoul(const SoulRegistry& souls, Region side, bool isPlayers) {
  return SetSoulMarks(isPlayers, [=](const std::string& card) -> std::optional<int> {
    if (souls.IsSoulConsumer(side, card)) return std::nullopt;
    return souls.IsConsume3(side, card) ? 3 : 1;
  });
}

Routine2Ptr BackstageSoulPresentation::HideSoul(const ModelVisitor& mVisitor) {
  return SetSoulMarks(mVisitor.IsPlayersTurn(), [](const std::string&) { return 0; });
}

// Blood first rises by the gain and then falls to the current value, while the damage effect on
// the HP bar runs in parallel. With 4 before, a gain of 3, a cap not reached and 2 left, it counts
// from 4 to 7 and then from 7 to 2. Without the counter just the damage effect remains.
Routine2Ptr DragonBloodPresentation::UpdateCounter(bool isPlayer, const DragonBloodRegistry& registry, int turnCount) {
  const Routine2Ptr debt =
      registry.Damage() == 0
          ? R::Empty()
          : R::Serial({Props::Hud(isPlayer).Hpbar().ShowDragonBloodFX(turnCount, registry.Damage()), R::Wait(1.3f)});
  if (!CounterOf(DRAGON_BLOOD, isPlayer)) return debt;
  const auto stage = [&](int before, int after) {
    if (before == 0 && after == 0) return R::Empty();
    const Routine2Ptr change = WithCounter(DRAGON_BLOOD, isPlayer, [=](TokenCounter& counter) {
      std::vector<std::string> triggers;
      if (after != before) triggers.push_back(after > before ? "Increment_DragonBlood" : "decrease_DragonBlood");
      counter.Change(TextsOf({after}), triggers);
      PlayChange(after - before);
    });
    // The wait keeps the second change from covering the first. An unchanged value needs none.
    return after == before ? change : R::Serial({change, R::Wait(1.2f)});
  };
  const int peak = std::min(registry.Last() + registry.Gain(), DragonBloodRegistry::MaxBlood);
  return R::Parallel(
      {R::Serial({stage(registry.Last(), peak), stage(peak, registry.Current())})->EndTime(0.01f), debt});
}

// The registry is captured by reference and read when the routine plays, so it must outlive the
// wait and may show a newer state than at the call.
Routine2Ptr OrderPresentation::UpdateView(bool isPlayer, const OrderRegistry& registry) {
  if (!registry.IsRegistered) return WithCounter(ORDERS, isPlayer, &TokenCounter::HideUI);
  return WithCounter(ORDERS, isPlayer,
                     [isPlayer, &registry](TokenCounter& view) { ShowOrders(view, isPlayer, registry); });
}

// Uses the same bits as the checks in ShowOrders. Slots whose bit is missing are switched off, so
// every call replaces the blinking of the one before.
void OrderPresentation::Blink(bool isPlayer, OrderType orderType) {
  TokenCounter* view = CounterOf(ORDERS, isPlayer);
  for (int i = 0; view && i < 4; ++i)
    view->GetAnimator().SetBool(std::string("Blink") + "ABCD"[i], static_cast<int>(orderType) & (1 << i));
}

namespace ElementPresentation {

bool PlayerNoNeedUI() {
  return !CounterOf(ELEMENTS, true);
}

Routine2Ptr UpdateCounter(const ElementalZoneService& service, Region turnRegion, bool isPlayer) {
  if (!IsActivated()) return R::Empty();
  const std::vector<ElementalZoneType>& acquired = service.AcuiredElement(turnRegion);
  const CounterNumbers counts = ElementsOf(service, turnRegion);
  // With nothing acquired the texts are just rewritten, without trigger or sound.
  if (acquired.empty())
    return WithCounter(ELEMENTS, isPlayer, [=](TokenCounter& counter) { counter.Change(TextsOf(counts)); });
  // Stores the new counts and compares the old ones in a single step.
  if (std::exchange(CountersOfSide(isPlayer).elements, counts) == counts) return R::Empty();
  // The last entry of the acquired list names the trigger, so the list must keep the order of
  // acquisition.
  return WithCounter(ELEMENTS, isPlayer, [counts, latest = acquired.back()](TokenCounter& counter) {
    counter.Change(TextsOf(counts), {"Increment_" + std::string(EnumName(latest))});
    PlayChange(1);
  });
}

Routine2Ptr ShowElementOnBoard(const ElementalZoneService& service, bool isPlayer) {
  if (!isPlayer) return R::Empty();
  return ParallelOver(service.LinkedElements(), [](const auto& linked) {
    GameBoardCellView* cell = Props::Cell(linked.Location);
    return cell ? cell->ShowElement(linked.Element) : R::Empty();
  });
}

// The links and the taken location are copied while building, because the service may have moved
// on by the time the marks are hidden. The cell that was taken is told so, and the others just
// lose their mark.
Routine2Ptr HideElementOnBoard(const ElementalZoneService& service, bool isPlayer) {
  if (!isPlayer) return R::Empty();
  return R::Func([links = service.LinkedElements(), taken = service.LatestRegisterLocation] {
    for (const auto& linked : links) {
      if (GameBoardCellView* cell = Props::Cell(linked.Location)) cell->HideElement(linked.Location == taken);
    }
  });
}

// Takes effect immediately and keeps the address only, whereas ClearService waits until it is
// played.
void RegisterService(const ElementalZoneService& service, Region currentRegion) {
  StageState<Counters>().elements = &service;
  StageState<Counters>().elementSide = currentRegion;
}

Routine2Ptr ClearService() {
  return R::Func([] { StageState<Counters>().elements = nullptr; });
}

// True as soon as elements are linked to the board or the registered side has acquired one.
bool IsActivated() {
  const Counters& state = StageState<Counters>();
  return state.elements &&
         (!state.elements->LinkedElements().empty() || !state.elements->AcuiredElement(state.elementSide).empty());
}

// A tri-resonance shows its full text only with all three elements. The other two kinds choose a
// variant by the element's index, and index 0 gives the general caption. Any other skill keeps its
// text.
std::string ToElementalSkillEffectText(std::string_view text, std::string_view skillId) {
  if (skillId.starts_with("RSNTRI_")) return std::string(HasAllElements() ? text : "トライレゾナンス");
  const bool isReact = skillId.starts_with("RA_");
  if (!isReact && !skillId.starts_with("RSNMONO_")) return std::string(text);
  const int index = ToIndex(ElementOf(isReact));
  return index != 0 ? VariantOf(text, index) : isReact ? "リアクト" : "モノレゾナンス";
}

// The colours are indexed like the elements, so a new element needs an entry here. Unlike the text
// function this one throws for ids of other skills.
SkillColor ToElementSkillColor(std::string_view skillId) {
  static constexpr SkillColor COLORS[] = {SkillColor::Red, SkillColor::Purple, SkillColor::Purple_Orange,
                                          SkillColor::Green};
  if (skillId.starts_with("RSNTRI_")) return HasAllElements() ? SkillColor::Blue_Purple_Orange_Green : SkillColor::Red;
  const bool isReact = skillId.starts_with("RA_");
  if (!isReact && !skillId.starts_with("RSNMONO_"))
    throw std::invalid_argument("Invalid skill id " + std::string(skillId));
  return COLORS[ToIndex(ElementOf(isReact))];
}

// Exactly the child whose name matches is left active: the effect's asset id, an underscore and
// the element in capitals, such as "_AKA" at the end. Renaming a child in the asset would hide it.
void ToElementalSkillParticle(SceneObject& skillParticle, const ISkillDef& skill) {
  if (skill.Type != SkillType::REACT && skill.Type != SkillType::RESONANCE_MONO) return;
  const std::string name = SkillAssetMapper::GetSkillAssetId(skill.Id, SkillAssetType::INVOKE_EFFECT) + "_" +
                           ToUpper(EnumName(ElementOf(skill.Type == SkillType::REACT)));
  for (SceneObject* variant : skillParticle.Children()) variant->SetActive(variant->name == name);
}

}  // namespace ElementPresentation

}  // namespace game
