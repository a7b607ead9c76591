// The menus of the battles against the computer.

#include "game/definitions/app/content_links.h"
#include "standin/features/features.h"
#include "standin/quests.h"

namespace standin {
namespace {

JsonNode StageJson(const QuestStage& stage, int no, bool isCleared) {
  JsonNode json = JsonNode::Object({{"stage_id", stage.id},
                                    {"stage_no", no},
                                    {"stage_name", stage.name},
                                    {"flag", isCleared ? "CLEARED" : "NEW"},
                                    {"stamina", stage.stamina},
                                    {"battle", stage.waves.size()},
                                    {"is_boss", !stage.linesBefore.Items().empty()},
                                    {"stage_boss_element", stage.bossTribe},
                                    {"map_type_id", stage.waves.at(0).mapId},
                                    {"helper_available", false},
                                    {"hint_text", stage.hint}});
  if (!stage.hiddenOffer.empty()) json.Set("extra_battle_from", stage.waves.size());
  if (!stage.firstClearCard.empty()) {
    json.Set("reward", JsonNode::Object({{"reward_type", "CARD"},
                                         {"card_id", stage.firstClearCard},
                                         {"level", 1},
                                         {"skill1_level", 1},
                                         {"skill2_level", 1}}));
  } else if (stage.starPieces > 0) {
    json.Set("reward", JsonNode::Object({{"reward_type", "VC"}, {"amount", stage.starPieces}}));
  }
  return json;
}

// With the stages that are cleared and the first that is not.
JsonNode AreaJson(Call& call, const QuestArea& area, int no, bool isOpen) {
  JsonNode stages = JsonNode::Array();
  bool isCleared = isOpen;
  for (std::size_t i = 0; i < area.stages.size() && isCleared; ++i) {
    isCleared = Quests::IsCleared(call, area.stages[i].id);
    stages.Add(StageJson(area.stages[i], static_cast<int>(i) + 1, isCleared));
  }
  const char* flag = isCleared ? "CLEARED" : "NEW";
  return JsonNode::Object({{"area_id", area.id},
                           {"area_no", no},
                           {"area_name", area.name},
                           {"world_id", area.worldId},
                           {"flag", isOpen ? flag : "LOCKED"},
                           {"stage_count", area.stages.size()},
                           {"stage", stages}});
}

// The newest area first. A locked one is shown only within a world that the player has entered: the client takes the
// first area's world for the one that has opened last.
JsonNode Quest(Call& call) {
  const std::vector<QuestArea> areas = Quests::Areas(call.catalog);
  std::vector<JsonNode> shown;
  for (std::size_t i = 0; i < areas.size(); ++i) {
    const bool isOpen = i == 0 || shown.back()["flag"].Value() == "CLEARED";
    if (!isOpen && areas[i].worldId != areas[i - 1].worldId) break;
    JsonNode area = AreaJson(call, areas[i], static_cast<int>(i) + 1, isOpen);
    if (!isOpen) area.Set("how_to_unlock", "「" + areas[i - 1].name + "」クリアで解放");
    shown.push_back(area);
  }
  JsonNode list = JsonNode::Array();
  for (auto area = shown.rbegin(); area != shown.rend(); ++area) list.Add(*area);
  return JsonNode::Object({{"area", list}});
}

// No decisive battle and no tower is being held.
JsonNode VsCpu(Call& call) {
  const bool hasBegun = Quests::IsCleared(call, Quests::Areas(call.catalog).at(0).stages.at(0).id);
  const JsonNode banner = JsonNode::Object({{"banner_url", call.catalog.Host() + "/banners/quests.png"},
                                            {"link", ContentDefinition::GetLink(Content::QUEST_AREA)},
                                            {"to_time", -1}});
  return JsonNode::Object({{"quest", JsonNode::Object({{"flag", hasBegun ? "UNKNOWN" : "NEW"}})},
                           {"bannerlist", JsonNode::Array({banner})}});
}

}  // namespace

void AddSoloRoutes(Routes& routes) {
  routes["/battle/vscpu"] = {VsCpu};
  routes["/battle/quest"] = {Quest};
}

}  // namespace standin
