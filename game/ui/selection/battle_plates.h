// What stands above and below the screens of one battle. It needs LinkageSWF::BATTLE_COMMON.
#pragma once

#include "game/ui/chrome/plates.h"

namespace game {

class AbstractBattleAreaModel;
class BattleAreaCellSwf;
class MissionProgressText;
class RecommendRankLabel;
struct ImmutableRecommendEntryRuleModel;
struct VsAllMissionModel;
enum class BattleScheduleTerm;
enum class DeckKind;
enum class NumberStyle;
enum class RoyalBattleGameMode;

// Tells how a royal battle is played today.
class RoyalBattleModeBalloon : public AppDisplayObjectContainer {
 public:
  enum class BalloonType { UNKNOWN, NOGAME, BO1, BO3, MAINTENANCE };

  RoyalBattleModeBalloon();
  void UpdateBalloon(BalloonType type);
  void UpdateBalloon(RoyalBattleGameMode mode);
  void Hide() { UpdateBalloon(BalloonType::UNKNOWN); }
};

// The button that starts a battle, with its cost, and perhaps one that opens the decks. A dark button still takes taps.
class BattleStartFooterView : public AbstractFooterView {
 public:
  static constexpr float PSD_FOOTER_HEIGHT = 227;
  using Action = std::function<void()>;

  BattleStartFooterView(Action startCallback, bool isStaminaCaptionRequired);
  BattleStartFooterView(DeckKind deckKind, Action deckCallback, Action startCallback, bool isStaminaTextVisible);

  void Update(int stamina, int battleCount);  // only the tower shows the number of battles
  void RemoveStamina();
  void RemoveBattleCount();
  void ShowBattleCountBaloon(int battleCount, BattleScheduleTerm term);  // the battles that are left
  void UpdateRecommendRank(const ImmutableRecommendEntryRuleModel& recommend);
  void RemoveRecommendRankLabel();
  void UpdateRoyalBattleModeBalloon(RoyalBattleModeBalloon::BalloonType type);
  void UpdateBalloon(std::shared_ptr<DisplayObject> balloon);  // in place of the last one
  void RemoveBalloon();
  void ChangeDarkStartButton(bool toDark, bool enabled);
  void ChangeDarkDeckButton();
  void SetSeClickEnabled(std::string sound);

  bool BattleCountRequired() const;
  bool DeckButtonExists() const { return deckButton_ != nullptr; }
  float BaseHeight() const override { return PSD_FOOTER_HEIGHT * Asset()->scaleX; }  // on the stage
  void Layout() override;
  void Destroy() override;

 private:
  std::shared_ptr<BitmapFontDisplay> AddStartNumber(NumberStyle style, float top);

  DeckKind deckKind_;
  std::shared_ptr<MovieClip> content_, start_, countBalloon_;
  std::shared_ptr<UIButtonSwf> startButton_, deckButton_;
  std::shared_ptr<BitmapFontDisplay> stamina_, battleCount_, restCount_;
  std::shared_ptr<RecommendRankLabel> recommend_;
  std::shared_ptr<DisplayObject> balloon_;
};

// The deck button alone, for other footers.
struct BattleFooterDeckKindButton : AppDisplayObjectContainer {
  BattleFooterDeckKindButton(DeckKind deckKind, std::function<void()> deckCallback);
};

// The player's best damage and his place in a mission of all players. It needs LinkageSWF::MISSION_PROGRESS.
class BattleStageMissionProgressView : public AppDisplayObjectContainer {
 public:
  explicit BattleStageMissionProgressView(std::function<void()> selectedRankingCallback);
  void Update(const VsAllMissionModel& progress);

 private:
  std::shared_ptr<MovieClip> plate_;
  std::shared_ptr<MissionProgressText> best_;
  std::shared_ptr<BitmapFontDisplay> ranking_;
};

// The area's cell in a frame that hangs below the navigation bar.
class BattleAreaHeaderViewSwf : public AppDisplayObjectContainer {
 public:
  static constexpr float NAVIGATION_BAR_OFFSET_Y = 102, CELL_X = 198, CELL_Y = 10, FRAME_SHADOW_HEIGHT = 28;

  explicit BattleAreaHeaderViewSwf(std::shared_ptr<const AbstractBattleAreaModel> area);  // null: the frame alone
  void UpdateBannerText(std::string_view prefix, double toTime);
  float ShadowOffset() const { return Asset()->scaleX * FRAME_SHADOW_HEIGHT; }
  virtual float Bottom() const;  // of what it shows, without the shadow, in the navigation bar

 protected:
  std::shared_ptr<MovieClip> frame_;

 private:
  std::shared_ptr<BattleAreaCellSwf> cell_;
};

}  // namespace game
