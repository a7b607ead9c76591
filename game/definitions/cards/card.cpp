/*
 * Builds cards from JSON and turns them into independent battle cards. Parse reads the plain
 * fields, then the cards that skills can generate, then the skills themselves. Override_Skill
 * installs a pair of skills and converts the cards reachable from them into BattleCard, which the
 * renaming and voice methods rely on when they cast. Copies clone their skills, so changing one
 * battle card's skills leaves its source alone.
 */
#include "game/definitions/cards/card.h"

#include "engine/base/decimal.h"
#include "engine/base/snapshot.h"
#include "engine/base/text.h"
#include "game/base/numbers/rounding.h"
#include "game/definitions/cards/card_json.h"
#include "game/definitions/skills/skill_builder.h"

namespace game {
namespace {

std::shared_ptr<ISkillDef> Copy(const std::shared_ptr<ISkillDef>& skill) {
  return skill ? skill->Clone() : nullptr;
}

// `origin` selects the flag to set, so one function serves summoned and metamorphosed cards.
// ConvertFromICard passes through Override_Skill, so cards brought in by this card's own skills
// are converted too.
std::shared_ptr<BattleCard> ToBattleCard(const std::shared_ptr<ICard>& card, bool BattleCard::*origin) {
  if (!card) return nullptr;
  std::shared_ptr<BattleCard> converted = ConvertFromICard(*card);
  converted->SetAtlasIndex(BattleCard::ExtraAtlasIndex);
  (*converted).*origin = true;
  return converted;
}

// Makes battle cards of all cards that the skill, its halves and its wishes can bring into play.
void BringBattleCards(ISkillDef* skill) {
  if (!skill || skill->IsNull()) return;
  skill->Summon = ToBattleCard(skill->Summon, &BattleCard::IsSummoned);
  skill->MaxSummon = ToBattleCard(skill->MaxSummon, &BattleCard::IsSummoned);
  for (std::shared_ptr<ICard>& card : skill->GenerativeCards) card = ToBattleCard(card, &BattleCard::IsMetamorphosed);
  // The halves are skills of their own, with their own summons and generated cards, so each goes
  // through the same steps.
  if (const TwinSkillModel* twin = skill->AsTwin()) {
    BringBattleCards(twin->TwinChild_First.get());
    BringBattleCards(twin->TwinChild_Second.get());
  }
  if (const DesireSkillModel* desire = skill->AsDesire()) {
    BringBattleCards(desire->DesireChild.get());
    // Both pointers may share one skill; a second pass would only replace its battle cards with
    // further copies.
    if (desire->MaxDesireChild != desire->DesireChild) BringBattleCards(desire->MaxDesireChild.get());
  }
}

}  // namespace

void ICard::Describe(Members& m) {
  m("Id", Id)("AssetId", AssetId)("UqId", UqId)("Name_JP", Name_JP)("Tribe", Tribe)("ATK", ATK)("HP", HP);
  m("Level", Level)("MaxLevel", MaxLevel)("Cost", Cost)("CharacterVoice", CharacterVoice);
  m("HasRichVoice", HasRichVoice)("CardType", CardType)("Rarity", Rarity)("ReferenceNo", ReferenceNo);
  m("VoiceToTime", VoiceToTime)("Skill_Primary", Skill_Primary)("Skill_Secondary", Skill_Secondary);
}

void ICard::Parse(const JsonNode& json) {
  Id = CardText(json["card_id"]);
  // Without an asset id of its own the card uses its card id, so Id has to be read first.
  AssetId = json.Has("asset_id") ? CardText(json["asset_id"]) : Id;
  UqId = CardText(json["card_uqid"]);
  Rarity = CommonDefinition::GetRarityByText(json["rarity"].Value());
  HP = CardInteger(json["hp"]);
  ATK = CardInteger(json["attack"]);
  Level = CardInteger(json["level"]);
  MaxLevel = CardInteger(json["max_level"]);
  Name_JP = CardText(json["card_name"]);
  CharacterVoice = CardText(json["cv_type"]);
  Tribe = static_cast<game::Tribe>(CardInteger(json["element"]));
  CardType = CardInteger(json["type"]);
  HasRichVoice = CardFlag(json["cv_rich"]);
  ReferenceNo = CardInteger(json["card_reference_no"]);

  // The generated cards are read before the skills because ReadSkill receives them, along with the
  // UqId read above.
  SummonedCards cards{this, {}};
  for (const JsonNode& item : json["generative_card"].Items()) {
    std::shared_ptr<BattleCard> card = BattleCard::InitializeWithJSON(item);
    card->SetAtlasIndex(BattleCard::ExtraAtlasIndex);
    cards.Cards.push_back(std::move(card));
  }
  Skill_Primary = ReadSkill(json["skill1"], UqId, true, cards);
  Skill_Secondary = ReadSkill(json["skill2"], UqId, false, cards);
}

// A field added to BattleCard must be added to this list as well, or copies silently get its
// default value.
BattleCard::BattleCard(const BattleCard& other)
    : ICard(other),
      IsLeader(other.IsLeader),
      IsHelper(other.IsHelper),
      IsSummoned(other.IsSummoned),
      IsMetamorphosed(other.IsMetamorphosed),
      PutIndex(other.PutIndex),
      atlasIndex_(other.atlasIndex_) {
  // The base copy shares the skill pointers with `other`. Cloning them here keeps a later renaming
  // of the copy from reaching the original's skills.
  Skill_Primary = Copy(Skill_Primary);
  Skill_Secondary = Copy(Skill_Secondary);
}

std::shared_ptr<BattleCard> BattleCard::InitializeWithJSON(const JsonNode& json) {
  auto card = std::make_shared<BattleCard>();
  card->Parse(json);
  // Hands the card its own skills again for the sake of the conversion that Override_Skill
  // performs on the cards they bring.
  card->Override_Skill(card->Skill_Primary, card->Skill_Secondary);
  // -1 marks a card that came without an order.
  card->PutIndex = json.Has("order") ? CardInteger(json["order"]) : -1;
  return card;
}

std::shared_ptr<BattleCard> BattleCard::Clone() const {
  return std::make_shared<BattleCard>(*this);
}

std::shared_ptr<BattleCard> BattleCard::CloneWithNewUqid(std::string_view newUqId) const {
  std::shared_ptr<BattleCard> copy = Clone();
  copy->UqId = newUqId;
  // Both skills must be present, since neither pointer is tested here.
  copy->Skill_Primary->Override_UqId(newUqId);
  copy->Skill_Secondary->Override_UqId(newUqId);
  return copy;
}

void BattleCard::Override_Skill(std::shared_ptr<ISkillDef> skill, std::shared_ptr<ISkillDef> combo) {
  Skill_Primary = std::move(skill);
  Skill_Secondary = std::move(combo);
  BringBattleCards(Skill_Primary.get());
  BringBattleCards(Skill_Secondary.get());
}

void BattleCard::Override_UqId(std::string_view newUqId, const Renamed& renamed) {
  // Called before the assignment, while UqId still holds the old id.
  if (renamed) renamed(UqId, newUqId);
  UqId = newUqId;
  for (ISkillDef* skill : {Skill_Primary.get(), Skill_Secondary.get()}) {
    if (!skill) continue;
    skill->Override_UqId(newUqId);
    for (const std::shared_ptr<ICard>& card : skill->GenerativeCards) {
      // Keeps what follows the last underscore: "7_2" under the new id "9" becomes "9_2". Without
      // an underscore rfind gives npos, adding 1 wraps to 0, and the whole old id becomes the
      // ending.
      const std::string ending = card->UqId.substr(card->UqId.rfind('_') + 1);
      // The cast throws std::bad_cast for a card that is not a BattleCard, so skills must have
      // come in through Override_Skill. The call recurses, and `renamed` hears of each nested card
      // too.
      dynamic_cast<BattleCard&>(*card).Override_UqId(UqId + "_" + ending, renamed);
    }
  }
}

void BattleCard::UpdateVoiceEnable(double now) {
  // A VoiceToTime of 0 means no end. With 500 the voice is kept at 499 and gone at 500.
  if (!HasRichVoice || VoiceToTime == 0 || now < VoiceToTime) return;
  HasRichVoice = false;
  CharacterVoice.clear();
  for (ISkillDef* skill : {Skill_Primary.get(), Skill_Secondary.get()}) {
    if (!skill) continue;
    for (const std::shared_ptr<ICard>& card : skill->GenerativeCards)
      dynamic_cast<BattleCard&>(*card).UpdateVoiceEnable(now);
  }
}

void BattleCard::Describe(Members& m) {
  ICard::Describe(m);
  m("IsLeader", IsLeader)("IsHelper", IsHelper)("AtlasIndex", atlasIndex_)("IsSummoned", IsSummoned);
  m("IsMetamorphosed", IsMetamorphosed)("PutIndex", PutIndex);
}

std::shared_ptr<BattleCard> ConvertFromICard(const ICard& card, std::string_view overrideUqId) {
  auto converted = std::make_shared<BattleCard>(card);
  // The skills are copied first because Override_Skill replaces the cards inside them, which would
  // otherwise change the source card.
  converted->Override_Skill(Copy(card.Skill_Primary), Copy(card.Skill_Secondary));
  if (!overrideUqId.empty()) converted->UqId = overrideUqId;
  return converted;
}

// Subtracts `coercion` from the attack, stops at 0, then applies the buff and rounds: 500 less
// 100, times 1.5, gives 600, while 500 less 600 gives 0. Only the card's address is kept, so the
// card must outlive this object.
ICardATKComparable::ICardATKComparable(const ICard& card, const Decimal& buff, int coercion)
    : Value(KWMath::RoundDecimalToInt(Decimal(KWMath::Max(0, card.ATK - coercion)) * buff)), Card(&card) {}

void AddCardTypes(DescribedTypes& types) {
  // Registers the skill types as well, so a caller need not add them separately.
  AddSkillDefTypes(types);
  types.Add<BattleCard>("BattleCard");
}

}  // namespace game
