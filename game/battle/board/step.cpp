#include "game/battle/board/step.h"

#include <array>
#include <stdexcept>
#include <string>

namespace game {
namespace {

constexpr bool Yes = true, No = false;

constexpr std::array<StepInfo, StepCount> Infos = {{
    // code, description, conditional, runs in a simulation
    {"START", "スタートポイント", No, No},
    {"END", "エンドポイント", No, No},
    {"1A", "ドローのトラバースのアンデッド（スキル）", Yes, No},
    {"1B", "ドローのトラバースのレジスト（スキル）", Yes, No},
    {"1C", "マナライズ", Yes, No},
    {"1D", "花鳥風月", Yes, No},
    {"1E", "バーストバリア（ダメージ）", Yes, No},
    {"1F", "交霊祈祷", Yes, No},
    {"1G", "ダメージフィールドオーラ/ダメージフィールドのエリア表示", Yes, No},
    {"1H", "波動オーラ(手駒演出)", Yes, No},
    {"1I", "火球オーラ(手駒演出)", Yes, No},
    {"1J", "四季折々オーラ(手駒演出)", Yes, No},
    {"1K", "オーダー", Yes, No},
    {"1L", "エレメンタルゾーン", Yes, No},
    {"1M", "ステラストリームオーラ（手駒演出）", Yes, No},
    {"1N", "ホロスコープ", Yes, No},
    {"1O", "マス変換オーラ（手駒演出）", Yes, No},
    {"1P", "雷撃オーラ（手駒演出）", Yes, No},
    {"2A", "ドロー演出", No, No},
    {"2B", "オーラエフェクト表示", Yes, No},
    {"2C", "バフ(オーラ)", Yes, No},
    {"2D", "常時バフ(スキル)、常時貫通(スキル) 時限式バフ(スキル)、時限式貫通(スキル)", Yes, No},
    {"2E", "自分へのデバフオーラ", Yes, No},
    {"2F", "デバフ(スキル)", Yes, No},
    {"2G", "手駒ロック(スキル)実行", Yes, No},
    {"2H", "混乱スキル", Yes, No},
    {"2I", "回復（オーラ）", Yes, No},
    {"2J", "氷結スキル実行", Yes, No},
    {"2K", "ドロー終了", No, No},
    {"2L", "時限スキル実行", Yes, No},
    {"2M", "呪い(表示)", Yes, No},
    {"2N", "呪いスキル（オーラ）", Yes, No},
    {"2O", "竜鱗(オーラ)", Yes, No},
    {"2P", "呪い(ダメージ)", Yes, No},
    {"2Q", "エンハンスオーラ（手駒演出）", Yes, No},
    {"2R", "相手へのデバフオーラ（手駒演出）", Yes, No},
    {"2S", "竜鱗、呪鱗(呪い囁き)", Yes, No},
    {"2T", "威圧", Yes, No},
    {"2U", "回復オーラ（手駒演出）", Yes, No},
    {"2V", "毒オーラ（手駒演出）", Yes, No},
    {"2W", "吸収オーラ（手駒演出）", Yes, No},
    {"2X", "天楔オーラ", Yes, No},
    {"2Y", "呪い魔紋", Yes, No},
    {"2Z", "特殊ダメージオーラ(手駒演出)", Yes, No},
    {"3A", "盤面に仮置きマーク", No, No},
    {"3D", "駒配置/スキル生成", No, Yes},
    {"3F", "アンデッド（スキル）", Yes, No},
    {"3H", "特殊マス", Yes, No},
    {"3I", "代償", Yes, No},
    {"3J", "ダメージフィールドの駒配置演出", Yes, No},
    {"3K", "ダメージフィールド", Yes, No},
    {"3L", "竜血", No, No},
    {"4A", "カメラズームイン", No, No},
    {"4B", "実体化", No, No},
    {"4C", "スキル発動", Yes, Yes},
    {"4L", "閃撃", Yes, No},
    {"4D", "バフ（スキル）/ 最大HP増加（スキル）/ 貫通 (スキル)", Yes, No},
    {"4E", "コンボ発動", Yes, Yes},
    {"4F", "バフ（コンボ）/ 最大HP増加（コンボ）/ 貫通（スキル）", Yes, No},
    {"4G", "カメラズームアウト", No, No},
    {"4H", "盤上スキルパーティクル", Yes, No},
    {"4J", "罠無効", Yes, No},
    {"4K", "氷結", Yes, No},
    {"4M", "マナ消費", Yes, No},
    {"5A", "ショット", Yes, No},
    {"5B", "駒反転", No, No},
    {"5C", "駒防御", Yes, No},
    {"5I", "呪いスキル", Yes, No},
    {"5H", "召喚スキル", Yes, No},
    {"5D", "通常カウンター罠、通常駒カウンター、通常駒カウンター罠、通常魔紋", Yes, No},
    {"5E", "スキル強化", Yes, No},
    {"5F", "ダメージ（スキル）", Yes, No},
    {"5G", "スキルなしキャラの時間調整", Yes, No},
    {"5J", "捕食の回復", Yes, No},
    {"5K", "全体防御", Yes, No},
    {"5L", "ブレイク", Yes, No},
    {"5M", "通常チャクラ", No, No},
    {"5N", "バーストバリア", Yes, No},
    {"5O", "バーストバリアの消費", No, No},
    {"5P", "特殊リバーサル", Yes, No},
    {"5Q", "ステラストリーム", Yes, No},
    {"5R", "占星スキル", Yes, No},
    {"6A", "アンデッド（スキル）", Yes, No},
    {"6B", "竜鱗、呪鱗", Yes, No},
    {"6C", "回避", Yes, No},
    {"6D", "身代り", Yes, No},
    {"6E", "駒反転によるステータスアイコン、エフェクト更新", No, No},
    {"6F", "レジスト", Yes, No},
    {"6G", "コンバート", Yes, No},
    {"6H", "レジストによる通常ダメージ消滅", No, No},
    {"6I", "蘇生", Yes, No},
    {"6J", "無効(コンボスキル・毒・回復)", Yes, No},
    {"6K", "天楔", Yes, No},
    {"6L", "バウンス（Flip）", Yes, No},
    {"6M", "鳥の閃気による通常攻撃ダメージ", Yes, No},
    {"6N", "ソウル", Yes, No},
    {"6O", "リバーサルスキル", Yes, No},
    {"6P", "エレメントスキル", Yes, No},
    {"7A", "時限式防御", Yes, No},
    {"7B", "ドレイン（スキル、オーラ）", Yes, No},
    {"7D", "特殊カウンター罠、特殊駒カウンター、特殊駒カウンター罠、特殊魔紋", Yes, No},
    {"7E", "相手HPバー更新（ダメージ）", No, No},
    {"7F", "雷撃ダメージ", Yes, No},
    {"7H", "雷撃魔紋、雷撃カウンター罠", Yes, No},
    {"7I", "吸収魔紋", Yes, No},
    {"7J", "波動（波動ダメージ）", Yes, No},
    {"7K", "波動魔紋", Yes, No},
    {"8A", "回復罠（特殊ダメージ）", Yes, No},
    {"8B", "回復罠（通常攻撃）", Yes, No},
    {"8F", "回復（スキル）リジェネ（スキル）", Yes, No},
    {"9A", "毒（スキル）", Yes, No},
    {"9B", "毒（オーラ）", Yes, No},
    {"9C", "猛毒のレベルアップ", Yes, No},
    {"9D", "呪い移しスキル", Yes, No},
    {"9E", "相手への火炎ダメージ計算", Yes, No},
    {"9F", "火炎スキル", Yes, No},
    {"9G", "火球スキル", Yes, No},
    {"9I", "自分への火炎ダメージ計算", Yes, No},
    {"9K", "火炎魔紋（相手）", Yes, No},
    {"9L", "火炎魔紋（自分）", Yes, No},
    {"9M", "単発・ターン制マナライズ", Yes, No},
    {"9N", "コラプス", Yes, No},
    {"9O", "毒ダメージ確定、毒カウンター罠", Yes, No},
    {"10A", "マス変換", Yes, No},
    {"10D", "ヘイスト／ディレイ：時限カウント操作", Yes, No},
    {"10B", "ターン制スキルのカウントダウン", Yes, No},
    {"10E", "氷結状態のカウントダウン", Yes, No},
    {"10F", "防御・カウンター・竜鱗・レジスト値更新・バウンスの後処理と棋譜記録", No, No},
}};

// Codes are a number from 1 to 10 and a capital letter: one table answers them all.
constexpr int SlotOfCode(std::string_view code) {
  if (code.size() < 2 || code.size() > 3) return -1;
  const char letter = code.back();
  if (letter < 'A' || letter > 'Z') return -1;
  int number = code[0] - '0';
  if (code.size() == 3) {
    if (code[0] != '1' || code[1] != '0') return -1;
    number = 10;
  }
  return number >= 1 && number <= 10 ? number * 26 + (letter - 'A') : -1;
}

constexpr std::uint8_t NoStep = 255;

constexpr auto StepBySlot = [] {
  std::array<std::uint8_t, 11 * 26> steps{};
  steps.fill(NoStep);
  for (int i = 2; i < StepCount; ++i) steps[SlotOfCode(Infos[i].Name)] = static_cast<std::uint8_t>(i);
  return steps;
}();

}  // namespace

const StepInfo& InfoOf(Step step) {
  return Infos[static_cast<int>(step)];
}

std::optional<Step> FindStep(std::string_view code) {
  const int slot = SlotOfCode(code);
  if (slot >= 0 && StepBySlot[slot] != NoStep) return static_cast<Step>(StepBySlot[slot]);
  if (code == "START") return Step::START;
  if (code == "END") return Step::END;
  return std::nullopt;
}

Step ToStep(std::string_view code) {
  if (const auto step = FindStep(code)) return *step;
  throw std::invalid_argument("the state which name is " + std::string(code) + " was not found.");
}

std::string StepPath::ToString() const {
  std::string text;
  for (Step step : steps_) {
    if (!text.empty()) text += '-';
    text += CodeOf(step);
  }
  return text;
}

}  // namespace game
