/*
 * Builds the row of badges that tell a battle's rules. Each slot of labels_ is a container of its
 * own, and each method that updates a slot empties it first, so a new call replaces the old badges
 * and a rule that doesn't apply leaves the slot empty. The Update methods of the concrete views
 * fill the slots they need and end with Layout, which sets the slots side by side. The place of a
 * slot follows the order of creation, not the order of updates.
 */
#include "game/ui/chrome/rule_labels.h"

#include "engine/base/number_text.h"
#include "game/models/decks/deck_rule.h"
#include "game/models/selection/entry_rules.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/title_icons.h"

namespace game {

using namespace ChromeParts;

namespace {

// The frame's type is open so that an enum such as DeckKind can be passed as it is. The default
// type is needed because a default argument doesn't take part in deduction.
template <class Frame = int>
MovieClip& Add(DisplayObjectContainer& label, std::string_view symbol, Frame frame = 1) {
  return *Place(label, IconFactory::AtFrame(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, symbol), frame));
}

void AddNumber(MovieClip& badge, NumberStyle style, int value, float x) {
  Place(badge, Number(style, 33, BitmapFontDisplay::Align::CENTER, NumberText(value)), x, 9);
}

void AddClass(MovieClip& badge, ClassMatchId classId, float x) {
  const auto icon = Place(badge, std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::S), x, 7);
  icon->UpdateIcon(classId, ClassRankId::UNKNOWN);
  AppDisplayObjectContainer::Scale(*icon, 0.64f);
}

void LineUp(const DisplayObjectContainer& row) {
  float left = 0;
  for (const auto& part : row.Children()) {
    part->x = left;
    // A part without width takes up neither room nor a gap: after widths 100 and 0, the third part
    // starts at 100 plus one spacing.
    if (part->width() > 0) left += part->width() + AbstractRuleLabelView::LABEL_SPACING;
  }
}

void AddDeckTypes(DisplayObjectContainer& label, const DeckRuleModel& rule) {
  const auto icons = std::make_shared<DisplayObjectContainer>();
  for (const DeckType type : {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN, DeckType::DECK})
    if (rule.IsNeedDeckType(type))
      Place(*icons, IconFactory::CreateDeckType(type, 26), 29.0f * static_cast<float>(icons->numChildren()), 10);
  // Leaves before the plate is made, so no empty plate appears.
  if (icons->numChildren() == 0) return;
  const auto plate = Add(label, "DeckMasterRuleLabel", 2).GetMovieClip("label_mc"),
             body = plate->GetMovieClip("body_mc");
  // The icons start where the left cap ends; the body is then stretched to their width and the
  // right cap moved to the body's new end.
  Place(*plate, icons, plate->GetMovieClip("left_mc")->width());
  body->SetWidth(icons->width());
  plate->GetMovieClip("right_mc")->x = body->x + body->width();
}

void AddCost(DisplayObjectContainer& label, const DeckRuleModel& rule) {
  if (rule.DeckCost <= 0) return;
  MovieClip& badge = Add(label, "DeckCostLabel", rule.IsDeckCostOverRank ? 2 : 1);
  // The number's x belongs to the frame chosen above, 152 for frame 2 and 113 for frame 1, so
  // change them together.
  AddNumber(badge, NumberStyle::VERY_SOFT_PINK100, rule.DeckCost, rule.IsDeckCostOverRank ? 152 : 113);
}

}  // namespace

AbstractRuleLabelView::AbstractRuleLabelView() {
  AddAsset();
  // The containers last as long as the view; updates change just their contents.
  for (auto& label : labels_) label = Asset()->AddChild(std::make_shared<DisplayObjectContainer>());
}

DisplayObjectContainer& AbstractRuleLabelView::Emptied(Slot slot) {
  labels_[slot]->RemoveAllChildren();
  return *labels_[slot];
}

void AbstractRuleLabelView::UpdateBattleCountLimitLabel(std::optional<int> limit) {
  DisplayObjectContainer& label = Emptied(BATTLE_COUNT);
  // An empty optional compares as less than 0, so this one test covers no limit as well as 0 and
  // below.
  if (limit > 0) AddNumber(Add(label, "BattleCountLimitLabel"), NumberStyle::WHITE100, *limit, 85);
}

void AbstractRuleLabelView::UpdateSkipEnabledLabel(bool isSkipEnabled) {
  // The slot is emptied whatever the flag says, so switching it off removes the badge.
  if (DisplayObjectContainer& label = Emptied(SKIP); isSkipEnabled) Add(label, "SkipEnableLabel");
}

void AbstractRuleLabelView::UpdateRetryLabel(bool isRetryEnabled) {
  // The other way round from skipping: the badge appears when retry is not possible.
  if (DisplayObjectContainer& label = Emptied(RETRY); !isRetryEnabled) Add(label, "RetryRuleLabel");
}

void AbstractRuleLabelView::UpdateNeedTagsLabel(bool isNeedTags) {
  if (DisplayObjectContainer& label = Emptied(NEED_TAGS); isNeedTags) Add(label, "TagLimitLabel");
}

void AbstractRuleLabelView::UpdateEntryLabel(const ImmutableEntryRuleModel* rule, bool isDisplayClassLimit) {
  using enum EntryRuleType;
  constexpr NumberStyle STYLE = NumberStyle::VERY_SOFT_ORANGE100;
  DisplayObjectContainer& label = Emptied(ENTRY);
  const EntryRuleType type = rule ? rule->EntryRule() : NONE;
  // Relies on the enum's order: kinds from CLASS_UPPER on count as class limits. A null rule was
  // taken as NONE, so beyond this line rule is not null.
  if (type == NONE || (type >= CLASS_UPPER && !isDisplayClassLimit)) return;
  // Frames count from 1, so a type of value 2 shows frame 3.
  MovieClip& badge = Add(label, "EntryRuleLabel", static_cast<int>(type) + 1);
  // A range passes both rank tests and gets two numbers, at 113 and 204; a one-sided limit gets
  // one at 109. The class icons below work alike, at 8 and 99 or at 8 alone.
  if (type == RANK_LOWER || type == RANK_BETWEEN)
    AddNumber(badge, STYLE, rule->NeedRankLower, type == RANK_LOWER ? 109 : 113);
  if (type == RANK_UPPER || type == RANK_BETWEEN)
    AddNumber(badge, STYLE, rule->NeedRankUpper, type == RANK_UPPER ? 109 : 204);
  if (type == CLASS_LOWER || type == CLASS_BETWEEN) AddClass(badge, rule->NeedClassIdLower, 8);
  if (type == CLASS_UPPER || type == CLASS_BETWEEN)
    AddClass(badge, rule->NeedClassIdUpper, type == CLASS_UPPER ? 8 : 99);
}

void AbstractRuleLabelView::UpdateDeckLabel(const DeckRuleModel* rule, bool isDisplayLimitationCard,
                                            bool appliedClassMatchMastersRule) {
  DisplayObjectContainer& label = Emptied(DECK);
  // Tested after the emptying, so a null rule clears the old badges.
  if (!rule) return;
  if (rule->ExistsCardDeckAdjust) Add(label, "CardDeckAdjustRuleLabel");
  if (rule->IsIkusaRule) Add(label, "IkusaRuleLabel");
  if (isDisplayLimitationCard && rule->HasCardLimitation()) Add(label, "LimitationCardLabel");
  // With IsIkusaRule set, deck types and cost are left out even if the rule has them.
  if (!rule->IsIkusaRule) {
    AddDeckTypes(label, *rule);
    AddCost(label, *rule);
  }
  if (rule->DeckKind != DeckKind::UNKNOWN) {
    const char* plain = rule->UsableTrialDeck ? "DeckKindLabelWithTrial" : "DeckKindLabel";
    // The season symbol goes before the trial one; in each case the deck kind itself is the frame.
    Add(label, appliedClassMatchMastersRule ? "DeckKindLabelSeasonPlus" : plain, rule->DeckKind);
  }
  // Must come before Layout, which measures the slot's width to place the next one.
  LineUp(label);
}

void AbstractRuleLabelView::Layout() {
  LineUp(*Asset());
}

void BattleAreaRuleLabelView::Update(const ImmutableEntryRuleModel* entryRule, const DeckRuleModel* deckRule,
                                     bool isNeedTagsRule) {
  // Class limits are left out here, while the tower's labels show them.
  UpdateEntryLabel(entryRule, false);
  UpdateDeckLabel(deckRule, false, false);
  UpdateNeedTagsLabel(isNeedTagsRule);
  Layout();
}

void TowerRuleLabelView::Update(const ImmutableEntryRuleModel* entryRule, const DeckRuleModel* deckRule,
                                bool isSkipEnabled, bool isRetryEnabled) {
  UpdateEntryLabel(entryRule, true);
  UpdateDeckLabel(deckRule, false, false);
  UpdateSkipEnabledLabel(isSkipEnabled);
  UpdateRetryLabel(isRetryEnabled);
  Layout();
}

void CustomBattleRuleLabelView::Update(int battleCountLimit, const ImmutableEntryRuleModel* entryRule,
                                       const DeckRuleModel* deckRule, bool appliedClassMatchMastersRule) {
  // A limit of 0 leaves the slot empty.
  UpdateBattleCountLimitLabel(battleCountLimit);
  UpdateEntryLabel(entryRule, false);
  UpdateDeckLabel(deckRule, true, appliedClassMatchMastersRule);
  Layout();
}

}  // namespace game
