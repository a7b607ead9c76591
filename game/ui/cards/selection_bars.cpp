/*
 * Lays out small thumbnails of picked cards in slots, and draws holders over slots that cannot be
 * used. CardBoxSlotView takes its measures from a table of styles and tells cards apart by key,
 * closing the gap when one is removed. The two status views add their buttons: one hands its cards
 * to such a slot view, the other keeps its own grid and rebuilds it on each SetCards. Thumbnails
 * are ended before a view's base is destroyed.
 */
#include "game/ui/cards/selection_bars.h"

#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

struct SlotStyle {
  float thumbScale;
  int columns;
  Vector2 first, step;
  float holderScale;
  Vector2 holderOffset;
};

const SlotStyle& LookOfSlots(CardBoxSlotView::Style style) {
  static constexpr std::array<SlotStyle, 3> STYLES{{{0.54f, 5, {46.5f, 15}, {130.5f, 0}, 1, {-6, 2}},
                                                    {0.5f, 6, {40, 15}, {106, 0}, 0.93f, {-3.5f, -5.5f}},
                                                    {0.4f, 8, {1, 0}, {81.3f, 85}, 0, {0, 0}}}};
  // Styles count from 1 and follow the order of the table; a value outside it makes at() throw.
  return STYLES.at(static_cast<std::size_t>(style) - 1);
}

std::shared_ptr<CardThumbnailSwf> AddPickedCard(DisplayObjectContainer& parent, const MetaCard& card, float scale,
                                                Vector2 place) {
  const auto thumbnail = ChromeParts::Place(parent, CardThumbnailSwf::Create(nullptr, false, false), place.x, place.y);
  thumbnail->SetStatusHidden(true);
  thumbnail->Update(card, CardSort::GETTIME);
  AppDisplayObjectContainer::Scale(*thumbnail, scale);
  return thumbnail;
}

std::shared_ptr<MovieClip> AddCardHolder(DisplayObjectContainer& parent, const LinkageSWF::Entry& artwork,
                                         Vector2 place) {
  return ChromeParts::Place(parent, LinkageSWF::CreateMovieClip(artwork, "CardHolder"), place.x, place.y);
}

}  // namespace

CardBoxSlotView::CardBoxSlotView(Style style, int startIndex, int endIndex)
    : style_(style), startIndex_(std::max(0, startIndex)), endIndex_(std::min(endIndex, LookOfSlots(style).columns)) {
  AddAsset();
  const SlotStyle& look = LookOfSlots(style);
  for (int slot = 0; slot < startIndex_; ++slot)
    AddCardHolder(*Asset(), LinkageSWF::DECK, GetPosition(slot) + Vector2{-5, 6});
  // Covers the slots from the end index on: with six columns and an end of 4, slots 4 and 5. An
  // end of 0 or less draws none of these holders.
  for (int slot = endIndex_; endIndex_ > 0 && slot < look.columns; ++slot)
    Scale(*AddCardHolder(*Asset(), LinkageSWF::CARD_BOX, GetPosition(slot) + look.holderOffset), look.holderScale);
}

Vector2 CardBoxSlotView::GetPosition(int index) const {
  const SlotStyle& look = LookOfSlots(style_);
  // The remainder gives the column and the quotient the row. With 8 columns and a step of 81.3 by
  // 85 from (1, 0), index 9 is column 1 of row 1, at (82.3, 85). Styles whose vertical step is 0
  // have a single row.
  return {look.first.x + look.step.x * static_cast<float>(index % look.columns),
          look.first.y + look.step.y * static_cast<float>(index / look.columns)};
}

void CardBoxSlotView::AddCard(const std::string& key, const MetaCard& card) {
  // A key that is already there is ignored, so a card cannot take two slots.
  if (std::ranges::count(cards_, key, &Slot::Key)) return;
  const Vector2 place = GetPosition(startIndex_ + static_cast<int>(cards_.size()));
  cards_.push_back({key, AddPickedCard(*Asset(), card, LookOfSlots(style_).thumbScale, place)});
}

void CardBoxSlotView::RemoveCard(const std::string& key) {
  const auto found = std::ranges::find(cards_, key, &Slot::Key);
  if (found == cards_.end()) return;
  // The thumbnail is ended while its entry still exists; erasing then shifts the later cards, and
  // Arrange moves each to its new slot.
  EndView(found->Thumbnail);
  cards_.erase(found);
  Arrange();
}

void CardBoxSlotView::Arrange() {
  int index = startIndex_;
  for (const Slot& slot : cards_) {
    const Vector2 place = GetPosition(index++);
    slot.Thumbnail->x = place.x, slot.Thumbnail->y = place.y;
  }
}

void CardBoxSlotView::ClearAll() {
  // The list is emptied before the first thumbnail is ended, so cards_ never holds one that is
  // gone.
  for (Slot& slot : std::exchange(cards_, {})) EndView(slot.Thumbnail);
}

void CardBoxSlotView::Destroy() {
  ClearAll();
  AppDisplayObjectContainer::Destroy();
}

CardBox6SelectionsStatusView::CardBox6SelectionsStatusView(const MetaCards& selections,
                                                           std::function<void()> selectCallback,
                                                           std::function<void()> clearCallback, int selectCardLimit)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::FAVORITE_SELECTION, "FavoriteSelection")) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "decision_btn"), std::move(selectCallback)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clearCallback)));
  slots_ = std::make_shared<CardBoxSlotView>(CardBoxSlotView::Style::SELECTIONS_6, 0, selectCardLimit);
  ChromeParts::Place(*Asset(), AddDestroyableItem(slots_), 155, 10);
  // Comes last, because it fills the slot view made just above.
  SetCards(selections);
}

void CardBox6SelectionsStatusView::SetCards(const MetaCards& cards) {
  ClearAll();
  for (const MetaCard& card : cards) AddCard(card);
}

CardBoxSelectionStatusView::CardBoxSelectionStatusView(int maxCount, std::function<void()> clearCallback,
                                                       std::function<void()> completeCallback)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "CardSelectionView")),
      base_(AsMovieClip(Asset(), "base_mc")) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "complete_btn"), std::move(completeCallback)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clearCallback)));
  constexpr Vector2 ONTO_CIRCLE{-4.6f, -2.1f};
  // Holders cover the slots from maxCount up to MAX_COUNT; a negative count covers them all, and
  // one of MAX_COUNT or more covers none.
  for (int slot = std::max(0, maxCount); slot < MAX_COUNT; ++slot)
    IconFactory::OfWidth(AddCardHolder(*base_, LinkageSWF::CARD_BOX, GetSlotPosition(slot) + ONTO_CIRCLE), 72);
}

Vector2 CardBoxSelectionStatusView::GetSlotPosition(int index) {
  // Eight to a row: index 9 is column 1 of row 1, so x = 81.4 + 25.3 = 106.7 and y = 83.5 + 15.8 =
  // 99.3.
  return {static_cast<float>(index % 8) * 81.4f + 25.3f, static_cast<float>(index / 8) * 83.5f + 15.8f};
}

void CardBoxSelectionStatusView::SetCards(const MetaCards& cards) {
  for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
  for (const MetaCard& card : cards)
    thumbnails_.push_back(AddPickedCard(*base_, card, 0.4f, GetSlotPosition(static_cast<int>(thumbnails_.size()))));
}

void CardBoxSelectionStatusView::Destroy() {
  // An empty list ends the thumbnails and adds none.
  SetCards({});
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
