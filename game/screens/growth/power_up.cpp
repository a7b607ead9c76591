// A card is powered up: its materials are put together, spent, and what has come of it is shown.
#include "engine/run/container.h"
#include "game/definitions/app/screens/growth.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/growth/auto_selection.h"
#include "game/screens/growth/growth.h"
#include "game/screens/growth/growth_requests.h"
#include "game/screens/growth/invitation_pause.h"
#include "game/screens/growth/power_up_materials.h"
#include "game/screens/growth/refusals.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/cards/growth/animation_scene.h"
#include "game/ui/cards/own_cards.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/tutorial_view.h"

namespace game {
namespace {

// The server's answer reaches the player's record whatever has become of the screen.
Task<> PowerUp(MetaCard card, MetaCards materials, PowerUpForecast forecast,
               std::function<void(PowerUpResultModel)> done) {
  // A lent card belongs to the tutorial: its result comes from the lesson, and the player's record
  // is left untouched.
  const bool isLesson = IsLentForPowerUp(*card);
  Task<PowerUpResultModel> asking;
  if (isLesson)
    asking = GrowthLessons::EndPowerUp();
  else
    asking = PowerUpAPIRepository::PowerUp(*card, materials, forecast);
  const PowerUpResultModel result = co_await asking;
  // The record is brought up to date before `done` runs, so whatever the screen does next already
  // finds the spent materials gone.
  if (!isLesson) UserManager::Instance().UpdatePowerUpResult(result, materials);
  done(result);
}

// One skill below its maximum is enough: with the first at its limit and the second not, this is
// true.
bool CanRaiseSkill(const MetaCardModel& card) {
  return !PowerUpValidator::IsMaxLevelSkill(card.Skill_Primary.get()) ||
         !PowerUpValidator::IsMaxLevelSkill(card.Skill_Secondary.get());
}

// Carries one card through round after round. Enter() builds the view from the card and the picks,
// the material screen or the automatic choice fills the picks, and Execute() asks, checks and
// sends them. ShowResult() plays the scene and opens the card's detail, and when that closes,
// Finish() starts the next round or leaves. Enter() runs again after each screen closed above, so
// it must cope with a view, a store and picks left from before.
class PowerUpViewController : public AppViewController {
 public:
  PowerUpViewController(DisplayObjectContainer& container, const PowerUpScreen& screen)
      : AppViewController(container, Content::CARD_BOX_POWER_UP, "強化 合成"), card_(screen.card) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(false);  // he sees his gold
  }

  bool BackableByAndroidBackButton() const override { return !IsTutorialShown(); }

  void Disappear(bool animated) override {
    // Invitations come again as soon as the screen is left, even in the middle of a result.
    // Resetting twice does no harm, since an empty optional stays empty.
    pause_.reset();
    RemoveView();
    AppViewController::Disappear(animated);
  }

  void Destroy() override {
    pause_.reset();
    // The material lists keep their tab states only while this screen lives, so the next card
    // starts with fresh ones.
    CardBoxStateCache::Unset(CardBoxCacheKey::POWER_UP_MATERIAL);
    AppViewController::Destroy();
  }

 private:
  // Also when another screen has been closed above it: it follows what has become of the box.
  Task<> Enter() override {
    RemoveView();
    // ShowResult() has lengthened the title, so each entry puts the plain one back.
    if (auto* navigation = NavigationController()) navigation->SetTitle(Title);
    store_ = UserManager::Instance().LastDeckStore();
    // A store that is still current is used as it is. Only a missing or dirty one costs a request.
    if (!store_ || store_->IsDirty()) {
      store_ = co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
    }
    store_->ChangeContext(DeckKind::NORMAL);  // the figures are those of the normal decks
    // Needs the store from above, and comes before the check, which is asked for by the card's id.
    if (!FollowBox()) {
      Pop();
      co_return;
    }
    // The lesson brings its own check for a lent card, so the server isn't asked. In later entries
    // check_ is already set and both steps are skipped.
    if (!check_ && IsLentForPowerUp(*card_)) check_ = GrowthLessons::PowerUp().Check;
    if (!check_) {
      PowerUpCheckModel check = co_await PowerUpAPIRepository::Check(card_->Id);
      check_ = std::make_shared<PowerUpCheckModel>(std::move(check));
    }
    const ObjectRef thumbnail = co_await LoadTemplate(AssetNameTable::Thumbnail("CardThumbnail"));
    const ObjectRef typeIcon = co_await LoadTemplate(AssetNameTable::Thumbnail("CardTypeIconView"));
    view_ = co_await LoadTemplate("canvas/powerup_top", "PowerUpTopView");
    // The lock is lifted only when all three templates are loaded, and the view is built right
    // after without another wait.
    ApplicationLock::Unlock();
    Build(*view_, *thumbnail, *typeIcon);
    if (!IsLentForPowerUp(*card_)) co_return;
    co_await Teach();
  }

  // The view and the tutorial's marks must both use this camera, or the marks would miss the
  // buttons.
  Camera& CanvasCamera() const {
    return IsModal() ? CameraHelper::Canvas_Camera_29() : CameraHelper::Canvas_Camera_14();
  }

  // Runs on each entry with a lent card and tells by the picks where the lesson stands: with none
  // it leads to the reinforce list, and on the way back, with the material picked, to the button
  // that executes.
  Task<> Teach() {
    const bool isReady = !materials_.Empty();
    Task<int> tapping =
        ShowTutorial(isReady ? TutorialStep::PowerUpExecButton : TutorialStep::PowerUpTopReinforceButton,
                     {topView_->ButtonArea(isReady ? "ExecButton" : "Material/ReinforceBox", CanvasCamera())});
    co_await tapping;
    isReady ? Run(Execute(), OnFailure::STAY) : PushMaterialBox(PowerUpMaterialCardBox::REINFORCE);
  }

  void Build(SceneObject& view, const SceneObject& thumbnail, const SceneObject& typeIcon) {
    ShowCanvas(view, CanvasCamera());
    topView_ = &view.AddComponent<PowerUpTopView>();
    // The callbacks are guarded, so a tap that is still on its way does nothing once the screen is
    // gone.
    topView_->Initialize(
        thumbnail, typeIcon, IsModal(),
        {.card = WhileAlive([this](const MetaCard& card, bool isLongTouch) { SelectCard(card, isLongTouch); }),
         .materialBox = WhileAlive([this](PowerUpMaterialCardBox box) { PushMaterialBox(box); }),
         .exec = WhileAlive([this] { Run(Execute(), OnFailure::STAY); }),
         .autoSelect = WhileAlive([this] { Run(SelectAutomatically(), OnFailure::STAY); })});
    UpdateView();
  }

  void UpdateView() {
    // There is no view while a result is shown or the screen is hidden, yet an automatic choice or
    // a closed detail may still end up here.
    if (!topView_) return;
    // The last argument is true as long as at least one of the results checked for the automatic
    // choice is still open.
    topView_->UpdateView(card_, materials_, Forecast(),
                         !AutoPowerUpService::CheckResultStatus(*check_, *card_, materials_).All());
  }

  void RemoveView() {
    // The handle is cleared before its object is destroyed, and view_ is emptied in the same step
    // as it is read, so a second call finds nothing to do.
    topView_ = nullptr;
    if (const ObjectRef view = std::exchange(view_, {})) view->Destroy();
  }

  // False when the card itself has gone.
  bool FollowBox() {
    // The store may hold a newer object for the same id, so the card is fetched again and the
    // picks are filtered against the same box.
    const MetaCard card = store_->CardBox().Item(card_->UqId);
    if (!card) return false;
    card_ = card;
    materials_ = materials_.Filter(store_->CardBox());
    return true;
  }

  PowerUpForecast Forecast() const { return {*check_, *card_, materials_.Cards()}; }

  // --- Choosing

  void SelectCard(const MetaCard& card, bool isLongTouch) {
    const bool isBase = card->UqId == card_->UqId;
    // A short tap on the card itself goes back, and one on a material opens the lists to change
    // the picks.
    if (!isLongTouch) return isBase ? Pop() : PushMaterialBox(PowerUpMaterialCardBox::NORMAL);
    if (card->HasCardBankUqId())
      return CardDetailFactory::PresentCardBank(card->Id, CardBankCardDetailContext::WithoutMenu(), nullptr);
    PossessionCardDetailContext context;
    // Only the card being powered up can be protected from here, and only its detail gets the deck
    // store.
    context.Protectable = isBase;
    if (isBase) context.DeckStore = store_;
    CardDetailFactory::PresentPosession(card, context, WhileAlive([this](const auto& closed) {
                                          // A detail that leads to this very screen just refreshes
                                          // it. When LeaveFor() has navigated away, the view must
                                          // be left alone.
                                          if (closed.ToContent != Content::CARD_BOX_POWER_UP_TOP && LeaveFor(closed))
                                            return;
                                          UpdateView();
                                        }));
  }

  void PushMaterialBox(PowerUpMaterialCardBox box) {
    const auto complete = [this](PowerUpMaterials materials) {
      // The picks are stored before the pop, because the entry that follows builds the view from
      // them.
      materials_ = std::move(materials);
      Pop();
    };
    Push(MakePowerUpMaterials(Container(), {box, check_, card_, materials_, WhileAlive(complete)}));
  }

  Task<> SelectAutomatically() {
    materials_ = co_await AutoPowerUpUsecase::StartAutoSelect(check_, store_, card_, materials_);
    UpdateView();
  }

  // --- Spending

  Task<> Execute() {
    // Questions come first, each ending the attempt unless he agrees. The refusal is checked after
    // them, so it judges the picks just before they are sent, and only then are the input locked
    // and invitations held off.
    if (materials_.Empty()) co_return;
    if (check_->ContainARankNormalCards(materials_.Cards())) {
      if (const int answer = co_await PowerUpAlertFactory::CreatePowerUpARankNormalCards().WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
    }
    // Asks only when the plus values would go beyond what the card can take, and names the excess
    // of each.
    if (const auto excess = check_->OverflowPlus(*card_, materials_.Cards()); excess.IsOverflow) {
      if (const int answer =
              co_await PowerUpAlertFactory::CreateOverflowPlus(excess.HP, excess.ATK).WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
    }
    if (RefuseToSpend(SpentFor::POWER_UP, materials_.Cards(), *store_)) co_return;
    ApplicationLock::Lock();
    pause_.emplace();
    const MetaCard before = card_;  // the box gets another one
    const auto done = [this, before](const PowerUpResultModel& result) {
      Run(ShowResult(before, result), OnFailure::STAY);
    };
    // After an error the picks may have been spent all the same, so the screen doesn't stay with
    // them but leads to the top.
    const auto leave = [this](const APIError&) {
      NavigationController()->PopToTopViewController(Content::UNKNOWN, NavigationOptions());
    };
    // The request gets its own copies of the card, the materials and the forecast, so it can end
    // without the screen. Only the two callbacks depend on it.
    CardParting::Send(PowerUp(before, materials_.Cards(), Forecast(), WhileAlive(done)), WhileAlive(leave));
  }

  // --- What has come of it

  Task<> ShowResult(MetaCard before, PowerUpResultModel result) {
    // The figures are loaded while the lock from Execute() still holds, so he can't tap the old
    // view before it is removed.
    Task<> loading = MainAnimationScene::LoadFigures({before->AssetId});
    co_await loading;
    ApplicationLock::Unlock();
    RemoveView();
    // Empties the picks as it reads them: they are spent and must not be offered in the next
    // round.
    const MetaCards materials = std::exchange(materials_, PowerUpMaterials()).GroupedCards();
    Task<> showing = MainAnimationScene::Show(
        [=](MainAnimationScene& scene) { return scene.StartPowerUp(before, materials, result); });
    co_await showing;
    NavigationController()->SetTitle(*Title + "結果");
    // From here on the screen is about the card as it came out, and the detail below shows it
    // beside the old one.
    card_ = result.CardAfter;
    auto context = PossessionCardDetailContext::WithMenu(store_);
    if (IsLentForPowerUp(*before)) context.SpecialInfo = CardSpecialInfo::CreateTutorialPowerUpAfterCard();
    CardDetailFactory::PresentPowerUp(before, card_, context, WhileAlive([this, result](const auto& closed) {
                                        if (closed.ToContent == Content::CARD_BOX_POWER_UP_TOP) return Finish(false);
                                        // Offers follow only if the detail named no destination
                                        // and the card still exists. Experience going from 100 to
                                        // 250 counts as learnt, while 100 to 100 doesn't, so there
                                        // is no offer to evolve after a gain in skills alone.
                                        if (!LeaveFor(closed))
                                          Run(OfferMore(result.EXP.Before < result.EXP.After), OnFailure::POP);
                                      }));
  }

  // Whether a detail leads out of this screen.
  bool LeaveFor(const PosessionCardDetailCloseParams& closed) {
    // The order matters: the newer store first, then the card in it. A destination chosen in the
    // detail goes before the pop for a lost card, so the two never both navigate.
    AdoptNewerStore(store_);
    const bool isGone = !FollowBox();
    if (closed.ToContent != Content::UNKNOWN) {
      CardBoxNavigator::FromCardDetail(*NavigationController(), closed);
      return true;
    }
    if (isGone) Pop();
    return isGone;
  }

  Task<> OfferMore(bool hasLearnt) {
    // Evolution is offered only if this round gave experience and the card is at its maximum
    // level. If he declines, the offer for skills below is still considered.
    if (card_->IsMaxLevel() && hasLearnt && card_->ExistEvolutionCard(APIClock::Now())) {
      if (const int answer = co_await PowerUpAlertFactory::CreatePowerUpToEvolution().WaitUntilSelected();
          answer == AlertIndex::POSITIVE) {
        CardBoxNavigator::Evolution(*NavigationController(), card_);
        co_return;
      }
    }
    const PowerUpMaterialSameSkillService materials(*Application::Services().Resolve<CardBankCardConverter>());
    // Asked only if it can lead somewhere: a skill has room to grow and a card with the same skill
    // lies in the box or the bank.
    if (card_->IsMaxLevel() && CanRaiseSkill(*card_) &&
        materials.SameSkillCardExists(card_, store_->GetAllPosessionCards(), UserManager::Instance().CardBank)) {
      const int answer = co_await Alert::Create("スキル強化確認", "続けて、この駒をスキル強化しますか？",
                                                AlertLabel::POSITIVE, AlertLabel::NEGATIVE)
                             .WaitUntilSelected();
      Finish(answer == AlertIndex::POSITIVE);
    } else {
      Finish(false);
    }
  }

  void Finish(bool goesOnWithSkills) {
    // The result has been seen, so invitations may come again whichever way it goes on.
    pause_.reset();
    // Goes to the same-skill list if he wants that, leaves if the card can't be powered up
    // further, and otherwise enters anew with the picks emptied.
    if (goesOnWithSkills)
      PushMaterialBox(PowerUpMaterialCardBox::SAME_SKILL);
    else if (PowerUpValidator::GetPowerUpDisableReason(*card_) != CardDisableReason::OK)
      Pop();
    else
      EnterAnew(OnFailure::POP);
  }

  MetaCard card_;
  PowerUpMaterials materials_;
  std::shared_ptr<const PowerUpCheckModel> check_;  // for as long as the screen lives
  std::shared_ptr<DeckStore> store_;
  std::optional<InvitationPause> pause_;
  ObjectRef view_;
  // Points into view_, so it is valid only as long as that object lives.
  Handle<PowerUpTopView> topView_;
};

}  // namespace

void RegisterPowerUpScreens() {
  Screens::Register<PowerUpScreen>(Screens::Maker<PowerUpViewController, PowerUpScreen>);
}

}  // namespace game
