/*
 * Puts a card's level, experience and HP or attack figures on the plate of the card detail, and
 * lays the gains of a growth over it. The plate views take a card model in UpdateCard or Update
 * and rewrite their numbers, so they can be called again for another card. Max display switches
 * labels, colours and the experience bar to a fixed look. The gains come from comparing two models
 * of the same card, one before and one after the growth.
 */
#include "game/ui/cards/detail/status_plates.h"

#include "engine/base/number_text.h"
#include "game/ui/thumbnails/placing.h"

namespace game {
namespace {

constexpr auto PLATE_LEFT = BitmapFontDisplay::Align::LEFT, PLATE_RIGHT = BitmapFontDisplay::Align::RIGHT;

// Room that the plus value takes on the plate, so that a gain of the base figure can stand to its
// left. With a plus of 12 the HP gain moves from x 625 to 526, with a plus of 7 to 545.
float WordSpacingByPlus(int plus) {
  return plus == 0 ? 0 : plus < 10 ? 80 : 99;
}

// A skill that is absent before or after counts as no gain, so neither pointer is read when null.
int SkillLevelsGained(const std::shared_ptr<ISkillDef>& after, const std::shared_ptr<ISkillDef>& before) {
  return after && before ? after->Level - before->Level : 0;
}

}  // namespace

void ShowNumber(BitmapFontDisplay& number, NumberStyle style, std::string_view text) {
  number.SetStyle(style);
  number.SetString(text);
  number.SetSize(number.Size());
}

CardDetailViewLevel::CardDetailViewLevel(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)),
      maxLevelIcon_(PartOf(*Asset(), "maxLevel_mc")),
      maxLevel_(AddDestroyableItem(AddNumber(*Asset(), NumberStyle::CREAM100, PLATE_LEFT, 32, 90, 12))),
      currentLevel_(AddDestroyableItem(AddNumber(*Asset(), NumberStyle::CREAM100, PLATE_RIGHT, 48, 85, 2))) {}

void CardDetailViewLevel::UpdateCard(const MetaCardModel& card, bool isMaxDisplay) {
  maxLevel_->SetString("/" + NumberText(card.MaxLevel));
  // The icon stands in place of the current level, so exactly one of the two is visible. Its frame
  // 2 is for max display and frame 1 for a card that really is at its highest level.
  maxLevelIcon_->visible = isMaxDisplay || card.IsMaxLevel();
  maxLevelIcon_->gotoAndStop(isMaxDisplay ? 2 : 1);
  currentLevel_->visible = !maxLevelIcon_->visible;
  currentLevel_->SetNum(card.Level);
}

CardDetailViewLevelProgress::CardDetailViewLevelProgress(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)),
      nextLabel_(PartOf(*Asset(), "nextLabel_mc")),
      maxLabel_(PartOf(*Asset(), "maxLabel_mc")),
      value_(AddDestroyableItem(AddNumber(*Asset(), NumberStyle::CREAM100, PLATE_RIGHT, 32, 395, 8))),
      bar_(Asset()->AddChild(std::make_shared<NextLevelProgressBar>(PartOf(*Asset(), "bar_mc")))) {}

void CardDetailViewLevelProgress::UpdateCard(const MetaCardModel& card, bool isMaxDisplay) {
  bar_->Update(isMaxDisplay ? 0 : card.EXPProgress, 0);
  // The figure stays blank in max display and when less than 1 point is left to gain.
  value_->SetString(isMaxDisplay || card.NextLevelEXP < 1 ? "" : NumberText(card.NextLevelEXP));
  maxLabel_->visible = isMaxDisplay || card.IsMaxLevel();
  maxLabel_->gotoAndStop(isMaxDisplay ? 2 : 1);
  nextLabel_->visible = !maxLabel_->visible;
}

// Progress within a level only makes sense against the same level. From 40 to 70 on one level the
// bar gets both values; after a level-up from 80 to 30 it gets 30 and no gain, since the old 80
// belonged to another level.
void CardDetailViewLevelProgress::Progress(const MetaCardModel& card, const MetaCardModel& beforeCard) {
  if (card.Level == beforeCard.Level)
    bar_->Update(beforeCard.EXPProgress, card.EXPProgress);
  else
    bar_->Update(card.EXPProgress, 0);
}

CardDetailViewAmount::CardDetailViewAmount()
    : value_(AddDestroyableItem(AddNumber(*this, NumberStyle::CREAM100, PLATE_RIGHT, 48, 0, 0))),
      plus_(AddDestroyableItem(AddNumber(*this, NumberStyle::YELLOW100, PLATE_RIGHT, 40, 0, 5))) {}

void CardDetailViewAmount::Update(int amount, int plus, bool isCorrected, bool isMaxMode) {
  using enum NumberStyle;
  ShowNumber(*value_, isMaxMode ? PURE_PINK100 : isCorrected ? RED100 : CREAM100, NumberText(amount));
  ShowNumber(*plus_, isMaxMode ? PURE_PINK100 : YELLOW100, plus == 0 ? "" : "(+" + NumberText(plus) + ")");
  // Both numbers end at the origin, so the amount moves left by the width of the plus text and a
  // gap of 10. A plus text 90 wide puts it at -100. The width is that of the new text, so this
  // must follow ShowNumber.
  value_->x = plus == 0 ? 0 : -plus_->width() - 10;
}

void CardDetailViewPowerUpDisplay::Progress(const MetaCardModel& card, const MetaCardModel& beforeCard) {
  // Clears the gains of the previous growth, which would otherwise stay beneath the new ones.
  Reset();
  const auto add = [this](int gain, float x, float y) {
    AddAt(*Asset(), std::make_shared<PlusNumberView>(gain), x, y);
  };
  add(card.Level - beforeCard.Level, 566, 17);
  add(card.HPPlus - beforeCard.HPPlus, 625, 86);
  add(card.HP - beforeCard.HP, 625 - WordSpacingByPlus(card.HPPlus), 84);
  add(card.AttackPlus - beforeCard.AttackPlus, 988, 86);
  add(card.ATK - beforeCard.ATK, 988 - WordSpacingByPlus(card.AttackPlus), 84);
  add(SkillLevelsGained(card.Skill_Primary, beforeCard.Skill_Primary), 995, 217);
  add(SkillLevelsGained(card.Skill_Secondary, beforeCard.Skill_Secondary), 995, 498);
}

}  // namespace game
