/*
 * Picks the thumbnail class that suits a reward and wraps it, so that screens can treat all
 * rewards alike. Update ends the old inner thumbnail, remembers the reward, has CreateInner build
 * a new one and adds amount and hole before attaching it. The complete mark and the darkness
 * belong to the wrapper, so they outlast a change of reward. A callback given to the constructor
 * is used for each new inner thumbnail that takes one, whereas SetCallback reaches only the
 * present one.
 */
#include "game/ui/thumbnails/reward_thumbnail.h"

#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/item_thumbnails.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/thumbnails/reward_looks.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Builds and fills a thumbnail in one expression: the first argument goes to the constructor, the
// others to Update.
template <class Thumbnail, class Argument, class... Shown>
std::shared_ptr<Thumbnail> Showing(Argument argument, const Shown&... shown) {
  auto thumbnail = std::make_shared<Thumbnail>(std::move(argument));
  thumbnail->Update(shown...);
  return thumbnail;
}

// Royal medals show their amount even when displayAmount is false, packs and decisive rewards
// never do. The range test needs the three medals to stay neighbours in the enum.
bool ShowsAmount(RewardType type, bool displayAmount) {
  if (type >= RewardType::ROYAL_MEDAL_1 && type <= RewardType::ROYAL_MEDAL_3) return true;
  return displayAmount && type != RewardType::PACK && type != RewardType::DECISIVE;
}

}  // namespace

// The status flag is settled here: with amount and status both asked for, displayCardStatus_
// becomes false, and CreateCard hides the status.
RewardThumbnailSwf::RewardThumbnailSwf(bool displayAmount, bool displayCardStatus, bool displayHole,
                                       Action thumbnailSelectCallback)
    : AppDisplayObjectContainer(nullptr),
      displayAmount_(displayAmount),
      displayCardStatus_(displayCardStatus && !displayAmount),
      displayHole_(displayHole),
      selectCallback_(std::move(thumbnailSelectCallback)) {}

void RewardThumbnailSwf::Update(const ImmutableRewardModel& reward) {
  EndView(inner_);
  // A reward without an item is still remembered, though no thumbnail is made for it.
  reward_ = reward;
  if (reward.Item) inner_ = CreateInner(reward);
  if (!inner_) return;
  if (ShowsAmount(reward.Type, displayAmount_))
    inner_->UpdateAmount(reward.Item->Amount, ThumbnailAmountCross::UseCross(reward.Type));
  // The hole is part of the inner thumbnail and goes with it at the next Update.
  if (displayHole_) inner_->AddHole();
  Asset()->AddChild(inner_);
}

// Types with a fixed symbol are settled first and need no look at the item. Then the class of the
// item decides, and a kind that matches nothing yields null, so that nothing is shown.
std::shared_ptr<game::ThumbnailSwf> RewardThumbnailSwf::CreateInner(const ImmutableRewardModel& reward) const {
  if (auto plain = SymbolThumbnailSwf::Of(reward.Type)) return plain;
  if (const auto* item = reward.ToItem<CardReward>()) return CreateCard(item->Card);
  if (const auto* item = reward.ToItem<EvolutionItemReward>(); item && item->EvoItem)
    return Showing<EvolutionItemThumbnailSwf>(!displayAmount_, *item->EvoItem, false);
  if (const auto* item = reward.ToItem<OtherReward>()) return SymbolThumbnailSwf::OtherReward(item->Id);
  if (const auto* item = reward.ToItem<GachaPackReward>())
    return std::make_shared<BeginnerPackThumbnailSwf>(item->PackAsset, selectCallback_);
  if (const auto* item = reward.ToItem<TagReward>(); item && item->Tag)
    return Showing<TagRewardThumbnailSwf>(selectCallback_, *item->Tag);
  if (const auto* item = reward.ToItem<ProfileCardBoxReward>())
    return Showing<ProfileCardBoxThumbnailSwf>(selectCallback_, item->BoxDesign);
  // RewardPicture has a name for every SkinItemReward, so the result is used without a test.
  if (const auto* item = reward.ToItem<SkinItemReward>())
    return Showing<ProfileCardSkinItemThumbnailSwf>(Action(), *RewardPicture(reward), item->Rarity);
  if (const auto* item = reward.ToItem<SkinCharaReward>()) {
    // Showing does not fit here, because a character is filled through UpdateChara instead of
    // Update.
    auto chara = std::make_shared<ProfileCardSkinItemThumbnailSwf>(nullptr);
    chara->UpdateChara(item->CardId, item->Rarity);
    return chara;
  }
  // Only tickets and event coins go on to the plain plate; RewardPicture has a branch for both.
  if (!reward.ToItem<GachaTicketReward>() && !reward.ToItem<EventCoinReward>()) return nullptr;
  auto picture = std::make_shared<MaterialThumbnailSwf>();
  picture->Update(*RewardPicture(reward));
  return picture;
}

std::shared_ptr<game::ThumbnailSwf> RewardThumbnailSwf::CreateCard(const MetaCard& card) const {
  CardThumbnailSwf::SelectedCallback selected;
  // Wrapped only when there is a callback: a wrapper around an empty function would throw at the
  // tap. The lambda holds its own copy and does not depend on the member.
  if (selectCallback_) selected = [callback = selectCallback_](CardThumbnailSwf&) { callback(); };
  auto thumbnail = CardThumbnailSwf::Create(std::move(selected), false, false);
  thumbnail->Update(card, CardSort);
  thumbnail->SetStatusHidden(!displayCardStatus_);
  return thumbnail;
}

void RewardThumbnailSwf::SetIsComplete(bool isComplete) {
  // The mark is made at the first completion and later only switched. It lies on the wrapper,
  // outside the tinted Asset(), and lets touches through to the thumbnail. Without the artwork it
  // stays null, and only the darkness shows.
  if (isComplete && !complete_) complete_ = AddAt(*this, Untouchable(ItemSymbol("RewardComplete")), -2, 28);
  if (complete_) complete_->visible = isComplete;
  SetIsDarken(isComplete);
}

// The tint itself is the state; no flag is kept beside it.
bool RewardThumbnailSwf::IsDarken() const {
  return Asset()->colorTransform == UIButtonColor::DISABLED_COLOR;
}

void RewardThumbnailSwf::SetIsDarken(bool isDarken) {
  Asset()->colorTransform = isDarken ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR;
}

// The member selectCallback_ is left alone, so the next Update returns to the constructor's
// callback. An empty callback changes nothing.
void RewardThumbnailSwf::SetCallback(Action callback) {
  if (inner_) inner_->SetCallback(std::move(callback));
}

void RewardThumbnailSwf::Destroy() {
  EndView(inner_);
  // Releases whatever the callback has captured.
  selectCallback_ = nullptr;
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
