// The wide cells that show one card on a plate in its tribe's colour. They need LinkageSWF::CARD_TRIBE_CELL.
#pragma once

#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class BitmapFontDisplay;
class CharacterNameText;
class SkillTitleView;
class UsernameStatusViewSwf;
struct BattleHelperModel;

// The thumbnail, HP and ATK, both skills and one button, whose tap is the cell's positive callback.
class AbstractCardTribeCell : public AbstractCell {
 public:
  enum class ButtonType { NONE, SELECT, CHANGE, REGISTER_NOTIFICATION, UNREGISTER_NOTIFICATION };
  using CardCallback = std::function<void(AbstractCardTribeCell&, bool isLongTouch)>;  // of the thumbnail

  void SetVisibleThumb(bool isVisible);
  void ReloadThumb();
  void SetSelectionSe(std::string sound);
  Rectangle GetRect() const override;
  void Destroy() override;

 protected:
  // The symbol has a "body_mc", and in that the plate "base_mc", the "btn_mc" and the layout clips.
  AbstractCardTribeCell(std::shared_ptr<MovieClip> symbol, CardCallback cardCallback,
                        PositiveCallback positiveCallback);

  void AddButton(ButtonType type);  // again: it changes its face
  void SetBodyColor(Tribe tribe, bool isGuest);
  void SetBodyParameters(const MetaCard& card);
  void SetBodyParametersVisibility(bool isVisible);
  UIButtonSwf& Button() const { return *button_; }  // once it is added
  const std::shared_ptr<MovieClip>& Body() const { return body_; }

 private:
  struct Amount {
    std::shared_ptr<BitmapFontDisplay> value, plus;
    void Show(int amount, int plusAmount) const;
  };
  void AddBody();
  Amount AddAmount(std::string_view layout);
  std::shared_ptr<SkillTitleView> AddSkill(std::string_view layout, float offsetY);

  CardCallback cardCallback_;
  std::shared_ptr<MovieClip> body_, plate_;
  std::shared_ptr<DisplayObjectContainer> parameters_;
  std::shared_ptr<CardThumbnailSwf> thumbnail_;
  Amount hp_, attack_;
  std::shared_ptr<SkillTitleView> skill_, combo_;
  std::shared_ptr<UIButtonSwf> button_;
};

// The name plate above a cell's body.
class CardTribeCellHeader : public AppDisplayObjectContainer {
 public:
  explicit CardTribeCellHeader(std::shared_ptr<MovieClip> asset);
  void Update(Tribe tribe, const MetaCardModel* card);

 private:
  std::shared_ptr<MovieClip> tribe_, cardType_;
  std::shared_ptr<CharacterNameText> name_;
};

// The card's owner, below the body.
class CardTribeCellFooter : public AppDisplayObjectContainer {
 public:
  explicit CardTribeCellFooter(std::shared_ptr<MovieClip> asset);
  void Update(const BattleHelperModel& helper);

 private:
  std::shared_ptr<UsernameStatusViewSwf> status_;
  std::shared_ptr<BitmapFontDisplay> rank_;
};

// One of the player's three helpers.
class HelperCardCell : public AbstractCardTribeCell {
 public:
  explicit HelperCardCell(CardCallback cardCallback = nullptr, PositiveCallback changeCallback = nullptr);
  void Update(Tribe tribe, const MetaCard& card);  // null: he has none

 private:
  std::shared_ptr<CardTribeCellHeader> header_;
  std::shared_ptr<TextField> none_;
};

// Another player's, who can be taken into a battle.
class HelperCell : public AbstractCardTribeCell {
 public:
  explicit HelperCell(CardCallback cardCallback = nullptr, PositiveCallback selectCallback = nullptr);
  void Update(const BattleHelperModel& helper);

 private:
  std::shared_ptr<CardTribeCellFooter> footer_;
};

// A clip with a frame for each value.
template <class Value>
class FrameOfValueView : public AppDisplayObjectContainer {
 public:
  explicit FrameOfValueView(const std::shared_ptr<MovieClip>& clip) : AppDisplayObjectContainer(clip) { clip->Stop(); }
  void Update(Value value) { AssetAsMovieClip()->gotoAndStop(static_cast<int>(value)); }
};

}  // namespace game
