// A list on the form of a new tournament: its head, a row for each card with a name, and a foot with a plus where there
// is room for more. The form grows with it.
#pragma once

#include "game/definitions/cards/meta_card.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class CardThumbnailSwf;

class CustomBattleCardListView : public AppDisplayObjectContainer {
 public:
  static constexpr float BODY_HEIGHT = 72;
  struct BodyItem {
    MetaCard Card;
    std::string Label, RightLabel{};
  };

  // On a clip with "header_mc" and "footer_mc", which has a "plus_mc".
  explicit CustomBattleCardListView(std::shared_ptr<MovieClip> asset);
  void Update(std::vector<BodyItem> items, bool isPlusVisible);
  void UpdateCards(const MetaCards& cards, int maxCount);
  void Destroy() override;

 private:
  struct Body {
    std::shared_ptr<MovieClip> row;
    std::shared_ptr<CardThumbnailSwf> thumbnail;
    std::shared_ptr<TextField> label, rightLabel;
  };
  Body CreateBody() const;

  std::shared_ptr<MovieClip> header_, footer_, plus_;
  std::vector<Body> bodies_;  // those that are not needed lie ready
  std::vector<BodyItem> items_;
};

}  // namespace game
