// One category of the solo or the versus menu with its battles, and the small records of their screens.
#pragma once

#include <array>

#include "game/models/selection/battle_area.h"

namespace game {

// The state of a category's button. The modes that have more to tell derive from it.
class BattleCategoryMetaModel {
 public:
  BattleCategoryMetaModel(BattleCategory category, const JsonNode& node, double now);
  virtual ~BattleCategoryMetaModel() = default;

  BattleCategory Category;
  BattleFlag Flag;
  game::BattleCategoryStatus BattleCategoryStatus = game::BattleCategoryStatus::NORMAL;
  bool Notification;
  ImmutableRecommendEntryRuleModel RecommendEntryRule;
  ImmutableBonusListModel BonusList;
  // Filled by the modes.
  std::string HowToUnlock, UnlockAlert, ToTimePrefix;
  double ToTime = 0;
  double LastVisitTime = 0;  // for the modes that are new until the player has looked at them; set before an update

  bool BonusExists() const { return BonusList.Exists(); }
  bool ToTimeExists() const { return ToTime > 0; }
  virtual void Update(double now);

 protected:
  double currentTime_ = 0;  // of the last update
};

class BattleCategoryInfoModel {
 public:
  BattleCategoryInfoModel(BattleCategory category, const JsonNode& node, const RewardReader& reader);

  std::shared_ptr<BattleCategoryMetaModel> Meta;

  void UpdateAll(double now);
  const std::vector<BattleAreaPtr>& GetAllBattles() const { return battles_; }

  // Those of that kind that can be entered now.
  template <class T = AbstractBattleAreaModel>
  std::vector<std::shared_ptr<T>> GetActiveBattleList(double now) const {
    std::vector<std::shared_ptr<T>> list;
    for (const BattleAreaPtr& battle : ActiveBattles(now)) {
      if (auto ofKind = std::dynamic_pointer_cast<T>(battle)) list.push_back(std::move(ofKind));
    }
    return list;
  }
  // For the id of an area inside a world: the world.
  template <class T = AbstractBattleAreaModel>
  std::shared_ptr<T> FindActiveBattle(std::string_view battleId, double now) const {
    return std::dynamic_pointer_cast<T>(Find(battleId, now));
  }

 private:
  std::vector<BattleAreaPtr> ActiveBattles(double now) const;
  BattleAreaPtr Find(std::string_view battleId, double now) const;

  std::vector<BattleAreaPtr> battles_;
};

// How often a battle with a limit was played.
struct BattleCountModel {
  int Count;
  int CountLimit;  // 0 and below: none

  explicit BattleCountModel(const JsonNode& node);
  bool ExistsLimit() const { return CountLimit > 0; }
  bool IsLimit() const { return RestCount() < 1; }
  int RestCount() const;  // the largest int without a limit
};

struct BattlePointModel {
  std::int64_t Point;

  explicit BattlePointModel(const JsonNode& node) : Point(AppModel::ParseJSONValue<std::int64_t>(node, "point", 0)) {}
};

// The answer of "/battle/helper".
class BattleHelperListModel {
 public:
  BattleHelperListModel(const JsonNode& node, const RewardReader& reader);
  const std::vector<BattleHelperModel>* operator[](Tribe tribe) const;  // null but for gods, demons and dragons

 private:
  std::array<std::vector<BattleHelperModel>, 3> helpers_;
};

struct BattleDeckKindMenu {
  game::DeckKind DeckKind;
  bool Usable;
  std::string UnusableReason;
};

}  // namespace game
