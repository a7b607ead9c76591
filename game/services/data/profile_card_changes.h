// Dresses one of the player's profile cards. Each change is sent when the one before it has been answered, and of those
// that wait for the same part only the last counts. What the server accepts is the card of the list from then on.
//
// Whoever dropped this before all is sent loses nothing: the rest still goes out.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/run/task.h"
#include "game/models/profile/profile_card.h"

namespace game {

class ProfileCardChanges : public std::enable_shared_from_this<ProfileCardChanges> {
 public:
  ProfileCardChanges(std::shared_ptr<ProfileCardList> cards, int index) : cards_(std::move(cards)), index_(index) {}

  std::function<void()> Answered;                  // the card is another one, or what was to come has failed
  std::function<void(std::exception_ptr)> Failed;  // told before

  const ProfileCard& Card() const { return *cards_->Find(index_); }
  ProfileCardPtr Look() const;  // the same, with the figure where it was last put
  bool Wears(ProfileCardItemCategory category, const std::string& itemId, int grade) const;  // or soon will

  void Wear(ProfileCardItemCategory category, std::optional<ProfileCardSkin> skin);  // none: takes the frame off
  void WearChara(const std::string& cardId);                                         // in the middle, at its own size
  void PlaceChara(float x, float y, float size);  // nothing while another character is on its way

  static Task<> WaitUntilSent();  // all changes, also those of a page that he has left
  Task<> AskAnew();               // how the card looks: what has failed may have taken effect
  std::exception_ptr TakeUntold() { return std::exchange(untold_, nullptr); }  // a failure that nobody has heard of

 private:
  struct Change {
    ProfileCardItemCategory category;
    std::optional<ProfileCardSkin> skin;
    ProfileCardChara chara;
  };
  const Change* Coming(ProfileCardItemCategory category) const;  // the last one, if there is any
  void Add(Change change);
  Task<> Send();

  std::shared_ptr<ProfileCardList> cards_;
  int index_;
  std::vector<Change> changes_;  // the first is on its way
  bool isSending_ = false;
  std::exception_ptr untold_;
};

}  // namespace game
