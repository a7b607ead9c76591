// The list of the gachas, on a copy of the template "GachaTop": a plate for each, and a button for the legal notice.
// Plates are built when they come near the window.
#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/draw/rectangle.h"
#include "engine/run/component.h"
#include "game/models/gacha/gacha_list.h"

namespace engine {
class Camera;
}

namespace game {

struct GachaPlateActions {
  std::function<void(const Gacha&, int button)> select;
  std::function<void(const Gacha&)> showDetail, showBingo, choosePickUp;
  std::function<void(const Gacha&, int index, bool isLongTouch)> selectCard;
  std::function<void(const Gacha&, int banner)> movieEnded;
  std::function<void()> showLaw;
};

class GachaTopPlatesView : public Component {
 public:
  // `cardTemplate` is that of the thumbnail "CardThumbnail". `now` is the server's time.
  void Show(const GachaListModel& list, double now, const SceneObject& cardTemplate, GachaPlateActions actions);
  bool ScrollTo(std::string_view gachaId);  // false: it has no plate

  // On the screen, for the hints of a new player; nothing where the part is missing.
  std::optional<Rectangle> FirstPlatePart(std::string_view path, const Camera& camera);

 private:
  struct Entry {
    Gacha gacha{};         // null: this is the legal notice
    EventCoin coin{};      // null: it is paid otherwise
    ObjectRef original{};  // in the template
    float top = 0, height = 0;
    ObjectRef plate{};
  };

  void OnUpdate() override;
  void Build(Entry& entry);

  std::vector<Entry> entries_;
  double now_ = 0;
  ObjectRef cardTemplate_;
  GachaPlateActions actions_;
};

}  // namespace game
