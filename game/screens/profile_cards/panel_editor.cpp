// The editor of what a profile card's panel tells. Each tap on a fact is one request; the card above shows the answer.
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/definitions/app/screens/profile.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {
namespace {

using Key = ProfileCardPanelItemKey;
using Verdict = ProfileCardPanel::Verdict;

// One fact with its check box and its value. The cell keeps no state of its own: Show writes every
// part again on each call, because the table reuses cells for other facts.
struct FactCell : Component, ITableViewContent {
  static constexpr Vector2 SIZE{966, 112};

  SceneObject& ContentSceneObject() const override { return Object(); }

  // A fact with choices shows its text on a button that opens the menu, one without shows it as a
  // plain value. `told` formats the item for both.
  void Show(const ProfileCardPanelItem& item, bool isSelected, bool isChoice, const std::function<void()>& check,
            const std::function<void()>& choose) {
    const PanelItemDTO told = PanelItemDTO::Of(item);
    const bool isTag = item.Key == Key::TAG;
    NodeAt(Object(), "Plate/CheckBox/Mark").SetActive(isSelected);
    NodeAt<CanvasText>(Object(), "Plate/Title").text = told.Title();
    NodeAt(Object(), "Plate/Value").SetActive(!isChoice);
    NodeAt(Object(), "Plate/Choice").SetActive(isChoice);
    CanvasText& text = NodeAt<CanvasText>(Object(), isChoice ? "Plate/Choice/Text" : "Plate/Value/Text");
    // The text is shown as it stands, so characters that look like markup are not taken for it.
    text.isRich = false;
    text.text = isTag ? "" : told.Description;
    // A null tag is passed for other facts, or a reused cell would still show the tags of the one
    // before. For a tag fact the text is emptied instead.
    NodeAt<TagLabel>(Object(), "Plate/Value/Tag1").UpdateTag(isTag ? told.GetTagAt(0) : nullptr, 15, 38);
    NodeAt<TagLabel>(Object(), "Plate/Value/Tag2").UpdateTag(isTag ? told.GetTagAt(1) : nullptr, 15, 38);
    const auto onTap = [this](const char* button, const std::function<void()>& action) {
      // The action is copied into the handler: the reference ends with this call, the button is
      // tapped later. Assigning also drops the handler of the fact shown before.
      NodeAt<Button>(Object(), button).onClick = [action] {
        AudioManager::PlayAudioEvent(SE::TAP_SELECT());
        action();
      };
    };
    onTap("Plate", check);
    onTap("Plate/Choice", choose);
  }
};

// Edits the panel of the card at index_. A tap leads through OnCheck or OnChoose to Select, which
// validates, and on to Send, which stores the result on the server and then in the panel, the card
// list and the user. The checks compute new selections without storing them; only Send does that,
// so a refused or failed change leaves the screen as it was.
class ProfileCardPanelEditViewController : public AppViewController {
 public:
  ProfileCardPanelEditViewController(DisplayObjectContainer& container, std::shared_ptr<ProfileCardList> cards,
                                     int index)
      : AppViewController(container, Content::PROFILE_CARD_PANEL_EDIT, "パネル編集",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_CARD}),
        cards_(std::move(cards)),
        index_(index) {}

 private:
  Task<> Enter() override {
    // First of all, since the table and the check for lost choices read panel_ without asking
    // whether it is there.
    panel_ = co_await ProfileCardRepository::GetPanel(index_);
    const ObjectRef view = co_await LoadTemplate("canvas/profile_card_panel_edit", "ProfileCardPanelEditView");
    ShowCanvas(*view, CameraHelper::Canvas_Camera_9());
    card_ = co_await ProfileCardView::Create(&NodeAt(*view, "Safe/Sheet/Card"));
    AddTable(*view);
    ShowCard();
    // Run by itself, so entering does not wait for the player to answer the alerts, and a failure
    // to send keeps the screen open.
    Run(ReplaceLostChoices(), OnFailure::STAY);
  }

  void AddTable(SceneObject& view) {
    SceneObject& cellTemplate = NodeAt(view, "Templates/Fact");
    // The template may already carry the component, so it is added only if it is lacking. It must
    // be there before the cell is registered.
    cellTemplate.GetOrAddComponent<FactCell>();
    table_ = &NodeAt(view, "Safe/Sheet/SectionTableView").AddComponent<CanvasSectionTableView>();
    table_->Init(12, 20);
    // Centres the cell on a width of 1024: (1024 - 966) / 2 leaves 29 on either side.
    table_->StartX = (1024 - FactCell::SIZE.x) / 2;
    table_->RegisterCell<FactCell>(cellTemplate);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(panel_->AllPanelItems().size()); };
    table_->DelegateCellSize = [](IndexPath) { return FactCell::SIZE; };
    table_->DelegateCell = [this](IndexPath path) {
      auto* cell = table_->ReuseCell<FactCell>(path);
      if (!cell) cell = table_->CreateCell<FactCell>(path);
      const ProfileCardPanelItem& item = panel_->AllPanelItems().at(static_cast<std::size_t>(path.Index));
      // The callbacks keep the key and not the item, which is a reference into the panel and may
      // not outlast a change of it.
      const Key key = item.Key;
      cell->Show(
          item, panel_->FindSelection(key) != nullptr, panel_->GetChoices(key) != nullptr,
          [this, key] { OnCheck(key); }, [this, key] { OnChoose(key); });
      return cell;
    };
    table_->UpdateVisibleCells();
  }

  void ShowCard() {
    // Reads the card from the list, so the list has to be changed before this is called. Nothing
    // happens while there is no card view.
    if (card_) card_->UpdateCard(ProfileCardView::LookOf(*cards_->Find(index_), UserManager::Instance().User()));
  }

  // A selected fact is unchecked, even if it has choices. One that is not selected opens its menu
  // if it has choices, or else is checked straight away with an empty choice id.
  void OnCheck(Key key) {
    if (panel_->FindSelection(key)) return Select(panel_->Uncheck(key));
    if (panel_->GetChoices(key)) return OnChoose(key);
    Select(panel_->Check(key, ""));
  }

  void OnChoose(Key key) {
    const ProfileCardPanelItemSelection* selected = panel_->FindSelection(key);
    // Needs a fact with choices. OnCheck tests for them first, and the cell shows its choice
    // button only for such facts.
    const auto& choices = *panel_->GetChoices(key);
    // Tries the limit with an empty choice before the menu opens, so the player does not choose
    // something only to be refused.
    if (!MayBe(ProfileCardPanel::ValidateLimitSelections(panel_->Check(key, "")))) return;
    std::vector<std::string> ids;
    for (const ProfileCardPanelItemChoice& choice : choices) ids.push_back(choice.Id);
    const auto nameOf = [&](const std::string& id) {
      const auto& choice = *std::ranges::find(choices, id, &ProfileCardPanelItemChoice::Id);
      // The value is formatted just as in the cell, so the menu and the list call a choice by the
      // same name.
      return PanelItemDTO::Of({key, choice.Value}).Description;
    };
    // The title may hold line breaks meant for the cell; the menu wants it on one line. Without a
    // selection an empty id is passed as the current one.
    PresentKeyMenu(Replace(std::string(ProfileCardDefinition::Title(key)), "\n", ""), ids,
                   selected ? selected->ChoiceId : "", nameOf, nullptr,
                   WhileAlive([this, key](const std::string& id) { Select(panel_->Check(key, id)); }));
  }

  // Tells why not.
  static bool MayBe(Verdict verdict) {
    constexpr const char* title = "パネル設定";
    if (verdict == Verdict::TOO_SHORT) Alert::Create(title, "最低1個、選択してください。");
    if (verdict == Verdict::TOO_MANY)
      Alert::Create(title, "表示設定できるのは" + NumberText(ProfileCardPanelItem::MOST) + "個までです。");
    return verdict == Verdict::OK;
  }

  void Select(ProfileCardPanel::Selections selections) {
    // Checked here once more on the full selections, since unchecking can leave too few; a refusal
    // sends nothing.
    if (MayBe(panel_->ValidateSelections(selections))) Run(Send(std::move(selections)), OnFailure::STAY);
  }

  Task<> Send(ProfileCardPanel::Selections selections) {
    const InputLock lock;
    // The server comes first. If it fails, the exception skips all that follows, and panel, list
    // and card still agree with each other.
    co_await ProfileCardRepository::SetPanel(index_, selections);
    // SetSelections stores the choice in the panel and gives the items for the card, so both
    // change in one step.
    cards_->SetProfileCard(index_, cards_->Find(index_)->WithItems(panel_->SetSelections(selections)));
    // The user gets the main card of the list, whichever card was edited here.
    UserManager::Instance().ChangeProfileCard(cards_->Main());
    ShowCard();
    table_->UpdateVisibleCells();
  }

  // The server no longer has what was chosen: the first choice stands there now.
  Task<> ReplaceLostChoices() {
    if (panel_->GetDeletedChoiceItemKeys().empty()) co_return;
    // Loops over a copy, because each alert waits for the player and the panel may change in the
    // meantime.
    for (const Key key : std::vector(panel_->GetDeletedChoiceItemKeys())) {
      const std::string title = Replace(std::string(ProfileCardDefinition::Title(key)), "\n", "");
      co_await Alert::Create(std::nullopt, "「" + title + "」で選択していた項目が削除されました。選び直して下さい。")
          .WaitUntilSelected();
    }
    // One request after the last alert, however many choices were lost, makes the replacements
    // lasting and redraws card and cells.
    co_await Send(panel_->GetSelections());
  }

  // Shared with the screen that opened this one, which so sees the changed card.
  std::shared_ptr<ProfileCardList> cards_;
  int index_;
  // Empty until Enter has loaded it.
  std::optional<ProfileCardPanel> panel_;
  Handle<CanvasSectionTableView> table_;
  Handle<ProfileCardView> card_;
};

}  // namespace

ScreenPtr MakePanelEditor(DisplayObjectContainer& container, std::shared_ptr<ProfileCardList> cards, int index) {
  return std::make_shared<ProfileCardPanelEditViewController>(container, std::move(cards), index);
}

}  // namespace game
