/*
 * Plays an evolution in two scenes that a tap can cut short. First the needed items and cards
 * appear on a ring around the old figure, circle in place and fall into its centre, ending in a
 * column of light and a flash. Then the new figure, its rarity and an animated title appear. Play
 * fixes the order, and PoseItems computes the whole flight from the elapsed time alone, so it does
 * not depend on the frame rate.
 */
#include "game/ui/cards/growth/evolution_animation.h"

#include "engine/base/easing.h"
#include "engine/base/number_text.h"
#include "game/base/view/camera_points.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/thumbnails/item_thumbnails.h"
#include "game/ui/thumbnails/particle_factory.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr float ITEM_GAP = 0.1f;

// A need is either an evolution item or a card; the card is used only when there is no item.
std::shared_ptr<AppDisplayObjectContainer> BareThumbnailOf(const EvolutionNeedItemModel& need) {
  if (!need.EvoItem) return FlyingThumbnail::PieceOf(need.Card);
  const auto item = std::make_shared<EvolutionItemThumbnailSwf>(false);
  item->Update(*need.EvoItem, true);
  return item;
}

// Builds the symbol name from kind and rarity: a COMBAT evolution to S_plus gives
// "EvolutionAnimationViewTitle_Combat_S".
std::string EvolutionTitleSymbol(EvolutionType type, RarityType rarity) {
  std::string symbol = "EvolutionAnimationViewTitle";
  if (type == EvolutionType::COMBAT) symbol += "_Combat";
  if (type == EvolutionType::HYPER) symbol += "_Hyper";
  return rarity == RarityType::S_plus ? symbol + "_S" : symbol;
}

}  // namespace

EvolutionAnimationView::EvolutionAnimationView(EvolutionType type, EvolutionCardModel::NeedItems needItems,
                                               const EvolutionResultModel& result, const GrowthLayers& layers)
    : GrowthShow(layers),
      type_(type),
      needItems_(std::move(needItems)),
      before_(result.BeforeCard),
      after_(result.EvolutionCard) {}

Steps EvolutionAnimationView::Play() {
  ShowFloor(layers_.back2D, 0.2f);
  co_yield WaitForSeconds(0.13f);
  ZoomOutCharacter(layers_.back2D, before_->AssetId, 0.3f, 0);
  co_yield WaitForSeconds(0.1f);
  co_yield ShowItems();
  ShowAfterCard();
  // Forgets a tap that cut the items short, which would otherwise end the result scene at once
  // too.
  BeginScene();
  co_yield Unskipped(4);
}

Steps EvolutionAnimationView::ShowItems() {
  BeginScene();
  AudioManager::PlayAudioEvent(SE::EVO_IN_ITEMS);
  for (const auto& need : needItems_)
    flying_.push_back(Asset()->AddChild(std::make_shared<FlyingThumbnail>(BareThumbnailOf(*need), 0.7f)));
  // The last item reaches the centre 0.3 seconds before this. With five items it starts at 0.8,
  // arrives at 2.45, and the flash comes at 2.75. Even without items this lies past 2.2, so an
  // unskipped flight does reach the column of light.
  const float flashAt = static_cast<float>(flying_.size()) * ITEM_GAP + 2.25f;
  // The flag lives inside the lambda, so the light is made once although the pose is applied on
  // many frames.
  const Pose flight = [this, hasLight = false](float elapsed) mutable {
    PoseItems(elapsed);
    if (elapsed >= 2.2f && !std::exchange(hasLight, true)) ShowColumnOfLight();
  };
  co_yield Unskipped(flashAt, flight);
  // After a tap the flash and the jingle are left out and the new card follows directly.
  if (IsSkipped()) co_return;
  ShowBrightnessLight(1200, 0.75f, 0.65f);
  co_yield Unskipped(1.75f);
  if (!IsSkipped()) AudioManager::PlayAudioEvent(Jingle::EVO_SUCCESS);
}

void EvolutionAnimationView::PoseItems(float elapsed) {
  const Vector2 centre{LayoutUtils::STAGE_W * 0.5f, LayoutUtils::STAGE_H * 0.55f};
  const auto count = static_cast<float>(flying_.size());
  // Three items stand at -135, -15 and 105 degrees, four at the corners of a square, so their
  // widest points differ. Where the width decides, three reach about 0.82 of the half width and
  // four reach 0.8.
  const float radius = flying_.size() == 3 ? std::min(centre.x * 0.85f, centre.y * 0.46f)
                                           : std::min(centre.x * 1.1314f, centre.y * 0.53f);
  for (std::size_t i = 0; i < flying_.size(); ++i) {
    const auto place = static_cast<float>(i);
    const float begin = place * ITEM_GAP + 0.4f;
    // Later items start later still, so none of them can be due.
    if (elapsed < begin) break;
    const float far = EaseType::easeOutExpo(1, 0, Share(elapsed, begin, 0.5f));
    // The distance falls from 2 to 1 as the item fades in, rests there, then drops to 0. Item 2
    // starts at 0.6, is on the ring by 1.1, and falls from 1.6 to 2.25.
    const float distance = (1 + far) * EaseType::easeInExpo(1, 0, Share(elapsed, begin + 1, 0.65f));
    FlyingThumbnail& item = *flying_[i];
    item.alpha = 1 - far;
    item.Orbit(centre, radius * distance, place * 360 / count - 135, 1.8f * distance);
    // Neighbours sway in opposite directions at different speeds: the first three turn at 3, -3.67
    // and 4 radians a second. The sway moves the inner asset, so it leaves the place set by Orbit
    // alone.
    const float wobble = elapsed * (i % 2 == 0 ? 3 + place / 2 : -4 + place / 3);
    item.Asset()->x = 10 * std::cos(wobble), item.Asset()->y = 10 * std::sin(wobble);
    item.DragParticles(layers_.back3D, [&](const Vector3& at) {
      // A need met by a card has no item, so its particles take the type OTHER.
      const auto& material = needItems_[i]->EvoItem;
      return &ParticleFactory::CreateEvolutionItem(material ? material->Type : EvolutionItemType::OTHER, at,
                                                   layers_.BackLayer());
    });
  }
}

void EvolutionAnimationView::ShowColumnOfLight() {
  AudioManager::PlayAudioEvent(SE::EVO_OUT_ITEMS);
  SceneObject& light = ParticleFactory::CreateEvolutionBefore(layers_.FrontLayer());
  // The floor's place is a point on a stage and has to be turned into the world of the particle
  // camera.
  light.transform.SetPosition(EngineUtils::ScreenToWorld({floor_->x, floor_->y}, &layers_.front3D));
  SetEffect(&light);
}

void EvolutionAnimationView::RemoveItems() {
  // The list is emptied as it is read, so a second call from Destroy finds nothing to end.
  for (auto& item : std::exchange(flying_, {})) EndView(item);
}

void EvolutionAnimationView::ShowAfterCard() {
  // After a tap the items may still be in mid-flight, so they go before the new figure comes.
  RemoveItems();
  SetEffect(&ParticleFactory::CreateEvolutionResult(layers_.FrontLayer(), layers_.BackLayer()));
  RemoveCharacter();
  ZoomInCharacter(*Asset(), after_->AssetId, 0.55f, 0);
  ShowRarity(after_->RarityType(), 0.2f, 0.6f);

  const auto title =
      AddCaption(SymbolOrBlank(LinkageSWF::CARD_EVOLVE, EvolutionTitleSymbol(type_, after_->RarityType())), 0.18f);
  FadeIn(title.get(), 0.2f);
  for (int i = 1; i <= 4; ++i) {
    const auto letter = PartOf(*title, "c_" + NumberText(i) + "_mc");
    // The letter's place in the artwork is noted before it is moved away, since the tween has to
    // bring it back there. The letters start at 0.2, 0.3, 0.4 and 0.5 seconds, so the last one is
    // home at 0.8.
    const TweenValues home{.x = letter->x, .y = letter->y, .scaleX = 1, .scaleY = 1, .alpha = 1};
    letter->x = letter->alpha = 0;
    letter->y += 40;
    Scale(*letter, 4);
    AddTween(*letter, home, 0.3f, static_cast<float>(i) * 0.1f + 0.1f);
  }
}

void EvolutionAnimationView::Destroy() {
  RemoveItems();
  GrowthShow::Destroy();
}

}  // namespace game
