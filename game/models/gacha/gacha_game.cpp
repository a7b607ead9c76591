/*
 * Reads the state of a small game and the outcome of a play from the server's JSON, and runs the
 * watch of the timed game. Most field names are put together from the game's name and a suffix, so
 * the same code reads both games. A status arrives with its gacha, and EndPlay then puts in the
 * token and retry count that the next request needs. The watch adds up seconds without rounding;
 * the shown time and the difference share one rounding, so they agree with each other.
 */
#include "game/models/gacha/gacha_game.h"

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// The server says "1" for true.
bool IsOne(const JsonNode& node, std::string_view key) {
  return AppModel::ParseJSONValue(node, key, 0) == 1;
}

}  // namespace

std::string_view GachaGameName(GachaGame game) {
  return game == GachaGame::TIMER ? "costimergacha" : "summermashgacha";
}

std::optional<GachaGameStatusModel> GachaGameStatusModel::ReadIfSent(const JsonNode& gacha) {
  // The timer game is asked for first, so it wins if both statuses are sent.
  for (GachaGame game : {GachaGame::TIMER, GachaGame::MASH}) {
    const std::string name(GachaGameName(game));
    if (!ReadFields::IsSent(gacha, name + "_status")) continue;
    const std::string phase = ToLower(gacha[name + "_status"].Value());
    return GachaGameStatusModel{.Game = game,
                                .IsGacha = phase == "gacha" || phase == "1",
                                .Token = std::string(gacha[name + "_token"].Value()),
                                .IsProgress = IsOne(gacha, name + "_is_progress"),
                                .RetryCount = AppModel::ParseJSONValue(gacha, name + "_retry_cnt", 0),
                                .SpinRemainCount = AppModel::ParseJSONValue(gacha, name + "_remain_cnt", 0)};
  }
  return std::nullopt;
}

void GachaGameStatusModel::EndPlay(std::string newToken, int retryCount) {
  Token = std::move(newToken);
  RetryCount = retryCount;
}

GachaGameEndResultModel::GachaGameEndResultModel(GachaGame game, const JsonNode& node, const RewardReader& reader)
    : IsLast(IsOne(node, "is_last")),
      Token(node["token"].Value()),
      RetryCount(AppModel::ParseJSONValue(node, std::string(GachaGameName(game)) + "_retry_cnt", 0)),
      PopUpText(node["popup_text"].Value()),
      IsJust(IsOne(node, "is_just")),
      ResultMessages(ReadRecords<ResultMessageModel>(node["message"], reader)) {}

TimerGachaTime::TimerGachaTime(int baseTimeMilliSeconds)
    : base_(Decimal(baseTimeMilliSeconds > 0 ? baseTimeMilliSeconds : DEFAULT_BASE_TIME) / 1000) {}

void TimerGachaTime::AddSeconds(Decimal seconds) {
  // The sum stops at 30 seconds, which is where IsTimeOver turns true.
  time_ = std::min(time_ + seconds, Decimal(MAX_TIME / 1000));
}

int TimerGachaTime::MilliSecondsToInt() const {
  return (time_ * 1000).ToInt();
}

bool TimerGachaTime::IsTimeOver() const {
  return time_ >= MAX_TIME / 1000;
}

Decimal TimerGachaTime::RoundingTime() const {
  // Rounding goes towards the base from both sides: with a base of 7, both 7.009 and 6.991 become
  // 7.00, and DiffTime is then 0.
  const Decimal time = MilliSecondsToInt() * 0.001_d, hundredths = time * 100;
  return (time > base_ ? hundredths.Floor() : hundredths.Ceiling()) * 0.01_d;
}

std::string TimerGachaTime::DisplayTime() const {
  const int hundredths = (RoundingTime() * 100).ToInt();
  return NumberText(hundredths / 100, 2) + ":" + NumberText(hundredths % 100, 2);
}

std::string TimerGachaTime::DisplayBaseTime() const {
  return NumberText(base_);
}

std::string TimerGachaTime::DisplayDiffTime() const {
  const Decimal difference = DiffTime();
  return (difference > 0 ? "+" : "") + FixedText(difference.ToDouble(), 2) + "秒";
}

}  // namespace game
