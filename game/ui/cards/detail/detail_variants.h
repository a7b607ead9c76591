// The details of the player's own cards, in the box and in the bank, and of everybody else's.
#pragma once

#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/detail/detail_screen.h"

namespace game {

// Whatever of its menu succeeds closes it; refusals and failures leave it open.
class PosessionCardDetailViewController : public CardDetailViewController {
 public:
  // With a card from before a power-up, the gains are shown.
  PosessionCardDetailViewController(DisplayObjectContainer& container, const MetaCardModel& card, MetaCard beforeCard,
                                    const PossessionCardDetailContext& context, CloseCallback closeCallback);

  // Returned by value, so the caller holds its own copy, which stays valid after the controller is
  // destroyed.
  PosessionCardDetailCloseParams PosessionCloseParams() const;
  void Destroy() override;

 private:
  // This answer and the next are read from the context at each call, so they follow context_ and
  // are not fixed at construction.
  bool Protectable() const override { return context_.Protectable; }
  bool MenuEnabled() const override { return context_.MenuEnabled(); }
  MenuType GetMenuType() const override;
  MenuEntries GetMenuEntries() override;
  void OnCardDetailShowDidStart(CardDetailViewFooter& footer) override;
  void OnCardDetailShowCompleted(CardDetailViewFooter& footer) override;

  void OnPowerUpSelected();
  void OnEvolutionSelected();
  void OnSaleSelected();
  void OnDepositSelected();
  void Deposit();
  bool IsLesson() const;

  // Held by value, so the caller's context may go once the constructor has returned.
  PossessionCardDetailContext context_;
  MetaCard powerUpBeforeCard_;
  bool isSold_ = false, isDeposited_ = false;
  std::shared_ptr<AppDisplayObjectContainer> lesson_;
};

class CardBankCardDetailViewController : public CardDetailViewController {
 public:
  CardBankCardDetailViewController(DisplayObjectContainer& container, const std::string& cardId,
                                   const CardBankCardDetailContext& context, CloseCallback closeCallback);

  CardBankCardDetailCloseParams BankCloseParams() const;

 private:
  // The menu depends on the bank's part of the special info: without it there is none, whatever
  // GetMenuType says.
  bool MenuEnabled() const override { return SpecialInfo().CardBank != nullptr; }
  // One fixed type for every card in the bank, whereas the player's own cards work theirs out in
  // GetMenuType.
  MenuType GetMenuType() const override { return MenuType::POWERUP_EVOL_SALE_NOTIFICATION_WITHDRAW; }
  MenuEntries GetMenuEntries() override;

  // BankCloseParams hands out a copy of this, so a caller sees what had been gathered by the time
  // of its call.
  CardBankCardDetailCloseParams results_;
};

class OthersCardDetailViewController : public CardDetailViewController {
 public:
  // Overrides nothing: the type OTHERS and the special info, which may be absent, are all that
  // sets it apart from the base class. Both by-value arguments are moved on, so they are spent
  // here.
  OthersCardDetailViewController(DisplayObjectContainer& container, const MetaCardModel& card,
                                 std::optional<CardSpecialInfo> specialInfo, CloseCallback closeCallback)
      : CardDetailViewController(container, CardDetailType::OTHERS, card, std::move(specialInfo),
                                 std::move(closeCallback)) {}
};

}  // namespace game
