/*
 * Fills the BattleContext before a battle, builds the decks during it and notes what the main
 * scene needs afterwards. The setters for a quest and for the lesson turn their models into a
 * BattleStage and pass it to Prepare, which registers the player's decks; the first play registers
 * both sides from resources. The opponent's decks of the other battles arrive with the first
 * BuildDeck for him, and RegisterEnemy then spreads that answer over the context. The way back is
 * written to BattleNavigator::Return() before the scene changes. ModelConvertor supplies the
 * cards, decks and helpers in the form that the battle uses.
 */
#include "game/ui/frame/bridge/main_battle_bridge.h"

#include <utility>

#include "engine/bundles/resources.h"
#include "engine/run/container.h"
#include "game/battle/board/board.h"
#include "game/battle/guide/battle_scenario.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/definitions/skills/skill_def.h"
#include "game/models/decks/deck.h"
#include "game/models/decks/mode_rules.h"
#include "game/models/selection/battle_answers.h"
#include "game/models/selection/quest.h"
#include "game/services/app/application.h"
#include "game/services/app/application_settings.h"
#include "game/services/data/requests/battle_requests.h"
#include "game/services/data/user_manager.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_services.h"

namespace game {
namespace {

const CardGeneratorFacade& Cards() {
  return *Application::Services().Resolve<CardGeneratorFacade>();
}

// Fills in only what area and stage know. The helper, tower season, bonuses, music and trial deck
// are left for the caller to add before Prepare takes the stage.
BattleStage StageOf(const AbstractBattleAreaModel& area, const BattleStageModel& stage) {
  return {.UserId = UserManager::Instance().User().UserId,
          .AreaNo = area.No,
          .AreaID = area.Id,
          .AreaEnv = area.IsEvent() ? Env::EVENT : area.Env,
          .StageBossTribe = stage.StageBossTribe,
          .AreaName = area.Name,
          .StageID = stage.Id,
          .StageName = stage.Name,
          .Waves = stage.Waves(),
          .WavesWithExtra = stage.WavesWithExtra,
          .WorldID = area.TargetWorldId,
          .Category = area.Category};
}

void Prepare(BattleStage stage, const CardDeckModel& deck, bool withShuffle) {
  constexpr int MOST_WAVES = 100;  // each has a copy of the deck
  // Tested before the context is touched, so a stage that is refused leaves the previous contents
  // in place.
  if (stage.WavesWithExtra > MOST_WAVES) throw std::runtime_error("The stage has too many battles.");
  BattleContext& context = BattleContext::Instance();
  // The stage is moved away here, so the lines below read the number of waves and the extra card
  // from the environment. It must be initialized before the decks are registered.
  context.BattleEnvironment.Initialize(std::move(stage));
  context.DeckRegistry.Destroy();
  context.DeckRegistry.RegisterPlayersDecks(context.BattleEnvironment.WavesWithExtra,
                                            *ModelConvertor::ConvertDeckModel(deck), withShuffle,
                                            {context.MasterUqidRegistry, context.BattleEnvironment.ExtraCard()});
}

// The opponent of the lesson on how to battle lasts as long as it needs, and each card is in the player's hand when the
// lesson speaks of it.
void PrepareLesson(DeckRegistry& decks) {
  // Waves count from 1 and the lists from 0. The shorter list sets the end: with two decks of the
  // player and three of the opponent, waves 1 and 2 are set up.
  for (int wave = 1; wave <= std::ssize(decks.PlayersDecks) && wave <= std::ssize(decks.EnemysDecks); ++wave) {
    BattleScenario::SetUpHowToBattleSituation_PlayersDeck(*decks.PlayersDecks[wave - 1], wave);
    BattleScenario::SetUpHowToBattleSituation_EnemysDeck(*decks.EnemysDecks[wave - 1], wave);
  }
}

// Wraps the cards as a single wave in the form of the server's "enemy_deck", so that the same
// generator can read them. This serves the player's scripted deck too. The resource must hold at
// least one card, as the first becomes the leader.
std::shared_ptr<BattleDeck> ScriptedDeck(const char* resource) {
  const auto cards = Resources::Load<JsonNode>(resource);
  if (!cards) throw std::runtime_error(std::string("There is no deck ") + resource);
  const JsonNode deck = JsonNode::Object({{"deck_card", *cards}});
  BattleCardList list = Cards().CreateEnemyDecks(JsonNode::Array({deck})).front();
  // Copied before the list is moved into the deck.
  const std::string leader = list.front()->UqId;
  return std::make_shared<BattleDeck>(BattleDeck::ENEMY_DECK_ID, leader, std::move(list));
}

// Runs once per battle, with the answer that holds all waves. Every deck is checked before the
// first registration, so an answer without decks or with an empty one throws and registers
// nothing.
void RegisterEnemy(const JsonNode& answer) {
  BattleContext& context = BattleContext::Instance();
  const JsonNode &waves = answer["enemy_deck"], &speech = answer["speech"];
  std::vector<std::shared_ptr<BattleDeck>> decks;
  for (BattleCardList& cards : Cards().CreateEnemyDecks(waves)) {
    if (cards.empty()) throw std::runtime_error("The server has sent a deck without cards.");
    const std::string leader = cards.front()->Id;  // without any name a deck has no leader
    decks.push_back(std::make_shared<BattleDeck>(BattleDeck::ENEMY_DECK_ID, leader, std::move(cards)));
  }
  if (decks.empty()) throw std::runtime_error("The server has sent no deck of the opponent.");

  context.GameBoardRegistry.RegisterPvE(answer["board"]);
  // Has to come before the enemy decks, because their registration is given a function that asks
  // the AI about each wave.
  context.AdvancedGameAI.RegisterAIInfo_PvE(waves);
  context.BattleEnvironment.RegisterBoardInfo(waves);
  context.BattleEnvironment.RegisterExtraInfo(answer["extra"]);
  context.BattleEnvironment.RegisterBossSerif(speech["before"]["serifs"], speech["after"]["serifs"],
                                              speech["extra_after"]["serifs"]);
  context.DeckRegistry.RegisterEnemyDecks(
      decks, [&context](int waveId) { return context.AdvancedGameAI.IsAdvancedAIMode(waveId); },
      {context.MasterUqidRegistry});
  context.Guidance.Initialize(answer);
  // Comes last, since the lesson changes decks of both sides that are already registered.
  if (ApplicationSettings::IsGameModeHowToBattle()) PrepareLesson(context.DeckRegistry);
}

}  // namespace

// --- models

void ModelConvertor::ApplyBadges(BattleCard& card, const SkillAdjustCollection& adjusts, SkillBadgeRegistry& badges) {
  // Applies the badges to the card, to the cards its two skills summon and, if the primary skill
  // is the root of a metamorphosis, to the cards that skill generates. The registry also receives
  // badgeOf itself, to look up further cards.
  const auto badgeOf = [&adjusts](const ICard& each) { return adjusts.CreateCardSkillAdjust(each, Cards()); };
  const auto apply = [&](ICard* each) {
    // The cast gives null for a missing summon and for a card that is not a BattleCard; both are
    // passed over.
    if (auto* inBattle = dynamic_cast<BattleCard*>(each))
      badges.ApplySkillBadge(badgeOf(*each).get(), *inBattle, badgeOf);
  };
  apply(&card);
  for (const auto& skill : {card.Skill_Primary, card.Skill_Secondary}) {
    if (skill) apply(skill->Summon.get());
  }
  if (!card.Skill_Primary || !card.Skill_Primary->IsMetamorphosisRoot) return;
  for (const auto& generated : card.Skill_Primary->GenerativeCards) apply(generated.get());
}

std::shared_ptr<BattleDeck> ModelConvertor::ConvertDeckModel(const CardDeckModel& deck, SkillBadgeRegistry* badges) {
  BattleCardList cards;
  for (const MetaCard& card : deck.Cards()) {
    cards.push_back(ConvertFromICard(*card));
    // Badges need both a registry and a PvP mode. Prepare passes no registry, so its decks are
    // converted without them.
    if (badges && ApplicationSettings::IsGameModePvP())
      ApplyBadges(*cards.back(), ToSkillAdjustCollection(deck.Kind()), *badges);
  }
  // A deck without a leader gets an empty id.
  return std::make_shared<BattleDeck>(deck.No, deck.LeaderCardUqId().value_or(""), std::move(cards));
}

ExtraPlayer ModelConvertor::ConvertHelper(const BattleHelperModel& helper) {
  const UserModel user(helper.User);
  return {.Token = helper.HelperToken,
          .Name = user.Username,
          .ID = user.UserId,
          .WonCount = user.BattleWonCount,
          .Rank = user.Rank,
          .ExtraCard = helper.HelperCard ? ConvertFromICard(*helper.HelperCard, "helper") : nullptr,
          .IsFriend = helper.IsFriend()};
}

const SkillAdjustCollection& ModelConvertor::ToSkillAdjustCollection(DeckKind kind) {
  return DeckDefinition::SkillAdjustCollection(
      kind, {GloryModeSetting::SkillAdjustCollection(), RoyalBattleSetting::SkillAdjustCollection(),
             SkarvelSetting::SkillAdjustCollection()});
}

namespace MainBattleBridge {

// --- before the battle

void SetBattleInfo(const ImmutableBattleModel& battle) {
  // Area, stage and deck must have been selected, as they are dereferenced unchecked; only the
  // helper may be missing.
  const AbstractBattleAreaModel& area = *battle.SelectedArea;
  BattleStage stage = StageOf(area, *battle.SelectedStage);
  if (battle.SelectedHelper) stage.ExtraPlayer = ModelConvertor::ConvertHelper(*battle.SelectedHelper);
  if (const auto* tower = dynamic_cast<const TowerAreaModel*>(&area)) stage.TowerSeason = tower->TowerSeason;
  for (const auto& bonus : battle.BonusList) stage.BonusIds.push_back(bonus->Id);
  stage.BattleBgm = area.BattleBgm;
  stage.TrialDeckId = battle.SelectedDeck->TrialDeckId;
  // The stage has to be complete by now, because Prepare moves it into the environment.
  Prepare(std::move(stage), *battle.SelectedDeck, true);
  AdviceSupport::SetQuery(battle);
}

// Sets up the whole battle without asking the server. The opponent's deck is registered here as
// well, so BuildDeck finds it and sends no request.
void SetFirstPlayInfo() {
  const auto line = [](const char* words) {
    return JsonNode::Array({JsonNode::Object({{"type", "enemy"}, {"serif", words}, {"action", "SHOCKED"}})});
  };
  BattleContext& context = BattleContext::Instance();
  context.BattleEnvironment.Initialize(BattleStage{.UserId = UserManager::Instance().User().UserId,
                                                   .AreaNo = 1,
                                                   .AreaID = "e1",
                                                   .AreaEnv = Env::HELL,
                                                   .StageBossTribe = Tribe::DEMON,
                                                   .Waves = 1,
                                                   .WavesWithExtra = 1});
  const DeckRegistry::Preparation preparation{context.MasterUqidRegistry};
  context.DeckRegistry.Destroy();
  // One wave without shuffling, so that the scripted battle does not depend on chance in the order
  // of the cards.
  context.DeckRegistry.RegisterPlayersDecks(1, *ScriptedDeck("Jsons/firstplay_deck_player"), false, preparation);
  context.DeckRegistry.RegisterEnemyDecks(*ScriptedDeck("Jsons/firstplay_deck_enemy"), false, preparation);
  context.BattleEnvironment.RegisterBossSerif(line("グァハハハ！そろそろ終わりにしてやろう"),
                                              line("ぐぉ・・・！まさか・・わしが敗れるとは"), {});
  context.BattleEnvironment.RegisterBoardInfo();
}

// The deck is taken by value because the coroutine is suspended during the request, and a
// reference could outlive the caller's deck.
Task<> SetHowToBattle(CardDeckModel deck) {
  constexpr int WAVES = 2;
  const CompletionSource<BattleStage> lesson;
  const auto read = [lesson](const JsonNode& data) {
    const QuestAreaModel area(data["area"][0], CurrentRewardReader());
    lesson.SetResult(StageOf(area, *area.Stages.at(0)));
  };
  Task<BattleStage> asking = lesson.GetTask();
  Endpoints::FirstPlayListAPI().Send(read, APIRequest::FailureOf(asking.Operation()));
  // A failed request throws here, before Prepare, and so leaves the context as it was.
  BattleStage stage = co_await asking;
  // From the server's first stage the lesson keeps such things as ids and names; surroundings,
  // tribe and number of waves are fixed. Both wave counts are set alike, so there is no extra
  // wave.
  stage.AreaEnv = Env::HEAVEN;
  stage.StageBossTribe = Tribe::GOD;
  stage.Waves = stage.WavesWithExtra = WAVES;
  Prepare(std::move(stage), deck, false);
}

ExtraPlayer CreateHelperAsOpponent(const UserModel* opponent) {
  // Without an opponent the result is an empty ExtraPlayer rather than an error.
  if (!opponent) return {};
  return {.Name = opponent->Username,
          .ID = opponent->UserId,
          .WonCount = opponent->BattleWonCount,
          .Rank = opponent->Rank,
          .ExtraCard = opponent->LeaderCard ? ConvertFromICard(*opponent->LeaderCard) : nullptr};
}

bool ValidatePvP(std::string_view battleNo) {
  // A user without an open battle has an empty optional, which equals no string, not even "".
  return UserManager::Instance().User().PvPBattleNo == battleNo;
}

// --- in the battle scene

Task<std::shared_ptr<BattleDeck>> BuildDeck(int waveId, bool isPlayer) {
  BattleContext& context = BattleContext::Instance();
  // The first call for the opponent fetches the decks of all waves. Later calls, and calls for the
  // player, find theirs in the registry.
  if (!isPlayer && !context.DeckRegistry.HasEnemyDecks()) {
    using enum APIStatus;
    Task<std::optional<APIError>> asking =
        SendUntilAnswered(Endpoints::EnemyDeckAPI(context.BattleEnvironment), RegisterEnemy,
                          {ERRORS_BATTLESTART_OUTOFSCHEDULE, ERRORS_BATTLESTART_UNAVAILABLESTAGE,
                           ERRORS_BATTLE_INVALIDTOWERSEASON, ERRORS_ENEMYDECK_NOSUCHSTAGE, ERRORS_EVENT_OUTOFSCHEDULE});
    // A refusal from the list above comes back as a value and is thrown on to the caller; no deck
    // is cloned then.
    if (const std::optional<APIError> refusal = co_await asking) throw APIErrorException(*refusal);
  }
  co_return context.DeckRegistry.CloneDeck(isPlayer ? PlayerType::PLAYER : PlayerType::OPPONENT, waveId);
}

// The task ends with an empty string on success and with a message for the player on failure; a
// refusal does not throw.
Task<std::string> InitializePvPBoard(std::string boardId) {
  const CompletionSource<std::string> outcome;
  Endpoints::GetBoardDetailAPI({std::move(boardId)})
      .Send(
          [outcome](const JsonNode& data) {
            BattleContext::Instance().GameBoardRegistry.CurrentGameBoard =
                std::make_shared<GameBoardModel>(data["board"][0]);
            outcome.SetResult("");
          },
          [outcome](const APIError& error) {
            // An empty message would look like success, so the general one takes its place.
            outcome.SetResult(error.Message.empty() ? ErrorMessageGenerator::API_SYSTEM_ERROR_MESSAGE : error.Message);
          });
  return outcome.GetTask();
}

// --- the way back

void SetBattleToMain(Content::Name content, std::string areaId) {
  BattleNavigator::Return().ToMain = content;
  BattleNavigator::Return().AreaId = std::move(areaId);
}

void SetMainLink(std::string_view link) {
  // An empty link leaves one set earlier in force instead of clearing it.
  if (!link.empty()) BattleNavigator::Return().Link = link;
}

void SetQuestResult(bool isCleared) {
  BattleNavigator::Return().QuestResult = isCleared ? BattleResult::WIN : BattleResult::LOSE;
}

void BackToMain() {
  // Content, area, link and result must be set before this call, since it starts the change of
  // scene.
  ApplicationScene::Next(ApplicationScene::Name::Main);
}

void BackToTitle() {
  Application::Restart(TabContent::PVP_BATTLE, true);
}

}  // namespace MainBattleBridge
}  // namespace game
