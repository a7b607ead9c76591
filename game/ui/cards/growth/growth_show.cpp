/*
 * Supplies the tap handling, timed steps and flying thumbnails on which the growth animations are
 * built. An invisible touch area over the view records a tap, and Unskipped turns that into an
 * early end of the current scene. The flag stays set until BeginScene clears it, so one tap also
 * ends the later Unskipped waits of the same scene.
 */
#include "game/ui/cards/growth/growth_show.h"

#include <numbers>

#include "engine/run/time.h"
#include "game/base/view/camera_points.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

GrowthShow::GrowthShow(const GrowthLayers& layers) : AbstractCharacterDisplay(nullptr), layers_(layers) {
  const auto touchArea = AddChild(std::make_shared<BackgroundView>(0.0f));
  AddDestroyableItem(std::make_shared<UIButtonSwf>(*touchArea, [this](UIButtonSwf&) { isSkipped_ = true; }));
}

Steps GrowthShow::Unskipped(float time, Pose pose) {
  for (float elapsed = 0; elapsed < time && !isSkipped_; elapsed += GameTime().DeltaTime()) {
    if (pose) pose(elapsed);
    co_yield NEXT_FRAME;
  }
  // The last frame rarely falls exactly on the end, so the final pose is applied once more at the
  // full time. After a tap it is left out, and things stay where they were.
  if (pose && !isSkipped_) pose(time);
}

std::shared_ptr<MovieClip> GrowthShow::AddCaption(std::shared_ptr<MovieClip> caption, float height) {
  Scale(*caption, LayoutUtils::MIN_SCALE);
  return AddAt(*Asset(), std::move(caption), LayoutUtils::STAGE_W / 2, LayoutUtils::STAGE_H * height);
}

// The offset of -85 both ways centres a thumbnail 170 wide on the origin, so that scaling happens
// about its middle. It stays unseen until its owner raises alpha.
FlyingThumbnail::FlyingThumbnail(std::shared_ptr<AppDisplayObjectContainer> thumbnail, float scale)
    : AppDisplayObjectContainer(nullptr), thumbnail_(AddAt(*Asset(), std::move(thumbnail), -85, -85)) {
  Scale(*Asset(), LayoutUtils::MIN_SCALE * scale);
  alpha = 0;
}

std::shared_ptr<AppDisplayObjectContainer> FlyingThumbnail::PieceOf(MetaCard card) {
  const auto piece = CardThumbnailSwf::Create(nullptr, false, false);
  piece->Update(std::move(card), CardSort::GETTIME);
  piece->SetStatusHidden(true);
  return piece;
}

// At 0 degrees it stands to the right of the centre, and at -90 its y is the centre's less the
// radius.
void FlyingThumbnail::Orbit(Vector2 centre, float radius, float degrees, float scale) {
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  x = centre.x + radius * std::cos(angle);
  y = centre.y + radius * std::sin(angle);
  Scale(*this, scale);
}

void FlyingThumbnail::DragParticles(const Camera& camera, const std::function<SceneObject*(const Vector3&)>& create) {
  const Vector3 place = EngineUtils::ScreenToWorld({x, y}, &camera);
  // When create returns null nothing is moved, and the next call tries again.
  if (!particles_) particles_ = create(place);
  if (particles_) particles_->transform.SetLocalPosition(place);
}

void FlyingThumbnail::Destroy() {
  EndView(thumbnail_);
  // The particles are scene objects outside the display tree, so they are ended here by hand.
  if (particles_) particles_->Destroy();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
