// One card on the whole screen: its name above, its figure before the land of its tribe, and its plate below. It asks
// nobody; game/ui/cards/detail/detail_screen.h gives it one card after another.
#pragma once

#include "game/ui/cards/detail/detail_footer.h"

namespace game {

class ActivityIndicator;
class BundlePicture;
class CharacterNameText;
class CharacterView;
class SideWallView;

class CardDetailViewHeader : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 135;  // of the bar, without the column at the right

  // One without a callback keeps its place, but is dim.
  struct SideButton {
    bool isVisible = false;
    std::function<void()> selected{};
  };
  struct SideButtons {
    SideButton branch{}, posession{}, flavorText{}, zoom{};
  };

  explicit CardDetailViewHeader(std::shared_ptr<MovieClip> clip);

  void Show(const MetaCardModel& card, SideButtons buttons);
  void ShowTitle(const MetaCardModel& card);
  void ShrinkRightButtonsHeight(float heightToShrink);
  void Reset();

 private:
  void ShowMarks(const MetaCardModel& card);
  void UpdateRightIconPosition();

  SideButtons sideButtons_;
  std::array<std::shared_ptr<UIButtonSwf>, 4> buttons_;
  std::shared_ptr<MovieClip> column_, cardType_, title_;
  std::shared_ptr<CharacterNameText> name_;
  std::shared_ptr<TextField> kanaName_;
  std::shared_ptr<BitmapFontDisplay> number_;
};

// A tap on the land asks to close it; while a finger rests there, the card is shown at its highest level.
class CardDetailView : public AppDisplayObjectContainer {
 public:
  struct Callbacks {
    std::function<void()> close{};
    std::function<void()> animated{};  // all is there, the figure too unless it could not be loaded
    CardDetailViewHeader::SideButtons header{};
    CardDetailViewFooter::Callbacks footer{};
  };

  CardDetailView();

  void Show(const std::shared_ptr<const CardDetailContent>& content, Callbacks callbacks, bool isAnimated);
  CardDetailViewFooter& Footer() const { return *footer_; }
  void Reset();
  void Destroy() override;

 private:
  void AddBackground();
  void PlaceBars();
  void ShowBackground(Tribe tribe);
  void ResizeButtons();
  void SetMaxDisplayMode(bool isOn);
  Rectangle FreeArea() const;
  static Steps Play(Handle<CardDetailView> self, MetaCard card, bool isAnimated);

  Callbacks callbacks_;
  CardDetailType detailType_ = CardDetailType::POSSESSION;
  bool isMaxDisplayMode_ = false;
  RoutineHandle playing_;

  std::shared_ptr<CardDetailViewHeader> header_;
  std::shared_ptr<CardDetailViewFooter> footer_;
  std::shared_ptr<SideWallView> sideWall_;
  std::shared_ptr<MovieClip> ground_;
  std::shared_ptr<BundlePicture> land_;
  std::shared_ptr<CharacterView> character_;
  std::shared_ptr<ActivityIndicator> indicator_;
};

}  // namespace game
