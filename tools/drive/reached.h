// What a player reads of all that has its day or its term: his days in a row, missions, seasons and gifts. Whoever
// looks for clocks that take something from him compares it.
#pragma once

#include <map>
#include <string>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/cups.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/numbers.h"
#include "standin/settling.h"

namespace drive {

using Reached = std::map<std::string, int>;  // by where it stands

inline void CollectReached(const engine::JsonNode& node, const std::string& place, Reached& found) {
  if (node["term"].Value() == "reward") return;  // of an ended mission: it may have come as a gift
  for (const char* key : {"cnt", "continuous_login_count", "increase_login_count", "total_count", "class_point",
                          "point", "win_cnt", "bo1_game_win_cnt", "highest_royal_elo_rating"})
    if (const auto count = engine::TryReadNumber<int>(node[key].Value())) found[place + "/" + key] = *count;
  for (std::size_t i = 0; i < node.Items().size(); ++i)
    CollectReached(node[i], place + "/" + engine::NumberText(i), found);
  for (const engine::JsonMember& member : node.Members())
    if (!member.Key().ends_with("_result"))  // which is told once
      CollectReached(member.value, place + "/" + std::string(member.Key()), found);
}

// As it would be answered at that moment. The world does not notice it.
inline Reached ReachedBy(std::int64_t playerId, double now, standin::Store& store, const standin::Catalog& catalog) {
  const standin::Routes routes = standin::AllRoutes(catalog);
  const standin::Store::Transaction unseen(store);
  Reached found;
  for (const char* path :
       {"/member/loginbonus", "/mission/list", "/panelmission/list", "/classmatch/info", "/cup/info", "/skarvel/info",
        "/royalbattle/info", "/battle/vsplayer", "/custombattle/info", "/giftbox/list"}) {
    standin::Call call(engine::JsonNode::Parse(R"({"range_from": "1", "count": "0"})"), now, store, catalog, "");
    call.SetCaller(*call.Find(playerId));
    SettleEnded(call);
    CollectReached(routes.at(path).answer(call), path, found);
  }
  return found;
}

// All that is his: what he has, what lies among his gifts for good, and what he has reached and may take.
using Wealth = std::map<std::string, std::int64_t>;  // by "vc", "card c67"

inline void AddReward(const engine::JsonNode& reward, Wealth& all) {
  std::string what = engine::ToLower(reward["reward_type"].Value());
  for (const engine::JsonMember& member : reward.Members())
    if (member.Key() == what + "_id" || member.Key() == "box_id") what += " " + std::string(member.value.Value());
  all[what] += standin::NumberOf<std::int64_t>(reward, "amount", 1);
}

inline void AddWaiting(const engine::JsonNode& node, Wealth& all) {
  if (node["status"].Value() == "achieve") AddReward(node["reward"], all);
  for (const engine::JsonNode& item : node.Items()) AddWaiting(item, all);
  for (const engine::JsonMember& member : node.Members()) AddWaiting(member.value, all);
}

inline Wealth WealthOf(std::int64_t playerId, double now, standin::Store& store, const standin::Catalog& catalog) {
  const standin::Routes routes = standin::AllRoutes(catalog);
  const standin::Store::Transaction unseen(store);
  standin::Call call(engine::JsonNode::Parse(R"({"range_from": "1", "count": "100000"})"), now, store, catalog, "");
  call.SetCaller(*call.Find(playerId));
  SettleEnded(call);
  SettleReached(call);
  Wealth all;
  for (const standin::Purse::Holding& one : call.Me().purse.Holdings())
    all[one.kind + (one.id.empty() ? "" : " " + one.id)] += one.amount;
  for (const standin::OwnedCard& card : call.Me().cards) ++all["card " + card.cardId];
  const engine::JsonNode gifts = routes.at("/giftbox/list").answer(call);
  for (const engine::JsonNode& gift : gifts["gift_box"].Items())
    if (!gift.Has("expire_time")) AddReward(gift, all);
  for (const char* path : {"/mission/list", "/panelmission/list", "/guide/list"})
    AddWaiting(routes.at(path).answer(call), all);
  return all;
}

// What he does on a day: a victory in each mode, and something for his missions.
inline void SpendDay(standin::Call& call) {
  engine::JsonNode answer = engine::JsonNode::Object();
  for (const char* type : {"CM", "CP", "L1"}) {
    RecordRankedBattle(call, type, 1, true, answer);
    RecordCupBattle(call, type, true, answer);
    RecordChampionshipBattle(call, type, 1, true, answer);
  }
  RecordRoyalSeries(call,
                    {.mode = "BO1", .hasWon = true, .isDecidedByGames = true, .games = {}, .opponentRating = 1500});
  for (const char* deed : {"win", "battle", "online_win", "online_battle", "draw", "power_up"})
    CountMission(call, deed);
}

}  // namespace drive
