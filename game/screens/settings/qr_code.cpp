// A code that events read to know the player. It runs out, and is fetched anew.
#include <cmath>
#include <numbers>

#include "engine/base/crypt.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/draw/texture.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/screens/menu.h"
#include "game/screens/settings/settings_screens.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/api_request.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

// Sent to the server as the size of the wanted picture.
constexpr int QR_CODE_SIZE = 128;

struct PlayerIdQRCode {
  std::string Picture;  // an encoded image
  double ExpireTime = 0;

  // A picture that is not valid Base64 does not fail the screen: Picture stays empty and the date
  // is still shown. With an ExpireTime of 0 the code counts as run out, so the refresh button
  // shows at once.
  explicit PlayerIdQRCode(const JsonNode& node) : ExpireTime(AppModel::ParseJSONValue(node, "expire_time", 0.0)) {
    try {
      Picture = FromBase64(node["qr_code"].Value());
    } catch (const FormatError&) {  // then there is none to see
    }
  }
  // Strictly less: at the very moment of ExpireTime the code still holds.
  bool IsExpireTime(double now) const { return ExpireTime < now; }
};

// Shows the code with its date and offers a new one once it has run out.
class QRCodeViewController : public AppViewController {
 public:
  explicit QRCodeViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::QR_CODE, "イベント用QRコード") {}

  // The tasks go before the view, since both write to its nodes. With view_ empty, the next Enter
  // loads a fresh template.
  void Disappear(bool animated) override {
    expiry_ = {};
    blinking_ = {};
    view_ = {};
    AppViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    if (!view_) {
      const ObjectRef view = co_await LoadTemplate("uiview/menu_qr", "QRCodeView");
      view_ = view;
      ListedNode<Button>(*view, "RefreshButton").onClick = [this] { EnterAnew(OnFailure::POP); };
      blinking_ = Blink(ListedNode<CanvasText>(*view, "ExpirationDateText"));
    }
    // The former code stays in code_ until the answer is here, so a failed request leaves it as it
    // was.
    code_.emplace(co_await APIRequest("/member/playeridqrcode").With("size", QR_CODE_SIZE).SendAsync<PlayerIdQRCode>());
    Update();
    ShowCanvas(*view_, CameraHelper::Canvas_Camera_9());
    // Assigned anew after each fetch, so that the watch follows the new date.
    expiry_ = WatchExpiry();
  }

  void Update() {
    ShowRefresh(code_->IsExpireTime(APIClock::Now()));
    ListedNode<CanvasRawImage>(*view_, "QRCodeImage").texture = Picture();
    ListedNode<CanvasText>(*view_, "PlayerIdText").text =
        Replace(UserManager::Instance().User().DisplayUserUqId(), "  ", " ");
    ListedNode<CanvasText>(*view_, "ExpirationDateText").text =
        DateTimeUtils::Format24LongFromUnixTime(code_->ExpireTime, true);
  }

  std::shared_ptr<Texture> Picture() const {
    try {
      // No bytes give no texture, and the rest of the screen still stands. Bytes that cannot be
      // decoded end the same way, but are logged.
      return code_->Picture.empty() ? nullptr : Texture::Decode(BytesOf(code_->Picture));
    } catch (const PictureError& error) {
      CrashReportHelper::LogException(error);
      return nullptr;
    }
  }

  void ShowRefresh(bool isExpired) {
    for (const char* name : {"RefreshLabel", "RefreshButton"}) ListedNode(*view_, name).SetActive(isExpired);
  }

  // A second each way.
  static Task<> Blink(CanvasText& text) {
    for (;;) {
      // The phase runs from 0 to 2 and is folded back at 1, so alpha goes 1, 0, 1. At 0.5 and at
      // 1.5 the folded value is 0.5, and alpha is about 0.71.
      const double phase = std::fmod(GameTime().Time(), 2);
      text.color.a = static_cast<float>(std::cos(std::min(phase, 2 - phase) * std::numbers::pi / 2));
      co_await NextFrame();
    }
  }

  // Looks again after each delay, so the button can come up to one delay late. A code already run
  // out on arrival skips the loop.
  Task<> WatchExpiry() {
    while (!code_->IsExpireTime(APIClock::Now())) {
      co_await Delay(1);
    }
    ShowRefresh(true);
  }

  Handle<SceneObject> view_;
  std::optional<PlayerIdQRCode> code_;
  Task<> expiry_, blinking_;
};

}  // namespace

ScreenPtr MakeQRCode(DisplayObjectContainer& container) {
  return std::make_shared<QRCodeViewController>(container);
}

}  // namespace game
