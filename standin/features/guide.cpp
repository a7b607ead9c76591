// The beginner's guide of world/guide.json: how far the player has come with its tasks, and what they bring.
#include "engine/base/number_text.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/quests.h"

namespace standin {
namespace {

// Numbers counted from 1, as SetFlag takes them. The first flag holds the digit of the last guide
// completed, the second becomes '1' with the completion of guide 1.
constexpr int GUIDE_PROGRESS = 32, REVERSE_COIN_LESSON = 57;  // flags of the tutorials

// {"1-3": true}: whose reward has been received; panel 0 stands for the whole guide. Pages that were opened from here
// are noted as "1-3 seen", and the highest level that a card of his has ever had as "level".
JsonNode Progress(Call& call) {
  return call.Document("guide");
}

std::string KeyOf(int guideNo, int panelNo) {
  return NumberText(guideNo) + "-" + NumberText(panelNo);
}

const JsonNode& Guides(const Call& call) {
  return call.catalog.Json("guide.json");
}

// A box without cards gives 0, so the end iterator is never read.
int HighestLevel(const Player& me) {
  const auto highest = std::ranges::max_element(me.cards, {}, &OwnedCard::level);
  return highest == me.cards.end() ? 0 : highest->level;
}

// Tells how far a task has come, in the unit of its "clear_cnt"; PanelJson cuts off what exceeds
// that. A page counts as 0 or 1, and is done either by ClearPanel's note or by the deed counted
// for the missions.
int CountOf(Call& call, const JsonNode& task, const std::string& key) {
  const Player& me = call.Me();
  const std::string_view kind = task["counts"].Value();
  if (kind == "page") {
    const std::string deed = "page " + std::string(task["page"].Value());
    return Progress(call).Has(key + " seen") || standin::CountOf(call, deed) > 0;
  }
  if (kind == "stages") {  // of quests: the lesson is none yet
    const auto isOfQuest = [](const JsonMember& stage) { return stage.Key().starts_with('q'); };
    return static_cast<int>(std::ranges::count_if(call.Document("quests").Members(), isOfQuest));
  }
  if (kind == "rank") return me.Rank();
  if (kind == "kinds") return static_cast<int>(me.knownCardIds.size());
  // The noted level is needed because an evolution sets a card back to level 1, which would
  // otherwise undo the task.
  if (kind == "level") return std::max(HighestLevel(me), NumberOf(Progress(call), "level"));
  // Any other kind returns exactly what is needed and so counts as done.
  return ReadNumber<int>(task["clear_cnt"].Value());  // he has done it on his way here
}

// The order of the tests matters: a closed guide locks everything, and a received reward stays
// "complete" even if the count should fall later.
const char* StatusOf(bool isReceived, bool isDone, bool isOpen) {
  return !isOpen ? "lock" : isReceived ? "complete" : isDone ? "achieve" : "progress";
}

// A guide opens with the reward for the one before.
bool IsOpen(Call& call, int guideNo) {
  return guideNo == 1 || Progress(call).Has(KeyOf(guideNo - 1, 0));
}

JsonNode PanelJson(Call& call, int guideNo, int panelNo) {
  // Guides and panels are numbered from 1 but stored from 0. The numbers must be valid already;
  // Named checks those of a request.
  const JsonNode& task = Guides(call)[guideNo - 1]["panel"][panelNo - 1];
  const std::string key = KeyOf(guideNo, panelNo);
  const int needed = ReadNumber<int>(task["clear_cnt"].Value()), count = std::min(CountOf(call, task, key), needed);
  const JsonNode& page = task["page"];
  // Cloned because members are removed and added, which must not happen to the catalogue's own
  // task.
  JsonNode panel = task.Clone();
  panel.Remove("counts");
  panel.Remove("page");
  return panel.Set("reward", Described(call, task["reward"]))
      .Set("guide_no", guideNo)
      .Set("panel_no", panelNo)
      .Set("cnt", count)
      .Set("desc_url", call.catalog.Host() + "/pages/" + std::string(page ? page.Value() : "guide"))
      .Set("status", StatusOf(Progress(call).Has(key), count >= needed, IsOpen(call, guideNo)));
}

JsonNode GuideJson(Call& call, int guideNo) {
  const JsonNode& guide = Guides(call)[guideNo - 1];
  JsonNode panels = JsonNode::Array();
  bool isDone = true;
  for (std::size_t no = 1; no <= guide["panel"].Count(); ++no) {
    panels.Add(PanelJson(call, guideNo, static_cast<int>(no)));
    // It takes "complete", not just "achieve": the reward for the whole guide waits until those of
    // all its panels have been received.
    isDone = isDone && panels[no - 1]["status"].Value() == "complete";
  }
  const bool isOpen = IsOpen(call, guideNo);
  const JsonNode completion =
      JsonNode::Object({{"guide_no", guideNo},
                        {"panel_no", 0},
                        {"clear_cnt", panels.Count()},
                        {"cnt", panels.Count()},
                        {"desc_url", call.catalog.Host() + "/pages/guide"},
                        {"status", StatusOf(Progress(call).Has(KeyOf(guideNo, 0)), isDone, isOpen)},
                        {"reward", Described(call, guide["reward"])}});
  return JsonNode::Object(
      {{"guide_no", guideNo}, {"status", isOpen ? "open" : "lock"}, {"panel", panels}, {"complete", completion}});
}

JsonNode List(Call& call) {
  JsonNode guides = JsonNode::Array();
  for (std::size_t no = 1; no <= Guides(call).Count(); ++no) guides.Add(GuideJson(call, static_cast<int>(no)));
  return JsonNode::Object({{"guide", guides}});
}

// The panel that a request names, as it stands; the completion for number 0.
JsonNode Named(Call& call) {
  const int guideNo = call.Int("guide_no"), panelNo = call.Int("panel_no");
  const auto isWithin = [](int no, std::size_t count) { return no >= 1 && no <= static_cast<int>(count); };
  // The guide's number is tested first, so that the panels are looked up only in a guide that
  // exists.
  if (!isWithin(guideNo, Guides(call).Count()) ||
      (panelNo != 0 && !isWithin(panelNo, Guides(call)[guideNo - 1]["panel"].Count())))
    throw Refusal{APIStatus::PARAMETER_INVALID};
  return panelNo == 0 ? GuideJson(call, guideNo)["complete"].Clone() : PanelJson(call, guideNo, panelNo);
}

// Notes a page as seen only while its task is in progress, so a locked panel cannot be prepared
// ahead. Named is asked again afterwards, because the note may have turned "progress" into
// "achieve".
JsonNode ClearPanel(Call& call) {
  const JsonNode panel = Named(call);
  if (panel["status"].Value() == "progress")
    Progress(call).Set(KeyOf(call.Int("guide_no"), call.Int("panel_no")) + " seen", true);
  return JsonNode::Object({{"panel", Named(call)}});
}

void SetFlag(Player& me, int no, char value) {
  // The flags are single characters in one text, and at() throws if the text is too short for the
  // number.
  me.tutorialStatus.at(no - 1) = value;
}

// One that he has received is answered again, and brings nothing.
JsonNode ReceiveReward(Call& call) {
  Player& me = call.Me();
  const JsonNode panel = Named(call);
  const std::string_view status = panel["status"].Value();
  if (status != "achieve" && status != "complete") throw Refusal{APIStatus::PARAMETER_INVALID};
  const int guideNo = call.Int("guide_no"), panelNo = call.Int("panel_no");
  const bool isCompletion = panelNo == 0, hasNext = guideNo < static_cast<int>(Guides(call).Count());
  if (status == "achieve") {
    // Noted before the answer is built: IsOpen looks for this very key, so the next guide already
    // shows as open below.
    Progress(call).Set(KeyOf(guideNo, panelNo), true);
    Give(call, panel["reward"]);
    // One character has room for a single digit, which suits guides 1 to 9.
    if (isCompletion) SetFlag(me, GUIDE_PROGRESS, static_cast<char>('0' + guideNo));
    if (isCompletion && !hasNext) CountMission(call, "guide");
    if (isCompletion && guideNo == 1) SetFlag(me, REVERSE_COIN_LESSON, '1');
  }
  JsonNode answer = call.Changes().Set("tutorial_status", me.tutorialStatus);
  // A panel's reward answers with its own guide and a completion with the next one: after guide 2
  // comes guide 3. After the last there is none to send.
  if (!isCompletion || hasNext) answer.Set("guide", GuideJson(call, isCompletion ? guideNo + 1 : guideNo));
  return answer;
}

}  // namespace

// The note only ever rises. It has to be taken while the card still has its level, as nothing can
// recover it after an evolution.
void NoteLevels(Call& call) {
  const int highest = HighestLevel(call.Me());
  if (highest > NumberOf(Progress(call), "level")) Progress(call).Set("level", highest);
}

// The badge counts rewards that are earned but not yet received, for panels and for whole guides.
// Looking at the last guide's completion is enough to know that all are finished, since each opens
// only with the reward for the one before.
JsonNode GuideInfoJson(Call& call) {
  int waiting = 0;
  for (const JsonNode& guide : List(call)["guide"].Items()) {
    for (const JsonNode& panel : guide["panel"].Items()) waiting += panel["status"].Value() == "achieve";
    waiting += guide["complete"]["status"].Value() == "achieve";
  }
  const bool isFinished = Progress(call).Has(KeyOf(static_cast<int>(Guides(call).Count()), 0));
  return JsonNode::Object({{"is_open", isFinished ? 0 : 1}, {"badge", waiting}});
}

void AddGuideRoutes(Routes& routes) {
  routes["/guide/list"] = {List};
  routes["/guide/clearpanel"] = {ClearPanel};
  routes["/guide/link"] = {[](Call&) { return JsonNode(); }};
  routes["/guide/receivereward"] = {ReceiveReward};
}

}  // namespace standin
