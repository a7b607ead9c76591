// A new player's first steps: how far he has come, and what each step brings him.
#include "engine/base/number_text.h"
#include "game/definitions/app/first_play_status.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/quests.h"

namespace standin {
namespace {

using game::FirstPlayStatus;

// Begins the ids of the lesson's stages: the list shows "h1-1", and FinishLesson takes every stage
// whose id starts with this.
constexpr const char* LESSON_AREA = "h1";

// A step is refused below "needs", and raises the status to "leadsTo" only from below it. Both are
// compared as numbers, so the order of the enumerators matters.
struct FirstStep {
  int logId;
  FirstPlayStatus needs, leadsTo;
  const char* rewards;  // a member of world/first_steps.json
};

// Steps 10 to 13 all need only the start of the battles, so one of them can be logged without
// those before it. Step 9 leads to what it needs: it changes nothing and only reports the status.
constexpr FirstStep STEPS[] = {
    {2, FirstPlayStatus::INTRO, FirstPlayStatus::INTRO_BATTLE, ""},
    {4, FirstPlayStatus::INTRO, FirstPlayStatus::TRIBE_TEST, "battle"},
    {8, FirstPlayStatus::TRIBE_TEST, FirstPlayStatus::FIRST_BATTLE_START, "companion"},
    {9, FirstPlayStatus::FIRST_BATTLE_START, FirstPlayStatus::FIRST_BATTLE_START, ""},
    {10, FirstPlayStatus::FIRST_BATTLE_START, FirstPlayStatus::FIRST_BATTLE_1, ""},
    {11, FirstPlayStatus::FIRST_BATTLE_START, FirstPlayStatus::FIRST_BATTLE_2, ""},
    {12, FirstPlayStatus::FIRST_BATTLE_START, FirstPlayStatus::FIRST_BATTLE_3, ""},
    {13, FirstPlayStatus::FIRST_BATTLE_START, FirstPlayStatus::FIRST_BATTLE_4, ""},
};

// The companion leads the first deck, which also has the cards of the lesson on how to battle.
void FormFirstDeck(Call& call, const std::string& companionId) {
  // The companion's card is made first, so cards.front() is its unique id. Favourites, helpers and
  // decks all name cards by that id, not by the card's kind.
  Player& me = call.Me();
  std::vector<std::string> cards = {me.AddCard(call.catalog, companionId, 1, call.now).uqId};
  for (const JsonNode& cardId : call.catalog.Json("first_steps.json")["deck"].Items())
    cards.push_back(me.AddCard(call.catalog, cardId.Value(), 1, call.now).uqId);
  me.favorites = {cards.front()};
  // Elements count from 1 and places from 0: element 3 fills place 2. An element without a place
  // makes at() throw.
  me.helpers.at(static_cast<std::size_t>(call.catalog.Card(companionId).Element) - 1) = cards.front();
  for (OwnedDeck& deck : me.decks) {  // of each kind: whatever he tries first can begin
    if (deck.no != 1 || deck.groupNo != 0) continue;
    deck.name = "はじまりのデッキ";
    deck.cardUqIds = cards;
  }
}

// A step that is behind him is answered like the first time, but brings nothing.
JsonNode Log(Call& call) {
  Player& me = call.Me();
  // The number is looked up, not used as an index, because the numbers have gaps.
  const auto step = std::ranges::find(STEPS, call.Int("log_id"), &FirstStep::logId);
  const auto status = static_cast<FirstPlayStatus>(me.firstPlayStatus);
  // An unknown number is no error: its answer is empty, without even the status.
  if (step == std::end(STEPS)) return {};
  if (status < step->needs) throw Refusal{APIStatus::ERRORS_FIRSTPLAY_INVALIDSTEP};
  // This is what keeps a repeated step from paying twice: after the first time the status is no
  // longer below leadsTo.
  if (status < step->leadsTo) {
    me.firstPlayStatus = static_cast<int>(step->leadsTo);
    const JsonNode& settings = call.catalog.Json("first_steps.json");
    if (std::string_view(step->rewards) == "companion") {
      const std::size_t chosen = call.Int("question_select");
      const JsonNode& companions = settings["companions"];
      // The choice counts from 1, so 1 takes companions[0]. A negative number becomes a huge one
      // as size_t, and is refused by the upper bound.
      if (chosen < 1 || chosen > companions.Count()) throw Refusal{APIStatus::PARAMETER_INVALID};
      FormFirstDeck(call, std::string(companions[chosen - 1].Value()));
    } else {
      for (const JsonNode& reward : settings[step->rewards].Items()) Give(call, reward);
    }
  }
  return JsonNode::Object({{"firstplay_status", me.firstPlayStatus}});
}

// The lesson's stage, which no list of quests shows.
JsonNode FirstPlayList(Call& call) {
  const QuestStage stage = Quests::Stage(call.catalog, std::string(LESSON_AREA) + "-1");
  const JsonNode area = JsonNode::Object({{"area_id", LESSON_AREA},
                                          {"area_no", 1},
                                          {"area_name", "はじめてのバトル"},
                                          {"flag", "NEW"},
                                          {"stage_count", 1},
                                          {"stage", JsonNode::Array({Quests::StageJson(stage, 1, "NEW")})}});
  return JsonNode::Object({{"area", JsonNode::Array({area})}});
}

}  // namespace

void FinishLesson(Call& call, const QuestStage& stage, bool isWhole, JsonNode& answer) {
  Player& me = call.Me();
  // The first battle alone leads to FIRST_BATTLE_3, the whole lesson to the choice of a name. The
  // status never falls here, so fighting the lesson again leaves both the player and the answer as
  // they are.
  const int next = static_cast<int>(isWhole ? FirstPlayStatus::REGIST_USER_NAME : FirstPlayStatus::FIRST_BATTLE_3);
  if (!stage.id.starts_with(LESSON_AREA) || me.firstPlayStatus >= next) return;
  me.firstPlayStatus = next;
  answer.Set("firstplay_status", me.firstPlayStatus);
}

void FinishFirstPlay(Call& call, JsonNode& answer) {
  // The flags count from 1, so 33 to 36 are the characters 32 to 35 of the text.
  constexpr std::size_t welcome = 33, lastLesson = 36;  // flags of the tutorials
  Player& me = call.Me();
  // Unlike FinishLesson this looks at no earlier status: whoever calls it decides that the time
  // has come.
  me.firstPlayStatus = static_cast<int>(FirstPlayStatus::COMPLETED);
  for (std::size_t no = welcome; no <= lastLesson; ++no) {
    // Only '0' is changed, so a flag that already has another value keeps it.
    if (me.tutorialStatus.at(no - 1) == '0') me.tutorialStatus[no - 1] = '1';
  }
  answer.Set("firstplay_status", me.firstPlayStatus).Set("tutorial_status", me.tutorialStatus);
}

void AddFirstPlayRoutes(Routes& routes) {
  routes["/member/firstplaylog"] = {Log};
  routes["/battle/firstplaylist"] = {FirstPlayList};
}

}  // namespace standin
