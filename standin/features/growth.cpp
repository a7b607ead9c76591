// Cards grow: power-ups, evolutions, and the box of evolution items.
//
// The client works out what a power-up costs and gives; this does so again from the master's rows, and refuses whatever
// differs. Only the luck is decided here.
#include <array>
#include <cmath>

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/services/server/request_values.h"
#include "standin/evolutions.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"

namespace standin {
namespace {

// --- Power-ups

constexpr double EXP_OF_MATERIAL = 0.25, EXP_AT_HIGHEST_LEVEL = 1.25, EXP_OF_SAME_TRIBE = 1.5;
// WorkOut reads this by the level the skill has before the power-up, and only while that is below
// its highest: level 1 gives 0.25, level 2 gives 0.125. The eight entries reach to level 7; at()
// throws beyond that, so a higher maximum needs a longer table.
constexpr std::array BASE_RATES{0.25, 0.25, 0.125, 0.125, 0.0625, 0.0625, 0.0, 0.0};  // by the skill's level, from 0
// Read at the material's skill level less one, so level 1 gives 0.25 and level 3 gives 0.5. A
// level of 0 or one above 8 would make at() throw.
constexpr std::array ADDED_RATES{0.25, 0.375, 0.5, 0.625, 0.75, 0.75, 0.75, 0.75};    // by the material's, from 1

template <class Rates>
JsonNode ArrayOfRates(const Rates& rates) {
  JsonNode array = JsonNode::Array();
  for (const double rate : rates) array.Add(rate);
  return array;
}

// These are the same constants with which WorkOut calculates, so a change to them reaches both
// sides at once. WorkOut has no factor for events: the two event rates have to stay 1 unless it
// gets one, or Compare would refuse the client's figures.
JsonNode PowerUpCheck(Call& call) {
  if (!call.catalog.HasCard(call.Text("base_card_id"))) throw Refusal{APIStatus::ERRORS_CARDBOX_NOSUCHCARD};
  const JsonNode base = ArrayOfRates(BASE_RATES), added = ArrayOfRates(ADDED_RATES);
  return JsonNode::Object({{"exp_multiply_rate", EXP_OF_MATERIAL},
                           {"exp_max_level_rate", EXP_AT_HIGHEST_LEVEL},
                           {"exp_element_bonus_rate", EXP_OF_SAME_TRIBE},
                           {"event_exp_rate", 1},
                           {"event_gold_rate", 1},
                           {"skill1_level_up_base_rate", base},
                           {"skill1_level_up_add_rate", added},
                           {"skill2_level_up_base_rate", base},
                           {"skill2_level_up_add_rate", added}});
}

// What a skill teaches the card on which its owner is spent.
struct Teaching {
  // All zero means that the skill teaches nothing, which is also the answer for a card without a
  // skill or for the wrong tribe.
  int hpPlus = 0, attackPlus = 0;
  double skillRate = 0, comboRate = 0;
};

// The amounts come from the row of the skill's level and the limits from the row of the skill
// itself. What the amount is for is told by the beginning of the id alone. `tribe` is that of the
// card being powered up, not of the material.
Teaching TeachingOf(const Catalog& catalog, const std::string& skillId, int tribe) {
  const auto level = std::ranges::find(catalog.Master().SkillLevels, skillId, &SkillLevelDTO::ID);
  const auto skill = std::ranges::find(catalog.Master().Skills, skillId, &SkillDTO::ID);
  if (skillId.empty() || level == catalog.Master().SkillLevels.end()) return {};
  // An empty text becomes an empty object, so that the lookups below fall back to their defaults
  // instead of parsing nothing.
  const auto read = [](const std::string& text) { return text.empty() ? JsonNode::Object() : JsonNode::Parse(text); };
  const JsonNode values = read(level->EffectValue), limits = read(skill->Var);
  // Either key can limit the skill to one tribe. A key that is missing reads as ALL and limits
  // nothing; one that names another tribe voids the whole teaching.
  for (const char* key : {"tribe", "target_tribe"}) {
    const Tribe taught = AppModel::ParseEnum(limits, key, Tribe::ALL);
    if (taught != Tribe::ALL && taught != static_cast<Tribe>(tribe)) return {};
  }
  const int amount = AppModel::ParseJSONValue(values, "absl", 0);
  // The whole number is divided as a float, so 25 becomes 0.25 and not 0. Float rounding (0.1
  // becomes about 0.1000000015) stays far below the tolerance of Compare.
  const double rate = static_cast<float>(AppModel::ParseJSONValue(values, "per", 0) / 100.0f);
  Teaching teaching;
  // An id with HAUP_ raises both values. It begins with neither HUP_ nor AUP_, so each of the two
  // tests has to name it.
  if (skillId.starts_with("HUP_") || skillId.starts_with("HAUP_")) teaching.hpPlus = amount;
  if (skillId.starts_with("AUP_") || skillId.starts_with("HAUP_")) teaching.attackPlus = amount;
  if (skillId.starts_with("SLU_S")) teaching.skillRate = rate;
  if (skillId.starts_with("SLU_C")) teaching.comboRate = rate;
  return teaching;
}

struct Figures {
  std::int64_t gold = 0, exp = 0;
  int hpPlus = 0, attackPlus = 0;
  // A skill that is absent or at its highest level stays at -1, while 0 means that it could rise
  // but no material teaches it. Compare takes a rate that was not sent as -1 too, and PowerUp
  // never raises a skill on it, as the luck is never below 0.
  std::array<double, 2> skillRates{-1, -1};  // that cannot rise
};

// The skills of a card: its own and its combo skill.
struct SkillOfCard {
  std::string id;
  // The highest level is 0 where the row gives none, which makes WorkOut treat the skill as one
  // that cannot rise.
  int level, maxLevel;
};
// `which` is 0 for the card's own skill and 1 for its combo skill; the arrays of rates in WorkOut
// and Figures use the same order.
SkillOfCard SkillOf(const CardDTO& row, const OwnedCard& card, size_t which) {
  return which == 0 ? SkillOfCard{row.SkillId, card.skill1Level, row.SkillMaxLevel.value_or(0)}
                    : SkillOfCard{row.ComboSkillId, card.skill2Level, row.ComboSkillMaxLevel.value_or(0)};
}

// Works on copies and changes nothing, so a request can still be refused after it. The luck is
// left out: these are the figures that the client can know beforehand, and PowerUp multiplies the
// experience later.
Figures WorkOut(const Catalog& catalog, const OwnedCard& base, const std::vector<OwnedCard>& materials) {
  const CardDTO& row = catalog.Card(base.cardId);
  Figures figures;
  // Each material costs 100 times the level of the base card times its coefficient: five materials
  // for a card of level 10 with a coefficient of 1.5 cost 7500.
  figures.gold =
      std::llround(100.0 * static_cast<double>(materials.size()) * base.level * row.CoefficientNeedPowerUpGold);
  // Summed with its fractions and rounded once at the end; rounding each material would add up to
  // another total than the one compared.
  double exp = 0;
  std::array<double, 2> added{};
  for (const OwnedCard& material : materials) {
    const CardDTO& food = catalog.Card(material.cardId);
    // A material with 1000 experience and a BaseExp of 200 is worth 250 + 200 = 450, or 562.5 if
    // it has reached its highest level.
    const double own = (EXP_OF_MATERIAL * static_cast<double>(material.exp) + food.BaseExp) *
                       (material.level >= food.MaxLevel ? EXP_AT_HIGHEST_LEVEL : 1);
    // A SpecialExp takes the place of the whole sum above, the bonus for the highest level
    // included, but the bonus for the same tribe still applies to it: 562.5 becomes 843.75.
    exp += (food.SpecialExp > 0 ? food.SpecialExp : own) * (food.Element == row.Element ? EXP_OF_SAME_TRIBE : 1);
    for (size_t which = 0; which < 2; ++which) {
      const SkillOfCard skill = SkillOf(food, material, which);
      const Teaching teaching = TeachingOf(catalog, skill.id, row.Element);
      figures.hpPlus += teaching.hpPlus;
      figures.attackPlus += teaching.attackPlus;
      added[which] += which == 0 ? teaching.skillRate : teaching.comboRate;
      // The same skill in the same place adds its rate, whatever it teaches besides. The test for
      // an empty id keeps two cards that both lack the skill from counting as alike, and keeps
      // their levels from being used as an index.
      if (!skill.id.empty() && skill.id == SkillOf(row, base, which).id)
        added[which] += ADDED_RATES.at(static_cast<size_t>(skill.level - 1));
    }
  }
  figures.exp = std::llround(exp);
  // Only the room that is left counts: with a maximum of 100 and 95 already reached, a taught 10
  // becomes 5. The client has to send the 5, as Compare looks at the limited number.
  figures.hpPlus = std::min(figures.hpPlus, row.MaxHpPlus - base.hpPlus);
  figures.attackPlus = std::min(figures.attackPlus, row.MaxAttackPlus - base.attackPlus);
  for (size_t which = 0; which < 2; ++which) {
    const SkillOfCard skill = SkillOf(row, base, which);
    if (skill.id.empty() || skill.level >= skill.maxLevel) continue;
    // The base rate helps only once some material teaches: a skill of level 2 fed with the same
    // skill at level 1 gets 0.25 + 0.125 = 0.375, but without such a material exactly 0. The sum
    // may pass 1, which just makes the rise certain.
    figures.skillRates[which] = added[which] == 0 ? 0 : added[which] + BASE_RATES.at(static_cast<size_t>(skill.level));
  }
  return figures;
}

// Each figure has its own status, and the first that differs decides. Experience or gold that was
// not sent reads as -1 and so disagrees with any figure from 0 up.
void Compare(Call& call, const Figures& figures) {
  const auto sent = [&](const char* key) { return call.Real(key, -1); };
  // The tolerance is 0.000001 up to a value of 1 and grows with larger ones: at 2000000 a
  // difference of 2 still passes.
  const auto differs = [](double a, double b) { return std::abs(a - b) > 1e-6 * std::max(1.0, std::abs(b)); };
  // Brought to the precision of a float before comparing, where whole numbers above 16777216 can
  // no longer all be told apart.
  if (differs(sent("exp"), static_cast<float>(figures.exp))) throw Refusal{APIStatus::ERRORS_POWERUPCARD_CALCEXPWRONG};
  if (differs(sent("gold"), static_cast<float>(figures.gold)))
    throw Refusal{APIStatus::ERRORS_POWERUPCARD_CALCGOLDWRONG};
  if (differs(sent("skill1_level_up_rate"), figures.skillRates[0]))
    throw Refusal{APIStatus::ERRORS_POWERUPCARD_CALCSKILL1LVUPRATEWRONG};
  if (differs(sent("skill2_level_up_rate"), figures.skillRates[1]))
    throw Refusal{APIStatus::ERRORS_POWERUPCARD_CALCSKILL2LVUPRATEWRONG};
  if (call.Int("add_hp_plus") != figures.hpPlus) throw Refusal{APIStatus::ERRORS_POWERUPCARD_CALCHPPLUSWRONG};
  if (call.Int("add_attack_plus") != figures.attackPlus)
    throw Refusal{APIStatus::ERRORS_POWERUPCARD_CALCATTACKPLUSWRONG};
}

// The materials of a request, taken from the box and from the bank, whose entries `bank` tells.
struct RefusedMaterials {
  // Power-ups and evolutions refuse the same things with different statuses, so the caller hands
  // them in; the order of the fields matters, since both callers fill them by position.
  APIStatus isBase, isBusy, isFavorite, isProtected, isMissing;
};
// Returns one OwnedCard for each material, wherever it came from, so that WorkOut and
// CheckMaterials need not tell box and bank apart. The new state of each bank entry is added to
// `bank`, which the callers send back as "card_bank".
std::vector<OwnedCard> TakeMaterials(Call& call, const RefusedMaterials& refused, JsonNode& bank) {
  const std::vector<std::string> uqIds = call.Texts("material_card_uqid");
  // Checked before anything is taken, since a card cannot be spent on itself.
  if (std::ranges::count(uqIds, call.Text("base_card_uqid")) > 0) throw Refusal{refused.isBase};
  std::vector<OwnedCard> taken;
  if (!uqIds.empty()) taken = TakeCards(call.Me(), uqIds, refused.isBusy, refused.isFavorite);
  for (const OwnedCard& card : taken)
    if (card.isProtected) throw Refusal{refused.isProtected};
  for (const Request& entry : call.Parts("material_card_bank")) {
    const std::string cardId = entry.Text("card_id");
    // A negative count becomes 0; otherwise the minus below would turn it into a gift to the bank.
    const int count = std::max(0, entry.Int("count"));
    bank.Add(ChangeBank(call.Me(), cardId, -count, refused.isMissing));
    OwnedCard copy;
    copy.cardId = cardId;
    // An entry with a count of 3 becomes three equal materials. They carry nothing but their card
    // id, and all else is as a new OwnedCard has it.
    taken.insert(taken.end(), static_cast<size_t>(count), copy);
  }
  return taken;
}

// Grows in a straight line from `base` at level 1. In the usual rounding mode a half goes to the
// even neighbour, unlike with llround: a base of 100 with a coefficient of 2.5 gives 102 at level
// 2, not 103.
int AmountAt(int base, float coefficient, int level) {
  return static_cast<int>(std::nearbyint(coefficient * static_cast<float>(level - 1) + static_cast<float>(base)));
}

JsonNode& SetChange(JsonNode& answer, const std::string& key, std::int64_t before, std::int64_t after) {
  return answer.Set(key + "_before", before).Set(key + "_after", after);
}

constexpr double GOLDEN_RATIO = 0.6180339887;  // its multiples are spread evenly, and repeat nothing

// He is lucky with every third one, and very lucky with every seventh.
struct Luck {
  // `coefficient` multiplies the experience, while `skill` is the threshold in [0, 1) which a
  // skill's rate must exceed to rise.
  const char* degree;
  double coefficient, skill;
};
// Nothing is random here: the luck follows from a counter in the "growth" document, which each
// call moves on by one. Seven is tested before three, so the 21st power-up is excellent and not
// merely a success.
Luck NextLuck(Call& call) {
  JsonNode document = call.Document("growth");
  const int turn = AppModel::ParseJSONValue(document, "power_ups", 0) + 1;
  document.Set("power_ups", turn);
  // The first three turns give about 0.618, 0.236 and 0.854, so a rate of 0.375 succeeds on the
  // second of them only.
  const double skill = std::fmod(turn * GOLDEN_RATIO, 1);  // what a rate has to exceed: so it holds as often as it says
  return turn % 7 == 0   ? Luck{"excellent", 2, skill}
         : turn % 3 == 0 ? Luck{"success", 1.5, skill}
                         : Luck{"normal", 1, skill};
}

// Everything that can be refused comes before NextLuck, so a refused request does not use up a
// turn of the luck. The copy in `before` serves both the calculation and the "_before" values of
// the answer.
JsonNode PowerUp(Call& call) {
  using enum APIStatus;
  Player& me = call.Me();
  const OwnedCard before = me.Card(call.Text("base_card_uqid"));
  const CardDTO& row = call.catalog.Card(before.cardId);
  JsonNode bank = JsonNode::Array();
  const std::vector<OwnedCard> materials = TakeMaterials(
      call,
      {ERRORS_POWERUPCARD_MATERIALCONTAINSBASE, ERRORS_POWERUPCARD_INCLUDEBUSY, ERRORS_POWERUPCARD_INCLUDEFAVORITE,
       ERRORS_POWERUPCARD_INCLUDEPROTECTED, ERRORS_POWERUPCARD_SHORTCARD},
      bank);
  // Also reached when the request names only bank entries with a count of 0.
  if (materials.empty()) throw Refusal{ERRORS_POWERUPCARD_SHORTCARD};
  const Figures figures = WorkOut(call.catalog, before, materials);
  Compare(call, figures);
  const std::int64_t goldBefore = me.purse.Of("gold");
  me.purse.Pay("gold", figures.gold, "", ERRORS_POWERUPCARD_SHORTGOLD);

  CountMission(call, "power_up");
  const Luck luck = NextLuck(call);
  OwnedCard& card = me.Card(before.uqId);
  const std::int64_t learnt = std::llround(static_cast<double>(figures.exp) * luck.coefficient);
  // Stops at what the highest level asks, but never takes away experience that is already above
  // it. With a limit of 5000, a card at 4800 that learns 600 ends at 5000, and one at 5200 stays
  // there.
  card.exp = std::min(card.exp + learnt, std::max(card.exp, call.catalog.ExpOfLevel(card.cardId, row.MaxLevel)));
  while (card.level < row.MaxLevel && card.exp >= call.catalog.ExpOfLevel(card.cardId, card.level + 1)) ++card.level;
  // The comparison adds 1 or 0, so a skill rises by one level at most in a power-up. Both skills
  // face the same threshold: if just one rises, it is the one with the higher rate.
  card.skill1Level += figures.skillRates[0] > luck.skill;
  card.skill2Level += figures.skillRates[1] > luck.skill;
  card.hpPlus += figures.hpPlus;
  card.attackPlus += figures.attackPlus;

  JsonNode answer = call.Changes();
  answer.Set("base_card_uqid", card.uqId);
  // Whoever wants to see no great success has it all the same.
  if (AppModel::ParseJSONValue(call.Document("settings"), "power_up_success", true))
    answer.Set("success_degree", luck.degree).Set("success_coefficient", luck.coefficient);
  SetChange(answer, "gold", goldBefore, me.purse.Of("gold"));
  SetChange(answer, "exp", before.exp, card.exp);
  SetChange(answer, "level", before.level, card.level);
  // Hit points are not stored with the card but worked out from its level, with the plus added on
  // top; the attack below is done likewise.
  SetChange(answer, "hp", AmountAt(row.BaseHp, row.CoefficientHp, before.level) + before.hpPlus,
            AmountAt(row.BaseHp, row.CoefficientHp, card.level) + card.hpPlus);
  SetChange(answer, "hp_plus", before.hpPlus, card.hpPlus);
  SetChange(answer, "attack", AmountAt(row.BaseAttack, row.CoefficientAttack, before.level) + before.attackPlus,
            AmountAt(row.BaseAttack, row.CoefficientAttack, card.level) + card.attackPlus);
  SetChange(answer, "attack_plus", before.attackPlus, card.attackPlus);
  SetChange(answer, "skill1_level", before.skill1Level, card.skill1Level);
  SetChange(answer, "skill2_level", before.skill2Level, card.skill2Level);
  return answer.Set("card_after", card.Json()).Set("card_bank", bank);
}

// --- Evolutions

constexpr std::array KINDS{"", "normal", "combat", "hyper"};  // as the master counts them

// A first form asks for itself or for what it evolves into.
bool Satisfies(const Catalog& catalog, const std::string& needed, const std::string& cardId) {
  // Looks one step ahead and no further: what the evolved card evolves into in turn does not
  // satisfy the need. A needed card that has an EvolutionState of its own stands for itself alone.
  if (needed == cardId) return true;
  if (catalog.Card(needed).EvolutionState) return false;
  return std::ranges::any_of(catalog.Master().CardEvolutions, [&](const CardEvolutionsDTO& evolution) {
    return evolution.SourceCardID == needed && evolution.EvolutionCardID == cardId;
  });
}

// The base card is left out, as it cannot be its own material. Cards in the box and in the bank
// are added together, whereas an item is simply looked up in the purse.
int CountHeld(const Call& call, const Player& me, const EvolutionNeed& need, const OwnedCard& base) {
  if (need.isItem) return static_cast<int>(me.purse.Of("evoitem", need.id));
  auto count = std::ranges::count_if(me.cards, [&](const OwnedCard& card) {
    return card.uqId != base.uqId && Satisfies(call.catalog, need.id, card.cardId);
  });
  for (const BankedCards& entry : me.bank)
    if (Satisfies(call.catalog, need.id, entry.cardId)) count += entry.count;
  return static_cast<int>(count);
}

// Without a list of needs for this card and this way the answer is an empty array, not a missing
// member.
JsonNode NeedsJson(const Call& call, const Player& me, const EvolutionTable& table, const OwnedCard& base,
                   const std::string& cardId, bool isGeneral) {
  JsonNode needs = JsonNode::Array();
  const std::vector<EvolutionNeed>* all = table.Needs(cardId, isGeneral);
  if (!all) return needs;
  for (const EvolutionNeed& need : *all) {
    JsonNode json = need.isItem ? EvolutionItemJson(call.catalog, me, need.id).Set("item_type", "evoitem")
                                : JsonNode::Object({{"item_type", "card"}, {"card_id", need.id}, {"level", 1}});
    needs.Add(json.Set("need_count", need.count).Set("count", CountHeld(call, me, need, base)));
  }
  return needs;
}

template <class Take>
void ForEachEvolution(const Catalog& catalog, const std::string& cardId, Take take) {
  for (const CardEvolutionsDTO& evolution : catalog.Master().CardEvolutions)
    if (evolution.SourceCardID == cardId) take(evolution);
}

// Goes through every card at its highest level and sorts its uqId by the kind of each evolution
// whose needs are met, in the normal or in the general way. Evolution calls this again after its
// changes, so the client gets fresh lists.
void AddCanEvolve(Call& call, JsonNode& answer) {
  const Player& me = call.Me();
  const EvolutionTable table(call.catalog);
  std::array<JsonNode, KINDS.size()> lists;
  // A kind for which no card is ready is thus still sent, as an empty array.
  for (JsonNode& list : lists) list = JsonNode::Array();
  for (const OwnedCard& card : me.cards) {
    if (card.level < call.catalog.Card(card.cardId).MaxLevel) continue;
    ForEachEvolution(call.catalog, card.cardId, [&](const CardEvolutionsDTO& evolution) {
      const auto isReady = [&](bool isGeneral) {
        const auto* needs = table.Needs(evolution.EvolutionCardID, isGeneral);
        // A null pointer means that this way does not exist and counts as not ready, while a list
        // without entries would count as ready, since all_of holds for an empty range.
        return needs && std::ranges::all_of(*needs, [&](const EvolutionNeed& need) {
                 return CountHeld(call, me, need, card) >= need.count;
               });
      };
      if (isReady(false) || isReady(true)) lists.at(static_cast<size_t>(evolution.EvolutionType)).Add(card.uqId);
    });
  }
  // Begins at 1 because the first of KINDS is only a filler that lets EvolutionType serve as the
  // index.
  for (size_t kind = 1; kind < KINDS.size(); ++kind)
    answer.Set(std::string("can_") + KINDS[kind] + "_evolution_card_uqid", lists[kind]);
}

JsonNode CanEvolution(Call& call) {
  JsonNode answer = JsonNode::Object();
  AddCanEvolve(call, answer);
  return answer;
}

// What the card becomes: its levels begin anew, but not those of its skills.
OwnedCard Evolved(const Catalog& catalog, OwnedCard card, const std::string& cardId) {
  // The card comes by value, so EvolutionCheck can show what would become of it without touching
  // the box. The uqId and the plus values are carried over.
  const CardDTO& row = catalog.Card(cardId);
  card.cardId = cardId;
  card.level = 1;
  card.exp = 0;
  // A skill of level 6 drops to 4 if the new card allows no more than 4, and to 1 if its row names
  // no maximum.
  card.skill1Level = std::min(card.skill1Level, row.SkillMaxLevel.value_or(1));
  card.skill2Level = std::min(card.skill2Level, row.ComboSkillMaxLevel.value_or(1));
  return card;
}

JsonNode EvolutionCheck(Call& call) {
  const Player& me = call.Me();
  const OwnedCard& base = me.Card(call.Text("base_card_uqid"));
  const EvolutionTable table(call.catalog);
  JsonNode cards = JsonNode::Array();
  ForEachEvolution(call.catalog, base.cardId, [&](const CardEvolutionsDTO& evolution) {
    const std::string& cardId = evolution.EvolutionCardID;
    // An evolution without normal needs is not shown, even if it has general ones.
    if (!table.Needs(cardId, false)) return;
    const OwnedCard evolved = Evolved(call.catalog, base, cardId);
    cards.Add(JsonNode::Object({{"card_id", cardId},
                                {"evolution_type", KINDS.at(static_cast<size_t>(evolution.EvolutionType))},
                                {"level", evolved.level},
                                {"skill1_level", evolved.skill1Level},
                                {"skill2_level", evolved.skill2Level},
                                {"hp_plus", evolved.hpPlus},
                                {"attack_plus", evolved.attackPlus},
                                {"need_item", NeedsJson(call, me, table, base, cardId, false)},
                                {"need_general_item", NeedsJson(call, me, table, base, cardId, true)}}));
  });
  return JsonNode::Object({{"base_card_id", base.cardId}, {"evolution_card", cards}});
}

// Exactly those that are needed, each for one requirement.
void CheckMaterials(const Call& call, const std::vector<EvolutionNeed>& needs, std::vector<OwnedCard> materials) {
  // Works on its own copy of the materials and strikes out each one that it uses, so no card
  // serves two requirements. Items are passed over here, because Evolution pays them from the
  // purse.
  for (const EvolutionNeed& need : needs) {
    for (int left = need.isItem ? 0 : need.count; left > 0; --left) {
      const auto fitting = std::ranges::find_if(
          materials, [&](const OwnedCard& card) { return Satisfies(call.catalog, need.id, card.cardId); });
      if (fitting == materials.end()) throw Refusal{APIStatus::ERRORS_EVOLUTIONCARD_SHORTCARD};
      materials.erase(fitting);
    }
  }
  // What is left over was needed by nothing, and is refused rather than lost.
  if (!materials.empty()) throw Refusal{APIStatus::ERRORS_EVOLUTIONCARD_CANNOTEVOLVE};
}

JsonNode Evolution(Call& call) {
  using enum APIStatus;
  Player& me = call.Me();
  const std::string uqId = call.Text("base_card_uqid"), cardId = call.Text("evolution_card_id");
  const OwnedCard before = me.Card(uqId);
  if (before.level < call.catalog.Card(before.cardId).MaxLevel) throw Refusal{ERRORS_EVOLUTIONCARD_SHORTLEVEL};
  // The needs are looked up by the target card alone, so this has to make sure that the base card
  // really evolves into it.
  bool isOffered = false;
  ForEachEvolution(call.catalog, before.cardId,
                   [&](const CardEvolutionsDTO& evolution) { isOffered |= evolution.EvolutionCardID == cardId; });
  const EvolutionTable table(call.catalog);
  const std::vector<EvolutionNeed>* needs = table.Needs(cardId, call.Flag("general_evolution"));
  if (!isOffered || !needs) throw Refusal{ERRORS_EVOLUTIONCARD_INVALIDEVOLUTIONCARDID};

  JsonNode bank = JsonNode::Array();
  CheckMaterials(call, *needs,
                 TakeMaterials(call,
                               {ERRORS_EVOLUTIONCARD_MATERIALCONTAINSBASE, ERRORS_EVOLUTIONCARD_CANNOTEVOLVE,
                                ERRORS_EVOLUTIONCARD_INCLUDEFAVORITE, ERRORS_EVOLUTIONCARD_INCLUDEPROTECTED,
                                ERRORS_EVOLUTIONCARD_SHORTCARD},
                               bank));
  for (const EvolutionNeed& need : *needs)
    if (need.isItem) me.purse.Pay("evoitem", need.count, need.id, ERRORS_EVOLUTIONCARD_SHORTEVOITEM);

  CountMission(call, "evolve");
  OwnedCard& card = me.Card(uqId);
  // The uqId stays the same, so whatever refers to the card by it, such as the helpers below, now
  // means the evolved one.
  card = Evolved(call.catalog, card, cardId);
  // Kept free of duplicates, since the guide takes the length of this list as the number of kinds
  // known.
  if (std::ranges::count(me.knownCardIds, cardId) == 0) me.knownCardIds.push_back(cardId);
  const int element = call.catalog.Card(cardId).Element;
  // The helper at index 0 belongs to element 1, and so on. If the evolution changed the element,
  // the card may no longer stand in its old place, which is left empty.
  for (size_t tribe = 0; tribe < me.helpers.size(); ++tribe)
    if (me.helpers[tribe] == uqId && element != static_cast<int>(tribe) + 1) me.helpers[tribe].clear();

  JsonNode answer = call.Changes();
  // The members of the card lie directly in the answer, not under a key of their own as in
  // PowerUp.
  for (const JsonMember& member : card.Json().Members()) answer.Set(member.Key(), member.value);
  AddCanEvolve(call, answer);
  return answer.Set("card_bank", bank);
}

// --- The box of evolution items

JsonNode ListItems(Call& call) {
  JsonNode items = JsonNode::Array();
  // Goes through the catalogue and not the purse, so items of which the player has none are listed
  // as well.
  for (const JsonMember& item : call.catalog.Json("items.json")["evoitem"].Members())
    items.Add(EvolutionItemJson(call.catalog, call.Me(), std::string(item.Key())));
  return JsonNode::Object({{"evoitem", items}, {"evoitem_type", EvolutionTable(call.catalog).ItemTypes()}});
}

JsonNode SellItems(Call& call) {
  const JsonNode& items = call.catalog.Json("items.json")["evoitem"];
  Player& me = call.Me();
  const std::int64_t goldBefore = me.purse.Of("gold");
  JsonNode sold = JsonNode::Array();
  for (const Request& sale : call.Parts("evoitem")) {
    const std::string itemId = sale.Text("evoitem_id");
    const int count = sale.Int("sale_count");
    // A count below 1 is refused before the purse is touched, as a negative one would turn the
    // payment around.
    if (!items.Has(itemId) || count < 1) throw Refusal{APIStatus::ERRORS_EVOITEM_NOEVOITEM};
    // Read anew for each sale, so an item named twice is told in steps: of 10, selling 3 and then
    // 2 gives 10 to 7 and 7 to 5.
    const std::int64_t before = me.purse.Of("evoitem", itemId);
    me.purse.Pay("evoitem", count, itemId, APIStatus::ERRORS_SALEEVOITEM_SHORTCOUNT);
    Give(call, "GOLD", AppModel::ParseJSONValue(items[itemId], "sale_price", std::int64_t{0}) * count);
    JsonNode change = JsonNode::Object({{"evoitem_id", itemId}});
    sold.Add(SetChange(change, "count", before, before - count));
  }
  JsonNode answer = JsonNode::Object({{"evoitem", sold}});
  return SetChange(answer, "gold", goldBefore, me.purse.Of("gold"));
}

}  // namespace

void AddGrowthRoutes(Routes& routes) {
  routes["/cardbox/powerupcheck"] = {PowerUpCheck};
  routes["/cardbox/powerup"] = {PowerUp};
  routes["/cardbox/canevolution"] = {CanEvolution};
  routes["/cardbox/evolutioncheck"] = {EvolutionCheck};
  routes["/cardbox/evolution"] = {Evolution};
  routes["/evoitembox/list"] = {ListItems};
  routes["/evoitembox/sale"] = {SellItems};
}

}  // namespace standin
