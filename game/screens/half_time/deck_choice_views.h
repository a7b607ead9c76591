// The decks of a series: those of both sides with what has played, and the bar that leads to them. They need
// LinkageSWF::ROYAL_BATTLE_GAME_READY.
#pragma once

#include <functional>
#include <vector>

#include "game/models/modes/royal_battle_series.h"
#include "game/screens/half_time/series_decks.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class CardThumbnailSwf;
class UIShiftDownButtonSwf;

std::shared_ptr<MovieClip> GameReadySymbol(std::string_view name);

// By their leaders.
class RoyalBattleSelectOwnDeckView : public AppDisplayObjectContainer {
 public:
  RoyalBattleSelectOwnDeckView(const SeriesDecks& decks, const std::function<void(int index)>& tapped);
  void UpdateCurrentSelectedFrame(int index);
  void Destroy() override;

 private:
  std::vector<std::shared_ptr<CardThumbnailSwf>> leaders_;
  std::shared_ptr<MovieClip> frame_, arrow_;
};

// By their types.
struct RoyalBattleSelectOpponentDeckTypeView : AppDisplayObjectContainer {
  explicit RoyalBattleSelectOpponentDeckTypeView(const std::vector<ImmutableRoyalBattleDeckModel>& decks);
};

class RoyalBattleSwitchFooterView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void()> elementCorrection, decks, preview;
  };
  explicit RoyalBattleSwitchFooterView(const Actions& actions);

  static float BaseHeight();
  void SwitchToDeckButton(const CardDeck& selected);
  void SwitchToPreviewButton();
  void ShowDeckChangeBalloon();
  void Disable();  // when he has chosen
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> deckClip_, balloon_, frame_;
  std::shared_ptr<UIShiftDownButtonSwf> decks_, preview_;
  std::shared_ptr<CardThumbnailSwf> leader_;
};

}  // namespace game
