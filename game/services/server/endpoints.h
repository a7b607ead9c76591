// The game server's endpoints that have a name of old: each function makes the request of one, with its path, flags and
// keys. A path without a name that only one feature knows is written there, as APIRequest("/battle/quest").
#pragma once

#include "game/definitions/decks/room_kinds.h"
#include "game/services/server/api_request.h"
#include "game/services/server/request_values.h"

namespace game::Endpoints {

// --- The session

APIRequest AuthIPCheckAPI();
APIRequest UuidAPI(Text userId, Text tembrilPlayerToken, OptionalText pushToken);
APIRequest SessionAPI(Text uuid, Text salt, OptionalText pushToken, bool forceCreate);
APIRequest ActivateDeviceAPI(Text activateToken, OptionalText pushToken);
APIRequest AddDeviceAPI(ChangeDeviceType provider, Text credential);
APIRequest CreateSessionAPI(std::int64_t userId, OptionalText pushToken, std::int64_t expireMinutes);
APIRequest UpdateTembrilTokenAPI(Text tembrilPlayerToken);
APIRequest TwitterLinkAPI(Text twitterToken, bool forceUpdate);
APIRequest LineLinkAPI(Text lineAccessToken, bool forceUpdate);
APIRequest AppleIdLinkAPI(Text appleIdToken, bool forceUpdate);
APIRequest GoogleIdLinkAPI(Text googleIdToken, bool forceUpdate);
APIRequest TwitterUnlinkAPI();
APIRequest LineUnlinkAPI();
APIRequest AppleIdUnlinkAPI();
APIRequest GoogleIdUnlinkAPI();
APIRequest PushTokenAPI(OptionalText pushToken, bool operatingPush);
APIRequest BattleNoAPI();

// --- What belongs to no player

APIRequest GetStaticDataAPI();
APIRequest GetAssetUpdateAPI();
APIRequest GetNewsAPI();
APIRequest GetBoardAPI();
APIRequest GetBoardDetailAPI(const Texts& boardIds);

// --- The player

APIRequest GetUserDataAPI(bool ignoreAppEvent = false);
APIRequest ChangeNameAPI(Text newName);  // without its line breaks: Data()["user_name"] is what was sent
APIRequest ChangeCommentAPI(Text userComment);
APIRequest TutorialProgressAPI(int tutorialNo, Text value);
APIRequest LoginBonusAPI();
APIRequest MessageAPI();
APIRequest TopInfoAPI();
APIRequest NewsCheckAPI();
APIRequest CorvaneCHCheckAPI();
APIRequest NotificationListAPI();
APIRequest NotificationDetailAPI(Text cardId);
APIRequest NotificationSetNotificationAPI(Text cardId, bool notification);

// --- Logs

APIRequest FirstPlayLogAPI(FirstPlayLogId id);
APIRequest FirstPlayLogAPIWithTribeTestSkipQuestionNo(int questionNo);
APIRequest FirstPlayLogAPIWithTribeTestResult(int resultId);
APIRequest FirstPlayLogAPIWithTribeTestEnd(int recommendedResultId, int selectedResultId, int skipQuestionNo);
APIRequest InviteLogAPI(Text from);
APIRequest PageViewAPI(OptionalText callFrom, OptionalText callTo);
APIRequest MessageLinkLogAPI(Text type, OptionalText messageId);  // nothing but for the operator's messages
APIRequest ReadPushNotificationAPI(Text pushId);                  // nothing without an id
APIRequest OfferShowAPI(Text offerId);
APIRequest OfferAcceptAPI(Text offerId);

// --- Missions

APIRequest MissionListAPI();
APIRequest MissionCheckMissionAPI(MissionType type);
APIRequest MissionChangeMissionAPI(MissionType type, int id);
APIRequest MissionClearMissionAPI(MissionType type, int id);
APIRequest MissionReceiveRewardAPI(MissionType type, int id);
APIRequest MissionRankingAPI(int groupId, Text type);

// --- Friends, stamps and tags

APIRequest FriendRequestListAPI();
APIRequest FriendApplyAPI(std::uint64_t userId);
APIRequest FriendApplyAPIWithUserUqId(Text userUqId);
APIRequest FriendApplyAPIWithBattleNo(std::uint64_t userId, Text battleNo);
APIRequest FriendApplyAPIWithPvPBattleNo(std::uint64_t userId, OptionalText pvpBattleNo);
APIRequest FriendAgreeAPI(Text friendRequestNo);
APIRequest FriendDisagreeAPI(Text friendRequestNo);
APIRequest FriendConfirmAPI(Text userUqId);
APIRequest ProfileCardLikeAPI(Text userId);
APIRequest StampListAPI();
APIRequest StampSaveAPI(int setCount, int stampsPerSet,
                        const std::vector<StampPlace>& stamps);  // the last on a place counts
APIRequest TagAchievementDisplayListAPI();
APIRequest TagAchievementAPI(int tagDisplayId);
APIRequest TagAchievementFriendAPI(int tagDisplayId);
APIRequest TagDetailAPI(Text tagId);
APIRequest TagMemberDetailAPI(Text tagId, std::uint64_t userId);

// --- The card box

APIRequest CardBoxListAPI(
    JsonNode cachedCards);  // an array of "card_uqid" and "hash": those come back without their details
APIRequest CardBoxProtectAPI(Text cardUqId, bool isProtect);
APIRequest CardBoxSaleAPI(const Texts& cardUqIds);
APIRequest CardBoxSetFavoriteAPI(const Texts& favoriteCardUqIds);
APIRequest CardBoxSetHelperAPI(Tribe tribe, Text cardUqId);  // refuses a tribe without helpers
APIRequest CardBoxEvolutionAPI(Text baseCardUqId, Text evolutionCardId, bool isGeneralEvolution,
                               const MaterialCards& materials);
APIRequest CardBoxCheckAPI(Text cardUqId);
APIRequest CardBoxZoomInAPI(Text cardId);
APIRequest EvolutionItemBoxListAPI();
APIRequest EvolutionItemBoxSaleAPI(Text itemId, int count);

// --- Decks

APIRequest DeckListAPI(bool withTrialDeck);
APIRequest SetDeckAPI(const DeckToSet& deck, const DeckRecommendLog* recommendation = nullptr);
APIRequest ChangeDeckNameAPI(DeckKind deckKind, int deckNo, OptionalText name,
                             std::optional<int> groupNo = std::nullopt);
APIRequest RemoveDeckAPI(int deckNo, DeckKind deckKind, std::optional<int> groupNo = std::nullopt);
APIRequest StockDeckLoadAPI(DeckKind deckKind, int deckNo, int deckId, std::optional<int> stockDeckNo,
                            std::optional<int> groupNo = std::nullopt);
APIRequest CreateDeckRecipeAPI(const Texts& cardIds, DeckKind deckKind);
APIRequest LoadDeckRecipeAPI(Text deckRecipe);
APIRequest CopyDeckRecipeLogAPI(Text deckRecipe, bool fromTopDeck, Text routeType);
APIRequest ReserveDeckRecipeLogAPI(Text deckRecipe, Text reserveType);
APIRequest DeckRecommendAPI(Text stageId);
APIRequest DeckRecommendCancelAPI(const DeckRecommendLog* recommendation);  // nothing without one
APIRequest DeckRecommendResultAPI(const DeckRecommendLog* recommendation);
APIRequest DeckDetabaseListAPI();
APIRequest DeckDatabaseRankingAPI(Text archetypeId);
APIRequest DeckDatabaseShowAPI(Text archetypeId);

// --- Gachas

APIRequest GachaListAPI();
APIRequest GachaTicketlistAPI();
APIRequest GachaGoldAPI(Text gachaId, int times);
APIRequest GachaVCAPI(const GachaIds& gacha, int times, int index, int price, OptionalText usedTicketId);
APIRequest GachaEventCoinAPI(const GachaIds& gacha, int times, int index, Text eventCoinId);
APIRequest GachaDeckAPI(const GachaIds& gacha, int index);
APIRequest GachaSummervacationAPI(Text gachaId, int answerIndex);
APIRequest GachaOneMoreAPI(OneMoreGacha kind, Text gachaId, std::optional<int> times);
APIRequest GachaChoiceAPI(Text gachaId);
APIRequest GachaChoiceFixedAPI(Text cardToken);
APIRequest GachaCpChoiceAPI(Text gachaId);
APIRequest GachaCpChoiceFixedAPI(Text cardToken);
APIRequest GachaBingoStatusAPI(Text gachaId);
APIRequest GachaOneMoreBingoStatusAPI(Text gachaId);
APIRequest GachaSelectPSAPIWithGroup(Text gachaId, Text psGroup);
APIRequest GachaSelectPSAPI(Text gachaId, int psChara);
APIRequest GachaMovieEndAPI(Text gachaId, int bannerIndex);
APIRequest GachaPickupDetailAPI(Text gachaId, Text cardId);

// --- Purchases and shops

APIRequest PurchaseLimitAPI(PurchaseAgeZone zone);
APIRequest PurchaseSetConsumedYenAPI(int monthlyAmount);
APIRequest PurchaseSaleAPI();
APIRequest PurchaseSyncAPI(Text tembrilUniqueKey, Text productId, Text productName, int amount, int vcCount);
APIRequest ReverseCoinShopCardListAPI();
APIRequest ReverseCoinShopEvoItemListAPI();
APIRequest ReverseCoinShopBuyCardAPI(int goodsId, int count);
APIRequest ReverseCoinShopBuyEvoItemAPI(int goodsId, int count);
APIRequest ReverseCoinShopBuyEventAPI(int eventGoodsId);
APIRequest BattleCoinShopCardListAPI();
APIRequest BattleCoinShopBuyCardAPI(int goodsId, int count);
APIRequest RoyalMedalShopCardListAPI();
APIRequest RoyalMedalShopBuyCardAPI(int goodsId, int count);
APIRequest EventCoinShopGoodsListAPI(Text eventCoinId);
APIRequest EventCoinShopBuyGoodsAPI(Text eventCoinId, int goodsId, int count);
APIRequest CardTradeShopTradeCardAPI(int goodsId, const MaterialCards& materials);
APIRequest SkinCoinShopBuyGoodsAPI(int goodsId, int count);
APIRequest ShopStatusAPI();
APIRequest VCItemAPI(VCItemId itemId);
APIRequest VCItemListAPI();

// --- Against the computer. What tells of a running battle is in game/services/data/requests/battle_requests.h

APIRequest VsCpuAPI();
APIRequest BattleDeckAPI(int deckNo, DeckKind deckKind);
APIRequest BattleHelperAPI();
APIRequest EnemyDeckAPI(Text stageId, OptionalText towerSeason);
APIRequest FirstPlayListAPI();
APIRequest GuidSearchAPI(Text battleNo, int battleId, int tryCount, Text guideType);
APIRequest TowerDetailAPI(Text towerSeason);
APIRequest TowerFriendAPI(Text towerSeason, Text stageId);
APIRequest TowerRankingAPI(Text towerSeason);
APIRequest TowerSkipCheckAPI(Text towerSeason, Text stageId);
APIRequest TowerSkipAPI(Text towerSeason, Text stageId);

// --- Looking for an opponent. Each poll carries the ticket of the answer before; to leave without a ticket is nothing

APIRequest PvPBattleClassMatchAPI(OptionalText ticket, int deckNo, OptionalText classMatchSeason,
                                  OptionalText classMatchDate, double assetLastModified);
APIRequest PvPBattleGloryModeAPI(OptionalText ticket, int deckNo, OptionalText classMatchSeason,
                                 OptionalText classMatchDate, double assetLastModified);
APIRequest PvPBattleColosseumAPI(Text colosseumId, OptionalText ticket, const SearchDeck& deck,
                                 double assetLastModified);
APIRequest PvPBattleCupAPI(Text cupId, int deckNo, OptionalText ticket, double assetLastModified);
APIRequest PvPBattleCustomBattleAPI(Text customBattleId, int deckNo, OptionalText ticket, double assetLastModified);
APIRequest PvPBattleSkarvelAPI(OptionalText ticket, std::optional<int> deckNo, std::optional<int> deckGroupNo,
                               Text skarvelSeason, int round, double assetLastModified);
APIRequest PvPBattleRoyalBattleAPI(OptionalText ticket, int deckGroupNo, Text termId, Text royalBattleDate,
                                   double assetLastModified);
APIRequest PvPBattleQuickSearchAPI(OptionalText ticket, const SearchDeck& deck, double assetLastModified);
APIRequest PvPBattleNearSearchAPI(DeckKind deckKind, OptionalText ticket, OptionalText pvpGroup, double lat, double lon,
                                  double assetLastModified);
APIRequest PvPBattleIdSearchAPI(DeckKind deckKind, Text userUqId, double assetLastModified);
APIRequest PvPBattleFriendAPI(DeckKind deckKind, double assetLastModified);
APIRequest PvPBattleClassMatchLeaveAPI(OptionalText ticket);
APIRequest PvPBattleGloryModeLeaveAPI(OptionalText ticket);
APIRequest PvPBattleColosseumLeaveAPI(OptionalText ticket);
APIRequest PvPBattleCupLeaveAPI(OptionalText ticket);
APIRequest PvPBattleCustomBattleLeaveAPI(OptionalText ticket);
APIRequest PvPBattleSkarvelLeaveAPI(OptionalText ticket);
APIRequest PvPBattleRoyalBattleLeaveAPI(OptionalText ticket);
APIRequest PvPBattleQuickSearchLeaveAPI(DeckKind deckKind, OptionalText ticket);
APIRequest PvPBattleNearSearchLeaveAPI(DeckKind deckKind, OptionalText ticket, OptionalText pvpGroup);

// --- The opponent and the decks. `colosseumId` is that of a battle whose decks are a colosseum's

APIRequest PvPBattleOpponentAPI(Text userId, bool opponentIsNpc);
APIRequest PvPBattleDeckAPI(int deckNo, DeckKind deckKind, OptionalText colosseumId);
APIRequest PvPBattleOpponentDeckAPI(Text opponentUserId, int opponentDeckNo, DeckKind deckKind,
                                    OptionalText colosseumId, std::optional<int> opponentGroupNo);
APIRequest PvPBattleOpponentTrialDeckAPI(Text opponentUserId, Text opponentTrialDeckId);
APIRequest PvPBattleLiveAPI();

// --- After an online battle

APIRequest PvPBattleCheckAPI(Text pvpBattleNo);
APIRequest PvPBattlePenaltyCheckAPI();
APIRequest PvPBattlePenaltyExpiateAPI();
APIRequest PvPBattleRecoveryAPI(Text ownerUserId, Text opponentUserId);
APIRequest PvPBattleProblemReportAPI(Text pvpBattleNo, Text problemId);
APIRequest GuidSearchPvPAPI(Text pvpBattleNo, Text guideType);
APIRequest ViewingWatchAPI(double pickupTerm, Text pvpBattleNo, OptionalText vote);
APIRequest ViewingWatchLogAPI(double pickupTerm, Text pvpBattleNo);

// --- The games of a royal battle

APIRequest RoyalBattleStartAPI(Text gameToken, PvPReadyType pvpType, OptionalText roomId);
APIRequest RoyalBattleCheckAPI(Text gameNo);
APIRequest RoyalBattleGameAPI(Text gameNo, RoyalBattleAbendStatus abendStatus, Text progressToken);
APIRequest RoyalBattleDisconnectAPI(Text gameNo, Text progressToken);
APIRequest RoyalBattleSurrenderAPI(Text gameNo);

// --- Class match, cups and campaigns

APIRequest ClassMatchRankingAPI(Text season, Text type);
APIRequest ClassMatchSeasonReportDetailAPI(Text season);
APIRequest CupInfoAPI();
APIRequest CupRankingAPI(Text cupId, Text type);
APIRequest CpRankingAPI(CpRankingType campaign, Text type);

// --- The colosseum

APIRequest ColosseumInfoAPI(Text colosseumId);
APIRequest ColosseumChallengeAPI(Text colosseumId);
APIRequest ColosseumTagInfoAPI(Text colosseumId);
APIRequest ColosseumTagIdSearchAPI(Text colosseumId, Text userUqId);
APIRequest ColosseumTagIdSearchAPIWithUserId(Text colosseumId, Text userId);
APIRequest ColosseumTagApplyAPI(Text colosseumId, Text userId, Text from);
APIRequest ColosseumTagApplyCancelAPI(Text colosseumId, Text tagRequestNo);
APIRequest ColosseumTagAgreeAPI(Text colosseumId, Text tagReceiveNo);
APIRequest ColosseumTagReceiveCheckAPI(Text colosseumId);
APIRequest ColosseumTagSetStyleAPI(Text colosseumId, const std::vector<int>& styleIds);  // the first two
APIRequest TagDisbandAPI(Text colosseumId);
APIRequest TagQuickSearchAPI(Text colosseumId, OptionalText ticket);
APIRequest TagQuickSearchLeaveAPI(Text colosseumId, Text ticket);
APIRequest TagQuickSearchSuccessAPI(Text colosseumId, std::uint64_t partnerUserId, OptionalText matchToken);
APIRequest RentalInfoAPI(Text colosseumId);
APIRequest RentalLendAPI(Text colosseumId, const std::vector<LentCard>& cards);
APIRequest RentalRequestAPI(Text colosseumId, const Texts& rentalRequestCardIds);
APIRequest RentalUseAPI(Text colosseumId, Text cardUqId);

// --- Custom battles

APIRequest CustomBattleCreateAPI(const CustomBattleForm& form);
APIRequest CustomBattleSearchIdAPI(Text customBattleId);
APIRequest CustomBattleJoinAPI(Text customBattleId, OptionalText password, CustomBattleSearchType from,
                               bool joinAfterStart);
APIRequest CustomBattleInfoAPI();
APIRequest CustomBattleInfoUpdateAPI(Text customBattleId);
APIRequest CustomBattleStartAPI(Text customBattleId);
APIRequest CustomBattleCancelAPI(Text customBattleId);
APIRequest CustomBattleRankingAPI(Text customBattleId);
APIRequest CustomBattleReportAPI();
APIRequest CustomBattleReportDetailAPI(Text customBattleId);
APIRequest CustomBattleReceivePrizeAPI();
APIRequest CustomBattleChallengeAPI();
APIRequest CustomBattleAchievementClimaxBattleAPI();
APIRequest CustomBattleAchievementPermanentAPI();
APIRequest CustombattleAchievementWeekendAPI();
APIRequest CustomBattleShareLogAPI(Text from);
APIRequest CustomBattleSNSLogAPI(Text timing);

// --- Royal battle

APIRequest RoyalBattleInfoAPI();
APIRequest RoyalBattleRankingAPI(Text termId, Text type);
APIRequest RoyalBattleReportAPI();
APIRequest RoyalBattleReportDetailAPI(Text termId);
APIRequest StockChallengeListAPI();
APIRequest StockChallengeChangeAPI(int id);

// --- The Skarvel championship

APIRequest SkarvelBannerAPI();
APIRequest SkarvelInfoAPI();
APIRequest SkarvelRankingAPI(Text skarvelSeason, Text type);
APIRequest SkarvelReportAPI();
APIRequest SkarvelReportDetailAPI(Text skarvelSeason);
APIRequest SkarvelSummaryAPI(Text skarvelSeason);

}  // namespace game::Endpoints
