// What the lists of the bank's cards share.
#pragma once

#include "engine/run/task.h"
#include "game/models/cards/card_bank.h"

namespace game {

class AppViewController;

Task<> SettleBank();                    // fetches it anew if a failed request has left it in doubt
CardBankSaleCardListModel BankLines();  // one for each card of it, none picked
MetaCards CardsOf(const CardBankSaleCardListModel& lines);
void ShowBoxCountsInBar(AppViewController& screen, bool isShown);  // in place of the gold

}  // namespace game
