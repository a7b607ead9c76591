/*
 * Runs two ways of speaking, a panel of stamps and a stack of balloons, both reached as single
 * views through TheView. The panel takes its stamps from SetData, draws the current tab in
 * OnSelectTab and reports clicks through a callback; its sound and its close callback hang on
 * animation events, not on Show and Hide themselves. AddSerifUI loads a picture if one is asked
 * for, creates a balloon and lets Fill measure the words, then moves the older balloons and the
 * next marker by the height gained. WaitTap holds a sequence until the shade is tapped.
 */
#include "game/stage/hud/talk.h"

#include <algorithm>

#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/notices.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

constexpr std::string_view TALK_SOUND = SE::PAGING;

// The stamp buttons take slots 0 to 8, so TABS is 9 and OUTSIDE 10; a change of BUTTON_COUNT
// shifts both.
enum StampSlot { TABS = StampUIView::BUTTON_COUNT, OUTSIDE };
enum SerifSlot { BALLOONS, NEXT_MARKER };
constexpr float BALLOON_PITCH = 190;
constexpr float LEAST_GROWTH_WITH_PICTURE = 60;

// With the slots: its plate, its words, and the speaker's picture.
class Balloon : public HudView {
 public:
  // Gives the height by which it has grown.
  float Fill(std::string text, Region region, Tribe tribe, const std::shared_ptr<Texture>& picture) {
    auto& label = Slot<CanvasText>(1);
    label.text = std::move(text);
    const Vector2 room = RectOf(label.Object()).Size();
    // Measured after the words are set. Where the room is 100 high and the text needs 130, the
    // growth is 30, or 60 with a picture. Text that fits gives 0 without one, so the plate does
    // not shrink.
    const float growth = std::max(label.PreferredSize(room.x).y - room.y, picture ? LEAST_GROWTH_WITH_PICTURE : 0);
    // Adds to the present size, so a second Fill would make the plate grow again.
    RectOf(Slot(0)).sizeDelta.y += growth;
    GetAnimator().SetInteger("Base", static_cast<int>(region) - 1);
    GetAnimator().SetInteger("Tribe", static_cast<int>(tribe));
    if (picture) Slot<CanvasImage>(2).sprite = WholeSprite(picture);
    return growth;
  }
};

}  // namespace

// --- stamps

Routine2Ptr StampUIView::Initialize(SceneObject& parent) {
  return TheView<StampUIView>::Create("ui/common/stampui", "StampUI", parent);
}

void StampUIView::Finalizer() {
  TheView<StampUIView>::Destroy();
}

StampUIView* StampUIView::Instance() {
  return TheView<StampUIView>::Get();
}

bool StampUIView::IsShow() {
  return Instance() && Instance()->GetAnimator().GetBool("isShow");
}

void StampUIView::SetReference() {
  Rect().Fill();
  for (int i = 0; i < BUTTON_COUNT; ++i) Keep(Slot<KWButton>(i).onClick.Subscribe([this, i] { OnClick(i); }));
  int tab = 0;
  for (SceneObject* control : Slot(TABS).Children()) {
    Keep(control->GetOrAddComponent<KWButton>().onClick.Subscribe([this, number = tab++] { OnSelectTab(number); }));
  }
  Keep(Slot<KWButton>(OUTSIDE).onClick.Subscribe([this] { Hide(); }));
  OnAnimationEvents([this](const std::string& event) { OnAnimationEvent(event); });
}

void StampUIView::SetData(std::vector<StampInfo> stamps, int tabs,
                          std::function<void(const std::string& id)> selectedCallback,
                          std::function<void()> closeCallback) {
  stamps_.clear();
  filledTabs_.clear();
  // Noted at once, while stamps_ fills as the pictures load, so a tab whose pictures are still
  // under way is not marked empty.
  for (const StampInfo& stamp : stamps) filledTabs_.push_back(stamp.tab);
  tabs_ = tabs;
  selectedCallback_ = std::move(selectedCallback);
  closeCallback_ = std::move(closeCallback);
  // With tabs at 2, controls 0 and 1 are active and the rest hidden.
  for (int tab = 0; SceneObject * control : Slot(TABS).Children()) control->SetActive(tab++ < tabs);
  // Ends the loading begun by an earlier call, which could otherwise add its stamps to the new
  // list.
  StopAllRoutines();
  // Loaded one after another. An arrival does not redraw the panel; the stamp appears with the
  // next OnSelectTab.
  StartRoutine(SerialOver(stamps, [this](const StampInfo& stamp) {
    return LoadSprite("stamp/" + stamp.id, stamp.id + "_thumb",
                      [this, stamp](auto sprite) { stamps_.emplace_back(stamp).sprite = std::move(sprite); });
  }));
}

void StampUIView::Show() {
  OnSelectTab(currentTab_);
  GetAnimator().SetBool("isShow", true);
}

void StampUIView::Hide() {
  GetAnimator().SetBool("isShow", false);
}

// The pointer leads into stamps_ and holds only until that list changes. Null also stands for a
// stamp whose picture has not arrived.
const StampInfo* StampUIView::StampAt(int position) const {
  const auto found = std::ranges::find_if(
      stamps_, [&](const StampInfo& stamp) { return stamp.tab == currentTab_ && stamp.position == position; });
  return found == stamps_.end() ? nullptr : &*found;
}

void StampUIView::OnSelectTab(int tab) {
  currentTab_ = tab;
  GetAnimator().SetInteger("Selected", tab);
  GetAnimator().SetBool("isEmpty", std::ranges::find(filledTabs_, tab) == filledTabs_.end());
  for (int i = 0; i < BUTTON_COUNT; ++i) {
    const StampInfo* stamp = StampAt(i);
    Slot<UITemplateInstance>(i).SetInteger("State",
                                           static_cast<int>(stamp ? StampButtonState::STAMP : StampButtonState::BLANK));
    // A blank button gets a null sprite, or the picture of the tab shown before would stay.
    if (SceneObject* thumbnail = Slot(i).Find("Thumbnail"))
      thumbnail->GetOrAddComponent<CanvasImage>().sprite = stamp ? stamp->sprite : nullptr;
  }
}

void StampUIView::OnClick(int position) {
  const StampInfo* stamp = StampAt(position);
  // The flag read by IsShow falls as soon as Hide is called, so later clicks are ignored. The id
  // goes out as a copy, because the callback may call SetData, which empties stamps_.
  if (stamp && IsShow() && selectedCallback_) selectedCallback_(std::string(stamp->id));
}

void StampUIView::OnAnimationEvent(const std::string& event) {
  // A panel without tabs makes no sound and does not report its closing.
  if (tabs_ == 0 || (event != "Show" && event != "Hide")) return;
  AudioManager::PlayAudioEvent(TALK_SOUND);
  // Drawn again, to pick up pictures that have arrived since Show was called.
  if (event == "Show") return OnSelectTab(currentTab_);
  // Called through a copy, so that the callback may replace closeCallback_ through SetData while
  // it runs.
  if (const auto closed = closeCallback_) closed();
}

// --- balloons

Routine2Ptr SerifUIView::Initialize(SceneObject& parent) {
  return TheView<SerifUIView>::Create("ui/battle/serifui", "SerifUI", parent);
}

void SerifUIView::Finalizer() {
  TheView<SerifUIView>::Destroy();
}

SerifUIView* SerifUIView::Instance() {
  return TheView<SerifUIView>::Get();
}

void SerifUIView::SetReference() {
  // The marker's place before there is a balloon. SetBalloonSpace counts from it each time, so the
  // shifts do not add up.
  serifNextPos_ = RectOf(Slot(NEXT_MARKER)).AnchoredPosition();
  Slot(NEXT_MARKER).SetActive(false);
}

// A speaker whose picture fails to load speaks without it.
Routine2Ptr SerifUIView::AddSerifUI(std::string text, Region region, std::string charaAssetId, Tribe tribe) {
  // A box shared between the load, which fills it, and the later steps, which read it.
  const auto picture = std::make_shared<std::shared_ptr<Texture>>();
  const auto fill = [=, this](SceneObject& object) {
    // Put first among its siblings, because SetBalloonSpace takes the front child for the newest.
    object.SetSiblingIndex(0);
    SetBalloonSpace(AddTo<Balloon>(object).Fill(text, region, tribe, *picture));
  };
  const auto create = [=, this] {
    return *picture ? CreateFromBundle("ui/battle/serifchara/on", "CharaModeOnSerif", &Slot(BALLOONS), fill)
                    : CreateFromBundle("ui/battle/serifchara/off", "CharaModeOffSerif", &Slot(BALLOONS), fill);
  };
  // Lazy puts off the choice between the two prefabs until the loading step is over; made earlier,
  // it would find no picture.
  return Routine2::Serial(charaAssetId.empty()
                              ? Routine2::Empty()
                              : LoadCharaPicture(charaAssetId, "piece", [picture](auto loaded) { *picture = loaded; }),
                          Lazy(create));
}

void SerifUIView::SetBalloonSpace(float height) {
  const auto balloons = Slot(BALLOONS).Children();
  for (SceneObject* balloon : balloons) {
    // Older balloons make room by the pitch plus the newest one's growth: a height of 30 moves
    // them by 220.
    const bool isNewest = balloon == balloons.front();
    if (!isNewest)
      RectOf(*balloon).SetAnchoredPosition(RectOf(*balloon).AnchoredPosition() - Vector3{0, BALLOON_PITCH + height, 0});
    balloon->GetOrAddComponent<Animator>().SetTrigger(isNewest ? "isShowNewBalloon" : "isShowPreviousBalloon");
  }
  if (balloons.size() > 1) GetAnimator().SetTrigger("isNewBalloon");
  AudioManager::PlayAudioEvent(TALK_SOUND);
  RectOf(Slot(NEXT_MARKER)).SetAnchoredPosition(serifNextPos_ - Vector3{0, height, 0});
  Slot(NEXT_MARKER).SetActive(true);
  GetAnimator().SetBool("isSerifNext", true);
}

Routine2Ptr SerifUIView::WaitTap() {
  return WaitForPlayer(Lazy([this] {
    const Handle<BGShadeView> shade = BGShadeView::Instance();
    // The handler doubles as a flag: a tap clears it, and the wait lasts while it is set. Without
    // a shade the wait ends at once.
    if (shade) shade->onClick = [shade] { shade->onClick = nullptr; };
    return While("a tap on the shade", [shade] { return shade && shade->onClick; });
  }));
}

// DestroyNow takes the child out at once. With a deferred destruction the loop would keep finding
// the same front child.
void SerifUIView::BalloonRemove() {
  while (!Slot(BALLOONS).Children().empty()) Slot(BALLOONS).Children().front()->DestroyNow();
  Slot(NEXT_MARKER).SetActive(false);
}

}  // namespace game
