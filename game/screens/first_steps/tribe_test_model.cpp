/*
 * Turns ten answers of yes or no into one of nine characters. Each answer shifts nine running
 * scores by the weights of its question, and the position of the highest score leads through an
 * index table to the result. The model moves only forward, so a new run needs a new model.
 */
#include "game/screens/first_steps/tribe_test_model.h"

#include <algorithm>

namespace game {
namespace {

// Row and id go together: the id is the row plus one, and callers subtract one from an id to get
// the row.
constexpr TribeTestResult RESULTS[] = {
    {1, "g714", "ザフキエル", Tribe::GOD, "ゆるぎない自分と確実性", "保守・堅実タイプ"},
    {2, "g712", "ドライアド", Tribe::GOD, "どんなときも周りを癒す", "献身タイプ"},
    {3, "g713", "メーティス", Tribe::GOD, "的確に状況を判断する", "頭脳明晰タイプ"},
    {4, "e717", "アルカード", Tribe::DEMON, "全てをこの手に!", "野心家タイプ"},
    {5, "e715", "サキュバス", Tribe::DEMON, "溢れる魅力で周囲を幻惑", "妖艶タイプ"},
    {6, "e716", "リッチ", Tribe::DEMON, "圧倒的な存在感", "悪のカリスマタイプ"},
    {7, "d716", "ランドタイラント", Tribe::DRAGON, "心優しい力自慢!", "縁の下の力持ちタイプ"},
    {8, "d718", "竜戦士・牙刀", Tribe::DRAGON, "自分の力は皆のために!", "協力・調和タイプ"},
    {9, "d717", "ファイアドレイク", Tribe::DRAGON, "気持ちいい程、単純明快!", "元気・活発タイプ"},
};

// What a yes adds to each score; a no takes the same away.
struct Question {
  const char* text;
  std::array<int, 9> yes;
};

constexpr Question QUESTIONS[] = {
    {"善い行いをしても、いちいち人に\n知らせたりはしないほうだ", {5, 0, 0, 0, 0, 0, 0, 0, -5}},
    {"どちらかというと\n直感で物事を判断するほうだ", {0, 5, 0, 0, -5, -1, 3, -3, 0}},
    {"年をとったら\n年相応の恰好をしたいと思う", {2, -2, 1, 0, 0, 5, -7, 0, -1}},
    {"頑固な人だと言われたことがある", {0, 0, -5, 0, 1, 5, 0, 0, 0}},
    {"他人に興味があるほうだ", {2, 0, 1, 1, 0, 0, -2, 3, 1}},
    {"何かをする前に\nその影響をよく検討するほうだ", {2, -5, 0, 0, 5, 0, -2, 0, 0}},
    {"自分が正しいと判断すれば\n周りと摩擦が生まれても譲らない", {-3, 0, -5, -5, 2, 3, 1, 0, 1}},
    {"世界を良くするために\nという動機で行動できる", {1, 0, 4, 3, 0, 0, -3, -5, -5}},
    {"他人の不幸なニュースで\n泣いてしまうことがある", {2, 2, 0, 5, -3, 0, 0, -5, 0}},
    {"他人の話を聞くよりも\n自分の話をしてしまいがちだ", {-1, 2, -2, -2, 0, 0, 2, -2, 2}},
};

// Scores have an order of their own: the result that each stands for.
constexpr std::array<int, 9> HTML_TYPE_INDEXS{6, 8, 7, 1, 2, 0, 4, 5, 3};

}  // namespace

std::span<const TribeTestResult> TribeTestModel::Results() {
  return RESULTS;
}

int TribeTestModel::Total() const {
  return static_cast<int>(std::size(QUESTIONS));
}

const char* TribeTestModel::Question() const {
  // no_ is 11 after the last answer; the cap then returns the tenth text instead of reading beyond
  // the table.
  return QUESTIONS[std::min(no_, Total()) - 1].text;
}

void TribeTestModel::Answer(bool isYes) {
  if (Ended()) return;
  // The old value picks the row and no_ moves on: question 1 reads row 0 and leaves 2.
  const std::array<int, 9>& yes = QUESTIONS[no_++ - 1].yes;
  for (std::size_t i = 0; i < scores_.size(); ++i) scores_[i] += isYes ? yes[i] : -yes[i];
}

// Of equal scores the first counts.
const TribeTestResult& TribeTestModel::Result() const {
  // Ten times yes gives 10, 2, -6, 2, 0, 12, -8, -12, -7. Position 5 is highest and maps to row 0,
  // which is id 1.
  const auto best = std::ranges::max_element(scores_);
  return RESULTS[HTML_TYPE_INDEXS[best - scores_.begin()]];
}

}  // namespace game
