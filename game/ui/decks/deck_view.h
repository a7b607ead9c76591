// One deck on its plate: the name, sixteen cards with the leader first, and the totals.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/base/view/layout_utils.h"
#include "game/models/decks/deck_validation.h"
#include "game/ui/decks/deck_parts.h"

namespace game {

class CardThumbnailSwf;
class RotationLabelView;

// A deck as it is shown. The lists follow the places of its cards.
struct DeckViewDTO {
  CardDeck Deck;
  std::vector<CardSpecialInfo> SpecialInfos;
  std::vector<std::vector<CardWarningReason>> CardWarnings;
  std::vector<bool> SkillWarnings;  // its skill can never fire in this deck

  // `list` is the one that the deck belongs to, `area` the battle that it is chosen for; either may be null.
  static DeckViewDTO Of(CardDeck deck, const CardDeckListModel* list, const DeckBattleArea* area);
};

class DeckView : public AppDisplayObjectContainer, public IPSDVerticalInfo {
 public:
  static constexpr float PSD_PLATE_WIDTH = 966, PSD_PLATE_HEIGHT = 1052;
  using SelectCard = std::function<void(const MetaCard& card, bool isLongTouch)>;

  // Without an action its menu button is disabled.
  DeckView(SelectCard selectCard, DeckAction showMenu);

  float PSDHeight() const override { return PSD_PLATE_HEIGHT; }
  void Update(DeckViewDTO dto);
  void ShowDeckKindLabel(DeckKind kind, const std::string& battleName);
  void RotateDeckCardSort();

  // Each covers the cards with its words, and uncovers them when it has none.
  void CheckIncompleteDeck(const std::vector<IncompleteDeckReason>& reasons, bool canEdit, DeckAction showRule);
  void UpdateIncompleteMessage(const std::string& message);

  void Destroy() override;

 private:
  std::shared_ptr<BitmapFontDisplay> AddTotal(std::string_view place);
  void UpdateThumbnails();
  void RemoveThumbnails();
  void ShowCard(CardThumbnailSwf& thumbnail, const MetaCard& card) const;
  void UpdateTexts();
  void UpdateSkillWarning();

  SelectCard selectCard_;
  DeckViewDTO dto_;
  CardSort sort_;
  std::shared_ptr<MovieClip> plate_, name_, deckTypeIcon_;
  std::vector<std::shared_ptr<CardThumbnailSwf>> thumbnails_;
  std::shared_ptr<BitmapFontDisplay> hp_, attack_;
  std::shared_ptr<CostLabel> cost_;
  std::shared_ptr<UIButtonSwf> changeDisplayButton_;
  std::shared_ptr<DeckSortLabelPlate> sortLabel_;
  std::shared_ptr<DeckKindLabelPlate> kindLabel_;
  std::shared_ptr<RotationLabelView> skillWarning_;
  std::shared_ptr<IncompleteDeckReasonView> reasons_;
};

// With the buttons that choose it for a battle.
class DeckViewSelect : public DeckView {
 public:
  DeckViewSelect(SelectCard selectCard, const SelectPvEDeckFooterView::Setup& footer);

  float PSDHeight() const override { return 1200; }
  void Update(bool isEditEnabled, bool isUseEnabled, DeckViewDTO dto);

 private:
  std::shared_ptr<SelectPvEDeckFooterView> footer_;
};

}  // namespace game
