// Pieces that leave their cell along a trail: one that escapes, two that change places, one that returns to its hand.
// A display serves one move. Where its template is missing, only its times and sounds are left.
#pragma once

#include <memory>

#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/board_location.h"
#include "game/services/assets/trail_settings.h"

namespace game {

// What the three share: a copy of their template, whose parts they lend to cells.
class AbstractSwapDisplay : public std::enable_shared_from_this<AbstractSwapDisplay> {
 public:
  virtual ~AbstractSwapDisplay() { Destroy(); }
  Routine2Ptr Initialize();
  void Destroy();

  float DurationFromShowUp() const { return settings_.durationFromShowUp; }
  float DurationToShowUp() const { return settings_.durationToShowUp; }
  float DurationStartTrail() const { return settings_.durationStartTrail; }
  static SceneObject* FindIcon(const SceneObject& cell, std::string_view fxName);

 protected:
  AbstractSwapDisplay(std::string templateName, EscapeParamSettings settings)
      : settings_(std::move(settings)), templateName_(std::move(templateName)) {}

  // A step that plays a copy of that part on the cell; the copy goes by itself.
  Routine2Ptr Play(std::string part, SceneObject& cell, const Vector3& position);
  Routine2Ptr SendTrail(std::string part, SceneObject& cell, std::function<Vector3(const Vector3& start)> target);
  static Routine2Ptr ClearCells(std::vector<Location> locations);

  const EscapeParamSettings settings_;

 private:
  SceneObject* Copy(const std::string& part, const ObjectRef& cell, const Vector3& position) const;

  std::string templateName_;
  ObjectRef skillparticle_;
};

class ISwapDisplay : public AbstractSwapDisplay {
 public:
  // Without a cell to go to, only the warning is shown.
  virtual Routine2Ptr ShowExclamationMark(Location fromLocation, SceneObject& fromCell, Location toLocation,
                                          SceneObject* toCell) = 0;

 protected:
  using AbstractSwapDisplay::AbstractSwapDisplay;
  Routine2Ptr Warn(SceneObject& cell, const ObjectRef& skillIcon);
  Routine2Ptr SendTrailTo(std::string part, SceneObject& from, SceneObject& to);
};

class EscapeDisplay : public ISwapDisplay {
 public:
  EscapeDisplay() : ISwapDisplay("ESC_FX", EscapeParamSettings()) {}
  static std::shared_ptr<ISwapDisplay> Create() { return std::make_shared<EscapeDisplay>(); }
  Routine2Ptr ShowExclamationMark(Location fromLocation, SceneObject& fromCell, Location toLocation,
                                  SceneObject* toCell) override;
};

class ScapeGoatDisplay : public ISwapDisplay {
 public:
  ScapeGoatDisplay() : ISwapDisplay("SG_FX", ScapeGoatParamSettings()) {}
  static std::shared_ptr<ISwapDisplay> Create() { return std::make_shared<ScapeGoatDisplay>(); }
  Routine2Ptr ShowExclamationMark(Location fromLocation, SceneObject& fromCell, Location toLocation,
                                  SceneObject* toCell) override;
};

class BounceDisplay : public AbstractSwapDisplay {
 public:
  BounceDisplay();
  static std::shared_ptr<BounceDisplay> Create() { return std::make_shared<BounceDisplay>(); }
  Routine2Ptr ShowBounceFx(Location fromLocation, SceneObject& fromCell, SceneObject& toSlot);
};

}  // namespace game
