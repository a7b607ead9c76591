// The row above a list: counts at the left, and buttons to filter, sort and search at the right.
#pragma once

#include "game/ui/widgets/texts/name_search_header.h"

namespace game {

class BitmapFontDisplay;
class CurrentStatusValueView;
struct LoginUserModel;

// How full the two boxes of cards are.
class CardPossessionView : public AppDisplayObjectContainer {
 public:
  CardPossessionView();
  void Update(int currentNormal, int currentReinforce, int max);
  void Update(const LoginUserModel& user);

 private:
  std::shared_ptr<CurrentStatusValueView> normal_, reinforce_;
};

// An "icon_mc" of two frames and a label.
class CardBoxHeaderIconButton : public AppDisplayObjectContainer {
 public:
  CardBoxHeaderIconButton(std::shared_ptr<MovieClip> asset, std::function<void()> callback);
  const std::string& Text() const { return label_->text(); }
  void SetLabel(std::string_view label);
  float ButtonWidth() const { return label_->x + label_->Label->textWidth(); }
  void Highlight(bool isOn);

 private:
  std::shared_ptr<DropshadowTextView> label_;
};

class BoxHeader : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 78;
  using Action = std::function<void()>;

  BoxHeader();
  float HeightWithoutShadow() const;  // twice as much while the search bar is open

  // Each once; they stand in the order of their coming.
  void AddFilterButton(Action action) { AddButton("Filter", "絞込み", std::move(action)); }
  void AddSortButton(Action action) { AddButton("Sort", "", std::move(action)); }
  void AddAssistButton(Action action) { AddButton("Assist", "アシスト", std::move(action)); }
  void AddSearchButton(NameSearchHeaderView::SearchCallback changed, NameSearchHeaderView::VisibleCallback shown,
                       std::string_view label = "駒名検索");
  void UpdateFilterButton(bool isFiltered) { Highlight("Filter", isFiltered); }
  void UpdateAssistButton(bool isAssisted) { Highlight("Assist", isAssisted); }
  void UpdateNameSearchButton(bool isOpen) { Highlight("NameSearch", isOpen); }
  void UpdateSortButton(std::string_view label);
  void CloseKeyboard();
  void SetSearchText(std::string_view text);

  void UpdateLeftLabel(int count, int max);
  void AddCardsPossession();  // follows the user's data
  void SetLeftButton(std::shared_ptr<MovieClip> icon, std::string_view label, float toX, float toY, Action action);
  void HighlightLeftButton(bool isOn);
  static std::shared_ptr<DropshadowTextView> CreateLeftTitleText(float width);
  static std::shared_ptr<BitmapFontDisplay> CreateLeftNumberText();

  void Destroy() override;

 protected:
  void AddButton(const std::string& kind, std::string_view label, Action action);
  void ShowButton(std::string_view kind, bool isVisible);  // the others close up
  void AddSearchField(NameSearchHeaderView::SearchCallback changed, NameSearchHeaderView::VisibleCallback shown);

  std::shared_ptr<CardPossessionView> possession_;
  std::shared_ptr<NameSearchHeaderView> search_;

 private:
  CardBoxHeaderIconButton* Find(std::string_view kind) const;
  void Highlight(std::string_view kind, bool isOn);
  void Align();

  std::vector<std::shared_ptr<CardBoxHeaderIconButton>> buttons_;  // named by their kinds
  std::shared_ptr<CardBoxHeaderIconButton> leftButton_;
  std::shared_ptr<BitmapFontDisplay> count_;
  Subscription userUpdates_;
};

}  // namespace game
