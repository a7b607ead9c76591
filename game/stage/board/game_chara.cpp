/*
 * Runs the figure of a card: a textured plane that fades in and out, a particle system, fireballs
 * taken from a pool, and the lines of combos. Work that takes time is handed back as a Routine2
 * whose steps hold a Handle and test it when they run, since the figure may be gone by then. Show
 * and Hide share anim_, so starting one stops the other. PrepareShoot has to come before
 * ShowFireBall and Shoot, which address the fireballs by index. Reset ends the fade, gives the
 * fireballs back and makes pictures still loading count as stale.
 */
#include "game/stage/board/game_chara.h"

#include "engine/run/curve.h"
#include "engine/run/time.h"
#include "game/base/scene_objects.h"
#include "game/base/view/camera_points.h"
#include "game/base/waiting/tween.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/hud/board_marks.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/effect_components.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

using Figure = Handle<GameChara>;

constexpr int FIGURE_LAYER = 15;

// Shared by the combo lines that will be dismissed together.
struct ComboLines {
  // A line copies this pointer when it starts, so the lines of one batch watch the same flag;
  // Destroy_Lines then puts a new one in place for those that follow.
  std::shared_ptr<bool> areDone = std::make_shared<bool>(false);
};

float FadeCurve(float progress) {
  static const AnimationCurve curve{{{0, 0, 0, 4}, {0.5f, 1, 0, 0}}};
  return curve.At(progress);
}

// The flag is taken by value, because a reference could dangle while the coroutine is suspended
// between frames. A flag that is already set ends it without waiting a frame.
Steps WaitUnless(std::shared_ptr<bool> isDone, float seconds) {
  for (float elapsed = 0; !*isDone && elapsed < seconds; elapsed += GameTime().DeltaTime()) co_yield NEXT_FRAME;
}

SceneObject& CreateLinePart(BattleEmbededResource resource, float longestLife) {
  return EngineUtils::CreateParticle(BattleEmbededResourceLoader::Load(resource), StageLayer::WORLD, longestLife);
}

}  // namespace

void GameChara::OnCreate() {
  EngineUtils::SetLayer(Object(), FIGURE_LAYER);
}

void GameChara::OnLateUpdate() {
  if (const Camera* camera = followsCamera_ ? Camera::Main() : nullptr)
    GetTransform().LookAt(camera->GetTransform().Position() + Vector3{0, 3, 0});
}

ParticleSystem& GameChara::Particle() const {
  return *Object().Find("Particle")->GetComponent<ParticleSystem>();
}

Material& GameChara::Picture() const {
  return Plane().GetComponent<MeshRenderer>()->OwnMaterial();
}

void GameChara::Reset() {
  // Raised so that SetTex drops a picture still loading. The fade is stopped before ResetShader,
  // or its next update would write over the cleared values.
  ++resets_;
  StopAnim();
  ResetShader();
  followsCamera_ = ReqLayout = false;
  Revert_ActiveOnlyFireBall();
  SetPicture(nullptr);
  if (auto* synchronizer = Object().GetComponent<ParticleSynchronizer>()) synchronizer->RemoveFromObjectNow();
  ReturnFireBalls();
}

void GameChara::ReturnToPool() {
  BattleObjectPool::CharaPool().Return(this);
}

void GameChara::StopAnim() {
  if (const Routine2Ptr anim = std::exchange(anim_, nullptr)) anim->Stop();
}

void GameChara::ResetShader() {
  Fade(0, 0);
}

// Progress also sets the size: 0 gives 0.7, 0.5 gives 0.85 and 1 gives full size. Show keeps the
// opacity at 1 meanwhile; Hide lowers both together.
void GameChara::Fade(float progress, float opacity) {
  Picture().SetFloat("_Tm", progress);
  SetTransparent(opacity);
  Plane().transform.SetLocalScale(Vector3::One() * Lerp(0.7f, 1, progress));
}

// --- Its picture

void GameChara::SetPicture(std::shared_ptr<Texture> picture) {
  Plane().GetComponent<MeshRenderer>()->SetEnabled(picture != nullptr);
  Picture().SetMainTexture(std::move(picture));
}

Routine2Ptr GameChara::SetTex(std::string assetID) {
  // The count is taken at the call and compared after the load: ordered at 4, a picture that
  // arrives after a Reset finds 5 and is dropped.
  return Routine2::Lazy([self = Figure(this), assetID = std::move(assetID), resets = resets_] {
    const auto load = AssetBundleUtils::LoadChara(assetID, "512", true);
    return Routine2::Serial(load, Routine2::Func([=] {
                              auto picture = load->GetAsset<Texture>();
                              if (self && self->resets_ == resets) self->SetPicture(std::move(picture));
                            }));
  });
}

Routine2Ptr GameChara::SetTex(std::shared_ptr<Material> material) {
  return Routine2::Func([self = Figure(this), material = std::move(material)] {
    if (self) self->SetPicture(material ? material->MainTexture() : nullptr);
  });
}

void GameChara::SetTransparent(float opacity) {
  Picture().SetFloat("_Transparent", opacity);
}

void GameChara::ValidateRotation(SubstanceMode mode) {
  Plane().transform.SetLocalPosition({});
  // The flag makes OnLateUpdate turn the figure in each frame until Hide completes or Reset runs;
  // the other mode turns it once, here.
  if (mode == SubstanceMode::CAMERAZOOM)
    followsCamera_ = true;
  else if (const Camera* camera = Camera::Main())
    GetTransform().LookAt(camera->GetTransform().Position() - Vector3{0, 5, 0});
}

std::vector<ILayoutElement::Vertex> GameChara::Vertices3DTo2D() const {
  std::vector<Vertex> vertices;
  if (!Object().Parent()) return vertices;
  for (const Vector3& vertex : Plane().GetComponent<MeshRenderer>()->SharedMesh()->vertices) {
    // The plane's own transform is used, so the size that Fade has set is part of the outline.
    const Vector3 world = Plane().transform.ToWorld(vertex);
    vertices.push_back({world, EngineUtils::WorldToScreen(world)});
  }
  return vertices;
}

// --- Showing and hiding

Routine2Ptr GameChara::Show() {
  ReqLayout = true;
  Plane().SetActive(true);
  Object().SetActive(true);
  StopAnim();
  const auto fade = [self = Figure(this)](float progress) {
    if (self) self->Fade(FadeCurve(progress), 1);
  };
  return anim_ = Tween::Create(0, 1, 0.7f)->OnUpdate(fade)->ToRoutine();
}

Routine2Ptr GameChara::Hide(bool disableAfterHidding) {
  ReqLayout = false;
  StopAnim();
  const Figure self = this;
  const auto fade = [self](float value) {
    if (self) self->Fade(value, value);
  };
  const auto leave = [self, disableAfterHidding] {
    if (!self) return;
    self->followsCamera_ = false;
    self->Plane().SetActive(false);
    // The fireballs hang under this object and would vanish with it. Shoot empties a slot without
    // shortening the list, so the list counts as filled until ReturnFireBalls.
    if (disableAfterHidding || self->fireballs_.empty()) self->Object().SetActive(false);
  };
  return anim_ = Tween::Create(1, 0, 0.4f, 0, Easing::easeOutQuad)->OnUpdate(fade)->OnComplete(leave)->ToRoutine();
}

Routine2Ptr GameChara::ShowParticles() {
  return Routine2::Func([self = Figure(this)] {
    if (!self) return;
    ParticleSystem& particle = self->Particle();
    self->Object().SetActive(true);
    particle.Object().SetActive(true);
    particle.Stop();
    particle.Play();
  });
}

// --- Fireballs

void GameChara::PrepareShoot(int shootAmount) {
  ReturnFireBalls();
  for (int i = 0; i < shootAmount; ++i) {
    FireBall* fireball = BattleObjectPool::FBPool().New();
    // A pool with none left ends the loop early. With two got out of three, index 2 is out of
    // range, and FireBallAt answers null.
    if (!fireball) return;
    BattleParticleUtils::PlaceUnder(fireball->Object(), Object());
    EngineUtils::SetLayer(fireball->Object(), FIGURE_LAYER);
    fireballs_.emplace_back(fireball);
  }
}

// Those that were never shot.
void GameChara::ReturnFireBalls() {
  // The slots that Shoot emptied are skipped, as those fireballs return themselves and would
  // otherwise go back twice.
  for (const Handle<FireBall>& fireball : std::exchange(fireballs_, {}))
    if (fireball) BattleObjectPool::FBPool().Return(fireball.Get());
}

FireBall* GameChara::FireBallAt(int index) const {
  return index >= 0 && index < std::ssize(fireballs_) ? fireballs_[index].Get() : nullptr;
}

void GameChara::ShowFireBall(int index, bool withAnim) {
  if (FireBall* fireball = FireBallAt(index)) fireball->Show(withAnim);
}

Routine2Ptr GameChara::Shoot(int index, const Vector3& dest, bool withStar, bool isSecret) {
  const Figure self = this;
  const auto reveal = [=](bool isSeen) {
    return Routine2::Func([=] {
      if (self && isSecret) self->Object().SetActive(isSeen);
    });
  };
  const auto shoot = [=] {
    FireBall* fireball = self ? self->FireBallAt(index) : nullptr;
    if (!fireball) return Routine2::Empty();
    self->fireballs_[index] = nullptr;  // it goes back by itself
    return fireball->Shoot(dest, withStar);
  };
  // The fireball is looked up when its turn comes, not at the call. Without one the shot is empty,
  // yet a secret figure is still switched on and off again.
  return Routine2::Serial(reveal(true), Routine2::Lazy(shoot), reveal(false));
}

void GameChara::ActiveOnlyFireBall() {
  Object().SetActive(true);
  Plane().SetActive(false);
  Particle().Object().SetActive(false);
}

void GameChara::Revert_ActiveOnlyFireBall() {
  Object().SetActive(false);
  Plane().SetActive(true);
  Particle().Object().SetActive(true);
}

// --- Combo lines

Routine2Ptr GameChara::Line(SceneObject& partner, const Vector3& loc, const Quaternion& rot, float length,
                            bool isPlayersTurn) {
  return Routine2::Lazy([=, self = Figure(this), dest = ObjectRef(&partner)] {
    if (!self || !dest) return Routine2::Empty();
    const float lineTime = isPlayersTurn ? 3 : 2, fireTime = isPlayersTurn ? 1 : 0.5f;
    const std::shared_ptr<bool> isDone = StageState<ComboLines>().areDone;
    const ObjectRef line = &CreateLinePart(BattleEmbededResource::ComboLine, lineTime);
    // It may outlive the line by fireTime, to burn out: 3 + 1 = 4 seconds on the player's turn, 2
    // + 0.5 = 2.5 otherwise.
    const ObjectRef fire = &CreateLinePart(BattleEmbededResource::ComboLineFire, lineTime + fireTime);
    constexpr Vector3 RAISED{0, 0.5f, 0};
    const Vector3 from = self->GetTransform().Position() + RAISED, to = dest->transform.Position() + RAISED;
    for (LineRenderer* renderer : line->GetComponentsInChildren<LineRenderer>()) renderer->positions = {from, to};
    fire->transform.SetPosition(loc + Vector3::Up());
    fire->transform.SetLocalRotation(rot);
    for (ParticleSystem* system : fire->GetComponentsInChildren<ParticleSystem>()) system->boxSize.z = length;
    // A line that ran its time leaves the fire fireTime seconds to burn out; a dismissed one takes
    // the fire with it at once, without a wait.
    const auto endLine = [=] {
      if (line) line->Destroy();
      if (auto* system = fire ? fire->GetComponent<ParticleSystem>() : nullptr) system->Stop();
      if (fire && *isDone) fire->Destroy();
      return *isDone ? Routine2::Empty() : Routine2::Wait(fireTime);
    };
    return Routine2::Serial(WaitUnless(isDone, lineTime), Routine2::Lazy(endLine));
  });
}

Routine2Ptr GameChara::Destroy_Lines() {
  // The new flag is put in at the call, the old one set when the routine runs, so a line that
  // starts in between lives on.
  return Routine2::Func([areDone = std::exchange(StageState<ComboLines>(), {}).areDone] { *areDone = true; });
}

}  // namespace game
