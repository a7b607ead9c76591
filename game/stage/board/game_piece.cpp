/*
 * Keeps one disc in step with the card on it: the side it shows, its thumbnail, skill icon, avoid
 * mark and flare. RegisterChara puts a card on and RemoveChara takes it off; pictures and icons
 * that arrive late are checked against CardUqId and iconEnds_ before they are used. isSecret_ and
 * isTrapPiece_ decide whether the picture and the icon may be seen, so they are set before the
 * icon is switched. Reset empties the piece for its next use, and whether a long press works is
 * one switch for the whole stage.
 */
#include "game/stage/board/game_piece.h"

#include <cmath>

#include "game/base/view/camera_points.h"
#include "game/base/waiting/tween.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/board/thumbnails.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/board_marks.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/talk.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/combo_hints.h"
#include "game/ui/widgets/input/event_system_3d.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {

namespace {

using Piece = Handle<GamePiece>;
using Resource = BattleEmbededResource;

// ShowFrare freezes the flare here, and HideFrare plays it on from this point.
constexpr float FLARE_PEAK = 0.5f;  // seconds
// ShowAvoidEffect sinks from 0.5 to this height, so that it ends where the lasting mark appears.
constexpr float AVOID_MARK_HEIGHT = 0.121f;

struct Interaction {
  bool isOn = false;
};

void PlayAboveScreen(PoolId poolId, const Vector3& place, float seconds) {
  SceneObjectPool& pool = BattleObjectPool::Get(poolId);
  SceneObject* effect = pool.New();
  if (!effect) return;
  OverlayParticlesCamera::AddSceneObject(*effect, EngineUtils::WorldToScreen(place));
  BattleParticleUtils::PlayParticle(*effect, false);
  ReturnToPool::After(seconds, *effect, pool);
}

MeshRenderer& CreateAvoidMark(SceneObject& piece, Resource picture, float height) {
  SceneObject& mark = BattleEmbededResourceLoader::Instantiate(Resource::AvoidMark);
  BattleParticleUtils::PlaceUnder(mark, piece, {0, height, 0}, {2, 2, 2});
  mark.transform.SetLocalEuler({90, 0, 0});
  mark.layer = StageLayer::MARKS;
  auto& renderer = mark.GetOrAddComponent<MeshRenderer>();
  renderer.OwnMaterial().SetMainTexture(BattleEmbededResourceLoader::LoadTexture(picture));
  return renderer;
}

// Plays it on until that time. A flare that does not run, such as that of a piece which is switched off, is there.
Routine2Ptr PlayFlareUntil(Handle<ParticleSystem> flare, float seconds) {
  const auto play = [flare] {
    if (flare) flare->Play();
  };
  // The first three tests keep the wait from hanging: a flare that is gone, switched off or
  // stopped would not reach the time.
  const auto isOnItsWay = [=] {
    return flare && flare->Object().ActiveInHierarchy() && flare->IsPlaying() && flare->Time() < seconds;
  };
  return Routine2::Serial(Routine2::Func(play), WaitWhile("a piece's flare", isOnItsWay));
}

}  // namespace

void GamePiece::OnCreate() {
  pressed_ = Object().GetOrAddComponent<KWButton3D>().onPress.Subscribe([this] { OnLongPress(); });
}

ParticleSystem& GamePiece::Piece_flare() const {
  return *Object().Find("Piece_flare")->GetComponent<ParticleSystem>();
}

void GamePiece::Reset() {
  // Comes first because it may put the picture of a secret piece back, for which it needs
  // thumbTx_.
  RemoveCharaForBounce();
  AssetId.clear();
  VoiceId.clear();
  region_ = game::Region::UNKNOWN;
  thumbTx_ = nullptr;
  Object().SetActive(false);
  Body().SetActive(true);
  Icon().SetActive(true);
  HideFrareImmidiate();
}

void GamePiece::ReturnToPool() {
  BattleObjectPool::PiecePool().Return(this);
}

// --- The side

void GamePiece::SetRegion(game::Region region) {
  if (region == game::Region::UNKNOWN) return;
  region_ = region;
  SetBlackOrWhiteByRegion();
  Object().SetActive(true);
}

void GamePiece::SetBlackOrWhiteByRegion() {
  // Takes back the turn that Flip gives the whole piece; the side itself is the body's roll, 0 for
  // black and -180 for white.
  GetTransform().SetLocalRotation({});
  if (region_ == game::Region::BLACK || region_ == game::Region::WHITE)
    Body().transform.SetLocalEuler({0, 0, region_ == game::Region::WHITE ? -180.0f : 0});
}

void GamePiece::Flip(game::Region region, const Vector3& direction) {
  RemoveChara();
  // region_ is still the old side here, so the motion starts from the old face.
  SetBlackOrWhiteByRegion();
  // Turns the whole piece to suit the direction of the flip: (1, 0, 0) gives 0 degrees, (0, 0, 1)
  // gives atan2(-1, 0), which is -90.
  GetTransform().SetLocalEuler({0, std::atan2(-direction.z, direction.x) * 57.29578f, 0});
  const auto land = [self = Piece(this)] {
    if (self) self->SetBlackOrWhiteByRegion();
  };
  StartStageRoutine(Routine2::Serial(GamePieceBehaviour::Flip(*this), Routine2::Func(land)));
  // Region() answers with the new side while the disc is still turning, and land reads it when the
  // motion is over.
  region_ = region;
}

// --- The character

template <class Kind>
Kind& GamePiece::RequireThumb() {
  // A thumbnail of the right kind is kept. Another is destroyed, which also clears thumbTx_, so
  // callers store the picture after this call.
  if (auto* thumb = dynamic_cast<Kind*>(thumb_.Get())) return *thumb;
  DisposeCharaThumb();
  Kind& thumb = BattleEmbededResourceLoader::Instantiate(Resource::CharaThumb, &Object()).AddComponent<Kind>();
  thumb_ = &thumb;
  return thumb;
}

void GamePiece::Adopt(const Character& character) {
  CardUqId = character.cardUqId;
  Tribe = character.tribe;
  AssetId = character.assetId;
  VoiceId = character.voiceId;
  HasRichVoice = character.hasRichVoice;
  hasChara_ = true;
}

Routine2Ptr GamePiece::RegisterChara(Character character) {
  return Routine2::Lazy([self = Piece(this), character = std::move(character)] {
    if (!self) return Routine2::Empty();
    // LoadPicture uses thumb_ without a test in first-play mode, so the thumbnail has to exist by
    // then, and CardUqId has to be set for its later comparison.
    self->RequireThumb<GamePieceThumbnail>().Initialize(character.cardUqId);
    self->Adopt(character);
    const SkillBadgeRegistry& badges = BattleBadges();
    const SkillAdjustType badge = badges.GetSkillBadgeType(badges.UqIdToCardId(character.cardUqId).second, false);
    // The icon is built after the picture, but both routines are made now, so iconEnds_ is noted
    // now: if the character is removed during the load, its icon is refused.
    return Routine2::Serial(self->LoadPicture(character),
                            self->BuildSkillIcon(character.skillID, character.skillLv, badge, character.isFrozen));
  });
}

Routine2Ptr GamePiece::LoadPicture(const Character& character) {
  if (CurrentScene().IsGameModeFirstPlay()) {
    thumb_->Unhide();
    return Routine2::Empty();
  }
  const auto load = AssetBundleUtils::LoadChara(character.assetId, "Piece", true);
  return Routine2::Serial(load, Routine2::Func([self = Piece(this), load, character] {
                            const auto picture = load->GetAsset<Texture>();
                            // During the load the piece may have lost this card or taken another;
                            // a late picture is then dropped.
                            if (!self || !self->hasChara_ || !self->thumb_ || self->CardUqId != character.cardUqId)
                              return;
                            self->thumbTx_ = picture;
                            if (character.isSecret) self->SetIsSecret(true);
                            if (character.isFrozen) self->thumb_->SetIce();
                            self->thumb_->Unhide();
                          }));
}

Routine2Ptr GamePiece::RegisterChara(Character character, std::shared_ptr<Material> material, std::string cardId) {
  return Routine2::Lazy([=, self = Piece(this)] {
    if (!self) return Routine2::Empty();
    auto& thumb = self->RequireThumb<SummonThumbnail>();
    self->Adopt(character);
    self->GeneratedDetailId = cardId;
    self->thumbTx_ = material ? material->MainTexture() : nullptr;
    thumb.Initialize(material);
    self->SetIsSecret(character.isSecret);
    if (character.isFrozen) thumb.SetIce();
    const SkillAdjustType badge = BattleBadges().GetSkillBadgeType(cardId, false);
    return self->BuildSkillIcon(character.skillID, character.skillLv, badge, character.isFrozen);
  });
}

void GamePiece::RemoveChara() {
  SetIsSecret(false);  // while its cell of the atlas is still known
  if (thumb_) thumb_->Reset();
  isTrapPiece_ = hasChara_ = isPrevent_ = false;
  HideAvoidMark();
  DestroySkillIcon();
  // SetIsSecret above may hand Tribe to the thumbnail, so it is cleared after that.
  Tribe = game::Tribe::UNKNOWN;
}

void GamePiece::RemoveCharaForBounce() {
  RemoveChara();
  RemoveCard();
  RemoveVoice();
}

// --- Its picture

void GamePiece::SyncAtlasToThumb() {
  if (thumb_) thumb_->Sync(true);
}

Routine2Ptr GamePiece::GoneCharaThumb() {
  const auto hide = [self = Piece(this)] {
    if (self && self->thumb_) self->thumb_->Hide();
  };
  return Routine2::Serial(Routine2::Func(hide), Routine2::WaitOneFrame());
}

Routine2Ptr GamePiece::BackCharaThumb(SubstanceMode mode) {
  return Routine2::Lazy(
      [self = Piece(this), mode] { return self && self->thumb_ ? self->thumb_->Back(mode) : Routine2::Empty(); });
}

void GamePiece::DisposeCharaThumb() {
  if (const auto thumb = std::exchange(thumb_, nullptr)) thumb->Destroy();
  thumbTx_ = nullptr;
}

void GamePiece::SetIsSecret(bool isSecret) {
  if (std::exchange(isSecret_, isSecret) == isSecret || !thumb_) return;
  if (isSecret)
    thumb_->SetTexture(BattleEmbededResourceLoader::LoadTexture(Resource::question), game::Tribe::UNKNOWN);
  else
    thumb_->SetTexture(thumbTx_, Tribe);
}

void GamePiece::SetTrapStatus(bool isTrap, bool comboIconVisiblity) {
  isTrapPiece_ = isTrap;
  // Comes before the icon is switched, since ActivateSkillIcon refuses a secret piece. With both
  // arguments true the picture stays, yet the skill icon goes off.
  SetIsSecret(isTrap && !comboIconVisiblity);
  if (comboIcon_) comboIcon_->IsTrap = isTrap;
  isTrap ? DeActivateSkillIcon() : ActivateSkillIcon();
}

void GamePiece::SetIce() {
  if (thumb_) thumb_->SetIce();
  if (comboIcon_) comboIcon_->SetIce();
}

void GamePiece::RemoveIce() {
  if (thumb_) thumb_->RemoveIce();
  if (comboIcon_) comboIcon_->RemoveIce();
}

// --- Its skill icon

Routine2Ptr GamePiece::BuildSkillIcon(std::string skillID, int lv, SkillAdjustType badgeType, bool isFrozen) {
  // An icon may arrive too late. If it was ordered at count 2 and DestroySkillIcon has since made
  // it 3, it goes back to the pool; so does a second icon when the piece already has one.
  const auto show = [=, self = Piece(this), ends = iconEnds_](BoardComboIconView& icon) {
    const bool isWanted = self && self->iconEnds_ == ends && (!self->comboIcon_ || self->ComboIcon() == &icon);
    if (!isWanted) return BattleObjectPool::Get(PoolId::ComboIconPool).Return(&icon.Object());
    self->comboIcon_ = &icon;
    // The piece may have become a trap before this icon came, when SetTrapStatus had no icon to
    // mark.
    if (self->isTrapPiece_) icon.IsTrap = true;
    StartStageRoutine(icon.SetSkill(SkillIconAssetData(skillID), lv, badgeType, isFrozen));
  };
  return Routine2::Lazy([=, self = Piece(this)] {
    const SkillType type = CommonDefinition::SkillIdToSkillType(skillID);
    if (!self) return Routine2::Empty();
    if (type == SkillType::UNKNOWN || type == SkillType::DEBUFF) {
      // These types show no icon: the present one is reset but stays with the piece for the next
      // skill.
      if (self->comboIcon_) self->comboIcon_->Reset();
    } else if (self->comboIcon_) {
      show(*self->comboIcon_);
    } else {
      return BoardComboIconView::Create(self->Icon(), show);
    }
    return Routine2::Empty();
  });
}

void GamePiece::ActivateSkillIcon() {
  if (comboIcon_ && !isSecret_ && !isTrapPiece_) comboIcon_->IsAllowedVisible = true;
}

void GamePiece::DeActivateSkillIcon() {
  if (comboIcon_) comboIcon_->IsAllowedVisible = false;
}

void GamePiece::ShowSkillIcon() {
  ActivateSkillIcon();
  if (comboIcon_) comboIcon_->ShowImmediately();
}

void GamePiece::StartBlinkSkillIcon() {
  if (comboIcon_) comboIcon_->IsBlink = true;
}

void GamePiece::StopBlinkSkillIcon() {
  if (comboIcon_) comboIcon_->IsBlink = false;
}

void GamePiece::DestroySkillIcon() {
  // Counted up even without an icon, because one may still be on its way and must be refused when
  // it comes.
  ++iconEnds_;
  if (!comboIcon_) return;
  // Blinking, visibility and ice are taken off before the pool gets the icon, or the next piece
  // could inherit them.
  StopBlinkSkillIcon();
  DeActivateSkillIcon();
  comboIcon_->RemoveIce();
  BattleObjectPool::Get(PoolId::ComboIconPool).Return(&std::exchange(comboIcon_, nullptr)->Object());
}

// --- The mark of a prevented skill

void GamePiece::ShowAvoidMark() {
  // Made at the first need and then kept: HideAvoidMark just switches it off, also when the piece
  // is reset.
  if (!avoidMark_) avoidMark_ = &CreateAvoidMark(Object(), Resource::void_mini, AVOID_MARK_HEIGHT).Object();
  avoidMark_->SetActive(true);
}

void GamePiece::HideAvoidMark() {
  if (avoidMark_) avoidMark_->SetActive(false);
}

Routine2Ptr GamePiece::ShowAvoidEffect() {
  constexpr float SECONDS = 0.7f;
  const Handle<MeshRenderer> effect = &CreateAvoidMark(Object(), Resource::void_effect, 0.5f);
  // Destroyed by time and not by the tween, so it goes even if the routine is stopped; hence the
  // test in each update.
  effect->Object().Destroy(SECONDS);
  return Tween::Create(0, 1, SECONDS)
      ->OnUpdate([effect](float t) {
        if (!effect) return;
        effect->GetTransform().SetLocalPosition({0, EaseType::easeOutExpo(0.5f, AVOID_MARK_HEIGHT, t), 0});
        effect->OwnMaterial().SetFloat("_Transparent", EaseType::easeInOutExpo(1, 0, t));
      })
      ->ToRoutine();
}

Routine2Ptr GamePiece::Prevent() {
  // Set at the call, so a second one gets an empty routine until RemoveChara clears the flag.
  if (std::exchange(isPrevent_, true)) return Routine2::Empty();
  const Piece self = this;
  return Routine2::Serial(Routine2::Lazy([self] { return self ? self->ShowAvoidEffect() : Routine2::Empty(); }),
                          Routine2::Func([self] {
                            // The character may have left during the 0.7 seconds of the effect,
                            // and an empty piece gets no mark.
                            if (self && self->isPrevent_ && self->hasChara_) self->ShowAvoidMark();
                          }));
}

Routine2Ptr GamePiece::EternalPrevent() {
  return Routine2::Func([self = Piece(this)] {
    if (self && self->comboIcon_) self->comboIcon_->Seal();
  });
}

// --- Effects

void GamePiece::StopFlareTask() {
  if (const Routine2Ptr task = std::exchange(flarePlay_, nullptr)) task->Stop();
}

Routine2Ptr GamePiece::ShowFrare() {
  const Handle<ParticleSystem> flare = &Piece_flare();
  // The routine is kept because its pending pause has to be stopped once HideFrare plays the flare
  // on, or it would freeze it again.
  return flarePlay_ = Routine2::Serial(PlayFlareUntil(flare, FLARE_PEAK), Routine2::Func([flare] {
                                         if (flare) flare->Pause();
                                       }));
}

Routine2Ptr GamePiece::HideFrare() {
  return Routine2::Lazy([self = Piece(this)] {
    if (!self) return Routine2::Empty();
    self->StopFlareTask();
    if (self->Piece_flare().IsStopped()) return Routine2::Empty();
    return Routine2::Serial(PlayFlareUntil(&self->Piece_flare(), self->Piece_flare().duration), Routine2::Func([self] {
                              if (self) self->HideFrareImmidiate();
                            }));
  });
}

void GamePiece::HideFrareImmidiate() {
  StopFlareTask();
  ParticleSystem& flare = Piece_flare();
  flare.Stop();
  flare.Clear();
  // Without this the next ShowFrare could find the time already past the peak and pause at once.
  flare.SetTime(0);
}

void GamePiece::ShowSoulEffect(game::Region turnRegion, bool isPlayersTurn, int flipPower) {
  // The effect hangs on the cell, not the piece, so a piece without a parent shows none and
  // nothing is taken from the pool.
  SceneObject* cell = Object().Parent();
  SceneObject* effect = cell ? BattleObjectPool::Get(PoolId::SpiritualPowerBoardEffectPool).New() : nullptr;
  if (!effect) return;
  BattleParticleUtils::PlaceOnBoard(*effect, *cell);
  BattleParticleUtils::PlaceUnder(*effect, *cell, {0, 1.75f, 0}, Vector3::One() * 0.4f);
  if (const Camera* camera = Camera::Main()) effect->transform.LookAt(camera->GetTransform().Position());
  effect->SetActive(true);
  const Handle<SpiritualPowerBoardEffectView> view = &effect->GetOrAddComponent<SpiritualPowerBoardEffectView>();
  StartStageRoutine(Routine2::Then(0.3f, Routine2::Func([=] {
                                     if (view) view->Show(turnRegion, isPlayersTurn, flipPower);
                                   })));
}

void GamePiece::Win() {
  if (!AssetId.empty()) PlayAboveScreen(PoolId::WinPieceEffectPool, GetTransform().Position(), 3);
}

void GamePiece::Lose() {
  PlayAboveScreen(PoolId::LosePieceEffecPool, GetTransform().Position(), 2);
  // Hidden first, as SetIsSecret(false) then puts its true picture back.
  if (thumb_) thumb_->Hide();
  SetIsSecret(false);
  Body().SetActive(false);
  HideAvoidMark();
  DestroySkillIcon();
  if (auto* count = Clock().GetComponentInChildren<CountView>()) count->Remove();
}

// --- The long press

bool GamePiece::IsInteraction() {
  return StageState<Interaction>().isOn && !StampUIView::IsShow();
}

void GamePiece::SetIsInteraction(bool isInteraction) {
  StageState<Interaction>().isOn = isInteraction;
}

void GamePiece::OnLongPress() {
  // A secret piece does not answer, since its details would give the card away.
  if (!IsInteraction() || isSecret_ || !hasChara_ || CharaDetailView::IsShow() || BattleMenuView::IsShow()) return;
  const bool isGuided = CurrentScene().Mode == GameMode::HOW_TO_BATTLE || CurrentScene().IsGameModeFirstPlay();
  // In guided modes the hand keeps its selection; otherwise it is dropped first, even if locked,
  // and the cells are highlighted anew.
  if (BackstagePresentation* hand = isGuided ? nullptr : BackstagePresentation::PlayerBS()) {
    hand->UnSelectGameFigure();
    hand->UnSelectGameFigureEvenLocked();
    ComboablePresentation::HighlightPuttableCells();
    ComboablePresentation::StopBlinkInvokableOrderType();
  }
  // An id that starts with smn is replaced by the card id that the second RegisterChara stored.
  CharaDetailPresentation::Show(CardUqId.starts_with("smn") ? GeneratedDetailId : CardUqId, false);
}

}  // namespace game
