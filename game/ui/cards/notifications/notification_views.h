// The page about one card of which the player can be notified: the card with its button, the events that offer it now,
// and the cards that need it. It needs the artwork CARD_TRIBE_CELL and EVENT_NOTIFICATION.
#pragma once

#include <functional>

#include "game/definitions/cards/meta_card.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class DropshadowTextView;
class EventNotificationCell;
struct NotificationCardModel;
struct NotificationDetailModel;
struct NotificationStatusModel;

class EventNotificationDetailView : public AppDisplayObjectContainer {
 public:
  struct Callbacks {
    std::function<void(const MetaCard&)> selectCard;  // the card itself, or one of those that need it
    std::function<void()> selectNotification;
    std::function<void(int index)> selectEvent;
  };

  EventNotificationDetailView(const Rectangle& contentRect, const NotificationDetailModel& detail,
                              const Callbacks& callbacks);
  void Update(const NotificationCardModel& card, const NotificationStatusModel& status);

 private:
  std::shared_ptr<DropshadowTextView> AddDescriptionLine(DisplayObjectContainer& sheet, std::string_view text, float y);

  std::shared_ptr<DropshadowTextView> capacity_;
  std::shared_ptr<EventNotificationCell> cell_;
};

}  // namespace game
