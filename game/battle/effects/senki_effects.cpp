// Effects of the four senki: one marks hand cards with them, the others strike with those that the side has placed.
#include "game/battle/effects/senki_effects.h"

#include <algorithm>
#include <array>

#include "game/base/numbers/legacy_random.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/senki.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

using AmountOfSenki = std::array<int, 5>;

// The order has to match the numbers of Senki, because Of uses them as indexes; slot 0 belongs to
// none of the four and stays 0. With the ending "_max" the keys are "wind_max" and so on, and a
// missing key gives 0.
AmountOfSenki AmountsIn(const JsonNode& param, std::string_view ending = "") {
  const auto read = [&](std::string_view senki) { return Parse<int>(std::string(senki).append(ending), param, 0); };
  return {0, read("wind"), read("flower"), read("bird"), read("moon")};
}

// The index is not checked, so the senki must lie between 0 and 4.
int Of(const AmountOfSenki& amounts, Senki senki) {
  return amounts[static_cast<int>(senki)];
}

void Strike(Senki senki, const Decimal& damage, const Skill& skill, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  RegisterNewSkillBySengeki(senki, damage, *skill.SkillDef(), mVisitor, machine);
}

// Each call starts a fresh generator from the seed of the skill, so draws made elsewhere do not
// shift the result.
LegacyRandom RandomOf(const ISkillDef& skill, const ModelVisitor& mVisitor) {
  return LegacyRandom(mVisitor.GetRandomSeed(skill.UqId, skill.IsPrimary).Seed);
}

class HuKaSetsuGetsu final : public SkillEffect {
 public:
  explicit HuKaSetsuGetsu(const JsonNode& param) : amount_(Parse<int>("amount", param, 1)) {}

  SkillType Type() const override { return SkillType::HUKASETSUGETSU; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // One generator serves both shuffles, the senki first and then the cards. Swapping them would
    // give other marks for the same seed.
    LegacyRandom random = RandomOf(*skill, mVisitor);
    const auto senki = InDrawnOrder(
        random, std::vector<game::Senki>{game::Senki::Wind, game::Senki::Flower, game::Senki::Bird, game::Senki::Moon});
    BattleCardList cards = mVisitor.Deck_self->BackStage.AllEntries();
    // Leaders are taken out before the shuffle, so they neither get a mark nor use up one of the
    // places.
    std::erase_if(cards, [](const BattleCardPtr& card) { return card->IsLeader; });
    cards = InDrawnOrder(random, cards);

    // An amount of 3 with two cards left marks two. There are four senki, so at most four cards
    // are marked, each with a different one, and a negative amount marks none.
    const std::size_t amount = std::min({static_cast<std::size_t>(std::max(amount_, 0)), cards.size(), senki.size()});
    for (std::size_t i = 0; i < amount; ++i) {
      // A second skill in one turn stops at the first card that has a mark.
      if (!mVisitor.Registries.BackstageSenkiRegistry.Register(cards[i]->UqId, senki[i])) break;
    }
  }

 private:
  int amount_;
};

// With the senki of the side's last card.
class ShikiOriori final : public SkillEffect {
 public:
  explicit ShikiOriori(const JsonNode& param) : damage_(AmountsIn(param)) {}

  SkillType Type() const override { return SkillType::SHIKIORIORI; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    const game::Senki senki = mVisitor.Registries.SenkiRegistry.GetLastRegisteredSenki(skill->Region());
    // On a pass nothing is struck, whichever senki came last.
    if (mVisitor.IsPassTraverse() || senki == game::Senki::Unknown) return;
    // Rounding comes after the multiplication: 1.2 times 10 gives 12, while cutting 1.2 to 1 first
    // would give 10.
    const int damage = KWMath::RoundDecimalToInt(method.Value(mVisitor) * Of(damage_, senki));
    Strike(senki, damage, *skill, mVisitor, stateMachine);
  }

 private:
  AmountOfSenki damage_;
};

// With the senki that the side has placed most often.
class SakuraHubuki final : public SkillEffect {
 public:
  explicit SakuraHubuki(const JsonNode& param) : damage_(AmountsIn(param)) {}

  SkillType Type() const override { return SkillType::SAKURAHUBUKI; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    // Uses the shared choice instead of drawing here, so that the strike agrees with the caption.
    // Unknown means that there is nothing to strike with.
    const game::Senki senki = ChooseMaxSenki(*skill, mVisitor);
    if (senki != game::Senki::Unknown) Strike(senki, Of(damage_, senki), *skill, mVisitor, stateMachine);
  }

 private:
  AmountOfSenki damage_;
};

// With its own senki, the harder the more different ones the side has placed.
class Shisen final : public SkillEffect {
 public:
  explicit Shisen(const JsonNode& param)
      : senki_(Parse<game::Senki>("senki", param, game::Senki::Unknown)),
        steps_{Parse<int>("step1", param, 0), Parse<int>("step2", param, 0), Parse<int>("step3", param, 0),
               Parse<int>("step4", param, 0)} {}

  SkillType Type() const override { return SkillType::SHISEN; }
  bool IsInvokableSummonedTurn() const override { return true; }
  // Inside effect classes this method hides the enum of the same name, which is why the type is
  // written game::Senki there.
  game::Senki Senki() const override { return senki_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    const auto placed = mVisitor.Registries.SenkiRegistry.GetAllSenki(skill->Region());
    // Counts kinds, not cards: three of wind and one of moon make 2, which picks "step2".
    const auto kinds = std::ranges::count_if(placed, [](const auto& senki) { return senki.Count > 0; });
    // Without a placed senki the index below would be -1, so this check has to come first.
    if (senki_ == game::Senki::Unknown || kinds == 0) return;
    Strike(senki_, steps_[kinds - 1], *skill, mVisitor, stateMachine);
  }

 private:
  game::Senki senki_;
  std::array<int, 4> steps_;
};

// With every senki that the side has placed.
class SenkiKaihou final : public SkillEffect {
 public:
  explicit SenkiKaihou(const JsonNode& param) : damage_(AmountsIn(param)), max_(AmountsIn(param, "_max")) {}

  // IsInvokableSummonedTurn is not overridden, so unlike the other three that strike, this one
  // keeps the default of false.
  SkillType Type() const override { return SkillType::SENKIKAIHOU; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    for (const auto& [senki, count] : mVisitor.Registries.SenkiRegistry.GetAllSenki(skill->Region())) {
      // Skipped so that a senki with no cards does not register a strike of 0.
      if (count < 1) continue;
      // Each senki strikes separately under its own cap: 3 cards at 200 with a cap of 500 give
      // 500, not 600. A missing "_max" key reads as 0 and so caps the strike at 0.
      Strike(senki, std::min(count * Of(damage_, senki), Of(max_, senki)), *skill, mVisitor, stateMachine);
    }
  }

 private:
  AmountOfSenki damage_;  // for each card
  AmountOfSenki max_;
};

}  // namespace

Senki ChooseMaxSenki(const ISkillDef& skill, const ModelVisitor& mVisitor) {
  // Holds several senki when they tie for the most.
  std::vector<Senki> candidates = mVisitor.Registries.SenkiRegistry.GetMaxSenki(skill.Region);
  if (mVisitor.IsPassTraverse()) std::erase(candidates, Senki::Bird);  // there is no attack to add to
  // Also reached when Bird alone led and was taken out on a pass; the runner-up does not step in.
  // The draw below needs at least one candidate.
  if (candidates.empty()) return Senki::Unknown;
  return candidates[RandomOf(skill, mVisitor).Next(0, static_cast<int>(candidates.size()))];
}

// The names here are the ones by which definitions ask for these effects, so renaming a row breaks
// the definitions that use it.
std::span<const EffectClass> SenkiEffects() {
  static constexpr EffectClass Rows[] = {
      EffectNamed<HuKaSetsuGetsu>("HuKaSetsuGetsu"), EffectNamed<ShikiOriori>("ShikiOriori"),
      EffectNamed<SakuraHubuki>("SakuraHubuki"),     EffectNamed<Shisen>("Shisen"),
      EffectNamed<SenkiKaihou>("SenkiKaihou"),
  };
  return Rows;
}

}  // namespace game
