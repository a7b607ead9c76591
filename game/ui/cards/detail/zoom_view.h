// A card's figure alone, to be moved and enlarged with the fingers. It has a scene of its own above the card detail.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

class LoadMaterialOperation;

class CardDetailZoomView : public Component {
 public:
  static void RegisterScene();
  static Task<Handle<CardDetailZoomView>> Load();  // hidden, or as it was left
  static void Unload();                            // nothing when it is not loaded

  bool Visible() const { return Object().ActiveSelf(); }
  // It explains itself until the player has once enlarged a figure.
  void Show(const std::string& assetId, std::function<void()> closeCallback);
  void Hide() { Object().SetActive(false); }

 private:
  void UpdateImage(const std::string& assetId);
  void OnUpdate() override;
  void OnDestroy() override;

  std::string assetId_;
  std::shared_ptr<LoadMaterialOperation> picture_;
};

}  // namespace game
