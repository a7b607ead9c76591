// One deck on its plate: the name, sixteen cards with the leader first, and the totals. Fit it into its place with
// LayoutUtils::ContainInRect before the first Update.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "game/base/view/layout_utils.h"
#include "game/models/decks/deck_validation.h"
#include "game/ui/decks/deck_parts.h"

namespace game {

class CardThumbnailSwf;

// A deck as it is shown. The lists follow the places of its cards.
struct DeckViewDTO {
  CardDeck Deck;
  std::vector<CardSpecialInfo> SpecialInfos;
  std::vector<std::vector<CardWarningReason>> CardWarnings;
  std::vector<bool> SkillWarnings;  // its skill can never fire in this deck

  // `list` is the one that the deck belongs to, `area` the battle that it is chosen for; either may be null.
  static DeckViewDTO Of(CardDeck deck, const CardDeckListModel* list, const DeckBattleArea* area);
  static DeckViewDTO WithoutWarnings(CardDeck deck, const DeckBattleArea* area);
};

// The copy of a stored deck that is shown for a battle, or for none: under its rule, with its skills adjusted.
CardDeck ShownDeckOf(const CardDeck& stored, const DeckBattleArea* area);

class DeckView : public AppDisplayObjectContainer, public IPSDVerticalInfo {
 public:
  static constexpr float PSD_PLATE_WIDTH = 966, PSD_PLATE_HEIGHT = 1052;
  using SelectCard = std::function<void(const MetaCard& card, bool isLongTouch)>;

  static Rectangle StandardDisplayRect(const Rectangle& rect, float topInset, float bottomInset);

  // Without an action its menu button is disabled.
  DeckView(SelectCard selectCard, DeckAction showMenu);

  // The help button of a lent deck; at first it shows the deck's picture.
  std::function<void(const CardDeckModel&)> TrialHelpButtonCallback;

  float PSDHeight() const override { return PSD_PLATE_HEIGHT; }
  virtual void Update(DeckViewDTO dto);
  void ShowDeckKindLabel(DeckKind kind, const std::string& battleName);
  void RotateDeckCardSort();
  void AddFooter(const std::shared_ptr<DisplayObject>& footer, float topMargin);  // by the middle of its upper edge
  void LockPlate(bool isLocked);

  // On a tall screen its buttons leave the plate and stand at the lower edge of that room, within reach of a thumb.
  virtual void LowerButtons(const Rectangle& /*room*/) {}

  // These two hold until the next Update.
  void SetDisableReasons(std::map<std::string, CardDisableReason> reasonsByUqId);
  void SetDeckPlateBaseButton(DeckAction tapped);  // between and beside the cards

  // The first two cover the cards with their words, the third puts labels on the plate's edge. Without words each
  // takes away what it has shown.
  void CheckIncompleteDeck(const std::vector<IncompleteDeckReason>& reasons, bool canEdit, DeckAction showRule);
  void UpdateIncompleteMessage(const std::string& message);
  void UpdateIncompleteRotationView(const std::vector<IncompleteDeckReason>& reasons);

  // On the stage.
  Rectangle LeaderCardRect() const { return CardsRect(0, 1); }
  Rectangle LastCardRect() const { return CardsRect(3, 1); }
  Rectangle DeckRect() const { return CardsRect(0, 4); }
  Rectangle GetShareRect() const;

  void Destroy() override;

 protected:
  virtual bool HideMaxCost() const { return false; }
  const CardDeckModel& Deck() const { return *dto_.Deck; }
  std::shared_ptr<UIButtonSwf> AddNameButton(DeckAction tapped);
  void LowerTo(const Rectangle& room, DisplayObject& buttons) const;

  std::shared_ptr<UIButtonSwf> changeDisplayButton_, deckMenuButton_;

 private:
  std::shared_ptr<BitmapFontDisplay> AddTotal(std::string_view place);
  Rectangle CardsRect(int first, int count) const;  // a square of them, on the table's diagonal
  void UpdateThumbnails();
  void RemoveThumbnails();
  void RemovePlateButton();
  void ShowCard(CardThumbnailSwf& thumbnail, const MetaCard& card) const;
  void UpdateTexts();
  void UpdateTrialMarks();
  void UpdateSkillWarning();
  IncompleteDeckReasonView& Cover(DeckAction showRule);

  SelectCard selectCard_;
  DeckViewDTO dto_;
  std::map<std::string, CardDisableReason> disableReasons_;
  CardSort sort_;
  std::shared_ptr<MovieClip> plate_, table_, name_, deckTypeIcon_, trialHelp_;
  std::vector<std::shared_ptr<CardThumbnailSwf>> thumbnails_;
  std::shared_ptr<UIButtonSwf> plateButton_;
  std::shared_ptr<BitmapFontDisplay> hp_, attack_;
  std::shared_ptr<CostLabel> cost_;
  std::shared_ptr<DeckSortLabelPlate> sortLabel_;
  std::shared_ptr<DeckKindLabelPlate> kindLabel_;
  std::shared_ptr<NewIcon> newIcon_;
  std::shared_ptr<DeckIncompleteReasonsRotationView> reasonLabels_, skillWarning_;
  std::shared_ptr<IncompleteDeckReasonView> reasons_;
};

// With the buttons that choose it for a battle.
class DeckViewSelect : public DeckView {
 public:
  DeckViewSelect(SelectCard selectCard, const SelectPvEDeckFooterView::Setup& footer);

  float PSDHeight() const override { return 1200; }
  using DeckView::Update;
  void Update(bool isEditEnabled, bool isUseEnabled, DeckViewDTO dto);
  void LowerButtons(const Rectangle& room) override { LowerTo(room, *footer_); }

 private:
  std::shared_ptr<SelectPvEDeckFooterView> footer_;
};

// With the buttons that change it.
class DeckViewEdit : public DeckView {
 public:
  struct Actions {
    SelectCard selectCard;
    DeckAction editDeck, changeLeader, showMenu, changeName, recommend;
  };
  DeckViewEdit(AIDeckStatus aiDeckStatus, const Actions& actions);

  float PSDHeight() const override { return 1200; }
  void Update(DeckViewDTO dto) override;
  void DisableEditation();  // until the next Update
  void SetFooterVisible(bool isVisible) { footer_->visible = isVisible; }
  void LowerButtons(const Rectangle& room) override { LowerTo(room, *footer_); }
  Rectangle BulkButtonRect() const;
  Rectangle RecommendButtonRect() const;

 private:
  std::shared_ptr<MovieClip> footer_;
  std::shared_ptr<UIButtonSwf> nameButton_, leaderButton_, editButton_;
  std::shared_ptr<DeckRecommendButton> recommendButton_;
};

// Asks which card is to lead.
class DeckViewLeader : public DeckView {
 public:
  explicit DeckViewLeader(SelectCard selectCard);
  float PSDHeight() const override { return 1200; }
};

MetaCards LeaderFirst(MetaCards cards, const CardDeckModel& deck);

}  // namespace game
