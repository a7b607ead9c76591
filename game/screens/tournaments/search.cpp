// The form with which a player looks for tournaments: by an id, or by conditions, which he finds again as he left them.
#include <array>

#include "engine/base/number_text.h"
#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/screens/tournaments/create/inputs.h"
#include "game/screens/tournaments/create/option_menus.h"
#include "game/screens/tournaments/custom_battle_screen.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Pulldown = CustomBattleCreatePulldownView;

// Shown for a condition that does not narrow the search: a duration of 0, no known concept, or no
// choice about joining late.
constexpr const char* ANY = "指定なし";

// Kept in LoopState and not in the controller, so that the conditions outlive a single form.
struct SearchConditions {
  CustomBattleInput input;
};

// The values serve as indexes into PULLDOWNS and pulldowns_, and CONDITIONS, being last, is their
// number. A new condition goes before it and needs a clip name at the same position, a text in
// Update and a case in Change.
enum Condition {
  BET_TYPE,
  BATTLE_DURATION,
  MIN_USERS,
  MAX_USERS,
  MIN_COST,
  MAX_COST,
  DECK_TYPES,
  DECK_KIND,
  CONCEPT,
  CARD_LIMITATION,
  ENTRY_REMAIN,
  ALLOW_JOIN,
  CONDITIONS
};

// In the order of Condition: MIN_COST is 4 and finds "deckcostmin_pulldown_mc". A name missing at
// the end would compile and leave a null pointer.
constexpr const char* PULLDOWNS[CONDITIONS] = {
    "type_pulldown_mc",        "battleduration_pulldown_mc", "usernummin_pulldown_mc",  "usernummax_pulldown_mc",
    "deckcostmin_pulldown_mc", "deckcostmax_pulldown_mc",    "decktype_pulldown_mc",    "deckkind_pulldown_mc",
    "concept_pulldown_mc",     "bancard_pulldown_mc",        "entryremain_pulldown_mc", "allowJoinAfterStart_mc"};

// Shows the conditions and reports taps, but does not store the conditions itself. Only the two
// typed texts and the bonus tick live here until the controller reads them.
class CustomBattleSearchView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void()> searchId, searchDetail;
    std::function<void(Condition)> change;
  };

  explicit CustomBattleSearchView(const Actions& actions) : AppDisplayObjectContainer(DetailClip("SearchView")) {
    using Kind = CustomBattleInputView::Kind;
    id_ = AddInput("id_input_mc", Kind::ID);
    name_ = AddInput("name_input_mc", Kind::NAME);
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "id_search_btn"), actions.searchId));
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "other_search_btn"), actions.searchDetail));
    for (int i = 0; i < CONDITIONS; ++i) {
      // The function and the index are copied into each closure. The actions are only a reference
      // to the caller's object, and i goes on counting after the closure is made.
      const auto change = [change = actions.change, i] { change(static_cast<Condition>(i)); };
      pulldowns_[static_cast<std::size_t>(i)] =
          Asset()->AddChild(AddDestroyableItem(std::make_shared<Pulldown>(AsMovieClip(Asset(), PULLDOWNS[i]), change)));
    }
    // The clip's frame is the state of the tick itself: 1 is off and 2 is on. A tap flips it
    // without telling the controller, which has to ask IsBonus.
    bonus_ = AsMovieClip(Asset(), "bonus_check_mc");
    const auto check = AddDestroyableItem(
        ChromeParts::ButtonOn(*bonus_, [this] { bonus_->gotoAndStop(bonus_->currentFrame() == 1 ? 2 : 1); }));
    check->PressedColor = UIButtonColor::DEFAULT_COLOR;
  }

  std::string Id() const { return id_->Text(); }
  std::string Name() const { return name_->Text(); }
  bool IsBonus() const { return bonus_->currentFrame() == 2; }

  // Kept apart from Update, so that redrawing after a menu's answer does not overwrite what the
  // player has typed.
  void SetTexts(const std::string& id, const std::string& name) {
    id_->SetText(id);
    name_->SetText(name);
  }

  void Update(const CustomBattleInput& input, const CustomBattleInfoModel& info) {
    const auto say = [this](Condition condition, std::string_view text) { At(condition).SetText(text); };
    // Null when the id belongs to none of the concepts in info, and the pulldown then shows ANY.
    const CustomBattleConceptModel* concept_ = info.GetConceptById(input.ConceptId);
    // Has three states: unset shows ANY, true shows that joining after the start is allowed, and
    // false that it is not.
    const auto& late = input.AllowJoinAfterStart;
    say(BET_TYPE, CustomBattleDefinition::GetTypeName(input.BetType));
    say(BATTLE_DURATION, input.BattleDuration == 0 ? ANY : CustomBattleMenus::MinutesText(input.BattleDuration));
    say(MIN_USERS, NumberText(input.MinUserNum));
    say(MAX_USERS, NumberText(input.MaxUserNum));
    say(MIN_COST, NumberText(input.MinDeckCost));
    say(MAX_COST, NumberText(input.MaxDeckCost));
    At(DECK_TYPES).SetDeckTypes(input.DeckTypes);
    say(DECK_KIND, DeckDefinition::Name(input.DeckKind));
    say(CONCEPT, concept_ ? concept_->Name : ANY);
    say(CARD_LIMITATION, CustomBattleDefinition::GetTypeName(input.CardLimitation));
    // A band from 10 to 60 reads "10〜60分".
    say(ENTRY_REMAIN,
        NumberText(input.EntryRemainMinutes.Lower) + "〜" + NumberText(input.EntryRemainMinutes.Upper) + "分");
    say(ALLOW_JOIN, !late ? ANY : *late ? "可" : "不可");
    // Overwrites the player's tick with the stored one. Whoever wants to keep a tap must copy
    // IsBonus into the input before calling Update.
    bonus_->gotoAndStop(input.IsBonus ? 2 : 1);
  }

  // The keyboards are closed while both inputs still exist, before the base class tears the view
  // down.
  void Destroy() override {
    id_->CloseKeyboard();
    name_->CloseKeyboard();
    AppDisplayObjectContainer::Destroy();
  }

 private:
  std::shared_ptr<CustomBattleInputView> AddInput(const char* clip, CustomBattleInputView::Kind kind) {
    return Asset()->AddChild(
        AddDestroyableItem(std::make_shared<CustomBattleInputView>(AsMovieClip(Asset(), clip), kind)));
  }
  // The index is not checked, so CONDITIONS itself must not be passed.
  Pulldown& At(Condition condition) const { return *pulldowns_[condition]; }

  std::shared_ptr<CustomBattleInputView> id_, name_;
  std::array<std::shared_ptr<Pulldown>, CONDITIONS> pulldowns_;
  std::shared_ptr<MovieClip> bonus_;
};

class CustomBattleSearchViewController : public AbstractCustomBattleViewController {
 public:
  CustomBattleSearchViewController(DisplayObjectContainer& container, CustomBattleInfoPtr info,
                                   CustomBattleReservations reservations)
      : AbstractCustomBattleViewController(container, game::Content::CUSTOM_BATTLE_SEARCH, "探す"),
        info_(std::move(info)),
        reservations_(std::move(reservations)) {
    // A new search screen starts without id and name, while the other conditions stay from the
    // last search. RemoveViews and CreateScrollContentView still carry both texts over when the
    // same screen is rebuilt.
    Input().BattleId.clear();
    Input().Name.clear();
    // The concept kept from an earlier search may be missing from the present info, and is then
    // dropped. This reads info_, because the parameter has already been moved from.
    if (!info_->GetConceptById(Input().ConceptId)) Input().ConceptId = {};
  }

 private:
  // Returns the stored object itself, so writing through it changes what the next form shows.
  static CustomBattleInput& Input() { return LoopState<SearchConditions>().input; }

  Task<> Enter() override {
    co_await LoadSwfBundles(TOURNAMENT_ARTWORK);
    co_await reservations_->RetrieveReservationList();
    AddScrollView();
    // Added after the scroll view but at index 0, which puts the paper behind it.
    paper_ = View().AddChildAt(std::make_shared<PaperBackgroundView>(LayoutUtils::STAGE_W, LayoutUtils::STAGE_H), 0);
  }

  std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() override {
    CustomBattleSearchView::Actions actions;
    actions.searchId = [this] { SearchId(); };
    actions.searchDetail = [this] { ShowFound(CustomBattleSearchType::SEARCH); };
    actions.change = [this](Condition condition) { Change(condition); };
    form_ = std::make_shared<CustomBattleSearchView>(actions);
    // Together with Update this restores what ReadForm saved when the previous form was removed.
    form_->SetTexts(Input().BattleId, Input().Name);
    form_->Update(Input(), *info_);
    return form_;
  }

  void RemoveViews() override {
    // The texts and the tick exist only in the form, so they are saved before it is let go. Enter
    // may not have built a form yet, hence the check.
    if (form_) ReadForm();
    form_ = nullptr;
    EndView(paper_);
    AbstractCustomBattleViewController::RemoveViews();
  }

  float GetScrollTopPadding() const override { return AbstractCustomBattleViewController::GetScrollTopPadding() + 35; }

  // An empty id stops here with an alert. The search by conditions has no such check and goes
  // through with an empty name.
  void SearchId() {
    if (form_->Id().empty()) {
      Alert::Create(std::nullopt, "大会IDが入力されていません。");
      return;
    }
    ShowFound(CustomBattleSearchType::ID);
  }

  // Needs a form. RemoveViews checks for one, and the search actions are called from the form
  // itself.
  void ReadForm() {
    Input().BattleId = form_->Id();
    Input().Name = form_->Name();
    Input().IsBonus = form_->IsBonus();
  }

  void ShowFound(CustomBattleSearchType type) {
    // Without this the list would be searched with the texts and the tick of the last reading, not
    // with what the form shows now.
    ReadForm();
    Push(MakeCustomBattleSearchList(Container(), info_->BattleArea->AllBoardDetailList, type, Input(), reservations_));
  }

  // --- The conditions

  // What takes the menu's answer over, and then shows it.
  template <class Set>
  auto Then(Set set) {
    // The setter is copied into the callback, because the menu answers after Change has returned.
    // The generic parameter lets one wrapper serve the different types of answer, from a plain
    // number to a list of deck types.
    return WhileAlive([this, set](const auto& value) {
      set(Input(), value);
      Input().IsBonus = form_ && form_->IsBonus();
      if (form_) form_->Update(Input(), *info_);
    });
  }

  // Opens the menu for one condition with its present value and returns. The choice arrives later
  // through Then, which stores it and redraws the whole form.
  void Change(Condition condition) {
    using namespace CustomBattleMenus;
    using In = CustomBattleInput;
    const In& input = Input();
    // Copies a fixed list into a vector, without its zeros unless asked to keep them: {0, 10, 20}
    // becomes {10, 20}. The least number of users may be 0, the greatest may not.
    const auto listOf = [](const auto& values, bool withZero) {
      std::vector<int> list(values.begin(), values.end());
      if (!withZero) std::erase(list, 0);
      return list;
    };
    switch (condition) {
      case BET_TYPE:
        return PresentBetType(input.BetType, Then([](In& in, auto type) { in.BetType = type; }));
      case BATTLE_DURATION: {
        std::vector<int> minutes = listOf(In::BATTLE_DURATIONS, true);
        // Puts 0 in front as the choice for any duration. Update shows that value as ANY.
        minutes.insert(minutes.begin(), 0);
        return PresentBattleDuration(minutes, input.BattleDuration,
                                     Then([](In& in, int value) { in.BattleDuration = value; }));
      }
      case MIN_USERS:
        // The bounds for users and deck cost go through setters of the input, where other
        // conditions are assigned directly. As Then redraws every pulldown, a change that a setter
        // makes to the other bound would show as well.
        return PresentUserNum(listOf(In::CURRENT_USER_NUM, true), input.MinUserNum,
                              Then([](In& in, int value) { in.SetMinCurrentUser(value); }));
      case MAX_USERS:
        return PresentUserNum(listOf(In::CURRENT_USER_NUM, false), input.MaxUserNum,
                              Then([](In& in, int value) { in.SetMaxCurrentUser(value); }));
      case MIN_COST:
        return PresentDeckCost(std::nullopt, input.MinDeckCost,
                               Then([](In& in, int value) { in.SetMinDeckCost(value); }));
      case MAX_COST:
        return PresentDeckCost(std::nullopt, input.MaxDeckCost,
                               Then([](In& in, int value) { in.SetMaxDeckCost(value); }));
      case DECK_TYPES:
        return PresentDeckTypes(input.DeckTypes, Then([](In& in, const auto& types) { in.DeckTypes = types; }));
      case DECK_KIND:
        return PresentDeckKind(false, GloryModeMaintenance::Message(APIClock::Now(), info_->GloryModeStatus.Message),
                               {In::DECK_KIND_LIST.begin(), In::DECK_KIND_LIST.end()}, input.DeckKind,
                               Then([](In& in, DeckKind kind) { in.DeckKind = kind; }));
      case CONCEPT:
        return PresentConcept(info_->Concepts, input.ConceptId,
                              Then([](In& in, const auto& id) { in.ConceptId = id; }));
      case CARD_LIMITATION:
        return PresentCardLimitation(input.CardLimitation, Then([](In& in, auto value) { in.CardLimitation = value; }));
      case ENTRY_REMAIN:
        return PresentEntryRemain(input.EntryRemainMinutes,
                                  Then([](In& in, auto band) { in.EntryRemainMinutes = band; }));
      case ALLOW_JOIN:
        return PresentAllowJoinAfterStart(input.AllowJoinAfterStart,
                                          Then([](In& in, auto value) { in.AllowJoinAfterStart = value; }));
      // Only the count and not a condition, listed so that the switch names every enumerator.
      case CONDITIONS:
        break;
    }
  }

  const CustomBattleInfoPtr info_;
  const CustomBattleReservations reservations_;
  // Null before the first build and after RemoveViews. A menu's answer can arrive in that state,
  // so Then tests it before redrawing.
  std::shared_ptr<CustomBattleSearchView> form_;
  std::shared_ptr<PaperBackgroundView> paper_;
};

}  // namespace

ScreenPtr MakeCustomBattleSearch(DisplayObjectContainer& container, CustomBattleInfoPtr info,
                                 CustomBattleReservations reservations) {
  return std::make_shared<CustomBattleSearchViewController>(container, std::move(info), std::move(reservations));
}

}  // namespace game
