// Recorded games to watch: the exhibitions of content/world/exhibitions.txt, which the rules play when they are asked
// for. Every ten minutes there are others. Each player has a few votes a day on who wins them.

#include "engine/base/number_text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/version.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/deck_registry.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card.h"
#include "standin/dates.h"
#include "standin/features/features.h"

namespace standin {
namespace {

using namespace game;

constexpr const char *EXHIBITION_HOST = "9001", *EXHIBITION_GUEST = "9002";

// The ten minutes in which the same games are on show, counted since 1970.
struct PickupTerm {
  static constexpr double LENGTH = 600'000;

  int number;

  explicit PickupTerm(double time) : number(static_cast<int>(time / LENGTH)) {}
  // As requests and answers call it: the digits of its beginning on Japan's clocks.
  double Digits() const {
    const DateTime inJapan = *DateTime::FromUnixTime(number * LENGTH) + TimeSpan::FromHours(9);
    return ReadNumber<double>(inJapan.Format("yyyyMMddHHmm"));
  }
};

class Exhibition {
 public:
  // In each term a host meets another guest, and they play another game.
  Exhibition(const Catalog& catalog, std::size_t place, const PickupTerm& term)
      : catalog_(catalog),
        row_(catalog.Table("exhibitions.txt").at(place)),
        master_(catalog.MasterFolder()),
        level_(ReadNumber<int>(row_.at(3))),
        chance_(term.number * 10 + static_cast<int>(place)) {
    const Catalog::Rows& rows = catalog.Table("exhibitions.txt");
    const std::size_t guests = (place + static_cast<std::size_t>(term.number)) % rows.size();
    game_.Battle->Start(row_.at(0), false);
    const auto host = Deal(row_.at(1), owner_), guest = Deal(rows[guests].at(2), opponent_);
    game_.Initialize(host, guest, GameBoardModel(JsonNode()));
    game_.SetPlayerInitiative(chance_.Next(2) == 0);
    game_.SetDeckRegion();
    game_.OnPreparePvPBattle({.OpponentID = EXHIBITION_GUEST,
                              .PlayerID = EXHIBITION_HOST,
                              .StageAssetID = "hvn3",
                              .BoardId = "0",
                              .IsPvP = true});
  }

  // As the list tells it, before it is played.
  JsonNode Pickup() const {
    const auto led = [](const JsonNode& user) {
      JsonNode told = JsonNode::Object({{"deck_leader_card", user["deck_card"][0]}});
      for (const char* key :
           {"user_id", "rank", "battle_won_count", "ranking", "continuous_win_cnt", "vote_total_count"})
        told.Set(key, user[key]);
      return told;
    };
    return JsonNode::Object({{"pvp_battle_no", row_.at(0)},
                             {"pvp_type", row_.at(4)},
                             {"first_turn", NameOf(game_.HasPlayerInitiative)},
                             {"owner", led(owner_)},
                             {"opponent", led(opponent_)}});
  }

  JsonNode Play() {
    while (!game_.UpdateBattleResult(true)) PlayTurn();
    records_->SetGameResult(game_);
    return JsonNode::Object({{"record", records_->ToJson()},
                             {"owner", owner_},
                             {"opponent", opponent_},
                             {"winner", NameOf(game_.Battle->IsWinOrClear())},
                             {"first_turn", NameOf(game_.HasPlayerInitiative)}});
  }

 private:
  static const char* NameOf(bool isHost) { return isHost ? "owner" : "opponent"; }

  static JsonNode User(const char* id, int rank, int votes) {
    return JsonNode::Object({{"user_id", id},
                             {"rank", rank},
                             {"battle_won_count", 7 * rank},
                             {"ranking", 100 - rank},
                             {"class_match_class_id", "DI_0"},
                             {"continuous_win_cnt", rank % 7},
                             {"vote_total_count", votes},
                             {"vote_30_second_count", votes / 20}});
  }

  std::shared_ptr<BattleDeck> Deal(const std::string& deckName, JsonNode& user) {
    BattleCardList cards;
    JsonNode told = JsonNode::Array();
    for (const CardGrowth& listed : master_.DeckCards(deckName)) {
      const std::string uqId = std::string(user["user_id"].Value()) + "c" + NumberText(cards.size());
      const int level = std::min(level_, catalog_.Card(listed.CardId).MaxLevel);
      const std::int64_t exp = catalog_.ExpOfLevel(listed.CardId, level);
      const JsonNode card = OwnedCard{.uqId = uqId, .cardId = listed.CardId, .level = level, .exp = exp}.Json();
      cards.push_back(master_.Generator().CreateBattleCard(card));
      told.Add(card);
    }
    user.Set("deck_card", told);
    return DeckRegistry::CopyAndShuffle(BattleDeck(1, cards.front()->UqId, cards), true,
                                        {.Uqids = uqids_, .NewGuid = [this] { return chance_.Next(); }});
  }

  template <class List>
  auto Pick(const List& list) {
    return list[static_cast<std::size_t>(chance_.Next(static_cast<int>(std::size(list))))];
  }

  void PlayTurn() {
    const Region side = game_.CurrentRegion();
    if (!game_.GetDeckByRegion(side).IsEmpty() && game_.Board().HasPuttableCell(side)) {
      game_.Draw(side, TraverseContext::NORMAL);
      if (game_.UpdateBattleResult(true)) return;
    }
    const std::vector<Location> cells = game_.Board().PuttableCells(side);
    const BattleCardList hand = game_.GetBackStage(side).Entries(game_.Model().SkillActivityRegistry, side);
    if (cells.empty() || hand.empty()) return void(game_.Pass(TraverseContext::NORMAL));
    const BattleCardPtr card = Pick(hand);
    Choose(*card, side);
    game_.PutPiece(side, card, Pick(cells), TraverseContext::NORMAL, 0);
  }

  void Choose(const BattleCard& card, Region side) {
    const RandomSeed seed(game_.Battle->BattleNO, card.UqId, true, game_.TurnCount, 1);
    const ISkillDef& skill = *card.Skill_Primary;
    RegistryFacade& registries = game_.Model().Registries;
    records_->SetSelectCardSituation(card.UqId, 0);
    registries.TwinSkillSelectionRegistry.SelectChildAtRandom(card, &seed);
    if (CanSelectConsumeSoulAmount(skill.Type)) registries.SoulRegistry.RegisterAtRandom(side, card.UqId, seed);
    registries.RedrawTargetRegistry.SetRedrawTargetAtRandom(
        card, GetCurrentSlotsExceptOne(game_.GetBackStage(side), card), seed);
    if (!IsElementTranfer(skill)) return;
    const ElementalZoneType element = ToElementalZoneType(NumberText(1 + chance_.Next(3)));
    registries.ElementalZoneService.SelectElementalZone(skill.UqId, element);
    records_->SetElementSelectSituation(element, 0);
  }

  const Catalog& catalog_;
  const std::vector<std::string>& row_;
  const ContentMaster master_;
  const int level_;
  LegacyRandom chance_;
  JsonNode owner_ = User(EXHIBITION_HOST, 88, 6120), opponent_ = User(EXHIBITION_GUEST, 73, 432);
  BattleEnvironment environment_;
  MasterUqidRegistry uqids_;
  std::shared_ptr<BattleRecords> records_ = std::make_shared<BattleRecords>(std::string(ApplicationVersion));
  GameMaster game_{std::make_shared<Battle>(),
                   {std::make_shared<StandardBattleConstant>(environment_), records_, nullptr, nullptr, &uqids_}};
};

constexpr int VOTES_A_DAY = 3;

// What a player has voted and watched today, and how many votes in a row were right.
struct Votes {
  static constexpr const char* NONE = "none";  // for a game that was watched without one

  explicit Votes(Call& call) : record(call.Document("viewing")), today(DayOf(call.now)) {
    if (NotedDay(Number("day")) != today) record.Set("day", today).Set("count", 0).Set("watched", JsonNode::Object());
  }

  double Number(std::string_view key) const { return JsonNodeUtils::ToValue(record[key], 0.0); }
  bool HasWatched(const std::string& game) const { return record["watched"].Has(game); }
  void AddTo(JsonNode& answer) const {
    answer.Set("today_vote_cnt", Number("count"))
        .Set("vote_cnt_limit", VOTES_A_DAY)
        .Set("vote_cnt_reset_time", Beginning(today + 1));
  }

  JsonNode record;
  const int today;
};

std::string GameOf(const PickupTerm& term, std::string_view battleNo) {
  return NumberText(term.number) + "-" + std::string(battleNo);
}

JsonNode ListExhibitions(Call& call) {
  const Votes votes(call);
  const PickupTerm term(call.now);
  JsonNode games = JsonNode::Array();
  for (std::size_t place = 0; place < call.catalog.Table("exhibitions.txt").size(); ++place) {
    JsonNode game = Exhibition(call.catalog, place, term).Pickup();
    games.Add(game.Set("watched", votes.HasWatched(GameOf(term, game["pvp_battle_no"].Value()))));
  }
  JsonNode answer = JsonNode::Object(
      {{"pickup_term", term.Digits()}, {"pickup_list", games}, {"continuous_win_cnt", votes.Number("streak")}});
  votes.AddTo(answer);
  return answer;
}

// Whoever has chosen while they changed still sees the game that he has chosen. None is shown before its time. 0 stands
// for the present term.
PickupTerm AskedTerm(const Call& call) {
  const double asked = call.Real("pickup_term", 0);
  if (asked == 0) return PickupTerm(call.now);
  for (const double time : {call.now, call.now - PickupTerm::LENGTH})
    if (const PickupTerm term(time); asked == term.Digits()) return term;
  throw Refusal{APIStatus::ERRORS_VIEWING_NOSUCHBATTLE};
}

JsonNode WatchExhibition(Call& call) {
  const Catalog::Rows& rows = call.catalog.Table("exhibitions.txt");
  const std::string battleNo = call.Text("pvp_battle_no"), vote = call.Text("vote", "");
  const auto row = std::ranges::find_if(rows, [&](const auto& one) { return one.at(0) == battleNo; });
  if (row == rows.end()) throw Refusal{APIStatus::ERRORS_VIEWING_NOSUCHBATTLE};
  if (!vote.empty() && vote != "owner" && vote != "opponent") throw Refusal{APIStatus::PARAMETER_INVALID};
  const PickupTerm term = AskedTerm(call);
  const std::string number = GameOf(term, battleNo);
  Votes votes(call);
  JsonNode watched = votes.record["watched"];
  const std::string earlier(watched[number].Value());
  const bool isNewVote = !vote.empty() && vote != earlier;  // the same one again comes from whom no answer has reached
  if (isNewVote && earlier == Votes::NONE) throw Refusal{APIStatus::ERRORS_VIEWING_INVALIDVOTEAFTERWATCH};
  if (isNewVote && !earlier.empty()) throw Refusal{APIStatus::ERRORS_VIEWING_ALREADYVOTE};
  if (isNewVote && votes.Number("count") >= VOTES_A_DAY) throw Refusal{APIStatus::ERRORS_VIEWING_REACHLIMITVOTE};

  JsonNode answer = Exhibition(call.catalog, static_cast<std::size_t>(row - rows.begin()), term).Play(),
           messages = JsonNode::Array();
  answer.Set("continuous_win_cnt_before", votes.Number("streak"));
  if (isNewVote) {
    const bool isRight = answer["winner"].Value() == vote;
    votes.record.Set("count", votes.Number("count") + 1).Set("streak", isRight ? votes.Number("streak") + 1 : 0);
  }
  if (!vote.empty()) messages.Add(JsonNode::Object({{"title", "応援"}, {"text", "応援ありがとうございました！"}}));
  if (earlier.empty()) watched.Set(number, vote.empty() ? Votes::NONE : vote);
  answer.Set("continuous_win_cnt_after", votes.Number("streak")).Set("message", messages);
  votes.AddTo(answer);
  return answer;
}

}  // namespace

void AddViewingRoutes(Routes& routes) {
  routes["/viewing/info"] = {ListExhibitions};
  routes["/viewing/watch"] = {WatchExhibition};
  routes["/viewing/watchlog"] = {[](Call&) { return JsonNode(); }};
}

}  // namespace standin
