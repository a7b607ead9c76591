// Devices, sessions, and the sign-in providers by which a player moves to another device.
#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/payments.h"

namespace standin {
namespace {

constexpr double DAY = 24 * 60 * 60 * 1000;

struct Provider {
  std::string name, tokenKey;
  APIStatus alreadyLinked, notLinked;
};

const Provider PROVIDERS[] = {
    {"line", "line_access_token", APIStatus::ERRORS_MEMBER_LINEALREADYLINKED, APIStatus::ERRORS_ADDDEVICE_NOSUCHLINEID},
    {"twitter", "twitter_token", APIStatus::ERRORS_MEMBER_TWITTERALREADYLINKED,
     APIStatus::ERRORS_ADDDEVICE_NOSUCHTWITTERID},
    {"appleid", "apple_id_token", APIStatus::ERRORS_MEMBER_APPLEIDALREADYLINKED,
     APIStatus::ERRORS_ADDDEVICE_NOSUCHAPPLEID},
    {"googleid", "google_id_token", APIStatus::ERRORS_MEMBER_GOOGLEIDALREADYLINKED,
     APIStatus::ERRORS_ADDDEVICE_NOSUCHGOOGLEID},
};

std::string NewSecret() {
  return ToHex(RandomBytes(16));
}

// Sessions of an earlier generation have expired.
std::string SessionGeneration(Store& store) {
  return store.Get("world", "session generation").value_or("first");
}

constexpr const char* UNKNOWN_DEVICE =
    "この端末のログイン情報が、サーバーに残っていません。\n"
    "プレイデータが残っていればその続きから、なければ最初からゲームを始めます。";

// Each uuid stays his who got it first, whatever becomes of him.
Player* OwnerOfDevice(Call& call, std::string_view uuid) {
  const std::optional<std::string> id = call.store.Get("device", uuid);
  return id ? call.Find(ReadNumber<std::int64_t>(*id)) : nullptr;
}

// --- A player is known by his number to everybody. Whoever speaks for him proves it with the secret that only his
// device has, of which the world keeps a hash.

constexpr const char* DEVICE_SECRET = "device secret";

std::string HashOf(std::string_view secret) {
  return ToHex(Sha256(secret));
}
void Bind(Call& call, std::int64_t id, std::string_view secret) {
  call.store.Put(DEVICE_SECRET, NumberText(id), HashOf(secret));
}

// In the tokens that the desktop's stand-in of the platform gives; nothing in one for another player.
std::optional<std::string> SecretFor(const Call& call, std::int64_t id) {
  const std::string token = call.Text("tembril_player_token"), beginning = Format("desktop-{0}-", {NumberText(id)});
  if (!token.starts_with(beginning) || token.size() == beginning.size()) return std::nullopt;
  return token.substr(beginning.size());
}

// Players of older worlds have shown no secret yet. Without a session nobody can tell who they are, unless they live
// alone.
bool IsHis(Call& call, std::int64_t id, std::string_view secret) {
  return HasShownDevice(call, id) ? IsDeviceOf(call, id, secret) : call.store.Keys("player").size() == 1;
}

// The platform offers a device one id for each new player. But when that account was deleted, or moved to another
// device, or is another's, whoever begins anew here is somebody else: what others keep under that id is not his.
void LeaveId(Call& call, std::int64_t id) {
  call.store.Put("world", "left player " + NumberText(id), "");
}
std::int64_t IdForNewPlayer(Call& call, std::int64_t offered, std::string_view secret) {
  const auto isLeft = [&](std::int64_t id) {
    return call.store.Get("world", "left player " + NumberText(id)).has_value();
  };
  std::int64_t id = offered;
  while (isLeft(id) || (call.Exists(id) && !IsHis(call, id, secret))) {
    const std::string key = "next player " + NumberText(id);
    if (const std::optional<std::string> known = call.store.Get("world", key)) {
      id = ReadNumber<std::int64_t>(*known);
      continue;
    }
    do ++id;
    while (call.Exists(id) || isLeft(id));
    call.store.Put("world", key, NumberText(id));
  }
  return id;
}

// The player whose id is stored under that key.
Player& Lookup(Call& call, std::string_view kind, std::string_view key, APIStatus unknown) {
  const std::optional<std::string> id = call.store.Get(kind, key);
  Player* player = id ? call.Find(ReadNumber<std::int64_t>(*id)) : nullptr;
  if (!player) throw Refusal{unknown};
  return *player;
}

// The device that he had before is turned away from now on, and neither charges nor credits anything more.
void MoveToNewDevice(Call& call, Player& player) {
  call.SetCaller(player);
  Payments(call).ForgetDevice();
  player.uuid = RandomGuid();
  player.salt = NewSecret();
  player.passphrase = NewSecret();
  call.store.Erase(DEVICE_SECRET, NumberText(player.id));
  call.store.Put("device", player.uuid, NumberText(player.id));
}

JsonNode GrantSession(Call& call, Player& player) {
  const std::string session = NewSecret();
  const double expiry = call.now + DAY;
  const JsonNode kept =
      JsonNode::Object({{"uuid", player.uuid}, {"expiry", expiry}, {"generation", SessionGeneration(call.store)}});
  call.store.Put("session", session, kept.Write(), expiry + 30 * DAY);
  call.SetCaller(player);
  const bool isNew = player.loginCount == 0;
  CountLogin(call);
  return JsonNode::Object({{"uuid", player.uuid},
                           {"salt", player.salt},
                           {"session", session},
                           {"session_expire", expiry},
                           {"user_id", player.id},
                           {"regist_time", static_cast<std::int64_t>(player.joinTime)},
                           {"is_new_member", isNew},
                           {"live_server", call.liveServer},
                           {"tembril_passphrase", player.passphrase},
                           {"tembril_player_token_expired", true},  // a device can lose its secret
                           {"operating_push", player.operatingPush}});
}

// A player whom the platform vouches for again, as after an answer that was lost, keeps what he has.
JsonNode NewDevice(Call& call) {
  constexpr int FIRST = 1001, LAST = 999'999'999;  // of the ids that are offered to players
  const int offered = call.Int("user_id");
  const std::optional<std::string> secret = SecretFor(call, offered);
  if (offered < FIRST || offered > LAST || Rivals::Has(call.catalog, offered) || !secret)
    throw Refusal{APIStatus::PARAMETER_INVALID};
  const std::int64_t id = IdForNewPlayer(call, offered, *secret);
  Player* known = call.Find(id);
  Player& player = known ? *known : call.Add(Player::New(id, call.catalog, call.now));
  MoveToNewDevice(call, player);
  Bind(call, id, *secret);
  return GrantSession(call, player);
}

JsonNode KnownDevice(Call& call) {
  const std::string uuid = call.Text("uuid");
  const bool isKnown =
      call.store.Get("device", uuid) || call.store.Get("deleted device", uuid);  // that of older worlds
  if (!isKnown) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED, UNKNOWN_DEVICE};
  Player* player = OwnerOfDevice(call, uuid);
  if (!player) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  if (player->uuid != uuid) throw Refusal{APIStatus::ERRORS_CREATESESSION_INVALIDUUID};
  if (call.Text("cs") != ToHex(Md5(player->uuid + player->salt)))
    throw Refusal{APIStatus::ERRORS_CREATESESSION_INVALIDCHECKSUM};
  return GrantSession(call, *player);
}

JsonNode AddDevice(Call& call) {
  for (const Provider& provider : PROVIDERS) {
    if (!call.Has(provider.tokenKey)) continue;
    const Player& player = Lookup(call, "link " + provider.name, call.Text(provider.tokenKey), provider.notLinked);
    const std::string token = NewSecret();
    call.store.Put("activation", token, NumberText(player.id), call.now + DAY);
    call.store.Put("activation from", token, player.uuid, call.now + DAY);
    return JsonNode::Object({{"activate_token", token}});
  }
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

// A device whose move broke off completes it at its next start. When he has moved on since, that would shut him out.
JsonNode ActivateDevice(Call& call) {
  const std::string token = call.Text("activate_token");
  Player& player = Lookup(call, "activation", token, APIStatus::ERRORS_ACTIVATEDEVICE_ACTIVATETOKENEXPIRED);
  const std::optional<std::string> from = call.store.Get("activation from", token);
  if (from && *from != player.uuid)  // an older program has not noted it
    throw Refusal{APIStatus::ERRORS_CREATESESSION_INVALIDUUID};
  MoveToNewDevice(call, player);
  call.store.Put("activation from", token, player.uuid, call.now + DAY);  // this answer can be lost
  LeaveId(call, player.id);
  return GrantSession(call, player);
}

JsonNode Unlink(Call& call, const Provider& provider) {
  JsonNode links = call.Document("links");
  const std::string kind = "link " + provider.name, token(links[provider.name].Value());
  if (call.store.Get(kind, token) == NumberText(call.Me().id)) call.store.Erase(kind, token);
  links.Remove(provider.name);
  return {};
}

// The home's guide promises it for the first link.
void ThankForLink(Call& call) {
  constexpr std::size_t FIRST_LINK = 6;  // TutorialFlagList::MISC_CHANGE_DEVICE_INCENTIVE
  char& isThanked = call.Me().tutorialStatus.at(FIRST_LINK - 1);
  if (isThanked != '0') return;
  isThanked = '1';
  AddGift(call, call.catalog.Json("first_steps.json")["link"], "データ連携のお礼");
}

JsonNode Link(Call& call, const Provider& provider) {
  const std::string kind = "link " + provider.name, token = call.Text(provider.tokenKey), me = NumberText(call.Me().id);
  const std::string former = call.store.Get(kind, token).value_or(me);
  if (former != me) {
    if (!call.Flag("force_update")) throw Refusal{provider.alreadyLinked};
    call.DocumentOf("links", ReadNumber<std::int64_t>(former)).Remove(provider.name);
  }
  Unlink(call, provider);
  call.store.Put(kind, token, me);
  call.Document("links").Set(provider.name, token);
  ThankForLink(call);
  return JsonNode::Object({{"tutorial_status", call.Me().tutorialStatus}});
}

// --- The end of an account. The token is good for one deletion, however often that is asked for, on the device that
// has asked for it, and only as long as that is his.

JsonNode CheckDeletion(Call& call) {
  const Player& me = call.Me();
  const std::string token = NewSecret();
  call.store.Put("deletion", token, NumberText(me.id), call.now + DAY);
  call.store.Put("deletion from", token, me.uuid, call.now + DAY);
  const JsonNode links = call.Document("links");
  const std::int64_t bought = me.purse.Of(Purse::BOUGHT), toCome = Payments(call).StarPiecesToCome();
  return JsonNode::Object({{"user_id", me.id},
                           {"user_name", me.name},
                           {"rank", me.Rank()},
                           {"vc_count_paid", bought + toCome},
                           {"vc_count_free", me.purse.Of("vc") - bought},
                           {"google_id_link", links.Has("googleid")},
                           {"apple_id_link", links.Has("appleid")},
                           {"twitter_link", links.Has("twitter")},
                           {"line_link", links.Has("line")},
                           {"user_delete_token", token}});
}

JsonNode DeleteUser(Call& call) {
  const std::string token = call.Text("user_delete_token");
  const std::string owner = call.store.Get("deletion", token).value_or("");
  if (owner == "done") return {};
  Player* player = call.Find(TryReadNumber<std::int64_t>(owner).value_or(0));
  if (!player) throw Refusal{APIStatus::ERRORS_USERDELETE_INVALIDTOKEN};
  if (call.store.Get("deletion from", token) != player->uuid) throw Refusal{APIStatus::ERRORS_SESSION_INVALID};
  for (const Provider& provider : PROVIDERS) {
    const std::string kind = "link " + provider.name;
    for (const std::string& key : call.store.Keys(kind))
      if (call.store.Get(kind, key) == owner) call.store.Erase(kind, key);
  }
  call.store.Put("deletion", token, "done", call.now + DAY);
  const std::int64_t id = player->id;
  LeaveMissions(call, id);
  call.Delete(id);
  LeaveId(call, id);
  for (const auto update :
       {UpdateFriends, UpdateLikes, UpdatePartners, UpdateTournaments, UpdateSeries, UpdateOnlineBattles})
    update(call);
  return {};
}

JsonNode UpdateToken(Call& call) {
  const std::int64_t id = call.Me().id;
  const std::optional<std::string> secret = SecretFor(call, id);
  if (!secret) throw Refusal{APIStatus::ERRORS_UPDATETEMBRILTOKEN_OTHERID};
  Bind(call, id, *secret);
  return {};
}

JsonNode PushToken(Call& call) {
  call.Me().operatingPush = call.Flag("operating_push");
  return {};
}

}  // namespace

Player& OwnerOfSession(Call& call, std::string_view session) {
  const JsonNode kept = JsonNode::Parse(call.store.Get("session", session).value_or("{}"));
  Player* player = OwnerOfDevice(call, kept["uuid"].Value());
  if (session.empty() || (player && player->uuid != kept["uuid"].Value()))
    throw Refusal{APIStatus::ERRORS_SESSION_INVALID};
  if (!player) throw Refusal{APIStatus::ERRORS_SESSION_EXPIRED};  // his next login hears what has become of him
  if (ReadNumber<double>(kept["expiry"].Value()) <= call.now ||
      kept["generation"].Value() != SessionGeneration(call.store)) {
    throw Refusal{APIStatus::ERRORS_SESSION_EXPIRED};
  }
  return *player;
}

bool HasShownDevice(Call& call, std::int64_t id) {
  return call.store.Get(DEVICE_SECRET, NumberText(id)).has_value();
}
bool IsDeviceOf(Call& call, std::int64_t id, std::string_view secret) {
  return call.store.Get(DEVICE_SECRET, NumberText(id)) == HashOf(secret);
}

void ExpireAllSessions(Store& store) {
  store.Put("world", "session generation", NewSecret());
}

void AddAccountRoutes(Routes& routes) {
  routes["/auth/ipcheck"] = {
      [](Call&) {
        return JsonNode::Object({{"is_block", false}, {"countory_code", "JP"}, {"countory_name", "Japan"}});
      },
      false};
  routes["/auth/uuid"] = {NewDevice, false};
  routes["/auth/session"] = {KnownDevice, false};
  routes["/auth/adddevice"] = {AddDevice, false};
  routes["/auth/activatedevice"] = {ActivateDevice, false};
  routes["/auth/updatetembriltoken"] = {UpdateToken};
  routes["/auth/userdeletecheck"] = {CheckDeletion};
  routes["/auth/userdelete"] = {DeleteUser, false};
  routes["/app/pushtoken"] = {PushToken};
  routes["/pvpbattle/live"] = {[](Call& call) { return JsonNode::Object({{"live_server", call.liveServer}}); }};
  for (const Provider& provider : PROVIDERS) {
    routes["/auth/" + provider.name + "link"] = {[&provider](Call& call) { return Link(call, provider); }};
    routes["/auth/" + provider.name + "unlink"] = {[&provider](Call& call) { return Unlink(call, provider); }};
  }
}

}  // namespace standin
