/*
 * Draws the parts of the partner search: player cells with their play styles, the partner found,
 * the waiting footer, the menus and the form for an id. The views send no requests themselves:
 * taps go out through callbacks given at construction, and their owners bring in new state through
 * Update or constructor arguments. Positions are in the units of the artwork, which is then scaled
 * as a whole to the screen. The order matters where a size is read, because texts, numbers and
 * scales must be set first.
 */
#include "game/screens/colosseum/partner_views.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/colosseum.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/texts/text_input.h"

namespace game {

using ChromeParts::ButtonOn, ChromeParts::Place;

// --- Players

TagColosseumPlayStyleView::TagColosseumPlayStyleView() {
  AddAsset();
  // Takes no taps, so that they reach what lies around it; the search's top header, for one, is a
  // single button with two of these on it.
  mouseEnabled = mouseChildrenEnabled = false;
  Place(*Asset(), IconFactory::TagStyle(51));
  title_ = Place(
      *Asset(),
      ChromeParts::Field(CorvaneText::FONT_GOTHIC, ColorUtils::HexToColor(0xCABFB5), 32, TextFormat::LEFT, 500), 73, 5);
  // Shows the words for "not set" until a style arrives.
  Update("");
}

// An empty title stands for a place without a style.
void TagColosseumPlayStyleView::Update(std::string_view title) {
  title_->SetText(title.empty() ? "未設定" : title);
}

namespace {

using StyleViews = std::array<std::shared_ptr<TagColosseumPlayStyleView>, 2>;

// Fills each of the two places, so a reused cell keeps nothing of its last player. One style gives
// its text in the first place and "not set" in the second; a third style would not be shown.
void ShowStyles(const StyleViews& views, const TagPlayStyles& styles) {
  for (std::size_t i = 0; i < views.size(); ++i) views[i]->Update(i < styles.size() ? styles[i].Text : "");
}

}  // namespace

TagPartnerCell::TagPartnerCell(UserCellCallbacks callbacks)
    : UserCell(BattleClip("PartnerCell", LinkageSWF::FRIEND), std::move(callbacks)) {
  AddUsernameStatus();
  AddRank(84);
  AddComment(GetRect().width - 100);
  AddHistory(86);
  const auto place = AddChild(AsMovieClip(Asset(), "tag_style_mc"));
  // The two places lie below each other, at 10 and 70.
  for (float top = 10; auto& style : styles_) {
    style = Place(*place, AddDestroyableItem(std::make_shared<TagColosseumPlayStyleView>()), 30, top);
    top += 60;
  }
  AddDisable();
  AddButton();
  AddCellBodyButton();
}

void TagPartnerCell::Update(const UserModel& player, const TagPlayStyles& styles, TagStatus status, bool isNew) {
  UserCell::Update(player, true);
  UpdateNewIcon(isNew);
  ShowStyles(styles_, styles);
  // The status number is the frame of the button, so the values of TagStatus and the frames in the
  // artwork have to agree.
  UpdateButtonFrame(static_cast<int>(status));
  // UNKNOWN turns off the whole cell. ESTABLISHED and NOT_AVAILABLE turn off just the button, so
  // the rest of the cell keeps its enabled state.
  SetEnabled(status != TagStatus::UNKNOWN);
  if (button_) button_->SetEnabled(status != TagStatus::ESTABLISHED && status != TagStatus::NOT_AVAILABLE);
}

TagPartnerProtectionCell::TagPartnerProtectionCell(UserCellCallbacks callbacks, PositiveCallback selectProtect)
    : TagPartnerCell(std::move(callbacks)) {
  // Passes the cell itself to the callback, which lets the owner find the friend through Section
  // and Index. An empty callback makes the button do nothing.
  protect_ = AddChild(AddDestroyableItem(std::make_shared<FriendProtectButton>([this, selectProtect] {
    if (selectProtect) selectProtect(*this);
  })));
}

void TagPartnerProtectionCell::Update(const TagColosseumFriendModel& player) {
  TagPartnerCell::Update(player, player.PlayStyles, player.TagStatus, false);
  // A step of its own, so that a toggle can change the button without drawing the cell again.
  UpdateProtect(player.IsProtect);
}

TagColosseumFoundPartnerView::TagColosseumFoundPartnerView(const TagColosseumPlayerModel& partner) {
  constexpr float CAPTION_HEIGHT = 66;
  AddAsset();
  cell_ = Place(*Asset(), AddDestroyableItem(std::make_shared<TagPartnerCell>()), 0, CAPTION_HEIGHT);
  // The cell gets no callbacks and is disabled through UNKNOWN, as it just shows the partner.
  // SetVisibleDisabled follows Update, which sets the enabled state.
  cell_->Update(partner, partner.PlayStyles, TagStatus::UNKNOWN, false);
  cell_->SetVisibleDisabled(false);
  found_ = Place(*Asset(), ReadySymbol("TagPartnerFoundText"), TagPartnerCell::WIDTH / 2);
  Layout();
}

// Scales before centring, since the centre depends on the size. Then x is set again from the
// cell's width alone: if the stage is 100 wider than the scaled cell, x is 50.
void TagColosseumFoundPartnerView::Layout() {
  const float scale = ReadyContentScale();
  Scale(*Asset(), scale);
  LayoutUtils::SetCenterOfRect(*Asset(), ReadyContentRect());
  Asset()->x = (LayoutUtils::STAGE_W - TagPartnerCell::WIDTH * scale) / 2;  // the words reach beyond the cell
}

void TagColosseumFoundPartnerView::ShowCompletedText() {
  // Stands on the same axis as the words above and 66 below the cell. Being inside the asset, it
  // takes on the scale that Layout has set. It starts at half size and grows to full size in 0.3
  // seconds.
  const auto text = Place(*Asset(), ReadySymbol("TagCompleteText"), found_->x, cell_->y + TagPartnerCell::HEIGHT + 66);
  Scale(*text, 0.5f);
  ScaleTo(*text, 1, 0.3f, 0, true, "easeOutBack");
  AudioManager::PlayAudioEvent(SE::COMMON_1);
}

TagColosseumApproveWaitingFooter::TagColosseumApproveWaitingFooter(int seconds, ReadyAction timeout)
    : AbstractFooterView(ReadySymbol("TagApproveWaitingFooter")) {
  // Stops the count before it reports, and calls timeout last, so nothing of the footer is used
  // after the owner has reacted.
  const auto over = [this, timeout = std::move(timeout)] {
    StopCountDown();
    timeout();
  };
  countDown_ = AddDestroyableItem(std::make_shared<CountDownViewSwf>(CountDownType::NORMAL, over, [](int) {}));
  AsMovieClip(AsMovieClip(Asset(), "countDown_mc"), "body_mc")->AddChild(countDown_);
  countDown_->StartCountDown(seconds);
  Layout();
}

void TagColosseumApproveWaitingFooter::StopCountDown() {
  countDown_->StopCountDown();
}

// The count stops first, so it cannot run out while the footer slides down by its own height.
void TagColosseumApproveWaitingFooter::Hide() {
  StopCountDown();
  MoveTo(Asset()->x, Asset()->y + Asset()->height(), 0.2f, Asset().get());
}

// --- Menus

TagSearchFooterView::TagSearchFooterView(bool isBattleTerm, ReadyAction search)
    : AbstractFooterView(BattleClip("TagSearchFooterView")) {
  const auto button = AsMovieClip(Asset(), "button_mc");
  // Measured by base_, because the balloon added below belongs to the asset too and would distort
  // its size. The position at the end uses base_ for the same reason.
  button->x = (base_->width() - button->width()) / 2;
  AddDestroyableItem(ButtonOn(*button, std::move(search)));
  const auto balloon = BattleClip("TagSearchBalloon");
  balloon->gotoAndStop(isBattleTerm ? 1 : 2);
  // The balloon lies over the footer and must not catch the button's taps.
  balloon->mouseEnabled = balloon->mouseChildrenEnabled = false;
  Place(*Asset(), balloon, base_->width() / 2, 40);

  const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
  Scale(*Asset(), rect.width / LayoutUtils::PSD_W);
  Asset()->x = (LayoutUtils::STAGE_W - base_->width() * Asset()->scaleX) / 2;
  // Rests on the lower edge with 1 unit of overlap: with the edge at 1000, a base height of 200
  // and a scale of 0.5, y is 901 and the footer ends at 1001.
  Asset()->y = rect.Bottom() + 1 - base_->height() * Asset()->scaleX;
}

TagColosseumSearchTopHeaderView::TagColosseumSearchTopHeaderView(ReadyAction selected)
    : AppDisplayObjectContainer(BattleClip("SearchTopHeader", LinkageSWF::TAG_COLOSSEUM_SEARCH_TOP)) {
  // The two styles stand side by side, at 28 and 460.
  for (float left = 28; auto& style : styles_) {
    style = Place(*Asset(), AddDestroyableItem(std::make_shared<TagColosseumPlayStyleView>()), left, 95);
    left = 460;
  }
  Scale(*Asset(), LayoutUtils::SCALE_X);
  // The whole header is the button, so a tap on either style opens the same choice.
  AddDestroyableItem(
      std::make_shared<UIButtonSwf>(*Asset(), [selected = std::move(selected)](UIButtonSwf&) { selected(); }));
}

// A fixed height in artwork units times the scale, not a measured one. The search's top places its
// scrolled content by it.
float TagColosseumSearchTopHeaderView::BaseHeight() const {
  return 180 * Asset()->scaleX;
}

void TagColosseumSearchTopHeaderView::Update(const TagPlayStyles& styles) {
  ShowStyles(styles_, styles);
}

TagColosseumSearchTopView::TagColosseumSearchTopView(bool isReceiveNew, bool isRequestLimit, const Actions& actions)
    : AppDisplayObjectContainer(BattleClip("SearchTopView", LinkageSWF::TAG_COLOSSEUM_SEARCH_TOP)) {
  using namespace Content;
  // At the limit both invite buttons carry this message; the other buttons have none.
  const auto full = isRequestLimit ? std::optional<std::string>("これ以上誘えません") : std::nullopt;
  const struct {
    const char *panel, *name;
    Content::Name content;
    bool isNew;
    std::optional<std::string> message;
  } BUTTONS[] = {{"withFriend_mc", "inviteList_btn", TAG_COLOSSEUM_SEARCH_RECEIVE_LIST, isReceiveNew, {}},
                 {"withFriend_mc", "playerId_btn", TAG_COLOSSEUM_SEARCH_PLAYER_ID, false, full},
                 {"withFriend_mc", "friend_btn", TAG_COLOSSEUM_SEARCH_FRIEND, false, full},
                 {"withFriend_mc", "approveList_btn", TAG_COLOSSEUM_SEARCH_REQUEST_LIST, false, {}},
                 {"other_mc", "matching_btn", TAG_COLOSSEUM_SEARCH_QUICK_SEARCH, false, {}}};
  for (const auto& button : BUTTONS) {
    const auto panel = AsMovieClip(Asset(), button.panel);
    const auto clip = AsMovieClip(panel, button.name);
    // Copies the callback and the content, since actions and the table end with the constructor
    // while the button lives on.
    const auto open = [select = actions.open, content = button.content] { select(content); };
    panel->AddChild(AddDestroyableItem(std::make_shared<StatusButton>(clip, button.isNew, button.message, open)));
  }
  for (const auto& [name, height, color] :
       {std::tuple("withFriend_mc", 902.0f, 0xAB531C), std::tuple("other_mc", 354.0f, 0x0A4B88)}) {
    // Put in at index 0, so that the frame lies behind the panel's buttons, which are already
    // there.
    AsMovieClip(Asset(), name)
        ->AddChildAt(std::make_shared<StitchedFrameViewSwf>(height, ColorUtils::HexToColor(color)), 0);
  }
  const auto pages = AsMovieClip(Asset(), "sns_mc");
  AddDestroyableItem(ButtonOn(*AsMovieClip(pages, "search_btn"), actions.searchPage));
  AddDestroyableItem(ButtonOn(*AsMovieClip(pages, "share_btn"), actions.sharePage));
}

TagColosseumSearchRemainCountView::TagColosseumSearchRemainCountView(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)) {
  const auto place = AsMovieClip(Asset(), "numbers");
  // The clip "numbers" serves as a mark for the position; Update then moves the number sideways to
  // fit the text before it.
  count_ = Place(*Asset(),
                 AddDestroyableItem(ChromeParts::Number(NumberStyle::YELLOW100, 44, BitmapFontDisplay::Align::LEFT)),
                 place->x, place->y);
}

// Sets the number before its width is read, as more digits push the second text further. With the
// first text at 0 and 120 wide, the number stands at 125; if it is 44 wide, the second text stands
// at 174.
void TagColosseumSearchRemainCountView::Update(int remainCount) {
  constexpr float GAP = 5;
  const auto before = AsMovieClip(Asset(), "text1_mc");
  count_->SetNum(remainCount);
  count_->x = before->x + before->width() + GAP;
  AsMovieClip(Asset(), "text2_mc")->x = count_->x + count_->width() + GAP;
}

TagColosseumSearchPlayerIdView::TagColosseumSearchPlayerIdView(const std::string& ownDisplayId,
                                                               const std::string& playerId, int remainCount,
                                                               ReadyAction showOwnId,
                                                               std::function<void(const std::string&)> confirmed)
    : AppDisplayObjectContainer(BattleClip("SearchPlayerIDView", LinkageSWF::TAG_COLOSSEUM_INVITE)) {
  input_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<InputUserIdView>(AsMovieClip(Asset(), "input_mc"))));
  // Comes before Valid is asked below, so a remembered id enables the search button at once.
  input_->SetId(playerId);
  search_ = AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "search_btn"), [this, confirmed = std::move(confirmed)] {
    // The keyboard closes before the id is handed on, because the callback opens another screen
    // and this view ends.
    input_->CloseKeyboard();
    confirmed(input_->Id());
  }));
  search_->SetEnabled(input_->Valid());
  const auto remain = std::make_shared<TagColosseumSearchRemainCountView>(AsMovieClip(Asset(), "remain_txt"));
  Asset()->AddChild(AddDestroyableItem(remain))->Update(remainCount);

  const auto ownId = AsMovieClip(Asset(), "myself_id_mc");
  Place(*ownId,
        ChromeParts::Field(CorvaneText::FONT_NUMBER, CorvaneText::COLOR_YELLOW_LIGHT, 50, TextFormat::RIGHT, 540,
                           ownDisplayId),
        336, 14);
  AddDestroyableItem(ButtonOn(*ownId, std::move(showOwnId)));

  // The first handler enables the button just while the typed id is valid. Both use this view,
  // which keeps what the registrations return in typing_.
  typing_ = {input_->InputTextChangeEvent([this](const auto& typed) { search_->SetEnabled(typed.IsValidate); }),
             input_->InputTextFocusEvent([this](const InputTextFocusEventArg& focus) {
               // Runs on each change of focus: losing it puts the form back in the centre, gaining
               // it then moves the form up from there.
               Layout();
               if (focus.IsFocus) Asset()->y = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.y;  // above the keyboard
             })};
  Layout();
}

void TagColosseumSearchPlayerIdView::Layout() {
  LayoutUtils::ScaleToStageScale(*Asset(), 1);
  LayoutUtils::SetCenterOfRectExcludeTabNavBar(*Asset());
}

}  // namespace game
