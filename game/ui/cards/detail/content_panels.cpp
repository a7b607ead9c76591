/*
 * Builds the two plates that rise over the card detail: a menu whose buttons depend on a frame,
 * and a paper that holds one page at a time. Each Show method of the paper makes a fresh scrolling
 * table, sets its delegates, lays it out with UpdateVisibleCells and hands it to Open, which ends
 * the former page and lets the paper rise. The delegates run again as the table scrolls, so they
 * keep copies of their data. The voice page is the exception: its statuses lie in the panel, where
 * they can change while it is open.
 */
#include "game/ui/cards/detail/content_panels.h"

#include "engine/base/number_text.h"
#include "game/ui/cards/detail/detail_parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {
namespace {

// The position here is also the button's slot in buttons_, whose last slot is for the closing
// button. A new entry needs a larger buttons_, or the closing button would take its slot.
constexpr std::array<std::pair<const char*, CardDetailViewMenu::Entry CardDetailViewMenu::Entries::*>, 6>
    DETAIL_MENU_ENTRIES{{
        {"menu_powerup_btn", &CardDetailViewMenu::Entries::powerUp},
        {"menu_evolution_btn", &CardDetailViewMenu::Entries::evolution},
        {"menu_sale_btn", &CardDetailViewMenu::Entries::sale},
        {"menu_notification_btn", &CardDetailViewMenu::Entries::notification},
        {"menu_deposit_btn", &CardDetailViewMenu::Entries::deposit},
        {"menu_withdraw_btn", &CardDetailViewMenu::Entries::withdraw},
    }};

// The width comes before the height is measured, because the text wraps within it.
std::shared_ptr<TextField> InkOnPaper(const std::string& text, float size, float lineHeight, float width) {
  const auto field = CorvaneText::CreateField(CorvaneText::CreateFormat(
      CorvaneText::FONT_MINCYO, ColorUtils::HexToColor(0x2D2F2B), size, TextFormat::LEFT, true, lineHeight));
  field->SetMultiline(true);
  field->SetWidth(width);
  field->SetText(text);
  field->SetHeight(field->textHeight());
  return field;
}

std::shared_ptr<SectionTableView> TableOnPaper(const Rectangle& place, float paddingTop, float paddingLeft) {
  const auto table = std::make_shared<SectionTableView>(1, place, paddingTop, 30, paddingLeft);
  table->FitMaskWidthToStageWidthFlag = false;
  table->SetMaskEnabled(true);
  table->ChangeScrollBarColor(0x91735A);
  return table;
}

// A cell around a pooled thumbnail.
class CardThumbnailContainer : public AppDisplayObjectContainer {
 public:
  // The card is read from the thumbnail at the tap, not when the cell is made, since a reused cell
  // shows another card later.
  CardThumbnailContainer(CardDetailViewFooterContentPanel::CardSelected selected, bool showsFlags, float scale) {
    const auto tapped = [selected](CardThumbnailSwf& thumbnail) { selected(MetaCard(thumbnail.Card)); };
    ThumbnailSwf = AddChild(CardThumbnailSwf::Create(tapped, showsFlags, false));
    Scale(*ThumbnailSwf, scale);
  }
  void Destroy() override {
    EndView(ThumbnailSwf);
    AppDisplayObjectContainer::Destroy();
  }

  std::shared_ptr<CardThumbnailSwf> ThumbnailSwf;
};

// Six in a row. With counts, each tells its CardCount; without, nothing. A null card leaves a low gap: a section shows
// its title only if it has a cell.
void FillWithCards(SectionTableView& table, const std::vector<MetaCards>& sections, bool withCounts,
                   CardDetailViewFooterContentPanel::CardSelected selected) {
  // The delegates copy the sections but refer to the table, which itself holds them; a shared
  // pointer there would keep the table alive for good.
  table.Columns = 6;
  table.BottomCellToFront = true;
  table.DelegateNumOfSections = [count = static_cast<int>(sections.size())] { return count; };
  table.DelegateNumOfCellsInSection = [sections](int section) { return static_cast<int>(sections.at(section).size()); };
  table.DelegateCellSize = [=](IndexPath path) {
    // The first card decides for its whole section: 20 high if it is null, else 142 with counts
    // and 132 without.
    return Vector2{145, !sections.at(path.Section).front() ? 20.0f : withCounts ? 142.0f : 132.0f};
  };
  table.DelegateCell = [=, &table](IndexPath path) -> SectionTableView::Cell {
    const MetaCard& card = sections.at(path.Section).at(path.Index);
    if (!card) return std::make_shared<MovieClip>();
    auto cell = table.ReuseCell<CardThumbnailContainer>();
    if (!cell) cell = std::make_shared<CardThumbnailContainer>(selected, withCounts, withCounts ? 0.68f : 0.7f);
    cell->ThumbnailSwf->Update(card, CardSort::GETTIME);
    cell->ThumbnailSwf->SetStatusHidden(!withCounts);
    if (withCounts) cell->ThumbnailSwf->SetCount(card->CardCount);
    return cell;
  };
}

class CharacterVoiceCell : public AbstractCell {
 public:
  // One cell serves many lines in turn, so the callback gets the cell and has to look at its
  // Index.
  explicit CharacterVoiceCell(PositiveCallback playPauseCallback) : AbstractCell(std::move(playPauseCallback)) {
    AddAsset(DetailSymbol("CharacterVoiceCell"));
    title_ = AddAt(*Asset(), InkOnPaper("", 35, 1.2f, 720), 120, 15);
    AddDestroyableItem(MakeButton<UIShiftDownButtonSwf>(*Asset(), [this] { SelectPositive(); }));
    AddAt(*this, LinkageSWF::CreateRect(840, 4, ColorUtils::HexToColor(0xC1AA96)), 0, 86);
  }
  void Update(const std::string& title, bool isPlaying) {
    title_->SetText(title);
    UpdateButton(isPlaying);
  }
  // Apart from Update, so that a change of voice can redraw the button and leave the title alone.
  void UpdateButton(bool isPlaying) { ShowFrame(*Asset(), "voice_play_btn", isPlaying ? 2 : 1); }

 private:
  std::shared_ptr<TextField> title_;
};

}  // namespace

// The resting place is read once, before anything moves the plate. Rise starts from it each time,
// so repeated or interrupted moves do not add up.
CardDetailRisingPlate::CardDetailRisingPlate(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)), restingY_(y) {
  AssetAsMovieClip()->StopAll();
  visible = false;
}

// Needs a parent: the plate is added to it again to come in front of its siblings. With a resting
// y of 500 it starts at 560 and moves up to 500 in 0.3 seconds.
void CardDetailRisingPlate::Rise() {
  parent()->AddChild(shared_from_this());
  y = restingY_ + 60;
  FadeIn(this, 0.1f, 0, true);
  MoveTo(0, restingY_, 0.3f);
}

// --- The menu

void CardDetailViewMenu::Show(MenuType menuType, const Entries& entries) {
  // A second call while the menu is open changes nothing, neither frame nor callbacks; it has to
  // be hidden first.
  if (IsVisible()) return;
  // The values of MenuType are frame numbers. The frame is chosen before the search for buttons,
  // as it decides which of them exist.
  AssetAsMovieClip()->gotoAndStop(static_cast<int>(menuType));
  for (std::size_t i = 0; i < DETAIL_MENU_ENTRIES.size(); ++i) {
    const auto& [name, entry] = DETAIL_MENU_ENTRIES[i];
    if (const auto clip = Asset()->FindMovieClip(name))
      buttons_[i] = MakeButton<UIShiftDownButtonSwf>(*clip, (entries.*entry).selected);
  }
  buttons_.back() = MakeButton<UIShiftDownButtonSwf>(*PartOf(*Asset(), "menu_close_btn"), [this] { Hide(); });
  SetMenuButtonsEnabled(entries);
  Rise();
}

// Changes only the colours. The callbacks stay those that Show was given, whatever these entries
// hold.
void CardDetailViewMenu::SetMenuButtonsEnabled(const Entries& entries) {
  for (std::size_t i = 0; i < DETAIL_MENU_ENTRIES.size(); ++i) {
    const bool isAvailable = (entries.*DETAIL_MENU_ENTRIES[i].second).isAvailable;
    if (buttons_[i])
      buttons_[i]->UpdateNormalColor(isAvailable ? UIButtonColor::DEFAULT_COLOR : UIButtonColor::DISABLED_COLOR);
  }
}

void CardDetailViewMenu::Hide() {
  // Leaves null in each slot, so hiding twice does no harm and the next Show makes its buttons
  // afresh.
  for (const auto& button : std::exchange(buttons_, {})) {
    if (button) button->Destroy();
  }
  visible = false;
}

void CardDetailViewMenu::Destroy() {
  // The buttons are not among the destroyable items, so they end here.
  Hide();
  AppDisplayObjectContainer::Destroy();
}

// --- The paper

CardDetailViewFooterContentPanel::CardDetailViewFooterContentPanel(std::shared_ptr<MovieClip> clip)
    : CardDetailRisingPlate(std::move(clip)) {
  AddDestroyableItem(MakeButton<UIShiftDownButtonSwf>(*PartOf(*Asset(), "close_btn"), [this] { Hide(); }));
}

void CardDetailViewFooterContentPanel::Open(Page page, std::shared_ptr<AppDisplayObjectContainer> view) {
  // Has to come before the new page is noted: Hide sets shownPage_ back to NONE and ends whatever
  // page_ holds.
  Hide();
  shownPage_ = page;
  page_ = Asset()->AddChild(std::move(view));
  Asset()->AddChild(PartOf(*Asset(), "close_btn"));  // on top, whatever the page covers
  Rise();
}

// Also runs when no page is open, as at the first Open. The state is cleared before the callback,
// which therefore sees NONE from ShownPage.
void CardDetailViewFooterContentPanel::Hide() {
  visible = false;
  shownPage_ = Page::NONE;
  EndView(page_);
  CallIfSet(HideCallback);
}

// Ends the page without Hide, so HideCallback is not called at the end.
void CardDetailViewFooterContentPanel::Destroy() {
  EndView(page_);
  AppDisplayObjectContainer::Destroy();
}

void CardDetailViewFooterContentPanel::ShowFloaverText(const std::string& text) {
  // The table has no cells at all; the story is an item at its top, and the table is there for the
  // scrolling.
  const auto page = TableOnPaper({50, 34, 920, 580}, 0, 28);  // a long story scrolls
  page->DelegateNumOfCellsInSection = [](int) { return 0; };
  const auto story = InkOnPaper(text, 40, 1.5f, 850);
  story->x = page->PaddingLeft();
  page->AddItemToTop(story, 44, 20);
  page->UpdateVisibleCells();
  Open(Page::FLAVOR_TEXT, page);
}

void CardDetailViewFooterContentPanel::ShowDeckLimitCount(int deckLimitCount, const DeckLimitCountDTO& dto,
                                                          CardSelected selectCallback) {
  std::string text = "全てのデッキにおいて、このキャラの最大使用可能数は" + NumberText(deckLimitCount) + "枚です。";
  if (dto.Exists()) {
    text +=
        "\n以下それぞれの専用デッキ、もしくはそのルールが適用された闘技場専用デッキにおいて、"
        "以下のキャラクターを同時に使用することはできません。";
  }
  std::vector<MetaCards> partners;
  // One entry for each section of the DTO, in the same order, since the title delegates look up
  // dto.Sections by the same number. A reference to a deck kind gets a single null card, which
  // keeps its title on show with no thumbnails below.
  for (const DeckLimitCountTableSection& section : dto.Sections)
    partners.push_back(section.IsReferenceDeckKind() ? MetaCards(1) : section.Cards);

  const auto table = TableOnPaper({50, 66, 920, 540}, 0, 30);
  FillWithCards(*table, partners, false, std::move(selectCallback));
  // Without sections the sentence stands alone and is written larger, 42 instead of 32.
  const auto words = dto.Exists() ? InkOnPaper(text, 32, 1.3f, 843) : InkOnPaper(text, 42, 1.6f, 843);
  words->x = table->PaddingLeft();
  table->AddItemToTop(words, 0, 20);
  table->DelegateSectionTitleHeight = [dto](int section) {
    return dto.Sections.at(section).IsReferenceDeckKind() ? 120.0f : 80.0f;
  };
  table->DelegateSectionTitle = [dto](int section) {
    const auto title = DetailSymbol("DeckLimitTitle");
    AddAt(*title, InkOnPaper(dto.Sections.at(section).Title, 32, 1.2f, 880), 0, 20);
    return title;
  };
  table->UpdateVisibleCells();
  Open(Page::DECK_LIMIT_COUNT, table);
}

// Both lists need the same length: a title without a status makes at() throw. The statuses go into
// the member, so that cells made or reused while scrolling show the latest ones.
void CardDetailViewFooterContentPanel::ShowVoice(std::vector<bool> statuses, std::vector<std::string> titles,
                                                 std::function<void(int)> selectCallback) {
  voiceStatuses_ = std::move(statuses);
  const auto table = TableOnPaper({50, 30, 920, 580}, 30, 40);
  table->DelegateNumOfCellsInSection = [count = static_cast<int>(titles.size())](int) { return count; };
  table->DelegateCellSize = [](IndexPath) { return Vector2{840, 120}; };
  // A plain pointer to the table, because the table owns this delegate.
  table->DelegateCell = [=, this, table = table.get()](IndexPath path) {
    auto cell = table->ReuseCell<CharacterVoiceCell>();
    if (!cell) cell = std::make_shared<CharacterVoiceCell>([=](AbstractCell& tapped) { selectCallback(tapped.Index); });
    cell->Index = path.Index;
    cell->Update(titles.at(path.Index), voiceStatuses_.at(path.Index));
    return cell;
  };
  table->UpdateVisibleCells();
  Open(Page::VOICE, table);
}

void CardDetailViewFooterContentPanel::UpdateVoicePlayStatus(std::vector<bool> statuses) {
  if (shownPage_ != Page::VOICE) return;
  voiceStatuses_ = std::move(statuses);
  // The cast holds because only ShowVoice opens the VOICE page, and it passes a table. Cells out
  // of sight need nothing: they read voiceStatuses_ when they come into view.
  for (const auto& cell : static_cast<SectionTableView&>(*page_).VisibleCells<CharacterVoiceCell>())
    cell->UpdateButton(voiceStatuses_.at(cell->Index));
}

void CardDetailViewFooterContentPanel::ShowPosessionCard(const CardDetailPosessionService::Owned& cards,
                                                         CardSelected selectCallback) {
  const auto table = TableOnPaper({41, 34, 930, 580}, 30, 45);
  // The order matters: the title delegate below takes section 0 for the card box and any other for
  // the bank.
  FillWithCards(*table, {cards.InCardBox, cards.InCardBank}, true, std::move(selectCallback));
  table->AddItemToTop(DetailSymbol("PosessionCardDescription"), 0, 25);
  table->DelegateSectionTitleHeight = [](int) { return 71.0f; };
  table->DelegateSectionTitle = [](int section) {
    return DetailSymbol(section == 0 ? "PosessionLabel" : "PosessionBankLabel");
  };
  table->UpdateVisibleCells();
  Open(Page::POSESSION_CARDS, table);
}

}  // namespace game
