// Modal dialogs. They stand on one stack above all screens, and only the newest is seen. None that asks something
// answers a finger or the back key before the player has seen it, also when it comes back from under another
// (UnseenShield).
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
#include "game/definitions/rewards/result_messages.h"
#include "game/ui/widgets/buttons/label_button.h"

namespace game {

class LockPause;

namespace AlertIndex {
inline constexpr int CLOSE = -9999, POSITIVE = 1000, NEGATIVE = 2000, LAW_BUTTON = 999;
}

namespace AlertLabel {
inline constexpr const char *CLOSE = "閉じる", *POSITIVE = "は い", *NEGATIVE = "いいえ", *RETRY = "リトライ",
                            *QUIT = "終 了";
}

struct AlertButton {
  std::string Label;  // without one there is no button
  AlertButtonStyle Style;
  int Index;
  bool IsNewLine = false;
  engine::Color Color{1, 1, 1, 1};  // a tint

  static AlertButton Close(std::string label = AlertLabel::CLOSE) {
    return {std::move(label), AlertButtonStyle::LIGHT_BROWN_2, AlertIndex::CLOSE};
  }
};

struct AlertImage {
  std::string Url;  // without one there is no picture
  AlertImageSize Size = AlertImageSize::UNKNOWN;
};

struct AlertLink {
  std::string Link, Label;
};

// The base of every alert, on the root of its template, whose child "Panel" is what the player sees.
class CanvasAlert : public Component {
 public:
  // The alert has left the stack by then, and can be read until the frame ends.
  using Callback = std::function<void(const CanvasAlert&, int index)>;

  static bool IsActive();
  static bool IsSeen();  // the newest, for long enough to answer
  static void Hide();    // dismisses the newest
  [[nodiscard]] static Subscription OnAlertEvent(std::function<void(bool isAppear)> handler);

  bool HardKeyBackable = true;  // the back key chooses CLOSE
  std::string SE = "sfx_sys005";

  bool IsSelectClose() const { return selectedIndex_ == AlertIndex::CLOSE; }
  bool IsSelectPositive() const { return selectedIndex_ == AlertIndex::POSITIVE; }
  bool IsSelectNegative() const { return selectedIndex_ == AlertIndex::NEGATIVE; }

  Task<int> WaitUntilSelected() const { return selected_.GetTask(); }
  void OnButtonClick(int index);  // only the alert that is seen takes a choice; a second one is reported
  void Answer(int index);         // in place of the player, also while another alert covers this one
  // Takes this one away, wherever it stands: it calls nobody back, and who waits for it gets CLOSE.
  void Dismiss();
  void MoveToTop(bool toTop);                                          // out of the keyboard's way
  void SetIssueLog(std::string_view title, std::string_view message);  // what a report says of it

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
  virtual bool IsQuestion() const { return true; }
  void Push(Callback callback);
  void Leave();
  void AwaitBackKey();
  Steps PlaySound();
  void OnLateUpdate() override;

  Callback callback_;
  CompletionSource<int> selected_;
  std::optional<int> selectedIndex_;
  Subscription backKey_;
  std::shared_ptr<LockPause> lockPause_;
  std::string issueLog_ = "Title: no title, Message: no message";
  bool isAtTop_ = false;
};

// A title, a picture, a message, further content and rows of buttons.
class Alert : public CanvasAlert {
 public:
  using Title = std::optional<std::string>;

  static Alert& Create(const Title& title, std::string_view message, const AlertImage& image, Callback buttonAction,
                       const std::vector<AlertButton>& buttons);
  static Alert& Create(const Title& title, std::string_view message, Callback buttonAction,
                       const std::vector<AlertButton>& buttons);
  static Alert& Create(const Title& title, std::string_view message, Callback closeButtonAction = nullptr,
                       const char* closeLabel = AlertLabel::CLOSE);
  static Alert& Create(const Title& title, std::string_view message, std::string positiveLabel,
                       std::string negativeLabel, Callback buttonAction = nullptr);
  // Without buttons. It calls back once, when its time is over or the back key has closed it.
  static Alert& CreateAutoClose(const Title& title, std::string_view message, int displaySeconds,
                                std::function<void()> closeCallback = nullptr);

  void SetText(const Title& title, std::string_view message);
  void SetMessage(std::string_view message);
  void SetMessageLeftAlignment();
  void SetMessageColor(const Color& color);
  void SetBanner(const AlertImage& image);
  void SetFooterMessage(std::string_view message, float fontSize = 28, TextAlign align = TextAlign::LEFT);
  void SetButtons(const std::vector<AlertButton>& buttons);  // below those that it has
  SceneObject* GetAlertButton(int index) const;              // null: it has none

  // A copy of the shipped template "UI/NAME", below or above the message.
  SceneObject& AddBody(std::string_view templateName);
  SceneObject& AddBodyTop(std::string_view templateName);
  SceneObject& AddBody(const SceneObject& original);  // a copy of any other

 private:
  bool IsQuestion() const override;
  enum class Part;
  SceneObject& Get(Part part) const;
  CanvasText& TextOf(Part part) const;
  SceneObject& AddContent(std::string_view templateName, Part area);

  std::vector<std::pair<int, ObjectRef>> buttons_;
};

}  // namespace game
