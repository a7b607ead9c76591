// Cards and rewards on the canvas screens. Each is a component on a copy of the template of its name in the bundle
// "canvas/thumbnail": Initialize it once, then Display as often as the data changes.
//
//   auto& thumbnail = copy.GetOrAddComponent<RewardThumbnail>();
//   thumbnail.Initialize(true, false, false, nullptr);
//   thumbnail.Display(reward, false);
#pragma once

#include <functional>
#include <optional>

#include "engine/run/component.h"
#include "game/definitions/rewards/rewards.h"
#include "game/models/cards/card_sort.h"
#include "game/ui/widgets/lists/index_path.h"

namespace game {

class BundleReference;
class UIButton;
enum class DeckType;

class CanvasThumbnail : public Component {
 public:
  using SelectCallback = std::function<void(const game::IndexPath&)>;
  game::IndexPath IndexPath{};  // given by the list that owns it, and told with a tap
  game::UIButton& UIButton() const;

 protected:
  void AddButton(SelectCallback selectCallback);
};

class CardThumbnail : public CanvasThumbnail {
 public:
  static constexpr float WIDTH = 217, HEIGHT = 190;

  void Initialize(bool enabledHole, SelectCallback selectCallback);
  void Display(const std::string& assetId, Tribe tribe);  // a figure without a card; hides the status
  void Display(const MetaCardModel& card, CardSort sort);
  bool StatusHidden() const;
  void SetStatusHidden(bool hidden);
  void SetDeckType(DeckType deckType);  // UNKNOWN: none
  void SetWhite(bool isWhite);
  void AnchorLeftTop();
};

class RewardThumbnail : public CanvasThumbnail {
 public:
  // An amount takes the place of a card's status. Only the rewards that have a page about them take taps.
  void Initialize(bool displayAmount, bool displayCardStatus, bool displayHole, SelectCallback selectCallback);
  void Display(const ImmutableRewardModel& reward, bool isComplete);
  void CardStatusHidden(bool hidden);
  void SetDarkness(bool isDarkness);

 private:
  bool displayAmount_ = false, takesTaps_ = false;
};

class CompleteableRewardThumbnail : public CanvasThumbnail {
 public:
  void Initialize(bool displayAmount, bool displayCardStatus, bool displayHole, SelectCallback selectCallback);
  void Display(const ImmutableRewardModel& reward) { thumbnail_->Display(reward, false); }
  void UpdateComplete(bool isComplete);
  void CardStatusHidden(bool hidden) { thumbnail_->CardStatusHidden(hidden); }

 private:
  Handle<RewardThumbnail> thumbnail_;
};

class BeginnerPackThumbnail : public CanvasThumbnail {
 public:
  void Initialize(SelectCallback selectCallback) { AddButton(std::move(selectCallback)); }
  void Display(const std::string& assetName);
  void UpdateComplete(bool isComplete);
};

// A place for a reward, on any node: it fetches one of the last two by itself.
class QuestRewardThumbnail : public Component {
 public:
  game::IndexPath IndexPath{};
  bool DisplayAmount = false;
  void Initialize(CanvasThumbnail::SelectCallback selectedRewardCallback) {
    callback_ = std::move(selectedRewardCallback);
  }
  void UpdateView(const ImmutableRewardModel* reward, bool isComplete);  // null: it is empty

 private:
  Task<void> Show(ImmutableRewardModel reward, bool isComplete, int request);

  CanvasThumbnail::SelectCallback callback_;
  ObjectRef shown_;
  int lastRequest_ = 0;
  std::shared_ptr<BundleReference> bundle_;
};

}  // namespace game
