/*
 * Builds the list header, the list cell and the detail views for stored decks and deck sets out of
 * clips of the artwork, and fills them from the models. A cell is built once and can be filled
 * again by Update, which first removes the thumbnails and icons of the entry before; its buttons
 * send the entry on show to one callback. The two detail views put the same kind of footer below a
 * deck or below a set and pass the favourite state on to it.
 */
#include "game/screens/decks/stock_views.h"

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;

std::shared_ptr<MovieClip> CreateStockClip(std::string_view symbol) {
  return CreateDeckClip(symbol, LinkageSWF::STOCKDECK);
}

// --- The header

StockDeckListHeader::StockDeckListHeader(DeckAction sort)
    : AppDisplayObjectContainer(CreateDeckClip("StockDeckHeader", LinkageSWF::CARD_BOX)),
      title_(AddDestroyableItem(Place(*Asset(), BoxHeader::CreateLeftTitleText(280), 20, 20))),
      number_(AddDestroyableItem(Place(*Asset(), BoxHeader::CreateLeftNumberText(), 0, 27))),
      sortButton_(AddDestroyableItem(Asset()->AddChild(
          std::make_shared<CardBoxHeaderIconButton>(AsMovieClip(Asset(), "sort_btn"), std::move(sort))))) {
  number_->SetSize(36);
  ToContentScale();
}

void StockDeckListHeader::Update(StockType type, int count, StockDeckSort sort) {
  const bool isOfDecks = type == StockType::DECK;
  title_->SetText(isOfDecks ? "保存デッキ数:" : "保存デッキID数:");
  // The count keeps a fixed distance from the start of the title: with the title at 20 it begins
  // at 260 for decks and at 300 for the longer title of IDs.
  number_->x = title_->x + (isOfDecks ? 240.0f : 280.0f);
  number_->SetString(NumberText(count) + "/" + NumberText(StockDeckStatusModel::CAPACITY));
  sortButton_->SetLabel(StockDeckDefinition::GetName(sort));
  // Worked out after the label is set, because it depends on the button's width: the right edge
  // stays 20 short of PSD_W.
  sortButton_->x = LayoutUtils::PSD_W - sortButton_->ButtonWidth() - 20;
}

// --- The cell

StockDeckCell::StockDeckCell(std::function<void(Tap, const StockDeck&)> tapped) : tapped_(std::move(tapped)) {
  AddAsset(CreateStockClip("StockDeckCell"));
  single_ = AsMovieClip(Asset(), "single_mc");
  set_ = AsMovieClip(Asset(), "group_mc");
  // The totals are children of clips inside single_, so hiding single_ for a set hides them too.
  const auto addTotal = [this](std::string_view place) {
    const auto number = ChromeParts::Number(NumberStyle::CREAM100, 44, BitmapFontDisplay::Align::RIGHT);
    return AddDestroyableItem(Place(*AsMovieClip(single_, place), number));
  };
  cost_ = addTotal("cost_layout");
  hp_ = addTotal("hp_layout");
  attack_ = addTotal("atk_layout");

  // The action reads entry_ through Report at the time of the tap, so the buttons need not be made
  // again when the cell gets another entry.
  const auto addButton = [this](std::string_view clip, Tap tap) {
    return AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), clip), [this, tap] { Report(tap); }));
  };
  addButton("name_btn", Tap::NAME);
  addButton("comment_btn", Tap::COMMENT);
  addButton("fav_btn", Tap::FAVORITE);
  addButton("trash_btn", Tap::TRASH);
  addButton("detail_btn", Tap::DETAIL);
  // Kept as a member because Update enables or disables it with isLoadable.
  loadButton_ = addButton("load_btn", Tap::LOAD);
}

void StockDeckCell::Report(Tap tap) const {
  const StockDeck entry = entry_;  // the cell may show another by the time the callback is done
  tapped_(tap, entry);
}

// The entry must hold a deck or set, since it is dereferenced without a check. Clear has to run
// before the Show methods, which only add: without it the old leader and icons would stay among
// the new ones.
void StockDeckCell::Update(const StockDeck& entry, bool isLoadable) {
  Clear();
  entry_ = entry;
  ShowLeader(entry->Deck().LeaderCard, *AsMovieClip(Asset(), "thumb_layout"), {}, true);
  const auto name = AsMovieClip(Asset(), "name_btn");
  name->gotoAndStop(entry->IsDeckSet ? 2 : 1);
  AsTextField(name, "name_txt")->SetText(entry->Name);
  AsTextField(name, "name_txt")->x = entry->IsDeckSet ? 130 : 88;

  const auto kind = AsMovieClip(Asset(), "kind_mc");
  // For an unknown kind the whole label is hidden, so the text and icon that it still gets below
  // are not seen.
  kind->visible = entry->DeckKind != DeckKind::UNKNOWN;
  AsTextField(kind, "kind_txt")->SetText(DeckDefinition::ShortName(entry->DeckKind));
  ShowIcon(IconFactory::Sized(SelectMenuIconFactory::DeckKindAt(entry->DeckKind), 44), *kind);

  single_->visible = !entry->IsDeckSet;
  set_->visible = entry->IsDeckSet;
  // Only the half that is visible is filled. While a set is shown, single_ may keep the totals of
  // an earlier deck; ShowSingleDeck overwrites all three when a single deck comes next.
  entry->IsDeckSet ? ShowDeckSet(*entry) : ShowSingleDeck(entry->Deck());

  AsTextField(AsMovieClip(Asset(), "comment_btn"), "comment_txt")->SetText(entry->Comment);
  AsTextField(Asset(), "saveTime_txt")
      ->SetText("保存日時: " + DateTimeUtils::Format24LongFromUnixTime(entry->SaveTime, true));
  AsMovieClip(Asset(), "fav_btn")->gotoAndStop(entry->Favorite ? 2 : 1);
  loadButton_->SetEnabled(isLoadable);
}

void StockDeckCell::ShowSingleDeck(const StockDeckDeckModel& deck) {
  ShowIcon(IconFactory::CreateDeckType(deck.DeckType, 56), *AsMovieClip(AsMovieClip(Asset(), "name_btn"), "type_mc"));
  // The test is on the optional and not on its number: a missing total gives an empty text, while
  // a total of zero is still written.
  const auto textOf = [](const std::optional<int>& total) { return total ? NumberText(*total) : ""; };
  cost_->SetString(textOf(deck.CostTotal));
  hp_->SetString(textOf(deck.HPTotal));
  attack_->SetString(textOf(deck.AttackTotal));
}

// The further leaders stand in two rows, one a little after the other.
void StockDeckCell::ShowDeckSet(const StockDeckModel& set) {
  for (std::size_t i = 0; i < set.AllDecks.size(); ++i) {
    const StockDeckDeckModel& deck = set.AllDecks[i];
    // The first deck gets an icon here as well: the icons stand at 0, 51.5, 103 and so on.
    ShowIcon(IconFactory::CreateDeckType(deck.DeckType, 39), *AsMovieClip(set_, "types_mc"),
             static_cast<float>(i) * 51.5f);
    if (i == 0) continue;
    // Odd indices go to the upper row and even ones to the lower, two to a column: index 1 stands
    // at (22, 10), 2 at (72, 65), 3 at (132, 10) and 4 at (182, 65).
    const bool isLower = i % 2 == 0;
    const std::size_t column = (i - 1) / 2;
    ShowLeader(deck.LeaderCard, *AsMovieClip(set_, "leaders_mc"),
               {(isLower ? 72.0f : 22.0f) + 110 * static_cast<float>(column), isLower ? 65.0f : 10.0f}, false);
  }
}

// A leader without a card is skipped, and its place stays empty. The main thumbnail reports taps
// and keeps its status label; the others get an empty callback and are drawn at 0.37 of the size.
void StockDeckCell::ShowLeader(const MetaCard& leader, DisplayObjectContainer& place, Vector2 position, bool isMain) {
  if (!leader) return;
  CardThumbnailSwf::SelectedCallback tapped;
  if (isMain) tapped = [this](CardThumbnailSwf&) { Report(Tap::LEADER); };
  const auto thumbnail = Place(place, CardThumbnailSwf::Create(tapped, false, false), position.x, position.y);
  thumbnail->Update(leader, CardSort::LEVEL);
  thumbnail->SetStatusLabelHidden(!isMain);
  Scale(*thumbnail, isMain ? 1 : 0.37f);
  thumbnails_.push_back(thumbnail);
}

// A null icon counts as nothing to show. One that is placed is also remembered, so that Clear can
// take it away again.
void StockDeckCell::ShowIcon(const std::shared_ptr<MovieClip>& icon, DisplayObjectContainer& place, float left) {
  if (icon) icons_.push_back(Place(place, icon, left));
}

// The lists are emptied before their contents are ended, so a second call finds nothing left to
// do.
void StockDeckCell::Clear() {
  for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
  for (const auto& icon : std::exchange(icons_, {})) icon->RemoveFromParent();
}

void StockDeckCell::Destroy() {
  // Thumbnails and icons are not handed to AddDestroyableItem, unlike the buttons and totals, so
  // they are ended here, before the base class is.
  Clear();
  AbstractCell::Destroy();
}

// --- The details

StockDeckDetailFooterView::StockDeckDetailFooterView(const Actions& actions)
    : AppDisplayObjectContainer(CreateStockClip("StockDeckDetailButtons")) {
  const auto add = [this](std::string_view name, const DeckAction& action) {
    const auto clip = AsMovieClip(Asset(), name);
    clip->visible = action != nullptr;
    if (action) AddDestroyableItem(ButtonOn(*clip, action));
    return clip;
  };
  add("fav_btn", actions.favorite);
  add("trash_btn", actions.trash);
  // The frame is the number of the type: LOAD gives 1 and DECKID_COPY 2. UNKNOWN is 0 and is
  // raised to 1, as frames count from one. The clip comes back even when it is hidden, so this
  // works without an action.
  add("multi_btn", actions.multi)->gotoAndStop(std::max(1, static_cast<int>(actions.type)));
}

void StockDeckDetailFooterView::Update(bool isFavorite) {
  AsMovieClip(Asset(), "fav_btn")->gotoAndStop(isFavorite ? 2 : 1);
}

StockDeckView::StockDeckView(const StockDeckDetailFooterView::Actions& footer, DeckAction changeName,
                             DeckAction showMenu, SelectCard selectCard)
    : DeckView(std::move(selectCard), std::move(showMenu)),
      footer_(AddDestroyableItem(
          Place(*Asset(), std::make_shared<StockDeckDetailFooterView>(footer), 0, PSD_PLATE_HEIGHT))) {
  AddNameButton(std::move(changeName));
}

void StockDeckView::SetStockDeck(const CardDeckModel& deck, bool isFavorite) {
  DeckViewDTO shown =
      DeckViewDTO::WithoutWarnings(std::make_shared<CardDeckModel>(deck.CloneWithSkillAdjust()), nullptr);
  // The warnings of single cards are taken from the adjusted copy that is shown, not from the
  // argument, and must be filled in before the DTO is moved away.
  shown.CardWarnings = DeckCardWarningService::ReasonsMap(*shown.Deck, nullptr);
  Update(std::move(shown));
  footer_->Update(isFavorite);
}

StockDeckDeckSetView::StockDeckDeckSetView(const StockDeckModel& set, const StockDeckDetailFooterView::Actions& footer,
                                           const DeckGroupsView::Actions& actions) {
  AddAsset();
  decks_ =
      AddDestroyableItem(Place(*Asset(), std::make_shared<DeckGroupsView>(set.Name, set.CardDecksOfAll(), actions)));
  footer_ = AddDestroyableItem(Place(*Asset(), std::make_shared<StockDeckDetailFooterView>(footer)));
  // Gives the footer its place below the groups at once, so that PSDHeight can be asked before the
  // first real height is known.
  FillHeight(0);
}

// The footer follows the height that the groups really take, so they must be resized first. For
// 1000 they are asked to fill 772; if they take just that, the footer stands at 852 and ends at
// 1000.
void StockDeckDeckSetView::FillHeight(float height) {
  constexpr float GAP = 80;
  decks_->FillHeight(height - GAP - FOOTER_HEIGHT);
  footer_->y = decks_->PSDHeight() + GAP;
}

void StockDeckDeckSetView::SetNameAndFavorite(const std::string& name, bool isFavorite) {
  decks_->ChangeGroupName(name);
  footer_->Update(isFavorite);
}

}  // namespace game
