// Recorded games to watch: the exhibitions of content/world/exhibitions.txt, which the rules play when they are asked
// for.

#include "engine/base/number_text.h"
#include "game/base/legacy_random.h"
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
#include "standin/features/features.h"

namespace standin {
namespace {

using namespace game;

constexpr const char *EXHIBITION_HOST = "9001", *EXHIBITION_GUEST = "9002";

class Exhibition {
 public:
  Exhibition(const Catalog& catalog, const std::vector<std::string>& row)
      : master_(catalog.MasterFolder()), level_(ReadNumber<int>(row.at(3))), chance_(ReadNumber<int>(row.at(4))) {
    game_.Battle->Start(row.at(0), false);
    const auto host = Deal(row.at(1), owner_), guest = Deal(row.at(2), opponent_);
    game_.Initialize(host, guest, GameBoardModel(JsonNode()));
    game_.SetPlayerInitiative(chance_.Next(2) == 0);
    game_.SetDeckRegion();
    game_.OnPreparePvPBattle({.OpponentID = EXHIBITION_GUEST,
                              .PlayerID = EXHIBITION_HOST,
                              .StageAssetID = "hvn3",
                              .BoardId = "0",
                              .IsPvP = true});
    while (!game_.UpdateBattleResult(true)) PlayTurn();
    records_->SetGameResult(game_);
  }

  JsonNode Answer(bool hasVoted) const {
    const auto nameOf = [](bool isHost) { return isHost ? "owner" : "opponent"; };
    JsonNode messages = JsonNode::Array();
    if (hasVoted) messages.Add(JsonNode::Object({{"title", "応援"}, {"text", "応援ありがとうございました！"}}));
    return JsonNode::Object({{"record", records_->ToJson()},
                             {"owner", owner_},
                             {"opponent", opponent_},
                             {"winner", nameOf(game_.Battle->IsWinOrClear())},
                             {"first_turn", nameOf(game_.HasPlayerInitiative)},
                             {"message", messages}});
  }

 private:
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
      const JsonNode card = OwnedCard{.uqId = uqId, .cardId = listed.CardId, .level = level_}.Json();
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

JsonNode WatchExhibition(Call& call) {
  for (const std::vector<std::string>& row : call.catalog.Table("exhibitions.txt")) {
    if (row.at(0) == call.Text("pvp_battle_no"))
      return Exhibition(call.catalog, row).Answer(!call.data["vote"].Value().empty());
  }
  throw Refusal{APIStatus::ERRORS_BATTLE_EXPIRED};
}

}  // namespace

void AddViewingRoutes(Routes& routes) {
  routes["/viewing/watch"] = {WatchExhibition};
  routes["/viewing/watchlog"] = {[](Call&) { return JsonNode(); }};
}

}  // namespace standin
