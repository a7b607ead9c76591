// The quests: rows of stages against the computer, in worlds.
#pragma once

#include "game/models/selection/banners.h"
#include "game/models/selection/battle_area.h"

namespace game {

class QuestAreaModel : public AbstractBattleAreaModel {
 public:
  QuestAreaModel(const JsonNode& node, const RewardReader& reader);

  std::string WorldId;
  game::QuestType QuestType;
  UIBannerModel BannerInfo;
};

struct ActiveQuest {
  std::vector<std::shared_ptr<QuestAreaModel>> Areas;  // the newest world first
  ImmutableBonusListModel Bonuses;

  std::shared_ptr<QuestAreaModel> LatestArea() const { return Areas.empty() ? nullptr : Areas.front(); }
};

// The answer of "/battle/quest".
class QuestModel {
 public:
  QuestModel(const JsonNode& node, const RewardReader& reader);
  ActiveQuest GetActiveQuest(double now);  // gives every area the quests' bonuses of that time in place of its own

 private:
  ImmutableBonusListModel bonuses_;
  std::vector<std::shared_ptr<QuestAreaModel>> areas_;
};

}  // namespace game
