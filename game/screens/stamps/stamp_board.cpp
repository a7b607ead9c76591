// The pages of stamps that an online battle offers. From here they are put in another order, changed and looked at.
#include "engine/base/number_text.h"
#include "engine/canvas/controls.h"
#include "game/definitions/app/screens/stamps.h"
#include "game/screens/stamps/stamp_settings.h"
#include "game/screens/stamps/stamps.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/thumbnails/profile_cells.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

// The template has to hold nodes Page1 to Page3 and Slot0 to Slot8. SetCount and SlotCount merely
// decide how many of them are switched on: with a SlotCount of 6, Slot6 to Slot8 are hidden.
constexpr int PAGES = 3, BUTTON_COUNT = 9;  // that the board has room for

// One page with its places, and the choice of the page.
class StampSetView : public Component {
 public:
  using Selected = std::function<void(StampSetIndex)>;

  // The thumbnail is a copy of its template.
  void SetUp(StampSettingsPtr settings, SceneObject& thumbnail, Selected tapped) {
    settings_ = std::move(settings);
    // Attached before the copying below, because each clone is asked for this component straight
    // away.
    thumbnail.GetOrAddComponent<StampThumbnail>();
    for (int page = 0; page < PAGES; ++page) {
      // The nodes of pages count from 1 and those of slots from 0, so page 0 is "Page1" while slot
      // 0 is "Slot0".
      SceneObject& button = At("Pages/Page" + NumberText(page + 1));
      button.SetActive(page < settings_->Stamps.SetCount);
      button.GetComponent<Button>()->onClick = [this, page] { ShowPage(page); };
    }
    for (int slot = 0; slot < BUTTON_COUNT; ++slot) {
      SceneObject& shown = thumbnail.Clone(&NodeAt(Slot(slot), "Base/Place"));
      // ShowPage finds the clone again under this name, as "Base/Place/Stamp".
      shown.name = "Stamp";
      shown.GetComponent<StampThumbnail>()->Initialize(nullptr);
      UIButton& button = Slot(slot).GetOrAddComponent<UIShiftDownButton>();
      button.Initialize([this, slot, tapped](UIButton& pressed) {
        // The page is read at the moment of the press, so one handler per slot serves whichever
        // page is shown. The stamp is looked up with the pending moves, so that a long touch opens
        // the one the player sees there and not the one that was saved there.
        const StampSetIndex index{settings_->Page, slot};
        const StampPtr stamp = settings_->At(index, pending_);
        if (pressed.IsLongTouch() && stamp)
          PresentStampDetail(*stamp);
        else
          tapped(index);
      });
      Slot(slot).SetActive(slot < settings_->Stamps.SlotCount);
    }
    // The remembered page may lie beyond what there is: page 2 with a SetCount of 2 becomes min(2,
    // 1) = 1, and a SetCount of 0 gives page 0. This comes last because ShowPage needs the clones
    // and buttons made above.
    ShowPage(std::min(settings_->Page, std::max(settings_->Stamps.SetCount - 1, 0)));
  }

  // Takes over moves that are not saved yet and draws the page as if they were. The mark goes as
  // well, since the exchange it belonged to is done.
  void Update(StampSetModel::PendingIndexes pending) {
    pending_ = std::move(pending);
    marked_ = std::nullopt;
    ShowPage(settings_->Page);
  }

  void Mark(StampSetIndex place) {
    marked_ = place;
    ShowPage(settings_->Page);
  }

 private:
  SceneObject& At(const std::string& node) const { return NodeAt(Object(), "Safe/Sheet/Content/" + node); }
  SceneObject& Slot(int slot) const { return At("Board/Slot" + NumberText(slot)); }

  void ShowPage(int page) {
    // Kept in the shared settings and not in the view, so that the other stamp screens, and a
    // board that is built later, begin with the page seen last.
    settings_->Page = page;
    for (int i = 0; i < PAGES; ++i) NodeAt(At("Pages/Page" + NumberText(i + 1)), "On").SetActive(i == page);
    for (int slot = 0; slot < BUTTON_COUNT; ++slot) {
      const StampPtr stamp = settings_->At({page, slot}, pending_);
      SceneObject& shown = NodeAt(Slot(slot), "Base/Place/Stamp");
      shown.SetActive(stamp != nullptr);
      if (stamp) shown.GetComponent<StampThumbnail>()->UpdateStamp(*stamp);
      NodeAt(Slot(slot), "Base/Plus").SetActive(!stamp);
      // The mark holds its page too, so it vanishes when the player turns to another page and is
      // back when he returns. This lets him exchange places across pages. An empty mark equals no
      // place.
      NodeAt(Slot(slot), "Base/Chosen").SetActive(marked_ == StampSetIndex{page, slot});
      // An empty place has nothing to look at, so there every touch counts as a tap.
      Slot(slot).GetComponent<UIShiftDownButton>()->EnabledLongTouch = stamp != nullptr;
    }
  }

  StampSettingsPtr settings_;
  StampSetModel::PendingIndexes pending_;
  std::optional<StampSetIndex> marked_;
};

// What the top and the order screen have in common: the board, its background and the wiring of
// the commands. A derived Enter has to await AddBoard before it calls OnTap or uses board_, as
// both depend on the loaded template.
class StampBoardViewController : public AppViewController {
 public:
  using AppViewController::AppViewController;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    AppViewController::Disappear(animated);
  }

 protected:
  // Under the lock. The commands stand below the board.
  Task<> AddBoard(StampSettingsPtr settings, const char* commands, StampSetView::Selected tapped) {
    // Set first, because At looks for every node inside view_.
    view_ = co_await LoadTemplate("canvas/stamp_box", "StampSetView");
    const ObjectRef thumbnail = co_await LoadTemplate("canvas/thumbnail", "StampThumbnail");
    for (const char* group : {"StampTopButtons", "StampSwapButtons"})
      At(group).SetActive(group == std::string(commands));
    board_ = &view_->AddComponent<StampSetView>();
    board_->SetUp(settings, *thumbnail, tapped);
    ShowCanvas(*view_, CameraHelper::Canvas_Camera_9());
    UIUtils::FitHeight(RectOf(NodeAt(*view_, "Safe/Sheet/Content")), HEIGHT);
  }

  void OnTap(const std::string& command, std::function<void()> action) {
    At(command).GetComponent<Button>()->onClick = std::move(action);
  }

  Handle<StampSetView> board_;

 private:
  static constexpr float HEIGHT = 1190;  // of the pages, the board and the commands
  SceneObject& At(const std::string& node) const { return NodeAt(*view_, "Safe/Sheet/Content/" + node); }

  ObjectRef view_;
};

class StampTopViewController : public StampBoardViewController {
 public:
  explicit StampTopViewController(DisplayObjectContainer& container)
      : StampBoardViewController(container, Content::STAMP_TOP, "スタンプ設定") {}

 private:
  Task<> Enter() override {
    // The same object is used again as long as it is certain, and since the other screens hold it
    // too, what they have saved is already in it. After a Save without an answer it is read from
    // the server afresh.
    if (!settings_ || settings_->IsInDoubt) {
      // The new settings start on the page shown before, or on 0 the first time. IsInDoubt is left
      // at its default of false, which ends the doubt.
      const auto read = [page = settings_ ? settings_->Page : 0](const JsonNode& data) {
        return std::make_shared<StampSettings>(StampSettings{StampSetModel(data), page});
      };
      settings_ = co_await Endpoints::StampListAPI().SendAsync(read);
    }
    Task<> adding = AddBoard(settings_, "StampTopButtons",
                             [this](StampSetIndex slot) { Push(MakeStampChangeSolo(Container(), settings_, slot)); });
    co_await adding;
    OnTap("StampTopButtons/Swap", [this] { Push(MakeStampOrder(Container(), settings_)); });
    // The page is taken when the button is tapped, so it is the one in view then.
    OnTap("StampTopButtons/ChangeAll", [this] { Push(MakeStampChangeAll(Container(), settings_, settings_->Page)); });
    OnTap("StampTopButtons/StampList", [this] { Push(MakeStampBox(Container(), settings_)); });
  }

  StampSettingsPtr settings_;  // asked for once, unless a change was left in doubt
};

// Two places that are tapped one after the other exchange what lies there.
class StampOrderViewController : public StampBoardViewController {
 public:
  StampOrderViewController(DisplayObjectContainer& container, StampSettingsPtr settings)
      : StampBoardViewController(container, Content::STAMP_ORDER, "並び替え"), settings_(std::move(settings)) {}

 private:
  Task<> Enter() override {
    Task<> adding = AddBoard(settings_, "StampSwapButtons", [this](StampSetIndex place) { Select(place); });
    co_await adding;
    // Without a change no request is sent. If saving fails, the screen stays and changes_ is still
    // whole, so OK can be tapped again.
    OnTap("StampSwapButtons/OK", [this] { changes_.empty() ? Pop() : Run(Save(), OnFailure::STAY); });
    // The exchanges exist in changes_ alone until they are saved, so leaving is enough to drop
    // them.
    OnTap("StampSwapButtons/Cancel", [this] { Pop(); });
  }

  // The first tap marks a place, the second exchanges. With A on {0, 1} and B on {0, 4}, tapping
  // both records A to {0, 4} and B to {0, 1}. If one place is empty, just the other stamp moves;
  // two empty places record nothing.
  void Select(StampSetIndex place) {
    if (!first_) {
      first_ = place;
      return board_->Mark(place);
    }
    // Both are looked up before either move is written: once A was moved to the second place, two
    // stamps would claim it. Earlier exchanges count here, and since changes_ is keyed by stamp, a
    // later move replaces the earlier one.
    const StampPtr one = settings_->At(*first_, changes_), other = settings_->At(place, changes_);
    if (one) changes_[one.get()] = place;
    if (other) changes_[other.get()] = *first_;
    first_ = std::nullopt;
    board_->Update(changes_);
  }

  Task<> Save() {
    // Held over the request and the leaving. If Save throws, Pop is not reached.
    const InputLock lock;
    co_await settings_->Save(changes_);
    Pop();
  }

  StampSettingsPtr settings_;
  StampSetModel::PendingIndexes changes_;
  std::optional<StampSetIndex> first_;
};

}  // namespace

ScreenPtr MakeStampOrder(DisplayObjectContainer& container, StampSettingsPtr settings) {
  return std::make_shared<StampOrderViewController>(container, std::move(settings));
}

void RegisterStampScreens() {
  Screens::Register(Content::STAMP_TOP, Screens::Maker<StampTopViewController>);
}

}  // namespace game
