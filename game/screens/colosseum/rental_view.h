// The cards that two partners lend each other: above what the player lends, below what he may borrow. It needs
// LinkageSWF::COLOSSEUM_RENTAL and TAG_CHALLENGE.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/models/modes/colosseum.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class CardThumbnailSwf;
class ScrollView;

class ColosseumRentalView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void(const MetaCard&)> card;
    std::function<void(int index)> use;  // of the partner's cards
    std::function<void()> lend, request;
  };

  // Without a partner there is no `info`, and all is dark. Cards of his that are not among `seenUqIds` are new.
  ColosseumRentalView(const Rectangle& rect, const RentalInfoModel* info, const std::vector<std::string>& seenUqIds,
                      const Actions& actions);
  float ScrollY() const;
  void SetScrollY(float y);

 private:
  void AddPartners(const UserModel* partner, const Actions& actions);
  void AddLentCards(const RentalInfoModel& info, const Actions& actions);
  void AddBorrowableCards(const RentalInfoModel& info, const std::vector<std::string>& seenUqIds,
                          const Actions& actions);
  std::shared_ptr<CardThumbnailSwf> AddCard(const RentalLendCardModel& lent, float x, float y, float scale,
                                            const Actions& actions);

  std::shared_ptr<ScrollView> scroll_;
};

}  // namespace game
