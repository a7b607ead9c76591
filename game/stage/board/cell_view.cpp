/*
 * Shows one square of the board and borrows what it needs for that: markers, flames, element
 * effects and counts come from pools and go back there, while the marks of special cells are made
 * and destroyed. Initialize starts with Reset, so a cell that was used before begins bare. Each
 * kind of display keeps its state beside its handle, and the state tells which pool the object
 * belongs to. Changes of flames and elements are routines that act only when they run, and by then
 * the cell may be gone, so they hold it by a handle and check that first.
 */
#include "game/stage/board/cell_view.h"

#include "engine/canvas/animator.h"
#include "game/battle/board/cell.h"
#include "game/battle/states/elemental_zone.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/effect_components.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/special_cells.h"

namespace game {
namespace {

using BattleParticleUtils::PlaceUnder;
using Cell = Handle<GameBoardCellView>;

// These are indices into walls_, in the order that HeatRateSelf and HeatRateEnemy read it.
enum Side { SELF, ENEMY };

ObjectPool<FireWallView>& WallPool(int side) {
  return side == SELF ? BattleObjectPool::FireWallBluePool() : BattleObjectPool::FireWallRedPool();
}

// The marker resources must stand in the same order as CellHighlight, starting with FLAT. FLAT is
// 1 and gives first + 0, BLINK_RED is 4 and gives first + 3. UNKNOWN would land before the first
// one, so callers keep it out.
SceneObjectPool& MarkerPool(CellHighlight highlight) {
  const int first = static_cast<int>(BattleEmbededResource::puttableCell_slight);
  return BattleObjectPool::MarkerPool(static_cast<BattleEmbededResource>(first + static_cast<int>(highlight) - 1));
}

struct ElementLook {
  ElementalZoneType type;
  PoolId pool;
  const char* outro;
};

const ElementLook& LookOf(ElementalZoneType type) {
  // The table is static because a reference to one of its rows is returned.
  static constexpr ElementLook LOOKS[] = {
      {ElementalZoneType::Ao, PoolId::ElementAoPool, "ELEMENT_AO_FX_OUTRO"},
      {ElementalZoneType::Aka, PoolId::ElementAkaPool, "ELEMENT_AKA_FX_OUTRO"},
      {ElementalZoneType::Midori, PoolId::ElementMidoriPool, "ELEMENT_MIDORI_FX_OUTRO"}};
  const auto found = std::ranges::find(LOOKS, type, &ElementLook::type);
  if (found == std::end(LOOKS)) throw std::invalid_argument("A cell cannot show this element.");
  return *found;
}

void DestroyMark(ObjectRef& mark) {
  if (const ObjectRef old = std::exchange(mark, nullptr)) old->DestroyNow();
}

}  // namespace

// --- Fire walls

void FireWallView::ShowEffect(SceneObject& target) {
  PlaceUnder(Object(), target);
  BattleParticleUtils::PlayParticle(Object(), 3, true);
}

void FireWallView::ChangeHeatRate(HeatRate heatRate, bool resume) {
  auto* animator = Object().GetComponent<Animator>();
  if (!animator) return;
  animator->SetInteger("HeatRate", static_cast<int>(heatRate));
  animator->SetBool("Update", true);
  // A resumed wall is already burning, so its intro is left out.
  animator->SetBool("Intro", !resume);
}

void FireWallView::ChangeFireWallEffect(bool zoomIn) {
  if (auto* zoomSwitch = Object().GetComponent<AnimatorBoolSwitch>()) zoomSwitch->SetFirewallEffectState(zoomIn);
}

// --- The cell

void GameBoardCellView::Initialize(const std::string& name, const SpecialCell& special, Region owner, bool isCorner) {
  Reset();
  Object().name += name;
  if (special.HasEffect()) SetSpecialCellType(special);
  // Reset has left the owner at BOTH, and an UNKNOWN owner keeps it so.
  if (owner != Region::UNKNOWN) SetSpecialCellOwner(owner);
  IsCorner = isCorner;
  Object().SetActive(true);
}

void GameBoardCellView::Reset() {
  RemoveChara();
  // RemoveChara may have kept the count, as DestroyClockView spares one with ice. Whatever is left
  // goes back here.
  if (count_) CountView::ReturnView(std::exchange(count_, nullptr).Get());
  Object().SetActive(false);
  RemoveTribeAndSpecialCellType();
  IsCorner = false;
  // A piece belongs to whoever put it here; it must not come back with the cell.
  if (GamePiece* piece = std::exchange(piece_, nullptr).Get(); piece && piece->Object().Parent() == &Object()) {
    // The piece is only parked under its pool's container and not returned to the pool. One that
    // has moved under another parent meanwhile is not touched, as the condition shows.
    piece->Object().SetActive(false);
    piece->Object().SetParent(BattleObjectPool::PiecePool().Container());
  }
  RemoveHighlight();
  FireWallEffect_ReturnToPool();
  // The rates must be cleared along with the views. ChangeWall does nothing for an unchanged rate,
  // so a reused cell asked for its old rate would stay without flames.
  for (Wall& wall : walls_) wall.heatRate = HeatRate::NONE;
  HideElement(false);
}

void GameBoardCellView::ReturnToPool() {
  BattleObjectPool::CellPool().Return(this);
}

// --- Piece and figure

GamePiece* GameBoardCellView::Piece() const {
  return piece_.Get();
}

void GameBoardCellView::SetPiece(GamePiece* piece) {
  if (!piece) return;
  piece_ = piece;
  // The piece keeps the scale it came with. A former piece is not moved or hidden here; the cell
  // merely forgets it.
  PlaceUnder(piece->Object(), Object(), {0, GamePiece::PositionY, 0}, piece->GetTransform().LocalScale());
}

GameChara* GameBoardCellView::Chara() const {
  return chara_.Get();
}

void GameBoardCellView::SetChara(GameChara* chara) {
  chara_ = chara;
  if (!chara) return;
  PlaceUnder(chara->Object(), Object(), {0, 1.5f, 0});
  chara->GetTransform().SetLocalEuler({60, 0, 0});
}

void GameBoardCellView::RemoveChara(bool alsoReturnToPool) {
  // The link is cut first, so the cell no longer names a figure that is back in its pool. With
  // false the figure stays where it is and only the link goes.
  if (GameChara* chara = std::exchange(chara_, nullptr).Get(); chara && alsoReturnToPool) chara->ReturnToPool();
  // Ice has to go before the clock, since DestroyClockView keeps a count that still has ice.
  DestroyClockIceView();
  DestroyClockView();
}

void GameBoardCellView::SetSkillInvokeEffectPosition(SceneObject& particle) {
  PlaceUnder(particle, Object());
}

// --- The count

void GameBoardCellView::AddClockView(const CountView::Property& property) {
  // The count hangs on the clock of the piece, hence the need for one. Clock and ice share a
  // single CountView, so a count that is there is changed and no second one is fetched.
  if (!piece_) return;
  if (count_)
    count_->SetProperty(property);
  else
    count_ = CountView::GetView(piece_->Clock(), property);
}

void GameBoardCellView::ChangeCountClockView(int count) {
  if (count_) count_->ChangeCount(count);
}

Routine2Ptr GameBoardCellView::HasteOrDelay(int count, bool isHaste) {
  return count_ && count_->IsBomb() ? count_->HasteOrDelay(count, Object(), isHaste) : Routine2::Empty();
}

Routine2Ptr GameBoardCellView::FireClockView() {
  return count_ && count_->IsBomb() ? count_->Fire() : Routine2::Empty();
}

void GameBoardCellView::DestroyClockView() {
  if (!count_) return;
  if (count_->IsIce())
    count_->RemoveClock();
  else
    CountView::ReturnView(std::exchange(count_, nullptr).Get());
}

void GameBoardCellView::AddClockIceView(int count) {
  if (!piece_) return;
  if (count_)
    count_->SetIce(count);
  else
    count_ = CountView::GetView(piece_->Clock(), {.clockType = ClockViewType::ICE, .turn = count});
  // GetView may have given nothing, so the handle is checked once more.
  if (count_) count_->Show();
}

void GameBoardCellView::ChangeCountClockIceView(int count) {
  if (count_) count_->ChangeIceCount(count);
}

void GameBoardCellView::DestroyClockIceView() {
  if (count_) count_->RemoveIce();
}

// --- Highlights

void GameBoardCellView::Highlight(CellHighlight highlight) {
  if (highlight < CellHighlight::FLAT || highlight > CellHighlight::BLINK_RED) return;
  if (highlight != highlight_) {
    // The old marker must leave before highlight_ changes, because RemoveHighlight finds its pool
    // by that value. Asking for the same highlight again keeps the marker and only puts it in
    // place and switches it on.
    RemoveHighlight();
    highlight_ = highlight;
    select_ = MarkerPool(highlight).New();
  }
  if (!select_) return;
  PlaceUnder(*select_, Object(), {0, 1.02f, 0});
  select_->SetActive(true);
}

void GameBoardCellView::RemoveHighlight() {
  const CellHighlight old = std::exchange(highlight_, CellHighlight::UNKNOWN);
  // The marker goes back to the pool of the old colour; by now highlight_ is already UNKNOWN,
  // which has no pool.
  if (select_) MarkerPool(old).Return(std::exchange(select_, nullptr).Get());
}

// --- Special cells

ObjectRef GameBoardCellView::PlaceMark(SceneObject* mark) {
  // A null mark is fine and gives an empty reference, as for an owner that is neither BLACK nor
  // WHITE.
  if (mark) PlaceUnder(*mark, Object(), {}, {1, 1.02f, 1});
  return mark;
}

const SpecialCell& GameBoardCellView::SpecialCellType() const {
  return special_ ? *special_ : SpecialCell::Normal();
}

void GameBoardCellView::SetSpecialCellType(const SpecialCell& special) {
  DestroySpecialDisplay();
  // Only the address is kept, so the special cell must outlive its use here.
  special_ = &special;
  specialDisplay_ = PlaceMark(SpecialCellPresentation::CreateCellViewSpecial(special));
}

void GameBoardCellView::SetSpecialCellOwner(Region owner) {
  DestroyOwnerDisplay();
  owner_ = owner;
  ownerDisplay_ = PlaceMark(GameBoardFactory::CreateCellViewOwner(owner));
}

void GameBoardCellView::RemoveTribeAndSpecialCellType() {
  DestroySpecialDisplay();
  DestroyOwnerDisplay();
  special_ = nullptr;
  owner_ = Region::BOTH;
}

void GameBoardCellView::ShowCellModifyEffect() {
  SpecialCellPresentation::ShowCellModifyEffect(SpecialCellType(), owner_, Object());
}

void GameBoardCellView::DestroySpecialDisplay() {
  DestroyMark(specialDisplay_);
}

void GameBoardCellView::DestroyOwnerDisplay() {
  DestroyMark(ownerDisplay_);
}

// --- Fire walls

Routine2Ptr GameBoardCellView::FireWallEffect(HeatRate heatRateSelf, HeatRate heatRateEnemy, bool resume) {
  return Routine2::Serial(FireWallEffectSelf(heatRateSelf, resume), FireWallEffectEnemy(heatRateEnemy, resume));
}

Routine2Ptr GameBoardCellView::FireWallEffectSelf(HeatRate heatRate, bool resume) {
  return ChangeWall(SELF, heatRate, resume);
}

Routine2Ptr GameBoardCellView::FireWallEffectEnemy(HeatRate heatRate, bool resume) {
  return ChangeWall(ENEMY, heatRate, resume);
}

// The new rate is stored when the routine runs, and an equal one ends it there. A first rate
// fetches a wall from the pool, a second one reuses that wall, and NONE gives it back.
Routine2Ptr GameBoardCellView::ChangeWall(int side, HeatRate heatRate, bool resume) {
  return Routine2::Func([=, self = Cell(this)] {
    if (!self || std::exchange(self->walls_[side].heatRate, heatRate) == heatRate) return;
    if (heatRate == HeatRate::NONE) return self->ReturnWall(side);
    Handle<FireWallView>& view = self->walls_[side].view;
    if (!view) view = WallPool(side).New();
    if (!view) return;
    view->ShowEffect(self->Object());
    view->ChangeHeatRate(heatRate, resume);
  });
}

void GameBoardCellView::ReturnWall(int side) {
  if (FireWallView* view = std::exchange(walls_[side].view, nullptr).Get()) WallPool(side).Return(view);
}

// Only the views go; HeatRateSelf and HeatRateEnemy still tell the last rates.
void GameBoardCellView::FireWallEffect_ReturnToPool() {
  ReturnWall(SELF);
  ReturnWall(ENEMY);
}

void GameBoardCellView::ChangeFireWallEffect(bool zoomIn) {
  for (const Wall& wall : walls_)
    if (wall.view) wall.view->ChangeFireWallEffect(zoomIn);
}

// --- Element zones

Routine2Ptr GameBoardCellView::ShowElement(ElementalZoneType type) {
  return Routine2::Func([self = Cell(this), type] {
    if (!self || type == self->element_) return;
    // This sets element_ to None and returns the old effect to the pool of its own element, so it
    // must come before the new values are stored.
    self->HideElement(false);
    self->elementFX_ = BattleObjectPool::Get(LookOf(type).pool).New();
    self->element_ = type;
    if (!self->elementFX_) return;
    BattleParticleUtils::PlaceOnBoard(*self->elementFX_, self->Object());
    BattleParticleUtils::PlayParticle(*self->elementFX_, true);
  });
}

void GameBoardCellView::HideElement(bool alsoOutro) {
  // The old element is kept, as it names both the pool and the outro. It is looked up only while
  // there is an effect, because LookOf throws for None.
  const ElementalZoneType old = std::exchange(element_, ElementalZoneType::None);
  if (!elementFX_) return;
  BattleObjectPool::Get(LookOf(old).pool).Return(std::exchange(elementFX_, nullptr).Get());
  if (!alsoOutro) return;
  // The outro runs as a routine of the stage, as the effect itself has already gone back.
  StartStageRoutine(BattleParticleUtils::LoadOnto(LookOf(old).outro, 4, Object()));
}

}  // namespace game
