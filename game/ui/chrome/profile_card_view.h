// Another player's profile card, and the button with which it is liked. Each keeps to the size of its parent.
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/models/profile/profile_card_looks.h"

namespace game {

// Scales its node so that it just fits into the parent.
class FitToParent : public Component {
  void OnLateUpdate() override;
};

class ProfileCardView : public Component {
 public:
  // His character, or else his leader, with his name and his record. It ends when all is drawn; without the parent or
  // the template nothing is made.
  static Task<> Create(UserModel user, ObjectRef parent);

 private:
  void UpdateTexts(const UserModel& user);
};

class ProfileCardLikeButtonView : public Component {
 public:
  using Callback = std::function<void(ProfileCardLikeButtonView&)>;
  static LikeDTO LikeOf(const UserModel& user);
  static Task<> Create(LikeDTO like, ObjectRef parent, Callback tapped);

  void SetUp(const LikeDTO& like);
  void StartLikedAnimation();  // it takes no more taps

 private:
  LikeDTO like_{0, false, false};
};

}  // namespace game
