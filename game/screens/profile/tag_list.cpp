// The page of the player's own tags. He chooses the two that others see beside his name: by a tag, or by its place.
#include "game/definitions/app/screens/profile.h"
#include "game/models/profile/user_status.h"
#include "game/models/selection/top_info.h"
#include "game/screens/profile/player_screens.h"
#include "game/screens/profile/tag_list_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/chrome/message_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/sort_info.h"

namespace game {
namespace {

// An empty slot gives the empty name. So the alerts can be handed a slot without a check, and
// Change can compare a filled slot with an empty one.
std::string NameOf(const TagDetail& tag) {
  return tag ? tag->Tag.Name : "";
}

std::shared_ptr<MovieClip> SortIcon(TagSort sort) {
  switch (sort) {
    case TagSort::GETTIME:
      return SelectMenuIconFactory::CardSortAt(CardSort::GETTIME);
    case TagSort::COUNT:
      return SelectMenuIconFactory::TagCount();
    default:
      return SelectMenuIconFactory::NA();
  }
}

class TagListViewController : public AppViewController {
 public:
  // The page's top is only kept here. The view adds it to the height of the navigation bar when it
  // lays out the sheet.
  TagListViewController(DisplayObjectContainer& container, const ProfileTagsPage& page)
      : AppViewController(container, Content::TAG, "プロフィール"), top_(page.top) {}

  // What calls back into the view is dropped before the base class takes the screen away. The list
  // stays, so the next Enter sends no second request and finds an open slot as it was left.
  void Disappear(bool animated) override {
    subscriptions_.clear();
    backKey_ = nullptr;
    AppViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    // The answer also goes into the player's record, because Change later compares that record
    // with the list and takes over any difference.
    if (!list_) {
      const auto read = [](const JsonNode& data) { return std::make_shared<TagListModel>(data); };
      list_ = co_await APIRequest("/tag/list").SendAsync(read);
      UserManager::Instance().ChangeTags(list_->Tag1(), list_->Tag2());
    }
    const ObjectRef view = co_await LoadTemplate("canvas/tag_list", "TagListView");
    const ObjectRef cell = co_await LoadTemplate("canvas/tag", "TagCell");
    const ObjectRef label = co_await LoadTemplate("canvas/tag", "TagLabel");
    Build(*view, *cell, *label);
    // Must come before the alerts below, since each of them waits for the player to answer.
    ApplicationLock::Unlock();
    co_await TellRisenLevels();
  }

  // Joins the model to the view. The sort order is applied first, so the table reads a sorted list
  // from the start. After that a tap goes to the model, and what the model tells comes back
  // through the three subscriptions.
  void Build(SceneObject& view, SceneObject& cell, SceneObject& label) {
    view_ = &view.AddComponent<TagListView>();
    list_->SetSort(TagSortInfo::GetSortCache());
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    // The view hands back only a slot or an index. The tag is looked up at the moment of the tap,
    // so the index follows the order in force then.
    view_->SetUp(top_, *list_, cell, label,
                 {.editTitles = [this] { Push(game::Content::TITLE_EDIT); },
                  .sort = [this] { OpenSortMenu(); },
                  .removeAll = [this] { Change(RemoveAll()); },
                  .editSlot = [this](EditMode slot) { list_->OnClickTagButton(slot); },
                  .select = [this](int index, bool isLongTouch) { Select(list_->GetTagAt(index), isLongTouch); }});
    view_->ShowName(UserStatusTransformer::HighestClass(UserManager::Instance().User()));
    view_->ShowSort(TagSortInfo::Name(TagSortInfo::GetSortCache()));
    ShowMode();  // a slot may still be open from the last appearance
    // Unlike the two below, this one skips no value: Build has no call of its own to
    // ShowProfileTags.
    subscriptions_.push_back(
        list_->OnTagChangeAsObservable().Subscribe([this](const auto&) { view_->ShowProfileTags(); }));
    // The first value is skipped, as ShowMode has just been called above.
    subscriptions_.push_back(
        list_->OnModeChangeAsObservable().Skip(1).Subscribe([this](const TagListModel::ModeChange& change) {
          ShowMode();
          if (change.ScrollToTop) view_->ScrollToTop();
        }));
    // Taps on a slot and on a cell both end here once the model has made an edit of them. An edit
    // whose process is Non asks for nothing and is dropped, which Ask relies on.
    subscriptions_.push_back(list_->OnEditAsObservable().Skip(1).Subscribe([this](const TagListModel::Edit& edit) {
      if (edit.Process != EditProcess::Non) Change(Apply(edit));
    }));
  }

  // The back key closes the slot that is open, before it leaves the profile.
  void ShowMode() {
    const EditMode slot = list_->EditMode();
    // Closing is the same call as a tap on the button of the open slot, so the mode change that
    // follows refreshes the view and the key together.
    const auto close = [this, slot] { list_->OnClickTagButton(slot); };
    // The new registration replaces the one held before. After a change from Tag1 to Tag2 the key
    // therefore closes Tag2, and with no slot open the registration is dropped.
    backKey_ = slot == EditMode::Non ? nullptr : HardKeyInputService::RegisterClosing(close);
    view_->ShowMode();
  }

  // Each once, and none at the first visit.
  Task<> TellRisenLevels() {
    const std::vector<TagDetail> risen = list_->Filter(
        [](const TagDetailModel& tag) { return ProfileCache::LevelUpAlertRequired(tag.LatestLevelUpTime); });
    // Saved after the risen tags are picked but before the first alert, so the time is recorded
    // even if the player leaves between two alerts. The loop works on its own copy of the
    // selection, which a new sort order does not disturb.
    ProfileCache::LevelUpAlert().Save(APIClock::Now());
    for (const TagDetail& tag : risen) {
      const Handle<Alert> alert = co_await AlertsFactory::CreateLevelUpTagAlert(*tag);
      co_await alert->WaitUntilSelected();
    }
  }

  // A long touch opens the details of any tag, even one he does not own. A short tap passes an
  // owned tag to the model and answers the others with an alert.
  void Select(TagDetail tag, bool isLongTouch) {
    if (isLongTouch)
      Flows::Start(TagDetailFlow{.tagId = tag->Tag.Id, .achievementChosen = WhileAlive([this](int achievementId) {
                                                         Push(MakeAchievementPlayers(Container(), achievementId));
                                                       })});
    else if (tag->IsGet())
      list_->OnClickCell(tag);
    else
      AlertsFactory::CreateNotProssessionTag();
  }

  void OpenSortMenu() {
    PresentKeyMenu("並び替え", TagSortInfo::SORT_LIST, TagSortInfo::GetSortCache(), TagSortInfo::Name, SortIcon,
                   WhileAlive([this](TagSort sort) {
                     TagSortInfo::SetSortCache(sort);
                     list_->SetSort(sort);
                     // The choice is already in the cache and the list is sorted. Without a view
                     // there is nothing more to do, because Build reads the order from the cache.
                     if (!view_) return;
                     view_->ShowSort(TagSortInfo::Name(sort));
                     view_->ShowTags();
                     view_->ScrollToTop();
                   }));
  }

  // --- Each change is confirmed, and sends both tags.

  // When its answer was lost, the player's record tells whether it has taken effect.
  void Change(Task<> change) {
    // Compares by name, not by pointer. If the record has "A" in the first slot while the list has
    // none, "A" differs from "" and the list takes both tags of the record; if both names agree,
    // the list is left alone.
    const auto adopt = [this] {
      const LoginUserModel& me = UserManager::Instance().User();
      if (NameOf(me.Tag1) != NameOf(list_->Tag1()) || NameOf(me.Tag2) != NameOf(list_->Tag2()))
        list_->EditEndProfileTags(me.Tag1, me.Tag2);
    };
    Run(ShowFailureOf(std::move(change), WhileAlive(adopt)), OnFailure::STAY);
  }

  // The edit is taken by value because this coroutine goes on after the subscription's argument is
  // gone.
  Task<> Apply(TagListModel::Edit edit) {
    const TagDetail current = list_->GetSelectProfileTag(edit.Mode);
    if (edit.Process == EditProcess::RemoveTag && !current) co_return;
    const int answer = co_await Ask(edit, current).WaitUntilSelected();
    // Checked before the cast below, which would otherwise turn the closing answer into a slot.
    if (answer == AlertIndex::CLOSE) co_return;
    EditMode slot = edit.Mode;
    // For a tapped cell the answer itself is the slot, so the alert's answers must have the same
    // numbers as EditMode. The other processes know their slot already and need a plain yes.
    if (edit.Process == EditProcess::Cell)
      slot = static_cast<EditMode>(answer);
    else if (answer != AlertIndex::POSITIVE)
      co_return;

    const TagDetail chosen = edit.Process == EditProcess::RemoveTag ? nullptr : edit.Target;
    // A request carries both slots, so the one that does not change is read from the list. With A
    // and B set, putting C in the second sends A and C, a swap sends B and A, and removing the
    // first sends only B as tag2_id.
    Task<> setting = edit.Process == EditProcess::Swap ? Register(list_->Tag2(), list_->Tag1())
                     : slot == EditMode::Tag1          ? Register(chosen, list_->Tag2())
                                                       : Register(list_->Tag1(), chosen);
    co_await setting;
  }

  // Only the removal relies on a filled slot, which Apply has checked before. For the others an
  // empty slot simply gives an empty name.
  static Alert& Ask(const TagListModel::Edit& edit, const TagDetail& current) {
    switch (edit.Process) {
      case EditProcess::Tag:
        return AlertsFactory::CreateRegisterProfileTagConfirm(NameOf(current), NameOf(edit.Target));
      case EditProcess::Swap:
        return AlertsFactory::CreateSwapProfileTagsConfirm();
      case EditProcess::Cell:
        return AlertsFactory::CreateRegisterSelectNumberTagConfirm(NameOf(edit.Target));
      case EditProcess::RemoveTag:
        return AlertsFactory::CreateRemoveProfileTagConfirm(NameOf(current));
      default:
        throw std::out_of_range("process");
    }
  }

  Task<> RemoveAll() {
    // The view dims the remove button when both slots are empty but leaves it clickable, so such a
    // tap ends here.
    if (list_->IsEmptyProfileTags()) co_return;
    if (const int answer = co_await AlertsFactory::CreateRemoveAllProfileTagsConfirm().WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    co_await Register(nullptr, nullptr);
  }

  // An empty slot is left out. What the model tells then refreshes the view.
  Task<> Register(TagDetail tag1, TagDetail tag2) {
    // Held until the coroutine ends, also when the request throws, so input stays locked until
    // list and record agree again.
    const InputLock lock;
    APIRequest request("/tag/settag");
    if (tag1) request.With("tag1_id", tag1->Tag.Id);
    if (tag2) request.With("tag2_id", tag2->Tag.Id);
    co_await SendPaying(request);
    // Reached only after the request has succeeded. A failure leaves list and record as they were
    // and goes up to Change.
    list_->EditEndProfileTags(tag1, tag2);
    UserManager::Instance().ChangeTags(tag1, tag2);
  }

  float top_;
  std::shared_ptr<TagListModel> list_;  // asked for once a visit of the profile
  // May be empty while the list lives on, which is why the sort menu checks it.
  Handle<TagListView> view_;
  std::vector<Subscription> subscriptions_;
  // Set only while a slot is open on a visible page.
  Subscription backKey_;
};

}  // namespace

void RegisterTagList() {
  Screens::Register<ProfileTagsPage>(Screens::Maker<TagListViewController, ProfileTagsPage>);
}

}  // namespace game
