/*
 * Builds the routines that load artwork for the moments of a battle, and decides which result
 * views are made and in which order. The groups name their entries and pass them to LoadSwfs,
 * which goes through HoldEntry so that groups sharing an entry share one load. What is held lives
 * in the stage's HeldArtwork until UnloadSwfs empties it. The end of a versus battle makes its
 * views first and loads its artwork afterwards.
 */
#include "game/stage/sequence/bundle_groups.h"

#include <algorithm>

#include "game/battle/setup/game_initiative.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game::BattleWarmup {
namespace {

using namespace LinkageSWF;

// Owned by the stage's state. The flag records that the card detail background was asked for,
// since that is not one of the swfs and has to be unloaded separately.
struct HeldArtwork {
  struct Held {
    Entry entry;
    std::shared_ptr<AssetBundleSearchAssetsOperation> load;
  };
  std::vector<Held> swfs;
  bool hasCardDetailBackground = false;
};

// Each on its own, so that one that fails does not end the others.
Steps HoldEntry(Entry entry) {
  // A second request for an entry waits on the first one's operation, finished or not.
  // COMMON_ICON, for example, is named by several groups but is added to the list once.
  auto& swfs = StageState<HeldArtwork>().swfs;
  const auto found = std::ranges::find(swfs, entry, &HeldArtwork::Held::entry);
  if (found != swfs.end()) return found->load;
  swfs.push_back({entry, HoldSwfs({entry})});
  return swfs.back().load;
}

// The first clip of a symbol, and the first digit of a style, cost the most.
Steps WarmUpSymbols() {
  // These symbols come from entries that InitializeSwfBundles_BattleCommon loads just before, so
  // this has to run after that load. The frame between the steps spreads their cost.
  constexpr std::pair<Entry, std::string_view> Symbols[] = {
      {BATTLE_UI_COMMON, "atkDisplay"}, {BATTLE_EFFECT, "effectNames"}, {COMMON_SKILL_ICON, "icon_skill"}};
  for (const auto& symbol : Symbols) {
    CreateMovieClip(symbol.first, symbol.second);
    co_yield NEXT_FRAME;
  }
  constexpr NumberStyle NUMBER_CACHE_TARGETS[] = {NumberStyle::ORANGE114, NumberStyle::WHITE114};
  for (NumberStyle style : NUMBER_CACHE_TARGETS) {
    // A failed load does not stop the sequence, so the font may be absent here.
    if (!IsLoadedSwf(COMMON_NUMBER)) break;
    const auto number = BitmapFontDisplay::Create(style, BitmapFontDisplay::Align::CENTER, 0.9f);
    number->SetSize(100);
    // Every digit occurs, four times each, so that none is left to be prepared during play.
    number->SetString("1111222233334444555566667777888899990000");
    number->Destroy();
    co_yield NEXT_FRAME;
  }
}

Routine2Ptr InitializeViews(const std::vector<ResultCanvasView>& views, const InitializeResultView& initialize) {
  // One view after another, and `initialize` is not called for a view before its routine is
  // played. The inner lambda holds copies of the view and of `initialize`, because it can run
  // after this call's references are gone.
  return SerialOver(views,
                    [&](ResultCanvasView view) { return Routine2::Lazy([=] { return Hosted(initialize(view)); }); });
}

}  // namespace

Routine2Ptr LoadSwfs(std::vector<Entry> entries) {
  // The list of held entries is consulted when the routine is played, not when it is built, so
  // loads begun in between are found.
  return Routine2::Lazy([entries = std::move(entries)] { return ParallelOver(entries, HoldEntry); });
}

void UnloadSwfs() {
  // Swapping in an empty state drops the held loads and yields the old flag in one step. A second
  // call finds the flag cleared and unloads nothing.
  if (std::exchange(StageState<HeldArtwork>(), {}).hasCardDetailBackground)
    AssetBundleUtils::UnloadCardDetailBackground();
}

Routine2Ptr InitializeSwfBundles_BattleCommon() {
  const StageScene& scene = CurrentScene();
  // Stays empty in a first play or after the intro, and the last step of the series then has
  // nothing to load.
  std::vector<Entry> later;
  if (!scene.IsGameModeFirstPlay() && !scene.FromIntro) {
    later = {COMMON_ICON, MAIN_ASSETS};
    if (scene.Mode == GameMode::QUEST) later.push_back(TUTORIAL);
  }
  return Routine2::Serial({BattleWarmup::LoadSwfs({COMMON_NUMBER, COMMON_SKILL_ICON, BATTLE_UI_COMMON, BATTLE_EFFECT}),
                           WarmUpSymbols(), BattleWarmup::LoadSwfs(later)});
}

Routine2Ptr InitializeSwfBundles_QuestStart() {
  if (CurrentScene().IsGameModeFirstPlay()) return BattleWarmup::LoadSwfs({BATTLE_START});
  return BattleWarmup::LoadSwfs({BATTLE_START, COMMON_ICON});
}

Routine2Ptr InitializeSwfBundles_PvPCommon() {
  return BattleWarmup::LoadSwfs({BATTLE_PVP, COMMON_ICON});
}

Routine2Ptr InitializeSwfBundles_BattleGiveup() {
  return BattleWarmup::LoadSwfs({BATTLE_CLEAR});
}

// A versus battle stops after BATTLE_CLEAR and perhaps MAIN_PIECE. Otherwise a retryable defeat
// loads BATTLE_CLEAR and MAIN_ASSETS, a final defeat adds MAIN_PIECE, and a victory adds the
// entries for rewards and the card detail background.
Routine2Ptr InitializeSwfBundles_BattleEnd(bool isResultLose, bool isRetryable) {
  std::vector<Entry> entries = {BATTLE_CLEAR};
  if (!isResultLose || !isRetryable) entries.push_back(MAIN_PIECE);
  if (CurrentScene().IsGameModePvP()) return BattleWarmup::LoadSwfs(entries);
  entries.push_back(MAIN_ASSETS);
  if (isResultLose) return BattleWarmup::LoadSwfs(entries);

  entries.insert(entries.end(), {CHARACTER, CARD_DETAIL, TUTORIAL, COMMON_CARDTYPE, GACHA});
  return Routine2::Serial({BattleWarmup::LoadSwfs(entries), Routine2::Lazy([]() -> Steps {
                             // Sets the flag and reads its old value together, so the background
                             // is preloaded once until UnloadSwfs clears it; null means there is
                             // nothing to wait for. Being lazy, a routine that is never played
                             // leaves the flag alone.
                             if (std::exchange(StageState<HeldArtwork>().hasCardDetailBackground, true)) return nullptr;
                             return AssetBundleUtils::PreloadCardDetailBackground();
                           })});
}

Routine2Ptr InitializeSwfBundles_PvPEnd() {
  return BattleWarmup::LoadSwfs({MAIN_ASSETS, FRIEND, BATTLE_CLEAR, MAIN_PIECE, COMMON_ICON, COMMON_SEASONMATCH_PLATE_S,
                                 COMMON_CAMPAIGN, TAG_CELL});
}

Routine2Ptr InitializeSwfBundles_PlaybackEnd() {
  return BattleWarmup::LoadSwfs({FRIEND, COMMON_SEASONMATCH_PLATE_S, BATTLE_CLEAR, MAIN_PIECE});
}

Routine2Ptr InitializeSwfBundles_RoyalBattle() {
  return BattleWarmup::LoadSwfs({COMMON_ICON});
}

// --- canvas views

std::vector<ResultCanvasView> PvEBattleEndViews(bool isResultLose, bool isRetryable) {
  using enum ResultCanvasView;
  // The order of each list is the order in which InitializeViews makes the views.
  if (!isResultLose) return {CanvasBackgroundDisplay, BackButtonView, ExpUpView, RankUpView, RewardView};
  if (isRetryable) return {CanvasBackgroundDisplay, BackButtonView, RewardView};
  return {CanvasBackgroundDisplay, BackButtonView, ExhibitRetryView, RewardView};
}

std::vector<ResultCanvasView> PvPBattleEndViews(VersusResultKind kind, BattleResult result) {
  using enum ResultCanvasView;
  // Every kind begins with these four, and PLAIN adds nothing. The order of the `add` calls is the
  // order of creation: a won GLORY_MODE battle appends GloryModeResultView, GloryModePointView and
  // AkashiView.
  std::vector<ResultCanvasView> views = {CanvasBackgroundDisplay, BackButtonView, ExpUpView, RankUpView};
  const auto add = [&](bool isNeeded, std::initializer_list<ResultCanvasView> more) {
    if (isNeeded) views.insert(views.end(), more);
  };
  const bool isWin = result == BattleResult::WIN, isGlory = kind == VersusResultKind::GLORY_MODE;
  const bool isFinal = kind == VersusResultKind::SKARVEL_FINAL, isClassMatch = kind == VersusResultKind::CLASS_MATCH;
  // A SKARVEL_FINAL passes this test and the next, so it gets the views of both.
  add(isFinal || kind == VersusResultKind::ROYAL_BATTLE, {BO3ResultView, RoyalBattleResultRateView});
  add(isFinal || kind == VersusResultKind::SKARVEL, {SkarvelPointView});
  add(isGlory, {GloryModeResultView});
  add(isGlory && result != BattleResult::NOGAME, {GloryModePointView});
  add(isClassMatch, {PromotionalMatchInfoView, ClassInfoView, ClassMatchPointView});
  add((isGlory || isClassMatch) && isWin, {AkashiView});
  add(isClassMatch && isWin, {PromotionalMatchStartLogoView});
  add(kind == VersusResultKind::POINTS, {PointView});
  add(kind == VersusResultKind::COLOSSEUM, {ColosseumPointView, AccumulativePointView, WinCountView});
  return views;
}

Routine2Ptr InitializeCanvasBundles_PvEBattleEnd(bool isResultLose, bool isRetryable, InitializeResultView initialize) {
  return InitializeViews(PvEBattleEndViews(isResultLose, isRetryable), initialize);
}

Routine2Ptr InitializeBundles_PvPEnd(VersusResultKind kind, BattleResult result, InitializeResultView initialize) {
  return Routine2::Serial(
      {InitializeViews(PvPBattleEndViews(kind, result), initialize), InitializeSwfBundles_PvPEnd()});
}

}  // namespace game::BattleWarmup
