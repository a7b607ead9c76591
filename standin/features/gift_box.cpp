// The gift box. What does not fit into the card box comes here by itself (standin/gifts.h); a new player finds what
// world/gifts.json lists. A gift leaves it when it is received, sold, or its time is over.
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/rewards/rewards.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"

namespace standin {
namespace {

// In milliseconds, like the times it is added to.
constexpr double DAY = 86'400'000;

bool IsCard(const JsonNode& gift) {
  return gift["reward"]["reward_type"].Value() == "card" || gift["reward"]["reward_type"].Value() == "CARD";
}
std::string CardOf(const JsonNode& gift) {
  return std::string(gift["reward"]["card_id"].Value());
}
// An amount that is missing or can't be read counts as one copy.
int CopiesOf(const JsonNode& gift) {
  return TryReadNumber<int>(gift["reward"]["amount"].Value()).value_or(1);
}

// The box works on the call's "gifts" record, and building one already writes to it: the first
// time it fills the box, and each time it notes today among the days of visits. Those days decide
// when a gift is over, since EndOf works the end out from them instead of reading it off the gift.
// Waiting() and Received() hand out lists of their own, so a caller may take gifts away while
// going through one.
class GiftBox {
 public:
  explicit GiftBox(Call& call) : call_(call), record_(call.Document("gifts")) {
    if (!record_.Has("is_filled")) Fill();
    // Noted before the ends are asked for, so that today's visit already counts for a gift whose
    // time begins anew.
    record_.Set("days", WithNote(record_["days"], DayOf(call_.now)));
    // Days later than today, noted while the clock was ahead, are left out. EndOf needs the rest
    // ascending, for it passes over a day that isn't later than the last one it counted.
    for (const JsonMember& day : record_["days"].Members())
      if (const int visit = NotedDay(ReadNumber<double>(day.Key())); visit <= DayOf(call_.now))
        visits_.push_back(visit);
  }

  // Those whose time ends first come first.
  std::vector<JsonNode> Waiting() const {
    std::vector<JsonNode> gifts = Of("gifts");
    // A gift without an end sorts as 1e15 and so comes last. Gifts with the same end keep the
    // order in which they came.
    std::ranges::stable_sort(gifts, {}, [this](const JsonNode& gift) { return EndOf(gift).value_or(1e15); });
    return gifts;
  }
  std::vector<JsonNode> Received() const {
    std::vector<JsonNode> gifts = Of("received");
    // Receive adds at the back, so the reversed list begins with the latest.
    std::ranges::reverse(gifts);
    return gifts;
  }

  // The request counts from 1: range_from 11 with count 10 gives the indexes 10 to 19. A start
  // past the end gives an empty page, and total_count remains that of the whole list.
  JsonNode Page(const std::vector<JsonNode>& gifts) const {
    const auto from = static_cast<std::size_t>(std::max(call_.Int("range_from"), 1) - 1);
    const auto count = static_cast<std::size_t>(std::max(call_.Int("count"), 0));
    JsonNode page = JsonNode::Array();
    for (std::size_t i = from; i < std::min(gifts.size(), from + count); ++i) page.Add(JsonOf(gifts[i]));
    return JsonNode::Object({{"total_count", gifts.size()}, {"gift_box", page}});
  }

  JsonNode JsonOf(const JsonNode& gift) const {
    JsonNode json = Described(call_, gift["reward"]);
    json.Set("gift_id", gift["gift_id"]).Set("title", gift["text"]).Set("receive_time", gift["time"]);
    if (gift.Has("open_time")) json.Set("open_time", gift["open_time"]);
    // The end as EndOf reckons it, which may be later than the expire_time stored with the gift.
    if (const auto end = EndOf(gift)) json.Set("expire_time", *end);
    return json.Set("is_new", !gift.Has("seen"));
  }

  // Looks only among gifts that aren't over, so one that has run out is refused just like an
  // unknown id. Ask HasRunOut first where the two must be told apart.
  JsonNode Find(std::string_view id) const {
    for (const JsonNode& gift : Of("gifts"))
      if (gift["gift_id"].Value() == id) return gift;
    throw Refusal{APIStatus::ERRORS_RECEIVEGIFT_NOSUCHGIFTID};
  }

  // While he was looking at it.
  bool HasRunOut(std::string_view id) const {
    // Goes through the record itself, because Of() would already have left out the very gift that
    // is sought.
    return std::ranges::any_of(record_["gifts"].Items(),
                               [&](const JsonNode& gift) { return gift["gift_id"].Value() == id && IsOver(gift); });
  }

  // The caller must have asked HasRoomFor before, as nothing here checks it. The history gets a
  // clone with an end of its own, 30 days from now; its open_time makes EndOf count from the
  // receipt and not from the day the gift came.
  void Receive(const JsonNode& gift) {
    Take(gift);
    JsonNode received = record_["received"];
    received.Add(gift.Clone().Set("open_time", call_.now).Set("expire_time", call_.now + 30 * DAY).Set("seen", 1));
    Give(call_, gift["reward"]);
  }

  // Leaves no trace in the history, which is what selling and banking want. The new list is built
  // from the whole record, so gifts that are over stay in it.
  void Take(const JsonNode& gift) {
    JsonNode rest = JsonNode::Array();
    for (const JsonNode& other : record_["gifts"].Items())
      if (other["gift_id"].Value() != gift["gift_id"].Value()) rest.Add(other);
    record_.Set("gifts", rest);
  }

  // Setting the mark on a copy relies on the copied node standing for the one in the record; a
  // Clone() here would lose it.
  void Read() {
    for (JsonNode gift : Of("gifts")) gift.Set("seen", 1);
  }
  // A line for each card that has come here in place of the card box since he was last told.
  std::string TellOfKept() {
    std::string lines;
    // Taking the mark off is also the test for it, so a second call has nothing more to tell of
    // the same gift.
    for (JsonNode gift : Of("gifts"))
      if (gift.Remove("untold"))
        lines += Format("\n・{0}×{1}", {call_.catalog.Card(CardOf(gift)).Name, NumberText(CopiesOf(gift))});
    return lines;
  }
  bool HasNew() const {
    return std::ranges::any_of(Of("gifts"), [](const JsonNode& gift) { return !gift.Has("seen"); });
  }

  // Its time begins anew for who has been away for half of it. So he finds it, too, when the clock was behind on the
  // day on which it was given.
  std::optional<double> EndOf(const JsonNode& gift) const {
    if (!gift.Has("expire_time")) return std::nullopt;
    const double given = ReadNumber<double>(gift[gift.Has("open_time") ? "open_time" : "time"].Value());
    double end = ReadNumber<double>(gift["expire_time"].Value());
    // Whole days, rounded, taken from the stored end, so that every new beginning gives the same
    // length again.
    const std::int64_t length = std::llround((end - given) / DAY);
    int last = DayOf(given);
    for (const int visit : visits_) {
      if (visit <= last) continue;
      // Say a gift of 10 days came on day 100, and he looked in on days 102 and 107. The first
      // gap, 2 days, is too short; the second, 5 days, is half of 10, so the end becomes the
      // beginning of day 117. The last visit before the gap must have begun before the end: a gift
      // that was already over when he looked in doesn't come back after a later absence.
      if (2 * (visit - last) >= length && Beginning(last) < end)
        end = Beginning(visit) + static_cast<double>(length) * DAY;
      last = visit;
    }
    return end;
  }

 private:
  bool IsOver(const JsonNode& gift) const {
    // At the very moment of its end a gift is over; one without an end never is.
    return call_.now >= EndOf(gift).value_or(std::numeric_limits<double>::max());
  }

  // What is over is not shown, and stays: the clock may be ahead.
  std::vector<JsonNode> Of(std::string_view list) const {
    std::vector<JsonNode> gifts;
    for (const JsonNode& gift : record_[list].Items())
      if (!IsOver(gift)) gifts.push_back(gift);
    return gifts;
  }

  void Fill() {
    record_.Set("is_filled", 1).Set("received", JsonNode::Array());
    // Gifts may have been put here before the box was first filled, and they must not be lost.
    if (!record_.Has("gifts")) record_.Set("gifts", JsonNode::Array());
    for (const JsonNode& line : call_.catalog.Json("gifts.json").Items()) {
      const int times = TryReadNumber<int>(line["times"].Value()).value_or(1);
      for (int i = 0; i < times; ++i) {
        AddGift(call_, line["reward"], line["text"].Value());
        if (!line.Has("days")) continue;
        const std::vector<JsonNode> gifts = Of("gifts");
        // AddGift isn't told the days, so the end is set afterwards on the last gift of the list,
        // which must be the one just added. No visits are loaded yet at this point, so EndOf takes
        // the stored ends as they are.
        JsonNode(gifts.back()).Set("expire_time", call_.now + ReadNumber<double>(line["days"].Value()) * DAY);
      }
    }
  }

  Call& call_;
  JsonNode record_;
  std::vector<int> visits_;  // the days on which he has looked here
};

// What it is and how much, as the game itself says it.
std::string NameOf(const Call& call, const JsonNode& reward) {
  if (reward.Has("card_id"))
    return Format("{0}×{1}", {call.catalog.Card(reward["card_id"].Value()).Name, reward["amount"].Value()});
  // Only rewards without a card_id get this far, so the generator that the model asks for can do
  // with empty registries and a fixed draw.
  const MasterRegistries noCards;
  const CardGeneratorFacade generator(noCards, [] { return 0.0; });
  const auto item = ImmutableRewardModel(Described(call, reward), {generator, call.now}).Item;
  return item ? item->DetailName : std::string();
}

// The same things together, and no more lines than fit.
std::string ListOf(const Call& call, const std::vector<JsonNode>& rewards) {
  constexpr std::size_t LINES = 14;
  std::vector<JsonNode> kinds;
  std::map<std::string, std::int64_t> amounts;  // by their names
  // The name with the amount 0 serves as the key, so that 5 and 10 of one thing fall together and
  // are listed as 15.
  const auto kindOf = [&call](const JsonNode& reward) { return NameOf(call, reward.Clone().Set("amount", 0)); };
  for (const JsonNode& reward : rewards) {
    const std::string kind = kindOf(reward);
    // Asked before the sum below creates the entry. The list of kinds keeps the order of first
    // appearance, which the map, sorted by name, would lose.
    if (!amounts.contains(kind)) kinds.push_back(reward);
    amounts[kind] += TryReadNumber<std::int64_t>(reward["amount"].Value()).value_or(1);
  }
  std::string lines;
  for (std::size_t i = 0; i < std::min(kinds.size(), LINES); ++i) {
    // 14 kinds fill the 14 lines; of 15, the first 13 are named and the last line stands for the
    // other two.
    const bool isRest = i + 1 == LINES && kinds.size() > LINES;
    lines += "\n" + (isRest ? "他" : "・" + NameOf(call, kinds[i].Clone().Set("amount", amounts[kindOf(kinds[i])])));
  }
  return lines;
}

JsonNode ReceiveOne(Call& call) {
  GiftBox box(call);
  // Must come before Find, which would answer a gift that has run out with a refusal instead of
  // this message.
  if (box.HasRunOut(call.Text("gift_id")))
    return JsonNode::Object({{"title", "期限切れ"}, {"message", "このギフトの受取期限が過ぎました。"}});
  const JsonNode gift = box.Find(call.Text("gift_id"));
  if (!HasRoomFor(call, gift["reward"])) {
    const char* why =
        IsCard(gift) ? "駒箱の空きが足りないため、受け取れません。" : "これ以上は持てないため、受け取れません。";
    return JsonNode::Object({{"title", "ギフト受取"}, {"message", why}});
  }
  box.Receive(gift);
  // The amount is written in anew because NameOf prints a card's amount as it stands, and a
  // missing one would leave nothing after the ×.
  return call.Changes()
      .Set("title", "ギフト受取")
      .Set("message", NameOf(call, gift["reward"].Clone().Set("amount", CopiesOf(gift))) + "を\n受け取りました。");
}

// Which of the request's words a gift falls under.
bool IsOfKind(const Call& call, const JsonNode& gift, std::string_view kind) {
  // "card" means cards that aren't material, "reinforce_card" those that are. Any other word asks
  // for a gacha ticket.
  if (kind == "card") return IsCard(gift) && !call.catalog.IsMaterial(CardOf(gift));
  if (kind == "reinforce_card") return IsCard(gift) && call.catalog.IsMaterial(CardOf(gift));
  return gift["reward"].Has("gacha_ticket_id");
}

JsonNode ReceiveMany(Call& call) {
  GiftBox box(call);
  std::vector<JsonNode> received;
  bool lacksCardRoom = false, lacksPurseRoom = false;
  for (const JsonNode& gift : box.Waiting()) {
    // The count limits the gifts received, not those looked at; skipped ones don't use it up.
    // Since Waiting() is sorted by end, those that run out soonest are taken first.
    if (std::ssize(received) == call.Int("count")) break;
    if (call.Has("exclude") && IsOfKind(call, gift, call.Text("exclude"))) continue;
    if (call.Has("only") && !IsOfKind(call, gift, call.Text("only"))) continue;
    // Asked anew for each gift, as those received before it have used up room. A gift that doesn't
    // fit stays, and a later one may still fit.
    if (!HasRoomFor(call, gift["reward"])) {  // nobody takes a part
      (IsCard(gift) ? lacksCardRoom : lacksPurseRoom) = true;
      continue;
    }
    box.Receive(gift);
    received.push_back(gift["reward"]);
  }
  JsonNode answer = call.Changes().Set("title", "一括受取");
  if (!received.empty())
    answer.Set("message", NumberText(received.size()) + "件のギフトを受け取りました。\n" + ListOf(call, received));
  if (received.empty() && !lacksCardRoom && !lacksPurseRoom)
    answer.Set("message", "受け取れるギフトはありませんでした。");
  if (lacksPurseRoom) answer.Set("error_message", "これ以上は持てないため、\n受け取れないギフトがありました。");
  // Set last, so when both kinds of room are lacking, this message is the one that remains.
  if (lacksCardRoom) answer.Set("error_message", "駒箱の空きが足りないため、\n受け取れないギフトがありました。");
  return answer;
}

JsonNode SendToBank(Call& call) {
  GiftBox box(call);
  std::map<std::string, int> counts;
  int sent = 0, kept = 0;
  for (const JsonNode& gift : box.Waiting()) {
    // Once the count is reached, the rest are passed over without being counted as kept, so they
    // cause no message about a full bank.
    if (!IsCard(gift) || sent == call.Int("count")) continue;
    // The bank is changed only after the loop, so the copies already set aside must be added here:
    // after a gift of 3, one of 2 more of the same card is asked about as 5.
    if (!BankHasRoomFor(call.Me(), CardOf(gift), counts[CardOf(gift)] + CopiesOf(gift))) {
      ++kept;
      continue;
    }
    counts[CardOf(gift)] += CopiesOf(gift);
    box.Take(gift);
    ++sent;
  }
  JsonNode entries = JsonNode::Array();
  // One change per card, however many gifts held it. The lookup above leaves a zero for a card of
  // which nothing was accepted; those are skipped.
  for (const auto& [cardId, count] : counts)
    if (count > 0) entries.Add(ChangeBank(call.Me(), cardId, count, APIStatus::ERRORS_DEPOSITCARD_REACHLIMITCOUNT));
  JsonNode answer = call.Changes().Set("card_bank", entries).Set("title", "一括受取");
  if (sent > 0) answer.Set("message", NumberText(sent) + "件の駒を駒バンクへ預けました。");
  if (sent + kept == 0) answer.Set("message", "預けられる駒はありませんでした。");
  if (kept > 0) answer.Set("error_message", "駒バンクに預けられる上限に達しているため、\n預けられない駒がありました。");
  return answer;
}

JsonNode CardsForSale(Call& call) {
  const GiftBox box(call);
  JsonNode cards = JsonNode::Array();
  for (const JsonNode& gift : box.Waiting())
    if (IsCard(gift) && static_cast<int>(cards.Count()) < call.Int("count")) cards.Add(box.JsonOf(gift));
  return JsonNode::Object({{"gift_box", cards}});
}

JsonNode SellGifts(Call& call) {
  GiftBox box(call);
  int sold = 0;
  for (const std::string& id : call.Texts("gift_id")) {
    // An id named twice is refused the second time, because the gift has left the box by then.
    const JsonNode gift = box.Find(id);
    if (!IsCard(gift)) throw Refusal{APIStatus::ERRORS_RECEIVEGIFT_NOSUCHGIFTID};
    SellCards(call, CardOf(gift), CopiesOf(gift));
    box.Take(gift);
    // Copies are counted, not gifts: selling a gift of 3 and one of 2 gives 5.
    sold += CopiesOf(gift);
  }
  return call.Changes().Set("card_count", sold);
}

}  // namespace

JsonNode GiftBoxInfo(Call& call) {
  const GiftBox box(call);
  const std::vector<JsonNode> gifts = box.Waiting();
  JsonNode info = JsonNode::Object({{"badge", gifts.size()}, {"is_new", box.HasNew() ? 1 : 0}});
  // The first in Waiting() ends soonest. If even that one has no end, none of them has, and the
  // field is left out.
  const std::optional<double> end = gifts.empty() ? std::nullopt : box.EndOf(gifts.front());
  if (end) info.Set("closest_gift_expire_time", *end);
  return info;
}

// Gifts are matched by their text alone, so another waiting gift with the same text counts as
// well. Building the box fills it if need be, so a new player's gifts are already there to be
// found.
bool HasFirstGifts(Call& call) {
  const std::vector<JsonNode> waiting = GiftBox(call).Waiting();
  return std::ranges::any_of(call.catalog.Json("gifts.json").Items(), [&](const JsonNode& first) {
    return std::ranges::any_of(waiting,
                               [&](const JsonNode& gift) { return gift["text"].Value() == first["text"].Value(); });
  });
}

// Asking clears the marks, so what is returned must go into the info now; the next call won't
// bring it again.
void TellOfKeptCards(Call& call, JsonNode& info) {
  const std::string cards = GiftBox(call).TellOfKept();
  if (cards.empty()) return;
  const std::string text = "駒箱がいっぱいだったため、次の駒を\nギフトBOXでお預かりしています。\n" + cards;
  AddMessages(info, JsonNode::Array({JsonNode::Object({{"title", "ギフトBOX"}, {"text", text}})}));
}

void AddGiftBoxRoutes(Routes& routes) {
  routes["/giftbox/list"] = {[](Call& call) {
    const GiftBox box(call);
    return box.Page(box.Waiting());
  }};
  routes["/giftbox/histlist"] = {[](Call& call) {
    const GiftBox box(call);
    return box.Page(box.Received());
  }};
  // Listing the gifts leaves them new; it is this request that marks them as seen.
  routes["/giftbox/check"] = {[](Call& call) {
    GiftBox(call).Read();
    return JsonNode();
  }};
  routes["/giftbox/receive"] = {ReceiveOne};
  routes["/giftbox/receiveall"] = {ReceiveMany};
  routes["/giftbox/sendcardbank"] = {SendToBank};
  routes["/giftbox/cardlist"] = {CardsForSale};
  routes["/giftbox/salecard"] = {SellGifts};
}

}  // namespace standin
