// Small displays of a card's values on the vector screens. Each only shows what it is given.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/skills/skill_adjust.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

class CardThumbnailSwf;
class SkillNameDisplay;
struct ElementCorrectionModel;

// A number at its place in the parent, which destroys it with EndView or AddDestroyableItem.
std::shared_ptr<BitmapFontDisplay> AddNumber(DisplayObjectContainer& parent, NumberStyle style,
                                             BitmapFontDisplay::Align align, float size, float x, float y);

// On a clip with the bars "yellow_mc" and "red_mc".
class NextLevelProgressBar : public AppDisplayObjectContainer {
 public:
  explicit NextLevelProgressBar(std::shared_ptr<MovieClip> clip);
  void Update(float expProgress, float resultProgress);  // in percent: what is reached, and what would be

 private:
  std::shared_ptr<MovieClip> yellow_, red_;
};

// "+3", which pulses and ends at the view's origin. Empty for 0 and less.
class PlusNumberView : public AppDisplayObjectContainer {
 public:
  explicit PlusNumberView(int num);
};

struct SkillBadgeIcon : AppDisplayObjectContainer {
  explicit SkillBadgeIcon(SkillAdjustType adjustType);  // empty for NONE
};

NAMED_ENUM(SkillDetailStyle, CARD_DETAIL, CELL, CARD_DETAIL_TWIN);

// A skill's icon and name, and its level at the right end.
class SkillTitleView : public AppDisplayObjectContainer {
 public:
  explicit SkillTitleView(SkillDetailStyle style);

  // Without a skill it is empty. The warning says that the skill can never fire in its deck.
  void Update(std::shared_ptr<const ISkillDef> skill, SkillAdjustType adjustType, bool isMaxDisplayMode,
              bool isWarning = false, bool isChildSkill = false);
  void Destroy() override;

 private:
  void Clear();
  void ShowLevel(const ISkillDef& skill, bool isMaxDisplayMode, SkillAdjustType adjustType);
  void ShowWarning(bool isChildSkill);

  SkillDetailStyle style_;
};

// A thumbnail with HP, attack and cost to its right.
class CardThumbnailExtend : public AppDisplayObjectContainer {
 public:
  CardThumbnailExtend();
  std::shared_ptr<CardThumbnailSwf> Thumb;
  void Update(const MetaCard& card);
  void Destroy() override;

 private:
  struct Amount {
    std::shared_ptr<BitmapFontDisplay> value, plus;
    void Show(int amount, int plusAmount) const;
  };
  Amount AddAmount(float y);

  Amount hp_, atk_;
  std::shared_ptr<BitmapFontDisplay> cost_;
};

// One line. A name that the face cannot set is shown as artwork.
class CharacterNameText : public AppDisplayObjectContainer {
 public:
  static constexpr float FONT_SIZE = 44;
  explicit CharacterNameText(float maxWidth, float fontSize = FONT_SIZE);
  void SetText(std::string_view name, const std::string& cardId);
  void Destroy() override;

 private:
  float maxWidth_, fontSize_;
  std::shared_ptr<TextField> text_;
  std::shared_ptr<MovieClip> issueCardNames_;
};

// "x1.20": blue below 1, yellow above.
struct ElementCorrectionText : AppDisplayObjectContainer {
  explicit ElementCorrectionText(float value, bool isUnknown = false);
};

// What a rule makes of HP and attack: a row each for gods, demons and dragons.
class ElementCorrectionTableView : public AppDisplayObjectContainer {
 public:
  ElementCorrectionTableView(const ElementCorrectionModel& correction, float widthPerColumn, float heightPerRow,
                             bool isUnknown = false);
  void AddLine(float y, float hp, float attack);

 private:
  float widthPerColumn_;
  bool isUnknown_;
};

}  // namespace game
