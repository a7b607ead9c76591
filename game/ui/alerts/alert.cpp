#include "game/ui/alerts/alert.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/templates.h"
#include "engine/run/loop_state.h"
#include "game/base/signal_of.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/ui/widgets/overlays/dialogs.h"

namespace game {
namespace {

struct State {
  std::vector<Handle<CanvasAlert>> pending;
  SignalOf<bool> events;
};

std::vector<Handle<CanvasAlert>>& Pending() {
  auto& pending = LoopState<State>().pending;
  std::erase_if(pending, [](const Handle<CanvasAlert>& alert) { return !alert; });
  return pending;
}

SceneObject& Copy(std::string_view name, SceneObject& parent) {
  SceneObject& copy = Templates::Get("UI/" + std::string(name)).Clone(&parent);
  copy.SetActive(true);
  return copy;
}

std::string Replace(std::string text, std::string_view from, std::string_view to) {
  for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
    text.replace(at, from.size(), to);
  return text;
}

}  // namespace

bool CanvasAlert::IsActive() {
  return !Pending().empty();
}

Subscription CanvasAlert::OnAlertEvent(std::function<void(bool)> handler) {
  return LoopState<State>().events.Subscribe(std::move(handler));
}

SceneObject& CanvasAlert::CopyTemplate(std::string_view name) {
  return Copy(name, *AlertCanvas::Make().canvas);
}

void CanvasAlert::Push(Callback callback) {
  callback_ = std::move(callback);
  AwaitBackKey();
  Pending().emplace_back(this);
  ShowTop();
}

void CanvasAlert::AwaitBackKey() {
  backKey_ = HardKeyInputService::RegisterOneShot([this] {
    AwaitBackKey();  // an alert that refuses the key keeps it from what lies below
    if (HardKeyBackable) OnButtonClick(AlertIndex::CLOSE);
  });
}

void CanvasAlert::ShowTop() {
  AlertCanvas::ShowBackground();
  CanvasAlert& top = *Pending().back();
  for (const Handle<CanvasAlert>& alert : Pending()) alert->Object().SetActive(alert.Get() == &top);
  top.StartRoutine(top.PlaySound());
  LoopState<State>().events.Raise(true);
}

Steps CanvasAlert::PlaySound() {
  co_yield WaitForSeconds(0.25f);
  AudioManager::PlayAudioEvent(SE);
}

void CanvasAlert::Leave() {
  Pending().pop_back();
  backKey_ = nullptr;
  Object().SetActive(false);
  Object().Destroy();
  LoopState<State>().events.Raise(false);
  IsActive() ? ShowTop() : AlertCanvas::HideBackground();
}

void CanvasAlert::Hide() {
  if (!IsActive()) return;
  CanvasAlert& top = *Pending().back();
  top.callback_ = nullptr;
  top.OnButtonClick(AlertIndex::CLOSE);
}

void CanvasAlert::OnButtonClick(int index) {
  if (!IsActive() || Pending().back().Get() != this) return;
  selectedIndex_ = index;
  const CompletionSource<int> selected = selected_;
  Leave();
  if (const Callback callback = std::exchange(callback_, nullptr)) callback(*this, index);
  selected.SetResult(index);
}

// --- the standard alert

enum class Alert::Part { TITLE, MESSAGE, BUTTONS };

SceneObject& Alert::Get(Part part) const {
  return *Object().GetComponent<UIContainer>()->GetObject(static_cast<int>(part));
}

Alert& Alert::Create(const Title& title, std::string_view message, Callback buttonAction,
                     const std::vector<AlertButton>& buttons) {
  Alert& alert = CanvasAlert::Create<Alert>("Alert", std::move(buttonAction));
  alert.Get(Part::TITLE).GetComponent<CanvasText>()->text = title.value_or("");
  alert.Get(Part::TITLE).SetActive(title && !title->empty());
  alert.SetMessage(message);
  alert.SetButtons(buttons);
  return alert;
}

Alert& Alert::Create(const Title& title, std::string_view message, Callback closeButtonAction, const char* closeLabel) {
  const std::vector buttons{closeLabel && *closeLabel ? AlertButton::Close(closeLabel) : AlertButton::Close()};
  return Create(title, message, std::move(closeButtonAction), buttons);
}

Alert& Alert::Create(const Title& title, std::string_view message, std::string positiveLabel, std::string negativeLabel,
                     Callback buttonAction) {
  const std::vector<AlertButton> buttons{
      {negativeLabel.empty() ? AlertLabel::NEGATIVE : negativeLabel, AlertButtonStyle::LIGHT_BROWN_2, AlertIndex::NEGATIVE},
      {positiveLabel.empty() ? AlertLabel::POSITIVE : positiveLabel, AlertButtonStyle::DARK_BROWN_2, AlertIndex::POSITIVE}};
  return Create(title, message, std::move(buttonAction), buttons);
}

void Alert::SetMessage(std::string_view message) {
  Get(Part::MESSAGE).SetActive(!message.empty());
  Get(Part::MESSAGE).GetComponent<CanvasText>()->text =
      Replace(Replace(std::string(message), "<font color=", "<color="), "</font>", "</color>");
}

void Alert::SetMessageLeftAlignment() {
  Get(Part::MESSAGE).GetComponent<CanvasText>()->align = TextAlign::LEFT;
}

void Alert::SetButtons(const std::vector<AlertButton>& buttons) {
  using enum AlertButtonStyle;
  SceneObject* row = nullptr;
  int room = 0;  // in medium buttons
  for (const AlertButton& button : buttons) {
    if (button.Label.empty()) continue;
    const bool isLarge = button.Style == DARK_BROWN_1 || button.Style == LIGHT_BROWN_1;
    const bool isDark = button.Style == DARK_BROWN_1 || button.Style == DARK_BROWN_2;
    const int needs = isLarge ? 2 : 1;
    if (room < needs || button.IsNewLine) {
      row = &Copy("AlertButtonRow", Get(Part::BUTTONS));
      room = 2;
    }
    room -= needs;
    SceneObject& copy = Copy(isDark ? "AlertButtonDark" : "AlertButtonLight", *row);
    copy.name = button.Label;
    if (isLarge) RectOf(copy).SetSize({600, 100});
    copy.GetComponent<UIContainer>()->GetObject<CanvasText>(0)->text = button.Label;
    copy.GetComponent<Button>()->onClick = [this, index = button.Index] { OnButtonClick(index); };
  }
}

}  // namespace game
