/*
 * Drives the footers that show loading progress and the panels that rotate tips. SetProgress
 * stores a target, and Ease moves the bar towards it on each frame; when the bar is full,
 * ShowCompletion plays the ending of the subclass and a timer then calls onCompleteEnd. Both tip
 * panels leave the choice to TipRotation, which reads the tips from JSON, picks one, records its
 * id in the preferences and hands it to the panel's callback, at once and then at each interval.
 * The timer callbacks hold a bare this, so Destroy stops them in the display-object views.
 */
#include "game/ui/chrome/waiting_views.h"

#include <set>

#include "engine/base/crash_report.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/device/platform.h"
#include "engine/draw/templates.h"
#include "engine/run/time.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/scene_objects.h"
#include "game/base/view/layout_utils.h"
#include "game/services/app/user_prefs.h"
#include "game/ui/chrome/parts.h"

namespace game {

using namespace ChromeParts;
using namespace CorvaneText;

namespace {

constexpr std::string_view SEEN_TIPS = "_tips_";

// The mark fades in and out, by `step` radians a frame.
void Pulse(DisplayObject& mark, float step) {
  // One fade in and out takes pi / step frames, about 31 for a step of 0.1 and 63 for 0.05.
  mark.addEventListener(Event::ENTER_FRAME,
                        [&mark, step, angle = 0.0f]() mutable { mark.alpha = std::abs(std::sin(angle += step)); });
}

bool Shows(HintType type, std::string_view category) {
  if (type == HintType::ALL) return true;
  if (type == HintType::MAIN) return category == "main";
  // BATTLE takes the battle, pvp and quest tips; PVP leaves out quest, and QUEST leaves out pvp.
  return category == "battle" || (category == "pvp" && type != HintType::QUEST) ||
         (category == "quest" && type != HintType::PVP);
}

TipRotation::Tip MakeTip(int id, std::string_view title, std::string_view text) {
  return {id, "TIPS No." + NumberText(id, 4), std::string(title), std::string(text)};
}

std::vector<TipRotation::Tip> ReadTips(std::string_view json, HintType type) {
  try {
    if (!json.empty()) {
      std::vector<TipRotation::Tip> tips;
      // An id that is not a number becomes 0. If no tip suits the type, the list is returned
      // empty; the tip at the end is for JSON that is empty or damaged.
      for (const JsonNode& tip : JsonNode::Parse(json).Items())
        if (Shows(type, tip["category"].Value()))
          tips.push_back(
              MakeTip(TryReadNumber<int>(tip["id"].Value()).value_or(0), tip["title"].Value(), tip["text"].Value()));
      return tips;
    }
  } catch (const JsonError& error) {
    ReportException(error);
  }
  return {MakeTip(1, "電波のいいところで遊ぼう", "ケストロヴァは、Wi-Fi環境など電波のいいところで遊ぼう！")};
}

}  // namespace

IProgressView::IProgressView(std::string_view symbol, std::string_view barName, std::function<void()> completeEnd)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_DOWNLOAD_HINT, symbol)),
      onCompleteEnd(std::move(completeEnd)),
      bar_(AsMovieClip(Asset(), barName)) {
  bar_->scaleX = 0;
  LayoutUtils::FitToStageWidth(*Asset());
  LayoutUtils::BottomLeft(*Asset(), 0, 0, true);
}

void IProgressView::ShowAt(DisplayObjectContainer& container) {
  container.AddChild(shared_from_this());
  addEventListener(Event::ENTER_FRAME, [this] { Ease(); });
}

void IProgressView::Ease() {
  if (bar_->scaleX < 0.999f) {
    // Each frame covers a tenth of what is left, so with a target of 1 the bar goes 0.1, 0.19,
    // 0.271 and passes 0.999 after about 66 frames. The max keeps it from moving back when the
    // target drops. A target that stays below the limit does not end it.
    bar_->scaleX += std::max(std::min(target_, 1.0f) - bar_->scaleX, 0.0f) * 0.1f;
    return;
  }
  removeAllEventListeners(Event::ENTER_FRAME);
  ending_.Start(ShowCompletion(), [this] {
    // The callback may destroy this view, so it runs from a local copy and nothing touches the
    // view after it. This kind of timer repeats, as TipRotation relies on, so it is stopped first.
    const auto callback = onCompleteEnd;
    ending_.Stop();
    if (callback) callback();
  });
}

void IProgressView::Destroy() {
  // The parent may hold the last reference, so this one keeps the view alive until the function
  // returns.
  const auto kept = shared_from_this();
  ending_.Stop();
  removeAllEventListeners(Event::ENTER_FRAME);
  RemoveFromParent();
}

DownloadBarView::DownloadBarView(std::function<void()> completeEnd)
    : IProgressView("DownLoadBarView", "progressBarMc", std::move(completeEnd)) {
  Pulse(*AsMovieClip(Asset(), "nowDownloadingMc"), 0.1f);
}

float DownloadBarView::ShowCompletion() {
  AsMovieClip(Asset(), "nowDownloadingMc")->visible = bar_->visible = false;
  MovieClip& mark = *AsMovieClip(Asset(), "completeMc");
  FadeIn(&mark, 0.4f, 0, false, "easeOutSine")->OnComplete([&mark] {
    // After the fade the mark blinks three times: left runs from 5 to 0, hiding it at odd values,
    // and at 0 it stays visible.
    mark.addEventListener(Event::ENTER_FRAME,
                          [&mark, left = 6]() mutable { mark.visible = left == 0 || --left % 2 == 0; });
  });
  return 1.1f;
}

DownloadBarWithCommentView::DownloadBarWithCommentView(std::function<void()> completeEnd)
    : IProgressView("DownLoadBarWithCommentView", "bar_mc", std::move(completeEnd)) {
  constexpr Color COLOR = ColorUtils::HexToColor(0x918A7D);
  title_ = Place(*Asset(),
                 Field(FONT_MINCYO, COLOR, 40, TextFormat::CENTER, LayoutUtils::PSD_W, "データダウンロード中"), 0, 40);
  hint_ =
      Place(*Asset(), Field(FONT_GOTHIC, COLOR, 30, TextFormat::CENTER, LayoutUtils::PSD_W, "※Wi-Fi環境を推奨"), 0, 90);
  // Starts one height lower, so that ShowAt can slide it up to 0.
  y = Asset()->height();
}

void DownloadBarWithCommentView::ShowAt(DisplayObjectContainer& container) {
  IProgressView::ShowAt(container);
  MoveTo(0, 0, 0.3f, nullptr, 0, true, "easeInOutExpo");
}

float DownloadBarWithCommentView::ShowCompletion() {
  SetColor(*title_, COLOR_YELLOW);
  title_->SetText("データダウンロード完了");
  MoveTo(0, 60, 0.2f, title_.get());
  hint_->visible = false;
  return 1;
}

void TipRotation::Start(std::string_view tipsJson, HintType type, std::function<void(const Tip&)> show) {
  Stop();
  tips_ = ReadTips(tipsJson, type);
  // Next needs at least one tip to choose from. With none, show is not called at all.
  if (tips_.empty()) return;
  show(Next());
  timer_.Start(HINT_INTERVAL, [this, show = std::move(show)] { show(Next()); });
}

TipRotation::Tip TipRotation::Next() {
  Preferences& preferences = *GamePlatform().preferences;
  std::set<int> seen;
  for (const std::string& piece : Split(preferences.GetString(SEEN_TIPS), ","))
    if (const std::optional<int> id = TryReadNumber<int>(piece)) seen.insert(*id);
  std::vector<Tip> unseen = tips_;
  std::erase_if(unseen, [&](const Tip& tip) { return seen.contains(tip.id); });
  // With tips 1, 2 and 3 and "1,3," stored, 2 is the one choice; it is new and the list becomes
  // "1,2,3,". From then on all three are drawn at random and none is new.
  const std::vector<Tip>& choices = unseen.empty() ? tips_ : unseen;
  Tip tip = choices[static_cast<std::size_t>(LegacyRandom().Next(static_cast<int>(choices.size())))];
  tip.isNew = seen.insert(tip.id).second;
  std::string ids;
  for (const int id : seen) ids += NumberText(id) + ",";
  preferences.SetString(SEEN_TIPS, ids);
  if (tip.isNew) UserPrefs::Save();
  return tip;
}

HintPalletView::HintPalletView(HintType hintType, float fromBottom)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_DOWNLOAD_HINT, "HintPalleteView")),
      type_(hintType) {
  title_ = Place(*Asset(), Field(FONT_MINCYO, COLOR_YELLOW_GRAY, 48, TextFormat::CENTER, 860), 50, 75);
  detail_ = Place(
      *Asset(), CreateField(CreateFormat(FONT_GOTHIC, COLOR_YELLOW_GRAY, 36, TextFormat::LEFT, true, 1.52f)), 50, 158);
  detail_->SetWidth(868);
  detail_->SetHeight(200);
  number_ = Place(*Asset(), Field(FONT_NUMBER, BLACK, 30, TextFormat::LEFT, 220), 25, 4);
  Pulse(*AsMovieClip(Asset(), "newMarkMc"), 0.05f);
  AsMovieClip(Asset(), "newMarkMc")->visible = false;
  LayoutUtils::ScaleToStageScale(*Asset());
  x = (LayoutUtils::STAGE_W - Asset()->width()) / 2;
  // fromBottom is in units of the artwork and shrinks with it: 504 at a scale of 0.5 puts y 252
  // above the lower edge.
  y = LayoutUtils::STAGE_H - fromBottom * Asset()->scaleX;
}

void HintPalletView::ShowAt(std::string_view tipsJson, DisplayObjectContainer& target) {
  // Without this a call after Destroy would add the view again and restart its timer.
  if (isDestroyed_) return;
  target.AddChild(shared_from_this());
  rotation_.Start(tipsJson, type_, [this](const TipRotation::Tip& tip) {
    title_->SetText(tip.title);
    detail_->SetText(tip.text);
    number_->SetText(tip.number);
    AsMovieClip(Asset(), "newMarkMc")->visible = tip.isNew;
  });
}

void HintPalletView::Destroy() {
  const auto kept = shared_from_this();
  isDestroyed_ = true;
  rotation_.Stop();
  RemoveFromParent();
}

HintPalletCanvasView& HintPalletCanvasView::In(SceneObject& place) {
  if (auto* there = place.GetComponentInChildren<HintPalletCanvasView>(true)) return *there;
  SceneObject& panel = Templates::Get("UI/HintPallet").Clone(&place);
  EngineUtils::SetLayer(panel, place.layer);
  return panel.AddComponent<HintPalletCanvasView>();
}

void HintPalletCanvasView::Show(std::string_view tipsJson, HintType hintType) {
  Object().SetActive(true);
  // Start stops an earlier rotation, so calling Show again does not leave two timers running.
  rotation_.Start(tipsJson, hintType, [this](const TipRotation::Tip& tip) {
    Object().Find("Title")->GetComponent<CanvasText>()->text = tip.title;
    Object().Find("Detail")->GetComponent<CanvasText>()->text = tip.text;
    Object().Find("Tab/No")->GetComponent<CanvasText>()->text = tip.number;
    Object().Find("NewMark")->SetActive(tip.isNew);
  });
}

}  // namespace game
