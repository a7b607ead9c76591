/*
 * Gathers two maps from the name of a fact to its value as text, one from the running program and
 * one from the server's database, and throws at the first difference. Audit leads: it waits for
 * the login, takes badges, lists and models from the program, then reads the account from the
 * books and compares. Both sides have to build the same name and the same wording for the same
 * thing, for a fact that one side lacks counts as an empty text. The order of the requests
 * matters, as asking for a list can change what the server counts as seen.
 */
#include "tools/drive/audit.h"

#include <algorithm>
#include <map>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/growth_results.h"
#include "game/models/profile/player_tags.h"
#include "game/models/selection/top_info.h"
#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/app_view_controller.h"
#include "standin/player.h"
#include "standin/store.h"
#include "standin/world.h"

namespace drive {

using namespace engine;
using namespace game;

namespace {

using Facts = std::map<std::string, std::string>;

// Things of which he has so many, by lists that his screens ask for.
constexpr std::string_view COUNTED[] = {"evoitem", "gacha_ticket", "event_coin", "tag"};

// Drops empty words, so that an empty place on one side equals a missing entry on the other: "a",
// "" and "b" give "a b". The order stays and is part of the comparison.
std::string Listed(std::vector<std::string> words) {
  std::erase(words, "");
  return Join(words, " ");
}

// For lists whose order means nothing, or which the two sides keep in different orders.
std::string Sorted(std::vector<std::string> words) {
  std::ranges::sort(words);
  return Listed(std::move(words));
}

// Both sides describe a card through this, so the texts differ just when the card, its level or
// its protection does.
std::string Described(const std::string& cardId, int level, bool isProtected) {
  return cardId + " of level " + NumberText(level) + (isProtected ? ", protected" : "");
}

Facts FactsOfServer(const standin::Player& player) {
  Facts facts{{"name", player.name},
              {"comment", player.comment},
              {"rank", NumberText(player.Rank())},
              {"box slots", NumberText(player.boxSlots)},
              {"favourites", Listed(player.favorites)},
              {"helpers", Sorted(player.helpers)},
              {"tags beside the name", Listed(player.profileTags)}};
  // The kind itself is the name of the fact, so each of these needs its counterpart under the same
  // name in FactsOfClient.
  for (const std::string_view kind : standin::Purse::PLAIN_KINDS)
    facts[std::string(kind)] = NumberText(player.purse.Of(kind));
  std::vector<std::string> cardIds;
  for (const standin::OwnedCard& card : player.cards) {
    facts["card " + card.uqId] = Described(card.cardId, card.level, card.isProtected);
    cardIds.push_back(card.cardId);
  }
  // Copies are kept: two of A and one of B give "A A B". The client's side of this comes from
  // another model than its single cards, so the two are checked apart.
  facts["summary"] = Sorted(cardIds);
  for (const auto& [cardId, count] : player.bank) {
    // A bank entry of which none is left makes no fact.
    if (count > 0) facts["bank " + cardId] = NumberText(count);
  }
  for (const standin::OwnedDeck& deck : player.decks) {
    // Empty decks are left out on both sides, so it does not matter whether a side keeps a record
    // for them.
    if (deck.kind == "normal" && !deck.cardUqIds.empty()) facts["deck " + NumberText(deck.no)] = Sorted(deck.cardUqIds);
  }
  for (const standin::Purse::Holding& one : player.purse.Holdings()) {
    // The other kinds in the purse are compared by their plain names or not at all. These have an
    // id too, and give names such as "evoitem 12", the same as AddLists makes.
    const bool isCounted = std::ranges::count(COUNTED, one.kind) > 0;
    if (isCounted && one.amount > 0) facts[one.kind + " " + one.id] = NumberText(one.amount);
  }
  return facts;
}

// What the features keep beside him: his costumes, their boxes and his stamps.
void AddDocuments(Facts& facts, standin::Store& books, const std::string& id) {
  // A feature that has no document yet reads as an empty object, which adds no costumes or stamps.
  const auto read = [&](const std::string& feature) {
    return JsonNode::Parse(books.Get("document " + feature, id).value_or("{}"));
  };
  const JsonNode cards = read("profilecards"), stamps = read("stamps");
  for (const JsonMember& category : cards["items"].Members())
    for (const JsonMember& item : category.value.Members())
      facts[Format("costume {0} {1}", {category.Key(), item.Key()})] = item.value["count"].Value();
  facts["costume boxes"] = NumberText(cards["boxes"].Count());
  for (const JsonMember& stamp : stamps["got"].Members()) facts["stamp " + std::string(stamp.Key())] = "got";
}

std::string FavouritesOf(const LoginUserModel& user) {
  return Listed(UqIdsOf(user.Favorite.ToList()));
}

Facts FactsOfClient(const UserManager& users, const DeckStore& store) {
  const LoginUserModel& user = users.User();
  std::vector<std::string> helpers, tags;
  // The client has a place for each tribe and the server a list, so both are sorted and the empty
  // places fall away.
  for (const Tribe tribe : {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON}) {
    const MetaCard card = user.Helper->Item(tribe);
    helpers.push_back(card ? card->UqId : "");
  }
  // The two tags keep their order, for it matters which stands first.
  for (const auto& tag : {user.Tag1, user.Tag2}) tags.push_back(tag ? tag->Tag.Id : "");
  Facts facts{{"name", user.Username},
              {"comment", user.UserComment},
              {"favourites", FavouritesOf(user)},
              {"helpers", Sorted(helpers)},
              {"tags beside the name", Listed(tags)},
              {"rank", NumberText(user.Rank)},
              {"box slots", NumberText(user.MaxBoxSlot)},
              {"gold", NumberText(user.Gold)},
              {"vc", NumberText(user.VC)},
              {"reverse_coin", NumberText(user.ReverseCoin)},
              {"battle_coin", NumberText(user.BattleCoin)},
              {"skin_coin", NumberText(user.SkinCoin)},
              {"royal_medal_1", NumberText(user.RoyalMedal1)},
              {"royal_medal_2", NumberText(user.RoyalMedal2)},
              {"royal_medal_3", NumberText(user.RoyalMedal3)}};
  for (const MetaCard& card : store.GetAllPosessionCards()) {
    facts["card " + card->UqId] = Described(card->Id, card->Level, card->IsProtect);
  }
  // The possession's own list of ids, not the deck store's cards from above.
  facts["summary"] = Sorted(users.CardBoxPossession.CardIdsInPosession());
  for (const CardBankCardModel& entry : users.CardBank.Cards()) facts["bank " + entry.CardId] = NumberText(entry.Count);
  for (const CardDeck& deck : store.GetDeckListModel(DeckKind::NORMAL)->AllDecks()) {
    std::vector<std::string> uqIds;
    for (const MetaCard& card : deck->Cards()) uqIds.push_back(card->UqId);
    if (!uqIds.empty()) facts["deck " + NumberText(deck->No)] = Sorted(uqIds);
  }
  return facts;
}

// Sends a request as the program would and lets frames pass until the answer is there. The
// callback shares ownership of the answer, so it can still write to it if Await throws first and
// the answer comes later.
JsonNode Ask(Player& player, const APIRequest& request) {
  const auto answer = std::make_shared<JsonNode>();
  request.Send([answer](const JsonNode& data) { *answer = data; });
  player.Await("the answer of " + request.Path(), [&] { return *answer != nullptr; });
  return *answer;
}

// As his screens would show them next: some remember the last answer for a while.
void AddLists(Facts& facts, Player& player) {
  // The id is expected under the kind's name: for "evoitem" an item with evoitem_id 12 and count 3
  // becomes "evoitem 12" with "3". Zeros are skipped as in FactsOfServer, else they would differ
  // from a missing fact.
  const auto add = [&](const std::string& kind, const JsonNode& items, const std::string& count) {
    for (const JsonNode& item : items.Items()) {
      const std::string number(item[count].Value());
      if (number != "0") facts[Format("{0} {1}", {kind, item[kind + "_id"].Value()})] = number;
    }
  };
  add("evoitem", Ask(player, APIRequest("/evoitembox/list"))["evoitem"], "count");
  add("tag", Ask(player, APIRequest("/tag/list"))["tag"], "count");
  const JsonNode tickets = Ask(player, APIRequest("/gacha/ticketlist"));
  // The server's books do not part open from closed, so both halves are added. Here the field with
  // the number is named like the kind.
  for (const char* part : {"opened", "closed"}) add("gacha_ticket", tickets[part]["gacha_ticket"], "gacha_ticket");
  if (GachaListAPICache().Required()) GachaListAPICache().Clear();  // it does not say so twice
  const APICacheInfo* gachas = APICacheTable::Info(APICacheKeys::GACHA_LIST.Key);
  // Takes the remembered answer while there is one, as the screen would, and asks the server
  // otherwise.
  add("event_coin", (gachas ? gachas->Answer : Ask(player, Endpoints::GachaListAPI()))["event_coin"], "event_coin");

  const JsonNode costumes = Ask(player, APIRequest("/profilecard/itemlist"));
  for (const JsonMember& category : costumes.Members())
    for (const JsonNode& item : category.value.Items()) {
      // Characters go by the id of their card, the other categories by the id of the item. The
      // category is in the name too, so equal ids do not collide.
      const JsonNode& id = item[category.Key() == "chara" ? "card_id" : "item_id"];
      facts[Format("costume {0} {1}", {category.Key(), id.Value()})] = item["count"].Value();
    }
  // One box is enough to ask for, as the answer tells the number of them all.
  const APIRequest boxes = APIRequest("/profilecard/boxlist").With("range_from", 1).With("count", 1);
  facts["costume boxes"] = Ask(player, boxes)["profile_card_box_count"].Value();
  for (const JsonNode& stamp : Ask(player, APIRequest("/stamp/list"))["stamp"].Items()) {
    // A missing or unreadable time counts as 0, and so as not got.
    const double time = TryReadNumber<double>(stamp["get_time"].Value()).value_or(0);
    if (time > UserManager::Instance().User().JoinTime)
      facts["stamp " + std::string(stamp["stamp_id"].Value())] = "got";
  }
}

// The home keeps what it has been told for a while. If it were opened now, it would show these.
Facts BadgesOf(const MutableTopInfoModel& home) {
  // Serves both sides, so the names agree by themselves. A home without a guide counts as one with
  // no tasks.
  return {{"missions on the home", NumberText(home.MissionInfo.Badge)},
          {"gifts on the home", NumberText(home.GiftBoxInfo.Badge)},
          {"tags on the home", NumberText(home.TagInfo.Badge)},
          {"costume boxes on the home", NumberText(home.ProfileCardInfo.ProfileCardBoxBadge)},
          {"panels on the home", NumberText(home.PanelMission.Badge)},
          {"tasks on the home", NumberText(home.GuideInfo ? home.GuideInfo->Badge : 0)}};
}

// Compares the remembered home with a fresh answer to the same request. The remembered one is
// fetched before asking, and both go through the same model, so that they are read by the same
// rules.
void AddBadges(Facts& believed, Facts& kept, Player& player) {
  using Answer = ReadNow<MutableTopInfoModel>;
  const auto shown = APICacheTable::CachedData<Answer>(APICacheKeys::TOP_INFO.Key);
  Task<JsonNode> asking = AskBesideNews(Endpoints::TopInfoAPI());
  player.Await("the answer of /top/info", [&] { return asking.IsDone(); });
  asking.Operation()->ThrowIfFailed();
  // Asked after the wait, since what was remembered may have run out meanwhile. Then neither side
  // gets a fact and nothing is compared.
  if (!shown || APICacheTable::Required(APICacheKeys::TOP_INFO)) return;  // it would ask anew
  believed.merge(BadgesOf(*shown));
  // merge leaves names that are already there untouched, so these must not clash with other facts.
  kept.merge(BadgesOf(Answer(*asking.Operation()->value)));
}

// The one in use; or else a new one, as the next screen would ask for it.
const DeckStore& AwaitStore(Player& player, UserManager& users) {
  // Also the condition of the wait below, which is why the callbacks of the refresh can be empty.
  const auto isCurrent = [&] { return users.LastDeckStore() && !users.LastDeckStore()->IsDirty(); };
  if (!isCurrent())
    users.RefreshDeckStore(
        DeckStoreRequestContext::CardBox(), [](auto&&...) {}, [](auto&&...) {});
  player.Await("the decks", isCurrent);
  return *users.LastDeckStore();
}

}  // namespace

void AuditAtTheEnd(Player& player) {
  // Cleared first, and even if no audit follows, so that it does not go on during the frames that
  // the audit waits for.
  player.meanwhile = nullptr;
  if (player.unaudited.empty() && !player.Game().HasQuit() && UserManager::Instance().User().UserId != 0) Audit(player);
}

void Audit(Player& player) {
  constexpr int FRAMES_FOR_THE_REST_OF_A_LOGIN = 90;
  player.Await("the login", [] { return UserManager::Instance().User().UserId != 0; });
  // The user's id is set before everything that belongs to a login has come in.
  player.Pass(FRAMES_FOR_THE_REST_OF_A_LOGIN);
  if (const auto& world = player.Game().World()) world->Order("clear");  // what nobody has met is for nobody
  UserManager& users = UserManager::Instance();
  const program::Options& options = player.Options();
  const std::string id = NumberText(users.User().UserId), firstId = options.dataFolder + "/audited";
  // The same database that the server writes, opened beside it.
  standin::Store books(player.ServerFolder() + "/world.sqlite");
  // Who has deleted his account goes on as somebody new.
  if (!FileExists(firstId) || !books.Get("player", ReadFile(firstId))) WriteFile(firstId, id);
  if (ReadFile(firstId) != id) throw Failure("The player was " + ReadFile(firstId) + " and is now " + id + ".");

  Facts believed, kept;
  // Has to come before the lists: asking for the tags makes them seen on the server, and its badge
  // would no longer match the remembered one.
  AddBadges(believed, kept, player);
  AddLists(believed, player);
  TopInfoAPICache().Clear();  // to the server he has now seen his tags
  believed.merge(FactsOfClient(users, AwaitStore(player, users)));
  // Read after the requests above, so that whatever they changed is in it. If there is no record,
  // value() throws.
  const auto account = ReadMessagePack<standin::Player>(BytesOf(books.Get("player", id).value()));
  for (const standin::Purse::Holding& one : account.purse.Holdings()) {
    // Checks the books against themselves: 500 gained and 200 paid must leave 300, and nothing may
    // fall below zero.
    if (one.amount < 0 || one.amount != one.gained - one.paid)
      throw Failure(Format("The server's books about {0} {1} do not add up.", {one.kind, one.id}));
  }
  kept.merge(FactsOfServer(account));
  AddDocuments(kept, books, id);
  if (believed["favourites"] != kept["favourites"]) {  // a choice that he is still making is none: he leaves it
    AppViewController::DestroyPresented();
    believed["favourites"] = FavouritesOf(users.User());
  }
  // Gives the server's side an empty value for each name that just the program has. The loop below
  // does the reverse through believed[name], so a card that one side lacks shows up as a
  // difference and not as silence.
  for (const auto& [name, value] : believed) kept.try_emplace(name);
  for (const auto& [name, value] : kept) {
    if (believed[name] != value)
      throw Failure(Format("The {0} is \"{1}\" here and \"{2}\" on the server.", {name, believed[name], value}));
  }
}

}  // namespace drive
