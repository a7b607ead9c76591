// Small plates, buttons and footers that several features put on their screens.
#pragma once

#include <optional>

#include "game/models/shared/shared_records.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BackgroundView;
class BitmapFontDisplay;

class StreakIconView : public AppDisplayObjectContainer {
 public:
  explicit StreakIconView(long long winCount);
};

// On a clip with "streak_point", where the number goes, and "streak_text", which follows it.
class ContinuousWinPlateView : public AppDisplayObjectContainer {
 public:
  ContinuousWinPlateView(std::shared_ptr<MovieClip> asset, int streakCount);
};

// With a message its "base_mc" is grey; it still takes taps.
class StatusButton : public AppDisplayObjectContainer {
 public:
  StatusButton(std::shared_ptr<MovieClip> asset, bool isNew, const std::optional<std::string>& statusMessage,
               std::function<void()> selected);
};

class ReportButtonView : public AppDisplayObjectContainer {
 public:
  explicit ReportButtonView(std::function<void()> selected);
};

class GaugeView : public AppDisplayObjectContainer {
 public:
  explicit GaugeView(std::shared_ptr<MovieClip> bar);
  void UpdateGauge(long long current, long long total);

 private:
  std::shared_ptr<BitmapFontDisplay> progress_;
};

// Behind the "label_mc" of its clip; hidden until it has a time.
class RestTimeView : public AppDisplayObjectContainer {
 public:
  explicit RestTimeView(std::shared_ptr<MovieClip> asset);
  void Update(std::string_view restTime);

 private:
  std::shared_ptr<BitmapFontDisplay> text_;
};

class TermDetailFooterView : public AppDisplayObjectContainer {
 public:
  TermDetailFooterView(std::shared_ptr<MovieClip> asset, std::string_view toTimeTitle, std::optional<double> toTime,
                       double now);
};

class MaintenanceView : public AppDisplayObjectContainer {
 public:
  MaintenanceView(std::string_view title, std::string_view message, float maxWidth);
  void SetContentRect(const Rectangle& rect, bool bgEnabled);

 private:
  std::shared_ptr<BackgroundView> background_;
};

// Battles, wins and their rate, for each type of deck.
class BattleRecordView : public AppDisplayObjectContainer {
 public:
  enum class HeaderStyle { NAVY = 1, BROWN, GRAY, RED, BLUE };
  enum class BaseStyle { NORMAL = 1, ROYAL_BATTLE, ROYAL_BATTLE_BO3, GLORY_MODE };
  BattleRecordView(HeaderStyle headerStyle, BaseStyle baseStyle, std::string_view title,
                   const BattleRecordModel* record);

 private:
  void AddLine(float top, const BattleRecordModel* record, RecordType type);
};

// At the foot of the screen, as wide as it is. Its clip has a "base_mc".
class AbstractFooterView : public AppDisplayObjectContainer {
 public:
  virtual float BaseHeight() const { return base_->height(); }  // in units of the design
  void Layout() override;
  void SetTabBarY();  // after Layout: on top of the tab bar

 protected:
  explicit AbstractFooterView(std::shared_ptr<MovieClip> asset);
  std::shared_ptr<MovieClip> base_;
};

}  // namespace game
