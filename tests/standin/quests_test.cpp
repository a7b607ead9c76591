#include "standin/quests.h"

#include <gtest/gtest.h>

#include "standin/features/features.h"
#include "tools/folders.h"

namespace standin {
namespace {

TEST(Quests, EachClearOpensTheNextStageAndNoOther) {
  const Catalog catalog(SourcePath("content"), "http://localhost");
  Store store(":memory:");
  Call call(JsonNode(), 0, store, catalog, "");
  call.SetCaller(call.Add(Player::New(1, catalog, 0)));
  const Route list = AllRoutes(catalog).at("/battle/quest");

  std::vector<std::string> ids;
  const StageRow quests = Quests::Row(catalog);
  for (const QuestArea& area : quests.areas) {
    for (const QuestStage& stage : area.stages) ids.push_back(stage.id);
  }
  ASSERT_GT(ids.size(), 10u);
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const JsonNode answer = list.answer(call);
    std::vector<std::string> offered;
    for (const JsonNode& area : answer["area"].Items()) {
      for (const JsonNode& stage : area["stage"].Items()) {
        if (stage["flag"].Value() == "NEW") offered.emplace_back(stage["stage_id"].Value());
      }
    }
    EXPECT_EQ(offered, std::vector{ids[i]});
    if (i + 1 < ids.size()) {
      EXPECT_THROW(Quests::OpenStage(call, ids[i + 1]), Refusal);
    }
    const QuestStage stage = Quests::OpenStage(call, ids[i]);
    EXPECT_TRUE(Quests::MarkCleared(call, stage));
    EXPECT_FALSE(Quests::MarkCleared(call, stage));
  }
  EXPECT_THROW(Quests::Stage(catalog, "q1-99"), Refusal);
}

}  // namespace
}  // namespace standin
