// The small views of which a card's thumbnail is made. Those that take turns follow the LoopAnimationSynchronizer.
#pragma once

#include <map>

#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {

// On a clip with a frame for each rarity; a "base_mc" of that frame shimmers.
class CardRarityBadge : public AppDisplayObjectContainer {
 public:
  explicit CardRarityBadge(std::shared_ptr<MovieClip> asset);
  void Update(RarityType rarityType);  // UNKNOWN hides it

 private:
  RarityType rarity_ = RarityType::UNKNOWN;
  std::shared_ptr<MovieClip> shimmer_;
};

// What the list's sort key wants to know of the card.
class CardThumbnailStatusLabelSwf : public AppDisplayObjectContainer {
 public:
  explicit CardThumbnailStatusLabelSwf(std::shared_ptr<MovieClip> asset);

  void Update(const MetaCardModel* card, CardSort sort);
  void SetCount(int count);
  void SetRank(int rank, const MetaCardModel* card);
  void SetCustomIconToFront(std::shared_ptr<MovieClip> icon);  // in place of everything else
  bool IsLevel() const { return isLevel_; }

 private:
  float ValueTextX() const { return maxLevel_->x - 8; }
  void Clear();
  std::shared_ptr<MovieClip> ShowLabel(std::string_view name);
  void ShowValue(std::size_t which, std::string text);
  void ShowLevel(const MetaCardModel& card);
  void ShowPlus(const MetaCardModel& card);
  void ShowCardType(int type);
  void ShowSkill(const ISkillDef* skill, bool isLeft);

  std::shared_ptr<MovieClip> maxLevel_;
  std::array<std::shared_ptr<BitmapText>, 2> values_;
  std::vector<std::shared_ptr<DisplayObject>> shown_;  // until the next Clear
  bool isLevel_ = false;
};

// Its icons take turns; one alone stands still.
class CardThumbnailBlinkIcon : public AppDisplayObjectContainer {
 public:
  CardThumbnailBlinkIcon();
  void UpdateAt(CardIcon icon, bool enable);
  void UpdateEvolutionIcons(bool generalEvolutionEnabled, EvolutionType types);
  void Reset();

 private:
  std::shared_ptr<MovieClip> CreateIcon(CardIcon icon) const;
  void Refresh();

  std::map<CardIcon, std::shared_ptr<MovieClip>> icons_;
  EvolutionType evolutionType_ = EvolutionType::UNKNOWN;
};

// Of its icons only the first in this order shows.
class CardThumbnailRightTopIcon : public AppDisplayObjectContainer {
 public:
  enum class Icon { CHECKED, EVOLUTION, NOTIFICATION, SKILL_WARNING, NEW };

  CardThumbnailRightTopIcon();
  bool Has(Icon icon) const { return icons_.contains(icon); }
  void UpdateAt(Icon icon, bool enabled);
  void EvolutionIcons(EvolutionType evolutionType, bool generalEvolutionEnabled);
  void ResetAllIcons();

 private:
  std::shared_ptr<AppDisplayObjectContainer> CreateIcon(Icon icon);
  std::map<Icon, std::shared_ptr<AppDisplayObjectContainer>> icons_;
};

// What a kind of deck makes of the card, one mark after another: good news rise, bad news sink.
class CardThumbnailSpecialInfo : public AppDisplayObjectContainer {
 public:
  CardThumbnailSpecialInfo();
  void Update(const CardSpecialInfo& info);  // which has a type
  void Destroy() override;

 private:
  void Step();
  void ShowEntry(CardSpecialInfoType type);
  void RemoveEntry();

  CardSpecialInfo info_;
  std::optional<CardSpecialInfoType> type_;
  std::shared_ptr<MovieClip> entry_;
  std::shared_ptr<BitmapFontDisplay> value_;
};

// How many of this card are chosen.
class CardSelectCountView : public AppDisplayObjectContainer {
 public:
  CardSelectCountView();
  void Update(std::optional<int> count);

 private:
  std::shared_ptr<BitmapFontDisplay> text_;
  float baseWidth_;
};

}  // namespace game
