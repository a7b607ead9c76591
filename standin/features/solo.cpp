// The menus of the battles against the computer.

#include "game/definitions/app/content_links.h"
#include "game/definitions/app/screens/quests.h"
#include "standin/features/features.h"
#include "standin/quests.h"

namespace standin {
namespace {

// With the stages that are cleared and the first that is not.
JsonNode AreaJson(Call& call, const QuestArea& area, int no, bool isOpen) {
  JsonNode stages = JsonNode::Array();
  bool isCleared = isOpen;
  for (std::size_t i = 0; i < area.stages.size() && isCleared; ++i) {
    isCleared = Quests::IsCleared(call, area.stages[i]);
    stages.Add(Quests::StageJson(area.stages[i], static_cast<int>(i) + 1, isCleared ? "CLEARED" : "NEW"));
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
  const StageRow quests = Quests::Row(call.catalog);
  const std::vector<QuestArea>& areas = quests.areas;
  std::vector<JsonNode> shown;
  for (std::size_t i = 0; i < areas.size(); ++i) {
    const bool isOpen = i == 0 || shown.back()["flag"].Value() == "CLEARED";
    if (!isOpen && areas[i].worldId != areas[i - 1].worldId) break;
    JsonNode area = AreaJson(call, areas[i], static_cast<int>(i) + 1, isOpen);
    if (!isOpen) area.Set("how_to_unlock", "「" + areas[i - 1].name + "」クリアで解放");
    SetMembers(area, areas[i].members);
    shown.push_back(area);
  }
  JsonNode list = JsonNode::Array();
  for (auto area = shown.rbegin(); area != shown.rend(); ++area) list.Add(*area);
  return JsonNode::Object({{"area", list}, {"bonus", quests.BonusJson(call.now)}});
}

JsonNode VsCpu(Call& call) {
  const StageRow quests = Quests::Row(call.catalog);
  const bool hasBegun = Quests::IsCleared(call, quests.areas.at(0).stages.at(0));
  const auto banner = [&](const std::string& picture, std::string_view link) {
    return JsonNode::Object(
        {{"banner_url", call.catalog.Host() + "/banners/" + picture + ".png"}, {"link", link}, {"to_time", -1}});
  };
  JsonNode menu = EventCategoriesJson(call);
  menu.Set("quest", JsonNode::Object({{"flag", hasBegun ? "UNKNOWN" : "NEW"}, {"bonus", quests.BonusJson(call.now)}}));
  return menu.Set("bannerlist", JsonNode::Array({banner("quests", ContentDefinition::GetLink(Content::QUEST_AREA)),
                                                 banner("decisive", "vscpu/d1"), banner("tower", "vscpu/t1")}));
}

}  // namespace

void AddSoloRoutes(Routes& routes) {
  routes["/battle/vscpu"] = {VsCpu};
  routes["/battle/quest"] = {Quest};
}

}  // namespace standin
