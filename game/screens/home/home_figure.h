// The character of one of the player's favourite cards. A swipe brings the next, a tap its voice, holding it the
// choice.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>

#include "engine/canvas/pointer.h"
#include "engine/run/component.h"
#include "game/definitions/cards/meta_card.h"

namespace game {

class AssetBundleSearchAssetsOperation;

// On the area that takes its touches, whose objects are the figure and its picture.
class HomeFigure : public Component, public PointerReceiver {
 public:
  std::function<void()> onLongTap;

  void UpdateCards(MetaCards cards);  // the one that was seen last comes in, else the first
  void ShowChara(bool isShown) { Figure().SetActive(isShown && !cards_.empty()); }
  void SetVoiceEnabled(bool isEnabled);

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;

 private:
  void OnUpdate() override;
  void OnDestroy() override;
  SceneObject& Figure() const;
  void Drag(const PointerEvent& event);
  void StartSliding(int direction, bool withVoice);
  Steps Slide(int direction, bool withVoice);
  void StartVoice();
  Steps LoadAndPlayVoice(std::string voiceId, int voiceCount);

  MetaCards cards_;
  std::shared_ptr<AssetBundleSearchAssetsOperation> pictures_;  // of all of them
  int current_ = -1;
  std::optional<float> pressedFor_, draggedTo_;
  bool isMoving_ = false, isSliding_ = false, isVoiceEnabled_ = true;
  RoutineHandle sliding_, voice_;
  std::set<std::string> loadedVoiceIds_;
};

}  // namespace game
