/*
 * Turns failed requests into values and decides where the player goes after them. ErrorOf is the
 * base: SendForPartner uses it to forgive one particular refusal, and Follow uses it to match an
 * error against the caller's list, show an alert and navigate. The coroutines take their arguments
 * by value, so these last across each suspension.
 */
#include "game/screens/colosseum/requests.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/app/screens/modes.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"

namespace game {

// Catches APIErrorException alone; any other exception passes through to whoever awaits this.
Task<std::optional<APIError>> ErrorOf(Task<> work) {
  std::optional<APIError> error;
  try {
    co_await work;
  } catch (const APIErrorException& failure) {
    error = failure.APIError;
  }
  co_return error;
}

// On the refusal that a pair exists already, the server is asked who the partner is. If it is
// partnerId, this ends as a success; otherwise the first error is thrown on.
Task<> SendForPartner(APIRequest request, std::string colosseumId, std::uint64_t partnerId) {
  const std::optional<APIError> error = co_await ErrorOf(request.SendAsync());
  if (!error) co_return;
  if (error->Status != APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED) throw APIErrorException(*error);
  const bool isPartner = co_await IsPartner(colosseumId, partnerId);
  if (!isPartner) throw APIErrorException(*error);
}

Task<bool> IsPartner(std::string colosseumId, std::uint64_t userId) {
  const JsonNode info = co_await AskBesideNews(Endpoints::ColosseumInfoAPI(colosseumId));
  co_return info["partner_user"]["user_id"].Value() == NumberText(userId);
}

using Screen = AbstractTagSearchViewController;

Screen::AbstractTagSearchViewController(DisplayObjectContainer& container, game::Content::Name content,
                                        std::string title)
    : AppViewController(container, content, std::move(title),
                        {.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE,
                         .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::COLOSSEUM}) {}

Task<Screen::Way> Screen::Follow(Task<> work, Refusals refusals, Way otherwise) {
  // Held until the coroutine ends, thus also while the alert is open and during the navigation.
  const InputLock lock;
  const std::optional<APIError> error = co_await ErrorOf(std::move(work));
  if (!error) co_return Way::DONE;
  // Appended at the end, and find takes the first match, so an entry of the caller for the same
  // status comes before it.
  refusals.push_back({APIStatus::ERRORS_TAGCOLOSSEUM_ALREADYESTABLISHED, Way::TO_COLOSSEUM});
  const auto refusal = std::ranges::find(refusals, error->Status, &Refusal::status);
  const bool isKnown = refusal != refusals.end();
  // Counts as success, so no alert appears.
  if (isKnown && refusal->way == Way::DONE) co_return Way::DONE;
  if (isKnown && refusal->alert) {
    co_await refusal->alert().WaitUntilSelected();
  } else {
    co_await ShowAPIErrorAsync(*error);
  }
  // An error outside the list takes the caller's fallback. STAY and GONE move nothing here; the
  // caller acts on the returned value.
  const Way way = isKnown ? refusal->way : otherwise;
  if (way == Way::BACK) Pop();
  if (way == Way::TO_COLOSSEUM) ReturnToColosseum();
  co_return way;
}

void Screen::ReturnToColosseum(const std::string& tab) {
  NavigationController()->PopToViewController(game::Content::PVP_COLOSSEUM, game::Content::UNKNOWN, {.Tag = tab});
}

void Screen::ShowPlayer(const UserModel& player) const {
  Flows::Start(PlayerInfoFlow{player.UserId, "tagcolosseum"});
}

}  // namespace game
