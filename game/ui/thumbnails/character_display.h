// A card's figure, large on the screen, and the show with which a new card is revealed. Times are seconds.
//
// The shows need the artwork CHARACTER, CARD_DETAIL and GACHA, which their screen loads.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/definitions/app/common_definition.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BackgroundView;
class BundlePicture;

Steps UntilComplete(TweenHandle tween);  // for ever if it is removed

class CharacterView : public AppDisplayObjectContainer {
 public:
  CharacterView();

  // The picture is asked for at once; the steps end when it is drawn, or has failed. Tablets always get the large one.
  Steps Show(const std::string& assetId, bool largeSize);
  void ResizeToScreenSize(float toScale = 1);  // about its own middle, near that of the stage; 1 fits the screen

  // Each gives the tween that fades it.
  TweenHandle ZoomIn(float time, float delay);
  TweenHandle ZoomOut(float time, float delay);
  TweenHandle Hide(float toScale, float time, float delay);

 private:
  std::shared_ptr<BundlePicture> picture_;
  float size_ = 0;
};

// What such shows are made of: a floor with a magic square, the figure, its rarity, a flash and particles.
class AbstractCharacterDisplay : public AppDisplayObjectContainer {
 public:
  virtual void Close();  // calls back, once
  void Destroy() override;

 protected:
  explicit AbstractCharacterDisplay(std::function<void()> completeCallback);

  void AddFloor(DisplayObjectContainer& container);
  TweenHandle ShowFloor(DisplayObjectContainer& container, float time);
  void AddCharacter(DisplayObjectContainer& container, const std::string& assetId);
  TweenHandle ZoomInCharacter(DisplayObjectContainer& container, const std::string& assetId, float time, float delay);
  TweenHandle ZoomOutCharacter(DisplayObjectContainer& container, const std::string& assetId, float time, float delay);
  void RemoveCharacter();
  void ShowRarity(RarityType rarityType, float time, float delay);
  TweenHandle ShowRarityTitle(RarityType rarityType);
  void ShowBrightnessLight(float fadeInMs, float fadeOutTime, float fadeOutDelay);
  void SetEffect(SceneObject* particles);  // in place of the last
  void CloseAfter(float milliseconds);

  std::shared_ptr<MovieClip> floor_;

 private:
  TweenHandle ShowWith(const TweenHandle& tween);

  std::function<void()> completeCallback_;
  std::shared_ptr<CharacterView> character_;
  std::shared_ptr<BackgroundView> floorGround_, light_;
  ObjectRef effect_;
  int timer_ = 0;
};

// It plays from its construction on, and closes at a tap or when its time is over. Its maker then ends it.
class CharacterRarityView : public AbstractCharacterDisplay {
 public:
  // The floor goes behind the particles of the back layer, and the view itself between the two layers.
  CharacterRarityView(DisplayObjectContainer& floorContainer, const std::string& assetId, RarityType rarityType,
                      int frontCameraLayer, int backCameraLayer, std::function<void()> completeCallback,
                      float displayIntervalMs = 5000);
  void Destroy() override;

 private:
  static Steps Reveal(Handle<CharacterRarityView> self);

  Handle<DisplayObjectContainer> floorContainer_;
  std::string assetId_;
  RarityType rarityType_;
  int frontCameraLayer_, backCameraLayer_;
  RoutineHandle revealing_;
};

}  // namespace game
