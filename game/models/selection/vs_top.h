// What the server says about the solo and the versus menu: their categories, and the banners above them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/models/selection/battle_category_info.h"
#include "game/models/shared/shared_records.h"

namespace game {

class AbstractVsModel {
 public:
  virtual ~AbstractVsModel() = default;

  virtual std::vector<BattleCategory> GetCategoryPriorities() const = 0;  // the order of their buttons
  void UpdateAll(double now);

  std::shared_ptr<BattleCategoryInfoModel> GetCategoryInfoAt(BattleCategory category) const;  // null: it has none
  BattleCategory GetCategoryByBattleId(std::string_view battleId, double now) const;          // else UNKNOWN
  BattleCategory GetCategoryByBattleIds(const std::vector<std::string>& battleIds, double now) const;

  // Those in session whose battle, if they name one, can be entered.
  std::vector<BannerModel> GetBattleBannerList(double now) const;
  bool CheckAvailableBannerLink(const BannerModel& banner, double now) const;

 protected:
  // Those of `emptiable` are EMPTY while none of their battles is in session.
  AbstractVsModel(const JsonNode& node, const RewardReader& reader, const std::vector<BattleCategory>& categories,
                  std::vector<BattleCategory> emptiable);

  std::vector<std::shared_ptr<BattleCategoryInfoModel>> infos_;

 private:
  void SetAllBattleCategoryStatus(double now);

  std::vector<BattleCategory> emptiable_;
  std::vector<BannerModel> banners_;
};

// The answer of "/battle/vscpu".
class VsCpuModel : public AbstractVsModel {
 public:
  VsCpuModel(const JsonNode& node, const RewardReader& reader);

  // Open ones first, then those that come with a warning, then locked ones.
  std::vector<BattleCategory> GetCategoryPriorities() const override;
};

}  // namespace game
