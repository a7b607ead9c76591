/*
 * Lays out the overlay of a watched game and keeps its vote counter running. The view gives each
 * crowd the votes of its side once, which fixes the crowd's size and with it the slots and sounds
 * that PlayGaya picks. The counter begins to grow when its animation reports OnShow. A new total
 * is stored at once but written out only when the animation reports that colour's event.
 */
#include "game/stage/playback/playback_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

enum PlaybackSlot { PLAYBACK_MENU, VOTE_COUNTER, ENEMYS_CROWD, PLAYERS_CROWD };
enum VoteSide { WHITE_VOTES, BLACK_VOTES };

constexpr int CROWD_LIMITS[] = {50, 500, 5000}, CROWD_SIZES = std::ssize(CROWD_LIMITS) + 1;
constexpr float SECONDS_BETWEEN_VOTES = 6;

void MoveUp(SceneObject& node, float offset) {
  RectOf(node).SetAnchoredPosition(RectOf(node).AnchoredPosition() + Vector3{0, offset, 0});
}

}  // namespace

// --- a crowd

int KihuPlaybackAudience::SizeOf(int voteTotalCount) {
  // Counts the limits that are passed: 50 votes give 0, 51 give 1, and 5001 give 3.
  return static_cast<int>(std::ranges::count_if(CROWD_LIMITS, [&](int limit) { return voteTotalCount > limit; }));
}

void KihuPlaybackAudience::Layout(const SceneObject& target) {
  if (!std::exchange(isDirty_, false)) return;
  Rect().Place();
  const Vector3 way =
      Object().Parent()->transform.ToLocal(target.transform.Position()) - GetTransform().LocalPosition();
  // Only the height is taken from the target, not its place sideways.
  MoveUp(Object(), way.y);
}

Handle<AudioSource> KihuPlaybackAudience::PlayGaya(GayaEffect effect, bool alsoSE) {
  const int kind = static_cast<int>(effect);
  // Slots lie in fours, one for each size of an effect. At size 2 this clears 2, 6, 10, 14 and 18,
  // and STIR then shows 2 * 4 + 2 = 10.
  for (int slot = size_; slot <= static_cast<int>(GayaEffect::WIN) * CROWD_SIZES + size_; slot += CROWD_SIZES)
    Slot(slot).SetActive(false);
  Slot(kind * CROWD_SIZES + size_).SetActive(true);
  if (!alsoSE) return nullptr;
  return AudioManager::PlayAudioEvent("sfx_aud_" + NumberText(kind + 1) + "_" + NumberText(size_ + 1));
}

// --- the votes

std::pair<int, int> KihuPlaybackAudienceCounter::StepRange(int vote30SecondsCount) {
  // Only whole thirties count: 90 votes give 9 and 18, 59 give 3 and 6. Fewer than 30 give 1 and
  // 2, so a step is never empty.
  const int low = std::max(vote30SecondsCount / 30 * 3, 1);
  return {low, 2 * low};
}

void KihuPlaybackAudienceCounter::Initialize(const AudienceInitializeData& white, const AudienceInitializeData& black) {
  constexpr int MOST = 99'999'999;  // whatever the server says
  for (const int side : {WHITE_VOTES, BLACK_VOTES}) {
    const AudienceInitializeData& told = side == WHITE_VOTES ? white : black;
    // The limits leave room to grow: 99999 recent votes make steps below 20000, small against what
    // an int holds.
    votes_[side] = {std::clamp(told.VoteTotalCount, 0, MOST), std::min(told.Vote30SecondsCount, MOST / 1000)};
    ShowCount(side);
  }
  OnAnimationEvents([this](const std::string& event) {
    isVoting_ |= event == "OnShow";
    if (event == "OnWhite" || event == "OnBlack") ShowCount(event == "OnWhite" ? WHITE_VOTES : BLACK_VOTES);
  });
}

void KihuPlaybackAudienceCounter::ShowCount(int side) const {
  Slot<CanvasText>(side).text = NumberText(votes_[side].VoteTotalCount);
}

void KihuPlaybackAudienceCounter::OnUpdate() {
  for (const int side : {WHITE_VOTES, BLACK_VOTES}) {
    // The chance follows the length of the frame: 1/360 at 60 frames a second, so a side gets a
    // step about every six seconds at any frame rate.
    if (!isVoting_ || MathUtils::RandomShare() >= GameTime().DeltaTime() / SECONDS_BETWEEN_VOTES) continue;
    const auto [low, high] = StepRange(votes_[side].Vote30SecondsCount);
    votes_[side].VoteTotalCount += MathUtils::RandomNumber(low, high - 1);
    GetAnimator().SetTrigger(side == WHITE_VOTES ? "countWhite" : "countBlack");
  }
}

// --- the whole

void KihuPlaybackView::Initialize(const AudienceInitializeData& white, const AudienceInitializeData& black,
                                  bool isPlayerBlack) {
  Rect().Fill();
  Keep(Slot<KWButton>(PLAYBACK_MENU).onTouch.Subscribe([this] {
    // Calls a copy, so that the callback may replace OnTap while it runs.
    if (const auto tapped = OnTap) tapped();
  }));
  AddTo<KihuPlaybackAudienceCounter>(Slot(VOTE_COUNTER)).Initialize(white, black);
  Audience(true).Initialize(isPlayerBlack ? black : white);
  Audience(false).Initialize(isPlayerBlack ? white : black);
  MoveUp(Slot(PLAYBACK_MENU), -LayoutUtils::SAFE_AREA_TOP_ORIGINAL_HEIGHT);
  MoveUp(Slot(VOTE_COUNTER), LayoutUtils::SAFE_AREA_BOTTOM_ORIGINAL_HEIGHT);
}

KihuPlaybackAudience& KihuPlaybackView::Audience(bool isPlayers) const {
  return AddTo<KihuPlaybackAudience>(Slot(isPlayers ? PLAYERS_CROWD : ENEMYS_CROWD));
}

void KihuPlaybackView::ShowUI() {
  Slot(PLAYBACK_MENU).SetActive(true);
  Slot(VOTE_COUNTER).SetActive(true);
}

}  // namespace game
