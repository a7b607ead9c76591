/*
 * Marks the board areas of damage fields, flashes strikes on a cell and sets the small field icon
 * on a piece. The areas lie in one sorted list without duplicates, kept in the stage's state, and
 * are lit by turns. Real fields and previews of the player's choice share that list, told apart by
 * a flag, so a preview can go without touching the rest. StartPieceSelectPresentation must run
 * before previews can appear: it stores the side, turn and fields that OnSelectTwinChild looks up
 * at each tap.
 */
#include "game/stage/shows/damage_fields.h"

#include <algorithm>
#include <stdexcept>

#include "engine/canvas/ui_container.h"
#include "engine/draw/renderers.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"

namespace game {
namespace {

using R = Routine2;
using Field = DamageFieldService::FieldOfTurn;

// The order of the parts of "OVL_DF", and of the pictures of the small icon.
int IndexOf(CellPattern pattern) {
  using enum CellPattern;
  // The position is the result: TOP gives 0, NOTEDGE 4. A pattern missing here throws, so a new
  // one needs an entry as well as a part and a picture.
  static constexpr CellPattern PATTERNS[] = {TOP, BOTTOM, LEFT, RIGHT, NOTEDGE, EDGE};
  const auto found = std::ranges::find(PATTERNS, pattern);
  if (found != std::end(PATTERNS)) return static_cast<int>(found - PATTERNS);
  throw std::invalid_argument("ダメージフィールドのアニメーションパラメータへの変換に失敗しました. CellPattern: " +
                              std::string(EnumName(pattern)));
}

// The order of the colours of a strike; from the fourth on it was outside its field.
int IndexOf(DamageElement element) {
  using enum DamageElement;
  // SkillDmg at 3 and AtkExtra at 4 are the two that Strike treats as outside; an entry put before
  // them would shift that limit.
  static constexpr DamageElement ELEMENTS[] = {Thunder, Poison, Fire, SkillDmg, AtkExtra};
  const auto found = std::ranges::find(ELEMENTS, element);
  if (found != std::end(ELEMENTS)) return static_cast<int>(found - ELEMENTS);
  throw std::invalid_argument("ダメージフィールドのエフェクトパラメータへの変換に失敗しました. type: " +
                              FlagsText(element));
}

// The index must be 0 or more; one past the end of the effect's own palette leaves the tint as it
// was.
void TintByList(SceneObject& effect, int index) {
  const std::vector<Color>& colors = effect.GetOrAddComponent<UIContainer>().colors;
  if (index < std::ssize(colors)) effect.GetOrAddComponent<TintGroup>().color = colors[index];
}

// The areas on the board, by kind and pattern; one is seen at a time, for a second.
class AreaSwitcher {
 public:
  void Add(Field field, bool isPreview) {
    const Area area{field.Type, field.Pattern, nullptr, isPreview};
    const auto at = std::ranges::lower_bound(areas_, area.Key(), {}, &Area::Key);
    // A preview of an area that is already marked adds nothing, so the entry of the real field
    // keeps its flag and stays after Remove(true).
    if (at != areas_.end() && at->Key() == area.Key()) return;
    // Created before the insertion, so the list is unchanged when there is no board or no pooled
    // object.
    SceneObject* object = CreateArea(field);
    if (!object) return;
    const auto added = areas_.insert(at, area);
    added->object = object;
    // A preview is lit at once from its own place: inserted third, it starts at index 2. A real
    // field restarts the round at the first area.
    StartSwitching(isPreview ? added - areas_.begin() : 0);
  }

  void Remove(bool onlyPreview) {
    const auto removed = std::erase_if(areas_, [&](const Area& area) {
      if (onlyPreview && !area.isPreview) return false;
      BattleObjectPool::Get(PoolId::DamageFieldFXPool).Return(area.object.Get());
      return true;
    });
    if (removed > 0) StartSwitching(0);
  }

 private:
  struct Area {
    DamageFieldType type;
    CellPattern pattern;
    ObjectRef object;
    bool isPreview;
    std::pair<DamageFieldType, CellPattern> Key() const { return {type, pattern}; }
  };

  static SceneObject* CreateArea(Field field) {
    // Kinds count from 1 but colours and icon frames from 0, so kind 2 takes entry 1. Both throws
    // come before an object is taken from the pool, so none is left behind.
    const int pattern = IndexOf(field.Pattern), type = static_cast<int>(field.Type) - 1;
    if (type < 0) throw std::invalid_argument("A damage field of no kind.");
    GameBoardView* board = GameBoardView::Instance();
    SceneObject* area = board ? BattleObjectPool::Get(PoolId::DamageFieldFXPool).New() : nullptr;
    if (!area) return nullptr;
    BattleParticleUtils::PlaceOnBoard(*area, board->Object());
    TintByList(*area, type);
    const std::vector<ObjectRef>& parts = area->GetOrAddComponent<UIContainer>().objects;
    for (int i = 0; i < std::ssize(parts); ++i) parts[i]->SetActive(i == pattern);
    for (ParticleSystem* icons : area->GetComponentsInChildren<ParticleSystem>(true)) icons->sheetFrame = type;
    return area;
  }

  void Show(std::size_t index) const {
    for (std::size_t i = 0; i < areas_.size(); ++i) {
      // The running index only grows and is wrapped here: with 3 areas, index 4 lights the second.
      if (areas_[i].object) areas_[i].object->SetActive(i == index % areas_.size());
    }
  }

  // Waits before it switches, because StartSwitching has already shown the first area. The
  // switcher is looked up at each step, so the coroutine holds no pointer to it.
  static Steps Switching(std::size_t index) {
    while (true) {
      co_yield WaitForSeconds(1);
      StageState<AreaSwitcher>().Show(++index);
    }
  }

  void StartSwitching(std::size_t first) {
    // Without this stop two rounds would run and light areas against each other. A single area
    // gets no round and simply stays lit.
    StopStageRoutine(switching_);
    Show(first);
    if (areas_.size() > 1) switching_ = StartStageRoutine(Switching(first));
  }

  std::vector<Area> areas_;
  RoutineHandle switching_;
};

// The fields that the player's hand would mark in this turn.
struct Previews {
  DamageFieldService fields;
  Region side = Region::UNKNOWN;
  int turnCount = 0;
  std::vector<Subscription> taps;
};

void Strike(GameBoardCellView& cell, int index) {
  const bool isOutside = index >= 3;
  SceneObject* flash = Props::PlayPooled(isOutside ? PoolId::DamageFieldFXWeakPool : PoolId::DamageFieldFXStrongPool,
                                         cell.Object(), 1.5f);
  if (!flash) return;
  TintByList(*flash, index);
  AudioManager::PlayAudioEvent(isOutside ? SE::OUTSIDE_DF : SE::INSIDE_DF);
}

}  // namespace

namespace DamageFieldPresentation {

Routine2Ptr Presentation(DamageFieldType type, CellPattern pattern) {
  return R::Func([=] { StageState<AreaSwitcher>().Add({type, pattern}, false); });
}

Routine2Ptr ShowInvokeEffect(GameBoardCellView& cell, const std::vector<DamageElement>& elements) {
  return ParallelOver(elements, [cell = Handle<GameBoardCellView>(&cell)](DamageElement element) {
    return R::Func([cell, index = IndexOf(element)] { Strike(*cell, index); });
  });
}

void RemoveAllPresentation() {
  StageState<AreaSwitcher>().Remove(false);
}

void ShowPatternIcon(const Skill& skill, const DamageFieldService& service, Region turnRegion, int turnCount,
                     std::optional<Location> location) {
  if (skill.IsKeep()) ShowPatternIconForce(skill, service, turnRegion, turnCount, location);
}

void ShowPatternIconForce(const Skill& skill, const DamageFieldService& service, Region turnRegion, int turnCount,
                          std::optional<Location> location) {
  const GameBoardCellView* cell = Props::Cell(location);
  if (!cell || !SkillUtils::IsDamageFieldSkill(skill)) return;
  const DamageFieldInfoKey key(*skill.SkillDef());
  if (!service.ExistsDamageFieldInfo(turnRegion, key)) return;
  for (ParticleSystem* icon : cell->Object().GetComponentsInChildren<ParticleSystem>(true)) {
    if (icon->Object().name == "OVL_DF")
      icon->sheetFrame = IndexOf(service.GetDamageField(turnRegion, key, turnCount).Pattern);
  }
}

void StartPieceSelectPresentation(Region turnRegion, int turnCount, const SkillDefList& handFields) {
  Previews& previews = StageState<Previews>() = {{}, turnRegion, turnCount, {}};
  if (handFields.empty()) return;
  for (const SkillDefPtr& skill : handFields) previews.fields.Register(skill, {});
  for (IBackStagePiece* slot : Props::Hud(true).BackStagePieces()) {
    // The ids are read from the piece at the tap, since the chosen half of a twin can change after
    // this registration.
    previews.taps.push_back(static_cast<PieceView*>(slot)->AddSelectedCallback([turnCount](PieceView& piece) {
      OnSelectTwinChild({piece.SkillUqIdPrimary(),
                         piece.IsTwin() ? piece.SelectedTwinSkillId() : piece.GetAlternaTurnSkillChildId(turnCount)});
    }));
  }
}

void ResetPieceSelectPresentation() {
  // The side falls back to UNKNOWN, which makes OnSelectTwinChild show nothing new. An area
  // already on the board stays until that method or RemoveAllPresentation takes it off.
  StageState<Previews>() = {};
}

void OnSelectTwinChild(const DamageFieldInfoKey& key) {
  // The old preview goes before the checks, so choosing a card without a field clears the mark.
  StageState<AreaSwitcher>().Remove(true);
  const Previews& previews = StageState<Previews>();
  if (previews.side == Region::UNKNOWN || !previews.fields.ExistsDamageFieldInfo(previews.side, key)) return;
  StageState<AreaSwitcher>().Add(previews.fields.GetDamageField(previews.side, key, previews.turnCount), true);
}

}  // namespace DamageFieldPresentation

}  // namespace game
