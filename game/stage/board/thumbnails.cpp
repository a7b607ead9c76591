/*
 * Shows card pictures on discs in two ways. GamePieceThumbnail keeps a patch of vertices and hands
 * it to the atlas in each late update while it is seen; SummonThumbnail has its own mesh and
 * redraws its material when something changes. Both need Initialize before use and Reset before
 * they take another card. Work that runs on over several frames checks that its thumbnail still
 * exists, and for summons also that no reset came between.
 */
#include "game/stage/board/thumbnails.h"

#include "engine/base/number_text.h"
#include "engine/bundles/resources.h"
#include "game/base/crash_report.h"
#include "game/base/waiting/tween.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

using PieceAtlas::Patch;
using PieceAtlas::VSIZE;

constexpr Vector3 INITIAL_LOCATION{0, 0.12f, 0}, INITIAL_SCALE{2, 2, 2};
constexpr float SIDE = 0.8f;  // of a picture, before the scales of thumbnail and piece
constexpr Color ICE_COLOR{0.6392157f, 1, 0.9843137f, 1};

// Vertices run in pairs, left then right, row after row: 0 is (0, 0), 1 is (1, 0), and 2 begins
// the next row at x 0. The same shares give both positions and texture coordinates, so the two
// must keep this order.
Vector2 ShareOf(std::size_t vertex) {
  return {static_cast<float>(vertex % 2), static_cast<float>(vertex / 2) / (VSIZE / 2 - 1)};
}

Patch RestingPatch() {
  Patch patch;
  // Flat and centred on the disc, so with SIDE 0.8 the edges lie at -0.4 and 0.4.
  for (std::size_t i = 0; i < VSIZE; ++i) patch[i] = Vector3{ShareOf(i).x - 0.5f, 0, ShareOf(i).y - 0.5f} * SIDE;
  return patch;
}

// The frames in which a picture lies down, by SubstanceMode.
struct BackAnimations {
  std::vector<Patch> frames[2];

  // Without the table both lists stay empty, and Back then goes straight to the resting patch.
  // Index 1 has to be the camera zoom, as Back picks the list by that comparison.
  BackAnimations() {
    const auto table = Resources::Load<JsonNode>("Jsons/substance_piece");
    if (!table) return;
    Read((*table)["WITHOUT_CAMERAZOOM_back"], frames[0]);
    Read((*table)["CAMERAZOOM_back"], frames[1]);
  }

  static void Read(const JsonNode& list, std::vector<Patch>& into) {
    for (const JsonNode& numbers : list.Items()) {
      // Each frame is a flat list of x, y and z for one vertex after another, so it must hold
      // three numbers per vertex.
      int next = 0;
      for (Vector3& vertex : into.emplace_back())
        for (float* part : {&vertex.x, &vertex.y, &vertex.z}) *part = ReadNumber<float>(numbers[next++].Value());
    }
  }
};

// The frames are taken by value because the coroutine runs on after its caller has returned.
Steps PlayFrames(std::vector<Patch> frames, std::function<void(const Patch&)> show) {
  for (const Patch& frame : frames) {
    show(frame);
    co_yield NEXT_FRAME;
  }
  show(RestingPatch());
}

}  // namespace

void IGamePieceThumbnail::PlaceOnDisc() {
  GetTransform().SetLocalPosition(INITIAL_LOCATION);
  GetTransform().SetLocalRotation({});
  GetTransform().SetLocalScale(INITIAL_SCALE);
  Object().layer = StageLayer::MARKS;
}

void IGamePieceThumbnail::Destroy() {
  // The reset comes first, as it takes the patch out of the atlas while the transform still
  // exists.
  Reset();
  Object().Destroy();
}

// --- Out of an atlas

void GamePieceThumbnail::Initialize(const std::string& charaUqId) {
  if (!charaUniqueId_.empty()) return;
  charaUniqueId_ = charaUqId;
  address_ = PieceAtlas::GetAddress(charaUqId);
  if (!address_.HasCell()) {
    // The missing cell is only reported; the set-up goes on.
    CrashReportHelper::LogException(
        std::out_of_range("IndexInAtlas's out of range: " + std::to_string(address_.AtlasCellIndex)));
  }
  PlaceOnDisc();
  Object().name = "Thumb_" + charaUqId;
  Hide();
}

void GamePieceThumbnail::Sync(bool isInit) {
  if (isInit) guide_ = RestingPatch();
  // A hidden one leaves the patch alone: another piece of the same card may be showing it.
  const bool isSeen = !charaUniqueId_.empty() && !isHidden_ && Object().ActiveInHierarchy();
  // Going from seen to unseen writes one empty patch; after that nothing is written until it is
  // seen again.
  if (std::exchange(isSeen_, isSeen) || isSeen)
    PieceAtlas::SyncVertices(address_, isSeen ? guide_ : Patch(), GetTransform());
}

void GamePieceThumbnail::Hide() {
  StopBack();
  isHidden_ = true;
  Sync(true);
}

void GamePieceThumbnail::Unhide() {
  StopBack();
  isHidden_ = false;
  Sync(true);
}

// Without this, frames of an earlier Back would replace the resting patch that Hide and Unhide
// set.
void GamePieceThumbnail::StopBack() {
  if (const Routine2Ptr task = std::exchange(animTask_, nullptr)) task->Stop();
}

void GamePieceThumbnail::Reset() {
  // The ice is removed by card id and the patch is cleared only if it was seen, so both steps must
  // come before the id is emptied. The empty id is what lets Initialize accept the next card.
  RemoveIce();
  Hide();
  charaUniqueId_.clear();
  isHidden_ = false;
}

Routine2Ptr GamePieceThumbnail::Back(SubstanceMode mode) {
  Unhide();
  const std::vector<Patch>& frames = StageState<BackAnimations>().frames[mode == SubstanceMode::CAMERAZOOM];
  const auto show = [self = Handle<GamePieceThumbnail>(this)](const Patch& frame) {
    if (self) self->guide_ = frame;
  };
  // The first frame is set at once, so the resting patch from Unhide does not flash up before the
  // routine starts. Frames only change the guide; the next Sync carries it to the atlas.
  if (!frames.empty()) show(frames.front());
  return animTask_ = Routine2::FromEnumerator(PlayFrames(frames, show));
}

void GamePieceThumbnail::SetTexture(std::shared_ptr<Texture> texture, Tribe tribe) {
  PieceAtlas::RedrawAtlasCell(charaUniqueId_, std::move(texture), tribe);
}

void GamePieceThumbnail::SetIce() {
  PieceAtlas::SetIce(charaUniqueId_);
}

void GamePieceThumbnail::RemoveIce() {
  PieceAtlas::RemoveIce(charaUniqueId_);
}

// --- With a material of its own

void SummonThumbnail::Initialize(std::shared_ptr<Material> material) {
  std::array<Vector2, VSIZE> uvs;
  for (std::size_t i = 0; i < VSIZE; ++i) uvs[i] = ShareOf(i);
  Shown().SetSharedMesh(std::make_shared<Mesh>());
  PieceAtlas::AddPatch(*Shown().SharedMesh(), RestingPatch(), uvs);
  picture_ = material ? material->MainTexture() : nullptr;
  PlaceOnDisc();
  Unhide();
  // Raising the counter silences a fade still running for the card before.
  const auto fade = [self = Handle<SummonThumbnail>(this), resets = ++resets_](float opacity) {
    if (!self || self->resets_ != resets) return;
    self->opacity_ = opacity;
    self->Redraw();
  };
  fade(0);
  Tween::Create(0, 1, 0.8f, 0, Easing::easeInOutExpo)->OnUpdate(fade)->Play();
}

void SummonThumbnail::Redraw() {
  Material& material = Shown().OwnMaterial();
  material.SetMainTexture(question_ ? question_ : picture_);
  material.SetShader(isIced_ ? "Custom/Ice" : "Custom/Summon");
  material.SetFloat("_Val", 1.35f);
  // Without a texture the alpha is 0, so no blank square is seen.
  material.SetColor("_Color", (isIced_ ? ICE_COLOR : Color()).WithAlpha(material.MainTexture() ? opacity_ : 0));
}

void SummonThumbnail::Reset() {
  // Ends the fade and any Back that is still waiting, which would otherwise show the thumbnail
  // again.
  ++resets_;
  picture_ = question_ = nullptr;
  RemoveIce();
  Hide();
}

Routine2Ptr SummonThumbnail::Back(SubstanceMode) {
  Hide();
  return Routine2::Then(0.3f, Routine2::Func([self = Handle<SummonThumbnail>(this), resets = resets_] {
                          if (self && self->resets_ == resets) self->Unhide();
                        }));
}

void SummonThumbnail::SetTexture(std::shared_ptr<Texture> texture, Tribe) {
  // Only a texture with this name covers the picture. Any other, or null, takes the cover away and
  // is not shown itself.
  question_ = texture && texture->Name() == "question" ? std::move(texture) : nullptr;
  Redraw();
}

void SummonThumbnail::SetIce() {
  isIced_ = true;
  Redraw();
}

void SummonThumbnail::RemoveIce() {
  isIced_ = false;
  Redraw();
}

}  // namespace game
