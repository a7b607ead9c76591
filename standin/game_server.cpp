#include "standin/game_server.h"

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/version.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/older_worlds.h"
#include "standin/settling.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double ANSWERS_ARE_KEPT = 7 * 24 * 60 * 60 * 1000.0;
constexpr std::string_view SHOW_DEVICE = "/auth/updatetembriltoken";

// Adds members to an object, and to each object of a list: the same to all, or from a list one after another. What the
// answer has already stays, and only an empty list is filled.
void Complete(JsonNode answer, const JsonNode& more) {
  const bool isList = more.Kind() == JsonKind::Array;
  if (isList && answer.Kind() == JsonKind::Array && answer.Count() == 0) {
    for (const JsonNode& item : more.Items()) answer.Add(item);
    return;
  }
  for (std::size_t i = 0; i < answer.Items().size(); ++i) Complete(answer[i], isList ? more[i] : more);
  if (answer.Kind() != JsonKind::Object) return;
  for (const JsonMember& member : more.Members()) {
    if (answer.Has(member.Key()))
      Complete(answer[member.Key()], member.value);
    else
      answer.Set(member.Key(), member.value);
  }
}

// What is offered can be had: a refusal that no fault has caused is one. tools/drive fails for it, unless its script
// expects it ("allow"). A session or token that has run out is renewed by the client: so nobody is refused anything.
void NoteRefusal(std::string_view path, APIStatus status) {
  if (status != APIStatus::ERRORS_SESSION_INVALID && status != APIStatus::ERRORS_SESSION_EXPIRED &&
      status != APIStatus::ERRORS_TEMBRILPLAYERTOKEN_EXPIRED)
    LogWarning(Format("The stand-in server refuses {0}: {1}", {path, APIStatusHelper::ToText(status)}));
}

bool MayComePlain(std::string_view path) {
  return path == "/common/getstaticdata" || path.ends_with("/gamerecord");
}

}  // namespace

GameServer::GameServer(const std::string& file, const Catalog& catalog, PayloadCipher cipher, double now)
    : store_(Store::Mended(file)), catalog_(catalog), cipher_(std::move(cipher)), routes_(AllRoutes(catalog)) {
  BringUpToDate(store_);
  UnsettledError::TryAllAgain(store_);
  store_.ForgetOutdated(now);
}

JsonNode GameServer::Envelope(APIStatus status, const Faults& faults, double now) const {
  const std::string_view version = faults.forcesUpdate ? "99.0.0" : ApplicationVersion;
  JsonNode answer = JsonNode::Object({{"status", APIStatusHelper::ToText(status)},
                                      {"time", now},
                                      {"app_version", JsonNode::Object({{"required", version}, {"latest", version}})},
                                      {"live_status", faults.isLiveMaintenance ? "maintenance" : "ok"},
                                      {"card_master_url", cardMasterUrl},
                                      {"profile_skin_master_url", skinMasterUrl}});
  // These two bring their own text.
  if (status == APIStatus::ERRORS_MAINTENANCE || status == APIStatus::ERRORS_CUSTOMIZE) {
    answer.Set("message", APIStatusInfoTable::GetInfo(status).Message);
  }
  return answer;
}

JsonNode GameServer::Answer(std::string_view path, std::string_view body, const Faults& faults, double now) {
  if (faults.isMaintenance) return Envelope(APIStatus::ERRORS_MAINTENANCE, faults, now);
  const auto route = routes_.find(path);
  if (route == routes_.end()) {
    LogWarning(Format("The stand-in server does not know {0}", {path}));
    return Envelope(APIStatus::UNREGISTER_ERROR, faults, now);
  }
  try {
    const JsonNode request = Open(path, body);
    std::int64_t banned = 0;
    const JsonNode data = Transact(request["data"], now, [&](Call& call) {
      if (route->second.needsSession) call.SetCaller(OwnerOfSession(call, request["session"].Value()));
      if (call.HasCaller() && path != SHOW_DEVICE && !HasShownDevice(call, call.Me().id))
        throw Refusal{APIStatus::ERRORS_TEMBRILPLAYERTOKEN_EXPIRED};
      JsonNode answer = RunOnce(call, path, route->second);
      if (const JsonNode& more = catalog_.Json("additions.json")[path])
        Complete(answer = answer.Clone(), Held(store_, now, more));
      if (faults.bansEverybody && call.HasCaller()) banned = call.Me().id;
      return banned ? JsonNode() : answer;
    });
    return banned ? Envelope(APIStatus::ERRORS_GENERATESESSION_INVALIDUSER, faults, now).Set("user_id", banned)
                  : Envelope(APIStatus::SUCCESS, faults, now).Set("data", data);
  } catch (const Refusal& refusal) {
    NoteRefusal(path, refusal.status);
    JsonNode answer = Envelope(refusal.status, faults, now);
    return refusal.message ? answer.Set("message", refusal.message) : answer;
  } catch (const std::exception& error) {
    LogError(Format("The stand-in server has failed at {0}: {1}", {path, error.what()}));
    return Envelope(APIStatus::UNREGISTER_ERROR, faults, now);
  }
}

// The body is no form, whatever its header says: nothing in it is escaped.
JsonNode GameServer::Open(std::string_view path, std::string_view body) const {
  constexpr std::string_view field = "data=";
  if (!body.starts_with(field)) throw Refusal{APIStatus::PARAMETER_INVALID};
  body.remove_prefix(field.size());
  JsonNode request;
  try {
    request =
        body.starts_with('{') && MayComePlain(path) ? JsonNode::Parse(body) : JsonNode::Parse(cipher_.Decipher(body));
  } catch (const std::runtime_error&) {
    throw Refusal{APIStatus::PARAMETER_INVALID};
  }
  if (request["data"].Kind() != JsonKind::Object) throw Refusal{APIStatus::PARAMETER_INVALID};
  return request;
}

// A transaction id that has been answered before gets the same answer, and has no effect.
JsonNode GameServer::RunOnce(Call& call, std::string_view path, const Route& route) {
  std::string key;
  if (call.HasCaller() && call.Has("transaction_id")) {
    key = Format("{0} {1} {2}", {NumberText(call.Me().id), path, call.Text("transaction_id")});
    if (const auto before = store_.Get("answer", key)) return JsonNode::Parse(*before);
  }
  if (call.HasCaller()) SettleEnded(call);
  JsonNode data = route.answer(call);
  if (call.HasCaller()) SettleReached(call);
  data = call.WithChanges(data ? data : JsonNode::Object());
  if (!key.empty()) store_.Put("answer", key, data.Write(JsonScalars::Typed), call.now + ANSWERS_ARE_KEPT);
  return data;
}

JsonNode GameServer::Transact(const JsonNode& data, double now, const std::function<JsonNode(Call&)>& act) {
  while (true) {
    try {
      Store::Transaction transaction(store_);
      Call call(data, now, store_, catalog_, liveServer);
      call.play = play;
      JsonNode answer = act(call);
      if (!answer) return answer;
      call.Save();
      transaction.Commit();
      return answer;
    } catch (const UnsettledError& error) {
      error.LeaveOut(store_);
    }
  }
}

JsonNode GameServer::ActFor(std::int64_t playerId, double now, const std::function<JsonNode(Call&)>& act) {
  return Transact({}, now, [&](Call& call) {
    Player* player = call.Find(playerId);
    if (!player) throw Refusal{APIStatus::ERRORS_GENERATESESSION_INVALIDUSER};
    call.SetCaller(*player);
    SettleEnded(call);
    JsonNode answer = act(call);
    SettleReached(call);
    return answer;
  });
}

std::string GameServer::PageNow(std::string_view html, double now) {
  Store::Transaction transaction(store_);
  std::string page = standin::PageNow(store_, now, html);
  transaction.Commit();
  return page;
}

void GameServer::CountPage(std::string_view page, std::string_view session, double now) {
  Transact({}, now, [&](Call& call) {
    try {
      call.SetCaller(OwnerOfSession(call, session));
    } catch (const Refusal&) {  // it has expired: he reads the page all the same
      return JsonNode();
    }
    CountMission(call, "page " + std::string(page));
    SettleReached(call);
    return JsonNode::Object();
  });
}

bool GameServer::IsSessionOf(std::string_view session, std::string_view userId, double now) {
  Call call({}, now, store_, catalog_, liveServer);
  try {
    return NumberText(OwnerOfSession(call, session).id) == userId;
  } catch (const Refusal&) {
    return false;
  }
}

void GameServer::ExpireSessions() {
  ExpireAllSessions(store_);
}

}  // namespace standin
