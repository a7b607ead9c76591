/*
 * Turns rows of the card master and the growth of one card into a collection card or a battle card
 * with its skills attached. JSON is first read into a CardGrowth; the card then gets its amounts,
 * and GiveSkills makes the skills. The cards that skills bring into play are built before the
 * skills themselves, recursively and as collection cards. A chain of card ids ends that recursion,
 * and a chain of slots stops skills that wish for each other. A battle card finally passes its
 * skills through Override_Skill, which turns those cards into battle cards.
 */
#include "game/definitions/cards/card_generator.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "engine/base/saturate.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/cards/card_json.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/skills/skill_builder.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

// Both texts are views, so the growth, master row or local string behind them must outlive the
// slot.
struct CardGeneratorFacade::Slot {
  std::string_view UqId;
  std::string_view SkillId;
  int Level;
  std::optional<int> MaxLevel;  // absent: no skill
  bool IsPrimary;
  // The slot whose skill wishes for this one, or null. CreateWish follows these links to find
  // loops.
  const Slot* WishOf = nullptr;

  bool IsEmpty() const { return SkillId.empty() || !MaxLevel; }
};

struct CardGeneratorFacade::Summons {
  std::string CardId;
  std::string UqId;  // of a card that the owner turns into; empty for one that it summons
  SkillType Type;
};

namespace {

const SkillLevelDTO* FindSkillLevel(const std::vector<SkillLevelDTO>& levels, int level) {
  const auto found = std::ranges::find(levels, level, &SkillLevelDTO::Level);
  return found == levels.end() ? nullptr : &*found;
}

const SkillLevelDTO& GetLevel(const std::vector<SkillLevelDTO>& levels, std::string_view skillId, int level) {
  if (const SkillLevelDTO* found = FindSkillLevel(levels, level)) return *found;
  throw std::invalid_argument("The card master has no level " + NumberText(level) + " of skill " +
                              std::string(skillId));
}

int IntegerOr(const JsonNode& node, int absent) {
  return node == nullptr ? absent : CardInteger(node);
}

CardGrowth ReadGrowth(const JsonNode& json) {
  CardGrowth growth;
  growth.CardId = CardText(json["card_id"]);
  growth.UqId = CardText(json["card_uqid"]);
  growth.Level = CardInteger(json["level"]);
  growth.SkillLevelPrimary = CardInteger(json["skill1_level"]);
  growth.SkillLevelSecondary = CardInteger(json["skill2_level"]);
  growth.HpPlus = CardInteger(json["hp_plus"]);
  growth.AttackPlus = CardInteger(json["attack_plus"]);
  growth.Hp = IntegerOr(json["hp"], -1);
  growth.Attack = IntegerOr(json["attack"], -1);
  growth.PutIndex = IntegerOr(json["order"], -1);
  growth.Exp = CardInteger(json["exp"]);
  growth.GetTime = JsonNodeUtils::ToValue(json["get_time"], 0.0);
  growth.IsNew = AppModel::ParseJSONValue(json, "is_new", false);
  growth.IsProtect = CardFlag(json["is_protect"]);
  growth.IsFirstGet = CardFlag(json["is_first_get"]);
  return growth;
}

// -1 marks an amount that was not given. With a base of 100, a coefficient of 10, level 5 and a
// plus of 7 the result is 100 + 10 * 4 + 7 = 147. A given amount is taken whole, so the plus is
// not added to it.
void SetAmounts(ICard& card, const CardDTO& row, const CardGrowth& growth) {
  card.UqId = growth.UqId;
  card.Level = growth.Level;
  card.ATK = growth.Attack != -1
                 ? growth.Attack
                 : SaturatedSum(growth.AttackPlus, AmountAtLevel(row.BaseAttack, row.CoefficientAttack, growth.Level));
  card.HP = growth.Hp != -1 ? growth.Hp
                            : SaturatedSum(growth.HpPlus, AmountAtLevel(row.BaseHp, row.CoefficientHp, growth.Level));
}

}  // namespace

CardGeneratorFacade::CardGeneratorFacade(const MasterRegistries& masters, std::function<double()> now)
    : masters_(masters), now_(std::move(now)) {}

std::shared_ptr<MetaCardModel> CardGeneratorFacade::CreateMetaCard(const JsonNode& jsonNode) const {
  return CreateMetaCard(ReadGrowth(jsonNode));
}

std::shared_ptr<MetaCardModel> CardGeneratorFacade::CreateMetaCard(const CardGrowth& growth) const {
  Chain chain;
  return CreateMetaCard(growth, chain);
}

std::shared_ptr<MetaCardModel> CardGeneratorFacade::CreateMetaCard(const CardGrowth& growth, Chain& chain) const {
  const CardDTO& row = masters_.Cards.GetCardDTO(growth.CardId);
  auto card = std::make_shared<MetaCardModel>(row);
  SetAmounts(*card, row, growth);
  for (const CardEvolutionsDTO& evolution : masters_.CardEvolutions.GetCardEvolutions(growth.CardId)) {
    const CardDTO& target = masters_.Cards.GetCardDTO(evolution.EvolutionCardID);
    card->EvolutionCards.push_back({evolution.EvolutionCardID, ParseEvolutionTypeByInt(evolution.EvolutionType),
                                    static_cast<double>(target.ReleaseDt.value_or(0))});
  }
  // Set before the level data is asked for, because that depends on it. Growth read from JSON
  // always brings a number, so the start of the level serves only growth made in code without one.
  card->EXP = growth.Exp ? *growth.Exp : masters_.CardLevels.GetExp(row.ExpTableType, growth.Level);
  const auto level = masters_.CardLevels.GetCardLevelData(row.ExpTableType, growth.Level, card->EXP);
  card->EXPProgress = level.Progress;
  card->NextLevelEXP = level.NextLevelExp;
  card->CurrentLevelEXP = level.CurrentLevelExp;
  card->HPPlus = growth.HpPlus;
  card->AttackPlus = growth.AttackPlus;
  card->GetTime = growth.GetTime;
  card->IsNew = growth.IsNew;
  card->IsProtect = growth.IsProtect;
  card->IsFirstGet = growth.IsFirstGet;
  GiveSkills(*card, row, growth, chain);
  return card;
}

std::shared_ptr<BattleCard> CardGeneratorFacade::CreateBattleCard(const JsonNode& jsonNode) const {
  return CreateBattleCard(ReadGrowth(jsonNode));
}

std::shared_ptr<BattleCard> CardGeneratorFacade::CreateBattleCard(const CardGrowth& growth) const {
  const CardDTO& row = masters_.Cards.GetCardDTO(growth.CardId);
  auto card = std::make_shared<BattleCard>();
  card->Id = row.Id;
  card->ReferenceNo = row.No;
  card->AssetId = row.AssetId;
  card->Rarity = static_cast<Rarity>(row.Rarity);
  card->MaxLevel = row.MaxLevel;
  card->Cost = row.Cost;
  card->Name_JP = row.Name;
  card->Tribe = static_cast<Tribe>(row.Element);
  card->CardType = row.Type;
  card->PutIndex = growth.PutIndex;
  // The end time itself still counts: with an end of 5000 the voice is there at 5000 and gone at
  // 5001.
  if (!row.VoiceEndDt || static_cast<double>(*row.VoiceEndDt) >= now_()) {
    card->CharacterVoice = row.CvType;
    card->HasRichVoice = row.CvRich;
  }
  SetAmounts(*card, row, growth);
  Chain chain;
  GiveSkills(*card, row, growth, chain);
  // GiveSkills leaves collection cards in the skills. Giving the card its own skills again turns
  // those into battle cards, so this has to come after it.
  card->Override_Skill(card->Skill_Primary, card->Skill_Secondary);
  return card;
}

std::vector<std::vector<std::shared_ptr<BattleCard>>> CardGeneratorFacade::CreateEnemyDecks(
    const JsonNode& enemyDeck) const {
  std::vector<std::vector<std::shared_ptr<BattleCard>>> decks;
  for (const JsonNode& wave : enemyDeck.Items()) {
    std::vector<std::shared_ptr<BattleCard>>& deck = decks.emplace_back();
    for (const JsonNode& item : wave["deck_card"].Items()) {
      CardGrowth growth = ReadGrowth(item);
      // Replaced before the card is built, because the ids of its wished skills and of the cards
      // it turns into are derived from it.
      growth.UqId = RandomGuid();
      deck.push_back(CreateBattleCard(growth));
    }
    if (deck.empty()) throw std::invalid_argument("A wave of the opponent has no cards");
  }
  return decks;
}

// Collects the summons of both skills first, since both skills are created with the same list of
// cards. The primary skill goes first, and this order settles the numbers that AddSummoned gives
// out.
void CardGeneratorFacade::GiveSkills(ICard& card, const CardDTO& row, const CardGrowth& growth, Chain& chain) const {
  const Slot skill{growth.UqId, row.SkillId, growth.SkillLevelPrimary, row.SkillMaxLevel, true};
  const Slot combo{growth.UqId, row.ComboSkillId, growth.SkillLevelSecondary, row.ComboSkillMaxLevel, false};
  std::vector<Summons> summons;
  FindSummons(skill, summons);
  FindSummons(combo, summons);
  SummonedCards cards{&card, {}};
  if (!summons.empty()) AddSummoned(summons, growth, cards, chain);
  card.Skill_Primary = CreateSkill(skill, cards);
  card.Skill_Secondary = CreateSkill(combo, cards);
}

std::shared_ptr<ISkillDef> CardGeneratorFacade::CreateAdjustedSkill(const ICard& card, std::string_view uqId,
                                                                    std::string_view skillId, int level, int maxLevel,
                                                                    bool isPrimary) const {
  const Slot slot{uqId, skillId, level, maxLevel, isPrimary};
  std::vector<Summons> summons;
  FindSummons(slot, summons);
  SummonedCards cards{&card, {}};
  CardGrowth growth;
  // The id puts the owner on the chain. Names for the cards it turns into come from `uqId` through
  // the slot, and the plus amounts stay 0.
  growth.CardId = card.Id;
  growth.Level = level;
  Chain chain;
  AddSummoned(summons, growth, cards, chain);
  return CreateSkill(slot, cards);
}

// Adds two entries for a skill that summons and two for one that transforms its owner: the first
// from the row of the slot's level, the second from that of the highest level, even when both name
// the same card. Raises when the master lacks either level, whatever the skill does.
void CardGeneratorFacade::FindSummons(const Slot& slot, std::vector<Summons>& found) const {
  if (slot.IsEmpty()) return;
  // Only a card without a unique id has level 0 read as 1; an owned card keeps its 0 and needs a
  // row for it.
  const int level = slot.UqId.empty() && slot.Level == 0 ? 1 : slot.Level;
  const SkillDTO& skill = masters_.Skills.GetSkill(slot.SkillId);
  const std::vector<SkillLevelDTO>& levels = masters_.SkillLevels.GetSkillLevel(skill.ID);
  const SkillLevelDTO* rows[] = {&GetLevel(levels, skill.ID, level), &GetLevel(levels, skill.ID, *slot.MaxLevel)};

  const bool summons = CommonDefinition::SkillIdToSkillType(slot.SkillId) == SkillType::SUMMON;
  // Searching the text spares the parsing for skills that neither summon nor transform. Only the
  // primary skill can transform the card, and both rows must mention it.
  const bool mayTurn = slot.IsPrimary && std::ranges::all_of(rows, [](const SkillLevelDTO* row) {
                         return Contains(row->EffectValue, "\"trans\"");
                       });
  if (!summons && !mayTurn) return;
  const JsonNode values[] = {JsonNode::Parse(rows[0]->EffectValue), JsonNode::Parse(rows[1]->EffectValue)};
  if (summons) {
    for (const JsonNode& value : values) found.push_back({CardText(value["summon"]), "", SkillType::SUMMON});
  }
  if (mayTurn && values[0].Has("trans") && values[1].Has("trans")) {
    for (const JsonNode& value : values)
      found.push_back({CardText(value["trans"]), std::string(slot.UqId) + "_mtmr", SkillType::METAMORPHOSIS});
  }
}

// Summoned cards start at level 1, while cards that the owner turns into take over its level and
// plus amounts. If A brings B and B brings A, the chain holds A and B while B's list is made, so A
// is left out there and the building ends.
void CardGeneratorFacade::AddSummoned(const std::vector<Summons>& summons, const CardGrowth& growth,
                                      SummonedCards& cards, Chain& chain) const {
  // Taken off again at the end, so that only cards above the current one are barred; the same card
  // may still appear twice side by side.
  chain.push_back(growth.CardId);
  int number = 0;
  for (const Summons& entry : summons) {
    if (entry.Type == SkillType::SUMMON && entry.CardId == growth.CardId) continue;  // a card never summons itself
    // Counted before the chain is checked, so a card left out there still uses up its number. An
    // owner "u7" that only transforms gets "u7_mtmr0" for the card of its skill level and
    // "u7_mtmr1" for that of the highest level.
    const int place = number++;
    if (std::ranges::find(chain, entry.CardId) != chain.end()) continue;
    CardGrowth summoned;
    summoned.CardId = entry.CardId;
    summoned.SkillLevelPrimary = summoned.SkillLevelSecondary = 1;
    summoned.Exp = 0;
    if (entry.Type == SkillType::METAMORPHOSIS) {
      summoned.UqId = entry.UqId + NumberText(place);
      summoned.Level = growth.Level;
      summoned.HpPlus = growth.HpPlus;
      summoned.AttackPlus = growth.AttackPlus;
    }
    cards.Cards.push_back(CreateMetaCard(summoned, chain));
  }
  chain.pop_back();
}

std::shared_ptr<ISkillDef> CardGeneratorFacade::CreateSkill(const Slot& slot, const SummonedCards& cards) const {
  if (slot.IsEmpty()) return NullSkillDef::Instance();
  Slot known = slot;
  if (slot.UqId.empty() && slot.Level == 0) known.Level = 1;
  // "TWN" makes a twin only in the primary slot, "ALT" in either. Halves and wishes go straight to
  // CreatePlain, so they are never taken for twins themselves.
  const bool isTwin = slot.IsPrimary && Contains(slot.SkillId, "TWN");
  return isTwin || Contains(slot.SkillId, "ALT") ? CreateTwin(known, cards) : CreatePlain(known, cards);
}

// `mustHaveLevels` chooses between raising and falling back to the first row. FindSummons has
// already checked the levels of a card's own skills, so the fallback serves the halves of twins:
// one with a single level, under a twin at level 5, takes its first row.
SkillTexts CardGeneratorFacade::Texts(const Slot& slot, bool mustHaveLevels) const {
  const SkillDTO& skill = masters_.Skills.GetSkill(slot.SkillId);
  const SkillGroupDTO& group = masters_.SkillGroups.GetSkillGroup(skill.GroupId);
  const std::vector<SkillLevelDTO>& levels = masters_.SkillLevels.GetSkillLevel(skill.ID);
  const auto values = [&](int level) -> const std::string& {
    const SkillLevelDTO* row = mustHaveLevels ? &GetLevel(levels, skill.ID, level) : FindSkillLevel(levels, level);
    return row ? row->EffectValue : levels.front().EffectValue;
  };
  return {
      .Id = skill.ID,
      .GroupId = skill.GroupId,
      .Name = skill.Name,
      .Description = group.Desc,
      .Level = slot.Level,
      .MaxLevel = *slot.MaxLevel,
      .Keep = group.Keep == "Y",
      .Icon = group.Icon == "Y",
      .Birth = group.Birth,
      .Die = group.Die,
      .Exec = group.Exec,
      .Method = group.Method,
      .CondSt = group.CondSt,
      .Cond = group.Cond,
      .Value = values(slot.Level),
      .Var = skill.Var,
      .Const = group.Const,
      .MaxValue = values(*slot.MaxLevel),
  };
}

std::shared_ptr<ISkillDef> CardGeneratorFacade::CreateTwin(const Slot& slot, const SummonedCards& cards) const {
  std::shared_ptr<TwinSkillModel> twin;
  if (Contains(slot.SkillId, "TWN")) {
    twin = std::make_shared<TwinSkillModel>();
    Build(*twin, Texts(slot, true), slot.UqId);
  } else {
    auto alterna = std::make_shared<AlternaSkillModel>();
    Build(*alterna, Texts(slot, true), slot.UqId, slot.IsPrimary);
    twin = alterna;
  }
  // Each half keeps the unique id, level and highest level of the whole; only the skill differs.
  // Build has to come first, as the ids of the halves are read from the twin's parameters.
  const auto half = [&](std::string_view key) {
    Slot child = slot;
    const std::string id = CardText(twin->Param["param"][key]);
    child.SkillId = id;
    return CreatePlain(child, cards);
  };
  twin->TwinChild_First = half("skill_id1");
  twin->TwinChild_Second = half("skill_id2");
  return twin;
}

std::shared_ptr<ISkillDef> CardGeneratorFacade::CreatePlain(const Slot& slot, const SummonedCards& cards) const {
  const SkillTexts texts = Texts(slot, false);
  if (!Contains(texts.Value, "\"wish\"") && !Contains(texts.Var, "\"wish\"")) {
    auto skill = std::make_shared<ImmutableSkillModel>();
    Build(*skill, texts, slot.UqId, slot.IsPrimary, &cards);
    return skill;
  }
  auto skill = std::make_shared<DesireSkillModel>();
  Build(*skill, texts, slot.UqId, slot.IsPrimary, &cards);
  const std::string wish = SkillParamParser::Parse<std::string>("wish", skill->Param, "");
  const std::string maxWish = CardText(skill->MaxParam["max_value"]["wish"]);
  skill->DesireChild = CreateWish(slot, wish, skill->Name, cards);
  // One child serves both levels when the highest names no wish or the same one. With "S1" now and
  // "S2" at the highest level, two are built.
  skill->MaxDesireChild =
      maxWish.empty() || maxWish == wish ? skill->DesireChild : CreateWish(slot, maxWish, skill->Name, cards);
  return skill;
}

std::shared_ptr<ISkillDef> CardGeneratorFacade::CreateWish(const Slot& parent, std::string_view skillId,
                                                           const std::string& name, const SummonedCards& cards) const {
  // Climbs from the parent towards the card's own skill. If S1 wishes for S2 and S2 for S1, the
  // second S1 is caught here; otherwise CreatePlain and CreateWish would call each other without
  // end.
  for (const Slot* slot = &parent; slot; slot = slot->WishOf) {
    if (slot->SkillId == skillId)
      throw std::invalid_argument("The skill " + std::string(skillId) + " wishes for itself");
  }
  const std::string uqId = ToDesireChildUqId(parent.UqId);
  // The temporary slot lives until the call returns, so deeper wishes may point to it. A wish is
  // built at level 1 of 1, whatever its parent's level.
  std::shared_ptr<ISkillDef> wish = CreatePlain({uqId, skillId, 1, 1, parent.IsPrimary, &parent}, cards);
  wish->Name = name;
  return wish;
}

}  // namespace game
