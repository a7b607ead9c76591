// The lesson on how to battle: attack and heal in the first wave, combos and auras in the second.
#include <map>

#include "game/battle/guide/guided_turn.h"

namespace game {
namespace {

using namespace Guide;
using enum Step;

// Names for the isFromBelow value of PutPiece, where a bare true or false would say little.
constexpr bool FROM_BELOW = true, FROM_ABOVE = false;

// An offset from the player's hit points, with y pointing up: AtHP(0, 100) lies 100 above them.
GuidePlace AtHP(float x, float y) {
  return {GuidePlace::PLAYERS_HP, {x, y}};
}

using Turns = std::map<int, GuidedTurn>;

// Keyed by the battle's turn count. Turns 1, 3 and 5 ask for a move, turn 2 only explains the hit
// points, and turn 4 has no entry. Pieces are given by their place in the hand and cells as column
// and row, so the text fits only the hands dealt for this wave. Rings and pointers stay until the
// CleanUp in step 3A. Details are barred in turns 1 and 3; turn 5 opens one itself, closes it with
// -1 and then allows them.
Turns FirstWave() {
  return {
      {1,
       {{S2A, {AllowDetail{false}, Progress{0}}},
        {S2K,
         {LockHand{}, Panel{"タヴェリンで攻撃しよう！", 1}, Message{"ここが自分の手駒だよ", AtHP(0, 100)},
          Ring{Ring::ATTACK},
          Message{"<color=#3C98D2FF>この数字</color>が<color=#FFFE00FF>攻撃力</color>だよ", AtHP(0, 100)},
          PickPiece{1,
                    "駒を選ぼう",
                    {0, 330},
                    {{3, 4},
                     "きみの色は<color=#FFFE00FF>黒</color>だよ！\nひっくり返して\nダメージを与えよう",
                     {0, 460},
                     FROM_BELOW}}}},
        {S3A, {CleanUp{}}}}},
      {2, {{S7E, {Pause{2}, Message{"HPが<color=#FFFE00FF>「0」</color>になると\n負けだよ", AtHP(0, 130)}}}}},
      {3,
       {{S2A, {AllowDetail{false}, Progress{1}, Panel{"スキルで回復しよう！", 2}}},
        {S2K,
         {LockHand{}, Ring{Ring::SKILL_ICON, 2},
          PickPiece{2,
                    "<color=#0094D4FF>左下のアイコン</color>が\n動いている駒を選ぼう",
                    {0, 350},
                    {{5, 1},
                     "<color=#FFFE00FF>黄色いマス</color>に打って\nスキルを発動しよう",
                     {-234, 190},
                     FROM_BELOW,
                     "skill"}}}},
        {S3A, {CleanUp{}}}}},
      {5,
       {{S2A, {Progress{2}, Panel{"スキルで攻撃しよう！", 3}}},
        {S2K,
         {Ring{Ring::SKILL_ICON, 1},
          Message{"<color=#0094D4FF>アイコン</color>で\n<color=#FFFE00FF>スキルの種類</color>がわかるよ",
                  AtHP(-120, 130)},
          Detail{1},
          Message{"<color=#0094D4FF>駒</color>を<color=#FFFE00FF>長押し</color>すると\nスキルの詳細が見えるよ",
                  AtHP(-120, 130), "", true},
          Detail{-1}, AllowDetail{true}, Ring{Ring::SKILL_ICON, 1},
          PickPiece{1,
                    "この駒で攻撃しよう",
                    {0, 330},
                    {{1, 2}, "<color=#FFFE00FF>黄色いマス</color>で\nスキル発動!", {140, 190}, FROM_BELOW, "skill"}}}},
        {S3A, {CleanUp{}}},
        {S7E,
         {Pause{2}, Ring{Ring::OPPONENTS_HP},
          Message{"やったね！\n<color=#0094D4FF>相手のHP</color>を<color=#FFFE00FF>｢0｣</color>にしたよ！",
                  {GuidePlace::OPPONENTS_HP, {0, -230}}}}}}},
  };
}

// Continues the first wave's count: Progress runs from 0 to 4 across both waves and is one less
// than the page of the panel beside it. The combo is prepared in turn 1 and fired in turn 3. The
// pointer that comes from above has a negative y offset, which puts its words below the cell.
// HoldAuras and Shade must each be switched off again after the messages they accompany, or they
// would last beyond them. Turn 5 picks no piece, since the player is free from there on.
Turns SecondWave() {
  return {
      {1,
       {{S2A, {Progress{3}, Panel{"コンボスキルをキメよう！", 4}}},
        {S2K,
         {LockHand{}, Ring{Ring::COMBO_ICON, 2},
          PickPiece{2,
                    "<color=#0094D4FF>右下のアイコン</color>が\n<color=#FFFE00FF>コンボスキル</color>の目印だよ",
                    {0, 351},
                    {{2, 1}, "<color=#FFFE00FF>コンボスキル</color>を仕掛けよう", {23, -420}, FROM_ABOVE}}}},
        {S3A, {CleanUp{}}}}},
      {3,
       {{S2K,
         {LockHand{}, Ring{Ring::SKILL_ICON, 2},
          PickPiece{2,
                    "<color=#FFFE00FF>仕掛けた駒</color>と\n<color=#0094D4FF>スキル発動する駒</color>で挟もう",
                    {0, 350},
                    {{4, 1},
                     "<color=#E95E00FF>オレンジのマス</color>で\n<color=#FFFE00FF>コンボスキル</color>発動!",
                     {-57, 190},
                     FROM_BELOW,
                     "combo"}}}},
        {S3A, {CleanUp{}}},
        {S7E,
         {Shade{true},
          Message{
              "<color=#E95E00FF>オレンジのマス</color>で\n<color=#FFFE00FF>コンボスキル</color>発動！", {}, "combo"},
          Shade{false}}}}},
      {5,
       {{S2A, {Progress{4}, Panel{"オーラスキルを使いこなせ！", 5}}},
        {S2B,
         {HoldAuras{true}, Ring{Ring::SKILL_ICON, 2},
          Message{"光っているのが<color=#FFFE00FF>オーラスキル</color>だよ\n"
                  "<color=#FFFE00FF>オーラ</color>は手駒に入ると発動するよ",
                  AtHP(0, 130)},
          Message{"このオーラは<color=#FFFE00FF>攻撃力が上がる</color>よ", AtHP(0, 100)}, HoldAuras{false}}},
        {S2K,
         {Ring{Ring::ATTACK},
          Message{"<color=#0094D4FF>攻撃力</color>が<color=#FFFE00FF>上がった</color>ね", AtHP(0, 100)},
          Message{"<color=#FFFE00FF>オーラ</color>は打つと効果が消える\n"
                  "ので<color=#FFFE00FF>手駒に残しておこう</color>",
                  AtHP(0, 130)},
          Shade{true}, Message{"<color=#FFFE00FF>あとは任せた!</color>\n自由に戦ってみよう!"}, Shade{false},
          EndOfLesson{}}},
        {S3A, {CleanUp{}}}}},
  };
}

}  // namespace

// Both lookups use find, so an unknown wave or turn gives the empty list instead of an exception:
// wave 1, turn 4 is such a case.
const GuidedTurn& HowToBattleTurn(int waveId, int turnCount) {
  // Built once, on the first call. The returned references point into these statics and stay valid
  // for later steps of the turn.
  static const std::map<int, Turns> lesson{{1, FirstWave()}, {2, SecondWave()}};
  static const GuidedTurn unguided;
  const auto wave = lesson.find(waveId);
  if (wave == lesson.end()) return unguided;
  const auto turn = wave->second.find(turnCount);
  return turn == wave->second.end() ? unguided : turn->second;
}

}  // namespace game
