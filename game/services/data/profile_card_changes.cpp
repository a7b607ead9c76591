#include "game/services/data/profile_card_changes.h"

#include <algorithm>
#include <ranges>

#include "game/services/data/profile_card_repository.h"
#include "game/services/data/user_manager.h"

namespace game {

const ProfileCardChanges::Change* ProfileCardChanges::Coming(ProfileCardItemCategory category) const {
  const auto changes = std::views::reverse(changes_);
  const auto found = std::ranges::find(changes, category, &Change::category);
  return found == changes.end() ? nullptr : &*found;
}

bool ProfileCardChanges::Wears(ProfileCardItemCategory category, const std::string& itemId, int grade) const {
  const Change* coming = Coming(category);
  if (!coming) return Card().ItemId(category) == itemId && Card().ItemGrade(category) == grade;
  if (ProfileCardDefinition::IsChara(category)) return coming->chara.CardId == itemId;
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
  if (!coming || coming->chara.CardId == cardId)
    Add({ProfileCardItemCategory::CHARA, std::nullopt, {cardId, x, y, size}});
}

void ProfileCardChanges::Add(Change change) {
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
  while (!changes_.empty()) {
    const Change change = changes_.front();
    const bool isChara = ProfileCardDefinition::IsChara(change.category);
    std::exception_ptr refusal;
    try {
      Task<> asking = isChara ? ProfileCardRepository::SetChara(index_, change.chara)
                              : ProfileCardRepository::SetSkin(index_, change.category, change.skin);
      co_await asking;
      cards_->SetProfileCard(index_,
                             isChara ? Card().WithChara(change.chara) : Card().WithSkin(change.category, change.skin));
      UserManager::Instance().ChangeProfileCard(cards_->Main());
    } catch (...) {
      refusal = std::current_exception();
    }
    if (refusal)
      changes_.clear();
    else
      changes_.erase(changes_.begin());
    if (refusal && Refused) Refused(refusal);
    if (Answered) Answered();
  }
  isSending_ = false;
}

Task<> ProfileCardChanges::WaitUntilSent() const {
  while (isSending_) {
    Task<> frame = NextFrame();
    co_await frame;
  }
}

}  // namespace game
