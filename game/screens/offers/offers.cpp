#include "game/screens/offers/offers.h"

#include "engine/run/container.h"
#include "game/base/crash_report.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/screens/offers/offer_wall_view.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/offer_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Null for a card that the master does not have.
MetaCard CardOf(const OfferWallModel& wall) {
  const std::string cardId = OfferManager::GetCardId(wall);
  if (cardId.empty()) return nullptr;
  const auto cards = Application::Services().Resolve<ReferenceMetaCardUseCase>();
  const MetaCards found = cards->CreateReferenceMetaCards(std::span(&cardId, 1), APIClock::Now());
  return found.empty() ? nullptr : found.front();
}

class OfferWallViewController : public AppViewController {
 public:
  OfferWallViewController(DisplayObjectContainer& container, const OfferWallScreen& offers)
      : AppViewController(container), offers_(offers) {}

 private:
  // Offers are an extra, and whoever waits for what comes after them is not kept: those that cannot be shown stay due.
  Task<> Enter() override {
    std::string link;
    Task<std::string> presenting = PresentAll();
    try {
      link = co_await presenting;
    } catch (const Cancelled&) {
      throw;
    } catch (const std::exception& failure) {
      CrashReportHelper::LogException(failure);
    }
    offers_.closed(link);
  }

  Task<std::string> PresentAll() {
    co_await LoadSwfBundles(LinkageSWF::OFFER);
    ApplicationLock::Unlock();
    View().AddChild(std::make_shared<BackgroundView>(0.8f));
    MetaCards cards;  // reading an offer forgets the cards that brought it, and the next may be for the same ones
    for (const OfferWallModel& wall : offers_.walls) cards.push_back(CardOf(wall));
    for (std::size_t i = 0; i < cards.size(); ++i) {
      const OfferWallModel& wall = offers_.walls[i];
      const std::string link = co_await Present(wall, cards[i]);
      OfferManager::ReadOfferWall(wall);
      if (link.empty()) continue;
      Endpoints::OfferAcceptAPI(wall.OfferId).SendLog();
      co_return link;
    }
    co_return "";
  }

  // Ends with the link that the player follows, or an empty one.
  Task<std::string> Present(const OfferWallModel& wall, MetaCard card) {
    const CompletionSource<std::string> closed;
    const auto showCard = [](const std::string& cardId) { Flows::Start(ReferenceCardDetailFlow{cardId}); };
    auto board = View().AddChild(std::make_shared<OfferWallView>(
        wall, card, APIClock::Now(), [closed](const std::string& link) { closed.SetResult(link); }, showCard));
    const Subscription backKey = HardKeyInputService::RegisterClosing([closed] { closed.SetResult(""); });
    board->Show();
    Endpoints::OfferShowAPI(wall.OfferId).SendLog();
    const std::string link = co_await closed.GetTask();
    co_await NextFrame();  // the button that was tapped is still at work
    EndView(board);
    co_return link;
  }

  const OfferWallScreen offers_;
};

}  // namespace

void RegisterOfferScreens() {
  Screens::Register<OfferWallScreen>(Screens::Maker<OfferWallViewController, OfferWallScreen>);
}

}  // namespace game
