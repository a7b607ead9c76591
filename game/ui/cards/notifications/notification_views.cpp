/*
 * Builds the scrolling page of one card: an explanation, a cell with the register button, and a
 * framed sheet with the events that offer the card and the cards that need it. Everything is laid
 * out on one sheet in design units, which is scaled to the content area at the end. Taps go out
 * through the callbacks, events by their index. After a registration `Update` refreshes the cell
 * and the remaining count; a change in the events needs a new view.
 */
#include "game/ui/cards/notifications/notification_views.h"

#include "game/models/cards/card_notifications.h"
#include "game/ui/cards/card_tribe_cells.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// A tribe cell with a name header, whose button registers the card or withdraws it.
class EventNotificationCell : public AbstractCardTribeCell {
 public:
  EventNotificationCell(CardCallback cardCallback, PositiveCallback selectCallback)
      : AbstractCardTribeCell(SymbolOrBlank(LinkageSWF::CARD_TRIBE_CELL, "CardTribeCellWithName"),
                              std::move(cardCallback), std::move(selectCallback)),
        header_(AddDestroyableItem(std::make_shared<CardTribeCellHeader>(PartOf(*Asset(), "name_mc")))) {
    // Index 0 puts the header beneath the cell's other children, so it covers none of them.
    Asset()->AddChildAt(header_, 0);
  }

  void Update(const MetaCard& card) {
    header_->Update(card->Tribe, card.get());
    SetBodyColor(card->Tribe, false);
    SetBodyParameters(card);
  }

  // At the limit it is dim but takes taps: the screen then says why.
  void UpdateButton(bool isRegistered, bool isAtLimit) {
    // A registered card keeps the normal colour even at the limit, since withdrawing is still
    // possible then.
    AddButton(isRegistered ? ButtonType::UNREGISTER_NOTIFICATION : ButtonType::REGISTER_NOTIFICATION);
    Button().UpdateNormalColor(!isRegistered && isAtLimit ? UIButtonColor::DISABLED_COLOR
                                                          : UIButtonColor::DEFAULT_COLOR);
  }

 private:
  std::shared_ptr<CardTribeCellHeader> header_;
};

namespace {

// Frame numbers for `gotoAndStop`, which count from 1.
struct EventLineFrames {
  int icon, button;
};

// The enum's numeric value is the index into the table, so a new type needs its row at the same
// place. Value 4 gives icon 7 and button 4. Anything outside 0 to 18 falls back to the first row:
// 19 fails the size test, and a negative value becomes a huge one in the cast.
EventLineFrames FramesOfEvent(NotificationEventTypes type) {
  constexpr std::array<EventLineFrames, 19> BY_TYPE{{{1, 1},
                                                     {3, 2},
                                                     {3, 2},
                                                     {3, 2},
                                                     {7, 4},
                                                     {9, 2},
                                                     {10, 2},
                                                     {5, 2},
                                                     {4, 2},
                                                     {6, 2},
                                                     {6, 2},
                                                     {1, 1},
                                                     {2, 3},
                                                     {8, 2},
                                                     {12, 5},
                                                     {13, 6},
                                                     {14, 7},
                                                     {15, 8},
                                                     {16, 9}}};
  const auto place = static_cast<std::size_t>(type);
  return BY_TYPE[place < BY_TYPE.size() ? place : 0];
}

// The two lists, each a heading, its lines and a foot, one below the other.
class EventNotificationDetailListView : public AppDisplayObjectContainer {
 public:
  static constexpr float WIDTH = 960;

  // Rows are placed from top to bottom in the order of these calls, each starting where `bottom_`
  // stands, so moving a call moves its row. Frames 2 and 3 of the header tell the two lists apart.
  // The callback and index are copied into each line, which therefore does not depend on the
  // arguments after construction.
  EventNotificationDetailListView(const NotificationDetailModel& detail,
                                  const EventNotificationDetailView::Callbacks& callbacks) {
    AddAsset();
    AddRow("ListHeader")->gotoAndStop(2);
    for (int index = 0; index < std::ssize(detail.Events); ++index)
      AddLine(detail.Events[index], [select = callbacks.selectEvent, index] { select(index); });
    if (detail.Events.empty()) AddEmpty("現在入手可能なイベントはありません。");
    AddRow("ListFooter");

    AddRow("ListHeader")->gotoAndStop(3);
    AddCards(detail.RequiredEvolutionCards, callbacks.selectCard);
    if (detail.RequiredEvolutionCards.empty()) AddEmpty("この駒を闘化素材とする駒はありません。");
    AddRow("ListFooter");
  }

  // The sum of the row heights, complete once the constructor is done; icons or thumbnails that
  // stick out of a row do not count.
  float GuideHeight() const { return bottom_; }

  void Destroy() override {
    // The vector is emptied before the thumbnails are ended, so a second call finds none left.
    for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
    AppDisplayObjectContainer::Destroy();
  }

 private:
  static constexpr int MAX_COLUMN = 6;

  // The height is taken before the caller adds text or icons, so these cannot push the next row
  // down. Callers choose a frame after `StopAll` has halted the row.
  std::shared_ptr<MovieClip> AddRow(std::string_view symbol) {
    const auto row = AddAt(*Asset(), SymbolOrBlank(LinkageSWF::EVENT_NOTIFICATION, symbol), 0, bottom_);
    row->StopAll();
    bottom_ += row->height();
    return row;
  }

  static void AddWords(MovieClip& row, const std::string& words, float x, float width, int align) {
    const auto field = CorvaneText::CreateField(
        CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_LIGHT_GRAY, 32, align));
    field->SetWidth(width);
    HtmlUtils::SetHtmlText(*field, words);
    // Text that is too wide is squeezed horizontally instead of wrapped: 800 wide in a field of
    // 640 gives a scale of 0.8. It can be measured only once the text is set.
    if (field->textWidth() > width) field->scaleX = width / field->textWidth();
    AddAt(row, field, x, 24);
  }

  void AddEmpty(const std::string& words) { AddWords(*AddRow("ListBody"), words, 0, WIDTH, TextFormat::CENTER); }

  void AddLine(const NotificationEventModel& event, std::function<void()> selected) {
    const auto row = AddRow("ListBody"), icon = PartOf(*row, "icon_mc"), button = PartOf(*row, "btn_mc");
    const EventLineFrames frames = FramesOfEvent(event.NotificationEventType);
    icon->gotoAndStop(frames.icon);
    button->gotoAndStop(frames.button);
    // Read after the icon's frame is chosen, since the marker inside it may sit elsewhere on
    // another frame. With the icon at 20 and the marker at 80 the text starts at 105 and gets 960
    // - 105 - 220 = 635, which keeps the right side free for the button.
    const float left = icon->x + PartOf(*icon, "icon_size_target")->x + 5;
    AddWords(*row, event.Text, left, WIDTH - left - 220, TextFormat::LEFT);
    // Coin events show their own coin on both the icon and the button; without an id the plain
    // frames remain.
    if (event.ShopItemEventCoin && !event.ShopItemEventCoin->EventCoin.EventCoinId.empty()) {
      const std::string& coinId = event.ShopItemEventCoin->EventCoin.EventCoinId;
      icon->AddChild(IconFactory::EventCoin(coinId, 66, {3, 2}));
      button->AddChild(IconFactory::EventCoin(coinId, 63, {5, -2}));
    }
    AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(selected)));
  }

  void AddCards(const MetaCards& cards, const std::function<void(const MetaCard&)>& selected) {
    // All rows are laid before the first thumbnail, so no later row is drawn over one. The start
    // is kept because `bottom_` has moved past the rows by then.
    const float top = bottom_;
    // One row for every six cards or part of six: 7 cards give two rows, and none gives no row.
    for (int first = 0; first < std::ssize(cards); first += MAX_COLUMN) AddRow("ListBodyCard");
    for (int index = 0; index < std::ssize(cards); ++index) {
      const auto thumbnail =
          CardThumbnailSwf::Create([=](CardThumbnailSwf& tapped) { selected(tapped.Card); }, false, false);
      thumbnail->Update(cards[index], CardSort::GETTIME);
      thumbnail->SetStatusLabelHidden(true);
      Scale(*thumbnail, 0.75f);
      // Column and row come from the remainder and quotient by 6: index 7 lands in column 1 of row
      // 1, at x = 25 + 156 = 181 and y = top + 8 + 141. The vector keeps the thumbnails for
      // `Destroy`.
      thumbnails_.push_back(AddAt(*Asset(), thumbnail, 25 + 156 * static_cast<float>(index % MAX_COLUMN),
                                  top + 8 + 141 * static_cast<float>(index / MAX_COLUMN)));
    }
  }

  float bottom_ = 0;
  std::vector<std::shared_ptr<CardThumbnailSwf>> thumbnails_;
};

}  // namespace

EventNotificationDetailView::EventNotificationDetailView(const Rectangle& contentRect,
                                                         const NotificationDetailModel& detail,
                                                         const Callbacks& callbacks) {
  constexpr float SHEET_WIDTH = LayoutUtils::PSD_W, CELL_TOP = 200, FRAME_TOP = 530, STITCHED_FRAME_PADDING = 60;
  const auto sheet = std::make_shared<DisplayObjectContainer>();
  AddDescriptionLine(*sheet, "通知登録をするとこの駒が獲得可能に", 40);
  AddDescriptionLine(*sheet, "なった時にお知らせします。", 90);
  // Starts empty and is filled by `Update` at the end of the constructor.
  capacity_ = AddDescriptionLine(*sheet, "", 140);

  cell_ = AddDestroyableItem(std::make_shared<EventNotificationCell>(
      [select = callbacks.selectCard, card = detail.NotificationCard.Card](auto&, bool) { select(card); },
      [select = callbacks.selectNotification](auto&) { select(); }));
  AddAt(*sheet, cell_, (SHEET_WIDTH - cell_->GetRect().width) / 2, CELL_TOP);

  const auto list = AddDestroyableItem(std::make_shared<EventNotificationDetailListView>(detail, callbacks));
  // The padding of 60 is shared between top and bottom: a list of 900 gets a frame of 960 and
  // begins 30 below its upper edge.
  const float frameHeight = list->GuideHeight() + STITCHED_FRAME_PADDING;
  const auto frame = std::make_shared<StitchedFrameViewSwf>(frameHeight, ColorUtils::HexToColor(0xC2C2C2));
  // The frame's drawing need not begin at its own origin, so its bounds are subtracted to put the
  // visible edge where it is meant to be.
  const Rectangle bounds = frame->GetBounds(frame.get());
  AddAt(*sheet, frame, (SHEET_WIDTH - bounds.width) / 2 - bounds.x, FRAME_TOP - bounds.y);
  AddAt(*sheet, list, (SHEET_WIDTH - list->WIDTH) / 2, FRAME_TOP + STITCHED_FRAME_PADDING / 2);

  const float scale = contentRect.width / SHEET_WIDTH;
  const auto scroll = AddDestroyableItem(std::make_shared<ScrollView>(contentRect.width, contentRect.height));
  Scale(*sheet, scale);
  scroll->AddItem(sheet);
  // The sheet is measured in design units and the scroll view in those of the content area, hence
  // the scale. The height of a tab bar is added as free space below the frame.
  scroll->SetContentSize(contentRect.width, (FRAME_TOP + frameHeight + LayoutUtils::PSD_TAB_BAR_H) * scale, true);
  AddAt(*this, scroll, contentRect.x, contentRect.y);
  // Has to be last, as it writes to the cell and to the count line created above.
  Update(detail.NotificationCard, detail.Status);
}

// The line is drawn on the sheet but registered with this view, which therefore ends it.
std::shared_ptr<DropshadowTextView> EventNotificationDetailView::AddDescriptionLine(DisplayObjectContainer& sheet,
                                                                                    std::string_view text, float y) {
  const auto format =
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_LIGHT, 36, TextFormat::CENTER);
  const auto line = AddDestroyableItem(std::make_shared<DropshadowTextView>(format, LayoutUtils::PSD_W, 50, 0, 5));
  line->SetText(text);
  return AddAt(sheet, line, 0, y);
}

void EventNotificationDetailView::Update(const NotificationCardModel& card, const NotificationStatusModel& status) {
  cell_->Update(card.Card);
  cell_->UpdateButton(card.IsNotificationRegistered(), status.IsLimit());
  capacity_->SetText("(あと" + NumberText(status.RestCount()) + "駒登録できます)");
}

}  // namespace game
