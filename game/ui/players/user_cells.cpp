/*
 * Builds the cells that show a player, with leader, name, rank, comment, battles, tags and
 * buttons. The constructors add the parts that a variant wants and its artwork has; the methods of
 * UserCell check for missing ones, so one Update serves them all. Update refreshes most parts in
 * place but makes the leader's thumbnail and the tags anew. Those, like the new icon, are not
 * registered with AddDestroyableItem, so Destroy has to end them. FriendCell wraps such a cell to
 * show a date with it.
 */
#include "game/ui/players/user_cells.h"

#include "game/models/profile/friends.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/tag_cell_swf.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Read with the same index as the helper's thumbnails: the order here is their order from left to
// right, and each thumbnail needs an entry.
constexpr std::array LENT_TRIBES = {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON};

// Stops at once with a clear message if the artwork is not there, as the constructors go on to use
// the clip without a check.
std::shared_ptr<MovieClip> FriendClip(std::string_view symbol) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, symbol);
  if (!clip) throw std::logic_error("The artwork of the players' cells is not loaded.");
  return clip;
}

std::shared_ptr<BitmapFontDisplay> CreamNumber(BitmapFontDisplay::Align align) {
  return ChromeParts::Number(NumberStyle::CREAM100, 44, align);
}

// Without a callback it lets taps through.
std::shared_ptr<CardThumbnailSwf> PlainThumbnail(CardThumbnailSwf::SelectedCallback selected) {
  // Has to be read before the callback is moved away in the next line.
  const bool takesTaps = selected != nullptr;
  auto thumbnail = CardThumbnailSwf::Create(std::move(selected), false, false);
  thumbnail->Lock(!takesTaps);
  return thumbnail;
}

}  // namespace

// --- Small parts

BattleHistoryLabel::BattleHistoryLabel()
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "BattleHistoryLabel")) {
  for (auto* number : {&count_, &won_})
    *number =
        ChromeParts::Place(*Asset(), AddDestroyableItem(CreamNumber(BitmapFontDisplay::Align::LEFT)), 0, -7 / 3.0f);
  // The count and its label are made transparent but stay in the row, so Update still leaves room
  // for them to the left of the wins.
  count_->alpha = AsMovieClip(Asset(), "count_mc")->alpha = 0;
}

void BattleHistoryLabel::Update(std::string_view won, std::string_view count) {
  constexpr float MAX_WIDTH = 218, GAP = 10;
  for (const auto& [number, text] : {std::pair(won_, won), std::pair(count_, count)}) {
    // Back to full size first, or the narrowing for the last text would count in the measure of
    // this one.
    number->scaleX = 1;
    number->SetString(text);
    number->scaleX = number->GetFontScale(MAX_WIDTH);
  }
  // Sets the four parts side by side, each 10 behind the one before. Widths of 60, 40, 50 and 30
  // start at 0, 70, 120 and 180, which makes a total width of 210.
  float left = 0;
  const std::shared_ptr<DisplayObject> row[] = {count_, AsMovieClip(Asset(), "count_mc"), won_,
                                                AsMovieClip(Asset(), "won_mc")};
  for (const auto& part : row) {
    part->x = left;
    left += part->width() + GAP;
  }
}

// The right edge of the last part, so it holds only after Update has laid out the row.
float BattleHistoryLabel::TotalWidth() const {
  const auto last = AsMovieClip(Asset(), "won_mc");
  return last->x + last->width();
}

CellUserCommentText::CellUserCommentText(float maxWidth, float maxHeight) {
  key_ = TTFCacheKey::CELL_USER_COMMENT;
  AddText(
      CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_DARK, 28, TextFormat::LEFT, true));
  field_->SetWidth(maxWidth);
  field_->SetHeight(maxHeight);
}

CellXpText::CellXpText(float maxWidth, float maxHeight) {
  key_ = TTFCacheKey::CELL_XP;
  AddText(CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_LIME, 32, TextFormat::LEFT, true));
  field_->SetWidth(maxWidth);
  field_->SetHeight(3 * maxHeight);
}

FriendCellHelper::FriendCellHelper(std::shared_ptr<MovieClip> asset, std::function<void(const MetaCard&)> selected)
    : AppDisplayObjectContainer(std::move(asset)) {
  CardThumbnailSwf::SelectedCallback tapped;
  // Passes on the card that the thumbnail holds when it is tapped, not one fixed now. Without a
  // callback tapped stays null, and the thumbnails let taps through.
  if (selected) tapped = [selected](CardThumbnailSwf& thumbnail) { selected(thumbnail.Card); };
  // The thumbnails start at 125, 265 and so on, in steps of 140.
  for (float left = 125; auto& thumbnail : thumbnails_) {
    thumbnail = ChromeParts::Place(*Asset(), AddDestroyableItem(PlainThumbnail(tapped)), left, 13);
    Scale(*thumbnail, 0.62f);
    left += 140;
  }
}

// Each thumbnail is shown or hidden anew, so a reused cell keeps no card of the last player.
// Without a helper all are hidden; without a card for a tribe, just that one.
void FriendCellHelper::Update(const HelperModel* helper) {
  for (std::size_t i = 0; i < thumbnails_.size(); ++i) {
    const MetaCard card = helper ? helper->Item(LENT_TRIBES[i]) : nullptr;
    thumbnails_[i]->visible = card != nullptr;
    if (card) thumbnails_[i]->Update(card, CardSort::GETTIME);
  }
}

FriendProtectButton::FriendProtectButton(std::function<void()> selected)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Icon_FriendProtect")) {
  Asset()->x = 868;
  UpdateProtect(false);
  AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), std::move(selected)));
}

// Frame 2 is the protected state, frame 1 the open one.
void FriendProtectButton::UpdateProtect(bool isProtected) {
  AssetAsMovieClip()->gotoAndStop(isProtected ? 2 : 1);
}

FriendRegisterTimeView::FriendRegisterTimeView() : AppDisplayObjectContainer(FriendClip("RegisterTimeLabel")) {
  using ChromeParts::Field, ChromeParts::Place, ColorUtils::HexToColor;
  Place(*Asset(), Field(FontFace::MODEMIN, HexToColor(0xFFE2B3), 30, TextFormat::LEFT, 458, "戦友登録日"), 36, 16);
  // Stays empty until FriendCell passes in the date; only the label before it is fixed.
  date_ = Place(*Asset(), Field(FontFace::MARVERICK, HexToColor(0xFDF1DE), 32, TextFormat::RIGHT, 412), 0, 12);
}

// --- The cell

UserCell::UserCell(UserCellCallbacks callbacks) : UserCell(FriendClip("FriendCell"), std::move(callbacks)) {
  // Only this constructor adds the standard parts. The one that takes an artwork leaves the choice
  // to the variant.
  AddStandardParts();
}

// The base gets a copy of callbacks.select, and it is initialized before the members, so the
// callbacks are still whole at that point and can be moved afterwards.
UserCell::UserCell(std::shared_ptr<MovieClip> asset, UserCellCallbacks callbacks)
    : AbstractCell(callbacks.select), callbacks_(std::move(callbacks)) {
  asset->StopAll();
  // Measured before any part is added, so the size is that of the bare artwork. It also has to
  // come before the asset is moved away.
  rect_ = {0, 0, asset->width(), asset->height()};
  AddAsset(std::move(asset));
}

void UserCell::AddStandardParts() {
  constexpr float COMMENT_MARGINS = 100;
  AddUsernameStatus();
  AddRank(84);
  // The comment starts at 50, so taking off 100 leaves the same margin on the right: a cell 960
  // wide gives it 860.
  AddComment(rect_.width - COMMENT_MARGINS);
  AddHistory(86);
  AddHelperIfExists();
  // Comes before the button, so that the button, lifted later, lies above the clip for the
  // disabled state.
  AddDisable();
  AddButton();
  AddCellBodyButton();
}

void UserCell::AddUsernameStatus() {
  const auto name = std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL);
  usernameStatus_ = ChromeParts::Place(*Asset(), AddDestroyableItem(name), 252, 24);
}

void UserCell::AddRank(float top) {
  rank_ = ChromeParts::Place(*Asset(), AddDestroyableItem(CreamNumber(BitmapFontDisplay::Align::RIGHT)), 466, top);
}

void UserCell::AddComment(float maxWidth) {
  comment_ =
      ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<CellUserCommentText>(maxWidth, 100)), 50, 264);
}

void UserCell::AddHistory(float top) {
  history_ = ChromeParts::Place(*Asset(), AddDestroyableItem(std::make_shared<BattleHistoryLabel>()), 0, top);
}

// Depends on the artwork: without a "helper_mc" the cell has no helper, and helper_ stays null.
void UserCell::AddHelperIfExists() {
  const auto clip = Asset()->FindMovieClip("helper_mc");
  if (!clip) return;
  std::function<void(const MetaCard&)> selected;
  // Adds the cell to the call, so that the receiver knows whose card was tapped.
  if (callbacks_.helperCard) selected = [this](const MetaCard& card) { callbacks_.helperCard(*this, card); };
  helper_ = AddChild(AddDestroyableItem(std::make_shared<FriendCellHelper>(clip, selected)));
}

void UserCell::AddDisable() {
  disabled_ = Asset()->FindMovieClip("disabled_mc");
  // Moved from the artwork to the cell itself, and hidden until the cell is disabled.
  if (disabled_) AddChild(disabled_)->visible = false;
}

void UserCell::AddButton() {
  button_ = LiftButton("btn", [this] { SelectPositive(); });
}

// Takes the clip out of the artwork and makes it a child of the cell, above the artwork and apart
// from the body button that is made on it. Gives null if the artwork has no such clip, so a caller
// has to allow for that or know its artwork.
std::shared_ptr<UIShiftDownButtonSwf> UserCell::LiftButton(std::string_view clipName, std::function<void()> action) {
  const auto clip = Asset()->FindMovieClip(clipName);
  return clip ? AddDestroyableItem(ChromeParts::ButtonOn(*AddChild(clip), std::move(action))) : nullptr;
}

// Made only if someone wants the tap; otherwise the body of the cell has no button.
void UserCell::AddCellBodyButton() {
  if (callbacks_.playerDetail)
    bodyButton_ = AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { callbacks_.playerDetail(*this); }));
}

void UserCell::Update(const UserModel& user, bool isLastHighestClassId) {
  // The flag chooses which class is shown with the name: the highest one or the current one.
  if (usernameStatus_) {
    usernameStatus_->Update(isLastHighestClassId ? UserStatusTransformer::HighestClass(user)
                                                 : UserStatusTransformer::CurrentClass(user));
  }
  if (rank_) rank_->SetString(UserDisplayConverter::Rank(user));
  if (comment_) comment_->SetText(UserDisplayConverter::UserComment(user));
  AddCardThumbnail(user.LeaderCard);
  UpdateNewIcon(user.IsNew);
  UpdateBattleHistoryCount(UserDisplayConverter::BattleWonCount(user), UserDisplayConverter::BattleCount(user));
  // Comes after the new counts, which change the width. The right edge is kept at 917: a width of
  // 210 puts the label at 707.
  if (history_) history_->x = 917 - history_->TotalWidth();
  UpdateHelper(user);
  AddTags({UserDisplayConverter::Tag1(user), UserDisplayConverter::Tag2(user)});
}

// Ends the old thumbnail before it makes the next, or each Update would leave one more on the
// cell.
void UserCell::AddCardThumbnail(const MetaCard& card) {
  EndView(cardThumb_);
  CardThumbnailSwf::SelectedCallback tapped;
  // Reports the cell and not the thumbnail. If nobody listens, tapped stays null and the taps go
  // through.
  if (callbacks_.leaderCard) tapped = [this](CardThumbnailSwf&) { callbacks_.leaderCard(*this); };
  cardThumb_ = ChromeParts::Place(*Asset(), PlainThumbnail(tapped), 48, 3);
  cardThumb_->Update(card, CardSort::LEVEL);
}

// Replaces all tags of the last player. An empty list just removes them, which is how Destroy uses
// it.
void UserCell::AddTags(std::initializer_list<const TagDetailModel*> tags) {
  constexpr float SCALE = 0.7f, GAP = 20;
  for (auto& cell : tags_) EndView(cell);
  tags_.clear();
  for (float left = 238; const TagDetailModel* tag : tags) {
    // A missing tag takes no room: if the first is null, the second moves to its place at 238.
    if (!tag) continue;
    const auto cell = tags_.emplace_back(ChromeParts::Place(*Asset(), std::make_shared<TagCellSwf>(), left, 145));
    Scale(*cell, SCALE);
    cell->Update(*tag);
    cell->SetIsGet(tag->IsGet());
    // Moves on by the scaled width and the gap. With a cell width of 200 the second tag would
    // start at 238 + 140 + 20 = 398.
    left += SCALE * TagCellSwf::CELL_SIZE.x + GAP;
  }
}

void UserCell::UpdateHelper(const UserModel& user) {
  if (helper_) helper_->Update(UserDisplayConverter::Helper(user));
}

void UserCell::UpdateBattleHistoryCount(std::string_view battleWonCount, std::string_view battleCount) {
  if (history_) history_->Update(battleWonCount, battleCount);
}

void UserCell::UpdateCardThumbPieceColor(bool white) {
  if (cardThumb_) cardThumb_->UpdatePieceColor(white);
}

void UserCell::UpdateButtonFrame(int buttonFrame) {
  // Looked for in the cell and not in Asset(), since LiftButton has moved it out of there.
  if (const auto clip = FindMovieClip("btn")) clip->gotoAndStop(buttonFrame);
}

void UserCell::LeftIcon(CardIcon icon, bool enabled) {
  if (cardThumb_) cardThumb_->LeftIcon(icon, enabled);
}

// The icon is made once and shown again later, so the container counts only at the call that makes
// it.
void UserCell::AddNewIcon(DisplayObjectContainer& container) {
  if (!newIcon_) newIcon_ = ChromeParts::Place(container, std::make_shared<NewIcon>(NewIconType::CELL), 837, -6);
  newIcon_->visible = true;
}

void UserCell::UpdateNewIcon(bool isNew) {
  isNew ? AddNewIcon(*Asset()) : RemoveNewIcon(false);
}

// With false the icon is just hidden and can be used again; with true it is ended, for a cell that
// goes away.
void UserCell::RemoveNewIcon(bool isDestroy) {
  if (newIcon_) newIcon_->visible = false;
  if (isDestroy) EndView(newIcon_);
}

// A cell without the button counts as not enabled.
bool UserCell::Enabled() const {
  return button_ && button_->Enabled();
}

// Button and disabled clip take turns: disabling also hides the button and shows the clip.
void UserCell::SetEnabled(bool enabled) {
  if (button_) button_->SetEnabled(enabled);
  SetVisibleCellButton(enabled);
  SetVisibleDisabled(!enabled);
}

void UserCell::SetVisibleCellButton(bool isVisible) {
  if (button_) button_->SetVisible(isVisible);
}

void UserCell::SetVisibleDisabled(bool isVisible) {
  if (disabled_) disabled_->visible = isVisible;
}

void UserCell::SetVisibleHelper(bool isVisible) {
  if (helper_) helper_->visible = isVisible;
}

void UserCell::SetCellBodyY(float toY) {
  if (bodyButton_) bodyButton_->SetY(toY);
}

// Ends the parts that are not registered with AddDestroyableItem, before the base takes down the
// rest.
void UserCell::Destroy() {
  EndView(cardThumb_);
  AddTags({});
  RemoveNewIcon(true);
  AbstractCell::Destroy();
}

// --- Its variants

UserPreviewCell::UserPreviewCell(PositiveCallback leaderCard, PositiveCallback playerDetail)
    : UserCell({.leaderCard = std::move(leaderCard), .playerDetail = std::move(playerDetail)}) {
  // The standard parts are made in any case, so the ones that a preview does not need are hidden
  // here.
  SetVisibleCellButton(false);
  SetVisibleHelper(false);
}

// The base clip alone sets the size, not the whole artwork.
Rectangle UserPreviewCell::GetRect() const {
  const auto base = AsMovieClip(Asset(), "base_mc");
  return {0, 0, base->width(), base->height()};
}

FriendProtectionCell::FriendProtectionCell(UserCellCallbacks callbacks, PositiveCallback selectProtect)
    : UserCell(std::move(callbacks)) {
  // Sits on the cell itself, above the artwork, and reports the cell. The callback may be null, so
  // it is checked at the tap.
  protect_ = AddChild(AddDestroyableItem(std::make_shared<FriendProtectButton>([this, selectProtect] {
    if (selectProtect) selectProtect(*this);
  })));
}

void FriendProtectionCell::Update(const FriendModel& player, bool isLastHighestClassId) {
  UserCell::Update(player, isLastHighestClassId);
  UpdateProtect(player.IsProtect);
}

// Changes only the colour: a protected player's button looks disabled, but its state is not
// touched here. The artwork must have a "btn", as button_ is used without a check.
void FriendProtectionCell::UpdateButtonColor(bool isProtected) {
  button_->UpdateNormalColor(isProtected ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
}

void FriendProtectionCell::UpdateNewIcon(bool isNew) {
  // The icon goes on the cell instead of the artwork, so it is not covered by the parts that were
  // lifted there.
  isNew ? AddNewIcon(*this) : RemoveNewIcon(false);
}

FriendRequestCell::FriendRequestCell(UserCellCallbacks callbacks, std::function<void(AbstractCell&, bool)> answered)
    : UserCell(FriendClip("FriendRequestCell"), std::move(callbacks)) {
  AddStandardParts();
  // This lambda runs only inside the constructor and may refer to the parameter. The one it
  // returns is called much later, so it holds its own copy of answered.
  const auto answer = [this, &answered](bool isAgreed) {
    return [this, answered, isAgreed] {
      if (answered) answered(*this, isAgreed);
    };
  };
  yes_ = LiftButton("yes_btn", answer(true));
  no_ = LiftButton("no_btn", answer(false));
}

// Stands for both buttons, as SetEnabled gives them the same state.
bool FriendRequestCell::Enabled() const {
  return yes_->Enabled();
}

// Switches the two answers only; both stay visible, and the clip for the disabled state is left
// alone.
void FriendRequestCell::SetEnabled(bool enabled) {
  yes_->SetEnabled(enabled);
  no_->SetEnabled(enabled);
}

// Leaves out comment, helper and the standard button. Their pointers stay null, and
// UserCell::Update passes over them.
UserTagCell::UserTagCell(PositiveCallback playerDetail)
    : UserCell(FriendClip("RankingUserCell"), {.playerDetail = std::move(playerDetail)}) {
  AddUsernameStatus();
  AddRank(84);
  AddHistory(86);
  AddCellBodyButton();
}

void UserTagCell::Update(const UserModel& user, bool isLastHighestClassId, bool isSelf) {
  UserCell::Update(user, isLastHighestClassId);
  // Frame 2 marks the player's own row.
  AsMovieClip(Asset(), "base_mc")->gotoAndStop(isSelf ? 2 : 1);
}

// The item becomes the lowest child of the artwork, so it moves down together with it. The body
// button has to be moved to the same y separately.
void UserTagCell::AddTopItem(const std::shared_ptr<DisplayObject>& item, float toY) {
  Asset()->AddChildAt(item, 0);
  Asset()->y = toY;
  SetCellBodyY(toY);
}

FriendCell::FriendCell(UserCellCallbacks callbacks, PositiveCallback selectProtect) {
  // An empty container, which holds the real cell and, once there is a date, the view for it.
  AddAsset();
  cell_ = Asset()->AddChild(AddDestroyableItem(
      std::make_shared<FriendProtectionCell>(std::move(callbacks), [this, selectProtect](AbstractCell&) {
        // Hands out this outer cell, not the inner one that was tapped.
        if (selectProtect) selectProtect(*this);
      })));
}

void FriendCell::Update(const FriendModel& player, bool isLastHighestClassId, bool isProtected,
                        std::string_view registerTimeText) {
  // The inner cell passes itself to the other callbacks, so it has to carry the same place in the
  // list as this one.
  cell_->IndexPath = IndexPath;
  cell_->Section = Section;
  cell_->Index = Index;
  cell_->Update(player, isLastHighestClassId);
  // Comes after the inner Update, which has set the icon from player.IsProtect; the value passed
  // in here has the last word.
  UpdateProtect(isProtected);
  UpdateRegisterTime(registerTimeText);
}

// Icon and button colour belong together, so both are set here.
void FriendCell::UpdateProtect(bool isProtect) {
  cell_->UpdateProtect(isProtect);
  cell_->UpdateButtonColor(isProtect);
}

void FriendCell::UpdateRegisterTime(std::string_view text) {
  // The date view is made with the first text that is not empty. The cell then moves down to 48 to
  // make room, and both stay so from then on.
  if (!registerTime_ && !text.empty()) {
    registerTime_ = Asset()->AddChildAt(AddDestroyableItem(std::make_shared<FriendRegisterTimeView>()), 0);
    cell_->y = 48;
  }
  // No date so far: the cell keeps its place at the top.
  if (!registerTime_) return;
  // An empty text hides the view, so a reused cell does not show the date of the last friend.
  registerTime_->visible = !text.empty();
  registerTime_->Update(text);
}

}  // namespace game
