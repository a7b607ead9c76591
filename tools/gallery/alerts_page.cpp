// The ready-made alerts, one after the other: closing one shows the next. Left out are those that need the card master
// or a running event, and the one that ends the program.
//   --set alert=WORDS   only those whose call holds the words
//   --set frames=N      each is closed after N frames
#include "game/base/view/swf_utils.h"
#include "game/models/decks/deck_kind_info.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/power_up.h"
#include "game/models/profile/player_tags.h"
#include "game/models/profile/stamps.h"
#include "game/models/shared/message.h"
#include "game/models/shop/shop_items.h"
#include "game/services/sdk/tembril_error.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/alerts/shop_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/chrome/message_alerts.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace ready_alerts {

using namespace game;
using namespace game::AlertsFactory;
using namespace game::EvolutionAlertFactory;
using namespace game::PowerUpAlertFactory;

// Names are as long as they come.
constexpr const char *CARD = "［宵闇を照らす］灯の巫女", *DECK = "神のコンボデッキ１号", *EVENT = "冬祭りコロシアム",
                     *PLAYER = "コハルビヨリ２号", *TAG = "白の塔の覇者", *WARNING = "デッキ1で使用中です。\n",
                     *NOTICE = "ただいま準備をしています。\nしばらくしてからお試しください。";

// One end for all samples that need one. It lies 2,592,000,000 above the ReceiveTime in
// SampleGift, and it must stay above it, or the gift would expire before it was received.
constexpr double END_TIME = 1800846000000;

// One error serves five alerts, from the plain API error to the session that exists elsewhere. The
// samples call each factory function directly, so it is the call and not this status that chooses
// the alert. The text has two lines, which shows how an alert copes with a line break.
APIError SampleError() {
  return APIError(APIStatus::ERRORS_CUSTOMIZE, NOTICE);
}

// Stands alone in the sample of CreateBattleRule and inside SampleKind in those of
// CreateDeckKindRule and CreateBattleDeckRule. A change here therefore alters three alerts.
DeckRuleModel SampleRule() {
  DeckRuleModel rule;
  rule.DeckKind = DeckKind::CUP;
  // The text is written by hand and not derived from the fields: its 180 has to be kept equal to
  // DeckCost below, or an alert that shows both would contradict itself.
  rule.DeckRegulation = "コスト180以下\nSランク以上は3枚まで";
  rule.DeckCost = 180;
  // Both flags are set, so that whatever an alert adds for either of them is there to be looked
  // at.
  rule.IsIkusaRule = rule.IsSkarvelRule = true;
  return rule;
}
// The kind is given twice, here to the constructor and in SampleRule as DeckKind. Both have to
// name the same one, CUP, for the sample to be consistent.
DeckKindInfoModel SampleKind() {
  DeckKindInfoModel info(DeckKind::CUP);
  info.DeckRule = SampleRule();
  info.Url = "https://game.example/rule";
  return info;
}

// Filled by hand, field by field, so that no card master has to be loaded. Each call makes a new
// card, and no sample can alter that of another. What is not set here keeps its default; an alert
// that reads more of a card needs more fields here. CreatePowerUpStateCheck gets it as
// `*SampleCard()`: that card is held only by a temporary, which lives until the call returns.
MetaCard SampleCard() {
  const auto card = std::make_shared<MetaCardModel>();
  // Both ids are the same "c13" that the FriendApply sample passes by itself, there too with
  // Tribe::DEMON. The two are to be changed together if they are to show the same card.
  card->Id = card->AssetId = "c13";
  card->Name_JP = CARD;
  card->Tribe = Tribe::DEMON;
  return card;
}

// Starts from an empty record and then sets what the alerts are to show. Used by the purchase
// question, the finished skin purchase and the input of a count.
ShopItemCoinModel SampleGoods() {
  ShopItemCoinModel goods(JsonNode(), ShopItemType::GOLD, 0);
  // The name repeats the amount, 5,000, as text. The sample of CreateShopItemBuyConfirm passes
  // 1200 again as its own argument, which has to follow a change of Price.
  goods.Name = "5,000ゴールド", goods.Price = 1200, goods.Amount = 5000;
  return goods;
}

// The reward is filled while it can still be changed and then wrapped in the immutable model. It
// serves the RewardAlert sample, which lists it twice to show more than one reward, and it is the
// content of SampleGift.
ImmutableRewardModel SampleGold() {
  const auto gold = std::make_shared<IReward>();
  // Amount and DetailName are independent fields: 3000 and "3,000" agree only because both are
  // written so here.
  gold->Amount = 3000, gold->DetailName = "3,000ゴールド";
  return ImmutableRewardModel(gold, RewardType::GOLD);
}

// Wraps SampleGold and adds what a gift has beyond a reward: a title, the time it came and the
// time it expires.
ImmutableGiftModel SampleGift() {
  ImmutableGiftModel gift(SampleGold());
  gift.Title = "冬祭りの贈り物です。";
  gift.ReceiveTime = 1798254000000, gift.ExpireTime = END_TIME;
  return gift;
}

// Has the form of a server's record, since the tag models are built from JSON. SampleResult puts
// it among its tags, and the sample of CreateLevelUpTagAlert makes a TagDetailModel of it. A
// misspelt key would still compile, for the keys are mere strings here.
JsonNode SampleTag() {
  // The level, 4, is below the maximum, 5, so the tag is shown as one that can still rise.
  return JsonNode::Object({{"tag_id", "tower"},
                           {"tag_name", TAG},
                           {"tag_icon", "tower"},
                           {"tag_base", "gold_5"},
                           {"tag_level", 4},
                           {"max_level", 5},
                           {"count", 144}});
}

// Has a title, a text, one button and one tag, so that each of these parts has something to show.
// Three samples take it: CreateResultMessage, SkarvelAlert and TagGetAlert; the last needs the tag
// most, so the list must not become empty.
ResultMessageModel SampleResult() {
  ResultMessageModel message;
  message.Type = ResultMessageType::SKARVEL_START_ROUND;
  message.Title = "ラウンド開始", message.Text = "第2ラウンドへの出場が決まりました！";
  message.ButtonInfos.emplace_back("バトルへ", "battle");
  // The JSON is turned into the list's own element type in place; SampleTag therefore has to carry
  // the keys which that type reads.
  message.PlayerTags.emplace_back(SampleTag());
  return message;
}

// Has a link and a button text besides the message itself, so that the sample shows an alert with
// a button that leads somewhere, and not just a notice to be closed.
ImmutableMessageModel SampleMessage() {
  return ImmutableMessageModel(
      JsonNode::Object({{"text", NOTICE}, {"link_url", "quest"}, {"button_text", "クエストへ"}}));
}

// The record has just an id and a time. The words above the stamp are not part of it: the
// StampGetAlert sample passes them separately.
StampModel SampleStamp() {
  return StampModel(JsonNode::Object({{"stamp_id", "nice"}, {"get_time", 1}}));
}

// A call as text and as something to run. `open` is a plain function pointer, so the lambda behind
// it can capture nothing: each call must make its arguments itself, from constants and the Sample
// functions. In return the table can be a compile-time constant, and no alert or model is made
// before its turn comes.
struct Sample {
  std::string_view call;
  void (*open)();
};

// Writes the call once and uses it twice: SAMPLE(CreateShortGold(2500)) becomes
// {"CreateShortGold(2500)", [] { CreateShortGold(2500); }}. The text is the source as it stands,
// so CARD appears in it as the word CARD and not as the card's name, and a line break within a
// call becomes one blank. The call's result is dropped.
#define SAMPLE(...)                   \
  {                                   \
#__VA_ARGS__, [] { __VA_ARGS__; } \
  }
// Shown in this order, grouped by the header that declares the call. A new entry has to lead to an
// active CanvasAlert, because ShowInTurn waits for one before it goes on. Arguments are evaluated
// when the entry is opened: APIClock::Now() + 90'000 counts from that moment, not from the
// program's start. Where a function appears twice, as CreatePvPPenaltyComplete does, the arguments
// tell the entries apart. Calls that create their alert asynchronously are passed to Forget, since
// `open` returns nothing that could be awaited.
constexpr Sample SAMPLES[] = {
    // alerts_factory.h
    SAMPLE(CreateAPIError(SampleError(), nullptr)),
    SAMPLE(CreateMaintenance(SampleError(), nullptr)),
    SAMPLE(CreateAccountBan(SampleError(), nullptr)),
    SAMPLE(CreateSessionInvalid(SampleError(), nullptr)),
    SAMPLE(CreateSessionExistOther(SampleError(), nullptr)),
    SAMPLE(CreateAppUpdateForce("15.3.0", nullptr)),
    SAMPLE(CreateDownloadError(42, nullptr)),
    SAMPLE(CreateAssetBundleError(4, 42, nullptr)),
    SAMPLE(CreateAssetModified(nullptr)),
    SAMPLE(CreateShortStorage(nullptr)),
    SAMPLE(CreatePushTokenFailure("通知の設定を取得できませんでした。", nullptr)),
    SAMPLE(CreateFailPushServiceInitialize(nullptr)),
    SAMPLE(CreateConfirmAppQuit("お知らせ", nullptr)),
    SAMPLE(CreateSupport(nullptr)),
    SAMPLE(CreateConfirmMailAppForRequest(nullptr)),
    SAMPLE(CreateClearCache(false, nullptr)),
    SAMPLE(CreateClearCacheUnused(nullptr)),
    SAMPLE(CreateChangeDeviceFlowError()),
    SAMPLE(CreateChangeDeviceRestInfo(2, nullptr)),
    SAMPLE(CreateConfirmDeviceLink(ChangeDeviceType::GOOGLE, nullptr)),
    SAMPLE(CreateShortStamina(15, nullptr)),
    SAMPLE(CreateExistUncompleteBattle(nullptr)),
    SAMPLE(CreatePvPPenaltyNow(APIClock::Now() + 90'000, nullptr)),
    SAMPLE(CreatePvPPenaltyComplete(false, nullptr)),
    SAMPLE(CreatePvPPenaltyComplete(true, nullptr)),
    SAMPLE(CreateNotFoundWebPage("お知らせ")),
    SAMPLE(CreateClipboardCopy()),
    SAMPLE(CreateConfirmMailApp()),
    SAMPLE(CreateProblemReportSuccess()),
    SAMPLE(CreateDeletedUser()),
    SAMPLE(CreateHistoryEmpty()),
    SAMPLE(CreateDeviceLinkCompleted(ChangeDeviceType::GOOGLE)),
    SAMPLE(CreateCantDeviceLinkForAlready(ChangeDeviceType::GOOGLE)),
    SAMPLE(CreateConfirmDeviceUnlink(ChangeDeviceType::GOOGLE)),
    SAMPLE(CreateDeviceUnlinkCompleted(ChangeDeviceType::GOOGLE)),
    SAMPLE(CreateAreaLimit()),
    SAMPLE(CreateWithBackToTitle(NOTICE, [] {})),
    SAMPLE(CreatePoint("お知らせ", NOTICE, 120, 500, nullptr)),
    SAMPLE(CreatePoint("お知らせ", NOTICE, "あと3日で終了します", nullptr)),
    // battle_alerts.h
    SAMPLE(CreateAlreadyClearColosseum()),
    SAMPLE(CreateDeactiveEvent(EVENT)),
    SAMPLE(CreateOutOfBattleScheduleTerm(EVENT, BattleScheduleTerm::TRUCE, END_TIME)),
    SAMPLE(CreateBattlePreparationTruncTerm(EVENT, "12/28 12:00", true)),
    SAMPLE(CreateBattleCountLimit(EVENT)),
    SAMPLE(CreateCantEditEventDeck()),
    SAMPLE(CreateCantRetrieveEventDeck(EVENT)),
    SAMPLE(CreateEmptyOpponent()),
    SAMPLE(CreateOfflineOpponent(PLAYER)),
    SAMPLE(CreateCantSearchOwnId()),
    SAMPLE(CreatePvPPenaltyBattleAI()),
    SAMPLE(CreateTowerFloorCleard()),
    SAMPLE(CreateNextPossibleStage(12)),
    SAMPLE(CreateLimitClassStage(ClassMatchId::SI_1)),
    SAMPLE(CreateTowerSkipCheck("お知らせ", NOTICE)),
    SAMPLE(CreateTowerSkip()),
    SAMPLE(CreateAlreadyTowerSkip()),
    SAMPLE(CreateBattleRecommendEntry("お知らせ", NOTICE)),
    SAMPLE(CreateOutOfBattleSchedule()),
    SAMPLE(CreateGloryTruceTerm(END_TIME)),
    SAMPLE(CreateUnlockCondition(NOTICE)),
    SAMPLE(CreateUnlockStageCondition()),
    SAMPLE(CreateBattleRule(SampleRule(), true, "")),
    // card_alerts.h
    SAMPLE(CreateCantSaleForTooMany(20)),
    SAMPLE(CreateCantSaleForUsingLeaderCard(DECK)),
    SAMPLE(CreateCantSaleForFavoriteCard()),
    SAMPLE(CreateCantSaleForCreateDeck()),
    SAMPLE(CreateCantSaleForProtect()),
    SAMPLE(CreateCantSaleForEmpty()),
    SAMPLE(CreateSaleCard()),
    SAMPLE(CreateIncludeARankNormalCardsSale()),
    SAMPLE(CreateSaleCardCompleted(3, 128000, 450)),
    SAMPLE(CreateInvalidInputEvoItem()),
    SAMPLE(CreateSaleEvolutionItemResult("神の雫", 3, 1250000, 1253000)),
    SAMPLE(CreateSaleOverARankNormalCard()),
    SAMPLE(CreateSaleCardStateCheck(WARNING)),
    SAMPLE(CreateEventNotificationRegister(5)),
    SAMPLE(CreateEventNotificationRegisterWarning()),
    SAMPLE(CreateEventNotificationReachLimit(5, 3)),
    SAMPLE(CreateConfirmCheckAllCards()),
    SAMPLE(CreateSelectFavoriteShort()),
    SAMPLE(CreateCantFavoriteForTooMany(20)),
    SAMPLE(CreateCardBankDepositEmpty()),
    SAMPLE(CreateCardBankDepositConfirm()),
    SAMPLE(CreateCardBankDepositStartWarningConfirm({"デッキ1で使用中です。", "助っ人駒に指定中です。"})),
    SAMPLE(CreateCardBankDepositCheckWarningConfirm({"デッキ1で使用中です。", "助っ人駒に指定中です。"})),
    SAMPLE(CreateCardBankDepositComplete()),
    SAMPLE(CreateCardBankDepositDeckCreationError()),
    SAMPLE(CreateCardBankDepositFavoriteCardError()),
    SAMPLE(CreateCardBankDepositLeaderCardError(DECK)),
    SAMPLE(CreateCardBankWithdrawComplete(CARD, 12)),
    SAMPLE(CreateCardBankWithdrawInputCountOver()),
    SAMPLE(CreateCardBankWithdrawCardBoxCapacityError(true, 300, 120, 300)),
    SAMPLE(CreateCardBankSaleInputCountOver()),
    SAMPLE(CreateCardBankSaleConfirm(CARD, 12, 14400, 360)),
    SAMPLE(CreateCardBankSaleComplete(CARD, 12, 14400, 360)),
    SAMPLE(CreateCardBankDebositComplete()),
    SAMPLE(CreateMaxBoxSlot(300, 120, 300)),
    SAMPLE(CreateSaleCardConfirm(CARD, 1200, 300)),
    SAMPLE(CreateSaleEvoItemInput("神の雫", 1200, nullptr)),
    SAMPLE(CreateCardBankWithdrawConfirm(CARD, 25, nullptr)),
    SAMPLE(CreateCardBankSaleInput(CARD, 25, 1200, 30, nullptr)),
    SAMPLE(CreateSaleCardCount("お知らせ", CARD, 25, nullptr)),
    // deck_alerts.h
    SAMPLE(CreateDeckKindUnavailable(DeckKind::CUP, NOTICE)),
    SAMPLE(CreatePracticeBattleDeckNotExist()),
    SAMPLE(CreateRemoveDeckConfirm(DECK)),
    SAMPLE(CreateInvalidDeckNo(3)),
    SAMPLE(CreateCantEditDeckReasonMaxCostMax()),
    SAMPLE(CreateCantEditDeckReasonBan()),
    SAMPLE(CreateCantSelectLeaderOnlyCard()),
    SAMPLE(CreateCantEditDeckReasonAuraLimit(5)),
    SAMPLE(CreateCantEditDeckReasonRarityRule("Sランク以上は3枚")),
    SAMPLE(CreateCantEditDeckLimitCardPairRule()),
    SAMPLE(CreateCantEditDeckReasonDeckType(DeckType::COMBINATION)),
    SAMPLE(CreateInvalidDeckAssist(NOTICE)),
    SAMPLE(CreateIncompleteDeckReasonCostOver()),
    SAMPLE(CreateCantEditDeckReasonBusy()),
    SAMPLE(CreateCantEditDeckReasonSameCardLimit(2)),
    SAMPLE(CreateCantEditDeckReasonFull(16)),
    SAMPLE(CreateCantEditDeckReasonShortCard(16)),
    SAMPLE(CreateCantChangeLeader()),
    SAMPLE(CreateStockDeckMax(StockType::DECK, true, DECK)),
    SAMPLE(CreateStockDeckAllFavorite(StockType::DECK, true)),
    SAMPLE(CreateStockDeckSaved(StockType::DECK, true)),
    SAMPLE(CreateStockDeckLoad("デッキを読込", "通常デッキ", DECK, "竜の速攻")),
    SAMPLE(CreateAllCardsUnposession(StockType::DECK, true)),
    SAMPLE(CreateStockDeckRemove(StockType::DECK, true)),
    SAMPLE(CreateCompleteStockDeckRemove(StockType::DECK, true)),
    SAMPLE(CreateDeckKindRule(SampleKind(), true)),
    SAMPLE(CreateBattleDeckRule(SampleKind(), nullptr, true)),
    SAMPLE(CreateTrialDeckDescription("trial_god")),
    SAMPLE(CreateDeckRecipeCreateAlert("7KQ2M9XW4TBD8HNC3FJ6R5VA1PZE0GYS")),
    SAMPLE(CreateChangeDeckName("デッキ", DECK, nullptr)),
    SAMPLE(CreateInputStockDeckComment(StockType::DECK, true, DECK, nullptr)),
    SAMPLE(CreateStockDeckChangeComment(nullptr)),
    SAMPLE(CreateStockDeckRecipeNameAlert(nullptr)),
    SAMPLE(CreateInputDeckIdAlert(nullptr)),
    // gacha_alerts.h
    SAMPLE(CreateShortGold(2500)),
    SAMPLE(CreateShortEventCoinGacha("雪のコイン")),
    SAMPLE(CreateConfirmGoldGacha(10000)),
    SAMPLE(CreateGachaLimitError(END_TIME)),
    SAMPLE(CreateAcceptGachaConfirm(2)),
    SAMPLE(CreateCpChoiceGachaConfirms(2)),
    SAMPLE(CreateGachaTermEndAlert()),
    SAMPLE(CreateComfirmChangeMission()),
    SAMPLE(CreateReceiveMissionReward("3,000ゴールド", RewardType::GOLD)),
    SAMPLE(CreateMissionOutOfSchedule()),
    SAMPLE(CreateSendCardBankConfirm()),
    SAMPLE(CreateSelectSaleReceiveCategory(16)),
    SAMPLE(CreateDeckImageAlert("trial_god")),
    SAMPLE(CreateGachaBagUpAlert(1, 3, 6, true)),
    // growth_alerts.h
    SAMPLE(CreatePowerUpReinforeceType()),
    SAMPLE(CreatePowerUpMaxLevelAlready()),
    SAMPLE(CreateMaxLevelAfterPowerUp()),
    SAMPLE(CreatePowerUpARankNormalCards()),
    SAMPLE(CreateOverflowPlus(4, 12)),
    SAMPLE(CreateCantPowerUpForTooMany(16)),
    SAMPLE(CreateCantPowerUpForUsingLeaderCard(DECK)),
    SAMPLE(CreateCantPowerUpForFavoriteCard()),
    SAMPLE(CreateCantPowerUpForDeckCreate()),
    SAMPLE(CreateCantPowerUpForTarget()),
    SAMPLE(CreateCantPowerUpForProtectedMaterial()),
    SAMPLE(CreatePowerUpToEvolution()),
    SAMPLE(CreateCantPowerUpUseless({DisableUselessReason::LV_MAX, DisableUselessReason::COMBO_SKILL_RATE_MAX})),
    SAMPLE(CreateEvolutionToPowerUp()),
    SAMPLE(CreateCannotEvolutionCard()),
    SAMPLE(CreateCantEvolutionForTooManyItem(16)),
    SAMPLE(CreateCantEvolutionForTarget()),
    SAMPLE(CreateCantEvolutionForMismatchItem()),
    SAMPLE(CreateCantEvolutionForUsingLeaderCard(DECK)),
    SAMPLE(CreateCantEvolutionForFavoriteCard()),
    SAMPLE(CreateCantEvolutionForCreateDeck()),
    SAMPLE(CreateCantEvolutionForProtect()),
    SAMPLE(CreateEvolutionStateCheck(WARNING, "進化")),
    // profile_alerts.h
    SAMPLE(CreateFriendDelete()),
    SAMPLE(CreateFriendDeleteResult(PLAYER)),
    SAMPLE(CreateFriendApplySuccess()),
    SAMPLE(CreateFriendApplyMax()),
    SAMPLE(CreateFriendAgreeMax()),
    SAMPLE(CreateFriendDisagreeResult(PLAYER)),
    SAMPLE(CreateUsernameConfirm(PLAYER)),
    SAMPLE(CreateChangeUsernameSuccess()),
    SAMPLE(CreateInputUserCommentConfirm("のんびり遊んでいます。夜の対戦が多めです。どうぞよろしく！")),
    SAMPLE(CreateChangeUserCommentSuccess()),
    SAMPLE(CreateHowToGetThisStamp("白の塔の10階をクリアすると獲得できます。")),
    SAMPLE(CreateChangeStampOtherPage(2, 1)),
    SAMPLE(CreateChangeStampSamePage()),
    SAMPLE(CreateCantSelectStampForTooMany(20)),
    SAMPLE(CreateRegisterProfileTagConfirm(TAG, "駆け出しの騎士")),
    SAMPLE(CreateSwapProfileTagsConfirm()),
    SAMPLE(CreateRemoveAllProfileTagsConfirm()),
    SAMPLE(CreateRemoveProfileTagConfirm(TAG)),
    SAMPLE(CreateNotProssessionTag()),
    SAMPLE(CreateRegisterSelectNumberTagConfirm("駆け出しの騎士")),
    SAMPLE(CreateInputUsername(PLAYER, nullptr)),
    SAMPLE(CreateInputUsernameAndTerms(nullptr)),
    SAMPLE(CreateInputUserComment(nullptr)),
    // purchase_alerts.h
    SAMPLE(CreateShortStarPiece(5)),
    SAMPLE(CreateAlreadyMaxStamina()),
    SAMPLE(CreateComfirmAge(1990, 4)),
    SAMPLE(CreateRecoveryPurchaseConfirm()),
    SAMPLE(CreateUncompletePurchaseSync()),
    SAMPLE(CreateUnavailableItem()),
    SAMPLE(CreateRecoveryStamina()),
    SAMPLE(CreateAddCardBox(305)),
    SAMPLE(CreateContinueGame()),
    SAMPLE(CreateStarPiecePurchased()),
    SAMPLE(CreateSpecialPackPurchased("冬祭りパック")),
    SAMPLE(CreateRecoveryPurchaseSuccess()),
    SAMPLE(CreateRemainingPurchasedReceiptInvalid()),
    SAMPLE(CreateRemainingPurchasedReceiptConfirm()),
    SAMPLE(CreatePurchaseRecoveryCheckCompleted()),
    SAMPLE(CreateLawAlert("お知らせ", NOTICE, nullptr)),
    SAMPLE(CreateRecoveryStaminaConfirm(1, true, nullptr)),
    SAMPLE(CreateAddCardBoxConfirm(1, 5, 280, 120, 300, nullptr)),
    SAMPLE(CreateContinueGameConfirm(1, 155, nullptr)),
    SAMPLE(CreateAgeRangeAlert("16歳未満", "1か月に5,000円まで")),
    SAMPLE(CreatePurchaseProductLimitOverAlert("1か月に5,000円まで")),
    SAMPLE(TembrilSetBirthdayAlert(1990, 4, nullptr, nullptr)),
    SAMPLE(CreateStarPieceInfoCanvas(120, 35)),
    // shop_alerts.h
    SAMPLE(CreateCantBuyShortReverseCoin()),
    SAMPLE(CreateBuyCardSaleError()),
    SAMPLE(CreateBuyCardSaleEnter()),
    SAMPLE(CreateBuyEventCompleted(EVENT, 300)),
    SAMPLE(CreateBuyEventAlreadyExchanged(EVENT)),
    SAMPLE(CreateBuyEventOutOfSchedule(EVENT)),
    SAMPLE(CreateCantBuyShortBattleCoin()),
    SAMPLE(CreateCantBuyNotReachClass(CARD, "ゴールドクラス")),
    SAMPLE(CreateCantBuyNotGetDeckMaster(CARD, "神デッキマスター")),
    SAMPLE(CreateCantBuyShortEventCoin("雪のコイン")),
    SAMPLE(CreateCardTradeConfirm(CARD)),
    SAMPLE(CreateCardTradeComplete(CARD)),
    SAMPLE(CreateCantCardTradeForTooMany(20)),
    SAMPLE(CreateCantCardTradeForProtect()),
    SAMPLE(CreateCantCardTradeForUsingLeaderCard(DECK)),
    SAMPLE(CreateCantCardTradeForFavoriteCard()),
    SAMPLE(CreateMaterialCardStateCheck(WARNING)),
    SAMPLE(CreateCantBuyShortRoyalMedal("金のメダル")),
    SAMPLE(CreateCantBuyShortSkinCoin()),
    SAMPLE(CreateCantBuyMaxPosession("神の雫")),
    SAMPLE(CreateShopItemBuyConfirm(ShopType::BATTLE_COIN, SampleGoods(), 1200, "")),
    SAMPLE(CreateBuyEventConfirm(EVENT, 300)),
    SAMPLE(CreateBuyShopItemCompleted(ShopType::BATTLE_COIN, ShopItemType::CARD, CARD, 3, 3600, "")),
    SAMPLE(CreateBuyShopSkinItemCompleted(SampleGoods(), 2, 3)),
    SAMPLE(CreateShopItemInputCount(ShopType::BATTLE_COIN, AssetNameTable::CoinIcon(ShopType::BATTLE_COIN),
                                    SampleGoods(), 3, true, nullptr)),
    // tournament_alerts.h
    SAMPLE(ConfirmCancelCustomBattle([](bool) {})),
    SAMPLE(CreateBattleJoin(EVENT, 100)),
    SAMPLE(CreateReservationStartWithinMinutes(EVENT, 600000, [](bool) {})),
    SAMPLE(CreateConfirmInviteFriend()),
    SAMPLE(CreateCompleteInviteFriend(3)),
    SAMPLE(CreateAlreadyStarted()),
    SAMPLE(CreateRequiredCardNoPossessionJoinAlert()),
    SAMPLE(CreateConceptErrorAlert()),
    SAMPLE(CreateBanRequiredCardAlert()),
    SAMPLE(CreateRequiredCardNoPossessionAlert()),
    SAMPLE(CreateConfirmRequiredCardRuleAlert()),
    SAMPLE(CreateCupBanCard()),
    SAMPLE(CreateConfirmReservation(EVENT, [](bool) {})),
    SAMPLE(CreateOverlapReservation(EVENT, [](bool) {})),
    SAMPLE(CreateCancelReservation(EVENT, [](bool) {})),
    SAMPLE(CreateMaxReservation()),
    SAMPLE(CreateConfirmOverlapSchedule([](bool) {})),
    SAMPLE(CreateCantSelectForTooMany("お知らせ", 20)),
    SAMPLE(CreateCompleteTagColosseumSearchId(PLAYER)),
    SAMPLE(CreateTagEstablished(PLAYER)),
    SAMPLE(CreateTagEstablishFailed(PLAYER)),
    SAMPLE(CreatePartnerAlreadyEstablish(PLAYER)),
    SAMPLE(CreateCancelTagColosseumApply(PLAYER)),
    SAMPLE(CreateCompleteCancelTagColosseumApply()),
    SAMPLE(CreateConfirmTagDisbandAlert()),
    SAMPLE(CreateTagDisbandCompleteAlert(PLAYER)),
    SAMPLE(CreateCardLendAlert(CARD, DECK)),
    SAMPLE(CreateAllLentCardsAlert()),
    SAMPLE(CreateComfirmChangeStockChallenge(2, END_TIME)),
    SAMPLE(CreateRentalTutorialAlert()),
    SAMPLE(CreateEndOfMonthError([] {})),
    SAMPLE(CreateAlreadyJoined(true)),
    // those that show a record of the server or a picture
    SAMPLE(CreateMessage(SampleMessage(), nullptr)),
    SAMPLE(CreateTembrilError(TembrilError(TembrilError::NETWORK_FAILURE, ""), nullptr)),
    SAMPLE(CreateResultMessage(SampleResult(), AlertLabel::CLOSE, nullptr)),
    SAMPLE(CreatePowerUpStateCheck(GachaResultDeckStore(),
                                   {PowerUpMaterialStatus::USING_HELPER, PowerUpMaterialStatus::OVERFLOW_ATK_PLUS},
                                   *SampleCard(), 0, 12)),
    SAMPLE(SkarvelAlert::Create(SampleResult(), AlertLabel::CLOSE, nullptr)),
    SAMPLE(Forget(TagGetAlert::CreateAsync(SampleResult(), nullptr))),
    SAMPLE(Forget(CreateLevelUpTagAlert(TagDetailModel(SampleTag())))),
    SAMPLE(Forget(RewardAlert::CreateAsync("報酬獲得", {SampleGold(), SampleGold()}, {.withAmount = true}, nullptr))),
    SAMPLE(Forget(StampGetAlert::CreateAsync("ナイス！", SampleStamp(), nullptr))),
    SAMPLE(Forget(FriendApply::CreateAsync(PLAYER, 1760, "c13", Tribe::DEMON))),
    SAMPLE(Forget(
        CardConfirmAlert::CreateAsync("確認", "この駒を選びますか？", SampleCard(), "は い", "いいえ", nullptr))),
    SAMPLE(Forget(GiftAlert::CreateAsync(SampleGift(), nullptr))),
    SAMPLE(Forget(CreateConfirmPremiumGacha(50, "", GachaPickUp{SampleCard()}, nullptr))),
    SAMPLE(Forget(
        CreateConfirmEventCoinGacha("雪のコイン", 300, GachaPickUp{SampleCard(), "冬祭りの巫女たち", 6}, nullptr))),
};
#undef SAMPLE

// Ties the sequence to the life of the page: it starts with the component, and what is still open
// is closed when the component goes. The alerts are held by CanvasAlert and not by this object, so
// they have to be taken away explicitly.
class AlertsPage : public Component {
  // Both settings arrive as text. Without them the words are empty, which lets every sample
  // through, and the frames are 0, which leaves closing to the user. std::stoi throws if `frames`
  // does not begin with a number.
  void OnStart() override { StartRoutine(ShowInTurn(Setting("alert", ""), std::stoi(Setting("frames", "0")))); }
  // Repeats until none is active, since more than one alert may be open at that time; a single
  // Hide could leave another one on the screen of the next page.
  void OnDestroy() override {
    while (CanvasAlert::IsActive()) CanvasAlert::Hide();
  }

  // A coroutine that goes on frame by frame. `words` is taken by value on purpose: the string from
  // Setting is gone once OnStart has returned, while the coroutine keeps its copy for as long as
  // it runs. A reference would dangle after the first co_yield. It is static and so needs nothing
  // of the component.
  static Steps ShowInTurn(std::string words, int frames) {
    for (const Sample& sample : SAMPLES) {
      // Looks for the words anywhere in the call's text, arguments included, and minds upper and
      // lower case. "CardBankSale" finds four entries, "CreatePvPPenaltyComplete(true" just one.
      // Empty words are found at position 0 in every text, so nothing is skipped. If nothing fits,
      // the routine ends without having shown an alert.
      if (sample.call.find(words) == std::string_view::npos) continue;
      // An asynchronous alert may become active only some frames after this call. The wait below
      // bridges that time; without it the next loop would find no alert, end at once, and the
      // following sample would be opened over this one. The wait has no limit of its own.
      sample.open();
      while (!CanvasAlert::IsActive()) co_yield NEXT_FRAME;
      // Ends when the user closes the alert or its frames are used up. With frames=3 it yields at
      // 0, 1 and 2 and stops at 3; with 0 the count is not looked at, and only closing ends it.
      for (int shown = 0; CanvasAlert::IsActive() && (frames == 0 || shown < frames); ++shown) co_yield NEXT_FRAME;
      // Asked again because the loop has two ways out: an alert that the user has closed must not
      // be hidden a second time, but one whose frames ran out is still there.
      if (CanvasAlert::IsActive()) CanvasAlert::Hide();
    }
  }
};

// Passed to BuildWithArtwork as a function instead of being called by the page itself, so that it
// runs when BuildWithArtwork calls it, with the artwork named there. The background is put on the
// display list before the object that opens the alerts is created.
void Build() {
  SwfUtils::AddToDisplayList(std::make_shared<BackgroundView>());
  // Nothing has to hold on to the component here: from now on its OnStart and OnDestroy do the
  // rest.
  SceneObject::Create("Alerts").AddComponent<AlertsPage>();
}

// Holds the page's name, its title and the function that opens it. Making this constant loads and
// shows nothing; the work is in the lambda, which names the three artwork files and hands Build
// on.
const Page ALERTS{"alerts", "アラート", [] {
                    BuildWithArtwork({LinkageSWF::MAIN_PIECE, LinkageSWF::MAIN_ASSETS, LinkageSWF::COMMON_ICON}, Build);
                  }};

}  // namespace ready_alerts
}  // namespace gallery
