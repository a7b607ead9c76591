/*
 * Builds what the deck menus offer: cost choices and default assists, radio entries for kinds of
 * deck, the commands of each menu, and the filters by tribe and by deck type. The free functions
 * build fresh values on each call; only the filter class at the end keeps something, its list of
 * deck types. Entries and rows are tied to their values by position, so the order in which a list
 * is built is part of its meaning.
 */
#include "game/ui/menus/deck_menu_entries.h"

#include "engine/base/number_text.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_store.h"
#include "game/services/data/deck_choices.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {

std::vector<int> DeckAssistFactory::GetRecommendCosts(DeckRecommendType type) {
  constexpr int LOWEST = 80, STEP = 5;
  std::vector<int> costs;
  // Both ends are included: a beginner type gets 180, 175 and so on down to 80, which is 21
  // choices; the others start at 200 and get 25.
  for (int cost = DeckDefinition::IsBeginner(type) ? 180 : 200; cost >= LOWEST; cost -= STEP) costs.push_back(cost);
  return costs;
}

std::optional<DeckAssistModel> DeckAssistFactory::CreateDefaultAssist(const CardDeckList& deckList) {
  const DeckRuleModel& rule = deckList->Info()->DeckRule;
  const DeckKind kind = rule.DeckKind;
  // The order of the tests matters: a normal deck gets an assist with the cost alone, and its
  // regulation is not looked at.
  if (DeckDefinition::IsNormalDeck(kind)) return DeckAssistModel{rule.DeckCost};
  if (DeckDefinition::IsTotalSameCardLimitDeck(kind))
    return TotalSameCardLimitAssistModel(rule.DeckCost, rule.DeckRegulation, deckList);
  // A kind for which EnumName gives nothing gets no assist, even when it tests as special.
  if (!DeckDefinition::IsSpecialDeck(kind) || EnumName(kind).empty()) return std::nullopt;
  return DeckAssistModel{rule.DeckCost, rule.DeckRegulation};
}

DeckAssistModel DeckAssistFactory::CreateBattleRule(const CardDeckList& deckList, const DeckBattleArea& battle) {
  const DeckKindInfoModel& info = *deckList->Info();
  const DeckRuleModel rule = BattleRuleDeckFactory::CreateRule(battle, info);
  return SpecialDeckAssistModel(MaxDeckCostSpecification::GetBattleMaxDeckCost(info.DeckRule.DeckCost, &battle), &rule,
                                deckList);
}

MenuEntries DeckGroupFactory::CreateSelectMenuInfoList(DeckKind activeDeckKind, const DeckStore& deckStore) {
  return CreateSelectMenuInfoList(&deckStore, DeckKindsOrder::ValidAllDeckKinds(deckStore), activeDeckKind);
}

MenuEntries DeckGroupFactory::CreateSelectMenuInfoList(const DeckStore* deckStore,
                                                       const std::vector<DeckKind>& deckKinds,
                                                       DeckKind selectedDeckType) {
  MenuEntries entries;
  for (const DeckKind kind : deckKinds) {
    entries.push_back(RadioButtonInfo(std::string(DeckDefinition::ShortName(kind)), kind == selectedDeckType));
    // Without a store, or for a kind without info, the entry keeps its short name and gets no
    // subtitle.
    const CardDeckModel::Info info = deckStore ? deckStore->GetDeckKindInfo(kind) : nullptr;
    if (info && info->Colosseum && !info->Colosseum->ColosseumName.empty())
      entries.back()->SubTitle = "：" + info->Colosseum->ColosseumName;
  }
  return entries;
}

std::vector<Content::Name> DeckMenuDefinition::Contents(DeckMenuType menuType) {
  using namespace Content;
  switch (menuType) {
    case DeckMenuType::DECK:
      return {DECK_CHANGE_NAME, DECK_SAVE, DECK_RESTORE, DECK_CLEAR, DECK_RECIPE_CREATE, DECK_ID_LOAD};
    case DeckMenuType::STOCK_DECK:
      return {DECK_CHANGE_NAME};
    case DeckMenuType::DATABASE:
      return {DECK_RECIPE_CREATE};
    case DeckMenuType::DECK_GROUP:
      return {DECK_CHANGE_NAME, DECK_SAVE, DECK_RESTORE, DECK_CLEAR};
  }
  // Reached only by a number outside the enum, since each enumerator returns above.
  throw std::invalid_argument("Invalid menu type: " + NumberText(static_cast<int>(menuType)));
}

std::vector<FilterEntry> FilterEntries::RewardTribes() {
  std::vector<FilterEntry> entries = Tribes();
  entries.push_back({"その他"});
  int tribe = 0;
  // The counter is raised before the cast, so the first entry gets TribeFilter 1 and the one added
  // last gets the number of entries. MainRewardTribeFilterInfo matches with the same offset, so
  // the two must change together.
  for (FilterEntry& entry : entries)
    entry.Icon = [filter = static_cast<TribeFilter>(++tribe)] { return SelectMenuIconFactory::TribeFilterAt(filter); };
  return entries;
}

CustomBattleFilterInfoDeckType::CustomBattleFilterInfoDeckType(std::vector<DeckType> types)
    : IFilterInfo("デッキ属性制限"), types_(std::move(types)) {
  // Counts the member, because the parameter has already been moved from. One row for each type
  // keeps row i at types_[i], which the icons, titles and checked values rely on.
  SetSeconds(static_cast<int>(types_.size()));
}

std::vector<DeckType> CustomBattleFilterInfoDeckType::CheckedDeckTypes() const {
  return CheckedValues(types_, GetCheckedIndexList());
}

MenuIcon CustomBattleFilterInfoDeckType::CreateTitleIcon() const {
  return SelectMenuIconFactory::DeckType();
}

MenuIcon CustomBattleFilterInfoDeckType::CreateSecondIconAt(int index) const {
  return SelectMenuIconFactory::DeckTypeAt(types_.at(static_cast<std::size_t>(index)));
}

std::string CustomBattleFilterInfoDeckType::GetSecondTitle(int index) const {
  return std::string(DeckDefinition::Name(types_.at(static_cast<std::size_t>(index))));
}

}  // namespace game
