// The player's unopened boxes, and their opening. The list is loaded page by page while he scrolls.
#include "game/base/crash_report.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/profile.h"
#include "game/models/selection/top_info.h"
#include "game/screens/profile_cards/box_result.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/paying.h"
#include "game/services/data/profile_card_master.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_error.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/thumbnails/item_thumbnails.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Also the step of the paging: when 50 are loaded, the next request starts at 51.
constexpr int BOXES_OF_A_PAGE = 50;
constexpr Vector2 BOX_CELL{966, 287};
// The pause before the box springs open, and the time its opening gets before the result covers
// it.
constexpr float UNTIL_OPEN = 0.4f, OPENED = 1.1f;

// Has two places to tap: the button leads to the opening, the picture of the box to its
// explanation. Both callbacks get the cell itself, so the list can read which row it stands for at
// that moment.
class ProfileCardBoxCell : public AbstractCell {
 public:
  ProfileCardBoxCell(PositiveCallback open, PositiveCallback explain) : AbstractCell(std::move(open)) {
    using namespace ChromeParts;
    AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::PROFILE, "ProfileCardBoxCell"));
    AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "open_btn"), [this] { SelectPositive(); }));
    name_ = Place(*Asset(),
                  Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT2, 38, TextFormat::LEFT, 455),
                  264, 40);
    period_ = Place(*Asset(),
                    Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 24, TextFormat::LEFT, 480),
                    264, 206);
    rest_ =
        Place(*Asset(), Field(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_YELLOW_BASIC, 28, TextFormat::RIGHT, 180),
              746, 206);
    box_ = Place(*Asset(),
                 AddDestroyableItem(std::make_shared<ProfileCardBoxThumbnailSwf>(
                     [this, explain = std::move(explain)] { explain(*this); })),
                 48, 26);
  }

  // Sets all the fields, as a reused cell still shows its former box. The caller passes the time,
  // from which the rest of the period is counted.
  void Update(const ProfileCardBoxMast& kind, double now) {
    name_->SetText(kind.Name.empty() ? "スキン宝箱" : kind.Name);
    period_->SetText(DateTimeUtils::CreateDurationText(kind.ToTime, "開錠期間", "まで", -1000));
    rest_->SetText(DateTimeUtils::RestTime(now, kind.ToTime, false, "終了間近", "終了"));
    box_->Update(kind.BoxDesign);
  }
  void Open(const std::string& design) { box_->OpenBox(design); }

 private:
  std::shared_ptr<TextField> name_, period_, rest_;
  std::shared_ptr<ProfileCardBoxThumbnailSwf> box_;
};

class ProfileCardBoxListViewController : public AppViewController {
 public:
  ProfileCardBoxListViewController(DisplayObjectContainer& container, std::shared_ptr<MutableTopInfoModel> topInfo)
      : AppViewController(container, Content::PROFILE_CARD_BOX_LIST, "スキン宝箱",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_CARD_BOX}),
        topInfo_(std::move(topInfo)) {}

  // The table is ended before the base class takes the screen away. Enter builds one whenever
  // there is none.
  void Disappear(bool animated) override {
    EndView(table_);
    AppViewController::Disappear(animated);
  }

 private:
  // The first page takes the place of the whole list: a box that the server no longer has must not stay.
  Task<> Enter() override {
    Task<> loading = LoadSwfBundles(LinkageSWF::PROFILE);
    boxes_ = co_await ProfileCardRepository::GetBoxes(1, BOXES_OF_A_PAGE);
    // The cells take their clips from this bundle, so it must be loaded before the table asks for
    // the first cell.
    co_await loading;
    // Comes before the test for an empty list, so the badge is put right even if the screen closes
    // at once.
    NoteCount();
    if (boxes_->IsEmpty()) co_return Pop();
    if (!table_) AddTable();
    table_->UpdateVisibleCells();
  }

  void AddTable() {
    using namespace LayoutUtils;
    table_ = std::make_shared<SectionTableView>(CalculateContentRect(NAV_BAR_H, TAB_BAR_H, true, true), 30, 30, 30);
    table_->DelegateNumOfCellsInSection = [this](int) { return boxes_->CurrentCount(); };
    table_->DelegateCellSize = [](IndexPath) { return BOX_CELL; };
    // A reused cell keeps the callbacks it was made with. They read the index from the cell when
    // it is tapped, so the path must be set on every pass.
    table_->DelegateCell = [this](IndexPath path) {
      auto cell = table_->ReuseCell<ProfileCardBoxCell>();
      if (!cell) {
        cell = std::make_shared<ProfileCardBoxCell>(
            [this](AbstractCell& tapped) { Run(Open(tapped.IndexPath.Index), OnFailure::STAY); },
            [this](AbstractCell& tapped) { Explain(tapped.IndexPath.Index); });
      }
      cell->IndexPath = path;
      cell->Update(boxes_->FindBoxMast(boxes_->FindBox(path.Index)->BoxId), APIClock::Now());
      return cell;
    };
    table_->ScrollCallback = [this](float) {
      if (table_->IsMinScrollY()) LoadMoreIfAny();
    };
    View().AddChildAt(table_, 0);
  }

  void LoadMoreIfAny() {
    // The flag keeps further scroll events from asking for the same page again while one is under
    // way. With 120 boxes in all, pages start at 1, 51 and 101, and then the counts are equal and
    // the asking stops.
    if (!isLoadingMore_ && boxes_->CurrentCount() < boxes_->TotalCount) Run(LoadMore(), OnFailure::STAY);
  }

  Task<> LoadMore() {
    isLoadingMore_ = true;
    const InputLock lock;
    // Places count from 1, and the count is taken anew each time. If one of 50 loaded boxes has
    // been opened, 49 are left and the next page starts at 50.
    const int from = boxes_->CurrentCount() + 1;
    try {
      const ProfileCardBoxList page = co_await ProfileCardRepository::GetBoxes(from, BOXES_OF_A_PAGE);
      boxes_->AddBoxList(from, page);
    } catch (...) {
      isLoadingMore_ = false;  // the next scroll asks again
      throw;
    }
    isLoadingMore_ = false;
    table_->UpdateVisibleCells();
  }

  // The badge shows the total the list reports, not just the number loaded so far.
  void NoteCount() { topInfo_->ProfileCardInfo.ProfileCardBoxBadge = boxes_->TotalCount; }

  void Explain(int index) {
    const ProfileCardBoxMast kind = boxes_->FindBoxMast(boxes_->FindBox(index)->BoxId);
    // A kind without a page of its own opens nothing.
    if (!kind.DescURL.empty()) PresentModalWebViewController(*this, {.url = kind.DescURL});
  }

  // Opens on the server first and plays the animation only after a success. The box is then taken
  // out of the list, but the table is not refreshed until the result has been seen, so the cell
  // stays in place while it opens.
  Task<> Open(int index) {
    // Box and design are copied now, because the box is removed from the list before the animation
    // needs them.
    const ProfileCardBox box = *boxes_->FindBox(index);
    const std::string design = boxes_->FindBoxMast(box.BoxId).BoxDesign;
    // May be null if the row has no cell on view; then only the animation is left out. Stopping
    // the scroll keeps the row where it is.
    const auto cell = std::dynamic_pointer_cast<ProfileCardBoxCell>(table_->CellAtIndexPath({0, index}));
    table_->StopScroll();
    std::optional<ProfileCardBoxOpenResult> result;
    // Kept for after the catch block, since C++ allows no co_await inside a handler. Exceptions of
    // other kinds are not caught here and go up to Run.
    std::optional<APIError> error;
    try {
      result = co_await UnderLock(ProfileCardRepository::OpenBox(box.BoxUqId));
    } catch (const APIErrorException& failure) {
      error = failure.APIError;
    }
    if (error) {
      co_await ShowAPIErrorAsync(*error);
      if (!IsAnswered(*error)) co_return;  // it may be open already: the next tap then shows what was inside
      // The server has answered with a refusal, so the list here may be out of date and is loaded
      // again from the first page.
      co_return EnterAnew(OnFailure::STAY);
    }
    ApplicationLock::Lock(false, false);  // nothing lies over the box that springs open
    boxes_->RemoveBox(box.BoxUqId);
    NoteCount();
    co_await Delay(UNTIL_OPEN);
    if (cell) cell->Open(design);
    co_await Delay(OPENED);
    // Released before the result is shown, which the player has to be able to close.
    ApplicationLock::Unlock();

    co_await ShowInside(*result);
    if (boxes_->IsEmpty()) co_return Pop();
    table_->UpdateVisibleCells();
    if (!table_->ScrollRequired()) LoadMoreIfAny();  // nobody pulls at a short list
  }

  // By now the box is open and gone from the list. If its contents cannot be prepared for display,
  // this is logged and the result skipped, and Open goes on with the rest of the list.
  static Task<> ShowInside(ProfileCardBoxOpenResult result) {
    std::optional<ProfileCardBoxOpenResultDTO> shown;
    try {
      shown = ProfileCardBoxOpenResultDTO::Of(result, ProfileCardModelGenerator::Instance());
    } catch (const std::exception& error) {  // a part of which only the next master knows
      CrashReportHelper::LogException(error);
    }
    if (!shown) co_return;
    co_await ShowBoxResult(*shown);
  }

  // Shared with whoever made the screen, so a new badge count is seen there too.
  std::shared_ptr<MutableTopInfoModel> topInfo_;
  // Empty until the first page has come; the table is built only after that and reads it without a
  // check.
  std::optional<ProfileCardBoxList> boxes_;
  std::shared_ptr<SectionTableView> table_;
  bool isLoadingMore_ = false;
};

}  // namespace

ScreenPtr MakeBoxList(DisplayObjectContainer& container, std::shared_ptr<MutableTopInfoModel> topInfo) {
  return std::make_shared<ProfileCardBoxListViewController>(container, std::move(topInfo));
}

}  // namespace game
