// Each feature adds its paths to the table. A new one is also named in AllRoutes (features.cpp).
#pragma once

#include "standin/call.h"
#include "standin/rivals.h"

namespace standin {

Routes AllRoutes(const Catalog& catalog);  // with those whose answer is fixed

void AddAccountRoutes(Routes& routes);
void AddMemberRoutes(Routes& routes);
void AddFriendRoutes(Routes& routes);
void AddCardRoutes(Routes& routes);
void AddGrowthRoutes(Routes& routes);
void AddNotificationRoutes(Routes& routes);
void AddBattleRoutes(Routes& routes);
void AddDeckRoutes(Routes& routes);
void AddViewingRoutes(Routes& routes);
void AddStockDeckRoutes(Routes& routes);
void AddSoloRoutes(Routes& routes);
void AddEventRoutes(Routes& routes);
void AddMatchingRoutes(Routes& routes);
void AddProfileCardRoutes(Routes& routes);
void AddProfileRoutes(Routes& routes);
void AddStampRoutes(Routes& routes);
void AddOnlineBattleRoutes(Routes& routes);
void AddSeriesRoutes(Routes& routes);
void AddLoginBonusRoutes(Routes& routes);
void AddMissionRoutes(Routes& routes);
void AddPanelMissionRoutes(Routes& routes);
void AddGiftBoxRoutes(Routes& routes);
void AddClassMatchRoutes(Routes& routes);
void AddCupRoutes(Routes& routes);
void AddRoyalBattleRoutes(Routes& routes);
void AddColosseumRoutes(Routes& routes);
void AddTournamentRoutes(Routes& routes);
void AddTournamentStandingRoutes(Routes& routes);
void AddChampionshipRoutes(Routes& routes);
void AddFirstPlayRoutes(Routes& routes);
void AddGuideRoutes(Routes& routes);
void AddPurchaseRoutes(Routes& routes);
void AddShopRoutes(Routes& routes);
void AddMenuRoutes(Routes& routes);
void AddGachaRoutes(Routes& routes);

// --- Players

// Who somebody is, as all pages tell it: a player, one of the lists, or whoever has deleted his account. Of a player it
// is what others may know: the rest of Player::UserJson is his own.
JsonNode RecordOf(Records& records, std::int64_t id);
JsonNode PersonJson(Call& call, std::int64_t id);               // the same, and whether he is the caller's friend
JsonNode OpponentJson(Call& call, std::int64_t id);             // as a matching tells him, with his profile card
JsonNode StampSetsOf(Records& records, std::int64_t playerId);  // his pages, as an online battle is told of them
JsonNode EarnStamps(Call& call);  // those that have come since the last time, as a result tells them
std::vector<std::int64_t> FriendsOf(Records& records, std::int64_t playerId);
int FriendCountOf(Records& records, std::int64_t playerId);
bool IsFriend(Call& call, std::int64_t id);  // of the caller
// Whether the caller should be asked to befriend whom he has fought. The game sends no request to somebody whom the
// computer plays: he sends his own, once.
bool OffersFriendship(Call& call, std::int64_t id);
std::vector<std::int64_t> OthersOf(Call& call);  // players first, then those of the lists, then his other friends
JsonNode TagNews(Call& call);                    // what has come since he last looked at his tags, for the home
std::int64_t IdOfUqId(Call& call, std::string_view uqId);  // refuses whom nobody knows, and who is gone

// --- Whoever has deleted his account is gone for others, too (Call::Exists). On that day all that ties people to each
// other is read once, and kept without him: somebody new may get his id.

void UpdateFriends(Call& call);
void UpdateLikes(Call& call);
void UpdatePartners(Call& call);
void UpdateTournaments(Call& call);
void UpdateSeries(Call& call);
void UpdateOnlineBattles(Call& call);

// --- Battles

bool IsLastBattleOpen(Call& call);                          // it waits for its result
JsonNode EventCategoriesJson(Call& call);                   // "decisive" and "tower" of the solo menu
JsonNode RuleOfNextFloor(Call& call);                       // by which the tower's decks are judged now
std::int64_t HelperOf(Call& call, std::string_view token);  // who lends the card; refuses one that nobody has given
void RecordMissionDamage(Call& call, int missionGroup, std::int64_t damage);
void AddGrowth(JsonNode& answer, const Player& before,
               const Player& me);                           // rank and experience, as a result tells them
std::optional<std::string> OpenBattleOf(Call& call);        // the number of one against the computer
std::optional<std::string> OpenOnlineBattleOf(Call& call);  // the number of one that he has not registered
void RequireOpen(Call& call, std::string_view pvpType);     // refuses battles of a type that is not being fought now
// The caller begins another online battle or series: refused while he is in the room of one that goes on. One that he
// has left holds him no longer, but against the computer it brings him nothing any more.
void LeaveLastBattle(Call& call);
// What a battle or series of that type takes of each of the two who are about to begin it.
void TakeStamina(Call& call, std::string_view pvpType, std::int64_t opponent);
// Of the decks in a battle of that type, with its "deck_kind". Practice takes those of the kind that is offered; empty:
// of that which the mode demands.
JsonNode DeckRule(Call& call, std::string_view pvpType, const std::string& offeredKind);
void CountAgainstComputer(Call& call, bool hasWon);  // which is as strong as this lets it be
// Of two who look for a partner at the same time one gets the other, as "partner"; both get their "ticket".
JsonNode MatchPartner(Call& call);
// Refuses what the caller says of both unless the guest has accepted his invitation to that ("pvp", or "tag"), and is
// in that room with him. It is for one of them: then it is used up. Gives the room; without a play server there is
// none.
std::string UseAcceptance(Call& call, std::int64_t guest, std::string_view type, std::string_view pvpType);
JsonNode BattleTallyOf(Records& records, std::int64_t playerId);  // "battle_count" and "battle_won_count"
JsonNode StaticSettings(Call& call);                              // as every client has read them

// --- Cards

// Takes them out of the box, the decks and the helpers' places. Leaders, favourites and the last deck are refused.
std::vector<OwnedCard> TakeCards(Player& me, const std::vector<std::string>& uqIds, APIStatus ifBusy,
                                 APIStatus ifFavorite);
void SellCards(Call& call, const std::string& cardId, int count);  // that have been taken from wherever they lay
// Gives the entry as answers report it, also one that has become empty.
JsonNode ChangeBank(Player& me, const std::string& cardId, int change, APIStatus ifImpossible);
bool BankHasRoomFor(const Player& me, const std::string& cardId, int copies);

// --- First steps

struct QuestStage;
// The whole lesson, or only its first battle. Does nothing for other stages.
void FinishLesson(Call& call, const QuestStage& stage, bool isWhole, JsonNode& answer);
void FinishFirstPlay(Call& call, JsonNode& answer);  // from then on he is led by hints
JsonNode GuideInfoJson(Call& call);                  // for the home
void NoteLevels(Call& call);                         // that his cards have reached; settling.h

// --- What costs money or star pieces, as several answers tell it

void AddPaidItems(Call& call, JsonNode& answer);
void AddPaidSales(Call& call, JsonNode& answer);
const char* WhyNotSold(Call& call, int productId);  // for money, to the caller; null: he can buy it

JsonNode RoyalMedalNews(Call& call);  // when its shops last had new cards
// The goods that bring this card now, as the page of its notification lists them.
JsonNode ExchangesFor(Call& call, const std::string& cardId);
// For the home, once each: cards that can be had in a new way, those that lie in the gift box for want of room, who has
// agreed to be his friend, and the stamps of online battles, whose results have no room for them.
void TellOfNotifiedCards(Call& call, JsonNode& info);
void TellOfKeptCards(Call& call, JsonNode& info);
void TellOfNewFriends(Call& call, JsonNode& info);
void TellOfStamps(Call& call, JsonNode& info);
// Beside those that the answer has. Whoever follows a message's button is told nothing that comes behind it: so only
// one that comes alone has any.
void AddMessages(JsonNode answer, const JsonNode& messages);
std::string FriendRequestNews(Call& call);  // who has asked to be his friend since this was last told; empty: nobody
bool HasFirstGifts(Call& call);             // those of a newcomer still wait for him
JsonNode EventForCoins(Call& call, std::string_view areaId);  // the goods that open it; null: there are none

// --- Profile cards

JsonNode ProfileCardsOf(Call& call, const JsonNode& user);  // whose record this is; the first is his main one
JsonNode ProfileCardNews(Call& call);                       // for the home
void GiveProfileCardBoxes(Call& call, std::string_view boxId, std::int64_t count);

// --- Sessions, which the account's paths grant

Player& OwnerOfSession(Call& call, std::string_view session);  // refuses one that is unknown or has expired
void ExpireAllSessions(Store& store);

// Whether a player's device has shown its secret since he plays on it, and whether this is it.
bool HasShownDevice(Call& call, std::int64_t id);
bool IsDeviceOf(Call& call, std::int64_t id, std::string_view secret);

}  // namespace standin
