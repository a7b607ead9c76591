/*
 * Builds the views of a finished draw: the plates with their thumbnails, the footer with its
 * buttons and the stack that centres several views. The result view lays its slots face down, and
 * its owner turns them one by one; an index means the same in the slots, in the result's Items and
 * in the select callback. The flags of the result decide which footer symbol is used and which
 * buttons it gets. A tap changes nothing here, it only reports an index or a GachaChoice.
 */
#include "game/screens/gacha/result_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/goods_thumbnails.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// A frame here stands for a state and is picked with gotoAndStop, so the clip must not play on by
// itself.
std::shared_ptr<MovieClip> GachaClip(std::string_view name) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::GACHA, name);
  clip->StopAll();
  return clip;
}

// Three, four and three in the first plate, the last one in its own.
Vector2 PlaceOf(int index) {
  // Index 4 is the second of the middle row: x is 68 + 219 * 1 = 287, y is 258. The place of index
  // 10 counts from the origin of the other plate.
  constexpr float STEP = 219;
  if (index < 3) return {178 + STEP * static_cast<float>(index), 42};
  if (index < 7) return {68 + STEP * static_cast<float>(index - 3), 258};
  if (index < 10) return {178 + STEP * static_cast<float>(index - 7), 477};
  return {68, 5};
}

// The footer of a draw: a symbol whose parts are buttons, each for one choice.
class Footer : public AppDisplayObjectContainer {
 public:
  Footer(std::string_view symbol, std::function<void(GachaChoice)> chosen)
      : AppDisplayObjectContainer(GachaClip(symbol)), chosen_(std::move(chosen)) {}

  std::shared_ptr<UIButtonSwf> AddButton(DisplayObjectContainer& clip, GachaChoice choice) {
    return AddDestroyableItem(
        std::make_shared<UIShiftDownButtonSwf>(clip, [this, choice](UIButtonSwf&) { chosen_(choice); }));
  }
  std::shared_ptr<UIButtonSwf> AddButton(std::string_view part, GachaChoice choice) {
    return AddButton(*AsMovieClip(Asset(), part), choice);
  }
  // Lets the functions below hand over what they create, to be destroyed along with the footer.
  template <class T>
  std::shared_ptr<T> Keep(std::shared_ptr<T> item) {
    return AddDestroyableItem(std::move(item));
  }

 private:
  std::function<void(GachaChoice)> chosen_;
};

void AddOneMore(Footer& footer, const ImmutableGachaResultModel& result) {
  footer.AddButton("back_btn", GachaChoice::BACK);
  footer.AddButton("onemore_btn", GachaChoice::ONE_MORE);
  const auto confirm = footer.AsMovieClip(footer.Asset(), "next_confirm_balloon");
  const auto rest = footer.AsMovieClip(footer.Asset(), "remain_count_balloon");
  // The balloons only inform and must not catch touches meant for the buttons.
  for (const auto& balloon : {confirm, rest}) balloon->mouseEnabled = balloon->mouseChildrenEnabled = false;
  confirm->visible = result.NextSConfirmType > 0;
  // Frames count from 1: type 2 goes to frame 2, while type 0, whose balloon is hidden, is held at
  // frame 1.
  confirm->gotoAndStop(std::max(1, result.NextSConfirmType));
  rest->visible = result.RemainCount > 0;
  if (!rest->visible) return;
  const auto number = std::make_shared<BitmapFontDisplay>(NumberStyle::YELLOW100, BitmapFontDisplay::Align::CENTER, 1);
  footer.Keep(number);
  number->SetSize(44);
  number->SetNum(result.RemainCount);
  number->x = 50;
  number->y = 36;
  rest->AddChild(number);
}

// Without redraws left the button stays but is disabled, and the text gives the reason. Keeping
// the result is possible either way.
void AddRedraw(Footer& footer, int remainTimes) {
  const bool canRedraw = remainTimes > 0;
  const auto redraw = footer.AddButton("retry_btn", GachaChoice::REDRAW);
  redraw->SetEnabledFrame(true);
  redraw->SetEnabled(canRedraw);
  footer.AddButton("accept_btn", GachaChoice::KEEP);

  const auto text = CorvaneText::CreateField(CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, Color(), 30, 1));
  text->SetWidth(970);
  text->x = 12;
  text->y = 20;
  const std::string count = NumberText(remainTimes) + "回";
  text->SetText(canRedraw ? "あと" + count + "引き直すことができます。引き直しますか？"
                          : "規定回数に達した為これ以上引き直すことができません。");
  const int first = 2;  // behind "あと"
  // With 3 left the text begins あと3回, where the count is two units long, so positions 2 to 2 + 2 -
  // 1 = 3 turn gold. The size of the string would not do, as it counts the bytes of 回.
  if (canRedraw)
    text->AddCharacterColor(first, first + static_cast<int>(Utf16Length(count)) - 1, CorvaneText::COLOR_GOLD);
  footer.Asset()->AddChild(text);
}

// Whether the answer was right, and the card that came with it.
void AddAnswer(Footer& footer, const ImmutableGachaResultModel& result) {
  const auto mark = GachaClip("CorrectOrOnemore");
  mark->gotoAndStop(result.OneMoreTime ? 2 : 1);
  mark->mouseEnabled = mark->mouseChildrenEnabled = false;
  mark->x = 470;
  footer.Asset()->AddChild(mark);
  constexpr size_t PRIZE = 9;
  // Index 9 is the tenth item. With nine items or fewer, or a tenth that is no card, the mark
  // stands alone.
  if (result.Items.size() <= PRIZE || !result.Items[PRIZE]->Card) return;
  const auto card = footer.Keep(CardThumbnailSwf::Create(nullptr, false, false));
  card->Update(result.Items[PRIZE]->Card, CardSort::GETTIME);
  card->SetStatusLabelHidden(true);
  card->scaleX = card->scaleY = 0.6f;
  card->x = 150;
  card->y = -10;
  // Being a child of the mark, the card is placed from the mark's origin: x 150 lies at 470 + 150
  // = 620 in the footer.
  mark->AddChild(card);
}

}  // namespace

GachaResultView::GachaResultView(std::shared_ptr<const ImmutableGachaResultModel> result,
                                 std::function<void(int)> itemSelectCallback)
    : AppDisplayObjectContainer(GachaClip("GachaResultView")), result_(std::move(result)) {
  const auto ten = AsMovieClip(Asset(), "plate_10_mc"), last = AsMovieClip(Asset(), "plate_1_mc");
  // PlaceOf knows no place beyond the last plate, so surplus items get no slot.
  const int count = std::min(result_->Count(), ImmutableGachaResultModel::MAX_COUNT);
  last->visible = count == ImmutableGachaResultModel::MAX_COUNT;
  for (int i = 0; i < count; ++i) {
    const GachaResultItemModel& item = *result_->Items[static_cast<size_t>(i)];
    // Copies the index and the callback, since the thumbnails keep this lambda after the
    // constructor has returned.
    const auto select = [i, itemSelectCallback](auto&) { itemSelectCallback(i); };
    Slot slot;
    // Serves for what both types share, place and parent. The slot keeps the exact type, and just
    // one of its two pointers is set.
    std::shared_ptr<ThumbnailSwf> thumbnail;
    if (item.Card) {
      thumbnail = slot.card = CardThumbnailSwf::Create(select, true, false);
      slot.card->Update(item.Card, CardSort::GETTIME);
      slot.card->ShowBack();
    } else {
      thumbnail = slot.item = std::make_shared<GachaResultItemThumbnailSwf>(item.RarityType(), item.IsFirstGet, select);
      slot.item->ShowItem(false);
    }
    const Vector2 place = PlaceOf(i);
    thumbnail->x = place.x;
    thumbnail->y = place.y;
    (i < 10 ? ten : last)->AddChild(thumbnail);
    slots_.push_back(std::move(slot));
  }
}

// Shows the front of one slot and fades it in from nothing. The reason why a card is disabled
// appears only here, as it would tell too much while the back is up. An index without a slot
// throws std::out_of_range.
void GachaResultView::Turn(int index) {
  const Slot& slot = slots_.at(static_cast<size_t>(index));
  if (slot.card) {
    slot.card->ShowFront();
    const CardDisableReason reason = result_->Items[static_cast<size_t>(index)]->DisableReason;
    if (reason != CardDisableReason::OK) slot.card->SetDisableReason(reason);
  } else {
    slot.item->ShowBack(false);
    slot.item->ShowItem(true);
  }
  // The cast gives both arms of the conditional a common type, to which the item then converts.
  DisplayObject& turned = slot.card ? static_cast<DisplayObject&>(*slot.card) : *slot.item;
  turned.alpha = 0;
  FadeIn(&turned, 0.1f);
}

void GachaResultView::ReloadAtIndex(int index) {
  const Slot& slot = slots_.at(static_cast<size_t>(index));
  const GachaResultItemModel& item = *result_->Items[static_cast<size_t>(index)];
  if (!slot.card) return;
  slot.card->Update(item.Card, CardSort::GETTIME);
  // Unlike Turn, this passes OK on as well, since a reason set earlier may no longer hold.
  slot.card->SetDisableReason(item.DisableReason);
}

// The greater height belongs to the second plate, which the constructor shows on the same
// condition.
float GachaResultView::GetHeight() const {
  return slots_.size() == ImmutableGachaResultModel::MAX_COUNT ? PLATE_HEIGHT_IF_11 : PLATE_HEIGHT_IF_10;
}

void GachaResultView::Destroy() {
  // The thumbnails were added as plain children and not with AddDestroyableItem, so they are ended
  // here, ahead of the base class.
  for (Slot& slot : slots_) {
    EndView(slot.card);
    EndView(slot.item);
  }
  slots_.clear();
  AppDisplayObjectContainer::Destroy();
}

std::shared_ptr<AppDisplayObjectContainer> CreateGachaResultFooter(const ImmutableGachaResultModel& result,
                                                                   std::function<void(GachaChoice)> chosen) {
  const GachaModel& gacha = *result.Gacha;
  // With IsSummervacationGacha, OneMoreTime only picks the frame of the mark in AddAnswer and so
  // must not lead to this footer.
  const bool isOneMore = result.OneMoreTime && !gacha.IsSummervacationGacha;
  // The symbol and the branches below follow the same tests in the same order and have to stay in
  // step, because the buttons look up their parts by name in that symbol. IsCpChoiceGacha wins
  // over the others.
  const auto footer = std::make_shared<Footer>(gacha.IsCpChoiceGacha ? "GachaResultConfirm"
                                               : isOneMore           ? "GachaResultOneMoreFooter"
                                                                     : "GachaResultViewBackButton",
                                               std::move(chosen));
  if (gacha.IsCpChoiceGacha) {
    AddRedraw(*footer, result.CpChoiceRemainTimes);
  } else if (isOneMore) {
    AddOneMore(*footer, result);
  } else {
    // This symbol is the button as a whole, hence the asset itself and no part of it.
    footer->AddButton(*footer->Asset(), GachaChoice::BACK);
    if (gacha.IsSummervacationGacha) AddAnswer(*footer, result);
  }
  return footer;
}

std::shared_ptr<AppDisplayObjectContainer> CreateMultipleGachaResultContainer(
    const std::vector<std::shared_ptr<AppDisplayObjectContainer>>& assets) {
  constexpr float MARGIN = 100;
  const Rectangle& area = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
  const auto container = std::make_shared<AppDisplayObjectContainer>(std::make_shared<MovieClip>());
  container->x = area.x + area.width / 2;
  container->y = area.y + area.height / 2;
  float sum = 0;
  for (const auto& asset : assets) sum += asset->GetHeight();
  // Two views of 828 make a sum of 1656. In an area 1756 high that gives a scale of 1, if the
  // width allows it, and leaves 50 free above and below. The first view then starts at y -828 and
  // the second at 0, which centres the stack on the container's origin.
  const float scale = std::min(area.height / (sum + MARGIN), LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR);
  float y = -scale * sum / 2;
  for (const auto& asset : assets) {
    asset->scaleX = asset->scaleY = scale;
    asset->x = -scale * asset->GetWidth() / 2;
    asset->y = y;
    y += scale * asset->GetHeight();
    container->AddChild(asset);
  }
  return container;
}

}  // namespace game
