// What the game tells others about how it is used. Nobody waits for any of it, and no failure is ever shown.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "game/base/names.h"

namespace engine {
class JsonNode;
}

namespace game {

// The game's server, as far as logs need it; its requests implement this.
struct ILogServer {
  virtual ~ILogServer() = default;
  virtual bool HaveValidSession() const = 0;
  // With the present session. The answer is ignored, and so are maintenance and the like.
  virtual void Send(std::string_view path, const JsonNode& data) = 0;
  virtual void SendLog(std::string_view path, const JsonNode& data) = 0;  // and not tried again
};
void SetLogServer(std::shared_ptr<ILogServer> server);

// Our tokens at the service that finds out which advertisement brought a player.
struct AttributionSetting {
  std::string AppToken{};
  // Of the events, one for each step that is counted.
  std::string TutorialComplete{}, GuideComplete1{}, GuideComplete2{}, PurchasePageView{}, Purchase{}, Rank72{};
};

namespace AttributionLogger {

void Initialize(AttributionSetting setting);  // nothing is tracked before
const AttributionSetting& Setting();
void SetDeviceToken(const std::string& token);  // that of push messages
void TrackEvent(const std::string& eventToken, std::optional<int> priceInYen = std::nullopt);

}  // namespace AttributionLogger

// To the advertising part of the platform that knows the players.
namespace AdLogger {

void SendLaunch();
void SendResume();
void SendStartDownloadBundle(float megabytes);
void SendCompleteDownloadBundle(float megabytes);
void SendCompleteHowToBattle();
void SendCompleteFirstPlay();
void SendAnalyticsEvent(std::string_view eventId, std::string_view payloadJson);
void SetLaunchURL(std::optional<std::string_view> url);

}  // namespace AdLogger

// Which entries of the menus are tapped.
namespace KPILogger {

void SendWithUserDetail(std::string_view pageLarge, std::string_view pageSmall);
void SendWithoutUserDetail();

}  // namespace KPILogger

// Which web pages are opened from where, and what is shared.
namespace WebPageViewLogger {

inline constexpr std::string_view FROM_MENU_BTN = "menuBtn";

void SendIfPossible(std::optional<std::string_view> callFrom, std::optional<std::string_view> callTo);
// By "facebook", "line", "twitter", "mail" or "copy"; nothing for other ways.
void SendFriendInviteLog(std::string_view way);
void SendCustomBattleShareLog(std::string_view way);
void SendCustomBattleSNSLog(std::string_view timing);

}  // namespace WebPageViewLogger

// The steps from the title to the main screen, in the crash reports of those players whom the server lists.
namespace TitleHangTracker {

void Register(const JsonNode& userIds);
void Activate(std::string_view userId);
void Deactivate();
bool IsTrackable();
void Track(std::string_view step);
void Send();  // reports where the player is

}  // namespace TitleHangTracker

}  // namespace game
