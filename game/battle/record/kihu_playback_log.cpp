/*
 * Collects the text log of a replay, each entry put behind a "[Kihu]" tag in one growing string.
 * StartLog empties that string, so it has to come before the entries of a new replay. The turn
 * methods read what the record says through the model and set the replay's own HP or results
 * beside it, with colour tags around what differs. Nothing here stops a replay because of a
 * difference; it is only written down.
 */
#include "game/battle/record/kihu_playback_log.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/text/json_node_utils.h"
#include "game/battle/record/kihu_playback_model.h"

namespace game {
namespace {

// Every key that BattleResultRecord::Describe writes needs an entry here, because GetResultStr
// raises an error for a key it does not find. Some entries, such as "ch" and "cvh", are not
// written by that method but can still be looked up.
constexpr std::pair<std::string_view, std::string_view> LABELS[] = {
    {"d", "通常攻撃"},
    {"sd", "特殊攻撃"},
    {"vdr", "ターン制吸収"},
    {"pd", "毒"},
    {"h", "単発回復"},
    {"ch", "ターン制回復"},
    {"bh", "回復マス"},
    {"td", "罠によるカウンター"},
    {"cd", "カウンタースキルによるカウンター"},
    {"pdth", "アンデッド変換された毒による回復"},
    {"htpd", "アンデッド変換された回復による毒"},
    {"vhtsd", "特殊アンチヒールで自分の回復が変換されて自分に与えた特殊ダメージの合計"},
    {"htsd", "特殊アンチヒールで自分の回復が変換されて自分に与えた特殊ダメージの合計"},
    {"eh", "自分のターン中に相手が回復した値（チャクラ・回復罠など）"},
    {"ehtpd", "自分のターン中に相手が回復した値がアンデッド（アンチヒール）で毒に変換された相手のダメージ"},
    {"ehtsd", "自分のターン中に相手が回復した値が特殊アンチヒールで特殊ダメージに変換された相手のダメージ"},
    {"cvh", "相手が回復罠でした回復\x10"},
    {"cvhtpd", "相手の回復罠の回復値がアンデッドで毒に変換された相手のダメージ"},
    {"cod", "代償"},
    {"dbn", "ターン終了時の竜血個数"},
    {"dbd", "自分が受けた竜血不足のダメージの合計"},
    {"cud", "呪い"},
    {"fdh", "火炎によってHostが受けたダメージの合計"},
    {"fdg", "火炎によってGuestが受けたダメージの合計"},
    {"th", "雷撃"},
    {"bd", "ダメージマス"},
    {"bhtp", "回復マスがアンデッド変換された毒"},
    {"bhtsd", "回復マスがアンチヒールで特殊ダメージに変換の効果値"},
    {"ecd", "自分のターンに発生した相手へのカウンター"},
    {"etr", "ターンオーナーが与えるのカウンターダメージ"},
    {"erevsd", "自分が受けた特殊ダメージ（リバーサルエナジー）"},
    {"wd", "波動ダメージ"},
    {"hrb", "ターン終了時に残ったホスト側のバリア量"},
    {"grb", "ターン終了時に残ったゲスト側のバリア量"},
    {"sn", "現在霊魂数"},
};

// The recorded HP lead the line, and missing numbers read as 0. With 900/1000 recorded and
// 850/1000 played, the host's line reads "host: 900/1000 (playback: 850/1000)" in colour; equal HP
// give the plain line.
std::string LineOf(std::string_view side, const JsonNode& recorded, KihuPlaybackLog::HP played) {
  const int hp = JsonNodeUtils::ToValue(recorded["hp"], 0), max = JsonNodeUtils::ToValue(recorded["mhp"], 0);
  std::string line = Format("{0}: {1}/{2}", {side, NumberText(hp), NumberText(max)});
  if (hp == played.Current && max == played.Max) return line;
  return Format("<color=#a94064>{0} (playback: {1}/{2})</color>",
                {line, NumberText(played.Current), NumberText(played.Max)});
}

}  // namespace

void KihuPlaybackLog::Log(std::string_view log) {
  text_.append("[Kihu] ").append(log).append("\n");
}

void KihuPlaybackLog::StartLog(const KihuPlaybackModel& target) {
  text_.clear();
  Log(target.Info() + "の再生開始");
}

void KihuPlaybackLog::LogStamp(std::string_view owner, std::string_view stempType) {
  Log(Format("Stamp {0} by {1}", {stempType, owner}));
}

void KihuPlaybackLog::LogTurnStatus(const KihuPlaybackModel& target, int turnCount, HP player, HP enemy) {
  const JsonNode& status = target.GetStatusRecord(turnCount);
  if (status == nullptr) return;
  // The HP arrive as viewed side and other side, while the record is kept by host and guest, so
  // they change places when the guest is viewed.
  const bool isGuestViewed = target.UseGuestView();
  Log(Format("\n--- turn {0}----------\n{1}\n{2}",
             {NumberText(turnCount), LineOf("host", status["h"], isGuestViewed ? enemy : player),
              LineOf("guest", status["g"], isGuestViewed ? player : enemy)}));
}

void KihuPlaybackLog::LogCard(std::string_view what, const KihuPlaybackModel& target, int turnCount,
                              const JsonNode& identifier) {
  if (identifier == nullptr) return;
  const auto deck = target.GetDeck(target.IsHostTurn(turnCount));
  const auto index = static_cast<std::size_t>(KihuPlaybackModel::IdentifierToIndex(identifier.Value()));
  // An index past the end of the deck leaves the raw identifier in the log instead of failing.
  Log(std::string(what).append(index < deck.size() ? deck[index]["id"].Value() : identifier.Value()));
}

void KihuPlaybackLog::LogDraw(const KihuPlaybackModel& target, int turnCount) {
  // The first two turns, one for each side, are left out here; GetDeckInDrawOrder likewise reads
  // no draw from them.
  if (turnCount > 2) LogCard("Draw ", target, turnCount, target.GetDrawRecord(turnCount)["ci"]);
}

void KihuPlaybackLog::LogSet(const KihuPlaybackModel& target, int turnCount) {
  LogCard("Set ", target, turnCount, target.GetSetRecord(turnCount)["ci"]);
}

void KihuPlaybackLog::LogTurnResult(const KihuPlaybackModel& target, int turnCount, const JsonNode& actual) {
  std::vector<std::string> lines;
  for (const JsonMember& member : target.GetResultRecord(turnCount).Members()) {
    const std::string_view recorded = member.value.Value();
    // The label is looked up before zeros are skipped, so an unknown key raises an error even when
    // its value is "0".
    std::string line = Format("{0}: {1}", {GetResultStr(member.Key()), recorded});
    if (recorded == "0") continue;
    const std::string_view played = actual[member.Key()].Value();
    if (actual == nullptr)
      line = Format("<color=#EE204D>{0} (playback: no value)</color>", {line});
    else if (played != recorded)
      line = Format("<color=#EE204D>{0} (playback: {1})</color>", {line, played});
    lines.push_back(std::move(line));
  }
  if (!lines.empty()) Log("Result\n" + Join(lines, "\n"));
}

std::string_view KihuPlaybackLog::GetResultStr(std::string_view key) {
  const auto label = std::ranges::find(LABELS, key, &std::pair<std::string_view, std::string_view>::first);
  if (label == std::end(LABELS)) throw std::invalid_argument(std::string(key));
  return label->second;
}

}  // namespace game
