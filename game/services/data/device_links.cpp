/*
 * Ties the account to a sign-in provider or unties it, taking the two requests for a provider from
 * one table. Linking signs in with the provider first and passes the credential it gets on to the
 * server; unlinking needs no sign-in.
 */
#include "game/services/data/device_links.h"

#include "game/services/server/endpoints.h"

namespace game::ChangeDeviceLinkService {
namespace {

struct Paths {
  ChangeDeviceType type;
  APIRequest (*link)(std::string_view token, bool forceUpdate);
  APIRequest (*unlink)();
};
constexpr Paths PATHS[] = {{ChangeDeviceType::LINE, Endpoints::LineLinkAPI, Endpoints::LineUnlinkAPI},
                           {ChangeDeviceType::TWITTER, Endpoints::TwitterLinkAPI, Endpoints::TwitterUnlinkAPI},
                           {ChangeDeviceType::APPLE, Endpoints::AppleIdLinkAPI, Endpoints::AppleIdUnlinkAPI},
                           {ChangeDeviceType::GOOGLE, Endpoints::GoogleIdLinkAPI, Endpoints::GoogleIdUnlinkAPI}};

const Paths& PathsOf(ChangeDeviceType type) {
  for (const Paths& paths : PATHS)
    if (paths.type == type) return paths;
  // A provider without a row in PATHS ends here, for linking as for unlinking; Link comes to this
  // only after its sign-in.
  throw std::invalid_argument("No provider has that type");
}

}  // namespace

Task<DeviceLink> Link(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout, bool forceUpdate) {
  const std::string credential = co_await SignIn(type, std::move(token), forceLogout, SignInPurpose::LINK);
  // The request takes a view of the token, so credential stays a local of the coroutine until the
  // answer is in.
  DeviceLink link = co_await PathsOf(type).link(credential, forceUpdate).SendAsync<DeviceLink>();
  co_return link;
}

Task<> Unlink(ChangeDeviceType type) {
  co_await PathsOf(type).unlink().SendAsync();
}

}  // namespace game::ChangeDeviceLinkService
