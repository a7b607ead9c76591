// Another player's page, over whatever led to him: his profile cards, which can be liked, and all tags below them.
#include "engine/canvas/controls.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/models/profile/friends.h"
#include "game/screens/profile/player_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_request.h"
#include "game/ui/chrome/grid_view.h"
#include "game/ui/chrome/tag_cell_swf.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/player_lists.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The cards, one at a time, the last followed by the first.
class ProfileCardListPreviewView : public Component {
 public:
  // Fills the room above the tags; `top` and `height` are in pixels from the upper edge of the screen.
  void SetUp(float top, float height, int cards, std::function<void(int step)> turn) {
    // Canvas units for one stage pixel. On a canvas half as many units wide as the stage it is
    // 0.5, so a height of 600 pixels becomes 300 units.
    const float unit = RectOf(Object()).Size().x / LayoutUtils::STAGE_W;
    CanvasRect& area = RectOf(NodeAt(Object(), "Area"));
    area.SetSize({area.Size().x, height * unit});
    // `top` counts downwards from the upper edge and the canvas counts upwards, hence the minus.
    area.SetAnchoredPosition({0, -top * unit, 0});
    CanvasRect& content = RectOf(At(""));
    // The content shrinks to fit but never grows: 500 units in an area of 400 give 0.8, in an area
    // of 700 they give 1.
    const float scale = std::min(1.0f, height * unit / content.Size().y);
    content.Object().transform.SetLocalScale({scale, scale, 1});
    NodeAt<PageController>(At(""), "Pages").OnPageChanged = [turn = std::move(turn)](int x, int) { turn(x); };
    // With one card or none there is nothing to turn to, so swiping, arrows and dots all go.
    NodeAt<PageController>(At(""), "Pages").horizontal = cards > 1;
    At("/Turns").SetActive(cards > 1);
    At("/Dots").SetActive(cards > 1);
    At("/None").SetActive(cards == 0);
    for (int i = 0; i < cards; ++i) {
      // Each dot is a copy of the one in the template and is switched on by itself. dots_ is only
      // appended to, so SetUp is to run once for a view.
      dots_.push_back(&At("/Dots/Dot").Clone(&At("/Dots")));
      dots_.back()->SetActive(true);
    }
  }

  // The parent for the card. Its size is first set to that of the scroll area, so that one card
  // fills one page.
  SceneObject& Page() const {
    ScrollRect& pages = NodeAt<ScrollRect>(At(""), "Pages");
    pages.content->SetSize(RectOf(pages.Object()).Size());
    return pages.content->Object();
  }
  SceneObject& LikePlace() const { return At("/Like"); }

  void SetIndex(int index) {
    for (int i = 0; i < std::ssize(dots_); ++i) NodeAt(*dots_[i], "On").SetActive(i == index);
  }

 private:
  SceneObject& At(const std::string& path) const { return NodeAt(Object(), "Area/Content" + path); }

  std::vector<ObjectRef> dots_;
};

// Fetches the player, then builds the header and the grid of tags, and last the canvas with the
// profile cards. One card view is refilled for each card, and index_ tells which card it shows.
class PlayerInfoViewController : public AppViewController {
 public:
  PlayerInfoViewController(DisplayObjectContainer& container, std::uint64_t userId, std::string contentKey,
                           std::function<void()> dismiss)
      : AppViewController(container, Content::UNKNOWN, "プレイヤー情報"),
        userId_(userId),
        contentKey_(std::move(contentKey)),
        dismiss_(std::move(dismiss)) {}

  void Destroy() override {
    EndView(header_);
    EndView(tags_);
    AppViewController::Destroy();
  }

 private:
  static constexpr float PROFILE_CARD_AREA_RATE = 0.6f;  // of the height between the bars
  static constexpr int GRID_ROW = 2;                     // tags side by side

  Task<> Enter() override { return ShowFailureOf(ShowPlayer(), dismiss_); }

  Task<> ShowPlayer() {
    // Held to the end of the coroutine, past AddTags and AddCards, because SelectTag needs
    // preview_, which is set only in AddCards.
    const InputLock lock;
    Task<> loading = LoadSwfBundles(LinkageSWF::MAIN_ASSETS, LinkageSWF::TAG_DETAIL, LinkageSWF::TAG_CELL);
    const auto read = [](const JsonNode& data) { return std::make_shared<const PlayerInfoModel>(data); };
    player_ = co_await APIRequest("/friend/getuserdata")
                  .With("user_id", NumberText(userId_))
                  .With("from", contentKey_)
                  .SendAsync(read);
    // AddTags creates clips from these bundles and reads player_, so both the loading and the
    // answer have to be complete before it.
    co_await loading;
    AddTags();
    co_await AddCards();
  }

  static Rectangle ContentRect() {
    using namespace LayoutUtils;
    return CalculateContentRect(NAV_BAR_H, FOOTER_CLOSE_H, true, true);
  }

  void AddTags() {
    Rectangle rect = ContentRect();
    header_ = View().AddChild(std::make_shared<PlayerInfoHeaderView>(
        rect.height * PROFILE_CARD_AREA_RATE, player_->Tags.GetCount(), player_->Tags.GetTotalCount()));
    header_->y = rect.y;
    // The header's own height counts here, not the share it was given, and its shadow falls on the
    // grid. An area at y 100 with a height of 1000 and a header of 640 leaves the grid y 740 and
    // height 360.
    const float headerHeight = header_->HeightWithoutShadow();
    rect.y += headerHeight, rect.height -= headerHeight;

    const auto symbol = [](const char* name) { return LinkageSWF::CreateMovieClip(LinkageSWF::TAG_DETAIL, name); };
    tags_ = std::make_shared<GridView>(GRID_ROW, TagCellSwf::CELL_SIZE);
    tags_->DelegateCreateEmpty = [symbol] { return symbol("TagEmptyText"); };
    tags_->DelegateCreateSeparator = [symbol] { return symbol("Separator"); };
    tags_->SeparatorOffset = {20, 138};
    tags_->DelegateCreateCell = [this] { return CreateCell(); };
    tags_->DelegateUpdateCell = [this](DisplayObject& shown, int index) {
      // The cast to a reference throws if the cell is of another type; CreateCell is the one
      // source of this grid's cells.
      auto& cell = dynamic_cast<TagCellSwf&>(shown);
      const TagDetail tag = player_->Tags.GetTagAt(index);
      cell.Index = index;
      cell.Update(*tag);
      cell.SetIsGet(tag->IsGet());
    };
    tags_->UpdateTableRect(rect, 12, 40, 20);
    tags_->UpdateCellCount(player_->Tags.Count());
    // Beneath the header, so that its shadow lies over the tags.
    View().AddChildAt(tags_, 0);
  }

  std::shared_ptr<TagCellSwf> CreateCell() {
    const auto cell = std::make_shared<TagCellSwf>();
    cell->TagButton = std::make_shared<UIShiftDownButtonSwf>(
        *cell->Asset(), [this, cell = cell.get()](UIButtonSwf&) { SelectTag(cell->Index); });
    cell->TagButton->EnabledLongTouch = true;
    return cell;
  }

  void SelectTag(int index) {
    preview_->Object().SetActive(false);  // it would cover the detail
    // Brings the cards back when the detail closes. By then the preview may be gone, hence the
    // check.
    const auto closed = [this] {
      if (preview_) preview_->Object().SetActive(true);
    };
    Flows::Start(TagDetailFlow{player_->Tags.GetTagAt(index)->Tag.Id, WhileAlive(closed), userId_});
  }

  Task<> AddCards() {
    const ObjectRef view = co_await LoadTemplate("canvas/profile_card_list_preview", "ProfileCardListPreviewCanvas");
    ShowCanvas(*view, CameraHelper::Canvas_Camera_29());
    preview_ = &view->AddComponent<ProfileCardListPreviewView>();
    const int cards = static_cast<int>(player_->ProfileCards.size());
    const Rectangle rect = ContentRect();
    preview_->SetUp(rect.y, rect.height * PROFILE_CARD_AREA_RATE, cards, [this](int step) { ShowCard(index_ + step); });
    // Everything below reads a card, and front() on an empty list is undefined. SetUp has already
    // switched on the node for having none.
    if (cards == 0) co_return;

    // On his own page the player gets no like button. For others the state of the like is taken
    // from the first card, while SendLike names the player and not a card.
    if (userId_ != UserManager::Instance().User().UserId) {
      const ProfileCardLike& like = player_->ProfileCards.front()->Like;
      Task<> addingLike = ProfileCardLikeButtonView::Create(
          LikeDTO(like.LikeCount, like.AlreadyLike, like.LikeEnabled), &preview_->LikePlace(),
          [this](ProfileCardLikeButtonView& button) { Run(SendLike(&button), OnFailure::STAY); });
      co_await addingLike;
    }
    card_ = co_await ProfileCardView::Create(&preview_->Page());
    // card_ is empty until the line above finishes. A turn made meanwhile has already moved
    // index_, so this shows the card that the dots point to.
    ShowCard(index_);
  }

  // Takes an index one step beyond either end and wraps it: with three cards, 3 becomes 0 and -1
  // becomes 2. There has to be at least one card.
  void ShowCard(int index) {
    const int cards = static_cast<int>(player_->ProfileCards.size());
    index_ = index < 0 ? cards - 1 : index < cards ? index : 0;
    if (card_) card_->ShowCard(ProfileCardView::LookOf(*player_->ProfileCards[index_], player_->User));
    preview_->SetIndex(index_);
  }

  // The button is held by a handle and checked after the wait, since it may be gone when the
  // answer comes. On failure it is opened again, and the exception goes on to Run, which was
  // started with OnFailure::STAY.
  Task<> SendLike(Handle<ProfileCardLikeButtonView> button) {
    const InputLock lock;
    try {
      co_await ProfileCardRepository::SendLike(userId_);
    } catch (...) {
      if (button) button->Open();
      throw;
    }
    if (button) button->StartLikedAnimation();
  }

  std::uint64_t userId_;
  std::string contentKey_;
  std::function<void()> dismiss_;
  std::shared_ptr<const PlayerInfoModel> player_;
  std::shared_ptr<PlayerInfoHeaderView> header_;
  std::shared_ptr<GridView> tags_;
  Handle<ProfileCardListPreviewView> preview_;
  Handle<ProfileCardView> card_;
  int index_ = 0;
};

// The modal layer around the player's page. It keeps its own copy of the flow, from which it makes
// the page and takes the callback for closing.
class PlayerInfoModal : public ModalNavigationController {
 public:
  explicit PlayerInfoModal(PlayerInfoFlow flow)
      : ModalNavigationController(*CameraHelper::ModalLayer(), true), flow_(std::move(flow)) {}

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override {
    return std::make_shared<PlayerInfoViewController>(ContentView(), flow_.userId, flow_.contentKey,
                                                      WhileAlive([this] { Dismiss(); }));
  }

  void Dismiss() override {
    Disappear(true);
    Destroy();
    // Taking the callback out before the call makes it run at most once, even if Dismiss is called
    // again. It comes last, so the modal has been taken down before the caller goes on.
    if (const auto closed = std::exchange(flow_.closed, nullptr)) closed();
  }

  PlayerInfoFlow flow_;
};

}  // namespace

void RegisterPlayerInfo() {
  Flows::Register<PlayerInfoFlow>([](const PlayerInfoFlow& flow) {
    const auto modal = std::make_shared<PlayerInfoModal>(flow);
    modal->AddCloseButton(nullptr);
    AppViewController::Present(modal);
  });
}

}  // namespace game
