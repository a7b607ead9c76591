/*
 * Builds a table of a stage's rules out of movie clips: retries, the limit on the deck's cost, and
 * the cost changes by card type and by single card. The cuts are filtered by kind and then by
 * sign, and what is left becomes rows, each placed at the height its parent has reached so far.
 * Positions are thus measured from content already added, so the order of the calls matters. An
 * update throws away the old table and frame and builds new ones.
 */
#include "game/screens/selection/rule_table.h"

#include "game/definitions/cards/card_type_info.h"
#include "game/models/decks/deck_rule.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using CostCuts = std::vector<ImmutableDeckCostCutModel>;

constexpr float RULE_ICON_SIZE = 51, RULE_LABEL_X = 65;

// Filters its own copy, so the caller's list stays whole and can be filtered again for the next
// group.
CostCuts CutsWhere(CostCuts cuts, const std::function<bool(const ImmutableDeckCostCutModel&)>& keep) {
  std::erase_if(cuts, std::not_fn(keep));
  return cuts;
}

std::shared_ptr<TextField> RuleText(std::string_view text, float width, int align = TextFormat::LEFT,
                                    int color = 0x222222) {
  return ChromeParts::Field(CorvaneText::FONT_GOTHIC, ColorUtils::HexToColor(color), 32, align, width, text);
}

// An icon with its words behind it.
void AddIconLabel(DisplayObjectContainer& parent, Vector2 at, std::shared_ptr<MovieClip> icon, std::string_view label,
                  float maxWidth) {
  // Without an icon the words keep their place, because their offset is fixed and not taken from
  // the icon.
  if (icon) ChromeParts::Place(parent, IconFactory::Sized(std::move(icon), RULE_ICON_SIZE), at.x, at.y);
  ChromeParts::Place(parent, RuleText(label, maxWidth), at.x + RULE_LABEL_X, at.y + 7);
}

// What happens to the cost, at the right end of that room: a cut is a minus.
void AddCostCutLabel(DisplayObjectContainer& parent, Vector2 at, int costCut, float maxWidth) {
  // The sign is that of the cost, the reverse of the cut's: 3 gives "-3", -2 gives "+2" and 0
  // gives "±0". Widening to 64 bits first keeps abs from overflowing on the smallest int.
  const std::string text = (costCut > 0 ? "-" : costCut < 0 ? "+" : "±") + NumberText(std::abs(std::int64_t{costCut}));
  const int color = costCut > 0 ? 0x9A4000 : costCut < 0 ? 0x0A5F9E : 0x635B54;
  ChromeParts::Place(parent, RuleText(text, maxWidth, TextFormat::RIGHT, color), at.x, at.y + 7);
}

// Without a label it says that there is no rule.
void AddRuleCell(MovieClip& block, std::shared_ptr<MovieClip> icon, std::string_view label) {
  const auto cell = ChromeParts::Place(block, BattleClip("RuleCell", LinkageSWF::TOWER), 7, 66);
  const auto placeholder = cell->GetMovieClip("placeholder_mc");
  placeholder->visible = label.empty();
  if (!label.empty())
    AddIconLabel(*cell, {placeholder->x - 5, placeholder->y - 1}, std::move(icon), label, cell->width());
}

// Makes one row for a card type: its icon and name, then three groups of two rarity badges with
// one cost change each. The cuts passed in should already be of this type, as only their rarity is
// looked at.
std::shared_ptr<MovieClip> CostCutCardTypeView(int cardType, const CostCuts& cuts) {
  struct RarityGroup {
    float left;
    RarityType higher, lower;  // the value is that of the higher one
  };
  using enum RarityType;
  static constexpr RarityGroup GROUPS[] = {{283, S_plus, S}, {500, A_plus, A}, {715, B, C}};
  constexpr float TOP = 6, BADGE_WIDTH = 43;

  const auto row = BattleClip("CostCutCardTypeView", LinkageSWF::TOWER);
  AddIconLabel(*row, {15, TOP}, SelectMenuIconFactory::CardTypeAt(cardType, 66),
               CardTypeInfoList::Instance().Item(cardType).name_jp, 245);
  for (const RarityGroup& group : GROUPS) {
    // The left edge moves on by the width of the placed badge and a gap of 3. With badges 43 wide,
    // the first group has them at 283 and 329.
    for (float left = group.left; const RarityType rarity : {group.higher, group.lower}) {
      const auto badge = IconFactory::AtFrame(BattleClip("PieceRarityBadge", LinkageSWF::MAIN_PIECE), rarity);
      left += ChromeParts::Place(*row, IconFactory::OfWidth(badge, BADGE_WIDTH), left, TOP + 6)->width() + 3;
    }
    // Takes the first cut of the higher rarity and ignores later ones; a group without any shows
    // "±0".
    const auto cut = std::ranges::find(cuts, group.higher,
                                       [](const auto& one) { return CommonDefinition::GetRarityType(one.Rarity); });
    // The text is aligned right in a field 180 wide, so the first group's number ends at 283 + 180
    // = 463, before the next group begins at 500.
    AddCostCutLabel(*row, {group.left, TOP}, cut == cuts.end() ? 0 : cut->CostCut, 180);
  }
  return row;
}

class RuleTableView : public AppDisplayObjectContainer {
 public:
  RuleTableView(bool isRetryEnabled, int maxDeckCost, const CostCuts& costCuts)
      : AppDisplayObjectContainer(BattleClip("RuleTableView", LinkageSWF::TOWER)) {
    // An empty label stands for "no rule", so it is passed when retries are allowed and the text
    // only when they are not.
    AddRuleCell(*AsMovieClip(Asset(), "battleRule_mc"), SelectMenuIconFactory::RetryDisabled(),
                isRetryEnabled ? "" : "リトライ不可");
    const auto deckRule = AsMovieClip(Asset(), "deckRule_mc");
    AddRuleCell(*deckRule, maxDeckCost > 0 ? SelectMenuIconFactory::CostBy(maxDeckCost) : nullptr,
                maxDeckCost > 0 ? "最大コスト" + NumberText(maxDeckCost) : "");

    const auto types = AsMovieClip(deckRule, "cardTypeList_mc"), cards = AsMovieClip(deckRule, "cardList_mc");
    // Filled before the cards, whose place depends on the height of this list. A cut that has both
    // a type above 0 and a card appears in both lists.
    FillList(*types, CutsWhere(costCuts, [](const auto& cut) { return cut.Type > 0; }), &RuleTableView::AddCardTypes);
    FillList(*cards, CutsWhere(costCuts, [](const auto& cut) { return cut.Card != nullptr; }),
             &RuleTableView::AddCards);
    // Types at 200 with a height of 300 put the cards at 520. If no type is listed, the cards move
    // up into the empty place.
    cards->y = types->y + (types->visible ? types->height() + 20 : 0);
  }

 private:
  // Those that become cheaper, then those that become dearer.
  void FillList(MovieClip& list, const CostCuts& cuts, void (RuleTableView::*addRows)(MovieClip&, const CostCuts&)) {
    const auto down = list.GetMovieClip("down_mc"), up = list.GetMovieClip("up_mc");
    for (const auto& group : {down, up}) {
      const int sign = group == down ? 1 : -1;
      // A positive cut makes a card cheaper and belongs to down_mc, a negative one to up_mc, and a
      // cut of 0 to neither. The 64-bit product keeps the smallest int from overflowing when its
      // sign is turned.
      const CostCuts rows = CutsWhere(cuts, [sign](const auto& cut) { return sign * std::int64_t{cut.CostCut} > 0; });
      group->visible = !rows.empty();
      (this->*addRows)(*group, rows);
    }
    // Measured after the loop, when the cheaper rows are in and the height is final. Without any,
    // the dearer ones take their place.
    up->y = down->y + (down->visible ? down->height() + 15 : 0);
    list.visible = down->visible || up->visible;
  }

  void AddCardTypes(MovieClip& group, const CostCuts& cuts) {
    // Runs through the types and not the cuts, so the rows follow the order of the type list. Type
    // 0 finds nothing, as the constructor keeps only types above 0.
    for (int type = 0; type < CardTypeInfoList::Instance().Length(); ++type) {
      const CostCuts ofType = CutsWhere(cuts, [type](const auto& cut) { return cut.Type == type; });
      if (!ofType.empty()) ChromeParts::Place(group, CostCutCardTypeView(type, ofType), 0, group.height());
    }
  }

  void AddCards(MovieClip& group, const CostCuts& cuts) {
    for (const ImmutableDeckCostCutModel& cut : cuts) {
      const auto row = ChromeParts::Place(group, BattleClip("CostCutCardView", LinkageSWF::TOWER), 0, group.height());
      // Taken before anything is added, since children that stick out would change the clip's
      // width.
      const float rowWidth = row->width();
      const auto thumbnail =
          ChromeParts::Place(*row, AddDestroyableItem(CardThumbnailSwf::Create(nullptr, false, false)), 15, 7);
      thumbnail->Update(cut.Card, CardSort::GETTIME);
      thumbnail->SetStatusLabelHidden(true);
      Scale(*thumbnail, 0.3f);
      // The field starts at 15 and is 40 narrower than the row, so the number ends 25 before the
      // right edge.
      AddCostCutLabel(*row, {15, 7}, cut.CostCut, rowWidth - 40);
      ChromeParts::Place(*row, RuleText(cut.Card->Name_JP, rowWidth), 90, 15);
    }
  }
};

}  // namespace

void StitchedFrameRuleTableView::Update(bool isRetryEnabled, int maxDeckCost, const CostCuts& costCuts) {
  EndView(table_);
  EndView(frame_);
  table_ = ChromeParts::Place(*Asset(), std::make_shared<RuleTableView>(isRetryEnabled, maxDeckCost, costCuts), 41, 17);
  // Made after the table because its size comes from the table's height: a table at 17 and 400
  // high gives 507. Index 0 puts the frame behind the table.
  frame_ = Asset()->AddChildAt(
      std::make_shared<StitchedFrameViewSwf>(table_->y + table_->height() + 90, ColorUtils::HexToColor(0xC1C1C1)), 0);
}

void StitchedFrameRuleTableView::Destroy() {
  EndView(table_);
  EndView(frame_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
