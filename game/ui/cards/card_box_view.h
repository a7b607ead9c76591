// A grid of cards below its header. It needs the artwork LinkageSWF::CARD_BOX, and owns no cards: a screen sets the
// delegates and calls BuildTable whenever its list is ready.
#pragma once

#include <unordered_set>

#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/thumbnails/card_thumbnail.h"

namespace game {

class TableView;

// A button whose callback is empty is left out.
class CardBoxHeader : public BoxHeader {
 public:
  CardBoxHeader(Action filterCallback, Action sortCallback, Action nameSearchCallback);

  CardSort GetCardSort() const { return sort_; }
  void SetCardSort(CardSort key);  // UNKNOWN hides the button
  void ChangeSortButtonVisible(bool isVisible);
  float BaseHeight() const { return HeightWithoutShadow(); }
  bool PossessionCardHidden() const;
  void SetPossessionCardHidden(bool isHidden);

  void HighlightFilter(bool isOn) { UpdateFilterButton(isOn); }
  void HighlightNameSearch(bool isOn) { UpdateNameSearchButton(isOn); }
  void HighlightAssist(bool isOn) { UpdateAssistButton(isOn); }
  void AddAssistButton(Action callback);  // left of the others; without a callback it is taken away
  void AddLeftItem(std::shared_ptr<DisplayObject> item, std::optional<std::string> text = std::nullopt);

  // The button shows whether the field is open or holds a text.
  void AddNameSearchInputField(std::function<void(const std::string&)> textChanged,
                               NameSearchHeaderView::VisibleCallback visibleChanged);
  void SetNameSearchText(std::string_view text, bool visibleUpdate);
  void ToggleNameSearch();

 private:
  CardSort sort_ = CardSort::UNKNOWN;
  Action assistCallback_;
};

// Fills the thumbnails of a list. Where pictures may wait, it also sees that a long scroll does not heap them up.
class ThumbnailFiller {
 public:
  static constexpr std::size_t UNLOAD_UNUSED_ASSETS_THRESHOLD = 300;
  void Fill(CardThumbnailSwf& thumbnail, MetaCard card, CardSort key, float pieceLoadDelaySeconds);

 private:
  std::unordered_set<std::string> displayAssets_;  // since the last unload
};

// A symbol of CARD_BOX, such as "ErrorsMaxSelected_999", in the middle just above `bottom`.
std::shared_ptr<MovieClip> AddCardBoxMessage(DisplayObjectContainer& parent, std::string_view linkageName,
                                             float bottom);

// In the middle of a list without cards.
std::shared_ptr<MovieClip> EmptyCardText(bool isFiltered = true);

class CardBoxView : public AppDisplayObjectContainer {
 public:
  using Action = std::function<void()>;
  using Thumbnail = std::shared_ptr<CardThumbnailSwf>;
  static constexpr float PSD_TABLE_WIDTH = 954;

  CardBoxView(const Rectangle& contentRect, float pieceLoadMaxDelaySeconds);

  // The first three have to be set.
  std::function<const MetaCards*()> DelegateCardList;  // null: there is no list yet
  std::function<CardSort()> DelegateCardSort;
  std::function<Thumbnail(int index)> DelegateCreateCard;
  std::function<CardSort()> DelegateCardThumbnailLabelCardSort;
  std::function<void(int index, CardThumbnailSwf&)> DelegateAppearCard;  // it has just been filled
  std::function<std::shared_ptr<MovieClip>()> DelegateSpecialEmptyMessage;
  Action SelectSortCallback, SelectFilterCallback, SelectNameSearchCallback;
  std::function<void(const std::string&)> ChangeNameSearchTextCallback;
  std::function<void(float scrollY)> ScrollCallback;

  void BuildTable(bool isFiltered);  // this and the next begin at the top
  void ReloadTable();
  void ReloadVisibleThumbnails();
  void ReloadVisibleThumbnailAtIndex(int index);
  std::vector<Thumbnail> VisibleThumbnails() const;
  Rectangle FirstCardRect() const;  // on the stage; empty without a card

  void ScrollToTop();
  void ScrollTo(float y);
  void ScrollTo(const std::string& uqId);
  float ScrollY() const;

  void UpdateMessage(std::optional<std::string_view> linkageName);  // at the foot
  float ResizedScale() const { return scale_; }
  bool MaskEnabled() const;
  void SetMaskEnabled(bool enabled);

  CardBoxHeader& Header() const { return *header_; }
  bool HeaderHidden() const { return !header_->visible; }
  void SetHeaderHidden(bool isHidden) { header_->visible = !isHidden; }
  void AddLeftItem(std::shared_ptr<DisplayObject> item, std::optional<std::string> text = std::nullopt);
  void AddHeaderAssistButton(Action callback) { header_->AddAssistButton(std::move(callback)); }
  void HighlightAssistButton(bool isOn) { header_->HighlightAssist(isOn); }
  void ToggleNameSearch() { header_->ToggleNameSearch(); }
  void SetNameSearchText(std::string_view text) { header_->SetNameSearchText(text, true); }
  void CloseKeyboard() { header_->CloseKeyboard(); }

  void Destroy() override;

 private:
  void AddHeader();
  void AddTableView();
  void UpdateCard(int index, CardThumbnailSwf& thumbnail);
  void UpdateEmptyMessage();
  void OnChangeNameSearchVisible();
  int CardCount() const;
  Rectangle GetTableRect() const;
  Rectangle CellRect(int index) const;

  Rectangle contentRect_;
  float pieceLoadMaxDelaySeconds_, scale_;
  ThumbnailFiller filler_;
  std::shared_ptr<CardBoxHeader> header_;
  std::shared_ptr<TableView> table_;
  std::shared_ptr<MovieClip> message_, emptyMessage_;
};

}  // namespace game
