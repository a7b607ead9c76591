// What the player looks at while the program loads: how far it has come, and tips.
// A footer whose bar eases towards the progress that it is told. Its callback may destroy it.
#pragma once

#include "engine/run/component.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class IProgressView : public AppDisplayObjectContainer {
 public:
  std::function<void()> onCompleteEnd;  // a little after the bar is full
  float Progress() const { return bar_->scaleX; }
  void SetProgress(float progress) { target_ = progress; }
  virtual void ShowAt(DisplayObjectContainer& container);
  void Destroy() override;

 protected:
  IProgressView(std::string_view symbol, std::string_view barName, std::function<void()> completeEnd);
  virtual float ShowCompletion() = 0;  // returns the seconds that it takes

  std::shared_ptr<MovieClip> bar_;

 private:
  void Ease();
  float target_ = 0.001f;
  TimmingSync ending_;
};

class DownloadBarView : public IProgressView {
 public:
  explicit DownloadBarView(std::function<void()> completeEnd);

 private:
  float ShowCompletion() override;
};

// Slides in from below.
class DownloadBarWithCommentView : public IProgressView {
 public:
  explicit DownloadBarWithCommentView(std::function<void()> completeEnd);
  void ShowAt(DisplayObjectContainer& container) override;

 private:
  float ShowCompletion() override;
  std::shared_ptr<TextField> title_, hint_;
};

enum class HintType { ALL, MAIN, BATTLE, PVP, QUEST };

// Tells one tip after another, first those that this device has never shown.
class TipRotation {
 public:
  static constexpr float HINT_INTERVAL = 9;
  struct Tip {
    int id = 0;
    std::string number, title, text;
    bool isNew = false;
  };

  // The first at once. Without tips, or with damaged ones, there is one of its own.
  void Start(std::string_view tipsJson, HintType type, std::function<void(const Tip&)> show);
  void Stop() { timer_.Stop(); }

 private:
  Tip Next();
  std::vector<Tip> tips_;
  TimmingSync timer_;
};

class HintPalletView : public AppDisplayObjectContainer {
 public:
  explicit HintPalletView(HintType hintType, float fromBottom = 504);
  void ShowAt(std::string_view tipsJson, DisplayObjectContainer& target);
  void Destroy() override;

 private:
  HintType type_;
  std::shared_ptr<TextField> title_, detail_, number_;
  TipRotation rotation_;
  bool isDestroyed_ = false;
};

class HintPalletCanvasView : public Component {
 public:
  static HintPalletCanvasView& In(SceneObject& place);  // the one that is there, or a new one
  void Show(std::string_view tipsJson, HintType hintType);
  void StopHintTask() { rotation_.Stop(); }

 private:
  TipRotation rotation_;
};

}  // namespace game
