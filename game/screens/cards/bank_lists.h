// What the lists of the bank's cards share.
#pragma once

#include "engine/run/task.h"
#include "game/models/cards/card_bank.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

Task<> SettleBank();                    // fetches it anew if a failed request has left it in doubt
CardBankSaleCardListModel BankLines();  // one for each card of it, none picked
MetaCards CardsOf(const CardBankSaleCardListModel& lines);
void ShowBoxCountsInBar(AppViewController& screen, bool isShown);  // in place of the gold

// On top of either base of the lists of cards.
template <class List>
class BankListViewController : public List {
 public:
  using List::List;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    List::Appear(animated, destination, options);
    ShowBoxCountsInBar(*this, true);
  }
  void Disappear(bool animated) override {
    ShowBoxCountsInBar(*this, false);
    List::Disappear(animated);
  }

 private:
  virtual void AddViews() = 0;  // the bank is known, and the artwork there

  Task<> Enter() override {
    co_await this->LoadSwfBundles(LinkageSWF::CARD_BOX, LinkageSWF::CARD_BANK);
    co_await SettleBank();
    AddViews();
  }
};

}  // namespace game
