/*
 * Fills and plays the versus screen before an online battle, and holds the profile cards of the
 * loading screen. Both sides go through one BuildSide, which differs only in slot numbers and
 * parameter prefix. Words and pictures go into slots, while the Animator is told by parameters
 * what kind of match it shows. Build returns a routine, so nothing is filled until that has run,
 * and it has to run before Show. The animation's events then tell Show when the world may appear
 * and when the wait is over.
 */
#include "game/stage/hud/versus_intro.h"

#include "engine/run/time.h"
#include "game/definitions/battles/pvp_type.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/static_data.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/numbers/number_texts.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

// Caps the wait in Show, so that an animation that never sends Complete cannot hold up the battle.
constexpr double LONGEST_INTRO = 8;  // seconds

// The parts of a cup's counter.
enum CupSegment { RANKING_WORDS, RANKING, RANKING_UNIT, STREAK_WORDS, STREAK, STREAK_UNIT };

}  // namespace

// The slots of one side, and what its parameters begin with.
struct PvPVSView::Places {
  // Slot numbers of the prefab, which have to agree with it. The prefix completes the Animator's
  // parameter names: "Enemy" and "Tribe" give EnemyTribe.
  int chara, classPlate, nick, cupInfo, rating;
  std::string prefix;

  static Places Enemy() { return {0, 2, 3, 4, 8, "Enemy"}; }
  static Places Player() { return {1, 5, 6, 7, 9, "Player"}; }
};

void ClassPlateView::SetClassID(const std::string& classId) {
  if (classId.empty()) return ClaerPlate();
  wanted_ = classId;
  StartStageRoutine(LoadSprite(isClassMatch_ ? "ui/battle/battleresult/classmatch" : "ui/battle/pvpstart", classId,
                               [self = Handle<ClassPlateView>(this), classId](auto sprite) {
                                 // The load ends later, when the view may be gone or another id
                                 // wanted. After A and then B, an A that arrives last is dropped,
                                 // as wanted_ is B. Until B arrives the former picture stays.
                                 if (!self || self->wanted_ != classId) return;
                                 auto& image = self->Object().GetOrAddComponent<CanvasImage>();
                                 image.sprite = std::move(sprite);
                                 image.SetEnabled(true);
                               }));
}

void ClassPlateView::ClaerPlate() {
  // Forgetting the id also turns away a picture that is still loading, which would otherwise show
  // the plate again.
  wanted_.clear();
  Object().GetOrAddComponent<CanvasImage>().SetEnabled(false);
}

void ClassPlateView::SetColor(const Color& color) {
  Object().GetOrAddComponent<CanvasImage>().color = color;
}

Routine2Ptr PvPVSView::Initialize(SceneObject& parent, std::string font) {
  return TheView<PvPVSView>::Create("ui/battle/pvpstart", "PvPStart", parent, [font](PvPVSView& view) {
    for (const Places& side : {Places::Enemy(), Places::Player()}) {
      auto& nick = view.Slot<CanvasText>(side.nick);
      nick.isRich = false;  // a player chose these words
      if (!font.empty()) nick.font = font;
    }
  });
}

PvPVSView* PvPVSView::Instance() {
  return TheView<PvPVSView>::Get();
}

void PvPVSView::SetReference() {
  Rect().Fill();
  OnAnimationEvents([this](const std::string& event) { OnAnimationEvent(event); });
}

Routine2Ptr PvPVSView::Build(Match match) {
  // Changed before the routine copies the match, so that the Animator and BuildSide both see a
  // cup.
  if (match.isSkarvel) match.type = PvPType::CUP;
  return Func([this, match] {
    const PvPType ranked[] = {PvPType::CLASS_MATCH, PvPType::CUP, PvPType::CB, PvPType::RB};
    GetAnimator().SetInteger("PvPType", static_cast<int>(match.type));
    GetAnimator().SetBool("hasStanding", std::ranges::count(ranked, match.type) > 0);
    BuildSide(Places::Player(), match.player, match);
    BuildSide(Places::Enemy(), match.enemy, match);
  });
}

void PvPVSView::BuildSide(const Places& places, const Side& side, const Match& match) {
  const auto set = [&](const char* name, int value) { GetAnimator().SetInteger(places.prefix + name, value); };
  Slot<CanvasText>(places.nick).text = side.name;
  if (side.leader) Slot<CanvasImage>(places.chara).sprite = WholeSprite(side.leader);
  Slot(places.chara).SetActive(Slot<CanvasImage>(places.chara).sprite != nullptr);
  set("Tribe", static_cast<int>(side.tribe));
  set("IkusaIcon", side.isIkusaDeck);
  set("DeckIcon", DeckIconOf(side.deckKind));
  set("OfficialIcon", side.isOfficial ? 1 : side.isAmbassador ? 2 : 0);

  auto& plate = AddTo<ClassPlateView>(Slot(places.classPlate));
  if (match.type == PvPType::CLASS_MATCH) {
    // Glory mode goes before the rank, and the rank before the plain id. If that is empty too,
    // SetClassID hides the plate.
    plate.SetClassID(match.isGloryMode                        ? "R_ALL"
                     : side.classRank != ClassRankId::UNKNOWN ? std::string(EnumName(side.classRank))
                                                              : side.classMatchId);
    GetAnimator().SetBool("isGloryMode", match.isGloryMode);
    set("WinCount", side.gloryWins);
    set("LoseCount", side.gloryLosses);
  } else if (match.type == PvPType::CUP || match.type == PvPType::CB) {
    auto& cup = Slot<RichTextCountAnimation>(places.cupInfo);
    // The ranking segments 0 to 2 stay, and 3 to 5 are skipped without a streak. A ranking of 0
    // with 3 wins shows "-" for the ranking, and the streak.
    for (int segment = RANKING_WORDS; segment <= STREAK_UNIT; ++segment)
      cup.SetSkip(segment, segment >= STREAK_WORDS && side.winStreak == 0);
    cup.SetBoth(STREAK, side.winStreak);
    cup.SetValue(side.ranking);
    if (side.ranking < 1) cup.Segment(RANKING) = {.type = RichTextCountAnimation::DATATYPE::TEXT, .text = "-"};
  } else if (match.type == PvPType::RB) {
    auto& rating = Slot<RichTextCountAnimation>(places.rating);
    for (const int segment : {0, 1}) rating.SetSkip(segment, side.rating < 1);  // nobody tells it of a recorded game
    rating.SetValue(side.rating);
  }
}

// Call it after Build's routine has run, which sets hasStanding and the ranking again and would
// undo part of this. It puts in a rounded ranking with its own words and unit and hides the class
// plates, but leaves the streak segments as Build left them.
void PvPVSView::SetTavelinViewingLabel(int playerRanking, int enemyRanking) {
  for (const char* parameter : {"hasStanding", "isWatched"}) GetAnimator().SetBool(parameter, true);
  for (const auto& [places, ranking] : {std::pair{Places::Player(), playerRanking}, {Places::Enemy(), enemyRanking}}) {
    auto& cup = Slot<RichTextCountAnimation>(places.cupInfo);
    for (int segment = RANKING_WORDS; segment <= RANKING_UNIT; ++segment) cup.SetSkip(segment, false);
    cup.Segment(RANKING_WORDS).text = "<color=#E6B720>順位：";
    cup.Segment(RANKING_UNIT).text = NumberExtentions::RoundedRankingUnit(ranking);
    cup.SetValue(static_cast<double>(NumberExtentions::RoundedRanking(ranking)));
    AddTo<ClassPlateView>(Slot(places.classPlate)).ClaerPlate();
  }
}

// Whatever becomes of the art, the world is shown.
Routine2Ptr PvPVSView::Show(std::function<void()> callback) {
  // All copies of this function share one callback and empty it before the call. So whichever
  // comes first, the ShowWorld event or the end of the routine, is the only one to call it.
  const auto once = [kept = std::make_shared<std::function<void()>>(std::move(callback))] {
    if (const auto showWorld = std::exchange(*kept, nullptr)) showWorld();
  };
  // Runs only when the routine gets here, so the eight seconds count from the start of the
  // animation and not from the call of Show.
  const auto play = [this, once] {
    callback_ = once;
    isAnimationEnd_ = false;
    GetAnimator().SetTrigger("Show");
    return While("the versus intro", [this, end = GameTime().Time() + LONGEST_INTRO] {
      return !isAnimationEnd_ && GameTime().Time() < end;
    });
  };
  return Routine2::Serial(Lazy(play), Routine2::Func(once));
}

void PvPVSView::OnAnimationEvent(const std::string& event) {
  if (event == "PlaySE") AudioManager::PlayAudioEvent(SE::PvP);
  if (event == "Complete") isAnimationEnd_ = true;
  if (event == "ShowWorld" && callback_) std::exchange(callback_, nullptr)();
}

bool ProfileCardsView::IsIgnoreBattleProfileCard() {
  return StaticData::Instance().IgnoreBattleProfileCard.Contains();
}

Routine2Ptr ProfileCardsView::Initialize(SceneObject& parent) {
  if (IsIgnoreBattleProfileCard()) return Routine2::Empty();
  return TheView<ProfileCardsView>::Create("ui/battle/profilecardsview", "ProfileCardsView", parent,
                                           [](HudView& view) { view.Object().SetActive(false); });
}

ProfileCardsView* ProfileCardsView::Instance() {
  return TheView<ProfileCardsView>::Get();
}

void ProfileCardsView::Destroy() {
  TheView<ProfileCardsView>::Destroy();
}

Routine2Ptr ProfileCardsView::Build(CreateCard playerCard, CreateCard enemyCard) {
  return Lazy([=, this] {
    // The cards are made one after the other, and the view, created inactive, appears only when
    // both are done.
    return Routine2::Serial(playerCard(Slot(0)), enemyCard(Slot(1)), Func([this] { Object().SetActive(true); }));
  });
}

void ProfileCardsView::Show() {
  GetAnimator().SetTrigger("Show");
}

}  // namespace game
