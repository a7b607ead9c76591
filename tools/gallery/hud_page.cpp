// The flat views of a battle in the states that a sample battle seldom or never reaches.
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/states/buff_registry.h"
#include "game/battle/states/horoscope_service.h"
#include "game/battle/states/senki.h"
#include "game/definitions/battles/pvp_type.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/captions.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/first_play_views.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/hud/start_view.h"
#include "game/stage/hud/talk.h"
#include "game/stage/hud/versus_intro.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_setup.h"
#include "tools/folders.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/sample_battle.h"

namespace gallery {
namespace {

using namespace game;

// Deals a hand on the stage, and then plays a scene.
class Scenery : public Component {
 public:
  using Scene = Steps (*)(GameMaster&);

  // The closure runs later, so it takes mode and scene by value. Each call makes a new object with
  // its own Scenery, and Run is started on that component, which therefore owns both the routine
  // and the battle.
  static std::function<void()> Of(GameMode mode, Scene scene) {
    return [=] {
      auto& scenery = SceneObject::Create("Scenery").AddComponent<Scenery>();
      scenery.StartRoutine(scenery.Run(mode, scene));
    };
  }

 private:
  // Sets the whole stage up in a fixed order and hands over to the scene at the end, so a scene
  // may count on built views, a dealt hand and selectable pieces. The locals live in the
  // coroutine's frame and last until the scene has finished.
  Steps Run(GameMode mode, Scene scene) {
    const ContentMaster master(ContentPath("master"));
    const SampleBattle::Setup setup{1, Setting("player", "c34,c16,c29,c55"), "enemy"};
    const StageLook look{.StageAssetId = "hvn1",
                         .StageName = "はじまりの草原",
                         .Boss = nullptr,
                         .OpponentDeckKind = mode == GameMode::PVP ? DeckKind::CLASS_MATCH : DeckKind::UNKNOWN};
    // Kept in a member and not in a local, because the views stay on screen after this routine has
    // ended.
    battle_ = std::make_unique<SampleBattle>(master, setup);
    GameMaster& game = battle_->Game;
    // Paired with Close in OnDestroy. The mode comes from the page, so QUEST and PVP pages open
    // different stages here.
    StageSetup::Open(mode);
    co_yield StageSetup::BuildAll(game, look);
    // The draw changes the battle, and Staging turns its result into something to play. Waiting
    // for it matters: the scenes ask for pieces by index right after this.
    co_yield StageTurns::Staging(game.Draw(game.CurrentRegion(), TraverseContext::NORMAL));
    // The subscription goes into a member so that the menu button keeps working for as long as the
    // component exists, and not just until Run returns.
    menu_ = EnemyUIView::Instance()->EnableMenu([] { BattleMenuView::Instance()->Show(nullptr, nullptr); });
    PieceView::SetCanSelect(true);
    PlayerUIView::Instance()->ShowCursor();
    co_yield scene(game);
  }
  void OnDestroy() override { StageSetup::Close(); }

  std::unique_ptr<SampleBattle> battle_;
  Subscription menu_;
};

// Puts marks on one side's HUD. It works through IBattleUI, so the same code serves the player and
// the opponent. It touches indexes 0 to 3 of the hand, which therefore needs four pieces; the
// default player deck names four cards.
void Burden(IBattleUI& hud, const BattleDeck& deck) {
  const auto hand = hud.BackStagePieces();
  hand[0]->ShowAura();
  hand[0]->ShowSenki(Senki::Flower);
  hand[1]->Lock(true);
  hand[3]->ShowHoroscopeStatus(HoroscopeStatus::DIURNAL);
  hud.SetBarrier(2400);
  hud.ShowBarrier();
  // The two sides get different interests, 7 for the player and 32 for the opponent, so that one
  // page shows both; the COUNTER effect below is the same for the two.
  hud.AddTemporaryFx(static_cast<AntiDamageInterest>(hud.IsPlayers() ? 7 : 32), AntiDamageType::PROTECTION);
  hud.AddTemporaryFx(AntiDamageInterest::Both, AntiDamageType::COUNTER);
  // Gathers the marks that take time into one parallel routine. The loop below adds an icon for
  // each card in BackStage, and the routine is started once it is complete.
  const Routine2Ptr marks = Routine2::Parallel(hand[2]->Confuse(), hand[3]->Curse(12), hud.ShowFx());
  for (const BattleCardPtr& card : deck.BackStage.AllEntries())
    marks->Add(hud.IconStatus().AddIcon(card->Skill_Primary, card->UqId, false, 0));
  // Started, not awaited: Burden is a plain function and returns at once, so the marks of both
  // sides play at the same time.
  StartStageRoutine(marks);
}

Steps Burdened(GameMaster& game) {
  PlayerUIView& player = *PlayerUIView::Instance();
  Burden(player, *game.PlayersDeck);
  Burden(*EnemyUIView::Instance(), *game.OpponentsDeck);
  EnemyUIView::Instance()->ShowThinking();
  player.GetPiece(0).AddClockCountView(ClockViewType::LIFETIME, 3, SkillColor::Green);
  // A local of the coroutine, so it stays alive while its Flash plays below.
  ChargeView charge;
  charge.Initialize(ChargeViewType::SkillFix, player.GetPiece(2));
  charge.SetChargedValue(1200);
  const DamagePresentationVO hit =
      DamagePresentationVO::Create(HP_ModifierType::DAMAGE, 5200, PlayerType::OPPONENT, false, 1);
  // Goes on when all three have ended. The two bonuses show different forms of the same mark: 1.5
  // as a BONUS and 120 as a FIXED_PENALTY.
  co_yield Routine2::Parallel(charge.Flash(true),
                              player.GetPiece(0).Status->SetATKBonus(Decimal(1.5), ExpressionType::BONUS),
                              player.GetPiece(1).Status->SetATKBonus(120, ExpressionType::FIXED_PENALTY));
  // Comes last, so the bar's loss of 5200 isn't played over the flash.
  co_yield EnemyUIView::Instance()->Hpbar().Damaged(1, hit);
}

// Follows one card through a selection: the click on its piece, the cut-in of its first skill,
// then the caption of its second. The slot is an index into the hand and must be a number, since
// std::stoi throws on other text.
Steps Selected(GameMaster& game) {
  PieceView& piece = PlayerUIView::Instance()->GetPiece(std::stoi(Setting("slot", "0")));
  piece.OnClick();
  // The piece knows its card by unique id alone, so the card's skills have to be looked up in the
  // deck.
  const BattleCardPtr card = game.PlayersDeck->GetCardByUqId(piece.CardUqId());
  co_yield SkillCutinView::Show(card->Skill_Primary, true, card->Id);
  // Init prepares the caption and tells whether there is one to play; on false the scene ends
  // after the cut-in.
  if (SkillEffectTextView::Init(*card->Skill_Secondary, false, false))
    co_yield SkillEffectTextView::PlayOneShoot(1, 0.4f, 0.7f);
}

Steps Turn(GameMaster& game) {
  co_yield TurnStartView::YourTurn()->Show(game.CurrentRegion(), true);
}

Steps Detail(GameMaster&) {
  CharaDetailPresentation::Show(PlayerUIView::Instance()->GetPiece(std::stoi(Setting("slot", "0"))).CardUqId());
  // Without a co_yield in the body, this is what makes the function a coroutine, as the Scene type
  // demands. Menu and Online end in the same way.
  co_return;
}

Steps Menu(GameMaster&) {
  // The menu is filled by hand with a stage of its own, unrelated to the look that Run gave the
  // scene. Stage and waves are set before Show.
  BattleEnvironment stage;
  stage.AreaNo = 3;
  stage.AreaName = "天空の回廊";
  stage.StageID = "3-12";
  stage.StageName = "はじまりの草原";
  BattleMenuView& menu = *BattleMenuView::Instance();
  menu.SetStage(stage);
  menu.SetWaves(1, 3);
  menu.Show(nullptr, nullptr);
  co_return;
}

Steps Talk(GameMaster& game) {
  const BattleCard& boss = *game.OpponentsDeck->Leader;
  // The shade frames the whole talk: it goes up before the first line and comes down after the tap
  // that removes the balloons.
  BGShadeView::ShowSerifShade();
  co_yield SerifUIView::Instance()->AddSerifUI("風が止んだ……。", Region::WHITE, "", Tribe::UNKNOWN);
  co_yield SerifUIView::Instance()->AddSerifUI("よくぞここまで来た。その力、この盤の上で見せてもらおう！",
                                               Region::WHITE, boss.AssetId, boss.Tribe);
  co_yield SerifUIView::Instance()->WaitTap();
  SerifUIView::Instance()->BalloonRemove();
  BGShadeView::HideSerifShade();
}

Steps Online(GameMaster&) {
  RemainTimeView::Show(nullptr);
  // The function returns a reference to a flag, so this assignment is what raises the notice.
  CommunicationNoticeView::OpponentDisconnected() = true;
  StampUIView::Instance()->SetData({}, 3, nullptr, nullptr);
  StampUIView::Instance()->Show();
  co_return;
}

// Fills both sides of the match in one loop, then builds and shows the view. The match sits in the
// coroutine's frame, so the pointers to its sides stay valid across the waits for pictures.
Steps Versus(GameMaster& game) {
  PvPVSView::Match match;
  match.type = PvPType::CLASS_MATCH;
  for (const auto& [side, deck] :
       {std::pair{&match.player, game.PlayersDeck.get()}, {&match.enemy, game.OpponentsDeck.get()}}) {
    side->tribe = deck->Leader->Tribe;
    side->name = side == &match.player ? "ひかり" : "よるのたびびと";
    side->deckKind = DeckKind::CLASS_MATCH;
    side->classRank = ClassRankId::R_11_30;
    // Copies the pointer to this side, so the picture lands there whenever it arrives, and moves
    // the texture in.
    const auto keep = [to = side](std::shared_ptr<Texture> picture) { to->leader = std::move(picture); };
    // Pictures load one after the other, and Build further down runs when both are there.
    co_yield LoadCharaPicture(deck->Leader->AssetId, "512", keep);
  }
  co_yield PvPVSView::Initialize(*CurrentScene().BattleUICanvas);
  co_yield PvPVSView::Instance()->Build(match);
  co_yield PvPVSView::Instance()->Show(nullptr);
}

Steps Title(GameMaster&) {
  const auto artwork = LinkageSWF::HoldSwfs({LinkageSWF::BATTLE_START});
  // The card is created from this artwork, so it has to wait. The local holds on to the artwork
  // until the card's Show has ended.
  co_yield artwork;
  const auto card = BattleStartView::Create(
      {Env::HEAVEN, 3, Tribe::DEMON, 12, "天空の回廊", "はじまりの草原", false, false, "c13"}, {});
  card->ShowFirstTimeBonus();
  co_yield card->Show();
}

Steps Victory(GameMaster&) {
  co_yield FirstRewardView::Initialize(*CurrentScene().UIOverlayCanvas);
  // The HUD's win and the banner run together, and the screen darkens for the reward after the
  // longer of them.
  co_yield Routine2::Parallel(PlayerUIView::Instance()->Win(),
                              WaveDisplay(WaveDisplayType::STAGE_CLEAR).PlayAndRemove());
  BGShadeView::ShowDark();
  co_yield FirstRewardView::Create().ShowReward(FirstRewardView::Kind::Gold, "p4_3_item",
                                                "ゴールドはカードの強化に使えます。");
}

using enum GameMode;
// Scenery::Of merely wraps its arguments, so filling this table creates no scene objects. The two
// pages on playing against others ask for PVP, which also gives the opponent a class match deck in
// Run.
const Page PAGES[] = {
    {"hud", "Both HUDs with all their marks", Scenery::Of(QUEST, Burdened)},
    {"hudchoice", "A selected card, its question, cut-in and caption (--set slot=N)", Scenery::Of(QUEST, Selected)},
    {"hudturn", "The banner of a turn", Scenery::Of(QUEST, Turn)},
    {"huddetail", "What a card does (--set slot=N)", Scenery::Of(QUEST, Detail)},
    {"hudmenu", "The menu of a battle", Scenery::Of(QUEST, Menu)},
    {"hudtalk", "A boss speaks", Scenery::Of(QUEST, Talk)},
    {"hudonline", "Time bar, notice and stamps", Scenery::Of(PVP, Online)},
    {"hudversus", "Two players face to face", Scenery::Of(PVP, Versus)},
    {"hudtitle", "The title card of a stage", Scenery::Of(QUEST, Title)},
    {"hudvictory", "A banner, and the first reward", Scenery::Of(QUEST, Victory)},
};

}  // namespace
}  // namespace gallery
