// Campaigns that take part in battles: they may bring special cells of their own, hear of the result, and tell the
// player something after it. Battles ask here at fixed places. Without a module, as the program is, each goes its own
// way.
//
//   CampaignModule festival;
//   festival.InjectRegisterParameters = [](JsonNode& keys) { keys.Set("festival_point", 3); };
//   BattleCampaign::Install({festival});  // before a battle, until its scene ends
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/cell_kind.h"

namespace game {

class GameBoardCellView;
class HPBarView;
class ModelVisitor;
class PresentationVisitor;
class ResultScreen;
class RoutingVisitor;
class SpecialCell;
struct VersusResult;

NAMED_ENUM(CampaignType, Undefined, KestrovanPvPCampaign, LetsKestrovaCampaign);

// What a campaign tells after a battle: an alert, or a reward that the result of an online battle shows.
struct CampaignRecord {
  CampaignType Type = CampaignType::Undefined;
  std::string CampaignTitle{}, CampaignText{}, CampaignSubText{};
  int CampaignPoint = -1, CampaignMaxPoint = -1;
  bool IsCampaingAlertBefore = false;  // the result screen

  std::string BannerUrl{}, CampaignBannerUrl{};
  JsonNode Reward{};

  static std::optional<CampaignRecord> Create(const JsonNode& node);  // nothing for one without a type
  bool HasAlert() const { return Type == CampaignType::KestrovanPvPCampaign; }
  bool HasCampaignEmbedReward() const { return Type == CampaignType::LetsKestrovaCampaign; }

  void Describe(Members& m);
};

// Each function may be missing.
struct CampaignModule {
  // --- The first module that has the function decides, even with nothing.
  std::function<std::optional<CellKind>(std::string_view text)> CreateCellModifierInfo;  // on any thread
  std::function<const SpecialCell*(const JsonNode& cell)> CreateCampaignSpecialCell;
  std::function<Routine2Ptr(RoutingVisitor&, ModelVisitor&, PresentationVisitor&, GameBoardCellView&, HPBarView&)>
      CampaignSpecialCellPresentation;
  std::function<const SpecialCell*(const SpecialCell& cell)> GetSpecialCellPresentation;  // whose look it has
  std::function<std::shared_ptr<ResultScreen>(const VersusResult& result)> BuildCampaignResultView;
  std::function<std::vector<CampaignRecord>()> GetCampaignAlerts;

  // --- All modules hear of these.
  std::function<void(const SpecialCell& cell, RoutingVisitor& routing)> RegisterSpecialCellInvoke;
  std::function<void(JsonNode& keys)> InjectRegisterParameters;                      // of the battle's registration
  std::function<void(const JsonNode&)> RegisterBattleResult, RegisterCampaignAlert;  // the whole answer
};

namespace BattleCampaign {

void Install(std::vector<CampaignModule> modules);  // never while a battle runs
void Uninstall();
const std::vector<CampaignModule>& Modules();

CellKind CellKindOf(std::string_view text);
JsonNode RegisterParameters();

template <class Result, class... Parameters, class... Arguments>
Result Ask(std::function<Result(Parameters...)> CampaignModule::*question, Arguments&&... arguments) {
  for (const CampaignModule& module : Modules())
    if (module.*question) return (module.*question)(std::forward<Arguments>(arguments)...);
  return Result();
}

template <class... Parameters, class... Arguments>
void Tell(std::function<void(Parameters...)> CampaignModule::*notice, Arguments&&... arguments) {
  for (const CampaignModule& module : Modules())
    if (module.*notice) (module.*notice)(arguments...);
}

}  // namespace BattleCampaign
}  // namespace game
