/*
 * Scripts the lessons on openings from a fixed table of moves, one entry for each turn, with both
 * sides' moves in one list. The constructor picks an opening and a stage from 1 to 3; after that
 * nothing changes, so each query depends only on the turn number it is given. MoveAt turns that
 * number into a table entry, and the other queries build on it: OpponentsMove and RequiredCell
 * split the entries by whose move it is, while TurnAt assembles what the player sees. Stage 1 goes
 * through Demonstrate, stages 2 and 3 through Announce, and the step at the end of the turn is
 * shared by all three.
 */
#include "game/battle/guide/standard_moves.h"

#include <span>
#include <stdexcept>

#include "engine/base/text.h"

namespace game {
namespace {

using namespace Guide;

// Names for the two values of Move::isFromBelow, so that the table can be read without looking up
// what true means there.
constexpr bool FROM_BELOW = true, FROM_ABOVE = false;
// Has no full stop, because TurnAt shows it alone or appends "。" and the hint of the move.
constexpr const char* CORRECT = "正解だ、先へ進もう";

// The position of a key is the numeric value of its StandardMovesType, and the openings follow the
// same order without the empty first entry. A new lesson therefore has to take the same place in
// the enum, here and in Openings(). For example, "white_c" is at 2, which is White_C and the
// opening at index 1.
constexpr std::string_view KEYS[] = {"", "black_c", "white_c", "black_w", "white_w", "black_x", "white_x"};

// Takes the text by value, so the title in the table keeps its blanks. Only the ASCII space is
// removed: "C 打ち定石・先攻" becomes "C打ち定石・先攻".
std::string WithoutBlanks(std::string text) {
  std::erase(text, ' ');
  return text;
}

}  // namespace

// Either the card that the opponent places, or what the player is told.
struct StandardMovesScenario::Move {
  // The cell and enemyCard have to stay the first two fields, since the opponent's entries are
  // written by position, as in {"E3", "g551b"}. The player's entries use designated initializers,
  // which C++ accepts only in the order of declaration, so moving any field here means editing the
  // table too.
  const char* cell;
  // Decides whose move this is: null means the player's. OpponentsMove, RequiredCell,
  // IsPlayerFirst and TurnAt all test it, and the texts below are used only where it is null.
  const char* enemyCard = nullptr;

  const char* guide = "";  // beside the cell, while the moves are shown
  Vector2 offset{};
  bool isFromBelow = FROM_BELOW;
  // Empty means that no such message is shown, and the turn goes straight to the marked cell.
  const char* before = "";  // in the middle, before that
  float beforeY = 0;
  // Belongs to the move before the one it talks about: TurnAt shows it once this move has been
  // made, and only in stage 2. When empty, the plain praise stands alone.
  const char* hint = "";  // for the next move, while they are practised
};

struct StandardMovesScenario::Opening {
  // The title is also worked into the closing words, where its blanks are dropped. The image is
  // handed to the picture as it stands; its capital letter makes it differ from the stage key, so
  // one cannot replace the other.
  const char *title, *image;
  const char* praise;  // for the last move in practice
  // Turn n is the entry at n - 1. The list must not be empty, and its last entry must be a move of
  // the player, because TurnAt adds the closing words and the win only to a turn of his. All six
  // lists keep to this, with the two sides taking turns throughout.
  std::vector<Move> moves;
  bool isAnnouncedInFull = true;  // its later stages name the first cell, after a pause where the opponent begins

  // Relies on a list with at least one move, since front() of an empty vector is undefined.
  bool IsPlayerFirst() const { return !moves.front().enemyCard; }
};

std::span<const StandardMovesScenario::Opening> StandardMovesScenario::Openings() {
  // Built on the first call and kept until the program ends, which is what allows a scenario to
  // hold a plain reference to its opening and the returned span to outlive the call. The order is
  // that of StandardMovesType from Black_C on, because Find() picks by number.
  static const Opening openings[] = {
      {"C 打ち定石・先攻",
       "black_C",
       "お見事。キミは見込みがありそうだ",
       {
           {.cell = "D5",
            .guide = "キミを勝利へと導いてみせよう。\n1手目を <color=#FFEE04FF>D5</color> に置いて進めてくれ",
            .offset = {0, -181},
            .isFromBelow = FROM_ABOVE},
           {"E3", "g551b"},
           {.cell = "F2",
            .guide = "「盤面で表になっている間~」\nといった継続効果スキルの駒を\n置けると想定通りだ",
            .offset = {-255, 209},
            .before = "2 手目で <color=#FFEE04FF>F2</color> に置く。\nこれが『C 打ち定石』だ。\n"
                      "<color=#FF7A6E>最速で辺に駒を置けるはずだ</color>"},
           {"D6", "g514b"},
           {.cell = "B3",
            .guide = "良い流れだ。\n2 枚返し以上で発動できるスキル、\n"
                     "または防御スキルの駒を <color=#FFEE04FF>B3</color> へ置こう",
            .offset = {187, 229},
            .hint = "次の一手では返されにくい場所を\n選ぶことを忘れないでくれ"},
           {"A2", "g705b"},
           {.cell = "B5",
            .guide = "<color=#FFEE04FF>B5</color> に駒を置こう。\nここは返されにくいゆえ、\n"
                     "効果が継続するスキルの駒が的確だ",
            .offset = {154, 202}},
           {"B2", "g537b"},
           {.cell = "E4",
            .guide = "次に置くべきは <color=#FFEE04FF>E4</color> だ。\n"
                     "<color=#FF7A6E>強力なコンボスキルを持つ駒を置けば\nこれがのちに勝利へと導いてくれる</color>",
            .offset = {-156, 205},
            .hint = "次の一手ではコンボ導線の確保を\n最優先に考えるんだ"},
           {"E5", "g701b"},
           {.cell = "C6",
            .guide = "<color=#FFEE04FF>C6</color> に置くことで\n"
                     "<color=#FF7A6E>次のターンで必ず\nコンボ導線が確保できる！</color>",
            .offset = {0, -217},
            .isFromBelow = FROM_ABOVE,
            .before = "ここが正念場だ。\n<color=#FFEE04FF>C6</color> に駒を置き、"
                      "<color=#FFEE04FF>E4</color> の駒と繋いで\nコンボスキルを発動するのだ",
            .beforeY = 251},
           {"B6", "g714b"},
           {.cell = "E6",
            .guide = "<color=#FFEE04FF>E6</color> でコンボスキルを発動させ\n勝負を決する一撃を与えよ！",
            .offset = {-115, -186},
            .isFromBelow = FROM_ABOVE},
       }},
      {"C 打ち定石・後攻",
       "white_C",
       "おめでとう、私を信じてくれて感謝する",
       {
           {"D5", "g551b"},
           {.cell = "E3",
            .guide = "いざ参らん。\n1手目を<color=#FFEE04FF>E3</color>に置いて進めていくぞ",
            .offset = {-142, 173}},
           {"F2", "g705b"},
           {.cell = "D6",
            .guide = "コンボスキルが強力な駒を\n<color=#FFEE04FF>D6</color>に置くんだ。\n"
                     "<color=#FF7A6E>この一手が戦いの終盤で効いてくる</color>",
            .offset = {-79, -223},
            .isFromBelow = FROM_ABOVE},
           {"B3", "g30024"},
           {.cell = "A2",
            .guide = "<color=#FFEE04FF>A2</color>に駒を置こう。\n「盤面で表になっている間〜」\n"
                     "といった継続効果スキルの駒を\n置けると良い流れだ",
            .offset = {241, 229}},
           {"B5", "g529b"},
           {.cell = "B4",
            .guide = "やるな。次に置くべきは<color=#FFEE04FF>B4</color>だ。\nコンボスキルが強力な駒を\n選んでくれ",
            .offset = {82, 202},
            .hint = "次の一手では2枚返しを狙うぞ"},
           {"C5", "g514b"},
           {.cell = "E4",
            .guide = "<color=#FFEE04FF>E4</color>に駒を置き、\n"
                     "<color=#FFEE04FF>B4</color>との２枚返しコンボを発動させよ。\n遠慮は無用だ",
            .offset = {-199, 205}},
           {"F5", "g701b"},
           {.cell = "A6",
            .guide = "<color=#FFEE04FF>A6</color>に駒を置き角マスを取ろう。\n継続効果スキルの駒を\n"
                     "置けると勝利へ近づく",
            .offset = {259, -218},
            .isFromBelow = FROM_ABOVE,
            .hint = "次の一手でコンボスキルを繋げるぞ"},
           {"A4", "g714b"},
           {.cell = "A3",
            .guide = "迷わず<color=#FFEE04FF>A3</color>に駒を置いて\n一気に打ち破るぞ！",
            .offset = {174, 170},
            .before = "<color=#FF7A6E>作戦通りだ。\n2手目で置いた</color><color=#FFEE04FF>D6</color>"
                      "<color=#FF7A6E>との\nコンボ導線が繋がる！</color>"},
       }},
      {"風車定石・先攻",
       "black_W",
       "さすがだな、実力通りの結果だ",
       {
           {.cell = "D5",
            .guide = "さあ始めよう。\n1手目を<color=#FFEE04FF>D5</color>に置いて進めてくれ",
            .offset = {0, 330}},
           {"E3", "g701b"},
           {.cell = "C2",
            .guide = "2手目で<color=#FFEE04FF>C2</color>に置く。\nこれが『風車定石』だ\n"
                     "<color=#FF7A6E>駒の配置が風車のように見えるだろう</color>",
            .offset = {-5, 346},
            .isFromBelow = FROM_ABOVE},
           {"D6", "g524b"},
           {.cell = "F3",
            .guide = "次は<color=#FFEE04FF>F3</color>に駒を置こう。\n罠スキルなどの駒を置けると見事だ",
            .offset = {-294, 165},
            .hint = "次の一手では返されにくい場所を\n選ぶことを忘れないでくれ"},
           {"B3", "g537b"},
           {.cell = "B5",
            .guide = "次に置くべきは<color=#FFEE04FF>B5</color>だ。\nここは返されにくい位置ゆえ、\n"
                     "効果が継続するスキルの駒が的確だ",
            .offset = {154, 202}},
           {"D1", "g551b"},
           {.cell = "B1",
            .guide = "その調子だ。\nここでは<color=#FFEE04FF>B1</color>を選び 辺に駒を残そう",
            .offset = {127, -346},
            .hint = "次の一手では落ち着いて\n辺に置きコンボ導線を確保するんだ"},
           {"B2", "g529b"},
           {.cell = "A3",
            .guide = "冷静沈着に<color=#FFEE04FF>A3</color>へ駒を置き、\n"
                     "<color=#FF7A6E>コンボ導線を確保するんだ</color>",
            .offset = {192, -340}},
           {"D2", "g20315b"},
           {.cell = "C1",
            .guide = "舞台は整った。\n<color=#FFEE04FF>C1</color>で3枚返しのコンボを決め、\n会心の一撃を与えよ！",
            .offset = {13, -377}},
       }},
      {"風車定石・後攻",
       "white_W",
       "なかなかだ、確実に力をつけているな",
       {
           {"D5", "g701b"},
           {.cell = "E3",
            .guide = "準備はいいか？\nさあ1手目を<color=#FFEE04FF>E3</color>に置いて進めていこう",
            .offset = {-142, 173}},
           {"C2", "g714b"},
           {.cell = "D6",
            .guide = "<color=#FFEE04FF>D6</color>に駒を置こう。\n「盤面で表になっている間〜」\n"
                     "といった継続効果スキルの駒が好ましい",
            .offset = {-79, -223},
            .isFromBelow = FROM_ABOVE,
            .hint = "次の一手では\n相手にプレッシャーを与えていきたい"},
           {"F3", "g524b"},
           {.cell = "B3",
            .guide = "コンボが狙える<color=#FFEE04FF>B3</color>に駒を置き\n相手にプレッシャーを与えよ",
            .offset = {92, 171}},
           {"B5", "g529b"},
           {.cell = "D1",
            .guide = "次に置くべきは<color=#FFEE04FF>D1</color>だ。\n後の展開に備え\n"
                     "<color=#FF7A6E>強力なコンボスキル</color>を持つ駒を置こう",
            .offset = {-64, 193},
            .hint = "次の一手では相手が置いた駒の\n真下に駒を置くんだ"},
           {"B1", "g551b"},
           {.cell = "B2",
            .guide = "この程度の怪我、取るに足らぬ。\nここでは<color=#FFEE04FF>B2</color>を選ぼう",
            .offset = {93, 162}},
           {"A3", "g5171c"},
           {.cell = "D2",
            .guide = "次は<color=#FFEE04FF>D2</color>に駒を置こう。\n攻撃力ダウンスキルなどの駒を置き、\n"
                     "<color=#FF7A6E>次の相手からの攻撃に耐えたい</color>",
            .offset = {-42, 195}},
           {"C1", "g514b"},
           {.cell = "A1",
            .guide = "よくぞ耐えきった。\n<color=#FFEE04FF>A1</color>で4枚返しのコンボを活かし\n勝利へ近づこう！",
            .offset = {265, 185}},
       }},
      {"X 打ち定石・先攻",
       "black_X",
       "悪くない…いや\n想像以上だ",
       {
           {.cell = "D5",
            .guide = "最速で決めるぞ。\n1手目を<color=#FFEE04FF>D5</color>に置いて進めてくれ",
            .offset = {0, -178},
            .isFromBelow = FROM_ABOVE},
           {"E3", "g613b"},
           {.cell = "E2",
            .guide = "次のターンで\n<color=#FF7A6E>確実にコンボを繋ぐ</color>ことが可能だ",
            .offset = {-130, 160},
            .before = "2手目で<color=#FFEE04FF>E2</color>に置く。\nこれが先攻での『X打ち定石』だ"},
           {"E5", "g20315b"},
           {.cell = "E4",
            .guide = "案ずるな。\n<color=#FFEE04FF>E4</color>でコンボスキルを発動し、\n相手に威力を見せつけるのだ",
            .offset = {-81, -216},
            .isFromBelow = FROM_ABOVE},
           {"F3", "g514b"},
           {.cell = "F5",
            .guide = "次は<color=#FFEE04FF>F5</color>に駒を置き\nさらなるコンボを狙え",
            .offset = {-154, -178},
            .isFromBelow = FROM_ABOVE},
           {"C6", "g701b"},
           {.cell = "C2",
            .guide = "さあ、とどめの一撃だ！\n<color=#FFEE04FF>C2</color>で3枚返しで大ダメージを与えよ！",
            .offset = {15, 162}},
       }},
      {"X 打ち定石・後攻",
       "white_X",
       "もう教えることはない。\nこれからの戦いに期待している",
       {
           {"D5", "g537b"},
           {.cell = "E5",
            .guide = "1手目で<color=#FFEE04FF>E5</color>に置く。\nこれが後攻での『X打ち定石』だ",
            .offset = {-115, -180},
            .isFromBelow = FROM_ABOVE},
           {"C2", "g551b"},
           {.cell = "D6",
            .guide = "コンボスキルが強力な駒を<color=#FFEE04FF>D6</color>へ。\n相手はどこに置こうが\n"
                     "<color=#FF7A6E>こちらのコンボ発動からは逃れられぬ</color>",
            .offset = {-79, -223},
            .isFromBelow = FROM_ABOVE,
            .hint = "次の一手では相手を封じ込める\n打ち方を選んでくれ"},
           {"F6", "g514b"},
           {.cell = "F4",
            .guide = "<color=#FFEE04FF>F4</color>へ駒を置こう。\n"
                     "相手は次ターンで<color=#FFEE04FF>E6</color>に置く以外の\n"
                     "<color=#FF7A6E>選択肢がなくなる</color>",
            .offset = {-282, 198}},
           {"E6", "g5171c"},
           {.cell = "D2", .guide = "うむ、素晴らしい舞だ。\n最後に3枚返しのコンボで圧倒せよ！", .offset = {-64, 162}},
       },
       false},
  };
  return openings;
}

StandardMovesType ToStandardMovesType(std::string_view stageKey) {
  // The comparison is exact and case-sensitive, so "black_C" is not found and counts as an
  // ordinary stage.
  const auto found = std::ranges::find(KEYS, stageKey);
  // The empty key is ruled out by name, although it stands in KEYS to hold the place of Unknown.
  // Otherwise the index found is the enum value itself: "black_x" is at 5 and gives Black_X.
  return stageKey.empty() || found == std::end(KEYS) ? StandardMovesType::Unknown
                                                     : static_cast<StandardMovesType>(found - std::begin(KEYS));
}

const StandardMovesScenario::Opening& StandardMovesScenario::Find(StandardMovesType type) {
  // Must come before the lookup: Unknown is 0, and the index below would become -1.
  if (type == StandardMovesType::Unknown) throw std::invalid_argument("An ordinary stage has no opening lesson");
  // Unknown has no opening, so everything moves down by one: White_W is 4 and takes the entry at
  // index 3.
  return Openings()[static_cast<int>(type) - 1];
}

// The members are initialized in the order of their declaration, so an Unknown type throws from
// Find() before the id is looked at. An id ending in "2" gives wave 2; an empty one gives 0, which
// the check in the body rejects.
StandardMovesScenario::StandardMovesScenario(StandardMovesType type, std::string_view stageId)
    : opening_(Find(type)), wave_(stageId.empty() ? 0 : stageId.back() - '0') {
  // Punishment() and the closing words both use wave_ - 1 as a number from 0 to 2 without checking
  // it again, so this is the only place that keeps them in range.
  if (wave_ < 1 || wave_ > 3) throw std::invalid_argument("No part of an opening lesson: " + std::string(stageId));
}

// Turns count from 1 and include those of the opponent. With 13 moves, turns 1 to 13 give the
// entries 0 to 12, while 0 and 14 give null. The pointer leads into the static table and stays
// valid.
const StandardMovesScenario::Move* StandardMovesScenario::MoveAt(int turnCount) const {
  const bool isPlayed = turnCount >= 1 && turnCount <= std::ssize(opening_.moves);
  return isPlayed ? &opening_.moves[turnCount - 1] : nullptr;
}

int StandardMovesScenario::TurnsLeft(int turnCount) const {
  // The size is converted to int before subtracting, since an unsigned result could not go below
  // zero. With 13 moves, turn 13 leaves 0 and turn 14 leaves -1.
  return static_cast<int>(opening_.moves.size()) - turnCount;
}

std::optional<ScenarioLocationInfo> StandardMovesScenario::OpponentsMove(int turnCount) const {
  const Move* move = MoveAt(turnCount);
  // Nothing is returned both for a turn of the player and for one outside the lesson; TurnsLeft()
  // tells whether the lesson is over.
  if (!move || !move->enemyCard) return std::nullopt;
  // value() throws if the cell's name cannot be read, so a typing error in the table shows up here
  // and not as a piece in a wrong place.
  return ScenarioLocationInfo{ToBoardLocation(move->cell).value(), move->enemyCard};
}

std::optional<Location> StandardMovesScenario::RequiredCell(int turnCount) const {
  const Move* move = MoveAt(turnCount);
  // The mirror image of OpponentsMove: within the lesson, exactly one of the two applies to a
  // turn.
  return move && !move->enemyCard ? ToBoardLocation(move->cell) : std::nullopt;
}

// --- What a turn shows

std::vector<GuideTask> StandardMovesScenario::Demonstrate(const Move& move, int turnCount) const {
  std::vector<GuideTask> tasks;
  // Reached on turn 1 only if the player begins. Where the opponent does, TurnAt shows the same
  // picture during the opponent's turn.
  if (turnCount == 1) tasks.emplace_back(Picture{opening_.title, opening_.image});
  // Called for the player's moves alone, so turn 2 occurs here only in the openings that the
  // opponent begins, where it is the player's first move.
  if (turnCount == 2) tasks.emplace_back(Pause{2});
  if (*move.before) tasks.emplace_back(Message{move.before, {GuidePlace::MIDDLE, {0, move.beforeY}}});
  // Comes last, so that the picture, the pause and the introductory message are queued ahead of
  // the marked cell.
  tasks.emplace_back(PutPiece{.cell = ToBoardLocation(move.cell).value(),
                              .text = move.guide,
                              .offset = move.offset,
                              .isFromBelow = move.isFromBelow,
                              .isFramed = true});
  return tasks;
}

// The dialog with which practice and test begin.
std::vector<GuideTask> StandardMovesScenario::Announce(int turnCount) const {
  // The player's first move is turn 1 or 2, depending on who begins, and the dialog belongs to
  // that one alone. From turn 3 on there is nothing to announce.
  if (turnCount > 2) return {};
  const char* text = wave_ == 2 ? "STAGE1と同じ手順で打とう！"
                                : "このステージでは\n置くマスを間違えたら\n即ゲームオーバーとなる。\n"
                                  "注意して駒を置いていこう！";
  if (!opening_.isAnnouncedInFull) return {Dialog{text}};
  // The entry for this turn is the player's own, as TurnAt has already dealt with the opponent's:
  // D5 on turn 1 of the first opening, E3 on turn 2 of the second.
  const std::string cell = opening_.moves[turnCount - 1].cell;
  const Dialog dialog{std::string(text) + (wave_ == 2 ? "\n" : "\n\n") + "最初は" + cell + "からはじめよう！"};
  if (opening_.IsPlayerFirst()) return {dialog};
  return {Pause{2}, dialog};
}

GuidedTurn StandardMovesScenario::TurnAt(int turnCount) const {
  // One text for each stage, in order; {0} is replaced by the title without its blanks.
  constexpr const char* CLOSING_WORDS[] = {
      "これが基本の{0}\nの打ち方だ！\n次のステージで\n実際に定石を打ってみよう！",
      "だんだん{0}\nを覚えてきたかな？\n最後のステージに挑戦しよう！",
      "おめでとう！\n\n変形型やイレギュラーな進行も\n存在するが\nこれが{0}の基本だ！\n\nぜひ実戦でも使ってみよう！"};
  constexpr float ONE_LINE = -335, THREE_LINES = -390;
  const Move* move = MoveAt(turnCount);
  if (!move) return {};
  const bool isShown = wave_ == 1;
  if (move->enemyCard) {
    // The opponent's turns need no guidance except the very first one of stage 1, where the title
    // picture would otherwise be missing from the lessons that the opponent begins.
    if (!isShown || turnCount > 1) return {};
    return {{Step::S2K, {Picture{opening_.title, opening_.image}}}};
  }

  // In stages 2 and 3 the task list of the first step is empty from turn 3 on, but the step itself
  // is still there.
  GuidedTurn turn{{Step::S2K, isShown ? Demonstrate(*move, turnCount) : Announce(turnCount)}, {Step::S3A, {CleanUp{}}}};
  // A reference into the last step, which the lambda below also writes through. Add no further
  // step after this line, since the growth could move the steps and leave the reference dangling.
  std::vector<GuideTask>& afterwards = turn.emplace_back(GuidedStep{Step::END, {}}).tasks;
  const auto say = [&](std::string text, float y) {
    afterwards.emplace_back(Message{std::move(text), {GuidePlace::TOP, {0, y}}});
  };
  // Tested before the hints, so the last move gets the closing sequence in place of the usual
  // praise. Win comes last, after the pause and the dialog.
  if (TurnsLeft(turnCount) == 0) {
    if (wave_ == 2) say(opening_.praise, ONE_LINE);
    afterwards.emplace_back(Pause{2});
    afterwards.emplace_back(Dialog{Format(CLOSING_WORDS[wave_ - 1], {WithoutBlanks(opening_.title)})});
    afterwards.emplace_back(Win{});
  } else if (wave_ == 2 && *move->hint) {
    // The text starts higher up than the single line does, -390 against -335, to make room for the
    // lines of the hint.
    say(std::string(CORRECT) + "。\n" + move->hint, THREE_LINES);
  } else if (!isShown) {
    // Stage 3 ends up here for every move but the last, whether or not the move has a hint. Stage
    // 1 says nothing between moves.
    say(CORRECT, ONE_LINE);
  }
  return turn;
}

}  // namespace game
