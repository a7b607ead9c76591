// The base of this tab's lists of the player's own cards: it opens a card's detail, and follows what happened there.
#pragma once

#include "game/ui/cards/card_box_screens.h"
#include "game/ui/cards/own_cards.h"

namespace game {

class OwnCardListViewController : public AbstractCardBoxViewController {
 public:
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  OwnCardListViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                            std::shared_ptr<DeckStore> store = nullptr);

  virtual Task<> Load();  // under the lock: the artwork and a fresh store
  virtual void AddViews();
  virtual void RemoveViews() {}   // those that an override of AddViews has added
  virtual void OnBoxChanged() {}  // cards may have left it, or be protected now; the list has followed
  void DelegateAppearCard(int, CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }

  void PresentCardDetail(const MetaCard& card, const PossessionCardDetailContext& context);
  PossessionCardDetailContext WithDepositMenu() const;
  void FollowBox();  // the list keeps its order and its position

 private:
  Task<> Enter() override;
};

}  // namespace game
