/*
 * Keeps a flat list of holdings, one for each pair of kind and id, and a pair without one counts
 * as zero. Gain and Pay change the amount together with the running totals gained and paid, so
 * that the amount stays the difference of the two. TellChanges compares two purses for an answer.
 */
#include "standin/purse.h"

#include <algorithm>
#include <stdexcept>

#include "standin/catalog.h"
#include "standin/refusal.h"

namespace standin {
namespace {

// A template, so that it gives a changeable iterator for At and a constant one for the questions.
template <class Holdings>
auto Find(Holdings& holdings, std::string_view kind, std::string_view id) {
  return std::ranges::find_if(holdings, [&](const auto& one) { return one.kind == kind && one.id == id; });
}

// Of a kind that answers tell as a list: its name there is that of the count's key.
void TellItem(const Purse::Holding& now, std::int64_t before, const Catalog& catalog, JsonNode& list) {
  JsonNode item = catalog.Item(now.kind, now.id);
  if (now.kind == "event_coin") {
    item.Set("event_coin_before", before).Set("event_coin_after", now.amount);
  } else if (now.kind == "gacha_ticket") {
    item.Set("gacha_ticket", now.amount);
  } else {
    item.Set("count", now.amount).Set("count_before", before).Set("count_after", now.amount);
    // Told for an increase alone.
    if (now.amount > before) item.Set("amount", now.amount - before);
  }
  list.Add(item);
}

}  // namespace

std::int64_t Purse::Of(std::string_view kind, std::string_view id) const {
  const auto holding = Find(holdings_, kind, id);
  return holding == holdings_.end() ? 0 : holding->amount;
}

std::int64_t Purse::GainedOf(std::string_view kind, std::string_view id) const {
  const auto holding = Find(holdings_, kind, id);
  return holding == holdings_.end() ? 0 : holding->gained;
}

// Makes an empty holding if there is none. The reference holds until another holding is added.
Purse::Holding& Purse::At(std::string_view kind, std::string_view id) {
  const auto holding = Find(holdings_, kind, id);
  return holding != holdings_.end() ? *holding : holdings_.emplace_back(std::string(kind), std::string(id));
}

void Purse::Gain(std::string_view kind, std::int64_t amount, std::string_view id) {
  if (amount < 0) throw std::invalid_argument("A purse gains less than nothing.");
  if (amount == 0) return;
  Holding& holding = At(kind, id);
  // At 999,999,990 a gain of 20 adds 9. The rest is dropped and is not counted as gained either.
  const std::int64_t fitting = std::min(amount, std::max<std::int64_t>(MOST - holding.amount, 0));
  holding.amount += fitting;
  holding.gained += fitting;
}

bool Purse::HasRoomFor(std::string_view kind, std::int64_t amount, std::string_view id) const {
  // Subtracting from the limit avoids a sum that could overflow.
  return amount <= MOST - Of(kind, id);
}

void Purse::Pay(std::string_view kind, std::int64_t amount, std::string_view id, APIStatus ifShort) {
  // Checked before anything changes; a negative amount is refused too.
  if (amount < 0 || Of(kind, id) < amount) throw Refusal{ifShort};
  if (amount == 0) return;
  Holding& holding = At(kind, id);
  holding.amount -= amount;
  holding.paid += amount;
  // The bought part may not exceed the whole. With 100 "vc", 30 of them bought, paying 80 leaves
  // 20, so 10 bought ones are paid too. That inner payment is of another kind and goes no deeper.
  if (kind == "vc" && Of(BOUGHT) > holding.amount) Pay(BOUGHT, Of(BOUGHT) - Of("vc"), "", ifShort);
}

void Purse::TellChanges(const Purse& before, const Catalog& catalog, JsonNode& answer) const {
  for (const Holding& now : holdings_) {
    const std::int64_t was = before.Of(now.kind, now.id);
    if (was == now.amount) continue;
    if (std::ranges::count(PLAIN_KINDS, now.kind) > 0) {
      answer.Set(now.kind + "_before", was).Set(now.kind + "_after", now.amount);
    } else if (!now.id.empty()) {
      // Goes on with the list already in the answer, so several items of a kind end up together.
      // Kinds that are neither plain nor have an id, such as BOUGHT, are not told.
      JsonNode list = answer.Has(now.kind) ? answer[now.kind] : JsonNode::Array();
      TellItem(now, was, catalog, list);
      answer.Set(now.kind, list);
    }
  }
}

}  // namespace standin
