/*
 * Builds small value displays out of bitmap numbers, artwork symbols and text fields, each laid
 * out at fixed positions inside its own asset container. Some are filled once by their
 * constructor; those with an Update or SetText can be filled again and then replace what they
 * showed. Numbers go through AddNumber and are registered with AddDestroyableItem, so that they
 * end with their view. The pooled thumbnail and the cached text field are handed back in Destroy
 * instead, before the base class tears down the rest.
 */
#include "game/ui/thumbnails/card_widgets.h"

#include <array>
#include <cmath>

#include "engine/base/number_text.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/decks/deck_rule.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/icons/skill_displays.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// font, level and maxLevel are text sizes, not levels. maxWidth is the x at which the level ends;
// the name is not cut to it here.
struct SkillTitleSizes {
  int font, maxWidth, iconMargin, level, maxLevel;
  bool showsLevel;
};
// The rows follow the order of SkillDetailStyle, whose value is the index: CELL takes the second
// row. A new style needs its row here, or at() throws.
constexpr std::array<SkillTitleSizes, 3> SKILL_TITLE_SIZES{{
    {42, 645, 15, 42, 32, true},
    {35, 505, 3, 35, 27, true},
    {42, 645, 15, 45, 32, false},
}};
constexpr int SKILL_TITLE_ICON_SIZE = 44;
constexpr float EXTEND_VALUES_RIGHT = 475;

const SkillTitleSizes& TitleSizesOf(SkillDetailStyle style) {
  return SKILL_TITLE_SIZES.at(static_cast<std::size_t>(style));
}

}  // namespace

std::shared_ptr<BitmapFontDisplay> AddNumber(DisplayObjectContainer& parent, NumberStyle style,
                                             BitmapFontDisplay::Align align, float size, float x, float y) {
  auto number = std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, style, align, 1.0f);
  number->SetSize(size);
  return AddAt(parent, std::move(number), x, y);
}

NextLevelProgressBar::NextLevelProgressBar(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)),
      yellow_(PartOf(*Asset(), "yellow_mc")),
      red_(PartOf(*Asset(), "red_mc")) {
  Update(0, 0);
}

// Percent becomes a scale, so 45 draws a bar at 0.45 of its width. Nothing is clamped here; the
// values have to come in between 0 and 100.
void NextLevelProgressBar::Update(float expProgress, float resultProgress) {
  yellow_->scaleX = expProgress / 100;
  red_->scaleX = resultProgress / 100;
}

PlusNumberView::PlusNumberView(int num) {
  if (num <= 0) return;
  AddAsset(Untouchable(std::make_shared<MovieClip>()));
  const auto text = Asset()->AddChild(
      std::make_shared<BitmapText>(BitmapTextType::POWER_UP, BitmapText::Alignment::RIGHT, TextBaseline::MIDDLE));
  text->SetText("+" + NumberText(num));
  addEventListener(Event::ENTER_FRAME, [text = text.get(), phase = 0.0f]() mutable {
    // The phase counts frames, not time. The absolute sine repeats every pi, so one pulse takes
    // about 3.14 / 0.09 = 35 frames.
    phase += 0.09f;
    text->alpha = std::abs(std::sin(phase));
  });
}

// --- Skills

SkillBadgeIcon::SkillBadgeIcon(SkillAdjustType adjustType) {
  if (adjustType == SkillAdjustType::NONE) return;
  // The symbol is found by the enum's name, so a renamed or new SkillAdjustType value needs
  // artwork of that name.
  AddAsset(PieceSymbol("SKILL_" + std::string(EnumName(adjustType))));
  Scale(*Asset(), 0.8f);               // there is no more room above the level
  Asset()->x = -Asset()->width() / 2;  // it ends where it is placed, at the card's right edge
}

SkillTitleView::SkillTitleView(SkillDetailStyle style) : style_(style) {
  AddAsset();
}

void SkillTitleView::Update(std::shared_ptr<const ISkillDef> skill, SkillAdjustType adjustType, bool isMaxDisplayMode,
                            bool isWarning, bool isChildSkill) {
  Clear();
  if (!skill || skill->IsNull()) return;
  const SkillTitleSizes& sizes = TitleSizesOf(style_);
  AddAt(*Asset(),
        SkillDisplayFactory::CreateSkillNameAndIcon(skill, sizes.font, SKILL_TITLE_ICON_SIZE, sizes.iconMargin), 0, 15);
  if (sizes.showsLevel) ShowLevel(*skill, isMaxDisplayMode, adjustType);
  // The badge belongs above the level, so a style without a level drops it too: CARD_DETAIL_TWIN
  // shows neither, whatever adjustType is.
  if (sizes.showsLevel && adjustType != SkillAdjustType::NONE)
    AddAt(*Asset(), std::make_shared<SkillBadgeIcon>(adjustType), 658, -12);
  if (isWarning) ShowWarning(isChildSkill);
}

void SkillTitleView::ShowLevel(const ISkillDef& skill, bool isMaxDisplayMode, SkillAdjustType adjustType) {
  const SkillTitleSizes& sizes = TitleSizesOf(style_);
  const auto level = SkillDisplayFactory::CreateSkillLv(
      skill.Id,
      {isMaxDisplayMode ? skill.MaxLevel : skill.Level, skill.MaxLevel, sizes.level, isMaxDisplayMode, adjustType});
  // In a cell, a skill at its maximum shows its level alone. The skill itself is asked, not
  // isMaxDisplayMode, so an unfinished skill keeps its denominator even while its maximum is
  // displayed.
  if (style_ != SkillDetailStyle::CELL || !skill.IsMaxLevel()) {
    const auto highest =
        SkillDisplayFactory::CreateSkillLvDenominator(skill.Id, skill.MaxLevel, sizes.maxLevel, adjustType);
    // Leaves a gap of 4 between the visible edges, whatever the denominator's own offset: a level
    // ending at 60 and bounds starting at 2 give x = 62.
    highest->x = level->GetBounds(level.get()).Right() + 4 - highest->GetBounds(highest.get()).x;
    // Centres the smaller number on the larger one: (42 - 32) / 2 = 5 for CARD_DETAIL, (35 - 27) /
    // 2 = 4 for CELL.
    highest->y = static_cast<float>(sizes.level - sizes.maxLevel) / 2;
    level->AddChild(highest);
  }
  // Measured only now, when the denominator is already a child, so that the pair as a whole ends
  // at maxWidth: bounds ending at 120 are placed at 645 - 120 = 525.
  AddAt(*Asset(), level, static_cast<float>(sizes.maxWidth) - level->GetBounds(level.get()).Right(), 0);
}

void SkillTitleView::ShowWarning(bool isChildSkill) {
  const auto mark = AddAt(*Asset(), PieceSymbol("SKILL_WARNING"), isChildSkill ? -8 : -19, isChildSkill ? -7 : -9);
  if (mark) Scale(*mark, isChildSkill ? 0.55f : 0.75f);
}

void SkillTitleView::Clear() {
  Asset()->RemoveAllChildren();
}

void SkillTitleView::Destroy() {
  Clear();
  AppDisplayObjectContainer::Destroy();
}

// --- A card with its values

CardThumbnailExtend::CardThumbnailExtend() {
  AddAsset();
  Thumb = AddAt(*Asset(), CardThumbnailSwf::Create(nullptr, true, false), 10, 4);
  hp_ = AddAmount(9);
  atk_ = AddAmount(78);
  cost_ = AddDestroyableItem(
      AddNumber(*Asset(), NumberStyle::CREAM100, BitmapFontDisplay::Align::RIGHT, 44, EXTEND_VALUES_RIGHT, 147));
}

// The plus number is smaller, sits 7 lower and ends at 481. The value starts out at
// EXTEND_VALUES_RIGHT, and Show moves it when there is a plus.
CardThumbnailExtend::Amount CardThumbnailExtend::AddAmount(float y) {
  constexpr auto RIGHT = BitmapFontDisplay::Align::RIGHT;
  return {AddDestroyableItem(AddNumber(*Asset(), NumberStyle::CREAM100, RIGHT, 44, EXTEND_VALUES_RIGHT, y)),
          AddDestroyableItem(AddNumber(*Asset(), NumberStyle::YELLOW100, RIGHT, 36, 481, y + 7))};
}

void CardThumbnailExtend::Amount::Show(int amount, int plusAmount) const {
  value->SetNum(amount);
  plus->SetString("(+" + NumberText(plusAmount) + ")");
  plus->visible = plusAmount > 0;
  // Both numbers are aligned right, so x is where they end. A plus 70 wide puts the value's end at
  // 481 - 70 - 3 = 408; without one it returns to 475, as an earlier card may have moved it. The
  // plus text must be set before its width is read.
  value->x = plus->visible ? plus->x - plus->width() - 3 : EXTEND_VALUES_RIGHT;
}

// Needs a card: the values are read from it without a check, though the thumbnail alone could show
// an empty piece.
void CardThumbnailExtend::Update(const MetaCard& card) {
  Thumb->Update(card, CardSort::GETTIME);
  hp_.Show(card->HP, card->HPPlus);
  atk_.Show(card->ATK, card->AttackPlus);
  cost_->SetNum(card->Cost);
}

void CardThumbnailExtend::Destroy() {
  EndView(Thumb);
  AppDisplayObjectContainer::Destroy();
}

// --- Names

CharacterNameText::CharacterNameText(float maxWidth, float fontSize) : maxWidth_(maxWidth), fontSize_(fontSize) {
  AddAsset();
  const auto format = CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT2,
                                                fontSize, TextFormat::LEFT);
  text_ = AddAt(*Asset(), TTFCache::Get(TTFCacheKey::CHARACTER_NAME, format), 0, 0);
  text_->SetTextFormat(format);
  text_->SetWidth(maxWidth);
}

void CharacterNameText::SetText(std::string_view name, const std::string& cardId) {
  RemoveClip(issueCardNames_);
  if (IssueName::IsIssueCardNameCardId(cardId)) issueCardNames_ = NameArtwork(ItemSymbol("IssueCardNames"), cardId);
  // The artwork follows the font size: 0.9 at the default 44, 0.45 at 22.
  if (issueCardNames_) Scale(*AddAt(*Asset(), issueCardNames_, 3, -2), fontSize_ / FONT_SIZE * 0.9f);
  // Undone before the new text is fitted, so that a squeeze for a long name does not carry over to
  // a short one.
  text_->scaleX = 1;
  // If no artwork was found for the card, the name is set as text after all.
  text_->SetText(issueCardNames_ ? "" : name);
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*text_, maxWidth_);
}

void CharacterNameText::Destroy() {
  // The field goes back to the cache before the base class ends the asset, and the exchange keeps
  // a second Destroy from caching it twice.
  if (text_) TTFCache::Cache(std::exchange(text_, nullptr));
  AppDisplayObjectContainer::Destroy();
}

// --- Corrections

ElementCorrectionText::ElementCorrectionText(float value, bool isUnknown) {
  using enum NumberStyle;
  constexpr auto LEFT = BitmapFontDisplay::Align::LEFT;
  // The colour follows the exact value, not the two decimals shown: 1.004 is yellow and reads
  // 1.00. An unknown value is silver whatever it is.
  const auto [sign, digits] = isUnknown || value == 1 ? std::pair(SILVER100, STARS_NUMBER)
                              : value < 1             ? std::pair(SKYBLUE100, SKYBLUE100i)
                                                      : std::pair(YELLOW100, YELLOW100i);
  AddAsset();
  AddDestroyableItem(AddNumber(*Asset(), sign, LEFT, 24, 0, 10))->SetString("x");
  AddDestroyableItem(AddNumber(*Asset(), digits, LEFT, 37, 25, 0))->SetString(isUnknown ? "?.??" : FixedText(value, 2));
}

ElementCorrectionTableView::ElementCorrectionTableView(const ElementCorrectionModel& correction, float widthPerColumn,
                                                       float heightPerRow, bool isUnknown)
    : widthPerColumn_(widthPerColumn), isUnknown_(isUnknown) {
  AddAsset();
  float y = 0;
  for (const auto& tribe : {correction.God, correction.Evil, correction.Dragon}) {
    AddLine(y, tribe.HP, tribe.Attack);
    y += heightPerRow;
  }
}

// Rows are placed by y alone. With a heightPerRow of 40 the constructor fills 0, 40 and 80, so a
// further row belongs at 120.
void ElementCorrectionTableView::AddLine(float y, float hp, float attack) {
  AddDestroyableItem(AddAt(*Asset(), std::make_shared<ElementCorrectionText>(hp, isUnknown_), 0, y));
  AddDestroyableItem(AddAt(*Asset(), std::make_shared<ElementCorrectionText>(attack, isUnknown_), widthPerColumn_, y));
}

}  // namespace game
