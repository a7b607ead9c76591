/*
 * Builds the list cells for battle areas and stages, and the small parts that lie on them: lock,
 * flag icon and rotating rule labels. The constructors assemble the clips once, and Update then
 * refills them from a model, so one cell can show different battles in turn. In both kinds of cell
 * UpdateAttention decides on lock, labels, darkness and taps together. Frames are chosen by
 * number, mostly from the event type, so the clips and the enum have to agree.
 */
#include "game/ui/selection/battle_cells.h"

#include "engine/base/text.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/ui/chrome/banner_images.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/chrome/rule_labels.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/texts/cell_texts.h"

namespace game {
namespace {

// Serves as the font size and also as the assumed width of one character when CellLockView
// estimates how long a text is.
constexpr float LOCK_TEXT_SIZE = 34;

// The kind of event whose frame and colour an area wears.
BattleEventType LookOf(const AbstractBattleAreaModel& area) {
  // A tag battle takes precedence over a cup, and a cup over the area's own type.
  return area.IsTagBattle ? BattleEventType::TAG : area.IsCupColosseum ? BattleEventType::CP : area.EventType;
}

// Only CD and CT areas take the colour of their look: a CD area with IsTagBattle gets the TAG
// colour, while a TERM area with it keeps its own. An area of type TAG, or of a type without an
// entry, gets a default Color.
Color GetMessageColor(const AbstractBattleAreaModel& area) {
  using enum BattleEventType;
  static constexpr std::pair<BattleEventType, int> COLORS[] = {
      {TERM, 0xF07A3C}, {TIME, 0x3D91CB}, {WEEK, 0x1D9577}, {STORE, 0x1D9577},    {CD, 0xF07AA4},
      {CT, 0xF07AA4},   {CP, 0xF1C044},   {TAG, 0xA5A0DC},  {PURCHASE, 0x8BC761}, {TOWER, 0xDDDDDD}};
  const bool isColosseum = area.EventType == CD || area.EventType == CT;
  for (const auto& [type, color] : COLORS) {
    if (area.EventType != TAG && type == (isColosseum ? LookOf(area) : area.EventType))
      return ColorUtils::HexToColor(color);
  }
  return {};
}

Color DarkIf(bool isDark) {
  return isDark ? AbstractCell::DARK_CELL_COLOR : UIButtonColor::DEFAULT_COLOR;
}

}  // namespace

// --- Small parts

CellLockView::CellLockView() : AppDisplayObjectContainer(nullptr) {
  text_ = Asset()->AddChild(ChromeParts::Field(CorvaneText::FONT_MINCYO, ColorUtils::HexToColor(0xECD186),
                                               LOCK_TEXT_SIZE, TextFormat::CENTER, MAX_TEXT_WIDTH));
}

// Replaces whatever was shown before, so a null clip with an empty text clears the view.
void CellLockView::Update(std::shared_ptr<MovieClip> lockClip, float textX, float textY, std::string_view text) {
  RemoveLockView();
  if (lockClip) {
    // Index 0 puts the clip beneath the text, which has been a child since construction.
    lock_ = Asset()->AddChildAt(std::move(lockClip), 0);
    lock_->mouseEnabled = lock_->mouseChildrenEnabled = false;
  }
  // Counts every UTF-16 unit as 34 wide, so 20 units need 680. When that exceeds MAX_TEXT_WIDTH,
  // the field gets the full 680 and is squeezed by MAX_TEXT_WIDTH / 680, which keeps a long text
  // on its line at the usual width.
  const float textWidth = std::max(LOCK_TEXT_SIZE * static_cast<float>(Utf16Length(text)), MAX_TEXT_WIDTH);
  text_->SetText(text);
  text_->SetWidth(textWidth);
  text_->scaleX = MAX_TEXT_WIDTH / textWidth;
  if (!text.empty()) SetTextPosition(textX, textY);
}

void CellLockView::SetTextPosition(float textX, float textY) {
  text_->x = textX;
  text_->y = textY;
}

void CellLockView::RemoveLockView() {
  if (lock_) std::exchange(lock_, nullptr)->RemoveFromParent();
}

BattleFlagIconView::BattleFlagIconView(bool isSmallNewIcon, Vector2 clearIconOffset)
    : AppDisplayObjectContainer(nullptr), isSmallNewIcon_(isSmallNewIcon), clearIconOffset_(clearIconOffset) {
  Lock(true);
}

// Each icon is made when its flag first occurs, then kept and only shown or hidden. Any other flag
// hides both.
void BattleFlagIconView::Update(BattleFlag flag) {
  constexpr float SMALL_WIDTH = 83;
  if (flag == BattleFlag::NEW && !new_) {
    new_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL)));
    // An icon 166 wide would be scaled by 0.5 to come out at 83.
    if (isSmallNewIcon_) Scale(*new_, SMALL_WIDTH / new_->width());
  }
  if (flag == BattleFlag::CLEARED && !cleared_) {
    cleared_ = ChromeParts::Place(*Asset(), BattleClip("Icon_Cleared", LinkageSWF::COMMON_ICON),
                                  clearIconOffset_.x + 24, clearIconOffset_.y - 12);
  }
  if (new_) new_->visible = flag == BattleFlag::NEW;
  if (cleared_) cleared_->visible = flag == BattleFlag::CLEARED;
}

BattleAreaCellBlinkRule::BattleAreaCellBlinkRule()
    : AppDisplayObjectContainer(nullptr),
      recommendPlace_(std::make_shared<DisplayObjectContainer>()),
      unlockPlace_(std::make_shared<DisplayObjectContainer>()) {
  // The rotation is given the two places and not the labels, so the offsets that centre a label
  // inside its place are separate from the place's own position.
  rotation_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<RotationLabelView>(0, 0)));
  recommend_ = recommendPlace_->AddChild(AddDestroyableItem(std::make_shared<RecommendRankLabel>()));
  unlock_ = unlockPlace_->AddChild(AddDestroyableItem(std::make_shared<UnlockLabel>()));
  Lock(true);
}

void BattleAreaCellBlinkRule::Update(bool isUnlockAlert, std::string_view howToUnlock,
                                     const ImmutableRecommendEntryRuleModel& rule) {
  recommend_->Update(rule, false);
  unlock_->Update(howToUnlock);
  for (DisplayObject* label : std::initializer_list<DisplayObject*>{recommend_.get(), unlock_.get()}) {
    // Bounds can start away from the label's origin. With x -10 and width 100 the label moves to
    // -40 and so spans -50 to 50 around its place.
    const Rectangle bounds = label->GetBounds(label);
    label->x = -bounds.x - bounds.width / 2;
    label->y = -bounds.y - bounds.height / 2;
  }
  std::vector<RotationLabelView::Label> labels;
  if (rule.HasRule()) labels.push_back(recommendPlace_);
  if (isUnlockAlert) labels.push_back(unlockPlace_);
  // With nothing to tell the rotation is stopped; otherwise the recommended rule comes before the
  // way to unlock.
  labels.empty() ? rotation_->Stop() : rotation_->Update(std::move(labels));
}

void BattleAreaCellBlinkRule::Reset() {
  Update(false, {}, ImmutableRecommendEntryRuleModel());
}

// --- Areas

BattleAreaCellSwf::BattleAreaCellSwf(Kind kind, PositiveCallback selectedCallback)
    : AbstractCell(selectedCallback), kind_(kind) {
  using ChromeParts::Place;
  const auto add = [this](auto part, float left, float top) {
    return Place(*Asset(), AddDestroyableItem(std::move(part)), left, top);
  };
  AddAsset();
  body_ = Place(*Asset(), BattleClip(kind == Kind::PLANE ? "EventPlaneCell" : "EventCell"));
  frame_ = AsMovieClip(body_, "frame_mc");
  banner_ = Place(*body_, AddDestroyableItem(std::make_shared<EventBanner>()), 15, 52);
  // A PLANE cell has no duration view, which is why the methods that use duration_ test it first.
  if (kind != Kind::PLANE) {
    duration_ =
        Place(*body_, AddDestroyableItem(std::make_shared<RotationMessageDurationView>(nullptr, 0, 966)), 0, 230);
  }
  if (kind == Kind::EVENT) {
    flagIcon_ = add(std::make_shared<BattleFlagIconView>(), 285, 7);
    notification_ = add(std::make_shared<NotificationIconView>(), -22, -15);
  } else {
    flagIcon_ =
        add(std::make_shared<BattleFlagIconView>(true, Vector2{kind == Kind::PLANE ? -120.0f : -15, 0}), 860, 20);
    notification_ = add(std::make_shared<NotificationIconView>(), -12, 10);
  }
  ruleLabels_ = add(std::make_shared<BattleAreaRuleLabelView>(), 0, 7);
  ruleLabels_->visible = kind != Kind::PLANE;
  // Half the frame's width is enough here, since the labels are centred on their places.
  blinkRule_ = add(std::make_shared<BattleAreaCellBlinkRule>(), frame_->width() / 2, 155);
  lock_ = add(std::make_shared<CellLockView>(), 102, 62);
  // A cell without a callback gets no button, and SetButtonEnabled allows for that.
  if (!selectedCallback) return;
  button_ = AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { SelectPositive(); }));
  // The button keeps its look when disabled, because UpdateAttention already shows the lock
  // through the body's colour.
  button_->DisabledColor = button_->DefaultColor;
}

// area_ is set first because the helpers below read it, and Layout runs last because it measures
// labels that have just been filled.
void BattleAreaCellSwf::Update(Area area) {
  area_ = std::move(area);
  Asset()->name = area_->Id;  // only its banner tells which it is
  // A PLANE cell shows a banner only for an area that has a ProgressStageIndex.
  const bool hasBanner = kind_ != Kind::PLANE || area_->ProgressStageIndex();
  banner_->Update(hasBanner ? BattleAreaHelper::GetBannerBundleId(area_.get()) : "", 0, 0);
  frame_->gotoAndStop(FrameNumber());
  UpdateDurationText(BattleAreaHelper::GetBannerMessagePrefix(area_.get()), area_->ToTime);
  UpdateEffect();
  ruleLabels_->Update(&area_->EntryRule, area_->DeckRule.get(), area_->NeedTags);
  flagIcon_->Update(area_->Flag);
  notification_->Update(area_->NotificationEnabled);
  UpdateAttention(*area_, false);
  Layout();
}

int BattleAreaCellSwf::FrameNumber() const {
  constexpr int GRAND_BATTLE_FRAME = 12, EXCHANGED_GRAND_BATTLE_FRAME = 13;
  if (kind_ == Kind::PLANE) return 1;
  // The enum's value is used directly as the frame, so its numbers must match the frames of
  // "EventCell".
  if (kind_ == Kind::EVENT) return static_cast<int>(LookOf(*area_));
  return area_->EventType == BattleEventType::STORE ? EXCHANGED_GRAND_BATTLE_FRAME : GRAND_BATTLE_FRAME;
}

void BattleAreaCellSwf::UpdateEffect() {
  const bool isRequired = area_->BonusList.Exists();
  // The glow is made for the first area with a bonus and then kept, hidden while the cell shows an
  // area without one.
  if (isRequired && !effect_) {
    const auto glow = BattleClip("BannerEffect", LinkageSWF::COMMON_PARTICLES);
    effect_ = ChromeParts::Place(*body_, AddDestroyableItem(std::make_shared<EffectView>(glow)), 0, 52);
  }
  if (effect_) effect_->visible = isRequired;
}

// An area flagged LOCKED_GUIDE gets the lock, the text and the dark body, yet its button follows
// IsLocked alone and can stay enabled.
void BattleAreaCellSwf::UpdateAttention(const BattleAccess& access, bool useKeepOut) {
  SetButtonEnabled(!access.IsLocked());
  if (access.IsLocked() || access.Flag == BattleFlag::LOCKED_GUIDE) {
    blinkRule_->Reset();
    lock_->Update(useKeepOut ? BattleClip("LondonLockView", LinkageSWF::MAIN_ASSETS) : BattleClip("AreaCellLock"), 85,
                  89, access.HowToUnlock);
    return SetBodyColor(DARK_CELL_COLOR);
  }
  // Removes the lock that an earlier area may have left on this cell.
  lock_->Update(nullptr, 0, 0, {});
  blinkRule_->Update(access.IsUnlockAlert(), access.HowToUnlock, access.RecommendEntryRule);
  // An open area is dark too while there is a rule or an unlock alert for the labels to show.
  SetBodyColor(DarkIf(access.RecommendEntryRule.HasRule() || access.IsUnlockAlert()));
}

void BattleAreaCellSwf::UpdateDurationText(std::string_view prefix, double toTime) {
  // Can be called before the first Update and after Destroy, when there is no area to take the
  // colour from.
  if (!duration_ || !area_) return;
  duration_->ToTimePrefix = prefix;
  duration_->Update(GetMessageColor(*area_), toTime, &area_->BonusList);
}

void BattleAreaCellSwf::StartAutoRotateMessageIfExists() {
  if (duration_) duration_->StartAutoRotation();
}

void BattleAreaCellSwf::AnimateNextMessageIfExists() {
  if (duration_) duration_->AnimateNextMessage();
}

void BattleAreaCellSwf::SetFlagIconVisibility(bool isVisible) {
  flagIcon_->visible = isVisible;
}

void BattleAreaCellSwf::SetNotificationIconVisibility(bool isVisible) {
  notification_->visible = isVisible;
}

void BattleAreaCellSwf::SetEntryRuleLabelVisibility(bool isVisible) {
  ruleLabels_->SetEntryRuleLabelVisibility(isVisible);
  Layout();
}

void BattleAreaCellSwf::SetDeckRuleLabelVisibility(bool isVisible) {
  ruleLabels_->SetDeckRuleLabelVisibility(isVisible);
  Layout();
}

void BattleAreaCellSwf::SetButtonEnabled(bool enabled) {
  if (button_) button_->SetEnabled(enabled);
}

Rectangle BattleAreaCellSwf::GetRect() const {
  // Measured on the frame alone, because the icons stick out beyond it and would make the cell
  // larger.
  return {0, 0, frame_->width(), frame_->height()};
}

void BattleAreaCellSwf::Layout() {
  const Rectangle labels = ruleLabels_->GetBounds(ruleLabels_.get());
  // Keeps the labels' right edge 22 from the frame's: with a frame of 960 and bounds from 0 to
  // 200, x becomes 738 and the labels end at 938. It has to run again whenever a label appears or
  // disappears.
  ruleLabels_->x = frame_->width() - labels.x - labels.width - 22;
  // In a grand battle the flag icon makes room for the notification; this replaces the x given in
  // the constructor.
  if (kind_ == Kind::GRAND_BATTLE) flagIcon_->x = notification_->width() > 0 ? 60 : 20;
}

void BattleAreaCellSwf::Destroy() {
  area_ = nullptr;
  AbstractCell::Destroy();
}

void BattleAreaWorldCell::Update(Area battle) {
  const auto world = std::dynamic_pointer_cast<const BattleWorldModel>(battle);
  // Anything but a world is ignored, and the cell keeps what it showed.
  if (!world) return;
  const Area single = world->AsEventBattle();
  // A world that yields no single event battle is shown as it is.
  BattleAreaEventCell::Update(single ? single : battle);
}

std::shared_ptr<DisplayObject> BattleAreaWorldCell::CreateHeaderFrameBase() {
  return BattleClip("BannerFrame");
}

// --- Stages

BattleStageEventCell::BattleStageEventCell(PositiveCallback selectCallback) : AbstractCell(std::move(selectCallback)) {
  using ChromeParts::Number, ChromeParts::Place;
  using Align = BitmapFontDisplay::Align;
  // Takes the parent as well, since some parts belong on the body and others on the cell above it.
  const auto add = [this](DisplayObjectContainer& parent, auto part, float left, float top) {
    return Place(parent, AddDestroyableItem(std::move(part)), left, top);
  };
  AddAsset();
  body_ = Place(*Asset(), BattleClip("EventStageCell_Ver_2"));
  base_ = AsMovieClip(body_, "base_mc");
  const auto format =
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 42, TextFormat::LEFT);
  name_ = add(*body_, std::make_shared<DropshadowTextView>(format, base_->width(), base_->height()), 25, 77);
  stageNo_ =
      add(*body_, std::make_shared<BitmapText>(BitmapTextType::STAGE_NO, Align::LEFT, TextBaseline::TOP), 140, 9);
  // The float divisor keeps the fraction, about 60.67 where whole numbers would give 60.
  stamina_ = add(*body_, Number(NumberStyle::LIGHTGREEN100, 32, Align::RIGHT), 925, 182 / 3.0f);
  waves_ = add(*body_, Number(NumberStyle::GOLD100, 32, Align::RIGHT), 925, 329 / 3.0f);
  lock_ = Place(*Asset(), BattleClip("StageCellLock"), 333, 6);
  lock_->visible = false;
  unlock_ = add(*Asset(), std::make_shared<CellLockView>(), 102, 5);
  flagIcon_ = add(*Asset(), std::make_shared<BattleFlagIconView>(true, Vector2{-60, 10}), 859, -15);
  notification_ = add(*Asset(), std::make_shared<NotificationIconView>(), -22, -17);
  recommend_ = add(*Asset(), std::make_shared<RecommendRankLabel>(), 0, 3);
  button_ = AddDestroyableItem(ChromeParts::ButtonOn(*Asset(), [this] { SelectPositive(); }));
}

void BattleStageEventCell::Update(bool staminaShortage, int requiredStamina, const AbstractBattleAreaModel& area,
                                  const BattleStageModel& stage) {
  stageNo_->SetText(NumberText(stage.No));
  waves_->SetNum(stage.Waves());
  stamina_->SetNum(requiredStamina);
  UpdateName(stage, staminaShortage);
  // Uses the area's own type and not LookOf, so tag battles and cups do not change the frame here.
  base_->gotoAndStop(static_cast<int>(area.EventType));
  flagIcon_->Update(stage.Flag);
  notification_->Update(stage.NotificationEnabled);
  UpdateAttention(stage);
}

void BattleStageEventCell::UpdateName(const BattleStageModel& stage, bool staminaShortage) {
  name_->SetText(stage.Name);
  if (const std::size_t end = stage.Name.find(']'); end != std::string::npos) {
    // find counts bytes but the colouring counts characters, so the part before the bracket is
    // measured in UTF-16 units. For "[AB] Cave" last is 3, the index of the bracket. A name
    // without one keeps its colour.
    const int last = static_cast<int>(Utf16Length(std::string_view(stage.Name).substr(0, end)));
    name_->Label->AddCharacterColor(0, last, CorvaneText::COLOR_YELLOW);
  }
  // Short stamina dims the name only on a stage that is neither locked nor subject to a rule.
  const bool isDim = staminaShortage && stage.Flag != BattleFlag::LOCKED && !stage.RecommendEntryRule.HasRule();
  name_->colorTransform = isDim ? DARK_TEXT_COLOR : UIButtonColor::DEFAULT_COLOR;
}

// A stage that can tell how it opens takes taps, to tell it.
void BattleStageEventCell::UpdateAttention(const BattleStageModel& stage) {
  const bool explains = stage.IsUnlockAlert(), isOpen = stage.Flag != BattleFlag::LOCKED;
  unlock_->Update(explains ? BattleClip("StageCellDetailLock") : nullptr, 85, 79, explains ? stage.HowToUnlock : "");
  // The plain lock is for a closed stage that cannot explain itself. One that can shows the
  // detailed lock with its text instead, and an open one without an alert shows neither.
  lock_->visible = !isOpen && !explains;
  // Reads the visibility set just above, so the order matters.
  button_->SetEnabled(!lock_->visible);
  // A closed stage passes an empty rule, which replaces what an earlier stage left in the label.
  recommend_->Update(isOpen ? stage.RecommendEntryRule : ImmutableRecommendEntryRuleModel(), true);
  // The width depends on the rule just set, so the label is centred only after its update.
  recommend_->x = (base_->width() - recommend_->width()) / 2;
  SetBodyColor(DarkIf(explains || (isOpen && stage.RecommendEntryRule.HasRule())));
}

Rectangle BattleStageEventCell::GetRect() const {
  return {0, 0, base_->width(), base_->height()};
}

}  // namespace game
