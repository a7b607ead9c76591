/*
 * Keeps the elements of the turn's cells and what each side has gathered, and turns both into the
 * skills with which element skills strike. Within a turn ResetElement comes first, then
 * LinkElementToLocation, then RegisterElement, which appends to the side's list and recomputes
 * MostAcuiredElement. The Generate methods only read this state: they work out amounts and a zone
 * type, and CreateElementChild makes a child skill from them, whose id extends that of its parent.
 * MostAcuiredElement and AcuiredElementalAtCurrentTurn are shared by both sides, so their content
 * depends on who registered last.
 */
#include "game/battle/states/elemental_zone.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"

namespace game {

using enum ElementalZoneType;

// --- the turn's cells

void ElementalZoneService::LinkElementToLocation(Location location, ElementalZoneType element) {
  if (std::ranges::find(*linkedElements_, location, &LinkedElement::Location) != linkedElements_->end())
    throw std::logic_error("the cell has an element already: " + location.ToString());
  linkedElements_.Write().push_back({location, element});
}

// Clears only what belongs to the turn. The lists of the sides, the selections and
// MostAcuiredElement stay, so a resonance can still use elements of earlier turns.
void ElementalZoneService::ResetElement() {
  linkedElements_.Clear();
  LatestRegisterLocation.reset();
  AcuiredElementalAtCurrentTurn = None;
}

ElementProvider::ElementProvider(int amount, LegacyRandom& random) {
  // Works in sets of three that hold each element once, and makes one set more than amount / 3: an
  // amount of 5 gives 2 sets or 6 elements, an amount of 6 gives 3 sets or 9.
  for (int set = 0; set <= amount / 3; ++set) {
    std::pair<std::int32_t, ElementalZoneType> drawn[] = {{0, Ao}, {0, Aka}, {0, Midori}};
    for (auto& [key, element] : drawn) key = random.Next();
    // Sorting by random keys shuffles the set. Three numbers are drawn for each set and equal keys
    // keep the order Ao, Aka, Midori, so the same generator state deals the same elements.
    std::ranges::stable_sort(drawn, {}, &std::pair<std::int32_t, ElementalZoneType>::first);
    for (const auto& [key, element] : drawn) elements_.push_back(element);
  }
}

ElementalZoneType ElementProvider::Provide() {
  if (next_ == elements_.size()) throw std::logic_error("ElementProviderの要素が空です");
  return elements_[next_++];
}

// --- what the sides have acquired

void ElementalZoneService::RegisterElement(Region side, Location location, const RandomSeed& seed) {
  // A cell without an element adds nothing and leaves the current element and location as they
  // were, but MostAcuiredElement is still recomputed and from then on describes this side.
  const auto linked = std::ranges::find(*linkedElements_, location, &LinkedElement::Location);
  if (linked != linkedElements_->end()) {
    acuiredElement_(side).Write().push_back(linked->Element);
    AcuiredElementalAtCurrentTurn = linked->Element;
    LatestRegisterLocation = location;
  }
  UpdateMostAcuiredElement(side, seed);
}

// Counts the side's whole list anew and gathers the elements that share the highest count. Ao,
// Aka, Aka ends with Aka alone and a count of 2; Ao, Aka, Aka, Ao leaves both tied at 2. A side
// with an empty list ends with None and 0, which GenerateSkillByMostAcuiredElement takes as
// nothing to strike with.
void ElementalZoneService::UpdateMostAcuiredElement(Region side, const RandomSeed& seed) {
  MostAcuiredElement = {};
  std::vector<ElementalZoneType> most;  // as they were first acquired
  for (ElementalZoneType element : AcuiredElement(side)) {
    const int count = Count(AcuiredElement(side), element);
    if (count > MostAcuiredElement.Count) {
      MostAcuiredElement = {element, count};
      most.clear();
    }
    if (count == MostAcuiredElement.Count && std::ranges::find(most, element) == most.end()) most.push_back(element);
  }
  if (most.empty()) return;
  // In a tie the element acquired in this turn wins. Only when it is not among the leaders does
  // the seed decide, and `most` keeps its order of acquisition so that the same seed finds the
  // same candidates.
  if (std::ranges::find(most, AcuiredElementalAtCurrentTurn) != most.end())
    MostAcuiredElement.Element = AcuiredElementalAtCurrentTurn;
  else
    MostAcuiredElement.Element = ChooseSeeded(seed.Seed, most, 1).front();
}

ElementalZoneType ElementalZoneService::GetSelectElementalZone(std::string_view skillUqId) const {
  const ElementalZoneType* element = selected_.Find(skillUqId);
  return element ? *element : Ao;
}

ElementalZoneType ElementalZoneService::IncreaseElementalAndDecreaseMostElemental(const ModelVisitor& mVisitor,
                                                                                  const Skill& skill,
                                                                                  ElementalZoneType element) {
  // These are the two elements other than the wanted one: for Aka they are Ao and Midori, for Ao
  // they are Aka and Midori. The element given up is thus never the one gained.
  const ElementalZoneType first = element == Aka ? Ao : Aka;
  const ElementalZoneType second = element == Midori ? Ao : Midori;
  const int ofFirst = Count(AcuiredElement(skill.Region()), first);
  const int ofSecond = Count(AcuiredElement(skill.Region()), second);
  if (ofFirst == 0 && ofSecond == 0) return None;
  const RandomSeed seed = mVisitor.GetRandomSeed(skill.UqId(), skill.IsPrimary());
  // The more frequent of the two is given up, so 3 against 2 needs no draw. Equal counts are
  // settled by the skill's seed, where a number below 5 picks the first.
  const bool isFirst = ofFirst == ofSecond ? LegacyRandom(seed.Seed).Next(0, 10) < 5 : ofFirst > ofSecond;
  const ElementalZoneType given = isFirst ? first : second;

  std::vector<ElementalZoneType>& elements = acuiredElement_(skill.Region()).Write();
  elements.push_back(element);
  // Removes the oldest entry of that element. One surely exists, as the chosen count is above 0,
  // and the new element stays last, where GenerateSkillByAcuiredElement looks for it.
  elements.erase(std::ranges::find(elements, given));
  UpdateMostAcuiredElement(skill.Region(), seed);
  return given;
}

// --- the skills with which element skills strike

constexpr std::string_view ZONE_FAMILY = "ElementalZoneType_";

// The type must be one of the five in the table, since the lookup has no case for another. HEAL
// and DRAIN both take their amount from AbslD.
static SkillPtr CreateElementChild(const Skill& parent, SkillType type, const SkillGenData& genData,
                                   ElementalZoneType zoneType) {
  struct Kind {
    SkillType type;
    std::string_view id;
    std::string_view end;
    std::string_view step;
    int SkillGenData::*amount;
  };
  static constexpr Kind kinds[] = {{SkillType::HEAL, "HL_S", "END", "8F", &SkillGenData::AbslD},
                                   {SkillType::DAMAGE, "DMG_S", "7E", "5F", &SkillGenData::AbslS},
                                   {SkillType::POISON, "PS_S", "END", "9A", &SkillGenData::AbslP},
                                   {SkillType::DRAIN, "DR_S", "7E", "7B", &SkillGenData::AbslD},
                                   {SkillType::BOLIDE, "FB_S", "END", "9G", &SkillGenData::AbslF}};
  const Kind& kind = *std::ranges::find(kinds, type, &Kind::type);
  const ISkillDef& definition = *parent.SkillDef();
  GeneratedSkill skill = ChildOf(definition);
  // For a primary parent "X", Ao and DAMAGE this gives "X_skill_ElementalZoneType_Ao_DAMAGE"; a
  // secondary parent has "_combo_" instead. TrimElementGeneratedPostfix relies on this form to get
  // back to "X".
  skill.UqId = definition.UqId + SlotEnding(definition.IsPrimary, ZONE_FAMILY) + std::string(EnumName(zoneType)) + "_" +
               std::string(EnumName(type));
  skill.Id = kind.id;
  skill.LifeTime_End = kind.end;
  skill.Exec = kind.step;
  skill.IsPrimary = definition.IsPrimary;
  skill.Param = JsonNode::Object({{"absl", NumberText(genData.*kind.amount)}});
  return SkillFactory::Create(ChildDefinition(std::move(skill), definition));
}

static SkillList CreateElementChildren(const Skill& parent, ElementalZoneType zoneType, const SkillGenData& genData) {
  SkillList children;
  const bool isAll = genData.Context == SkillGenContext::All;
  auto add = [&](ElementalZoneType element, SkillType type, int amount) {
    // An amount below 1 makes no child. The id carries zoneType and not the element of the row, so
    // under the All context the children of one parent differ by their skill type alone.
    if ((isAll || zoneType == element) && amount >= 1)
      children.push_back(CreateElementChild(parent, type, genData, zoneType));
  };
  add(Ao, SkillType::DAMAGE, genData.AbslS);
  add(Aka, SkillType::POISON, genData.AbslP);
  add(Aka, SkillType::BOLIDE, genData.AbslF);
  add(Midori, SkillType::DRAIN, genData.AbslD);
  return children;
}

// The amounts grow with the elements, up to a limit.
static SkillGenData ToResonanceValue(const SkillGenData& genData, int ao, int aka, int midori,
                                     const ResonanceMaxValue& most) {
  // With 3 Aka, an AbslP of 20 and a PS limit of 50, the poison is min(60, 50) = 50. A limit of 0
  // makes the amount 0, and CreateElementChildren then leaves that child out.
  return {genData.Context, std::min(ao * genData.AbslS, most.DMG), std::min(aka * genData.AbslP, most.PS),
          std::min(aka * genData.AbslF, most.FB), std::min(midori * genData.AbslD, most.DR)};
}

// Needs an acquisition in this turn by either side, but strikes with the latest element of the
// parent's own side, which may come from an earlier turn or from a transfer.
SkillList ElementalZoneService::GenerateSkillByAcuiredElement(const Skill& parent, const SkillGenData& genData) const {
  if (AcuiredElementalAtCurrentTurn == None) return {};
  const std::vector<ElementalZoneType>& elements = AcuiredElement(parent.Region());
  if (elements.empty()) throw std::logic_error("the side of the skill has acquired no element");
  return CreateElementChildren(parent, elements.back(), genData);
}

SkillList ElementalZoneService::GenerateSkillBySkillType(const Skill& parent, SkillType type,
                                                         const SkillGenData& genData) const {
  // These children belong to no zone, so their ids say None. No amount is checked here: a child is
  // made even for 0.
  auto create = [&](SkillType child) { return CreateElementChild(parent, child, genData, None); };
  switch (type) {
    case SkillType::TRANS_DAMAGE:
      return {create(SkillType::DAMAGE)};
    case SkillType::TRANS_POISON_BOLIDE: {
      SkillPtr poison = create(SkillType::POISON);
      return {poison, create(SkillType::BOLIDE)};
    }
    case SkillType::TRANS_HEAL:
      return {create(SkillType::HEAL)};
    default:
      throw std::invalid_argument("GenerateSkillBySkillType(): SkillType'" + std::string(EnumName(type)) + "' 未実装");
  }
}

SkillList ElementalZoneService::GenerateSkillByMostAcuiredElement(const Skill& parent, const SkillGenData& genData,
                                                                  const ResonanceMaxValue& most) const {
  const auto [element, count] = MostAcuiredElement;
  if (count == 0) return {};
  // Only the leading element is multiplied by its count; the others keep their plain amount, which
  // matters when the context is All.
  auto times = [&](ElementalZoneType own) { return element == own ? count : 1; };
  return CreateElementChildren(parent, element, ToResonanceValue(genData, times(Ao), times(Aka), times(Midori), most));
}

SkillList ElementalZoneService::GenerateSkillByAllAcuiredElement(const Skill& parent, const SkillGenData& genData,
                                                                 const ResonanceMaxValue& most) const {
  auto times = [&](ElementalZoneType element) { return Count(AcuiredElement(parent.Region()), element); };
  // None matches no row of CreateElementChildren, so children arise only under the All context. An
  // element the side lacks has a count of 0 and drops out there.
  return CreateElementChildren(parent, None, ToResonanceValue(genData, times(Ao), times(Aka), times(Midori), most));
}

// --- words

bool IsElement(const ISkillDef& skill) {
  return IsElementalZone(skill) || IsElementTranfer(skill) || skill.Type == SkillType::REACT ||
         skill.Type == SkillType::RESONANCE_MONO || skill.Type == SkillType::RESONANCE_TRI;
}
bool IsElementTranfer(const ISkillDef& skill) {
  return skill.Type == SkillType::TRANS_HEAL || skill.Type == SkillType::TRANS_POISON_BOLIDE ||
         skill.Type == SkillType::TRANS_DAMAGE;
}
bool IsElementalZone(const ISkillDef& skill) {
  return skill.Type == SkillType::ELEMENTALZONE;
}

int Count(const std::vector<ElementalZoneType>& elements, ElementalZoneType element) {
  return static_cast<int>(std::ranges::count(elements, element));
}

std::string_view ToElementRecordString(ElementalZoneType element) {
  return element == Ao ? "b" : element == Aka ? "r" : element == Midori ? "g" : "";
}
// Not the value of the enum: Midori is 4 there but 3 here, so a cast cannot replace this or its
// counterpart ToElementalZoneType.
int ToIndex(ElementalZoneType element) {
  return element == Ao ? 1 : element == Aka ? 2 : element == Midori ? 3 : 0;
}
ElementalZoneType ToElementalZoneType(std::string_view index) {
  return index == "2" ? Aka : index == "3" ? Midori : Ao;
}

bool IsGeneratedByElement(std::string_view uqId) {
  return Contains(uqId, "ElementalZoneType");
}
// An id without such an ending comes back whole, because FindSlotEnding then returns npos.
std::string TrimElementGeneratedPostfix(std::string_view uqId) {
  return std::string(uqId.substr(0, FindSlotEnding(uqId, ZONE_FAMILY)));
}

void ElementalZoneService::LinkedElement::Describe(Members& m) {
  m("Location", Location)("Element", Element);
}
void ElementalZoneService::MostAcuired::Describe(Members& m) {
  m("Element", Element)("Count", Count);
}
void ElementalZoneService::Describe(Members& m) {
  m("LinkedElements", linkedElements_)("AcuiredElement", acuiredElement_)("SelectedElementalZone", selected_);
  m("AcuiredElementalAtCurrentTurn", AcuiredElementalAtCurrentTurn)("LatestRegisterLocation", LatestRegisterLocation);
  m("MostAcuiredElement", MostAcuiredElement);
}

}  // namespace game
