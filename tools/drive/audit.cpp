#include "tools/drive/audit.h"

#include <algorithm>
#include <map>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/models/decks/deck_store.h"
#include "game/services/data/user_manager.h"
#include "standin/player.h"
#include "standin/store.h"

namespace drive {

using namespace engine;
using namespace game;

namespace {

using Facts = std::map<std::string, std::string>;

std::string Sorted(std::vector<std::string> words) {
  std::ranges::sort(words);
  return Join(words, " ");
}

Facts FactsOfServer(const standin::Player& player) {
  Facts facts{{"rank", NumberText(player.Rank())}, {"box slots", NumberText(player.boxSlots)}};
  for (const std::string_view kind : standin::Purse::PLAIN_KINDS)
    facts[std::string(kind)] = NumberText(player.purse.Of(kind));
  std::vector<std::string> cardIds;
  for (const standin::OwnedCard& card : player.cards) {
    facts["card " + card.uqId] = card.cardId;
    cardIds.push_back(card.cardId);
  }
  facts["summary"] = Sorted(cardIds);
  for (const auto& [cardId, count] : player.bank) {
    if (count > 0) facts["bank " + cardId] = NumberText(count);
  }
  for (const standin::OwnedDeck& deck : player.decks) {
    if (deck.kind == "normal" && !deck.cardUqIds.empty()) facts["deck " + NumberText(deck.no)] = Sorted(deck.cardUqIds);
  }
  return facts;
}

Facts FactsOfClient(const UserManager& users, const DeckStore& store) {
  const LoginUserModel& user = users.User();
  Facts facts{{"rank", NumberText(user.Rank)},
              {"box slots", NumberText(user.MaxBoxSlot)},
              {"gold", NumberText(user.Gold)},
              {"vc", NumberText(user.VC)},
              {"reverse_coin", NumberText(user.ReverseCoin)},
              {"battle_coin", NumberText(user.BattleCoin)},
              {"skin_coin", NumberText(user.SkinCoin)},
              {"royal_medal_1", NumberText(user.RoyalMedal1)},
              {"royal_medal_2", NumberText(user.RoyalMedal2)},
              {"royal_medal_3", NumberText(user.RoyalMedal3)}};
  for (const MetaCard& card : store.GetAllPosessionCards()) facts["card " + card->UqId] = card->Id;
  facts["summary"] = Sorted(users.CardBoxPossession.CardIdsInPosession());
  for (const CardBankCardModel& entry : users.CardBank.Cards()) facts["bank " + entry.CardId] = NumberText(entry.Count);
  for (const CardDeck& deck : store.GetDeckListModel(DeckKind::NORMAL)->AllDecks()) {
    std::vector<std::string> uqIds;
    for (const MetaCard& card : deck->Cards()) uqIds.push_back(card->UqId);
    if (!uqIds.empty()) facts["deck " + NumberText(deck->No)] = Sorted(uqIds);
  }
  return facts;
}

// The one in use; or else a new one, as the next screen would ask for it.
const DeckStore& AwaitStore(Player& player, UserManager& users) {
  const auto isCurrent = [&] { return users.LastDeckStore() && !users.LastDeckStore()->IsDirty(); };
  if (!isCurrent())
    users.RefreshDeckStore(
        DeckStoreRequestContext::CardBox(), [](auto&&...) {}, [](auto&&...) {});
  player.Await("the decks", isCurrent);
  return *users.LastDeckStore();
}

}  // namespace

void Audit(Player& player) {
  constexpr int FRAMES_FOR_THE_REST_OF_A_LOGIN = 90;
  player.Await("the login", [] { return UserManager::Instance().User().UserId != 0; });
  player.Pass(FRAMES_FOR_THE_REST_OF_A_LOGIN);
  UserManager& users = UserManager::Instance();
  const program::Options& options = player.Options();
  const std::string id = NumberText(users.User().UserId), firstId = options.dataFolder + "/audited";
  standin::Store books((options.server.empty() ? options.dataFolder + "/world" : options.server) + "/world.sqlite");
  // Who has deleted his account goes on as somebody new.
  if (!FileExists(firstId) || !books.Get("player", ReadFile(firstId))) WriteFile(firstId, id);
  if (ReadFile(firstId) != id) throw Failure("The player was " + ReadFile(firstId) + " and is now " + id + ".");

  Facts believed = FactsOfClient(users, AwaitStore(player, users));
  const auto account = ReadMessagePack<standin::Player>(BytesOf(books.Get("player", id).value()));
  for (const standin::Purse::Holding& one : account.purse.Holdings()) {
    if (one.amount < 0 || one.amount != one.gained - one.paid)
      throw Failure(Format("The server's books about {0} {1} do not add up.", {one.kind, one.id}));
  }
  Facts kept = FactsOfServer(account);
  for (const auto& [name, value] : believed) kept.try_emplace(name);
  for (const auto& [name, value] : kept) {
    if (believed[name] != value)
      throw Failure(Format("The {0} is \"{1}\" here and \"{2}\" on the server.", {name, believed[name], value}));
  }
}

}  // namespace drive
