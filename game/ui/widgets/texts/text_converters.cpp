#include "game/ui/widgets/texts/text_converters.h"

#include "engine/base/regex.h"
#include "game/base/names.h"

namespace game {

std::string StandardInputTextConverter(std::string_view text) {
  // Letters, marks, decimal digits and joining punctuation of every script are in the first four classes.
  static const Regex refused(
      R"([^\p{L}\p{Mn}\p{Nd}\p{Pc}/:; ()&@.?,!”\[\]{}#%^*+=~！”＃＄％＆’（）＝～｜‘｛＋＊｝＜＞？＿－＾＠「；：」、。・\-])"
      "|[\U00010000-\U0010FFFF]");
  return refused.Replace(text, "");
}

std::string HiraganaTextConverter(std::string_view text) {
  static const Regex refused("[^\u3041-\u3093]");
  return refused.Replace(text, "");
}

std::string SpaceTextConverter(std::string_view text) {
  static const Regex refused(R"(\s)");
  return refused.Replace(text, "");
}

}  // namespace game
