/*
 * Fills labels whose artwork keeps its states on numbered frames: an update picks the frame from
 * the rule or status and shows the numbers that belong to it. Clips come from Stopped, which holds
 * them still until then. RecommendLabelView and VsCategoryButtonBlinkLabel build other labels as
 * needed, while ButtonStatusLabelView works on canvas objects instead of clips.
 */
#include "game/ui/chrome/status_labels.h"

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/definitions/battles/battle_selection.h"
#include "game/models/selection/entry_rules.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;

namespace {

// Throws if the artwork is not loaded, so constructors fail at once instead of working on a null
// clip. The mouse is switched off so that a label does not take the taps meant for the button
// below it.
std::shared_ptr<MovieClip> Stopped(std::string_view symbol,
                                   const LinkageSWF::Entry& artwork = LinkageSWF::BATTLE_COMMON) {
  auto clip = LinkageSWF::CreateMovieClip(artwork, symbol);
  if (!clip) throw std::logic_error("The artwork of " + std::string(symbol) + " is not loaded.");
  clip->StopAll();
  clip->mouseEnabled = clip->mouseChildrenEnabled = false;
  return clip;
}

std::shared_ptr<BitmapFontDisplay> Level() {
  return Number(NumberStyle::VERY_PARE_CYAN100, 48, BitmapFontDisplay::Align::CENTER);
}

}  // namespace

RecommendRankLabel::RecommendRankLabel() : BlinkView(Stopped("RecommendedEntryRuleLabel")) {
  rank_ = Place(*Asset(), AddDestroyableItem(Level()), 250, 70);
}

// The visibility of the number is also the state: HasRank reads it, and it chooses frame 2 with a
// rank or frame 1 without.
void RecommendRankLabel::Update(const ImmutableRecommendEntryRuleModel& rule, bool blinkIfExists) {
  rank_->visible = rule.RuleType() == RecommendEntryRuleType::RECOMMEND_RANK_LOWER;
  rank_->SetNum(rule.RecommendRankLower);
  AssetAsMovieClip()->gotoAndStop(rank_->visible ? 2 : 1);
  // Stops an earlier blink in any case, as the same label may be updated with a rule that must not
  // blink.
  StopBlinkAlpha();
  if (rank_->visible && blinkIfExists) BlinkAlpha(2, 0, 1);
}

bool RecommendRankLabel::HasRank() const {
  return rank_->visible;
}

// The large artwork has both numbers in one row at y 60, the small one has them in two rows at 45
// and 90.
RecommendRankGuideLabel::RecommendRankGuideLabel(LabelSize size)
    : AppDisplayObjectContainer(Stopped(size == LabelSize::LARGE ? "RecommendLowerLabel" : "RecommendLowerLabel_S")) {
  const bool isLarge = size == LabelSize::LARGE;
  rank_ = Place(*this, AddDestroyableItem(Level()), isLarge ? 215 : 162, isLarge ? 60 : 45);
  guide_ = Place(*this, AddDestroyableItem(Level()), isLarge ? 660 : 292, isLarge ? 60 : 90);
}

void RecommendRankGuideLabel::Update(const ImmutableRecommendEntryRuleModel& rule) {
  rank_->visible = guide_->visible = rule.RuleType() == RecommendEntryRuleType::BOTH;
  rank_->SetNum(rule.RecommendRankLower);
  guide_->SetNum(rule.RecommendGuideLower);
  AssetAsMovieClip()->gotoAndStop(rank_->visible ? 2 : 1);
}

void RecommendLabelView::Update(const ImmutableRecommendEntryRuleModel& rule, LabelSize size) {
  // The old label goes first, so a rule of another type leaves the view empty.
  RemoveViews();
  if (rule.RuleType() == RecommendEntryRuleType::RECOMMEND_RANK_LOWER) {
    const auto label = Place(*this, std::make_shared<RecommendRankLabel>(), 210);
    label->Update(rule, false);
    label_ = label;
  } else if (rule.RuleType() == RecommendEntryRuleType::BOTH) {
    const auto label = Place(*this, std::make_shared<RecommendRankGuideLabel>(size));
    label->Update(rule);
    label_ = label;
  }
}

void RecommendLabelView::RemoveViews() {
  EndView(label_);
}

RecommendClearLabel::RecommendClearLabel() : BlinkView(Stopped("RecommendClearLabel")) {}

void VsCategoryButtonBlinkLabel::Update(bool isRecommendClear) {
  if (!isRecommendClear) return Stop();
  const auto holder = std::make_shared<DisplayObjectContainer>();
  const auto label = std::make_shared<RecommendClearLabel>();
  // Puts the right edge 5 left of the origin whatever the width: a label of 120 starts at -125.
  // The holder keeps this offset apart from its own position.
  Place(*holder, label, -5 - label->width(), -10);
  RotationLabelView::Update({holder});
}

UnlockLabel::UnlockLabel() : AppDisplayObjectContainer(Stopped("UnlockLabelBase")) {
  text_ = Place(
      *this,
      Field(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, 35, TextFormat::CENTER, Asset()->width()),
      0, 65);
}

// Needs LinkageSWF::VS_TOP, unlike the other labels here, or Stopped throws.
BattleCategoryStatusLabel::BattleCategoryStatusLabel(LabelSize size)
    : AppDisplayObjectContainer(Stopped(
          size == LabelSize::LARGE ? "BattleCategoryStatusLabel" : "BattleCategoryStatusLabel_S", LinkageSWF::VS_TOP)) {
}

void BattleCategoryStatusLabel::Update(BattleCategoryStatus status) {
  AssetAsMovieClip()->gotoAndStop(status == BattleCategoryStatus::MAINTENANCE ? 3
                                  : status == BattleCategoryStatus::EMPTY     ? 2
                                                                              : 1);
}

void ButtonStatusLabelView::SetText(std::string_view text) {
  UIContainer& parts = *Object().GetComponent<UIContainer>();
  parts.GetObject<CanvasText>("Text")->text = text;
  // Later calls change the text only; a second pass would add another FadeBadge to each object.
  if (std::exchange(isAnimating_, true)) return;
  for (const char* name : {"Base", "Text"})
    parts.GetObject<CanvasRect>(name)->Object().AddComponent<FadeBadge>().DoFade();
}

}  // namespace game
