// The base of the lists in which the player picks cards to be spent: his own, and those of his bank, above a bar that
// shows his picks.
#pragma once

#include "game/services/assets/linkage_swf.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/section_card_list.h"

namespace game {

class MaterialListViewController : public AbstractSectionCardListViewController {
 public:
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  static constexpr int BANK_SECTION = 1;
  struct Bar {
    std::shared_ptr<AppDisplayObjectContainer> view;
    float height;  // on the design sheet
  };

  MaterialListViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                             int tabIndex, LinkageSWF::Entry artwork)
      : AbstractSectionCardListViewController(container, content, std::move(title), tabIndex), artwork_(artwork) {}

  virtual Bar CreateBar() = 0;
  virtual void ShowPicks() = 0;  // on the thumbnails and in the bar
  // Drops the picks that have left the box or are protected now. False when there is nothing left to grow: it has led
  // out of the screen.
  virtual bool FollowBox() = 0;
  virtual void OnSold(const MetaCardModel& /*card*/) {}
  virtual Task<> Teach() { co_return; }  // what to do here

  bool IsShown() const { return bar_ != nullptr; }
  void PresentCardDetail(const MetaCard& card);  // from which any card can leave the box

  const game::DeckStore* DeckStore() const override { return store_.get(); }
  Rectangle GetCardBoxContentRect() const override;
  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }

  std::shared_ptr<game::DeckStore> store_;

 private:
  Task<> Enter() override;
  void AddBar();
  void RemoveBar();

  const LinkageSWF::Entry artwork_;  // of the bar
  std::shared_ptr<AppDisplayObjectContainer> bar_;
};

}  // namespace game
