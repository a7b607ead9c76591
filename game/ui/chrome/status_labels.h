// Labels on the buttons and cells that lead into battles: for whom they are, and why they are closed.
#pragma once

#include "game/ui/widgets/motion/loops.h"

namespace game {

enum class BattleCategoryStatus;
struct ImmutableRecommendEntryRuleModel;

enum class LabelSize { SMALL = 1, LARGE = 2 };

// Shows a rule that names a rank alone.
class RecommendRankLabel : public BlinkView {
 public:
  RecommendRankLabel();
  void Update(const ImmutableRecommendEntryRuleModel& rule, bool blinkIfExists);
  bool HasRank() const;  // or it shows nothing

 private:
  std::shared_ptr<BitmapFontDisplay> rank_;
};

// Shows a rule that names a rank and a step of the guide.
class RecommendRankGuideLabel : public AppDisplayObjectContainer {
 public:
  explicit RecommendRankGuideLabel(LabelSize size);
  void Update(const ImmutableRecommendEntryRuleModel& rule);

 private:
  std::shared_ptr<BitmapFontDisplay> rank_, guide_;
};

// Whichever of the two fits.
class RecommendLabelView : public AppDisplayObjectContainer {
 public:
  void Update(const ImmutableRecommendEntryRuleModel& rule, LabelSize size);
  void RemoveViews();
  void Destroy() override { RemoveViews(); }

 private:
  std::shared_ptr<AppDisplayObjectContainer> label_;
};

class RecommendClearLabel : public BlinkView {
 public:
  enum class Label { RECOMMEND = 1, CLEAR = 2 };
  RecommendClearLabel();
  void SetLabel(Label label) { AssetAsMovieClip()->gotoAndStop(static_cast<int>(label)); }
};

// Left of its origin.
class VsCategoryButtonBlinkLabel : public RotationLabelView {
 public:
  VsCategoryButtonBlinkLabel() : RotationLabelView(1, 5) {}
  void Update(bool isRecommendClear);
};

class UnlockLabel : public AppDisplayObjectContainer {
 public:
  UnlockLabel();
  void Update(std::string_view text) { text_->SetText(text); }

 private:
  std::shared_ptr<TextField> text_;
};

class BattleCategoryStatusLabel : public AppDisplayObjectContainer {
 public:
  explicit BattleCategoryStatusLabel(LabelSize size);
  void Update(BattleCategoryStatus status);
};

// On a template with the objects "Base" and "Text", which pulse from its first text on.
class ButtonStatusLabelView : public Component {
 public:
  bool IsActive() const { return Object().ActiveSelf(); }
  void SetIsActive(bool isActive) { Object().SetActive(isActive); }
  void SetText(std::string_view text);

 private:
  bool isAnimating_ = false;
};

}  // namespace game
