/*
 * Shows the hint and the rewards of a first battle on copies of templates that are loaded ahead.
 * The routine of Initialize must end before Create, which clones the waiting original; Finalizer
 * removes that original, not the copies. The routines of FirstRewardView make their changes when
 * they run, not at the call, and mostly by setting animator flags.
 */
#include "game/stage/hud/first_play_views.h"

#include <stdexcept>

#include "engine/canvas/canvas_element.h"

namespace game {
namespace {

enum FirstPlaySlot {
  FIRST_PLAY_PREPARATION_TEXT,
  FIRST_PLAY_REWARD,
  FIRST_PLAY_ITEM,
  FIRST_PLAY_STAR_TITLE,
  FIRST_PLAY_GOLD_TITLE,
  FIRST_PLAY_DESCRIPTION,
  FIRST_PLAY_PARTICLE
};
constexpr float REVEAL_INTERVAL = 0.2f;

// An inactive copy of a view's template waits on the canvas, to be copied.
template <class View>
struct Original {
  ObjectRef object;

  static Routine2Ptr Load(const char* name, SceneObject& canvas) {
    // An original from an earlier Load is removed at the call itself, before the new one starts to
    // load.
    Destroy();
    return CreateFromBundle("ui/battle/firstplay", name, &canvas, [](SceneObject& loaded) {
      loaded.SetActive(false);
      StageState<Original>().object = &loaded;
    });
  }
  static View& Copy(Vector2 offset) {
    const ObjectRef original = StageState<Original>().object;
    if (!original) throw std::logic_error("Initialize() required.");
    View& view = HudView::AddTo<View>(original->Clone(original->Parent()));
    // The clone is still inactive like its original, so it is placed before it can be seen.
    view.Rect().SetAnchoredPosition({offset.x, offset.y, 0});
    view.Object().SetActive(true);
    return view;
  }
  static void Destroy() {
    if (const ObjectRef original = StageState<Original>().object) original->DestroyNow();
  }
};

}  // namespace

Routine2Ptr FirstRewardView::Initialize(SceneObject& canvas) {
  return Original<FirstRewardView>::Load("FirstRewardView", canvas);
}

FirstRewardView& FirstRewardView::Create(Vector2 offset) {
  return Original<FirstRewardView>::Copy(offset);
}

void FirstRewardView::Finalizer() {
  Original<FirstRewardView>::Destroy();
}

void FirstRewardView::ShowParts(bool preparation, bool reward) {
  Slot(FIRST_PLAY_PREPARATION_TEXT).SetActive(preparation);
  Slot(FIRST_PLAY_REWARD).SetActive(reward);
  GetAnimator().SetBool("isPreparationShow", preparation);
}

void FirstRewardView::ShowTitle(Kind type) {
  // At most one title matches, and Kind::None turns both off.
  GetAnimator().SetBool("isStarTitleShow", type == Kind::Star);
  GetAnimator().SetBool("isGoldTitleShow", type == Kind::Gold);
}

Routine2Ptr FirstRewardView::ShowPreparationText(std::string text) {
  return Func([this, text] {
    Slot<CanvasText>(FIRST_PLAY_PREPARATION_TEXT).text = text;
    ShowParts(true, false);
  });
}

Routine2Ptr FirstRewardView::HidePreparationText() {
  return Func([this] { ShowParts(false, false); });
}

Routine2Ptr FirstRewardView::ShowReward(Kind type, std::string itemName, std::string text) {
  return Func([=, this] {
    // Stops an earlier reward's sprite load and timed reveal, which could otherwise overwrite this
    // one later.
    StopAllRoutines();
    ShowParts(false, true);
    // Off first, so that switching it on is a change even if an earlier reward left it on.
    RemoveParticle();
    Slot(FIRST_PLAY_PARTICLE).SetActive(true);
    Slot<CanvasText>(FIRST_PLAY_DESCRIPTION).text = text;
    // Hidden until the new sprite arrives, so the old item does not show beside the new text.
    Slot<CanvasImage>(FIRST_PLAY_ITEM).SetEnabled(false);
    StartRoutine(LoadSprite("sprite/firstplay", itemName, [this](auto sprite) {
      Slot<CanvasImage>(FIRST_PLAY_ITEM).sprite = std::move(sprite);
      Slot<CanvasImage>(FIRST_PLAY_ITEM).SetEnabled(true);
    }));
    GetAnimator().SetBool("isItemShow", true);
    // The title comes 0.2 after the item, the description 0.2 after the title.
    StartRoutine(Routine2::Then(REVEAL_INTERVAL, Func([this, type] { ShowTitle(type); }),
                                Routine2::Wait(REVEAL_INTERVAL),
                                Func([this] { GetAnimator().SetBool("isDescriptionShow", true); })));
  });
}

Routine2Ptr FirstRewardView::RemoveReward() {
  return Func([this] {
    // A title or description still waiting its turn would otherwise appear after the flags are
    // cleared. The particles stay until RemoveParticle.
    StopAllRoutines();
    GetAnimator().SetBool("isItemShow", false);
    GetAnimator().SetBool("isDescriptionShow", false);
    ShowTitle(Kind::None);
  });
}

void FirstRewardView::RemoveParticle() {
  Slot(FIRST_PLAY_PARTICLE).SetActive(false);
}

Routine2Ptr RevengeBalloonView::Initialize(SceneObject& canvas) {
  return Original<RevengeBalloonView>::Load("RevengeBalloon", canvas);
}

RevengeBalloonView& RevengeBalloonView::Create(Vector2 offset) {
  return Original<RevengeBalloonView>::Copy(offset);
}

void RevengeBalloonView::Finalizer() {
  Original<RevengeBalloonView>::Destroy();
}

void RevengeBalloonView::ShowAndHide() {
  GetAnimator().Play("BalloonIsShow");
}

}  // namespace game
