/*
 * Connects the frame loop with the features, so that other code can load a scene or start a flow
 * without including whoever carries it out. ApplicationMain::OnCreate calls RegisterFeatures,
 * ahead of the assets, the title and the first set-up. Widgets, scenes and shared flows are
 * registered first, then the screens of one feature after another.
 */
#include "game/start/features.h"

#include "engine/run/scene.h"
#include "game/base/waiting/routine_host.h"
#include "game/screens/battle/battle.h"
#include "game/screens/cards/cards.h"
#include "game/screens/championship/championship.h"
#include "game/screens/class_match/class_match.h"
#include "game/screens/colosseum/colosseum.h"
#include "game/screens/cups/cups.h"
#include "game/screens/decks/decks.h"
#include "game/screens/events/events.h"
#include "game/screens/first_steps/first_steps.h"
#include "game/screens/friends/friends.h"
#include "game/screens/gacha/gacha.h"
#include "game/screens/gifts/gifts.h"
#include "game/screens/growth/growth.h"
#include "game/screens/guide/guide.h"
#include "game/screens/half_time/half_time.h"
#include "game/screens/home/home.h"
#include "game/screens/login_bonus/login_bonus.h"
#include "game/screens/menu/menu.h"
#include "game/screens/missions/missions.h"
#include "game/screens/offers/offers.h"
#include "game/screens/panel_missions/panel_missions.h"
#include "game/screens/profile/profile.h"
#include "game/screens/profile_cards/profile_cards.h"
#include "game/screens/purchase/purchase.h"
#include "game/screens/royal/royal.h"
#include "game/screens/selection/selection.h"
#include "game/screens/settings/settings.h"
#include "game/screens/shop/shop.h"
#include "game/screens/stamps/stamps.h"
#include "game/screens/tournaments/tournaments.h"
#include "game/screens/versus/versus.h"
#include "game/screens/viewing/viewing.h"
#include "game/screens/web/web.h"
#include "game/services/app/application.h"
#include "game/services/data/user_manager.h"
#include "game/start/title_view.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/growth/animation_scene.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/messages_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/season_result.h"
#include "game/ui/widgets/canvas/canvas_view.h"

namespace game {
namespace {

// The routine pauses at the hint panel and calls done only when it is resumed, so whoever started
// the flow goes on after the panel. The flow is taken by value, because the routine lives on after
// the handler that received it by reference has returned.
Steps TellUnlocked(UnlockContentsFlow flow) {
  co_yield HintPanelFactory::PresentUnlockContentIfRequired(flow.categories);
  flow.done();
}

}  // namespace

void RegisterFeatures() {
  RegisterCanvasWidgets();
  // ApplicationMain::Restart loads this scene to clear the stage, so it builds nothing on purpose.
  GameScenes().Register(ApplicationScene::RESET, [] {});
  TitleView::RegisterScenes();
  MainScene::Register();
  MainAnimationScene::Register();
  // The validator is handed done itself, so the check decides when the one who asked may go on.
  Flows::Register<CanBattleFlow>([](const auto& flow) { CanBattleValidator::Check(flow.requireStamina, flow.done); });
  // Started as a routine, since a panel stays for many frames while this handler returns at once.
  Flows::Register<UnlockContentsFlow>([](const auto& flow) { EngineUtils::StartAsyncRoutine(TellUnlocked(flow)); });
  MessagesController::RegisterFlow();
  CardDetailFactory::RegisterFlows();

  // Each call from here on leaves the details to its feature. A new feature needs its own call in
  // this list; without it the program still compiles and links, but its screens are unknown when
  // something asks for them.
  RegisterHomeScreens();
  RegisterHalfTime();
  RegisterLoginBonus();
  RegisterFirstSteps();
  RegisterGuideScreens();
  RegisterBattleScene();
  RegisterCardScreens();
  RegisterChampionshipScreens();
  RegisterClassMatchScreens();
  RegisterColosseumScreens();
  RegisterCupScreens();
  RegisterDeckScreens();
  RegisterEventNotificationScreens();
  RegisterEventShows();
  RegisterGiftScreens();
  RegisterGachaScreens();
  RegisterGrowthScreens();
  RegisterFriendScreens();
  RegisterMenuScreens();
  RegisterMissionScreens();
  RegisterOfferScreens();
  RegisterPanelMissionScreens();
  RegisterPurchaseScreens();
  RegisterProfileScreens();
  RegisterProfileCardScreens();
  RegisterRoyalBattleScreens();
  RegisterSelectionScreens();
  RegisterSettingsScreens();
  RegisterShopScreens();
  RegisterStampScreens();
  RegisterTournamentScreens();
  RegisterVersusMenus();
  RegisterVersusScreens();
  RegisterViewingScreens();
  RegisterWebScreens();
}

}  // namespace game
