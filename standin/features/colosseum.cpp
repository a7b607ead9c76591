// The colosseums of world/versus.json, whose rewards and challenges are in world/colosseums.json, and the partners of
// the tag colosseum. Somebody from the lists agrees to an invitation as soon as the player is back at the colosseum.
#include "standin/features/colosseum.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/play/play_server.h"
#include "standin/rivals.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr std::string_view BORROWED = "RENTAL-of-";
constexpr const char* DISBANDED = "tag_battle_disband";

const JsonNode& Facts(const Records& call, std::string_view key) {
  return call.catalog.Json("colosseums.json")[key];
}

bool IsForPairs(const Records& call, std::string_view colosseumId) {
  return Facts(call, colosseumId)["tag_battle"].Value() == "true";
}

int Limit(const Call& call, std::string_view of) {
  return static_cast<int>(NumberOf<std::int64_t>(Facts(call, "limits"), of));
}

JsonNode Without(const JsonNode& list, std::string_view key, std::string_view value) {
  JsonNode rest = JsonNode::Array();
  for (const JsonNode& entry : list.Items())
    if (entry[key].Value() != value) rest.Add(entry);
  return rest;
}

JsonNode Find(const JsonNode& list, std::string_view key, std::string_view value) {
  for (const JsonNode& entry : list.Items())
    if (entry[key].Value() == value) return entry;
  return {};
}

// --- Standings: {"battles", "wins", "streak", "point", "told": the challenges that have been} for each term of a
// colosseum, which may say how the first one begins

JsonNode StandingOf(Records& call, const JsonNode& event, std::int64_t playerId) {
  const std::string_view id = event["colosseum_id"].Value();
  const std::string term = InEdition(event, id);
  JsonNode all = call.DocumentOf("colosseum", playerId);
  if (!all.Has(term)) {
    const JsonNode beginning = term == id ? Facts(call, id)["standing"] : JsonNode();
    all.Set(term, beginning ? beginning.Clone() : JsonNode::Object());
  }
  return all[term];
}

const JsonNode& Events(const Records& call) {
  return call.catalog.Json("versus.json")["menu"]["colosseum"]["event"];
}

JsonNode EventOf(Call& call, std::string_view id) {
  const JsonNode event = Find(Events(call), "colosseum_id", id);
  if (!event) throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDCOLOSSEUMID};
  return Held(call, event);
}

// What a player has done by now in the colosseums for pairs, by their terms.
JsonNode FoughtForPairs(Records& call, std::int64_t playerId) {
  JsonNode fought = JsonNode::Object();
  for (const JsonNode& event : Held(call, Events(call)).Items()) {
    const std::string_view id = event["colosseum_id"].Value();
    if (call.Find(playerId) && IsForPairs(call, id))
      fought.Set(InEdition(event, id), StandingOf(call, event, playerId).Clone());
  }
  return fought;
}

// --- Partners

// {"partner", "partner_since", "fought_before": what he had done by then, "styles", "sent" and "received": [{"id",
// "no", "time"}], "lent": cards, "lent_time", "wishes": card ids, "wish_time", "news": messages}
class Partner {
 public:
  Partner(Records& call, std::int64_t owner) : id(owner), json(call.DocumentOf("tag partner", owner)), call_(call) {
    if (NumberOf<std::int64_t>(json, "partner") == id) json.Remove("partner");  // older worlds let him
    if (!json.Has("sent")) {
      for (const char* list : {"styles", "sent", "received", "lent", "wishes", "news"})
        json.Set(list, JsonNode::Array());
      call.Find(owner) ? Invite() : Equip();
    }
    for (const char* list : {"sent", "received"})
      json.Set(list, Without(call.Existing(json[list]), "id", NumberText(id)));
    DropOneSided("sent", "received");
    DropOneSided("received", "sent");
    if (!HasPartner() || call.Exists(NumberOf<std::int64_t>(json, "partner"))) return;
    Part();
    Tell(DISBANDED, "タッグ解消", "タッグ仲間のアカウントが削除されたため、タッグは解消されました。");
  }

  const std::int64_t id;
  JsonNode json;

  bool HasPartner() const { return json.Has("partner"); }
  Partner Other() const { return {call_, NumberOf<std::int64_t>(json, "partner")}; }
  // Whoever has not heard yet that he was left hears why.
  void RequirePartner() const {
    if (HasPartner()) return;
    const bool isLeft = Find(json["news"], "type", DISBANDED) != nullptr;
    throw Refusal{isLeft ? APIStatus::ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER
                         : APIStatus::ERRORS_TAGCOLOSSEUM_NOTESTABLISHED};
  }

  JsonNode Json(Call& call) const {
    JsonNode styles = JsonNode::Array();
    for (const JsonNode& style : json["styles"].Items()) styles.Add(StyleJson(call_, ReadNumber<int>(style.Value())));
    return PersonJson(call, id).Set("playstyle", styles);
  }
  JsonNode CardsJson() const {
    return JsonNode::Object({{"rental_request_card_id", json["wishes"]}, {"rental_lend_card", json["lent"]}});
  }
  JsonNode WithCards(Call& call) const {
    JsonNode person = Json(call);
    const JsonNode cards = CardsJson();
    for (const JsonMember& member : cards.Members()) person.Set(member.Key(), member.value);
    return person.Set("rental_request_update_time", NumberOf<std::int64_t>(json, "wish_time"))
        .Set("rental_lend_latest_update_time", NumberOf<std::int64_t>(json, "lent_time"));
  }

  // `buttons`: {"name", "link"} each. Gives the message.
  JsonNode Tell(const char* type, const char* title, const std::string& text,
                const JsonNode& buttons = JsonNode::Array()) {
    const JsonNode message = JsonNode::Object({{"type", type}, {"title", title}, {"text", text}, {"button", buttons}});
    JsonNode(json["news"]).Add(message);
    return message;
  }

  // Nobody is his own partner.
  void RequireOther(const Partner& other) const {
    if (other.id == id) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_CANNOTAPPLYYOURSELF};
  }

  void Join(Partner& other) {
    RequireOther(other);
    if (HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
    if (other.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED};
    for (const auto& [one, two] : {std::pair(this, &other), std::pair(&other, this)}) {
      one->json.Set("partner", two->id).Set("partner_since", call_.now);
      one->json.Set("fought_before", FoughtForPairs(call_, one->id));
      for (const char* list : {"sent", "received"}) one->json.Set(list, JsonNode::Array());
      two->Forget(one->id);
    }
  }

  // What was borrowed goes back, also out of the decks.
  void Part() {
    json.Remove("partner");
    for (const char* list : {"lent", "wishes"}) json.Set(list, JsonNode::Array());
    Player* player = call_.Find(id);
    if (!player) return Equip();
    for (OwnedDeck& deck : player->decks)
      std::erase_if(deck.cardUqIds, [](const std::string& card) { return card.starts_with(BORROWED); });
  }

  void Forget(std::int64_t other) {
    for (const char* list : {"sent", "received"}) json.Set(list, Without(json[list], "id", NumberText(other)));
  }

  static JsonNode StyleJson(const Records& call, int id) {
    return JsonNode::Object(
        {{"playstyle_id", id}, {"playstyle_text", Facts(call, "playstyles")[static_cast<std::size_t>(id - 1)]}});
  }

 private:
  // An invitation between two players stands with both: whatever has ended it for one, such as a partner, ends it for
  // the other, too. Those of the lists have their invitations from the beginning.
  void DropOneSided(const char* list, const char* counterpart) {
    JsonNode standing = JsonNode::Array();
    for (const JsonNode& entry : json[list].Items()) {
      const std::int64_t other = NumberOf<std::int64_t>(entry, "id");
      const bool stands =
          !call_.Find(other) || Find(call_.DocumentOf("tag partner", other)[counterpart], "id", NumberText(id));
      if (stands) standing.Add(entry);
    }
    json.Set(list, standing);
  }

  // Two of those whom nobody knows yet would like to play with whoever is new.
  void Invite() {
    for (const Rival& rival : Rivals::All(call_.catalog)) {
      if (rival.isFriend || json["received"].Count() == 2) continue;
      JsonNode(json["received"])
          .Add(JsonNode::Object({{"id", rival.id}, {"no", NumberText(rival.id)}, {"time", call_.now}}));
    }
  }

  // Somebody of the lists lends what he lends as a helper, and wishes for what everybody has.
  void Equip() {
    const std::optional<Rival> rival = Rivals::Find(call_.catalog, id);
    if (!rival) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
    const JsonNode helpers = rival->LentCardsJson(call_.catalog);
    JsonNode lent = JsonNode::Array();
    for (const JsonMember& card : helpers.Members())
      lent.Add(card.value.Clone().Set("card_uqid", NumberText(id) + "-" + NumberText(lent.Count())));
    json.Set("lent", lent).Set("lent_time", call_.now).Set("wish_time", call_.now);
    json.Set("wishes", JsonNode::Array({"c01", "c99"}))
        .Set("styles", JsonNode::Array({rival->PlayStyles()[0], rival->PlayStyles()[1]}));
  }

  Records& call_;
};

const char* StatusOf(const Partner& me, const Partner& other) {
  if (other.HasPartner()) return "established";
  return Find(me.json["sent"], "id", NumberText(other.id)) ? "not_available" : "available";
}

// Whom he has invited among those of the lists has thought it over by now.
void LetRivalsAgree(Call& call, Partner& me) {
  if (me.HasPartner()) return;
  for (const JsonNode& invitation : me.json["sent"].Items()) {
    const std::int64_t id = NumberOf<std::int64_t>(invitation, "id");
    Partner other(call, id);
    if (call.Find(id) || other.HasPartner()) continue;
    me.Join(other);
    return void(me.Tell("tag_battle_establish", "タッグ成立！",
                        std::string(other.Json(call)["user_name"].Value()) + "さんがお誘いを承認しました！"));
  }
}

// --- What one colosseum tells

// Each message comes once, and that of an invitation only as long as it stands.
JsonNode TellNews(Partner& me, JsonNode answer) {
  JsonNode told = JsonNode::Array();
  for (const JsonNode& message : me.json["news"].Items())
    if (!message.Has("inviter") || Find(me.json["received"], "id", message["inviter"].Value())) told.Add(message);
  me.json.Set("news", JsonNode::Array());
  return answer.Set("message", told);
}

JsonNode Info(Call& call) {
  const JsonNode event = EventOf(call, call.Text("colosseum_id"));
  JsonNode info = call.catalog.Json("deck_kinds.json")[event["deck_kind"].Value()]["rule"].Clone();
  info.Remove("rental_lend_card");
  for (const JsonMember& member : event.Members()) info.Set(member.Key(), member.value);
  AddColosseum(call, info);
  info.Set("battle_cnt", info["play_cnt"]);
  if (info["tag_battle"].Value() != "true") return info;
  Partner me(call, call.Me().id);
  LetRivalsAgree(call, me);
  if (me.HasPartner()) info.Set("partner_user", me.Other().WithCards(call));
  return TellNews(me, info);
}

// --- Challenges

// What one has done alone ends with no partner; what two do together begins with each.
struct Counts {
  JsonNode own, together, partner;  // the last two since they are partners
};

JsonNode FoughtTogether(Records& call, const JsonNode& event, const Partner& player) {
  const JsonNode standing = StandingOf(call, event, player.id);
  const JsonNode& before = player.json["fought_before"][InEdition(event, event["colosseum_id"].Value())];
  JsonNode fought = JsonNode::Object();
  for (const char* deed : {"battles", "wins"})
    fought.Set(deed, NumberOf<std::int64_t>(standing, deed) - NumberOf<std::int64_t>(before, deed));
  return fought;
}

Counts CountsOf(Records& call, const JsonNode& event, const Partner& me) {
  Counts counts{StandingOf(call, event, me.id), {}, {}};
  if (!me.HasPartner()) return counts;
  counts.together = FoughtTogether(call, event, me);
  const std::int64_t partner = NumberOf<std::int64_t>(me.json, "partner");
  if (call.Find(partner)) {
    counts.partner = FoughtTogether(call, event, me.Other());
    return counts;
  }
  // Somebody of the lists fights every few hours, since he has a partner.
  constexpr std::int64_t HOURS = 5 * 60 * 60 * 1000;
  const double since = Happened(static_cast<double>(NumberOf<std::int64_t>(me.json, "partner_since")), call.now);
  const double passed = call.now - std::max(static_cast<double>(NumberOf<std::int64_t>(event, "from_time")), since);
  const std::int64_t battles = std::max<std::int64_t>(static_cast<std::int64_t>(passed), 0) / HOURS;
  counts.partner = JsonNode::Object({{"battles", battles}, {"wins", battles * 2 / 3}});
  return counts;
}

// What he was told that he has reached stays so, whoever is his partner by now.
JsonNode MissionsOf(const JsonNode& group, std::string_view whose, const Counts& counts) {
  JsonNode missions = JsonNode::Array();
  for (const JsonNode& row : group[whose].Items()) {
    const std::string_view deed = row["deed"].Value();
    const auto of = [deed](const JsonNode& done) { return done ? NumberOf<std::int64_t>(done, deed) : 0; };
    const std::int64_t wanted = NumberOf<std::int64_t>(row, "clear_cnt"),
                       count = whose == "own"       ? of(counts.own)
                               : whose == "partner" ? of(counts.partner)
                                                    : of(counts.together) + of(counts.partner);
    const bool isComplete = count >= wanted || counts.own["told"].Has(row["id"].Value());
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
    for (const char* whose : {"own", "partner", "team"}) {
      const JsonNode missions = MissionsOf(group, whose, counts);
      for (const JsonNode& mission : missions.Items()) {
        total += NumberOf<std::int64_t>(mission, "exp");
        if (mission["status"].Value() == "complete") exp += NumberOf<std::int64_t>(mission, "exp");
      }
      if (isOfPair) tag.Set(std::string(whose) + "_challenge_list", missions);
      if (!isOfPair && whose == std::string_view("own")) tag.Set("challenge_list", missions);
    }
    const std::int64_t mark = NumberOf<std::int64_t>(group, "need_exp"), needed = mark > 0 ? mark : total;
    const bool isCleared = total > 0 && (exp >= needed || counts.own["told"].Has(tagId));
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
    for (const char* list : {"challenge_list", "own_challenge_list", "team_challenge_list"}) {
      for (const JsonNode& mission : tag[list].Items()) {
        if (mission["status"].Value() != "complete") continue;
        JsonNode told = tag.Clone().Set("id", mission["id"]).Set("text", mission["text"]);
        if (mission.Has("exp")) told.Set("exp", mission["exp"]);
        if (mission.Has("reward")) told.Set("reward", mission["reward"]);
        completed.Add(told);
      }
    }
  }
  return completed;
}

// With what is new since the last time, and what it brings: whoever reads that he has reached something has it. A
// partner may have done the last of it.
struct Challenges {
  JsonNode tags, cleared = JsonNode::Array(), rewarded = JsonNode::Array();
};

Challenges SettleChallenges(Call& call, const JsonNode& event, const Partner& me) {
  Challenges challenges{TagList(call, event, me)};
  JsonNode standing = StandingOf(call, event, me.id);
  if (!standing.Has("told")) standing.Set("told", JsonNode::Object());
  JsonNode told = standing["told"];
  const auto isFirst = [&told](std::string_view what) {
    const bool isNew = !told.Has(what);
    told.Set(std::string(what), true);
    return isNew;
  };
  const JsonNode completed = CompletedOf(challenges.tags);
  for (const JsonNode& mission : completed.Items()) {
    if (!isFirst(mission["id"].Value())) continue;
    challenges.cleared.Add(mission);
    if (mission.Has("reward")) Give(call, mission["reward"]);
  }
  for (const JsonNode& tag : challenges.tags.Items()) {
    if (tag["status"].Value() != "complete" || !tag.Has("tag_id") || !isFirst(tag["tag_id"].Value())) continue;
    Give(call, JsonNode::Object({{"reward_type", "TAG"}, {"tag_id", tag["tag_id"]}}));
    challenges.rewarded.Add(tag);
  }
  return challenges;
}

JsonNode Challenge(Call& call) {
  const Partner me(call, call.Me().id);
  const Challenges challenges = SettleChallenges(call, EventOf(call, call.Text("colosseum_id")), me);
  JsonNode answer = JsonNode::Object({{"tag_list", challenges.tags}});
  if (challenges.rewarded.Count() > 0)
    answer.Set("message",
               JsonNode::Array({JsonNode::Object(
                   {{"title", "タグ獲得！"}, {"text", "チャレンジを達成しました！"}, {"tag", challenges.rewarded}})}));
  if (me.HasPartner()) answer.Set("partner_user", me.Other().Json(call)).Set("can_disband_tag", true);
  return answer;
}

// --- The search for a partner

JsonNode TagInfo(Call& call) {
  const Partner me(call, call.Me().id);
  JsonNode styles = JsonNode::Array(), received = JsonNode::Array(), sent = JsonNode::Array();
  for (std::size_t i = 1; i <= Facts(call, "playstyles").Count(); ++i)
    styles.Add(Partner::StyleJson(call, static_cast<int>(i)));
  for (std::size_t i = me.json["received"].Count(); i-- > 0;) {  // the newest first
    const JsonNode entry = me.json["received"][i];
    received.Add(Partner(call, NumberOf<std::int64_t>(entry, "id"))
                     .Json(call)
                     .Set("tag_receive_no", entry["no"])
                     .Set("tag_receive_time", entry["time"]));
  }
  for (const JsonNode& entry : me.json["sent"].Items())
    sent.Add(Partner(call, NumberOf<std::int64_t>(entry, "id")).Json(call).Set("tag_request_no", entry["no"]));
  return JsonNode::Object({{"playstyle", styles},
                           {"set_playstyle_id", me.json["styles"]},
                           {"tag_request_cnt_limit", Limit(call, "invitations")},
                           {"tag_receive", received},
                           {"tag_request", sent}});
}

JsonNode SetStyles(Call& call) {
  JsonNode styles = JsonNode::Array();
  for (const JsonNode& id : call.data["set_playstyle_id"].Items()) {
    const auto number = TryReadNumber<int>(id.Value()).value_or(0);
    if (number < 1 || number > std::ssize(Facts(call, "playstyles").Items()))
      throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHPLAYSTYLE};
    styles.Add(number);
  }
  if (styles.Count() > 2) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_INVALIDPLAYSTYLECOUNT};
  Partner(call, call.Me().id).json.Set("styles", styles);
  return {};
}

JsonNode SearchById(Call& call) {
  const std::int64_t id = call.data.Has("user_id") ? TryReadNumber<std::int64_t>(call.Text("user_id")).value_or(0)
                                                   : IdOfUqId(call, call.Text("user_uqid"));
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
  Partner me(call, call.Me().id), other(call, TryReadNumber<std::int64_t>(call.Text("user_id")).value_or(0));
  me.RequireOther(other);
  if (me.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  if (other.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED};
  if (Find(me.json["sent"], "id", NumberText(other.id))) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYAPPLY};
  const std::string no = NumberText(me.id) + "-" + NumberText(other.id);
  JsonNode(me.json["sent"]).Add(JsonNode::Object({{"id", other.id}, {"no", no}, {"time", call.now}}));
  JsonNode(other.json["received"]).Add(JsonNode::Object({{"id", me.id}, {"no", no}, {"time", call.now}}));
  const JsonNode list = JsonNode::Object({{"name", "お誘い一覧"}, {"link", "invited_list"}});
  other
      .Tell("tag_battle_apply", "タッグのお誘い", call.Me().name + "さんからお誘いが届きました。",
            JsonNode::Array({list}))
      .Set("inviter", me.id);
  return {};
}

JsonNode Withdraw(Call& call) {
  Partner me(call, call.Me().id);
  const JsonNode invitation = Find(me.json["sent"], "no", call.Text("tag_request_no"));
  if (!invitation && me.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  if (!invitation) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHREQUESTNO};
  Partner other(call, NumberOf<std::int64_t>(invitation, "id"));
  other.Forget(me.id);
  me.Forget(other.id);
  return {};
}

JsonNode Agree(Call& call) {
  Partner me(call, call.Me().id);
  if (me.HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  const std::string no = call.Text("tag_receive_no");
  const JsonNode invitation = Find(me.json["received"], "no", no);
  if (!invitation) {
    const auto inviter = TryReadNumber<std::int64_t>(std::string_view(no).substr(0, no.find('-'))).value_or(0);
    throw Refusal{call.Find(inviter) && Partner(call, inviter).HasPartner()
                      ? APIStatus::ERRORS_TAGCOLOSSEUM_PARTNERALREADYESTABLISHED
                      : APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHRECEIVENO};
  }
  Partner other(call, NumberOf<std::int64_t>(invitation, "id"));
  me.Join(other);
  other.Tell("tag_battle_establish", "タッグ成立！", call.Me().name + "さんがお誘いを承認しました！");
  return {};
}

JsonNode Disband(Call& call) {
  Partner me(call, call.Me().id);
  me.RequirePartner();
  Partner other = me.Other();
  me.Part();
  other.Part();
  other.Tell(DISBANDED, "タッグ解消", call.Me().name + "さんがタッグを解消しました。");
  return {};
}

JsonNode QuickSearch(Call& call) {
  if (Partner(call, call.Me().id).HasPartner()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED};
  const JsonNode match = MatchPartner(call);
  JsonNode answer =
      match.Has("partner") ? Partner(call, NumberOf<std::int64_t>(match, "partner")).Json(call) : JsonNode::Object();
  for (const JsonMember& member : match.Members()) answer.Set(member.Key(), member.value);
  return answer;
}

JsonNode RegisterPair(Call& call) {
  Partner me(call, call.Me().id), other(call, TryReadNumber<std::int64_t>(call.Text("partner_user_id")).value_or(0));
  me.Join(other);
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

// Lent is the card as it is now; what happens to the piece later does not change it.
JsonNode Lend(Call& call) {
  Partner me(call, call.Me().id);
  me.RequirePartner();
  JsonNode lent = JsonNode::Array();
  for (const JsonNode& card : call.data["card"].Items()) {
    const std::string uqId(card["card_uqid"].Value());
    const JsonNode known = Find(me.json["lent"], "card_uqid", uqId);
    if (known && known["card_id"].Value() == card["card_id"].Value()) {
      lent.Add(known);
      continue;
    }
    const OwnedCard& owned = call.Me().Card(uqId);
    if (owned.cardId != card["card_id"].Value()) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHRENTALCARD};
    lent.Add(owned.Json().Set("lend_time", call.now));
  }
  if (lent.Count() > static_cast<std::size_t>(Limit(call, "lent_cards")))
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_RENTALLENDCNTLIMITOVER};
  for (const JsonNode& card : me.json["lent"].Items()) {
    if (card["in_use"].Value() == "true" && !Find(lent, "card_uqid", card["card_uqid"].Value()))
      throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_CANNOTREMOVEPARTNERUSECARD};
  }
  me.json.Set("lent", lent).Set("lent_time", call.now);
  return {};
}

JsonNode Wish(Call& call) {
  Partner me(call, call.Me().id);
  me.RequirePartner();
  const std::vector<std::string> ids = call.Texts("rental_request_card_id");
  if (std::ssize(ids) > Limit(call, "requested_cards"))
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_RENTALREQUESTCNTLIMITOVER};
  JsonNode wishes = JsonNode::Array();
  for (const std::string& id : ids) wishes.Add(id);
  me.json.Set("wishes", wishes).Set("wish_time", call.now);
  return {};
}

JsonNode Use(Call& call) {
  const Partner me(call, call.Me().id);
  me.RequirePartner();
  const JsonNode lent = me.Other().json["lent"];
  JsonNode card = Find(lent, "card_uqid", call.Text("card_uqid"));
  if (!card) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_NOSUCHRENTALCARD};
  if (card["in_use"].Value() == "true") return {};
  const auto used =
      std::ranges::count_if(lent.Items(), [](const auto& one) { return one["in_use"].Value() == "true"; });
  if (used >= Limit(call, "used_cards")) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_RENTALUSECNTLIMITOVER};
  card.Set("in_use", true);
  return {};
}

}  // namespace

void AddColosseum(Call& call, JsonNode json) {
  const std::string_view id = json["colosseum_id"].Value();
  for (const JsonMember& fact : Facts(call, id).Members())
    if (fact.Key() != "challenges" && fact.Key() != "points" && fact.Key() != "standing")
      json.Set(fact.Key(), fact.value);
  const JsonNode standing = StandingOf(call, json, call.Me().id);
  json.Set("win_cnt", NumberOf<std::int64_t>(standing, "wins"))
      .Set("play_cnt", NumberOf<std::int64_t>(standing, "battles"));
  json.Set("continuous_win_cnt", NumberOf<std::int64_t>(standing, "streak"));
  if (json.Has("point")) json.Set("point", NumberOf<std::int64_t>(standing, "point"));
}

void RecordColosseumBattle(Call& call, std::string_view colosseumId, bool hasWon, JsonNode& answer) {
  if (colosseumId.empty()) return;
  const Partner me(call, call.Me().id);
  const JsonNode facts = Facts(call, colosseumId), event = EventOf(call, colosseumId);
  JsonNode standing = StandingOf(call, event, me.id);
  JsonNode result = JsonNode::Object({{"colosseum_id", colosseumId}});
  const auto change = [&](const char* key, const std::string& told, std::int64_t value) {
    result.Set(told + "_before", NumberOf<std::int64_t>(standing, key)).Set(told + "_after", value);
    standing.Set(key, value);
  };
  const char* ladder = facts.Has("point") ? "point" : "wins";
  const std::int64_t before = NumberOf<std::int64_t>(standing, ladder);
  if (facts.Has("point")) {
    const char* outcome = hasWon ? "win" : "lose";
    const std::int64_t points = NumberOf<std::int64_t>(facts["points"], outcome);
    change("point", "point", before + points);
    result.Set("point_detail", JsonNode::Array({JsonNode::Object({{"type", outcome}, {"point", points}})}));
  }
  change("battles", "play_cnt", NumberOf<std::int64_t>(standing, "battles") + 1);
  change("wins", "win_cnt", NumberOf<std::int64_t>(standing, "wins") + hasWon);
  change("streak", "continuous_win_cnt", hasWon ? NumberOf<std::int64_t>(standing, "streak") + 1 : 0);

  const std::int64_t now = NumberOf<std::int64_t>(standing, ladder);
  JsonNode rewards = JsonNode::Array();
  for (const JsonNode& reward : facts["reward"].Items()) {
    const std::int64_t need = NumberOf<std::int64_t>(reward, facts.Has("point") ? "need_point" : "need_win_cnt");
    const std::int64_t again = NumberOf<std::int64_t>(reward, "repeat_point");
    const auto times = [=](std::int64_t at) { return at < need ? 0 : again == 0 ? 1 : 1 + (at - need) / again; };
    for (std::int64_t i = times(before); i < times(now); ++i) {
      Give(call, reward);
      rewards.Add(reward);
    }
  }
  const Challenges challenges = SettleChallenges(call, event, me);
  const JsonNode told =
      JsonNode::Object({{"clear_list", challenges.cleared}, {"reward_tag_list", challenges.rewarded}});
  answer.Set("colosseum", result.Set("reward", rewards).Set("challenge", told));
}

void RequireColosseum(Call& call) {
  const JsonNode event = EventOf(call, call.Text("colosseum_id"));
  const auto holds = [&](const JsonNode& term) {
    return NumberOf<std::int64_t>(term, "from_time") <= call.now && call.now <= NumberOf<std::int64_t>(term, "to_time");
  };
  const auto isBattle = [&](const JsonNode& term) { return term["term"].Value() == "battle" && holds(term); };
  if (event.Has("schedule") ? std::ranges::none_of(event["schedule"].Items(), isBattle) : !holds(event))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_COLOSSEUMOUTOFSCHEDULE};
  if (!IsForPairs(call, event["colosseum_id"].Value())) return;
  Partner(call, call.Me().id).RequirePartner();
  const auto opponent = TryReadNumber<std::int64_t>(call.data["opponent_user_id"].Value()).value_or(0);
  if (call.Find(opponent) && !Partner(call, opponent).HasPartner())
    throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_OPPONENTDISBAND};
}

JsonNode BorrowedCards(Records& call, std::int64_t playerId) {
  JsonNode borrowed = JsonNode::Array();
  const Partner player(call, playerId);
  if (!player.HasPartner()) return borrowed;
  for (const JsonNode& card : player.Other().json["lent"].Items()) {
    if (card["in_use"].Value() != "true") continue;
    borrowed.Add(card.Clone().Set("card_uqid", std::string(BORROWED) + std::string(card["card_uqid"].Value())));
  }
  return borrowed;
}

JsonNode WithBorrowedCards(Records& call, std::int64_t ownerId, JsonNode deck) {
  const JsonNode fixed = call.catalog.Json("deck_kinds.json")["colosseum_a"]["rule"]["rental_lend_card"];
  const JsonNode borrowed = BorrowedCards(call, ownerId);
  JsonNode places = JsonNode::Array();
  for (const JsonNode& place : deck["deck_card"].Items()) {
    JsonNode card = Find(borrowed, "card_uqid", place["card_uqid"].Value());
    if (!card) card = Find(fixed, "card_uqid", place["card_uqid"].Value());
    places.Add(card ? card.Clone().Set("ownership", "rental") : place);
  }
  return deck.Set("deck_card", places);
}

bool IsPartner(Call& call, std::string_view colosseumId, std::int64_t id) {
  return IsForPairs(call, colosseumId) && NumberOf<std::int64_t>(Partner(call, call.Me().id).json, "partner") == id;
}

void RequirePartnerFor(Call& call, std::string_view uqId) {
  if (!uqId.starts_with(BORROWED)) return;
  const JsonNode borrowed = BorrowedCards(call, call.Me().id);
  if (!Find(borrowed, "card_uqid", uqId)) throw Refusal{APIStatus::ERRORS_TAGCOLOSSEUM_DISBANDFROMPARTNER};
}

void UpdatePartners(Call& call) {
  for (const std::string& owner : call.store.Keys("document tag partner"))
    Partner(call, ReadNumber<std::int64_t>(owner));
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
