// The card detail: how it is opened, what it tells its opener when it closes, and where that leads.
//
//   CardDetailFactory::PresentPosession(card, PossessionCardDetailContext::WithMenu(store),
//       WhileAlive([this](const PosessionCardDetailCloseParams& result) {
//         if (result.ToContent != Content::UNKNOWN) CardBoxNavigator::FromCardDetail(*NavigationController(), result);
//         else Refresh();
//       }));
//
// A detail works on a copy of the card. Protection, the new mark, a sale and a deposit have reached the UserManager
// when it closes. The floors below this one open it through the flows of game/ui/menus/details.h.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/definitions/decks/uninvokable_deck_condition.h"
#include "game/models/cards/card_bank.h"
#include "game/models/cards/card_special_info.h"
#include "game/services/data/navigation_link.h"

namespace game {

class AppNavigationController;
class IDeckStore;
class NotificationListModel;

struct PossessionCardDetailContext {
  std::shared_ptr<IDeckStore> DeckStore{};  // without one there is no menu
  bool Protectable = true;
  std::shared_ptr<const AbstractBattleAreaModel> BattleArea{};
  std::optional<CardSpecialInfo> SpecialInfo{};
  unsigned SkillUnInvokableFlag = UnInvokableFlag::None;  // of the card's place in its deck

  static PossessionCardDetailContext WithMenu(std::shared_ptr<IDeckStore> deckStore);
  static PossessionCardDetailContext WithBankDepositMenu(std::shared_ptr<IDeckStore> deckStore,
                                                         const CardBankModel& cardBank);
  static PossessionCardDetailContext WithoutMenu() { return {}; }

  bool MenuEnabled() const { return DeckStore != nullptr; }
};

struct CardBankCardDetailContext {
  std::optional<CardSpecialInfo> SpecialInfo{};

  static CardBankCardDetailContext WithMenu(const CardBankModel& cardBank);
  static CardBankCardDetailContext WithoutMenu() { return {}; }
};

struct PosessionCardDetailCloseParams {
  MetaCard Card{};       // the detail's copy: find the box's by its UqId
  bool IsSaled = false;  // it has left the box: sold or deposited
  bool IsCardBankDesposited = false;
  Content::Name ToContent{};  // where the player wants to go with it

  std::optional<NavigationOptions> ToNavigationOptions() const;  // nothing when he wants to go nowhere
};

struct CardBankCardDetailCloseParams {
  std::optional<CardBankWithdrawResultModel> WithdrawResult{};
  std::optional<CardBankSaleResultModel> SaleResult{};
  std::string EventNotificationCardId{};

  bool IsSaled() const { return SaleResult.has_value(); }
  bool IsWithdraw() const { return WithdrawResult.has_value(); }
  bool ToEventNotification() const;
  std::optional<game::NavigationOptions> NavigationOptions() const;
};

// One detail at a time, above everything but alerts. Each callback may be null, and is called once the detail is gone.
namespace CardDetailFactory {

using PosessionClosed = std::function<void(const PosessionCardDetailCloseParams&)>;
using BankClosed = std::function<void(const CardBankCardDetailCloseParams&)>;

void PresentPosession(const MetaCard& card, const PossessionCardDetailContext& context, PosessionClosed closed);
// The growth from one to the other is played.
void PresentPowerUp(const MetaCard& before, const MetaCard& after, const PossessionCardDetailContext& context,
                    PosessionClosed closed);
// As the catalogue shows it: at its highest level.
void PresentReference(const std::string& cardId, std::optional<CardSpecialInfo> specialInfo,
                      std::function<void()> closed);
// Another player's card, or one that the game offers.
void PresentOther(const MetaCard& card, std::optional<CardSpecialInfo> specialInfo, std::function<void()> closed);
void PresentCardBank(const std::string& cardId, const CardBankCardDetailContext& context, BankClosed closed);

void Destroy();  // the open one, if there is one, without its callback

void RegisterFlows();

}  // namespace CardDetailFactory

// From deck building the screen is pushed; from anywhere else the tab of the card box is selected. Where a screen does
// not exist, the player is told so and stays.
namespace CardBoxNavigator {

void FromCardDetail(AppNavigationController& navigation, const PosessionCardDetailCloseParams& result);
void PowerUp(AppNavigationController& navigation, const MetaCard& card);
void Evolution(AppNavigationController& navigation, const MetaCard& card);

}  // namespace CardBoxNavigator

// The screens to which a detail's menu leads, as entries of the table of screens. The list of all notifications takes
// no arguments, and is listed under its Content.

struct PowerUpScreen {
  MetaCard card;
};

struct EvolutionScreen {  // into the only card that it can become
  MetaCard card;
};

struct EvolutionCardListScreen {  // first the choice among several
  MetaCard card;
};

struct EventNotificationDetailScreen {
  std::string cardId;
  std::shared_ptr<NotificationListModel> list{};  // of the screen below, which is kept up to date
};

}  // namespace game
