/*
 * Wear, WearChara and PlaceChara queue changes, and Add starts the object's one Send loop unless
 * it is already running. Until a change is answered, Look and Wears consult the queue before the
 * shared list; once it is accepted, Send writes it into that list and hands the main card to
 * UserManager. A count of running loops, common to all objects, lets AskAnew wait before it
 * replaces the list.
 */
#include "game/services/data/profile_card_changes.h"

#include <algorithm>
#include <ranges>

#include "engine/run/loop_state.h"
#include "game/services/data/paying.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/app_api.h"

namespace game {
namespace {

struct ChangesOnTheirWay {
  int senders = 0;
};

}  // namespace

// Searches from the back, since a part can be queued twice: once on its way and once waiting. The
// pointer holds only until changes_ is altered.
const ProfileCardChanges::Change* ProfileCardChanges::Coming(ProfileCardItemCategory category) const {
  const auto changes = std::views::reverse(changes_);
  const auto found = std::ranges::find(changes, category, &Change::category);
  return found == changes.end() ? nullptr : &*found;
}

ProfileCardPtr ProfileCardChanges::Look() const {
  const Change* coming = Coming(ProfileCardItemCategory::CHARA);
  return coming && coming->chara.CardId == Card().Chara.CardId ? Card().WithChara(coming->chara) : cards_->Find(index_);
}

bool ProfileCardChanges::Wears(ProfileCardItemCategory category, const std::string& itemId, int grade) const {
  const Change* coming = Coming(category);
  if (!coming) return Card().ItemId(category) == itemId && Card().ItemGrade(category) == grade;
  if (ProfileCardDefinition::IsChara(category)) return coming->chara.CardId == itemId;
  // A change without a skin takes the frame off, so it matches an empty id, whatever the grade.
  return coming->skin ? coming->skin->ItemId == itemId && coming->skin->Grade == grade : itemId.empty();
}

void ProfileCardChanges::Wear(ProfileCardItemCategory category, std::optional<ProfileCardSkin> skin) {
  Add({category, std::move(skin), {}});
}

void ProfileCardChanges::WearChara(const std::string& cardId) {
  Add({ProfileCardItemCategory::CHARA, std::nullopt, {cardId}});
}

void ProfileCardChanges::PlaceChara(float x, float y, float size) {
  const std::string& cardId = Card().Chara.CardId;
  const Change* coming = Coming(ProfileCardItemCategory::CHARA);
  // With A on the card and B coming, placing A would push B out of the queue or undo it, so the
  // placing is dropped.
  if (!coming || coming->chara.CardId == cardId)
    Add({ProfileCardItemCategory::CHARA, std::nullopt, {cardId, x, y, size}});
}

void ProfileCardChanges::Add(Change change) {
  // The change on its way is spared, because Send erases the front once it is answered. With one
  // CHARA change out and another waiting, a third leaves two: the first and the third.
  const auto firstWaiting = changes_.begin() + (isSending_ ? 1 : 0);
  changes_.erase(std::remove_if(firstWaiting, changes_.end(),
                                [&](const Change& waiting) { return waiting.category == change.category; }),
                 changes_.end());
  changes_.push_back(std::move(change));
  if (!isSending_) Forget(Send());
}

Task<> ProfileCardChanges::Send() {
  const auto self = shared_from_this();
  isSending_ = true;
  ++LoopState<ChangesOnTheirWay>().senders;
  while (!changes_.empty()) {
    // A copy, because Add may move the vector's elements during the await.
    const Change change = changes_.front();
    const bool isChara = ProfileCardDefinition::IsChara(change.category);
    std::exception_ptr failure;
    bool isAnswered = true;
    try {
      Task<> asking = isChara ? ProfileCardRepository::SetChara(index_, change.chara)
                              : ProfileCardRepository::SetSkin(index_, change.category, change.skin);
      co_await asking;
      cards_->SetProfileCard(index_,
                             isChara ? Card().WithChara(change.chara) : Card().WithSkin(change.category, change.skin));
      UserManager::Instance().ChangeProfileCard(cards_->Main());
    } catch (const APIErrorException& error) {
      failure = std::current_exception();
      isAnswered = IsAnswered(error.APIError);
    } catch (...) {
      failure = std::current_exception();
    }
    // A refusal is one of that change alone; a lost connection ends them all.
    isAnswered ? void(changes_.erase(changes_.begin())) : changes_.clear();
    // Without a listener the failure stays for TakeUntold, and a later one replaces it.
    if (failure) Failed ? Failed(failure) : void(untold_ = failure);
    if (Answered) Answered();
  }
  isSending_ = false;
  --LoopState<ChangesOnTheirWay>().senders;
}

Task<> ProfileCardChanges::AskAnew() {
  const auto self = shared_from_this();
  // A list fetched while a change is out could lack it, and would then overwrite what Send has
  // set.
  co_await WaitUntilSent();
  *cards_ = co_await ProfileCardRepository::Get();
  UserManager::Instance().ChangeProfileCard(cards_->Main());
  if (Answered) Answered();
}

// A maintenance ends a request in silence, and then its sender never does.
Task<> ProfileCardChanges::WaitUntilSent() {
  while (LoopState<ChangesOnTheirWay>().senders > 0 && AppAPI::RequestsUnderWay() > 0) {
    co_await NextFrame();
  }
}

}  // namespace game
