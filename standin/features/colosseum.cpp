// The colosseums of world/versus.json, whose rewards and challenges are in world/colosseums.json, and the partners of
// the tag colosseum. Somebody from the lists agrees to an invitation as soon as the player is back at the colosseum.
#include "standin/features/colosseum.h"

#include <algorithm>
#include <ranges>

#include "engine/base/number_text.h"
#include "engine/base/record_text.h"
#include "game/definitions/app/app_model.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/play/play_server.h"
#include "standin/rivals.h"
#include "standin/standings.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

// Counts each player's battles per colosseum term, gives out what those counts have earned, and
// keeps the pairs who fight together, invite each other and lend cards. A battle enters at
// RecordColosseumBattle, which stores the new standing and then settles the challenges of the
// caller and of his partner. The handlers work on a Partner, which holds a copy of the stored
// TagRecord: changes are lost without Keep, and a copy taken before another method has kept the
// same record would overwrite that work. Standings are stored under the name that TermOf gives to
// an event.
constexpr std::string_view BORROWED = "RENTAL-of-";
constexpr const char *DISBANDED = "tag_battle_disband", *REWARDED = "tag_battle_reward_tag";

const JsonNode& Facts(const Records& call, std::string_view key) {
  return call.catalog.Json("colosseums.json")[key];
}

bool IsForPairs(const Records& call, std::string_view colosseumId) {
  return Facts(call, colosseumId)["tag_battle"].Value() == "true";
}

int Limit(const Call& call, std::string_view of) {
  return NumberOf(Facts(call, "limits"), of);
}

// Gives the first entry whose member reads exactly as the value, else an empty node. Callers test
// the result as a condition to learn whether there was one.
JsonNode Find(const JsonNode& list, std::string_view key, std::string_view value) {
  for (const JsonNode& entry : list.Items())
    if (entry[key].Value() == value) return entry;
  return {};
}

// --- Standings, for each term of a colosseum. It may say how the first one begins.

struct ColosseumStanding : Score {
  // Ids of missions and ids of tags share this map, so one id must not serve for both: the second
  // would pass for told already. Only the presence of a key is asked for, and less<> allows a
  // string_view to be looked up without building a string.
  std::map<std::string, bool, std::less<>> told;  // the challenges and the tags that he has reached: they stay so

  void Describe(Members& m) {
    Score::Describe(m);
    m("told", told);
  }
};
using ColosseumStandings = std::map<std::string, ColosseumStanding>;  // as InEdition names their terms

ColosseumStandings& StandingsOf(Records& call, std::int64_t playerId) {
  return call.RecordOf<ColosseumStandings>("colosseum", playerId);
}

// The days on which the terms end in which he has fought beside a partner, until their ends are settled.
std::map<std::string, int>& EndsOf(Records& call, std::int64_t playerId) {
  return call.RecordOf<std::map<std::string, int>>("colosseum ends", playerId);
}

std::string TermOf(const JsonNode& event) {
  return InEdition(event, event["colosseum_id"].Value());
}

// Returns a copy: whoever changes it has to write it back through StandingsOf under the same term,
// as SettleChallenges does. The "standing" of the catalog is used only while the term is named by
// the bare colosseum id; under another name a term without a record begins with a default
// standing.
ColosseumStanding StandingOf(Records& call, const JsonNode& event, std::int64_t playerId) {
  const std::string term = TermOf(event);
  const ColosseumStandings& all = StandingsOf(call, playerId);
  if (const auto known = all.find(term); known != all.end()) return known->second;
  const std::string_view id = event["colosseum_id"].Value();
  const JsonNode& beginning = Facts(call, id)["standing"];
  return term == id && beginning ? ReadRecord<ColosseumStanding>(beginning) : ColosseumStanding();
}

const JsonNode& Events(const Records& call) {
  return call.catalog.Json("versus.json")["menu"]["colosseum"]["event"];
}

// An id that the catalog does not list is refused before Held is asked. The result is what Held
// makes of the entry, so callers should read times and terms from it and not from the catalog.
JsonNode EventOf(Call& call, std::string_view id) {
  const JsonNode event = Find(Events(call), "colosseum_id", id);
  if (!event) throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDCOLOSSEUMID};
  return Held(call, event);
}

// What a player has done by now in the colosseums for pairs, by their terms.
std::map<std::string, Score> FoughtForPairs(Records& call, std::int64_t playerId) {
  std::map<std::string, Score> fought;
  // Storing the standing in a Score keeps the counts and leaves out what was told. For somebody of
  // the lists the map stays empty, because call.Find has no player for him; CountsOf reckons his
  // battles from the time that has passed.
  for (const JsonNode& event : Held(call, Events(call)).Items())
    if (call.Find(playerId) && IsForPairs(call, event["colosseum_id"].Value()))
      fought[TermOf(event)] = StandingOf(call, event, playerId);
  return fought;
}

// --- Partners

struct Invitation {
  std::int64_t id = 0;  // of the other one
  std::string no;
  double time = 0;

  void Describe(Members& m) { m("id", id)("no", no)("time", time); }
};
using Invitations = std::vector<Invitation>;

// What two players share stands in both records: each names the other as partner, and an
// invitation is in `sent` of one and in `received` of the other. A change to either relation
// therefore has to be kept for both.
struct TagRecord {
  std::optional<std::int64_t> partner;
  double partnerSince = 0;
  std::map<std::string, Score> foughtBefore;  // what he had done by then
  std::vector<int> styles;
  std::optional<Invitations> sent;  // missing: he has not looked for anybody yet
  Invitations received;
  std::vector<JsonNode> lent;  // cards as answers tell them
  std::vector<std::string> wishes;
  double lentTime = 0, wishTime = 0;
  std::vector<JsonNode> news;  // messages as answers tell them

  void Describe(Members& m) {
    m("partner", partner)("partner_since", partnerSince)("fought_before", foughtBefore)("styles", styles);
    m("sent", sent)("received", received)("lent", lent)("lent_time", lentTime)("wishes", wishes);
    m("wish_time", wishTime)("news", news);
  }
};

TagRecord& TagRecordOf(Records& call, std::int64_t id) {
  return call.RecordOf<TagRecord>("tag partner", id);
}

bool Names(const Invitations& invitations, std::int64_t id) {
  return std::ranges::count(invitations, id, &Invitation::id) > 0;
}

// Gives the end of the list when no card has that id, so compare before reading. With a list that
// is not const the iterator can be written through, which Use needs to mark a card in place.
template <class Cards>
auto FindCard(Cards& cards, std::string_view uqId) {
  return std::ranges::find(cards, uqId, [](const JsonNode& card) { return card["card_uqid"].Value(); });
}

// What has been borrowed goes back before the next colosseum for pairs begins.
bool IsInUse(const Records& call, const JsonNode& card) {
  if (card["in_use"].Value() != "true") return false;
  // The present time plays no part, only whether a held event for pairs begins after the card was
  // taken. A card taken at 900 is back if such an event begins at 1000, and one taken at 1000 is
  // still in use. The stored in_use flag stays true either way, so ask this method and not the
  // flag.
  const double since = NumberOf<double>(card, card.Has("use_time") ? "use_time" : "lend_time");
  return std::ranges::none_of(Held(call, Events(call)).Items(), [&](const JsonNode& event) {
    return IsForPairs(call, event["colosseum_id"].Value()) && since < NumberOf<double>(event, "from_time");
  });
}

// Somebody who looks for a partner, has one, or is one. What is changed lasts when it is kept.
class Partner {
 public:
  // Brings the copy up to date before anybody reads it: a record without `sent` is filled first,
  // since the next lines dereference it, then invitations that no longer stand are dropped. This
  // reaches the store only with Keep. For an id that is neither a player nor on the lists, a new
  // record ends in the refusal that Equip throws.
  Partner(Records& call, std::int64_t owner) : id(owner), record(TagRecordOf(call, owner)), call_(call) {
    if (!record.sent) Begin();
    DropEnded(*record.sent, [](const TagRecord& other) { return other.received; });
    DropEnded(record.received, [](const TagRecord& other) { return other.sent.value_or(Invitations()); });
    if (record.partner == id) record.partner.reset();  // older worlds let him
  }

  const std::int64_t id;
  TagRecord record;

  // Replaces the whole stored record. After an invitation or a union the other side has to be kept
  // as well: an invitation between players that stands with only one of them is dropped by
  // DropEnded the next time it is read.
  void Keep() { TagRecordOf(call_, id) = record; }

  // A partner whose account is gone counts as none although his id is still stored.
  // PartFromDeleted recognises exactly this difference.
  bool HasPartner() const { return record.partner && call_.Exists(*record.partner); }
  // Needs HasPartner to be true first; with no partner set, value() throws. Each call builds a new
  // copy of the other record, so changes must be made and kept on one and the same object.
  Partner Other() const { return {call_, record.partner.value()}; }
  // Whoever has not heard yet that he was left hears why.
  void RequirePartner() const {
    if (HasPartner()) return;
    const bool isLeft =
        std::ranges::any_of(record.news, [](const JsonNode& each) { return each["type"].Value() == DISBANDED; });
    throw Refusal{isLeft ? APIStatus::ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER
                         : APIStatus::ERRORS_TAGCOLOSSEUM_NOTESTABLISHED};
  }

  JsonNode Json(Call& call) const {
    JsonNode styles = JsonNode::Array();
    for (const int style : record.styles) styles.Add(StyleJson(call_, style));
    return PersonJson(call, id).Set("playstyle", styles);
  }
  JsonNode CardsJson() const {
    JsonNode wishes = JsonNode::Array(), lent = JsonNode::Array();
    for (const std::string& card : record.wishes) wishes.Add(card);
    // The flag is reckoned anew for the answer, on a clone, so the stored card keeps its own flag
    // and its use_time.
    for (const JsonNode& card : record.lent) lent.Add(card.Clone().Set("in_use", IsInUse(call_, card)));
    return JsonNode::Object({{"rental_request_card_id", wishes}, {"rental_lend_card", lent}});
  }
  JsonNode WithCards(Call& call) const {
    JsonNode person = Json(call);
    const JsonNode cards = CardsJson();
    for (const JsonMember& member : cards.Members()) person.Set(member.Key(), member.value);
    return person.Set("rental_request_update_time", record.wishTime)
        .Set("rental_lend_latest_update_time", record.lentTime);
  }

  // `more`: what the message has besides, as "button": [{"name", "link"}].
  void Tell(const char* type, const char* title, const std::string& text, const JsonNode& more = JsonNode::Object()) {
    JsonNode message = JsonNode::Object({{"type", type}, {"title", title}, {"text", text}});
    for (const JsonMember& member : more.Members()) message.Set(member.Key(), member.value);
    record.news.push_back(message);
  }

  // Nobody is his own partner.
  void RequireOther(const Partner& other) const {
    if (other.id == id) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_CANNOTAPPLYYOURSELF};
  }

  // All refusals come before the first change, so a failed union leaves both copies as they were.
  // Nothing is stored here: the caller keeps both.
  void Join(Partner& other) {
    RequireOther(other);
    if (HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
    if (other.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED};
    for (const auto& [one, two] : {std::pair(this, &other), std::pair(&other, this)}) {
      one->record.partner = two->id;
      one->record.partnerSince = call_.now;
      // Remembers the counts at the moment of the union, so that FoughtTogether can subtract them
      // later. Taken any later, battles fought as a pair would be lost from the common challenges.
      one->record.foughtBefore = FoughtForPairs(call_, one->id);
      // A pair has no open invitations. Clearing both lists also ends those with third players,
      // whose own entries DropEnded removes when their records are next read.
      one->record.sent->clear();
      one->record.received.clear();
    }
  }

  // What was borrowed goes back, also out of the decks.
  void Part() {
    // Changes only this side; the partner needs a Part of his own. The record waits for Keep, but
    // the decks are those of the player himself and change at once.
    record.partner.reset();
    record.lent.clear();
    record.wishes.clear();
    Player* player = call_.Find(id);
    // Somebody of the lists has no decks to tidy. He is fitted out anew, so that his next partner
    // finds cards and wishes again, none of them marked as in use by the last one.
    if (!player) return Equip();
    for (OwnedDeck& deck : player->decks)
      std::erase_if(deck.cardUqIds, [](const std::string& card) { return card.starts_with(BORROWED); });
  }
  void PartFromDeleted() {
    // Acts only when an id is stored but nobody is behind it any more. It has to run before a new
    // union: Join would overwrite the id, and the cards borrowed from the deleted partner would
    // stay in the decks.
    if (!record.partner || HasPartner()) return;
    Part();
    Tell(DISBANDED, "タッグ解消", "タッグ仲間のアカウントが削除されたため、タッグは解消されました。");
  }

  void Forget(std::int64_t other) {
    // Searches both lists, so an invitation in the opposite direction goes as well, and with it
    // the message that announced it.
    for (Invitations* list : {&*record.sent, &record.received})
      std::erase_if(*list, [&](const Invitation& each) { return each.id == other; });
    std::erase_if(record.news, [&](const JsonNode& each) { return NumberOf<std::int64_t>(each, "inviter") == other; });
  }

  // Styles are numbered from 1 while the list in the catalog starts at 0, so id 1 reads entry 0.
  // The id must lie between 1 and the number of styles; SetStyles checks this for what a player
  // sends.
  static JsonNode StyleJson(const Records& call, int id) {
    return JsonNode::Object(
        {{"playstyle_id", id}, {"playstyle_text", Facts(call, "playstyles")[static_cast<std::size_t>(id - 1)]}});
  }

 private:
  // An invitation between two players stands with both: whatever has ended it for one, such as a partner, ends it for
  // the other, too. Those of the lists have their invitations from the beginning.
  template <class Counterpart>
  void DropEnded(Invitations& invitations, Counterpart counterpart) const {
    std::erase_if(invitations, [&](const Invitation& each) {
      if (each.id == id || !call_.Exists(each.id)) return true;
      // Reads the other record directly instead of building a Partner for him: his constructor
      // would check his invitations in turn, come back to this player and never end.
      return call_.Find(each.id) && !Names(counterpart(TagRecordOf(call_, each.id)), id);
    });
  }

  void Begin() {
    // Setting the list, even an empty one, marks the record as begun. Otherwise each new Partner
    // would add the first invitations again after they had been declined or used up.
    record.sent.emplace();
    const Player* player = call_.Find(id);
    if (!player) return Equip();
    // Two of those whom nobody knows yet would like to play with whoever is new.
    for (const Rival& rival : Rivals::All(call_.catalog))
      if (!rival.isFriend && record.received.size() < 2)
        record.received.push_back({rival.id, NumberText(rival.id), player->joinTime});
  }

  // Somebody of the lists lends what he lends as a helper, and wishes for what everybody has.
  void Equip() {
    const std::optional<Rival> rival = Rivals::Find(call_.catalog, id);
    if (!rival) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
    const JsonNode helpers = rival->LentCardsJson(call_.catalog);
    // The number behind the dash is the count of cards so far, so somebody with id 7 lends "7-0",
    // "7-1" and so on. The ids start at 0 and stay distinct because Equip meets an empty list, in
    // a new record as well as after Part.
    for (const JsonMember& card : helpers.Members())
      record.lent.push_back(
          card.value.Clone().Set("card_uqid", NumberText(id) + "-" + NumberText(std::ssize(record.lent))));
    record.lentTime = record.wishTime = call_.now;
    record.wishes = {"c01", "c99"};
    record.styles = {rival->PlayStyles()[0], rival->PlayStyles()[1]};
  }

  Records& call_;
};

// Having a partner outweighs an invitation: somebody who was invited but has joined another is
// "established", not "not_available".
const char* StatusOf(const Partner& me, const Partner& other) {
  if (other.HasPartner()) return "established";
  return Names(*me.record.sent, other.id) ? "not_available" : "available";
}

// Whom he has invited among those of the lists has thought it over by now.
void LetRivalsAgree(Call& call, Partner& me) {
  if (me.HasPartner()) return;
  // Walks over a copy, since Join empties the list it came from. Invited players are passed over
  // because they answer for themselves through Agree, and the first free one of the lists ends the
  // search. Only the other side is kept here; the caller must keep `me`, which Info does through
  // TellNews.
  for (const Invitation& invitation : Invitations(*me.record.sent)) {
    Partner other(call, invitation.id);
    if (call.Find(other.id) || other.HasPartner()) continue;
    me.Join(other);
    other.Keep();
    return me.Tell("tag_battle_establish", "タッグ成立！",
                   std::string(other.Json(call)["user_name"].Value()) + "さんがお誘いを承認しました！");
  }
}

// --- What one colosseum tells

// Each message comes once, and that of an invitation only as long as it stands.
JsonNode TellNews(Partner& me, std::string_view type = "") {
  JsonNode told = JsonNode::Array();
  // Removing and collecting happen in one pass. A message of another type than the one asked for
  // stays for a later call, while one about an invitation that has ended is removed without being
  // told. Keep then stores this together with whatever else the caller has changed in `me`.
  std::erase_if(me.record.news, [&](const JsonNode& message) {
    if (!type.empty() && message["type"].Value() != type) return false;
    if (!message.Has("inviter") || Names(me.record.received, NumberOf<std::int64_t>(message, "inviter")))
      told.Add(message);
    return true;
  });
  me.Keep();
  return told;
}

JsonNode Info(Call& call) {
  const JsonNode event = EventOf(call, call.Text("colosseum_id"));
  // Works on a clone, so that the rule in the catalog stays as it is. Members of the event are set
  // after those of the rule and replace them where both have the same key.
  JsonNode info = call.catalog.Json("deck_kinds.json")[event["deck_kind"].Value()]["rule"].Clone();
  info.Remove("rental_lend_card");
  for (const JsonMember& member : event.Members()) info.Set(member.Key(), member.value);
  AddColosseum(call, info);
  info.Set("battle_cnt", info["play_cnt"]);
  if (info["tag_battle"].Value() != "true") return info;
  Partner me(call, call.Me().id);
  // The order matters: first a deleted partner is cleared away, then somebody new may agree, and
  // the messages are read last so that they include what these two steps have just written.
  me.PartFromDeleted();
  LetRivalsAgree(call, me);
  if (me.HasPartner()) info.Set("partner_user", me.Other().WithCards(call));
  AddMessages(info, TellNews(me));
  return info;
}

// --- Challenges

// What one has done alone ends with no partner; what two do together begins with each.
struct Counts {
  ColosseumStanding own;
  Score together, partner;  // since they are partners
};

// Subtracts what was done before the union: with 12 battles and 7 wins now, and 10 and 6 at the
// union, 2 battles and 1 win are left. A term that the snapshot does not have was not yet there
// when they joined, so all of it counts. Points and streak are not adjusted.
Score FoughtTogether(Records& call, const JsonNode& event, const Partner& player) {
  Score fought = StandingOf(call, event, player.id);
  const auto before = player.record.foughtBefore.find(TermOf(event));
  if (before == player.record.foughtBefore.end()) return fought;
  fought.battles -= before->second.battles;
  fought.wins -= before->second.wins;
  return fought;
}

Counts CountsOf(Records& call, const JsonNode& event, const Partner& me) {
  Counts counts{StandingOf(call, event, me.id), {}, {}};
  // Without a partner the common counts stay at zero, and only what was told earlier can keep a
  // common challenge complete.
  if (!me.HasPartner()) return counts;
  counts.together = FoughtTogether(call, event, me);
  if (call.Find(*me.record.partner)) {
    counts.partner = FoughtTogether(call, event, me.Other());
    return counts;
  }
  // Somebody of the lists fights every few hours, since he has a partner.
  constexpr double HOURS = 5 * 60 * 60 * 1000.0;
  // Counting starts at the later of the event's beginning and the union. With 17 hours gone, 17 /
  // 5 gives 3 whole battles, and 3 * 2 / 3 gives 2 wins. Before the event begins the difference is
  // negative, and max makes it 0.
  const double since = std::max(NumberOf<double>(event, "from_time"), Happened(me.record.partnerSince, call.now));
  counts.partner.battles = static_cast<int>(std::max(call.now - since, 0.0) / HOURS);
  counts.partner.wins = counts.partner.battles * 2 / 3;
  return counts;
}

// What he was told that he has reached stays so, whoever is his partner by now.
JsonNode MissionsOf(const JsonNode& group, std::string_view whose, const Counts& counts) {
  JsonNode missions = JsonNode::Array();
  for (const JsonNode& row : group[whose].Items()) {
    const int Score::*const deed = row["deed"].Value() == "wins" ? &Score::wins : &Score::battles;
    // The pointer to a member picks wins or battles once, so that the same deed is read for the
    // player, for the partner and for their sum. Any `whose` other than "own" and "partner" gets
    // the sum.
    const int wanted = NumberOf(row, "clear_cnt"), together = counts.together.*deed + counts.partner.*deed;
    const int count = whose == "own" ? counts.own.*deed : whose == "partner" ? counts.partner.*deed : together;
    // A mission that was told stays complete even if its count has dropped: with 10 wanted, 4
    // reached beside the new partner and the id in `told`, it shows 10 and "complete". One with 4
    // that was never told shows 4 and "progress".
    const bool isComplete = count >= wanted || counts.own.told.contains(row["id"].Value());
    missions.Add(row.Clone()
                     .Set("cnt", isComplete ? std::max(count, wanted) : count)
                     .Set("status", isComplete ? "complete" : "progress"));
  }
  return missions;
}

JsonNode TagList(Call& call, const JsonNode& event, const Partner& me) {
  const Counts counts = CountsOf(call, event, me);
  JsonNode tags = JsonNode::Array();
  for (const JsonNode& group : Facts(call, event["colosseum_id"].Value())["challenges"].Items()) {
    const std::string_view tagId = group["tag"].Value();
    JsonNode tag = tagId.empty() ? JsonNode::Object() : TagKind::Find(call.catalog, tagId).LevelJson(1);
    const bool isOfPair = group.Has("team");
    std::int64_t exp = 0, total = 0;
    // All three lists add to exp and total, also the partner's. A group without "team" shows just
    // its own list, under the plain name "challenge_list".
    for (const char* whose : {"own", "partner", "team"}) {
      const JsonNode missions = MissionsOf(group, whose, counts);
      for (const JsonNode& mission : missions.Items()) {
        total += NumberOf<std::int64_t>(mission, "exp");
        if (mission["status"].Value() == "complete") exp += NumberOf<std::int64_t>(mission, "exp");
      }
      if (isOfPair) tag.Set(std::string(whose) + "_challenge_list", missions);
      if (!isOfPair && whose == std::string_view("own")) tag.Set("challenge_list", missions);
    }
    // Without a mark every mission is needed. With missions of 10, 20 and 30 and no mark the tag
    // takes 60; with a mark of 30 the third alone is enough. The answer still tells the mark
    // itself, which is then 0.
    const std::int64_t mark = NumberOf<std::int64_t>(group, "need_exp"), needed = mark > 0 ? mark : total;
    // A group whose missions bring no exp has a total of 0 and never clears, although 0 would
    // reach the 0 that is needed.
    const bool isCleared = total > 0 && (exp >= needed || counts.own.told.contains(tagId));
    if (isCleared) exp = std::max(exp, needed);
    tags.Add(tag.Set("tag_type", isOfPair ? 2 : 1)
                 .Set("exp", exp)
                 .Set("total_exp", total)
                 .Set("need_exp", mark)
                 .Set("status", isCleared ? "complete" : "progress"));
  }
  return tags;
}

// Those that are complete now, as the battle's result tells them.
JsonNode CompletedOf(const JsonNode& tags) {
  JsonNode completed = JsonNode::Array();
  for (const JsonNode& tag : tags.Items()) {
    // The partner's list is left out on purpose of the count of missions told: his missions add to
    // the tag, but they are told and rewarded when his own challenges are settled.
    for (const char* list : {"challenge_list", "own_challenge_list", "team_challenge_list"}) {
      for (const JsonNode& mission : tag[list].Items()) {
        if (mission["status"].Value() != "complete") continue;
        // Each entry is a clone of the tag with the id and text of the mission, and its exp and
        // reward where it has them. The exp in such an entry is then that of one mission, not the
        // sum of the tag.
        JsonNode told = tag.Clone().Set("id", mission["id"]).Set("text", mission["text"]);
        if (mission.Has("exp")) told.Set("exp", mission["exp"]);
        if (mission.Has("reward")) told.Set("reward", mission["reward"]);
        completed.Add(told);
      }
    }
  }
  return completed;
}

// With what is new since the last time, and what it brings: whoever reads that he has reached something has it.
struct Challenges {
  JsonNode tags, cleared = JsonNode::Array(), rewarded = JsonNode::Array();
};

// Reads the standing from the store, so a battle has to be stored before this is called. It
// settles for whoever call.Me() is at the time, which is how SettlePartner uses it for the other
// one.
Challenges SettleChallenges(Call& call, const JsonNode& event) {
  const Partner me(call, call.Me().id);
  Challenges challenges{TagList(call, event, me)};
  ColosseumStanding standing = StandingOf(call, event, me.id);
  // emplace reports true only for a key that was not there, so the same question both checks and
  // marks. That is what keeps a reward from being given again on each later call.
  const auto isFirst = [&standing](std::string_view what) { return standing.told.emplace(what, true).second; };
  const JsonNode completed = CompletedOf(challenges.tags);
  for (const JsonNode& mission : completed.Items()) {
    if (!isFirst(mission["id"].Value())) continue;
    challenges.cleared.Add(mission);
    if (mission.Has("reward")) Give(call, mission["reward"]);
  }
  for (const JsonNode& tag : challenges.tags.Items()) {
    // isFirst must stay last in this condition: asked earlier, it would mark a tag as told while
    // it is still in progress, and the tag would then count as cleared without having been given.
    if (tag["status"].Value() != "complete" || !tag.Has("tag_id") || !isFirst(tag["tag_id"].Value())) continue;
    Give(call, JsonNode::Object({{"reward_type", "TAG"}, {"tag_id", tag["tag_id"]}}));
    challenges.rewarded.Add(tag);
  }
  // `standing` is a copy, so the marks last only through this line. When nothing is new the store
  // is left alone.
  if (challenges.cleared.Count() + challenges.rewarded.Count() > 0) StandingsOf(call, me.id)[TermOf(event)] = standing;
  return challenges;
}

// What the partner or the term's end has completed is told when he comes.
void SettleUnseen(Call& call, const JsonNode& event) {
  // Rewards of single missions are given here without a message; only a new tag brings one. The
  // Partner is built after the settling so that it holds the record as it is by then.
  const Challenges challenges = SettleChallenges(call, event);
  if (challenges.rewarded.Count() == 0) return;
  Partner me(call, call.Me().id);
  me.Tell(REWARDED, "タグ獲得！", "チャレンジを達成しました！", JsonNode::Object({{"tag", challenges.rewarded}}));
  me.Keep();
}

// A battle counts for both, and so does what has been done when they part.
void SettlePartner(Call& call, const JsonNode& event) {
  const Partner me(call, call.Me().id);
  Player* partner = me.HasPartner() ? call.Find(*me.record.partner) : nullptr;
  if (!partner) return;
  // Makes the partner the one for whom the call acts until the end of this method, so that
  // rewards, marks and message go to him. It has to be a named variable: a temporary would end
  // before the next line. Partners of the lists never get here, as they have no player.
  const AsPlayer him(call, *partner);
  SettleUnseen(call, event);
}

JsonNode Challenge(Call& call) {
  const JsonNode event = EventOf(call, call.Text("colosseum_id"));
  // Settling comes first, since it may write the very message that is told below; `me` is built
  // afterwards to see it. Asking for REWARDED alone leaves the other messages for Info or
  // TellOfPartners.
  SettleUnseen(call, event);
  Partner me(call, call.Me().id);
  JsonNode answer = JsonNode::Object({{"tag_list", TagList(call, event, me)}, {"message", TellNews(me, REWARDED)}});
  if (me.HasPartner()) answer.Set("partner_user", me.Other().Json(call)).Set("can_disband_tag", true);
  return answer;
}

// --- The search for a partner

JsonNode TagInfo(Call& call) {
  const Partner me(call, call.Me().id);
  JsonNode styles = JsonNode::Array(), own = JsonNode::Array(), received = JsonNode::Array(), sent = JsonNode::Array();
  for (std::size_t i = 1; i <= Facts(call, "playstyles").Count(); ++i)
    styles.Add(Partner::StyleJson(call, static_cast<int>(i)));
  for (const int style : me.record.styles) own.Add(style);
  for (const Invitation& each : std::views::reverse(me.record.received))  // the newest first
    received.Add(Partner(call, each.id).Json(call).Set("tag_receive_no", each.no).Set("tag_receive_time", each.time));
  for (const Invitation& each : *me.record.sent)
    sent.Add(Partner(call, each.id).Json(call).Set("tag_request_no", each.no));
  return JsonNode::Object({{"playstyle", styles},
                           {"set_playstyle_id", own},
                           {"tag_request_cnt_limit", Limit(call, "invitations")},
                           {"tag_receive", received},
                           {"tag_request", sent}});
}

JsonNode SetStyles(Call& call) {
  std::vector<int> styles;
  // Numbers are checked before they are narrowed to int, and all checks are done before anything
  // is kept. An empty list is accepted and clears the styles.
  for (const std::int64_t number : call.Ids("set_playstyle_id")) {
    if (number < 1 || number > std::ssize(Facts(call, "playstyles").Items()))
      throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHPLAYSTYLE};
    styles.push_back(static_cast<int>(number));
  }
  if (styles.size() > 2) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_INVALIDPLAYSTYLECOUNT};
  Partner me(call, call.Me().id);
  me.record.styles = styles;
  me.Keep();
  return {};
}

JsonNode SearchById(Call& call) {
  const std::int64_t id = call.Has("user_id") ? call.Id("user_id") : IdOfUqId(call, call.Text("user_uqid"));
  // Both are only read: the records that may be filled here for the first time are not kept, and
  // would be filled again by the next Partner.
  const Partner me(call, call.Me().id), other(call, id);
  me.RequireOther(other);
  return other.Json(call).Set("tag_status", StatusOf(me, other));
}

JsonNode SearchFriends(Call& call) {
  const Partner me(call, call.Me().id);
  JsonNode friends = JsonNode::Array();
  for (const std::int64_t id : FriendsOf(call, me.id)) {
    const Partner other(call, id);
    friends.Add(other.Json(call).Set("tag_status", StatusOf(me, other)));
  }
  return JsonNode::Object({{"friend", friends}});
}

JsonNode Apply(Call& call) {
  Partner me(call, call.Me().id), other(call, call.Id("user_id"));
  me.RequireOther(other);
  if (me.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  if (other.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED};
  if (Names(*me.record.sent, other.id)) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYAPPLY};
  // When 12 invites 34 the number is "12-34", the same in both records. Agree reads the inviter
  // from the part before the dash once the invitation itself is gone, so this form must not change
  // on one side alone.
  const std::string no = NumberText(me.id) + "-" + NumberText(other.id);
  me.record.sent->push_back({other.id, no, call.now});
  other.record.received.push_back({me.id, no, call.now});
  const JsonNode list = JsonNode::Object({{"name", "お誘い一覧"}, {"link", "invited_list"}});
  other.Tell("tag_battle_apply", "タッグのお誘い", call.Me().name + "さんからお誘いが届きました。",
             JsonNode::Object({{"button", JsonNode::Array({list})}, {"inviter", me.id}}));
  me.Keep();
  other.Keep();
  return {};
}

JsonNode Withdraw(Call& call) {
  Partner me(call, call.Me().id);
  const auto invitation = std::ranges::find(*me.record.sent, call.Text("tag_request_no"), &Invitation::no);
  // Join empties the list, so a number may be missing because somebody has agreed in the meantime.
  // The refusal tells this apart from a number that never stood there.
  if (invitation == me.record.sent->end())
    throw Refusal{me.HasPartner() ? APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED
                                  : APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHREQUESTNO};
  // The id has to be taken before Forget, which erases the entry that the iterator points to.
  Partner other(call, invitation->id);
  other.Forget(me.id);
  me.Forget(other.id);
  me.Keep();
  other.Keep();
  return {};
}

JsonNode Agree(Call& call) {
  Partner me(call, call.Me().id);
  if (me.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  const std::string no = call.Text("tag_receive_no");
  const auto invitation = std::ranges::find(me.record.received, no, &Invitation::no);
  if (invitation == me.record.received.end()) {
    // The invitation is gone, and the number tells why: "12-34" leads to player 12, and if he has
    // a partner by now the refusal says so. A number without a dash is read whole, and one that
    // cannot be read becomes 0. In the remaining cases the text says that the invitation was
    // withdrawn.
    const auto inviter = TryReadNumber<std::int64_t>(std::string_view(no).substr(0, no.find('-'))).value_or(0);
    if (call.Find(inviter) && Partner(call, inviter).HasPartner())
      throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED};
    throw Refusal{APIStatus::ERRORS_CUSTOMIZE, "このお誘いは取消されています。"};
  }
  Partner other(call, invitation->id);
  me.Join(other);
  other.Tell("tag_battle_establish", "タッグ成立！", call.Me().name + "さんがお誘いを承認しました！");
  me.Keep();
  other.Keep();
  return {};
}

JsonNode Disband(Call& call) {
  Partner(call, call.Me().id).RequirePartner();
  // Everything that the two have reached together is settled for both while they are still a pair.
  // After Part the common counts would be zero, and what had not been told by then would be lost.
  for (const JsonNode& event : Held(call, Events(call)).Items()) {
    if (!IsForPairs(call, event["colosseum_id"].Value())) continue;
    SettleUnseen(call, event);
    SettlePartner(call, event);
  }
  // These copies must be taken after the loop, because settling may have written messages to both
  // stored records. Older copies would erase them when they are kept.
  Partner me(call, call.Me().id), other = me.Other();
  me.Part();
  other.Part();
  other.Tell(DISBANDED, "タッグ解消", call.Me().name + "さんがタッグを解消しました。");
  me.Keep();
  other.Keep();
  return {};
}

JsonNode QuickSearch(Call& call) {
  if (Partner(call, call.Me().id).HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  const JsonNode match = MatchPartner(call);
  JsonNode answer =
      match.Has("partner") ? Partner(call, NumberOf<std::int64_t>(match, "partner")).Json(call) : JsonNode::Object();
  // Members of the match are set last and replace those of the person where the keys are the same.
  // Without a partner the answer consists of the match alone.
  for (const JsonMember& member : match.Members()) answer.Set(member.Key(), member.value);
  return answer;
}

JsonNode RegisterPair(Call& call) {
  Partner me(call, call.Me().id), other(call, call.Id("partner_user_id"));
  me.Join(other);  // refused if they are a pair: the answer was lost, and the other may have left the room since
  // Both copies are kept only after this, so a refusal thrown up to here leaves the two stored
  // records without a half-made pair.
  UseAcceptance(call, other.id, "tag", "CS");
  me.Keep();
  other.Keep();
  return {};
}

// --- Lent cards

JsonNode RentalInfo(Call& call) {
  const Partner me(call, call.Me().id);
  me.RequirePartner();
  return JsonNode::Object({{"rental_request_cnt_limit", Limit(call, "requested_cards")},
                           {"rental_lend_cnt_limit", Limit(call, "lent_cards")},
                           {"rental_use_cnt_limit", Limit(call, "used_cards")},
                           {"partner_user", me.Other().WithCards(call)},
                           {"own", me.CardsJson()}});
}

// Lent is the card as it is now, however often he chooses it; what happens to the piece later does not change it.
JsonNode Lend(Call& call) {
  Partner me(call, call.Me().id);
  me.RequirePartner();
  // The request names the complete new list, not additions: whatever it leaves out is no longer
  // lent, and an empty one takes everything back unless a card is in use.
  std::vector<JsonNode> lent;
  for (const Request& card : call.Parts("card")) {
    const std::string uqId = card.Text("card_uqid"), cardId = card.Text("card_id");
    const auto known = FindCard(me.record.lent, uqId);
    const auto owned = std::ranges::find(call.Me().cards, uqId, &OwnedCard::uqId);
    const bool isKnown = known != me.record.lent.end() && (*known)["card_id"].Value() == cardId;
    const bool isOwned = owned != call.Me().cards.end() && owned->cardId == cardId;
    if (!isKnown && !isOwned) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHRENTALCARD};
    // The stored card stays if the piece is no longer owned or the partner is using it, which also
    // preserves its in_use and use_time. Otherwise a new picture of the owned piece is taken. Then
    // `owned` is sure to point to a card: one of the two was required above, and a known card that
    // is not owned stays.
    const bool stays = isKnown && (!isOwned || IsInUse(call, *known));
    lent.push_back(stays ? *known : owned->Json().Set("lend_time", call.now));
  }
  if (std::ssize(lent) > Limit(call, "lent_cards"))
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_RENTALLENDCNTLIMITOVER};
  // A card that the partner is using must be in the new list. This is checked against the old one
  // before it is replaced.
  for (const JsonNode& card : me.record.lent)
    if (IsInUse(call, card) && FindCard(lent, card["card_uqid"].Value()) == lent.end())
      throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_CANNOTREMOVEPARTNERUSECARD};
  me.record.lent = lent;
  me.record.lentTime = call.now;
  me.Keep();
  return {};
}

JsonNode Wish(Call& call) {
  Partner me(call, call.Me().id);
  me.RequirePartner();
  // The checks follow the assignment, which is harmless to the store: it changes only the copy,
  // and a refusal leaves before Keep.
  me.record.wishes = call.Texts("rental_request_card_id");
  if (std::ssize(me.record.wishes) > Limit(call, "requested_cards"))
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_RENTALREQUESTCNTLIMITOVER};
  for (const std::string& id : me.record.wishes)
    if (!call.catalog.HasCard(id)) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHRENTALCARD};
  me.record.wishTime = call.now;
  me.Keep();
  return {};
}

JsonNode Use(Call& call) {
  const Partner me(call, call.Me().id);
  me.RequirePartner();
  // The mark is put on the lender's card, so it is the partner's record that changes and has to be
  // kept. The id here is the lender's own, without the prefix that BorrowedCards adds.
  Partner other = me.Other();
  const auto card = FindCard(other.record.lent, call.Text("card_uqid"));
  if (card == other.record.lent.end()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHRENTALCARD};
  const auto isInUse = [&call](const JsonNode& each) { return IsInUse(call, each); };
  // Asking again for a card in use succeeds without a change, even when the limit is reached. A
  // card that has gone back passes on and gets a new use_time, which makes it count as in use
  // again.
  if (isInUse(*card)) return {};
  if (std::ranges::count_if(other.record.lent, isInUse) >= Limit(call, "used_cards"))
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_RENTALUSECNTLIMITOVER};
  *card = card->Clone().Set("in_use", true).Set("use_time", call.now);
  other.Keep();
  return {};
}

}  // namespace

void AddColosseum(Call& call, JsonNode json) {
  const std::string_view id = json["colosseum_id"].Value();
  // Challenges, points and the first standing are kept out of the answer, as they serve the
  // reckoning here. The other facts replace members of the same name in `json`.
  for (const JsonMember& fact : Facts(call, id).Members())
    if (fact.Key() != "challenges" && fact.Key() != "points" && fact.Key() != "standing")
      json.Set(fact.Key(), fact.value);
  const ColosseumStanding standing = StandingOf(call, json, call.Me().id);
  json.Set("win_cnt", standing.wins).Set("play_cnt", standing.battles).Set("continuous_win_cnt", standing.streak);
  // "point" may have come from the facts just now, so this has to follow the loop. A colosseum
  // without it is reckoned by wins and shows no points.
  if (json.Has("point")) json.Set("point", standing.point);
}

void RecordColosseumBattle(Call& call, std::string_view colosseumId, bool hasWon, JsonNode& answer) {
  if (colosseumId.empty()) return;
  const JsonNode &facts = Facts(call, colosseumId), event = EventOf(call, colosseumId);
  ColosseumStanding standing = StandingOf(call, event, call.Me().id);
  const bool isForPoints = facts.Has("point");
  const char* outcome = hasWon ? "win" : "lose";
  const int points = isForPoints ? NumberOf(facts["points"], outcome) : 0;
  // Has to be read before Count changes the standing: rewards depend on the step from `before` to
  // `now`. The measure is points if the facts have "point", and wins otherwise.
  const int before = isForPoints ? standing.point : standing.wins;
  JsonNode result = standing.Count(hasWon, points).Set("colosseum_id", colosseumId);
  if (isForPoints)
    result.Set("point_detail", JsonNode::Array({JsonNode::Object({{"type", outcome}, {"point", points}})}));
  else
    for (const char* key : {"point_before", "point_after"}) result.Remove(key);
  const bool isForPairs = IsForPairs(call, colosseumId);
  // Notes the day of the end, so that AddDueChallenges can settle the term even if he does not
  // come back before it is over.
  if (isForPairs) EndsOf(call, call.Me().id)[TermOf(event)] = DayOf(NumberOf<double>(event, "to_time"));
  // Must precede SettleChallenges and SettlePartner, as both read the standing from the store;
  // without it the battle just fought would be missing from their counts.
  StandingsOf(call, call.Me().id)[TermOf(event)] = standing;

  const int now = isForPoints ? standing.point : standing.wins;
  JsonNode rewards = JsonNode::Array();
  for (const JsonNode& reward : facts["reward"].Items()) {
    const int need = NumberOf(reward, isForPoints ? "need_point" : "need_win_cnt");
    const int again = NumberOf(reward, "repeat_point");
    // Tells how often a reward has been earned at a given height. With a need of 100 and a repeat
    // of 50 it is 0 at 90, 1 at 100 and 2 at 150, so a step from 90 to 160 gives it twice. A
    // repeat of 0 means once, and is caught before the division.
    const auto times = [=](int at) { return at < need ? 0 : again == 0 ? 1 : 1 + (at - need) / again; };
    for (int i = times(before); i < times(now); ++i) {
      Give(call, reward);
      rewards.Add(reward);
    }
  }
  const Challenges challenges = SettleChallenges(call, event);
  if (isForPairs) SettlePartner(call, event);
  const JsonNode told =
      JsonNode::Object({{"clear_list", challenges.cleared}, {"reward_tag_list", challenges.rewarded}});
  answer.Set("colosseum", result.Set("reward", rewards).Set("challenge", told));
}

void AddDueChallenges(Call& call, std::vector<Due>& due) {
  for (const auto& [term, end] : EndsOf(call, call.Me().id)) {
    // A later term carries its edition behind an "@", and the part before it is the colosseum id.
    // A name without "@" is taken whole, since find then gives npos.
    const std::string id = term.substr(0, term.find('@'));
    if (!Find(Events(call), "colosseum_id", id)) continue;  // it is held no more
    // Runs later, so it owns copies of both names: the loop's variables are gone by then, and
    // erase removes the very key that `term` came from. It uses the Call it is handed and asks for
    // the event anew, as held at that moment.
    const auto settle = [term = term, id](Call& then) {
      SettleUnseen(then, EventOf(then, id));
      EndsOf(then, then.Me().id).erase(term);
    };
    due.push_back({Beginning(end) - 1, settle});  // in its last moment
  }
}

void TellOfPartners(Call& call, JsonNode& answer) {
  // Looks at the stored record first, so that nothing is built or kept for a player without news.
  if (TagRecordOf(call, call.Me().id).news.empty()) return;
  Partner me(call, call.Me().id);
  const JsonNode told = TellNews(me), there = JsonNode::Object({{"name", "コロシアムへ"}, {"link", "colosseum"}});
  // The buttons of these messages lead to places within the colosseum. Here each is replaced by
  // one that leads to the colosseum itself, while messages without a button stay without.
  for (JsonNode message : told.Items())
    if (message.Has("button")) message.Set("button", JsonNode::Array({there}));
  AddMessages(answer, told);
}

void RequireColosseum(Call& call) {
  const JsonNode event = EventOf(call, call.Text("colosseum_id"));
  const auto holds = [&](const JsonNode& term) {
    return NumberOf<std::int64_t>(term, "from_time") <= call.now && call.now <= NumberOf<std::int64_t>(term, "to_time");
  };
  const auto isBattle = [&](const JsonNode& term) { return term["term"].Value() == "battle" && holds(term); };
  // With a schedule only its "battle" terms count, and the event's own times are not consulted;
  // without one they decide. Both ends belong to a term: from 100 to 200, a battle at 200 is still
  // allowed.
  if (event.Has("schedule") ? std::ranges::none_of(event["schedule"].Items(), isBattle) : !holds(event))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_COLOSSEUMOUTOFSCHEDULE};
  if (!IsForPairs(call, event["colosseum_id"].Value())) return;
  Partner(call, call.Me().id).RequirePartner();
  const auto opponent = call.Has("opponent_user_id") ? call.Id("opponent_user_id") : 0;
  // Only an opponent who is a player is checked. For one of the lists, who has no player, the
  // battle goes on whether or not he has a partner.
  if (call.Find(opponent) && !Partner(call, opponent).HasPartner())
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_OPPONENTDISBAND};
}

JsonNode BorrowedCards(Records& call, std::int64_t playerId) {
  JsonNode borrowed = JsonNode::Array();
  // The prefix sets a borrowed card apart from the owner's own in his decks: the lender's "7-0"
  // appears as "RENTAL-of-7-0". Part and WithBorrowedCards recognise it by this, so every borrowed
  // id must carry it.
  const Partner player(call, playerId);
  if (!player.HasPartner()) return borrowed;
  for (const JsonNode& card : player.Other().record.lent)
    if (IsInUse(call, card))
      borrowed.Add(card.Clone().Set("card_uqid", std::string(BORROWED) + std::string(card["card_uqid"].Value())));
  return borrowed;
}

JsonNode WithBorrowedCards(Records& call, std::int64_t ownerId, JsonNode deck) {
  const JsonNode fixed = call.catalog.Json("deck_kinds.json")["colosseum_a"]["rule"]["rental_lend_card"];
  const JsonNode borrowed = BorrowedCards(call, ownerId);
  JsonNode places = JsonNode::Array();
  for (const JsonNode& place : deck["deck_card"].Items()) {
    // A place is looked up among the borrowed cards first, then among those that the rule lends to
    // everybody. An id found in neither stays as it is, unless it has the prefix: then the loan is
    // over and the place is dropped, so the deck may come back shorter.
    JsonNode card = Find(borrowed, "card_uqid", place["card_uqid"].Value());
    if (!card) card = Find(fixed, "card_uqid", place["card_uqid"].Value());
    if (card)
      places.Add(card.Clone().Set("ownership", "rental"));
    else if (!place["card_uqid"].Value().starts_with(BORROWED))  // else it has gone back
      places.Add(place);
  }
  return deck.Set("deck_card", places);
}

// Compares with the stored id only, without asking whether that account still exists. With no
// partner set the comparison is false for each id.
bool IsPartner(Call& call, std::string_view colosseumId, std::int64_t id) {
  return IsForPairs(call, colosseumId) && TagRecordOf(call, call.Me().id).partner == id;
}

void RequirePartnerFor(Call& call, std::string_view uqId) {
  // A card without the prefix is not borrowed and needs no partner. One with it must still be
  // among the loans in use, so a card that has gone back is refused even while the pair lasts.
  if (!uqId.starts_with(BORROWED)) return;
  const JsonNode borrowed = BorrowedCards(call, call.Me().id);
  if (!Find(borrowed, "card_uqid", uqId)) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER};
}

void UpdatePartners(Call& call) {
  for (const std::string& owner : call.store.Keys("document tag partner")) {
    const auto id = ReadNumber<std::int64_t>(owner);
    // Owners who no longer exist are skipped before a Partner is built. For the others the
    // constructor drops ended invitations, and Keep stores that even when no partner was deleted.
    if (!call.Exists(id)) continue;
    Partner partner(call, id);
    partner.PartFromDeleted();
    partner.Keep();
  }
}

void AddColosseumRoutes(Routes& routes) {
  routes["/colosseum/info"] = {Info};
  routes["/colosseum/challenge"] = {Challenge};
  routes["/colosseum/taginfo"] = {TagInfo};
  routes["/colosseum/tagsetstyle"] = {SetStyles};
  routes["/colosseum/tagidsearch"] = {SearchById};
  routes["/colosseum/tagfriendsearch"] = {SearchFriends};
  routes["/colosseum/tagapply"] = {Apply};
  routes["/colosseum/tagapplycancel"] = {Withdraw};
  routes["/colosseum/tagagree"] = {Agree};
  // Answers with an empty node and changes nothing.
  routes["/colosseum/tagreceivecheck"] = {[](Call&) { return JsonNode(); }};
  routes["/colosseum/tagdisband"] = {Disband};
  routes["/colosseum/tagquicksearch"] = {QuickSearch};
  routes["/colosseum/tagquicksearchsuccess"] = {RegisterPair};
  routes["/colosseum/rentalinfo"] = {RentalInfo};
  routes["/colosseum/rentallend"] = {Lend};
  routes["/colosseum/rentalrequest"] = {Wish};
  routes["/colosseum/rentaluse"] = {Use};
}

}  // namespace standin
