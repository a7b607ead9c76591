/*
 * Draws the small marks laid over a card's thumbnail and keeps them in step with the values handed
 * in. Each view remembers what it added, so an update first takes the old pieces away and then
 * builds the new ones. Views whose content takes turns read the shared LoopAnimationSynchronizer
 * on each frame instead of keeping a clock, so cards in one list change together. A piece whose
 * symbol can't be made is skipped in most places, which is why results are tested for null before
 * use.
 */
#include "game/ui/thumbnails/card_overlays.h"

#include "engine/base/number_text.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/icons/skill_displays.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Picks whose turn it is from the shared loop count: at count 7 with three entries, 7 % 3 gives
// index 1. The count must not be zero, so callers ask only when they have at least one entry.
std::size_t TurnAmong(std::size_t count) {
  return static_cast<std::size_t>(LoopAnimationSynchronizer::Count()) % count;
}

std::shared_ptr<BitmapFontDisplay> CreateNumber(BitmapFontDisplay::Align align, float size) {
  auto number = std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, NumberStyle::YELLOW164, align, 1.0f);
  number->SetSize(size);
  return number;
}

}  // namespace

// The clip starts hidden to agree with rarity_, which starts as UNKNOWN: a first Update with
// UNKNOWN returns early and would not hide it.
CardRarityBadge::CardRarityBadge(std::shared_ptr<MovieClip> asset) : AppDisplayObjectContainer(std::move(asset)) {
  AssetAsMovieClip()->Stop();
  Asset()->visible = false;
}

void CardRarityBadge::Update(RarityType rarityType) {
  // Stores the new rarity and compares the old one in a single step, so a repeated rarity doesn't
  // restart the shimmer.
  if (std::exchange(rarity_, rarityType) == rarityType) return;
  Asset()->visible = rarityType != RarityType::UNKNOWN;
  AssetAsMovieClip()->gotoAndStop(static_cast<int>(rarityType));
  // The old frame's shimmer must lose its listener before the pointer moves on to the new frame's
  // "base_mc", or it could no longer be reached. The new frame may have none.
  if (shimmer_) shimmer_->removeAllEventListeners(Event::ENTER_FRAME);
  shimmer_ = Asset()->FindMovieClip("base_mc");
  if (shimmer_) BlinkView::BlinkFrame(*shimmer_);
}

// --- The status label

CardThumbnailStatusLabelSwf::CardThumbnailStatusLabelSwf(std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(std::move(asset)), maxLevel_(PartOf(*Asset(), "maxLevel_mc")) {
  for (auto& value : values_)
    value = Asset()->AddChild(
        std::make_shared<BitmapText>(BitmapTextType::PIECE, BitmapText::Alignment::RIGHT, TextBaseline::TOP));
  // Row 0 is the main value; row 1 stands above it and is used by ShowPlus alone.
  values_[0]->y = 28;
  values_[1]->y = -10;
  Clear();
}

// Brings the label back to its blank state, which the other methods build on. The list is emptied
// before its parts are detached, and null entries from pieces that weren't made are passed over.
void CardThumbnailStatusLabelSwf::Clear() {
  for (const auto& part : std::exchange(shown_, {}))
    if (part) part->RemoveFromParent();
  // The x is restored as well, since SetCount and the ranking sort move the first value.
  for (const auto& value : values_) value->visible = false, value->x = ValueTextX();
  maxLevel_->visible = isLevel_ = false;
}

// A null card leaves the label blank. Some cases fall through on purpose, to combine an icon with
// what the next case shows.
void CardThumbnailStatusLabelSwf::Update(const MetaCardModel* card, CardSort sort) {
  Clear();
  if (!card) return;
  const auto show = [this](std::string_view label, std::string value) {
    ShowLabel(label);
    ShowValue(0, std::move(value));
  };
  using enum CardSort;
  switch (sort) {
    case TYPE:
      ShowCardType(card->CardType);
      [[fallthrough]];
    case GETTIME:
    case RARITY:
    case ELEMENT:
    case LEVEL:
    case FAVORITE:
    case ROOT_CARD_ID:
    case EVENT_NOTIFICATION:
    case LEND_CARD:
      return ShowLevel(*card);
    case ATTACK:
      return show("ATK", NumberText(card->ATK));
    case HP:
      return show("HP", NumberText(card->HP));
    case COST:
      return show("COST", NumberText(card->Cost));
    case REF_NO:
    case REQUEST_CARD:
      // A rental has no number to show, so dashes stand in its place.
      return show("REF_NO", card->IsTavelabRental() ? "---" : NumberText(card->ReferenceNo));
    case SKILL1:
      return ShowSkill(card->Skill_Primary.get(), false);
    case SKILL_AND_COMBO:
      // The primary skill goes to the left, then the fall through puts the secondary one on the
      // right.
      ShowSkill(card->Skill_Primary.get(), true);
      [[fallthrough]];
    case SKILL2:
      return ShowSkill(card->Skill_Secondary.get(), false);
    case PLUS:
      return ShowPlus(*card);
    case TYPE_IN_CARD_BANK:
      ShowCardType(card->CardType);
      [[fallthrough]];
    case CARD_BANK_COUNT:
      return ShowValue(0, "x" + NumberText(card->CardCount));
    case DECK_DATABASE_RANKING:
      // Places the label and the value's position but no text; SetRank fills in the number
      // afterwards.
      if (const auto label = ShowLabel("Rank")) values_[0]->x = label->x + 102;  // before its unit
      return;
    default:
      return;
  }
}

// Aligns the label's right edge with the left of maxLevel_: if that is at x -10 and the label is
// 120 wide, the label starts at -130. Index 0 puts it behind the values. Returns null if there is
// no such symbol, so callers test it before moving it.
std::shared_ptr<MovieClip> CardThumbnailStatusLabelSwf::ShowLabel(std::string_view name) {
  auto label = PieceSymbol("PieceStatusLabel_" + std::string(name));
  if (!label) return nullptr;
  label->x = maxLevel_->x - label->width();
  shown_.push_back(Asset()->AddChildAt(label, 0));
  return label;
}

void CardThumbnailStatusLabelSwf::ShowValue(std::size_t which, std::string text) {
  BitmapText& value = *values_[which];
  value.visible = true;
  // Setting the same text again is skipped, to spare rebuilding the bitmap text.
  if (value.Text() != text) value.SetText(std::move(text));
}

// At the highest level the maxLevel_ clip replaces the number. The isLevel_ flag lets the
// thumbnail hide levels without hiding other sort values.
void CardThumbnailStatusLabelSwf::ShowLevel(const MetaCardModel& card) {
  isLevel_ = true;
  ShowLabel("LEVEL");
  maxLevel_->visible = card.IsMaxLevel();
  if (!card.IsMaxLevel()) ShowValue(0, NumberText(card.Level));
}

// Attack takes the lower row and HP the upper one, beside a label raised to span both.
void CardThumbnailStatusLabelSwf::ShowPlus(const MetaCardModel& card) {
  if (const auto label = ShowLabel("PLUS")) label->x -= 3, label->y = -38;
  ShowValue(0, "+" + NumberText(card.AttackPlus));
  ShowValue(1, "+" + NumberText(card.HPPlus));
}

void CardThumbnailStatusLabelSwf::ShowCardType(int type) {
  if (type > 0) shown_.push_back(AddAt(*Asset(), SelectMenuIconFactory::CardTypeAt(type, 60), -214, 3));
}

// The left icon starts at a fixed x, while the right one is placed by its right edge at -20: a
// container 57 wide starts at -77. A missing skill leaves its place empty.
void CardThumbnailStatusLabelSwf::ShowSkill(const ISkillDef* skill, bool isLeft) {
  if (!skill) return;
  const auto group = SkillDisplayFactory::CreateSkillIconAndLvBase(
      SkillDisplayFactory::CreateSkillIcon(*skill, 57), skill->Id, {.level = skill->Level, .maxLevel = 99, .size = 45});
  shown_.push_back(AddAt(*Asset(), group.container, isLeft ? -210 : -20 - group.container->width(), maxLevel_->y - 15));
  if (group.number) group.number->scaleX *= 1.2f, group.number->scaleY *= 1.2f;
}

// Clear resets the value's x first, so the shift of 10 doesn't add up over repeated calls.
void CardThumbnailStatusLabelSwf::SetCount(int count) {
  Clear();
  values_[0]->x -= 10;
  if (const auto plate = ShowLabel("COUNT")) plate->x -= 10;
  ShowValue(0, "x" + NumberText(count));
}

// Update must come first, because it clears the label and places the value. Without a card the
// number still shows, at its usual place and with no label.
void CardThumbnailStatusLabelSwf::SetRank(int rank, const MetaCardModel* card) {
  Update(card, CardSort::DECK_DATABASE_RANKING);
  ShowValue(0, NumberText(rank));
}

// A null icon just clears the label.
void CardThumbnailStatusLabelSwf::SetCustomIconToFront(std::shared_ptr<MovieClip> icon) {
  Clear();
  if (icon) shown_.push_back(AddChild(std::move(icon)));
}

// --- The left icon

CardThumbnailBlinkIcon::CardThumbnailBlinkIcon()
    : AppDisplayObjectContainer(Untouchable(std::make_shared<MovieClip>())) {}

// Asking for the state an icon already has does nothing. An icon that can't be made is not
// recorded, so it takes no turn and a later call tries again.
void CardThumbnailBlinkIcon::UpdateAt(CardIcon icon, bool enable) {
  if (enable == icons_.contains(icon)) return;
  if (!enable) {
    icons_.extract(icon).mapped()->RemoveFromParent();
  } else if (const auto clip = CreateIcon(icon)) {
    icons_[icon] = Asset()->AddChild(clip);
  }
  // Removing the listener before adding it keeps at most one, however many icons come and go. With
  // fewer than two icons no frame work is needed.
  removeAllEventListeners(Event::ENTER_FRAME);
  if (icons_.size() > 1) addEventListener(Event::ENTER_FRAME, [this] { Refresh(); });
  Refresh();
}

// Resets first because the evolution clip gets its frame when it is made; an icon left standing
// would keep the old type. For the same reason evolutionType_ is set before the icons are.
void CardThumbnailBlinkIcon::UpdateEvolutionIcons(bool generalEvolutionEnabled, EvolutionType types) {
  Reset();
  evolutionType_ = types;
  UpdateAt(CardIcon::GENERAL_EVOLUTION, generalEvolutionEnabled);
  UpdateAt(CardIcon::EVOLUTION, types != EvolutionType::UNKNOWN);
}

// Goes through UpdateAt so that the frame listener and the alpha are put right as the icons leave.
void CardThumbnailBlinkIcon::Reset() {
  evolutionType_ = EvolutionType::UNKNOWN;
  while (!icons_.empty()) UpdateAt(icons_.begin()->first, false);
}

std::shared_ptr<MovieClip> CardThumbnailBlinkIcon::CreateIcon(CardIcon icon) const {
  switch (icon) {
    case CardIcon::LEADER:
      return PieceSymbol("PieceLeaderCard");
    case CardIcon::HELPER:
      return PieceSymbol("PieceHelperCard");
    case CardIcon::FAVORITE:
      return PieceSymbol("PieceFavoriteCard");
    case CardIcon::RENTAL:
      return PieceSymbol("PieceRetalCard");
    case CardIcon::EVOLUTION:
      return IconFactory::AtFrame(PieceSymbol("PieceEvolution"), evolutionType_);
    case CardIcon::GENERAL_EVOLUTION:
      return PieceSymbol("GeneralEvolution");
    case CardIcon::TAVELAB:
      return PieceSymbol("PieceTavelabCard");
    default:
      return nullptr;
  }
}

// With two icons at loop count 5, 5 % 2 is 1, so the second in CardIcon order shows. A single icon
// gets index 0 at any count and full alpha.
void CardThumbnailBlinkIcon::Refresh() {
  Asset()->alpha = icons_.size() > 1 ? LoopAnimationSynchronizer::CurrentAlpha() : 1;
  std::size_t index = 0;
  for (const auto& [icon, clip] : icons_) clip->visible = index++ == TurnAmong(icons_.size());
}

// --- The right icon

CardThumbnailRightTopIcon::CardThumbnailRightTopIcon()
    : AppDisplayObjectContainer(Untouchable(std::make_shared<MovieClip>())) {}

std::shared_ptr<AppDisplayObjectContainer> CardThumbnailRightTopIcon::CreateIcon(Icon icon) {
  const auto add = [this](std::shared_ptr<MovieClip> clip, float x, float y) {
    return AddAt(*Asset(), std::make_shared<AppDisplayObjectContainer>(std::move(clip)), x, y);
  };
  switch (icon) {
    case Icon::CHECKED:
      return add(PieceSymbol("PieceChecked"), 0, 0);
    case Icon::EVOLUTION:
      // EvolutionIcons casts this entry to CardThumbnailBlinkIcon, so the type made here must stay
      // the same.
      return AddAt(*Asset(), std::make_shared<CardThumbnailBlinkIcon>(), -3, -3);
    case Icon::NOTIFICATION:
      return add(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Icon_Notification"), -31, -25);
    case Icon::SKILL_WARNING:
      return add(PieceSymbol("SKILL_WARNING"), 0, 0);
    default:
      return AddAt(*Asset(), std::make_shared<NewIcon>(NewIconType::CARD), -41, -11);
  }
}

void CardThumbnailRightTopIcon::UpdateAt(Icon icon, bool enabled) {
  if (enabled == Has(icon)) return;
  if (enabled) {
    icons_[icon] = CreateIcon(icon);
  } else {
    EndView(icons_[icon]);
    icons_.erase(icon);
  }
  // The map is sorted by the enum, so its order is the priority: with EVOLUTION and NEW both on,
  // NEW stays hidden until EVOLUTION is removed.
  for (const auto& [kind, view] : icons_) view->visible = kind == icons_.begin()->first;
}

// One entry holds both evolution marks, which take turns inside it. It exists while at least one
// of them applies.
void CardThumbnailRightTopIcon::EvolutionIcons(EvolutionType evolutionType, bool generalEvolutionEnabled) {
  UpdateAt(Icon::EVOLUTION, evolutionType != EvolutionType::UNKNOWN || generalEvolutionEnabled);
  if (!Has(Icon::EVOLUTION)) return;
  static_cast<CardThumbnailBlinkIcon&>(*icons_[Icon::EVOLUTION])
      .UpdateEvolutionIcons(generalEvolutionEnabled, evolutionType);
}

void CardThumbnailRightTopIcon::ResetAllIcons() {
  while (!icons_.empty()) UpdateAt(icons_.begin()->first, false);
}

// --- Special information

CardThumbnailSpecialInfo::CardThumbnailSpecialInfo() {
  // Runs for the view's whole life and does nothing until Update brings types.
  addEventListener(Event::ENTER_FRAME, [this] { Step(); });
}

void CardThumbnailSpecialInfo::Update(const CardSpecialInfo& info) {
  info_ = info;
  // Forgetting the type makes Step rebuild the entry even if the type is the same, since its value
  // may have changed.
  type_.reset();
  Step();
}

void CardThumbnailSpecialInfo::Step() {
  if (info_.Types.empty()) return;
  const CardSpecialInfoType type = info_.Types[TurnAmong(info_.Types.size())];
  if (type_ != type) ShowEntry(type);
  if (!entry_) return;
  // The offset shrinks as the entry becomes opaque. With direction 1 and alpha 0.25 a positive
  // type stands at 10 * 0.75 = 7.5 and a negative one at -7.5; at alpha 1 both are at 0. The clamp
  // keeps the offset within 10.
  const int way = (CardDefinition::IsPositive(type) ? 10 : -10) * LoopAnimationSynchronizer::CurrentFadeDirection();
  entry_->alpha = LoopAnimationSynchronizer::CurrentAlpha();
  entry_->y = static_cast<float>(way) * (1 - std::clamp(entry_->alpha, 0.0f, 1.0f));
}

void CardThumbnailSpecialInfo::ShowEntry(CardSpecialInfoType type) {
  RemoveEntry();
  // Recorded even if no clip can be made, so Step doesn't try again on each frame of the same
  // turn.
  type_ = type;
  if (type != CardSpecialInfoType::UNKNOWN) entry_ = AddAt(*this, Untouchable(PieceSymbol(EnumName(type))), 0, 0);
  if (!entry_) return;
  if (const auto value = info_.GetValue(type); value && !value->empty()) {
    // The number is a child of the entry, so it fades and moves with it.
    value_ = AddAt(*entry_, CreateNumber(BitmapFontDisplay::Align::RIGHT, 32), 5, -18);
    value_->SetString(*value);
  }
  // Measured after the number is added, so that its width counts too.
  entry_->x = entry_->width() / 2;
}

// The number goes before the clip that holds it. ShowEntry relies on entry_ being null afterwards,
// as an UNKNOWN type makes no new one.
void CardThumbnailSpecialInfo::RemoveEntry() {
  EndView(value_);
  RemoveClip(entry_);
}

void CardThumbnailSpecialInfo::Destroy() {
  // Stops the steps before their clips are taken down.
  removeAllEventListeners(Event::ENTER_FRAME);
  RemoveEntry();
  AppDisplayObjectContainer::Destroy();
}

// --- The selection count

CardSelectCountView::CardSelectCountView()
    : AppDisplayObjectContainer(Untouchable(PieceSymbol("PieceSelectBase"))), baseWidth_(GetWidth()) {
  // By now baseWidth_ holds the width of the plate alone; measured later it would include the
  // number.
  text_ =
      AddDestroyableItem(AddAt(*Asset(), CreateNumber(BitmapFontDisplay::Align::LEFT, 42), 0, GetHeight() / 2 + 32));
}

void CardSelectCountView::Update(std::optional<int> count) {
  visible = count.has_value();
  if (!count) return;
  text_->SetString("x" + NumberText(*count));
  // Centers the number, then moves it 10 to the right: a plate of 120 and a text of 60 give (120 -
  // 60) / 2 + 10 = 40.
  text_->x = (baseWidth_ - text_->width()) / 2 + 10;
}

}  // namespace game
