// What a draw has given, as a list that turns card after card, and the buttons below it. The views ask nobody: the
// screen of the draw turns the cards and follows the player's choice.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/models/gacha/gacha_result.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class CardThumbnailSwf;
class GachaResultItemThumbnailSwf;

class GachaResultView : public AppDisplayObjectContainer {
 public:
  static constexpr float PLATE_WIDTH = 966, PLATE_HEIGHT_IF_10 = 828, PLATE_HEIGHT_IF_11 = 1044;

  // All lie on their backs.
  GachaResultView(std::shared_ptr<const ImmutableGachaResultModel> result, std::function<void(int)> itemSelectCallback);

  void Turn(int index);
  void ReloadAtIndex(int index);  // the player has done something with the card
  float GetWidth() const override { return PLATE_WIDTH; }
  float GetHeight() const override;
  void Destroy() override;

 private:
  struct Slot {
    std::shared_ptr<CardThumbnailSwf> card;             // null for what is no card
    std::shared_ptr<GachaResultItemThumbnailSwf> item;  // null for a card
  };

  std::shared_ptr<const ImmutableGachaResultModel> result_;
  std::vector<Slot> slots_;
};

enum class GachaChoice { BACK, ONE_MORE, REDRAW, KEEP };

// The buttons that this result allows.
std::shared_ptr<AppDisplayObjectContainer> CreateGachaResultFooter(const ImmutableGachaResultModel& result,
                                                                   std::function<void(GachaChoice)> chosen);

// Stacks the views in the middle of the screen, as large as fits.
std::shared_ptr<AppDisplayObjectContainer> CreateMultipleGachaResultContainer(
    const std::vector<std::shared_ptr<AppDisplayObjectContainer>>& assets);

}  // namespace game
