/*
 * Reads a gacha from the server's answer and tells what a draw costs, whether a ticket pays, when
 * it opens and whether today's limit leaves room. The constructor settles the ticket flags and the
 * special cases once, and the query methods work from the stored fields. The validators stand
 * apart from the record: they take a price or the use of a ticket as arguments and weigh it
 * against the user's means and box slots.
 */
#include "game/models/gacha/gacha.h"

#include <algorithm>

#include "game/models/gacha/gacha_bingo.h"
#include "game/models/gacha/gacha_setting.h"
#include "game/models/gacha/pick_up.h"
#include "game/models/profile/login_user.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// The id is compared as an optional, so an entry without a value matches no id, not even an empty
// one.
bool ContainsId(const GachaSetting::IdsOfTribes& ids, const std::string& id) {
  return std::ranges::find(ids, std::optional(id)) != ids.end();
}

// Who pays with a ticket: the draw of one (1), that of ten (2), or either only while the ticket can be used (3, 4).
bool IsPaidWithTicket(int mode, int alwaysMode, const GachaTicketModel& ticket, double now) {
  return mode == alwaysMode || (mode == alwaysMode + 2 && ticket.Available(now));
}

// Full boxes are reported before a lack of means, so a user with both gets MAX_BOX_SLOT. One box
// over its limit is enough.
GachaDisableReason Verdict(const LoginUserModel& user, bool canPay, GachaDisableReason otherwise) {
  if (user.IsOverMaxNormalBoxSlot() || user.IsOverMaxReinforceBoxSlot()) return GachaDisableReason::MAX_BOX_SLOT;
  return canPay ? GachaDisableReason::OK : otherwise;
}

}  // namespace

std::string GachaCircularModel::CircularConfirmText() const {
  static constexpr std::array<std::string_view, 10> TEXTS{"",
                                                          "S駒確定まで: ",
                                                          "超駒or強駒確定まで: ",
                                                          "超駒確定まで: ",
                                                          "強駒確定まで: ",
                                                          "コラボキャラ駒確定まで: ",
                                                          "ピックアップ駒確定まで: ",
                                                          "選択ピックアップ確定まで: 10+1回 あと",
                                                          "コラボキャラS駒確定まで: ",
                                                          "ピックアップS駒確定まで: "};
  constexpr int CHOSEN_PICK_UP = 7;
  // Guards the index into TEXTS: a type below 1 or above 9 gives no text.
  if (!IsCircularConfirm() || CircularConfirmType >= static_cast<int>(TEXTS.size())) return "";
  const int rest = CircularConfirmNumber - CircularTimes;
  const std::string text(TEXTS[CircularConfirmType]);
  // With 3 of 10 draws done, type 7 counts down and ends in あと7回, while the other types count up
  // and end in 10+1回 3/10.
  if (CircularConfirmType != CHOSEN_PICK_UP)
    return text + "10+1回 " + NumberText(CircularTimes) + "/" + NumberText(CircularConfirmNumber);
  return rest == 1 ? "次回、10+1回で選択ピックアップ確定!" : text + NumberText(rest) + "回";
}

// Id is the first member, so the flags after it can compare it. An empty Id is neither the start
// nor the one-more gacha, even where the setting is empty too.
GachaModel::GachaModel(const JsonNode& node, const GachaReader& reader)
    : Id(node["gacha_id"].Value()),
      IsStartGacha(!Id.empty() && Id == reader.Settings.StartGachaId),
      IsOneMoreGacha(!Id.empty() && Id == reader.Settings.GWBingoGachaId),
      IsCpChoiceGacha(std::ranges::find(reader.Settings.CpChoiceGachaIds, Id) !=
                      reader.Settings.CpChoiceGachaIds.end()),
      IsDeckGacha(ContainsId(reader.Settings.DeckGachaIds, Id)),
      IsAnnivGacha(ContainsId(reader.Settings.Anniv.GachaIds, Id)),
      IsSummervacationGacha(Id == reader.Settings.SummervacationGachaId),
      Game(GachaGameStatusModel::ReadIfSent(node)) {
  const ReadFields read(node);
  read("type", Type)("gacha_name", Name)("desc", Description)("desc_url", DescriptionURL)("to_time", ToTime);
  read("price", Price)("day_sale_price", DaySalePrice)("sale_price", SalePrice_11)("sale_count", SaleCount_11);
  read("time_to_free", TimeToFree_11)("login_eleven_free_count", LoginFreeCount_11)("event_coin_id", EventCoinId);
  read("today_times", GachaTodayTimes)("limit_per_day", GachaLimitPerDay)("reset_time", ResetTime);
  read("reset_time_desc", ResetTimeDesc)("disable_single", Disable_1)("disable_eleven", Disable_11);
  read("exec_times", ExecTimes)("cpchoice_remain_times", CpChoiceRemainTimes)("special", Special);
  read("s_confirm", IsSConfirm)("s_confirm_type", SConfirmType)("balloon_text", BalloonText);
  read("circular_confirm_n", Circular.CircularConfirmNumber)("circular_times", Circular.CircularTimes);
  read("circular_confirm_type", Circular.CircularConfirmType);
  if (!ResetTimeDesc.empty()) ResetTimeDesc = "(" + ResetTimeDesc + ")";

  // It is one of these at most.
  if (!Game && ReadFields::IsSent(node, "from_time"))
    read("from_time", FromTime);
  else if (!Game && ReadFields::IsSent(node, "ps_group_list"))
    PSGroupList = std::make_shared<PSGroupListModel>(node);
  else if (!Game && ReadFields::IsSent(node, "ps_chara_list"))
    PSCharaList = std::make_shared<PSCharaListModel>(node, "ps_chara_list");

  if (IsOneMoreGacha || ReadFields::IsSent(node, "bingo"))
    Bingo = std::make_shared<ImmutableGachaBingoModel>(node["bingo"], reader.Rewards, IsOneMoreGacha);
  if (const JsonNode& ticket = node["gacha_ticket"]; ReadFields::IsSent(node, "gacha_ticket")) {
    GachaTicket.emplace(ticket);
    // Both flags are settled for the moment of reading; a ticket that becomes usable or expires
    // later doesn't change them.
    const int mode = AppModel::ParseJSONValue(ticket, "use_gacha_ticket", 0);
    UseGachaTicket_1 = IsPaidWithTicket(mode, 1, *GachaTicket, reader.Rewards.Now);
    UseGachaTicket_11 = IsPaidWithTicket(mode, 2, *GachaTicket, reader.Rewards.Now);
  }
  for (const JsonNode& url : node["banner_url"].Items()) Banners.push_back(UIBannerModel::FromUrl(url.Value()));
  for (const JsonNode& card : node["chara_view_list"].Items()) {
    if (const MetaCard known = ReadKnownCard(card)) RecommendCards.push_back(known);
  }
  // Chained calls are sequenced from left to right, so emplace has made the object before
  // BagUp->UpType is evaluated.
  if (ReadFields::IsSent(node, "bag_up")) read("bag_up", BagUp.emplace().Up)("bag_up_type", BagUp->UpType);

  if (IsAnnivGacha) Disable_11 = true;  // it gives one card, whatever is asked
  // Has to follow the reads, whose values it overrides. A DaySalePrice of 0 counts as a sale, so a
  // single draw costs nothing unless a ticket pays.
  if (IsStartGacha) {
    DaySalePrice = 0;
    Disable_11 = Special = true;
  }
}

// A FromTime that was sent decides alone, without a look at now. Only in its absence can a ticket
// in hand whose opening is still ahead set the time.
std::optional<double> GachaModel::UnlockTime(double now) const {
  if (FromTime) return *FromTime > -1 ? FromTime : std::nullopt;  // the server takes it away when it opens
  const bool isWaiting = GachaTicket && GachaTicket->OpenFromTime > now && GachaTicket->GachaTicket > 0;
  return isWaiting ? std::optional(GachaTicket->OpenFromTime) : std::nullopt;
}

// The first that applies wins: for one card a ticket, the day's sale, then Price; for ten a free
// draw, a ticket, the sale, then the full price. With a Price of 5 and none of the others, ten
// cost 50.
int GachaModel::GetRequiredPrice(int times) const {
  if (times == 1) return UseGachaTicket_1 ? 1 : IsSalePriceNow_1() ? DaySalePrice : Price;
  if (times == 10) {
    if (IsFreeNow_11()) return 0;
    if (UseGachaTicket_11) return 1;
    if (IsSalePriceNow_11()) return SalePrice_11;
  }
  return times * Price;
}

bool GachaModel::GetUseGachaTicket(int times) const {
  return times == 1 ? UseGachaTicket_1 : times == 10 && UseGachaTicket_11;
}

int GachaModel::GachaTodayRemainTimes() const {
  return GachaLimitPerDay == -1 ? -1 : GachaLimitPerDay - GachaTodayTimes;
}

bool GachaModel::AvailableGacha(int times) const {
  const int remain = GachaTodayRemainTimes();
  // The whole draw must fit: with a limit of 10 and 3 drawn today, 7 remain, enough for one but
  // not for ten.
  return remain == -1 || remain >= times;
}

// A ticket replaces the star pieces, but not the need for free box slots.
GachaDisableReason GachaValidator::ValidatePremium(const LoginUserModel& user, int needStarPieces,
                                                   bool useGachaTicket) {
  return Verdict(user, useGachaTicket || user.VC >= needStarPieces, GachaDisableReason::SHORT_STARPIECE);
}

GachaDisableReason GachaValidator::ValidateGold(const LoginUserModel& user, int needGold) {
  return Verdict(user, user.Gold >= needGold, GachaDisableReason::SHORT_GOLD);
}

// The coins held come from the caller, and user is asked only about box slots; holding exactly
// needCoins is enough.
GachaDisableReason GachaValidator::ValidateEventCoin(const LoginUserModel& user, std::int64_t needCoins,
                                                     std::int64_t coins) {
  return Verdict(user, coins >= needCoins, GachaDisableReason::SHORT_EVENTCOIN);
}

}  // namespace game
