// The board of missions that runs, as world/panel_missions.json describes it. Opening a tab pays what was reached
// there; when the board is taken down, the rest comes as gifts.
#include <algorithm>
#include <functional>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/terms.h"

namespace standin {
namespace {

// Joins the board on offer with the caller's record of it, which has three parts: "seen" for tabs
// opened, "visited" for links followed and "paid" for rewards given. Progress is not stored here
// but worked out from the mission counts at each request, so a mission is in progress, reached or
// paid according to those counts and "paid" alone.
class PanelBoard {
 public:
  explicit PanelBoard(Call& call)
      : call_(call),
        offer_(Held(call, call.catalog.Json("panel_missions.json"))),
        record_(call.Document("panel " + InEdition(offer_, offer_["panel_id"].Value()))) {}

  // The constructor does not check this, so whoever needs a running board must ask here first.
  bool Runs() const { return offer_.Has("panel_id") && IsOpen(offer_, call_.now); }
  // Counting starts on the day of this time, which the client also gets as info_update_time.
  double Begin() const { return ReadNumber<double>(offer_["info_update_time"].Value()); }
  double End() const { return ReadNumber<double>(offer_["to_time"].Value()); }

  JsonNode Info() const {
    int badge = 0;
    bool isNew = false;
    for (const JsonNode& tab : offer_["tab_list"].Items()) {
      // A closed tab adds neither to the badge nor to the news, though Json() still lists it.
      if (!IsOpen(tab, call_.now)) continue;
      badge += Badge(tab);
      isNew = isNew || !Has("seen", tab, "");
    }
    return JsonNode::Object({{"panel_id", offer_["panel_id"]},
                             {"info_update_time", offer_["info_update_time"]},
                             {"is_new", isNew ? 1 : 0},
                             {"badge", badge}});
  }

  JsonNode Json() const {
    JsonNode json = offer_.Clone(), tabs = JsonNode::Array();
    for (const JsonNode& tab : offer_["tab_list"].Items()) tabs.Add(JsonOf(tab));
    return json.Set("tab_list", tabs);
  }

  // Refuses a tab that is unknown or closed. Opening it again pays only what has been reached
  // since.
  JsonNode Open(std::string_view tabId) {
    const JsonNode tab = Find(tabId);
    JsonNode paid = JsonNode::Array();
    const bool isComplete = Pay(tab, [&](const JsonNode& mission) {
      Give(call_, mission["reward"]);
      // The reward for the whole tab comes through this same callback; only what has an id is
      // listed.
      if (mission.Has("id")) paid.Add(mission["id"]);
    });
    Note("seen", tab, "");
    return call_.Changes().Set("clear_mission_id_list", paid).Set("clear_complete_mission", isComplete ? 1 : 0);
  }

  // Asks neither whether the board runs nor whether a tab is open, so tabs that have closed are
  // paid too. What Open() has paid is marked in the record and is not sent again.
  void SendRest() {
    const std::string text = "「" + std::string(offer_["name"].Value()) + "」で達成した報酬です。";
    for (const JsonNode& tab : offer_["tab_list"].Items())
      Pay(tab, [&](const JsonNode& mission) { AddGift(call_, mission["reward"], text); });
  }

  // A page outside: the browser in which he reads it does not say who he is.
  JsonNode Follow(std::string_view tabId, std::string_view missionId) {
    const JsonNode tab = Find(tabId);
    for (const JsonNode& mission : tab["mission_list"].Items()) {
      if (mission["id"].Value() != missionId || !mission["link"].Value().starts_with("link_to:")) continue;
      // This makes the mission count as reached, whatever its clear_cnt; the reward waits until
      // the tab is opened.
      Note("visited", tab, missionId);
      CountMission(call_, mission["deed"].Value());
      return JsonNode::Object({{"clear_mission", 1}});
    }
    throw Refusal{APIStatus::PARAMETER_INVALID};
  }

 private:
  // An empty id stands for the tab itself, as in "seen"; under "paid", the id "complete" is taken
  // by the reward for the whole tab, so no mission may bear it.
  static std::string KeyOf(const JsonNode& tab, std::string_view id) {
    return std::string(tab["tab_id"].Value()) + "/" + std::string(id);
  }
  void Note(std::string_view part, const JsonNode& tab, std::string_view id) {
    if (!record_.Has(part)) record_.Set(part, JsonNode::Object());
    // The temporary shares its node with the record, so this writes into it; Pay() relies on that
    // when it counts right after noting.
    JsonNode(record_[part]).Set(KeyOf(tab, id), 1);
  }
  bool Has(std::string_view part, const JsonNode& tab, std::string_view id) const {
    return record_[part].Has(KeyOf(tab, id));
  }

  // What was reached there and not paid yet; true when that completes the tab.
  bool Pay(const JsonNode& tab, const std::function<void(const JsonNode& mission)>& give) {
    for (const JsonNode& mission : tab["mission_list"].Items()) {
      if (!IsReached(tab, mission)) continue;
      give(mission);
      Note("paid", tab, mission["id"].Value());
    }
    // Counted after the loop, so that missions paid just now are included: with 7 of 9 paid before
    // and 2 paid here, 9 < 9 is false and the tab is complete. The second test keeps its reward
    // from being given twice.
    if (PaidOf(tab) < std::ssize(tab["mission_list"].Items()) || Has("paid", tab, "complete")) return false;
    give(tab["complete_mission"]);
    Note("paid", tab, "complete");
    return true;
  }

  JsonNode Find(std::string_view tabId) const {
    for (const JsonNode& tab : offer_["tab_list"].Items())
      if (tab["tab_id"].Value() == tabId && IsOpen(tab, call_.now)) return tab;
    throw Refusal{APIStatus::ERRORS_PANELMISSION_OUTOFSCHEDULE};
  }

  // Capped at what is needed: with a clear_cnt of 3, five deeds show as 3. Only deeds from the
  // board's first day to its last are asked for.
  std::int64_t CountFor(const JsonNode& tab, const JsonNode& mission) const {
    const auto needed = ReadNumber<std::int64_t>(mission["clear_cnt"].Value());
    if (Has("visited", tab, mission["id"].Value())) return needed;
    return std::min(needed, CountOf(call_, mission["deed"].Value(), DayOf(Begin()), DayOf(End())));
  }
  bool IsReached(const JsonNode& tab, const JsonNode& mission) const {
    return !Has("paid", tab, mission["id"].Value()) &&
           CountFor(tab, mission) >= ReadNumber<std::int64_t>(mission["clear_cnt"].Value());
  }
  std::int64_t PaidOf(const JsonNode& tab) const {
    return std::ranges::count_if(tab["mission_list"].Items(),
                                 [&](const JsonNode& mission) { return Has("paid", tab, mission["id"].Value()); });
  }
  // Reached but not yet paid, so opening the tab brings this to zero.
  int Badge(const JsonNode& tab) const {
    return static_cast<int>(std::ranges::count_if(tab["mission_list"].Items(),
                                                  [&](const JsonNode& mission) { return IsReached(tab, mission); }));
  }

  JsonNode JsonOf(const JsonNode& tab) const {
    JsonNode json = tab.Clone(), missions = JsonNode::Array();
    for (const JsonNode& mission : tab["mission_list"].Items()) {
      const bool isPaid = Has("paid", tab, mission["id"].Value());
      missions.Add(WithWay(mission)
                       .Set("reward", Described(call_, mission["reward"]))
                       .Set("cnt", CountFor(tab, mission))
                       .Set("status", isPaid                    ? "complete"
                                      : IsReached(tab, mission) ? "achieve"
                                                                : "progress"));
    }
    JsonNode complete = tab["complete_mission"].Clone();
    complete.Set("reward", Described(call_, complete["reward"]))
        .Set("clear_cnt", missions.Count())
        .Set("cnt", PaidOf(tab) + Badge(tab))
        .Set("status", Has("paid", tab, "complete") ? "complete" : "progress");
    return json.Set("mission_list", missions)
        .Set("complete_mission", complete)
        .Set("badge", Badge(tab))
        .Set("is_new", Has("seen", tab, "") ? 0 : 1);
  }

  Call& call_;
  // Must stay declared before record_, whose name is made from it in the constructor.
  const JsonNode offer_;
  JsonNode record_;
};

// For the routes, which refuse when no board runs. The board refers to the call and must not
// outlive it.
PanelBoard AskedFor(Call& call) {
  PanelBoard board(call);
  if (!board.Runs()) throw Refusal{APIStatus::ERRORS_PANELMISSION_OUTOFSCHEDULE};
  return board;
}

}  // namespace

JsonNode PanelMissionInfo(Call& call) {
  const PanelBoard board(call);
  return board.Runs() ? board.Info() : JsonNode();
}

// Zero means that no board runs now.
double EndOfPanelBoard(Call& call) {
  const PanelBoard board(call);
  return board.Runs() ? board.End() : 0;
}

void SendRestOfPanelBoard(Call& call) {
  PanelBoard(call).SendRest();
}

void AddPanelMissionRoutes(Routes& routes) {
  routes["/panelmission/list"] = {[](Call& call) { return AskedFor(call).Json(); }};
  routes["/panelmission/opentab"] = {[](Call& call) { return AskedFor(call).Open(call.Text("tab_id")); }};
  routes["/panelmission/link"] = {
      [](Call& call) { return AskedFor(call).Follow(call.Text("tab_id"), call.Text("id")); }};
}

}  // namespace standin
