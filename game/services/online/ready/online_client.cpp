/*
 * Ties matchmaking to the logged-in player. Session, renewal and strength are functions that ask
 * the UserManager at each call, so a renewed session reaches the next request without a new
 * client.
 */
#include "game/services/online/ready/online_client.h"

#include "game/services/data/user_manager.h"
#include "game/services/online/pvp_connection.h"
#include "game/services/online/pvp_ready_log.h"
#include "game/services/server/app_api.h"

namespace game {

OnlineClient OnlineClient::LoggedIn() {
  return {.Session = [] { return UserManager::Instance().Session; },
          .RetrieveNewSession = [] { return UserManager::Instance().RetrieveNewSession(); },
          .Strength = [] { return UserManager::Instance().User().Strength; },
          .Network = PvPNetwork::Own(),
          .Log = &PvPReadyLog::Instance()};
}

void OnlineClient::Send(const APIRequest& request, APISuccess success, APIFailure failure) const {
  // For a request that is nothing neither callback is called, so a task from Ask would stay open.
  if (!request.IsNothing())
    std::make_shared<AppAPI>(request, Session(), std::move(success), std::move(failure))->Send();
}

}  // namespace game
