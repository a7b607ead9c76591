// The screens at the end of a battle. Where one waits for a tap, it gets one every few seconds.
#include "game/battle/setup/reward_registry.h"
#include "game/definitions/battles/game_mode.h"
#include "game/definitions/cards/meta_card.h"
#include "game/models/profile/user.h"
#include "game/stage/results/clear_view.h"
#include "game/stage/results/series_panels.h"
#include "game/stage/results/versus_view.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

RewardRegistry SampleRewards() {
  RewardRegistry registry;
  // The values go in by position, so they depend on the order in which the fields are declared.
  registry.RankUpInfo = {80, 420, 3, 5, 12, 14, 40, 44, 20, 20, 50, 55, {60, 150, 300, 520}, 99};
  const auto card = [](const char* id, Rarity rarity, bool isNew) {
    return Reward{RewardType::CARD, id, rarity, RarityType::A, isNew, id};
  };
  // The gold's 1250 travels as text in AssetId. The cards run down through four rarities, and the
  // first alone is marked as new.
  registry.Rewards = {{.Type = RewardType::GOLD, .AssetId = "1250", .Name = ""},
                      card("c10", Rarity::RATE_9, true),
                      card("c21", Rarity::RATE_6, false),
                      card("c34", Rarity::RATE_4, false),
                      card("c45", Rarity::RATE_2, false)};
  return registry;
}

// Turns the setting's text into the enumerator of that name. A name that BattleResult lacks leaves
// no value to take, so the text has to match exactly, as in LOSE.
BattleResult Result(const char* usual) {
  return EnumNamed<BattleResult>(Setting("result", usual)).value();
}

Steps Solo() {
  const BattleClearView::Situation situation{.result = Result("CLEAR"),
                                             .isRetryEnable = Setting("retry", "1") == "1",
                                             .hasChanceFstTmReward = true,
                                             .headerLabel = "天空の回廊 -はじまりの草原-",
                                             .category = BattleCategory::TOWER};
  // The bundles are chosen by the same result and retry flag that the view gets, and they are
  // yielded first so that the view finds its panels.
  co_yield BattleWarmup::InitializeCanvasBundles_PvEBattleEnd(situation.result == BattleResult::LOSE,
                                                              situation.isRetryEnable, InitializeResultPanel);
  co_yield BattleClearView::Create(situation, SampleRewards(), ResultActions())->Show();
}

// Either callback may meet a place that was drawn on before. GetOrAddComponent then reuses what is
// there and does not stack a second thumbnail or tag on it.
ResultActions DrawingActions() {
  ResultActions actions;
  actions.drawReward = [](SceneObject& place, const ImmutableRewardModel& reward) {
    place.GetOrAddComponent<QuestRewardThumbnail>().UpdateView(&reward, false);
  };
  actions.drawTag = [](SceneObject& place, const TagModel& tag) {
    place.GetOrAddComponent<TagLabel>().UpdateTag(&tag, 15, 38);
  };
  return actions;
}

Steps Colosseum() {
  using enum BattlePoints::Kind;
  VersusResult values{Result("WIN"), PvPType::COLOSSEUM, PvPReadyType::CS};
  values.opponent = {"よるのたびびと", "c21", ClassMatchId::GO_1, ClassMatchId::GO_0, 128, 77};
  // One line for each kind of points, with a negative one among them; together they make 224. The
  // last line names five cards, three of them without a tribe.
  values.points.details = {{BATTLE, 100},
                           {CONTINUOUS_WIN, 30},
                           {MASU_BONUS, 12},
                           {DAMAGE, 45},
                           {DIFF_COST, -8},
                           {FINISH, 20, {{"c10", Tribe::GOD}}},
                           {CARD_BONUS, 25, {{"c10", Tribe::GOD}, {"c11", Tribe::DEMON}, {"c12"}, {"c13"}, {"c14"}}}};
  values.points.continuousWinCount = 4;
  values.isPointColosseum = true;
  // Over the 5000 that the reward below asks for, while 224 less would be 4896 and still under it.
  // The numbers therefore fit a reward reached in this very battle.
  values.accumulativePoint = 5120;
  // Has to come before the reader, which takes its cards from MetaCardModel::Generator().
  UseContentMaster();
  const RewardReader reader{MetaCardModel::Generator(), 0};
  const JsonNode gold =
      JsonNode::Parse(R"({"reward_type": "gold", "amount": 3000, "text": "5000ptを達成した", "need_point": 5000})");
  const JsonNode challenge = JsonNode::Parse(R"({"text": "一度に5枚以上の駒を返す", "exp": 50})");
  values.rewards = {{gold, reader}};
  // Six copies of one challenge and three of one tag fill the lists with more than a single entry.
  values.clearChallenges.assign(6, {challenge, reader});
  values.rewardTags.assign(
      3, TagModel(JsonNode::Parse(R"({"tag_name": "盤上の旅人", "tag_icon": "crown", "tag_base": "gold_3"})")));
  ResultActions actions = DrawingActions();
  // Reports itself closed at once, so that a screen waiting for the answer goes on without a
  // dialog.
  actions.presentProblemReport = [](const auto& closed) { closed(true); };
  co_yield BattleWarmup::InitializeBundles_PvPEnd(BattleWarmup::VersusResultKind::COLOSSEUM, values.result,
                                                  InitializeResultPanel);
  co_yield ResultView::Create(values, SampleRewards(), actions)->Show();
}

// Both places come in as references, and the coroutine keeps no copy of them, so they have to
// outlive its last step.
Steps ShowProfileCard(SceneObject& card, SceneObject& like) {
  const auto skin = [](const char* id, int grade) { return SkinDTO(id, id, grade, GradePartDTO::Read({}, grade)); };
  const ProfileCardDTO look{.Frame = skin("gold", 4),
                            .Base = skin("night", 3),
                            .Name = skin("wing", 2),
                            .Profile = skin("star", 3),
                            .PanelItems = {{ProfileCardPanelItemKey::LOGIN_COUNT, "88"},
                                           {ProfileCardPanelItemKey::USER_COMMENT, "よろしくお願いします！"}},
                            .Chara = {0, 0, 1, "c21", 3},
                            .NamePlate = {.Username = "よるのたびびと", .DisplayTitles = {}},
                            .Like = {42, false, true}};
  // The task is a named local so that it lives across the yield. Its value may be read after that
  // yield and not before, and the handle in it can still be empty, hence the test before the card
  // is filled.
  const Task<Handle<ProfileCardView>> creating = ProfileCardView::Create(&card);
  co_yield creating.Operation();
  if (const Handle<ProfileCardView> view = *creating.Operation()->value) view->UpdateCard(look);
  const Task<> offering = ProfileCardLikeButtonView::Create(look.Like, &like, [](auto&) {});
  co_yield offering.Operation();
}

// Takes step 0 to 2, from SI_3 up to SI_1, and relies on those enumerators following one another.
// Each class spans 120 points and begins where the one before ends: step 0 runs from 300 to 420,
// step 1 from 420 to 540.
ClassStanding Silver(int step, int point) {
  constexpr const char *PLATES[] = {"SI_3", "SI_2", "SI_1"}, *NAMES[] = {"シルバーC", "シルバーB", "シルバーA"};
  const ClassMatchId id = static_cast<ClassMatchId>(static_cast<int>(ClassMatchId::SI_3) + step);
  return {id, PLATES[step], NAMES[step], point, 300 + 120 * step, 420 + 120 * step};
}

ClassProgress SampleProgress() {
  using enum BattleResult;
  // A name that none of the tests knows ends at the last line, which is also where up goes: 400 to
  // 435, past the border at 420.
  const std::string change = Setting("class", "up");
  // From 425 to 405, back under the border at 420, so the class drops by one step.
  if (change == "down") return {Silver(1, 425), Silver(0, 405)};
  if (change == "same") return {Silver(1, 450), Silver(1, 485)};
  // Two wins out of the two needed: the points stay at 420, and the class rises through the
  // promotion alone.
  if (change == "cleared")
    return {Silver(0, 420), Silver(1, 420), PromotionStanding{{WIN, LOSE, WIN}, 2, 2, true, true}};
  if (change == "failed") return {Silver(0, 420), Silver(0, 360), PromotionStanding{{LOSE, LOSE, UNKNOWN}, 1, 2, true}};
  // Reaches 420 exactly but stays in the lower class, with no matches played yet and the flag for
  // a beginning promotion set.
  if (change == "begins") return {Silver(0, 395), Silver(0, 420), {}, true};
  return {Silver(0, 400), Silver(1, 435)};
}

Steps ClassMatch() {
  using enum BattleWarmup::VersusResultKind;
  const bool isGlory = Setting("glory", "0") == "1";
  VersusResult values{Result("WIN"), PvPType::CLASS_MATCH, isGlory ? PvPReadyType::GM : PvPReadyType::CM};
  values.opponent = {"よるのたびびと", "c21", ClassMatchId::GO_1, ClassMatchId::GO_0, 128, 77};
  values.points.details = {{BattlePoints::Kind::BATTLE, 100}, {BattlePoints::Kind::CONTINUOUS_WIN, 20}};
  values.points.continuousWinCount = 3;
  // The four decks cover a small gain, a gain that reaches 100 of 100, a number that stays the
  // same, and zero.
  values.masteries = {{{7, 8, 100}, {99, 100, 100}, {31, 31, 100}, {0, 0, 100}}};
  // One of the two is filled, by the same flag that chose the ready type above and chooses the
  // bundles below. All three have to agree.
  if (isGlory)
    values.glory = {2, 1, 3, 1, 20, 980};
  else
    values.classProgress = SampleProgress();
  ResultActions actions;
  if (!isGlory) actions.createOpponentCard = ShowProfileCard;
  const auto kind = isGlory ? GLORY_MODE : CLASS_MATCH;
  co_yield BattleWarmup::InitializeBundles_PvPEnd(kind, values.result, InitializeResultPanel);
  co_yield ResultView::Create(values, SampleRewards(), actions)->Show();
}

template <class Panel, class Values>
Routine2Ptr ShowPanel(BattleWarmup::ResultCanvasView kind, Values values) {
  // Lazy puts off the body until InitializeResultPanel has finished, because ThePanel has nothing
  // to return before that. The values are captured by copy, since the caller's locals are gone by
  // the time this runs.
  return Routine2::Serial(InitializeResultPanel(kind), Routine2::Lazy([values] {
                            Panel& panel = *ThePanel<Panel>();
                            panel.SetContentArea(450, 285);
                            // WaitTap is what holds the chain here, and Ending's regular taps are
                            // what let it go on to the next panel.
                            return Routine2::Serial(panel.Show(values), panel.WaitTap(), panel.Hide());
                          }));
}

// A plain function and not a coroutine: it builds the whole chain at once and returns it. The
// background goes first, then the panels take turns, each loaded when its turn comes. In each line
// the panel type and the Kind have to name the same view.
Steps Series() {
  using Kind = BattleWarmup::ResultCanvasView;
  using enum BattleResult;
  // The same standing as in ClassMatch, but with 20 points lost in place of 20 won.
  const GloryProgress glory{2, 1, 3, 1, -20, 980};
  const DeckMasteries counters{{{7, 7, 100}, {99, 100, 100}, {31, 31, 100}, {0, 0, 100}}};
  return Routine2::Serial(
      InitializeResultPanel(Kind::CanvasBackgroundDisplay),
      Routine2::Func([] { CanvasBackgroundDisplay::Instance()->Show(); }),
      ShowPanel<GloryModeResultView>(Kind::GloryModeResultView, glory),
      ShowPanel<GloryModePointView>(Kind::GloryModePointView, glory),
      ShowPanel<BO3ResultView>(Kind::BO3ResultView, BO3ResultView::Series{LOSE, UNKNOWN, LOSE, {WIN, LOSE}, true}),
      ShowPanel<AkashiView>(Kind::AkashiView, counters));
}

// Owns one screen's run: Of opens the stage and starts the routines on this component, and
// OnDestroy closes the stage again. The two have to stay paired, so the component has to live as
// long as the screen is shown.
class Ending : public Component {
 public:
  static std::function<void()> Of(Steps (*screen)()) {
    return [screen] {
      StageSetup::Open(GameMode::QUEST);
      auto& ending = SceneObject::Create("Ending").AddComponent<Ending>();
      // The screen function is called while the chain is being put together, before the chain has
      // run LoadScene. A plain function such as Series must therefore leave whatever needs the
      // scene to Lazy or Func.
      ending.StartRoutine(Routine2::Serial(StageSetup::LoadScene(), screen()));
      // Runs beside the screen and not after it, since the screen may be standing still until a
      // tap comes.
      ending.StartRoutine(Tap());
    };
  }

 private:
  // Has no end of its own and waits before each tap, so the first comes after 4 seconds and not
  // while the stage is being opened.
  static Steps Tap() {
    for (;;) {
      co_yield Routine2::Wait(4);
      TouchDetector::Tap();
    }
  }
  void OnDestroy() override { StageSetup::Close(); }
};

// The settings named in these texts are read by the functions above through Setting, so a new
// value has to be added in both places.
const Page PAGES[] = {
    {"result", "The end of a quest (--set result=CLEAR|LOSE|GIVEUP, retry=0)", Ending::Of(Solo)},
    {"resultversus", "The end of a colosseum's battle (--set result=WIN|LOSE|NOGAME)", Ending::Of(Colosseum)},
    {"resultclass",
     "The end of a class match (--set result=WIN|LOSE, glory=1, class=up|down|same|cleared|failed|begins)",
     Ending::Of(ClassMatch)},
    {"resultseries", "Glory mode, best of three and deck mastery", Ending::Of(Series)},
};

}  // namespace
}  // namespace gallery
