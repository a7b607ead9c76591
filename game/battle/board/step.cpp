/*
 * Maps each step of the turn pipeline to its facts, and a code back to its step. One constant
 * table, indexed by the enum value, holds the code, the description and two flags. A second table,
 * derived from the first at compile time, turns a code into a step without a search. FindStep and
 * ToStep go from text to step and differ in how they answer an unknown code; InfoOf and
 * StepPath::ToString go from steps to their facts and codes.
 */
#include "game/battle/board/step.h"

#include <array>
#include <stdexcept>
#include <string>

namespace game {
namespace {

// Short names that keep the two flag columns of the table below readable.
constexpr bool YES = true, NO = false;

// The row number is the numeric value of the Step, so a row added, removed or moved here needs the
// same change in the enum and in StepCount. Codes are not in alphabetical order everywhere: 5I and
// 5H stand before 5D. The conditional flag also shapes the graph: Branch files a step under the
// tested exits or as the fallback by it, and Traverse refuses conditional ends for the main graph.
constexpr std::array<StepInfo, StepCount> INFOS = {{
    // code, description, conditional, runs in a simulation
    {"START", "スタートポイント", NO, NO},
    {"END", "エンドポイント", NO, NO},
    {"1A", "ドローのトラバースのアンデッド（スキル）", YES, NO},
    {"1B", "ドローのトラバースのレジスト（スキル）", YES, NO},
    {"1C", "マナライズ", YES, NO},
    {"1D", "花鳥風月", YES, NO},
    {"1E", "バーストバリア（ダメージ）", YES, NO},
    {"1F", "交霊祈祷", YES, NO},
    {"1G", "ダメージフィールドオーラ/ダメージフィールドのエリア表示", YES, NO},
    {"1H", "波動オーラ(手駒演出)", YES, NO},
    {"1I", "火球オーラ(手駒演出)", YES, NO},
    {"1J", "四季折々オーラ(手駒演出)", YES, NO},
    {"1K", "オーダー", YES, NO},
    {"1L", "エレメンタルゾーン", YES, NO},
    {"1M", "ステラストリームオーラ（手駒演出）", YES, NO},
    {"1N", "ホロスコープ", YES, NO},
    {"1O", "マス変換オーラ（手駒演出）", YES, NO},
    {"1P", "雷撃オーラ（手駒演出）", YES, NO},
    {"2A", "ドロー演出", NO, NO},
    {"2B", "オーラエフェクト表示", YES, NO},
    {"2C", "バフ(オーラ)", YES, NO},
    {"2D", "常時バフ(スキル)、常時貫通(スキル) 時限式バフ(スキル)、時限式貫通(スキル)", YES, NO},
    {"2E", "自分へのデバフオーラ", YES, NO},
    {"2F", "デバフ(スキル)", YES, NO},
    {"2G", "手駒ロック(スキル)実行", YES, NO},
    {"2H", "混乱スキル", YES, NO},
    {"2I", "回復（オーラ）", YES, NO},
    {"2J", "氷結スキル実行", YES, NO},
    {"2K", "ドロー終了", NO, NO},
    {"2L", "時限スキル実行", YES, NO},
    {"2M", "呪い(表示)", YES, NO},
    {"2N", "呪いスキル（オーラ）", YES, NO},
    {"2O", "竜鱗(オーラ)", YES, NO},
    {"2P", "呪い(ダメージ)", YES, NO},
    {"2Q", "エンハンスオーラ（手駒演出）", YES, NO},
    {"2R", "相手へのデバフオーラ（手駒演出）", YES, NO},
    {"2S", "竜鱗、呪鱗(呪い囁き)", YES, NO},
    {"2T", "威圧", YES, NO},
    {"2U", "回復オーラ（手駒演出）", YES, NO},
    {"2V", "毒オーラ（手駒演出）", YES, NO},
    {"2W", "吸収オーラ（手駒演出）", YES, NO},
    {"2X", "天楔オーラ", YES, NO},
    {"2Y", "呪い魔紋", YES, NO},
    {"2Z", "特殊ダメージオーラ(手駒演出)", YES, NO},
    {"3A", "盤面に仮置きマーク", NO, NO},
    {"3D", "駒配置/スキル生成", NO, YES},
    {"3F", "アンデッド（スキル）", YES, NO},
    {"3H", "特殊マス", YES, NO},
    {"3I", "代償", YES, NO},
    {"3J", "ダメージフィールドの駒配置演出", YES, NO},
    {"3K", "ダメージフィールド", YES, NO},
    {"3L", "竜血", NO, NO},
    {"4A", "カメラズームイン", NO, NO},
    {"4B", "実体化", NO, NO},
    {"4C", "スキル発動", YES, YES},
    {"4L", "閃撃", YES, NO},
    {"4D", "バフ（スキル）/ 最大HP増加（スキル）/ 貫通 (スキル)", YES, NO},
    {"4E", "コンボ発動", YES, YES},
    {"4F", "バフ（コンボ）/ 最大HP増加（コンボ）/ 貫通（スキル）", YES, NO},
    {"4G", "カメラズームアウト", NO, NO},
    {"4H", "盤上スキルパーティクル", YES, NO},
    {"4J", "罠無効", YES, NO},
    {"4K", "氷結", YES, NO},
    {"4M", "マナ消費", YES, NO},
    {"5A", "ショット", YES, NO},
    {"5B", "駒反転", NO, NO},
    {"5C", "駒防御", YES, NO},
    {"5I", "呪いスキル", YES, NO},
    {"5H", "召喚スキル", YES, NO},
    {"5D", "通常カウンター罠、通常駒カウンター、通常駒カウンター罠、通常魔紋", YES, NO},
    {"5E", "スキル強化", YES, NO},
    {"5F", "ダメージ（スキル）", YES, NO},
    {"5G", "スキルなしキャラの時間調整", YES, NO},
    {"5J", "捕食の回復", YES, NO},
    {"5K", "全体防御", YES, NO},
    {"5L", "ブレイク", YES, NO},
    {"5M", "通常チャクラ", NO, NO},
    {"5N", "バーストバリア", YES, NO},
    {"5O", "バーストバリアの消費", NO, NO},
    {"5P", "特殊リバーサル", YES, NO},
    {"5Q", "ステラストリーム", YES, NO},
    {"5R", "占星スキル", YES, NO},
    {"6A", "アンデッド（スキル）", YES, NO},
    {"6B", "竜鱗、呪鱗", YES, NO},
    {"6C", "回避", YES, NO},
    {"6D", "身代り", YES, NO},
    {"6E", "駒反転によるステータスアイコン、エフェクト更新", NO, NO},
    {"6F", "レジスト", YES, NO},
    {"6G", "コンバート", YES, NO},
    {"6H", "レジストによる通常ダメージ消滅", NO, NO},
    {"6I", "蘇生", YES, NO},
    {"6J", "無効(コンボスキル・毒・回復)", YES, NO},
    {"6K", "天楔", YES, NO},
    {"6L", "バウンス（Flip）", YES, NO},
    {"6M", "鳥の閃気による通常攻撃ダメージ", YES, NO},
    {"6N", "ソウル", YES, NO},
    {"6O", "リバーサルスキル", YES, NO},
    {"6P", "エレメントスキル", YES, NO},
    {"7A", "時限式防御", YES, NO},
    {"7B", "ドレイン（スキル、オーラ）", YES, NO},
    {"7D", "特殊カウンター罠、特殊駒カウンター、特殊駒カウンター罠、特殊魔紋", YES, NO},
    {"7E", "相手HPバー更新（ダメージ）", NO, NO},
    {"7F", "雷撃ダメージ", YES, NO},
    {"7H", "雷撃魔紋、雷撃カウンター罠", YES, NO},
    {"7I", "吸収魔紋", YES, NO},
    {"7J", "波動（波動ダメージ）", YES, NO},
    {"7K", "波動魔紋", YES, NO},
    {"8A", "回復罠（特殊ダメージ）", YES, NO},
    {"8B", "回復罠（通常攻撃）", YES, NO},
    {"8F", "回復（スキル）リジェネ（スキル）", YES, NO},
    {"9A", "毒（スキル）", YES, NO},
    {"9B", "毒（オーラ）", YES, NO},
    {"9C", "猛毒のレベルアップ", YES, NO},
    {"9D", "呪い移しスキル", YES, NO},
    {"9E", "相手への火炎ダメージ計算", YES, NO},
    {"9F", "火炎スキル", YES, NO},
    {"9G", "火球スキル", YES, NO},
    {"9I", "自分への火炎ダメージ計算", YES, NO},
    {"9K", "火炎魔紋（相手）", YES, NO},
    {"9L", "火炎魔紋（自分）", YES, NO},
    {"9M", "単発・ターン制マナライズ", YES, NO},
    {"9N", "コラプス", YES, NO},
    {"9O", "毒ダメージ確定、毒カウンター罠", YES, NO},
    {"10A", "マス変換", YES, NO},
    {"10D", "ヘイスト／ディレイ：時限カウント操作", YES, NO},
    {"10B", "ターン制スキルのカウントダウン", YES, NO},
    {"10E", "氷結状態のカウントダウン", YES, NO},
    {"10F", "防御・カウンター・竜鱗・レジスト値更新・バウンスの後処理と棋譜記録", NO, NO},
}};

// Codes are a number from 1 to 10 and a capital letter: one table answers them all.
constexpr int SlotOfCode(std::string_view code) {
  // Shorter and longer texts leave here, among them the empty one, so the reads of the first and
  // last characters below stay in bounds. "START" leaves here too, while "END" has a fitting
  // length and fails at its first letter.
  if (code.size() < 2 || code.size() > 3) return -1;
  const char letter = code.back();
  if (letter < 'A' || letter > 'Z') return -1;
  int number = code[0] - '0';
  // With three characters the number can only be 10, so both digits are compared outright.
  if (code.size() == 3) {
    if (code[0] != '1' || code[1] != '0') return -1;
    number = 10;
  }
  // Each number owns a row of 26 letters: "5F" gives 5 * 26 + 5 = 135. Results run from 26 for
  // "1A" to 285 for "10Z", which is why the table below has 11 rows; row 0 stays unused.
  return number >= 1 && number <= 10 ? number * 26 + (letter - 'A') : -1;
}

// Marks a slot without a step. Zero could not serve, since it is the value of START; 255 lies
// above the last step, 127.
constexpr std::uint8_t NO_STEP = 255;

// Built by the compiler. The loop begins at 2 because START and END have no number and letter. A
// malformed code in a later row would give the index -1, which stops compilation. Two rows with
// one code would compile, and the later one would win.
constexpr auto STEP_BY_SLOT = [] {
  std::array<std::uint8_t, 11 * 26> steps{};
  steps.fill(NO_STEP);
  for (int i = 2; i < StepCount; ++i) steps[SlotOfCode(INFOS[i].Name)] = static_cast<std::uint8_t>(i);
  return steps;
}();

}  // namespace

// Indexes without a check, so the step must be a real enumerator. The reference points into the
// constant table and stays valid for the whole run.
const StepInfo& InfoOf(Step step) {
  return INFOS[static_cast<int>(step)];
}

// A well-formed code that no step bears, such as "3B", has slot 79, but NO_STEP stands there, so
// it ends as nullopt like a malformed one.
std::optional<Step> FindStep(std::string_view code) {
  const int slot = SlotOfCode(code);
  if (slot >= 0 && STEP_BY_SLOT[slot] != NO_STEP) return static_cast<Step>(STEP_BY_SLOT[slot]);
  if (code == "START") return Step::START;
  if (code == "END") return Step::END;
  return std::nullopt;
}

// For codes that are expected to exist, such as those in the graph tables; use FindStep where an
// unknown code is a normal case.
Step ToStep(std::string_view code) {
  if (const auto step = FindStep(code)) return *step;
  throw std::invalid_argument("the state which name is " + std::string(code) + " was not found.");
}

std::string StepPath::ToString() const {
  std::string text;
  for (Step step : steps_) {
    // Codes are not empty, so the text is empty only before the first one: 2A and 2K give "2A-2K",
    // and an empty path gives "".
    if (!text.empty()) text += '-';
    text += CodeOf(step);
  }
  return text;
}

}  // namespace game
