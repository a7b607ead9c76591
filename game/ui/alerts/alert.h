// Modal dialogs. They stand on one stack above all screens, and only the newest is seen.
//
//   Task<int> asking = Alert::Create("確認", "よろしいですか？", "は い", "いいえ").WaitUntilSelected();
//   if (const int answer = co_await asking; answer == AlertIndex::POSITIVE) ...
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/canvas_element.h"
#include "engine/run/signal.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

namespace AlertIndex {
inline constexpr int CLOSE = -9999, POSITIVE = 1000, NEGATIVE = 2000, LAW_BUTTON = 999;
}

namespace AlertLabel {
inline constexpr const char *CLOSE = "閉じる", *POSITIVE = "は い", *NEGATIVE = "いいえ", *RETRY = "リトライ", *QUIT = "終 了";
}

// 1 is large and 2 is medium.
enum class AlertButtonStyle { DARK_BROWN_1 = 1, DARK_BROWN_2 = 2, LIGHT_BROWN_1 = 4, LIGHT_BROWN_2 = 5 };

struct AlertButton {
  std::string Label;  // without one there is no button
  AlertButtonStyle Style;
  int Index;
  bool IsNewLine = false;

  static AlertButton Close(std::string label = AlertLabel::CLOSE) {
    return {std::move(label), AlertButtonStyle::LIGHT_BROWN_2, AlertIndex::CLOSE};
  }
};

// The base of every alert, on the root of its template.
class CanvasAlert : public Component {
 public:
  using Callback = std::function<void(const CanvasAlert&, int index)>;  // the alert has left the stack by then

  static bool IsActive();
  static void Hide();  // takes the newest away: it calls nobody back, and who waits for it gets CLOSE
  [[nodiscard]] static Subscription OnAlertEvent(std::function<void(bool isAppear)> handler);

  bool HardKeyBackable = true;  // the back key chooses CLOSE
  std::string SE = "sfx_sys005";

  bool IsSelectClose() const { return selectedIndex_ == AlertIndex::CLOSE; }
  bool IsSelectPositive() const { return selectedIndex_ == AlertIndex::POSITIVE; }
  bool IsSelectNegative() const { return selectedIndex_ == AlertIndex::NEGATIVE; }

  Task<int> WaitUntilSelected() const { return selected_.GetTask(); }
  void OnButtonClick(int index);  // only the alert that is seen takes a choice

 protected:
  // From the shipped template "UI/NAME". It is on the stack and shown.
  template <class T>
  static T& Create(std::string_view templateName, Callback callback) {
    T& alert = CopyTemplate(templateName).AddComponent<T>();
    alert.Push(std::move(callback));
    return alert;
  }

 private:
  static SceneObject& CopyTemplate(std::string_view name);
  static void ShowTop();
  void Push(Callback callback);
  void Leave();
  void AwaitBackKey();
  Steps PlaySound();

  Callback callback_;
  CompletionSource<int> selected_;
  std::optional<int> selectedIndex_;
  Subscription backKey_;
};

// A title, a message and rows of buttons.
class Alert : public CanvasAlert {
 public:
  using Title = std::optional<std::string>;

  static Alert& Create(const Title& title, std::string_view message, Callback buttonAction,
                       const std::vector<AlertButton>& buttons);
  static Alert& Create(const Title& title, std::string_view message, Callback closeButtonAction = nullptr,
                       const char* closeLabel = AlertLabel::CLOSE);
  static Alert& Create(const Title& title, std::string_view message, std::string positiveLabel,
                       std::string negativeLabel, Callback buttonAction = nullptr);

  void SetMessage(std::string_view message);
  void SetMessageLeftAlignment();
  void SetButtons(const std::vector<AlertButton>& buttons);  // below those that it has

 private:
  enum class Part;
  SceneObject& Get(Part part) const;
};

}  // namespace game
