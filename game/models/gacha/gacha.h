// A gacha as the server offers it: what a draw costs, what pays for it, and how often it can be drawn today. A draw is
// of one card, or of ten, which give one more.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/rewards/rewards.h"
#include "game/models/gacha/gacha_game.h"
#include "game/models/selection/banners.h"
#include "game/models/shop/gacha_tickets.h"

namespace game {

struct GachaSetting;
struct ImmutableGachaBingoModel;
struct LoginUserModel;
struct PSCharaListModel;
struct PSGroupListModel;

NAMED_ENUM(GachaType, UNKNOWN, GOLD, PREMIUM, BONUSGOLD, EVENTCOIN);  // what pays for it

// What the records of gachas need besides the server's answer.
struct GachaReader {
  RewardReader Rewards;
  const GachaSetting& Settings;
};

// Draws of ten raise a chance for the next one.
struct GachaBagUpModel {
  float Up = 0;
  int UpType = 0;  // which chance
};

// After so many draws of ten something is certain.
struct GachaCircularModel {
  int CircularConfirmNumber = 0, CircularTimes = 0, CircularConfirmType = 0;

  bool IsCircularConfirm() const { return CircularConfirmType > 0; }
  std::string CircularConfirmText() const;
};

// Shared by the list, its plates and the screens of draws, which bring it up to date. Times are the server's Unix
// milliseconds.
struct GachaModel {
  // --- What it is

  std::string Id;
  std::vector<std::string> MiracleIds;  // of the gachas that its plate stands for, if they are several
  std::vector<int> MiracleFaces;        // and whose each is: 0 the gods', 1 the demons', 2 the dragons'
  GachaType Type = GachaType::UNKNOWN;
  std::string Name, Description, DescriptionURL;
  bool IsStartGacha, IsOneMoreGacha, IsCpChoiceGacha, IsDeckGacha, IsAnnivGacha, IsSummervacationGacha;
  bool Special = false;            // has a plate and a lever of its own
  double ToTime = -1;              // a negative end never comes
  std::optional<double> FromTime;  // when an anniversary gacha opens; -1: it is open

  // --- What it costs

  int Price = 0;
  int DaySalePrice = -1, SalePrice_11 = -1, SaleCount_11 = -1;  // -1: no sale
  int TimeToFree_11 = -1;                                       // 0: ten draws are free now
  int LoginFreeCount_11 = 0;
  std::string EventCoinId;
  std::optional<GachaTicketModel> GachaTicket;
  bool UseGachaTicket_1 = false, UseGachaTicket_11 = false;  // one ticket pays

  // --- How often it can be drawn

  int GachaTodayTimes = 0, GachaLimitPerDay = -1;
  double ResetTime = -1;
  std::string ResetTimeDesc;
  bool Disable_1 = false, Disable_11 = false;
  int ExecTimes = -1;  // how often the player has drawn it
  int CpChoiceRemainTimes = -1;
  std::optional<GachaGameStatusModel> Game;

  // --- What its plate shows

  std::vector<UIBannerModel> Banners;
  MetaCards RecommendCards;
  std::shared_ptr<PSCharaListModel> PSCharaList;  // the player chooses his favourite of these, or of groups
  std::shared_ptr<PSGroupListModel> PSGroupList;
  std::shared_ptr<const ImmutableGachaBingoModel> Bingo;
  bool IsSConfirm = false;
  int SConfirmType = 0;
  std::string BalloonText;
  GachaCircularModel Circular;
  std::optional<GachaBagUpModel> BagUp;

  GachaModel(const JsonNode& node, const GachaReader& reader);

  bool IsMiracle() const { return MiracleIds.size() > 1; }
  std::optional<double> UnlockTime(double now) const;  // nothing when it is open

  int GetRequiredPrice(int times) const;  // in its currency, or tickets
  bool GetUseGachaTicket(int times) const;
  bool IsFreeNow_11() const { return TimeToFree_11 == 0 || LoginFreeCount_11 > 0; }
  bool IsSalePriceNow_1() const { return DaySalePrice >= 0; }
  bool IsSalePriceNow_11() const { return SalePrice_11 >= 0; }
  int GachaTodayRemainTimes() const;  // -1: no limit
  bool AvailableGacha(int times) const;
};

enum class GachaDisableReason { OK, MAX_BOX_SLOT, SHORT_STARPIECE, SHORT_GOLD, SHORT_EVENTCOIN };

// Whether the player can pay, and has room for the cards.
namespace GachaValidator {
GachaDisableReason ValidatePremium(const LoginUserModel& user, int needStarPieces, bool useGachaTicket);
GachaDisableReason ValidateGold(const LoginUserModel& user, int needGold);
GachaDisableReason ValidateEventCoin(const LoginUserModel& user, std::int64_t needCoins, std::int64_t coins);
}  // namespace GachaValidator

}  // namespace game
