/*
 * Shows a bar with the picked cards and the deck's totals. The owner sums up a deck in a
 * DeckTotals and gives it to a bar's Update, which hands it to the totals view that the common
 * base has put on "total_mc". One bar compares its slots with the new list and changes what
 * differs. The other shows an old and a new card and rebuilds their thumbnails; it needs
 * SetOriginalCard before Update, which compares the new card with the stored one.
 */
#include "game/ui/decks/deck_status_views.h"

#include <algorithm>

#include "game/ui/cards/selection_bars.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;

DeckTotals DeckTotals::Of(const CardDeckModel& deck, int maxCost) {
  return {deck.GetHPTotal(), deck.GetCostTotal(), deck.GetAttackTotal(), maxCost};
}

HpCostAtkTotalLabelsView::HpCostAtkTotalLabelsView(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)) {
  constexpr float SIZE = 44;
  const auto add = [this](std::string_view place) {
    const auto number = ChromeParts::Number(NumberStyle::CREAM100, SIZE, BitmapFontDisplay::Align::RIGHT);
    return AddDestroyableItem(Place(*AsMovieClip(Asset(), place), number));
  };
  hp_ = add("hp_mc");
  attack_ = add("atk_mc");
  cost_ = AddDestroyableItem(Place(*AsMovieClip(Asset(), "cost_mc"), std::make_shared<CostLabel>(SIZE)));
}

void HpCostAtkTotalLabelsView::Update(const DeckTotals& totals) {
  hp_->SetNum(totals.hp);
  attack_->SetNum(totals.attack);
  // INFINITE_COST is a marker and no amount, so the flag tells the label when it stands in place
  // of a limit.
  cost_->Update(totals.cost, totals.maxCost, totals.maxCost == DeckRuleModel::INFINITE_COST);
}

DeckStatusBar::DeckStatusBar(std::string_view symbol) : AppDisplayObjectContainer(CreateDeckClip(symbol)) {
  totals_ = AddDestroyableItem(
      Asset()->AddChild(std::make_shared<HpCostAtkTotalLabelsView>(AsMovieClip(Asset(), "total_mc"))));
}

// --- many cards

DeckSelectMultiCardsStatusView::DeckSelectMultiCardsStatusView(int maxCount, DeckAction complete, DeckAction clear)
    : DeckStatusBar("DeckEditCardsViewStatus"), maxCount_(maxCount) {
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "complete_btn"), std::move(complete)));
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clear)));
  // With a maximum of 10, 16 - 10 = 6 slots are given as taken.
  slots_ = std::make_shared<CardBoxSlotView>(CardBoxSlotView::Style::SELECTIONS_16, MAX_COUNT - maxCount, 0);
  AddDestroyableItem(Place(*AsMovieClip(Asset(), "cards_mc"), slots_));
}

void DeckSelectMultiCardsStatusView::Update(const MetaCards& cards, const DeckTotals& totals) {
  // The keys are gathered first, so that no slot is removed while the loop walks over them.
  std::vector<std::string> gone;
  for (const CardBoxSlotView::Slot& slot : slots_->Cards()) {
    if (std::ranges::count(cards, slot.Key, &MetaCardModel::UqId) == 0) gone.push_back(slot.Key);
  }
  for (const std::string& uqId : gone) slots_->RemoveCard(uqId);
  for (const MetaCard& card : cards) {
    // The room is checked again before each card, so those beyond the maximum are left out from
    // the end of the list.
    if (std::ssize(slots_->Cards()) < maxCount_) slots_->AddCard(card->UqId, card);
  }
  totals_->Update(totals);
}

// --- one card

SwitchCardStatusView::SwitchCardStatusView(const DeckAction& complete)
    : DeckStatusBar("DeckEditCardViewStatus"),
      completeButton_(AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "complete_btn"), complete))),
      clearButton_(AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "clear_btn"), complete))) {
  // Both buttons run the same action; one of them is visible at a time.
  clearButton_->SetVisible(false);
}

void SwitchCardStatusView::Show(std::shared_ptr<CardThumbnailExtend>& thumbnail, std::string_view place,
                                const MetaCard& card) {
  // The old thumbnail ends before the test for null, so a null card leaves the place empty.
  EndView(thumbnail);
  AsMovieClip(AsMovieClip(Asset(), place), "captions_mc")->visible = card != nullptr;
  if (!card) return;
  thumbnail = Place(*AsMovieClip(Asset(), place), std::make_shared<CardThumbnailExtend>());
  thumbnail->Update(card);
  Scale(*thumbnail, 0.73f);
}

void SwitchCardStatusView::SetOriginalCard(const MetaCard& card) {
  originalCard_ = card;
  Show(originalThumbnail_, "original_mc", card);
}

void SwitchCardStatusView::Update(bool isClearButtonEnabled, const MetaCard& newCard, const DeckTotals& totals) {
  // The ids are compared, not the pointers. Choosing the original again counts as no new card.
  const bool isTheOriginal = newCard && originalCard_ && newCard->UqId == originalCard_->UqId;
  Show(newThumbnail_, "new_mc", isTheOriginal ? nullptr : newCard);
  totals_->Update(totals);
  completeButton_->SetVisible(!isClearButtonEnabled);
  clearButton_->SetVisible(isClearButtonEnabled);
}

void SwitchCardStatusView::Destroy() {
  // The thumbnails come and go with the cards and are not registered with AddDestroyableItem, so
  // they are ended here.
  EndView(originalThumbnail_);
  EndView(newThumbnail_);
  DeckStatusBar::Destroy();
}

}  // namespace game
