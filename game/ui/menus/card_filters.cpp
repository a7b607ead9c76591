/*
 * Builds the filter menus of the card lists. Each group joins a row of entries with a function
 * that narrows cards to what the checked entries ask for; the two are tied by position, so the
 * values captured by the function must stand in the order of the entries. The factory functions at
 * the end put runs of groups together in menu order, leave out those that do not suit the kind of
 * box, and then restore the earlier checks. A list filters by name first, then by its groups, and
 * sorts last.
 */
#include "game/ui/menus/card_filters.h"

#include <map>
#include <unordered_set>

#include "engine/run/container.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/cards/card_possession.h"
#include "game/models/decks/deck_store.h"
#include "game/models/decks/deck_validation.h"
#include "game/services/app/application.h"
#include "game/services/server/api_clock.h"
#include "game/ui/menus/select_menu_views.h"
#include "game/ui/menus/table_filter.h"
#include "game/ui/thumbnails/deck_icons.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

namespace Icons = SelectMenuIconFactory;
using CardTableFilter = TableFilterInfo<MetaCard>;
using CheckedEntries = const std::vector<int>&;

// `narrow` receives the positions of the checked entries, not their values. CheckedValues turns
// them back: with the values GOD, DEMON, DRAGON and the positions 0 and 2 it gives GOD and DRAGON.
CardFilterGroup MakeCardGroup(std::string title, IconMaker icon, std::vector<FilterEntry> entries,
                              CardTableFilter::Narrow narrow) {
  return std::make_shared<CardTableFilter>(std::move(title), std::move(icon), std::move(entries), std::move(narrow));
}

// One result after another, each card at its first place.
MetaCards Joined(const std::vector<MetaCards>& results) {
  MetaCards joined;
  // Cards are told apart by the address of their model, which `results` keeps alive meanwhile. The
  // lists a, b and b, c become a, b, c.
  std::unordered_set<const MetaCardModel*> seen;
  for (const MetaCards& cards : results)
    for (const MetaCard& card : cards)
      if (seen.insert(card.get()).second) joined.push_back(card);
  return joined;
}

// So many that they stand in two columns.
class SkillTypeGroup final : public CardTableFilter {
 public:
  using CardTableFilter::CardTableFilter;
  int SecondListColumn() const override { return 2; }

 private:
  std::size_t CheckedIconDisplayMaxCount() const override { return 20; }
};

// The cards of each deck are copied when the group is made, so a deck that changes later does not
// change what its entry lets through.
CardFilterGroup MakeDeckGroup(std::string title, IconMaker icon, const CardDeckListModel& list) {
  std::vector<FilterEntry> entries;
  std::vector<MetaCards> cards;
  for (const CardDeck& deck : list.AllDecks()) {
    // The icon maker owns a copy of the deck and can therefore be called after the list has gone.
    // An empty deck keeps its entry, marked by the last field, so that the positions of the decks
    // behind it do not shift.
    entries.push_back({deck->DeckName(), [copy = *deck] { return Icons::DeckAt(&copy); }, !deck->IsEmpty()});
    cards.push_back(deck->Cards());
  }
  return MakeCardGroup(std::move(title), std::move(icon), std::move(entries),
                       [cards = std::move(cards)](const MetaCards& all, CheckedEntries checked) {
                         return FilterHelper::FilterByDeck(all, CheckedValues(cards, checked));
                       });
}

// Unlike other groups, the sets widen one another.
class RoyalDeckGroup final : public AbstractFilterInfo<MetaCard> {
 public:
  // The deck count of the first set is used for them all, so the sets must be equally long; the
  // flat numbering below depends on it.
  explicit RoyalDeckGroup(const std::vector<CardDeckList>& groups)
      : AbstractFilterInfo(std::string(DeckDefinition::Name(DeckKind::ROYAL_BATTLE))),
        decksInSet_(groups.empty() ? 0 : groups.front()->DeckCount()) {
    for (const CardDeckList& group : groups)
      sets_.push_back(children_->AddFilterInfo(MakeDeckGroup(group->GroupName(), nullptr, *group)));
  }

  std::shared_ptr<IFilterInfoList> ChildFilterInfoList() const override { return children_; }
  MenuIcon CreateTitleIcon() const override { return Icons::DeckKindAt(DeckKind::ROYAL_BATTLE); }
  MenuIcon CreateSecondIconAt(int) const override { return nullptr; }

  // Numbers the decks of the sets in one row. With three decks in a set, deck 1 of set 2 becomes 2
  // * 3 + 1 = 7; RestoreByCheckedList takes 7 apart again as 7 / 3 = 2 and 7 % 3 = 1.
  std::vector<int> GetCheckedIndexList() const override {
    std::vector<int> flat;
    int first = 0;
    for (const CardFilterGroup& set : sets_) {
      for (const int deck : set->GetCheckedIndexList()) flat.push_back(first + deck);
      first += decksInSet_;
    }
    return flat;
  }

  void RestoreByCheckedList(const std::vector<int>& flat) override {
    std::map<std::size_t, std::vector<int>> bySet;
    // An index outside the present sets is dropped, as may happen when there were more sets
    // before. Without sets the upper bound is 0, so no index passes and nothing is divided by
    // zero.
    for (const int index : flat)
      if (index >= 0 && index < decksInSet_ * std::ssize(sets_))
        bySet[static_cast<std::size_t>(index / decksInSet_)].push_back(index % decksInSet_);
    // The indexes were gathered by set first, because a set takes its checks in one call.
    for (const auto& [set, decks] : bySet) sets_[set]->RestoreByCheckedList(decks);
  }

  std::vector<MenuIcon> CreateCheckedIcons() const override {
    std::vector<MenuIcon> icons;
    for (const CardFilterGroup& set : sets_) std::ranges::move(set->CreateCheckedIcons(), std::back_inserter(icons));
    return icons;
  }

  MetaCards Filter(MetaCards cards) const override {
    std::vector<MetaCards> results;
    // Each set narrows the full list and not the result of the set before, which is what makes
    // them add up. A set without a check is left out, for it would otherwise bring in cards nobody
    // asked for.
    for (const CardFilterGroup& set : sets_)
      if (set->IsExistCheckedFilter()) results.push_back(set->Filter(cards));
    // With nothing checked in any set the cards pass unchanged. Otherwise they come out set by
    // set, a card that is in two sets once.
    return results.empty() ? cards : Joined(results);
  }

 private:
  std::string GetSecondTitle(int) const override { return {}; }

  std::shared_ptr<FilterInfoList<MetaCard>> children_ = std::make_shared<FilterInfoList<MetaCard>>();
  std::vector<CardFilterGroup> sets_;
  int decksInSet_;
};

class DeckCostGroup final : public CardTableFilter {  // a class, so that it can be found
 public:
  using CardTableFilter::CardTableFilter;
};

CardFilterGroup MakeStatusGroup(std::string title, IconMaker icon, CardBoxStateType type, SharedCards selected) {
  using enum CardStatusFilterType;
  // Indexed by the value of the status, so the titles must stand in the order of the enumeration,
  // whatever is erased from `statuses`.
  constexpr std::array TITLES{"未強化の駒", "闘化素材の駒", "選択中の駒", "未選択の駒"};
  std::vector statuses{NO_POWERUP, COMBAT_MATERIAL, SELECTED, UNSELECTED};
  // Erased before the entries are made and before the filter captures the list, so both shift
  // alike: for REINFORCE, position 0 is COMBAT_MATERIAL in the menu and in the filter.
  if (type == CardBoxStateType::REINFORCE) std::erase(statuses, NO_POWERUP);
  std::vector<FilterEntry> entries;
  for (const CardStatusFilterType status : statuses)
    entries.push_back(
        {TITLES[static_cast<std::size_t>(status)], [status] { return Icons::CardStatusFilterAt(status); }});
  // The filter dereferences the pointer each time, so a missing selection becomes an empty one.
  // The cards are shared and not copied; a selection that changes later counts at the next
  // filtering.
  if (!selected) selected = std::make_shared<MetaCards>();
  return MakeCardGroup(std::move(title), std::move(icon), std::move(entries),
                       [statuses, selected](const MetaCards& cards, CheckedEntries checked) {
                         return FilterHelper::FilterByCardStatus(cards, *selected, CheckedValues(statuses, checked));
                       });
}

}  // namespace

// --- The groups

CardFilterGroup CardFilterInfoTribe() {
  return MakeCardGroup("属性", Icons::Tribe, FilterEntries::Tribes(),
                       [](const MetaCards& cards, CheckedEntries checked) {
                         // Must stand in the order in which FilterEntries::Tribes lists its
                         // entries.
                         constexpr std::array TRIBES{Tribe::GOD, Tribe::DEMON, Tribe::DRAGON};
                         return FilterHelper::FilterByTribe(cards, CheckedValues(TRIBES, checked));
                       });
}

CardFilterGroup CardFilterInfoRarity() {
  using enum RarityType;
  // Static, because the filter refers to it long after this function has returned.
  static constexpr std::array RARITIES{S_plus, S, A_plus, A, B, C};
  std::vector<FilterEntry> entries;
  for (const RarityType rarity : RARITIES)
    entries.push_back(
        {std::string(CommonDefinition::GetRarityTypeName(rarity)), [rarity] { return Icons::RarityAt(rarity); }});
  return MakeCardGroup("レアリティ", Icons::Rarity, entries, [](const MetaCards& cards, CheckedEntries checked) {
    MetaCards kept;
    // One pass for each checked rarity, one after another, so the cards leave grouped by rarity
    // and no longer in the order they came in.
    for (const RarityType rarity : CheckedValues(RARITIES, checked))
      std::ranges::move(FilterHelper::FilterRarity(cards, rarity), std::back_inserter(kept));
    return kept;
  });
}

CardFilterGroup CardFilterInfoSkillType(const std::vector<SkillSearchDTO>& rows, bool isCombo) {
  std::vector<FilterEntry> entries;
  std::vector<std::string> keywords;
  for (const SkillSearchDTO& row : rows) {
    entries.push_back({row.Name, [id = row.Id] { return std::make_shared<SkillTypeIconView>(id); }});
    // In the combo group a row without a combo keyword falls back to its ordinary one, so each row
    // still has a keyword at its own position.
    keywords.push_back(row.FilterKeyword(isCombo && !row.KeywordCombo.empty()));
  }
  return std::make_shared<SkillTypeGroup>(
      isCombo ? "コンボスキル" : "スキル", isCombo ? Icons::ComboSkill : Icons::Skill, std::move(entries),
      [keywords, isCombo](const MetaCards& cards, CheckedEntries checked) {
        return FilterHelper::FilterSkillType(cards, CheckedValues(keywords, checked), isCombo);
      });
}

CardFilterGroup CardFilterInfoCardType(CardBoxStateType type) {
  const CardTypeInfoList& table = CardTypeInfoList::Instance();
  std::vector<FilterEntry> entries;
  // The table number behind each entry. Rows are skipped below, so position and number drift
  // apart: if row 1 has no name, the entries 0, 1, 2 stand for the rows 0, 2, 3.
  std::vector<int> numbers;
  for (int number = 0; number < table.Length(); ++number) {
    const CardTypeInfo& info = table.Item(number);
    // Types marked isReinforce are left out of a NORMAL box alone; with ANY_BOX they are listed.
    if (info.name_jp.empty() || (info.isReinforce && type == CardBoxStateType::NORMAL)) continue;
    entries.push_back({info.name_jp, [number] { return Icons::CardTypeAt(number, Icons::ICON_SIZE); }});
    numbers.push_back(number);
  }
  return MakeCardGroup("印", Icons::CardType, entries, [numbers](const MetaCards& cards, CheckedEntries checked) {
    return FilterHelper::FilterByCardType(cards, CheckedValues(numbers, checked));
  });
}

CardFilterGroup CardFilterInfoDeck(const CardDeckList& list) {
  // The caller has to make sure that there is a list; Decks does so for the kinds that may be
  // missing.
  if (!list) throw std::invalid_argument("DeckList is null");
  const DeckKind kind = list->Kind();
  const auto icon = [kind] { return Icons::DeckKindAt(kind); };
  return MakeDeckGroup(std::string(DeckDefinition::Name(kind)), icon, *list);
}

CardFilterGroup CardFilterInfoRoyalDeckGroup(const std::vector<CardDeckList>& groups) {
  return std::make_shared<RoyalDeckGroup>(groups);
}

CardFilterGroup CardFilterInfoEvolutionType() {
  static constexpr std::array TYPES{EvolutionType::NORMAL, EvolutionType::COMBAT, EvolutionType::HYPER};
  std::vector<FilterEntry> entries;
  // The size before the push is the position of the new entry, so the first title goes with
  // NORMAL, the second with COMBAT and the third with HYPER.
  for (const char* title : {"進化可能", "闘化可能", "超化可能"})
    entries.push_back({title, [type = TYPES[entries.size()]] { return Icons::EvolutionTypeAt(type); }});
  // The group borrows the icon of its first entry. `entries` is copied and not moved, since the
  // same call also reads from it.
  return MakeCardGroup(
      "進化・闘化・超化可能", entries.front().Icon, entries, [](const MetaCards& cards, CheckedEntries checked) {
        // The time is asked at each filtering, so a menu that stays open follows the clock.
        return FilterHelper::FilterByEvolutionType(cards, CheckedValues(TYPES, checked), APIClock::Now());
      });
}

CardFilterGroup CardFilterInfoGeneral() {
  const FilterEntry only{"代用素材利用可能", Icons::GeneralEvolution};
  // There is one entry, so the function need not look at which is checked.
  return MakeCardGroup(only.Title, only.Icon, {only}, [](const MetaCards& cards, CheckedEntries) {
    return FilterHelper::FilterEnableGeneralEvolution(cards, APIClock::Now());
  });
}

CardFilterGroup CardFilterInfoSkill(MetaCard target) {
  return MakeCardGroup(
      "同スキル＆スキルフェアリー", Icons::SkillFairy,
      {{"同スキル", Icons::Skill}, {"同コンボスキル", Icons::ComboSkill}, {"スキルフェアリー", Icons::Fairy}},
      [target = std::move(target)](const MetaCards& cards, CheckedEntries checked) {
        // In the order of the three entries above. `target` is dereferenced for each of them and
        // must not be null.
        constexpr std::array KINDS{FilterHelper::FilterSameSkill, FilterHelper::FilterSameComboSkill,
                                   FilterHelper::FilterSameFairy};
        std::vector<MetaCards> results;
        for (const auto filter : CheckedValues(KINDS, checked)) results.push_back(filter(*target, cards));
        // A card may match by its skill and by its combo skill at once; joining keeps it from
        // appearing twice.
        return Joined(results);
      });
}

CardFilterGroup CardFilterInfoPosession(const CardBoxSummary& summary) {
  const auto icon = [](bool isOwned) { return [isOwned] { return Icons::Posession(isOwned); }; };
  return MakeCardGroup("所持・未所持", icon(true), {{"所持している駒", icon(true)}, {"未所持の駒", icon(false)}},
                       CardTableFilter::Matching([summary](const MetaCard& card, std::size_t entry) {
                         // Entry 0 keeps the cards whose Id is in the summary, entry 1 the others:
                         // for a card that is not there the left side is false, which equals
                         // `entry == 0` for entry 1.
                         return summary.ContainsCardId(card->Id) == (entry == 0);
                       }));
}

// The deck's own cards pass both entries.
CardFilterGroup CardFilterInfoCost(EditedDeckCost edited) {
  const auto narrow = [edited = std::move(edited)](const MetaCards& cards, CheckedEntries checked) {
    // With both entries checked, or none, neither side is excluded, so the cards pass as they are.
    if (checked.size() != 1) return cards;
    // The deck, the replaced card and the limit are fetched at each filtering and not when the
    // menu is made, so the result follows the editing.
    const CardDeck deck = edited.EditingDeck();
    const MetaCard replaced = edited.ReplacedCard();
    const int maxCost = edited.MaxCost();
    return FilterHelper::Where(cards, [&, wantsWithin = checked.front() == 0](const MetaCardModel& card) {
      // The check is compared with the wish, so one expression serves both entries: within the
      // cost for entry 0, over it for entry 1. The second half lets the deck's cards through by
      // their UqId, whatever the check says.
      return DeckValidationService::ValidateMaxCost(*deck, replaced.get(), card, maxCost) == wantsWithin ||
             deck->Contains(card.UqId);
    });
  };
  const auto icon = [](bool isWithin) { return [isWithin] { return Icons::CostFilter(isWithin); }; };
  const std::vector<FilterEntry> entries{{"残コスト以内", icon(true)}, {"コストオーバー", icon(false)}};
  return std::make_shared<DeckCostGroup>("コスト", Icons::Cost, entries, narrow);
}

CardFilterGroup CardFilterInfoCardBank(CardBoxStateType type, SharedCards selected) {
  return MakeStatusGroup("駒バンク移動用", Icons::CardBankFilter, type, std::move(selected));
}

CardFilterGroup CardFilterInfoCardSale(CardBoxStateType type, SharedCards selected) {
  return MakeStatusGroup("売却選択用", Icons::CardSaleFilter, type, std::move(selected));
}

// --- The list

MetaCards CardFilterInfoList::Filter(const MetaCards& cards, std::string_view nameSearchText, CardSort key,
                                     const FirstSort& firstSort) const {
  // Sorting has to come last, because some groups, such as those of rarity and of the royal decks,
  // change the order of the cards.
  return CardSorter::Sort(Filter(FilterHelper::FilterName(cards, nameSearchText)), key, firstSort);
}

// The position of the cost group among the groups of this list, found by its class and not by its
// title. Lists made without that group give nullopt.
std::optional<int> CardFilterInfoList::GetCostFilterIndex() const {
  const auto groups = GetTargetFilterInfoList<IFilterInfo>();
  const auto found = std::ranges::find_if(
      groups, [](const auto& group) { return dynamic_cast<const DeckCostGroup*>(group.get()) != nullptr; });
  return found == groups.end() ? std::nullopt : std::optional(static_cast<int>(found - groups.begin()));
}

std::vector<SkillSearchDTO> MasterSkillSearchDTOFactory::Create() {
  return Application::Services().Resolve<MasterRegistries>()->SkillSearch.GetReleasedSearchDTOs(APIClock::Now());
}

// --- Which list has which groups

namespace CardFilterFactory {
namespace {

using Groups = std::vector<CardFilterGroup>;
constexpr CardBoxStateType ANY_BOX = CardBoxStateType::UNKNOWN;

CardFilterList ListOf(std::initializer_list<Groups> runs, Checked checked) {
  auto list = std::make_shared<CardFilterInfoList>();
  for (const Groups& groups : runs)
    for (const CardFilterGroup& group : groups) list->AddFilterInfo(group);
  // Restored when the last group is in; a group added afterwards would miss its checks.
  list->RestoreByCheckedList(checked);
  return list;
}

// What every card is, but for its tribe.
Groups Traits(CardBoxStateType type) {
  // Fetched once for both skill groups, so that their rows agree.
  const std::vector<SkillSearchDTO> skills = MasterSkillSearchDTOFactory::Create();
  Groups groups{CardFilterInfoRarity(), CardFilterInfoSkillType(skills, false), CardFilterInfoSkillType(skills, true)};
  // A REINFORCE box has no group of card types.
  if (type != CardBoxStateType::REINFORCE) groups.push_back(CardFilterInfoCardType(type));
  return groups;
}

Groups Tribes() {
  return {CardFilterInfoTribe()};
}

Groups Decks(const DeckStore& store) {
  using enum DeckKind;
  // The NORMAL list has to exist, since CardFilterInfoDeck throws on null. The other kinds are
  // optional and are passed over when the store has none.
  Groups groups{CardFilterInfoDeck(store.GetDeckListModel(NORMAL))};
  for (const DeckKind kind :
       {CLASS_MATCH, GLORY_MODE, CUP, ROYAL_BATTLE, COLOSSEUM_A, COLOSSEUM_B, COLOSSEUM_C, TOWER}) {
    // The royal decks come as several sets and get a group of their own kind, but keep their place
    // in the order of the kinds.
    if (kind == ROYAL_BATTLE) {
      if (const auto& sets = store.RoyalBattleDeckGroups(); !sets.empty())
        groups.push_back(CardFilterInfoRoyalDeckGroup(sets));
    } else if (const CardDeckList list = store.GetDeckListModel(kind)) {
      groups.push_back(CardFilterInfoDeck(list));
    }
  }
  return groups;
}

Groups Evolutions(CardBoxStateType type) {
  return type == CardBoxStateType::REINFORCE ? Groups() : Groups{CardFilterInfoEvolutionType()};
}

CardFilterList BoxBetween(Groups before, Groups after, const DeckStore& store, Checked checked, CardBoxStateType type) {
  // `before` and `after` hold what is special to one screen, so the groups in between keep the
  // same order in each of these boxes.
  return ListOf({before, Tribes(), Traits(type), Decks(store), Evolutions(type), after}, checked);
}

}  // namespace

CardFilterList CreateCardBox(const DeckStore& store, Checked checked, CardBoxStateType type) {
  return BoxBetween({}, {}, store, checked, type);
}

CardFilterList CreateEvolutionCardBox(const DeckStore& store, Checked checked, CardBoxStateType type) {
  return BoxBetween({}, {CardFilterInfoGeneral()}, store, checked, type);
}

CardFilterList CreateCardBankDepositCardBox(const DeckStore& store, Checked checked, CardBoxStateType type,
                                            SharedCards selected) {
  return BoxBetween({CardFilterInfoCardBank(type, std::move(selected))}, {}, store, checked, type);
}

CardFilterList CreateSaleCardBox(const DeckStore& store, Checked checked, CardBoxStateType type, SharedCards selected) {
  return BoxBetween({CardFilterInfoCardSale(type, std::move(selected))}, {}, store, checked, type);
}

CardFilterList CreateDeck(const DeckStore& store, Checked checked, CardBoxStateType type, EditedDeckCost deck) {
  // The cost group stands last. In a NORMAL box with the normal decks alone it is the eighth,
  // after tribe, rarity, skill, combo skill, card type, decks and evolution; in a REINFORCE box it
  // is the sixth, as card type and evolution fall away.
  return BoxBetween({}, {CardFilterInfoCost(std::move(deck))}, store, checked, type);
}

CardFilterList CreateCardBankWithdrawCardBox(Checked checked, CardBoxStateType type) {
  // Takes no deck store and so offers neither the groups of decks nor that of evolutions.
  return ListOf({Tribes(), Traits(type)}, checked);
}

CardFilterList CreatePowerUpMaterialCardBox(MetaCard target, const DeckStore& store, Checked checked,
                                            CardBoxStateType type) {
  // A box that already shows SAME_SKILL gets no group for it. In the others it stands between the
  // decks and the evolutions, a place that BoxBetween does not offer.
  const Groups sameSkill =
      type == CardBoxStateType::SAME_SKILL ? Groups() : Groups{CardFilterInfoSkill(std::move(target))};
  return ListOf({Tribes(), Traits(type), Decks(store), sameSkill, Evolutions(type)}, checked);
}

CardFilterList CreateShopCard(Checked checked) {
  // Of the traits this list takes rarity and card type, and leaves out both skill groups.
  return ListOf({Tribes(), Groups{CardFilterInfoRarity(), CardFilterInfoCardType(ANY_BOX)}}, checked);
}

CardFilterList CreateHelperEdit(const DeckStore& store, Checked checked, CardBoxStateType type) {
  // The one list here without the group of tribes.
  return ListOf({Traits(type), Decks(store), Evolutions(type)}, checked);
}

CardFilterList CreateEventNotification(Checked checked) {
  return ListOf({Tribes(), Traits(ANY_BOX)}, checked);
}

CardFilterList CreateRentalRequest(const CardBoxSummary& summary, Checked checked) {
  return ListOf({Tribes(), Traits(ANY_BOX), Groups{CardFilterInfoPosession(summary)}}, checked);
}

CardFilterList CreateRentalLend(Checked checked) {
  return CreateEventNotification(checked);
}

CardFilterList CreateReference(Checked checked) {
  return ListOf({Tribes(), Traits(ANY_BOX), Evolutions(ANY_BOX)}, checked);
}

}  // namespace CardFilterFactory
}  // namespace game
