/*
 * Shows each side's desires as pieces in a list that unfolds from a button on that side's HUD.
 * Initialize builds the lists and puts them into StageState<Desires>, where the other functions
 * look them up; a side without a list is skipped. UpdatePieceList and RecoveryPresentation read
 * the battle through UpdateList, which hands the desires one by one to DesirePieceList::Update to
 * add, light or remove a piece. A touch on one button opens both lists, and OnLateUpdate closes
 * both once the finger lifts or leaves the area. Locking closes a list and keeps it closed until
 * it is unlocked.
 */
#include "game/stage/shows/desire.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/step.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/battles/game_mode.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/skill_looks.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

using R = Routine2;

constexpr const char* BUNDLE = "ui/battle/desire";

// One card's desire: grey with its percentage while it waits; then lit, with the turns that its wish has left.
class DesirePiece : public HudView {
 public:
  // The key by which the list finds this piece again, and under which a touch asks for the card's
  // details.
  std::string CardUqId;
  bool IsActive = false;

  // Meant for a fresh clone of the template, once: a second call would subscribe the touch twice.
  // Without a wish the icon stays as the template has it.
  void Initilize(const BattleCard& card, Region region, int percent, const ISkillDef* wish) {
    CardUqId = card.UqId;
    GetAnimator().SetBool("IsBlack", region == Region::BLACK);
    GetAnimator().SetInteger("Tribe", static_cast<int>(card.Tribe));
    Slot<CanvasText>(PERCENT).text = NumberText(percent) + "%";
    if (wish) Slot<SkillIconView>(WISH).SetSkillIconID(SkillIconAssetData(wish->Id).AssetId);
    // The picture arrives later, when the piece may already be destroyed, so the callback goes
    // through a handle and checks it. The image is switched on only once it has its sprite.
    StartStageRoutine(
        LoadCharaPicture(card.AssetId, "piece",
                         [image = Handle<CanvasImage>(&Slot<CanvasImage>(PICTURE))](std::shared_ptr<Texture> picture) {
                           if (!image) return;
                           image->sprite = WholeSprite(std::move(picture));
                           image->Object().SetActive(true);
                         }));
    auto& button = Object().GetOrAddComponent<KWButton>();
    Keep(button.onTouch.Subscribe([this] { CharaDetailPresentation::Show(CardUqId, true); }));
    Object().SetActive(true);
  }

  // Runs again with each update while the wish lasts. The board effect is loaded on the first call
  // only, since IsActive is already true afterwards; the clock is handed back and fetched anew so
  // that it shows the current turns.
  void Activate(const std::string& wishId, ClockViewType clock, int turns, SkillColor color) {
    if (!std::exchange(IsActive, true)) LoadUIBoardEffect(wishId);
    GetAnimator().SetBool("IsActive", true);
    ReturnClock();
    count_ = CountView::GetView(Slot(CLOCK),
                                {.clockType = clock, .turn = turns, .color = color, .isShowClockImmediately = true});
    // Without a clock view the piece is still lit, but shows no turns.
    if (!count_) return;
    count_->SetLayerAllChildren(Object().layer);
    count_->Show();
  }

  // The handle is emptied before the view goes back, so a second call does nothing. The clock sits
  // in a slot of this piece and has to be returned before the piece is destroyed.
  void ReturnClock() {
    if (count_) CountView::ReturnView(std::exchange(count_, nullptr).Get());
  }

 private:
  enum Part { WISH, PICTURE, PERCENT, CLOCK };

  void LoadUIBoardEffect(const std::string& wishId) {
    const std::string mark = SkillPresentation::GetBoardEffectId(wishId);
    // The text "null" stands for a skill without a board effect, so there is nothing to load.
    if (mark == "null") return;
    StartStageRoutine(CreateFromBundle(BUNDLE, "DSR_UI_" + mark, &Object(), [](SceneObject& effect) {
      RectOf(effect).SetAnchoredPosition({0, 30, 0});
    }));
  }

  Handle<CountView> count_;
};

// How far the open button stands from the right edge: the HUDs of some modes have buttons of their own there.
float MarginOf(GameMode mode, bool isPlayer) {
  // The player's button gets -20 in a quest, 285 in playback and 72 in PVP; the opponent's gets 58
  // in these three. Other modes leave both at 0.
  const bool isQuest = mode == GameMode::QUEST, isPlayback = mode == GameMode::PLAYBACK;
  if (!isQuest && !isPlayback && mode != GameMode::PVP) return 0;
  return !isPlayer ? 58 : isQuest ? -20 : isPlayback ? 285 : 72;
}

class DesirePieceList : public HudView {
 public:
  // Two full rows of Arrange. Add refuses more, which is why removing MAX pieces is sure to empty
  // a list.
  static constexpr std::size_t MAX = 16;

  void Initilize(bool isPlayer, GameMode mode) {
    const float margin = MarginOf(mode, isPlayer);
    // The whole list moves left by the margin and the entries move right by as much, so only the
    // button shifts: with 285, the entries end up where they would be with 0.
    Object().transform.SetLocalPosition({-margin, isPlayer ? 485.0f : -35, 0});
    GetAnimator().SetBool("IsPlayer", isPlayer);
    RectOf(Slot(ENTRIES)).SetAnchoredPosition({margin, 0, 0});
    isPlayer_ = isPlayer;
    Keep(Slot<KWButton>(OPEN_BUTTON).onTouch.Subscribe([this] {
      if (!isLocked_ && !isOpen_) OpenListUI();
    }));
    SetOpen(false);
  }

  // Empty while the other side has no list; Initialize links the two in both directions.
  Handle<DesirePieceList> OtherList;
  SceneObject& OpenButton() const { return Slot(OPEN_BUTTON); }

  // `wish`: null while the desire waits, and once it is over.
  void Update(const BattleCard& card, const DesireSkillModel& desire, bool isFulfilled, const Skill* wish, int turns) {
    const int percent = SkillParamParser::Parse("per@DesireService", desire.Param, 0);
    const auto known = std::ranges::find_if(pieces_, [&](const auto& piece) { return piece->CardUqId == card.UqId; });
    // Turns are 0 when no wish was found, so a fulfilled desire whose wish has ended loses its
    // piece, and one that never had a piece gets none.
    if (isFulfilled && turns <= 0) {
      if (known != pieces_.end()) Remove(known);
    } else {
      // The percentage is used only for a new piece; a known one keeps the figure it was created
      // with. Add gives null when the list is full, hence the check below.
      DesirePiece* piece =
          known != pieces_.end() ? known->Get() : Add(card, desire.Region, percent, desire.DesireChild.get());
      if (piece && wish)
        piece->Activate(wish->Id(), BattlePresentation::ClockTypeOf(*wish), turns,
                        SkillAssetMapper::GetSkillColor(*wish));
    }
    Arrange();
  }

  // The card's primary skill stands in for both the desire and its wish, so it must not be null.
  // With 99 the piece stays grey, with 100 it is lit with three turns.
  void AddPreview(const BattleCard& card, int percent) {
    constexpr int TURNS = 3;
    const ISkillDef& skill = *card.Skill_Primary;
    DesirePiece* piece = Add(card, skill.Region, percent, &skill);
    if (piece && percent >= 100)
      piece->Activate(skill.Id, ClockViewType::LIFETIME, TURNS, SkillAssetMapper::GetSkillColor(skill));
    Arrange();
  }

  // Stops early when the list runs out, so the count may be larger than the number of pieces.
  void RemoveFirst(std::size_t count) {
    for (; count > 0 && !pieces_.empty(); --count) Remove(pieces_.begin());
    Arrange();
  }

  bool HasPieces() const { return !pieces_.empty(); }

  // A locked list refuses to open, but closing works at any time. The card details are hidden only
  // when the list really goes from open to closed.
  void SetOpen(bool isOpen) {
    if (isOpen && isLocked_) return;
    if (isOpen_ && !isOpen) CharaDetailPresentation::Hide();
    isOpen_ = isOpen;
    if (isOpen) AdjustScaleByAspectRatio();
    Slot(ENTRIES).SetActive(isOpen);
  }

  // Unlocking does not open the list again; that takes a new touch.
  void SetLock(bool isLocked) {
    isLocked_ = isLocked;
    GetAnimator().SetBool("IsLocked", isLocked);
    if (isLocked) SetOpen(false);
  }

  // Goes through Remove so that the clocks are handed back before the list's object is destroyed
  // with what hangs below it. The caller must drop its handles afterwards.
  void ClearView() {
    while (!pieces_.empty()) Remove(pieces_.begin());
    Object().Destroy();
  }

 private:
  enum Part { OPEN_BUTTON, ENTRIES, ENTRY_TEMPLATE };

  void OpenListUI() {
    SetOpen(true);
    if (OtherList) OtherList->SetOpen(true);
  }

  // The canvas is as wide as the screen, so the wider that is, the less room the entries may take.
  void AdjustScaleByAspectRatio() {
    // The ratio is height by width: 1920 x 1080 gives 0.56 and a scale of 0.15, 1080 x 1920 gives
    // 1.78 and full size.
    const Vector2 screen = Props::ScreenSize();
    const float ratio = screen.y / screen.x;
    const float scale = ratio < 0.9f ? 0.15f : ratio < 1.2f ? 0.42f : ratio < 1.5f ? 0.55f : 1;
    Slot(ENTRIES).transform.SetLocalScale({scale, scale, 1});
  }

  // While the lists are open, the finger may rest anywhere from one button to the other; with one button, anywhere.
  bool IsFingerInArea() const {
    if (!KWEventSystem::HasTouch()) return false;
    if (!OtherList || OtherList->pieces_.empty() || pieces_.empty()) return true;
    // Half the button's height, down for the player and up for the opponent, so the edge is the
    // button's outer one. Each list checks its own side only; as either one closes both, together
    // they bound the area. The pointer's height is flipped to be comparable with the edge.
    const float outwards = RectOf(OpenButton()).Size().y / (isPlayer_ ? -2.0f : 2.0f);
    const float edge = ScreenPointOf(OpenButton(), {0, outwards, 0}).y;
    const float finger = Props::ScreenSize().y - KWEventSystem::GetPosition().y;
    return isPlayer_ ? finger <= edge : finger >= edge;
  }

  DesirePiece* Add(const BattleCard& card, Region region, int percent, const ISkillDef* wish) {
    if (pieces_.size() >= MAX) return nullptr;
    DesirePiece& piece = AddTo<DesirePiece>(Slot(ENTRY_TEMPLATE).Clone(&Slot(ENTRIES)));
    piece.Initilize(card, region, percent, wish);
    pieces_.push_back(&piece);
    return &piece;
  }

  // The clock goes back first, then the object is destroyed. Erasing invalidates iterators, so
  // callers that remove several fetch begin() each time.
  void Remove(std::vector<Handle<DesirePiece>>::iterator piece) {
    (*piece)->ReturnClock();
    (*piece)->Object().Destroy();
    pieces_.erase(piece);
  }

  // In rows from the button's side of the screen, towards the board.
  void Arrange() {
    // Eight pieces fill a row from right to left: piece 0 is at x 427, piece 7 at -427, and piece
    // 8 starts the next row at 427 again. Rows lie at 105 and 227, negated for the opponent.
    constexpr int IN_A_ROW = 8;
    constexpr float PITCH = 122;
    for (int i = 0; i < std::ssize(pieces_); ++i) {
      const float row = static_cast<float>(i / IN_A_ROW) * PITCH + 105;
      pieces_[i]->Rect().SetAnchoredPosition(
          {(3.5f - static_cast<float>(i % IN_A_ROW)) * PITCH, isPlayer_ ? row : -row, 0});
    }
    GetAnimator().SetBool("IsShow", !pieces_.empty());
    GetAnimator().SetBool("IsActive", std::ranges::any_of(pieces_, [](const auto& piece) { return piece->IsActive; }));
  }

  // Checked each frame while the list is open; no touch at all counts as outside.
  void OnLateUpdate() override {
    if (!isOpen_ || IsFingerInArea()) return;
    SetOpen(false);
    if (OtherList) OtherList->SetOpen(false);
  }

  // In the order of adding, which decides both the place on screen and which piece RemoveFirst
  // takes.
  std::vector<Handle<DesirePiece>> pieces_;
  bool isPlayer_ = false, isOpen_ = false, isLocked_ = false;
};

struct Desires {
  Handle<DesirePieceList> lists[2];  // the opponent's, the player's
};

void ForBoth(const std::function<void(DesirePieceList&)>& action) {
  for (const auto& list : StageState<Desires>().lists) {
    if (list) action(*list);
  }
}

// Looks for the wish by its id in the skills of each step that its timings name. Anything from '#'
// on is cut off first, so "A#2" is looked up as "A"; timings without a known step are skipped.
// Null means that the wish is in none of those steps.
SkillPtr FindWish(const DesireSkillModel& desire, const TurnStateMachine& stateMachine) {
  if (!desire.DesireChild) return nullptr;
  for (const std::string& timing : desire.DesireChild->InvokeTiming) {
    const std::optional<Step> step = FindStep(timing.substr(0, timing.find('#')));
    if (!step) continue;
    const SkillList& skills = stateMachine.GetSkills(*step);
    const auto found = std::ranges::find(skills, desire.DesireChild->UqId, &Skill::UqId);
    if (found != skills.end()) return *found;
  }
  return nullptr;
}

// Touches only desires that the service reports; a piece whose desire is in neither group stays as
// it is. Skills whose card is not found in the deck are passed over.
void UpdateList(bool isPlayers, const BattleDeck& deck, const RegistryFacade& registries,
                const ClockSkillWatcherRegistry& watchers, const TurnStateMachine& stateMachine) {
  DesirePieceList* list = StageState<Desires>().lists[isPlayers].Get();
  if (!list) return;
  const auto update = [&](const SkillDefPtr& skill, bool isFulfilled) {
    const DesireSkillModel* desire = skill->AsDesire();
    const BattleCardPtr card = deck.GetCardByUqId(skill->UqId);
    if (!desire || !card) return;
    const SkillPtr wish = isFulfilled ? FindWish(*desire, stateMachine) : nullptr;
    list->Update(*card, *desire, isFulfilled, wish.get(), wish ? watchers.GetDuration(*wish) : 0);
  };
  const auto [waiting, fulfilled] = registries.DesireService(deck.Region).GetAllSkill(deck.Region);
  for (const SkillDefPtr& skill : waiting) update(skill, false);
  for (const SkillDefPtr& skill : fulfilled) update(skill, true);
}

}  // namespace

namespace DesirePresentation {

Routine2Ptr Initialize(SkillUIKnowledge::Sides needUI, GameMode mode) {
  return R::Lazy([=] {
    // Lists from an earlier run are destroyed first, so the first list created below finds no
    // partner and the second one links both.
    ClearView();
    return SerialOver(std::array{true, false}, [&](bool isPlayer) {
      if (!needUI.Of(isPlayer)) return R::Empty();
      return CreateFromBundle(BUNDLE, "DesirePieceList", &Props::HudBody(isPlayer), [=](SceneObject& object) {
        auto& list = HudView::AddTo<DesirePieceList>(object);
        list.Initilize(isPlayer, mode);
        auto& lists = StageState<Desires>().lists;
        lists[isPlayer] = &list;
        list.OtherList = lists[!isPlayer];
        if (list.OtherList) list.OtherList->OtherList = &list;
      });
    });
  });
}

Routine2Ptr UpdatePieceList(Region targetRegion, const ModelVisitor& mVisitor, const TurnStateMachine& stateMachine) {
  return R::Func([targetRegion, &mVisitor, &stateMachine] {
    // The deck depends on whose turn it is, the list on which region is the player's. Both
    // references are read when the routine runs, so they must live until then.
    const BattleDeck& deck = targetRegion == mVisitor.TurnRegion ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
    UpdateList(targetRegion == mVisitor.PlayersRegion, deck, mVisitor.Registries, mVisitor.ClockSkillWatcherRegistry,
               stateMachine);
  });
}

// Brings both lists up to date at once, whoever's turn it is, since the decks come from the game
// master by side.
Routine2Ptr RecoveryPresentation(const GameMaster& game) {
  return R::Func([&game] {
    const BattleModel& model = game.Model();
    UpdateList(true, *game.PlayersDeck, model.Registries, model.ClockSkillWatcherRegistry, model.TStateMachine);
    UpdateList(false, *game.OpponentsDeck, model.Registries, model.ClockSkillWatcherRegistry, model.TStateMachine);
  });
}

Routine2Ptr LockUI() {
  return R::Func([] { ForBoth([](DesirePieceList& list) { list.SetLock(true); }); });
}

Routine2Ptr UnlockUI() {
  return R::Func([] { ForBoth([](DesirePieceList& list) { list.SetLock(false); }); });
}

void ClearView() {
  ForBoth(&DesirePieceList::ClearView);
  // The lists have destroyed their objects, so the handles are reset too.
  StageState<Desires>() = {};
}

bool IsHadAnyPiece(bool isPlayers) {
  const DesirePieceList* list = StageState<Desires>().lists[isPlayers].Get();
  return list && list->HasPieces();
}

void AddPiece_ForTest(const BattleCard& card, int percent) {
  // Registered first, so that a touch on the preview has details to show.
  CharaDetailPresentation::Register(card.UqId, card);
  ForBoth([&](DesirePieceList& list) { list.AddPreview(card, percent); });
}

void RemovePiece_ForTest() {
  ForBoth([](DesirePieceList& list) { list.RemoveFirst(1); });
}

void RemoveAllPiece_ForTest() {
  ForBoth([](DesirePieceList& list) { list.RemoveFirst(DesirePieceList::MAX); });
}

// The open button serves as anchor for the display's place and its repulsion, even while the list
// is closed. Without a list the display is not added.
void LayoutThenAddToDisplayList(const std::shared_ptr<SkillDisplay>& display, bool isPlayers) {
  const DesirePieceList* list = StageState<Desires>().lists[isPlayers].Get();
  if (!list || !display) return;
  display->SetUpRepulsionForDesire(&list->OpenButton());
  display->SetLocation(ScreenPointOf(list->OpenButton()));
  SwfUtils::AddToDisplayList(display, true, Layer::OVERLAY);
}

}  // namespace DesirePresentation

}  // namespace game
