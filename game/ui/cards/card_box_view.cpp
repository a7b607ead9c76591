/*
 * Shows a list of cards as a scrolling grid of four columns below a header with sort, filter and
 * name search. The view asks its delegates for list, sort key and cells each time it needs them,
 * so a changed list shows up only after a reload. BuildTable and ReloadTable discard the table and
 * make a new one, whereas ReloadVisibleThumbnails keeps it and refills what is visible. Either way
 * a cell goes through UpdateCard to ThumbnailFiller, and the empty message is brought up to date
 * at the end.
 */
#include "game/ui/cards/card_box_view.h"

#include "game/services/assets/kw_resources.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/lists/table_view.h"
#include "game/ui/widgets/numbers/number_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Sizes before scaling; CellRect and AddTableView multiply them by scale_. Four columns take 4 *
// 237 = 948, which has to fit the table width of 954 on the sheet.
constexpr int BOX_COLUMNS = 4;
constexpr float BOX_CELL_WIDTH = 237, BOX_CELL_HEIGHT = 200, BOX_PADDING = 40;

}  // namespace

// --- The header

CardBoxHeader::CardBoxHeader(Action filterCallback, Action sortCallback, Action nameSearchCallback) {
  AddCardsPossession();
  // The button exists from the start, but hidden, and reads assistCallback_ when it is pressed.
  // AddAssistButton can therefore exchange the action without adding a second button.
  BoxHeader::AddAssistButton([this] {
    // Calling a copy keeps the running function alive if it replaces assistCallback_ itself.
    if (const Action callback = assistCallback_) callback();
  });
  ShowButton("Assist", false);
  if (filterCallback) AddFilterButton(std::move(filterCallback));
  if (sortCallback) AddSortButton(std::move(sortCallback));
  if (nameSearchCallback) AddButton("NameSearch", "駒名検索", std::move(nameSearchCallback));
}

void CardBoxHeader::SetCardSort(CardSort key) {
  sort_ = key;
  UpdateSortButton(CardSorter::GetSortLabel(key));
  ChangeSortButtonVisible(key != CardSort::UNKNOWN);
}

void CardBoxHeader::ChangeSortButtonVisible(bool isVisible) {
  ShowButton("Sort", isVisible);
}

bool CardBoxHeader::PossessionCardHidden() const {
  return !possession_->visible;
}

void CardBoxHeader::SetPossessionCardHidden(bool isHidden) {
  possession_->visible = !isHidden;
}

void CardBoxHeader::AddAssistButton(Action callback) {
  assistCallback_ = std::move(callback);
  ShowButton("Assist", assistCallback_ != nullptr);
}

void CardBoxHeader::AddLeftItem(std::shared_ptr<DisplayObject> item, std::optional<std::string> text) {
  ChromeParts::Place(*Asset(), item, 20, 20);
  if (!text) return;
  // The number stands 15 past the item's width: an item 60 wide, placed at 20, puts the number at
  // 95.
  const auto number = ChromeParts::Place(*Asset(), AddDestroyableItem(CreateLeftNumberText()), 35 + item->width(), 22);
  number->SetString(*text);
  BitmapFontDisplayFactory::AddShadow(*number, *text, 2, 7);
}

void CardBoxHeader::AddNameSearchInputField(std::function<void(const std::string&)> textChanged,
                                            NameSearchHeaderView::VisibleCallback visibleChanged) {
  // A missing text is passed on as an empty string, so the listener has one case to handle.
  AddSearchField([changed = std::move(textChanged)](const auto& text) { changed(text.value_or("")); },
                 [this, changed = std::move(visibleChanged)](bool isSearching) {
                   HighlightNameSearch(isSearching);
                   changed(isSearching);
                 });
}

void CardBoxHeader::SetNameSearchText(std::string_view text, bool visibleUpdate) {
  if (!search_) return;
  search_->SetNameSearchText(text, visibleUpdate);
  // Visibility is read after the update, so that a field opened or closed by it is taken into
  // account.
  HighlightNameSearch(search_->visible || !text.empty());
}

void CardBoxHeader::ToggleNameSearch() {
  if (search_) search_->Toggle();
}

// --- What both kinds of table need

void ThumbnailFiller::Fill(CardThumbnailSwf& thumbnail, MetaCard card, CardSort key, float pieceLoadDelaySeconds) {
  // Only delayed loading is counted, by distinct asset: 300 different ids pass, the 301st triggers
  // the unload and the count starts again from nothing. A card that comes back before that adds
  // nothing.
  if (card && pieceLoadDelaySeconds > 0) {
    thumbnail.UnloadCharaMaterial();
    displayAssets_.insert(card->AssetId);
    if (displayAssets_.size() > UNLOAD_UNUSED_ASSETS_THRESHOLD) {
      KWResources::UnloadUnusedAssets();
      displayAssets_.clear();
    }
  }
  // Both skill keys share one label on the thumbnail; the order of the list is not touched by
  // this.
  const bool isOfSkills = key == CardSort::SKILL1 || key == CardSort::SKILL2;
  thumbnail.Update(std::move(card), isOfSkills ? CardSort::SKILL_AND_COMBO : key, pieceLoadDelaySeconds);
}

std::shared_ptr<MovieClip> AddCardBoxMessage(DisplayObjectContainer& parent, std::string_view linkageName,
                                             float bottom) {
  const auto message = ChromeParts::Place(parent, LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, linkageName));
  AppDisplayObjectContainer::Scale(*message, LayoutUtils::MIN_SCALE);
  message->x = LayoutUtils::STAGE_W / 2;
  // The height is read after scaling, and the gap of 20 shrinks with the message. With a height of
  // 100, a scale of 0.5 and a bottom of 1000, y becomes 1000 - 50 - 10 = 940.
  message->y = bottom - message->height() / 2 - 20 * message->scaleX;
  // The message lies over the grid, so it must let touches through to the cards.
  message->mouseEnabled = message->mouseChildrenEnabled = false;
  return message;
}

std::shared_ptr<MovieClip> EmptyCardText(bool isFiltered) {
  auto text = LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "EmptyCardText");
  if (text) text->gotoAndStop(isFiltered ? 1 : 2);
  return text;
}

// --- The view

CardBoxView::CardBoxView(const Rectangle& contentRect, float pieceLoadMaxDelaySeconds)
    : contentRect_(contentRect),
      pieceLoadMaxDelaySeconds_(pieceLoadMaxDelaySeconds),
      scale_(LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR) {
  // The header is placed inside the asset, which must therefore come first. It has to exist when
  // the constructor ends, because the accessors use header_ without a check.
  AddAsset();
  AddHeader();
}

void CardBoxView::AddHeader() {
  // Takes a pointer to the member, not its value: the screen sets the callbacks after
  // construction, so they are looked up at the press. An empty one still closes the keyboard.
  const auto openMenu = [this](Action CardBoxView::*menu) {
    return [this, menu] {
      CloseKeyboard();
      if (const Action open = this->*menu) open();
    };
  };
  // Unlike the two menus, this leaves the keyboard alone.
  const auto search = [this] {
    if (const Action callback = SelectNameSearchCallback) callback();
  };
  header_ = AddDestroyableItem(std::make_shared<CardBoxHeader>(openMenu(&CardBoxView::SelectFilterCallback),
                                                               openMenu(&CardBoxView::SelectSortCallback), search));
  ChromeParts::Place(*Asset(), header_, 0, contentRect_.y - 1);
  header_->SetPossessionCardHidden(true);
  header_->AddNameSearchInputField(
      [this](const std::string& text) {
        if (const auto callback = ChangeNameSearchTextCallback) callback(text);
      },
      [this](bool) { OnChangeNameSearchVisible(); });
}

void CardBoxView::AddLeftItem(std::shared_ptr<DisplayObject> item, std::optional<std::string> text) {
  header_->AddLeftItem(std::move(item), std::move(text));
}

// The header's height has changed.
void CardBoxView::OnChangeNameSearchVisible() {
  if (!table_) return;
  // The table gets its height when it is made, so a new one is needed, and the position has to be
  // carried over because that one starts at the top.
  const float position = ScrollY();
  ReloadTable();
  ScrollTo(position);
}

void CardBoxView::BuildTable(bool isFiltered) {
  if (!DelegateCardList()) {
    EndView(table_);
    // A null list counts as zero cards, so the empty message appears here too. The header keeps
    // its previous sort label and filter highlight.
    return UpdateEmptyMessage();
  }
  ReloadTable();
  header_->HighlightFilter(isFiltered);
}

void CardBoxView::ReloadTable() {
  AddTableView();
  header_->SetCardSort(DelegateCardSort());
}

void CardBoxView::AddTableView() {
  EndView(table_);
  const Rectangle rect = GetTableRect();
  const float width = rect.width * PSD_TABLE_WIDTH / LayoutUtils::PSD_W, padding = BOX_PADDING * scale_;
  table_ = std::make_shared<TableView>(width, rect.height, padding, padding, padding);
  // Index 0 puts the table behind the header and the messages.
  AddChildAt(table_, 0);
  table_->x = rect.x + (rect.width - width) / 2, table_->y = rect.y;
  table_->DelegateNumOfCells = [this] { return CardCount(); };
  table_->DelegateCellRect = [this](int index) { return CellRect(index); };
  table_->DelegateCreateCell = [this](int index, const TableView::Cell& reusable) {
    // The cast holds because the table gets its cells only from this delegate, which returns card
    // thumbnails.
    const Thumbnail thumbnail =
        reusable ? std::static_pointer_cast<CardThumbnailSwf>(reusable) : DelegateCreateCard(index);
    Scale(*thumbnail, scale_);
    // Set before the card is filled in, so that DelegateAppearCard already sees the new index; a
    // reused cell still carries its old one. ReloadVisibleThumbnailAtIndex also searches by it.
    thumbnail->Index = index;
    UpdateCard(index, *thumbnail);
    return thumbnail;
  };
  // Has to follow the delegates above, since loading the visible cells calls them.
  ReloadVisibleThumbnails();
  table_->SetScrollBarX(width);
  table_->SetMaskEnabled(true);
  table_->ScrollCallback = [this](float position) {
    if (ScrollCallback) ScrollCallback(position);
  };
}

void CardBoxView::UpdateCard(int index, CardThumbnailSwf& thumbnail) {
  // An index outside the list gives a null card: the thumbnail is still updated, but
  // DelegateAppearCard is not told.
  const MetaCard card = index >= 0 && index < CardCount() ? (*DelegateCardList())[std::size_t(index)] : nullptr;
  const CardSort key = DelegateCardThumbnailLabelCardSort ? DelegateCardThumbnailLabelCardSort() : DelegateCardSort();
  filler_.Fill(thumbnail, card, key, pieceLoadMaxDelaySeconds_);
  if (card && DelegateAppearCard) DelegateAppearCard(index, thumbnail);
}

void CardBoxView::ReloadVisibleThumbnails() {
  if (table_) {
    // The content ends with the row of the last card: nine cards at scale 1 end at 600, in the
    // third row. An empty list asks for index -1, which CellRect treats as 0, so one row remains.
    table_->SetContentSize(table_->ContentSize().x, CellRect(CardCount() - 1).Bottom());
    if (table_->IsMinScrollY()) table_->SetScrollY(table_->MinScrollY());  // the list has become shorter
    table_->ReloadVisibleCells();
  }
  UpdateEmptyMessage();
}

// Does nothing to the cells if the index is scrolled out of view; it will be filled when it
// appears.
void CardBoxView::ReloadVisibleThumbnailAtIndex(int index) {
  for (const Thumbnail& thumbnail : VisibleThumbnails())
    if (thumbnail->Index == index) UpdateCard(index, *thumbnail);
  UpdateEmptyMessage();
}

std::vector<CardBoxView::Thumbnail> CardBoxView::VisibleThumbnails() const {
  std::vector<Thumbnail> thumbnails;
  if (!table_) return thumbnails;
  for (const auto& cell : table_->VisibleCells())
    thumbnails.push_back(std::static_pointer_cast<CardThumbnailSwf>(cell));
  return thumbnails;
}

Rectangle CardBoxView::FirstCardRect() const {
  const std::vector<Thumbnail> thumbnails = VisibleThumbnails();
  return thumbnails.empty() ? Rectangle() : thumbnails.front()->GetBounds(nullptr);
}

void CardBoxView::UpdateEmptyMessage() {
  // The old message goes first in any case, so repeated calls never stack two of them.
  if (emptyMessage_) std::exchange(emptyMessage_, nullptr)->RemoveFromParent();
  if (CardCount() > 0) return;
  if (DelegateSpecialEmptyMessage) emptyMessage_ = DelegateSpecialEmptyMessage();
  // A hidden header means that the user had no filter to set, so the text for an unfiltered list
  // is chosen.
  if (!emptyMessage_) emptyMessage_ = EmptyCardText(!HeaderHidden());
  const Rectangle rect = GetTableRect();
  ChromeParts::Place(*this, emptyMessage_, LayoutUtils::STAGE_W / 2, rect.y + rect.height / 2);
  Scale(*emptyMessage_, scale_);
}

void CardBoxView::UpdateMessage(std::optional<std::string_view> linkageName) {
  if (message_) std::exchange(message_, nullptr)->RemoveFromParent();
  if (linkageName) message_ = AddCardBoxMessage(*this, *linkageName, contentRect_.Bottom());
}

void CardBoxView::ScrollToTop() {
  ScrollTo(ScrollView::TOP);
}

void CardBoxView::ScrollTo(float position) {
  if (table_) table_->SetScrollY(position);
}

void CardBoxView::ScrollTo(const std::string& uqId) {
  const MetaCards* cards = DelegateCardList();
  if (!cards) return;
  const auto found = std::ranges::find_if(*cards, [&](const MetaCard& card) { return card->UqId == uqId; });
  // Scrolling down makes the position negative. At scale 1 the card with index 9 is in row 2 at y
  // 400, which gives -420. An unknown id leaves the position as it is.
  if (found != cards->end()) ScrollTo(-20 - CellRect(static_cast<int>(found - cards->begin())).y);
}

float CardBoxView::ScrollY() const {
  return table_ ? table_->ScrollY() : ScrollView::TOP;
}

bool CardBoxView::MaskEnabled() const {
  return table_ && table_->MaskEnabled();
}

void CardBoxView::SetMaskEnabled(bool enabled) {
  if (table_) table_->SetMaskEnabled(enabled);
}

int CardBoxView::CardCount() const {
  const MetaCards* cards = DelegateCardList ? DelegateCardList() : nullptr;
  return cards ? static_cast<int>(cards->size()) : 0;
}

Rectangle CardBoxView::GetTableRect() const {
  const float header = HeaderHidden() ? 0 : header_->BaseHeight();
  // The header's height is taken off the top: a content area at y 100 with height 800 and a header
  // of 90 leave a table at 190 with height 710.
  return {contentRect_.x, contentRect_.y + header, contentRect_.width, contentRect_.height - header};
}

Rectangle CardBoxView::CellRect(int index) const {
  index = std::max(index, 0);
  const float width = BOX_CELL_WIDTH * scale_, height = BOX_CELL_HEIGHT * scale_;
  // Cells run left to right, then down: at scale 1 index 6 is column 2 of row 1, so x is 474 and y
  // is 200.
  return {width * static_cast<float>(index % BOX_COLUMNS), height * static_cast<float>(index / BOX_COLUMNS), width,
          height};
}

void CardBoxView::Destroy() {
  // The callbacks into the screen are cut before the table is taken down, so that nothing on the
  // way out can reach it.
  ScrollCallback = nullptr;
  ChangeNameSearchTextCallback = nullptr;
  SelectSortCallback = SelectFilterCallback = SelectNameSearchCallback = nullptr;
  EndView(table_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
