/*
 * Stacks modal alerts above the screens and assembles the standard one from templates. Create
 * copies a template and pushes the alert, which takes the back key and a pause lock and is shown
 * at once; title, message, picture and buttons are filled in afterwards. A tap, the back key or a
 * direct answer ends in Answer, which takes the alert off the stack, runs the callback and then
 * completes the awaited task. Dismiss goes the same way without the callback. ShowTop runs after a
 * push, and again when the visible alert leaves and another remains.
 */
#include "game/ui/alerts/alert.h"

#include <algorithm>
#include <utility>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/templates.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/signal_of.h"
#include "game/base/waiting/routine_host.h"
#include "game/base/waiting/timers.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/material_manager.h"
#include "game/ui/widgets/canvas/canvas_view.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/overlays/dialogs.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

// Shared by the alerts of the running loop. pending keeps the order of opening, so its last entry
// is the alert that is seen.
struct State {
  std::vector<Handle<CanvasAlert>> pending;
  // True when an alert comes into view, false when the seen one leaves. Opening A, opening B over
  // it, closing B and closing A raises true, true, false, true, false.
  SignalOf<bool> events;
};

// Drops alerts that were destroyed without Leave at each access, so that back() of a list that is
// not empty can be followed. A call may erase entries, so keep no iterator across another call.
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

// The most buttons of this style that fit side by side. SetButtons compares it with the limit of
// the neighbour.
int MostInARow(AlertButtonStyle style) {
  using enum AlertButtonStyle;
  return style == DARK_BROWN_1 || style == LIGHT_BROWN_1 ? 1 : style == DARK_BROWN_2 || style == LIGHT_BROWN_2 ? 2 : 3;
}

// XL has a width of its own. Sizes not named here, UNKNOWN among them, get 790 by 226.
Vector2 SizeOf(AlertImageSize size) {
  using enum AlertImageSize;
  if (size == XL) return {630, 804};
  return {790, size == NEWS_S || size == S ? 149.0f : size == NEWS_L || size == L ? 458.0f : 226.0f};
}

// Runs the callback whatever the choice was, also after Dismiss, since that completes the task
// too. The parameters are taken by value because the coroutine outlives the call that starts it.
Task<> CallAfter(Task<int> choice, std::function<void()> callback) {
  co_await choice;
  if (callback) callback();
}

// A picture from the web. Where none comes, the sign that it is loading stays.
class AlertBanner : public Component {
 public:
  static constexpr double TIMEOUT = 5;

  void Initialize(const AlertImage& image) {
    RectOf(Object()).sizeDelta = SizeOf(image.Size);
    url_ = image.Url;
    load_ = MaterialManager::LoadMaterialFromWebAsync(url_);
    until_ = GameTime().Time() + TIMEOUT;
  }

 private:
  void OnUpdate() override {
    // Goes on when the load has ended or the time is up: begun at game time 12, it gives up at 17.
    if (!load_ || (load_->keepWaiting() && GameTime().Time() < until_)) return;
    // Stops the updates, so that the outcome is shown or reported once.
    SetEnabled(false);
    if (const auto& material = load_->GetMaterial()) {
      MaterialImage::UpdateImage(Object().AddComponent<CanvasRawImage>(), material.get(), false,
                                 Object().Find("Indicator"));
    } else {
      // A load that still waits here can have passed the test above only by running out of time.
      const std::string reason = load_->keepWaiting() ? "timeout" : load_->error();
      ReportException(std::runtime_error("AlertImage(Url:" + url_ + "), message:" + reason));
    }
  }
  // Gives the material back also when the alert closes before the load has ended.
  void OnDestroy() override { ReleaseMaterial(load_); }

  std::string url_;
  std::shared_ptr<LoadMaterialOperation> load_;
  double until_ = 0;
};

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

// The alert must be on the stack before ShowTop, which shows whatever is last there. The content
// is still missing at this point; Create fills it in after the push.
void CanvasAlert::Push(Callback callback) {
  callback_ = std::move(callback);
  lockPause_ = std::make_shared<LockPause>();
  AwaitBackKey();
  Pending().emplace_back(this);
  ShowTop();
}

// Registers again before it answers. Answering leads to Leave, which drops the registration; in
// the reverse order a closed alert would take hold of the key once more.
void CanvasAlert::AwaitBackKey() {
  backKey_ = HardKeyInputService::RegisterOneShot([this] {
    AwaitBackKey();  // an alert that refuses the key keeps it from what lies below
    if (HardKeyBackable && IsSeen()) OnButtonClick(AlertIndex::CLOSE);
  });
}

// True as well when no alert is open.
bool CanvasAlert::IsSeen() {
  return !IsActive() || !AlertCanvas::Make().unseen->IsRaised();
}

// Needs at least one pending alert. One that comes back from under another passes through here
// again, so its shield is raised, its sound is played and its event is raised a second time.
void CanvasAlert::ShowTop() {
  AlertCanvas::ShowBackground();
  AlertCanvas::Make().unseen->Raise();
  UniqueEventSystem::NoteNewScreen();
  CanvasAlert& top = *Pending().back();
  for (const Handle<CanvasAlert>& alert : Pending()) alert->Object().SetActive(alert.Get() == &top);
  EngineUtils::StartAsyncRoutine(top.PlaySound());
  LoopState<State>().events.Raise(true);
}

// It is heard also when the alert has closed by then.
Steps CanvasAlert::PlaySound() {
  // A handle instead of the bare pointer, since the alert can be destroyed during the waits.
  const Handle<CanvasAlert> self = this;
  co_yield NEXT_FRAME;  // whoever has made it may name the sound
  if (!self) co_return;
  // Copied before the second wait, after which the alert and its SE may be gone.
  const std::string sound = SE;
  co_yield WaitForSeconds(0.25f);
  AudioManager::PlayAudioEvent(sound);
}

void CanvasAlert::Leave() {
  // Has to be read before the entry is erased, as afterwards the last entry is another alert or
  // none.
  const bool wasSeen = Pending().back().Get() == this;
  std::erase(Pending(), Handle<CanvasAlert>(this));
  // The key and the pause lock are given up at once, not when the object is finally destroyed,
  // which may be as late as the end of the frame.
  backKey_ = nullptr;
  lockPause_ = nullptr;
  Object().SetActive(false);
  Object().Destroy();
  // A covered alert goes unnoticed: what the player sees stays as it is, so neither event, sound
  // nor shield is due.
  if (!wasSeen) return;
  LoopState<State>().events.Raise(false);
  if (IsActive()) return ShowTop();
  AlertCanvas::HideBackground();
  UniqueEventSystem::NoteNewScreen();  // the second half of a double click would press what comes back from under it
}

void CanvasAlert::Hide() {
  if (IsActive()) Pending().back()->Dismiss();
}

void CanvasAlert::Dismiss() {
  if (selectedIndex_) return;
  // Set before Leave, whose event handlers may call back into this alert and must find it already
  // closed.
  selectedIndex_ = AlertIndex::CLOSE;
  callback_ = nullptr;
  Leave();
  selected_.SetResult(AlertIndex::CLOSE);
}

// The first test lets a second click through to Answer, which reports it. It also guards back():
// an answered alert may have left the stack empty, while an unanswered one is still on it. A tap
// on a covered alert is ignored.
void CanvasAlert::OnButtonClick(int index) {
  if (selectedIndex_ || Pending().back().Get() == this) Answer(index);
}

void CanvasAlert::Answer(int index) {
  // The first answer stands. After POSITIVE (1000), a call with NEGATIVE (2000) reports 2000 and
  // changes nothing. An answer after Dismiss is reported too.
  if (selectedIndex_) {
    return ReportException(std::logic_error("Alertのコールバックが2回以上コールされました。AlertIssueLog(" + issueLog_ +
                                            ", ButtonIndex: " + NumberText(index) + ")"));
  }
  // Stored before the callback runs, because IsSelectPositive and its siblings read it there.
  selectedIndex_ = index;
  const CompletionSource<int> selected = selected_;
  // Leaves before the callback, so that an alert opened by the callback does not cover one that is
  // already answered. The local copy of the source then completes the task without touching the
  // alert again.
  Leave();
  if (const Callback callback = std::exchange(callback_, nullptr)) callback(*this, index);
  selected.SetResult(index);
}

// What stands elsewhere now is new to the second half of a double click.
void CanvasAlert::MoveToTop(bool toTop) {
  isAtTop_ = toTop;
  UniqueEventSystem::NoteNewScreen();
}

void CanvasAlert::SetIssueLog(std::string_view title, std::string_view message) {
  issueLog_ = Format("Title: {0}, Message: {1}, AlertClass: Alert", {title, message});
}

// A panel that is higher than the screen becomes smaller, so that its buttons can be reached.
void CanvasAlert::OnLateUpdate() {
  // An alert that asks nothing takes taps without delay. This cannot be settled in Push, because
  // the buttons that IsQuestion looks at are added later.
  if (!IsQuestion()) AlertCanvas::Make().unseen->Lower();
  constexpr float MARGIN = 24;
  // The height below is right only after the layout has taken in the current texts and buttons.
  RebuildLayout(Object());
  const float room = RectOf(*Object().Parent()).Size().y - 2 * MARGIN,
              height = RectOf(*Object().Find("Panel")).Size().y;
  // On a parent 1136 high the room is 1088, so a panel of 1360 is scaled to 0.8. Without room the
  // scale stays 1, which also avoids a zero or negative one.
  const float scale = room > 0 && height > room ? room / height : 1;
  GetTransform().SetLocalScale({scale, scale, 1});
  // A centred panel of 544 in a room of 1088 moves up by 272, which leaves the margin above it.
  // One that was scaled down fills the room and does not move.
  RectOf(Object()).SetAnchoredPosition({0, isAtTop_ ? (room - height * scale) / 2 : 0, 0});
}

// --- the standard alert

enum class Alert::Part { HEADER, TITLE, TOP, MESSAGE, BODY, FOOTER, BUTTONS };

// The part's number is its index in the template's UIContainer, so the order of the enum and that
// of the container must change together.
SceneObject& Alert::Get(Part part) const {
  return *Object().GetComponent<UIContainer>()->GetObject(static_cast<int>(part));
}

CanvasText& Alert::TextOf(Part part) const {
  return Object().GetComponent<UIContainer>()->Slot<CanvasText>(part);
}

// The other overloads end here.
Alert& Alert::Create(const Title& title, std::string_view message, const AlertImage& image, Callback buttonAction,
                     const std::vector<AlertButton>& buttons) {
  Alert& alert = CanvasAlert::Create<Alert>("Alert", std::move(buttonAction));
  alert.SetText(title, message);
  alert.SetBanner(image);
  alert.SetButtons(buttons);
  return alert;
}

Alert& Alert::Create(const Title& title, std::string_view message, Callback buttonAction,
                     const std::vector<AlertButton>& buttons) {
  return Create(title, message, AlertImage(), std::move(buttonAction), buttons);
}

Alert& Alert::Create(const Title& title, std::string_view message, Callback closeButtonAction, const char* closeLabel) {
  // A null or empty label falls back to the standard one.
  const std::vector buttons{closeLabel && *closeLabel ? AlertButton::Close(closeLabel) : AlertButton::Close()};
  return Create(title, message, std::move(closeButtonAction), buttons);
}

Alert& Alert::Create(const Title& title, std::string_view message, std::string positiveLabel, std::string negativeLabel,
                     Callback buttonAction) {
  // The negative button is listed first and so comes first in the row. Both styles allow two side
  // by side, which keeps the pair together.
  const std::vector<AlertButton> buttons{{negativeLabel.empty() ? AlertLabel::NEGATIVE : negativeLabel,
                                          AlertButtonStyle::LIGHT_BROWN_2, AlertIndex::NEGATIVE},
                                         {positiveLabel.empty() ? AlertLabel::POSITIVE : positiveLabel,
                                          AlertButtonStyle::DARK_BROWN_2, AlertIndex::POSITIVE}};
  return Create(title, message, std::move(buttonAction), buttons);
}

// The timer and the back key close it through different paths, and Dismiss drops the alert's own
// callback. closeCallback therefore hangs on the task, which both paths complete.
Alert& Alert::CreateAutoClose(const Title& title, std::string_view message, int displaySeconds,
                              std::function<void()> closeCallback) {
  Alert& alert = Create(title, message, nullptr, std::vector<AlertButton>());
  // The timer counts milliseconds: 3 seconds become 3000. The handle covers an alert that was
  // closed before the time is up.
  Timer::SetTimeout(1000.0f * static_cast<float>(displaySeconds), [shown = Handle<Alert>(&alert)] {
    if (shown) shown->Dismiss();
  });
  Forget(CallAfter(alert.WaitUntilSelected(), std::move(closeCallback)));
  return alert;
}

void Alert::SetText(const Title& title, std::string_view message) {
  TextOf(Part::TITLE).text = title.value_or("");
  Get(Part::HEADER).SetActive(title && !title->empty());
  SetMessage(message);
  SetIssueLog(title.value_or("no title"), message);
}

void Alert::SetMessage(std::string_view message) {
  Get(Part::MESSAGE).SetActive(!message.empty());
  // Turns HTML font tags into the label's own: <font color=#ff0000>x</font> becomes
  // <color=#ff0000>x</color>.
  TextOf(Part::MESSAGE).text = Replace(Replace(message, "<font color=", "<color="), "</font>", "</color>");
}

void Alert::SetMessageLeftAlignment() {
  TextOf(Part::MESSAGE).align = TextAlign::LEFT;
}

void Alert::SetMessageColor(const Color& color) {
  TextOf(Part::MESSAGE).color = color;
}

void Alert::SetBanner(const AlertImage& image) {
  if (!image.Url.empty()) AddBodyTop("AlertBanner").AddComponent<AlertBanner>().Initialize(image);
}

void Alert::SetFooterMessage(std::string_view message, float fontSize, TextAlign align) {
  Get(Part::FOOTER).SetActive(!message.empty());
  CanvasText& footer = TextOf(Part::FOOTER);
  footer.text = message;
  footer.fontSize = fontSize;
  footer.align = align;
}

// Only words that can be closed ask nothing. What has been added to them may have buttons of its own.
bool Alert::IsQuestion() const {
  // An alert without buttons counts as a question as well. The second test relies on the body area
  // being inactive until something is added to it.
  const bool isClosedAlone = buttons_.size() == 1 && buttons_.front().first == AlertIndex::CLOSE;
  return !isClosedAlone || Get(Part::BODY).ActiveSelf();
}

void Alert::SetButtons(const std::vector<AlertButton>& buttons) {
  SceneObject* row = nullptr;
  int previousLimit = 0;
  for (const AlertButton& button : buttons) {
    // Skipped buttons are not recorded in buttons_ either, so GetAlertButton does not find them.
    if (button.Label.empty() || button.Style == AlertButtonStyle::UNKONWN) continue;
    const int limit = MostInARow(button.Style);
    // The stricter of two neighbours decides. With limits 3, 3, 2 the third button finds two in
    // the row, and min(2, 3) is 2, so it starts a new one. A limit of 1 puts a button apart from
    // those before and after it.
    if (!row || button.IsNewLine || std::ssize(row->Children()) >= std::min(limit, previousLimit))
      row = &AddContent("AlertButtonRow", Part::BUTTONS);
    previousLimit = limit;
    SceneObject& copy = Copy("AlertButton_" + std::string(EnumName(button.Style)), *row);
    copy.name = button.Label;
    copy.GetComponent<UIContainer>()->Slot<CanvasText>(0).text = button.Label;
    Button& control = *copy.GetComponent<Button>();
    control.normalColor = button.Color;
    // The index is copied, because button refers to the caller's list, which may be gone when the
    // tap comes.
    control.onClick = [this, index = button.Index] { OnButtonClick(index); };
    buttons_.emplace_back(button.Index, &copy);
  }
}

// Where several buttons report the same index, the one added first is returned.
SceneObject* Alert::GetAlertButton(int index) const {
  for (const auto& [reports, button] : buttons_)
    if (reports == index) return button.Get();
  return nullptr;
}

// Switches the area on first, since an empty one may be hidden. For the body this also makes
// IsQuestion true.
SceneObject& Alert::AddContent(std::string_view templateName, Part area) {
  Get(area).SetActive(true);
  return Copy(templateName, Get(area));
}

SceneObject& Alert::AddBody(std::string_view templateName) {
  return AddContent(templateName, Part::BODY);
}

SceneObject& Alert::AddBody(const SceneObject& original) {
  Get(Part::BODY).SetActive(true);
  return TemplateContainer::Instantiate(original, Get(Part::BODY), {});
}

SceneObject& Alert::AddBodyTop(std::string_view templateName) {
  return AddContent(templateName, Part::TOP);
}

}  // namespace game
