/*
 * Builds a player from the content tables, counts his rank and stamina, looks after his cards and
 * decks, and writes him as JSON for answers. Decks, favourites and helpers name cards by unique
 * id, so a card leaves through RemoveCard, which clears those lists too. Rank and maximum stamina
 * are worked out from exp whenever they are asked for. What a request changed is found by
 * comparing a copy of the player from before with the one after, in ChangesSince for answers and
 * in Gains::Between for later.
 */
#include "standin/player.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_set>

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/dates.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

// Every hint has been seen, and the beginner's guide has not begun. A newcomer has a status of his own.
constexpr std::string_view TUTORIAL_DONE = "11111111101021011113333303000000362200000000000000015141210136025111321131";

// By id, so that players who meet can be told apart.
constexpr std::string_view NAMES[] = {"旅人", "剣士", "詩人", "狩人", "学者", "商人", "騎士"};

// Decks of a kind without "groups" get group 0; with groups, the numbers start at 1 and every
// group has its own set of decks. A kind with 5 decks and 2 groups gives ten, one with 5 decks and
// no groups gives five.
std::vector<OwnedDeck> EmptyDecks(const Catalog& catalog) {
  std::vector<OwnedDeck> decks;
  for (const JsonMember& kind : catalog.Json("deck_kinds.json").Members()) {
    const int groups = kind.value.Has("groups") ? ReadNumber<int>(kind.value["groups"].Value()) : 0;
    // With 0 groups this runs once, for group 0; with 3 it runs for 1, 2 and 3.
    for (int group = std::min(groups, 1); group <= groups; ++group) {
      for (int no = 1; no <= ReadNumber<int>(kind.value["decks"].Value()); ++no)
        decks.push_back({.kind = std::string(kind.Key()), .no = no, .groupNo = group});
    }
  }
  return decks;
}

// From the name on. Each card of the row is one that neither the deck nor another one of its group holds yet.
void FillDeck(Player& player, OwnedDeck& deck, const std::vector<std::string>& row, size_t name) {
  // Decks of group 0 are compared with no other deck, so one card may stand in several of them.
  // Within a numbered group a card may be used once.
  const auto isTaken = [&](const std::string& uqId) {
    return std::ranges::any_of(player.decks, [&](const OwnedDeck& other) {
      const bool isOfGroup = other.kind == deck.kind && other.groupNo == deck.groupNo && deck.groupNo > 0;
      return (&other == &deck || isOfGroup) && std::ranges::count(other.cardUqIds, uqId) > 0;
    });
  };
  deck.name = row.at(name);
  for (size_t i = name + 1; i < row.size(); ++i) {
    // The search takes the first free copy, so a row that names a card twice needs two copies of
    // it. The cards have to be owned already, which is why "card" lines stand before the "deck"
    // lines that use them.
    const auto card = std::ranges::find_if(
        player.cards, [&](const OwnedCard& owned) { return owned.cardId == row[i] && !isTaken(owned.uqId); });
    if (card == player.cards.end()) throw std::invalid_argument("A new player has too few of the card " + row[i]);
    deck.cardUqIds.push_back(card->uqId);
  }
}

// A row reads: "other" or "copy", kind, group, number. "other" goes on with a name and card ids,
// "copy" with the number of the normal deck to repeat. That deck must have been filled by an
// earlier row, or the copy is empty as well.
void AddOtherDeck(Player& player, const std::vector<std::string>& row) {
  OwnedDeck& deck = player.Deck(row.at(1), ReadNumber<int>(row.at(3)), ReadNumber<int>(row.at(2)));
  if (row[0] == "other") return FillDeck(player, deck, row, 4);
  const OwnedDeck& original = player.Deck("normal", ReadNumber<int>(row.at(4)));
  deck.name = original.name;
  // The very same cards, without the check for taken ones that FillDeck makes.
  deck.cardUqIds = original.cardUqIds;
}

std::int64_t MaterialsOf(const Player& player, const Catalog& catalog) {
  return std::ranges::count_if(player.cards, [&](const OwnedCard& card) { return catalog.IsMaterial(card.cardId); });
}

// With the master's fighters in turn, at all levels.
void FillBox(Player& player, const Catalog& catalog, double now) {
  const std::vector<CardDTO>& kinds = catalog.Master().Cards;
  // Materials do not use up the room of ordinary cards. With 300 slots and 120 cards, 20 of them
  // materials, 200 places are free.
  std::int64_t room = player.boxSlots - std::ssize(player.cards) + MaterialsOf(player, catalog);
  // Goes round the list of kinds as often as needed. Materials are passed over and leave the room
  // as it is, so the master must have at least one other kind for this to end.
  for (size_t turn = 0; room > 0; ++turn) {
    const std::string& cardId = kinds[turn % kinds.size()].Id;
    if (catalog.IsMaterial(cardId)) continue;
    // Every third turn gets a level from 0 to 49, which AddCard raises to 1 or cuts to the card's
    // own maximum.
    const int level = turn % 3 == 0 ? static_cast<int>(turn % 50) : 1;
    // Counting room down also spreads the times by a millisecond: with three places left the cards
    // get now - 2, now - 1 and now, so the last one is the newest.
    player.AddCard(catalog, cardId, level, now - static_cast<double>(--room)).isNew = false;
  }
}

// What answers tell both as it is and as a change.
std::vector<std::pair<std::string, std::int64_t>> Amounts(const Player& player, const Catalog& catalog) {
  // The order of these pairs is the same for every player. ChangesSince relies on that when it
  // compares two lists by index.
  const std::int64_t materials = MaterialsOf(player, catalog);
  return {{"max_box_slot", player.boxSlots},
          {"curr_normal_card", std::ssize(player.cards) - materials},
          {"curr_reinforce_card", materials}};
}

}  // namespace

void OwnedCard::Describe(Members& m) {
  m("uqId", uqId)("cardId", cardId)("level", level)("skill1Level", skill1Level)("skill2Level", skill2Level);
  m("hpPlus", hpPlus)("attackPlus", attackPlus)("exp", exp)("getTime", getTime)("isNew", isNew);
  m("isProtected", isProtected);
}

void OwnedDeck::Describe(Members& m) {
  m("kind", kind)("no", no)("name", name)("cardUqIds", cardUqIds)("groupNo", groupNo);
}

void Player::DescribeWith(Members& m, bool hasLastLogin) {
  m("id", id)("uqId", uqId)("name", name)("comment", comment)("uuid", uuid)("salt", salt)("passphrase", passphrase);
  m("joinTime", joinTime);
  // Left out, the members behind it move up by one position, as they stand in the older records.
  if (hasLastLogin) m("lastLogin", lastLogin);
  m("loginCount", loginCount)("operatingPush", operatingPush);
  m("tutorialStatus", tutorialStatus)("firstPlayStatus", firstPlayStatus);
  // Players were stored before they had a purse.
  std::int64_t gold = purse.Of("gold"), reverseCoin = purse.Of("reverse_coin"), starPieces = purse.Of("vc");
  // These three are copies from the purse. They keep their positions in the record, and when an
  // old record is read they receive its amounts.
  m("exp", exp)("gold", gold)("reverseCoin", reverseCoin)("starPieces", starPieces);
  m("stamina", stamina)("staminaTime", staminaTime)("boxSlots", boxSlots)("lastCardNo", lastCardNo);
  m("cards", cards)("bank", bank)("knownCardIds", knownCardIds)("favorites", favorites)("helpers", helpers);
  m("decks", decks)("purse", purse)("profileTags", profileTags)("displayTitles", displayTitles);
  // A purse with holdings is complete as it is, and adding the amounts again would double them. If
  // it is empty, the three amounts fill it; Gain ignores a zero, so a player with nothing keeps an
  // empty purse.
  if (!purse.Holdings().empty()) return;
  purse.Gain("gold", gold);
  purse.Gain("reverse_coin", reverseCoin);
  purse.Gain("vc", starPieces);
}

// The rows of new_player.txt are carried out in order, each on what the earlier ones left: cards
// come before the decks that hold them, and "slots" before "fill". Exp, stamina and helpers are
// set after the rows, as they depend on the cards and decks. Mistakes in the tables throw instead
// of giving half a player.
Player Player::New(std::int64_t id, const Catalog& catalog, double now, const std::string& folder) {
  Player player;
  player.id = id;
  // The remainder is 0 to 89, so the first part is 10 to 99 and has two digits whatever the id;
  // the id itself fills ten more.
  player.uqId = NumberText(std::int64_t{10} + Crc32(NumberText(id)) % 90) + NumberText(id, 10);  // twelve digits
  // Id 9 leaves 2 when divided by the seven names, and so gets the third one.
  player.name = NAMES[id % std::size(NAMES)];
  player.comment = "よろしくお願いします！";
  player.joinTime = player.staminaTime = now;
  const JsonNode& beginning = catalog.Json(folder + "beginning.json");
  player.tutorialStatus = beginning.Has("tutorial_status") ? beginning["tutorial_status"].Value() : TUTORIAL_DONE;
  player.firstPlayStatus = ReadNumber<int>(beginning["firstplay_status"].Value());
  for (const JsonMember& flag : beginning["tutorial_flags"].Members()) {
    // Flags count from 1, characters from 0: flag "5" replaces the character at index 4. A flag
    // outside the text throws, and so does "0", since the subtraction wraps round to a huge index.
    player.tutorialStatus.at(ReadNumber<size_t>(flag.Key()) - 1) = flag.value.Value().at(0);
  }
  player.boxSlots = 300;
  // One place for each tribe, empty until a leader is found for it below.
  player.helpers.resize(3);
  // Before the rows, because Deck refuses a deck that does not exist yet.
  player.decks = EmptyDecks(catalog);

  // "deck" rows carry no number; the first fills normal deck 1, the next deck 2. The count is
  // needed again for the helpers.
  int filledDecks = 0;
  for (const std::vector<std::string>& row : catalog.Table(folder + "new_player.txt")) {
    if (row[0] == "deck") {
      FillDeck(player, player.Deck("normal", ++filledDecks), row, 1);
    } else if (row[0] == "other" || row[0] == "copy") {
      AddOtherDeck(player, row);
    } else if (row[0] == "card") {
      // The row gives card id, count and level. The cards are marked as seen, for AddCard makes
      // them new.
      for (int count = ReadNumber<int>(row.at(2)); count > 0; --count) {
        player.AddCard(catalog, row[1], ReadNumber<int>(row.at(3)), now).isNew = false;
      }
    } else if (row[0] == "bank") {
      player.bank.push_back({catalog.Card(row.at(1)).Id, ReadNumber<int>(row.at(2))});
    } else if (row[0] == "has") {
      // The row gives kind, amount and, for items that need one, the id.
      player.purse.Gain(row.at(1), ReadNumber<int>(row.at(2)), row.size() > 3 ? row[3] : "");
    } else if (row[0] == "slots") {
      player.boxSlots = ReadNumber<int>(row.at(1));
    } else if (row[0] == "fill") {
      // Fills up to boxSlots as it stands at this row, so a later "slots" line would not be taken
      // into account.
      FillBox(player, catalog, now);
    } else {
      throw std::invalid_argument("new_player.txt: a line begins with " + row[0]);
    }
  }
  if (!player.cards.empty()) {  // he has played for a while
    // Rank 11 begins at 50 * 11 * 10 = 5500, so without "exp" in beginning.json he has 5440 and is
    // at rank 10, 60 points short of the next.
    player.exp = beginning.Has("exp") ? ReadNumber<std::int64_t>(beginning["exp"].Value())
                                      : ExpOfRank(11) - 60;  // his first quests bring him a rank
    player.purse.Gain("gold", 50'000);
    player.purse.Gain("vc", 50);
    // The leader of the very first deck becomes his face. If he has cards but that deck is empty,
    // at() throws.
    player.favorites = {player.decks[0].cardUqIds.at(0)};
  }
  // After exp is set, since the maximum is 40 plus the rank: 50 at rank 10.
  player.stamina = player.MaxStamina();
  // From the last deck to the first, so that where two leaders share a tribe the one of the lower
  // deck number is kept.
  for (int no = filledDecks; no >= 1; --no) {
    const OwnedCard& leader = player.Card(player.Deck("normal", no).cardUqIds.at(0));
    // Elements 1 to 3 become places 0 to 2. Element 0 turns into a huge number here and fails the
    // check below, so such a leader helps nobody.
    const auto tribe = static_cast<size_t>(catalog.Card(leader.cardId).Element - 1);
    if (tribe < player.helpers.size()) player.helpers[tribe] = leader.uqId;
  }
  return player;
}

// --- Rank and stamina

std::int64_t Player::ExpOfRank(int rank) {
  // Ranks 1, 2, 3 and 4 begin at 0, 100, 300 and 600: each step is 100 longer than the one before.
  // The product starts in 64 bits.
  return std::int64_t{50} * rank * (rank - 1);
}

// Counts up from 1 while the next rank's beginning has been reached. With 250 exp, 100 is passed
// and 300 is not, which gives rank 2.
int Player::Rank() const {
  int rank = 1;
  while (rank < MAX_RANK && exp >= ExpOfRank(rank + 1)) ++rank;
  return rank;
}

// One point for each full 180 seconds, with times in milliseconds. staminaTime moves on by whole
// intervals, so the rest is not lost: after 400 seconds he gets two points, and 40 seconds count
// towards the third.
void Player::RecoverStamina(double now) {
  constexpr double interval = SECONDS_FOR_A_STAMINA * 1000;
  staminaTime = std::min(staminaTime, now);  // the clock was ahead then
  for (; stamina < MaxStamina() && staminaTime + interval <= now; staminaTime += interval) ++stamina;
  // While he is full no time is saved up. The wait for the next point begins at the last moment at
  // which he was seen full.
  if (stamina >= MaxStamina()) staminaTime = now;
}

void Player::SpendStamina(int points) {
  // Refused before anything is changed. staminaTime needs no care here, as RecoverStamina has run
  // before and has set it to now if he was full.
  if (points > stamina) throw Refusal{APIStatus::ERRORS_BATTLESTART_SHORTSTAMINA};
  stamina -= points;
}

// Rounded down. With 250 exp at rank 2, which lasts from 100 to 300, it is 150 * 100 / 200 = 75.
// At the highest rank exp stops at that rank's beginning, so this stays 0, and the divisor is
// still above zero.
std::int64_t Player::ExpPercent() const {
  const std::int64_t from = ExpOfRank(Rank());
  return (exp - from) * 100 / (ExpOfRank(Rank() + 1) - from);
}

void Player::GainExp(std::int64_t points) {
  const int before = Rank();
  // The cap is the beginning of rank 100, 495000.
  exp = std::min(exp + points, ExpOfRank(MAX_RANK));
  // MaxStamina already counts the new rank here. Points above the maximum are kept, not cut down.
  if (Rank() > before) stamina = std::max(stamina, MaxStamina());
}

// --- Cards and decks

bool Player::HasRoomFor(const Catalog& catalog, std::string_view cardId, std::int64_t copies) const {
  // Materials and ordinary cards each have boxSlots places of their own. With 300 slots and 299
  // materials one more material fits and two do not, however many ordinary cards there are.
  const std::int64_t materials = MaterialsOf(*this, catalog);
  return (catalog.IsMaterial(cardId) ? materials : std::ssize(cards) - materials) + copies <= boxSlots;
}

// Does not look whether there is room; that is for the caller to ask with HasRoomFor.
OwnedCard& Player::AddCard(const Catalog& catalog, std::string_view cardId, int level, double now) {
  OwnedCard card;
  card.cardId = cardId;
  // The inner max keeps the upper bound from falling below the lower one, which clamp does not
  // allow.
  card.level = std::clamp(level, 1, std::max(1, catalog.Card(cardId).MaxLevel));
  card.exp = catalog.ExpOfLevel(cardId, card.level);
  // The number goes up with every card and is not given back on removal, so no unique id returns.
  // The fifth card of player 12 is "12000005".
  card.uqId = NumberText(id) + NumberText(++lastCardNo, 6);
  card.getTime = now;
  if (std::ranges::count(knownCardIds, cardId) == 0) knownCardIds.emplace_back(cardId);
  return cards.emplace_back(std::move(card));
}

// An id he does not own is refused, and that includes those of lent cards, which are not among his
// cards.
const OwnedCard& Player::Card(std::string_view cardUqId) const {
  const auto card = std::ranges::find(cards, cardUqId, &OwnedCard::uqId);
  if (card == cards.end()) throw Refusal{APIStatus::ERRORS_CARDBOX_NOSUCHCARD};
  return *card;
}

OwnedCard& Player::Card(std::string_view cardUqId) {
  return const_cast<OwnedCard&>(std::as_const(*this).Card(cardUqId));
}

// The id is taken by value, because a caller may pass the string inside the card or the deck that
// is being erased.
void Player::RemoveCard(std::string cardUqId) {
  // Card throws for an unknown id before anything has changed. The distance from the first card
  // gives the index to erase.
  cards.erase(cards.begin() + (&Card(cardUqId) - cards.data()));
  for (OwnedDeck& deck : decks) std::erase(deck.cardUqIds, cardUqId);
  std::erase(favorites, cardUqId);
  // Emptied rather than erased: the position tells the tribe, and the others must not move up.
  std::ranges::replace(helpers, cardUqId, std::string());
}

OwnedDeck& Player::Deck(std::string_view kind, int no, int groupNo) {
  const auto deck = std::ranges::find_if(
      decks, [&](const OwnedDeck& one) { return one.kind == kind && one.no == no && one.groupNo == groupNo; });
  if (deck == decks.end()) throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
  return *deck;
}

// --- As answers tell them

JsonNode OwnedCard::Json() const {
  JsonNode json = JsonNode::Object({{"card_uqid", uqId},
                                    {"card_id", cardId},
                                    {"level", level},
                                    {"exp", exp},
                                    {"skill1_level", skill1Level},
                                    {"skill2_level", skill2Level},
                                    {"hp_plus", hpPlus},
                                    {"attack_plus", attackPlus},
                                    {"get_time", getTime},
                                    {"is_new", isNew},
                                    {"is_protect", isProtected}});
  // The hash covers the text of the members above in their order, so it has to be set last. What
  // callers add later, such as "ownership", is not part of it.
  return json.Set("hash", HexText(Crc32(json.Write())));
}

// Throws a Refusal if a favourite or helper is no longer owned, which RemoveCard prevents by
// clearing both lists.
JsonNode Player::UserJson(const Catalog& catalog) const {
  JsonNode favorite = JsonNode::Array(), helper = JsonNode::Object();
  for (const std::string& card : favorites) favorite.Add(Card(card).Json());
  constexpr std::string_view tribes[] = {"god", "evil", "dragon"};
  // helpers goes by the same order as the names above. Both lengths are checked, as a stored list
  // may be shorter or longer than three.
  for (size_t i = 0; i < helpers.size() && i < std::size(tribes); ++i) {
    if (!helpers[i].empty()) helper.Set(tribes[i], Card(helpers[i]).Json());
  }
  const int rank = Rank();
  // The next rank is counted as a distance: with 250 exp at rank 2, next_rank_exp is 300 - 250 =
  // 50. first_recovery_time is staminaTime plus one interval in milliseconds.
  JsonNode user = JsonNode::Object({{"user_id", id},
                                    {"user_uqid", uqId},
                                    {"user_name", name},
                                    {"user_comment", comment},
                                    {"join_time", joinTime},
                                    {"login_count", loginCount},
                                    {"tutorial_status", tutorialStatus},
                                    {"firstplay_status", firstPlayStatus},
                                    {"remind_sns_link", catalog.Json("beginning.json")["remind_sns_link"]},
                                    {"rank", rank},
                                    {"max_rank", MAX_RANK},
                                    {"exp", exp},
                                    {"exp_progress", ExpPercent()},
                                    {"next_rank_exp", ExpOfRank(rank + 1) - exp},
                                    {"curr_stamina", stamina},
                                    {"max_stamina", MaxStamina()},
                                    {"recovery_speed", SECONDS_FOR_A_STAMINA},
                                    {"first_recovery_time", staminaTime + SECONDS_FOR_A_STAMINA * 1000},
                                    {"max_cost", MAX_COST},
                                    {"max_friend", 30},
                                    {"leader_card", favorite[0]},
                                    {"favorite", favorite},
                                    {"helper", helper}});
  for (const auto& [key, amount] : Amounts(*this, catalog)) user.Set(key, amount);
  for (const std::string_view kind : Purse::PLAIN_KINDS) user.Set(kind, purse.Of(kind));
  for (std::size_t i = 0; i < profileTags.size(); ++i) {
    const std::string& tag = profileTags[i];
    // The number comes from the place, so with an empty second place "tag1" and "tag3" are told
    // without "tag2".
    if (!tag.empty()) user.Set("tag" + NumberText(i + 1), TagKind::Find(catalog, tag).Json(purse.Of("tag", tag)));
  }
  JsonNode titles = JsonNode::Array();
  for (const std::string& title : displayTitles) titles.Add(title);
  user.Set("display_title", titles);
  for (const JsonMember& title : catalog.Json("beginning.json")["titles"].Members()) user.Set(title.Key(), title.value);
  return user;
}

JsonNode Player::DeckJson(const OwnedDeck& deck) const {
  JsonNode places = JsonNode::Array();
  for (const std::string& card : deck.cardUqIds) {
    // A lent card has no record among his cards, and Card would refuse it, so its id is all that
    // is told.
    places.Add(IsLentCard(card) ? JsonNode::Object({{"card_uqid", card}, {"ownership", "rental"}})
                                : Card(card).Json().Set("ownership", "own"));
  }
  return JsonNode::Object({{"deck_no", deck.no}, {"name", deck.name}, {"deck_card", places}});
}

// Cards that are gone are not listed; they show in the changed counts alone. Without new cards
// there is no "card" member.
JsonNode Player::ChangesSince(const Player& before, const Catalog& catalog) const {
  JsonNode changes = JsonNode::Object(), added = JsonNode::Array();
  const auto was = Amounts(before, catalog), is = Amounts(*this, catalog);
  for (size_t i = 0; i < is.size(); ++i) {
    if (was[i] != is[i]) changes.Set(is[i].first + "_before", was[i].second).Set(is[i].first + "_after", is[i].second);
  }
  purse.TellChanges(before.purse, catalog, changes);
  // Holds views into the ids of `before`, which stays unchanged meanwhile.
  std::unordered_set<std::string_view> owned;
  for (const OwnedCard& card : before.cards) owned.insert(card.uqId);
  for (const OwnedCard& card : cards) {
    if (owned.contains(card.uqId)) continue;
    // Judged by what he had known before, so two copies of a card that is new to him both count as
    // the first.
    added.Add(card.Json().Set("is_first_get", std::ranges::count(before.knownCardIds, card.cardId) == 0));
  }
  return added.Count() > 0 ? changes.Set("card", added) : changes;
}

// --- What he was given

Gains Gains::Between(const Player& before, const Player& after) {
  Gains gains{.exp = after.exp - before.exp};
  for (const Purse::Holding& now : after.purse.Holdings()) {
    // Compares what was ever gained, not what is held, so spending in between hides nothing: who
    // had 100, gained 50 and paid 120 holds 30, yet 50 is told here.
    const std::int64_t more = now.gained - before.purse.GainedOf(now.kind, now.id);
    if (more > 0) gains.purse.push_back({.kind = now.kind, .id = now.id, .amount = more});
  }
  for (const OwnedCard& card : after.cards)
    if (std::ranges::count(before.cards, card.uqId, &OwnedCard::uqId) == 0) gains.cards.push_back(card.uqId);
  return gains;
}

// Works on a copy, so the player himself stays as he is.
Player Gains::Without(Player owner) const {
  owner.exp -= exp;
  for (const Purse::Holding& gain : purse) {
    // He may have spent part of it: of a gain of 50 with 30 left, 30 are taken, and so Pay has no
    // reason to refuse. It is worked out right before each payment because paying "vc" can lower
    // the bought part as well.
    const std::int64_t left = std::min(gain.amount, owner.purse.Of(gain.kind, gain.id));
    owner.purse.Pay(gain.kind, left, gain.id, APIStatus::PARAMETER_INVALID);
  }
  // A card that he has parted with since is not found and needs no care.
  std::erase_if(owner.cards, [this](const OwnedCard& card) { return std::ranges::count(cards, card.uqId) > 0; });
  return owner;
}

}  // namespace standin
