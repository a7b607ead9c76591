/*
 * Turns a finished ready room into what the battle reads: the session and the BattleContext. Both
 * kinds of room pass through HandOver, which clears the context and then sets up the environment,
 * the search text, the opponent and the session, in that order. Decks follow, because GiveDeck
 * writes them into the session's two sides and RegisterDecks reads them from there. An ordinary
 * battle gets them at once; a royal battle gets them before each game through SetRoyalBattleDecks,
 * which relies on the session that SetRoyalBattleInfo has left.
 */
#include "game/ui/frame/bridge/online_bridge.h"

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/models/decks/deck.h"
#include "game/models/modes/class_match.h"
#include "game/models/modes/colosseum.h"
#include "game/models/modes/cup.h"
#include "game/models/modes/royal_battle.h"
#include "game/models/selection/entry_rules.h"
#include "game/services/app/application_settings.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/pvp.h"
#include "game/services/online/royal_battle_state.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"

namespace game::MainBattleBridge {
namespace {

BattlePlayer SideOfLoginUser() {
  const LoginUserModel& user = UserManager::Instance().User();
  return {.ID = NumberText(user.UserId),
          .Name = user.Username,
          .ClassMatchId = user.ClassMatch.CurrentClass.Id,
          .ClassRankId = user.ClassMatch.ClassRankId,
          .LastClassRankId = user.ClassMatch.LastClassRankId,
          .EventTitleId = user.EventTitleId};
}

BattlePlayer ToBattlePlayer(const PvPBattleOpponentModel& opponent) {
  return {.ID = NumberText(opponent.UserId),
          .Name = opponent.Username,
          .ClassMatchId = opponent.ClassMatchClassId,
          .IsNPC = opponent.IsNPC,
          .NpcDeckToken = opponent.NPCDeckToken,
          .ClassRankId = opponent.ClassRankId,
          .LastClassRankId = opponent.LastClassRankId,
          .EventTitleId = opponent.EventTitleId};
}

// The kind is a parameter because it can differ from the deck's own: the callers give an NPC the
// player's kind, and both sides of a royal battle ROYAL_BATTLE. Without adjustsSkills the
// converter gets no registry and leaves the skills as they are.
void GiveDeck(BattlePlayer& side, const CardDeckModel& deck, DeckKind kind, bool adjustsSkills) {
  side.Deck = ModelConvertor::ConvertDeckModel(deck, adjustsSkills ? &LoopState<SkillBadgeRegistry>() : nullptr);
  side.DeckKind = kind;
  side.TrialDeckId = deck.TrialDeckId;
}

// Both sides must have their Deck by now, as each is dereferenced. The registries are emptied
// first, so the second game of a royal battle does not add its cards to those of the first. Both
// sides then share one MasterUqidRegistry.
void RegisterDecks(const PvP& session) {
  BattleContext& context = BattleContext::Instance();
  context.DeckRegistry.Destroy();
  context.MasterUqidRegistry.Clear();
  context.DeckRegistry.RegisterPlayersDecks(1, *session.Player.Deck, true, {context.MasterUqidRegistry});
  context.DeckRegistry.RegisterEnemyDecks(*session.Opponent.Deck, true, {context.MasterUqidRegistry});
}

// Takes the list under "skill_adjust" and falls back to "skill" only where that key is absent.
// Without a list the text is empty.
std::string SkillAdjustmentsOf(DeckKind kind) {
  const JsonNode& all = ModelConvertor::ToSkillAdjustCollection(kind).RawData;
  const JsonNode& list = all.Has("skill_adjust") ? all["skill_adjust"] : all["skill"];
  return list ? list.Write() : "";
}

// The area may be null: then the category comes from the ready type, the stage is random and no
// music is set. An area with an empty MapTypeId also gets a random stage, but keeps its own
// category and music.
void PrepareOnlineEnvironment(const PvPReadyCompletion& room, const AbstractBattleAreaModel* area) {
  BattleEnvironment& environment = BattleContext::Instance().BattleEnvironment;
  environment.Initialize(UserManager::Instance().User().UserId, CreateHelperAsOpponent(room.Opponent.get()),
                         area ? area->Category : PvPReadyDefinitionExtentions::ToBattleCategory(room.ReadyType));
  environment.RegisterBoardInfo(area && !area->MapTypeId.empty() ? area->MapTypeId : RandomStageAssetId(),
                                room.BoardId);
  if (area) environment.SetBattleBGM(area->BattleBgm, area->WinBgm, area->LoseBgm, area->StageSelectClick);
}

// A colosseum or a cup is searched by the name of its area, a class match by the name of its
// class. For other rooms, or an event without an area, the query is left untouched.
void SetOnlineQuery(const AbstractPvPReadyInfoModel& readyInfo) {
  const bool isOfEvent =
      dynamic_cast<const ColosseumReadyInfoModel*>(&readyInfo) || dynamic_cast<const CupReadyInfoModel*>(&readyInfo);
  if (isOfEvent && readyInfo.TargetBattleArea) AdviceSupport::SetQuery(readyInfo.TargetBattleArea->Name);
  if (const auto* classMatch = dynamic_cast<const ClassMatchReadyInfoModel*>(&readyInfo)) {
    AdviceSupport::SetQuery(classMatch->ClassName, "シーズンマッチ ");
  }
}

// All but the decks.
PvP& HandOver(const PvPReadyCompletion& room, const AbstractPvPReadyInfoModel& readyInfo,
              const AbstractBattleAreaModel* area) {
  ApplicationSettings::SetGameMode(GameMode::PVP);
  // Must come before PrepareOnlineEnvironment, which writes into this same context.
  BattleContext::Instance().Destroy();
  PrepareOnlineEnvironment(room, area);
  SetOnlineQuery(readyInfo);
  // Shares the room's opponent instead of copying him. While he is held here, GetOpponentInfo
  // answers without a request.
  PvPOpponent() = room.Opponent;

  PvP& session = PvP::Instance();
  session.Initialize({.IsHost = room.IsHost,
                      .PvPTypeDetail = room.ReadyType,
                      .Player = SideOfLoginUser(),
                      .Opponent = ToBattlePlayer(*room.Opponent),
                      .MatchingTimeSeconds = room.MatchingTimeSeconds,
                      .PvPEventBattleId = area ? area->Id : "",
                      .PvPGroup = readyInfo.PvPGroup,
                      .TargetDate = readyInfo.TargetDate,
                      .TargetSeason = readyInfo.TargetSeason},
                     room.Play);
  session.AllBonusList = readyInfo.BonusList;
  return session;
}

// Judges the room's deck models, but takes each kind from the session, so GiveDeck must have run
// for both sides. Without a setting the status stays as it was.
void SetIkusaStatus(const PvPReadyCompleteEventArgs& room, const PvP& session) {
  const JsonNode& setting = StaticData::Instance().IkusaSetting;
  if (!setting) return;
  const IkusaSettingModel rule(setting);
  const auto judge = [&](const CardDeckModel& deck, const BattlePlayer& side) {
    return Ikusa::Deck{rule.IsDurationAndValidDeck(APIClock::Now(), &deck), side.DeckKind};
  };
  BattleContext::Instance().Ikusa.SetIkusaStatus(judge(*room.OwnDeck, session.Player),
                                                 judge(*room.OpponentDeck, session.Opponent));
}

}  // namespace

void SetBattleInfo(const PvPReadyCompleteEventArgs& room, const AbstractPvPReadyInfoModel& readyInfo) {
  const AbstractBattleAreaModel* area = readyInfo.TargetBattleArea.get();
  const DeckRuleModel* rule = area ? area->DeckRule.get() : nullptr;
  PvP& session = HandOver(room, readyInfo, area);

  const DeckKind kind = room.OwnDeck->Kind();
  // The player's deck decides for both sides whether skills are adjusted, and by which list.
  const bool adjustsSkills = DeckDefinition::UseSkillAdjust(kind, rule && rule->IsSkarvelRule);
  if (adjustsSkills) session.SkillAdjustments = SkillAdjustmentsOf(kind);
  GiveDeck(session.Player, *room.OwnDeck, kind, adjustsSkills);
  // If the player's deck is of kind A and the opponent's of kind B, a human opponent keeps B while
  // an NPC is entered as A.
  GiveDeck(session.Opponent, *room.OpponentDeck, room.Opponent->IsNPC ? kind : room.OpponentDeck->Kind(),
           adjustsSkills);

  RegisterDecks(session);
  // PRACTICE can come from the ready type alone, so this holds for a room without an area too.
  if (BattleContext::Instance().BattleEnvironment.Category == BattleCategory::PRACTICE || (rule && rule->IsIkusaRule))
    SetIkusaStatus(room, session);
}

void SetRoyalBattleInfo(const RoyalBattleReadyCompleteEventArgs& room, const AbstractPvPReadyInfoModel& readyInfo) {
  // Null when the ready info is of another type; the series then starts with an empty token.
  const auto* royal = dynamic_cast<const IPvPGameReadyInfo*>(&readyInfo);
  RoyalBattleState::Initialize(RoyalBattleModel(RoyalBattleModel::Match{
      royal ? royal->GameToken : "", room.Play ? room.Play->RoomId : "", ReadNumber<int>(room.OwnDeckGroupNo),
      ReadNumber<int>(room.OpponentDeckGroupNo), room.ReadyType}));
  // With no area, the category follows from the ready type and the stage is random.
  PvP& session = HandOver(room, readyInfo, nullptr);
  if (room.ReadyType == PvPReadyType::L3) session.SkillAdjustments = SkillAdjustmentsOf(DeckKind::UNKNOWN);
}

// Replaces the decks of the game before; the rest of the session stays as SetRoyalBattleInfo left
// it.
void SetRoyalBattleDecks(const CardDeckModel& own, const CardDeckModel& opponents) {
  PvP& session = PvP::Instance();
  GiveDeck(session.Player, own, DeckKind::ROYAL_BATTLE, true);
  GiveDeck(session.Opponent, opponents, DeckKind::ROYAL_BATTLE, true);
  RegisterDecks(session);
}

PvPOpponentPtr& PvPOpponent() {
  // A type local to this function, so that no other code can ask LoopState for the same slot.
  struct Known {
    PvPOpponentPtr opponent;
  };
  return LoopState<Known>().opponent;
}

Task<PvPOpponentPtr> GetOpponentInfo(std::uint64_t userId, bool isNPC) {
  if (PvPOpponent()) co_return PvPOpponent();
  try {
    PvPBattleOpponentModel opponent =
        co_await Endpoints::PvPBattleOpponentAPI(NumberText(userId), isNPC).SendAsync<PvPBattleOpponentModel>();
    PvPOpponent() = std::make_shared<PvPBattleOpponentModel>(std::move(opponent));
  } catch (const APIErrorException& error) {
    // A refusal is only logged. Nothing was stored, so the result is null and the next call asks
    // again.
    CrashReportHelper::LogException(error);
  }
  co_return PvPOpponent();
}

}  // namespace game::MainBattleBridge
