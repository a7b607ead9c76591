/*
 * Keeps one running number for each kind of HP change, side and turn, and floats it beside that
 * side's HP bar until it fades. The factory finds or makes the number in caches that belong to the
 * stage, adds the value and puts it on the stage unseen. SetLocation must follow before Show,
 * because it picks the row and fills the start position and the way to the bar that Show animates
 * from. A counter of shows lets the latest animation win when a number is shown again while still
 * moving.
 */
#include "game/stage/board/sub_total.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "game/base/view/layout_utils.h"
#include "game/base/waiting/tween.h"
#include "game/stage/hud/damage_detail_settings.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/protection_values.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/widgets/icons/skill_style.h"

namespace game {
namespace {

using enum HP_ModifierType;

constexpr float NUMBER_SIZE = 90;
constexpr float HIDDEN_HUD_DROP = 290;
constexpr float ROW_HEIGHT = 92;

// The displays are owned here, so a number that has left the stage can still be added to within
// its turn. The rows hold weak pointers and therefore keep nothing alive.
struct Caches {
  struct OfSide {
    int turn = 0;
    std::map<HP_ModifierType, std::shared_ptr<SubTotalDMGDisplay>> displays;
    std::vector<std::weak_ptr<SubTotalDMGDisplay>> rows;  // what is seen beside the bar
  } player, enemy;
  OfSide& Of(PlayerType side) { return side == PlayerType::PLAYER ? player : enemy; }
};

// A kind outside the table gives an empty label, which leaves the caption on frame 1.
std::string_view FrameLabelOf(HP_ModifierType type) {
  constexpr std::pair<HP_ModifierType, std::string_view> LABELS[] = {
      {STANDARD_ATK, "ATK"}, {DRAGONBLOOD_DMG, "DB"}, {SPECIAL_CELL_DMG, "DMGCELL"},
      {SACRIFICE, "SAC"},    {POISON, "S_PS"},        {DAMAGE, "S_DMG"},
      {COUNTER, "CTR"},      {HEAL, "S_HL"},          {DRAIN, "DR"},
      {CURSE, "CRS"},        {FIRE_WALL, "S_FW"},     {THUNDERBOLT, "TB"},
      {WAVE, "S_WAV"}};
  for (auto [kind, label] : LABELS)
    if (kind == type) return label;
  return {};
}

bool IsEnhancedDrain(const DamagePresentationVO& value) {
  return value.Type == DRAIN && value.Enhance != 1;
}

// What costs HP without flying there.
bool IsToll(const DamagePresentationVO& value) {
  return value.Type == DRAGONBLOOD_DMG || value.Type == SACRIFICE || value.Type == CURSE ||
         (value.Type == DRAIN && !IsEnhancedDrain(value));
}

// A DRAIN with Enhance 1 counts as a toll and gets Type2; with Enhance 1.5 it gets Type3. A HEAL
// gets Type1 whatever its Enhance is.
const Setting_DMGDetail& SettingsOf(const DamagePresentationVO& value) {
  if (IsEnhancedDrain(value)) return Setting_DMGDetail_Type3::Instance();
  if (IsToll(value)) return Setting_DMGDetail_Type2::Instance();
  return Setting_DMGDetail_Type1::Instance();
}

// The sign is dropped, so a loss of 300 and a gain of 300 both read 300. The caption tells them
// apart.
int GetBaseValue(const DamagePresentationVO& value) {
  return std::abs(DisplayValue(ProtectionPresentation::ValueWithProtection(value, false)));
}

}  // namespace

SubTotalDMGDisplay::SubTotalDMGDisplay(HP_ModifierType type, const DamagePresentationVO& value) {
  DmgVO = value;
  const auto body = AddChild(std::make_shared<DisplayObjectContainer>());
  // The screen scale sits on this inner container because Show overwrites the scale of the outer
  // object in every frame.
  body->scaleX = body->scaleY = SwfUtils::fluidScale();
  NumDisp = body->AddChild(
      std::make_shared<BitmapFontDisplay>(SkillStyle::ToNumberStyle(type), BitmapFontDisplay::Align::CENTER, 0.9f));
  NumDisp->SetSize(NUMBER_SIZE);
  NumDisp->SetNum(GetBaseValue(value));

  const auto caption = body->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_EFFECT, "effectNames"));
  caption->gotoAndStop(1);
  if (!FrameLabelOf(type).empty()) caption->gotoAndStop(FrameLabelOf(type));
  caption->scaleX = caption->scaleY = 0.7f;
  caption->x = 25;
  caption->y = -0.4f * caption->height();

  if (value.Enhance != 1) {
    const auto rows = body->AddChild(std::make_shared<DisplayObjectContainer>());
    rows->y = NUMBER_SIZE;
    ShowRowsIn(rows);
  }
  visible = false;
  alpha = 0;
}

std::shared_ptr<CalculatableDisplay> SubTotalDMGDisplay::AsCalculatable() {
  return std::static_pointer_cast<SubTotalDMGDisplay>(shared_from_this());
}

// With 120 shown, another 80 makes 200. Type and Enhance stay those of the first value, so the
// settings chosen from them do not change either.
void SubTotalDMGDisplay::AppendNum(const DamagePresentationVO& value) {
  const int more = GetBaseValue(value);
  NumDisp->SetNum(NumDisp->Num() + more);
  DmgVO.Value_base += more;
}

void SubTotalDMGDisplay::SetLocation(PlayerType side) {
  const Setting_DMGDetail& settings = SettingsOf(DmgVO);
  const bool isPlayers = side == PlayerType::PLAYER;
  const float k = SwfUtils::fluidScale(), rows = ROW_HEIGHT * static_cast<float>(TakeRow(side));
  // The player's rows stack upwards and the enemy's downwards, hence the opposite signs. Row 2 at
  // scale 1 starts 184 pixels from row 0, and this is the distance Show takes back.
  toTheBar_ = isPlayers ? rows * k : -rows * k;
  InitialLocation = {std::floor(LayoutUtils::STAGE_W / 2),
                     (settings.enemy_offset_y + LayoutUtils::SAFE_AREA_TOP_HEIGHT + rows) * k};
  if (!isPlayers) return;
  const PlayerUIView* hud = PlayerUIView::Instance();
  // Only tolls start lower while the player's HUD is hidden; other kinds keep their place. Without
  // a HUD there is no drop.
  const float drop = IsToll(DmgVO) && hud && !hud->IsShow() ? HIDDEN_HUD_DROP : 0;
  InitialLocation.y =
      LayoutUtils::STAGE_H + (settings.player_offset_y - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT + drop - rows) * k;
}

// The nearest to the bar that no other number takes which is still seen.
int SubTotalDMGDisplay::TakeRow(PlayerType side) {
  auto& rows = StageState<Caches>().Of(side).rows;
  const auto self = std::static_pointer_cast<SubTotalDMGDisplay>(shared_from_this());
  const auto isFree = [&](const std::weak_ptr<SubTotalDMGDisplay>& row) {
    const auto taken = row.lock();
    return !taken || taken == self || !taken->parent();
  };
  // Its own earlier row is given up first, so a number placed again can move nearer to the bar.
  // With rows 0 and 1 taken, the next number gets row 2; once the one in row 0 has left the stage,
  // row 0 is given out again.
  for (auto& row : rows)
    if (row.lock() == self) row.reset();
  const auto free = std::ranges::find_if(rows, isFree);
  // The index is taken before the vector grows, since growing invalidates the iterator. If no row
  // was free, it equals the old size, which is the row just added.
  const auto row = free - rows.begin();
  if (free == rows.end()) rows.emplace_back();
  rows[row] = self;
  return static_cast<int>(row);
}

Routine2Ptr SubTotalDMGDisplay::Enhance() {
  if (!IsEnhancedDrain(DmgVO)) return Routine2::Empty();
  const Routine2Ptr steps = Routine2::Parallel();
  // The bonus row is added once; a later show only runs the calculation again.
  if (!HasExpression(ExpressionType::BONUS))
    steps->Add(AddExpression(ExpressionType::BONUS)->Multiplication(DmgVO.Enhance, true, false));
  steps->Add(Routine2::Then(Setting_DMGDetail_Type3::Instance().Calc_Delay, Calc()));
  return steps;
}

Routine2Ptr SubTotalDMGDisplay::Show() {
  x = InitialLocation.x, y = InitialLocation.y;
  // Settings and the show's number are read when the routine starts, not when Show is called. The
  // kept pointer holds the number alive until its steps are done.
  return Routine2::Lazy([this, kept = shared_from_this()] {
    const Setting_DMGDetail& settings = SettingsOf(DmgVO);
    const auto move = [this, kept, s = settings, show = ++shows_](float t) {
      if (show != shows_) return;
      const auto between = [t](float begin, float end, const AnimationCurve& curve) {
        return begin + (end - begin) * curve.At(t);
      };
      visible = true;
      alpha = between(s.alpha_begin, s.alpha_end, s.easing_alpha);
      x = InitialLocation.x + SwfUtils::fluidScale() * between(s.x_begin, s.x_end, s.easing_x);
      y = InitialLocation.y + SwfUtils::fluidScale() * between(s.y_begin, s.y_end, s.easing_y) +
          between(0, toTheBar_, s.easing_y);  // at last they all become the one total
      scaleX = scaleY = between(s.scale_begin, s.scale_end, s.easing_scale);
    };
    // This must be made after the lambda above, which raises the counter, so that both carry the
    // same number. If a second show raises it from 1 to 2, the first one's steps neither move the
    // number nor take it off the stage.
    const auto leave = [this, kept, show = shows_] {
      if (show == shows_) RemoveFromParent();
    };
    move(0);
    // The number leaves only when both the movement and the calculation are finished.
    return Routine2::Serial(
        Routine2::Parallel(Tween::Create(0, 1, settings.duration)->OnUpdate(move)->ToRoutine(), Enhance()),
        Routine2::Func(leave));
  });
}

namespace SubTotalDMGDisplayFactory {

std::shared_ptr<SubTotalDMGDisplay> Create(HP_ModifierType type, const DamagePresentationVO& value, PlayerType side,
                                           int turnCount, bool onOverlayCamera) {
  Caches::OfSide& cache = StageState<Caches>().Of(side);
  // A different turn number drops the totals, so turn 4 does not add to those of turn 3. The rows
  // stay, because numbers of the last turn may still be seen there.
  if (std::exchange(cache.turn, turnCount) != turnCount) cache.displays.clear();
  std::shared_ptr<SubTotalDMGDisplay>& display = cache.displays[type];
  if (display)
    display->AppendNum(value);
  else
    display = std::make_shared<SubTotalDMGDisplay>(type, value);
  // A number that was already shown has left its parent, so it is put on the stage again each
  // time. Without an overlay stage the normal one is used.
  if (onOverlayCamera && Overlay2DCamera::Stage())
    return Overlay2DCamera::AddToDisplayList(display, false, Layer::CONTENT);
  return SwfUtils::AddToDisplayList(display, false, Layer::CONTENT);
}

void Reset() {
  StageState<Caches>() = {};
}

}  // namespace SubTotalDMGDisplayFactory
}  // namespace game
