/*
 * Reads campaign records from JSON and keeps the list of campaign modules that battles consult.
 * Install publishes a new list through an atomic pointer and Uninstall points back to a permanent
 * empty one, so Modules can be read from any thread without a lock. Ask and Tell in the header
 * walk the current list; the two helpers at the end use them for cell words and registration
 * parameters.
 */
#include "game/definitions/battles/battle_campaign.h"

#include <atomic>
#include <deque>

#include "game/base/text/json_node_utils.h"

namespace game {

std::optional<CampaignRecord> CampaignRecord::Create(const JsonNode& node) {
  if (!node.Has("type")) return std::nullopt;
  // An unknown type still yields a record, with Type left Undefined, so it has neither an alert
  // nor an embedded reward.
  const std::string_view type = node["type"].Value();
  CampaignRecord record;
  const auto text = [&](std::string_view key) { return std::string(node[key].Value()); };
  if (type == "kestrovan_pvp_cp") {
    record.Type = CampaignType::KestrovanPvPCampaign;
    record.CampaignTitle = text("title");
    record.CampaignText = text("text");
    record.CampaignSubText = text("subtext");
    // -1 stands for a missing number, as in the field defaults, so that 0 remains a real point
    // count.
    record.CampaignPoint = JsonNodeUtils::ToValue(node["point"], -1);
    record.CampaignMaxPoint = JsonNodeUtils::ToValue(node["max_point"], -1);
  } else if (type == "lets_kestrova_cp") {
    record.Type = CampaignType::LetsKestrovaCampaign;
    record.BannerUrl = text("banner_url");
    record.CampaignBannerUrl = text("cp_url");
    record.Reward = node["reward"];
  }
  return record;
}

void CampaignRecord::Describe(Members& m) {
  m("Type", Type)("Title", CampaignTitle)("Text", CampaignText)("SubText", CampaignSubText);
  m("Point", CampaignPoint)("MaxPoint", CampaignMaxPoint)("Before", IsCampaingAlertBefore);
  m("BannerUrl", BannerUrl)("CampaignBannerUrl", CampaignBannerUrl)("Reward", Reward);
}

namespace BattleCampaign {
namespace {

// A worker of the last battle may still read its modules: they stay.
struct Installed {
  // Starts with one empty list, which means no modules. A deque is needed because emplace_back
  // leaves its existing elements where they are; a vector could move them and break the published
  // pointer.
  std::deque<std::vector<CampaignModule>> all{{}};
  std::atomic<const std::vector<CampaignModule>*> active = &all.front();
};

Installed& Shared() {
  static Installed installed;
  return installed;
}

}  // namespace

void Install(std::vector<CampaignModule> modules) {
  // The list is complete before the pointer to it is published. Earlier lists are kept until the
  // program ends, so each call adds one.
  Shared().active = &Shared().all.emplace_back(std::move(modules));
}

void Uninstall() {
  // Only the pointer changes: references handed out by Modules earlier remain valid.
  Shared().active = &Shared().all.front();
}

const std::vector<CampaignModule>& Modules() {
  return *Shared().active;
}

CellKind CellKindOf(std::string_view text) {
  // The first module with this function decides. If it returns nothing, later modules are not
  // asked and the text is parsed as an ordinary kind.
  if (auto kind = Ask(&CampaignModule::CreateCellModifierInfo, text)) return *std::move(kind);
  return CellKind(text);
}

JsonNode RegisterParameters() {
  JsonNode keys = JsonNode::Object();
  // All modules write into the same object in the order of their installation, so they share one
  // set of keys.
  Tell(&CampaignModule::InjectRegisterParameters, keys);
  return keys;
}

}  // namespace BattleCampaign
}  // namespace game
