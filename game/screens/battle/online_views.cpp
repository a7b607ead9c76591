#include "game/screens/battle/online_views.h"

#include "game/base/numbers/chance.h"
#include "game/base/numbers/motion.h"
#include "game/base/view/layout_utils.h"
#include "game/base/waiting/tween.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/cards/card.h"
#include "game/screens/battle/lent_views.h"
#include "game/screens/battle/opening.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/pvp.h"
#include "game/services/online/royal_battle_state.h"
#include "game/stage/hud/versus_intro.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/frame/bridge/online_bridge.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

Routine2Ptr Gliding(std::function<void(float)> step) {
  return Tween::Create(0, 1, 0.4f, 0, Easing::easeInOutExpo)->OnUpdate(std::move(step))->ToRoutine();
}

// In pixels of the screen. Both players' profile cards, or changing messages above tips, or room for the opening.
class MatchingScreen : public AppDisplayObjectContainer {
 public:
  using Part = BattleStartView::Frame::Part;

  MatchingScreen() : background_(AddChild(std::make_shared<BackgroundView>())) {
    background_->ShowPlace("arena");
    visible = false;
  }

  void SetStyle() {
    if (showsCards_) background_->ChangeStyle(BackgroundStyle::BLACK);
    background_->alpha = OpeningFacade::IsPlayable() ? 0 : 1;  // the film lies below
  }

  void SetNavLabel(const std::string& title) {
    EndPart(navigationBar_);
    navigationBar_ = AddChild(frame_.createNavigationBar(title));
    navigationBar_->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT;
  }

  void SetProgress(float progress) {
    if (loading_) frame_.setProgress(loading_, progress);
  }

  Steps Show() {
    const auto self = std::static_pointer_cast<MatchingScreen>(shared_from_this());
    if (!loading_) loading_ = frame_.createLoadingBar(*this, [] {});
    SetProgress(0);
    if (OpeningFacade::IsPlayable()) {
      MakeRoomForOpening();
      co_yield FadeIn();
      co_return;
    }
    if (showsCards_) {
      co_yield BuildCards();
      co_yield FadeIn();
      if (ProfileCardsView* cards = ProfileCardsView::Instance()) cards->Show();
      co_return;
    }
    co_yield BattleWarmup::InitializeSwfBundles_PvPCommon();
    const auto takeTips = [self](Part tips) { self->tips_ = std::move(tips); };
    if (!tips_) co_yield frame_.createTipsView(self, takeTips);
    if (!parent()) co_return EndPart(tips_);
    if (!message_) AddMessages();
    co_yield FadeIn();
    if (message_ && !messageTask_) messageTask_ = StartStageRoutine(CycleMessages(message_, messages_));
  }

  Routine2Ptr FadeIn() {
    if (std::exchange(visible, true)) return Routine2::Empty();
    alpha = 0;
    return Gliding([self = shared_from_this()](float share) { self->alpha = share; });
  }

  Routine2Ptr FadeOut() {
    ProfileCardsView::Destroy();
    return Routine2::Serial(Gliding([self = shared_from_this()](float share) { self->alpha = 1 - share; }),
                            Routine2::Func([self = shared_from_this()] { self->visible = false; }));
  }

  void StopMessageTask() {
    StopStageRoutine(std::exchange(messageTask_, nullptr));
    if (const auto message = std::exchange(message_, nullptr)) message->RemoveFromParent();
  }

  void Destroy() override {
    for (Part* part : {&navigationBar_, &loading_, &tips_}) EndPart(*part);
    AppDisplayObjectContainer::Destroy();
  }

 private:
  void EndPart(Part& part) const {
    if (!part) return;
    frame_.destroy(part);
    std::exchange(part, nullptr)->RemoveFromParent();
  }

  static Steps DrawCard(UserModel user, ObjectRef place) {
    const Task<> drawing = ProfileCardView::Draw(std::move(user), place);
    co_yield drawing.Operation();
  }

  static Steps BuildCards() {
    const auto cardOf = [](const UserModel& user) {
      return [user](SceneObject& place) { return Hosted(DrawCard(user, &place)); };
    };
    co_yield ProfileCardsView::Initialize(*CurrentScene().UIOverlayCanvas);
    const PvPOpponentPtr opponent = MainBattleBridge::PvPOpponent();
    if (ProfileCardsView* cards = ProfileCardsView::Instance(); cards && opponent)
      co_yield cards->Build(cardOf(UserManager::Instance().User()), cardOf(*opponent));
  }

  std::shared_ptr<MovieClip> AddWords(std::string_view symbol, int frame, float toY) {
    const auto clip = AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_PVP, symbol));
    clip->gotoAndStop(frame);
    Scale(*clip, LayoutUtils::MIN_SCALE);
    clip->x = LayoutUtils::STAGE_W / 2;
    clip->y = toY;
    return clip;
  }

  void ShowNotice(int frame, float toY) {
    if (notice_) notice_->RemoveFromParent();
    notice_ = AddWords("pvpAttetion", frame, toY);
  }

  // The message in the middle between the bar and the tips, the notice between it and the tips.
  void AddMessages() {
    const float top = LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H, bottom = tips_->y;
    const bool onlyWatches = CurrentScene().IsGameModePlayback();
    message_ = AddWords("message", 1, (top + bottom) / 2);
    message_->gotoAndStop("watching");
    const int total = message_->totalFrames(), ofWatchers = message_->currentFrame();  // 1: it has none for them
    messages_ = {onlyWatches ? ofWatchers : 1, onlyWatches || ofWatchers == 1 ? total : ofWatchers - 1};
    message_->gotoAndStop(messages_.first);
    message_->alpha = 0;
    if (!onlyWatches) ShowNotice(1, std::lerp(message_->y + message_->height(), bottom, 0.4f));
  }

  void MakeRoomForOpening() {
    constexpr float ABOVE_LOADING_BAR = 200;
    StopMessageTask();
    EndPart(tips_);
    ShowNotice(2, LayoutUtils::STAGE_H - ABOVE_LOADING_BAR * LayoutUtils::MIN_SCALE);
  }

  static Steps CycleMessages(std::shared_ptr<MovieClip> message, std::pair<int, int> frames) {
    constexpr float WAY = 50, HOLDS = 3;
    const auto place = [message, restingY = message->y](float offset) {
      message->alpha = 1 - std::abs(offset);
      message->y = restingY + WAY * offset;
    };
    const auto come = [place](float share) { place(share - 1); };
    for (;;) {
      co_yield Gliding(come);
      co_yield WaitForSeconds(HOLDS);
      co_yield Gliding(place);
      message->gotoAndStop(MathUtils::RandomNumber(frames.first, frames.second));
    }
  }

  const BattleStartView::Frame frame_ = StartViewFrame();
  const bool showsCards_ = CurrentScene().IsGameModePvP() && !ProfileCardsView::IsIgnoreBattleProfileCard() &&
                           (!RoyalBattleState::IsAvairable() || RoyalBattleState::Instance()->Series.Round() == 1);
  std::shared_ptr<BackgroundView> background_;
  Part navigationBar_, loading_, tips_;
  std::shared_ptr<MovieClip> message_, notice_;
  std::pair<int, int> messages_;  // the first and the last that are for him
  RoutineHandle messageTask_;
};

struct TheMatchingScreen {
  std::shared_ptr<MatchingScreen> view;
  ~TheMatchingScreen() { EndView(view); }
};

std::shared_ptr<MatchingScreen>& Matching() {
  return StageState<TheMatchingScreen>().view;
}

MatchingScreen& MatchingOrNew() {
  if (!Matching()) {
    Matching() = Overlay2DCamera::AddToDisplayList(std::make_shared<MatchingScreen>(), false, Layer::CONTENT);
    Matching()->SetStyle();
  }
  return *Matching();
}

struct LeaderPictures {
  std::shared_ptr<Texture> player, enemy;
};

PvPVSView::Side VersusSideOf(const PvPVSPresentation::Player& who, bool isPlayers) {
  const PvP& pvp = PvP::Instance();
  const BattlePlayer& record = isPlayers ? pvp.Player : pvp.Opponent;
  const PvPStanding& standing = isPlayers ? pvp.PlayersStanding() : pvp.OpponentsStanding();
  const Ikusa& ikusa = BattleContext::Instance().Ikusa;
  const LeaderPictures& pictures = StageState<LeaderPictures>();
  const bool isClassMatch = pvp.PvPType == PvPType::CLASS_MATCH;
  return {.tribe = who.Leader ? who.Leader->Tribe : Tribe::UNKNOWN,
          .name = who.Name,
          .isOfficial = who.IsOfficial,
          .isAmbassador = who.IsAmbassador,
          .isIkusaDeck = isPlayers ? ikusa.IsIkusaRuleOwnDeck : ikusa.IsIkusaRuleOpponentDeck,
          .leader = isPlayers ? pictures.player : pictures.enemy,
          .deckKind = record.DeckKind,
          .classMatchId = std::string(isClassMatch ? EnumName(record.ClassMatchId) : ""),
          .classRank = isClassMatch ? record.ClassRankId : record.LastClassRankId,
          .winStreak = standing.ContinuousWinCount,
          .ranking = standing.Ranking,
          .rating = who.Rating,
          .gloryWins = standing.WinCount,
          .gloryLosses = standing.LoseCount};
}

}  // namespace

// --- The matching screen

bool PvPLoadingView::Exists() {
  return Matching() != nullptr;
}

void PvPLoadingView::SetStyle() {
  MatchingOrNew().SetStyle();
}

void PvPLoadingView::SetNavLabel(const std::string& title) {
  MatchingOrNew().SetNavLabel(title);
}

Routine2Ptr PvPLoadingView::Show() {
  return Routine2::Lazy([] { return Hosted(MatchingOrNew().Show()); });
}

Routine2Ptr PvPLoadingView::HideTemporary() {
  return Routine2::Lazy([] { return Exists() ? Matching()->FadeOut() : Routine2::Empty(); });
}

Routine2Ptr PvPLoadingView::Hide() {
  return Routine2::Serial(HideTemporary(), Routine2::Func(Destroy));
}

void PvPLoadingView::SetProgress(float progress) {
  if (Exists()) Matching()->SetProgress(progress);
}

void PvPLoadingView::StopMessageTask() {
  if (Exists()) Matching()->StopMessageTask();
}

void PvPLoadingView::Destroy() {
  StopMessageTask();
  ProfileCardsView::Destroy();
  EndView(Matching());
}

// --- Face to face

Routine2Ptr PvPVSPresentation::Initialize(std::string playersLeaderAssetId, std::string enemyLeaderAssetId) {
  return Routine2::Serial(LoadCharaPicture(std::move(playersLeaderAssetId), "boss",
                                           [](auto loaded) { StageState<LeaderPictures>().player = loaded; }),
                          LoadCharaPicture(std::move(enemyLeaderAssetId), "boss",
                                           [](auto loaded) { StageState<LeaderPictures>().enemy = loaded; }));
}

Routine2Ptr PvPVSPresentation::LoadPvPStart() {
  return Routine2::Lazy([] { return PvPVSView::Initialize(*CurrentScene().BattleUICanvas); });
}

Routine2Ptr PvPVSPresentation::Show(int waveId, bool isRecovering, Player player, Player enemy,
                                    std::function<void()> callback) {
  const auto showWorld = [callback = std::move(callback)] {
    Overlay2DCamera::ActivateSafeArea(true);
    if (callback) callback();
  };
  return Routine2::Lazy([=] {
    const Handle<PvPVSView> view = waveId <= 1 && !isRecovering ? PvPVSView::Instance() : nullptr;
    if (!view) return Routine2::Func(showWorld);
    const PvP& pvp = PvP::Instance();
    const PvPVSView::Match match{pvp.PvPType, pvp.IsSkarvel(), pvp.IsGloryMode(), VersusSideOf(player, true),
                                 VersusSideOf(enemy, false)};
    const auto prepare = [view, match] {
      if (view && CurrentScene().IsGameModePlayback())
        view->SetTavelinViewingLabel(match.player.ranking, match.enemy.ranking);
      Overlay2DCamera::ActivateSafeArea(false);
    };
    return Routine2::Serial(
        {view->Build(match), Routine2::Func(prepare), view->Show(showWorld), Routine2::Func(Destroy)});
  });
}

void PvPVSPresentation::Destroy() {
  StageState<LeaderPictures>() = {};
  TheView<PvPVSView>::Destroy();
}

}  // namespace game
