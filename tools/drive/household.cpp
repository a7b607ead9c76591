/*
 * Lets one person live through randomly drawn steps on three devices and checks against the
 * servers' store that he loses nothing. The steps meet in ComeHome, which brings him to the home,
 * compares his account with what was remembered of it, and remembers it anew. players_ holds the
 * account expected on each device, movedAway_ the one that a device has lost to another, linked_
 * the one that can be fetched back, and accounts_ what each account had. Settle ends the life
 * without faults and with the right clock.
 */
#include "tools/drive/household.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <numeric>
#include <utility>

#include "engine/base/files.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/services/data/user_manager.h"
#include "game/ui/frame/main_scene.h"
#include "standin/store.h"
#include "standin/world.h"
#include "tools/drive/audit.h"
#include "tools/folders.h"

namespace drive {
namespace {

using namespace engine;

constexpr const char* DEVICES[] = {Player::FIRST_DEVICE, "tablet", "laptop"};
constexpr int DAY = 86'400;
constexpr int WRONG_BY[] = {1, 30, 365, -1, -30, -365};  // days
constexpr const char* VARIANT = "plenty";

// Of a purchase, wherever its way ends.
constexpr const char* FAULTS_OF_PAYING[] = {"",
                                            "lose /platform/TembrilPaymentPurchase",
                                            "lose /platform/Finish",
                                            "cut /purchase/sync 4",
                                            "lose /purchase/sync 4",
                                            "http /purchase/sync 500 8",
                                            "damage /purchase/sync cut 8"};
constexpr const char* UNFINISHED = "正常に終了していない購入";

}  // namespace

// The number is the weight of the step. They add up to 32, so he buys in 6 of 32 draws and deletes
// in 1.
const Household::Step Household::STEPS[] = {{"buys", &Household::Buy, 6},
                                            {"takes another device", &Household::TakeOtherDevice, 6},
                                            {"looks", &Household::ComeHome, 2},
                                            {"moves the account", &Household::MoveAccount, 2},
                                            {"deletes", &Household::Delete, 1},
                                            {"starts anew", &Household::Restart, 2},
                                            {"is killed", &Household::Kill, 2},
                                            {"has a wrong clock", &Household::Mistime, 2},
                                            {"corrects it", &Household::Correct, 2},
                                            {"plays", &Household::SpendDay, 3},
                                            {"sleeps", &Household::Sleep, 2},
                                            {"is away for weeks", &Household::GoAway, 2}};

Household::Household(Player& player, unsigned seed, std::function<void(const std::string&)> run)
    : player_(player),
      chance_(seed),
      walker_(player, std::move(run)),
      catalog_(SourcePath("content"), "", {"experienced", VARIANT}) {}

// From 0 to count - 1; the count must not be 0. The steps draw their chances here, from one
// generator, so their order is part of what a seed stands for.
std::size_t Household::Below(std::size_t count) {
  return chance_() % count;
}

void Household::Live(int steps) {
  SwitchOff();
  if (Below(3) > 0) Mistime();
  const int weights = std::accumulate(std::begin(STEPS), std::end(STEPS), 0,
                                      [](int sum, const Step& step) { return sum + step.weight; });
  for (int count = 0; count < steps; ++count) {
    // Takes off one weight after another until the draw falls below 0: 13 becomes 7, 1 and then
    // -1, which is the third step, "looks". As the draw is less than the sum of the weights, the
    // walk cannot pass the end.
    int choice = static_cast<int>(Below(weights));
    const Step* step = STEPS;
    while ((choice -= step->weight) >= 0) ++step;
    // Printed and flushed before the step is taken, so that a failure stands below the step that
    // raised it.
    std::printf("%d: %s %s\n", count + 1, device_.c_str(), step->name);
    std::fflush(stdout);
    (this->*step->take)();
  }
  Settle();
  std::printf("# lived %d %zu\n", steps, accounts_.size());
}

// --- What the servers know

std::optional<std::string> Household::Books(std::string_view kind, std::int64_t id) const {
  return standin::Store(player_.Options().dataFolder + "/world/world.sqlite").Get(kind, NumberText(id));
}

// The moment is given and not read from the clock, so that Compare can ask today's store about the
// same moment as Remember did.
Reached Household::ReachedAt(std::int64_t id, double moment) const {
  standin::Store store(player_.Options().dataFolder + "/world/world.sqlite");
  return ReachedBy(id, moment, store, catalog_);
}

Wealth Household::WealthNow(std::int64_t id) const {
  standin::Store store(player_.Options().dataFolder + "/world/world.sqlite");
  return WealthOf(id, player_.Options().now(), store, catalog_);
}

void Household::Remember(std::int64_t id) {
  const auto stored = Books("player", id);
  // An account that the servers no longer have is forgotten. Delete and IsShutOut rely on this.
  if (!stored) return void(accounts_.erase(id));
  const bool isNew = !accounts_.contains(id);
  Account& account = accounts_[id];
  account.player = ReadMessagePack<standin::Player>(BytesOf(*stored));
  if (!isNew && daysAhead_ != 0) return;  // what he then sees is of another time
  account.moment = RightTime();
  account.reached = ReachedAt(id, account.moment);
  // Wealth is reckoned by the player's clock, so under a wrong one it stays empty, and Compare
  // then has nothing to miss. An account already known has returned above and keeps its earlier
  // figures.
  account.wealth = daysAhead_ == 0 ? WealthNow(id) : Wealth();
  if (daysAhead_ != 0)
    std::erase_if(account.reached, [](const auto& one) { return !one.first.starts_with("/giftbox"); });
}

// Looks one way only: more than before is fine, less raises a Failure. The account must be
// remembered and still be in the store.
void Household::Compare(std::int64_t id) const {
  const auto& [was, moment, reached, wealth] = accounts_.at(id);
  const standin::Player now = ReadMessagePack<standin::Player>(BytesOf(*Books("player", id)));
  // What is there now, reckoned for the old moment: what has merely run out since then is not
  // taken for a loss.
  Reached present = ReachedAt(id, moment);
  for (const auto& [place, count] : reached) {
    if (present[place] < count)
      throw Failure(Format("{0} had {1} in {2}, and has {3}.",
                           {NumberText(id), NumberText(count), place, NumberText(present[place])}));
  }
  for (const standin::OwnedCard& card : was.cards) {
    if (std::ranges::count(now.cards, card.uqId, &standin::OwnedCard::uqId) == 0)
      throw Failure(Format("{0} has lost the card {1}.", {NumberText(id), card.uqId}));
  }
  if (daysAhead_ == 0) {
    Wealth all = WealthNow(id);
    for (const auto& [what, count] : wealth)
      if (all[what] < count)
        throw Failure(Format("{0} had or could take {1} {2}, and now {3}.",
                             {NumberText(id), NumberText(count), what, NumberText(all[what])}));
  }
  for (const standin::Purse::Holding& one : was.purse.Holdings()) {
    if (now.purse.Of(one.kind, one.id) < one.amount)
      throw Failure(Format("{0} has lost {1} {2}.", {NumberText(id), one.kind, one.id}));
  }
  // Counts over all decks together, so a card may move from one deck to another.
  const auto deckCards = [](const standin::Player& player) {
    return std::accumulate(player.decks.begin(), player.decks.end(), std::size_t{0},
                           [](std::size_t sum, const standin::OwnedDeck& deck) { return sum + deck.cardUqIds.size(); });
  };
  if (now.exp < was.exp || now.boxSlots < was.boxSlots || now.loginCount < was.loginCount ||
      deckCards(now) < deckCards(was))
    throw Failure(NumberText(id) + " has lost experience, room, days or cards in his decks.");
}

// --- What the people do

bool Household::IsShutOut() const {
  // Once the moved account is deleted, accounts_ no longer knows it, and the device is free to
  // begin anew. The steps ask this after ComeHome, which may have fetched the account back.
  const auto moved = movedAway_.find(device_);
  return moved != movedAway_.end() && accounts_.contains(moved->second);
}

// As whom he should be, with at least what he had. On a device that he has left he fetches the account back.
void Household::ComeHome() {
  if (IsShutOut()) {
    if (movedAway_[device_] != linked_) return;  // another service would bring him back
    FetchAccount();
  }
  // Set by Buy and Delete, which may leave with a fault still ordered and an answer outstanding.
  // Faults are cleared and the program restarted before anything is compared.
  if (std::exchange(isUnsure_, false)) {  // he may not know yet what he has
    player_.Game().World()->Order("clear");
    walker_.Restart(false);
  }
  walker_.GoHome();
  const auto id = static_cast<std::int64_t>(game::UserManager::Instance().User().UserId);
  // 0 on a device that has had no account yet or has lost it. Then any account will do, unless
  // another device is expected to hold it.
  std::int64_t& expected = players_[device_];
  // Who begins anew may come back to an account that he has left without moving it.
  const bool isElsewhere =
      std::ranges::any_of(players_, [&](const auto& other) { return other.first != device_ && other.second == id; });
  if (isElsewhere || (expected != 0 && id != expected))
    throw Failure(Format("On the {0} he was {1} and is now {2}.", {device_, NumberText(expected), NumberText(id)}));
  // Compared before it is remembered below; the other way round, the account would be held against
  // itself.
  if (accounts_.contains(id)) Compare(id);
  expected = id;
  movedAway_.erase(device_);
  DeleteFile(player_.Options().dataFolder + "/audited");  // that he is the same was seen here
  Audit(player_);
  Remember(id);
}

void Household::Buy() {
  ComeHome();
  if (IsShutOut()) return;
  // The first entry is empty: one purchase in seven goes without a fault.
  const std::string fault = FAULTS_OF_PAYING[Below(std::size(FAULTS_OF_PAYING))];
  if (!fault.empty()) player_.Game().World()->Order(fault);
  walker_.Go({"SHOP", "purchase_btn", "購 入 1"});
  // He leaves the purchase after 0 to 59 frames, and every other time without awaiting the
  // answers, so the next step may begin in the midst of it.
  player_.Pass(static_cast<int>(Below(60)));
  if (Below(2) == 0) walker_.AwaitAnswers();
  isUnsure_ = true;
}

void Household::TakeOtherDevice() {
  device_ = DEVICES[Below(std::size(DEVICES))];
  player_.TakeDevice(device_);
  player_.Game().World()->Order("clear");
  isUnsure_ = false;
  ComeHome();
}

void Household::FetchAccount() {
  walker_.Restart(false);
  walker_.Go({"データ引継ぎ", R"(:page "newDeviceConnectGoogle")", "?は い", "閉じる"});
  // Each device that had the account is set to 0 and marked as moved away, even this one if it was
  // among them; ComeHome takes the mark off the device on which he arrives.
  for (auto& [device, id] : players_) {
    if (id == linked_) movedAway_[device] = std::exchange(id, 0);
  }
  players_[device_] = linked_;
}

void Household::MoveAccount() {
  ComeHome();
  if (IsShutOut()) return;
  walker_.Go({"MENU", "データ引継ぎ", R"(:page "changeDeviceConnectGoogle")", "?は い", "?閉じる"});
  const std::int64_t id = players_[device_];
  // Whether the link was made is read from the servers' books and not from the screen. Without it
  // there is nothing to fetch, and linked_ stays as it was.
  if (!Contains(Books("document links", id).value_or(""), "googleid")) return;
  linked_ = id;
  // Draws until it is another device than the one he leaves.
  const std::string before = device_;
  while (device_ == before) device_ = DEVICES[Below(std::size(DEVICES))];
  player_.TakeDevice(device_);
  FetchAccount();
  ComeHome();
}

void Household::Delete() {
  ComeHome();
  if (IsShutOut()) return;
  if (Below(2) == 0) player_.Game().World()->Order("lose /auth/userdelete 4");
  walker_.Go({"MENU", ":wheel 512 900 -30", "アカウント削除", "上記に同意してアカウント削除する", "は い"});
  walker_.AwaitAnswers();
  isUnsure_ = true;
  std::int64_t& id = players_[device_];
  // The servers decide: Remember drops the account if it is gone from the store. If it is still
  // there, he keeps it, and his next visit finds it as it is remembered here.
  Remember(id);
  if (accounts_.contains(id)) return;
  if (linked_ == id) linked_ = 0;
  // This is a reference into players_, so the device is now free for a new account.
  id = 0;
}

void Household::Restart() {
  walker_.Restart(false);
}
void Household::Kill() {
  walker_.Restart(true);
}

void Household::SwitchOff() {
  player_.SwitchOff();
  // The same variant with which catalog_ was made. Wealth and places are reckoned from that
  // catalog, so the servers have to use it, too.
  player_.Game().World()->Order(std::string("use ") + VARIANT);
}

// On the servers alone: his program hears of it at its next start.
void Household::SpendDay() {
  ComeHome();
  if (IsShutOut()) return;
  standin::Store store(player_.Options().dataFolder + "/world/world.sqlite");
  standin::Store::Transaction day(store);
  standin::Call call(JsonNode::Object(), player_.Options().now(), store, catalog_, "");
  call.SetCaller(call.Get(players_[device_]));
  // The qualification is needed: within the class, the bare name would find this method.
  drive::SpendDay(call);
  call.Save();
  day.Commit();
  walker_.Restart(false);
}

void Household::Sleep() {
  ++today_;
  PutClock(daysAhead_);
}

// In the midst of what he does. What has ended meanwhile is settled with his next start, and brings nothing with the
// one after it.
void Household::GoAway() {
  constexpr int LEAST = 7, MOST = 120;  // days
  if (Below(2) == 0) SpendDay();
  if (Below(2) == 0) Kill();
  // 7 to 119 days, as Below(113) gives at most 112.
  today_ += LEAST + static_cast<int>(Below(MOST - LEAST));
  PutClock(daysAhead_);
  if (IsShutOut()) return;
  // Taken after PutClock, which has already brought him home at the new date and so settled what
  // ended. The start that follows may not add anything, neither a new kind nor a higher count.
  const Wealth before = WealthNow(players_[device_]);
  walker_.Restart(false);
  ComeHome();
  for (const auto& [what, count] : WealthNow(players_[device_]))
    if (const auto known = before.find(what); known == before.end() || known->second < count)
      throw Failure(Format("{0} has more {1} after a second start.", {NumberText(players_[device_]), what}));
}

// The clock is in milliseconds and the error in days: 30 days ahead takes off 2,592,000,000.
double Household::RightTime() const {
  return player_.Options().now() - daysAhead_ * DAY * 1000.0;
}

// A clock is put right while the program runs, or before it starts.
void Household::PutClock(int daysAhead) {
  // Set before ComeHome, because Compare and Remember go by it. On day 10 with a clock 30 days
  // behind, the offset is -20 days, or -1,728,000 seconds.
  daysAhead_ = daysAhead;
  player_.PutClock((today_ + daysAhead) * DAY);
  // Two times in three the program is switched off first; otherwise the clock jumps while it runs.
  if (Below(3) > 0) SwitchOff();
  ComeHome();
}
void Household::Mistime() {
  PutClock(WRONG_BY[Below(std::size(WRONG_BY))]);
}
void Household::Correct() {
  PutClock(0);
}

// Without faults, each gets what he has paid for. Nobody is troubled by what is another's.
void Household::Settle() {
  constexpr int STARTS = 3;
  player_.Game().World()->Order("clear");
  Correct();
  for (const char* device : DEVICES) {
    player_.TakeDevice(device_ = device);
    ComeHome();
    if (IsShutOut()) continue;
    for (int start = 0; start < STARTS; ++start) {
      walker_.Restart(false);
      // Asked only during the last of three starts: in the first two he may still be told of an
      // unfinished purchase. It refers to the loop's variable, so it is taken away again below.
      player_.watch = [&] {
        if (start == STARTS - 1 && game::MainSceneHelper::ExistedAlert() && Sight().Shows(UNFINISHED))
          throw Failure("He is told of purchases for ever.");
      };
      ComeHome();
      player_.watch = nullptr;
    }
    const std::int64_t id = players_[device_];
    // An account that has never paid has no such document; the empty object then gives no charges.
    // Every charge there is must be credited by now, after the three starts.
    const JsonNode books = JsonNode::Parse(Books("document payments", id).value_or("{}"));
    for (const JsonNode& charge : books["charges"].Items()) {
      if (charge["state"].Value() != "CREDITED")
        throw Failure(Format("{0} has paid, and never got it: {1}", {NumberText(id), charge.Write()}));
    }
  }
}

}  // namespace drive
