/*
 * Shows cards to be picked above a bar of the picks, and keeps both in step with the player's box.
 * Enter() takes the last deck store, lets FollowBox() renew the picks, and adds the bar before the
 * list, because the list's area ends at the bar's top. When a card detail closes, the same order
 * holds: newer store, FollowBox(), the list, then ShowPicks().
 */
#include "game/screens/growth/material_list.h"

#include "game/base/view/layout_utils.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/ui/cards/own_cards.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

void MaterialListViewController::Disappear(bool animated) {
  RemoveBar();
  AbstractSectionCardListViewController::Disappear(animated);
}

void MaterialListViewController::Destroy() {
  RemoveBar();
  AbstractSectionCardListViewController::Destroy();
}

Task<> MaterialListViewController::Enter() {
  co_await LoadSwfBundles(LinkageSWF::CARD_BOX, artwork_);
  ApplicationLock::Unlock();
  store_ = UserManager::Instance().LastDeckStore();
  // False means that it has already led out of the screen, so no views may be added.
  if (!FollowBox()) co_return;
  AddBar();
  AddCardBoxView();
  ShowPicks();
  co_await Teach();
}

void MaterialListViewController::AddBar() {
  const Bar bar = CreateBar();
  bar_ = View().AddChild(bar.view);
  const float scale = bar_->ToContentScale();
  bar_->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scale) / 2;
  // The bar's height is a design figure and has to be scaled: 252 at a scale of 0.5 takes 126. A
  // modal screen leaves no room for the tab bar.
  bar_->y = LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT - (IsModal() ? 0 : LayoutUtils::TAB_BAR_H) -
            bar.height * scale;
}

void MaterialListViewController::RemoveBar() {
  EndView(bar_);
}

Rectangle MaterialListViewController::GetCardBoxContentRect() const {
  // The space from the bar's top to the stage's end: with a stage of 1136 and the bar at 900 it is
  // 236.
  const float bottom = bar_ ? LayoutUtils::STAGE_H - bar_->y : LayoutUtils::TAB_BAR_H;
  return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, bottom, true, false);
}

void MaterialListViewController::PresentCardDetail(const MetaCard& card) {
  if (card->HasCardBankUqId())
    return CardDetailFactory::PresentCardBank(card->Id, CardBankCardDetailContext::WithoutMenu(), nullptr);
  PresentOwnCardDetail(*this, card, PossessionCardDetailContext::WithMenu(store_), [this](const auto& closed) {
    // Must come before FollowBox(), which reads the store. A new store means filtering the whole
    // list again, while otherwise a sale takes out just the one card.
    const bool isNewStore = AdoptNewerStore(store_);
    if (closed.IsSaled) OnSold(*closed.Card);
    if (!FollowBox()) return;
    if (isNewStore) {
      Refilter(false);
    } else if (closed.IsSaled) {
      RemoveCard(closed.Card->UqId);
      TableView()->UpdateVisibleCells();
    }
    ShowPicks();
  });
}

}  // namespace game
