// Lines of text that take turns in one place: periods, bonuses and hints. Times are the server's Unix milliseconds.
#pragma once

#include <optional>

#include "game/definitions/rewards/bonuses.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/texts/text_colors.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class AbstractRotationMessageView : public AppDisplayObjectContainer {
 public:
  static constexpr float MAX_MESSAGE_WIDTH = 966;

  bool UseHtmlText = false;
  const std::string& Message() const { return message_->text(); }
  void SetMessagePosition(float toX, float toY);
  void StartAutoRotation();  // if there is more than one
  void StopRotationMessage() { timer_.Stop(); }
  void RotateMessage(bool animating);
  void AnimateNextMessage();  // if there is more than one: for a list with a timer of its own
  bool ExistMultiMessages() const { return Count() > 1; }
  void Destroy() override;

 protected:
  struct Line {
    std::string text;
    Color color = ColorUtils::HexToColor(0xFFFFDC);
  };

  AbstractRotationMessageView(std::shared_ptr<DisplayObjectContainer> asset, float maxMessageWidth);
  void Restart();
  virtual std::size_t Count() const = 0;
  virtual Line LineAt(std::size_t index) const = 0;

 private:
  void Write(const Line& line);

  std::shared_ptr<TextField> message_;
  float messageX_ = 30;
  std::size_t next_ = 0;
  TimmingSync timer_;
};

// The end of an event, then each of its bonuses; at the right, the time that is left.
class RotationMessageDurationView : public AbstractRotationMessageView {
 public:
  RotationMessageDurationView(std::shared_ptr<DisplayObjectContainer> asset, float messageY, float totalWidth);
  static std::shared_ptr<RotationMessageDurationView> CreateFooterDurationBar();
  static std::shared_ptr<RotationMessageDurationView> CreateWithDurationBase(float width, float height);

  std::string ToTimePrefix = "開催期間";
  void Update(const Color& durationColor, double toTime, const ImmutableBonusListModel* bonusList);  // 0: no end
  bool HasBonus() const { return !bonuses_.empty(); }

 private:
  std::size_t Count() const override { return bonuses_.size() + (toTime_ != 0); }
  Line LineAt(std::size_t index) const override;

  std::shared_ptr<TextField> restTime_;
  Color color_;
  double toTime_ = 0;
  std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses_;
};

class RotationMessageListView : public AbstractRotationMessageView {
 public:
  RotationMessageListView(std::shared_ptr<DisplayObjectContainer> asset, float maxMessageWidth)
      : AbstractRotationMessageView(std::move(asset), maxMessageWidth) {}
  static std::shared_ptr<RotationMessageListView> CreateBalloon(std::shared_ptr<DisplayObjectContainer> asset);
  void Update(std::vector<std::string> messages);

 private:
  std::size_t Count() const override { return messages_.size(); }
  Line LineAt(std::size_t index) const override { return {messages_[index]}; }

  std::vector<std::string> messages_;
};

// Below the navigation bar; hidden without a bonus.
class BonusPlateView : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 104, DESC_X = 48, ROTATION_INTERVAL = 4;

  explicit BonusPlateView(std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses);
  float BaseHeight() const { return PSD_HEIGHT * Asset()->scaleX; }
  void StopRotation() { timer_.Stop(); }
  void Layout() override;
  void Destroy() override;

 private:
  void ShowNext();

  std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses_;
  std::shared_ptr<TextField> text_;
  std::size_t next_ = 0;
  TimmingSync timer_;
};

}  // namespace game
