// Who is whose friend, and who has asked to be. A player has friends and requests among the rivals (rivals.h) from the
// beginning; whom he asks among them agrees at once, and so do two players who ask each other.
#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "standin/features/features.h"
#include "standin/rivals.h"

namespace standin {
namespace {

// Meeting stops making friends as soon as one of the two has 20, which leaves ten places of the
// 30.
constexpr int MAX_FRIENDS = 30, FRIENDS_BY_MEETING = 20;  // the other places are for those whom he chooses
// In milliseconds, as the times of the records are.
constexpr double DAY = 24 * 60 * 60 * 1000.0;

// {"friends": [{"id", "regist_time", "is_protect"}], "requests": [{"id", "no"}], "count": of all requests, "met": ids
// of players, "asked": whom he asked when those of the computer did not answer, "agreed": who has agreed since he was
// last told}. A request that he was not told of is "untold". In this small world all players meet, and become friends
// until one leaves the other.
struct Circle {
  // Opening a circle is more than reading it: it begins a missing document, drops who no longer
  // exists, and lets the owner meet every player whom he has not met. UpdateFriends relies on just
  // that.
  Circle(Records& records, std::int64_t owner) : Circle(records, owner, BeforeMeeting()) {
    for (const std::string& player : records.store.Keys("player")) Meet(player);
  }
  JsonNode Of(const char* list) const { return json[list]; }  // shared: what is added to it is kept

  static std::int64_t IdOf(const JsonNode& entry) { return ReadNumber<std::int64_t>(entry["id"].Value()); }
  // Ids are compared as text. The entry is shared with the document, so a caller can change it in
  // place; a null node means that there is none.
  JsonNode Find(const char* list, const char* key, std::string_view value) const {
    for (const JsonNode& entry : json[list].Items())
      if (entry[key].Value() == value) return entry;
    return {};
  }
  // Puts a new array in the place of the old one, so a list that was taken with Of before this
  // must be taken again.
  void Remove(const char* list, std::string_view id) {
    JsonNode rest = JsonNode::Array();
    for (const JsonNode& entry : json[list].Items())
      if (entry["id"].Value() != id) rest.Add(entry);
    json.Set(list, rest);
  }
  int Count() const { return json["friends"].Count(); }
  // Somebody who is a friend already needs no new place: with 30 friends, one of them still passes
  // and a stranger does not.
  bool HasRoomFor(std::int64_t id) const {
    return Count() < MAX_FRIENDS || Find("friends", "id", NumberText(id)) != nullptr;
  }
  void Befriend(std::int64_t id) {
    // The request goes even if the two are friends already, so none can stay behind for a friend.
    Remove("requests", NumberText(id));  // whoever has asked whom
    // A second call keeps the first entry, with its time and its protection.
    if (Find("friends", "id", NumberText(id))) return;
    Of("friends").Add(JsonNode::Object({{"id", id}, {"regist_time", records_.now}}));
  }
  // Called on the circle of the one who had asked: the id is that of the person who agreed, and
  // TellOfNewFriends reports it later.
  void Agreed(std::int64_t id) {
    Befriend(id);
    if (!json.Has("agreed")) json.Set("agreed", JsonNode::Array());
    Of("agreed").Add(id);
  }
  void Ask(std::int64_t id, bool isNews = false) {
    // One request for each person, however often he asks.
    if (Find("requests", "id", NumberText(id))) return;
    // The count is not lowered when a request goes, so no number comes twice. Owner 7, third
    // request, asker 12 gives "7-3-12"; NamedRequest reads the asker from its end.
    const int no = AppModel::ParseJSONValue(json, "count", 0) + 1;
    json.Set("count", no);
    JsonNode request = JsonNode::Object({{"id", id}, {"no", key_ + "-" + NumberText(no) + "-" + NumberText(id)}});
    if (isNews) request.Set("untold", true);
    Of("requests").Add(request);
  }

  JsonNode json;

 private:
  // Marks the constructor that meets nobody. Meet opens the other's circle with it; with the
  // public one, two circles would go on opening each other without end.
  struct BeforeMeeting {};
  Circle(Records& records, std::int64_t owner, BeforeMeeting)
      : json(records.DocumentOf("friends", owner)), records_(records), key_(NumberText(owner)) {
    if (!json.Has("friends")) Begin();
    // The deleted leave "met" as well, so a new player who gets such an id is met like any other.
    // For a document just begun, this is also where "met" is first set.
    for (const char* list : {"friends", "requests", "met"}) json.Set(list, records.Existing(json[list]));
    // Those who were asked in the old way become friends now, and the list is removed, so this
    // happens once.
    for (const JsonNode& id : json["asked"].Items()) Befriend(ReadNumber<std::int64_t>(id.Value()));
    json.Remove("asked");
  }

  void Begin() {
    json.Set("friends", JsonNode::Array()).Set("requests", JsonNode::Array());
    // A friend of rank 3 has been one for three days. Of the others, those whose rank ends with 0
    // or 7 ask: 7, 10, 17, 20 and so on. These requests are not marked as untold, so no news is
    // made of them.
    for (const Rival& rival : Rivals::All(records_.catalog)) {
      if (rival.isFriend) {
        Of("friends").Add(JsonNode::Object({{"id", rival.id}, {"regist_time", records_.now - DAY * rival.rank}}));
      } else if (rival.rank % 10 == 0 || rival.rank % 10 == 7) {
        Ask(rival.id);
      }
    }
  }

  // Once, so that nobody takes the place that he has made for somebody else.
  void Meet(const std::string& player) {
    const auto isHe = [&](const JsonNode& met) { return met.Value() == player; };
    // Nobody meets himself, and nobody meets another twice: friends who have parted are not
    // brought together again.
    if (player == key_ || std::ranges::any_of(json["met"].Items(), isHe)) return;
    Circle his(records_, ReadNumber<std::int64_t>(player), BeforeMeeting());
    // The fuller circle decides: 19 and 5 become friends, 20 and 5 do not.
    const bool haveRoom = std::max(Count(), his.Count()) < FRIENDS_BY_MEETING;
    // Both note the meeting before the room is looked at. Otherwise they would become friends
    // later, when one of them frees a place.
    Of("met").Add(player);
    his.Of("met").Add(key_);
    if (!haveRoom) return;
    Befriend(ReadNumber<std::int64_t>(player));
    his.Befriend(ReadNumber<std::int64_t>(key_));
  }

  Records& records_;
  // The owner's id as text, the form in which store keys and list entries are compared.
  std::string key_;
};

JsonNode List(Call& call) {
  JsonNode friends = JsonNode::Array();
  for (const JsonNode& entry : Circle(call, call.Me().id).json["friends"].Items()) {
    // The record is made anew for each answer; only the time and the protection come from the
    // entry.
    JsonNode person = PersonJson(call, Circle::IdOf(entry)).Set("regist_time", entry["regist_time"]);
    if (entry.Has("is_protect")) person.Set("is_protect", true);
    friends.Add(person);
  }
  return JsonNode::Object({{"friend", friends}});
}

JsonNode Requests(Call& call) {
  JsonNode requests = JsonNode::Array();
  for (const JsonNode& entry : Circle(call, call.Me().id).json["requests"].Items())
    requests.Add(PersonJson(call, Circle::IdOf(entry)).Set("friend_request_no", entry["no"]));
  return JsonNode::Object({{"request", requests}});
}

// Its number ends with who has asked: by now they may have become friends otherwise, or he is gone.
JsonNode NamedRequest(Call& call, Circle& mine) {
  const std::string no = call.Text("friend_request_no");
  if (const JsonNode request = mine.Find("requests", "no", no)) return request;
  // "7-3-12" gives "12". Without a dash rfind gives npos, and npos + 1 is 0, so the whole text is
  // taken as the asker.
  const std::string_view asker = std::string_view(no).substr(no.rfind('-') + 1);
  if (mine.Find("friends", "id", asker)) throw Refusal{APIStatus::ERRORS_FRIEND_ALREADYFRIEND};
  // Text that is no number is looked up as id 0 instead of failing while it is read.
  throw Refusal{call.Exists(TryReadNumber<std::int64_t>(asker).value_or(0)) ? APIStatus::ERRORS_MESSAGE_NOFRIENDREQUEST
                                                                            : APIStatus::ERRORS_MEMBER_DELETED};
}

JsonNode Agree(Call& call) {
  Circle mine(call, call.Me().id);
  const JsonNode request = NamedRequest(call, mine);
  const int before = mine.Count();
  // Both circles are checked before either is changed, so a refusal cannot leave a friendship that
  // only one side knows.
  if (before >= MAX_FRIENDS) throw Refusal{APIStatus::ERRORS_FRIEND_MAXFRIENDCOUNTFROM};
  const std::int64_t id = Circle::IdOf(request);
  // Only players have a circle of their own. For a rival the caller's side is all there is.
  if (call.Find(id)) {
    Circle his(call, id);
    if (!his.HasRoomFor(call.Me().id)) throw Refusal{APIStatus::ERRORS_FRIEND_MAXFRIENDCOUNTTO};
    // The news goes to the asker; the caller knows what he has just done.
    his.Agreed(call.Me().id);
  }
  mine.Befriend(id);
  // From 12 friends the answer tells 12 and 13.
  return PersonJson(call, id).Set("curr_friend_before", before).Set("curr_friend_after", mine.Count());
}

JsonNode Disagree(Call& call) {
  Circle mine(call, call.Me().id);
  const JsonNode request = NamedRequest(call, mine);
  // Only the caller's list changes, and the asker is told nothing.
  mine.Remove("requests", request["id"].Value());
  return PersonJson(call, Circle::IdOf(request));
}

JsonNode Confirm(Call& call) {
  return PersonJson(call, IdOfUqId(call, call.Text("user_uqid")));
}

JsonNode Apply(Call& call) {
  // The unique id goes before the plain one when the request has both.
  const std::int64_t id = call.Has("user_uqid") ? IdOfUqId(call, call.Text("user_uqid")) : call.Id("user_id");
  const std::int64_t me = call.Me().id;
  if (id == me) throw Refusal{APIStatus::ERRORS_FRIEND_CANNOTFRIENDYOURSELF};
  Circle mine(call, me);
  if (mine.Find("friends", "id", NumberText(id))) throw Refusal{APIStatus::ERRORS_FRIEND_ALREADYFRIEND};
  if (mine.Count() >= MAX_FRIENDS) throw Refusal{APIStatus::ERRORS_FRIEND_MAXFRIENDCOUNTFROM};
  if (!call.Exists(id)) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  // Whether he has asked must be read now: Befriend removes the request that says so.
  const bool isPlayer = call.Find(id) != nullptr, hasAsked = mine.Find("requests", "id", NumberText(id)) != nullptr;
  if (isPlayer) {
    Circle his(call, id);
    // His room is needed even for a mere request.
    if (!his.HasRoomFor(me)) throw Refusal{APIStatus::ERRORS_FRIEND_MAXFRIENDCOUNTTO};
    // If he had asked before, this is the answer to his request and he gets it as news. Otherwise
    // a request waits for him, marked as untold.
    hasAsked ? his.Agreed(me) : his.Ask(me, true);
  }
  // A rival agrees at once. A player becomes a friend here only if he had asked first; else the
  // caller's circle stays as it is.
  if (!isPlayer || hasAsked) mine.Befriend(id);
  return PersonJson(call, id);
}

// Gives the entry itself, not a copy: Protect writes into it.
JsonNode NamedFriend(Call& call, Circle& mine) {
  const JsonNode found = mine.Find("friends", "id", call.Text("user_id"));
  if (!found) throw Refusal{APIStatus::ERRORS_FRIEND_NOSUCHFRIEND};
  return found;
}

JsonNode Delete(Call& call) {
  Circle mine(call, call.Me().id);
  const JsonNode entry = NamedFriend(call, mine);
  // The presence of the member counts, not its value; Protect therefore removes it instead of
  // setting it to false.
  if (entry.Has("is_protect")) throw Refusal{APIStatus::ERRORS_DELETEFRIEND_INCLUDEPROTECTED};
  const int before = mine.Count();
  const std::int64_t id = Circle::IdOf(entry);
  mine.Remove("friends", NumberText(id));
  // The other side is cut as well. "met" stays on both sides, so opening the circles again does
  // not renew the friendship.
  if (call.Find(id)) Circle(call, id).Remove("friends", NumberText(call.Me().id));
  return JsonNode::Object({{"curr_friend_before", before}, {"curr_friend_after", mine.Count()}});
}

JsonNode Protect(Call& call) {
  Circle mine(call, call.Me().id);
  JsonNode entry = NamedFriend(call, mine);
  if (call.Flag("switch"))
    entry.Set("is_protect", true);
  else
    entry.Remove("is_protect");
  return {};
}

}  // namespace

std::int64_t IdOfUqId(Call& call, std::string_view uqId) {
  // The rivals come first, as their unique ids follow from their numbers; for the players every
  // record is read until one fits.
  for (const Rival& rival : Rivals::All(call.catalog))
    if (NumberText(rival.id, 12) == uqId) return rival.id;
  for (const std::string& key : call.store.Keys("player")) {
    const std::int64_t id = ReadNumber<std::int64_t>(key);
    if (call.Get(id).uqId == uqId) return id;
  }
  throw Refusal{call.IsDeleted(uqId) ? APIStatus::ERRORS_MEMBER_DELETED : APIStatus::ERRORS_USERUQID_INVALID};
}

JsonNode PersonJson(Call& call, std::int64_t id) {
  return RecordOf(call, id).Set("is_friend", IsFriend(call, id));
}

std::vector<std::int64_t> FriendsOf(Records& records, std::int64_t playerId) {
  std::vector<std::int64_t> ids;
  for (const JsonNode& entry : Circle(records, playerId).json["friends"].Items()) ids.push_back(Circle::IdOf(entry));
  return ids;
}

int FriendCountOf(Records& records, std::int64_t playerId) {
  return Circle(records, playerId).Count();
}

bool IsFriend(Call& call, std::int64_t id) {
  // Opens the caller's circle with all that this brings, so even this question can make friends of
  // players who had not met.
  return Circle(call, call.Me().id).Find("friends", "id", NumberText(id)) != nullptr;
}

std::vector<std::int64_t> OthersOf(Call& call) {
  std::vector<std::int64_t> others;
  for (const std::string& player : call.store.Keys("player")) others.push_back(ReadNumber<std::int64_t>(player));
  std::erase(others, call.Me().id);
  for (const std::int64_t rival : Rivals::Ids(call.catalog)) others.push_back(rival);
  // Adds only friends who are neither players nor rivals of the lists, so nobody is named twice.
  for (const std::int64_t id : FriendsOf(call, call.Me().id))
    if (std::ranges::count(others, id) == 0) others.push_back(id);
  return others;
}

bool OffersFriendship(Call& call, std::int64_t id) {
  if (!call.Exists(id) || IsFriend(call, id)) return false;
  // Towards a player nothing is changed: whether a request is sent is left to the caller.
  if (call.Find(id)) return true;
  Circle mine(call, call.Me().id);
  // For a rival the question itself leaves his request with the caller. While that waits, the next
  // call gives false.
  if (mine.Find("requests", "id", NumberText(id))) return false;
  mine.Ask(id);
  return true;
}

std::string FriendRequestNews(Call& call) {
  std::string names;
  const JsonNode requests = Circle(call, call.Me().id).json["requests"];
  for (JsonNode request : requests.Items()) {
    // Removing the mark is the test as well: the call that tells of a request also makes it old,
    // and the next one passes over it. Two names are joined as "Aさん、Bさん".
    if (!request.Remove("untold")) continue;
    names += (names.empty() ? "" : "、") + std::string(PersonJson(call, Circle::IdOf(request))["user_name"].Value()) +
             "さん";
  }
  return names.empty() ? "" : names + "から戦友申請が届きました。";
}

void TellOfNewFriends(Call& call, JsonNode& info) {
  // The node is shared with the document, so removing "agreed" below is kept.
  JsonNode mine = Circle(call, call.Me().id).json, messages = JsonNode::Array();
  for (const JsonNode& id : mine["agreed"].Items()) {
    const JsonNode person = PersonJson(call, ReadNumber<std::int64_t>(id.Value()));
    // They may have parted since he agreed; then nothing is told, and the entry goes with the
    // others.
    if (person["is_friend"].Value() != "true") continue;
    const std::string text = std::string(person["user_name"].Value()) + "さんが戦友申請を承認しました。";
    messages.Add(JsonNode::Object({{"type", "friend_agree"}, {"title", "戦友申請"}, {"text", text}}));
  }
  mine.Remove("agreed");
  AddMessages(info, messages);
}

void UpdateFriends(Call& call) {
  // Opening each circle does the work; the objects themselves are not needed.
  for (const std::string& player : call.store.Keys("player")) Circle(call, ReadNumber<std::int64_t>(player));
}

void AddFriendRoutes(Routes& routes) {
  routes["/friend/list"] = {List};
  routes["/friend/requestlist"] = {Requests};
  routes["/friend/agree"] = {Agree};
  routes["/friend/disagree"] = {Disagree};
  routes["/friend/confirm"] = {Confirm};
  routes["/friend/apply"] = {Apply};
  routes["/friend/delete"] = {Delete};
  routes["/friend/protect"] = {Protect};
}

}  // namespace standin
