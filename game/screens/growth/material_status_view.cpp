/*
 * Shows what a power-up would bring and cost, with buttons to confirm the picks or clear them. The
 * constructor finds the clips by name and lays empty numbers over them, and Update() fills them
 * from a card and a finished forecast. UpdateLevel() then decides which of three level captions is
 * seen. The view calculates no forecast and keeps no picks, so its owner has to call Update()
 * after each change.
 */
#include "game/screens/growth/material_status_view.h"

#include "engine/base/number_text.h"
#include "engine/display/stage.h"
#include "game/screens/growth/power_up_view.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

PowerUpMaterialsStatusView::PowerUpMaterialsStatusView(Action completeCallback, Action clearCallback,
                                                       Action powerUpCardSelectCallback)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_POWERUP, "PowerUpMaterialsViewStatus")) {
  // Keeps the clips from playing, so that the base stays on the frame Update() picks.
  AssetAsMovieClip()->StopAll();
  board_ = AsMovieClip(Asset(), "board_mc");
  nextLevelEXP_ = AsMovieClip(board_, "nextLevelEXP_mc");
  nextLevel_ = AsMovieClip(board_, "nextLevel_mc");
  maxLevel_ = AsMovieClip(board_, "maxLevel_mc");
  // The numbers are aligned to the right, so x is meant as their right edge and longer ones grow
  // to the left.
  const auto add = [this](DisplayObjectContainer& parent, NumberStyle style, float x, float y) {
    return AddDestroyableItem(AddNumber(parent, style, BitmapFontDisplay::Align::RIGHT, 36, x, y));
  };
  exp_ = add(*board_, NumberStyle::ORANGE100, 660, -40);
  // A child of its caption, as is the next level's number, so that hiding the caption hides the
  // number too.
  nextLevelEXPNumber_ = add(*nextLevelEXP_, NumberStyle::DARK_BROWN100, 450, 1);
  nextLevelNumber_ = add(*nextLevel_, NumberStyle::DARK_BROWN100, 450, 5);
  gold_ = add(*board_, NumberStyle::GOLD100, 660, 134);
  skillRate_ = add(*board_, NumberStyle::CREAM100, 447, 55);
  comboSkillRate_ = add(*board_, NumberStyle::CREAM100, 447, 95);
  hpPlus_ = add(*board_, NumberStyle::CREAM100, 660, 55);
  atkPlus_ = add(*board_, NumberStyle::CREAM100, 660, 95);
  progress_ = AddDestroyableItem(std::make_shared<NextLevelProgressBar>(AsMovieClip(board_, "progressBar_mc")));
  board_->AddChild(progress_);
  // The thumbnail passes itself to the callback, but the action takes no argument, so it is
  // dropped here.
  const auto onTap = [callback = std::move(powerUpCardSelectCallback)](auto&) { callback(); };
  thumbnail_ = ChromeParts::Place(*board_, CardThumbnailSwf::Create(onTap, true, false), 44, -40);
  Scale(*thumbnail_, 0.74f);
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "complete_btn"), std::move(completeCallback)));
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clearCallback)));
}

void PowerUpMaterialsStatusView::Update(const MetaCard& powerUpCard, const PowerUpForecast& forecast) {
  // The tribe's numeric value serves as the frame number, so the enum and the clip's frames must
  // keep the same order.
  AsMovieClip(board_, "base")->gotoAndStop(static_cast<int>(powerUpCard->Tribe));
  thumbnail_->Update(powerUpCard, CardSort::GETTIME);
  exp_->SetString(NumberText(forecast.ActualEXP));
  gold_->SetString(NumberText(forecast.NeedGold));
  skillRate_->SetString(SkillLevelUpText(forecast.SkillLevelUpRate));
  comboSkillRate_->SetString(SkillLevelUpText(forecast.ComboSkillLevelUpRate));
  hpPlus_->SetString("+" + NumberText(forecast.HPPlus));
  atkPlus_->SetString("+" + NumberText(forecast.ATKPlus));
  progress_->Update(powerUpCard->EXPProgress, forecast.EXPProgress);
  UpdateLevel(*powerUpCard, forecast);
}

void PowerUpMaterialsStatusView::UpdateLevel(const MetaCardModel& card, const PowerUpForecast& forecast) const {
  // Just one caption is visible. With level 10 of 50, a forecast of 12 shows "12/50", a forecast
  // of 10 shows the experience for the next level, and a forecast of 50 shows the maximum.
  maxLevel_->visible = card.IsMaxLevel() || forecast.Level >= card.MaxLevel;
  nextLevel_->visible = !maxLevel_->visible && card.Level < forecast.Level;
  nextLevelEXP_->visible = !maxLevel_->visible && !nextLevel_->visible;
  // Both texts are set even while hidden, so a caption that appears later never shows an old
  // figure.
  nextLevelNumber_->SetString(NumberText(forecast.Level) + "/" + NumberText(card.MaxLevel));
  nextLevelEXPNumber_->SetString(NumberText(forecast.NextLevelEXP));
}

Rectangle PowerUpMaterialsStatusView::CompleteArea() const {
  // In stage coordinates, so that the tutorial can mark the button wherever the bar lies.
  return AsMovieClip(Asset(), "complete_btn")->GetBounds(stage());
}

void PowerUpMaterialsStatusView::Destroy() {
  // The thumbnail was placed without AddDestroyableItem(), unlike the numbers and buttons, so it
  // has to be ended by hand.
  EndView(thumbnail_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
