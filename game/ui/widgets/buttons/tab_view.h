// The row of tabs at the top of a vector screen. Its clip holds "tab_1_btn", "tab_2_btn" and so on, each with the
// frames normal, pressed, unused, selected and perhaps locked, and a "base_mc" with a frame for each tab if it likes.
//
//   tabs_ = std::make_shared<TabView>(clip, 0, 3, [this](TabView&, int index) { ShowPage(index); });
//   tabs_->Layout(LayoutUtils::SCALE_X, LayoutUtils::NAV_BAR_H, 10);
//   tabs_->UpdateBadgeNumberAt(1, 5);
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "game/ui/widgets/numbers/number_style.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BadgeNumberView;
class BitmapFontDisplay;
class CurrentStatusValueView;
class NewIcon;
class UIButtonSwf;

class TabButton : public AppDisplayObjectContainer {
 public:
  static constexpr int LOCKED_FRAME = 5;
  using Callback = std::function<void(TabButton&, int)>;

  TabButton(int index, std::shared_ptr<MovieClip> asset, Callback callback);
  ~TabButton() override;
  const int Index;

  void Select(bool isSelect);
  void UpdatePosition(bool isSelect);
  void UpdateBadge(int count);
  int GetBadgeCount() const;  // -1: it never had one
  void UpdateNew(bool isNew);
  void SetNewIconY(float y);
  void AddText();
  void SetText(std::string_view value);
  void AddCurrentStatusValueText(NumberStyle numberStyle);
  void SetCurrentStatusValueText(int currentValue, int maxValue);
  void SetCountValueText(int currentValue);
  void LockTabButton(bool isLock, bool isLockIconVisible);  // shows with the next selection
  void FixFrame(int frame);
  void Destroy() override;

 private:
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<MovieClip> container_, lock_;  // the texts, and the lock's icon
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<BadgeNumberView> badge_;
  std::shared_ptr<BitmapFontDisplay> text_;
  std::shared_ptr<CurrentStatusValueView> statusValue_;
  bool isLock_ = false;
};

class TabView : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 122;
  using Callback = std::function<void(TabView&, int)>;  // told of a tap before the strip changes

  TabView(std::shared_ptr<MovieClip> asset, int currentIndex, int total, Callback callback);

  const int NumberOfTab;
  int SelectedIndex = 0;
  void Update(int index);  // selects a tab

  using AppDisplayObjectContainer::Layout;
  void Layout(float scale, float toY, float psdTopMargin);  // in the middle of the stage
  static float GetTabHeight(float scale) { return scale * PSD_HEIGHT; }
  float TabHeight() const { return GetTabHeight(scaleY); }
  void BringBaseToFront();
  void SendBaseToBack();
  void DeactiveAt(int index);  // hides a tab; the others close up

  void UpdateBadgeNumberAt(int index, int count) { At(index).UpdateBadge(count); }
  int GetBadgeNumberAt(int index) const { return At(index).GetBadgeCount(); }
  void UpdateNewAt(int index, bool isNew) { At(index).UpdateNew(isNew); }
  void SetNewIconY(float y);
  void FixFrameAt(int index, int frame) { At(index).FixFrame(frame); }

  // Numbers on all tabs: a text, or a value with its maximum. An index past the last tab is ignored.
  void AddTabText();
  void UpdateTextAt(int index, std::string_view value);
  void AddTabCurrentStatusValueText(NumberStyle numberStyle);
  void UpdateCurrentStatusValueTextAt(int index, int value1, int value2);
  void UpdateCountValueTextAt(int index, int value) { At(index).SetCountValueText(value); }
  void LockAt(int index, bool isLock, bool isLockIconVisible);

  void Destroy() override;

 private:
  TabButton& At(int index) const { return *tabButtons_.at(static_cast<std::size_t>(index)); }

  Callback callback_;
  std::vector<std::shared_ptr<TabButton>> tabButtons_;
  std::shared_ptr<MovieClip> base_;
};

}  // namespace game
