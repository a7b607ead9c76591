/*
 * Plays a power-up as a row of scenes: the card's thumbnail lands on a magic square, the materials
 * spiral into it, the figure appears, and the degree of success follows. After that come notices
 * for a failure, the level and the two skills, as far as the result calls for them. Captions at
 * the bottom share notice_, which BeginNotice replaces and EndNotice fades out. Waits through
 * Unskipped end at a tap, while those through WaitForSeconds or UntilComplete run their full time.
 */
#include "game/ui/cards/growth/power_up_animation.h"

#include "engine/base/number_text.h"
#include "engine/run/time.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// In seconds: the delay between two materials, the flight of one, and the time a bar takes from
// empty to full.
constexpr float MATERIAL_GAP = 0.2f, MATERIAL_FLIGHT = 1.4f, FULL_BAR_TIME = 0.6f;

struct DegreeLook {
  std::string_view word, sound;
};
// The rows follow the values of PowerUpDegree from 1 upwards, so their order must match the enum.
constexpr DegreeLook DEGREE_LOOKS[] = {{"Normal", SE::UPGRADE_SUCCESS},
                                       {"Success", SE::UPGRADE_SUCCESS_BETTER},
                                       {"Excellent", SE::UPGRADE_SUCCESS_GREAT},
                                       {"Marvelous", SE::UPGRADE_SUCCESS_EXCELLENT}};

// Null for a failure.
const DegreeLook* LookOfDegree(PowerUpDegree degree) {
  // A degree of 0 wraps round to the largest size_t, so the one comparison below turns away both
  // it and values above the table.
  const auto place = static_cast<std::size_t>(degree) - 1;
  return place < std::size(DEGREE_LOOKS) ? &DEGREE_LOOKS[place] : nullptr;
}

Vector2 StageCentre() {
  return {LayoutUtils::STAGE_W / 2, LayoutUtils::STAGE_H / 2};
}

// It begins at the origin of the clip's "number_mc".
std::shared_ptr<BitmapFontDisplay> AddGrowthNumber(MovieClip& clip, NumberStyle style, const std::string& text) {
  auto number = AddNumber(*PartOf(clip, "number_mc"), style, BitmapFontDisplay::Align::LEFT, 104, 0, 0);
  number->SetString(text);
  return number;
}

}  // namespace

PowerUpAnimationView::PowerUpAnimationView(MetaCard beforeCard, std::vector<MetaCard> materials,
                                           PowerUpResultModel result, const GrowthLayers& layers)
    : GrowthShow(layers),
      beforeCard_(std::move(beforeCard)),
      materials_(std::move(materials)),
      result_(std::move(result)) {
  const Vector2 centre = StageCentre();
  // The square lies on the back stage, outside this view, which is why Destroy removes it
  // separately.
  magicSquare_ = AddAt(layers.back2D, SymbolOrBlank(LinkageSWF::CHARACTER, "MagicSquare"), centre.x, centre.y);
  Scale(*magicSquare_, LayoutUtils::MAX_SCALE * 1.2f);
  piece_ = AddDestroyableItem(
      AddAt(*Asset(), std::make_shared<FlyingThumbnail>(FlyingThumbnail::PieceOf(beforeCard_), 2), centre.x, centre.y));
  figure_ = AddDestroyableItem(Asset()->AddChild(std::make_shared<CharacterView>()));
  figure_->Show(beforeCard_->AssetId, false);
  figure_->ResizeToScreenSize();
  figure_->y = centre.y;
  // Both are in place from the start but unseen; ShowBeforeCard brings up the square.
  figure_->alpha = magicSquare_->alpha = 0;
}

Steps PowerUpAnimationView::Play() {
  co_yield WaitForSeconds(0.1f);
  co_yield ShowBeforeCard();
  co_yield ShowAfterCard();
  co_yield ShowDegree();
  if (result_.SuccessDegree == PowerUpDegree::FAILURE) co_yield ShowLevelUpSkillFailure();
  // Tests the level before the power-up, so a card that has just reached its highest level still
  // gets its bar, and one that was there already does not.
  if (result_.Level.Before < beforeCard_->MaxLevel) co_yield ShowLevelUp();
  co_yield ShowLevelUpSkill(result_.PrimarySkillLevel, false);
  co_yield ShowLevelUpSkill(result_.SecondarySkillLevel, true);
}

// The thumbnail lands at its full pace even after a tap. The tap is remembered, though, and leaves
// out the flight of the materials.
Steps PowerUpAnimationView::ShowBeforeCard() {
  BeginScene();
  AudioManager::PlayAudioEvent(SE::POWERUP_BASE_CARD);
  FadeIn(piece_.get(), 0.7f);
  Scale(*piece_, 4);
  ScaleTo(*piece_, 1, 0.4f);
  magicSquare_->alpha = 1;
  co_yield WaitForSeconds(0.7f);
  SetEffect(&ParticleFactory::CreatePowerUpBeforeBack(layers_.BackLayer()));
  AudioManager::PlayAudioEvent(SE::POWERUP_LIGHT);
  co_yield WaitForSeconds(0.1f);
  if (IsSkipped()) co_return;

  AudioManager::PlayAudioEvent(SE::POWERUP_MATERIAL_CARDS);
  // The thumbnails are in the same order as materials_, since PoseMaterials uses one index for
  // both.
  for (const MetaCard& material : materials_)
    flying_.push_back(Asset()->AddChild(std::make_shared<FlyingThumbnail>(FlyingThumbnail::PieceOf(material), 1)));
  const Pose flight = [this](float elapsed) { PoseMaterials(elapsed); };
  // Lasts until the last material arrives: three of them take 2 * 0.2 + 1.4 = 1.8 seconds.
  co_yield Unskipped((static_cast<float>(flying_.size()) - 1) * MATERIAL_GAP + MATERIAL_FLIGHT, flight);
  if (!IsSkipped()) co_yield WaitForSeconds(0.7f);
}

void PowerUpAnimationView::PoseMaterials(float elapsed) {
  for (std::size_t i = 0; i < flying_.size(); ++i) {
    const float begin = static_cast<float>(i) * MATERIAL_GAP;
    if (elapsed < begin) break;
    // The share of the way still to go, from 1 to 0, drives radius, angle and size together.
    // Halfway through its time a material has 0.75 left: it is at three quarters of the radius,
    // has made half a turn of its two, and has scale 1.5.
    const float left = EaseType::easeInQuad(1, 0, Share(elapsed, begin, MATERIAL_FLIGHT));
    flying_[i]->alpha = Share(elapsed, begin, 0.3f);
    flying_[i]->Orbit(StageCentre(), LayoutUtils::STAGE_H / 2 * left, -90 + 720 * (1 - left), 2 * left);
    flying_[i]->DragParticles(layers_.back3D, [&](const Vector3& place) {
      return ParticleFactory::CreatePowerUpMaterialParticle(materials_[i]->Tribe, place, layers_.BackLayer());
    });
  }
}

// Also takes away the light behind the card. Emptying the list lets Destroy call this again after
// ShowAfterCard has done so.
void PowerUpAnimationView::RemoveMaterials() {
  for (auto& material : std::exchange(flying_, {})) EndView(material);
  SetEffect(nullptr);
}

Steps PowerUpAnimationView::ShowAfterCard() {
  RemoveMaterials();
  co_yield WaitForSeconds(0.1f);
  FadeOut(piece_.get(), 0.1f);
  // The thumbnail has to be gone before the figure zooms out from the same centre, so this waits
  // for the tween.
  co_yield UntilComplete(ScaleTo(*piece_, 0, 0.1f, 0, false, "easeInExpo"));
  if (const DegreeLook* look = LookOfDegree(result_.SuccessDegree)) AudioManager::PlayAudioEvent(look->sound);
  co_yield UntilComplete(figure_->ZoomOut(0.2f, 0));
}

Steps PowerUpAnimationView::ShowDegree() {
  BeginScene();
  SetEffect(&ParticleFactory::CreatePowerUpLevelUp(result_.SuccessDegree, layers_.FrontLayer(), layers_.BackLayer()));
  const DegreeLook* look = LookOfDegree(result_.SuccessDegree);
  // A failure has no word to show, only the effect and half a second; its own notice comes later
  // from Play.
  if (!look) {
    co_yield Unskipped(0.5f);
    co_return;
  }
  const auto degree =
      AddCaption(SymbolOrBlank(LinkageSWF::CARD_POWERUP, "PowerUpViewDegree" + std::string(look->word)), 0.165f);
  const auto title = PartOf(*degree, "title_mc");
  Scale(*title, 5);
  FadeIn(title.get(), 0.2f, 0.3f);
  ScaleTo(*title, 1, 0.3f, 0.3f, false, "easeOutExpo");
  // A coefficient of 1 changes nothing, so it gets no bonus line. Others appear with one decimal,
  // 1.5 as "1.5".
  if (result_.Coefficient != 1) {
    const auto bonus = AddAt(*degree, SymbolOrBlank(LinkageSWF::CARD_POWERUP, "PowerUpViewEXP"), 0, 150);
    AddDestroyableItem(AddGrowthNumber(*bonus, NumberStyle::RED164, FixedText(result_.Coefficient, 1)));
    Scale(*bonus, 0.4f);
    FadeIn(bonus.get(), 0.2f, 0.6f);
    ScaleTo(*bonus, 1, 0.4f, 0.6f, false, "easeOutElastic");
  }
  co_yield Unskipped(0.8f);
}

// Starts a scene of its own, so a tap on the previous notice does not end this one. The reference
// is good until the next call, which removes the clip.
MovieClip& PowerUpAnimationView::BeginNotice(std::string_view symbol) {
  BeginScene();
  RemoveClip(notice_);
  notice_ = AddCaption(SymbolOrBlank(LinkageSWF::CARD_POWERUP, symbol), 0.78f);
  return *notice_;
}

// This is no coroutine itself: the tweens start at the call, and the steps it returns only wait
// for them. A tap ends the wait, and the next notice or Destroy removes the clip.
Steps PowerUpAnimationView::EndNotice() {
  FadeOut(notice_.get(), 0.15f);
  ScaleTo(*notice_, 0, 0.25f);
  return Unskipped(0.25f);
}

Steps PowerUpAnimationView::ShowLevelUpSkillFailure() {
  MovieClip& notice = BeginNotice("PowerUpViewLevelUpSkillFailed");
  // Lifts a part by 80 and lets it bounce back to its place in the artwork, the second part 0.2
  // seconds after the first.
  const auto drop = [&](std::string_view name, float delay) {
    const auto part = PartOf(notice, name);
    part->y -= 80;
    FadeIn(part.get(), 0.1f, delay);
    MoveTo(part->x, part->y + 80, 0.5f, part.get(), delay, false, "easeOutBounce");
  };
  drop("title_mc", 0);
  drop("failed_mc", 0.2f);
  co_yield Unskipped(2.3f);
  MoveTo(notice.x, notice.y + 50, 0.4f, &notice, 0, false, "linear");
  FadeOut(&notice, 0.15f);
  co_yield Unskipped(0.15f);
}

// Runs the bar through the levels gained and then to the progress that remains, while the
// experience figure counts up beside it.
Steps PowerUpAnimationView::ShowLevelUp() {
  MovieClip& notice = BeginNotice("PowerUpViewLevelUp");
  FadeIn(&notice, 0.2f);
  const auto title = PartOf(notice, "title_mc"), progress = PartOf(notice, "progress_mc");
  // Experience without a new level still shows the bar, but not the title.
  title->visible = result_.Level.Before < result_.Level.After;
  Scale(*title, 2);
  ScaleTo(*title, 1, 0.3f, 0, false, "easeOutExpo");
  // Progress is in percent and the scale a share, so 40 becomes 0.4.
  PartOf(*progress, "bar_mc")->scaleX = PartOf(*progress, "expBar_mc")->scaleX = result_.EXPProgress.Before / 100;
  const auto level = AddDestroyableItem(
      AddGrowthNumber(*PartOf(*progress, "level_mc"), NumberStyle::GOLD164, NumberText(result_.Level.Before)));
  const auto next = PartOf(*progress, "exp_mc");
  next->visible = result_.NextLevelEXP != 0;
  const auto experience = AddDestroyableItem(AddGrowthNumber(*next, NumberStyle::RED164, "0"));
  // The count waits for the 0.3 seconds in which the panel fades in, then takes 0.6 seconds. A
  // total of 500 reads 250 halfway. Share is clamped, so it shows 0 before that time and stays at
  // the total afterwards.
  const double begin = GameTime().Time() + 0.3;
  next->addEventListener(Event::ENTER_FRAME, [=, number = experience.get(), total = result_.NextLevelEXP] {
    const double share = Share(static_cast<float>(GameTime().Time() - begin), 0, FULL_BAR_TIME);
    number->SetString(NumberText(std::llrint(static_cast<double>(total) * share)));
  });
  FadeIn(progress.get(), 0.1f, 0.3f);
  co_yield Unskipped(0.3f);

  float from = result_.EXPProgress.Before;
  for (int reached = result_.Level.Before + 1; reached <= result_.Level.After && !IsSkipped(); ++reached) {
    // Only the first bar starts at the old progress, the following ones at 0. From level 3 at 40
    // percent to level 5 it runs 40 to 100, then 0 to 100, and the fill after the loop starts at
    // 0.
    co_yield FillBar(*progress, std::exchange(from, 0.0f), 100, Easing::easeInOutExpo);
    level->SetString(NumberText(reached));
    level->y = 25;
    MoveTo(0, 0, 0.3f, level.get(), 0, true);
    FadeIn(level.get(), 0.1f);
  }
  co_yield Unskipped(0.1f);
  // With no level gained, from still holds the old progress, so the bar goes on from there.
  if (next->visible && !IsSkipped()) co_yield FillBar(*progress, from, result_.EXPProgress.After, Easing::linear);
  co_yield Unskipped(1.5f);
  co_yield EndNotice();
}

Steps PowerUpAnimationView::FillBar(MovieClip& progress, float fromPercent, float toPercent, Easing easing) {
  AudioManager::PlayAudioEvent(SE::POWERUP_LEVEL_UP_PROGRESS);
  // This bar jumps to the goal at once, and the other grows towards it.
  PartOf(progress, "expBar_mc")->scaleX = toPercent / 100;
  // The time follows the distance, so 25 to 75 percent takes 0.3 seconds. The lower limit keeps
  // the division by time below valid when there is nothing to fill.
  const float time = std::max((toPercent - fromPercent) / 100 * FULL_BAR_TIME, 0.01f);
  return Unskipped(time, [=, bar = PartOf(progress, "bar_mc")](float elapsed) {
    bar->scaleX = EaseType::GetEasing(easing)(fromPercent, toPercent, elapsed / time) / 100;
  });
}

Steps PowerUpAnimationView::ShowLevelUpSkill(ImmutableBeforeAfterModel<int> level, bool isCombo) {
  // A skill that has not risen gets no notice and costs no time, so Play can call this for both.
  if (level.After <= level.Before) co_return;
  MovieClip& notice = BeginNotice("PowerUpViewLevelUpSkill");
  const auto title = PartOf(notice, "title_mc"), levels = PartOf(notice, "beforeAfter_mc");
  // Frame 1 is the title for the primary skill, frame 2 for the secondary one, which Play passes
  // as isCombo.
  title->gotoAndStop(1 + isCombo);
  AddDestroyableItem(AddGrowthNumber(*PartOf(*levels, "before_mc"), NumberStyle::RED164, NumberText(level.Before)));
  AddDestroyableItem(AddGrowthNumber(*PartOf(*levels, "after_mc"), NumberStyle::RED164, NumberText(level.After)));
  AudioManager::PlayAudioEvent(SE::POWERUP_SKILL_UP_TITLE);
  // Brings a part down from five times its size; the levels follow the title by 0.25 seconds.
  const auto stamp = [this](MovieClip& part, float delay) {
    Scale(part, 5);
    FadeIn(&part, 0.1f, delay);
    ScaleTo(part, 1, 0.25f, delay, false, "easeOutExpo");
  };
  stamp(*title, 0);
  stamp(*levels, 0.25f);
  co_yield Unskipped(1.8f);
  co_yield EndNotice();
}

void PowerUpAnimationView::Destroy() {
  // A show may be stopped in any scene, so whatever could still be up is taken down before the
  // base class ends the rest.
  RemoveMaterials();
  RemoveClip(magicSquare_);
  RemoveClip(notice_);
  GrowthShow::Destroy();
}

}  // namespace game
