// What stands in the right half of a navigation bar: counters of what the player has, and small buttons.
#pragma once

#include <functional>

#include "game/ui/widgets/views/view.h"

namespace game {

class CardPossessionView;
class DropshadowBitmapFontView;
class NewIcon;
enum class DeckKind;
enum class NumberStyle;
enum class ShopType;
struct LoginUserModel;

class NavigationBarRightItem : public AppDisplayObjectContainer {
 public:
  static constexpr float SPACING = 10;
  using Action = std::function<void()>;

  Vector2 ContainerOffset{-30, 32};  // x counts for the first of a bar alone
  const std::string& Text() const { return text_; }
  void SetText(std::string text);  // until the next Update; the bar has to lay out its items again
  virtual void Update();           // from the user's data
  float ShownWidth();              // without the area that takes its taps

 protected:
  using Value = std::function<std::string(const LoginUserModel&)>;

  NavigationBarRightItem() { AddAsset(); }
  void AddIcon(std::shared_ptr<MovieClip> icon);
  void AddCounter(std::shared_ptr<MovieClip> icon, NumberStyle style, Value value);
  void AddButton(std::shared_ptr<MovieClip> icon, Vector2 offset, Action action);

  std::shared_ptr<MovieClip> icon_;

 private:
  std::shared_ptr<MovieClip> hitArea_;
  std::shared_ptr<DropshadowBitmapFontView> number_;
  std::string text_;
  Value value_;
};

// --- Counters

struct NavigationBarRightItemGold : NavigationBarRightItem {
  NavigationBarRightItemGold();
};
struct NavigationBarRightItemFriend : NavigationBarRightItem {
  NavigationBarRightItemFriend();
};
struct NavigationBarRightLabelStarPiece : NavigationBarRightItem {
  NavigationBarRightLabelStarPiece();
};
struct NavigationBarRightItemBattleCoin : NavigationBarRightItem {
  NavigationBarRightItemBattleCoin();
};
struct NavigationBarRightItemReverseCoin : NavigationBarRightItem {
  NavigationBarRightItemReverseCoin();
  int Lent = 0;  // for a lesson; shown with his own at the next Update
};
struct NavigationBarRightItemSkinCoin : NavigationBarRightItem {
  NavigationBarRightItemSkinCoin();
};
struct NavigationBarRightItemRoyalMedal : NavigationBarRightItem {
  explicit NavigationBarRightItemRoyalMedal(ShopType shopType);
};
struct NavigationBarRightItemEventCoin : NavigationBarRightItem {
  NavigationBarRightItemEventCoin(const std::string& eventCoinId, long long amount);
  void UpdateText(long long amount);
};

// All three, in two rows.
class NavigationBarRightItemRoyalMedals : public NavigationBarRightItem {
 public:
  NavigationBarRightItemRoyalMedals();
  void Update() override;

 private:
  std::vector<std::shared_ptr<NavigationBarRightItem>> medals_;
};

class NavigationBarRightItemCard : public NavigationBarRightItem {
 public:
  NavigationBarRightItemCard();
  void Update() override;

 private:
  std::shared_ptr<CardPossessionView> possession_;
};

// --- Buttons

struct NavigationBarRightItemDetail : NavigationBarRightItem {
  explicit NavigationBarRightItemDetail(Action action);
};
struct NavigationBarRightItemDetailCp : NavigationBarRightItem {
  explicit NavigationBarRightItemDetailCp(Action action);
};
struct NavigationBarRightItemHint : NavigationBarRightItem {
  explicit NavigationBarRightItemHint(Action action);
};
struct NavigationBarRightItemSkarvel : NavigationBarRightItem {
  NavigationBarRightItemSkarvel(bool canPlay, bool roundExists, std::string_view termName, Action action);
};

class NavigationBarRightItemGachaTicketList : public NavigationBarRightItem {
 public:
  explicit NavigationBarRightItemGachaTicketList(Action action);
  void UpdateNewIcon(bool isNew);

 private:
  std::shared_ptr<NewIcon> new_;
};

class NavigationBarRightItemDeckKind : public NavigationBarRightItem {
 public:
  explicit NavigationBarRightItemDeckKind(DeckKind kind);
  using NavigationBarRightItem::Update;
  void Update(DeckKind kind);
  // Without an action there is no such button.
  void SetTitleSelectCallback(Action action);
  void SetInfoSelectCallback(Action action);
  void Destroy() override;

 private:
  std::shared_ptr<TextField> title_;
  std::shared_ptr<UIButtonSwf> titleButton_, infoButton_;
};

}  // namespace game
