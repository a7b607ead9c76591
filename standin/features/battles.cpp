// A battle against the computer from its start to its result. A player has one at a time, and the last one stays known.

#include <algorithm>
#include <ranges>

#include "engine/base/number_text.h"
#include "game/definitions/app/first_play_status.h"
#include "standin/deck_advice.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/quests.h"
#include "standin/rivals.h"

namespace standin {
namespace {

using enum APIStatus;

// Carries a battle through its requests on one document per player. Start checks the entry, takes
// the stamina and opens the document under a new number; Progress notes the waves won and tells
// what they would earn; Regist pays the rewards and stores its answer, which closes the battle.
// Both go by the stored number and stage, so a start must come first, and a clear is accepted only
// once Progress has noted enough waves.
constexpr int MAX_FRIENDS = 30;

// {"no", "time", "stage", "has_friend", "waves_won", "is_aborted", "result": the answer of its registration}
JsonNode LastBattle(Call& call) {
  // Start, Progress and Regist write to the node returned here and save nothing themselves, so it
  // has to refer to the document and not to a copy.
  return call.Document("battle");
}

JsonNode NamedBattle(Call& call) {
  const JsonNode battle = LastBattle(call);
  if (call.Text("battle_no") != battle["no"].Value()) throw Refusal{ERRORS_BATTLE_EXPIRED};
  return battle;
}

int WavesWon(const JsonNode& battle) {
  return ReadNumber<int>(battle["waves_won"].Value());
}

// Goes by the presence of the keys, not by their values. Without "no" no battle has been started
// yet; "result" and "is_aborted" each close it.
bool IsOpen(const JsonNode& battle) {
  return battle.Has("no") && !battle.Has("result") && !battle.Has("is_aborted");
}

JsonNode EnemyDeck(Call& call) {
  constexpr int RANK_OF_THE_EXPERIENCED = 10;
  const bool isBeginner = call.Me().Rank() < RANK_OF_THE_EXPERIENCED;
  return Quests::OpenStage(call, call.Text("stage_id")).EnemyDeckJson(isBeginner);
}

JsonNode Start(Call& call) {
  Player& me = call.Me();
  const QuestStage stage = Quests::OpenStage(call, call.Text("stage_id"));
  // The checks and the stamina come before the document is touched, so a refusal up to
  // SpendStamina leaves the last battle as it was.
  Quests::CheckEntry(call, stage, me.Deck(stage.isFloor ? "tower" : "normal", call.Int("deck_no")));
  const bool hasFriend = call.Has("helper_token") && IsFriend(call, HelperOf(call, call.Text("helper_token")));
  const int staminaBefore = me.stamina;
  me.SpendStamina(stage.stamina);

  JsonNode battle = LastBattle(call);
  // The count stays in the document from battle to battle, so a player's numbers do not repeat.
  // Where it is missing, the first battle gets 1.
  const int count = TryReadNumber<int>(battle["count"].Value()).value_or(0) + 1;
  const std::string number = NumberText(me.id) + NumberText(count, 6);
  // IsOpen looks only for the keys, so a result or an abort left over from the last battle would
  // close the new one at once.
  battle.Remove("result");
  battle.Remove("is_aborted");
  battle.Set("count", count).Set("no", number).Set("time", call.now).Set("stage", stage.id).Set("waves_won", 0);
  battle.Set("has_friend", hasFriend);
  const bool isFirst = !Quests::IsCleared(call, stage);
  return JsonNode::Object(
      {{"battle_no", number},
       {"stamina_before", staminaBefore},
       {"stamina_after", me.stamina},
       {"is_first_play", isFirst},
       {"have_chance_first_clear_reward", isFirst && (stage.starPieces > 0 || !stage.firstClearCard.empty())},
       {"retry_enable", stage.canRetry}});
}

// Gold and cards come evenly with the waves.
JsonNode Announcement(const QuestStage& stage, int wavesWon) {
  // Hidden waves earn nothing here: the count is cut to the open ones. With 3 open waves, 100 gold
  // and 4 drops, two wins give 100 * 2 / 3 = 66 gold and the first 4 * 2 / 3 = 2 cards, both
  // rounded down.
  const int waves = stage.OpenWaves(), won = std::min(wavesWon, waves);
  JsonNode cards = JsonNode::Array();
  for (const std::string& cardId : stage.drops | std::views::take(std::ssize(stage.drops) * won / waves))
    cards.Add(OwnedCard{.uqId = "", .cardId = cardId}.Json());
  // Items are not split up; they appear with the last open wave.
  const JsonNode items = won == waves ? stage.items.Clone() : JsonNode::Array();
  return JsonNode::Object({{"gold", stage.gold * won / waves}, {"card", cards}, {"evoitem", items}});
}

// What the waves so far have earned is announced here, and paid with the result.
JsonNode Progress(Call& call) {
  JsonNode battle = NamedBattle(call);
  const QuestStage stage = Quests::Stage(call.catalog, battle["stage"].Value());
  const int wave = call.Int("battle_id"), waves = static_cast<int>(stage.waves.size());
  const std::string result = call.Text("result");
  const bool isKnown = result == "clear" || result == "lose" || result == "abort";
  // Waves count from 1, and none may be skipped: after 2 wins the reports for waves 1 to 3 pass,
  // and 4 is refused. Older waves may be reported again.
  if (!isKnown || wave < 1 || wave > std::min(WavesWon(battle) + 1, waves))
    throw Refusal{ERRORS_REGISTPROGRESS_NOSUCHSTATUS};

  // The maximum keeps a repeated report of an earlier wave from lowering the count. Once the
  // battle is closed, reports are still answered but change nothing in it.
  if (IsOpen(battle) && result == "clear") battle.Set("waves_won", std::max(wave, WavesWon(battle)));
  if (IsOpen(battle) && result == "abort") battle.Set("is_aborted", true);
  JsonNode answer = JsonNode::Object({{"total_reward", Announcement(stage, WavesWon(battle))}});
  if (result == "clear") FinishLesson(call, stage, false, answer);
  // With 3 open waves of 4, the clear of wave 3 offers the fourth.
  if (result == "clear" && wave == stage.OpenWaves() && wave < waves) {
    const std::string banner = call.catalog.Host() + "/banners/hidden_battle.png";
    answer.Set("extra_battle", JsonNode::Object({{"banner_url", banner}, {"text", stage.hiddenOffer}}));
  }
  return answer;
}

JsonNode PayFirstClear(Call& call, const QuestStage& stage) {
  Player& me = call.Me();
  const Player before = me;
  me.purse.Gain("vc", stage.starPieces);
  if (!stage.firstClearCard.empty()) me.AddCard(call.catalog, stage.firstClearCard, 1, call.now);
  JsonNode reward = JsonNode::Object({{"vc", stage.starPieces}});
  if (const JsonNode changes = me.ChangesSince(before, call.catalog); changes.Has("card"))
    reward.Set("card", changes["card"]);
  return reward;
}

JsonNode PayPrize(Player& me, const QuestStage& stage) {
  me.purse.Gain("vc", stage.prize);
  const std::string text = "「" + stage.name + "」をクリアしました！";
  return JsonNode::Object(
      {{"reward", JsonNode::Object({{"reward_type", "VC"}, {"amount", stage.prize}, {"text", text}})}});
}

// The last blow may cost an opponent more than he has left, but not many times over.
std::int64_t MostDamage(const Catalog& catalog, const QuestStage& stage) {
  // The strongest wave sets the limit, not the sum: waves with 1000 and 2500 hp give 3 * 2500 =
  // 7500.
  std::int64_t most = 0;
  for (const QuestWave& wave : stage.waves) {
    std::int64_t hp = 0;
    for (const std::string& id : wave.cardIds)
      hp += AmountsOf(catalog, JsonNode::Object({{"card_id", id}, {"level", wave.level}})).hp;
    most = std::max(most, 3 * hp);
  }
  return most;
}

// In the term in which it began. True when that clears the stage for the first time.
bool Count(Call& call, const JsonNode& battle, const QuestStage& stage, bool isCleared) {
  // Lives to the end of the function, so what is counted below falls at the battle's start, even
  // when the result arrives in a later term.
  const AtMoment began(call, TryReadNumber<double>(battle["time"].Value()).value_or(call.now));
  const bool isLesson = call.Me().firstPlayStatus < static_cast<int>(game::FirstPlayStatus::REGIST_USER_NAME);
  if (!isLesson && !stage.IsDemonstration()) CountBattle(call, {.hasWon = isCleared, .isOfEvent = stage.isOfEvent});
  // Lost battles bring damage too. The amount comes from the client, so it is held between 0 and
  // MostDamage; a negative one counts as 0.
  if (stage.missionGroup > 0)
    RecordMissionDamage(call, stage.missionGroup,
                        std::clamp<std::int64_t>(call.Int("diff_enemy_hp"), 0, MostDamage(call.catalog, stage)));
  const bool isFirst = isCleared && Quests::MarkCleared(call, stage);
  if (isFirst && Quests::IsTopOfTower(call.catalog, stage)) CountMission(call, "tower_top");
  return isFirst;
}

JsonNode Regist(Call& call) {
  JsonNode battle = NamedBattle(call);
  // A client that repeats its request gets the stored answer again, and nothing is paid twice.
  if (battle.Has("result")) return battle["result"].Clone();
  const QuestStage stage = Quests::Stage(call.catalog, battle["stage"].Value());
  const std::string result = call.Text("result");
  // Who loses the hidden battle has won all that the stage asks for.
  const bool isHiddenLost = result == "lose" && stage.OpenWaves() < std::ssize(stage.waves);
  // With 3 open waves of 4 and 3 won, a loss in the fourth is a clear; with 2 won it is a plain
  // loss.
  const bool isCleared = (result == "clear" || isHiddenLost) && WavesWon(battle) >= stage.OpenWaves();
  if (!IsOpen(battle) || (!isCleared && result != "lose")) throw Refusal{ERRORS_REGIST_NOSUCHSTATUS};

  Player& me = call.Me();
  // Taken before the rewards, since AddGrowth compares it with the player after them.
  const Player before = me;
  if (isCleared) {
    me.purse.Gain("gold", stage.gold);
    me.GainExp(stage.exp);
    for (const std::string& cardId : stage.drops) me.AddCard(call.catalog, cardId, 1, call.now);
    for (const JsonNode& item : stage.items.Items())
      me.purse.Gain("evoitem", ReadNumber<int>(item["count"].Value()), item["evoitem_id"].Value());
  }
  JsonNode answer = JsonNode::Object();
  AddGrowth(answer, before, me);
  if (Count(call, battle, stage, isCleared)) {
    answer.Set("first_clear_reward", PayFirstClear(call, stage)).Set("message", stage.messages);
    if (stage.prize > 0) answer.Set(stage.isFloor ? "tower" : "quest", PayPrize(me, stage));
  }
  answer.Set("is_friend", battle["has_friend"]);
  if (const JsonNode stamps = EarnStamps(call); stamps.Count() > 0) answer.Set("stamp", stamps);
  if (isCleared) FinishLesson(call, stage, true, answer);
  answer = call.WithChanges(answer);
  // This closes the battle and is what a repeated request gets, so it comes after all payments.
  // The clone keeps the stored answer apart from the one returned.
  battle.Set("result", answer.Clone());
  return answer;
}

}  // namespace

std::optional<std::string> OpenBattleOf(Call& call) {
  const JsonNode battle = LastBattle(call);
  return IsOpen(battle) ? std::optional<std::string>(battle["no"].Value()) : std::nullopt;
}

bool IsLastBattleOpen(Call& call) {
  return IsOpen(LastBattle(call));
}

void AddGrowth(JsonNode& answer, const Player& before, const Player& me) {
  const auto add = [&](const std::string& key, auto read) {
    answer.Set(key + "_before", read(before)).Set(key + "_after", read(me));
  };
  add("rank", [](const Player& player) { return player.Rank(); });
  add("exp", [](const Player& player) { return player.exp; });
  add("exp_progress", [](const Player& player) { return player.ExpPercent(); });
  add("max_stamina", [](const Player& player) { return player.MaxStamina(); });
  add("max_box_slot", [](const Player& player) { return player.boxSlots; });
  add("max_cost", [](const Player&) { return Player::MAX_COST; });
  add("max_friend", [](const Player&) { return MAX_FRIENDS; });

  JsonNode table = JsonNode::Array();
  // One rank beyond the present is included as the next goal: from rank 5 to 6 the table holds
  // ranks 5, 6 and 7. It ends at MAX_RANK.
  for (int rank = before.Rank(); rank <= std::min(me.Rank() + 1, Player::MAX_RANK); ++rank)
    table.Add(Player::ExpOfRank(rank));
  answer.Set("exp_table", table).Set("max_rank", Player::MAX_RANK);
  answer.Set("next_rank_exp", std::max<std::int64_t>(Player::ExpOfRank(me.Rank() + 1) - me.exp, 0));
}

void AddBattleRoutes(Routes& routes) {
  routes["/battle/enemydeck"] = {EnemyDeck};
  routes["/battle/start"] = {Start};
  routes["/battle/gamerecord"] = {[](Call&) { return JsonNode(); }};
  routes["/battle/progress"] = {Progress};
  routes["/battle/regist"] = {Regist};
}

}  // namespace standin
