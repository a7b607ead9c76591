// Choices of cards in the hands, and of curses on them.
#include <algorithm>
#include <stdexcept>

#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/method_kinds.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/states/curse_extractor.h"
#include "game/battle/states/curse_registry.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// The seeded choices below all take their seed from here, so it depends on the skill's UqId and
// its primary flag, not on the kind of picker.
std::int32_t SeedOf(const ModelVisitor& mVisitor, const Skill& skill) {
  return mVisitor.GetRandomSeed(skill.UqId(), skill.IsPrimary()).Seed;
}

// Hand cards of the side that `target` means for the skill's owner; for no single side both hands, the owner's first.
BattleCardList HandCards(const ModelVisitor& mVisitor, const Skill& skill, SkillTarget target) {
  // Deck_self is the deck of the side whose turn it is, not of the skill's owner, so the two swap
  // roles when the owner is not on turn.
  const bool isOwnersTurn = skill.Region() == mVisitor.TurnRegion;
  const BattleDeck& own = isOwnersTurn ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
  const BattleDeck& other = isOwnersTurn ? *mVisitor.Deck_opponent : *mVisitor.Deck_self;
  if (target == SkillTarget::ENEMY) return other.BackStage.AllEntries();
  BattleCardList cards = own.BackStage.AllEntries();
  if (target != SkillTarget::SELF) {
    const BattleCardList& more = other.BackStage.AllEntries();
    cards.insert(cards.end(), more.begin(), more.end());
  }
  return cards;
}

// Compares the cards themselves, not the pointers, so a different object that equals `card` counts
// as contained.
bool Contains(const BattleCardList& cards, const BattleCard& card) {
  return std::ranges::any_of(cards, [&](const BattleCardPtr& other) { return *other == card; });
}

// What a side's list in `info` is for `target`, seen from the skill's owner; null for no single side.
template <class Info>
auto* ListOf(const Info& info, SkillTarget target, const Skill& skill, const ModelVisitor& mVisitor) {
  // Two "no" answers make a "yes": for ENEMY while the owner is not on turn, false == false picks
  // Result_self, the list of the side on turn. The result points into `info`, which the caller has
  // to keep alive while reading the list.
  const bool isTurnSide = (target == SkillTarget::SELF) == (skill.Region() == mVisitor.TurnRegion);
  return target != SkillTarget::SELF && target != SkillTarget::ENEMY ? nullptr
         : isTurnSide                                                ? &info.Result_self
                                                                     : &info.Result_enemy;
}

// The card with the highest or lowest attack as it stands in the hand.
class ChooseByATK final : public CalcMethod {
 public:
  // Anything but exactly "max" chooses the lowest attack.
  explicit ChooseByATK(const JsonNode& param) : isMax_(param["var"]["enum"].Value() == "max") {}

  using CalcMethod::Card;
  BattleCardPtr Card(ModelVisitor& mVisitor, const BattleCardList& collection) const override {
    // In an empty collection the search below would return the end iterator, which must not be
    // dereferenced.
    if (collection.empty()) throw std::out_of_range("there is no card to choose by its attack.");
    // Coercion comes off first, the rest is held at 0 or above, and only then does the buff
    // multiply: ATK 500 with coercion 200 and buff 2 gives 600, with coercion 700 it gives 0.
    auto attack = [&](const BattleCardPtr& card) {
      return std::max(0, card->ATK - mVisitor.GetBackStageCoercionTotal(card->UqId)) *
             mVisitor.GetBackStageBuffTotal(card->UqId);
    };
    // Among equal attacks the first card in the collection wins, so the order of the collection
    // matters.
    return isMax_ ? *std::ranges::max_element(collection, {}, attack)
                  : *std::ranges::min_element(collection, {}, attack);
  }

 private:
  bool isMax_;
};

// Each card that a BackStagePicker chooses, several times.
struct MultipleBackstagePicker final : CalcMethod {
  explicit MultipleBackstagePicker(const JsonNode& param) : picker(param), times(Parse("absl", param, 2)) {}

  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions) const override {
    BattleCardList result;
    // Copies of a card stay next to each other: cards A and B with times 2 give A, A, B, B. A
    // negative `times` counts as 0, since insert needs a count that is not negative.
    for (const BattleCardPtr& card : picker.Cards(mVisitor, skill, exceptions))
      result.insert(result.end(), std::max(times, 0), card);
    return result;
  }

  BackStagePicker picker;
  int times;
};

// The cards that curses are moved to: in the order of chance, and again from the first one when there are more curses.
struct ShiftCurseBackStagePicker final : CalcMethod {
  explicit ShiftCurseBackStagePicker(const JsonNode& param)
      : target(Parse("target_fx", param, SkillTarget::ENEMY)), curseCount(Parse(CurseCount, param, 0)), filter(param) {}

  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList&) const override {
    BattleCardList result;
    // Comes before the hand is looked at, so that moving no curses gives an empty list even where
    // an empty hand would raise the exception below.
    if (curseCount <= 0) return result;
    const BattleCardList entries = HandCards(mVisitor, skill, target);
    // The whole hand serves both for counting the place and as the cards to choose from; the
    // attack filter then sees only what the place has left.
    const BattleCardList cards = filter.FilterByAtk(mVisitor, filter.FilterByBackStageIndex(entries, entries));
    if (cards.empty()) throw std::out_of_range("there is no card to move curses to.");
    // Asks for as many cards as there are, so none is left out and the seed only settles their
    // order.
    const BattleCardList order = ChooseSeeded(SeedOf(mVisitor, skill), cards, cards.size());
    // Five curses on three cards take the places 0, 1, 2, 0, 1. The check for empty `cards` above
    // keeps the remainder from dividing by zero.
    for (int i = 0; i < curseCount; ++i) result.push_back(order[i % order.size()]);
    return result;
  }

  // Written by MakeShiftCurseBackStagePicker and read by the constructor, which takes 0 when it is
  // absent; the picker then chooses no card.
  static constexpr std::string_view CurseCount = "shifted_curses";  // not a key of definitions

  SkillTarget target;
  int curseCount;
  BackStageFilter filter;
};

// Hand cards that are cursed, or that are not.
class CursedPiecePicker final : public CalcMethod {
 public:
  // Without "target_fx" or without "cursedPickMode" the picker chooses nothing: an unknown side
  // has no list, and an unknown mode returns before the lists are fetched.
  explicit CursedPiecePicker(const JsonNode& param)
      : target_(Parse("target_fx", param, SkillTarget::UNKNOWN)),
        mode_(Parse("cursedPickMode", param, CursedPickMode::UNKNOWN)),
        amount_(Parse("piece_long2", param, 1)) {}

  BattleCardList Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions) const override {
    if (mode_ == CursedPickMode::UNKNOWN) return {};
    const CursedPiecesInfo pieces =
        mode_ == CursedPickMode::CURSED ? mVisitor.GetAllCursedPieces(nullptr) : mVisitor.GetAllUncursedPieces();
    BattleCardList candidates;
    if (auto* list = ListOf(pieces, target_, skill, mVisitor)) {
      for (const BattleCardPtr& card : *list) {
        // A card that the list names twice becomes a candidate once, so it can neither be chosen
        // twice nor have a double chance.
        if (!Contains(exceptions, *card) && !Contains(candidates, *card)) candidates.push_back(card);
      }
    }
    // -1 gives all candidates in the order of the list, without using the seed; 0 and other
    // negative amounts give none.
    if (amount_ == -1) return candidates;
    return amount_ > 0 ? ChooseSeeded(SeedOf(mVisitor, skill), candidates, amount_) : BattleCardList();
  }

 private:
  SkillTarget target_;
  CursedPickMode mode_;
  int amount_;
};

// The names are what definitions and SkillFactory::Method ask for. MakeShiftCurseBackStagePicker
// passes one of them as text, so renaming that row means changing it there too.
constexpr MethodClass HAND_PICKER_TABLE[] = {
    MethodNamed<ChooseByATK>("ChooseByATK"),
    MethodNamed<BackStagePicker>("BackStagePicker"),
    MethodNamed<MultipleBackstagePicker>("MultipleBackstagePicker"),
    MethodNamed<ToggleBackStagePicker>("ToggleBackStagePicker"),
    MethodNamed<ShiftCurseBackStagePicker>("ShiftCurseBackStagePicker"),
    MethodNamed<SpecificPicker>("SpecificPicker"),
    MethodNamed<CursedPiecePicker>("CursedPiecePicker"),
    MethodNamed<CursePicker>("CursePicker"),
};

}  // namespace

std::span<const MethodClass> HandPickers() {
  return HAND_PICKER_TABLE;
}

// Packs the arguments under "param" with the keys that the picker's constructor and its
// BackStageFilter parse, enums as their names. A bsIndex of -1 and MinOrMax::NONE switch the two
// filters off.
CalcMethodPtr MakeShiftCurseBackStagePicker(SkillTarget target, int curseCount, int bsIndex, MinOrMax atkMinMax) {
  return SkillFactory::Method(
      "ShiftCurseBackStagePicker",
      JsonNode::Object({{"param", JsonNode::Object({{"target_fx", EnumName(target)},
                                                    {ShiftCurseBackStagePicker::CurseCount, curseCount},
                                                    {"bsindex_fx", bsIndex},
                                                    {"atk_minmax_fx", EnumName(atkMinMax)}})}}));
}

// --- BackStageFilter

BackStageFilter::BackStageFilter(const JsonNode& param)
    : BsIndex(Parse("bsindex_fx", param, -1)), AtkMinMax(Parse("atk_minmax_fx", param, MinOrMax::NONE)) {}

// The place is counted in `entries`: 3 is the last card, and in a small hand the others go round.
BattleCardList BackStageFilter::FilterByBackStageIndex(const BattleCardList& entries, BattleCardList cards) const {
  if (BsIndex == -1) return cards;
  // Places outside 0 to 3 match no card; the check for an empty hand also protects the remainder
  // and back() below.
  if (BsIndex < 0 || BsIndex > 3 || entries.empty()) return {};
  // In a hand of two, place 2 is 2 % 2 = 0, the first card, while place 3 is still the last one.
  const BattleCard& wanted = BsIndex == 3 ? *entries.back() : *entries[BsIndex % entries.size()];
  // The place is settled before `cards` is searched. If another rule has already dropped that
  // card, the result is empty and no neighbour takes its place.
  auto found = std::ranges::find_if(cards, [&](const BattleCardPtr& card) { return *card == wanted; });
  return found == cards.end() ? BattleCardList() : BattleCardList{*found};
}

BattleCardList BackStageFilter::FilterByAtk(const ModelVisitor& mVisitor, BattleCardList cards) const {
  if (AtkMinMax == MinOrMax::NONE || cards.empty()) return cards;
  auto attack = [&](const BattleCardPtr& card) {
    return ICardATKComparable(*card, mVisitor.GetBackStageBuffTotal(card->UqId),
                              mVisitor.GetBackStageCoercionTotal(card->UqId))
        .Value;
  };
  // Leaves a single card, the first one among equals.
  return {AtkMinMax == MinOrMax::MAX ? *std::ranges::max_element(cards, {}, attack)
                                     : *std::ranges::min_element(cards, {}, attack)};
}

// --- BackStagePicker

BackStagePicker::BackStagePicker(const JsonNode& param)
    : target_(Parse("target_fx", param, SkillTarget::ENEMY)),
      tribe_(Parse("tribe_fx", param, Tribe::ALL)),
      amount_(Parse("piece_long2", param, -1)),
      ignoreLeader_(Parse("ignore_leader", param, false)),
      mostCursed_(EqualsIgnoreCase(Parse<std::string>("bscurse", param, ""), "MAX")),
      filter_(param) {}

BattleCardList BackStagePicker::Entries(const ModelVisitor& mVisitor, const Skill& skill) const {
  return HandCards(mVisitor, skill, target_);
}

// The order of the steps decides the result. Exceptions leave the hand before places are counted,
// tribe and leader are checked without shifting places: in a hand A, B, C with A excepted, place 0
// is B, and if B has the wrong tribe nothing is chosen.
BattleCardList BackStagePicker::Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList& exceptions,
                                      int amount) const {
  BattleCardList entries = Entries(mVisitor, skill);
  std::erase_if(entries, [&](const BattleCardPtr& card) { return Contains(exceptions, *card); });
  BattleCardList cards = entries;
  std::erase_if(cards, [&](const BattleCardPtr& card) {
    return (tribe_ != Tribe::ALL && card->Tribe != tribe_) || (ignoreLeader_ && card->IsLeader);
  });
  cards = filter_.FilterByAtk(mVisitor, filter_.FilterByBackStageIndex(entries, std::move(cards)));
  // Runs after the attack filter, so it compares curses only among the cards still left. Ties all
  // stay, and when no card is cursed `most` is 0 and nothing is dropped.
  if (mostCursed_) {
    int most = 0;
    for (const BattleCardPtr& card : cards) most = std::max(most, mVisitor.Curse.GetCurseAmount(card->UqId));
    std::erase_if(cards, [&](const BattleCardPtr& card) { return mVisitor.Curse.GetCurseAmount(card->UqId) < most; });
  }
  return amount < 1 ? cards : ChooseSeeded(SeedOf(mVisitor, skill), cards, amount);
}

// --- ToggleBackStagePicker

ToggleBackStagePicker::ToggleBackStagePicker(const JsonNode& param)
    : picker_(param), toggle_(SkillFactory::Method("ToggleValue", param)) {}

int ToggleBackStagePicker::EvalToggleValue(ModelVisitor& mVisitor, const Skill& skill) const {
  return toggle_->Value(mVisitor, skill).ToInt();
}

// Works on the whole hand, as exceptions are not handed on. The toggle's value replaces the
// picker's own amount, and a value below 1 means all matching cards.
BattleCardList ToggleBackStagePicker::Cards(ModelVisitor& mVisitor, const Skill& skill, const BattleCardList&) const {
  return picker_.Cards(mVisitor, skill, {}, EvalToggleValue(mVisitor, skill));
}

// `picker` points into the skill's present method, so everything read from it has to come before
// OverrideMethod, which may release that method.
void FreezeToggle(ModelVisitor& mVisitor, Skill& skill, Skill& origin) {
  const auto* picker = GetSkillCalcMethod<ToggleBackStagePicker>(skill);
  if (!picker) return;
  const int amount = picker->EvalToggleValue(mVisitor, skill);
  // Edits a clone, so the parameters of the picker in use stay as they are.
  JsonNode param = picker->Param().Clone();
  JsonNode own = param["param"].Kind() == JsonKind::Object ? param["param"] : JsonNode::Object();
  // Both states of the toggle get the same amount, so with 3 the new picker takes three cards
  // whichever state it finds later.
  own.Set("mlt_toggle_on", amount).Set("mlt_toggle_off", amount);
  param.Set("param", own);
  CalcMethodPtr method = SkillFactory::Method(picker->Name(), param);
  // In a group only the picker itself, found by its address, is exchanged. Overriding with the
  // bare picker would lose the other members.
  if (auto group = dynamic_cast<const IndependentCalcMethodGroup*>(skill.Method().get())) {
    std::vector<CalcMethodPtr> children = group->Children();
    std::ranges::replace_if(
        children, [&](const CalcMethodPtr& child) { return child.get() == picker; }, method);
    method = std::make_shared<IndependentCalcMethodGroup>(std::move(children));
  }
  // Both skills hold the same new method object from here on.
  skill.OverrideMethod(method);
  origin.OverrideMethod(method);
}

// --- CursePicker

CursePicker::CursePicker(const JsonNode& param)
    : target_(Parse("target", param, SkillTarget::SELF)),
      amount_(ParseFirst({"piece_long3", "piece_long2"}, param, 0)),
      mostCursed_(Parse("curse_min_max", param, false)) {}

// Exceptions and duplicates go first, then the choice of the most cursed card, and the amount is
// applied to what remains.
SkillList CursePicker::Curses(const ModelVisitor& mVisitor, const Skill& skill, const SkillList& exceptions) const {
  const CurseSkillsInfo curses = mVisitor.GetAllCurseSkills(mVisitor.Card);
  SkillList candidates;
  if (auto* list = ListOf(curses, target_, skill, mVisitor)) {
    auto contains = [](const SkillList& skills, const Skill& curse) {
      return std::ranges::any_of(skills, [&](const SkillPtr& other) { return *other == curse; });
    };
    for (const SkillPtr& curse : *list) {
      if (!contains(exceptions, *curse) && !contains(candidates, *curse)) candidates.push_back(curse);
    }
  }
  if (mostCursed_ && !candidates.empty()) {
    // Names the card a curse is bound to by the UqId of the card in its SpecificPicker.
    auto cardOf = [](const SkillPtr& curse) -> std::string_view {
      const auto* picker = GetSkillCalcMethod<SpecificPicker>(*curse);
      return picker && picker->Card() ? picker->Card()->UqId : std::string_view();
    };
    // Counts only the remaining candidates, so curses in `exceptions` do not add to a card's
    // total. With two curses on A and three on B, the three on B stay; in a tie the card of the
    // earliest candidate wins.
    auto cursesOnCard = [&](const SkillPtr& curse) { return std::ranges::count(candidates, cardOf(curse), cardOf); };
    // Copied into a string, because a view would depend on a curse that erase_if may be moving or
    // dropping.
    const std::string card(cardOf(*std::ranges::max_element(candidates, {}, cursesOnCard)));
    std::erase_if(candidates, [&](const SkillPtr& curse) { return cardOf(curse) != card; });
  }
  // With three candidates, amount 4 returns them in list order, 3 goes through the seeded choice
  // and 0 gives none. The cast keeps the comparison signed; otherwise -2 would turn into a huge
  // number and return them all.
  if (amount_ == -1 || amount_ > static_cast<int>(candidates.size())) return candidates;
  return amount_ > 0 ? ChooseSeeded(SeedOf(mVisitor, skill), candidates, amount_) : SkillList();
}

}  // namespace game
