/*
 * Runs the dialogues around saving, changing, removing and loading warehouse entries. A flow asks
 * its questions first and sends its request under the lock once they are answered, so declining a
 * question sends nothing. Saving goes through one shared routine that gets the differences between
 * a deck, a set and a code as data and a `send` function. Changes and removals report true after
 * the request has succeeded, and the loading flows give an answer on which the calling screen
 * acts. Errors pass through as exceptions, so the steps after a failed request do not run.
 */
#include "game/screens/decks/stock_flows.h"

#include <algorithm>

#include "game/base/view/layout_utils.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/frame/notices.h"

namespace game::StockFlows {
namespace {

using DeckSteps::Confirmed;
using DeckSteps::Typed;

Task<> ReadAlert(Alert& alert) {
  return alert.WaitUntilSelected().Operation();
}

// The server drops the oldest entry that is no favourite, to make room.
Task<bool> HasRoom(StockDeckStatusModel status, bool isDeckSet, std::function<void()> showList) {
  if (status.IsFullFavoriteStockDeck()) {
    // This alert is not awaited: the flow ends with false while it is still open, and `showList`
    // may run later. Hence the copy in the callback.
    AlertsFactory::CreateStockDeckAllFavorite(status.Type, isDeckSet, [showList](const CanvasAlert& alert, int) {
      if (alert.IsSelectPositive()) showList();
    });
    co_return false;
  }
  if (!status.OldestDeckName) co_return true;
  co_return co_await Confirmed(AlertsFactory::CreateStockDeckMax(status.Type, isDeckSet, *status.OldestDeckName));
}

struct StockSave {
  StockDeckStatusModel status;
  bool isDeckSet;
  std::optional<std::string> name;  // without one the player is asked
  MetaCards cards;
  std::function<Task<>(const StockDeckInput&)> send;
};

// The order is room, name, comment, notice about rental pieces, request, confirmation. Nothing is
// sent until the questions are through, so giving up at any of them leaves the warehouse as it
// was.
Task<bool> Save(StockSave save, std::function<void()> showList) {
  const StockType type = save.status.Type;
  if (const bool hasRoom = co_await HasRoom(save.status, save.isDeckSet, showList); !hasRoom) co_return false;

  if (!save.name) {
    const std::optional<Typed> name = co_await DeckSteps::AskText(AlertsFactory::CreateStockDeckRecipeNameAlert);
    if (!name) co_return false;
    // Confirming an empty field is not the same as cancelling: it saves under the default name
    // "デッキID", whereas cancelling ends the flow above.
    save.name = name->text.empty() ? "デッキID" : name->text;
  }
  Task<std::optional<Typed>> asking = DeckSteps::AskText([&](const InputAlert::Callback& answer) {
    AlertsFactory::CreateInputStockDeckComment(type, save.isDeckSet, *save.name, answer);
  });
  const std::optional<Typed> comment = co_await asking;
  if (!comment) co_return false;

  // The player is told before the request goes out. A deck code comes with an empty card list, so
  // this is skipped for it.
  if (std::ranges::any_of(save.cards, &MetaCardModel::HasRentalCardUqId)) {
    co_await Tell(StockDeckDefinition::SaveAlertTitle(type, save.isDeckSet),
                  "デッキに含まれているレンタル駒は削除された状態でデッキ倉庫に保存されます。");
  }
  Task<> saving = UnderLock(save.send({*save.name, comment->text, comment->isChecked}));
  co_await saving;
  co_await ReadAlert(AlertsFactory::CreateStockDeckSaved(type, save.isDeckSet));
  co_return true;
}

// Drops the yes or no of a saving flow for callers that have no use for it; an exception still
// comes through.
Task<> Ended(Task<bool> flow) {
  co_await flow;
}

// Sends what the player has typed, if he has.
Task<bool> SendTyped(Task<std::optional<Typed>> asking, std::function<Task<>(const std::string&)> send) {
  const std::optional<Typed> typed = co_await asking;
  if (!typed) co_return false;
  co_await UnderLock(send(typed->text));
  co_return true;
}

// The question is passed in, because Remove and ConfirmLoad ask different ones before the same
// removal. True means that the entry is gone and the player has closed the notice.
Task<bool> RemoveIfConfirmed(Task<bool> question, StockDeck entry) {
  if (const bool isSure = co_await question; !isSure) co_return false;
  co_await UnderLock(StockDeckRepository::Remove(entry));
  co_await ReadAlert(AlertsFactory::CreateCompleteStockDeckRemove(entry->Type, entry->IsDeckSet));
  co_return true;
}

Task<LoadAnswer> ConfirmOverwriting(StockDeckLoadContext context, std::string word, std::string name) {
  const auto [kind, target] = context.TargetNames();
  // The title is put together from `word`: "デッキ" becomes "デッキを読込".
  const bool isSure = co_await Confirmed(AlertsFactory::CreateStockDeckLoad(word + "を読込", kind, target, name));
  co_return isSure ? LoadAnswer::LOAD : LoadAnswer::DECLINED;
}

}  // namespace

ScreenLook Look() {
  return {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::STOCKDECK,
          .PreferredNavigationBarShadowHidden = true};
}

Rectangle ContentRect() {
  return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::FOOTER_CLOSE_H, true, true);
}

// --- Saving

Task<> SaveDeck(std::shared_ptr<DeckStore> store, CardDeck deck, std::function<void()> showList) {
  // The group number is worked out now, when saving begins, and not when the questions have been
  // answered. The deck is captured by value to last until then.
  const auto send = [deck, groupNo = DeckRequests::GroupNoOf(*store, deck->Kind())](const StockDeckInput& input) {
    return StockDeckRepository::Save(deck->Kind(), groupNo, deck->No, input);
  };
  return Ended(Save({store->StockDeckStatus, false, deck->DeckName(), deck->Cards(), send}, std::move(showList)));
}

Task<> SaveDeckSet(std::shared_ptr<DeckStore> store, CardDeckList group, std::function<void()> showList) {
  const auto send = [group](const StockDeckInput& input) {
    return StockDeckRepository::SaveDeckSet(group->Kind(), group->GroupNo().value(), input);
  };
  return Ended(Save({store->StockDeckStatus, true, group->GroupName(), group->AllCards(), send}, std::move(showList)));
}

Task<bool> SaveRecipe(std::shared_ptr<DeckStore> store, std::string code, std::function<void()> showList) {
  const auto send = [code](const StockDeckInput& input) { return StockDeckRepository::SaveRecipe(code, input); };
  // Codes are counted against a status of their own. Passing no name makes Save ask for one.
  return Save({store->StockDeckRecipeStatus, false, std::nullopt, {}, send}, std::move(showList));
}

// --- Changing

Task<bool> Rename(StockDeck entry) {
  return SendTyped(DeckSteps::AskName(entry->IsDeckSet, entry->Name),
                   [entry](const std::string& name) { return StockDeckRepository::ChangeName(entry, name); });
}

Task<bool> RenameDeckOfSet(StockDeck set, CardDeck deck) {
  return SendTyped(DeckSteps::AskName(false, deck->DeckName()), [set, deck](const std::string& name) {
    return StockDeckRepository::ChangeDeckName(set, deck, name);
  });
}

Task<bool> ChangeComment(StockDeck entry) {
  return SendTyped(DeckSteps::AskText(AlertsFactory::CreateStockDeckChangeComment),
                   [entry](const std::string& comment) { return StockDeckRepository::ChangeComment(entry, comment); });
}

Task<bool> SwitchFavorite(StockDeck entry) {
  // The new value is the opposite of the one held at the start. There is no question to decline,
  // so the flow either returns true or throws.
  co_await UnderLock(StockDeckRepository::ChangeFavorite(entry, !entry->Favorite));
  co_return true;
}

Task<bool> Remove(StockDeck entry) {
  return RemoveIfConfirmed(Confirmed(AlertsFactory::CreateStockDeckRemove(entry->Type, entry->IsDeckSet)), entry);
}

// --- Loading

Task<LoadAnswer> ConfirmLoad(StockDeckLoadContext context, StockDeck entry) {
  // The detail has to be there before AllCards is checked below. ConfirmLoadOfDeck skips this
  // step, as its caller already holds the deck with its cards.
  co_await UnderLock(StockDeckRepository::GetDetail(entry));
  const StockDecKLoadStatus status = context.CheckLoadStatus(*entry, entry->AllCards());
  if (status == StockDecKLoadStatus::OK) co_return LoadAnswer::LOAD;
  if (status == StockDecKLoadStatus::NEED_CONFIRM) {
    co_return co_await ConfirmOverwriting(context, StockDeckDefinition::StockDeckName(entry->Type, entry->IsDeckSet),
                                          entry->Name);
  }
  // Any status left over here means that the entry cannot be loaded, and the player is offered its
  // removal instead. Keeping it counts as DECLINED.
  const bool isRemoved = co_await RemoveIfConfirmed(
      Confirmed(AlertsFactory::CreateAllCardsUnposession(entry->Type, entry->IsDeckSet)), entry);
  co_return isRemoved ? LoadAnswer::USELESS : LoadAnswer::DECLINED;
}

Task<LoadAnswer> ConfirmLoadOfDeck(StockDeckLoadContext context, StockDeck set, CardDeck deck) {
  const StockDecKLoadStatus status = context.CheckLoadStatus(*set, deck->Cards());
  if (status == StockDecKLoadStatus::OK) co_return LoadAnswer::LOAD;
  if (status == StockDecKLoadStatus::NEED_CONFIRM) {
    co_return co_await ConfirmOverwriting(context, "デッキ", deck->DeckName());
  }
  // Nothing is removed here, though the answer is the same USELESS as for a removed entry; the
  // rest of the set may still be of use.
  co_await Tell("デッキを読込", "このデッキの駒を１枚も所持していないため、読み込むことができません。");
  co_return LoadAnswer::USELESS;
}

}  // namespace game::StockFlows
