/*
 * Adds up the gold and event coins of a battle, lays out its pieces and, after a win, reveals them
 * one at a time. SetSituation must come first, since Build and Show work from the pieces and sums
 * it leaves; Build then arranges the places and loads the pictures, and Show plays. A piece is
 * launched only when the one before it has finished, and popupDelay_ carries the pause from one to
 * the next. Until isRevealed_ is set, a click on a piece counts as a tap that skips; afterwards it
 * opens details.
 */
#include "game/stage/results/reward_view.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/crash_report.h"
#include "game/base/view/layout_utils.h"
#include "game/battle/setup/reward_registry.h"
#include "game/definitions/cards/meta_card.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/motion/floating.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {
namespace {

// FIRST_COIN has to stay last: the places for the pieces take the slots from there on, with SLOTS
// = 12 those from 5 to 16.
enum RewardSlot { GOLD, EVENT_COINS, EVENT_COIN_ICON, EXCELLENT, STAR_DUST, FIRST_COIN };
enum class CoinFrame { RAINBOW, GOLD, SILVER, COPPER, BLACK, ITEM1, ITEM2, ITEM3 };

// The amount stands as text in AssetId. Where no number can be read, or it does not fit,
// from_chars leaves the 0.
std::int64_t AmountOf(const Reward& reward) {
  std::int64_t amount = 0;
  std::from_chars(reward.AssetId.data(), reward.AssetId.data() + reward.AssetId.size(), amount);
  return amount;
}

// Higher rarity first, then the smaller AssetId, then a first acquisition before a repeated one.
// Rarity and the flag are swapped between the two sides, which turns their order round.
bool ComesBefore(const Reward& a, const Reward& b) {
  return std::tie(b.Rarity, a.AssetId, b.IsFirstAquiredChara) < std::tie(a.Rarity, b.AssetId, a.IsFirstAquiredChara);
}

// An item keeps its frame whichever way it lies. Other pieces show their rarity only face down,
// where 60 gives GOLD and 59 SILVER; face up they are BLACK.
CoinFrame FrameOf(const Reward& reward, bool isFaceUp) {
  using enum CoinFrame;
  const int rarity = static_cast<int>(reward.Rarity);
  if (reward.IsItem()) return rarity >= 3 ? ITEM3 : rarity == 2 ? ITEM2 : ITEM1;
  return isFaceUp ? BLACK : rarity >= 90 ? RAINBOW : rarity >= 60 ? GOLD : rarity >= 40 ? SILVER : COPPER;
}

Routine2Ptr LoadPicture(const Reward& reward, Handle<CanvasImage> image) {
  const auto start = [reward] {
    if (reward.IsCard()) return AssetBundleUtils::LoadChara(reward.AssetId, "piece", true);
    if (reward.IsItem()) return AssetBundleUtils::LoadEvItem(reward.AssetId, false);
    return AssetBundleManager::LoadAssetAsync<Texture>("eventcoin/" + reward.Name, "s", LoadAssetType::Asset, true);
  };
  return WhenLoaded(start, [image, isItem = reward.IsItem()](AssetBundleLoadAssetOperation& load) {
    // The place may be gone by the time the picture arrives, hence the test of the handle. An
    // item's load is followed by UnloadEvItem even if it brought no picture.
    if (auto picture = load.GetAsset<Texture>(); picture && image) image->sprite = WholeSprite(std::move(picture));
    if (isItem) AssetBundleUtils::UnloadEvItem();
  });
}

void Sparkle(Vector2 screen, float scale) {
  StartStageRoutine(BattleParticleUtils::LoadOnce("Reward", 1, [screen, scale](SceneObject& particle) {
    OverlayParticlesCamera::AddSceneObject(particle, screen).transform.SetLocalScale(Vector3::One() * scale);
  }));
}

}  // namespace

// One of the places for a piece.
class CanvasRewardDisplay : public HudView {
 public:
  SceneObject& Piece() const { return Slot(0); }
  CanvasImage& Picture() const { return Slot<CanvasImage>(1); }
  Button& GetButton() const { return Slot<Button>(2); }

  void Show(const Reward& reward, bool isFaceUp) {
    GetAnimator().SetBool("IsTaken", true);
    GetAnimator().SetInteger("Rarity", static_cast<int>(FrameOf(reward, isFaceUp)));
    GetAnimator().SetBool("IsFaceUp", isFaceUp);
    GetAnimator().SetBool("IsNew", isFaceUp && reward.IsFirstAquiredChara);
  }
  void Place(Vector2 offset, float scale) const {
    RectOf(Piece()).SetAnchoredPosition({offset.x, offset.y, 0});
    Piece().transform.SetLocalScale(Vector3::One() * scale);
  }
};

CanvasRewardDisplay& RewardView::Coin(int index) const {
  return AddTo<CanvasRewardDisplay>(Slot(FIRST_COIN + index));
}

void RewardView::SetSituation(BattleResult result, const RewardRegistry& registry, std::vector<Reward> rewards,
                              bool hasChanceFstTmReward, ResultActions actions) {
  isWin_ = result == BattleResult::WIN;
  isRequiredFirstClearBonus_ = hasChanceFstTmReward;
  cards_ = registry.RewardCards;
  actions_ = std::move(actions);
  // The bonus for the first time may be a piece as well as stars.
  const std::vector<Reward>& bonus = registry.FstTmRewards;
  std::ranges::copy_if(bonus, std::back_inserter(rewards),
                       [](const Reward& reward) { return reward.IsCard() || reward.IsItem(); });
  const bool hasStar = !isWin_ || std::ranges::count(bonus, RewardType::VC, &Reward::Type) > 0;
  // Sorting comes before the cut at SLOTS, so that with more than twelve pieces the rarest ones
  // stay.
  std::ranges::stable_sort(rewards, ComesBefore);
  for (const Reward& reward : rewards) {
    if (reward.Type == RewardType::GOLD) gold_ += AmountOf(reward);
    if ((reward.IsCard() || reward.IsItem()) && std::ssize(pieces_) < SLOTS) pieces_.push_back(reward);
    if (!reward.IsEventCoin() || reward.Name.empty()) continue;
    // There is room for one kind of event coin: the first name in sorted order is taken, and coins
    // of another name are not added.
    if (eventCoinId_.empty()) eventCoinId_ = reward.Name;
    if (reward.Name == eventCoinId_) eventCoins_ += AmountOf(reward);
  }
  GetAnimator().SetBool("IsWin", isWin_);
  GetAnimator().SetBool("HasEventCoin", !eventCoinId_.empty());
  GetAnimator().SetBool("HasBonus", hasChanceFstTmReward);
  GetAnimator().SetBool("HasStar", hasStar);
  // After a win the numbers wait at 0 for CountUp; otherwise nothing will count, so the final
  // values go in now. The bonus mark follows the same rule, as Stamp brings it in after a win.
  SetNumber(GOLD, isWin_ ? 0 : gold_);
  SetNumber(EVENT_COINS, isWin_ ? 0 : eventCoins_);
  const float atRest = hasChanceFstTmReward && !isWin_ ? 1 : 0;
  SetAlpha(EXCELLENT, atRest);
  SetScale(STAR_DUST, atRest);
}

// Only as many places as there are pieces, around the middle; few of them are larger.
void RewardView::ArrangeCoins() {
  constexpr int COLUMNS = 6;
  constexpr float WIDTH = 140, LARGE = 1.35f;
  const int count = static_cast<int>(std::ssize(pieces_)), rows = (count + COLUMNS - 1) / COLUMNS;
  const float scale = count <= COLUMNS - 2 ? LARGE : 1;
  for (int index = 0; index < SLOTS; ++index) {
    SceneObject& coin = Coin(index).Object();
    coin.SetActive(index < count);
    if (index >= count) continue;
    const int row = index / COLUMNS, inRow = std::min(count - row * COLUMNS, COLUMNS);
    // Each row is centred by its own length. With 8 pieces there are 2 rows: the first has columns
    // -2.5 to 2.5, so x runs from -350 to 350, and the second has -0.5 and 0.5, so x is -70 and
    // 70. The rows lie at y = 70 and -70. Large pieces occur only in a single row, where y is 0,
    // so y needs no scale.
    const float column = static_cast<float>(index % COLUMNS) - static_cast<float>(inRow - 1) / 2;
    const float line = static_cast<float>(rows - 1) / 2 - static_cast<float>(row);
    RectOf(coin).SetAnchoredPosition({column * WIDTH * scale, line * WIDTH, 0});
    coin.transform.SetLocalScale(Vector3::One() * scale);
  }
}

Routine2Ptr RewardView::Build() {
  ArrangeCoins();
  const Routine2Ptr loads = Routine2::Parallel();
  for (int index = 0; const Reward& piece : pieces_) {
    CanvasRewardDisplay& coin = Coin(index);
    coin.Show(piece, false);
    coin.GetButton().onClick = [this, index] { OnRewardClick(index); };
    // Without a win the pieces are never turned up, so their pictures are not needed.
    if (isWin_) loads->Add(LoadPicture(piece, &coin.Picture()));
    ++index;
  }
  if (!eventCoinId_.empty())
    loads->Add(LoadPicture({.Type = RewardType::EVENT_COIN, .AssetId = "", .Name = eventCoinId_},
                           &Slot<CanvasImage>(EVENT_COIN_ICON)));
  return loads;
}

Routine2Ptr RewardView::Show() {
  if (!isWin_) return ResultPanel::Show();
  const Routine2Ptr pieces = Routine2::Serial();
  // PopUp takes popupDelay_ when it is called, so it must not be called before the piece's turn:
  // built in advance, all but the first would take 0 and miss the pause that their forerunner asks
  // for.
  for (int index = 0; index < std::ssize(pieces_); ++index) pieces->Add(Lazy([this, index] { return PopUp(index); }));
  return Routine2::Serial(
      Routine2::Parallel(ResultPanel::Show(), CountUp(GOLD, gold_), CountUp(EVENT_COINS, eventCoins_), pieces),
      Lazy([this] { return isRequiredFirstClearBonus_ ? Stamp() : Routine2::Empty(); }),
      Func([this] { isRevealed_ = true; }));
}

Routine2Ptr RewardView::CountUp(int slot, std::int64_t amount) {
  const auto count = [=, this](float share) { SetNumber(slot, std::llrint(share * static_cast<double>(amount))); };
  return Skippable(Animate(0, 1, 0.6f, 0, Easing::linear, count), [=, this] { SetNumber(slot, amount); });
}

Routine2Ptr RewardView::PopUp(int index) {
  const Reward& reward = pieces_[static_cast<std::size_t>(index)];
  const Handle<CanvasRewardDisplay> coin = &Coin(index);
  const Routine2Ptr turnUp = Func([coin, reward] {
    coin->Show(reward, true);
    coin->Object().SetSiblingIndex(SLOTS);
    AudioManager::PlayAudioEvent(SE::REQUIRED);
    Sparkle({std::floor(LayoutUtils::STAGE_W / 2), 0.4f * LayoutUtils::STAGE_H}, 1);
  });
  // `rest` is the part of the way still to go: at 1 the piece is 150 pixels above the middle of
  // the screen at five times its size, at 0 it lies in its place at scale 1.
  const auto fly = [coin](float rest) {
    const Vector2 start{LayoutUtils::STAGE_W / 2, LayoutUtils::STAGE_H / 2 + 150};
    coin->Place(LocalPointOf(coin->Object(), start) * rest, 1 + 4 * rest);
  };
  // A tap during the flight also spares the player the card's introduction.
  const auto hasLanded = std::make_shared<bool>(false);
  // Takes the pause and leaves 0, so the next piece follows at once unless this one sets a new
  // pause. The flag is raised by the last step, which a tap during the flight prevents.
  const Routine2Ptr flight = Routine2::Then(std::exchange(popupDelay_, 0), turnUp, Func([fly] { fly(1); }),
                                            Animate(1, 0, 0.4f, 0, Easing::easeInBack, fly),
                                            Routine2::Func([hasLanded] { *hasLanded = true; }));
  // Runs after an undisturbed flight as well as after a tap. The tap may come in the pause, before
  // turnUp, so the piece is turned up here again. Only a skipped flight asks for 0.4 seconds
  // before the next.
  const auto land = [this, coin, reward, hasLanded] {
    coin->Show(reward, true);
    coin->Place({}, 1);
    if (!*hasLanded) popupDelay_ = 0.4f;
  };
  return Routine2::Serial(Skippable(flight, land), Lazy([this, reward, hasLanded] {
                            return *hasLanded ? ShowFirstGet(reward) : Routine2::Empty();
                          }));
}

Routine2Ptr RewardView::ShowFirstGet(const Reward& card) {
  if (!card.IsCard() || !card.IsFirstAquiredChara || !actions_.showFirstGetRarityDisplay) return Routine2::Empty();
  popupDelay_ = 0.4f;
  const auto open = [this, card] {
    // The safe area is off only while the card is introduced. If setting up the display throws, an
    // empty routine takes its place, so the sequence goes on to the step that turns the area on
    // again.
    Overlay2DCamera::ActivateSafeArea(false);
    try {
      return WaitForPlayer(Hosted(actions_.showFirstGetRarityDisplay(card)));
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
      return Routine2::Empty();
    }
  };
  return Routine2::Then(0.3f, Lazy(open), Routine2::Func([] { Overlay2DCamera::ActivateSafeArea(true); }));
}

Routine2Ptr RewardView::Stamp() {
  const Vector2 start = LocalPointOf(*Slot(EXCELLENT).Parent(), {LayoutUtils::STAGE_W / 4, LayoutUtils::STAGE_W / 2});
  // At rest = 1 the mark is at `start`, unseen, turned by 700 degrees and four times as large; at
  // 0 it is upright and opaque in its place.
  const auto fly = [this, start](float rest) {
    RectOf(Slot(EXCELLENT)).SetAnchoredPosition({start.x * rest, start.y * rest, 0});
    Slot(EXCELLENT).transform.SetLocalRotation(Quaternion::FromEuler({0, 0, 700 * rest}));
    SetScale(EXCELLENT, 1 + 3 * rest);
    SetAlpha(EXCELLENT, 1 - rest);
  };
  // Each of these runs once: in its time, or after a tap.
  const Routine2Ptr sound = PlaySound(SE::FIRST_CLEAR_REWARD);
  const Routine2Ptr sparkle = Func([this] {
    if (GetAnimator().GetBool("HasStar")) Sparkle(ScreenPointOf(Slot(STAR_DUST)), 0.15f);
  });
  // The timed use and the one after Skippable advance the same routine object, so whichever comes
  // second finds it finished. With a separate routine for each, an undisturbed stamp would sound
  // and sparkle twice.
  const auto once = [](const Routine2Ptr& step) { return Routine2::Func([step] { step->MoveNext(); }); };
  // ZoomUp is not one of the panel's own animations, so this callback checks for itself that the
  // view still exists.
  const auto zoom = [self = Handle<RewardView>(this)](float scale) {
    if (self) self->SetScale(STAR_DUST, scale);
  };
  const Routine2Ptr stamp = Routine2::Parallel(
      Routine2::Serial(Animate(1, 0, 0.8f, 0, Easing::easeInExpo, fly), once(sound)),
      Routine2::Then(0.7f, once(sparkle), BasicAnimation::ZoomUp(zoom, {.zoom = 3, .time1 = 0.2f, .time2 = 0.9f})));
  const auto rest = [fly, zoom] {
    fly(0);
    zoom(1);
  };
  return Routine2::Serial(Skippable(stamp, rest), once(sound), once(sparkle));
}

// Asks the parent, because Stamp moves the slot itself; the answer does not depend on how far its
// flight has come.
Vector2 RewardView::ExcellentPos() const {
  return ScreenPointOf(*Slot(EXCELLENT).Parent());
}

void RewardView::OnRewardClick(int index) {
  if (!isWin_) return;
  // The button has taken this tap from the background, so it is passed on; otherwise a tap on a
  // piece could not skip the animation.
  if (!isRevealed_) return TouchDetector::Tap();
  const Reward reward = pieces_[static_cast<std::size_t>(index)];
  AudioManager::PlayAudioEvent(SE::TAP_SELECT());
  if (reward.IsItem() && actions_.showEvItemNamePlate) {
    SceneObject& coin = Coin(index).Object();
    const Vector2 half = RectOf(coin).Size() * 0.5f;
    // The upper left and lower right corners span the rectangle: (100, 200) and (240, 340) give a
    // width and height of 140. The node's own y points up, hence the opposite signs of half.y.
    const Vector2 from = ScreenPointOf(coin, {-half.x, half.y, 0}), to = ScreenPointOf(coin, {half.x, -half.y, 0});
    return actions_.showEvItemNamePlate(reward.AssetId, {from.x, from.y, to.x - from.x, to.y - from.y});
  }
  // A card is found by its UqId, which the reward carries in Name. Empty entries are passed over,
  // and without a match the click only makes its sound.
  const auto card = std::ranges::find_if(cards_, [&](const auto& each) { return each && each->UqId == reward.Name; });
  if (reward.IsCard() && card != cards_.end() && actions_.showCardDetail) actions_.showCardDetail(*card);
}

}  // namespace game
