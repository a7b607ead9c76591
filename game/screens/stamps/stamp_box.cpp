// The stamps in a grid: to look at all that there are, or to choose those of a whole page or of one place.
#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/definitions/app/screens/stamps.h"
#include "game/screens/stamps/stamp_settings.h"
#include "game/services/app/application_lock.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/cards/card_list_menus.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/thumbnails/profile_cells.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

constexpr int COLUMNS = 3;
constexpr float START_X = 47, PADDING = 30;

// On the template of its name. One that the player does not have shows a lock.
class StampBoxThumbnail : public StampThumbnail {
 public:
  // Cells are used again for other stamps, so each of these nodes is set both ways every time. The
  // badge for a new stamp gives way to the check mark.
  void Show(const StampModel& stamp, bool isChecked) {
    UpdateStampInfo(&stamp);
    UpdateStampChecked(isChecked);
    NodeAt(Object(), "Base/Unknown").SetActive(!stamp.IsGet());
    NodeAt<FadeBadge>(Object(), "Base/NewBadge").SetIsActive(stamp.IsGet() && stamp.IsNew && !isChecked);
  }
};

class StampBoxViewController : public AppViewController {
 public:
  // The filter is made from settings_ and not from the parameter, which has been moved away by
  // then. That works because settings_ is declared before filter_ and therefore initialised first.
  StampBoxViewController(DisplayObjectContainer& container, game::Content::Name content, const char* title,
                         StampSettingsPtr settings)
      : AppViewController(container, content, title, {.PreferredNavigationBarShadowHidden = true}),
        settings_(std::move(settings)),
        filter_(StampFilterFactory::Create(settings_->Stamps, {})) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    // A filter menu may still be open over the screen, so it is closed along with it.
    menus_.Close();
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    AppViewController::Disappear(animated);
  }

 protected:
  // These defaults make the plain box: every stamp is listed, none is chosen, and a tap looks at
  // it. The screens that change places override them.
  virtual bool IsListed(const StampModel&) const { return true; }
  virtual bool IsChosen(const StampPtr&) const { return false; }
  virtual bool TakesMore() const { return true; }
  virtual void Select(StampPtr stamp) { LookAt(*stamp); }
  virtual void AddFooter(SceneObject& /*thumbnail*/) {}

  static void LookAt(const StampModel& stamp) {
    // One the player has opens by itself. For one he lacks, the way to get it is told, and if
    // there is no text for that, nothing happens.
    if (stamp.IsGet())
      PresentStampDetail(stamp);
    else if (!stamp.HowToGet.empty())
      AlertsFactory::CreateHowToGetThisStamp(stamp.HowToGet);
  }

  SceneObject& At(const std::string& node) const { return NodeAt(*view_, "Safe/Sheet/" + node); }

  void Refresh() {
    // The footer is filled before the table exists, and filling it ends in a Refresh, so a missing
    // table is normal here.
    if (table_) table_->UpdateVisibleCells();
  }

  // The stamps that lie on the footer, or none.
  void ShowChosen(const std::string& place, const StampPtr& stamp) const {
    // This is the clone that AddPlace has put there, so AddPlace must have run for the same place
    // before.
    SceneObject& shown = At(place + "/Place/Stamp");
    shown.SetActive(stamp != nullptr);
    if (stamp) shown.GetComponent<StampThumbnail>()->UpdateStamp(*stamp);
  }
  void AddPlace(const std::string& place, SceneObject& thumbnail) const {
    SceneObject& shown = thumbnail.Clone(&At(place + "/Place"));
    shown.name = "Stamp";
    // The template is used here without its component having been attached first, so the clone may
    // have to get it.
    auto& stamp = shown.GetOrAddComponent<StampThumbnail>();
    stamp.ShowTabNum = true;
    stamp.Initialize(nullptr);
  }

  // The pointer is fixed, but what it points to is shared with the screen that opened this one,
  // which sees the changes saved here.
  const StampSettingsPtr settings_;

 private:
  Task<> Enter() override {
    view_ = co_await LoadTemplate("canvas/stamp_box", "StampBoxView");
    const ObjectRef thumbnail = co_await LoadTemplate("canvas/thumbnail", "StampThumbnail");
    const StampSetModel& all = settings_->Stamps;
    At("Header/GetStampCount").GetComponent<CanvasText>()->text =
        NumberText(all.GetStampCount()) + "/" + NumberText(all.GetStampTotalCount());
    At("Header/Filter").GetComponent<Button>()->onClick = [this] {
      // The menu and this screen share one filter object, so ApplyFilter finds in it what the
      // player has set.
      menus_.OpenFilter(filter_, WhileAlive([this] { ApplyFilter(); }));
    };
    // The order counts. The footer sets the size of the node on which AddTable then puts the
    // table, and ApplyFilter fills shown_ and refreshes the table, so the table has to be there.
    AddFooter(*thumbnail);
    AddTable();
    ApplyFilter();
    ShowCanvas(*view_, CameraHelper::Canvas_Camera_9());
  }

  void AddTable() {
    SceneObject& original = NodeAt(*view_, "Templates/StampBoxThumbnail");
    // The original needs the component before it is registered as the pattern for the cells.
    original.GetOrAddComponent<StampBoxThumbnail>();
    table_ = &At("SectionTableView").AddComponent<CanvasSectionTableView>();
    table_->Init(PADDING, PADDING);
    table_->Columns = COLUMNS;
    table_->StartX = START_X;
    table_->RegisterCell<StampBoxThumbnail>(original);
    // The delegates read shown_ whenever they are asked, so after a change of the filter or the
    // choice a Refresh is enough.
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(shown_.size()); };
    table_->DelegateCellSize = [](IndexPath) { return StampThumbnail::CellSize; };
    table_->DelegateCell = [this](IndexPath path) {
      // A cell that has scrolled away is taken if there is one. What is set up in the branch below
      // belongs to the cell and is done once; what depends on the stamp follows after it.
      StampBoxThumbnail* cell = table_->ReuseCell<StampBoxThumbnail>(path);
      if (!cell) {
        cell = table_->CreateCell<StampBoxThumbnail>(path);
        cell->ShowTabNum = true;
        cell->Initialize([this, cell](int index) {
          // The handler goes by the index and not by a captured stamp, because the cell may show
          // another stamp by the time it is pressed.
          const StampPtr stamp = shown_.at(static_cast<std::size_t>(index));
          cell->UIButton().IsLongTouch() ? LookAt(*stamp) : Select(stamp);
        });
        NodeAt<FadeBadge>(cell->Object(), "Base/NewBadge").DoFade("StampBoxThumbnail");
      }
      const StampPtr& stamp = shown_.at(static_cast<std::size_t>(path.Index));
      // Asked again for each cell, so a change in TakesMore shows after the next Refresh.
      cell->UpdateEnabled(TakesMore());
      cell->Show(*stamp, IsChosen(stamp));
      return cell;
    };
  }

  void ApplyFilter() {
    shown_ = filter_->Filter(settings_->Stamps.StampList);
    // Applied after the filter, so no choice in the menu can bring back a stamp that the screen
    // leaves out.
    std::erase_if(shown_, [this](const StampPtr& stamp) { return !IsListed(*stamp); });
    const Color color =
        filter_->IsExistCheckedFilter() ? CorvaneText::COLOR_YELLOW_BASIC : CorvaneText::COLOR_GRAY_LIGHT;
    At("Header/Filter/FilterText").GetComponent<CanvasText>()->color = color;
    At("Header/Filter/Icon").GetComponent<CanvasImage>()->color = color;
    Refresh();
  }

  std::shared_ptr<FilterInfoList<StampPtr>> filter_;
  CardListMenus menus_;
  // The index of a cell is an index into this list, so both must change together.
  std::vector<StampPtr> shown_;
  ObjectRef view_;
  Handle<CanvasSectionTableView> table_;
};

// Fills some places of one page, from the first of them on. What was chosen is moved there when the player confirms.
class StampChangeViewController : public StampBoxViewController {
 public:
  StampChangeViewController(DisplayObjectContainer& container, game::Content::Name content, const char* title,
                            StampSettingsPtr settings, StampSetIndex first, int count)
      : StampBoxViewController(container, content, title, std::move(settings)), first_(first) {
    // Read through the member, as the parameter has been moved into the base. current_ stays as it
    // was found, while chosen_ starts as its copy and takes the player's changes; both keep the
    // same length, which Confirm relies on.
    for (int i = 0; i < count; ++i) current_.push_back(settings_->At(PlaceOf(i)));
    chosen_ = current_;
  }

 protected:
  // Counts on from the first place: from {2, 0}, i = 3 gives {2, 3}.
  StampSetIndex PlaceOf(int i) const { return {first_.Set, first_.Slot + i}; }
  bool IsListed(const StampModel& stamp) const override { return stamp.IsGet(); }
  // Compares pointers. That is enough because the places and the list both take their stamps from
  // the one StampList.
  bool IsChosen(const StampPtr& stamp) const override { return std::ranges::count(chosen_, stamp) > 0; }

  void ShowFooter(const char* footer, const std::string& places, SceneObject& thumbnail) {
    footer_ = footer;
    places_ = places;
    At(footer_).SetActive(true);
    // The table gets what is left between the header and this footer. The footer is switched on
    // before its height is read.
    RectOf(At("SectionTableView")).Fill(0, RectOf(At(footer_)).Size().y, 0, RectOf(At("Header")).Size().y);
    // The places are numbered from 0 behind the common beginning of their names. They must be
    // cloned before ShowChoice looks for them.
    for (int i = 0; i < std::ssize(chosen_); ++i) AddPlace(places_ + NumberText(i), thumbnail);
    At(footer_ + "/OK").GetComponent<Button>()->onClick = [this] { Confirm(); };
    ShowChoice();
  }

  void ShowChoice() {
    for (int i = 0; i < std::ssize(chosen_); ++i) ShowChosen(places_ + NumberText(i), chosen_[i]);
    // The cells show check marks and whether more can be chosen, so they change with the footer.
    Refresh();
  }

  // One that lies elsewhere leaves that place, after a question.
  Task<> Put(StampPtr stamp, int i) {
    // SetIndex is the saved place. No question is asked for a stamp without one, nor for one that
    // lay on these places when the screen opened: taking it off and putting it back robs no other
    // place.
    if (stamp->SetIndex && std::ranges::count(current_, stamp) == 0) {
      const int page = stamp->SetIndex->Set;
      // Pages count from 0 here and from 1 for the player: a stamp on page 0 that is to go to page
      // 2 is announced as 1 and 3. After a no, chosen_ is untouched.
      Alert& question = page == first_.Set ? AlertsFactory::CreateChangeStampSamePage()
                                           : AlertsFactory::CreateChangeStampOtherPage(page + 1, first_.Set + 1);
      if (const int answer = co_await question.WaitUntilSelected(); answer != AlertIndex::POSITIVE) co_return;
    }
    chosen_[i] = stamp;
    ShowChoice();
  }

  std::vector<StampPtr> current_, chosen_;  // null: an empty place

 private:
  // Turns the difference between the two lists into moves. From A, B to B, C on places 0 and 1: at
  // 0, A is taken off and B goes to 0; at 1, C goes to 1, and B is left alone because it is still
  // chosen.
  void Confirm() {
    StampSetModel::PendingIndexes changes;
    for (int i = 0; i < std::ssize(chosen_); ++i) {
      if (current_[i] == chosen_[i]) continue;
      // Without the check of IsChosen, a stamp that moved to an earlier place would be taken off
      // again when its old place is reached, since both write to the same key.
      if (current_[i] && !IsChosen(current_[i])) changes[current_[i].get()] = std::nullopt;
      if (chosen_[i]) changes[chosen_[i].get()] = PlaceOf(i);
    }
    changes.empty() ? Pop() : Run(Save(changes), OnFailure::STAY);
  }

  // Taken by value, because the task goes on after Confirm and its local map are gone.
  Task<> Save(StampSetModel::PendingIndexes changes) {
    const InputLock lock;
    co_await settings_->Save(changes);
    Pop();
  }

  StampSetIndex first_;
  std::string footer_, places_;
};

class StampChangeAllViewController : public StampChangeViewController {
 public:
  // The settings are copied here and not moved, since another argument still reads SlotCount from
  // them and the order in which arguments are evaluated is not fixed.
  StampChangeAllViewController(DisplayObjectContainer& container, StampSettingsPtr settings, int page)
      : StampChangeViewController(container, Content::STAMP_CHANGE_ALL, "まとめて変更", settings, {page, 0},
                                  std::min(settings->Stamps.SlotCount, MOST_PLACES)) {}

 private:
  static constexpr int MOST_PLACES = 9;  // that the footer has

  // More can be taken while at least one place is empty.
  bool TakesMore() const override { return std::ranges::count(chosen_, nullptr) > 0; }

  void AddFooter(SceneObject& thumbnail) override {
    ShowFooter("ChangeAllFooter", "ChangeAllFooter/Chosen/Chosen", thumbnail);
    At("ChangeAllFooter/Clear").GetComponent<Button>()->onClick = [this] {
      // Empties the choice alone. The stamps keep their saved places until OK.
      std::ranges::fill(chosen_, nullptr);
      ShowChoice();
    };
  }

  // A tap on a chosen stamp takes it out, so none can stand on two places. Another goes to the
  // first gap: with A, none, C it lands on place 1. The others do not close up when one leaves.
  void Select(StampPtr stamp) override {
    if (IsChosen(stamp)) {
      std::ranges::replace(chosen_, stamp, StampPtr());
      return ShowChoice();
    }
    const auto place = std::ranges::find(chosen_, nullptr);
    if (place == chosen_.end())
      AlertsFactory::CreateCantSelectStampForTooMany(static_cast<int>(chosen_.size()));
    else
      Run(Put(stamp, static_cast<int>(place - chosen_.begin())), OnFailure::STAY);
  }
};

class StampChangeSoloViewController : public StampChangeViewController {
 public:
  StampChangeSoloViewController(DisplayObjectContainer& container, StampSettingsPtr settings, StampSetIndex slot)
      : StampChangeViewController(container, Content::STAMP_CHANGE_SOLO, "スタンプを変更", std::move(settings), slot,
                                  1) {}

 private:
  void AddFooter(SceneObject& thumbnail) override {
    // This place shows what lies there now and does not change while the player chooses. The one
    // that ShowFooter adds shows the choice.
    AddPlace("ChangeSoloFooter/Current", thumbnail);
    ShowChosen("ChangeSoloFooter/Current", current_.front());
    ShowFooter("ChangeSoloFooter", "ChangeSoloFooter/Chosen/Chosen", thumbnail);
  }

  void Select(StampPtr stamp) override {
    // With a single place a new stamp simply replaces the chosen one, so there is no limit to
    // report. Tapping the chosen one empties the place, and OK then takes the stamp off the page.
    if (!IsChosen(stamp)) return Run(Put(stamp, 0), OnFailure::STAY);
    chosen_.front() = nullptr;
    ShowChoice();
  }
};

}  // namespace

ScreenPtr MakeStampBox(DisplayObjectContainer& container, StampSettingsPtr settings) {
  // The base class itself, without overrides: a box to look at, with no footer and nothing to
  // save.
  return std::make_shared<StampBoxViewController>(container, Content::STAMP_BOX, "所持スタンプ", std::move(settings));
}

ScreenPtr MakeStampChangeAll(DisplayObjectContainer& container, StampSettingsPtr settings, int page) {
  return std::make_shared<StampChangeAllViewController>(container, std::move(settings), page);
}

ScreenPtr MakeStampChangeSolo(DisplayObjectContainer& container, StampSettingsPtr settings, StampSetIndex slot) {
  return std::make_shared<StampChangeSoloViewController>(container, std::move(settings), slot);
}

}  // namespace game
