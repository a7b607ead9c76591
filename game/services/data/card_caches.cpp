/*
 * Keeps a player's cards and two summaries in enciphered files, so that not everything has to be
 * fetched again. For the cards, InitWithUserId reads the file, CreateRequestParams announces what
 * is still fresh, CreateResponseCards merges the answer with that announcement, and Save writes
 * the result. The summaries have no state in memory and are read and written directly. A file that
 * is absent or unreadable gives empty data instead of an error.
 */
#include "game/services/data/card_caches.h"

#include <cmath>
#include <mutex>
#include <utility>

#include "engine/run/loop_state.h"
#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/models/cards/card_bank.h"
#include "game/models/cards/card_possession.h"
#include "game/services/app/app_cache.h"
#include "game/services/app/user_prefs.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/ciphers.h"

namespace game {
namespace {

// A day in milliseconds: 24 * 60 * 60 * 1000.
constexpr double LIFETIME = 86'400'000;

bool IsFresh(const JsonNode& storedTime, double now) {
  // A time that is missing or no number makes the entry stale.
  const std::optional<double> time = TryReadNumber<double>(storedTime.Value());
  return time && std::abs(now - *time) <= LIFETIME;  // a clock may have been ahead
}

// What `make` makes of the file's document; of a missing node where there is none that it accepts.
template <class Make>
auto Restore(const std::string& path, Make make) {
  // Covers `make` as well: if it throws on the stored document, it is called again with a missing
  // node, which it therefore has to accept.
  try {
    const std::string text = AppCache::Restore(path);
    if (!text.empty()) return make(JsonNode::Parse(PayloadCipher::OfRequests().Decipher(text)));
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  return make(JsonNode());
}

}  // namespace

namespace APICardCache {
namespace {

// Stored inside each card. With another key the cards of older files have no time, so they are not
// announced and come anew.
constexpr std::string_view CACHED_SERVER_TIME_KEY = "_cached_time_v3_6_1";

// Of several changes of the file the last one asked for stays, whichever thread is faster.
struct Writes {
  // Guards both the number and the writing of the file.
  std::mutex mutex;
  int last = 0;

  // Gives a change its number when it is asked for. If change 2 is written before change 1, the
  // latter finds 2 in `last` and leaves the file alone.
  int Begin() {
    const std::lock_guard lock(mutex);
    return ++last;
  }
};

struct CardCachesState {
  std::uint64_t userId = 0;
  JsonNode cards;
  bool isChanged = false;
  // Shared with the writes handed to workers, which may outlast this state.
  std::shared_ptr<Writes> writes = std::make_shared<Writes>();
};

std::string PathOf(std::uint64_t userId) {
  return AppCache::GetUserPersistancePath(userId, "cardbox.json");
}

}  // namespace

void InitWithUserId(std::uint64_t userId) {
  CardCachesState& state = LoopState<CardCachesState>();
  // A second call for the same player must not replace newer cards in memory by those of the file.
  if (userId == state.userId) return;
  state.userId = userId;
  state.cards = Restore(PathOf(userId), [](JsonNode cards) { return cards; });
  state.isChanged = false;
}

Announcement CreateRequestParams(double now) {
  Announcement announcement{JsonNode::Array(), {}};
  for (const JsonNode& card : LoopState<CardCachesState>().cards.Items()) {
    const bool isWhole = (card.Has("card_id") || card.Has("card_master")) && card.Has("card_uqid") && card.Has("hash");
    if (!isWhole || !IsFresh(card[CACHED_SERVER_TIME_KEY], now)) continue;
    announcement.Params.Add(JsonNode::Object({{"card_uqid", card["card_uqid"]}, {"hash", card["hash"]}}));
    // Kept with the announcement, so the answer is resolved against what was announced, even if
    // the state has changed meanwhile.
    announcement.Cards.emplace(card["card_uqid"].Value(), card);
  }
  return announcement;
}

JsonNode CreateResponseCards(const Announcement& announced, const JsonNode& received, double retrievedServerTime) {
  CardCachesState& state = LoopState<CardCachesState>();
  const JsonNode time = NumberText(retrievedServerTime);
  JsonNode cards = JsonNode::Array();
  for (const JsonNode& entry : received.Items()) {
    const auto known = announced.Cards.find(std::string(entry["card_uqid"].Value()));
    // For an announced card, an entry without "get_time" means that the hash still holds, and the
    // known card is used. Otherwise the entry itself is the card.
    const bool isUnchanged = known != announced.Cards.end() && !entry.Has("get_time");
    state.isChanged |= !isUnchanged;
    cards.Add(JsonNode(isUnchanged ? known->second : entry).Set(CACHED_SERVER_TIME_KEY, time));
  }
  return state.cards = cards;
}

void Save(bool isAsync) {
  CardCachesState& state = LoopState<CardCachesState>();
  if (!std::exchange(state.isChanged, false) || state.userId == 0) return;
  // Text and number are taken now, so later changes of the state do not reach this write.
  // Enciphering is left to the thread that writes.
  auto write = [text = state.cards.Write(), path = PathOf(state.userId), cipher = PayloadCipher::OfRequests(),
                writes = state.writes, number = state.writes->Begin()] {
    const std::string file = cipher.Encipher(text);
    const std::lock_guard lock(writes->mutex);
    // Compared under the lock, so no newer change can begin between the check and the writing.
    if (number == writes->last) AppCache::Save(path, file);
  };
  if (isAsync)
    GameWorkers().Run(std::move(write));
  else
    write();
}

void DeleteCacheFile() {
  const std::uint64_t userId = UserPrefs::UserId();
  if (userId == 0) return;
  CardCachesState& state = LoopState<CardCachesState>();
  state.cards = {};
  state.isChanged = false;
  // Makes waiting writes outdated, so they cannot bring the file back, and waits for one that
  // holds the lock. It has to precede the deletion.
  state.writes->Begin();
  AppCache::Delete(PathOf(userId));
}

}  // namespace APICardCache

namespace UserDataInitializeCache {
namespace {

std::string SummaryPath(std::uint64_t userId) {
  return AppCache::GetUserPersistancePath(userId, "cardbox_summary.json");
}
std::string CardBankPath(std::uint64_t userId) {
  return AppCache::GetUserPersistancePath(userId, "cardbank_list.json");
}

void Save(const std::string& path, const JsonNode& data) {
  AppCache::Save(path, PayloadCipher::OfRequests().Encipher(
                           JsonNode::Object({{"time", APIClock::Now()}, {"data", data}}).Write()));
}

// A file older than a day, or without a readable time, gives a default model, the same as no file.
template <class Model>
Model Load(const std::string& path) {
  return Restore(path, [](const JsonNode& file) {
    return IsFresh(file["time"], APIClock::Now()) ? Model(file["data"]) : Model();
  });
}

}  // namespace

void SaveSummary(std::uint64_t userId, const CardBoxSummary& summary) {
  Save(SummaryPath(userId), summary.ToJSON());
}
void SaveCardBank(std::uint64_t userId, const CardBankModel& bank) {
  Save(CardBankPath(userId), bank.ToJSON());
}
CardBoxSummary Summary(std::uint64_t userId) {
  return Load<CardBoxSummary>(SummaryPath(userId));
}
CardBankModel CardBank(std::uint64_t userId) {
  return Load<CardBankModel>(CardBankPath(userId));
}

void ClearAll(std::uint64_t userId) {
  AppCache::Delete(SummaryPath(userId));
  AppCache::Delete(CardBankPath(userId));
}

}  // namespace UserDataInitializeCache
}  // namespace game
