#include "game/services/data/paying.h"

#include <algorithm>
#include <map>

#include "engine/base/crypt.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"

namespace game {
namespace {

constexpr double SERVER_REMEMBERS = (7 * 24 - 0.5) * 60 * 60 * 1000;  // milliseconds

constexpr std::string_view START = "/battle/start", TRY_AGAIN = "/vc/continuegame", OFFERED_CARDS = "/gacha/cpchoice";

// Those are asked for while a screen opens, which shows the purse.
bool IsOfNews(std::string_view path) {
  return path.ends_with("/info") || path == "/member/loginbonus";
}

// No list shows what these have done or told: they outlive the program.
bool IsKept(std::string_view path) {
  return path == START || path == TRY_AGAIN || path == OFFERED_CARDS || IsOfNews(path);
}

// What may have taken effect without our hearing of it.
struct Attempt {
  std::string transactionId;
  double begun = 0;  // by the server's clock
  int underWay = 0;
  double endedAt = 0;  // when the last one was given up, as seconds since the program's start
};

struct Unanswered {
  std::weak_ptr<UserManager> player;
  std::map<std::string, Attempt> attempts;  // by their intentions
  std::map<std::string, JsonNode> untold;   // answers that somebody has asked for who tells no news
  Subscription answers;
};

// What it asks for: equal for two that differ in their id alone.
std::string IntentionOf(const APIRequest& request) {
  JsonNode data = request.Data();
  data.Remove("transaction_id");
  return request.Path() + " " + ToHex(Sha256(data.Write()));
}

std::string_view PathOf(std::string_view intention) {
  return intention.substr(0, intention.find(' '));
}

std::string_view FeatureOf(std::string_view path) {
  return path.substr(0, path.find('/', 1));
}

// Whether an answer from there tells how things stand that such a request changes. A feature calls that its list or its
// info. Tournaments have many lists, but only one of one's own; and what star pieces buy shows in the player's record.
bool Shows(std::string_view answered, std::string_view path) {
  if (FeatureOf(path) == "/vc") return answered == "/member/getuserdata";
  if (FeatureOf(path) != FeatureOf(answered)) return false;
  return answered.ends_with("/info") || (answered.ends_with("list") && FeatureOf(path) != "/custombattle");
}

// For the sake of that request. News are not worth the wait for the disc.
void Store(const std::map<std::string, Attempt>& attempts, std::string_view path) {
  JsonNode kept;
  for (const auto& [intention, attempt] : attempts) {
    if (!IsKept(PathOf(intention))) continue;
    if (!kept) kept = JsonNode::Object();
    kept.Set(intention, JsonNode::Object({{"id", attempt.transactionId}, {"time", attempt.begun}}));
  }
  UserPrefs::SetUnansweredRequests(kept, !IsOfNews(path));
}

std::map<std::string, Attempt> Stored() {
  std::map<std::string, Attempt> attempts;
  for (const JsonMember& one : UserPrefs::UnansweredRequests().Members()) {
    const double begun = TryReadNumber<double>(one.value["time"].Value()).value_or(0);
    attempts[std::string(one.Key())] = {std::string(one.value["id"].Value()), begun};
  }
  return attempts;
}

// Who asked before the last attempt was given up may have been told of the time before it.
void ForgetWhatIsShown(const AppAPI& answered) {
  std::erase_if(LoopState<Unanswered>().attempts, [&](const auto& one) {
    const auto& [intention, attempt] = one;
    return !IsKept(PathOf(intention)) && attempt.underWay == 0 && answered.SentAt() >= attempt.endedAt &&
           Shows(answered.Request().Path(), PathOf(intention));
  });
}

// Whoever has logged in anew has seen what he has.
std::map<std::string, Attempt>& Attempts() {
  Unanswered& state = LoopState<Unanswered>();
  const std::shared_ptr<UserManager> player = UserManager::Instance().shared_from_this();
  if (state.player.lock() != player) {
    state = {player, Stored(), {}, AppAPI::Subscribe(APIEvent::DeliveredEvent, [](const APIEventArgs& answer) {
               ForgetWhatIsShown(*answer.API);
             })};
  }
  std::erase_if(state.attempts, [](const auto& one) { return one.second.begun + SERVER_REMEMBERS < APIClock::Now(); });
  return state.attempts;
}

// A player has one battle at a time: what was open about the one before is over.
void ForgetOtherBattles(std::map<std::string, Attempt>& attempts, const std::string& start) {
  std::erase_if(attempts, [&](const auto& one) {
    const std::string_view path = PathOf(one.first);
    return one.first != start && (path == START || path == TRY_AGAIN);
  });
}

// Gives the request as it has to go out.
APIRequest Begin(const std::string& intention, APIRequest request) {
  std::map<std::string, Attempt>& attempts = Attempts();
  if (request.Path() == START) ForgetOtherBattles(attempts, intention);
  const std::string id(request.Data()["transaction_id"].Value());
  const auto [known, isNew] = attempts.try_emplace(intention, Attempt{id, APIClock::Now()});
  Attempt& attempt = known->second;
  ++attempt.underWay;
  if (isNew && IsKept(request.Path())) Store(attempts, request.Path());
  return request.With("transaction_id", attempt.transactionId);
}

void End(const std::string& intention) {
  if (Attempts().erase(intention) > 0 && IsKept(PathOf(intention))) Store(Attempts(), PathOf(intention));
}

void GiveUp(const std::string& intention) {
  const auto known = Attempts().find(intention);
  if (known == Attempts().end()) return;
  --known->second.underWay;
  known->second.endedAt = GameTime().RealtimeSinceStartup();
}

bool IsNothing(const JsonNode& news) {
  return news.IsContainer() ? std::ranges::all_of(news.Items(), IsNothing) &&
                                  std::ranges::all_of(news.Members(), IsNothing, &JsonMember::value)
                            : news.Value().empty();
}

// Lists are told one after the other; of anything else the newer one holds.
JsonNode BothNews(const JsonNode& earlier, const JsonNode& present) {
  if (IsNothing(present)) return earlier ? earlier.Clone() : present;
  JsonNode both = present.Clone();
  if (earlier.Kind() != JsonKind::Array || present.Kind() != JsonKind::Array) return both;
  both = earlier.Clone();
  for (const JsonNode& news : present.Items()) both.Add(news.Clone());
  return both;
}

Task<> RefreshPossessions() {
  Task<std::shared_ptr<DeckStore>> asking =
      UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
  try {
    co_await asking;
  } catch (const APIErrorException&) {
    // The next refresh tries again.
  }
}

}  // namespace

bool IsUnanswered(const APIRequest& request) {
  return Attempts().contains(IntentionOf(request));
}

void EndOffer(const APIRequest& request) {
  End(IntentionOf(request));
}

bool HasUnansweredStart() {
  return std::ranges::any_of(Attempts(), [](const auto& one) { return PathOf(one.first) == START; });
}

// Of an answer that was cut short, something can be left that reads as nothing.
bool IsAnswered(const APIError& error) {
  return error.ReceivedNode.Has("status");
}

JsonNode WithNewsOf(const JsonNode& earlier, const JsonNode& present) {
  constexpr const char* TOLD_ONCE[] = {"message",
                                       "tutorial_status",
                                       "unlock_contents",
                                       "cup_result",
                                       "class_match_last_season_result",
                                       "custom_battle_result",
                                       "skarvel_result",
                                       "skarvel_qualifying_result",
                                       "royal_battle_result",
                                       "glory_mode_last_season_result"};
  if (!earlier) return present;
  JsonNode all = present.Clone();
  for (const char* key : TOLD_ONCE) all.Set(key, BothNews(earlier[key], present[key]));
  return all;
}

JsonNode TakeUntold(const APIRequest& request) {
  Attempts();  // another player's are gone
  const auto answer = LoopState<Unanswered>().untold.extract(IntentionOf(request));
  return answer ? answer.mapped() : JsonNode();
}

JsonNode IfReadable(const JsonNode& answer, const std::function<void(const JsonNode&)>& read) {
  try {
    if (answer) read(answer);
    return answer;
  } catch (const std::exception& fault) {
    CrashReportHelper::LogException(fault);
    return {};
  }
}

Task<JsonNode> AskBesideNews(APIRequest request) {
  JsonNode answer = co_await AskForNews<JsonNode>(request);
  LoopState<Unanswered>().untold.insert_or_assign(IntentionOf(request), answer);
  co_return answer;
}

void SendPaying(const APIRequest& request, APISuccess success, APIFailure failure) {
  const bool isOnce = request.Has(APIFlags::TRANSACTION);
  const std::string intention = IntentionOf(request);
  const bool isRepeated = Attempts().contains(intention);
  (isOnce ? Begin(intention, request) : request)
      .Send(
          [=, success = std::move(success)](const JsonNode& data) {
            std::map<std::string, Attempt>::node_type answered;
            if (request.Path() != OFFERED_CARDS) answered = Attempts().extract(intention);
            if (isRepeated) UserManager::Instance().DoubtPossessions();  // it tells the amounts of that time
            if (isRepeated && IsOfNews(request.Path())) Forget(RefreshPossessions());
            try {
              UserManager::Instance().TakeOver(data);
              if (success) success(data);
            } catch (...) {  // nobody could read it
              Attempts().insert(std::move(answered));
              throw;
            }
            if (IsKept(PathOf(intention)))
              Store(Attempts(), PathOf(intention));  // now that the battle goes on, and is stored itself
          },
          [=, failure = std::move(failure)](const APIError& error) {
            IsAnswered(error) ? End(intention) : GiveUp(intention);
            UserManager::Instance().DoubtPossessions();
            if (failure) failure(error);
          });
}

}  // namespace game
