/*
 * Decides whether a return from the background still counts as playing on, remembers the last
 * no-game in the preferences and collects stamp times for the server.
 */
#include "game/services/online/battle_guards.h"

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/run/time.h"
#include "game/services/online/pvp_connection.h"

namespace game {
namespace {

constexpr std::string_view LAST_PVP_NOGAME_KEY = "last_pvp_nogame_display";

}  // namespace

void BattleBackgroundResumeKeeper::Pause() {
  // A second Pause without a Resume keeps the first start, so the whole absence is measured.
  if (!startTime_) startTime_ = GameTime().RealtimeSinceStartup();
}

void BattleBackgroundResumeKeeper::Resume(PvPConnection* play) {
  // Emptied as it is read, so a second Resume does nothing.
  const std::optional<double> start = std::exchange(startTime_, std::nullopt);
  if (!start || IsLegalResume(GameTime().RealtimeSinceStartup() - *start)) return;
  resumeTimes_ = 0;
  if (play) play->InvokeDisconnectPlayerCallBack();
}

// Every return counts, however short. Three returns of 5 seconds pass and the fourth fails;
// exactly 8 seconds still passes, 8.1 does not.
bool BattleBackgroundResumeKeeper::IsLegalResume(double elapsedSeconds) {
  if (++resumeTimes_ > LIMIT_RESUME_TIMES) {
    LogInfo("[PvP] 復帰制限回数を超えたので切断扱いにします");
    return false;
  }
  if (elapsedSeconds <= LIMIT_ELAPSED_SECONDS) return true;
  LogInfo(Format("[PvP] <color=red>{0}秒以上（{1}）経過して復帰したので切断扱いにします</color>",
                 {NumberText(LIMIT_ELAPSED_SECONDS), NumberText(static_cast<int>(elapsedSeconds))}));
  return false;
}

void NoGameDisplayRecord::SaveLastNoGameNo(std::string_view battleNo) {
  if (!battleNo.empty()) GamePlatform().preferences->SetString(LAST_PVP_NOGAME_KEY, battleNo);
}

// An empty number never matches, even if none has been saved.
bool NoGameDisplayRecord::IsMatchLastNoGameNo(std::string_view battleNo) {
  return !battleNo.empty() && GamePlatform().preferences->GetString(LAST_PVP_NOGAME_KEY) == battleNo;
}

void ChatTimeRegister::Register(double unixMilliseconds) {
  times_.push_back(std::trunc(unixMilliseconds));
}

JsonNode ChatTimeRegister::GetStampLogJSON() const {
  JsonNode log = JsonNode::Array();
  for (const double time : times_) log.Add(time);
  return log;
}

}  // namespace game
