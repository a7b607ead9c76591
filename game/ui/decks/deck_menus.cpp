/*
 * Builds menus out of entries and callbacks, and hands the player's answer to whoever opened them.
 * A choice pairs its entries with a parallel list of values and goes through PresentChoice.
 * Commands go through PresentCommands, which tests each one while the entries are built and later
 * tells which was tapped. The assist menu is a controller of its own: it keeps a cost and a type,
 * opens a submenu for either, and takes the answer back into its fields until the whole is
 * completed.
 */
#include "game/ui/decks/deck_menus.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_types.h"
#include "game/models/decks/stock_deck.h"
#include "game/models/selection/battle_category_info.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/thumbnails/deck_icons.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

namespace DeckMenuIcons = SelectMenuIconFactory;
constexpr float DECK_TYPE_ICON_SIZE = 56;
constexpr const char* DECK_ASSIST_TITLE = "デッキアシスト";

// Entries and values are matched by position, so the entries follow `costs` in its own order,
// before it is moved into the menu. A cost above `maxCost` stays listed with its button disabled:
// of 160, 180 and 200 with a maximum of 180, that is 200 alone.
std::shared_ptr<ChoiceMenu<int>> MakeCostMenu(std::string title, std::vector<int> costs, int active, int maxCost) {
  MenuEntries entries;
  for (const int cost : costs) {
    entries.push_back(RadioButtonInfo(NumberText(cost), cost == active));
    entries.back()->ButtonEnabled = cost <= maxCost;
  }
  const auto menu = std::make_shared<ChoiceMenu<int>>(std::move(title), entries, std::move(costs), active);
  menu->Icon = DeckMenuIcons::CostBy;
  return menu;
}

std::shared_ptr<ChoiceMenu<DeckType>> MakeTypeMenu(std::string title, std::vector<DeckType> types, DeckType active,
                                                   const MetaCards& ownedCards) {
  MenuEntries entries;
  for (const DeckType type : types) {
    entries.push_back(RadioButtonInfo(std::string(DeckDefinition::Name(type)), type == active));
    // UNKNOWN, the entry for no type, stays enabled without asking the specification. For another
    // type a single reason against it is enough to disable the entry.
    entries.back()->ButtonEnabled =
        type == DeckType::UNKNOWN || DeckTypeSpecification::GetDeckTypeDisableReasons(type, ownedCards).empty();
  }
  const auto menu = std::make_shared<ChoiceMenu<DeckType>>(std::move(title), entries, std::move(types), active);
  menu->Icon = [](DeckType type) {
    return type == DeckType::UNKNOWN ? DeckMenuIcons::NA() : IconFactory::CreateDeckType(type, DECK_TYPE_ICON_SIZE);
  };
  return menu;
}

// A row for the cost and one for the type, each of which opens the menu of its values.
class DeckAssistTopMenuViewController : public SelectMenuViewController {
 public:
  DeckAssistTopMenuViewController(int cost, DeckType type, MetaCards ownedCards)
      : SelectMenuViewController(*CameraHelper::ModalLayer(), DECK_ASSIST_TITLE, Rows()),
        ActiveCost(cost),
        ActiveDeckType(type),
        ownedCards_(std::move(ownedCards)) {
    FooterType = SelectMenuFooterType::RESET_COMPLETE;
  }

  int ActiveCost;
  DeckType ActiveDeckType;

  // The submenu's callback holds this object and a reference to one of its fields, so the submenu
  // is closed first. With none open, Close does nothing.
  void Destroy() override {
    DeckMenus::Close(subMenu_);
    SelectMenuViewController::Destroy();
  }

 private:
  static MenuEntries Rows() {
    MenuEntries rows;
    for (const char* title : DeckAssistFactory::TITLE_LIST)
      rows.push_back(std::make_shared<SelectMenuInfo>(SelectMenuInfo{title}));
    return rows;
  }

  // ASSIST_TYPE_LIST has to run parallel to TITLE_LIST, from which the rows are made. Whatever is
  // not the cost is treated as the row of the type.
  static bool IsCostRow(int index) {
    return DeckAssistFactory::ASSIST_TYPE_LIST.at(static_cast<std::size_t>(index)) == DeckAssistType::MAX_COST;
  }

  SelectMenuCell::Icons CreateIconsAt(int index) const override {
    std::vector<MenuIcon> choice;
    if (IsCostRow(index)) {
      if (ActiveCost > 0) choice.push_back(DeckMenuIcons::CostBy(ActiveCost));
      return {DeckMenuIcons::MaxCost(), choice};
    }
    if (ActiveDeckType != DeckType::UNKNOWN)
      choice.push_back(IconFactory::CreateDeckType(ActiveDeckType, DECK_TYPE_ICON_SIZE));
    return {DeckMenuIcons::DeckType(), choice};
  }

  void OnSelectMenuCell(int index) override {
    const auto& costs = DeckAssistFactory::COST_LIST;
    const auto& types = DeckAssistFactory::DECK_TYPE_LIST;
    if (IsCostRow(index)) {
      const int maxCost = UserManager::Instance().User().MaxCost;
      return Open(MakeCostMenu(DECK_ASSIST_TITLE, {costs.begin(), costs.end()}, ActiveCost, maxCost), ActiveCost);
    }
    const auto menu = MakeTypeMenu(DECK_ASSIST_TITLE, {types.begin(), types.end()}, ActiveDeckType, ownedCards_);
    menu->ShowInfo = [this](DeckType type) {
      Alert::Create("デッキ編成", DeckMenus::DescribeDeckType(type, ownedCards_));
    };
    Open(menu, ActiveDeckType);
  }

  // Hides this menu until the submenu answers. `choice` stays in the callback beyond this call, so
  // it must be a field of this object; a local would dangle. The answer is stored before the cells
  // are reloaded, since CreateIconsAt reads it from there.
  template <class Value>
  void Open(const std::shared_ptr<ChoiceMenu<Value>>& menu, Value& choice) {
    View().visible = false;
    menu->FooterType = SelectMenuFooterType::RESET_COMPLETE;
    menu->CanSkipLoadAssets = true;
    subMenu_ = PresentChoice<Value>(menu, [this, &choice](Value value) {
      choice = value;
      View().visible = true;
      ReloadVisibleCells();
    });
  }

  void OnSelectReset() override {
    ActiveCost = 0;
    ActiveDeckType = DeckType::UNKNOWN;
    SelectMenuViewController::OnSelectReset();
  }

  MetaCards ownedCards_;
  DeckMenus::Menu subMenu_;
};

// --- Commands

struct DeckCommand {
  Content::Name content;
  const char *deckLabel, *setLabel;
  std::shared_ptr<MovieClip> (*icon)();
};

constexpr DeckCommand DECK_COMMANDS[] = {
    {Content::DECK_CLEAR, "デッキクリア", "デッキセットクリア", DeckMenuIcons::DeckMenuClear},
    {Content::DECK_SAVE, "デッキ倉庫に保存", "デッキ倉庫に保存", DeckMenuIcons::DeckMenuSave},
    {Content::DECK_RESTORE, "デッキ倉庫から読込", "デッキ倉庫から読込", DeckMenuIcons::DeckMenuRestore},
    {Content::DECK_CHANGE_NAME, "デッキ名編集", "デッキセット名編集", DeckMenuIcons::DeckMenuEdit},
    {Content::DECK_RECIPE_CREATE, "デッキIDを発行", "", DeckMenuIcons::DeckMenuDeckIdCreate},
    {Content::DECK_ID_LOAD, "デッキIDを読込", "", DeckMenuIcons::DeckMenuDeckIdLoad}};

// A content that DeckMenuDefinition lists but the table lacks throws while the menu is being
// built. A new command therefore needs a row in the table first.
const DeckCommand& CommandOf(Content::Name content) {
  const auto* command = std::ranges::find(DECK_COMMANDS, content, &DeckCommand::content);
  if (command == std::end(DECK_COMMANDS)) throw std::invalid_argument("No command of a deck's menu.");
  return *command;
}

// Clearing, saving and issuing an ID depend on the deck's own answer. The rest need an editable
// kind; restoring also needs a stock deck, and renaming a deck that is not empty. An empty
// editable deck can thus be restored from the stock but not renamed.
bool IsCommandEnabled(Content::Name content, const CardDeckModel& deck, bool stockDeckExists) {
  const bool isEditable = DeckDefinition::EditableDeck(deck.Kind());
  switch (content) {
    case Content::DECK_CLEAR:
      return DeckRemovableSpeficication::Removable(deck);
    case Content::DECK_SAVE:
      return deck.SavableAsStockDeck();
    case Content::DECK_RESTORE:
      return stockDeckExists && isEditable;
    case Content::DECK_CHANGE_NAME:
      return !deck.IsEmpty() && isEditable;
    case Content::DECK_RECIPE_CREATE:
      return deck.CreatableDeckId();
    default:
      return isEditable;
  }
}

// `isEnabled` is called only while the entries are built, so callers may capture their arguments
// in it by reference. `chosen` is kept by the menu and runs after this has returned, so it may
// not. `isOfSet` selects the labels and the title; the commands follow from `type`.
void PresentCommands(bool isOfSet, DeckMenuType type, const std::function<bool(Content::Name)>& isEnabled,
                     DeckMenuFactory::Chosen chosen) {
  MenuEntries entries;
  for (const Content::Name content : DeckMenuDefinition::Contents(type)) {
    const DeckCommand& command = CommandOf(content);
    entries.push_back(
        std::make_shared<SelectMenuInfo>(SelectMenuInfo{.Title = isOfSet ? command.setLabel : command.deckLabel,
                                                        .ButtonEnabled = isEnabled(content),
                                                        .DestinationContent = content}));
  }
  const auto menu = std::make_shared<SelectMenuViewController>(
      *CameraHelper::ModalLayer(), isOfSet ? "デッキセットメニュー" : "デッキメニュー", entries);
  menu->TitleIconCallback = [entries](int index) {
    return CommandOf(entries.at(static_cast<std::size_t>(index))->DestinationContent).icon();
  };
  menu->CloseCallback = [menu = menu.get()] { menu->Destroy(); };
  // The menu is captured as a plain pointer, since a shared one inside its own callback would be a
  // cycle that keeps it from being freed. It is destroyed before `chosen` runs, so the command
  // starts with this menu already closed.
  menu->SelectMenuCellCallback = [menu = menu.get(), chosen = std::move(chosen)](int, SelectMenuInfo& entry) {
    menu->Destroy();
    chosen(entry.DestinationContent);
  };
  AppViewController::Present(menu);
}

void PresentDeckCommands(DeckMenuType type, const CardDeckModel& deck, bool stockDeckExists,
                         DeckMenuFactory::Chosen chosen) {
  PresentCommands(
      false, type, [&](Content::Name content) { return IsCommandEnabled(content, deck, stockDeckExists); },
      std::move(chosen));
}

}  // namespace

namespace DeckMenus {

// A freed menu yields no pointer, and one that is destroyed but still held elsewhere is not
// destroyed again. An empty Menu or a second call does nothing.
void Close(const Menu& menu) {
  if (const auto open = menu.lock(); open && !open->IsDestroyed()) open->Destroy();
}

Menu PresentBattleDeckKindMenu(std::string title, std::vector<BattleDeckKindMenu> menus, DeckKind selected,
                               Chosen<DeckKind> chosen) {
  std::vector<DeckKind> kinds;
  std::map<DeckKind, std::string> refusals;
  for (const BattleDeckKindMenu& entry : menus) {
    kinds.push_back(entry.DeckKind);
    if (!entry.Usable) refusals[entry.DeckKind] = entry.UnusableReason;
  }
  const auto menu = std::make_shared<ChoiceMenu<DeckKind>>(
      std::move(title), DeckGroupFactory::CreateSelectMenuInfoList(nullptr, kinds, selected), kinds, selected);
  menu->Icon = DeckMenuIcons::DeckKindAt;
  // Refused kinds keep their rows; the keys of the map mark them. Both callbacks copy the map
  // because the menu outlives this call. ShowRefusal relies on IsRefused having been true, as at()
  // throws for a kind without a reason.
  menu->IsRefused = [refusals](DeckKind kind) { return refusals.contains(kind); };
  menu->ShowRefusal = [refusals](DeckKind kind) { AlertsFactory::CreateDeckKindUnavailable(kind, refusals.at(kind)); };
  return PresentChoice(menu, std::move(chosen));
}

Menu PresentDeckGroupMenu(const std::shared_ptr<DeckStore>& store, DeckKind active, Chosen<DeckKind> showRuleDetail,
                          Chosen<DeckKind> chosen) {
  const auto menu = std::make_shared<ChoiceMenu<DeckKind>>("デッキグループ",
                                                           DeckGroupFactory::CreateSelectMenuInfoList(active, *store),
                                                           DeckKindsOrder::ValidAllDeckKinds(*store), active);
  menu->Icon = DeckMenuIcons::DeckKindAt;
  menu->ShowInfo = [menu = menu.get(), store, showRuleDetail = std::move(showRuleDetail)](DeckKind kind) {
    const CardDeckModel::Info info = store->GetDeckKindInfo(kind);
    if (!info) return;
    // `kind` is the one whose rule was opened, which need not be the one checked. Its detail is
    // told first, then the menu is completed with what is checked. The alert may outlast the menu,
    // whose plain pointer is used here, hence WhileAlive.
    const auto answered = [menu, kind, showRuleDetail](const CanvasAlert& alert, int) {
      if (!alert.IsSelectPositive()) return;
      showRuleDetail(kind);
      // Called through a copy, so the function stays alive while it runs even if completing the
      // menu discards the original.
      if (const auto complete = menu->CompleteCallback) complete();
    };
    AlertsFactory::CreateDeckKindRule(*info, true, menu->WhileAlive(answered));
  };
  return PresentChoice(menu, std::move(chosen));
}

Menu PresentDeckSelectMenu(const CardDeckListModel& list, int activeIndex, Chosen<int> chosen) {
  MenuEntries entries;
  std::vector<int> indexes;
  for (int index = 0; index < list.DeckCount(); ++index) {
    entries.push_back(RadioButtonInfo(list.DeckAtIndex(index)->DeckName(), index == activeIndex));
    indexes.push_back(index);
  }
  const auto menu = std::make_shared<ChoiceMenu<int>>("選択", entries, indexes, activeIndex);
  // The icons are asked for after this call, when the borrowed `list` may be gone, so the callback
  // keeps its own copy of the decks. The index counts from 0.
  menu->Icon = [decks = list.AllDecks()](int index) {
    return DeckMenuIcons::DeckAt(decks.at(static_cast<std::size_t>(index)).get());
  };
  return PresentChoice(menu, std::move(chosen));
}

Menu PresentDeckAssistMenu(int cost, DeckType type, MetaCards ownedCards, Chosen<int, DeckType> chosen) {
  const auto menu = std::make_shared<DeckAssistTopMenuViewController>(cost, type, std::move(ownedCards));
  // A submenu changes only the fields of this menu; the caller hears of both values together, once
  // the top menu is completed.
  menu->CompleteCallback = [menu = menu.get(), chosen = std::move(chosen)] {
    menu->Destroy();
    chosen(menu->ActiveCost, menu->ActiveDeckType);
  };
  AppViewController::Present(menu);
  return menu;
}

Menu PresentRecommendCostMenu(std::vector<int> costs, int active, int maxCost, Chosen<int> chosen) {
  return PresentChoice(MakeCostMenu("デッキコスト", std::move(costs), active, maxCost), std::move(chosen));
}

Menu PresentRecommendTypeMenu(std::vector<DeckType> types, DeckType active, const MetaCards& ownedCards,
                              Chosen<DeckType> chosen) {
  return PresentChoice(MakeTypeMenu("デッキ属性", std::move(types), active, ownedCards), std::move(chosen));
}

Menu PresentStockDeckSortMenu(StockDeckSort active, Chosen<StockDeckSort> chosen) {
  using enum StockDeckSort;
  const std::vector sorts{SAVE_DATE, FAVORITE, TRIBE, LEADER, SAVED_GROUP, ALPHABET};
  MenuEntries entries;
  for (const StockDeckSort sort : sorts)
    entries.push_back(RadioButtonInfo(StockDeckDefinition::GetName(sort), sort == active));
  const auto menu = std::make_shared<ChoiceMenu<StockDeckSort>>("並び順", entries, sorts, active);
  menu->Icon = [](StockDeckSort sort) {
    // Indexed by the value of the enumeration and not by the row, so the icons must stand in the
    // order in which StockDeckSort numbers its values. A value beyond the last icon throws.
    constexpr std::array ICONS{DeckMenuIcons::SaveDate, DeckMenuIcons::Favorite,   DeckMenuIcons::Tribe,
                               DeckMenuIcons::Leader,   DeckMenuIcons::SavedGroup, DeckMenuIcons::Alphabet};
    return ICONS.at(static_cast<std::size_t>(sort))();
  };
  return PresentChoice(menu, std::move(chosen));
}

std::string DescribeDeckType(DeckType type, const MetaCards& ownedCards) {
  using enum DeckTypeDisableReason;
  constexpr std::pair<DeckTypeDisableReason, const char*> TRIBES[] = {
      {SHORT_GOD, "神駒"}, {SHORT_DEMON, "魔駒"}, {SHORT_DRAGON, "竜駒"}};
  const auto reasons = DeckTypeSpecification::GetDeckTypeDisableReasons(type, ownedCards);
  std::string lacking;
  // The words follow the order of TRIBES, not that of the reasons: SHORT_DRAGON and SHORT_GOD
  // together give "神駒・竜駒". Other reasons add nothing, and without a word from the table the
  // description is returned alone.
  for (const auto& [reason, word] : TRIBES) {
    if (std::ranges::count(reasons, reason) > 0) lacking += (lacking.empty() ? "" : "・") + std::string(word);
  }
  const std::string description(DeckDefinition::Description(type));
  if (lacking.empty()) return description;
  return description + lacking +
         (type == DeckType::DECK ? "を4体以上所持していないため選択できません。"
                                 : "を10体以上所持していないため、選択できません。");
}

}  // namespace DeckMenus

namespace DeckMenuFactory {

void Deck(const CardDeckModel& deck, bool stockDeckExists, Chosen chosen) {
  PresentDeckCommands(DeckMenuType::DECK, deck, stockDeckExists, std::move(chosen));
}

// Passing false for the stock keeps DECK_RESTORE disabled in this menu, and likewise in that of
// the database.
void StockDeck(const CardDeckModel& deck, Chosen chosen) {
  PresentDeckCommands(DeckMenuType::STOCK_DECK, deck, false, std::move(chosen));
}

void DeckDatabase(const CardDeckModel& deck, Chosen chosen) {
  PresentDeckCommands(DeckMenuType::DATABASE, deck, false, std::move(chosen));
}

void StockDeckSet(Chosen chosen) {
  PresentCommands(
      true, DeckMenuType::STOCK_DECK, [](Content::Name) { return true; }, std::move(chosen));
}

// Restoring depends on the stock alone, so it stays possible for an empty list. The other commands
// need a list that is not empty.
void DeckGroup(const CardDeckListModel& list, bool stockDeckExists, Chosen chosen) {
  const auto isEnabled = [&](Content::Name content) {
    return content == Content::DECK_RESTORE ? stockDeckExists : !list.IsEmpty();
  };
  PresentCommands(true, DeckMenuType::DECK_GROUP, isEnabled, std::move(chosen));
}

}  // namespace DeckMenuFactory
}  // namespace game
