// The editor of a profile card. Every choice is sent at once; the card shows what the server has accepted.
#include "game/definitions/app/screens/profile.h"
#include "game/screens/profile_cards/card_editor_view.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/screens/profile_cards/card_wardrobe.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/profile_card_changes.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/user_manager.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/profile_cards/item_details.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

namespace Icons = SelectMenuIconFactory;

// Connects three objects: wardrobe_ says which parts are listed and in what order, view_ draws
// them, and changes_ knows what is worn and sends each choice. The view's commands alter wardrobe_
// or changes_ and then ask the view to redraw. The card itself is redrawn by ShowCard, once on
// entry and then whenever changes_ reports an answer.
class ProfileCardCardEditViewController : public AppViewController {
 public:
  ProfileCardCardEditViewController(DisplayObjectContainer& container, std::shared_ptr<ProfileCardChanges> changes)
      : AppViewController(container, Content::PROFILE_CARD_CARD_EDIT, "プロフィールカード編集",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_CARD}),
        changes_(std::move(changes)) {}

  void Destroy() override {
    // The page below shares changes_ and keeps it after the editor has closed. A late answer must
    // not call into a destroyed controller; the page asks for an untold failure itself.
    changes_->Answered = nullptr;
    changes_->Failed = nullptr;
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    const ProfileCardItemList items = co_await ProfileCardRepository::GetAllItems();
    // Made before the view, whose SetUp keeps a pointer to it.
    wardrobe_ = std::make_unique<ProfileCardWardrobe>(items, ProfileCardModelGenerator::Instance());

    const ObjectRef view = co_await LoadTemplate("canvas/profile_card_edit", "ProfileCardEditView");
    ShowCanvas(*view, CameraHelper::Canvas_Camera_9());
    view_ = &view->AddComponent<ProfileCardEditView>();
    // The view asks this for each cell it draws, so a mark follows the state of changes_ at that
    // moment and isn't stored anywhere.
    view_->SetUp(*wardrobe_, Commands(), [this](const std::string& itemId, int grade) {
      return changes_->Wears(wardrobe_->Category(), itemId, grade);
    });
    card_ = co_await ProfileCardView::Create(&view_->CardPlace());
    // Without a card the list still works; the later uses of card_ test it too.
    if (card_) {
      card_->LetCharaBeMoved([this] { view_->ShowHint(false); },
                             [this](Vector2 place, float size) { changes_->PlaceChara(place.x, place.y, size); });
    }
    changes_->Answered = WhileAlive([this] { ShowCard(); });
    // The marks are drawn again at once, since they were set before the server had answered. The
    // follow-up of the notice then fetches the state anew.
    changes_->Failed = WhileAlive([this](const std::exception_ptr& failure) {
      view_->ShowMarks();
      ShowFailure(failure, WhileAlive([this] { Run(AskAnew(), OnFailure::STAY); }));
    });
    ShowCard();
    ShowCategory();
  }

  Task<> AskAnew() {
    // Held until the coroutine ends, so no choice can be made between asking for the state and
    // drawing its marks.
    const InputLock lock;
    co_await changes_->AskAnew();
    view_->ShowMarks();
  }

  ProfileCardEditView::Commands Commands() {
    // The wardrobe is brought up to date before the view reads it; the other way round, the list
    // from before the change would be drawn.
    const auto refresh = [this] {
      wardrobe_->Refresh();
      view_->ShowWardrobe();
    };
    return {.chooseCategory = [this] { ChooseCategory(); },
            .sort = [this, refresh] { ChooseSort(refresh); },
            .filter = [this, refresh] { menus_.OpenFilter(wardrobe_->Filter(), WhileAlive(refresh)); },
            .toggleMaxGrade =
                [this, refresh] {
                  wardrobe_->IsOnlyMaxGrade = !wardrobe_->IsOnlyMaxGrade;
                  refresh();
                },
            .search =
                [this, refresh](const std::string& text) {
                  wardrobe_->SearchText = text;
                  refresh();
                },
            .choose = [this](int index, bool isLongTouch) { isLongTouch ? ShowDetail(index) : Wear(index); }};
  }

  // The marks stay: he has set them, and his finger may lie on one of the parts.
  void ShowCard() {
    if (card_) card_->UpdateCard(ProfileCardView::LookOf(*changes_->Look(), UserManager::Instance().User()));
  }

  // The figure can be moved, and the hint about it appears, just while characters are the chosen
  // kind.
  void ShowCategory() {
    if (card_) card_->SetCharaMovable(wardrobe_->IsChara());
    view_->ShowHint(wardrobe_->IsChara());
    view_->ShowWardrobe();
  }

  void ChooseCategory() {
    PresentKeyMenu(
        "変更するパーツ", ProfileCardDefinition::AllItemCategories, wardrobe_->Category(),
        [](ProfileCardItemCategory category) { return ProfileCardDefinition::GetName(category); },
        Icons::ProfileCardParts, WhileAlive([this](ProfileCardItemCategory category) {
          // No Refresh here, unlike sorting and filtering: ShowCategory reads the lists right
          // away, so SetCategory must leave them matching the new kind.
          wardrobe_->SetCategory(category);
          ShowCategory();
        }));
  }

  void ChooseSort(const std::function<void()>& refresh) {
    // Characters and skins have sorts of different types, so this is generic. The sort is captured
    // by reference because it belongs to wardrobe_, which lives as long as the controller; refresh
    // is copied, as the menu answers after this call has returned.
    const auto open = [&](auto& sort, auto iconOf) {
      const auto nameOf = [](auto key) { return ProfileCardDefinition::GetName(key); };
      PresentKeyMenu("並び替え", sort.List, sort.CurrentSort(), nameOf, iconOf, WhileAlive([&sort, refresh](auto key) {
                       sort.SetCurrentSort(key);
                       refresh();
                     }));
    };
    if (wardrobe_->IsChara()) return open(wardrobe_->CharaSort(), Icons::ProfileCardCharaSortParts);
    open(wardrobe_->SkinSort(), Icons::ProfileCardSkinSortParts);
  }

  // The index counts within the shown list, the same one from which the view fills its cells. An
  // index outside it, such as one from an outdated list, makes at() throw.
  void Wear(int index) {
    const auto place = static_cast<std::size_t>(index);
    if (wardrobe_->IsChara()) {
      const std::string& cardId = wardrobe_->ShownCharas().at(place).Id;
      // Choosing what is already worn sends nothing. Characters have no grade, so 0 is passed here
      // and in the view's own question.
      if (changes_->Wears(wardrobe_->Category(), cardId, 0)) return;
      view_->ShowHint(true);
      changes_->WearChara(cardId);
    } else {
      const ProfileCardPossessionSkinDTO& skin = wardrobe_->ShownSkins().at(place);
      if (changes_->Wears(wardrobe_->Category(), skin.Id, skin.Grade)) return;
      // An entry without an Id stands for wearing nothing and goes out as nullopt; a part at grade
      // 2 goes out with its Id and 2.
      changes_->Wear(wardrobe_->Category(),
                     skin.Id.empty() ? std::nullopt : std::optional(ProfileCardSkin{skin.Id, skin.Grade}));
    }
    // The marks change at once, ahead of the server; the card waits for Answered.
    view_->ShowMarks();
  }

  void ShowDetail(int index) {
    const auto place = static_cast<std::size_t>(index);
    if (wardrobe_->IsChara()) return PresentItemDetail(wardrobe_->DetailOfChara(wardrobe_->ShownCharas().at(place).Id));
    const std::string& itemId = wardrobe_->ShownSkins().at(place).Id;
    // The entry for wearing nothing has no details, so a long touch on it does nothing.
    if (!itemId.empty()) PresentItemDetail(wardrobe_->DetailOfSkin(itemId), FirstGrade::REACHED);
  }

  std::shared_ptr<ProfileCardChanges> changes_;
  CardListMenus menus_;
  // On the heap and made once per Enter, so the address that the view keeps stays valid while
  // parts are sorted and filtered.
  std::unique_ptr<ProfileCardWardrobe> wardrobe_;
  Handle<ProfileCardEditView> view_;
  Handle<ProfileCardView> card_;
};

}  // namespace

ScreenPtr MakeCardEditor(DisplayObjectContainer& container, std::shared_ptr<ProfileCardChanges> changes) {
  return std::make_shared<ProfileCardCardEditViewController>(container, std::move(changes));
}

}  // namespace game
