// A turn begins: the hand, the skills that come into it, and the auras that are in force.
#include "game/base/crash_report.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/steps/walk.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Prepares a turn in a fixed order. Cards come into the hand first, then draw skills may bring
// more, and after that the hand is searched for redraws and damage fields. Auras are decided next,
// and charging comes after all of these because it reads the lists of new entries.
class TurnState_2A final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    RegistryFacade& registries = mVisitor.Registries;

    if (!walk.routing.ByAI) {
      // Turn 1 registers the hands of both sides, so the second side needs nothing in turn 2 and
      // neither call is made. From turn 3 on, each turn replaces the card placed last by its side.
      if (mVisitor.TurnCount == 1) RegisterOpeningHands(walk);
      if (mVisitor.TurnCount >= 3) Draw(walk);
    }
    registries.StellarStreamService.Reset(mVisitor, walk.machine);
    registries.HoroscopeService.Reset(mVisitor, walk.machine);
    // Has to come before the two Note calls, which look at the hand as the draw skills leave it.
    if (!mVisitor.IsPassTraverse()) FireDrawSkills(walk);

    NoteRedrawSkills(walk);
    NoteDamageFields(walk);
    walk.machine.CreateSkillThenRegisterInvokeAndRemove(Step::S2A, mVisitor, Region::BOTH, true);
    ActivateAuras(walk);
    StartCharging(walk);
    mVisitor.AntiDamageSkillRegistry.InvokedChakra(AntiDamageInterest::Curse).clear();
    walk.Invoked(step) =
        registries.DesireService(walk.Side()).CreateAndRegisterAdditionalSkills(mVisitor, walk.machine);
  }

 private:
  // A definition that is broken, or newer than this program, silences no other card.
  static void Register(const SkillDefPtr& definition, const Walk& walk) {
    try {
      walk.machine.RegisterSkill(definition, walk.mVisitor.SkillLocationRegistry);
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }

  // Once in a battle, in its first draw or pass.
  static void RegisterOpeningHands(const Walk& walk) {
    // The flag lives in the visitor and not in the step, so a repeated walk of turn 1 does not
    // register the hands twice.
    if (walk.mVisitor.HasRegisteredOpeningHands) return;
    walk.mVisitor.HasRegisteredOpeningHands = true;

    const BattleCardList& own = walk.mVisitor.Deck_self->BackStage.AllEntries();
    const BattleCardList& other = walk.mVisitor.Deck_opponent->BackStage.AllEntries();
    for (const BattleCardList* hand : {&own, &other}) {
      // Primary skills of a hand go in before its secondary ones. For the cards A and B the order
      // is A primary, B primary, A secondary, B secondary, first for the acting side and then for
      // the other.
      for (auto skill : {&ICard::Skill_Primary, &ICard::Skill_Secondary}) {
        for (const BattleCardPtr& card : *hand) Register((*card).*skill, walk);
      }
    }
    walk.routing.NewEntry_self = own;
    walk.routing.NewEntry_opponent = other;
  }

  // The card for the one that was placed last. A side whose placed card came back into the hand draws none.
  static void Draw(const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    BattleDeck& deck = *mVisitor.Deck_self;
    // A placed card means that one is missing from the hand. With an empty draw the function
    // returns and nothing is registered.
    if (mVisitor.Card) {
      const BattleCardPtr card = deck.RemoveThenDrawOne();
      if (!card) return;
      Register(card->Skill_Primary, walk);
      Register(card->Skill_Secondary, walk);
      walk.routing.NewEntry_self = {card};
    } else if (!mVisitor.IsPassTraverse()) {
      for (const BattleCardPtr& card : deck.BackStage.NewBounceCards()) {
        // A card that came back was registered before, so its old location is dropped before its
        // skill is registered anew.
        if (card->Skill_Primary) mVisitor.SkillLocationRegistry.UnRegister(*card->Skill_Primary);
        Register(card->Skill_Primary, walk);
        Register(card->Skill_Secondary, walk);
      }
      // Without this the same cards would be registered again in a later turn. On a pass they are
      // not handled and keep waiting.
      deck.BackStage.ResetBounceCard();
    }
  }

  // Each of them has one chance.
  void FireDrawSkills(const Walk& walk) const {
    const BattleCardList& hand = walk.mVisitor.Deck_self->BackStage.AllEntries();
    // The hand is a reference and follows what the skills draw; this copy keeps the state before
    // them. With A, B before and A, B, C after, C is added to the new entries.
    const BattleCardList before = hand;
    // Runs over a copy, so that invoking and killing cannot disturb the loop. Skills of the other
    // side are skipped and stay alive.
    for (const SkillPtr& skill : SkillList(walk.Waiting(step))) {
      if (!walk.IsOwn(*skill)) continue;
      if (walk.CanInvoke(*skill)) walk.Invoke(skill);
      walk.mVisitor.Kill(*skill);
    }
    for (const BattleCardPtr& card : hand) {
      if (std::ranges::find(before, card) == before.end()) walk.routing.NewEntry_self.push_back(card);
    }
  }

  // The conditions need a skill and not a definition, so one is made for the question and then
  // dropped. It is not registered.
  static bool CouldStart(const SkillDefPtr& definition, const Walk& walk) {
    return walk.CanStart(*SkillFactory::Create(definition));
  }

  static void NoteRedrawSkills(const Walk& walk) {
    for (const BattleCardPtr& card : walk.mVisitor.Deck_self->BackStage.AllEntries()) {
      const SkillDefPtr definition = card->Skill_Primary;
      if (definition && IsRedraw(definition->Type) && CouldStart(definition, walk)) {
        walk.mVisitor.Registries.RedrawTargetRegistry.RegisterInvokableRedrawSkill(definition->UqId);
      }
    }
  }

  static void NoteDamageFields(const Walk& walk) {
    SkillDefList& fields = walk.routing.InvokableBackstageDF;
    // The list describes the hand of this turn, so cards that have left it must not remain.
    fields.clear();
    for (const BattleCardPtr& card : walk.mVisitor.Deck_self->BackStage.AllEntries()) {
      const SkillDefPtr definition = card->Skill_Primary;
      // An alternating skill has to be able to start as a whole before its parts are looked at.
      // For other skills each part is judged by itself.
      if (!definition || (IsAlternaSkill(*definition) && !CouldStart(definition, walk))) continue;
      for (const SkillDefPtr& part : ToTwinOrAlternaSkillChildren(definition)) {
        if (SkillUtils::IsDamageFieldSkill(*part) && CouldStart(part, walk)) fields.push_back(part);
      }
    }
  }

  // Decides anew which auras are in force. Once started an aura stays so until it is frozen, avoided or dead.
  static void ActivateAuras(const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    mVisitor.EntriedAura.clear();

    SkillList started;
    SkillList waiting;
    bool startedFirst = false;  // the kind that comes first is handled first
    for (const SkillPtr& aura : walk.machine.AllSkills) {
      if (!mVisitor.IsActivateAura(*aura)) continue;
      if (mVisitor.Registries.OrderRegistry(aura->Region()).IsCreatedByOrderSkill(*aura)) continue;
      const bool isStarted = mVisitor.IsStarted(*aura) || walk.CanStart(*aura);
      // Both lists are empty just at the first aura that counts. If that one has to wait, all
      // waiting auras are handled before any is activated, and otherwise after.
      if (started.empty() && waiting.empty()) startedFirst = isStarted;
      (isStarted ? started : waiting).push_back(aura);
    }

    const auto wait = [&] {
      for (const SkillPtr& aura : waiting) mVisitor.Wait(*aura);
    };
    if (!startedFirst) wait();
    for (const SkillPtr& aura : started) Activate(aura, walk);
    if (startedFirst) wait();
  }

  static void Activate(const SkillPtr& aura, const Walk& walk) {
    if (SkillUtils::IsClockWatcher(*aura)) return;
    walk.mVisitor.ForceResetActivity(*aura);
    walk.machine.CreateLifeTimeWatcherIfNeed(*aura, walk.mVisitor, Region::BOTH);
    // A composite aura acts through its parts. It gets no timings of its own and is kept in
    // InvokedCompositeAura instead of EntriedAura.
    if (aura->IsComposite()) {
      walk.Invoke(aura);
      walk.routing.InvokedCompositeAura.push_back(aura);
      return;
    }
    // An aura with two timings is registered at two steps, as the same object and not as clones.
    for (const std::string& timing : aura->SkillDef()->InvokeTiming) {
      walk.machine.RegisterInvokingSkill(ToStep(timing), aura);
    }
    walk.mVisitor.EntriedAura.push_back(aura);
  }

  static void StartCharging(const Walk& walk) {
    ChargedValueRegistry& registry = walk.mVisitor.Registries.ChargedValueRegistry;
    const auto add = [&](const BattleCardList& cards, int startTurn) {
      for (const BattleCardPtr& card : cards) {
        if (card->Skill_Primary) registry.AddChargeSkill(*card->Skill_Primary, startTurn);
      }
    };
    add(walk.routing.NewEntry_self, walk.mVisitor.TurnCount);
    // The other side has its first turn in turn 2, so its opening cards charge from there, while
    // those of the acting side charge from turn 1.
    if (walk.mVisitor.TurnCount == 1) add(walk.routing.NewEntry_opponent, 2);
  }
};

class TurnState_2K final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // The mana of the turn is set up before the stellar streams run. The streams run on a pass too,
  // but the killing does not. A listed skill that has started by now is spared.
  void Exec(const Walk& walk) const override {
    walk.mVisitor.Registries.ManaRegistry.InitializeTurnStartManaInfo();

    // Stellar streams flow already now, apart from the path of this walk and without a presentation.
    const TurnState& stellarStream = TurnState::Of(Step::S5Q);
    if (stellarStream.HasToBeExec(walk.routing, walk.mVisitor)) stellarStream.Run(walk.routing, walk.mVisitor);

    if (walk.mVisitor.IsPassTraverse()) return;
    for (const SkillPtr& skill : walk.machine.Killing(step)) {
      if (!walk.mVisitor.IsStarted(*skill)) walk.mVisitor.Kill(*skill);
    }
  }
};

}  // namespace

void AddDrawSteps(StepTable& steps) {
  steps.Add<TurnState_2A>(Step::S2A);
  steps.Add<TurnState_2K>(Step::S2K);
}

}  // namespace game
