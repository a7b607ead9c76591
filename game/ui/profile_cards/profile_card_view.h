// The one picture of a profile card, for every canvas that shows one: the player's own pages, another's, and both sides
// of an online battle. It just fits into its parent.
//
//   Task<Handle<ProfileCardView>> making = ProfileCardView::Create(&parent);
//   const Handle<ProfileCardView> card = co_await making;
//   if (card) card->ShowCard(ProfileCardView::LookOf(*user.ProfileCard, user));
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/canvas/animator.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/models/profile/profile_card_looks.h"

namespace engine {
class CanvasRect;
class Color;
}  // namespace engine

namespace game {

class PinchZoom;
class ThumbnailTexture;
struct AssetName;

class ProfileCardView : public Component {
 public:
  // Hidden until its first card is drawn. Null when the parent has gone or the template cannot be had.
  static Task<Handle<ProfileCardView>> Create(ObjectRef parent);

  // Ends when the player's main card is drawn; at once when he has none.
  static Task<> Draw(UserModel owner, ObjectRef parent);
  static ProfileCardDTO LookOf(const ProfileCard& card, const UserModel& owner);

  // Another card: hidden until it is whole.
  void ShowCard(const ProfileCardDTO& card);
  // The same card in other clothes. Loads only what looks different. A picture that is missing is left out.
  void UpdateCard(const ProfileCardDTO& card);
  bool IsSettled() const;  // all pictures are there, or will not come

  void SetButtonCallback(std::function<void()> tapped);

  // For the editor alone: the figure follows a finger, two fingers and the wheel. Tells where it was left.
  void LetCharaBeMoved(std::function<void()> began, std::function<void(Vector2 position, float size)> moved);
  void SetCharaMovable(bool isMovable);

 private:
  void OnUpdate() override;
  void Show(const std::string& node, const std::optional<AssetName>& picture) const;
  void ShowParticle(const std::string& name);
  void ShowFacts(const ProfileCardDTO& card) const;
  void PlaceChara(const CharaDTO& chara) const;
  Vector2 InSight(Vector2 position, float size) const;
  void SetWhole(bool isWhole) const;
  ThumbnailTexture& Picture(const std::string& node) const;

  std::string particle_;
  bool hasCard_ = false, isCharaHeld_ = false;
};

// One part of a card by itself, as boxes, details and grades show it.
class ProfileCardSkinPartsView : public Component {
 public:
  static Task<Handle<ProfileCardSkinPartsView>> Create(ObjectRef parent);

  void UpdateSkin(ProfileCardSkinCategory category, const SkinDTO& skin);
  void UpdateChara(const std::string& assetId);
};

// "いいね！" with its number. Whoever shows it sends the like.
class ProfileCardLikeButtonView : public Component, public AnimatorReceiver {
 public:
  using Callback = std::function<void(ProfileCardLikeButtonView&)>;
  static Task<> Create(LikeDTO like, ObjectRef parent, Callback tapped);
  static LikeDTO LikeOf(const UserModel& user);

  void SetUp(const LikeDTO& like);
  void SetCallback(Callback tapped);   // it takes no further tap until it is liked or opened again
  void Open() { isWaiting_ = false; }  // the like has not arrived
  void StartLikedAnimation();

 private:
  void OnEnable() override;  // what was to happen when the page was left has happened
  void OnAnimatorEvent(const std::string& message) override;
  void ShowCount() const;

  std::optional<LikeDTO> like_;  // none until it is set up
  bool isWaiting_ = false;
};

}  // namespace game
