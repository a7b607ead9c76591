// The bars at the foot of a list that show the cards picked so far. The screen sees that they are not too many.
#pragma once

#include "game/ui/thumbnails/card_thumbnail.h"

namespace game {

// Slots before `startIndex` are shown as taken (this needs LinkageSWF::DECK), those from `endIndex` on as closed.
class CardBoxSlotView : public AppDisplayObjectContainer {
 public:
  enum class Style { SELECTIONS_5 = 1, SELECTIONS_6, SELECTIONS_16 };
  struct Slot {
    std::string Key;
    std::shared_ptr<CardThumbnailSwf> Thumbnail;
  };

  CardBoxSlotView(Style style, int startIndex, int endIndex);

  const std::vector<Slot>& Cards() const { return cards_; }    // in the order of their coming
  void AddCard(const std::string& key, const MetaCard& card);  // nothing for a key that is there
  void RemoveCard(const std::string& key);                     // the others close up
  void ClearAll();
  bool IsFull() const { return std::ssize(cards_) >= endIndex_ - startIndex_; }
  Vector2 GetPosition(int index) const;
  void Destroy() override;

 private:
  void Arrange();

  Style style_;
  int startIndex_, endIndex_;
  std::vector<Slot> cards_;
};

// Up to six cards, between a button that clears and one that decides. It needs LinkageSWF::FAVORITE_SELECTION.
class CardBox6SelectionsStatusView : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 160;
  CardBox6SelectionsStatusView(const MetaCards& selections, std::function<void()> selectCallback,
                               std::function<void()> clearCallback, int selectCardLimit);

  float Height() const { return PSD_HEIGHT * scaleX; }
  void AddCard(const MetaCard& card) { slots_->AddCard(card->UqId, card); }
  void RemoveCard(const MetaCard& card) { slots_->RemoveCard(card->UqId); }
  void SetCards(const MetaCards& cards);
  void ClearAll() { slots_->ClearAll(); }

 private:
  std::shared_ptr<CardBoxSlotView> slots_;
};

// Up to sixteen, in two rows.
class CardBoxSelectionStatusView : public AppDisplayObjectContainer {
 public:
  static constexpr int MAX_COUNT = 16;
  static constexpr float PSD_HEIGHT = 213;
  CardBoxSelectionStatusView(int maxCount, std::function<void()> clearCallback, std::function<void()> completeCallback);

  float Height() const { return PSD_HEIGHT * scaleX; }
  void SetCards(const MetaCards& cards);
  static Vector2 GetSlotPosition(int index);
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> base_;
  std::vector<std::shared_ptr<CardThumbnailSwf>> thumbnails_;
};

}  // namespace game
