// The views of the warehouse. They need the artwork STOCKDECK, CARD_BOX, DECK and COMMON_SELECT_MENU.
#pragma once

#include "game/models/decks/stock_deck.h"
#include "game/ui/decks/deck_group_views.h"
#include "game/ui/decks/deck_view.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class CardBoxHeaderIconButton;
class DropshadowTextView;

std::shared_ptr<MovieClip> CreateStockClip(std::string_view symbol);

// How many entries there are, and the button of their order.
class StockDeckListHeader : public AppDisplayObjectContainer {
 public:
  explicit StockDeckListHeader(DeckAction sort);

  // The height in the measure of the artwork, brought to its present size. It uses scaleX, so it
  // counts on the header being scaled alike in both directions.
  float HeightExludeShadow() const { return 78 * scaleX; }
  void Update(StockType type, int count, StockDeckSort sort);

 private:
  std::shared_ptr<DropshadowTextView> title_;
  std::shared_ptr<BitmapFontDisplay> number_;
  std::shared_ptr<CardBoxHeaderIconButton> sortButton_;
};

// One entry of the list, either a deck or a set. Both layouts are in the same clip, and what
// belongs to a particular entry is replaced by Update.
class StockDeckCell : public AbstractCell {
 public:
  static constexpr Vector2 SIZE{966, 450};
  // LEADER comes from the large thumbnail, the others from buttons. The small leaders of a set
  // report nothing.
  enum class Tap { LEADER, NAME, COMMENT, FAVORITE, TRASH, LOAD, DETAIL };

  // The callback must hold a function, because Report calls it without a check.
  explicit StockDeckCell(std::function<void(Tap, const StockDeck&)> tapped);
  void Update(const StockDeck& entry, bool isLoadable);
  void Destroy() override;

 private:
  void Report(Tap tap) const;
  void ShowSingleDeck(const StockDeckDeckModel& deck);
  void ShowDeckSet(const StockDeckModel& set);
  void ShowLeader(const MetaCard& leader, DisplayObjectContainer& place, Vector2 position, bool isMain);
  void ShowIcon(const std::shared_ptr<MovieClip>& icon, DisplayObjectContainer& place, float left = 0);
  void Clear();

  std::function<void(Tap, const StockDeck&)> tapped_;
  // Set by Update and read when a tap is reported.
  StockDeck entry_;
  // Exactly one of them is visible after Update: single_ for a deck, set_ for a set.
  std::shared_ptr<MovieClip> single_, set_;
  std::shared_ptr<BitmapFontDisplay> cost_, hp_, attack_;
  std::shared_ptr<UIButtonSwf> loadButton_;
  std::vector<std::shared_ptr<CardThumbnailSwf>> thumbnails_;  // these two: of the entry that it shows
  std::vector<std::shared_ptr<MovieClip>> icons_;
};

// Below a stored deck or set. A button without an action is hidden.
class StockDeckDetailFooterView : public AppDisplayObjectContainer {
 public:
  // The values also choose the frame of the button's clip, so their order must stay that of the
  // frames.
  enum class ButtonType { UNKNOWN, LOAD, DECKID_COPY };  // what its large button does
  struct Actions {
    ButtonType type = ButtonType::UNKNOWN;
    DeckAction favorite{}, trash{}, multi{};
  };

  explicit StockDeckDetailFooterView(const Actions& actions);
  void Update(bool isFavorite);
};

// A deck with the footer below its plate. The menu and the choice of cards are left to the base
// class.
class StockDeckView : public DeckView {
 public:
  StockDeckView(const StockDeckDetailFooterView::Actions& footer, DeckAction changeName, DeckAction showMenu,
                SelectCard selectCard);

  float PSDHeight() const override { return 1200; }
  // Needed to fill the view, as the constructor takes no deck; it also brings the footer's
  // favourite button up to date.
  void SetStockDeck(const CardDeckModel& deck, bool isFavorite);

 private:
  bool HideMaxCost() const override { return true; }
  std::shared_ptr<StockDeckDetailFooterView> footer_;
};

// The decks of a set in groups, with the footer below them. FillHeight takes the height that is
// available, and PSDHeight tells how much is used.
class StockDeckDeckSetView : public AppDisplayObjectContainer, public IPSDVerticalInfo {
 public:
  StockDeckDeckSetView(const StockDeckModel& set, const StockDeckDetailFooterView::Actions& footer,
                       const DeckGroupsView::Actions& actions);

  float PSDHeight() const override { return footer_->y + FOOTER_HEIGHT; }
  void FillHeight(float height);
  void SetNameAndFavorite(const std::string& name, bool isFavorite);

 private:
  // Counts both in the height left for the groups and in PSDHeight; if the two differed, the view
  // would not end at the height asked for.
  static constexpr float FOOTER_HEIGHT = 148;

  std::shared_ptr<DeckGroupsView> decks_;
  std::shared_ptr<StockDeckDetailFooterView> footer_;
};

}  // namespace game
