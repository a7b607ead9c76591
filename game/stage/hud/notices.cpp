/*
 * Creates and drives the notices and shades of a battle. Most are single views held by TheView:
 * Initialize returns the routine that loads one, and static calls then set animator flags, which
 * do nothing while the view is missing. The two turn banners share one class, so they and their
 * counter have a stage state of their own, as do the connection flags, which the notice reads on
 * each update. The large banners come from pools instead, and go back through a record that
 * WaveDisplay shares with its routines.
 */
#include "game/stage/hud/notices.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/sequence/effect_components.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

constexpr float BANNER_TIME = 1.5f;
constexpr float LONGEST_SPIN = 1;

struct TurnBanners {
  Handle<TurnStartView> yours, enemys;
  int finished = 0;
};

struct Connection {
  Handle<CommunicationNoticeView> view;
  bool playerDisconnected = false, opponentDisconnected = false, communicating = false;
};

// The views load over several frames, so the HUDs come as handles; if either is gone by then, the
// view stays unanchored.
void StretchBetween(HudView& view, const Handle<IBattleUI>& playerUI, const Handle<IBattleUI>& enemyUI) {
  if (playerUI && enemyUI)
    view.Object().GetOrAddComponent<StretchToAnchor>().SetAnchors(enemyUI->Rect(), playerUI->Rect());
}

template <class View>
void SetFlag(std::string_view parameter, bool value) {
  if (View* view = TheView<View>::Get()) view->GetAnimator().SetBool(parameter, value);
}

PoolId PoolOf(WaveDisplayType type) {
  using enum PoolId;
  // In the order of WaveDisplayType, without its UNKNOWN: STAGE_CLEAR is 4 and takes POOLS[3]. A
  // new type needs its pool at the same place here.
  constexpr PoolId POOLS[] = {WaveDispWinPool,        WaveDispLosePool,        WaveDispGameOverPool,
                              WaveDispStageClearPool, WaveDispFinalBattlePool, WaveDispExtraBattlePool,
                              WaveDispFinishPool};
  const int number = static_cast<int>(type);
  // Lets 1 to 7 through, so the index below stays within 0 to 6.
  if (number < 1 || number > std::ssize(POOLS))
    throw std::invalid_argument((number == 0 ? "UNKNOWN" : NumberText(number)) + " is invalid wave display type.");
  return POOLS[number - 1];
}

}  // namespace

// --- whose turn it is

Routine2Ptr TurnStartView::Initialize(SceneObject& parent) {
  // Both banners are of one type, which TheView could not tell apart; the member pointer says
  // which handle the loaded copy goes to.
  const auto create = [&](const char* name, Handle<TurnStartView> TurnBanners::*banner) {
    return CreateFromBundle("battleparticle/battleparticle", name, &parent, [banner](SceneObject& object) {
      object.SetActive(false);
      StageState<TurnBanners>().*banner = &AddTo<TurnStartView>(object);
    });
  };
  // Looked up when Initialize is called, not at the routine's first step, and only for the
  // player's banner.
  if (YourTurn()) return Routine2::Empty();
  return Routine2::Serial(create("YOURTURN", &TurnBanners::yours), create("ENEMYSTURN", &TurnBanners::enemys));
}

void TurnStartView::Finalizer() {
  for (TurnStartView* banner : {YourTurn(), EnemysTurn()})
    if (banner) banner->Object().DestroyNow();
}

TurnStartView* TurnStartView::YourTurn() {
  return StageState<TurnBanners>().yours.Get();
}

TurnStartView* TurnStartView::EnemysTurn() {
  return StageState<TurnBanners>().enemys.Get();
}

int TurnStartView::Counter() {
  return StageState<TurnBanners>().finished;
}

void TurnStartView::SetCounter(int forceResetCounter) {
  StageState<TurnBanners>().finished = forceResetCounter;
}

Routine2Ptr TurnStartView::Show(Region region, bool isFirst) {
  // Runs a frame after the routine starts. Whichever banner is still up leaves first, so that two
  // never overlap and the earlier one is counted even if its time was cut short.
  const Routine2Ptr appear = Func([this, region] {
    Slot(0).SetActive(region == Region::WHITE);
    Slot(1).SetActive(region == Region::BLACK);
    GetAnimator().SetBool("IsWatched", CurrentScene().IsGameModePlayback());
    if (this == YourTurn()) AudioManager::PlayAudioEvent(SE::YOUR_TURN);
    for (TurnStartView* banner : {YourTurn(), EnemysTurn()})
      if (banner) banner->Leave();
    Object().SetActive(true);
    StartRoutine(EngineUtils::DelayedAction(BANNER_TIME, [this] { Leave(); }));
  });
  // The last step holds the routine only for the first banner; for later ones the condition is
  // false at once, and the battle goes on beneath the banner.
  return Routine2::Serial(Routine2::WaitOneFrame(), appear, While("the first turn's banner", [this, isFirst] {
                            return isFirst && Object().ActiveInHierarchy();
                          }));
}

void TurnStartView::Leave() {
  // Both the timer and the next Show may call this for one showing; the check keeps it from being
  // counted twice.
  if (!Object().ActiveSelf()) return;
  SetCounter(Counter() + 1);
  Object().SetActive(false);
}

// --- the round

Routine2Ptr TurnCountDisplay::Initialize(SceneObject& parent) {
  const auto [bundle, asset] = UIView::GetTurnCountDisplayBundleInfo();
  return TheView<TurnCountDisplay>::Create(bundle, asset, parent);
}

TurnCountDisplay* TurnCountDisplay::Instance() {
  return TheView<TurnCountDisplay>::Get();
}

// It stands beside the opponent's HUD, and below what is shown over both.
void TurnCountDisplay::SetReference() {
  Rect().SetAnchors({0.5f, 1}, {0.5f, 1});
  Rect().SetAnchoredPosition({});
  // Anchored position and sibling index are relative to the parent, so the HUD's values are of use
  // here only if both have the same one. Otherwise the display stays at the top centre.
  if (const IBattleUI* hud = UIView::GetUI(false); hud && hud->Object().Parent() == Object().Parent()) {
    Rect().SetAnchoredPosition(hud->Rect().AnchoredPosition());
    Object().SetSiblingIndex(hud->Object().SiblingIndex() + 1);
  }
  // The animation says when the number may change, so the old one stays until the "spin" event.
  OnAnimationEvents([this](const std::string& event) {
    if (event == "spin") Slot<CanvasText>(0).text = wanted_;
  });
  Reset();
}

void TurnCountDisplay::SetTurnCount(int turnCount) {
  // Two turns make a round: turns 1 and 2 give 1, turns 3 and 4 give 2. The second turn of a round
  // therefore leaves the text as it was and plays nothing.
  const std::string before = std::exchange(wanted_, NumberText((turnCount + 1) / 2));
  if (!GetAnimator().GetBool("turn_count_visible")) {
    Slot<CanvasText>(0).text = wanted_;
    Show();
  } else if (wanted_ != before) {
    GetAnimator().SetTrigger("count_up");
    // Sets the number even if the "spin" event does not come. It reads wanted_ when it runs, so a
    // late call cannot bring back an older round.
    CallLater(LONGEST_SPIN, [this] { Slot<CanvasText>(0).text = wanted_; });
  }
}

void TurnCountDisplay::Show() {
  GetAnimator().SetBool("turn_count_visible", true);
}

void TurnCountDisplay::Hide() {
  GetAnimator().SetBool("turn_count_visible", false);
}

void TurnCountDisplay::Reset() {
  // Only the number goes back; whether the display is visible stays as it was.
  Slot<CanvasText>(0).text = wanted_ = "1";
}

// --- the connection

CommunicationNoticeView* CommunicationNoticeView::Instance() {
  return StageState<Connection>().view.Get();
}

bool& CommunicationNoticeView::PlayerDisconnected() {
  return StageState<Connection>().playerDisconnected;
}

bool& CommunicationNoticeView::OpponentDisconnected() {
  return StageState<Connection>().opponentDisconnected;
}

bool& CommunicationNoticeView::Communicating() {
  return StageState<Connection>().communicating;
}

void CommunicationNoticeView::SetReference() {
  // Replaces the whole record, so all three flags start as false for a new view, whatever was set
  // before it.
  StageState<Connection>() = {.view = this};
  ViewUpdate();
  SetEnabled(false);
}

void CommunicationNoticeView::ViewUpdate() {
  // The player's own lost connection hides the opponent's, and either hides the communication
  // message; -1 matches no slot and hides all three.
  const int shown = PlayerDisconnected() ? 0 : OpponentDisconnected() ? 1 : Communicating() ? 2 : -1;
  for (int message = 0; message < 3; ++message) Slot(message).SetActive(message == shown);
}

// --- the time left

Routine2Ptr RemainTimeView::Initialize(SceneObject& parent, IBattleUI& playerUI, IBattleUI& enemyUI) {
  return TheView<RemainTimeView>::Create("ui/battle/remaintime", "RemainTime", parent,
                                         [player = Handle<IBattleUI>(&playerUI), enemy = Handle<IBattleUI>(&enemyUI)](
                                             HudView& view) { StretchBetween(view, player, enemy); });
}

void RemainTimeView::Finalizer() {
  TheView<RemainTimeView>::Destroy();
}

RemainTimeView* RemainTimeView::Instance() {
  return TheView<RemainTimeView>::Get();
}

void RemainTimeView::SetReference() {
  // Any event of this animation counts as the end of the time. The callback is taken out before it
  // is called, so it runs once, and may itself call Show with a new one.
  OnAnimationEvents([this](const std::string&) {
    if (const auto onTimeout = std::exchange(onTimeout_, nullptr)) onTimeout();
  });
}

void RemainTimeView::Show(std::function<void()> onTimeout) {
  // Without a view the callback is dropped and will not be called.
  if (Instance()) Instance()->onTimeout_ = std::move(onTimeout);
  SetFlag<RemainTimeView>("isShow", true);
}

void RemainTimeView::Hide() {
  // Cleared before the animation is told to hide, so an event that still arrives ends no turn.
  if (Instance()) Instance()->onTimeout_ = nullptr;
  SetFlag<RemainTimeView>("isShow", false);
}

// --- shades

ShadeView* ShadeView::Instance() {
  return TheView<ShadeView>::Get();
}

void ShadeView::SetReference() {
  Rect().Fill();
}

void ShadeView::ShowShade() {
  SetFlag<ShadeView>("Shade", true);
}

void ShadeView::HideShade() {
  SetFlag<ShadeView>("Shade", false);
}

Routine2Ptr BGShadeView::Initialize(SceneObject& parent, IBattleUI& playerUI, IBattleUI& enemyUI) {
  return TheView<BGShadeView>::Create(
      "ui/battle/bgshade", "BGShade", parent,
      [player = Handle<IBattleUI>(&playerUI), enemy = Handle<IBattleUI>(&enemyUI)](HudView& view) {
        StretchBetween(view, player, enemy);
        view.Object().SetSiblingIndex(0);  // behind the HUDs and the balloons
      });
}

void BGShadeView::Finalizer() {
  TheView<BGShadeView>::Destroy();
}

BGShadeView* BGShadeView::Instance() {
  return TheView<BGShadeView>::Get();
}

void BGShadeView::SetReference() {
  // Keep stores the subscription in the view, so it lasts as long as the view does.
  Keep(Object().GetOrAddComponent<KWButton>().onClick.Subscribe([this] { OnClick(); }));
}

void BGShadeView::ShowDark() {
  SetFlag<BGShadeView>("isShowDark", true);
}

void BGShadeView::HideDark() {
  SetFlag<BGShadeView>("isShowDark", false);
}

void BGShadeView::ShowSerifShade() {
  SetFlag<BGShadeView>("isShowShade", true);
}

void BGShadeView::HideSerifShade() {
  SetFlag<BGShadeView>("isShowShade", false);
}

void BGShadeView::OnClick() {
  // Calls a copy, so the handler may replace or clear onClick while it runs.
  if (const auto click = onClick) click();
}

// --- the turning points

struct WaveDisplay::Banner {
  Handle<SceneObjectPool> pool;
  ObjectRef object;
  std::string state;  // in which it began

  bool IsPlaying() const {
    // An empty record, or a banner hidden from outside, counts as finished, so waiting on it ends
    // at once. So does one that has left its first state or played nine tenths of it.
    if (!object || !object->ActiveInHierarchy()) return false;
    const Animator::State now = object->GetComponent<Animator>()->GetState();
    return now.fullPath == state && now.normalizedTime < 0.9f;
  }
  void GiveBack() {
    // The reference is emptied first, so a second call does nothing and no banner is returned
    // twice. If the pool is gone, nothing is returned.
    if (const ObjectRef banner = std::exchange(object, nullptr); banner && pool) pool->Return(banner.Get());
  }
  // The routines hold the record too, so this runs when the last holder lets go, not when the
  // WaveDisplay does.
  ~Banner() { GiveBack(); }
};

WaveDisplay::WaveDisplay(WaveDisplayType type, std::function<void()> onMarkerHandler)
    : banner_(std::make_shared<Banner>()) {
  SceneObjectPool& pool = BattleObjectPool::Get(PoolOf(type));
  const ObjectRef canvas = CurrentScene().BattleUICanvas;
  SceneObject* object = canvas ? pool.New() : nullptr;
  // The record stays empty here, and all the other methods accept that.
  if (!object) return;
  PlaceBelow(*object, *canvas);
  Animator& animator = object->GetOrAddComponent<Animator>();
  // The listener is set before the object is activated, so that it misses no marker at the start.
  object->GetOrAddComponent<AnimatorEventListener>().Listen(std::move(onMarkerHandler));
  object->SetActive(true);
  banner_->pool = &pool;
  banner_->object = object;
  // Read once the object is active: this is the state that IsPlaying compares with.
  banner_->state = animator.GetState().fullPath;
}

bool WaveDisplay::IsPlaying() const {
  return banner_->IsPlaying();
}

Routine2Ptr WaveDisplay::WaitPlayback() const {
  return WaitWhile("a banner", [banner = banner_] { return banner->IsPlaying(); });
}

Routine2Ptr WaveDisplay::PlayAndRemove() const {
  return Routine2::Serial(WaitPlayback(),
                          Routine2::Then(0.3f, Routine2::Func([banner = banner_] { banner->GiveBack(); })));
}

void WaveDisplay::Destroy() {
  banner_->GiveBack();
}

}  // namespace game
