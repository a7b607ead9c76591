// The lower half of the card detail: the plate with the card's figures and skills, and the buttons above it.
#pragma once

#include "game/definitions/skills/skill_badges.h"
#include "game/models/cards/card_special_info.h"
#include "game/ui/cards/detail/content_panels.h"

namespace game {

class BitmapFontDisplay;
class CardDetailTwinSkillView;
class CardDetailViewAmount;
class CardDetailViewLevel;
class CardDetailViewLevelProgress;
class CardDetailViewPowerUpDisplay;
class CardDetailViewSkill;
class CardDetailVoiceActorView;
class CardThumbnailSwf;

// What a detail shows.
struct CardDetailContent {
  CardDetailType detailType;
  MetaCard card;
  CardSpecialInfo specialInfo;
  bool editable;               // it can be protected
  int currentGenerativedStep;  // through how many skills the player has come to it
  CardSkillsDTO skills;
  GenerativeCardFactory generativeCardFactory;
  SkillBadgeRegistry badges;
};

class CardDetailViewFooter : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 790;  // of the plate
  using Page = CardDetailViewFooterContentPanel::Page;

  // A button whose callback is empty is hidden; that of the deck limit is dim.
  struct Callbacks {
    std::function<void()> protect{}, voice{}, menu{}, deckLimitCount{}, contentPanelHidden{};
    std::function<void(const MetaCard&)> generatedCard{};
  };

  explicit CardDetailViewFooter(std::shared_ptr<MovieClip> clip);

  void SetCard(std::shared_ptr<const CardDetailContent> content, Callbacks callbacks, bool isMaxDisplay);
  void UpdateDisplay();  // the rest of it, which would slow the slide down
  void ChangeMaxDisplayMode(bool isMaxDisplay);
  void Progress(const MetaCardModel& beforeCard);
  void UpdateProtect();
  void UpdateVoiceButton(const std::string& actorName);  // empty: it is hidden

  // Only one of these two is open at a time, and asking for what is open closes it.
  CardDetailViewMenu& Menu() const { return *menu_; }
  CardDetailViewFooterContentPanel& ContentPanel() const { return *contentPanel_; }
  void ToggleMenu(CardDetailViewMenu::MenuType menuType, const CardDetailViewMenu::Entries& entries);
  void TogglePage(Page page, const std::function<void(CardDetailViewFooterContentPanel&)>& show);
  bool CloseOverlay();  // false: none was open

  float PlateTop() const { return plate_->y; }
  Rectangle StatusRect() const;  // on the stage
  void ShrinkRightButtonsHeight(float heightToShrink);
  void Reset();
  void Destroy() override;

 private:
  void AddFigures();
  void AddButtons();
  void UpdateFigures();
  void UpdateSkill(CardDetailViewSkill& panel, const CardSkillDTO& dto);
  void ShowTwin(const CardSkillDTO& dto);
  void RemoveTwin();
  void ShowBalloon(bool isShown);

  std::shared_ptr<const CardDetailContent> content_;
  Callbacks callbacks_;
  bool isMaxDisplay_ = false;

  std::shared_ptr<MovieClip> plate_, buttons_, balloon_;
  float balloonY_;
  std::shared_ptr<CardThumbnailSwf> thumbnail_;
  std::shared_ptr<CardDetailViewLevel> level_;
  std::shared_ptr<CardDetailViewLevelProgress> levelProgress_;
  std::shared_ptr<CardDetailViewAmount> hp_, atk_;
  std::shared_ptr<BitmapFontDisplay> cost_;
  std::shared_ptr<CardDetailViewSkill> skill_, combo_;
  std::shared_ptr<CardDetailTwinSkillView> twin_;
  std::shared_ptr<CardDetailViewPowerUpDisplay> powerUp_;
  std::shared_ptr<CardDetailVoiceActorView> voice_;
  std::shared_ptr<UIButtonSwf> deckLimitButton_;
  std::shared_ptr<CardDetailViewFooterContentPanel> contentPanel_;
  std::shared_ptr<CardDetailViewMenu> menu_;
};

}  // namespace game
