// Which of his titles a player shows beside his name. Each tap is saved at once.
#include "engine/canvas/controls.h"
#include "game/definitions/app/screens/profile.h"
#include "game/models/profile/user_status.h"
#include "game/screens/profile/player_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

// Enter and ShowTitles both run over this table. A new title needs a row here and a case in
// HasEarned, where it would otherwise count as not earned.
constexpr std::pair<const char*, DisplayTitle> BUTTONS[] = {{"SkarvelButton", DisplayTitle::SKARVEL},
                                                            {"RoyalBattleButton", DisplayTitle::ROYAL_BATTLE},
                                                            {"CupButton", DisplayTitle::CUP},
                                                            {"SeasonMatchButton", DisplayTitle::CLASS_MATCH},
                                                            {"GloryModeButton", DisplayTitle::GLORY_MODE}};

// A title counts as earned once its id in the player's record is something other than UNKNOWN.
bool HasEarned(const UserModel& user, DisplayTitle title) {
  switch (title) {
    case DisplayTitle::SKARVEL:
      return user.SkarvelTitleId != SkarvelTitleId::UNKNOWN;
    case DisplayTitle::ROYAL_BATTLE:
      return user.RoyalBattleGradeId != RoyalBattleGrade::UNKNOWN;
    case DisplayTitle::CUP:
      return user.CupTitleId != CupTitleId::UNKNOWN;
    case DisplayTitle::CLASS_MATCH:
      return user.LastHighestClassId != ClassMatchId::UNKNOWN;
    case DisplayTitle::GLORY_MODE:
      return user.GloryModeRankId != GloryModeRankId::UNKNOWN;
    default:
      return false;
  }
}

// Does not wait for an answer, so the caller goes straight on.
void TellWhy(const char* message) {
  Alert::Create("", message);
}

class DisplayTitleEditController : public AppViewController {
 public:
  explicit DisplayTitleEditController(DisplayObjectContainer& container)
      : AppViewController(container, Content::TITLE_EDIT, "称号設定",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::DISPLAY_TITLE}) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // Written at the first appearance only; later ones find it set.
    if (!ProfileCache::IsReadTitleEdit()) ProfileCache::SaveReadTitleEdit(true);
  }

 private:
  // Read anew at each use and not kept, so what is drawn after a change comes from the current
  // record.
  static const UserModel& User() { return UserManager::Instance().User(); }

  // Each button shows the player's status with that one title, or a text if it is not earned. The
  // canvas is shown last, when buttons, marks and preview are filled.
  Task<> Enter() override {
    view_ = co_await LoadTemplate("canvas/display_title", "DisplayTitleEditView");
    for (const auto& [name, title] : BUTTONS) {
      SceneObject& button = At(name);
      const bool hasEarned = HasEarned(User(), title);
      NodeAt(button, "EmptyText").SetActive(!hasEarned);
      NodeAt(button, "UserNameStatus").SetActive(hasEarned);
      if (hasEarned) ShowName(button, {title}, "");
      button.GetComponent<Button>()->onClick = [this, title = title] { Toggle(title); };
    }
    ShowTitles();
    ShowCanvas(*view_, CameraHelper::Canvas_Camera_9());
  }

  SceneObject& At(const std::string& node) const { return NodeAt(*view_, "Safe/Sheet/Content/" + node); }

  // Serves the buttons and the preview. It changes its own copy of the status, so the player's
  // record keeps its titles and name.
  static void ShowName(const SceneObject& place, std::vector<DisplayTitle> titles, std::string name) {
    UserStatusViewDTO status = UserStatusTransformer::HighestClass(User());
    status.DisplayTitles = ImmutableDisplayTitles(std::move(titles));
    // A button passes no name and should show the title alone, so the other marks go too. The test
    // must stand before the name is moved away below.
    if (name.empty()) status.IsFriend = status.IsOfficial = status.IsAmbassador = false;
    status.Username = std::move(name);
    NodeAt<UsernameStatusView>(place, "UserNameStatus").UpdateStatus(status);
  }

  // Draws from the record alone, so it serves after a success and after a failure alike. A chosen
  // title is marked even if it is not earned yet.
  void ShowTitles() {
    const ImmutableDisplayTitles& titles = User().DisplayTitles;
    for (const auto& [name, title] : BUTTONS) {
      const bool isSelected = titles.Contains(title);
      NodeAt(At(name), "SelectFrame").SetActive(isSelected);
      NodeAt(At(name), "SelectIcon").SetActive(isSelected);
      NodeAt(At(name), "UnSelectIcon").SetActive(!isSelected);
    }
    ShowName(At("Preview"), titles.Titles(), User().Username);
  }

  // One that is not earned yet can be chosen, and is shown once it is.
  void Toggle(DisplayTitle title) {
    // Remove and Add give back a new set and leave the record as it is; only Save changes it.
    const ImmutableDisplayTitles& current = User().DisplayTitles;
    if (current.Contains(title)) return Change(current.Remove(title));
    try {
      // Throws if there are too many titles or too little room for them, and then nothing is sent.
      // With three chosen, a fourth ends in the message below and the three stay.
      const ImmutableDisplayTitles titles = current.Add(title);
      // Only a hint: the title is saved all the same, without waiting for the alert to close.
      if (!HasEarned(User(), title)) TellWhy("未所持の称号は表示されません。\n称号を獲得した時に表示されます。");
      Change(titles);
    } catch (const DisplayTitleCountException&) {
      TellWhy("設定できるのは3つまでです。");
    } catch (const DisplayTitleLenghException&) {
      TellWhy("これ以上表示するスペースがないため、この称号を選択することができません。");
    }
  }

  // After a failure the player's record tells which there are.
  void Change(ImmutableDisplayTitles titles) {
    // Save touches the record only after the server has accepted, so drawing from it again brings
    // back the titles as they were before the tap.
    Run(ShowFailureOf(Save(std::move(titles)), WhileAlive([this] { ShowTitles(); })), OnFailure::STAY);
  }

  // Sends the whole set, not the one title that changed. The input lock matters for that: a second
  // tap during the request would start from the old record and undo the first.
  Task<> Save(ImmutableDisplayTitles titles) {
    const InputLock lock;
    co_await SendPaying(APIRequest("/member/changetitle").With("display_title", titles.ToJSON()));
    // Must come before ShowTitles, which reads the record.
    UserManager::Instance().ChangeDisplayTitle(titles);
    ShowTitles();
  }

  ObjectRef view_;
};

}  // namespace

ScreenPtr MakeTitleEditor(DisplayObjectContainer& container) {
  return std::make_shared<DisplayTitleEditController>(container);
}

}  // namespace game
