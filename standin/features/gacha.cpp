// The gachas of world/gachas.json: their list, their draws, and the small games before some of them.
//
// The document "gachas" keeps, by gacha and term, how often the player has drawn it and whatever else lasts between two
// requests. A free draw that he has won lies beside them, under "free", and waits for him: no term takes it.
#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "game/base/numbers/chance.h"
#include "game/definitions/app/json_lists.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gacha_odds.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/terms.h"

namespace standin {
namespace {

// The value of firstPlayStatus at which the gacha "start" is on offer, and the only one.
constexpr int START_GACHA = 9;  // of the first play

std::string TextOf(const JsonNode& node, std::string_view key) {
  return std::string(node[key].Value());
}

// The member of an object, which is made when it is missing.
JsonNode Part(JsonNode parent, std::string_view key) {
  // The member is shared with its parent, so what is written to the result lands in the document.
  if (!parent.Has(key)) parent.Set(key, JsonNode::Object());
  return parent[key];
}

std::string NewToken(Call& call) {
  JsonNode all = call.Document("gachas");
  // The running number alone makes each token of a player different, even if the random part comes
  // twice. The fifth might be "t5-483920".
  const int count = NumberOf(all, "tokens") + 1;
  all.Set("tokens", count);
  return "t" + NumberText(count) + "-" + NumberText(MathUtils::RandomNumber(100'000, 999'999));
}

// One gacha, and what is known of it and the player.
struct Drawn {
  // Made anew for each request. Making one may already write to the player's document, as it
  // begins a new term or a new day.
  Call& call;
  const JsonNode gacha;  // with its times
  // A handle into the document "gachas", not a copy. The functions below take a const Drawn and
  // still write, by copying the handle: JsonNode(drawn.state).Set(...) changes what is stored.
  JsonNode state;

  Drawn(Call& of, const std::string& id) : call(of), gacha(Held(of, FindGacha(of.catalog, id))) {
    if (!gacha) throw Refusal{APIStatus::ERRORS_GACHA_NOSUCHGACHA};
    // The key holds the term, so a gacha that returns starts with fresh counts, while what was
    // left in the old term stays under its own key.
    state = Part(of.Document("gachas"), InEdition(gacha, id));
    // Some sheets begin with cells that are open. Later sheets have "cells" as an empty object,
    // which counts as present, so these are given only to the first sheet of a term.
    if (!state.Has("cells")) {
      for (const JsonNode& cell : gacha["bingo"]["begun"].Items()) Part(state, "cells").Set(cell.Value(), 1);
    }
    const int today = DayOf(call.now);
    // The day's count is reset when the gacha is first looked at on another day. "total" and
    // "tens" go on through the whole term.
    if (NotedDay(NumberOf<double>(state, "day")) != today) state.Set("day", today).Set("today", 0);
  }

  // A missing time is -1: as an opening it has always passed, and as an end IsHeld takes it for
  // none.
  double Time(std::string_view key) const { return TryReadNumber<double>(gacha[key].Value()).value_or(-1); }
  bool IsLocked() const { return Time("from_time") > call.now; }
  // The end itself is outside: at to_time exactly, the gacha is over.
  bool IsHeld() const { return !IsLocked() && (Time("to_time") < 0 || call.now < Time("to_time")); }
  // He has paid for cards that he may still draw again.
  bool IsChoosing() const { return state.Has("choice"); }
  // What is owed can still be drawn after the term, and costs nothing.
  bool IsOwed() const { return IsFree() || IsChoosing(); }

  bool TakesTicketsAlone() const { return gacha["ticket"]["mode"].Value() == "1"; }
  // To this player, now: then his list shows it, and he can draw it.
  bool IsOffered() const {
    const Player& me = call.Me();
    // The gacha of the first play depends on that status alone, not on times.
    if (TextOf(gacha, "gacha_id") == "start") return me.firstPlayStatus == START_GACHA;
    // One that takes nothing but tickets is shown only to whoever has one, even during its term.
    if (TakesTicketsAlone() && me.purse.Of("gacha_ticket", gacha["ticket"]["id"].Value()) == 0) return false;
    return IsHeld() || IsOwed();
  }

  // The request that draws it, and no other does: that of what pays for it, unless it has one of its own.
  std::string Route() const {
    // A "route" of its own goes first. Else "premium" is drawn by "vc", "bonusgold" by "gold", and
    // other types by a request of their own name.
    const std::string type = TextOf(gacha, "type");
    return gacha.Has("route") ? TextOf(gacha, "route") : type == "premium" ? "vc" : type == "bonusgold" ? "gold" : type;
  }

  bool IsFree() const { return call.Document("gachas")["free"].Has(TextOf(gacha, "gacha_id")); }
  // Kept by the gacha's id without its term, beside the states of the terms.
  void SetFree(bool isFree) const {
    JsonNode free = Part(call.Document("gachas"), "free");
    if (isFree)
      free.Set(TextOf(gacha, "gacha_id"), true);
    else
      free.Remove(TextOf(gacha, "gacha_id"));
  }

  // With a price of 5 and no sales, one draw costs 5 and ten cost 50. The day's sale touches only
  // the single draw, "sale_price" only the ten. Any number but 1 is priced as ten.
  int Price(int times) const {
    if (IsFree()) return 0;
    if (times == 1) return NumberOf(gacha, "day_sale_price", NumberOf(gacha, "price"));
    return NumberOf(gacha, "sale_price", 10 * NumberOf(gacha, "price"));
  }

  std::vector<std::string> Picked() const {
    // The choice is the id of a card or of a group. If it leads to no cards, as before anything is
    // chosen, the first card or else the first group stands in; GachaJson shows the same one as
    // selected.
    const std::vector<std::string> picked = PickableCards(gacha, TextOf(state, "picked"));
    if (!picked.empty()) return picked;
    return PickableCards(gacha,
                         gacha.Has("pick_up") ? gacha["pick_up"][0].Value() : gacha["pick_up_groups"][0]["id"].Value());
  }
};

// --- What is told of a gacha

JsonNode CardIn(std::string_view id) {
  return JsonNode::Object({{"card_id", id}, {"level", 1}, {"skill1_level", 1}, {"skill2_level", 1}});
}

JsonNode CardsIn(const JsonNode& ids) {
  JsonNode cards = JsonNode::Array();
  // The place is read before the card is added, so it counts from 1. SelectPickUp gets this number
  // back.
  for (const JsonNode& id : ids.Items()) cards.Add(CardIn(id.Value()).Set("ps_sort", cards.Count() + 1));
  return cards;
}

double FirstHad(Call& call, std::string_view ticketId) {
  const JsonNode first = call.Document("first tickets")[ticketId];
  // Without a note the ticket counts as had since he joined. A note that lies after the present
  // time is cut to now.
  return first ? std::min(ReadNumber<double>(first.Value()), call.now) : call.Me().joinTime;
}

JsonNode TicketJson(Call& call, const std::string& id) {
  JsonNode ticket = call.catalog.Item("gacha_ticket", id);
  const JsonNode known = Held(call, call.catalog.Json("gachas.json")["tickets"][id]);
  // The members from gachas.json are set over those of the item, so they win where both have one.
  for (const JsonMember& member : known.Members()) ticket.Set(member.Key(), member.value);
  return ticket.Set("gacha_ticket", call.Me().purse.Of("gacha_ticket", id)).Set("first_get_time", FirstHad(call, id));
}

double BagUpOf(const Drawn& drawn) {
  // Until a draw of ten has raised it, the chance is the one from which the rule starts.
  return TryReadNumber<double>(drawn.state["up"].Value())
      .value_or(ReadNumber<double>(drawn.gacha["bag_up"]["from"].Value()));
}

// Without a draw; with one, the cell that it opens.
JsonNode BingoJson(const Drawn& drawn, int opened = -1, bool isBingo = false) {
  // The catalog's sheet is cloned, because this player's state is written into it.
  JsonNode sheet = drawn.gacha["bingo"].Clone();
  JsonNode got = JsonNode::Array();
  // The cell that opens now is still told as closed and named apart. With 0 and 4 open and 8
  // opening, the layout is 1,0,0,0,1,0,0,0,0 and the location 8.
  for (int cell = 0; cell < 9; ++cell) got.Add(cell != opened && drawn.state["cells"].Has(NumberText(cell)) ? 1 : 0);
  // The state counts finished sheets from 0, the client sees the current one from 1.
  sheet.Set("got_layout", got).Set("sheet_no", NumberOf(drawn.state, "sheet") + 1);
  return opened < 0 ? sheet : sheet.Set("got_location", opened).Set("is_bingo", isBingo);
}

void TellGame(const Drawn& drawn, JsonNode& gacha) {
  const std::string name = TextOf(drawn.gacha, "game");
  const JsonNode& state = drawn.state;
  constexpr int TRIES = 3;
  // Draws that are still owed go before the game: only when none is left can it be played again.
  gacha.Set(name + "_status", NumberOf(state, "spins") > 0 ? "gacha" : name == "costimergacha" ? "timer" : "mash");
  gacha.Set(name + "_token", TextOf(state, "token")).Set(name + "_is_progress", state.Has("playing") ? 1 : 0);
  // No "retries" means that no try has ended in this round, so all three are left.
  gacha.Set(name + "_retry_cnt", NumberOf(state, "retries", TRIES)).Set(name + "_remain_cnt", NumberOf(state, "spins"));
}

JsonNode GachaJson(const Drawn& drawn) {
  const JsonNode& state = drawn.state;
  // The entry is cloned, stripped of the rules by which the server draws, and then filled with
  // what the client shows. Below, the rules are read from drawn.gacha, since the clone has lost
  // them.
  JsonNode gacha = drawn.gacha.Clone();
  const std::string id = TextOf(gacha, "gacha_id");
  for (const char* key : {"chances", "eleventh", "has_materials", "elements", "ticket", "pick_up", "pick_up_groups",
                          "bingo", "redraws", "game", "answer", "thing", "deck", "bag_up", "circular", "route"})
    gacha.Remove(key);
  gacha.Set("desc_url", drawn.call.catalog.Host() + "/pages/gacha_" + id);
  gacha.Set("today_times", NumberOf(state, "today"));
  // The client counts down to the opening of whatever has such a time.
  if (!gacha.Remove("announced"))
    gacha.Remove("from_time");
  else if (!drawn.IsLocked())
    gacha.Set("from_time", -1);
  if (drawn.gacha.Has("chara_view_list")) gacha.Set("chara_view_list", CardsIn(drawn.gacha["chara_view_list"]));
  if (const JsonNode& ticket = drawn.gacha["ticket"])
    gacha.Set("gacha_ticket",
              TicketJson(drawn.call, TextOf(ticket, "id")).Set("use_gacha_ticket", ticket["mode"].Clone()));
  if (const JsonNode& cards = drawn.gacha["pick_up"]) {
    const JsonNode list = CardsIn(cards);
    // Stays 1 when nothing fitting is chosen, like the fallback in Picked.
    int chosen = 1;
    for (const JsonNode& card : list.Items()) {
      if (card["card_id"].Value() == state["picked"].Value()) chosen = NumberOf(card, "ps_sort");
    }
    gacha.Set("ps_chara_list", list).Set("ps_chara_selected", chosen);
  }
  if (const JsonNode& groups = drawn.gacha["pick_up_groups"]) {
    JsonNode list = JsonNode::Array();
    for (const JsonNode& group : groups.Items())
      list.Add(JsonNode::Object({{"ps_grouping_id", group["id"].Clone()},
                                 {"ps_grouping_name", group["name"].Clone()},
                                 {"ps_group_chara_list", CardsIn(group["cards"])}}));
    gacha.Set("ps_group_list", list);
    gacha.Set("ps_group_selected", state.Has("picked") ? state["picked"].Clone() : groups[0]["id"].Clone());
  }
  if (drawn.gacha.Has("bingo")) gacha.Set("bingo", BingoJson(drawn));
  if (const JsonNode& rule = drawn.gacha["bag_up"])
    gacha.Set("bag_up", BagUpOf(drawn)).Set("bag_up_type", rule["type"].Clone());
  // The client gets the place within the round: with a round of 5, after seven draws of ten it is
  // 2.
  if (const JsonNode& rule = drawn.gacha["circular"])
    gacha.Set("circular_confirm_n", rule["every"].Clone())
        .Set("circular_confirm_type", rule["type"].Clone())
        .Set("circular_times", NumberOf(state, "tens") % NumberOf(rule, "every"));
  if (drawn.gacha.Has("game")) TellGame(drawn, gacha);
  // An owed draw is shown as free, just as Price or Choice treats it.
  if (drawn.IsOwed()) gacha.Set("price", 0).Remove("sale_price");
  // The term is over but the draw still waits, so an end that has passed is not sent.
  if (drawn.IsOwed() && !drawn.IsHeld()) gacha.Remove("to_time");
  if (drawn.IsChoosing()) gacha.Set("cpchoice_remain_times", NumberOf(state, "redraws"));
  return gacha;
}

std::string Hash(Call& call) {
  // After four changes this is "h4". It is read from the counter at this moment, so Touch must
  // come before it in the same request if the answer is to carry the new value.
  return "h" + NumberText(NumberOf(call.Document("gachas"), "changes"));
}

void Touch(Call& call) {  // what the list says has changed
  JsonNode all = call.Document("gachas");
  all.Set("changes", NumberOf(all, "changes") + 1);
}

JsonNode CoinsJson(Call& call) {
  JsonNode coins = JsonNode::Array();
  for (const JsonMember& coin : call.catalog.Json("items.json")["event_coin"].Members()) {
    JsonNode told = Held(call, coin.value);
    told.Set("event_coin_id", coin.Key()).Set("event_coin", call.Me().purse.Of("event_coin", coin.Key()));
    // For a coin without an end the client gets -1 instead of a missing member.
    if (!told.Has("to_time")) told.Set("to_time", -1);
    coins.Add(told);
  }
  return coins;
}

// Those that can be used, and those that cannot yet. When a kind came last, its list is new to him.
JsonNode TicketList(Call& call) {
  // One for each list; "latest" is the greatest time at which he first had one of its kinds, or 0
  // for an empty list.
  struct {
    JsonNode tickets = JsonNode::Array();
    double latest = 0;
  } opened, closed;
  for (const JsonMember& known : call.catalog.Json("gachas.json")["tickets"].Members()) {
    // Kinds that he has used up are left out, and do not count for the latest time either.
    if (call.Me().purse.Of("gacha_ticket", known.Key()) == 0) continue;
    JsonNode ticket = TicketJson(call, std::string(known.Key()));
    const bool isOpen = ReadNumber<double>(ticket["open_from_time"].Value()) <= call.now;
    if (!isOpen) ticket.Set("target_gacha_id", "");  // which is not there yet
    auto& list = isOpen ? opened : closed;
    list.tickets.Add(ticket);
    list.latest = std::max(list.latest, FirstHad(call, known.Key()));
  }
  const auto json = [](const auto& list) {
    return JsonNode::Object({{"latest_time", list.latest}, {"gacha_ticket", list.tickets}});
  };
  return JsonNode::Object({{"opened", json(opened)}, {"closed", json(closed)}});
}

JsonNode List(Call& call) {
  JsonNode gachas = JsonNode::Array();
  for (const JsonNode& gacha : call.catalog.Json("gachas.json")["gachas"].Items()) {
    // Making the object also turns the day's count over, so the times that the list tells are
    // those of today.
    const Drawn drawn(call, TextOf(gacha, "gacha_id"));
    // One that is announced is shown before it opens, though it cannot be drawn yet: Asked demands
    // that it is offered.
    if (drawn.IsOffered() || (drawn.IsLocked() && gacha.Has("announced"))) gachas.Add(GachaJson(drawn));
  }
  const JsonNode tickets = TicketList(call);
  JsonNode answer = JsonNode::Object({{"gacha", gachas},
                                      {"event_coin", CoinsJson(call)},
                                      {"opened_gacha_ticket_first_get_latest_time", tickets["opened"]["latest_time"]},
                                      {"closed_gacha_ticket_first_get_latest_time", tickets["closed"]["latest_time"]},
                                      {"gacha_list_hash", Hash(call)}});
  AddPaidItems(call, answer);
  return answer;
}

// --- Drawing

using CardIds = std::vector<std::string>;  // an empty one is the thing that is no card

CardIds DrawCards(const Drawn& drawn, int times) {
  const CardIds picked = drawn.Picked();
  // The rule speaks of draws of ten. With a round of 3, the third brings "tens" to 3, and 3 % 3 is
  // 0. Count must have run before, or the round would end one draw late. Without the rule round is
  // 0, and the test before the modulo avoids a division by zero.
  const int round = NumberOf(drawn.gacha["circular"], "every");
  const bool endsRound = round > 0 && NumberOf(drawn.state, "tens") % round == 0;  // this draw is counted already
  GachaOdds odds(drawn.call.catalog, drawn.gacha, picked),
      last(drawn.call.catalog, drawn.gacha, picked, endsRound ? "s" : drawn.gacha["eleventh"].Value());
  // Raises the chances of both tables, but only for a draw of ten; a single one keeps the plain
  // odds.
  if (const JsonNode& rule = drawn.gacha["bag_up"]; rule && times == 10) {
    for (GachaOdds* raised : {&odds, &last}) raised->Raise(BagUpKind(rule).least, BagUpOf(drawn));
  }
  CardIds ids;
  for (int i = 0; i < times; ++i) ids.push_back(odds.Draw());
  // Ten bring eleven cards. The last comes from its own table: that of "eleventh", or "s" when it
  // ends a round.
  if (times == 10) ids.push_back(last.Draw());
  return ids;
}

JsonNode ThingJson(const Drawn& drawn) {
  return drawn.gacha["thing"].Clone().Set("card_type", "box");
}

// The player gets them, and is told each in its order. What the box cannot hold is a gift. However they were drawn,
// they count here: not those that he has sent back.
JsonNode GiveCards(const Drawn& drawn, const CardIds& ids) {
  Player& me = drawn.call.Me();
  // Things that are no cards are taken off. Nothing is counted when cards are merely offered,
  // because only this function counts.
  CountMission(drawn.call, "draw", std::ssize(ids) - std::ranges::count(ids, ""));
  JsonNode told = JsonNode::Array();
  for (const std::string& id : ids) {
    if (id.empty()) {
      told.Add(ThingJson(drawn));
      continue;
    }
    // Asked before the card is added, as the player's state from before it is meant.
    const bool isFirst = std::ranges::count(me.knownCardIds, id) == 0;
    if (me.HasRoomFor(drawn.call.catalog, id)) {
      told.Add(me.AddCard(drawn.call.catalog, id, 1, drawn.call.now).Json().Set("is_first_get", isFirst));
    } else {
      // Without room the card is told only by its kind, as there is no owned card yet whose data
      // could be given.
      KeepCard(drawn.call, JsonNode::Object({{"reward_type", "CARD"}, {"card_id", id}}));
      told.Add(CardIn(id).Set("is_gift_box", true));
    }
  }
  return told;
}

void Count(const Drawn& drawn, int times) {
  JsonNode state = drawn.state;
  const int today = NumberOf(state, "today") + times, limit = NumberOf(drawn.gacha, "limit_per_day", -1);
  // Refused before anything is counted. With a limit of 10 and one draw made today, a draw of ten
  // would give 11 and is refused; -1 means no limit.
  if (limit >= 0 && today > limit) throw Refusal{APIStatus::ERRORS_GACHA_OVERLIMITPERDAY};
  // A draw of ten counts as ten here, though it brings eleven cards.
  state.Set("today", today).Set("total", NumberOf(state, "total") + times);
  if (times == 10) state.Set("tens", NumberOf(state, "tens") + 1);
  Touch(drawn.call);
}

// What is the same for the answers of all draws.
JsonNode Finish(const Drawn& drawn, const JsonNode& cards) {
  return drawn.call.Changes()
      .Set("card", cards)
      .Set("gacha_list_hash", Hash(drawn.call))
      .Set("exec_times", drawn.gacha.Has("exec_times") ? NumberOf(drawn.state, "total") : -1)
      .Set("mixing_item", drawn.call.catalog.Json("gachas.json")["mixing_item"].Clone());
}

// Of which of the plate's two buttons the request is.
int TimesOf(const Drawn& drawn) {
  const int times = drawn.call.Int("times");
  // The plate can lack either button, and a request for a missing one is refused like any other
  // number.
  if ((times != 1 && times != 10) || drawn.gacha.Has(times == 1 ? "disable_single" : "disable_eleven"))
    throw Refusal{APIStatus::ERRORS_GACHA_INVALIDTYPE};
  return times;
}

// The draw of ten raises a chance for the next one.
void RaiseBag(const Drawn& drawn, JsonNode& answer) {
  const JsonNode& rule = drawn.gacha["bag_up"];
  if (!rule) return;
  const auto number = [&](std::string_view key) { return ReadNumber<double>(rule[key].Value()); };
  // This draw has used the old value already, so the raise helps only the next. From 2 by steps of
  // 0.5 up to 3, the answers tell 2 to 2.5, then 2.5 to 3 with "bag_up_max", and after that
  // nothing.
  const double before = BagUpOf(drawn);
  const double after = std::min(before + number("step"), number("to"));
  if (after <= before) return;
  JsonNode(drawn.state).Set("up", after);
  answer.Set("bag_up", JsonNode::Object({{"bag_up_before", before},
                                         {"bag_up_after", after},
                                         {"bag_up_type", rule["type"].Clone()},
                                         {"bag_up_max", after >= number("to")}}));
}

// Opens a cell of the sheet and gives what is in it. A line ends the sheet.
JsonNode OpenCell(const Drawn& drawn) {
  JsonNode cells = Part(drawn.state, "cells");
  // Only closed cells take part, so each draw opens a new one. The list cannot become empty by
  // drawing: nine open cells contain a line, and a line ends the sheet in the same call.
  std::vector<int> closed;
  for (int cell = 0; cell < 9; ++cell) {
    if (!cells.Has(NumberText(cell))) closed.push_back(cell);
  }
  const int opened = closed[static_cast<size_t>(MathUtils::RandomNumber(0, static_cast<int>(closed.size()) - 1))];
  cells.Set(NumberText(opened), 1);
  // The three rows, the three columns and the two diagonals, with the cells counted from 0 row by
  // row.
  constexpr int lines[8][3] = {{0, 1, 2}, {3, 4, 5}, {6, 7, 8}, {0, 3, 6}, {1, 4, 7}, {2, 5, 8}, {0, 4, 8}, {2, 4, 6}};
  // The new cell is in "cells" already, so with 0 and 4 open, opening 8 completes {0, 4, 8}.
  const bool isBingo = std::ranges::any_of(lines, [&](const auto& line) {
    return std::ranges::all_of(line, [&](int cell) { return cells.Has(NumberText(cell)); });
  });
  const JsonNode& sheet = drawn.gacha["bingo"];
  // A cell may hold a plain value instead of a reward; then there is nothing to give.
  if (const JsonNode& reward = sheet["sheet_layout"][static_cast<size_t>(opened)]; reward.IsContainer())
    Give(drawn.call, reward);
  for (const JsonNode& reward : sheet["bingo_reward"].Items()) {
    if (isBingo) Give(drawn.call, reward);
  }
  // Told before the sheet is ended below, since BingoJson reads the cells and the sheet's number
  // from the state.
  const JsonNode told = BingoJson(drawn, opened, isBingo);
  if (isBingo) JsonNode(drawn.state).Set("cells", JsonNode::Object()).Set("sheet", NumberOf(drawn.state, "sheet") + 1);
  return told;
}

JsonNode Draw(const Drawn& drawn, int times) {
  // Counting comes first, because DrawCards reads "tens" to see whether this draw ends a round,
  // and because it can refuse for the day's limit before any card is drawn.
  Count(drawn, times);
  const JsonNode cards = GiveCards(drawn, DrawCards(drawn, times));
  // The cell's rewards are given before Finish asks the call for its changes.
  const JsonNode bingo = drawn.gacha.Has("bingo") ? OpenCell(drawn) : JsonNode();
  JsonNode answer = Finish(drawn, cards);
  if (bingo) answer.Set("bingo", bingo);
  // Last, so that the cards above are drawn with the chance that the list had shown.
  if (times == 10) RaiseBag(drawn, answer);
  return answer;
}

JsonNode Gold(const Drawn& drawn) {
  const int times = TimesOf(drawn);
  drawn.call.Me().purse.Pay("gold", drawn.Price(times), "", APIStatus::ERRORS_GACHA_SHORTGOLD);
  return Draw(drawn, times);
}

// A free draw that he has won is used up.
void PayStars(const Drawn& drawn, int times) {
  // The price must be taken while the free draw is still noted: then it is 0. Only after that is
  // the note removed, and whoever grants another free draw must do so later than this.
  drawn.call.Me().purse.Pay("vc", drawn.Price(times), "", APIStatus::ERRORS_GACHA_SHORTAGEVC);
  drawn.SetFree(false);
}

JsonNode Stars(const Drawn& drawn) {
  Call& call = drawn.call;
  const int times = TimesOf(drawn);
  if (call.Has("gacha_ticket_id") || drawn.TakesTicketsAlone()) {
    const JsonNode& accepted = drawn.gacha["ticket"];
    const std::string ticket = call.Text("gacha_ticket_id");
    // An odd mode pays for one draw, an even one for ten: mode 1 with ten draws is refused, and so
    // is mode 2 with one.
    const bool paysForOne = NumberOf(accepted, "mode") % 2 == 1;
    if (ticket != accepted["id"].Value() || paysForOne != (times == 1))
      throw Refusal{APIStatus::ERRORS_GACHA_TICKETIDWRONG};
    // One ticket pays for the whole request, whether it brings one card or eleven.
    call.Me().purse.Pay("gacha_ticket", 1, ticket, APIStatus::ERRORS_GACHA_SHORTAGETICKET);
  } else {
    // The client says what it believes to pay. If the price has changed since it read the list,
    // the draw is refused instead of costing something else.
    if (call.Int("vc_count") != drawn.Price(times)) throw Refusal{APIStatus::ERRORS_GACHA_VCCOUNTWRONG};
    PayStars(drawn, times);
  }
  return Draw(drawn, times);
}

JsonNode Coins(const Drawn& drawn) {
  const int times = TimesOf(drawn);
  const std::string coin = drawn.call.Text("event_coin_id");
  // The coin must be this gacha's own, or another kind could pay for it.
  if (coin != drawn.gacha["event_coin_id"].Value()) throw Refusal{APIStatus::ERRORS_GACHA_INVALIDTYPE};
  drawn.call.Me().purse.Pay("event_coin", drawn.Price(times), coin, APIStatus::ERRORS_GACHA_SHORTEVENTCOIN);
  return Draw(drawn, times);
}

// The deck's leader is the prize; the others come with it.
JsonNode Deck(const Drawn& drawn) {
  const std::string deckId = TextOf(drawn.gacha, "deck");
  const auto& decks = drawn.call.catalog.Table("trial_decks.txt");
  const auto deck = std::ranges::find_if(decks, [&](const auto& row) { return row.at(0) == deckId; });
  // Looked up before paying, so a deck that the table lacks costs nothing.
  if (deck == decks.end()) throw Refusal{APIStatus::ERRORS_GACHA_EXPIRED};
  PayStars(drawn, 1);
  Count(drawn, 1);
  // The cards of a row begin at its third column, with the leader first.
  const JsonNode cards = GiveCards(drawn, CardIds(deck->begin() + 2, deck->end()));
  // Starts at 1 to leave the leader unmarked. The copied node is shared, so the mark lands in the
  // list.
  for (size_t i = 1; i < cards.Count(); ++i) JsonNode(cards[i]).Set("output_type", "deck");
  return Finish(drawn, cards).Set("deck_image", deckId);
}

JsonNode Summer(const Drawn& drawn) {
  PayStars(drawn, 10);
  // The answer is judged on the server, and a right one brings its five star pieces besides the
  // cards.
  const bool isRight = drawn.call.Int("answer") == NumberOf(drawn.gacha, "answer");
  if (isRight) Give(drawn.call, "VC", 5);
  const JsonNode message =
      JsonNode::Object({{"title", isRight ? "正解！" : "残念…"},
                        {"text", isRight ? "星のかけらを5個プレゼントしました。" : "またチャレンジしてください。"}});
  return Draw(drawn, 10).Set("one_more_time", isRight).Set("message", JsonNode::Array({message}));
}

// The cell that opens says whether another draw is free.
JsonNode OneMore(const Drawn& drawn) {
  const int times = TimesOf(drawn);
  PayStars(drawn, times);
  // "sheet" is shared with the answer, so the message that is set on it below is sent too.
  JsonNode answer = Draw(drawn, times), sheet = answer["bingo"];
  // Read from the cell that has just opened: anything but "0" grants another draw.
  const bool isGranted = sheet["sheet_layout"][static_cast<size_t>(NumberOf(sheet, "got_location"))].Value() != "0";
  // After PayStars, which has removed the old note. So a free draw can win the next free one.
  if (isGranted) drawn.SetFree(true);
  sheet.Set("message", JsonNode::Array({JsonNode::Object(
                           {{"title", "マスボーナス"}, {"text", isGranted ? "もう一回！" : "また次回！"}})}));
  return answer.Set("one_more_time", isGranted).Set("next_s_confirm_type", isGranted ? 1 : 0);
}

// --- Cards that the player may draw again before he keeps them

JsonNode Unowned(const Drawn& drawn, const CardIds& ids, const std::string& token) {
  const Player& me = drawn.call.Me();
  JsonNode cards = JsonNode::Array();
  for (const std::string& id : ids) {
    // These cards are not his yet: instead of an owned card's data each carries the token with
    // which he can keep them all.
    cards.Add(
        id.empty()
            ? ThingJson(drawn)
            : CardIn(id).Set("card_token", token).Set("is_first_get", std::ranges::count(me.knownCardIds, id) == 0));
  }
  return cards;
}

JsonNode Offer(const Drawn& drawn, const CardIds& ids) {
  JsonNode state = drawn.state;
  const std::string token = NewToken(drawn.call);
  // Replaces an offer that was there before, so the token of the older cards is no longer found.
  // From here on IsChoosing is true.
  state.Set("choice", JsonNode::Object({{"token", token}, {"cards", ArrayOfTexts(ids)}}));
  return Finish(drawn, Unowned(drawn, ids, token)).Set("card_token", token);
}

// The cards of a token that a gacha of that route has given. A request that comes a second time, because its answer was
// lost, is answered as the first one was.
JsonNode Keep(Call& call, std::string_view route, const std::function<void(JsonNode& answer)>& more = nullptr) {
  const std::string token = call.Text("card_token");
  JsonNode all = call.Document("gachas");
  // Only the last answer is stored; it is given back as it was, without giving the cards again.
  if (all.Has("kept") && all["kept"]["token"].Value() == token) return all["kept"]["answer"];
  // All terms are searched, not just the current one, because an offer outlives the term in which
  // it was made.
  for (const JsonMember& member : all.Members()) {
    JsonNode state = member.value;  // of a term that may be over by now
    // The document also holds plain numbers such as "tokens", and objects without a choice such as
    // "free"; both are passed over.
    if (!state.IsContainer() || !state.Has("choice") || state["choice"]["token"].Value() != token) continue;
    // The part of the key before '@' is the gacha's id. Without one, find gives npos and the whole
    // key is taken.
    const Drawn drawn(call, std::string(member.Key().substr(0, member.Key().find('@'))));
    // A token of another kind of gacha is refused like an unknown one.
    if (drawn.Route() != route) break;
    const CardIds ids = TextsOfArray(state["choice"]["cards"]);
    // The ids have been copied out by now. With the choice gone, this token can bring the cards
    // only this once.
    state.Remove("choice");
    Touch(call);
    JsonNode answer = Finish(drawn, GiveCards(drawn, ids));
    if (more) more(answer);
    // Stored after "more" has added its part, so a repeated request gets that as well. The clone
    // keeps the stored answer apart from the one that is sent.
    all.Set("kept", JsonNode::Object({{"token", token}, {"answer", answer.Clone()}}));
    return answer;
  }
  throw Refusal{APIStatus::ERRORS_GACHA_FAILTOKENDECRYPT};
}

JsonNode StartChoice(const Drawn& drawn) {
  // Costs nothing and is not counted. He can ask again as long as the gacha is offered, and each
  // offer replaces the last.
  return Offer(drawn, DrawCards(drawn, 1));
}

JsonNode StartFixed(Call& call) {
  // Keeping the card ends the first play. As that sets another status, "start" is no longer on
  // offer afterwards.
  return Keep(call, "choice", [&](JsonNode& answer) { FinishFirstPlay(call, answer); });
}

// The first cards are paid; those that replace them are free. The last ones are kept at once.
JsonNode Choice(const Drawn& drawn) {
  constexpr int CARDS = 10;
  JsonNode state = drawn.state;
  // An open choice means that these cards were paid with the first draw.
  if (!drawn.IsChoosing()) PayStars(drawn, CARDS);
  // With three redraws, the paid draw leaves 3 and the next ones 2, 1 and 0: four draws in all, of
  // which the fourth is kept.
  const int rest = drawn.IsChoosing() ? NumberOf(state, "redraws") - 1 : NumberOf(drawn.gacha, "redraws");
  state.Set("redraws", rest);
  // Each redraw counts as one draw, also for the day's limit, though ten and the eleventh are
  // drawn.
  Count(drawn, 1);
  const CardIds ids = DrawCards(drawn, CARDS);
  if (rest > 0) return Offer(drawn, ids).Set("remain_times", rest);
  // Nothing is left to replace them with, so the offer before this one is dropped and the new
  // cards go straight to the player.
  state.Remove("choice");
  return Finish(drawn, GiveCards(drawn, ids)).Set("remain_times", 0);
}

JsonNode ChoiceFixed(Call& call) {
  return Keep(call, "cpchoice");
}

// --- Bingo and favourites

JsonNode BingoStatus(Call& call) {
  const Drawn drawn(call, call.Text("gacha_id"));
  if (!drawn.gacha.Has("bingo")) throw Refusal{APIStatus::ERRORS_GACHA_NOTSUPPORTBINGO};
  return BingoJson(drawn);
}

JsonNode SelectPickUp(Call& call) {
  const Drawn drawn(call, call.Text("gacha_id"));
  const int no = call.Int("ps_chara", 0);
  const JsonNode& cards = drawn.gacha["pick_up"];
  std::string picked = call.Text("ps_group", "");
  // The card's place counts from 1. With 0 or a place outside the list, the group's id that was
  // read above is used.
  if (1 <= no && no <= static_cast<int>(cards.Count())) picked = cards[static_cast<size_t>(no - 1)].Value();
  // Only a choice that leads to cards is stored, so a bad request leaves the old one.
  if (PickableCards(drawn.gacha, picked).empty()) throw Refusal{APIStatus::ERRORS_GACHA_NOTHINGTOCHOICE};
  JsonNode(drawn.state).Set("picked", picked);
  return {};
}

// --- Small games. How well one is played decides how many draws follow, which are free but for the first

struct Verdict {
  // All the draws that follow, with the paid one among them.
  int spins;
  std::string words;
  bool isJust = false;
};

Verdict JudgeTime(Call& call, int milliseconds) {
  // Too early and too late are the same: 9 ms off give five draws, 10 to 99 four, 100 to 499
  // three, and more than that two.
  const int off = std::abs(milliseconds - NumberOf(StaticSettings(call), "timer_gacha_time"));
  if (off < 10) return {5, "大罪級の集中力！", true};
  if (off < 100) return {4, "聖騎士長も驚く腕前！"};
  if (off < 500) return {3, "金剛のような精神力！"};
  return {2, "まだまだ修行が足りないな"};
}

Verdict JudgeTaps(Call&, int count) {
  constexpr int TAPS_FOR_A_DRAW = 30;  // with a mouse, too, all five can be had
  // 29 taps give one draw, 30 give two, and 120 or more give the full five.
  return {std::min(5, 1 + count / TAPS_FOR_A_DRAW), NumberText(count) + "回"};
}

struct GameRules {
  // "name" begins both the paths and the members of the answers; "measured" is the member of the
  // request that holds how he played.
  std::string gachaId, name, measured;
  Verdict (*judge)(Call& call, int measured);
};
const GameRules WATCH{"watch", "costimergacha", "time", JudgeTime}, TAPS{"taps", "summermashgacha", "cnt", JudgeTaps};

JsonNode StartGame(Call& call, const GameRules& rules) {
  const Drawn drawn(call, rules.gachaId);
  JsonNode state = drawn.state;
  // Each end hands out a token, and the next start must bring the latest one. While draws are
  // still owed, no new game can begin.
  if (call.Text("token", "") != state["token"].Value() || NumberOf(state, "spins") > 0)
    throw Refusal{APIStatus::ERRORS_GACHA_FAILTOKENDECRYPT};
  const int tries = NumberOf(state, "tries") + 1;
  // Dropping the old result makes EndGame measure again instead of repeating it.
  state.Set("tries", tries).Set("playing", true).Remove("result");
  Touch(call);
  return JsonNode::Object({{"try_cnt", tries}});
}

void FixGame(const Drawn& drawn) {
  JsonNode state = drawn.state;
  // The result becomes the draws that are owed. The tries are forgotten, so that the next round
  // has all three again. A result must be there: both callers see to that.
  state.Set("spins", NumberOf(state, "result"));
  for (const char* key : {"playing", "result", "retries", "tries"}) state.Remove(key);
  Touch(drawn.call);
}

JsonNode EndGame(Call& call, const GameRules& rules) {
  const Drawn drawn(call, rules.gachaId);
  JsonNode state = drawn.state;
  if (!state.Has("playing")) throw Refusal{APIStatus::ERRORS_GACHA_FAILTOKENDECRYPT};
  // One who was interrupted sees the result that he had.
  const bool isKnown = state.Has("result");
  // The measure is stored, and a request that comes again is judged by it, whatever it says this
  // time. Negative values count as 0.
  if (!isKnown) state.Set("measured", std::max(0, call.Int(rules.measured)));
  const Verdict verdict = rules.judge(call, NumberOf(state, "measured"));
  // Three tries leave 2, 1 and 0. A repeated request does not use up another.
  const int retries = isKnown ? NumberOf(state, "retries") : NumberOf(state, "retries", 3) - 1;
  const std::string token = NewToken(call);
  state.Set("result", verdict.spins).Set("retries", retries).Set("token", token);
  // After the last try there is nothing to decide, so its result is fixed without a request for
  // it.
  if (retries == 0) FixGame(drawn);
  const std::string text = verdict.words + "\n1回分の料金で\nガチャを" + NumberText(verdict.spins) + "回引けます！";
  return JsonNode::Object({{"is_last", retries == 0 ? 1 : 0},
                           {"token", token},
                           {rules.name + "_retry_cnt", retries},
                           {"popup_text", verdict.words},
                           {"is_just", verdict.isJust ? 1 : 0},
                           {"message", JsonNode::Array({JsonNode::Object({{"title", "結果発表"}, {"text", text}})})}});
}

JsonNode Spin(const Drawn& drawn) {
  const int spins = NumberOf(drawn.state, "spins");
  if (spins == 0) throw Refusal{APIStatus::ERRORS_GACHA_INVALIDTYPE};
  // The price is 0 for all but the first, through the note that the draw before has left.
  PayStars(drawn, 1);
  // With three draws, the first is paid and notes a free one, the second uses that and notes
  // another, and the third uses it and notes none.
  drawn.SetFree(spins > 1);
  JsonNode(drawn.state).Set("spins", spins - 1);
  return Draw(drawn, 1).Set("one_more_time", spins > 1).Set(TextOf(drawn.gacha, "game") + "_remain_cnt", spins - 1);
}

// --- Every request that draws names a gacha, which must be of its kind and on offer

constexpr std::pair<std::string_view, JsonNode (*)(const Drawn& drawn)> DRAWS[] = {
    {"gold", Gold},
    {"vc", Stars},
    {"eventcoin", Coins},
    {"cp8thgachaspin", Coins},
    {"deck", Deck},
    {"summervacation", Summer},
    {"gwbingo", OneMore},
    {"choice", StartChoice},
    {"cpchoice", Choice},
    {"costimergachaspin", Spin},
    {"summermashgachaspin", Spin},
};

Drawn Asked(Call& call, std::string_view route) {
  Drawn drawn(call, call.Text("gacha_id"));
  // The type of payment is checked first, so that no handler draws a gacha whose price it does not
  // know how to take.
  if (drawn.Route() != route) throw Refusal{APIStatus::ERRORS_GACHA_INVALIDTYPE};
  if (!drawn.IsOffered()) throw Refusal{APIStatus::ERRORS_GACHA_EXPIRED};
  return drawn;
}

// For requests that change nothing here but still get an answer.
JsonNode Nothing(Call&) {
  return {};
}

}  // namespace

void AddGachaRoutes(Routes& routes) {
  routes["/gacha/list"] = {List};
  routes["/gacha/ticketlist"] = {TicketList};
  // Each handler copies its route and function from the table, and all share the same check in
  // Asked.
  for (const auto& [route, draw] : DRAWS)
    routes["/gacha/" + std::string(route)] = {[route, draw](Call& call) { return draw(Asked(call, route)); }};
  routes["/gacha/choicefixed"] = {StartFixed};
  routes["/gacha/cpchoicefixed"] = {ChoiceFixed};
  routes["/gacha/bingostatus"] = {BingoStatus};
  routes["/gacha/gwbingostatus"] = {BingoStatus};
  routes["/gacha/selectps"] = {SelectPickUp};
  routes["/gacha/movieend"] = {Nothing};
  routes["/gacha/pickupdetail"] = {Nothing};
  // Each handler keeps its own copy of the rules. For the first they give
  // "/gacha/costimergachastart", and the same with "end" and "fix".
  for (const GameRules& rules : {WATCH, TAPS}) {
    const std::string path = "/gacha/" + rules.name;
    routes[path + "start"] = {[rules](Call& call) { return StartGame(call, rules); }};
    routes[path + "end"] = {[rules](Call& call) { return EndGame(call, rules); }};
    routes[path + "fix"] = {[rules](Call& call) {
      // He takes the result that he has instead of trying again.
      const Drawn drawn(call, rules.gachaId);
      if (drawn.state.Has("result")) FixGame(drawn);  // else it is fixed already
      return JsonNode();
    }};
  }
}

}  // namespace standin
