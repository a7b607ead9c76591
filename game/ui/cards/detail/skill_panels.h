// A skill with its description, as the card detail shows it, and the two halves of a twin.
#pragma once

#include "game/definitions/skills/skill_badges.h"
#include "game/models/decks/deck_types.h"
#include "game/ui/thumbnails/card_widgets.h"

namespace game {

class CardDetailViewSkill : public AppDisplayObjectContainer {
 public:
  using Action = std::function<void()>;

  explicit CardDetailViewSkill(SkillDetailStyle style);

  void UpdateSkillTitle(std::shared_ptr<const ISkillDef> skill, SkillAdjustType adjustType, bool isMaxDisplay,
                        bool isWarning);
  // A card that a skill has brought carries its badges under its own id.
  void UpdateDesc(const ISkillDef& skill, const SkillBadgeRegistry& badges, bool isMaxDisplay,
                  const std::string& generatedId, bool isSecondChild);
  void UpdateTargetWordColor(std::string_view targetWord, const Color& color);  // its first occurrence

  // Without a callback there is no button.
  void UpdateSkillButton(Action callback) { Offer(*tapArea_, tapped_, std::move(callback)); }
  void UpdateTwinDetailButton(Action callback) { Offer(*twinDetail_, twinDetailTapped_, std::move(callback)); }

  void Reset();
  void Destroy() override;

 private:
  static void Offer(MovieClip& clip, Action& action, Action callback);

  bool isTwinChild_;
  std::shared_ptr<SkillTitleView> title_;
  std::shared_ptr<TextField> description_;
  std::shared_ptr<MovieClip> tapArea_, twinDetail_;
  Action tapped_, twinDetailTapped_;
};

// Any tap on it asks to close it.
class CardDetailTwinSkillView : public AppDisplayObjectContainer {
 public:
  explicit CardDetailTwinSkillView(const std::function<void()>& closeAction);

  void UpdateChildSkills(const std::shared_ptr<const ISkillDef>& twinSkill, const SkillBadgeRegistry& badges,
                         SkillAdjustType parentAdjustType, Tribe tribe, bool isMaxDisplay,
                         const SkillUnInvokableDeckService::Warnings& warnings);
  const std::string& SkillId() const { return skillId_; }

 private:
  std::string skillId_;
  std::shared_ptr<MovieClip> header_;
  std::shared_ptr<SkillTitleView> title_;
  std::shared_ptr<CardDetailViewSkill> first_, second_;
};

}  // namespace game
